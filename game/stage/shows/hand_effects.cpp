/*
 * Builds the routines that show how skills change the cards in a hand: attack bonuses, broken
 * protections, recovering attack values, charges and curses. Most functions take what they need
 * from the model visitor and return a Routine2, often a lazy one that looks at the HUD only when
 * it plays. What has to last between calls lies in StageState for breaks and charges, and in the
 * PresentationVisitor for inspirations. The Initialize functions fill the first two and come
 * before any query; RegisterBrake comes before Presentation, whose routine WaitPresentation then
 * watches.
 */
#include "game/stage/shows/hand_effects.h"

#include <algorithm>
#include <map>

#include "engine/base/text.h"
#include "game/battle/board/model_visitor.h"
#include "game/battle/board/routing_visitor.h"
#include "game/battle/damage/damage_calculation_context.h"
#include "game/battle/damage/damage_registry.h"
#include "game/battle/setup/battle_deck.h"
#include "game/battle/setup/display_values.h"
#include "game/battle/setup/registry_facade.h"
#include "game/battle/skills/pickers.h"
#include "game/battle/skills/skill.h"
#include "game/battle/skills/skill_type_extention.h"
#include "game/battle/states/anti_damage_skill_service.h"
#include "game/battle/states/curse_registry.h"
#include "game/battle/states/skill_location_registry.h"
#include "game/definitions/battles/sides.h"
#include "game/definitions/cards/card.h"
#include "game/services/assets/audio_manager.h"
#include "game/services/assets/sounds.h"
#include "game/stage/board/cell_view.h"
#include "game/stage/board/damage_display.h"
#include "game/stage/hud/hand_marks.h"
#include "game/stage/hud/hand_piece.h"
#include "game/stage/hud/hp_bar.h"
#include "game/stage/hud/side_hud.h"
#include "game/stage/hud/status_icons.h"
#include "game/stage/pools/board_effects.h"
#include "game/stage/sequence/battle_presentation.h"
#include "game/stage/sequence/collector.h"
#include "game/stage/sequence/hand.h"
#include "game/stage/sequence/routines.h"
#include "game/stage/sequence/stage_state.h"
#include "game/stage/shows/props.h"
#include "game/stage/shows/status_presentation.h"

namespace game {
namespace {

using R = Routine2;

// The registry is held by reference and read when the routine runs, so it must outlive it.
Routine2Ptr BackStageBuff(bool isPlayers, const BuffRegistry& buff, bool includeClockBombBuff) {
  return R::Lazy(
      [=, &buff] { return Props::Hud(isPlayers).SetATKBonus(buff, ExpressionType::BONUS, includeClockBombBuff); });
}

// Initialize replaces the unguarded kinds, while deiced breaks pile up until ClearDeiced. The
// index is the side whose protection is broken, not the side that breaks it.
struct Brakes {
  std::vector<HP_ModifierType> unguarded[2];  // of the opponent, of the player
  SkillList deiced;
};

// RegisterBrake sets isDue and the end of the count clears it; count is the same routine that
// Presentation returns.
struct ActionInspiration {
  bool isDue = false;
  Routine2Ptr count;
};

// The registry is borrowed, and null until Initialize. Views are created only when it is set, so
// code that walks the views can use it unchecked.
struct Charges {
  const ChargedValueRegistry* registry = nullptr;
  std::map<std::string, std::shared_ptr<ChargeView>> views;  // by uqid
};

void AddChargeView(const ISkillDef& skill) {
  Charges& charges = StageState<Charges>();
  // The last condition keeps a card that is reported twice from getting a second view.
  if (!charges.registry || !charges.registry->HasChargedValue(skill.UqId) || charges.views.contains(skill.UqId)) return;
  // The card may have no piece in the hand, or one that is no PieceView; then it gets no view, and
  // a later call can try again.
  auto* piece = dynamic_cast<PieceView*>(Props::Hud(true).GetBackStagePieceByUqID(skill.UqId));
  if (!piece) return;
  const auto view = std::make_shared<ChargeView>();
  view->Initialize(ToChargeViewType(skill.Type, Contains(skill.Method, "ByChargedValue>>value>>Percent")), *piece);
  charges.views[skill.UqId] = view;
}

// Both are needed: a skill invoked at S2M and at least one card that is cursed.
bool HasStruckCurses(const RoutingVisitor& visitor, const ModelVisitor& mVisitor) {
  return !visitor.Invoked(Step::S2M).empty() && mVisitor.Curse.HasCursed();
}

// Looks through the backstage of the side whose turn it is, as Deck_self is that side's deck.
std::vector<std::string> CursedCards(const ModelVisitor& mVisitor) {
  std::vector<std::string> uqIds;
  for (const BattleCardPtr& card : mVisitor.Deck_self->BackStage.AllEntries()) {
    if (mVisitor.Curse.HasCursed(card->UqId)) uqIds.push_back(card->UqId);
  }
  return uqIds;
}

// CURSE_MORE sounds in addition, while CURSE and CURSE_STAY exclude each other. New and more
// together play CURSE_MORE and CURSE; more alone plays CURSE_MORE and CURSE_STAY; stay alone plays
// just CURSE_STAY.
void PlayCurseSounds(const IBattleUI& hud) {
  const bool isNew = hud.ContainsCurseStatus(CurseDisplayStatus::NEW),
             isMore = hud.ContainsCurseStatus(CurseDisplayStatus::MORE);
  if (isMore) AudioManager::PlayAudioEvent(SE::CURSE_MORE);
  if (isNew)
    AudioManager::PlayAudioEvent(SE::CURSE);
  else if (isMore || hud.ContainsCurseStatus(CurseDisplayStatus::STAY))
    AudioManager::PlayAudioEvent(SE::CURSE_STAY);
}

// Empty when the curse does not pick one specific card.
std::string CursedCardOf(const SkillPtr& curse) {
  const auto* picker = GetSkillCalcMethod<SpecificPicker>(*curse);
  return picker && picker->Card() ? picker->Card()->UqId : std::string();
}

// From each card that loses curses, they fly to the icon of the new one.
Routine2Ptr ShiftCurses(const ShiftCurseInfo& info, Region playersRegion) {
  const auto* turn = GetSkillCondition<TargetTurn>(*info.ShiftCurseOwner);
  // Without a target turn there is no side to fly to, and without a key no icon to fly to.
  if (!turn || !info.Key) return R::Empty();
  const Region destination = turn->GetTargetRegion(info.ShiftCurseOwner->Region());
  // Lazy, so that the icon's position is looked up when the flights start and not when they are
  // planned. Dest is shared by the flights and must be set before they are made.
  const Routine2Ptr flights = R::Lazy([=] {
    CurseShifParam::Instance().Dest =
        StatusIconPresentation::GetStatusIconPosition(*info.Key, playersRegion, destination);
    // One flight per card that loses curses, carrying their number: three curses from one card
    // give a single effect with 3. They start on the side opposite the destination.
    return ParallelOver(GroupBy(info.ShiftingCurse, CursedCardOf), [&](const SkillList& curses) {
      return Props::Hud(BattleUtils::Invert(destination) == playersRegion)
          .ShiftCurseEffect(CursedCardOf(curses.front()), static_cast<int>(curses.size()));
    });
  });
  return R::Parallel({StatusIconPresentation::AddStatusIcon(info.Key, playersRegion, true, false, 0.6f), flights});
}

}  // namespace

Routine2Ptr BuffPresentation::GetBuffPresentation(const RoutingVisitor& visitor, ModelVisitor& mVisitor,
                                                  bool includeClockBombBuff) {
  // A list of its own, to which the skills of the other two groups are appended, so the visitor's
  // lists stay as they are.
  SkillList skills = visitor.Invoked(Step::S2C);
  std::ranges::copy(visitor.Invoked(Step::S2D), std::back_inserter(skills));
  std::ranges::copy(visitor.Invoked_2D_Clockbomb, std::back_inserter(skills));
  return BackStageBuffEffect(skills, mVisitor.PlayersRegion, PlayerTypeOf(mVisitor.IsPlayersTurn()),
                             mVisitor.Registries.BuffRegistry, includeClockBombBuff);
}

Routine2Ptr BuffPresentation::BackStageBuffEffect(const SkillList& buffSkills, Region playersRegion, PlayerType pType,
                                                  const BuffRegistry& buff, bool includeClockBombBuff) {
  // With no skills the attack bonus is not refreshed either.
  if (buffSkills.empty()) return R::Empty();
  return R::Lazy([=, &buff] {
           const bool isPlayers = pType == PlayerType::PLAYER;
           // A skill whose icon is already on the HUD only flashes it; any other gets its text and
           // a new icon. The attack bonus changes at the same time. Whether an icon is there is
           // decided when the routine plays.
           const Routine2Ptr icons = ParallelOver(buffSkills, [&](const SkillPtr& skill) {
             return Props::Hud(isPlayers).IconStatus().IsAdded(*skill)
                        ? StatusIconPresentation::FlashStatusIcon(skill, isPlayers)
                        : BackstagePresentation::ShowAuraTextAndStatusIcon(pType, skill, playersRegion);
           });
           return R::Parallel({icons, BackStageBuff(isPlayers, buff, includeClockBombBuff)});
         })
      ->EndTime(0.6f);
}

Routine2Ptr BuffPresentation::ClockBombBuffEffect(const SkillPtr& skill, ModelVisitor& mVisitor) {
  // Such a skill refreshes only the attack bonus, with clock bombs included; no cell is looked up
  // for it.
  if (Contains(skill->UqId(), "smn"))
    return BackStageBuff(mVisitor.IsPlayersTurn(), mVisitor.Registries.BuffRegistry, true);
  const std::optional<Location> location = mVisitor.GetSkillLocation(*skill);
  const Handle<GameBoardCellView> cell = Props::Cell(location);
  // No cell to show it on, or a revived skill: nothing plays.
  if (!cell || mVisitor.IsRevivedSkill(*skill)) return R::Empty();
  // Only PENETRATE gets a mark on the board; other types play the rest without one.
  const Routine2Ptr mark = skill->Type() != SkillType::PENETRATE
                               ? R::Empty()
                               : Props::ShowMark(BoardEffects::GetBoardFxIdBySkill(
                                                     *skill, mVisitor.TrapComboStatusManager, mVisitor.PlayersRegion),
                                                 location, skill);
  // The clock view is destroyed only after the parallel part has ended, as that part still plays
  // on it. The cell may be gone by then, so its handle is checked again.
  return R::Serial({R::Parallel({cell->FireClockView(), BattlePresentation::ShowSkillName(skill, mVisitor), mark,
                                 StatusIconPresentation::AddStatusIcon(skill, mVisitor.PlayersRegion, true)}),
                    R::Func([cell] {
                      if (cell) cell->DestroyClockView();
                    })});
}

void BrakePresentation::Initialize(const ModelVisitor& mVisitor) {
  using enum HP_ModifierType;
  for (const bool isPlayers : {true, false}) {
    // Whoever breaks a side's protection is its opponent, so unguarded[true] holds what the
    // opponent's breaks leave open on the player.
    const Region breaker = isPlayers ? mVisitor.OpponentsRegion : mVisitor.PlayersRegion;
    const auto breaks = [&](AntiDamageInterest interest) {
      return mVisitor.AntiDamageSkillService.IsBraking(breaker, interest);
    };
    std::vector<HP_ModifierType> kinds;
    // A break of attack protection counts only on the breaker's own turn. On the player's turn it
    // adds STANDARD_ATK to the opponent's list, while the same break held by the opponent adds
    // nothing to the player's. The other two interests count on either turn.
    if (breaker == mVisitor.TurnRegion && breaks(AntiDamageInterest::Atk)) kinds.push_back(STANDARD_ATK);
    if (breaks(AntiDamageInterest::Skill)) kinds.push_back(DAMAGE);
    if (breaks(AntiDamageInterest::DragonScale)) kinds.insert(kinds.end(), {CURSE, DRAIN, POISON});
    // Replaced and not appended, so calling this again leaves no stale kinds behind.
    StageState<Brakes>().unguarded[isPlayers] = std::move(kinds);
  }
}

// Answers from what Initialize noted last; changes in the battle since then do not show here.
bool BrakePresentation::IsProtectionBraking(const DamagePresentationVO& dmgVo) {
  return std::ranges::count(StageState<Brakes>().unguarded[dmgVo.IsConcernedWithPlayersProtection], dmgVo.Type) > 0;
}

void BrakePresentation::RegisterDeiced(const SkillList& brakes, const SkillLocationRegistry& locations) {
  for (const SkillPtr& brake : brakes) {
    const GameBoardCellView* cell = Props::Cell(locations.GetLocation(*brake));
    // Exactly one ice left on the cell means that it melts now; with two the break stays frozen
    // and is not noted. The count is read from the cell's view, so this must run before the view
    // loses that ice.
    if (cell && Props::IceCountOf(*cell) == 1) StageState<Brakes>().deiced.push_back(brake);
  }
}

void BrakePresentation::ClearDeiced() {
  StageState<Brakes>().deiced.clear();
}

// Compares the skills themselves and not their pointers, so another object for an equal skill
// matches too.
bool BrakePresentation::HasDeIcedNow(const Skill& skill) {
  return std::ranges::any_of(StageState<Brakes>().deiced, [&](const SkillPtr& brake) { return *brake == skill; });
}

// Due when the coercion value is below 0 or the debuff value is above 1. Values of exactly 0 and 1
// leave it off, and each call overwrites the earlier answer.
void InspirationPresentation::RegisterBrake(const ModelVisitor& mVisitor, PresentationVisitor& pVisitor) {
  pVisitor.State<ActionInspiration>().isDue =
      mVisitor.DmgRegistry.Value(DmgType::BRAKE_COERCION) < 0 || mVisitor.DmgRegistry.Value(DmgType::BRAKE_DEBUFF) > 1;
}

bool InspirationPresentation::HasPresentation(PresentationVisitor& pVisitor) {
  return pVisitor.State<ActionInspiration>().isDue;
}

Routine2Ptr InspirationPresentation::Presentation(ModelVisitor& mVisitor, PresentationVisitor& pVisitor) {
  // Stored as well as returned, so that WaitPresentation can watch it. Both visitors are captured
  // by reference and must live until it has played.
  return pVisitor.State<ActionInspiration>().count = R::Lazy([&] {
           // Decided when the routine plays. Without an attack display there is nothing to count,
           // and isDue stays set.
           if (!HasPresentation(pVisitor) || !pVisitor.ATKDisp) return R::Empty();
           const Routine2Ptr count = R::Lazy([&] {
             return pVisitor.ATKDisp->ValueTo(mVisitor.DmgRegistry.Value(DmgType::ATK_IN_BACKSTAGE_WITH_INSPIRATION));
           });
           // The flag falls last, after the pause and the count, and this releases whoever waits
           // in WaitPresentation.
           return R::Serial({R::Wait(0.4f), count->EndTime(0.4f),
                             R::Func([&] { pVisitor.State<ActionInspiration>().isDue = false; })});
         });
}

// Waits only while an inspiration is due and its routine exists and has something to play. If
// Presentation was never called, count is null and the wait ends at once.
Routine2Ptr InspirationPresentation::WaitPresentation(PresentationVisitor& pVisitor) {
  return WaitWhile("an inspiration", [&pVisitor] {
    const ActionInspiration& inspiration = pVisitor.State<ActionInspiration>();
    return inspiration.isDue && inspiration.count && !inspiration.count->IsEmpty();
  });
}

namespace ChargePresentation {

// Drops the views of an earlier battle along with the old registry. Only the address is kept, so
// the registry must outlive its use here.
void Initialize(const ChargedValueRegistry& chargedValueRegistry) {
  StageState<Charges>() = {&chargedValueRegistry, {}};
}

void ClearChargeEffect() {
  StageState<Charges>().views.clear();
}

bool HasChargeView() {
  return !StageState<Charges>().views.empty();
}

// Cards whose primary skill is no charge type are skipped. The view is made when the routine runs,
// so the card's piece must be in the hand by then.
Routine2Ptr AddChargeEffect(const BattleCardList& entry) {
  return ParallelOver(entry, [](const BattleCardPtr& card) {
    return SkillUtils::IsChargeType(*card->Skill_Primary) ? R::Func([card] { AddChargeView(*card->Skill_Primary); })
                                                          : R::Empty();
  });
}

// An id without a view is simply ignored.
Routine2Ptr RemoveChargeEffect(const std::string& skillUqId) {
  return R::Func([skillUqId] { StageState<Charges>().views.erase(skillUqId); });
}

Routine2Ptr FlashAll(int turnCount, bool isPlayersTurn) {
  // The views belong to the player's hand, so the opponent's turn has nothing to flash.
  if (!isPlayersTurn) return R::Empty();
  return R::Lazy([turnCount] {
    const Charges& charges = StageState<Charges>();
    if (charges.views.empty()) return R::Empty();
    return ParallelOver(charges.views,
                        [&](const auto& entry) {
                          const auto& [uqId, view] = entry;
                          // The value is set first, because the check for the maximum reads it
                          // back from the view.
                          view->SetChargedValue(charges.registry->GetChargedValue(uqId, turnCount));
                          view->IsMax = charges.registry->IsMax(uqId, view->ChargedValue());
                          return view->Flash(false);
                        })
        ->EndTime(0.8f);
  });
}

// Starts the flash itself instead of returning a routine, so the caller cannot wait for it.
// Nothing happens for a skill without a view.
void ShowValue(const std::string& skillUqId, bool isKeep) {
  const auto& views = StageState<Charges>().views;
  if (const auto found = views.find(skillUqId); found != views.end()) StartStageRoutine(found->second->Flash(isKeep));
}

void ClearValue() {
  for (const auto& [uqId, view] : StageState<Charges>().views) view->HideValue_Immediately();
}

}  // namespace ChargePresentation

Routine2Ptr CursePresentation::CurseEffect(const RoutingVisitor& visitor, ModelVisitor& mVisitor) {
  if (!HasStruckCurses(visitor, mVisitor)) return R::Empty();
  // A copy, cut down to the curses of the side whose turn it is; the visitor's own list stays
  // whole. This happens at the call, while the cursed cards and their amounts are read when the
  // routine plays.
  SkillList auras = mVisitor.EntriedAura;
  std::erase_if(auras, [&](const SkillPtr& aura) {
    return aura->Type() != SkillType::CURSE || aura->Region() != mVisitor.TurnRegion;
  });
  return R::Lazy([&mVisitor, auras] {
           const bool isPlayers = mVisitor.IsPlayersTurn();
           // The sounds come 0.1 after the start and are chosen by the curse statuses that the HUD
           // holds at that moment.
           return R::Parallel({ParallelOver(CursedCards(mVisitor),
                                            [&](const std::string& card) {
                                              return Props::Hud(isPlayers).CurseEffect(
                                                  card, mVisitor.Curse.GetCurseAmount(card));
                                            }),
                               R::Then(0.1f, R::Func([isPlayers] { PlayCurseSounds(Props::Hud(isPlayers)); })),
                               BackstagePresentation::ShowAuraTextAndStatusIcon(auras, mVisitor.PlayersRegion)});
         })
      ->EndTime(0.6f);
}

Routine2Ptr CursePresentation::CurseDamage(const RoutingVisitor& visitor, ModelVisitor& mVisitor,
                                           Routine2Ptr curseCounterTask) {
  // Nothing plays once the enemy's HP is already used up by that stage of the calculation, and
  // then curseCounterTask is not played either. This is checked at the call, not when the routine
  // plays.
  if (!HasStruckCurses(visitor, mVisitor) ||
      mVisitor.CalculateHP(SkillTarget::ENEMY, DamageCalculationContext::AFTER_BURST_BARRIER) <= 0)
    return R::Empty();
  return R::Lazy([&mVisitor, curseCounterTask] {
    IBattleUI& hud = Props::Hud(mVisitor.IsPlayersTurn());
    const Routine2Ptr damage =
        R::Parallel({ParallelOver(CursedCards(mVisitor),
                                  [&](const std::string& card) {
                                    return hud.CurseDamage(card, mVisitor.Curse.GetCurseDmg_WithProtection(card));
                                  }),
                     R::Then(0.3f, hud.Hpbar().ShowCurseFX(mVisitor.TurnCount, mVisitor.Curse.GetTotalCurseDmg()))});
    // The counter follows only after the damage has been shown; it may be null.
    return R::Serial({damage->EndTime(1), OrEmpty(curseCounterTask)});
  });
}

// Each shift is planned on its own, and they play side by side.
Routine2Ptr CursePresentation::ShiftCurseEffect(ModelVisitor& mVisitor) {
  return ParallelOver(mVisitor.ShiftedCurseSkills,
                      [&](const ShiftCurseInfo& info) { return ShiftCurses(info, mVisitor.PlayersRegion); });
}

Routine2Ptr CursePresentation::RemoveCurse(const ModelVisitor& mVisitor) {
  // The curse display goes only when the registry no longer lists the placed card; while it is
  // still cursed, or when no card was placed, nothing happens.
  if (!mVisitor.Card || mVisitor.Curse.HasCursed(mVisitor.Card->UqId)) return R::Empty();
  return Props::Hud(mVisitor.IsPlayersTurn()).RemoveCurse(mVisitor.Card->UqId);
}

}  // namespace game
