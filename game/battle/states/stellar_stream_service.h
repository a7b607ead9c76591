// Stellar streams: once in each turn of their side they make skills, by the tribe of their card and by the HP that the
// side has left.
//
// Lives as long as the battle; copies and snapshots keep all of it.
#pragma once

#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/copy_on_write.h"
#include "engine/base/decimal.h"
#include "engine/base/enum_names.h"
#include "game/battle/fwd.h"
#include "game/battle/states/by_side.h"
#include "game/definitions/app/common_definition.h"

namespace game {

// HP is high, middling or low.
NAMED_ENUM_OF(StellarStreamPattern, int, A = 0, B = 1, C = 2, NONE = 3);

struct StellarStreamSkillGenData {
  int PerHigh = 0;  // percentages of HP from which it is high and middling
  int PerLow = 0;
  int Absl = 0;   // the amount in pattern A
  int Absl1 = 0;  // in pattern B
  int Absl2 = 0;
  int Absl3 = 0;  // in pattern C
  int Absl4 = 0;
  int Per = 0;  // of the protection and the debuff in pattern C
  game::Tribe Tribe = game::Tribe::UNKNOWN;
};

class StellarStreamService {
 public:
  struct InvokedSkill {
    SkillPtr Skill;
    StellarStreamPattern Pattern = StellarStreamPattern::NONE;

    void Describe(Members& m);
  };

  // The skill fires. The children that it makes live until the next draw of its side.
  void RegisterAndCreateSkill(const SkillPtr& skill, const StellarStreamSkillGenData& genData, ModelVisitor& mVisitor,
                              TurnStateMachine& machine);
  void Reset(ModelVisitor& mVisitor, TurnStateMachine& machine);                                // the acting side draws
  void RemoveAura(const Skill& aura, ModelVisitor& mVisitor, const TurnStateMachine& machine);  // with its children

  const std::vector<InvokedSkill>& InvokedSkills(Region side) const { return *sides_(side).invoked; }  // in this turn
  const SkillList& InvokedChildSkills(Region side) const { return *sides_(side).children; }
  const SkillList& DeadChildSkills(Region side) const { return *sides_(side).deadChildren; }  // since the last draw
  SkillList InvokedSkills_BothRegion() const;
  SkillList InvokedChildSkills_BothRegion() const;

  static StellarStreamPattern GetPattern(const Decimal& currentHP, const Decimal& totalHP, int perHigh, int perLow);
  static const std::array<std::string_view, 14>& GetChildIds();  // all there are

  void Describe(Members& m);

 private:
  struct Side {
    CopyOnWrite<std::vector<InvokedSkill>> invoked;
    CopyOnWrite<SkillList> children;
    CopyOnWrite<SkillList> deadChildren;

    void Describe(Members& m);
  };

  BySide<Side> sides_;
};

bool IsStellarStream(const ISkillDef& skill);
bool IsStellarStreamChild(std::string_view uqId);
bool IsStellarStreamChild(const ISkillDef& skill);
std::string TrimStellarStreamChildUqIDPostfix(std::string_view uqId);

}  // namespace game
