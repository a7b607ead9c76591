#include "standin/computer_player.h"

#include <algorithm>
#include <numeric>

#include "engine/base/number_text.h"
#include "standin/deck_judge.h"

namespace standin {
namespace {

constexpr std::int64_t FIRST_ID = 2'000'000'001;
constexpr std::size_t OWN_DECK = 3;  // where its cards begin in a row

using Cards = DeckJudge::Cards;

const Catalog::Rows& AllRows(const Catalog& catalog) {
  return catalog.Table("computer_players.txt");
}

// What a card can do with its skills shows in its cost, not in its figures: decks of equal figures win all games, or
// none. Sixty levels double it.
int StrengthOf(const CardDTO& card, int level) {
  return card.Cost * (60 + std::min(level, card.MaxLevel));
}

int StrengthOf(const Cards& cards, int level) {
  return std::accumulate(cards.begin(), cards.end(), 0,
                         [level](int sum, const CardDTO* card) { return sum + StrengthOf(*card, level); });
}

// Exchanges cards of a deck, one by one, until the judge accepts it and it is about as strong as is wished.
class Fitting {
 public:
  // Of cards that suit equally well, everybody has his own favourites.
  Fitting(const Catalog& catalog, const JsonNode& rule, Cards cards, std::int64_t taste)
      : judge_(catalog, rule), cards_(std::move(cards)) {
    for (const CardDTO& card : catalog.Master().Cards)
      if (card.OriginalId.empty() && !catalog.IsMaterial(card.Id)) all_.push_back(&card);
    std::ranges::rotate(all_, all_.begin() + taste * 37 % std::ssize(all_));
  }

  const Cards& Fit(int strength, int level) {
    constexpr int MOST_CHANGES = 60;
    wanted_ = strength;
    level_ = level;
    excess_ = judge_.ExcessOf(cards_);
    for (int change = 0; change < MOST_CHANGES && Improve(); ++change) continue;
    return cards_;
  }

 private:
  // Any card may be what breaks a rule. What is too strong or too weak is so for its strongest or weakest cards.
  bool Improve() {
    constexpr int FAIR_PERCENT = 5;
    if (excess_ > 0) return Exchange(0, cards_.size());
    const int strength = StrengthOf(cards_, level_), sign = strength > wanted_ ? -1 : 1;
    if (std::abs(strength - wanted_) * 100 <= wanted_ * FAIR_PERCENT) return false;
    std::vector<std::size_t> places(cards_.size());
    std::iota(places.begin(), places.end(), 0);
    std::ranges::stable_sort(places, {}, [&](std::size_t place) { return sign * StrengthOf(*cards_[place], level_); });
    return std::ranges::any_of(places, [this](std::size_t place) { return Exchange(place, place + 1); });
  }

  // How far a card is from a fair share of the strength. One of another tribe changes the deck's nature, and several
  // copies of a good one are worth more than their cost.
  int Oddness(const CardDTO& card, const CardDTO& before) const {
    const int fair = wanted_ / static_cast<int>(cards_.size());
    const int copies = static_cast<int>(std::ranges::count(cards_, &card));
    return std::abs(StrengthOf(card, level_) - fair) + (card.Element == before.Element ? 0 : fair / 4) +
           (copies - 1) * fair / 4;
  }

  // The best exchange in these places, if one helps.
  bool Exchange(std::size_t from, std::size_t to) {
    std::pair best(excess_, excess_ > 0 ? 0 : Oddness(*cards_[from], *cards_[from]));
    std::size_t bestPlace = 0;
    const CardDTO* bestCard = nullptr;
    for (std::size_t place = from; place < to; ++place) {
      const CardDTO* before = cards_[place];
      for (const CardDTO* card : all_) {
        cards_[place] = card;
        const std::pair now(judge_.ExcessOf(cards_), Oddness(*card, *before));
        if (now < best) best = now, bestPlace = place, bestCard = card;
      }
      cards_[place] = before;
    }
    if (!bestCard) return false;
    cards_[bestPlace] = bestCard;
    excess_ = best.first;
    return true;
  }

  const DeckJudge judge_;
  Cards cards_, all_;
  int wanted_ = 0, level_ = 1, excess_ = 0;
};

}  // namespace

bool ComputerPlayer::Is(const Catalog& catalog, std::int64_t id) {
  return id >= FIRST_ID && id - FIRST_ID < std::ssize(AllRows(catalog));
}

ComputerPlayer::Profile ComputerPlayer::ProfileOf(const Catalog& catalog, std::int64_t id) {
  const std::vector<std::string>& row = AllRows(catalog).at(static_cast<std::size_t>(id - FIRST_ID));
  Profile profile{row.at(0), row.at(2), {row.begin() + OWN_DECK, row.end()}};
  int no = 0;
  for (const std::vector<std::string>& owned : catalog.Table("experienced/new_player.txt"))
    if (profile.cardIds.empty() && owned[0] == "deck" && ++no == ReadNumber<int>(row[1]))
      profile.cardIds.assign(owned.begin() + 2, owned.end());
  return profile;
}

std::int64_t ComputerPlayer::IdAt(const Catalog& catalog, std::int64_t turn) {
  return FIRST_ID + turn % std::ssize(AllRows(catalog));
}

// First the cards, at the other's level; what they cannot make up for, their own level does.
std::vector<OwnedCard> ComputerPlayer::DeckFor(const Catalog& catalog, std::int64_t id, const Challenge& challenge) {
  constexpr int USUAL_LEVEL = 20, HIGHEST_LEVEL = 70;
  Cards cards;
  for (const std::string& cardId : ProfileOf(catalog, id).cardIds) cards.push_back(&catalog.Card(cardId));
  int strength = 0, levels = 0;
  for (const Challenge::Card& card : challenge.deck) {
    strength += StrengthOf(catalog.Card(card.id), card.level);
    levels += card.level;
  }
  const bool isKnown = !challenge.deck.empty();
  int level = isKnown ? std::max(levels / static_cast<int>(challenge.deck.size()), 1) : USUAL_LEVEL;
  strength = isKnown ? strength * challenge.percent / 100 : StrengthOf(cards, level);

  cards = Fitting(catalog, challenge.rule, cards, id).Fit(strength, level);
  while (level < HIGHEST_LEVEL && StrengthOf(cards, level + 1) <= strength) ++level;
  while (level > 1 && StrengthOf(cards, level) > strength) --level;
  std::vector<OwnedCard> deck;
  for (const CardDTO* card : cards) {
    OwnedCard& own = deck.emplace_back();
    own.uqId = NumberText(id) + NumberText(deck.size(), 6);
    own.cardId = card->Id;
    own.level = std::min(level, card->MaxLevel);
    own.exp = catalog.ExpOfLevel(card->Id, own.level);
  }
  return deck;
}

Handicap Handicap::After(bool hasWon) const {
  constexpr int UP = 2, DOWN = 3, LONGEST = 4, LEAST = 40, MOST = 250;
  const int next = hasWon ? std::max(run, 0) + 1 : std::min(run, 0) - 1;
  const int step = hasWon ? UP * std::min(next, LONGEST) : DOWN * std::max(next, -LONGEST);
  return {std::clamp(percent + step, LEAST, MOST), next};
}

}  // namespace standin
