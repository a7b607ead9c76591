/*
 * Measures how often a recommended deck beats one put together by chance from the same cards. For
 * each of a few days it takes what a player owns by then, fills many boxes with those cards and
 * further random draws, and lets the two decks of each box fight a duel. The boxes are played in
 * parallel, each with a seed of its own, and the share of wins becomes a line of a Markdown table.
 */
#include "tools/battle/advice.h"

#include <algorithm>
#include <cstdio>

#include "engine/base/number_text.h"
#include "game/base/numbers/legacy_random.h"
#include "standin/deck_advice.h"
#include "standin/gacha_odds.h"
#include "standin/player.h"
#include "tools/battle/playing.h"
#include "tools/battle/progress.h"
#include "tools/folders.h"

namespace game {
namespace {

// What he owns by then: that deck of progress.txt, and so many cards of gachas besides.
constexpr struct {
  // The second text must be the name of an entry that ReadProgress returns, as it is looked up by
  // that name.
  const char *name, *deck;
  int drawn;
} DAYS[] = {
    {"The first", "first", 12}, {"The 7th", "week", 40}, {"The 30th", "month", 120}, {"The 60th", "months", 200}};

// The cards of one player. The constructor and ByChance draw from the same generator, so what
// ByChance picks also depends on how many cards were drawn before; Recommended draws nothing.
class Box {
 public:
  Box(const standin::Catalog& catalog, const OwnedByThen& owned, int drawn, int seed)
      : catalog_(catalog), random_(seed) {
    for (const std::string& id : owned.cards) Add(id, owned.level);
    const JsonNode chances = JsonNode::Parse(R"({"chances": {"s": 6, "a": 34, "b": 60}})");
    const std::vector<standin::GachaOdds::Prize> prizes = standin::GachaOdds(catalog, chances, {}).prizes;
    for (int i = 0; i < drawn; ++i) {
      // The share runs from 0 to 99: 0 to 5 is the first prize, 6 to 39 the second and 40 to 99
      // the third, which matches the 6, 34 and 60 above. Change both together.
      const int share = random_.Next(100);
      const std::vector<std::string>& ids = prizes.at(share < 6 ? 0 : share < 40 ? 1 : 2).cardIds;
      Add(ids[static_cast<std::size_t>(random_.Next(static_cast<int>(ids.size())))], 1 + random_.Next(owned.level));
    }
  }

  DeckAtLevels Recommended() const {
    JsonNode box = JsonNode::Array();
    for (std::size_t i = 0; i < cards_.size(); ++i) {
      const CardDTO& card = Row(cards_[i]);
      // The place in cards_ serves as the unique id, so the answer leads back to the very card and
      // its level, even among copies of the same one.
      box.Add(JsonNode::Object({{"card_uqid", NumberText(i)},
                                {"card_id", card.Id},
                                {"level", cards_[i].level},
                                {"cost", card.Cost},
                                {"deck_limit_count", card.DeckLimitCount}}));
    }
    const JsonNode question = JsonNode::Object({{"deck_cost", standin::Player::MAX_COST}, {"card_box", box}});
    DeckAtLevels deck;
    for (const JsonNode& card : standin::RecommendDeck(question, catalog_)["deck"].Items())
      deck.push_back(cards_.at(ReadNumber<std::size_t>(card["card_uqid"].Value())));
    return deck;
  }

  // As whoever puts in what he likes, as long as he can afford it: in place of the cheapest, any that costs more.
  DeckAtLevels ByChance() {
    const auto costOf = [this](const CardAtLevel& card) { return Row(card).Cost; };
    DeckAtLevels deck, spare = cards_;
    for (std::size_t i = spare.size(); i > 1; --i)
      std::swap(spare[i - 1], spare[static_cast<std::size_t>(random_.Next(static_cast<int>(i)))]);
    // Keeps the shuffled order as the order of wishes, while spare is sorted by cost to start from
    // the cheapest deck.
    const DeckAtLevels wished = spare;
    std::ranges::stable_sort(spare, {}, costOf);
    int cost = 0;
    const auto canTake = [&](const CardAtLevel& card) {
      return std::ranges::count(deck, card.cardId, &CardAtLevel::cardId) < Row(card).DeckLimitCount;
    };
    for (const CardAtLevel& card : spare) {
      if (deck.size() == CommonDefinition::DECK_CAPACITY || !canTake(card)) continue;
      deck.push_back(card);
      cost += costOf(card);
    }
    for (const CardAtLevel& card : wished) {
      CardAtLevel& cheapest = *std::ranges::min_element(deck, {}, costOf);
      // If the cheapest card costs 4 and the wished one 9, the swap adds 5 and is made only if the
      // total stays within MAX_COST. A card that costs no more is passed over.
      const int more = costOf(card) - costOf(cheapest);
      if (more <= 0 || cost + more > standin::Player::MAX_COST || !canTake(card)) continue;
      cheapest = card;
      cost += more;
    }
    std::ranges::stable_sort(deck, std::greater(), costOf);
    return deck;
  }

 private:
  const CardDTO& Row(const CardAtLevel& card) const { return catalog_.Card(card.cardId); }
  // A level above what the card allows is cut: 40 becomes 30 if MaxLevel is 30.
  void Add(const std::string& id, int level) { cards_.push_back({id, std::min(level, catalog_.Card(id).MaxLevel)}); }

  const standin::Catalog& catalog_;
  LegacyRandom random_;
  DeckAtLevels cards_;
};

}  // namespace

void PrintOddsOfAdvice(const CardGeneratorFacade& cards, const AdviceTrials& trials) {
  const standin::Catalog catalog(SourcePath("content"), "", {});
  const std::vector<OwnedByThen> progress = ReadProgress(catalog);
  std::printf("| Day       | Won  |\n|---|---|\n");
  for (const auto& [name, deck, drawn] : DAYS) {
    const OwnedByThen& owned = *std::ranges::find(progress, deck, &OwnedByThen::name);
    // Threads write to neighbouring elements at once. That works with int, but vector<bool> packs
    // several into one byte, and they would get in each other's way.
    std::vector<int> won(static_cast<std::size_t>(trials.boxes));
    PlayInParallel(trials.threads, trials.boxes, [&, drawn = drawn](int game) {
      const int seed = trials.seed + game;
      Box box(catalog, owned, drawn, ChanceSeed(seed, 0));
      const DeckAtLevels recommended = box.Recommended();
      // Both sides play with the same mind, so the decks make the difference.
      won[static_cast<std::size_t>(game)] =
          Duel(cards, recommended, box.ByChance(), seed, {Mind(owned.mind), Mind(owned.mind)}).isPlayersWin;
    });
    // Whole percent, rounded down: 2 wins in 3 boxes print as 66.
    std::printf("| %-9s | %2d %% |\n", name, static_cast<int>(100 * std::ranges::count(won, 1) / trials.boxes));
  }
}

}  // namespace game
