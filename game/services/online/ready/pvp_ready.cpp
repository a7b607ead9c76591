/*
 * Runs the ready room as three routines, each in its slot: one listens as guest, one invites as
 * host, and one watches for the opponent's disconnection. The first two meet in ShareDecks, which
 * needs SetOwnDeck or SetOwnDeckGroupNo to be called from outside and ends in ReadyComplete. They
 * all work on the one player_, so the path that wins stops the other before the decks are
 * exchanged. Errors of the player come back through OnActionError and OnAPIError, which stop the
 * routines before they raise an event.
 */
#include "game/services/online/ready/pvp_ready.h"

#include "engine/base/number_text.h"
#include "game/services/data/user_manager.h"
#include "game/services/online/ready/opponent_searcher.h"

namespace game {

PvPReady::PvPReady(OnlineClient client)
    : player_(std::move(client), std::bind_front(&PvPReady::OnActionError, this),
              std::bind_front(&PvPReady::OnAPIError, this)),
      liveStatus_(UserManager::Instance().LiveStatusEvent.Subscribe(std::bind_front(&PvPReady::OnLiveStatus, this))) {}

// Leave has to run before the flag is set, because it returns at once in a destroyed room. For the
// same reason the destructor does no harm after an explicit Destroy.
void PvPReady::Destroy() {
  Leave(false);
  liveStatus_ = nullptr;
  isDestroyed_ = true;
}

void PvPReady::Leave(bool forcePlay) {
  if (isDestroyed_) return;
  isRunning_ = false;
  StopAllRoutines();
  player_.LeaveLive();
  player_.LeavePlay(false, forcePlay);
}

void PvPReady::StopAllRoutines() {
  guest_.Stop();
  host_.Stop();
  check_.Stop();
}

// --- The guest

void PvPReady::AuthLive() {
  if (isDestroyed_) return;
  if (!Client().ConnectableLive()) return Leave(false);
  StopAllRoutines();
  player_.LeavePlay(false, false);
  isRunning_ = false;
  check_.Start(CheckDisconnectedOpponent());
  guest_.Start(Listen());
}

Steps PvPReady::Listen() {
  co_yield player_.WaitAuthLiveAsGuest();
  co_yield player_.WaitInviteAsGuest();
  const bool isTaken = player_.TakeInvitation();
  isRunning_ = true;
  player_.LeaveLive();
  if (!isTaken) co_return;
  // The invitation that was taken wins over one of our own that is still under way, so the host
  // routine ends here.
  host_.Stop();

  co_yield player_.RetrieveOpponent();
  co_yield player_.WaitAuthPlay();
  co_yield player_.WaitEnterRoomAsGuest();
  // AuthLive stops the slot in which this routine runs and starts a new Listen in it, so nothing
  // may follow the call.
  if (player_.MismatchInviteType()) co_return AuthLive();
  while (!Client().ValidConfirmInvitationState()) co_yield NEXT_FRAME;
  // The flag is set before the event, because a handler may call Accept at once, and Accept
  // reports an error while the flag is false.
  player_.WaitingConfirmAcceptAsGuest = true;
  InviteEvent.Raise({player_.PvPType, player_.TargetDeckKind, player_.PvPGroup, player_.Opponent});
  co_yield player_.WaitConfirmAcceptAsGuest();
  co_yield player_.SendGameAcceptToHost("True");
  co_yield ShareDecks();
}

void PvPReady::Accept(bool accepted, JsonNode acceptInfo) {
  if (isDestroyed_ || !player_.WaitingConfirmAcceptAsGuest)
    return OnActionError(PvPReadyStatus::ERRORS_INVALID_STATUS, "バトルの承諾に失敗しました。");
  // Accepting only stores the answer, and Listen goes on from its wait for it. Refusing leaves the
  // room altogether.
  accepted ? player_.SetAcceptStateAsGuest(std::move(acceptInfo)) : Leave(false);
}

// --- The host. He goes on listening until his guest has accepted, for the two may be inviting each other.

bool PvPReady::Invite(PvPReadyType type, DeckKind deckKind, PvPOpponentPtr opponent, std::string boardId,
                      std::string pvpGroup) {
  if (isDestroyed_ || !Client().ConnectablePlay()) return false;
  if (!player_.StartInviteAsHost(std::move(opponent), type, deckKind, std::move(boardId), std::move(pvpGroup)))
    return false;
  isRunning_ = true;
  check_.Start(CheckDisconnectedOpponent());
  host_.Start(Host());
  return true;
}

// Starts no check for a disconnection, since nobody is connected at the other end. Host skips the
// room for such an opponent and goes straight to the decks.
void PvPReady::BattleToNPC(PvPReadyType type, DeckKind deckKind, PvPOpponentPtr opponent, std::string boardId) {
  if (!player_.StartInviteAsHost(std::move(opponent), type, deckKind, std::move(boardId), "")) return;
  isRunning_ = true;
  host_.Start(Host());
}

Steps PvPReady::Host() {
  if (!player_.Opponent->IsNPC) {
    co_yield player_.WaitAuthPlay();
    co_yield player_.WaitCreateRoomAsHost(player_.RoomPayload());
    co_yield player_.WaitAcceptInviteAsHost();
    player_.Opponent->AcceptInfo = player_.AcceptInfo;
  }
  guest_.Stop();
  player_.LeaveLive();
  co_yield ShareDecks();
}

// --- Both

Steps PvPReady::ShareDecks() {
  const bool isAgainstNPC = player_.IsHost && player_.Opponent->IsNPC;
  // This comes before the event because a handler may call SetOwnDeck at once; the exchange below
  // then finds the deck already there.
  player_.SetWaitingDeckStates();
  SetDeckEvent.Raise({player_.PvPType, player_.Opponent, player_.BoardId});
  if (isAgainstNPC)
    co_yield player_.ShareDeckWithNPC();
  else if (PvPReadyDefinitionExtentions::IsRoyalBattle(player_.PvPType))
    co_yield player_.ShareDeckGroupNo();
  else if (player_.IsHost)
    co_yield player_.ShareDeckAsHost();
  else
    co_yield player_.ShareDeckAsGuest();
  ReadyComplete();
}

void PvPReady::SetOwnDeck(std::shared_ptr<CardDeckModel> deck, std::shared_ptr<const AbstractBattleAreaModel> area) {
  if (!isDestroyed_) player_.SetOwnDeck(std::move(deck), std::move(area));
}

void PvPReady::SetOwnDeckGroupNo(int groupNo) {
  if (!isDestroyed_) player_.OwnDeckGroupNo = NumberText(groupNo);
}

// Stops the routines, also the one that is calling, and copies what the battle needs before the
// event is raised, so a handler may leave the room. A royal battle gets the numbers of the groups,
// the other kinds get the decks.
void PvPReady::ReadyComplete() {
  StopAllRoutines();
  const PvPReadyCompletion both{player_.Play,     player_.PvPType, player_.IsHost,
                                player_.Opponent, player_.BoardId, PvPOpponentSearcher::MacthingTimeSeconds()};
  if (PvPReadyDefinitionExtentions::IsRoyalBattle(both.ReadyType))
    RoyalBattleReadyCompleteEvent.Raise({both, player_.OwnDeckGroupNo, player_.OpponentDeckGroupNo});
  else
    ReadyCompleteEvent.Raise({both, player_.OwnDeck, player_.OpponentDeck});
}

Steps PvPReady::CheckDisconnectedOpponent() {
  while (!player_.DisconnectedOpponent()) co_yield NEXT_FRAME;
  if (player_.ReadyCompleted) co_return;  // the battle will notice
  // A copy, because leaving and listening again may reset player_, while the events below still
  // need its ids and flags.
  const Invitation ended = player_;
  const PvPReadyOpponentLeaveEventArgs who{ended.RoomId, ended.OpponentId};
  StopAllRoutines();
  player_.LeavePlay(true, false);
  // Listening begins again before the event, so an operation that the handler calls is not undone
  // by it. If neither flag below was set, the meeting ends without an event.
  AuthLive();
  if (ended.WaitingAcceptInviteAsHost)
    OpponentRejectEvent.Raise(who);
  else if (ended.ReadyStarted)
    OpponentLeaveEvent.Raise(who);
}

void PvPReady::OnLiveStatus(const LiveStatusEventArgs& status) {
  if (!status.IsLiveMaintenance) return isRunning_ ? void() : AuthLive();
  // Asked before Leave, which may clear the state that it looks at.
  const bool isAwaited = player_.IsAwaited();
  Leave(false);
  if (isAwaited) ActionErrorEvent.Raise(PvPReadyActionErrorEventArgs::Maintenance());
}

// An error with a message is told as it stands. Without one, a player who is awaited hears that
// the connection was cut; otherwise the room quietly leaves after a SOCKET_ERROR and listens again
// after anything else.
void PvPReady::OnActionError(PvPReadyStatus status, const std::string& message) {
  StopAllRoutines();
  if (!message.empty()) return ActionErrorEvent.Raise({status, message});
  if (player_.IsAwaited()) return ActionErrorEvent.Raise(PvPReadyActionErrorEventArgs::CutOff());
  status == PvPReadyStatus::SOCKET_ERROR ? Leave(false) : AuthLive();
}

// Unlike OnActionError it never listens again by itself: what follows is up to the handler.
void PvPReady::OnAPIError(const APIError& error) {
  StopAllRoutines();
  APIErrorEvent.Raise({player_.RoomId, player_.OpponentId, error});
}

}  // namespace game
