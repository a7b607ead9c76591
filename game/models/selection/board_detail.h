// Boards as previews show them. A battle reads the same JSON by rules of its own.
#pragma once

#include <span>
#include <string>
#include <vector>

#include "engine/base/json.h"
#include "game/base/names.h"
#include "game/definitions/battles/sides.h"

namespace game {

struct CellModel {
  enum class CellType {
    UNKNOWN,
    HEAL,
    DMG_A,
    DMG_B,
    SAVOID,
    QUESTION,
    HOLE,
    POWER,
    NORMAL,
    PENETRATION,
    PREDATION,
    DELAY,
    FIRE,
    DMG_C
  };
  enum class CellSize { UNKNOWN, S, M, L };

  CellType Type;
  Tribe Target;
  Region Owner;
  int CharaIndex;  // 0 to 15; -1: none
  bool Kado;       // a corner
  Region Value;    // of a piece that stands there at the start
  CellSize Size;

  explicit CellModel(const JsonNode& node);
};

struct BoardDetailModel {
  std::string Id;
  int Weight;
  std::vector<CellModel> Board;  // row by row, six in each

  explicit BoardDetailModel(const JsonNode& node);
};

class BoardDetailListModel {
 public:
  explicit BoardDetailListModel(const JsonNode& node = {});  // of boards with one id the last counts

  const BoardDetailModel* GetBoard(std::string_view boardId) const;  // null: there is none
  const BoardDetailModel* First() const { return boards_.empty() ? nullptr : &boards_.front(); }
  bool ExistsAll(std::span<const std::string> boardIds) const;
  int Count() const { return static_cast<int>(boards_.size()); }

 private:
  std::vector<BoardDetailModel> boards_;
};

}  // namespace game
