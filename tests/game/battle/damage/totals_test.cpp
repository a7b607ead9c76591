// What stays of damage beyond its action: hit points, and the sums that revenge goes by.
#include <gtest/gtest.h>

#include "engine/base/json.h"
#include "game/battle/damage/damage_registry.h"
#include "game/battle/damage/extra_hp.h"
#include "game/battle/damage/hp_model.h"
#include "game/battle/damage/revenge_registry.h"
#include "game/battle/skills/anti_damage_interest.h"

namespace game {
namespace {

TEST(HitPoints, RecoverHalfOfWhatIsMissing) {
  // Half of what is missing, rounded up: 101 missing gives 51 and 1 missing gives 1. HP at or
  // above the total gains nothing and is not cut down.
  const struct { int total, current, gain; } cases[] = {{100, 99, 1}, {101, 0, 51}, {100, 100, 0}, {100, 120, 0}};
  for (const auto& [total, current, gain] : cases) {
    HPModel hp(total);
    hp.CurrentHP = current;
    EXPECT_EQ(hp.RecoverHP(), gain);
    EXPECT_EQ(hp.CurrentHP, current + gain);
  }
}

TEST(HitPoints, GoBackToTheOriginalTotal) {
  HPModel hp(2500);
  hp.ExpandTotalHP(3000);
  hp.CurrentHP = 2800;
  // Takes back the expansion and cuts the current HP to the original total, so 2800 becomes 2500.
  hp.ResetExpandedHP();
  EXPECT_EQ(hp.TotalHP, 2500);
  EXPECT_EQ(hp.CurrentHP, 2500);
}

TEST(ExtraHP, FollowsTheHandicapText) {
  // Points are capped at the total, and the request carries the capped number: 3000 becomes 2500.
  // A percentage is taken of the total, 10% of 2000 = 200, but is sent as a rate. Empty, negative
  // or unreadable texts give 0 and add nothing to the request.
  const struct {
    const char* handicap;
    int total, hp;
    const char* request;
  } cases[] = {
      {"3000", 2500, 2500, R"({"extra_hp":2500})"},
      {"10%", 2000, 200, R"({"extra_hp_rate":0.1})"},
      {"", 2000, 0, "{}"},
      {"abc", 2000, 0, "{}"},
      {"-5", 2000, 0, "{}"},
      {"-5%", 2000, 0, "{}"},
      {"x%", 2000, 0, "{}"},
  };
  for (const auto& [handicap, total, hp, request] : cases) {
    const ExtraHP extra(total, handicap);
    EXPECT_EQ(extra.Current, hp) << handicap;
    JsonNode json = JsonNode::Object();
    extra.InjectRegisterParamaters(json);
    EXPECT_EQ(json.Write(JsonScalars::Typed), request);
  }
}

TEST(Revenge, SumsWhatASideHasTaken) {
  // Makes a registry with a single kind of damage, as one action would leave it.
  auto dealt = [](DmgType kind, int amount) {
    DamageRegistry registry;
    registry.Register(kind, amount);
    if (kind == DmgType::ATK_INIT) registry.Register(DmgType::COUNTER_ATK_COEFFICIENT, 0);
    return registry;
  };
  RevengeRegistry revenge;
  revenge.Register(2, dealt(DmgType::ATK_INIT, 300));   // WHITE attacks,
  revenge.Register(3, dealt(DmgType::CELL_DMG, 50));    // BLACK steps on a cell,
  revenge.Register(3, dealt(DmgType::CELL_DMG, 5));     // again in the same turn,
  revenge.Register(3, dealt(DmgType::ATK_INIT, 1000));  // and strikes back
  // Damage counts for the side that suffers it, whoever caused it: BLACK has 300 from the attack
  // plus 50 + 5 from its own steps, which add up within the turn.
  EXPECT_EQ(revenge.GetWholeAccumulatedDmg(Region::BLACK, HP_ModifierType::ANY), 355);
  EXPECT_EQ(revenge.GetWholeAccumulatedDmg(Region::BLACK, HP_ModifierType::SPECIAL_CELL_DMG), 55);
  EXPECT_EQ(revenge.GetWholeAccumulatedDmg(Region::WHITE, HP_ModifierType::ANY), 1000);
  EXPECT_EQ(revenge.GetPreviousTurnAccumulatedDmg(2, HP_ModifierType::STANDARD_ATK), 300);
  EXPECT_EQ(revenge.GetPreviousTurnAccumulatedDmg(2, HP_ModifierType::POISON), 0);
  // A turn for which nothing was registered gives 0.
  EXPECT_EQ(revenge.GetPreviousTurnAccumulatedDmg(1, HP_ModifierType::ANY), 0);
}

}  // namespace
}  // namespace game
