// The card box and the bank.
#include "game/definitions/app/app_model.h"
#include "game/definitions/app/common_definition.h"
#include "game/services/server/request_values.h"
#include "standin/features/features.h"
#include "standin/features/missions.h"
#include "standin/gifts.h"

namespace standin {
namespace {

// Moves cards between the box, where each has its own uqId, and the bank, which keeps only a count
// for each card id. Sell and Deposit take cards out of the box through TakeCards; Deposit,
// Withdraw and SellFromBank change the bank through ChangeBank, which keeps its limits. Both kinds
// of sale are paid by SellCards. Other requests list the cards or set marks on them: protected,
// seen, favourite, helper.
constexpr int MOST_IN_BANK = 9999;  // of each card

std::vector<OwnedCard> TakeCards(Call& call, APIStatus ifFavorite) {
  return TakeCards(call.Me(), call.Texts("card_uqid"), APIStatus::ERRORS_SALECARD_INCLUDEBUSY, ifFavorite);
}

// Always in full, whatever the client says that it has cached. Nobody opens each of hundreds of cards, so none stays
// new.
JsonNode List(Call& call) {
  constexpr double NEW_FOR = 3 * 86'400'000.0;
  JsonNode cards = JsonNode::Array();
  for (OwnedCard& card : call.Me().cards) {
    // The card is a reference, so an expired mark is cleared on the player's own card and not just
    // in the answer.
    card.isNew = card.isNew && call.now - card.getTime < NEW_FOR;
    cards.Add(card.Json());
  }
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
  for (const std::string& uqId : call.Texts("favorite_card_uqid")) {
    // A card named twice is refused; in all there must be 1 to 6.
    if (std::ranges::count(me.favorites, uqId) > 0) throw Refusal{APIStatus::ERRORS_FAVORITE_INVALIDCARDCOUNT};
    me.favorites.push_back(me.Card(uqId).uqId);
  }
  if (me.favorites.empty() || me.favorites.size() > 6) throw Refusal{APIStatus::ERRORS_FAVORITE_INVALIDCARDCOUNT};
  return {};
}

JsonNode SetHelper(Call& call) {
  Player& me = call.Me();
  const OwnedCard& card = me.Card(call.Text("card_uqid"));
  const int tribe = call.Int("element");
  // The element counts from 1 and becomes an index below, so element 1 fills slot 0 and the range
  // is checked first. The card must be of that very element.
  if (tribe < 1 || tribe > std::ssize(me.helpers) || tribe != call.catalog.Card(card.cardId).Element) {
    throw Refusal{APIStatus::ERRORS_SETHELPER_INVALIDELEMENT};
  }
  me.helpers[tribe - 1] = card.uqId;
  return {};
}

JsonNode Sell(Call& call) {
  for (const OwnedCard& card : TakeCards(call, APIStatus::ERRORS_SALECARD_INCLUDEFAVORITE)) {
    if (card.isProtected) throw Refusal{APIStatus::ERRORS_SALECARD_INCLUDEPROTECTED};
    SellCards(call, card.cardId, 1);
  }
  return call.Changes();
}

JsonNode Deposit(Call& call) {
  std::map<std::string, int> counts;
  // Copies of one card are summed first, so each card id gives one entry: 3 copies on top of 2
  // tell 2 before and 5 after.
  for (const OwnedCard& card : TakeCards(call, APIStatus::ERRORS_DEPOSITCARD_INCLUDEFAVORITE)) ++counts[card.cardId];
  JsonNode entries = JsonNode::Array();
  for (const auto& [cardId, count] : counts)
    entries.Add(ChangeBank(call.Me(), cardId, count, APIStatus::ERRORS_DEPOSITCARD_REACHLIMITCOUNT));
  return call.Changes().Set("card_bank", entries);
}

JsonNode Withdraw(Call& call) {
  Player& me = call.Me();
  const std::string cardId = call.Text("card_id");
  // A negative count becomes 0, which ChangeBank refuses; otherwise -count would turn a withdrawal
  // into a deposit.
  const int count = std::max(0, call.Int("count"));
  JsonNode entries = JsonNode::Array();
  entries.Add(ChangeBank(me, cardId, -count, APIStatus::ERRORS_WITHDRAWCARD_SHORTCOUNT));
  // Materials and other cards each have boxSlots places of their own, so only cards of the same
  // sort are counted. With 100 slots, 95 materials and 40 others, 5 more materials fit, or 60
  // others.
  const auto held = std::ranges::count(me.cards, call.catalog.IsMaterial(cardId),
                                       [&](const OwnedCard& card) { return call.catalog.IsMaterial(card.cardId); });
  if (held + count > me.boxSlots)
    throw Refusal{APIStatus::ERRORS_WITHDRAWCARD_SHORTCOUNT, "駒箱の空きが足りないため、引き出せません。"};
  // The bank knows no more than id and count, so each copy enters the box as a new card.
  for (int made = 0; made < count; ++made) me.AddCard(call.catalog, cardId, 1, call.now);
  return call.Changes().Set("card_bank", entries);
}

JsonNode SellFromBank(Call& call) {
  JsonNode entries = JsonNode::Array();
  for (const Request& sale : call.Parts("card")) {
    const std::string cardId = sale.Text("card_id");
    const int count = std::max(0, sale.Int("sale_count"));
    // Taken from the bank before the payment, so a shortage is refused unpaid. A card named in two
    // sales finds the second time only what the first has left.
    entries.Add(ChangeBank(call.Me(), cardId, -count, APIStatus::ERRORS_SALECARD_SHORTCOUNT));
    SellCards(call, cardId, count);
  }
  return call.Changes().Set("card_bank", entries);
}

JsonNode Info(Call& call) {
  return call.catalog.Json("card_box_info.json");
}

}  // namespace

std::vector<OwnedCard> TakeCards(Player& me, const std::vector<std::string>& uqIds, APIStatus ifBusy,
                                 APIStatus ifFavorite) {
  std::vector<OwnedCard> taken;
  for (const std::string& uqId : uqIds) {
    // Only the first card of a deck is held back; those behind it may be taken.
    const auto isLed = [&](const OwnedDeck& deck) { return !deck.cardUqIds.empty() && deck.cardUqIds.front() == uqId; };
    if (std::ranges::any_of(me.decks, isLed)) throw Refusal{ifBusy};
    if (std::ranges::count(me.favorites, uqId) > 0) throw Refusal{ifFavorite};
    taken.push_back(me.Card(uqId));
    me.RemoveCard(uqId);
  }
  if (taken.empty()) throw Refusal{APIStatus::ERRORS_CARDBOX_NOSUCHCARD};
  // Checked after the removals, so DECK_CAPACITY cards must still be in the box.
  if (std::ssize(me.cards) < CommonDefinition::DECK_CAPACITY) throw Refusal{ifBusy};
  return taken;
}

void SellCards(Call& call, const std::string& cardId, int count) {
  const CardDTO& card = call.catalog.Card(cardId);
  Give(call, "GOLD", card.SalePrice * count);
  Give(call, "REVERSE_COIN", card.SaleReverseCoin * count);
  CountMission(call, "sell", count);
}

bool BankHasRoomFor(const Player& me, const std::string& cardId, int copies) {
  const auto entry = std::ranges::find(me.bank, cardId, &BankedCards::cardId);
  // Subtracting from the limit instead of adding to the count cannot overflow for a large request.
  // With 9990 held, 9 copies fit and 10 do not.
  return copies <= MOST_IN_BANK - (entry == me.bank.end() ? 0 : entry->count);
}

JsonNode ChangeBank(Player& me, const std::string& cardId, int change, APIStatus ifImpossible) {
  auto entry = std::ranges::find(me.bank, cardId, &BankedCards::cardId);
  // A missing card starts from a count of 0, so a withdrawal of it fails the test below like any
  // other shortage.
  if (entry == me.bank.end()) entry = me.bank.insert(entry, {cardId, 0});
  const int before = entry->count;
  if (change == 0 || change < -before || !BankHasRoomFor(me, cardId, change)) throw Refusal{ifImpossible};
  entry->count += change;
  // The bank lists no used-up cards. After the erasure entry may no longer be used, so the answer
  // is made from before and change.
  if (entry->count == 0) me.bank.erase(entry);
  return JsonNode::Object({{"card_id", cardId}, {"count_before", before}, {"count_after", before + change}});
}

void AddCardRoutes(Routes& routes) {
  routes["/cardbox/list"] = {List};
  routes["/cardbox/summary"] = {Summary};
  routes["/cardbox/reference"] = {Reference};
  routes["/cardbox/protect"] = {Protect};
  routes["/cardbox/check"] = {Check};
  routes["/cardbox/setfavorite"] = {SetFavorite};
  routes["/cardbox/sethelper"] = {SetHelper};
  routes["/cardbox/sale"] = {Sell};
  routes["/cardbox/info"] = {Info};
  routes["/cardbank/list"] = {Bank};
  routes["/cardbank/deposit"] = {Deposit};
  routes["/cardbank/withdraw"] = {Withdraw};
  routes["/cardbank/sale"] = {SellFromBank};
}

}  // namespace standin
