#pragma once

#include "app/states.h"

#include <vector>

namespace ravoz {

class Game;

// The calendar of daily challenges without its screens: which days it has, and what the child has
// done on them.

// The days that have a page, oldest first: up to fourteen past ones, today and tomorrow. Each gets
// its random challenge, which it keeps from the next save on.
std::vector<CalendarDay> calendarDays(Game& game);

bool isDone(Game& game, const CalendarDay& day);
// The day's challenge has been won. Saves the day's record, and nothing else.
void stampDay(Game& game, const CalendarDay& day);
// How many days in a row were done on their own day. Today's may still come, and breaks no run.
int daysInRow(Game& game);

// Once parents have agreed to reminders: one for each of the next thirty days.
void setupNotifications(Game& game);

}  // namespace ravoz
