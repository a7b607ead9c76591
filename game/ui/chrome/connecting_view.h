// What two players see while they wait for each other: a message with a countdown, and where such a screen's parts
// stand. It needs LinkageSWF::PVP_READY.
#pragma once

#include <functional>
#include <memory>
#include <string_view>

#include "engine/run/task.h"
#include "game/ui/widgets/views/view.h"

namespace game {

class CountDownViewSwf;
class HintPalletView;

using ReadyAction = std::function<void()>;

Rectangle ReadyContentRect();  // between the navigation bar and the footer
float ReadyContentScale();
std::shared_ptr<MovieClip> ReadySymbol(std::string_view name);
void PlaceAsFooter(DisplayObject& footer);
void PlaceInMiddle(DisplayObject& part, float shareOfHeight);  // its origin, at that scale
void AnnounceOpponent();                                       // a sound and a vibration

// A blinking message, a countdown, tips and a button that cancels. The symbol says what is waited for.
class ConnectingView : public AppDisplayObjectContainer {
 public:
  ConnectingView(std::string_view symbol, int seconds, ReadyAction timeout, ReadyAction cancel);
  int Count() const;  // the seconds that are left
  void Destroy() override;

 private:
  Task<> ShowHint();

  std::shared_ptr<CountDownViewSwf> countDown_;
  std::shared_ptr<HintPalletView> hint_;
  Task<> loadingHint_;
};

}  // namespace game
