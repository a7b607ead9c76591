// The page of the records of player tags: each leads to the players who hold it.
#include "game/base/view/layout_utils.h"
#include "game/models/profile/tag_achievements.h"
#include "game/models/selection/top_info.h"
#include "game/screens/profile/achievement_cell.h"
#include "game/screens/profile/player_screens.h"
#include "game/services/app/application_lock.h"
#include "game/services/assets/linkage_swf.h"
#include "game/services/data/read_caches.h"
#include "game/services/server/endpoints.h"
#include "game/ui/frame/profile_screens.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/widgets/lists/section_table_view.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

class TagAchievementListViewController : public AppViewController {
 public:
  TagAchievementListViewController(DisplayObjectContainer& container, const ProfileAchievementsPage& page)
      : AppViewController(container, Content::TAG, "プロフィール"), top_(page.top) {}

  void Appear(bool animated, game::Content destination, const NavigationOptions& options) override {
    AppViewController::Appear(animated, destination, options);
    Run(Enter(), OnFailure::POP);
  }

  void Disappear(bool animated) override {
    if (table_) scrollY_ = table_->ScrollY();
    EndView(table_);
    AppViewController::Disappear(animated);
  }

 private:
  using Achievements = std::vector<TagAchievementModel>;

  Task<> Enter() {
    ApplicationLock::Lock();
    Task<> loading =
        WaitFor(LoadSwfBundles({LinkageSWF::MAIN_ASSETS, LinkageSWF::TAG_DETAIL, LinkageSWF::TAG_ACHIEVEMENT}));
    co_await loading;
    if (!achievements_) {
      const auto read = [](const JsonNode& data) {
        Achievements list;
        for (const JsonNode& achievement : data["tag_display"].Items()) list.emplace_back(achievement);
        return list;
      };
      Task<Achievements> asking = Endpoints::TagAchievementDisplayListAPI().SendAsync(read);
      achievements_ = co_await asking;
    }
    AddTable();
    ApplicationLock::Unlock();
  }

  void AddTable() {
    using namespace LayoutUtils;
    const float top = NAV_BAR_H + top_ * SCALE_X_EXCLUDE_TAB_NAV_BAR;
    table_ = std::make_shared<SectionTableView>(CalculateContentRect(top, TAB_BAR_H, true, true), 20, 30, 30);
    table_->DelegateNumOfCellsInSection = [this](int) { return static_cast<int>(achievements_->size()); };
    table_->DelegateCellSize = [](IndexPath) { return Vector2{TagAchievementCell::WIDTH, 270}; };
    table_->DelegateEmpty = [] { return LinkageSWF::CreateMovieClip(LinkageSWF::MAIN_ASSETS, "EmptyDataText"); };
    table_->DelegateCell = [this](IndexPath path) {
      auto cell = table_->ReuseCell<TagAchievementCell>();
      if (!cell) {
        cell = std::make_shared<TagAchievementCell>(
            [this](AbstractCell& chosen) { Push(MakeAchievementPlayers(Container(), At(chosen.Index).Id)); });
      }
      cell->Index = path.Index;
      cell->Update(ProfileCache::TagAchievement().IsNew(At(path.Index).FromTime), At(path.Index));
      return cell;
    };
    table_->SetMaskEnabled(true);
    View().AddChildAt(table_, 0);
    table_->UpdateVisibleCells();
    if (scrollY_) table_->SetScrollY(*scrollY_);
  }

  const TagAchievementModel& At(int index) const { return achievements_->at(static_cast<std::size_t>(index)); }

  float top_;
  std::optional<Achievements> achievements_;  // asked for once a visit of the profile
  std::shared_ptr<SectionTableView> table_;
  std::optional<float> scrollY_;
};

}  // namespace

void RegisterAchievements() {
  Screens::Register<ProfileAchievementsPage>(Screens::Maker<TagAchievementListViewController, ProfileAchievementsPage>);
}

}  // namespace game
