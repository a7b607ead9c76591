// The scene in which a card grows. Its user switches the main scene off, loads this one additively, awaits one of the
// two animations and unloads it again.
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
  static MainAnimationScene* Instance();  // null unless the scene is loaded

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
