/*
 * Runs the menu that opens during a battle. Initialize picks one of three templates by game mode
 * and wires its buttons, switches and sliders by slot number, mostly to the device's settings.
 * Show stores the callbacks that the buttons call later and loads the volume samples on first use.
 * The mode kept from wiring decides which setters take effect: a call meant for another template
 * returns without touching a slot.
 */
#include "game/stage/hud/battle_menu.h"

#include "engine/base/text.h"
#include "engine/canvas/controls.h"
#include "game/battle/setup/battle_context.h"
#include "game/battle/setup/game_initiative.h"
#include "game/definitions/battles/battle_category.h"
#include "game/definitions/battles/pvp_type.h"
#include "game/services/app/device_setting.h"
#include "game/services/assets/audio_volume.h"
#include "game/services/sdk/device_bridges.h"
#include "game/stage/sequence/animation_scheduler.h"
#include "game/ui/widgets/canvas/template_nodes.h"
#include "game/ui/widgets/input/kw_button.h"
#include "game/ui/widgets/input/volume_slider.h"
#include "game/ui/widgets/texts/count_animation.h"

namespace game {
namespace {

// In each template the three sliders follow the switch of the effects.
namespace playback {
// EFFECT is 2, so the sliders take 3, 4 and 5, and the count resumes at 6. The order has to match
// the slots of the template.
enum { TITLE, LEAVE, EFFECT, EXCITEMENT = 6, CLOSE };
}
namespace versus {
// Here EFFECT is 1, the sliders take 2 to 4, and STAMP follows at 5.
enum { CLOSE, EFFECT, STAMP = 5, VIBRATION, TYPE, OPPONENT };
}
namespace quest {
enum { QUIT, CLOSE, EFFECT, VIBRATION = 6, AREA, STAGE, LOCATION, WAVES };
}

// Any mode other than these two gets the quest menu, including one added later.
bool HasQuestMenu(GameMode mode) {
  return mode != GameMode::PLAYBACK && mode != GameMode::PVP;
}

void PlayTap() {
  AudioManager::PlayAudioEvent(SE::TAP_SELECT());
}

// Taken by value on purpose: a callback may call Show, which replaces the stored function while it
// is still running.
void CallCopy(std::function<void()> callback) {
  if (callback) callback();
}

}  // namespace

// Dropping the last pointer also destroys the volumes, so no separate call is needed.
struct BattleMenuView::Samples {
  AudioVolumeUseCase volumes;
  ~Samples() { volumes.Destroy(); }
};

std::string StageLocationText(bool isEvent, int areaNo, std::string_view stageNo) {
  // Area 3 and stage "12" give "AREA3  STAGE12"; for an event both are ignored.
  return isEvent ? "EVENT STAGE" : Format("AREA{0}  STAGE{1}", {NumberText(areaNo), stageNo});
}

Routine2Ptr BattleMenuView::Initialize(GameMode gameMode, SceneObject& parent) {
  // The first play gets no menu, so users of Instance must allow for null, as IsShow does.
  if (gameMode == GameMode::FIRST_PLAY) return Routine2::Empty();
  const char* name = HasQuestMenu(gameMode)      ? "BattleMenuPvE"
                     : gameMode == GameMode::PVP ? "BattleMenuPvP"
                                                 : "BattleMenuPlayback";
  return TheView<BattleMenuView>::Create("ui/battle/battlemenu", name, parent,
                                         [gameMode](BattleMenuView& menu) { menu.Wire(gameMode); });
}

BattleMenuView* BattleMenuView::Instance() {
  return TheView<BattleMenuView>::Get();
}

bool BattleMenuView::IsShow() {
  return Instance() && Instance()->Object().ActiveSelf();
}

std::string BattleMenuView::PvPTypeToString(PvPType type, bool isSkarvel, const std::string& stageName) {
  const auto nameOf = [](BattleCategory category) { return std::string(BattleDefinition::GetName(category)); };
  // This flag wins over the type. Below, COLOSSEUM and CUP carry the name of their stage, and a
  // type that is not listed gives an empty text.
  if (isSkarvel) return nameOf(BattleCategory::SKARVEL);
  switch (type) {
    case PvPType::VS_FRIEND:
    case PvPType::QUICK:
      return nameOf(BattleCategory::PRACTICE);
    case PvPType::CLASS_MATCH:
      return nameOf(BattleCategory::CLASS_MATCH);
    case PvPType::COLOSSEUM:
    case PvPType::CUP:
      return stageName;
    case PvPType::RB:
      return nameOf(BattleCategory::ROYAL_BATTLE);
    default:
      return {};
  }
}

void BattleMenuView::Wire(GameMode mode) {
  // Must be set before SetStage is called further down, which returns early in the wrong mode.
  mode_ = mode;
  Rect().Fill();
  if (mode == GameMode::PLAYBACK) {
    Slot<CanvasText>(playback::TITLE).text = "タヴェリンビューイング";
    WireButton(playback::LEAVE, &BattleMenuView::OnClickWatchingClose);
    WireButton(playback::CLOSE, &BattleMenuView::OnClickClose);
    WireCommon(playback::EFFECT);
    WireToggle(playback::EXCITEMENT, DeviceSetting::ExcitementEnabled,
               [](bool isOn) { BattleContext::Instance().KihuPlaybackModel.UseGaya = isOn; });
  } else if (mode == GameMode::PVP) {
    WireButton(versus::CLOSE, &BattleMenuView::OnClickClose);
    WireCommon(versus::EFFECT);
    WireToggle(versus::STAMP, DeviceSetting::StampEnabled, [this](bool isOn) {
      // Looked up at each change, so the handler may be set after wiring, or not at all.
      if (onToggleStamp) onToggleStamp(isOn);
    });
    WireVibration(versus::VIBRATION);
  } else {
    WireButton(quest::QUIT, &BattleMenuView::OnClickQuit);
    WireButton(quest::CLOSE, &BattleMenuView::OnClickClose);
    WireCommon(quest::EFFECT);
    WireVibration(quest::VIBRATION);
    SetStage(BattleContext::Instance().BattleEnvironment);
  }
  Hide();
}

void BattleMenuView::WireButton(int slot, void (BattleMenuView::*click)()) {
  Keep(Slot<KWButton>(slot).onClick.Subscribe([this, click] { (this->*click)(); }));
}

void BattleMenuView::WireToggle(int slot, const DeviceSetting::Switch& setting, std::function<void(bool)> changed) {
  auto& toggle = Slot<KWToggleButton>(slot);
  // The stored state is put in before the handler is attached, so that wiring neither saves the
  // setting again nor plays the tap.
  toggle.SetIsOn(setting());
  toggle.OnValueChanged = [setting, changed](bool isOn) {
    setting.Set(isOn);
    if (changed) changed(isOn);
    PlayTap();
  };
}

void BattleMenuView::WireVibration(int slot) {
  WireToggle(slot, DeviceSetting::TurnVibrationEnabled);
  // Where the device cannot vibrate, both the switch and its label disappear.
  Slot(slot).SetActive(VibrateService::IsAvailable());
  NodeAt(Object(), "Panel/VibrationLabel").SetActive(VibrateService::IsAvailable());
}

void BattleMenuView::WireCommon(int effectSlot) {
  WireToggle(effectSlot, DeviceSetting::BattleEffectEnabled,
             [](bool isOn) { BattleAnimationScheduler::WithRichEffect() = isOn; });
  int slot = effectSlot;
  for (const UserSetting channel : {UserSetting::BGM, UserSetting::SE, UserSetting::VOICE}) {
    // The slot is raised before use: with the effects at 2, BGM gets 3, SE 4 and VOICE 5. Until
    // the first Show there are no samples, and this callback then does nothing.
    ConnectVolume(Slot<Slider>(++slot), channel, [this](UserSetting which, float percent) {
      if (samples_) samples_->volumes.SetAudioVolume(which, percent);
    });
  }
}

void BattleMenuView::SetStage(const BattleEnvironment& environment) {
  if (!HasQuestMenu(mode_)) return;
  const bool isDecisive = environment.Category == BattleCategory::DECISIVE;
  Slot(quest::AREA).SetActive(!isDecisive);
  Slot<CanvasText>(quest::AREA).text = environment.AreaName;
  Slot<CanvasText>(quest::STAGE).text = isDecisive ? "決戦" : environment.StageName;
  // The part after the last dash counts: "3-12" gives "12", an id without a dash is used whole,
  // and an empty one gives "0".
  const std::string stageNo = environment.StageID.empty() ? "0" : Split(environment.StageID, "-").back();
  Slot<CanvasText>(quest::LOCATION).text =
      StageLocationText(environment.AreaEnv == Env::EVENT, environment.AreaNo, stageNo);
}

void BattleMenuView::SetWaves(int waveId, int battleTotal) {
  if (!HasQuestMenu(mode_)) return;
  auto& waves = Slot<RichTextCountAnimation>(quest::WAVES);
  waves.SetBoth(1, waveId);
  waves.SetBoth(3, battleTotal);
  waves.Refresh();
}

void BattleMenuView::SetVersus(std::string pvpType, std::string opponent) {
  if (mode_ != GameMode::PVP) return;
  Slot<CanvasText>(versus::TYPE).text = std::move(pvpType);
  Slot<CanvasText>(versus::OPPONENT).isRich = false;  // a player chose these words
  Slot<CanvasText>(versus::OPPONENT).text = std::move(opponent);
}

void BattleMenuView::Show(std::function<void()> onQuit, std::function<void()> onClose) {
  // Playback, versus and QUEST keep the quit callback. In other modes it is dropped, and the quit
  // button then only stops the voice and plays the tap.
  const bool canQuit = mode_ == GameMode::QUEST || !HasQuestMenu(mode_);
  quitCallback_ = canQuit ? std::move(onQuit) : nullptr;
  closeCallback_ = std::move(onClose);
  Object().SetSiblingIndex(std::numeric_limits<int>::max());  // above all banners
  Object().SetActive(true);
  // The samples are loaded once and kept while the menu is hidden, so opening it again does not
  // load them anew.
  if (samples_) return;
  samples_ = std::make_shared<Samples>();
  RunTask(samples_->volumes.LoadSampleAudio());
}

void BattleMenuView::Close(bool callback) {
  if (samples_) samples_->volumes.StopVoice();
  // Hidden before the callback runs; the other way round, a callback that opens the menu again
  // would see it closed at once.
  Hide();
  if (callback) CallCopy(closeCallback_);
}

// The menu stays open here; whether it goes is left to the callback.
void BattleMenuView::OnClickQuit() {
  if (samples_) samples_->volumes.StopVoice();
  CallCopy(quitCallback_);
  PlayTap();
}

void BattleMenuView::OnClickClose() {
  Close(true);
  PlayTap();
}

void BattleMenuView::OnClickWatchingClose() {
  // Unlike the plain quit, leaving a playback hides the menu, and does so first for the same
  // reason as in Close.
  Hide();
  OnClickQuit();
}

}  // namespace game
