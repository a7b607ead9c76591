/*
 * Checks how a number display turns text into a row of glyph clips: their places, frames, colours,
 * reuse and counting over time. The fixture loads the vector libraries, and its helpers read the
 * clips back out of the display's first child, so the tests judge what is really on the display
 * list. Most places are whole steps of 50, the width of a digit, changed by alignment, letter
 * space or kerning. Clips go back to a shared pool when the text changes or the display is
 * destroyed, which the reuse test follows with one clip.
 */
#include "game/base/waiting/routine_host.h"
#include "game/ui/widgets/numbers/bitmap_font_display.h"
#include "tests/support/vector_screen.h"

namespace game {
namespace {

using Align = BitmapFontDisplay::Align;

struct NumbersTest : VectorScreenTest {
  NumbersTest() {
    Load(LinkageSWF::COMMON_NUMBER);
    Load(LinkageSWF::BATTLE_CLEAR);
    Load(LinkageSWF::CARD_EVOLVE);
  }

  // The clips of the digits and signs, in the order of the text.
  static std::vector<std::shared_ptr<MovieClip>> Glyphs(const BitmapFontDisplay& number) {
    // The glyphs sit in a container that is the display's first child; null entries are dropped so
    // that an index counts glyphs only.
    auto container = std::dynamic_pointer_cast<DisplayObjectContainer>(number.GetChildAt(0));
    auto clips = SwfUtils::getAllChildren<MovieClip>(*container);
    std::erase(clips, nullptr);
    return clips;
  }
  static std::vector<float> Places(const BitmapFontDisplay& number) {
    std::vector<float> places;
    for (auto& clip : Glyphs(number)) places.push_back(clip->x);
    return places;
  }
  // This overload hides the inherited Frames that lets time pass, so the using declaration below
  // brings that one back; the argument decides which is meant.
  static std::vector<int> Frames(const BitmapFontDisplay& number) {
    std::vector<int> frames;
    for (auto& clip : Glyphs(number)) frames.push_back(clip->FindMovieClip("base")->currentFrame());
    return frames;
  }
  using VectorScreenTest::Frames;
};

TEST_F(NumbersTest, DigitsStandInARowByTheirAlignment) {
  // With a letter space of 0.9 a digit advances by 45. From the left the width is 4 * 45 = 180;
  // from the right the last digit stands at -50 and the others 45 apart before it, so the width is
  // 3 * 45 + 50 = 185, given as a negative number.
  const struct {
    Align align;
    float letterSpace;
    std::vector<float> places;
    int width;
  } cases[] = {
      {Align::LEFT, 1, {0, 50, 100, 150}, 200},           {Align::LEFT, 0.9f, {0, 45, 90, 135}, 180},
      {Align::CENTER, 1, {-100, -50, 0, 50}, 200},        {Align::RIGHT, 1, {-200, -150, -100, -50}, -200},
      {Align::RIGHT, 0.9f, {-185, -140, -95, -50}, -185},  // the last digit keeps its whole width
  };
  for (const auto& test : cases) {
    auto number = BitmapFontDisplay::Create(NumberStyle::GOLD100, test.align, test.letterSpace);
    number->SetNum(1205);
    EXPECT_EQ(Places(*number), test.places);
    // A digit d is on frame d + 1, so 1205 gives 2, 3, 1, 6.
    EXPECT_EQ(Frames(*number), (std::vector{2, 3, 1, 6}));
    EXPECT_EQ(number->NumWidth(), test.width);
    // The negative width of a right-aligned number must not reach the display's own width, which
    // stops at 0.
    EXPECT_EQ(number->Width(), std::max(test.width, 0));
  }
}

TEST_F(NumbersTest, SignsTakeTheirOwnWidth) {
  auto number = BitmapFontDisplay::Create(NumberStyle::GOLD100);
  number->SetString("1.5%");
  const auto glyphs = Glyphs(*number);
  ASSERT_EQ(glyphs.size(), 4u);
  // The 5 follows the 1 and the point, so it starts at 50 plus the rounded width of the point. The
  // next check makes sure that this width differs from a digit's, or the test would prove nothing.
  EXPECT_EQ(glyphs[2]->x, 50 + std::nearbyint(glyphs[1]->width()));
  EXPECT_NE(glyphs[1]->width(), 50);
  const auto places = Places(*number);
  number->CharRotation = 20;
  // Setting the same letter space lays the row out again while the signs are turned; doing it
  // twice would also show an error that adds up.
  for (int i = 0; i < 2; ++i) number->SetLetterSpace(1);
  EXPECT_EQ(Places(*number), places) << "a turned sign takes no more room";
  number->CharRotation = 0;
  for (const char* minus : {"-3", "~3", "〜3"}) {
    number->SetString(minus);
    auto sign = Glyphs(*number)[0]->FindMovieClip("base");
    const int frame = sign->currentFrame();
    // Going to the labelled frame changes nothing if the sign is already there, so an equal frame
    // number proves that each spelling shows the minus.
    sign->gotoAndStop("minus");
    EXPECT_EQ(sign->currentFrame(), frame) << minus;
  }
  number->SetNum(-12);
  EXPECT_EQ(Glyphs(*number).size(), 3u);
  number->SetString("max");
  EXPECT_EQ(Glyphs(*number).size(), 1u);
}

TEST_F(NumbersTest, AnUnknownCharacterIsAnError) {
  auto number = BitmapFontDisplay::Create(NumberStyle::GOLD100);
  EXPECT_THROW(number->SetString("1a2"), std::invalid_argument);
  // The 1 was placed before the error, so one glyph is left. The next text replaces it and starts
  // at 0 again.
  EXPECT_EQ(Glyphs(*number).size(), 1u);
  number->SetString("12");
  EXPECT_EQ(Places(*number), (std::vector<float>{0, 50}));
}

TEST_F(NumbersTest, NeighboursAreDrawnTogetherByTheirKerning) {
  KerningParameters upright, italic;
  upright.datas.resize(13, {std::vector<float>(13, 0)});
  // The row is the left character and the column its right neighbour, with the point at 10. An
  // offset counts in hundreds here: in "312." the 2 moves from 100 to 90, and the point stands at
  // 90 + 50 + 20 = 160.
  upright.datas[1].offset[2] = -0.1f;
  upright.datas[2].offset[10] = 0.2f;
  italic.datas.resize(13, {std::vector<float>(13, -0.5f)});
  BitmapFontDisplay::SetKerningParameters(upright, italic);
  auto number = BitmapFontDisplay::Create(NumberStyle::GOLD100);
  number->SetString("312.");
  EXPECT_EQ(Places(*number), (std::vector<float>{0, 50, 90, 160}));
  number->align = Align::RIGHT;
  number->SetString("3121");
  // Counted from the right, the closer pair shifts what stands before it: the 1 is at -140 instead
  // of -150 and the 3 at -190.
  EXPECT_EQ(Places(*number), (std::vector<float>{-190, -140, -100, -50}));
  auto slanted = BitmapFontDisplay::Create(NumberStyle::BLUE84);
  slanted->SetNum(11);
  // The italic table takes 0.5 * 100 = 50 from each step, just the width of a digit, so both stand
  // at 0.
  EXPECT_EQ(Places(*slanted), (std::vector<float>{0, 0}));
}

TEST_F(NumbersTest, AStyleColoursTheLayersOfItsFamily) {
  auto blue = BitmapFontDisplay::Create(NumberStyle::BLUE84);
  blue->SetNum(7);
  auto glyph = Glyphs(*blue)[0];
  EXPECT_EQ(glyph->FindMovieClip("base")->colorTransform, NumberColors::BlueBase);
  EXPECT_EQ(glyph->FindMovieClip("overlay")->colorTransform, NumberColors::BlueOverlay);
  EXPECT_EQ(glyph->FindMovieClip("outline")->currentFrame(), 8);

  auto maximum = BitmapFontDisplay::Create(NumberStyle::RED84B_FOR_MAX);
  maximum->SetString("max");
  // For this word the colour lies on the glyph itself, not on its layers.
  EXPECT_EQ(Glyphs(*maximum)[0]->colorTransform, NumberColors::PurePink);

  // A family itself has the size that its name says.
  auto family = BitmapFontDisplay::Create(NumberStyle::WHITE84);
  family->SetSize(42);
  EXPECT_EQ(family->GetChildAt(0)->scaleX, 0.5f);
  family->AutoScale = true;
  family->SetSize(84);
  EXPECT_EQ(family->GetChildAt(0)->scaleX, 1);
  EXPECT_THROW(BitmapFontDisplay{NumberStyle::UNKNOWN}, std::invalid_argument);
}

TEST_F(NumbersTest, ClipsAreUsedAgainForTheSameGlyphAndStyle) {
  auto number = BitmapFontDisplay::Create(NumberStyle::GOLD100);
  number->SetNum(7);
  auto clip = Glyphs(*number)[0];
  // The new number gives the clip of the 7 back to the pool. The test's own pointer keeps it
  // alive, so later comparisons cannot be fooled by a reused address.
  number->SetNum(8);
  EXPECT_NE(Glyphs(*number)[0], clip);
  number->Destroy();
  EXPECT_EQ(number->parent(), nullptr);

  auto silver = BitmapFontDisplay::Create(NumberStyle::SILVER100),
       gold = BitmapFontDisplay::Create(NumberStyle::GOLD100);
  silver->SetNum(7);
  EXPECT_NE(Glyphs(*silver)[0], clip);
  // Changed while it lies in the pool, the clip has to come out with its alpha reset.
  clip->alpha = 0.5f;
  gold->SetNum(7);
  EXPECT_EQ(Glyphs(*gold)[0], clip);
  EXPECT_EQ(clip->alpha, 1);

  // What is in use when the pool is cleared does not come back.
  BitmapFontMCPool::ClearAll();
  gold->Destroy();
  silver->Destroy();
  auto other = BitmapFontDisplay::Create(NumberStyle::GOLD100);
  other->SetNum(7);
  EXPECT_NE(Glyphs(*other)[0], clip);

  // A display made with its own linkage takes a fresh clip each time, even for the same digit.
  auto own = BitmapFontDisplay::Create(LinkageSWF::CARD_EVOLVE, NumberStyle::GOLD100);
  own->SetNum(7);
  auto ownClip = Glyphs(*own)[0];
  own->SetNum(7);
  EXPECT_NE(Glyphs(*own)[0], ownClip);
}

TEST_F(NumbersTest, CountsFromOneNumberToAnother) {
  auto number = BitmapFontDisplay::Create(NumberStyle::GOLD100);
  number->SetNum(5);
  EngineUtils::StartAsyncRoutine(number->CountUp(10, 10));
  Frames(2);
  EXPECT_EQ(number->Num(), 5);
  EngineUtils::StartAsyncRoutine(number->CountUp(0, 1000, 0.1f, 0.4f));
  // The number still shows 5 and not the start value 0, so the count waits before it first writes.
  // After ten frames it is under way, after forty it has reached its end.
  Frames(2);
  EXPECT_EQ(number->Num(), 5);
  Frames(8);
  EXPECT_GT(number->Num(), 0);
  EXPECT_LT(number->Num(), 1000);
  Frames(30);
  EXPECT_EQ(number->Num(), 1000);
  EngineUtils::StartAsyncRoutine(number->CountUp(0, 9));
  number.reset();
  Frames(30);  // goes on without its number
}

TEST_F(NumbersTest, LabelsSurviveChanges) {
  auto number = BitmapFontDisplay::Create(NumberStyle::GOLD100);
  auto label = number->AddLabel(LinkageSWF::CreateRect(320.4f, 20, {}));
  number->SetNum(12);
  EXPECT_NE(label->parent(), nullptr);
  // The label is wider than the two digits (100), so it sets the width, rounded from 320.4. The
  // font scale stays at 1 where there is room and is otherwise 160.2 / 320.4 = 0.5.
  EXPECT_EQ(number->Width(), 320);
  EXPECT_EQ(number->GetFontScale(400), 1);
  EXPECT_NEAR(number->GetFontScale(160.2f), 0.5f, 0.001f);
  number->RemoveLabel();
  EXPECT_EQ(number->Width(), 100);
}

}  // namespace
}  // namespace game
