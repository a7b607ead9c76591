// The ready room: takes two players from an invitation to the moment when both know both decks.
//
//   host   Invite ------------------------> SetDeckEvent, SetOwnDeck --> ReadyCompleteEvent
//   guest  AuthLive, InviteEvent, Accept -> SetDeckEvent, SetOwnDeck --> ReadyCompleteEvent
//
// A handler may call any operation, but must not delete the room.
#pragma once

#include "game/base/signal_of.h"
#include "game/services/online/ready/ready_player.h"

namespace game {

struct LiveStatusEventArgs;

class PvPReady {
 public:
  explicit PvPReady(OnlineClient client);
  ~PvPReady() { Destroy(); }

  SignalOf<const PvPReadyInviteEventArgs&> InviteEvent;
  SignalOf<const PvPReadyOpponentRejectEventArgs&> OpponentRejectEvent;
  SignalOf<const PvPReadyConfirmDeckEventArgs&> SetDeckEvent;
  SignalOf<const PvPReadyOpponentLeaveEventArgs&> OpponentLeaveEvent;
  SignalOf<const PvPReadyCompleteEventArgs&> ReadyCompleteEvent;
  SignalOf<const RoyalBattleReadyCompleteEventArgs&> RoyalBattleReadyCompleteEvent;
  SignalOf<const PvPReadyActionErrorEventArgs&> ActionErrorEvent;
  SignalOf<const PvPReadyAPIErrorEventArgs&> APIErrorEvent;

  bool RunningReadyProccess() const { return isRunning_; }  // an invitation has been sent or taken
  const OnlineClient& Client() const { return player_.Client; }

  void AuthLive();  // gives up what is under way, and listens for invitations if that is allowed
  bool Invite(PvPReadyType type, DeckKind deckKind, PvPOpponentPtr opponent, std::string boardId,
              std::string pvpGroup = {});  // false: it cannot begin
  void BattleToNPC(PvPReadyType type, DeckKind deckKind, PvPOpponentPtr opponent, std::string boardId);
  void Accept(bool accepted, JsonNode acceptInfo = {});  // who refuses does not listen again by himself
  void SetOwnDeck(std::shared_ptr<CardDeckModel> deck, std::shared_ptr<const AbstractBattleAreaModel> area = nullptr);
  void SetOwnDeckGroupNo(int groupNo);
  void Leave(bool forcePlay);  // the connection of a completed room stays open unless it is forced
  void Destroy();

 private:
  Steps Listen();
  Steps Host();
  Steps ShareDecks();
  Steps CheckDisconnectedOpponent();
  void StopAllRoutines();
  void ReadyComplete();
  void OnLiveStatus(const LiveStatusEventArgs& status);
  void OnActionError(PvPReadyStatus status, const std::string& message);
  void OnAPIError(const APIError& error);

  PvPReadyPlayer player_;
  RoutineSlot host_, guest_, check_;
  Subscription liveStatus_;
  bool isRunning_ = false, isDestroyed_ = false;
};

}  // namespace game
