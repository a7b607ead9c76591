// What frames an online battle: the screen that covers its preparation, the two players face to face, and the stamps.
// The last two also serve the playback of a recorded game.
#pragma once

#include <functional>
#include <string>

#include "game/base/waiting/routine2.h"
#include "game/battle/fwd.h"

namespace game {

class GameMaster;

// The matching screen. The first call of SetStyle, SetNavLabel or Show makes it; without one the others do nothing.
// Its routines decide what to do when they are reached, and load the artwork that they need.
namespace PvPLoadingView {
bool Exists();
void SetStyle();
void SetNavLabel(const std::string& title);
Routine2Ptr Show();
Routine2Ptr HideTemporary();
Routine2Ptr Hide();  // and destroys it
void SetProgress(float progress);
void StopMessageTask();
void Destroy();
}  // namespace PvPLoadingView

namespace PvPVSPresentation {
struct Player {
  BattleCardPtr Leader;
  std::string Name;
  bool IsOfficial = false, IsAmbassador = false;
  int Rating = 0;  // in a royal battle
};
Routine2Ptr Initialize(std::string playersLeaderAssetId, std::string enemyLeaderAssetId);
Routine2Ptr LoadPvPStart();  // on the canvas of the HUDs
// The rest of what it shows is PvP::Instance()'s. The callback comes once, when the world may appear, intro or not.
Routine2Ptr Show(int waveId, bool isRecovering, Player player, Player enemy, std::function<void()> callback);
void Destroy();
}  // namespace PvPVSPresentation

namespace ChatPresentation {
void Initialize(GameMaster& gameMaster);  // once the HUDs are there; it also follows the menu's switch
bool IsChatOpened();
void SetStampEnable(bool value);
void ShowPlayerChat(const std::string& chatId);
void ShowEnemyChat(const std::string& chatId);
void HideStampView();
JsonNode StampLog();  // when the player has sent his, for the server
void Destroy();       // before the GameMaster's end
}  // namespace ChatPresentation

}  // namespace game
