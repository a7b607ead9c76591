/*
 * Checks the lookups that turn battle terms, selection data and contents into names, kinds and
 * links. None of them keeps state between the calls, so the order of the checks does not matter.
 */
#include "game/definitions/battles/battle_selection.h"

#include <gtest/gtest.h>

#include "game/definitions/app/content_links.h"
#include "game/definitions/app/screens/home.h"
#include "game/definitions/app/screens/modes.h"

namespace game {
namespace {

TEST(BattleSelection, NamesTermsAreasAndScreens) {
  EXPECT_EQ(BattleDefinition::GetSkarvelScheduleTermName(BattleScheduleTerm::RESULT), "表彰中");
  EXPECT_EQ(BattleDefinition::GetCustomBattleEventScheduleTermName(BattleScheduleTerm::EVENT), "開催期間");
  EXPECT_EQ(BattleDefinition::GetSkarvelTermName(BattleScheduleTerm::BATTLE, true), "本戦開催中");
  EXPECT_EQ(BattleDefinition::GetSkarvelTermName(BattleScheduleTerm::PREPARATION, true), "本戦準備中");
  EXPECT_EQ(BattleDefinition::GetSkarvelTermName(BattleScheduleTerm::ENTRY, true), "");

  const auto kind = [](const char* json) { return BattleAreaKindOf(JsonNode::Parse(json)); };
  // Several keys may be present, and the more specific one decides: world_id goes before cup_id,
  // and an event_type of "tower" before the bare area_id.
  EXPECT_EQ(kind(R"({"cup_id":"1","world_id":"2"})"), BattleAreaKind::WORLD);
  EXPECT_EQ(kind(R"({"area_id":"1","event_type":"tower"})"), BattleAreaKind::TOWER);
  EXPECT_EQ(kind(R"({"area_id":"1"})"), BattleAreaKind::CPU_EVENT);
  EXPECT_EQ(kind("{}"), BattleAreaKind::NONE);

  EXPECT_EQ(ContentDefinition::GetLink(Content::BATTLE_TOP), "home");
  EXPECT_EQ(ContentDefinition::GetLink(Content::ROYAL_BATTLE), "ROYAL_BATTLE");
  // A value outside the enum must not fail; its number becomes the link.
  EXPECT_EQ(ContentDefinition::GetLink(static_cast<Content::Name>(999)), "999");
}

}  // namespace
}  // namespace game
