/*
 * Keeps a bonus list for each scheduled menu target and tells subscribers when one starts or stops
 * being marked. Update replaces the schedule and announces all its targets; after Run, each tick
 * of the server's clock announces just the changes. The query functions read the result of the
 * last check and compute nothing from the time themselves.
 */
#include "game/services/data/menu_highlight_scheduler.h"

#include <utility>

#include "engine/base/json.h"
#include "engine/base/text.h"
#include "engine/run/loop_state.h"
#include "game/base/signal_of.h"
#include "game/definitions/rewards/bonuses.h"
#include "game/services/server/api_clock.h"

namespace game::MenuHighlightScheduler {
namespace {

using enum MenuHighlightTarget;

struct HighlightsState {
  std::map<MenuHighlightTarget, ImmutableBonusListModel> schedule;
  SignalOf<const MenuHighlightEventArgs&> changed;
  Subscription ticks;
};

// Renews each list for the present time and collects the targets whose mark flipped, or all of
// them if forced. When a bonus begins, one tick reports true and the following ones stay silent
// until it ends.
void Check(bool isForced) {
  HighlightsState& state = LoopState<HighlightsState>();
  MenuHighlightEventArgs event;
  for (auto& [target, bonuses] : state.schedule) {
    ImmutableBonusListModel now = bonuses.CreateNewList(APIClock::Now());
    if (!isForced && now.Exists() == bonuses.Exists()) continue;
    event.UpdatedInfo[target] = now.Exists();
    bonuses = std::move(now);
  }
  // Raised after the loop, so a handler that asks EnabledAt finds every target renewed, and one
  // that calls Update does not clear the map under the iteration.
  if (!event.UpdatedInfo.empty()) state.changed.Raise(event);
}

}  // namespace

void Update(const JsonNode& schedule) {
  HighlightsState& state = LoopState<HighlightsState>();
  state.schedule.clear();
  // Runs over 1 to 18, leaving out UNKOWN and MAX. The key is the enumerator's name in lower case,
  // such as "power_up", so renaming one changes what is looked up.
  for (int value = static_cast<int>(POWER_UP); value < static_cast<int>(MAX); ++value) {
    const auto target = static_cast<MenuHighlightTarget>(value);
    ImmutableBonusListModel bonuses(APIClock::Now(), schedule[ToLower(EnumName(target))]);
    if (!bonuses.IsAlwaysEmpty()) state.schedule.emplace(target, std::move(bonuses));
  }
  Check(true);
}

void Run() {
  // Catches up at once with what changed before the first tick.
  Check(false);
  LoopState<HighlightsState>().ticks = APIClock::RegisterTickEvent([](double) { Check(false); });
}

void Stop() {
  LoopState<HighlightsState>().ticks = nullptr;
}

Subscription RegisterEvent(std::function<void(const MenuHighlightEventArgs&)> handler) {
  return LoopState<HighlightsState>().changed.Subscribe(std::move(handler));
}

// Points into the schedule: a tick changes the list behind the pointer, and Update makes the
// pointer invalid.
const ImmutableBonusListModel* GetBonusListAt(MenuHighlightTarget target) {
  const auto& schedule = LoopState<HighlightsState>().schedule;
  const auto found = schedule.find(target);
  return found == schedule.end() ? nullptr : &found->second;
}

bool EnabledAt(MenuHighlightTarget target) {
  const ImmutableBonusListModel* bonuses = GetBonusListAt(target);
  return bonuses && bonuses->Exists();
}

bool PvPFriendSearchEnabled() {
  return EnabledAt(PVP_NEAR) || EnabledAt(PVP_ID) || EnabledAt(PVP_FRIEND);
}

// The groups nest: a mark on PVP_NEAR alone also marks friend search, practice battle, the player
// battles and the battle tab.
bool PvPPracticeBattleEnabled() {
  return PvPFriendSearchEnabled() || EnabledAt(PVP_QUICK);
}

bool VsCpuEnabled() {
  return EnabledAt(DECISIVE) || EnabledAt(QUEST) || EnabledAt(TOWER);
}

bool VsPlayerEnabled() {
  return EnabledAt(PVP_COLOSSEUM) || EnabledAt(PVP_CLASS_MATCH) || PvPPracticeBattleEnabled() ||
         EnabledAt(PVP_CUSTOM_BATTLE) || EnabledAt(PVP_CUP);
}

bool TabCardBoxEnabled() {
  return EnabledAt(POWER_UP) || EnabledAt(EVOLUTION) || EnabledAt(SALE) || EnabledAt(EVOITEM);
}

bool TabBattleEnabled() {
  return VsCpuEnabled() || VsPlayerEnabled();
}

bool TabShopEnabled() {
  return EnabledAt(SHOP);
}

bool TabGachaEnabled() {
  return EnabledAt(GACHA);
}

bool TabMenuEnabled() {
  return EnabledAt(MENU);
}

}  // namespace game::MenuHighlightScheduler
