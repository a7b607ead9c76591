// Requests that pay, draw, grow or trade. Their answer may be lost after the server has acted, and the player, who
// knows nothing of it, tries again.
//
//   Task<Result> buying = SendPaying<Result>(Endpoints::ReverseCoinShopBuyCardAPI(goods, 1));
//   Result result = co_await buying;  // or an APIErrorException
#pragma once

#include <concepts>
#include <string>
#include <type_traits>
#include <utility>

#include "game/services/server/api_request.h"

namespace game {

// When the same thing (path and keys) was asked for before and never answered, the earlier request goes out again: its
// transaction id keeps it from taking effect twice. Any answer of the server ends that, a refusal too. After a failure
// the player's possessions are in doubt (UserManager::DoubtPossessions); AppViewController::Run and CardParting::Send
// fetch them anew when he has read the error. An answer to an earlier attempt leaves them in doubt, too: it tells the
// amounts of that time. Whoever shows them then calls SettlePossessions.
void SendPaying(const APIRequest& request, APISuccess success, APIFailure failure);

template <std::invocable<const JsonNode&> Make>
auto SendPaying(const APIRequest& request, Make make) -> Task<std::invoke_result_t<Make&, const JsonNode&>> {
  CompletionSource<std::invoke_result_t<Make&, const JsonNode&>> source;
  SendPaying(
      request, [source, make](const JsonNode& data) { source.SetResult(make(data)); },
      APIRequest::FailureOf(source.GetTask().Operation()));
  return source.GetTask();
}
template <class Record = JsonNode>
Task<Record> SendPaying(const APIRequest& request) {
  return SendPaying(request, [](const JsonNode& data) { return Record(data); });
}

std::string IntentionOf(const APIRequest& request);  // what it asks for: equal for two that differ in their id alone

// Whether the same thing was asked for and never answered. It may be paid already, so what the player has left says
// nothing about whether he may ask again.
bool IsUnanswered(const APIRequest& request);

// Whether the server has said how a request ended. Otherwise it may or may not have taken effect.
bool IsAnswered(const APIError& error);

}  // namespace game
