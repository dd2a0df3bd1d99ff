#pragma once

#include "engine/device.h"

#include <string>

namespace ravoz {

class Game;

// The day's number, month and year run together: 5 March 2025 is "532025". A day that would
// read like one of January or February has a zero in front: 1 November 2025 is "01112025".
std::string dayKey(const LocalDate& date);

// Today's date; the first call of a day draws its calendar challenge and notes the day.
LocalDate getCurrentDate(Game& game);
// Days are counted as a calendar does, however long a change of summer time makes one.
LocalDate daysLater(const LocalDate& date, int days);
LocalDate getNewDate(const Game& game, int offset);                // so many days from today
int daysBetween(const LocalDate& first, const LocalDate& second);  // from one to the other
// The random challenge of a date, from 1; 0 when there are none. It is drawn once, unlike those of
// the days before and after.
int randomChallengeOf(Game& game, const LocalDate& date);
// Notes that the game was opened on its current date.
void getNumDaysOpenedInRow(Game& game);

// What start-up and the title do with the date: remember the first day, note today, save.
void recordDay(Game& game);

}  // namespace ravoz
