// Plays the whole program without a window, as a person does: from a script, from standard input, or at random.
#include <algorithm>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <sstream>

#include "engine/base/files.h"
#include "engine/base/number_text.h"
#include "tools/drive/company.h"
#include "tools/drive/household.h"
#include "tools/drive/script.h"
#include "tools/drive/sight.h"
#include "tools/drive/wishes.h"

namespace {

constexpr const char* HELP = R"(drive [SCRIPT] [OPTIONS]     without a script it reads standard input
  --pictures FOLDER   keeps the script's pictures there, and the list of the screens that it has opened
  --wander SEED       does random things after the script, and prints the lines that repeat them
  --steps N           so many of them
  --lenient           only mentions reports and made-up art, which otherwise end the run
  --verbose           prints the program's log
  --data, --server, --size, --seed and --threads are the program's. Without threads, as by default, the same script
  and seed give the same run.
)";

// What the command line asks of this tool. Options that it does not know itself are gathered in
// ofProgram and go to program::ReadOptions.
struct Arguments {
  std::string script, pictures;
  std::optional<std::uint32_t> wander;
  int steps = 1000;
  bool isLenient = false, isVerbose = false;
  std::optional<int> follow;  // see company.h
  // Stands first in the list; a --threads from the command line is appended behind it.
  std::vector<std::string> ofProgram = {"--threads", "0"};
};

Arguments ReadArguments(const std::vector<std::string>& words) {
  Arguments given;
  // The loop has no step of its own, for a word may take its value along: the iterator moves once
  // for a flag and twice for an option with a value.
  for (auto next = words.begin(); next != words.end();) {
    const std::string& word = *next++;
    // Takes the next word whatever it looks like and moves past it, so call it just once for an
    // option.
    const auto value = [&] { return next != words.end() ? *next++ : throw drive::Failure(word + " needs a value."); };
    if (word == "--pictures") {
      given.pictures = value();
    } else if (word == "--wander") {
      // Text that is no number makes std::stoul throw, which ends in the outer handler of main
      // with exit code 2.
      given.wander = std::stoul(value());
    } else if (word == "--follow") {
      given.follow = std::stoi(value());
    } else if (word == "--steps") {
      given.steps = std::stoi(value());
    } else if (word == "--lenient") {
      given.isLenient = true;
    } else if (word == "--verbose") {
      given.isVerbose = true;
    } else if (word.starts_with("--")) {
      // Any other option is taken to have a value, so a flag without one would swallow the word
      // behind it.
      given.ofProgram.insert(given.ofProgram.end(), {word, value()});
    } else {
      given.script = word;
    }
  }
  return given;
}

// Runs scripts line by line. It handles the commands that run other files or many lines itself and
// leaves the rest to the company. Beside that it remembers the taps that led to a screen, so that
// Linger can stray from it and find the way back.
class Script {
 public:
  Script(drive::Company& company, drive::Player& first) : company_(company), first_(first) {}

  // Without a name: standard input. True when it has ended early, for the first program has opened the screen `last`.
  bool Run(const std::filesystem::path& name, const std::string& last = {}) {
    // An empty name cannot be opened either, which is why the check below asks for the name first.
    std::ifstream file(name);
    if (!name.empty() && !file) throw drive::Failure(name.string() + " cannot be read.");
    std::istream& in = name.empty() ? std::cin : file;
    int number = 0;
    // The try is the body of the loop, so a failure gets the place where it arose. With nested
    // scripts each level puts its own line in front: "a.txt:3: do b.txt", then "b.txt:7: ..." and
    // then the reason.
    for (std::string line; std::getline(in, line);) try {
        ++number;
        // Files named in a script are looked for beside that script, not in the working directory.
        if (RunLine(line, name.parent_path(), last)) return true;
      } catch (const std::exception& failure) {
        throw drive::Failure(name.string() + ":" + engine::NumberText(number) + ": " + line + "\n" + failure.what());
      }
    return false;
  }

 private:
  static bool IsOfControl(const std::string& tap) { return tap.starts_with("tap \""); }

  // Where a remembered tap would land now, or nothing if its control is not to be seen. A place
  // given by numbers counts as found as long as the game has not quit.
  std::optional<engine::Vector2> PlaceOf(const std::string& tap) const {
    if (first_.Game().HasQuit()) return std::nullopt;
    if (!IsOfControl(tap)) {
      // std::size counts the closing zero of the literal too, so it is 7 and skips the blank as
      // well: "tap at 120 300" leaves "120 300".
      std::istringstream place(tap.substr(std::size("tap at")));
      engine::Vector2 point;
      place >> point.x >> point.y;
      return point;
    }
    // The text starts at 5, behind the opening quote. In tap "OK" 2 the closing quote is at 7,
    // which gives OK and the second place that has it. Without a number atoi gives 0, which
    // becomes the first.
    const std::size_t end = tap.find('"', 5);
    const std::vector<engine::Vector2> places = drive::Sight().Find(tap.substr(5, end - 5));
    const int number = std::max(1, std::atoi(tap.c_str() + end + 1));
    return std::ssize(places) < number ? std::nullopt : std::optional(places[number - 1]);
  }

  // Goes back until he knows a control, and then the way that he went before. False when he has lost it.
  bool ComeBack() {
    constexpr int MOST_STEPS_BACK = 6, LONGEST_LOADS = 8;
    for (int back = 0; back < MOST_STEPS_BACK; ++back) {
      // Searches from the latest tap backwards, so that as little as possible has to be repeated.
      const auto known = std::find_if(way_.rbegin(), way_.rend(),
                                      [&](const std::string& tap) { return IsOfControl(tap) && PlaceOf(tap); });
      // The base of a reverse iterator points one behind its element, hence the step back. If the
      // second of three taps is known, the second and third are repeated and the end is reached.
      // With none known nothing is subtracted, which would lead before the beginning, and the loop
      // does not start.
      for (auto tap = known.base() - (known != way_.rend()); known != way_.rend(); ++tap) {
        if (tap == way_.end()) return true;
        // Gives a screen that is still loading up to 8 times 15 frames to show the control.
        for (int wait = 0; wait < LONGEST_LOADS && !PlaceOf(*tap); ++wait) company_.RunLine("frames 15");
        const std::optional<engine::Vector2> place = PlaceOf(*tap);
        // The way is broken here: go back one screen and look for a known control again.
        if (!place) break;
        first_.Touch(*place);
        company_.RunLine("frames 30");
      }
      company_.RunLine("back");
      company_.RunLine("frames 30");
    }
    return false;
  }

  // Each round strays with the next seed, so seed 7 and three times give 7, 8 and 9. It needs an
  // earlier "do FILE until SCREEN", which sets the goal, and stops once the way back is lost.
  void Linger(unsigned seed, int times, const std::string& faults) {
    constexpr int STEPS_AWAY = 10;
    for (bool isThere = true; times > 0 && isThere; --times) {
      company_.RunLine("wander " + engine::NumberText(seed++) + " " + engine::NumberText(STEPS_AWAY) + faults);
      // Counted after the straying, so that the printed number tells what the way back has opened.
      const int before = first_.ScreensOpened()[goal_];
      // This runs its lines through the company directly and not through RunLine, so the
      // remembered way does not grow by its own repetitions.
      isThere = ComeBack();
      std::cout << "# opened " << goal_ << ' ' << first_.ScreensOpened()[goal_] - before << '\n';
    }
  }

  bool RunLine(const std::string& line, const std::filesystem::path& folder, const std::string& last) {
    std::istringstream words(line);
    std::string command, file, until, screen, request;
    words >> command >> file;
    if (command == "do" && words >> until >> screen) {
      if (until != "until") throw drive::Failure("The line goes on: " + until);
      goal_ = screen;
      // Run gives true once the screen has been opened. A file that reaches its end before that is
      // a failure.
      if (!Run(folder / file, screen)) throw drive::Failure("That does not open " + screen + ".");
    } else if (command == "do") {
      // Passes the result on, so a screen that opens in the inner file also ends the one that
      // called it.
      return Run(folder / file, last);
    } else if (command == "kill" && file == "at" && words >> request >> command >> file) {
      // Reads on into the same variables: from here file is the fifth word, the script that the
      // callback runs.
      company_.KillAt(request, [&] { Run(folder / file); });
    } else if (command == "wish" && words >> until >> request) {
      // The rest of the line may hold blanks, so it is taken whole, without those in front.
      std::getline(words >> std::ws, screen);
      drive::Wishes(first_, std::stoul(file), request, screen, [&](const std::string& part) {
        // Without a last screen, a part cannot end early.
        RunLine(part, folder, "");
      }).Play(std::stoi(until));
    } else if (command == "household" && words >> until) {
      drive::Household(first_, std::stoul(file), [&](const std::string& part) {
        RunLine(part, folder, "");
      }).Live(std::stoi(until));
    } else if (command == "linger" && words >> request) {
      Linger(std::stoul(file), std::stoi(request), words >> until ? " " + until : "");
    } else {
      // Just the taps that PlaceOf can find again are kept. Other lines are run but not
      // remembered.
      if (IsOfControl(line) || line.starts_with("tap at ")) way_.push_back(line);
      company_.RunLine(line);
    }
    // Asked after each line. The count is not reset for a script, so a screen that was opened
    // earlier ends it after its first line.
    return !last.empty() && first_.ScreensOpened()[last] > 0;
  }

  drive::Company& company_;
  drive::Player& first_;
  std::vector<std::string> way_;  // the taps on controls with a text or a name, and on places
  std::string goal_;              // the screen to which they led
};

std::string ListOf(const std::map<std::string, int>& screens) {
  std::string lines;
  for (const auto& [name, times] : screens) lines += (times > 0 ? "opened " : "listed ") + name + "\n";
  return lines;
}

}  // namespace

int main(int count, char** words) try {
  // Has to come before anything reads the local time. In this notation the sign is reversed: JST-9
  // is nine hours ahead of UTC.
  setenv("TZ", "JST-9", 1);  // the players live in Japan, wherever this runs
  if (count == 2 && words[1] == std::string("--help")) {
    std::cout << HELP << '\n' << drive::SCRIPT_HELP;
    return 0;
  }
  const std::vector<std::string> arguments(words + 1, words + count);
  const Arguments given = ReadArguments(arguments);
  drive::Player player(program::ReadOptions(given.ofProgram), given.isLenient, given.isVerbose);
  const bool hasPictures = !given.pictures.empty();
  const std::string census = given.pictures + "/screens.txt";  // for tests/screens_opened
  // One that follows leaves this file alone and adds to the list of screens below, while a run of
  // its own writes that list anew.
  if (hasPictures && !given.follow) std::filesystem::remove(given.pictures + "/unreadable.txt");
  if (given.follow) {
    drive::FollowOrders(player, *given.follow, given.pictures);
    if (hasPictures) std::ofstream(census, std::ios::app) << ListOf(player.ScreensOpened());
    return 0;
  }
  drive::Company company(player, given.pictures, arguments);
  // From here there is a screen to describe, so failures give 1 and tell what was on it. Those
  // before, such as bad arguments, go to the outer handler and give 2.
  try {
    // With --wander and no script, standard input is not read.
    if (!given.script.empty() || !given.wander) Script(company, player).Run(given.script);
    if (given.wander)
      company.RunLine("wander " + engine::NumberText(*given.wander) + " " + engine::NumberText(given.steps));
    if (hasPictures) engine::WriteFile(census, ListOf(player.ScreensOpened()));
    company.Part();
  } catch (const std::exception& failure) {
    std::cerr << failure.what() << '\n' << company.DescribeScreen();
    return 1;
  }
} catch (const std::exception& failure) {
  std::cerr << failure.what() << '\n';
  return 2;
}
