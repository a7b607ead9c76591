/*
 * Shows beginners a tapping hand, a panel with a picture and timed pages, using templates held in
 * one shared state. Initialize must have loaded a kind's template before it is shown. The hand is
 * copied once, in Initialize, and each Show resets that copy, places it and waits for one tap. The
 * two panels are copied anew by each Create, and their ShowAndClose leaves showing, waiting,
 * hiding and destroying to Live.
 */
#include "game/ui/widgets/overlays/tutorial_overlays.h"

#include <stdexcept>

#include "engine/base/number_text.h"
#include "engine/run/loop_state.h"
#include "game/base/waiting/routine2.h"
#include "game/base/waiting/routine_host.h"
#include "game/services/assets/audio_manager.h"
#include "game/services/assets/sounds.h"

namespace game {
namespace {

constexpr const char* BUNDLE = "ui/common/commonui";
constexpr float PAGE_SECONDS = 2;

struct OverlaysState {
  OverlayTemplate handCursor{BUNDLE, "HandCursor"}, hintPanel{BUNDLE, "HintPanel"},
      messagePanel{BUNDLE, "MessagePanel"};
  // The hand in use, set by Initialize once its template is there. While it is null, Show raises
  // an error and Hide does nothing.
  Handle<HandCursor> hand;
};

OverlaysState& SharedOverlays() {
  return LoopState<OverlaysState>();
}

}  // namespace

// --- hand cursor

Steps HandCursor::Initialize(SceneObject& canvas) {
  OverlaysState& state = SharedOverlays();
  // Taken before the first wait, so that the routine does not use the bare reference after a frame
  // in which the canvas may have gone.
  const ObjectRef parent = &canvas;
  const Steps load = state.handCursor.Initialize(parent);
  co_yield load;
  // Also false when the canvas has gone during the load. No hand is made then.
  if (!state.handCursor.IsLoaded()) co_return;
  SceneObject& copy = state.handCursor.Copy();
  state.hand = &copy.AddComponent<HandCursor>();
  // Switched off only after the component was added: OnCreate finds the parts at once only on an
  // active copy. The hand joins the canvas later, in Show.
  copy.SetActive(false);
}

void HandCursor::Finalizer() {
  SharedOverlays().hand = nullptr;
  SharedOverlays().handCursor.Finalizer();
}

SceneObject* HandCursor::Canvas() {
  return SharedOverlays().handCursor.Canvas();
}

void HandCursor::OnCreate() {
  animator_ = &Object().GetOrAddComponent<Animator>();
  auto& slots = *Object().GetComponent<UIContainer>();
  circle_ = slots.GetObject(0);
  topHand_ = slots.GetObject(1);
  bottomHand_ = slots.GetObject(2);
  square_ = slots.GetObject(3);
  tapWords_ = slots.GetObject(4);
}

Steps HandCursor::Show(UIAnchor anchor, CursorType type, PointerType pointer) {
  const OverlaysState& state = SharedOverlays();
  if (!state.hand || !Canvas()) throw std::logic_error("Initialize() required.");
  // Makes the hand active before Tap starts, as Tap stops waiting as soon as it finds the hand
  // inactive. A Hide during the tap therefore ends this Show as well.
  state.hand->Reset(type, pointer);
  UIUtils::SetParent(*Canvas(), state.hand->Object());
  UIUtils::SetAnchor(anchor, state.hand->Object());
  const RoutineHandle tap = EngineUtils::StartAsyncRoutine(Tap(state.hand));
  co_yield tap;
}

Steps HandCursor::Hide() {
  if (const auto& hand = SharedOverlays().hand) hand->Object().SetActive(false);
  co_return;
}

void HandCursor::Reset(CursorType type, PointerType pointer) {
  Object().SetActive(true);
  // Tap shows the circle together with the words, Circle the circle alone, and None neither of
  // them nor the square.
  circle_->SetActive(pointer == PointerType::Circle || pointer == PointerType::Tap);
  tapWords_->SetActive(pointer == PointerType::Tap);
  square_->SetActive(pointer == PointerType::Square);
  topHand_->SetActive(type == CursorType::DownHand);
  bottomHand_->SetActive(type == CursorType::UpHand);
}

Steps HandCursor::Tap(Handle<HandCursor> cursor) {
  constexpr int LAYER = 1;
  Animator& animator = *cursor->animator_;
  animator.SetBool("isTwingkle", true);
  animator.SetBool("isHandMove", true);
  // From the beginning: a clock that has run since the last time would end the wait at once.
  animator.Play(animator.GetState(LAYER).name, LAYER);
  // A normalizedTime of 1 means that the state has played through once. The handles are checked
  // anew each frame, as the scene may end during the tap.
  while (cursor && cursor->animator_ && cursor->Object().ActiveInHierarchy() &&
         cursor->animator_->GetState(LAYER).normalizedTime < 1)
    co_yield NEXT_FRAME;
}

// --- hint panel

Steps HintPanel::Initialize(SceneObject& canvas) {
  return SharedOverlays().hintPanel.Initialize(&canvas);
}

void HintPanel::Finalizer() {
  SharedOverlays().hintPanel.Finalizer();
}

HintPanel& HintPanel::Create(const UIAnchor& anchor, std::string_view title, std::string pictureId) {
  HintPanel& panel = SharedOverlays().hintPanel.Create<HintPanel>(anchor);
  panel.SetText(title);
  // The picture loads on its own routine, so the panel is returned at once and can be shown and
  // closed before the picture is there.
  EngineUtils::StartAsyncRoutine(panel.SetPicture(std::move(pictureId)));
  return panel;
}

void HintPanel::OnCreate() {
  // Sets up the animator and the listener on which Show and Hide depend. The indices below must
  // match the order of the template's slots.
  OverlayPanel::OnCreate();
  ok_ = Part<Button>(0);
  picture_ = Part<CanvasImage>(1);
  titleText_ = Part<CanvasText>(2);
  loading_ = &Part<CanvasRect>(3)->Object();
  loading_->SetActive(false);
}

Steps HintPanel::SetPicture(std::string pictureId) {
  return LoadPicture(this, std::move(pictureId));
}

Steps HintPanel::LoadPicture(Handle<HintPanel> panel, std::string pictureId) {
  if (!panel) co_return;
  panel->loading_->SetActive(true);
  // Tints the picture's place while loading; the default colour comes back below, even when no
  // texture was found.
  panel->picture_->color = Color::FromBytes(0xFF, 0xF0, 0xD6, 210);
  const auto load =
      AssetBundleManager::LoadAssetAsync<Texture>("tutorial/" + pictureId, pictureId, LoadAssetType::Asset, true);
  co_yield load;
  if (!panel) co_return;  // closed before its picture came
  panel->loading_->SetActive(false);
  panel->picture_->color = {};
  const auto texture = load->GetAsset<Texture>();
  // The loading mark is already off by now, and the earlier sprite is left as it was.
  if (!texture) co_return;
  const auto sprite = std::make_shared<SpriteImage>();
  sprite->name = pictureId;
  sprite->texture = texture;
  sprite->pivot = {0, 0};
  panel->picture_->sprite = sprite;
}

Steps HintPanel::ShowAndClose(UIAnchor anchor, std::string title, std::string tutorialId) {
  HintPanel& panel = Create(anchor, title, tutorialId);
  // Waits for the button only, not for the picture. If the button vanishes, the wait ends too.
  const Steps life = Live(&panel, WaitForClick(panel.ok_));
  co_yield life;
}

// --- message panel

Steps MessagePanel::Initialize(SceneObject& canvas) {
  return SharedOverlays().messagePanel.Initialize(&canvas);
}

void MessagePanel::Finalizer() {
  SharedOverlays().messagePanel.Finalizer();
}

MessagePanel& MessagePanel::Create(const UIAnchor& anchor, std::string_view title, std::string_view body, int page,
                                   int totalPages) {
  MessagePanel& panel = SharedOverlays().messagePanel.Create<MessagePanel>(anchor);
  panel.SetText(title, body, page, totalPages);
  return panel;
}

void MessagePanel::OnCreate() {
  OverlayPanel::OnCreate();
  titleText_ = Part<CanvasText>(0);
  bodyText_ = Part<CanvasText>(1);
  pageText_ = Part<CanvasText>(2);
  totalPagesText_ = Part<CanvasText>(3);
}

void MessagePanel::SetText(std::string_view title, std::string_view body, int page, int totalPages) {
  titleText_->text = title;
  bodyText_->text = body;
  pageText_->text = NumberText(page, 2);
  totalPagesText_->text = NumberText(totalPages, 2);
}

Steps MessagePanel::ShowAndClose(UIAnchor anchor, std::string title, std::string body, int page, int totalPages) {
  MessagePanel& panel = Create(anchor, title, body, page, totalPages);
  // Played after Create, so a missing template raises its error before any sound.
  AudioManager::PlayAudioEvent(SE::DIALOG);
  // There is no button here: the page goes by itself, and Live hides and destroys it after the
  // wait. The next page is a new panel with its own call.
  const Steps life = Live(&panel, Routine2::Wait(PAGE_SECONDS));
  co_yield life;
}

}  // namespace game
