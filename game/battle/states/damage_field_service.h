// Damage fields: parts of the board that skills mark for their side. Each placement of that side fires one skill for
// each of its fields: a strong one inside the field, a weak one outside.
//
// A field lives until its skill is dead; copies and snapshots keep all of them.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/enum_names.h"
#include "game/battle/board/bit_board.h"
#include "game/battle/fwd.h"
#include "game/battle/skills/skill_words.h"
#include "game/battle/states/by_side.h"
#include "game/battle/states/ordered_map.h"

namespace game {

enum class DamageElement : std::uint64_t;
struct GenerativeInfo;

NAMED_ENUM_OF(DamageFieldType, int, Unknown = 0, TB_DMG = 1, PS_DMG = 2, FB_ATK = 3);

// Names a field by the skill that marked it. Its children and its life-time watcher have the same key.
struct DamageFieldInfoKey {
  DamageFieldInfoKey() = default;
  DamageFieldInfoKey(std::string_view uqid, std::string_view id);
  explicit DamageFieldInfoKey(const ISkillDef& skill);

  std::string Uqid;
  std::string Id;

  bool operator==(const DamageFieldInfoKey&) const = default;
  void Describe(Members& m);
};

struct DamageFieldInfo {
  SkillDefPtr ParentSkill;
  CellBits TargetCells = 0;
  game::DamageFieldType DamageFieldType = game::DamageFieldType::Unknown;
  game::CellPatternPair CellPatternPair = game::CellPatternPair::NONE;

  void Describe(Members& m);
};

class DamageFieldService {
 public:
  // A field that is marked again gets its new cells and keeps its place.
  void Register(const SkillDefPtr& parent, const std::vector<const GameBoardCellModel*>& targetCells);
  void Remove(const ISkillDef& parent);

  bool IsEmpty(Region side) const { return fields_(side).IsEmpty(); }
  bool ExistsDamageFieldInfo(Region side, const DamageFieldInfoKey& key) const { return fields_(side).Has(key); }

  // A piece of the acting side was placed: makes the skills of the fields that auras, or that other skills have marked.
  void Process(ModelVisitor& mVisitor, Location location, TurnStateMachine& machine, bool isAura);

  // What a placement there would deal, field by field.
  std::vector<DamageElement> GetDamageType(Region side, Location location, const std::vector<GenerativeInfo>& summons,
                                           const SkillActivityRegistry& activity) const;

  struct FieldOfTurn {
    DamageFieldType Type;
    CellPattern Pattern;
  };
  FieldOfTurn GetDamageField(Region side, const DamageFieldInfoKey& key, int turnCount) const;  // there must be one

  void Describe(Members& m);

 private:
  using Fields = OrderedMap<DamageFieldInfoKey, DamageFieldInfo>;
  std::vector<const DamageFieldInfo*> GetActive(Region side, const std::vector<GenerativeInfo>& summons,
                                                const SkillActivityRegistry& activity) const;

  BySide<Fields> fields_;
};

// --- uqids of the skills that fields have made
std::string TrimDfGeneratedPostfix(std::string_view uqId);
bool IsGeneratedByDf(std::string_view uqId);
bool IsGeneratedByDfAura(std::string_view uqId);
bool IsDfStrong(std::string_view uqId);  // the placement was inside

}  // namespace game
