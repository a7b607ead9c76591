// On which cell each skill stands, and which cells are iced.
//
// Lives as long as the battle; copies and snapshots keep all of it. Skills are known by their uqids, and one that was
// generated from another stands where that one stands: its uqid goes on where the other's ends.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/copy_on_write.h"
#include "game/battle/fwd.h"
#include "game/battle/states/action_infos.h"
#include "game/definitions/battles/board_location.h"

namespace game {

class SkillLocationRegistry {
 public:
  // Questions and changes by definition take a live skill as well.
  void Register(const ISkillDef& definition, Location location);  // nothing for the null skill
  void Register(const BattleCard& card, Location location);       // both of its skills
  void Move(const BattleCard& card, Location location);           // with all that its skills have generated
  void UnRegister(const ISkillDef& definition);
  void UnRegister(Location location);  // all that stand there

  std::optional<Location> GetLocation(const ISkillDef& definition) const;
  bool IsLocationAt(Location location, const ISkillDef& definition) const {
    return GetLocation(definition) == location;
  }
  bool HasLocation(const ISkillDef& definition) const;  // also of a summoned card's skill whose summoner has one

  // --- ice. It melts at the end of the turns of `side`, who laid it, and holds the skills on the cell until then.
  void SetIce(ModelVisitor& mVisitor, TurnStateMachine& machine, Location location, Region side, int time);
  void RemoveIce(Location location);                                                     // the skills stay frozen
  SkillList ProcessIce(ModelVisitor& mVisitor, TurnStateMachine& machine, Region side);  // a turn ends: what thawed
  int GetIceTime(Location location, Region side) const;
  int GetIceTime(const GameBoardCellModel& cell) const;  // laid on the piece by the other side
  bool IsFrozen(const ISkillDef& definition) const;
  const std::vector<IceInfo>& GetAllIcedPiece() const { return *iceInfos_; }

  void Describe(Members& m);

 private:
  struct Entry {
    std::string uqId;
    game::Location location;

    void Describe(Members& m);
  };

  // In the order of registration. The beginnings of the uqids stand apart, so that a search reads little.
  struct Entries {
    std::vector<Entry> list;
    std::vector<std::uint64_t> beginnings;
    bool hasShort = false;  // some uqid is shorter than a beginning

    void Add(std::string_view uqId, game::Location location);
    void Remove(auto test);
    void Describe(Members& m);
  };

  void Register(std::string_view uqId, Location location);
  void Move(const ISkillDef& definition, Location location);

  CopyOnWrite<Entries> locations_;
  CopyOnWrite<std::vector<IceInfo>> iceInfos_;
};

}  // namespace game
