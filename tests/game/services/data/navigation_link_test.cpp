/*
 * Checks how link texts become targets in the program and how navigation options tell that a
 * battle has just earned a colosseum reward. A text is split at its slashes: the first word picks
 * the screen and later parts fill the options.
 */
#include "game/services/data/navigation_link.h"

#include <gtest/gtest.h>

#include "game/definitions/app/screens/decks.h"
#include "game/definitions/app/screens/quests.h"
#include "game/definitions/cards/card_generator.h"
#include "game/definitions/cards/master_registries.h"
#include "game/models/modes/colosseum.h"

namespace game {
namespace {

TEST(NavigationLink, WordsAndPathsLeadToTheirScreens) {
  EXPECT_FALSE(NavigationLink::Create(""));
  // An unknown word still gives a link, with the tab UNKNOWN, while an empty text gives none.
  // Callers have to handle both.
  EXPECT_EQ(NavigationLink::Create("nowhere")->TargetTab, TabContent::UNKNOWN);
  EXPECT_EQ(NavigationLink::Create("cardbox/deck")->TargetContent, Content::DECK_FORMATION);

  const NavigationLink quest = *NavigationLink::Create("quest/q12/hard");
  EXPECT_EQ(quest.TargetTab, TabContent::PVP_BATTLE);
  EXPECT_EQ(quest.TargetContent, Content::QUEST_AREA);
  EXPECT_EQ(quest.TargetOptions.BattleId, "q12");
  EXPECT_EQ(quest.TargetOptions.Tag, "hard");
}

TEST(NavigationLink, APathThatEndsEarlyHasNoOptions) {
  // The part after the slash is empty, and even "/" must give a link, since the result is
  // dereferenced here. The options are joined so that one comparison covers all three.
  for (const char* text : {"quest/", "mission/", "shop/", "panel_mission/", "/"}) {
    const NavigationOptions options = NavigationLink::Create(text)->TargetOptions;
    EXPECT_EQ(options.BattleId + options.Tag + options.MissionTabName, "") << text;
  }
}

TEST(NavigationOptions, AColosseumKnowsThatTheLastBattleEarnedAReward) {
  const MasterRegistries masters;
  const CardGeneratorFacade cards(masters, [] { return 0.0; });
  // Builds the same colosseum at a given score, with rewards due at 100 and 500 points.
  const auto at = [&cards](const char* id, int point) {
    JsonNode area = JsonNode::Parse(R"({"reward": [{"reward_type": "gold", "amount": 1, "need_point": 100},
                                                   {"reward_type": "gold", "amount": 2, "need_point": 500}]})");
    area.Set("colosseum_id", id).Set("point", point);
    return std::make_shared<ColosseumAreaModel>(area, RewardReader{cards, 0});
  };
  NavigationOptions options;
  options.BattleAreaJustBefore = at("cs-dragon", 90);
  // Going from 90 to 100 reaches the first reward, going to 99 does not. The last case reaches 100
  // too but in another colosseum, so its points are not compared.
  EXPECT_TRUE(options.DidGetRewardByColosseumJustBefore(at("cs-dragon", 100).get()));
  EXPECT_FALSE(options.DidGetRewardByColosseumJustBefore(at("cs-dragon", 99).get()));
  EXPECT_FALSE(options.DidGetRewardByColosseumJustBefore(at("cs-god", 100).get()));
}

}  // namespace
}  // namespace game
