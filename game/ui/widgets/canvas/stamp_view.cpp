/*
 * Loads a stamp's template from its bundle, hangs a hidden copy of it under this node and plays
 * its animation. LoadStamp has to finish before PlayStamp finds a stamp to show. Both are routines
 * that go on over several frames, so PlayStamp checks after each frame whether it is still the
 * latest play.
 */
#include "game/ui/widgets/canvas/stamp_view.h"

#include "engine/canvas/animator.h"
#include "engine/canvas/ui_container.h"
#include "game/services/assets/asset_bundle_manager.h"
#include "game/services/assets/asset_bundle_utils.h"
#include "game/ui/widgets/canvas/canvas_view.h"

namespace game {

Steps StampView::LoadStamp(std::string id, std::string type) {
  if (id == loadedStampId_) co_return;
  loadedStampId_.clear();
  if (const ObjectRef before = std::exchange(stamp_, nullptr)) before->Destroy();
  if (!AssetBundleUtils::StampVersionExists(id)) co_return;

  const auto search = AssetBundleUtils::SearchCommonStamp(id);
  co_yield search;
  if (search->success) type = "common";
  const auto load = AssetBundleUtils::LoadStamp(id, type);
  co_yield load;
  const auto original = load->HasError() ? nullptr : load->GetAsset<SceneTemplate>();
  if (!original) co_return;
  stamp_ = &TemplateContainer::Instantiate(original->Object(), Object(), {});
  stamp_->SetActive(false);
  // Set only on success, so that asking for the same id after a failure loads again.
  loadedStampId_ = id;
}

Steps StampView::PlayStamp() {
  const ObjectRef stamp = stamp_;
  const int play = ++plays_;
  if (!stamp) co_return;
  Animator& animator = stamp->GetOrAddComponent<Animator>();
  stamp->SetActive(true);
  do {
    animator.Play(animator.GetState().name);
    do {
      co_yield NEXT_FRAME;
      // A play that was overtaken leaves without hiding the stamp, which the newer play may be
      // showing.
      if (play != plays_ || !stamp) co_return;
    } while (animator.GetState().normalizedTime < 1);
  } while (Loop);
  stamp->SetActive(false);
}

}  // namespace game
