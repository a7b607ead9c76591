/*
 * Runs the animation of a card's growth in a separate scene while the main cameras are off. Show
 * loads the scene and hands its component to the caller's function, which starts StartPowerUp or
 * StartEvolution. Both go through Play, which fetches artwork and sounds, creates the matching
 * GrowthShow and runs its steps. Whether it finishes, fails or is cancelled, the scene is unloaded
 * and the main cameras return if the main scene still exists.
 */
#include "game/ui/cards/growth/animation_scene.h"

#include "engine/run/scene.h"
#include "game/base/crash_report.h"
#include "game/base/view/device_type.h"
#include "game/services/assets/asset_bundle_manager.h"
#include "game/services/assets/asset_bundle_utils.h"
#include "game/services/assets/audio_utils.h"
#include "game/services/assets/linkage_swf.h"
#include "game/ui/cards/growth/evolution_animation.h"
#include "game/ui/cards/growth/power_up_animation.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/widgets/views/backgrounds.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {

struct MainAnimationScene::Needs {
  LinkageSWF::Entry artwork;
  AudioBankType sounds;
};

void MainAnimationScene::Register() {
  GameScenes().Register(std::string(NAME),
                        [] { SceneObject::Create("MainAnimationScene").AddComponent<MainAnimationScene>(); });
}

MainAnimationScene* MainAnimationScene::Instance() {
  const Scene* scene = GameScenes().Find(NAME);
  return scene ? scene->FindComponent<MainAnimationScene>() : nullptr;
}

// The depths 50 to 53 stack a stage, particles, a stage and particles from back to front. The two
// particle cameras use separate layers, so an effect shows behind or before the front stage
// according to the layer it is made on.
void MainAnimationScene::OnCreate() {
  constexpr int FRONT_LAYER = 10, BACK_LAYER = 11;
  using namespace CameraHelper;
  back2D_ = &AddStageCamera("swf_2D_Back", 50, &Object());
  back3D_ = &AddLayerCamera("particle_Back_3D", 51, BACK_LAYER, &Object());
  front2D_ = &AddStageCamera("swf_2D_Front", 52, &Object());
  front3D_ = &AddLayerCamera("particle_Front_3D", 53, FRONT_LAYER, &Object());
  StageOf(*back2D_).AddChild(std::make_shared<BackgroundView>(BackgroundStyle::BLACK));
}

namespace {

// Holds the main cameras off for as long as it lives. The work of coming back is in the
// destructor, so it also happens when the coroutine is left by an exception.
struct InPlaceOfMainScene {
  InPlaceOfMainScene() { CameraHelper::ActivateMain(false); }
  InPlaceOfMainScene(const InPlaceOfMainScene&) = delete;
  ~InPlaceOfMainScene() {
    GameScenes().Unload(MainAnimationScene::NAME);  // also one that is still to come
    if (MainScene::Instance()) CameraHelper::ActivateMain(true);
  }
};

}  // namespace

Task<> MainAnimationScene::LoadFigures(std::vector<std::string> assetIds) {
  return AssetBundleUtils::PreloadCharas(EngineUtils::IsTablet() ? "Main" : "512", true, assetIds);
}

Task<> MainAnimationScene::Show(std::function<Task<>(MainAnimationScene&)> play) {
  // Must be made before the scene is loaded, so that a failure or cancellation during loading is
  // undone as well.
  const InPlaceOfMainScene place;
  try {
    co_await GameScenes().Load(NAME, LoadMode::ADDITIVE);
    co_await play(*Instance());
  } catch (const Cancelled&) {
    // A cancellation goes on to whoever awaits, while other failures end here and the caller
    // carries on as after a finished animation.
    throw;
  } catch (const std::exception& failure) {
    CrashReportHelper::LogException(failure);
  }
}

Task<> MainAnimationScene::StartPowerUp(MetaCard targetCard, MetaCards materials, PowerUpResultModel result) {
  // The lambda copies its arguments, because it runs only after the artwork and sounds have been
  // waited for.
  return StartRoutine(Play({LinkageSWF::CARD_POWERUP, AudioBankType::MAIN_POWERUP}, [=](const auto& layers) {
    return std::make_shared<PowerUpAnimationView>(targetCard, materials, result, layers);
  }));
}

Task<> MainAnimationScene::StartEvolution(EvolutionType type, EvolutionCardModel::NeedItems needItems,
                                          EvolutionResultModel result) {
  return StartRoutine(Play({LinkageSWF::CARD_EVOLVE, AudioBankType::MAIN_EVOLUTION}, [=](const auto& layers) {
    return std::make_shared<EvolutionAnimationView>(type, needItems, result, layers);
  }));
}

// The card has grown already, so what cannot be loaded is done without.
Steps MainAnimationScene::Play(Needs needs, CreateShow create) {
  std::vector<std::string> bundles;
  for (const auto& artwork : {needs.artwork, LinkageSWF::CHARACTER, LinkageSWF::CARD_DETAIL, LinkageSWF::COMMON_NUMBER})
    bundles.push_back(LinkageSWF::GetSwfBundleName(artwork));
  // Kept as a local of the routine, so the hold on the bundles lasts through the whole show.
  const auto held = AssetBundleManager::HoldAll(bundles);
  co_yield held;
  const auto sounds = AudioUtils::LoadBank(needs.sounds);
  co_yield sounds;
  // Only a bank that loaded without error is noted for return.
  if (!sounds->HasError()) returnSounds_ = [bank = needs.sounds] { AudioUtils::UnloadBank(bank); };

  const GrowthLayers layers{CameraHelper::StageOf(*back2D_), *back3D_, *front3D_};
  show_ = CameraHelper::StageOf(*front2D_).AddChild(create(layers));
  co_yield show_->Play();
  EndShow();
}

void MainAnimationScene::EndShow() {
  // Reached at the end of Play and again from OnDestroy. The exchange empties the callback, so the
  // sound bank is unloaded once.
  EndView(show_);
  if (const auto giveBack = std::exchange(returnSounds_, nullptr)) giveBack();
}

void MainAnimationScene::OnDestroy() {
  // The routines stop first, since their steps work on the show that EndShow takes down.
  StopAllRoutines();
  EndShow();
}

}  // namespace game
