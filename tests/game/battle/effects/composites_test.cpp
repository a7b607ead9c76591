// Plays every skill of several effects. Each effect has an amount of its own, and a composite must do what its parts
// do together. All cards have 300 ATK.
#include <gtest/gtest.h>

#include <algorithm>
#include <map>

#include "engine/base/crash_report.h"
#include "engine/base/text.h"
#include "game/battle/board/battle_model.h"
#include "game/definitions/cards/card.h"
#include "tests/support/scripted_battle.h"

namespace game {
namespace {

// What has changed in a battle.
struct Change {
  // The fields are differences from the start of the battle, so a loss is negative and the changes
  // of several effects can be added.
  int Player = 0;  // HP
  int Opponent = 0;
  int Mana = 0;
  int OpponentsMana = 0;
  int BurningCells = 0;
  int HealCells = 0;
  int Hand = 0;  // beside the card that was placed

  bool operator==(const Change&) const = default;
  // The result is built by position, so the order here must follow that of the fields. A new field
  // has to be added here and in PrintTo as well.
  Change operator+(const Change& b) const {
    return {Player + b.Player,
            Opponent + b.Opponent,
            Mana + b.Mana,
            OpponentsMana + b.OpponentsMana,
            BurningCells + b.BurningCells,
            HealCells + b.HealCells,
            Hand + b.Hand};
  }
};

// GoogleTest finds this by argument-dependent lookup when a comparison fails, so it must stay in
// the namespace of Change.
void PrintTo(const Change& change, std::ostream* out) {
  *out << "HP " << change.Player << ":" << change.Opponent << ", mana " << change.Mana << ":" << change.OpponentsMana
       << ", burning " << change.BurningCells << ", healing " << change.HealCells << ", hand " << change.Hand;
}

struct Effect {
  // Also the tag after '#' that ties each step, method and condition in the merged lists to its
  // effect.
  std::string Type;  // as the texts of a composite name it
  // The step at which the effect acts. It may be empty, and then the effect writes no step at all.
  std::string Exec;
  std::string Value;  // '$' stands for the effect's name
  Change Does{};      // nothing where only a scene can show it
  std::string Method = "DefaultCalcMethod";
  std::string Die = "END";  // those that last end when their piece is flipped
  std::string Cond = "DefaultCondition";
};

// Must stand before the table below: both are built at run time in the order of their definition,
// and the table copies these strings.
const std::string NO_METHOD = "NullCalcMethod", FLIPPED = "5B";

// Burn, Poison, Thunderbolt, Bolide and Wave double from 10 to 160, so a wrong sum shows which of
// them is missing or acted twice. Effects with a rate follow from 300 ATK: Buff adds 300 * 0.5 =
// 150, DeBuff spares the player 300 * 20% = 60, Counter returns 300 * 30% = 90, and Protection
// lets 30% through and so spares 210. An empty change marks effects whose result is written in
// their scene instead.
const std::map<std::string, Effect> EFFECTS = {
    {"Burn", {"Damage", "5F", R"("absl.$":10)", {0, -10}}},
    {"Poison", {"Poison", "9A", R"("absl.$":20)", {0, -20}}},
    {"Thunderbolt", {"Thunderbolt", "7F", R"("absl.$":40)", {0, -40}}},
    {"Bolide", {"Bolide", "9G", R"("absl.$":80)", {0, -80}}},
    {"Wave", {"Wave", "7J", R"("absl.$":160)", {0, -160}}},
    {"ExtraAtk", {"Extra_Atk", "6M", R"("absl.$":5)", {0, -5}}},
    {"Drain", {"Drain", "7B", R"("absl.$":7)", {7, -7}}},
    {"Heal", {"Heal", "8F", R"("absl.$":100)", {100, 0}}},
    {"Buff", {"Buff", "4D", R"("mlt.$":1.5)", {0, -150}}},
    {"WedgeGenerator", {"Wedge_Generator", "6K", R"("absl.$":1,"tb":6)", {0, -6}, "EmptyCellPicker"}},
    {"Manalize", {"Manalize", "9M", R"("absl.$":3,"mana_wo":"White")", {.Mana = 3}, NO_METHOD}},
    {"ManaComsumer", {"Mana_Comsumer", "4M", R"("amount":1,"mana_wo":"White")", {.Mana = -1}, NO_METHOD}},
    {"Manacide", {"Manacide", "9N", R"("absl.$":1,"mana_wo":"White")", {.OpponentsMana = -1}}},
    {"CellModifier", {"Cell_Modify", "10A", R"("absl.$":2)", {.HealCells = 2}, "EmptyCellPicker"}},
    {"FireWall",
     {"Fire_Wall", "9F", R"("absl.$":2,"heat_rate":"LOW")", {.BurningCells = 2}, "EmptyCellPicker", FLIPPED}},
    // --- these show in the opponent's next turn
    {"DeBuff", {"Debuff", "2F", R"("per.$":20)", {60, 0}, "PercentDown", FLIPPED, "OpponentTurn"}},
    {"Coercion", {"Coercion", "2T", R"("absl.$":30)", {30, 0}, "DefaultCalcMethod", FLIPPED, "OpponentTurn"}},
    {"Protection",
     {"Protection", "5K", R"("per.$":30,"interest":"Atk")", {210, 0}, "ByPhysicalDamaged", FLIPPED, "OpponentTurn"}},
    {"Counter",
     {"Counter", "5D", R"("per.$":30,"interest":"Atk")", {0, -90}, "ByPhysicalDamaged", FLIPPED, "OpponentTurn"}},
    {"Curse",
     {"Curse",
      "5I",
      R"("absl.$":3,"piece_long2":1,"turn_cond":"ENEMY")",
      {0, -3},
      "BackStagePicker,DefaultCalcMethod",
      "END",
      "TargetTurn"}},
    // --- these need a scene
    {"Avoid", {"Avoid", "4J", R"("piece_long2":1,"target":"ENEMY","is_trap":"true")", {}, "FetchSkills"}},
    {"RepairTrap", {"RepairTrap", "6J", R"("piece_long2":1,"target":"SELF","trap_status":"FIRED")", {}, "FetchTraps"}},
    {"Brake", {"Brake", "5L", R"("absl.$":0)", {}, NO_METHOD, FLIPPED}},
    {"Penetrate", {"Penetrate", "4D", R"("mlt.$":1,"pen_fx":"all")", {}, "DefaultCalcMethod", "4G"}},
    {"DragonScale", {"Dragon_Scale", "6B", R"("per.$":50)", {}, "DefaultCalcMethod", FLIPPED}},
    {"CurseScale", {"Curse_Scale", "6B", R"("per.$":50)", {}, "DefaultCalcMethod", FLIPPED}},
    {"Bounce", {"Bounce", "", R"("absl.$":0)", {}, NO_METHOD, FLIPPED}},  // its step follows from "bounce"
    {"Redraw", {"Redraw", "2A", R"("draw_out":1)", {}, NO_METHOD, FLIPPED}},
    {"SoulUser", {"Soul_User", "6N", R"("absl_1":100,"absl_3":400)", {}, NO_METHOD}},
};

// The battle in which the composite, "C", is placed, and what changes in it beside what the effects above tell.
struct Scene {
  // Moves in turn order, separated by spaces. Play puts the written skill in the place of "C".
  std::string Script;
  Change Does;
  std::string Var = "{}";
  // Runs after the battle is set up and before the first move. Null where the script alone is
  // enough.
  void (*Prepare)(TestBattle&) = nullptr;
};

// The redraw works on a card chosen beforehand, so the target is registered first and then marked
// as chosen.
void ChooseACardToRedraw(TestBattle& battle) {
  battle.Draw();
  RedrawTargetRegistry& targets = battle.Game.Model().Registries.RedrawTargetRegistry;
  targets.RegisterRedrawTarget("p02", 1);
  targets.SetRedrawTarget("p02", 2, true);
}

// Each side hits twice for 300, hence -600 on both. The opponent's move after "C" is needed for
// effects that show in its next turn, such as Protection.
const Scene PLAIN_SCENE = {"x@21 x@13 C@24 x@11", {-600, -600}, R"({"cell_from":"empty","cell_to":"heal_self"})"};
// Without the avoiding effect the trap would answer "C" and cost the player more than the 300 of
// the opponent's card.
const Scene TRAP_AVOIDED = {"x@21 CTR_T1@13 C@24", {-300, -600}};
// The player's trap springs at the opponent's first card, is repaired by "C" and springs again at
// the second: two returns of 300 * 30% = 90.
const Scene TRAP_REPAIRED = {"CTR_T1@21 x@13 C@24 x@11", {-600, -600 - 2 * 90}};
// The opponent's protection is up when "C" attacks, yet the full 300 must get through, so the
// opponent loses 600.
const Scene SHIELD_PASSED = {"x@21 PR_S1@13 C@24", {-300, -600}, R"({"brake_type":"PROTECTION_ATK"})"};
const Scene DEBUFF_UNDONE = {"x@21 DBF_S1@13 C@24", {-300, -600}, R"({"brake_type":"DEBUFF,DRAGON_SCALE_ENEMY"})"};
// The opponent's curse costs the player 100 on top of the hit of 300. The hand gains a card
// because the script ends with a draw.
const Scene CURSES_HALVED = {"C@21 CRS_S2@13 draw", {.Player = -300 - 100, .Opponent = -300, .Hand = 1}};
// The last move flips "C", which goes back to the hand, so the hand ends one card up. The flipping
// card hits for 360 and not 300.
const Scene BOUNCED = {"C@21 x@13 - x@20", {.Player = -300 - 360, .Opponent = -300, .Hand = 1}, R"({"bounce":"Flip"})"};
const Scene REVERSED = {"C@21 x@13 - x@20", {-300 - 360, -300}};
// Nothing but "C" is played, so the player takes no hit, and the redrawn card leaves the hand one
// short.
const Scene REDRAWN = {"C", {.Opponent = -300, .Hand = -1}, "{}", ChooseACardToRedraw};
// The 100 is the value under "absl_1" of SoulUser. The protection that goes with it already works
// against the move at 13.
const Scene SOUL_TAKEN = {"C@21 x@13 +SLCSMR_A1", {-300, -300 - 100}};

struct Composite {
  std::string Code;
  // Keys of the effects table joined by "&". Their order is the order in the written lists, and
  // for a reversal it decides which effect waits.
  std::string Effects;
  // Refers to one of the scenes above, which are defined earlier and live as long as the table.
  const Scene& In = PLAIN_SCENE;
  bool IsReversal = false;  // its first effect waits until the piece is flipped
};

// What a row must give is its scene plus its effects. For CLPS the opponent ends at -600 - 160 -
// 10 = -770 HP and one mana less, while the player has just the -600 of the scene.
const Composite COMPOSITES[] = {
    {"AVTDMG", "Avoid&Burn", TRAP_AVOIDED},
    {"CLPS", "Wave&Burn&Manacide"},
    {"CMANADMG", "Burn&ManaComsumer"},
    {"CMANAHL", "Heal&ManaComsumer"},
    {"CMANAPS", "Poison&ManaComsumer"},
    {"CMANAWAV", "Wave&ManaComsumer"},
    {"CRSBF", "Curse&Buff"},
    {"CRSDMG", "Curse&Burn"},
    {"CRSDSCLBF", "DragonScale&Curse&Buff", CURSES_HALVED},
    {"CSCLBF", "CurseScale&Buff", CURSES_HALVED},
    {"CTRDR", "Counter&Drain"},
    {"DBFBF", "DeBuff&Buff"},
    {"DBFDMG", "DeBuff&Burn"},
    {"DBFHL", "DeBuff&Heal"},
    {"DMGCC", "Burn&CellModifier"},
    {"DMGHL", "Burn&Heal"},
    {"DMGPR", "Burn&Protection"},
    {"DRDBF", "Drain&DeBuff"},
    {"DSCLBF", "DragonScale&Buff", CURSES_HALVED},
    {"EATKFB", "ExtraAtk&Bolide"},
    {"ENEPS", "Poison&Burn"},
    {"ENETB", "Thunderbolt&Burn"},
    {"ETR", "Wave&Manalize&Heal"},
    {"FBBOC", "Bounce&Bolide", BOUNCED},
    {"FBHL", "Heal&Bolide"},
    {"FBHLY", "Heal&Bolide"},
    {"FWCOER", "FireWall&Coercion"},
    {"HLFW", "FireWall&Heal"},
    {"IPCT", "Burn&Brake", SHIELD_PASSED},
    {"ISPR", "Buff&Brake", DEBUFF_UNDONE},
    {"ISPRDMG", "Buff&Brake&Burn", DEBUFF_UNDONE},
    {"MANADMG", "Manalize&Burn"},
    {"MANAPS", "Manalize&Poison"},
    {"MANAWAV", "Manalize&Wave"},
    {"ORCL", "Wave&Protection&Heal"},
    {"PENP", "Penetrate&Heal", SHIELD_PASSED},
    {"PRE", "Buff&Heal"},
    {"PSBOC", "Bounce&Poison", BOUNCED},
    {"PSDBF", "Poison&DeBuff"},
    {"PSDMG", "Poison&Burn"},
    {"PSDR", "Poison&Drain"},
    {"PSHL", "Heal&Poison"},
    {"RDDMG", "Redraw&Burn", REDRAWN},
    {"RDFB", "Redraw&Bolide", REDRAWN},
    {"RDHL", "Redraw&Heal", REDRAWN},
    {"RDPS", "Redraw&Poison", REDRAWN},
    {"RDTB", "Redraw&Thunderbolt", REDRAWN},
    {"REHL", "Burn&Heal", REVERSED, true},
    {"REPDMG", "RepairTrap&Burn", TRAP_REPAIRED},
    {"REPDR", "RepairTrap&Drain", TRAP_REPAIRED},
    {"REPHL", "RepairTrap&Heal", TRAP_REPAIRED},
    {"REPPS", "RepairTrap&Poison", TRAP_REPAIRED},
    {"RHDMG", "Heal&Burn", REVERSED, true},
    {"SLUSRP", "SoulUser&Protection", SOUL_TAKEN},
    {"TBBOC", "Bounce&Thunderbolt", BOUNCED},
    {"TBDMG", "Thunderbolt&Burn"},
    {"TBHL", "Heal&Thunderbolt"},
    {"WDGDMG", "WedgeGenerator&Burn"},
    {"WDGTB", "WedgeGenerator&Thunderbolt"},
};

// Puts a comma between items but none before the first, so the list has to start out empty.
void Append(std::string& list, const std::string& item) {
  list += (list.empty() ? "" : ",") + item;
}

// Merges the effects into one skill by tagging each part with its type. "Burn&ManaComsumer" gives
// the steps "5F#Damage,4M#Mana_Comsumer" and the values
// {"absl.Burn":10,"amount":1,"mana_wo":"White"}.
WrittenSkill Write(const Composite& composite) {
  WrittenSkill skill{.Id = composite.Code + "_S1", .Exec = "", .Die = "", .Method = "", .Var = composite.In.Var};
  for (const std::string& name : Split(composite.Effects, "&")) {
    // A copy, since a reversal changes the effect below and the table is shared by all composites.
    // An unknown name throws here.
    Effect effect = EFFECTS.at(name);
    // An empty step list marks the first effect. This holds because the effects that open a
    // reversal, Burn and Heal, both have a step of their own; an effect without one would leave
    // the list empty and let the next be changed too.
    if (composite.IsReversal && skill.Exec.empty()) effect.Exec = "6O", effect.Die = FLIPPED, effect.Cond = "BothTurn";
    const std::string own = "#" + effect.Type;
    if (!effect.Exec.empty()) Append(skill.Exec, effect.Exec + own);
    Append(skill.Die, effect.Die + own);
    Append(skill.Cond, effect.Cond + own);
    // An effect may name several methods, as Curse does, and each of them needs the tag.
    for (const std::string& method : Split(effect.Method, ",")) Append(skill.Method, method + own);
    // Putting the name into the key keeps amounts apart that would otherwise share "absl" in the
    // one merged object.
    Append(skill.Value, Replace(effect.Value, "$", name));
    // One effect that lasts until the flip is enough to keep the whole skill.
    skill.Keep |= effect.Die == FLIPPED;
  }
  skill.Value = "{" + skill.Value + "}";
  return skill;
}

// The player has lost 1000 HP before, and each side has two white mana.
Change Play(const WrittenSkill& skill, const Scene& scene) {
  std::string script;
  // Just the card is replaced and the rest of the move stays: "C@24" becomes "CLPS_S1@24", and a
  // bare "C" becomes the id alone.
  for (const std::string& move : Split(scene.Script, " "))
    script += (Move(move).card == "C" ? skill.Id + move.substr(1) : move) + " ";
  ScriptedBattle battle(std::string(Trim(script)), {skill});
  // Starts below the full 8000 so that a heal has room to show.
  battle.Player().CurrentHP = 7000;
  ManaRegistry& mana = battle.Game.Model().Registries.ManaRegistry;
  // Both sides need mana beforehand, or an effect that takes it away could not be told from one
  // that does nothing.
  for (Region side : {Region::BLACK, Region::WHITE}) mana.Resister(side, {ManaColor::White, nullptr}, 2);
  if (scene.Prepare) scene.Prepare(battle);
  battle.Play();

  const auto cells = [&](auto test) {
    return static_cast<int>(std::ranges::count_if(battle.Board().AllCells(), test));
  };
  // Subtracts the starting values set above: 7000 and 8000 HP, two mana for each side, and three
  // cards in the hand.
  return {battle.Player().CurrentHP - 7000,
          battle.Opponent().CurrentHP - 8000,
          mana.Count(Region::BLACK, ManaColor::White) - 2,
          mana.Count(Region::WHITE, ManaColor::White) - 2,
          cells([](auto& cell) { return cell.HeatRate(Region::WHITE) != HeatRate::NONE; }),
          cells([](auto& cell) { return cell.SpecialCellType().kind == SpecialCell::Kind::HEAL; }),
          static_cast<int>(battle.Player().BackStage.AllEntries().size()) - 3};
}

TEST(Composites, DoWhatTheirEffectsDoTogether) {
  for (const Composite& composite : COMPOSITES) {
    SCOPED_TRACE(composite.Code);
    // The scene's own change comes first, and then each effect adds its part, so an effect that
    // fails to act in the composite shows as a difference.
    Change expected = composite.In.Does;
    for (const std::string& name : Split(composite.Effects, "&")) expected = expected + EFFECTS.at(name).Does;
    // Reports are kept outside the battle, so those of an earlier composite would otherwise fail
    // this one.
    ClearCrashReports();
    EXPECT_EQ(Play(Write(composite), composite.In), expected);
    // The streamed part is evaluated just when the check fails, so front() is not called on an
    // empty list.
    EXPECT_TRUE(CrashReports().empty()) << CrashReports().front().message;
  }
}

// The one composite that is an aura: it marks the hand, and strikes by the mark of the card that is placed.
TEST(Composites, OfTheSeasonsMarkAndStrikeFromTheHand) {
  ScriptedBattle battle("DMG_S1 +SKST_A1", {{.Id = "SKST_A1",
                                             .Exec = "1D#Hukasetsugetsu,4L#Shikioriori",
                                             .Die = "3D",
                                             .Method = "NullCalcMethod#Hukasetsugetsu,SengekiMethod#Shikioriori",
                                             .Value = R"({"amount":4,"wind":10,"flower":20,"bird":30,"moon":40})",
                                             .Keep = true,
                                             .Birth = "2A"}});
  battle.Player().CurrentHP = 7000;
  battle.Play();
  // The test does not set which mark the placed card gets, so it is read back after the battle and
  // the expected amounts follow from it.
  const Senki mark = battle.Game.Model().Registries.SenkiRegistry.GetLastRegisteredSenki(Region::BLACK);
  ASSERT_NE(mark, Senki::Unknown);
  // The values in the skill rise by 10 from wind to moon, so the amount is ten times the number of
  // the mark.
  const int amount = 10 * static_cast<int>(mark);
  // Wind heals the player by 10, and the other marks take their amount from the opponent, who
  // stands at 7300 without it.
  EXPECT_EQ(battle.Player().CurrentHP, 7000 + (mark == Senki::Wind ? amount : 0));
  EXPECT_EQ(battle.Opponent().CurrentHP, 7300 - (mark == Senki::Wind ? 0 : amount));
}

}  // namespace
}  // namespace game
