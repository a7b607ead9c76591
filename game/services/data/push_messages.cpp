/*
 * Sorts incoming push messages into a queue for the game to show, and switches the operator's
 * messages on or off. Listen hooks up the receiver, which fills the queue, and TakePending empties
 * it. Switching changes the topic first and tells the server only if that worked.
 */
#include "game/services/data/push_messages.h"

#include <algorithm>

#include "engine/device/platform.h"
#include "engine/run/loop_state.h"
#include "game/services/app/push_notification_manager.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/endpoints.h"

namespace game::PushMessages {
namespace {

using Queue = std::deque<PushNotificationModel>;

void OnMessageReceived(const PushMessage& message) {
  if (!message.data) return;
  const auto id = message.data->find("push_id");
  if (id == message.data->end() || id->second.empty()) return;
  // The dash gives a message without a body something to show.
  const PushNotificationModel push{id->second, message.body.empty() ? " - " : message.body};
  Queue& pending = LoopState<Queue>();
  const auto isSame = [&](const PushNotificationModel& other) {
    return other.PushId == push.PushId && other.Description == push.Description;
  };
  // Compares only with messages still waiting, by id and text together.
  if (std::ranges::any_of(pending, isSame)) return;  // it was delivered twice
  // Reported for messages that are not queued below as well, and not waited for.
  if (UserManager::Instance().HaveValidSession()) Endpoints::ReadPushNotificationAPI(push.PushId).Send();
  // One that the player opened has been seen already, so it is not told again.
  if (!message.wasOpened && push.IsUserPush()) pending.push_back(push);
}

Task<std::optional<std::string>> Register(bool enabled) {
  const std::optional<std::string>& token = PushNotificationManager::PushToken();
  // Only switching on needs a token; switching off goes ahead without one.
  if (enabled && !token) co_return "プッシュ通知に必要なトークンを取得できませんでした。";
  UserManager& users = UserManager::Instance();
  if (!users.HaveValidSession()) co_return "プッシュ通知に必要なトークンを取得できません。";
  // The message is held back instead of returned from the handler, so that the setting below is
  // changed after a refusal too.
  std::optional<std::string> failure;
  try {
    co_await Endpoints::PushTokenAPI(token, enabled).SendAsync();
  } catch (const APIErrorException& error) {
    failure = error.APIError.Message;
  }
  UserManager::Instance().ChangeOperatingPushEnabled(enabled);  // the topic has changed in any case
  co_return failure;
}

}  // namespace

void Listen() {
  if (PushNotificationManager::PushToken()) GamePlatform().push->onMessage = OnMessageReceived;
}

Queue TakePending() {
  // Leaves an empty queue behind, so each message is handed out once.
  return std::exchange(LoopState<Queue>(), {});
}

Task<std::optional<std::string>> UpdateOperatingPushEnabled(bool enabled) {
  if (const bool isChanged =
          co_await PushNotificationManager::SubscribeOperatingTopic(UserManager::Instance().User().UserId, enabled);
      !isChanged)
    co_return "通知設定の更新に失敗しました。";
  std::optional<std::string> failure = co_await Register(enabled);
  co_return failure;
}

}  // namespace game::PushMessages
