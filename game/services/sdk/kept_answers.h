// Answers that the SDK gives once, and that nobody may lose: of payments. There is room for each on the device before
// it is asked for, and it lies there before the SDK lets go of it, so that neither a full disk nor the program's end
// comes between.
//
//   Task<> charging = SendKept(TembrilPayment::Purchase(id, 1, 2), note);
//   co_await charging;  // or a TembrilException, or a FileError when there was no room: nothing has been asked then
//   TakeKeptAnswers([](const JsonNode& note, const JsonNode& answer) { ... });
#pragma once

#include <functional>
#include <map>
#include <mutex>
#include <string>
#include <string_view>

#include "engine/base/json.h"
#include "engine/run/task.h"
#include "game/base/names.h"

namespace game {

class TembrilCall;

// `note` is what has to be known with the answer, in a later run too.
Task<> SendKept(TembrilCall call, JsonNode note);

// Hands over what lies there, also from earlier runs, the oldest first. What `take` has dealt with is gone afterwards;
// what it fails at with an error stays.
void TakeKeptAnswers(const std::function<void(const JsonNode& note, const JsonNode& answer)>& take);

// Which call's answer goes where. For the threads of the SDK and of the program.
class KeptAnswerFiles {
 public:
  void Expect(int callbackId, const std::string& file);
  void Keep(std::string_view message);  // as the SDK delivers it; of others nothing
  void Forget(const std::string& file);
  bool Expects(const std::string& file) const;
  std::string Unwritten(const std::string& file) const;  // its answer, when the disk has refused that; else nothing

 private:
  mutable std::mutex lock_;
  std::map<int, std::string> files_;
  std::map<std::string, std::string> unwritten_;  // by file; the SDK does not tell them again
};

}  // namespace game
