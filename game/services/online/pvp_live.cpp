#include "game/services/online/pvp_live.h"

#include <utility>

#include "engine/run/loop_state.h"
#include "game/base/signal_of.h"

namespace game::PvPReadyHelper {
namespace {

struct State {
  bool isActive = false;
  SignalOf<bool> activated;
};

}  // namespace

void ActivatePvPLive(bool isActive) {
  State& state = LoopState<State>();
  state.isActive = isActive;
  state.activated.Raise(isActive);
}

bool IsPvPLiveActive() {
  return LoopState<State>().isActive;
}

Subscription OnActivatePvPLive(std::function<void(bool)> handler) {
  return LoopState<State>().activated.Subscribe(std::move(handler));
}

}  // namespace game::PvPReadyHelper
