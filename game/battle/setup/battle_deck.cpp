/*
 * Deals cards from the list still to be drawn into the hand, beside two more lists of the same
 * cards: the deck as built and the whole battle order. The shuffles and sorts settle the battle
 * order and then copy it over the rest; the sorts also deal a new hand. Lookups go by uqid, and
 * renames are reported to a registry, through which Replace matches a host's cards with the ones
 * here. Replace checks the whole message before it changes the deck.
 */
#include "game/battle/setup/battle_deck.h"

#include <algorithm>
#include <limits>

#include "engine/base/crypt.h"
#include "engine/base/describe.h"
#include "engine/base/number_text.h"
#include "engine/base/saturate.h"
#include "engine/base/text.h"
#include "game/base/crash_report.h"
#include "game/base/numbers/chance.h"
#include "game/base/numbers/legacy_random.h"
#include "game/battle/setup/card_list.h"
#include "game/battle/setup/master_uqid_registry.h"
#include "game/battle/setup/safe_draw_table.h"
#include "game/definitions/battles/corvane_utils.h"
#include "game/definitions/battles/random_seed.h"
#include "game/definitions/cards/card.h"

namespace game {
namespace {

// The pointer to member picks the field to add up, so one loop serves both HP and ATK; an empty
// deck gives 0.
int Sum(const BattleCardList& cards, int ICard::*amount) {
  int sum = 0;
  for (const BattleCardPtr& card : cards) sum = SaturatedSum(sum, (*card).*amount);
  return sum;
}

void Rename(BattleCard& card, std::string_view uqId, MasterUqidRegistry& uqids) {
  card.Override_UqId(uqId, [&](std::string_view from, std::string_view to) { uqids.RegisterUqIdMap(from, to); });
}

void SetRegionOfSkills(const BattleCardList& cards, Region region) {
  for (const BattleCardPtr& card : cards) {
    if (card->Skill_Primary) card->Skill_Primary->SetRegion(region);
    if (card->Skill_Secondary) card->Skill_Secondary->SetRegion(region);
  }
}

}  // namespace

// Members are initialized in the order of their declaration: AllCards and RestCards copy the
// argument before Cards takes it over by move, and TotalATK comes later and so reads Cards. Moving
// these declarations in the header would break that.
BattleDeck::BattleDeck(int id, std::string_view leaderUID, BattleCardList cards)
    : HPModel(Sum(cards, &ICard::HP)),
      AllCards(cards),
      RestCards(cards),
      Cards(std::move(cards)),
      Id(id),
      TotalATK(Sum(Cards, &ICard::ATK)) {
  for (std::size_t i = 0; i < Cards.size(); ++i) Cards[i]->SetAtlasIndex(static_cast<int>(i));
  if (leaderUID.empty() || Cards.empty()) return;
  // In an enemy's deck the given uqid only switches leadership on; which card it names makes no
  // difference.
  if (id == ENEMY_DECK_ID) {
    Leader = Cards.front();
  } else if (std::ranges::count(Cards, leaderUID, &BattleCard::UqId) == 1) {
    // Reached only if exactly one card has the uqid. With none or several, Leader stays null and
    // the loop below clears IsLeader on all cards.
    Leader = Cards[IndexOf(Cards, leaderUID)];
  }
  for (const BattleCardPtr& card : Cards) card->IsLeader = card == Leader;
}

std::shared_ptr<BattleDeck> BattleDeck::InitializeWithJSON(const JsonNode& cardsNode) {
  BattleCardList cards;
  for (const JsonNode& node : cardsNode.Items()) {
    // The random uqid goes into a copy, so the caller's JSON stays as it was, and two equal
    // entries still become cards that can be told apart.
    JsonNode json = node.Clone();
    json.Set("card_uqid", RandomGuid());
    cards.push_back(BattleCard::InitializeWithJSON(json));
  }
  if (cards.empty()) throw std::invalid_argument("a deck without cards");
  const std::string leader = cards.front()->UqId;
  return std::make_shared<BattleDeck>(ENEMY_DECK_ID, leader, std::move(cards));
}

std::shared_ptr<BattleDeck> BattleDeck::Clone() const {
  auto clone = std::make_shared<BattleDeck>(*this);
  // The copy made above still shares its hand cards with this deck; this replaces them. From then
  // on a hand card and its counterpart in AllCards are different objects with the same uqid.
  clone->BackStage = BackStage.Clone();
  return clone;
}

Tribe BattleDeck::Tribe() const {
  return Leader ? Leader->Tribe : game::Tribe::UNKNOWN;
}

// --- drawing

void BattleDeck::InitializeBackStage() {
  while (BackStage.HasEmptySlots() && HasRestCard()) RemoveThenDrawOne();
}

BattleCardPtr BattleDeck::RemoveThenDrawOne() {
  // Both checks come before the erase, because Add throws on a full hand and the card would then
  // be in neither place.
  if (!HasRestCard() || !BackStage.HasEmptySlots()) return nullptr;
  const BattleCardPtr card = RestCards.front();
  RestCards.erase(RestCards.begin());
  return BackStage.Add(card);
}

BattleCardPtr BattleDeck::ReturnToRestCards(int targetSlot, const RandomSeed& randomSeed) {
  BattleCardPtr card = BackStage.RemoveForRedraw(targetSlot);
  if (!card) return nullptr;
  // The size is taken while the card is in neither list, so the card itself does not count towards
  // the range.
  const int place = LegacyRandom(randomSeed.Seed).Next(0, static_cast<int>(RestCards.size()));
  RestCards.insert(RestCards.begin() + place, card);
  return card;
}

BattleCardPtr BattleDeck::ConsumeCardByIndex(int index) {
  BattleCardPtr card = GetCardByIndex(index);
  if (!card) return nullptr;
  // The card goes from RestCards first, so the replacement drawn below cannot be the same one.
  // AllCards keeps it, and the indexes of the others do not shift.
  RemovePresetCards(std::array{index});
  if (const BattleCardPtr dealt = BackStage.GetCardByUqId(card->UqId)) {  // it would come onto the board a second time
    BackStage.Remove(*dealt);
    RemoveThenDrawOne();
  }
  return card;
}

void BattleDeck::RemovePresetCards(std::span<const int> presetCharcterIndexes) {
  std::erase_if(RestCards, [&](const BattleCardPtr& card) {
    // Compares uqids, not pointers. An index outside AllCards throws when it is looked up.
    return std::ranges::any_of(presetCharcterIndexes,
                               [&](int index) { return AllCards.at(index)->UqId == card->UqId; });
  });
}

// --- order

void BattleDeck::Shuffle(const BattleCardPtr& helper, const NewGuid& newGuid) {
  // Each call with a helper appends it and its HP again, so a deck should be given its helper
  // once. Cards stays without it.
  if (helper) {
    helper->SetAtlasIndex(CommonDefinition::DECK_CAPACITY);
    AllCards.push_back(helper);
    Append(helper->HP);
  }

  std::vector<std::pair<int, BattleCardPtr>> keyed;
  for (const BattleCardPtr& card : AllCards) {
    constexpr int Most = std::numeric_limits<int>::max();
    keyed.emplace_back(newGuid ? newGuid() : MathUtils::RandomNumber(0, Most), card);
  }
  // Sorts by the random keys alone: keys 30, 10, 20 for A, B, C give B, C, A. Equal keys keep
  // their order.
  std::ranges::stable_sort(keyed, {}, &std::pair<int, BattleCardPtr>::first);
  std::ranges::transform(keyed, AllCards.begin(), &std::pair<int, BattleCardPtr>::second);

  const auto leader = std::ranges::find_if(AllCards, [](const BattleCardPtr& card) { return card->IsLeader; });
  // Brings the leader to the front and moves the cards before it back by one: B, C, L, D becomes
  // L, B, C, D.
  if (leader != AllCards.end()) std::rotate(AllCards.begin(), leader, leader + 1);
  RestCards = AllCards;
}

void BattleDeck::Shuffle(std::span<const int> order) {
  BattleCardList cards;
  for (int index : order) cards.push_back(Cards.at(index));
  for (const BattleCardPtr& card : Cards) {
    // Cards that the order leaves out follow as they were built: 2, 0 for A, B, C, D gives C, A,
    // B, D.
    if (IndexOf(cards, card->UqId) < 0) cards.push_back(card);
  }
  AllCards = std::move(cards);
  RestCards = AllCards;
}

void BattleDeck::SortBySafeDraw(std::optional<int> seed, SafeDrawTable& safeDraw, MasterUqidRegistry& uqids) {
  if (!safeDraw.InitializeSafeDraw(*this)) return;
  LegacyRandom random = seed ? LegacyRandom(*seed) : LegacyRandom();
  BattleCardList order;
  const auto draw = [&](BattleCardList::iterator card) {
    // The card is saved before the erase, which invalidates the iterator; the table then hears of
    // it before the next draw.
    order.push_back(*card);
    AllCards.erase(card);
    safeDraw.DrawnCard(*order.back());
  };

  // The leader is drawn outside the probabilities, so AllCards must contain a card marked as
  // leader.
  draw(std::ranges::find_if(AllCards, [](const BattleCardPtr& card) { return card->IsLeader; }));
  while (!AllCards.empty()) {
    // Two numbers are taken in each round, in this order. Swapping or skipping one would give a
    // different deck for the same seed.
    const float safeDrawProbability = static_cast<float>(random.Next(0, 100)) / 100;
    const float probability = static_cast<float>(random.Next(0, 100)) / 100;
    const std::span<const Rarity> rarities = safeDraw.GetDrawRank(safeDrawProbability, probability);
    const auto card = std::ranges::find_if(AllCards, [&](const BattleCardPtr& candidate) {
      return std::ranges::find(rarities, candidate->Rarity) != rarities.end();
    });
    // If no card left has one of the wanted rarities, the front one is taken; so each round
    // removes a card and the loop ends.
    draw(card == AllCards.end() ? AllCards.begin() : card);
  }

  AllCards = std::move(order);
  RestCards = AllCards;
  BackStage.RemoveAll();
  InitializeBackStage();
  // Goes back to the master uqids first, so that the hash in the next step is made from those and
  // not from names given by an earlier sort. The hand was dealt from these same objects and is
  // renamed with them.
  for (const BattleCardPtr& card : AllCards) Rename(*card, uqids.CanvertToMasterUqid(card->UqId), uqids);
  ReproduceDeckCardsUqid(uqids);
}

void BattleDeck::SortCardsByRecommend(const std::function<BattleCardList(const BattleCardList&)>& sort) {
  AllCards = sort(AllCards);
  RestCards = AllCards;
  // A fresh hand also forgets the last submit and waiting bounces, which RemoveAll leaves alone.
  BackStage = {};
  InitializeBackStage();
}

void BattleDeck::ReproduceDeckCardsUqid(MasterUqidRegistry& uqids) {
  std::vector<std::string_view> sorted;
  for (const BattleCardPtr& card : AllCards) sorted.push_back(card->UqId);
  // Sorting makes the prefix independent of the draw order. The views point into the cards' own
  // uqids, so the hash must be finished before the first rename.
  std::ranges::stable_sort(sorted, NameOrder());
  std::string serial;
  for (std::string_view uqId : sorted) serial += uqId;
  const std::string prefix = CorvaneUtils::ToMd5(serial).substr(0, 4);

  for (std::size_t i = 0; i < AllCards.size(); ++i) {
    const std::string place = (i < 10 ? "0" : "") + NumberText(i);
    Rename(*AllCards[i], prefix + "_" + place + "_" + AllCards[i]->Id, uqids);
  }
}

// --- finding cards

BattleCardPtr BattleDeck::GetCardByIndex(int index) const {
  // The cast turns a negative index into a huge one, so a single comparison covers both ends.
  return static_cast<std::size_t>(index) < AllCards.size() ? AllCards[index] : nullptr;
}

BattleCardPtr BattleDeck::GetCardByUqId(std::string_view cardUqId) const {
  return Find(AllCards, cardUqId);
}

int BattleDeck::GetIndexByCardUqId(std::string_view uqId) const {
  return IndexOf(AllCards, uqId);
}

// --- side, skills, extra HP

void BattleDeck::SetRegion(game::Region region) {
  Region = region;
  SetRegionOfSkills(AllCards, region);
  // After Clone the hand holds copies of its own, which the walk over AllCards does not reach.
  SetRegionOfSkills(BackStage.AllEntries(), region);
}

void BattleDeck::ResetAllSkills() {
  SetRegionOfSkills(AllCards, game::Region::UNKNOWN);
}

void BattleDeck::InitializeExtraHP(std::string_view blackHandicap) {
  // Takes TotalHP as it is at this call, and replaces any earlier extra HP.
  ExtraHp.emplace(TotalHP, blackHandicap);
}

void BattleDeck::UpdateExtraHp(int newValue) {
  if (ExtraHp) ExtraHp->Current = newValue;
}

int BattleDeck::CurrentExtraHp() const {
  return ExtraHp ? ExtraHp->Current : 0;
}

// --- online

JsonNode BattleDeck::ToJSON_simple(const MasterUqidRegistry& uqids) const {
  // Replace reads these same keys and compares hp with its TotalHP, so a message fits only while
  // the sender's current HP equals that total.
  return JsonNode::Object({{"hp", CurrentHP},
                           {"rest", game::ToJSON_simple(RestCards)},
                           {"backstage", game::ToJSON_simple(BackStage.AllEntries())},
                           {"map", uqids.GetUqIdMapJson()}});
}

void BattleDeck::Replace(const JsonNode& data, MasterUqidRegistry& uqids) {
  // Both sides are logged before the checks, so the log has them even when one of the checks
  // throws.
  CrashReportHelper::Log("ホストから送られてきた：\n" + data.Write());
  CrashReportHelper::Log("自分のデータ：\n" + ToJSON_simple(uqids).Write());

  const std::string_view hp = data["hp"].Value();
  if (TryReadNumber<int>(hp) != TotalHP) {
    throw PvPInitializeException(Format("total HP should be {0}, but {1}", {NumberText(TotalHP), hp}));
  }

  // The host's uqids stand for cards that have other uqids here: find them all before the first one is renamed.
  std::vector<std::pair<std::string, BattleCardPtr>> cards;
  std::string unknown;
  for (const char* list : {"rest", "backstage"}) {
    for (const JsonNode& item : data[list].Items()) {
      const std::string uqId(item["uid"].Value());
      const std::string_view master = data["map"][uqId].Value();
      const auto found = std::ranges::find_if(AllCards, [&](const BattleCardPtr& card) {
        // A card is matched once only: if two cards share a master uqid, each of the host's
        // entries gets a different one.
        return uqids.CanvertToMasterUqid(card->UqId) == master &&
               std::ranges::find(cards, card, &std::pair<std::string, BattleCardPtr>::second) == cards.end();
      });
      if (found == AllCards.end())
        unknown += uqId + "\n";
      else
        cards.emplace_back(uqId, *found);
    }
  }
  if (!unknown.empty()) throw PvPInitializeException(unknown);
  const std::size_t restCount = data["rest"].Count();
  // Each listed card has been found by now, so the difference is the hand's size and cannot fall
  // below zero. For a deck of 30, a rest of 26 leaves a hand of 4 and passes; 25 would leave 5 and
  // throws.
  if (cards.size() != AllCards.size() || cards.size() - restCount > BackStage::ENTRY_SIZE) {
    throw PvPInitializeException(
        Format("{0} cards and a hand of {1} do not make this deck of {2}",
               {NumberText(restCount), NumberText(cards.size() - restCount), NumberText(AllCards.size())}));
  }

  RestCards.clear();
  BackStage.RemoveAll();
  for (const auto& [uqId, card] : cards) {
    Rename(*card, uqId, uqids);
    // The list was gathered with the rest before the hand, so the first restCount cards are the
    // rest, in the host's order. The others fill the slots from the first one on, without gaps.
    if (RestCards.size() < restCount)
      RestCards.push_back(card);
    else
      BackStage.Add(card);
  }
}

void BattleDeck::Describe(Members& m) {
  HPModel::Describe(m);
  m("ExtraHp", ExtraHp)("BackStage", BackStage)("AllCards", AllCards)("RestCards", RestCards)("Id", Id);
  m("TotalATK", TotalATK)("Region", Region)("Cards", Cards)("Leader", Leader);
}

}  // namespace game
