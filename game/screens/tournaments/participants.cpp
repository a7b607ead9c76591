// Who takes part in a tournament, or has reserved an announced one; and its ranking.
#include "game/base/view/layout_utils.h"
#include "game/definitions/app/screens/tournaments.h"
#include "game/screens/tournaments/tournament_cells.h"
#include "game/screens/tournaments/tournament_screens.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/api_clock.h"
#include "game/ui/frame/rebuilt_screen.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/menus/details.h"
#include "game/ui/players/player_lists.h"
#include "game/ui/players/ranking_cells.h"
#include "game/ui/players/user_cells.h"
#include "game/ui/widgets/lists/list_view.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

// Both screens below take their look from here, so their navigation bars stay alike.
ScreenLook LookOfBar() {
  return {.PreferredNavigationBarStyle = NavigationBarStyle::THICK_ORANGE,
          .PreferredNavigationBarTitleIcon = NavigationBarTitleIcon::CUSTOM_BATTLE};
}

// One list for two groups of players. isReservation_ is fixed when the screen is made and decides
// the content name, the title, the request, the header and the label of an empty list.
class CustomBattleMemberListViewController : public AbstractUserListViewController {
 public:
  CustomBattleMemberListViewController(DisplayObjectContainer& container, std::string customBattleId,
                                       bool isReservation)
      : AbstractUserListViewController(container,
                                       isReservation ? game::Content::CUSTOM_BATTLE_RESERVED_MEMBER_LIST
                                                     : game::Content::CUSTOM_BATTLE_MEMBER_LIST,
                                       isReservation ? "通知登録者一覧" : "参加者一覧", LookOfBar()),
        customBattleId_(std::move(customBattleId)),
        isReservation_(isReservation) {}

 private:
  Task<> Enter() override {
    // Artwork and members must both be there before AddListView, because the list then asks
    // GetListCount and GetUserData, which read members_ without a check.
    co_await LoadSwfBundles(UserCellArtworkWith(LinkageSWF::CUSTOM_BATTLE_DETAIL));
    // The conditional picks one of two function pointers, so both requests must keep the same
    // signature.
    const auto ask =
        isReservation_ ? CustomBattleAPIRepository::GetResevedMemberList : CustomBattleAPIRepository::GetMembers;
    members_ = co_await ask(customBattleId_);
    AddListView();
  }

  std::string GetContentKPIKey() const override { return "custommember"; }
  const UserModel& GetUserData(int index) const override { return members_->Item(index); }
  int GetListCount() const override { return members_->Count(); }
  std::shared_ptr<MovieClip> GetEmptyLabel() const override {
    // Only the reservation list brings a label of its own; for participants the base class gets
    // null.
    return isReservation_ ? DetailClip("EmptyReservationMember") : nullptr;
  }
  std::shared_ptr<DisplayObject> GetHeader() const override {
    return isReservation_ ? DetailClip("ReservationMemberText") : nullptr;
  }
  bool ScrollBarHidden() const override { return true; }

  const std::string customBattleId_;
  const bool isReservation_;
  // Empty until the answer has arrived in Enter. A later Enter asks again and replaces it.
  std::optional<UserListModel<UserModel>> members_;
};

// Asked for once: it stays as it was when the player opened it.
class CustomBattleRankingViewController : public RebuiltViewController {
 public:
  CustomBattleRankingViewController(DisplayObjectContainer& container, std::string customBattleId)
      : RebuiltViewController(container, game::Content::CUSTOM_BATTLE_RANKING, "ランキング", LookOfBar()),
        customBattleId_(std::move(customBattleId)) {}

 private:
  // Can run again when the screen is rebuilt. The artwork is asked for each time, the ranking only
  // while rows_ has no value.
  Task<> Enter() override {
    co_await LoadSwfBundles(LinkageSWF::BATTLE_COMMON, LinkageSWF::RANKING);
    if (!rows_) {
      // If this request fails, rows_ stays without a value and the next Enter asks again. An empty
      // ranking does count as an answer, because the optional then holds an empty vector.
      CustomBattleRankingListModel list =
          co_await Endpoints::CustomBattleRankingAPI(customBattleId_).SendAsync<CustomBattleRankingListModel>();
      rows_ = std::move(list.Rankings);
    }
    AddList();
  }

  void AddList() {
    // Takes away an earlier list first, so that two never lie on top of each other.
    RemoveViews();
    // Looks up the row by the cell's present index at the moment of the call, because a cell can
    // show different rows in the course of scrolling. The callbacks below hold copies of this
    // lambda, as they live on after AddList has returned. An index out of range throws.
    const auto rowOf = [this](const AbstractCell& cell) -> const TopRankingModel& {
      return rows_->at(static_cast<std::size_t>(cell.Index));
    };
    const auto showPlayer = [rowOf](AbstractCell& cell) {
      Flows::Start(PlayerInfoFlow{rowOf(cell).User.UserId, "custom"});
    };
    list_ = View().AddChildAt(std::make_shared<ListView<RankingCustomBattleCell>>(
                                  LinkageSWF::CreateMovieClip(LinkageSWF::BATTLE_COMMON, "TextEmptyRanking"),
                                  [showPlayer] { return std::make_shared<RankingCustomBattleCell>(showPlayer); },
                                  [rowOf](RankingCustomBattleCell& cell) {
                                    const TopRankingModel& row = rowOf(cell);
                                    // The first argument tells the cell whether the row is the
                                    // player's own.
                                    cell.Update(row.User.UserId == UserManager::Instance().User().UserId, row);
                                  }),
                              0);
    list_->UpdateTableRect(LayoutUtils::RECT_EXCLUDE_TAB_NAV_BAR, 0, 35, 30);
    // Given after the table has its rectangle. With 0 rows the list has only the empty text passed
    // to its constructor.
    list_->UpdateCellCount(static_cast<int>(rows_->size()));
    list_->SetMaskEnabled(true);
  }

  // Only the view goes. rows_ stays, and the next Enter builds the same ranking from it.
  void RemoveViews() override { EndView(list_); }

  const std::string customBattleId_;
  std::optional<std::vector<TopRankingModel>> rows_;
  std::shared_ptr<ListViewBase> list_;
};

}  // namespace

ScreenPtr MakeCustomBattleMemberList(DisplayObjectContainer& container, const CustomBattleAreaModel& area) {
  // Null when no term is running at this moment; the participants are shown then, as in every term
  // but RESERVATION. The choice is made once, by the server's clock, so a screen that is open when
  // the term changes keeps its kind.
  const BattleScheduleModel* term = area.ScheduleList->GetNow(APIClock::Now());
  return std::make_shared<CustomBattleMemberListViewController>(container, area.Id,
                                                                term && term->Term == BattleScheduleTerm::RESERVATION);
}

ScreenPtr MakeCustomBattleRanking(DisplayObjectContainer& container, std::string customBattleId) {
  return std::make_shared<CustomBattleRankingViewController>(container, std::move(customBattleId));
}

}  // namespace game
