// The messages that the operator has sent the player. A tap shows one in full, and its button follows its link.
//
// It reads in the order in which the player meets it: ask, load, build, react. docs/architecture.md names it as the
// screen to copy from.
#include "game/definitions/app/screens/menu.h"
#include "game/screens/menu/menu.h"
#include "game/screens/menu/message_history_view.h"
#include "game/services/app/application_lock.h"
#include "game/services/data/messages.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/endpoints.h"
#include "game/ui/alerts/alerts_factory.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/screen_operations.h"
#include "game/ui/frame/template_copy.h"

namespace game {
namespace {

class MessageHistoryViewController : public AppViewController {
 public:
  explicit MessageHistoryViewController(DisplayObjectContainer& container)
      : AppViewController(container, Content::MESSAGE_HISTORY, "メッセージ履歴") {}

 private:
  Task<> Enter() override {
    const ImmutableMessageListModel history = co_await MessageAPIRepository::GetHistories();
    if (history.Messages.empty()) {
      Alert::Create("メッセージ履歴", "メッセージ履歴はありません。", WhileAlive([this](auto&&...) { Pop(); }),
                    "閉じる");
      co_return;
    }
    const ObjectRef view = co_await LoadTemplate("canvas/message_history", "MessageHistoryListCanvas");
    Build(*view, history.Messages);
  }

  void Build(SceneObject& view, const std::vector<ImmutableMessageModel>& messages) {
    ShowCanvas(view, CameraHelper::Canvas_Camera_9());
    const auto onTap = [this, messages](int index) { Run(ShowInFull(messages.at(index)), OnFailure::STAY); };
    view.AddComponent<MessageHistoryListView>().Show(messages, WhileAlive(onTap));
  }

  Task<> ShowInFull(ImmutableMessageModel entry) {
    const InputLock lock;
    const ImmutableMessageModel message = co_await MessageAPIRepository::GetHistory(entry.MessageId, entry.MessageType);
    if (const int button = co_await AlertsFactory::CreateMessage(message, nullptr).WaitUntilSelected();
        button == AlertIndex::POSITIVE)
      Follow(message);
  }

  void Follow(const ImmutableMessageModel& message) {
    Endpoints::MessageLinkLogAPI(EnumName(message.MessageType), message.MessageId).SendLog();
    if (!message.IsInternalLinkUrl()) return;  // the alert has opened the browser
    if (const auto url = message.GetWebViewUrl(UserManager::Instance().Session.Session))
      PresentModalWebViewController(*this, {.url = *url});
    else
      MainSceneHelper::NavigateByLink(*message.LinkUrl);
  }
};

}  // namespace

ScreenPtr MakeMessageHistory(DisplayObjectContainer& container) {
  return std::make_shared<MessageHistoryViewController>(container);
}

}  // namespace game
