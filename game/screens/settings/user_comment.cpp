/*
 * Lets the player replace his comment: he types it, confirms it, and it goes to the server.
 * AskForComment turns the alerts into one answer, and InputUserComment sends it and reports
 * success. Giving up at either alert ends the task quietly, before any request.
 */
#include "game/screens/settings/settings_screens.h"
#include "game/services/app/application_lock.h"
#include "game/services/data/user_manager.h"
#include "game/ui/alerts/profile_alerts.h"
#include "game/ui/frame/notices.h"

namespace game {
namespace {

// Nothing when the player has changed his mind.
Task<std::optional<std::string>> AskForComment() {
  const CompletionSource<std::optional<std::string>> typed;
  // The handler keeps its own copy of the source, through which it wakes the waiting task.
  AlertsFactory::CreateInputUserComment([typed](const InputAlert& alert, int index) {
    typed.SetResult(index == AlertIndex::POSITIVE ? std::optional(alert.Text()) : std::nullopt);
  }).SetInputText(UserManager::Instance().User().UserComment);
  const std::optional<std::string> comment = co_await typed.GetTask();
  if (!comment) co_return std::nullopt;
  const int answer = co_await AlertsFactory::CreateInputUserCommentConfirm(*comment).WaitUntilSelected();
  if (answer != AlertIndex::POSITIVE) co_return std::nullopt;
  co_return comment;
}

}  // namespace

Task<> InputUserComment() {
  const std::optional<std::string> comment = co_await AskForComment();
  if (!comment) co_return;
  // Taken after the questions, which need the player's input.
  const InputLock lock;
  const CompletionSource<std::optional<APIError>> answered;
  UserManager::Instance().ChangeUserComment(
      *comment, [answered](const std::optional<APIError>& error) { answered.SetResult(error); });
  // Thrown on, so that the caller shows the error like that of any other request.
  if (const std::optional<APIError> error = co_await answered.GetTask()) throw APIErrorException(*error);
  co_await AlertsFactory::CreateChangeUserCommentSuccess().WaitUntilSelected();
}

}  // namespace game
