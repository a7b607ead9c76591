/*
 * Opens the ready layer for a battle, and judges whether the player can be connected or play just
 * now. The Start functions pass a type to OpenLayer, which looks for the layer under the main
 * scene's root. ValidatePlay finds the first reason against playing, ValidateLive adds those
 * against a live connection, and the Connectable functions reduce them to yes or no. Screens take
 * part through RegisterConnectableFunc, whose functions are kept in the loop state beside the
 * signal of the ready event.
 */
#include "game/ui/frame/pvp_ready_helper.h"

#include "engine/run/loop_state.h"
#include "game/services/app/first_play_helper.h"
#include "game/services/data/start_checks.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/app_api.h"
#include "game/services/server/server_client.h"
#include "game/ui/frame/bridge/battle_status.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/root_view_controller.h"
#include "game/ui/frame/shared_screens.h"

namespace game::PvPReadyHelper {
namespace {

struct ReadyHelperState {
  SignalOf<bool> appeared;
  // Weak, so that a function counts only as long as its Subscription is held.
  std::vector<std::weak_ptr<std::function<bool()>>> connectables;
};

const RootViewController* RootScreen() {
  return MainScene::Instance() ? MainScene::Instance()->RootController() : nullptr;
}

// Does nothing when there is no main scene, root or layer; the caller is not told.
void OpenLayer(PvPReadyType type, ReadyInfo info) {
  const RootViewController* root = RootScreen();
  if (auto* layer = root ? dynamic_cast<IReadyLayer*>(root->PvPReadyNavigationController()) : nullptr)
    layer->StartReady(type, std::move(info));
}

bool AllScreensAllow() {
  // Goes through a copy, since a function may register another and so change the list. A
  // registration that has ended does not object, and an empty list allows.
  return std::ranges::all_of(std::vector(LoopState<ReadyHelperState>().connectables), [](const auto& known) {
    const auto isConnectable = known.lock();
    return !isConnectable || (*isConnectable)();
  });
}

}  // namespace

void StartPracticeBattle(PvPReadyType type, ReadyInfo info) {
  // Other types are ignored here; they have their own functions below.
  if (PvPReadyDefinitionExtentions::IsPracticeBattle(type)) OpenLayer(type, std::move(info));
}

void StartColosseum(ReadyInfo info) {
  OpenLayer(PvPReadyType::CS, std::move(info));
}

void StartClassMatch(ReadyInfo info) {
  OpenLayer(PvPReadyType::CM, std::move(info));
}

void StartGloryMode(ReadyInfo info) {
  OpenLayer(PvPReadyType::GM, std::move(info));
}

void StartCup(ReadyInfo info) {
  OpenLayer(PvPReadyType::CP, std::move(info));
}

void StartCustomBattle(ReadyInfo info) {
  OpenLayer(PvPReadyType::CB, std::move(info));
}

void StartSkarvelRound(ReadyInfo info) {
  OpenLayer(PvPReadyType::L1, std::move(info));  // the layer asks the round for its own type
}

void StartRoyalBattle(ReadyInfo info) {
  OpenLayer(PvPReadyType::RB, std::move(info));
}

Subscription OnPvPReadyEvent(std::function<void(bool)> handler) {
  return LoopState<ReadyHelperState>().appeared.Subscribe(std::move(handler));
}

void RaisePvPReadyEvent(bool isAppear) {
  LoopState<ReadyHelperState>().appeared.Raise(isAppear);
}

PvPReadyDisableReason ValidateLive() {
  using enum PvPReadyDisableReason;
  // Worked out first but mostly held back: only TEMP goes before the account mode and the setting.
  // During live maintenance with the setting off, the answer is DISABLED_DEVICE_SETTING, not
  // PVP_MAINTENANCE.
  const PvPReadyDisableReason forPlay = ValidatePlay();
  if (forPlay == TEMP) return TEMP;
  if (ServerClient::IsWithoutAccountMode()) return INVALID_APP_MODE;
  if (DisabledPvPSetting()) return DISABLED_DEVICE_SETTING;
  if (forPlay != OK) return forPlay;
  if (BattleStatusHelper::IsRestrictionPvP()) return BATTLE_RESTRICTION;
  return MainSceneHelper::ExistedWebView() ? IN_WEBVIEW : OK;
}

// The order decides which reason is given when several apply.
PvPReadyDisableReason ValidatePlay() {
  using enum PvPReadyDisableReason;
  if (!AllScreensAllow()) return TEMP;
  if (AppAPI::IsLiveMaintenance()) return PVP_MAINTENANCE;
  if (UserManager::Instance().Session.LiveServer.empty()) return INVALID_LIVE_SERVER;
  return FirstPlayHelper::StatusCompleted() ? OK : FIRST_PLAY;
}

bool ConnectableLive() {
  return ValidateLive() == PvPReadyDisableReason::OK;
}

bool ConnectablePlay() {
  return ValidatePlay() == PvPReadyDisableReason::OK;
}

// Asks whether the front of the main scene is free. The functions that screens have registered are
// not asked here.
bool ValidConfirmInvitationState() {
  using namespace MainSceneHelper;
  return !DisabledPvPSetting() && !ExistedAlert() && !LockedFrontStage() && !LockedTabBar() && !PresentedModalLayer() &&
         !ExistedWebView();
}

// With TrainingBattlePush off, the PVP_BATTLE tab still counts as enabled and the other tabs do
// not. Without a root it is disabled in any case.
bool DisabledPvPSetting() {
  return !RootScreen() || (!UserManager::Instance().User().TrainingBattlePush &&
                           MainSceneHelper::GetSelectedTabContent() != TabContent::PVP_BATTLE);
}

// The function must not be empty, as calling an empty one throws.
Subscription RegisterConnectableFunc(std::function<bool()> isConnectable) {
  auto& connectables = LoopState<ReadyHelperState>().connectables;
  // Clearing ended registrations here keeps the list from growing with each screen that comes and
  // goes.
  std::erase_if(connectables, [](const auto& known) { return known.expired(); });
  const auto kept = std::make_shared<std::function<bool()>>(std::move(isConnectable));
  connectables.push_back(kept);
  // The caller gets the sole owning pointer: dropping it withdraws the function.
  return kept;
}

}  // namespace game::PvPReadyHelper
