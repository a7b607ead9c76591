/*
 * Fills the copied canvas of the tag page and draws it again when the controller asks; the list is
 * only read here. SetUp must come first, as it keeps the list, ties the buttons to the commands
 * and builds the table that the other calls refresh. Slots, mode and cells are read from the list
 * at each call, so the only display state kept here is the notice above the table. A change of
 * slots or mode also refreshes the visible cells, since these show slot numbers and editing marks.
 */
#include "game/screens/profile/tag_list_view.h"

#include "engine/base/number_text.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_element.h"
#include "engine/canvas/controls.h"
#include "game/services/assets/sounds.h"
#include "game/services/data/read_caches.h"
#include "game/ui/chrome/tag_label.h"
#include "game/ui/chrome/user_name.h"
#include "game/ui/widgets/canvas/canvas_behaviours.h"
#include "game/ui/widgets/canvas/canvas_layout.h"
#include "game/ui/widgets/canvas/template_nodes.h"

namespace game {
namespace {

constexpr float NAVIGATION_BAR = 116, TAB_BAR = 179;
constexpr Vector2 CELL{486, 144};
// Pairs each button with its slot for all the loops below, so a node name is written in one place
// only.
constexpr std::pair<const char*, EditMode> SLOTS[] = {{"Tag1Button", EditMode::Tag1}, {"Tag2Button", EditMode::Tag2}};

}  // namespace

// Paths start at the sheet. What lies outside it, such as the templates, is looked up from the
// root object instead.
SceneObject& TagListView::At(std::string_view node) const {
  return NodeAt(Object(), "Safe/Sheet/" + std::string(node));
}

void TagListView::SetUp(float top, const TagListModel& list, SceneObject& cell, SceneObject& label,
                        const Commands& commands) {
  list_ = &list;
  // The page's own top is added to the bar: a top of 84 gives 116 + 84 = 200.
  RectOf(NodeAt(Object(), "Safe/Sheet")).Fill(0, TAB_BAR, 0, NAVIGATION_BAR + top);
  const auto write = [this](const char* node, int number) {
    At(node).GetComponent<CanvasText>()->text = NumberText(number);
  };
  write("TagTopHeader/WonCountPlate/WonCount", list.BattleWonCount);
  write("TagTopHeader/LoginTextPlate/LoginText", list.LoginCount);
  write("TagSortHeader/TypeCountPlate/TypeCount", list.GetCount());
  write("TagSortHeader/TotalTagCountPlate/TotalTagCount", list.GetTotalCount());
  At("TagTopHeader/SelectTitleButton").GetComponent<Button>()->onClick = commands.editTitles;
  At("TagSortHeader/SortButton").GetComponent<Button>()->onClick = commands.sort;
  At("RemoveButton").GetComponent<Button>()->onClick = commands.removeAll;
  for (const auto& [node, slot] : SLOTS) {
    SceneObject& shown = label.Clone(&NodeAt(At(node), "Base/Place"));
    // ShowProfileTags finds the copy by this name, so the two must change together.
    shown.name = "TagLabel";
    RectOf(shown).SetAnchoredPosition({});
    shown.GetOrAddComponent<TagLabel>();
    At(node).GetOrAddComponent<UIShiftDownButton>().Initialize(
        [edit = commands.editSlot, slot = slot](UIButton&) { edit(slot); });
  }
  AddTable(cell, commands.select);
}

void TagListView::AddTable(SceneObject& cell, const std::function<void(int, bool)>& select) {
  // Added to the template before it is registered, so that the cells made from it have the
  // component.
  cell.GetOrAddComponent<TagCell>();
  table_ = &At("SectionTableView").AddComponent<CanvasSectionTableView>();
  table_->Init(12, 40);
  table_->Columns = 2;
  table_->StartX = 26;
  table_->RegisterCell<TagCell>(cell);
  table_->DelegateNumOfCellsInSection = [this](int) { return list_->Count(); };
  table_->DelegateCellSize = [](IndexPath) { return CELL; };
  // Only a new cell gets its tap handler. A reused one keeps it, so the handler reads the cell's
  // index at the tap; a captured path would still name the first place the cell had.
  table_->DelegateCell = [this, select](IndexPath path) {
    TagCell* shown = table_->ReuseCell<TagCell>(path);
    if (!shown) {
      shown = table_->CreateCell<TagCell>(path);
      shown->Initialize([select, shown](UIButton& button) { select(shown->IndexPath.Index, button.IsLongTouch()); });
      shown->UIButton().EnabledLongTouch = true;
    }
    const TagDetailModel& tag = *list_->GetTagAt(path.Index);
    shown->Display(&tag, ProfileCache::IsUp(tag.LatestGetTime), ProfileCache::IsNewTag(tag.LatestLevelUpTime), true);
    // Every mark is set on each pass, off as well as on, because a reused cell still carries those
    // of its former tag.
    shown->SetProfileTagNumber(list_->GetProfileTagNumber(tag.Tag.Id));
    shown->SetEditing(list_->EditMode() != EditMode::Non && list_->IsEditingTagFromId(tag.Tag.Id));
    shown->SetIsGet(tag.IsGet());
    shown->SetIsNew(ProfileCache::IsNewTag(tag.FromTime));
    // Matches the controller, which answers a short tap on a tag he does not own with an alert.
    shown->UIButton().SeClickEnabled = tag.IsGet() ? SE::TAP_SELECT() : std::string(SE::TAP_UNSELECTABLE);
    return shown;
  };
}

void TagListView::ShowName(const UserStatusViewDTO& status) {
  NodeAt<UsernameStatusView>(At("TagTopHeader"), "UserNameStatus").UpdateStatus(status);
}

void TagListView::ShowSort(std::string_view name) {
  At("TagSortHeader/SortButton/Label").GetComponent<CanvasText>()->text = name;
}

void TagListView::ShowProfileTags() {
  for (const auto& [node, slot] : SLOTS) {
    const TagDetail tag = list_->GetSelectProfileTag(slot);
    NodeAt<TagLabel>(At(node), "Base/Place/TagLabel").UpdateTag(tag ? &tag->Tag : nullptr, 15, 38);
    // The text for an empty slot shows exactly when there is no tag.
    NodeAt(At(node), "Base/Label").SetActive(!tag);
  }
  // Only the look and the sound change. The click still reaches the controller, which ignores it
  // while both slots are empty.
  At("RemoveButton").GetOrAddComponent<CanvasGroup>().alpha = list_->IsEmptyProfileTags() ? 0.45f : 1;
  At("RemoveButton").GetComponent<ButtonSE>()->seClick = list_->IsEmptyProfileTags() ? SE::TAP_UNSELECTABLE : "";
  ShowTags();
}

void TagListView::ShowMode() {
  for (const auto& [node, slot] : SLOTS) NodeAt(At(node), "Editing").SetActive(slot == list_->EditMode());
  const bool isEditing = list_->EditMode() != EditMode::Non;
  // The notice is added only if there is none, so changing from one slot to the other does not
  // stack a second one, and calling this twice is harmless.
  if (isEditing && !notice_) {
    CanvasRect& notice = table_->AddItem(NodeAt(Object(), "Templates/EditingText"));
    notice_ = &notice.Object();
    table_->AddItemToTop(notice, 0, 0);
  } else if (!isEditing && notice_) {
    table_->RemoveItemFromTop(RectOf(*notice_));
    notice_ = nullptr;
  }
  ShowTags();
}

void TagListView::ShowTags() {
  table_->UpdateVisibleCells();
}

void TagListView::ScrollToTop() {
  table_->ScrollToTop();
}

}  // namespace game
