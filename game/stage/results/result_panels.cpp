/*
 * Holds what the result screens share: the base of their panels, the header, the background with
 * its frame, the button bar and the tap counter. A touch on the background raises the counter, and
 * routines that wait or can be skipped compare it with the value they started from. Panels are
 * slid in by their animator, whose end events release the routine that waits for the move, while
 * the background fits its frame to the panel's content. ShowResultFrame sets up background, bar
 * and header, and works with whichever of them exist.
 */
#include "game/stage/results/result_panels.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <stdexcept>

#include "engine/base/number_text.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_element.h"
#include "engine/canvas/controls.h"
#include "engine/canvas/moves.h"
#include "engine/draw/templates.h"
#include "engine/draw/window.h"
#include "game/base/numbers/rounding.h"
#include "game/base/view/device_type.h"
#include "game/base/view/layout_utils.h"
#include "game/stage/sequence/routines.h"
#include "game/ui/widgets/input/kw_button.h"
#include "game/ui/widgets/motion/floating.h"

namespace game {
namespace {

constexpr const char* ESSENTIAL = "ui/battle/essential";
constexpr float BAR_HEIGHT = 233, BAR_HEIGHT_WITH_HINT = 383;

// A count instead of a flag: nobody has to reset it, and one tap reaches every routine that is
// waiting at that moment.
struct Detected {
  int taps = 0;
};

// Drives show by hand, one step a frame, until it ends, a tap comes or the panel is gone. With a
// null show only the last two end it.
Steps UntilTap(Handle<ResultPanel> panel, Routine2Ptr show) {
  // Taps made before this point do not count. In the loop the tap is tested before MoveNext, so a
  // skipped show does not advance once more.
  const int taps = TouchDetector::Taps();
  while (panel && TouchDetector::Taps() == taps && (!show || show->MoveNext())) co_yield NEXT_FRAME;
  if (show) show->Stop();
}

// Styles not listed here throw, UNKNOWN among them, so a new style needs its colour before AddBase
// may get it.
std::uint32_t ColorOf(BackgroundStyle style) {
  switch (style) {
    case BackgroundStyle::PATTERN_BROWN:
    case BackgroundStyle::GOD:
      return 0xD3A374;
    case BackgroundStyle::PATTERN_RED:
      return 0xDB9681;
    case BackgroundStyle::DEMON:
      return 0xAD74A9;
    case BackgroundStyle::DRAGON:
      return 0xB55C5F;
    case BackgroundStyle::EVENT:
      return 0xAA9E92;
    default:
      throw std::invalid_argument("not yet available");
  }
}

}  // namespace

// --- panels

void ResultPanel::SetReference() {
  OnAnimationEvents([this](const std::string& event) {
    // Only the end event of the direction now asked for counts. A late HideEnd that arrives after
    // Show was set again does not end the new move.
    if (event == (GetAnimator().GetBool("Show") ? "ShowEnd" : "HideEnd")) isMoving_ = false;
  });
}

// The margins are given without the safe areas, which are added here. The layout is done at once,
// so the content is right before the next late update.
void ResultPanel::SetContentArea(float top, float bottom) {
  top_ = top + LayoutUtils::SAFE_AREA_TOP_ORIGINAL_HEIGHT;
  Rect().Fill(0, bottom + LayoutUtils::SAFE_AREA_BOTTOM_ORIGINAL_HEIGHT, 0,
              top + LayoutUtils::SAFE_AREA_TOP_ORIGINAL_HEIGHT);
  OnLateUpdate();
}

void ResultPanel::OnLateUpdate() {
  SceneObject* content = Object().Find("Content");
  if (!content) return;
  const float room = Rect().Size().y, height = RectOf(*content).Size().y;
  // Content is shrunk to fit but never enlarged: 800 high in a room of 600 gives 0.75, while 400
  // in the same room stays at 1.
  const float scale = std::clamp(room / height, 0.1f, 1.0f);
  content->transform.SetLocalScale(Vector3::One() * scale);
  // Half the spare room lifts the content to the upper edge of its area, and top_ - Top() lowers
  // it to the common line.
  RectOf(*content).SetAnchoredPosition({0, (room - scale * height) / 2 + top_ - Top(), 0});
}

// All panels of a screen hang from one line. On a tall screen that is lower, as far as the tallest of them allows.
float ResultPanel::Top() const {
  // With top_ at 200, a screen of 2000 leaves 577 to spare, and 35 percent of that moves the line
  // to about 402. A screen of 1400 leaves nothing, so the line stays at 200, as it does without a
  // parent.
  constexpr float TALLEST = 880, BAR = 343, SHARE = 0.35f;
  const SceneObject* canvas = Object().Parent();
  const float screen = canvas ? RectOf(*Object().Parent()).Size().y : 0;
  return top_ + SHARE * std::max(screen - top_ - BAR - TALLEST, 0.0f);
}

Routine2Ptr ResultPanel::Move(bool isShown) {
  const Routine2Ptr start = Func([this, isShown] {
    // If the animator is already set this way, no new end event is to be expected, so isMoving_
    // must not be raised or the wait below would hang. A move still under way is waited for.
    if (GetAnimator().GetBool("Show") == isShown) return;
    GetAnimator().SetBool("Show", isShown);
    isMoving_ = true;
  });
  return Routine2::Serial(start, While("a panel of the result", [this] { return isMoving_; }));
}

Routine2Ptr ResultPanel::Show() {
  const auto frame = [this] {
    auto* background = CanvasBackgroundDisplay::Instance();
    SceneObject* content = Object().Find("Content");
    if (!background || !content) return Routine2::Empty();
    // The content is laid out first because the frame takes its height after scaling.
    OnLateUpdate();
    const float height = RectOf(*content).Size().y * content->transform.LocalScale().y;
    return background->ShowFrame(Top(), height);
  };
  return Routine2::Parallel(Lazy(frame), Move(true));
}

Routine2Ptr ResultPanel::Hide() {
  return Move(false);
}

// Letters are hidden and their places read when this is called, not when the routine plays. The
// present place of a letter becomes its end, so a word must not be spelled out again while its
// letters still move.
Routine2Ptr ResultPanel::SpellOut(int slot, const Lettering& look) {
  const Routine2Ptr all = Routine2::Parallel();
  // The first letter starts one interval before half a second: with 0.07 the delays are 0.43,
  // 0.50, 0.57 and so on.
  for (float delay = 0.5f - look.interval; const auto& child : Slot(slot).Children()) {
    const ObjectRef letter = &*child;
    const Vector3 end = RectOf(*child).AnchoredPosition();
    // With spreads the letters fan out from x = 0, and easeOutBack carries them a little past
    // their places before they settle.
    const Vector3 start{look.spreads ? 0 : end.x, look.from.y, 0};
    child->GetOrAddComponent<CanvasGroup>().alpha = 0;
    const auto fade = [letter](float alpha) {
      if (letter) letter->GetOrAddComponent<CanvasGroup>().alpha = alpha;
    };
    const auto move = [letter, start, end, from = look.scale](float share) {
      if (!letter) return;
      RectOf(*letter).SetAnchoredPosition(start + (end - start) * share);
      letter->transform.SetLocalScale({from.x + (1 - from.x) * share, from.y + (1 - from.y) * share, 1});
    };
    all->Add(Animate(0, 1, 0.1f, delay, Easing::easeInOutExpo, fade));
    all->Add(Animate(0, 1, look.seconds, delay, look.spreads ? Easing::easeOutBack : Easing::easeInOutQuad, move));
    delay += look.interval;
  }
  return all;
}

float ResultPanel::CeremonyScale() {
  return EngineUtils::IsTablet() ? 1.2f : 1.3f;
}

Routine2Ptr ResultPanel::Celebrate(const Ceremony& ceremony) {
  const auto rays = Func([this] {
    const Vector2 middle{static_cast<float>(GameScreen().Width()) / 2, static_cast<float>(GameScreen().Height()) / 2};
    SceneObject& object = Templates::Get("Particles/PowerUpAndEvolution/ClassUp_BackEffect").Clone();
    // Kept for EndCeremony, which has to remove the rays because they hang on the overlay camera
    // and not on this panel.
    rays_ = &OverlayParticlesCamera::AddSceneObject(object, middle);
  });
  SetScale(ceremony.word, CeremonyScale());
  return Routine2::Parallel(
      SpellOut(ceremony.word, {.interval = ceremony.interval}),
      Animate(0, 1, 0.2f, 0.2f, Easing::easeInOutExpo, [=, this](float alpha) { SetAlpha(ceremony.veil, alpha); }),
      Animate(1, CeremonyScale(), 0.4f, 0.2f, Easing::easeInOutExpo,
              [=, this](float scale) { SetScale(ceremony.emblem, scale); }),
      Routine2::Then(0.3f, rays));
}

void ResultPanel::EndCeremony(int veil) {
  SetAlpha(veil, 0);
  // A tap within the first 0.3 seconds comes before the rays exist, so there may be nothing to
  // destroy. The exchange makes a second call harmless too.
  if (const ObjectRef rays = std::exchange(rays_, nullptr)) rays->Destroy();
}

void ResultPanel::SetHeight(float height) const {
  if (SceneObject* content = Object().Find("Content")) RectOf(*content).SetSize({RectOf(*content).Size().x, height});
}

void ResultPanel::SetText(int slot, std::string text) const {
  CanvasText& label = Slot<CanvasText>(slot);
  // Without rich text, any markup in the string appears as plain characters.
  label.isRich = false;
  label.text = std::move(text);
}

void ResultPanel::SetNumber(int slot, std::int64_t number) const {
  SetText(slot, NumberText(number));
}

void ResultPanel::SetAlpha(int slot, float alpha) const {
  // The clamp matters for fades with easeOutBack, which runs past 1 before it settles.
  Slot<CanvasGroup>(slot).alpha = std::clamp(alpha, 0.0f, 1.0f);
}

void ResultPanel::SetScale(int slot, float scale) const {
  Slot(slot).transform.SetLocalScale(Vector3::One() * scale);
}

Routine2Ptr ResultPanel::Animate(float from, float to, float time, float delay, Easing easing,
                                 std::function<void(float)> update) {
  // The handle is tested before every update, so the function passed in may use the panel's this
  // even if the tween outlives the panel.
  return Tween::Create(from, to, time, delay, easing)
      ->OnUpdate([self = Handle<ResultPanel>(this), update = std::move(update)](float value) {
        if (self) update(value);
      })
      ->ToRoutine();
}

// The finish function runs after a tap as well as after a full show, so it must set the final
// state from any point in between.
Routine2Ptr ResultPanel::Skippable(Routine2Ptr show, std::function<void()> finish) {
  return Routine2::Serial(UntilTap(this, std::move(show)), Func(std::move(finish)));
}

// With a limit, the wait of that many seconds serves as the show and its end ends the waiting.
// WaitsForTap is on for just this time.
Routine2Ptr ResultPanel::WaitTap(std::optional<float> mostSeconds) {
  const auto ask = [this](bool isWaiting) {
    return Func([=, this] { GetAnimator().SetBool("WaitsForTap", isWaiting); });
  };
  return Routine2::Serial(
      ask(true), WaitForPlayer(UntilTap(this, mostSeconds ? Routine2::Wait(*mostSeconds) : nullptr)), ask(false));
}

Steps ResultPanel::CountPoints(Handle<ResultPanel> self, int slot, std::int64_t target) {
  // About 15 steps whatever the size, each at least 1. A target of 100 steps by 7 and shows 0, 7
  // and so on up to 98, then 100; a target of -3 shows 0, -1, -2, -3. Zero is written at once.
  const std::int64_t step = std::max(std::llrint(static_cast<float>(std::abs(target)) / 15), 1LL);
  for (std::int64_t counted = 0; self && counted < std::abs(target); counted += step) {
    self->SetNumber(slot, target < 0 ? -counted : counted);
    co_yield NEXT_FRAME;
  }
  if (self) self->SetNumber(slot, target);
}

Routine2Ptr ResultPanel::UpdatePoint(int slot, std::int64_t target) {
  return ToRoutine(CountPoints(this, slot, target));
}

int TouchDetector::Taps() {
  return StageState<Detected>().taps;
}

void TouchDetector::Tap() {
  ++StageState<Detected>().taps;
}

// Slow at both ends and fast in the middle. For a total of 1000 the step is 3 at the start, at
// most 30 around the middle and 3 again near the end. Small, zero or negative totals give 1, so a
// count always moves on.
int StepOfCount(int counted, int total) {
  const float most = 0.03f * static_cast<float>(total);
  const float share = total > 0 ? static_cast<float>(counted) / static_cast<float>(total) : 0;
  const float swell = std::sin(std::numbers::pi_v<float> * std::clamp(share, 0.0f, 1.0f));
  return std::max(KWMath::RoundToInt(std::min(std::max(1.0f, 0.1f * most) + most * swell, most)), 1);
}

// Gives the origin when there is no canvas, no camera or no result from ToLocal, which a caller
// cannot tell from a real hit there.
Vector2 LocalPointOf(SceneObject& node, Vector2 screen) {
  const Canvas* canvas = node.GetComponentInParent<Canvas>();
  if (!canvas || !canvas->camera) return {};
  RectOf(node).Place();
  return RectOf(node).ToLocal(*canvas->camera, screen).value_or(Vector2{});
}

// --- header

void CanvasHeaderDisplay::SetReference() {
  Rect().SetAnchors({0.5f, 1}, {0.5f, 1});
  // Half the height is taken off because the position is that of the header's middle, while its
  // anchor is the upper edge of the screen.
  Rect().SetAnchoredPosition({0, -HEIGHT / 2 - LayoutUtils::SAFE_AREA_TOP_ORIGINAL_HEIGHT, 0});
  SetAlpha(0);
}

void CanvasHeaderDisplay::SetContext(BattleResultViewContext context) {
  GetAnimator().SetBool("HasLabel", context == BattleResultViewContext::PvE);
}

void CanvasHeaderDisplay::SetText(const std::string& text) {
  CanvasText& label = Slot<CanvasText>(0);
  label.isRich = false;
  label.text = text;
}

void CanvasHeaderDisplay::gotoAndStop(Frame frame) {
  GetAnimator().SetInteger("Frame", static_cast<int>(frame));
}

void CanvasHeaderDisplay::SetAlpha(float alpha) {
  Object().GetOrAddComponent<CanvasGroup>().alpha = alpha;
  GetAnimator().SetBool("IsShown", alpha > 0);
}

// --- background

Routine2Ptr CanvasBackgroundDisplay::Initialize(SceneObject& parent, bool withHeader) {
  const auto addHeader = [withHeader] {
    // The header becomes a child of the background, so it can only be made once the first routine
    // has finished; hence the lazy step.
    if (!withHeader || !Instance()) return Routine2::Empty();
    return TheView<CanvasHeaderDisplay>::Create(ESSENTIAL, "Header", Instance()->Object());
  };
  return Routine2::Serial(TheView<CanvasBackgroundDisplay>::Create(ESSENTIAL, "BackgroundView", parent),
                          Routine2::Lazy(addHeader));
}

CanvasBackgroundDisplay* CanvasBackgroundDisplay::Instance() {
  return TheView<CanvasBackgroundDisplay>::Get();
}

CanvasHeaderDisplay* CanvasBackgroundDisplay::HeaderInstance() {
  return TheView<CanvasHeaderDisplay>::Get();
}

void CanvasBackgroundDisplay::SetReference() {
  Rect().Fill();
  // First among its siblings, the background is drawn behind the panels and receives only the
  // touches they leave.
  Object().SetSiblingIndex(0);
  RectOf(Slot(0)).Fill();
  Slot<CanvasImage>(0).takesPointer = true;
  Keep(Slot<KWButton>(0).onTouch.Subscribe([this] {
    if (mouseEnabled_) TouchDetector::Tap();
  }));
  Slot(0).SetActive(false);
  HideFrame();
}

// It comes over the board.
void CanvasBackgroundDisplay::Show() {
  constexpr float SECONDS = 0.3f;
  // The fade belongs to the first appearance. A later call only puts back the brown pattern, full
  // opacity and the taps. Alpha is 0 before the object is switched on, so it does not flash.
  if (!Slot(0).ActiveSelf()) {
    const auto fade = [ground = Handle<CanvasGroup>(&Slot(0).GetOrAddComponent<CanvasGroup>())](float alpha) {
      if (ground) ground->alpha = alpha;
    };
    fade(0);
    StartRoutine(Tween::Create(0, 1, SECONDS, 0, Easing::easeInOutQuad)->OnUpdate(fade)->ToRoutine());
  }
  Slot(0).SetActive(true);
  AddBase(BackgroundStyle::PATTERN_BROWN, 1, true);
}

Routine2Ptr CanvasBackgroundDisplay::ShowFrame(float top, float height) {
  constexpr float WIDTH = 900, SECONDS = 0.25f, FIRST_SHARE = 0.9f;
  SceneObject& frame = Slot(1);
  const bool isNew = !frame.ActiveSelf();
  // A new frame grows from nine tenths, 540 for a height of 600, and fades in. One already on
  // screen goes from its present height to the new one, while its upper edge jumps there at once.
  const float before = isNew ? FIRST_SHARE * height : RectOf(frame).Size().y;
  const auto place = [this, isNew, top, before, height](float share) {
    CanvasRect& rect = RectOf(Slot(1));
    rect.SetAnchoredPosition({0, -top, 0});
    rect.SetSize({WIDTH, before + (height - before) * share});
    if (isNew) Slot<CanvasGroup>(1).alpha = share;
  };
  place(0);
  frame.SetActive(true);
  return Tween::Create(0, 1, SECONDS, 0, Easing::easeOutExpo)
      ->OnUpdate([self = Handle<CanvasBackgroundDisplay>(this), place](float share) {
        if (self) place(share);
      })
      ->ToRoutine();
}

void CanvasBackgroundDisplay::HideFrame() {
  Slot(1).SetActive(false);
}

void CanvasBackgroundDisplay::AddBase(BackgroundStyle style, float alpha, bool mouseEnabled) {
  // An unknown colour throws here, before style_ or mouseEnabled_ has changed.
  Slot<CanvasImage>(0).color = Color::FromHex(ColorOf(style), alpha);
  style_ = style;
  mouseEnabled_ = mouseEnabled;
}

// Keeps the present opacity but turns taps on again, even if AddBase had switched them off.
void CanvasBackgroundDisplay::ChangeStyle(BackgroundStyle style) {
  if (style != BackgroundStyle::UNKNOWN && style != style_) AddBase(style, Slot<CanvasImage>(0).color.a, true);
}

// --- button bar

BackButtonView* BackButtonView::Instance() {
  return TheView<BackButtonView>::Get();
}

float BackButtonView::InstanceHeight() {
  // The hint is decided in SetSituation, so the height holds only after that call. Without a bar
  // it is 0.
  return !Instance() ? 0 : Instance()->hasHint_ ? BAR_HEIGHT_WITH_HINT : BAR_HEIGHT;
}

void BackButtonView::SetReference() {
  Rect().Fill(0, LayoutUtils::SAFE_AREA_BOTTOM_ORIGINAL_HEIGHT, 0, 0);
  using enum BackButtonEventType;
  // The list follows the order of the button slots, Search at 0 to Continue at 5; changing one
  // without the other would mix up the buttons.
  for (int slot = 0; const BackButtonEventType type : {Search, Video, Back, GiveUp, Retry, Continue}) {
    Slot<Button>(slot++).onClick = [this, type] {
      if (const auto listener = listener_) listener(type);  // it may replace itself
    };
  }
}

void BackButtonView::SetSituation(const Situation& situation) {
  using enum PvPReadyType;
  const bool isLost = situation.result == BattleResult::LOSE && !situation.isPlayback;
  const bool isSolo = !situation.isPvP && !situation.isPlayback;
  const PvPReadyType type = situation.readyType;
  // The comparison relies on the order of BattleCategory: alone, only categories after QUEST get a
  // hint. Against a player the ready type decides. A playback never counts as lost.
  hasHint_ = isLost && (isSolo ? situation.category > BattleCategory::QUEST : type == CM || type == CS || type == CP);
  const bool canRetry = isSolo && isLost && !situation.isProhibitedRetry;
  const bool canContinue = isSolo && situation.result == BattleResult::GIVEUP;
  Animator& animator = GetAnimator();
  animator.SetBool("HasHint", hasHint_);
  animator.SetBool("CanRetry", canRetry);
  animator.SetBool("CanContinue", canContinue);
  // Giving up is offered beside either choice: Retry after a loss, Continue at the confirmation.
  // After a win neither is shown.
  animator.SetBool("CanGiveUp", canRetry || canContinue);
}

void BackButtonView::Listen(std::function<void(BackButtonEventType)> listener) {
  listener_ = std::move(listener);
  // An event kept from before anyone listened goes to the new listener once. It is cleared before
  // the call, as the listener may call Listen again.
  const BackButtonEventType early = std::exchange(early_, BackButtonEventType::Unknown);
  if (const auto first = listener_; first && early != BackButtonEventType::Unknown) first(early);
}

void BackButtonView::Show() {
  GetAnimator().SetBool("Show", true);
}

// The header keeps its alpha, which starts at 0, and the bar is not slid in here; SetAlpha and
// Show do that later.
void ShowResultFrame(BattleResultViewContext context, CanvasHeaderDisplay::Frame frame, const std::string& label,
                     const BackButtonView::Situation& situation) {
  if (auto* background = CanvasBackgroundDisplay::Instance()) background->Show();
  if (auto* bar = BackButtonView::Instance()) bar->SetSituation(situation);
  if (auto* header = CanvasBackgroundDisplay::HeaderInstance()) {
    header->SetContext(context);
    header->SetText(label);
    header->gotoAndStop(frame);
  }
}

}  // namespace game
