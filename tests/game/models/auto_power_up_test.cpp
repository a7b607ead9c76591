/*
 * Checks which cards the automatic power-up picks as materials, and how the server's rates and
 * answer are read. The fixture holds a box, a target, a user and a bank, which each test changes
 * before Choose builds a fresh service from them and returns the unique ids picked. Order matters,
 * because the card added last goes into a deck and is thereby out of reach.
 */
#include "game/models/growth/auto_power_up.h"

#include "engine/base/number_text.h"
#include "game/definitions/cards/reference_cards.h"
#include "game/models/cards/card_bank.h"
#include "game/models/decks/deck_store.h"
#include "game/models/growth/growth_results.h"
#include "game/models/profile/login_user.h"
#include "tests/game/models/collection.h"

namespace game {
namespace {

// With the game's own master, whose materials are chosen by their ids; and a box that can always make a deck. It has
// its newest cards first.
struct AutoPowerUp : Collection {
  AutoPowerUp() {
    UpdateMasters(masters, ReadMasterTables(SourcePath("content/master")));
    target = FromMaster("c79", "target");
    for (int i = 0; i < 20; ++i) box.push_back(HandMadeCard("x" + NumberText(i)));
    user.Gold = 1'000'000;
  }

  void Add(const std::string& id, int count) {
    for (int i = 0; i < count; ++i) box.push_back(FromMaster(id, id + "-" + NumberText(i)));
  }

  // Puts the box's last card and x0 into deck 1. Tests must therefore add one card more than they
  // expect to be usable, or end with a card they do not need.
  Ids Choose(PowerUpMaterials (AutoPowerUpService::*select)(const MetaCardModel&, PowerUpMaterials) const) {
    const std::string leader = box.back()->UqId;
    const DeckStore store({}, 1, CardBoxModel(box),
                          Json(R"({"deck":{"list":[{"deck_no":1,"deck_card":[
        {"ownership":"own","card_uqid":"x0"},{"ownership":"own","card_uqid":")" +
                               leader + R"("}]}]}})"));
    const PowerUpCheckModel check(target->Id, Json("{}"), masters.Cards, masters.CardLevels);
    const AutoPowerUpService service(check, store, user, bank, converter);
    return UqIdsOf((service.*select)(*target, PowerUpMaterials()).Cards());
  }

  MetaCards box;
  MetaCard target;
  LoginUserModel user;
  CardBankModel bank;
  // The random source returns a fixed 0, so generated cards come out the same on every run.
  // Members are initialised in the order written, and the generator is needed by references, which
  // the converter needs in turn.
  const CardGeneratorFacade generator{masters, [] { return 0.0; }};
  const ReferenceMetaCardUseCase references{generator, masters};
  CardBankCardConverter converter{references, masters.Cards};
};

// Five points are missing and each card gives three, so two are taken (six points) although a
// third of the excess is wasted. g30113-3 is in the deck, so the choice starts with the next
// newest, g30113-2.
TEST_F(AutoPowerUp, FillsAPlusValueWithWhatNoDeckHolds) {
  target->HPPlus = target->MaxHPPlus - 5;
  Add("g30113", 4);  // worth three each; the last one is in a deck
  EXPECT_EQ(Choose(&AutoPowerUpService::SelectHPPlusMaterials), (Ids{"g30113-2", "g30113-1"}));
}

TEST_F(AutoPowerUp, TakesTheBoxsBeforeTheBanksAsFarAsTheGoldGoes) {
  Add("g900", 2);
  // Goes into the deck in place of a g900, which leaves both of those free.
  Add("m01", 1);
  bank = CardBankModel(Json(R"({"card_bank":[{"card_id":"g900","count":9999}]})"));
  // Enough for four cards but not for a fifth, however many the bank still has.
  user.Gold = 450;
  EXPECT_EQ(Choose(&AutoPowerUpService::SelectExpMaterials),
            (Ids{"g900-1", "g900-0", "CardBank-g900-0", "CardBank-g900-1"}));
}

TEST_F(AutoPowerUp, StopsAtTheHighestLevelAndFeedsGiantsWhatIsForAll) {
  Add("g903", 3);
  Add("m01", 1);
  // One card is enough to reach the highest level, so the other two are spared.
  EXPECT_EQ(Choose(&AutoPowerUpService::SelectExpMaterials), Ids{"g903-2"});
  target = FromMaster("c88", "target");
  EXPECT_EQ(Choose(&AutoPowerUpService::SelectExpMaterials), Ids{"g903-2"});
  Add("g30410", 1);
  EXPECT_EQ(Choose(&AutoPowerUpService::SelectHPPlusMaterials), Ids{});
}

TEST_F(AutoPowerUp, CountsOnNothingWhereTheServerSendsNoRate) {
  // A null rate becomes 0 and keeps its place, so the following rates do not move to the wrong
  // index.
  const PowerUpCheckModel check("c79", Json(R"({"skill1_level_up_base_rate": [null, 0.5]})"), masters.Cards,
                                masters.CardLevels);
  EXPECT_EQ(check.PrimarySkillLevelUpBaseRate, (std::vector<double>{0, 0.5}));
}

TEST_F(AutoPowerUp, IsFollowedByAnAnswerThatTellsOnlyWhatHasChanged) {
  const PowerUpResultModel result(Json(R"({"level_before": 1, "level_after": 2, "exp_before": 50, "exp_after": 175,
      "success_degree": "excellent", "card_after": {"card_id": "c79", "card_uqid": "target", "level": 2, "exp": 175}})"),
                                  masters);
  EXPECT_EQ(result.SuccessDegree, PowerUpDegree::EXCELLENT);
  // Progress is a percentage within the level. The numbers fit a level 2 that runs from 100 to
  // 250: 50 of 100 before, and 75 of 150 after.
  EXPECT_EQ(result.EXPProgress, (ImmutableBeforeAfterModel<float>{50, 50}));
  EXPECT_EQ(result.NextLevelEXP, 250);
  // An empty answer is accepted and leaves the card null.
  EXPECT_EQ(PowerUpResultModel(Json("{}"), masters).CardAfter, nullptr);
}

}  // namespace
}  // namespace game
