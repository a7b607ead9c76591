/*
 * Answers small questions about the action in progress and builds short routines, keeping no state
 * of its own: what it knows comes from the visitors, the current scene and the views. The list
 * helpers filter through Where, and PieceAt finds its cell through CellAt, so a missing cell ends
 * as null. The text and icon helpers pass on which region is the player's.
 */
#include "game/stage/sequence/routine_parts.h"

#include "game/stage/board/game_chara.h"
#include "game/stage/sequence/animation_scheduler.h"
#include "game/stage/shows/counters.h"

namespace game::BattlePresentation {

SkillPtr FirstOf(const SkillList& skills) {
  return skills.empty() ? nullptr : skills.front();
}

// Keeps the order and shares the skills with the given list. Each pointer is dereferenced for the
// test, so none may be null.
SkillList Where(const SkillList& skills, const std::function<bool(const Skill&)>& test) {
  SkillList passed;
  std::ranges::copy_if(skills, std::back_inserter(passed), [&](const SkillPtr& skill) { return test(*skill); });
  return passed;
}

SkillList DeadAmong(const SkillList& skills, const ModelVisitor& mVisitor) {
  return Where(skills, [&](const Skill& skill) { return mVisitor.IsDead(skill); });
}

SkillList EnteredAuras(const ModelVisitor& mVisitor, SkillType type, Region side) {
  return Where(mVisitor.EntriedAura, [&](const Skill& aura) { return aura.Type() == type && aura.Region() == side; });
}

// The children come from the visitor's one list, not from `skill`: ask this about the composite
// that is being invoked.
SkillList PartsOf(const SkillPtr& skill, const ModelVisitor& mVisitor) {
  return SkillUtils::IsCompositeSkill(*skill) ? mVisitor.InvokedCompositeChildSkill : SkillList{skill};
}

Region OtherSide(const ModelVisitor& mVisitor) {
  return BattleUtils::Invert(mVisitor.TurnRegion);
}

bool IsAlive(const ModelVisitor& mVisitor, SkillTarget side, DamageCalculationContext stage) {
  return mVisitor.CalculateHP(side, stage) >= 1;
}

// False while no skill is placed; otherwise the skills themselves are compared, not their
// pointers.
bool IsPlacedSkill(const Skill& skill, const ModelVisitor& mVisitor) {
  return mVisitor.PlacedSkill && *mVisitor.PlacedSkill == skill;
}

bool IsCellSkill(std::string_view skillId) {
  return Contains(skillId, "CELL");
}

bool IsFirstPlayHero(std::string_view cardId) {
  return CurrentScene().IsGameModeFirstPlay() && cardId == "g809b";
}

bool IsRich(const PresentationVisitor& pVisitor) {
  return pVisitor.IsPlayersTurn && BattleAnimationScheduler::WithRichEffect();
}

SubstanceMode ModeOf(bool hasSkill) {
  return hasSkill ? SubstanceMode::CAMERAZOOM : SubstanceMode::WITHOUT_CAMERAZOOM;
}

GameBoardCellView* CellAt(std::optional<Location> location) {
  return location ? GameBoardView::CellAt(*location) : nullptr;
}

GamePiece* PieceAt(Location location) {
  const GameBoardCellView* cell = CellAt(location);
  return cell ? cell->Piece() : nullptr;
}

IBattleUI& Hud(bool isPlayers) {
  return BackstagePresentation::Of(isPlayers).BattleUI();
}

// The HUDs are looked up when the routine plays. `show` is moved into the lambda, which outlives
// this call.
Routine2Ptr OnBothHuds(std::function<Routine2Ptr(IBattleUI&)> show) {
  return R::Lazy([show = std::move(show)] { return R::Parallel({show(Hud(true)), show(Hud(false))}); });
}

Routine2Ptr AuraText(const SkillPtr& aura, const ModelVisitor& mVisitor) {
  return BackstagePresentation::ShowAuraTextAndStatusIcon(aura, mVisitor.PlayersRegion);
}

Routine2Ptr AuraText(const SkillList& auras, const ModelVisitor& mVisitor) {
  return BackstagePresentation::ShowAuraTextAndStatusIcon(auras, mVisitor.PlayersRegion);
}

Routine2Ptr AddStatusIcons(const SkillList& skills, const ModelVisitor& mVisitor) {
  return StatusIconPresentation::AddStatusIcons(skills, mVisitor.PlayersRegion);
}

// The guards' skills are asked for at the time of the call. Of what CounterTask gives back, just
// the counters are passed on.
Routine2Ptr IndependentCounters(RoutingVisitor& rVisitor, PresentationVisitor& pVisitor, const GuardFilter& guards,
                                DmgType triggeredDamage) {
  return CounterPresentation::CounterTask(rVisitor, rVisitor.MVisitor, pVisitor,
                                          rVisitor.PCHelper().GetInvokedSkills(guards), guards.Interest, guards.Side,
                                          triggeredDamage, {}, true)
      .Counters;
}

}  // namespace game::BattlePresentation
