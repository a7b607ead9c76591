// Plays every sample skill in a small battle. All cards have 500 HP and 300 ATK, and 16 make a deck of 8000 HP. An
// attack that flips one piece takes 300, and a fifth more for each further piece.
#include <gtest/gtest.h>

#include <algorithm>
#include <functional>
#include <set>

#include "engine/base/crash_report.h"
#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "game/battle/board/battle_model.h"
#include "game/definitions/cards/card.h"
#include "tests/support/scripted_battle.h"

namespace game {
namespace {

std::vector<const CardDTO*> SampleCards() {
  return SampleMaster().Registries().Cards.GetReferenceCardDTOs(2);
}

// --- what skills leave behind

RegistryFacade& Registries(TestBattle& battle) {
  return battle.Game.Model().Registries;
}

std::string CardAt(TestBattle& battle, Location location) {
  const GameBoardCellModel& cell = battle.Board().GetCellByLocation(location);
  return (cell.Region() == Region::BLACK ? "player " : "opponent ") + (cell.HasCard() ? cell.Card()->Id : "none");
}

template <class Test>
std::string CountCells(TestBattle& battle, Test test) {
  return NumberText(std::ranges::count_if(battle.Board().AllCells(), test));
}

std::string HandSizes(TestBattle& battle) {
  return NumberText(battle.Player().BackStage.AllEntries().size()) + ":" +
         NumberText(battle.Opponent().BackStage.AllEntries().size());
}

struct Case {
  std::string Moves;
  int PlayerHP;
  int OpponentHP;
  std::function<std::string(TestBattle&)> State = nullptr;
  std::string Expected = {};
};

const Case CASES[] = {
    // --- damage and heals
    {"DMG_S1", 8000, 7300},
    {"FB_S1", 8000, 7400},
    {"TB_S1", 8000, 7400},
    {"WAV_S1", 8000, 7400},
    {"EATK_S1", 8000, 7500},
    {"BF_S1", 8000, 7550},            // 300 x 1.5
    {"CNVDMG_S1", 8000, 7850},        // half of the attack, and no attack
    {"x x HL_S1", 8000, 7400},        // 7700 + 500, but not above the total
    {"x x DR_S1", 8000, 7100},        // 7700 + 300
    {"x x PRE_S1", 7808, 7340},       // 300 x 1.2, of which 30% heal
    {"PS_S1@21 x@13 x", 7700, 7000},  // 300 + 200 twice
    {"RDDMG_S1", 8000, 7600},
    {"HL_T1@21 x@13 - x@20", 7448, 7700},  // 7700 - 360 + 108
    {"HL_S4@21 x@13", 7790, 7700},         // 8000 - 300 + 90
    {"x MANA_S1 CLPS_S1", 7700, 7200,
     [](TestBattle& battle) {
       return NumberText(Registries(battle).ManaRegistry.Count(Region::WHITE, ManaColor::White));
     },
     "1"},
    // --- combos: (0, 1) encloses (1, 1) together with (2, 1)
    {"DMG_SC1@21 x@11 DMG_S1@01", 7700, 6850},  // 7700 - 300 - 400 - 150
    {"HL_SC1@21 x@11 DMG_S1@01", 7850, 7000},
    {"BF_SC1@21 x@11 DMG_S1@01", 7700, 6940},  // 7700 - 300 x 1.2 - 400
    // --- guards
    {"PR_S1@21 x@13", 7910, 7700},                 // 30% are left
    {"CTR_S1@21 x@13 - x@20", 7340, 7520},         // answers 360 when it is flipped
    {"CTR_T1@21 x@13 x@24 x", 7400, 7310},         // answers 300 with 90, once
    {"x@21 CTR_T1@13 AV_S1@24", 7700, 7400},       // the trap does not answer
    {"x@21 CTR_T1@13 x@24 REP_S1 x", 7220, 7100},  // it answers twice: 7700 - 90 - 300 - 90
    {"VNS_S1@21 DMG_S1@13", 7700, 7700},           // no 400
    {"x@21 PR_S1@13 BRK_S1@24", 7700, 7400},       // the whole attack
    {"x@21 PR_S1@13 PEN_S1@24", 7700, 7400},
    {"UND_S1@21 x@13 x@24 HL_S1", 7400, 6900},  // its 500 hurt
    {"BB_S1@21 x@13", 8000, 7700,               // takes the 300
     [](TestBattle& battle) { return NumberText(Registries(battle).BarrierService.GetTotalBarrier(Region::BLACK)); },
     "200"},
    {"BB_S1@21 x@13 -", 8000, 7600},  // half of what is left bursts
    // --- the board and its pieces
    {"FW_S1", 8000, 7700,
     [](TestBattle& battle) {
       return CountCells(battle, [](auto& cell) { return cell.HeatRate(Region::WHITE) == HeatRate::LOW; });
     },
     "2"},
    {"CC_S1", 8000, 7700,
     [](TestBattle& battle) {
       return CountCells(battle, [](auto& cell) { return cell.SpecialCellType().kind == SpecialCell::Kind::HEAL; });
     },
     "2"},
    {"x@21 PS_S1@13 ICE_S1@24 x", 7200, 7400},  // 7500 - 300; the poison is frozen
    {"CNF_S1 draw", 8000, 7700,
     [](TestBattle& battle) { return NumberText(Registries(battle).ConfusionRegistry.GetAllConfusedCards().size()); },
     "1"},
    {"SMN_S1@21", 8000, 7700,
     [](TestBattle& battle) { return CountCells(battle, [](auto& cell) { return cell.CardID() == "c01"; }); }, "1"},
    {"x@21 x@13 - x@20 RV_S1", 7340, 7400,
     [](TestBattle& battle) {
       return CardAt(battle, {3, 2});
     },
     "player x"},
    {"ESC_S1@21 x@13 - x@20", 7340, 7700,
     [](TestBattle& battle) {
       return CardAt(battle, {3, 2});
     },
     "player ESC_S1"},
    {"x@21 x@13 SG_S1@24 x@11 - x@20", 7100, 7400,
     [](TestBattle& battle) {
       return CardAt(battle, {2, 4});
     },
     "player x"},
    {"BOC_S1@21 x@13 - x@20", 7340, 7700, HandSizes, "4:3"},
    {"x x TWN_S1", 8000, 7400},  // the first half, which heals
    // --- strength and curses
    {"DBF_S1@21 x@13", 7760, 7700},   // 300 x 0.8
    {"COER_S1@21 x@13", 7800, 7700},  // 300 - 100
    {"BSL_S1 draw", 8000, 7700,
     [](TestBattle& battle) {
       const SkillActivityRegistry& activity = battle.Game.Model().SkillActivityRegistry;
       return NumberText(battle.Opponent().BackStage.Entries(activity, Region::WHITE).size());
     },
     "1"},
    {"IHP_S1", 8000, 7700, [](TestBattle& battle) { return NumberText(battle.Player().TotalHP); }, "8800"},
    {"HL_S2@21 x@13 EH_S1@24", 7940, 7400},          // 7700 + 200 x 1.2
    {"CRS_S1@21 x@13", 7700, 7600},                  // one card of the opponent is cursed
    {"CRS_S2@21 x@13", 7700, 7500},                  // two cards
    {"CRS_S2@21 x@13 x@24 SFT_S1 x x", 7000, 6800},  // then one curse is the player's, and one went with its card
    {"CRS_S2@21 DSCL_S1@13 x@24 x", 7400, 7100},     // half of the second 200
    {"CRS_S2@21 CSCL_S1@13 x@24 x", 7400, 7100},
    // --- clocks and orders
    {"HL_S2@21 x@13 x@24 x x x x", 7500, 6800},  // heals at turns 3 and 5
    {"HL_S3@21 x@13 x@24 x", 7500, 7400,
     [](TestBattle& battle) {
       return CardAt(battle, {2, 1});
     },
     "player c09"},
    {"DMG_S2@21 x@13 x@24 x x", 7400, 6300},           // 800 at turn 5
    {"DMG_S3@21 x@13 x@24 x x x x", 7100, 5800},       // 1000 at turn 7
    {"DMG_S3@21 x@13 HST_S1@24 x x", 7400, 6100},      // at turn 5
    {"DMG_S2@21 DLY_S1@13 x@24 x x x x", 7100, 6000},  // 800 at turn 7
    {"x@21 x@11 x@01 +OD_A1", 7800, 7300},
    // --- wedges, mana and souls
    {"WDG_S1", 8000, 7500,  // both strike at once
     [](TestBattle& battle) {
       return NumberText(Registries(battle).WedgeRegistry.GetWedgeInfos(Region::BLACK).size());
     },
     "2"},
    {"WDG_S1@21 x@13 CWDG_S1@24", 7700, 7000},  // with two wedges
    {"MANA_S1", 8000, 7700,
     [](TestBattle& battle) {
       return NumberText(Registries(battle).ManaRegistry.Count(Region::BLACK, ManaColor::White));
     },
     "2"},
    {"MANA_S1 x CMANA_S1", 7700, 7400,
     [](TestBattle& battle) {
       return NumberText(Registries(battle).ManaRegistry.Count(Region::BLACK, ManaColor::White));
     },
     "1"},
    {"SLUSR_S1 +SLCSMR_A1", 8000, 7600,  // one soul
     [](TestBattle& battle) { return NumberText(Registries(battle).SpiritualPower.CurrentPower(Region::BLACK)); },
     "2"},                                // one for the flip, one of the user
    {"SLLBR_S1 +SLCSMR_A1", 8000, 7100},  // power 3, for both skills
    // --- the seasons: the aura marks the placed card with the bird
    {"SKOR_S1 +HKSG_A1", 8000, 7570},
    {"SHBK_S1 +HKSG_A1", 8000, 7470},
    {"SSN_S1 +HKSG_A1", 8000, 7600},
    {"SKK_S1 +HKSG_A1", 8000, 7660},
    // --- fields, elements and stars: the first cell is green
    {"DF_S1@21", 8000, 7550},  // 100, and 50 for its own piece
    {"RA_S1 +ELEM_A1", 8000, 7560},
    {"RSNMONO_S1 +ELEM_A1", 8000, 7620},
    {"RSNTRI_S1 +ELEM_A1", 8000, 7612},
    {"x x TRHL_S1", 7800, 7400},
    {"TRDMG_S1", 8000, 7600},
    {"TRPSFB_S1", 8000, 7570},
    {"SS_S1", 8000, 7600},                 // with most of the HP left: thunder
    {"x x HSTBHL_S1 +HS_A1", 7700, 7200},  // by day
    {"x x HSDMGHL_S1 +HS_A1", 7700, 7190},
    {"x x HSDRPS_S1 +HS_A1", 7920, 7180},
    {"x x HSDRDMG_S1 +HS_A1", 7930, 7170},
};

TEST(SampleSkills, DoWhatTheySay) {
  for (const Case& test : CASES) {
    SCOPED_TRACE(test.Moves);
    ClearCrashReports();
    ScriptedBattle battle(test.Moves);
    battle.Play();
    EXPECT_EQ(battle.Player().CurrentHP, test.PlayerHP);
    EXPECT_EQ(battle.Opponent().CurrentHP, test.OpponentHP);
    EXPECT_EQ(test.State ? test.State(battle) : "", test.Expected);
    EXPECT_TRUE(CrashReports().empty()) << CrashReports().front().message;
  }
}

// --- skills that strike by what their side has gathered

using Gather = std::function<void(RegistryFacade&)>;

// The last one is the mark of the card that is placed.
Gather Marks(std::vector<Senki> marks) {
  return [=](RegistryFacade& registries) {
    for (std::size_t i = 0; i + 1 < marks.size(); ++i) registries.SenkiRegistry.Register(Region::BLACK, marks[i]);
    registries.BackstageSenkiRegistry.Register("p02", marks.back());
  };
}

// The last one is the element of the cell that is taken.
Gather Elements(std::vector<ElementalZoneType> elements) {
  return [=](RegistryFacade& registries) {
    ElementalZoneService& zone = registries.ElementalZoneService;
    for (std::size_t i = 0; i + 1 < elements.size(); ++i) {
      zone.LinkElementToLocation({2, 1}, elements[i]);
      zone.RegisterElement(Region::BLACK, {2, 1}, RandomSeed(1));
      zone.ResetElement();
    }
    zone.LinkElementToLocation({2, 1}, elements.back());
  };
}

void Night(RegistryFacade& registries) {
  registries.HoroscopeService.SetHoroscopeStatus(Region::BLACK, HoroscopeStatus::NOCTURNAL);
}

TEST(SampleSkills, StrikeByWhatTheirSideHasGathered) {
  using enum Senki;
  using enum ElementalZoneType;
  const struct {
    std::string moves;
    Gather gather;
    int healed;
    int dealt;  // beside the attack
    int hp = 7000;
  } cases[] = {
      // the last mark
      {"SKOR_S1", Marks({Moon, Moon, Wind}), 110, 0},
      {"SKOR_S1", Marks({Wind, Flower}), 0, 120},
      {"SKOR_S1", Marks({Bird}), 0, 130},
      {"SKOR_S1", Marks({Bird, Moon}), 0, 140},
      {"SKOR_S1", Marks({Moon, Unknown}), 0, 0},
      // the most frequent one
      {"SHBK_S1", Marks({Wind, Wind, Moon}), 210, 0},
      {"SHBK_S1", Marks({Bird, Flower, Flower, Wind}), 0, 220},
      {"SHBK_S1", Marks({Moon, Unknown}), 0, 240},
      // how many kinds
      {"SSN_S1", Marks({Wind, Wind, Wind, Bird}), 0, 200},
      {"SSN_S1", Marks({Wind, Flower, Bird}), 0, 300},
      {"SSN_S1", Marks({Wind, Flower, Bird, Moon}), 0, 400},
      // each kind by its count, up to its limit
      {"SKK_S1", Marks({Wind, Wind, Flower, Moon, Moon}), 2 * 10, 20 + 2 * 80},
      {"SKK_S1", Marks({Wind, Wind, Wind, Flower, Flower, Flower}), 25, 55},
      {"SKK_S1", Marks({Bird, Bird, Bird, Moon, Moon, Moon}), 0, 105 + 205},
      // the element of this turn
      {"RA_S1", Elements({Aka, Aka, Ao}), 0, 110},
      {"RA_S1", Elements({Aka}), 0, 120 + 130},
      {"RA_S1", Elements({Ao, Midori}), 140, 140},
      // the most frequent one by its count
      {"RSNMONO_S1", Elements({Ao, Ao, Aka}), 0, 2 * 10},
      {"RSNMONO_S1", Elements({Ao, Ao, Aka, Aka}), 0, 2 * 20 + 2 * 45},  // of equals, that of this turn
      {"RSNMONO_S1", Elements({Aka, Aka, Aka}), 0, 50 + 100},
      {"RSNMONO_S1", Elements({Midori, Midori, Midori, Ao}), 200, 200},
      // all by their counts
      {"RSNTRI_S1", Elements({Ao, Ao, Aka, Midori}), 88, 2 * 11 + 22 + 44 + 88},
      {"RSNTRI_S1", Elements({Ao, Ao, Ao, Aka, Aka, Aka}), 0, 27 + 55 + 110},
      // by night
      {"HSTBHL_S1 +HS_A1", Night, 50, 0},
      {"HSDMGHL_S1 +HS_A1", Night, 60, 0},
      {"HSDRPS_S1 +HS_A1", Night, 0, 70},
      {"HSDRDMG_S1 +HS_A1", Night, 0, 80},
      // by the HP that are left: 80% and 50% are the steps
      {"SS_S1", nullptr, 0, 100, 6400},
      {"SS_S1", nullptr, 120, 110, 6399},
      {"SS_S1", nullptr, 120, 110, 4000},
      {"SS_S1", nullptr, 0, 130, 3999},
  };
  for (const auto& test : cases) {
    SCOPED_TRACE(test.moves + ", case " + NumberText(&test - cases));
    ClearCrashReports();
    ScriptedBattle battle(test.moves);
    battle.Player().CurrentHP = test.hp;
    battle.Draw();
    if (test.gather) test.gather(Registries(battle));
    battle.Play();
    EXPECT_EQ(battle.Player().CurrentHP, test.hp + test.healed);
    EXPECT_EQ(battle.Opponent().CurrentHP, 7700 - test.dealt);
    EXPECT_TRUE(CrashReports().empty()) << CrashReports().front().message;
  }
}

// The chosen card goes back at once; the next draw brings one more card than usual.
TEST(SampleSkills, RedrawReplacesTheChosenHandCard) {
  ScriptedBattle battle("RDDMG_S1 x +HL_S1");
  battle.Draw();
  const BackStage& hand = battle.Player().BackStage;
  const BattleCardPtr chosen = hand.GetCardByUqId("p03");
  RedrawTargetRegistry& targets = Registries(battle).RedrawTargetRegistry;
  targets.RegisterRedrawTarget("p02", 1);
  targets.SetRedrawTarget("p02", hand.GetSlotIndex(*chosen), true);
  battle.Put("RDDMG_S1");
  EXPECT_NE(std::ranges::find(battle.Player().RestCards, chosen), battle.Player().RestCards.end());
  EXPECT_EQ(hand.AllEntries().size(), 2u);
  battle.Put("x");
  battle.Draw();
  EXPECT_EQ(hand.AllEntries().size(), 4u);
}

TEST(SampleSkills, AreAllPlayedHere) {
  std::set<std::string> played;
  for (const Case& test : CASES) {
    for (const Move& move : Moves(test.Moves)) played.insert(move.card.substr(move.StaysInHand()));
  }
  for (const CardDTO* card : SampleCards()) {
    EXPECT_TRUE(played.contains(card->SkillId)) << card->SkillId;
    EXPECT_TRUE(played.contains(card->ComboSkillId)) << card->ComboSkillId;
  }
}

}  // namespace
}  // namespace game
