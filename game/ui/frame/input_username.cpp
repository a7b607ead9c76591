/*
 * Asks the player for a name, has him confirm it and registers it with the server. The first name
 * cannot be declined: RegisterUsernameIfRequired loops until one is accepted. Rename can be left
 * at the form or at the confirmation, and gives up after a refusal. The alerts answer through
 * callbacks, which Submitting turns into a task's result.
 */
#include "game/ui/frame/input_username.h"

#include "game/base/loggers.h"
#include "game/definitions/app/screens/web.h"
#include "game/services/app/application_lock.h"
#include "game/services/data/paying.h"
#include "game/services/data/start_checks.h"
#include "game/services/data/static_data.h"
#include "game/services/data/user_manager.h"
#include "game/ui/alerts/profile_alerts.h"
#include "game/ui/frame/notices.h"
#include "game/ui/frame/screen_operations.h"

namespace game::InputUsernameController {
namespace {

constexpr const char* NAMELESS = "ニックネームを入力してください";

struct NameForm {
  std::string name;
  bool hasAgreed = false;
  int button = AlertIndex::CLOSE;
};

InputAlert::Callback Submitting(const CompletionSource<NameForm>& form) {
  // Reads text, tick and button together when a button is pressed, so the form does not need the
  // alert afterwards.
  return [form](const InputAlert& alert, int button) {
    form.SetResult(NameForm{alert.Text(), alert.IsChecked(), button});
  };
}

Task<NameForm> AskForNameAndTerms(const NameForm& filled) {
  const CompletionSource<NameForm> form;
  InputAlert& alert = AlertsFactory::CreateInputUsernameAndTerms(Submitting(form));
  // The back key must not dismiss this alert, as the first name is required.
  alert.HardKeyBackable = false;
  alert.SetInputText(filled.name);
  alert.SetChecked(filled.hasAgreed);
  return form.GetTask();
}

Task<NameForm> AskForNewName() {
  const CompletionSource<NameForm> form;
  AlertsFactory::CreateInputUsername(UserManager::Instance().User().Username, Submitting(form));
  return form.GetTask();
}

Task<int> AskToConfirm(const std::string& name) {
  return AlertsFactory::CreateUsernameConfirm(name).WaitUntilSelected();
}

// False, after the alert, when the server has refused it.
Task<bool> RegisterName(std::string name) {
  // Lives as long as the coroutine, so the input lock also spans the alert about an error.
  const InputLock lock;
  const CompletionSource<std::optional<APIError>> answered;
  UserManager::Instance().ChangeUsername(name, [answered](const auto& error) { answered.SetResult(error); });
  const std::optional<APIError> error = co_await answered.GetTask();
  if (!error) co_return true;
  if (!IsAnswered(*error)) UserManager::Instance().DoubtPossessions();  // the name may have changed all the same
  co_await TellAPIError(*error);
  co_return false;
}

// Until he has agreed to the terms and confirmed a name.
Task<std::string> ChooseFirstName() {
  // Declared outside the body, so each new alert is filled with what was entered before.
  for (NameForm form;;) {
    form = co_await AskForNameAndTerms(form);
    // After the page the button is still not POSITIVE, so the next line leads back to the form
    // with name and tick kept.
    if (form.button == InputAlert::TERMS_INDEX) {
      co_await ReadWebPage(Content::WEBVIEW, StaticData::Instance().RuleURL);
    }
    if (form.button != AlertIndex::POSITIVE) continue;
    // With both missing, only the name is asked for; the terms are mentioned on the next try.
    if (form.name.empty() || !form.hasAgreed) {
      Task<> reading = Tell(std::nullopt, form.name.empty() ? NAMELESS : "利用規約に同意してください");
      co_await reading;
      continue;
    }
    if (const int answer = co_await AskToConfirm(form.name); answer == AlertIndex::POSITIVE) co_return form.name;
  }
}

}  // namespace

Task<> RegisterUsernameIfRequired() {
  if (!FirstPlayHelper::RequiredRegisterUsername()) co_return;
  co_await Tell(std::nullopt,
                "未成年者(18歳未満)のご利用には、必ず保護者の同意が必要です。\n"
                "ゲームで遊ぶ時間などの利用方法について、保護者の方と相談して決めてください。");
  // A refused name starts over with an empty form, and the terms must be agreed to again.
  for (bool isRegistered = false; !isRegistered;) {
    const std::string name = co_await ChooseFirstName();
    isRegistered = co_await RegisterName(name);
  }
  AdLogger::SendCompleteFirstPlay();
}

Task<bool> Rename() {
  NameForm form;
  for (;;) {
    form = co_await AskForNewName();
    // Every button but the positive one leaves the name as it is and counts as not renamed.
    if (form.button != AlertIndex::POSITIVE) co_return false;
    if (!form.name.empty()) break;
    co_await Tell(std::nullopt, NAMELESS);
  }
  if (const int answer = co_await AskToConfirm(form.name); answer != AlertIndex::POSITIVE) co_return false;
  const bool isRegistered = co_await RegisterName(form.name);
  if (!isRegistered) {
    // RegisterName may have put the possessions in doubt when no answer came, so they are settled
    // before the caller goes on.
    co_await SettlePossessions();
    co_return false;
  }
  co_await AlertsFactory::CreateChangeUsernameSuccess().WaitUntilSelected();
  co_return true;
}

}  // namespace game::InputUsernameController
