// The opponents that the server's matchmaking names. An empty text is one that the server did not send.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/models/profile/user.h"

namespace game {

class CardDeckModel;

struct PvPBattleOpponentModel : UserModel {
  bool IsNPC = false;  // the computer plays for him
  std::string NPCDeckToken;
  std::shared_ptr<CardDeckModel> NPCDeck;  // null for a person
  bool RealTime = false;                   // he listens for invitations just now
  std::string PlayServer;                  // on which the two meet
  std::string Ticket;
  int Distance = 0;
  int ClassMatchContinuosWonCount = 0;
  JsonNode AcceptInfo;  // what he sent with his acceptance

  // What a list says of all its entries counts for more than their own play server and ticket.
  explicit PvPBattleOpponentModel(const JsonNode& node, std::string playServer = {}, std::string ticket = {});
};

using PvPOpponentPtr = std::shared_ptr<PvPBattleOpponentModel>;

struct PvPBattleOpponentListModel {
  std::string PlayServer, Ticket;
  std::vector<PvPOpponentPtr> Opponents;

  PvPBattleOpponentListModel() = default;
  explicit PvPBattleOpponentListModel(const JsonNode& node);
  explicit PvPBattleOpponentListModel(PvPOpponentPtr only);

  int Count() const { return static_cast<int>(Opponents.size()); }
  void ChangeIsFriends(bool isFriend);
};

}  // namespace game
