// What points things out to beginners: a hand over the button to press, a panel with a picture, a panel with pages.
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/base/enum_names.h"
#include "engine/canvas/canvas_element.h"
#include "game/ui/widgets/overlays/overlay.h"

namespace game {

// UpHand points up from below its target.
NAMED_ENUM(CursorType, None = 0, UpHand = 1, DownHand = 2);
NAMED_ENUM(PointerType, None = 0, Circle = 1, Square = 2, Tap = 3);  // around the target; Tap is one itself

// There is one hand for each scene.
class HandCursor : public Component {
 public:
  static Steps Initialize(SceneObject& canvas);
  static void Finalizer();
  static SceneObject* Canvas();

  // Ends when the hand has tapped once; it goes on until it is hidden.
  static Steps Show(UIAnchor anchor, CursorType type, PointerType pointer = PointerType::Circle);
  static Steps Hide();  // at the first step

 private:
  void OnCreate() override;
  void Reset(CursorType type, PointerType pointer);
  static Steps Tap(Handle<HandCursor> cursor);

  Handle<Animator> animator_;
  ObjectRef circle_, square_, topHand_, bottomHand_, tapWords_;
};

// A title, a picture and one button.
class HintPanel : public OverlayPanel {
 public:
  static Steps Initialize(SceneObject& canvas);
  static void Finalizer();

  static HintPanel& Create(const UIAnchor& anchor, std::string_view title, std::string pictureId);  // not shown yet
  static Steps ShowAndClose(UIAnchor anchor, std::string title, std::string tutorialId);

  void SetText(std::string_view title) { titleText_->text = title; }
  Steps SetPicture(std::string pictureId);  // the one before stays when there is none

  HintPanel() : OverlayPanel("visible") {}

 private:
  void OnCreate() override;
  static Steps LoadPicture(Handle<HintPanel> panel, std::string pictureId);

  Handle<Button> ok_;
  Handle<CanvasImage> picture_;
  Handle<CanvasText> titleText_;
  ObjectRef loading_;
};

// One page of several: a title and a text for two seconds.
class MessagePanel : public OverlayPanel {
 public:
  static Steps Initialize(SceneObject& canvas);
  static void Finalizer();

  static MessagePanel& Create(const UIAnchor& anchor, std::string_view title, std::string_view body, int page,
                              int totalPages);
  static Steps ShowAndClose(UIAnchor anchor, std::string title, std::string body, int page, int totalPages);

  void SetText(std::string_view title, std::string_view body, int page, int totalPages);

  MessagePanel() : OverlayPanel("isFade") {}

 private:
  void OnCreate() override;
  Handle<CanvasText> titleText_, bodyText_, pageText_, totalPagesText_;
};

}  // namespace game
