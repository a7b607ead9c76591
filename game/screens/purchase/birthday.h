// Asks for the month in which the player was born, on which his monthly limit depends.
#pragma once

#include <optional>

#include "engine/run/task.h"
#include "game/base/names.h"

namespace game {

struct Birthday {
  int year = 0, month = 0;  // 0: not chosen
};

Task<std::optional<Birthday>> EnterBirthday();  // nothing: he has closed the question

}  // namespace game
