// What is exchanged for coins and medals, and for other cards, as content/world/shops.json says.
#include <algorithm>

#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "game/definitions/app/app_model.h"
#include "standin/dates.h"
#include "standin/evolutions.h"
#include "standin/features/class_match.h"
#include "standin/features/features.h"
#include "standin/features/missions.h"
#include "standin/gifts.h"
#include "standin/numbers.h"
#include "standin/quests.h"
#include "standin/terms.h"

namespace standin {
namespace {

using enum APIStatus;

// --- How often a player has bought what is limited, in its present term

// {"12": {"count": 2, "day": of the last}}
JsonNode Bought(Call& call) {
  // What comes back is a handle to the player's document, so NoteBought can write through it.
  return call.Document("exchanges");
}

// Prepare puts the edition of a shelf on its goods, so goods should have passed through it before
// their key is made; otherwise a purchase could be noted under one key and looked for under
// another.
std::string KeyOf(const JsonNode& goods) {
  return InEdition(goods, NumberText(NumberOf(goods, "goods_id")));
}

// How much of a limit is used up. For a group this is the sum over its goods, so that they share
// one limit.
int TimesBought(Call& call, const JsonNode& goods) {
  int times = 0;
  for (const JsonNode& member : goods["goods"].Items()) times += TimesBought(call, member);  // of a group
  const JsonNode record = Bought(call)[KeyOf(goods)];
  // A record may carry a "time" in place of a "day", and is then turned into one.
  const int day = record.Has("day") ? NumberOf(record, "day") : DayOf(NumberOf<double>(record, "time"));
  // For daily goods a count from another day is worth nothing: 2 bought yesterday are 0 today,
  // while without "is_daily" they stay 2.
  const bool isOver = AppModel::ParseJSONValue(goods, "is_daily", false) && day != DayOf(call.now);
  return times + (isOver ? 0 : NumberOf(record, "count"));
}

void NoteBought(Call& call, const JsonNode& goods, int count) {
  // Adding to TimesBought and not to the stored count lets daily goods begin anew: after 2
  // yesterday, 1 bought today is noted as 1.
  const JsonNode record = JsonNode::Object({{"count", TimesBought(call, goods) + count}, {"day", DayOf(call.now)}});
  Bought(call).Set(KeyOf(goods), record);
  CountMission(call, "buy", count);
}

// --- The goods

// As an answer tells them: what is left for this player, and what he has of the coins. Goods without a term of their
// own have that of their shelf.
void Prepare(Call& call, JsonNode& node, JsonNode term = {}) {
  // An edition of its own goes before the one handed down, and is handed on to everything below.
  if (node.Has("edition")) term = node["edition"];
  if (node.Has("goods_id") && term) node.Set("edition", term);
  for (JsonNode item : node.Items()) Prepare(call, item, term);
  for (const JsonMember& member : node.Members()) {
    // The member can't be changed, but this second handle to its value can.
    JsonNode list = member.value;
    // Before the descent, so that whatever AddCopies puts into the list is prepared, too.
    if (member.Key() == "card") AddCopies(list, "goods_id");
    if (list.IsContainer()) Prepare(call, list, term);
  }
  // FindOffer knows sales by their own ids, so one that is over has to go from here, or it could
  // still be bought at its price.
  DropClosed(node["sale"], call.now);
  // After the descent, since the count of a group needs the editions of its goods. Zero is the
  // floor because Offer takes a negative number for no limit: 3 bought of a limit since lowered to
  // 2 would give -1. A second run over the same nodes would subtract the purchases again.
  if (node.Has("remain_count"))
    node.Set("remain_count", std::max(0, NumberOf(node, "remain_count") - TimesBought(call, node)));
  if (node.Has("card_id") && !node.Has("level")) node.Set("level", 1);
  // The game compares with the season before this one; here, who has risen since may buy, too.
  if (node.Has("need_class_id") && HasReachedClass(call, node["need_class_id"].Value())) node.Remove("need_class_id");
  // Tells beside each coin how many of it the player has.
  if (node.Has("event_coin_id"))
    node.Set("event_coin", call.Me().purse.Of("event_coin", node["event_coin_id"].Value()));
}

// Both are paths of the client and names of shelves. The first has no entry in shops.json: Shelves
// answers it from items.json.
constexpr std::string_view EVOLUTION_ITEMS = "/reversecoinshop/evoitemlist",
                           BATTLE_COIN_CARDS = "/battlecoinshop/cardlist";

// Those of world/items.json that have a "goods_id".
JsonNode EvolutionItems(Call& call) {
  JsonNode goods = JsonNode::Array();
  for (const JsonMember& item : call.catalog.Json("items.json")["evoitem"].Members())
    if (item.value.Has("goods_id")) goods.Add(EvolutionItemJson(call.catalog, call.Me(), std::string(item.Key())));
  return JsonNode::Object({{"evoitem", goods}, {"evoitem_type", EvolutionTable(call.catalog).ItemTypes()}});
}

// The shelves of one shop as this player sees them. Closed goods are still among them, so that Pay
// can tell goods out of their hours from goods that do not exist; OnShow drops them for the lists.
JsonNode Shelves(Call& call, std::string_view shop) {
  if (shop == EVOLUTION_ITEMS) return EvolutionItems(call);
  JsonNode shelves = Held(call, call.catalog.Json("shops.json")[shop]);
  // A mistake in the content or in a path of this code, not in the player's request, hence no
  // Refusal.
  if (!shelves) throw std::invalid_argument("shops.json has no " + std::string(shop));
  Prepare(call, shelves);
  // Pay reads this list again when goods ask for a deck master.
  if (shop == BATTLE_COIN_CARDS) shelves.Set("get_deck_master", DeckMastersOf(call));
  return shelves;
}

// Without what is sold later, or no longer.
JsonNode OnShow(Call& call, JsonNode shelves) {
  // Closed entries go before the descent, which then needn't look into them. The node is a handle,
  // so the changes reach the caller's shelves.
  if (shelves.Kind() == JsonKind::Array) DropClosed(shelves, call.now);
  for (const JsonNode& item : shelves.Items()) OnShow(call, item);
  for (const JsonMember& member : shelves.Members()) OnShow(call, member.value);
  return shelves;
}

// What FindOffer gathers on its way down to the goods: the goods and the terms that hold for them.
struct Offer {
  JsonNode goods;
  int price = 0;
  double from = 0, to = -1;  // negative: no end
  int remaining = -1;        // negative: any number

  // Both ends belong to the hours. The defaults, from 0 and to -1, make goods without times open
  // at any moment.
  bool IsOpen(double now) const { return from <= now && (to < 0 || now <= to); }
};

// By the id of the goods, or of one of their sales. What a group says counts for each of its goods.
std::optional<Offer> FindOffer(const JsonNode& node, int goodsId, Offer terms = {}) {
  const auto isIt = [goodsId](const JsonNode& each) {
    return each.Has("goods_id") && NumberOf(each, "goods_id") == goodsId;
  };
  // Each term that the node names replaces the one from above, and the others stay. In a group
  // with a remain_count of 1, goods that name only a price of 50 get a price of 50 and 1
  // remaining.
  terms.from = NumberOf<double>(node, "from_time", terms.from);
  terms.to = NumberOf<double>(node, "to_time", terms.to);
  terms.remaining = NumberOf(node, "remain_count", terms.remaining);
  terms.price = NumberOf(node, "price", terms.price);
  // For a sale these stay the goods it belongs to, so a purchase at either price is noted under
  // the same key.
  if (node.Has("goods_id")) terms.goods = node;
  if (isIt(node)) return terms;
  for (const JsonNode& sale : node["sale"].Items()) {
    if (!isIt(sale)) continue;
    // A sale replaces the price and, where it names them, the hours; what remains is that of the
    // goods.
    terms.price = NumberOf(sale, "sale_price");
    terms.from = NumberOf<double>(sale, "from_time", terms.from);
    terms.to = NumberOf<double>(sale, "to_time", terms.to);
    return terms;
  }
  std::optional<Offer> found;
  const auto search = [&](const JsonNode& child) {
    // The first match in the order of the shelves wins. The terms are passed by value, so one
    // branch does not affect the next.
    if (!found) found = FindOffer(child, goodsId, terms);
  };
  std::ranges::for_each(node.Items(), search);
  // Plain values have nothing to search, and the sales have been tried above.
  for (const JsonMember& member : node.Members())
    if (member.value.IsContainer() && member.Key() != "sale") search(member.value);
  return found;
}

// --- Buying

void GiveGoods(Call& call, const JsonNode& goods) {
  // A set is given piece by piece, and a piece may be a set itself.
  if (goods.Has("contents")) {
    for (const JsonNode& content : goods["contents"].Items()) GiveGoods(call, content);
    return;
  }
  // An id tells the kind by itself; goods without one must name it in "goods_type". The clone
  // keeps "reward_type" out of the shelves.
  const std::string_view kind = goods.Has("card_id") ? "CARD" : goods.Has("evoitem_id") ? "EVOITEM" : "";
  GiveBought(call, goods.Clone().Set("reward_type", kind.empty() ? goods["goods_type"] : JsonNode(kind)));
}

// A counter of a shop: where its goods stand in shops.json, and what it takes for them.
struct Counter {
  std::string_view path, shelves, part;  // of the shelves; empty: all
  // The first is the key under which a request lists its wishes, the second the purse's name for
  // the coin.
  std::string_view requestKey, coin;
  // The refusals for goods that are not found, are out of their hours, have too few left, or cost
  // more than he has.
  APIStatus unknown, closed, soldOut, tooPoor;
};

// A path may stand here several times: the three medals share one, and Pay tries its counters in
// turn until one has the goods.
constexpr Counter COUNTERS[] = {
    {"/reversecoinshop/buycard", "/reversecoinshop/cardlist", "", "card", "reverse_coin", ERRORS_BUYCARD_NOSUCHGOODS,
     ERRORS_BUYCARD_OUTOFSCHEDULE, ERRORS_BUYCARD_REACHLIMITCOUNT, ERRORS_CONSUMEREVERSECOIN_SHORTAGEREVERSECOIN},
    {"/reversecoinshop/buyevoitem", EVOLUTION_ITEMS, "", "evoitem", "reverse_coin", ERRORS_BUYEVOITEM_NOSUCHGOODS,
     ERRORS_BUYEVOITEM_OUTOFSCHEDULE, ERRORS_BUYITEM_LIMITCOUNT, ERRORS_CONSUMEREVERSECOIN_SHORTAGEREVERSECOIN},
    {"/reversecoinshop/buyevent", "/reversecoinshop/eventlist", "", "", "reverse_coin", ERRORS_BUYEVENT_NOSUCHGOODS,
     ERRORS_BUYEVENT_OUTOFSCHEDULE, ERRORS_BUYEVENT_REACHLIMITCOUNT, ERRORS_CONSUMEREVERSECOIN_SHORTAGEREVERSECOIN},
    {"/battlecoinshop/buycard", "/battlecoinshop/cardlist", "", "card", "battle_coin", ERRORS_BUYCARD_NOSUCHGOODS,
     ERRORS_BUYCARD_OUTOFSCHEDULE, ERRORS_BUYCARD_REACHLIMITCOUNT, ERRORS_CONSUMEBATTLECOIN_SHORTAGEBATTLECOIN},
    {"/royalmedalshop/buycard", "/royalmedalshop/cardlist", "card_royal_medal_1", "card", "royal_medal_1",
     ERRORS_BUYCARD_NOSUCHGOODS, ERRORS_BUYCARD_OUTOFSCHEDULE, ERRORS_BUYCARD_REACHLIMITCOUNT, PARAMETER_INVALID},
    {"/royalmedalshop/buycard", "/royalmedalshop/cardlist", "card_royal_medal_2", "card", "royal_medal_2",
     ERRORS_BUYCARD_NOSUCHGOODS, ERRORS_BUYCARD_OUTOFSCHEDULE, ERRORS_BUYCARD_REACHLIMITCOUNT, PARAMETER_INVALID},
    {"/royalmedalshop/buycard", "/royalmedalshop/cardlist", "card_royal_medal_3", "card", "royal_medal_3",
     ERRORS_BUYCARD_NOSUCHGOODS, ERRORS_BUYCARD_OUTOFSCHEDULE, ERRORS_BUYCARD_REACHLIMITCOUNT, PARAMETER_INVALID},
    {"/eventcoinshop/buygoods", "event_coins", "", "goods", "event_coin", PARAMETER_INVALID,
     ERRORS_EVENTCOIN_OUTOFSCHEDULE, ERRORS_EVENTCOIN_BUYGOODS_REACHLIMITCOUNT, ERRORS_GACHA_SHORTEVENTCOIN},
};

JsonNode EventCoin(Call& call) {
  // Every id of goods is looked for within the event that the request names, not among those of
  // other events.
  for (const JsonNode& coin : Shelves(call, "event_coins").Items())
    if (coin["event_coin_id"].Value() == call.Text("event_coin_id")) return coin;
  throw Refusal{ERRORS_EVENTCOIN_OUTOFSCHEDULE};
}

constexpr int MOST_AT_ONCE = 99;  // for which the question has digits

// Takes the price, and gives the goods.
JsonNode Pay(Call& call, std::string_view path, int goodsId, int count) {
  // The answer for a path without a counter; otherwise that of the last counter tried.
  APIStatus unknown = PARAMETER_INVALID;
  for (const Counter& counter : COUNTERS) {
    if (counter.path != path) continue;
    unknown = counter.unknown;
    const bool isOfEvent = counter.coin == "event_coin";
    // Event coins have a shelf for each event, chosen by the request; the others go by their name.
    const JsonNode shelves = isOfEvent ? EventCoin(call) : Shelves(call, counter.shelves);
    const std::optional<Offer> offer = FindOffer(counter.part.empty() ? shelves : shelves[counter.part], goodsId);
    // Not a refusal yet: goods for the second medal are not found at the first one's counter.
    if (!offer) continue;
    // Zero or a negative count would make the price nothing or a gain.
    if (count < 1 || count > MOST_AT_ONCE) throw Refusal{PARAMETER_INVALID};
    if (!offer->IsOpen(call.now)) throw Refusal{counter.closed};
    // All or nothing: with 2 left, a wish for 3 is refused. A negative number is no limit and
    // passes.
    if (offer->remaining >= 0 && offer->remaining < count) throw Refusal{counter.soldOut};
    const auto isMaster = [&](const JsonNode& master) {
      return master.Value() == offer->goods["need_deck_master"].Value();
    };
    // Without a list of deck masters on the shelves none matches, and the goods are refused.
    if (offer->goods.Has("need_deck_master") && std::ranges::none_of(shelves["get_deck_master"].Items(), isMaster))
      throw Refusal{ERRORS_BUYCARD_NOTGETDECKMASTER};
    if (offer->goods.Has("need_class_id") && !HasReachedClass(call, offer->goods["need_class_id"].Value()))
      throw Refusal{ERRORS_BUYCARD_SHORTCLASS};
    // Only event coins are told apart by an id.
    const std::string coinId = isOfEvent ? call.Text("event_coin_id") : "";
    // Multiplied in 64 bits: 30,000,000 * 99 = 2,970,000,000 would not fit into an int. It comes
    // after the checks and before the note, so a purse that is too small leaves the count as it
    // was.
    call.Me().purse.Pay(counter.coin, std::int64_t{offer->price} * count, coinId, counter.tooPoor);
    NoteBought(call, offer->goods, count);
    return offer->goods;
  }
  throw Refusal{unknown};
}

// Each wish is paid as a whole and then given one by one: a set of 3 cards with a buy_count of 2
// brings 6.
JsonNode Buy(Call& call, const Counter& counter) {
  for (const Request& wish : call.Parts(counter.requestKey)) {
    const int count = wish.Int("buy_count");
    const JsonNode goods = Pay(call, counter.path, wish.Int("goods_id"), count);
    for (int given = 0; given < count; ++given) GiveGoods(call, goods);
  }
  return call.Changes();
}

// Shops name an event by one of its areas. One that no event has is a mistake in the content, so
// this is no Refusal.
StageRow EventWithArea(const Call& call, std::string_view areaId) {
  for (const StageRow& event : Quests::Events(call.catalog))
    if (std::ranges::count(event.areas, areaId, &QuestArea::id) > 0) return event;
  throw std::invalid_argument("No event has the area " + std::string(areaId));
}

// Its battles open for the player alone, whatever their hours.
JsonNode BuyEvent(Call& call) {
  const JsonNode event = Pay(call, "/reversecoinshop/buyevent", call.Int("event_goods_id"), 1);
  const std::string id(event["world_id"].Value());
  if (Quests::TermFor(call, EventWithArea(call, id)).Holds(call.now)) throw Refusal{ERRORS_BUYEVENT_ALREADYOPEN};
  // The duration is in minutes: 90 become 5,400,000 milliseconds from now.
  call.Document("opened events").Set(id, call.now + NumberOf(event, "duration") * 60'000.0);
  return call.Changes();
}

// What he has opened is told with its end. While everybody can fight in an event, none is left to buy.
JsonNode Events(Call& call) {
  const JsonNode answer = Shelves(call, "/reversecoinshop/eventlist");
  for (JsonNode event : answer["event"].Items()) {
    const StageRow row = EventWithArea(call, event["world_id"].Value());
    // TermAt asks for the event's own hours, which are the same for everybody; TermFor below takes
    // in what this player has opened.
    if (row.TermAt(call.now).Holds(call.now))
      event.Set("remain_count", 0);
    else if (const Term own = Quests::TermFor(call, row); own.Holds(call.now))
      event.Set("close_time", own.to);
  }
  return answer;
}

JsonNode SetContents(Call& call) {
  // This only shows what is in a set, so neither its hours nor what remains of it is asked for.
  const std::optional<Offer> set = FindOffer(EventCoin(call), call.Int("goods_id"));
  if (!set) throw Refusal{ERRORS_EVENTCOIN_NOSUCHSET};
  return JsonNode::Object({{"goods", set->goods["contents"]}});
}

// --- Cards for cards

void TakeMaterials(Call& call, const JsonNode& goods, JsonNode& bank) {
  Player& me = call.Me();
  int count = 0;
  const auto check = [&](const std::string& cardId) {
    // Compared by root, so any card that goes back to the same root will do, whatever its own id.
    const auto suits = [&](const JsonNode& root) { return root.Value() == call.catalog.Card(cardId).RootId; };
    if (std::ranges::none_of(goods["material_root_id"].Items(), suits))
      throw Refusal{ERRORS_CARDTRADE_INVALIDMATERIALCARDID};
  };
  const std::vector<std::string> uqIds = call.Texts("material_card_uqid");
  if (!uqIds.empty()) {
    for (const OwnedCard& card : TakeCards(me, uqIds, ERRORS_SALECARD_INCLUDEBUSY, ERRORS_CARDTRADE_INCLUDEFAVORITE)) {
      check(card.cardId);
      if (card.isProtected) throw Refusal{ERRORS_CARDTRADE_INCLUDEPROTECTED};
      ++count;
    }
  }
  for (const Request& copies : call.Parts("material_card_bank")) {
    const std::string cardId = copies.Text("card_id");
    // A negative count is taken as none: negated below, it would add copies to the bank.
    const int taken = std::max(0, copies.Int("count"));
    check(cardId);
    bank.Add(ChangeBank(me, cardId, -taken, ERRORS_CARDTRADE_SHORTCARD));
    count += taken;
  }
  // The number must match exactly, so too many are refused as well as too few. For 5, three cards
  // and two copies will do.
  if (count != NumberOf(goods, "need_count")) throw Refusal{ERRORS_CARDTRADE_SHORTCARD};
}

JsonNode Trade(Call& call) {
  const std::optional<Offer> offer = FindOffer(Shelves(call, "/cardtradeshop/cardlist"), call.Int("goods_id"));
  if (!offer) throw Refusal{ERRORS_CARDTRADE_NOSUCHGOODS};
  if (!offer->IsOpen(call.now)) throw Refusal{ERRORS_CARDTRADE_OUTOFSCHEDULE};
  // Zero is sold out, a negative number no limit. One trade is made for each request, so no count
  // is compared.
  if (offer->remaining == 0) throw Refusal{ERRORS_CARDTRADE_REACHLIMITCOUNT};
  JsonNode bank = JsonNode::Array();
  // The materials go before the goods come, so a card from this trade can't help to pay for it.
  TakeMaterials(call, offer->goods, bank);
  NoteBought(call, offer->goods, 1);
  GiveGoods(call, offer->goods["main_card"]);
  for (const JsonNode& bonus : offer->goods["extra_bonus_card"].Items()) GiveGoods(call, bonus);
  return call.Changes().Set("card_bank", bank);
}

// --- What a card can be had for

struct Exchange {
  std::string_view shelves, part, type, words;  // its type is the client's "event_type"
};

// The order is that in which ExchangesFor lists them; event coins follow, since their words depend
// on the event.
constexpr Exchange EXCHANGES[] = {
    {"/reversecoinshop/cardlist", "", "term", "ショップで、逆転コインと交換できます"},
    {"/battlecoinshop/cardlist", "", "battlecoin", "バトルコインで交換できます"},
    {"/cardtradeshop/cardlist", "", "trade", "他の駒と交換できます"},
    {"/royalmedalshop/cardlist", "card_royal_medal_1", "royal_medal_1", "ロイヤルメダル★で交換できます"},
    {"/royalmedalshop/cardlist", "card_royal_medal_2", "royal_medal_2", "ロイヤルメダル★★で交換できます"},
    {"/royalmedalshop/cardlist", "card_royal_medal_3", "royal_medal_3", "ロイヤルメダル★★★で交換できます"},
};

// A card may be the goods themselves, the main card of a trade, or a part of a set at any depth.
// The extra cards of a trade are not looked at.
bool Brings(const JsonNode& goods, std::string_view cardId) {
  return goods["card_id"].Value() == cardId || goods["main_card"]["card_id"].Value() == cardId ||
         std::ranges::any_of(goods["contents"].Items(), [&](const JsonNode& part) { return Brings(part, cardId); });
}

// Those of these shelves that he can have now, with the terms of their group.
void AddGoods(Call& call, const JsonNode& shelves, const JsonNode& node, std::string_view cardId, JsonNode& found) {
  if (node.Has("goods_id")) {
    // Looked for again from the top, because the node alone does not show what its groups say of
    // hours, price and limit. The id comes from these same shelves, so there is an offer.
    const std::optional<Offer> offer = FindOffer(shelves, NumberOf(node, "goods_id"));
    if (!Brings(node, cardId) || !offer->IsOpen(call.now) || offer->remaining == 0) return;
    // A copy that names the card asked for, which a set or a trade holds only further down. The
    // price and what remains are written out, as they may come from a group; -1 means any number.
    found.Add(node.Clone().Set("card_id", cardId).Set("price", offer->price).Set("remain_count", offer->remaining));
    return;
  }
  for (const JsonNode& item : node.Items()) AddGoods(call, shelves, item, cardId, found);
  for (const JsonMember& member : node.Members()) AddGoods(call, shelves, member.value, cardId, found);
}

JsonNode GoodsFor(Call& call, const JsonNode& shelves, std::string_view cardId) {
  JsonNode found = JsonNode::Array();
  // The shelves go in twice: as the root for the terms, and as the node where the walk begins.
  AddGoods(call, shelves, shelves, cardId, found);
  return found;
}

// The cards that it takes: those that he knows, and how many others there are.
void TellMaterials(Call& call, JsonNode goods) {
  JsonNode known = JsonNode::Array();
  int unknown = 0;
  // Goes through the whole catalog, as the goods name roots and the client wants cards. For those
  // he does not know, he gets a number and no ids.
  for (const CardDTO& card : call.catalog.Master().Cards) {
    const auto isIt = [&](const JsonNode& root) { return root.Value() == card.RootId; };
    if (std::ranges::none_of(goods["material_root_id"].Items(), isIt)) continue;
    if (std::ranges::count(call.Me().knownCardIds, card.Id) > 0)
      known.Add(card.Id);
    else
      ++unknown;
  }
  goods.Set("material_card_id", known).Set("unknown_card_cnt", unknown);
}

// --- The shop's top

double LatestTime(Call& call, std::string_view shop, std::string_view part = "") {
  // Held alone is enough for a time, without preparing the goods for the player. Shelves that name
  // no time give 0.
  const JsonNode shelves = Held(call, call.catalog.Json("shops.json")[shop]);
  return NumberOf<double>(part.empty() ? shelves : shelves[part], "latest_time", 0);
}

JsonNode Status(Call& call) {
  JsonNode answer = JsonNode::Object({{"shop_status", "ok"}});
  AddPaidItems(call, answer);
  AddPaidSales(call, answer);
  const auto latest = [&](std::string_view shop, std::string_view part) { return LatestTime(call, shop, part); };
  const auto periods = [&](std::string_view shop) {
    return JsonNode::Object({{"card_term_latest_time", latest(shop, "card_term")},
                             {"card_permanent_latest_time", latest(shop, "card_permanent")}});
  };
  JsonNode coins = JsonNode::Array();
  for (const JsonNode& coin : Shelves(call, "event_coins").Items()) {
    coins.Add(coin);
    // The loop's coin can't be changed, so a second handle to the same node takes the goods off;
    // the entry just added loses them, too. The top of the shop needs the coins alone.
    JsonNode(coin).Remove("goods");
  }
  return answer
      .Set("reverse_coin_shop",
           periods("/reversecoinshop/cardlist").Set("event_latest_time", latest("/reversecoinshop/eventlist", "")))
      .Set("card_trade_shop", periods("/cardtradeshop/cardlist"))
      .Set("battle_coin_shop", JsonNode::Object({{"card_latest_time", latest("/battlecoinshop/cardlist", "")}}))
      .Set("royal_medal_shop", RoyalMedalNews(call))
      .Set("event_coin", coins);
}

}  // namespace

JsonNode ExchangesFor(Call& call, const std::string& cardId) {
  JsonNode exchanges = JsonNode::Array();
  for (const Exchange& exchange : EXCHANGES) {
    const JsonNode shelves = Shelves(call, exchange.shelves);
    // The goods are copies made by AddGoods, so the keys added here do not reach the shelves.
    for (JsonNode goods : GoodsFor(call, exchange.part.empty() ? shelves : shelves[exchange.part], cardId).Items()) {
      exchanges.Add(goods.Set("event_type", exchange.type).Set("text", exchange.words).Set("link", "shop"));
      // Only trades have a main card. The materials are written through the handle, and so reach
      // the entry that is already in the list.
      if (goods.Has("main_card")) TellMaterials(call, goods);
    }
  }
  for (const JsonNode& coin : Shelves(call, "event_coins").Items()) {
    for (JsonNode goods : GoodsFor(call, coin, cardId).Items()) {
      // The goods of an event do not say which coin they take, so what the client needs of it is
      // copied to each.
      for (const char* key : {"event_coin_id", "event_name", "coin_name", "event_coin"}) goods.Set(key, coin[key]);
      const bool isSet = goods.Has("contents");
      const std::string words = isSet ? Format("「{0}」のセットに入っています", {coin["event_name"].Value()})
                                      : Format("{0}で交換できます", {coin["coin_name"].Value()});
      exchanges.Add(goods.Set("event_type", "eventcoin").Set("is_set", isSet).Set("text", words));
    }
  }
  return exchanges;
}

JsonNode EventForCoins(Call& call, std::string_view areaId) {
  const JsonNode shelves = Shelves(call, "/reversecoinshop/eventlist");
  for (const JsonNode& event : shelves["event"].Items()) {
    if (event["world_id"].Value() != areaId) continue;
    const std::optional<Offer> offer = FindOffer(shelves, NumberOf(event, "goods_id"));
    // Goods out of their hours or sold out are passed over, and the search goes on, as the same
    // area may be for sale a second time.
    if (offer->IsOpen(call.now) && offer->remaining != 0) return event;
  }
  // Null when there is nothing that he could buy now.
  return nullptr;
}

JsonNode RoyalMedalNews(Call& call) {
  JsonNode medals = JsonNode::Object();
  // For the first medal, "royal_medal_1_latest_time" comes from the part "card_royal_medal_1".
  for (const std::string medal : {"royal_medal_1", "royal_medal_2", "royal_medal_3"})
    medals.Set(medal + "_latest_time", LatestTime(call, "/royalmedalshop/cardlist", "card_" + medal));
  return medals;
}

void AddShopRoutes(Routes& routes) {
  constexpr std::string_view LISTS[] = {"/reversecoinshop/cardlist", EVOLUTION_ITEMS, "/battlecoinshop/cardlist",
                                        "/royalmedalshop/cardlist", "/cardtradeshop/cardlist"};
  // The handler keeps a copy of the view, whose text is a literal and outlives it.
  for (const std::string_view list : LISTS)
    routes[std::string(list)] = {[list](Call& call) { return OnShow(call, Shelves(call, list)); }};
  // The reference holds because COUNTERS is no local. Of counters with one path the last is kept,
  // which does not matter: Buy takes from it only the path and the request key, and the three
  // medals agree in both.
  for (const Counter& counter : COUNTERS)
    routes[std::string(counter.path)] = {[&counter](Call& call) { return Buy(call, counter); }};
  routes["/shop/status"] = {Status};
  routes["/reversecoinshop/eventlist"] = {Events};
  // After the loop, which has set Buy for the same path: an event is opened for a time, not given
  // like goods, so this has to replace it.
  routes["/reversecoinshop/buyevent"] = {BuyEvent};
  routes["/eventcoinshop/goodslist"] = {[](Call& call) { return OnShow(call, EventCoin(call)); }};
  routes["/eventcoinshop/contentslist"] = {SetContents};
  routes["/cardtradeshop/tradecard"] = {Trade};
}

}  // namespace standin
