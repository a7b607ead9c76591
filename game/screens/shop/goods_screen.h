// The frame of every list of goods: tabs, a header, a heading for the goods of one group, and the rows. A shop asks for
// its goods, decides which of them are shown, and what their buttons do.
#pragma once

#include "game/models/shop/shop_items.h"
#include "game/ui/frame/rebuilt_screen.h"
#include "game/ui/widgets/lists/list_view.h"

namespace game {

// The page about goods, if there is one.
void ShowGoodsDetail(AppViewController& from, const AbstractShopItemModel& item);

class BoxHeader;
class NavigationBarRightItem;
class ShopGroupHeaderView;
class ShopItemGroupCell;
class TabView;

// For a list that is sifted by `text`: what is entered is kept there, and stands in the next header, too.
void AddNameSearch(BoxHeader& header, std::string& text, std::function<void()> changed,
                   std::function<void()> heightChanged);

class AbstractShopViewController : public RebuiltViewController {
 public:
  void Disappear(bool animated) override;
  void Destroy() override;

 protected:
  using Groups = std::vector<ShopItemGroupModel>;
  struct Tabs {
    const char* symbol = nullptr;  // none: there are none
    int count = 0;
  };

  AbstractShopViewController(DisplayObjectContainer& container, game::Content::Name content, std::string title,
                             std::optional<ShopItemGroupModel> group = std::nullopt, ScreenLook look = ShopLook());
  static ScreenLook ShopLook();

  const std::optional<ShopItemGroupModel> group_;  // whose goods are listed; none: those of the whole shop
  std::shared_ptr<BoxHeader> header_;
  std::shared_ptr<TabView> tabs_;
  int tab_ = 0;
  std::string searchText_;

  // --- What a shop adds

  virtual Task<> Retrieve() = 0;
  virtual std::vector<std::shared_ptr<NavigationBarRightItem>> CreateRightItems() = 0;
  virtual bool HasHeader() const { return true; }
  virtual void AddButtons(BoxHeader& header) = 0;
  virtual Groups GetDisplayShopItemGroupList() = 0;
  virtual void SelectShopItemCell(const ShopItemGroupModel& group) = 0;  // its button
  virtual void SelectContentDetail(const ShopItemGroupModel& /*group*/) {}
  virtual void OnSelectThumbnail(const ShopItemGroupModel& group, std::size_t thumbnail);
  virtual void SaveReadTime() = 0;
  virtual bool IsItemNew(const AbstractShopItemModel& /*item*/) const { return false; }
  virtual ShopType TargetShopType() const = 0;
  virtual std::string EventCoinId() const { return ""; }
  virtual bool IsDisplayRemainCount() const { return true; }  // else sold-out goods take taps, and tell why not
  virtual const char* EmptyLabel() const { return "GroupNoItemLabel"; }
  virtual Tabs TabsOfShop() const { return {}; }
  virtual bool IsTabNew(int /*tab*/) const { return false; }
  virtual void OnSelectTab() {}
  virtual Task<> Teach() { co_return; }  // a beginner, when everything is shown
  virtual float ScrollY() const { return list_->ScrollY(); }

  // --- What a shop calls

  void AddNameSearch(BoxHeader& header);
  virtual void UpdateDisplay(bool toTop);
  Rectangle FirstRowRect() const;                           // on the stage
  virtual void AddList();                                   // anew: the header's height has changed
  void MarkBought(AbstractShopItemModel& item, int count);  // the goods of a group have one remaining count
  void RemoveViews() override;

  std::map<int, float> scrollPositions_;  // by tab

 private:
  Task<> Enter() override;
  bool IsOfItsDay() const override { return true; }
  void AddTabs();
  float TopOfList() const;
  void SelectTab(int tab);
  void AddHeader();

  Groups shown_;
  std::shared_ptr<ShopGroupHeaderView> groupHeader_;
  std::shared_ptr<ListView<ShopItemGroupCell>> list_;
};

}  // namespace game
