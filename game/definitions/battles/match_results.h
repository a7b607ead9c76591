// Results of battles and matches: classes, titles, marks, and what a game result number of the royal battle means.
#pragma once

#include <span>
#include <string>
#include <string_view>

#include "engine/base/enum_names.h"
#include "game/base/names.h"

namespace game {

// From the lowest class to the top.
NAMED_ENUM(ClassMatchId, UNKNOWN = 0, BR_3 = 2, BR_2, BR_1, BR_0, SI_3, SI_2, SI_1, SI_0, GO_3, GO_2, GO_1, GO_0, PL_3,
           PL_2, PL_1, PL_0, DI_3, DI_2, DI_1, DI_0);

namespace ClassMatchDefinition {
std::string_view GetString(ClassMatchId classMatchId);  // "Br_3": names the class's font and music; "" when unknown
std::string_view GetClassName(ClassMatchId classId);    // as players read it
}  // namespace ClassMatchDefinition

NAMED_ENUM(DisplayTitle, UNKNOWN = 0, SKARVEL = 1, ROYAL_BATTLE = 2, CLASS_MATCH = 3, GLORY_MODE = 4, CUP = 5);

namespace DisplayTitleDefinition {
int Length(DisplayTitle self);  // the room that a title of this kind takes in a profile
bool IsDiamondMaster(ClassMatchId id);
}  // namespace DisplayTitleDefinition

NAMED_ENUM(BattleResult, UNKNOWN = 0, WIN = 1, LOSE = 2, CLEAR = 3, GIVEUP = 4, GIVEUP_PLAYER = 5, GIVEUP_OPPONENT = 6,
           BYE_PLAYER = 7, BYE_OPPONENT = 8, NOGAME = 9);

bool HasValue(BattleResult result);
bool IsRoyalBattleGiveUp(BattleResult result);
bool IsRoyalBattleBye(BattleResult result);
std::string ToSymbol(BattleResult result);  // the mark in a list of results; not for CLEAR and GIVEUP
std::string ToSymbol(std::span<const BattleResult> results);

// A royal battle is won by one game or by two of three.
NAMED_ENUM(RoyalBattleGameMode, NONE = 0, BO1 = 1, BO3 = 2);

// The number under which the server reports how a game ended.
// clang-format off
NAMED_ENUM(GameResultNo, None, No1, No2, No3, No4, No5, No6, No7, No8, No9, No10, No11, No12, No13, No14, No15, No16, No17, No18, No19, No20, No21, No22, No23, No24, No25, No26, No27, No28, No29, No30, No31, No32, No33, No34, No35, No36, No37, No38, No39, No40, No41, No42, No43, No44, No45, No46, No47, No48, No49, No50, No51, No52, No53, No54, No55, No56, No57, No58, No59, No60, No61, No62, No63, No64);
// clang-format on

BattleResult ToBattleResult(GameResultNo no, RoyalBattleGameMode mode);
BattleResult ToBattleResultBo1(GameResultNo no);
BattleResult ToBattleResultBo3(GameResultNo no);
bool IsNoGame(GameResultNo no, RoyalBattleGameMode mode);

NAMED_ENUM(RoyalBattleGameStatus, UNKNOWN, ROOMID_UNREGISTERED, BATTLE1_PREPARE, BATTLE1_DISCONNECT,
           BATTLE1_DISCONNECT_BOTH, BATTLE1_BEGIN, BATTLE1_END, BATTLE2_PREPARE, BATTLE2_SURRENDER, BATTLE2_DISCONNECT,
           BATTLE2_DISCONNECT_BOTH, BATTLE2_BEGIN, BATTLE2_END, BATTLE3_PREPARE, BATTLE3_SURRENDER, BATTLE3_DISCONNECT,
           BATTLE3_DISCONNECT_BOTH, BATTLE3_BEGIN, BATTLE3_END, GAME_END, GAME_EXPIRED);

bool HasNoValue(RoyalBattleGameStatus status);
bool IsPrepare(RoyalBattleGameStatus status);
bool IsBattleEnd(RoyalBattleGameStatus status);
bool IsDisconnect(RoyalBattleGameStatus status);
bool IsDisconnectBoth(RoyalBattleGameStatus status);
bool IsEnd(RoyalBattleGameStatus status);  // GAME_END; an expired game did not end

}  // namespace game
