// The frame of the screens that list players, and the head of the screen about one of them.
#pragma once

#include "game/ui/frame/app_view_controller.h"

namespace game {

class BoxHeader;
class ListViewBase;
class UserPreviewCell;
struct UserModel;

// When its data has come and USER_CELL_ARTWORK is loaded, a screen calls AddListView.
class AbstractUserListViewController : public AppViewController {
 public:
  using AppViewController::AppViewController;
  void Destroy() override;

 protected:
  virtual std::string GetContentKPIKey() const = 0;  // tells the screen about a player where it was opened
  virtual const UserModel& GetUserData(int index) const = 0;
  virtual int GetListCount() const = 0;
  virtual std::shared_ptr<MovieClip> GetEmptyLabel() const;                     // may be null
  virtual std::shared_ptr<DisplayObject> GetHeader() const { return nullptr; }  // above the players, if there are any
  virtual void UpdateCell(UserPreviewCell& cell) const;
  virtual bool ScrollBarHidden() const { return false; }
  void AddListView();

 private:
  std::shared_ptr<ListViewBase> list_;
};

// Room for his profile cards, and below it how many tags he has.
class PlayerInfoHeaderView : public AppDisplayObjectContainer {
 public:
  PlayerInfoHeaderView(float profileCardHeight, int tagCount, int totalTagCount);
  float HeightWithoutShadow() const;

 private:
  std::shared_ptr<BoxHeader> tagHeader_;
};

}  // namespace game
