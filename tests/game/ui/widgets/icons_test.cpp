/*
 * Checks the icons, stars and badges that turn an id or a number into a picture. Small symbols
 * written as text stand in for the game's artwork, with frame counts and sizes picked so that
 * frames and widths can be worked out. The movie clip icons pick a frame and the canvas icons a
 * sprite or a node. Both kinds hide when the id is unknown.
 */
#include "engine/canvas/canvas_element.h"
#include "engine/canvas/canvas_templates.h"
#include "engine/canvas/ui_container.h"
#include "game/ui/widgets/icons/badges.h"
#include "game/ui/widgets/icons/title_icons.h"
#include "tests/support/vector_screen.h"

namespace game {
namespace {

// The third frame of Icon_EventTitle is left empty on purpose, to try a title that has a frame but
// no picture. The season plate has 31 frames because the highest index is 31.
struct IconsTest : VectorScreenTest {
  IconsTest() {
    Load(LinkageSWF::COMMON_ICON, R"(
symbol CupTitleId frames 6
  plate 0 0 60 60 #e6b720
symbol Icon_EventTitle frames 3
  plate 0 0 100 80 #e6b720 in 1-2
symbol Icon_Star_1
  plate 0 0 40 40 #e6b720
symbol BadgeNumber_Boarder
  clip base_mc 0 0
    clip left_mc 0 -25
      plate -15 0 15 50 #e60012
    clip right_mc 0 -25
      plate 0 0 15 50 #e60012
    clip body_mc 0 -25
      plate -50 0 100 50 #e60012
)");
    Load(LinkageSWF::MAIN_ASSETS, "symbol NewIcon_L\n  plate 0 0 144 60 #e60012");
    Load(LinkageSWF::COMMON_SEASONMATCH_PLATE_M, "symbol SeasonPlate_M frames 31\n  plate 0 0 90 90 #e6b720");
  }
};

TEST_F(IconsTest, TheTopClassShowsItsRanks) {
  // The ranks of DI_0 follow its plain picture at 20 and run from 21 up to 31. An unknown class
  // gives -1: the clip is hidden and rests on frame 1, since frames count from 1.
  const struct {
    ClassMatchId id;
    ClassRankId rank;
    int index;
  } cases[] = {{ClassMatchId::UNKNOWN, ClassRankId::UNKNOWN, -1},
               {ClassMatchId::BR_3, ClassRankId::UNKNOWN, 1},
               {ClassMatchId::DI_0, ClassRankId::UNKNOWN, 20},
               {ClassMatchId::DI_0, ClassRankId::R_501_1000, 21},
               {ClassMatchId::DI_0, ClassRankId::R_1_1, 31}};
  auto icon = std::make_shared<SeasonMatchIconViewSwf>(ClassMatchIconSize::M);
  for (const auto& test : cases) {
    EXPECT_EQ(TitleIconIndex(test.id, test.rank), test.index);
    icon->UpdateIcon(test.id, test.rank);
    // Each update must leave a single clip, or old pictures would pile up under the new one.
    ASSERT_EQ(icon->Asset()->numChildren(), 1);
    auto clip = std::dynamic_pointer_cast<MovieClip>(icon->Asset()->GetChildAt(0));
    EXPECT_EQ(clip->visible, test.index > 0);
    EXPECT_EQ(clip->currentFrame(), std::max(test.index, 1));
  }
}

TEST_F(IconsTest, TitlesWithoutAPictureAreHidden) {
  auto cup = std::make_shared<CupTitleIdIconViewSwf>(CupTitleId::CHARISMA);
  EXPECT_EQ(cup->AssetAsMovieClip()->currentFrame(), 3);
  cup->UpdateIcon(CupTitleId::UNKNOWN);
  EXPECT_FALSE(cup->Asset()->visible);
  // This icon hides only its picture and stays active itself, while the event icon below reports
  // itself as inactive.
  EXPECT_TRUE(cup->ActiveSelf());

  auto event = std::make_shared<EventTitleIconViewSwf>();
  // The plate is 100 wide and the icon shows it at half its size.
  EXPECT_NEAR(event->width(), 50, 0.01f);
  // Id 0 has no title, 3 lands on the empty frame and 4 is past the last one. Id 1 comes at the
  // end to prove that a hidden icon appears again.
  for (auto [id, isShown] : {std::pair{0, false}, {2, true}, {3, false}, {4, false}, {1, true}}) {
    event->UpdateIcon(static_cast<EventTitleId>(id));
    EXPECT_EQ(event->ActiveSelf(), isShown) << id;
  }
}

TEST_F(IconsTest, CanvasIconsShowTheSpriteOfTheTitle) {
  // Has to come before the template is used, so that the component names in it are known.
  RegisterTitleIcons();
  CanvasTemplates::Register("icons", "template Cup 60 60\n  image #ffffff\n  component CupTitleIdIconView\n");
  SceneObject& object = CanvasTemplates::Get("Cup").Clone();
  auto& container = object.GetOrAddComponent<UIContainer>();
  // The id is the index into this list. Four sprites reach up to 3, the index of CHARISMA; AMATEUR
  // is 6 and finds none, which is logged.
  for (int i = 0; i < 4; ++i) container.sprites.push_back(std::make_shared<SpriteImage>());
  ITitleIcon<CupTitleId>& icon = *object.GetComponent<CupTitleIdIconView>();
  icon.UpdateIcon(CupTitleId::CHARISMA);
  // A reference to the component's own sprite, so the checks below see its later changes. An
  // unknown title hides the icon and leaves the last sprite in place.
  const auto& shown = object.GetComponent<CanvasImage>()->sprite;
  EXPECT_EQ(shown, container.sprites[3]);
  icon.UpdateIcon(CupTitleId::UNKNOWN);
  EXPECT_FALSE(icon.ActiveSelf());
  EXPECT_EQ(shown, container.sprites[3]);
  icon.UpdateIcon(CupTitleId::AMATEUR);  // not in the template
  EXPECT_TRUE(log.Contains("no picture of the title 6"));
}

// Instead of swapping sprites, this icon switches nodes. The object lines give their order, and
// each update shows the node of the id and hides the other.
TEST_F(IconsTest, CanvasIconsMayBeMadeOfNodes) {
  RegisterTitleIcons();
  CanvasTemplates::Register("icons", R"(
template Champion 60 60
  component SkarvelTitleIconView
  node First 60 60 hidden
  node Second 60 60 hidden
  object First
  object Second
)");
  SceneObject& object = CanvasTemplates::Get("Champion").Clone();
  auto& icon = *object.GetComponent<SkarvelTitleIconView>();
  for (auto [id, first, second] :
       {std::tuple{SkarvelTitleId::CHAMP_1, true, false}, {SkarvelTitleId::CHAMP_2, false, true}}) {
    icon.UpdateIcon(id);
    EXPECT_EQ(object.Find("First")->ActiveSelf(), first);
    EXPECT_EQ(object.Find("Second")->ActiveSelf(), second);
  }
}

TEST_F(IconsTest, StarsStandInARow) {
  auto stars = std::make_shared<RarityStarViewSwf>(RarityStarStyle::PLAIN);
  stars->Update(5);
  EXPECT_EQ(stars->numChildren(), 5);
  // Fewer stars than before must take the surplus away. The third then stands at 86, two steps of
  // 43.
  stars->Update(3);
  ASSERT_EQ(stars->numChildren(), 3);
  EXPECT_EQ(stars->GetChildAt(2)->x, 86);
}

// The badge is hidden until it gets a number and again at 0. Its border stretches with the text,
// so a third digit adds the width of about one digit.
TEST_F(IconsTest, BadgesGrowWithTheirNumber) {
  auto badge = std::make_shared<BadgeNumberView>();
  EXPECT_FALSE(badge->visible);
  badge->Update(8);
  EXPECT_TRUE(badge->visible);
  badge->Update(88);  // a single digit has more room than it needs
  const float narrow = badge->width();
  badge->Update(888);
  EXPECT_NEAR(badge->width() - narrow, 21.5f, 1);
  EXPECT_EQ(badge->GetCount(), 888);
  badge->Update(0);
  EXPECT_FALSE(badge->visible);
}

TEST_F(IconsTest, NewMarksPulseInStep) {
  auto mark = SwfUtils::AddToDisplayList(std::make_shared<NewIcon>(NewIconType::NORMAL));
  auto still = SwfUtils::AddToDisplayList(std::make_shared<NewIcon>(NewIconType::LARGE, false));
  // The large symbol is 144 wide and the normal mark shows it at half its size, 72.
  EXPECT_NEAR(mark->width(), 72, 0.01f);
  // Starting from the opposite ends lets the loop find the true range: the pulse has to come near
  // both 0 and 1 within 40 frames.
  float least = 1, most = 0;
  for (int i = 0; i < 40; ++i) {
    Frames(1);
    least = std::min(least, mark->alpha);
    most = std::max(most, mark->alpha);
  }
  EXPECT_LT(least, 0.1f);
  EXPECT_GT(most, 0.9f);
  EXPECT_EQ(still->alpha, 1);
  // Stopping must bring back full opacity and not freeze the mark at whatever alpha the pulse had
  // reached.
  mark->StopBlinkAlpha();
  Frames(3);
  EXPECT_EQ(mark->alpha, 1);
}

}  // namespace
}  // namespace game
