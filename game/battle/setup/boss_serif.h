// What the boss of a stage says before the battle and after it.
#pragma once

#include <string>
#include <vector>

#include "engine/base/enum_names.h"
#include "engine/base/json.h"
#include "game/battle/fwd.h"
#include "game/definitions/battles/match_results.h"

namespace game {

// How a leader reacts in the battle display.
NAMED_ENUM(BattleUIAction, NONE = 0, DAMAGE_WEAK = 1, DAMAGE_NORMAL = 2, DAMAGE_HEAVY = 3, EFFECT_DECREASE = 4,
           EFFECT_INCREASE = 5, EFFECT_COERCION = 6, EFFECT_RECOVERY = 7, EFFECT_POISON = 8, HP50 = 9, HP25 = 10,
           WIN = 11, DIE = 12, TALK = 13, DOWN = 14, SHOCKED = 15, NOD = 16, WAGGLE = 17, RECOVERY = 18);

struct Serif {
  std::string CharaAsset;
  int CharaTribe = 0;
  std::string Value;  // the words
  BattleUIAction Action = BattleUIAction::NONE;
  BattleResult Result = BattleResult::UNKNOWN;  // the boss's

  static Serif Create(const JsonNode& json);

  void Describe(Members& m);
};

using SerifList = std::vector<Serif>;

class BossSerif {
 public:
  // Arrays of lines; a missing one leaves its lines as they were.
  void Initialize(const JsonNode& before, const JsonNode& after, const JsonNode& extra_after);

  const SerifList& GetSerifBefore() const { return before_; }
  const SerifList& GetSerifAfter(BattleResult playerResult) const;
  const SerifList& GetSerifExtraAfter(BattleResult playerResult) const;  // when an extra battle is offered
  const SerifList& GetHowToBattleSerifAfter(BattleResult playerResult) const;

  void Describe(Members& m);

 private:
  // By the boss's result.
  struct After {
    SerifList lose;
    SerifList win;

    void Read(const JsonNode& lines);
    const SerifList& For(BattleResult playerResult) const;
  };

  SerifList before_;
  After normal_;
  After extra_;
};

}  // namespace game
