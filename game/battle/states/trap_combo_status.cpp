/*
 * Keeps a trap status under a uqid, counts the traps on the board, and holds the penetrating
 * skills. A trap enters through Register as set; firing, avoiding and repairing then overwrite its
 * status, and questions about traps and combos end in one lookup by uqid. The counter reads the
 * board as it stood at the start of the turn, not these statuses. Penetrating skills are
 * registered once, thinned out by Update, and filtered again for life, frost and tribe at each
 * query.
 */
#include "game/battle/states/trap_combo_status.h"

#include <algorithm>

#include "game/battle/board/board.h"
#include "game/battle/board/model_visitor.h"
#include "game/battle/effects/skill_effect.h"
#include "game/battle/setup/registry_facade.h"
#include "game/battle/skills/skill.h"
#include "game/battle/skills/skill_utils.h"
#include "game/battle/states/skill_activity_registry.h"
#include "game/battle/states/twin_skill_selection.h"
#include "game/definitions/battles/sides.h"
#include "game/definitions/cards/card.h"
#include "game/definitions/skills/skill_param.h"

namespace game {

// --- TrapComboStatusManager

void TrapComboStatusManager::Register(const Skill& primary) {
  // Registering a card again must not reset its trap: one that is FIRED stays FIRED until
  // RepairTrap sets it again.
  if (primary.IsTrap() && !trapStatus_.Has(primary.UqId())) trapStatus_[primary.UqId()] = TrapComboStatus::TRAPPING;
}
void TrapComboStatusManager::InvokeTrap(const Skill& skill) {
  Set(skill, TrapComboStatus::FIRED);
}
void TrapComboStatusManager::AvoidTrap(const Skill& skill) {
  Set(skill, TrapComboStatus::PRIMARY_IS_NO_TRAP);
}
void TrapComboStatusManager::RepairTrap(const Skill& skill) {
  Set(skill, TrapComboStatus::TRAPPING);
}

void TrapComboStatusManager::Set(const Skill& skill, TrapComboStatus status) {
  // The map is keyed by uqid alone, so a skill that is not primary is kept out; it would overwrite
  // the entry under its uqid.
  if (skill.IsTrap() && skill.IsPrimary()) trapStatus_[skill.UqId()] = status;
}

TrapComboStatus TrapComboStatusManager::GetComboStatus(std::string_view uqId) const {
  const TrapComboStatus* status = trapStatus_.Find(uqId);
  // An unknown uqid reads as no trap, so IsActiveTrap is false for it and IsComboActive true.
  return status ? *status : TrapComboStatus::PRIMARY_IS_NO_TRAP;
}

TrapComboStatus TrapComboStatusManager::GetComboStatus(const ISkillDef& skill) const {
  return GetComboStatus(skill.UqId);
}

void TrapComboStatusManager::Describe(Members& m) {
  m("TrapStatus", trapStatus_);
}

// --- TrapCounter

TrapCounter::TrapCounter(const JsonNode& param)
    : target_(SkillParamParser::Parse("target", param, SkillTarget::SELF)),
      isAvoid_(SkillParamParser::Parse("count_avoid_trap", param, false)) {}

int TrapCounter::Count(Region skillRegion, const ModelVisitor& mVisitor) const {
  if (target_ != SkillTarget::SELF && target_ != SkillTarget::ENEMY) return 0;
  const Region side = target_ == SkillTarget::SELF ? skillRegion : BattleUtils::Invert(skillRegion);
  const SkillList avoided = isAvoid_ ? mVisitor.GetAllAvoidedTraps() : SkillList();
  return static_cast<int>(
      std::ranges::count_if(mVisitor.Board.FilledCells_AtTurnStart, [&](const GameBoardCellModel& cell) {
        if (cell.Region() != side || !cell.HasCard() || !cell.Card()->Skill_Primary) return false;
        const ISkillDef* skill = cell.Card()->Skill_Primary.get();
        // A twin counts as its half in play: both the trap flag and the comparison with the
        // avoided traps use that half.
        if (const TwinSkillModel* twin = skill->AsTwin())
          skill = &mVisitor.Registries.TwinSkillSelectionRegistry.GetCurrentTwinChild(*twin);
        auto isIt = [&](const SkillPtr& trap) { return SkillUtils::IsSameSkill(*trap, *skill); };
        return skill->IsTrap && (!isAvoid_ || std::ranges::any_of(avoided, isIt));
      }));
}

// --- PenetrateRegistory

void PenetrateRegistory::Register(const SkillPtr& skill) {
  auto isIt = [&](const SkillPtr& other) { return other->UqId() == skill->UqId(); };
  if (skill->Type() == SkillType::PENETRATE && std::ranges::none_of(*penetrates_, isIt))
    penetrates_.Write().push_back(skill);
}

void PenetrateRegistory::Update(const ModelVisitor& mVisitor) {
  if (penetrates_->empty()) return;
  std::erase_if(penetrates_.Write(),
                [&](const SkillPtr& skill) { return !skill->IsKeep() || mVisitor.IsDead(*skill); });
}

bool PenetrateRegistory::IsPenetrating(const SkillActivityRegistry& activity, Region side,
                                       Tribe placedCardTribe) const {
  return std::ranges::any_of(*penetrates_, [&](const SkillPtr& skill) {
    // Frozen skills stay in the list and merely do not count here, so they can penetrate again
    // after thawing.
    return skill->Region() == side && !activity.IsDead(*skill) && !activity.IsFrozen(*skill) &&
           IsValidPenetrate(*skill, placedCardTribe);
  });
}

bool PenetrateRegistory::IsValidPenetrate(const Skill& skill, Tribe placedCardTribe) {
  const Tribe tribe = skill.Effect()->SpecTribe();
  // UNKNOWN sets no limit, just like ALL; any other tribe has to match that of the placed card.
  return tribe == Tribe::ALL || tribe == Tribe::UNKNOWN || tribe == placedCardTribe;
}

void PenetrateRegistory::Describe(Members& m) {
  m("Penetrates", penetrates_);
}

}  // namespace game
