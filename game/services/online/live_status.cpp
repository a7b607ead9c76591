/*
 * Watches a battle connection by sending messages at intervals and counting failures in a row. The
 * base class decides when to send and lets an outcome through only while its check is alive and
 * has not given up. The derived classes choose the message and what a failure leads to. A
 * confirmation sets the count back to 0; giving up reports the player as disconnected. Apart from
 * these, OpponentEcho waits frame by frame for the reply to a token or for its timeout.
 */
#include "game/services/online/live_status.h"

#include <algorithm>

#include "engine/run/time.h"
#include "game/services/online/play_connection.h"

namespace game {
namespace {

// A message at intervals. Its answers find nobody once the connection has dropped the check.
class PeriodicCheck : public ILiveStatus, public std::enable_shared_from_this<PeriodicCheck> {
 public:
  PeriodicCheck(PvPPlayConnection& connection, double interval, double now)
      : connection_(connection), interval_(interval), next_(now + interval) {}

  void Update(double now) final {
    if (hasGivenUp_ || now < next_) return;
    // Counted from now, not from the missed time, so a long frame is followed by one message and
    // not by several.
    next_ = now + interval_;
    const auto running = [weak = weak_from_this()] {
      const auto check = weak.lock();
      return check && !check->hasGivenUp_ ? check : nullptr;
    };
    Check(
        [running] {
          if (const auto check = running()) check->Confirm();
        },
        [running](const std::string& error) {
          if (const auto check = running()) check->Fail(error);
        });
  }

 protected:
  virtual void Check(PvPConnection::OnSuccess confirmed, PvPConnection::OnError failed) = 0;
  virtual void Fail(const std::string& error) = 0;

  void GiveUp(const std::string& message = {}) {
    // Set before the call, so that whatever the callback sets off finds this check already
    // stopped.
    hasGivenUp_ = true;
    connection_.InvokeDisconnectPlayerCallBack(message);
  }

  PvPPlayConnection& connection_;
  const double interval_;
  double next_;
  int failures_ = 0;  // in a row

 private:
  void Confirm() {
    failures_ = 0;
    LastTimeBefore = GameTime().UnixTime();
  }

  bool hasGivenUp_ = false;
};

class HeartBeat final : public PeriodicCheck {
 public:
  HeartBeat(PvPPlayConnection& connection, double now) : PeriodicCheck(connection, 3, now) {}
  // Puts the ping off by a full interval: a Reset at 10 means the next one at 13.
  void Reset(double now) override { next_ = now + interval_; }

 private:
  void Check(PvPConnection::OnSuccess confirmed, PvPConnection::OnError failed) override {
    connection_.Send(JsonNode::Object({{"action", "ping"}}), std::move(confirmed), std::move(failed));
  }

  void Fail(const std::string&) override {
    // The fourth failure in a row ends it, a lost connection the first.
    if (++failures_ >= 4 || connection_.State() == PvPConnectionState::DISCONNECTED) GiveUp();
  }
};

class OpponentLiveStatus final : public PeriodicCheck {
 public:
  OpponentLiveStatus(PvPPlayConnection& connection, double now) : PeriodicCheck(connection, 15, now) {
    // Creation counts as a sign of life until the first confirmation.
    LastTimeBefore = GameTime().UnixTime();
  }
  void Reset(double) override {}

 private:
  void Check(PvPConnection::OnSuccess confirmed, PvPConnection::OnError failed) override {
    // Listens before sending, so that a quick answer is not missed. Only the opponent's own
    // message confirms, not the sending.
    connection_.ListenOneShot(CommandType::OPPONENT_LIVE_STATUS, [confirmed](const JsonNode&) { confirmed(); });
    connection_.Game(CommandType::OPPONENT_LIVE_STATUS, nullptr, std::move(failed));
  }

  void Fail(const std::string& error) override {
    if (error == PlayServerErrorCode::CLOSED_ROOM) {
      return GiveUp("ネットワークに問題が発生したためバトルを継続できませんでした。");
    }
    // The first four failures lead to a reconnect, or to nothing if the opponent is offline. From
    // the fifth on, an offline opponent raises the handler each time and the check goes on, while
    // other errors end it.
    const bool isFinal = ++failures_ > 4;
    if (error != PlayServerErrorCode::OPPONTN_OFFLINE) return isFinal ? GiveUp() : connection_.Reconnect();
    if (isFinal) connection_.DisconnectEnemyHandler.Raise();
  }
};

}  // namespace

std::shared_ptr<ILiveStatus> MakeHeartBeat(PvPPlayConnection& connection, double now) {
  return std::make_shared<HeartBeat>(connection, now);
}

std::shared_ptr<ILiveStatus> MakeOpponentLiveStatus(PvPPlayConnection& connection, double now) {
  return std::make_shared<OpponentLiveStatus>(connection, now);
}

void OpponentEcho::Register(std::string token, std::function<void()> replied, std::function<void()> timeout) {
  if (HasToken(token)) throw std::logic_error("tried to register duplicate token.: " + token);
  // The wait keeps an iterator to its token, which in a list stays valid while others are added or
  // erased.
  const auto added = tokens_.insert(tokens_.end(), {std::move(token)});
  added->wait = Wait(added, std::move(replied), std::move(timeout));
}

// A reply to an unknown token, or to one that has timed out, is ignored.
void OpponentEcho::GotReply(std::string_view token) {
  const auto found = std::ranges::find(tokens_, token, &EchoToken::Token);
  if (found != tokens_.end()) found->Replied = true;
}

bool OpponentEcho::HasToken(std::string_view token) const {
  return std::ranges::find(tokens_, token, &EchoToken::Token) != tokens_.end();
}

Steps OpponentEcho::Wait(std::list<EchoToken>::iterator token, std::function<void()> replied,
                         std::function<void()> timeout) {
  const double end = GameTime().Time() + TIMEOUT_SECONDS;
  while (GameTime().Time() <= end && !token->Replied) co_yield NEXT_FRAME;
  tokens_.erase(token);
  // The time decides, not the reply: one that is noticed only after the end counts as a timeout.
  GameTime().Time() > end ? timeout() : replied();
}

}  // namespace game
