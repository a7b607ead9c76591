// A full card box: 5,000 cards. scripts/card_box.txt measures the same on the screens.
#include <benchmark/benchmark.h>

#include "engine/base/number_text.h"
#include "engine/run/frame_loop.h"
#include "game/definitions/cards/card_generator.h"
#include "game/definitions/cards/content_master.h"
#include "game/models/cards/card_filter.h"
#include "game/models/cards/card_possession.h"
#include "game/models/decks/deck_store.h"
#include "game/ui/cards/card_sale.h"
#include "tools/folders.h"

namespace game {
namespace {

// The numbers depend on each other: the last deck slot names card 30 * 40 + 15 = 1215, and
// PickingBeside998 reads up to index 999 + 24 = 1023, so CARDS has to stay above both.
constexpr int CARDS = 5000, SALE = 999, DECKS = 30;

// Members are destroyed in reverse order, so master outlives the box and the sale, whose card ids
// come from its rows.
struct FullBox {
  FullBox() {
    MetaCardModel::Inject(std::make_shared<CardGeneratorFacade>(master.Registries(), [] { return 0.0; }));
    const std::vector<const CardDTO*> rows = master.Registries().Cards.GetReferenceCardDTOs(1);
    JsonNode cards = JsonNode::Array(), decks = JsonNode::Array();
    for (int i = 0; i < CARDS; ++i) {
      // The master's rows repeat once i passes their number, so there must be at least one. 7919
      // shares no factor with 5000, so each get_time from 0 to 4999 occurs once, in mixed order: i
      // = 1 gives 2919, i = 2 gives 838. Sorting by time thus meets neither ties nor sorted input.
      cards.Add(JsonNode::Object({{"card_id", rows[static_cast<size_t>(i) % rows.size()]->Id},
                                  {"card_uqid", UqId(i)},
                                  {"level", i % 10 + 1},
                                  {"skill1_level", 1},
                                  {"skill2_level", 1},
                                  {"get_time", i * 7919 % CARDS}}));
    }
    for (int no = 1; no <= DECKS; ++no) {
      JsonNode slots = JsonNode::Array();
      // Steps of 40 with 16 slots keep the decks apart: deck 1 holds cards 40 to 55, deck 2 holds
      // 80 to 95, and no card is in two decks.
      for (int i = 0; i < 16; ++i)
        slots.Add(JsonNode::Object({{"ownership", "own"}, {"card_uqid", UqId(no * 40 + i)}}));
      decks.Add(JsonNode::Object({{"deck_no", no}, {"deck_card", slots}}));
    }
    boxAnswer = JsonNode::Object({{"card_box", JsonNode::Object({{"card", cards}})}});
    decksAnswer = JsonNode::Object({{"deck", JsonNode::Object({{"list", decks}})}});
    box = CardBoxModel(boxAnswer);
    sale.assign(box.Cards().begin(), box.Cards().begin() + SALE);
  }
  static std::string UqId(int number) { return "card-of-the-box-" + NumberText(number); }

  ContentMaster master{SourcePath("tests/support/master")};
  FrameLoop loop;
  JsonNode boxAnswer, decksAnswer;
  CardBoxModel box;
  MetaCards sale;
};

// The JSON is ready before the loop. A pass times the making of box and store from it, and their
// destruction too, since the temporaries die within the statement.
void BuildingTheBox(benchmark::State& state) {
  const FullBox full;
  for (auto _ : state) benchmark::DoNotOptimize(DeckStore({}, 1, CardBoxModel(full.boxAnswer), full.decksAnswer));
}
BENCHMARK(BuildingTheBox)->Unit(benchmark::kMillisecond);

void SortingTheBox(benchmark::State& state, CardSort key) {
  const FullBox full;
  for (auto _ : state) benchmark::DoNotOptimize(CardSorter::Sort(full.box.Cards(), key));
}
BENCHMARK_CAPTURE(SortingTheBox, Rarity, CardSort::RARITY)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(SortingTheBox, Skill, CardSort::SKILL1)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(SortingTheBox, Character, CardSort::ROOT_CARD_ID)->Unit(benchmark::kMillisecond);

void FilteringTheBox(benchmark::State& state) {
  const FullBox full;
  for (auto _ : state) {
    // Each filter works on what the one before it left, so their order decides how much remains
    // for the later ones and for the sort.
    MetaCards cards = FilterHelper::FilterName(full.box.Cards(), "a");
    cards = FilterHelper::FilterByTribe(cards, {Tribe::GOD, Tribe::DRAGON});
    cards = FilterHelper::FilterByCardStatus(cards, full.sale, {CardStatusFilterType::UNSELECTED});
    benchmark::DoNotOptimize(CardSorter::Sort(cards, CardSort::GETTIME));
  }
}
BENCHMARK(FilteringTheBox)->Unit(benchmark::kMillisecond);

void AskingForTheLastDeckBesideAFullSale(benchmark::State& state) {
  const FullBox full;
  const DeckStore store({}, 1, full.box, full.decksAnswer);
  for (auto _ : state) benchmark::DoNotOptimize(store.IsCreatableNormalDeck(full.sale));
}
BENCHMARK(AskingForTheLastDeckBesideAFullSale)->Unit(benchmark::kMillisecond);

void SelectingAll(benchmark::State& state) {
  const FullBox full;
  const DeckStore store({}, 1, full.box, full.decksAnswer);
  for (auto _ : state) benchmark::DoNotOptimize(SaleValidator::GetSaleCheckableAllCardList(full.box.Cards(), store));
}
BENCHMARK(SelectingAll)->Unit(benchmark::kMillisecond);

// Every card that is seen asks again whether it could be picked, too. The cheapest are picked, which is the worst case.
void PickingBeside998(benchmark::State& state) {
  constexpr std::size_t kSeen = 24;
  const FullBox full;
  const DeckStore store({}, 1, full.box, full.decksAnswer);
  const MetaCards& cards = store.GetAllPosessionCards();
  // These are 998 cards, indices 0 to 997. The loop below asks about 25 others, 999 to 1023, so
  // none of them is picked already.
  const MetaCards picked(cards.begin(), cards.begin() + SALE - 1);
  for (auto _ : state)
    for (std::size_t seen = 0; seen <= kSeen; ++seen)
      benchmark::DoNotOptimize(SaleValidator::GetDisableReason(cards[SALE + seen], picked, store));
}
BENCHMARK(PickingBeside998)->Unit(benchmark::kMillisecond);

void ApplyingAFullSale(benchmark::State& state) {
  const FullBox full;
  std::optional<DeckStore> store;
  CardBoxSummary summary;
  for (auto _ : state) {
    state.PauseTiming();
    // The sale takes cards out of the store, so each pass needs a new one. emplace also destroys
    // the store of the last pass, and both stay out of the timing.
    store.emplace(DeckStoreContext(), 1, full.box, full.decksAnswer);
    for (const MetaCard& card : full.box.Cards()) summary.Add(*card);
    state.ResumeTiming();
    store->RemoveCardByUqIds(UqIdsOf(full.sale));
    for (const MetaCard& card : full.sale) summary.Remove(card->UqId);
  }
}
BENCHMARK(ApplyingAFullSale)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace game
