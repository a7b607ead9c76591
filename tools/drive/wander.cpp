/*
 * Plays at random by writing script lines and running them. Wander draws a line for each step, at
 * times a fault for the server instead, and ends with an audit or without one, then with counts of
 * the screens opened. Wandering hands out the same random play one line per call, without faults.
 * Every choice draws from one seeded generator, so an added or dropped draw changes the rest of
 * the walk.
 */
#include "tools/drive/wander.h"

#include <cstdio>
#include <map>
#include <random>
#include <utility>

#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "engine/draw/window.h"
#include "game/services/data/user_manager.h"
#include "tools/drive/audit.h"
#include "tools/drive/battle_play.h"
#include "tools/drive/script.h"
#include "tools/drive/sight.h"

namespace drive {

using namespace engine;

namespace {

// For the text field that was tapped last.
constexpr const char* RANDOM_WORDS[] = {R"("1")", R"("-99999999999999999999")", R"("名前")",
                                        R"("👩‍👩‍👧 \"%s{0}<b>\\")",
                                        R"("とても長い言葉とても長い言葉とても長い言葉とても長い言葉とても長い言葉")"};

class Wanderer {
 public:
  Wanderer(Player& player, unsigned seed, std::string pictures)
      : player_(player), chance_(seed), pictures_(std::move(pictures)) {
    player.KeepPictures();
  }

  // The count must not be zero, which is why RandomLine looks for an empty list of controls before
  // it chooses one.
  int Below(std::size_t count) { return static_cast<int>(chance_() % count); }
  void Do(const std::string& line) { RunLine(player_, line, pictures_); }

  std::string RandomLine() {
    if (player_.Game().HasQuit()) return "restart";
    // One number decides by ranges: 0 types, 1 to 3 go back, 4 to 7 drag and 8 to 11 tap anywhere.
    // While PlaceOfCell finds a place, 12 to 49 attend and 50 to 79 wait. Otherwise 12 to 39 wait
    // for 1 to 30 frames. What remains touches a control, and from 96 on holds it.
    const int kind = Below(100);
    if (kind == 0) return std::string("type ") + RANDOM_WORDS[Below(std::size(RANDOM_WORDS))];
    if (kind < 4) return "back";
    if (kind < 8) return "drag " + Anywhere() + " " + Anywhere();
    if (kind < 12) return "tap at " + Anywhere();
    if (kind < 80 && PlaceOfCell(2, 2)) return kind < 50 ? "attend" : "frames 20";
    const Sight sight;
    if (kind < 40 || sight.Controls().empty()) return "frames " + NumberText(1 + Below(30));
    // Both calls of Controls give the same list, as this Sight looks once; the index therefore
    // fits. Script lines count in units, not pixels.
    const Vector2 place = Sight::ToUnits(sight.Controls()[Below(sight.Controls().size())].place);
    return Format("{0} at {1} {2}", {kind < 96 ? "tap" : "hold", NumberText(place.x), NumberText(place.y)});
  }

 private:
  std::string Anywhere() {
    const float x = Below(GameScreen().Width());
    // Drawn in pixels over the whole screen, then turned into the units of a script.
    const Vector2 place = Sight::ToUnits({x, static_cast<float>(Below(GameScreen().Height()))});
    return NumberText(place.x) + " " + NumberText(place.y);
  }

  Player& player_;
  std::mt19937 chance_;
  const std::string pictures_;
};

// For the next request, whichever it is. The client tries a broken connection four times.
constexpr const char* RANDOM_FAULTS[] = {"cut *",
                                         "cut * 4",
                                         "lose *",
                                         "lose * 4",
                                         "late * 2",
                                         "late * 3 3",
                                         "http * 500",
                                         "http * 503 4",
                                         "status * errors.invalid.missionkind",
                                         "damage * empty",
                                         "damage * cut",
                                         "damage * garbled",
                                         "damage * plain",
                                         "damage * shape",
                                         "damage * values",
                                         "damage * values 3",
                                         "damage * values 9",
                                         "expire sessions",
                                         "cut play"};

}  // namespace

void Wander(Player& player, unsigned seed, int steps, bool isShaky, const std::string& pictures) {
  constexpr int STEPS_BETWEEN_FAULTS = 60;
  Wanderer wanderer(player, seed, pictures);
  if (isShaky) {
    player.Allow("report: ");
    player.Allow(" refuses ");
    player.Allow("to be described");  // stands in for a bundle whose download has failed
  }
  const std::map<std::string, int> openedBefore = player.ScreensOpened();
  for (int step = 0; step < steps; ++step) {
    // About one step in 60 brings a fault. Without isShaky nothing is drawn here, so the same seed
    // then leads elsewhere.
    const std::string line = isShaky && wanderer.Below(STEPS_BETWEEN_FAULTS) == 0
                                 ? std::string("order ") + RANDOM_FAULTS[wanderer.Below(std::size(RANDOM_FAULTS))]
                                 : wanderer.RandomLine();
    // A step left out in this way still counts as walked.
    if (player.keepStep && line.starts_with("order late")) continue;  // the others would wait for it in their frame
    std::puts(line.c_str());
    std::fflush(stdout);
    wanderer.Do(line);
  }
  // With faults he may not know yet what he has.
  const bool isLoggedIn = !player.Game().HasQuit() && game::UserManager::Instance().User().UserId != 0;
  // HasQuit is asked first, so the user is looked up while the program still runs.
  if (!isShaky && isLoggedIn) Audit(player);
  std::printf("# walked %d %d\n", steps, isShaky ? steps : 0);
  for (const auto& [name, times] : player.ScreensOpened()) {
    const auto before = openedBefore.find(name);
    // The counts run on from before this walk: a screen at 5 then and 8 now was opened 3 times.
    // One that is new counts from 0.
    const int now = times - (before == openedBefore.end() ? 0 : before->second);
    if (now > 0) std::printf("# opened %s %d\n", name.c_str(), now);
  }
}

std::function<bool()> Wandering(Player& player, unsigned seed, std::string pictures) {
  // The function owns its Wanderer, and is mutable because each call moves the generator on. A
  // copy of it goes on from the same state by itself. The player is held by reference and must
  // outlive it.
  return [wanderer = Wanderer(player, seed, std::move(pictures))]() mutable {
    wanderer.Do(wanderer.RandomLine());
    return false;
  };
}

}  // namespace drive
