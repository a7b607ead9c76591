// The large buttons of the solo and the versus menu, and what can be put on them. Units are those of the design.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/run/routine.h"
#include "game/ui/chrome/parts.h"

namespace game {

class BattleCategoryMetaModel;

// Later additions lie above earlier ones, and all end with the button.
class TopButton : public AppDisplayObjectContainer {
 public:
  static constexpr float COLUMN_TOP = 14;
  using Labels = std::vector<std::shared_ptr<DisplayObject>>;
  enum class Warnings { RULE, STATUS, BOTH };

  // Takes the clip out of the header in which it is drawn.
  TopButton(const std::shared_ptr<MovieClip>& clip, std::function<void()> selected);

  float BaseWidth = 960, BaseHeight = 197;
  std::function<bool()> IsHighlighted;  // unset: never

  template <class View>
  std::shared_ptr<View> AddToButton(std::shared_ptr<View> view, float toX, float toY) {
    return AddDestroyableItem(ChromeParts::Place(*container_, std::move(view), toX, toY));
  }
  float AddNewIcon(const BattleCategoryMetaModel& meta, Vector2 at = {845, -5});  // gives its width; 0: it is not new
  void AddNotificationIcon(const BattleCategoryMetaModel& meta);
  void AddRotationMessages(const BattleCategoryMetaModel& meta, Warnings warnings);  // any of them greys the button
  void AddRotationBalloons(Labels items, bool newIconExists);
  void AddFooterMessage(const BattleCategoryMetaModel& meta, float toY,
                        float addedHeight);  // if it has an end or a bonus
  void AddCampaignBalloon(std::string_view symbol, std::vector<std::string> messages, float toX);  // if there are any
  void SetDisableColor();  // it still takes taps

  float PlaceInColumn(float top);  // gives the top of the next
  bool HasCampaignBalloon() const { return hasCampaignBalloon_; }
  void CheckMenuHighlight();
  void Destroy() override;

 private:
  std::shared_ptr<MovieClip> container_, clip_;
  std::shared_ptr<UIShiftDownButtonSwf> button_;
  RoutineHandle blinking_;
  bool hasCampaignBalloon_ = false;
};

}  // namespace game
