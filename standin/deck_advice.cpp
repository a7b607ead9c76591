// It begins with the cheapest deck that keeps all rules, and then exchanges card after card for the one that adds the
// most to it for its cost.
#include "standin/deck_advice.h"

#include <algorithm>
#include <map>
#include <set>
#include <tuple>

#include "engine/base/number_text.h"
#include "game/base/text/aes_utils.h"
#include "game/definitions/app/app_model.h"
#include "game/definitions/app/json_lists.h"
#include "game/models/decks/deck_types.h"
#include "standin/numbers.h"
#include "standin/player.h"

namespace standin {
namespace {

constexpr int ADVISED_CARDS = CommonDefinition::DECK_CAPACITY;

// Skills that do nothing unless one of these is in the deck, too: what one brings, such as elements, others use.
const std::map<std::string_view, std::set<std::string_view>> PARTNERS = {
    {"HS", {"HSTBHL", "HSDMGHL", "HSDRPS", "HSDRDMG"}},
    {"HSTBHL", {"HS"}},
    {"HSDMGHL", {"HS"}},
    {"HSDRPS", {"HS"}},
    {"HSDRDMG", {"HS"}},
    {"HKSG", {"SKOR", "SHBK", "SSN", "SKK"}},
    {"SKOR", {"HKSG"}},
    {"SHBK", {"HKSG"}},
    {"SSN", {"HKSG"}},
    {"SKK", {"HKSG"}},
    {"ELEM", {"RA", "RSNMONO", "RSNTRI"}},
    {"RA", {"ELEM"}},
    {"RSNMONO", {"ELEM"}},
    {"RSNTRI", {"ELEM"}},
    {"MANA", {"CMANAHL"}},
    {"CMANAHL", {"MANA"}},
    {"SLUSR", {"SLCSMR"}},
};

std::string_view SkillCodeOf(const CardDTO& card) {
  return std::string_view(card.SkillId).substr(0, card.SkillId.find('_'));
}

// Souls and the marks of the seasons pass over the leader: with these skills he would never do anything.
bool IsIdleAsLeader(std::string_view skillId) {
  return skillId.starts_with("SLUSR_") || skillId.starts_with("SKOR_");
}

// A card of the player's box with what the rules and the exchanges look at. Drafts point into the
// vector of these, so it must not grow once a draft exists. While a deck is sought, copyLimit,
// worth, isIdleAsLeader and isLonely may change.
struct Candidate {
  std::string uqId, cardId, rootId, originalId;
  const CardDTO* row;
  Tribe tribe;
  int cost, copyLimit, rarity;
  double worth;
  bool isAura, isLeaderOnly, isIdleAsLeader;
  bool isLonely = false;
};
using Draft = std::vector<Candidate*>;

Candidate ReadCandidate(const JsonNode& card, const Catalog& catalog, const std::vector<std::string>& leaderOnlyIds) {
  // Checked first, because Card would raise std::out_of_range, which AnswerDeckAdvice tells as
  // unreadable JSON.
  if (!catalog.HasCard(card["card_id"].Value())) throw Refusal{APIStatus::ERRORS_DECKRECOMMEND_INVALIDCARDBOXFORMAT};
  const CardDTO& row = catalog.Card(card["card_id"].Value());
  return {.uqId = std::string(card["card_uqid"].Value()),
          .cardId = row.Id,
          .rootId = row.RootId,
          .originalId = std::string(card["original_id"].Value()),
          .row = &row,
          .tribe = static_cast<Tribe>(row.Element),
          .cost = NumberOf(card, "cost"),
          .copyLimit = NumberOf(card, "deck_limit_count"),
          .rarity = NumberOf(card, "rarity"),
          .worth = WorthOf(catalog, card),
          .isAura = (row.SkillId + row.ComboSkillId).find("_A") != std::string::npos,
          .isLeaderOnly = std::ranges::count(leaderOnlyIds, row.Id) > 0,
          .isIdleAsLeader = IsIdleAsLeader(row.SkillId)};
}

// The limits that the question sets. Allow judges a growing deck as well as a full one: a deck
// over a limit cannot be mended by adding cards, so RecommendDeck may drop the card that broke it.
class AdviceRules {
 public:
  explicit AdviceRules(const JsonNode& question)
      : type_(AppModel::ParseEnum(question, "deck_archetype", DeckType::UNKNOWN)),
        maxCost_(NumberOf(question, "deck_cost")),
        maxAuras_(NumberOf(question, "aura_num_limit", ADVISED_CARDS)),
        rarityLimits_(question["rarity_cost_limit_conditions"]),
        forbiddenPairs_(question["combination_limit_conditions"]) {
    if (maxCost_ < 1) throw Refusal{APIStatus::ERRORS_DECKRECOMMEND_DECKCOSTREQUIRED};
  }

  // A deck that is not full yet must still be able to become one of the type.
  bool Allow(const Draft& deck) const {
    int cost = 0;
    for (const Candidate* card : deck) cost += card->cost;
    return cost <= maxCost_ && CanBeOfType(deck) && KeepsCopyLimits(deck) &&
           std::ranges::count(deck, true, &Candidate::isAura) <= maxAuras_ &&
           std::ranges::count(deck, true, &Candidate::isLeaderOnly) <= 1 && KeepsRarityLimits(deck) &&
           !HoldsForbiddenPair(deck);
  }

 private:
  bool CanBeOfType(const Draft& deck) const {
    constexpr std::pair<Tribe, DeckType> FAMILIES[] = {
        {Tribe::GOD, DeckType::COMBINATION}, {Tribe::DEMON, DeckType::CONTROL}, {Tribe::DRAGON, DeckType::BEATDOWN}};
    const bool isMixed = type_ == DeckType::DECK;
    // Counts the cards still missing for the type, and these must fit into the free places: 12
    // missing need 12 places. A mixed deck sums over all three tribes, a tribe's own type counts
    // that tribe, and another type lacks nothing. Above the capacity the free places are negative,
    // so a deck with too many fixed cards fails here.
    int lacking = 0;
    for (const auto& [tribe, type] : FAMILIES) {
      const int count = static_cast<int>(std::ranges::count(deck, tribe, &Candidate::tribe));
      if (isMixed) lacking += std::max(0, DeckTypeSpecification::VARIETY_DECK_MIN_COUNT - count);
      if (type == type_) lacking += std::max(0, DeckTypeSpecification::TRIBE_DECK_MIN_COUNT - count);
    }
    return lacking <= ADVISED_CARDS - std::ssize(deck);
  }

  static bool KeepsCopyLimits(const Draft& deck) {
    // Counted by root, so cards with different ids but one root share the limit, and the lowest
    // limit among them decides.
    return std::ranges::all_of(deck, [&](const Candidate* card) {
      return std::ranges::count(deck, card->rootId, &Candidate::rootId) <= card->copyLimit;
    });
  }

  bool KeepsRarityLimits(const Draft& deck) const {
    return std::ranges::all_of(rarityLimits_.Items(), [&](const JsonNode& rule) {
      const std::vector<std::string> rarities = TextsOfArray(rule["rarities"]);
      // Both ends of the cost range are included. Rarities are compared as text, so the card's
      // number is turned into text first.
      const auto isCounted = [&](const Candidate* card) {
        return std::ranges::count(rarities, NumberText(card->rarity)) > 0 && card->cost >= NumberOf(rule, "cost_min") &&
               card->cost <= NumberOf(rule, "cost_max");
      };
      return std::ranges::count_if(deck, isCounted) <= NumberOf(rule, "limit");
    });
  }

  bool HoldsForbiddenPair(const Draft& deck) const {
    const auto holds = [&](const JsonNode& id) {
      return std::ranges::count(deck, id.Value(), &Candidate::originalId) > 0;
    };
    return std::ranges::any_of(forbiddenPairs_.Items(),
                               [&](const JsonNode& pair) { return holds(pair[0]) && holds(pair[1]); });
  }

  DeckType type_;
  int maxCost_, maxAuras_;
  JsonNode rarityLimits_, forbiddenPairs_;
};

// Of each card the strongest copies, as many as a deck may hold; the cheapest first.
Draft WorthTrying(std::vector<Candidate>& box, const Draft& kept) {
  Draft all, tried;
  for (Candidate& card : box) {
    // Compared by address: a second copy of a kept card is still worth trying.
    if (std::ranges::count(kept, &card) == 0) all.push_back(&card);
  }
  std::ranges::stable_sort(all, {}, [](const Candidate* card) { return std::pair(card->cost, -card->worth); });
  std::map<std::string, int> copies;
  for (Candidate* card : all) {
    // Copies past the limit are left out altogether, which shortens the search: of five equally
    // dear copies with a limit of 3 the three strongest remain.
    if (++copies[card->cardId] <= card->copyLimit) tried.push_back(card);
  }
  return tried;
}

// False when no exchange helps. The first `kept` cards stay.
bool Improve(Draft& deck, std::size_t kept, Draft& spare, const AdviceRules& rules) {
  double bestGain = 0;
  Candidate **bestPlace = nullptr, **bestSpare = nullptr;
  for (std::size_t place = kept; place < deck.size(); ++place) {
    for (Candidate*& card : spare) {
      // A dearer card must earn its extra cost. Worth 10 for cost 5 in place of worth 4 for cost 3
      // gains 6 / 3 = 2, while worth 7 for cost 3 gains 3 and is chosen. A cheaper card gets no
      // bonus for what it saves.
      const double gain = (card->worth - deck[place]->worth) / (1.0 + std::max(0, card->cost - deck[place]->cost));
      // Nothing but a rise in worth counts, so the deck's total grows with each exchange and the
      // inner loop in RecommendDeck comes to an end.
      if (gain <= bestGain) continue;
      // Tried in place and swapped back at once, so both lists are unchanged until the best
      // exchange is known.
      std::swap(deck[place], card);
      if (rules.Allow(deck)) bestGain = gain, bestPlace = &deck[place], bestSpare = &card;
      std::swap(deck[place], card);
    }
  }
  if (bestPlace) std::swap(*bestPlace, *bestSpare);
  return bestPlace != nullptr;
}

// Whoever lacks his partner in the deck is worth a quarter less, and no leader. False when there is nobody new.
bool FindLonely(const Draft& deck) {
  std::vector<const CardDTO*> rows;
  for (const Candidate* card : deck) rows.push_back(card->row);
  bool found = false;
  for (Candidate* card : deck) {
    // Each card is marked down once at most, which is what ends the outer loop in RecommendDeck.
    // The mark stays even if a partner joins the deck later.
    if (card->isLonely || !LacksPartner(*card->row, rows)) continue;
    card->worth *= 0.75;
    found = card->isLonely = card->isIdleAsLeader = true;
  }
  return found;
}

}  // namespace

JsonNode RecommendDeck(const JsonNode& question, const Catalog& catalog) {
  const AdviceRules rules(question);
  const std::vector<std::string> leaderOnlyIds = TextsOfArray(question["leader_forced_card_ids"]);
  std::vector<Candidate> box;
  for (const JsonNode& card : question["card_box"].Items()) box.push_back(ReadCandidate(card, catalog, leaderOnlyIds));
  if (box.empty()) throw Refusal{APIStatus::ERRORS_DECKRECOMMEND_CARDBOXREQUIRED};

  Draft deck, spare;
  for (const std::string& uqId : TextsOfArray(question["fixed_card_uqid"])) {
    const auto card = std::ranges::find(box, uqId, &Candidate::uqId);
    if (card == box.end() || std::ranges::count(deck, &*card) > 0)
      throw Refusal{APIStatus::ERRORS_DECKRECOMMEND_INVALIDFIXEDCARDUQID};
    card->copyLimit = ADVISED_CARDS;  // over a group it is what is left beside the kept cards
    deck.push_back(&*card);
  }
  const std::size_t kept = deck.size();
  // Cheapest first leaves the most of the cost limit for what follows. Whatever does not fit, also
  // everything after the deck is full, becomes spare for the exchanges.
  for (Candidate* card : WorthTrying(box, deck)) {
    deck.push_back(card);
    if (std::ssize(deck) <= ADVISED_CARDS && rules.Allow(deck)) continue;
    deck.pop_back();
    spare.push_back(card);
  }
  // Fixed cards that break a rule by themselves are found here too: then no card was added and
  // Allow still fails.
  if (std::ssize(deck) != ADVISED_CARDS || !rules.Allow(deck))
    throw Refusal{APIStatus::ERRORS_DECKRECOMMEND_CANNOTCREATEDECK};
  // Lonely cards have lost worth, so exchanges that did not pay before may do so now. The search
  // ends when no card is newly lonely.
  do {
    while (Improve(deck, kept, spare, rules)) continue;
  } while (FindLonely(deck));

  // Descending, so the leader comes first: a card that may be nothing but leader, then those whose
  // skill works there, then the worthiest.
  std::ranges::stable_sort(deck, std::greater(), [](const Candidate* card) {
    return std::tuple(card->isLeaderOnly, !card->isIdleAsLeader, card->worth);
  });
  JsonNode cards = JsonNode::Array();
  for (const Candidate* card : deck) cards.Add(JsonNode::Object({{"card_uqid", card->uqId}}));
  return JsonNode::Object({{"deck", cards}});
}

WebAnswer AnswerDeckAdvice(const std::string& body, std::string_view key, const Catalog& catalog) {
  const auto refuse = [](APIStatus status) {
    return WebAnswer{400, JsonNode::Object({{"status", APIStatusHelper::ToText(status)}}).Write()};
  };
  try {
    const JsonNode deck = RecommendDeck(JsonNode::Parse(AESUtils::ToDecodeAndUnzip(body, key)), catalog);
    return {.body = AESUtils::ToZipAndEncode(deck.Write(JsonScalars::Typed), key)};
  } catch (const Refusal& refusal) {
    return refuse(refusal.status);
  } catch (const std::exception&) {
    // Also reached when the body cannot be decoded or the search fails in some other way.
    return refuse(APIStatus::ERRORS_DECKRECOMMEND_CANNOTPARSEJSON);
  }
}

// A skill without an entry in PARTNERS needs nobody. The card itself may be among the others,
// since no skill is listed as its own partner.
bool LacksPartner(const CardDTO& card, const std::vector<const CardDTO*>& others) {
  const auto partners = PARTNERS.find(SkillCodeOf(card));
  return partners != PARTNERS.end() && std::ranges::none_of(others, [&](const CardDTO* other) {
           return partners->second.contains(SkillCodeOf(*other));
         });
}

double WorthOf(const Catalog& catalog, const JsonNode& card) {
  const CardDTO& row = catalog.Card(card["card_id"].Value());
  const CardAmounts now = AmountsOf(catalog, card);
  const int grown = AmountAtLevel(row.BaseHp, row.CoefficientHp, row.MaxLevel) +
                    2 * AmountAtLevel(row.BaseAttack, row.CoefficientAttack, row.MaxLevel);
  // The card's cost times the share of its full growth that it has reached: cost 4 with 50 of 100
  // is worth 2. Attack counts twice. Pluses can lift it above its cost, and the 1 keeps a card
  // without figures from dividing by zero.
  return row.Cost * (now.hp + 2.0 * now.attack) / std::max(grown, 1);
}

CardAmounts AmountsOf(const Catalog& catalog, const JsonNode& card) {
  const CardDTO& row = catalog.Card(card["card_id"].Value());
  // A card without a level counts as level 1; the pluses are added after growth and do not grow
  // with it.
  const int level = NumberOf(card, "level", 1);
  return {AmountAtLevel(row.BaseHp, row.CoefficientHp, level) + NumberOf(card, "hp_plus"),
          AmountAtLevel(row.BaseAttack, row.CoefficientAttack, level) + NumberOf(card, "attack_plus")};
}

DeckType DeckTypeOfTribes(const std::vector<Tribe>& tribes) {
  MetaCards cards;
  for (const Tribe tribe : tribes) cards.emplace_back(std::make_shared<MetaCardModel>())->Tribe = tribe;
  return DeckTypeSpecification::GetDeckType(cards);
}

}  // namespace standin
