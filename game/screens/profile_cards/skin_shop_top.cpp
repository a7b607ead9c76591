// Where skin coins are spent and earned: a plate for each category of goods, and one for the sale of surplus parts.
#include <algorithm>

#include "game/base/view/layout_utils.h"
#include "game/definitions/app/screens/profile.h"
#include "game/definitions/app/screens/shop.h"
#include "game/models/shop/skin_coin_shop.h"
#include "game/screens/profile_cards/card_screens.h"
#include "game/services/assets/linkage_swf.h"
#include "game/services/data/read_caches.h"
#include "game/services/server/api_clock.h"
#include "game/services/server/api_request.h"
#include "game/ui/chrome/navigation_bar.h"
#include "game/ui/chrome/navigation_items.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/frame/profile_screens.h"
#include "game/ui/frame/rebuilt_screen.h"
#include "game/ui/frame/screen_operations.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/widgets/buttons/swf_button.h"
#include "game/ui/widgets/icons/badges.h"
#include "game/ui/widgets/lists/scroll_view.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

using enum SkinCoinShopCategory;
// The plates stand from top to bottom in this order. Open goes through the same list when it looks
// for categories that are still new.
constexpr std::array CATEGORIES{BASE, FRAME, CHARA, NAME, PROFILE, SALE};
constexpr float PLATE_W = 958, PLATE_H = 197, GAP = 10;

class CategoryPlate : public AppDisplayObjectContainer {
 public:
  CategoryPlate(SkinCoinShopCategory category, bool isNew, std::function<void()> open)
      : AppDisplayObjectContainer(
            LinkageSWF::CreateMovieClip(LinkageSWF::PROFILE, "SkinCoinShopTop_" + std::string(EnumName(category)))) {
    AddDestroyableItem(std::make_shared<UIShiftDownButtonSwf>(*Asset(), [open = std::move(open)](auto&) { open(); }));
    if (!isNew) return;
    // The mark for news differs: the sale gets the recycling icon, the goods get the usual one for
    // new things. Each has its own position on the plate.
    if (category == SALE)
      ChromeParts::Place(*Asset(), LinkageSWF::CreateMovieClip(LinkageSWF::PROFILE, "RecycleIcon"), 887, -15);
    else
      ChromeParts::Place(*Asset(), AddDestroyableItem(std::make_shared<NewIcon>(NewIconType::CELL)), 850, -7);
  }
};

class SkinCoinShopTopViewController : public RebuiltViewController {
 public:
  SkinCoinShopTopViewController(DisplayObjectContainer& container, const SkinCoinShopScreen& opened)
      : RebuiltViewController(container, Content::SKIN_COIN_SHOP_TOP, "スキン交換所",
                              {.PreferredNavigationBarTitleIcon = NavigationBarTitleIcon::PROFILE_CARD}),
        surplusLatestTime_(opened.surplusLatestTime) {}

  void Appear(bool animated, game::Content::Name destination, const NavigationOptions& options) override {
    RebuiltViewController::Appear(animated, destination, options);
    // The coin display is put into the bar after the base class has appeared, and Disappear takes
    // it out before the base class goes, so the two calls mirror each other.
    GetNavigationBar()->SetRightItems({std::make_shared<NavigationBarRightItemSkinCoin>()});
  }

  void Disappear(bool animated) override {
    GetNavigationBar()->SetRightItems();
    RebuiltViewController::Disappear(animated);
  }

 private:
  Task<> Enter() override {
    // The plates need both results: IsNew reads top_, and CategoryPlate creates its clips from
    // this bundle. So both are awaited before AddPlates.
    Task<> loading = LoadSwfBundles(LinkageSWF::PROFILE);
    top_ = co_await APIRequest("/skincoinshop/top", APIFlags::PLAIN_ANSWER).SendAsync<SkinCoinShopTop>();
    co_await loading;
    AddPlates();
  }

  bool IsNew(SkinCoinShopCategory category) const {
    // The latest time of the sale came with the opened screen, those of the goods come from the
    // server's answer. This must therefore not be called for goods before top_ is filled.
    const double latest =
        category == SALE ? surplusLatestTime_ : top_->LatestTime(ProfileCardDefinition::ItemCategory(category));
    const bool isUnread = ProfileCache::SkinCoinShopCategory(EnumName(category)).IsNew(latest);
    // A sale whose latest time is 0 or less is never new, whatever the cache says of it.
    return isUnread && (category != SALE || latest > 0);
  }

  void AddPlates() {
    using namespace LayoutUtils;
    // Ends the plates of an earlier run, so that a second one does not put its list on top of
    // them.
    RemoveViews();
    const Rectangle room = CalculateContentRect(NAV_BAR_H, TAB_BAR_H, true, true);
    const float scale = SCALE_X_EXCLUDE_TAB_NAV_BAR;
    plates_ = std::make_shared<ScrollView>(STAGE_W, room.height, scale * 40);
    float y = 0;
    // y counts in unscaled units and is scaled only when it is used. The plates start at 0, 207,
    // 414 and so on. After six of them y is 1242, which makes the content 1262 times the scale
    // high, the last gap and 20 more included.
    for (const SkinCoinShopCategory category : CATEGORIES) {
      const auto plate =
          std::make_shared<CategoryPlate>(category, IsNew(category), [this, category] { Open(category); });
      plates_->AddItem(plate, scale);
      plate->y = scale * y;
      y += PLATE_H + GAP;
    }
    plates_->SetContentSize(STAGE_W, scale * (20 + y), true);
    // Centres the plates: what their scaled width leaves of the stage is split evenly between both
    // sides.
    plates_->x = (STAGE_W - scale * PLATE_W) / 2;
    plates_->y = room.y;
    // Index 0 puts the list beneath the other children of the view.
    View().AddChildAt(plates_, 0);
  }

  void Open(SkinCoinShopCategory category) {
    // The visit is saved before the search for other news, so that the category just opened
    // already counts as read in it.
    if (category != SALE) ProfileCache::SkinCoinShopCategory(EnumName(category)).Save(APIClock::Now());
    // The sale is left out here, so its news does not keep the shop as a whole from being noted as
    // seen once the goods have all been read.
    const bool isAnyNew = std::ranges::any_of(CATEGORIES, [this](auto other) { return other != SALE && IsNew(other); });
    if (!isAnyNew) ProfileCache::SkinCoinShop().Save(APIClock::Now());
    // The sale is opened by its content name, while the other categories share one screen that is
    // told which goods to show.
    if (category == SALE) return void(Push(Content::PROFILE_CARD_SALE_ITEM));
    Push(Screens::Make(Container(), SkinGoodsScreen{ProfileCardDefinition::ItemCategory(category)}));
  }

  void RemoveViews() override { EndView(plates_); }

  double surplusLatestTime_;
  std::optional<SkinCoinShopTop> top_;
  std::shared_ptr<ScrollView> plates_;
};

}  // namespace

void RegisterSkinCoinShopTop() {
  Screens::Register<SkinCoinShopScreen>(Screens::Maker<SkinCoinShopTopViewController, SkinCoinShopScreen>);
}

}  // namespace game
