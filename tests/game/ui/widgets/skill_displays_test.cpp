/*
 * Builds the displays of skills and checks their places, sizes and styles: levels, icons, names,
 * icons that float at scene objects, and coloured digits. Level and icon displays are complete
 * when they are returned, whereas names and fading icons need frames to pass before they can be
 * checked. The last test draws to the screen and counts pixels, because a style alone does not
 * show that its artwork has the colour.
 */
#include "game/ui/widgets/icons/skill_displays.h"

#include "game/ui/widgets/icons/skill_style.h"
#include "tests/support/skill_screen.h"

namespace game {
namespace {

using namespace SkillDisplayFactory;

struct SkillDisplaysTest : SkillScreenTest {
  SkillDisplaysTest() {
    // The icon clip is empty in its first frame and has one label, Leaf. HL skills find their icon
    // there, while DMG skills have none.
    Load(LinkageSWF::COMMON_SKILL_ICON, R"(
symbol icon_skill frames 2
  label Leaf 2
  plate 0 -50 100 100 #62b275 in 2
)");
    SceneObject& eye = SceneObject::Create("Camera");
    eye.tag = "MainCamera";
    // With an orthographic camera the depth of a guide does not change where it appears on the
    // stage.
    eye.AddComponent<Camera>().isOrthographic = true;
  }
};

TEST_F(SkillDisplaysTest, LevelsAreShownInTheColourOfTheirSkill) {
  using enum SkillAdjustType;
  const struct {
    const char* skill;
    LevelLook look;
    NumberStyle style;
  } cases[] = {
      {"DMG_S1_1", {.level = 9, .maxLevel = 10, .size = 40, .useMaxLevelColor = true}, NumberStyle::RED84B},
      {"DMG_S1_1", {.level = 10, .maxLevel = 10, .size = 40, .useMaxLevelColor = true}, NumberStyle::RED84B_FOR_MAX},
      {"HL_S1_1", {.level = 12, .maxLevel = 10, .size = 40}, NumberStyle::GREEN84B},
      {"HL_S1_1", {.level = 3, .maxLevel = 10, .size = 40, .adjustType = MINUS}, NumberStyle::SKILL_BADGE_GRAY_84B},
  };
  for (const auto& test : cases) {
    const Parts parts = CreateSkillLvBase(test.skill, test.look);
    EXPECT_EQ(parts.number->Style(), test.style);
    // Level 10 of 10 and level 12 of 10 both appear as "max", which takes the width of one digit,
    // so all four cases are equally wide.
    EXPECT_EQ(parts.number->NumWidth(), 48) << "a digit, or \"max\" as one";
    EXPECT_EQ(parts.number->x, parts.lvString->width() + 5);
  }
  // A skill without a level gives an empty container and not a null pointer, so callers can add it
  // unasked.
  EXPECT_EQ(CreateSkillLv("HL_S1_1", {.level = 0, .maxLevel = 10, .size = 40})->numChildren(), 0);
}

TEST_F(SkillDisplaysTest, IconsThatTheArtworkLacksLeaveNoGap) {
  const auto leaf = CreateSkillIcon("HL_S1_1", 51);
  ASSERT_EQ(leaf->numChildren(), 1);
  // The plate reaches from -50 to 50, so it is moved down by half of its size; 51 / 2 is 25 in
  // whole numbers.
  EXPECT_EQ(leaf->GetChildAt(0)->y, 25);
  EXPECT_FLOAT_EQ(leaf->width(), 51);
  EXPECT_EQ(CreateSkillIcon("NullSkillDef", 51)->numChildren(), 0);

  const LevelLook look{.level = 2, .maxLevel = 10, .size = 40};
  // The number follows the icon after a gap of 5, at 51 + 5. Without an icon it moves up to 5.
  EXPECT_FLOAT_EQ(CreateSkillIconAndLvBase(CreateSkillIcon("HL_S1_1", 51), "HL_S1_1", look).number->x, 56);
  EXPECT_EQ(CreateSkillIconAndLvBase(CreateSkillIcon("DMG_S1_1", 51), "DMG_S1_1", look).number->x, 5);
}

TEST_F(SkillDisplaysTest, TheNameComesWhenItIsDrawn) {
  Run(RenderSkillNameManager::Initialize());
  SceneObject::Create("Names").AddComponent<RenderSkillNameManager>();
  int shown = 0;
  const auto count = [&](SkillNameDisplay&) { ++shown; };
  const auto name = CreateSkillNameAndIcon(Definition("HL_S1_1"), 40, 52, 16, count);
  // Scaled while still empty; the drawing that comes later must keep this scale.
  name->scaleX = name->scaleY = 0.5f;
  // The result is dropped at once, so its callback must not be counted when the waiting names are
  // drawn.
  CreateSkillNameAndIcon(Definition("HL_S1_2"), 40, 52, 16, count);  // gone before it comes
  EXPECT_EQ(CreateSkillNameAndIcon(nullptr, 40, 52, 16, count)->SkillId, "empty");
  EXPECT_EQ(name->numChildren(), 0);
  Frames(4);
  EXPECT_EQ(shown, 1);
  ASSERT_EQ(name->numChildren(), 2);
  EXPECT_EQ(name->scaleY, 0.5f);
  const auto letters = name->GetChildByName("skillname_asset");
  // The icon's 52 and the gap of 16.
  EXPECT_EQ(letters->x, 68);
  EXPECT_FLOAT_EQ(letters->scaleX, 1.3f);  // the text is 40 high
  // 40 * 1.3 is 52, so starting at -26 centres the letters on the line of the display.
  EXPECT_FLOAT_EQ(letters->y, -26);
}

TEST_F(SkillDisplaysTest, FloatingIconsFadeInWhereTheirGuideIsSeen) {
  SceneObject& guide = SceneObject::Create("Guide");
  guide.transform.SetPosition({0, 2.5f, 3});
  // Both icons exist, but just one is activated; ShowAll has to leave the idle one hidden.
  const auto used = SkillIconLv::Create(guide, "HL_S1_1", 2), idle = SkillIconLv::Create(guide, "HL_S1_1", 3);
  EXPECT_FALSE(used->visible || used->stage());
  used->Activate();
  EXPECT_NEAR(used->x, 512, 0.01f);
  EXPECT_NEAR(used->y, 384, 0.01f);  // halfway up from the middle

  EngineUtils::StartAsyncRoutine(SkillIconLv::ShowAll());
  Frames(6);
  EXPECT_GT(used->alpha, 0);
  EXPECT_LT(used->alpha, 1);
  Frames(10);
  EXPECT_NEAR(used->alpha, 1, 0.001f);
  EXPECT_TRUE(used->visible && used->stage());
  EXPECT_FALSE(idle->visible);
  EngineUtils::StartAsyncRoutine(SkillIconLv::HideAll());
  // No frame has run since the routine was started, so hiding takes effect at once and without a
  // fade.
  EXPECT_FALSE(used->visible || used->stage());

  EngineUtils::StartAsyncRoutine(used->Show());
  Frames(3);
  // The routine of Show is still under way here and must not bring the icon back in the frames
  // that follow.
  used->Destroy();  // while it fades in
  Frames(3);
  EXPECT_FALSE(used->visible);
}

TEST_F(SkillDisplaysTest, SomeSkillsAreShownByTheDamageThatTheyDeal) {
  using enum NumberStyle;
  EXPECT_EQ(SkillStyle::SkillIdToStyle("DMG_S1_1", SkillStyle::NumberFontStyle::ITALIC), RED84I);
  EXPECT_EQ(SkillStyle::ToDamageStyle(WHITE84, "IPCT_S1_1"), PURPLE84);
  EXPECT_EQ(SkillStyle::ToDamageStyle(WHITE84, "CTRDR_S1_1"), STRIPE84);
  EXPECT_EQ(SkillStyle::ToDamageStyle(WHITE84, "PRE_S1_1"), GREEN84);
  // A healing skill is not among those with a damage colour, so the given style comes back
  // unchanged.
  EXPECT_EQ(SkillStyle::ToDamageStyle(WHITE84, "HL_S1_1"), WHITE84);
}

// Each colour in each letter form, one below the other on the screen.
TEST_F(SkillDisplaysTest, NumbersAreDrawnInEveryColourOfSkills) {
  using enum SkillStyle::NumberFontStyle;
  constexpr int CELL = 60;
  // The colours come from the table of the enum, so a new member is drawn and checked without a
  // change here.
  const auto colors = EnumTableOf(SkillColor{}).Members();
  for (size_t i = 0; i < colors.size(); ++i) {
    int column = 0;
    for (const auto form : {DEFAULT, BOLD, ITALIC}) {
      const auto plain = SkillStyle::ToNumberStyle(static_cast<SkillColor>(colors[i].value));
      auto number = BitmapFontDisplay::Create(LinkageSWF::COMMON_SKILL_ICON, SkillStyle::WithFontStyle(plain, form));
      number->SetSize(CELL);
      number->SetString("8");
      number->x = static_cast<float>(column++ * CELL);
      number->y = static_cast<float>(i * CELL);
    }
  }
  Frames(1);
  screen->Draw();
  const auto picture = screen->Capture();
  for (size_t i = 0; i < colors.size(); ++i) {
    for (int column = 0; column < 3; ++column) {
      int coloured = 0;
      for (int pixel = 0; pixel < CELL * CELL; ++pixel) {
        // Unfolds one running index into a place in the cell: pixel 125 is 5 to the right and 2
        // down.
        const int x = column * CELL + pixel % CELL, y = static_cast<int>(i) * CELL + pixel / CELL;
        // The captured picture counts its rows from the bottom, while the cells are laid out from
        // the top.
        const Color color = picture->GetPixel(x, picture->Height() - 1 - y);
        const auto [least, most] = std::minmax({color.r, color.g, color.b});
        // Grey, white and black have nearly equal channels and do not count; a spread above 0.08
        // marks a pixel as coloured.
        coloured += most - least > 0.08f;
      }
      EXPECT_GT(coloured, 100) << colors[i].name << " in form " << column;
    }
  }
}

}  // namespace
}  // namespace game
