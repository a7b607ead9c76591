// The first page of the top.
#pragma once

#include "game/screens/tournaments/custom_battle_screen.h"
#include "game/screens/tournaments/tournament_screens.h"

namespace game {

// Named only, since a shared_ptr member needs no more here; the .cpp includes the full type.
class AbstractTopView;

class CustomBattleTopDetailViewController : public AbstractCustomBattleViewController {
 public:
  CustomBattleTopDetailViewController(DisplayObjectContainer& container, CustomBattleReservations reservations,
                                      Rectangle contentRect, std::function<void(game::Content::Name)> move);

  CustomBattleInfoPtr Info;  // set before each appearance

 private:
  Task<> Enter() override;
  std::shared_ptr<AppDisplayObjectContainer> CreateScrollContentView() override;
  void RemoveViews() override;
  Rectangle GetContentRect() const override { return contentRect_; }
  bool ScrollMaskEnabled() const override { return true; }

  void OpenFound(CustomBattleAreaPtr battle, CustomBattleSearchType from);
  void OpenPrize();
  Task<> ReceivePrize();

  const CustomBattleReservations reservations_;
  const Rectangle contentRect_;
  const std::function<void(game::Content::Name)> move_;
  // Null until a pickup request has been answered. The views get it as a raw pointer.
  std::shared_ptr<CustomBattlePickUpResultModel> pickup_;
  // Set by CreateScrollContentView and cleared by RemoveViews, so test it after any wait.
  std::shared_ptr<AbstractTopView> page_;
  // The kind of page built last. Starting as false, it makes a first page of the player's own
  // tournament count as a change.
  bool showsOwn_ = false;
};

}  // namespace game
