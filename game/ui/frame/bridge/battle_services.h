// What the end of a battle offers beside its rewards: a search for advice, a friend request, messages and hints.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/run/task.h"
#include "game/definitions/battles/match_results.h"

namespace game {

struct CampaignRecord;
struct ImmutableBattleModel;
struct ImmutableRewardModel;
struct ResultMessageModel;
struct ResultStampModel;

// Opens searches in the browser. The words about a battle lie in the BattleContext; without any nothing opens.
namespace AdviceSupport {

// Each ends where the escaped words follow, as "https://search.example.com/search?q=".
struct Addresses {
  std::string wordSearch, videoSearch, hashTagSearch;
};
void SetAddresses(Addresses addresses);

void SetQuery(std::string_view searchWord, std::string_view prefix = {});
void SetQuery(const ImmutableBattleModel& battle);  // quests have none of their own

struct Battle {
  std::string battleNo;
  int battleId, tryCount;
  bool isPvP;
};
void OpenWordSearch(const Battle& battle);
void OpenVideoSearch(const Battle& battle);
void OpenHashTagSearch(std::string_view hashTag);  // with its "#"

}  // namespace AdviceSupport

namespace MainBattleBridge {

// Asks the player whether he wants the helper or the opponent as a friend; true when the request has gone out.
Task<bool> ApplyFriend(std::string battleNo, bool isPvP, bool isComputer = false);
// Offers another try of a lost battle for star pieces. `used` is called as soon as they are spent.
Task<bool> UseContinueGameItem(std::function<void()> used);
Task<bool> SendLike(std::uint64_t opponentUserId);

// These end when the player has closed what they show.
Task<> ShowTowerRewardDialog(ImmutableRewardModel reward);
Task<> ShowQuestRewardDialog(ImmutableRewardModel reward);
Task<> ShowClassMatchReward(std::vector<ImmutableRewardModel> rewards);
Task<> ShowStampMessageDialog(std::vector<ResultStampModel> stamps);
// One after another. A link into the game is followed after the battle.
Task<> ShowGrandBattleMessageDialog(std::vector<ResultMessageModel> messages);

Task<> ShowCampaignAlerts(std::vector<CampaignRecord> campaigns);

void CheckTutorialFlags(ClassMatchId newClass);  // the first promotions are told once
void SetFlagOfSeasonMatchTutorial();

}  // namespace MainBattleBridge
}  // namespace game
