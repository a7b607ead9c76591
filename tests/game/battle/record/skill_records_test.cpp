// What the record tells of each sample skill, in the turn in which it shows.
#include <gtest/gtest.h>

#include "engine/base/crash_report.h"
#include "engine/base/json.h"
#include "game/battle/record/battle_records.h"
#include "game/battle/skills/skill.h"
#include "game/battle/skills/skill_factory.h"
#include "game/definitions/cards/card.h"
#include "tests/support/scripted_battle.h"

namespace game {
namespace {

// A script is read from left to right, the two sides taking turns, and the digits behind @ are the
// x and y of the cell. In "VNS_S1@21 DMG_S1@13" the first side places on (2, 1) and the other on
// (1, 3), so the last turn tells of g-d-1, a card of the second side. A "-" uses up a turn without
// a card, and a name behind + takes no turn but shows under "au".
struct Case {
  std::string Script;
  std::string Told;  // the last turn's lists of skills, each behind its name
};

// The texts are compared letter by letter, so 0.30 and 0.3 differ, and the lists must stand in the
// order in which the test asks for them, not in that of the record. Just the last turn is told, so
// a script has to stop where its skill shows. DMG_S2 alone tells of the placement, with "rt" at 2;
// four turns later the same skill stands under "clo" with "rt" at 0. New cases need a script cut
// off in the same way.
const Case CASES[] = {
    // --- amounts
    {"DMG_S1", R"(set.s{"ci":"h-d-1","s":"DMG_S1","vd":400})"},
    {"FB_S1", R"(set.s{"ci":"h-d-1","s":"FB_S1","fd":300})"},
    {"TB_S1", R"(set.s{"ci":"h-d-1","s":"TB_S1","th":300})"},
    {"WAV_S1", R"(set.s{"ci":"h-d-1","s":"WAV_S1","wd":300})"},
    {"EATK_S1", R"(set.at200 set.s{"ci":"h-d-1","s":"EATK_S1","at":200})"},
    {"BF_S1", R"(set.s{"ci":"h-d-1","s":"BF_S1","vb":1.5})"},
    {"CNVDMG_S1", R"(set.s{"ci":"h-d-1","s":"CNVDMG_S1","vd":150})"},
    {"x x HL_S1", R"(set.s{"ci":"h-d-1","s":"HL_S1","vh":500})"},
    {"x x DR_S1", R"(set.s{"ci":"h-d-1","s":"DR_S1","vdr":300,"vhtp":0,"vhtsd":0})"},
    {"PS_S1@21 x@13 x", R"(con[{"ci":"h-d-1","s":"PS_S1","vp":200,"rt":-1}])"},
    {"DMG_SC1@21 x@11 HL_S1@01",
     R"(set.s{"ci":"h-d-2","s":"HL_S1","vh":500} set.c[{"ci":"h-d-1","s":"DMG_SC1","vd":150}])"},
    {"DMG_S2", R"(set.s{"ci":"h-d-1","s":"DMG_S2","rt":2})"},
    {"DMG_S2@21 x@13 x@24 x x", R"(clo[{"ci":"h-d-1","s":"DMG_S2","vd":800,"rt":0}])"},
    // --- skills that answer the placement, and what undoes them
    {"VNS_S1@21 DMG_S1@13", R"(set.s{"ci":"g-d-1","s":"DMG_S1","vd":-400})"},
    {"PR_S1@21 x@13", R"(set.de[{"ci":"h-d-1","s":"PR_S1","v":0.30}])"},
    {"CTR_S1@21 x@13 - x@20", R"(co[{"ci":"h-d-1","s":"CTR_S1","d":180}])"},
    {"CTR_T1@21 x@13", R"(trp[{"ci":"h-d-1","s":"CTR_T1","d":90}])"},
    {"HL_T1@21 x@13 - x@20", R"(trp[{"ci":"h-d-1","s":"HL_T1","eh":108}])"},
    {"HL_S4@21 x@13", R"(con[{"ci":"h-d-1","s":"HL_S4","eh":90,"rt":-1}])"},
    {"CRS_S2@21 x@13", R"(dr.cur[{"ci":"g-d-0","sow":"h","sch":"h-d-1"},{"ci":"g-d-3","sow":"h","sch":"h-d-1"}])"},
    {"CRS_S2@21 DSCL_S1@13 x@24 x",
     R"(dr.cur[{"ci":"g-d-0","sow":"h","sch":"h-d-1"},{"ci":"g-d-3","sow":"h","sch":"h-d-1"}] dr.curde[{"ci":"g-d-1","s":"DSCL_S1","v":0.5}])"},
    {"x@21 PR_S1@13 PEN_S1@24",
     R"(set.s{"ci":"h-d-1","s":"PEN_S1","vb":1.0} set.de[{"ci":"g-d-1","s":"PR_S1","v":1.0}])"},
    {"x@21 PR_S1@13 BRK_S1@24",
     R"(set.s{"ci":"h-d-1","s":"BRK_S1","alt":{"tmp_avoid":["g-d-1"]},"rt":-1} set.de[{"ci":"g-d-1","s":"PR_S1","v":0.30}])"},
    {"x@21 CTR_T1@13 AV_S1@24", R"(set.s{"ci":"h-d-1","s":"AV_S1","alt":{"avoid":["g-d-1"]}})"},
    {"x@21 CTR_T1@13 x@24 REP_S1", R"(set.s{"ci":"g-d-2","s":"REP_S1","alt":{"revtrap":["g-d-1"]}})"},
    {"UND_S1@21 x@13 x@24 HL_S1", R"(set.s{"ci":"g-d-1","s":"HL_S1","vhtp":500})"},
    {"BB_S1", R"(set.s{"ci":"h-d-1","s":"BB_S1","alt":{"val":500},"rt":-1})"},
    {"BB_S1@21 x@13 -",
     R"(con[{"ci":"h-d-1","s":"BB_S1","alt":{"val":500},"rt":-1}] clo[{"ci":"h-d-1","s":"BB_S1","vd":100,"rt":-1}])"},
    // --- cells and cards
    {"FW_S1", R"(set.s{"ci":"h-d-1","s":"FW_S1","alt":{"firewall":{"type":"all","size":1}},"rt":-1})"},
    {"CC_S1",
     R"(set.s{"ci":"h-d-1","s":"CC_S1","alt":{"cc":[{"x":4,"y":0,"to":"heal_self"},{"x":5,"y":0,"to":"heal_self"}]}})"},
    {"x@21 PS_S1@13 ICE_S1@24 draw",
     R"(frzs[{"x":1,"y":3,"t":2,"ci":"g-d-1","sci":"h-d-1"}] frz[{"x":1,"y":3,"t":2,"ci":"g-d-1"}])"},
    {"CNF_S1 draw", R"(dr.con["g-d-0"])"},
    {"BSL_S1 draw", R"(dr.l["g-d-1","g-d-2","g-d-3"])"},
    {"SMN_S1@21", R"(set.s{"ci":"h-d-1","s":"SMN_S1","ss":[{"ci":"h-s-0-0","x":2,"y":3}]})"},
    {"x@21 x@13 - x@20 RV_S1", R"(set.s{"ci":"h-d-1","s":"RV_S1","res":[{"ci":"h-d-0","x":3,"y":2}]})"},
    {"ESC_S1@21 x@13 - x@20", R"(con[{"ci":"h-d-1","s":"ESC_S1","alt":{"escape":{"x":3,"y":2}},"rt":-1}])"},
    {"x@21 x@13 SG_S1@24 x@11 - x@20", R"(con[{"ci":"h-d-1","s":"SG_S1","alt":{"scapegoat":{"ci":"h-d-0"}},"rt":-1}])"},
    {"HL_S3@21 x@13 x@24 x", R"(tr[{"fc":"h-d-1","tc":"h-s-0-0"}] con[{"ci":"h-d-1","s":"HL_S3","rt":0}])"},
    // --- strength, curses and clocks
    {"DBF_S1@21 x@13", R"(con[{"ci":"h-d-1","s":"DBF_S1","vb":0.80,"rt":-1}])"},
    {"COER_S1@21 x@13", R"(con[{"ci":"h-d-1","s":"COER_S1","alt":{"v":-100},"rt":-1}])"},
    {"IHP_S1", R"(set.s{"ci":"h-d-1","s":"IHP_S1","alt":{"effect":{"expand_hp":0.1}}})"},
    {"HL_S2@21 x@13 EH_S1@24",
     R"(con[{"ci":"h-d-1","s":"HL_S2","vh":240,"rt":2}] set.s{"ci":"h-d-2","s":"EH_S1","alt":{"effect":{"heal":1.20}}})"},
    {"CRS_S2@21 x@13 x@24 SFT_S1",
     R"(set.s{"ci":"g-d-1","s":"SFT_S1","alt":{"disappear":[{"target":"self","ci":"g-d-3","num":1}]}} dr.cur[{"ci":"g-d-3","sow":"h","sch":"h-d-1"}])"},
    {"DMG_S3@21 x@13 HST_S1@24",
     R"(set.s{"ci":"h-d-2","s":"HST_S1","alt":{"effect_ar":[{"target":"self","ci":"h-d-1","turn":-1}]}})"},
    // --- what a side gathers
    {"WDG_S1",
     R"(set.wc2 set.s{"ci":"h-d-1","s":"WDG_S1","alt":{"wedge_create":[{"x":4,"y":0},{"x":5,"y":0}]},"th":200})"},
    {"WDG_S1@21 x@13 CWDG_S1@24",
     R"(set.s{"ci":"h-d-2","s":"CWDG_S1","alt":{"wedge_consume":[{"x":4,"y":0},{"x":5,"y":0}]},"th":200})"},
    {"MANA_S1", R"(set.s{"ci":"h-d-1","s":"MANA_S1","alt":{"mana_create":[{"type":"w","c":2},{"type":"b","c":0}]}})"},
    {"MANA_S1 x CMANA_S1",
     R"(set.s{"ci":"h-d-2","s":"CMANA_S1","alt":{"mana_consume":[{"type":"w","c":1},{"type":"b","c":0}]}})"},
    {"x MANA_S1 CLPS_S1",
     R"(set.s{"ci":"h-d-1","s":"CLPS_S1","alt":{"mana_destroy":[{"type":"w","c":1},{"type":"b","c":0}]},"vd":100,"wd":100})"},
    {"SLUSR_S1 +SLCSMR_A1",
     R"(au[{"ci":"h-d-2","s":"SLCSMR_A1","alt":{"soul":{"addspower":1}},"rt":-1}] set.cs1 set.s{"ci":"h-d-1","s":"SLUSR_S1","alt":{"soul":{"spower":2,"addspower":1}},"vd":100})"},
    {"SLLBR_S1 +SLCSMR_A1",
     R"(au[{"ci":"h-d-2","s":"SLCSMR_A1","alt":{"soul":{"spower":3,"addspower":1}},"vd":300,"rt":-1}] set.cs1 set.s{"ci":"h-d-1","s":"SLLBR_S1","alt":{"soul":{"cspilit":2,"spower":3,"addspower":2}},"vd":300})"},
    {"SKOR_S1 +HKSG_A1",
     R"(au[{"ci":"h-d-2","s":"HKSG_A1","alt":{"senki":["4","3","0","2"]},"rt":-1}] set.at130 set.sk["0","0","1","0"] set.s{"ci":"h-d-1","s":"EATK_S","at":130})"},
    {"DF_S1@21", R"(df[{"ci":"h-d-1","s":"TB","th":150}])"},
    {"RA_S1 +ELEM_A1",
     R"(au[{"ci":"h-d-2","s":"ELEM_A1","alt":{"el":[{"x":2,"y":1,"e":"g"},{"x":1,"y":2,"e":"r"},{"x":4,"y":3,"e":"b"},{"x":3,"y":4,"e":"r"}]},"rt":-1}] con[{"ci":"h-d-1","s":"DR_S","vdr":140,"vhtp":0,"vhtsd":0}])"},
    {"TRDMG_S1@21 x@13 TRDMG_S1@24 +ELEM_A1",
     R"(au[{"ci":"h-d-3","s":"ELEM_A1","alt":{"el":[{"x":0,"y":4,"e":"r"},{"x":1,"y":4,"e":"b"},{"x":2,"y":4,"e":"g"},{"x":3,"y":4,"e":"b"},{"x":4,"y":4,"e":"r"}]},"rt":-1}] con[{"ci":"h-d-2","s":"DMG_S","vd":100}] set.s{"ci":"h-d-2","s":"TRDMG_S1","alt":{"eltf":"g","eltt":"b"}})"},
    {"SS_S1", R"(set.s{"ci":"h-d-1","s":"TB_S1","th":100,"rt":-1})"},
    {"HSTBHL_S1 +HS_A1",
     R"(au[{"ci":"h-d-2","s":"HS_A1","rt":-1}] set.hs"d" set.s{"ci":"h-d-1","s":"TB_S1","th":200,"rt":-1})"},
};

// Adds the named parts of a record to the text, in the order of the names and with a blank between
// entries. With the prefix "set.", a record holding "at" 200 adds set.at200. Names that the record
// lacks are passed over, so an expectation lists what is there and need not mention what is not.
void Tell(std::string& told, const std::string& prefix, const JsonNode& record,
          std::initializer_list<std::string_view> names) {
  for (std::string_view name : names) {
    if (!record.Has(name)) continue;
    told.append(told.empty() ? "" : " ").append(prefix).append(name).append(record[name].Write(JsonScalars::Typed));
  }
}

// Gives each script a battle of its own and compares what its last turn recorded. Lists that are
// not named in the Tell calls go unchecked, so a new kind of list has to be added there before a
// case can expect it.
TEST(SkillRecords, TellWhatSkillsDid) {
  for (const Case& test : CASES) {
    SCOPED_TRACE(test.Script);
    ClearCrashReports();
    ScriptedBattle battle(test.Script);
    // Recording starts here, so this has to come before the script is played.
    battle.Game.OnPreparePvEBattle({});
    battle.Play();
    // Written and parsed again, so that the test judges the JSON and not the objects behind it.
    const JsonNode turn = JsonNode::Parse(BattleRecords::ToJson(*battle.Records->LastTurn(), false));
    std::string told;
    // These three calls fix the order of the expected texts: first the turn's own lists, then
    // those of the placement behind "set.", then those of the draw behind "dr.".
    Tell(told, "", turn, {"tr", "au", "con", "trp", "etr", "co", "eco", "frzs", "frz", "df", "clo", "de"});
    Tell(told, "set.", turn["set"], {"at", "cs", "sk", "hs", "wc", "s", "c", "de", "re"});
    Tell(told, "dr.", turn["dr"], {"l", "con", "cur", "curde"});
    EXPECT_EQ(told, test.Told);
    // A failure while recording does not stop the battle but leaves a crash report. Without this
    // check it would look like a list that is merely missing.
    EXPECT_TRUE(CrashReports().empty()) << CrashReports().front().message;
  }
}

// These auras act through copies of themselves.
TEST(SkillRecords, TellWhatHealAndWedgeAurasDid) {
  // Both auras are defined here instead of coming from the sample skills, so the numbers expected
  // below follow from these values: 70 for the healing, 2 and 2000 for the wedges.
  ScriptedBattle battle(
      "x@21 +HL_A1 +WDG_A1",
      {{.Id = "HL_A1", .Exec = "2I", .Die = "3D", .Value = R"({"absl":70})", .Keep = true, .Birth = "2A"},
       {.Id = "WDG_A1",
        .Exec = "2X",
        .Die = "3D",
        .Method = "EmptyCellPicker",
        .Value = R"({"absl":2,"tb":2000})",
        .Keep = true,
        .Birth = "2A"}});
  // Set by hand so that the healing aura has lost hit points to restore.
  battle.Player().CurrentHP = 7000;
  battle.Game.OnPreparePvEBattle({});
  // Reads the record anew at each call, because Draw and Play go on changing the last turn.
  const auto turn = [&] { return JsonNode::Parse(BattleRecords::ToJson(*battle.Records->LastTurn(), false)); };
  // Finds the first aura entry whose "s" is the given id, and gives an empty node if there is
  // none. The list is held in a variable while it is walked, since turn() builds a new tree each
  // time.
  const auto aura = [&](std::string_view id) {
    const JsonNode auras = turn()["au"];
    for (const JsonNode& record : auras.Items()) {
      if (record["s"].Value() == id) return record;
    }
    return JsonNode();
  };

  battle.Draw();
  // After the draw alone the wedge aura is already listed, but it has created nothing yet, so its
  // "alt" is still empty.
  EXPECT_EQ(aura("WDG_A1")["alt"].Write(), "{}");
  battle.Play();
  EXPECT_EQ(aura("HL_A1")["vh"].Value(), "70");
  // The turn's own "re" tells of the same 70 that the aura's entry gives as "vh".
  EXPECT_EQ(turn()["re"]["h"].Value(), "70");
  // Once the card is placed, the aura has made two wedges, and "th" is twice the "tb" of its
  // definition: 2 * 2000 = 4000.
  EXPECT_EQ(aura("WDG_A1")["alt"]["wedge_create"].Items().size(), 2u);
  EXPECT_EQ(aura("WDG_A1")["th"].Value(), "4000");
}

TEST(SkillRecords, LeaveOutACardThatTheRecordDoesNotKnow) {
  ScriptedBattle battle("x@21");
  battle.Game.OnPreparePvEBattle({});
  battle.Play();
  GameBoardModel& board = battle.Board();
  // Made after recording began and belonging to neither deck, so the record has no "ci" for it.
  const BattleCardPtr stranger = SampleMaster().Card("c09", "stranger");
  board.GetCellByLocation({2, 2}).RegisterCard(stranger);
  // One cell holds the stranger and the other is empty, and the skill is the stranger's too. The
  // entry for (2, 2) therefore leaves "ci" out, while the empty cell (3, 3) gets "-1". Neither has
  // the "sci" that the ICE_S1 case above shows for a known card. Unknown and empty must stay
  // distinguishable.
  battle.Records->SetIceStart(*SkillFactory::Create(stranger->Skill_Primary),
                              {&board.GetCellByLocation({2, 2}), &board.GetCellByLocation({3, 3})}, 2);
  EXPECT_EQ(
      JsonNode::Parse(BattleRecords::ToJson(*battle.Records->LastTurn(), false))["frzs"].Write(JsonScalars::Typed),
      R"([{"x":2,"y":2,"t":2},{"x":3,"y":3,"t":2,"ci":"-1"}])");
}

}  // namespace
}  // namespace game
