// The player's record and all settings: of the device, of his account, and of push messages.
#include "game/screens/settings/settings.h"

#include "game/definitions/app/screens/menu.h"
#include "game/screens/settings/settings_screens.h"
#include "game/screens/settings/user_info_view.h"
#include "game/services/app/application_lock.h"
#include "game/services/app/push_notification_manager.h"
#include "game/services/assets/audio_volume.h"
#include "game/services/data/paying.h"
#include "game/services/data/push_messages.h"
#include "game/services/data/static_settings.h"
#include "game/services/data/user_manager.h"
#include "game/services/sdk/device_bridges.h"
#include "game/ui/alerts/alerts_factory.h"
#include "game/ui/alerts/profile_alerts.h"
#include "game/ui/alerts/purchase_alerts.h"
#include "game/ui/frame/home_screens.h"
#include "game/ui/frame/input_username.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/notices.h"
#include "game/ui/frame/template_copy.h"

namespace game {
namespace {

using enum UserSetting;

// Nobody waits for the answer, so a lost log entry does not disturb the switch itself.
void SendSettingLog(std::string_view name, bool isOn) {
  APIRequest("/member/settinglog").With("name", name).With("state", isOn).SendLog();
}

// Kept on the device, and told to the server's log.
struct DeviceSwitch {
  UserSetting setting;
  // A reference to the switch in DeviceSetting: calling it reads the state and Set writes it.
  const DeviceSetting::Switch& value;
  std::string_view logName;
};
// Found by setting, so the order is free. Each setting named here also needs a toggle in the
// view's table, or SetToggle throws as soon as the screen opens.
constexpr DeviceSwitch DEVICE_SWITCHES[] = {{MOVIE, DeviceSetting::MovieEnabled, "battle_movie"},
                                            {BATTLE_EFFECT, DeviceSetting::BattleEffectEnabled, "battle_effect"},
                                            {VIBRATION, DeviceSetting::VibrationEnabled, "vibration"},
                                            {TURN_VIBRATION, DeviceSetting::TurnVibrationEnabled, "battle_vibration"},
                                            {STAMP, DeviceSetting::StampEnabled, "stamp"}};

// Kept by the server.
struct AccountSwitch {
  UserSetting setting;
  std::string_view path, key;
  // Reads the state from the player's record.
  bool (*value)(const LoginUserModel& user);
  // Writes the state to the player's record, once the server has accepted it.
  void (UserManager::*change)(bool isOn);
};
// A new switch of the account needs its row here and a toggle in the view. Showing, sending and
// recording then follow from the row.
constexpr AccountSwitch ACCOUNT_SWITCHES[] = {
    {BATTLE, "/member/settrainingbattlepush", "training_battle_push",
     [](const LoginUserModel& user) { return user.TrainingBattlePush; }, &UserManager::ChangeTrainingBattlePush},
    {CUSTOM_BATTLE_INVITE_PUSH, "/member/setcustombattleinvitepush", "custom_battle_invite_push",
     [](const LoginUserModel& user) { return user.CustomBattleInvitePush; },
     &UserManager::ChangeCustomBattleInvitePush},
    {LIKE_SHOW, "/member/setlikeshow", "like_show", [](const LoginUserModel& user) { return user.IsShowLike; },
     &UserManager::ChangeShowLike},
    {POWERUP_SUCCESS, "/member/setpowerupsuccess", "power_up_success",
     [](const LoginUserModel& user) { return user.IsPowerUpSuccessEnabled; }, &UserManager::ChangePowerUpSuccess}};

// Joins the view to where the settings live. A touched control comes in through Set, which picks
// the way by the kind of setting. The view is then filled again from the stored state, so that it
// shows what holds and not what was touched.
class UserInfoViewController : public AppViewController {
 public:
  explicit UserInfoViewController(DisplayObjectContainer& container)
      : AppViewController(container, Content::USER_INFO, "プレイヤー情報・設定") {}

  // Disappear undoes this move of the background, so the two must stay a pair.
  void Appear(bool animated, game::Content::Name destination, const NavigationOptions& options) override {
    AppViewController::Appear(animated, destination, options);
    MainSceneHelper::MoveBackground(BackgroundLayer::Back2DStage);
  }
  void Disappear(bool animated) override {
    AppViewController::Disappear(animated);
    MainSceneHelper::MoveBackground(BackgroundLayer::BgLayer);
  }
  void Destroy() override {
    volumes_.Destroy();
    AppViewController::Destroy();
  }

 private:
  Task<> Enter() override {
    co_await volumes_.LoadSampleAudio();
    const ObjectRef object = co_await LoadTemplate("uiview/user_info", "UserInfoView");
    view_ = &object->AddComponent<UserInfoView>();
    // The name and the balance leave the switches alone, so they run directly. The comment goes
    // through Change, which shows the record again after a failure.
    view_->InitializeCallback(
        {.changeName = [this] { Run(ChangeName(), OnFailure::STAY); },
         .changeComment = [this] { Change(ChangeComment()); },
         .showBalance = [this] { Run(ShowBalance(), OnFailure::STAY); },
         .copyUserId = [] { CopyUserUqId(); },
         .setting = [this](UserSetting setting, bool isOn) { Set(setting, isOn); },
         .volume = [this](UserSetting setting, float percent) { volumes_.SetAudioVolume(setting, percent); }});
    // Filled before the canvas is shown, so the player does not see the template's own state. The
    // handlers are connected by now, but SetToggle does not raise them.
    ShowSettings();
    ShowTexts();
    ShowCanvas(*object, CameraHelper::Canvas_Camera_9());
  }

  static const LoginUserModel& User() { return UserManager::Instance().User(); }

  // Sets all ten toggles of the view: one for the operator's messages, five of the device, four of
  // the account.
  void ShowSettings() {
    view_->SetToggle(OPERATING_PUSH_NOTIFICATION, UserManager::Instance().Session.OperatingPush);
    for (const DeviceSwitch& one : DEVICE_SWITCHES) view_->SetToggle(one.setting, one.value());
    for (const AccountSwitch& one : ACCOUNT_SWITCHES) view_->SetToggle(one.setting, one.value(User()));
  }

  void ShowTexts() {
    view_->SetText("UserIdText", User().DisplayUserUqId());
    view_->SetText("NameText", User().Username);
    view_->SetText("CommentText", User().UserComment);
    view_->SetText("BattleWonCountText", NumberText(User().BattleWonCount) + " 勝");
    view_->SetText("LoginCountText", NumberText(User().LoginCount) + " 日");
  }

  // The rows of both tables are tried by setting. One that is in neither table and is not handled
  // above them does nothing.
  void Set(UserSetting setting, bool isOn) {
    if (setting == OPEN_SETTINGS) return NativeService::OpenSettings();
    if (setting == OPERATING_PUSH_NOTIFICATION) return Run(SwitchOperatingPush(isOn), OnFailure::STAY);
    for (const AccountSwitch& one : ACCOUNT_SWITCHES)
      if (one.setting == setting) return Change(SwitchOfAccount(one, isOn));
    for (const DeviceSwitch& one : DEVICE_SWITCHES) {
      if (one.setting != setting) continue;
      one.value.Set(isOn);
      // Read back after Set, so the toggle shows what the device has kept.
      view_->SetToggle(setting, one.value());
      SendSettingLog(one.logName, isOn);
    }
  }

  // After a failure the player's record tells how the switches stand.
  void Change(Task<> change) {
    // Shows the stored state again. If LIKE_SHOW is switched on and the request fails, IsShowLike
    // is still false, and the toggle goes back to off. WhileAlive guards the call, since the
    // screen may be gone when the answer comes.
    const auto show = [this] {
      ShowSettings();
      ShowTexts();
    };
    Run(ShowFailureOf(std::move(change), WhileAlive(show)), OnFailure::STAY);
  }

  // The row is taken by reference across a wait, which holds because the table lives as long as
  // the program. Do not pass a temporary.
  Task<> SwitchOfAccount(const AccountSwitch& one, bool isOn) {
    const InputLock lock;
    // A failure leaves here as an exception, so the record below changes only after the server has
    // agreed.
    co_await SendPaying(APIRequest(one.path).With(one.key, isOn));
    (UserManager::Instance().*one.change)(isOn);
  }

  Task<> SwitchOperatingPush(bool isOn) {
    const InputLock lock;
    // A failure comes back as text here, not as an exception, so this task puts the toggle right
    // itself and does not need Change.
    const std::optional<std::string> failure = co_await PushMessages::UpdateOperatingPushEnabled(isOn);
    // Set in both cases from the session: after a failure it takes back the player's touch.
    view_->SetToggle(OPERATING_PUSH_NOTIFICATION, UserManager::Instance().Session.OperatingPush);
    if (!failure) {
      SendSettingLog("notice", isOn);
      co_return;
    }
    co_await Tell("通知設定", *failure);
  }

  // A count that the answer lacks is shown as 0.
  Task<> ShowBalance() {
    const InputLock lock;
    const JsonNode balance = co_await APIRequest("/member/vcbalance").SendAsync();
    AlertsFactory::CreateStarPieceInfoCanvas(AppModel::ParseJSONValue(balance, "vc_count_paid", 0),
                                             AppModel::ParseJSONValue(balance, "vc_count_free", 0));
  }

  // The texts are read from the record again, so it does not matter here whether the player has
  // renamed himself or given up.
  Task<> ChangeName() {
    co_await InputUsernameController::Rename();
    ShowTexts();
  }

  Task<> ChangeComment() {
    co_await InputUserComment();
    ShowTexts();
  }

  // Copies the plain id, while the screen shows the form that DisplayUserUqId gives.
  static void CopyUserUqId() {
    ClipboardPlugin::Copy(User().UserUqId);
    AlertsFactory::CreateClipboardCopy();
  }

  AudioVolumeUseCase volumes_;
  Handle<UserInfoView> view_;
};

}  // namespace

namespace {

// What the operator has sent while he was playing, one after another.
Task<> TellPushMessages(std::function<void()> done) {
  for (const PushMessages::PushNotificationModel& push : PushMessages::TakePending()) {
    co_await Tell(std::string(PushNotificationSetting::Title(push.PushId)), push.Description);
  }
  done();
}

}  // namespace

void RegisterSettingsScreens() {
  // The flow does not wait for the task. It learns of the end through done.
  Flows::Register<PushNotificationsFlow>([](const auto& flow) { Forget(TellPushMessages(flow.done)); });
  Screens::Register(Content::USER_INFO, Screens::Maker<UserInfoViewController>);
  Screens::Register(Content::QR_CODE, MakeQRCode);
  Screens::Register<UserDeleteScreen>(MakeUserDelete);
}

}  // namespace game
