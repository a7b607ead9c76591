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
  return [form](const InputAlert& alert, int button) {
    form.SetResult(NameForm{alert.Text(), alert.IsChecked(), button});
  };
}

Task<NameForm> AskForNameAndTerms(const NameForm& filled) {
  const CompletionSource<NameForm> form;
  InputAlert& alert = AlertsFactory::CreateInputUsernameAndTerms(Submitting(form));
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
  ApplicationLock::Lock();
  const CompletionSource<std::optional<APIError>> answered;
  UserManager::Instance().ChangeUsername(name, [answered](const auto& error) { answered.SetResult(error); });
  Task<std::optional<APIError>> asking = answered.GetTask();
  const std::optional<APIError> error = co_await asking;
  ApplicationLock::Unlock();
  if (!error) co_return true;
  if (!IsAnswered(*error)) UserManager::Instance().DoubtPossessions();  // the name may have changed all the same
  Task<> reading = TellAPIError(*error);
  co_await reading;
  co_return false;
}

// Until he has agreed to the terms and confirmed a name.
Task<std::string> ChooseFirstName() {
  for (NameForm form;;) {
    Task<NameForm> asking = AskForNameAndTerms(form);
    form = co_await asking;
    if (form.button == InputAlert::TERMS_INDEX) {
      Task<> reading = ReadWebPage(Content::WEBVIEW, StaticData::Instance().RuleURL);
      co_await reading;
    }
    if (form.button != AlertIndex::POSITIVE) continue;
    if (form.name.empty() || !form.hasAgreed) {
      Task<> reading = Tell(std::nullopt, form.name.empty() ? NAMELESS : "利用規約に同意してください");
      co_await reading;
      continue;
    }
    Task<int> confirming = AskToConfirm(form.name);
    if (const int answer = co_await confirming; answer == AlertIndex::POSITIVE) co_return form.name;
  }
}

}  // namespace

Task<> RegisterUsernameIfRequired() {
  if (!FirstPlayHelper::RequiredRegisterUsername()) co_return;
  Task<> reading = Tell(std::nullopt,
                        "未成年者(18歳未満)のご利用には、必ず保護者の同意が必要です。\n"
                        "ゲームで遊ぶ時間などの利用方法について、保護者の方と相談して決めてください。");
  co_await reading;
  for (bool isRegistered = false; !isRegistered;) {
    Task<std::string> choosing = ChooseFirstName();
    const std::string name = co_await choosing;
    Task<bool> registering = RegisterName(name);
    isRegistered = co_await registering;
  }
  AdLogger::SendCompleteFirstPlay();
  ApplicationLock::Lock();
}

Task<bool> Rename() {
  NameForm form;
  for (;;) {
    Task<NameForm> asking = AskForNewName();
    form = co_await asking;
    if (form.button != AlertIndex::POSITIVE) co_return false;
    if (!form.name.empty()) break;
    Task<> reading = Tell(std::nullopt, NAMELESS);
    co_await reading;
  }
  Task<int> confirming = AskToConfirm(form.name);
  if (const int answer = co_await confirming; answer != AlertIndex::POSITIVE) co_return false;
  Task<bool> registering = RegisterName(form.name);
  const bool isRegistered = co_await registering;
  if (!isRegistered) {
    Task<> settling = SettlePossessions();
    co_await settling;
    co_return false;
  }
  Task<int> reading = AlertsFactory::CreateChangeUsernameSuccess().WaitUntilSelected();
  co_await reading;
  co_return true;
}

}  // namespace game::InputUsernameController
