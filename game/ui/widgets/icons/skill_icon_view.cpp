/*
 * Shows skill icons from an asset bundle as stacked canvas images, and adds a count and animations
 * for status icons. A view stores the wanted id and tries again on each late update until the
 * bundle has loaded, then looks the icon up and fills its layers. The views share one holder of
 * the bundle and its cache, which goes when the last owner does.
 */
#include "game/ui/widgets/icons/skill_icon_view.h"

#include <map>

#include "engine/base/number_text.h"
#include "engine/canvas/ui_container.h"
#include "engine/run/loop_state.h"
#include "game/services/assets/asset_bundle_manager.h"

namespace game {

class SkillIconView::Icons {
 public:
  // The loop state knows the holder only weakly: the first caller makes it and later ones join it.
  static std::shared_ptr<Icons> Shared() {
    std::weak_ptr<Icons>& known = LoopState<std::weak_ptr<Icons>>();
    std::shared_ptr<Icons> icons = known.lock();
    if (!icons) known = icons = std::make_shared<Icons>();
    return icons;
  }

  bool IsLoading() const { return held_->keepWaiting(); }

  // The pointer stays valid while the holder lives, since a std::map does not move its entries.
  // Misses are not remembered.
  const SkillIconInfo* Find(const std::string& id) {
    if (const auto found = cache_.find(id); found != cache_.end()) return &found->second;
    const auto bundle = AssetBundleManager::GetLoadFinishedAssetBundle(BUNDLE);
    // Shortened at the last underscore until the bundle has it: "a_b_c" tries "a_b_c", "a_b", then
    // "a". The result is cached under the full id.
    std::string name = id;
    while (bundle && !bundle->Contains(name) && name.rfind('_') != std::string::npos) name.resize(name.rfind('_'));
    auto sprite = bundle && bundle->Contains(name) ? bundle->LoadAsset<SpriteImage>(name) : nullptr;
    if (!sprite) return nullptr;
    return &(cache_[id] = {id, {{std::move(sprite), {}, {}}}});
  }

 private:
  std::shared_ptr<AssetBundleSearchAssetsOperation> held_ = AssetBundleManager::HoldAll({std::string(BUNDLE)});
  std::map<std::string, SkillIconInfo> cache_;
};

void SkillIconView::OnCreate() {
  icons_ = Icons::Shared();
}

void SkillIconView::SetSkillIconID(std::string_view assetId) {
  id_ = assetId;
  isWaiting_ = !id_.empty();
  isWaiting_ ? ShowWanted() : ResetAllSkillIcon();
}

void SkillIconView::ShowWanted() {
  if (!isWaiting_) return;
  if (!icons_) icons_ = Icons::Shared();
  // Still waiting, so the next late update tries again; until then the former icon stays.
  if (icons_->IsLoading()) return;
  // Cleared before the search, so an id that the bundle lacks is not looked for every frame.
  isWaiting_ = false;
  const SkillIconInfo* info = icons_->Find(id_);
  UpdateSkillIcon(info ? *info : SkillIconInfo{});
}

// Takes the id by value, because the text must outlast the frames spent waiting.
Steps SkillIconView::Cache(std::string assetId) {
  const std::shared_ptr<Icons> icons = Icons::Shared();
  while (icons->IsLoading()) co_yield NEXT_FRAME;
  icons->Find(assetId);
}

void SkillIconView::UpdateSkillIcon(const SkillIconInfo& info) {
  // Layers are added as needed and never removed; the loop below switches off the surplus. Seven
  // sprites use five layers, and two sprites after that leave three off.
  while (layers_.size() < std::min(info.spriteInfos.size(), MAX_LAYERS)) {
    auto& image = AddRect(Object(), "Layer").Object().AddComponent<CanvasImage>();
    image.takesPointer = false;
    image.color = tint_;
    layers_.emplace_back(&image);
  }
  for (std::size_t i = 0; i < layers_.size(); ++i) {
    SceneObject& layer = layers_[i]->Object();
    layer.SetActive(i < info.spriteInfos.size());
    if (!layer.ActiveSelf()) continue;
    const auto& [sprite, offset, scale] = info.spriteInfos[i];
    layers_[i]->sprite = sprite;
    RectOf(layer).Fill(offset.x, offset.y, -offset.x, -offset.y);
    layer.transform.SetLocalScale(scale == Vector2{} ? Vector3::One() : Vector3{scale.x, scale.y, 1});
  }
}

void SkillIconView::Tint(const Color& color) {
  // Remembered for layers that are created later.
  tint_ = color;
  for (const auto& layer : layers_) layer->color = color;
}

void SkillStatusIconView::SetAmount(int amount) {
  amount_ = amount;
  auto* slots = Object().GetComponent<UIContainer>();
  // The amount is stored even where there is no label. 3 reads "x3", while 1 or less leaves the
  // text empty.
  if (auto* text = slots && !slots->objects.empty() ? slots->GetObject<CanvasText>(0) : nullptr)
    text->text = amount > 1 ? "<size=90%>x<size=100%>" + NumberText(amount) : "";
}

void SkillStatusIconView::SetIcon(std::string_view assetId) {
  // Inactive children are searched too, so a hidden view is reused and not doubled.
  auto* icon = Object().GetComponentInChildren<SkillIconView>(true);
  (icon ? *icon : Object().AddComponent<SkillIconView>()).SetSkillIconID(assetId);
}

void SkillStatusIconView::SetPrevent(bool isPrevented) {
  Object().GetOrAddComponent<Animator>().SetBool("Seal", isPrevented);
}

void SkillStatusIconView::Trigger(std::string_view icon, std::string_view number) {
  Animator& animator = Object().GetOrAddComponent<Animator>();
  animator.SetTrigger(icon);
  animator.SetTrigger(number);
}

}  // namespace game
