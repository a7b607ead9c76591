// The words by which skills name board cells: those they pick and those they create.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "game/definitions/battles/sides.h"

namespace game {

struct RandomSeed;

// What a filter asks about a cell.
struct CellFacts {
  bool IsHole = false;  // can never hold a piece
  bool HasPiece = false;
  bool IsCorner = false;
  std::uint32_t Accepts =
      0;  // the kinds that the special cell answers to, from CellKind::IsSpecial on; 0: ordinary cell
  Region SpecialCellOwner = Region::BOTH;
};

// "god_self": a god cell of the skill's own side. A kind word, then perhaps a scope.
class CellKind {
 public:
  enum Flag : std::uint32_t {
    IsEmpty = 1u << 0,
    IsAny = 1u << 1,
    IsCorner = 1u << 2,
    IsRandom = 1u << 3,

    IsSelfOnly = 1u << 4,
    IsEnemyOnly = 1u << 5,
    IsPrivate = 1u << 6,
    IsPublic = 1u << 7,

    IsSpecial = 1u << 8,
    IsBuff = 1u << 9,
    IsCharaBuff = 1u << 10,
    IsTribe = 1u << 11,
    IsGod = 1u << 12,
    IsDemon = 1u << 13,
    IsDragon = 1u << 14,
    IsDmg = 1u << 15,
    IsDmgA = 1u << 16,
    IsDmgB = 1u << 17,
    IsDmgC = 1u << 18,
    IsHeal = 1u << 19,
    IsSAvoid = 1u << 20,
    IsDelay1 = 1u << 21,
    IsPenetrate = 1u << 22,
    IsPredator = 1u << 23,
    IsFireWall = 1u << 24,
    IsFireWallS = 1u << 25,
    IsFireWallM = 1u << 26,
    IsFireWallL = 1u << 27,
    IsQuestion = 1u << 28,
    IsPoint = 1u << 29,

    IsAll = 1u << 30,
  };
  static constexpr std::uint32_t SpecialKinds = IsAll - IsSpecial;  // the flags from IsSpecial to IsPoint
  static constexpr const char* FAILED_TO_PARSE = "broken cell kind.";

  explicit CellKind(std::string_view initstr);

  const std::string& InitStr() const { return text_; }
  bool Has(std::uint32_t anyOf) const { return flags_ & anyOf; }

  // Whether a special cell that answers to the kinds `accepts` belongs to this kind; 0 is the ordinary cell, which
  // belongs to every kind that names no special one.
  bool IsMatchCellKind(std::uint32_t accepts) const { return accepts ? flags_ & accepts : !(flags_ & SpecialKinds); }

  bool IsMatch(const CellFacts& cell, Region skillRegion) const;

  // The concrete kind that `target` becomes; nothing when this names a family, as "buff" does. Open points are settled
  // by one draw from the seed.
  std::optional<CellKind> GetFinalCellKind(const CellFacts& target, Region skillRegion, const RandomSeed& seed) const;

  std::string ToString() const;           // as players read it, for the cells that a skill picks
  std::string ToStringForCellTo() const;  // and for those it creates

 private:
  std::string Wording(bool created) const;

  std::string text_;
  std::uint32_t flags_ = 0;
};

namespace BattleUtils {
// For dumps of the board: the sign of a special cell that answers to the kinds `accepts`; empty for most.
std::string_view SpecialToSymbol(std::uint32_t accepts);
}  // namespace BattleUtils

}  // namespace game
