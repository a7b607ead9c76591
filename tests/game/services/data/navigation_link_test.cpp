#include "game/services/data/navigation_link.h"

#include <gtest/gtest.h>

namespace game {
namespace {

TEST(NavigationLink, WordsAndPathsLeadToTheirScreens) {
  EXPECT_FALSE(NavigationLink::Create(""));
  EXPECT_EQ(NavigationLink::Create("nowhere")->TargetTab, TabContent::UNKNOWN);
  EXPECT_EQ(NavigationLink::Create("cardbox/deck")->TargetContent, Content::DECK_FORMATION);

  const NavigationLink quest = *NavigationLink::Create("quest/q12/hard");
  EXPECT_EQ(quest.TargetTab, TabContent::PVP_BATTLE);
  EXPECT_EQ(quest.TargetContent, Content::QUEST_AREA);
  EXPECT_EQ(quest.TargetOptions.BattleId, "q12");
  EXPECT_EQ(quest.TargetOptions.Tag, "hard");
}

TEST(NavigationLink, APathThatEndsEarlyHasNoOptions) {
  for (const char* text : {"quest/", "mission/", "shop/", "panel_mission/", "/"}) {
    const NavigationOptions options = NavigationLink::Create(text)->TargetOptions;
    EXPECT_EQ(options.BattleId + options.Tag + options.MissionTabName, "") << text;
  }
}

}  // namespace
}  // namespace game
