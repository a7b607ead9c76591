/*
 * Plays starts of the program while one request after another fails. ReachHome steers a start by
 * what is on the screen: it answers alerts and touches the title until the home appears, a failure
 * has been read or nothing more happens. StartAgainst first makes a start without its fault to
 * learn which requests there are, then repeats the start once for each of them.
 */
#include "tools/drive/hard_starts.h"

#include <algorithm>
#include <filesystem>
#include <set>

#include "engine/base/text.h"
#include "game/services/app/application_lock.h"
#include "game/ui/frame/main_scene.h"
#include "standin/world.h"

namespace drive {
namespace {

using namespace engine;

// Nobody has played here before; what was downloaded is there.
void MakeNewDevice(Player& player) {
  player.Restart([&player] {
    for (const std::filesystem::path& file : player.DeviceFiles()) std::filesystem::remove_all(file);
  });
}

}  // namespace

bool ReachHome(Player& player) {
  constexpr int PATIENCE = 90 * 30, MOST_TITLES = 4;  // frames
  constexpr const char* ANSWERS[] = {"再開しない", "閉じる", "リトライ", "O K", "終 了", "は い", "続ける"};
  constexpr const char* LEADS_AWAY = "再開しますか？";  // into the battle of before
  // The frames count from the last touch, which sets them back; a turn that finds nothing to do
  // lets them grow. After 2700 without a touch he gives up.
  for (int alerts = 0, titles = 0, frames = 0; frames < PATIENCE; frames += 10) {
    player.Pass(10);
    if (player.Game().HasQuit()) {
      if (alerts == 0) throw Failure("The program has quit without a word.");
      return false;
    }
    const bool isAlert = game::MainSceneHelper::ExistedAlert();
    if (!isAlert && game::ApplicationLock::IsLocked()) continue;
    player.Pass(20);
    const Sight sight;
    if (isAlert) {
      // Two alerts are answered; the third is only read and ends the attempt.
      if (++alerts == 3) return false;
      // The labels are tried in the order of the list, so where both "閉じる" and "は い" can be seen,
      // "閉じる" is touched.
      const auto answer = std::ranges::find_if(ANSWERS, [&](const char* label) { return !sight.Find(label).empty(); });
      if (answer == std::end(ANSWERS)) throw Failure("This alert has no way out.");
      player.Touch(sight.Find(sight.Shows(LEADS_AWAY) ? "いいえ" : *answer).front());
    } else if (!sight.Find("ソロプレイ").empty()) {
      return true;
    } else if (const auto start = sight.Find("TAP TO START"); !start.empty()) {
      if (++titles > MOST_TITLES) throw Failure("The title comes back for ever, without a word.");
      player.Touch(start.front());
    } else {
      continue;
    }
    frames = 0;
  }
  throw Failure("There is nothing to read and nothing to do.");
}

void StartAgainst(Player& player, const std::string& fault) {
  constexpr const char* KNOWN_DEVICE = "/auth/session";
  player.Allow("report: ");
  player.Allow(" refuses ");
  player.Allow("to be described");  // stands in for what cannot be downloaded
  MakeNewDevice(player);
  ReachHome(player);
  player.Pass(60);
  const std::vector<std::string> requests = player.Game().World()->Requests();
  // The set drops requests made more than once. The two patterns are added to it and are not
  // looked for among the requests afterwards, as no request bears such a name.
  std::set<std::string> ofNewDevice(requests.begin(), requests.end());
  ofNewDevice.insert({"/master/*", "/bundles/*"});
  // This one has to come first: the device still has its player from the start above, and each
  // later path wipes it.
  std::vector<std::string> paths = {KNOWN_DEVICE};  // while it has a player
  paths.insert(paths.end(), ofNewDevice.begin(), ofNewDevice.end());
  for (const std::string& path : paths) {
    path == KNOWN_DEVICE ? player.Restart() : MakeNewDevice(player);
    if (path == KNOWN_DEVICE) player.Game().World()->Order("expire sessions");
    // A fault of "http {0} 500 8" becomes "http /auth/session 500 8" for the first path.
    player.Game().World()->Order(Format(fault, {path}));
    try {
      // Home or a failure that was read are both good here, so the result is not looked at; only a
      // Failure counts.
      ReachHome(player);
    } catch (const Failure& failure) {
      throw Failure(Format(fault, {path}) + ": " + failure.what());
    }
    if (!path.ends_with('*') && std::ranges::count(player.Game().World()->Requests(), path) == 0)
      throw Failure("Nobody has asked for " + path + ".");
  }
  player.Restart();
  if (!ReachHome(player)) throw Failure("Now that nothing fails, he does not come home.");
}

}  // namespace drive
