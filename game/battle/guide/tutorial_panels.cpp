/*
 * Keeps the explanatory panels of a stage by wave and picks the one that suits a moment of the
 * battle; separately, it chooses advice for a lost class match from the state of the deck.
 * Initialize has to run first, as it fills the lists that the lookups and Remove work on. A lookup
 * hands out a copy and leaves the panel in place, so it is found again until Remove is called with
 * an equal one. The advice for class matches shares none of this state.
 */
#include "game/battle/guide/tutorial_panels.h"

#include <algorithm>
#include <utility>

#include "engine/base/describe.h"
#include "engine/base/number_text.h"
#include "game/battle/board/step.h"
#include "game/definitions/battles/match_results.h"
#include "game/definitions/cards/card.h"

namespace game {
namespace {

// LOSE is absent on purpose of the lookup: no pattern yields it, and such panels come only from
// "lose_hint_text" in Initialize.
constexpr std::pair<std::string_view, TutorialExecTiming> PATTERNS[] = {
    {"before", TutorialExecTiming::BEFORE},
    {"afterAttack", TutorialExecTiming::AFTER_ATTACK},
    {"afterTrap", TutorialExecTiming::AFTER_TRAP},
    {"after", TutorialExecTiming::AFTER},
};

// The hint after a defeat.
constexpr const char* LOSE_HINT_TITLE = "攻略のヒント";

// No step leads to AFTER or LOSE. Panels with these timings are reached through the overload that
// takes the timing itself.
TutorialExecTiming TimingOf(Step step) {
  switch (step) {
    case Step::S2K:
      return TutorialExecTiming::BEFORE;
    case Step::END:
      return TutorialExecTiming::AFTER_ATTACK;
    case Step::S5D:
      return TutorialExecTiming::AFTER_TRAP;
    default:
      return TutorialExecTiming::UNKNOWN;
  }
}

// The first match in the order of the list wins, so a panel for any card hides a later one for a
// particular card at the same timing.
std::optional<TutorialVO> Find(const std::vector<std::vector<TutorialVO>>& waves, int waveId, TutorialExecTiming timing,
                               int characterIndex) {
  // A panel with an unrecognized pattern keeps UNKNOWN as its timing. Without this test, every
  // step that has no timing would find it. Waves count from 1.
  if (timing == TutorialExecTiming::UNKNOWN || waveId < 1 || waveId > std::ssize(waves)) return std::nullopt;
  for (const TutorialVO& panel : waves[waveId - 1]) {
    const bool isAnyones = panel.CharacterIndex == -1;
    if (panel.ExecTiming == timing && (isAnyones || panel.CharacterIndex == characterIndex)) return panel;
  }
  return std::nullopt;
}

}  // namespace

TutorialVO TutorialVO::FromJson(const JsonNode& json) {
  // The index is read as a double and cut to an int, so "2.0" gives 2. Text that is no number
  // gives -1, which stands for any card.
  TutorialVO panel{.TutorialId = std::string(json["tutorial_id"].Value()),
                   .Title = std::string(json["title"].Value()),
                   .CharacterIndex = static_cast<int>(TryReadNumber<double>(json["char_index"].Value()).value_or(-1)),
                   .Body = std::string(json["text"].Value())};
  for (const auto& [pattern, timing] : PATTERNS) {
    if (json["pattern"].Value() == pattern) panel.ExecTiming = timing;
  }
  return panel;
}

void TutorialVO::Describe(Members& m) {
  m("ExecTiming", ExecTiming)("TutorialId", TutorialId)("Title", Title)("CharacterIndex", CharacterIndex)("Body", Body);
}

// Replaces whatever an earlier stage left. The position in waves_ is the wave's number less one.
void TutorialPanelScenario::Initialize(const JsonNode& enemyDecks) {
  waves_.clear();
  for (const JsonNode& wave : enemyDecks.Items()) {
    // Added even for a wave without panels, since skipping it would shift the numbers of all later
    // waves.
    std::vector<TutorialVO>& panels = waves_.emplace_back();
    for (const JsonNode& panel : wave["tutorial_panel"].Items()) panels.push_back(TutorialVO::FromJson(panel));
    // The hint gets no id, so the panel shows its body, and it keeps -1 as its card, which the
    // lookup at the end of a battle requires.
    if (wave.Has("lose_hint_text")) {
      panels.push_back({.ExecTiming = TutorialExecTiming::LOSE,
                        .Title = LOSE_HINT_TITLE,
                        .Body = std::string(wave["lose_hint_text"].Value())});
    }
  }
}

std::optional<TutorialVO> TutorialPanelScenario::FindTutorialPanel(int waveId, Step at, int characterIndex) const {
  return Find(waves_, waveId, TimingOf(at), characterIndex);
}

std::optional<TutorialVO> TutorialPanelScenario::FindTutorialPanel(int waveId, TutorialExecTiming atTheEnd) const {
  // With -1 as the card, only panels that are not tied to a particular card can match.
  return Find(waves_, waveId, atTheEnd, -1);
}

void TutorialPanelScenario::Remove(int waveId, const TutorialVO& panel) {
  // Compares all fields, so panels that are exact duplicates disappear together. An unknown wave
  // is ignored.
  if (waveId >= 1 && waveId <= std::ssize(waves_)) std::erase(waves_[waveId - 1], panel);
}

void TutorialPanelScenario::Describe(Members& m) {
  m("Waves", waves_);
}

// --- class matches

JsonNode SeasonMatchTutorialVO::DisplayedId() const {
  // The number after the prefix selects a letter: "seasonmatch_lose1" gives ["B"], and 0 would
  // give ["A"].
  constexpr std::string_view PREFIX = "seasonmatch_lose", LETTERS = "ABCD";
  const std::optional<std::size_t> no =
      TutorialId.starts_with(PREFIX) ? TryReadNumber<std::size_t>(TutorialId.substr(PREFIX.size())) : std::nullopt;
  // Another prefix, text that is no number, or a number from 4 up gives an empty array.
  if (!no || *no >= LETTERS.size()) return JsonNode::Array();
  return JsonNode::Array({JsonNode(LETTERS.substr(*no, 1))});
}

bool IsLowerClass(ClassMatchId classId) {
  // Depends on the order in which ClassMatchId lists the classes; UNKNOWN is excluded separately,
  // wherever it stands.
  return classId != ClassMatchId::UNKNOWN && classId < ClassMatchId::GO_3;
}

std::optional<SeasonMatchTutorialVO> GetSeasonMatchTutorial(ClassMatchId classId, const BattleCardList& cards) {
  // The bounds are used differently: more than 7 means at least 8, while fewer than 9 means at
  // most 8.
  constexpr int MANY = 7, ENOUGH = 9;
  if (!IsLowerClass(classId)) return std::nullopt;
  const auto count = [&](auto test) { return std::ranges::count_if(cards, test); };
  const auto isOf = [](const BattleCardPtr& card, RarityType one, RarityType other) {
    return card->RarityType() == one || card->RarityType() == other;
  };
  using enum RarityType;
  // The order of the tests is their priority: a deck with 8 cards at level 1 gets this advice,
  // whatever their rarity.
  if (count([](const BattleCardPtr& card) { return card->Level == 1; }) > MANY)
    return SeasonMatchTutorialVO{"seasonmatch_lose1", "駒を強化して再挑戦だ！"};
  if (count([&](const BattleCardPtr& card) { return isOf(card, A, S); }) > MANY)
    return SeasonMatchTutorialVO{"seasonmatch_lose2", "駒を進化させて再挑戦だ！"};
  // An empty deck ends up here, as its count is 0. With 9 cards of these rarities and neither
  // earlier test met, there is no advice.
  if (count([&](const BattleCardPtr& card) { return isOf(card, A, A_plus); }) < ENOUGH)
    return SeasonMatchTutorialVO{"seasonmatch_lose3", "デッキ編成を見直してみよう"};
  return std::nullopt;
}

}  // namespace game
