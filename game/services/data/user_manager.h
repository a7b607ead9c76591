// The player who is logged in: his session, his record, his cards and decks. Screens read here; they never write a
// record themselves.
//
//   UserManager& users = UserManager::Instance();
//   subscription_ = users.UpdateUserDataEvent.Subscribe([this](const UserDataUpdateEventArgs&) { ShowGold(); });
//
// What he is given or pays reaches him by one way: an answer of the server tells all of it at its top, whatever its
// other members are about, and TakeOver reads it there. SendPaying (paying.h) and the battles call that for each of
// their answers, before anybody else reads it.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/run/task.h"
#include "game/base/signal_of.h"
#include "game/definitions/app/session.h"
#include "game/models/cards/card_bank.h"
#include "game/models/cards/card_possession.h"
#include "game/models/profile/login_user.h"
#include "game/services/server/api_error.h"

namespace game {

class AppAPI;
class DeckStore;
class ResultMessageListModel;
enum class VCItemId;
struct APIEventArgs;
struct DeckStoreRequestContext;
struct EvolutionResultModel;
struct ImmutablePurchaseSyncModel;
struct ImmutableVCResultModel;
struct PowerUpResultModel;

RewardReader CurrentRewardReader();  // what the records of rewards need: the master, and the server's time

struct AppEventArgs {
  std::optional<game::APIError> APIError;  // of the request that was to bring the change

  bool IsFailureAPI() const { return APIError && APIError->IsError(); }
  bool IsSucceedAPI() const { return !IsFailureAPI(); }
};
struct UserDataUpdateEventArgs : AppEventArgs {
  bool IsFirstRetrieved = false;                                 // another player than before
  const ImmutablePurchaseSyncModel* PurchaseSyncData = nullptr;  // after a purchase
};
struct ChangeTutorialStatusEventArgs : AppEventArgs {
  std::string TutorialStatus;
};
struct ChangeFirstPlayStatusEventArgs : AppEventArgs {
  game::FirstPlayStatus FirstPlayStatus = game::FirstPlayStatus::UNKNOWN;
};
struct LiveStatusEventArgs : AppEventArgs {
  bool IsLiveMaintenance = false;
  std::string LiveServer;
};
struct DeckStoreUpdateEventArgs : AppEventArgs {
  std::shared_ptr<game::DeckStore> DeckStore;
};

struct ImmutableTutorialProgressModel {
  std::optional<std::string> TutorialStatus;
  ImmutableDistRewardsModel DistRewards;  // for having come so far; they are his already

  explicit ImmutableTutorialProgressModel(const JsonNode& node);
};

// Tells how many points of stamina have come back, at the ticks of the server's clock, until it is destroyed.
class StaminaRecoveryTimer {
 public:
  StaminaRecoveryTimer(int maxStamina, double firstRecoveryTime, int recoverySpeedSeconds,
                       std::function<void(int points)> recovered);
  StaminaRecoveryTimer(const StaminaRecoveryTimer&) = delete;

  double NextRecoveryTime() const { return nextRecoveryTime_; }

 private:
  double nextRecoveryTime_ = 0;
  Subscription ticks_;
};

class UserManager : public std::enable_shared_from_this<UserManager> {
 public:
  using Failure = std::function<void(const APIError&)>;
  using Done = std::function<void(const std::optional<APIError>& error)>;

  // Before a login everything is empty, but there.
  static UserManager& Instance();
  static void Clear();  // the next Instance is a new one; what the old one has under way ends in silence

  SignalOf<const UserDataUpdateEventArgs&> UpdateUserDataEvent;
  SignalOf<const DeckStoreUpdateEventArgs&> UpdateDeckStoreEvent;
  SignalOf<const ChangeTutorialStatusEventArgs&> ChangeTutorialStatusEvent;
  SignalOf<const ChangeFirstPlayStatusEventArgs&> ChangeFirstPlayStatusEvent;
  SignalOf<const LiveStatusEventArgs&> LiveStatusEvent;

  ImmutableSessionModel Session;
  game::CardBoxPossession CardBoxPossession;
  CardBankModel CardBank;
  const LoginUserModel& User() const { return user_; }
  const std::shared_ptr<DeckStore>& LastDeckStore() const { return lastDeckStore_; }  // null until the first refresh

  // --- The session. An expired one is renewed in the background, and the request that met it is sent again

  bool HaveValidSession() const { return !Session.Session.empty(); }
  Task<> InitWithSession(ImmutableSessionModel session);  // at the login
  void SetSession(ImmutableSessionModel session);
  Task<> SetSessionAsync(ImmutableSessionModel session);  // also renews the platform's token, if that is due
  Task<bool> UpdateTembrilPlayerToken(bool retry);
  Task<> RetrieveNewSession(std::shared_ptr<AppAPI> retryAPI = nullptr);  // gives up after half a minute
  void ChangeOperatingPushEnabled(bool newValue);

  // --- The whole record

  // Asks once more when he has changed in the meantime: the answer may be older than that.
  void RetrieveUserData(Done retrieveCallback = nullptr, bool ignoreAppEvent = false);
  void SetUser(LoginUserModel user);  // what that has brought
  void ResetPosessions();
  void SaveCache();  // when the program goes to the background

  double NextStaminaRecoveryTime() const;  // 0 when none comes
  void ChangeStamina(int newStamina);
  void CreateStaminaRecoveryTimer();
  void DestroyStaminaRecoveryTimer();

  // --- Cards and decks

  // Whatever goes wrong is an APIErrorException, and leaves the last store in use.
  Task<std::shared_ptr<DeckStore>> RefreshDeckStoreAsync(DeckStoreRequestContext context);
  void RefreshDeckStore(const DeckStoreRequestContext& context, std::function<void(std::shared_ptr<DeckStore>)> success,
                        Failure failure);

  // After a request that may have changed the cards without our hearing of it. The next refresh of the store fetches
  // the player's record, his summary, his bank and his box anew.
  void DoubtPossessions();
  bool ArePossessionsInDoubt() const { return arePossessionsInDoubt_; }

  void AddNewCards(const MetaCards& cards);
  void AddToSummary(const MetaCards& cards);
  void RemoveCards(const MetaCards& cards);
  void RemoveFromSummary(const MetaCards& cards);
  void RemoveFromHelpers(const std::vector<std::string>& uqIds);
  void ReplaceCard(const MetaCard& card);     // it has grown
  void UpdateUserCard(const MetaCard& card);  // among the helpers and the favourites
  void UpdateCardProtected(const MetaCard& card);
  void ReadCard(const MetaCardModel& card);  // it is no longer new
  void ChangeHelper(const MetaCard& card);
  void ChangeFavorites(const MetaCards& cards);

  void UpdatePowerUpResult(const PowerUpResultModel& result, const MetaCards& materials);
  void UpdateEvolutionResult(const EvolutionResultModel& result, const MetaCards& materials);
  // The cards that a lesson lends, and takes back.
  void InjectTutorialPowerUpData(std::int64_t needGold, const MetaCard& target, const MetaCard& material, bool isAdd);
  void InjectTutorialEvolutionData(const MetaCard& card, bool isAdd);

  // --- What the server has answered

  void TakeOver(const JsonNode& answer);  // all that it says that he was given or has paid
  void MergeResultMessageList(const ResultMessageListModel& list);
  void SyncPurchaseResult(const ImmutablePurchaseSyncModel& syncData);
  void ChangeVC(int vc);
  void ChangeCupTitleId(CupTitleId newId);
  void ChangeClassMatchStatus(LoginUserClassMatchStatus newStatus);
  void ChangeCurrentFriend(int currentFriend);
  void ChangeProfileCard(std::shared_ptr<const ProfileCard> profileCard);
  void ChangeTags(std::shared_ptr<const TagDetailModel> tag1, std::shared_ptr<const TagDetailModel> tag2);
  void ChangeDisplayTitle(ImmutableDisplayTitles displayTitles);
  void ChangeTutorialStatus(const std::optional<std::string>& newTutorialStatus);
  void ChangeUserFirstPlayStatus(FirstPlayStatus status);
  void ReadRemindChangeDeviceLink();
  void ChangeTrainingBattlePush(bool enabled) { user_.TrainingBattlePush = enabled, ++changes_; }
  void ChangeCustomBattleInvitePush(bool enabled) { user_.CustomBattleInvitePush = enabled, ++changes_; }
  void ChangeShowLike(bool enabled) { user_.IsShowLike = enabled, ++changes_; }
  void ChangePowerUpSuccess(bool enabled) { user_.IsPowerUpSuccessEnabled = enabled, ++changes_; }

  // --- What asks the server itself

  // One of the two is null.
  void UseVCItem(VCItemId itemId, std::function<void(const ImmutableVCResultModel*, const APIError*)> callback);
  // The outcome of these two comes as an UpdateUserDataEvent, too.
  void ChangeUsername(const std::string& newName, Done done = nullptr);
  void ChangeUserComment(const std::string& newComment, Done done = nullptr);
  void ReadNews();
  void ReadCorvaneChannel();
  void ProgressTutorialStatus(int id, int value,
                              std::function<void(const ImmutableTutorialProgressModel&)> success = nullptr,
                              Failure failure = nullptr);

 private:
  UserManager() = default;
  void Connect();
  void Run(Task<> task);  // for as long as this manager is the current one

  // A callback for a request: it is dropped when this manager is.
  template <class Handler>
  auto WhileAlive(Handler handler) {
    return [manager = weak_from_this(), handler = std::move(handler)](const auto& argument) {
      if (const auto alive = manager.lock()) handler(argument);
    };
  }

  Task<> ResendWithNewToken(std::shared_ptr<AppAPI> api);
  void OnLiveStatus(bool isLiveMaintenance);
  void OnStaminaRecovered(int points);
  void RaiseUpdate(UserDataUpdateEventArgs event = {});
  void RaiseFailure(const APIError& error);
  void RaiseTutorialStatus();

  Task<> RetrievePossessions();
  void SetDeckStore(std::shared_ptr<DeckStore> store);
  void MergeDistRewards(const ImmutableDistRewardsModel& rewards);
  void MergeCardBank(const std::vector<CardBankCardModel>& entries);
  void OnPossessionChanged();
  void DropSavedPossessions() const;

  LoginUserModel user_;
  int changes_ = 0;  // of his record
  std::shared_ptr<DeckStore> lastDeckStore_;
  bool arePossessionsInDoubt_ = false;
  std::unique_ptr<StaminaRecoveryTimer> staminaTimer_;
  std::vector<Subscription> subscriptions_;
  std::vector<Task<>> tasks_;
  Task<bool> tokenUpdate_;  // all who need one at the same time wait for this
};

// Fetches what the main scene needs of a player who has just logged in. After a failure the same one goes on where it
// stopped.
class UserDataInitializeService {
 public:
  // `useCache`: his cards may be taken from the files of the last run. Fails with an APIErrorException.
  Task<> Initialize(bool useCache);

 private:
  bool isUserRetrieved_ = false, isSummaryRetrieved_ = false, isCardBankRetrieved_ = false;
};

}  // namespace game
