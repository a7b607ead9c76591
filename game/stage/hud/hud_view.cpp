/*
 * Gives HUD views their common ground: access to a node's numbered slots, routines tied to a
 * view's life, loading of assets and templates, and placing of nodes. Func, Lazy and While check a
 * handle to the view when they run, so a routine that outlives its view does not touch a destroyed
 * object. The loaders hand their result to a callback; for a sprite, picture or particle that
 * fails to load, this callback is not called.
 */
#include "game/stage/hud/hud_view.h"

#include <stdexcept>

#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_element.h"
#include "engine/canvas/canvas_templates.h"
#include "engine/canvas/pointer.h"
#include "engine/run/loop_state.h"
#include "game/base/crash_report.h"
#include "game/base/scene_objects.h"
#include "game/base/view/camera_points.h"
#include "game/definitions/skills/skill_badges.h"
#include "game/services/assets/asset_bundle_utils.h"
#include "game/stage/hud/damage_detail_settings.h"
#include "game/stage/sequence/routines.h"
#include "game/stage/sequence/stage_state.h"
#include "game/ui/widgets/canvas/animator_hook.h"

namespace game {
namespace {

// Ties a hold on the bundle to the copy it sits on, so that the hold lasts as long as the copy
// does.
struct BundleHolder : Component {
  BundleReference bundle;
};

template <class T>
T ItemAt(const std::vector<T>& list, int index) {
  return index >= 0 && index < std::ssize(list) ? list[static_cast<std::size_t>(index)] : T{};
}

// Stops at a node with a PointerReceiver, so that node and its whole subtree keep taking the
// pointer, while the elements around them do not cover what lies beneath.
void LetPointerThrough(SceneObject& object) {
  if (object.GetComponent<PointerReceiver>()) return;
  if (auto* element = object.GetComponent<CanvasElement>()) element->takesPointer = false;
  for (SceneObject* child : object.Children()) LetPointerThrough(*child);
}

Steps LoadAndCreate(std::string bundle, std::string name, ObjectRef parent, std::function<void(SceneObject&)> created,
                    int count) {
  // Bridges the time until the copies have holds of their own; the routine keeps this one through
  // the wait and the cloning.
  const BundleReference held = AssetBundleManager::Hold(bundle);
  const auto load = AssetBundleManager::LoadAssetAsync<SceneTemplate>(bundle, name, LoadAssetType::Asset, true);
  while (load->keepWaiting()) co_yield NEXT_FRAME;
  const auto loaded = load->GetAsset<SceneTemplate>();
  if (!loaded)
    CrashReportHelper::LogException(std::runtime_error(name + " of " + bundle + " is missing: " + load->error()));
  // The parent can vanish during the load or inside created, so it is checked before each copy.
  // After a failed load the copies come from CanvasTemplates under the same name, and need no hold
  // on the bundle.
  for (int i = 0; i < count && parent; ++i) {
    SceneObject& copy = (loaded ? loaded->Object() : CanvasTemplates::Get(name)).Clone(parent.Get());
    EngineUtils::SetLayer(copy, parent->layer);
    LetPointerThrough(copy);
    if (loaded) copy.AddComponent<BundleHolder>().bundle = AssetBundleManager::Hold(bundle);
    created(copy);
  }
}

}  // namespace

UIContainer& HudView::Slots() const {
  if (auto* slots = Object().GetComponent<UIContainer>()) return *slots;
  auto& slots = Object().AddComponent<UIContainer>();
  slots.isStandIn = true;
  return slots;
}

SceneObject& HudView::Slot(int index) const {
  // A missing object is an error here, unlike a missing sprite, string or colour, for which ItemAt
  // gives a default value.
  SceneObject* object = Slots().GetObject(index);
  if (!object) ThrowDestroyed();
  return *object;
}

std::shared_ptr<const SpriteImage> HudView::SpriteAt(int index) const {
  return ItemAt(Slots().sprites, index);
}

std::string HudView::StringAt(int index) const {
  return ItemAt(Slots().strings, index);
}

Color HudView::ColorAt(int index) const {
  return ItemAt(Slots().colors, index);
}

void HudView::OnAnimationEvents(std::function<void(const std::string&)> action) {
  GetAnimator();
  Keep(Object().GetOrAddComponent<AnimatorHook>().AddAction(std::move(action)));
}

Routine2Ptr HudView::Func(std::function<void()> action) {
  return Routine2::Func([self = Handle<HudView>(this), action = std::move(action)] {
    if (self) action();
  });
}

Routine2Ptr HudView::Lazy(std::function<Steps()> factory) {
  return Routine2::Lazy([self = Handle<HudView>(this), factory = std::move(factory)] {
    return self ? factory() : Steps(Routine2::Empty());
  });
}

Routine2Ptr HudView::While(std::string_view what, std::function<bool()> isWaiting) {
  // A destroyed view ends the wait, so the steps behind it are not held up for good.
  return WaitWhile(what,
                   [self = Handle<HudView>(this), isWaiting = std::move(isWaiting)] { return self && isWaiting(); });
}

Routine2Ptr CreateFromBundle(std::string bundle, std::string name, ObjectRef parent,
                             std::function<void(SceneObject&)> created, int count) {
  return ToRoutine(LoadAndCreate(std::move(bundle), std::move(name), parent, std::move(created), count));
}

Routine2Ptr WhenLoaded(std::function<std::shared_ptr<AssetBundleLoadAssetOperation>()> start,
                       std::function<void(AssetBundleLoadAssetOperation&)> loaded) {
  // Lazy delays start() until the routine runs. The callback gets the operation and not the asset,
  // so the callers check GetAsset themselves and pass nothing on when it is empty.
  return Routine2::Lazy([start = std::move(start), loaded = std::move(loaded)] {
    const auto load = start();
    return Routine2::Serial(load, Routine2::Func([load, loaded] { loaded(*load); }));
  });
}

Routine2Ptr LoadCharaPicture(std::string assetId, std::string kind,
                             std::function<void(std::shared_ptr<Texture>)> loaded) {
  return WhenLoaded([assetId, kind] { return AssetBundleUtils::LoadChara(assetId, kind, true); },
                    [loaded](AssetBundleLoadAssetOperation& load) {
                      if (auto picture = load.GetAsset<Texture>()) loaded(std::move(picture));
                    });
}

Routine2Ptr LoadSprite(std::string bundle, std::string name,
                       std::function<void(std::shared_ptr<const SpriteImage>)> loaded) {
  return WhenLoaded(
      [bundle, name] {
        return AssetBundleManager::LoadAssetAsync<SpriteImage>(bundle, name, LoadAssetType::Asset, true);
      },
      [loaded](AssetBundleLoadAssetOperation& load) {
        if (auto sprite = load.GetAsset<SpriteImage>()) loaded(std::move(sprite));
      });
}

Routine2Ptr CreateBattleParticle(std::string name, std::function<void(SceneObject&)> created) {
  return WhenLoaded([name] { return AssetBundleUtils::LoadBattleParticle(name, true); },
                    [created](AssetBundleLoadAssetOperation& load) {
                      // Clone gets no parent here, so finding a place for the copy is left to
                      // created.
                      if (const auto original = load.GetAsset<SceneTemplate>()) created(original->Object().Clone());
                    });
}

void PlaceBelow(SceneObject& object, SceneObject& parent, const Vector3& position) {
  // The parent comes first, because the local values below count against it; they also clear an
  // offset, turn or scale that the object brought along.
  object.SetParent(&parent, false);
  EngineUtils::SetLayer(object, parent.layer);
  object.transform.SetLocalPosition(position);
  object.transform.SetLocalRotation({});
  object.transform.SetLocalScale(Vector3::One());
}

Vector2 ScreenPointOf(SceneObject& node, const Vector3& localPoint) {
  // Comes before the conversion, which reads the node's transform and would otherwise use its
  // earlier place.
  RectOf(node).Place();
  const Camera* camera = nullptr;
  // Takes the camera of the nearest canvas that has one, starting at the node itself. A canvas
  // without a camera does not end the search, and if none has one, the conversion gets null.
  for (const SceneObject* above = &node; above && !camera; above = above->Parent())
    if (const auto* canvas = above->GetComponent<Canvas>()) camera = canvas->camera.Get();
  return EngineUtils::WorldToScreen(node.transform.ToWorld(localPoint), camera);
}

const SkillBadgeRegistry& BattleBadges() {
  return LoopState<SkillBadgeRegistry>();
}

Setting_DMGDetail_Type1& Setting_DMGDetail_Type1::Instance() {
  return StageState<Setting_DMGDetail_Type1>();
}

Setting_DMGDetail_Type2& Setting_DMGDetail_Type2::Instance() {
  return StageState<Setting_DMGDetail_Type2>();
}

Setting_DMGDetail_Type3& Setting_DMGDetail_Type3::Instance() {
  return StageState<Setting_DMGDetail_Type3>();
}

}  // namespace game
