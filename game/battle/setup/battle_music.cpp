/*
 * Chooses and starts the music of a wave, and plays the closing sound of a battle. PlayBattleBGM
 * asks MusicOf for a name; depending on the mode, that is a fixed one, one the environment
 * carries, or one worked out by GetForPvP or Get. Get in turn tells the final wave from the
 * others. An empty name travels through unchanged and makes PlayBattleBGM leave the audio alone.
 */
#include "game/battle/setup/battle_music.h"

#include "engine/base/text.h"
#include "game/battle/setup/battle_environment.h"
#include "game/definitions/app/content_links.h"

namespace game::BattleBGM {

std::string_view GetForPvP(PvPReadyType pvpType, ClassMatchId playersClass) {
  switch (pvpType) {
    case PvPReadyType::FD:
    case PvPReadyType::FL:
    case PvPReadyType::FN:
    case PvPReadyType::QU:
      return "mus055";
    case PvPReadyType::CM:
      return ClassMatchBGM::Get(playersClass, "mus015");
    case PvPReadyType::CS:
      return "mus015";
    case PvPReadyType::CP:
    case PvPReadyType::L2:
      return "mus018";
    case PvPReadyType::L1:
      return "mus026";
    case PvPReadyType::L3:
    case PvPReadyType::RB:
      return "mus091";
    case PvPReadyType::GM:
      return "mus116";
    default:
      return "mus010";
  }
}

// A battle of a single wave gets ordinary music, because wave 1 is not final. With AreaEnv HEAVEN
// and Waves at 3, the waves give mus002, mus003 and mus004. Waves is read at each call, so
// StartExtraBattle can move the final wave.
std::string_view Get(int waveId, const BattleEnvironment& battleEnv) {
  return IsFinalBattle(waveId, battleEnv.Waves) ? GetForFinalBattle(waveId, battleEnv)
                                                : GetForBattle(waveId, battleEnv);
}

std::string_view GetForBattle(int waveId, const BattleEnvironment& battleEnv) {
  const bool isOdd = waveId % 2 != 0;
  switch (battleEnv.AreaEnv) {
    case Env::HEAVEN:
      return isOdd ? "mus002" : "mus003";
    case Env::HELL:
      return isOdd ? "mus005" : "mus006";
    case Env::EVENT:
      return battleEnv.IsExtremeBattle ? "mus016" : "mus010";
    default:
      return "";
  }
}

std::string_view GetForFinalBattle(int waveId, const BattleEnvironment& battleEnv) {
  switch (battleEnv.AreaEnv) {
    case Env::HEAVEN:
      return "mus004";
    case Env::HELL:
      return "mus007";
    case Env::EVENT:
      if (battleEnv.IsExtremeBattle) return "mus021";
      // Both words must be there. Otherwise the scenery of this wave decides, and whatever is not
      // HEAVEN gets mus007.
      if (Contains(battleEnv.AreaName, "決戦") && Contains(battleEnv.StageName, "上級")) return "mus008";
      return battleEnv.GetMapType(waveId) == Env::HEAVEN ? "mus004" : "mus007";
    default:
      return "";
  }
}

std::string MusicOf(int waveId, const BattleMusicMode& mode, const BattleEnvironment& battleEnv) {
  switch (mode.Mode) {
    // A playback takes the environment's name even when it is empty; unlike PVP, it does not fall
    // back on the kind of battle.
    case GameMode::PLAYBACK:
      return battleEnv.BattleBgm;
    case GameMode::PVP:
      if (!battleEnv.BattleBgm.empty()) return battleEnv.BattleBgm;
      return std::string(GetForPvP(mode.PvPType, mode.PlayersClass));
    case GameMode::FIRST_PLAY:
      return "";
    case GameMode::HOW_TO_BATTLE:
      // Later waves fall through and choose like the default case.
      if (waveId == 1) return "mus002";
      [[fallthrough]];
    default:
      const std::string own = battleEnv.GetSpecificBGM(waveId);
      return own.empty() ? std::string(Get(waveId, battleEnv)) : own;
  }
}

void PlayBattleBGM(int waveId, const BattleMusicMode& mode, const BattleEnvironment& battleEnv, IBattleAudio& audio) {
  const std::string music = MusicOf(waveId, mode, battleEnv);
  if (!music.empty()) audio.PlayBGM(music);
}

Steps PlayEndingSound(BattleResult battleResult, GameMode mode, const BattleEnvironment& battleEnv,
                      IBattleAudio& audio) {
  // Online battles are won with WIN, the others with CLEAR. Any other result takes the losing
  // branch below.
  const bool isOnline = mode == GameMode::PVP || mode == GameMode::PLAYBACK;
  const bool isWin = battleResult == (isOnline ? BattleResult::WIN : BattleResult::CLEAR);
  // The stop comes before the loop, which waits for the fade that it starts.
  audio.StopBGM();
  while (audio.IsBGMFading()) co_yield NEXT_FRAME;
  if (isWin)
    audio.PlayBGM(battleEnv.WinBgm.empty() ? "jingle002" : battleEnv.WinBgm);
  else if (!battleEnv.LoseBgm.empty())
    audio.PlayBGM(battleEnv.LoseBgm);
  else
    audio.PlayAudioEvent("jingle003");
}

}  // namespace game::BattleBGM
