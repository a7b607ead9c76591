/*
 * Runs the pieces of both hands, mostly by setting parameters on each piece's animator. SetPiece
 * fills a slot: it stores the ids, resets what the card before left behind, and then applies the
 * new card. Show plays the entry, and Remove empties the slot. On the player's side a tap goes
 * through RequestSelection to the hand, and the selected signal tells the listeners; Select and
 * UnSelect then switch the visible state. The overlays for twin, soul, redraw, element and
 * horoscope choices are separate views that PieceView forwards to. Whether selection is allowed is
 * one flag shared by the stage's pieces.
 */
#include "game/stage/hud/hand_piece.h"

#include "game/base/numbers/legacy_random.h"
#include "game/battle/states/twin_skill_selection.h"
#include "game/definitions/cards/card.h"
#include "game/services/assets/audio_utils.h"
#include "game/stage/hud/choices.h"
#include "game/stage/hud/count_view.h"
#include "game/stage/hud/detail_popup.h"
#include "game/stage/hud/piece_status.h"
#include "game/stage/hud/talk.h"
#include "game/stage/hud/ui_view.h"
#include "game/stage/sequence/chara_detail.h"
#include "game/stage/sequence/hand.h"
#include "game/stage/sequence/stage_scene.h"
#include "game/stage/shows/combo_hints.h"
#include "game/stage/shows/confusion.h"
#include "game/stage/shows/hand_effects.h"
#include "game/stage/shows/side_counters.h"
#include "game/stage/shows/star_skills.h"
#include "game/ui/widgets/canvas/template_parts.h"
#include "game/ui/widgets/input/kw_button.h"

namespace game {
namespace {

// Indices for Slot() on the player's piece. SOUL_OVERLAY jumps to 11 and the rest count on from
// there, so BUTTON is 16. Inserting or moving a name shifts the ones after it away from their
// nodes.
enum PieceSlot {
  PICTURE,
  CURSE_MARK,
  CHARGE_VALUE,
  CONFUSION_STOP,
  CURSE_DAMAGE,
  CLOCK_POSITION,
  SENKI_EFFECT,
  TWIN_OVERLAY,
  SOUL_OVERLAY = 11,
  REDRAW_OVERLAY,
  ELEMENT_OVERLAY,
  HOROSCOPE_EFFECT,
  HOROSCOPE_OVERLAY,
  BUTTON
};
// The opponent's piece has its own numbering: 0 is its curse mark, while 0 on the player's piece
// is the picture.
constexpr int ENEMY_CURSE_MARK = 0;

// These fold and unfold together when the selected piece is tapped again. ClearEffect and Select
// set them back to true, so a fold does not outlast the selection.
constexpr std::string_view FOLDING_OVERLAYS[] = {"isTwinSelectVisible", "isConsumeSoulSelectVisible",
                                                 "isTransSelectVisible"};
// Kept apart from the folding overlays because its value also depends on
// HoroscopePresentation::NeedUI.
constexpr std::string_view HOROSCOPE_VISIBLE = "isHoroscopeStatusSelectVisible";
constexpr std::string_view FIRST_PLAY_HERO = "g809b";

struct Selecting {
  bool isAllowed = false;
};

}  // namespace

// --- both sides

void IBackStagePiece::SetPiece(const HandCard& card) {
  // The region must be stored before Reset, which derives the animator's "Base" from it. Reset is
  // virtual, so for the player's piece the call also clears the selection and the overlays.
  region_ = card.region;
  cardUqId_ = card.uqid;
  skillUqIdPrimary_ = card.skillUqId_primary;
  Reset();
  Object().SetActive(true);
}

void IBackStagePiece::Reset() {
  GetAnimator().SetBool("isShow", false);
  GetAnimator().SetBool("isPopup", false);
  GetAnimator().ResetTrigger("DrawOut");
  GetAnimator().SetInteger("Base", static_cast<int>(region_) - 1);
  ClearEffect();
}

void IBackStagePiece::ClearEffect() {
  if (curseDisplay_) curseDisplay_->Reset();
  for (const char* mark : {"isLock", "isAura", "isConfused", "isCurse"}) GetAnimator().SetBool(mark, false);
}

void IBackStagePiece::DrawOut() {
  GetAnimator().SetTrigger("DrawOut");
}

// The lock holds even without its icon: isLock_ is what RequestSelection tests, and useIcon only
// decides what is seen.
void IBackStagePiece::Lock(bool useIcon) {
  isLock_ = true;
  GetAnimator().SetBool("isLock", useIcon);
}

void IBackStagePiece::UnLock() {
  isLock_ = false;
  GetAnimator().SetBool("isLock", false);
}

bool IBackStagePiece::IsShowingAura() const {
  return GetAnimator().GetBool("isAura");
}

void IBackStagePiece::ShowAura() {
  if (IsShown()) GetAnimator().SetBool("isAura", true);
}

void IBackStagePiece::HideAura() {
  GetAnimator().SetBool("isAura", false);
}

bool IBackStagePiece::IsConfused() const {
  return GetAnimator().GetBool("isConfused");
}

Routine2Ptr IBackStagePiece::Confuse() {
  return Func([this] { GetAnimator().SetBool("isConfused", true); });
}

void IBackStagePiece::ClearConfusion() {
  GetAnimator().SetBool("isConfused", false);
}

void IBackStagePiece::ShowCurse() {
  if (IsShown()) GetAnimator().SetBool("isCurse", true);
}

void IBackStagePiece::HideCurse() {
  GetAnimator().SetBool("isCurse", false);
}

Routine2Ptr IBackStagePiece::ShowCurseAmount(SceneObject& mark, bool isMini, int curseAmount) {
  // The mark and isMini count only for the first curse; later calls reuse the display, which
  // remembers the amount it has to compare with.
  if (!curseDisplay_) curseDisplay_ = std::make_shared<game::CurseDisplay>(mark, isMini);
  ShowCurse();
  return curseDisplay_->DoEffect(*this, curseAmount);
}

// --- the opponent's

Routine2Ptr EnemyPieceView::Show(float delay, bool reqPopupAnim, bool, bool) {
  const Routine2Ptr appear =
      Func([this, reqPopupAnim] { GetAnimator().SetBool(reqPopupAnim ? "isPopup" : "isShow", true); });
  // Only the popup waits for the delay; the plain appearance starts at once. The two unnamed
  // flags, for sound and voice, have no effect on this side.
  return Routine2::Then(reqPopupAnim ? delay : 0, appear->EndTime(0.4f));
}

Routine2Ptr EnemyPieceView::Curse(int curseAmount) {
  return ShowCurseAmount(Slot(ENEMY_CURSE_MARK), true, curseAmount);
}

Routine2Ptr EnemyPieceView::RemoveCurse() {
  // Dropping the display makes the next curse start from 0 again, as NEW. A mark still in flight
  // keeps the old display alive and may hide the curse when it lands.
  return Func([this] { curseDisplay_ = nullptr; });
}

// --- the player's

bool PieceView::CanSelect() {
  return StageState<Selecting>().isAllowed && !StampUIView::IsShow();
}

void PieceView::SetCanSelect(bool canSelect) {
  StageState<Selecting>().isAllowed = canSelect;
}

// Fills the handles to the overlay views. SetPiece, Reset and ClearEffect use them without a test,
// so this has to run before any of those.
void PieceView::SetReference() {
  twin_ = &AddTo<TwinChildSelectView>(Slot(TWIN_OVERLAY));
  soul_ = &AddTo<ConsumeSoulSelectView>(Slot(SOUL_OVERLAY));
  redraw_ = &AddTo<RedrawTargetSelectView>(Slot(REDRAW_OVERLAY));
  element_ = &AddTo<ElementSelectView>(Slot(ELEMENT_OVERLAY));
  horoscope_ = &AddTo<HoroscopeStatusSelectView>(Slot(HOROSCOPE_OVERLAY));
  Slot<ConfusedSubmit>(CONFUSION_STOP);
  auto& button = Slot<KWButton>(BUTTON);
  Keep(button.onClick.Subscribe([this] { OnClick(); }));
  Keep(button.onPress.Subscribe([this] { OnPress(); }));
  OnAnimationEvents([this](const std::string& event) { OnAnimationEvent(event); });
}

// Events of the animation clips arrive here by name. Two of them steer the animator; any other
// name is played as a sound, but only if Show was asked for sound effects.
void PieceView::OnAnimationEvent(const std::string& event) {
  if (event == "ResetRandom")
    GetAnimator().SetInteger("Variation", LegacyRandom().Next(3));
  else if (event == "damage_heavy")
    GetAnimator().SetTrigger(event);
  else if (withSE_)
    AudioManager::PlayAudioEvent(event);
}

void PieceView::SetPiece(const HandCard& card) {
  assetId_ = card.assetID;
  voiceId_ = card.voiceID;
  skillIdPrimary_ = card.skillID_primary ? card.skillID_primary->SkillId : "NullSkillDef";
  // The picture is loaded separately, and BuildTumbnail makes the image opaque again once it has
  // arrived.
  Slot<CanvasImage>(PICTURE).color.a = 0;  // not the face of the card before
  // This call ends in ClearEffect, which sets the question flags to false. The flags and overlay
  // views below must therefore be set after it, or the new card would lose its choices.
  IBackStagePiece::SetPiece(card);

  Animator& animator = GetAnimator();
  animator.SetInteger("Tribe", static_cast<int>(card.tribe));
  // A leader who is also a helper counts as a leader: 2 for the leader, 1 for a helper, 0 for the
  // others.
  animator.SetInteger("Crown", card.isLeader ? 2 : card.isHelper ? 1 : 0);
  animator.SetBool("isHeaven", UIView::GetUI(true) && UIView::GetUI(true)->GetAnimator().GetBool("isHeaven"));
  animator.SetBool("isTwin", card.twinSkillInfo.has_value());
  animator.SetBool("isSoul", card.consumeSoulInfo.has_value());
  animator.SetBool("isTrans", card.elementSelectInfo.has_value());
  animator.SetBool("isHoroscopeStatusSelect", card.horoscopeStatusSelectInfo.has_value());
  twin_->UpdateTwinChildInfo(card.twinSkillInfo);
  soul_->UpdateLayout(card.consumeSoulInfo);
  redraw_->UpdateLayout(card.redrawTargetSelectViewInfo, animator);
  element_->UpdateLayout(card.elementSelectInfo);
  horoscope_->UpdateHoroscopeStatusInfo(card.horoscopeStatusSelectInfo);
}

void PieceView::Remove() {
  redraw_->StopAutoSelectRedrawOut();
  IBackStagePiece::Remove();
  if (Status) Status->Object().SetActive(false);
}

void PieceView::Reset() {
  GetAnimator().SetBool("isSelected", false);
  UnSelectEvenLocked();
  IBackStagePiece::Reset();
}

// Returns the piece to a state without questions, marks or charge. The question flags go to false
// but the visibility flags to true, so the overlays of the next card start unfolded. The count
// view is kept inactive for AddClockCountView to use again.
void PieceView::ClearEffect() {
  IBackStagePiece::ClearEffect();
  Animator& animator = GetAnimator();
  for (const char* question : {"isTwin", "isSoul", "isTrans", "isHoroscopeStatusSelect"})
    animator.SetBool(question, false);
  for (const std::string_view overlay : FOLDING_OVERLAYS) animator.SetBool(overlay, true);
  animator.SetBool(HOROSCOPE_VISIBLE, true);
  HideCharge();
  HideSenki();
  HideHoroscopeStatus();
  SetSoulAmount(0);
  SoulCounterPresentation::SetDecreaseSoulAmount(0);
  redraw_->Hide();
  if (countView_) {
    countView_->Remove();
    countView_->Object().SetActive(false);
  }
}

Routine2Ptr PieceView::BuildTumbnail() {
  return LoadCharaPicture(assetId_, "piece", [self = Handle<PieceView>(this), assetId = assetId_](auto picture) {
    // The slot may have received another card while the picture was loading. Comparing the asset
    // ids keeps a late picture of the old card off the new one.
    if (!self || self->assetId_ != assetId) return;
    auto& image = self->Slot<CanvasImage>(PICTURE);
    image.sprite = WholeSprite(std::move(picture));
    image.color.a = 1;
  });
}

Routine2Ptr PieceView::Show(float delay, bool, bool withSE, bool withVoice) {
  const Routine2Ptr appear = Func([this, withSE, withVoice] {
    GetAnimator().SetBool("isShow", true);
    // Stored when the piece appears, because the sounds come later, through OnAnimationEvent.
    withSE_ = withSE;
    // In the first play this card has a sound event of its own, which replaces the usual voice
    // even if withVoice is false.
    if (CurrentScene().IsGameModeFirstPlay() && assetId_ == FIRST_PLAY_HERO)
      AudioManager::PlayAudioEvent("g809b_onDeck2");
    else if (withVoice && !voiceId_.empty())
      AudioUtils::PlayBattleVoice(voiceId_, "onDeck");
  });
  const Routine2Ptr panel = Func([this] {
    if (Status) Status->Object().SetActive(IsShown());
  });
  return Routine2::Then(delay, Routine2::Parallel(appear, Routine2::Then(0.7f, panel))->EndTime(1.3f));
}

Routine2Ptr PieceView::Win() {
  if (IsShown()) GetAnimator().SetTrigger("Win");
  // The wait is the same for an empty slot, so a sequence that plays this keeps its timing.
  return Routine2::Wait(1.6f);
}

Routine2Ptr PieceView::Lose() {
  if (IsShown()) GetAnimator().SetTrigger("Lose");
  return Routine2::Wait(4);
}

// --- selection

Subscription PieceView::AddSelectedCallback(std::function<void(PieceView&)> callback) {
  return selected_.Subscribe(std::move(callback));
}

void PieceView::OnClick() {
  const BackstagePresentation* hand = BackstagePresentation::PlayerBS();
  // The first tap on a piece asks for selection. A tap on the piece that is already selected folds
  // or unfolds its overlays instead.
  if (!hand || hand->SelectedCardUqId() != cardUqId_) return RequestSelection();
  for (const std::string_view overlay : FOLDING_OVERLAYS) Toggle(overlay);
  redraw_->ToggleVisible();
  if (HoroscopePresentation::NeedUI(region_)) Toggle(HOROSCOPE_VISIBLE);
}

void PieceView::OnPress() {
  CharaDetailPresentation::Show(cardUqId_);
  RequestSelection();
}

void PieceView::RequestSelection() {
  BackstagePresentation* hand = BackstagePresentation::PlayerBS();
  // SelectGameFigure is not called while selection is off. A locked piece does reach it, but stops
  // at the next line, before the cell colours, the confusion and the listeners are updated.
  const BattleCardPtr card = hand && CanSelect() ? hand->SelectGameFigure(cardUqId_) : nullptr;
  if (!card || IsLock()) return;
  ComboablePresentation::UpdateCellColor(card, true);
  ConfusePresentation::Update(cardUqId_);
  selected_.Raise(*this);
}

void PieceView::Toggle(std::string_view parameter) {
  GetAnimator().SetBool(parameter, !GetAnimator().GetBool(parameter));
}

void PieceView::Select(const HandSlots& currentSlots) {
  ChargePresentation::ShowValue(skillUqIdPrimary_, true);
  if (IBattleUI* hud = UIView::GetUI(true)) hud->HideCursor();
  Animator& animator = GetAnimator();
  animator.SetBool("isSelected", true);
  animator.SetBool("isSelectedEvenLocked", true);
  for (const std::string_view overlay : FOLDING_OVERLAYS) animator.SetBool(overlay, true);
  // Switches off the element question that SetPiece may have turned on. Nothing here turns it on
  // again; that takes a new SetPiece.
  if (!ElementPresentation::IsActivated()) animator.SetBool("isTrans", false);
  // A confused card previews no soul cost, whatever amount was chosen.
  SoulCounterPresentation::SetDecreaseSoulAmount(IsConfused() ? 0 : soulAmount_);
  if (IsSoul()) soul_->UpdateButtonEnabled();
  redraw_->Show(currentSlots);
  animator.SetBool(HOROSCOPE_VISIBLE, HoroscopePresentation::NeedUI(region_));
}

// Undoes Select and also stops what runs on its own during a selection: the confusion roulette and
// the automatic redraw choice.
void PieceView::UnSelect() {
  ConfusePresentation::StopRoulette();
  ChargePresentation::ClearValue();
  HideCharge();
  GetAnimator().SetBool("isSelected", false);
  UnSelectEvenLocked();
  SoulCounterPresentation::SetDecreaseSoulAmount(0);
  redraw_->StopAutoSelectRedrawOut();
}

void PieceView::ToggleSelectEvenLocked() {
  // While the character detail is open the piece keeps its state.
  if (CharaDetailView::IsShow()) return;
  Toggle("isSelectedEvenLocked");
  GetAnimator().SetBool(HOROSCOPE_VISIBLE, HoroscopePresentation::NeedUI(region_));
}

void PieceView::UnSelectEvenLocked() {
  GetAnimator().SetBool("isSelectedEvenLocked", false);
}

void PieceView::SelectTwinChild(const std::string& selectedChildId) {
  twin_->SelectTwinChild(selectedChildId);
}

void PieceView::SelectConsumeSoul(bool isConsume3) {
  SetSoulAmount(isConsume3 ? 3 : 1);
  SoulCounterPresentation::SetDecreaseSoulAmount(soulAmount_);
}

void PieceView::SetSoulAmount(int amount) {
  // Only 0, 1 and 3 are stored: -1 becomes 0, 2 becomes 3. Select on the overlay needs the
  // selected state as well, so it is read from the animator.
  soulAmount_ = amount > 1 ? 3 : std::max(amount, 0);
  GetAnimator().SetInteger("SoulAmount", soulAmount_);
  soul_->Select(amount > 1, GetAnimator().GetBool("isSelected"));
}

void PieceView::SelectRedrawTarget(int slot) {
  redraw_->Select(slot);
}

void PieceView::SelectElement(ElementalZoneType element) {
  element_->UpdateSelectMark(element);
}

void PieceView::SelectHoroscopeStatus(HoroscopeStatus status, bool withSE) {
  horoscope_->SelectHoroscopeStatus(status, withSE);
}

void PieceView::UpdateSlotState(const HandSlots& currentSlots, const std::vector<int>* selectedSlots) {
  redraw_->UpdateSlotState(currentSlots, selectedSlots);
}

void PieceView::HideRedrawTargetSelectView() {
  redraw_->Hide();
}

void PieceView::AutoSelectRedrawOut(const HandSlots& currentSlots) {
  redraw_->AutoSelectRedrawOut(currentSlots);
}

Routine2Ptr PieceView::RedrawTargetFinalize() {
  return redraw_->RedrawTargetFinalize();
}

bool PieceView::IsSoul() const {
  return GetAnimator().GetBool("isSoul");
}

bool PieceView::IsTwin() const {
  return GetAnimator().GetBool("isTwin");
}

bool PieceView::HoroscopeStatusSelectVisible() const {
  return GetAnimator().GetBool(HOROSCOPE_VISIBLE);
}

std::string PieceView::SelectedTwinSkillId() const {
  return twin_->SelectedSkillId();
}

// Works on the card selected in the hand, which need not be the card of this piece. With nothing
// selected it falls back on this piece's own primary skill id.
std::string PieceView::GetAlternaTurnSkillChildId(int turnCount) const {
  const BackstagePresentation* hand = BackstagePresentation::PlayerBS();
  if (!hand || !hand->HasSelectedFigure()) return skillIdPrimary_;
  return ToExpectedAlternTurnSkillChild(hand->SelectedCard()->Skill_Primary, turnCount)->Id;
}

// --- effects

Routine2Ptr PieceView::Confuse() {
  return Routine2::Then(0.7f, IBackStagePiece::Confuse());
}

// The player's mark changes at once, whenever the routine is played.
Routine2Ptr PieceView::Curse(int curseAmount) {
  // Plays the routine to its end inside this call, so it must not contain a wait that depends on
  // later frames. What is returned is only a pause of one frame.
  for (const Routine2Ptr change = ShowCurseAmount(Slot(CURSE_MARK), false, curseAmount); change->MoveNext();) {
  }
  return Routine2::WaitOneFrame();
}

Routine2Ptr PieceView::CurseDamage(const Decimal& curseDamage) {
  Slot<RichTextCountAnimation>(CURSE_DAMAGE).SetValue(curseDamage.ToDouble());
  // The number is written at the call, but whether to play the trigger is decided when the routine
  // runs, as the curse status may have changed by then. A curse that has just dropped shows no
  // damage.
  return Lazy([this] {
    if (!curseDisplay_ || !curseDisplay_->IsShowDamage() || !IsShown()) return Routine2::Empty();
    return Func([this] { GetAnimator().SetTrigger("CurseDamage"); })->EndTime(1.4f);
  });
}

Routine2Ptr PieceView::RemoveCurse() {
  // Unlike the opponent's piece, this one keeps its display and the amount in it; Reset is what
  // sets that back to 0.
  return Func([this] { HideCurse(); });
}

void PieceView::ShowSenki(Senki senki) {
  GetAnimator().SetInteger("SenkiType", static_cast<int>(senki));
}

void PieceView::HideSenki() {
  GetAnimator().SetInteger("SenkiType", 0);
}

void PieceView::ShowHoroscopeStatus(HoroscopeStatus status) {
  GetAnimator().SetInteger("HoroscopeStatus", static_cast<int>(status));
}

void PieceView::HideHoroscopeStatus() {
  GetAnimator().SetInteger("HoroscopeStatus", 0);
}

RichTextCountAnimation& PieceView::ChargeValue() const {
  return Slot<RichTextCountAnimation>(CHARGE_VALUE);
}

// The template lists two colours for each gradient, and the words that stand before the number.
ChargeView::Style PieceView::ChargeViewStyle(ChargeViewType type) const {
  struct Look {
    int gradient, icon;
  };
  // One entry for each ChargeViewType, in the order of the enum, so a new type needs an entry at
  // the same place. Poison has {3, 3}: colours 6 and 7, string 3. Bolied has {5, 6}: colours 10
  // and 11, string 6.
  constexpr Look LOOKS[] = {{0, 0}, {0, 0}, {1, 1}, {1, 1}, {2, 2}, {3, 3}, {0, 4}, {0, 4}, {5, 6}, {4, 5}, {2, 7}};
  const Look& look = LOOKS[static_cast<std::size_t>(type)];
  using enum RichTextCountAnimation::DATATYPE;
  return {ColorAt(look.gradient * 2), ColorAt(look.gradient * 2 + 1),
          type == ChargeViewType::Buff || UsePercent(type) ? FLOAT : INT, StringAt(look.icon)};
}

void PieceView::ShowCharge(bool isMax) {
  GetAnimator().SetBool(isMax ? "isChargeMax" : "isCharge", true);
}

void PieceView::HideCharge() {
  GetAnimator().SetBool("isCharge", false);
  GetAnimator().SetBool("isChargeMax", false);
}

void PieceView::SetChargeValue(const Decimal& value) {
  // Segment 2 is the number in the label that ChargeView::Initialize lays out.
  ChargeValue().SetBoth(2, value.ToDouble());
  ChargeValue().Refresh();
}

void PieceView::AddClockCountView(ClockViewType clockType, int turn, SkillColor color) {
  // Created at the first use and then kept. ClearEffect leaves it inactive, which is why it is
  // activated again below before it gets its new properties.
  if (!countView_) countView_ = CountView::CreateOwn(Slot(CLOCK_POSITION));
  if (!countView_) return;
  countView_->Object().SetActive(true);
  countView_->SetProperty({.clockType = clockType, .turn = turn, .color = color});
  countView_->Show();
}

void PieceView::ChangeClockCount(int count) {
  if (countView_) countView_->ChangeCount(count);
}

}  // namespace game
