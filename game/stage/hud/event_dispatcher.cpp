/*
 * Keeps listeners by event type in the order they were added and calls them in that order.
 */
#include "game/stage/hud/event_dispatcher.h"

#include <algorithm>
#include <utility>

namespace game {

bool TapEventDispatcher::hasEventListener(const std::string& type) const {
  const auto found = listeners_.find(type);
  return found != listeners_.end() && !found->second.empty();
}

bool TapEventDispatcher::addEventListener(const std::string& type, Listener listener) {
  listeners_[type].push_back(std::move(listener));
  return true;
}

// Compares pointers, so the caller must pass the very Listener it added; of duplicates the
// earliest goes.
bool TapEventDispatcher::removeEventListener(const std::string& type, const Listener& listener) {
  std::vector<Listener>& listeners = listeners_[type];
  const auto found = std::ranges::find(listeners, listener);
  if (found == listeners.end()) return false;
  listeners.erase(found);
  return true;
}

int TapEventDispatcher::removeAllEventListeners(const std::string& type) {
  return static_cast<int>(std::exchange(listeners_[type], {}).size());
}

bool TapEventDispatcher::dispatchEvent(const std::string& type) {
  // A copy, since a listener may change the list during the loop. Empty listeners are skipped but
  // still count as listening.
  const std::vector<Listener> listeners = listeners_[type];
  for (const Listener& listener : listeners)
    if (listener && *listener) (*listener)(type);
  return !listeners.empty();
}

}  // namespace game
