// The friends whom a promoter invites: chosen for a new tournament, or invited at once to the one that he has.
#include "engine/run/loop_state.h"
#include "game/base/view/layout_utils.h"
#include "game/definitions/app/screens/tournaments.h"
#include "game/screens/tournaments/create/pickers.h"
#include "game/services/app/application_lock.h"
#include "game/services/data/custom_battle_requests.h"
#include "game/ui/alerts/tournament_alerts.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/menus/details.h"
#include "game/ui/menus/select_menu_views.h"
#include "game/ui/players/friend_list_screen.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

// Lies in LoopState and not in the controller, because Sort() hands out a reference to it.
struct LastChoice {
  FriendSort sort = FriendSort::LAST_PLAY_TIME_NEW;
};

// A cell is filled anew by Update for whichever friend it has to show, so whatever Update sets
// must be set for both outcomes, or the last friend's state would remain.
class CustomBattleInviteCell : public UserCell {
 public:
  CustomBattleInviteCell(UserCellCallbacks callbacks, PositiveCallback selectProtect)
      : UserCell(LinkageSWF::CreateMovieClip(LinkageSWF::FRIEND, "InviteCell"), std::move(callbacks)) {
    AddUsernameStatus();
    AddRank(82);
    AddComment(450);
    AddHistory(86);
    AddButton();
    AddCellBodyButton();
    label_ = AsMovieClip(button_->Asset()->shared_from_this(), "label_on_button_mc");
    check_ =
        ChromeParts::Place(*Asset(), LinkageSWF::CreateMovieClip(LinkageSWF::MAIN_PIECE, "PieceChecked"), 918, 270);
    // The mark lies over the cell and would otherwise swallow the taps meant for what is below it.
    check_->mouseEnabled = check_->mouseChildrenEnabled = false;
    // The callback gets the cell and not a friend; the controller looks up at the tap whom the
    // cell shows.
    protect_ = AddChild(
        AddDestroyableItem(std::make_shared<FriendProtectButton>([this, selectProtect] { selectProtect(*this); })));
    // The resting place of the button. ShowDate adds its offset to this and not to the present
    // position, so repeated updates don't push the button further down.
    buttonY_ = button_->Asset()->y;
    const DisplayObject& place = *button_->Asset();
    // A transparent rectangle, as large as the button and placed over it after it was added.
    shield_ = ChromeParts::Place(*this, LinkageSWF::CreateRect(place.width(), place.height(), Color{0, 0, 0, 0}),
                                 place.x, buttonY_);
  }

  void Update(const CustomBattleInviteFriendModel& player, bool isChecked, const std::string& date) {
    const bool isAvailable = player.InviteStatus == CustomInviteStatus::AVAILABLE;
    UserCell::Update(player, true);
    // The number of a status is also the frame of the label. UNKNOWN has no frame of its own in
    // use here and borrows that of BLOCKED.
    label_->gotoAndStop(player.InviteStatus == CustomInviteStatus::UNKNOWN
                            ? static_cast<int>(CustomInviteStatus::BLOCKED)
                            : static_cast<int>(player.InviteStatus));
    button_->SetEnabled(isAvailable);
    shield_->visible = !isAvailable;
    UpdateProtect(player.IsProtect);
    SetChecked(isChecked);
    ShowDate(date);
  }
  void SetChecked(bool isChecked) {
    check_->visible = isChecked;
    // A chosen friend's button only looks disabled. It stays enabled, as a second tap takes the
    // choice back.
    button_->UpdateNormalColor(isChecked ? UIButtonColor::DISABLED_COLOR : UIButtonColor::DEFAULT_COLOR);
  }
  void UpdateProtect(bool isProtected) { protect_->UpdateProtect(isProtected); }

 private:
  // On its strip above the cell, which gives way.
  void ShowDate(const std::string& date) {
    // Made at the first update and used again after that; index 0 puts it behind the other
    // children.
    if (!date_) date_ = AddChildAt(AddDestroyableItem(std::make_shared<FriendRegisterTimeView>()), 0);
    // Body, button, shield and protect button must all move by the same 48, or the shield would no
    // longer cover the button. Without a date they go back to 0 and buttonY_.
    const float top = date.empty() ? 0 : 48;
    date_->visible = !date.empty();
    date_->Update(date);
    SetCellBodyY(top);
    button_->SetY(buttonY_ + top);
    shield_->y = buttonY_ + top;
    protect_->y = top;
  }

  std::shared_ptr<MovieClip> label_, check_;
  std::shared_ptr<DisplayObject> shield_;  // a tap on the disabled button must not open the player's page below it
  std::shared_ptr<FriendProtectButton> protect_;
  std::shared_ptr<FriendRegisterTimeView> date_;
  float buttonY_;
};

// Enter fetches the friends and builds footer and list. From then on picker_.selected is the one
// record of the choice: taps change it, and UpdateSelectStatus brings the footer and the cells
// into line with it. Complete ends the screen and hands the choice on.
class CustomBattleInviteFriendListViewController : public AbstractFriendListViewController {
 public:
  CustomBattleInviteFriendListViewController(DisplayObjectContainer& container, FriendPicker picker,
                                             std::function<void()> end)
      : AbstractFriendListViewController(container, game::Content::CUSTOM_BATTLE_INVITE_LIST, "戦友を大会に招待する",
                                         {.PreferredNavigationBarStyle = NavigationBarStyle::THICK_ORANGE,
                                          .PreferredNavigationBarShadowHidden = true}),
        picker_(std::move(picker)),
        end_(std::move(end)) {}

  void Disappear(bool animated) override {
    AbstractFriendListViewController::Disappear(animated);
    EndView(footer_);
  }

  // If the screen goes before Enter has reached AddFooter, footer_ is still null here.
  void Destroy() override {
    EndView(footer_);
    AbstractFriendListViewController::Destroy();
  }

 private:
  using InviteFriend = CustomBattleInviteFriendModel;

  OnFailure WhenEnterFails() const override { return OnFailure::STAY; }

  Task<> Enter() override {
    Task<CustomBattleInviteFriendListModel> asking = CustomBattleAPIRepository::GetInviteList(picker_.customBattleId);
    Task<> loading =
        LoadSwfBundles(LinkageSWF::UI_COMMON, LinkageSWF::CARD_BOX, LinkageSWF::FRIEND, LinkageSWF::TAG_CELL);
    FriendList friends;
    try {
      const CustomBattleInviteFriendListModel list = co_await asking;
      // The list holds pointers to the base model, but IsAvailable and UpdateCell cast its entries
      // back to InviteFriend without a check. Only entries of that type may be put in.
      for (const InviteFriend& player : list.Friends) friends.push_back(std::make_shared<InviteFriend>(player));
    } catch (const APIErrorException& failure) {
      // Leaves before there is a footer or a list; the picker is ended by the callback of the
      // error message.
      co_return ShowAPIError(failure.APIError, false, [this] { end_(); });
    }
    // The cells are made from clips of the FRIEND bundle, so the bundles must be in before
    // ShowFriends.
    co_await loading;
    // Whoever has found another tournament meanwhile cannot be invited any more.
    std::erase_if(picker_.selected, [&](const Friend& chosen) {
      // Compared by user id, because the earlier choice may hold other objects for the same
      // players. The status is read from the fresh entry. Of three chosen friends, one no longer
      // listed and one now blocked, a single one stays.
      const auto known = std::ranges::find(friends, chosen->UserId, &FriendModel::UserId);
      return known == friends.end() || !IsAvailable(*known);
    });
    // The footer has to come first, as GetListRect measures from it. The status comes last,
    // because it needs the footer for the count and the table for its cells.
    AddFooter();
    ShowFriends(std::move(friends));
    UpdateSelectStatus();
  }

  void AddFooter() {
    // The three callbacks clear the choice, choose everybody available, and complete.
    footer_ = View().AddChild(std::make_shared<SelectStatusView>(
        "invitefriend",
        [this] {
          picker_.selected.clear();
          UpdateSelectStatus();
        },
        [this] { CheckAll(); }, [this] { Run(Complete(), OnFailure::STAY); }));
    PlaceAboveCloseButton(*footer_);
  }

  // --- The list

  FriendSort& Sort() const override { return LoopState<LastChoice>().sort; }
  Rectangle GetListRect() const override { return RectAbovePanel(*footer_); }
  // A cell with a date is 39 higher. Change this together with the offset in ShowDate.
  float GetCellHeight(bool hasDate) const override { return hasDate ? 445 : 406; }

  std::shared_ptr<AbstractCell> CreateCell() override {
    // Each callback asks FriendOf for the friend at the time of the tap, so a cell that has
    // meanwhile been given to another player acts on that one.
    return std::make_shared<CustomBattleInviteCell>(
        UserCellCallbacks{.select = [this](AbstractCell& cell) { Select(FriendOf(cell)); },
                          .playerDetail =
                              [this](AbstractCell& cell) {
                                Flows::Start(PlayerInfoFlow{FriendOf(cell)->UserId, "custom_invite"});
                              }},
        [this](AbstractCell& cell) { Run(ToggleProtection(FriendOf(cell)), OnFailure::STAY); });
  }
  void UpdateCell(AbstractCell& cell, const Friend& player, const std::string& date) override {
    // The cast of the cell throws if it is of another type, so CreateCell must go on making
    // CustomBattleInviteCell.
    dynamic_cast<CustomBattleInviteCell&>(cell).Update(static_cast<const InviteFriend&>(*player), IsSelected(*player),
                                                       date);
  }
  void UpdateProtect(AbstractCell& cell, bool isProtected) override {
    dynamic_cast<CustomBattleInviteCell&>(cell).UpdateProtect(isProtected);
  }

  // --- The selection

  static bool IsAvailable(const Friend& player) {
    return static_cast<const InviteFriend&>(*player).InviteStatus == CustomInviteStatus::AVAILABLE;
  }
  bool IsSelected(const FriendModel& player) const {
    return std::ranges::any_of(picker_.selected, [&](const Friend& each) { return each->UserId == player.UserId; });
  }

  // A tap toggles. A chosen friend is removed by id, any other goes to the end, so the choice
  // keeps the order of the taps.
  void Select(const Friend& player) {
    if (IsSelected(*player))
      std::erase_if(picker_.selected, [&](const Friend& each) { return each->UserId == player->UserId; });
    else
      picker_.selected.push_back(player);
    UpdateSelectStatus();
  }

  // Those that the search and the choice of the protected ones have left.
  void CheckAll() {
    // This replaces the choice and doesn't add to it. With two friends chosen whom the search now
    // hides, and five shown of whom one is not available, four are chosen afterwards.
    picker_.selected = friends_->AllSelectableFriends(Sort());
    std::erase_if(picker_.selected, [](const Friend& player) { return !IsAvailable(player); });
    UpdateSelectStatus();
  }

  // Must follow every change of picker_.selected. Only visible cells are touched here; the others
  // get their mark from UpdateCell when they are filled.
  void UpdateSelectStatus() {
    footer_->UpdateCount(static_cast<int>(picker_.selected.size()));
    for (const auto& cell : table_->VisibleCells<CustomBattleInviteCell>())
      cell->SetChecked(IsSelected(*FriendOf(*cell)));
  }

  // --- The end

  Task<> Complete() {
    // Without an id there is no tournament to invite to yet, so the choice is only handed back.
    // With one, the invitations are sent before the picker closes.
    if (!picker_.customBattleId.empty()) {
      // With nobody chosen the picker just closes, and neither completed nor failed is called. The
      // same goes for a declined confirmation below.
      if (picker_.selected.empty()) co_return end_();
      if (const int answer = co_await AlertsFactory::CreateConfirmInviteFriend().WaitUntilSelected();
          answer != AlertIndex::POSITIVE)
        co_return end_();
      // After a failure nothing is left to do here: the error message that Invite has shown closes
      // the picker and calls failed.
      if (const bool isInvited = co_await Invite(); !isInvited) co_return;
    }
    // The picker closes before the caller hears of the choice. The list can be moved out, as
    // nothing reads it after this.
    end_();
    picker_.completed(std::move(picker_.selected));
  }

  // True once the invitations are sent and the player has answered the notice; false as soon as
  // the error is shown, without waiting for it to be closed.
  Task<bool> Invite() {
    std::vector<std::uint64_t> ids;
    for (const Friend& player : picker_.selected) ids.push_back(player->UserId);
    const InputLock lock;
    try {
      co_await CustomBattleAPIRepository::Invite(picker_.customBattleId, ids);
    } catch (const APIErrorException& failure) {
      // The caller's failed runs from the message's callback, after the picker has ended.
      ShowAPIError(failure.APIError, false, [this] {
        end_();
        picker_.failed();
      });
      co_return false;
    }
    co_await AlertsFactory::CreateCompleteInviteFriend(static_cast<int>(ids.size())).WaitUntilSelected();
    co_return true;
  }

  FriendPicker picker_;
  std::function<void()> end_;
  std::shared_ptr<SelectStatusView> footer_;
};

}  // namespace

void PresentFriendPicker(FriendPicker picker) {
  // The captured picker is const in this lambda, so the controller gets a copy. Its changes to the
  // selection reach the caller only through completed.
  PresentPicker([picker = std::move(picker)](DisplayObjectContainer& container, std::function<void()> end) {
    return std::make_shared<CustomBattleInviteFriendListViewController>(container, picker, std::move(end));
  });
}

void PresentCustomBattleInviteFriendList(std::string customBattleId, std::function<void()> invited,
                                         std::function<void()> failed) {
  // Drops the list, since this caller only wants to know that the invitations went out. It isn't
  // called if the player chose nobody or declined.
  const auto completed = [invited = std::move(invited)](const FriendList&) { invited(); };
  PresentFriendPicker({std::move(customBattleId), {}, completed, std::move(failed)});
}

}  // namespace game
