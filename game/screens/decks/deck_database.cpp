// The database of strong decks: their list, one of them, and the ranking of the cards that its players use.
#include "game/definitions/app/screens/decks.h"
#include "game/models/cards/card_filter.h"
#include "game/screens/decks/deck_codes.h"
#include "game/screens/decks/deck_steps.h"
#include "game/services/app/application_lock.h"
#include "game/services/data/deck_requests.h"
#include "game/services/data/read_caches.h"
#include "game/services/server/endpoints.h"
#include "game/ui/cards/card_box_view.h"
#include "game/ui/chrome/navigation_bar.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/decks/deck_menus.h"
#include "game/ui/decks/deck_view.h"
#include "game/ui/frame/navigation_controller.h"
#include "game/ui/frame/rebuilt_screen.h"
#include "game/ui/widgets/buttons/tab_view.h"
#include "game/ui/widgets/icons/icon_factory.h"
#include "game/ui/widgets/lists/cells.h"
#include "game/ui/widgets/lists/section_table_view.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

// The clips come from the DECK_DATABASE bundle, which Enter loads before it calls AddViews.
std::shared_ptr<MovieClip> CreateDatabaseClip(std::string_view symbol) {
  return CreateDeckClip(symbol, LinkageSWF::DECK_DATABASE);
}

// The table shows its cells where the player has left them, and notes where he scrolls to.
void RefreshAt(SectionTableView& table, float& scrollPosition) {
  // The callback is taken off first, so that scrolling set off by the next two calls cannot
  // overwrite the saved position before it is restored. The new callback keeps a reference to
  // scrollPosition, which must therefore outlive the table. Both callers pass a field of their
  // controller.
  table.ScrollCallback = nullptr;
  table.UpdateVisibleCells();
  table.SetScrollY(scrollPosition);
  table.ScrollCallback = [&scrollPosition](float y) { scrollPosition = y; };
}

// Each appearance asks anew. When that fails, the stack goes back to its root.
class AbstractDeckDatabaseViewController : public RebuiltViewController {
 public:
  using RebuiltViewController::RebuiltViewController;

  void Appear(bool animated, game::Content::Name destination, const NavigationOptions& options) override {
    RebuiltViewController::Appear(animated, destination, options);
    if (auto* bar = GetNavigationBar()) bar->SetHiddenRightItemContainer(true);
    LoopAnimationSynchronizer::Start();
  }

 protected:
  // A screen that already has its data leaves this as it is, and Enter goes straight on to
  // AddViews. The detail screen does so, as its deck comes with the constructor.
  virtual Task<> Retrieve() { co_return; }
  virtual void AddViews() = 0;

 private:
  // Runs in a fixed order: bundles, then data, then views. AddViews may therefore count on loaded
  // clips and on a Retrieve that has succeeded.
  Task<> Enter() override {
    co_await LoadSwfBundles(LinkageSWF::DECK_DATABASE, LinkageSWF::DECK, LinkageSWF::CARD_BOX);
    // The lock covers the request, not the loading of the bundles above. An error is told to the
    // player and comes back as a value, so that the next line can choose between leaving and
    // building the views.
    const std::optional<APIError> error = co_await DeckSteps::TellingErrors(UnderLock(Retrieve()));
    error ? NavigationController()->PopToTopViewController(game::Content::UNKNOWN, {}) : AddViews();
  }
};

// A tab for each class of rarity, each with its own search and position.
class DeckDatabaseRankingViewController : public AbstractDeckDatabaseViewController {
 public:
  DeckDatabaseRankingViewController(DisplayObjectContainer& container, std::string archetypeId)
      : AbstractDeckDatabaseViewController(container, game::Content::DECK_DATABASE_RANKING, "編成ランキング",
                                           {.PreferredNavigationBarShadowHidden = true}),
        archetypeId_(std::move(archetypeId)) {}

 private:
  // What a tab keeps while its table is rebuilt. The tabs belong to the controller and not to the
  // views, so the search and the position are still there when the player comes back from another
  // screen.
  struct Tab {
    const char *emptySymbol, *titleSymbol;
    std::string searchText{};
    float scrollPosition = ScrollView::TOP;
  };

  Task<> Retrieve() override { ranking_ = co_await DeckRequests::DatabaseRanking(archetypeId_); }

  void AddViews() override {
    header_ =
        View().AddChild(std::make_shared<CardBoxHeader>(nullptr, nullptr, [this] { header_->ToggleNameSearch(); }));
    header_->SetPossessionCardHidden(true);
    // The first callback takes the text typed. The second builds the table anew, because its area
    // is worked out from the height of the header.
    header_->AddNameSearchInputField([this](const std::string& text) { Search(text); }, [this](bool) { AddTable(); });
    tabView_ = View().AddChild(std::make_shared<TabView>(CreateDatabaseClip("DeckDatabaseRankingTab"),
                                                         static_cast<int>(tab_), DeckDatabaseRankingModel::CLASSES,
                                                         [this](TabView&, int index) { ShowTab(index); }));
    // The tab view is laid out first, because the header is placed below it. ShowTab comes last,
    // as AddTable reads the heights of both, and it opens the tab that was shown before the views
    // were removed.
    tabView_->Layout(LayoutUtils::SCALE_X, LayoutUtils::RECT_EXCLUDE_TAB_NAV_BAR.y, 0);
    header_->y = tabView_->y + tabView_->TabHeight();
    ShowTab(static_cast<int>(tab_));
  }

  void ShowTab(int index) {
    tab_ = static_cast<std::size_t>(index);
    // The header gets a copy of the text. Search writes to the same field, so a reference to it
    // could change under the header if setting the text called Search back.
    header_->SetNameSearchText(std::string(tabs_.at(tab_).searchText), true);
    AddTable();
  }

  void Search(const std::string& text) {
    // exchange stores the new text and returns the old one, so the table is rebuilt only on a real
    // change. Going from "ab" to "abc" rebuilds it, and a second "abc" does nothing.
    if (std::exchange(tabs_[tab_].searchText, text) != text) AddTable();
  }

  // Builds the table of the current tab from nothing, for a change of the tab, of the search or of
  // the header.
  void AddTable() {
    // The old table goes before shown_ is replaced, because its delegates read shown_ for their
    // count and their cells.
    EndView(table_);
    Tab& tab = tabs_[tab_];
    // The filter works on a copy. ranking_ stays whole, so a shorter search text brings cards back
    // without a new request.
    shown_ = ranking_.Lists[tab_];
    // FilterName is given a list of this one card. An empty result means that the name does not
    // match, and the entry is dropped.
    std::erase_if(shown_,
                  [&](const auto& entry) { return FilterHelper::FilterName({entry.Card}, tab.searchText).empty(); });

    Rectangle area = LayoutUtils::RECT_EXCLUDE_TAB_NAV_BAR;
    const float covered = tabView_->TabHeight() + header_->BaseHeight();
    // The top moves down by as much as the height shrinks, so the lower edge stays in place. With
    // 150 covered, an area from 100 to 1100 becomes one from 250 to 1100.
    area.y += covered, area.height -= covered;
    // Index 0 puts the table behind the tabs and the header, which were added before it.
    table_ = View().AddChildAt(SectionTableView::CreateCardBox(area, 30), 0);
    table_->DelegateNumOfCellsInSection = [this](int) { return static_cast<int>(shown_.size()); };
    table_->DelegateSectionTitleHeight = [](int) { return 100.0f; };
    // tab refers to an element of tabs_, an array of fixed size in the controller, so the
    // reference stays good after this method has returned.
    table_->DelegateSectionTitle = [&tab](int) { return CreateDatabaseClip(tab.titleSymbol); };
    table_->DelegateEmpty = [&tab] { return CreateDatabaseClip(tab.emptySymbol); };
    table_->DelegateCell = [this](IndexPath path) { return ShowCard(shown_.at(static_cast<std::size_t>(path.Index))); };
    RefreshAt(*table_, tab.scrollPosition);
  }

  std::shared_ptr<CardThumbnailSwf> ShowCard(const DeckDatabaseRankingCardModel& entry) {
    // Captures nothing and reads the card from the thumbnail that was tapped. A reused thumbnail
    // thus opens the card that it shows now, not the one it was made for.
    const auto tapped = [](CardThumbnailSwf& card) {
      CardDetailFactory::PresentReference(card.Card->Id, std::nullopt, nullptr);
    };
    // Gives null when there is no cell to take over, and then one is made. Both kinds go through
    // the same updates below, so nothing of an earlier card's rank remains.
    auto thumbnail = table_->ReuseCell<CardThumbnailSwf>();
    if (!thumbnail) thumbnail = CardThumbnailSwf::Create(tapped, false, false);
    thumbnail->Update(entry.Card, CardSort::DECK_DATABASE_RANKING);
    thumbnail->SetRank(entry.Ranking);
    return thumbnail;
  }

  void RemoveViews() override {
    EndView(header_);
    EndView(tabView_);
    EndView(table_);
  }

  std::string archetypeId_;
  DeckDatabaseRankingModel ranking_;
  // The order counts: tab_ is the index into this array, into the lists of ranking_ and of the tab
  // view alike.
  std::array<Tab, DeckDatabaseRankingModel::CLASSES> tabs_{{{"NotFoundRankingTextSPlus", "RankingSectionText20"},
                                                            {"NotFoundRankingTextAPlus", "RankingSectionText40"},
                                                            {"NotFoundRankingTextB", "RankingSectionText5"}}};
  std::size_t tab_ = 0;
  // The entries of the current tab that pass its search. The delegates of table_ read them, so a
  // change here needs a new table.
  std::vector<DeckDatabaseRankingCardModel> shown_;
  std::shared_ptr<TabView> tabView_;
  std::shared_ptr<CardBoxHeader> header_;
  std::shared_ptr<SectionTableView> table_;
};

// Shows one deck of the list. It holds its own copy of the model, so it does not depend on the
// list, which is asked for anew when the player goes back.
class DeckDatabaseDetailViewController : public AbstractDeckDatabaseViewController {
 public:
  DeckDatabaseDetailViewController(DisplayObjectContainer& container, DatabaseDeckModel deck)
      : AbstractDeckDatabaseViewController(container, game::Content::DECK_DATABASE_DETAIL, "TOPデッキ編成"),
        deck_(std::move(deck)) {}

 private:
  void AddViews() override {
    // The flag is ignored, so a short and a long touch open the same detail, which is found by the
    // card's id and not among the player's own cards.
    const auto showCard = [](const MetaCard& card, bool) {
      CardDetailFactory::PresentReference(card->Id, std::nullopt, nullptr);
    };
    deckView_ = View().AddChild(std::make_shared<DeckView>(showCard, [this] { PresentDeckMenu(); }));
    const auto button = CreateDatabaseClip("RankingButton");
    deckView_->AddFooter(button, 20);
    rankingButton_ = ChromeParts::ButtonOn(
        *button, [this] { Push(std::make_shared<DeckDatabaseRankingViewController>(Container(), deck_.ArchetypeId)); });
    LayoutUtils::ContainInRect(*deckView_,
                               DeckView::StandardDisplayRect(LayoutUtils::RECT_EXCLUDE_TAB_NAV_BAR, 60, 160));
    deckView_->Update(DeckViewDTO::WithoutWarnings(deck_.Deck, nullptr));
  }

  void PresentDeckMenu() {
    DeckMenuFactory::DeckDatabase(*deck_.Deck, WhileAlive([this](game::Content::Name) {
      // WhileAlive guards the controller, and the test guards the view, which may have been
      // removed while the menu was open. The view is needed for the share rectangle. The final
      // true marks the deck as one of the database, which changes the shared text and the log.
      if (deckView_) Run(DeckCodes::Issue({deck_.Deck, deckView_->GetShareRect(), true}), OnFailure::STAY);
    }));
  }

  void RemoveViews() override {
    // The member is emptied before the button is destroyed, so a second call finds null and does
    // nothing.
    if (rankingButton_) std::exchange(rankingButton_, nullptr)->Destroy();
    EndView(deckView_);
  }

  DatabaseDeckModel deck_;
  std::shared_ptr<DeckView> deckView_;
  std::shared_ptr<UIButtonSwf> rankingButton_;
};

// A row that the table reuses for other decks. The constructor builds what stays the same, and
// Update sets what depends on the deck.
class DeckDatabaseCell : public AbstractCell {
 public:
  explicit DeckDatabaseCell(PositiveCallback selected) : AbstractCell(std::move(selected)) {
    using ChromeParts::Place;
    AddAsset(CreateDatabaseClip("TopDeckButton"));
    AddDestroyableItem(ChromeParts::ButtonOn(*Asset(), [this] { SelectPositive(); }));
    leader_ = Place(*AsMovieClip(Asset(), "leader_mc"), CardThumbnailSwf::Create(nullptr, false, false));
    Scale(*leader_, 0.62f);
    newIcon_ = AddDestroyableItem(Place(*AsMovieClip(Asset(), "new_mc"), std::make_shared<NewIcon>(NewIconType::CARD)));
  }

  void Update(const DatabaseDeckModel& deck, bool isNew) {
    AsTextField(Asset(), "name_txt")->SetText(deck.Deck->DeckName());
    // Frames count from 1 and the deck types are taken from 0, hence the addition: type 0 stops at
    // frame 1, type 2 at frame 3.
    AsMovieClip(Asset(), "decoration_mc")->gotoAndStop(static_cast<int>(deck.DeckType) + 1);
    // A reused cell still carries the icon of its former deck, which would stay beneath the new
    // one. On the first update there is none.
    if (typeIcon_) typeIcon_->RemoveFromParent();
    typeIcon_ =
        ChromeParts::Place(*AsMovieClip(Asset(), "boardIcon_mc"), IconFactory::CreateDeckType(deck.DeckType, 108));
    leader_->Update(deck.Deck->GetLeaderCard(), CardSort::GETTIME);
    leader_->LeftIcon(CardIcon::LEADER, true);
    newIcon_->visible = isNew;
  }

  void Destroy() override {
    // Unlike the button and the new icon, the thumbnail was not handed to AddDestroyableItem, so
    // it is ended here.
    EndView(leader_);
    AbstractCell::Destroy();
  }

 private:
  std::shared_ptr<MovieClip> typeIcon_;
  std::shared_ptr<CardThumbnailSwf> leader_;
  std::shared_ptr<NewIcon> newIcon_;
};

class DeckDatabaseTopViewController : public AbstractDeckDatabaseViewController {
 public:
  explicit DeckDatabaseTopViewController(DisplayObjectContainer& container)
      : AbstractDeckDatabaseViewController(container, game::Content::DECK_DATABASE_TOP, "TOPデッキデータベース") {}

 private:
  Task<> Retrieve() override { decks_ = co_await DeckRequests::DatabaseDecks(); }

  void AddViews() override {
    table_ = View().AddChild(std::make_shared<SectionTableView>(LayoutUtils::RECT_EXCLUDE_TAB_NAV_BAR, 40, 30, 30));
    table_->SetMaskEnabled(true);
    table_->DelegateNumOfCellsInSection = [this](int) { return static_cast<int>(decks_.size()); };
    table_->DelegateSectionTitleHeight = [](int) { return 270.0f; };
    table_->DelegateSectionTitle = [](int) { return CreateDatabaseClip("TopHeaderText"); };
    table_->DelegateEmpty = [] { return LinkageSWF::CreateMovieClip(LinkageSWF::MAIN_ASSETS, "EmptyDataText"); };
    table_->DelegateCellSize = [](IndexPath) { return Vector2{960, 180}; };
    table_->DelegateCell = [this](IndexPath path) { return ShowCell(path.Index); };
    RefreshAt(*table_, scrollPosition_);
  }

  std::shared_ptr<DeckDatabaseCell> ShowCell(int index) {
    auto cell = table_->ReuseCell<DeckDatabaseCell>();
    // The deck is found by the index that the cell has when tapped. A captured index would go
    // stale as soon as the cell was reused for another row.
    if (!cell) cell = std::make_shared<DeckDatabaseCell>([this](AbstractCell& tapped) { Open(DeckAt(tapped.Index)); });
    // Sets the cell's index and looks up the deck in one step, so the row shown and the row opened
    // by a tap agree.
    const DatabaseDeckModel& deck = DeckAt(cell->Index = index);
    // The mark compares the deck's update time with what Open has saved for the same archetype.
    cell->Update(deck, DeckDatabaseCache::Database(deck.ArchetypeId).IsNew(deck.UpdateTime));
    return cell;
  }

  // at throws for an index outside the list. A negative one turns into a huge unsigned number and
  // throws as well.
  const DatabaseDeckModel& DeckAt(int index) const { return decks_.at(static_cast<std::size_t>(index)); }

  void Open(const DatabaseDeckModel& deck) {
    // The time is saved before the detail is pushed, so the list built on the way back already
    // finds it.
    DeckDatabaseCache::Database(deck.ArchetypeId).Save(deck.UpdateTime);
    Endpoints::DeckDatabaseShowAPI(deck.ArchetypeId).SendLog();
    Push(std::make_shared<DeckDatabaseDetailViewController>(Container(), deck));
  }

  void RemoveViews() override { EndView(table_); }

  std::vector<DatabaseDeckModel> decks_;
  // Lives in the controller, so a rebuilt table starts where the last one was left. The table's
  // scroll callback writes to it.
  float scrollPosition_ = ScrollView::TOP;
  std::shared_ptr<SectionTableView> table_;
};

}  // namespace

ScreenPtr MakeDeckDatabase(DisplayObjectContainer& container) {
  return std::make_shared<DeckDatabaseTopViewController>(container);
}

}  // namespace game
