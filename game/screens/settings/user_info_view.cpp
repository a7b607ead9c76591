/*
 * Connects the controls of the settings template to callbacks and shows values in them. Two tables
 * pair each setting with the name of its node, for toggles and for sliders. A touch goes out
 * through the callbacks with its setting, and the owner sends the state back through SetToggle and
 * SetText. The view itself keeps no state.
 */
#include "game/screens/settings/user_info_view.h"

#include "engine/canvas/canvas_element.h"
#include "engine/canvas/controls.h"
#include "engine/canvas/ui_container.h"
#include "engine/device/platform.h"
#include "game/ui/widgets/canvas/template_nodes.h"
#include "game/ui/widgets/input/volume_slider.h"

namespace game {
namespace {

struct Control {
  UserSetting setting;
  std::string_view node;
};

using enum UserSetting;
// The names must match the nodes in the template.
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

}  // namespace

SceneObject& UserInfoView::Sheet() const {
  return ListedNode(Object(), "Content");
}

void UserInfoView::InitializeCallback(const Callbacks& callbacks) {
  // Null when the template has no such part, and then nothing is cut.
  SceneObject* phone = Sheet().GetComponent<UIContainer>()->GetObject("Phone");  // what only a phone has, at the end
  if (phone && GamePlatform().device->GetKind() == Device::Kind::Computer) {
    phone->SetActive(false);
    // Shortens the sheet by the hidden part, or the player could scroll into empty space: 2000
    // less 300 leaves 1700. The cut is relative, so do this once for each copy.
    RectOf(Sheet()).sizeDelta.y -= RectOf(*phone).sizeDelta.y;
  }
  ScrollOver(ListedNode(Object(), "ScrollView"), Sheet());
  ListedNode<Button>(Sheet(), "NameChangeButton").onClick = callbacks.changeName;
  ListedNode<Button>(Sheet(), "CommentChangeButton").onClick = callbacks.changeComment;
  ListedNode<Button>(Sheet(), "StarPieceButton").onClick = callbacks.showBalance;
  ListedNode<Button>(Sheet(), "UserIdCopyButton").onClick = callbacks.copyUserId;
  ListedNode<Button>(Sheet(), "LocationSettingButton").onClick = [change = callbacks.setting] {
    // There is no state to tell, so the flag has no meaning here.
    change(OPEN_SETTINGS, true);
  };
  for (const Control& control : TOGGLES) {
    // The callback is copied because callbacks may be a temporary. The row is kept by reference,
    // since the table lives as long as the program.
    ListedNode<Toggle>(Sheet(), control.node).onValueChanged = [change = callbacks.setting, &control](bool isOn) {
      change(control.setting, isOn);
    };
  }
  for (const Control& control : SLIDERS)
    ConnectVolume(ListedNode<Slider>(Sheet(), control.node), control.setting, callbacks.volume);
}

void UserInfoView::SetToggle(UserSetting setting, bool isOn) {
  // Set without notice: otherwise showing a state would count as a touch and send it to the server
  // again.
  for (const Control& control : TOGGLES)
    if (control.setting == setting) return ListedNode<Toggle>(Sheet(), control.node).SetIsOnWithoutNotify(isOn);
  throw std::invalid_argument("The settings have no switch for " + std::string(EnumName(setting)));
}

void UserInfoView::SetText(std::string_view node, std::string text) {
  ListedNode<CanvasText>(Sheet(), node).text = std::move(text);
}

}  // namespace game
