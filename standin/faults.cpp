/*
 * Keeps the faults that have been ordered and deals them out to requests by path. Order either
 * flips a lasting switch or parses a fault and puts it at the end of the queue. Take searches that
 * queue from the front and uses up the fault it finds, while WillBeLate only looks.
 */
#include "standin/faults.h"

#include <algorithm>
#include <stdexcept>

#include "engine/base/number_text.h"
#include "engine/base/text.h"

namespace standin {
namespace {

constexpr std::pair<std::string_view, bool Faults::*> SWITCHES[] = {{"down", &Faults::isDown},
                                                                    {"maintenance", &Faults::isMaintenance},
                                                                    {"live-maintenance", &Faults::isLiveMaintenance},
                                                                    {"ban", &Faults::bansEverybody},
                                                                    {"update", &Faults::forcesUpdate}};

template <class E>
E Named(const std::string& word) {
  // Words may be written in lower case with dots: "errors.member.deleted" finds
  // ERRORS_MEMBER_DELETED.
  const std::optional<E> value = EnumNamed<E>(ToUpper(Replace(word, ".", "_")));
  if (!value) throw std::invalid_argument("unknown word " + word);
  return *value;
}

// KIND PATH [VALUE] [COUNT]
Fault ReadFault(const std::vector<std::string>& words) {
  // A missing word makes at() throw. next moves on only for kinds that take a value, so in "http
  // /x 503 2" the count is the fourth word, but in "cut /x 2" the third.
  Fault fault{Named<FaultKind>(words.at(0)), words.at(1)};
  size_t next = 2;
  if (fault.kind == FaultKind::STATUS) fault.status = Named<APIStatus>(words.at(next++));
  if (fault.kind == FaultKind::DAMAGE) fault.damage = Named<BodyDamage>(words.at(next++));
  if (fault.kind == FaultKind::HTTP || fault.kind == FaultKind::DELAY || fault.kind == FaultKind::LATE)
    fault.number = ReadNumber<double>(words.at(next++));
  if (next < words.size()) fault.count = words[next] == "always" ? -1 : ReadNumber<int>(words[next]);
  const bool isPath = fault.path.starts_with('/') || fault.path == "*";
  // next still points at the count, so anything beyond it is a word too many. The range is written
  // as a negation so that NaN is refused too.
  if (!isPath || words.size() > next + 1 || fault.count == 0 || !(fault.number >= 0 && fault.number < 1000)) {
    throw std::invalid_argument("a wrong path or number");
  }
  return fault;
}

// A lone "*" leaves an empty prefix, which fits every path; without a star the path must be equal.
bool Fits(std::string_view pattern, std::string_view path) {
  return pattern.ends_with('*') ? path.starts_with(pattern.substr(0, pattern.size() - 1)) : path == pattern;
}

}  // namespace

void Faults::Order(const std::vector<std::string>& words) {
  // Resets the switches as well as the queue.
  if (words.size() == 1 && words[0] == "clear") {
    *this = {};
    return;
  }
  for (const auto& [name, member] : SWITCHES) {
    // A switch with anything but "on" or "off" matches nothing here and goes on to ReadFault,
    // which throws because no fault kind has such a name.
    if (words.size() != 2 || words[0] != name || (words[1] != "on" && words[1] != "off")) continue;
    this->*member = words[1] == "on";
    return;
  }
  waiting.push_back(ReadFault(words));
}

// Finds the same fault as Take would, so ask before Take, which may remove it. isDown isn't
// considered.
bool Faults::WillBeLate(std::string_view path) const {
  const auto found = std::ranges::find_if(waiting, [&](const Fault& fault) { return Fits(fault.path, path); });
  return found != waiting.end() && found->kind == FaultKind::LATE;
}

std::optional<Fault> Faults::Take(std::string_view path) {
  // While this switch is on, the waiting faults are neither looked at nor used up.
  if (isDown) return Fault{FaultKind::CUT, "*"};
  const auto found = std::ranges::find_if(waiting, [&](const Fault& fault) { return Fits(fault.path, path); });
  if (found == waiting.end()) return std::nullopt;
  // Copied first, because erase ends the life of the element. A count of 2 drops to 1 and stays,
  // then to 0 and goes; -1 is never lowered.
  const Fault fault = *found;
  if (found->count > 0 && --found->count == 0) waiting.erase(found);
  return fault;
}

}  // namespace standin
