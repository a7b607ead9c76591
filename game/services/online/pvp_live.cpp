/*
 * Passes an on/off request from whoever raises it to the subscribed handlers; both functions meet
 * in one signal held by LoopState, so neither side needs the other.
 */
#include "game/services/online/pvp_live.h"

#include <utility>

#include "engine/run/loop_state.h"
#include "game/base/signal_of.h"

namespace game::PvPReadyHelper {
namespace {

struct LiveSwitch {
  SignalOf<bool> activated;
};

}  // namespace

void ActivatePvPLive(bool isActive) {
  LoopState<LiveSwitch>().activated.Raise(isActive);
}

Subscription OnActivatePvPLive(std::function<void(bool)> handler) {
  return LoopState<LiveSwitch>().activated.Subscribe(std::move(handler));
}

}  // namespace game::PvPReadyHelper
