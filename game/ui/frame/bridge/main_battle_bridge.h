// What the main screens leave for a battle in the BattleContext, and how the battle scene gets back to them.
//
// The rest of the bridge: battle_calls.h (requests), battle_rewards.h, battle_services.h (advice, friends, flags).
// Settings and dialogs need no bridge: the battle scene uses DeviceSetting and Alert itself.
#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/run/task.h"
#include "game/battle/setup/battle_environment.h"

namespace game {

class CardDeckModel;
class SkillAdjustCollection;
class SkillBadgeRegistry;
enum class DeckKind;
struct BattleHelperModel;
struct ImmutableBattleModel;
struct UserModel;

namespace ModelConvertor {

// With `badges`, the skills of an online battle become what the deck's kind makes of them.
std::shared_ptr<BattleDeck> ConvertDeckModel(const CardDeckModel& deck, SkillBadgeRegistry* badges = nullptr);
// To the card, and to those that its skills bring into play.
void ApplyBadges(BattleCard& card, const SkillAdjustCollection& adjusts, SkillBadgeRegistry& badges);
ExtraPlayer ConvertHelper(const BattleHelperModel& helper);
const SkillAdjustCollection& ToSkillAdjustCollection(DeckKind kind);

}  // namespace ModelConvertor

namespace MainBattleBridge {

// --- Before the battle, from the BattleNavigator: the stage, and the player's deck for each wave

void SetBattleInfo(const ImmutableBattleModel& battle);
void SetFirstPlayInfo();                    // the scripted first battle
Task<> SetHowToBattle(CardDeckModel deck);  // raises an APIErrorException
ExtraPlayer CreateHelperAsOpponent(const UserModel* opponent);
bool ValidatePvP(std::string_view battleNo);  // it is the online battle that the server has open for the player

// --- In the battle scene

// A fresh copy of that side's deck for the wave. The first of the opponent brings all his decks, the boards, the
// scenery and the boss's words from the server, which is asked every few seconds until it answers. Raises an
// APIErrorException where the stage is closed.
Task<std::shared_ptr<BattleDeck>> BuildDeck(int waveId, bool isPlayer);

// Makes it the CurrentGameBoard. Ends with the text of its error, for the player, or an empty one.
Task<std::string> InitializePvPBoard(std::string boardId);

// --- The way back

void SetBattleToMain(Content::Name content, std::string areaId = {});
void SetMainLink(std::string_view link);  // an empty one changes nothing
void SetQuestResult(bool isCleared);
void BackToMain();
void BackToTitle();  // which logs in again by itself

}  // namespace MainBattleBridge
}  // namespace game
