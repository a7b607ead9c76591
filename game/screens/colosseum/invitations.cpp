/*
 * Lets a player find a tag partner by invitation: he answers those who invited him, withdraws his
 * own requests, or invites a friend or a player known by id. Each screen loads its artwork and
 * data in Enter, builds its views from them, and ends those views in Disappear, while scroll
 * place, typed id and remaining count stay in the screen object. Taps start a task whose request
 * goes through Follow, where a table of refusals turns server errors into a Way; code after it
 * goes on according to that Way. The two invitation lists work on the TagInfo they share with the
 * caller, so a row removed here is gone there too.
 */
#include "game/screens/colosseum/invitations.h"

#include "game/definitions/app/screens/colosseum.h"
#include "game/screens/colosseum/partner_views.h"
#include "game/screens/colosseum/requests.h"
#include "game/services/app/application_lock.h"
#include "game/services/data/friend_repository.h"
#include "game/services/data/read_caches.h"
#include "game/services/data/user_manager.h"
#include "game/services/sdk/device_bridges.h"
#include "game/services/server/api_clock.h"
#include "game/services/server/endpoints.h"
#include "game/ui/alerts/alerts_factory.h"
#include "game/ui/alerts/profile_alerts.h"
#include "game/ui/alerts/tournament_alerts.h"
#include "game/ui/frame/navigation_controller.h"
#include "game/ui/players/friend_list_screen.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

using enum APIStatus;

// Players below each other. It keeps its place while the screen lives.
class PartnerListViewController : public AbstractTagSearchViewController {
 public:
  using AbstractTagSearchViewController::AbstractTagSearchViewController;

  // The table goes first, while its scroll position can still be read; scrollY_ then outlives it
  // for the next table.
  void Disappear(bool animated) override {
    RemoveTable();
    AbstractTagSearchViewController::Disappear(animated);
  }

 protected:
  // Ends an earlier table first, so that two never lie in the view together. The new one goes in
  // at index 0, beneath the view's other children. The caller still has to set the delegates for
  // counts and cells and then call Refresh.
  void AddTable(std::string_view emptySymbol) {
    RemoveTable();
    table_ = FriendTables::CreateTable(LayoutUtils::RECT_EXCLUDE_TAB_NAV_BAR, emptySymbol);
    table_->DelegateCellSize = [](IndexPath) { return Vector2{TagPartnerCell::WIDTH, TagPartnerCell::HEIGHT}; };
    View().AddChildAt(table_, 0);
  }

  // Needs a table, so AddTable must have run and RemoveTable must not have followed it.
  void Refresh() {
    FriendTables::Refresh(*table_, scrollY_);
    table_->SetScrollBarHidden(true);
  }

  void RemoveTable() {
    // Read before EndView ends the table. Without a table the last known position is kept.
    if (table_) scrollY_ = table_->ScrollY();
    EndView(table_);
  }

  std::shared_ptr<SectionTableView> table_;

 private:
  float scrollY_ = ScrollView::TOP;
};

// --- Invitations that wait for an answer: the player's, or that of those whom he has invited

class TagInvitationListViewController final : public PartnerListViewController {
 public:
  // The base is constructed before isReceived_ is set, so its arguments use the parameter and not
  // the field. The colosseum's id and deck kind are copied, so the model need not outlive the
  // call; info stays shared.
  TagInvitationListViewController(DisplayObjectContainer& container, const ColosseumAreaModel& colosseum, TagInfo info,
                                  bool isReceived)
      : PartnerListViewController(container,
                                  isReceived ? game::Content::TAG_COLOSSEUM_SEARCH_RECEIVE_LIST
                                             : game::Content::TAG_COLOSSEUM_SEARCH_REQUEST_LIST,
                                  isReceived ? "お誘い一覧" : "承認待ち一覧"),
        colosseumId_(colosseum.Id),
        deckKind_(colosseum.TargetDeckKind),
        info_(std::move(info)),
        isReceived_(isReceived),
        openTime_(APIClock::Now()) {}

  // Only what comes from now on is new the next time.
  void Destroy() override {
    // Saves the time at which the screen was made, not the time it closes: an invitation that
    // arrives while the list is open is later than openTime_ and still counts as new. IsDestroyed
    // is asked before the base call, so a second Destroy does not save again.
    if (isReceived_ && !IsDestroyed()) TagColosseumCache::SaveReadReceiveTime(openTime_, deckKind_);
    PartnerListViewController::Destroy();
  }

 private:
  Task<> Enter() override {
    co_await LoadSwfBundles(UserCellArtworkWith(LinkageSWF::PVP_READY));
    // Sent without waiting for the answer, so the list does not depend on it.
    if (isReceived_) Endpoints::ColosseumTagReceiveCheckAPI(colosseumId_).Send();
    AddTable({});
    // An empty list shows one symbol with two wordings: frame 2 when nobody has invited the
    // player, frame 3 when none of his requests is waiting.
    table_->DelegateEmpty = [this] {
      const auto text = ReadySymbol("TagPartnerNotFoundText");
      text->gotoAndStop(isReceived_ ? 2 : 3);
      return text;
    };
    // Counts are read from info_ whenever the table asks, so after a removal a Refresh is enough.
    table_->DelegateNumOfCellsInSection = [this](int) {
      return static_cast<int>(isReceived_ ? info_->ReceivePlayers.size() : info_->RequestPlayers.size());
    };
    table_->DelegateCell = [this](IndexPath path) { return CellAt(path.Index); };
    Refresh();
  }

  // Cells are reused, and their callbacks are bound once, at creation. They therefore read
  // tapped.Index at the moment of the tap: a cell made for row 0 and later shown as row 7 answers
  // for row 7. This holds only because Index is set below on every use.
  std::shared_ptr<TagPartnerCell> CellAt(int index) {
    auto cell = table_->ReuseCell<TagPartnerCell>();
    if (!cell) {
      cell = std::make_shared<TagPartnerCell>(
          UserCellCallbacks{.select = [this](AbstractCell& tapped) { Run(Answer(tapped.Index), OnFailure::STAY); },
                            .playerDetail = [this](AbstractCell& tapped) { ShowPlayer(PlayerAt(tapped.Index)); }});
    }
    cell->Index = index;
    const TagColosseumPlayerModel& player = PlayerAt(index);
    // isReceived_ must be tested first: with the player's own requests, Received(index) would look
    // into the wrong list, and at would throw when that list is shorter.
    const bool isNew = isReceived_ && TagColosseumCache::IsNewReceive(Received(index).ReceiveTime, deckKind_);
    cell->Update(player, player.PlayStyles, isReceived_ ? TagStatus::AGREE : TagStatus::ENABLE_CANCEL, isNew);
    return cell;
  }

  // The index is checked by at. A negative one becomes a very large unsigned number and is refused
  // as well.
  const TagColosseumReceivePlayerModel& Received(int index) const {
    return info_->ReceivePlayers.at(static_cast<std::size_t>(index));
  }
  const TagColosseumRequestPlayerModel& Requested(int index) const {
    return info_->RequestPlayers.at(static_cast<std::size_t>(index));
  }
  // The reference points into the list inside info_, so it must not be kept across Remove. The
  // tasks below take their player by value for that reason.
  const TagColosseumPlayerModel& PlayerAt(int index) const {
    if (isReceived_) return Received(index);
    return Requested(index);
  }

  // Changes the shared model before the refresh, because the table asks the model for its rows.
  void Remove(std::uint64_t userId) {
    isReceived_ ? info_->RemoveTagReceive(userId) : info_->RemoveTagRequest(userId);
    Refresh();
  }

  Task<> Answer(int index) { return isReceived_ ? Agree(Received(index)) : Withdraw(Requested(index)); }

  // Takes a copy, since the task is suspended while the server and the alert are awaited, and
  // Remove needs the id of an entry that it is about to erase.
  Task<> Agree(TagColosseumReceivePlayerModel player) {
    const auto tellGone = [name = player.Username]() -> Alert& {
      return AlertsFactory::CreatePartnerAlreadyEstablish(name);
    };
    const Refusals refusals{{ERRORS_TAGCOLOSSEUM_PARTNERALREADYESTABLISHED, Way::GONE, tellGone}};
    const Way way = co_await Follow(
        SendForPartner(Endpoints::ColosseumTagAgreeAPI(colosseumId_, player.ReceiveNo), colosseumId_, player.UserId),
        refusals, Way::STAY);
    // Three outcomes: if the other player already has a partner, tellGone supplies the alert, his
    // row goes and the screen stays; DONE reports the new pair and leaves for the colosseum; with
    // another Way the row stays and nothing more happens here.
    if (way == Way::GONE) Remove(player.UserId);
    if (way != Way::DONE) co_return;
    co_await AlertsFactory::CreateTagEstablished(player.Username).WaitUntilSelected();
    ReturnToColosseum("rental");
  }

  // Asks first. An answer other than POSITIVE ends the task before a request is sent.
  Task<> Withdraw(TagColosseumRequestPlayerModel player) {
    if (const int answer = co_await AlertsFactory::CreateCancelTagColosseumApply(player.Username).WaitUntilSelected();
        answer != AlertIndex::POSITIVE)
      co_return;
    // Whoever has found another partner has nothing to withdraw from.
    const Refusals refusals{{ERRORS_TAGCOLOSSEUM_NOSUCHREQUESTNO, Way::DONE},
                            {ERRORS_TAGCOLOSSEUM_PARTNERALREADYESTABLISHED, Way::GONE}};
    // A request number that the server no longer knows ends as DONE: what the player wanted is
    // already so, and he sees the same message as after a withdrawal.
    const Way way = co_await Follow(Endpoints::ColosseumTagApplyCancelAPI(colosseumId_, player.RequestNo).SendAsync(),
                                    refusals, Way::STAY);
    if (way == Way::DONE) {
      co_await AlertsFactory::CreateCompleteCancelTagColosseumApply().WaitUntilSelected();
    }
    // Both ways take the row out, but only DONE has shown the message of completion. Otherwise the
    // row stays and can be tapped again.
    if (way == Way::DONE || way == Way::GONE) Remove(player.UserId);
  }

  const std::string colosseumId_;
  const DeckKind deckKind_;
  const TagInfo info_;
  const bool isReceived_;
  const double openTime_;
};

// --- The player's friends

class TagColosseumSearchFriendListViewController final : public PartnerListViewController {
 public:
  TagColosseumSearchFriendListViewController(DisplayObjectContainer& container, std::string colosseumId, int restCount)
      : PartnerListViewController(container, game::Content::TAG_COLOSSEUM_SEARCH_FRIEND, "戦友から誘う"),
        colosseumId_(std::move(colosseumId)),
        restCount_(restCount) {}

  void Disappear(bool animated) override {
    // The count view was put at the top of the table, so it is ended before the base ends the
    // table.
    EndView(remain_);
    PartnerListViewController::Disappear(animated);
  }

 private:
  using Friend = std::shared_ptr<TagColosseumFriendModel>;

  // Nothing is drawn until Load has ended with DONE: the delegates below dereference friends_,
  // which is empty before that.
  Task<> Enter() override {
    Task<Way> preparing = Follow(Load(), {}, Way::BACK);
    if (const Way way = co_await preparing; way != Way::DONE) co_return;
    AddTable("EmptyFriend");
    remain_ = std::make_shared<TagColosseumSearchRemainCountView>(
        LinkageSWF::CreateMovieClip(LinkageSWF::TAG_COLOSSEUM_INVITE, "RemainText"));
    table_->DelegateNumOfSections = [this] { return friends_->TotalSectionCount(); };
    table_->DelegateNumOfCellsInSection = [this](int section) { return friends_->GetUsersCount(section); };
    table_->DelegateSectionTitleHeight = [](int) { return SectionTitleView::HEIGHT; };
    table_->DelegateSectionTitle = [this](int section) {
      return FriendTables::CreateTitle(friends_->GetLastPlayTitle(section));
    };
    table_->DelegateCell = [this](IndexPath path) { return CellAt(path); };
    remain_->Update(restCount_);
    table_->AddItemToTop(remain_, 30, 30, true);
    if (friends_->TotalCount() == 0) table_->SetScrollEnabled(false);
    Refresh();
  }

  // The artwork is awaited before the answer, and friends_ is filled last. If either fails,
  // emplace is not reached. When it is reached, it replaces an earlier table as a whole.
  Task<> Load() {
    const APIRequest request = APIRequest("/colosseum/tagfriendsearch").With("colosseum_id", colosseumId_);
    using List = UserListModel<TagColosseumFriendModel>;
    Task<List> asking = request.SendAsync([](const JsonNode& data) { return List(data, "friend"); });
    co_await LoadSwfBundles(UserCellArtworkWith(LinkageSWF::TAG_COLOSSEUM_INVITE));
    const List list = co_await asking;
    friends_.emplace(list.Users, APIClock::Now());
  }

  std::shared_ptr<TagPartnerProtectionCell> CellAt(IndexPath path) {
    auto cell = table_->ReuseCell<TagPartnerProtectionCell>();
    if (!cell) {
      cell = std::make_shared<TagPartnerProtectionCell>(
          UserCellCallbacks{.select = [this](AbstractCell& tapped) { Run(Invite(FriendOf(tapped)), OnFailure::STAY); },
                            .playerDetail = [this](AbstractCell& tapped) { ShowPlayer(*FriendOf(tapped)); }},
          [this](AbstractCell& tapped) { Run(ToggleProtection(FriendOf(tapped)), OnFailure::STAY); });
    }
    // Section and Index come before Update, because FriendOf finds the friend through them. The
    // callbacks above use the same two values when the cell is tapped.
    cell->Section = path.Section;
    cell->Index = path.Index;
    cell->Update(*FriendOf(*cell));
    return cell;
  }

  const Friend& FriendOf(const AbstractCell& cell) const { return friends_->GetUser(cell.Section, cell.Index); }

  // Holds its own shared pointer, so the friend outlives his removal from friends_. An application
  // that exists already ends as DONE and takes the same path as a new one.
  Task<> Invite(Friend player) {
    const Refusals refusals{{ERRORS_TAGCOLOSSEUM_ALREADYAPPLY, Way::DONE},
                            {ERRORS_TAGCOLOSSEUM_PARTNERALREADYESTABLISHED, Way::BACK},
                            {ERRORS_TAGCOLOSSEUM_PARTNERREACHLIMITRECEIVECNT, Way::BACK}};
    if (const Way way = co_await Follow(
            Endpoints::ColosseumTagApplyAPI(colosseumId_, NumberText(player->UserId), "friend").SendAsync(), refusals,
            Way::STAY);
        way != Way::DONE)
      co_return;
    co_await AlertsFactory::CreateCompleteTagColosseumSearchId(player->Username).WaitUntilSelected();
    // With 3 left, the count becomes 2, the text follows and the friend leaves the list. With 1
    // left it becomes 0 and the screen closes, so its views need no update.
    if (--restCount_ < 1) co_return Pop();
    remain_->Update(restCount_);
    friends_->Remove(player->UserId);
    Refresh();
  }

  // The lock lasts until the task ends. IsProtect changes only after the repository call has
  // returned; if that throws, model and button keep the old state.
  Task<> ToggleProtection(Friend player) {
    const InputLock lock;
    co_await FriendRepository::ProtectFriend(player->UserId, !player->IsProtect);
    player->IsProtect = !player->IsProtect;
    // Looks for the cell that shows this friend now, as the tapped cell may have been reused. If
    // he is out of sight, no button changes here; CellAt reads the new state when he is shown
    // again.
    for (const auto& cell : table_->VisibleCells<TagPartnerProtectionCell>())
      if (FriendOf(*cell) == player) cell->UpdateProtect(player->IsProtect);
  }

  const std::string colosseumId_;
  int restCount_;
  std::optional<UsersLastPlayTimeSectionTable<TagColosseumFriendModel>> friends_;
  std::shared_ptr<TagColosseumSearchRemainCountView> remain_;
};

// --- A player by his id

constexpr const char* ID_TITLE = "プレイヤーIDから誘う";

// Shows the one player found and lets him be invited. It keeps no count of its own: after an
// invitation it calls invited_, and the screen below counts and decides how far to go back.
class TagColosseumSearchResultPlayerIdViewController final : public AbstractTagSearchViewController {
 public:
  TagColosseumSearchResultPlayerIdViewController(DisplayObjectContainer& container, std::string colosseumId,
                                                 std::string playerId, std::function<void()> invited)
      : AbstractTagSearchViewController(container, game::Content::TAG_COLOSSEUM_SEARCH_PLAYER_ID, ID_TITLE),
        colosseumId_(std::move(colosseumId)),
        playerId_(std::move(playerId)),
        invited_(std::move(invited)) {}

  void Disappear(bool animated) override {
    EndView(cell_);
    AbstractTagSearchViewController::Disappear(animated);
  }

 private:
  Task<> Enter() override {
    const Refusals refusals{
        {ERRORS_MEMBER_DELETED, Way::BACK, []() -> Alert& { return AlertsFactory::CreateDeletedUser(); }}};
    // The cell and its callbacks dereference found_, so they are made only once the search has
    // ended with DONE.
    if (const Way way = co_await Follow(Search(), refusals, Way::BACK); way != Way::DONE) co_return;
    cell_ = std::make_shared<TagPartnerCell>(
        UserCellCallbacks{.select = [this](AbstractCell&) { Run(Invite(), OnFailure::STAY); },
                          .playerDetail = [this](AbstractCell&) { ShowPlayer(*found_); }});
    cell_->Update(*found_, found_->PlayStyles, found_->TagStatus, false);
    View().AddChild(cell_);
    const Rectangle& rect = LayoutUtils::RECT_EXCLUDE_TAB_NAV_BAR;
    const float scale = rect.width / LayoutUtils::PSD_W;
    // Scaled by the width of the free area, then centred on the stage by the scaled cell width.
    // The gap at the top scales too: at 0.5 the 30 units become 15.
    AppDisplayObjectContainer::Scale(*cell_, scale);
    cell_->x = (LayoutUtils::STAGE_W - TagPartnerCell::WIDTH * scale) / 2;
    cell_->y = rect.y + 30 * scale;
  }

  Task<> Search() {
    co_await LoadSwfBundles(USER_CELL_ARTWORK);
    found_ = co_await Endpoints::ColosseumTagIdSearchAPI(colosseumId_, playerId_).SendAsync<TagColosseumSearchModel>();
  }

  Task<> Invite() {
    const TagColosseumSearchModel player = *found_;
    const Refusals refusals{{ERRORS_TAGCOLOSSEUM_ALREADYAPPLY, Way::DONE}};
    // The same request as from the friend list, but with "id" as the route instead of "friend".
    if (const Way way =
            co_await Follow(Endpoints::ColosseumTagApplyAPI(colosseumId_, NumberText(player.UserId), "id").SendAsync(),
                            refusals, Way::BACK);
        way != Way::DONE)
      co_return;
    co_await AlertsFactory::CreateCompleteTagColosseumSearchId(player.Username).WaitUntilSelected();
    // Comes last, because the callback takes this screen off the stack.
    invited_();
  }

  const std::string colosseumId_, playerId_;
  const std::function<void()> invited_;
  std::optional<TagColosseumSearchModel> found_;
  std::shared_ptr<TagPartnerCell> cell_;
};

// Asks for an id and opens the result screen. The typed id lives here and not in the view, which
// is ended on leaving and built anew by Enter.
class TagColosseumSearchPlayerIdViewController final : public AbstractTagSearchViewController {
 public:
  TagColosseumSearchPlayerIdViewController(DisplayObjectContainer& container, std::string colosseumId, int restCount)
      : AbstractTagSearchViewController(container, game::Content::TAG_COLOSSEUM_SEARCH_PLAYER_ID, ID_TITLE),
        colosseumId_(std::move(colosseumId)),
        restCount_(restCount) {}

  void Disappear(bool animated) override {
    EndView(view_);
    AbstractTagSearchViewController::Disappear(animated);
  }

 private:
  Task<> Enter() override {
    co_await LoadSwfBundles(LinkageSWF::TAG_COLOSSEUM_INVITE);
    // Copies UserUqId, whereas the view shows the display form. It captures nothing of the screen,
    // so only the search callback is wrapped in WhileAlive.
    const auto copyOwnId = [] {
      ClipboardPlugin::Copy(UserManager::Instance().User().UserUqId);
      AlertsFactory::CreateClipboardCopy();
    };
    view_ = std::make_shared<TagColosseumSearchPlayerIdView>(UserManager::Instance().User().DisplayUserUqId(),
                                                             playerId_, restCount_, copyOwnId,
                                                             WhileAlive([this](const std::string& id) { Search(id); }));
    View().AddChild(view_);
  }

  void Search(const std::string& playerId) {
    // Kept before the push, so that the field is filled again when the player comes back without
    // having invited.
    playerId_ = playerId;
    Push(std::make_shared<TagColosseumSearchResultPlayerIdViewController>(Container(), colosseumId_, playerId,
                                                                          WhileAlive([this] { OnInvited(); })));
  }

  // The result is above this screen.
  void OnInvited() {
    // Cleared before the pop, so that a view built afterwards starts with an empty field. With 2
    // invitations left, 1 remains and Pop removes just the result. With 1 left, none remains and
    // both screens are passed over on the way to the search's top.
    playerId_.clear();
    if (--restCount_ < 1)
      NavigationController()->PopToViewController(game::Content::TAG_COLOSSEUM_SEARCH_TOP);
    else
      Pop();
  }

  const std::string colosseumId_;
  std::string playerId_;
  int restCount_;
  std::shared_ptr<TagColosseumSearchPlayerIdView> view_;
};

}  // namespace

// The flag at the end chooses the side: true lists those who invited the player, and false, in the
// function below, those whom he invited.
ScreenPtr MakeTagReceiveList(DisplayObjectContainer& container, const ColosseumAreaModel& colosseum, TagInfo info) {
  return std::make_shared<TagInvitationListViewController>(container, colosseum, std::move(info), true);
}
ScreenPtr MakeTagRequestList(DisplayObjectContainer& container, const ColosseumAreaModel& colosseum, TagInfo info) {
  return std::make_shared<TagInvitationListViewController>(container, colosseum, std::move(info), false);
}
// The count is handed over as a number, which the screen lowers by itself; it does not write to
// the shared model as the invitation lists do.
ScreenPtr MakeTagFriendList(DisplayObjectContainer& container, const ColosseumAreaModel& colosseum, int restCount) {
  return std::make_shared<TagColosseumSearchFriendListViewController>(container, colosseum.Id, restCount);
}
ScreenPtr MakeTagPlayerIdSearch(DisplayObjectContainer& container, const ColosseumAreaModel& colosseum, int restCount) {
  return std::make_shared<TagColosseumSearchPlayerIdViewController>(container, colosseum.Id, restCount);
}

}  // namespace game
