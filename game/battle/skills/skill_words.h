// The words with which the parameters of skills say what they pick, count and compare.
#pragma once

#include "engine/base/enum_names.h"
#include "game/base/names.h"

namespace game {

// Where to look for cards. BACKSTAGE is the hand.
enum class SkillRange { UNKNOWN = 0, PLACED = 1, BACKSTAGE = 2, BOARD = 3, DECK = 4 };
ENUM_NAMES(SkillRange, UNKNOWN, PLACED, BACKSTAGE, BOARD, DECK)

// When to look at the board.
enum class CountPhaseType { UNKNOWN = 0, AFTER_FLIPPED = 1, TURN_START = 2, SKILL_INVOKING = 3 };
ENUM_NAMES(CountPhaseType, UNKNOWN, AFTER_FLIPPED, TURN_START, SKILL_INVOKING)

enum class SkillInvokeContext { UNKNOWN = 0, TURN_START = 1, TURN_END = 2 };
ENUM_NAMES(SkillInvokeContext, UNKNOWN, TURN_START, TURN_END)

enum class TribeMix { UNKNOWN = 0, GOD_DEMON = 1, GOD_DRAGON = 2, DEMON_DRAGON = 3, ALL = 4 };
ENUM_NAMES(TribeMix, UNKNOWN, GOD_DEMON, GOD_DRAGON, DEMON_DRAGON, ALL)

// Pieces by what the placement did to them.
enum class PickType { UNKNOWN = 0, BOARD = 1, FLIP = 2, ANY = 3 };
ENUM_NAMES(PickType, UNKNOWN, BOARD, FLIP, ANY)

// CHARA: a piece that still is a card.
enum class PieceType { BLANK = 0, CHARA = 1, ANY = 2 };
ENUM_NAMES(PieceType, BLANK, CHARA, ANY)

enum class PiecePickerType {
  ANY = 0,
  BLANK = 1,
  GOD = 2,
  DEMON = 3,
  DRAGON = 4,
  CHARA = 5,
  PLACED_PREVIOUS = 6,
  CLOCK_SKILL_CHARA = 7,
};
ENUM_NAMES(PiecePickerType, ANY, BLANK, GOD, DEMON, DRAGON, CHARA, PLACED_PREVIOUS, CLOCK_SKILL_CHARA)

enum class MinOrMax { NONE = 0, MIN = 1, MAX = 2 };
ENUM_NAMES(MinOrMax, NONE, MIN, MAX)

enum class CursedPickMode { UNKNOWN = 0, CURSED = 1, UNCURSED = 2 };
ENUM_NAMES(CursedPickMode, UNKNOWN, CURSED, UNCURSED)

enum class HPDiffType { UNKNOWN = 0, LESSER = 1, GREATER = 2 };
ENUM_NAMES(HPDiffType, UNKNOWN, LESSER, GREATER)

enum class AccumulateType : int { Unknown = 0, PreviousTurn = 1, WholeWave = 2 };
ENUM_NAMES(AccumulateType, Unknown, PreviousTurn, WholeWave)

// Parts of the board, or cells as they lie around a centre. BOARD is another name of ALL.
enum class CellPattern : int {
  NONE = 0,
  VERTICAL = 1,
  HORIZONTAL = 2,
  AROUND = 3,
  CROSS = 4,
  X = 5,
  ALL = 6,
  BOARD = 6,
  TOP = 7,
  BOTTOM = 8,
  RIGHT = 9,
  LEFT = 10,
  EDGE = 11,
  NOTEDGE = 12,
  NEIGHBOR = 13,
};
ENUM_NAMES(CellPattern, NONE, VERTICAL, HORIZONTAL, AROUND, CROSS, X, ALL, BOARD, TOP, BOTTOM, RIGHT, LEFT, EDGE,
           NOTEDGE, NEIGHBOR)

// Two parts of the board that take turns.
enum class CellPatternPair : int { NONE = 0, NOTEDGE_EDGE = 1, RIGHT_LEFT = 2, BOTTOM_TOP = 3 };
ENUM_NAMES(CellPatternPair, NONE, NOTEDGE_EDGE, RIGHT_LEFT, BOTTOM_TOP)

enum class ManaColor : int { None = 0, Black = 1, White = 2, Both = 3 };
ENUM_NAMES(ManaColor, None, Black, White, Both)

enum class TrapComboStatus : int { PRIMARY_IS_NO_TRAP = 0, TRAPPING = 1, FIRED = 2 };
ENUM_NAMES(TrapComboStatus, PRIMARY_IS_NO_TRAP, TRAPPING, FIRED)

// The part that a definition plays for a clock skill.
enum class ClockType {
  UNKNOWN = 0,    // no clock
  LIFETIME = 1,   // watches a skill that ends with its count
  CLOCKBOMB = 2,  // watches a skill that fires at the end of its count
  CONTENT = 3,    // is that skill
};
ENUM_NAMES(ClockType, UNKNOWN, LIFETIME, CLOCKBOMB, CONTENT)

}  // namespace game
