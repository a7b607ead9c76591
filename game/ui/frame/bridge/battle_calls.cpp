/*
 * Carries a battle's calls to the server: its start, the rewards of a wave, the result, the
 * records and the first-play log. Callback-style requests become tasks by way of a
 * CompletionSource that the answer or the error completes. Progress, PvE results and records go
 * through SendUntilAnswered, which repeats SendAndRead until there is an answer or a final
 * refusal. PvP results use SendAndRead with a loop of their own, since a conflict changes what is
 * sent next. The start and the first-play log bypass both. A final refusal comes back as an error
 * or an empty optional, but as an exception for a PvP result.
 */
#include "game/ui/frame/bridge/battle_calls.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/base/number_text.h"
#include "engine/run/workers.h"
#include "game/base/crash_report.h"
#include "game/base/view/swf_utils.h"
#include "game/battle/board/battle.h"
#include "game/battle/record/battle_records.h"
#include "game/battle/setup/battle_context.h"
#include "game/battle/setup/battle_deck.h"
#include "game/battle/setup/pvp_battle_start.h"
#include "game/definitions/cards/meta_card.h"
#include "game/services/app/application_settings.h"
#include "game/services/data/paying.h"
#include "game/services/data/start_checks.h"
#include "game/services/data/static_data.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/app_api.h"
#include "game/services/server/server_client.h"
#include "game/ui/frame/bridge/battle_rewards.h"
#include "game/ui/frame/bridge/main_battle_bridge.h"
#include "game/ui/frame/notices.h"

namespace game::MainBattleBridge {
namespace {

using enum APIStatus;
using Outcome = std::optional<APIError>;

// The data is taken before the source is completed, so whoever awaits it finds the record already
// filled.
std::shared_ptr<AppAPI> SendOnce(const APIRequest& request, APISuccess take,
                                 const CompletionSource<Outcome>& answered) {
  return request.Send(
      [answered, take = std::move(take)](const JsonNode& data) {
        take(data);
        answered.SetResult(std::nullopt);
      },
      [answered](const APIError& error) { answered.SetResult(error); });
}

// What the answer brings is the player's also when nobody waits for it any more. One that has come and cannot be read
// is not asked for again. It may name what only a newer master knows; if that does not help, the failure is final, and
// what it has brought is fetched with the player's record.
Task<Outcome> SendAndRead(APIRequest request, APISuccess taking) {
  // May run twice for one answer: once as it arrives, and once more after the master update. What
  // is passed as taking must therefore bear a second call; the readers here use emplace, which
  // replaces whatever the first one left.
  const APISuccess take = [taking = std::move(taking)](const JsonNode& data) {
    UserManager::Instance().TakeOver(data);
    if (taking) taking(data);
  };
  const CompletionSource<Outcome> answered;
  // Kept beyond the wait, because the received node is read from it afterwards.
  const std::shared_ptr<AppAPI> api = SendOnce(request, take, answered);
  const Outcome error = co_await answered.GetTask();
  const JsonNode answer = api->ReceivedNode();
  // An error without a node means that there is nothing to read again, so the caller decides
  // whether to send anew. Success leaves here too, with an empty error.
  if (!error || answer == nullptr) co_return error;
  try {
    co_await ServerClient::GetHooks().CardMaster.Update(std::string(answer["card_master_url"].Value()));
    take(answer["data"]);
    co_return std::nullopt;
  } catch (const std::exception& failure) {
    CrashReportHelper::LogException(failure);
  }
  UserManager::Instance().DoubtPossessions();
  // The callers' loops count this status as final, which is what keeps an unreadable answer from
  // being requested again.
  co_return APIError(JSON_PARSING_PHASE_EXCEPTION);
}

// The answer as a record; empty after a final refusal, once the player has read it.
template <class Record>
Task<std::optional<Record>> AskUntilAnswered(APIRequest request, std::vector<APIStatus> final) {
  // Shared between this coroutine and the reader, which is handed on as a callback. It is filled
  // when SendUntilAnswered ends without a refusal.
  const auto record = std::make_shared<std::optional<Record>>();
  const auto read = [record](const JsonNode& data) { record->emplace(data, CurrentRewardReader()); };
  if (const Outcome refusal = co_await SendUntilAnswered(std::move(request), read, std::move(final))) {
    co_await Tell(std::nullopt, refusal->Message);
  }
  co_return std::move(*record);
}

// Copies the server's start data into the battle and its context. An event coin is entered with an
// amount of 0; with an empty EventCoinId the reward registry is not touched.
void RegisterBattleModel(const ImmutableBattleStartModel& start, Battle& battle) {
  BattleContext& context = BattleContext::Instance();
  battle.Start(start.BattleNo, true);
  context.BattleEnvironment.SetStageOptions(start.HaveChanceFirstPlayReward, start.IsRetryEnable, start.CanClearCount,
                                            start.DemoAssetId);
  if (!start.EventCoinId.empty()) {
    context.RewardRegistry.SetRewards({.Rewards = {{AmountReward(RewardType::EVENT_COIN, 0, start.EventCoinId)}}});
  }
  context.BattleEnvironment.SetBattleBGM(start.BattleBgm, start.WinBgm, start.LoseBgm, start.StageSelectClick);
}

// An empty optional means that the server has refused for good and the player has been told. A
// wave without rewards is a filled WaveRewards instead.
Task<std::optional<WaveRewards>> ReportWave(APIRequest request) {
  auto asking = AskUntilAnswered<ImmutableBattleProgressModel>(
      std::move(request),
      {ERRORS_BATTLENO_INVALIDFORMAT, ERRORS_REGISTPROGRESS_NOSUCHSTATUS, ERRORS_USEITEM_INVALIDCOUNT,
       ERRORS_USEITEM_NOSUCHITEM, ERRORS_USEITEM_NOUSABLEITEM, ERRORS_USEITEM_SHORTCOUNT, ERRORS_BATTLE_EXPIRED});
  const std::optional<ImmutableBattleProgressModel> progress = co_await asking;
  if (!progress) co_return std::nullopt;
  WaveRewards wave{ConverReward(progress->RewardTotal), CopiesOf(progress->RewardTotal.Cards), progress->ExtraBattle};
  co_return wave;
}

Task<std::optional<ImmutableBattleResultModel>> Register(APIRequest request) {
  return AskUntilAnswered<ImmutableBattleResultModel>(
      std::move(request), {ERRORS_CARD_NOCARD, ERRORS_CARDBOX_INVALIDCARDLEVEL, ERRORS_MEMBER_NOUSER,
                           ERRORS_EVOITEM_NOEVOITEM, ERRORS_BATTLENO_INVALIDFORMAT, ERRORS_BATTLENO_NOTMATCHLASTPLAY,
                           ERRORS_REGIST_NOSUCHSTATUS, ERRORS_BATTLE_EXPIRED});
}

// The statuses after which RegisterPvP gives up. An unreadable answer is among them, as
// SendAndRead has by then tried it again with a newer master. A conflict is not: it leads to
// another attempt.
bool IsFinalForPvP(APIStatus status) {
  constexpr APIStatus FINAL[] = {ERRORS_MEMBER_NOUSER,           ERRORS_PVPBATTLENO_INVALIDFORMAT,
                                 ERRORS_PVPBATTLE_ALREADYNOGAME, ERRORS_PVPBATTLENO_NOTMATCHLASTPLAY,
                                 ERRORS_REGIST_STRANGER,         ERRORS_REGIST_NOSUCHRESULT,
                                 ERRORS_PVPBATTLE_EXPIRED,       ERRORS_PROFILECARDBOX_CANNOTGAINOTHERPROFILECARDBOXID};
  return status == JSON_PARSING_PHASE_EXCEPTION || std::ranges::count(FINAL, status) > 0;
}

// A result that conflicts with the opponent's is sent the other way round. Other failures, and a conflict of both,
// wait before the next attempt.
Task<PvPRegistration> RegisterPvP(BattleResult result, APIRequest asWin, APIRequest asLoss) {
  // Counted in frames, not seconds: 180 frames last 3 seconds at 60 frames per second, and 6 at
  // 30.
  constexpr int PAUSE_FRAMES = 180;
  const auto answer = std::make_shared<std::optional<ImmutableBattleResultModel>>();
  const auto read = [answer](const JsonNode& data) { answer->emplace(data, CurrentRewardReader()); };
  for (bool hasConflicted = false;;) {
    Task<Outcome> asking = SendAndRead(result == BattleResult::WIN ? asWin : asLoss, read);
    const Outcome error = co_await asking;
    if (!error) break;
    if (IsFinalForPvP(error->Status)) {
      CrashReportHelper::LogException(PvPRegisterException(
          "registでリトライ不可能なエラーが起きた " + std::string(EnumName(error->Status)) + " " + error->Message));
      // The task fails here, so a caller has to catch this rather than look for an empty result.
      throw APIErrorException(*error);
    }
    if (error->Status == ERRORS_REGIST_CONFLICTRESULT) {
      result = result == BattleResult::WIN ? BattleResult::LOSE : BattleResult::WIN;
      // A claimed WIN that conflicts is sent as LOSE at once, for the flag was false. If that
      // conflicts too, the result is WIN again, the flag was true, and the loop falls through to
      // the pause. Should the LOSE fail in another way, it stays LOSE and is sent again after the
      // pause.
      if (!std::exchange(hasConflicted, true)) continue;
    }
    // Cleared so that after the pause a conflict may again be turned round without waiting.
    hasConflicted = false;
    for (int frames = 0; frames < PAUSE_FRAMES; ++frames) {
      co_await NextFrame();
    }
  }
  CrashReportHelper::SetCustomKey("CallPvPRegistAPI", (*answer)->Penalty ? "仮レジスト" : "通常レジスト");
  // Holds the result that the server accepted, which may be the opposite of the one claimed.
  PvPRegistration registration{result, std::move(**answer)};
  co_return registration;
}

// Writes the records as JSON on a worker, then sends them to the PvP or the PvE endpoint. The
// coroutine and the worker's lambda each hold the records, so they outlast the battle that made
// them. Start() must not be null, which SendBattleRecords checks beforehand.
Task<> Upload(std::shared_ptr<BattleRecords> records, bool hasPlayerInitiative, std::function<void()> expired,
              JsonNode stampLog) {
  Task<std::string> writing = GameWorkers().Compute([records] { return records->ToJson(); });
  const std::string json = co_await writing;
  if (json.empty()) co_return;
  // Clear is cast to an enum below, so just -1, 0 and 1 may pass.
  if (std::abs(records->Clear) > 1)
    throw std::out_of_range("BattleRecordPvEResult cast error : " + NumberText(records->Clear));

  const std::string& battleNo = records->Start()->BattleNo;
  APIRequest request =
      records->IsPvP()
          ? Endpoints::PvPBattleGameRecordAPI(battleNo, json, stampLog, hasPlayerInitiative)
          : Endpoints::PvEBattleGameRecordAPI(battleNo, records->StartPvE->BattleId, records->StartPvE->TryCount,
                                              static_cast<BattleRecordPvEResult>(records->Clear), json);
  Task<Outcome> sending = SendUntilAnswered(std::move(request), nullptr, {ERRORS_BATTLE_EXPIRED});
  if (const Outcome refusal = co_await sending; refusal && expired) expired();
}

}  // namespace

// Sends the request until it succeeds, its status is in final, or its answer cannot be read; other
// errors are repeated after RETRY_SECONDS. The callback is owned by this coroutine and lent out as
// a weak pointer: once the task is dropped, a late answer still reaches UserManager through
// SendAndRead, but no longer the callback. An empty take is allowed.
Task<Outcome> SendUntilAnswered(APIRequest request, APISuccess take, std::vector<APIStatus> final) {
  // An answer that comes when the task has been dropped belongs to a battle that is over.
  const auto wanted = std::make_shared<APISuccess>(std::move(take));
  const auto takeIfWanted = [wanted = std::weak_ptr(wanted)](const JsonNode& data) {
    if (const auto callback = wanted.lock(); callback && *callback) (*callback)(data);
  };
  for (;;) {
    Outcome error = co_await SendAndRead(request, takeIfWanted);
    if (!error || error->Status == JSON_PARSING_PHASE_EXCEPTION || std::ranges::count(final, error->Status) > 0)
      co_return error;
    co_await Delay(RETRY_SECONDS);
  }
}

// Needs a stage and a deck of the player's own; otherwise PARAMETER_INVALID is returned and no
// request is made. Failures are not repeated here but handed to the caller, after the error's link
// has been set. The battle is held by a shared pointer because it is written to after the wait.
Task<Outcome> CallBattleStartAPI(std::shared_ptr<Battle> battle) {
  const BattleContext& context = BattleContext::Instance();
  const auto deck = context.DeckRegistry.CloneDeck(PlayerType::PLAYER, battle->WaveID);
  if (context.BattleEnvironment.StageID.empty() || deck->Id == 0 || deck->Id == BattleDeck::ENEMY_DECK_ID) {
    co_return APIError(PARAMETER_INVALID, "パラメータが不正です.");
  }
  const APIRequest request = Endpoints::BattleStartAPI(context.BattleEnvironment, deck->Id, deck->TotalHP,
                                                       deck->TotalATK, StaticData::Instance().Asset.AssetLastModified);
  const auto start = std::make_shared<std::optional<ImmutableBattleStartModel>>();
  const CompletionSource<Outcome> answered;
  const auto begin = [answered, start](const JsonNode& data) {
    start->emplace(data);
    answered.SetResult(std::nullopt);
  };
  SendPaying(request, begin, [answered](const APIError& error) { answered.SetResult(error); });
  Outcome error = co_await answered.GetTask();
  if (error)
    SetMainLink(error->Link);
  else
    RegisterBattleModel(**start, *battle);
  co_return error;
}

// Not a coroutine itself: the request is built from the references before the call returns, so
// they are not kept across a wait. In PvP nothing is sent, and the task is already complete with
// empty rewards, not with the empty optional that stands for a refusal.
Task<std::optional<WaveRewards>> CallBattleProgressAPI(const Battle& battle, int reversalCount,
                                                       const BattleKPIDTO& statistics) {
  if (ApplicationSettings::IsGameModePvP()) {
    const CompletionSource<std::optional<WaveRewards>> nothing;
    nothing.SetResult(WaveRewards());
    return nothing.GetTask();
  }
  return ReportWave(
      Endpoints::BattleProgressAPI({battle.BattleNO, battle.WaveID, battle.TryCount, battle.Result,
                                    battle.BattleEndHP_Player, battle.BattleEndHP_Opponent, reversalCount},
                                   statistics));
}

Task<std::optional<ImmutableBattleResultModel>> CallBattleRegistAPI(const Battle& battle, int diffEnemyHP,
                                                                    const Endpoints::ResultExtras& extras) {
  // The server is told of a battle given up as a loss; other results go as they are.
  const BattleResult result = battle.Result == BattleResult::GIVEUP ? BattleResult::LOSE : battle.Result;
  return Register(Endpoints::BattleResultAPI(battle.BattleNO, diffEnemyHP, result, extras,
                                             BattleContext::Instance().AllBattleKPIs));
}

void SetRemainingHP(Endpoints::PvPResult& result, const BattleDeck* player, const BattleDeck* opponent) {
  result.PlayerHpRemain = player ? std::max(player->CurrentHP, 0) : 0;
  result.OpponentHpRemain = opponent ? std::max(opponent->CurrentHP, 0) : 0;
  result.PlayerHpRemainPercent = player ? static_cast<int>(std::nearbyint(player->Per() * 100)) : 0;
}

Task<PvPRegistration> CallPvPRegistAPI(Endpoints::PvPResult result, const Endpoints::ResultExtras& extras) {
  // Copied first, because requestFor overwrites result.Result.
  const BattleResult claimed = result.Result;
  if (claimed != BattleResult::WIN && claimed != BattleResult::LOSE) {
    const CompletionSource<PvPRegistration> refused;
    const APIError error(PARAMETER_INVALID, "invalid PvP Battle Result!!: " + std::string(EnumName(claimed)));
    // Put into the task instead of thrown at once, so that the caller meets it at co_await, just
    // like a final failure in RegisterPvP.
    refused.SetError(std::make_exception_ptr(APIErrorException(error)));
    return refused.GetTask();
  }
  const auto requestFor = [&](BattleResult each) {
    result.Result = each;
    return Endpoints::PvPBattleRegistAPI(result, extras);
  };
  // Both requests are built in advance, as requestFor refers to locals that are gone once this
  // function returns. Each call sets the result before building, so the order in which the
  // arguments are evaluated does not matter.
  return RegisterPvP(claimed, requestFor(BattleResult::WIN), requestFor(BattleResult::LOSE));
}

// Returns at once and leaves the upload running on its own; expired, if given, is how the caller
// hears of a refusal. Without records or their start nothing is sent.
void SendBattleRecords(std::shared_ptr<BattleRecords> records, bool hasPlayerInitiative, std::function<void()> expired,
                       JsonNode stampLog) {
  if (!records || !records->Start()) return;
  Forget(Upload(std::move(records), hasPlayerInitiative, std::move(expired), std::move(stampLog)));
}

// Logs a step of the first play. A required one is tried again each time the player closes the
// alert, until it succeeds or the server answers ERRORS_FIRSTPLAY_INVALIDSTEP, which a repeat
// would not change. One that is not required gets a single attempt and fails silently.
Task<> CallFirstPlayLogAPI(FirstPlayLogId logId, bool required) {
  for (;;) {
    const CompletionSource<Outcome> answered;
    FirstPlayHelper::Log(
        logId, [answered](const auto&) { answered.SetResult(std::nullopt); },
        [answered](const APIError& error) { answered.SetResult(error); });
    const Outcome error = co_await answered.GetTask();
    if (!error) co_return SwfUtils::StopInteraction();
    if (!required || error->Status == ERRORS_FIRSTPLAY_INVALIDSTEP) co_return;
    // Comes before the alert, which waits for the player; the next success stops interaction
    // again.
    SwfUtils::StartInteraction();
    co_await TellAPIError(*error, "リトライ");
  }
}

}  // namespace game::MainBattleBridge
