/*
 * Reads the opponents named by matchmaking, alone or as a list. The list reads its play server and
 * ticket first and hands both to each opponent it builds, which falls back on its own node where
 * they are empty.
 */
#include "game/models/online/pvp_opponent.h"

#include "game/definitions/app/app_model.h"
#include "game/models/decks/deck.h"

namespace game {

PvPBattleOpponentModel::PvPBattleOpponentModel(const JsonNode& node, std::string playServer, std::string ticket)
    : UserModel(node),
      IsNPC(AppModel::ParseJSONValue(node, "is_npc", false)),
      NPCDeckToken(node["npc_deck_token"].Value()),
      RealTime(AppModel::ParseJSONValue(node, "realtime", false)),
      PlayServer(std::move(playServer)),
      Ticket(std::move(ticket)),
      Distance(AppModel::ParseJSONValue(node, "distance", 0)),
      ClassMatchContinuosWonCount(AppModel::ParseJSONValue(node, "class_match_continuous_won_count", 0)) {
  // Only an empty argument is replaced, so a value from the list wins over the entry's own.
  if (PlayServer.empty()) PlayServer = node["play_server"].Value();
  if (Ticket.empty()) Ticket = node["ticket"].Value();
  ClassRankId = AppModel::ParseEnum(node, "class_rank_id", game::ClassRankId::UNKNOWN);
  // Both conditions are needed: a deck sent for a person is ignored, and NPCDeck stays null.
  if (IsNPC && node.Has("npc_deck")) {
    const auto kind = std::make_shared<DeckKindInfoModel>(DeckKind::UNKNOWN);
    NPCDeck = std::make_shared<CardDeckModel>(kind, node["npc_deck"], nullptr);
  }
}

PvPBattleOpponentListModel::PvPBattleOpponentListModel(const JsonNode& node)
    : PlayServer(node["play_server"].Value()), Ticket(node["ticket"].Value()) {
  for (const JsonNode& entry : node["opponent"].Items())
    Opponents.push_back(std::make_shared<PvPBattleOpponentModel>(entry, PlayServer, Ticket));
}

// PlayServer is declared before Opponents, so it is copied before the pointer is moved away; keep
// that order. The pointer must not be null, and the list's own Ticket stays empty.
PvPBattleOpponentListModel::PvPBattleOpponentListModel(PvPOpponentPtr only)
    : PlayServer(only->PlayServer), Opponents{std::move(only)} {}

void PvPBattleOpponentListModel::ChangeIsFriends(bool isFriend) {
  for (const PvPOpponentPtr& opponent : Opponents) opponent->IsFriend = isFriend;
}

}  // namespace game
