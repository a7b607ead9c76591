// What to do when the live or the play server refuses a step towards the ready room.
#pragma once

#include <string>
#include <string_view>

#include "game/services/online/ready/ready_events.h"

namespace game {

enum class ConnectionStep { AUTH_LIVE, AUTH_PLAY, CREATE_ROOM_AS_HOST, ENTER_ROOM_AS_GUEST };

// For one step: it counts the retries.
class PvPErrorHelper {
 public:
  static constexpr int MAX_RETRY = 10;

  struct Verdict {
    enum Action { RETRY, RETRY_NEW_SESSION, COUNTS_AS_DONE, GIVE_UP } action;
    PvPReadyStatus status;
    float delaySeconds = 0;
    bool needsNewConnection = false;
    std::string message = {};  // for the player; empty: he need not know
  };

  PvPErrorHelper(ConnectionStep step, bool isHost) : step_(step), isHost_(isHost) {}

  static PvPReadyStatus ToStatus(std::string_view error);  // SOCKET_ERROR for a text that names none
  Verdict Judge(std::string_view error);

 private:
  bool RequiredNewSession(PvPReadyStatus status) const;
  bool IsWorthRepeating(PvPReadyStatus status) const;
  std::string MessageFor(PvPReadyStatus status) const;

  ConnectionStep step_;
  bool isHost_;
  int retryCount_ = 0;
};

}  // namespace game
