// How the parts of the main scene hear of each other: the stacks tell the header, the tab bar and the background what
// their top screen wants.
#pragma once

#include <functional>

#include "game/base/signal_of.h"
#include "game/definitions/app/screens.h"
#include "game/ui/widgets/views/backgrounds.h"

namespace game {

struct NavigationEventArgs {
  game::Content::Name Content{};
  bool Header = false;  // the main header is shown
  bool Shadow = false;  // and so is its shadow
  game::BackgroundStyle BackgroundStyle = game::BackgroundStyle::UNKNOWN;
};

class NavigationEventBroker {
 public:
  using Handler = std::function<void(const NavigationEventArgs&)>;

  // Unless that is skipped, the handler hears at once what was published last.
  [[nodiscard]] Subscription Subscribe(Handler handler, bool isSkipDefault);
  void Publish(const NavigationEventArgs& event);
  void Publish(bool header, bool shadow);  // with the last screen and background

 private:
  SignalOf<const NavigationEventArgs&> published_;
  NavigationEventArgs last_;
};

using ScreenShotModeEventBroker = SignalOf<bool /*isHideUi*/>;

// The web screen says here when it comes and goes.
namespace WebViewEvents {

void Publish(bool isAppear);
bool Existed();
[[nodiscard]] Subscription Subscribe(std::function<void(bool isAppear)> handler);

}  // namespace WebViewEvents
}  // namespace game
