// What a player holds of every currency and item, by the names that answers use. All features change it here alone, so
// that its books add up.
//
//   me.purse.Gain("evoitem", 3, "jewel_god");
//   me.purse.Pay("vc", 5, "", APIStatus::ERRORS_CONSUMEVC_SHORTAGEVC);
//
// Without an id: "gold", "vc" (the paid currency, bought or given), "reverse_coin", "battle_coin", "skin_coin",
// "royal_medal_1" to "royal_medal_3". With one: "evoitem", "event_coin", "gacha_ticket". Other kinds may be kept, too.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/describe.h"
#include "game/services/server/api_status.h"
#include "standin/names.h"

namespace standin {

class Catalog;

class Purse {
 public:
  // Of which there is one of its name, as answers tell them.
  static constexpr std::string_view PLAIN_KINDS[] = {
      "gold", "reverse_coin", "vc", "battle_coin", "skin_coin", "royal_medal_1", "royal_medal_2", "royal_medal_3"};
  // How much of it came from real money. "vc" counts it, too, and what was given is spent first.
  static constexpr std::string_view BOUGHT = "vc_bought";

  struct Holding {
    std::string kind, id;
    std::int64_t amount = 0, gained = 0, paid = 0;

    void Describe(Members& m) { m("kind", kind)("id", id)("amount", amount)("gained", gained)("paid", paid); }
  };

  // Of anything: clients count in 32 bits, and could not even log in with more than those hold.
  static constexpr std::int64_t MOST = 999'999'999;

  std::int64_t Of(std::string_view kind, std::string_view id = "") const;
  std::int64_t GainedOf(std::string_view kind, std::string_view id) const;          // ever
  void Gain(std::string_view kind, std::int64_t amount, std::string_view id = "");  // as far as there is room
  bool HasRoomFor(std::string_view kind, std::int64_t amount, std::string_view id = "") const;
  // With less than that he pays nothing, and the request is refused with that status.
  void Pay(std::string_view kind, std::int64_t amount, std::string_view id, APIStatus ifShort);

  const std::vector<Holding>& Holdings() const { return holdings_; }

  // "gold_before" and "gold_after", and lists such as "evoitem" with names from world/items.json, for what differs.
  void TellChanges(const Purse& before, const Catalog& catalog, JsonNode& answer) const;

  void Describe(Members& m) { m("holdings", holdings_); }

 private:
  Holding& At(std::string_view kind, std::string_view id);

  std::vector<Holding> holdings_;
};

}  // namespace standin
