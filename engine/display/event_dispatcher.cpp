/*
 * Keeps listeners in one list in the order of their adding, and tells those of an event's type
 * from a copy, so that they may change the list meanwhile.
 */
#include "engine/display/event_dispatcher.h"

#include <algorithm>

namespace engine {

EventDispatcher::~EventDispatcher() = default;

bool EventDispatcher::hasEventListener(std::string_view type) const {
  return std::any_of(listeners_.begin(), listeners_.end(), [&](const Entry& e) { return e.type == type; });
}

bool EventDispatcher::addEventListener(std::string_view type, EventListener listener) {
  if (!listener) return false;
  // Listeners compare by their shared callable, so wrapping the same function twice makes two
  // different ones, and only a copy counts as a duplicate.
  for (const Entry& entry : listeners_)
    if (entry.type == type && entry.listener == listener) return false;
  listeners_.push_back({std::string(type), std::move(listener)});
  return true;
}

bool EventDispatcher::removeEventListener(std::string_view type, const EventListener& listener) {
  return std::erase_if(listeners_, [&](const Entry& e) { return e.type == type && e.listener == listener; }) > 0;
}

bool EventDispatcher::removeAllEventListeners(std::string_view type) {
  return std::erase_if(listeners_, [&](const Entry& e) { return e.type == type; }) > 0;
}

bool EventDispatcher::dispatchEvent(Event& event) {
  std::vector<EventListener> told;
  for (const Entry& entry : listeners_)
    if (entry.type == event.type) told.push_back(entry.listener);
  for (const EventListener& listener : told) {
    // Asked before each call, since an earlier listener may have removed this one. The copy keeps
    // the callable alive even when it removes itself.
    bool isStillThere = std::any_of(listeners_.begin(), listeners_.end(),
                                    [&](const Entry& e) { return e.listener == listener && e.type == event.type; });
    if (isStillThere) (*listener.call_)(event);
  }
  return !told.empty();
}

}  // namespace engine
