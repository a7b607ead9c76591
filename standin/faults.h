// What has been ordered to go wrong. README.md lists the orders.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/services/server/api_status.h"
#include "standin/names.h"

namespace standin {

NAMED_ENUM(FaultKind, STATUS, HTTP, DELAY, LATE, CUT, LOSE, DAMAGE);
NAMED_ENUM(BodyDamage, EMPTY, CUT, PLAIN, GARBLED, SHAPE, VALUES);

// Of single requests.
struct Fault {
  FaultKind kind;
  std::string path;  // may end in "*"
  int count = 1;     // below 0: for ever
  APIStatus status = APIStatus::SUCCESS;
  BodyDamage damage = BodyDamage::EMPTY;
  double number = 0;  // seconds, or an HTTP status
};

struct Faults {
  bool isDown = false, isMaintenance = false, isLiveMaintenance = false, bansEverybody = false, forcesUpdate = false;
  std::vector<Fault> waiting;

  void Order(const std::vector<std::string>& words);  // raises what it does not understand
  std::optional<Fault> Take(std::string_view path);   // the oldest that fits
  bool WillBeLate(std::string_view path) const;
};

}  // namespace standin
