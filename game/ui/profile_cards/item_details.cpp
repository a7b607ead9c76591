/*
 * Shows one possessed skin or character on a canvas of its own, with its name, stars, count and a
 * large picture. Both PresentItemDetail overloads reduce their DTO to an ItemDetail, and the
 * controller loads the template and the picture's view before it hands them to
 * ItemDetailView::Show. A skin also gets a row of grades and paging, and both lead through
 * ShowGrade, which keeps frame, text and picture on the same grade. A character has no skin in its
 * ItemDetail, and that alone selects the shorter path.
 */
#include "game/ui/profile_cards/item_details.h"

#include <algorithm>

#include "engine/base/number_text.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_element.h"
#include "engine/canvas/controls.h"
#include "game/services/app/application_lock.h"
#include "game/ui/frame/closing_screen.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/template_copy.h"
#include "game/ui/profile_cards/profile_card_view.h"
#include "game/ui/thumbnails/thumbnail_texture.h"
#include "game/ui/widgets/canvas/template_nodes.h"
#include "game/ui/widgets/lists/canvas_paging.h"

namespace game {
namespace {

// The limit on grade cells does not limit paging: ShowGrade wraps at MaxGrade, so a grade above
// five would be shown without a framed cell.
constexpr int MOST_GRADES = 5, MOST_STARS = 5;

struct ItemDetail {
  std::string name;
  int rarity = 0;
  std::int64_t count = 0;
  std::string charaAssetId{};                         // of a character
  std::optional<PossessionSkinItemDetailDTO> skin{};  // else
  int grade = 1;                                      // shown first
};

class ItemDetailView : public Component {
 public:
  // Copies the item first, because AddGrade and ShowGrade read item_ and not the argument. The
  // part may be null; texts and grades then still work without the large picture.
  void Show(const ItemDetail& item, const Handle<ProfileCardSkinPartsView>& part, std::function<void()> close) {
    item_ = item;
    part_ = part;
    Write("Info/Name", item.name);
    Write("Info/Values/CountPlate/Count", NumberText(item.count));
    for (int star = 1; star <= MOST_STARS; ++star)
      At("Info/Stars/Star" + NumberText(star)).SetActive(star <= item.rarity);
    NodeAt<Button>(Object(), PANEL + "Close").onClick = std::move(close);
    At("Grades").SetActive(item.skin.has_value());
    At("Info/Values/GradePlate").SetActive(item.skin.has_value());
    if (!item.skin) {
      if (part_) part_->UpdateChara(item.charaAssetId);
      return;
    }
    for (int grade = 1; grade <= std::min(item.skin->MaxGrade, MOST_GRADES); ++grade) AddGrade(grade);
    // The x is added to the current grade, so it counts as a step and not as a page number.
    NodeAt<PageController>(Object(), PANEL + "Pages").OnPageChanged = [this](int x, int) { ShowGrade(grade_ + x); };
    ShowGrade(item.grade);
  }

  // The content takes the size of the scroll area before it is handed out, since the part created
  // in it scales itself to its parent's size.
  SceneObject& Page() const {
    ScrollRect& pages = NodeAt<ScrollRect>(Object(), PANEL + "Pages");
    pages.content->SetSize(RectOf(pages.Object()).Size());
    return pages.content->Object();
  }

 private:
  static inline const std::string PANEL = "Safe/Panel/";

  SceneObject& At(const std::string& path) const { return NodeAt(Object(), PANEL + path); }
  SceneObject& Cell(int grade) const { return At("Grades/Grade" + NumberText(grade)); }
  void Write(const std::string& path, std::string words) const {
    NodeAt<CanvasText>(Object(), PANEL + path).text = std::move(words);
  }

  void AddGrade(int grade) {
    const SceneObject& cell = Cell(grade);
    const bool isReached = grade <= item_.skin->NowGrade;
    // Grades count from 1 and Assets from 0, so grade 3 reads entry 2. With at(), a list shorter
    // than the grades shown throws.
    const ProfileCardSkinAssetDTO thumb = item_.skin->Assets.at(grade - 1).ToThumb();
    ThumbnailTexture& picture = NodeAt<ThumbnailTexture>(cell, "Picture");
    picture.HasOwnSize = false;
    picture.Load(AssetName{thumb.Bundle, thumb.Asset});
    // Grades not yet reached are darkened, but their cells still take taps, so they can be looked
    // at in advance.
    if (!isReached) picture.Image().color = {0.45f, 0.45f, 0.45f, 1};
    NodeAt(cell, "Done").SetActive(isReached);
    Cell(grade).GetComponent<Button>()->onClick = [this, grade] { ShowGrade(grade); };
    Cell(grade).SetActive(true);
  }

  // Wraps at both ends: with a MaxGrade of 5, grade 0 becomes 5 and grade 6 becomes 1. It needs a
  // skin in item_.
  void ShowGrade(int grade) {
    const int highest = item_.skin->MaxGrade;
    grade_ = grade < 1 ? highest : grade > highest ? 1 : grade;
    for (int each = 1; each <= std::min(highest, MOST_GRADES); ++each)
      NodeAt(Cell(each), "Frame").SetActive(each == grade_);
    Write("Info/Values/GradePlate/Grade", NumberText(grade_) + "/" + NumberText(highest));
    if (part_) part_->UpdateSkin(item_.skin->SkinItem.Category, SkinDTO(item_.skin->SkinItem, grade_));
  }

  ItemDetail item_;
  Handle<ProfileCardSkinPartsView> part_;
  // The grade now shown, kept between 1 and MaxGrade by ShowGrade.
  int grade_ = 1;
};

class ProfileCardItemDetailViewController : public ClosingViewController {
 public:
  ProfileCardItemDetailViewController(ItemDetail item, std::function<void()> closed)
      : ClosingViewController(std::move(closed)), item_(std::move(item)) {}

 private:
  Task<> Show() override {
    // Lives until the coroutine ends, so it spans both loads below.
    const InputLock lock;
    const ObjectRef view = co_await LoadTemplate("canvas/profile_card_itemdetail", "ProfileCardItemDetail");
    ItemDetailView& detail = view->AddComponent<ItemDetailView>();
    const Handle<ProfileCardSkinPartsView> part = co_await ProfileCardSkinPartsView::Create(&detail.Page());
    detail.Show(item_, part, [this] { Close(); });
    // Comes last, so that the canvas appears with its texts and grades already filled in.
    ShowCanvas(*view, CameraHelper::Canvas_Camera_29());
  }

  ItemDetail item_;
};

void Present(ItemDetail item, std::function<void()> closed) {
  AppViewController::Present(std::make_shared<ProfileCardItemDetailViewController>(std::move(item), std::move(closed)));
}

}  // namespace

void PresentItemDetail(PossessionSkinItemDetailDTO skin, FirstGrade first, std::function<void()> closed) {
  ItemDetail item{skin.SkinItem.Name, skin.SkinItem.Rarity, skin.Count};
  // A NowGrade of 0 is raised to 1, as ShowGrade would otherwise wrap it round to the highest
  // grade.
  if (first == FirstGrade::REACHED) item.grade = std::max(skin.NowGrade, 1);
  // The move has to follow the last read of skin above.
  item.skin = std::move(skin);
  Present(std::move(item), std::move(closed));
}

void PresentItemDetail(PossessionCharaDetailDTO chara, std::function<void()> closed) {
  Present({chara.Card->Name_JP, chara.Rarity, chara.Count, chara.Card->AssetId}, std::move(closed));
}

}  // namespace game
