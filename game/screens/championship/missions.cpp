// The list of the qualifying term.
#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "game/base/time/date_time_utils.h"
#include "game/base/view/layout_utils.h"
#include "game/definitions/app/navigation_styles.h"
#include "game/screens/championship/term_views.h"
#include "game/services/data/navigation_link.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/selection/battle_clip.h"
#include "game/ui/widgets/icons/icon_factory.h"
#include "game/ui/widgets/lists/cells.h"
#include "game/ui/widgets/lists/section_table_view.h"

namespace game {
namespace {

constexpr float WIDTH = 961, HEIGHT = 270, HEIGHT_WITH_BUTTON = 400;

// A cell is refilled for one mission after another, so Update has to set each part again, also
// those that the mission does not use.
class SkarvelQualifyingCell : public AbstractCell {
 public:
  explicit SkarvelQualifyingCell(PositiveCallback selected) : AbstractCell(std::move(selected)) {
    AddAsset(BattleClip("SkarvelQualifyingCell", LinkageSWF::SKARVEL));
    link_ = AsMovieClip(Asset(), "link_button_mc");
    icon_ = AsMovieClip(link_, "icon_circle_mc")->AddChild(IconFactory::IconTypes(IconType{}));
    // Only the link button takes the tap, not the whole cell. It is hidden for a mission without
    // ButtonInfo, which so offers nothing to tap.
    AddDestroyableItem(ChromeParts::ButtonOn(*link_, [this] { SelectPositive(); }));
  }

  void Update(const SkarvelMissionModel& mission, double now) {
    const ImmutableMissionModel& info = mission.MissionInfo;
    const bool isComplete = info.Status == MissionStatus::COMPLETE;
    AsMovieClip(Asset(), "base_mc")->gotoAndStop(mission.ButtonInfo ? 2 : 1);
    AsTextField(Asset(), "title_txt")->SetText("クリアで" + NumberText(mission.RewardPoint) + "cp獲得");
    AsTextField(Asset(), "desc_txt")->SetText(info.Description);
    const auto remain = AsMovieClip(Asset(), "remain_mc");
    remain->visible = info.ToTime > 0;
    AsTextField(remain, "time_txt")->SetText(RestTime(DateTimeUtils::GetRestTime(now, info.ToTime)));

    link_->visible = mission.ButtonInfo.has_value();
    if (mission.ButtonInfo) UpdateLink(*mission.ButtonInfo);
    const auto count = AsTextField(Asset(), "win_count_txt");
    // Without a positive ClearCount there is no goal to count towards. 3 of 10 reads "3/10".
    count->visible = mission.ButtonInfo && info.ClearCount > 0;
    count->SetText(NumberText(info.Count) + "/" + NumberText(info.ClearCount));
    AsMovieClip(Asset(), "complete_mc")->visible = isComplete;
    // The default colour has to be written too, or a reused cell would keep the look of a
    // completed mission.
    for (const auto& part : {AsMovieClip(Asset(), "base_mc"), link_})
      part->colorTransform = isComplete ? UIButtonColor::DISABLED_COLOR : UIButtonColor::DEFAULT_COLOR;
  }

 private:
  // Shows just the largest unit, with at least two digits for hours and minutes: 2 days 5 hours
  // give "2日", 5 hours "05時間", 7 minutes "07分". Below a minute, and after the end, it stays at
  // "00分".
  static std::string RestTime(const TimeSpan& rest) {
    if (rest.Days() > 0) return NumberText(rest.Days()) + "日";
    const bool hasHours = rest.Hours() > 0;
    const std::string value = NumberText(hasHours ? rest.Hours() : std::max(rest.Minutes(), 0));
    return (value.size() < 2 ? "0" : "") + value + (hasHours ? "時間" : "分");
  }

  // The icon is that of the place where the link leads, if it has one.
  void UpdateLink(const ButtonLinkInfo& button) {
    const bool hasIcon = !button.Link.empty() && button.Icon != IconType{} && !NavigationLink::IsURLValue(button.Link);
    AsMovieClip(link_, "icon_circle_mc")->visible = hasIcon;
    // The link names the icon first: its upper-case form is looked up in IconType, and the
    // button's own Icon serves when there is no such name.
    if (hasIcon) icon_->gotoAndStop(static_cast<int>(EnumNamed<IconType>(ToUpper(button.Link)).value_or(button.Icon)));
    const auto words = AsTextField(link_, "words_txt");
    words->SetText(button.Name);
    words->x = hasIcon ? 110 : 20;
    words->SetWidth(hasIcon ? 450 : 570);
  }

  std::shared_ptr<MovieClip> link_, icon_;
};

}  // namespace

SkarvelQualifyingView::SkarvelQualifyingView(const SkarvelQualifyingModel& qualifying, double now,
                                             const Rectangle& rect, const ScrollMemory& memory,
                                             std::function<void(const std::string& link)> mission,
                                             std::function<void()> report) {
  const auto table = AddChild(AddDestroyableItem(std::make_shared<SectionTableView>(rect, 20, 160, 30)));
  // One copy shared by the delegates, which still run when the caller's `qualifying` may be gone.
  const auto missions = std::make_shared<const std::vector<SkarvelMissionModel>>(qualifying.Missions);
  const auto at = [missions](int index) -> const SkarvelMissionModel& {
    return missions->at(static_cast<std::size_t>(index));
  };
  table->DelegateNumOfCellsInSection = [missions](int) { return static_cast<int>(missions->size()); };
  // Has to agree with the frame that Update picks for `base_mc`: 270 high without a button, 400
  // with one.
  table->DelegateCellSize = [at](IndexPath path) {
    return Vector2{WIDTH, at(path.Index).ButtonInfo ? HEIGHT_WITH_BUTTON : HEIGHT};
  };
  const auto tapped = [at, mission = std::move(mission)](AbstractCell& cell) {
    // ButtonInfo is there, since only a visible link button brings a tap here. The link is copied
    // before the call because the callback may lead away and end this view.
    const std::string link = at(cell.Index).ButtonInfo->Link;
    mission(link);
  };
  // The table is captured as a raw pointer: a shared one, stored in the table's own delegate,
  // would keep the table alive for good. `now` is the time of building, so the rows all count from
  // the same moment.
  table->DelegateCell = [at, tapped, now, table = table.get()](IndexPath path) {
    auto cell = table->ReuseCell<SkarvelQualifyingCell>();
    if (!cell) cell = std::make_shared<SkarvelQualifyingCell>(tapped);
    cell->Index = path.Index;
    cell->Update(at(path.Index), now);
    return cell;
  };
  table->SetFooterHeight(120);  // for the button
  table->AddItemToTop(BattleClip("LabelLetsQualifying", LinkageSWF::SKARVEL), 10, 20, true);
  table->UpdateVisibleCells();
  table->SetScrollBarHidden(true);
  table->SetMaskEnabled(true);
  table->AddItemToBottom(AddDestroyableItem(std::make_shared<ReportButtonView>(std::move(report))), 10);
  // Restored once the content is in place, and before the callback is set, so that this move is
  // not written back. An empty memory leaves the list at its start.
  if (*memory) table->SetScrollY(**memory);
  table->ScrollCallback = [memory](float y) { *memory = y; };
}

}  // namespace game
