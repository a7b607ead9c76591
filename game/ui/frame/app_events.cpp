/*
 * Passes on what the top screen wants and whether a web screen is there. The last value is kept,
 * so latecomers can still learn it.
 */
#include "game/ui/frame/app_events.h"

#include <utility>

#include "engine/run/loop_state.h"

namespace game {
namespace {

struct WebViews {
  bool existed = false;
  SignalOf<bool> changed;
};

}  // namespace

Subscription NavigationEventBroker::Subscribe(Handler handler, bool isSkipDefault) {
  if (!isSkipDefault) handler(last_);
  return published_.Subscribe(std::move(handler));
}

void NavigationEventBroker::Publish(const NavigationEventArgs& event) {
  // Stored before it is raised, so a handler that subscribes or publishes meanwhile already works
  // with the new state.
  last_ = event;
  published_.Raise(event);
}

void NavigationEventBroker::Publish(bool header, bool shadow) {
  Publish({last_.Content, header, shadow, last_.BackgroundStyle});
}

void WebViewEvents::Publish(bool isAppear) {
  WebViews& views = LoopState<WebViews>();
  views.existed = isAppear;
  views.changed.Raise(isAppear);
}

bool WebViewEvents::Existed() {
  return LoopState<WebViews>().existed;
}

Subscription WebViewEvents::Subscribe(std::function<void(bool)> handler) {
  return LoopState<WebViews>().changed.Subscribe(std::move(handler));
}

}  // namespace game
