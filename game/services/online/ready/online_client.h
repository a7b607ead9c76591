// Who looks for a battle: what matchmaking and the ready room ask of the program around them. A test can hold two.
#pragma once

#include <functional>
#include <memory>

#include "game/definitions/app/session.h"
#include "game/services/server/api_request.h"

namespace game {

struct PvPNetwork;
struct PvPReadyLog;

struct OnlineClient {
  std::function<ImmutableSessionModel()> Session;
  std::function<Task<>()> RetrieveNewSession;
  std::function<int()> Strength;
  std::shared_ptr<PvPNetwork> Network;
  PvPReadyLog* Log = nullptr;  // outlives the room

  // What his screens allow just now.
  std::function<bool()> ConnectableLive = [] { return true; };
  std::function<bool()> ConnectablePlay = [] { return true; };
  std::function<bool()> ValidConfirmInvitationState = [] { return true; };

  static OnlineClient LoggedIn();  // the player of the UserManager

  void Send(const APIRequest& request, APISuccess success = nullptr, APIFailure failure = nullptr) const;

  // What `read` makes of the answer. Fails with an APIErrorException, also when `read` throws.
  template <class Read>
  auto Ask(const APIRequest& request, Read read) const {
    const CompletionSource<std::invoke_result_t<Read, const JsonNode&>> answered;
    Send(
        request, [answered, read](const JsonNode& data) { answered.SetResult(read(data)); },
        APIRequest::FailureOf(answered.GetTask().Operation()));
    return answered.GetTask();
  }
};

}  // namespace game
