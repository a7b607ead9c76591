/*
 * Finds the way through the game by the words on its screen. GoHome looks, does one thing and
 * waits, until home can be seen with no alert or lock before it. Go then takes a way part by part:
 * Tap waits for a label to stand still and touches it, while script lines go to the function given
 * to the constructor. A new Sight is made for every look, since one keeps what it has seen.
 */
#include "tools/drive/walker.h"

#include <algorithm>
#include <cstdio>
#include <optional>
#include <utility>

#include "engine/base/number_text.h"
#include "game/services/app/application_lock.h"
#include "game/services/server/app_api.h"
#include "game/ui/frame/main_scene.h"

namespace drive {
namespace {

using namespace engine;

// What closes an alert, the mildest first.
constexpr const char* CLOSING[] = {"再開しない", "閉じる", "いいえ", "やめる",   "キャンセル",     "O K",
                                   "OK",         "ok_btn", "は い",  "リトライ", "タイトルに戻る", "ゲームを始める"};

// An alert can be touched even while the application is locked.
bool CanTouch() {
  return !game::ApplicationLock::IsLocked() || game::MainSceneHelper::ExistedAlert();
}

}  // namespace

Walker::Walker(Player& player, std::function<void(const std::string&)> run) : player_(player), run_(std::move(run)) {
  player_.KeepWorld();
  player_.KeepPictures();
  player_.Allow("report: ");
  player_.Allow(" refuses ");  // what he repeats may have been done
}

void Walker::Restart(bool isKilled) {
  isKilled ? player_.Kill() : player_.Restart();
  if (onRestart) onRestart();
}

void Walker::GoHome() {
  constexpr int MOST_STEPS = 120;
  for (int step = 0; step < MOST_STEPS; ++step) {
    const Sight sight;
    const auto tap = [&](const char* label) {
      const std::vector<Vector2> places = sight.Find(label);
      if (!places.empty()) player_.Touch(places.front());
      return !places.empty();
    };
    if (player_.Game().HasQuit()) {
      Restart(false);
    } else if (game::MainSceneHelper::ExistedAlert()) {
      // The first label that is found ends the search, so this last one is tapped when none of the
      // others is there.
      std::ranges::any_of(CLOSING, tap) || tap("終 了");
    } else if (game::ApplicationLock::IsLocked()) {
      player_.Pass(15);
    } else if (!sight.Find("ソロプレイ").empty()) {
      return;
    } else if (step % 20 == 19) {
      // At steps 19, 39, 59 and so on. This comes before the test for every tenth step below,
      // which leaves PVP_BATTLE the steps 9, 29, 49.
      Restart(false);  // out of a battle, which is not taken up again
    } else if (!tap("TAP TO START") && (step % 10 != 9 || !tap("PVP_BATTLE")) &&
               (step % 2 == 0 || !std::ranges::any_of(CLOSING, tap))) {
      player_.Key("Escape");  // else the tab would open where he has left it
    }
    player_.Pass(10);
  }
  throw Failure("He does not find home.");
}

bool Walker::Tap(const std::string& part, int patience) {
  constexpr int STILL = 4;  // pixels
  const std::size_t space = part.rfind(' ');
  // "交 換 2" means the second place of "交 換", at index 1. In "TAP TO START" the last word is no
  // number, so the whole is looked for.
  const auto number = space == part.npos ? std::nullopt : TryReadNumber<int>(part.substr(space + 1));
  const std::string words = number ? part.substr(0, space) : part;
  std::optional<Vector2> before;
  for (int frames = 0; frames < patience; frames += 4) {
    const std::vector<Vector2> places = CanTouch() ? Sight().Find(words) : std::vector<Vector2>();
    const std::size_t index = number.value_or(1) - 1;
    const std::optional<Vector2> place = index < places.size() ? std::optional(places[index]) : std::nullopt;
    // Two looks in a row, four frames apart, must find it at nearly the same place, so that a
    // moving control is not missed. A lock in between starts this anew.
    if (place && before && Distance(*place, *before) < STILL) {
      player_.Touch(*place);
      return true;
    }
    before = place;
    player_.Pass(4);
  }
  return false;
}

bool Walker::Go(const std::vector<std::string>& way) {
  constexpr int PATIENCE = 240, SHORT_PATIENCE = 60;  // frames
  for (const std::string& part : way) {
    // Must come before the test for a colon, which would hand it to the script.
    if (part == ":restart") {
      Restart(false);
      GoHome();
    } else if (part.starts_with(':')) {
      for (int frames = 0; frames < PATIENCE && !CanTouch(); frames += 5) player_.Pass(5);
      player_.Pass(30);
      run_(part.substr(1));
    } else if (part.starts_with('?')) {
      Tap(part.substr(1), SHORT_PATIENCE);
    } else if (!Tap(part, PATIENCE)) {
      std::printf("   There is no %s:\n%s", part.c_str(), Sight().Describe().c_str());
      return false;
    }
  }
  return true;
}

void Walker::AwaitAnswers() {
  constexpr int LONGEST = 900;
  // Gives requests time to set out; otherwise the loop could end before the first is under way.
  player_.Pass(10);
  for (int frames = 0; frames < LONGEST && (game::AppAPI::RequestsUnderWay() > 0 || !CanTouch()); frames += 5)
    player_.Pass(5);
  player_.Pass(20);
}

}  // namespace drive
