// What a cell does to the piece that is placed on it: the kinds of special cells.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/base/decimal.h"
#include "game/battle/fwd.h"
#include "game/definitions/battles/cell_kind.h"

namespace game {

struct BattleCellChangeRecord;
struct BattleSetRecord;

// Shared by all cells of all boards; compare them by address.
class SpecialCell {
 public:
  enum class Kind : std::uint8_t {
    NORMAL,
    GOD,
    DEMON,
    DRAGON,
    BUFF,
    HEAL,
    DMG_A,
    DMG_B,
    DMG_C,
    SAVOID,
    QUESTION,
    PENETRATE,
    PREDATOR,
    DELAY,
    FIREWALL_S,
    FIREWALL_M,
    FIREWALL_L,
    POINT,
  };

  static const SpecialCell& Of(Kind kind);
  static const SpecialCell& Normal() { return Of(Kind::NORMAL); }

  // The kind of a cell of the board JSON; the normal one when the cell names none that is known.
  static const SpecialCell& Create(const JsonNode& json);
  // The first kind that the words name: "dmg" gives DMG_A.
  static const SpecialCell& Create(const CellKind& cellKind);
  static const SpecialCell& ToSpecialCell(Tribe tribe);

  const Kind kind;
  const Tribe TribeBonus;
  const std::uint32_t Accepts;            // the cell kinds to which it belongs (see CellFacts)
  const std::string_view RecordName;      // of a placement on it
  const std::string_view ChangeName;      // when a cell becomes it
  const std::string_view PlacedTypeName;  // in the play statistics

  bool HasEffect() const { return kind != Kind::NORMAL; }

  // Whether it acts for the placement of this action.
  bool HasToBeExec(const ModelVisitor& mVisitor) const;

  // Acts; the skill that the cell gives the placed piece, or null.
  SkillPtr Invoke(RoutingVisitor& visitor, ModelVisitor& mVisitor) const;

  Decimal Value(const ModelVisitor& mVisitor) const;  // for displays and records

  // The kind that acts for a placement on a question cell; any other kind is itself.
  const SpecialCell& ResolveQuestionCell(const ModelVisitor& mVisitor) const;

  void Record(BattleSetRecord& record, Region owner, const ModelVisitor& mVisitor) const;
  void Record(BattleCellChangeRecord& record) const;

  // The name under which the statistics count a placement; empty: not counted.
  std::string ToPlacedCellType(bool isBoth, bool isPrivate, Tribe placedCardTribe) const;

  struct Entry;  // a line of the table of kinds
  explicit SpecialCell(const Entry& entry);
  SpecialCell(const SpecialCell&) = delete;
  SpecialCell& operator=(const SpecialCell&) = delete;
};

}  // namespace game
