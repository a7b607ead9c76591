// What ends or is reached by itself, whoever looks: seasons, tournaments, panels, tags. The server settles it around
// each request (game_server.cpp), and no feature calls it. A feature adds itself to the table in settling.cpp.
#pragma once

#include <functional>
#include <stdexcept>
#include <string>
#include <vector>

#include "standin/call.h"

namespace standin {

// Something that ended at that moment and is not settled yet. It is settled as of then: `Records::now` is that moment.
// From then on it must not be due again.
struct Due {
  double at = 0;
  std::function<void(Call&)> settle = {};
  std::string of = {};  // what all share, such as a tournament; else it is the caller's
};

struct Settler {
  const char* name;
  // What has ended for the caller, or for everybody, since it was last settled. It changes nothing.
  void (*addDue)(Call& call, std::vector<Due>& due) = nullptr;
  // Gives the caller what he has reached by now, once.
  void (*giveReached)(Call& call) = nullptr;
};

// Something has failed to be settled. The server takes back what the request has done, leaves that one thing out and
// answers anew: so it fails nobody's request. At the next start it is tried again.
class UnsettledError : public std::runtime_error {
 public:
  UnsettledError(std::string name, const std::string& why);
  void LeaveOut(Store& store) const;
  static void TryAllAgain(Store& store);

 private:
  std::string name_;
};

// Before a request: all that has ended since the last one, in the order of time.
void SettleEnded(Call& call);
// After it: for the caller, and for everybody else whose records it has changed.
void SettleReached(Call& call);

}  // namespace standin
