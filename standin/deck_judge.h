// Whether a deck may fight online. It is judged here by the servers' own count, whatever the client has made of it.
#pragma once

#include <array>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "game/models/decks/deck_rule.h"
#include "standin/catalog.h"
#include "standin/refusal.h"

namespace standin {

// One rule, read once for many decks: whoever builds one can ask how far it still is from being allowed.
class DeckJudge {
 public:
  using Cards = std::vector<const CardDTO*>;  // the leader first

  DeckJudge(const Catalog& catalog, const JsonNode& rule);  // with the members with which answers tell it

  void Judge(const Cards& cards) const;  // refuses a deck for the first rule that it breaks
  // By how much it breaks all of them, in points of cost; any card too many or too few is worth more than its cost.
  int ExcessOf(const Cards& cards) const;
  int CopiesOver(const Cards& cards) const;
  int CostOf(const CardDTO& card) const;  // less what the rule cuts

 private:
  struct RarityLimit {
    std::vector<int> rarities;
    int minCost, maxCost, count;
  };

  void Examine(const Cards& cards, const std::function<void(APIStatus, int excess)>& tell) const;
  int LackingForType(const Cards& cards) const;
  int AgainstOfficialRules(const Cards& cards) const;

  std::array<std::optional<int>, 4> copies_;  // of the cards from S to C
  std::vector<std::string> banned_, leaders_, required_, ofSeason_;
  std::vector<std::vector<std::string>> pairs_;  // which never fight side by side
  std::vector<game::ImmutableDeckCostCutModel> cuts_;
  std::vector<RarityLimit> rarities_;
  std::vector<DeckType> types_;
  std::optional<int> maxCost_;
  int maxAuras_;
  bool isOfficial_;
};

void JudgeDeck(const Catalog& catalog, const std::vector<std::string>& cardIds, const JsonNode& rule);
bool HasTooManyCopies(const Catalog& catalog, const std::vector<std::string>& cardIds, const JsonNode& rule);
int CostUnder(const JsonNode& rule, const CardDTO& card);  // less what the rule cuts
JsonNode RuleOfKind(const Catalog& catalog, std::string_view deckKind);

}  // namespace standin
