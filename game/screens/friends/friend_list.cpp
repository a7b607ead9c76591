// The player's friends. He finds one by name, order or protection, and protects or leaves him.
#include "engine/run/loop_state.h"
#include "game/base/view/layout_utils.h"
#include "game/definitions/app/screens/friends.h"
#include "game/screens/friends/friend_tables.h"
#include "game/screens/friends/friends.h"
#include "game/services/app/application_lock.h"
#include "game/services/data/friend_repository.h"
#include "game/services/data/user_manager.h"
#include "game/ui/alerts/alerts_factory.h"
#include "game/ui/alerts/profile_alerts.h"
#include "game/ui/frame/notices.h"

namespace game {
namespace {

constexpr float CELL_HEIGHT_WITH_DATE = 545;

// Kept outside the controller, which only hands out a reference to it, so the order does not
// depend on the life of one screen.
struct LastChoice {
  FriendSort sort = FriendSort::LAST_PLAY_TIME_NEW;
};

// Supplies its base class with the list, the cells and their sizes, and carries out what the
// buttons of a cell ask for. Removal and protection both pass through Change, so that a failure of
// either leads to a fresh reading of the list.
class FriendListViewController : public AbstractFriendListViewController {
 public:
  explicit FriendListViewController(DisplayObjectContainer& container)
      : AbstractFriendListViewController(container, Content::FRIEND_LIST, "戦友 一覧",
                                         {.PreferredNavigationBarShadowHidden = true}) {}

 private:
  OnFailure WhenEnterFails() const override { return OnFailure::STAY; }

  Task<> Enter() override {
    co_await LoadSwfBundles(LinkageSWF::CARD_BOX, LinkageSWF::FRIEND, LinkageSWF::TAG_CELL);
    const FriendList friends = co_await Retrieve();
    ShowFriends(friends);
  }

  // Serves both the first display and every refresh. Besides returning the friends it sets the
  // user's own count of them, so that the two agree after each reading.
  static Task<FriendList> Retrieve() {
    const InputLock lock;
    FriendListModel list = co_await FriendRepository::GetFriends();
    list.ChangeIsFriend(true);
    UserManager::Instance().ChangeCurrentFriend(list.Count());
    co_return list.Friends;
  }

  FriendSort& Sort() const override { return LoopState<LastChoice>().sort; }
  Rectangle GetListRect() const override { return LayoutUtils::RECT_EXCLUDE_TAB_NAV_BAR; }
  float GetCellHeight(bool hasDate) const override {
    return hasDate ? CELL_HEIGHT_WITH_DATE : FriendTables::CELL_HEIGHT;
  }

  std::shared_ptr<AbstractCell> CreateCell() override {
    // Selecting a cell here means parting from that friend. Each callback looks the friend up at
    // the tap, because a cell is updated to show different friends in turn.
    return std::make_shared<FriendCell>(
        UserCellCallbacks{.select = [this](AbstractCell& cell) { Change(Remove(FriendOf(cell))); },
                          .playerDetail =
                              [this](AbstractCell& cell) {
                                Flows::Start(PlayerInfoFlow{FriendOf(cell)->UserId, "itirann"});
                              },
                          .helperCard = FriendTables::ShowHelperCard},
        [this](AbstractCell& cell) { Change(ToggleProtection(FriendOf(cell))); });
  }
  void UpdateCell(AbstractCell& cell, const Friend& player, const std::string& date) override {
    // The cast to a reference would throw for another type of cell; CreateCell makes only this
    // one.
    dynamic_cast<FriendCell&>(cell).Update(*player, true, player->IsProtect, date);
  }
  void UpdateProtect(AbstractCell& cell, bool isProtected) override {
    dynamic_cast<FriendCell&>(cell).UpdateProtect(isProtected);
  }

  // One that fails may have taken effect, and friends leave by themselves.
  void Change(Task<> change) {
    // The refresh gets a Run of its own, so a failure in it is dealt with separately from that of
    // the change.
    Run(ShowFailureOf(std::move(change), WhileAlive([this] { Run(Refresh(), OnFailure::STAY); })), OnFailure::STAY);
  }
  Task<> Refresh() {
    const FriendList friends = co_await Retrieve();
    // The whole content is replaced rather than merged, so friends who have left disappear as
    // well.
    friends_.emplace(friends);
    UpdateDisplay(false, true);
  }

  Task<> Remove(Friend player) {
    // Refused before the question is put and without a request to the server; protection has to be
    // lifted first.
    if (player->IsProtect) {
      co_await Tell(std::nullopt, "保護されているため戦友解除することができません。\n先に保護を解除してください。");
      co_return;
    }
    if (const int answer = co_await AlertsFactory::CreateFriendDelete().WaitUntilSelected();
        answer != AlertIndex::POSITIVE)
      co_return;
    // Taken only once the player has agreed, and held until the end, through the request and the
    // alert that follows.
    const InputLock lock;
    const FriendDeleteResultModel removed = co_await FriendRepository::DeleteFriend(player->UserId);
    co_await AlertsFactory::CreateFriendDeleteResult(player->Username).WaitUntilSelected();
    // The new count is the one in the server's answer, not the old one less one.
    UserManager::Instance().ChangeCurrentFriend(removed.Result.After);
    // Success needs no second reading: the friend is taken out of the list at hand.
    friends_->Delete(player->UserId);
    UpdateDisplay(false, false);
  }
};

}  // namespace

ScreenPtr MakeFriendList(DisplayObjectContainer& container) {
  return std::make_shared<FriendListViewController>(container);
}

}  // namespace game
