// The words with which the parameters of skills say what they pick, count and compare.
#pragma once

#include "engine/base/enum_names.h"
#include "game/base/names.h"

namespace game {

// Where to look for cards. BACKSTAGE is the hand.
NAMED_ENUM(SkillRange, UNKNOWN = 0, PLACED = 1, BACKSTAGE = 2, BOARD = 3, DECK = 4);

// When to look at the board.
NAMED_ENUM(CountPhaseType, UNKNOWN = 0, AFTER_FLIPPED = 1, TURN_START = 2, SKILL_INVOKING = 3);

NAMED_ENUM(SkillInvokeContext, UNKNOWN = 0, TURN_START = 1, TURN_END = 2);

NAMED_ENUM(TribeMix, UNKNOWN = 0, GOD_DEMON = 1, GOD_DRAGON = 2, DEMON_DRAGON = 3, ALL = 4);

// Pieces by what the placement did to them.
NAMED_ENUM(PickType, UNKNOWN = 0, BOARD = 1, FLIP = 2, ANY = 3);

// CHARA: a piece that still is a card.
NAMED_ENUM(PieceType, BLANK = 0, CHARA = 1, ANY = 2);

NAMED_ENUM(PiecePickerType, ANY = 0, BLANK = 1, GOD = 2, DEMON = 3, DRAGON = 4, CHARA = 5, PLACED_PREVIOUS = 6,
           CLOCK_SKILL_CHARA = 7);

NAMED_ENUM(MinOrMax, NONE = 0, MIN = 1, MAX = 2);

NAMED_ENUM(CursedPickMode, UNKNOWN = 0, CURSED = 1, UNCURSED = 2);

NAMED_ENUM(HPDiffType, UNKNOWN = 0, LESSER = 1, GREATER = 2);

NAMED_ENUM_OF(AccumulateType, int, Unknown = 0, PreviousTurn = 1, WholeWave = 2);

// Parts of the board, or cells as they lie around a centre. BOARD is another name of ALL.
NAMED_ENUM_OF(CellPattern, int, NONE = 0, VERTICAL = 1, HORIZONTAL = 2, AROUND = 3, CROSS = 4, X = 5, ALL = 6,
              BOARD = 6, TOP = 7, BOTTOM = 8, RIGHT = 9, LEFT = 10, EDGE = 11, NOTEDGE = 12, NEIGHBOR = 13);

// Two parts of the board that take turns.
NAMED_ENUM_OF(CellPatternPair, int, NONE = 0, NOTEDGE_EDGE = 1, RIGHT_LEFT = 2, BOTTOM_TOP = 3);

NAMED_ENUM_OF(ManaColor, int, None = 0, Black = 1, White = 2, Both = 3);

NAMED_ENUM_OF(TrapComboStatus, int, PRIMARY_IS_NO_TRAP = 0, TRAPPING = 1, FIRED = 2);

// The part that a definition plays for a clock skill.
NAMED_ENUM(ClockType,
           UNKNOWN = 0,    // no clock
           LIFETIME = 1,   // watches a skill that ends with its count
           CLOCKBOMB = 2,  // watches a skill that fires at the end of its count
           CONTENT = 3     // is that skill
);

}  // namespace game
