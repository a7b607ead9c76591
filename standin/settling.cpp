#include "standin/settling.h"

#include <algorithm>
#include <stdexcept>

#include "standin/features/championship.h"
#include "standin/features/class_match.h"
#include "standin/features/colosseum.h"
#include "standin/features/features.h"
#include "standin/features/missions.h"
#include "standin/features/royal_battle.h"
#include "standin/features/tournaments.h"
#include "standin/tags.h"

namespace standin {
namespace {

constexpr Settler SETTLERS[] = {
    {.name = "championship", .giveReached = EnterChampionship},
    {.name = "royal battle", .giveReached = EnterRoyalBattle},
    {.name = "season match", .giveReached = EnterSeason},
    {.name = "colosseum", .addDue = AddDueChallenges},
    {.name = "missions", .addDue = AddEndedMissions},
    {.name = "guide", .giveReached = NoteLevels},
    {.name = "tournaments", .addDue = AddDueTournaments},
    {.name = "tags", .giveReached = SettleTags},
};

void GiveReached(Call& call) {
  for (const Settler& settler : SETTLERS)
    if (settler.giveReached) settler.giveReached(call);
}

}  // namespace

void SettleEnded(Call& call) {
  constexpr int MOST = 10'000;  // of a whole world's years
  for (int settled = 0; settled < MOST; ++settled) {
    std::vector<Due> due;
    for (const Settler& settler : SETTLERS)
      if (settler.addDue) settler.addDue(call, due);
    std::erase_if(due, [&](const Due& each) { return each.at > call.now; });
    if (due.empty()) return;
    const Due& first = *std::ranges::min_element(due, {}, &Due::at);
    const AtMoment moment(call, first.at);
    first.settle(call);  // which may bring about the next one
    GiveReached(call);
  }
  throw std::logic_error("Something that has been settled is due again.");
}

void SettleReached(Call& call) {
  GiveReached(call);
  for (const std::int64_t id : call.ChangedOthers()) {
    Player* other = call.Find(id);
    if (!other) continue;
    const AsPlayer him(call, *other);
    GiveReached(call);
  }
}

}  // namespace standin
