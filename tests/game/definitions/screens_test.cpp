/*
 * Reads every theme's source as text and checks that each screen declared there can be turned from
 * number to name and back, so a theme missing from the list of names is noticed.
 */
#include "game/definitions/app/screens.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <regex>

#include "engine/base/files.h"
#include "tools/folders.h"

namespace game {
namespace {

TEST(Screens, OfEveryThemeAreKnownByName) {
  int themes = 0;
  for (const auto& theme : std::filesystem::directory_iterator(SourcePath("game/definitions/app/screens"))) {
    const std::string text = ReadFile(theme.path().string());
    // A declaration such as NAME{12} gives the name and the number as separate groups.
    const std::regex screen(R"((\w+)\{(\d+)\})");
    ++themes;
    for (std::sregex_iterator found(text.begin(), text.end(), screen), end; found != end; ++found) {
      const Content::Name name{std::stoi((*found)[2])};
      EXPECT_EQ(EnumName(name), (*found)[1].str()) << theme.path() << " is not in the list of themes";
      EXPECT_EQ(EnumNamed<Content::Name>((*found)[1].str()), name);
    }
  }
  // Without this an empty folder would pass with nothing checked.
  EXPECT_GT(themes, 0);
}

}  // namespace
}  // namespace game
