/*
 * Keeps what skills do to the attack of cards in two maps, by card and then by skill: coercions as
 * amounts that are summed, other skills as factors that are multiplied. Register also notes
 * whether a factor arose in a draw or in a placement, and the drawing and putting getters use that
 * note to pick their factors. The products run through Product and differ only in the test that
 * they pass to it.
 */
#include "game/battle/states/buff_registry.h"

#include <algorithm>
#include <optional>

#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "game/battle/board/model_visitor.h"
#include "game/battle/skills/skill.h"
#include "game/battle/skills/skill_utils.h"

namespace game {

void BuffRegistry::Register(std::string_view buffTargetUqId, const SkillPtr& skill, const Decimal& value,
                            TraverseContext context) {
  if (buffTargetUqId.empty()) return;
  if (skill->Type() == SkillType::COERCION) {
    const SkillToCoercion* known = coercions_.Find(buffTargetUqId);
    if (!known || !known->Has(*skill)) coercions_[buffTargetUqId][skill] = value.ToInt();
    return;
  }
  const SkillToBuff* known = buffs_.Find(buffTargetUqId);
  // Leaving here also keeps a repeated registration from adding a second note of where the skill
  // fired.
  if (known && known->Has(*skill)) return;
  buffs_[buffTargetUqId][skill] = value;
  // A context with both flags counts as a draw only.
  if (Has(context, TraverseContext::DRAWING))
    drawing_.Write().push_back(skill);
  else if (Has(context, TraverseContext::PUTTING))
    putting_.Write().push_back(skill);
}

void BuffRegistry::UnRegister(const Skill& skill) {
  // The cards are collected first, so that the map is not written while it is walked.
  std::vector<std::string> cards;
  for (const auto& [card, buffs, place] : buffs_) {
    if (buffs.Has(skill)) cards.push_back(card);
  }
  // Only the factors go: coercions and the lists of draws and placements keep the skill. The
  // card's entry stays, perhaps empty, which DumpBuff allows for.
  for (const std::string& card : cards) buffs_[card].Remove(skill);
}

// A product starts from its first factor: so it has no more digits than that.
Decimal BuffRegistry::Product(std::string_view cardUqId, auto test) const {
  std::optional<Decimal> product;
  if (const SkillToBuff* buffs = buffs_.Find(cardUqId)) {
    for (const auto& [skill, value, place] : *buffs) {
      if (test(*skill, value)) product = product ? *product * value : value;
    }
  }
  return product.value_or(1);
}

Decimal BuffRegistry::GetDrawingBuff(std::string_view cardUqId) const {
  // The draw list holds skills without their cards. It only tells whether a skill fired in a draw;
  // the factor itself comes from this card's entry.
  return Product(cardUqId,
                 [&](const Skill& skill, const Decimal& value) { return value > 1 && HasSkill(*drawing_, skill); });
}
Decimal BuffRegistry::GetDrawingDebuff(std::string_view cardUqId) const {
  return Product(cardUqId,
                 [&](const Skill& skill, const Decimal& value) { return value < 1 && HasSkill(*drawing_, skill); });
}
Decimal BuffRegistry::GetPuttingBuff(std::string_view cardUqId) const {
  return Product(cardUqId, [&](const Skill& skill, const Decimal&) { return HasSkill(*putting_, skill); });
}
Decimal BuffRegistry::GetBuffTotal(std::string_view cardUqId) const {
  return Product(cardUqId, [](const Skill&, const Decimal&) { return true; });
}
// A factor of exactly 1 is neither buff nor debuff. With 1.5, 1.2 and 0.5 on a card, none from a
// clock bomb, this gives 1.8, GetDebuff 0.5 and GetBuffTotal 0.9.
Decimal BuffRegistry::GetBuff(std::string_view cardUqId, bool includeClockBombBuff) const {
  return Product(cardUqId, [&](const Skill& skill, const Decimal& value) {
    return value > 1 && (includeClockBombBuff || !SkillUtils::IsClockBombSkill(skill));
  });
}
Decimal BuffRegistry::GetDebuff(std::string_view cardUqId) const {
  return Product(cardUqId, [](const Skill&, const Decimal& value) { return value < 1; });
}

Decimal BuffRegistry::GetBuffAt(std::string_view cardUqId, const Skill& skill) const {
  const SkillToBuff* buffs = buffs_.Find(cardUqId);
  const Decimal* value = buffs ? buffs->Find(skill) : nullptr;
  // Both an unknown card and an unknown skill end here, with a factor that changes no product.
  return value ? *value : 1;
}

int BuffRegistry::GetCoercion(std::string_view cardUqId) const {
  int sum = 0;
  if (const SkillToCoercion* coercions = coercions_.Find(cardUqId)) {
    for (const auto& [skill, value, place] : *coercions) sum += value;
  }
  return sum;
}

bool BuffRegistry::ContainsPuttiningBuff(const Skill& skill) const {
  return HasSkill(*putting_, skill);
}

std::string BuffRegistry::DumpBuff(std::string_view cardUqId) const {
  const SkillToBuff* buffs = buffs_.Find(cardUqId);
  if (!buffs || buffs->IsEmpty()) return "1";
  std::vector<std::string> factors;
  for (const auto& [skill, value, place] : *buffs) factors.push_back(NumberText(value));
  return Join(factors, " x ") + " = " + NumberText(GetBuffTotal(cardUqId));
}

std::string BuffRegistry::DumpAllBuff() const {
  std::vector<std::string> lines;
  for (const auto& [card, buffs, place] : buffs_) {
    // One card alone needs no name before its factors. The count includes cards whose factors have
    // all been taken off; those show as "1".
    lines.push_back(buffs_.Count() == 1 ? DumpBuff(card) : card + ": " + DumpBuff(card));
  }
  return Join(lines, "\n");
}

void BuffRegistry::Describe(Members& m) {
  m("Buffs", buffs_)("Coercions", coercions_)("Drawing", drawing_)("Putting", putting_);
}

}  // namespace game
