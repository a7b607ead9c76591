// What ends or is reached by itself, whoever looks: seasons, tournaments, panels, tags. The server settles it around
// each request (game_server.cpp), and no feature calls it. A feature adds itself to the table in settling.cpp.
#pragma once

#include <functional>
#include <vector>

#include "standin/call.h"

namespace standin {

// Something that ended at that moment and is not settled yet. It is settled as of then: `Records::now` is that moment.
// From then on it must not be due again.
struct Due {
  double at = 0;
  std::function<void(Call&)> settle = {};
};

struct Settler {
  const char* name;
  // What has ended for the caller, or for everybody, since it was last settled. It changes nothing.
  void (*addDue)(Call& call, std::vector<Due>& due) = nullptr;
  // Gives the caller what he has reached by now, once.
  void (*giveReached)(Call& call) = nullptr;
};

// Before a request: all that has ended since the last one, in the order of time.
void SettleEnded(Call& call);
// After it: for the caller, and for everybody else whose records it has changed.
void SettleReached(Call& call);

}  // namespace standin
