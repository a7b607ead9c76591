#include "game/services/data/paying.h"

#include <map>

#include "engine/run/loop_state.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/app_api.h"

namespace game {
namespace {

// By what they ask for, without the transaction id.
struct Unanswered {
  std::weak_ptr<UserManager> player;
  std::map<std::string, APIRequest> requests;
};

// Whoever has logged in anew has seen what he has.
std::map<std::string, APIRequest>& UnansweredRequests() {
  Unanswered& state = LoopState<Unanswered>();
  const std::shared_ptr<UserManager> player = UserManager::Instance().shared_from_this();
  if (state.player.lock() != player) state = {player, {}};
  return state.requests;
}

}  // namespace

std::string IntentionOf(const APIRequest& request) {
  JsonNode data = request.Data();
  data.Remove("transaction_id");
  return request.Path() + data.Write();
}

bool IsUnanswered(const APIRequest& request) {
  return UnansweredRequests().contains(IntentionOf(request));
}

bool IsAnswered(const APIError& error) {
  return error.ReceivedNode != nullptr || error.Status == APIStatus::JSON_PARSING_PHASE_EXCEPTION;
}

void SendPaying(const APIRequest& request, APISuccess success, APIFailure failure) {
  const std::string intention = IntentionOf(request);
  APIRequest sent = request;
  bool isRepeated = false;
  if (request.Has(APIFlags::TRANSACTION)) {
    const auto [known, isNew] = UnansweredRequests().try_emplace(intention, request);
    sent = known->second;
    isRepeated = !isNew;
  }
  const auto answered = [intention] { UnansweredRequests().erase(intention); };
  sent.Send(
      [answered, isRepeated, success = std::move(success)](const JsonNode& data) {
        answered();
        if (isRepeated) UserManager::Instance().DoubtPossessions();  // it tells the amounts of that time
        if (success) success(data);
      },
      [answered, failure = std::move(failure)](const APIError& error) {
        if (IsAnswered(error)) answered();
        UserManager::Instance().DoubtPossessions();
        if (failure) failure(error);
      });
}

}  // namespace game
