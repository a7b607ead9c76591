// How a play connection finds out that its link, or its opponent, is gone.
#pragma once

#include <functional>
#include <list>
#include <memory>
#include <string>

#include "engine/base/json.h"
#include "engine/run/task.h"
#include "game/base/signal_of.h"

namespace game {

class PvPPlayConnection;

// Runs as long as its connection holds it.
class ILiveStatus {
 public:
  virtual ~ILiveStatus() = default;
  virtual void Update(double now) = 0;  // once a frame
  virtual void Reset(double now) = 0;   // something else has been sent

  double LastTimeBefore = 0;  // when the link was last confirmed, in Unix milliseconds
};

// In the ready room: a ping after 3 s without traffic. Four that cannot be sent end the session.
std::shared_ptr<ILiveStatus> MakeHeartBeat(PvPPlayConnection& connection, double now);
// In a battle: asks after the opponent every 15 s. Nobody echoes that: his own question is the answer.
std::shared_ptr<ILiveStatus> MakeOpponentLiveStatus(PvPPlayConnection& connection, double now);

// Tokens that wait for their reply, and the replies for whoever wants them.
class OpponentEcho {
 public:
  static constexpr float TIMEOUT_SECONDS = 5;

  SignalOf<const std::string&, const JsonNode&> EchoReplyHandler;
  void SetContent(const std::string& token, const JsonNode& content) const { EchoReplyHandler.Raise(token, content); }

  // Throws for a token that is waiting already.
  void Register(std::string token, std::function<void()> replied, std::function<void()> timeout);
  void GotReply(std::string_view token);
  bool HasToken(std::string_view token) const;

 private:
  struct EchoToken {
    std::string Token;
    bool Replied = false;
    Task<> wait = {};
  };
  Steps Wait(std::list<EchoToken>::iterator token, std::function<void()> replied, std::function<void()> timeout);

  std::list<EchoToken> tokens_;
};

}  // namespace game
