// A closer look at a player's tag over whatever is open: a page for each of its levels, those that he has reached in
// their colours.
#include <algorithm>

#include "engine/canvas/canvas_element.h"
#include "engine/canvas/controls.h"
#include "game/base/view/layout_utils.h"
#include "game/base/view/text_utils.h"
#include "game/models/profile/player_tags.h"
#include "game/screens/profile/player_screens.h"
#include "game/services/app/application_lock.h"
#include "game/services/data/read_caches.h"
#include "game/services/server/endpoints.h"
#include "game/ui/chrome/tag_label.h"
#include "game/ui/frame/closing_screen.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/frame/share_screen.h"
#include "game/ui/frame/template_copy.h"
#include "game/ui/menus/details.h"
#include "game/ui/widgets/canvas/canvas_layout.h"
#include "game/ui/widgets/canvas/template_nodes.h"
#include "game/ui/widgets/icons/badges.h"
#include "game/ui/widgets/lists/canvas_page_view.h"
#include "game/ui/widgets/texts/text_colors.h"

namespace game {
namespace {

// One for each grade of a tag's rarity; higher ones look like the last.
constexpr std::array RARITY_COLORS = {0x8F8068, 0x8FB4D8, 0xF3D271, 0xF0708A};

// Shows one level of a tag. There is a single view with a single cell for all levels: Initialize
// puts the cell in place once, and Display rewrites everything for each page, so each node must be
// set in both cases or it would keep the state of the level before.
class TagDetailView : public Component {
 public:
  void Initialize(SceneObject& cell) {
    UIUtils::SetParent(NodeAt(Object(), "TagCell"), cell);
    cell.SetActive(true);
    cell_ = &cell.GetOrAddComponent<TagCell>();
    cell_->Initialize(nullptr);
    // The cell is only looked at here, so it gets no handler and takes no touches.
    cell_->UIButton().SetRaycast(false);
    cell_->SetIsNew(false);
    NodeAt<FadeBadge>(Object(), "NewBadge").DoFade();
  }

  void Display(const TagDetailModel& detail, bool isLevelOwned, bool isNew) {
    cell_->Display(&detail, false, false, false);
    cell_->SetIsGet(isLevelOwned);
    NodeAt(cell_->Object(), "CountLabel").SetActive(false);
    NodeAt<FadeBadge>(Object(), "NewBadge").SetIsActive(isNew);
    auto& description = Write("Desc", detail.Description);
    TextUtils::FitHeightFontSize(description, 20, 29);
    Write("Count", "×" + NumberText(detail.Count)).color =
        ProfileCache::IsUp(detail.LatestGetTime) ? CorvaneText::COLOR_YELLOW : Color();
    NodeAt(Object(), "NotGet").SetActive(!detail.IsGet());
    ShowFooter(detail);
  }

 private:
  CanvasText& Write(std::string_view node, std::string words) const {
    auto& text = NodeAt<CanvasText>(Object(), node);
    text.text = std::move(words);
    return text;
  }

  void ShowFooter(const TagDetailModel& detail) const {
    // A rarity of 0 means that there is none to show. For the owners 0 is a real number and is
    // shown; a negative one hides the line. The footer goes when both are missing.
    const bool hasRarity = detail.RarityLevel > 0, hasOwners = detail.GetUserNum() >= 0;
    NodeAt(Object(), "Footer").SetActive(hasRarity || hasOwners);
    for (const char* node : {"Footer/Rarity", "Footer/RarityName"}) NodeAt(Object(), node).SetActive(hasRarity);
    Write("Footer/RarityName", detail.RarityName);
    // Keeps the index inside the table: level 2 takes colour 2, level 6 takes the last, 3. Level 0
    // takes colour 0, which stays hidden.
    const auto grade = static_cast<std::size_t>(std::clamp<int>(detail.RarityLevel, 0, RARITY_COLORS.size() - 1));
    NodeAt<CanvasImage>(Object(), "Footer/Rarity").color = ColorUtils::HexToColor(RARITY_COLORS[grade]);
    NodeAt(Object(), "Footer/UserNum").SetActive(hasOwners);
    // At the maximum the number is a lower bound, so the words change from "people" to "people or
    // more".
    Write("Footer/UserNum",
          "全体の獲得者数：" + NumberText(detail.GetUserNum()) + (detail.IsMaxUserNum() ? "人以上" : "人"));
  }

  Handle<TagCell> cell_;
};

// Show fetches all levels and the two templates, and Build joins them and opens the page of the
// level reached. From then on each turn of a page calls ShowLevel, which reads the level from
// levels_ without asking the server again.
class TagDetailViewController : public ClosingViewController {
 public:
  explicit TagDetailViewController(const TagDetailFlow& flow) : ClosingViewController(flow.closed), flow_(flow) {}

 private:
  Task<> Show() override {
    const InputLock lock;
    const TagDetailLevelListModel levels = co_await Request().SendAsync<TagDetailLevelListModel>();
    // Without levels there is no page to show, and the clamp in Build would get an upper bound
    // below its lower one. Throwing here ends Show before any template is loaded.
    if (levels.Count() == 0) throw APIErrorException(APIStatus::ERRORS_TAG_NOSUCHTAG);
    levels_ = levels;
    view_ = co_await LoadTemplate("canvas/tag_detail", "TagDetailCanvas");
    const ObjectRef cell = co_await LoadTemplate("canvas/tag", "TagCell");
    Build(*cell);
  }

  // A userId in the flow means the tag of that player; without one it is the player's own.
  APIRequest Request() const {
    return flow_.userId ? Endpoints::TagMemberDetailAPI(flow_.tagId, *flow_.userId)
                        : Endpoints::TagDetailAPI(flow_.tagId);
  }

  void Build(SceneObject& cell) {
    detail_ = &NodeAt<TagDetailView>(*view_, "Safe/PageView/SwipeRecognizer/Content/TagDetailView");
    detail_->Initialize(cell);
    pages_ = &NodeAt<PageView>(*view_, "Safe/PageView");
    // No more pages than there are details: a MaxLevel of 5 with 3 details gives 3. The first page
    // is that of the level reached, counted from 0: level 2 opens page 1, level 0 opens page 0 and
    // level 7 opens the last, 2.
    const int pages = std::min(levels_->MaxLevel, levels_->Count());
    pages_->Initialize(std::clamp(levels_->OwnTagLevel, 1, pages) - 1, 0, pages, 0, PageControl::Style::BROWN,
                       [this] { ShowLevel(); });
    ButtonAt("ButtonContainer/AchievementButton") = [this] { ChooseAchievement(); };
    ButtonAt("ButtonContainer/ShareButton") = [this] { Run(ShareTag(), OnFailure::STAY); };
    ButtonAt("CloseButton") = [this] { Close(); };
    // Fills the view before the canvas is shown, so that the bare template is not seen.
    ShowLevel();
    ShowCanvas(*view_, CameraHelper::Canvas_Camera_29());
  }

  std::function<void()>& ButtonAt(const std::string& path) const {
    return NodeAt<Button>(*view_, "Safe/" + path).onClick;
  }

  const TagDetailModel& Shown() const { return levels_->DetailAtIndex(pages_->CurrentHorizontalPage); }

  void ShowLevel() {
    // Pages count from 0 and levels from 1, hence the + 1. A level is in colour, and can be
    // shared, only if the tag itself has been obtained too.
    const bool isOwned = Shown().IsGet() && levels_->IsGetLevel(pages_->CurrentHorizontalPage + 1);
    // Another player's tag is never marked as new, since the cache tells what this player has
    // seen.
    detail_->Display(Shown(), isOwned, !flow_.userId && ProfileCache::IsNewTag(Shown().FromTime));
    NodeAt(*view_, "Safe/ButtonContainer/AchievementButton")
        .SetActive(flow_.achievementChosen && Shown().AchievementId > 0);
    NodeAt(*view_, "Safe/ButtonContainer/ShareButton").SetActive(isOwned);
  }

  void ShowControls(bool isVisible) {
    // Sharing calls this back later, when the view may already be gone.
    if (!view_) return;
    for (const char* control : {"Safe/ButtonContainer", "Safe/CloseButton"})
      NodeAt(*view_, control).SetActive(isVisible);
    pages_->ArrowVisible(isVisible);
  }

  Task<> ShareTag() {
    const float side = LayoutUtils::STAGE_W;
    // A square as wide as the stage, 40 above the middle: a stage of 1000 by 1800 gives y = 800 /
    // 2 - 40 = 360.
    const Rectangle square{0, (LayoutUtils::STAGE_H - side) / 2 - 40, side, side};
    return ShareScreen(square, "#ケストロヴァ #プレイヤータグ", [this](bool isVisible) { ShowControls(isVisible); });
  }

  void ChooseAchievement() {
    // The callback and the id are copied before Close, so that nothing of this screen is needed
    // once it is closing. The caller is told last and can open the next screen.
    const auto chosen = flow_.achievementChosen;
    const int achievementId = Shown().AchievementId;
    Close();
    chosen(achievementId);
  }

  const TagDetailFlow flow_;
  std::optional<TagDetailLevelListModel> levels_;
  ObjectRef view_;
  Handle<TagDetailView> detail_;
  Handle<PageView> pages_;
};

}  // namespace

void RegisterTagDetail() {
  Flows::Register<TagDetailFlow>(
      [](const TagDetailFlow& flow) { AppViewController::Present(std::make_shared<TagDetailViewController>(flow)); });
}

}  // namespace game
