// Recommended decks: one screen asks what kind of deck is wanted and which cards it is to keep, the next shows what the
// service proposes.
#include <algorithm>

#include "engine/base/number_text.h"
#include "engine/display/stage.h"
#include "game/definitions/app/screens/decks.h"
#include "game/definitions/decks/deck_definition.h"
#include "game/models/decks/deck_area.h"
#include "game/models/decks/deck_types.h"
#include "game/screens/decks/deck_steps.h"
#include "game/screens/decks/spotlight.h"
#include "game/services/app/application_lock.h"
#include "game/services/data/deck_requests.h"
#include "game/services/server/api_clock.h"
#include "game/ui/chrome/frames.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/decks/deck_menus.h"
#include "game/ui/decks/deck_view.h"
#include "game/ui/frame/navigation_controller.h"
#include "game/ui/frame/notices.h"
#include "game/ui/frame/rebuilt_screen.h"
#include "game/ui/menus/deck_menu_entries.h"
#include "game/ui/thumbnails/card_thumbnail.h"
#include "game/ui/widgets/lists/scroll_view.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

// A piece of the recommendation's artwork, with buttons on its parts.
class RecommendSheet : public AppDisplayObjectContainer {
 public:
  // The symbol comes from the DECK_RECOMMEND artwork, which has to be loaded before a sheet is
  // made; Enter waits for it.
  explicit RecommendSheet(std::string_view symbol)
      : AppDisplayObjectContainer(CreateDeckClip(symbol, LinkageSWF::DECK_RECOMMEND)) {}

  std::shared_ptr<MovieClip> Part(std::string_view name) const { return AsMovieClip(Asset(), name); }
  // In the coordinates of the stage, as the spotlights need them, so the sheet must already be
  // placed there.
  Rectangle RectOf(std::string_view name) const { return Part(name)->GetBounds(stage()); }
  void AddButton(MovieClip& clip, DeckAction action) {
    AddDestroyableItem(ChromeParts::ButtonOn(clip, std::move(action)));
  }
  using AppDisplayObjectContainer::AddDestroyableItem;
};

// Keeps none of the choices itself. Taps go out through the actions, and the controller answers by
// calling ShowChoice and ShowCards with its new state.
class DeckRecommendSettingView : public RecommendSheet {
 public:
  // Together with the button's cell this makes 16 cells, four rows of four.
  static constexpr int MAX_CARDS = 15;
  struct Actions {
    DeckAction cost, type, reset, pickCards;
    DeckView::SelectCard selectCard;
  };

  // Both symbols must have the same part names, since the code below looks them up without regard
  // to isBeginner.
  DeckRecommendSettingView(bool isBeginner, const Actions& actions)
      : RecommendSheet(isBeginner ? "DeckSettingQuestBeginnerView" : "DeckSettingView"),
        deck_(Part("deck_mc")),
        selectCard_(actions.selectCard) {
    AddButton(*Part("pulldownDeckCost_mc"), actions.cost);
    AddButton(*Part("pulldownDeckType_mc"), actions.type);
    AddButton(*AsMovieClip(deck_, "reset_btn"), actions.reset);
    // Copies the action, because the button outlives the `actions` that the caller passed by
    // reference.
    const auto pick = [pickCards = actions.pickCards](UIButtonSwf&) { pickCards(); };
    // The button is the whole panel behind the cards; with the default colour it does not change
    // its look when pressed.
    AddDestroyableItem(std::make_shared<UIButtonSwf>(*AsMovieClip(deck_, "base_mc"), pick))->PressedColor =
        UIButtonColor::DEFAULT_COLOR;
  }

  void ShowChoice(int cost, DeckType type) {
    AsTextField(Part("pulldownDeckCost_mc"), "value_txt")->SetText(NumberText(cost));
    AsTextField(Part("pulldownDeckType_mc"), "value_txt")->SetText(DeckDefinition::Name(type));
  }

  // The first cell is that of the button.
  void ShowCards(const CardDeckModel& deck, const DeckBattleArea* area) {
    // The cards of the last call go first, so the method can be called after every change without
    // stacking thumbnails.
    RemoveCards();
    // One handler serves both a tap and a long touch, and the flag tells the controller which it
    // was.
    const auto tapped = [this](CardThumbnailSwf& card) { selectCard_(MetaCard(card.Card), card.IsLongTouch()); };
    // Cell 0 is left free, so card n of the deck, counted from 1, goes to cell n. Cell 1 lies at
    // (290, 32), cell 4 starts the second row at (73, 232), and cell 15 is the last at (724, 632).
    // A deck of 20 shows its first 15 cards.
    for (int cell = 1; cell <= std::min(deck.CardCount(), MAX_CARDS); ++cell) {
      const int row = cell / 4;
      const auto thumbnail =
          ChromeParts::Place(*deck_, CardThumbnailSwf::Create(tapped, true, false),
                             static_cast<float>(cell % 4 * 217 + 73), static_cast<float>(row * 200 + 32));
      thumbnail->Update(deck[cell - 1], CardSort::GETTIME);
      const CardSpecialInfo info = deck.KindInfo()->GetCardSpecialInfo(*deck[cell - 1], area);
      thumbnail->UpdateSpecialInfo(&info);
      cards_.push_back(thumbnail);
    }
  }

  void Destroy() override {
    RemoveCards();
    RecommendSheet::Destroy();
  }

 private:
  void RemoveCards() {
    // The list is emptied before the views are ended, so a second call finds nothing left to end.
    for (auto& card : std::exchange(cards_, {})) EndView(card);
  }

  std::shared_ptr<MovieClip> deck_;
  DeckView::SelectCard selectCard_;
  std::vector<std::shared_ptr<CardThumbnailSwf>> cards_;
};

// A sheet that scrolls on paper, above a footer.
class AbstractRecommendViewController : public RebuiltViewController {
 public:
  // The title is read from screen.type while the base is initialised, which is before `screen` is
  // moved into screen_.
  AbstractRecommendViewController(DisplayObjectContainer& container, game::Content::Name content,
                                  DeckRecommendScreen screen)
      : RebuiltViewController(container, content, std::string(DeckDefinition::Title(screen.type))),
        screen_(std::move(screen)) {}

  void Appear(bool animated, game::Content::Name destination, const NavigationOptions& options) override {
    RebuiltViewController::Appear(animated, destination, options);
    // The kind is that of the deck in the request, so store and deck must both be set, whichever
    // of the two screens this is.
    DeckSteps::AppearWithKind(*this, *screen_.store, screen_.deck->Kind(), false);
  }

  void Disappear(bool animated) override {
    RebuiltViewController::Disappear(animated);
    DeckSteps::ClearRightItems(*this);
  }

 protected:
  // Called before CreateSheet, because the room for the sheet depends on the footer's height.
  virtual std::shared_ptr<RecommendSheet> CreateFooter() = 0;
  virtual std::shared_ptr<RecommendSheet> CreateSheet() = 0;
  virtual Task<> ShowTutorial() = 0;  // to a beginner who has not completed it

  bool IsBeginner() const { return DeckDefinition::IsBeginner(screen_.type); }

  // Const: it stays the request as it was made. What the player changes lives in members of the
  // setting screen.
  const DeckRecommendScreen screen_;
  std::shared_ptr<RecommendSheet> footer_, sheet_;

 private:
  Task<> Enter() override {
    // The sheets are cut from this artwork, so the views can be made only after this wait.
    co_await UnderLock(LoadSwfBundles(LinkageSWF::DECK_RECOMMEND, LinkageSWF::DECK));
    AddViews();
    // Comes after AddViews, since the spotlights are measured on views that are already placed. It
    // is shown on each entry until the quest's tutorial is completed.
    if (IsBeginner() && !TutorialFlagList::BEGINNER_DECK_QUEST.IsCompleted()) Run(ShowTutorial(), OnFailure::STAY);
  }

  void AddViews() {
    using namespace LayoutUtils;
    footer_ = CreateFooter();
    FitToStageWidth(*footer_);
    // The footer stands on the tab bar's margin and overlaps it by one unit. With a stage of 1100,
    // a margin of 100 and a height of 150 it lies at 851, and the 249 units from there down are
    // kept out of the sheet's area.
    footer_->y = STAGE_H - screen_.contentBottomMargin - footer_->height() + 1;

    const Rectangle area = CalculateContentRect(NAV_BAR_H, STAGE_H - footer_->y, true, false);
    sheet_ = CreateSheet();
    // What nearly fits is shown whole, as a deck in a broad window.
    constexpr float TOP = 40, BELOW = 80, END = 16, LEAST = 0.85f;
    // `widest` fills the width and `whole` gets the entire sheet into the height. With widest 1.0,
    // a whole of 0.9 lies above 0.85 and is used, so nothing scrolls; a whole of 0.8 would shrink
    // the sheet too much, so it stays at 1.0 and scrolls; a whole of 1.3 is held to 1.0 by the
    // width.
    const float widest = area.width / PSD_W, whole = area.height / (TOP + sheet_->height() + END);
    const float scale = whole > widest * LEAST ? std::min(widest, whole) : widest;
    paper_ = View().AddChild(std::make_shared<PaperBackgroundView>(STAGE_W, STAGE_H));
    scroll_ = ChromeParts::Place(
        View(), std::make_shared<ScrollView>(area.width, area.height, TOP * scale, BELOW * scale), area.x, area.y);
    scroll_->AddItem(sheet_, scale, true);
    scroll_->SetContentSize(area.width, sheet_->height(), true);
    scroll_->SetMaskEnabled(true);
    // Puts the player back where he was before RemoveViews; done after the content has its size.
    scroll_->SetScrollY(scrollPosition_);
    // Made first for its height but added last, so that it lies over the sheet scrolling beneath
    // it.
    View().AddChild(footer_);
  }

  void RemoveViews() override {
    // Read before the scroll view is ended. It is null if the views were never added, and then the
    // old position stands.
    if (scroll_) scrollPosition_ = scroll_->ScrollY();
    // The sheet lies inside the scroll view, so it is ended before its holder.
    EndView(sheet_);
    EndView(scroll_);
    EndView(footer_);
    EndView(paper_);
  }

  std::shared_ptr<PaperBackgroundView> paper_;
  std::shared_ptr<ScrollView> scroll_;
  float scrollPosition_ = ScrollView::TOP;
};

class DeckRecommendPreviewViewController : public AbstractRecommendViewController {
 public:
  // Takes over the recommendation, which it needs for showing the deck, for registering it and for
  // the log when the player cancels.
  DeckRecommendPreviewViewController(DisplayObjectContainer& container, const DeckRecommendScreen& screen,
                                     AIDeckRecommendModel recommendation)
      : AbstractRecommendViewController(container, game::Content::DECK_RECOMMEND_PREVIEW, screen),
        recommendation_(std::move(recommendation)) {}

 private:
  // Refers into recommendation_. The setting screen has seen to it that the deck exists and is
  // complete before it opens this one.
  const CardDeckModel& Deck() const { return *recommendation_.CompletionCardDeck; }

  std::shared_ptr<RecommendSheet> CreateFooter() override {
    const auto footer = std::make_shared<RecommendSheet>("DeckPreviewFooterView");
    footer->AddButton(*footer->Part("cancel_btn"), [this] {
      DeckRequests::SendRecommendCancelLog(recommendation_);
      Pop();
    });
    footer->AddButton(*footer->Part("complete_btn"), [this] { Run(Complete(), OnFailure::STAY); });
    return footer;
  }

  std::shared_ptr<RecommendSheet> CreateSheet() override {
    const auto sheet = std::make_shared<RecommendSheet>("DeckPreviewView");
    sheet->Part("title_mc")->gotoAndStop(IsBeginner() ? 2 : 1);
    // Looks the card up again in the proposed deck. Without a store in the description it cannot
    // be sold from here, which would break the proposal.
    const auto showCard = [this](const MetaCard& card, bool) {
      DeckSteps::PresentDetail(*this, {Deck().CardByUqId(card->UqId), Deck().KindInfo(), screen_.battleArea},
                               [this](const auto&) { ShowDeck(); });
    };
    // Drawn inside the sheet's deck part and handed to the sheet as destroyable, so it ends with
    // the sheet and RemoveViews need not know of it.
    deckView_ =
        sheet->AddDestroyableItem(sheet->Part("deck_mc")->AddChild(std::make_shared<DeckView>(showCard, nullptr)));
    ShowDeck();
    return sheet;
  }

  void ShowDeck() {
    // Also called when a card's detail closes, by which time the screen may no longer be showing.
    if (!IsAppeared()) return;
    deckView_->Update(DeckViewDTO::WithoutWarnings(std::make_shared<CardDeckModel>(Deck().CloneWithSkillAdjust()),
                                                   DeckAreaOf(screen_.battleArea.get())));
  }

  Task<> ShowTutorial() override {
    const std::vector<Spotlight> pages{
        {footer_->RectOf("complete_btn"), "デッキができました！\nこのデッキでクエストに挑みましょう。"}};
    co_await ShowSpotlights(pages);
    // The tutorial is marked as completed before the deck is registered, so a failure there does
    // not make the beginner go through it again.
    co_await ProgressTutorial(TutorialFlagList::BEGINNER_DECK_QUEST, TutorialFlagList::BEGINNER_DECK_QUEST.COMPLETE);
    // The tutorial ends by doing what the complete button does, including its questions and its
    // errors.
    co_await Complete();
  }

  Task<> Complete() {
    if (const bool isSure = co_await DeckSteps::MayReplace(*screen_.store, Deck()); !isSure) co_return;
    // The recommendation goes along with the deck, so the request also tells where the deck came
    // from.
    const DeckSteps::Registration outcome =
        co_await DeckSteps::Register(DeckRequests::SetDeck(screen_.store, Deck(), &recommendation_));
    // ABANDONED goes back one screen, FAILED stays so that the player can try again, and only DONE
    // goes on to the line below.
    if (outcome == DeckSteps::Registration::ABANDONED) Pop();
    if (outcome != DeckSteps::Registration::DONE) co_return;
    // Skips the setting screen and returns to where the recommendation was asked for. An UNKNOWN
    // origin means the list of decks.
    const bool hasOrigin = screen_.fromContent != game::Content::UNKNOWN;
    NavigationController()->PopToViewController(hasOrigin ? screen_.fromContent : game::Content::DECK_FORMATION,
                                                game::Content::UNKNOWN, {.IsBeginnerDeck = IsBeginner()});
  }

  AIDeckRecommendModel recommendation_;
  std::shared_ptr<DeckView> deckView_;
};

class DeckRecommendSettingViewController : public AbstractRecommendViewController {
 public:
  // Works on a clone, so picking and resetting leave the deck of the request alone. The type is
  // settled in steps, of which the last to give a usable one wins: the kept cards, then a ready
  // recommendation, then the type that the opener asked for.
  DeckRecommendSettingViewController(DisplayObjectContainer& container, const DeckRecommendScreen& screen)
      : AbstractRecommendViewController(container, game::Content::DECK_RECOMMEND_SETTING, screen),
        kept_(screen.deck->Clone(false)),
        costs_(DeckAssistFactory::GetRecommendCosts(screen.type)),
        cost_(FirstRecommendCost(costs_, MaxCost(), screen.deckCost)) {
    if (IsDeckTypeRequired()) {
      // A starting value for kinds that need a type: if the kept cards give UNKNOWN, ChooseType
      // ignores it and COMBINATION remains.
      type_ = DeckType::COMBINATION;
      ChooseType(DeckTypeSpecification::GetDeckType(kept_));
    }
    // A ready recommendation replaces the kept cards altogether, with those of its cards that it
    // finds among the player's own.
    if (screen.recommend) {
      kept_.ClearAll();
      for (const MetaCard& card : screen.recommend->GetRecommendDeckCards(screen.store->GetAllPosessionCards()))
        kept_.AddCard(card);
      ChooseType(screen.recommend->DeckType);
    }
    if (screen.deckType) ChooseType(*screen.deckType);
  }

 private:
  int MaxCost() const { return kept_.KindInfo()->DeckRule.DeckCost; }
  // Where this holds, type_ is never UNKNOWN: the constructor starts from a real type, ChooseType
  // refuses UNKNOWN and the menu does not offer it.
  bool IsDeckTypeRequired() const {
    return kept_.KindInfo()->DeckRule.IsIkusaRule || DeckDefinition::IsRoyalBattle(kept_.Kind());
  }
  // UNKNOWN stands for no wish. Where a type is required it is dropped and the present type stays;
  // elsewhere it is taken like any other.
  void ChooseType(DeckType type) {
    if (type != DeckType::UNKNOWN || !IsDeckTypeRequired()) type_ = type;
  }

  // --- The views

  std::shared_ptr<RecommendSheet> CreateFooter() override {
    const auto footer = std::make_shared<RecommendSheet>("DeckSettingFooterView");
    footer->AddButton(*footer->Part("create_btn"), [this] { Run(RequestRecommendation(), OnFailure::STAY); });
    return footer;
  }

  std::shared_ptr<RecommendSheet> CreateSheet() override {
    const DeckRecommendSettingView::Actions actions{
        .cost = [this] { PresentCostMenu(); },
        .type = [this] { PresentTypeMenu(); },
        .reset = [this] { Run(Reset(), OnFailure::STAY); },
        .pickCards = [this] { Push(MakeMultipleCardPicker(Container(), PickerContext(), kept_, KeepPicked())); },
        .selectCard = [this](const MetaCard& card, bool isLongTouch) { SelectCard(card, isLongTouch); }};
    // The same object as sheet_, kept under its own type. It must be set before UpdateView, which
    // draws through it.
    view_ = std::make_shared<DeckRecommendSettingView>(IsBeginner(), actions);
    UpdateView();
    return view_;
  }

  void UpdateView() {
    // Menus and the card detail call this when they are done, which may be after the screen has
    // gone.
    if (!IsAppeared()) return;
    kept_.RemoveTavelabCards();
    // Takes the cards anew from the store's box, as one may have been changed or sold in its
    // detail. This must come before ShowCards, or old cards would be drawn.
    kept_ = kept_.Renew(screen_.store->CardBox());
    view_->ShowChoice(cost_, type_);
    view_->ShowCards(kept_, DeckAreaOf(screen_.battleArea.get()));
  }

  Task<> ShowTutorial() override {
    Rectangle title = sheet_->RectOf("title_mc"), cards = sheet_->RectOf("deck_mc");
    const float margin = 12 * LayoutUtils::CONTENT_SCALE();
    // Widened by the margin above and below: with a margin of 12, a title at y = 100 that is 50
    // high becomes y = 88 and 74 high.
    title = {title.x, title.y - margin, title.width, title.height + 2 * margin};
    // The sheet may reach under the footer, so the light is cut off there. Cards from y = 500 with
    // a height of 600 above a footer at 900 are lit for 400.
    cards.height = std::min(cards.height, footer_->y - cards.y);
    const std::vector<Spotlight> pages{{title, "クエストに合ったデッキを\n自動で編成できます。"},
                                       {sheet_->RectOf("appointment_mc"), "デッキのコストと属性は\nここで選べます。"},
                                       {cards, "使いたい駒は、\nこの枠に指定します。"},
                                       {cards, "今回はオススメの駒を\n指定しておきました。"},
                                       {footer_->RectOf("create_btn"), "さっそく\nデッキを作ってみましょう。"}};
    co_await ShowSpotlights(pages);
    // Goes on as if the create button had been pressed. The tutorial is not marked as completed
    // here but on the preview, so a beginner whose request fails sees these pages again next time.
    co_await RequestRecommendation();
  }

  // --- The choices

  void PresentCostMenu() {
    DeckMenus::PresentRecommendCostMenu(costs_, cost_, MaxCost(), WhileAlive([this](int cost) {
                                          cost_ = cost;
                                          UpdateView();
                                        }));
  }

  void PresentTypeMenu() {
    std::vector types(DeckAssistFactory::DECK_TYPE_LIST.begin(), DeckAssistFactory::DECK_TYPE_LIST.end());
    // No wish is the first entry, and only where the kind can do without a type.
    if (!IsDeckTypeRequired()) types.insert(types.begin(), DeckType::UNKNOWN);
    DeckMenus::PresentRecommendTypeMenu(types, type_, screen_.store->GetAllPosessionCards(),
                                        WhileAlive([this](DeckType type) {
                                          ChooseType(type);
                                          UpdateView();
                                        }));
  }

  Task<> Reset() {
    // With nothing to lose there is nothing to ask.
    if (kept_.IsEmpty()) co_return;
    if (const bool isSure = co_await DeckSteps::Confirmed(
            Alert::Create("リセット", "選んだ駒をリセットしますか？", "リセット", "やめる"));
        isSure)
      kept_.ClearAll();
    // Runs after either answer; after a refusal it merely draws the same cards again.
    UpdateView();
  }

  DeckScreenContext PickerContext() const { return {screen_.store, screen_.battleArea, screen_.contentBottomMargin}; }
  KeptCardsPicked KeepPicked() {
    // Only takes over the picked cards and draws nothing. CreateSheet shows them when the views
    // are built again.
    return WhileAlive([this](const CardDeckModel& picked) { kept_ = picked; });
  }

  void SelectCard(const MetaCard& card, bool isLongTouch) {
    // A long touch opens the detail, here with the store, so the card can be sold and UpdateView
    // has to follow. A tap opens the picker to exchange this one card.
    if (isLongTouch)
      DeckSteps::PresentDetail(*this, {card, kept_.KindInfo(), screen_.battleArea, screen_.store},
                               [this](const auto&) { UpdateView(); });
    else
      Push(MakeSingleCardPicker(Container(), PickerContext(), kept_, card->UqId, KeepPicked()));
  }

  // --- The request

  Task<> RequestRecommendation() {
    AIDeckRecommendModel recommendation(kept_, cost_, type_, screen_.stageId, APIClock::Now());
    // Kept for the whole request: the answer is read against the same cards from which the offer
    // was made.
    const MetaCards usable = screen_.store->UsableDeckRecommendAllCards();
    const MetaCards offered =
        AIDeckPosessionCardsSpec::CreateRequestCards(usable, *screen_.store->TargetDeckList(), kept_);
    // kept_ is read again after this wait to complete the deck, so it must stay the same as in the
    // request; the lock spans that time.
    const AIAnswer answer =
        co_await UnderLock(SendAIRequest(DeckRequests::DeckRecommendAIAPI(recommendation, offered)));
    // The player stays on this screen with his choices as they were, and can ask again.
    if (answer.Error) {
      Alert::Create("エラー", answer.Error->Message);
      co_return;
    }
    recommendation.SetResponse(answer.ResponseJSON, usable);
    // Needs the response first, and works from the cards to be kept together with the usable ones.
    recommendation.SetCompletionDeck(kept_, usable);
    // Sent before the check below, so that proposals that turn out incomplete are logged as well.
    DeckRequests::SendRecommendResultLog(recommendation);
    // Only a complete deck reaches the preview, which relies on this. Otherwise the player is told
    // that his cards do not suffice, and can change cost, type or cards.
    if (recommendation.CompletionCardDeck->IsCompletion())
      Push(std::make_shared<DeckRecommendPreviewViewController>(Container(), screen_, std::move(recommendation)));
    else
      Alert::Create("エラー", "条件に合う駒が不足しています。条件および所持駒を確認してください。");
  }

  // The order of these members matters: cost_ is initialised from costs_ and from MaxCost, which
  // reads the rule of kept_.
  CardDeckModel kept_;
  std::vector<int> costs_;
  int cost_;
  DeckType type_ = DeckType::UNKNOWN;
  std::shared_ptr<DeckRecommendSettingView> view_;
};

}  // namespace

ScreenPtr MakeDeckRecommendSetting(DisplayObjectContainer& container, const DeckRecommendScreen& screen) {
  return std::make_shared<DeckRecommendSettingViewController>(container, screen);
}

}  // namespace game
