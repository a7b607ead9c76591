// Days as the players live them, and the dates in the world's files. What is held for a time: terms.h.
#pragma once

#include <optional>

#include "engine/base/date_time.h"
#include "engine/base/json.h"
#include "standin/names.h"

namespace standin {

// What the clocks here show, which the game shows too: so a day's end is told as 23:59:59.
DateTime DateHere(double now);

// A day is known by its date, whose days since 1970 it counts. So it stays the same when the computer is taken to
// another time zone. When it begins and ends, the clocks here say.
int DayOf(double now);
double Beginning(int day);
double Beginning(DateTime date);        // of its day
double Beginning(double now) = delete;  // a moment is no day
// One that was noted down. Older programs noted the moment at which it began where they were.
int NotedDay(double noted);

// What is noted day by day: {DAY: note}, the earliest first. A clock that is wrong for a while, ahead or behind, notes
// on another day and touches none of the others. So all is as it was when the clock is right again.
JsonNode NoteOf(const JsonNode& notes, int day);  // missing if there is none
// Of the days up to that one the last hundred are kept, and whatever lies behind it.
JsonNode WithNote(const JsonNode& notes, int day, const JsonNode& note = 1);
// The last day before that one, if any has a note.
std::optional<int> NotedBefore(const JsonNode& notes, int day);

// A copy in which each text such as "today", "today+3" or "today-0.5" has become that time: so many days from the last
// midnight.
JsonNode WithDates(const JsonNode& node, double now);

}  // namespace standin
