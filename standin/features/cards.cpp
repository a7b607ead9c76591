// The card box and the bank.
#include "game/services/server/request_values.h"
#include "standin/features/features.h"

namespace standin {
namespace {

// Always in full, whatever the client says that it has cached.
JsonNode List(Call& call) {
  JsonNode cards = JsonNode::Array();
  for (const OwnedCard& card : call.Me().cards) cards.Add(card.Json());
  return JsonNode::Object({{"card_box", JsonNode::Object({{"card", cards}})}});
}

JsonNode Summary(Call& call) {
  JsonNode cards = JsonNode::Array();
  for (const OwnedCard& card : call.Me().cards)
    cards.Add(JsonNode::Object({{"card_id", card.cardId}, {"card_uqid", card.uqId}}));
  return JsonNode::Object({{"card", cards}});
}

JsonNode Reference(Call& call) {
  return JsonNode::Object({{"reference_card_id", Endpoints::ArrayOf(call.Me().knownCardIds)}});
}

JsonNode Bank(Call& call) {
  JsonNode bank = JsonNode::Array();
  for (const BankedCards& entry : call.Me().bank)
    bank.Add(JsonNode::Object({{"card_id", entry.cardId}, {"count", entry.count}}));
  return JsonNode::Object({{"card_bank", bank}});
}

JsonNode Protect(Call& call) {
  call.Me().Card(call.Text("card_uqid")).isProtected = call.Flag("switch");
  return {};
}

JsonNode Check(Call& call) {
  call.Me().Card(call.Text("card_uqid")).isNew = false;
  return {};
}

JsonNode SetFavorite(Call& call) {
  Player& me = call.Me();
  me.favorites.clear();
  for (const std::string& uqId : call.Texts("favorite_card_uqid")) me.favorites.push_back(me.Card(uqId).uqId);
  if (me.favorites.empty() || me.favorites.size() > 6) throw Refusal{APIStatus::ERRORS_FAVORITE_INVALIDCARDCOUNT};
  return {};
}

JsonNode SetHelper(Call& call) {
  Player& me = call.Me();
  const OwnedCard& card = me.Card(call.Text("card_uqid"));
  const int tribe = call.Int("element");
  if (tribe < 1 || tribe > std::ssize(me.helpers) || tribe != call.catalog.Card(card.cardId).Element) {
    throw Refusal{APIStatus::ERRORS_SETHELPER_INVALIDELEMENT};
  }
  me.helpers[tribe - 1] = card.uqId;
  return {};
}

}  // namespace

void AddCardRoutes(Routes& routes) {
  routes["/cardbox/list"] = {List};
  routes["/cardbox/summary"] = {Summary};
  routes["/cardbox/reference"] = {Reference};
  routes["/cardbox/protect"] = {Protect};
  routes["/cardbox/check"] = {Check};
  routes["/cardbox/setfavorite"] = {SetFavorite};
  routes["/cardbox/sethelper"] = {SetHelper};
  routes["/cardbank/list"] = {Bank};
}

}  // namespace standin
