// The base of the cells in the tables of the vector screens.
#pragma once

#include <functional>
#include <memory>

#include "engine/display/text_field.h"
#include "game/ui/widgets/lists/index_path.h"
#include "game/ui/widgets/views/view.h"

namespace game {

class AbstractCell : public AppDisplayObjectContainer {
 public:
  static constexpr Color DARK_CELL_COLOR{180 / 255.0f, 180 / 255.0f, 180 / 255.0f, 1};  // of a locked cell
  static constexpr Color DARK_TEXT_COLOR{150 / 255.0f, 150 / 255.0f, 150 / 255.0f, 1};
  static constexpr float REST_TIME_RIGHT_MARGIN = 25;

  using PositiveCallback = std::function<void(AbstractCell&)>;
  explicit AbstractCell(PositiveCallback positiveCallback = nullptr) : positiveCallback_(std::move(positiveCallback)) {}

  // Which row it shows: set by the table or its owner.
  int Index = 0, Section = 0;
  game::IndexPath IndexPath;

  void SelectPositive();  // it was chosen
  virtual Rectangle GetRect() const { return {0, 0, width(), height()}; }

  // New fields for the cell to add, fill and give back to their pool.
  std::shared_ptr<TextField> CreateMessageText(const Color& color) const;
  std::shared_ptr<TextField> CreateRestTimeText() const;

  void Destroy() override;

 private:
  PositiveCallback positiveCallback_;
};

}  // namespace game
