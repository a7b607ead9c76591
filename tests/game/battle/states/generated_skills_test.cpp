// Skills and cards that come into play during a battle: who makes them, what they are, and when they leave.
#include "game/battle/states/generated_skills.h"

#include <gtest/gtest.h>

#include "game/base/numbers/legacy_random.h"
#include "game/battle/effects/skill_effect.h"
#include "game/battle/skills/skill_utils.h"
#include "game/battle/states/bounce_service.h"
#include "game/battle/states/summon_presentation_count.h"
#include "tests/game/battle/states/action_fixture.h"
#include "tests/support/battle_fixture.h"

namespace game {
namespace {

// What tells generated skills apart: "uqid id step end value".
std::string Describe(const Skill& skill) {
  const ISkillDef& definition = *skill.SkillDef();
  std::string text =
      definition.UqId + " " + definition.Id + " " + definition.InvokeTiming.front() + " " + definition.LifeTime_End;
  // Values appear in this fixed order, and a missing one leaves no gap. A skill with neither ends
  // after its lifetime.
  for (std::string_view key : {"absl", "per"}) {
    const JsonNode& value = definition.Param["param"][key];
    if (value != nullptr) text.append(" ").append(value.Value());
  }
  return text;
}

std::vector<std::string> DescribeAll(const SkillList& skills) {
  std::vector<std::string> texts;
  for (const SkillPtr& skill : skills) texts.push_back(Describe(*skill));
  return texts;
}

using Texts = std::vector<std::string>;

// Changes the cell directly, without playing a turn: no skill is created or registered and no
// other piece is flipped. A null card gives a cell that has a side but no piece.
GameBoardCellModel& Put(Action& action, Location at, const BattleCardPtr& card, Region side = Black) {
  GameBoardCellModel& cell = action.Model.Board.GetCellByLocation(at);
  cell.SetRegion(side);
  cell.RegisterCard(card);
  return cell;
}

// --- damage fields

TEST(DamageFieldService, StrikesHardWhereThePieceLiesInside) {
  // The damage type of the field sets the skill for a piece inside, while a piece outside gets
  // ordinary or effect damage. An aura puts "_A" into the uqid.
  const struct {
    std::string_view type;
    bool isAura;
    std::string inside, outside;
  } rows[] = {
      {"TB_DMG", true, "X_skill_DamageField_A_TB TB 7F 5B 9", "X_skill_DamageField_A_DMG DMG 5F 7E 9"},
      {"PS_DMG", false, "X_skill_DamageField_PS PS 9A END 9", "X_skill_DamageField_DMG DMG 5F 7E 9"},
      {"FB_ATK", false, "X_skill_DamageField_FB FB 9G 5B 9", "X_skill_DamageField_EATK EATK 6M END 9"},
  };
  for (const auto& row : rows) {
    Action action;
    const SkillDefPtr parent =
        SkillOf{.Id = "DF_S1",
                .Param = R"({"param":{"absl":9},"const":{"damage_field_type":")" + std::string(row.type) + "\"}}",
                .IsAura = row.isAura}
            .Define();
    DamageFieldService& fields = action.Registries().DamageFieldService;
    // The field keeps to the cells named here, so {1, 1} lies inside and {5, 1} outside.
    fields.Register(parent, {&action.Model.Board.GetCellByLocation({1, 1})});
    // The last argument asks for fields of auras or for the others. With the wrong kind nothing
    // may be made.
    fields.Process(*action.Visitor, {1, 1}, action.Machine(), !row.isAura);
    EXPECT_TRUE(action.Machine().AllSkills.empty());
    fields.Process(*action.Visitor, {1, 1}, action.Machine(), row.isAura);
    fields.Process(*action.Visitor, {5, 1}, action.Machine(), row.isAura);
    const SkillList& made = action.Machine().AllSkills;
    EXPECT_EQ(DescribeAll(made), (Texts{row.inside, row.outside}));
    // Strength and aura are read back from the uqid alone, so the postfixes carry meaning and
    // can't be renamed freely.
    EXPECT_TRUE(IsDfStrong(made[0]->UqId()) && !IsDfStrong(made[1]->UqId()));
    EXPECT_EQ(IsGeneratedByDfAura(made[0]->UqId()), row.isAura);
    EXPECT_EQ(made[0]->SkillDef()->Method, "ByOddEvenPieces>>amount>>Whisper");

    // A frozen skill's field rests; a dead one's watcher takes the field away, for it has the same key.
    const SkillPtr live = SkillFactory::Create(parent);
    // The field is still registered while its skill is frozen, but it has no damage type to offer.
    action.Visitor->Ice(*live);
    EXPECT_TRUE(fields.GetDamageType(Black, {1, 1}, {}, action.Model.SkillActivityRegistry).empty());
    fields.Remove(*SkillOf{.Id = "DF_S1_lifetime_watcher"}.Define());
    EXPECT_TRUE(fields.IsEmpty(Black));
  }
}

TEST(DamageFieldService, AreasChangeEveryTwoTurns) {
  DamageFieldService fields;
  const auto parent = SkillOf{.Param = R"({"const":{"damage_field_type":"TB_DMG","odd_even":"RIGHT_LEFT"}})"}.Define();
  fields.Register(parent, {});
  // RIGHT_LEFT begins on the right for turns 1 and 2, is on the left from turn 3, and is back on
  // the right in turn 5.
  const std::pair<int, CellPattern> areas[] = {
      {1, CellPattern::RIGHT}, {2, CellPattern::RIGHT}, {3, CellPattern::LEFT}, {5, CellPattern::RIGHT}};
  for (auto [turn, area] : areas)
    EXPECT_EQ(fields.GetDamageField(Black, DamageFieldInfoKey(*parent), turn).Pattern, area) << turn;
}

// --- elements

TEST(ElementalZone, SidesAcquireTheElementsOfTheirCells) {
  using enum ElementalZoneType;
  Action action;
  ElementalZoneService& zone = action.Registries().ElementalZoneService;
  const RandomSeed seed(1);
  // Clears the links first, so the cell carries exactly the wanted element. What a side has
  // already acquired is not touched by that.
  auto acquire = [&](ElementalZoneType element) {
    zone.ResetElement();
    zone.LinkElementToLocation({1, 1}, element);
    zone.RegisterElement(Black, {1, 1}, seed);
  };
  // Two of each, so the count alone decides nothing and the order has to.
  for (ElementalZoneType element : {Aka, Ao, Aka, Ao}) acquire(element);
  EXPECT_EQ(zone.MostAcuiredElement.Element, Ao);  // of several the latest
  EXPECT_EQ(zone.MostAcuiredElement.Count, 2);
  // A cell without an element adds no entry, not even an empty one: the count stays at 4.
  zone.RegisterElement(Black, {2, 2}, seed);  // has no element
  EXPECT_EQ(zone.AcuiredElement(Black).size(), 4);

  const SkillPtr skill = SkillOf().Create();
  // The latest element is Ao, and the first of the numbers, 1, becomes the value of its damage
  // skill.
  EXPECT_EQ(DescribeAll(zone.GenerateSkillByAcuiredElement(*skill, {SkillGenContext::Latest, 1, 2, 3, 4})),
            Texts{"X_skill_ElementalZoneType_Ao_DAMAGE DMG_S 5F 7E 1"});
  acquire(Aka);
  // Aka now leads with three. The second list holds upper limits: poison would be 3 times 10 = 30
  // but is held at 25, and the bolide's 3 times 5 = 15 is below its 100. Numbers that are 0 make
  // no skill.
  EXPECT_EQ(DescribeAll(
                zone.GenerateSkillByMostAcuiredElement(*skill, {SkillGenContext::Most, 0, 10, 5, 0}, {0, 25, 100, 0})),
            (Texts{"X_skill_ElementalZoneType_Aka_POISON PS_S 9A END 25",
                   "X_skill_ElementalZoneType_Aka_BOLIDE FB_S 9G END 15"}));
  // Two different elements are held, Aka three times and Ao twice. The 7 becomes 14 and not 35, so
  // it isn't multiplied by all five entries. Poison ends at its limit of 2.
  EXPECT_EQ(
      DescribeAll(zone.GenerateSkillByAllAcuiredElement(*skill, {SkillGenContext::All, 7, 1, 0, 9}, {99, 2, 99, 99})),
      (Texts{"X_skill_ElementalZoneType_None_DAMAGE DMG_S 5F 7E 14",
             "X_skill_ElementalZoneType_None_POISON PS_S 9A END 2"}));

  // The oldest entry of the leading element goes and the new one is appended: Aka, Ao, Aka, Ao,
  // Aka turns into Ao, Aka, Ao, Aka, Midori.
  EXPECT_EQ(zone.IncreaseElementalAndDecreaseMostElemental(*action.Visitor, *skill, Midori), Aka);
  EXPECT_EQ(zone.AcuiredElement(Black), (std::vector{Ao, Aka, Ao, Aka, Midori}));
  const SkillPtr theirs = SkillOf{.Region = White}.Create();
  // A side that has nothing to give up gains nothing either, so WHITE stays without Midori.
  EXPECT_EQ(zone.IncreaseElementalAndDecreaseMostElemental(*action.Visitor, *theirs, Midori), None);
  EXPECT_TRUE(zone.AcuiredElement(White).empty());
}

TEST(ElementalZone, ProvidesEachElementEquallyOften) {
  LegacyRandom random(7);
  // Five are asked for but six can be drawn, because the supply consists of full sets of three. A
  // seventh draw throws.
  ElementProvider provider(5, random);
  std::vector<ElementalZoneType> all;
  for (int i = 0; i < 6; ++i) all.push_back(provider.Provide());
  // Takes the start of each set. Equal shares over all six would not be enough: each three in a
  // row must hold every element once.
  for (auto set : {all.begin(), all.begin() + 3}) {
    EXPECT_TRUE(std::is_permutation(
        set, set + 3, std::begin({ElementalZoneType::Ao, ElementalZoneType::Aka, ElementalZoneType::Midori})));
  }
  EXPECT_THROW(provider.Provide(), std::logic_error);
}

// --- horoscopes and stellar streams

TEST(HoroscopeService, GroupsStrikeByDayAndNight) {
  // The group's id names both children: HSTBHL_S1 strikes with TB_S1 by day and HL_S1 by night,
  // and its ending is passed on. True or False in the uqid tells whether the group is a primary
  // skill.
  const struct {
    SkillOf group;
    std::string day, night;
  } rows[] = {
      {{.Id = "HSTBHL_S1", .Keep = true},
       "X_HoroscopeGroupChildTrueTHUNDERBOLT TB_S1 7F 5B 1",
       "X_HoroscopeGroupChildTrueHEAL HL_S1 8F 5B 2"},
      {{.Id = "HSDMGHL_A1", .IsAura = true},
       "X_HoroscopeGroupChildTrueDAMAGE DMG_A1 5F 5B 1",
       "X_HoroscopeGroupChildTrueHEAL HL_A1 8F 5B 2"},
      {{.Id = "HSDRPS_A1", .IsAura = true},
       "X_HoroscopeGroupChildTrueDRAIN DR_A1 7B 5B 1",
       "X_HoroscopeGroupChildTruePOISON PS_A1 9B 5B 2"},
      {{.Id = "HSDRDMG_SC1", .IsPrimary = false},
       "X_HoroscopeGroupChildFalseDRAIN DR_SC1 7B 5B 1",
       "X_HoroscopeGroupChildFalseDAMAGE DMG_SC1 5F 5B 2"},
  };
  for (const auto& row : rows) {
    Action action;
    HoroscopeService& horoscope = action.Registries().HoroscopeService;
    const SkillPtr group = row.group.Create();
    // The values 1 and 2 show which of the two parameters a child was made from.
    const HoroscopeSkillGenData data{"DefaultCalcMethod", JsonNode::Parse(R"({"param":{"absl":1}})"),
                                     JsonNode::Parse(R"({"param":{"absl":2}})")};
    auto fire = [&] { horoscope.RegisterAndCreateSkill(group, data, *action.Visitor, action.Machine()); };
    fire();
    horoscope.SetHoroscopeStatus(Black, HoroscopeStatus::DIURNAL);  // nobody leads
    fire();
    EXPECT_TRUE(action.Machine().AllSkills.empty());
    // The status was already set, so this is the step that was lacking: the same call now makes
    // the child for the day.
    horoscope.Activate(SkillOf{.Id = "HS_A1"}.Create());
    fire();
    horoscope.SetHoroscopeStatus(Black, HoroscopeStatus::NOCTURNAL);
    horoscope.Activate(SkillOf{.Id = "HS_A1"}.Create());
    fire();
    // A copy, because Reset empties the list in the machine and the children are still needed
    // afterwards.
    const SkillList made = action.Machine().AllSkills;
    EXPECT_EQ(DescribeAll(made), (Texts{row.day, row.night}));

    horoscope.Reset(*action.Visitor, action.Machine());
    EXPECT_TRUE(action.Machine().AllSkills.empty() && action.Visitor->IsDead(*made[1]));
    // What was invoked by a group with Keep is remembered beyond the reset, for the day and the
    // night; without Keep nothing is left.
    EXPECT_EQ(horoscope.InvokedKeepSkills(Black).size(), row.group.Keep ? 2 : 0);
  }
}

TEST(StellarStreamService, ChildrenGoByTribeAndHP) {
  // The HP lies on both sides of the limits: 80 is still the first stage, 79 the second and 49,
  // below 50, the third. The tribe decides which kinds of children a stage has.
  const struct {
    Tribe tribe;
    int hp;
    Texts children;
  } rows[] = {
      {Tribe::GOD, 80, {"X_StellarStreamChildATHUNDERBOLT TB_S1 7F 5B 1"}},
      {Tribe::GOD, 79, {"X_StellarStreamChildBTHUNDERBOLT TB_S1 7F 5B 2", "X_StellarStreamChildBHEAL HL_S1 8F 5B 3"}},
      {Tribe::DEMON, 49, {"X_StellarStreamChildCDAMAGE DMG_S1 5F 5B 4", "X_StellarStreamChildCPOISON PS_S1 9A 5B 5"}},
      {Tribe::DRAGON,
       49,
       {"X_StellarStreamChildCBOLIDE FB_S1 9G 5B 4", "X_StellarStreamChildCTHUNDERBOLT TB_S1 7F 5B 5",
        "X_StellarStreamChildCDEBUFF DBF_S1 2F 5B 30"}},
  };
  for (const auto& row : rows) {
    Action action;
    StellarStreamService& stream = action.Registries().StellarStreamService;
    const SkillPtr skill = SkillOf{.Id = "SS_S1", .Keep = true}.Create();
    // The tribe is given to the service only through this card, so a piece with the skill's uqid
    // has to lie on the board.
    Put(action, {0, 0}, MakeCard("X", skill->SkillDef()->Clone(), row.tribe));
    // The HP at the start of the turn counts, and its first number is the current HP of the acting
    // side.
    action.Model.AtTurnStart = {row.hp, 100, 100, 100};
    // Behind the limits 80 and 50 come the values: 1 for the first stage, 2 and 3 for the second,
    // 4 and 5 for the third, and 30 for the dragons' debuff.
    stream.RegisterAndCreateSkill(skill, {80, 50, 1, 2, 3, 4, 5, 30, Tribe::ALL}, *action.Visitor, action.Machine());
    const SkillList made = stream.InvokedChildSkills(Black);
    EXPECT_EQ(DescribeAll(made), row.children);

    stream.Reset(*action.Visitor, action.Machine());
    // Reset moves the children from the invoked to the dead ones instead of forgetting them.
    EXPECT_EQ(stream.DeadChildSkills(Black), made);
    EXPECT_TRUE(action.Visitor->IsDead(*made.back()) && stream.InvokedSkills(Black).empty());
  }
}

// --- orders, senki, desires

TEST(OrderRegistry, EachOrderIsCarriedOutOnce) {
  Action action;
  OrderRegistry& orders = action.Registries().OrderRegistry(Black);
  // The five numbers go to the children in the order they are listed, not by their postfix:
  // "absl_1" belongs to X_comp4, which stands second.
  const SkillPtr order = SkillOf{.Id = "OD_A1",
                                 .Param = R"({"param":{"absl":1,"absl_1":2,"absl_2":3,"absl_3":4,"absl_4":5},)"
                                          R"("const":{"piece_cond":3,"pic_pattern":"EDGE"}})",
                                 .IsAura = true}
                             .Create();
  orders.RegisterSkill(*order, Tribe::GOD, *action.Visitor, action.Machine());
  // A second registration adds no children, as the list of five below shows.
  orders.RegisterSkill(*order, Tribe::GOD, *action.Visitor, action.Machine());
  const SkillList made = action.Machine().AllSkills;
  EXPECT_EQ(DescribeAll(made), (Texts{"X_comp0 DMG_A1 5F 3D 1", "X_comp4 HL_A1 8F 3D 2", "X_comp1 DMG_A1 5F 3D 3",
                                      "X_comp2 TB_A1 7F 3D 4", "X_comp3 HL_A1 8F 3D 5"}));
  // Just the condition of an order that needs it is passed on: the first child keeps EDGE, while
  // the last one applies to all.
  EXPECT_EQ(made[0]->SkillDef()->Param["const"]["pic_pattern"].Value(), "EDGE");
  EXPECT_EQ(made[4]->SkillDef()->Param["const"]["pic_pattern"].Value(), "all");

  // The order itself is none of its children, so nothing is noted as carried out.
  orders.AddInvokedSkill(*order, *action.Visitor);
  EXPECT_EQ(orders.InvokedOrder, OrderType::NONE);
  // Carrying out X_comp1 is noted as B and ends that child. The note outlives Quit, which is why
  // X_comp1 is missing when the order is registered again.
  orders.AddInvokedSkill(*made[2], *action.Visitor);
  EXPECT_EQ(ToList(orders.InvokedOrder), Texts{"B"});
  EXPECT_TRUE(action.Visitor->IsDead(*made[2]));

  orders.Quit(*order, *action.Visitor, action.Machine());
  EXPECT_TRUE(action.Visitor->IsDead(*made[0]));
  // The dead children are still in the list and would be mixed up with the new ones.
  action.Machine().AllSkills.clear();
  orders.RegisterSkill(*order, Tribe::DEMON, *action.Visitor, action.Machine());  // still the orders of its first tribe
  EXPECT_EQ(UqIdsOf(action.Machine().AllSkills), (Texts{"X_comp0", "X_comp4", "X_comp2", "X_comp3"}));
  // Clone and the copy constructor differ here: a clone begins with an unregistered order, a copy
  // takes the registration over.
  EXPECT_FALSE(action.Registries().Clone().OrderRegistry(Black).IsRegistered);
  EXPECT_TRUE(RegistryFacade(action.Registries()).OrderRegistry(Black).IsRegistered);
}

TEST(Sengeki, StrikesWithASkillForEachSenki) {
  const auto parent = SkillOf{.IsPrimary = false, .Keep = true}.Define();
  for (TraverseContext context : {TraverseContext::PUTTING, TraverseContext::PASSING}) {
    Action action(context);
    for (Senki senki : {Senki::Wind, Senki::Flower, Senki::Bird, Senki::Moon})
      RegisterNewSkillBySengeki(senki, 12.5_d, *parent, *action.Visitor, action.Machine());
    Texts expected{"X_combo_Senki_Wind HL_S 8F END 12.5", "X_combo_Senki_Flower FB_S 9G 5B 12.5",
                   "X_combo_Senki_Bird EATK_S 6M END 12.5", "X_combo_Senki_Moon TB_S 7F END 12.5"};
    // The third entry, for Bird, strikes only when a piece was put; when the side passes, the
    // other three remain.
    if (context == TraverseContext::PASSING) expected.erase(expected.begin() + 2);
    const SkillList& made = action.Machine().AllSkills;
    EXPECT_EQ(DescribeAll(made), expected);
    EXPECT_TRUE(HasSengekiPostfix(made[0]->UqId()) && IsGeneratedByClockSengeki(*made[0]));
    // Cuts off all that was added, back to the uqid of the parent. One without such a postfix
    // comes back unchanged.
    EXPECT_EQ(TrimSengekiSkillUqIDPostfix(made[0]->UqId()), "X");
  }
  EXPECT_EQ(TrimSengekiSkillUqIDPostfix("X"), "X");
}

TEST(DesireService, WishesComeTrueOnceWhenHPIsLow) {
  auto desire = std::make_shared<DesireSkillModel>();
  // Assigns through the base class, which copies the definition's values and keeps the object a
  // DesireSkillModel. The child is added afterwards.
  static_cast<ISkillDef&>(*desire) = *SkillOf{.Param = R"({"param":{"per@DesireService":50},)"
                                                       R"("const":{"clock":{"type":"lifetime"}}})",
                                              .Keep = true}
                                          .Define();
  desire->DesireChild = SkillOf{.UqId = "X_desirechild", .Id = "HL_S1", .Exec = "8F"}.Define();
  Action action;
  DesireService& service = action.Registries().DesireService(Black);
  // The living skill has a clock definition wrapped around the desire, yet the service must
  // recognise the desire in it and return the original below.
  const SkillPtr live =
      SkillFactory::Create(SkillUtils::ReplaceSkillDefForClockSkill(desire, action.Model.SkillLocationRegistry));
  service.AddInvokedDesireSkill(*SkillOf{.UqId = "Y"}.Create(), {0, 0});  // wishes nothing
  service.AddInvokedDesireSkill(*live, {2, 3});
  // The repeated call may not make a second wish, or the child would later be created twice.
  service.AddInvokedDesireSkill(*live, {2, 3});
  EXPECT_EQ(service.GetAllSkill(Black).Invoked, SkillDefList{desire});

  // The limit is 50 per cent and includes 50 itself: with 51 of 100 nothing happens.
  action.Model.AtTurnStart = {51, 100, 100, 100};
  EXPECT_TRUE(service.CreateAndRegisterAdditionalSkills(*action.Visitor, action.Machine()).empty());
  action.Model.AtTurnStart.Self_CurrentHP = 50;
  const SkillList made = service.CreateAndRegisterAdditionalSkills(*action.Visitor, action.Machine());
  EXPECT_EQ(UqIdsOf(made), Texts{"X_desirechild"});
  // The child appears where the desire stood, already started. It also has to wait in the step of
  // its own Exec, 8F, or it would not be invoked.
  EXPECT_TRUE(action.Visitor->IsLocationAt({2, 3}, *made[0]) && action.Visitor->IsStarted(*made[0]));
  EXPECT_EQ(action.Machine().GetSkills(Step::S8F), made);
  // Adding the desire again after it was fulfilled doesn't revive it.
  service.AddInvokedDesireSkill(*live, {2, 3});
  EXPECT_TRUE(service.CreateAndRegisterAdditionalSkills(*action.Visitor, action.Machine()).empty());

  // The words about lying face up and about every turn are dropped, but a number of turns is kept.
  EXPECT_EQ(FixDescriptionForDesireSkill("盤面で表になっている3ターンの間、毎ターン回復"), "3ターンの間、回復");
  EXPECT_EQ(FixDescriptionForDesireSkill("盤面で表になっている間、回復"), "回復");
}

// --- summons, metamorphoses, the cemetery

TEST(SummonsRegistory, CardsWithoutATargetSummonThemselves) {
  const BattleCardPtr summoner = MakeCard("A", SkillOf{.UqId = "A", .Id = "SMN_S1", .Exec = "5H"}.Define());
  Action action(TraverseContext::PUTTING, 7, {MakeCard("plain"), summoner});
  SummonsRegistory& summons = action.Registries().SummonsRegistory;
  // Summon looks cards up by uqid in this cache, so it has to be built first. "plain" has no
  // summoning skill and can't be summoned from.
  summons.BuildSummonCache(action.Self, action.Opponent);
  GameBoardCellModel& cell = action.Model.Board.GetCellByLocation({2, 3});
  const GenerativeInfo info = summons.Summon("A", cell, nullptr, *action.Visitor, &action.Machine());
  // Composed of turn 7, column 2, row 3 and the summoner's uqid, which keeps cards summoned by the
  // same piece at other times or places apart.
  EXPECT_EQ(info.Generated->UqId, "smn7_23_by_A");
  EXPECT_TRUE(info.Generated->IsSummoned);
  EXPECT_EQ(info.GeneratedSkill_Secondary, nullptr);
  ASSERT_NE(info.GeneratedSkill_Primary, nullptr);
  EXPECT_EQ(info.GeneratedSkill_Primary->Region(), Black);
  EXPECT_TRUE(action.Visitor->IsLocationAt({2, 3}, *info.GeneratedSkill_Primary));
  // The new skill waits in S4C as well as in the step of its own Exec, S5H. With a null machine,
  // as below, the card is made without entering any step.
  EXPECT_EQ(action.Machine().GetSkills(Step::S4C), SkillList{info.GeneratedSkill_Primary});
  EXPECT_EQ(action.Machine().GetSkills(Step::S5H), SkillList{info.GeneratedSkill_Primary});

  // What was summoned summons, too, under its own name.
  const GenerativeInfo second = summons.Summon("smn7_23_by_A", cell, nullptr, *action.Visitor, nullptr);
  EXPECT_EQ(second.Generated->UqId, "smn7_23_by_smn7_23_by_A");
  // Leads one step back, not to the first summoner: the second card came from the first summoned
  // one, and that one from A.
  EXPECT_EQ(summons.GetSummonerBySummonedUqId(second.Generated->UqId), info.Generated);
  EXPECT_EQ(summons.GetSummonerBySummonedUqId(info.Generated->UqId), summoner);
  EXPECT_THROW(summons.Summon("plain", cell, nullptr, *action.Visitor, nullptr), std::logic_error);

  // All are lost on the side that lost the first of them.
  Cemetery& cemetery = action.Registries().Cemetery;
  // The cemetery gets both registries with each call, for it needs them to trace a card to its
  // origin.
  const MetamorphosisRegistry& metamorphoses = action.Registries().MetamorphosisRegistry;
  const BattleCardPtr other = MakeCard("B");
  cemetery.Add(summoner, White, summons, metamorphoses);
  // The clone is the same card for the cemetery, so it makes no second entry and doesn't change
  // the side.
  cemetery.Add(summoner->Clone(), Black, summons, metamorphoses);
  cemetery.Add(other, Black, summons, metamorphoses);
  EXPECT_EQ(cemetery.GetAllCemetery(), (BattleCardList{other, summoner}));
  // The side passed in does not override the recorded one: A was first lost by WHITE.
  EXPECT_EQ(cemetery.GetOriginalRegion("A", Black), White);
  cemetery.Remove(*summoner->Clone(), summons, metamorphoses);
  EXPECT_TRUE(cemetery.GetCemetery(White).empty());
}

TEST(SummonPresentation, IsWaitedForUntilAllPiecesHaveAppeared) {
  const auto count = std::make_shared<SummonPresentationCount>();
  // Nothing is expected, so the wait is over at its first step.
  EXPECT_FALSE(WaitSummonPresentation(count)->MoveNext());
  count->presentationCount = 2;
  const Steps waiting = WaitSummonPresentation(count);
  for (int finished = 0; finished <= 2; ++finished) {
    // The count is shared and read anew at each step, so changes made after the wait began take
    // effect. It goes on for 0 and 1 of 2 and ends at 2.
    count->finishedPresentationCount = finished;
    EXPECT_EQ(waiting->MoveNext(), finished < 2);
  }
}

TEST(MetamorphosisRegistry, CardsTurnIntoTheNextOfTheirChain) {
  // An empty text for the next card marks the end of the chain. The next card is named by its card
  // id, hence "card_" in front of the uqid.
  auto stage = [](std::string_view uqId, std::string_view next) {
    const auto skill = SkillOf{.UqId = std::string(uqId)}.Define();
    skill->IsMetamorphosis = !next.empty();
    skill->MetamorphosisId = next;
    return MakeCard(uqId, skill);
  };
  const BattleCardPtr root = stage("R", "card_R_mtmr1"), first = stage("R_mtmr1", "card_R_mtmr2"),
                      second = stage("R_mtmr2", "");
  root->Skill_Primary->IsMetamorphosisRoot = true;
  // The later stages are in no deck; they are found through the root, which therefore has to carry
  // all of them and not just the next.
  root->Skill_Primary->GenerativeCards = {first, second};
  Action action(TraverseContext::PUTTING, 2, {root});
  MetamorphosisRegistry& registry = action.Registries().MetamorphosisRegistry;
  registry.BuildMetamorphosisCache(action.Self, action.Opponent);
  EXPECT_EQ(registry.GetGenerativeByOriginalUqId("R"), first);
  EXPECT_EQ(registry.GetGenerativeByOriginalUqId("R_mtmr1"), second);
  // The way back leads to the root at once, while the way forward goes stage by stage.
  EXPECT_EQ(registry.GetOriginalByGeneratedUqId("R_mtmr2"), root);

  // In the other side's turn. The cards of the decks stay as they are.
  GameBoardCellModel& cell = Put(action, {1, 1}, root, White);
  // The skill is part of a composite, and its postfix must be ignored for the card R to be found.
  const auto info =
      registry.Metamorphosis(SkillOf{.UqId = "R_comp1"}.Create(), cell, *action.Visitor, &action.Machine());
  ASSERT_TRUE(info);
  EXPECT_EQ(cell.CardUqID(), "R_mtmr1");
  EXPECT_EQ(info->GeneratedSkill_Primary->Region(), White);
  // The new skill took the side of the cell, so it must have its own definition. Changing that of
  // the cached card would spoil it for the next use.
  EXPECT_EQ(first->Skill_Primary->Region, Black);
  EXPECT_EQ(action.Visitor->MetamorphosisInfos.size(), 1);
  // The last stage has nothing to turn into, which is an empty result and no exception.
  EXPECT_FALSE(registry.Metamorphosis(SkillOf{.UqId = "R_mtmr2"}.Create(), cell, *action.Visitor, nullptr));
}

TEST(Cemetery, RevivedCardsGetNewSkills) {
  Action action;
  const BattleCardPtr card = MakeCard("A", SkillOf{.UqId = "A"}.Define());
  // The cell belongs to BLACK but is empty, so the revived card has a place to go.
  GameBoardCellModel& cell = Put(action, {1, 1}, nullptr);
  action.Registries().Cemetery.Revival(cell, card, *action.Visitor, action.Machine());
  ASSERT_EQ(action.Visitor->RevivalInfos.size(), 1);
  const SkillPtr skill = action.Visitor->RevivalInfos[0].RevivedSkill_Primary;
  ASSERT_NE(skill, nullptr);
  EXPECT_EQ(cell.Card(), card);
  // Having the card back isn't enough: its new skill has to wait in its step and know its location
  // to take effect.
  EXPECT_EQ(action.Machine().GetSkills(Step::S5F), SkillList{skill});
  EXPECT_TRUE(action.Visitor->IsLocationAt({1, 1}, *skill));
}

// --- bounces

struct TestBounce : SkillEffect {
  explicit TestBounce(game::BounceType type) : type_(type) {}
  SkillType Type() const override { return SkillType::BOUNCE; }
  game::BounceType BounceType() const override { return type_; }
  // Puts the skill into a list of the visitor and moves no card, so the hand stays as it is after
  // Invoke.
  void Invoke(const SkillPtr& skill, ModelVisitor& mVisitor, TurnStateMachine&, const CalcMethod&) const override {
    mVisitor.InvokedAvoidSkills.push_back(skill);  // so that a test sees it
  }
  game::BounceType type_;
};

TEST(BounceService, PiecesReturnAsLongAsTheHandHasRoom) {
  // Three cards leave just one place free in the hand.
  BattleCardList hand;
  for (std::string_view uqId : {"1", "2", "3"}) hand.push_back(MakeCard(uqId));
  Action action(TraverseContext::PUTTING, 1, {}, hand);
  action.Opponent.InitializeBackStage();
  auto add = [&](std::string_view uqId, Step step) {
    const SkillPtr skill = SkillFactory::Create(
        SkillUtils::ReplaceSkillDefForClockSkill(SkillOf{.UqId = std::string(uqId),
                                                         .Id = "BOC_S1",
                                                         .Param = R"({"const":{"clock":{"type":"lifetime"}}})",
                                                         .Keep = true}
                                                     .Define(),
                                                 action.Model.SkillLocationRegistry));
    // Replaces the real effect, so the test decides the kind of bounce and can see the invocation.
    // The override concerns this skill only.
    skill->OverrideEffect(std::make_shared<TestBounce>(BounceType::CountDown));
    // The skill has to be in both lists: in that of all skills to be found, and in that of its
    // step to be taken out once it was invoked.
    action.Machine().AllSkills.push_back(skill);
    action.Machine().GetSkills(step).push_back(skill);
    return skill;
  };
  const SkillPtr a = add("A_comp0", Step::S10B), b = add("B", Step::S10B);
  for (const SkillPtr& expired : {a, b}) {
    // The argument is a new skill that agrees only in its uqid, so the waiting one is found by
    // name.
    BounceService::FindAndSet(BounceType::CountDown, *SkillOf{.UqId = expired->UqId()}.Create(), *action.Routing);
  }
  EXPECT_EQ(action.Routing->Invoked_BounceSkills_Opponent, SkillList{b});  // one place is free: the first one lost it
  EXPECT_TRUE(action.Visitor->IsDead(*a));
  BounceService::Invoke(BounceType::CountDown, *action.Routing);
  EXPECT_EQ(action.Visitor->InvokedAvoidSkills, SkillList{b});
  // Only the invoked skill leaves its step. The one that lost its place is dead but still listed
  // there.
  EXPECT_EQ(action.Machine().GetSkills(Step::S10B), SkillList{a});

  b->OverrideEffect(std::make_shared<TestBounce>(BounceType::Flip));
  EXPECT_TRUE(BounceService::IsInvokableFlipBounce(*action.Visitor, *b));
  // The fourth card fills the hand, and now the same skill can't bounce any more.
  action.Opponent.BackStage.Add(MakeCard("4"));
  EXPECT_FALSE(BounceService::IsInvokableFlipBounce(*action.Visitor, *b));
}

TEST(BounceService, PiecesReturnWhenTheirComboHasFired) {
  auto deck = [](std::string prefix) {
    BattleCardList cards;
    // Starting at 10 gives every card two digits, and makes the card at index 1 "p11", which is
    // overridden below.
    for (int i = 10; i < 26; ++i) cards.push_back(MakeCard(prefix + std::to_string(i)));
    return std::make_shared<BattleDeck>(1, cards[0]->UqId, cards);
  };
  const TestBattle::Decks decks{deck("p"), deck("e")};
  decks.Player->AllCards[1]->Override_Skill(
      SkillOf{.UqId = "p11",
              .Id = "BOC_S1",
              .Param = R"({"var":{"bounce":"Combo"},"const":{"clock":{"type":"lifetime"}}})",
              .Keep = true,
              .Exec = "4E",
              .End = "5B"}
          .Define(),
      SkillOf{.UqId = "p11", .Id = "HL_SC1", .IsPrimary = false, .Exec = "8F"}.Define());
  // Only a piece with a skill sets off combos.
  decks.Player->AllCards[2]->Override_Skill(SkillOf{.UqId = "p12", .Id = "HL_S1", .Exec = "8F"}.Define(),
                                            NullSkillDef::Instance());
  // Follows the overrides, so that the hands are dealt from finished cards.
  for (const auto& side : {decks.Player, decks.Opponent}) side->InitializeBackStage();
  TestBattle battle(decks);
  const Location place = battle.Board().PuttableCells(Black).front();
  battle.Put("card_p11", place);
  // The other side passes, so it is BLACK's turn again and the piece can become the end of a line.
  battle.Pass();

  // One whose line ends at the piece.
  battle.Board().GetCellByLocation({place.Col - 1, place.Row}).SetRegion(White);
  // Two columns further left: the cell between was just given to WHITE and is now enclosed by this
  // piece and p11.
  battle.Put("card_p12", Location{place.Col - 2, place.Row});
  EXPECT_FALSE(battle.Board().GetCellByLocation(place).HasCard());
  EXPECT_NE(battle.Player().BackStage.GetCardByUqId("p11"), nullptr);
}

// --- choices for hand cards

TEST(RedrawTargetRegistry, ChoicesAreCompletedFromTheLastSlotOn) {
  // Without a choice the slots are filled from the back: with slot 2 empty, two cards are 3 and 1,
  // listed in ascending order. Slots chosen twice count once, and more choices than the count are
  // cut down. If there are fewer cards than asked for, the result is simply shorter.
  const struct {
    int count;
    std::vector<int> chosen;
    HandSlots slots;
    std::vector<int> result;
  } rows[] = {
      {2, {}, {true, true, false, true}, {1, 3}}, {2, {3, 0}, {true, true, true, true}, {0, 3}},
      {1, {0, 2}, {true, true, true, true}, {2}}, {2, {1, 1, 0, 3}, {true, true, true, true}, {0, 1}},
      {4, {}, {false, true, false, false}, {1}},
  };
  for (const auto& row : rows) {
    RedrawTargetRegistry registry;
    // The number of cards must be known before a choice is set, since the choice is completed or
    // cut to that number.
    registry.RegisterRedrawTarget("X", row.count);
    registry.SetRedrawTarget("X", row.chosen);
    EXPECT_EQ(*registry.FinalizeRedrawTarget("X", row.slots), row.result);
  }
  RedrawTargetRegistry registry;
  // An unregistered uqid gives no list at all, which is different from an empty one.
  EXPECT_EQ(registry.FinalizeRedrawTarget("X", {}), nullptr);
  EXPECT_EQ(registry.AutoRegisterRedrawTarget(*SkillOf().Define(), {true, true, true, true}), nullptr);
  // This skill redraws, unlike the plain one above, and takes the last occupied slot by itself.
  // The hand has only two cards here.
  EXPECT_EQ(*registry.AutoRegisterRedrawTarget(*SkillOf{.Id = "RDDMG_S1"}.Define(), {true, true}), std::vector{1});
  EXPECT_THROW(registry.SetRedrawTarget("X", 4, true), std::out_of_range);
}

TEST(TwinSkillSelection, HalvesAreChosenOrTakeTurns) {
  // Works for both models, as they have the same children. Assigning through the base class leaves
  // these members alone, so they are set afterwards.
  auto fill = [](auto twin, std::string_view id) {
    static_cast<ISkillDef&>(*twin) = *SkillOf{.Id = std::string(id)}.Define();
    twin->TwinChild_First = SkillOf{.Id = "DMG_S1"}.Define();
    twin->TwinChild_Second = SkillOf{.Id = "HL_S1"}.Define();
    return twin;
  };
  const auto twin = fill(std::make_shared<TwinSkillModel>(), "TWN_S1");
  Action action;
  TwinSkillSelectionRegistry& registry = action.Registries().TwinSkillSelectionRegistry;
  auto current = [&] { return ToSelectedTwinChild(twin, *action.Visitor)->Id; };
  EXPECT_EQ(current(), "DMG_S1");
  // The first call only records the first half, which had been the unspoken default; it takes a
  // second call to switch to the other.
  registry.RegisterTheOtherTwinChild(*twin);  // nothing was chosen
  EXPECT_EQ(current(), "DMG_S1");
  // Taken between the two calls, so it shows that a trial does not see later choices.
  const RegistryFacade trial = action.Registries().Clone();
  registry.RegisterTheOtherTwinChild(*twin);
  EXPECT_EQ(current(), "HL_S1");
  EXPECT_FALSE(trial.TwinSkillSelectionRegistry.IsSelectedTwinSecond(*twin));
  registry.RegisterSelectedTwinChild("X", "");
  EXPECT_EQ(registry.GetCurrentTwinChild("X"), "");
  // Index 1 means the second half. A card without halves still gives its uqid, with an empty
  // choice.
  EXPECT_EQ(registry.SelectChild(*MakeCard("X", twin), 1), (std::pair<std::string, std::string>{"X", "HL_S1"}));
  EXPECT_EQ(registry.SelectChild(*MakeCard("Y"), 1), (std::pair<std::string, std::string>{"Y", ""}));

  const auto alterna = fill(std::make_shared<AlternaSkillModel>(), "ALT_S1");
  alterna->AlternaviveType = AlternaviveType::TURN;
  std::string halves;
  // Notes the first letter of the chosen half's id, D for DMG_S1 and H for HL_S1. The halves
  // change every two turns, which gives each side one turn with each of them.
  for (int turn = 1; turn <= 6; ++turn) halves += ToExpectedAlternTurnSkillChild(alterna, turn)->Id[0];
  EXPECT_EQ(halves, "DDHHDD");
  // Here the turn decides and not a selection, so the definition comes back as it is.
  EXPECT_EQ(ToSelectedTwinChild(alterna, *action.Visitor), alterna);
}

}  // namespace
}  // namespace game
