// Plays each skill of the card master in the same small battles, and holds what happens against what its text says:
// what it does, when, how long, to which damage, and what it needs.
#include <gtest/gtest.h>

#include <algorithm>
#include <map>
#include <set>
#include <utility>

#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "game/battle/board/battle_model.h"
#include "game/battle/board/turn_state_machine.h"
#include "game/battle/skills/skill.h"
#include "game/battle/skills/skill_factory.h"
#include "game/definitions/cards/card.h"
#include "game/definitions/skills/skill_description.h"
#include "game/definitions/skills/skill_extension.h"
#include "game/definitions/skills/skill_param.h"
#include "tests/support/scripted_battle.h"
#include "tools/folders.h"

namespace game {
namespace {

constexpr std::string_view PLAIN = "", DAY_AND_NIGHT = "HS_A1", TIME_BOMB = "DMG_S2";
constexpr int ATTACK = 200, WHITE_MANA = 3;  // of each card, and of the player

// A sample card, so that all are equally strong, with this skill of our own master.
BattleCardPtr CardWith(std::string_view skill, const std::string& uqId) {
  const auto none = NullSkillDef::Instance();
  static const BattleCardPtr plain = [&none] {
    const BattleCardPtr sample = SampleMaster().Card("c01");
    sample->ATK = ATTACK;
    sample->Override_Skill(none, none);
    return sample;
  }();
  const BattleCardPtr card = plain->Clone();
  card->UqId = uqId;
  if (skill.empty()) return card;
  for (const CardDTO* row : OwnMaster().Registries().Cards.GetReferenceCardDTOs(2)) {
    if (row->SkillId != skill && row->ComboSkillId != skill) continue;
    const BattleCardPtr own = OwnMaster().Card(row->Id, uqId);
    card->Override_Skill(row->SkillId == skill ? own->Skill_Primary : own->Skill_Secondary, none);
    card->Tribe = own->Tribe;
    break;
  }
  return card;
}

std::set<std::string> AllSkills() {
  const MasterRows rows = ReadMasterTables(SourcePath("content/master"));
  std::set<std::string> ids;
  for (const CardDTO& card : rows.Cards) ids.insert({card.SkillId, card.ComboSkillId});
  ids.erase("");
  return ids;
}

// What a battle with the skill brings that the same battle without it does not, move by move.
struct Course {
  struct Moment {
    int Player = 0, Opponent = 0;  // HP
    bool IsAtWork = false;         // the skill still lives
    friend bool operator==(const Moment&, const Moment&) = default;
  };
  std::vector<Moment> Moments;
  bool WorksInHand = false;
};

// Nobody has had the time to curse it.
std::string Newest(TestBattle& battle) {
  const Region side = battle.Game.CurrentRegion();
  const BattleCardList hand = battle.Game.GetBackStage(side).Entries(battle.Game.Model().SkillActivityRegistry, side);
  return (*std::ranges::max_element(hand, {}, &ICard::Id))->Id;
}

// Who else has a skill.
struct Others {
  std::string_view InHand = PLAIN;  // a card of the player that stays there
  std::string_view Opponent = PLAIN;
};

class Trial {
 public:
  // "*" is the player's card with the skill, "!" the opponent's, "-" a pass.
  explicit Trial(std::string script, const Others& others = {})
      : script_(std::move(script)), others_(others), plain_(Play(PLAIN)) {}

  Course With(std::string_view skill) const {
    Course course = Play(skill);
    for (std::size_t i = 0; i < course.Moments.size(); ++i) {
      course.Moments[i].Player -= plain_.Moments[i].Player;
      course.Moments[i].Opponent -= plain_.Moments[i].Opponent;
    }
    return course;
  }

 private:
  Course Play(std::string_view skill) const {
    const auto deck = [](std::string_view second, std::string_view third, const std::string& side) {
      BattleCardList cards;
      for (int i = 1; i <= 16; ++i) {
        cards.push_back(CardWith(i == 2 ? second : i == 3 ? third : PLAIN, side + NumberText(i, 2)));
        cards.back()->Id = cards.back()->UqId;
        if (i == 2) --cards.back()->ATK;  // nobody locks up the weakest
      }
      auto result = std::make_shared<BattleDeck>(1, "", std::move(cards));
      result->Leader = result->AllCards.front();
      result->InitializeBackStage();
      return result;
    };
    TestBattle battle(TestBattle::Decks{deck(skill, others_.InHand, "p"), deck(others_.Opponent, PLAIN, "e")});
    const auto isAtWork = [&] {
      return std::ranges::any_of(battle.Game.TStateMachine().AllSkills,
                                 [](const SkillPtr& live) { return live->UqId().starts_with("p02"); });
    };
    battle.Player().CurrentHP = 3000;  // so that heals can be seen, and what helps in need
    battle.Game.Model().Registries.ManaRegistry.Resister(Region::BLACK, {ManaColor::White, nullptr}, WHITE_MANA);
    Course course;
    for (const Move& move : Moves(script_)) {
      if (move.card != "-") battle.Draw();
      if (course.Moments.empty()) course.WorksInHand = isAtWork();
      if (move.card == "-")
        battle.Pass();
      else
        battle.Put(move.card == "*" ? "p02" : move.card == "!" ? "e02" : Newest(battle), move.at);
      course.Moments.push_back({battle.Player().CurrentHP, battle.Opponent().CurrentHP, isAtWork()});
    }
    return course;
  }

  std::string script_;
  Others others_;
  Course plain_;
};

// The moves at which the skill has made a difference, from 0; the player's are even.
std::vector<int> Strikes(const Course& course) {
  std::vector<int> moves;
  Course::Moment before;
  for (int i = 0; i < std::ssize(course.Moments); ++i) {
    const Course::Moment& now = course.Moments[i];
    if (now.Player != before.Player || now.Opponent != before.Opponent) moves.push_back(i);
    before = now;
  }
  return moves;
}

// Whether it has changed what the opponent's last move does.
bool AnswersLastMove(const Course& course) {
  const std::vector<int> moves = Strikes(course);
  return !moves.empty() && moves.back() == std::ssize(course.Moments) - 1;
}

bool HurtsInBothTurns(const Course& course) {
  std::set<int> sides;
  for (int i = 1, before = course.Moments[0].Opponent; i < std::ssize(course.Moments); ++i) {
    if (std::exchange(before, course.Moments[i].Opponent) > course.Moments[i].Opponent) sides.insert(i % 2);
  }
  return sides.size() == 2;
}

bool SaysOneOf(std::string_view text, std::initializer_list<std::string_view> words) {
  return std::ranges::any_of(words, [&](std::string_view word) { return Contains(text, word); });
}

std::string TextOf(const ISkillDef& skill) {
  const SkillBadgeRegistry noBadges;
  return SkillDescription(noBadges).GenerateCompText(SkillDescriptionInfo::Create(skill, noBadges));
}

TEST(SkillTexts, TellWhatIsPlayed) {
  const Trial untouched("*@21 x@13 x@24 x x x x", {.InHand = DAY_AND_NIGHT}), spared("x@21 x@13 *@34 x@31"),
      flipped("x@21 x@13 *@34 x@45"), bombed("*@21 - - !@13 - - - -", {.Opponent = TIME_BOMB});
  for (const std::string& id : AllSkills()) {
    const BattleCardPtr card = CardWith(id, "u01");
    const ISkillDef& skill = *card->Skill_Primary;
    const std::string text = TextOf(skill);
    SCOPED_TRACE(id + " " + text);
    EXPECT_NO_THROW(SkillFactory::Create(card->Skill_Primary)) << "a battle goes on without it";

    for (const JsonMember& value : skill.Param["param"].Members()) {
      const std::string_view amount = value.value.Value();
      const bool isSaid = amount == "1" || !TryReadNumber<double>(amount) || Contains(text, amount);
      EXPECT_TRUE(isSaid) << "hides " << value.Key();
    }
    if (!skill.IsPrimary) continue;

    const Course course = untouched.With(id);
    const auto& moments = course.Moments;
    const std::vector<int> strikes = Strikes(course);
    const auto own = std::ranges::count_if(strikes, [](int move) { return move % 2 == 0; });
    EXPECT_EQ(course.WorksInHand, text.starts_with("手駒にある間、"));
    EXPECT_EQ(skill.IsTrap, text.starts_with("罠："));
    if (!skill.IsTrap) {
      EXPECT_EQ(moments[3].IsAtWork, SaysOneOf(text, {"盤面で表になって", "ひっくり返されると"})) << "lasts";
      EXPECT_EQ(moments[0].IsAtWork && !moments[1].IsAtWork, Contains(text, "次のターン、")) << "lasts a turn";
    }
    EXPECT_TRUE(own < 2 || SaysOneOf(text, {"毎ターン", "ターンごと", "駒を置くと"})) << "strikes again and again";
    EXPECT_TRUE(strikes.size() != 1 || !Contains(text, "毎ターン")) << "strikes once";
    EXPECT_EQ(HurtsInBothTurns(course), Contains(text, "どちらのターンにも"));
    const int turns = SkillParamParser::Parse("clock.turn", skill.Param, 0);
    EXPECT_TRUE(strikes.empty() || !Contains(text, "ターンの間") || strikes.back() / 2 + 1 == turns);
    EXPECT_TRUE(!Contains(text, "ターン後") || strikes == std::vector{2 * turns});

    const bool answersFlip = AnswersLastMove(flipped.With(id)), answersRest = AnswersLastMove(spared.With(id));
    EXPECT_TRUE(!answersFlip || answersRest || Contains(text, "ひっくり返されると")) << "answers its flip alone";
    EXPECT_TRUE(!answersRest || answersFlip || Contains(text, "盤面で表になっている間、")) << "ends with its flip";
    EXPECT_TRUE(!(answersFlip || answersRest) || AnswersLastMove(bombed.With(id)) || Contains(text, "攻撃"))
        << "answers attacks alone";
  }
}

// A skill that does nothing by itself names the one that it needs in the hand.
TEST(SkillTexts, NameWhatTheyNeed) {
  const std::string script = "x@21 x@13 *@34";
  const Trial alone(script);
  std::vector<std::string> idle, auras;
  for (const std::string& id : AllSkills()) {
    if (CardWith(id, "u01")->Skill_Primary->IsAura)
      auras.push_back(id);
    else if (Strikes(alone.With(id)).empty())
      idle.push_back(id);
  }
  for (const std::string& aura : auras) {
    const Trial helped(script, {.InHand = aura});
    const std::string name = "「" + CardWith(aura, "u01")->Skill_Primary->Name + "」";
    for (const std::string& id : idle) {
      const std::string text = TextOf(*CardWith(id, "u01")->Skill_Primary);
      EXPECT_TRUE(Strikes(helped.With(id)).empty() || Contains(text, name)) << id << " " << text << " needs " << name;
    }
  }
}

// One that keeps some kinds of damage from its side names them; else it does so with all.
TEST(SkillTexts, NameTheDamageThatTheyLessen) {
  const auto lessened = [](const Course& course) {
    return course.Moments.back().Player - course.Moments.front().Player;
  };
  const Trial untouched("*@21 - -"), attacked("*@21 !@13 -");
  const std::pair<std::string_view, std::string_view> Kinds[] = {
      {"特殊ダメージ", "DMG_S1"}, {"雷撃", "TB_S1"}, {"火炎", "FB_S1"},  {"波動", "WAV_S1"},
      {"吸収", "DR_S1"},          {"毒", "PS_S1"},   {"呪い", "CRS_S2"},
  };
  std::vector<std::pair<std::string_view, Trial>> others;
  for (const auto& [kind, skill] : Kinds) others.emplace_back(kind, Trial("*@21 !@13 -", {.Opponent = skill}));

  for (const std::string& id : AllSkills()) {
    const Course course = attacked.With(id);
    if (!course.Moments[0].IsAtWork) continue;
    const int attack = lessened(course);
    std::map<std::string_view, bool> isLessened{{"攻撃", attack != lessened(untouched.With(id))}};
    for (const auto& [kind, scene] : others) isLessened[kind] = lessened(scene.With(id)) != attack;
    const auto count = std::ranges::count(isLessened, true, &std::pair<const std::string_view, bool>::second);
    if (count == 0 || count == std::ssize(isLessened)) continue;

    const std::string text = TextOf(*CardWith(id, "u01")->Skill_Primary), sentence = text.substr(0, text.find("。"));
    const std::string clause = sentence.substr(sentence.rfind("、") + 1);  // npos + 1 is 0
    for (const auto& [kind, is] : isLessened)
      EXPECT_EQ(is, Contains(clause, kind) != Contains(clause, "以外")) << id << " " << text << ": " << kind;
  }
}

TEST(SkillTexts, TellHowManyManaAreUsed) {
  constexpr std::string_view ID = "CMANAHL_S1";
  const JsonNode param = CardWith(ID, "u01")->Skill_Primary->Param;
  const int most = SkillParamParser::Parse("amount", param, 0), heal = SkillParamParser::Parse("absl", param, 0);
  ASSERT_LT(most, WHITE_MANA);
  EXPECT_EQ(Trial("*@21", {.InHand = "MANA_S1"}).With(ID).Moments[0].Player, most * heal);
}

// Beside each case stands one that the text leaves out.
TEST(SkillTexts, DrawTheLine) {
  const struct {
    const char* moves;
    int player, opponent;
  } cases[] = {
      {"x@21 HL_T1@13 x@24", 7700, 7490},       // 7400, and 30 % of 300
      {"x@21 HL_T1@13 AV_S1@24", 7700, 7400},   // a trap like any other
      {"c76@21 x@11 DMG_S1@01", 8000, 6700},    // 7790 and 300: her trap has fired, and lets her combo go
      {"c76@21 x@11 x@01", 7790, 7400},         // nobody's skill calls it
      {"UND_S1@21 HL_S4@13 x@24", 7700, 7310},  // the heal that answers the attack hurts, too
      {"UND_S1@21 x@13 PS_S1@24", 7700, 7250},  // poison does not heal
      {"DMG_SC1@21 x@11 x@12 VNS_S1@13 DMG_S4@01", 7340, 7100},  // 300 and 350 are one blow of 650
      {"x@21 x@11 x@12 VNS_S1@13 DMG_S4@01", 7340, 6750},
      {"x@21 CTR_T1@13 AV_S1@24 REP_S1 x", 7310, 7100},  // the disarmed trap is back
      {"x@21 CTR_T1@13 AV_S1@24 x x", 7400, 7100},
      {"WDG_S1 - CWDG_S1", 8000, 6800},  // 200 of the wedges twice, and 400 for both
      {"CWDG_S1", 8000, 7500},           // 200 without any
      {"DF_S1@21", 8000, 7500},          // of its side's four pieces there, one has a character
  };
  for (const auto& [moves, player, opponent] : cases) {
    ScriptedBattle battle(moves, OwnMaster());
    battle.Play();
    EXPECT_EQ(battle.Player().CurrentHP, player) << moves;
    EXPECT_EQ(battle.Opponent().CurrentHP, opponent) << moves;
  }
}

TEST(SkillTexts, NameWhomTheyTeach) {
  for (const std::string& id : AllSkills()) {
    const BattleCardPtr card = CardWith(id, "u01");
    const ExtentionInfo lesson = SkillExtendUtils::GetExtentionInfo(*card->Skill_Primary);
    if (!lesson.IsAvarable) continue;
    const std::string text = TextOf(*card->Skill_Primary);
    EXPECT_EQ(lesson.Tribe, Contains(text, "竜属性") ? Tribe::DRAGON : Tribe::ALL) << text;
  }
}

TEST(SkillTexts, AreFoundByTheWordsOfTheFilter) {
  const struct {
    std::string_view entry, found, passedOver;
  } cases[] = {{"特殊ダメージ", "DMG_S1", "VNS_S1"}, {"毒", "PS_S1", "DSCL_S1"},
               {"呪い", "SFT_S1", "BB_S1"},          {"ダメージ軽減", "BB_S1", "CTR_S1"},
               {"マス変化", "FW_S1", "WDG_S1"},      {"カウンター", "CTR_S1", "PEN_S1"}};
  const MasterRows rows = ReadMasterTables(SourcePath("content/master"));
  for (const auto& [entry, found, passedOver] : cases) {
    const auto row = std::ranges::find(rows.SkillSearch, entry, &SkillSearchDTO::Name);
    ASSERT_NE(row, rows.SkillSearch.end()) << entry;
    const auto finds = [&](std::string_view id) {
      return Contains(CardWith(id, "u01")->Skill_Primary->Description, row->Keyword);
    };
    EXPECT_TRUE(finds(found)) << entry << " " << found;
    EXPECT_FALSE(finds(passedOver)) << entry << " " << passedOver;
  }
}

}  // namespace
}  // namespace game
