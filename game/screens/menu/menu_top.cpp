// The root of the menu tab: each entry leads to a screen, a web page, a flow of the shop or out of the program.
#include <algorithm>
#include <span>

#include "engine/device/platform.h"
#include "game/base/loggers.h"
#include "game/base/text/url_utils.h"
#include "game/definitions/app/screens/cards.h"
#include "game/definitions/app/screens/friends.h"
#include "game/definitions/app/screens/menu.h"
#include "game/definitions/app/screens/missions.h"
#include "game/definitions/app/screens/shop.h"
#include "game/definitions/app/screens/web.h"
#include "game/screens/menu/menu.h"
#include "game/screens/menu/menu_top_canvas.h"
#include "game/services/app/user_prefs.h"
#include "game/services/data/static_data.h"
#include "game/services/data/tutorial_flags.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/screen_operations.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/frame/template_copy.h"

namespace game {
namespace {

using namespace Content;

// Does nothing while there is no main scene.
void BackToTitle(TabContent tab) {
  if (MainScene* scene = MainScene::Instance()) scene->BackToTitle(tab, false);
}

// Enter runs the checks, builds the canvas and then goes to the destination. Taps on the buttons
// take the same way as destinations, through MoveToContent, which looks up the row in Entries and
// calls its handler. A new entry therefore needs a row there and a handler that takes an Entry.
class MenuTopViewController : public AppViewController {
 public:
  explicit MenuTopViewController(DisplayObjectContainer& container)
      : AppViewController(
            container, game::Content::MENU_TOP, "メニュー",
            {.PreferredNavigationBarTitleIcon = NavigationBarTitleIcon::MENU, .ProfileHeaderHidden = false}) {}

  void Appear(bool animated, game::Content::Name destination, const NavigationOptions& options) override {
    AppViewController::Appear(animated, destination, options);
    MainSceneHelper::MoveBackground(BackgroundLayer::Back2DStage);
  }

  void Disappear(bool animated) override {
    // Kept for the next Build, which scrolls back to it. Without a canvas the earlier position
    // stays.
    if (canvas_) scrollHistory_ = canvas_->ScrollY();
    AppViewController::Disappear(animated);
  }

  // Appear has moved the background to Back2DStage. It is moved to BgLayer here and not in
  // Disappear, so a screen that merely disappears leaves it where it is.
  void Destroy() override {
    MainSceneHelper::MoveBackground(BackgroundLayer::BgLayer);
    AppViewController::Destroy();
  }

 private:
  // One row of the menu. `url` names a member of StaticData rather than holding an address, so the
  // address is read at the time of the tap. OpenPage, OpenBrowser, ChangeDevice and Contact use it
  // without a test, so their rows must set it.
  struct Entry {
    std::string_view name;  // of its button, in lower case
    game::Content::Name content;
    void (MenuTopViewController::*open)(const Entry&);
    std::string_view countedAs = "";  // its taps, in the log
    std::string StaticData::*url = nullptr;
  };
  static std::span<const Entry> Entries();

  Task<> Enter() override {
    // MENU_TOP has no row in Entries, so without a destination MoveToContent opens nothing and the
    // player stays in the menu.
    const game::Content::Name destination = DestinationContent == UNKNOWN ? MENU_TOP : DestinationContent;
    // The checks run one after another, each waiting for the one before. The flag is set only
    // after the last, so if one of them throws, the next Enter begins again with the first; after
    // that, entering again skips them all.
    if (!hasPassedChecks_) {
      co_await CheckAssetLastModified();
      // The argument is true only if the player is headed for the menu itself and not for
      // something beyond it.
      co_await CheckNews(destination == MENU_TOP);
      co_await CheckLoginBonus();
      hasPassedChecks_ = true;
    }
    // Built for any destination: it is what the player finds when that is a modal, or does not open.
    const ObjectRef view = co_await LoadTemplate("canvas/menu_top", "MenuTopCanvas");
    // The canvas must be there before MoveToContent, which may cover it with another screen at
    // once.
    Build(*view);
    MoveToContent(destination);
  }

  void Build(SceneObject& view) {
    const MenuTopBannerListModel banners(StaticData::Instance().MenuTopBannerList);
    ShowCanvas(view, CameraHelper::Canvas_Camera_9());
    canvas_ = &view.AddComponent<MenuTopCanvas>();
    MenuTopCanvas::ContentMap buttons;
    for (const Entry& entry : Entries()) buttons.emplace(entry.name, entry.content);
    // Both callbacks capture this controller, so WhileAlive binds them to its lifetime.
    canvas_->Initialize(banners.GetCurrentBanners(TutorialFlagList::GUIDE_PROGRESS.GetValue()), buttons,
                        WhileAlive([this](game::Content::Name entry) { MoveToContent(entry); }),
                        WhileAlive([this](const MenuTopBannerModel& banner) { PresentBannerURL(banner); }));
    // Empty at the first building, before any Disappear has noted a position.
    canvas_->ScrollTo(scrollHistory_);
  }

  void PresentBannerURL(const MenuTopBannerModel& banner) {
    if (banner.IsExtBrowser) return GamePlatform().device->OpenUrl(banner.Link);
    PresentModalWebViewController(*this, {.url = banner.Link});
  }

  // ConnectPvP runs for every content, even one without a row, which then opens nothing. The
  // search stops at the first match, so a content may have only one row in the table; that is why
  // FRIEND_SEARCH keeps its own, though it leads to the screen of FRIEND_APPLY.
  void MoveToContent(game::Content::Name content) {
    ConnectPvP();
    const auto entry = std::ranges::find(Entries(), content, &Entry::content);
    if (entry == Entries().end()) return;
    // Rows without a name for the log are opened uncounted.
    if (!entry->countedAs.empty()) KPILogger::SendWithUserDetail("Menu", entry->countedAs);
    (this->*entry->open)(*entry);
  }

  void OpenScreen(const Entry& entry) { Push(entry.content); }
  void SearchFriend(const Entry&) { Push(FRIEND_APPLY); }  // one screen for both
  void OpenPage(const Entry& entry) {
    // The dot binds before the pointer to member, so this takes entry.url first and then reads the
    // member of StaticData that it names.
    PresentModalWebViewController(*this, {.url = StaticData::Instance().*entry.url});
  }
  void OpenBrowser(const Entry& entry) {
    const std::string& url = StaticData::Instance().*entry.url;
    // Logged before OpenUrl hands the player over to the browser.
    WebPageViewLogger::SendIfPossible(WebPageViewLogger::FROM_MENU_BTN, url);
    GamePlatform().device->OpenUrl(url);
  }
  void OpenNews(const Entry& entry) { PresentModalWebViewController(*this, {.content = entry.content}); }
  void ChangeDevice(const Entry& entry) {
    PresentModalWebViewController(*this, {.content = entry.content, .url = StaticData::Instance().*entry.url});
  }
  void Contact(const Entry& entry) {
    // The parameter tells the page that the player came from the menu.
    PresentModalWebViewController(*this, {.url = UrlUtils::Add(StaticData::Instance().*entry.url, "from", "menu")});
  }
  void ShowChannel(const Entry&) { PresentCorvaneChannel(); }
  void WriteRequest(const Entry&) { ConfirmRequestMail(std::string(WebPageViewLogger::FROM_MENU_BTN)); }
  void ChooseFavorite(const Entry&) {
    PresentFavoriteModal({[](bool isChanged) {
      if (isChanged) UserPrefs::SaveFavoriteCardUqId("");
    }});
  }
  void BuyStarPieces(const Entry&) { PresentModalPurchaseController({}); }
  // MoveToContent has called ConnectPvP before the flow, and it is called again at the end
  // whatever the outcome, as the flag is ignored. EnlargeBox does the same.
  void RecoverStamina(const Entry&) {
    Flows::Start(StaminaRecoveryFlow{StaminaRecoveryReason::UNKNOWN, [](bool) { ConnectPvP(); }});
  }
  void EnlargeBox(const Entry&) {
    Flows::Start(AddMaxBoxSlotFlow{[](bool) { ConnectPvP(); }});
  }
  // Only a completed deletion leads to the title; otherwise the player is still in the menu. The
  // callback captures nothing, so it does not depend on this controller being alive.
  void DeleteUser(const Entry&) {
    PresentUserDelete({[](bool isDeleted) {
      if (isDeleted) BackToTitle(TabContent::PVP_BATTLE);
    }});
  }
  void LeaveForTitle(const Entry&) { BackToTitle(TabContent::MENU); }

  Handle<MenuTopCanvas> canvas_;
  std::optional<float> scrollHistory_;
  bool hasPassedChecks_ = false;
};

// The order of the rows has no effect, since buttons are found by name and handlers by content.
// The table is static, so the span stays valid after the return. The names for the log are sent
// exactly as written, so a change to one, even to the space in "Expansion_of_piece box", would
// start a separate count.
std::span<const MenuTopViewController::Entry> MenuTopViewController::Entries() {
  using Menu = MenuTopViewController;
  using Data = StaticData;
  static constexpr Entry ENTRIES[] = {
      {"playerinfo", USER_INFO, &Menu::OpenScreen},
      {"data", WEBVIEW_CHANGE_DEVICE_MENU, &Menu::ChangeDevice, "", &Data::ChangeDeviceMenuURL},
      {"friendlist", FRIEND_LIST, &Menu::OpenScreen},
      {"friendagree", FRIEND_REQUEST_LIST, &Menu::OpenScreen},
      {"friendrequest", FRIEND_APPLY, &Menu::OpenScreen},
      {"friendsearch", FRIEND_SEARCH, &Menu::SearchFriend},
      {"reference", REFERENCE, &Menu::OpenScreen},
      {"favorite", FAVORITE, &Menu::ChooseFavorite},
      {"qr", QR_CODE, &Menu::OpenScreen},
      {"introduce", WEBVIEW_INTRODUCE_CAMPAIGN, &Menu::OpenPage, "Refer_a_Friend", &Data::FriendIncentiveURL},
      {"starpiece", PURCHASE_STAR_PIECE, &Menu::BuyStarPieces, "Purchase_Star_Piece"},
      {"recovery", RECOVERY_STAMINA, &Menu::RecoverStamina, "Recovery_of_energy"},
      {"addbox", ADD_MAX_BOX_SLOT, &Menu::EnlargeBox, "Expansion_of_piece box"},
      {"message", MESSAGE_HISTORY, &Menu::OpenScreen},
      {"giftbox", GIFTBOX, &Menu::OpenScreen},
      {"news", WEBVIEW_NEWS, &Menu::OpenNews, "News"},
      {"corvanech", WEBVIEW_CORVANE_CHANNEL, &Menu::ShowChannel, "Reversal_CH"},
      {"inquiry", CONTACT, &Menu::Contact, "", &Data::ContactURL},
      {"request", REQUEST, &Menu::WriteRequest},
      {"web", WEB_SITE, &Menu::OpenBrowser, "Official_Website", &Data::WebsiteURL},
      {"x", TWITTER, &Menu::OpenBrowser, "Official_Twitter", &Data::TwitterURL},
      {"line", LINE, &Menu::OpenBrowser, "Official_LINE", &Data::LineURL},
      {"dalvenor", DALVENOR, &Menu::OpenBrowser, "Distributed_on_Dalvenor", &Data::DalvenorURL},
      {"help", WEBVIEW_HELP, &Menu::OpenPage, "Help", &Data::HelpURL},
      {"delete", USER_DELETE, &Menu::DeleteUser},
      {"rule", WEBVIEW_RULE, &Menu::OpenPage, "", &Data::RuleURL},
      {"privacypolicy", WEBVIEW_PRIVACY_POLICY, &Menu::OpenPage, "", &Data::PrivacyPolicyURL},
      {"guide", WEBVIEW_LAW, &Menu::OpenPage, "", &Data::LawURL},
      {"copyright", WEBVIEW_COPYRIGHTS, &Menu::OpenPage, "", &Data::CopyrightsURL},
      {"title", TITLE, &Menu::LeaveForTitle},
  };
  return ENTRIES;
}

}  // namespace

ScreenPtr MakeMenuTop(DisplayObjectContainer& container) {
  return std::make_shared<MenuTopViewController>(container);
}

}  // namespace game
