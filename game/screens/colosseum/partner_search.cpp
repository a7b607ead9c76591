// Where a tag colosseum's player looks for his partner: by an invitation, or at once by the quick search.
#include "game/base/view/layout_utils.h"
#include "game/definitions/app/screens/colosseum.h"
#include "game/screens/colosseum/invitations.h"
#include "game/screens/colosseum/partner_views.h"
#include "game/screens/colosseum/quick_search.h"
#include "game/screens/colosseum/requests.h"
#include "game/screens/colosseum/screens.h"
#include "game/services/app/application_lock.h"
#include "game/services/data/read_caches.h"
#include "game/services/data/static_data.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/endpoints.h"
#include "game/ui/alerts/alert.h"
#include "game/ui/chrome/navigation_bar.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/screen_operations.h"
#include "game/ui/menus/select_menu.h"
#include "game/ui/widgets/icons/icon_factory.h"
#include "game/ui/widgets/lists/scroll_view.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

// The header and the cells have two places for styles, and the alert in ChooseStyles spells the
// number out, so a change here has to reach them too.
constexpr int MAX_STYLES = 2;

// Loads the player's tag data once per Enter and builds header and menu from it. The invitation
// lists receive the same info_ object, while the invite screens receive just the number of
// requests left.
class TagColosseumSearchTopViewController final : public AbstractTagSearchViewController {
 public:
  TagColosseumSearchTopViewController(DisplayObjectContainer& container,
                                      std::shared_ptr<const ColosseumAreaModel> colosseum)
      : AbstractTagSearchViewController(container, game::Content::TAG_COLOSSEUM_SEARCH_TOP, "タッグ仲間を探す"),
        colosseum_(std::move(colosseum)) {}

  void Disappear(bool animated) override {
    // The header hangs in the navigation bar and not in this screen's view, so it has to be ended
    // explicitly.
    RemoveViews();
    AbstractTagSearchViewController::Disappear(animated);
  }

 private:
  Task<> Enter() override {
    Task<Way> loading = Follow(Load(), {}, Way::BACK);
    if (const Way way = co_await loading; way != Way::DONE) co_return;
    // If the player is bound for the received invitations, that list is pushed at once and no
    // views are built here. Load must come first even then, as the list works on info_.
    DestinationContent == game::Content::TAG_COLOSSEUM_SEARCH_RECEIVE_LIST ? Open(DestinationContent) : AddViews();
  }

  Task<> Load() {
    const TagColosseumInfoModel info =
        co_await Endpoints::ColosseumTagInfoAPI(colosseum_->Id).SendAsync<TagColosseumInfoModel>();
    info_ = std::make_shared<TagColosseumInfoModel>(info);
    co_await LoadSwfBundles(LinkageSWF::TAG_COLOSSEUM_SEARCH_TOP, LinkageSWF::COMMON_SELECT_MENU);
  }

  // Clears what is there first, so a repeated call does not leave a second header in the bar.
  void AddViews() {
    RemoveViews();
    header_ = std::make_shared<TagColosseumSearchTopHeaderView>(WhileAlive([this] { ChooseStyles(); }));
    ChromeParts::Place(*GetNavigationBar(), header_, 0, GetNavigationBar()->BaseHeight());
    header_->Update(info_->SetPlayStyles);

    TagColosseumSearchTopView::Actions actions;
    actions.open = WhileAlive([this](game::Content::Name content) { Open(content); });
    actions.searchPage = [this] { ShowSearchPage(); };
    actions.sharePage = [this] { ShowSharePage(); };
    // Only the first received invitation decides whether the button is marked as new. An empty
    // list gives false without calling front, which needs at least one element.
    menu_ = std::make_shared<TagColosseumSearchTopView>(
        info_->ReceivePlayers.empty()
            ? false
            : TagColosseumCache::IsNewReceive(info_->ReceivePlayers.front().ReceiveTime, colosseum_->TargetDeckKind),
        info_->IsRequestLimit(), actions);
    // The content starts below the header, so the header must exist by now and have its scale. The
    // scrolled height is 20 more than the menu: 1000 becomes 1020.
    scroll_ = std::make_shared<ScrollContainerView>(LayoutUtils::CONTENT_TOP_MARGIN + header_->BaseHeight(),
                                                    LayoutUtils::RECT_EXCLUDE_TAB_NAV_BAR);
    scroll_->Build(menu_, {menu_->width(), menu_->height() + 20});
    View().AddChildAt(scroll_, 0);
  }

  void RemoveViews() {
    EndView(menu_);
    EndView(scroll_);
    EndView(header_);
  }

  void Open(game::Content::Name content) {
    using namespace game::Content;
    const bool invites = content == TAG_COLOSSEUM_SEARCH_PLAYER_ID || content == TAG_COLOSSEUM_SEARCH_FRIEND;
    // Both ways of inviting stop at the limit. Looking at the lists and the quick search remain
    // open, since they send no further invitation.
    if (invites && info_->IsRequestLimit()) {
      Alert::Create(std::nullopt,
                    "タッグ仲間のお誘いを同時に送れるのは" + NumberText(info_->TagRequestCountLimit) + "人までです。");
      return;
    }
    // The contents below exclude each other, so at most one screen opens; another content does
    // nothing.
    const int rest = info_->RestRequestCount();
    if (content == TAG_COLOSSEUM_SEARCH_RECEIVE_LIST) Push(MakeTagReceiveList(Container(), *colosseum_, info_));
    if (content == TAG_COLOSSEUM_SEARCH_REQUEST_LIST) Push(MakeTagRequestList(Container(), *colosseum_, info_));
    if (content == TAG_COLOSSEUM_SEARCH_PLAYER_ID) Push(MakeTagPlayerIdSearch(Container(), *colosseum_, rest));
    if (content == TAG_COLOSSEUM_SEARCH_FRIEND) Push(MakeTagFriendList(Container(), *colosseum_, rest));
    if (content == TAG_COLOSSEUM_SEARCH_QUICK_SEARCH) {
      PresentTagQuickSearch(colosseum_,
                            WhileAlive([this](const TagQuickSearchContext& end) { OnQuickSearchEnd(end); }));
    }
  }

  // Success goes on to the colosseum. An error closes this screen too, except WEB_EXCEPTION, after
  // which the player stays here and can try again. With other results he also stays.
  void OnQuickSearchEnd(const TagQuickSearchContext& end) {
    if (end.Result == TagQuickSearchContext::SearchResult::TAG_SUCCESS) return ReturnToColosseum("rental");
    if (end.Result == TagQuickSearchContext::SearchResult::ERROR && end.ErrorStatus != APIStatus::WEB_EXCEPTION) Pop();
  }

  // --- How he plays, as others see it

  void ChooseStyles() {
    MenuEntries entries;
    for (const TagColosseumPlayStyleModel& style : info_->PlayStyles) {
      // Compared by id. The entries are added in the order of PlayStyles, on which the way back
      // from index to id relies.
      const bool isSet = std::ranges::count(info_->SetPlayStyles, style.Id, &TagColosseumPlayStyleModel::Id) > 0;
      entries.push_back(CheckBoxInfo(style.Text, isSet));
    }
    const auto menu =
        std::make_shared<CheckBoxMenuViewController>(*CameraHelper::ModalLayer(), "タッグスタイル", entries);
    menu->FooterType = SelectMenuFooterType::RESET_COMPLETE;
    menu->TitleIconCallback = [](int) { return IconFactory::TagStyle(66); };
    // The menu owns this callback, so it captures a plain pointer: a shared one would make the
    // menu keep itself alive.
    menu->SelectMenuCellCallback = [menu = menu.get()](int, SelectMenuInfo& entry) {
      // Unchecking passes at once. With two checked, a third tick makes the count 3, which exceeds
      // 2; that entry is unchecked again, the cells are redrawn and the alert explains why.
      if (!entry.Checked || std::ssize(menu->CheckedIndexes()) <= MAX_STYLES) return;
      entry.Checked = false;
      menu->ReloadVisibleCells();
      Alert::Create(std::nullopt, "最大二つまで選択できます。");
    };
    // The ids are gathered before the menu is destroyed, since they come from its checked indexes.
    menu->CompleteCallback = WhileAlive([this, menu = menu.get()] {
      std::vector<int> ids;
      for (const int index : menu->CheckedIndexes())
        ids.push_back(info_->PlayStyles.at(static_cast<std::size_t>(index)).Id);
      menu->Disappear(false);
      menu->Destroy();
      // Length and order both count: 3, 5 against 3, 5 sends nothing, but 5, 3 would be sent.
      // Unchecking everything gives an empty list, which is sent if styles were set before.
      if (!std::ranges::equal(ids, info_->SetPlayStyles, {}, {}, &TagColosseumPlayStyleModel::Id))
        Run(SendStyles(ids), OnFailure::STAY);
    });
    AppViewController::Present(menu);
  }

  // Model and header change only after the server has accepted the styles. If the request throws,
  // both keep the old ones, and the lock is released as the task ends.
  Task<> SendStyles(std::vector<int> ids) {
    const InputLock lock;
    co_await Endpoints::ColosseumTagSetStyleAPI(colosseum_->Id, ids).SendAsync();
    info_->ChangeSetPlayStyles(ids);
    header_->Update(info_->SetPlayStyles);
  }

  // --- Pages, which are told what they are about

  void ShowSearchPage() {
    const StaticData& data = StaticData::Instance();
    PresentModalWebViewController(
        *this, {.url = data.TagBattleSearchURL,
                .context = JsonNode::Object({{"halvix_url", data.DalvenorURL}, {"colosseum_name", colosseum_->Name}})});
  }

  // The page gets the display form of the id and the styles as texts, not as ids. Without chosen
  // styles the array is empty.
  void ShowSharePage() {
    const LoginUserModel& user = UserManager::Instance().User();
    JsonNode styles = JsonNode::Array();
    for (const TagColosseumPlayStyleModel& style : info_->SetPlayStyles) styles.Add(style.Text);
    PresentModalWebViewController(*this, {.url = StaticData::Instance().TagBattleShareURL,
                                          .context = JsonNode::Object({{"colosseum_name", colosseum_->Name},
                                                                       {"player_name", user.Username},
                                                                       {"player_id", user.DisplayUserUqId()},
                                                                       {"play_styles", styles}})});
  }

  const std::shared_ptr<const ColosseumAreaModel> colosseum_;
  std::shared_ptr<TagColosseumInfoModel> info_;  // shared with the lists, which shorten it
  std::shared_ptr<TagColosseumSearchTopHeaderView> header_;
  std::shared_ptr<TagColosseumSearchTopView> menu_;
  std::shared_ptr<ScrollContainerView> scroll_;
};

}  // namespace

// Takes the colosseum as a shared pointer, since the screen keeps it for its whole life and also
// hands it to the quick search.
ScreenPtr MakeTagSearchTop(DisplayObjectContainer& container, std::shared_ptr<const ColosseumAreaModel> colosseum) {
  return std::make_shared<TagColosseumSearchTopViewController>(container, std::move(colosseum));
}

}  // namespace game
