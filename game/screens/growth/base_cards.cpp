// Where both roads begin: the player chooses the card that is to grow.
#include "game/definitions/app/screens/growth.h"
#include "game/models/decks/deck_store.h"
#include "game/screens/growth/evolution.h"
#include "game/screens/growth/growth.h"
#include "game/screens/growth/growth_requests.h"
#include "game/services/app/application_lock.h"
#include "game/services/assets/linkage_swf.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/api_clock.h"
#include "game/ui/alerts/growth_alerts.h"
#include "game/ui/cards/own_cards.h"
#include "game/ui/cards/section_card_list.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/menus/hint_panels.h"
#include "game/ui/menus/sort_info.h"
#include "game/ui/menus/tutorial_view.h"
#include "game/ui/widgets/lists/section_table_view.h"

namespace game {
namespace {

// What differs between the two lists.
struct Road {
  // The content name under which the list is registered and opened.
  Content::Name content;
  const char* title;
  // Both makers depend on the tab's box type, so each tab gets sorts and filters of its own.
  CardSortInfoFactory::Info (*sorts)(CardBoxStateType);
  CardFilterList (*filters)(const DeckStore&, CardFilterFactory::Checked, CardBoxStateType);

  // The lesson that is given once, with a card that is lent for it.
  const TutorialLessonFlag& lesson;
  // The unique id of the lent card. It serves to see whether the card is in the box already, to
  // name it to the list, and to choose it when the lesson ends.
  const char* lentCard;
  void (*lend)();
  // Shows the hint panel and calls back when the lesson may go on; Teach waits for that call.
  void (*open)(HintPanelFactory::Callback opened);
  TutorialStep firstStep;
};

void LendForPowerUp() {
  const TutorialPowerUpModel lesson = GrowthLessons::PowerUp();
  UserManager::Instance().InjectTutorialPowerUpData(lesson.NeedGold(), lesson.DistTargetCard, lesson.DistMaterialCard,
                                                    true);
}

void LendForEvolution() {
  UserManager::Instance().InjectTutorialEvolutionData(TutorialEvolutionModel(APIClock::Now()).DistTargetCard, true);
}

// The run that both lists share. Enter brings the box up to date, lets the derived class fetch its
// own data through Prepare, builds the list, teaches the lesson if it is due, and finally chooses
// a card that was asked for, just as a tap would. Derived classes must supply Choose, and may add
// to Prepare and UpdateThumbnail.
class BaseCardBoxViewController : public AbstractSectionCardListViewController {
 public:
  bool BackableByAndroidBackButton() const override { return !IsTutorialShown(); }

 protected:
  BaseCardBoxViewController(DisplayObjectContainer& container, const Road& road)
      : AbstractSectionCardListViewController(container, road.content, road.title), road_(road) {}

  virtual Task<> Prepare() { co_return; }  // under the lock
  virtual void Choose(const MetaCard& card) = 0;

 private:
  Task<> Enter() override {
    co_await LoadSwfBundles(LinkageSWF::CARD_BOX);
    AdoptNewerStore(store_);
    // The box is fetched again only when there is none or it is marked dirty; otherwise the one at
    // hand is used.
    if (!store_ || store_->IsDirty()) {
      store_ = co_await UserManager::Instance().RefreshDeckStoreAsync(DeckStoreRequestContext::CardBox());
    }
    store_->ChangeContext(DeckKind::NORMAL);
    // This has to finish before the list is built, because the evolution thumbnails read the
    // statuses that it retrieves.
    co_await Prepare();
    // A card asked for by the navigation takes precedence: the lesson is then left for another
    // visit.
    const bool isLesson = CurrentNavigationOptions.CardUqId.empty() && road_.lesson.IsDisplayRequired();
    // The card is lent before the list is built, and not a second time if the box still holds it.
    if (isLesson && !store_->CardBox().Item(road_.lentCard)) road_.lend();
    // The lock ends before the lesson, which waits for the player's own taps.
    ApplicationLock::Unlock();
    AddCardBoxView();
    if (isLesson) {
      co_await Teach();
    }
    // After a lesson the lent card is taken, whatever else the options say. If the box has no such
    // card, the list just stays open.
    const MetaCard asked = store_->CardBox().Item(isLesson ? road_.lentCard : CurrentNavigationOptions.CardUqId);
    if (!asked) co_return;
    // Cleared before the choice, or the same card would be chosen again the next time Enter runs.
    CurrentNavigationOptions = {};
    Choose(asked);
  }

  // Turns the panel's callback into something to wait for, then points at the first cell of the
  // first section. The step's result is not used: Enter picks the lent card by its id afterwards.
  Task<> Teach() {
    const CompletionSource<> opened;
    road_.open([opened] { opened.SetResult(); });
    co_await opened.GetTask();
    Task<int> choosing = ShowTutorial(road_.firstStep, {TableView()->GetCellRect({0, 0})});
    co_await choosing;
  }

  std::optional<std::string> GetTutorialCardUqId() const override { return road_.lentCard; }

  static CardBoxStateType TypeOfTab(int tab) {
    return tab == 0 ? CardBoxStateType::NORMAL : CardBoxStateType::REINFORCE;
  }

  int NumOfTabs() const override { return 2; }
  // Both tabs start from the same cards. What sets them apart is the state, the sorts and the
  // filters.
  std::vector<MetaCards> GetAllCards(int) const override { return {store_->GetAllPosessionCards()}; }
  const game::DeckStore* DeckStore() const override { return store_.get(); }
  State CreateState(int tab) const override {
    return std::make_shared<CardBoxState>(tab == 0 ? CardBoxNormalState() : CardBoxReinforceState());
  }
  std::shared_ptr<ICardSortInfo> CreateSortInfo(int tab) const override { return road_.sorts(TypeOfTab(tab)); }
  CardFilterList CreateFilterInfoList(int tab) const override {
    // The filters are made from the boxes ticked on this very tab, so the tab's state must exist
    // by now; at() throws for a tab out of range.
    return road_.filters(*store_, AllTabStates().at(static_cast<std::size_t>(tab))->CheckedFilterIndexList,
                         TypeOfTab(tab));
  }

  void OnAppearCard(CardThumbnailSwf& thumbnail) override { UpdateThumbnail(thumbnail); }

  void OnSelectCard(CardThumbnailSwf& thumbnail) override {
    if (thumbnail.InvalidCard()) return;
    const MetaCard card = thumbnail.Card;
    // A short tap chooses the card, and a long one opens its detail.
    if (!thumbnail.IsLongTouch()) return Choose(card);
    PresentOwnCardDetail(*this, card, PossessionCardDetailContext::WithMenu(store_), [this](const auto& result) {
      // A newer store may differ in any card, so the whole list is filtered again and a sold card
      // needs no separate removal. Without one, only the sold card goes and the visible cells are
      // refreshed.
      if (AdoptNewerStore(store_)) return Refilter(false);
      if (result.IsSaled) RemoveCard(result.Card->UqId);
      TableView()->UpdateVisibleCells();
    });
  }

  // Held by value, since the derived constructors pass a temporary.
  const Road road_;
  std::shared_ptr<game::DeckStore> store_;
};

class PowerUpCardBoxViewController : public BaseCardBoxViewController {
 public:
  explicit PowerUpCardBoxViewController(DisplayObjectContainer& container)
      : BaseCardBoxViewController(
            container,
            {Content::CARD_BOX_POWER_UP_TOP, "強化 ベース駒選択", CardSortInfoFactory::GetPowerUpCardBox,
             CardFilterFactory::CreateCardBox, TutorialFlagList::GUIDE_POWERUP, TutorialPowerUpModel::TARGET_CARD_UQID,
             LendForPowerUp, HintPanelFactory::PresentPowerUpIfRequired, TutorialStep::PowerUpSelectTarget}) {}

 private:
  void UpdateThumbnail(CardThumbnailSwf& thumbnail) override {
    if (thumbnail.InvalidCard()) return;
    BaseCardBoxViewController::UpdateThumbnail(thumbnail);
    thumbnail.SetDisableReason(PowerUpValidator::GetPowerUpDisableReason(*thumbnail.Card));
  }

  // The check reports through the callback, at once or after an alert, and the next screen is
  // pushed only if it allows the power-up.
  void Choose(const MetaCard& card) override {
    const auto checked = [this, card](bool isPossible) {
      if (isPossible) Push(Screens::Make(Container(), PowerUpScreen{card}));
    };
    PowerUpAlertFactory::ShowDisablePowerUpCheckAlertIfRequired(*card, WhileAlive(checked));
  }
};

class EvolutionCardBoxViewController : public BaseCardBoxViewController {
 public:
  explicit EvolutionCardBoxViewController(DisplayObjectContainer& container)
      : BaseCardBoxViewController(
            container, {Content::CARD_BOX_EVOLUTION_TOP, "進化 駒選択", CardSortInfoFactory::GetEvolutionCardBox,
                        CardFilterFactory::CreateEvolutionCardBox, TutorialFlagList::GUIDE_EVOLUTION,
                        TutorialEvolutionModel::TARGET_CARD_UQID, LendForEvolution,
                        HintPanelFactory::PresentEvolutionIfRequired, TutorialStep::EvolutionSelectTarget}) {}

 private:
  Task<> Prepare() override {
    // The use case lives as long as this screen and still carries the last chosen card, so it is
    // cleared on each entry. The statuses are dropped only when they have changed.
    if (useCase_->IsCanEvolutionStatusChanged()) useCase_->ClearCanEvolution();
    useCase_->Clear();
    return useCase_->RetrieveCanEvolution();
  }

  void UpdateThumbnail(CardThumbnailSwf& thumbnail) override {
    if (thumbnail.InvalidCard()) return;
    BaseCardBoxViewController::UpdateThumbnail(thumbnail);
    // One reading of the clock serves both questions below, so they cannot disagree about an
    // evolution that starts or ends in between.
    const double now = APIClock::Now();
    const MetaCardModel& card = *thumbnail.Card;
    thumbnail.SetEnabled(EvolutionValidator::ExistEvolutionCard(card, now));
    thumbnail.EvolutionIcons(useCase_->GetCanEvolutionType(card.UqId), card.GeneralEvolutionEnabled(now));
  }

  void Choose(const MetaCard& card) override {
    const double now = APIClock::Now();
    // Counted at the tap: one possible evolution gives false and opens its page directly, three
    // give true and open the list first.
    const auto checked = [this, card, hasChoice = card->GetEvolutionCardsCount(now) > 1](bool isPossible) {
      if (!isPossible) return;
      // Whatever belongs to an earlier card goes before the new target is set; the other way
      // round, the new target would be at risk too.
      useCase_->Clear();
      useCase_->SetTargetCard(card);
      Push(MakeEvolution(Container(), useCase_, hasChoice));
    };
    EvolutionAlertFactory::ShowEvolveCardCheckAlertIfRequired(*card, now, WhileAlive(checked));
  }

  // Shared, because the evolution screens pushed from here work on the same object and hold it as
  // well.
  const std::shared_ptr<EvolutionCardUseCase> useCase_ = std::make_shared<EvolutionCardUseCase>();
};

}  // namespace

void RegisterBaseCardScreens() {
  Screens::Register(Content::CARD_BOX_POWER_UP_TOP, Screens::Maker<PowerUpCardBoxViewController>);
  Screens::Register(Content::CARD_BOX_EVOLUTION_TOP, Screens::Maker<EvolutionCardBoxViewController>);
}

}  // namespace game
