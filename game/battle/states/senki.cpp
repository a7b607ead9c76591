/*
 * Stores the marks of cards, counts them for each side, and builds the child skill with which a
 * sengeki skill strikes. The two registries do not call each other: one maps a uqid to its mark,
 * the other only sees the mark of a card that was placed. The functions below them share one uqid
 * ending, written when the child is made and read back to recognise or trim it.
 */
#include "game/battle/states/senki.h"

#include <algorithm>
#include <stdexcept>

#include "engine/base/decimal.h"
#include "engine/base/describe.h"
#include "game/battle/board/model_visitor.h"
#include "game/battle/skills/skill_factory.h"
#include "game/battle/states/generated_skills.h"
#include "game/definitions/skills/skill_param.h"

namespace game {

// --- marks and counts

bool BackstageSenkiRegistry::Register(std::string_view uqId, Senki senki) {
  if (marks_.Has(uqId)) return false;
  marks_[uqId] = senki;
  return true;
}

Senki BackstageSenkiRegistry::GetSenkiByBackstageUqid(std::string_view uqId) const {
  const Senki* senki = marks_.Find(uqId);
  return senki ? *senki : Senki::Unknown;
}

void SenkiRegistry::Register(Region side, Senki senki) {
  Side& counted = sides_(side);
  // Set before the return, so a card without a mark makes the last one Unknown while the counts
  // stay as they are.
  counted.last = senki;
  if (senki == Senki::Unknown) return;
  // The count before the increment tells whether the element is new, so it enters the order once.
  // Wind, Bird, Wind gives the order Wind, Bird with counts 2 and 1.
  if (counted.counts[static_cast<int>(senki)]++ == 0) counted.order.push_back(senki);
}

std::vector<SenkiRegistry::SenkiCount> SenkiRegistry::GetAllSenki(Region side) const {
  std::vector<SenkiCount> all;
  for (Senki senki : sides_(side).order) all.push_back({senki, GetSenki(side, senki)});
  return all;
}

std::vector<Senki> SenkiRegistry::GetMaxSenki(Region side) const {
  // Starting from the order leaves out elements that were not counted, so a side without any gets
  // an empty list and not all with 0. Ties stay in the order of their first count.
  std::vector<Senki> most = sides_(side).order;
  const int max = std::ranges::max(sides_(side).counts);
  std::erase_if(most, [&](Senki senki) { return GetSenki(side, senki) != max; });
  return most;
}

// --- the skills with which sengeki skills strike

namespace {

struct SenkiSkill {
  std::string_view id;  // its code
  std::string_view step;
  std::string_view end;
  std::string_view shisenId;
};
// The rows follow the enum from Wind to Moon, since SkillOf uses the value minus one as index.
constexpr SenkiSkill SKILLS[] = {{"HL", "8F", "END", "SSN_S_HL"},
                                 {"FB", "9G", "5B", "SSN_S_FB"},
                                 {"EATK", "6M", "END", "SSN_S_ATK"},
                                 {"TB", "7F", "END", "SSN_S_THDR"}};

const SenkiSkill& SkillOf(Senki senki) {
  // Unknown would give index -1, so it is refused here.
  if (senki < Senki::Wind || senki > Senki::Moon)
    throw std::invalid_argument("四閃の SkillId への変換に失敗しました. Senki: " + std::string(EnumName(senki)));
  return SKILLS[static_cast<int>(senki) - 1];
}

constexpr std::string_view SENKI_FAMILY = "Senki_";

}  // namespace

std::string_view ToShisenId(Senki senki) {
  return SkillOf(senki).shisenId;
}

void RegisterNewSkillBySengeki(Senki senki, const Decimal& damage, const ISkillDef& parent, ModelVisitor& mVisitor,
                               TurnStateMachine& machine) {
  if (senki == Senki::Bird && mVisitor.IsPassTraverse()) return;  // nothing attacks
  const SenkiSkill& kind = SkillOf(senki);
  GeneratedSkill skill = ChildOf(parent);
  skill.UqId = parent.UqId + SlotEnding(parent.IsPrimary, SENKI_FAMILY) + std::string(EnumName(senki));
  // Wind from a parent that is no aura gives "HL_S", from an aura "HL_A".
  skill.Id = std::string(kind.id) + (parent.IsAura ? "_A" : "_S");
  skill.LifeTime_End = kind.end;
  skill.Exec = kind.step;
  skill.IsAura = parent.IsAura;
  skill.Param = JsonNode::Object({{"absl", NumberText(damage)}});
  // Written only for a parent with Keep; IsGeneratedByClockSengeki reads it back by the path
  // "shisen.isKeep" and takes false where it is absent.
  if (parent.Keep) skill.Param.Set("shisen", JsonNode::Object({{"isKeep", "true"}}));
  RegisterChild(SkillFactory::Create(ChildDefinition(std::move(skill), parent)), mVisitor, machine, false);
}

std::string TrimSengekiSkillUqIDPostfix(std::string_view uqId) {
  return std::string(uqId.substr(0, FindSlotEnding(uqId, SENKI_FAMILY)));
}

bool HasSengekiPostfix(std::string_view uqId) {
  // Spares building the endings for the many uqids without the family name. The name alone is not
  // enough: it must stand at the very end, followed by an element.
  if (uqId.find("_Senki_") == uqId.npos) return false;
  for (Senki senki : {Senki::Unknown, Senki::Wind, Senki::Flower, Senki::Bird, Senki::Moon}) {
    if (uqId.ends_with("_Senki_" + std::string(EnumName(senki)))) return true;
  }
  return false;
}

bool IsGeneratedByClockSengeki(const ISkillDef& skill) {
  return SkillParamParser::Parse("shisen.isKeep", skill.Param, false);
}

void BackstageSenkiRegistry::Describe(Members& m) {
  m("BackstageSenki", marks_);
}
void SenkiRegistry::Side::Describe(Members& m) {
  m("Counts", counts)("Order", order)("LastRegistered", last);
}
void SenkiRegistry::Describe(Members& m) {
  m("Senki", sides_);
}

}  // namespace game
