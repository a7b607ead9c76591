// What the tops of the shop and of the gacha have in common: two buttons that spend money and star pieces, and the
// notice that is shown there during a maintenance. They need the artwork GACHA.
#pragma once

#include <functional>

#include "game/ui/widgets/views/view.h"

namespace game {

struct ImmutableVCItemListModel;
struct StatusModel;

struct StarPieceHeaderActions {
  std::function<void()> purchase;       // star pieces
  std::function<void()> addMaxBoxSlot;  // room for cards
};

class StarPieceHeaderView : public AppDisplayObjectContainer {
 public:
  static constexpr float PSD_BASE_HEIGHT = 146;

  // The price of more room is left out when that is not sold.
  StarPieceHeaderView(const ImmutableVCItemListModel& items, StarPieceHeaderActions actions);

  void PlaceBelow(float top);  // as wide as the stage
  float BaseHeight() const { return scaleX * PSD_BASE_HEIGHT; }
};

// The header below the bars, and the notice while the status tells of a maintenance.
class GachaShopTopViewBase : public AppDisplayObjectContainer {
 public:
  GachaShopTopViewBase(const ImmutableVCItemListModel& items, const StatusModel& status,
                       StarPieceHeaderActions actions);

  const Rectangle& ContentRect() const { return contentRect_; }  // what the header leaves free

 private:
  Rectangle contentRect_;
};

}  // namespace game
