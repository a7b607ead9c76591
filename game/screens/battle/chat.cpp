// The stamps of an online battle, and of its replay.
#include "engine/canvas/canvas.h"
#include "engine/run/time.h"
#include "game/battle/board/game_master.h"
#include "game/battle/record/battle_records.h"
#include "game/battle/setup/battle_context.h"
#include "game/models/online/stamp_proxy.h"
#include "game/screens/battle/online_views.h"
#include "game/services/app/device_setting.h"
#include "game/services/app/hard_key_input_service.h"
#include "game/services/assets/asset_bundle_utils.h"
#include "game/services/assets/audio_manager.h"
#include "game/services/assets/sounds.h"
#include "game/services/data/user_manager.h"
#include "game/services/online/battle_guards.h"
#include "game/services/online/pvp.h"
#include "game/stage/hud/battle_menu.h"
#include "game/stage/hud/player_hud.h"
#include "game/stage/hud/talk.h"
#include "game/stage/hud/ui_view.h"
#include "game/stage/sequence/chara_detail.h"
#include "game/stage/sequence/overlay_stage.h"
#include "game/stage/sequence/stage_scene.h"
#include "game/ui/alerts/alert.h"
#include "game/ui/widgets/canvas/stamp_view.h"
#include "game/ui/widgets/input/kw_button.h"

namespace game::ChatPresentation {
namespace {

// What is said during one battle.
struct BattleChat {
  GameMaster* game = nullptr;
  StampProxy stamps;
  ObjectRef canvas;
  Handle<StampView> playerView, enemyView;
  Handle<KWButton> button;  // while it opens the panel
  Subscription clicks, backKey, receiving;
  bool isOpened = false;
  ChatTimeRegister sent;
};

BattleChat& Chat() {
  return StageState<BattleChat>();
}

// Loads the stage for the stamps under a canvas of its own. The load runs as a routine, so both
// views stay null until the bundle has arrived, and ShowStamp drops what comes before that.
void CreateStampViews() {
  const auto takeViews = [](SceneObject& stage) {
    RectOf(stage).Fill();
    const UIContainer& places = *stage.GetComponent<UIContainer>();
    Chat().playerView = &places.GetObject("Player")->AddComponent<StampView>();
    Chat().enemyView = &places.GetObject("Enemy")->AddComponent<StampView>();
  };
  SceneObject& object = SceneObject::Create("StampCanvas", CurrentScene().Root.Get());
  object.layer = CurrentScene().BattleUICanvas->layer;
  Canvas& canvas = object.AddComponent<Canvas>();
  canvas.camera = StampCamera::Instance();
  canvas.UpdateNow();
  Chat().canvas = &object;
  canvas.StartRoutine(CreateFromBundle("ui/battle/stampstage", "StampStage", &object, takeViews));
}

// The opponent's stamp is announced by a sound and 0.3 seconds of waiting, while the player's own
// appears as soon as it is loaded.
Steps PlayStampOf(StampView& view, StampJsonVO stamp, bool isPlayers) {
  if (isPlayers) {
    co_yield view.LoadPlayerStamp(stamp.Id);
  } else {
    co_yield view.LoadEnemyStamp(stamp.Id);
    AudioManager::PlayAudioEvent(SE::CHAT);
    co_yield WaitForSeconds(0.3f);
  }
  // The HUD's effect runs as a routine of its own, so it plays beside the stamp and does not delay
  // it.
  if (IBattleUI* hud = UIView::GetUI(isPlayers)) StartStageRoutine(hud->ShowEffect(stamp.Action, true));
  co_yield view.PlayStamp();
}

// Takes the place of that side's last stamp.
void ShowStamp(const StampJsonVO& stamp, bool isPlayers) {
  const Handle<StampView> view = isPlayers ? Chat().playerView : Chat().enemyView;
  if (!view) return;
  // Without this, the routine of an earlier stamp could still be loading or playing in the same
  // view.
  view->StopAllRoutines();
  view->StartRoutine(PlayStampOf(*view, stamp, isPlayers));
}

void OnPanelClosed() {
  // The flag must fall before SetStampEnable is called, since that reads it and would keep the
  // button hidden.
  Chat().isOpened = false;
  Chat().backKey = nullptr;
  SetStampEnable(DeviceSetting::StampEnabled());
}

void OpenPanel() {
  Chat().isOpened = true;
  // With isOpened already set, the button stays hidden even if the menu switches stamps on while
  // the panel is open.
  SetStampEnable(false);
  CharaDetailPresentation::Hide();
  Chat().backKey = HardKeyInputService::RegisterOneShot([] {
    if (!CanvasAlert::IsActive()) StampUIView::Instance()->Hide();
  });
  StampUIView::Instance()->Show();
}

void HookPanel() {
  BattleChat& chat = Chat();
  std::vector<StampInfo> own;
  for (const StampJsonVO& stamp : chat.stamps.OwnerStampList) {
    // Stamps whose assets do not exist on this device are left out of the panel.
    if (AssetBundleUtils::StampVersionExists(stamp.Id))
      own.push_back({stamp.Id, stamp.SetIndex.Set, stamp.SetIndex.Slot});
  }
  // The page count is raised to at least 1, so a player with no pages still gets one.
  // ShowPlayerChat and OnPanelClosed are the panel's ways back into this code.
  StampUIView::Instance()->SetData(own, std::max(chat.stamps.PageNum(), 1), ShowPlayerChat, OnPanelClosed);
  chat.button = &PlayerUIView::Instance()->StampButton();
  chat.clicks = chat.button->onClick.Subscribe(OpenPanel);
  if (BattleMenuView* menu = BattleMenuView::Instance()) menu->onToggleStamp = SetStampEnable;
  SetStampEnable(DeviceSetting::StampEnabled());
}

}  // namespace

// Clears the last battle's chat first, in every mode, so it can be called for each new GameMaster.
// Online play and playback get the stamps of both sides and the views. Only online play also gets
// the panel, its button and the listener for the opponent's stamps.
void Initialize(GameMaster& gameMaster) {
  Destroy();
  if (!CurrentScene().IsGameModePvP() && !CurrentScene().IsGameModePlayback()) return;
  Chat().game = &gameMaster;
  for (const auto& [sets, isOwner] : BattleContext::Instance().BattleEnvironment.Stamps)
    Chat().stamps.InjectStampTo(sets, isOwner);
  CreateStampViews();
  if (!CurrentScene().IsGameModePvP()) return;
  HookPanel();
  if (const auto& play = PvP::Instance().PlayServer) {
    Chat().receiving = play->Listen(
        CommandType::CHAT, [](const JsonNode& content) { ShowEnemyChat(std::string(content["chatId"].Value())); });
  }
}

bool IsChatOpened() {
  return Chat().isOpened;
}

void SetStampEnable(bool value) {
  // The button shows only if the caller wants it, the panel is closed and the user's stamps are
  // not disabled. Once the button has been let go, this does nothing.
  if (const Handle<KWButton> button = Chat().button)
    button->Object().SetActive(value && !IsChatOpened() && !UserManager::Instance().User().StampDisabled);
}

// Serves the panel and the playback alike. An id that is not among the injected stamps is ignored.
// Online, the stamp is also counted, recorded, timed for the log and sent, whereas in playback it
// is merely shown.
void ShowPlayerChat(const std::string& chatId) {
  const StampJsonVO* stamp = Chat().stamps.GetStamp(chatId);
  if (!stamp) return;
  if (CurrentScene().IsGameModePvP()) {
    StampUIView::Instance()->Hide();
    Chat().game->BattleKPI.AddStampCount();
    Chat().game->services().Records->SetPlayerChat(stamp->Id);
    Chat().sent.Register(GameTime().UnixTime());
    // An NPC opponent has nobody to receive the stamp, so it is not sent, though it has been
    // recorded like any other.
    if (const PvP& pvp = PvP::Instance(); pvp.PlayServer && !pvp.IsOpponentNPC())
      pvp.PlayServer->Game(CommandType::CHAT, JsonNode::Object({{"chatId", stamp->Id}}));
  }
  ShowStamp(*stamp, true);
}

void ShowEnemyChat(const std::string& chatId) {
  const bool isOnline = CurrentScene().IsGameModePvP();
  const StampJsonVO* stamp = Chat().stamps.GetStamp(chatId);
  // A player who has switched stamps off online neither sees the stamp nor gets it into the
  // record. In playback the setting is not asked.
  if (!stamp || (isOnline && !DeviceSetting::StampEnabled())) return;
  if (isOnline) Chat().game->services().Records->SetOpponentChat(stamp->Id);
  ShowStamp(*stamp, false);
}

// The panel is hidden first, because its closing can switch the button on again through
// OnPanelClosed. The button is then hidden and let go, so that later calls of SetStampEnable
// cannot bring it back.
void HideStampView() {
  if (StampUIView* panel = StampUIView::Instance()) panel->Hide();
  SetStampEnable(false);
  Chat().button = nullptr;
  Chat().clicks = nullptr;
}

// Holds the times of the player's own online stamps. Destroy empties it, so it must be read before
// that.
JsonNode StampLog() {
  return Chat().sent.GetStampLogJSON();
}

void Destroy() {
  if (const ObjectRef canvas = Chat().canvas) canvas->Destroy();
  // Assigning a fresh state also drops the subscriptions, so that clicks, the back key and the
  // server no longer reach the old battle.
  Chat() = {};
}

}  // namespace game::ChatPresentation
