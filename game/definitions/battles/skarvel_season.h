// One season of the championship, with the deck rules that change while it lasts.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/json.h"
#include "game/definitions/decks/deck_limit_pairs.h"
#include "game/definitions/skills/skill_adjust.h"

namespace game {

class SkarvelModel {
 public:
  explicit SkarvelModel(const JsonNode& node);

  std::string SeasonId;
  double FromTime = 0;
  double ToTime = 0;
  int SeasonYear = 0;
  std::string SeasonName;  // within the year: "1st"

  // Chooses what is in force at the server's time `now`. Adjustments whose periods overlap raise std::logic_error, and
  // nothing changes.
  void Update(double now);

  const game::SkillAdjustCollection& SkillAdjustCollection() const;  // empty when none is in force
  const MonthlyDeckLimitCardPairs* DeckLimitCardPairs() const;       // of this month; null when there are none
  const std::vector<std::string>& GetBanCardIds() const { return banCardIds_; }

  std::string SeasonLongName() const;
  bool Is20202ndStarted() const;  // a season after the very first

 private:
  std::vector<game::SkillAdjustCollection> skillAdjusts_;
  std::vector<std::string> banCardIds_;
  std::vector<MonthlyDeckLimitCardPairs> monthlyPairs_;
  std::optional<std::size_t> skillAdjust_;  // what is in force, by its place in the lists
  std::optional<std::size_t> pairs_;
};

}  // namespace game
