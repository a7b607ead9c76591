// What lies over the screens of the whole program, with its own artwork: menus, hints, web pages, thumbnails.
#include <gtest/gtest.h>

#include <cstdlib>

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/device/web_view.h"
#include "engine/display/stage.h"
#include "engine/draw/input.h"
#include "game/base/view/layout_utils.h"
#include "game/definitions/app/screens/web.h"
#include "game/services/app/application_lock.h"
#include "game/services/data/static_data.h"
#include "game/services/data/user_manager.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/screen_operations.h"
#include "game/ui/menus/hint_panels.h"
#include "game/ui/menus/page_view_controller.h"
#include "game/ui/menus/select_menu.h"
#include "game/ui/thumbnails/card_thumbnail.h"
#include "game/ui/thumbnails/thumbnail_alerts.h"
#include "game/ui/widgets/icons/select_menu_icons.h"
#include "program/program.h"

namespace game {
namespace {

// By the name of a part, or by its text; the topmost that is seen.
DisplayObject* Find(DisplayObject& object, std::string_view name) {
  // What is hidden hides its children too. Children are searched before their parent and from the
  // last to the first, so the one drawn on top wins when several match.
  if (!object.visible) return nullptr;
  if (const auto* container = dynamic_cast<DisplayObjectContainer*>(&object)) {
    for (auto child = container->Children().rbegin(); child != container->Children().rend(); ++child)
      if (DisplayObject* found = Find(**child, name)) return found;
  }
  const auto* field = dynamic_cast<TextField*>(&object);
  return object.name == name || (field && field->text() == name) ? &object : nullptr;
}

// Starts the whole program without a window for each test. The log is declared before the program,
// so it captures the start and is still there when the program ends.
struct Menus : testing::Test {
  void SetUp() override {
    ASSERT_TRUE(running.StepUntil([this] {
      // Until the main scene exists, every 30th step taps the middle of the title, whenever that
      // may be ready. Afterwards the count stands still, so no tap strays onto the home.
      if (!MainScene::Instance() && ++frames % 30 == 0) Tap({270, 400});
      return MainSceneHelper::InitedRootController();
    }));
    Settle();
  }
  void TearDown() override {
    // Checked after each test of this fixture: a log line with these words fails it, whatever the
    // test was about.
    for (const std::string& line : log.Lines()) EXPECT_EQ(line.find("Art to be described"), line.npos) << line;
  }

  void Pass(int count) {
    // The condition is never met, so the full count of steps is run.
    running.StepUntil([] { return false; }, count);
  }
  // The 30 steps come before the wait for the lock, because what a touch has begun may not have
  // taken the lock yet, and a wait at once would end too early. With PICTURES set, each call also
  // saves a picture, numbered by `looks` so that none overwrites another of the same test.
  void Settle() {
    Pass(30);
    running.StepUntil([] { return !ApplicationLock::IsLocked(); });
    Pass(10);
    const std::string test = testing::UnitTest::GetInstance()->current_test_info()->name();
    if (const char* pictures = std::getenv("PICTURES"))
      running.SavePicture(std::string(pictures) + "/" + test + std::to_string(looks++) + ".png");
  }
  // Feeds both events without a step between and does not settle. Whoever taps a place rather than
  // a name has to do that himself.
  static void Tap(Vector2 place) {
    for (const auto kind : {WindowEvent::Kind::TOUCH_BEGAN, WindowEvent::Kind::TOUCH_ENDED})
      GameInput().Feed({kind, 0, place.x, place.y, ""});
  }
  // Looks on the modal layer alone and throws when nothing is found, so a test cannot go on after
  // a tap that hit nothing. The middle is measured on the stage and fed as a place in the window,
  // so the two must agree.
  void Tap(std::string_view name) {
    const DisplayObject* target = Find(Layer(), name);
    if (!target) throw std::runtime_error("Not on the screen: " + std::string(name));
    const Rectangle area = target->GetBounds(target->stage());
    Tap({area.x + area.width / 2, area.y + area.height / 2});
    Settle();
  }
  void Back() {
    for (const auto kind : {WindowEvent::Kind::KEY_DOWN, WindowEvent::Kind::KEY_UP}) {
      GameInput().Feed({kind, 0, 0, 0, "Escape"});
      Pass(2);
    }
    Settle();
  }
  static DisplayObjectContainer& Layer() { return *CameraHelper::ModalLayer(); }
  // Set to be new and of a high rarity, so that a thumbnail has marks to show which the test of
  // the pool can then look for.
  static MetaCard Card() {
    auto card = std::make_shared<MetaCardModel>();
    card->Id = card->AssetId = "c13", card->Name_JP = "試しの駒";
    card->Tribe = Tribe::DRAGON, card->Rarity = Rarity::RATE_9;
    card->Level = 12, card->MaxLevel = 99, card->IsNew = true;
    return card;
  }

  LogCapture log;
  program::Program running{{.width = 540, .height = 960, .isHeadless = true}};
  int frames = 0, looks = 0;
};

// The items filtered here are themselves indexes of the three rows, so item 2 passes when row 2 is
// checked.
struct Tribes : AbstractFilterInfo<int> {
  Tribes() : AbstractFilterInfo("属性") { SetSeconds(3); }
  std::string GetSecondTitle(int index) const override { return std::array{"神", "魔", "竜"}.at(index); }
  MenuIcon CreateTitleIcon() const override { return SelectMenuIconFactory::Tribe(); }
  MenuIcon CreateSecondIconAt(int index) const override {
    // Rows count from 0 and the tribes shown here from 1: row 2 is the tribe with the value 3.
    return SelectMenuIconFactory::TribeAt(static_cast<Tribe>(index + 1));
  }
  std::vector<int> Filter(std::vector<int> items) const override {
    // With no row checked everything passes. Without this condition an untouched filter would
    // remove every item.
    if (IsExistCheckedFilter()) std::erase_if(items, [this](int item) { return !Seconds.at(item)->Checked; });
    return items;
  }
};

TEST_F(Menus, AFilterIsChosenOnTwoLevelsAndItsMenuEndsInItsOwnCallback) {
  const auto groups = std::make_shared<FilterInfoList<int>>();
  groups->AddFilterInfo(std::make_shared<Tribes>());
  const auto menu = std::make_shared<MultiFilterViewController>(Layer(), groups);
  // The menu is ended from inside its own callback. The test's pointer keeps the object itself, so
  // it can still be asked about its state below.
  menu->CompleteCallback = [&] { menu->Destroy(); };
  AppViewController::Present(menu);
  Settle();
  // The first tap opens the group. Then 神, 竜 and 魔 are checked and 神 is unchecked again, which
  // leaves rows 1 and 2, so {0, 1, 2, 0} is filtered to {1, 2}.
  for (const char* row : {"属性", "神", "竜", "魔", "神"}) Tap(row);
  // The first step back leaves the rows of the group and the menu lives on; the second ends it.
  Back();
  EXPECT_FALSE(menu->IsDestroyed());
  Back();
  EXPECT_TRUE(menu->IsDestroyed());
  EXPECT_TRUE(menu->IsUpdatedState());
  EXPECT_EQ(groups->Filter({0, 1, 2, 0}), (std::vector{1, 2}));
  EXPECT_FALSE(CanvasAlert::IsActive());  // the home has not heard the key
}

TEST_F(Menus, ATapOnADisabledRowNeitherChoosesNorCloses) {
  const MenuEntries rows{std::make_shared<SelectMenuInfo>(SelectMenuInfo{.Title = "冬", .ButtonEnabled = false}),
                         std::make_shared<SelectMenuInfo>(SelectMenuInfo{.Title = "春"})};
  const auto menu = std::make_shared<SelectMenuViewController>(Layer(), "開催シーズン選択", rows);
  // Both callbacks write into one list, so the single comparison shows that the disabled row told
  // nothing and that no closing was told either.
  std::vector<std::string> told;
  menu->SelectMenuCellCallback = [&](int, const SelectMenuInfo& row) { told.push_back(row.Title); };
  menu->CloseCallback = [&] { told.emplace_back("閉じる"); };
  AppViewController::Present(menu);
  Settle();
  Tap("冬");
  Tap("春");
  EXPECT_EQ(told, std::vector<std::string>{"春"});
  // The callbacks refer to locals of this test, so the menu is ended before those go.
  menu->Destroy();
}

TEST_F(Menus, OnlyOneRadioEntryIsChecked) {
  // Both entries ask to be checked; the menu keeps the first and clears the other.
  const MenuEntries entries{RadioButtonInfo("入手順", true), RadioButtonInfo("レベル順", true)};
  const auto menu = std::make_shared<RadioButtonMenuViewController>(Layer(), "並び順", entries);
  EXPECT_EQ(menu->CheckedIndexes(), std::vector{0});
  AppViewController::Present(menu);
  Settle();
  Tap("レベル順");
  // A tap on the entry that is already checked must leave it checked, unlike a check box.
  Tap("レベル順");
  EXPECT_EQ(menu->CheckedIndexes(), std::vector{1});
  EXPECT_THROW(menu->SetSelectMenuInfoList({CheckBoxInfo("別", false)}), std::invalid_argument);
}

TEST_F(Menus, ClosingAHintSetsItsFlag) {
  const TutorialFlag& flag = TutorialFlagList::HINT_ROYALMEDAL;
  // Starts from a status of zeros, so that the hint is still required whatever the player had seen
  // before.
  UserManager::Instance().ChangeTutorialStatus(std::string(100, '0'));
  HintPanelFactory::PresentTutorialHint(flag);
  Settle();
  // Showing the hint is not enough to set the flag; the button that closes it does that.
  EXPECT_TRUE(flag.IsRequired());
  Tap("button_mc");
  EXPECT_TRUE(flag.IsCompleted());
  EXPECT_EQ(Find(Layer(), flag.PanelTitle), nullptr);
}

TEST_F(Menus, OnlyOurOwnPagesLearnTheSession) {
  std::string result;
  PresentModalWebViewController(Layer(), {.url = StaticData::Instance().TwitterURL,
                                          .closed = [&](const WebViewResult& said) { result = said.text; }});
  Settle();
  ASSERT_EQ(WebViewPanel::All().size(), 1u);
  WebViewPanel& page = *WebViewPanel::All().front();
  EXPECT_NE(page.Url().find("session="), std::string::npos);
  EXPECT_EQ(page.Scripts().size(), 1u);
  // The same page under another host name. It would get a second script if the name were not
  // compared, so the count has to stay at 1.
  page.LoadUrl(Replace(StaticData::Instance().TwitterURL, "127.0.0.1", "localhost"));  // somebody else's name
  Pass(5);
  EXPECT_EQ(page.Scripts().size(), 1u);

  // Both messages open something over the page. It is hidden meanwhile, and the back key has to
  // bring it back instead of closing it.
  for (const char* told : {"copy?msg=abc", "missionMovie?url=none"}) {
    page.Say(told);
    Settle();
    EXPECT_FALSE(page.IsVisible()) << told;
    Back();
    EXPECT_TRUE(page.IsVisible()) << told;
  }
  // This message closes the view. The query `pack=3` reaches the callback as `selectPack=3`, and
  // `page` must not be used from here on, since the list of panels is empty afterwards.
  page.Say("selectPack?pack=3");
  Pass(5);
  EXPECT_EQ(result, "selectPack=3");
  EXPECT_TRUE(WebViewPanel::All().empty());
  EXPECT_FALSE(MainSceneHelper::ExistedWebView());
}

TEST_F(Menus, NoPageNamesAnotherThatMayLinkTheAccount) {
  const std::string opened = StaticData::Instance().ChangeDeviceMenuURL;
  const std::string strange = Replace(opened, "127.0.0.1", "localhost");
  PresentModalWebViewController(Layer(), {.content = Content::WEBVIEW_CHANGE_DEVICE_MENU, .url = opened});
  Settle();
  const auto page = []() -> WebViewPanel& { return *WebViewPanel::All().at(0); };  // each address has its own
  // The expired session names the page to go on to, here one under a strange host name.
  page().Say("session?status=errors.session.expired&callbackurl=" + strange);
  Settle();
  // Asserted, because the checks below prove something only when the strange page is really the
  // one that speaks.
  ASSERT_TRUE(page().Url().starts_with(strange)) << page().Url();
  page().Say("changeDeviceConnectGoogle?idToken=of-a-stranger");
  Settle();
  EXPECT_FALSE(CanvasAlert::IsActive());
  EXPECT_TRUE(page().IsVisible());
}

TEST_F(Menus, APooledThumbnailKeepsNothingOfItsLastCard) {
  // Emptied first, so that the pool holds nothing but what this test gives back.
  CardThumbnailSwf::ClearCache();
  int taps = 0;
  const auto first = Layer().AddChild(CardThumbnailSwf::Create([&](CardThumbnailSwf&) { ++taps; }, true, true));
  first->Update(Card(), CardSort::HP);
  first->SetDisableReason(CardDisableReason::BUSY);
  first->SetChecked(true);
  Tap("bw_mc");
  first->Destroy();
  // Destroyed twice on purpose. Had it gone into the pool twice, the two Create calls below would
  // both hand it out.
  first->Destroy();

  const auto second = Layer().AddChild(CardThumbnailSwf::Create(nullptr, false, false));
  // `first` still holds the object, so its address cannot have been used again by chance: equal
  // pointers mean that it came from the pool.
  EXPECT_EQ(second, first);
  EXPECT_NE(CardThumbnailSwf::Create(nullptr, false, false), first);
  EXPECT_TRUE(second->Enabled() && second->InvalidCard());
  EXPECT_FALSE(second->Checked() || second->IsNew());
  EXPECT_EQ(Find(*second, "rarityBadge_mc"), nullptr);
  Tap("bw_mc");
  // The one tap is that of the first owner. Had his callback been left in the thumbnail, this
  // would be 2.
  EXPECT_EQ(taps, 1);
}

TEST_F(Menus, RewardsAreShownInAnAlert) {
  const auto gold = std::make_shared<IReward>();
  gold->Amount = 1500, gold->DetailName = "1500ゴールド";
  const auto card = std::make_shared<CardReward>();
  card->Card = Card(), card->DetailName = card->Card->Name_JP;
  int chosen = 0;
  const auto alert = RewardAlert::CreateAsync("報酬獲得", {{gold, RewardType::GOLD}, {card, RewardType::CARD}}, {},
                                              [&](const CanvasAlert&, int index) { chosen = index; });
  Settle();
  // The task is done once the alert is shown; the choice comes later, through the callback.
  EXPECT_TRUE(alert.IsDone());
  Back();
  EXPECT_EQ(chosen, AlertIndex::CLOSE);
}

// Starts on page 1 of five and makes AddChildren public, so that a test can call it.
struct FivePages : PageViewController {
  explicit FivePages(DisplayObjectContainer& container) : PageViewController(container, 1, 1) {}
  int GetTotalHorizontalPages() const override { return 5; }
  using PageViewController::AddChildren;
};

TEST_F(Menus, PagesWrapAroundAndComeInFromTheSideOfTheirArrow) {
  const auto pages = std::make_shared<FivePages>(Layer());
  AppViewController::Present(pages);
  pages->AddChildren();
  // One back from page 1 is page 5. Before a frame has passed, the new page stands a full stage
  // width to the left, and it slides to 0 from there.
  pages->PrevHorizontalPage();
  EXPECT_EQ(pages->CurrentHorizontalPage, 5);
  EXPECT_EQ(pages->CurrentPageViewPosition().x, -LayoutUtils::STAGE_W);
  Settle();
  EXPECT_EQ(pages->CurrentPageViewPosition().x, 0);
  // The arrow at the right edge, 15 units inside it. One on from page 5 is page 1.
  Tap({LayoutUtils::STAGE_W - 15, 0.46f * LayoutUtils::STAGE_H + 15});
  Settle();
  EXPECT_EQ(pages->CurrentHorizontalPage, 1);
}

}  // namespace
}  // namespace game
