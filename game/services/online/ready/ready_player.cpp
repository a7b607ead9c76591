/*
 * Takes the own side through the exchange of decks: waits for the player's choice, lets the server
 * answer with that deck, swaps numbers with the opponent and loads his deck. The ShareDeck methods
 * set the order for host, guest, groups and computer out of small steps. What the steps learn is
 * kept in the inherited DeckExchange, which ResetSession empties with the rest of the session. A
 * step that fails on an API error calls back and then waits for ever, so the owner has to stop the
 * routine.
 */
#include "game/services/online/ready/ready_player.h"

#include "engine/base/number_text.h"
#include "game/definitions/decks/deck_definition.h"
#include "game/models/decks/deck.h"
#include "game/models/selection/battle_area.h"
#include "game/services/online/pvp_ready_log.h"
#include "game/services/server/endpoints.h"

namespace game {

PvPReadyPlayer::PvPReadyPlayer(OnlineClient client, OnActionError onActionError, OnAPIError onAPIError)
    : InviteConnection(std::move(client), "pvp", "", true, std::move(onActionError)),
      onAPIError_(std::move(onAPIError)) {}

void PvPReadyPlayer::ResetSession() {
  InviteConnection::ResetSession();
  // Assigning an empty exchange drops opponent, decks and numbers of the last meeting together; a
  // field added to DeckExchange is reset without a further line here.
  static_cast<DeckExchange&>(*this) = {};
}

bool PvPReadyPlayer::StartInviteAsHost(PvPOpponentPtr opponent, PvPReadyType type, DeckKind deckKind,
                                       std::string boardId, std::string pvpGroup) {
  // Reads the opponent, who must not be null, before he is moved into the field. A refused start
  // returns before the fields below are written.
  if (!InviteConnection::StartInviteAsHost(opponent->PlayServer, opponent->UserId, type)) return false;
  Opponent = std::move(opponent);
  TargetDeckKind = deckKind;
  BoardId = std::move(boardId);
  PvPGroup = std::move(pvpGroup);
  return true;
}

JsonNode PvPReadyPlayer::RoomPayload() const {
  JsonNode payload =
      JsonNode::Object({{"deck_kind", DeckDefinition::ToLower(TargetDeckKind)}, {"board_type_id", BoardId}});
  if (!PvPGroup.empty()) payload.Set("pvp_group", PvPGroup);
  return payload;
}

Steps PvPReadyPlayer::RetrieveOpponent() {
  const Task<PvPOpponentPtr> asking =
      Client.Ask(Endpoints::PvPBattleOpponentAPI(OpponentId, false),
                 [](const JsonNode& data) { return std::make_shared<PvPBattleOpponentModel>(data); });
  while (!asking.IsDone()) co_yield NEXT_FRAME;
  // The empty message leaves the choice to PvPReady::OnActionError: a notice of a cut connection
  // for a player who is awaited, otherwise listening again.
  if (asking.Operation()->Error()) co_yield Fail(PvPReadyStatus::UNKNOWN, "");
  Opponent = *asking.Operation()->value;
}

// The deck must not be null, since its number is logged first. Storing it ends the loop in
// WaitOwnDeck. The area may be null and matters only to ColosseumId.
void PvPReadyPlayer::SetOwnDeck(CardDeck deck, std::shared_ptr<const AbstractBattleAreaModel> area) {
  Client.Log->SelectedOwnDeckNo = deck->No;
  OwnDeck = std::move(deck);
  TargetBattleArea = std::move(area);
}

// --- The orders

Steps PvPReadyPlayer::ShareDeckAsHost() {
  co_yield WaitOwnDeck();
  // The host has to send before he waits: the guest begins by waiting, and if both did so they
  // would stand still until the timeout.
  co_yield SendGameOwnDeckNo();
  co_yield WaitOpponentDeckNo();
  co_yield RetrieveOpponentDeck();
  ReadyCompleted = true;
}

Steps PvPReadyPlayer::ShareDeckAsGuest() {
  co_yield WaitOpponentDeckNo();
  co_yield WaitOwnDeck();
  co_yield RetrieveOpponentDeck();
  // Sent only when the host's deck has been loaded, so a guest who could not load it never answers
  // with his number.
  co_yield SendGameOwnDeckNo();
  ReadyCompleted = true;
}

Steps PvPReadyPlayer::ShareDeckGroupNo() {
  if (IsHost) co_yield SendOwnDeckGroupNo();
  co_yield WaitOpponentDeckGroupNo();
  if (!IsHost) co_yield SendOwnDeckGroupNo();
  ReadyCompleted = true;
}

Steps PvPReadyPlayer::ShareDeckWithNPC() {
  co_yield WaitOwnDeck();
  // No number goes over the connection here: the computer's deck comes with the opponent.
  OpponentDeck = Opponent->NPCDeck;
  if (!OpponentDeck) co_yield FailWithoutDeck();
  Client.Log->ReceivedFromOpponentDeckNo = NumberText(OpponentDeck->No);
}

// --- Decks

Steps PvPReadyPlayer::WaitOwnDeck() {
  while (!OwnDeck) {
    if (DisconnectedInWaitingDeck) co_yield FailCutOff();
    co_yield NEXT_FRAME;
  }
  const DeckKind kind = OwnDeck->Kind();
  if (kind == DeckKind::TRIAL_DECK) co_return;
  // OwnDeck is both the source of the request and the place to fill, so the player's choice is
  // replaced by the server's version of it. A trial deck has returned above and stays as it was
  // given.
  co_yield RetrieveDeck(Endpoints::PvPBattleDeckAPI(OwnDeck->No, kind, ColosseumId()), kind, OwnDeck);
}

Steps PvPReadyPlayer::SendGameOwnDeckNo() {
  JsonNode content = JsonNode::Object({{"deck_no", NumberText(OwnDeck->No)}});
  if (OwnDeck->Kind() == DeckKind::TRIAL_DECK) content.Set("trial_deck_id", OwnDeck->TrialDeckId);
  Client.Log->CheckSendOwnDeckNo(PvPType, IsHost, OwnDeck->No);
  return SendGame(CommandType::DECK_NO, content, "自分のデッキ送信に失敗しました");
}

Steps PvPReadyPlayer::WaitOpponentDeckNo() {
  JsonNode content;
  co_yield ReceiveGame(CommandType::DECK_NO, DECK_TIMEOUT_SECONDS, "対戦相手のデッキ通知の待機にタイムアウトしました。",
                       content);
  const std::optional<int> no = TryReadNumber<int>(content["deck_no"].Value());
  const std::optional<std::string> received = no ? std::optional(NumberText(*no)) : std::nullopt;
  // Logged before the test below, so an unreadable number leaves a trace too, as an empty
  // optional.
  PvPReadyLog::CheckOpponentDeckNo(PvPType, IsHost, std::nullopt, received);
  if (!no) co_yield FailWithoutDeck();
  OpponentDeckNo = *no;
  OpponentTrialDeckId = content["trial_deck_id"].Value();
  Client.Log->ReceivedFromOpponentDeckNo = received;
}

Steps PvPReadyPlayer::RetrieveOpponentDeck() {
  using namespace Endpoints;
  if (!OpponentTrialDeckId.empty())
    return RetrieveDeck(PvPBattleOpponentTrialDeckAPI(OpponentId, OpponentTrialDeckId), DeckKind::TRIAL_DECK,
                        OpponentDeck);
  // A deck that came without a trial id is taken to be of the same kind as ours. If ours is a
  // trial deck, that kind would not fit, and NORMAL is asked for.
  const DeckKind kind = OwnDeck->Kind() == DeckKind::TRIAL_DECK ? DeckKind::NORMAL : OwnDeck->Kind();
  return RetrieveDeck(PvPBattleOpponentDeckAPI(OpponentId, OpponentDeckNo, kind, ColosseumId(), std::nullopt), kind,
                      OpponentDeck);
}

Steps PvPReadyPlayer::RetrieveDeck(APIRequest request, DeckKind kind, CardDeck& deck) {
  struct Answer {
    CardDeck deck;
    std::optional<APIError> error;
  };
  // Shared with both callbacks, because the routine can be stopped while the request is under way.
  // A late answer then writes into this object and not into a routine that is gone.
  const auto answer = std::make_shared<Answer>();
  const auto read = [answer, kind](const JsonNode& data) {
    answer->deck = std::make_shared<CardDeckModel>(std::make_shared<DeckKindInfoModel>(kind), data, nullptr);
  };
  Client.Send(request, read, [answer](const APIError& error) { answer->error = error; });
  while (!answer->deck && !answer->error && !DisconnectedInWaitingDeck) co_yield NEXT_FRAME;
  // The disconnection is tested first, so it wins over an answer that came in the same frame.
  if (DisconnectedInWaitingDeck) co_yield FailCutOff();
  if (answer->error) co_yield FailAPI(*answer->error);
  deck = answer->deck;
}

// The view points into the Id of TargetBattleArea, so it must be used before SetOwnDeck or
// ResetSession replaces the area.
std::optional<std::string_view> PvPReadyPlayer::ColosseumId() const {
  if (!TargetBattleArea || !DeckDefinition::IsColosseumDeck(TargetBattleArea->TargetDeckKind)) return std::nullopt;
  return TargetBattleArea->Id;
}

// --- Groups of decks

Steps PvPReadyPlayer::SendOwnDeckGroupNo() {
  while (OwnDeckGroupNo.empty()) co_yield NEXT_FRAME;
  const JsonNode content = JsonNode::Object({{"deck_group_no", OwnDeckGroupNo}});
  co_yield SendGame(CommandType::DECK_NO, content, "自分のデッキグループの送信に失敗しました");
}

Steps PvPReadyPlayer::WaitOpponentDeckGroupNo() {
  JsonNode content;
  co_yield ReceiveGame(CommandType::DECK_NO, DECK_TIMEOUT_SECONDS,
                       "対戦相手のデッキグループの待機にタイムアウトしました。", content);
  const std::optional<int> no = TryReadNumber<int>(content["deck_group_no"].Value());
  if (!no) co_yield FailWithoutDeck();
  OpponentDeckGroupNo = NumberText(*no);
}

Steps PvPReadyPlayer::FailAPI(APIError error) {
  onAPIError_(error);
  // Never ends, so a caller's co_yield does not come back, and the lines after it may rely on the
  // value that was tested. The routine disappears when its slot is stopped, as
  // PvPReady::OnAPIError does.
  for (;;) co_yield NEXT_FRAME;
}

Steps PvPReadyPlayer::FailWithoutDeck() {
  return FailAPI(APIError(APIStatus::ERRORS_DECK_NOSUCHDECK, "OpponentDeckNo or OwnDeck is null."));
}

}  // namespace game
