// Requests that pay, draw, grow or trade, or bring something once. Their answer may be lost after the server has acted,
// and the player, who knows nothing of it, tries again.
//
//   Task<Result> buying = SendPaying<Result>(Endpoints::ReverseCoinShopBuyCardAPI(goods, 1));
//   Result result = co_await buying;  // or an APIErrorException
//
// When the same thing (path and keys) was asked for before and never answered, the earlier request goes out again: its
// transaction id keeps it from taking effect twice. That ends with any answer of the server, a refusal too, and as soon
// as the player has been shown how things stand, for then he wants it once more. The lists of the feature see to that
// by themselves when they are asked for, and so does a login. What no list shows, such as a lost battle that is tried
// again, is stored before it is sent, and outlives the program.
//
// What the answer gives or takes is in the player's record before anybody reads it, also when the screen that has asked
// is gone (UserManager::TakeOver).
//
// After a failure the player's possessions are in doubt (UserManager::DoubtPossessions), and after the answer to an
// earlier attempt, too: it tells the amounts of that time. They are fetched anew when the player has read an error
// (AppViewController::Run, CardParting::Send). Whoever shows them after an answer calls SettlePossessions.
#pragma once

#include <concepts>
#include <functional>
#include <string>
#include <type_traits>
#include <utility>

#include "game/services/server/api_request.h"

namespace game {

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

// Whether the same thing was asked for and never answered. It may be paid already, so what the player has left says
// nothing about whether he may ask again.
bool IsUnanswered(const APIRequest& request);

// Cards that are only offered are shown again, the same ones, until the player has taken them or given them up: the
// program may end before that.
void EndOffer(const APIRequest& request);

// A battle may have begun of which the player has not heard.
bool HasUnansweredStart();

// For what tells how things stand, and some news once. When its last answer was lost, that is asked for first, for the
// sake of its news, and then the present. `make` reads the present with all news.
JsonNode WithNewsOf(const JsonNode& earlier, const JsonNode& present);
JsonNode TakeUntold(const APIRequest& request);  // the last answer of AskBesideNews, once
JsonNode IfReadable(const JsonNode& answer, const std::function<void(const JsonNode&)>& read);  // else nothing
template <std::invocable<const JsonNode&> Make>
auto AskForNews(APIRequest request, Make make) -> Task<std::invoke_result_t<Make&, const JsonNode&>> {
  JsonNode earlier;
  if (IsUnanswered(request)) {
    earlier = co_await SendPaying(request);
  }
  if (const JsonNode untold = TakeUntold(request)) earlier = earlier ? WithNewsOf(untold, earlier) : untold;
  earlier = IfReadable(earlier, make);  // its news are not worth the present
  auto asking = SendPaying(request, [earlier, make](const JsonNode& data) { return make(WithNewsOf(earlier, data)); });
  try {
    co_return co_await asking;
  } catch (const APIErrorException&) {
    if (!earlier) throw;
  }
  co_return make(earlier);  // rather than never to tell them
}
template <class Record>
Task<Record> AskForNews(const APIRequest& request) {
  return AskForNews(request, [](const JsonNode& data) { return Record(data); });
}

// For whoever wants to know something else from such an answer: its news are told by the next AskForNews.
Task<JsonNode> AskBesideNews(APIRequest request);

// Whether the server has said how a request ended. Otherwise it may or may not have taken effect.
bool IsAnswered(const APIError& error);

}  // namespace game
