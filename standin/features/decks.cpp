// The player's decks, their codes, and the database of strong decks. The kinds are those of world/deck_kinds.json.
#include "standin/features/decks.h"

#include <algorithm>
#include <set>

#include "engine/base/crypt.h"
#include "engine/base/number_text.h"
#include "game/definitions/app/app_model.h"
#include "game/definitions/decks/deck_kinds.h"
#include "game/models/decks/deck_types.h"
#include "game/services/server/request_values.h"
#include "standin/dates.h"
#include "standin/deck_advice.h"
#include "standin/features/class_match.h"
#include "standin/features/colosseum.h"
#include "standin/features/features.h"
#include "standin/quests.h"
#include "standin/terms.h"

namespace standin {
namespace {

// Answers the requests about decks: lists them, changes them, issues and reads their codes, and
// shows the lent and the strong decks of the catalogue. The player's decks are entries of
// call.Me().decks, found by kind, number and group, and the handlers change them in place. An
// entry holds uqids, not cards, and some may name cards that are lent to the player, so SetDeck
// checks them against the kind's rule as well as against what he owns. Codes are kept in
// call.store under a hash of their content, with a fixed table behind them. A request that cannot
// be met ends in a thrown Refusal.
constexpr std::size_t DECK_NAME_LENGTH = 10;

// Kinds without groups keep their decks in group 0, so a request that names no group still finds
// them.
int GroupNoOf(const Call& call) {
  return call.Int("group_no", 0);
}

// --- Lists

// Empty decks are listed too: the client never adds one.
JsonNode DecksOf(Call& call, std::string_view kind, int groupNo) {
  const Player& me = call.Me();
  JsonNode list = JsonNode::Array();
  for (const OwnedDeck& deck : me.decks) {
    if (deck.kind != kind || deck.groupNo != groupNo) continue;
    // One lent card is enough to send the deck through WithBorrowedCards; without one the player's
    // own JSON will do.
    const bool hasLent = std::ranges::any_of(deck.cardUqIds, Player::IsLentCard);
    list.Add(hasLent ? WithBorrowedCards(call, me.id, me.DeckJson(deck)) : me.DeckJson(deck));
  }
  return list;
}

JsonNode GroupsOf(Call& call, std::string_view kind, int count) {
  JsonNode groups = JsonNode::Array();
  // Groups count from 1, since 0 stands for the decks outside of groups.
  for (int no = 1; no <= count; ++no) {
    groups.Add(JsonNode::Object(
        {{"group_no", no}, {"group_name", Decks::GroupName(call, no)}, {"deck", DecksOf(call, kind, no)}}));
  }
  return groups;
}

// The cards of a table's row, from that column on.
JsonNode CatalogueCards(const Catalog& catalog, const std::vector<std::string>& row, std::size_t from) {
  JsonNode cards = JsonNode::Array();
  // A row that ends before that column gives an empty list, not an error.
  for (std::size_t i = from; i < row.size(); ++i)
    cards.Add(Decks::CatalogueCard(catalog, row[i]).Set("ownership", "temp"));
  return cards;
}

// Two who borrow the same deck must not share uqids: a battle tells their cards apart by them.
JsonNode LentCards(const Catalog& catalog, const std::vector<std::string>& row, std::string_view borrower) {
  // Columns 0 and 1 hold the deck's id and name, so its cards begin at 2.
  const JsonNode cards = CatalogueCards(catalog, row, 2);
  int place = 0;
  // The loop works on copies of the nodes and relies on their sharing content with the list; with
  // deep copies the uqids would be lost. Borrower 12 gets Temp-12-0, Temp-12-1 and so on, the same
  // on each call, so a later request can name the same cards.
  for (JsonNode card : cards.Items())
    card.Set("card_uqid", "Temp-" + std::string(borrower) + "-" + NumberText(place++));
  return cards;
}

JsonNode TrialDecks(const Call& call, std::string_view borrower) {
  const JsonNode news = Held(call, call.catalog.Json("deck_list.json"));
  JsonNode list = JsonNode::Array();
  for (const auto& row : call.catalog.Table("trial_decks.txt")) {
    // Numbered by its place in the table, from 1. The start time is the same for all of them and
    // comes from deck_list.json, not from the row.
    list.Add(JsonNode::Object({{"deck_no", list.Count() + 1},
                               {"trial_deck_id", row.at(0)},
                               {"desc_asset", row.at(0)},
                               {"name", row.at(1)},
                               {"from_time", news["trial_deck_from_time"]},
                               {"deck_card", LentCards(call.catalog, row, borrower)}}));
  }
  return JsonNode::Object({{"deck_regulation", "どなたでも使える、貸し出し用のデッキです。"}, {"list", list}});
}

// Builds the whole list and searches it, so a deck looks here just as it does in the list, down to
// its number and uqids. An unknown id is refused.
JsonNode TrialDeck(const Call& call, std::string_view borrower, std::string_view id) {
  const JsonNode decks = TrialDecks(call, borrower);
  for (const JsonNode& deck : decks["list"].Items()) {
    if (deck["trial_deck_id"].Value() == id) return deck;
  }
  throw Refusal{APIStatus::ERRORS_DECK_NOSUCHDECK};
}

// The opponent is the borrower here, not the caller: that gives the cards the uqids under which
// Brought hands them to the opponent himself.
JsonNode OpponentTrialDeck(Call& call) {
  return TrialDeck(call, call.Text("opponent_user_id"), call.Text("opponent_trial_deck_id"));
}

// With the cards that the player has borrowed from his partner.
JsonNode RuleForPlayer(Call& call, const std::string& kind) {
  // Starts from the copy that RuleOf makes, so the partner's cards can be added for this player
  // alone. A kind whose rule has no list of lent cards gets none from the partner either.
  JsonNode rule = Decks::RuleOf(call, kind);
  if (!rule.Has("rental_lend_card")) return rule;
  const JsonNode borrowed = BorrowedCards(call, call.Me().id);
  for (const JsonNode& card : borrowed.Items()) JsonNode(rule["rental_lend_card"]).Add(card);
  return rule;
}

JsonNode ListDecks(Call& call) {
  JsonNode answer = JsonNode::Object();
  for (const JsonMember& kind : call.catalog.Json("deck_kinds.json").Members()) {
    // A kind with "groups" answers with that many groups, numbered from 1; one without answers
    // with a flat list of its decks in group 0.
    const JsonNode& groups = kind.value["groups"];
    JsonNode list = RuleForPlayer(call, std::string(kind.Key()));
    if (kind.Key() == "class_match" || kind.Key() == "glory_mode")  // shown with the values that will fight
      list.Set("element_correction", SeasonRuleOf(call));
    // Merged into the rule before it is sent, so the deck screen shows the limits of the floor
    // that comes next. RuleOfNextFloor gives an empty object when there is none, and the rule then
    // stays as it was.
    if (kind.Key() == "tower") SetMembers(list, RuleOfNextFloor(call));  // with the costs that will be counted
    answer.Set(kind.value["key"].Value(),
               list.Set("list", groups ? GroupsOf(call, kind.Key(), ReadNumber<int>(groups.Value()))
                                       : DecksOf(call, kind.Key(), 0)));
  }
  // Borrowed under the player's own id, as in Brought, so the uqids shown here are those he will
  // fight with.
  if (call.Flag("with_trial_deck")) answer.Set("trial_deck", TrialDecks(call, NumberText(call.Me().id)));
  Decks::AddStockStatus(call, answer);
  const JsonNode& advice = call.catalog.Json("deck_list.json");  // whether decks can be recommended
  return answer.Set("status", advice["status"]).Set("message", advice["message"]);
}

JsonNode BattleDeck(Call& call) {
  return call.Me().DeckJson(Decks::Named(call));
}

// A deck of the family in which the player has enough cards, if there is one, around the strongest that he owns. They
// leave room for cheap ones beside them.
JsonNode AdviseBeginner(Call& call) {
  // Limits for the advised cards together, not for a whole deck. At cost 60 a card of 12 would
  // make 72 and is passed over, while a later one of 10 makes exactly 70 and is taken.
  constexpr int MOST_CARDS = 5, MOST_COST = 70;
  // Their order matters: when the player has enough cards for several families, the first one
  // wins.
  constexpr std::pair<Tribe, DeckType> FAMILIES[] = {
      {Tribe::GOD, DeckType::COMBINATION}, {Tribe::DEMON, DeckType::CONTROL}, {Tribe::DRAGON, DeckType::BEATDOWN}};
  // A copy, because the steps below sort it and throw cards out, which must not touch what the
  // player owns.
  std::vector<OwnedCard> cards = call.Me().cards;
  std::erase_if(cards, [&](const OwnedCard& card) { return call.catalog.IsMaterial(card.cardId); });
  // The best first. The sort is stable, so cards of equal worth keep the order in which he holds
  // them.
  std::ranges::stable_sort(cards, std::greater(),
                           [&](const OwnedCard& card) { return WorthOf(call.catalog, card.Json()); });

  const auto tribeOf = [&](const OwnedCard& card) {
    return static_cast<Tribe>(call.catalog.Card(card.cardId).Element);
  };
  // Stays UNKNOWN when no family has enough cards. The list is then not narrowed, and the picks
  // below come from every tribe.
  DeckType advised = DeckType::UNKNOWN;
  for (const auto& [tribe, type] : FAMILIES) {
    // Counts root ids, not cards: three copies of one card, or versions with the same root, add
    // one.
    std::set<std::string> kinds;  // copies are limited
    for (const OwnedCard& card : cards)
      if (tribeOf(card) == tribe) kinds.insert(call.catalog.Card(card.cardId).RootId);
    if (std::ssize(kinds) < DeckTypeSpecification::TRIBE_DECK_MIN_COUNT) continue;
    advised = type;
    // Narrows the cards to the chosen family for the picks below. The loop has to end here, as the
    // other tribes are gone from the list.
    std::erase_if(cards, [&, wanted = tribe](const OwnedCard& card) { return tribeOf(card) != wanted; });
    break;
  }

  JsonNode places = JsonNode::Array();
  std::set<std::string> chosen;
  int cost = 0;
  for (const OwnedCard& card : cards) {
    const CardDTO& row = call.catalog.Card(card.cardId);
    // Goes on rather than stopping at a card that does not fit, since a weaker but cheaper one
    // behind it still may.
    if (std::ssize(chosen) == MOST_CARDS || cost + row.Cost > MOST_COST || LacksPartner(row, {})) continue;
    // Comes after the check of the cost on purpose: a card that was too dear is not noted as
    // chosen, so a cheaper one with the same root can still be picked.
    if (!chosen.insert(row.RootId).second) continue;
    cost += row.Cost;
    places.Add(Endpoints::ArrayOf({row.Id}));
  }
  return JsonNode::Object({{"recommend_deck_type", ToLower(EnumName(advised))}, {"recommend_card", places}});
}

// --- Changes

bool IsLent(Call& call, const std::string& kind, std::string_view uqId) {
  // Covers both sources of lent cards, those in the kind's rule and those from the partner, since
  // RuleForPlayer joins them.
  const JsonNode rule = RuleForPlayer(call, kind);
  return std::ranges::any_of(rule["rental_lend_card"].Items(),
                             [uqId](const JsonNode& card) { return card["card_uqid"].Value() == uqId; });
}

// A deck that breaks its kind's rule is kept all the same: it only cannot fight.
JsonNode SetDeck(Call& call) {
  OwnedDeck& deck = Decks::Named(call);
  // Gathered apart from the deck, so that a card refused midway does not leave half a list in it.
  std::vector<std::string> cards;
  for (const Request& place : call.Parts("deck_card")) {
    const std::string uqId = place.Text("card_uqid");
    // The same uqid twice would put one card in two places. Further copies of a card have uqids of
    // their own and pass.
    if (std::ranges::count(cards, uqId) > 0) throw Refusal{APIStatus::ERRORS_DECK_INVALIDPARAM};
    RequirePartnerFor(call, uqId);
    // A lent card is not among the player's own, so its uqid is kept as it was sent; the others
    // are looked up in what he owns.
    cards.push_back(IsLent(call, deck.kind, uqId) ? uqId : call.Me().Card(uqId).uqId);
  }
  // From 1 to 16 cards are kept. CreateRecipe is stricter and takes exactly 16.
  if (cards.empty() || cards.size() > Decks::CAPACITY) throw Refusal{APIStatus::ERRORS_DECK_INVALIDPARAM};
  deck.cardUqIds = std::move(cards);
  deck.name = call.Typed("name", DECK_NAME_LENGTH, APIStatus::ERRORS_DECK_INVALIDNAME);
  return JsonNode::Object({{"tutorial_status", call.Me().tutorialStatus}});
}

// Empties the entry but leaves it in the player's list, because DecksOf must go on showing it. The
// first normal deck is refused before anything in it changes.
void ClearDeck(OwnedDeck& deck) {
  if (deck.kind == "normal" && deck.no == 1) throw Refusal{APIStatus::ERRORS_DECK_DECK1CANNOTREMOVE};
  deck.cardUqIds.clear();
  deck.name.clear();
}

JsonNode RemoveDeck(Call& call) {
  ClearDeck(Decks::Named(call));
  return {};
}

JsonNode RenameDeck(Call& call) {
  Decks::Named(call).name = call.Typed("name", DECK_NAME_LENGTH, APIStatus::ERRORS_DECK_INVALIDNAME);
  return {};
}

JsonNode RemoveGroup(Call& call) {
  for (OwnedDeck* deck : Decks::NamedGroup(call)) ClearDeck(*deck);
  // An empty name brings back the client's own. NamedGroup has already refused a group number
  // below 1, so this never writes a name for group 0.
  Decks::SetGroupName(call, GroupNoOf(call), "");
  return {};
}

JsonNode RenameGroup(Call& call) {
  // NamedGroup refuses rather than returning nothing, so front() has an element to read.
  Decks::SetGroupName(call, Decks::NamedGroup(call).front()->groupNo,
                      call.Typed("group_name", DECK_NAME_LENGTH, APIStatus::ERRORS_DECK_INVALIDNAME));
  return {};
}

// --- Codes

// The same deck always gets the same code.
JsonNode CreateRecipe(Call& call) {
  const std::vector<std::string> cardIds = call.Texts("card_id");
  const auto isKnown = [&](const std::string& id) { return call.catalog.HasCard(id); };
  // Unlike SetDeck this takes card ids, not uqids: a code describes cards that whoever loads it
  // may not own. They must fill the deck and be known to the catalogue.
  if (cardIds.size() != Decks::CAPACITY || !std::ranges::all_of(cardIds, isKnown))
    throw Refusal{APIStatus::ERRORS_DECKRECIPE_INVALIDDECK};
  const std::string kind = call.Text("deck_kind");
  if (AppModel::ParseEnum(kind, DeckKind::UNKNOWN) == DeckKind::UNKNOWN) throw Refusal{APIStatus::PARAMETER_INVALID};
  // The kind is part of the hashed text, so the same cards under another kind get another code.
  const std::string recipe = JsonNode::Object({{"card", Endpoints::ArrayOf(cardIds)}, {"deck_kind", kind}}).Write();
  // The first 16 hex digits, 64 bits of the hash. Upper case is needed, because CodeOf turns what
  // a player types into upper case before the lookup.
  const std::string code = ToUpper(ToHex(Sha256(recipe)).substr(0, 16));
  call.store.Put("deck recipe", code, recipe);
  return JsonNode::Object({{"deck_recipe", code}});
}

JsonNode LoadRecipe(Call& call) {
  return Decks::Recipe(call, Decks::CodeOf(call));
}

// --- The database

constexpr std::size_t DATABASE_FIRST_CARD = 3;

JsonNode ListDatabase(Call& call) {
  JsonNode decks = JsonNode::Array();
  // A row holds the id, the time of its update and the name, then the cards from column 3 on; a
  // card used several times stands there as often.
  for (const auto& row : call.catalog.Table("deck_database.txt")) {
    decks.Add(
        JsonNode::Object({{"archetype_id", row.at(0)},
                          {"update_time", ReadNumber<double>(row.at(1))},
                          {"name", row.at(2)},
                          {"deck_type", Decks::TypeOf(call.catalog, {row.begin() + DATABASE_FIRST_CARD, row.end()})},
                          {"deck_card", CatalogueCards(call.catalog, row, DATABASE_FIRST_CARD)}}));
  }
  return JsonNode::Object({{"deck_database", decks}});
}

// The deck's own cards, the most used first, in three classes of rarity.
JsonNode DatabaseRanking(Call& call) {
  const Catalog::Rows& rows = call.catalog.Table("deck_database.txt");
  const auto row = std::ranges::find(rows, call.Text("archetype_id"), [](const auto& words) { return words.at(0); });
  if (row == rows.end()) throw Refusal{APIStatus::PARAMETER_INVALID};
  // Names each card once, in the order of the ids. The stable sort below keeps that order among
  // cards used equally often, so the ranking does not change between calls.
  const std::set<std::string> used(row->begin() + DATABASE_FIRST_CARD, row->end());
  std::vector<std::string> cardIds(used.begin(), used.end());
  // Counts in the row itself, where the repeats still are: a card that stands there three times
  // comes before one that stands there twice.
  std::ranges::stable_sort(cardIds, std::greater(),
                           [&](const std::string& id) { return std::ranges::count(*row, id); });

  JsonNode ranking =
      JsonNode::Object({{"s_plus", JsonNode::Array()}, {"a_plus", JsonNode::Array()}, {"b", JsonNode::Array()}});
  for (const std::string& id : cardIds) {
    const int rarity = call.catalog.Card(id).Rarity;
    // From 80 up goes to "s_plus", 60 to 79 to "a_plus", the rest to "b". Each list counts its
    // places from 1, and as the cards come most used first, adding them in turn is enough.
    JsonNode list = ranking[rarity >= 80 ? "s_plus" : rarity >= 60 ? "a_plus" : "b"];
    list.Add(Decks::CatalogueCard(call.catalog, id).Set("ranking", list.Count() + 1));
  }
  return ranking;
}

}  // namespace

namespace Decks {

// Gives a reference into the player's own decks, so what SetDeck, ClearDeck or RenameDeck write
// through it changes the deck itself.
OwnedDeck& Named(Call& call) {
  return call.Me().Deck(call.Text("deck_kind"), call.Int("deck_no"), GroupNoOf(call));
}

// The pointers lead into me.decks and hold only as long as no deck is added to or taken from that
// vector.
std::vector<OwnedDeck*> NamedGroup(Call& call) {
  const std::string kind = call.Text("deck_kind");
  const int groupNo = call.Int("group_no");
  std::vector<OwnedDeck*> group;
  for (OwnedDeck& deck : call.Me().decks) {
    // Group 0 must not match: it holds the decks outside of groups, and RemoveGroup would then
    // empty all of that kind.
    if (groupNo > 0 && deck.kind == kind && deck.groupNo == groupNo) group.push_back(&deck);
  }
  if (group.empty()) throw Refusal{APIStatus::ERRORS_DECK_NOSUCHDECK};
  return group;
}

JsonNode Brought(Call& call, std::string_view kind) {
  Player& me = call.Me();
  // A trial deck goes before "deck_no", and the kind is not looked at for it.
  if (call.Has("trial_deck_id")) return TrialDeck(call, NumberText(me.id), call.Text("trial_deck_id"));
  return WithBorrowedCards(call, me.id, me.DeckJson(me.Deck(kind, call.Int("deck_no"))));
}

JsonNode RuleOf(const Records& records, std::string_view kind) {
  // Cloned because callers add to it what holds for one player or one season, which must not end
  // up in the catalogue's table.
  JsonNode rule = records.catalog.Json("deck_kinds.json")[kind]["rule"].Clone();
  // A number there is a day, and gets the current month put before it. Anything that does not read
  // as a number stays as it is.
  if (const auto day = TryReadNumber<int>(rule["rule_update"].Value()))
    rule.Set("rule_update", Format("{0}/{1}", {NumberText(DateHere(records.now).Month(), 2), NumberText(*day, 2)}));
  return rule;
}

// Names are kept by the group's number alone, without the kind.
std::string GroupName(Call& call, int groupNo) {
  return call.Document("deck groups")[NumberText(groupNo)].Value();
}

void SetGroupName(Call& call, int groupNo, const std::string& name) {
  call.Document("deck groups").Set(NumberText(groupNo), name);
}

JsonNode CatalogueCard(const Catalog& catalog, const std::string& cardId) {
  const CardDTO& card = catalog.Card(cardId);
  // A card without a highest level for a skill is given 1 there.
  return JsonNode::Object({{"card_id", cardId},
                           {"level", card.MaxLevel},
                           {"skill1_level", card.SkillMaxLevel.value_or(1)},
                           {"skill2_level", card.ComboSkillMaxLevel.value_or(1)}});
}

std::string TypeOf(const Catalog& catalog, const std::vector<std::string>& cardIds) {
  std::vector<Tribe> tribes;
  for (const std::string& id : cardIds) tribes.push_back(static_cast<Tribe>(catalog.Card(id).Element));
  return Endpoints::WordOf(DeckTypeOfTribes(tribes));
}

// Folds away differences in typing, then goes to upper case to match the keys that CreateRecipe
// stores.
std::string CodeOf(const Call& call) {
  return ToUpper(SearchFold(call.Text("deck_recipe")));
}

JsonNode Recipe(Call& call, const std::string& code) {
  // Issued codes come first, the table of fixed ones after. Its codes are compared as they stand,
  // so they have to be written there in the form that CodeOf yields.
  if (const auto issued = call.store.Get("deck recipe", code)) return JsonNode::Parse(*issued);
  for (const auto& row : call.catalog.Table("deck_codes.txt")) {
    if (row.at(0) == code)
      return JsonNode::Object({{"card", Endpoints::ArrayOf({row.begin() + 1, row.end()})}, {"deck_kind", "normal"}});
  }
  throw Refusal{APIStatus::ERRORS_DECKRECIPE_INVALIDDECKRECIPE};
}

}  // namespace Decks

void AddDeckRoutes(Routes& routes) {
  routes["/deck/list"] = {ListDecks};
  routes["/pvpbattle/opponenttrialdeck"] = {OpponentTrialDeck};
  routes["/battle/deck"] = {BattleDeck};
  routes["/deck/recommend"] = {AdviseBeginner};
  routes["/deck/setdeck"] = {SetDeck};
  routes["/deck/removedeck"] = {RemoveDeck};
  routes["/deck/changename"] = {RenameDeck};
  routes["/deck/removegroup"] = {RemoveGroup};
  routes["/deck/changegroupname"] = {RenameGroup};
  routes["/deck/createdeckrecipe"] = {CreateRecipe};
  routes["/deck/loaddeckrecipe"] = {LoadRecipe};
  routes["/deckdatabase/list"] = {ListDatabase};
  routes["/deckdatabase/ranking"] = {DatabaseRanking};
}

}  // namespace standin
