/*
 * Asks the server for the operator's messages, shows them as a chain of alerts and turns the
 * player's answers into an Outcome. A started flow runs RunFlow, which awaits Run and then goes
 * where the outcome points. Run asks through Retrieve once the interval has passed. The time of
 * the last request that succeeded lives in the loop state, so ValidMessageAPICallTime and Retrieve
 * share it between calls.
 */
#include "game/ui/frame/messages_controller.h"

#include "engine/base/text.h"
#include "engine/run/loop_state.h"
#include "game/definitions/app/screens/friends.h"
#include "game/definitions/app/screens/menu.h"
#include "game/definitions/app/screens/web.h"
#include "game/models/shared/message.h"
#include "game/services/app/application_lock.h"
#include "game/services/data/paying.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/api_clock.h"
#include "game/services/server/endpoints.h"
#include "game/ui/alerts/alerts_factory.h"
#include "game/ui/frame/app_view_controller.h"
#include "game/ui/frame/home_screens.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/notices.h"
#include "game/ui/frame/screen_operations.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/frame/shared_screens.h"

namespace game {

namespace MessagesController {
namespace {

struct MessagesState {
  // In milliseconds, like MESSAGE_API_INTERVAL. From 0, the first check passes at any clock
  // reading above 60000.
  double lastRetrievedServerTime = 0;
};

// The lock lasts until the coroutine returns, so input stays locked while possessions are being
// settled too.
Task<std::vector<ImmutableMessageModel>> Retrieve() {
  const InputLock lock;
  auto asking = SendPaying<ImmutableMessageListModel>(Endpoints::MessageAPI());  // they may bring rewards
  try {
    const ImmutableMessageListModel list = co_await asking;
    // Set only after an answer: a refused request leaves the old time, and the next Run may ask
    // again at once.
    LoopState<MessagesState>().lastRetrievedServerTime = APIClock::LastServerTime();
    co_await SettlePossessions();  // it may be the answer to an earlier attempt
    co_return list.Messages;
  } catch (const APIErrorException&) {
    co_return std::vector<ImmutableMessageModel>();  // they come with the next visit
  }
}

// A web page wins over the link. A message with neither gives OTHERS with empty options.
Outcome Follow(const ImmutableMessageModel& message) {
  const std::string page = message.GetWebViewUrl(UserManager::Instance().Session.Session).value_or("");
  return page.empty() ? Outcome{Content::OTHERS, message.LinkUrl.value_or("")} : Outcome{Content::WEBVIEW, page};
}

Task<> RunFlow(bool skipMessageDisplay, std::function<void()> done) {
  const Outcome outcome = co_await Run(skipMessageDisplay);
  // Here `done` waits until the page is closed; on the other ways it is called as soon as the
  // navigation has been asked for.
  if (outcome.Content == Content::WEBVIEW) {
    const WebViewScreen page{
        .content = Content::WEBVIEW, .url = outcome.Options, .closed = [done](const WebViewResult&) { done(); }};
    co_return PresentModalWebViewController(*CameraHelper::ModalLayer(), page);
  }
  if (outcome.Content == Content::FRIEND_REQUEST_LIST) MainSceneHelper::SelectTab(TabContent::MENU, outcome.Content);
  if (outcome.Content == Content::OTHERS) MainSceneHelper::NavigateByLink(outcome.Options);
  done();
}

}  // namespace

void RegisterFlow() {
  Flows::Register<OperatorMessagesFlow>([](const OperatorMessagesFlow& flow) {
    MainScene::Instance()->RunTask(RunFlow(flow.skipMessageDisplay, flow.done));
  });
}

bool ValidMessageAPICallTime() {
  // The comparison is strict: after a request at 1000000, the time 1060000 is still too early and
  // 1060001 is not.
  return APIClock::Now() - LoopState<MessagesState>().lastRetrievedServerTime > MESSAGE_API_INTERVAL;
}

// The outcome stays UNKNOWN when it is too early, when the request fails, when display is skipped
// and when no message is followed.
Task<Outcome> Run(bool skipMessageDisplay) {
  Outcome outcome;
  if (!ValidMessageAPICallTime()) co_return outcome;
  const std::vector<ImmutableMessageModel> messages = co_await Retrieve();
  if (skipMessageDisplay) co_return outcome;
  for (const ImmutableMessageModel& message : messages) {
    const bool isRequest = message.MessageType == AppMessageType::FRIEND_REQUEST;
    const Alert& alert = isRequest ? Alert::Create(std::nullopt, message.Text, "確認する", AlertLabel::CLOSE)
                                   : AlertsFactory::CreateMessage(message, nullptr);
    const int answer = co_await alert.WaitUntilSelected();
    if (isRequest) {
      if (answer == AlertIndex::POSITIVE) outcome.Content = Content::FRIEND_REQUEST_LIST;
      // A friend request ends the chain whatever the answer: of news, request, news, the last is
      // not shown.
      break;
    }
    if (answer != AlertIndex::POSITIVE) continue;
    Endpoints::MessageLinkLogAPI(std::string(EnumName(message.MessageType)), message.MessageId).SendLog();
    // An internal link ends the chain as well. After any other link the next message follows.
    if (message.IsInternalLinkUrl()) co_return Follow(message);
  }
  co_return outcome;
}

}  // namespace MessagesController

}  // namespace game
