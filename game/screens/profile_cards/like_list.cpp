// The players who like the player's cards, with a way to befriend them.
#include "game/base/view/layout_utils.h"
#include "game/definitions/app/screens/profile.h"
#include "game/screens/profile_cards/card_screens.h"
#include "game/services/app/application_lock.h"
#include "game/services/data/friend_repository.h"
#include "game/services/data/profile_card_repository.h"
#include "game/services/data/read_caches.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/api_clock.h"
#include "game/ui/alerts/profile_alerts.h"
#include "game/ui/frame/notices.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/frame/table_screen.h"
#include "game/ui/menus/details.h"
#include "game/ui/players/user_cells.h"
#include "game/ui/widgets/lists/section_table_view.h"

namespace game {
namespace {

constexpr Vector2 LIKE_CELL{966, 504};
// Frames of the cell's button, named by what a tap will do: a friend is released, anyone else is
// applied to.
enum ButtonFrame { RELEASE = 1, APPLY = 2 };

// Enter fetches the likes, marks the new ones and builds the table over users_. The cells hold
// only an index into that list, and their taps go through ChangeFriendship to Apply or Release. A
// failed change enters the screen anew, so the list then comes from the server again.
class ProfileCardLikeReceiveListViewController : public TableViewController {
 public:
  explicit ProfileCardLikeReceiveListViewController(DisplayObjectContainer& container)
      : TableViewController(container, Content::PROFILE_CARD_LIKE_RECEIVE_LIST, "いいね！してくれたユーザー") {}

 private:
  Task<> Enter() override {
    Task<> loading = LoadSwfBundles(UserCellArtworkWith(LinkageSWF::PROFILE));
    const ProfileCardLikeReceiveList likes = co_await ProfileCardRepository::GetReceiveList();
    // The cells, the heading and the text for an empty list are made from these bundles, so the
    // table has to wait for them.
    co_await loading;
    users_ = likes.Users;
    // The marks are set before the time is saved in the next step. The other way round, every like
    // received up to now would already count as seen.
    for (const auto& user : users_) user->IsNew = ProfileCache::LikeReceive().IsNew(user->LikeReceiveTime);
    ProfileCache::LikeReceive().Save(APIClock::Now());
    AddTable();
  }

  void AddTable() {
    using namespace LayoutUtils;
    const auto table =
        std::make_shared<SectionTableView>(CalculateContentRect(NAV_BAR_H, TAB_BAR_H, true, true), 30, 30, 30);
    const auto symbol = [](const char* name) { return LinkageSWF::CreateMovieClip(LinkageSWF::PROFILE, name); };
    table->DelegateNumOfCellsInSection = [this](int) { return static_cast<int>(users_.size()); };
    table->DelegateCellSize = [](IndexPath) { return LIKE_CELL; };
    table->DelegateEmpty = [symbol] { return symbol("EmptyLikeReceiveText"); };
    table->DelegateCell = [this](IndexPath path) {
      // Goes through table_ and not the local `table`: a delegate that held the shared pointer
      // would keep its own table alive for good.
      auto cell = table_->ReuseCell<UserCell>();
      if (!cell) cell = std::make_shared<UserCell>(CellCallbacks());
      cell->Index = path.Index;
      cell->Update(At(path.Index), true);
      cell->UpdateButtonFrame(At(path.Index).IsFriend ? RELEASE : APPLY);
      return cell;
    };
    // The heading is for a list with likes; an empty one gets the text of DelegateEmpty instead.
    if (!users_.empty()) table->AddItemToTop(symbol("LikeReceiveText"), 46, 66, true);
    ShowTable(table);
    // table_ is the member of the base class, to be used only once ShowTable has taken the table
    // over.
    table_->SetScrollBarHidden(true);
  }

  const ProfileCardLikedUser& At(int index) const { return *users_.at(static_cast<std::size_t>(index)); }

  UserCellCallbacks CellCallbacks() {
    // One that fails may have taken effect.
    const auto refresh = WhileAlive([this] { EnterAnew(OnFailure::STAY); });
    return {.select =
                [this, refresh](AbstractCell& cell) {
                  Run(ShowFailureOf(ChangeFriendship(cell.Index), refresh), OnFailure::STAY);
                },
            .playerDetail =
                [this](AbstractCell& cell) {
                  // A deleted account gets a message in place of the player's details.
                  if (At(cell.Index).Deleted) return TellDeleted();
                  Flows::Start(PlayerInfoFlow{At(cell.Index).UserId, "profilecard"});
                },
            .helperCard = [](AbstractCell&, const MetaCard& card) { Flows::Start(OtherCardDetailFlow{card}); }};
  }

  static void TellDeleted() {
    Alert::Create(std::nullopt, "このアカウントは\n＜アカウント削除＞を行い\n削除されています。");
  }

  Task<> ChangeFriendship(int index) {
    // A copy of the pointer, not a reference into users_: the list may be replaced while the
    // coroutine waits for an answer.
    const auto user = users_.at(static_cast<std::size_t>(index));
    // Only applying to a deleted account is refused; a friend whose account is deleted can still
    // be released.
    if (!user->IsFriend && user->Deleted) co_return TellDeleted();
    Task<> changing = user->IsFriend ? Release(user) : Apply(user);
    co_await changing;
  }

  Task<> Apply(std::shared_ptr<ProfileCardLikedUser> user) {
    // Checked on the device first, so a player at his limit is told without a request.
    if (!UserManager::Instance().User().CanApplyFriend()) {
      AlertsFactory::CreateFriendApplyMax();
      co_return;
    }
    const InputLock lock;
    // IsFriend stays false, for applying does not make a friend yet; the button goes on offering
    // to apply.
    co_await FriendRepository::ApplyFriend(user->UserId);
    AlertsFactory::CreateFriendApplySuccess();
  }

  Task<> Release(std::shared_ptr<ProfileCardLikedUser> user) {
    if (const int answer = co_await AlertsFactory::CreateFriendDelete().WaitUntilSelected();
        answer != AlertIndex::POSITIVE)
      co_return;
    const InputLock lock;
    const FriendDeleteResultModel result = co_await FriendRepository::DeleteFriend(user->UserId);
    // The number of friends is taken from the server's answer, not counted down here.
    UserManager::Instance().ChangeCurrentFriend(result.Result.After);
    // The entry is shared with users_, so the update of the cells below finds the change and turns
    // the button to APPLY.
    user->IsFriend = false;
    co_await AlertsFactory::CreateFriendDeleteResult(user->Username).WaitUntilSelected();
    // Checked again because the coroutine has waited for the player in between.
    if (table_) table_->UpdateVisibleCells();
  }

  std::vector<std::shared_ptr<ProfileCardLikedUser>> users_;
};

}  // namespace

ScreenPtr MakeLikeReceiveList(DisplayObjectContainer& container) {
  return std::make_shared<ProfileCardLikeReceiveListViewController>(container);
}

}  // namespace game
