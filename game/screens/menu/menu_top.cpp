// The root of the menu tab: each entry leads to a screen, a web page, a flow of the shop or out of the program.
#include <algorithm>

#include "engine/device/platform.h"
#include "game/base/loggers.h"
#include "game/base/url_utils.h"
#include "game/screens/menu/menu.h"
#include "game/screens/menu/menu_top_canvas.h"
#include "game/services/app/application_lock.h"
#include "game/services/app/user_prefs.h"
#include "game/services/data/static_data.h"
#include "game/services/data/tutorial_flags.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/screen_operations.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/frame/template_copy.h"

namespace game {
namespace {

using enum Content;

constexpr std::pair<std::string_view, Content> ENTRIES[] = {
    {"playerinfo", USER_INFO},
    {"data", WEBVIEW_CHANGE_DEVICE_MENU},
    {"friendlist", FRIEND_LIST},
    {"friendagree", FRIEND_REQUEST_LIST},
    {"friendrequest", FRIEND_APPLY},
    {"reference", REFERENCE},
    {"favorite", FAVORITE},
    {"qr", QR_CODE},
    {"introduce", WEBVIEW_INTRODUCE_CAMPAIGN},
    {"starpiece", PURCHASE_STAR_PIECE},
    {"recovery", RECOVERY_STAMINA},
    {"addbox", ADD_MAX_BOX_SLOT},
    {"message", MESSAGE_HISTORY},
    {"giftbox", GIFTBOX},
    {"news", WEBVIEW_NEWS},
    {"corvanech", WEBVIEW_CORVANE_CHANNEL},
    {"inquiry", CONTACT},
    {"request", REQUEST},
    {"web", WEB_SITE},
    {"x", TWITTER},
    {"line", LINE},
    {"dalvenor", DALVENOR},
    {"help", WEBVIEW_HELP},
    {"delete", USER_DELETE},
    {"rule", WEBVIEW_RULE},
    {"privacypolicy", WEBVIEW_PRIVACY_POLICY},
    {"guide", WEBVIEW_LAW},
    {"copyright", WEBVIEW_COPYRIGHTS},
    {"title", TITLE},
};

// The entries whose taps are counted, and under which name.
constexpr std::pair<Content, std::string_view> LOG_LABELS[] = {
    {PURCHASE_STAR_PIECE, "Purchase_Star_Piece"},
    {RECOVERY_STAMINA, "Recovery_of_energy"},
    {ADD_MAX_BOX_SLOT, "Expansion_of_piece box"},
    {WEB_SITE, "Official_Website"},
    {TWITTER, "Official_Twitter"},
    {LINE, "Official_LINE"},
    {DALVENOR, "Distributed_on_Dalvenor"},
    {WEBVIEW_NEWS, "News"},
    {WEBVIEW_HELP, "Help"},
    {WEBVIEW_CORVANE_CHANNEL, "Reversal_CH"},
    {WEBVIEW_INTRODUCE_CAMPAIGN, "Refer_a_Friend"},
};

struct Page {
  Content entry;
  std::string StaticData::*url;
  bool isInBrowser = false;
};

constexpr Page PAGES[] = {
    {WEB_SITE, &StaticData::WebsiteURL, true},
    {TWITTER, &StaticData::TwitterURL, true},
    {LINE, &StaticData::LineURL, true},
    {DALVENOR, &StaticData::DalvenorURL, true},
    {WEBVIEW_HELP, &StaticData::HelpURL},
    {WEBVIEW_RULE, &StaticData::RuleURL},
    {WEBVIEW_LAW, &StaticData::LawURL},
    {WEBVIEW_PRIVACY_POLICY, &StaticData::PrivacyPolicyURL},
    {WEBVIEW_COPYRIGHTS, &StaticData::CopyrightsURL},
    {WEBVIEW_INTRODUCE_CAMPAIGN, &StaticData::FriendIncentiveURL},
};

void BackToTitle(TabContent tab) {
  if (MainScene* scene = MainScene::Instance()) scene->BackToTitle(tab, false);
}

class MenuTopViewController : public AppViewController {
 public:
  explicit MenuTopViewController(DisplayObjectContainer& container)
      : AppViewController(
            container, MENU_TOP, "メニュー",
            {.PreferredNavigationBarTitleIcon = NavigationBarTitleIcon::MENU, .ProfileHeaderHidden = false}) {}

  void Appear(bool animated, game::Content destination, const NavigationOptions& options) override {
    AppViewController::Appear(animated, destination, options);
    MainSceneHelper::MoveBackground(BackgroundLayer::Back2DStage);
    Run(Enter(destination == UNKNOWN ? MENU_TOP : destination), OnFailure::STAY);
  }

  void Disappear(bool animated) override {
    if (canvas_) scrollHistory_ = canvas_->ScrollY();
    AppViewController::Disappear(animated);
  }

  void Destroy() override {
    MainSceneHelper::MoveBackground(BackgroundLayer::BgLayer);
    AppViewController::Destroy();
  }

 private:
  Task<> Enter(game::Content destination) {
    ApplicationLock::Lock();
    if (!hasPassedChecks_) {
      Task<> assets = WaitFor(CheckAssetLastModified());
      co_await assets;
      Task<> news = WaitFor(CheckNews(destination == MENU_TOP));
      co_await news;
      Task<> bonus = WaitFor(CheckLoginBonus());
      co_await bonus;
      hasPassedChecks_ = true;
    }
    // Built for any destination: it is what the player finds when that is a modal, or does not open.
    Task<ObjectRef> loading = LoadTemplate({"canvas/menu_top", "MenuTopCanvas"});
    const ObjectRef view = co_await loading;
    Build(*view);
    ApplicationLock::Unlock();
    MoveToContent(destination);
  }

  void Build(SceneObject& view) {
    const MenuTopBannerListModel banners(StaticData::Instance().MenuTopBannerList);
    ShowCanvas(view, CameraHelper::Canvas_Camera_9());
    canvas_ = &view.AddComponent<MenuTopCanvas>();
    canvas_->Initialize(banners.GetCurrentBanners(TutorialFlagList::GUIDE_PROGRESS.GetValue()), ENTRIES,
                        WhileAlive([this](game::Content entry) { MoveToContent(entry); }),
                        WhileAlive([this](const MenuTopBannerModel& banner) { PresentBannerURL(banner); }));
    canvas_->ScrollTo(scrollHistory_);
  }

  void PresentBannerURL(const MenuTopBannerModel& banner) {
    if (banner.IsExtBrowser) return GamePlatform().device->OpenUrl(banner.Link);
    PresentModalWebViewController(*this, {.url = banner.Link});
  }

  void MoveToContent(game::Content entry) {
    ConnectPvP();
    for (const auto& [counted, label] : LOG_LABELS) {
      if (counted == entry) KPILogger::SendWithUserDetail("Menu", label);
    }
    const auto page = std::ranges::find(PAGES, entry, &Page::entry);
    if (page == std::end(PAGES)) return Open(entry);

    const std::string& url = StaticData::Instance().*page->url;
    if (page->isInBrowser) {
      WebPageViewLogger::SendIfPossible(WebPageViewLogger::FROM_MENU_BTN, url);
      GamePlatform().device->OpenUrl(url);
    } else {
      PresentModalWebViewController(*this, {.url = url});
    }
  }

  void Open(game::Content entry) {
    const StaticData& settings = StaticData::Instance();
    const auto reconnect = [](bool) { ConnectPvP(); };
    switch (entry) {
      case USER_INFO:
      case MESSAGE_HISTORY:
      case FRIEND_LIST:
      case FRIEND_REQUEST_LIST:
      case FRIEND_SEARCH:
      case FRIEND_APPLY:
      case REFERENCE:
      case QR_CODE:
      case GIFTBOX:
        Push(entry);
        break;
      case FAVORITE:
        PresentFavoriteModal({[](bool isChanged) {
          if (isChanged) UserPrefs::SaveFavoriteCardUqId("");
        }});
        break;
      case USER_DELETE:
        PresentUserDelete({[](bool isDeleted) {
          if (isDeleted) BackToTitle(TabContent::PVP_BATTLE);
        }});
        break;
      case PURCHASE_STAR_PIECE:
        PresentModalPurchaseController({});
        break;
      case RECOVERY_STAMINA:
        Flows::Start(StaminaRecoveryFlow{StaminaRecoveryReason::UNKNOWN, reconnect});
        break;
      case ADD_MAX_BOX_SLOT:
        Flows::Start(AddMaxBoxSlotFlow{reconnect});
        break;
      case CONTACT:
        PresentModalWebViewController(*this, {.url = UrlUtils::Add(settings.ContactURL, "from", "menu")});
        break;
      case WEBVIEW_NEWS:
        PresentModalWebViewController(*this, {.content = entry});
        break;
      case WEBVIEW_CHANGE_DEVICE_MENU:
        PresentModalWebViewController(*this, {.content = entry, .url = settings.ChangeDeviceMenuURL});
        break;
      case WEBVIEW_CORVANE_CHANNEL:
        PresentCorvaneChannel();
        break;
      case REQUEST:
        ConfirmRequestMail(std::string(WebPageViewLogger::FROM_MENU_BTN));
        break;
      case TITLE:
        BackToTitle(TabContent::MENU);
        break;
      default:
        break;
    }
  }

  Handle<MenuTopCanvas> canvas_;
  std::optional<float> scrollHistory_;
  bool hasPassedChecks_ = false;
};

}  // namespace

ScreenPtr MakeMenuTop(DisplayObjectContainer& container) {
  return std::make_shared<MenuTopViewController>(container);
}

}  // namespace game
