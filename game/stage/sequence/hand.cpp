/*
 * Shows the cards that both sides hold and the auras that come from them. Two
 * BackstagePresentation objects, one for each side, live in the stage's state between Initialize
 * and Destroy; the static methods pick one by side and work through its HUD. The cards and their
 * slots are read from the decks of the GameMaster, so a deck must be up to date before its pieces
 * are created. Most methods return a routine for the caller to run, but some of them change the
 * HUD or the list of introduced auras already while building it.
 */
#include "game/stage/sequence/hand.h"

#include <algorithm>
#include <optional>
#include <stdexcept>

#include "game/battle/board/game_master.h"
#include "game/battle/board/stage_memory.h"
#include "game/battle/setup/battle_deck.h"
#include "game/battle/skills/skill.h"
#include "game/battle/skills/skill_type_extention.h"
#include "game/battle/skills/skill_utils.h"
#include "game/battle/states/clock_skill_watcher_registry.h"
#include "game/battle/states/stellar_stream_service.h"
#include "game/definitions/cards/card.h"
#include "game/services/assets/sounds.h"
#include "game/stage/hud/hand_piece.h"
#include "game/stage/hud/piece_status.h"
#include "game/stage/hud/side_hud.h"
#include "game/stage/hud/status_icons.h"
#include "game/stage/hud/ui_view.h"
#include "game/stage/sequence/battle_presentation.h"
#include "game/stage/sequence/chara_detail.h"
#include "game/stage/sequence/routines.h"
#include "game/stage/sequence/stage_scene.h"
#include "game/stage/sequence/stage_state.h"
#include "game/stage/shows/status_presentation.h"

namespace game {
namespace {

using R = Routine2;

// Optional, because the hands need a GameMaster and so cannot exist before Initialize.
struct Hands {
  std::optional<BackstagePresentation> player, enemy;
};

// Null if the HUD has no piece for this aura or if that piece is not a PieceView, so callers must
// test the result.
PieceView* OpenPieceOf(const Skill& aura, bool isPlayer) {
  return dynamic_cast<PieceView*>(
      BackstagePresentation::Of(isPlayer).BattleUI().GetBackStagePieceBySkillUqId(aura.UqId()));
}

// Looks in the player's HUD alone, and skips a remembered bonus whose card has no piece there.
Routine2Ptr ShowBonus(const StageMemory::HandBonus& bonus) {
  const auto* piece = dynamic_cast<PieceView*>(UIView::GetUI(true)->GetBackStagePieceByUqID(bonus.CardUqId));
  if (!piece) return R::Empty();
  return R::Parallel({piece->Status->SetATKBonus(bonus.Buff, ExpressionType::BONUS),
                      piece->Status->SetATKBonus(bonus.Debuff, ExpressionType::PENALTY),
                      piece->Status->SetATKBonus(bonus.Coercion, ExpressionType::FIXED_PENALTY)});
}

}  // namespace

// --- both hands

void BackstagePresentation::Initialize(GameMaster& game) {
  StageState<Hands>().player.emplace(game, true);
  StageState<Hands>().enemy.emplace(game, false);
}

void BackstagePresentation::Destroy() {
  StageState<Hands>().player.reset();
  StageState<Hands>().enemy.reset();
}

BackstagePresentation* BackstagePresentation::PlayerBS() {
  auto& hand = StageState<Hands>().player;
  return hand ? &*hand : nullptr;
}

BackstagePresentation* BackstagePresentation::EnemyBS() {
  auto& hand = StageState<Hands>().enemy;
  return hand ? &*hand : nullptr;
}

// For callers that cannot go on without a hand. PlayerBS() and EnemyBS() return null instead and
// suit a check.
BackstagePresentation& BackstagePresentation::Of(bool isPlayers) {
  BackstagePresentation* hand = isPlayers ? PlayerBS() : EnemyBS();
  if (!hand) throw std::logic_error("There are no hands before the battle is set up.");
  return *hand;
}

BackstagePresentation& BackstagePresentation::GetBackStage(PlayerType pType) {
  return Of(pType == PlayerType::PLAYER);
}

void BackstagePresentation::Recovery(const StageMemory& memory) {
  for (BackstagePresentation* hand : {PlayerBS(), EnemyBS()}) {
    if (!hand) return;
    const Region region = hand->isPlayers_ ? hand->game_.PlayersRegion() : hand->game_.OpponentsRegion();
    // The pieces must exist before they can be shown or given a bonus, hence the series. The
    // bonuses sit in a Lazy step because ShowBonus looks its piece up in the HUD and would find
    // none while this is being built.
    const Routine2Ptr created = hand->CreatePieces(region, hand->Cards().AllEntries());
    // Holds its own copy of the memory, since the routine can run on after the caller's object is
    // gone.
    const auto bonuses = [hand, memory] { return ParallelOver(memory.HandBonuses, ShowBonus); };
    StartStageRoutine(R::Serial({created, hand->BattleUI().ShowAllPieces(false, false, false),
                                 hand->isPlayers_ ? R::Lazy(bonuses) : R::Empty()}));
  }
}

void BackstagePresentation::CreateDetail(const BattleCardPtr& card) {
  if (card) CharaDetailPresentation::Register(card->UqId, *card);
}

IBattleUI& BackstagePresentation::BattleUI() const {
  IBattleUI* ui = UIView::GetUI(isPlayers_);
  if (!ui) throw std::logic_error("A hand has no HUD.");
  return *ui;
}

const BackStage& BackstagePresentation::Cards() const {
  return (isPlayers_ ? game_.PlayersDeck : game_.OpponentsDeck)->BackStage;
}

BattleCardPtr BackstagePresentation::GetCardByUqID(std::string_view uqid) const {
  return Cards().GetCardByUqId(uqid);
}

// --- pieces; each stands in the slot that the rules have given its card

Routine2Ptr BackstagePresentation::CreateBackStagePiece(Region region, const BattleCardPtr& card, int slot) {
  // No card, or a slot outside 0 to ENTRY_SIZE - 1, creates nothing and is not an error.
  if (!card || slot < 0 || slot >= BackStage::ENTRY_SIZE) return R::Empty();
  // Details are registered for the player's own cards only, and not in the first-play mode.
  if (isPlayers_ && !CurrentScene().IsGameModeFirstPlay()) CreateDetail(card);
  return BattleUI().AddBackStagePiece(HandCard::Of(*card, region, slot));
}

Routine2Ptr BackstagePresentation::CreatePieces(Region region, const BattleCardList& cards) {
  return ParallelOver(cards, [&](const BattleCardPtr& card) {
    return CreateBackStagePiece(region, card, Cards().GetSlotIndex(*card));
  });
}

// With `isInit` the whole hand is built from the deck and `newEntry` is ignored. Otherwise just
// the new cards are created and appear one after another.
Routine2Ptr BackstagePresentation::UpdateBackstage(Region region, const BattleCardList& newEntry, bool withAnim,
                                                   bool isInit) {
  if (isInit) {
    return R::Serial(
        {CreatePieces(region, Cards().AllEntries()), BattleUI().ShowAllPieces(withAnim, withAnim && isPlayers_, true)});
  }
  int shown = 0;
  return ParallelOver(newEntry, [&](const BattleCardPtr& card) {
    // The cards start 0.1 seconds apart: the first at 0, the third at 0.2. The lambda holds this
    // local counter by reference, so it must not be kept beyond this call.
    const float delay = 0.1f * static_cast<float>(shown++);
    return R::Serial({CreatePieces(region, {card}),
                      BattleUI().ShowPieceByCardUqId(card->UqId, withAnim, delay, isPlayers_, card->HasRichVoice)});
  });
}

void BackstagePresentation::Submit(const std::string& cardUqId) {
  BattleUI().RemoveBackStagePiece(cardUqId);
  // Clearing the selection lets CreateCursor show the cursor again.
  selected_ = nullptr;
}

Routine2Ptr BackstagePresentation::DrawOut(const std::map<int, std::string>& redrawTargets) {
  int drawn = 0;
  return ParallelOver(redrawTargets, [&](const auto& target) {
    return R::Then(0.08f * static_cast<float>(drawn++), DrawOut(target.second));
  });
}

// The HUD's draw-out, the hiding of the status panel and the clearing of the selection happen
// during the call itself. The routine that is returned only removes the piece a second later.
Routine2Ptr BackstagePresentation::DrawOut(const std::string& cardUqId) {
  BattleUI().DrawOut(cardUqId);
  for (PieceStatusView* panel : BattleUI().StatusDisplays()) {
    if (panel->UqID() == cardUqId) panel->Object().SetActive(false);
  }
  selected_ = nullptr;
  return R::Then(1, R::Func([ui = Handle<IBattleUI>(&BattleUI()), cardUqId] {
                   // The HUD may be gone after that second, so it is held by a handle and tested.
                   if (ui) ui->RemoveBackStagePiece(cardUqId);
                 }));
}

void BackstagePresentation::CreateCursor() {
  RemoveCursor();
  // The old cursor has been hidden by now, so with a selected piece none is left on screen.
  if (!selected_) BattleUI().ShowCursor();
}

void BackstagePresentation::RemoveCursor() {
  BattleUI().HideCursor();
}

// --- auras

Routine2Ptr BackstagePresentation::AddAuraEffect(PlayerType pType, const SkillPtr& aura,
                                                 const ClockSkillWatcherRegistry& watchers) {
  IBattleUI& ui = GetBackStage(pType).BattleUI();
  // Makes repeated calls harmless: an aura already on display is neither added nor sounded again.
  if (ui.IsShowingAuraEffect(*aura)) return R::Empty();
  // A composite child appears without a sound. `watchers` is held by reference until the clock
  // step has run, so it must live that long.
  return R::Parallel({aura->IsCompositeChild() ? R::Empty() : PlaySound(SE::AURA), ui.AddAuraDisplay(*aura),
                      R::Func([=, &watchers] { AddClockCountView(aura, watchers, pType == PlayerType::PLAYER); })});
}

// Introduces an aura once per UqId. It is noted as introduced while the routine is being built, so
// a second call finds it there even if the first routine has not run yet. Children of a stellar
// stream are left out.
Routine2Ptr BackstagePresentation::ShowAuraTextAndStatusIcon(PlayerType pType, const SkillPtr& aura,
                                                             Region playerRegion) {
  if (!aura || IsStellarStreamChild(*aura)) return R::Empty();
  const auto isNamesake = [&](const SkillPtr& other) { return other->UqId() == aura->UqId(); };
  if (std::ranges::any_of(AuraPresentation::IntroducedAuras(aura->Region()), isNamesake)) return R::Empty();
  AuraPresentation::AddIntroducedAura(aura);
  IBattleUI& ui = GetBackStage(pType).BattleUI();
  // The effect text appears for the player's own auras alone; the icon and the name appear for
  // both sides.
  return R::Parallel({aura->Region() == playerRegion ? ui.AddAuraEffectText(aura->SkillDef()) : R::Empty(),
                      StatusIconPresentation::AddStatusIcon(aura, playerRegion), ui.ShowAuraName(*aura)});
}

Routine2Ptr BackstagePresentation::ShowAuraTextAndStatusIcon(const SkillPtr& skill, Region playerRegion) {
  if (!skill) return R::Empty();
  // The side is worked out from the skill's region, so the caller needs to know the player's
  // region only.
  return ShowAuraTextAndStatusIcon(PlayerTypeOf(skill->Region() == playerRegion), skill, playerRegion);
}

Routine2Ptr BackstagePresentation::ShowAuraTextAndStatusIcon(const SkillList& skills, Region playerRegion) {
  return ParallelOver(skills, [&](const SkillPtr& skill) { return ShowAuraTextAndStatusIcon(skill, playerRegion); });
}

Routine2Ptr BackstagePresentation::ShowGroupingAuraTextAndStatusIcon(const std::vector<SkillList>& groups,
                                                                     Region playerRegion) {
  // The groups follow one another, each with an end time of 0.6 seconds, while the auras within a
  // group appear together.
  return SerialOver(
      groups, [&](const SkillList& group) { return ShowAuraTextAndStatusIcon(group, playerRegion)->EndTime(0.6f); });
}

Routine2Ptr BackstagePresentation::HideAuraEffect(const SkillPtr& aura) {
  // Forgetting the aura lets it be introduced again if it comes back. This happens at the call,
  // and for composite children too, although they have no display to hide.
  AuraPresentation::RemoveIntroducedAura(aura);
  return aura->IsCompositeChild() ? R::Empty() : BattleUI().HideAuraDisplay(*aura);
}

bool BackstagePresentation::IsAddedStatusIcon(PlayerType pType, const SkillPtr& skill) {
  return GetBackStage(pType).BattleUI().IconStatus().IsAdded(*skill);
}

void BackstagePresentation::AddClockCountView(const SkillPtr& aura, const ClockSkillWatcherRegistry& watchers,
                                              bool isPlayer) {
  PieceView* piece = aura && aura->IsAura() ? OpenPieceOf(*aura, isPlayer) : nullptr;
  // A count of 0 stands for three cases at once: not an aura, no piece in the hand, or no duration
  // left. None of them gets a clock.
  const int count = piece ? watchers.GetDuration(*aura) : 0;
  if (count == 0) return;
  const SkillColor color = BattlePresentation::ClockColorOf(*aura);
  // Without a known colour no clock is added.
  if (color != SkillColor::Unknown) piece->AddClockCountView(BattlePresentation::ClockTypeOf(*aura), count, color);
}

void BackstagePresentation::ChangeClockCount(const SkillPtr& aura, int count, bool isPlayer) {
  // Unlike AddClockCountView, this does not test `aura`, which must not be null. An aura without a
  // piece is skipped.
  if (PieceView* piece = OpenPieceOf(*aura, isPlayer)) piece->ChangeClockCount(count);
}

// --- attack modifiers

Routine2Ptr BackstagePresentation::BackStageBuff(const BuffRegistry& buff, bool includeClockBombBuff) {
  return BattleUI().SetATKBonus(buff, ExpressionType::BONUS, includeClockBombBuff);
}

Routine2Ptr BackstagePresentation::BackStageDeBuff(const BuffRegistry& buff) {
  // Penalties include clock bombs in any case, while BackStageBuff leaves that choice to its
  // caller.
  return BattleUI().SetATKBonus(buff, ExpressionType::PENALTY, true);
}

Routine2Ptr BackstagePresentation::BackStageCoercion(const BuffRegistry& buff) {
  return BattleUI().SetCoercion(buff, ExpressionType::FIXED_PENALTY);
}

}  // namespace game
