#include "standin/computer_player.h"

#include <algorithm>

#include "engine/base/number_text.h"

namespace standin {
namespace {

constexpr std::int64_t FIRST_ID = 2'000'000'001;
constexpr std::size_t OWN_DECK = 3;  // where its cards begin in a row

const Catalog::Rows& AllRows(const Catalog& catalog) {
  return catalog.Table("computer_players.txt");
}

// What a card can do with its skills shows in its cost, not in its figures: decks of equal figures win all games, or
// none. Sixty levels double it.
int StrengthOf(const Catalog& catalog, const OwnedCard& card) {
  return catalog.Card(card.cardId).Cost * (60 + card.level);
}

struct Measure {
  int strength = 0, level = 1;  // of all cards, and of one on average
};

Measure MeasureOf(const Catalog& catalog, const Player& owner, const OwnedDeck& deck) {
  int strength = 0, levels = 0, cards = 0;
  for (const std::string& uqId : deck.cardUqIds) {
    if (Player::IsLentCard(uqId)) continue;
    strength += StrengthOf(catalog, owner.Card(uqId));
    levels += owner.Card(uqId).level;
    ++cards;
  }
  return {strength, std::max(levels / std::max(cards, 1), 1)};
}

}  // namespace

// His cards are those of an experienced player, and those of his own deck.
ComputerPlayer::ComputerPlayer(const Catalog& catalog, std::int64_t id, const Player& opponent, double now) {
  if (!Is(catalog, id)) throw Refusal{APIStatus::ERRORS_MEMBER_NOUSER};
  const std::vector<std::string>& row = AllRows(catalog)[static_cast<std::size_t>(id - FIRST_ID)];
  player_ = Player::New(id, catalog, now, "experienced/");
  deck_ = &player_.Deck("normal", std::max(ReadNumber<int>(row.at(1)), 1));
  if (row.size() > OWN_DECK) deck_->cardUqIds.clear();
  for (std::size_t i = OWN_DECK; i < row.size(); ++i)
    deck_->cardUqIds.push_back(player_.AddCard(catalog, row[i], 1, now).uqId);
  if (deck_->cardUqIds.empty()) deck_ = &player_.Deck("normal", 1);
  player_.name = row.at(0);
  player_.comment = row.at(2);
  player_.favorites = {deck_->cardUqIds.at(0)};
  LevelWith(catalog, opponent);
}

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

// His cards get the other's level. While they are too strong or too weak, others of the same tribe take their places.
void ComputerPlayer::LevelWith(const Catalog& catalog, const Player& opponent) {
  Measure measure;
  for (const OwnedDeck& deck : opponent.decks)
    if (deck.kind == "normal")
      measure = std::max(measure, MeasureOf(catalog, opponent, deck),
                         [](auto& a, auto& b) { return a.strength < b.strength; });
  if (measure.strength == 0) return;

  std::vector<OwnedCard*> cards;
  for (const std::string& uqId : deck_->cardUqIds) {
    OwnedCard& card = *cards.emplace_back(&player_.Card(uqId));
    card.level = std::min(measure.level, catalog.Card(card.cardId).MaxLevel);
  }
  const auto strength = [&](const OwnedCard* card) { return StrengthOf(catalog, *card); };
  const int fair = measure.strength / static_cast<int>(cards.size());
  constexpr int LOWEST_PERCENT = 80, HIGHEST_PERCENT = 100;
  for (std::size_t changes = 0; changes < cards.size(); ++changes) {
    const int percent = MeasureOf(catalog, player_, *deck_).strength * 100 / measure.strength;
    if (percent >= LOWEST_PERCENT && percent <= HIGHEST_PERCENT) return;
    OwnedCard& odd = percent > HIGHEST_PERCENT ? **std::ranges::max_element(cards, {}, strength)
                                               : **std::ranges::min_element(cards, {}, strength);
    OwnedCard best = odd;
    int nearest = std::numeric_limits<int>::max();
    for (const CardDTO& row : catalog.Master().Cards) {
      const auto copies = std::ranges::count(cards, row.Id, [](const OwnedCard* card) { return card->cardId; });
      if (row.Element != catalog.Card(odd.cardId).Element || catalog.IsMaterial(row.Id) ||
          copies >= std::max(row.DeckLimitCount, 1))
        continue;
      OwnedCard other = odd;
      other.cardId = row.Id;
      other.level = std::min(measure.level, row.MaxLevel);
      if (const int distance = std::abs(strength(&other) - fair); distance < nearest) {
        nearest = distance;
        best = other;
      }
    }
    odd = best;
  }
}

}  // namespace standin
