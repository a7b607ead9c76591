// Periods in the world's files are told from today, so that something is always being held.
#pragma once

#include "engine/base/json.h"
#include "standin/names.h"

namespace standin {

// A copy in which each text such as "today", "today+3" or "today-0.5" has become that time: so many days from the last
// midnight of Japan.
JsonNode WithDates(const JsonNode& node, double now);

}  // namespace standin
