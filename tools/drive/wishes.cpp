/*
 * Makes one request again and again under injected faults and checks that what the server has done
 * fits what the player was told. Play draws a fault and a meantime; Try orders the fault, walks
 * the way and gives Judge all requests recorded so far. The world's listener writes each request
 * down, Attend's subscription marks the delivered ones, and Effects reads from the server's
 * database which were obeyed. The record is shared with callbacks, so it is touched only under its
 * lock.
 */
#include "tools/drive/wishes.h"

#include <algorithm>
#include <cstdio>
#include <utility>

#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "game/services/server/app_api.h"
#include "standin/store.h"
#include "standin/world.h"
#include "tools/drive/audit.h"

namespace drive {
namespace {

using namespace engine;

constexpr std::string_view OFFERED_CARDS = "/gacha/cpchoice";
constexpr std::string_view KILL = "kill";  // when the server has obeyed and nobody has heard of it

// The client tries a broken connection four times. Without a fault, as the first ones, it is an equal new wish.
constexpr const char* FAULTS[] = {"",
                                  "",
                                  "",
                                  "lose {0} 4",
                                  "lose {0} 4",
                                  "lose {0} 4",
                                  "lose {0} 1",
                                  "cut {0} 4",
                                  "cut {0} 2",
                                  "http {0} 503 4",
                                  "damage {0} empty 4",
                                  "damage {0} cut 4",
                                  "damage {0} garbled 4",
                                  "damage {0} plain 4",
                                  "damage {0} shape 4",
                                  "kill",
                                  "kill"};
constexpr const char* MEANTIMES[] = {"", "", "", "", "look", "restart", "day"};

// Run compares the whole line with this text, so only exactly this order moves the day count on.
constexpr const char* NEXT_DAY = "order clock 86400";
// Counted inclusively in Judge: begun on day 1, a request is still remembered on day 7, and on day
// 8 it may be charged anew.
constexpr int DAYS_REMEMBERED = 6;  // after which the server takes a repeated request for a new one

// Thrown by the watch that Try sets, to leave the walk at once; only Try catches it.
struct Killed {};

// Whether that answer shows what the other request has done. Battles, offered cards and news are shown by nothing else;
// a battle that is tried again is over when the next one begins.
bool Shows(const std::string& answered, const std::string& path) {
  if (path == "/vc/continuegame") return answered == "/battle/start";
  if (path == "/pvpbattle/start") return answered == "/pvpbattle/status";
  if (path == "/battle/start" || path == OFFERED_CARDS || path == "/member/loginbonus" || path.ends_with("/info"))
    return false;
  // "/shop/buy" gives "/shop/", with both slashes, so that "/shopping/list" does not count as the
  // same feature.
  const std::string feature = path.substr(0, path.find('/', 1) + 1);
  if (feature == "/vc/") return answered == "/member/getuserdata";
  const bool isList = answered.ends_with("list") && feature != "/custombattle/";  // of others' tournaments
  return answered.starts_with(feature) && (isList || answered.ends_with("/info"));
}

}  // namespace

// The walker is built before record_, which is declared after it. Its lambda therefore holds
// `this` and looks record_ up only when a line is run.
Wishes::Wishes(Player& player, unsigned seed, std::string path, const std::string& way,
               std::function<void(const std::string&)> run)
    : player_(player),
      chance_(seed),
      path_(std::move(path)),
      way_(Split(way, " > ")),
      run_(std::move(run)),
      walker_(player, [this](const std::string& line) { Run(line); }) {
  // The listener has its own share of the record, which thus outlives this object if need be.
  // Without its transaction id, the written request is equal for equal wishes, and Judge can
  // compare them.
  player_.Game().World()->Listen([record = record_](const std::string& asked, const JsonNode& data) {
    JsonNode wish = data.Clone();
    wish.Remove("transaction_id");
    const std::lock_guard guard(record->lock);
    record->requests.push_back({asked, std::string(data["transaction_id"].Value()), wish.Write(), record->day});
  });
  walker_.onRestart = [this] { Attend(); };
  Attend();
}

void Wishes::Run(const std::string& line) {
  if (line == NEXT_DAY) {
    // The day is counted before the line runs, so that requests caused by it already belong to the
    // new day.
    const std::lock_guard guard(record_->lock);
    ++record_->day;
  }
  run_(line);
}

void Wishes::Attend() {
  answers_ =
      game::AppAPI::Subscribe(game::APIEvent::DeliveredEvent, [record = record_](const game::APIEventArgs& answer) {
        const game::APIRequest& request = answer.API->Request();
        const std::string id(request.Data()["transaction_id"].Value());
        const std::lock_guard guard(record->lock);
        // Searched from the end: a retry has the same path and id, and the answer belongs to the
        // latest attempt.
        const auto asked = std::find_if(record->requests.rbegin(), record->requests.rend(),
                                        [&](const Request& one) { return one.path == request.Path() && one.id == id; });
        if (asked != record->requests.rend()) asked->isDelivered = true;
      });
}

std::vector<Wishes::Request> Wishes::Requests() const {
  const std::lock_guard guard(record_->lock);
  return record_->requests;
}

// A key holds the path between blanks and ends with the id: from "x /shop/buy 77" comes "77".
std::set<std::string> Wishes::Effects() const {
  standin::Store books(player_.ServerFolder() + "/world.sqlite");
  std::set<std::string> effects;
  for (const std::string& key : books.Keys("answer"))
    if (Contains(key, " " + path_ + " ")) effects.insert(key.substr(key.rfind(' ') + 1));
  return effects;
}

// The requests from `first` on are new.
std::string Wishes::Judge(const std::vector<Request>& requests, size_t first) const {
  const std::set<std::string> effects = Effects();
  const auto isShownBetween = [&](size_t from, size_t to) {
    return std::any_of(requests.begin() + from, requests.begin() + to,
                       [&](const Request& one) { return one.isDelivered && Shows(one.path, path_); });
  };
  std::string outcome = "not asked";
  for (size_t index = first; index < requests.size(); ++index) {
    const Request& asked = requests[index];
    if (asked.path != path_) continue;
    outcome = asked.isDelivered ? "told" : "unheard";
    if (asked.id.empty()) continue;
    // Goes back from the request before this one to the nearest with the same intention; that one
    // alone is compared, as both branches leave the loop.
    for (size_t earlier = index; earlier-- > 0;) {
      const Request& other = requests[earlier];
      if (other.path != path_ || other.intention != asked.intention) continue;
      if (other.id == asked.id) {
        const bool waitsForHim = path_ == OFFERED_CARDS;  // until he has taken them or given them up
        if (other.isDelivered && !waitsForHim) throw Failure("He was told of the same twice.");
        if (asked.isDelivered && effects.contains(other.id) && isShownBetween(earlier, index))
          throw Failure("He was told of what he had seen already, and was given nothing.");
        if (asked.isDelivered) outcome = "told at last";
        break;
      }
      const bool wasTold = std::ranges::any_of(
          requests, [&](const Request& one) { return one.id == other.id && one.path == path_ && one.isDelivered; });
      // The server's memory is counted from the first request with that id, not from its last
      // retry. The search finds at least `other` itself.
      const Request& begun = *std::ranges::find(requests, other.id, &Request::id);
      const bool isRemembered = asked.day - begun.day <= DAYS_REMEMBERED;
      if (isRemembered && !wasTold && effects.contains(other.id) && effects.contains(asked.id) &&
          !isShownBetween(earlier, index))
        throw Failure("He has paid twice.");
      break;
    }
  }
  return outcome;
}

// Goes the way while the request fails like that. Gives what has become of it.
std::string Wishes::Try(const std::string& fault) {
  // What is recorded from this index on belongs to this wish; earlier requests are still needed
  // for comparison.
  const std::size_t first = Requests().size();
  standin::World& world = *player_.Game().World();
  if (fault == KILL) {
    // All four attempts lose their answer, so the request can be obeyed without anyone hearing of
    // it before the watch ends the walk.
    world.Order("lose " + path_ + " 4");
    player_.watch = [this, first] {
      const std::vector<Request> requests = Requests();
      if (std::ranges::count(requests.begin() + first, requests.end(), path_, &Request::path) > 0) throw Killed();
    };
  } else if (!fault.empty()) {
    world.Order(Format(fault, {path_}));
  }
  try {
    walker_.Go(way_);
    walker_.AwaitAnswers();
    player_.watch = nullptr;
  } catch (const Killed&) {
    // Cleared before the restart: the request stays in the record, and the watch would throw again
    // at its next call.
    player_.watch = nullptr;
    walker_.Restart(true);
  }
  // Orders that were not used up must not reach the meantime or the next wish.
  world.Order("clear");
  return Judge(Requests(), first);
}

void Wishes::Pass(const std::string& meantime) {
  if (meantime == "restart") walker_.Restart(false);
  if (meantime == "day") Run(NEXT_DAY);
  if (meantime != "look") return;
  walker_.GoHome();
  Audit(player_);
}

void Wishes::Play(int times) {
  constexpr int MOST_IN_VAIN = 3;
  std::map<std::string, int> outcomes;
  for (int wish = 0, inVain = 0; wish < times && inVain < MOST_IN_VAIN; ++wish) {
    walker_.GoHome();
    // Some things are to be had once: the first wish for them fails.
    const std::size_t plain = wish == 0 ? std::ranges::count(FAULTS, std::string_view()) : 0;
    // The first wish skips the three empty entries, which must stay at the front: 3 + n % 14 gives
    // 3 to 16. Later ones use n % 17, so that about 3 in 17 go without a fault.
    const std::string fault = FAULTS[plain + chance_() % (std::size(FAULTS) - plain)];
    const std::string meantime = MEANTIMES[chance_() % std::size(MEANTIMES)];
    std::printf("%d: %s, then %s\n", wish + 1, fault.c_str(), meantime.c_str());
    std::fflush(stdout);
    const std::string outcome = Try(fault);
    std::printf("   %s\n", outcome.c_str());
    ++outcomes[outcome];
    // Only wishes in a row count: three without a request end the play, and one that was asked
    // starts the count anew.
    inVain = outcome == "not asked" ? inVain + 1 : 0;
    Pass(meantime);
  }
  Pass("look");
  // If some wishes were asked, the later empty ones mean that nothing was left. Only when none was
  // asked is the way itself wrong.
  if (outcomes.contains("not asked") && outcomes.size() == 1) throw Failure("That way does not lead to " + path_ + ".");
  for (const auto& [outcome, count] : outcomes)
    std::printf("# wished %s %d %s\n", path_.c_str(), count, outcome.c_str());
}

}  // namespace drive
