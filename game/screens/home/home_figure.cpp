/*
 * Shows one card's figure at a time and turns touches into a voice, a long tap or a change of
 * card. OnPointer records the touch, OnUpdate lets the figure follow the finger and measures the
 * press, and a finished drag leads to StartSliding, which runs Slide as the one routine that
 * changes the current card. pressedFor_ and draggedTo_ hold a value only while a press or a drag
 * is still open, so clearing them is how one gesture rules out another.
 */
#include "game/screens/home/home_figure.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/canvas/animator.h"
#include "engine/canvas/canvas_rect.h"
#include "engine/canvas/ui_container.h"
#include "engine/run/loop_state.h"
#include "engine/run/time.h"
#include "game/base/view/layout_utils.h"
#include "game/services/app/user_prefs.h"
#include "game/services/assets/asset_bundle_manager.h"
#include "game/services/assets/audio_utils.h"
#include "game/services/assets/sounds.h"
#include "game/services/server/api_clock.h"
#include "game/ui/widgets/canvas/material_image.h"

namespace game {
namespace {

using Kind = PointerEvent::Kind;

constexpr float LONG_PRESS_SECONDS = 0.4f, SLIDE_SECONDS = 0.25f;
// Measured in screen pixels, unlike the two below: Drag divides by MIN_SCALE before it compares
// with SWITCH_WAY. At a scale of 2, 200 pixels make 100 and the figure returns, while 300 make 150
// and the card changes.
constexpr float DRAG_PIXELS = 50;              // from which a touch is a drag
constexpr float SWITCH_WAY = 120, EDGE = 950;  // on the design sheet

struct Greeting {
  bool isFirst = true;  // since the program started
};

}  // namespace

SceneObject& HomeFigure::Figure() const {
  return *Object().GetComponent<UIContainer>()->GetObject("Figure");
}

void HomeFigure::UpdateCards(MetaCards cards) {
  cards_ = std::move(cards);
  const std::string favorite = UserPrefs::GetFavoriteCardUqId();
  const auto found = std::ranges::find_if(cards_, [&favorite](const MetaCard& card) { return card->UqId == favorite; });
  const bool isFirst = std::exchange(LoopState<Greeting>().isFirst, false);
  // One place before the wanted card, because the slide below steps forward by 1: a favourite at
  // index 3 gives 2, and none found gives -1, which leads to the first card.
  current_ = found == cards_.end() ? -1 : static_cast<int>(found - cards_.begin()) - 1;
  // A hidden figure makes Slide skip the way out, so the new one comes in at once.
  Figure().SetActive(false);
  std::vector<std::string> pictures;
  for (const MetaCard& card : cards_) pictures.push_back("chara/512/" + card->AssetId);
  pictures_ = AssetBundleManager::HoldAll(std::move(pictures));
  StartSliding(1, isFirst || found == cards_.end());
}

// Switching it on plays nothing. LoadAndPlayVoice reads the flag again just before playing, so a
// bank that is still loading stays silent once the voice is off.
void HomeFigure::SetVoiceEnabled(bool isEnabled) {
  isVoiceEnabled_ = isEnabled;
  if (!isEnabled && Object().ActiveInHierarchy()) StartRoutine(AudioUtils::StopVoice());
}

void HomeFigure::OnDestroy() {
  for (const std::string& voiceId : loadedVoiceIds_) AudioUtils::UnloadMainVoiceBank(voiceId);
}

// --- touches

bool HomeFigure::Takes(Kind kind) const {
  return kind == Kind::DOWN || kind == Kind::UP || kind == Kind::BEGIN_DRAG || kind == Kind::DRAG ||
         kind == Kind::END_DRAG;
}

void HomeFigure::OnPointer(const PointerEvent& event) {
  if (event.kind == Kind::DOWN) {
    pressedFor_ = 0;
    isMoving_ = false;
  } else if (event.kind == Kind::UP) {
    // A value still here means that neither a drag nor a long press has used up the touch, so it
    // was a tap.
    if (std::exchange(pressedFor_, std::nullopt) && !isSliding_) StartVoice();
  } else {
    isMoving_ = true;
    Drag(event);
  }
}

void HomeFigure::Drag(const PointerEvent& event) {
  const float pixels = event.position.x - event.pressPosition.x;
  // Once the figure follows the finger it keeps doing so, even when the finger comes back within
  // the limit.
  if (!draggedTo_ && std::abs(pixels) <= DRAG_PIXELS) return;
  pressedFor_.reset();
  if (isSliding_ || cards_.size() < 2) return;
  const float way = pixels / LayoutUtils::MIN_SCALE;
  draggedTo_ = way;
  if (event.kind != Kind::END_DRAG) return;

  const bool switches = std::abs(way) > SWITCH_WAY;
  if (switches) AudioManager::PlayAudioEvent(SE::PAGING);
  // Dragging left brings the next card, dragging right the one before, and 0 lets the same figure
  // slide back to the middle.
  StartSliding(!switches ? 0 : way < 0 ? 1 : -1, true);
}

void HomeFigure::OnUpdate() {
  if (draggedTo_) {
    CanvasRect& figure = RectOf(Figure());
    figure.SetAnchoredPosition({(figure.AnchoredPosition().x + *draggedTo_) / 2, 0, 0});
  }
  if (!pressedFor_ || (*pressedFor_ += GameTime().DeltaTime()) <= LONG_PRESS_SECONDS) return;
  // Cleared before the call, so the long tap comes once and lifting the finger afterwards starts
  // no voice.
  pressedFor_.reset();
  if (onLongTap && !isMoving_) onLongTap();  // a slow swipe is none
}

// --- changing the figure

void HomeFigure::StartSliding(int direction, bool withVoice) {
  if (cards_.empty()) return;
  // Otherwise OnUpdate would go on pulling the figure towards the finger while Slide moves it.
  draggedTo_.reset();
  StopRoutine(sliding_);
  sliding_ = StartRoutine(Slide(direction, withVoice));
}

Steps HomeFigure::Slide(int direction, bool withVoice) {
  isSliding_ = true;
  if (const auto pictures = pictures_; pictures->keepWaiting()) co_yield pictures;  // nobody slides in unseen
  const int count = static_cast<int>(cards_.size());
  // Adding count keeps the remainder from going negative: of 5 cards, going back from 0 gives (0 -
  // 1 + 5) % 5 = 4.
  current_ = (current_ + direction + count) % count;
  const MetaCard card = cards_[static_cast<std::size_t>(current_)];
  UserPrefs::SaveFavoriteCardUqId(card->UqId);

  Animator& effects = *Object().GetComponent<Animator>();
  if (direction != 0) {
    AudioManager::PlayAudioEvent(SE::TOP_SUMMON);
    effects.SetInteger("NextTribe", static_cast<int>(card->Tribe));
    effects.SetTrigger(direction > 0 ? "Left" : "Right");
  }

  CanvasRect& figure = RectOf(Figure());
  const float from = figure.AnchoredPosition().x, to = static_cast<float>(-direction) * EDGE;
  for (float elapsed = 0; Figure().ActiveSelf() && elapsed < SLIDE_SECONDS; elapsed += GameTime().DeltaTime()) {
    const float share = elapsed / SLIDE_SECONDS;
    // Fast at first, then slowing: half the time covers 0.5 * 1.5 = 0.75 of the way.
    figure.SetAnchoredPosition({from + (to - from) * share * (2 - share), 0, 0});
    co_yield NEXT_FRAME;
  }
  figure.SetAnchoredPosition({});

  // A direction of 0 ends here with the same card, and plays no voice even if withVoice is set.
  if (direction != 0) {
    StartRoutine(AudioUtils::StopVoice());
    Figure().SetActive(false);  // its entrance begins anew
    Figure().SetActive(true);
    effects.SetInteger("Tribe", static_cast<int>(card->Tribe));
    Figure().GetComponentInChildren<MaterialImage>()->Load("chara/512/" + card->AssetId, card->AssetId);
    if (withVoice) StartVoice();
  }
  isSliding_ = false;
}

// --- its voice

void HomeFigure::StartVoice() {
  if (current_ < 0 || cards_.empty()) return;
  const MetaCardModel& card = *cards_[static_cast<std::size_t>(current_)];
  if (card.CharacterVoice.empty() || !card.VoiceEnabled(APIClock::Now())) return;
  StopRoutine(voice_);
  voice_ = StartRoutine(LoadAndPlayVoice(card.CharacterVoice, card.IntroVoiceNum));
}

Steps HomeFigure::LoadAndPlayVoice(std::string voiceId, int voiceCount) {
  if (!loadedVoiceIds_.contains(voiceId)) {
    const auto bank = AudioUtils::LoadMainVoiceBank(voiceId);
    co_yield bank;
    // The id is not entered after a failure, so the next tap tries to load the bank again.
    if (bank->HasError()) co_return;
    loadedVoiceIds_.insert(voiceId);
  }
  co_yield AudioUtils::StopVoice();
  if (isVoiceEnabled_)
    voiceCount > 1 ? AudioUtils::PlayRandomMainVoice(voiceId, voiceCount) : AudioUtils::PlayMainVoice(voiceId);
}

}  // namespace game
