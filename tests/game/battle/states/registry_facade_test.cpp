/*
 * Fills the registries with sample data, turns what they report into lines of text, and compares
 * those lines across a snapshot round trip, a plain copy and a clone. Fill writes to a
 * RegistryFacade, and Answers reads the same object back, so the two have to be kept in step. The
 * first test fills once, records the answers, makes the copies, then fills the source again to
 * show that the copies stay unchanged. The second test covers a case where a plain copy and a
 * clone must differ: counters already marked for lazy removal.
 */
#include "game/battle/setup/registry_facade.h"

#include <gtest/gtest.h>

#include "engine/base/number_text.h"
#include "engine/base/snapshot.h"
#include "game/battle/board/game_master.h"
#include "game/battle/skills/anti_damage_interest.h"
#include "tests/game/battle/states/action_fixture.h"

namespace game {
namespace {

// Something in every registry. `step` makes it different.
void Fill(RegistryFacade& all, const SkillPtr& skill, const BattleCardPtr& card, int step) {
  // Step 0 writes under "u0" and step 1 under "u1", so a second call adds entries beside the first
  // instead of replacing them. Amounts use step + 1 so that step 0 still registers a non-zero
  // value.
  const std::string uqId = "u" + std::to_string(step);
  all.BuffRegistry.Register(uqId, skill, step + 1, TraverseContext::DRAWING);
  all.ManaRegistry.Resister(Black, {ManaColor::White, skill}, step + 1);
  all.ManaConsumption.Comsume(*skill, all.ManaRegistry, Black, ManaColor::White, 1);
  all.ConfusionRegistry.Register(uqId);
  all.SummonsRegistory.AddCacheIfSummonedIsSummoner(card);
  all.WedgeRegistry.RegisterWedge({{step, 0}}, Black, 10);
  // Only the first wedge is consumed. The one registered next, at {step, 1}, stays unconsumed, so
  // both states are present.
  all.WedgeRegistry.ConsumeWedge(skill, {{step, 0}});
  all.WedgeRegistry.RegisterWedge({{step, 1}}, Black, 10);
  all.ChargedValueRegistry.AddChargeSkill(*SkillOf{.UqId = uqId, .Method = "ByChargedValue"}.Define(), 1);
  all.ChargedValueRegistry.SetFixedValue(uqId, 7);
  all.Cemetery.Add(MakeCard(uqId), White, all.SummonsRegistory, all.MetamorphosisRegistry);
  all.SenkiRegistry.Register(Black, Senki::Moon);
  all.BackstageSenkiRegistry.Register(uqId, Senki::Bird);
  all.TwinSkillSelectionRegistry.RegisterSelectedTwinChild(uqId, "HL_S1");
  all.SoulRegistry.Initialize(Black, "opener", 5, 1);
  all.SoulRegistry.ConsumeSoul(Black, uqId);
  all.SpiritualPower.AddPower(White, step + 1);
  all.SpiritualPower.ReserveDamage(skill, DamageElement::Heal, step + 1);
  all.DamageFieldService.Register(SkillOf{.UqId = uqId}.Define(), {});
  all.RedrawTargetRegistry.RegisterRedrawTarget(uqId, 2);
  all.RedrawTargetRegistry.SetRedrawTarget(uqId, step, true);
  all.ElementalZoneService.LinkElementToLocation({step, step}, ElementalZoneType::Aka);
  all.ElementalZoneService.RegisterElement(Black, {step, step}, RandomSeed(1));
  all.HoroscopeService.Activate(skill);
  all.DragonBloodRegistry(Black).CheckLeader(
      MakeCard("l", SkillOf{.Param = R"({"var":{"dbtype":"expansion"}})"}.Define()));
  all.ComboInvokeCounter(White).ComboInvoked();
  all.OrderRegistry(Black).IsRegistered = true;
  all.OrderRegistry(Black).UqId = uqId;
}

// What the registries answer, by line.
std::vector<std::string> Answers(const RegistryFacade& all, const Skill& skill) {
  // Call Fill with step 0 first: the reads below take back() of the damage reservations and
  // dereference the redraw slots of "u0" and the leader skill, which need existing entries.
  // Entries for "u1" may be absent, and asking for them is how a second Fill shows up.
  std::vector<std::string> lines;
  // Joins a name and its numbers with spaces, so add("blood", 1) gives "blood 1". The tests
  // compare these exact texts.
  auto add = [&](const char* name, auto... values) {
    lines.push_back(name);
    ((lines.back() += " " + NumberText(values)), ...);
  };
  // The first test replaces this line and the next by index, 0 and 1, so new lines must go after
  // them.
  add("buffs", all.BuffRegistry.GetDrawingBuff("u0"), all.BuffRegistry.GetDrawingBuff("u1"));
  add("consumed mana", all.ManaConsumption.ComsumeCount(skill, Black, ManaColor::White));
  add("mana", all.ManaRegistry.Count(Black, ManaColor::Both));
  add("confusion", static_cast<int>(all.ConfusionRegistry.GetAllConfusedCards().size()));
  add("summons", static_cast<int>(all.SummonsRegistory.GetSummonCache().size()));
  add("wedges", static_cast<int>(all.WedgeRegistry.WedgeInfos().size()), all.WedgeRegistry.GetConsumeInfo(skill));
  add("charge", all.ChargedValueRegistry.GetChargedValue("u0", 1), all.ChargedValueRegistry.GetChargedValue("u1", 2));
  add("cemetery", static_cast<int>(all.Cemetery.GetCemetery(White).size()));
  add("senki", all.SenkiRegistry.GetSenki(Black, Senki::Moon));
  add("marks", static_cast<int>(all.BackstageSenkiRegistry.GetSenkiByBackstageUqid("u1")));
  lines.push_back("twin " + all.TwinSkillSelectionRegistry.GetCurrentTwinChild("u1"));
  add("souls", all.SoulRegistry.CurrentSoul(Black), all.SoulRegistry.ConsumedSoul(Black));
  add("power", all.SpiritualPower.CurrentPower(White), all.SpiritualPower.GetDamageReservation(Black).back().Damage);
  add("fields", static_cast<int>(all.DamageFieldService.ExistsDamageFieldInfo(Black, {"u1", "DMG_S1"})));
  add("redraw", all.RedrawTargetRegistry.GetRedrawTargetSlots("u0")->front(),
      static_cast<int>(all.RedrawTargetRegistry.IsRegistered("u1")));
  add("elements", all.ElementalZoneService.MostAcuiredElement.Count,
      static_cast<int>(all.ElementalZoneService.LinkedElements().size()));
  add("horoscope", static_cast<int>(*all.HoroscopeService.LeaderSkill(Black) == skill));
  add("blood", static_cast<int>(all.DragonBloodRegistry(Black).HasDrgonBloodExpansion()));
  add("combos", all.ComboInvokeCounter(White).Count());
  lines.push_back("order " + all.OrderRegistry(Black).UqId);
  return lines;
}

TEST(RegistryFacade, CopiesAndSnapshotsKeepEverything) {
  const SkillPtr skill = SkillOf().Create();
  const BattleCardPtr card = MakeCard("S", SkillOf{.UqId = "S", .Id = "SMN_S1"}.Define());
  // The skill travels in the same snapshot as the registries, so the restored registries can be
  // queried with the restored skill.
  std::pair<RegistryFacade, SkillPtr> battle{{}, skill}, restored;
  RegistryFacade& all = battle.first;
  Fill(all, skill, card, 0);
  const std::vector<std::string> answers = Answers(all, *skill);
  ReadSnapshot(WriteSnapshot(battle, GameMaster::StoredTypes()), restored, GameMaster::StoredTypes());
  EXPECT_EQ(Answers(restored.first, *restored.second), answers);

  // Both are taken between the two Fill calls; any state shared with the source would show up as a
  // changed answer.
  const RegistryFacade copy = all, trial = all.Clone();
  Fill(all, skill, card, 1);
  EXPECT_EQ(Answers(copy, *skill), answers);
  const std::vector<std::string> later = Answers(all, *skill);
  for (std::size_t i = 0; i < later.size(); ++i) {
    // Fill passes the same skill on both calls, and these three answers are expected to stay at 1.
    // Every other line must change, so a new answer that a second Fill leaves alone has to be
    // listed here.
    const bool isSetOnce = later[i] == "horoscope 1" || later[i] == "blood 1" || later[i] == "consumed mana 1";
    EXPECT_EQ(later[i] == answers[i], isSetOnce) << later[i];
  }

  // Trial placements do not see what belongs to the turn.
  std::vector<std::string> seen = answers;
  // "u1" was not registered when the clone was taken, so "u0" reading the same 1 means its drawing
  // buff was left behind.
  seen[0] = "buffs 1 1";
  seen[1] = "consumed mana 0";
  EXPECT_EQ(Answers(trial, *skill), seen);
  EXPECT_TRUE(trial.WedgeRegistry.PresentationInfos().empty());
}

TEST(RegistryFacade, ATrialCopyKeepsTheGuardsThatWereMarkedForRemoval) {
  Action action;
  const SkillPtr counter = SkillOf{.Id = "CTR_S1", .Param = R"({"const":{"interest":"Atk"}})"}.Create();
  action.Visitor->ForceResetActivity(*counter);
  RegistryFacade& all = action.Registries();
  all.ProtectionCounterModel.AddCounterValue(counter, 3);
  all.ProtectionCounterModel.RegistAsLazyRemoving(counter);

  // Takes its argument by value, so the removal runs on a private copy and the source keeps its
  // pending mark for the next call.
  const auto afterRemoving = [&](RegistryFacade copy) {
    copy.DoLazyRemoving();
    return copy.ProtectionCounterModel.GetTotalCounterValue(Black, action.Model.SkillActivityRegistry,
                                                            AntiDamageInterest::Atk);
  };
  // The clone still counts 3 after the removal pass because the pending mark is not carried over,
  // while the plain copy below carries it and drops to 0.
  EXPECT_EQ(afterRemoving(all.Clone()), 3);
  EXPECT_EQ(afterRemoving(all), 0);
}

}  // namespace
}  // namespace game
