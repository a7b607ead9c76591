// What a person types.
#include <gtest/gtest.h>

#include "engine/base/files.h"
#include "program/program.h"
#include "standin/world.h"
#include "tests/temporary_directory.h"
#include "tools/folders.h"

namespace program {
namespace {

// Each case has what is typed and a piece of the answer. A piece is enough, so the words around it
// may change, and a list such as that of the variants may grow.
TEST(OptionsTest, WhatIsTypedWrongIsToldInWordsThatHelp) {
  const TemporaryDirectory folder;
  engine::WriteFile(folder / "note.txt", "{}");
  // Runs during the whole test. The case with --use needs a server that can be reached, and the
  // last case a folder whose world is already taken.
  const standin::World world({.folder = folder / "world", .content = ContentPath("")});
  const struct {
    std::vector<std::string> typed;
    std::string told;
  } cases[] = {
      {{"--sever", "x"}, "no option --sever; --help lists them"},
      {{"--data"}, "--data needs a value"},
      {{"--size", "big"}, "as 1024x1536"},
      {{"--size", "1x1"}, "from 16 to 8192"},
      {{"--server", "/nowhere"}, "--server /nowhere leads to no server"},
      {{"--server", folder.Path()}, "No world runs there"},
      {{"--server", folder / "note.txt"}, "or a file with the addresses and keys"},
      {{"--server", folder / "world", "--use", "beginner"}, "with --server it plays in another"},
      {{"--use", "nonsense"}, "no variant nonsense. These are: all_login_bonuses, "},
      {{"--data", folder / "note.txt"}, "note.txt"},
      {{"--data", folder.Path()}, "A world already runs in " + folder / "world"},
  };
  for (const auto& [typed, told] : cases) {
    // Reading the options and starting the program are both inside, as either may refuse them.
    // Without a window, a wrongly accepted case does no more than fail.
    try {
      Options options = ReadOptions(typed);
      options.isHeadless = true;
      const Program program(options);
      ADD_FAILURE() << "accepted: " << typed.front() << ' ' << typed.back();
    } catch (const std::exception& error) {
      EXPECT_NE(std::string(error.what()).find(told), std::string::npos) << error.what();
    }
  }
}

}  // namespace
}  // namespace program
