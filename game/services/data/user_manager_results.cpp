// Writes what the server has answered into the player's record.
#include "game/base/text/html_utils.h"
#include "game/definitions/app/json_lists.h"
#include "game/definitions/rewards/result_messages.h"
#include "game/models/shop/purchase_results.h"
#include "game/services/app/first_play_helper.h"
#include "game/services/data/local_notifications.h"
#include "game/services/data/paying.h"
#include "game/services/data/read_caches.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/api_cache.h"
#include "game/services/server/api_clock.h"
#include "game/services/server/endpoints.h"

namespace game {
namespace {

// An amount that was not sent stays as it is. `After` is the new total, not a difference: gold of
// 100 with an After of 250 becomes 250, not 350, and taking the same answer twice does no harm.
template <class Amount, class Change>
void Take(Amount& amount, const std::optional<Change>& change) {
  if (change) amount = static_cast<Amount>(change->After);
}

// The first two terms of the royal battle gave no grades.
bool IsGradeEnabled(const JsonNode& royalBattleResult) {
  const std::string_view termId = royalBattleResult["term_id"].Value();
  return termId != "rb202211" && termId != "rbt202211";
}

// The digits after an answer about one of them. When they have changed since it was asked for, only that one is taken:
// the answer may be older than the others.
std::string TutorialDigits(std::string present, const std::string& asked, const std::string& answered, int id) {
  // Ids count from 1, so id 3 is the digit at place 2. An id of 0 wraps round to a huge place and,
  // like any place beyond the answer, takes the answer whole.
  const auto place = static_cast<std::size_t>(id) - 1;
  if (present == asked || place >= answered.size()) return answered;
  // Padded with zeros so that the place exists. With "000" asked, "010" present and "001" answered
  // for id 3, the result is "011": the second digit, set in the meantime, survives.
  present.resize(std::max(present.size(), answered.size()), '0');
  present[place] = answered[place];
  return present;
}

}  // namespace

ImmutableTutorialProgressModel::ImmutableTutorialProgressModel(const JsonNode& node)
    : TutorialStatus(TextIfSent(node["tutorial_status"])), DistRewards(node, CurrentRewardReader()) {}

// MaxBoxSlot is tested by itself, so that an answer with nothing but a new limit is merged too.
// The check for room runs even without rewards, and one full count is enough: with 99 normal
// cards, 40 reinforce cards and a limit of 99, the top info is dropped.
void UserManager::TakeOver(const JsonNode& answer) {
  const ImmutableDistRewardsModel rewards(answer, CurrentRewardReader());
  if (!rewards.IsEmpty() || rewards.MaxBoxSlot) {
    MergeDistRewards(rewards);
    RaiseUpdate();
  }
  // An answer does not tell of a card that has no room: it lies in the gift box, and the home says so.
  if (std::max(user_.CurrentNormalCard, user_.CurrentReinforceCard) >= user_.MaxBoxSlot)
    APICacheTable::Unset(APICacheKeys::TOP_INFO);
}

// Raises no update for the amounts it takes; TakeOver and SyncPurchaseResult do so once the whole
// answer has been merged.
void UserManager::MergeDistRewards(const ImmutableDistRewardsModel& rewards) {
  Take(user_.Gold, rewards.Gold);
  Take(user_.VC, rewards.VC);
  Take(user_.ReverseCoin, rewards.ReverseCoin);
  Take(user_.BattleCoin, rewards.BattleCoin);
  Take(user_.SkinCoin, rewards.SkinCoin);
  Take(user_.RoyalMedal1, rewards.RoyalMedal1);
  Take(user_.RoyalMedal2, rewards.RoyalMedal2);
  Take(user_.RoyalMedal3, rewards.RoyalMedal3);
  Take(user_.CurrentNormalCard, rewards.CurrentNormalCard);
  Take(user_.CurrentReinforceCard, rewards.CurrentReinforceCard);
  Take(user_.MaxBoxSlot, rewards.MaxBoxSlot);
  // The card counts above are the server's totals already. AddNewCards changes the summary and the
  // last store but not those counts, so no card is counted twice.
  AddNewCards(rewards.Cards);
  MergeCardBank(rewards.CardBankCards);
  if (!rewards.GachaTickets.empty())
    GachaTicketCache::UpdateCachedGachaTicketList(APIClock::Now(), rewards.GachaTickets);

  // What the record does not hold, screens must ask for again. The home counts missions, and this may have reached one.
  APICacheTable::Unset(APICacheKeys::TOP_INFO);
  if (!rewards.EventCoin.empty() || !rewards.GachaTickets.empty()) APICacheTable::Unset(APICacheKeys::GACHA_LIST);
  if (!rewards.EvoItems.empty()) APICacheTable::Unset(APICacheKeys::CAN_EVOLUTION);
  if (!rewards.Tags.empty()) {
    APICacheTable::Unset(APICacheKeys::VS_CPU);
    APICacheTable::Unset(APICacheKeys::VS_PLAYER);
  }
}

// A result that was not sent leaves its field alone, while one with an unreadable id sets UNKNOWN.
// The update is raised even if the list holds nothing.
void UserManager::MergeResultMessageList(const ResultMessageListModel& list) {
  if (list.CupResult) user_.CupTitleId = AppModel::ParseEnum(list.CupResult, "cup_title_id", CupTitleId::UNKNOWN);
  if (list.SkarvelResult)
    user_.SkarvelTitleId = AppModel::ParseEnum(list.SkarvelResult, "skarvel_title_id", SkarvelTitleId::UNKNOWN);
  if (list.GloryModeResult)
    user_.GloryModeRankId = AppModel::ParseEnum(list.GloryModeResult, "glory_mode_rank_id", GloryModeRankId::UNKNOWN);
  // In a term without grades the earlier grade is kept, instead of being overwritten by what such
  // a result holds.
  if (list.RoyalBattleResult && IsGradeEnabled(list.RoyalBattleResult)) {
    user_.RoyalBattleGradeId = AppModel::ParseEnum(list.RoyalBattleResult, "grade_id", RoyalBattleGrade::UNKNOWN);
  }
  // Here a missing value is not kept but becomes 0. The new class match status is read from the
  // same node as the stamina.
  if (const JsonNode& season = list.ClassMatchLastSeasonResult) {
    user_.CurrentStamina = AppModel::ParseJSONValue(season, "curr_stamina", 0);
    user_.MaxStamina = AppModel::ParseJSONValue(season, "max_stamina", 0);
    user_.RecoverySpeed = AppModel::ParseJSONValue(season, "recovery_speed", 0);
    user_.FirstRecoveryTime = AppModel::ParseJSONValue(season, "first_recovery_time", 0.0);
    user_.ChangeClassMatchStatus(LoginUserClassMatchStatus(season));
    LocalNotificationHelper::Known().ClassMatchStockRewardCount = 0;
  }
  RaiseUpdate();
}

// VC is set first, so a VC total among the rewards has the last word. Listeners for the tutorial
// status run before the rewards are merged.
void UserManager::SyncPurchaseResult(const ImmutablePurchaseSyncModel& syncData) {
  user_.VC = syncData.VC;
  if (syncData.TutorialStatus) {
    user_.TutorialStatus = *syncData.TutorialStatus;
    RaiseTutorialStatus();
  }
  MergeDistRewards(syncData.DistRewards);
  // The event carries the address of the caller's object. A listener that needs it after the call
  // must copy it.
  RaiseUpdate({{}, false, &syncData});
}

void UserManager::ChangeVC(int vc) {
  // The exchange stores the new value and returns the old one, so setting the same amount twice
  // raises one update.
  if (std::exchange(user_.VC, vc) != vc) RaiseUpdate();
}

void UserManager::ChangeCupTitleId(CupTitleId newId) {
  if (std::exchange(user_.CupTitleId, newId) != newId) RaiseUpdate();
}

void UserManager::ChangeClassMatchStatus(LoginUserClassMatchStatus newStatus) {
  user_.ChangeClassMatchStatus(std::move(newStatus));
  RaiseUpdate();
}

void UserManager::ChangeCurrentFriend(int currentFriend) {
  user_.CurrentFriend = currentFriend;
  RaiseUpdate();
}

void UserManager::ChangeProfileCard(std::shared_ptr<const ProfileCard> profileCard) {
  if (!profileCard) return;
  user_.ProfileCard = std::move(profileCard);
  // No event is raised, but the count still has to move: a RetrievePossessions that is under way
  // then asks again, instead of putting an older profile card over this one.
  ++changes_;
}

void UserManager::ChangeTags(std::shared_ptr<const TagDetailModel> tag1, std::shared_ptr<const TagDetailModel> tag2) {
  user_.ChangeTags(std::move(tag1), std::move(tag2));
  RaiseUpdate();
}

void UserManager::ChangeDisplayTitle(ImmutableDisplayTitles displayTitles) {
  user_.DisplayTitles = std::move(displayTitles);
  RaiseUpdate();
}

void UserManager::ReadRemindChangeDeviceLink() {
  user_.RemindChangeDeviceLink = false;
  RaiseUpdate();
}

// Nullopt means that no status came, and then neither the cache nor the listeners are touched.
void UserManager::ChangeTutorialStatus(const std::optional<std::string>& newTutorialStatus) {
  if (!newTutorialStatus) return;
  user_.TutorialStatus = *newTutorialStatus;
  APICacheTable::Unset(APICacheKeys::TOP_INFO);
  RaiseTutorialStatus();
}

void UserManager::RaiseTutorialStatus() {
  // Counted before the listeners run, so that a user record requested earlier cannot bring back
  // the old digits.
  ++changes_;
  ChangeTutorialStatusEvent.Raise({{}, user_.TutorialStatus});
}

// The helper is told even if the status is the same; the event is raised only for a change.
void UserManager::ChangeUserFirstPlayStatus(FirstPlayStatus status) {
  FirstPlayHelper::SetStatus(status);
  if (std::exchange(user_.FirstPlayStatus, status) != status) ChangeFirstPlayStatusEvent.Raise({{}, status});
}

// --- What asks the server itself

void UserManager::UseVCItem(VCItemId itemId,
                            std::function<void(const ImmutableVCResultModel*, const APIError*)> callback) {
  // Holds the item id and the callback by value, because the answer comes after UseVCItem has
  // returned.
  const auto use = [this, itemId, callback](const JsonNode& data) {
    const ImmutableVCResultModel result(itemId, data);
    // Only an answer that carries stamina stops the recovery timer; for other items it runs on.
    if (result.Stamina) DestroyStaminaRecoveryTimer();
    Take(user_.CurrentStamina, result.Stamina);
    // The callback gets either a result or an error, the other pointer being null. The result
    // lives only as long as this handler, so the callback must not keep the pointer. It runs
    // before the update is raised.
    if (callback) callback(&result, nullptr);
    RaiseUpdate();
  };
  SendPaying(Endpoints::VCItemAPI(itemId), WhileAlive(use), WhileAlive([callback](const APIError& error) {
               if (callback) callback(nullptr, &error);
             }));
}

void UserManager::ChangeUsername(const std::string& newName, Done done) {
  const APIRequest request = Endpoints::ChangeNameAPI(newName);
  // The record takes the name as the request holds it, which need not be the text that was passed
  // in. It is copied into a string of its own, since the request is a local of this method.
  const std::string sent(request.Data()["user_name"].Value());
  SendPaying(request, WhileAlive([this, sent, done](const JsonNode&) {
               user_.Username = HtmlUtils::PlainName(sent);
               RaiseUpdate();
               if (done) done(std::nullopt);
             }),
             WhileAlive([this, done](const APIError& error) {
               // The name in the record is untouched at this point, for it is written only on
               // success. General listeners hear of the error before the caller does.
               RaiseFailure(error);
               if (done) done(error);
             }));
}

// Works like ChangeUsername, except that the record gets the comment as it was passed in, not as
// the request holds it.
void UserManager::ChangeUserComment(const std::string& newComment, Done done) {
  SendPaying(Endpoints::ChangeCommentAPI(newComment), WhileAlive([this, newComment, done](const JsonNode&) {
               user_.ChangeUserComment(newComment);
               RaiseUpdate();
               if (done) done(std::nullopt);
             }),
             WhileAlive([this, done](const APIError& error) {
               RaiseFailure(error);
               if (done) done(error);
             }));
}

void UserManager::ReadNews() {
  // The mark is cleared at once, without waiting for the server, so a second call finds it false
  // and sends nothing.
  if (!std::exchange(user_.Summary.NewsUpdate, false)) return;
  Endpoints::NewsCheckAPI().Send();
  RaiseUpdate();
}

void UserManager::ReadCorvaneChannel() {
  if (!std::exchange(user_.Summary.CorvaneChannelUpdate, false)) return;
  Endpoints::CorvaneCHCheckAPI().Send();
  RaiseUpdate();
}

void UserManager::ProgressTutorialStatus(int id, int value,
                                         std::function<void(const ImmutableTutorialProgressModel&)> success,
                                         Failure failure) {
  // `asked` keeps the digits as they were when the request left. TutorialDigits compares them with
  // the present ones to see whether another step was recorded in the meantime.
  Endpoints::TutorialProgressAPI(id, NumberText(value))
      .Send(WhileAlive([this, id, success, asked = user_.TutorialStatus](const JsonNode& data) {
              const ImmutableTutorialProgressModel progress(data);
              if (progress.TutorialStatus)
                user_.TutorialStatus = TutorialDigits(user_.TutorialStatus, asked, *progress.TutorialStatus, id);
              // The same answer may carry rewards. They are in the record before `success` runs,
              // and the tutorial event comes after both, even if the answer had no status.
              TakeOver(data);
              if (success) success(progress);
              RaiseTutorialStatus();
            }),
            WhileAlive([this, failure](const APIError& error) {
              if (failure) failure(error);
              // Listeners get the error with an empty status; the digits in the record stay as
              // they were.
              ChangeTutorialStatusEvent.Raise({{error}, ""});
            }));
}

}  // namespace game
