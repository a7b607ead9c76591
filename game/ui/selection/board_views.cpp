/*
 * Draws a board as a grid of small icons and builds the cell and the footer for choosing boards.
 * Each board cell is turned into up to two frames of one icon clip, its owner's mark and its own
 * symbol, where 0 means nothing to draw. A picture is fixed once it is built, so a list cell that
 * is updated ends the old one and makes another.
 */
#include "game/ui/selection/board_views.h"

#include "game/models/selection/board_detail.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/selection/battle_clip.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {

BattleBoardView::BattleBoardView(const BoardDetailModel* board, float iconSize, Vector2 startOffset)
    : AppDisplayObjectContainer(nullptr), BoardId(board ? board->Id : "") {
  constexpr std::size_t COLUMNS = 6, PITCH = 55;
  Scale(*this, iconSize / DEFAULT_ICON_SIZE);
  for (std::size_t i = 0; board && i < board->Board.size(); ++i) {
    // The owner's mark is placed first so that the symbol lies over it. Cells fill rows of six:
    // index 8 is column 2 of row 1, which is 110 right of and 55 below the offset.
    for (const int frame : {GetTargetFrame(board->Board[i]), GetIconFrame(board->Board[i])}) {
      if (frame == 0) continue;
      ChromeParts::Place(*Asset(), BattleClip("BoardInfoIcon", LinkageSWF::PVP_READY),
                         startOffset.x + static_cast<float>(i % COLUMNS * PITCH),
                         startOffset.y + static_cast<float>(i / COLUMNS * PITCH))
          ->gotoAndStop(frame);
    }
  }
}

int BattleBoardView::GetIconFrame(const CellModel& cell) {
  using enum CellModel::CellType;
  static constexpr std::pair<CellModel::CellType, int> BY_TYPE[] = {
      {HOLE, 3},    {HEAL, 7},         {DMG_A, 8},      {DMG_B, 9},  {QUESTION, 10},
      {SAVOID, 14}, {PENETRATION, 15}, {PREDATION, 16}, {DELAY, 17}, {DMG_C, 21}};
  static constexpr std::pair<Tribe, int> POWER_BY_TRIBE[] = {
      {Tribe::GOD, 4}, {Tribe::DEMON, 5}, {Tribe::DRAGON, 6}, {Tribe::ALL, 11}};
  static constexpr std::pair<CellModel::CellSize, int> FIRE_BY_SIZE[] = {
      {CellModel::CellSize::S, 18}, {CellModel::CellSize::M, 19}, {CellModel::CellSize::L, 20}};
  const auto lookUp = [](const auto& table, auto key) {
    const auto row = std::ranges::find(table, key, [](const auto& entry) { return entry.first; });
    // A key that isn't in the table gives 0, so a cell type without an icon is simply left out.
    return row == std::end(table) ? 0 : row->second;
  };
  // A piece on the cell hides what kind of cell it is. Otherwise POWER depends on the tribe and
  // FIRE on the size: POWER for DRAGON gives 6, FIRE of size M gives 19.
  if (cell.Value == Region::BLACK) return 1;
  if (cell.Value == Region::WHITE) return 2;
  if (cell.Type == POWER) return lookUp(POWER_BY_TRIBE, cell.Target);
  return cell.Type == FIRE ? lookUp(FIRE_BY_SIZE, cell.Size) : lookUp(BY_TYPE, cell.Type);
}

int BattleBoardView::GetTargetFrame(const CellModel& cell) {
  return cell.Owner == Region::BLACK ? 12 : cell.Owner == Region::WHITE ? 13 : 0;
}

BattleBoardCell::BattleBoardCell(PositiveCallback selectCallback) : AbstractCell(selectCallback) {
  AddAsset();
  base_ = Asset()->AddChild(BattleClip("BattleBoardCell", LinkageSWF::CUSTOM_BATTLE_DETAIL));
  // Moved from base_ to the asset, above base_, so that the pictures Update adds to base_ later
  // don't cover it.
  checkMark_ = Asset()->AddChild(AsMovieClip(base_, "check_mc"));
  checkMark_->visible = checkMark_->mouseEnabled = checkMark_->mouseChildrenEnabled = false;
  boardNo_ = ChromeParts::Place(
      *base_, ChromeParts::Field(FontFace::MARVERICK, ColorUtils::HexToColor(0xE7DFCB), 30, TextFormat::LEFT, 294), 19,
      12);
  // Without a callback the cell is for show only and gets no button.
  if (selectCallback) AddDestroyableItem(ChromeParts::ButtonOn(*Asset(), [this] { SelectPositive(); }));
}

void BattleBoardCell::Update(std::string_view no, const BoardDetailModel* boardDetail, bool isChecked) {
  EndView(board_);
  board_ = base_->AddChild(std::make_shared<BattleBoardView>(boardDetail, 47, Vector2{16, 57}));
  boardNo_->SetText(no);
  UpdateChecked(isChecked);
}

void BattleBoardCell::Destroy() {
  // The picture isn't registered as a destroyable item, so it has to be ended here.
  EndView(board_);
  AbstractCell::Destroy();
}

SelectBoardsViewFooter::SelectBoardsViewFooter(std::function<void()> completeCallback,
                                               std::function<void()> clearCallback)
    : AbstractFooterView(BattleClip("SelectBoardsViewFooter", LinkageSWF::CUSTOM_BATTLE_DETAIL)) {
  AddDestroyableItem(ChromeParts::ButtonOn(*AsMovieClip(Asset(), "select_btn"), std::move(completeCallback)));
  AddDestroyableItem(ChromeParts::ButtonOn(*AsMovieClip(Asset(), "clear_btn"), std::move(clearCallback)));
  Layout();
}

}  // namespace game
