// Cards and decks, and where they are drawn and bought.
#include <algorithm>
#include <array>
#include <stdexcept>

#include "game/definitions/decks/deck_definition.h"
#include "game/services/server/endpoints.h"
#include "game/services/server/endpoints/material_keys.h"

namespace game::Endpoints {

using namespace APIFlags;

// Turns the materials into two keys: single cards by their own ids, and banked cards as a card id
// with a count. UqIds "a" and "b" with a bank entry of 3 for "c" give material_card_uqid ["a",
// "b"] and material_card_bank [{"card_id": "c", "count": 3}]. Both keys are there even when the
// bank is empty, which then gives an empty array. It stands outside the unnamed namespace, so
// other files can call it; here evolution and card trade use it.
JsonNode KeysOf(const MaterialCards& materials) {
  JsonNode bank = JsonNode::Array();
  for (const auto& [id, count] : materials.Bank) bank.Add(JsonNode::Object({{"card_id", id}, {"count", count}}));
  return JsonNode::Object({{"material_card_uqid", ArrayOf(materials.UqIds)}, {"material_card_bank", bank}});
}

namespace {

// The leader first; places that are free are null.
JsonNode PlacesOf(const DeckToSet& deck) {
  // The number of places to fill up to: 5 cards are followed by 11 nulls, an empty deck becomes 16
  // nulls, and a deck of 16 gets none.
  constexpr size_t deckSize = 16;
  // A copy, because the rotation below reorders the cards and the caller's deck is const.
  std::vector<DeckToSet::Card> cards = deck.Cards;
  // Compares by UqId through the projection and stops at the first match. If the leader is not
  // among the cards, the result is end() and the cards keep their order.
  const auto leader = std::ranges::find(cards, deck.LeaderUqId, &DeckToSet::Card::UqId);
  // Moves the leader to the front and shifts the cards before it back by one, keeping their order:
  // A B C D with leader C becomes C A B D, where a swap would give C B A D. The test for end()
  // must stay, since leader + 1 would otherwise step past the end.
  if (leader != cards.end()) std::rotate(cards.begin(), leader, leader + 1);
  JsonNode places = JsonNode::Array();
  for (const DeckToSet::Card& card : cards)
    places.Add(JsonNode::Object({{"card_uqid", card.UqId}, {"ownership", card.Ownership}}));
  while (places.Count() < deckSize) places.Add(JsonNode::Null());
  return places;
}

// Writes out the whole log as members of a request. Two keys appear only when they have something
// to say, request_deck_type and stage_id; the rest are set whatever their value. RecommendationLog
// sends the result as it is, SetDeckKeysOf a shortened form.
JsonNode KeysOf(const DeckRecommendLog& log) {
  JsonNode keys = JsonNode::Object({{"deck_kind", WordOf(log.Kind)}, {"request_id", log.RequestId}});
  // An UNKNOWN type leaves the key out altogether instead of sending a word for it.
  if (log.RequestDeckType != DeckType::UNKNOWN) keys.Set("request_deck_type", WordOf(log.RequestDeckType));
  keys.Set("request_deck_cost", log.RequestDeckCost)
      .Set("request_card_id", ArrayOf(log.RequestCardIds))
      .Set("response_card_id", ArrayOf(log.ResponseCardIds))
      .Set("complement_card_id", ArrayOf(log.ComplementCardIds));
  // No stage means no key, not an empty string.
  if (!log.StageId.empty()) keys.Set("stage_id", log.StageId);
  return keys.Set("response_total_hp", log.ResponseTotalHp)
      .Set("response_total_attack", log.ResponseTotalAttack)
      .Set("complement_total_hp", log.ComplementTotalHp)
      .Set("complement_total_attack", log.ComplementTotalAttack);
}

// Starts from the full log and takes the complement keys away, so a key newly added to KeysOf also
// turns up in the set deck request unless it is removed here too.
JsonNode SetDeckKeysOf(const DeckRecommendLog& log) {
  JsonNode keys = KeysOf(log);
  // These names must match those set in KeysOf letter by letter. If one is renamed there only, it
  // is no longer removed and goes out with the deck.
  for (Text key : {"complement_card_id", "complement_total_hp", "complement_total_attack"}) keys.Remove(key);
  return keys;
}

// A null log means there was no recommendation to report, and the result is a default APIRequest
// without a path. Callers have to allow for that, as with the leave calls of the battles.
APIRequest RecommendationLog(Text path, const DeckRecommendLog* log) {
  return log ? APIRequest(path, NONE).WithMembers(KeysOf(*log)) : APIRequest();
}

// The index counts only when there are at least two MiracleIds. With "a" and "b", index 1 gives
// "b"; with "a" alone, gacha.Id is returned and the index is ignored. An index outside the list
// makes at() throw std::out_of_range, and a negative one ends up there too once converted to an
// unsigned size. The result is a reference into gacha, so it must not outlive it.
const std::string& DrawnId(const GachaIds& gacha, int index) {
  return gacha.MiracleIds.size() > 1 ? gacha.MiracleIds.at(index) : gacha.Id;
}

// The shops take a list even though one kind of goods is bought at a time: Goods(7, 2) gives
// [{"goods_id": 7, "buy_count": 2}]. The caller chooses the key it is sent under: card, evoitem or
// goods.
JsonNode Goods(int goodsId, int count) {
  return JsonNode::Array({JsonNode::Object({{"goods_id", goodsId}, {"buy_count", count}})});
}

}  // namespace

// --- The card box

APIRequest CardBoxListAPI(JsonNode cachedCards) {
  // Taken by value and moved on, so a caller that moves its node in avoids copying the whole list
  // of cards.
  return APIRequest("/cardbox/list", MASTER_CHECK).With("card", std::move(cachedCards));
}

// Protects and unprotects through the same endpoint; isProtect becomes the value of "switch".
APIRequest CardBoxProtectAPI(Text cardUqId, bool isProtect) {
  return APIRequest("/cardbox/protect", MASTER_CHECK).With("card_uqid", cardUqId).With("switch", isProtect);
}

APIRequest CardBoxSaleAPI(const Texts& cardUqIds) {
  return APIRequest("/cardbox/sale", MASTER_CHECK | TRANSACTION).WithTexts("card_uqid", cardUqIds);
}

APIRequest CardBoxSetFavoriteAPI(const Texts& favoriteCardUqIds) {
  return APIRequest("/cardbox/setfavorite", MASTER_CHECK).WithTexts("favorite_card_uqid", favoriteCardUqIds);
}

APIRequest CardBoxSetHelperAPI(Tribe tribe, Text cardUqId) {
  // Only these three tribes can have a helper. Any other value throws before a request exists, so
  // nothing is sent for it.
  if (tribe != Tribe::GOD && tribe != Tribe::DEMON && tribe != Tribe::DRAGON)
    throw std::invalid_argument("This tribe has no helper");
  // The tribe is sent as the number of its enumerator, so renumbering Tribe would change what the
  // server receives.
  return APIRequest("/cardbox/sethelper", MASTER_CHECK)
      .With("element", static_cast<int>(tribe))
      .With("card_uqid", cardUqId);
}

// The materials become members of the request itself, beside base_card_uqid, in the same form as
// in CardTradeShopTradeCardAPI.
APIRequest CardBoxEvolutionAPI(Text baseCardUqId, Text evolutionCardId, bool isGeneralEvolution,
                               const MaterialCards& materials) {
  return APIRequest("/cardbox/evolution", MASTER_CHECK)
      .With("base_card_uqid", baseCardUqId)
      .With("evolution_card_id", evolutionCardId)
      .With("general_evolution", isGeneralEvolution)
      .WithMembers(KeysOf(materials));
}

APIRequest CardBoxCheckAPI(Text cardUqId) {
  return APIRequest("/cardbox/check", NONE).With("card_uqid", cardUqId);
}

APIRequest CardBoxZoomInAPI(Text cardId) {
  return APIRequest("/cardbox/zoomin", NONE).With("card_id", cardId);
}

APIRequest EvolutionItemBoxListAPI() {
  return APIRequest("/evoitembox/list", MASTER_CHECK);
}

// One item is sold per call, yet it is wrapped in an array with a single object, in the same way
// as Goods does for purchases.
APIRequest EvolutionItemBoxSaleAPI(Text itemId, int count) {
  return APIRequest("/evoitembox/sale", MASTER_CHECK | TRANSACTION)
      .With("evoitem", JsonNode::Array({JsonNode::Object({{"evoitem_id", itemId}, {"sale_count", count}})}));
}

// --- Decks

APIRequest DeckListAPI(bool withTrialDeck) {
  return APIRequest("/deck/list", MASTER_CHECK).With("with_trial_deck", withTrialDeck);
}

// Sends the whole deck, not a change to it: PlacesOf fills every free place with null. ColosseumId
// is passed on only when the kind is a colosseum deck, so a value left over in another kind of
// deck is ignored. An empty name is left out.
APIRequest SetDeckAPI(const DeckToSet& deck, const DeckRecommendLog* recommendation) {
  // recommendation may be null and then becomes a null node. Otherwise it is sent without the
  // complement keys, which only the two recommendation logs below carry.
  return APIRequest("/deck/setdeck", MASTER_CHECK)
      .With("group_no", deck.GroupNo)
      .With("deck_card", PlacesOf(deck))
      .With("colosseum_id", DeckDefinition::IsColosseumDeck(deck.Kind) ? deck.ColosseumId : std::nullopt)
      .With("deck_no", deck.No)
      .With("deck_kind", WordOf(deck.Kind))
      .WithUnlessEmpty("name", deck.Name)
      .With("recommendation", recommendation ? SetDeckKeysOf(*recommendation) : nullptr);
}

// Here the name goes through plain With, so an empty name is not filtered out as it is in
// SetDeckAPI.
APIRequest ChangeDeckNameAPI(DeckKind deckKind, int deckNo, OptionalText name, std::optional<int> groupNo) {
  return APIRequest("/deck/changename", MASTER_CHECK)
      .With("group_no", groupNo)
      .With("deck_kind", WordOf(deckKind))
      .With("deck_no", deckNo)
      .With("name", name);
}

APIRequest RemoveDeckAPI(int deckNo, DeckKind deckKind, std::optional<int> groupNo) {
  return APIRequest("/deck/removedeck", MASTER_CHECK)
      .With("group_no", groupNo)
      .With("deck_no", deckNo)
      .With("deck_kind", WordOf(deckKind));
}

// deckNo and deckId are neighbouring ints, as are the two optional numbers after them, so
// arguments in the wrong order still compile. The kind also comes before the number here, the
// reverse of RemoveDeckAPI.
APIRequest StockDeckLoadAPI(DeckKind deckKind, int deckNo, int deckId, std::optional<int> stockDeckNo,
                            std::optional<int> groupNo) {
  return APIRequest("/stockdeck/load", MASTER_CHECK)
      .With("group_no", groupNo)
      .With("deck_kind", WordOf(deckKind))
      .With("deck_no", deckNo)
      .With("deck_id", deckId)
      .With("stock_deck_no", stockDeckNo);
}

APIRequest CreateDeckRecipeAPI(const Texts& cardIds, DeckKind deckKind) {
  return APIRequest("/deck/createdeckrecipe", MASTER_CHECK)
      .WithTexts("card_id", cardIds)
      .With("deck_kind", WordOf(deckKind));
}

APIRequest LoadDeckRecipeAPI(Text deckRecipe) {
  return APIRequest("/deck/loaddeckrecipe", MASTER_CHECK).With("deck_recipe", deckRecipe);
}

APIRequest CopyDeckRecipeLogAPI(Text deckRecipe, bool fromTopDeck, Text routeType) {
  return APIRequest("/deck/copydeckrecipe", NONE)
      .With("deck_recipe", deckRecipe)
      .With("from_top_deck", fromTopDeck)
      .With("route_type", routeType);
}

APIRequest ReserveDeckRecipeLogAPI(Text deckRecipe, Text reserveType) {
  return APIRequest("/deck/reservedeckrecipe", NONE).With("deck_recipe", deckRecipe).With("reserve_type", reserveType);
}

// Without a stage the key is left out, which matches how stage_id is treated in the recommendation
// log.
APIRequest DeckRecommendAPI(Text stageId) {
  return APIRequest("/deck/recommend", MASTER_CHECK | PLAIN_ANSWER).WithUnlessEmpty("stage_id", stageId);
}

// Differs from DeckRecommendResultAPI only in the path. Both send the full log, and both give a
// default request when the pointer is null.
APIRequest DeckRecommendCancelAPI(const DeckRecommendLog* recommendation) {
  return RecommendationLog("/deck/recommendcancel", recommendation);
}

APIRequest DeckRecommendResultAPI(const DeckRecommendLog* recommendation) {
  return RecommendationLog("/deck/recommendresult", recommendation);
}

APIRequest DeckDetabaseListAPI() {
  return APIRequest("/deckdatabase/list", MASTER_CHECK | PLAIN_ANSWER);
}

APIRequest DeckDatabaseRankingAPI(Text archetypeId) {
  return APIRequest("/deckdatabase/ranking", MASTER_CHECK | PLAIN_ANSWER).With("archetype_id", archetypeId);
}

APIRequest DeckDatabaseShowAPI(Text archetypeId) {
  return APIRequest("/deckdatabase/show", PLAIN_ANSWER).With("archetype_id", archetypeId);
}

// --- Gachas

APIRequest GachaListAPI() {
  return APIRequest("/gacha/list", MASTER_CHECK | PLAIN_ANSWER);
}

APIRequest GachaTicketlistAPI() {
  return APIRequest("/gacha/ticketlist", MASTER_CHECK);
}

APIRequest GachaGoldAPI(Text gachaId, int times) {
  return APIRequest("/gacha/gold", MASTER_CHECK | TRANSACTION).With("gacha_id", gachaId).With("times", times);
}

// Pays with either a ticket or vc_count, never with both. A price of 300 with a ticket sends
// gacha_ticket_id, and 300 without one sends vc_count 300.
APIRequest GachaVCAPI(const GachaIds& gacha, int times, int index, int price, OptionalText usedTicketId) {
  APIRequest request("/gacha/vc", MASTER_CHECK | TRANSACTION);
  request.With("gacha_id", DrawnId(gacha, index)).With("times", times);
  // A price of 0 or less ignores the ticket: the request says vc_count 0 and the ticket is not
  // named, so it is not offered for a draw that costs nothing.
  return price > 0 && usedTicketId ? request.With("gacha_ticket_id", usedTicketId) : request.With("vc_count", price);
}

APIRequest GachaEventCoinAPI(const GachaIds& gacha, int times, int index, Text eventCoinId) {
  return APIRequest("/gacha/eventcoin", MASTER_CHECK | TRANSACTION)
      .With("gacha_id", DrawnId(gacha, index))
      .With("times", times)
      .With("event_coin_id", eventCoinId);
}

// Like the VC and event coin draws it finds its gacha through DrawnId, but it sends no times.
APIRequest GachaDeckAPI(const GachaIds& gacha, int index) {
  return APIRequest("/gacha/deck", MASTER_CHECK | TRANSACTION).With("gacha_id", DrawnId(gacha, index));
}

// answerIndex counts from 0 and the server's answer from 1, so the first answer, index 0, is sent
// as 1.
APIRequest GachaSummervacationAPI(Text gachaId, int answerIndex) {
  return APIRequest("/gacha/summervacation", MASTER_CHECK | TRANSACTION)
      .With("gacha_id", gachaId)
      .With("answer", answerIndex + 1);
}

APIRequest GachaOneMoreAPI(OneMoreGacha kind, Text gachaId, std::optional<int> times) {
  // The order must follow the values of OneMoreGacha, because the enumerator is used as the index.
  // A new kind needs its path at the same position and a larger array.
  constexpr std::array<Text, 4> paths = {"/gacha/gwcoincat", "/gacha/costimergachaspin", "/gacha/summermashgachaspin",
                                         "/gacha/gwbingo"};
  // A kind with a value above 3 makes at() throw std::out_of_range instead of reading past the
  // array.
  return APIRequest(paths.at(static_cast<size_t>(kind)), MASTER_CHECK | TRANSACTION)
      .With("gacha_id", gachaId)
      .With("times", times);
}

APIRequest GachaChoiceAPI(Text gachaId) {
  return APIRequest("/gacha/choice", MASTER_CHECK).With("gacha_id", gachaId);
}

APIRequest GachaChoiceFixedAPI(Text cardToken) {
  return APIRequest("/gacha/choicefixed", MASTER_CHECK).With("card_token", cardToken);
}

// Carries TRANSACTION, which GachaChoiceAPI does not, though both send only the gacha id. The two
// "fixed" calls send a card token instead and no gacha id.
APIRequest GachaCpChoiceAPI(Text gachaId) {
  return APIRequest("/gacha/cpchoice", MASTER_CHECK | TRANSACTION).With("gacha_id", gachaId);
}

APIRequest GachaCpChoiceFixedAPI(Text cardToken) {
  return APIRequest("/gacha/cpchoicefixed", MASTER_CHECK).With("card_token", cardToken);
}

APIRequest GachaBingoStatusAPI(Text gachaId) {
  return APIRequest("/gacha/bingostatus", MASTER_CHECK | TRANSACTION).With("gacha_id", gachaId);
}

APIRequest GachaOneMoreBingoStatusAPI(Text gachaId) {
  return APIRequest("/gacha/gwbingostatus", MASTER_CHECK | TRANSACTION).With("gacha_id", gachaId);
}

// Shares its path with GachaSelectPSAPI. The server can tell the two apart by the key: ps_group
// with a text here, ps_chara with a number there.
APIRequest GachaSelectPSAPIWithGroup(Text gachaId, Text psGroup) {
  return APIRequest("/gacha/selectps", MASTER_CHECK).With("gacha_id", gachaId).With("ps_group", psGroup);
}

APIRequest GachaSelectPSAPI(Text gachaId, int psChara) {
  return APIRequest("/gacha/selectps", MASTER_CHECK).With("gacha_id", gachaId).With("ps_chara", psChara);
}

// bannerIndex is sent unchanged, without the shift by one that GachaSummervacationAPI makes.
APIRequest GachaMovieEndAPI(Text gachaId, int bannerIndex) {
  return APIRequest("/gacha/movieend", NONE).With("gacha_id", gachaId).With("banner_index", bannerIndex);
}

APIRequest GachaPickupDetailAPI(Text gachaId, Text cardId) {
  return APIRequest("/gacha/pickupdetail", NONE).With("gacha_id", gachaId).With("card_id", cardId);
}

// --- Purchases and shops

APIRequest PurchaseLimitAPI(PurchaseAgeZone zone) {
  APIRequest request("/purchase/limit", MASTER_CHECK);
  // Both values mean that no age range can be stated. The request is still sent for them, only
  // without age_range.
  const bool isKnown = zone != PurchaseAgeZone::UNKNOWN && zone != PurchaseAgeZone::NOT_REGISTERED;
  return isKnown ? request.With("age_range", static_cast<int>(zone)) : request;
}

APIRequest PurchaseSetConsumedYenAPI(int monthlyAmount) {
  return APIRequest("/purchase//setconsumedyen", MASTER_CHECK).With("monthly_amount", monthlyAmount);
}

APIRequest PurchaseSaleAPI() {
  return APIRequest("/purchase/sale", MASTER_CHECK | PLAIN_ANSWER);
}

// amount and vcCount are neighbouring ints, so swapping them compiles and would report the wrong
// figures. Unlike the shop purchases below, this request has no MASTER_CHECK.
APIRequest PurchaseSyncAPI(Text tembrilUniqueKey, Text productId, Text productName, int amount, int vcCount) {
  return APIRequest("/purchase/sync", TRANSACTION | IGNORE_VERSION)
      .With("tembril_unique_key", tembrilUniqueKey)
      .With("product_id", productId)
      .With("product_name", productName)
      .With("amount", amount)
      .With("vc_count", vcCount);
}

APIRequest ReverseCoinShopCardListAPI() {
  return APIRequest("/reversecoinshop/cardlist", MASTER_CHECK | PLAIN_ANSWER);
}

APIRequest ReverseCoinShopEvoItemListAPI() {
  return APIRequest("/reversecoinshop/evoitemlist", MASTER_CHECK | PLAIN_ANSWER);
}

APIRequest ReverseCoinShopBuyCardAPI(int goodsId, int count) {
  return APIRequest("/reversecoinshop/buycard", MASTER_CHECK | TRANSACTION | IGNORE_VERSION)
      .With("card", Goods(goodsId, count));
}

APIRequest ReverseCoinShopBuyEvoItemAPI(int goodsId, int count) {
  return APIRequest("/reversecoinshop/buyevoitem", MASTER_CHECK | TRANSACTION | IGNORE_VERSION)
      .With("evoitem", Goods(goodsId, count));
}

// Event goods are bought by a single id with no count, so Goods is not used.
APIRequest ReverseCoinShopBuyEventAPI(int eventGoodsId) {
  return APIRequest("/reversecoinshop/buyevent", MASTER_CHECK | TRANSACTION | IGNORE_VERSION)
      .With("event_goods_id", eventGoodsId);
}

APIRequest BattleCoinShopCardListAPI() {
  return APIRequest("/battlecoinshop/cardlist", MASTER_CHECK | PLAIN_ANSWER);
}

APIRequest BattleCoinShopBuyCardAPI(int goodsId, int count) {
  return APIRequest("/battlecoinshop/buycard", MASTER_CHECK | TRANSACTION | IGNORE_VERSION)
      .With("card", Goods(goodsId, count));
}

APIRequest RoyalMedalShopCardListAPI() {
  return APIRequest("/royalmedalshop/cardlist", MASTER_CHECK | PLAIN_ANSWER);
}

APIRequest RoyalMedalShopBuyCardAPI(int goodsId, int count) {
  return APIRequest("/royalmedalshop/buycard", MASTER_CHECK | TRANSACTION | IGNORE_VERSION)
      .With("card", Goods(goodsId, count));
}

APIRequest EventCoinShopGoodsListAPI(Text eventCoinId) {
  return APIRequest("/eventcoinshop/goodslist", MASTER_CHECK | PLAIN_ANSWER).With("event_coin_id", eventCoinId);
}

// The coin has to be named beside the goods, because this shop serves many event coins, while the
// other coin shops have a path of their own.
APIRequest EventCoinShopBuyGoodsAPI(Text eventCoinId, int goodsId, int count) {
  return APIRequest("/eventcoinshop/buygoods", MASTER_CHECK | TRANSACTION | IGNORE_VERSION)
      .With("event_coin_id", eventCoinId)
      .With("goods", Goods(goodsId, count));
}

// Paid for with cards rather than coins: goods_id stands directly in the request with no count,
// and the materials are merged in next to it. Unlike the coin shop purchases, it does not set
// IGNORE_VERSION.
APIRequest CardTradeShopTradeCardAPI(int goodsId, const MaterialCards& materials) {
  return APIRequest("/cardtradeshop/tradecard", MASTER_CHECK | TRANSACTION)
      .With("goods_id", goodsId)
      .WithMembers(KeysOf(materials));
}

APIRequest SkinCoinShopBuyGoodsAPI(int goodsId, int count) {
  return APIRequest("/skincoinshop/buygoods", MASTER_CHECK | TRANSACTION | IGNORE_VERSION)
      .With("goods", Goods(goodsId, count));
}

APIRequest ShopStatusAPI() {
  return APIRequest("/shop/status", MASTER_CHECK | PLAIN_ANSWER);
}

// The item is named by the path alone, with no keys added. The word for each VCItemId therefore
// has to be the last part of an existing path, and changing a word changes the endpoint that is
// called.
APIRequest VCItemAPI(VCItemId itemId) {
  return APIRequest("/vc/" + WordOf(itemId), MASTER_CHECK | TRANSACTION);
}

APIRequest VCItemListAPI() {
  return APIRequest("/vc/itemlist", MASTER_CHECK);
}

}  // namespace game::Endpoints
