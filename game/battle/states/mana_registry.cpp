/*
 * Holds mana as a list of single tokens per side and books what skills take from it. Mana of both
 * colours is split when it enters, so one token stands for one mana of one colour. ManaConsumption
 * takes tokens out through the registry, works out from the counts how many really went, and
 * stores that under the skill's uqid for ComsumeCount to read.
 */
#include "game/battle/states/mana_registry.h"

#include <algorithm>

#include "engine/base/describe.h"
#include "game/battle/skills/skill.h"
#include "game/battle/skills/skill_utils.h"

namespace game {

// Two of Both become four tokens, two White and two Black, with the same owner. A count of zero or
// less adds nothing.
void ManaRegistry::Resister(Region side, const Mana& mana, int count) {
  if (mana.Color == ManaColor::Both) {
    Resister(side, {ManaColor::White, mana.Owner}, count);
    Resister(side, {ManaColor::Black, mana.Owner}, count);
  } else if (count > 0) {
    std::vector<Mana>& tokens = mana_(side).Write();
    tokens.insert(tokens.end(), count, mana);
  }
}

void ManaRegistry::UnResister(Region side, ManaColor color, int amount) {
  if (color == ManaColor::Both) {
    UnResister(side, ManaColor::White, amount);
    UnResister(side, ManaColor::Black, amount);
  } else if (color != ManaColor::None) {
    // The amount goes down only on tokens of the right colour, because the colour is tested first.
    // Taking one White from White, Black, White leaves Black, White. Asking for more than there is
    // empties that colour without an error.
    std::erase_if(mana_(side).Write(), [&](const Mana& token) { return token.Color == color && amount-- > 0; });
  }
}

int ManaRegistry::Count(const BySide<Tokens>& mana, Region side, ManaColor color) {
  if (side == Region::BOTH)
    return Count(mana, Region::BLACK, ManaColor::Both) + Count(mana, Region::WHITE, ManaColor::Both);
  const int asked = static_cast<int>(color == ManaColor::None ? ManaColor::Both : color);
  // A token counts when it has no colour bit outside those asked for: White leaves out Black
  // tokens, Both takes in either.
  return static_cast<int>(std::ranges::count_if(
      *mana(side), [&](const Mana& token) { return (static_cast<int>(token.Color) & ~asked) == 0; }));
}

int ManaRegistry::Count(Region side, ManaColor color) const {
  return Count(mana_, side, color);
}
int ManaRegistry::CountAtTurnStart(Region side, ManaColor color) const {
  return Count(turnStart_, side, color);
}

// The count applies to each colour by itself. Asking 3 of Both from 2 White and 5 Black takes and
// books 2 White and 3 Black.
void ManaConsumption::Comsume(const ISkillDef& skill, ManaRegistry& mana, Region side, ManaColor color, int count) {
  // Of each colour as much as there is.
  auto take = [&](ManaColor one) {
    if ((static_cast<int>(color) & static_cast<int>(one)) == 0) return 0;
    const int before = mana.Count(side, one);
    mana.UnResister(side, one, count);
    return before - mana.Count(side, one);
  };
  const int white = take(ManaColor::White), black = take(ManaColor::Black);
  consumed_.Write().push_back({side, SkillUtils::TrimCompositeSkillUqIDPostfix(skill.UqId), white, black});
}

// Gives 0 when the skill has no entry on that side. Unlike in the registry's Count, None does not
// stand for Both here: no bit is set, so the sum is 0.
int ManaConsumption::ComsumeCount(const ISkillDef& skill, Region side, ManaColor color) const {
  const std::string uqId = SkillUtils::TrimCompositeSkillUqIDPostfix(skill.UqId);
  for (const ManaConsumptionInfo& info : *consumed_) {
    if (info.Region != side || info.ConsumerUqid != uqId) continue;
    const int asked = static_cast<int>(color);
    return (asked & static_cast<int>(ManaColor::White) ? info.ConsumedWhiteMana : 0) +
           (asked & static_cast<int>(ManaColor::Black) ? info.ConsumedBlackMana : 0);
  }
  return 0;
}

void Mana::Describe(Members& m) {
  m("Color", Color)("Owner", Owner);
}
void ManaRegistry::Describe(Members& m) {
  m("ManaInfo", mana_)("ManaInfoTurnStart", turnStart_);
}
void ManaConsumption::ManaConsumptionInfo::Describe(Members& m) {
  m("Region", Region)("ConsumerUqid", ConsumerUqid);
  m("ConsumedWhiteMana", ConsumedWhiteMana)("ConsumedBlackMana", ConsumedBlackMana);
}
void ManaConsumption::Describe(Members& m) {
  m("Consumed", consumed_);
}

}  // namespace game
