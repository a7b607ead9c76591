// The page of the records of player tags: each leads to the players who hold it.
#include "game/base/view/layout_utils.h"
#include "game/definitions/app/screens/profile.h"
#include "game/models/profile/tag_achievements.h"
#include "game/models/selection/top_info.h"
#include "game/screens/profile/achievement_cell.h"
#include "game/screens/profile/player_screens.h"
#include "game/services/assets/linkage_swf.h"
#include "game/services/data/read_caches.h"
#include "game/services/server/endpoints.h"
#include "game/ui/frame/profile_screens.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/frame/table_screen.h"
#include "game/ui/widgets/lists/section_table_view.h"

namespace game {
namespace {

// Loads the records, lists them in a table and pushes the screen of a record's players when its
// cell is tapped.
class TagAchievementListViewController : public TableViewController {
 public:
  TagAchievementListViewController(DisplayObjectContainer& container, const ProfileAchievementsPage& page)
      : TableViewController(container, Content::TAG, "プロフィール"), top_(page.top) {}

 private:
  using Achievements = std::vector<TagAchievementModel>;

  Task<> Enter() override {
    co_await LoadSwfBundles(LinkageSWF::MAIN_ASSETS, LinkageSWF::TAG_DETAIL, LinkageSWF::TAG_ACHIEVEMENT);
    // The answer outlives the table, so entering again builds a new table without a new request.
    if (!achievements_) {
      const auto read = [](const JsonNode& data) {
        Achievements list;
        for (const JsonNode& achievement : data["tag_display"].Items()) list.emplace_back(achievement);
        return list;
      };
      achievements_ = co_await Endpoints::TagAchievementDisplayListAPI().SendAsync(read);
    }
    AddTable();
  }

  void AddTable() {
    using namespace LayoutUtils;
    // top_ comes unscaled from the profile top, so it is scaled here like the tabs above it, while
    // NAV_BAR_H is added as it is. With a scale of 1.5, a top_ of 100 puts the table 150 below the
    // bar.
    const float top = NAV_BAR_H + top_ * SCALE_X_EXCLUDE_TAB_NAV_BAR;
    const auto table = std::make_shared<SectionTableView>(CalculateContentRect(top, TAB_BAR_H, true, true), 20, 30, 30);
    table->DelegateNumOfCellsInSection = [this](int) { return static_cast<int>(achievements_->size()); };
    table->DelegateCellSize = [](IndexPath) { return Vector2{TagAchievementCell::WIDTH, 270}; };
    table->DelegateEmpty = [] { return LinkageSWF::CreateMovieClip(LinkageSWF::MAIN_ASSETS, "EmptyDataText"); };
    table->DelegateCell = [this](IndexPath path) {
      // The delegate goes through table_, because capturing the local shared pointer would make
      // the table own itself.
      auto cell = table_->ReuseCell<TagAchievementCell>();
      if (!cell) {
        cell = std::make_shared<TagAchievementCell>(
            [this](AbstractCell& chosen) { Push(MakeAchievementPlayers(Container(), At(chosen.Index).Id)); });
      }
      cell->Index = path.Index;
      cell->Update(ProfileCache::TagAchievement().IsNew(At(path.Index).FromTime), At(path.Index));
      return cell;
    };
    table->SetMaskEnabled(true);
    ShowTable(table);
  }

  // Needs achievements_ to be filled. An index out of range throws std::out_of_range, and so does
  // a negative one, which the cast turns into a huge number.
  const TagAchievementModel& At(int index) const { return achievements_->at(static_cast<std::size_t>(index)); }

  float top_;
  std::optional<Achievements> achievements_;  // asked for once a visit of the profile
};

}  // namespace

void RegisterAchievements() {
  Screens::Register<ProfileAchievementsPage>(Screens::Maker<TagAchievementListViewController, ProfileAchievementsPage>);
}

}  // namespace game
