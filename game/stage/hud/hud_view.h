// What all flat views of a battle share: a template with numbered slots and an animator, and routines that end with the
// view.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/canvas/animator.h"
#include "engine/canvas/ui_container.h"
#include "game/base/waiting/routine2.h"
#include "game/stage/sequence/stage_state.h"

namespace game {

class AssetBundleLoadAssetOperation;
class SkillBadgeRegistry;

class HudView : public Component {
 public:
  // The view of a copy of its template, with its parts taken; the object need not be active.
  template <std::derived_from<HudView> T>
  static T& AddTo(SceneObject& object) {
    if (T* known = object.GetComponent<T>()) return *known;
    T& view = object.AddComponent<T>();
    static_cast<HudView&>(view).SetReference();
    return view;
  }

  Animator& GetAnimator() const { return Object().GetOrAddComponent<Animator>(); }
  CanvasRect& Rect() const { return RectOf(Object()); }

 protected:
  virtual void SetReference() {}

  // Where the art is missing, plates grow in the slots.
  UIContainer& Slots() const;
  SceneObject& Slot(int index) const;
  template <class T>
  T& Slot(int index) const {
    return Slot(index).GetOrAddComponent<T>();
  }
  std::shared_ptr<const SpriteImage> SpriteAt(int index) const;  // these three: nothing or white outside the list
  std::string StringAt(int index) const;
  Color ColorAt(int index) const;

  void Keep(Subscription subscription) { subscriptions_.push_back(std::move(subscription)); }
  void OnAnimationEvents(std::function<void(const std::string&)> action);

  // These may capture `this`: they do nothing once the view is gone.
  Routine2Ptr Func(std::function<void()> action);
  Routine2Ptr Lazy(std::function<Steps()> factory);
  Routine2Ptr While(std::string_view what, std::function<bool()> isWaiting);

 private:
  std::vector<Subscription> subscriptions_;
};

// Loads a template and hands `count` copies below the parent to `created`, on the parent's layer. Each keeps the bundle
// loaded, and only its buttons and controls take the pointer. What fails to load is reported, and made up; when the
// parent is gone, nothing is made.
Routine2Ptr CreateFromBundle(std::string bundle, std::string name, ObjectRef parent,
                             std::function<void(SceneObject&)> created, int count = 1);

// Starts the load with its first step, and calls back when that has ended, well or not.
Routine2Ptr WhenLoaded(std::function<std::shared_ptr<AssetBundleLoadAssetOperation>()> start,
                       std::function<void(AssetBundleLoadAssetOperation&)> loaded);

// `loaded` is not called when it fails.
Routine2Ptr LoadSprite(std::string bundle, std::string name,
                       std::function<void(std::shared_ptr<const SpriteImage>)> loaded);
// Of a card: "piece" or "boss".
Routine2Ptr LoadCharaPicture(std::string assetId, std::string kind,
                             std::function<void(std::shared_ptr<Texture>)> loaded);

// Loads a battle particle; `created` gets a copy without a parent, unless the load fails.
Routine2Ptr CreateBattleParticle(std::string name, std::function<void(SceneObject&)> created);

// Below the parent, at that place, with its own size and no turn.
void PlaceBelow(SceneObject& object, SceneObject& parent, const Vector3& position = {});

// Where a node of a canvas is seen, in pixels from the upper left corner.
Vector2 ScreenPointOf(SceneObject& node, const Vector3& localPoint = {});

// Of the skills that the season has changed. Whoever prepares a battle fills LoopState<SkillBadgeRegistry>().
const SkillBadgeRegistry& BattleBadges();

// The one view of its kind that a stage has.
template <class T>
struct TheView {
  static T* Get() { return StageState<TheView>().view.Get(); }
  static void Destroy() {
    if (T* view = Get()) view->Object().DestroyNow();
  }
  // Does nothing when there is one by the time of its first step.
  static Routine2Ptr Create(std::string bundle, std::string name, SceneObject& parent,
                            std::function<void(T&)> created = nullptr) {
    return Routine2::Lazy([=, parent = ObjectRef(&parent)] {
      return Get() ? Routine2::Empty() : CreateFromBundle(bundle, name, parent, [created](SceneObject& object) {
        T& view = HudView::AddTo<T>(object);
        StageState<TheView>().view = &view;
        if (created) created(view);
      });
    });
  }

  Handle<T> view;
};

}  // namespace game
