// One colosseum: its rewards, its challenges and, in a tag colosseum, the cards that the partners lend each other.
//
// Its three answers are kept for a minute. Whatever may have changed them drops them all.
#include "game/screens/colosseum/colosseum.h"

#include "game/base/time/date_time_utils.h"
#include "game/base/view/layout_utils.h"
#include "game/definitions/app/screens/colosseum.h"
#include "game/definitions/app/screens/modes.h"
#include "game/definitions/app/screens/web.h"
#include "game/definitions/decks/deck_definition.h"
#include "game/models/selection/battle_area_helper.h"
#include "game/screens/colosseum/challenge_view.h"
#include "game/screens/colosseum/partner_views.h"
#include "game/screens/colosseum/rental_view.h"
#include "game/screens/colosseum/requests.h"
#include "game/screens/colosseum/reward_view.h"
#include "game/screens/colosseum/screens.h"
#include "game/services/app/application_lock.h"
#include "game/services/data/paying.h"
#include "game/services/data/read_caches.h"
#include "game/services/data/selection_requests.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/api_cache.h"
#include "game/services/server/api_clock.h"
#include "game/services/server/endpoints.h"
#include "game/ui/alerts/battle_alerts.h"
#include "game/ui/alerts/tournament_alerts.h"
#include "game/ui/chrome/navigation_bar.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/mode_screens.h"
#include "game/ui/frame/pvp_ready_helper.h"
#include "game/ui/frame/screen_operations.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/menus/details.h"
#include "game/ui/menus/hint_panels.h"
#include "game/ui/menus/result_messages_controller.h"
#include "game/ui/selection/battle_clip.h"
#include "game/ui/selection/battle_detail_screen.h"
#include "game/ui/selection/battle_plates.h"
#include "game/ui/thumbnails/thumbnail_alerts.h"
#include "game/ui/widgets/buttons/tab_view.h"
#include "game/ui/widgets/lists/scroll_view.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

struct ColosseumAnswer : ReadNow<ColosseumInfoModel> {
  explicit ColosseumAnswer(const JsonNode& data) : ReadNow(data) {
    // RetrieveInfo takes area_ from the answer, and nearly everything here reads area_. An answer
    // without one has to fail before it is cached.
    if (!BattleArea) throw std::invalid_argument("The answer is no colosseum.");
  }
};

// Enter fetches the info, tells the rule, loads the clips and adds the views; from then on
// ChangeTab is the way to every tab. It leaves the old tab and runs ShowTab, which asks for the
// answers, tells their messages and shows one of three views as detail_. Work that talks to the
// server runs inside Guarded, which decides after an error whether to reload, stay or leave. Since
// the work is made of coroutines, members such as tab_, rental_ and rentals_ may have changed
// after any co_await.
class ColosseumViewController : public AbstractBattleDetailViewController {
 public:
  ColosseumViewController(DisplayObjectContainer& container, std::shared_ptr<ColosseumAreaModel> area)
      : AbstractBattleDetailViewController(container, game::Content::PVP_COLOSSEUM, std::move(area)) {}

  void Appear(bool animated, game::Content::Name destination, const NavigationOptions& options) override {
    AbstractBattleDetailViewController::Appear(animated, destination, options);
    AddRightItems();
    readyEvents_ = PvPReadyHelper::OnPvPReadyEvent([this](bool isAppear) {
      // Only the end of the search matters, and only in a tag colosseum, where the partner may be
      // gone. Before the views exist there is no tab to reload.
      if (!isAppear && headerView_ && area_->IsTagBattle) Run(ReloadAfterSearch(), OnFailure::STAY);
    });
  }

  void Disappear(bool animated) override {
    // Unsubscribed first, so that no event starts a reload while the screen goes.
    readyEvents_ = nullptr;
    AbstractBattleDetailViewController::Disappear(animated);
    ColosseumAPICaches::UnsetAll(area_->Id);
  }

 private:
  // The values are the indices in the tab bar. RENTAL must stay last, because a colosseum without
  // partners simply has one tab fewer.
  enum Tab { REWARD, CHALLENGE, RENTAL };

  // --- Entering

  Task<> Enter() override { return Guarded(ShowArea(), false); }
  bool IsOfItsDay() const override { return true; }

  Task<> ShowArea() {
    // Comes first, since the rule, the hint and the views read info_ and the area_ it brings. The
    // bundles must likewise be loaded before AddViews makes clips out of them.
    co_await RetrieveInfo();
    if (area_->IsTagBattle) {
      co_await HintPanelFactory::PresentTutorialHintIfRequired(TutorialFlagList::HINT_TAG_COLOSSEUM);
    }
    PlayEventAudioIfRequired();
    co_await TellRule();
    co_await LoadSwfBundles(LinkageSWF::COLOSSEUM, LinkageSWF::TAG_CHALLENGE, LinkageSWF::COLOSSEUM_RENTAL,
                            LinkageSWF::BATTLE_COMMON);
    AddViews();
  }

  // Once for each colosseum that has one.
  Task<> TellRule() {
    // A special board is worth telling even when the rule for the deck is the normal one.
    const bool isNormal = area_->DeckRule->IsNormalRule() && !info_->IsSpecialBoard;
    if (isNormal || BattleRuleAlertCache::Exists(area_->Id)) co_return;
    const int button =
        co_await AlertsFactory::CreateBattleRule(*area_->DeckRule, info_->IsSpecialBoard, info_->RuleBannerURL)
            .WaitUntilSelected();
    // Stored whichever button he chose and before the web page opens, so leaving from that page
    // does not bring the alert back. The end of the colosseum is stored with it, by which old
    // entries are cleared out.
    BattleRuleAlertCache::ReadBattleRule(area_->Id, area_->ToTime);
    BattleRuleAlertCache::RemoveExpireBattleRule(APIClock::Now());
    if (button == AlertIndex::POSITIVE) {
      co_await ReadWebPage(game::Content::WEBVIEW, area_->DescriptionURL);
    }
  }

  void AddRightItems() {
    if (!HasNavigationBar()) return;
    std::vector<std::shared_ptr<NavigationBarRightItem>> items;
    if (!area_->DescriptionURL.empty()) {
      items.push_back(std::make_shared<NavigationBarRightItemDetail>(
          WhileAlive([this] { PresentDescription(area_->DescriptionURL); })));
    }
    if (area_->IsTagBattle) {
      items.push_back(std::make_shared<NavigationBarRightItemHint>(
          [] { HintPanelFactory::PresentTutorialHint(TutorialFlagList::HINT_TAG_COLOSSEUM); }));
    }
    GetNavigationBar()->SetRightItems(items);
  }

  // --- What the server knows

  Task<> RetrieveInfo() {
    const APICache cache = ColosseumInfoAPICache(area_->Id);
    if (cache.Required()) {
      // Cleared before asking, so a request that fails leaves no outdated answer behind.
      cache.Clear();
      const ColosseumAnswer asked = co_await AskForNews<ColosseumAnswer>(Endpoints::ColosseumInfoAPI(area_->Id));
      APICacheTable::Set(cache.Key(), {APIClock::LastServerTime(), std::make_shared<ColosseumAnswer>(asked)});
    }
    const auto answer = APICacheTable::CachedData<ColosseumAnswer>(cache.Key());
    // Compares pointers, not contents: the same object means that nothing was asked since the last
    // time. A new object goes on even if it says the same.
    if (answer == info_) co_return;
    // The challenges and rentals kept so far belong to the earlier info, so they are dropped and
    // asked for again when their tabs need them.
    ColosseumAPICaches::UnsetCallenge(area_->Id);
    ColosseumAPICaches::UnsetRental(area_->Id);
    info_ = answer;
    area_ = info_->BattleArea;
    UpdateBattleAreaModel();
  }

  Task<> RetrieveChallenge() {
    challenge_ = co_await ColosseumChallengeAPICache(area_->Id).RetrieveAsync<ReadNow<ColosseumChallengeInfoModel>>();
  }

  Task<> RetrieveRental() {
    // Without a partner there is nothing to ask for. This relies on info_ being current, which is
    // why ShowTab retrieves the info first.
    if (!info_->TagPartnerUser) {
      rental_ = nullptr;
      co_return;
    }
    rental_ = co_await ColosseumRentalInfoAPICache(area_->Id).RetrieveAsync<ReadNow<RentalInfoModel>>();
  }

  // Both pointers lead into the answers held by the members and end with them, so don't keep one
  // across a co_await. The two answers may differ in age, and each tab goes by its own.
  const UserModel* InfoPartner() const { return info_->TagPartnerUser ? &info_->TagPartnerUser->TagPartner : nullptr; }
  const UserModel* ChallengePartner() const { return challenge_->PartnerUser ? &*challenge_->PartnerUser : nullptr; }

  // What the player sees no longer holds.
  void Reload(Tab tab) {
    // Without this ChangeTab would show the kept answers again.
    ColosseumAPICaches::UnsetAll(area_->Id);
    ChangeTab(tab);
  }

  // Whoever has found no battle may have lost his partner meanwhile. He reads first why he has found none.
  Task<> ReloadAfterSearch() {
    do {
      // Waits a frame before the first look, so an alert that opens just after the event is still
      // noticed.
      co_await NextFrame();
    } while (MainSceneHelper::ExistedAlert());
    Reload(tab_);
  }

  // An error of the server leads out of the screen, or to what has changed meanwhile.
  Task<> Guarded(Task<> work, bool isReload) {
    const std::optional<APIError> error = co_await ErrorOf(std::move(work));
    if (!error) co_return;
    // Dropped before the alert, so that whatever is shown next is asked for anew.
    ColosseumAPICaches::UnsetAll(area_->Id);
    co_await ShowAPIErrorAsync(*error);
    using enum APIStatus;
    const APIStatus status = error->Status;
    const bool isOutdated = status == ERRORS_TAGCOLOSSEUM_NOTESTABLISHED ||
                            status == ERRORS_TAGCOLOSSEUM_NOSUCHRENTALCARD ||
                            status == ERRORS_TAGCOLOSSEUM_DISBANDFROMPARTNER;
    // The three outdated cases load the tab once more, marked as a reload. If that fails the same
    // way, isReload prevents a second round; ChangeTab has emptied detail_ by then, so the screen
    // is left instead. Other errors leave it too when nothing is shown or the connection failed.
    // An error while a tab is in view, such as a refused loan, just stays there.
    if (headerView_ && isOutdated && !isReload)
      ChangeTab(tab_, true);
    else if (status == WEB_EXCEPTION || !detail_)
      Pop();
  }

  // --- The tabs

  void AddViews() override {
    AbstractBattleDetailViewController::AddViews();
    const double now = APIClock::Now();
    if (const BattleScheduleModel* term = ScheduleNow())
      headerView_->UpdateBannerText(area_->ScheduleList->GetTermName(now), term->ToTime);
    // The tabs must exist before NavigateLink, as ChangeTab falls back to the rewards without
    // them. NavigateLink also opens the first tab: a link it doesn't know leads to tab_.
    if (info_->ExistsChallenge) AddTabs();
    NavigateLink(CurrentNavigationOptions.Tag);
  }

  void RemoveViews() override {
    // Goes before the rest, because it saves what has been seen and updates the mark on tabs_.
    LeaveTab();
    EndView(rewards_);
    EndView(challenges_);
    EndView(tabs_);
    RemoveFooter();
    AbstractBattleDetailViewController::RemoveViews();
  }

  void AddTabs() {
    const int count = area_->IsTagBattle ? 3 : 2;
    const auto clip = BattleClip(area_->IsTagBattle ? "TagColosseumTab" : "ColosseumTab", LinkageSWF::COLOSSEUM);
    // Brings a remembered tab into range: RENTAL is 2, and with two tabs min(2, 1) gives
    // CHALLENGE.
    tab_ = std::min(tab_, static_cast<Tab>(count - 1));
    tabs_ = std::make_shared<TabView>(clip, tab_, count,
                                      [this](TabView&, int index) { ChangeTab(static_cast<Tab>(index)); });
    View().AddChild(tabs_);
    tabs_->Layout(LayoutUtils::SCALE_X_EXCLUDE_TAB_NAV_BAR, GetContentRect().y, 0);
    MarkNewRentals();
  }

  // The partner wishes for something else, or lends something else, since the player looked.
  void MarkNewRentals() {
    if (!tabs_ || tabs_->NumberOfTab <= RENTAL) return;
    const auto& partner = info_->TagPartnerUser;
    // Each half compares a time from the server with the one saved when the player last looked.
    // The time of lending is saved in LeaveTab, that of the wishes in LendCards, so seeing one
    // does not clear the other.
    tabs_->UpdateNewAt(RENTAL, partner && (TagColosseumCache::RentalRequest().IsNew(partner->RentalRequestUpdateTime) ||
                                           TagColosseumCache::LendCards().IsNew(partner->RentalLendLatestUpdateTime)));
  }

  void NavigateLink(std::string_view link) {
    // Takes what follows the last slash, so "a/b/rental" gives "rental". Without a slash rfind
    // returns npos, and npos + 1 wraps to 0, which keeps the whole link.
    const std::string_view key = link.substr(link.rfind('/') + 1);
    if (key == "invited_list" && area_->IsTagBattle)
      Push(MakeTagSearchTop(Container(), info_->BattleArea), game::Content::TAG_COLOSSEUM_SEARCH_RECEIVE_LIST);
    else
      ChangeTab(key == "challenge" ? CHALLENGE : key == "rental" ? RENTAL : tab_);
  }

  void ChangeTab(Tab tab, bool isReload = false) {
    // Must run while the old tab is still in place, since it saves what that one showed.
    LeaveTab();
    // A tab that isn't offered becomes REWARD: any tab without a tab bar, or RENTAL when there are
    // only two.
    tab_ = tabs_ && tab < tabs_->NumberOfTab ? tab : REWARD;
    if (tabs_) tabs_->Update(tab_);
    Run(Guarded(ShowTab(), isReload), OnFailure::STAY);
  }

  // What the partner lends has been seen.
  void LeaveTab() {
    // Only a rental view that was really on screen counts as seen; a tab left while still loading
    // saves nothing.
    if (rentals_ && rental_ && rental_->Partner) {
      const TagPartnerUserModel& partner = *rental_->Partner;
      std::vector<std::string> seen;
      for (const RentalLendCardModel& lent : partner.CardInfo.LendCards) seen.push_back(lent.Card->UqId);
      TagColosseumCache::SaveRentalCards(seen, area_->TargetDeckKind);
      TagColosseumCache::LendCards().Save(partner.RentalLendLatestUpdateTime);
      MarkNewRentals();
    }
    // The rewards and challenges are only taken off the screen and kept for the next visit. The
    // rental view is ended and made anew each time.
    if (detail_) detail_->RemoveFromParent();
    detail_ = nullptr;
    EndView(rentals_);
  }

  Task<> ShowTab() {
    const InputLock lock;
    // Copied, because tab_ may change during the waits below, while this run must finish the tab
    // it began with.
    const Tab tab = tab_;
    // The rewards and the rentals both start from the info; only the challenges have an answer of
    // their own to begin with.
    Task<> asking = tab == CHALLENGE ? RetrieveChallenge() : RetrieveInfo();
    co_await asking;
    if (tabs_) {
      Task<bool> telling = TellMessages(tab == CHALLENGE ? challenge_->Messages : info_->Messages);
      // The link has already started another ShowTab or screen, so going on would put this tab
      // over it.
      if (const bool staysHere = co_await telling; !staysHere) co_return;
    }
    if (tab == RENTAL) {
      co_await RetrieveRental();
      if (rental_) {
        if (const bool staysHere = co_await TellMessages(rental_->Messages); !staysHere) co_return;
      }
    }
    if (tab == REWARD) ShowRewards();
    if (tab == CHALLENGE) ShowChallenges();
    if (tab == RENTAL) ShowRentals(ScrollView::TOP);
  }

  // One after another, each once. False: he has followed a link in one of them.
  Task<bool> TellMessages(ResultMessageListModel& list) {
    if (list.Messages().empty()) co_return true;
    // The kept answers still contain these messages. Dropping them makes the next visit ask again,
    // even if a link ends the loop early.
    ColosseumAPICaches::UnsetAll(area_->Id);
    // A copy, since the list belongs to an answer that may be replaced while an alert waits.
    const std::vector<ResultMessageModel> messages = list.Messages();
    for (const ResultMessageModel& message : messages) {
      const Handle<Alert> alert = co_await ResultMessagesController::OpenResultMessage(message);
      const int button = co_await alert->WaitUntilSelected();
      // Only a button listed in the message has a link. Closing the alert otherwise, or a message
      // with player tags, leads on to the next one.
      if (!message.PlayerTags.empty() || button < 0 || button >= std::ssize(message.ButtonInfos)) continue;
      // Messages after this one are not shown now, and the list is left as it is.
      NavigateLink(message.ButtonInfos[static_cast<std::size_t>(button)].Link);
      co_return false;
    }
    list.RemoveMessages();
    co_return true;
  }

  // --- What they show

  Rectangle DetailRect() const {
    Rectangle rect = GetContentRect();
    const float tabs = tabs_ ? tabs_->TabHeight() : 0;
    // With y 100, height 1000, tabs of 80 and a scaled footer of 120 the view gets y 180 and
    // height 800. The height of the footer is a design measure and is scaled by the width; that of
    // the tabs is used as it comes.
    rect.y += tabs;
    rect.height -= tabs + BattleStartFooterView::PSD_FOOTER_HEIGHT * rect.width / LayoutUtils::PSD_W;
    return rect;
  }

  // Index 0 puts it beneath the tabs and the footer.
  void Show(const std::shared_ptr<AppDisplayObjectContainer>& view) { detail_ = View().AddChildAt(view, 0); }

  void ShowRewards() {
    AddFooter(InfoPartner() != nullptr);
    // The view is kept between visits, so its opening animation runs only the first time.
    const bool isNew = !rewards_;
    if (isNew) {
      rewards_ = std::make_shared<ColosseumView>(
          DetailRect(), info_->BattleArea, tabs_ != nullptr,
          [this](const ImmutableRewardModel& reward) { RewardDetailViewControllerFactory::Present(reward, *this); });
    }
    Show(rewards_);
    if (isNew) rewards_->StartAnimation(CurrentNavigationOptions.DidGetRewardByColosseumJustBefore(area_.get()));
  }

  void ShowChallenges() {
    AddFooter(ChallengePartner() != nullptr);
    if (!challenges_) {
      ColosseumChallengeView::Actions actions;
      actions.card = [](const MetaCard& card) { Flows::Start(OtherCardDetailFlow{card}); };
      actions.reward = [this](const ImmutableRewardModel& reward) {
        RewardDetailViewControllerFactory::Present(reward, *this);
      };
      actions.tag = [](const TagModel& tag) { Flows::Start(TagDetailFlow{tag.Id}); };
      actions.disband = [this] { Run(Guarded(DisbandTag(), false), OnFailure::STAY); };
      challenges_ = std::make_shared<ColosseumChallengeView>(DetailRect(), area_->IsTagBattle, actions);
    }
    // The view may date from an earlier visit, so it gets the current answer each time before it
    // is shown.
    challenges_->Update(challenge_);
    Show(challenges_);
  }

  void ShowRentals(float scrollY) {
    // Needed although ChangeTab has already done it: UseLentCard and LendCards come here directly
    // with the old view still up. The scroll position is passed by value, so it outlasts that
    // view.
    LeaveTab();
    AddFooter(InfoPartner() != nullptr);
    ColosseumRentalView::Actions actions;
    actions.card = [](const MetaCard& card) { Flows::Start(OtherCardDetailFlow{card}); };
    actions.use = [this](int index) { Run(Guarded(UseLentCard(index), false), OnFailure::STAY); };
    actions.lend = [this] { LendCards(); };
    actions.request = [this] { RequestCards(); };
    rentals_ = std::make_shared<ColosseumRentalView>(
        DetailRect(), rental_.get(), TagColosseumCache::LoadRentalCards(area_->TargetDeckKind), actions);
    rentals_->SetScrollY(scrollY);
    Show(rentals_);
    if (rental_ && rental_->Partner && TutorialFlagList::TAG_COLOSSEUM_RENTAL_ALERT.IsRequired())
      Run(Guarded(TeachRental(), false), OnFailure::STAY);
  }

  // --- The footer

  const BattleScheduleModel* ScheduleNow() const {
    // Null without a schedule or when it yields no term, and IsTruce is then false.
    return area_->ScheduleList ? area_->ScheduleList->GetNow(APIClock::Now(), true) : nullptr;
  }
  bool IsTruce() const {
    const BattleScheduleModel* term = ScheduleNow();
    return term && term->Term == BattleScheduleTerm::TRUCE;
  }
  bool IsUnlockAlert() const { return area_->IsUnlockAlert(); }

  void AddFooter(bool hasPartner) {
    RemoveFooter();
    if (area_->IsTagBattle && !hasPartner) {
      const BattleScheduleModel* term = ScheduleNow();
      // Searching is open during a battle term, and also when there is no term at all.
      footer_ = std::make_shared<TagSearchFooterView>(!term || term->Term == BattleScheduleTerm::BATTLE, [this] {
        Push(MakeTagSearchTop(Container(), info_->BattleArea));
      });
    } else {
      AddBattleFooter();
    }
    View().AddChild(footer_);
  }

  void AddBattleFooter() {
    const auto footer = std::make_shared<BattleStartFooterView>(
        area_->TargetDeckKind, [this] { EditDeck(); }, [this] { StartBattle(); }, true);
    // The member knows only the abstract footer, so the calls below go through the local one.
    footer_ = footer;
    if (info_->ExistsBattleCountLimit)
      footer->ShowBattleCountBaloon(info_->BattleRestCount(), BattleScheduleTerm::BATTLE);
    // This only sets the look. Whether he may start is decided by IsRefused at the moment he
    // tries.
    if (IsTruce() || info_->BattleArea->IsAllRewardsReceived() || IsUnlockAlert())
      footer->ChangeDarkStartButton(true, true);
    if (!area_->StageSelectClick.empty()) footer->SetSeClickEnabled(area_->StageSelectClick);
    // Holds the footer by a bare pointer, which is good only as long as the footer lives.
    // RemoveFooter therefore ends the ticks first.
    const auto showStamina = [area = area_, footer = footer.get()](double now) {
      footer->Update(BattleAreaHelper::GetBattleStaminaNow(area.get(), now), 0);
    };
    showStamina(APIClock::Now());
    // What a battle costs changes once, when the bonus that halves it is over.
    ticks_ = APIClock::RegisterTickEvent([this, showStamina](double now) {
      // While the bonus lasts nothing changes. Without one, the first tick refreshes the cost once
      // and ends the subscription.
      if (area_->BonusList.ExistHalfStaminaBonusNow(now)) return;
      showStamina(now);
      // Stays last, as giving up the subscription may destroy this lambda together with its
      // captures.
      ticks_ = nullptr;
    });
  }

  void RemoveFooter() {
    ticks_ = nullptr;
    EndView(footer_);
  }

  // --- Battles

  void EditDeck() {
    PresentEventDeckModalNavigationController({.targetDeckKind = area_->TargetDeckKind,
                                               .targetPvPReadyType = info_->BattleArea->TargetPvPReadyType(),
                                               .targetBattleArea = area_,
                                               .connectLiveServerOnDismiss = true});
  }

  void StartBattle() {
    if (IsRefused()) return;
    const int stamina = BattleAreaHelper::GetBattleStaminaNow(area_.get(), APIClock::Now());
    CheckCanPlayBattle(*this, stamina, WhileAlive([this](BattleDisableReason reason) {
      // Any reason against the battle leads back to ConnectPvP instead of starting it.
      if (reason != BattleDisableReason::OK) return ConnectPvP();
      PvPReadyHelper::StartColosseum(std::make_shared<ColosseumReadyInfoModel>(info_->BattleArea));
    }));
  }

  // Tells him why.
  bool IsRefused() const {
    if (!ValidateInSession()) return true;
    // ScheduleList may be used here because IsTruce is true only if there is one. A truce with no
    // term after it gives null, and the other checks decide.
    const BattleScheduleModel* next = IsTruce() ? area_->ScheduleList->GetNext(ScheduleNow()) : nullptr;
    if (next) {
      AlertsFactory::CreateBattlePreparationTruncTerm(
          info_->BattleArea->IsTavelab ? "タヴェラボコロシアム" : "タッグコロシアム",
          DateTimeUtils::Format24LongFromUnixTime(next->FromTime, true), false);
    } else if (info_->BattleArea->IsAllRewardsReceived()) {
      AlertsFactory::CreateAlreadyClearColosseum();
    } else if (IsUnlockAlert()) {
      AlertsFactory::CreateUnlockCondition(area_->UnlockAlert);
    } else if (info_->IsReachBattleCountLimit()) {
      // The first reason that holds is the only one told, so the limit is named only if none of
      // the others applies.
      AlertsFactory::CreateBattleCountLimit(area_->Name);
    } else {
      return false;
    }
    return true;
  }

  // --- The partner

  Task<> DisbandTag() {
    if (const int answer = co_await AlertsFactory::CreateConfirmTagDisbandAlert().WaitUntilSelected();
        answer != AlertIndex::POSITIVE)
      co_return;
    // Copied before the request, as the pointer leads into challenge_, which may be replaced while
    // this waits.
    const std::string partner = ChallengePartner() ? ChallengePartner()->Username : "";
    const InputLock lock;
    // Caught here and not left to Guarded, because one of the errors counts as success.
    const std::optional<APIError> error = co_await ErrorOf(Endpoints::TagDisbandAPI(area_->Id).SendAsync());
    // Without a partner he has what he asked for; the answer to an earlier attempt may have been lost.
    if (error && error->Status != APIStatus::ERRORS_TAGCOLOSSEUM_NOTESTABLISHED) throw APIErrorException(*error);
    co_await AlertsFactory::CreateTagDisbandCompleteAlert(partner).WaitUntilSelected();
    Reload(CHALLENGE);
  }

  Task<> UseLentCard(int index) {
    // Keeps the answer alive across the waits: lent is a reference into it, and rental_ may be
    // replaced meanwhile.
    const std::shared_ptr<ReadNow<RentalInfoModel>> rental = rental_;
    RentalLendCardModel& lent = rental->Partner->CardInfo.LendCards.at(static_cast<std::size_t>(index));
    const Handle<Alert> alert = co_await CardConfirmAlert::CreateAsync(
        "駒を借りる", "この駒を借りますか？\n※借りた駒は変更出来ません。", lent.Card, "借りる", "やめる", nullptr);
    if (const int answer = co_await alert->WaitUntilSelected(); answer != AlertIndex::POSITIVE) co_return;
    const InputLock lock;
    co_await Endpoints::RentalUseAPI(area_->Id, lent.Card->UqId).SendAsync();
    // Set only after the server has accepted. The model is changed in place, so the view can be
    // drawn again without asking.
    lent.InUse = true;
    // The view may have gone while the request ran; the new one then starts at the top.
    ShowRentals(rentals_ ? rentals_->ScrollY() : ScrollView::TOP);
    co_await AlertsFactory::CreateCardLendAlert(lent.Card->Name_JP,
                                                std::string(DeckDefinition::Name(area_->TargetDeckKind)))
        .WaitUntilSelected();
  }

  void LendCards() {
    if (rental_->IsAllLendCardUsed()) {
      AlertsFactory::CreateAllLentCardsAlert();
      return;
    }
    PresentRentalLend(area_->Id, *rental_, WhileAlive([this](bool isChanged) {
                        // Opening the lending screen has shown him what the partner wishes for, so
                        // that time is saved whether or not he changed anything.
                        TagColosseumCache::RentalRequest().Save(rental_->Partner->RentalRequestUpdateTime);
                        MarkNewRentals();
                        // A change has to come back from the server; without one the kept answer
                        // is drawn again where he was.
                        isChanged ? Reload(RENTAL) : ShowRentals(rentals_->ScrollY());
                      }));
  }

  void RequestCards() {
    PresentRentalRequest(area_->Id, *rental_, WhileAlive([this](bool isChanged) {
                           if (isChanged) Reload(RENTAL);
                         }));
  }

  Task<> TeachRental() {
    const TutorialFlag& flag = TutorialFlagList::TAG_COLOSSEUM_RENTAL_ALERT;
    // Turns the two callbacks into something to await. A failure ends the same task as an error,
    // which reaches Guarded.
    const CompletionSource<> stored;
    const InputLock lock;
    UserManager::Instance().ProgressTutorialStatus(
        flag.Id, flag.COMPLETE, [stored](const auto&) { stored.SetResult(); },
        APIRequest::FailureOf(stored.GetTask().Operation()));
    // The flag is stored before the alert opens, so the lesson is not given again if he leaves in
    // the middle of it.
    co_await stored.GetTask();
    if (const int answer = co_await AlertsFactory::CreateRentalTutorialAlert().WaitUntilSelected();
        answer == AlertIndex::POSITIVE)
      RequestCards();
  }

  // Null until the first RetrieveInfo. It shares its object with the cache, which is what the
  // comparison of pointers there relies on.
  std::shared_ptr<ColosseumAnswer> info_;
  std::shared_ptr<ReadNow<ColosseumChallengeInfoModel>> challenge_;
  std::shared_ptr<ReadNow<RentalInfoModel>> rental_;  // null without a partner

  // Outlives the views, so when they are added again the same tab opens.
  Tab tab_ = REWARD;
  std::shared_ptr<TabView> tabs_;  // none without challenges
  std::shared_ptr<ColosseumView> rewards_;
  std::shared_ptr<ColosseumChallengeView> challenges_;
  std::shared_ptr<ColosseumRentalView> rentals_;
  std::shared_ptr<DisplayObject> detail_;  // that of them which is shown
  std::shared_ptr<AbstractFooterView> footer_;
  // Setting one to null ends it; both call into this object.
  Subscription ticks_, readyEvents_;
};

}  // namespace

// Has to run before a ColosseumScreen is opened, because the controller is local to this code and
// can be reached only through the table.
void RegisterColosseumScreens() {
  Screens::Register<ColosseumScreen>([](DisplayObjectContainer& container, const ColosseumScreen& screen) {
    return std::make_shared<ColosseumViewController>(container, screen.area);
  });
}

}  // namespace game
