/*
 * Shows the player's gacha tickets in a modal with two tabs, one for open and one for closed
 * tickets. Both lists are loaded in one request; each change of tab builds a new table and brings
 * back the scroll position of that tab. A ticket's button, the close button and a failed request
 * all leave through the same dismiss callback, which closes the modal and passes on the id of a
 * gacha, or an empty string if none was chosen.
 */
#include "game/screens/gacha/ticket_list.h"

#include <set>

#include "engine/base/number_text.h"
#include "game/base/time/date_time_utils.h"
#include "game/base/view/layout_utils.h"
#include "game/definitions/app/screens.h"
#include "game/models/shop/gacha_tickets.h"
#include "game/services/assets/linkage_swf.h"
#include "game/services/data/read_caches.h"
#include "game/services/server/api_clock.h"
#include "game/services/server/endpoints.h"
#include "game/ui/chrome/navigation_bar.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/navigation_controller.h"
#include "game/ui/thumbnails/thumbnail.h"
#include "game/ui/widgets/buttons/tab_view.h"
#include "game/ui/widgets/icons/badges.h"
#include "game/ui/widgets/lists/list_view.h"
#include "game/ui/widgets/numbers/bitmap_text.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

// The ticket times are counted in milliseconds.
constexpr float A_SECOND = 1000;

// Tab 0 is the open tickets, the other the closed ones; ListOf has to split them in the same way.
// With a mark for each, looking at one tab leaves the news of the other.
ReadMark MarkOf(int tab) {
  return tab == 0 ? GachaTicketCache::Opened() : GachaTicketCache::Closed();
}

class GachaTicketCell : public AbstractCell {
 public:
  GachaTicketCell() {
    const auto symbol = LinkageSWF::CreateMovieClip(LinkageSWF::GACHA_TICKET, "GachaTicketCell");
    symbol->StopAll();
    AddAsset(symbol);
    thumbnail_ = ChromeParts::Place(*Asset(), AddDestroyableItem(std::make_shared<MaterialThumbnailSwf>()), 48, 20);
    count_ = AddDestroyableItem(
        std::make_shared<BitmapText>(BitmapTextType::PIECE, BitmapText::Alignment::RIGHT, TextBaseline::TOP));
    count_->mouseEnabled = count_->mouseChildrenEnabled = false;
    ChromeParts::Place(*Asset(), count_, 215, 160);
    name_ = AddText(CorvaneText::FONT_MINCYO, CorvaneText::COLOR_GACHA_TICKET_NAME, 36, 260, 54);
    firstGetTime_ = AddText(CorvaneText::FONT_GOTHIC, CorvaneText::COLOR_ORANGE, 30, 260, 190);
    duration_ = ChromeParts::Place(*Asset(), CreateMessageText(CorvaneText::COLOR_BROWN_ULTRA_LIGHT), 30, 258);
    rest_ = ChromeParts::Place(*Asset(), CreateRestTimeText(), 640, 258);
    new_ = ChromeParts::Place(*Asset(), AddDestroyableItem(std::make_shared<NewIcon>(NewIconType::CELL)), 875, -15);
    new_->scaleX = new_->scaleY = 0.8f;
    const auto button = AsMovieClip(Asset(), "gacha_btn");
    // The button is made once while the cell is reused, so it calls whatever select_ holds at the
    // time of the tap.
    button_ = AddDestroyableItem(ChromeParts::ButtonOn(*button, [this] {
      if (select_) select_();
    }));
    // A button that leads nowhere is told apart by frame 2 of its clip, set in Update, so being
    // disabled must not colour it as well.
    button_->DisabledColor = button_->DefaultColor;
  }

  // Sets each part that depends on the ticket, since the cell may have shown another one before.
  // The time and the newness come from the caller, which keeps the clock and the read marks out of
  // the cell.
  void Update(const GachaTicketModel& ticket, double now, bool isNew, std::function<void()> select) {
    select_ = std::move(select);
    AsMovieClip(Asset(), "base_mc")->gotoAndStop(ticket.Special ? 2 : 1);
    thumbnail_->Update(AssetNameTable::GachaTicket(ticket.GachaTicketDesign));
    count_->SetText("x" + NumberText(ticket.GachaTicket));
    name_->SetText(ticket.GachaTicketName);
    // A ticket may allow its time to be shown and yet have none; the field then reads "-".
    const bool tellsTime = ticket.DisplayFirstGetTime && ticket.FirstGetTime > 0;
    firstGetTime_->SetText(tellsTime ? DateTimeUtils::CreateDurationText(ticket.FirstGetTime, "初獲得日時", "") : "-");
    ShowPeriod(ticket, now);
    const bool leads = ticket.TargetGachaEnabled();
    button_->SetEnabled(leads);
    AsMovieClip(Asset(), "gacha_btn")->gotoAndStop(leads ? 1 : 2);
    new_->visible = isNew;
  }

  Rectangle GetRect() const override {
    const auto footer = AsMovieClip(Asset(), "footer_mc");
    // The height stops 7 short of the footer's lower edge: a footer at y 250 that is 57 high gives
    // 300.
    return {0, 0, width(), footer->y + footer->height() - 7};
  }

 private:
  std::shared_ptr<TextField> AddText(const char* font, const Color& color, float size, float x, float y) {
    return ChromeParts::Place(*Asset(), ChromeParts::Field(font, color, size, 0, 420), x, y);
  }

  // What counts for an open ticket is its end, for any other its beginning. A time of 0 or less
  // means that there is none: the period then reads "-" and the rest stays empty.
  void ShowPeriod(const GachaTicketModel& ticket, double now) {
    constexpr const char* TITLE = "開催期間";
    const bool isOpen = ticket.TicketStatus == GachaTicketStatus::OPENED;
    const double time = isOpen ? ticket.OpenToTime : ticket.OpenFromTime;
    duration_->SetText(time <= 0 ? std::string(TITLE) + ": -"
                       : isOpen  ? DateTimeUtils::CreateDurationText(time, TITLE, "まで", -A_SECOND)
                                 : DateTimeUtils::CreateDurationText(time, TITLE, "から使用可能"));
    rest_->SetText(time <= 0 ? ""
                             : DateTimeUtils::RestTime(now, time, false, isOpen ? "終了間近" : "あと少し",
                                                       isOpen ? "終了" : "開催中"));
  }

  std::function<void()> select_;
  std::shared_ptr<MaterialThumbnailSwf> thumbnail_;
  std::shared_ptr<BitmapText> count_;
  std::shared_ptr<TextField> name_, firstGetTime_, duration_, rest_;
  std::shared_ptr<NewIcon> new_;
  std::shared_ptr<UIButtonSwf> button_;
};

class GachaTicketListViewController : public AppViewController {
 public:
  GachaTicketListViewController(DisplayObjectContainer& container, std::function<void(const std::string&)> dismiss)
      : AppViewController(container, Content::UNKNOWN, "ガチャチケット一覧"), dismiss_(std::move(dismiss)) {}

  // What he has looked at is no longer new.
  void Destroy() override {
    // Saved on leaving and not on looking, so that the icons of new tickets stay while the list is
    // open. After a failed request no tab has been selected, and nothing counts as read.
    for (const int tab : seenTabs_) MarkOf(tab).Save(APIClock::Now());
    seenTabs_.clear();
    EndView(tabs_);
    EndView(table_);
    AppViewController::Destroy();
  }

 private:
  Task<> Enter() override {
    co_await LoadSwfBundles(LinkageSWF::GACHA_TICKET);
    // Carries the error out of the handler, because co_await is not allowed inside a catch block.
    std::optional<APIError> failure;
    try {
      list_ = co_await Endpoints::GachaTicketlistAPI().SendAsync<GachaTicketAllListModel>();
    } catch (const APIErrorException& refusal) {
      failure = refusal.APIError;
    }
    if (failure) {
      co_await ShowAPIErrorAsync(*failure);
      // Takes down the modal that holds this controller, so nothing but the return may follow.
      dismiss_("");
      co_return;
    }
    AddTabView();
  }

  // Reads list_ without a test: the callers run from AddTabView on, when Enter has filled it.
  const GachaTicketListModel& ListOf(int tab) const { return tab == 0 ? list_->Opened : list_->Closed; }

  void AddTabView() {
    constexpr int TABS = 2;
    constexpr float TOP_MARGIN = 12;
    const auto strip = LinkageSWF::CreateMovieClip(LinkageSWF::GACHA_TICKET, "GachaTicketTab");
    strip->StopAll();
    tabs_ = View().AddChild(std::make_shared<TabView>(strip, 0, TABS, [this](TabView&, int tab) { SelectTab(tab); }));
    tabs_->Layout(LayoutUtils::SCALE_X_EXCLUDE_TAB_NAV_BAR, ContentArea().y, TOP_MARGIN);
    for (int tab = 0; tab < TABS; ++tab) tabs_->UpdateNewAt(tab, MarkOf(tab).IsNew(ListOf(tab).LatestTime));
    tabs_->SetNewIconY(2);
    SelectTab(0);
  }

  static Rectangle ContentArea() {
    return LayoutUtils::CalculateContentRect(LayoutUtils::NAV_BAR_H, LayoutUtils::FOOTER_CLOSE_H, true, true);
  }

  void SelectTab(int tab) {
    // Has to come ahead of tabs_->Update, while SelectedIndex still names the tab that is being
    // left. On the first call there is no table and nothing to remember.
    if (table_) scrollY_[tabs_->SelectedIndex] = table_->ScrollY();
    seenTabs_.insert(tab);
    tabs_->Update(tab);
    EndView(table_);
    const auto empty = LinkageSWF::CreateMovieClip(LinkageSWF::GACHA_TICKET, "GachaTicketEmpty");
    // Frames count from 1, tabs from 0.
    empty->gotoAndStop(tab + 1);
    table_ = std::make_shared<ListView<GachaTicketCell>>(
        empty, [] { return std::make_shared<GachaTicketCell>(); },
        [this, tab](GachaTicketCell& cell) {
          const GachaTicketModel& ticket = ListOf(tab).GachaTicketList.at(static_cast<size_t>(cell.Index));
          // The target is copied, so the callback keeps no reference into the list.
          cell.Update(ticket, APIClock::Now(), MarkOf(tab).IsNew(ticket.FirstGetTime),
                      WhileAlive([this, target = ticket.TargetGachaId] { dismiss_(target); }));
        });
    Rectangle area = ContentArea();
    const float top = tabs_->y + tabs_->TabHeight();
    // Moves the upper edge below the tabs and leaves the lower one in place: an area from y 100,
    // 1000 high, with tabs that end at 180 becomes one from 180, 920 high.
    area.height -= top - area.y;
    area.y = top;
    table_->UpdateTableRect(area, 0, 35, 30, 0);
    table_->UpdateCellCount(ListOf(tab).Count());
    table_->SetMaskEnabled(true);
    // Index 0 puts the table behind the tabs, also when it is added after them.
    View().AddChildAt(table_, 0);
    // A tab that is opened for the first time has no entry and starts at the top.
    if (const auto known = scrollY_.find(tab); known != scrollY_.end()) table_->SetScrollY(known->second);
  }

  std::function<void(const std::string&)> dismiss_;
  std::optional<GachaTicketAllListModel> list_;
  std::shared_ptr<TabView> tabs_;
  std::shared_ptr<ListView<GachaTicketCell>> table_;
  std::map<int, float> scrollY_;
  std::set<int> seenTabs_;
};

}  // namespace

void PresentGachaTicketList(std::function<void(const std::string&)> closed) {
  constexpr bool CONNECTS_LATER = true;
  const auto modal = std::make_shared<ModalNavigationController>(*CameraHelper::ModalLayer(), CONNECTS_LATER);
  // Holds the modal only weakly: the modal keeps the list and the close button, and these keep
  // this lambda, so a strong pointer would close a circle that is never freed.
  const auto dismiss = [weak = std::weak_ptr(modal),
                        closed = std::move(closed)](std::string target) {  // the list that named it ends here
    // A second call, as after a quick double tap, finds the modal gone or destroyed and does
    // nothing, so closed is not called twice.
    if (const auto open = weak.lock(); open && !open->IsDestroyed()) {
      open->Disappear(true);
      open->Destroy();
      closed(target);
    }
  };
  AppViewController::Present(modal);
  modal->PushViewController(std::make_shared<GachaTicketListViewController>(modal->ContentView(), dismiss));
  modal->AddCloseButton([dismiss] { dismiss(""); });
}

}  // namespace game
