// What the first page of the top shows: the ways into tournaments and to one's own, or, while he takes part in one,
// that one; below either the prize for taking part. It needs LinkageSWF::CUSTOM_BATTLE_TOP besides TOURNAMENT_ARTWORK.
#pragma once

#include "engine/run/task.h"
#include "game/definitions/app/screens.h"
#include "game/models/modes/custom_battle_lists.h"
#include "game/ui/thumbnails/card_thumbnail.h"

namespace game {

class CustomBattleCell;
class CustomBattlePickUpSlideView;
class UIShiftDownButtonSwf;

// The box that grows with the tournaments in which he plays, on a clip with "history_btn" and "reward_btn".
class CustomBattleRewardView : public AppDisplayObjectContainer {
 public:
  CustomBattleRewardView(std::shared_ptr<MovieClip> asset, const PrizeModel& prize, std::function<void()> history,
                         std::function<void()> open);
  void UpdateRewardButton(const PrizeModel& prize);
  Task<> StartOpenPrizeBoxAnimation();

 private:
  void AnimatePrizeBox(bool isOpen);

  std::shared_ptr<MovieClip> box_, lock_;
  std::shared_ptr<TextField> resetTime_;
  std::shared_ptr<UIShiftDownButtonSwf> button_;
};

// A friend's tournament on the strip.
struct CustomBattleFriendPromoterModel {
  CustomBattleAreaPtr Area;
  bool IsReserved, IsAllowJoinAfterStart;
  std::string TermText;
  Color TermColor;

  CustomBattleFriendPromoterModel(double now, CustomBattleAreaPtr area, bool isReserved);
};

struct TopActions {
  std::function<void(Content::Name)> move;
  std::function<void()> prize, reservations, friends;  // without reservations their button is dark
  std::function<void(CustomBattleAreaPtr)> pickup, friendBattle;
  std::function<void(const MetaCard&)> card;
};

// What both pages show.
struct TopPageInfo {
  const CustomBattleInfoModel& info;
  const CustomBattleReservationListModel& reservations;
  const CustomBattlePickUpResultModel* pickup;  // null while he takes part in one
  double now;
};

class AbstractTopView : public AppDisplayObjectContainer {
 public:
  CustomBattleRewardView& RewardView() const { return *reward_; }

 protected:
  AbstractTopView(std::string_view symbol, const TopPageInfo& page, TopActions actions);
  // Returns where it ends.
  float AddReservationButton(DisplayObjectContainer& section, const std::shared_ptr<MovieClip>& clip, float y,
                             const TopPageInfo& page);
  void AddReward(float y);
  std::shared_ptr<UIShiftDownButtonSwf> AddButton(const std::shared_ptr<MovieClip>& clip, Content::Name to,
                                                  bool isAllowed);

  const TopActions actions_;

 private:
  std::shared_ptr<CustomBattleRewardView> reward_;
};

class CustomBattleTopView : public AbstractTopView {
 public:
  CustomBattleTopView(const TopPageInfo& page, TopActions actions);
  const std::shared_ptr<CustomBattlePickUpSlideView>& PickUpSlideView() const { return slides_; }  // may be null

 private:
  float AddJoinSection(const TopPageInfo& page);
  void AddFriends(MovieClip& section, const TopPageInfo& page);
  void AddFriend(DisplayObjectContainer& section, const CustomBattleFriendPromoterModel& promoter, float x);

  std::shared_ptr<CustomBattlePickUpSlideView> slides_;
};

class CustomBattleTopActiveTermView : public AbstractTopView {
 public:
  CustomBattleTopActiveTermView(const TopPageInfo& page, TopActions actions);

 private:
  std::shared_ptr<DisplayObject> AddCell(DisplayObjectContainer& section, float y, const TopPageInfo& page);
};

}  // namespace game
