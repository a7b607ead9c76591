/*
 * Checks the rules of decks, from a single deck and its cards up to the store that holds the decks
 * of several kinds. Decks are built from JSON that names cards by unique id, and the cards
 * themselves live in the box of the fixture, so a change to a box card shows in the decks that
 * hold it. Many expectations rest on the order and cost of that box: ten gods, then ten demons,
 * each of cost 5, so that a full deck of 16 costs 80. The last tests edit the master rows and ask
 * which skills can't work in a given deck.
 */
#include <algorithm>

#include "engine/base/number_text.h"
#include "game/models/decks/deck_assist.h"
#include "game/models/decks/deck_store.h"
#include "game/models/decks/deck_types.h"
#include "game/models/decks/deck_validation.h"
#include "game/models/decks/mode_rules.h"
#include "tests/game/models/collection.h"

namespace game {
namespace {

using Reasons = std::vector<IncompleteDeckReason>;

// Twenty cards of cost 5: g0 to g9 are gods, d0 to d9 demons.
struct Decks : Collection {
  Decks() {
    // The order matters: gods take the places 0 to 9 and demons 10 to 19, which is what `first`
    // counts from.
    for (int i = 0; i < 10; ++i) box.AddNewCard(HandMadeCard("g" + NumberText(i), Tribe::GOD));
    for (int i = 0; i < 10; ++i) box.AddNewCard(HandMadeCard("d" + NumberText(i), Tribe::DEMON));
  }

  // With so many cards of the box, from its place `first` on.
  JsonNode DeckNode(int no, int count = 16, int first = 0) const {
    // There are 16 slots in any case, with null behind the last card. `first` and `count` together
    // must not exceed the size of the box, since the index is not checked.
    JsonNode slots = JsonNode::Array();
    for (int i = 0; i < 16; ++i) {
      slots.Add(i < count ? JsonNode::Object({{"ownership", "own"},
                                              {"card_uqid", box.Cards()[static_cast<size_t>(first + i)]->UqId}})
                          : JsonNode::Null());
    }
    return JsonNode::Object({{"deck_no", no}, {"deck_card", slots}});
  }
  JsonNode KindNode(std::string_view rule) const {
    // Deck 1 is full, with g0 to g9 and d0 to d5, and deck 2 is empty.
    return Json(rule).Set("list", JsonNode::Array({DeckNode(1), DeckNode(2, 0)}));
  }
  CardDeck Deck(std::string_view rule, int count = 16, int first = 0) const {
    // Each deck gets a kind info of its own, so a test can change the rule of one deck without
    // touching another. The deck is also given the address of the fixture's box.
    return std::make_shared<CardDeckModel>(std::make_shared<DeckKindInfoModel>(DeckKind::NORMAL, Json(rule)),
                                           DeckNode(1, count, first), &box);
  }

  CardBoxModel box;
};

TEST_F(Decks, NameEveryRuleThatTheyBreak) {
  using enum IncompleteDeckReason;
  box.Item("g1")->Rarity = box.Item("g2")->Rarity = Rarity::RATE_9;
  for (const char* id : {"g3", "g4"}) {
    // The skill comes from a newly made master card, because hand-made cards share
    // NullSkillDef::Instance() and the aura flag must be set on g3 and g4 alone.
    box.Item(id)->Skill_Secondary = FromMaster("c01", id)->Skill_Secondary;
    box.Item(id)->Skill_Secondary->IsAura = true;
  }
  ModeRules::SetRequiredSeasonCards(SeasonCardIds(Json(R"({"doubles_season_cardid":["d9"]})")));
  // The deck is g0 to g9 and d0 to d5, led by g0. The first rule is met to the limit: cost 80, two
  // auras, the leader-only card in front, and one of the two required cards is enough. Below it,
  // g1 breaks the leader rule because it stands second, and the two cards of RATE_9 exceed one.
  // With ikusa_rule the cost of 80 against 1 is not reported, only the season card d9 that the
  // deck lacks.
  const std::pair<const char*, Reasons> cases[] = {
      {R"({"deck_cost":80, "leader_only_card_id":["g0"], "aura_limit_count":2, "required_card_id":["x","d5"]})", {}},
      {R"({"deck_cost":79})", {COST_OVER}},
      {R"({"royal_battle_ban_card_id":["d0"], "need_deck_type_control":true})", {BAN_CARD_ID, DECK_TYPE}},
      {R"({"leader_only_card_id":["g1"], "aura_limit_count":1})", {LEADE_ONLY, AURA_LIMIT}},
      {R"({"card_rarity_rule":[{"rarity":["rate_9"],"cost_max":999,"deck_limit_count":1}]})", {RARITY_RULE}},
      {R"({"required_card_id":["d9"]})", {REQUIRED}},
      {R"({"ikusa_rule":true, "deck_cost":1, "card_rarity_rule":[{"rarity":["rate_9"],"cost_max":999}]})",
       {SEASON_CARD_EMPTY}},
  };
  for (const auto& [rule, reasons] : cases) EXPECT_EQ(Deck(rule)->GetIncompleteReasons(), reasons) << rule;
  EXPECT_EQ(Deck("{}", 0)->GetIncompleteReasons(), (Reasons{EMPTY, SHORT_CARD, LEADER_CARD}));
  // From place 2 on there are eight gods and eight demons, a mix that counts as the normal type,
  // which this rule does not allow.
  EXPECT_EQ(Deck(R"({"allow_deck_type_normal":false})", 16, 2)->GetIncompleteReasons(), Reasons{OTHER_TYPE});

  // g1 and g2 both cost 5, within 1 to 9, so two cards meet a limit of one. The message joins the
  // rarities of the rule with a comma.
  const CardDeck deck = Deck(
      R"({"deck_cost":79, "card_rarity_rule":[{"rarity":["rate_9","rate_9_1"],"cost_min":1,"cost_max":9,"deck_limit_count":1}]})");
  EXPECT_EQ(DeckIncompleteReasonDefinition::GetReasonsAlertMessage(*deck, deck->GetIncompleteReasons()),
            "このデッキは\n・コストオーバー\n・「コスト1-9のS,S+"
            "は1枚まで」を超過した\n状態です。\nこのままではこのイベントでは使用できませんが、このまま保存しますか？");
}

TEST_F(Decks, CountCopiesByCharacterAndPairsByCard) {
  // Three cards now share the root "g0", and g0 and g1 are already in the deck. That is just the
  // limit of two copies, so a third one is refused.
  box.Item("g1")->RootCardId = box.Item("d9")->RootCardId = "g0";
  box.Item("g1")->OriginalId = "g0";
  const CardDeck deck = Deck("{}");
  // The pairs are put into the rule after the deck was built, and the deck reads them from there
  // when it is judged.
  deck->KindInfo()->DeckRule.LimitCardPairRule = {DeckLimitCardPairs(Json(R"([["g0","d8"]])"))};
  EXPECT_TRUE(deck->IsCompletion());  // two variants of one card are no pair

  const DeckAssistModel assist;
  const auto verdict = [&](const char* before, const char* after) {
    return assist.SelectableCard(*deck, box.Item(before).get(), *box.Item(after), true);
  };
  // The first card leaves and the second comes. For d0 the new d9 would be the third copy, but for
  // g1 the number of copies stays at two.
  EXPECT_EQ(verdict("d0", "d9"), CardDisableReason::SAME_CARD_LIMIT);
  EXPECT_EQ(verdict("g1", "d9"), CardDisableReason::OK);
  // Even without g0 the pair is there, because g1 stays behind and has "g0" as its original.
  EXPECT_EQ(verdict("g0", "d8"), CardDisableReason::SAME_CARD_PAIR);
  EXPECT_EQ(verdict("g2", "g2"), CardDisableReason::OK);
  EXPECT_EQ(verdict("g2", "g3"), CardDisableReason::BUSY);
  // No card has an empty id, so nothing leaves and the full deck has no room.
  EXPECT_EQ(verdict("", "d7"), CardDisableReason::MAX_SELECTED);

  // ReplaceCard does not ask the assist, so the two swaps get in and the broken rules show up only
  // when the deck is judged.
  deck->ReplaceCard(box.Item("d0"), box.Item("d9"));
  deck->ReplaceCard(box.Item("d1"), box.Item("d8"));
  EXPECT_EQ(deck->GetIncompleteReasons(),
            (Reasons{IncompleteDeckReason::DECK_LIMIT_COUNT, IncompleteDeckReason::SAME_CARD_PAIR}));
}

TEST_F(Decks, LetInWithAWarningWhatARecommendationRefuses) {
  const CardDeck deck = Deck("{}", 15, 1);  // nine gods and six demons
  const DeckRuleModel rule(Json(R"({"ban_card_id":["d9"], "deck_type":"combination"})"));
  // With d9 the cost is 75 + 5 = 80, one above 79, and the gods stay at nine. Replacing d0 with g0
  // keeps the cost at 75 and brings the tenth god, so nothing is left to warn about.
  const DeckAssistModel assist = SpecialDeckAssistModel(79, &rule, nullptr);
  EXPECT_EQ(assist.SelectableCard(*deck, nullptr, *box.Item("d9"), true), CardDisableReason::BAN);
  EXPECT_EQ(assist.GetCardWarningReasons(*deck, nullptr, *box.Item("d9"), false),
            (std::vector{CardWarningReason::MAX_COST, CardWarningReason::BAN, CardWarningReason::DECK_TYPE}));
  EXPECT_EQ(assist.GetCardWarningReasons(*deck, box.Item("d0").get(), *box.Item("g0"), false).size(), 0);
  EXPECT_FALSE(DeckTypeSpecification::ValidateTribe(DeckType::DECK, *Deck("{}", 12, 2), nullptr,
                                                    *box.Item("d9")));  // no room for four dragons
  // With 11 cards the new one is the twelfth, and exactly four places stay free.
  EXPECT_TRUE(DeckTypeSpecification::ValidateTribe(DeckType::DECK, *Deck("{}", 11, 2), nullptr, *box.Item("d9")));
}

TEST_F(Decks, KeepTheirLeaderFirstAndFollowTheBattlesCost) {
  const CardDeck deck = Deck(R"({"deck_cost":120})", 3);
  // The new leader moves to the front and the others keep their order: g2, g0, g1. Replacing index
  // 0 therefore replaces the leader as well.
  deck->ChangeLeaderCard("g2");
  deck->ReplaceCardAtIndex(0, box.Item("d0"));
  EXPECT_EQ(UqIdsOf(deck->Cards()), (Ids{"d0", "g0", "g1"}));
  EXPECT_EQ(deck->GetLeaderCard(), box.Item("d0"));
  box.RemoveCardsByUqId({"d0", "g0"});
  EXPECT_EQ(UqIdsOf(deck->Renew(box).Cards()), Ids{"g1"});
  // The leader is gone, and no other card takes its place by itself.
  EXPECT_EQ(deck->Renew(box).GetLeaderCard(), nullptr);

  // The deck's own cost is 120. A battle may lower it to 100 but not raise it to 150, unless it
  // says so with deck_cost_over_rank; a rule without a cost leaves it as it is.
  for (const auto& [text, cost] : {std::pair{R"({"deck_cost":100})", 100},
                                   {R"({"deck_cost":150})", 120},
                                   {R"({"deck_cost_over_rank":150})", 150},
                                   {R"({"use_deck":1})", 120}}) {
    const DeckRuleModel rule(Json(text));
    const DeckBattleArea area{rule};
    EXPECT_EQ(BattleRuleDeckFactory::Create(deck, &area)->GetMaxCost(), cost) << text;
  }
}

TEST_F(Decks, OfAStoreCorrectTheirCardsOnce) {
  const JsonNode data =
      JsonNode::Object({{"deck", KindNode(R"({"deck_cost_cut":[{"card_id":"g0","cost_cut":2}]})")},
                        {"cup_deck", KindNode(R"({"element_correction":{"god_attack_coefficient":1.5}})")}});
  const MetaCard card = box.Item("g0");
  // The data has no deck of this kind, so the store starts without a target.
  DeckStore store({DeckKind::TOWER}, 1, box, data);
  EXPECT_EQ(store.TargetDeckKind(), DeckKind::UNKNOWN);
  store.ChangeContext(DeckKind::CUP);
  // Entering the same context again must not multiply twice: 1001 × 1.5 gives 1501 with the
  // fraction cut off.
  store.ChangeContext(DeckKind::CUP, true);
  store.ReplaceCard(card);
  EXPECT_EQ(std::pair(card->Cost, card->ATK), std::pair(5, 1501));
  // The clone has the cut of its own kind, 80 - 2 = 78, although the store stands at CUP, where g0
  // still costs 5.
  EXPECT_EQ(store.CloneDeckList(DeckKind::NORMAL)->DeckByNo(1)->GetCostTotal(), 78);

  // Another object with the same unique id takes the place of g0 and gets the correction that is
  // in force.
  const MetaCard grown = HandMadeCard("g0");
  store.ReplaceCard(grown);
  EXPECT_EQ(grown->ATK, 1501);
  store.ChangeContext(DeckKind::NORMAL);
  // Both stores work on the same card objects, so the plain values must be back before the next
  // store corrects them. The cost is then 5 - 2 = 3, and not cut a second time.
  store.RestorePlainValues();
  const DeckStore next({DeckKind::NORMAL}, 1, store.CardBox(), data);
  EXPECT_EQ(std::pair(grown->Cost, grown->ATK), std::pair(3, 1001));
  EXPECT_EQ(next.TargetDeckList()->DeckByNo(1)->GetLeaderCard(), grown);
}

TEST_F(Decks, OfAStoreGuardTheLastDeckAndLoseWhatIsSold) {
  // In group 2 the first deck holds d8 and d9, and the second holds d9 alone.
  const JsonNode groups = JsonNode::Array(
      {JsonNode::Object({{"group_no", 1}, {"deck", JsonNode::Array({DeckNode(1, 0)})}}),
       JsonNode::Object({{"group_no", 2}, {"deck", JsonNode::Array({DeckNode(1, 2, 18), DeckNode(2, 1, 19)})}})});
  const JsonNode data = JsonNode::Object(
      {{"deck", KindNode(R"({"deck_cost":80})")}, {"royal_battle_deck", JsonNode::Object({{"list", groups}})}});
  DeckStore store({}, 3, box, data);
  EXPECT_EQ(store.TargetRoyalDeckGroupNo(), 1);
  // d9 is also in the first deck of the group, but not as its leader, so the second deck is named.
  EXPECT_EQ(store.FirstDeckNameContainingLeader(*box.Item("d9")), "ロイヤル専用デッキのデッキ02");
  const CardDeckListModel& group = *store.RoyalBattleDeckGroups()[1];
  // The group is judged together: this deck has one card, yet d9 stands in both decks and that is
  // reported too.
  EXPECT_EQ(DeckIncompletionService::Reasons(*group.DeckByNo(2), group),
            (Reasons{IncompleteDeckReason::SHORT_CARD, IncompleteDeckReason::DECK_LIMIT_COUNT}));

  const MetaCards& cards = box.Cards();
  // Of 20 cards, four can go and leave the 16 that a deck needs; with five gone only 15 are left.
  EXPECT_TRUE(store.IsCreatableNormalDeck({cards.begin(), cards.begin() + 4}));
  EXPECT_FALSE(store.IsCreatableNormalDeck({cards.begin(), cards.begin() + 5}));
  // Now 16 cards would be left again, but fifteen of cost 5 and one of 6 make 81, above the limit
  // of 80.
  store.AddNewCards({HandMadeCard("dear", Tribe::GOD, 6)});
  EXPECT_FALSE(store.IsCreatableNormalDeck({cards.begin(), cards.begin() + 5}));

  store.RemoveCardByUqIds({"g0", "d9"});
  EXPECT_FALSE(store.ContainsCardInDeck("d9") || store.CardBox().CardExists("g0"));
  // The normal deck lost g0 and the second deck of the group lost d9, and neither gets a new
  // leader.
  EXPECT_EQ(UqIdsOf(store.AllLeaderCards()), Ids{"d8"});
  // The data still names the removed cards, and a store does not start from a deck whose cards the
  // box lacks.
  EXPECT_THROW(DeckStore({}, 1, store.CardBox(), data), MissingDeckCardError);
}

TEST_F(Decks, KeepTheirOwnRuleWhereThatOfTheSeasonIsBroken) {
  const struct {
    const char* season;
    int cost;
  } cases[] = {{R"({"ikusa_rule_id":"x","deck_cost":150,"deck_regulation":"150"})", 150},
               {R"({"ikusa_rule_id":"x","deck_cost":150,"deck_regulation":""})", 200},
               {R"({"ikusa_rule_id":"x","deck_cost":0,"deck_regulation":"150"})", 200},
               {R"({"deck_cost":150,"deck_regulation":"150"})", 200}};
  for (const auto& [season, cost] : cases) {
    const JsonNode data =
        JsonNode::Object({{"deck", KindNode("{}")},
                          {"class_match_deck", KindNode(R"({"deck_cost":200})").Set("ikusa_rule_info", Json(season))}});
    const DeckStore store({DeckKind::NORMAL}, 1, box, data);
    EXPECT_EQ(store.GetDeckKindInfo(DeckKind::CLASS_MATCH)->DeckRule.DeckCost, cost) << season;
  }
}

TEST_F(Decks, TakeTheirPairsFromThePeriodInForce) {
  // At 10 the period is already in force, and at 20 it is over. The colosseum borrows the pairs by
  // type and does not keep them: the same kind info gives one pair, then none.
  RoyalBattleSetting::Register(
      Json(R"([{"from_time":10,"to_time":20,"deck_limit_card":{"card_id_pair":[["a","b"]]}}])"), 10);
  const DeckKindInfoModel colosseum(DeckKind::COLOSSEUM_A,
                                    Json(R"({"colosseum_id":"x","deck_limit_card_type":"royal_battle"})"));
  EXPECT_EQ(DeckLimitCardService::Default().CardPairs(colosseum).CardIdPairs.size(), 1);
  ModeRules::Update(20);
  EXPECT_EQ(DeckLimitCardService::Default().CardPairs(colosseum).CardIdPairs.size(), 0);
}

struct UninvokableSkills : Collection {
  // Rewrites the group of the skill and publishes the rows again, which also changes other skills
  // of that group. The skill and its group must exist, since the results of the searches are not
  // checked.
  void Require(const std::string& skillId, const std::string& start, const std::string& condition,
               const std::string& parameters) {
    const auto skill = std::ranges::find(rows.Skills, skillId, &SkillDTO::ID);
    SkillGroupDTO& group = *std::ranges::find(rows.SkillGroups, skill->GroupId, &SkillGroupDTO::GroupId);
    group.CondSt = start;
    group.Cond = condition;
    group.Const = parameters;
    UpdateMasters(masters, rows);
  }
  MetaCard With(const std::string& skillId) const {
    return FromMaster(std::ranges::find(rows.Cards, skillId, &CardDTO::SkillId)->Id, "with");
  }
};

TEST_F(UninvokableSkills, AreJudgedByTheCardsAlone) {
  const std::string twoGods =
      R"({"target_cond":"SELF","range_cond":"DECK","tribe_cond":"GOD","piece":2,"compare":">="})";
  const std::string threeGods =
      R"({"target_cond":"SELF","range_cond":"DECK","tribe_cond":"GOD","piece":3,"compare":">="})";
  // The deck has two cards, both gods, so a condition for two holds and one for three fails. What
  // depends on the board or the enemy can't be judged from the deck and is not reported, while an
  // unknown condition is. Conditions about the leader hold in front and fail behind; joined with
  // "|" one side is enough, with "&" both are needed.
  const struct {
    std::string start, condition, parameters;
    bool failsAsLeader, failsBehind;
  } cases[] = {
      {"", "TribeCount", twoGods, false, false},
      {"", "TribeCount", threeGods, true, true},
      {"", "TribeCount", R"({"target_cond":"SELF","range_cond":"BOARD","piece":9,"compare":">="})", false, false},
      {"", "TribeCount", R"({"target_cond":"ENEMY","range_cond":"DECK","piece":9,"compare":">="})", false, false},
      {"", "DeckLink", R"({"target_cond":"SELF","tribe_mix":"GOD_DEMON","piece":1,"compare":">="})", true, true},
      {"", "DeckSkillLink", R"({"target":"SELF","skill":"mana"})", true, true},
      {"", "LeaderSkill", R"({"target":"SELF","skill":"POISON"})", true, true},
      {"", "LeaderSkill", R"({"target":"ENEMY","skill":"POISON"})", false, false},
      {"", "IsLeader", "", false, true},
      {"", "IsLeaderThenAlwaysSuccess", "", false, true},
      {"IsLeader", "DefaultCondition", "", false, true},
      {"", "IsLeader&TribeCount", twoGods, false, true},
      {"", "IsLeader|TribeCount", threeGods, false, true},
      {"", "BothTurn|TribeCount", threeGods, true, true},
      {"", "OpponentTurn&FlippedSelf", "", false, false},
      {"", "OfANewerProgram", "", true, true},
  };
  for (const auto& c : cases) {
    Require("HL_S1", c.start, c.condition, c.parameters);
    // Made anew in each round and after Require, so that the skills are built from the condition
    // of this case.
    const MetaCard healer = FromMaster("c02", "healer"), other = FromMaster("c01", "other");  // both are gods
    EXPECT_EQ(SkillUnInvokableDeckService::FlagMap({healer, other}), (std::vector{c.failsAsLeader, false}))
        << c.condition << c.parameters;
    EXPECT_EQ(SkillUnInvokableDeckService::FlagMap({other, healer}), (std::vector{false, c.failsBehind}))
        << c.condition << c.parameters;
    EXPECT_EQ(healer->Skill_Primary->Region, Region::UNKNOWN);
  }
}

TEST_F(UninvokableSkills, ReachHalvesAndLaterForms) {
  using namespace UnInvokableFlag;
  for (const char* skillId : {"DMG_S1", "DMG_SC1"})
    Require(skillId, "", "DeckSkillLink", R"({"target":"SELF","skill":"mana"})");
  const MetaCard twin = With("TWN_S1"), changeling = With("HL_S3");  // which turns into c09
  EXPECT_EQ(SkillUnInvokableDeckService::Flag({FromMaster("c09", "p")}, 0), Skill_1st | Combo_1st);
  // The skills of c09, which fail as the first halves on c09 itself, are reported as the second
  // ones for a card that turns into it. Combo_1st is masked out, so the test says nothing about
  // it.
  EXPECT_EQ(SkillUnInvokableDeckService::Flag({changeling}, 0) & ~Combo_1st, Skill_2nd | Combo_2nd);
  EXPECT_EQ(changeling->NextMetamorphosisCard()->Id, "c09");
  EXPECT_EQ(
      SkillUnInvokableDeckService::SkillWarnings(SkillUnInvokableDeckService::Flag({twin}, 0), *twin->Skill_Primary, 0),
      (SkillUnInvokableDeckService::Warnings{true, false, true}));
}

}  // namespace
}  // namespace game
