// The lists of tournaments: what a search has found, what friends promote, what the player has reserved, and those in
// which he took part.
#include "engine/base/number_text.h"
#include "game/base/view/layout_utils.h"
#include "game/definitions/app/screens/tournaments.h"
#include "game/screens/tournaments/tournament_cells.h"
#include "game/screens/tournaments/tournament_screens.h"
#include "game/services/app/application_lock.h"
#include "game/services/server/api_clock.h"
#include "game/ui/alerts/alert.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/frame/rebuilt_screen.h"
#include "game/ui/widgets/lists/section_table_view.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

using ChromeParts::Place;

// The areas may be minutes old: they follow the clock before their cells are filled, and before a tap decides.
class AbstractCustomBattleListViewController : public RebuiltViewController {
 public:
  AbstractCustomBattleListViewController(DisplayObjectContainer& container, game::Content::Name content,
                                         std::string title)
      : RebuiltViewController(container, content, std::move(title),
                              {.PreferredNavigationBarStyle = NavigationBarStyle::THICK_ORANGE,
                               .PreferredNavigationBarTitleIcon = NavigationBarTitleIcon::CUSTOM_BATTLE,
                               .ProfileHeaderHidden = false}) {}

 protected:
  // Enter waits for this before it calls Battles, so an override stores its result in a field,
  // which Battles then hands out.
  virtual Task<> Retrieve() = 0;
  // Asked anew at every AddListView. The result is copied into battles_, so the indices of the
  // cells stay fixed until the next rebuild, even if the source changes.
  virtual std::vector<CustomBattleAreaPtr> Battles() const = 0;
  // The battle comes from Current, so its state has just been brought up to the clock when an
  // override chooses a page by its term.
  virtual void Open(CustomBattleAreaPtr battle) = 0;
  virtual bool IsReservedBattle(const CustomBattleAreaModel& /*battle*/) const { return false; }
  virtual std::shared_ptr<DisplayObject> GetEmptyLabel() { return nullptr; }
  // Below the last cell, with the room that it needs.
  virtual std::shared_ptr<DisplayObject> GetFooter() { return nullptr; }

  // The artwork comes first, because the cells, empty labels and footers are built from its
  // symbols. The list is built last, since AddListView reads what Retrieve has stored.
  Task<> Enter() override {
    co_await LoadSwfBundles(TOURNAMENT_ARTWORK);
    co_await Retrieve();
    AddListView();
  }

  // May be called again while a list is showing: RemoveViews notes the scroll position and ends
  // the old table before battles_ is replaced, because that table's delegates read battles_ by
  // index.
  void AddListView() {
    constexpr float PADDING = 30, FOOTER_ROOM = 160, FOOTER_MARGIN = 40;
    RemoveViews();
    battles_ = Battles();
    table_ =
        std::make_shared<SectionTableView>(LayoutUtils::RECT_EXCLUDE_PROFILE_HEADER_NAV_BAR, PADDING, PADDING, PADDING);
    table_->DelegateNumOfCellsInSection = [this](int) { return static_cast<int>(battles_.size()); };
    table_->DelegateCellSize = [](IndexPath) { return CustomBattleCell::CELL_SIZE; };
    table_->DelegateCell = [this](IndexPath path) { return CellAt(path.Index); };
    table_->DelegateEmpty = [this] { return GetEmptyLabel(); };
    // An empty list gets no footer. What should still be offered there has to sit on the empty
    // label, as the search list does with its button.
    const auto footer = battles_.empty() ? nullptr : GetFooter();
    // The room is reserved before the cells are laid out; the footer itself is added after them,
    // below the last one.
    if (footer) table_->SetFooterHeight(FOOTER_ROOM);
    View().AddChild(table_);
    table_->UpdateVisibleCells();
    table_->SetScrollBarHidden(true);
    if (footer) {
      table_->AddItemToBottom(footer, FOOTER_MARGIN);
      table_->LayoutCenter(*footer);
    }
    // Restored last, when the cells and the footer already make up the height to scroll in.
    // Without a history the table stays where it starts.
    if (scrollHistory_) table_->SetScrollY(*scrollHistory_);
  }

  // The position has to be read before the table is ended. If there is no table, the earlier
  // history is kept.
  void RemoveViews() override {
    if (table_) scrollHistory_ = table_->ScrollY();
    EndView(table_);
  }
  // Call it after RemoveViews, which would otherwise write the old position back into the history.
  void ScrollToTop() { scrollHistory_ = std::nullopt; }

 private:
  // Cells are recycled as the table scrolls. The callbacks therefore capture no battle, but look
  // one up by the index passed at the tap; a reused cell needs its new Index as well as its new
  // contents.
  std::shared_ptr<DisplayObject> CellAt(int index) {
    auto cell = table_->ReuseCell<CustomBattleCell>();
    if (!cell) {
      cell = std::make_shared<CustomBattleCell>(
          [this](int tapped) { Open(Current(tapped)); },
          [this](int tapped) { Push(MakeCustomBattleMemberList(Container(), *Current(tapped))); });
    }
    const CustomBattleAreaPtr battle = Current(index);
    cell->Index = index;
    cell->Update(APIClock::Now(), *battle);
    // Comes after Update, because the mark goes onto the same term badge that a refill of the cell
    // has to set for the new battle.
    if (IsReservedBattle(*battle)) cell->ShowAlreadyReservation();
    return cell;
  }

  // Brings the shared model itself up to now, so other holders of the same pointer see the change
  // too. The reference points into battles_ and is good until the next AddListView; Open takes its
  // own copy. An index out of range throws.
  const CustomBattleAreaPtr& Current(int index) const {
    const CustomBattleAreaPtr& battle = battles_.at(static_cast<std::size_t>(index));
    battle->UpdateAll(APIClock::Now());
    return battle;
  }

  std::vector<CustomBattleAreaPtr> battles_;
  std::shared_ptr<SectionTableView> table_;
  // Outlives the table, so that a rebuilt list returns to the same place. Empty means start from
  // the top.
  std::optional<float> scrollHistory_;
};

// --- Somebody else's

class FoundBattleList : public AbstractCustomBattleListViewController {
 public:
  FoundBattleList(DisplayObjectContainer& container, game::Content::Name content, std::string title,
                  CustomBattleSearchType from, CustomBattleReservations reservations, CustomBattleJoinAs joinAs)
      : AbstractCustomBattleListViewController(container, content, std::move(title)),
        from_(from),
        joinAs_(joinAs),
        reservations_(std::move(reservations)) {}

 protected:
  // The origin, the reservations and the way of joining travel with the battle, so the next page
  // needs nothing from this list.
  void Open(CustomBattleAreaPtr battle) override {
    Push(MakeFoundCustomBattle(Container(), {std::move(battle), from_, reservations_, joinAs_}));
  }
  // Answers from the reservation list as last retrieved; nothing is fetched for a single cell.
  bool IsReservedBattle(const CustomBattleAreaModel& battle) const override {
    return reservations_->ReservationList().AlreadyReservedWithReservationTerm(battle);
  }

  const CustomBattleSearchType from_;
  const CustomBattleJoinAs joinAs_;
  const CustomBattleReservations reservations_;
};

// It can be repeated, but not at once.
class ReSearchButton : public AppDisplayObjectContainer {
 public:
  // The wait starts when the button is built, not when it is tapped. A tap after 1.5 seconds does
  // nothing, one after 2.5 seconds searches. As each rebuild of the list makes a new button, each
  // search is followed by a new wait.
  explicit ReSearchButton(std::function<void()> search) : AppDisplayObjectContainer(DetailClip("ReSearchButton")) {
    constexpr float RESEARCH_INTERVAL_SECONDS = 2;
    AddDestroyableItem(ChromeParts::ButtonOn(*Asset(), [this, search = std::move(search)] {
      if (!wait_.IsAnimating()) search();
    }));
    // One interval is enough: the callback stops the clock, and with that the button accepts taps.
    wait_.Start(RESEARCH_INTERVAL_SECONDS, [this] { wait_.Stop(); });
  }
  // The clock's callback holds this, so it is stopped before the rest is torn down.
  void Destroy() override {
    wait_.Stop();
    AppDisplayObjectContainer::Destroy();
  }

 private:
  TimmingSync wait_;
};

class CustomBattleSearchListViewController : public FoundBattleList {
 public:
  CustomBattleSearchListViewController(DisplayObjectContainer& container, BoardDetailListModel boards,
                                       CustomBattleSearchType type, CustomBattleInput input,
                                       CustomBattleReservations reservations)
      : FoundBattleList(container, game::Content::CUSTOM_BATTLE_ENTRY_LIST,
                        type == CustomBattleSearchType::RECOMMEND ? "おすすめ" : "検索結果", type,
                        std::move(reservations), CustomBattleJoinAs::NONE),
        boards_(std::move(boards)),
        input_(std::move(input)) {}

 private:
  // The reservations are fetched along with the results, since the cells ask IsReservedBattle
  // while they are filled. The boards are applied to recommendations before the areas are moved
  // out of the model.
  Task<> Retrieve() override {
    CustomBattleSearchListModel found = co_await CustomBattleAPIRepository::Search(from_, input_);
    if (from_ == CustomBattleSearchType::RECOMMEND) found.SetBoards(boards_);
    found_ = std::move(found.BattleAreas);
    co_await reservations_->RetrieveReservationList();
  }

  std::vector<CustomBattleAreaPtr> Battles() const override { return found_; }

  // An empty list has no footer, so the search button is placed on the label instead. Half its
  // width to the left centres it on the label's origin: a button 300 wide goes to x = -150.
  std::shared_ptr<DisplayObject> GetEmptyLabel() override {
    const auto label = std::make_shared<AppDisplayObjectContainer>(DetailClip("EmptySearchList"));
    if (const auto again = GetFooter()) Place(*label, again, -again->width() / 2, 175);
    return label;
  }
  // A search by id gets no button, neither below the cells nor on the empty label, which asks here
  // too.
  std::shared_ptr<DisplayObject> GetFooter() override {
    if (from_ == CustomBattleSearchType::ID) return nullptr;
    // The order matters: RemoveViews saves the scroll position, and ScrollToTop then drops it, so
    // that the new results begin at the top.
    return std::make_shared<ReSearchButton>([this] {
      RemoveViews();
      ScrollToTop();
      EnterAnew(OnFailure::POP);
    });
  }

  BoardDetailListModel boards_;
  CustomBattleInput input_;
  std::vector<CustomBattleAreaPtr> found_;
};

// How many more he may reserve.
std::shared_ptr<DisplayObject> ReservationRemainText(int count) {
  // If the maximum were 5, a count of 3 would leave 2 and show the number, while a count of 5
  // leaves 0 and picks the text for a full list. A count above the maximum gives a negative rest
  // and also counts as full.
  const int rest = CustomBattleReservationListModel::ReservationMaxCount - count;
  const auto text = std::make_shared<AppDisplayObjectContainer>(
      DetailClip(rest > 0 ? "ReservationRemainText" : "ReservationFullText"));
  if (rest > 0) {
    Place(*text->Asset(),
          ChromeParts::Field(CorvaneText::FONT_MINCYO, CorvaneText::COLOR_BROWN_LIGHT, 36, TextFormat::CENTER, 50,
                             NumberText(rest)),
          216, 14);
  }
  return text;
}

// Keeps no battles of its own: the shared reservations are fetched and read directly, so the
// cells, the reserved marks and the remaining count all come from the same list.
class CustomBattleReservationListViewController : public FoundBattleList {
 public:
  CustomBattleReservationListViewController(DisplayObjectContainer& container, CustomBattleReservations reservations,
                                            CustomBattleJoinAs joinAs)
      : FoundBattleList(container, game::Content::CUSTOM_BATTLE_RESERVATION_LIST, "通知登録中の大会",
                        CustomBattleSearchType::RESERVATION, std::move(reservations), joinAs) {}

 private:
  Task<> Retrieve() override { return reservations_->RetrieveReservationList(); }
  std::vector<CustomBattleAreaPtr> Battles() const override { return reservations_->ReservationList().Reservations(); }
  std::shared_ptr<DisplayObject> GetEmptyLabel() override { return DetailClip("EmptyReservationList"); }
  // Counts at the time the list is built, after Retrieve, so the number matches the cells above
  // it.
  std::shared_ptr<DisplayObject> GetFooter() override {
    return ReservationRemainText(reservations_->ReservationList().ReservationCount());
  }
};

// Shows the tournaments that the top has got already.
class CustomBattleFriendPromoteListViewController : public FoundBattleList {
 public:
  CustomBattleFriendPromoteListViewController(DisplayObjectContainer& container, CustomBattleReservations reservations,
                                              CustomBattleSearchListModel friendPromotes, CustomBattleJoinAs joinAs)
      : FoundBattleList(container, game::Content::CUSTOM_BATTLE_FRIEND_PROMOTE_LIST, "戦友主催の大会",
                        CustomBattleSearchType::FRIEND, std::move(reservations), joinAs),
        battles_(std::move(friendPromotes.BattleAreas)) {}

 private:
  // Finishes at once without a request. The reserved marks therefore rest on whatever
  // reservations_ already holds.
  Task<> Retrieve() override { co_return; }
  std::vector<CustomBattleAreaPtr> Battles() const override { return battles_; }

  // Separate from the private field of the same name in the base class, which receives a copy
  // through Battles at each rebuild.
  std::vector<CustomBattleAreaPtr> battles_;
};

// --- Those in which he took part

class CustomBattleReportListViewController : public AbstractCustomBattleListViewController {
 public:
  explicit CustomBattleReportListViewController(DisplayObjectContainer& container)
      : AbstractCustomBattleListViewController(container, game::Content::CUSTOM_BATTLE_REPORT_LIST, "過去の参加大会") {}

 private:
  // Of the tournament that the options name, the report is opened at once; the list is there when he comes back.
  Task<> Enter() override {
    // Taken and cleared in one step. If the id stayed in the options, coming back from the report
    // would open it again instead of showing the list.
    const std::string wanted = std::exchange(CurrentNavigationOptions.BattleId, {});
    // This path loads neither the artwork nor the list. list_ stays as it was, so a first visit
    // that began with a report does the full Enter on return.
    if (!wanted.empty()) return OpenReport(wanted);
    return list_ ? ShowAgain() : AbstractCustomBattleListViewController::Enter();
  }

  // What he has seen before is there at once, and the news follow.
  Task<> ShowAgain() {
    co_await LoadSwfBundles(TOURNAMENT_ARTWORK);
    AddListView();
    // The old list can be used while the request runs. The second AddListView then swaps in the
    // new reports and keeps the scroll position reached meanwhile.
    ApplicationLock::Unlock();
    co_await Retrieve();
    AddListView();
  }

  Task<> Retrieve() override { list_ = co_await CustomBattleAPIRepository::GetReports(); }
  // Needs list_ to be set. Both ways to AddListView ensure that: the full Enter retrieves first,
  // and ShowAgain runs only when a list exists.
  std::vector<CustomBattleAreaPtr> Battles() const override {
    std::vector<CustomBattleAreaPtr> battles;
    for (const CustomBattleReportModel& report : list_->Reports) battles.push_back(report.BattleArea);
    return battles;
  }
  std::shared_ptr<DisplayObject> GetEmptyLabel() override { return DetailClip("EmptyResultList"); }
  void Open(CustomBattleAreaPtr battle) override { Run(OpenReport(battle->Id), OnFailure::POP); }

  // The id is taken by value, because the coroutine goes on after its caller's string may be gone.
  // The lock lives in the coroutine, so it holds through the request and is released on failure as
  // well.
  Task<> OpenReport(std::string battleId) {
    const InputLock lock;
    CustomBattleReportModel report = co_await CustomBattleAPIRepository::GetReportDetail(battleId);
    // Keeps the list in step with the detail just fetched, so ShowAgain starts from the newer
    // state. There is no list yet when the options led straight here.
    if (list_) list_->ReplaceReport(report);
    // The page follows the term of the fresh report, not that of the cell tapped. The term is
    // copied out before the report is moved into the result page.
    switch (const BattleScheduleTerm term = report.BattleArea->CurrentScheduleTerm()) {
      case BattleScheduleTerm::RESULT:
        Push(MakeCustomBattleResultTerm(Container(), std::move(report)));
        break;
      case BattleScheduleTerm::TOTALIZATION:
        Push(MakeCustomBattleTotalizationTerm(Container(), report.BattleArea));
        break;
      default:
        // In any other term there is no page to open. Closing the alert drops list_, so that the
        // list is entered through a full Retrieve and the outdated one is not shown first.
        Alert::Create(std::nullopt, "集計・結果掲載期間外です。\n\n[" + std::string(EnumName(term)) + "]",
                      WhileAlive([this](auto&&...) {
                        list_ = std::nullopt;
                        EnterAnew(OnFailure::POP);
                      }),
                      "閉じる");
    }
  }

  // Empty until the first retrieval, and again after the alert in OpenReport. Enter uses this to
  // choose between a full load and ShowAgain.
  std::optional<CustomBattleReportListModel> list_;
};

}  // namespace

ScreenPtr MakeCustomBattleSearchList(DisplayObjectContainer& container, BoardDetailListModel boards,
                                     CustomBattleSearchType type, CustomBattleInput input,
                                     CustomBattleReservations reservations) {
  return std::make_shared<CustomBattleSearchListViewController>(container, std::move(boards), type, std::move(input),
                                                                std::move(reservations));
}

ScreenPtr MakeCustomBattleReservationList(DisplayObjectContainer& container, CustomBattleReservations reservations,
                                          CustomBattleJoinAs joinAs) {
  return std::make_shared<CustomBattleReservationListViewController>(container, std::move(reservations), joinAs);
}

ScreenPtr MakeCustomBattleFriendPromoteList(DisplayObjectContainer& container, CustomBattleReservations reservations,
                                            CustomBattleSearchListModel friendPromotes, CustomBattleJoinAs joinAs) {
  return std::make_shared<CustomBattleFriendPromoteListViewController>(container, std::move(reservations),
                                                                       std::move(friendPromotes), joinAs);
}

ScreenPtr MakeCustomBattleReportList(DisplayObjectContainer& container) {
  return std::make_shared<CustomBattleReportListViewController>(container);
}

// The term is that of the area as it stands now, so callers bring it up to the clock first, as the
// lists do through Current. The condition is evaluated before found is moved into either page.
ScreenPtr MakeFoundCustomBattle(DisplayObjectContainer& container, FoundCustomBattle found) {
  return found.area->IsReservationTerm() ? MakeCustomBattleReservationTermMember(container, std::move(found))
                                         : MakeCustomBattleJoinDetail(container, std::move(found));
}

}  // namespace game
