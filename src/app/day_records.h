#pragma once

#include "engine/device.h"
#include "rules/rng.h"

#include <string>

namespace ravoz {

class Game;

// The day's number, month and year run together: 5 March 2025 is "532025".
std::string dayKey(const LocalDate& date);

// Today's date; the first call of a day draws its calendar challenge and notes the day.
LocalDate getCurrentDate(Game& game);
// The moment that lies so many times 86,400 seconds from now.
LocalDate getNewDate(const Game& game, int offset);
// Whole periods of 86,400 seconds from the first date to the second.
int getCurrentDayNum(const LocalDate& first, const LocalDate& second);
// Notes that the game was opened on its current date.
void getNumDaysOpenedInRow(Game& game);

// What start-up and the title do with the date: remember the first day, note today, save.
void recordDay(Game& game);

}  // namespace ravoz
