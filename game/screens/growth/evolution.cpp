/*
 * Shows what a chosen card can evolve into, carries the evolution out and presents the result. The
 * screens share one EvolutionCardUseCase, which holds the target card, its possible evolutions and
 * the picked materials, and each entry refreshes it through Retrieve before Build makes any view.
 * With a choice, a list comes first and its cells push the paged screen at their index; without
 * one, the paged screen opens directly. There Evolve confirms, sends the request and hands the
 * outcome to ShowResult, and LeaveFor decides where a closed detail leads.
 */
#include "game/screens/growth/evolution.h"

#include "game/base/view/layout_utils.h"
#include "game/definitions/app/screens/growth.h"
#include "game/models/decks/deck_store.h"
#include "game/models/growth/lent_cards.h"
#include "game/screens/growth/evolution_view.h"
#include "game/screens/growth/growth.h"
#include "game/screens/growth/invitation_pause.h"
#include "game/screens/growth/refusals.h"
#include "game/services/app/application_lock.h"
#include "game/services/assets/linkage_swf.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/api_clock.h"
#include "game/ui/alerts/growth_alerts.h"
#include "game/ui/cards/card_parting.h"
#include "game/ui/cards/growth/animation_scene.h"
#include "game/ui/cards/notifications/event_notification.h"
#include "game/ui/cards/own_cards.h"
#include "game/ui/chrome/navigation_bar.h"
#include "game/ui/chrome/navigation_items.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/navigation_controller.h"
#include "game/ui/frame/rebuilt_screen.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/menus/page_view_controller.h"
#include "game/ui/menus/tutorial_view.h"
#include "game/ui/widgets/lists/list_view.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

using UseCase = std::shared_ptr<EvolutionCardUseCase>;

// A modal screen has no tab bar beneath it, so no height is set aside for one.
Rectangle ContentRectOf(const AppViewController& screen) {
  return LayoutUtils::CalculateContentRect(LayoutUtils::NAV_BAR_H, screen.IsModal() ? 0 : LayoutUtils::TAB_BAR_H, true,
                                           true);
}

// What both screens need when they come to the front, under the lock.
Task<> Retrieve(UseCase useCase, Task<> artwork) {
  co_await artwork;
  const std::shared_ptr<DeckStore> store = UserManager::Instance().LastDeckStore();
  if (!store || store->IsDirty()) {
    co_await UserManager::Instance().RefreshDeckStoreAsync(DeckStoreRequestContext::CardBox());
  }
  // Read anew and not taken from the variable above, which may be null or hold the store from
  // before the refresh.
  UserManager::Instance().LastDeckStore()->ChangeContext(DeckKind::NORMAL);
  co_await useCase->RetrieveCanEvolution();
  // The cards are refreshed once the box is up to date, and before the evolutions are checked for
  // them.
  useCase->RefreshCards();
  co_await useCase->RetrieveEvolutionCheck();
}

// One of them. It tells the player when the server knows of no card into which his can evolve, and leaves in silence
// when that has evolved, or gone.
template <class Base>
class EvolutionScreenBase : public Base {
 public:
 protected:
  template <class... Arguments>
  explicit EvolutionScreenBase(UseCase useCase, Arguments&&... arguments)
      : Base(std::forward<Arguments>(arguments)...), useCase_(std::move(useCase)) {}

  // Runs at the end of Enter, and only when at least one evolution is known, so index 0 is valid
  // here. It runs again whenever the screen is entered anew and must replace what it built before.
  virtual void Build() = 0;

  Task<> Enter() override {
    // The handler only notes that the evolution is over, and the screen is left outside it. Other
    // exceptions pass through to whoever runs Enter.
    bool isOver = false;
    try {
      co_await Retrieve(useCase_, this->LoadSwfBundles(LinkageSWF::CARD_EVOLVE, LinkageSWF::CARD_TRIBE_CELL));
    } catch (const EvolutionException&) {
      isOver = true;
    }
    if (isOver) {
      this->Pop();
    } else if (useCase_->EvolutionCardCount() == 0) {
      // The screen stays behind the alert and is popped when the alert closes.
      EvolutionAlertFactory::CreateCannotEvolutionCard(this->WhileAlive([this](auto&&...) { this->Pop(); }));
    } else {
      Build();
    }
  }

  const UseCase useCase_;
};

// --- One of the cards that another can become, on a page each

class EvolutionViewController : public EvolutionScreenBase<PageViewController> {
 public:
  // Pages count from one and evolutions from zero: index 2 opens page 3, and Index() turns that
  // back into 2.
  EvolutionViewController(DisplayObjectContainer& container, UseCase useCase, int index)
      : EvolutionScreenBase(std::move(useCase), container, index + 1, 1, Content::CARD_BOX_EVOLUTION, "進化 合成") {}

  void Appear(bool animated, game::Content::Name destination, const NavigationOptions& options) override {
    EvolutionScreenBase::Appear(animated, destination, options);
    if (auto* bar = GetNavigationBar()) {
      bar->SetHiddenRightItemContainer(false);
      bar->SetRightItems({std::make_shared<NavigationBarRightItemReverseCoin>()});
    }
  }

  bool BackableByAndroidBackButton() const override { return !IsTutorialShown(); }

  // Ends the page's view and the pause. Callbacks and tasks may still finish after this, which is
  // why they test topView_ before they use it.
  void Disappear(bool animated) override {
    pause_.reset();
    EndView(topView_);
    if (auto* bar = GetNavigationBar()) bar->SetRightItems();
    PageViewController::Disappear(animated);
  }

  void Destroy() override {
    // Released here as well, for a screen that goes without disappearing first. Resetting an empty
    // pause does nothing.
    pause_.reset();
    EndView(topView_);
    PageViewController::Destroy();
  }

 private:
  // --- Pages

  void Build() override {
    // Build also runs after an evolution, when the screen is entered anew. The pause that Evolve
    // began, the title that ShowResult changed and the swiping that it switched off are all put
    // right here.
    pause_.reset();
    if (auto* navigation = NavigationController()) navigation->SetTitle(Title);
    swipeEnabled_ = true;
    store_ = UserManager::Instance().LastDeckStore();
    // Every page starts on its first tab. This must come before the page is shown, because Tab()
    // looks up its entry with at() and would throw on a list that is too short.
    tabs_.assign(static_cast<std::size_t>(useCase_->EvolutionCardCount()), 0);
    AddChildren();
    UpdateHorizontalPage();
    if (IsLesson()) Run(Teach(), OnFailure::STAY);
  }

  // The lesson is recognised by the target being the lent card, so it needs no flag of its own.
  bool IsLesson() const { return IsLentForEvolution(*useCase_->TargetCard()); }

  // Points in turn at the base card, the evolved card and the button, and then starts the
  // evolution itself. Evolve asks for no confirmation when the card is a lent one.
  Task<> Teach() {
    using enum TutorialStep;
    const EvolutionView::Areas areas = topView_->StageAreas();
    for (const auto& [step, area] :
         {std::pair(EvolutionSelectItem, areas.baseCard), std::pair(EvolutionAfterExec, areas.evolutionCard),
          std::pair(EvolutionExecButton, areas.evolve)}) {
      co_await ShowTutorial(step, area);
    }
    Run(Evolve(), OnFailure::STAY);
  }

  int GetTotalHorizontalPages() const override { return useCase_->EvolutionCardCount(); }
  int Index() const { return CurrentHorizontalPage - 1; }
  // Looked up by the current page at each call, so it follows the player's swipes.
  const EvolutionCardModel& Target() const { return useCase_->EvolutionCardAt(Index()); }
  int& Tab() { return tabs_.at(static_cast<std::size_t>(Index())); }
  // The second tab lists the substitute materials, the first the cards that the player picks
  // himself.
  bool IsGeneral() { return Tab() == 1; }

  // Makes a new view for the current page instead of changing the old one. The callbacks ask for
  // Target() and Tab() when they are called, not when they are set up.
  void UpdateHorizontalPage() override {
    PageViewController::UpdateHorizontalPage();
    EndView(topView_);
    topView_ = std::make_shared<EvolutionView>(
        useCase_->TargetCard(), Target(), ContentRectOf(*this),
        EvolutionView::Callbacks{
            .baseCard = [this](bool isLongTouch) { SelectBaseCard(isLongTouch); },
            .evolutionCard = [this] { PresentEvolutionCard(); },
            .needCard = [this](auto& need, bool isLongTouch) { SelectMaterial(need, isLongTouch); },
            .buy = [this](const auto& need) { Buy(need); },
            .notification = [this](const auto& need) { ShowNotification(*need.Card); },
            .tab = [this](int tab) { SelectTab(tab); },
            .evolve = [this] { Run(Evolve(), OnFailure::STAY); }});
    AddPageContent(topView_);
    SetPageControlY(topView_->GetAssetY(), 10);
    ShowTab();
  }

  EvolveDisableReason Reason() {
    return EvolutionValidator::GetEvolutionDisableReason(IsGeneral(), *useCase_->TargetCard(), Target());
  }

  // Tab, requirements and disable reason are read together, so the evolve button always matches
  // the list on show.
  void ShowTab() { topView_->ChangeTab(Tab(), Target().GetNeedItems(IsGeneral()), Reason()); }

  // The strip has not changed yet when it tells of a tap, and does so afterwards.
  void SelectTab(int tab) {
    // When the card takes no substitutes the stored tab is left alone, and closing the alert
    // selects the first tab again through this same method.
    if (tab == 1 && !Target().GeneralEvolutionEnabled()) {
      Alert::Create(std::nullopt, "この駒は代用素材に未対応です。", WhileAlive([this](auto&&...) { SelectTab(0); }));
      return;
    }
    Tab() = tab;
    Run(ShowTabNext(), OnFailure::STAY);
  }

  Task<> ShowTabNext() {
    co_await NextFrame();
    // The view may have ended during the frame that was waited for.
    if (topView_) ShowTab();
  }
  static Steps NextFrame() { co_yield NEXT_FRAME; }

  // --- Cards and their details

  void SelectBaseCard(bool isLongTouch) {
    // A short tap on the base card goes back, to where another can be chosen.
    if (!isLongTouch) return Pop();
    PresentDetail(useCase_->TargetCard(), PossessionCardDetailContext::WithMenu(store_));
  }

  void PresentEvolutionCard() { CardDetailFactory::PresentOther(Target().Card->Clone(), std::nullopt, nullptr); }

  void SelectMaterial(EvolutionNeedItemModel& need, bool isLongTouch) {
    if (!isLongTouch) {
      // The view hands over a plain reference, but the next screen needs shared ownership, so the
      // owning pointer is found by address. If the requirement is no longer among those of the
      // current tab, nothing opens.
      for (const auto& item : Target().GetNeedItems(IsGeneral()))
        if (item.get() == &need)
          return static_cast<void>(Push(MakeEvolutionMaterials(Container(), useCase_, Index(), item)));
      return;
    }
    const MetaCard card = need.GetDisplayCard();
    // The detail depends on where the card is: in the bank, nowhere because it has no unique id
    // and merely stands for the kind required, or in the player's box.
    if (card->HasCardBankUqId())
      return CardDetailFactory::PresentCardBank(card->Id, CardBankCardDetailContext::WithoutMenu(), nullptr);
    if (card->UqId.empty()) return CardDetailFactory::PresentReference(card->Id, std::nullopt, nullptr);
    PossessionCardDetailContext context = PossessionCardDetailContext::WithMenu(store_);
    // Protection cannot be changed from here; the material list refuses protected cards.
    context.Protectable = false;
    PresentDetail(card, context);
  }

  void PresentDetail(const MetaCard& card, const PossessionCardDetailContext& context) {
    CardDetailFactory::PresentPosession(card, context, WhileAlive([this](const auto& closed) {
                                          // If the detail leads nowhere else, the base card is
                                          // redrawn, since it may have been altered there.
                                          if (!LeaveFor(closed) && topView_) topView_->ReloadBeforeCard();
                                        }));
  }

  // Whether a detail leads out of what is shown now.
  bool LeaveFor(const PosessionCardDetailCloseParams& closed) {
    // Settled first, because the branches below clear or change the target it is compared with.
    const bool isBase = closed.Card->UqId == useCase_->TargetCard()->UqId;
    // The player asked to evolve the very card that is the target, for example again after a
    // result. The screen starts over in place with the card as the detail returned it, from the
    // first page.
    if (closed.ToContent == Content::CARD_BOX_EVOLUTION_TOP && isBase) {
      useCase_->Clear();
      useCase_->SetTargetCard(closed.Card);
      CurrentHorizontalPage = 1;
      EnterAnew(OnFailure::POP);
    } else if (closed.ToContent != Content::UNKNOWN) {
      CardBoxNavigator::FromCardDetail(*NavigationController(), closed);
    } else if (closed.IsSaled) {
      // A sold card must leave the picks too. Without the base card there is nothing to evolve and
      // the screen closes; without a material only the page is rebuilt.
      useCase_->Remove(*closed.Card);
      isBase ? Pop() : UpdateHorizontalPage();
    } else if (AdoptNewerStore(store_)) {
      // With a newer box the evolutions are checked again from the start.
      EnterAnew(OnFailure::POP);
    } else {
      return false;
    }
    return true;
  }

  // --- What is lacking

  void Buy(const EvolutionNeedItemModel& need) {
    // Copied out of the requirement, which may be gone by the time the shop answers.
    const auto item = need.EvoItem;
    const auto bought = [this, item](int count, const ShopBuyResultModel&) {
      useCase_->BoughtEvoItem(*item, count);
      if (topView_) topView_->UpdateNeedItems(Reason());
    };
    // Suggests the amount still lacking, but at least one: 3 of 5 gives 2, and 5 of 5 gives 1
    // where the difference is 0.
    const int missing = std::max(need.NeedCount - need.Count, 1);
    Flows::Start(ShopItemBuyFlow{ShopType::REVERSE_COIN, item, nullptr, WhileAlive(bought), missing});
  }

  void ShowNotification(const MetaCardModel& card) {
    EventNotificationModalNavigationController::Create(*MainSceneHelper::TabBarController(),
                                                       card.NotificationTargetCardId, useCase_->EvolutionCheck(),
                                                       WhileAlive([this](bool isUpdated) {
                                                         // The view may have ended while the notification was
                                                         // open, and nothing needs redrawing unless something
                                                         // was changed.
                                                         if (!isUpdated || !topView_) return;
                                                         useCase_->SetStatusDirty(EvolutionStatusDirtyType::OTHER);
                                                         topView_->UpdateNeedItems(Reason());
                                                       }));
  }

  // --- The evolution

  Task<> Evolve() {
    // Read once, before any waiting, so that the refusal, the request and the result all refer to
    // the same tab.
    const bool isGeneral = IsGeneral();
    if (!IsLesson()) {
      if (const int answer = co_await EvolutionAlertFactory::CreateConfirmEvolution(*useCase_->TargetCard(), Target())
                                 .WaitUntilSelected();
          answer != AlertIndex::POSITIVE)
        co_return;
    }
    // Only the first tab spends picked cards. They were picked earlier and may have become unfit
    // since, so they are examined once more before anything is sent.
    if (!isGeneral && RefuseToSpend(SpentFor::EVOLUTION, ChosenMaterials(), *store_)) co_return;
    // Held during the request and released by ShowResult when the figures are loaded, so the
    // player cannot act in between.
    ApplicationLock::Lock();
    pause_.emplace();
    // Requirements and type are captured before the request, because the use case may no longer
    // give them once the card has evolved.
    const auto done = [this, needItems = Target().GetNeedItems(isGeneral),
                       type = Target().EvoType](const EvolutionResultModel& result) {
      Run(ShowResult(type, needItems, result), OnFailure::STAY);
    };
    // After an error the player is taken to the top screen and not back to the page.
    const auto leave = [this](const APIError&) {
      NavigationController()->PopToTopViewController(Content::UNKNOWN, NavigationOptions());
    };
    CardParting::Send(EvolveAndTell(useCase_, Index(), isGeneral, WhileAlive(done)), WhileAlive(leave));
  }

  // Gathers the picks of all requirements on the first tab, as they are spent together.
  MetaCards ChosenMaterials() const {
    MetaCards chosen;
    for (const auto& need : Target().GetNeedItems(false))
      chosen.insert(chosen.end(), need->SelectedCards.begin(), need->SelectedCards.end());
    return chosen;
  }

  // Static, with the use case and the callback held by value: the coroutine owns all it needs and
  // can finish the request even if the screen is gone.
  static Task<> EvolveAndTell(UseCase useCase, int index, bool isGeneral,
                              std::function<void(EvolutionResultModel)> done) {
    const EvolutionResultModel result = co_await useCase->Evolve(index, isGeneral);
    done(result);
  }

  // Takes its arguments by value because it outlives the callback that starts it.
  Task<> ShowResult(EvolutionType type, EvolutionCardModel::NeedItems needItems, EvolutionResultModel result) {
    // Both figures are loaded while the lock still holds, so the animation does not start without
    // them.
    Task<> loading = MainAnimationScene::LoadFigures({result.BeforeCard->AssetId, result.EvolutionCard->AssetId});
    co_await loading;
    ApplicationLock::Unlock();
    // The page makes room for the animation. Swiping has to stop too, as a change of page would
    // build a new view.
    swipeEnabled_ = false;
    EndView(topView_);
    HidePageView();
    Task<> showing = MainAnimationScene::Show(
        [=](MainAnimationScene& scene) { return scene.StartEvolution(type, needItems, result); });
    co_await showing;
    // Added to the screen's own title, giving "進化 合成結果", until Build sets the plain title again.
    NavigationController()->SetTitle(*Title + "結果");
    auto context = PossessionCardDetailContext::WithMenu(store_);
    if (IsLentForEvolution(*result.BeforeCard))
      context.SpecialInfo = CardSpecialInfo::CreateTutorialEvolutionAfterCard();
    CardDetailFactory::PresentPosession(result.EvolutionCard, context,
                                        WhileAlive([this, card = result.EvolutionCard](const auto& closed) {
                                          // LeaveFor comes first. Only a detail that was simply
                                          // closed leads to the offer; its failure pops the
                                          // screen, which has no page left to show.
                                          if (!LeaveFor(closed)) Run(OfferPowerUp(card), OnFailure::POP);
                                        }));
  }

  Task<> OfferPowerUp(MetaCard card) {
    const int answer = co_await EvolutionAlertFactory::CreateEvolutionToPowerUp().WaitUntilSelected();
    // The evolved card goes straight on to its power-up; any other answer leaves the screen.
    answer == AlertIndex::POSITIVE ? CardBoxNavigator::PowerUp(*NavigationController(), card) : Pop();
  }

  std::vector<int> tabs_;  // by page
  std::shared_ptr<EvolutionView> topView_;
  std::shared_ptr<DeckStore> store_;
  std::optional<InvitationPause> pause_;
};

// --- The choice among several

class EvolutionCardListViewController : public EvolutionScreenBase<RebuiltViewController> {
 public:
  EvolutionCardListViewController(DisplayObjectContainer& container, UseCase useCase)
      : EvolutionScreenBase(std::move(useCase), container, Content::CARD_BOX_EVOLUTION_LIST, "進化 合成") {}

 private:
  void RemoveViews() override { EndView(list_); }

  void Build() override {
    const auto create = [this] {
      // A cell gives out two actions: the first shows the evolved card's detail, the second opens
      // the paged screen at the cell's index, with the same use case.
      return std::make_shared<EvolutionCardStatusCellSwf>(
          [this](AbstractCell& cell, bool) {
            CardDetailFactory::PresentOther(useCase_->EvolutionCardAt(cell.Index).Card->Clone(), std::nullopt, nullptr);
          },
          [this](AbstractCell& cell) {
            Push(std::make_shared<EvolutionViewController>(Container(), useCase_, cell.Index));
          });
    };
    const auto update = [this](EvolutionCardStatusCellSwf& cell) {
      const EvolutionCardModel& target = useCase_->EvolutionCardAt(cell.Index);
      cell.Update(target.EvoType, target.Card);
    };
    // Build may run more than once, so the former list is ended before a new one is added.
    EndView(list_);
    list_ = View().AddChild(std::make_shared<ListView<EvolutionCardStatusCellSwf>>(nullptr, create, update));
    list_->UpdateTableRect(ContentRectOf(*this), 50, 30, 30, 0);
    list_->AddScrollViewChild(LinkageSWF::CreateMovieClip(LinkageSWF::CARD_EVOLVE, "MessageSelect"), 40, 100);
    list_->UpdateCellCount(useCase_->EvolutionCardCount());
  }

  std::shared_ptr<ListView<EvolutionCardStatusCellSwf>> list_;
};

// Opens an evolution for a card alone, without the list of base cards before it, and therefore
// with a use case of its own. The choice depends on the screen type and not on the number of
// evolutions: EvolutionCardListScreen shows the list even for one.
template <class Screen>
ScreenPtr OpenFor(DisplayObjectContainer& container, const Screen& screen) {
  const auto useCase = std::make_shared<EvolutionCardUseCase>();
  useCase->SetTargetCard(screen.card);
  return MakeEvolution(container, useCase, std::is_same_v<Screen, EvolutionCardListScreen>);
}

}  // namespace

// Without a choice the first page is opened, index 0.
ScreenPtr MakeEvolution(DisplayObjectContainer& container, UseCase useCase, bool hasChoice) {
  if (hasChoice) return std::make_shared<EvolutionCardListViewController>(container, std::move(useCase));
  return std::make_shared<EvolutionViewController>(container, std::move(useCase), 0);
}

void RegisterEvolutionScreens() {
  Screens::Register<EvolutionScreen>(OpenFor<EvolutionScreen>);
  Screens::Register<EvolutionCardListScreen>(OpenFor<EvolutionCardListScreen>);
}

}  // namespace game
