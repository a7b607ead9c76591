// The warehouse: a shelf of decks and sets of decks, and one of codes.
//
// An entry is {"id", "name", "comment", "favorite", "save_time", "deck_kind", "deck": [...]}, with "is_set" or
// "deck_recipe" where that applies. Its decks hold their cards as they were when it was saved; the oldest comes first.
#include <algorithm>

#include "engine/base/number_text.h"
#include "standin/deck_advice.h"
#include "standin/features/decks.h"
#include "standin/features/features.h"

namespace standin {
namespace {

constexpr std::size_t STOCK_NAME_LENGTH = 10, STOCK_COMMENT_LENGTH = 30;

// A missing flag counts as false.
bool IsTrue(const JsonNode& flag) {
  return flag && ReadNumber<bool>(flag.Value());
}

std::vector<std::string> CardIdsOfDeck(const JsonNode& deck) {
  std::vector<std::string> ids;
  for (const JsonNode& card : deck["deck_card"].Items()) ids.emplace_back(card["card_id"].Value());
  return ids;
}

// What a list tells of a deck.
JsonNode DeckSummary(const Catalog& catalog, const JsonNode& deck) {
  int cost = 0, hp = 0, attack = 0;
  for (const JsonNode& card : deck["deck_card"].Items()) {
    const CardAmounts amounts = AmountsOf(catalog, card);
    // The cost is taken from the catalogue's row, whereas hp and attack are worked out from the
    // stored card.
    const CardDTO& row = catalog.Card(card["card_id"].Value());
    cost += row.Cost, hp += amounts.hp;
    if (static_cast<Tribe>(row.Element) != Tribe::GIANT) attack += amounts.attack;  // as a deck's plate counts it
  }
  // The leader is the first card of the stored deck, so the order within "deck_card" matters.
  return JsonNode::Object({{"deck_no", deck["deck_no"]},
                           {"deck_type", Decks::TypeOf(catalog, CardIdsOfDeck(deck))},
                           {"leader_card", deck["deck_card"][0]},
                           {"deck_cost", cost},
                           {"total_hp", hp},
                           {"total_attack", attack}});
}

// One shelf of the calling player, built anew for each request. Both kinds share all the
// operations; word_ tells them apart in the document's name, in the request's id key and in the
// keys of the answers. The nodes share their content with the player's document, so a change to an
// entry needs no separate step to store it.
class Shelf {
 public:
  // Counts entries, so a set takes one place however many decks it holds.
  static constexpr std::size_t CAPACITY = 100;

  Shelf(Call& call, bool isOfCodes)
      : call_(call),
        word_(isOfCodes ? "deck_recipe" : "deck"),
        isOfCodes_(isOfCodes),
        document_(call.Document("stock " + word_)) {
    // The first use of a shelf creates it empty. As last_id starts at 0, the first entry gets id
    // 1.
    if (!document_.Has("entries")) document_.Set("entries", JsonNode::Array()).Set("last_id", 0);
    entries_ = document_["entries"];
  }

  // "stock_cnt" includes the sets, and "stock_group_cnt" tells how many of those entries are sets.
  JsonNode Status() const {
    JsonNode status = JsonNode::Object({{"stock_cnt", entries_.Count()}});
    if (!isOfCodes_)
      status.Set("stock_group_cnt",
                 std::ranges::count_if(entries_.Items(), [](const JsonNode& entry) { return entry.Has("is_set"); }));
    // An entry is named only when the next save would push it out. With room left, or with nothing
    // but favourites, no name is given.
    if (const auto oldest = Replaceable(); oldest && IsFull()) {
      status.Set("oldest_" + word_ + "_id", entries_[*oldest]["id"]);
      status.Set("oldest_" + word_ + "_name", entries_[*oldest]["name"]);
    }
    return status;
  }

  JsonNode StatusAnswer() const { return JsonNode::Object({{"stock_" + word_, Status()}}); }

  JsonNode List() const {
    JsonNode list = JsonNode::Array();
    for (const JsonNode& entry : entries_.Items()) list.Add(Summary(entry));
    return JsonNode::Object({{"stock_" + word_ + "_list", list}});
  }

  // This is the stored entry and not a copy: the methods that change a favourite, a comment or a
  // name rely on that.
  JsonNode Named() const { return entries_[NamedIndex()]; }

  JsonNode Detail() const {
    const JsonNode entry = Named();
    if (entry.Has("is_set")) return JsonNode::Object({{"deck", entry["deck"]}});
    // The clone keeps the entry's name from being written into the stored deck.
    return entry["deck"][0].Clone().Set("name", entry["name"]);
  }

  // A full shelf loses the very entry that its status has named.
  JsonNode Save(JsonNode entry, std::string_view nameKey) {
    // A full shelf makes room by dropping its oldest entry that is no favourite, and refuses if
    // all are favourites. With 100 entries it thus holds 100 again afterwards.
    if (IsFull()) {
      const auto oldest = Replaceable();
      if (!oldest)
        throw Refusal{isOfCodes_ ? APIStatus::ERRORS_STOCKDECKRECIPE_REACHLIMITSTOCKCNT
                                 : APIStatus::ERRORS_STOCKDECK_REACHLIMITSTOCKCNT};
      entries_.Remove(*oldest);
    }
    // Ids count on from the last one given and not from the entries present: after entry 3 of
    // three is removed, the next one is 4, so an old id can't come to mean another entry.
    const int id = ReadNumber<int>(document_["last_id"].Value()) + 1;
    document_.Set("last_id", id);
    entry.Set("id", id).Set("name", Name(nameKey)).Set("comment", Comment());
    // Adding at the end keeps the entries in the order of saving, which Replaceable depends on.
    entries_.Add(entry.Set("favorite", call_.Flag("favorite")).Set("save_time", call_.now));
    return StatusAnswer().Set(word_ + "_id", id);
  }

  JsonNode Remove() {
    entries_.Remove(NamedIndex());
    return StatusAnswer();
  }

  // The status is returned because the change may alter which entry a full shelf would lose next.
  JsonNode ChangeFavorite() {
    Named().Set("favorite", call_.Flag("favorite"));
    return StatusAnswer();
  }

  JsonNode ChangeComment() {
    Named().Set("comment", Comment());
    return {};
  }

  // Within a set, "stock_deck_no" picks the one deck to rename; without it the entry itself gets
  // the name.
  JsonNode ChangeName() {
    (call_.Has("stock_deck_no") ? NamedDeck() : Named()).Set("name", Name("name"));
    return {};
  }

  JsonNode ChangeGroupName() {
    Named().Set("name", Name("group_name"));
    return {};
  }

  // Of a set: the one with the request's "stock_deck_no".
  JsonNode NamedDeck() const {
    const JsonNode entry = Named();
    // A single deck needs no number, so "stock_deck_no" is not looked at, and the deck comes with
    // the entry's name.
    if (!entry.Has("is_set")) return Detail();
    for (const JsonNode& deck : entry["deck"].Items()) {
      if (deck["deck_no"].Value() == call_.Text("stock_deck_no")) return deck;
    }
    throw Refusal{APIStatus::ERRORS_STOCKDECK_NOSUCHDECKNO};
  }

 private:
  bool IsFull() const { return entries_.Count() >= CAPACITY; }

  // Entries lie in the order of saving, so the first without the favourite flag is the oldest. If
  // entries 0 and 1 are favourites and 2 is not, the result is 2. It is empty for an empty shelf
  // and for one of favourites only.
  std::optional<std::size_t> Replaceable() const {
    for (std::size_t i = 0; i < entries_.Count(); ++i) {
      if (!IsTrue(entries_[i]["favorite"])) return i;
    }
    return std::nullopt;
  }

  // The request's key follows the shelf: "deck_id" or "deck_recipe_id". Ids are compared as text,
  // and an unknown one ends the request with a refusal, so callers can use the index unchecked.
  std::size_t NamedIndex() const {
    for (std::size_t i = 0; i < entries_.Count(); ++i) {
      if (entries_[i]["id"].Value() == call_.Text(word_ + "_id")) return i;
    }
    throw Refusal{APIStatus::ERRORS_STOCKDECK_NOSUCHDECKID};
  }

  // Both shelves have the same limit but answer a bad name with their own status.
  std::string Name(std::string_view key) const {
    return call_.Typed(
        key, STOCK_NAME_LENGTH,
        isOfCodes_ ? APIStatus::ERRORS_STOCKDECKRECIPE_INVALIDNAME : APIStatus::ERRORS_STOCKDECK_INVALIDNAME);
  }

  std::string Comment() const { return call_.Typed("comment", STOCK_COMMENT_LENGTH, APIStatus::PARAMETER_INVALID); }

  JsonNode Summary(const JsonNode& entry) const {
    JsonNode decks = JsonNode::Array();
    for (const JsonNode& deck : entry["deck"].Items()) decks.Add(DeckSummary(call_.catalog, deck));
    // A set lists a summary of each deck under its group name, while a single deck's summary is
    // itself the answer, with the name added. Members that an entry lacks, such as "deck_recipe"
    // on a plain deck, are left out below.
    JsonNode summary = entry.Has("is_set") ? JsonNode::Object({{"deck", decks}, {"group_name", entry["name"]}})
                                           : decks[0].Clone().Set("name", entry["name"]);
    for (const char* key : {"comment", "favorite", "save_time", "deck_kind", "deck_recipe"}) {
      if (entry.Has(key)) summary.Set(key, entry[key]);
    }
    return summary.Set(word_ + "_id", entry["id"]);
  }

  Call& call_;
  // Must stay declared before document_, whose initialiser builds the document's name from it;
  // members are initialised in the order of declaration.
  std::string word_;
  bool isOfCodes_;
  JsonNode document_, entries_;
};

// --- Saving

// Without the cards that are only lent.
JsonNode OwnPartOf(const Player& player, OwnedDeck deck) {
  // The deck was passed by value, so the player's own deck keeps its lent cards.
  std::erase_if(deck.cardUqIds, Player::IsLentCard);
  return player.DeckJson(deck);
}

// Refuses only if no deck has a card left, which also covers an empty list. A set in which some
// decks are empty is accepted.
JsonNode StockEntry(const Call& call, const JsonNode& decks) {
  if (std::ranges::all_of(decks.Items(), [](const JsonNode& deck) { return deck["deck_card"].Count() == 0; }))
    throw Refusal{APIStatus::ERRORS_STOCKDECK_NOOWNCARD};
  return JsonNode::Object({{"deck_kind", call.Text("deck_kind")}, {"deck", decks}});
}

// Even a single deck is stored as an array of one, so that the shelf can treat all entries alike.
JsonNode SaveStockDeck(Call& call) {
  const JsonNode decks = JsonNode::Array({OwnPartOf(call.Me(), Decks::Named(call))});
  return Shelf(call, false).Save(StockEntry(call, decks), "name");
}

// Empty decks stay in the array, because LoadStockGroup matches decks by their position.
JsonNode SaveStockGroup(Call& call) {
  JsonNode decks = JsonNode::Array();
  for (const OwnedDeck* deck : Decks::NamedGroup(call)) decks.Add(OwnPartOf(call.Me(), *deck));
  return Shelf(call, false).Save(StockEntry(call, decks).Set("is_set", true), "group_name");
}

// The cards come from the catalogue and not from the player's own, and are marked "temp". One card
// that the catalogue doesn't have refuses the whole code.
JsonNode SaveStockRecipe(Call& call) {
  const std::string code = Decks::CodeOf(call);
  const JsonNode recipe = Decks::Recipe(call, code);
  JsonNode cards = JsonNode::Array();
  for (const JsonNode& id : recipe["card"].Items()) {
    if (!call.catalog.HasCard(id.Value())) throw Refusal{APIStatus::ERRORS_DECKRECIPECHECKCARD_NOSUCHCARD};
    cards.Add(Decks::CatalogueCard(call.catalog, std::string(id.Value())).Set("ownership", "temp"));
  }
  const JsonNode deck = JsonNode::Object({{"deck_no", 1}, {"deck_card", cards}});
  return Shelf(call, true)
      .Save(JsonNode::Object(
                {{"deck_recipe", code}, {"deck_kind", recipe["deck_kind"]}, {"deck", JsonNode::Array({deck})}}),
            "name");
}

// --- Loading

// With those of the stored cards that the player still owns.
void Restore(const Player& player, OwnedDeck& target, const JsonNode& stored) {
  // Works on the player's deck itself. Its cards are replaced, not added to, and keep their stored
  // order; a stored card whose card_uqid the player no longer has is left out.
  target.name = stored["name"].Value();
  target.cardUqIds.clear();
  for (const JsonNode& card : stored["deck_card"].Items()) {
    if (std::ranges::count(player.cards, card["card_uqid"].Value(), &OwnedCard::uqId) > 0)
      target.cardUqIds.emplace_back(card["card_uqid"].Value());
  }
}

JsonNode LoadStockDeck(Call& call) {
  OwnedDeck& target = Decks::Named(call);
  Restore(call.Me(), target, Shelf(call, false).NamedDeck());
  if (target.cardUqIds.empty()) throw Refusal{APIStatus::ERRORS_STOCKDECK_INVALIDALLCARD};
  return call.Me().DeckJson(target);
}

// Unlike LoadStockDeck, this accepts only a set; a single deck is refused.
JsonNode LoadStockGroup(Call& call) {
  const JsonNode entry = Shelf(call, false).Named();
  if (!entry.Has("is_set")) throw Refusal{APIStatus::ERRORS_STOCKDECK_NOSUCHDECKTYPE};
  JsonNode decks = JsonNode::Array();
  for (OwnedDeck* target : Decks::NamedGroup(call)) {
    // The count grows by one with each pass and so serves as the index: the group's first deck
    // takes stored deck 0, the second takes 1. The deck numbers are not compared.
    Restore(call.Me(), *target, entry["deck"][decks.Count()]);
    decks.Add(call.Me().DeckJson(*target));
  }
  const int groupNo = call.Int("group_no");
  Decks::SetGroupName(call, groupNo, std::string(entry["name"].Value()));
  return JsonNode::Object({{"group_no", groupNo}, {"group_name", entry["name"]}, {"deck", decks}});
}

// Each request builds its own Shelf and calls the given member function on it. The inner lambda
// copies what it captures, since it runs long after this function has returned. Sets exist only on
// the shelf of decks, so only that one gets the route for group names.
void AddShelfRoutes(Routes& routes, const std::string& root, bool isOfCodes) {
  const auto add = [&](const char* path, auto operation) {
    routes[root + path] = {[=](Call& call) { return (Shelf(call, isOfCodes).*operation)(); }};
  };
  add("/list", &Shelf::List);
  add("/detail", &Shelf::Detail);
  add("/remove", &Shelf::Remove);
  add("/favorite", &Shelf::ChangeFavorite);
  add("/changecomment", &Shelf::ChangeComment);
  add("/changename", &Shelf::ChangeName);
  if (!isOfCodes) add("/changegroupname", &Shelf::ChangeGroupName);
}

}  // namespace

// Looking at the status is enough to create either shelf if the player has none yet.
void Decks::AddStockStatus(Call& call, JsonNode& answer) {
  answer.Set("stock_deck", Shelf(call, false).Status()).Set("stock_deck_recipe", Shelf(call, true).Status());
}

void AddStockDeckRoutes(Routes& routes) {
  AddShelfRoutes(routes, "/stockdeck", false);
  AddShelfRoutes(routes, "/stockdeckrecipe", true);
  routes["/stockdeck/save"] = {SaveStockDeck};
  routes["/stockdeck/savegroup"] = {SaveStockGroup};
  routes["/stockdeck/load"] = {LoadStockDeck};
  routes["/stockdeck/loadgroup"] = {LoadStockGroup};
  routes["/stockdeckrecipe/save"] = {SaveStockRecipe};
}

}  // namespace standin
