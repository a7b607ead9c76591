// What is selected in a hand, and what is chosen on it: kept in the rules' registries, written into the game record,
// and told to the online opponent.
#include "game/base/text/json_node_utils.h"
#include "game/battle/board/battle_model.h"
#include "game/battle/board/game_master.h"
#include "game/battle/record/battle_records.h"
#include "game/battle/setup/battle_context.h"
#include "game/battle/setup/battle_deck.h"
#include "game/battle/skills/skill_type_extention.h"
#include "game/definitions/cards/card.h"
#include "game/services/assets/audio_manager.h"
#include "game/services/assets/sounds.h"
#include "game/stage/hud/hand_piece.h"
#include "game/stage/hud/side_hud.h"
#include "game/stage/hud/ui_view.h"
#include "game/stage/sequence/hand.h"
#include "game/stage/sequence/stage_scene.h"
#include "game/stage/sequence/stage_state.h"
#include "game/stage/shows/combo_hints.h"
#include "game/stage/shows/damage_fields.h"
#include "game/stage/shows/star_skills.h"

namespace game {
namespace {

// `write` gives the time of the choice. Without a game record nothing is told.
void RecordAndAnnounce(const GameMaster& game, HandChoice::Kind command, std::string id, int value,
                       const std::function<int(BattleRecords&)>& write) {
  // If the record does not start, `write` is not run either: the choice is neither written nor
  // announced, while what the callers do to registries and pieces goes on all the same.
  BattleRecords* records = game.services().Records.get();
  if (!records || !records->Start()) return;
  // The record is written while the choice is built, hence before the opponent hears of it, and in
  // modes other than PvP too. `id` is this function's own copy, so moving it leaves the string
  // that `write` refers to intact.
  const HandChoice choice{command, std::move(id), value, write(*records)};
  if (CurrentScene().IsGameModePvP() && CurrentScene().Announce) CurrentScene().Announce(choice);
}

void RecordSelection(const GameMaster& game, const std::string& uqid) {
  RecordAndAnnounce(game, HandChoice::SELECT_PIECE, uqid, 0,
                    [&](BattleRecords& records) { return records.SetSelectCardSituation(uqid); });
}

}  // namespace

// --- the selection

std::string BackstagePresentation::SelectedCardUqId() const {
  return selected_ ? selected_->UqId : std::string();
}

// Looks the piece up by id on each call instead of keeping a pointer. Null means either no
// selection or no such piece on the HUD, so callers test the result.
IBackStagePiece* BackstagePresentation::SelectedPiece() const {
  return selected_ ? BattleUI().GetBackStagePieceByUqID(selected_->UqId) : nullptr;
}

void BackstagePresentation::UnSelectGameFigure() {
  // The piece is found through `selected_`, so it has to be told before that is cleared; the other
  // way round it would stay marked.
  if (IBackStagePiece* piece = SelectedPiece()) piece->UnSelect();
  selected_ = nullptr;
}

// Goes over all pieces and leaves `selected_` alone. Locked pieces can be toggled without becoming
// the selection, so UnSelectGameFigure would not reach them.
void BackstagePresentation::UnSelectGameFigureEvenLocked() {
  for (PieceView* piece : BattleUI().GetPieces()) piece->UnSelectEvenLocked();
}

BattleCardPtr BackstagePresentation::SelectGameFigure(int index) {
  const BattleCardList& cards = Cards().AllEntries();
  return index >= 0 && index < std::ssize(cards) ? SelectGameFigure(cards[index]->UqId) : nullptr;
}

BattleCardPtr BackstagePresentation::SelectGameFigure(const std::string& uqid) {
  const BattleCardPtr card = GetCardByUqID(uqid);
  IBackStagePiece* piece = BattleUI().GetBackStagePieceByUqID(uqid);
  if (!card || !piece) return nullptr;
  if (piece->IsLock()) {
    const auto* open = dynamic_cast<PieceView*>(piece);
    // A locked piece is otherwise only toggled. A horoscope piece whose status choice is showing
    // still goes into the record as a selection, and the card selected before is given up;
    // `selected_` is null afterwards.
    if (open && IsHoroscope(*card->Skill_Primary) && open->HoroscopeStatusSelectVisible()) {
      RecordSelection(game_, uqid);
      UnSelectGameFigure();
    }
    piece->ToggleSelectEvenLocked();
    return nullptr;
  }
  // A second tap on the selected card changes nothing and writes no second record.
  if (uqid == SelectedCardUqId()) return nullptr;

  RecordSelection(game_, uqid);
  UnSelectGameFigure();
  UnSelectGameFigureEvenLocked();
  // Has to be set before the next two steps: SelectOnPiece dereferences it, and replayed redraw
  // targets are dropped while it is null.
  selected_ = card;
  SelectOnPiece(*piece);
  if (CurrentScene().IsGameModePlayback()) AutoSelectRedrawTargetForPlayback(game_.TurnCount);
  AudioManager::PlayAudioEvent(SE::PIECE_SELECT);
  return card;
}

// A redraw card that is selected for the first time picks its targets by itself.
void BackstagePresentation::SelectOnPiece(IBackStagePiece& piece) {
  RedrawTargetRegistry& redraws = game_.Model().Registries.RedrawTargetRegistry;
  const std::string& uqid = selected_->UqId;
  const ISkillDef& skill = *selected_->Skill_Primary;
  // `wasRegistered` is read before the registration on the next line, after which a first
  // selection could no longer be told from a later one.
  const bool isRedraw = IsRedraw(skill.Type) && redraws.IsInvokable(uqid), wasRegistered = redraws.IsRegistered(uqid);
  if (isRedraw) redraws.RegisterRedrawTarget(uqid, GetDrawOut(skill));
  const RedrawTargetRegistry::Selection chosen = isRedraw ? redraws.UpdateRedrawTarget(uqid, Cards().Slots()) : nullptr;

  const HandSlots others = GetCurrentSlotsExceptOne(Cards(), *selected_);
  piece.Select(others);
  auto* open = dynamic_cast<PieceView*>(&piece);
  if (!open) return;
  if (!isRedraw) return open->HideRedrawTargetSelectView();
  // On a return to the card the earlier choice is put back; picking anew would replace what the
  // player chose.
  wasRegistered ? open->UpdateSlotState(others, chosen) : open->AutoSelectRedrawOut(others);
}

// --- choices

void BackstagePresentation::SelectTwinChild(const std::string& selectedChildId, bool isPlayersTurn) {
  if (!selected_) return;
  // The rules learn of the child before the record, the piece, the damage field and the combo
  // hints, so whatever of these reads the registry finds the new choice.
  game_.Model().Registries.TwinSkillSelectionRegistry.RegisterSelectedTwinChild(selected_->UqId, selectedChildId);
  RecordAndAnnounce(game_, HandChoice::SELECT_TWINCHILD, selectedChildId, 0,
                    [&](BattleRecords& records) { return records.SetSelectTwinChildSituation(selectedChildId); });
  if (IBackStagePiece* piece = SelectedPiece()) piece->SelectTwinChild(selectedChildId);
  DamageFieldPresentation::OnSelectTwinChild(DamageFieldInfoKey(selected_->UqId, selectedChildId));
  if (!UIView::IsRequiredCellHighlight(isPlayersTurn)) return;
  ComboablePresentation::UpdateCellColor(selected_, true);
  ComboablePresentation::HighlightBSSkillIcons(isPlayersTurn);
}

void BackstagePresentation::SelectConsumeSoul(bool isConsume3, bool isPlayersTurn) {
  const Region region = isPlayersTurn ? game_.PlayersRegion() : game_.OpponentsRegion();
  // UpdateConsume3 both sets the choice and says whether to go on; on false nothing is recorded or
  // shown.
  if (!selected_ || !game_.Model().Registries.SoulRegistry.UpdateConsume3(region, selected_->UqId, isConsume3)) return;
  RecordAndAnnounce(game_, HandChoice::SELECT_CONSUMESOUL, {}, isConsume3,
                    [&](BattleRecords& records) { return records.SetSelectConsumeSoulSituation(isConsume3); });
  if (IBackStagePiece* piece = SelectedPiece()) piece->SelectConsumeSoul(isConsume3);
}

bool BackstagePresentation::CanSelectConsume3() const {
  // Takes at least 3: a soul of 2 gives false, 3 gives true. The game's current region is asked,
  // not the side of this hand.
  return game_.Model().Registries.SoulRegistry.CurrentSoul(game_.CurrentRegion()) > 2;
}

void BackstagePresentation::RegisterRedrawTarget(int slot, bool selected) {
  if (!selected_) return;
  // `selected` reaches only the registry; the record and the opponent get the slot alone. The
  // piece is not touched here, which is what SelectRedrawTarget adds.
  game_.Model().Registries.RedrawTargetRegistry.SetRedrawTarget(selected_->UqId, slot, selected);
  RecordAndAnnounce(game_, HandChoice::SELECT_REDRAWTARGET, {}, slot,
                    [&](BattleRecords& records) { return records.SetSelectRedrawTargetSituation(slot); });
}

void BackstagePresentation::SelectRedrawTarget(int slot, bool selected) {
  RegisterRedrawTarget(slot, selected);
  if (IBackStagePiece* piece = SelectedPiece()) piece->SelectRedrawTarget(slot);
}

void BackstagePresentation::AutoSelectRedrawTargetForPlayback(int turnCount) {
  const JsonNode& set = BattleContext::Instance().KihuPlaybackModel.GetSetRecord(turnCount);
  for (const JsonNode& target : set["s"]["alt"]["redraw"].Items()) {
    // The fallback of -1 lies outside the range checked next, so such an entry is skipped;
    // ENTRY_SIZE itself is out as well.
    const int slot = JsonNodeUtils::ToValue(target["i"], -1);
    if (slot >= 0 && slot < BackStage::ENTRY_SIZE) SelectRedrawTarget(slot, true);
  }
}

void BackstagePresentation::SelectElemental(ElementalZoneType element) {
  IBackStagePiece* piece = SelectedPiece();
  if (!piece) return;
  piece->SelectElement(element);
  game_.Model().Registries.ElementalZoneService.SelectElementalZone(piece->SkillUqIdPrimary(), element);
  RecordAndAnnounce(game_, HandChoice::SELECT_ELEMENT, {}, static_cast<int>(element),
                    [&](BattleRecords& records) { return records.SetElementSelectSituation(element); });
}

void BackstagePresentation::SelectHoroscopeStatus(HoroscopeStatus status, bool /*isPlayersTurn*/) {
  BattleModel& model = game_.Model();
  HoroscopeService& horoscope = model.Registries.HoroscopeService;
  const Region region = game_.CurrentRegion(), players = game_.PlayersRegion();
  const HoroscopeStatus before = horoscope.Status(region);
  horoscope.SetHoroscopeStatus(region, status);
  RecordAndAnnounce(game_, HandChoice::SELECT_HOROSTATUS, {}, static_cast<int>(status),
                    [&](BattleRecords& records) { return records.SetSelectHoroscopeStatusSituation(status); });
  // Compares what the registry held before and holds now, not the requested status, so a request
  // that changed nothing starts no effects. The record has been written by then in either case.
  if (horoscope.Status(region) == before) return;
  StartStageRoutine(Routine2::Parallel(
      {HoroscopePresentation::UpdateHoroscopeStatusEffectAndSelectView(region, model.SkillActivityRegistry, true),
       HoroscopePresentation::AddStatusIcon(region, players),
       HoroscopePresentation::UpdateStatusIconAndBoardEffect(region, players, model.SkillActivityRegistry,
                                                             model.SkillLocationRegistry)}));
}

}  // namespace game
