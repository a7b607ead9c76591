// A draw: the request, the machine, and the cards that come out of it, one by one.
//
// When the server has answered, it has taken the price and given the cards. Whatever goes wrong from then on is
// reported and passed over, so that the player always reaches his result.
#include <algorithm>

#include "engine/display/stage.h"
#include "game/base/crash_report.h"
#include "game/base/time/session_period.h"
#include "game/base/view/device_type.h"
#include "game/definitions/app/screens/gacha.h"
#include "game/definitions/app/screens/web.h"
#include "game/models/decks/deck_store.h"
#include "game/screens/gacha/bingo.h"
#include "game/screens/gacha/gacha.h"
#include "game/screens/gacha/machine/machine.h"
#include "game/screens/gacha/result_view.h"
#include "game/services/app/application_lock.h"
#include "game/services/app/first_play_helper.h"
#include "game/services/assets/asset_bundle_utils.h"
#include "game/services/assets/linkage_swf.h"
#include "game/services/data/gacha_requests.h"
#include "game/services/data/offer_manager.h"
#include "game/services/data/paying.h"
#include "game/services/data/start_checks.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/api_cache.h"
#include "game/services/server/api_clock.h"
#include "game/services/server/endpoints.h"
#include "game/ui/alerts/alerts_factory.h"
#include "game/ui/alerts/gacha_alerts.h"
#include "game/ui/cards/card_detail.h"
#include "game/ui/cards/max_box_slot.h"
#include "game/ui/chrome/main_tab_bar.h"
#include "game/ui/chrome/navigation_bar.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/pvp_ready_helper.h"
#include "game/ui/frame/screen_operations.h"
#include "game/ui/frame/tab_bar_controller.h"
#include "game/ui/menus/result_messages_controller.h"
#include "game/ui/thumbnails/character_display.h"
#include "game/ui/thumbnails/thumbnail_alerts.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

using Kind = GachaDraw::Kind;
using Result = std::shared_ptr<const ImmutableGachaResultModel>;
using Item = std::shared_ptr<GachaResultItemModel>;

// The content this screen is opened under. ONE_MORE and SUMMER_VACATION have no case of their own
// and count as premium.
Content::Name ContentOf(Kind kind) {
  switch (kind) {
    case Kind::GOLD:
      return Content::GACHA_GOLD;
    case Kind::EVENT_COIN:
      return Content::GACHA_EVENTCOIN;
    case Kind::DECK:
      return Content::GACHA_DECK;
    case Kind::CP_CHOICE:
      return Content::GACHA_CPCHOICE;
    case Kind::START:
      return Content::GACHA_START;
    default:
      return Content::GACHA_PREMIUM;
  }
}

Endpoints::OneMoreGacha OneMoreKindOf(const GachaModel& gacha) {
  // A gacha without a game gets its further draw from the bingo; with one, whatever is not the
  // timer counts as tap-mash.
  if (!gacha.Game) return Endpoints::OneMoreGacha::BINGO;
  return gacha.Game->Game == GachaGame::TIMER ? Endpoints::OneMoreGacha::TIMER : Endpoints::OneMoreGacha::TAP_MASH;
}

APIRequest AnniversaryRequest(const GachaDraw& draw) {
  const GachaModel& gacha = *draw.gacha;
  return APIRequest(GachaSetting::AnnivSettings::SpinAPIPath, APIFlags::MASTER_CHECK | APIFlags::TRANSACTION)
      .With("event_coin_id", gacha.EventCoinId)
      .With("gacha_id", gacha.IsMiracle() ? gacha.MiracleIds.at(static_cast<size_t>(draw.button)) : gacha.Id)
      .With("times", 1);
}

// Builds the request from the draw alone. EndOffer builds it a second time to name the same offer,
// so for CP_CHOICE nothing in it may depend on what has happened since.
APIRequest RequestOf(const GachaDraw& draw) {
  const GachaModel& gacha = *draw.gacha;
  const Endpoints::GachaIds ids{gacha.Id, gacha.MiracleIds};
  switch (draw.kind) {
    case Kind::GOLD:
      return Endpoints::GachaGoldAPI(gacha.Id, draw.times);
    case Kind::EVENT_COIN:
      return gacha.IsAnnivGacha ? AnniversaryRequest(draw)
                                : Endpoints::GachaEventCoinAPI(ids, draw.times, draw.button, gacha.EventCoinId);
    case Kind::DECK:
      return Endpoints::GachaDeckAPI(ids, draw.button);
    case Kind::SUMMER_VACATION:
      return Endpoints::GachaSummervacationAPI(gacha.Id, draw.button);
    case Kind::ONE_MORE:
      return Endpoints::GachaOneMoreAPI(OneMoreKindOf(gacha), gacha.Id, draw.times);
    case Kind::CP_CHOICE:
      return Endpoints::GachaCpChoiceAPI(gacha.Id);
    case Kind::START:
      return Endpoints::GachaChoiceAPI(gacha.Id);
    default:
      break;
  }
  // Whether a ticket pays depends on the number of draws. GachaTicket is read only if one is used;
  // otherwise no ticket id is sent.
  const bool usesTicket = gacha.GetUseGachaTicket(draw.times);
  return Endpoints::GachaVCAPI(ids, draw.times, draw.button, gacha.GetRequiredPrice(draw.times),
                               usesTicket ? Endpoints::OptionalText(gacha.GachaTicket->GachaTicketId) : std::nullopt);
}

Task<int> AnswerTo(Alert& alert) {
  return alert.WaitUntilSelected();
}

// Runs a draw from request to farewell as one chain of tasks started by Enter. DrawOnce goes
// through request, machine and result, and Enter repeats it while the player takes a further draw.
// Views of the result and of a reveal are members, so that Disappear can end them wherever the
// chain stands.
class GachaDrawViewController : public AppViewController {
 public:
  GachaDrawViewController(DisplayObjectContainer& container, GachaDraw draw)
      : AppViewController(container, ContentOf(draw.kind)), draw_(std::move(draw)) {}

  void Appear(bool animated, game::Content::Name destination, const NavigationOptions& options) override {
    AppViewController::Appear(animated, destination, options);
    // Registered before the disconnect, so that no new connection is accepted in between. It holds
    // until Disappear drops the subscription.
    uninterrupted_ = PvPReadyHelper::RegisterConnectableFunc([] { return false; });
    DisconnectPvP();
    TabBarController()->SetHiddenHeaderFooter(true);
  }

  // Undoes everything the screen may have changed, at whatever point it is left: the list, a
  // running reveal, locked or grey bars, the ban on connections and the loaded characters.
  void Disappear(bool animated) override {
    EndResultList();
    EndReveal();
    LockBars(false);
    if (MainTabBarController* tabs = TabBarController()) {
      tabs->SetHiddenHeaderFooter(false);
      if (tabs->TabBar()) tabs->TabBar()->SetColor(Color());
    }
    uninterrupted_ = {};
    AssetBundleUtils::UnloadAllCharaMaterials();
    AppViewController::Disappear(animated);
  }

  // A draw that can be changed or repeated is left through its buttons alone.
  bool BackableByAndroidBackButton() const override {
    return draw_.kind != Kind::ONE_MORE && draw_.kind != Kind::CP_CHOICE && !FirstPlayHelper::RequiredStartGacha();
  }

 private:
  Task<> Enter() override {
    co_await LoadSwfBundles(LinkageSWF::GACHA, LinkageSWF::CHARACTER, LinkageSWF::CARD_DETAIL);
    for (bool goesOn = true; goesOn;) {
      goesOn = co_await DrawOnce();
    }
  }

  // Whether the player draws once more, here.
  Task<bool> DrawOnce() {
    const Result result = co_await Draw();
    if (!result) co_return false;  // the player has been told, and led away
    co_await PlayMachine(result);
    ShowBars();
    // A single card has its own course, which ends by leaving or by leading elsewhere, so no
    // further draw follows it here.
    if (result->Count() == 1) {
      co_await ShowSingle(result);
      co_return false;
    }
    co_await ShowList(result);
    co_return co_await FollowChoices(result);
  }

  // --- The request

  Task<Result> Draw() {
    // After a successful draw the lock stays on through the preload and the machine; PlayMachine
    // releases it.
    ApplicationLock::Lock();
    // The error is carried out of the handler, because co_await is not allowed inside a catch
    // block.
    APIError failure;
    try {
      const Result result = co_await GachaAPIRepository::Draw(RequestOf(draw_), draw_.gacha);
      // No redraw is left, so there is nothing to decide any more. For kinds other than CP_CHOICE
      // EndOffer does nothing.
      if (result->CpChoiceRemainTimes < 1) EndOffer();  // they are his
      co_return result;
    } catch (const APIErrorException& refusal) {
      failure = refusal.APIError;
    }
    co_await TellFailure(failure);
    co_return nullptr;
  }

  // The list said something else than the server does now, so it is asked for anew.
  Task<> TellFailure(APIError error) {
    co_await ShowAPIErrorAsync(error);
    // Done before Pop, so that the screen below does not find the old list in the cache.
    APICacheTable::Unset(APICacheKeys::GACHA_LIST);
    if (error.Status == APIStatus::ERRORS_GACHA_INVALIDCLASS && draw_.classRefused) draw_.classRefused();
    // A refusal by the server means that nothing was drawn, and going back is enough. After a
    // broken connection the draw may have been carried out all the same, so the player is sent to
    // the title to fetch his data anew.
    if (error.Status != APIStatus::WEB_EXCEPTION) {
      Pop();
      co_return;
    }
    Task<int> reading = AnswerTo(AlertsFactory::CreateWithBackToTitle(
        "一時的な通信エラーにより、すでにガチャが実行されている可能性があります。\n"
        "タイトルに戻り、最新のデータに更新します。",
        [] { MainScene::Instance()->BackToTitle(TabContent::UNKNOWN, false); }));
    co_await reading;
  }

  // --- The machine

  Task<> PlayMachine(Result result) {
    co_await Preload(result);
    try {
      co_await GachaMachine::Play(result);
    } catch (const Cancelled&) {
      throw;
    } catch (const std::exception& error) {
      CrashReportHelper::LogException(error);
    }
    ApplicationLock::Unlock();
  }

  // A picture that does not come is shown without.
  static Task<> Preload(Result result) {
    std::vector<std::string> assetIds;
    // An item without a card has no character to load.
    for (const Item& item : result->Items) {
      if (item->Card) assetIds.push_back(item->Card->AssetId);
    }
    const char* size = EngineUtils::IsTablet() ? "Main" : "512";
    for (const char* type : {size, "piece"}) {
      const auto load = AssetBundleUtils::PreloadCharas(type, true, assetIds);
      co_await load;
    }
  }

  void ShowBars() {
    TabBarController()->SetHiddenHeaderFooter(false);
    NavigationController()->SetTitle("ガチャ 結果");
  }

  void LockBars(bool isLocked) {
    // Either bar may be missing when this is called from Disappear, hence the checks.
    if (game::NavigationBar* bar = GetNavigationBar()) bar->Lock(isLocked);
    MainTabBarController* tabs = TabBarController();
    if (tabs && tabs->TabBar()) tabs->TabBar()->Lock(isLocked);
  }

  // --- One card

  Task<> ShowSingle(Result result) {
    const Item item = result->Items.front();
    // A single card is revealed whether or not it is new, unlike those in a list.
    if (item->Card) {
      co_await Reveal(item->Card);
    }
    co_await ShowBingo(result);
    // Only the START kind goes round: the card is shown again until the player has decided. Every
    // other kind leaves the loop after one look.
    for (bool isKept = false; !isKept;) {
      co_await ShowDetail(item, !item->CardToken.empty());
      // The detail may have led the player to another screen, where the alerts below would be out
      // of place.
      if (!IsAppeared()) co_return;
      if (draw_.kind != Kind::START) break;
      const std::optional<bool> answer = co_await AskToKeep(item);
      // True only for an answer that is there and is false. An empty answer falls through, isKept
      // stays false, and the card is shown again.
      if (answer == false) {
        Pop();
        co_return;
      }
      isKept = answer.has_value();
    }
    if (!result->DeckImage.empty()) {
      co_await AnswerTo(AlertsFactory::CreateDeckImageAlert(result->DeckImage));
    }
    if (item->IsGiftBox) {
      co_await AnswerTo(Alert::Create(std::nullopt, "この駒はギフトBOXに送付しました。"));
    }
    co_await TellMessages(result);
    // A new player does not go back to the gachas but on to the battles.
    if (draw_.kind == Kind::START) {
      MainSceneHelper::SelectTab(TabContent::PVP_BATTLE);
      co_return;
    }
    co_await Leave();
  }

  // The first card of a new player, who draws until he likes one. True: it is his now; false: he draws again; nothing:
  // he wants to look at it once more.
  Task<std::optional<bool>> AskToKeep(Item item) {
    constexpr const char* TITLE = "引き直し確認";
    const int wish = co_await AnswerTo(
        Alert::Create(TITLE, "このガチャは何度でも引き直すことができます。\n確定しますか？", "確定する", "引き直す"));
    if (wish == AlertIndex::CLOSE) co_return std::nullopt;  // the back key leads back to the card
    // A redraw gives the card up, so it is asked about once more. Anything but a clear yes leads
    // back to the card.
    if (wish != AlertIndex::POSITIVE) {
      const int answer =
          co_await AnswerTo(Alert::Create(TITLE, "引き直しを実行します。\nよろしいですか？", "は い", "いいえ"));
      co_return answer == AlertIndex::POSITIVE ? std::optional(false) : std::nullopt;
    }
    const Handle<Alert> alert = co_await CardConfirmAlert::CreateAsync(
        TITLE, item->Card->Name_JP + "で確定してよろしいですか？", item->Card, "は い", "いいえ", nullptr);
    const int answer = co_await alert->WaitUntilSelected();
    if (answer != AlertIndex::POSITIVE) co_return std::nullopt;
    // Only this request makes the card his. The token names the drawn card, and the log entry
    // waits for the server's answer.
    const std::optional<APIError> error = co_await Fix(Endpoints::GachaChoiceFixedAPI(item->CardToken));
    if (!error) {
      FirstPlayHelper::Log(FirstPlayLogId::FIRST_PLAY_END);
      co_return true;
    }
    co_await ShowAPIErrorAsync(*error);
    // After a failure the questions start again with the same item, whose token has not been used
    // up by a success.
    co_return co_await AskToKeep(item);
  }

  // --- Several

  Task<> ShowList(Result result) {
    // Bars and list are locked while the cards turn, so that the player cannot walk away from a
    // reveal.
    LockBars(true);
    view_ = std::make_shared<GachaResultView>(
        result, WhileAlive([this, result](int index) { Run(ShowItem(result, index), OnFailure::STAY); }));
    // The footer only records the tap; FollowChoices waits for it. It stays hidden until
    // everything has been told, so no choice comes early.
    footer_ = CreateGachaResultFooter(*result, [this](GachaChoice choice) { choice_.SetResult(choice); });
    footer_->visible = false;
    list_ = View().AddChild(CreateMultipleGachaResultContainer({view_, footer_}));
    list_->Lock(true);
    list_->scaleX = list_->scaleY = 0;
    co_await UntilComplete(list_->ScaleTo(*list_, 1, 0.4f, 0.2f, true, "easeOutBack"));

    // Turns the cards one by one. A card that the player gets for the first time interrupts this:
    // after a longer pause the list is hidden, the character revealed, and the list goes on from
    // there.
    for (int i = 0; i < std::min(result->Count(), ImmutableGachaResultModel::MAX_COUNT); ++i) {
      view_->Turn(i);
      const GachaResultItemModel& item = *result->Items[static_cast<size_t>(i)];
      const bool isRevealed = item.Card && item.IsFirstGet;
      Task<> waiting = Delay(isRevealed ? 0.4f : 0.1f);
      co_await waiting;
      if (!isRevealed) continue;
      list_->visible = false;
      co_await Reveal(item.Card);
      list_->visible = true;
    }

    co_await Delay(0.5f);
    co_await TellMessages(result);
    co_await ShowBingo(result);
    if (result->BagUpResult) {
      const GachaBagUpResultModel& up = *result->BagUpResult;
      co_await AnswerTo(AlertsFactory::CreateGachaBagUpAlert(up.UpType, up.Up.Before, up.Up.After, up.IsMax));
    }

    footer_->visible = true;
    footer_->alpha = 0;
    footer_->FadeIn(footer_.get(), 0.15f);
    list_->Lock(false);
    // Cards that are not the player's before he says so leave no other way than his answer.
    const bool isOffered = draw_.kind == Kind::CP_CHOICE;
    LockBars(isOffered);
    // The grey shows that the tabs are locked. Disappear gives them their colour back.
    if (isOffered) TabBarController()->TabBar()->SetColor({0.5f, 0.5f, 0.5f, 1});
  }

  // Used both between two draws and when the screen goes. The container is ended after the two
  // views it holds.
  void EndResultList() {
    EndView(view_);
    EndView(footer_);
    EndView(list_);
  }

  Task<> ShowItem(Result result, int index) {
    co_await ShowDetail(result->Items[static_cast<size_t>(index)], !result->CardToken.empty());
    // A sale or a deposit in the detail changes the item, so its place in the list is drawn
    // afresh. The list may have gone while the detail was open.
    if (view_) view_->ReloadAtIndex(index);
  }

  // Until he leaves, or draws again: then it is true.
  Task<bool> FollowChoices(Result result) {
    for (bool leaves = false; !leaves;) {
      // Each round needs a new source, as the last one already holds an answer.
      choice_ = {};
      const GachaChoice choice = co_await choice_.GetTask();
      if (choice == GachaChoice::ONE_MORE) {
        if (co_await HasRoom()) {
          ClearForNextDraw(*result);
          co_return true;
        }
      }
      leaves = true;
      if (choice == GachaChoice::REDRAW || choice == GachaChoice::KEEP) {
        // Only the chosen question is started. If the player answers no, leaves becomes false and
        // the footer's next tap is awaited.
        Task<bool> confirming = choice == GachaChoice::KEEP ? KeepCards(result) : GiveCardsUp(result);
        leaves = co_await confirming;
      }
    }
    EndOffer();
    co_await Leave();
    co_return false;
  }

  // Cards that he has for the first time may bring him an offer.
  Task<> Leave() {
    co_await PresentOfferWalls(OfferManager::GetOfferWalls(APIClock::Now()));
    Pop();
  }

  void ClearForNextDraw(const ImmutableGachaResultModel& result) {
    constexpr int FEW = 10;
    // With 1 to 10 draws remaining, the next one is a single draw: 7 left sets times to 1, while
    // 11 leaves it as it was. A count of 0 changes nothing either.
    if (result.RemainCount > 0 && result.RemainCount <= FEW) draw_.times = 1;
    EndResultList();
    TabBarController()->SetHiddenHeaderFooter(true);
    GetNavigationBar()->SetTitle(std::nullopt);
  }

  // Whether the box has room for the next draw, which is free.
  static Task<bool> HasRoom() {
    // Asked again after each expansion, since one may not make enough room. Other reasons against
    // a draw are not looked at here, and the price is passed as 0.
    while (GachaValidator::ValidatePremium(UserManager::Instance().User(), 0, false) ==
           GachaDisableReason::MAX_BOX_SLOT) {
      const CompletionSource<bool> expanded;
      MaxBoxSlotAlertController::Confirm([expanded](bool isExpanded) { expanded.SetResult(isExpanded); });
      if (!co_await expanded.GetTask()) co_return false;
    }
    co_return true;
  }

  // --- Cards that are the player's only when he keeps them. Each is true when he is done with them.

  void EndOffer() const {
    // The qualified name is needed, because this method hides the free function of the same name.
    if (draw_.kind == Kind::CP_CHOICE) game::EndOffer(RequestOf(draw_));
  }

  Task<bool> GiveCardsUp(Result result) {
    const int answer = co_await AnswerTo(AlertsFactory::CreateCpChoiceGachaConfirms(result->CpChoiceRemainTimes));
    if (answer != AlertIndex::POSITIVE) co_return false;
    // Looked at after the answer, as the term can run out while the alert is open. Within the term
    // he may draw again, so the cards are simply let go. After it there is no further draw, and
    // they are kept for him instead.
    if (APIClock::Now() <= EndOf(draw_.gacha->ToTime)) co_return true;
    co_await AnswerTo(AlertsFactory::CreateGachaTermEndAlert());
    co_await FixCards(result);
    co_return true;
  }

  Task<bool> KeepCards(Result result) {
    // With no redraw left the draw itself has settled it, and no request is needed.
    if (result->CpChoiceRemainTimes < 1) co_return true;  // they are his already
    const int answer = co_await AnswerTo(AlertsFactory::CreateAcceptGachaConfirm(result->CpChoiceRemainTimes));
    if (answer != AlertIndex::POSITIVE) co_return false;
    co_await FixCards(result);
    co_return true;
  }

  Task<> FixCards(Result result) {
    // Repeats as long as the connection fails, because the cards are his only once the server has
    // heard of it. Any other error is shown once and ends the attempt, for asking again would
    // bring the same answer.
    while (true) {
      const std::optional<APIError> error = co_await Fix(Endpoints::GachaCpChoiceFixedAPI(result->CardToken));
      if (!error) co_return;
      co_await ShowAPIErrorAsync(*error);
      if (error->Status != APIStatus::WEB_EXCEPTION) co_return;
    }
  }

  // The server gives the same answer however often it is asked.
  Task<std::optional<APIError>> Fix(APIRequest request) {
    // Held until the coroutine returns, so the player cannot tap anything while the answer is on
    // its way.
    const InputLock lock;
    std::optional<APIError> error;
    try {
      // The result is dropped: only success or failure counts here, and success is returned as an
      // empty optional.
      co_await GachaAPIRepository::Draw(request, draw_.gacha);
    } catch (const APIErrorException& refusal) {
      error = refusal.APIError;
    }
    co_return error;
  }

  // --- What is shown of single cards

  Task<> Reveal(MetaCard card) {
    // The character is drawn across several layers in front of and behind the 2D stage, so bars,
    // title and background give way to it. EndReveal switches the layers back, and ShowBars
    // restores bars and title.
    GetNavigationBar()->SetTitle(std::nullopt);
    TabBarController()->SetHiddenHeaderFooter(true);
    CameraHelper::Activate3Ds(true);
    CameraHelper::ActivateBack2D(true);
    MainScene::Instance()->SetHiddenBackground(true);
    const CompletionSource<> closed;
    // Kept as a member, so that Disappear can end a reveal that nobody has closed.
    reveal_ = CameraHelper::ModalLayer()->AddChild(std::make_shared<CharacterRarityView>(
        CameraHelper::Back2DStage(), card->AssetId, card->RarityType(), CameraHelper::Front3DLayer(),
        CameraHelper::Back3DLayer(), [closed] { closed.SetResult(); }));
    co_await closed.GetTask();
    EndReveal();
    ShowBars();
  }

  void EndReveal() {
    // Called after each reveal and again from Disappear. Without a reveal it must not switch off
    // layers that it has not switched on.
    if (!reveal_) return;
    EndView(reveal_);
    CameraHelper::Activate3Ds(false);
    CameraHelper::ActivateBack2D(false);
    MainScene::Instance()->SetHiddenBackground(false);
  }

  Task<> ShowDetail(Item item, bool isOffered) {
    // An item without a card is shown as its web page.
    if (!item->Card) {
      co_await ReadWebPage(Content::WEBVIEW, item->URL);
      co_return;
    }
    const CompletionSource<PosessionCardDetailCloseParams> closed;
    // A card that is still on offer, or lies in the gift box, is not in the player's box, so it
    // opens in the view without the possession menu. Each way of opening must complete the source,
    // or the wait below would not end.
    if (isOffered || item->IsGiftBox) {
      CardDetailFactory::PresentOther(item->Card, std::nullopt,
                                      [closed] { closed.SetResult(PosessionCardDetailCloseParams()); });
    } else if (item->DisableReason == CardDisableReason::OK) {
      const auto context = PossessionCardDetailContext::WithBankDepositMenu(std::make_shared<GachaResultDeckStore>(),
                                                                            UserManager::Instance().CardBank);
      CardDetailFactory::PresentPosession(item->Card, context,
                                          [closed](const auto& result) { closed.SetResult(result); });
    } else {
      co_return;  // he has it no more
    }
    const PosessionCardDetailCloseParams result = co_await closed.GetTask();
    // A destination takes precedence and leads away at once. Otherwise a card that was sold or
    // deposited is noted in the item. On the next tap its reason is no longer OK, and the detail
    // does not open.
    if (result.ToContent != Content::UNKNOWN) {
      CardBoxNavigator::FromCardDetail(*NavigationController(), result);
    } else if (result.IsSaled) {
      item->DisableReason = result.IsCardBankDesposited ? CardDisableReason::BANK_DEPOSIT : CardDisableReason::SALE;
      item->Card = result.Card;
    }
  }

  // --- What else came with the draw

  static Task<> TellMessages(Result result) {
    // One after the other: the next message opens when the last one is closed.
    for (const ResultMessageModel& message : result->ResultMessages) {
      const Handle<Alert> alert = co_await ResultMessagesController::OpenResultMessage(message);
      co_await alert->WaitUntilSelected();
    }
  }

  static Task<> ShowBingo(Result result) {
    // A draw may come without a sheet, or with one that does not exist; both are passed over. The
    // sheet is copied for its screen.
    if (!result->Bingo || !result->Bingo->Exists()) co_return;
    co_await PlayGachaBingo(*result->Bingo);
  }

  // Changed in one point only: ClearForNextDraw may lower times before the next round.
  GachaDraw draw_;
  Subscription uninterrupted_;
  std::shared_ptr<GachaResultView> view_;
  // The list is the container of view_ and footer_, so hiding, scaling or locking it acts on both.
  std::shared_ptr<AppDisplayObjectContainer> footer_, list_;
  std::shared_ptr<CharacterRarityView> reveal_;
  CompletionSource<GachaChoice> choice_;  // what he taps next
};

}  // namespace

ScreenPtr MakeGachaDraw(DisplayObjectContainer& container, GachaDraw draw) {
  return std::make_shared<GachaDrawViewController>(container, std::move(draw));
}

}  // namespace game
