// The sounds of a battle: its banks, its music, and what its characters say.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "game/base/waiting/routine2.h"
#include "game/battle/fwd.h"
#include "game/battle/setup/battle_music.h"

namespace game {

enum class AudioBankType : int;

// Remembers what it loads, until UnoadAll.
namespace BattleAudioBank {

Routine2Ptr LoadStartUpBank();
Routine2Ptr LoadBasicBank();  // of the scene's game mode
Routine2Ptr LoadBanks(std::vector<AudioBankType> banks);
Routine2Ptr LoadVoice(std::vector<std::string> voiceIds);  // waits for 300 frames at most
Routine2Ptr LoadVoiceForOpeningBattle();
void UnLoadVoice();
void UnoadAll();

}  // namespace BattleAudioBank

namespace BattleVoice {

void Initialize();
// At a half and at a quarter of the opponent's HP, each once.
Routine2Ptr SayBossVoice(const BattleCard& boss, const BattleDeck& opponentDeck);
void PlayOnStageVoice(const BattleCard* card);

}  // namespace BattleVoice

namespace LimitSimultaneousSound {
bool Register(std::string_view se);  // true when it is the last one registered in this frame: do not play it again
}

// What BattleBGM plays through.
IBattleAudio& BattleAudio();

}  // namespace game
