// The content of the mission screen: banners, a tab for each list, the missions, and a button that receives all that is
// ready. It needs LinkageSWF::MISSION and MISSION_PROGRESS.
#pragma once

#include "game/models/missions/mission_lists.h"
#include "game/ui/widgets/views/view.h"

namespace game {

class MissionProgressView;
class ReceiveAllFooter;
class SectionTableView;
class SlideBannerWithFrameView;
class TabView;

class MissionView : public AppDisplayObjectContainer {
 public:
  struct Callbacks {
    std::function<void(MissionType left, MissionType chosen)> tab;  // before it is shown
    std::function<void(const MissionPtr&)> mission, reward, change;
    std::function<void(const BannerModel&)> banner;
    std::function<void()> receiveAll;
  };

  MissionView(std::shared_ptr<const MutableMissionTypeListModel> lists, Callbacks callbacks);

  MissionType CurrentMissionType() const;
  void Select(MissionType type) { Update(type, true); }
  void Reload(bool scrollsToTop) { Update(CurrentMissionType(), scrollsToTop); }  // the lists have changed
  void Reload(std::shared_ptr<const MutableMissionTypeListModel> lists);          // from the top
  void Destroy() override;

 private:
  void AddBanners();
  void AddTabs();
  void Update(MissionType type, bool scrollsToTop);
  void AddTable(const MutableMissionTypeModel& list);
  std::shared_ptr<DisplayObject> ShowCell(int row);

  std::shared_ptr<const MutableMissionTypeListModel> lists_;
  const Callbacks callbacks_;
  std::shared_ptr<SlideBannerWithFrameView> banners_;
  std::shared_ptr<TabView> tabs_;
  std::shared_ptr<SectionTableView> table_;
  std::shared_ptr<MissionProgressView> progress_;
  std::shared_ptr<ReceiveAllFooter> footer_;
};

}  // namespace game
