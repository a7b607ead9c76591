// How many wedges lie on the board, as a condition and a value method count them.
#pragma once

#include "engine/base/json.h"
#include "game/battle/fwd.h"
#include "game/battle/skills/skill_words.h"
#include "game/definitions/battles/sides.h"

namespace game {

class WedgeCount {
 public:
  explicit WedgeCount(const JsonNode& param);
  int Count(const ModelVisitor& mVisitor) const;

 private:
  SkillTarget target_;
  CountPhaseType phase_;
};

}  // namespace game
