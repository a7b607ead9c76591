/*
 * Has the world lose the answers to one request and judges later whether the same wish was sent as
 * the same transaction or as a new one. The constructor notes which transactions had been answered
 * and orders the loss, Await runs lines until the attempts are used up and notes what took effect
 * meanwhile, and Judge compares the next delivered answer with that. Await must therefore come
 * before Judge.
 */
#include "tools/drive/lost_answer.h"

#include <algorithm>
#include <utility>

#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "game/services/server/app_api.h"
#include "standin/store.h"
#include "standin/world.h"

namespace drive {
namespace {

using namespace engine;

// Goes into the order to the world and into the count that Await waits for; the two must agree.
constexpr int ATTEMPTS = 4;

struct Told {};  // that there was no answer

}  // namespace

LostAnswer::LostAnswer(Player& player, std::string path) : player_(player), path_(std::move(path)), before_(Answers()) {
  player_.Game().World()->Order("lose " + path_ + " " + NumberText(ATTEMPTS));
}

long LostAnswer::Asked() const {
  const std::vector<std::string> requests = player_.Game().World()->Requests();
  return std::ranges::count(requests, path_);
}

std::set<std::string> LostAnswer::Answers() const {
  const program::Options& options = player_.Options();
  standin::Store books((options.server.empty() ? options.dataFolder + "/world" : options.server) + "/world.sqlite");
  std::set<std::string> answers;
  // The spaces on both sides keep a longer path from matching, and what follows the key's last
  // space is the transaction.
  for (const std::string& key : books.Keys("answer"))
    if (Contains(key, " " + path_ + " ")) answers.insert(key.substr(key.rfind(' ') + 1));
  return answers;
}

void LostAnswer::Await(const std::function<void()>& lines) {
  const long askedBefore = Asked();
  // Called at the end of each frame, this throws through whatever line is running, but not while a
  // request is still under way.
  player_.watch = [&] {
    if (Asked() >= askedBefore + ATTEMPTS && game::AppAPI::RequestsUnderWay() == 0) throw Told();
  };
  bool isTold = false;
  try {
    lines();
  } catch (const Told&) {
    isTold = true;
  }
  player_.watch = nullptr;
  if (!isTold) throw Failure("Nobody has asked for " + path_ + ".");
  std::ranges::set_difference(Answers(), before_, std::inserter(lost_, lost_.end()));
  requestsThen_ = player_.Game().World()->Requests();
}

// By the lists of that feature, or for good by nothing but the next battle.
bool LostAnswer::HasBeenShown() const {
  if (path_ == "/battle/start" || path_ == "/vc/continuegame" || path_ == "/gacha/cpchoice") return false;
  // "/gacha/draw" gives "/gacha/".
  const std::string feature = path_.substr(0, path_.find('/', 1) + 1);
  const std::vector<std::string> requests = player_.Game().World()->Requests();
  // A new start of the program has a new list.
  const auto [_, end] = std::ranges::mismatch(requests, requestsThen_);
  // If 5 requests were noted and the 8 of now begin with them, the last 3 count; otherwise all do.
  const bool goesOn = end == requestsThen_.end();
  return std::any_of(
      requests.begin() + (goesOn ? std::ssize(requestsThen_) : 0), requests.end(), [&](const std::string& asked) {
        if (feature == "/vc/") return asked == "/member/getuserdata";
        const bool isList = asked.ends_with("list") && feature != "/custombattle/";  // of others' tournaments
        return asked.starts_with(feature) && (isList || asked.ends_with("/info"));
      });
}

std::string LostAnswer::Judge(const std::function<void()>& lines) {
  std::set<std::string> told;
  bool isShown = false;
  const Subscription answers =
      game::AppAPI::Subscribe(game::APIEvent::DeliveredEvent, [&](const game::APIEventArgs& answer) {
        const game::APIRequest& request = answer.API->Request();
        // Only the first answer counts, and what was shown is judged at that moment, since the
        // lines may fetch lists afterwards.
        if (request.Path() != path_ || !told.empty()) return;
        told.insert(std::string(request.Data()["transaction_id"].Value()));
        isShown = HasBeenShown();
      });
  lines();
  if (told.empty()) return "not asked again";
  const bool isSame = std::ranges::includes(lost_, told);
  if (isSame && isShown) throw Failure("He was told of what he had seen already, and was given nothing.");
  if (!isSame && !isShown) throw Failure("He has paid twice.");
  return isSame ? "the same" : "anew";
}

}  // namespace drive
