/*
 * Opens and closes a challenge title and checks how much height it claims for its missions. Title
 * hands over the mission list through CreateMissionList, which the base class calls for, and the
 * fixture loads small text symbols in place of artwork before a title is built. The height is 0
 * while the title is closed.
 */
#include "game/ui/players/challenge_lists.h"

#include "game/definitions/cards/card_generator.h"
#include "tests/support/sample_master.h"
#include "tests/support/vector_screen.h"

namespace game {
namespace {

ChallengeModel Mission() {
  // The sample master is built once and shared by all the missions made here.
  static const CardGeneratorFacade cards(SampleMaster().Generator());
  return {JsonNode::Parse(R"({"text": "勝利する", "cnt": 7, "clear_cnt": 5, "exp": 10})"), {cards, 0}};
}

class Title : public AbstractChallengeTitleCell {
 public:
  explicit Title(int missions)
      : AbstractChallengeTitleCell("PlayerTagTitle", false, nullptr),
        missions_(static_cast<std::size_t>(missions), Mission()) {}

 private:
  std::shared_ptr<ChallengeMissionListView> CreateMissionList() override {
    // Null means that there is nothing to show, and Open then leaves the title closed.
    return missions_.empty() ? nullptr : MakeSoloChallengeMissionList(missions_, false, {});
  }

  std::vector<ChallengeModel> missions_;
};

struct ChallengeListTest : VectorScreenTest {
  ChallengeListTest() {
    Load(LinkageSWF::COMMON_SKILL_ICON, "symbol Nothing");
    Load(LinkageSWF::TAG_CHALLENGE, R"(
symbol PlayerTagTitle
  clip button_mc 0 0 frames 2
  clip check_mc 0 0
symbol ChallengeCell
  clip gauge_mc 0 0
    clip bar_mc 0 0
      plate 0 0 600 30 #ffffff
  clip icon_mc 0 0
  clip exp_mc 0 0
symbol ChallengeMissionCellBase
  plate 0 0 900 100 #ffffff
symbol MissionListBottom
  plate 0 0 900 30 #ffffff)");
  }
};

TEST_F(ChallengeListTest, AnOpenTitleMakesRoomForItsMissions) {
  constexpr float MISSION = 170, ABOVE = 47, FOOT = 29, BEHIND_NEXT_TITLE = 20;
  const auto title = std::make_shared<Title>(3);
  EXPECT_EQ(title->MissionHeight(), 0);
  title->Open();
  EXPECT_TRUE(title->IsOpen());
  // For three missions this is 47 + 510 + 29 - 20 = 566.
  EXPECT_FLOAT_EQ(title->MissionHeight(), ABOVE + 3 * MISSION + FOOT - BEHIND_NEXT_TITLE);
  title->Close();
  EXPECT_EQ(title->MissionHeight(), 0);
  title->Destroy();

  const auto empty = std::make_shared<Title>(0);
  empty->Open();
  EXPECT_FALSE(empty->IsOpen());
  empty->Destroy();
}

}  // namespace
}  // namespace game
