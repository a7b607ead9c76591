// What the dialogs, balloons and panels over a scene have in common. A scene loads the template of each kind once and
// copies it whenever it needs one; animations bring the copies in and take them away.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/canvas/controls.h"
#include "engine/canvas/ui_container.h"
#include "game/ui/widgets/canvas/animator_hook.h"
#include "game/ui/widgets/canvas/canvas_layout.h"

namespace game {

class OverlayTemplate {
 public:
  OverlayTemplate(std::string assetBundleName, std::string templateName)
      : assetBundleName_(std::move(assetBundleName)), templateName_(std::move(templateName)) {}

  // Ends when the template is there, or when it could not be loaded, which is reported.
  Steps Initialize(ObjectRef canvas);
  void Finalizer();  // forgets the template and the canvas, and ends the use of the bundle

  SceneObject* Canvas() const { return canvas_.Get(); }
  bool IsLoaded() const { return loaded_.asset && canvas_; }
  // Not on the canvas yet. Without a template it raises "Initialize() required."
  SceneObject& Copy() const;

  // A copy with that component, on the canvas.
  template <class T>
  T& Create(const UIAnchor& anchor) const {
    SceneObject& copy = Copy();
    T& view = copy.AddComponent<T>();  // finds its parts at once, as the copy is active
    UIUtils::SetParent(*canvas_, copy);
    UIUtils::SetAnchor(anchor, copy);
    return view;
  }

 private:
  std::string assetBundleName_, templateName_;
  ObjectRef canvas_;
  UIUtils::LoadedTemplate loaded_;
};

// On a copy whose animator answers a parameter with the messages "shown" and "hidden".
class OverlayPanel : public Component {
 public:
  using Callback = std::function<void()>;

  // The routine ends when the panel has arrived. A panel that is turned back on its way does not call back.
  RoutineHandle Show(Callback callback = nullptr) { return Move(true, std::move(callback)); }
  RoutineHandle Hide(Callback callback = nullptr) { return Move(false, std::move(callback)); }

 protected:
  explicit OverlayPanel(const char* parameter) : parameter_(parameter) {}
  void OnCreate() override;
  virtual void OnMove(bool /*shows*/) {}

  // Object, text or button of the template, by its fixed place.
  template <class T>
  T* Part(int index) const {
    return &Object().GetComponent<UIContainer>()->Slot<T>(index);
  }

  // The whole life of a panel: shown, until these steps have ended, hidden, destroyed.
  static Steps Live(Handle<OverlayPanel> panel, Steps meanwhile);
  static Steps HideThenDestroy(Handle<OverlayPanel> panel);
  static Steps WaitForClick(Handle<Button> button);

 private:
  RoutineHandle Move(bool shows, Callback callback);
  Steps MoveAndWait(bool shows, Callback callback);

  const char* parameter_;
  Handle<Animator> animator_;
  std::unique_ptr<AnimatorHookListener> waitingAnimation_;
  RoutineHandle moving_;
  bool hasArrived_ = true;  // hidden, at first
};

}  // namespace game
