/*
 * Builds the player's decks and card box from the server's answer and keeps the cards' values in
 * step with the targeted kind of deck. The constructor parses the lists, records the plain cost,
 * attack, HP and limit of copies, and then corrects the cards for the target. Because box and
 * decks share card objects, a move to another kind puts the plain values back before it applies
 * that kind's rule. Cards that arrive later go through the same two steps, record and correct,
 * before the box is sorted again.
 */
#include "game/models/decks/deck_store.h"

#include <algorithm>
#include <unordered_set>

#include "game/base/crash_report.h"
#include "game/definitions/app/json_lists.h"
#include "game/definitions/decks/deck_definition.h"
#include "game/models/decks/deck_validation.h"

namespace game {
namespace {

// The members of the answer that hold a plain list, in the order in which the store keeps them.
constexpr std::pair<DeckKind, std::string_view> LIST_KEYS[] = {
    {DeckKind::NORMAL, "deck"},
    {DeckKind::CUP, "cup_deck"},
    {DeckKind::CLASS_MATCH, "class_match_deck"},
    {DeckKind::GLORY_MODE, "glory_mode_deck"},
    {DeckKind::COLOSSEUM_A, "colosseum_a"},
    {DeckKind::COLOSSEUM_B, "colosseum_b"},
    {DeckKind::COLOSSEUM_C, "colosseum_c"},
    {DeckKind::TOWER, "tower_deck"},
};

// Works on its own copy of the vector, so the box does not gain the rental cards.
MetaCards WithRentalCards(MetaCards cards, const DeckKindInfoModel& info) {
  cards.insert(cards.end(), info.RentalLendCards().begin(), info.RentalLendCards().end());
  return cards;
}

}  // namespace

// The type picks the prefix of both keys: oldest_deck leads to oldest_deck_id and
// oldest_deck_name. A missing count or id becomes 0, and a name that was not sent stays null,
// which IsFullFavoriteStockDeck relies on.
StockDeckStatusModel::StockDeckStatusModel(StockType type, const JsonNode& node) : Type(type) {
  const std::string oldest = type == StockType::DECK ? "oldest_deck" : "oldest_deck_recipe";
  Count = TryReadNumber<int>(node["stock_cnt"].Value()).value_or(0);
  OldestDeckId = TryReadNumber<int>(node[oldest + "_id"].Value()).value_or(0);
  OldestDeckName = TextIfSent(node[oldest + "_name"]);
}

// Preparation is tested first, so it wins over maintenance.
AIDeckStatus AIDeckStatusModel::GetAIDeckStatus(DeckKind kind) const {
  if (DeckDefinition::IsPrepareDeckRecommend(kind)) return AIDeckStatus::PREPARE;
  return IsMaintenance ? AIDeckStatus::MAINTENANCE : AIDeckStatus::OK;
}

std::string AIDeckStatusModel::GetAlertTitle(DeckKind kind) const {
  return GetAIDeckStatus(kind) == AIDeckStatus::PREPARE ? "準備中" : Title;
}

std::string AIDeckStatusModel::GetAlertMessage(DeckKind kind) const {
  if (GetAIDeckStatus(kind) != AIDeckStatus::PREPARE) return Message;
  return std::string(DeckDefinition::Name(kind)) + "のオススメ編成はただいま準備中です。\nしばらくお待ちください。";
}

// In a store built for another kind this is false whatever PvPReadyType holds, so its class match
// list takes the special rule if a complete one was sent.
bool DeckStoreContext::IgnoreClassMatchIkusaDeckRule() const {
  return TargetDeckKind == DeckKind::CLASS_MATCH &&
         PvPReadyDefinitionExtentions::IgnoreClassMatchIkusaDeckRule(PvPReadyType);
}

DeckStore::DeckStore(const DeckStoreContext& context, int royalGroupNo, CardBoxModel cardBox, const JsonNode& data)
    : AIDeckStatus(data),
      StockDeckStatus(StockType::DECK, data["stock_deck"]),
      StockDeckRecipeStatus(StockType::RECIPE, data["stock_deck_recipe"]),
      StockSetCount{AppModel::ParseJSONValue(data["stock_deck"], "stock_group_cnt", 0)},
      cardBox_(std::move(cardBox)) {
  Parse(context, royalGroupNo, data);
  // The plain values must be recorded before ChangeContext corrects for the first time, because
  // Restore has nothing else to go back to.
  for (const MetaCard& card : GetAllCardsWithRentalLendCards()) AddBackUp(*card);
  ChangeContext(context.TargetDeckKind);
}

void DeckStore::Parse(const DeckStoreContext& context, int royalGroupNo, const JsonNode& data) {
  for (const auto& [kind, key] : LIST_KEYS) {
    // The normal list is made even when the answer lacks it, so IsCreatableNormalDeck can use its
    // info without a null check.
    if (kind == DeckKind::NORMAL || data[key].IsContainer())
      lists_.push_back(std::make_shared<CardDeckListModel>(kind, data[key], &cardBox_));
  }
  const JsonNode& specialRule = data["class_match_deck"]["ikusa_rule_info"];
  // An object here means that class_match_deck is a container, so the loop above has already made
  // the list that is looked up next.
  if (specialRule.Kind() == JsonKind::Object && !context.IgnoreClassMatchIkusaDeckRule()) {
    try {
      GetDeckKindInfo(DeckKind::CLASS_MATCH)->DeckRule.ReplaceIkusaDeckRule(ClassMatchIkusaDeckRule(specialRule));
    } catch (const std::invalid_argument& incomplete) {  // the kind's own rule stays
      CrashReportHelper::LogException(incomplete);
    }
  }
  royalGroups_ = RoyalBattleDeckGroupListModel(data["royal_battle_deck"], &cardBox_);
  // Group numbers start at 1 and indexes at 0: of three groups, number 3 takes index 2, while 0 or
  // 4 falls back to index 0.
  royalGroup_ =
      royalGroups_.GroupAt(royalGroupNo >= 1 && royalGroupNo <= royalGroups_.GroupCount() ? royalGroupNo - 1 : 0);
  if (data["trial_deck"].IsContainer())
    TrialDeckList = std::make_shared<CardDeckListModel>(DeckKind::TRIAL_DECK, data["trial_deck"], nullptr);
}

// --- The target

void DeckStore::ChangeContext(DeckKind kind, bool forceUpdate) {
  const CardDeckList list = GetDeckListModel(kind);
  // After RestorePlainValues the target is still the same but its cards are plain, so isCorrected_
  // must let that kind through again.
  if (list && (kind != target_ || forceUpdate || !isCorrected_)) {
    target_ = kind;
    Correct(WithRentalCards(cardBox_.Cards(), *list->Info()), *list->Info());
    isCorrected_ = true;
  }
  // A rule can change which cards are cheap, and IsCreatableNormalDeck counts on the cheapest
  // coming first.
  cardBox_.SortByCostOrder();
}

void DeckStore::ChangeRoyalDeckGroupContext(int groupNo, bool forceUpdate) {
  const CardDeckList group = royalGroups_.GroupAt(groupNo - 1);
  if (!group) return;
  // Set before the call, since ChangeContext finds the royal battle's list through this member.
  royalGroup_ = group;
  ChangeContext(DeckKind::ROYAL_BATTLE, forceUpdate);
}

std::optional<int> DeckStore::TargetRoyalDeckGroupNo() const {
  return royalGroup_ ? royalGroup_->GroupNo() : std::nullopt;
}

// Touches the box's cards only: rental cards keep the values they have, and the box is not sorted
// again here.
void DeckStore::RestorePlainValues() {
  for (const MetaCard& card : cardBox_.Cards()) Restore(*card);
  isCorrected_ = false;
}

// Overwrites any earlier record for the id, so the card must hold its plain values now; a
// corrected cost would pass for the plain one from then on.
void DeckStore::AddBackUp(const MetaCardModel& card) {
  backUps_[card.UqId] = {card.Cost, card.ATK, card.HP, card.DeckLimitCount};
}

// Looks the card up by unique id, not by object, so copies of it are restored too. A card without
// a record keeps its values.
void DeckStore::Restore(MetaCardModel& card) const {
  const auto plain = backUps_.find(card.UqId);
  if (plain == backUps_.end()) return;
  card.Cost = plain->second.Cost;
  card.ATK = plain->second.ATK;
  card.HP = plain->second.HP;
  card.DeckLimitCount = plain->second.DeckLimitCount;
}

void DeckStore::Correct(const MetaCards& cards, const DeckKindInfoModel& info) const {
  for (const MetaCard& card : cards) {
    // Without this, corrections would pile up: a cut of 2 would turn a cost of 20 into 18 and, the
    // next time, into 16.
    Restore(*card);
    if (!DeckDefinition::IsTrialDeck(info.DeckKind())) ApplyElementCorrection(*card, info);
  }
}

// A card that has just come from the server.
void DeckStore::Adopt(const MetaCard& card) {
  AddBackUp(*card);
  // While the store is in its plain state, the new card stays plain as well.
  if (const CardDeckList list = TargetDeckList(); list && isCorrected_) Correct({card}, *list->Info());
}

void DeckStore::ApplyElementCorrection(MetaCardModel& card, const DeckKindInfoModel& info) {
  const DeckRuleModel& rule = info.DeckRule;
  card.Cost = rule.GetSpecialCost(card);
  card.ATK = rule.GetSpecialATK(card);
  card.HP = rule.GetSpecialHP(card);
  // The card's own limit serves as the default for a grade on which the rule sets none.
  card.DeckLimitCount = rule.DeckLimitCount.GetDeckLimitCount(card.RarityType(), card.DeckLimitCount);
}

// --- Lists and decks

CardDeckList DeckStore::GetDeckListModel(DeckKind kind) const {
  if (kind == DeckKind::TRIAL_DECK) return TrialDeckList;
  // Only the targeted group; the others are reached through AllDeckLists.
  if (kind == DeckKind::ROYAL_BATTLE) return royalGroup_;
  const auto found = std::ranges::find(lists_, kind, &CardDeckListModel::Kind);
  return found == lists_.end() ? nullptr : *found;
}

CardDeckModel::Info DeckStore::GetDeckKindInfo(DeckKind kind) const {
  const CardDeckList list = GetDeckListModel(kind);
  return list ? list->Info() : nullptr;
}

bool DeckStore::DeckKindExists(DeckKind kind) const {
  const CardDeckList list = GetDeckListModel(kind);
  // A trial list counts only if it holds a deck; the other lists count even when empty.
  return list && (kind != DeckKind::TRIAL_DECK || list->DeckCount() > 0);
}

std::vector<CardDeckList> DeckStore::AllDeckLists() const {
  std::vector<CardDeckList> lists = lists_;
  std::ranges::copy(royalGroups_.AllGroups(), std::back_inserter(lists));
  return lists;
}

CardDecks DeckStore::AllDecks() const {
  CardDecks decks;
  for (const CardDeckList& list : AllDeckLists()) std::ranges::copy(list->AllDecks(), std::back_inserter(decks));
  return decks;
}

MetaCards DeckStore::AllLeaderCards() const {
  MetaCards leaders;
  for (const CardDeck& deck : AllDecks()) {
    // A deck without a leader adds nothing, and a card that leads several decks is listed once for
    // each.
    if (MetaCard leader = deck->GetLeaderCard()) leaders.push_back(std::move(leader));
  }
  return leaders;
}

CardDeckList DeckStore::CloneDeckList(DeckKind kind) const {
  const CardDeckList list = GetDeckListModel(kind);
  if (!list) return nullptr;
  auto copy = std::make_shared<CardDeckListModel>(list->Clone(true));
  // The copies start with the target's values, so they are restored by unique id and corrected for
  // the kind asked for. Trial cards are left alone, since the constructor records no plain values
  // for them.
  if (kind != DeckKind::TRIAL_DECK) Correct(copy->AllCards(), *list->Info());
  return copy;
}

bool DeckStore::UsableDeckExists(DeckKind kind) const {
  const CardDeckList list = CloneDeckList(kind);
  // Testing a clone judges the decks by their own kind's values without moving the target.
  return list && DeckUsableSpecification().GetUsableDeck(*list);
}

std::map<DeckKind, DeckLimitCardType> DeckStore::ColosseumDeckLimitCardTypeMap() const {
  std::map<DeckKind, DeckLimitCardType> types;
  for (DeckKind kind : DeckDefinition::Colosseums) {
    const CardDeckModel::Info info = GetDeckKindInfo(kind);
    // A colosseum without a list still gets an entry, so callers find each of these kinds in the
    // map.
    types[kind] = info && info->Colosseum ? info->Colosseum->DeckLimitCardType : DeckLimitCardType::UNKNOWN;
  }
  return types;
}

void DeckStore::ChangeDeck(const CardDeck& newDeck) {
  if (const CardDeckList list = newDeck ? GetDeckListModel(newDeck->Kind()) : nullptr) list->ChangeCardDeck(newDeck);
}

void DeckStore::ChangeGroup(int groupNo, std::string_view groupName, const CardDecks& decks) {
  royalGroups_.ChangeGroup(groupNo, groupName, decks);
}

void DeckStore::SetMonthlyDeckLimitCardPairRule(const DeckLimitCardService& service) {
  for (const CardDeckList& list : AllDeckLists()) {
    // Writes into the info that the list itself holds, so later calls of GetDeckKindInfo see the
    // new pairs in place of the old.
    if (DeckDefinition::IsDeckLimitCardPair(list->Kind()))
      list->Info()->DeckRule.LimitCardPairRule = {service.CardPairs(*list->Info())};
  }
}

void DeckStore::UpdateGloryModeBanCards(const std::vector<const CardDTO*>& releasedCards) {
  if (const CardDeckModel::Info info = GetDeckKindInfo(DeckKind::GLORY_MODE))
    info->DeckRule.UpdateGloryModeBanCards(releasedCards);
}

// --- Cards

MetaCards DeckStore::GetAllCardsWithRentalLendCards() const {
  MetaCards cards = cardBox_.Cards();
  // Covers the lists in lists_ only, not the groups of the royal battle or the trial decks.
  for (const CardDeckList& list : lists_) cards = WithRentalCards(std::move(cards), *list->Info());
  return cards;
}

MetaCards DeckStore::UsableDeckRecommendAllCards() const {
  const CardDeckModel::Info info = GetDeckKindInfo(target_);
  // Rental cards join only for a colosseum that is not IsTavelab; a target without a list gets the
  // box alone.
  return info && info->Colosseum && !info->Colosseum->IsTavelab ? WithRentalCards(cardBox_.Cards(), *info)
                                                                : cardBox_.Cards();
}

// Searches in the order of LIST_KEYS and then through all royal groups, so the first match decides
// which deck's name is shown. Pointers to the two vectors spare the copy that AllDeckLists makes.
template <class Test>
CardDeck DeckStore::FirstDeck(Test test) const {
  for (const std::vector<CardDeckList>* lists : {&lists_, &royalGroups_.AllGroups()}) {
    for (const CardDeckList& list : *lists) {
      const auto found = std::ranges::find_if(list->AllDecks(), [&](const CardDeck& deck) { return test(*deck); });
      if (found != list->AllDecks().end()) return *found;
    }
  }
  return nullptr;
}

CardDeck DeckStore::FirstDeckContainingCard(std::string_view uqId) const {
  return FirstDeck([uqId](const CardDeckModel& deck) { return deck.Contains(uqId); });
}

std::optional<std::string> DeckStore::FirstDeckNameContainingLeader(const MetaCardModel& card) const {
  // Compares the leader's id alone, whereas IsUsingLeaderCard also asks that the deck contain the
  // card.
  const CardDeck led = FirstDeck([&](const CardDeckModel& deck) { return deck.LeaderCardUqId() == card.UqId; });
  return led ? std::optional(led->GetDeckNameDescrption()) : std::nullopt;
}

std::optional<std::string> DeckStore::FirstDeckNameContainingCard(const MetaCardModel& card) const {
  const CardDeck deck = FirstDeckContainingCard(card.UqId);
  return deck ? std::optional(deck->GetDeckNameDescrption()) : std::nullopt;
}

bool DeckStore::ContainsCardInDeck(DeckKind kind, std::string_view uqId) const {
  // Handled apart because FirstDeck does not visit the trial decks.
  if (kind == DeckKind::TRIAL_DECK) return TrialDeckList && TrialDeckList->ContainsCard(uqId);
  return !uqId.empty() &&
         FirstDeck([&](const CardDeckModel& deck) { return deck.Kind() == kind && deck.Contains(uqId); });
}

bool DeckStore::IsUsingLeaderCard(const MetaCardModel& card) const {
  return FirstDeck([&](const CardDeckModel& deck) {
           return deck.LeaderCardUqId() == card.UqId && deck.Contains(card.UqId);
         }) != nullptr;
}

// Takes the cheapest cards that the limits of copies let in.
bool DeckStore::IsCreatableNormalDeck(const MetaCards& excepted) const {
  std::unordered_set<std::string_view> gone(excepted.size());
  for (const MetaCard& card : excepted) gone.insert(card->UqId);

  // The budget may start at INFINITE_COST, the largest int; the wider type leaves room should a
  // cost below zero add to it.
  std::int64_t budget = GetDeckKindInfo(DeckKind::NORMAL)->DeckRule.DeckCost;
  MetaCards taken;
  for (const MetaCard& card : cardBox_.Cards()) {
    if (gone.contains(card->UqId)) continue;
    // The box is sorted by cost, so no later card can fit either. With a budget of 10, taking 3
    // and 4 leaves 3, and a 5 ends the search.
    if (card->Cost > budget) return false;
    // A copy too many is passed over without using up budget, and the search goes on with the next
    // card.
    if (LegacyCardLimitCountRule::IsInvalidSameCardLimit(taken, nullptr, *card)) continue;
    taken.push_back(card);
    if (std::ssize(taken) == CardDeckModel::CAPACITY) return true;
    budget -= card->Cost;
  }
  return false;
}

// Takes the cards out of the box and out of the decks in every list and royal group, as both hold
// them. Trial decks are not touched; they are built without the box.
void DeckStore::RemoveCardByUqIds(const std::vector<std::string>& uqIds) {
  cardBox_.RemoveCardsByUqId(uqIds);
  const std::unordered_set<std::string_view> gone(uqIds.begin(), uqIds.end());
  for (const CardDeck& deck : AllDecks()) {
    for (const MetaCard& card : deck->Cards()) {
      if (gone.contains(card->UqId)) deck->RemoveCardByUqId(card->UqId);
    }
  }
}

// The card is adopted before the sort, which needs its corrected cost. Box and lists then receive
// the same object, so that later corrections reach both.
void DeckStore::ReplaceCard(const MetaCard& after) {
  if (cardBox_.Item(after->UqId) != after) Adopt(after);  // the box's own has been corrected already
  cardBox_.ReplaceCard(after);
  cardBox_.SortByCostOrder();
  for (const CardDeckList& list : AllDeckLists()) list->ReplaceCard(after);
}

void DeckStore::AddNewCards(const MetaCards& cards) {
  for (const MetaCard& card : cards) {
    // Only a card that the box accepts is recorded and corrected, and this happens before the
    // sort: a plain cost of 12 with a cut of 3 must be placed as 9.
    if (cardBox_.AddNewCard(card)) Adopt(card);
  }
  cardBox_.SortByCostOrder();
}

}  // namespace game
