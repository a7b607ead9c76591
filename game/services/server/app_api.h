// A request under way, and what the whole program hears of requests: situations that no single screen can handle.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "engine/run/signal.h"
#include "game/definitions/app/session.h"
#include "game/services/server/api_request.h"

namespace game {

class PayloadCipher;

enum class APIEvent {
  // In place of the request's success or failure. All but the last two carry an APIError.
  AppMaintenanceEvent,
  SessionExpiredEvent,  // whoever renews the session calls SendWithNewSession
  SessionInvalidEvent,
  TembrilTokenExpiredEvent,
  AccountBanEvent,
  TembrilTokenOtherIdEvent,
  AppUpdateEvent,          // NewVersion
  MasterUpdateErrorEvent,  // Error, Callback
  // Before a success.
  LiveStatusEvent,       // IsLiveMaintenance has changed
  FirstPlayStatusEvent,  // FirstPlayStatus
  // After it.
  DeliveredEvent,
};

struct APIEventArgs {
  std::shared_ptr<AppAPI> API = {};  // keep it to send it again
  game::APIError APIError = {};
  std::string NewVersion = {};
  std::string Error = {};               // to show
  std::function<void()> Callback = {};  // once the player has read it: the master is deleted and loaded again
  bool IsLiveMaintenance = false;
  int FirstPlayStatus = 0;  // the number of a FirstPlayStatus
};

// Owns itself until it has ended. Scene changes and the stopping of all routines do not touch it.
class AppAPI : public std::enable_shared_from_this<AppAPI> {
 public:
  [[nodiscard]] static Subscription Subscribe(APIEvent event, std::function<void(const APIEventArgs&)> handler);
  static bool IsLiveMaintenance();  // as the last success has told
  static int RequestsUnderWay();    // that wait for a server, not for the player
  [[nodiscard]] static Subscription CountAsUnderWay();

  // Made by APIRequest::Send.
  AppAPI(APIRequest request, std::optional<ImmutableSessionModel> session, APISuccess success, APIFailure failure);

  void Send();  // nothing while it is under way
  void Resend();
  void SendWithNewSession(const ImmutableSessionModel& session);  // nothing for a request without a session
  void Abort();                                                   // ends the attempt, and calls nobody back
  void Fail(const APIError& error);  // for the handler of an event that gives up: the sender hears of it

  const APIRequest& Request() const { return request_; }
  std::string Url() const;
  double SentAt() const { return sentAt_; }  // when the first attempt began, as seconds since the program's start
  const JsonNode& ReceivedNode() const { return receivedNode_; }  // the whole answer of the last success

 private:
  struct Answer {
    JsonNode node;           // missing: it could not be deciphered
    bool isTrusted = false;  // it did not come over the network in the clear
  };

  Task<> Run(CancellationToken token);
  Task<Answer> AskServer(CancellationToken token);
  Task<Answer> LoadMockJSON();
  Task<std::string> Post(CancellationToken token);  // with its retries
  Task<> UpdateMasters(JsonNode answer);
  std::string Body() const;
  static Answer Read(const std::string& text, const PayloadCipher& cipher);  // on a worker

  void CheckJSON(const Answer& answer);
  void OnAPISucceed(const JsonNode& answer);
  void ForceUpdate(const JsonNode& data, std::string_view newVersion);
  void Deliver(const JsonNode& data);
  void Raise(APIEvent event, APIEventArgs args);

  const APIRequest request_;
  std::optional<ImmutableSessionModel> session_;
  APISuccess success_;
  APIFailure failure_;
  JsonNode receivedNode_;
  CancellationSource abort_;
  bool isUnderWay_ = false;
  double sentAt_ = 0;
  Subscription counted_;
  int retryCount_ = 0;  // over its whole life
};

}  // namespace game
