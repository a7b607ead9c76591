// What the gachas give, and how often. Draws and the pages that tell the chances follow the same odds.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/json.h"
#include "standin/names.h"

namespace standin {

class Catalog;

struct GachaOdds {
  struct Prize {
    std::string kind;                  // as "chances" names it: "s_plus", "picked" ...
    std::vector<std::string> cardIds;  // each as likely as the others; empty: something that is no card
    double percent = 0;
  };
  std::vector<Prize> prizes;

  // `picked`: the player's favourites. `least`: nothing below that kind comes out; empty: anything may.
  GachaOdds(const Catalog& catalog, const JsonNode& gacha, const std::vector<std::string>& picked,
            std::string_view least = "");

  void Raise(std::string_view least, double times);  // that kind and the better ones; the others make room
  std::string Draw() const;                          // a card; empty: the other thing
};

// What the rule "bag_up" of a gacha makes more likely.
struct GachaBagUpKind {
  std::string_view least, title;
};
const GachaBagUpKind& BagUpKind(const JsonNode& rule);

const JsonNode& FindGacha(const Catalog& catalog, std::string_view id);  // of world/gachas.json; missing: none
std::vector<std::string> PickableCards(const JsonNode& gacha, std::string_view picked);  // a card, or those of a group

// The page on which a player reads the chances of that gacha. Empty for an unknown one.
std::string GachaPage(const Catalog& catalog, std::string_view id);

}  // namespace standin
