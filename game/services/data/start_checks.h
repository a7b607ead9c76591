// What the start, the root of each tab and a page that is renewed ask before they go on: which first step of a new
// player is due, whether the news are, and whether the servers have changed what the program has loaded.
#pragma once

#include <functional>

#include "engine/run/task.h"
#include "game/services/app/first_play_helper.h"
#include "game/services/server/api_request.h"

namespace game {

class BattleBoardJSON;
enum class FirstPlayLogId;
struct ImmutableDistRewardsModel;

namespace FirstPlayHelper {

inline bool RequiredIntro() {
  return Status() == FirstPlayStatus::INTRO;
}
inline bool RequiredFirstPlay() {
  return Status() == FirstPlayStatus::INTRO_BATTLE;
}
inline bool RequiredTribeTest() {
  return Status() == FirstPlayStatus::TRIBE_TEST;
}
inline bool RequiredHowToBattle() {
  return Status() >= FirstPlayStatus::FIRST_BATTLE_START && Status() <= FirstPlayStatus::FIRST_BATTLE_4;
}
inline bool RequiredRegisterUsername() {
  return Status() == FirstPlayStatus::REGIST_USER_NAME;
}
inline bool RequiredStartGacha() {
  return Status() == FirstPlayStatus::START_GACHA;
}
inline bool StatusCompleted() {
  return Status() == FirstPlayStatus::COMPLETED;
}
bool TutorialCompleted();
inline bool StatusAndTutorialCompleted() {
  return StatusCompleted() && TutorialCompleted();
}

inline bool DownloadAssetBundlesRequired(FirstPlayStatus status) {
  return status != FirstPlayStatus::INTRO_BATTLE && status != FirstPlayStatus::TRIBE_TEST;
}

// Tells the server of a step; the player gets what that brings.
void Log(FirstPlayLogId logId, std::function<void(const ImmutableDistRewardsModel&)> success = nullptr,
         APIFailure failure = nullptr);

}  // namespace FirstPlayHelper

// The news are due once a day, and once after a special time, unless the player has seen them since.
namespace NewsChecker {

bool NewsRequired();
bool Check();  // the same; when they are due their address is asked for anew
void SaveDisplayUnixTime();
double TodayRegularNewsUnixTime();  // 0 without daily news

}  // namespace NewsChecker

// The boards of online battles.
BattleBoardJSON& VersusBoards();
Task<std::string> RetrieveVersusBoardsIfRequired();  // empty, or what went wrong, for the player

Task<bool> RenewStaticData();  // after a failure, which is false, the old ones stay

namespace AssetLastModifiedChecker {

// Renews the static settings and the boards if they have changed. True: there are bundles to download, which only the
// title does. Who asks during a check shares its answer. It never fails.
Task<bool> Check();

}  // namespace AssetLastModifiedChecker
}  // namespace game
