// The deck behind a code: against the player's own cards, to become one of his decks, or only to go into the warehouse.
#include "game/definitions/app/screens/decks.h"
#include "game/models/decks/deck_area.h"
#include "game/models/decks/deck_types.h"
#include "game/screens/decks/deck_codes.h"
#include "game/screens/decks/deck_steps.h"
#include "game/screens/decks/stock_flows.h"
#include "game/services/app/application_lock.h"
#include "game/services/data/deck_requests.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/endpoints.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/decks/deck_view.h"
#include "game/ui/frame/navigation_controller.h"
#include "game/ui/frame/notices.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

// A deck with a plate above it and a footer below. The footer's symbol is chosen by the screen,
// which then attaches buttons to the parts that this symbol has.
class DeckRecipePreviewView : public DeckView {
 public:
  DeckRecipePreviewView(SelectCard selectCard, std::string_view footerSymbol)
      : DeckView(std::move(selectCard), nullptr), footer_(CreateDeckClip(footerSymbol)) {
    const auto header = CreateDeckClip("DeckRecipePreviewPlate");
    // The plate ends 10 units above the deck: one that is 90 high is placed at y = -100.
    ChromeParts::Place(*Asset(), header, PSD_PLATE_WIDTH / 2, -10 - header->height());
    AddFooter(footer_, 0);
  }

  float PSDHeight() const override { return 1200; }
  void FitInto(const Rectangle& area) { LayoutUtils::ContainInRect(*this, StandardDisplayRect(area, 130, 60)); }

  // `clip` is looked up inside the footer, so it has to be a part of the symbol given to the
  // constructor. The view keeps the button; it is returned so that the caller can set its state.
  std::shared_ptr<UIButtonSwf> AddButton(std::string_view clip, DeckAction action) {
    return AddDestroyableItem(FramedDeckButton(*AsMovieClip(footer_, clip), std::move(action)));
  }
  std::shared_ptr<DeckRecommendButton> AddRecommendButton(AIDeckStatus status, DeckAction action) {
    return AddDestroyableItem(
        std::make_shared<DeckRecommendButton>(AsMovieClip(footer_, "recommend_btn"), status, std::move(action)));
  }

 private:
  std::shared_ptr<MovieClip> footer_;
};

// Holds what both previews share: the deck view, its end, and saving the code to the warehouse.
// The subclasses make deckView_, each at its own time, so it is null until then.
class AbstractRecipePreviewViewController : public AppViewController {
 public:
  AbstractRecipePreviewViewController(DisplayObjectContainer& container, std::string title, ScreenLook look = {})
      : AppViewController(container, game::Content::DECK_RECIPE_PREVIEW, std::move(title), std::move(look)) {}

  // The view does not outlive an appearance. A subclass that can appear again has to build it
  // anew.
  void Disappear(bool animated) override {
    AppViewController::Disappear(animated);
    DeckSteps::ClearRightItems(*this);
    EndView(deckView_);
  }

  void Destroy() override {
    EndView(deckView_);
    AppViewController::Destroy();
  }

 protected:
  // deckView_ must exist. The view gets an adjusted clone, so the preview that the screen goes on
  // working with is left as it was.
  void ShowDeck(const CardDeckModel& preview, const DeckBattleArea* area) {
    deckView_->Update(
        DeckViewDTO::WithoutWarnings(std::make_shared<CardDeckModel>(preview.CloneWithSkillAdjust()), area));
  }

  // The arguments are taken by value because the coroutine goes on after its caller has returned.
  // The screen closes only if the code was saved; otherwise it stays as it is.
  Task<> SaveToStock(std::shared_ptr<DeckStore> store, std::string code, std::function<void()> showList) {
    if (const bool isSaved = co_await StockFlows::SaveRecipe(store, code, showList); isSaved) Pop();
  }

  std::shared_ptr<DeckRecipePreviewView> deckView_;
};

// preview_ is the whole recipe, including cards that the player lacks, and is what the screen
// shows. What gets registered or kept for a recommendation is always OwnCardsDeck, which is
// derived from it.
class DeckRecipePreviewViewController : public AbstractRecipePreviewViewController {
 public:
  DeckRecipePreviewViewController(DisplayObjectContainer& container, DeckScreenContext context,
                                  const CardDeckModel& source, const DeckRecipeModel& recipe, bool isFromWarehouse)
      : AbstractRecipePreviewViewController(container, "デッキ編成"),
        context_(std::move(context)),
        code_(recipe.DeckRecipeId),
        isFromWarehouse_(isFromWarehouse),
        preview_(DeckCodes::PreviewService().CreatePreviewDeck(source, recipe, UserManager::Instance().CardBank,
                                                               context_.store->GetAllPosessionCards())) {}

  void Appear(bool animated, game::Content::Name destination, const NavigationOptions& options) override {
    AppViewController::Appear(animated, destination, options);
    DeckSteps::AppearWithKind(*this, *context_.store, preview_.Kind(), true);
    // A recipe from the warehouse whose cards are all owned leaves nothing to decide, so it is set
    // at once and no views are built. A failure has to pop, since the screen would be empty.
    if (isFromWarehouse_ && !OwnCardsDeck().IsShortCard()) return Run(SetWithoutPreview(), OnFailure::POP);
    AddViews();
    UpdateDisplay();
  }

 private:
  // Derived anew on each call, and it may turn out short or empty. Callers that need one deck
  // throughout keep the result in a local.
  CardDeckModel OwnCardsDeck() const { return DeckRecipePreviewService::CreateOwnCardsDeck(preview_); }

  void AddViews() {
    // Appear can run more than once, so a view that is still there is ended before the next is
    // added.
    EndView(deckView_);
    deckView_ = View().AddChild(std::make_shared<DeckRecipePreviewView>(
        [this](const MetaCard& card, bool) { PresentCardDetail(card->UqId); }, "DeckRecipePreviewButtons"));
    deckView_->FitInto(
        LayoutUtils::CalculateContentRect(LayoutUtils::NAV_BAR_H, context_.contentBottomMargin, true, false));

    const CardDeckModel own = OwnCardsDeck();
    // A recipe that comes from the warehouse need not be saved there again.
    deckView_->AddButton("saveStockDeck_btn", [this] { SaveToStockDeckRecipe(); })->SetEnabled(!isFromWarehouse_);
    // With no owned card the button only looks disabled. It still takes the tap, so that SetDeck
    // can tell the player why the deck cannot be saved.
    deckView_->AddButton("saveDeck_btn", [this] { Run(SetDeck(), OnFailure::STAY); })
        ->UpdateNormalColor(own.IsEmpty() ? UIButtonColor::DISABLED_COLOR : UIButtonColor::DEFAULT_COLOR);
    const AIDeckStatus status = context_.store->AIDeckStatus.GetAIDeckStatus(preview_.Kind());
    // A recommendation fills gaps, so it is offered only while cards are missing.
    deckView_->AddRecommendButton(status, [this] { Run(Recommend(), OnFailure::STAY); })->Enabled(own.IsShortCard());
  }

  void UpdateDisplay() {
    // There is no view when Appear set the deck directly, or after Disappear has ended it.
    if (!deckView_) return;
    ShowDeck(preview_, DeckAreaOf(context_.battleArea.get()));
    deckView_->SetDisableReasons(DeckRecipePreviewService::CreateCardDisableReasonTable(preview_));
  }

  // The card is looked up by its id in the preview, so the detail shows the card as this deck
  // holds it. No store is passed, so it cannot be sold from here.
  void PresentCardDetail(const std::string& uqId) {
    DeckSteps::PresentDetail(*this, {preview_.CardByUqId(uqId), preview_.KindInfo(), context_.battleArea},
                             [this](const auto&) { UpdateDisplay(); });
  }

  // Tells which of the three choices was made for a code: "stock", "set" or "recommend". Recipes
  // from the warehouse are not logged.
  void SendReserveLog(std::string_view reserveType) const {
    if (!isFromWarehouse_) Endpoints::ReserveDeckRecipeLogAPI(code_, reserveType).SendLog();
  }

  void SaveToStockDeckRecipe() {
    // Sent before the attempt, so the log counts the choice even if saving then fails.
    SendReserveLog("stock");
    Run(SaveToStock(context_.store, code_, [] { PresentStockDecks(StockDeckLoadContext::None(), nullptr); }),
        OnFailure::STAY);
  }

  // Pops whatever the outcome: the screen has no views to return to, and Register has told the
  // errors by then.
  Task<> SetWithoutPreview() {
    co_await DeckSteps::Register(DeckRequests::SetDeck(context_.store, OwnCardsDeck()));
    Pop();
  }

  // The list judges the deck by the rules afterwards.
  Task<> SetDeck() {
    SendReserveLog("set");
    // Taken once and kept across the waits, so the deck that the player is asked about is the very
    // one that is registered.
    const CardDeckModel own = OwnCardsDeck();
    // The checks go from refusal to question: an empty deck ends here, a short one needs the
    // player's consent, and only then does MayReplace ask about the deck that would be lost.
    if (own.IsEmpty()) {
      Alert::Create(std::nullopt, "所持している駒が一体もないためこのデッキは保存できません。");
      co_return;
    }
    if (own.IsShortCard()) {
      if (const bool isSure = co_await DeckSteps::Confirmed(Alert::Create(
              "そのまま保存", "未所持の駒は空欄の状態で保存されますが、そのまま保存しますか？", "保存", "やめる"));
          !isSure)
        co_return;
    }
    if (const bool isSure = co_await DeckSteps::MayReplace(*context_.store, own); !isSure) co_return;
    if (const auto outcome = co_await DeckSteps::Register(DeckRequests::SetDeck(context_.store, own));
        outcome == DeckSteps::Registration::DONE)
      Pop();
  }

  Task<> Recommend() {
    SendReserveLog("recommend");
    // The player has been told the reason when this is false, so there is nothing more to say.
    if (!DeckSteps::CanRecommend(*context_.store, preview_.Kind())) co_return;
    if (const bool isSure = co_await DeckSteps::Confirmed(Alert::Create(
            "オススメ編成", "所持駒を残してオススメ編成をしますか？", AlertLabel::POSITIVE, AlertLabel::NEGATIVE));
        !isSure)
      co_return;
    // The owned cards are what the recommendation keeps, but type and cost come from the full
    // recipe. If the recipe costs 100 and the owned part 60, then 100 is handed on, so the
    // proposal aims at the recipe and not at its remains.
    Push(MakeDeckRecommendSetting(Container(), {.battleArea = context_.battleArea,
                                                .store = context_.store,
                                                .deck = std::make_shared<CardDeckModel>(OwnCardsDeck()),
                                                .contentBottomMargin = context_.contentBottomMargin,
                                                .deckType = DeckTypeSpecification::GetDeckType(preview_),
                                                .deckCost = preview_.GetCostTotal()}));
  }

  // Must stay declared before preview_, whose initialiser reads the store through it.
  DeckScreenContext context_;
  std::string code_;
  bool isFromWarehouse_;
  CardDeckModel preview_;
};

// It shows every card as the catalogue does, whether the player owns it or not.
class DeckRecipePreviewFromStockViewController : public AbstractRecipePreviewViewController {
 public:
  DeckRecipePreviewFromStockViewController(DisplayObjectContainer& container, std::string code)
      : AbstractRecipePreviewViewController(container, "デッキ倉庫", StockFlows::Look()), code_(std::move(code)) {}

  void Appear(bool animated, game::Content::Name destination, const NavigationOptions& options) override {
    AppViewController::Appear(animated, destination, options);
    LoopAnimationSynchronizer::Start();
  }

 private:
  // Nothing is shown until both the recipe and a usable store are there; AddViews comes last
  // because its button needs the store.
  Task<> Enter() override {
    const DeckRecipeModel recipe = co_await DeckCodes::Load(code_);
    // No deck of the player is to be replaced, so a passing one of the recipe's kind, with a blank
    // name, stands in as the source.
    CardDeckModel source(1, std::make_shared<DeckKindInfoModel>(recipe.Kind));
    source.SetDeckName(" ");
    UserManager& user = UserManager::Instance();
    // The list of owned cards is left empty on purpose: the preview is built from the card bank
    // alone.
    const auto preview = std::make_shared<CardDeckModel>(
        DeckCodes::PreviewService().CreatePreviewDeck(source, recipe, user.CardBank, {}));

    std::shared_ptr<DeckStore> store = user.LastDeckStore();  // which knows how full the warehouse is
    // The last store is used again if it is clean, which saves a request. A missing or dirty one
    // is fetched anew.
    if (!store || store->IsDirty()) {
      store = co_await UnderLock(user.RefreshDeckStoreAsync(DeckStoreRequestContext::CardBox()));
    }
    AddViews(preview, store);
  }

  void AddViews(const CardDeck& preview, const std::shared_ptr<DeckStore>& store) {
    // Captures the shared deck and not the screen, so the deck lives as long as the view that
    // calls this.
    const auto showCard = [preview](const MetaCard& card, bool) {
      DeckSteps::PresentReadOnly({preview->CardByUqId(card->UqId), preview->KindInfo()});
    };
    deckView_ = View().AddChild(std::make_shared<DeckRecipePreviewView>(showCard, "SaveStockDeckButton_L"));
    deckView_->FitInto(StockFlows::ContentRect());
    // The button holds on to the store, which may have been fetched just for this screen and have
    // no other owner here.
    deckView_->AddButton(
        "base_mc", [this, store] { Run(SaveToStock(store, code_, WhileAlive([this] { Pop(); })), OnFailure::STAY); });
    // No battle is meant here, so no battle's rule is applied.
    ShowDeck(*preview, nullptr);
  }

  std::string code_;
};

}  // namespace

ScreenPtr MakeRecipePreview(DisplayObjectContainer& container, const DeckScreenContext& context,
                            const CardDeckModel& source, const DeckRecipeModel& recipe, bool isFromWarehouse) {
  return std::make_shared<DeckRecipePreviewViewController>(container, context, source, recipe, isFromWarehouse);
}

ScreenPtr MakeRecipePreviewFromStock(DisplayObjectContainer& container, std::string code) {
  return std::make_shared<DeckRecipePreviewFromStockViewController>(container, std::move(code));
}

}  // namespace game
