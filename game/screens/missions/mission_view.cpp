/*
 * Lays out the mission screen from top to bottom and fills a table with the list of the chosen
 * tab. The selected tab is the one record of which list is shown: cells and taps find their list
 * through it. A change of tab or data runs through Update, which builds a new table. The view only
 * reads the lists and reports taps through its callbacks, so the owner changes the data and then
 * asks for a reload. It has no table until the owner first calls Select.
 */
#include "game/screens/missions/mission_view.h"

#include "game/base/view/layout_utils.h"
#include "game/screens/missions/mission_cell.h"
#include "game/services/assets/linkage_swf.h"
#include "game/services/server/api_clock.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/chrome/receive_all_footer.h"
#include "game/ui/chrome/slide_banners.h"
#include "game/ui/players/mission_progress_text.h"
#include "game/ui/widgets/buttons/tab_view.h"
#include "game/ui/widgets/lists/section_table_view.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {

using ChromeParts::Place;

namespace {

// Tab indices run from 0 to 3 and are turned into mission types by MissionHelper.
constexpr int NUM_OF_TABS = 4;

constexpr MissionProgressText::Style Digits(float size, float unitSize, float scale) {
  return {.digitsSymbol = "Digits",
          .numberStyle = NumberStyle::GOLD164,
          .digitFontSize = size,
          .unitColor = CorvaneText::COLOR_GOLD_YELLOW,
          .unitFontSize = unitSize,
          .digitsScale = scale,
          .digitPaddingRight = -4,
          .numberPaddingRight = 6};
}

}  // namespace

// What all players have done together, and this one's share of it.
class MissionProgressView : public AppDisplayObjectContainer {
 public:
  explicit MissionProgressView(const AllMissionProgressModel& progress)
      : AppDisplayObjectContainer(LinkageSWF::CreateMovieClip(LinkageSWF::MISSION_PROGRESS, "MissionProgress")) {
    for (const char* title : {"title1_mc", "title2_mc"}) AsMovieClip(Asset(), title)->gotoAndStop(1);
    // Measured before the texts are added, because they could widen the clip and shift the
    // centering.
    const float width = Asset()->width();
    const auto add = [this](const MissionProgressText::Style& style) {
      return Asset()->AddChild(AddDestroyableItem(std::make_shared<MissionProgressText>(style)));
    };
    // Past the largest value that can be shown, the unit gets a suffix meaning "or more".
    const auto limited = [](std::string unit, bool isOver) { return isOver ? unit + "以上" : unit; };

    // Stays empty when the total is not to be displayed, and the text is then updated without
    // digits.
    std::optional<std::vector<int>> groups;
    if (progress.IsDisplayTotalProgress()) groups = progress.GetTotalProgressDigit();
    const auto total = add(Digits(78, 45, 1));
    total->Update(groups, limited(progress.Unit, progress.IsOverMaxTotalValue()), true, 20);
    total->x = (width - total->TextWidth()) / 2;
    total->y = 90;

    const auto own = add(Digits(50, 30, 0.7f));
    if (progress.OwnProgress) {
      own->Update(progress.GetOwnProgressDigit(), limited(progress.Unit, progress.IsOverMaxOwnValue()), true, 10);
    } else {
      // A player without progress of their own gets the words for "not taken part" in place of a
      // number.
      own->Update(std::nullopt, "未参加", false, 0);
    }
    constexpr float RIGHT = 908, TOP = 190, HEIGHT = 52;
    // Aligned to the right edge and centered in its row: a text 300 wide and 40 high lands at x
    // 608 and y 196.
    own->x = RIGHT - own->TextWidth();
    own->y = TOP + (HEIGHT - own->height()) / 2;
  }
};

// The order matters: the tabs are placed below the banners, and AddTable later reads both the tabs
// and the footer.
MissionView::MissionView(std::shared_ptr<const MutableMissionTypeListModel> lists, Callbacks callbacks)
    : lists_(std::move(lists)), callbacks_(std::move(callbacks)) {
  AddBanners();
  AddTabs();
  footer_ = AddChild(std::make_shared<ReceiveAllFooter>(MissionClip("MissionFooter"), callbacks_.receiveAll));
}

void MissionView::AddBanners() {
  constexpr float INTERVAL = 5;
  const std::vector<BannerModel> banners = lists_->GetBannersInSession(APIClock::Now());
  // Without banners the pointer stays null, and AddTabs starts right below the navigation bar.
  if (banners.empty()) return;
  banners_ = AddChild(std::make_shared<SlideBannerWithFrameView>(banners, SlideBannerWithFrameView::FrameColor::PINK,
                                                                 INTERVAL, callbacks_.banner));
  banners_->Layout(LayoutUtils::CONTENT_SCALE(), LayoutUtils::NAV_BAR_H + LayoutUtils::SAFE_AREA_TOP_HEIGHT, 0);
}

void MissionView::AddTabs() {
  // While this runs, SelectedIndex still names the tab being left; the owner's callback brings
  // about the switch by calling Select.
  const auto tapped = [this](TabView& tabs, int index) {
    callbacks_.tab(MissionHelper::GetMissionTypeByIndex(tabs.SelectedIndex),
                   MissionHelper::GetMissionTypeByIndex(index));
  };
  tabs_ = AddChild(std::make_shared<TabView>(MissionClip("MissionTab"), 0, NUM_OF_TABS, tapped));
  const float top =
      banners_ ? banners_->y + banners_->height() : LayoutUtils::NAV_BAR_H + LayoutUtils::SAFE_AREA_TOP_HEIGHT;
  tabs_->Layout(LayoutUtils::CONTENT_SCALE(), top, LayoutUtils::PSD_CONTENT_TOP_MARGIN);
  // The tab is locked when the lists have nothing for it. Here the type's own value serves as the
  // tab index.
  if (!lists_->GetMissionType(MissionType::ALL)) tabs_->LockAt(static_cast<int>(MissionType::ALL), true, false);
}

MissionType MissionView::CurrentMissionType() const {
  return MissionHelper::GetMissionTypeByIndex(tabs_->SelectedIndex);
}

void MissionView::Reload(std::shared_ptr<const MutableMissionTypeListModel> lists) {
  // The old table's delegates refer into the old lists, which this may free. Update replaces that
  // table, and because it is told to scroll to the top it does not ask the old one for its
  // position.
  lists_ = std::move(lists);
  // The new lists may lack the type shown so far; DAILY is then taken and has to be there.
  Update(lists_->GetMissionType(CurrentMissionType()) ? CurrentMissionType() : MissionType::DAILY, true);
}

// The type must be present in the lists, as its list is used without a check.
void MissionView::Update(MissionType type, bool scrollsToTop) {
  const MutableMissionTypeModel& list = *lists_->GetMissionType(type);
  // Read before AddTable discards the old table. On the first call there is none, so the list
  // starts at the top.
  const float scrollY = table_ && !scrollsToTop ? table_->ScrollY() : ScrollView::TOP;
  // The tab and the footer are set before the table is built: ShowCell finds its list through the
  // selected tab, and AddTable leaves room for the footer only if it is visible.
  tabs_->Update(static_cast<int>(type));
  footer_->visible = list.IncludeAchieveMission();
  AddTable(list);
  // The new list can be shorter than the old one, so the remembered position is first brought into
  // its valid range.
  table_->SetScrollY(table_->ConvertValidScrollY(scrollY));

  for (int i = 0; i < NUM_OF_TABS; ++i) {
    const MutableMissionTypeModel* other = lists_->GetMissionType(MissionHelper::GetMissionTypeByIndex(i));
    if (!other) continue;
    tabs_->UpdateBadgeNumberAt(i, other->Badge);
    // The list on display gets no mark for new missions, since the player is already looking at
    // it.
    tabs_->UpdateNewAt(i, other != &list && other->IsNew());
  }
}

void MissionView::AddTable(const MutableMissionTypeModel& list) {
  constexpr float PADDING = 30;
  EndView(table_);
  EndView(progress_);
  const float bottom = LayoutUtils::TAB_BAR_H + (footer_->visible ? footer_->Height() : 0);
  const Rectangle rect = LayoutUtils::CalculateContentRect(tabs_->y + tabs_->TabHeight(), bottom, false, true);
  table_ = std::make_shared<SectionTableView>(rect, PADDING, PADDING, PADDING);
  table_->SetMaskEnabled(true);
  // Index 0 puts the table behind the banners, tabs and footer.
  AddChildAt(table_, 0);
  // The delegates hold the list by reference, so it must live as long as this table; `lists_`
  // keeps it alive.
  table_->DelegateNumOfCellsInSection = [&list](int) {
    return static_cast<int>(list.AvailableDisplayMissions().size());
  };
  table_->DelegateCellSize = [&list](IndexPath path) {
    // A mission with an end time needs the taller cell, 332 instead of 288, for its footer line.
    const bool hasTerm = list.AvailableDisplayMissions().at(static_cast<std::size_t>(path.Index))->ToTime > 0;
    return Vector2{MissionCell::WIDTH, hasTerm ? MissionCell::HEIGHT_WITH_TERM : MissionCell::HEIGHT};
  };
  table_->DelegateEmpty = [] { return MissionClip("MissionEmpty"); };
  table_->DelegateCell = [this](IndexPath path) { return ShowCell(path.Index); };
  if (list.AllMissionProgress) {
    progress_ = std::make_shared<MissionProgressView>(*list.AllMissionProgress);
    table_->AddItemToTop(progress_, 0, 15, true);
  }
  table_->UpdateVisibleCells();
}

std::shared_ptr<DisplayObject> MissionView::ShowCell(int row) {
  const MutableMissionTypeModel& list = *lists_->GetMissionType(CurrentMissionType());
  auto cell = table_->ReuseCell<MissionCell>();
  if (!cell) {
    // The reference to the action stays valid because it points into `callbacks_`, a member that
    // is never reassigned.
    const auto with = [this](const std::function<void(const MissionPtr&)>& action) {
      return [this, &action](AbstractCell& tapped) {
        // The mission is looked up at the moment of the tap, by the cell's current index. One
        // captured at creation would be wrong once the cell is reused for another row.
        const auto& missions = lists_->GetMissionType(CurrentMissionType())->AvailableDisplayMissions();
        // The action gets a pointer of its own, so the mission outlasts any change that the action
        // makes to the lists.
        action(MissionPtr(missions.at(static_cast<std::size_t>(tapped.Index))));
      };
    };
    cell = std::make_shared<MissionCell>(with(callbacks_.mission), with(callbacks_.reward), with(callbacks_.change));
  }
  cell->Index = row;
  const ImmutableMissionModel& mission = *list.AvailableDisplayMissions().at(static_cast<std::size_t>(row));
  cell->Update(lists_->CurrentTime(), list.ChangeableAt(mission.Id), mission);
  return cell;
}

void MissionView::Destroy() {
  EndView(tabs_);
  EndView(table_);
  EndView(banners_);
  EndView(progress_);
  EndView(footer_);
  AppDisplayObjectContainer::Destroy();
}

}  // namespace game
