// What only a watched game has: the overlay of playback_view.h, the noise of a crowd, and its reactions to the battle.
#pragma once

#include <functional>

#include "game/base/waiting/routine2.h"
#include "game/battle/fwd.h"

namespace game {

class KihuPlaybackModel;

enum class GayaContext { None, TurnStart, TurnEnd, BattleEnd };

namespace KihuPlaybackPresentation {

Routine2Ptr BuildPlaybackView(const KihuPlaybackModel& model);  // which outlives the stage
void ShowUI();
void HideUI();
void SetupMenuButton(std::function<void()> tapped);  // null: it does nothing

void StartAmbientSound();   // it lowers the music
void InitializeAudience();  // above the HP bars
void PlayGaya(GayaContext context, const GameMaster& game, bool isPlayersTurn);
void Reset();  // the crowd is silent, the music as loud as before, and no reaction is remembered

}  // namespace KihuPlaybackPresentation
}  // namespace game
