#include "game/screens/home/home_view.h"

#include <algorithm>
#include <stdexcept>
#include <utility>

#include "engine/canvas/canvas_element.h"
#include "engine/canvas/controls.h"
#include "engine/canvas/ui_container.h"
#include "game/models/profile/login_user.h"
#include "game/models/selection/top_info.h"
#include "game/screens/home/home_figure.h"
#include "game/services/data/menu_highlight_scheduler.h"
#include "game/services/data/read_caches.h"
#include "game/ui/chrome/banner_view.h"
#include "game/ui/widgets/canvas/material_image.h"

namespace game {
namespace {

SceneObject& PartOf(SceneObject& whole, std::string_view name) {
  SceneObject* part = whole.GetComponent<UIContainer>()->GetObject(name);
  if (!part) throw std::runtime_error("The home has no part " + std::string(name) + ".");
  return *part;
}

bool HasProfileNews(const MutableTopInfoModel& topInfo) {
  return ProfileCache::TagList().IsNew(topInfo.TagInfo.TagLatestTime) ||
         ProfileCache::TagAchievement().IsNew(topInfo.TagInfo.TagDisplayLatestTime) ||
         ProfileCache::SkinCoinShop().IsNew(topInfo.ProfileCardInfo.ProfileCardItemLatestTime) ||
         ProfileCache::LikeReceive().IsNew(topInfo.ProfileCardInfo.LikeReceiveLatestTime);
}

}  // namespace

SceneObject& HomeView::Part(std::string_view name) const {
  return PartOf(Object(), name);
}

HomeFigure& HomeView::Figure() {
  return Part("CenterArea").GetOrAddComponent<HomeFigure>();
}

UIBannerView& HomeView::Banners() {
  return Part("Banners").GetOrAddComponent<UIBannerView>();
}

void HomeView::OnTap(std::string_view button, std::function<void()> action) {
  Part(button).GetComponent<Button>()->onClick = std::move(action);
}

void HomeView::SetBackground(const std::string& textureName) {
  Part("Background").GetComponent<MaterialImage>()->Load("homebg/" + textureName, textureName);
}

void HomeView::Mark(std::string_view button, bool isNew, int badge) {
  PartOf(Part(button), "NewIcon").SetActive(isNew);
  SceneObject& plate = PartOf(Part(button), "Badge");
  plate.SetActive(badge > 0);
  plate.GetComponentInChildren<CanvasText>(true)->text = std::to_string(badge);
}

void HomeView::UpdateIcons(const MutableTopInfoModel& topInfo, const SummaryModel& summary) {
  Mark("NewsButton", summary.NewsUpdate, 0);
  Mark("ChannelButton", summary.CorvaneChannelUpdate, 0);
  Mark("GiftboxButton", topInfo.GiftBoxInfo.IsNew, topInfo.GiftBoxInfo.Badge);
  Mark("MissionButton", topInfo.MissionInfo.IsNew, topInfo.MissionInfo.Badge);
  Mark("ProfileButton", HasProfileNews(topInfo), topInfo.TagInfo.Badge + topInfo.ProfileCardInfo.ProfileCardBoxBadge);
  Mark("GuideButton", false, topInfo.GuideInfo ? topInfo.GuideInfo->Badge : 0);
  Part("GuideButton").SetActive(topInfo.GuideInfo && topInfo.GuideInfo->IsOpen);

  PartOf(Part("VSCPUButton"), "Highlight").SetActive(MenuHighlightScheduler::VsCpuEnabled());
  PartOf(Part("VSPlayerButton"), "Highlight").SetActive(MenuHighlightScheduler::VsPlayerEnabled());
  PartOf(Part("VSPlayerButton"), "Event").SetActive(topInfo.ExistsPvPCampaign);
}

void HomeView::UpdateFavoriteTutorial(bool isActive) {
  Part("CharaDescription").SetActive(isActive);
}

void HomeView::HideUI(bool isHidden) {
  Part("Menu").SetActive(!isHidden);
  Part("LogoView").SetActive(isHidden);
}

void HomeView::ShowPenalty(double restMilliseconds) {
  constexpr double HOUR = 3600;
  Part("AIBattle").SetActive(true);
  StartRoutine(CountDown(static_cast<int>(std::clamp(restMilliseconds / 1000, 0.0, HOUR - 1))));
}

Steps HomeView::CountDown(int seconds) {
  for (; seconds >= 0; --seconds) {
    Part("RestTime").GetComponent<CanvasText>()->text =
        "あと " + std::to_string(seconds / 60) + "分" + std::to_string(seconds % 60) + "秒";
    co_yield WaitForSeconds(1);
  }
}

void HomeView::HidePenalty() {
  StopAllRoutines();
  Part("AIBattle").SetActive(false);
}

void HomeView::ShowPenaltyEnd() {
  HidePenalty();
  Part("AIBattleEnd").SetActive(true);
}

}  // namespace game
