// Plays each skill of the card master in the same small battles, and holds what happens against what its text says:
// what it does, when, and how long.
#include <gtest/gtest.h>

#include <algorithm>
#include <set>

#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "game/battle/board/battle_model.h"
#include "game/battle/board/turn_state_machine.h"
#include "game/battle/skills/skill.h"
#include "game/definitions/cards/card.h"
#include "game/definitions/skills/skill_description.h"
#include "game/definitions/skills/skill_param.h"
#include "tests/support/scripted_battle.h"
#include "tools/folders.h"

namespace game {
namespace {

constexpr std::string_view PLAIN = "", DAY_AND_NIGHT = "HS_A1", TIME_BOMB = "DMG_S2";
constexpr int WHITE_MANA = 3;  // of the player

// A sample card, so that all are equally strong, with this skill of our own master.
BattleCardPtr CardWith(std::string_view skill, const std::string& uqId) {
  static const ContentMaster master(SourcePath("content/master"));
  const BattleCardPtr card = SampleMaster().Card("c01", uqId);
  const auto none = NullSkillDef::Instance();
  card->Override_Skill(none, none);
  for (const CardDTO* row : master.Registries().Cards.GetReferenceCardDTOs(2)) {
    if (skill.empty() || (row->SkillId != skill && row->ComboSkillId != skill)) continue;
    const BattleCardPtr own = master.Card(row->Id, uqId);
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

class Scene {
 public:
  // The player's first card has the skill. "-" is a pass, "!" the opponent's time bomb.
  explicit Scene(std::string script) : script_(std::move(script)), plain_(Play(PLAIN)) {}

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
      }
      auto result = std::make_shared<BattleDeck>(1, "", std::move(cards));
      result->Leader = result->AllCards.front();
      result->InitializeBackStage();
      return result;
    };
    TestBattle battle(TestBattle::Decks{deck(skill, DAY_AND_NIGHT, "p"), deck(TIME_BOMB, PLAIN, "e")});
    const auto isAtWork = [&] {
      return std::ranges::any_of(battle.Game.TStateMachine().AllSkills,
                                 [](const SkillPtr& live) { return live->UqId().starts_with("p02"); });
    };
    battle.Player().CurrentHP = 6000;  // so that heals can be seen
    battle.Game.Model().Registries.ManaRegistry.Resister(Region::BLACK, {ManaColor::White, nullptr}, WHITE_MANA);
    Course course;
    for (const Move& move : Moves(script_)) {
      battle.Draw();
      if (course.Moments.empty()) course.WorksInHand = isAtWork();
      if (move.card == "-")
        battle.Pass();
      else
        battle.Put(course.Moments.empty() ? "p02" : move.card == "!" ? "e02" : Newest(battle), move.at);
      course.Moments.push_back({battle.Player().CurrentHP, battle.Opponent().CurrentHP, isAtWork()});
    }
    return course;
  }

  std::string script_;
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

bool SaysOneOf(std::string_view text, std::initializer_list<std::string_view> words) {
  return std::ranges::any_of(words, [&](std::string_view word) { return Contains(text, word); });
}

TEST(SkillTexts, TellWhatIsPlayed) {
  const Scene untouched("x@21 x@13 x@24 x x x x"), attacked("x@21 x@13"), flipped("x@21 x@13 - x@20"),
      bombed("x@21 - - !@13 - - - -");
  const SkillBadgeRegistry noBadges;
  for (const std::string& id : AllSkills()) {
    const BattleCardPtr card = CardWith(id, "u01");
    const ISkillDef& skill = *card->Skill_Primary;
    const std::string text = SkillDescription(noBadges).GenerateCompText(SkillDescriptionInfo::Create(skill, noBadges));
    SCOPED_TRACE(id + " " + text);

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
    const int turns = SkillParamParser::Parse("clock.turn", skill.Param, 0);
    EXPECT_TRUE(strikes.empty() || !Contains(text, "ターンの間") || strikes.back() / 2 + 1 == turns);
    EXPECT_TRUE(!Contains(text, "ターン後") || strikes == std::vector{2 * turns});
    const bool answersAttacks = AnswersLastMove(attacked.With(id)) || AnswersLastMove(flipped.With(id));
    EXPECT_TRUE(!answersAttacks || AnswersLastMove(bombed.With(id)) || Contains(text, "攻撃"))
        << "answers attacks alone";
  }
}

TEST(SkillTexts, TellHowManyManaAreUsed) {
  constexpr std::string_view ID = "CMANAHL_S1";
  const JsonNode param = CardWith(ID, "u01")->Skill_Primary->Param;
  const int most = SkillParamParser::Parse("amount", param, 0), heal = SkillParamParser::Parse("absl", param, 0);
  ASSERT_LT(most, WHITE_MANA);
  EXPECT_EQ(Scene("x@21").With(ID).Moments[0].Player, most * heal);
}

}  // namespace
}  // namespace game
