/*
 * Collects the cell changes that skills ask for and applies them to the board in one go when
 * Modify is called. Both RegisterModification overloads append through Of, which keeps one list
 * per skill and slot. Until Modify runs, ContainsCell and GetInfo tell what is pending.
 */
#include "game/battle/board/cell_modify_registroy.h"

#include <algorithm>

#include "game/battle/board/board.h"
#include "game/battle/skills/skill.h"

namespace game {
namespace {

std::string KeyOf(const Skill& skill) {
  // The suffix keeps the two slots apart even when they share a uqid.
  return skill.UqId() + (skill.IsPrimary() ? "_s" : "_c");
}

}  // namespace

std::vector<ModificationInfo>& CellModifyRegistroy::Of(const Skill& skill) {
  std::string key = KeyOf(skill);
  for (auto& [skillKey, infos] : changes_) {
    if (skillKey == key) return infos;
  }
  // A new list goes to the end, which keeps the order of first changes. Adding one may move the
  // others in memory, so use the returned reference before the next call of Of.
  return changes_.emplace_back(std::move(key), std::vector<ModificationInfo>()).second;
}

void CellModifyRegistroy::RegisterModification(const Skill& skill, Location cell, const SpecialCell& special,
                                               Region owner) {
  Of(skill).push_back({cell, &special, owner, false});
}

void CellModifyRegistroy::RegisterModification(const Skill& skill, Location cell) {
  Of(skill).push_back({cell, &SpecialCell::Normal(), Region::UNKNOWN, true});
}

bool CellModifyRegistroy::ContainsCell(Location cell) const {
  return std::ranges::any_of(changes_, [&](const auto& change) {
    return std::ranges::any_of(change.second, [&](const ModificationInfo& info) { return info.Location == cell; });
  });
}

void CellModifyRegistroy::Modify(GameBoardModel& board) const {
  // Changes run skill by skill, not strictly in the order they were registered; where two of them
  // hit the same cell, the later one in this order stands.
  for (const auto& [skill, infos] : changes_) {
    for (const ModificationInfo& info : infos) {
      GameBoardCellModel& cell = board.GetCellByLocation(info.Location);
      if (info.special->HasEffect()) {
        cell.ChangeSpecialCellType(*info.special, info.owner);
      } else if (info.toEmpty) {
        cell.RemoveTribeBonusAndSpeciaCellType();
      }
    }
  }
}

std::vector<ModificationInfo> CellModifyRegistroy::GetInfo(const Skill& skill) const {
  const std::string key = KeyOf(skill);
  for (const auto& [skillKey, infos] : changes_) {
    if (skillKey == key) return infos;
  }
  return {};
}

std::vector<std::vector<ModificationInfo>> CellModifyRegistroy::GetAllInfo() const {
  std::vector<std::vector<ModificationInfo>> result;
  for (const auto& [skill, infos] : changes_) result.push_back(infos);
  return result;
}

}  // namespace game
