// What the screens before an online battle show while they wait, ask or have failed. They only draw and report.
#pragma once

#include <string>

#include "game/services/online/ready/ready_events.h"
#include "game/ui/chrome/connecting_view.h"

namespace game {

class InputUserIdView;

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
