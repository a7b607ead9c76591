/*
 * Puts cards and shop entries in order by a chosen key. ChainOf turns the key into a chain of
 * finer ones, KeyReader reads each from a card as a number whose smallest value comes first, and
 * OrderOf sorts the rows of numbers and returns places, by which SortBy gathers the cards. Sorting
 * by character does this twice, within the characters and between them. The favourite test and the
 * icon lookup are set from outside and kept in LoopState, so they should be set before a sort that
 * needs them.
 */
#include "game/models/cards/card_sort.h"

#include <algorithm>
#include <array>
#include <limits>
#include <numeric>
#include <tuple>
#include <unordered_map>

#include "engine/base/text.h"
#include "engine/run/loop_state.h"
#include "game/definitions/rewards/shop_item.h"

namespace game::CardSorter {
namespace {

// Either may be unset: then no card is a favourite, and the skills are ordered by id alone.
struct Sources {
  std::function<bool(const MetaCardModel&)> isFavorite;
  std::function<std::string(const ISkillDef&)> iconOf;
};

// The keys of the chains, each with its direction: the smallest value comes first.
enum Key {
  kNewest,
  kTribe,
  kTribeUnknownLast,
  kRarest,
  kHighestNo,
  kLowestNo,
  kHighestLevel,
  kAttack,
  kHP,
  kCost,
  kCardType,
  kFewestCoins,
  kPlus,
  kBankCount,
  kFavorite,
  kCallers,
  kSkill,
  kSkillLevel,
  kCombo,
  kComboLevel,
};
using Chain = std::vector<Key>;
// The width of a row. The chains of FAVORITE and PLUS fill all six places; a longer chain would
// make SortBy write past the end, so this has to grow with it.
constexpr std::size_t LONGEST_CHAIN = 6;

// A later key decides only where all before it are equal: under LEVEL, two cards of level 50 are
// told apart by tribe, then rarity. The skill, combo and favourite keys must stand first in their
// chain, because KeyReader prepares only for the first key.
Chain ChainOf(CardSort key) {
  switch (key) {
    case CardSort::GETTIME:
      return {kNewest, kTribe, kRarest, kHighestNo};
    case CardSort::RARITY:
      return {kRarest, kTribe, kHighestNo, kHighestLevel, kNewest};
    case CardSort::ELEMENT:
      return {kTribeUnknownLast, kRarest, kHighestNo, kHighestLevel, kNewest};
    case CardSort::ATTACK:
      return {kAttack, kTribe, kRarest, kHighestNo, kNewest};
    case CardSort::LEVEL:
      return {kHighestLevel, kTribe, kRarest, kHighestNo, kNewest};
    case CardSort::HP:
      return {kHP, kTribe, kRarest, kHighestNo, kNewest};
    case CardSort::SKILL1:
      return {kSkill, kSkillLevel, kTribe, kRarest, kHighestNo};
    case CardSort::SKILL2:
      return {kCombo, kComboLevel, kTribe, kRarest, kHighestNo};
    case CardSort::COST:
      return {kCost, kTribe, kRarest, kHighestNo, kNewest};
    case CardSort::TYPE:
      return {kCardType, kTribe, kRarest, kHighestNo, kHighestLevel};
    case CardSort::REF_NO:
      return {kLowestNo, kTribe, kRarest, kNewest};
    case CardSort::REVERSE_COIN:
      return {kFewestCoins, kTribe, kRarest, kHighestNo, kNewest};
    case CardSort::FAVORITE:
      return {kFavorite, kRarest, kTribe, kHighestNo, kHighestLevel, kNewest};
    case CardSort::PLUS:
      return {kPlus, kTribe, kRarest, kHighestLevel, kHighestNo, kNewest};
    case CardSort::EVENT_NOTIFICATION:
      // The only chain that reads the caller's FirstSort; under the other keys it has no effect.
      return {kCallers, kTribe, kRarest, kHighestNo};
    case CardSort::CARD_BANK_COUNT:
      return {kBankCount, kRarest, kTribe, kHighestNo};
    // Keys without a chain of their own, such as REQUEST_CARD and LEND_CARD, end here.
    default:
      return {kTribe, kRarest, kHighestNo};
  }
}

// The places of the skills of some cards, by icon and id. Texts are compared once for each skill, not for each card.
class SkillOrder {
 public:
  SkillOrder() = default;
  // Collects each skill once, sorts them by icon and then id, and numbers them. The ids are views
  // into the cards' skills, so the cards must outlive this object.
  SkillOrder(const MetaCards& cards, std::shared_ptr<ISkillDef> ICard::*slot) {
    const auto& iconOf = LoopState<Sources>().iconOf;
    std::vector<std::pair<std::string, std::string_view>> skills;  // icon and id
    for (const MetaCard& card : cards) {
      const ISkillDef* skill = ((*card).*slot).get();
      // The 0 only marks the skill as seen; its real place is written after the sort.
      if (!IsMissing(skill) && places_.emplace(skill->Id, 0).second)
        skills.emplace_back(iconOf ? iconOf(*skill) : "", skill->Id);
    }
    std::ranges::sort(skills, [](const auto& a, const auto& b) {
      // CompareNames may find two different icons equal, and the id decides then as well.
      const int icons = a.first == b.first ? 0 : CompareNames(a.first, b.first);
      return (icons != 0 ? icons : CompareNames(a.second, b.second)) < 0;
    });
    for (std::size_t place = 0; place < skills.size(); ++place) places_[skills[place].second] = place;
  }

  double PlaceOf(const ISkillDef* skill) const {
    // A card without the skill comes after all that have one: with three skills at 0, 1 and 2 it
    // gets 3. A skill that was not among the constructor's cards makes at() throw.
    return static_cast<double>(IsMissing(skill) ? places_.size() : places_.at(skill->Id));
  }

 private:
  static bool IsMissing(const ISkillDef* skill) { return !skill || skill->IsNull(); }

  std::unordered_map<std::string_view, std::size_t> places_;
};

// Works out the keys of one chain.
class KeyReader {
 public:
  // The costly preparations are made once, before any card is read. Only a reference to
  // `firstSort` is kept, so the caller's function must live as long as the reader.
  KeyReader(const MetaCards& cards, Key first, const FirstSort& firstSort) : firstSort_(firstSort) {
    if (first == kSkill) skills_ = SkillOrder(cards, &ICard::Skill_Primary);
    if (first == kCombo) skills_ = SkillOrder(cards, &ICard::Skill_Secondary);
    if (first == kFavorite) isFavorite_ = LoopState<Sources>().isFavorite;
  }

  double Read(const MetaCardModel& card, Key key) const {
    // Negation puts the largest first under an ascending sort: level 80 becomes -80 and comes
    // before -50.
    const auto down = [](double value) { return -value; };
    switch (key) {
      case kNewest:
        return down(card.GetTime);
      case kTribe:
        return static_cast<int>(card.Tribe);
      case kTribeUnknownLast:
        return CommonDefinition::SortOrder(card.Tribe);
      case kRarest:
        return down(static_cast<int>(card.RarityType()));
      case kHighestNo:
        return down(card.ReferenceNo);
      case kLowestNo:
        return card.ReferenceNo;
      case kHighestLevel:
        return down(card.Level);
      case kAttack:
        return down(card.ATK);
      case kHP:
        return down(card.HP);
      case kCost:
        return down(card.Cost);
      case kCardType:
        // A card without an id goes behind every real card type.
        return card.HasId() ? card.CardType : std::numeric_limits<int>::max();
      case kFewestCoins:
        return static_cast<double>(card.SaleReverseCoin);
      case kPlus:
        // The two plus values count together: 3 and 5 give -8, the same as 8 and 0.
        return down(card.HPPlus) + down(card.AttackPlus);
      case kBankCount:
        return down(card.CardCount);
      case kFavorite:
        // A favourite gives -1 and any other card 0, also when no test is set.
        return down(isFavorite_ && isFavorite_(card));
      case kCallers:
        // Without the caller's function all cards tie here, and the next keys decide.
        return firstSort_ ? firstSort_(card) : 0;
      case kSkill:
        return skills_.PlaceOf(card.Skill_Primary.get());
      case kSkillLevel:
        return down(card.Skill_Primary ? card.Skill_Primary->Level : 0);
      case kCombo:
        return skills_.PlaceOf(card.Skill_Secondary.get());
      case kComboLevel:
        return down(card.Skill_Secondary ? card.Skill_Secondary->Level : 0);
    }
    return 0;
  }

 private:
  const FirstSort& firstSort_;
  SkillOrder skills_;
  std::function<bool(const MetaCardModel&)> isFavorite_;
};

using Keys = std::array<double, LONGEST_CHAIN>;

// The places of the rows in their sorted order.
std::vector<std::size_t> OrderOf(const std::vector<Keys>& rows) {
  std::vector<std::size_t> order(rows.size());
  std::iota(order.begin(), order.end(), 0);
  // Arrays compare place by place, so the first difference decides. The sort is stable: cards with
  // equal rows keep the order in which they came.
  std::stable_sort(order.begin(), order.end(), [&](std::size_t a, std::size_t b) { return rows[a] < rows[b]; });
  return order;
}

MetaCards SortBy(const MetaCards& cards, const Chain& chain, const FirstSort& firstSort = nullptr) {
  const KeyReader reader(cards, chain.front(), firstSort);
  // The rows start out as zeros, so the places behind a short chain are equal for every card and
  // decide nothing. The chain itself must not be empty, as its front is read above.
  std::vector<Keys> rows(cards.size());
  for (std::size_t card = 0; card < cards.size(); ++card) {
    for (std::size_t key = 0; key < chain.size(); ++key) rows[card][key] = reader.Read(*cards[card], chain[key]);
  }
  MetaCards sorted;
  sorted.reserve(cards.size());
  for (std::size_t place : OrderOf(rows)) sorted.push_back(cards[place]);
  return sorted;
}

// The cards of one character together; the characters in the order of their best cards.
MetaCards SortByCharacter(const MetaCards& cards) {
  // The keys are views into the cards' RootCardId, which `cards` keeps alive throughout.
  std::unordered_map<std::string_view, MetaCards> characters;
  std::vector<std::string_view> roots;  // as they first occur
  for (const MetaCard& card : cards) {
    if (characters.try_emplace(card->RootCardId).second) roots.push_back(card->RootCardId);
  }
  // The whole list is sorted once and then dealt out, so each group is in order and has its best
  // card at the front.
  for (const MetaCard& card : SortBy(cards, {kTribe, kRarest, kHighestNo, kHighestLevel, kNewest}))
    characters[card->RootCardId].push_back(card);

  MetaCards best, sorted;
  // The best cards are copied out before the groups are emptied below. Take X with rarity values 5
  // and 3 and Y with 4, all of one tribe: the best are X5 and Y4, and the result is X5, X3, Y4.
  for (std::string_view root : roots) best.push_back(characters[root].front());
  for (const MetaCard& card : SortBy(best, {kTribeUnknownLast, kRarest, kHighestNo})) {
    std::ranges::move(characters[card->RootCardId], std::back_inserter(sorted));
  }
  return sorted;
}

Keys KeysOf(const ShopEntry& entry, CardSort key) {
  const double rarity = static_cast<int>(entry.Card->RarityType()), tribe = static_cast<int>(entry.Card->Tribe);
  const double number = -static_cast<double>(entry.Card->ReferenceNo);
  // An entry without an end time counts as ending last, so it comes behind those that run out.
  const double end = entry.Item->CurrentToTime() > 0 ? entry.Item->CurrentToTime() : std::numeric_limits<double>::max();
  switch (key) {
    case CardSort::RARITY:
      return {rarity, end, tribe, number};
    case CardSort::ELEMENT:
      return {tribe, rarity, end, number};
    case CardSort::PURCHASE_FROM_TIME:
      // The latest addition comes first.
      return {-entry.Item->FromTime, rarity, tribe, number};
    case CardSort::PURCHASE_TO_TIME:
      return {end, rarity, tribe, number};
    case CardSort::COIN_PRICE:
      // The highest price comes first.
      return {-static_cast<double>(entry.Item->CurrentPrice()), rarity, tribe, number};
    default:
      // The other places of the row stay zero, so equal numbers leave the entries in their given
      // order.
      return {number};
  }
}

struct Names {
  CardSort key;
  std::string_view label, title;
};

constexpr Names NAMES[] = {
    {CardSort::UNKNOWN, "", ""},
    {CardSort::GETTIME, "入手順", "入手"},
    {CardSort::RARITY, "レア順", "レアリティ"},
    {CardSort::ELEMENT, "属性順", "属性"},
    {CardSort::ATTACK, "攻撃力順", "攻撃力（ATK）"},
    {CardSort::LEVEL, "レベル順", "レベル（LV）"},
    {CardSort::HP, "HP順", "HP"},
    {CardSort::SKILL1, "スキル順", "スキル"},
    {CardSort::SKILL2, "コンボ順", "コンボスキル"},
    {CardSort::COST, "コスト順", "コスト"},
    {CardSort::TYPE, "印順", "印"},
    {CardSort::REF_NO, "図鑑順", "図鑑No"},
    {CardSort::REVERSE_COIN, "コイン順", "逆転コイン"},
    {CardSort::PURCHASE_FROM_TIME, "追加日", "追加日"},
    {CardSort::PURCHASE_TO_TIME, "交換期限", "交換期限"},
    {CardSort::COIN_PRICE, "コイン順", "必要コイン"},
    {CardSort::FAVORITE, "お気に入り", "お気に入り"},
    {CardSort::ROOT_CARD_ID, "同キャラ順", "同キャラ"},
    {CardSort::PLUS, "プラス順", "プラス値"},
    {CardSort::EVENT_NOTIFICATION, "通知順", "通知登録順"},
    {CardSort::CARD_BANK_COUNT, "個数順", "所持個数順"},
    {CardSort::REQUEST_CARD, "リクエスト順", "リクエストした駒"},
    {CardSort::LEND_CARD, "貸す設定順", "貸す設定をした駒"},
};

Names NamesOf(CardSort key) {
  const auto found = std::ranges::find(NAMES, key, &Names::key);
  // A key missing from the table shows as a question mark, whereas UNKNOWN has an entry with empty
  // texts.
  return found == std::end(NAMES) ? Names{key, "?", "?"} : *found;
}

}  // namespace

MetaCards Sort(const MetaCards& cards, CardSort key, const FirstSort& firstSort) {
  // UNKNOWN leaves the cards in the order given.
  if (key == CardSort::UNKNOWN) return cards;
  // Grouping cannot be written as a chain, since a card's place depends on the best card of its
  // character.
  if (key == CardSort::ROOT_CARD_ID) return SortByCharacter(cards);
  return SortBy(cards, ChainOf(key), firstSort);
}

MetaCards DeckSort(const MetaCards& cards, CardSort key, const FirstSort& firstSort) {
  if (key != CardSort::COST && key != CardSort::PLUS) return Sort(cards, key, firstSort);
  // For these two keys a deck leaves rarity out: of two cards with equal cost and tribe, the
  // higher number comes first, whatever their rarity.
  return SortBy(cards, {key == CardSort::COST ? kCost : kPlus, kTribe, kHighestNo, kHighestLevel, kNewest});
}

CardSort Rotate(CardSort key) {
  constexpr std::array round = {CardSort::RARITY, CardSort::ATTACK, CardSort::HP,
                                CardSort::SKILL1, CardSort::COST,   CardSort::PLUS};
  const auto found = std::ranges::find(round, key);
  if (found == round.end()) return key;
  // The last key leads back to the first, so PLUS is followed by RARITY. A key outside the round,
  // such as LEVEL, was returned unchanged above.
  return found + 1 == round.end() ? round.front() : found[1];
}

std::string_view GetSortLabel(CardSort key) {
  return NamesOf(key).label;
}
std::string_view GetSortTitle(CardSort key) {
  return NamesOf(key).title;
}

// The result holds places in `entries`, not the entries themselves: 2, 0, 1 means that the third
// comes first. Each entry needs both its Card and its Item, as KeysOf reads them without a test.
std::vector<std::size_t> SortShopItemCardList(const std::vector<ShopEntry>& entries, CardSort key) {
  std::vector<Keys> rows;
  for (const ShopEntry& entry : entries) rows.push_back(KeysOf(entry, key));
  return OrderOf(rows);
}

// A sort takes its copy of the test when it begins, so a new one counts from the next sort on.
void SetFavoriteTest(std::function<bool(const MetaCardModel&)> isFavorite) {
  LoopState<Sources>().isFavorite = std::move(isFavorite);
}
void SetSkillIconLookup(std::function<std::string(const ISkillDef&)> iconOf) {
  LoopState<Sources>().iconOf = std::move(iconOf);
}

}  // namespace game::CardSorter
