// The screen of a web page, and what it does when the page asks.
#include "game/screens/web/web.h"

#include "engine/base/text.h"
#include "engine/device/platform.h"
#include "engine/net/loopback.h"
#include "engine/run/container.h"
#include "game/base/crash_report.h"
#include "game/base/device/mail.h"
#include "game/base/loggers.h"
#include "game/base/text/url_utils.h"
#include "game/base/view/device_type.h"
#include "game/definitions/app/screens/web.h"
#include "game/definitions/cards/master_registries.h"
#include "game/screens/web/page_messages.h"
#include "game/screens/web/web_panel.h"
#include "game/services/app/application.h"
#include "game/services/app/application_lock.h"
#include "game/services/app/hard_key_input_service.h"
#include "game/services/app/user_prefs.h"
#include "game/services/assets/audio_utils.h"
#include "game/services/data/device_links.h"
#include "game/services/data/static_data.h"
#include "game/services/data/user_manager.h"
#include "game/services/sdk/device_bridges.h"
#include "game/services/server/api_cache.h"
#include "game/services/server/api_clock.h"
#include "game/services/server/api_status.h"
#include "game/services/server/endpoints.h"
#include "game/services/server/server_client.h"
#include "game/ui/alerts/alerts_factory.h"
#include "game/ui/frame/app_events.h"
#include "game/ui/frame/app_view_controller.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/notices.h"
#include "game/ui/frame/screen_operations.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/menus/details.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

constexpr const char* ERROR_TITLE = "エラー";

// Read from the user manager at each call instead of being kept here, because RenewSession can
// replace the session while a page is open.
const std::string& Session() {
  return UserManager::Instance().Session.Session;
}

// Runs one web page inside the game. Enter builds the panel, slides it in and calls ShowWebView;
// from then on the page drives the controller with messages, which OnCallFromJS looks up in
// Commands. Handlers that show something of the game's own hide the page first and hand over
// ShowingPage or ThenShowPage as the way back. Close gives the result to the opener's callback,
// and RemoveWebView, called from Disappear and Destroy, undoes what Enter built.
class WebViewController : public AppViewController {
 public:
  // The base class is constructed first, so page.content is read before page is moved from.
  // openedUrl_ copies from page_, which is why page_ must stay declared ahead of it.
  WebViewController(DisplayObjectContainer& container, WebViewScreen page)
      : AppViewController(container, page.content == game::Content::UNKNOWN ? game::Content::WEBVIEW : page.content),
        page_(std::move(page)),
        openedUrl_(page_.url) {}

  // The PvP connection is dropped here and taken up again in RemoveWebView. hasMuted_ records that
  // this screen muted the music, so that Destroy doesn't turn on music that somebody else had
  // muted.
  void Appear(bool animated, game::Content::Name destination, const NavigationOptions& options) override {
    AppViewController::Appear(animated, destination, options);
    if (options.MuteBGM) AudioUtils::MuteBGM(hasMuted_ = true);
    DisconnectPvP();
    WebViewEvents::Publish(true);
  }

  void Disappear(bool animated) override {
    AppViewController::Disappear(animated);
    RemoveWebView();
  }

  // The panel goes before the base class is torn down. The music returns here and not in
  // Disappear.
  void Destroy() override {
    RemoveWebView();
    if (hasMuted_) AudioUtils::MuteBGM(false);
    AppViewController::Destroy();
  }

 private:
  using Message = const PageMessage&;
  // One entry of the table in Commands. A message runs the entry whose name equals its command,
  // provided that Find returns something for each name in required; run may then read those
  // without a test.
  struct Command {
    std::string_view name;
    std::vector<std::string_view> required;
    std::function<void(WebViewController&, Message)> run;
  };
  static const std::vector<Command>& Commands();

  // --- The panel

  Task<> Enter() override {
    shield_ = View().AddChild(std::make_shared<BackgroundView>(0.0f));
    // These callbacks capture this and are held by the panel and its host, so each is wrapped in
    // WhileAlive.
    panel_ = View().AddChild(std::make_shared<WebView>(
        WebView::Callbacks{WhileAlive([this] { Reload(); }), WhileAlive([this] { Close(); }),
                           WhileAlive([this](const std::string& text) { OnCallFromJS(text); }),
                           WhileAlive([this](const std::string& error) { OnWebViewError(error); })}));
    // Nothing is loaded yet that could be reloaded. SetBusy enables the button later, when the
    // indicator ends.
    panel_->SetReloadButtonEnabled(false);
    // Only the hiding is done here. The page comes back through the alert's own callback, such as
    // ThenShowPage, so an alert without one leaves it hidden.
    alerts_ = CanvasAlert::OnAlertEvent([this](bool isAppear) {
      if (isAppear) HidePage();  // it would cover the alert
    });
    // Registered while the lock may still be held: a press before Unlock only registers the key
    // again.
    AwaitBackKey();
    ApplicationLock::Unlock();
    co_await panel_->SlideToTop();
    // MoveTo opens the news with a content and no address, so the address is fetched here, after
    // the slide. On failure nothing is loaded, and the alert leads to Close.
    if (Content == game::Content::WEBVIEW_NEWS) {
      try {
        page_.url = co_await OpenNews();
      } catch (const APIErrorException& failure) {
        ShowAPIError(failure.APIError, false, [this] { Close(); });
        co_return;
      }
    }
    ShowWebView();
  }

  // Does nothing before Enter has made the shield. The back key and the alert events are given up
  // first, so that neither acts on a panel that is being ended, and SetBusy comes while the panel
  // is still there for its button.
  void RemoveWebView() {
    if (!shield_) return;
    backKey_ = {};
    alerts_ = {};
    SetBusy(false);
    EndView(panel_);
    EndView(shield_);
    WebViewEvents::Publish(false);
    ConnectPvP();
  }

  // A registration serves for one press. While the application is locked or an alert is up, the
  // press is spent without effect and the key is registered anew; otherwise it closes the screen.
  void AwaitBackKey() {
    backKey_ = HardKeyInputService::RegisterOneShot(
        [this] { ApplicationLock::IsLocked() || CanvasAlert::IsActive() ? AwaitBackKey() : Close(); });
  }

  // Loads page_.url from the start, for the first page as well as after page_.url or the account's
  // links have changed. The indicator stays on until the page sends "hideIndicator" or something
  // calls HidePage.
  void ShowWebView() {
    if (!panel_) return;
    SetBusy(true);
    const bool isOurs = ServerClient::IsOurPage(page_.url);
    // The session is put only into requests for our own pages; for others the address stays as it
    // is and the session is empty.
    const std::string url = isOurs ? Secured(page_.url) : page_.url, session = isOurs ? Session() : "";
    if (isOurs) TopInfoAPICache().Clear();  // to read it may be a mission, which the home counts
    const bool isDevelopment = ServerClient::Env().Mode() == AppMode::DEVELOPMENT;
    // The two pages for changing the device are shown opaque, the others transparent: Show takes
    // !isTransfer as isTransparent.
    const bool isTransfer =
        Content == game::Content::WEBVIEW_CHANGE_DEVICE_MENU || Content == game::Content::WEBVIEW_CHANGE_DEVICE_TITLE;
    panel_->Show(UrlUtils::BuildRequestUrl(url, {session, page_.hash, EngineUtils::IsIPhone(), isDevelopment}),
                 !isTransfer);
  }

  // Ties the reload button to the indicator, so that the player can't start a second load during
  // the first.
  void SetBusy(bool isBusy) {
    isBusy ? ApplicationLock::ShowIndicator() : ApplicationLock::HideIndicator();
    if (panel_) panel_->SetReloadButtonEnabled(!isBusy);
  }

  // Ends the indicator too. Who wants it over the hidden page must call SetBusy(true) afterwards,
  // as Reload and Link do.
  void HidePage() {
    SetBusy(false);
    if (panel_) panel_->SetHidden(true);
  }

  // Does nothing while an alert is up. With two alerts in a row, the callback of the first may
  // leave the page hidden and that of the second brings it back.
  void ShowPage() {
    if (panel_ && !CanvasAlert::IsActive()) panel_->SetHidden(false);
  }

  std::function<void()> ShowingPage() {
    return WhileAlive([this] { ShowPage(); });
  }
  // The answer is ignored: whichever button ends the alert, the page returns. ThenClose does the
  // same with Close.
  CanvasAlert::Callback ThenShowPage() {
    return WhileAlive([this](const CanvasAlert&, int) { ShowPage(); });
  }
  CanvasAlert::Callback ThenClose() {
    return WhileAlive([this](const CanvasAlert&, int) { Close(); });
  }

  void Evaluate(const std::string& script) {
    if (panel_) panel_->EvaluateJS(script);
  }

  // The order matters, because HidePage switches the indicator off. The script runs in the page
  // already loaded; that page shows itself again with "hideIndicator".
  void Reload() {
    HidePage();
    SetBusy(true);
    Evaluate("reload()");
  }

  // The callback is taken out of page_ before it is called. A second Close, say from the back key
  // just after the button, finds none and does nothing, and the call no longer depends on page_ if
  // it ends this screen.
  void Close(std::string result = {}, std::map<std::string, std::string> values = {}) {
    if (const auto closed = std::exchange(page_.closed, nullptr)) closed({std::move(result), std::move(values)});
  }

  void OnWebViewError(const std::string& error) {
    // Keeps parameters out of the report: "a/b?c=1" becomes "a/b". Without a '?' find returns
    // npos, and substr then gives the whole text.
    const auto withoutQuery = [](const std::string& text) { return text.substr(0, text.find('?')); };
    CrashReportHelper::LogException(
        std::runtime_error("A web page did not load: " + withoutQuery(error) + " at " + withoutQuery(page_.url)));
    AlertsFactory::CreateNotFoundWebPage(Title.value_or(""), ThenClose());
  }

  // --- What pages ask for

  void OnCallFromJS(const std::string& text) {
    const std::optional<PageMessage> message = PageMessage::Parse(text);
    if (!message) return;
    // Logged before the lookup, so a share counts even when its command is unknown or lacks a
    // parameter.
    LogShare(*message);
    const auto command = std::ranges::find(Commands(), message->command, &Command::name);
    // Names outside the table have a meaning only on three kinds of page, and elsewhere they are
    // ignored. The table comes first, so "close" works on those three like anywhere else.
    if (command == Commands().end()) {
      if (Content == game::Content::WEBVIEW_PROBLEM_REPORT) Run(ReportProblem(*message), OnFailure::STAY);
      if (Content == game::Content::WEBVIEW_CHANGE_DEVICE_MENU) ChangeLink(*message);
      if (Content == game::Content::WEBVIEW_CHANGE_DEVICE_TITLE) CloseWithChoice(*message);
      return;
    }
    // A message that lacks a required parameter is dropped without a word to the page, for example
    // "moveTo" without "page".
    if (std::ranges::all_of(command->required, [&](std::string_view name) { return message->Find(name) != nullptr; }))
      command->run(*this, *message);
  }

  // Goes by the "type" parameter, not by the command. Without one, Value gives an empty text,
  // which matches none of the three.
  static void LogShare(Message message) {
    const std::string type = Value(message, "type");
    if (type == "friendIntroduce") WebPageViewLogger::SendFriendInviteLog(message.command);
    if (type == "customBattle") WebPageViewLogger::SendCustomBattleShareLog(message.command);
    if (type == "customBattleShareHashTag") WebPageViewLogger::SendCustomBattleSNSLog("tweet");
  }

  // A missing parameter and an empty one look the same here. Where the difference counts, use
  // Find, as "selectPack" does.
  static std::string Value(Message message, std::string_view name) {
    const std::string* value = message.Find(name);
    return value ? *value : "";
  }

  // The parameter, which is logged as where the player went.
  static std::string Visited(Message message, std::string_view name) {
    const std::string* from = message.Find("callFrom");
    std::string target = Value(message, name);
    if (!target.empty())
      WebPageViewLogger::SendIfPossible(from ? std::optional<std::string_view>(*from) : std::nullopt, target);
    return target;
  }

  // Tried in this order: a character's details open over the page, then the opener's hook may take
  // the move, and what is left goes to the main scene. "news" closes this page and opens a new
  // one, "twitter" jumps without closing, and other names close first and then jump.
  void MoveTo(const std::string& page) {
    if (Contains(page, "charaDetail")) return PresentCharaDetail(page);
    if (page_.moveToContentHook && page_.moveToContentHook(page)) return Close();
    // Fetched before Close, whose callback may end this screen, and used after it.
    DisplayObjectContainer& layer = Container();
    if (page != "twitter") Close();
    if (page != "news") return MainSceneHelper::JumpToContent(layer, page);
    PresentModalWebViewController(layer, {.content = game::Content::WEBVIEW_NEWS});
  }

  void PresentCharaDetail(const std::string& page) {
    const std::vector<std::string> pieces = Split(page, "/");
    // "charaDetail/12" splits into two pieces, and "12" must be a known card. "charaDetail" alone
    // gives one piece and "a/charaDetail/12" three; both end in the alert. The count is tested
    // first because pieces[1] needs it.
    if (pieces.size() != 2 || !Application::Services().Resolve<MasterRegistries>()->Cards.Contains(pieces[1])) {
      Alert::Create(ERROR_TITLE, "指定の画面には移動できません\n" + page, ThenShowPage());
      return;
    }
    HidePage();
    Flows::Start(ReferenceCardDetailFlow{pieces[1], ShowingPage()});
  }

  void PresentMovie(const std::string& url, bool showsControls) {
    HidePage();
    Flows::Start(MovieFlow{url, showsControls, ShowingPage()});
  }

  // The address comes from the page's message, so it has to pass a check against the film folder
  // and the two domains of the settings before it plays. PresentEventMovie takes its address from
  // the static data and skips that check.
  void PresentMissionMovie(const std::string& url) {
    const ServerSettings& settings = ServerClient::Settings();
    if (UrlUtils::ValidateKestrovaURL(url, {settings.FilmFolder, {settings.Env.Domain, settings.CommunityDomain}}))
      return PresentMovie(url, false);
    Alert::Create(std::nullopt, "無効なURLです。", ThenShowPage());
  }

  // Unlike a mission's movie, this one is played with controls, and some devices are refused it.
  void PresentEventMovie() {
    const EventMovieSetting& movie = StaticData::Instance().EventMovie;
    if (!movie.IsDenyDevice) return PresentMovie(movie.URL, true);
    Alert::Create(std::nullopt, "お使いの端末では動画を再生できません。", ThenShowPage());
  }

  void PresentSkinDetail(Message message) {
    HidePage();
    Flows::Start(ProfileCardItemDetailFlow{Value(message, "category"), Value(message, "itemId"), ShowingPage()});
  }

  // Replaces page_.url, so ShowWebView decides anew whether the page is ours. The portal's address
  // depends on the server's time, not on the device's clock. Without settings the message has no
  // effect.
  void ShowPortal() {
    const auto& settings = StaticData::Instance().CollaboSettings;
    if (!settings) return;
    page_.url = settings->GetPortalURL(APIClock::Now());
    ShowWebView();
  }

  // ask creates the alert and open starts the mail, so the three mail commands share this code.
  // callFrom is copied into the callback because the message is gone by the time the player
  // answers. The page returns after either answer.
  void ConfirmMail(Message message, Alert& (*ask)(CanvasAlert::Callback),
                   void (*open)(std::uint64_t, std::string_view)) {
    ask(WhileAlive([this, open, callFrom = Value(message, "callFrom")](const CanvasAlert& alert, int) {
      if (alert.IsSelectPositive()) open(UserPrefs::UserId(), callFrom);
      ShowPage();
    }));
  }

  // Reports a problem of the battle that the page's context names. Any other message closes the page.
  Task<> ReportProblem(PageMessage message) {
    // The message is a parameter by value and so lives as long as the coroutine. problemId points
    // into it and is still needed once the caller's own message is gone.
    const std::string* problemId = message.Find("problemId");
    if (message.command != "problemReport" || !problemId) co_return Close();
    HidePage();
    // Held until the coroutine returns, by success or by failure.
    const InputLock lock;
    try {
      co_await Endpoints::PvPBattleProblemReportAPI(page_.context["pvp_battle_no"].Value(), *problemId).SendAsync();
    } catch (const APIErrorException& failure) {
      co_return ShowAPIError(failure.APIError, false, [this] { Close(); });
    }
    // The opener gets "yes" only when the player has answered this alert.
    AlertsFactory::CreateProblemReportSuccess(WhileAlive([this](auto&&...) { Close("yes"); }));
  }

  // --- The account's links with other providers, by which it moves to another device

  // A page that the player has reached by a link out of ours, or that another page has named, must not link his account
  // to somebody else's.
  bool IsPageAsOpened() const {
    // Compares with openedUrl_ and not with page_.url, which ShowPortal, RenewSession and the news
    // replace.
    return panel_ && UrlUtils::IsRequiredSession(panel_->LoadedUrl(), std::array{openedUrl_});
  }

  // The opener receives the page's parameters together with the command under "_changeDevice_".
  // That entry is set last, so it wins over a parameter of the same name.
  void CloseWithChoice(Message message) {
    if (!IsPageAsOpened()) return;
    std::map<std::string, std::string> values(message.parameters.begin(), message.parameters.end());
    values["_changeDevice_"] = message.command;
    Close({}, std::move(values));
  }

  // The command is a prefix with the provider's name behind it: "changeDeviceConnectLine" calls
  // Link with LINE, "changeDeviceDisconnectApple" calls Unlink with APPLE. Another text matches
  // nothing and is ignored. The token is optional, and only Link gets one.
  void ChangeLink(Message message) {
    constexpr std::pair<std::string_view, ChangeDeviceType> PROVIDERS[] = {{"Line", ChangeDeviceType::LINE},
                                                                           {"Twitter", ChangeDeviceType::TWITTER},
                                                                           {"Apple", ChangeDeviceType::APPLE},
                                                                           {"Google", ChangeDeviceType::GOOGLE}};
    if (!IsPageAsOpened()) return;
    for (const auto& [name, type] : PROVIDERS) {
      if (message.command == "changeDeviceConnect" + std::string(name)) {
        const std::string* token = message.Find("idToken");
        Run(Link(type, token ? std::optional(*token) : std::nullopt), OnFailure::STAY);
      } else if (message.command == "changeDeviceDisconnect" + std::string(name)) {
        Run(Unlink(type), OnFailure::STAY);
      }
    }
  }

  // The page is hidden meanwhile, and is there again in any case.
  Task<> Link(ChangeDeviceType type, std::optional<std::string> token) {
    std::optional<DeviceLink> link;
    // The first try forces nothing. A refusal that the player can overrule sets exactly one flag
    // for the next try, after he has agreed. If a login is required, the second try has
    // forceLogout; if that one fails because the link exists already, the third has forceUpdate
    // alone, since both flags are set afresh each time.
    for (bool forceLogout = false, forceUpdate = false; !link;) {
      HidePage();
      SetBusy(true);
      // Carried out of the handler because C++ allows no co_await inside a catch block, and the
      // alerts below are awaited.
      std::optional<APIError> failure;
      try {
        link = co_await ChangeDeviceLinkService::Link(type, token, forceLogout, forceUpdate);
      } catch (const APIErrorException& error) {
        failure = error.APIError;
      }
      SetBusy(false);
      if (!failure) break;
      forceLogout = APIStatusHelper::IsChangeDeviceTypeLoginRequired(type, failure->Status);
      forceUpdate = !forceLogout && APIStatusHelper::IsDeviceLinkedAlready(type, failure->Status);
      // A failure that no flag can overcome is told to the player, and the page returns as it was.
      if (!forceLogout && !forceUpdate) {
        co_await TellAPIError(*failure);
        co_return ShowPage();
      }
      Task<int> asking = (forceLogout ? AlertsFactory::CreateConfirmDeviceLink(type, nullptr)
                                      : AlertsFactory::CreateCantDeviceLinkForAlready(type))
                             .WaitUntilSelected();
      // Any answer but the positive one gives up, with the account's links unchanged by this last
      // try.
      if (const int answer = co_await asking; answer != AlertIndex::POSITIVE) co_return ShowPage();
    }
    co_await AlertsFactory::CreateDeviceLinkCompleted(type).WaitUntilSelected();
    UserManager::Instance().ChangeTutorialStatus(link->TutorialStatus);
    for (const ResultMessageModel& message : link->ResultMessageList.GetMessageList(ResultMessageType::SNS_LINK)) {
      co_await Tell(message.Title, message.Text);
    }
    // Loaded again and not merely shown, so that the page is built with the new link. ShowPage
    // serves where nothing has changed.
    ShowWebView();
  }

  // Asks before the request, where Link asks only after a refusal, and tries once. As there,
  // success loads the page again, while a refusal or a failure shows the old one.
  Task<> Unlink(ChangeDeviceType type) {
    HidePage();
    if (const int answer = co_await AlertsFactory::CreateConfirmDeviceUnlink(type).WaitUntilSelected();
        answer != AlertIndex::POSITIVE)
      co_return ShowPage();
    SetBusy(true);
    std::optional<APIError> failure;
    try {
      co_await ChangeDeviceLinkService::Unlink(type);
    } catch (const APIErrorException& error) {
      failure = error.APIError;
    }
    SetBusy(false);
    if (failure) {
      co_await TellAPIError(*failure);
      co_return ShowPage();
    }
    co_await AlertsFactory::CreateDeviceUnlinkCompleted(type).WaitUntilSelected();
    ShowWebView();
  }

  // --- The session

  // Not to a page that the player has reached by a link out of ours.
  void TellSession(std::string_view function, std::optional<std::string> url = std::nullopt) {
    // Both addresses must be ours: page_.url is what the game asked for, LoadedUrl what the panel
    // holds now.
    if (!panel_ || !ServerClient::IsOurPage(page_.url) || !ServerClient::IsOurPage(panel_->LoadedUrl())) return;
    // The page's function gets the host, the session and, for "updateSession", the address as a
    // third argument.
    std::vector arguments{ServerClient::Env().API().Host, Session()};
    if (url) arguments.push_back(*url);
    Evaluate(ConvertJSFunc(function, arguments, '"'));
  }

  // Answers "session", with keepsPage false, and "updateSession", with true. An expired session is
  // renewed; for any other status the panel is ended and the alert leads to Close.
  void OnSessionStatus(Message message, bool keepsPage) {
    const std::string status = Value(message, "status");
    if (keepsPage) HidePage();
    if (APIStatusHelper::ConvertStatus(status) == APIStatus::ERRORS_SESSION_EXPIRED)
      return Run(RenewSession(Value(message, "callbackurl"), keepsPage), OnFailure::STAY);
    ApplicationLock::Unlock();
    EndView(panel_);
    Alert::Create(ERROR_TITLE, "ページを表示できません。\n\n[" + status + "]", ThenClose());
  }

  // The text is taken by value because it is used after the wait. With keepsPage the page stays
  // loaded, with what the player has entered, and learns the new session by a script. Otherwise
  // the address from the message is loaded, and ShowWebView puts the new session into the request.
  Task<> RenewSession(std::string url, bool keepsPage) {
    const InputLock lock;
    co_await UserManager::Instance().RetrieveNewSession();
    if (keepsPage) {
      ShowPage();
      TellSession("updateSession", url);
    } else {
      page_.url = url;
      ShowWebView();
    }
  }

  // Changes during the screen's life: url follows the page to load, and closed is emptied by the
  // first Close.
  WebViewScreen page_;
  const std::string openedUrl_;             // by the game itself
  std::shared_ptr<BackgroundView> shield_;  // keeps touches from the screen below while the panel slides
  std::shared_ptr<WebView> panel_;
  Subscription backKey_, alerts_;
  bool hasMuted_ = false;
};

// The table is built at the first call and shared by later controllers, so its entries capture no
// controller and get it as an argument.
const std::vector<WebViewController::Command>& WebViewController::Commands() {
  using Screen = WebViewController&;
  // The opener learns from the result which command closed the page.
  const auto closeWithName = [](Screen s, Message m) { s.Close(m.command); };
  // Makes an entry for one share service; Visited also logs the address.
  const auto share = [](void (*send)(std::string_view, std::string_view)) {
    return [send](Screen, Message m) { send(Value(m, "msg"), Visited(m, "url")); };
  };
  const auto mail = [](Alert& (*ask)(CanvasAlert::Callback), void (*open)(std::uint64_t, std::string_view)) {
    return [ask, open](Screen s, Message m) { s.ConfirmMail(m, ask, open); };
  };
  // "hideIndicator" is how a page reports that it is ready: the indicator ends, the page appears
  // and then gets the session. "selectPack" with the pack 7 closes with "selectPack=7", without a
  // pack with an empty result.
  static const std::vector<Command> commands{
      {CollaboSettings::PORTAL_FROM_WEBVIEW, {}, [](Screen s, Message) { s.ShowPortal(); }},
      {"hideIndicator", {}, [](Screen s, Message) { s.SetBusy(false), s.ShowPage(), s.TellSession("setSession"); }},
      {"close", {}, [](Screen s, Message) { s.Close(); }},
      {"challengeGuidePanel", {}, closeWithName},
      {WebViewLink::GLORY_MODE_SKILL_BADGE, {}, closeWithName},
      {"selectPack", {}, [](Screen s, Message m) { s.Close(m.Find("pack") ? "selectPack=" + Value(m, "pack") : ""); }},
      {"moveTo", {"page"}, [](Screen s, Message m) { s.MoveTo(Visited(m, "page")); }},
      {"royalBattleSkillBadge", {}, [](Screen s, Message m) { s.MoveTo(m.command); }},
      {"getPlayerID",
       {"callback"},
       [](Screen s, Message m) {
         // The page names the function to be called with the answer, here and in "getContext".
         s.Evaluate(ConvertJSFunc(Value(m, "callback"), {UserManager::Instance().User().DisplayUserUqId()}));
       }},
      {"getContext",
       {"callback"},
       [](Screen s, Message m) { s.Evaluate(ConvertJSFuncByJSON(Value(m, "callback"), s.page_.context)); }},
      {"session", {"status", "callbackurl"}, [](Screen s, Message m) { s.OnSessionStatus(m, false); }},
      {"updateSession", {"status", "callbackurl"}, [](Screen s, Message m) { s.OnSessionStatus(m, true); }},
      {"retriveData", {}, [](Screen, Message) { UserManager::Instance().RetrieveUserData(); }},
      {"copy",
       {"msg"},
       [](Screen s, Message m) {
         // The alert hides the page by way of alerts_, hence the callback that shows it again.
         ClipboardPlugin::Copy(Value(m, "msg")), AlertsFactory::CreateClipboardCopy(s.ThenShowPage());
       }},
      {"mail", {"title", "msg"}, [](Screen, Message m) { Mail::Open(Value(m, "title"), Value(m, "msg")); }},
      {"contact", {}, mail(AlertsFactory::CreateConfirmMailApp, Mail::OpenContact)},
      {"request", {}, mail(AlertsFactory::CreateConfirmMailAppForRequest, Mail::OpenRequest)},
      {"realEventContact", {}, mail(AlertsFactory::CreateConfirmMailApp, Mail::OpenRealEventContact)},
      {"twitter", {"url", "msg"}, share(ShareService::ShareTwitter)},
      {"line", {"url", "msg"}, share(ShareService::ShareLINE)},
      {"facebook", {"url", "msg"}, share(ShareService::ShareFacebook)},
      {"extbrowser",
       {"url"},
       [](Screen, Message m) { GamePlatform().device->OpenUrl(EscapeAddress(Visited(m, "url"))); }},
      {"missionMovie", {"url"}, [](Screen s, Message m) { s.PresentMissionMovie(Value(m, "url")); }},
      {"eventMovie", {}, [](Screen s, Message) { s.PresentEventMovie(); }},
      {"skinPartsDetial", {"category", "itemId"}, [](Screen s, Message m) { s.PresentSkinDetail(m); }},
  };
  return commands;
}

}  // namespace

// Ties WebViewScreen to its controller, which has no name outside this source.
void RegisterWebScreens() {
  Screens::Register<WebViewScreen>(Screens::Maker<WebViewController, WebViewScreen>);
}

}  // namespace game
