// The special cells that an action's skills make and remove. The board changes only when the action is over.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "game/battle/board/cell.h"
#include "game/battle/fwd.h"

namespace game {

struct ModificationInfo {
  game::Location Location;
  const SpecialCell* special = &SpecialCell::Normal();
  Region owner = Region::UNKNOWN;
  bool toEmpty = false;  // the cell becomes an ordinary one
};

class CellModifyRegistroy {
 public:
  void RegisterModification(const Skill& skill, Location cell, const SpecialCell& special, Region owner);
  void RegisterModification(const Skill& skill, Location cell);  // to an ordinary cell

  bool ContainsCell(Location cell) const;
  void Modify(GameBoardModel& board) const;

  // The changes of one skill: empty when it made none.
  std::vector<ModificationInfo> GetInfo(const Skill& skill) const;
  std::vector<std::vector<ModificationInfo>> GetAllInfo() const;  // by skill, in the order of their first changes

 private:
  std::vector<ModificationInfo>& Of(const Skill& skill);

  // By a skill's uqid and slot, in the order of their first changes.
  std::vector<std::pair<std::string, std::vector<ModificationInfo>>> changes_;
};

}  // namespace game
