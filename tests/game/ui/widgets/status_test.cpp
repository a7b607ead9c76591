/*
 * Checks the number displays and bars that show a player's standing: how numbers fit a box, which
 * style a title or class gets, and how values, ranks and the start footer react to updates. Most
 * checks read the display objects directly after a call. The footer needs frames before it
 * appears, and its buttons are tapped through real input events, for which the fixture adds an
 * event system.
 */
#include "engine/display/text_field.h"
#include "game/ui/widgets/input/pointer_events.h"
#include "game/ui/widgets/numbers/number_factory.h"
#include "game/ui/widgets/numbers/number_texts.h"
#include "game/ui/widgets/numbers/status_bars.h"
#include "tests/support/vector_screen.h"

namespace game {
namespace {

namespace Factory = BitmapFontDisplayFactory;

struct StatusTest : VectorScreenTest {
  StatusTest() {
    Load(LinkageSWF::BATTLE_COMMON, "symbol RankingTabStatusBar\n  plate 0 0 1024 120 #3d2e27");
    SceneObject::Create("Touches").AddComponent<UniqueEventSystem>();
  }
};

TEST_F(StatusTest, NumbersAreFittedIntoTheirPlace) {
  auto plate = SwfUtils::AddToDisplayList(std::make_shared<MovieClip>());
  auto number = Factory::Create(*plate, NumberStyle::GOLD100, "12", 100, {20, 0, 300, 200}, Factory::Align::RIGHT);
  const float width = number->width();
  // The box runs from 20 to 320, so a number aligned to the right ends at 320 and is centred on
  // half of the height, 100.
  EXPECT_NEAR(number->x + width, 320, 0.1f);
  EXPECT_NEAR(number->y + number->height() / 2, 100, 0.1f);
  Factory::UpdateValue(*number, "123456789", {20, 0, 300, 200});
  // Nine digits are too wide at size 100, so the number shrinks evenly until it just fills the
  // 300.
  EXPECT_NEAR(number->width(), 300, 0.1f);
  EXPECT_EQ(number->scaleX, number->scaleY);
  EXPECT_NEAR(number->x, 20, 0.1f);
  Factory::UpdateValue(*number, "12", {20, 0, 300, 200}, Factory::Align::LEFT);
  // The shrinking stays: the same "12" is now narrower than at first, because an update does not
  // scale the number up again.
  EXPECT_LT(number->width(), width);
  EXPECT_EQ(number->x, 20);
}

TEST_F(StatusTest, StylesFollowTheTitle) {
  EXPECT_EQ(Factory::GetRankingStyle(CupTitleId::LEGEND), NumberStyle::GOLD164);
  // An unknown title falls back to the chromium style and does not fail.
  EXPECT_EQ(Factory::GetRankingStyle(static_cast<CupTitleId>(77)), NumberStyle::CHROMIUM164);
  EXPECT_EQ(Factory::CreateWinCount(CupTitleId::ROOKIE, 12)->Style(), NumberStyle::BRONZE100i);
  EXPECT_EQ(Factory::GetResultDisplayClassTextStyle(ClassMatchId::BR_0), NumberStyle::CLASS_TEXT2_BRONZE164);
  EXPECT_EQ(Factory::GetResultDisplayClassTextStyle(ClassMatchId::SI_3), NumberStyle::CLASS_TEXT2_SILVER164);
  EXPECT_EQ(Factory::GetResultDisplayClassTextStyle(ClassMatchId::DI_0), NumberStyle::CLASS_TEXT2_DIAMOND164);

  // These are evaluated while compiling, so a wrong rounding stops the build and not just the
  // test.
  static_assert(NumberExtentions::RoundedRanking(99999) == 10000);
  static_assert(NumberExtentions::RoundedRankingUnit(99998) == "位以内");
  static_assert(NumberExtentions::RoundedWonCount(0) == 1000);
  static_assert(NumberExtentions::RoundedWonCountUnit(1) == "勝以上");
}

TEST_F(StatusTest, ShadowsLieBelowTheirNumber) {
  auto number = Factory::Create(NumberStyle::GOLD164, "12");
  number->SetSize(100);
  Factory::AddShadow(*number, "12", 10, 10);
  ASSERT_EQ(number->numChildren(), 3);
  // Children are drawn in their order, so low indices lie beneath. The first has the full offset
  // of 10, the second half of it, 5.
  EXPECT_FLOAT_EQ(number->GetChildAt(0)->x, 10);
  EXPECT_FLOAT_EQ(number->GetChildAt(1)->y, 5);
}

TEST_F(StatusTest, AValueAboveItsMaximumIsRed) {
  auto value = std::make_shared<CurrentStatusValueView>(40.0f, BitmapFontDisplay::Align::RIGHT, NumberStyle::CREAM100);
  // Looks the child up anew at each call, so the checks also hold if an update puts another
  // display in its place.
  auto current = [&] { return std::dynamic_pointer_cast<BitmapFontDisplay>(value->Asset()->GetChildAt(3)); };
  value->Update(10, 10);
  EXPECT_EQ(current()->Style(), NumberStyle::CREAM100);
  const auto total = value->Asset()->GetChildAt(1);
  // The total is aligned to the right, so its left edge is x minus its width; the current value
  // has to end before that.
  EXPECT_LT(current()->x, total->x - total->width());
  value->Update(12, 10);
  // 12 of 10 is above the maximum, whereas 10 of 10 above still had the plain colour.
  EXPECT_EQ(current()->Style(), NumberStyle::RED100);
  // Without a maximum there is nothing to exceed, so the red has to go again.
  value->Update(5);
  EXPECT_EQ(current()->Style(), NumberStyle::CREAM100);
  EXPECT_EQ(current()->Num(), 0);  // set as text
}

TEST_F(StatusTest, TheRankingBarShowsTheOwnRank) {
  auto bar = std::make_shared<RankingStatusBarView>();
  bar->SetRanking(15);
  const float wide = bar->GetChildAt(2)->width();
  bar->SetRanking(-3);
  EXPECT_NE(bar->GetChildAt(2)->width(), wide);
  EXPECT_EQ(bar->BaseHeight(), 95);
  bar->scaleX = bar->scaleY = 0.5f;
  // The height follows the scale of the bar: 95 * 0.5.
  EXPECT_EQ(bar->BaseHeight(), 47.5f);
  bar->Destroy();
  // Nothing is compared here: a late update after Destroy simply has to pass without a crash.
  bar->SetRanking(2);
}

TEST_F(StatusTest, TheStartFooterOpensSupportAndClearsTheCache) {
  int contacts = 0, clears = 0;
  auto footer = SwfUtils::AddToDisplayList(std::make_shared<StageLockFooterView>(
      9007199254740993u, [&] { ++contacts; }, [&] { ++clears; }));
  ASSERT_EQ(footer->Asset()->numChildren(), 3);
  auto contact = std::dynamic_pointer_cast<MovieClip>(footer->Asset()->GetChildAt(0));
  auto clear = footer->Asset()->GetChildAt(1);
  // The number is 2^53 + 1, which a double cannot hold, so it reads correctly only if it never
  // went through one.
  EXPECT_EQ(std::dynamic_pointer_cast<MovieClip>(contact->GetChildAt(1))->GetTextField("txt")->text(),
            "9007199254740993");
  // The buttons mirror each other around 0: the left edge of one is as far out as the right edge
  // of the other.
  EXPECT_NEAR(-contact->x, clear->x + clear->width(), 0.5f);
  auto progress = std::dynamic_pointer_cast<MovieClip>(footer->Asset()->GetChildAt(2))->GetTextField("txt");
  EXPECT_EQ(progress->text(), "0");
  footer->SetProgress(40);
  EXPECT_EQ(progress->text(), "40");
  EXPECT_FALSE(footer->Asset()->visible);
  Frames(2);
  EXPECT_TRUE(footer->Asset()->visible);

  auto tap = [&](const DisplayObject& part) {
    const Rectangle area = part.GetBounds(stage.get());
    // Each event gets a frame of its own, so that the press is handled before the release arrives.
    for (auto kind : {WindowEvent::Kind::TOUCH_BEGAN, WindowEvent::Kind::TOUCH_ENDED}) {
      input.Feed({kind, 0, area.x + area.width / 2, area.y + area.height / 2, {}});
      Frames(1);
    }
  };
  tap(*contact);
  EXPECT_EQ(contacts, 1);
  tap(*clear);
  EXPECT_EQ(clears, 1);
  footer->Destroy();
  // The clip still exists through the local pointer, but a tap at its place must no longer reach
  // the callback.
  tap(*clear);
  EXPECT_EQ(clears, 1);
}

TEST_F(StatusTest, TheStartFooterIsEmptyWithoutAPlayer) {
  // A player number of 0 means that there is none: no buttons are made, and setting the progress
  // must still be harmless.
  auto footer = std::make_shared<StageLockFooterView>(0, nullptr, nullptr);
  Frames(2);
  footer->SetProgress(40);
  EXPECT_EQ(footer->Asset()->numChildren(), 0);

  auto early = SwfUtils::AddToDisplayList(std::make_shared<StageLockFooterView>(7, nullptr, nullptr));
  early->Destroy();  // before it has its buttons
  Frames(3);
  // What was due to make the footer visible after some frames must notice that it has been
  // destroyed.
  EXPECT_FALSE(early->Asset()->visible);
}

}  // namespace
}  // namespace game
