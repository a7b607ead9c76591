// Days as the players live them, and the dates in the world's files. What is held for a time: terms.h.
#pragma once

#include "engine/base/date_time.h"
#include "engine/base/json.h"
#include "standin/names.h"

namespace standin {

// What the clocks here show, which the game shows too: so a day's end is told as 23:59:59.
DateTime DateHere(double now);
double Beginning(DateTime date);  // of that day here

// {DAY: note}: those up to today, and of them the last hundred. Later ones were noted by a clock that was ahead. While
// it is, what came before stays for the day on which it is right again.
JsonNode PastDays(const JsonNode& notes, double today);

// A copy in which each text such as "today", "today+3" or "today-0.5" has become that time: so many days from the last
// midnight.
JsonNode WithDates(const JsonNode& node, double now);

}  // namespace standin
