// What the half time of a series shows in the battle scene, and how it reaches the server from there.
#pragma once

#include "game/screens/battle/states.h"
#include "game/services/online/royal_battle_half_time.h"
#include "game/ui/frame/bridge/between_games.h"

namespace game {

class HalfTimeScene final : public IHalfTimeScene {
 public:
  explicit HalfTimeScene(OnlineScene& online) : online_(online) {}
  HalfTimeScene(const HalfTimeScene&) = delete;
  ~HalfTimeScene() override;

  Task<JsonNode> Ask(const APIRequest& request) override;
  Task<> Tell(std::optional<std::string> title, std::string message) override;
  Task<> ShowOpponent() override;
  Task<SeriesDeckChoice> ChooseDeck(std::function<void()> opened) override;
  void EndChoice() override;
  void TakeDecks(CardDeckModel own, CardDeckModel opponents) override;
  std::string FailureMessage(std::string_view contactCode) const override;

 private:
  OnlineScene& online_;
  const std::shared_ptr<BetweenGamesFlow::Handle> screen_ = std::make_shared<BetweenGamesFlow::Handle>();
};

}  // namespace game
