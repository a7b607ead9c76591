/*
 * Draws the wardrobe and passes the player's input on as commands. SetUp must come first: it
 * stores a pointer to the wardrobe and the question of what is worn, binds the buttons, and gives
 * the grid callbacks that read both whenever a cell is drawn. As the parts aren't copied here,
 * whoever changes the wardrobe must call ShowWardrobe afterwards, or ShowMarks if only the worn
 * parts differ. The view's own state is whether the search bar is wanted.
 */
#include "game/screens/profile_cards/card_editor_view.h"

#include "engine/canvas/canvas_element.h"
#include "engine/canvas/controls.h"
#include "game/screens/profile_cards/card_wardrobe.h"
#include "game/screens/profile_cards/parts_grid.h"
#include "game/ui/cards/canvas_header_parts.h"
#include "game/ui/widgets/buttons/canvas_button.h"
#include "game/ui/widgets/canvas/template_nodes.h"

namespace game {
namespace {

constexpr float SEARCH_BAR = 80, TABLE_TOP = 568;
constexpr const char *PULL_DOWN = "Safe/Sheet/PullDown", *SEARCH = "Safe/Sheet/SearchBar";

}  // namespace

void ProfileCardEditView::SetUp(const ProfileCardWardrobe& wardrobe, const Commands& commands, IsWorn isWorn) {
  wardrobe_ = &wardrobe;
  isWorn_ = std::move(isWorn);
  NodeAt<Button>(Object(), PULL_DOWN).onClick = commands.chooseCategory;
  const SceneObject& header = NodeAt(Object(), "Safe/Sheet/Header");
  maxGrade_ =
      &AddHeaderButton(NodeAt(header, "MaxGrade"), "LimitHeaderButton", "最大グレード", commands.toggleMaxGrade);
  searchButton_ = &AddHeaderButton(NodeAt(header, "Search"), "SearchHeaderButton", "駒名検索",
                                   [this] { ShowSearchBar(!isSearching_); });
  // Starts without a label; ShowWardrobe writes the name of the current sort.
  sort_ = &AddHeaderButton(NodeAt(header, "Sort"), "SortHeaderButton", "", commands.sort);
  filter_ = &AddHeaderButton(NodeAt(header, "Filter"), "FilterHeaderButton", "絞込み", commands.filter);
  search_ = &AddHeaderPart(NodeAt(Object(), SEARCH), "CardBoxNameSearchHeaderView")
                 .AddComponent<CardBoxNameSearchHeaderView>();
  // The bar closes only when its text is empty. With a text in it, the text is reset first and the
  // bar stays.
  search_->Init(commands.search, [this](bool isEmpty) { isEmpty ? ShowSearchBar(false) : search_->TextReset(); });

  grid_ = &NodeAt(Object(), "Safe/Sheet/SectionTableView").AddComponent<ProfileCardGrid>();
  // Runs when the grid needs a cell, not during SetUp, so it must look up the kind and the list
  // each time.
  const auto fill = [this](IndexPath path) -> ITableViewContent* {
    const auto index = static_cast<std::size_t>(path.Index);
    if (wardrobe_->IsChara()) {
      const ProfileCardPossessionCharaDTO& chara = wardrobe_->ShownCharas().at(index);
      auto& cell = grid_->CellAt<ProfileCardCharaThumbnail>(path);
      cell.UpdateView(chara.AssetId, chara.Rarity);
      cell.SetIsChecked(isWorn_(chara.Id, 0));
      return &cell;
    }
    const ProfileCardPossessionSkinDTO& skin = wardrobe_->ShownSkins().at(index);
    // The entry for wearing nothing has its own kind of cell, which gets no check mark.
    if (skin.Id.empty()) return &grid_->CellAt<ProfileCardUncheckThumbnail>(path);
    auto& cell = grid_->CellAt<ProfileCardSkinThumbnail>(path);
    cell.UpdateGradeView(skin.Asset, skin.Grade, skin.Rarity);
    // Id and grade must both match: of one part listed at grades 2 and 3, just the worn grade is
    // marked.
    cell.SetIsChecked(isWorn_(skin.Id, skin.Grade));
    return &cell;
  };
  // Copies the command, since the grid calls this long after the caller's Commands may have gone.
  const auto tapped = [choose = commands.choose](ProfileEditThumbnail& cell) {
    choose(cell.IndexPath.Index, cell.UIButton().IsLongTouch());
  };
  grid_->SetUp(NodeAt(Object(), "Templates"), {[this] { return CountShown(); }, fill, tapped});
}

// Must count the same list that the grid's fill callback indexes, otherwise at() throws there or
// cells are missing.
int ProfileCardEditView::CountShown() const {
  return static_cast<int>(wardrobe_->IsChara() ? wardrobe_->ShownCharas().size() : wardrobe_->ShownSkins().size());
}

SceneObject& ProfileCardEditView::CardPlace() const {
  return NodeAt(Object(), "Safe/Sheet/Card");
}

void ProfileCardEditView::ShowHint(bool isShown) {
  NodeAt(Object(), "Safe/Sheet/Hint").SetActive(isShown);
}

// Hidden with a text in it, it goes on searching.
void ProfileCardEditView::ShowSearchBar(bool isShown) {
  isSearching_ = isShown;
  searchButton_->UpdateStatus(isShown);
  // The wish to search is kept apart from what is seen: skins hide the bar but leave isSearching_
  // set, so it comes back with the characters.
  const bool isSeen = isShown && wardrobe_->IsChara();
  NodeAt(Object(), SEARCH).SetActive(isSeen);
  // The table starts at 568, or at 568 + 80 = 648 below an open search bar.
  RectOf(grid_->Object()).Fill(0, 0, 0, TABLE_TOP + (isSeen ? SEARCH_BAR : 0));
}

void ProfileCardEditView::ShowWardrobe() {
  const bool isChara = wardrobe_->IsChara();
  NodeAt<CanvasText>(Object(), std::string(PULL_DOWN) + "/Label").text =
      ProfileCardDefinition::GetName(wardrobe_->Category());
  // Grades exist for skins and the name search for characters, so one of the two is on at a time.
  // The parent is switched, which takes the button's whole place in the header away.
  maxGrade_->Object().Parent()->SetActive(!isChara);
  searchButton_->Object().Parent()->SetActive(isChara);
  maxGrade_->UpdateStatus(wardrobe_->IsOnlyMaxGrade);
  sort_->UpdateLabel(std::string(wardrobe_->SortName()) + "順");
  filter_->UpdateStatus(wardrobe_->Filter()->IsExistCheckedFilter());
  // Called with the unchanged wish, because the kind may have changed and with it whether the bar
  // is seen and where the table begins.
  ShowSearchBar(isSearching_);
  NodeAt(Object(), "Safe/Sheet/Empty").SetActive(CountShown() == 0);
  // The new list may be shorter than the old one, so the position is reset after the cells are
  // redrawn.
  grid_->Table().UpdateVisibleCells();
  grid_->Table().ScrollToTop();
}

// Leaves the scroll position alone, unlike ShowWardrobe, so the part just tapped stays in its
// place.
void ProfileCardEditView::ShowMarks() {
  grid_->Table().UpdateVisibleCells();
}

}  // namespace game
