// Small pictures of boards, and the cell and the footer of the screen on which boards are chosen.
#pragma once

#include "game/ui/chrome/plates.h"
#include "game/ui/widgets/lists/cells.h"

namespace game {

struct BoardDetailModel;
struct CellModel;

// The pieces and special cells of a board, without its ground. It needs LinkageSWF::PVP_READY.
class BattleBoardView : public AppDisplayObjectContainer {
 public:
  static constexpr float DEFAULT_ICON_SIZE = 53;
  static constexpr Vector2 DEFAULT_START_OFFSET{39, 86};

  // Null: it is empty. The offset is scaled with the icons.
  explicit BattleBoardView(const BoardDetailModel* board, float iconSize = DEFAULT_ICON_SIZE,
                           Vector2 startOffset = DEFAULT_START_OFFSET);
  const std::string BoardId;

  // Frames of the symbol "BoardInfoIcon"; 0: no icon.
  static int GetIconFrame(const CellModel& cell);
  static int GetTargetFrame(const CellModel& cell);  // of its owner's mark
};

// It needs LinkageSWF::CUSTOM_BATTLE_DETAIL too, as the footer does.
class BattleBoardCell : public AbstractCell {
 public:
  static constexpr Vector2 CELL_SIZE{322, 375};

  explicit BattleBoardCell(PositiveCallback selectCallback = nullptr);
  void Update(std::string_view no, const BoardDetailModel* boardDetail, bool isChecked);
  void UpdateChecked(bool isChecked) { checkMark_->visible = isChecked; }
  Rectangle GetRect() const override { return {0, 0, CELL_SIZE.x, CELL_SIZE.y}; }
  void Destroy() override;

 private:
  std::shared_ptr<MovieClip> base_, checkMark_;
  std::shared_ptr<TextField> boardNo_;
  std::shared_ptr<BattleBoardView> board_;
};

struct SelectBoardsViewFooter : AbstractFooterView {
  SelectBoardsViewFooter(std::function<void()> completeCallback, std::function<void()> clearCallback);
};

}  // namespace game
