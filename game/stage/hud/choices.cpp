/*
 * Lets the player answer the questions of a hand card and pick the cards to redraw. A released
 * option runs its onAnswer, which turns the option number into a value for BackstagePresentation;
 * the Select and Update methods then move the marks. The balloons share TakeOptions, LayOut and
 * Check, and their check mark objects are the record of the choice. The redraw picker keeps a
 * state for each slot instead and mirrors it into an animator, which UpdateLayout has to supply
 * before anything can be seen.
 */
#include "game/stage/hud/choices.h"

#include <algorithm>

#include "engine/base/number_text.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/moves.h"
#include "game/battle/states/elemental_zone.h"
#include "game/battle/states/horoscope_service.h"
#include "game/services/assets/audio_manager.h"
#include "game/services/assets/render_skill_name_manager.h"
#include "game/services/assets/sounds.h"
#include "game/stage/hud/detail_popup.h"
#include "game/stage/sequence/hand.h"
#include "game/ui/widgets/icons/skill_icon_view.h"
#include "game/ui/widgets/input/kw_button.h"

namespace game {
namespace {

enum OptionSlot { CHECK_MARK, SELECTED_FRAME, SKILL_NAME, SKILL_ICON };
// OPTIONS has to stay last: option i is found in slot OPTIONS + i.
enum OverlaySlot { BODY, OPTIONS };
// Slots 0 to 3 hold the buttons over the hand, so the count text comes after them.
constexpr int REDRAW_COUNT_INFO = 4;

constexpr std::string_view CHECK_SOUND = SE::PAGING;
// Slot centres follow from the first two values: -340.5, -112.9, 114.7 and 342.3, so the hand lies
// nearly even about x = 0.
constexpr float FIRST_SLOT_X = -340.5f, SLOT_PITCH = 227.6f, SCREEN_MARGIN = 12, BELOW_OPPONENTS_PIECE = -164;
constexpr float REDRAW_STEP = 0.25f;
// The index here is the option number, both when an answer is sent and when a mark is set.
constexpr ElementalZoneType ELEMENTS[] = {ElementalZoneType::Ao, ElementalZoneType::Aka, ElementalZoneType::Midori};

float SlotX(int slot) {
  return FIRST_SLOT_X + SLOT_PITCH * static_cast<float>(slot);
}

}  // namespace

void ChoiceOptionView::SetReference() {
  auto& button = Object().GetOrAddComponent<KWButton>();
  // A touch lights the frame as a preview; leaving or releasing sets it back to match the check
  // mark.
  Keep(button.onTouch.Subscribe([this] {
    if (TakesTouches()) Slot(SELECTED_FRAME).SetActive(true);
  }));
  Keep(button.onLeave.Subscribe([this] { SetCheck(IsCheck()); }));
  // The preview is cleared before the answer goes out, and no answer goes out while there is no
  // player presentation.
  Keep(button.onRelease.Subscribe([this] {
    SetCheck(IsCheck());
    if (TakesTouches() && BackstagePresentation::PlayerBS()) onAnswer();
  }));
}

bool ChoiceOptionView::TakesTouches() const {
  return isEnabled_ && !CharaDetailView::IsShow();
}

// The check mark's active state is what IsCheck reads back through slot 0, so CHECK_MARK must
// remain the first slot.
void ChoiceOptionView::SetCheck(bool isCheck) {
  Slot(CHECK_MARK).SetActive(isCheck);
  Slot(SELECTED_FRAME).SetActive(isCheck);
}

// Disabling dims the option and stops its touches, but leaves a check on it as it was.
void ChoiceOptionView::SetOptionEnabled(bool isEnabled) {
  isEnabled_ = isEnabled;
  SetOpacity(Object(), isEnabled ? 1 : 0.4f);
}

void ChoiceOptionView::ShowSkill(const std::optional<SkillIconAssetData>& skill, const std::string& name) {
  const bool isThere = IsRealSkill(skill);
  auto& label = Slot<CanvasText>(SKILL_NAME);
  label.text = isThere ? name : "";
  if (isThere) SkillColorPicker::Standard().GetSkillNameColor(skill->Color).ApplyTo(label);
  Slot<SkillIconView>(SKILL_ICON).SetSkillIconID(isThere ? skill->AssetId : "");
}

// Appends to options_, so it is meant to run once, from SetReference. Each option keeps its own
// copy of the answer function and its number.
void ChoiceOverlay::TakeOptions(int count, std::function<void(int)> answer) {
  for (int i = 0; i < count; ++i) {
    options_.push_back(&AddTo<ChoiceOptionView>(Slot(OPTIONS + i)));
    options_.back()->onAnswer = [answer, i] { answer(i); };
  }
  Check(0, false);
}

// The body stands below its piece, or as near to that as the edges of the screen allow.
void ChoiceOverlay::LayOut(const HandChoiceInfo& info) {
  CanvasRect& body = RectOf(Slot(BODY));
  // Positions are relative to the piece, hence the piece's x is subtracted again. With a reach of
  // 300, slot 0 at -340.5 is clamped to -300 and the body moves 40.5 to the right; slot 1 at
  // -112.9 gives 0. The body must be narrower than the screen less its margins, as std::clamp
  // needs a lower bound that is not above the upper one.
  const float reach = Canvas::REFERENCE_WIDTH / 2 - SCREEN_MARGIN - body.Size().x / 2,
              piece = SlotX(info.PieceSlotIndex);
  body.SetAnchoredPosition({std::clamp(piece, -reach, reach) - piece, 0, 0});
  if (info.IsPlayBackEnemy) Rect().SetAnchoredPosition({0, BELOW_OPPONENTS_PIECE, 0});
  Check(0, false);
}

void ChoiceOverlay::Check(int index, bool withSound) {
  // This has to be asked before the marks move; afterwards the option would count as checked and
  // the sound would never play.
  if (withSound && !options_[index]->IsCheck()) AudioManager::PlayAudioEvent(CHECK_SOUND);
  for (int i = 0; i < std::ssize(options_); ++i) options_[i]->SetCheck(i == index);
}

void ConsumeSoulSelectView::SetReference() {
  TakeOptions(2, [](int option) { BackstagePresentation::Of(true).SelectConsumeSoul(option == 1, true); });
}

void ConsumeSoulSelectView::UpdateLayout(const std::optional<ConsumeSoulSelectInfo>& info) {
  if (info) LayOut(*info);
}

void ConsumeSoulSelectView::UpdateButtonEnabled() {
  const BackstagePresentation* hand = BackstagePresentation::PlayerBS();
  // Without a player presentation the second option is disabled too.
  options_[1]->SetOptionEnabled(hand && hand->CanSelectConsume3());
}

void ConsumeSoulSelectView::Select(bool isConsume3, bool withSound) {
  // The flag doubles as the option index: false is 0, true is 1. A disabled option cannot be
  // checked this way.
  if (options_[isConsume3]->Enabled()) Check(isConsume3, withSound);
}

void ElementSelectView::SetReference() {
  // UpdateSelectMark is silent, so the sound is played here, after the presentation has had its
  // chance to move the mark. A new choice is heard only if that happens within SelectElemental.
  TakeOptions(std::ssize(ELEMENTS), [this](int option) {
    BackstagePresentation::Of(true).SelectElemental(ELEMENTS[option]);
    if (options_[option]->IsCheck()) AudioManager::PlayAudioEvent(CHECK_SOUND);
  });
}

void ElementSelectView::UpdateLayout(const std::optional<ElementSelectInfo>& info) {
  if (info) LayOut(*info);
}

// An element that is not in ELEMENTS clears every mark.
void ElementSelectView::UpdateSelectMark(ElementalZoneType element) {
  for (std::size_t i = 0; i < options_.size(); ++i) options_[i]->SetCheck(ELEMENTS[i] == element);
}

void HoroscopeStatusSelectView::SetReference() {
  TakeOptions(2, [](int option) {
    BackstagePresentation::Of(true).SelectHoroscopeStatus(
        option == 0 ? HoroscopeStatus::DIURNAL : HoroscopeStatus::NOCTURNAL, true);
  });
}

void HoroscopeStatusSelectView::UpdateHoroscopeStatusInfo(const std::optional<HoroscopeStatusSelectInfo>& info) {
  if (info) LayOut(*info);
}

// NONE leaves the marks alone. The comparison gives the option index, in the same order as in
// SetReference.
void HoroscopeStatusSelectView::SelectHoroscopeStatus(HoroscopeStatus status, bool withSE) {
  if (status != HoroscopeStatus::NONE) Check(status == HoroscopeStatus::NOCTURNAL, withSE);
}

void TwinChildSelectView::SetReference() {
  // The id is looked up when the answer is given, because UpdateTwinChildInfo replaces ids_ for
  // each new question.
  TakeOptions(2, [this](int option) { BackstagePresentation::Of(true).SelectTwinChild(ids_[option], true); });
}

void TwinChildSelectView::UpdateTwinChildInfo(const std::optional<TwinChildSelectInfo>& info) {
  if (!info) return;
  LayOut(*info);
  ids_ = {info->Id_First ? info->Id_First->SkillId : "", info->Id_Second ? info->Id_Second->SkillId : ""};
  options_[0]->ShowSkill(info->Id_First, info->Name_First);
  options_[1]->ShowSkill(info->Id_Second, info->Name_Second);
}

// An unknown id changes nothing; if both children had the same id, the first option would be
// checked.
void TwinChildSelectView::SelectTwinChild(const std::string& childId) {
  const auto found = std::ranges::find(ids_, childId);
  if (found != ids_.end()) Check(static_cast<int>(found - ids_.begin()), true);
}

// --- the cards to redraw

void RedrawTargetSelectView::SetReference() {
  for (int slot = 0; slot < std::ssize(states_); ++slot)
    Keep(Slot<KWButton>(slot).onRelease.Subscribe([this, slot] { OnRelease(slot); }));
}

void RedrawTargetSelectView::OnRelease(int slot) {
  BackstagePresentation* hand = BackstagePresentation::PlayerBS();
  if (!hand || isLocked_ || CharaDetailView::IsShow() || states_[slot] == NO_CANDIDATE) return;
  // With several to choose, a full choice takes no more: at 2 of 2 a third card is ignored, while
  // a chosen one can still be given back. With a maximum of 1 the touch passes, since Check swaps
  // the cards.
  if (states_[slot] == CANDIDATE && maxCount_ > 1 && ChosenCount() == maxCount_) return;
  hand->SelectRedrawTarget(slot, states_[slot] == CANDIDATE);
}

void RedrawTargetSelectView::UpdateLayout(const std::optional<RedrawTargetSelectViewInfo>& info,
                                          Animator& pieceAnimator) {
  // Kept before anything else, as SetState and UpdateCountInfo write through it.
  pieceAnimator_ = &pieceAnimator;
  pieceAnimator.SetBool("isRedraw", info.has_value());
  pieceAnimator.SetBool("isRedrawTargetSelectVisible", true);
  maxCount_ = info ? info->MaxCount : 0;
  if (!info) return;
  pieceAnimator.SetBool("isPlaybackEnemy", info->IsPlayBackEnemy);
  pieceAnimator.SetInteger("RedrawSlot", info->PieceSlotIndex + 1);
  // Cancels the x of the piece, so that the buttons stay over the hand: for slot 0 the view moves
  // 340.5 to the right.
  Rect().SetAnchoredPosition({-SlotX(info->PieceSlotIndex), Rect().AnchoredPosition().y, 0});
  UpdateSlotState({}, nullptr);
}

// Starts the choice afresh and lifts the lock of RedrawTargetFinalize. The selected slots are
// toggled, not set, so a candidate listed twice ends up unchosen.
void RedrawTargetSelectView::UpdateSlotState(const HandSlots& candidates, const std::vector<int>* selectedSlots) {
  isLocked_ = false;
  for (int slot = 0; slot < std::ssize(states_); ++slot) SetState(slot, candidates[slot] ? CANDIDATE : NO_CANDIDATE);
  if (selectedSlots) std::ranges::for_each(*selectedSlots, [this](int slot) { ToggleSlot(slot); });
  UpdateCountInfo();
}

void RedrawTargetSelectView::Show(const HandSlots& candidates) {
  if (!pieceAnimator_) return;
  pieceAnimator_->SetBool("isRedraw", maxCount_ > 0 && std::ranges::count(candidates, true) > 0);
  pieceAnimator_->SetBool("isRedrawTargetSelectVisible", true);
}

void RedrawTargetSelectView::Hide() {
  // No candidates means that isRedraw goes off. The visibility flag goes back to true, which
  // undoes an earlier ToggleVisible.
  Show({});
}

void RedrawTargetSelectView::ToggleVisible() {
  if (pieceAnimator_)
    pieceAnimator_->SetBool("isRedrawTargetSelectVisible", !pieceAnimator_->GetBool("isRedrawTargetSelectVisible"));
}

void RedrawTargetSelectView::Select(int slot) {
  // The automatic steps were planned from the old states and would go on choosing on top of this
  // one.
  StopAutoSelectRedrawOut();
  Check(slot);
}

void RedrawTargetSelectView::SetState(int slot, SlotState state) {
  states_[slot] = state;
  // The animator counts slots from 1 and gets the enum's number: choosing slot 0 sets
  // RedrawTarget1State to 2. Reordering SlotState would change what the animator receives.
  if (pieceAnimator_) pieceAnimator_->SetInteger("RedrawTarget" + NumberText(slot + 1) + "State", state);
}

void RedrawTargetSelectView::ToggleSlot(int slot) {
  if (slot < 0 || slot >= std::ssize(states_)) return;
  SetState(slot, states_[slot] == CHOSEN ? CANDIDATE : CHOSEN);
  AudioManager::PlayAudioEvent(CHECK_SOUND);
}

// Where only one can be chosen, a new choice takes the place of the old one.
void RedrawTargetSelectView::Check(int slot) {
  // With a maximum of 1 and slot 0 chosen, checking slot 2 turns 0 back into a candidate and
  // chooses 2. Checking 0 again just gives it up.
  for (int other = 0; other < std::ssize(states_); ++other)
    if (other == slot || (maxCount_ == 1 && states_[other] == CHOSEN)) ToggleSlot(other);
  UpdateCountInfo();
}

int RedrawTargetSelectView::ChosenCount() const {
  return static_cast<int>(std::ranges::count(states_, CHOSEN));
}

void RedrawTargetSelectView::UpdateCountInfo() {
  Slot<CanvasText>(REDRAW_COUNT_INFO).text = NumberText(ChosenCount()) + "/" + NumberText(maxCount_);
  if (pieceAnimator_) pieceAnimator_->SetBool("RedrawAllSelected", ChosenCount() == maxCount_);
}

// From the last slot on, as the rules complete a choice.
Routine2Ptr RedrawTargetSelectView::ChooseTheRest(const std::function<void(int slot)>& announce) {
  // The slots are picked now, the marks change later, one step at a time; so planned picks are
  // counted in a local variable. With a maximum of 2, none chosen and candidates 0, 1 and 3, the
  // steps choose 3 and then 1.
  const Routine2Ptr steps = Routine2::Serial();
  int chosen = ChosenCount();
  for (int slot = std::ssize(states_) - 1; slot >= 0 && chosen < maxCount_; --slot) {
    if (states_[slot] != CANDIDATE) continue;
    ++chosen;
    steps->Add(Func([this, slot, announce] {
                 announce(slot);
                 Check(slot);
               })->EndTime(REDRAW_STEP));
  }
  return steps;
}

void RedrawTargetSelectView::AutoSelectRedrawOut(const HandSlots& candidates) {
  // The states must be set first, since ChooseTheRest reads them at once, although its steps begin
  // half a second later.
  UpdateSlotState(candidates, nullptr);
  StopAutoSelectRedrawOut();
  autoSelectTask_ = StartStageRoutine(Routine2::Then(0.5f, ChooseTheRest([](int slot) {
                                                       if (auto* hand = BackstagePresentation::PlayerBS())
                                                         hand->RegisterRedrawTarget(slot, true);
                                                     })));
}

void RedrawTargetSelectView::StopAutoSelectRedrawOut() {
  // The handle is emptied before the routine is stopped, so a further call does nothing.
  if (autoSelectTask_) StopStageRoutine(std::exchange(autoSelectTask_, nullptr));
}

// Completes the marks when time is up, without registering the slots with the presentation.
// Touches stay locked until the next UpdateSlotState. A picker that is off or already full needs
// no steps.
Routine2Ptr RedrawTargetSelectView::RedrawTargetFinalize() {
  StopAutoSelectRedrawOut();
  if (!pieceAnimator_ || !pieceAnimator_->GetBool("isRedraw") || ChosenCount() == maxCount_) return Routine2::Empty();
  isLocked_ = true;
  return ChooseTheRest([](int) {});
}

}  // namespace game
