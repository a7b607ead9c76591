// What a player is given. It lands in his purse, his box or, where that has no room, among his gifts.
#pragma once

#include <cstdint>
#include <string_view>

#include "engine/base/json.h"
#include "standin/names.h"

namespace standin {

class Call;

// Rewards as answers and tables write them: {"reward_type": "GOLD", "amount": 500}, {"reward_type": "CARD", "card_id":
// "c01"}. One of an unknown kind raises std::invalid_argument.
void Give(Call& call, const JsonNode& reward);
void Give(Call& call, std::string_view type, std::int64_t amount);  // "GOLD", or another that needs no more words
bool HasRoomFor(Call& call, const JsonNode& reward);                // for all of it
// What he has bought he looks for in his box: it lies there, also when that was full.
void GiveBought(Call& call, const JsonNode& reward);

// The gift box: {"count": of all that ever came, "gifts": [{"gift_id", "reward", "text", "time"}]}, oldest first. Gives
// the new one.
JsonNode AddGift(Call& call, const JsonNode& reward, std::string_view text, std::int64_t to = 0);  // 0: the caller
// A card that his box has no room for.
JsonNode KeepCard(Call& call, const JsonNode& reward);

}  // namespace standin
