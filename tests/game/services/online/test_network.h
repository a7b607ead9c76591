// The play server's rooms behind sockets that exist in memory alone. Everything takes the time of the frame loop, so a
// test decides to the frame when a message arrives, when a line breaks, and when each end notices.
#pragma once

#include <algorithm>
#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/run/frame_loop.h"
#include "game/services/online/play_connection.h"
#include "standin/play/play_rooms.h"

namespace game {

// What two clients meet through.
class ITestNetwork {
 public:
  static constexpr std::string_view KEY = "sixteen-byte-key";

  virtual ~ITestNetwork() = default;
  virtual std::shared_ptr<PvPNetwork> NetworkOf(const std::string& member) = 0;
  virtual std::string Url(bool isLive) const = 0;
  virtual void Carry() = 0;  // before each frame
};

class MemoryNetwork final : public ITestNetwork {
 public:
  MemoryNetwork();
  ~MemoryNetwork() override;

  std::shared_ptr<PvPNetwork> NetworkOf(const std::string& member) override;
  std::string Url(bool isLive) const override { return isLive ? "ws://test/live" : "ws://test/play"; }
  void Carry() override;

  // A message that begins its way between that member and the server.
  struct Passage {
    std::string member;
    bool isToServer;
    std::string name;  // a game command, an action or an error
    JsonNode message;  // may be changed or replaced
    double delay = 0;  // those behind it wait too
    bool isLost = false, isDoubled = false;
    bool overtakes = false;  // whatever is under way on the same line

    JsonNode Content() const { return message["data"]["content"]; }
  };
  std::function<void(Passage&)> OnPassage;

  // What is under way on his lines is lost, and so is what is sent until an end has noticed.
  struct Break {
    double clientNotices = 0, serverNotices = 0;  // after so many seconds
    double outage = 0;                            // for which his device has no network
  };
  void Cut(const std::string& member, Break how);
  void Cut(const std::string& member) { Cut(member, Break()); }
  void Deliver(const std::string& member, const JsonNode& content);  // as a command of his opponent's
  void DeliverText(const std::string& member, const std::string& text);

  bool IsInRoom(const std::string& member) const {
    return std::ranges::any_of(rooms_.Meetings(), [&](const standin::PlayRooms::Meeting& each) {
      return (each.isOwnerHere && each.owner == member) || (each.isGuestHere && each.guest == member);
    });
  }

  bool RefusesConnections = false;
  std::string ValidSession = "session";
  std::vector<std::string> Urls;  // that were connected to

 private:
  struct Line;
  class Socket;

  void Pass(Line& line, Passage passage);
  void Carry(Line& line, double now);
  bool IsReachable(const std::string& member) const;

  standin::PlayRooms rooms_;
  std::map<int, std::shared_ptr<Line>> lines_;
  std::map<std::string, double> outageEnds_;
  int lastLine_ = 0;
};

// Frames of a tenth of a second.
class DrivenTime {
 public:
  static constexpr float FRAME = 0.1f;
  static double Now();

  explicit DrivenTime(ITestNetwork& network) : network_(network) {}
  bool Until(const std::function<bool()>& condition, double mostSeconds = 60);
  void Pass(double seconds);

  // The host's connection and the guest's, in one room. Null when they have not got there.
  using Pair = std::pair<std::shared_ptr<PvPPlayConnection>, std::shared_ptr<PvPPlayConnection>>;
  Pair Meet(const std::string& host, const std::string& guest);

 private:
  ITestNetwork& network_;
};

}  // namespace game
