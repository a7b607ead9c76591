/*
 * Leads from the main scene into the battle scene and later works out where the next main scene
 * opens. The entry functions keep one order: Begin wipes the way back and sets the game mode, then
 * the way back and the battle's data are written, and ToBattle changes the scene last. The way
 * back is a single LoopState object, which GetMainStartNavigation turns into a tab, a screen and
 * its options. Anything written to it before Begin would be lost.
 */
#include "game/ui/frame/bridge/battle_navigator.h"

#include <utility>

#include "engine/run/loop_state.h"
#include "game/battle/setup/battle_context.h"
#include "game/definitions/app/screens/cards.h"
#include "game/definitions/app/screens/gacha.h"
#include "game/definitions/app/screens/home.h"
#include "game/definitions/app/screens/missions.h"
#include "game/definitions/app/screens/modes.h"
#include "game/definitions/app/screens/quests.h"
#include "game/definitions/app/screens/tournaments.h"
#include "game/models/selection/battle_answers.h"
#include "game/models/selection/practice.h"
#include "game/services/app/application.h"
#include "game/services/app/application_lock.h"
#include "game/services/app/application_settings.h"
#include "game/services/assets/audio_utils.h"
#include "game/services/data/deck_choices.h"
#include "game/services/data/start_checks.h"
#include "game/ui/frame/bridge/battle_status.h"
#include "game/ui/frame/bridge/main_battle_bridge.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/frame/shared_screens.h"

namespace game::BattleNavigator {
namespace {

using namespace Content;

void ToBattle() {
  ApplicationLock::Lock();
  const auto next = [] { ApplicationScene::Next(ApplicationScene::Name::BattleMain); };
  // With a main scene, the change of scene is handed to DestroyView as its callback. Without one
  // there is no view to take down, and the change is made at once.
  MainScene::Instance() ? MainScene::Instance()->DestroyView(next) : next();
}

// Must be the first step of each entry, because it replaces the whole way back with an empty one.
void Begin(GameMode mode) {
  ResetBattleJustBefore();
  ApplicationSettings::SetGameMode(mode);
}

Content::Name ScreenAfter(PvPReadyType readyType) {
  // Asked before the switch, so a practice type returns to the practice screen whatever the cases
  // below say.
  if (PvPReadyDefinitionExtentions::IsPracticeBattle(readyType)) return PRACTICE_BATTLE_TOP;
  switch (readyType) {
    case PvPReadyType::CM:
      return CLASS_MATCH_TOP;
    case PvPReadyType::GM:
      return GLORY_MODE_TOP;
    case PvPReadyType::CS:
    case PvPReadyType::CP:
      return VS_PLAYER_TOP;
    case PvPReadyType::CB:
      return CUSTOM_BATTLE_BATTLE_TERM;
    case PvPReadyType::L1:
    case PvPReadyType::L2:
      return BATTLE_CATEGORY_SKARVEL;
    default:
      return BATTLE_TOP;
  }
}

// `go` is taken by value so that the coroutine owns it while the banks load; the caller may have
// returned by then.
Task<> CallWithMusic(std::function<void()> go) {
  co_await AudioUtils::LoadBanksOfFirstMinutes();
  go();
}

// CS is corrected but CP is not, although both return to the same screen.
bool CorrectsElements(PvPReadyType type) {
  return type == PvPReadyType::CM || type == PvPReadyType::CS || type == PvPReadyType::L1 || type == PvPReadyType::GM;
}

}  // namespace

void MoveToCpuBattle(const ImmutableBattleModel& battle) {
  Begin(GameMode::QUEST);
  // The empty string is the link, which leaves the screen in front of it in force. Area, stage and
  // deck are read here, so the area and the deck must be set.
  Return() = {battle.SelectedArea->Category == BattleCategory::QUEST ? QUEST_AREA : VS_CPU_TOP, "", battle.SelectedArea,
              battle.SelectedStage};
  LastUseDeckService::SaveLastBattleDeckNo(*battle.SelectedDeck);
  MainBattleBridge::SetBattleInfo(battle);
  ToBattle();
}

void MoveToFirstPlay() {
  Begin(GameMode::FIRST_PLAY);
  const auto go = [] {
    // If either track is playing already it goes on, instead of starting again from the beginning.
    if (!AudioManager::FindPlaying("mus012") && !AudioManager::FindPlaying("mus011")) AudioUtils::PlayBGM("mus012");
    ToBattle();
  };
  if (FirstPlayHelper::RequiredIntro()) return go();  // the title has prepared it
  // Here the order is preparation, then the sound banks, then the music and the battle. `go`
  // captures nothing, so its copies can outlive this call.
  Flows::Start(PrepareFirstPlayFlow{[go] { Forget(CallWithMusic(go)); }});
}

Task<> MoveToHowToBattle(CardDeckModel deck) {
  Begin(GameMode::HOW_TO_BATTLE);
  // If this throws, ToBattle is not reached and the scene stays, but the way back and the game
  // mode have already been set anew by Begin.
  co_await MainBattleBridge::SetHowToBattle(std::move(deck));
  ToBattle();
}

void MoveToPvPBattle(PvPReadyType readyType, const AbstractPvPReadyInfoModel& readyInfo, CardDeckModel& deck,
                     CardDeckModel& opponentsDeck, const std::function<void()>& handOver) {
  Begin(GameMode::PVP);
  Return().ToMain = ScreenAfter(readyType);
  Return().BattleAreaJustBefore = readyInfo.TargetBattleArea;
  // Both decks are changed in place and before handOver runs, so a callback that refers to them
  // passes on the corrected values.
  if (CorrectsElements(readyType)) {
    deck.ApplyElementCorrection(readyInfo.ElementCorrection);
    opponentsDeck.ApplyElementCorrection(readyInfo.ElementCorrection);
  }
  LastUseDeckService::SaveLastBattleDeckNo(deck);
  handOver();
  ToBattle();
}

void MoveToRoyalBattle(PvPReadyType readyType, const std::function<void()>& handOver) {
  Begin(GameMode::PVP);
  // Another type leaves ToMain at its default value.
  if (readyType == PvPReadyType::RB) Return().ToMain = ROYAL_BATTLE;
  if (readyType == PvPReadyType::L3) Return().ToMain = BATTLE_CATEGORY_SKARVEL;
  handOver();
  ToBattle();
}

void StartViewing(double pickUpTerm, std::string battleNo, std::optional<std::string> vote, PvPReadyType readyType) {
  Begin(GameMode::PLAYBACK);
  Return().ToMain = VIEWING_TOP;
  KihuPlaybackModel& playback = BattleContext::Instance().KihuPlaybackModel;
  playback.PlaybackAPIIn = {pickUpTerm, std::move(battleNo), std::move(vote)};
  playback.PvPType = readyType;
  ToBattle();
}

void ResumeQuestBattle() {
  Begin(GameMode::QUEST);
  ToBattle();
}

void ResumePvPBattle() {
  Begin(GameMode::PVP);
  BattleStatusHelper::OnResumePvPBattle();
  ToBattle();
}

WayBack& Return() {
  return LoopState<WayBack>();
}

void ResetBattleJustBefore() {
  Return() = {};
}

MainStartNavigation GetMainStartNavigation() {
  constexpr TabContent HOME = TabContent::PVP_BATTLE;
  const WayBack& way = Return();
  const auto& area = way.BattleAreaJustBefore;
  // The area itself wins. AreaId fills in only when there is no area, as after a resumed battle;
  // the area passed on is then null.
  NavigationOptions played{.BattleId = area ? area->Id : way.AreaId, .BattleAreaJustBefore = area};
  // ToMain alone decides here; the link is not looked at.
  switch (way.ToMain) {
    case VS_CPU_TOP:
      played.BattleStageJustBefore = way.BattleStageJustBefore;
      played.BattleEventType = area ? area->EventType : BattleEventType::UNKNOWN;
      return {HOME, way.ToMain, played};
    case QUEST_AREA:
      played.BattleStageJustBefore = way.BattleStageJustBefore;
      played.WasQuestWinJustBefore = way.QuestResult == BattleResult::WIN;
      return {HOME, way.ToMain, played};
    case VS_PLAYER_TOP:
      return {HOME, way.ToMain, played};
    case CUSTOM_BATTLE_TOP:
    case CUSTOM_BATTLE_ENTRY_TERM:
    case CUSTOM_BATTLE_BATTLE_TERM:
      // Custom battles pass the area on but leave out its id.
      return {HOME, way.ToMain, {.BattleAreaJustBefore = area}};
    case FOCUS_DAIRY_COLOSSEUM:
      // This destination and the glory mode below do not open under their own name: each leads to
      // a broader screen, with an event type or a tag to tell it where the player came from.
      return {HOME, BATTLE_CATEGORY_COLOSSEUM, {.BattleEventType = BattleEventType::CD}};
    case GLORY_MODE_TOP:
      return {HOME, CLASS_MATCH_TOP, {.Tag = "after_glory_mode_battle"}};
    case BATTLE_CATEGORY_SKARVEL:
    case PRACTICE_BATTLE_TOP:
    case CLASS_MATCH_TOP:
    case ROYAL_BATTLE:
    case VIEWING_TOP:
    case MISSION:
    case PANEL_MISSION:
      return {HOME, way.ToMain};
    case CARD_BOX_TOP:
      return {TabContent::CARD_BOX, way.ToMain};
    case GACHA_TOP:
      return {TabContent::GACHA, way.ToMain};
    // A destination without a case above opens the battle top screen.
    default:
      return {HOME, BATTLE_TOP};
  }
}

}  // namespace game::BattleNavigator
