// What all screens at the end of a battle share. A screen is two things at once: a view of the vector stage, with the
// navigation bar, and panels on the result canvas (result_panels.h), which are loaded before it is made.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "engine/display/movie_clip.h"
#include "engine/run/object.h"
#include "game/base/waiting/routine2.h"

namespace game {

struct ImmutableRewardModel;
struct MetaCardModel;
struct Reward;
struct TagModel;
namespace BattleWarmup {
enum class ResultCanvasView;
}

enum class BackButtonEventType { Unknown, Back, GiveUp, Retry, Continue, Search, Video };
std::string_view ToDisplayName(BackButtonEventType type);  // Continue is "btn_retry", like Retry

// What the application lends the screens; any may be missing. Steps end when the player has closed what they show.
struct ResultActions {
  using Part = std::shared_ptr<DisplayObject>;
  std::function<Part(const std::string& title)> createNavigationBar;  // in pixels, as wide as the screen
  std::function<void(Part&)> destroy;
  std::function<void(std::function<void(bool wasSent)> closed)> presentProblemReport;  // it must call back
  // Draws the opponent's profile card and its like button into these two; missing where his plate is to be shown.
  std::function<Steps(SceneObject& card, SceneObject& like)> createOpponentCard;
  // Of a class match or the glory mode: what it has brought for a new class, for a mastery, and from the stock.
  std::function<Steps()> showClassUpRewards, showMasteryRewards, showStockRewards;
  std::function<Part()> createCampaignPlate;  // what a campaign gives for this battle, as wide as the screen
  std::function<Part(const ImmutableRewardModel& reward)> createRewardPlate;  // around its middle
  // Pictures for the nodes of a panel.
  std::function<void(SceneObject& place, const ImmutableRewardModel& reward)> drawReward;
  std::function<void(SceneObject&place, const TagModel&tag)> drawTag, drawTagIcon;
  std::function<void()> noteClassUp;     // when the player has seen it
  std::function<Steps()> explainSeries;  // why a series has ended although its last game was drawn
  std::function<Steps(int maxRank)> reachMaxRank;
  std::function<Steps(const Reward& card)> showFirstGetRarityDisplay;
  std::function<Steps(const std::string& picture, const std::string& sound)> showEventPicture;
  std::function<Steps(const std::string& movie)> showEventMovie;
  std::function<void(const std::shared_ptr<MetaCardModel>&)> showCardDetail;
  std::function<void(const std::string& itemId, const Rectangle& slot)> showEvItemNamePlate;  // pixels, y down
};

// Loads one panel onto the result canvas, for the groups of bundle_groups.h. The background brings the header.
Steps InitializeResultPanel(BattleWarmup::ResultCanvasView view);

class ResultScreen : public DisplayObjectContainer {
 public:
  virtual Routine2Ptr Show() = 0;  // with all its taps, until the button bar comes up
  virtual void Destroy();          // and every panel of the result canvas

  // Hears the bar's buttons from now on, in place of the listener before; null: nobody does.
  void OnButton(std::function<void(BackButtonEventType)> listener);

 protected:
  explicit ResultScreen(ResultActions actions);  // not seen before ShowContainer

  void AddNavigationBar();      // when it stands on the stage
  Routine2Ptr ShowContainer();  // fades in, with the header
  Routine2Ptr ShowBackBtn();
  // May capture `this`: it does nothing once the screen is destroyed.
  Routine2Ptr Lazy(std::function<Steps()> factory);
  Routine2Ptr Func(std::function<void()> action);
  bool IsDestroyed() const { return isDestroyed_; }

  ResultActions actions_;

 private:
  ResultActions::Part nav_;
  bool isDestroyed_ = false;
};

}  // namespace game
