// Which music a battle plays. Servers may name it; else it follows the stage's world or the kind of online battle.
#pragma once

#include <string>
#include <string_view>

#include "engine/run/routine.h"
#include "game/battle/setup/game_initiative.h"
#include "game/definitions/battles/match_results.h"
#include "game/definitions/decks/room_kinds.h"

namespace game {

// Plays audio events by their names.
class IBattleAudio {
 public:
  virtual ~IBattleAudio() = default;
  virtual void PlayBGM(std::string_view audioEvent) = 0;  // keeps it when it already plays, else stops all other music
  virtual void StopBGM() = 0;
  virtual bool IsBGMFading() const = 0;                          // after StopBGM
  virtual void PlayAudioEvent(std::string_view audioEvent) = 0;  // beside the music
};

// What decides the music besides the environment.
struct BattleMusicMode {
  GameMode Mode = GameMode::UNKNOWN;
  PvPReadyType PvPType = PvPReadyType::UNKNOWN;       // of the online battle
  ClassMatchId PlayersClass = ClassMatchId::UNKNOWN;  // of the user who is logged in
};

namespace BattleBGM {

std::string_view GetForPvP(PvPReadyType pvpType, ClassMatchId playersClass);

// By the stage's world; empty for a world without music. A wave is final when it is the last of several.
std::string_view Get(int waveId, const BattleEnvironment& battleEnv);
std::string_view GetForBattle(int waveId, const BattleEnvironment& battleEnv);
std::string_view GetForFinalBattle(int waveId, const BattleEnvironment& battleEnv);
constexpr bool IsFinalBattle(int waveId, int battleTotal) {
  return waveId == battleTotal && waveId > 1;
}

// What a wave plays; empty: what plays goes on.
std::string MusicOf(int waveId, const BattleMusicMode& mode, const BattleEnvironment& battleEnv);

void PlayBattleBGM(int waveId, const BattleMusicMode& mode, const BattleEnvironment& battleEnv, IBattleAudio& audio);
// Waits until the music has faded out. The last two must outlive it.
Steps PlayEndingSound(BattleResult battleResult, GameMode mode, const BattleEnvironment& battleEnv,
                      IBattleAudio& audio);

}  // namespace BattleBGM
}  // namespace game
