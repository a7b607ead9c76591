/*
 * Decides whether an interrupted quest can be taken up again and, if so, hands its snapshot to the
 * caller. The stored text is first probed cheaply by IsRequiredRecoveryQuest. RecoveryQuest then
 * builds the whole snapshot from it, looks for an objection, and otherwise lets the player choose.
 * A null result means that the snapshot has been abandoned and the way back to the main scene has
 * begun, so the caller must not go on with the battle.
 */
#include "game/screens/battle/battle_recovery.h"

#include "engine/run/workers.h"
#include "game/base/time/date_time_utils.h"
#include "game/base/version.h"
#include "game/battle/board/battle.h"
#include "game/battle/setup/battle_context.h"
#include "game/definitions/app/screens/home.h"
#include "game/services/app/application_persistent_data_path.h"
#include "game/services/app/application_settings.h"
#include "game/services/app/user_prefs.h"
#include "game/services/data/paying.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/api_clock.h"
#include "game/ui/alerts/alert.h"
#include "game/ui/frame/bridge/battle_errors.h"
#include "game/ui/frame/bridge/main_battle_bridge.h"
#include "game/ui/frame/notices.h"

namespace game {
namespace {

// Declining is for good, so it is asked twice. The back key leads from either question to the other.
Task<bool> ConfirmRecoveryBattle() {
  for (;;) {
    // Only the positive button leaves the loop from here. Every other answer leads to the second
    // question, whose positive button means not to resume.
    if (const int answer = co_await Alert::Create(std::nullopt, ToMessage(BattleMessage::PvERecovery),
                                                  AlertLabel::POSITIVE, AlertLabel::NEGATIVE)
                               .WaitUntilSelected();
        answer == AlertIndex::POSITIVE)
      co_return true;
    if (const int answer = co_await Alert::Create(std::nullopt, ToMessage(BattleMessage::DisposeHistoryConfimation),
                                                  "再開しない", "キャンセル")
                               .WaitUntilSelected();
        answer == AlertIndex::POSITIVE)
      co_return false;
  }
}

// Why the player cannot go on from it; empty when he can.
std::string ObjectionTo(const BattleSnapShoot* snapshot) {
  // The null checks must come first, since the version is read from the snapshot. A version that
  // differs at all is refused, be it older or newer.
  if (!snapshot || !snapshot->GameMaster) return ToMessage(BattleMessage::DeSerializeFailed);
  if (snapshot->AppVersion == ApplicationVersion) return {};
  return ToMessage(BattleMessage::PvERecoveryUnMatchVersion,
                   {snapshot->AppVersion.empty() ? "不明" : snapshot->AppVersion, std::string(ApplicationVersion)});
}

}  // namespace

// Files is declared before Surroundings and so is built first, which matters because Surroundings
// is given it here.
QuestSnapshots::QuestSnapshots()
    : Files(ApplicationPersistentDataPath::Path(), UserPrefs::UserId(), GameWorkers()),
      Surroundings{BattleContext::Instance(), Files, ApplicationSettings::GetGameMode,
                   [] { return BattleContext::Instance().Guidance.Lesson != StandardMovesType::Unknown; }} {}

std::unique_ptr<BattleSnapShoot> QuestSnapshots::New() const {
  return std::make_unique<BattleSnapShoot>(GameMode::QUEST, Surroundings);
}

bool BattleRecovery::IsRequiredRecoveryQuest(const QuestSnapshots& snapshots) {
  // An unknown mode passes too, so the question can be asked before a mode has been set.
  if (!ApplicationSettings::IsGameModeQuest() && !ApplicationSettings::IsGameModeUnknown()) return false;
  const std::optional<std::string> text = snapshots.Files.Load(GameMode::QUEST);
  return text && BattleSnapShoot::AsksForRecovery(*text, DateTimeUtils::FromUnixTime(APIClock::Now()));
}

Task<std::unique_ptr<BattleSnapShoot>> BattleRecovery::RecoveryQuest(const QuestSnapshots& snapshots,
                                                                     GameMaster::Services services) {
  std::unique_ptr<BattleSnapShoot> snapshot = BattleSnapShoot::DeserializeSnapshoot(
      snapshots.Files.Load(GameMode::QUEST).value_or(""), snapshots.Surroundings, services);
  if (const std::string objection = ObjectionTo(snapshot.get()); !objection.empty()) {
    co_await Tell(std::nullopt, objection);
  } else {
    Battle& battle = *snapshot->GameMaster->Battle;
    const std::optional<std::string>& openBattle = UserManager::Instance().User().BattleNo;
    // Asked again for a battle that it has begun, the server tells more than its number.
    if (!battle.IsStarted() && openBattle && !HasUnansweredStart()) battle.Start(*openBattle, true);
    // A battle already given up skips the question, since there is nothing left to play.
    if (battle.Result == BattleResult::GIVEUP) co_return std::move(snapshot);  // only the server has yet to hear it
    if (const bool resumes = co_await ConfirmRecoveryBattle(); resumes) co_return std::move(snapshot);
  }
  // An objection and a refusal both end here. The destination is set before the scene is left.
  snapshots.New()->AbandonRecovery();
  MainBattleBridge::SetBattleToMain(Content::BATTLE_TOP);
  MainBattleBridge::BackToMain();
  co_return nullptr;
}

}  // namespace game
