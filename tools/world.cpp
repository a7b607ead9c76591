// Runs the stand-in servers alone, so that several windows can play in one world.
#include "standin/world.h"

#include <unistd.h>

#include <cstdio>
#include <iostream>
#include <string>

#include "tools/folders.h"

int main(int count, char** arguments) {
  if (count != 2 || arguments[1][0] == '-') {
    std::fputs(
        "world FOLDER\nRuns the servers, and keeps their players, keys and ports in FOLDER. Each line of the input "
        "is an order\n(standin/README.md lists them). Ctrl-C ends it.\n",
        stderr);
    return 2;
  }
  try {
    standin::World world({.folder = arguments[1], .content = ContentPath("")});
    std::printf("The world listens at %s. Its clients take their settings from %s/settings.json\n",
                world.Settings().Env.FixedHost.c_str(), arguments[1]);
    std::fflush(stdout);
    for (std::string line; std::getline(std::cin, line);) {
      try {
        world.Order(line);
      } catch (const std::invalid_argument& error) {
        std::fprintf(stderr, "%s\n", error.what());
      }
    }
    while (true) pause();  // every request is stored before it is answered: a signal may end it at any time
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
}
