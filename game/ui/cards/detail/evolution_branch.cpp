/*
 * Shows an evolution line as a scrolling list on a canvas of its own and opens a card's details
 * from it. Enter loads the template and Build makes a cell for each card, whose taps lead to Open.
 * The close button, the back key and a failed download all end in the same dismiss callback, which
 * leaves the destroying to the owner. One detail at most is open above the list, and it goes
 * before the list does.
 */
#include "game/ui/cards/detail/evolution_branch.h"

#include "engine/base/number_text.h"
#include "engine/canvas/controls.h"
#include "engine/canvas/scroll_rect.h"
#include "game/definitions/app/screens/growth.h"
#include "game/definitions/cards/card_type_info.h"
#include "game/models/growth/evolution.h"
#include "game/services/app/hard_key_input_service.h"
#include "game/ui/cards/detail/detail_screen.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/notices.h"
#include "game/ui/frame/template_copy.h"
#include "game/ui/thumbnails/canvas_status.h"
#include "game/ui/thumbnails/canvas_thumbnails.h"
#include "game/ui/widgets/buttons/canvas_button.h"

namespace game {
namespace {

// Both the step from cell to cell and the share of each in the scrolled height, so it has to match
// the height of the template's cell.
constexpr float BRANCH_CELL_HEIGHT = 400;

// The card from which the player has come is marked, and takes no taps.
void FillEvolutionCell(SceneObject& cell, const MetaCardModel& card, bool isCheck,
                       const std::function<void()>& selected) {
  NodeAt<CanvasText>(cell, "CharaNameView").text = card.Name_JP;
  // The clamp keeps the name within cell_base_1 to cell_base_4: a tribe of 0 takes the first and
  // one of 7 the last.
  ShowSpriteAt(cell, "CellBase", "cell_base_" + NumberText(std::clamp(static_cast<int>(card.Tribe), 1, 4)));
  ShowSpriteAt(cell, "EvolutionLabel", "label_" + NumberText(CardEvolutionDefinition::ToNum(card.EvolutionState)));
  NodeAt<StatusParamView>(cell, "StatusPramHPView").Set(card.MaxHP, card.MaxHPPlus, true);
  NodeAt<StatusParamView>(cell, "StatusPramATKView").Set(card.MaxAttack, card.MaxAttackPlus, true);
  NodeAt<StatusSkillView>(cell, "SkillNamePrimaryView").Set(card.Skill_Primary.get(), false, true);
  NodeAt<StatusSkillView>(cell, "SkillNameSecondaryView").Set(card.Skill_Secondary.get(), false, true);
  const CardTypeInfo& type = CardTypeInfoList::Instance().Item(card.CardType);
  NodeAt<CardTypeIconView>(cell, "CardTypeIconView").Set(type.name_jp, type.iconSprite);
  NodeAt(cell, "CheckFrame").SetActive(isCheck);

  auto& button = NodeAt<UIShiftDownButton>(cell, "DetailButton");
  button.Initialize([selected](UIButton&) { selected(); });
  button.SetEnable(!isCheck);
  // A cell has two ways to the details, the button and the thumbnail, and both must be shut for
  // the marked card: the button by disabling it, the thumbnail by leaving its callback empty.
  CanvasThumbnail::SelectCallback tapped;
  if (!isCheck) tapped = [selected](const IndexPath&) { selected(); };
  auto& thumbnail = NodeAt<CardThumbnail>(cell, "CardThumbnail");
  thumbnail.Initialize(false, tapped);
  thumbnail.Display(card, CardSort::GETTIME);
}

class EvolutionBranchViewController : public AppViewController {
 public:
  EvolutionBranchViewController(DisplayObjectContainer& container, MetaCards cards, std::string baseCardId,
                                std::function<void()> dismissCallback)
      : AppViewController(container, Content::CARD_BOX_EVOLUTION_BRANCH, "進化分岐"),
        cards_(std::move(cards)),
        baseCardId_(std::move(baseCardId)),
        dismiss_(WhileAlive(std::move(dismissCallback))) {}

  // The detail lies above the list and goes first. The camera was added apart from the container,
  // so it is destroyed here by hand, and dropping the subscription frees the back key.
  void Destroy() override {
    if (detail_) std::exchange(detail_, nullptr)->Destroy();
    if (camera_) camera_->Object().Destroy();
    backKey_ = {};
    AppViewController::Destroy();
  }

 private:
  // The back key is taken only once the list stands. If the download fails there is no view to
  // close, so the notice gets the dismiss callback instead; other exceptions pass through.
  Task<> Enter() override {
    const AssetName name = AssetNameTable::Thumbnail("EvolutionBranchView");
    try {
      const ObjectRef view = co_await LoadTemplate(name);
      Build(*view);
      backKey_ = HardKeyInputService::RegisterOneShot(dismiss_);
    } catch (const DownloadException&) {
      ShowFailure(std::current_exception(), dismiss_);
    }
  }

  void Build(SceneObject& view) {
    camera_ = &CameraHelper::AddCanvasCamera("94-EvolutionBranch", 94);
    ShowCanvas(view, *camera_);
    NodeAt<Button>(view, "Safe/Modal/CloseButton").onClick = dismiss_;
    CanvasRect& content = *NodeAt<ScrollRect>(view, "Safe/Modal/Scroll").content;
    // The height must be set by hand for the list to scroll to its end. Three cards give 1200,
    // with the cells at 0, -400 and -800, because y grows upwards on the canvas.
    content.sizeDelta.y = BRANCH_CELL_HEIGHT * static_cast<float>(cards_.size());
    float top = 0;
    for (const MetaCard& card : cards_) {
      SceneObject& cell = NodeAt(view, "Templates/EvolutionStatusCell").Clone(&content.Object());
      RectOf(cell).SetAnchoredPosition({0, -top, 0});
      // The id is copied into the callback, which is called long after the loop, and WhileAlive
      // makes a tap after the screen's end do nothing.
      FillEvolutionCell(cell, *card, card->Id == baseCardId_, WhileAlive([this, id = card->Id] { Open(id); }));
      top += BRANCH_CELL_HEIGHT;
    }
  }

  // While a detail is open further taps are ignored, so a quick double tap cannot stack two of
  // them.
  void Open(const std::string& cardId) {
    if (detail_) return;
    // On closing, detail_ is emptied before the detail is destroyed, so the list takes taps again.
    // The exchanged pointer keeps the object alive until its Destroy has returned.
    detail_ = std::make_shared<ReferenceCardDetailViewController>(
        Container(), cardId, std::nullopt, [this](auto&) { std::exchange(detail_, nullptr)->Destroy(); });
    // Switched off before it appears, so that no second branch list can be opened from inside this
    // one.
    detail_->DisableEvolutionBranchButton();
    detail_->DisablePosessionCardsButton();
    detail_->AppearAndEnter(true, Content::UNKNOWN, {});
  }

  MetaCards cards_;
  std::string baseCardId_;
  // Wrapped once in the constructor, so each of its users is harmless after the screen has gone.
  std::function<void()> dismiss_;
  std::shared_ptr<CardDetailViewController> detail_;
  // Does not own the camera; it is tested before use because Build may never have run.
  Handle<Camera> camera_;
  Subscription backKey_;
};

}  // namespace

ScreenPtr MakeEvolutionBranch(DisplayObjectContainer& container, MetaCards cards, std::string baseCardId,
                              std::function<void()> dismissCallback) {
  return std::make_shared<EvolutionBranchViewController>(container, std::move(cards), std::move(baseCardId),
                                                         std::move(dismissCallback));
}

}  // namespace game
