// What is held for a time, and comes again: the one place that says when.
//
// Dates in the world's files are told from the first day of a thing's present term: "to_time": "today+3". Beside them,
// "again": 14 says that another term begins every fourteen days; without it, every 28. Terms follow from the calendar
// and the world's first day alone, so a deadline stays where it is, and no clock that was wrong for an hour moves
// anything.
//
// What a player does in a term is kept under its number, and so is open again in the next one:
//
//   const JsonNode gacha = Held(call, call.catalog.Json("gachas.json")["gacha"][0]);  // with its times and "edition"
//   JsonNode state = Part(call.Document("gachas"), InEdition(gacha, "12"));           // "12", then "12@1", "12@2" ...
#pragma once

#include <algorithm>
#include <cstdint>
#include <string>
#include <string_view>

#include "engine/base/json.h"
#include "game/base/time/happened.h"
#include "standin/names.h"
#include "standin/store.h"

namespace standin {

class Records;

struct Edition {
  std::int64_t number = 0;  // 0 begins on the world's first day; less, when the clock was ahead on that day
  double begin = 0, end = 0;

  // How many there have been, for people to read.
  std::int64_t Past() const { return std::max<std::int64_t>(number, 0); }

  // Of what is held anew every so many days.
  static Edition Now(Store& store, double now, int days);
  static Edition Now(const Records& records, int days);
};

// A copy with times in place of the dates. What has such gets the number of its term as "edition".
JsonNode Held(Store& store, double now, const JsonNode& node);
JsonNode Held(const Records& records, const JsonNode& node);

// Between its "from_time" and its "to_time", as far as it has them; a negative end never comes.
bool IsOpen(const JsonNode& held, double now);
void DropClosed(JsonNode list, double now);  // what is not open then

// A web page as it reads now: <section again="14" from_time="today" to_time="today+7"> is there in its term alone, and
// {to} in it is its last day.
std::string PageNow(Store& store, double now, std::string_view html);

// The key for what a player does with a thing in its present term. In the first one it is the thing's own.
std::string InEdition(const JsonNode& held, std::string_view id);

}  // namespace standin
