// The scene in which a card grows, in place of the main one.
//
//   Task<> showing = MainAnimationScene::Show(
//       [=](MainAnimationScene& scene) { return scene.StartPowerUp(card, materials, result); });
//   co_await showing;
#pragma once

#include "engine/draw/camera.h"
#include "engine/run/component.h"
#include "engine/run/task.h"
#include "game/models/growth/evolution.h"

namespace game {

class GrowthShow;
struct GrowthLayers;

class MainAnimationScene : public Component {
 public:
  static constexpr std::string_view NAME = "MainAnimation";
  static void Register();
  static MainAnimationScene* Instance();                         // null unless the scene is loaded
  static Task<> LoadFigures(std::vector<std::string> assetIds);  // of the cards, so that nobody waits for them later
  // Ends when the animation does. The main scene comes back in every case: a failure is only reported, since the card
  // has grown already.
  static Task<> Show(std::function<Task<>(MainAnimationScene&)> play);

  // Each fetches the artwork and the sounds that it needs. The materials are one card of each kind.
  Task<> StartPowerUp(MetaCard targetCard, MetaCards materials, PowerUpResultModel result);
  Task<> StartEvolution(EvolutionType type, EvolutionCardModel::NeedItems needItems, EvolutionResultModel result);

 private:
  struct Needs;
  using CreateShow = std::function<std::shared_ptr<GrowthShow>(const GrowthLayers&)>;

  void OnCreate() override;
  void OnDestroy() override;
  Steps Play(Needs needs, CreateShow create);
  void EndShow();

  Handle<Camera> back2D_, back3D_, front2D_, front3D_;
  std::shared_ptr<GrowthShow> show_;
  std::function<void()> returnSounds_;
};

}  // namespace game
