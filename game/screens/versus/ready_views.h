// What the screens before an online battle show while they wait, ask or have failed. They only draw and report.
#pragma once

#include <functional>
#include <string>

#include "engine/run/task.h"
#include "game/services/online/ready/ready_events.h"
#include "game/ui/widgets/views/view.h"

namespace game {

class CountDownViewSwf;
class HintPalletView;
class InputUserIdView;

using ReadyAction = std::function<void()>;

Rectangle ReadyContentRect();  // between the navigation bar and the footer
float ReadyContentScale();
std::shared_ptr<MovieClip> ReadySymbol(std::string_view name);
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

struct PvPReadyFailureView : AppDisplayObjectContainer {
  PvPReadyFailureView(PvPReadyType readyType, PvPFailureReason reason, ReadyAction back);
};

// Plays from its construction on, and calls back once unless it is destroyed before.
class ReadyCompletedView : public AppDisplayObjectContainer {
 public:
  explicit ReadyCompletedView(ReadyAction completed);
  void Destroy() override;

 private:
  Task<> Play(ReadyAction completed);

  Task<> playing_;
};

class SearchFriendDirectView : public AppDisplayObjectContainer {
 public:
  struct Actions {
    std::function<void(const std::string& playerId)> search;
    ReadyAction back, showOwnId;
  };
  SearchFriendDirectView(const std::string& ownDisplayId, const std::string& friendId, const Actions& actions);
  void Layout() override;

 private:
  std::shared_ptr<MovieClip> group_;
  std::shared_ptr<InputUserIdView> input_;
  std::shared_ptr<UIButtonSwf> confirm_;
  std::vector<Subscription> typing_;
};

}  // namespace game
