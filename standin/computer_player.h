// Those whom the matching host offers when nobody else is looking (content/world/computer_players.txt).
#pragma once

#include "standin/player.h"

namespace standin {

// The battle for which he chooses his cards.
struct Challenge {
  struct Card {
    std::string id;
    int level = 1;
  };
  std::vector<Card> deck = {};         // that the other brings; empty: he is nobody's match in particular
  JsonNode rule = JsonNode::Object();  // of all decks in it, as answers tell it
  int percent = 100;                   // of that deck's strength
};

namespace ComputerPlayer {

bool Is(const Catalog& catalog, std::int64_t id);
std::int64_t IdAt(const Catalog& catalog, std::int64_t turn);  // they take turns

// As he is for everybody, also when nobody plays against him.
struct Profile {
  std::string name, comment;
  std::vector<std::string> cardIds;  // of his deck, the leader first
};
Profile ProfileOf(const Catalog& catalog, std::int64_t id);

// What he makes of his deck for that battle. The rule accepts it, as it accepts anybody's.
std::vector<OwnedCard> DeckFor(const Catalog& catalog, std::int64_t id, const Challenge& challenge);

}  // namespace ComputerPlayer

// How strong those are whom somebody meets, in percent of the deck that he brings. They begin below him, grow with his
// victories and give way when he loses, sooner the longer that goes on. So it settles where he wins six times in ten,
// whatever he owns and however he plays.
struct Handicap {
  int percent = 85;
  int run = 0;  // victories in a row; below 0: defeats

  Handicap After(bool hasWon) const;
};

}  // namespace standin
