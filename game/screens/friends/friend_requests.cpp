// Those who have asked the player to be their friend. He agrees or declines.
#include "game/definitions/app/screens/friends.h"
#include "game/screens/friends/friend_tables.h"
#include "game/services/app/application_lock.h"
#include "game/services/data/friend_repository.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/api_clock.h"
#include "game/services/server/endpoints.h"
#include "game/ui/alerts/alerts_factory.h"
#include "game/ui/alerts/profile_alerts.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/notices.h"
#include "game/ui/frame/table_screen.h"
#include "game/ui/menus/result_messages_controller.h"

namespace game {
namespace {

// Shows the requests in sections by the last time of play. Every delegate of the table reads
// users_, so a change means altering users_ and building the table anew. Agree and Decline both
// run through Answer: success removes the one request locally, while failure has friends and
// requests read again.
class FriendRequestListViewController : public TableViewController {
 public:
  explicit FriendRequestListViewController(DisplayObjectContainer& container)
      : TableViewController(container, Content::FRIEND_REQUEST_LIST, "戦友承認") {}

 private:
  Task<> Enter() override {
    co_await LoadSwfBundles(USER_CELL_ARTWORK);
    co_await Retrieve();
  }

  Task<> Retrieve() {
    const InputLock lock;
    // The list lies under a key of its own in the answer, which is why a reader is passed along.
    const auto read = [](const JsonNode& data) { return FriendListModel(data["request"]); };
    const FriendListModel requests = co_await Endpoints::FriendRequestListAPI().SendAsync(read);
    // The time is taken once for the whole list, so all players are sorted into sections from the
    // same moment.
    users_.emplace(requests.Friends, APIClock::Now());
    AddTable();
  }

  // Called after each reading and each removal. users_ must be filled by then, as the delegates
  // use the optional without asking whether it holds a value.
  void AddTable() {
    const auto table = FriendTables::CreateTable(LayoutUtils::RECT_EXCLUDE_TAB_NAV_BAR, "EmptyFriendRequest");
    table->DelegateNumOfSections = [this] { return users_->TotalSectionCount(); };
    table->DelegateNumOfCellsInSection = [this](int section) { return users_->GetUsersCount(section); };
    table->DelegateSectionTitleHeight = [](int) { return SectionTitleView::HEIGHT; };
    table->DelegateSectionTitle = [this](int section) {
      return FriendTables::CreateTitle(users_->GetLastPlayTitle(section));
    };
    table->DelegateCellSize = [](IndexPath) { return Vector2{FriendTables::CELL_WIDTH, FriendTables::CELL_HEIGHT}; };
    table->DelegateCell = [this](IndexPath path) {
      auto cell = table_->ReuseCell<FriendRequestCell>();
      if (!cell) cell = CreateCell();
      // Section and index have to be set before UserOf, which finds the player by them; a reused
      // cell still carries its former place.
      cell->Section = path.Section;
      cell->Index = path.Index;
      cell->Update(*UserOf(*cell), true);
      return cell;
    };
    ShowTable(table);
  }

  std::shared_ptr<FriendRequestCell> CreateCell() {
    return std::make_shared<FriendRequestCell>(
        UserCellCallbacks{.playerDetail = [this](AbstractCell& cell) { ShowPlayer(*UserOf(cell)); },
                          .helperCard = FriendTables::ShowHelperCard},
        [this](AbstractCell& cell, bool isAgreed) { Answer(isAgreed ? Agree(UserOf(cell)) : Decline(UserOf(cell))); });
  }

  // Returns shared ownership, so Agree and Decline keep their player through their waits, even if
  // the table is filled anew meanwhile.
  std::shared_ptr<FriendModel> UserOf(const AbstractCell& cell) const {
    return users_->GetUser(cell.Section, cell.Index);
  }

  static void ShowPlayer(const FriendModel& player) {
    // For a deleted player the alert takes the place of the profile.
    if (player.Deleted)
      AlertsFactory::CreateDeletedUser();
    else
      Flows::Start(PlayerInfoFlow{player.UserId, "sinnsei"});
  }

  void Remove(std::uint64_t userId) {
    users_->Remove(userId);
    // Taking out the last player of a section changes the number of sections too, so the table is
    // built again as a whole.
    AddTable();
  }

  // One that fails may have taken effect.
  void Answer(Task<> answer) {
    Run(ShowFailureOf(std::move(answer), WhileAlive([this] { Run(Refresh(), OnFailure::STAY); })), OnFailure::STAY);
  }
  Task<> Refresh() {
    const InputLock lock;
    const FriendListModel friends = co_await FriendRepository::GetFriends();
    // The lost answer may have made a friend after all. The count is put right first, because
    // Agree compares it with the maximum.
    UserManager::Instance().ChangeCurrentFriend(friends.Count());
    co_await Retrieve();
  }

  Task<> Agree(std::shared_ptr<FriendModel> player) {
    const LoginUserModel& me = UserManager::Instance().User();
    // Both cases are settled without a request. Having reached the maximum is enough: 50 friends
    // of 50 refuse another. A deleted player is named as the reason even when the list is full as
    // well.
    if (player->Deleted || me.CurrentFriend >= me.MaxFriend) {
      Alert& refusal = player->Deleted ? AlertsFactory::CreateDeletedUser() : AlertsFactory::CreateFriendAgreeMax();
      co_await refusal.WaitUntilSelected();
      co_return;
    }
    const auto read = [](const JsonNode& data) { return FriendAgreeResultModel(data, CurrentRewardReader()); };
    // The lock covers just the request; the messages below come after it.
    const FriendAgreeResultModel agreed =
        co_await UnderLock(Endpoints::FriendAgreeAPI(player->FriendRequestNo.value_or("")).SendAsync(read));
    UserManager::Instance().ChangeCurrentFriend(agreed.CurrentFriend.After);
    // Done before the messages appear, so the request is gone from the table however the player
    // leaves them.
    Remove(agreed.Friend.UserId);
    const std::optional<ResultMessageCallbackInfo> chosen = co_await ResultMessagesController::Present(agreed.Message);
    // Closing without a choice, or choosing something that has no link, leaves the player on this
    // screen.
    if (chosen && !chosen->Link.empty()) MainSceneHelper::NavigateByLink(chosen->Link);
  }

  Task<> Decline(std::shared_ptr<FriendModel> player) {
    // Unlike in Agree, the lock lasts to the end and includes the closing alert.
    const InputLock lock;
    const FriendModel declined =
        co_await Endpoints::FriendDisagreeAPI(player->FriendRequestNo.value_or("")).SendAsync<FriendModel>();
    Remove(declined.UserId);
    co_await AlertsFactory::CreateFriendDisagreeResult(declined.Username).WaitUntilSelected();
  }

  std::optional<UsersLastPlayTimeSectionTable<FriendModel>> users_;
};

}  // namespace

ScreenPtr MakeFriendRequestList(DisplayObjectContainer& container) {
  return std::make_shared<FriendRequestListViewController>(container);
}

}  // namespace game
