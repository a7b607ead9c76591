// The manager's life, the session, and the player's record as a whole.
#include "game/services/data/user_manager.h"

#include <algorithm>
#include <cmath>

#include "engine/base/saturate.h"
#include "engine/run/loop_state.h"
#include "game/models/cards/card_sort.h"
#include "game/models/growth/lent_cards.h"
#include "game/services/app/app_cache.h"
#include "game/services/app/first_play_helper.h"
#include "game/services/app/push_notification_manager.h"
#include "game/services/app/user_prefs.h"
#include "game/services/data/auth_service.h"
#include "game/services/data/card_caches.h"
#include "game/services/data/card_requests.h"
#include "game/services/data/local_notifications.h"
#include "game/services/data/push_messages.h"
#include "game/services/data/read_caches.h"
#include "game/services/server/api_clock.h"
#include "game/services/server/app_api.h"
#include "game/services/server/device_identity.h"
#include "game/services/server/endpoints.h"
#include "game/services/server/server_client.h"
#include "game/services/server/session_cache.h"

namespace game {
namespace {

constexpr float RETRY_SECONDS = 5;
// Five tries have four pauses between them: 20 seconds of waiting, besides the time of the
// requests.
constexpr int MOST_TRIES = 5;

struct CurrentUserState {
  std::shared_ptr<UserManager> manager;
};

// Turns the callback into a task that can be awaited. An error becomes false, and its details are
// dropped.
Task<bool> UpdateToken() {
  CompletionSource<bool> updated;
  UpdateTembrilTokenService::Update([updated](const std::optional<APIError>& error) { updated.SetResult(!error); });
  return updated.GetTask();
}

// Identifies the device by its UUID and salt, not by the session that has expired.
Task<ImmutableSessionModel> AskForRenewal() {
  const ImmutableSessionModel device = DeviceIdentity::Current();
  return Endpoints::SessionAPI(device.UUID, device.Salt, PushNotificationManager::PushToken(), false)
      .SendAsync(ServerClient::ReadSession);
}

// This device is no longer the player's. The next login tells him why, and what he can do.
bool IsDeviceRefused(APIStatus status) {
  return status == APIStatus::ERRORS_CREATESESSION_INVALIDUUID ||
         status == APIStatus::ERRORS_CREATESESSION_INVALIDCHECKSUM ||
         status == APIStatus::ERRORS_GENERATESESSION_EXISTSOTHERSESSION || status == APIStatus::ERRORS_MEMBER_DELETED;
}

}  // namespace

RewardReader CurrentRewardReader() {
  return {MetaCardModel::Generator(), APIClock::Now()};
}

// Times are in milliseconds, the speed in seconds. With a speed of 0 or less nothing is
// registered, and NextRecoveryTime stays 0.
StaminaRecoveryTimer::StaminaRecoveryTimer(int maxStamina, double firstRecoveryTime, int recoverySpeedSeconds,
                                           std::function<void(int)> recovered) {
  if (recoverySpeedSeconds <= 0) return;
  nextRecoveryTime_ = firstRecoveryTime;
  ticks_ = APIClock::RegisterTickEvent([=, this, interval = recoverySpeedSeconds * 1000.0](double now) {
    if (now < nextRecoveryTime_) return;
    // Several points may fall due between two ticks. With an interval of 60000, a next time of
    // 100000 and now at 230000, floor(2.17) + 1 gives 3 points, and the next time becomes 280000.
    // The cap at maxStamina also keeps the number small enough for the cast to int.
    const double points = std::min<double>(std::floor((now - nextRecoveryTime_) / interval) + 1, maxStamina);
    // Has to move on before the call, since OnStaminaRecovered reads it back and may destroy the
    // timer.
    nextRecoveryTime_ += points * interval;
    const auto tell = recovered;  // a copy, for it may destroy this timer
    if (points > 0) tell(static_cast<int>(points));
  });
}

UserManager& UserManager::Instance() {
  std::shared_ptr<UserManager>& manager = LoopState<CurrentUserState>().manager;
  if (!manager) {
    manager.reset(new UserManager);
    // Connect uses weak_from_this, which works only once a shared_ptr owns the manager, so this
    // can't be done in the constructor.
    manager->Connect();
  }
  return *manager;
}

// A reference taken from Instance earlier must not be used after this. The last two lines reset
// state that is kept outside the manager.
void UserManager::Clear() {
  LoopState<CurrentUserState>().manager.reset();
  LocalNotificationHelper::Known() = {};
  FirstPlayHelper::SetStatus(FirstPlayStatus::UNKNOWN);
}

void UserManager::Connect() {
  const auto follow = [this](APIEvent event, auto handler) {
    subscriptions_.push_back(AppAPI::Subscribe(event, WhileAlive(handler)));
  };
  follow(APIEvent::FirstPlayStatusEvent, [this](const APIEventArgs& event) {
    ChangeUserFirstPlayStatus(static_cast<FirstPlayStatus>(event.FirstPlayStatus));
  });
  follow(APIEvent::SessionExpiredEvent, [this](const APIEventArgs& event) { Run(RetrieveNewSession(event.API)); });
  follow(APIEvent::SessionInvalidEvent, [](const APIEventArgs&) { SessionCache::Clear(); });
  follow(APIEvent::TembrilTokenExpiredEvent, [this](const APIEventArgs& event) { Run(ResendWithNewToken(event.API)); });
  follow(APIEvent::LiveStatusEvent, [this](const APIEventArgs& event) { OnLiveStatus(event.IsLiveMaintenance); });

  // These two ask for Instance at each call instead of capturing this, so they keep working with
  // the manager that follows a Clear.
  UserPrefs::SetOwnerSource([] { return UserPrefs::Owner{Instance().User().UserId, Instance().Session.UserId}; });
  CardSorter::SetFavoriteTest([](const MetaCardModel& card) { return Instance().User().Favorite.IsExist(card); });
}

void UserManager::Run(Task<> task) {
  // Finished tasks are swept out only here, when another one starts, which keeps the list from
  // growing.
  std::erase_if(tasks_, [](const Task<>& earlier) { return earlier.IsDone(); });
  tasks_.push_back(std::move(task));
}

// --- The session. Whoever holds one of these tasks may outlive the manager, so they look for it after each wait.

Task<> UserManager::InitWithSession(ImmutableSessionModel session) {
  const auto self = weak_from_this();
  co_await SetSessionAsync(std::move(session));
  if (self.expired()) co_return;
  // Has to compare before SetUserId stores the new id, or the two would be equal and a change of
  // player would go unnoticed.
  if (Session.UserId != UserPrefs::UserId()) PushMessages::TakePending();  // they were meant for another
  UserPrefs::SetUserId(Session.UserId);
  APICardCache::InitWithUserId(Session.UserId);
  UserCache::InitWithUserId(Session.UserId);
  StructureSetCache::Migrate();
  AprilFoolCache::Clear();
  SetDeckStore(nullptr);
}

// Keeps the session in memory and the saved one alike. Assigning Session directly would leave the
// old one in the cache.
void UserManager::SetSession(ImmutableSessionModel session) {
  Session = std::move(session);
  SessionCache::Save(Session);
}

Task<> UserManager::SetSessionAsync(ImmutableSessionModel session) {
  const auto self = weak_from_this();
  SetSession(std::move(session));
  if (!Session.TembrilPlayerTokenExpired) co_return;
  const bool isUpdated = co_await UpdateTembrilPlayerToken(false);
  // Starts from Session as it is after the wait, so a change made meanwhile is kept. After a
  // failure the token stays marked as expired.
  if (isUpdated && !self.expired()) SetSession(Session.WithTembrilPlayerTokenExpired(false));
}

Task<bool> UserManager::UpdateTembrilPlayerToken(bool retry) {
  const auto self = weak_from_this();
  for (int tries = 1; !self.expired(); ++tries) {
    // A renewal already under way is joined, not doubled; a new one starts only when there is none
    // or the last is done.
    if (!tokenUpdate_ || tokenUpdate_.IsDone()) tokenUpdate_ = UpdateToken();
    // The manager may be gone after this wait, so only locals are read until the loop looks at
    // self again.
    const bool isUpdated = co_await tokenUpdate_;
    if (isUpdated || !retry || tries == MOST_TRIES) co_return isUpdated;
    co_await Delay(RETRY_SECONDS);
  }
  co_return false;
}

Task<> UserManager::RetrieveNewSession(std::shared_ptr<AppAPI> retryAPI) {
  const auto self = weak_from_this();
  std::optional<ImmutableSessionModel> session;
  for (int tries = 1; !session; ++tries) {
    // Carries the error out of the catch block, because C++ allows no co_await inside a handler,
    // and the pause below needs one.
    std::optional<APIError> failure;
    try {
      session = co_await AskForRenewal();
    } catch (const APIErrorException& error) {
      failure = error.APIError;
    }
    if (self.expired()) co_return;
    if (!failure) break;
    if (IsDeviceRefused(failure->Status)) {
      SessionCache::Clear();  // or the next login would take it for a good one
      failure = APIError(APIStatus::ERRORS_SESSION_INVALID);
      // Further tries are skipped: the request fails at once, with ERRORS_SESSION_INVALID in place
      // of the server's own status.
      tries = MOST_TRIES;
    }
    if (tries == MOST_TRIES) {
      if (retryAPI) retryAPI->Fail(*failure);
      co_return;
    }
    co_await Delay(RETRY_SECONDS);
    if (self.expired()) co_return;
  }
  // SetSessionAsync could join tokenUpdate_, which can't end before this request is answered, so
  // both would wait forever.
  if (retryAPI && retryAPI->Request().Path() == Endpoints::UpdateTembrilTokenAPI("").Path()) {
    SetSession(std::move(*session));  // the renewal of the token waits for this very request
  } else {
    co_await SetSessionAsync(std::move(*session));
  }
  if (retryAPI && !self.expired()) retryAPI->SendWithNewSession(Session);
}

// With a valid session, the request goes out again once the token is renewed, or fails if the
// tries run out. Without one, it is only repeated as it is after a pause.
Task<> UserManager::ResendWithNewToken(std::shared_ptr<AppAPI> api) {
  if (HaveValidSession()) {
    const bool isUpdated = co_await UpdateTembrilPlayerToken(true);
    isUpdated ? api->SendWithNewSession(Session) : api->Fail(APIError(APIStatus::ERRORS_TEMBRILPLAYERTOKEN_EXPIRED));
  } else {
    co_await Delay(RETRY_SECONDS);
    api->Resend();
  }
}

void UserManager::OnLiveStatus(bool isLiveMaintenance) {
  // Reads the maintenance state and the server when it is called, so after the request below
  // listeners get the values of that moment.
  const auto tell = [this] { LiveStatusEvent.Raise({{}, AppAPI::IsLiveMaintenance(), Session.LiveServer}); };
  if (isLiveMaintenance) return tell();
  Endpoints::PvPBattleLiveAPI().Send(WhileAlive([this, tell](const JsonNode& data) {
    SetSession(Session.WithLiveServier(data["live_server"].Value()));
    tell();
  }));
}

void UserManager::ChangeOperatingPushEnabled(bool newValue) {
  SetSession(Session.WithOperatingPush(newValue));
}

// --- The whole record

void UserManager::RetrieveUserData(Done retrieveCallback, bool ignoreAppEvent) {
  // The count is noted before sending. If it was 7 and a change makes it 8 before the answer, the
  // answer is dropped and the record requested again. SetUser counts as a change too, so of two
  // overlapping requests the later answer is fetched anew.
  Endpoints::GetUserDataAPI(ignoreAppEvent)
      .Send(WhileAlive([=, this, known = changes_](const JsonNode& data) {
              if (changes_ != known) return RetrieveUserData(retrieveCallback, ignoreAppEvent);
              SetUser(LoginUserModel(data));
              if (retrieveCallback) retrieveCallback(std::nullopt);
            }),
            WhileAlive([this, retrieveCallback](const APIError& error) {
              RaiseFailure(error);
              if (retrieveCallback) retrieveCallback(error);
            }));
}

void UserManager::SetUser(LoginUserModel user) {
  const bool isSamePlayer = !user_.UserUqId.empty() && user.UserUqId == user_.UserUqId;
  // A reminder once set survives newer records of the same player that come without it.
  if (isSamePlayer && user_.RemindChangeDeviceLink) user.RemindChangeDeviceLink = true;
  user_ = std::move(user);
  FirstPlayHelper::SetStatus(user_.FirstPlayStatus);
  // Comes before the update is raised, so that listeners already find the new recovery time.
  CreateStaminaRecoveryTimer();
  RaiseUpdate({{}, !isSamePlayer});
}

void UserManager::ResetPosessions() {
  CardBoxPossession = game::CardBoxPossession();
  CardBank = CardBankModel();
}

void UserManager::SaveCache() {
  UserPrefs::Save();
  UserCache::Save();
  // Possessions are saved only for a known player and while they are not in doubt.
  if (user_.UserId == 0 || arePossessionsInDoubt_) return;
  const CardBoxSummary& cards = CardBoxPossession.Summary();
  // While a lesson's lent card is in the box neither cards nor bank are saved, or the next run
  // could load that card as his own.
  for (const char* lent : {TutorialPowerUpModel::TARGET_CARD_UQID, TutorialEvolutionModel::TARGET_CARD_UQID})
    if (cards.ContainsCardUqId(lent)) return;
  if (!cards.Empty()) UserDataInitializeCache::SaveSummary(user_.UserId, cards);
  UserDataInitializeCache::SaveCardBank(user_.UserId, CardBank);
}

void UserManager::RaiseUpdate(UserDataUpdateEventArgs event) {
  // Counted before listeners run, so a RetrieveUserData started by one of them begins with the new
  // count. A failure changed nothing and isn't counted.
  if (!event.IsFailureAPI()) ++changes_;
  UpdateUserDataEvent.Raise(event);
}

void UserManager::RaiseFailure(const APIError& error) {
  RaiseUpdate({{error}});
}

double UserManager::NextStaminaRecoveryTime() const {
  return staminaTimer_ ? staminaTimer_->NextRecoveryTime() : 0;
}

void UserManager::ChangeStamina(int newStamina) {
  user_.CurrentStamina = newStamina;
  RaiseUpdate();
  // The new value may reach or leave the maximum, so the timer has to be dropped or built again.
  CreateStaminaRecoveryTimer();
}

void UserManager::DestroyStaminaRecoveryTimer() {
  staminaTimer_.reset();
}

void UserManager::CreateStaminaRecoveryTimer() {
  DestroyStaminaRecoveryTimer();
  if (user_.IsMaxStamina()) return;
  // The bare this is enough, for the manager owns the timer.
  staminaTimer_ = std::make_unique<StaminaRecoveryTimer>(user_.MaxStamina, user_.FirstRecoveryTime, user_.RecoverySpeed,
                                                         [this](int points) { OnStaminaRecovered(points); });
}

void UserManager::OnStaminaRecovered(int points) {
  // With 48 of 50 and 5 points, the sum of 53 is cut to 50.
  user_.CurrentStamina = std::min(SaturatedSum(user_.CurrentStamina, points), user_.MaxStamina);
  user_.FirstRecoveryTime = NextStaminaRecoveryTime();  // or the next timer would count the same points again
  // Has to follow the line above, because without a timer NextStaminaRecoveryTime gives 0. This
  // runs inside the timer's own call.
  if (user_.IsMaxStamina()) DestroyStaminaRecoveryTimer();
  UpdateUserDataEvent.Raise({});  // any record tells as much: it is no change that makes another one too old
}

// Each of the three steps sets its flag only after it has succeeded; an exception leaves it unset,
// so the next call skips what is done and repeats the rest.
Task<> UserDataInitializeService::Initialize(bool useCache) {
  if (!isUserRetrieved_) {
    UserManager::Instance().ResetPosessions();
    const CompletionSource<> retrieved;
    UserManager::Instance().RetrieveUserData([retrieved](const std::optional<APIError>& error) {
      if (error) retrieved.SetError(std::make_exception_ptr(APIErrorException(*error)));
      retrieved.SetResult();
    });
    co_await retrieved.GetTask();
    isUserRetrieved_ = true;
  }
  const std::uint64_t userId = UserManager::Instance().User().UserId;
  if (!isSummaryRetrieved_) {
    CardBoxSummary summary = useCache ? UserDataInitializeCache::Summary(userId) : CardBoxSummary();
    // Empty means that the cache was not wanted or held nothing, and sends the request to the
    // server.
    if (summary.Empty()) {
      summary = co_await CardBoxAPIRepository::Summary();
    }
    // Instance is asked again after the wait, since a Clear may have replaced the manager.
    UserManager::Instance().CardBoxPossession = CardBoxPossession(std::move(summary));
    isSummaryRetrieved_ = true;
  }
  if (!isCardBankRetrieved_) {
    CardBankModel bank = useCache ? UserDataInitializeCache::CardBank(userId) : CardBankModel();
    // A bank that is really empty looks the same as a missing one, so it is fetched each time.
    if (bank.Empty()) {
      bank = co_await CardBankAPIRepository::GetList();
    }
    UserManager::Instance().CardBank = std::move(bank);
    isCardBankRetrieved_ = true;
  }
}

}  // namespace game
