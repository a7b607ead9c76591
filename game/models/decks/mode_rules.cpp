/*
 * Keeps the timed rules of three game modes and hands out those in force. Each mode has a Schedule
 * of its periods: Register replaces the list and chooses the active period, and Update chooses
 * again for a new time. Between these calls the getters answer from the stored choice without
 * looking at the clock, so Update must run as time passes. Outside any period they fall back to an
 * empty rule set. The required season cards are held separately and change only when they are set.
 */
#include "game/models/decks/mode_rules.h"

#include <algorithm>

#include "engine/run/loop_state.h"
#include "game/definitions/app/app_model.h"
#include "game/definitions/app/json_lists.h"
#include "game/definitions/decks/deck_definition.h"
#include "game/models/shared/shared_records.h"

namespace game {
namespace {

// The periods of one mode. Of several that hold at a time the first is in force.
template <class Period>
class Schedule {
 public:
  static Schedule& Instance() { return LoopState<Schedule>(); }

  void Read(const JsonNode& array) {
    std::vector<Period> periods;
    for (const JsonNode& period : array.Items()) periods.emplace_back(period);
    // The active pointer leads into the old list and must go before that is replaced. The new list
    // is built first, so an exception while reading it leaves the old state whole. Choose has to
    // follow, as nothing is active until then.
    active_ = nullptr;
    periods_ = std::move(periods);
  }
  void Choose(double now) {
    // If two periods overlap, the earlier entry in the array wins, not the one that began last.
    const auto found = std::ranges::find_if(
        periods_, [now](const Period& period) { return IDurationableEx::IsDuration(period, now); });
    active_ = found == periods_.end() ? nullptr : &*found;
  }
  // Periods may be changed in place, but adding or removing one could leave the active pointer
  // dangling.
  std::vector<Period>& Periods() { return periods_; }
  const Period* Active() const { return active_; }

 private:
  std::vector<Period> periods_;
  const Period* active_ = nullptr;
};

struct Season {
  SeasonCardIds requiredCards;
};

const ModePeriod& OrNoRules(const ModePeriod* period) {
  // Static, because the getters return references into it; it is built once from an empty object,
  // so its fields take their defaults.
  static const ModePeriod none{JsonNode::Object()};
  return period ? *period : none;
}

}  // namespace

ModePeriod::ModePeriod(const JsonNode& node)
    : FromTime(AppModel::ParseJSONValue(node, "from_time", 0.0)),
      ToTime(AppModel::ParseJSONValue(node, "to_time", 0.0)),
      SkillAdjustCollection(game::SkillAdjustCollection::FromRoyalBattle(node)),
      OtherTypeDeck(DeckUnusableOtherTypeRule::Read(node, false)),
      DeckLimitCardPairs(node["deck_limit_card"]["card_id_pair"]) {}

GloryMode::GloryMode(const JsonNode& node)
    : ModePeriod(node),
      Season(node["season"].Value()),
      BanCardRule(node, ""),
      LeaderOnlyRule{TextsOfArray(node["leader_only_card_id"])},
      RarityRule(node),
      AuraLimitCountRule{AppModel::ParseJSONValue(node, "aura_limit_count", 0)},
      Extra(node["extra"]) {}

RoyalBattle::RoyalBattle(const JsonNode& node) : ModePeriod(node), BanCardIds(TextsOfArray(node["ban_card_id"])) {}

namespace GloryModeSetting {

void Register(const JsonNode& array, double now) {
  Schedule<GloryMode>::Instance().Read(array);
  Update(now);
}
void Update(double now) {
  Schedule<GloryMode>::Instance().Choose(now);
}
const GloryMode* ActiveRule() {
  // Null outside a period. The pointer leads into the schedule, so it must not be kept past the
  // next Register.
  return Schedule<GloryMode>::Instance().Active();
}
const game::DeckLimitCardPairs& DeckLimitCardPairs() {
  return OrNoRules(ActiveRule()).DeckLimitCardPairs;
}
const game::SkillAdjustCollection& SkillAdjustCollection() {
  return OrNoRules(ActiveRule()).SkillAdjustCollection;
}

}  // namespace GloryModeSetting

namespace RoyalBattleSetting {
namespace {

const RoyalBattle* Active() {
  return Schedule<RoyalBattle>::Instance().Active();
}

}  // namespace

void Register(const JsonNode& array, double now) {
  Schedule<RoyalBattle>::Instance().Read(array);
  Update(now);
}
void Update(double now) {
  Schedule<RoyalBattle>::Instance().Choose(now);
}
std::vector<std::string> GetBanCardIds() {
  // Returned as a copy, which stays valid after the periods are replaced, unlike the references
  // below.
  return Active() ? Active()->BanCardIds : std::vector<std::string>();
}
const game::DeckLimitCardPairs& DeckLimitCardPairs() {
  return OrNoRules(Active()).DeckLimitCardPairs;
}
const game::SkillAdjustCollection& SkillAdjustCollection() {
  return OrNoRules(Active()).SkillAdjustCollection;
}

}  // namespace RoyalBattleSetting

namespace SkarvelSetting {
namespace {

const SkarvelModel& SeasonOrNone() {
  static const SkarvelModel none{JsonNode::Object()};
  return ActiveSeason() ? *ActiveSeason() : none;
}

}  // namespace

void Register(const JsonNode& array, double now) {
  Schedule<SkarvelModel>::Instance().Read(array);
  Update(now);
}

void Update(double now) {
  auto& seasons = Schedule<SkarvelModel>::Instance();
  // Every season is brought to `now`, not just the active one, and before the choice, so a season
  // that begins now is up to date when it is chosen.
  for (SkarvelModel& season : seasons.Periods()) season.Update(now);
  seasons.Choose(now);
}

const SkarvelModel* ActiveSeason() {
  return Schedule<SkarvelModel>::Instance().Active();
}
std::string SeasonId() {
  return SeasonOrNone().SeasonId;
}
std::string SeasonName() {
  return SeasonOrNone().SeasonName;
}
int SeasonYear() {
  return SeasonOrNone().SeasonYear;
}
std::vector<std::string> GetBanCardIds() {
  return SeasonOrNone().GetBanCardIds();
}
const game::SkillAdjustCollection& SkillAdjustCollection() {
  return SeasonOrNone().SkillAdjustCollection();
}

const game::MonthlyDeckLimitCardPairs& MonthlyDeckLimitCardPairs() {
  static const game::MonthlyDeckLimitCardPairs none{JsonNode::Object()};
  // Two things can be absent: without a season the empty one is asked, and a season may itself
  // have no pairs to give. Both end in the same kind of empty result or a null that is replaced
  // here.
  const auto* month = SeasonOrNone().DeckLimitCardPairs();
  return month ? *month : none;
}

}  // namespace SkarvelSetting

namespace ModeRules {

void Update(double now) {
  GloryModeSetting::Update(now);
  RoyalBattleSetting::Update(now);
  SkarvelSetting::Update(now);
}

const SkillAdjustCollection& SkillAdjustsOf(DeckKind kind) {
  // The collections of all three modes are fetched whatever the kind; DeckDefinition picks by it.
  return DeckDefinition::SkillAdjustCollection(
      kind, {GloryModeSetting::SkillAdjustCollection(), RoyalBattleSetting::SkillAdjustCollection(),
             SkarvelSetting::SkillAdjustCollection()});
}

const SeasonCardIds& RequiredSeasonCards() {
  return LoopState<Season>().requiredCards;
}
void SetRequiredSeasonCards(SeasonCardIds cardIds) {
  // No period governs these: Update leaves them alone, and they stay until the next call here.
  LoopState<Season>().requiredCards = std::move(cardIds);
}

}  // namespace ModeRules
}  // namespace game
