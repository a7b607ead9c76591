/*
 * Hands a reward to the calling player by its kind: cards go to the box, purse kinds to the purse,
 * and a few kinds change the player directly. What finds no room becomes a gift in a stored
 * document. Cards are split one by one between box and gifts, while a purse reward goes whole to
 * one side or the other. Bought cards skip the room check.
 */
#include "standin/gifts.h"

#include <algorithm>
#include <stdexcept>

#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "game/definitions/app/app_model.h"
#include "standin/call.h"
#include "standin/features/features.h"
#include "standin/tags.h"

namespace standin {
namespace {

// Kinds with an id name it in a key of their own.
constexpr std::pair<std::string_view, std::string_view> KINDS_WITH_ID[] = {
    {"evoitem", "evoitem_id"}, {"event_coin", "event_coin_id"}, {"gacha_ticket", "gacha_ticket_id"}, {"tag", "tag_id"}};

bool IsCard(const JsonNode& reward) {
  return ToLower(reward["reward_type"].Value()) == "card";
}
std::int64_t AmountOf(const JsonNode& reward) {
  return AppModel::ParseJSONValue(reward, "amount", std::int64_t{1});
}

// Where it lies in a purse, if it does.
struct Pocket {
  std::string_view kind, id;
};
// Empty for kinds that no purse holds, such as cards and exp, so callers must check it before use.
std::optional<Pocket> PocketFor(const JsonNode& reward) {
  const std::string type = ToLower(reward["reward_type"].Value());
  for (const std::string_view kind : Purse::PLAIN_KINDS)
    if (type == kind) return Pocket{kind, ""};
  for (const auto& [kind, key] : KINDS_WITH_ID)
    if (type == kind) return Pocket{kind, reward[key].Value()};
  return std::nullopt;
}

void AddCard(Call& call, const JsonNode& reward) {
  const int level = AppModel::ParseJSONValue(reward, "level", 1);
  call.Me().AddCard(call.catalog, reward["card_id"].Value(), level, call.now);
}

void GiveCards(Call& call, const JsonNode& reward) {
  for (std::int64_t count = AmountOf(reward); count > 0; --count) {
    if (!call.Me().HasRoomFor(call.catalog, reward["card_id"].Value())) {
      // The rest goes as one gift: of 3 cards with room for 1, the first is added and a gift with
      // amount 2 is kept. The clone leaves the caller's reward unchanged.
      KeepCard(call, reward.Clone().Set("amount", count)).Set("untold", true);
      return;
    }
    AddCard(call, reward);
  }
}

// A ticket tells when its owner had the first one of its kind.
void NoteFirst(Call& call, std::string_view ticketId) {
  JsonNode known = call.Document("first tickets");
  // A later ticket with the same id must not move the first time.
  if (!known.Has(ticketId)) known.Set(ticketId, call.now);
}

}  // namespace

void Give(Call& call, const JsonNode& reward) {
  if (IsCard(reward)) return GiveCards(call, reward);
  const std::string type = ToLower(reward["reward_type"].Value());
  const std::int64_t amount = AmountOf(reward);
  if (type == "exp") return call.Me().GainExp(amount);
  // An amount of 2 adds 10 slots.
  if (type == "max_box_slot") return void(call.Me().boxSlots += 5 * static_cast<int>(amount));
  if (type == "profile_card_box") return GiveProfileCardBoxes(call, reward["box_id"].Value(), amount);
  // The kinds above have no pocket, so they must return before this lookup or they would end in
  // the exception.
  const std::optional<Pocket> pocket = PocketFor(reward);
  if (!pocket) throw std::invalid_argument("The stand-in cannot give " + type);
  if (!HasRoomFor(call, reward))
    return void(AddGift(call, reward, "これ以上は持てないため、こちらでお預かりしました。"));
  if (type == "tag") NoteNewTag(call, pocket->id, amount);
  if (type == "gacha_ticket") NoteFirst(call, pocket->id);
  call.Me().purse.Gain(pocket->kind, amount, pocket->id);
}

void Give(Call& call, std::string_view type, std::int64_t amount) {
  Give(call, JsonNode::Object({{"reward_type", type}, {"amount", amount}}));
}

bool HasRoomFor(Call& call, const JsonNode& reward) {
  const std::int64_t amount = AmountOf(reward);
  if (IsCard(reward)) return call.Me().HasRoomFor(call.catalog, reward["card_id"].Value(), amount);
  const std::optional<Pocket> pocket = PocketFor(reward);
  // Without a pocket nothing can be full, so exp, and an unknown kind too, counts as having room.
  return !pocket || call.Me().purse.HasRoomFor(pocket->kind, amount, pocket->id);
}

void GiveBought(Call& call, const JsonNode& reward) {
  if (!IsCard(reward)) return Give(call, reward);
  for (std::int64_t count = AmountOf(reward); count > 0; --count) AddCard(call, reward);
}

JsonNode AddGift(Call& call, const JsonNode& reward, std::string_view text, std::int64_t to) {
  JsonNode box = to == 0 ? call.Document("gifts") : call.DocumentOf("gifts", to);
  // The id comes from the running count, not from the list's length, so it isn't used again when
  // gifts leave the list: after a count of 4 comes gift_id 5.
  const auto count = AppModel::ParseJSONValue(box, "count", 0) + 1;
  JsonNode gifts = box.Has("gifts") ? box["gifts"] : JsonNode::Array();
  const JsonNode gift =
      JsonNode::Object({{"gift_id", count}, {"reward", reward.Clone()}, {"text", text}, {"time", call.now}});
  gifts.Add(gift);
  box.Set("count", count).Set("gifts", gifts);
  return gift;
}

JsonNode KeepCard(Call& call, const JsonNode& reward) {
  return AddGift(call, reward, "駒箱がいっぱいだったため、こちらでお預かりしました。");
}

}  // namespace standin
