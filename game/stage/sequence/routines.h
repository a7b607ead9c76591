// Short words for composing what a battle shows.
//
// Arguments are built from right to left, and building has effects: so groups take braces, Serial({a(), b()}).
#pragma once

#include <functional>
#include <string_view>
#include <vector>

#include "game/base/waiting/routine2.h"
#include "game/definitions/battles/sides.h"

namespace game {

constexpr PlayerType PlayerTypeOf(bool isPlayers) {
  return isPlayers ? PlayerType::PLAYER : PlayerType::OPPONENT;
}

inline Routine2Ptr OrEmpty(Routine2Ptr routine) {
  return routine ? std::move(routine) : Routine2::Empty();
}

// One routine for each item, built now and in order.
template <class Items, class Make>
std::vector<Steps> RoutinesOf(const Items& items, Make make) {
  std::vector<Steps> routines;
  for (const auto& item : items) routines.push_back(make(item));
  return routines;
}
template <class Items, class Make>
Routine2Ptr ParallelOver(const Items& items, Make make) {
  return Routine2::Parallel(RoutinesOf(items, make));
}
template <class Items, class Make>
Routine2Ptr SerialOver(const Items& items, Make make) {
  return Routine2::Serial(RoutinesOf(items, make));
}

// The items with equal keys together, the groups in the order of their first items.
template <class Item, class KeyOf>
std::vector<std::vector<Item>> GroupBy(const std::vector<Item>& items, KeyOf keyOf) {
  std::vector<std::vector<Item>> groups;
  for (const Item& item : items) {
    auto group = groups.begin();
    while (group != groups.end() && !(keyOf(group->front()) == keyOf(item))) ++group;
    (group == groups.end() ? groups.emplace_back() : *group).push_back(item);
  }
  return groups;
}

// Asks once a frame, and ends in the step in which the answer is no. Should that never come, it gives up after half a
// minute and reports `what`: a battle goes on.
Routine2Ptr WaitWhile(std::string_view what, std::function<bool()> isWaiting);
// While that routine, which somebody else plays, has not ended. Null has ended.
Routine2Ptr WaitUntilEnded(std::string_view what, const Routine2Ptr& routine);
// `steps` wait for the player, who may take his time: meanwhile no wait gives up.
Routine2Ptr WaitForPlayer(Steps steps);

// Inside a group, what a routine yields delays nothing. These steps get a host of their own, and are waited for.
Routine2Ptr Hosted(Steps steps);

Routine2Ptr PlaySound(std::string_view event);

}  // namespace game
