/*
 * Puts dialogs, message boxes and the shade behind alerts over a scene, all from one shared state.
 * Each of the two kinds of panel has a template there, which Initialize must have loaded before
 * Create can copy it. ShowAndClose creates a panel and hands it to Live, which shows it, waits for
 * a click, a touch or a time, then hides and destroys it. The alert canvas stands apart from this:
 * it registers itself once, is kept across scene loads, and its shade follows the last request.
 */
#include "game/ui/widgets/overlays/dialogs.h"

#include "engine/base/text.h"
#include "engine/canvas/canvas.h"
#include "engine/run/loop_state.h"
#include "game/base/waiting/routine2.h"
#include "game/base/waiting/routine_host.h"

namespace game {
namespace {

constexpr const char* DIALOG_BUNDLE = "ui/common/commonui";
constexpr float SHADE = 0.8f;

struct DialogsState {
  Handle<AlertCanvas> alerts;
  // The last request for the shade. Hiding reads it a frame later, so when one alert closes and
  // the next calls ShowBackground before then, the shade stays without a flicker.
  bool isShadeWanted = false;
  OverlayTemplate dialog{DIALOG_BUNDLE, "Dialog"}, messageBox{DIALOG_BUNDLE, "MessageBox"};
};

DialogsState& SharedDialogs() {
  return LoopState<DialogsState>();
}

}  // namespace

// --- alerts

AlertCanvas& AlertCanvas::Make() {
  if (const auto& alerts = SharedDialogs().alerts) return *alerts;
  SceneObject& root = AddCanvas(CAMERA_DEPTH, "AlertCanvas").Object();
  // Added before the alerts' rect, so that the shade lies behind them.
  CanvasRect& shade = AddRect(root, "Background");
  CanvasRect& place = AddRect(root, "Alerts");
  shade.Fill();
  place.Fill();
  auto& image = shade.Object().AddComponent<CanvasImage>();
  image.color = {0, 0, 0, 0};
  shade.Object().SetActive(false);
  auto& alerts = root.AddComponent<AlertCanvas>();
  alerts.canvas = &place.Object();
  alerts.backgroundImage = &image;
  alerts.unseen = &UnseenShield::Over(root);
  return alerts;
}

void AlertCanvas::OnCreate() {
  DialogsState& state = SharedDialogs();
  // A further canvas does not replace the registered one, and is not kept across loads by this
  // method.
  if (state.alerts) return;
  state.alerts = this;
  Object().KeepAcrossLoads();
  const auto* drawn = Object().GetComponent<engine::Canvas>();
  // The camera that draws the canvas has to survive the load as well, or the kept canvas would
  // have nothing to draw it.
  if (drawn && drawn->camera) drawn->camera->Object().KeepAcrossLoads();
  // Make sets backgroundImage only after adding this component. That is early enough, as the
  // hiding routine waits a frame before it looks at the image.
  HideBackground();
}

SceneObject* AlertCanvas::Canvas() {
  const DialogsState& state = SharedDialogs();
  return state.alerts ? state.alerts->canvas.Get() : nullptr;
}

void AlertCanvas::ShowBackground() {
  DialogsState& state = SharedDialogs();
  state.isShadeWanted = true;
  if (!state.alerts || !state.alerts->backgroundImage) return;
  CanvasImage& shade = *state.alerts->backgroundImage;
  shade.Object().SetActive(true);
  shade.color.a = SHADE;
}

void AlertCanvas::HideBackground() {
  DialogsState& state = SharedDialogs();
  state.isShadeWanted = false;
  if (state.alerts) state.alerts->StartRoutine(state.alerts->HideWhenUnwanted());
}

Steps AlertCanvas::HideWhenUnwanted() {
  co_yield NEXT_FRAME;
  if (SharedDialogs().isShadeWanted || !backgroundImage) co_return;
  backgroundImage->Object().SetActive(false);
  backgroundImage->color.a = 0;
}

// --- dialog

Steps Dialog::Initialize(SceneObject& canvas) {
  return SharedDialogs().dialog.Initialize(&canvas);
}

void Dialog::Finalizer() {
  SharedDialogs().dialog.Finalizer();
}

Dialog& Dialog::Create(const UIAnchor& anchor, std::string_view title, std::string_view body) {
  Dialog& dialog = SharedDialogs().dialog.Create<Dialog>(anchor);
  dialog.SetText(title, body);
  return dialog;
}

void Dialog::OnCreate() {
  OverlayPanel::OnCreate();
  titleText_ = Part<CanvasText>(0);
  bodyText_ = Part<CanvasText>(1);
  ok_ = Part<Button>(2);
}

void Dialog::SetText(std::string_view title, std::string_view body) {
  titleText_->text = title;
  // An empty title switches off its line too, so that no rule is left standing over the body
  // alone.
  for (const char* head : {"Title", "Line"}) {
    if (SceneObject* node = Object().Find(head)) node->SetActive(!title.empty());
  }
  // Turns the vector screens' tags into the canvas text's own: <font color="#FF0000">A</font>
  // becomes <color="#FF0000">A</color>.
  bodyText_->text = Replace(Replace(body, "font color", "color"), "</font>", "</color>");
}

// Title and body are taken by value because the routine can run on after the caller's strings have
// gone.
Steps Dialog::ShowAndClose(UIAnchor anchor, std::string title, std::string body) {
  Dialog& dialog = Create(anchor, title, body);
  const Steps life = Live(&dialog, WaitForClick(dialog.ok_));
  co_yield life;
}

// --- message box

Steps MessageBox::Initialize(SceneObject& canvas) {
  return SharedDialogs().messageBox.Initialize(&canvas);
}

void MessageBox::Finalizer() {
  SharedDialogs().messageBox.Finalizer();
}

SceneObject* MessageBox::Canvas() {
  return SharedDialogs().messageBox.Canvas();
}

MessageBox& MessageBox::Create(const UIAnchor& anchor, std::string_view message, bool alsoPointer,
                               std::shared_ptr<const SpriteImage> sprite, const MsgBoxOrder& sortingLayer) {
  MessageBox& box = SharedDialogs().messageBox.Create<MessageBox>(anchor);
  box.SetText(message);
  // Only noted here. OnMove shows the pointer when Show begins and takes it away as soon as Hide
  // begins.
  box.hasPointer_ = alsoPointer;
  box.sortingLayer_ = sortingLayer;
  box.SetSortingLayer();
  if (sprite) {
    // Must come before SetIcon, which drops the sprite while the icon is hidden, as OnCreate
    // leaves it.
    box.SetIconVisible(true);
    box.SetIcon(std::move(sprite));
  }
  return box;
}

void MessageBox::OnCreate() {
  OverlayPanel::OnCreate();
  iconImg_ = Part<CanvasImage>(0);
  msgText_ = Part<CanvasText>(1);
  pointer_ = &Part<CanvasRect>(2)->Object();
  SetIconVisible(false);
  pointer_->SetActive(false);
}

void MessageBox::SetText(std::string_view text) {
  msgText_->text = text;
  msgText_->align = TextAlign::CENTER;
  msgText_->verticalAlign = CanvasText::Vertical::MIDDLE;
}

// The pointer lies just above the box.
void MessageBox::SetSortingLayer() {
  const auto sort = [this](SceneObject& object, int order) {
    auto& canvas = object.GetOrAddComponent<engine::Canvas>();
    // Box and pointer each get a canvas with its own order: for Order 5 the box is drawn at 5 and
    // the pointer at 6.
    canvas.overridesSorting = true;
    canvas.sortingLayer = sortingLayer_.SortingLayer;
    canvas.sortingOrder = order;
  };
  sort(Object(), sortingLayer_.Order);
  if (pointer_) sort(*pointer_, sortingLayer_.Order + 1);
}

void MessageBox::SetPointerVisible(bool isVisible) {
  if (!pointer_) return;
  pointer_->SetActive(isVisible);
  // The pointer was still inactive when Create set the order, so it is set again now that it is
  // active.
  if (isVisible) SetSortingLayer();
}

void MessageBox::SetIconVisible(bool isVisible) {
  if (iconImg_) iconImg_->Object().SetActive(isVisible);
}

void MessageBox::SetIcon(std::shared_ptr<const SpriteImage> sprite) {
  if (IconVisible()) iconImg_->overrideSprite = std::move(sprite);
}

void MessageBox::HideAndDestroy() {
  // The routine holds a handle, so a box that is destroyed during its hiding is not destroyed
  // again.
  EngineUtils::StartAsyncRoutine(HideThenDestroy(this));
}

Steps MessageBox::ShowAndClose(UIAnchor anchor, std::string message, bool alsoPointer,
                               std::shared_ptr<const SpriteImage> sprite, MsgBoxOrder sortingLayer) {
  const Steps life =
      Live(&Create(anchor, message, alsoPointer, std::move(sprite), sortingLayer), UIUtils::WaitGlobalTouch());
  co_yield life;
}

// Write the wait as a float, such as 2.0f: an int or a double converts equally well to the other
// overload's bool, and the call would not compile.
Steps MessageBox::ShowAndClose(UIAnchor anchor, std::string message, float wait,
                               std::shared_ptr<const SpriteImage> sprite, MsgBoxOrder sortingLayer) {
  const Steps life = Live(&Create(anchor, message, false, std::move(sprite), sortingLayer), Routine2::Wait(wait));
  co_yield life;
}

}  // namespace game
