/*
 * Runs a table of settlers in two ways: SettleEnded works off what has ended, oldest first, and
 * SettleReached hands out what has been reached. Each call into a settler goes through Try, which
 * turns a failure into an UnsettledError with a name. LeaveOut stores that name, and from then on
 * Try and FirstDue pass it over until TryAllAgain clears the table.
 */
#include "standin/settling.h"

#include "engine/base/log.h"
#include "engine/base/number_text.h"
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

// Of two things that ended at the same moment, the one whose settler stands higher is settled
// first. The names are part of the stored keys, so renaming a settler frees what was left out
// under it.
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

constexpr const char* LEFT_OUT = "unsettled";

template <class Act>
void Try(Call& call, const std::string& name, Act act) {
  if (call.store.Get(LEFT_OUT, name)) return;
  try {
    act();
  } catch (const Refusal& refusal) {
    throw UnsettledError(name, APIStatusHelper::ToText(refusal.status));
  } catch (const std::exception& error) {
    throw UnsettledError(name, error.what());
  }
}

std::string NameFor(Call& call, const Settler& settler) {
  return std::string(settler.name) + " of " + NumberText(call.Me().id);
}

void GiveReached(Call& call) {
  for (const Settler& settler : SETTLERS)
    if (settler.giveReached) Try(call, NameFor(call, settler), [&] { settler.giveReached(call); });
}

// The first of what has ended, with its name.
std::optional<std::pair<std::string, Due>> FirstDue(Call& call) {
  std::optional<std::pair<std::string, Due>> first;
  for (const Settler& settler : SETTLERS) {
    std::vector<Due> due;
    // The ending " at " keeps a failed addDue apart from a failed giveReached of the same settler.
    const std::string name = NameFor(call, settler) + " at ";
    if (settler.addDue) Try(call, name, [&] { settler.addDue(call, due); });
    for (Due& each : due) {
      if (each.at > call.now || (first && first->second.at <= each.at)) continue;
      // A shared due has no caller in its name, so once left out it is left out for everybody.
      std::string its = each.of.empty() ? name + NumberText(each.at) : settler.name + (" " + each.of);
      if (!call.store.Get(LEFT_OUT, its)) first = {std::move(its), std::move(each)};
    }
  }
  return first;
}

}  // namespace

UnsettledError::UnsettledError(std::string name, const std::string& why)
    : std::runtime_error(name + ": " + why), name_(std::move(name)) {}

void UnsettledError::LeaveOut(Store& store) const {
  LogError(std::string("The stand-in server cannot settle ") + what());
  store.Put(LEFT_OUT, name_, what());
}

void UnsettledError::TryAllAgain(Store& store) {
  for (const std::string& name : store.Keys(LEFT_OUT)) store.Erase(LEFT_OUT, name);
}

void SettleEnded(Call& call) {
  constexpr int MOST = 10'000;  // of a whole world's years
  for (int settled = 0; settled < MOST; ++settled) {
    const auto first = FirstDue(call);
    if (!first) return;
    // Lasts to the end of this round: GiveReached below still works as of that moment, and the
    // next FirstDue sees the real time again.
    const AtMoment moment(call, first->second.at);
    Try(call, first->first, [&] { first->second.settle(call); });  // which may bring about the next one
    GiveReached(call);
  }
  // Reached when a settled Due keeps coming back, which would otherwise loop for ever.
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
