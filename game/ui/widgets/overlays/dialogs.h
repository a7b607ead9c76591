// Dialogs, message boxes and the canvas of the alerts.
//
//   co_yield Dialog::Initialize(overlayCanvas);      // when the scene starts
//   co_yield Dialog::ShowAndClose(UIAnchor::CenterMiddle({0, 0}), "手駒", "手駒をタップしてみよう。");
//   Dialog::Finalizer();                             // when it ends
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/canvas/canvas_element.h"
#include "game/ui/widgets/overlays/overlay.h"
#include "game/ui/widgets/overlays/unseen.h"

namespace game {

// The one canvas on which alerts stand, with the shade behind them. The first one made stays until the program ends.
class AlertCanvas : public Component {
 public:
  static constexpr float CAMERA_DEPTH = 100;  // above every screen
  static AlertCanvas& Make();                 // unless it is there

  static SceneObject* Canvas();  // null: there is none yet
  static void ShowBackground();
  static void HideBackground();  // with the next frame, unless an alert wants it again by then

  ObjectRef canvas;  // the alerts' parent
  Handle<CanvasImage> backgroundImage;
  Handle<UnseenShield> unseen;

 private:
  void OnCreate() override;
  Steps HideWhenUnwanted();
};

// A title, a text and one button.
class Dialog : public OverlayPanel {
 public:
  static Steps Initialize(SceneObject& canvas);
  static void Finalizer();

  static Dialog& Create(const UIAnchor& anchor, std::string_view title, std::string_view body);  // not shown yet
  static Steps ShowAndClose(UIAnchor anchor, std::string title, std::string body);  // until its button is pressed

  void SetText(std::string_view title, std::string_view body);  // colours may be written as for the vector screens

  Dialog() : OverlayPanel("visible") {}

 private:
  void OnCreate() override;
  Handle<CanvasText> titleText_, bodyText_;
  Handle<Button> ok_;
};

// Between which things a message box is drawn.
struct MsgBoxOrder {
  std::string SortingLayer = "Default";
  int Order = 0;

  static MsgBoxOrder CreateBySortingLayerName(std::string sortingLayerName, int order) {
    return {std::move(sortingLayerName), order};
  }
};

// A balloon with a text, and perhaps an icon and a mark that asks for a touch.
class MessageBox : public OverlayPanel {
 public:
  static Steps Initialize(SceneObject& canvas);
  static void Finalizer();
  static SceneObject* Canvas();

  static MessageBox& Create(const UIAnchor& anchor, std::string_view message, bool alsoPointer,
                            std::shared_ptr<const SpriteImage> sprite = nullptr, const MsgBoxOrder& sortingLayer = {});
  // Until the screen is touched anew.
  static Steps ShowAndClose(UIAnchor anchor, std::string message, bool alsoPointer,
                            std::shared_ptr<const SpriteImage> sprite = nullptr, MsgBoxOrder sortingLayer = {});
  // For so many seconds.
  static Steps ShowAndClose(UIAnchor anchor, std::string message, float wait,
                            std::shared_ptr<const SpriteImage> sprite = nullptr, MsgBoxOrder sortingLayer = {});

  void SetText(std::string_view text);
  bool PointerVisible() const { return pointer_ && pointer_->ActiveSelf(); }
  void SetPointerVisible(bool isVisible);
  bool IconVisible() const { return iconImg_ && iconImg_->Object().ActiveSelf(); }
  void SetIconVisible(bool isVisible);
  void SetIcon(std::shared_ptr<const SpriteImage> sprite);  // while it is visible
  void HideAndDestroy();

  MessageBox() : OverlayPanel("isFade") {}

 private:
  void OnCreate() override;
  void OnMove(bool shows) override { SetPointerVisible(shows && hasPointer_); }
  void SetSortingLayer();

  Handle<CanvasImage> iconImg_;
  Handle<CanvasText> msgText_;
  ObjectRef pointer_;
  bool hasPointer_ = false;
  MsgBoxOrder sortingLayer_;
};

}  // namespace game
