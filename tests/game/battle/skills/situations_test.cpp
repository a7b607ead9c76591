// Conditions and value methods that look at what earlier turns have left, and at the amounts of the action. Each is
// asked in the middle of the last move of a script (tests/support/scripted_battle.h), which is the player's.
#include <gtest/gtest.h>

#include <algorithm>
#include <optional>

#include "game/battle/damage/damage_registry.h"
#include "game/battle/damage/dmg_type.h"
#include "game/definitions/cards/card.h"
#include "tests/game/battle/skills/placement.h"
#include "tests/support/scripted_battle.h"

namespace game {
namespace {

// A battle stopped in the middle of the player's last scripted move: the piece is already on the
// board and its flips are known, and the asked skill is registered on that piece's cell. The
// constructor plays the earlier moves, puts the last piece and builds the visitors; an Arrange
// function may then change the state before the skill's condition or method is asked.
struct Situation {
  // The script is cut at its last space. "CTR_S1@21 PS_S1@13 x@24" gives the battle its first two
  // moves, and Play gets (2, 4) from the third. A script therefore needs at least two moves, and
  // the last one must name a cell, because its location is dereferenced without a check.
  Situation(const std::string& script, const SkillPtr& skill)
      : asked(skill),
        battle(script.substr(0, script.rfind(' '))),
        lines(Play(*Moves(script).back().at)),
        mVisitor(battle.Game.VisitorSetup(Region::BLACK, lines.Head()->Card(), &lines,
                                          TraverseContext::NORMAL | TraverseContext::PUTTING, false)),
        routing(mVisitor, battle.Game.TStateMachine(), Step::S3A, Step::END) {
    // The skill gets the new piece's cell whichever side it belongs to, so a skill of WHITE is
    // asked from there as well.
    StandAt(lines.Head()->Location());
  }

  // Moves only the registered location of the asked skill; no piece on the board changes. The old
  // entry is taken out first, so that the skill stands on one cell at a time.
  void StandAt(Location location) {
    mVisitor.SkillLocationRegistry.UnRegister(*asked->SkillDef());
    mVisitor.SkillLocationRegistry.Register(*asked->SkillDef(), location);
  }
  // Gives the cell as it was when the turn began, by reference, so arrangers can change what
  // conditions read from that snapshot. The location must have been filled by then: the search
  // result is dereferenced unchecked, so the cell of the last piece cannot be asked for.
  GameBoardCellModel& Before(Location location) {
    return *std::ranges::find(mVisitor.Board.FilledCells_AtTurnStart, location, &GameBoardCellModel::Location);
  }

  // The order of these members matters, since they are initialized in the order of declaration:
  // Play needs the battle, the model visitor needs the battle and the lines, and the routing
  // visitor needs the model visitor.
  SkillPtr asked;
  ScriptedBattle battle;
  // The model visitor is set up with the address of this member, so it has to live as long as the
  // visitor does.
  FlipLineList lines;
  ModelVisitor mVisitor;
  RoutingVisitor routing;

 private:
  // Runs while the members are still being initialized, and may use only the battle, as the
  // visitors do not exist yet. It plays the earlier moves, draws, and then lays the card "x" on
  // the given cell.
  FlipLineList Play(Location last) {
    battle.Play();
    battle.Draw();
    GameBoardModel& board = battle.Board();
    // The snapshot has to be taken between the earlier moves and the last piece. Taken after
    // PutPiece, it would hold the new piece and the flipped colours, and could no longer answer
    // for the start of the turn.
    board.FilledCells_AtTurnStart = board.CopyFilledCells();
    const BattleCardList& hand = battle.Player().BackStage.AllEntries();
    // The last move always uses a card with the id "x", whatever the script writes there. One must
    // be in the hand after the draw, as the result of the search is not checked.
    return board.PutPiece(Region::BLACK, *std::ranges::find(hand, "x", &ICard::Id), last);
  }
};

// The player's dragon lies at (2, 1), the opponent's demon at (1, 3). The player has lost 300 HP by an attack and 200
// by poison, the opponent 300. Cards without skills, the leaders among them, are gods.
const std::string TWO = "CTR_S1@21 PS_S1@13 x@24";
// Here the last piece goes to (0, 4) instead and flips the demon. HasTribe then finds no demon of
// the enemy, unless it is told to count at TURN_START.
const std::string DEMON_FLIPPED = "CTR_S1@21 PS_S1@13 x@04";
// Moves alternate and the player begins, so "-" fills a turn in which that side lays no card. In
// AHEAD the opponent leaves out a turn, in BEHIND the player does, which tips the number of pieces
// one way or the other.
const std::string AHEAD = "x@21 - x@44", BEHIND = "- x@31 x@21";
const std::string CURSED = "CRS_S2@21 - x@44";  // two cards of the opponent
// The trap belongs to the opponent, so TrapCount finds it with the target ENEMY for the player's
// skill, and without a target for the opponent's. The wedges come from the player's first card,
// and there are two of them.
const std::string TRAPPED = "x@21 CTR_T1@13 x@24", WEDGED = "WDG_S1@21 x@13 x@24";
const std::string WITH_MANA = "MANA_S1@21 x@13 x@24";  // two white ones

// Puts a card with the given skill among those the player holds, without laying it. The "+" entry
// must stay in front of the last move, because Situation takes whatever follows the last space as
// the move to stop in.
std::string Holding(const std::string& skill) {
  return "x@21 x@13 +" + skill + " x@24";
}

// --- what a case adds to its situation

using Arrange = void (*)(Situation&);

// A skill of the player without a condition and with a method that does nothing, for places where
// only the side of a skill matters.
SkillPtr PlayersSkill() {
  return Placement::SkillOf(Region::BLACK, "", "NullCalcMethod", "{}");
}
// Registers every kind of damage with an amount of its own, so that a condition or method that
// reads the wrong kind gives a different number. The fire differs by side: FireWallDMGGreater with
// 31 fails for the player's skill, which is compared with 30, and holds for the opponent's, which
// is compared with 70.
void Hurt(Situation& now) {
  const SkillPtr dealer = PlayersSkill();
  now.mVisitor.RegisterATK(300);
  now.mVisitor.AddSkillDamage(dealer, 400);
  now.mVisitor.ThunderboltToOpponent(*dealer, 120);
  now.mVisitor.PoisonToOpponent(dealer, 50);
  now.mVisitor.WaveDMGToOpponent(*dealer, 16);
  now.mVisitor.FireWallToEnemy(70);
  now.mVisitor.FireWallToSelf(30);

  // What counters are asked about, and what guards leave of it.
  DamageRegistry& damage = now.mVisitor.DmgRegistry;
  // The guarded amounts are half of the dealt ones, which shows which of them is read.
  // SkillDMGGreater holds at 200 and fails at 201, and PoisonDMGGreater holds at 25 and fails at
  // 26, so both compare what the guards leave. BySkillDamaged at 50 percent gives 200, half of the
  // unguarded 400.
  damage.Register(DmgType::SKILL_DMG_NOW, 400);
  damage.Register(DmgType::SKILL_DMG_WITH_PROTECTION_NOW, 200);
  damage.Register(DmgType::POISON_NOW, 50);
  damage.Register(DmgType::POISON_WITH_DRAGONSCALE_NOW, 25);
}
void Attack(Situation& now) {
  now.mVisitor.RegisterATK(300);
}
// More than the opponent has left. After the 300 lost earlier only 7700 of 8000 can be taken,
// which is 96.25 percent: DMGPerMaxHP holds at 96 and fails at 97, where the full 8000 would have
// passed.
void Defeat(Situation& now) {
  now.mVisitor.RegisterATK(8000);
}
void InCorner(Situation& now) {
  now.StandAt({5, 0});
}
// The last piece of TWO, at (2, 4), flips this cell. FlippedSelf fails on the cell of the placed
// piece and holds here, for skills of both sides.
void OnFlippedCell(Situation& now) {
  now.StandAt({2, 3});
}
// The dragon stays at (2, 1); only its cell in the snapshot is marked as a corner.
// PlacedCornerCount answers from that snapshot, so marking the live board would not stand in for
// this.
void DragonInCorner(Situation& now) {
  now.Before({2, 1}).IsCorner = true;
}
// Points into the snapshot, where the demon is still the opponent's piece, as it was before the
// flip. The snapshot must not be replaced while this pointer is in use.
void FlipDemon(Situation& now) {
  now.mVisitor.FlippedCell = &now.Before({1, 3});
}
// The player's fire lies under the dragon and the demon.
void Burn(Situation& now) {
  // Both the snapshot and the live board get the fire, so it is found whichever of the two is
  // read.
  for (const Location location : {Location{2, 1}, Location{1, 3}}) {
    now.Before(location).AddHeat("wall", HeatRate::LOW, Region::WHITE);
    now.mVisitor.Board.GetCellByLocation(location).AddHeat("wall", HeatRate::LOW, Region::WHITE);
  }
}
// The dragon's cell is entered as frozen before the piece was put. IcedSkillCount finds it without
// a target, and finds nothing with the target ENEMY.
void FreezeDragon(Situation& now) {
  now.mVisitor.ICedPieces_BeforePutPiece.push_back({{2, 1}, Region::WHITE, 2});
}
// The placed skill is the player's, and PlacedSkill holds only when the asked skill is the
// opponent's.
void PlaceSkill(Situation& now) {
  now.mVisitor.PlacedSkill = PlayersSkill();
}
// Shows which conditions heed a prevented skill: AlwaysSuccess and TargetTurn still hold, while
// BothTurn, DefaultCondition and OpponentTurn fail for both sides.
void Prevent(Situation& now) {
  now.mVisitor.ForceResetActivity(*now.asked);
  now.mVisitor.Avoid(*now.asked);
}
// Only the player's counter goes up, so ComboInvokeCount with the amount 2 holds for the player's
// skill and fails for the opponent's. With 3 it fails for both.
void TwoCombos(Situation& now) {
  for (int i = 0; i < 2; ++i) now.mVisitor.Registries.ComboInvokeCounter(Region::BLACK).ComboInvoked();
}
// The asked skill is that of the player's leader.
void Lead(Situation& now) {
  // The UqId "skill" and the Id "DMG_S1" are the ones Placement::SkillOf gives the asked skill,
  // and this is what ties the two together; change them in both places. The description mentions
  // strong poison only to say that there is none, and LeaderSkill is expected to find DAMAGE here
  // but not POISON.
  now.battle.Player().Leader->Override_Skill(
      CreateGeneratedSkill({.UqId = "skill",
                            .Id = "DMG_S1",
                            .Description = "強い毒：なし\n[罠][貫通]特殊ダメージ：400",
                            .IsPrimary = true}),
      NullSkillDef::Instance());
}

// Each row is asked twice, once for a skill of each side. Where alternatives are joined by "|", an
// expected No means that every one of them fails; where conditions are joined by "&", an expected
// Yes means that all of them hold.
TEST(Conditions, AnswerInTheirSituations) {
  constexpr bool Yes = true, No = false;
  const struct {
    std::string script;
    std::string text;
    std::string var;
    bool own;    // for a skill of the side that places
    bool other;  // for a skill of the other side
    // Runs after the situation is built and before the question; null leaves the situation as the
    // script made it.
    Arrange arrange = nullptr;
  } cases[] = {
      // --- turns, flips and places
      {TWO, "AlwaysSuccess", "", Yes, Yes, Prevent},
      {TWO, "AlwaysFails|NullCondition", "", No, No},
      {TWO, "BothTurn|DefaultCondition|OpponentTurn", "", No, No, Prevent},
      {TWO, "TargetTurn", "", Yes, Yes, Prevent},
      {TWO, "FlippedSelf", "", No, No},
      {TWO, "FlippedSelf", "", Yes, Yes, OnFlippedCell},
      {TWO, "FlippedSelfMock", "", Yes, Yes},
      {TWO, "FlippedChara", R"("target":"ENEMY")", No, No},
      {DEMON_FLIPPED, "FlippedChara", R"("target":"ENEMY","tribe":"DEMON")", Yes, Yes, FlipDemon},
      {DEMON_FLIPPED, "FlippedChara", R"("target":"ENEMY","tribe":"GOD")", No, No, FlipDemon},
      {DEMON_FLIPPED, "FlippedChara", "", No, No, FlipDemon},
      {TWO, "PlacedCorner", "", No, No},
      {TWO, "PlacedCorner", "", Yes, No, InCorner},
      {TWO, "PlacedCornerCount", R"("target_cond":"SELF","absl_cond":1)", Yes, No, DragonInCorner},
      {TWO, "BothTurn&PlacedCornerCount", R"("target_cond":"ENEMY","absl_cond":1)", No, Yes, DragonInCorner},
      {TWO, "PlacedCornerCount", R"("absl_cond":0)", No, No},
      {AHEAD, "PiecesGreater", "", Yes, Yes},
      {AHEAD, "PiecesLess", "", No, No},
      {BEHIND, "PiecesLess", "", Yes, Yes},
      {TWO, "PiecesLess", "", No, No},
      {TWO, "PlacedSkill", "", No, No},
      {TWO, "PlacedSkill", "", No, Yes, PlaceSkill},
      {TWO, "ComboInvokeCount", R"("amount":2)", Yes, No, TwoCombos},
      {TWO, "ComboInvokeCount", R"("amount":3)", No, No, TwoCombos},
      // --- leaders, tribes and decks
      {TWO, "IsLeader", "", Yes, No, Lead},
      {TWO, "IsLeaderThenAlwaysSuccess", "", Yes, Yes, Lead},
      {TWO, "IsLeaderThenAlwaysSuccess", "", No, No},
      {TWO, "LeaderSkill", R"("target":"SELF","skill":"BUFF,DAMAGE")", Yes, Yes, Lead},
      {TWO, "LeaderSkill", R"("target":"SELF","skill":"POISON")", No, No, Lead},
      {TWO, "LeaderSkill", R"("target":"ENEMY","skill":"DAMAGE")", No, No, Lead},
      {TWO, "ATKByTribe", R"("tribe":"god")", Yes, No},
      {TWO, "ATKByTribe", R"("tribe":"demon")", No, No},
      {TWO, "AroundTribe", R"("tribe":"demon","target":"enemy")", Yes, No},
      {TWO, "AroundTribe", R"("tribe":"demon","target":"self")", No, No},
      {TWO, "AroundTribe", R"("target":"enemy")", No, No},
      {TWO, "HasTribe", R"("tribe":"DRAGON","target":"SELF")", Yes, No},
      {TWO, "HasTribe", R"("tribe":"DRAGON","tribe_cond2":"DEMON","target":"SELF")", No, No},
      {DEMON_FLIPPED, "HasTribe", R"("tribe":"DEMON","target":"ENEMY")", No, No},
      {DEMON_FLIPPED, "HasTribe", R"("tribe":"DEMON","target":"ENEMY","count_phase_cond":"TURN_START")", Yes, No},
      {Holding("PS_S1"), "HasTribe", R"("tribe":"DEMON","target":"SELF","range":"BACKSTAGE")", Yes, No},
      {Holding("PS_S1"), "HasTribe", R"("tribe":"DEMON","target":"ENEMY","range":"BACKSTAGE")", No, No},
      {TWO, "TribeCount", R"("target_cond":"BOTH","piece":2)", Yes, No},
      {TWO, "BothTurn&TribeCount", R"("target_cond":"BOTH","piece":1)", No, Yes},
      {TWO, "TribeCount", R"("target_cond":"BOTH","piece":9,"piece_min":2,"piece_max":4)", Yes, No},
      {TWO, "TribeMixCount",
       R"("target_cond":"SELF","range_cond":"DECK","tribe_mix":"GOD_DRAGON","piece":1,"compare":">=")", Yes, No},
      {TWO, "TribeMixCount", R"("target_cond":"SELF","range_cond":"DECK","tribe_mix":"ALL","piece":1,"compare":">=")",
       No, No},
      {TWO, "BoardLink", R"("target_cond":"BOTH","range_cond":"DECK","tribe_mix":"DEMON_DRAGON","piece":1)", Yes, No},
      {Holding("HSDRPS_S1"), "DeckSkillLink", R"("target":"SELF","skill":"horoscope")", Yes, Yes},
      {Holding("HSDRPS_S1"), "DeckSkillLink", R"("target":"ENEMY","skill":"horoscope")", No, No},
      {Holding("HSDRPS_S1"), "DeckSkillLink", R"("target":"SELF","skill":"element")", No, No},
      {Holding("TRHL_S1"), "DeckSkillLink", R"("target":"SELF","skill":"element")", Yes, Yes},
      {Holding("SSN_S1"), "DeckSkillLink", R"("target":"SELF","skill":"sengeki")", Yes, Yes},
      {Holding("SLUSR_S1"), "DeckSkillLink", R"("target":"SELF","skill":"soul")", Yes, Yes},
      {WITH_MANA, "DeckSkillLink", R"("target":"SELF","skill":"mana")", Yes, Yes},
      {WITH_MANA, "DeckSkillLink", R"("target":"SELF","skill":"mana","piece":2)", No, No},
      // --- HP and damage
      {"BB_S1@21 x@13 x@24", "IsNotFullHP", R"("target":"SELF")", No, No},
      {"BB_S1@21 x@13 x@24", "IsNotFullHP", R"("target":"ENEMY")", Yes, Yes},
      {TWO, "DMGPerMaxHP", R"("per":96)", No, Yes, Defeat},  // from 7700 of 8000
      {TWO, "DMGPerMaxHP", R"("per":97)", No, No, Defeat},
      {TWO, "DMGPerMaxHP", R"("per":1)", No, No, Hurt},
      {TWO, "DMGLesser", R"("type":"atk","absl_cond":301)", Yes, Yes, Hurt},
      {TWO, "DMGLesser", R"("type":"atk","absl_cond":300)", No, No, Hurt},
      {TWO, "DMGLesser", R"("type":"atk","absl_cond":301)", No, No},
      {TWO, "DMGLesser", R"("type":"skill","absl_cond":201)", No, Yes, Hurt},
      {TWO, "SkillDMGGreater", R"("absl_cond":200)", No, Yes, Hurt},
      {TWO, "SkillDMGGreater", R"("absl_cond":201)", No, No, Hurt},
      {TWO, "ThunderboltDMGGreater|PoisonDMGGreater|FireWallDMGGreater", "", No, No, Attack},
      {TWO, "ThunderboltDMGGreater&PoisonDMGGreater&FireWallDMGGreater", "", Yes, Yes, Hurt},
      {TWO, "ThunderboltDMGGreater", R"("absl_cond":120)", Yes, Yes, Hurt},
      {TWO, "ThunderboltDMGGreater", R"("absl_cond":121)", No, No, Hurt},
      {TWO, "PoisonDMGGreater", R"("absl":25)", Yes, Yes, Hurt},
      {TWO, "PoisonDMGGreater", R"("absl":26)", No, No, Hurt},
      {TWO, "FireWallDMGGreater", R"("absl":31)", No, Yes, Hurt},
      {TWO, "FireWallDMGGreater", R"("absl":71)", No, No, Hurt},
      {TWO, "EffectOnWave", R"("dmg_value":500,"compare":"==")", Yes, Yes},
      {TWO, "EffectOnWave", R"("dmg_type":"poison","dmg_value":201)", No, No},
      {TWO, "EffectOnWave", R"("dmg_type":"fire","dmg_value":5,"compare":"<=")", No, No},
      // --- skills, statuses and what a side has gathered
      {TWO, "CountSkillOnBoard", R"("skill":"PS","target":"ENEMY","is_combo":false)", Yes, No},
      {TWO, "CountSkillOnBoard", R"("skill":"PS","piece":2)", No, No},
      {TWO, "CountSkillOnBoard", R"("skill":"PS","compare":"=>")", No, No},
      {TWO, "HasSkillOnBoard", R"("skill":"FW")", No, No},
      {TWO, "HasSkillOnBoard", R"("skill":"FW")", Yes, Yes, Burn},
      {Holding("PS_S1"), "CountSkillOwnerOnBoard", R"("skill":"POISON","target":"ENEMY","range":"BACKSTAGE")", No, Yes},
      {Holding("HS_A1"), "HasAura", R"("target":"SELF")", Yes, No},
      {Holding("HS_A1"), "HasAura", R"("target":"ENEMY")", No, Yes},
      {Holding("HS_A1"), "HasAura", R"("target":"SELF","skill":"HL")", No, No},
      {CURSED, "HasCursed", R"("target_cond":"ENEMY","piece_cond":2)", Yes, Yes},
      {CURSED, "HasCursed", R"("target_cond":"SELF","piece_cond":2)", No, No},
      {CURSED, "PlacedCursedPiece", "", No, No},
      {TWO, "BurningChara", R"("piece":1,"tribe":"DRAGON")", Yes, Yes, Burn},
      {TWO, "BurningChara", R"("piece":1,"tribe":"DRAGON","target":"ENEMY")", No, No, Burn},
      {TWO, "BurningChara", R"("piece":1,"tribe":"DEMON","target":"ENEMY")", Yes, Yes, Burn},
      {TWO, "IcedSkillCount", R"("piece":1)", Yes, Yes, FreezeDragon},
      {TWO, "IcedSkillCount", R"("piece":1,"target":"ENEMY")", No, No, FreezeDragon},
      {TRAPPED, "TrapCount", "", No, Yes},
      {TRAPPED, "TrapCount", R"("target":"ENEMY")", Yes, No},
      {TRAPPED, "TrapCount", R"("target":"BOTH")", No, No},
      {WEDGED, "CountWedge", R"("wedge_min":2,"piece":5)", Yes, Yes},
      {WEDGED, "CountWedge", R"("target":"ENEMY")", No, No},
      {WITH_MANA, "HasMana", R"("target":"SELF","mana_ga":"White","amount":2)", Yes, Yes},
      {WITH_MANA, "HasMana", R"("target":"SELF","amount":2)", No, No},
      {"x@21 BB_S1@13 x@24", "HasBarrier", "", No, Yes},
  };
  for (const auto& test : cases) {
    for (const Region region : {Region::BLACK, Region::WHITE}) {
      // The same text goes into both sections, so a row need not say whether its condition reads
      // "param" or "var". For "piece":1 the result is {"param":{"piece":1},"var":{"piece":1}}.
      const std::string param = R"({"param":{)" + test.var + R"(},"var":{)" + test.var + "}}";
      // Built anew for each side, because the arrangers change the battle, the visitor and its
      // registries.
      Situation now(test.script, Placement::SkillOf(region, test.text, "NullCalcMethod", param));
      if (test.arrange) test.arrange(now);
      EXPECT_EQ(now.asked->Condition()->CanInvoke(*now.asked, now.mVisitor, &now.routing, false),
                region == Region::BLACK ? test.own : test.other)
          << test.text << " " << test.var << " " << EnumName(region);
    }
  }
}

// It would stop a placement halfway if it failed when it is asked.
TEST(Conditions, RefuseARangeThatTheyCannotCountWhenTheyAreBuilt) {
  // The throw has to come from building the skill, as no situation exists here to ask it in. With
  // the range BACKSTAGE the same condition is built and answers in the table above.
  EXPECT_ANY_THROW(
      Placement::SkillOf(Region::BLACK, "CountSkillOwnerOnBoard", "NullCalcMethod", R"({"var":{"range":"DECK"}})"));
}

// Two skills sacrifice, so that the total and the share of one differ: BySacrifice gives 200 + 40
// = 240, while BySkillOwnerSacrifice at 50 percent gives half of the asked skill's 200, which is
// 100.
void Sacrifice(Situation& now) {
  now.mVisitor.RegisterSacrifice(*now.asked, 200);
  now.mVisitor.RegisterSacrifice(*SkillFactory::CreateNullSkill(), 40);
}
void GrowThrice(Situation& now) {
  // The damage is kept under the UqId that Placement::SkillOf gives the asked skill. Three entries
  // at 50 each make the 150 that GrowingByTurn returns.
  for (int i = 0; i < 3; ++i) now.mVisitor.Registries.CumulativeDamageRegistory.AppendCumulativeDamage("skill");
}
// Needs a script that leaves at least two wedges, such as WEDGED. ByWedgeConsumption then gives
// 150: with 100 for one wedge and 200 for three, two lie halfway.
void UseBothWedges(Situation& now) {
  WedgeRegistry& wedges = now.mVisitor.Registries.WedgeRegistry;
  wedges.ConsumeWedge(now.asked, {wedges.WedgeInfos()[0].Location, wedges.WedgeInfos()[1].Location});
}
// The asked skill and a second one each use one wedge, the first in the list at that moment.
// ByWedgeCount is expected to give 1 and ByWedgeCountAtTurn 2.
void ShareWedges(Situation& now) {
  WedgeRegistry& wedges = now.mVisitor.Registries.WedgeRegistry;
  for (const SkillPtr& user : {now.asked, SkillFactory::CreateNullSkill()})
    wedges.ConsumeWedge(user, {wedges.WedgeInfos()[0].Location});
}
// Takes one of the two white mana of WITH_MANA on behalf of the asked skill. ByManaComsumeCount
// counts it with "Both" and gives 0 when no colour is named.
void UseOneMana(Situation& now) {
  RegistryFacade& registries = now.mVisitor.Registries;
  registries.ManaConsumption.Comsume(*now.asked->SkillDef(), registries.ManaRegistry, Region::BLACK, ManaColor::White,
                                     1);
}
// Any two skills of the battle serve as the traps, and at() throws if there are fewer. The numbers
// differ, one avoided and two repaired, so that the two counts cannot be mistaken for each other.
void AvoidOneRepairTwo(Situation& now) {
  const SkillList& others = now.battle.Game.TStateMachine().AllSkills;
  now.mVisitor.AddAvoidedTrap(*now.asked, others.at(0));
  now.mVisitor.AddRepairedTraps(*now.asked, {others.at(0), others.at(1)});
}

// Each method is asked through both overloads of Value, and many answer with an amount in one and
// 0 in the other. ByAccumulatedDmg shows the sums: the player has lost 300 + 200, so 50 percent is
// 250; after Hurt the 30 of fire count too, and half of 530 is 265, unless only earlier turns are
// asked for.
TEST(ValueMethods, AnswerInTheirSituations) {
  const struct {
    std::string script;
    std::string text;
    std::string param;
    std::optional<Decimal> forAction;  // nothing: it raises an error
    // The result when the asked skill is passed along. In the whisper rows it is the minimum plus
    // the coefficient for each item: two wedges give 50 + 2 * 100 = 250, or 200 where calc_max
    // caps it.
    std::optional<Decimal> forSkill;
    Arrange arrange = nullptr;
  } cases[] = {
      // --- damage
      {TWO, "ByStandardATK", R"("per":50)", 150, 0, Hurt},
      {TWO, "ByStandardATK", "", 3, 0, Hurt},
      {TWO, "ByTotalDamaged", R"("per":50)", 150, 0, Attack},
      {TWO, "BySkillDamaged", R"("per":50)", 200, 0, Hurt},
      {TWO, "ByPoisonDamaged", R"("per":50)", 25, 0, Hurt},
      {TWO, "ByEffect", R"("interest":"Fire")", 0, 30, Hurt},
      {TWO, "ByEffect", R"("interest":"Thunderbolt")", 0, 120, Hurt},
      {TWO, "ByEffect", R"("interest":"Wave")", 0, 16, Hurt},
      {TWO, "ByEffect", R"("dmg_type":"POISON")", 0, 50, Hurt},
      {TWO, "ByEffect", R"("interest":"Atk,Skill")", 0, 0, Hurt},
      {TWO, "ByAccumulatedDmg", R"("per":50)", 250, 250},
      {TWO, "ByAccumulatedDmg", R"("per":50)", 265, 265, Hurt},  // with the fire that the player takes now
      {TWO, "ByAccumulatedDmg", R"("per":50,"accumulate_type":"PreviousTurn")", 250, 250, Hurt},
      {TWO, "BySacrifice", "", 240, 0, Sacrifice},
      {TWO, "BySkillOwnerSacrifice", R"("per":50)", 0, 100, Sacrifice},
      {TWO, "GrowingByTurn", R"("append":50)", 0, 150, GrowThrice},
      // --- counts
      {TWO, "ByBurningChara", "", 1, 0, Burn},
      {TWO, "ByBurningChara", R"("heat_target":"SELF")", 0, 0, Burn},
      {TWO, "Whisper", R"("cell_status":"BURNING","coefficient":100,"calc_min":5)", 105, 105, Burn},
      {CURSED, "CursedPieceCount", R"("target":"ENEMY")", 2, 0},
      {CURSED, "CursedPieceCount", "", 0, 0},
      {CURSED, "RangeValueByCursedPieces", R"("target":"ENEMY","mlt_min":1,"mlt_max":3)", 0, 2},
      {CURSED, "RangeValueByCursedPieces", R"("per_min":10,"per_max":50,"invert_minmax":true)", 0, 0.5_d},
      {TRAPPED, "ByTrapCount", R"("target":"ENEMY")", 1, 0},
      {TRAPPED, "ByTrapCount", R"("target":"ENEMY","count_avoid_trap":true)", 0, 0},
      {TWO, "ByAvoidedTrapCount", "", 0, 1, AvoidOneRepairTwo},
      {TWO, "ByRepairedTrapCount", "", 0, 2, AvoidOneRepairTwo},
      {WITH_MANA, "ByManaCount", R"("target":"SELF")", std::nullopt, 2},
      {WITH_MANA, "ByManaCount", R"("target":"SELF","mana":"Black")", std::nullopt, 0},
      {WITH_MANA, "ByManaCount", "", std::nullopt, 0},
      {WITH_MANA, "ByManaComsumeCount", R"("mana_wo":"Both")", 0, 1, UseOneMana},
      {WITH_MANA, "ByManaComsumeCount", "", 0, 0, UseOneMana},
      {WEDGED, "WedgeWhisper", R"("coefficient":100,"calc_min":50)", 250, 250},
      {WEDGED, "WedgeWhisper", R"("coefficient":100,"calc_min":50,"calc_max":200)", 200, 200},
      {WEDGED, "ByWedgeCount", "", 0, 1, ShareWedges},
      {WEDGED, "ByWedgeCountAtTurn", "", 0, 2, ShareWedges},
      {WEDGED, "ByWedgeConsumption", R"("wedge_max":3,"per_min":100,"per_max":200)", 0, 150, UseBothWedges},
      // --- arithmetic
      {TWO, "Percent", R"("per":30)", 0.3_d, 0.3_d},
      {TWO, "SengekiMethod", "", 1, 0},
      {TWO, "MathFunction", R"("type":"add","a":7,"b":2)", 9, 9},
      {TWO, "MathFunction", R"("type":"div","a":7,"b":2)", 3.5_d, 3.5_d},
      {TWO, "MathFunction", R"("type":"div","a":7)", std::nullopt, std::nullopt},
      {TWO, "MathFunction", R"("type":"Add")", std::nullopt, std::nullopt},
      {TWO, "Subtraction", R"("a":10,"absl":7,"b":4)", 3, 3},
      {TWO, "AlwaysOne>>value>>DefaultCalcMethod", R"("absl":40)", 1, 0},
      {TWO, "AlwaysOne>>value>>DCM", R"("absl":40)", 40, 40},
  };
  // Turns an exception into an empty value, so a row can expect an error in the same way as a
  // number, and one failing overload does not keep the other from being checked. Anything thrown
  // that is not a std::exception still gets through.
  const auto answer = [](auto ask) -> std::optional<Decimal> {
    try {
      return ask();
    } catch (const std::exception&) {
      return std::nullopt;
    }
  };
  for (const auto& test : cases) {
    SCOPED_TRACE(test.text + " " + test.param);
    // Unlike in the conditions test, only "param" is filled, and the skill is always the player's.
    Situation now(test.script, Placement::SkillOf(Region::BLACK, "", test.text, R"({"param":{)" + test.param + "}}"));
    if (test.arrange) test.arrange(now);
    const CalcMethod& method = *now.asked->Method();
    EXPECT_EQ(answer([&] { return method.Value(now.mVisitor); }), test.forAction);
    EXPECT_EQ(answer([&] { return method.Value(now.mVisitor, *now.asked); }), test.forSkill);
  }
}

TEST(Pickers, TakeAsManyCardsAsTheirToggleSays) {
  // It is the player's move and the skill is the player's, so DefaultCondition holds and the "on"
  // number, 1, is taken. OpponentTurn fails, and the picker takes the "off" number, 2.
  for (const auto& [by, count] : {std::pair("DefaultCondition", 1u), std::pair("OpponentTurn", 2u)}) {
    // The text ends inside the open string of "toggle_by"; the quote and the braces that close it
    // are added where the skill is built.
    const std::string param = R"({"var":{"piece_toggle_on":1,"piece_toggle_off":2,"toggle_by":")" + std::string(by);
    Situation now(TWO, Placement::SkillOf(Region::BLACK, "", "ToggleBackStagePicker", param + R"("}})"));
    EXPECT_EQ(now.asked->Method()->Cards(now.mVisitor, *now.asked, {}).size(), count) << by;
  }
}

}  // namespace
}  // namespace game
