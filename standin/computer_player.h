// Those whom the matching host offers when nobody else is looking (content/world/computer_players.txt).
#pragma once

#include "standin/player.h"

namespace standin {

// About as strong as the best deck of whom he meets.
class ComputerPlayer {
 public:
  ComputerPlayer(const Catalog& catalog, std::int64_t id, const Player& opponent, double now);
  ComputerPlayer(const ComputerPlayer&) = delete;
  static bool Is(const Catalog& catalog, std::int64_t id);
  // As he is for everybody, also when nobody plays against him.
  struct Profile {
    std::string name, comment;
    std::vector<std::string> cardIds;  // of his deck, the leader first
  };
  static Profile ProfileOf(const Catalog& catalog, std::int64_t id);
  static std::int64_t IdAt(const Catalog& catalog, std::int64_t turn);  // they take turns

  const Player& Record() const { return player_; }
  JsonNode DeckJson() const { return player_.DeckJson(*deck_); }

 private:
  void LevelWith(const Catalog& catalog, const Player& opponent);

  Player player_;
  OwnedDeck* deck_ = nullptr;
};

}  // namespace standin
