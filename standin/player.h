// A player as the server keeps him. What his state does not allow raises a Refusal.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/describe.h"
#include "standin/catalog.h"
#include "standin/purse.h"
#include "standin/refusal.h"

namespace standin {

// The records are stored by position: a new member goes to the end of its Describe, and reads as empty in old files.

struct OwnedCard {
  std::string uqId, cardId;
  int level = 1, skill1Level = 1, skill2Level = 1, hpPlus = 0, attackPlus = 0;
  std::int64_t exp = 0;
  double getTime = 0;
  bool isNew = true, isProtected = false;

  JsonNode Json() const;
  void Describe(Members& m);
};

struct OwnedDeck {
  std::string kind;  // as "normal"
  int no = 0;
  std::string name = {};
  std::vector<std::string> cardUqIds = {};  // the leader first
  int groupNo = 0;                          // of a kind that has groups, from 1

  void Describe(Members& m);
};

struct BankedCards {
  std::string cardId;
  int count = 0;

  void Describe(Members& m) { m("cardId", cardId)("count", count); }
};

struct Player {
  static constexpr int MAX_RANK = 100, MAX_COST = 200, SECONDS_FOR_A_STAMINA = 180;

  std::int64_t id = 0;
  std::string uqId, name, comment;
  std::string uuid, salt, passphrase;  // of his device
  double joinTime = 0, lastLogin = 0;
  int loginCount = 0;  // days on which he came
  bool operatingPush = true;
  std::string tutorialStatus;
  int firstPlayStatus = 0;

  std::int64_t exp = 0;
  Purse purse;
  int stamina = 0;
  double staminaTime = 0;  // from which the next point is counted

  int boxSlots = 0, lastCardNo = 0;
  std::vector<OwnedCard> cards;
  std::vector<BankedCards> bank;
  std::vector<std::string> knownCardIds;  // all that he has ever owned
  std::vector<std::string> favorites;     // unique ids; the first is his face
  std::vector<std::string> helpers;       // likewise, for god, demon and dragon; empty: none
  std::vector<OwnedDeck> decks;
  std::vector<std::string> profileTags;    // beside his name, by id; empty: none
  std::vector<std::string> displayTitles;  // likewise, as requests name them

  // As beginning.json and new_player.txt say, in that folder of content/world ("experienced/") whatever the variant.
  static Player New(std::int64_t id, const Catalog& catalog, double now, const std::string& folder = "");

  static std::int64_t ExpOfRank(int rank);  // at which it begins
  int Rank() const;
  int MaxStamina() const { return 40 + Rank(); }
  void RecoverStamina(double now);  // done before every request
  void SpendStamina(int points);
  std::int64_t ExpPercent() const;    // of the way to the next rank
  void GainExp(std::int64_t points);  // a new rank refills the stamina

  bool HasRoomFor(const Catalog& catalog, std::string_view cardId, std::int64_t copies = 1) const;
  // References hold until a card is added or removed.
  OwnedCard& AddCard(const Catalog& catalog, std::string_view cardId, int level, double now);
  OwnedCard& Card(std::string_view uqId);
  const OwnedCard& Card(std::string_view uqId) const;
  void RemoveCard(std::string uqId);  // also from decks, favourites and helpers
  OwnedDeck& Deck(std::string_view kind, int no, int groupNo = 0);
  static bool IsLentCard(const std::string& uqId) { return uqId.starts_with("RENTAL-"); }  // a deck may hold such too

  // As answers tell them.
  JsonNode UserJson(const Catalog& catalog) const;
  JsonNode DeckJson(const OwnedDeck& deck) const;  // with its cards in full
  // "gold_before", "gold_after" and their like for what differs, and the cards that are new under "card".
  JsonNode ChangesSince(const Player& before, const Catalog& catalog) const;

  void Describe(Members& m) { DescribeWith(m, true); }
  void DescribeWith(Members& m, bool hasLastLogin);  // which those of older_worlds.cpp had not
};

// What somebody was given while he was not asking. He is told later, when he may have more, or have paid some of it.
struct Gains {
  std::int64_t exp = 0;
  std::vector<Purse::Holding> purse{};
  std::vector<std::string> cards{};  // by their unique ids

  static Gains Between(const Player& before, const Player& after);
  Player Without(Player owner) const;  // as if he had yet to be given them
  void Describe(Members& m) { m("exp", exp)("purse", purse)("cards", cards); }
};

}  // namespace standin
