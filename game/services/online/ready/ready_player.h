// The own side of the ready room: an invitation, followed by the exchange of the decks.
#pragma once

#include "game/services/online/ready/invite_connection.h"

namespace game {

class AbstractBattleAreaModel;

// What goes with the play connection, beside the Invitation.
struct DeckExchange {
  PvPOpponentPtr Opponent;
  std::shared_ptr<CardDeckModel> OwnDeck, OpponentDeck;
  std::shared_ptr<const AbstractBattleAreaModel> TargetBattleArea;
  int OpponentDeckNo = 0;
  std::string OpponentTrialDeckId;
  std::string OwnDeckGroupNo, OpponentDeckGroupNo;  // of the royal battle
};

class PvPReadyPlayer final : public InviteConnection, public DeckExchange {
 public:
  static constexpr int DECK_TIMEOUT_SECONDS = 40;
  using OnAPIError = std::function<void(const APIError&)>;

  PvPReadyPlayer(OnlineClient client, OnActionError onActionError, OnAPIError onAPIError);

  bool StartInviteAsHost(PvPOpponentPtr opponent, PvPReadyType type, DeckKind deckKind, std::string boardId,
                         std::string pvpGroup);
  JsonNode RoomPayload() const;
  Steps RetrieveOpponent();  // a failure is an error without a message

  void SetOwnDeck(std::shared_ptr<CardDeckModel> deck, std::shared_ptr<const AbstractBattleAreaModel> area);

  // The host sends first, and the guest answers last. Between people these end with ReadyCompleted.
  Steps ShareDeckAsHost();
  Steps ShareDeckAsGuest();
  Steps ShareDeckGroupNo();
  Steps ShareDeckWithNPC();

 private:
  void ResetSession() override;
  Steps WaitOwnDeck();
  Steps SendGameOwnDeckNo();
  Steps WaitOpponentDeckNo();
  Steps RetrieveOpponentDeck();
  Steps SendOwnDeckGroupNo();
  Steps WaitOpponentDeckGroupNo();
  Steps RetrieveDeck(APIRequest request, DeckKind kind, std::shared_ptr<CardDeckModel>& deck);
  Steps FailAPI(APIError error);
  Steps FailWithoutDeck();
  std::optional<std::string_view> ColosseumId() const;

  const OnAPIError onAPIError_;
};

}  // namespace game
