// The layer above the tabs on which an online battle is prepared, and the base of its screens. It lives as long as the
// main scene, mostly hidden, so that an invitation reaches the player wherever he is.
#pragma once

#include "game/models/selection/practice.h"
#include "game/services/online/ready/pvp_ready.h"
#include "game/ui/frame/navigation_controller.h"
#include "game/ui/frame/shared_screens.h"

namespace game {

class Alert;

class PvPReadyNavigationController final : public AppNavigationController, public IReadyLayer {
 public:
  PvPReadyNavigationController(DisplayObjectContainer& container, const ReadyLayerScreen& layer);

  PvPReady Ready;
  std::shared_ptr<AbstractPvPReadyInfoModel> ReadyInfo;  // never null; empty while nothing is prepared
  std::shared_ptr<CardDeckModel> SelectedDeck;

  void Appear(bool animated, game::Content::Name destination, const NavigationOptions& options) override;
  void Disappear(bool animated) override;
  void Destroy() override;
  void PopToTopViewController(game::Content::Name destination, const NavigationOptions& options) override;

  bool RunningReadyProccess() const override { return Ready.RunningReadyProccess(); }
  void StartReady(PvPReadyType type, std::shared_ptr<AbstractPvPReadyInfoModel> info) override;

  // Both let the room listen for invitations again.
  void CancelPvPReady(bool forcePlay = false);
  void PushReadyFailure(PvPFailureReason reason);

 private:
  void Show() { AppearAndEnter(true, {}, {}); }
  PvPReadyType CurrentDisplayReadyType() const;
  void Subscribe();

  void OnInvite(const PvPReadyInviteEventArgs& invitation);
  Task<> ConfirmInvitation(PvPReadyInviteEventArgs invitation);
  void HideInviteAlert();
  void OnSetDeck(const PvPReadyConfirmDeckEventArgs& room);
  void OnReadyComplete(const PvPReadyCompleteEventArgs& room);
  void MoveToPvPBattle(const PvPReadyCompleteEventArgs& room);
  void MoveToRoyalBattle(const RoyalBattleReadyCompleteEventArgs& room);
  bool Validate(const std::string& errorMessage);
  void ShowPvPFailureReasonAlert(std::string_view status, std::string description);

  bool appeared_ = false;
  std::vector<Subscription> events_;
  Task<> confirming_;
  Handle<Alert> inviteAlert_;
};

// A screen of the layer never hides it, nor shows the failure itself: it asks the layer.
class AbstractPvPReadyViewController : public AppViewController {
 public:
  // The two kinds that are presented above the layer's navigation bar name the layer's own container.
  AbstractPvPReadyViewController(PvPReadyNavigationController& layer, PvPReadyType readyType,
                                 game::Content::Name content, std::optional<std::string> title,
                                 DisplayObjectContainer* container = nullptr);

  const PvPReadyType ReadyType;

  void Disappear(bool animated) override;
  void Destroy() override;

  // What the room tells. True: this screen has dealt with it.
  virtual bool AcceptInviteAsGuest() { return false; }
  virtual bool OnOpponentLeave() { return false; }

 protected:
  const AbstractPvPReadyInfoModel& Info() const { return *layer_.ReadyInfo; }
  std::string GetBoaradId() const;

  // These three last until the screen disappears.
  void OnBackKey(std::function<void()> action);
  void KeepAwake();
  template <class T>
  T& ShowView(std::shared_ptr<T> view) {
    RemoveView();
    shown_ = view;
    return *View().AddChild(std::move(view));
  }
  void RemoveView();

  // For buttons and alerts.
  std::function<void()> Cancelling();
  std::function<void()> Failing(PvPFailureReason reason);
  void TellAndCancel(const std::optional<std::string>& title, std::string_view message);

  PvPReadyNavigationController& layer_;

 private:
  void Release();

  std::shared_ptr<AppDisplayObjectContainer> shown_;
  Subscription backKey_;
  bool keepsAwake_ = false;
};

// --- Its screens

ScreenPtr MakeSelectDeck(PvPReadyNavigationController& layer, PvPReadyType type);  // or a group of decks
ScreenPtr MakeSearch(PvPReadyNavigationController& layer, PvPReadyType type);
ScreenPtr MakeOpponentList(PvPReadyNavigationController& layer, PvPReadyType type, PvPBattleOpponentListModel opponents,
                           std::string reservedTicket = {});
ScreenPtr MakeInviteAccept(PvPReadyNavigationController& layer, PvPReadyType type);
ScreenPtr MakePracticeBattlePreview(PvPReadyNavigationController& layer, const PvPReadyConfirmDeckEventArgs& room);
ScreenPtr MakeReadyCompleted(PvPReadyNavigationController& layer, PvPReadyType type, std::function<void()> completed);
ScreenPtr MakeReadyFailure(PvPReadyNavigationController& layer, PvPReadyType type, PvPFailureReason reason);

// --- What several of them need

inline constexpr const char* INVITE_TITLE = "バトル招待";
inline constexpr const char* CANNOT_INVITE_MESSAGE = "バトルの準備を開始できません。時間をおき再度お試しください。";
void ShowLeaderCardOf(const PvPBattleOpponentModel& opponent);

}  // namespace game
