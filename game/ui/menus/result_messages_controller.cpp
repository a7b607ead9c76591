#include "game/ui/menus/result_messages_controller.h"

#include "game/services/app/application_lock.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/api_cache.h"
#include "game/ui/alerts/alerts_factory.h"
#include "game/ui/chrome/message_alerts.h"
#include "game/ui/thumbnails/thumbnail_alerts.h"

namespace game::ResultMessagesController {

Task<Handle<Alert>> OpenResultMessage(ResultMessageModel message) {
  if (!message.PlayerTags.empty() || message.HasRewards()) {
    const RewardAlert::Look look{.message = message.Text};
    Task<Handle<Alert>> loading = message.PlayerTags.empty()
                                      ? RewardAlert::CreateAsync(message.Title, message.Rewards, look, nullptr)
                                      : TagGetAlert::CreateAsync(message, nullptr);
    co_return co_await loading;
  }
  const bool isDecorated =
      message.Type == ResultMessageType::SKARVEL_START_ROUND || message.Type == ResultMessageType::SKARVEL_START_CHEER;
  co_return isDecorated ? &SkarvelAlert::Create(message, AlertLabel::CLOSE, nullptr)
                        : &AlertsFactory::CreateResultMessage(message, AlertLabel::CLOSE, nullptr);
}

std::vector<ResultMessageModel> InOrderOfTelling(const ResultMessageListModel& list, const RewardReader& reader) {
  using enum ResultMessageType;
  std::vector<ResultMessageModel> messages;
  const auto add = [&](std::initializer_list<ResultMessageType> types) {
    for (const ResultMessageType type : types) {
      for (ResultMessageModel& message : list.GetMessageList(type)) messages.push_back(std::move(message));
    }
  };
  const auto addThoseOf = [&](const JsonNode& modeResult) {
    for (const JsonNode& message : modeResult["message"].Items()) messages.emplace_back(message, reader);
  };
  add({CLASS_MATCH});
  addThoseOf(list.RoyalBattleResult);
  add({CUP, SKARVEL_QUALIFYING});
  addThoseOf(list.SkarvelQualifyingResult);
  add({SKARVEL});
  addThoseOf(list.SkarvelResult);
  add({GLORY_MODE_UNLOCK, GLORY_MODE});
  for (const JsonNode& tournament : list.CustomBattleResultList["list"].Items()) addThoseOf(tournament);
  addThoseOf(list.CustomBattleResultList);
  add({CUSTOM_BATTLE, TAG_BATTLE_RECEIVE, TAG_BATTLE_ESTABLISH, TAG_BATTLE_REWARD_TAG, TAG_BATTLE_DISBAND, SNS_LINK,
       BONUS, UNKNOWN, PURCHASE, GOOGLEREWARD, APPLEREWARD, COMEBACK, STOCKDECK, SKARVEL_START_ROUND,
       SKARVEL_START_CHEER, ROYAL_BATTLE, FRIEND_AGREE});
  return messages;
}

Task<std::optional<ResultMessageCallbackInfo>> Present(ResultMessageListModel list) {
  UserManager::Instance().MergeResultMessageList(list);
  if (list.CustomBattleExists()) APICacheTable::Unsets(APICacheKeys::CUSTOM_BATTLES);
  const std::vector<ResultMessageModel> messages = InOrderOfTelling(list, CurrentRewardReader());
  for (const ResultMessageModel& message : messages) {
    ApplicationLock::Unlock();
    Task<Handle<Alert>> opening = OpenResultMessage(message);
    const Handle<Alert> alert = co_await opening;
    Task<int> reading = alert->WaitUntilSelected();
    const int button = co_await reading;
    if (button < 0 || button >= std::ssize(message.ButtonInfos)) continue;
    const ButtonLinkInfo& link = message.ButtonInfos[static_cast<std::size_t>(button)];
    const ResultMessageCallbackInfo chosen{message, link.ToContent, link.Link};
    co_return chosen;
  }
  co_return std::nullopt;
}

}  // namespace game::ResultMessagesController
