/*
 * Carries what the player can do or must read around a battle's end: searches for advice, a friend
 * request, a like, the continue item, and the dialogs for rewards, stamps, messages and campaigns.
 * The searches need SetAddresses and SetQuery first; the addresses lie in LoopState and the query
 * in the BattleContext, and nothing opens while either is empty. The dialogs for lists are
 * coroutines that wait for one alert to close before they open the next. They take their lists by
 * value, so the entries live through those waits.
 */
#include "game/ui/frame/bridge/battle_services.h"

#include <utility>

#include "engine/base/number_text.h"
#include "engine/device/platform.h"
#include "engine/run/loop_state.h"
#include "game/base/text/url_utils.h"
#include "game/battle/setup/battle_context.h"
#include "game/definitions/battles/battle_campaign.h"
#include "game/definitions/cards/card.h"
#include "game/models/profile/stamps.h"
#include "game/models/selection/battle_answers.h"
#include "game/services/app/application_lock.h"
#include "game/services/data/profile_card_repository.h"
#include "game/services/data/static_data.h"
#include "game/services/data/tutorial_flags.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/endpoints.h"
#include "game/ui/alerts/alerts_factory.h"
#include "game/ui/frame/bridge/main_battle_bridge.h"
#include "game/ui/frame/notices.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/frame/shared_screens.h"
#include "game/ui/thumbnails/thumbnail_alerts.h"

namespace game {
namespace AdviceSupport {
namespace {

void Open(const std::string& address, std::string_view guideType, const Battle& battle) {
  const std::string& query = BattleContext::Instance().AdviceQuery;
  // Without a query or an address no page opens, and the server is told of no search either.
  if (query.empty() || address.empty()) return;
  GamePlatform().device->OpenUrl(address + UrlUtils::Escape(query));
  (battle.isPvP ? Endpoints::GuidSearchPvPAPI(battle.battleNo, guideType)
                : Endpoints::GuidSearchAPI(battle.battleNo, battle.battleId, battle.tryCount, guideType))
      .Send();
}

}  // namespace

void SetAddresses(Addresses addresses) {
  LoopState<Addresses>() = std::move(addresses);
}

void SetQuery(std::string_view searchWord, std::string_view prefix) {
  // The prefix is joined without a space, so it has to bring its own at the end.
  BattleContext::Instance().AdviceQuery = "ケストロヴァ " + std::string(prefix) + std::string(searchWord);
}

void SetQuery(const ImmutableBattleModel& battle) {
  const AbstractBattleAreaModel* area = battle.SelectedArea.get();
  // For a quest, or without an area, an earlier query stays as it was.
  if (!area || area->Category == BattleCategory::QUEST) return;
  // Stage 12 of the tower gives "ケストロヴァ 白の塔 12層".
  if (area->BattleType == BattleType::TOWER) return SetQuery(NumberText(battle.SelectedStage->No) + "層", "白の塔 ");
  // An area that belongs to a world is searched by the world's name, any other by its own.
  SetQuery(area->TargetWorldId.empty() ? area->Name : area->TargetWorldName);
}

void OpenWordSearch(const Battle& battle) {
  Open(LoopState<Addresses>().wordSearch, "web", battle);
}

void OpenVideoSearch(const Battle& battle) {
  Open(LoopState<Addresses>().videoSearch, "movie", battle);
}

// Takes its text from the caller instead of the stored query, and reports nothing to the server.
void OpenHashTagSearch(std::string_view hashTag) {
  const std::string& address = LoopState<Addresses>().hashTagSearch;
  if (!address.empty()) GamePlatform().device->OpenUrl(address + UrlUtils::Escape(hashTag));
}

}  // namespace AdviceSupport

namespace MainBattleBridge {

// Whom the computer plays is not asked: the player reads the same, and the server knows what comes of it.
Task<bool> ApplyFriend(std::string battleNo, bool isPvP, bool isComputer) {
  // A copy, so the player's data stays the same through the waits below, whatever happens to the
  // context meanwhile.
  const std::optional<ExtraPlayer> player = BattleContext::Instance().BattleEnvironment.ExtraPlayer;
  if (!player || !UserManager::Instance().User().CanApplyFriend()) co_return false;
  const BattleCardPtr& leader = player->ExtraCard;
  // A player without a leader card is shown with an empty asset id and an unknown tribe.
  Task<Handle<Alert>> showing = FriendApply::CreateAsync(player->Name, player->WonCount, leader ? leader->AssetId : "",
                                                         leader ? leader->Tribe : Tribe::UNKNOWN);
  const Handle<Alert> question = co_await showing;
  // Any answer but the positive one ends here, before a request is made.
  if (const int answer = co_await question->WaitUntilSelected(); answer != AlertIndex::POSITIVE) co_return false;

  std::optional<APIError> error;
  const InputLock lock;
  const APIRequest request = isPvP ? Endpoints::FriendApplyAPIWithPvPBattleNo(player->ID, battleNo)
                                   : Endpoints::FriendApplyAPIWithBattleNo(player->ID, battleNo);
  try {
    if (!isComputer) co_await request.SendAsync();
  } catch (const APIErrorException& failure) {
    // The error is carried out of the handler because co_await is not allowed inside a catch
    // block.
    error = failure.APIError;
  }
  Task<> read = error ? TellAPIError(*error) : Tell(std::nullopt, "戦友申請を送りました。");
  co_await read;
  // True also for a computer opponent, for whom no request was sent and so no error can arise.
  co_return !error;
}

Task<bool> UseContinueGameItem(std::function<void()> used) {
  const CompletionSource<bool> ended;
  // The callback holds its own copy of the source, because the local one goes when this function
  // returns while the flow may still be running.
  Flows::Start(ContinueGameFlow{std::move(used), [ended](bool isUsed) { ended.SetResult(isUsed); }});
  return ended.GetTask();
}

Task<bool> SendLike(std::uint64_t opponentUserId) {
  try {
    co_await ProfileCardRepository::SendLike(opponentUserId);
    co_return true;
  } catch (const APIErrorException&) {
    // A refusal by the server becomes false; other exceptions still reach the caller.
    co_return false;
  }
}

namespace {

// Two waits: first until the alert exists, then until the player has closed it.
Task<> WaitUntilClosed(Task<Handle<Alert>> opening) {
  const Handle<Alert> alert = co_await opening;
  co_await alert->WaitUntilSelected();
}

Task<> ShowRewardDialog(const ImmutableRewardModel& reward, const std::string& title) {
  // A pack is told as text alone; other rewards get the alert that shows the reward itself.
  if (reward.Type == RewardType::PACK) return Tell(title, reward.Text);
  return WaitUntilClosed(RewardAlert::CreateAsync(title, {reward}, {.message = reward.Text}, nullptr));
}

std::string TitleOf(ClassMatchRewardType type) {
  using enum ClassMatchRewardType;
  // The last title serves every type that is not named before it.
  return type == CLASSUP  ? "クラス昇格報酬"
         : type == MASTER ? "証獲得報酬"
         : type == STOCK  ? "ストック報酬"
                          : "シーズンマッチ報酬";
}

}  // namespace

Task<> ShowTowerRewardDialog(ImmutableRewardModel reward) {
  return ShowRewardDialog(reward, "階層報酬");
}

Task<> ShowQuestRewardDialog(ImmutableRewardModel reward) {
  return ShowRewardDialog(reward, "クエストクリア報酬");
}

Task<> ShowClassMatchReward(std::vector<ImmutableRewardModel> rewards) {
  for (const ImmutableRewardModel& reward : rewards) {
    co_await ShowRewardDialog(reward, TitleOf(reward.ClassMatchRewardType));
  }
}

Task<> ShowStampMessageDialog(std::vector<ResultStampModel> stamps) {
  for (const ResultStampModel& stamp : stamps) {
    co_await WaitUntilClosed(StampGetAlert::CreateAsync(stamp.StampName, StampModel(stamp.Stamp), nullptr));
  }
}

Task<> ShowGrandBattleMessageDialog(std::vector<ResultMessageModel> messages) {
  for (const ResultMessageModel& message : messages) {
    // A message without usable links needs no choice of button, so the plain dialog does.
    if (!message.UsableLinksAlert()) {
      co_await Tell(message.Title, message.Text);
      continue;
    }
    const int button =
        co_await AlertsFactory::CreateResultMessage(message, AlertLabel::CLOSE, nullptr).WaitUntilSelected();
    // Must come before the lookup, since CLOSE is not meant as a place in ButtonInfos. The other
    // answers are used as an index, and at() throws if one is out of range.
    if (button == AlertIndex::CLOSE) continue;
    const std::string& link = message.ButtonInfos.at(button).Link;
    // A web address opens outside the game; anything else is set as the main scene's link. The
    // remaining messages follow in both cases.
    link.starts_with("http") ? GamePlatform().device->OpenUrl(link) : SetMainLink(link);
  }
}

Task<> ShowCampaignAlerts(std::vector<CampaignRecord> campaigns) {
  for (const CampaignRecord& campaign : campaigns) {
    const std::string &title = campaign.CampaignTitle, &text = campaign.CampaignText, &more = campaign.CampaignSubText;
    // A sub text wins over points. Without one, negative points mean that there are none to show:
    // -1 gives the plain alert, while 0 still shows progress towards the maximum.
    Alert& alert = !more.empty()                ? AlertsFactory::CreatePoint(title, text, more, nullptr)
                   : campaign.CampaignPoint < 0 ? Alert::Create(title, text)
                                                : AlertsFactory::CreatePoint(title, text, campaign.CampaignPoint,
                                                                             campaign.CampaignMaxPoint, nullptr);
    co_await alert.WaitUntilSelected();
  }
}

void CheckTutorialFlags(ClassMatchId newClass) {
  // Only these two classes have a flag here, which lets the choice below treat whatever is not
  // BR_1 as BR_2.
  if (newClass != ClassMatchId::BR_1 && newClass != ClassMatchId::BR_2) return;
  const TutorialFlag& flag =
      newClass == ClassMatchId::BR_1 ? TutorialFlagList::MISC_CLASS_UP_BR_1 : TutorialFlagList::MISC_CLASS_UP_BR_2;
  // A flag that is no longer required is not written again.
  if (flag.IsRequired()) UserManager::Instance().ProgressTutorialStatus(flag.Id, flag.COMPLETE);
}

void SetFlagOfSeasonMatchTutorial() {
  // Sets the progress to 1 without asking whether the flag is still required, so the caller
  // decides when this fits.
  UserManager::Instance().ProgressTutorialStatus(TutorialFlagList::SEASONMATCH_LOSE.Id, 1);
}

}  // namespace MainBattleBridge
}  // namespace game
