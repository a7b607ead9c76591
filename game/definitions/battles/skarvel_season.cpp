/*
 * Reads a season from JSON and tells which skill adjustment and which deck limit pairs are in
 * force. The constructor fills the lists, Update stores positions in them for a given time, and
 * the getters follow these positions. Until the first Update they report that nothing is in force.
 */
#include "game/definitions/battles/skarvel_season.h"

#include <algorithm>
#include <stdexcept>

#include "game/base/time/session_period.h"
#include "game/definitions/app/app_model.h"

namespace game {

SkarvelModel::SkarvelModel(const JsonNode& node)
    : SeasonId(AppModel::ParseJSONValue(node, "skarvel_season", "")),
      FromTime(AppModel::ParseJSONValue(node, "from_time", 0.0)),
      ToTime(AppModel::ParseJSONValue(node, "to_time", 0.0)),
      SeasonYear(AppModel::ParseJSONValue(node, "season_year", 0)),
      SeasonName(AppModel::ParseJSONValue(node, "season_name", "")) {
  for (const JsonNode& item : node["skill_adjust"].Items())
    skillAdjusts_.push_back(game::SkillAdjustCollection::FromSkarvel(item));
  for (const JsonNode& item : node["ban_card_id"].Items()) banCardIds_.emplace_back(item.Value());
  for (const JsonNode& item : node["deck_limit_card"].Items()) monthlyPairs_.emplace_back(item);
}

void SkarvelModel::Update(double now) {
  // Collected in a local and stored only after the loop, so an exception leaves the former choice
  // in place.
  std::optional<std::size_t> adjust;
  for (std::size_t i = 0; i < skillAdjusts_.size(); ++i) {
    const game::SkillAdjustCollection& next = skillAdjusts_[i];
    if (!IsInSession(next.FromTime, next.ToTime, now)) continue;
    if (adjust) {
      // Both ends count, so where one period follows another the later one takes over.
      const game::SkillAdjustCollection& other = skillAdjusts_[*adjust];
      // With periods 100 to 200 and 200 to 300, both match at 200. Whichever is listed first, the
      // second period wins: it either takes over, or the older one gives way.
      const bool takesOver = other.ToTime == now && next.FromTime == now;
      const bool givesWay = next.ToTime == now && other.FromTime == now;
      if (!takesOver && !givesWay) throw std::logic_error("Two skill adjustments of the championship overlap");
      if (givesWay) continue;
    }
    adjust = i;
  }
  // The first active entry wins; unlike adjustments, overlapping ones raise nothing.
  const auto pairs = std::ranges::find_if(monthlyPairs_, [now](const auto& month) { return month.IsActive(now); });
  skillAdjust_ = adjust;
  pairs_.reset();
  if (pairs != monthlyPairs_.end()) pairs_ = static_cast<std::size_t>(pairs - monthlyPairs_.begin());
}

const game::SkillAdjustCollection& SkarvelModel::SkillAdjustCollection() const {
  // Static, so that the returned reference stays valid when nothing is in force.
  static const game::SkillAdjustCollection none;
  return skillAdjust_ ? skillAdjusts_[*skillAdjust_] : none;
}

const MonthlyDeckLimitCardPairs* SkarvelModel::DeckLimitCardPairs() const {
  return pairs_ ? &monthlyPairs_[*pairs_] : nullptr;
}

std::string SkarvelModel::SeasonLongName() const {
  return NumberText(SeasonYear) + " " + SeasonName + "シーズン";
}

bool SkarvelModel::Is20202ndStarted() const {
  // A season without a year or a name counts as not started. 2020 "1st" gives false, 2021 "1st"
  // gives true.
  return SeasonYear != 0 && !SeasonName.empty() && !(SeasonYear == 2020 && SeasonName == "1st");
}

}  // namespace game
