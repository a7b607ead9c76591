/*
 * Measures how far a deck of cards strays from one rule, as numbers of excess. The constructor
 * turns the rule's JSON into members, which stay unchanged afterwards, so one judge can weigh many
 * decks. Examine works out each requirement and hands a status with its excess to a callback,
 * where only a number above 0 is a breach. Judge and ExcessOf differ just in that callback: one
 * throws at the first breach, the other adds them up. The free functions at the end look up the
 * cards by their ids and build a judge for a single question.
 */
#include "standin/deck_judge.h"

#include <algorithm>
#include <numeric>

#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "game/definitions/app/common_definition.h"
#include "game/definitions/app/json_lists.h"
#include "game/models/decks/deck_types.h"
#include "standin/features/decks.h"

namespace standin {
namespace {

using enum APIStatus;

constexpr int OFFICIAL_COST = 180;

// Each family with the type of its decks.
constexpr std::pair<Tribe, DeckType> FAMILIES[] = {
    {Tribe::GOD, DeckType::COMBINATION}, {Tribe::DEMON, DeckType::CONTROL}, {Tribe::DRAGON, DeckType::BEATDOWN}};

bool Holds(const std::vector<std::string>& ids, const CardDTO* card) {
  return std::ranges::count(ids, card->Id) > 0;
}

// The mark may stand anywhere in either id, and a card with it in both still counts as one against
// the aura limit.
bool HasAura(const CardDTO* card) {
  return Contains(card->SkillId, "_A") || Contains(card->ComboSkillId, "_A");
}

std::vector<ImmutableDeckCostCutModel> CutsOf(const JsonNode& rule) {
  std::vector<ImmutableDeckCostCutModel> cuts;
  for (JsonNode each : rule["deck_cost_cut"].Clone().Items()) {
    each.Remove("card");  // its picture is for the client
    cuts.emplace_back(each);
  }
  return cuts;
}

// Every cut that fits the card is taken off, so cuts add up. A cost of 30 with cuts of 20 and 15
// comes to -5 and is returned as 0. A card without a release date is validated with date 0.
int CostLess(const std::vector<ImmutableDeckCostCutModel>& cuts, const CardDTO& card) {
  int cost = card.Cost;
  for (const ImmutableDeckCostCutModel& cut : cuts) {
    if (cut.Validate(card.Id, card.Type, static_cast<Rarity>(card.Rarity),
                     static_cast<double>(card.ReleaseDt.value_or(0))))
      cost -= cut.CostCut;
  }
  return std::max(cost, 0);
}

// Keeps the order of the ids, because Examine takes the front card for the leader, and keeps
// duplicates, because CopiesOver counts them. The pointers own nothing and rely on the catalog's
// cards staying where they are.
DeckJudge::Cards CardsOf(const Catalog& catalog, const std::vector<std::string>& ids) {
  DeckJudge::Cards cards;
  for (const std::string& id : ids) cards.push_back(&catalog.Card(id));
  return cards;
}

}  // namespace

// A missing cost limit leaves maxCost_ empty and a missing aura limit becomes 0; Examine skips the
// check in both cases.
DeckJudge::DeckJudge(const Catalog& catalog, const JsonNode& rule)
    : banned_(TextsOfArray(rule["ban_card_id"])),
      leaders_(TextsOfArray(rule["leader_only_card_id"])),
      required_(TextsOfArray(rule["required_card_id"])),
      cuts_(CutsOf(rule)),
      maxCost_(TryReadNumber<int>(rule["deck_cost"].Value())),
      maxAuras_(TryReadNumber<int>(rule["aura_limit_count"].Value()).value_or(0)),
      isOfficial_(rule["ikusa_rule"].Value() == "true") {
  // The order of the letters fixes the indices 0 to 3 by which CopiesOver reads copies_. A letter
  // without a number stays empty, and then the card's own DeckLimitCount holds.
  for (std::size_t i = 0; const char* letter : {"s", "a", "b", "c"})
    copies_[i++] = TryReadNumber<int>(rule["deck_limit_count"][letter].Value());
  for (const JsonNode& pair : rule["deck_limit_card"]["card_id_pair"].Items()) pairs_.push_back(TextsOfArray(pair));
  for (const JsonNode& limit : rule["card_rarity_rule"].Items()) {
    const auto number = [&](const char* key) { return ReadNumber<int>(limit[key].Value()); };
    // The entry is added with no rarities and filled through the reference, which stays valid
    // because rarities_ doesn't grow again before the next round. Names that Rarity doesn't have
    // are passed over.
    RarityLimit& read =
        rarities_.emplace_back(RarityLimit{{}, number("cost_min"), number("cost_max"), number("deck_limit_count")});
    for (const JsonNode& name : limit["rarity"].Items())
      if (const auto rarity = EnumNamed<Rarity>(name.Value())) read.rarities.push_back(static_cast<int>(*rarity));
  }
  // Official rules admit all four types without asking the flags. Otherwise each type needs its
  // own flag, such as "need_deck_type_control" for CONTROL. With no type listed, LackingForType
  // asks for nothing.
  for (const DeckType type : {DeckType::COMBINATION, DeckType::CONTROL, DeckType::BEATDOWN, DeckType::DECK})
    if (isOfficial_ || rule["need_deck_type_" + ToLower(EnumName(type))].Value() == "true") types_.push_back(type);
  // From here on only official rules are concerned. Their fixed cost replaces whatever was read
  // from "deck_cost", and ofSeason_ stays empty for the others, whose decks never reach
  // AgainstOfficialRules.
  if (!isOfficial_) return;
  maxCost_ = OFFICIAL_COST;
  ofSeason_ = TextsOfArray(catalog.FixedAnswers().at("/common/getstaticdata")["doubles_season_cardid"]);
}

int DeckJudge::CostOf(const CardDTO& card) const {
  return CostLess(cuts_, card);
}

// Counts the cards that come after their limit is used up. Each card is ranked among those of the
// same RootId up to and including itself: with a limit of 1, three copies rank 1, 2 and 3, so two
// are over. Cards with different ids but one RootId share the count.
int DeckJudge::CopiesOver(const Cards& cards) const {
  int over = 0;
  for (std::size_t i = 0; i < cards.size(); ++i) {
    const CardDTO& card = *cards[i];
    const auto isSame = [&](const CardDTO* other) { return other->RootId == card.RootId; };
    // Rarities from 90 up use the limit of S, 60 to 89 that of A, 40 to 59 that of B, and lower
    // ones that of C.
    const std::size_t letter = card.Rarity >= 90 ? 0 : card.Rarity >= 60 ? 1 : card.Rarity >= 40 ? 2 : 3;
    over += std::count_if(cards.begin(), cards.begin() + static_cast<std::ptrdiff_t>(i) + 1, isSame) >
            copies_[letter].value_or(card.DeckLimitCount);
  }
  return over;
}

// Tells how many cards are missing for the allowed type that is nearest. A deck three demons short
// of CONTROL but only one god short of DECK lacks 1. DECK wants its minimum from each of the three
// families, the other types only from their own.
int DeckJudge::LackingForType(const Cards& cards) const {
  int least = types_.empty() ? 0 : static_cast<int>(Decks::CAPACITY);
  for (const DeckType type : types_) {
    int lacking = 0;
    for (const auto& [tribe, ofTribe] : FAMILIES) {
      const int wanted = type == DeckType::DECK ? DeckTypeSpecification::VARIETY_DECK_MIN_COUNT
                         : type == ofTribe      ? DeckTypeSpecification::TRIBE_DECK_MIN_COUNT
                                                : 0;
      // Clamped for each family, so that a surplus in one can't hide a lack in another.
      lacking += std::max(0, wanted - static_cast<int>(std::ranges::count(cards, static_cast<int>(tribe),
                                                                          [](auto* card) { return card->Element; })));
    }
    least = std::min(least, lacking);
  }
  return least;
}

// Two cards of the highest rarity, of which one is of the season.
int DeckJudge::AgainstOfficialRules(const Cards& cards) const {
  constexpr int HIGHEST = 2;
  const auto highest = std::ranges::count_if(cards, [](const CardDTO* card) { return card->Rarity / 10 == 9; });
  const bool isOfSeason = std::ranges::any_of(cards, [&](const CardDTO* card) { return Holds(ofSeason_, card); });
  // Too many and too few weigh the same: four cards of the highest rarity are 2 off, and a missing
  // season card makes it 3.
  return std::abs(static_cast<int>(highest) - HIGHEST) + !isOfSeason;
}

// The order of the checks decides which status a player is told, since Judge stops at the first
// breach. The callback also gets zero and negative numbers and has to ignore them.
void DeckJudge::Examine(const Cards& cards, const std::function<void(APIStatus, int)>& tell) const {
  const auto count = [&](auto isMeant) { return static_cast<int>(std::ranges::count_if(cards, isMeant)); };
  const auto isListed = [](const std::vector<std::string>& ids) {
    return [&ids](const CardDTO* card) { return Holds(ids, card); };
  };
  // For a short deck the unsigned subtraction wraps round, and the cast to int brings it back to a
  // small negative: two cards short gives -2, so 2.
  tell(ERRORS_PVPBATTLE_DECKINCOMPLETE, std::abs(static_cast<int>(cards.size() - Decks::CAPACITY)));
  tell(ERRORS_PVPBATTLE_CARDSETLIMITOVER, CopiesOver(cards));
  tell(ERRORS_PVPBATTLESTART_INCLUDEBANCARD, count(isListed(banned_)));
  // A listed card in front is allowed and taken off the count: with two listed cards, one of them
  // leading, the excess is 1. The test for an empty deck must come before front().
  tell(ERRORS_PVPBATTLESTART_AGAINSTDECKREGULATION,
       count(isListed(leaders_)) - (!cards.empty() && Holds(leaders_, cards.front())));
  if (maxCost_) {
    const int cost = std::accumulate(cards.begin(), cards.end(), 0,
                                     [&](int sum, const CardDTO* card) { return sum + CostOf(*card); });
    tell(ERRORS_PVPBATTLE_DECKCOSTOVER, cost - *maxCost_);
  }
  // One card of the list is enough, so the excess is 0 or 1 however long the list is.
  tell(ERRORS_PVPBATTLESTART_NOTINCLUDEREQUIREDCARD, !required_.empty() && count(isListed(required_)) == 0);
  tell(ERRORS_PVPBATTLESTART_INCLUDEDECKLIMITCARD,
       static_cast<int>(std::ranges::count_if(pairs_, [&](const std::vector<std::string>& pair) {
         return std::ranges::all_of(pair, [&](const std::string& id) {
           return std::ranges::any_of(cards, [&](const CardDTO* card) { return card->Id == id; });
         });
       })));
  // Without this condition a limit of 0, which stands for none, would make each aura an excess.
  if (maxAuras_ > 0) tell(ERRORS_PVPBATTLESTART_AGAINSTDECKREGULATION, count(HasAura) - maxAuras_);
  for (const RarityLimit& limit : rarities_) {
    const auto isMeant = [&](const CardDTO* card) {
      // Both bounds are inclusive and apply to the card's own cost, before any cuts, unlike the
      // sum for the whole deck.
      return limit.minCost <= card->Cost && card->Cost <= limit.maxCost &&
             std::ranges::count(limit.rarities, card->Rarity) > 0;
    };
    tell(ERRORS_PVPBATTLESTART_AGAINSTDECKREGULATION, count(isMeant) - limit.count);
  }
  tell(ERRORS_PVPBATTLESTART_AGAINSTDECKTYPE, LackingForType(cards));
  if (isOfficial_) tell(ERRORS_PVPBATTLESTART_AGAINSTDECKREGULATION, AgainstOfficialRules(cards));
}

// The exception leaves Examine from within the callback, so later checks don't run.
void DeckJudge::Judge(const Cards& cards) const {
  Examine(cards, [](APIStatus breach, int excess) {
    if (excess > 0) throw Refusal{breach};
  });
}

// Points over the cost count singly, and any other excess 50 for each unit: 7 points too many and
// one banned card make 57. Negative numbers are raised to 0, or cost left unspent would make up
// for other breaches.
int DeckJudge::ExcessOf(const Cards& cards) const {
  constexpr int A_CARD = 50;
  int sum = 0;
  Examine(cards, [&sum](APIStatus breach, int excess) {
    sum += std::max(excess, 0) * (breach == ERRORS_PVPBATTLE_DECKCOSTOVER ? 1 : A_CARD);
  });
  return sum;
}

void JudgeDeck(const Catalog& catalog, const std::vector<std::string>& cardIds, const JsonNode& rule) {
  DeckJudge(catalog, rule).Judge(CardsOf(catalog, cardIds));
}

bool HasTooManyCopies(const Catalog& catalog, const std::vector<std::string>& cardIds, const JsonNode& rule) {
  return DeckJudge(catalog, rule).CopiesOver(CardsOf(catalog, cardIds)) > 0;
}

// Reads just the cuts, so it works without building a whole judge.
int CostUnder(const JsonNode& rule, const CardDTO& card) {
  return CostLess(CutsOf(rule), card);
}

JsonNode RuleOfKind(const Catalog& catalog, std::string_view deckKind) {
  const JsonNode& known = catalog.Json("deck_kinds.json")[deckKind];
  if (!known) throw Refusal{ERRORS_PVPBATTLE_INVALIDDECKKIND};
  // The pairs that a mode forbids are told with its period.
  const JsonNode& periods = catalog.Json("home.json")["settings"][deckKind];
  // The constructor of DeckJudge looks for the pairs under this name. They are set on a clone, as
  // the catalog's own rule is const and shared. Only the first period is used.
  return known["rule"].Clone().Set("deck_limit_card", periods[std::size_t{0}]["deck_limit_card"]);
}

}  // namespace standin
