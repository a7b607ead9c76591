// Alerts and the views around the screens, on their real artwork.
#include "engine/base/crash_report.h"
#include "engine/base/preferences.h"
#include "engine/base/text.h"
#include "engine/canvas/canvas_templates.h"
#include "engine/draw/picture_assets.h"
#include "game/services/app/hard_key_input_service.h"
#include "game/ui/alerts/alerts_factory.h"
#include "game/ui/alerts/card_alerts.h"
#include "game/ui/alerts/gacha_alerts.h"
#include "game/ui/alerts/profile_alerts.h"
#include "game/ui/alerts/purchase_alerts.h"
#include "game/ui/chrome/countdowns.h"
#include "game/ui/chrome/slide_banners.h"
#include "game/ui/chrome/waiting_views.h"
#include "game/ui/widgets/canvas/canvas_view.h"
#include "game/ui/widgets/motion/loops.h"
#include "tests/support/vector_screen.h"
#include "tools/folders.h"

namespace game {
namespace {

using namespace AlertsFactory;
using Numbers = std::vector<int>;

// Every test starts with the shipped templates and canvas widgets registered and with an empty
// list of answers. Alerts are given note as their callback, so a test can read from answers which
// index was reported, in which order and how often.
struct AlertTest : VectorScreenTest {
  AlertTest() {
    // The first test counts the crash reports exactly, so what earlier tests left behind has to go
    // first.
    ClearCrashReports();
    RegisterPictureAssets();
    CanvasTemplates::RegisterTemplateAssets();
    RegisterCanvasWidgets();
    AssetBundleManager::InitializeForEmbedAssets(ContentPath("shipped"));
  }
  static std::string MessageOf(const Alert& alert) {
    return alert.Object().Find("Panel/Content/Message")->GetComponent<CanvasText>()->text;
  }

  Numbers answers;
  // It holds the fixture by this, so an alert must not call it once the test is over.
  const CanvasAlert::Callback note = [this](const CanvasAlert&, int index) { answers.push_back(index); };
};

// The second press goes to an alert that has already answered: it ends as one crash report and
// adds no answer. The alert below becomes active again and is still open, which the two entries in
// answers prove: POSITIVE from the upper one, CLOSE from the lower one.
TEST_F(AlertTest, OnlyTheNewestIsSeenAndASecondPressClosesNoOther) {
  Alert& below = CreateSaleCard(note);
  Alert& above = CreateSaleCard(note);
  EXPECT_FALSE(below.Object().ActiveSelf());
  above.OnButtonClick(AlertIndex::POSITIVE);
  above.OnButtonClick(AlertIndex::NEGATIVE);
  EXPECT_EQ(CrashReports().size(), 1u);
  EXPECT_TRUE(below.Object().ActiveSelf());
  HardKeyInputService::Dispatch();  // it has only just come back
  EXPECT_TRUE(CanvasAlert::IsActive());
  // The same key that was ignored a moment ago is accepted once these frames have passed.
  Frames(15);
  HardKeyInputService::Dispatch();
  EXPECT_EQ(answers, (Numbers{AlertIndex::POSITIVE, AlertIndex::CLOSE}));
  EXPECT_FALSE(CanvasAlert::IsActive());
}

TEST_F(AlertTest, OnlyWhatAsksSomethingWaitsUntilItHasBeenSeen) {
  // One frame and one hard key. The exchange empties answers, so that each case is judged by its
  // own answer alone.
  const auto answersAtOnce = [&] {
    Frames(1);
    HardKeyInputService::Dispatch();
    return !std::exchange(answers, {}).empty();
  };
  Alert::Create("", "…", note);
  EXPECT_TRUE(answersAtOnce());
  Alert::Create("", "…", "は い", "いいえ", note);
  EXPECT_FALSE(answersAtOnce());
  // The alert with two choices has ignored the key and is still open. It is taken away so that the
  // next key meets only the alert with the check box.
  CanvasAlert::Hide();
  Alert::Create("", "…", note).AddBody("AlertCheckBox");
  EXPECT_FALSE(answersAtOnce());
}

// The alert that closes itself is covered when its time runs out, yet its callback runs exactly
// once. That the press on the upper one leaves no alert active shows that the lower one was really
// taken out and does not come back.
TEST_F(AlertTest, OneThatClosesItselfLeavesFromBelowAnother) {
  int closed = 0;
  Alert::CreateAutoClose("", "…", 1, [&] { ++closed; });
  Alert& above = CreateSaleCard(note);
  Frames(40);
  EXPECT_EQ(closed, 1);
  above.OnButtonClick(AlertIndex::POSITIVE);
  EXPECT_EQ(answers, Numbers{AlertIndex::POSITIVE});
  EXPECT_FALSE(CanvasAlert::IsActive());
}

TEST_F(AlertTest, LargeButtonsStandAloneAndIndexZeroEndsAWait) {
  Alert& alert = CreateMaxBoxSlot(300, 120, 300);
  Numbers rows;
  for (const SceneObject* row : alert.Object().Find("Panel/Content/Buttons")->Children())
    rows.push_back(static_cast<int>(row->Children().size()));
  // Each number is the count of buttons in one row from the top, so only the third row is shared
  // by two.
  EXPECT_EQ(rows, (Numbers{1, 1, 2, 1}));
  const Task<int> choice = alert.WaitUntilSelected();
  alert.GetAlertButton(MaxBoxSlotAlert::ADD_CARD_BOX)->GetComponent<Button>()->onClick();
  // The value 0 is a real choice here and must not be taken for "nothing chosen yet".
  EXPECT_EQ(choice.Operation()->value, 0);
}

TEST_F(AlertTest, AnErrorWhoseLinkIsFollowedDoesNotCallBack) {
  APIError error(APIStatus::ERRORS_CUSTOMIZE, "{0}");
  // Only "known" counts as followed, so of the three alerts closed below the first stays silent
  // and the other two call back.
  SetLinkFollower([](const std::string& link) { return link == "known"; });
  for (const char* link : {"known", "unknown", ""}) {
    error.Link = link;
    CreateAPIError(error, note).OnButtonClick(AlertIndex::CLOSE);
  }
  EXPECT_EQ(answers.size(), 2u);
}

TEST_F(AlertTest, TheLawButtonRunsItsActionAlone) {
  bool isAsked = false;
  const Alert& alert = CreateContinueGameConfirm(
      1, 5, [&] { isAsked = !CanvasAlert::IsActive(); }, note);
  alert.Object().Find("Panel/Content/Body")->GetComponentInChildren<Button>()->onClick();
  // The action looks at IsActive itself, so this holds only if the alert is closed before the
  // action runs. The ordinary callback stays silent.
  EXPECT_TRUE(isAsked);
  EXPECT_TRUE(answers.empty());
}

TEST_F(AlertTest, InputIsConvertedBeforeAnybodyReadsIt) {
  InputAlert& name = CreateInputUsername("", nullptr);
  // Blanks and the backslash are dropped. In the counting alert below, leading zeros go,
  // full-width digits are read as numbers, and an empty field counts as 0 instead of failing.
  name.SetInputText("あ い\\う");
  EXPECT_EQ(name.Text(), "あいう");
  InputAlert& count = CreateCardBankWithdrawConfirm("駒", 5, nullptr);
  count.SetInputText("007");
  EXPECT_EQ(count.Text(), "7");
  count.SetInputText("１２");
  EXPECT_EQ(count.Count(), 12);
  count.SetInputText("");
  EXPECT_EQ(count.Count(), 0);
}

TEST_F(AlertTest, TheHourAfterMidnightIsTheTwentyFourth) {
  // The limit is given in milliseconds: 15.5 hours, shown nine hours later as Japanese time. 15:30
  // + 9:00 is written 24:30, still counted from the day before, and not 0:30.
  EXPECT_TRUE(Contains(MessageOf(CreateGachaLimitError(15.5 * 3600'000)), "24:30"));
}

struct ChromeTest : VectorScreenTest {};

TEST_F(ChromeTest, ACarouselWrapsBothWaysAndSlidesByItself) {
  Load(LinkageSWF::MAIN_ASSETS);
  const std::vector<BannerModel> banners{{.Index = 0}, {.Index = 1}, {.Index = 2}, {.Index = 3}};
  const auto carousel =
      stage->AddChild(std::make_shared<SlideBannerView>(banners, Vector2{900, 200}, 5, true, false, nullptr));
  // A banner is in view when the strip has been shifted by exactly its own x. The result is -1
  // when none lines up, as in the middle of a slide.
  const auto seen = [&] {
    const auto strip = SwfUtils::getAllChildren<MovieClip>(*SwfUtils::getAllChildren<MovieClip>(*carousel)[0])[0];
    for (const auto& view : SwfUtils::getAllChildren<DurationBannerView>(*strip))
      if (view->x == -strip->x) return view->Item().Index;
    return -1;
  };
  carousel->Prev();
  Frames(15);
  EXPECT_EQ(seen(), 3);
  // Six steps on from 3 make 9, and 9 modulo the four banners is 1. Calls made without a frame
  // between them must all count.
  for (int i = 0; i < 6; ++i) carousel->Next();
  Frames(15);
  EXPECT_EQ(seen(), 1);
  // Nobody calls Next here, so the step from 1 to 2 is the carousel's own.
  Frames(155);
  EXPECT_EQ(seen(), 2);
  carousel->Destroy();
}

TEST_F(ChromeTest, LabelsTakeTurnsWithTheSharedCycle) {
  const auto first = std::make_shared<MovieClip>(), second = std::make_shared<MovieClip>();
  const auto labels = stage->AddChild(std::make_shared<RotationLabelView>(1, 5));
  labels->Update({first, second});
  LoopAnimationSynchronizer::Start();
  Frames(30);
  EXPECT_EQ(first->alpha, 1);
  // By now the turn has passed on: the second label has taken the place of the first as the child
  // at 0 and is fully opaque.
  Frames(62);
  EXPECT_EQ(labels->GetChildAt(0), second);
  EXPECT_EQ(second->alpha, 1);
}

TEST_F(ChromeTest, ACountdownMayBeDestroyedByItsTimeout) {
  Load(LinkageSWF::PVP_READY);
  Numbers told;
  std::shared_ptr<CountDownViewSwf> countdown;
  countdown = std::make_shared<CountDownViewSwf>(
      CountDownType::NORMAL, [&] { std::exchange(countdown, nullptr)->Destroy(); },
      [&](int count) { told.push_back(count); });
  countdown->StartCountDown(2);
  Frames(120);
  // The starting number and the final 0 are both told, so a countdown from 2 reports three times.
  EXPECT_EQ(told, (Numbers{2, 1, 0}));
  EXPECT_FALSE(countdown);
}

TEST_F(ChromeTest, UnseenTipsOfTheTypeComeFirst) {
  // Tip 1 is stored as seen, and the entry "x" is no number and has to be passed over.
  GamePlatform().preferences->SetString("_tips_", "1,x,");
  Numbers fresh;
  TipRotation tips;
  tips.Start(R"([{"id":1,"category":"pvp"},{"id":"2","category":"battle"},{"id":3,"category":"quest"}])", HintType::PVP,
             [&](const TipRotation::Tip& tip) { fresh.push_back(tip.isNew ? tip.id : 0); });
  Frames(20, 1);
  // Tip 2 is the only unseen one that suits PVP, as "battle" tips are shown there too, so it comes
  // first and is marked as new. The two after it are known already and are noted as 0. Tip 3 is a
  // "quest" tip and never gets into the stored list.
  EXPECT_EQ(fresh, (Numbers{2, 0, 0}));
  EXPECT_EQ(GamePlatform().preferences->GetString("_tips_"), "1,2,");
}

}  // namespace
}  // namespace game
