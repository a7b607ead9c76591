// The platform that takes the players' money, and the books that it and the game server share: what was charged,
// whether the device has heard of it, and whether it is credited.
#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "standin/call.h"

namespace standin {

// What was ordered of it. README.md lists the orders.
struct PlatformOrders {
  struct Failure {
    int code;
    std::string name;
    JsonNode detail;
  };
  std::map<std::string, Failure, std::less<>> failures;  // of the next call of an entry point
  std::vector<JsonNode> rewards;                         // for whoever asks next
  bool areShopsPaid = false;                             // whoever asks next has paid what he owes

  void Order(const std::vector<std::string>& words);  // raises what it does not understand
};

// The body that DesktopServerSdk expects: an answer, and the transactions that it finishes, or an error. Raises a
// Refusal when the question does not come from the caller's device.
JsonNode AnswerPlatform(Call& call, std::string_view entryPoint, const JsonNode& question, PlatformOrders& orders);

}  // namespace standin
