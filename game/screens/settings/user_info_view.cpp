#include "game/screens/settings/user_info_view.h"

#include "engine/canvas/canvas_element.h"
#include "engine/canvas/controls.h"
#include "game/ui/widgets/canvas/template_nodes.h"

namespace game {
namespace {

struct Control {
  UserSetting setting;
  std::string_view node;
};

using enum UserSetting;
constexpr Control TOGGLES[] = {{OPERATING_PUSH_NOTIFICATION, "OperationNotificationToggle"},
                               {BATTLE, "BattleNotificationToggle"},
                               {MOVIE, "MovieToggle"},
                               {BATTLE_EFFECT, "BattleEffectToggle"},
                               {VIBRATION, "VibrationToggle"},
                               {TURN_VIBRATION, "TurnVibrationToggle"},
                               {STAMP, "StampToggle"},
                               {CUSTOM_BATTLE_INVITE_PUSH, "CustomBattleInviteToggle"},
                               {LIKE_SHOW, "ShowLikeToggle"},
                               {POWERUP_SUCCESS, "PowerUpToggle"}};
constexpr Control SLIDERS[] = {
    {BGM, "BGMSlider"}, {SE, "SESlider"}, {VOICE, "VoiceSlider"}, {MOVIE_SOUND, "MovieSoundSlider"}};

template <class Part, std::size_t count>
Part& Find(const SceneObject& view, const Control (&controls)[count], UserSetting setting) {
  for (const Control& control : controls)
    if (control.setting == setting) return ListedNode<Part>(view, control.node);
  throw std::invalid_argument("The settings have no control for " + std::string(EnumName(setting)));
}

}  // namespace

SceneObject& UserInfoView::Sheet() const {
  return ListedNode(Object(), "Content");
}

void UserInfoView::InitializeCallback(const Callbacks& callbacks) {
  ScrollOver(ListedNode(Object(), "ScrollView"), Sheet());
  ListedNode<Button>(Sheet(), "NameChangeButton").onClick = callbacks.changeName;
  ListedNode<Button>(Sheet(), "CommentChangeButton").onClick = callbacks.changeComment;
  ListedNode<Button>(Sheet(), "StarPieceButton").onClick = callbacks.showBalance;
  ListedNode<Button>(Sheet(), "UserIdCopyButton").onClick = callbacks.copyUserId;
  ListedNode<Button>(Sheet(), "LocationSettingButton").onClick = [change = callbacks.setting] {
    change(OPEN_SETTINGS, true);
  };
  for (const Control& control : TOGGLES) {
    ListedNode<Toggle>(Sheet(), control.node).onValueChanged = [change = callbacks.setting, &control](bool isOn) {
      change(control.setting, isOn);
    };
  }
  for (const Control& control : SLIDERS) {
    ListedNode<Slider>(Sheet(), control.node).onValueChanged = [change = callbacks.volume, &control](float volume) {
      change(control.setting, volume);
    };
  }
}

void UserInfoView::SetToggle(UserSetting setting, bool isOn) {
  Find<Toggle>(Sheet(), TOGGLES, setting).SetIsOnWithoutNotify(isOn);
}

void UserInfoView::SetVolume(UserSetting setting, float volume) {
  Find<Slider>(Sheet(), SLIDERS, setting).SetValueWithoutNotify(volume * 100);
}

void UserInfoView::SetText(std::string_view node, std::string text) {
  ListedNode<CanvasText>(Sheet(), node).text = std::move(text);
}

}  // namespace game
