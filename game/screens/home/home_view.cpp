/*
 * Fits the home's template to the screen and changes its parts on request. Parts are looked up by
 * name, so the names used here have to match the nodes of the template. The updates of the buttons
 * go through Mark, which sets marks and badge and hands the visible marks to a component on that
 * button, which then blinks them by itself. Portal pictures and the penalty countdown run on as
 * routines after the call that started them has returned.
 */
#include "game/screens/home/home_view.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>
#include <utility>

#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_element.h"
#include "engine/canvas/canvas_rect.h"
#include "engine/canvas/controls.h"
#include "engine/canvas/ui_container.h"
#include "engine/run/time.h"
#include "game/definitions/battles/battle_selection.h"
#include "game/models/profile/login_user.h"
#include "game/models/selection/top_info.h"
#include "game/screens/home/home_figure.h"
#include "game/services/assets/material_manager.h"
#include "game/services/data/menu_highlight_scheduler.h"
#include "game/services/data/read_caches.h"
#include "game/ui/chrome/banner_view.h"
#include "game/ui/widgets/canvas/canvas_layout.h"
#include "game/ui/widgets/canvas/material_image.h"
#include "game/ui/widgets/canvas/template_nodes.h"

namespace game {
namespace {

// Any one of the three is enough. Likes are left out because UpdateIcons gives them a mark of
// their own.
bool HasProfileNews(const MutableTopInfoModel& topInfo) {
  return ProfileCache::TagList().IsNew(topInfo.TagInfo.TagLatestTime) ||
         ProfileCache::TagAchievement().IsNew(topInfo.TagInfo.TagDisplayLatestTime) ||
         ProfileCache::SkinCoinShop().IsNew(topInfo.ProfileCardInfo.ProfileCardItemLatestTime);
}

// The marks of a button fade out and in at one place, in turns.
class BattleTopMenuBlinkIconView : public Component {
 public:
  void StartAnimation(std::vector<SceneObject*> marks) {
    marks_.assign(marks.begin(), marks.end());
    // Sets the alphas at once, so no mark shows for a frame with an old value.
    OnUpdate();
  }

 private:
  void OnUpdate() override {
    constexpr double FADE_SECONDS = 0.6;
    // Each step of 1 is one fade, and two make a mark's turn. At 0 s fades is 1 and mark 0 is
    // full; at 0.3 s it is 1.5 and alpha is 1 - 0.25 = 0.75; at 0.6 s it is 2, alpha is 0 and the
    // turn passes to mark 1, which is full at 1.2 s. The change thus falls where nothing is
    // visible. A single mark simply fades out and in.
    const double fades = GameTime().Time() / FADE_SECONDS + 1;
    const auto current = static_cast<std::size_t>(fades / 2);
    const auto gone = static_cast<float>(std::abs(std::fmod(fades, 2) - 1));
    for (std::size_t i = 0; i < marks_.size(); ++i) {
      // With no marks the loop does not run, so the remainder is never taken by 0.
      marks_[i]->GetOrAddComponent<CanvasGroup>().alpha = i == current % marks_.size() ? 1 - gone * gone : 0;
    }
  }

  std::vector<ObjectRef> marks_;
};

void SetWords(SceneObject& part, std::string words) {
  // The argument lets the text be found in a part that is switched off, such as a badge of 0.
  part.GetComponentInChildren<CanvasText>(true)->text = std::move(words);
}

}  // namespace

// On a wide screen all buttons are smaller, so that those at the top do not run into those at the bottom. The figure
// stands on the banners, and is no larger than the room above them.
void HomeView::OnCreate() {
  constexpr float HEIGHT = 1143, TO_BANNERS_TOP = 418, FIGURE_HEIGHT = 800, TO_ITS_FEET = 300;
  CanvasRect& menu = RectOf(Part("Menu"));
  // Taken before FitHeight changes the menu, as the sums below need the size it had on the screen.
  const Vector2 size = menu.Size();
  if (size.y <= 0) return;
  const float scale = UIUtils::FitHeight(menu, HEIGHT);

  // With a height of 1143 and a scale of 1 the room is 1143 - 418 = 725, so the figure is scaled
  // by 725 / 800, about 0.91. With the menu at 0 the ground lies at -153.5, and the stage goes to
  // about 118.
  const float room = size.y - TO_BANNERS_TOP * scale, figureScale = std::min(room / FIGURE_HEIGHT, 1.0f);
  CanvasRect& stage = RectOf(*Figure().Object().Find("Stage"));
  const float ground = menu.AnchoredPosition().y - size.y / 2 + TO_BANNERS_TOP * scale;
  stage.SetAnchoredPosition({0, std::max(ground + TO_ITS_FEET * figureScale, 0.0f), 0});
  stage.GetTransform().SetLocalScale({figureScale, figureScale, 1});
}

SceneObject& HomeView::Part(std::string_view name) const {
  return ListedNode(Object(), name);
}

HomeFigure& HomeView::Figure() {
  return Part("CenterArea").GetOrAddComponent<HomeFigure>();
}

UIBannerView& HomeView::Banners() {
  return Part("Banners").GetOrAddComponent<UIBannerView>();
}

// Replaces the action the button had before.
void HomeView::OnTap(std::string_view button, std::function<void()> action) {
  Part(button).GetComponent<Button>()->onClick = std::move(action);
}

void HomeView::SetBackground(const std::string& textureName) {
  Part("Background").GetComponent<MaterialImage>()->Load("homebg/" + textureName, textureName);
}

void HomeView::SetLogo(const std::string& textureName) {
  Part("Logo").GetComponent<MaterialImage>()->Load("homelogo/" + textureName, textureName);
}

// Whether the button is active is decided in UpdateIcons, so ask after that has run.
std::optional<Rectangle> HomeView::GetGuideButtonRect(const Camera& camera) const {
  SceneObject& button = Part("GuideButton");
  return button.ActiveSelf() ? std::optional(RectOf(button).ScreenArea(camera)) : std::nullopt;
}

// With both marks shown they take turns at blinking. The number is written even when the badge is
// hidden.
void HomeView::Mark(std::string_view button, bool isNew, int badge, bool isLiked) {
  SceneObject& whole = Part(button);
  std::vector<SceneObject*> marks;
  for (const auto& [name, isShown] : {std::pair("NewIcon", isNew), std::pair("LikeIcon", isLiked)}) {
    ListedNode(whole, name).SetActive(isShown);
    if (isShown) marks.push_back(&ListedNode(whole, name));
  }
  whole.GetOrAddComponent<BattleTopMenuBlinkIconView>().StartAnimation(std::move(marks));
  ListedNode(whole, "Badge").SetActive(badge > 0);
  SetWords(ListedNode(whole, "Badge"), NumberText(badge));
}

// A button with a picture of its own, without which there is none.
void HomeView::ShowPortal(std::string_view name, const std::string& id) {
  SceneObject& button = Part(name);
  // A button already on show keeps its picture, whatever id is passed now.
  if (button.ActiveSelf()) return;
  const auto show = [](ObjectRef button, std::shared_ptr<LoadMaterialOperation> picture) -> Steps {
    co_yield picture;
    // The button may be gone by the time the picture has loaded, and without a material it stays
    // hidden.
    if (button && picture->GetMaterial()) button->SetActive(true);
  };
  StartRoutine(show(&button, button.GetComponentInChildren<MaterialImage>(true)->Load("homebutton/" + id, id)));
}

void HomeView::UpdateEventPortalButton(const std::string& portalId, bool isNew) {
  ShowPortal("CPEventButton", portalId);
  Mark("CPEventButton", isNew, 0);
}

void HomeView::UpdatePanelMissionButton(const std::string& panelId, bool isNew, int badge) {
  ShowPortal("PanelMissionButton", panelId);
  Mark("PanelMissionButton", isNew, badge);
}

void HomeView::UpdateSkarvelButton(bool isNew, const std::string& seasonName, BattleScheduleTerm term) {
  SceneObject& button = Part("SkarvelButton");
  button.SetActive(true);
  Mark("SkarvelButton", isNew, 0);
  SetWords(*button.Find("Season"), seasonName);
  // A term without a label of its own is allowed, whereas the Season node must exist.
  if (SceneObject* label = button.Find(EnumName(term))) label->SetActive(true);
}

void HomeView::UpdateCollaboPortalButton(bool isNew, bool isUpdatePanel, const std::string& remainingTimeText,
                                         bool isPhase1) {
  SceneObject& button = Part("CollaboPortalButton");
  button.SetActive(true);
  Mark("CollaboPortalButton", isNew, 0);
  button.Find("NewPanelBalloon")->SetActive(isUpdatePanel);
  SetWords(*button.Find("PeriodBalloon"), remainingTimeText);
  button.Find(isPhase1 ? "Phase1" : "Phase2")->SetActive(true);
}

void HomeView::UpdateIcons(const MutableTopInfoModel& topInfo, const SummaryModel& summary) {
  Mark("NewsButton", summary.NewsUpdate, 0);
  Mark("ChannelButton", summary.CorvaneChannelUpdate, 0);
  Mark("GiftboxButton", topInfo.GiftBoxInfo.IsNew, topInfo.GiftBoxInfo.Badge);
  Mark("MissionButton", topInfo.MissionInfo.IsNew, topInfo.MissionInfo.Badge);
  // The badge adds up two counts: 2 for tags and 3 for the card box show 5.
  Mark("ProfileButton", HasProfileNews(topInfo), topInfo.TagInfo.Badge + topInfo.ProfileCardInfo.ProfileCardBoxBadge,
       ProfileCache::LikeReceive().IsNew(topInfo.ProfileCardInfo.LikeReceiveLatestTime));
  Part("MissionButton").Find("MissionAll")->SetActive(topInfo.MissionInfo.IsOpenAllMission);
  // Without guide information the badge is 0 and the next line hides the button.
  Mark("GuideButton", false, topInfo.GuideInfo ? topInfo.GuideInfo->Badge : 0);
  Part("GuideButton").SetActive(topInfo.GuideInfo && topInfo.GuideInfo->IsOpen);

  ListedNode(Part("VSCPUButton"), "Highlight").SetActive(MenuHighlightScheduler::VsCpuEnabled());
  ListedNode(Part("VSPlayerButton"), "Highlight").SetActive(MenuHighlightScheduler::VsPlayerEnabled());
  ListedNode(Part("VSPlayerButton"), "Event").SetActive(topInfo.ExistsPvPCampaign);
}

void HomeView::UpdateFavoriteTutorial(bool isActive) {
  Part("CharaDescription").SetActive(isActive);
}

void HomeView::HideUI(bool isHidden) {
  Part("Menu").SetActive(!isHidden);
  Part("LogoView").SetActive(isHidden);
}

void HomeView::ShowPenalty(double restMilliseconds) {
  constexpr double DAY = 24 * 3600;
  Part("AIBattle").SetActive(true);
  // Clamped before the cast, since a double outside the range of int has no defined result: 90500
  // ms give 90 s, and a negative rest gives 0.
  countdown_ = StartRoutine(CountDown(static_cast<int>(std::clamp(restMilliseconds / 1000, 0.0, DAY))));
}

// Minutes are not split into hours and seconds are not padded: 125 reads as 2 minutes 5 seconds,
// 3600 as 60 minutes 0 seconds. It stops after showing 0 and leaves the panel open.
Steps HomeView::CountDown(int seconds) {
  for (; seconds >= 0; --seconds) {
    Part("RestTime").GetComponent<CanvasText>()->text =
        "あと " + NumberText(seconds / 60) + "分" + NumberText(seconds % 60) + "秒";
    co_yield WaitForSeconds(1);
  }
}

void HomeView::HidePenalty() {
  StopRoutine(countdown_);
  Part("AIBattle").SetActive(false);
}

void HomeView::ShowPenaltyEnd() {
  // Stops the countdown and takes its panel away first, so the two panels do not stand together.
  HidePenalty();
  Part("AIBattleEnd").SetActive(true);
}

}  // namespace game
