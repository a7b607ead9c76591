// Another player is found by his id, and asked to become a friend.
#include "game/definitions/app/screens/friends.h"
#include "game/screens/friends/friend_tables.h"
#include "game/services/app/application_lock.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/endpoints.h"
#include "game/ui/alerts/alerts_factory.h"
#include "game/ui/alerts/profile_alerts.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/frame/navigation_controller.h"
#include "game/ui/frame/notices.h"
#include "game/ui/widgets/texts/text_input.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

using ChromeParts::ButtonOn;

// Takes in an id and passes it on when the button is tapped; the search itself is the owner's
// affair. The button is enabled only while the field holds a valid id.
class FriendSearchView : public AppDisplayObjectContainer {
 public:
  FriendSearchView(std::string_view friendId, std::function<void(const std::string&)> searched)
      : AppDisplayObjectContainer(LinkageSWF::CreateMovieClip(LinkageSWF::FRIEND, "FriendSearchView")) {
    input_ = Asset()->AddChild(AddDestroyableItem(std::make_shared<InputUserIdView>(AsMovieClip(Asset(), "input_mc"))));
    // A copy of the field's own format, so that everything except the colour stays as it was.
    const auto format = std::make_shared<TextFormat>(*input_->InputField().textFormat());
    format->color = CorvaneText::COLOR_BROWN_ULTRA_LIGHT;
    input_->InputField().SetTextFormat(format);
    input_->SetId(friendId);
    search_ = AddDestroyableItem(ButtonOn(*AsMovieClip(Asset(), "search_btn"), [this, searched = std::move(searched)] {
      // The keyboard is closed first, since the search leads to another screen.
      input_->CloseKeyboard();
      searched(input_->Id());
    }));
    // The field may start with the id of an earlier search. No typing has been reported yet, so
    // its validity is asked for here once.
    search_->SetEnabled(input_->Valid());
    // The subscriptions are kept in a member, to last as long as the view does.
    typing_ = {input_->InputTextChangeEvent([this](const auto& typed) { search_->SetEnabled(typed.IsValidate); }),
               input_->InputTextFocusEvent([this](const InputTextFocusEventArg& focus) {
                 // Layout centres the view on every change of focus, and only then is it moved up
                 // if the field has the focus. The other way round, centring would undo the move;
                 // when the focus is lost, centring alone brings the view back.
                 Layout();
                 if (focus.IsFocus) Asset()->y = LayoutUtils::RECT_EXCLUDE_TAB_NAV_BAR.y;  // above the keyboard
               })};
    Layout();
  }

 private:
  void Layout() {
    LayoutUtils::ScaleToStageScale(*Asset(), 1);
    LayoutUtils::SetCenterOfRectExcludeTabNavBar(*Asset());
  }

  std::shared_ptr<InputUserIdView> input_;
  std::shared_ptr<UIShiftDownButtonSwf> search_;
  std::vector<Subscription> typing_;
};

// Shows the player who was found, with one button to go back and one to apply. Both report through
// the same callback, with false for the first and true for the second; the view itself decides
// nothing.
class FriendConfirmView : public AppDisplayObjectContainer {
 public:
  FriendConfirmView(const FriendModel& player, std::function<void(bool isAgreed)> selected,
                    std::function<void()> showPlayer)
      : AppDisplayObjectContainer(LinkageSWF::CreateMovieClip(LinkageSWF::FRIEND, "FriendConfirmView")) {
    const auto cell = std::make_shared<UserCell>(
        UserCellCallbacks{.playerDetail = [showPlayer = std::move(showPlayer)](AbstractCell&) { showPlayer(); },
                          .helperCard = FriendTables::ShowHelperCard});
    cell->SetEnabled(false);
    cell->SetVisibleDisabled(false);
    cell->Update(player, true);
    Asset()->AddChild(AddDestroyableItem(cell));
    for (const auto& [name, isAgreed] : {std::pair("cancel_btn", false), std::pair("apply_btn", true)}) {
      const auto clip = AsMovieClip(Asset(), name);
      clip->y = cell->GetRect().height + 30;
      AddDestroyableItem(ButtonOn(*clip, [selected, isAgreed = isAgreed] { selected(isAgreed); }));
    }
    LayoutUtils::ScaleToStageScale(*Asset(), 1);
    LayoutUtils::SetCenterOfRectExcludeTabNavBar(*Asset());
  }
};

// Looks a player up by his id, shows him and sends the request. It does not close itself: it
// reports a Result through ended_, and the search screen that pushed it takes it away.
class FriendApplyViewController : public AppViewController {
 public:
  enum class Result { SUCCESS, FAILURE, CANCEL };

  FriendApplyViewController(DisplayObjectContainer& container, std::string friendId, std::function<void(Result)> ended)
      : AppViewController(container, Content::FRIEND_APPLY, "戦友 申請"),
        friendId_(std::move(friendId)),
        ended_(std::move(ended)) {}

  void Destroy() override {
    EndView(view_);
    AppViewController::Destroy();
  }

 private:
  Task<> Enter() override {
    co_await LoadSwfBundles(USER_CELL_ARTWORK);
    // A coroutine may not wait inside a catch handler, so the error is carried out of it and told
    // afterwards.
    std::optional<APIError> refusal;
    FriendModel player;
    try {
      player = co_await Endpoints::FriendConfirmAPI(friendId_).SendAsync<FriendModel>();
    } catch (const APIErrorException& error) {
      refusal = error.APIError;
    }
    if (refusal) {
      co_await TellRefusal(*refusal);
      // Reported only after the alert has been read, because the report takes this screen away.
      ended_(Result::FAILURE);
      co_return;
    }
    EndView(view_);
    view_ = View().AddChild(std::make_shared<FriendConfirmView>(
        player, [this](bool isAgreed) { isAgreed ? Run(Apply(), OnFailure::STAY) : ended_(Result::CANCEL); },
        [id = player.UserId] {
          Flows::Start(PlayerInfoFlow{id, "syouninn"});
        }));
  }

  // A deleted member has an alert of its own; every other error is told in the general way.
  static Task<> TellRefusal(APIError error) {
    if (error.Status != APIStatus::ERRORS_MEMBER_DELETED) return TellAPIError(error);
    return WaitUntilRead(AlertsFactory::CreateDeletedUser());
  }
  // Drops the player's selection and so gives a plain task, which Apply can store in the same
  // variable as that of TellAPIError.
  static Task<> WaitUntilRead(Alert& alert) { co_await alert.WaitUntilSelected(); }

  Task<> Apply() {
    // Stays a failure unless the request has gone through; being at the limit counts as one too.
    Result result = Result::FAILURE;
    // Each branch stores the message that it has started, and a single wait after the try covers
    // them all, as the handler could not wait itself.
    Task<> telling;
    // Checked against the user's own data first, so that at the limit no request is sent.
    if (!UserManager::Instance().User().CanApplyFriend()) {
      telling = WaitUntilRead(AlertsFactory::CreateFriendApplyMax());
    } else {
      try {
        co_await UnderLock(Endpoints::FriendApplyAPIWithUserUqId(friendId_).SendAsync());
        result = Result::SUCCESS;
        telling = WaitUntilRead(AlertsFactory::CreateFriendApplySuccess());
      } catch (const APIErrorException& error) {
        telling = TellAPIError(error.APIError);
      }
    }
    co_await telling;
    // Comes last, since the owner answers it by popping this controller.
    ended_(result);
  }

  const std::string friendId_;
  const std::function<void(Result)> ended_;
  std::shared_ptr<FriendConfirmView> view_;
};

// Holds the id between searches and pushes a FriendApplyViewController for each one. Whatever the
// result, that screen is popped and the player is back at the search.
class FriendSearchViewController : public AppViewController {
 public:
  explicit FriendSearchViewController(DisplayObjectContainer& container)
      : AppViewController(container, Content::FRIEND_SEARCH, "戦友 検索") {}

  // Only the view goes; the id stays in the controller, and Enter hands it to the next view.
  void Disappear(bool animated) override {
    EndView(view_);
    AppViewController::Disappear(animated);
  }

 private:
  Task<> Enter() override {
    co_await LoadSwfBundles(LinkageSWF::FRIEND);
    view_ = View().AddChild(std::make_shared<FriendSearchView>(friendId_, [this](const std::string& id) {
      // Stored before the other screen is pushed, so that after a failure or a cancelled request
      // the player can correct the id instead of typing it again.
      friendId_ = id;
      Push(std::make_shared<FriendApplyViewController>(Container(), id,
                                                       WhileAlive([this](FriendApplyViewController::Result result) {
                                                         // Cleared before the pop, so that a view made by
                                                         // Enter after it starts with an empty field.
                                                         if (result == FriendApplyViewController::Result::SUCCESS)
                                                           friendId_.clear();
                                                         NavigationController()->PopViewController();
                                                       })));
    }));
  }

  std::string friendId_;  // kept until a request has been sent
  std::shared_ptr<FriendSearchView> view_;
};

}  // namespace

ScreenPtr MakeFriendSearch(DisplayObjectContainer& container) {
  return std::make_shared<FriendSearchViewController>(container);
}

}  // namespace game
