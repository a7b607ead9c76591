/*
 * Carries the half time between two games of a series while the battle scene is still up. Requests
 * go through the online scene, the opponent is revealed, and the deck choice runs as a flow whose
 * result comes back as a task. screen_ is shared with that flow and starts out empty; EndChoice
 * disables the choice through it, and the destructor takes it down.
 */
#include "game/screens/battle/half_time.h"

#include "game/battle/setup/battle_context.h"
#include "game/definitions/cards/card.h"
#include "game/models/decks/deck.h"
#include "game/screens/battle/online_scene.h"
#include "game/screens/battle/online_views.h"
#include "game/services/app/application_lock.h"
#include "game/services/data/user_manager.h"
#include "game/stage/sequence/overlay_stage.h"
#include "game/ui/frame/bridge/battle_errors.h"
#include "game/ui/frame/bridge/main_battle_bridge.h"
#include "game/ui/frame/bridge/online_bridge.h"
#include "game/ui/frame/notices.h"
#include "game/ui/frame/screen_table.h"

namespace game {
namespace {

PvPStanding StandingOf(const ImmutableRoyalBattleUserInfoModel& info) {
  return {.ContinuousWinCount = info.SkarvelContinuousWinCnt, .Ranking = info.SkarvelRanking};
}

}  // namespace

HalfTimeScene::~HalfTimeScene() {
  // Unset if no choice was opened, and then the indicator is not shown either. Otherwise it
  // appears once the screen is gone.
  if (!screen_->destroy) return;
  screen_->destroy();
  ApplicationLock::ShowIndicator();
}

Task<JsonNode> HalfTimeScene::Ask(const APIRequest& request) {
  const JsonNode answer = co_await online_.Ask(request);
  // User data is brought up to date before the caller gets the answer, so it can already read the
  // new state.
  UserManager::Instance().TakeOver(answer);
  co_return answer;
}

Task<> HalfTimeScene::Tell(std::optional<std::string> title, std::string message) {
  ApplicationLock::Unlock();
  return game::Tell(std::move(title), message);
}

Task<> HalfTimeScene::ShowOpponent() {
  PvP& session = PvP::Instance();
  const RoyalBattleModel& series = RoyalBattleState::Instance()->Series;
  const LoginUserModel& user = UserManager::Instance().User();
  const PvPOpponentPtr opponent = MainBattleBridge::PvPOpponent();
  const BattleCardPtr own = MainBattleBridge::CreateHelperAsOpponent(&user).ExtraCard;
  const BattleCardPtr opponents = BattleContext::Instance().BattleEnvironment.ExtraCard();
  // Checked before the lock or the session is touched, so without both cards nothing changes and
  // the caller goes straight on.
  if (!own || !opponents) return Routine2::Empty();
  ApplicationLock::Unlock();
  const ImmutableRoyalBattlePrepareModel& info = series.Situation->BattlePrepare;
  session.SetDeckKind(DeckKind::ROYAL_BATTLE);
  // The session takes the standings of both sides before the reveal starts. The opponent's model
  // may be null; his two marks are then simply off.
  session.AdaptToSkarvelRound3(StandingOf(info.PlayerInfo), StandingOf(info.OpponentInfo));
  return RevealFaceToFace(
      {own, session.Player.Name, user.IsOfficial, user.IsAmbassador, info.PlayerInfo.RoyalEloRating},
      {opponents, session.Opponent.Name, opponent && opponent->IsOfficial, opponent && opponent->IsAmbassador,
       info.OpponentInfo.RoyalEloRating},
      [] { ApplicationLock::ShowIndicator(); });
}

Task<SeriesDeckChoice> HalfTimeScene::ChooseDeck(std::function<void()> opened) {
  const RoyalBattleModel& series = RoyalBattleState::Instance()->Series;
  // The callback holds a copy that completes the same task, so the choice arrives although this
  // function has long returned.
  const CompletionSource<SeriesDeckChoice> chosen;
  Flows::Start(BetweenGamesFlow{*Overlay2DCamera::Stage(), series.Matched.ReadyType, series.Matched.PlayerDeckGroupNo,
                                *series.Situation, std::move(opened),
                                [chosen](const SeriesDeckChoice& choice) { chosen.SetResult(choice); }, screen_});
  return chosen.GetTask();
}

void HalfTimeScene::EndChoice() {
  // The screen stays up, disabled, until the destructor destroys it.
  if (screen_->disable) screen_->disable();
}

void HalfTimeScene::TakeDecks(CardDeckModel own, CardDeckModel opponents) {
  MainBattleBridge::SetRoyalBattleDecks(own, opponents);
}

std::string HalfTimeScene::FailureMessage(std::string_view contactCode) const {
  return ToMessage(BattleMessage::FailureRoyalBattle, {std::string(contactCode)});
}

}  // namespace game
