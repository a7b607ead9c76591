// Plays the whole program without a window, as a person does: from a script, from standard input, or at random.
#include <filesystem>
#include <fstream>
#include <iostream>
#include <sstream>

#include "engine/base/files.h"
#include "engine/base/number_text.h"
#include "tools/drive/company.h"
#include "tools/drive/script.h"

namespace {

constexpr const char* HELP = R"(drive [SCRIPT] [OPTIONS]     without a script it reads standard input
  --pictures FOLDER   where the script's pictures go, and the list of the screens that it has opened
  --wander SEED       does random things after the script, and prints the lines that repeat them
  --steps N           so many of them
  --lenient           only mentions reports and made-up art, which otherwise end the run
  --verbose           prints the program's log
  --data, --server, --size, --seed and --threads are the program's. Without threads, as by default, the same script
  and seed give the same run.
)";

struct Arguments {
  std::string script, pictures = ".";
  std::optional<std::uint32_t> wander;
  int steps = 1000;
  bool hasPictures = false, isLenient = false, isVerbose = false;
  std::optional<int> follow;  // see company.h
  std::vector<std::string> ofProgram = {"--threads", "0"};
};

Arguments ReadArguments(const std::vector<std::string>& words) {
  Arguments given;
  for (auto next = words.begin(); next != words.end();) {
    const std::string& word = *next++;
    const auto value = [&] { return next != words.end() ? *next++ : throw drive::Failure(word + " needs a value."); };
    if (word == "--pictures") {
      given.pictures = value();
      given.hasPictures = true;
    } else if (word == "--wander") {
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
      given.ofProgram.insert(given.ofProgram.end(), {word, value()});
    } else {
      given.script = word;
    }
  }
  return given;
}

struct Script {
  drive::Company& company;
  drive::Player& first;

  // Without a name: standard input. True when it has ended early, for the first program has opened the screen `last`.
  bool Run(const std::filesystem::path& name, const std::string& last = {}) {
    std::ifstream file(name);
    if (!name.empty() && !file) throw drive::Failure(name.string() + " cannot be read.");
    std::istream& in = name.empty() ? std::cin : file;
    int number = 0;
    for (std::string line; std::getline(in, line);) try {
        ++number;
        if (RunLine(line, name.parent_path(), last)) return true;
      } catch (const std::exception& failure) {
        throw drive::Failure(name.string() + ":" + engine::NumberText(number) + ": " + line + "\n" + failure.what());
      }
    return false;
  }

 private:
  bool RunLine(const std::string& line, const std::filesystem::path& folder, const std::string& last) {
    std::istringstream words(line);
    std::string command, file, until, screen, request;
    words >> command >> file;
    if (command == "do" && words >> until >> screen) {
      if (until != "until") throw drive::Failure("The line goes on: " + until);
      if (!Run(folder / file, screen)) throw drive::Failure("That does not open " + screen + ".");
    } else if (command == "do") {
      return Run(folder / file, last);
    } else if (command == "kill" && file == "at" && words >> request >> command >> file) {
      company.KillAt(request, [&] { Run(folder / file); });
    } else {
      company.RunLine(line);
    }
    return !last.empty() && first.ScreensOpened()[last] > 0;
  }
};

std::string ListOf(const std::map<std::string, int>& screens) {
  std::string lines;
  for (const auto& [name, times] : screens) lines += (times > 0 ? "opened " : "listed ") + name + "\n";
  return lines;
}

}  // namespace

int main(int count, char** words) try {
  setenv("TZ", "JST-9", 1);  // the players live in Japan, wherever this runs
  if (count == 2 && words[1] == std::string("--help")) {
    std::cout << HELP << '\n' << drive::SCRIPT_HELP;
    return 0;
  }
  const std::vector<std::string> arguments(words + 1, words + count);
  const Arguments given = ReadArguments(arguments);
  drive::Player player(program::ReadOptions(given.ofProgram), given.isLenient, given.isVerbose);
  const std::string census = given.pictures + "/screens.txt";  // for tests/screens_opened
  if (given.follow) {
    drive::FollowOrders(player, *given.follow, given.pictures);
    if (given.hasPictures) std::ofstream(census, std::ios::app) << ListOf(player.ScreensOpened());
    return 0;
  }
  drive::Company company(player, given.pictures, arguments);
  try {
    if (!given.script.empty() || !given.wander) Script{company, player}.Run(given.script);
    if (given.wander)
      company.RunLine("wander " + engine::NumberText(*given.wander) + " " + engine::NumberText(given.steps));
    if (given.hasPictures) engine::WriteFile(census, ListOf(player.ScreensOpened()));
    company.Part();
  } catch (const std::exception& failure) {
    std::cerr << failure.what() << '\n' << company.DescribeScreen();
    return 1;
  }
} catch (const std::exception& failure) {
  std::cerr << failure.what() << '\n';
  return 2;
}
