// The whole program against the stand-in, from the title to a screen of the menu.
#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <optional>

#include "engine/base/files.h"
#include "engine/base/json.h"
#include "engine/base/log.h"
#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_element.h"
#include "engine/canvas/scroll_rect.h"
#include "engine/device/notifications.h"
#include "engine/device/platform.h"
#include "engine/draw/input.h"
#include "engine/media/audio_mixer.h"
#include "engine/run/frame_loop.h"
#include "engine/run/scene.h"
#include "engine/run/time.h"
#include "game/definitions/app/screens/menu.h"
#include "game/definitions/app/screens/profile.h"
#include "game/definitions/rewards/evo_item.h"
#include "game/models/selection/battle_answers.h"
#include "game/models/selection/quest.h"
#include "game/services/app/application_lock.h"
#include "game/services/app/device_setting.h"
#include "game/services/assets/audio_manager.h"
#include "game/services/assets/sounds.h"
#include "game/services/data/card_requests.h"
#include "game/services/data/user_manager.h"
#include "game/services/sdk/device_bridges.h"
#include "game/services/server/api_clock.h"
#include "game/services/server/device_identity.h"
#include "game/services/server/server_settings.h"
#include "game/ui/alerts/input_alerts.h"
#include "game/ui/cards/notifications/event_notification.h"
#include "game/ui/frame/bridge/battle_navigator.h"
#include "game/ui/frame/bridge/main_battle_bridge.h"
#include "game/ui/frame/cache_clear_service.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/pvp_ready_helper.h"
#include "game/ui/frame/screen_table.h"
#include "program/program.h"
#include "program/sign_in_question.h"
#include "standin/world.h"
#include "tests/temporary_directory.h"
#include "tools/folders.h"

namespace game {
namespace {

// Compares the beginning of a text, so a few words find a longer one. Texts on inactive objects
// are passed over; null means that none is shown.
CanvasText* FindText(std::string_view words) {
  for (const Scene* scene : GameScenes().Loaded())
    for (const SceneObject* root : scene->Roots())
      for (CanvasText* text : root->GetComponentsInChildren<CanvasText>())
        if (text->Object().ActiveInHierarchy() && text->text.starts_with(words)) return text;
  return nullptr;
}

float GainOf(const Handle<AudioSource>& source) {
  return source->Group()->gain->load();
}

// The device keeps a list of what was done, and it grows. Counting before and after gives the
// vibrations of this one call: 1, or 0 when the setting is off.
float VibrationsOf(void (*vibrate)()) {
  const auto& done = StandIn<DesktopDevice>(GamePlatform().device).done;
  const auto before = std::ranges::count(done, "vibrate");
  vibrate();
  return static_cast<float>(std::ranges::count(done, "vibrate") - before);
}

// The program is optional, so that a test can end it, change its files and start it again. The log
// and the folder are declared before it and outlive it.
struct Road : testing::Test {
  void Start(const std::string& server = "", std::string_view data = "player") {
    // The old program ends before the new one opens the same folder. Without a server the new one
    // has a world of its own, to which the tests give orders through World().
    running.reset();
    running.emplace(program::Options{
        .dataFolder = folder / data, .server = server, .width = 540, .height = 1200, .isHeadless = true});
  }
  // Who he is there, from the title on.
  std::uint64_t Player(const std::string& server = "", std::string_view data = "player") {
    Start(server, data);
    ReachMenu();
    return UserManager::Instance().User().UserId;
  }
  // The condition is never met, so exactly this many frames are asked for.
  void Pass(int frames) {
    running->StepUntil([] { return false; }, frames);
  }
  // And can tap: the lock is off, or an alert lies above it.
  bool Sees(std::string_view words) {
    // Waits for words and lock together, because a text can be drawn while touches are still
    // locked out. Under an alert the lock may stay on. When the steps run out the answer is false.
    // The 20 frames afterwards come before a tap or a picture, and the answer is the one from
    // before them.
    const bool isSeen = running->StepUntil(
        [&] { return FindText(words) && (!ApplicationLock::IsLocked() || MainSceneHelper::ExistedAlert()); });
    Pass(20);
    if (const char* pictures = std::getenv("PICTURES"))
      running->SavePicture(std::string(pictures) + "/" + std::to_string(looks++) + ".png");
    return isSeen;
  }
  // Two frames pass after each event, so that the program handles the first before the second
  // arrives.
  void Feed(const WindowEvent& first, WindowEvent::Kind then) {
    WindowEvent second = first;
    second.kind = then;
    for (const WindowEvent& event : {first, second}) {
      GameInput().Feed(event);
      Pass(2);
    }
  }
  void Tap(std::string_view words) {
    if (!Sees(words)) throw std::runtime_error("Not on the screen: " + std::string(words));
    // Searched again, as frames have passed since Sees found it. The middle of its area is taken
    // through the camera of its own canvas, which gives a place on the screen.
    SceneObject& text = FindText(words)->Object();
    const Rectangle area = RectOf(text).ScreenArea(*text.GetComponentInParent<Canvas>()->camera);
    Feed({WindowEvent::Kind::TOUCH_BEGAN, 0, area.x + area.width / 2, area.y + area.height / 2, ""},
         WindowEvent::Kind::TOUCH_ENDED);
  }
  void Back() { Feed({WindowEvent::Kind::KEY_DOWN, 0, 0, 0, "Escape"}, WindowEvent::Kind::KEY_UP); }

  template <class T>
  T Await(Task<T> task) {
    // The frames have to be run here, since the task goes on only while the program does. Its
    // result is then taken out as a co_await would take it.
    if (!running->StepUntil([&] { return task.IsDone(); })) throw std::runtime_error("The task does not end");
    return typename Task<T>::Awaiter(task.Operation()).await_resume();
  }

  void ReachMenu() {
    Tap("TAP TO START");
    Tap("メニュー");
    // Thrown rather than asserted: Player calls this and returns a value, where an ASSERT could
    // not be used, and a throw ends the whole test.
    if (!Sees("プレイヤー情報")) throw std::runtime_error("No menu");
  }

  LogCapture log;
  TemporaryDirectory folder;
  std::optional<program::Program> running;
  int looks = 0;
};

TEST_F(Road, LeadsToTheMenuAndBackAndKeepsThePlayer) {
  Start();
  ReachMenu();
  const auto player = UserManager::Instance().User().UserId;
  Tap("メッセージ履歴");
  Tap("ようこそ");
  Tap("閉じる");
  Back();
  ASSERT_TRUE(Sees("プレイヤー情報"));

  // Goes back to the title inside the running program. The second Start below is a real restart,
  // where the player has to come from the files.
  MainSceneHelper::SelectTab(TabContent::MENU, Content::TITLE);
  ASSERT_TRUE(Sees("TAP TO START"));
  ReachMenu();

  Start();
  ReachMenu();
  EXPECT_EQ(UserManager::Instance().User().UserId, player);
  // Covers all three ways to the menu, so a warning on one of them fails the test, even though
  // every screen came up.
  for (const std::string& line : log.Lines())
    EXPECT_FALSE(line.starts_with("error") || line.starts_with("warning")) << line;
}

TEST_F(Road, EveryFailureIsToldAndCanBeTriedAgain) {
  Start();
  // Ordered before the first frame, so the very first request already fails.
  running->World()->Order("down on");
  ASSERT_TRUE(Sees("リトライ"));
  running->World()->Order("down off");
  Tap("リトライ");

  running->World()->Order("cut /auth/uuid 4");
  Tap("TAP TO START");
  Tap("閉じる");  // which tries again
  Tap("メニュー");
  ASSERT_TRUE(Sees("プレイヤー情報"));

  running->World()->Order("cut /member/messagehistlist 4");
  Tap("メッセージ履歴");
  ASSERT_TRUE(Sees("閉じる"));
  // The failed screen must still be left with the back key, and the menu below it must work.
  Back();
  ASSERT_TRUE(Sees("プレイヤー情報"));

  running->World()->Order("maintenance on");
  Tap("メッセージ履歴");
  // During maintenance there is nothing to try again; the button ends the program.
  Tap("終 了");
  Pass(5);
  EXPECT_TRUE(running->HasQuit());
}

// What each control of the settings changes. Volumes are touched at a quarter of their way.
struct SettingEffect {
  const char* control;
  // A plain function pointer: the lambdas in the table capture nothing and look up the running
  // program's state at each call, so they work after a restart, too.
  float (*effect)();
  float before, after;
};
// Where it can, a row measures the effect and not the stored value: the gain of a playing sound, a
// vibration done. BattleNotificationToggle goes from 0 to 1 because the value behind it says
// "disabled". The turn's vibration must come on although the row before has switched the other one
// off.
const SettingEffect SETTING_EFFECTS[] = {
    {"BGMSlider", [] { return GainOf(AudioManager::GetPlayingEventsWithType(AudioType::BGM).front()); }, 1, 0.25f},
    {"SESlider", [] { return GainOf(AudioManager::PlayAudioEvent(SE::TAP_SELECT())); }, 1, 0.25f},
    {"VoiceSlider", [] { return GainOf(AudioManager::PlayAudioEvent("g5892c_detail")); }, 1, 0.25f},
    {"MovieSoundSlider", [] { return DeviceSetting::MovieSoundVolume(); }, 1, 0.25f},
    {"OperationNotificationToggle", []() -> float { return UserManager::Instance().Session.OperatingPush; }, 1, 0},
    {"BattleNotificationToggle", []() -> float { return PvPReadyHelper::DisabledPvPSetting(); }, 0, 1},
    {"CustomBattleInviteToggle", []() -> float { return UserManager::Instance().User().CustomBattleInvitePush; }, 1, 0},
    {"MovieToggle", []() -> float { return DeviceSetting::MovieEnabled(); }, 1, 0},
    {"BattleEffectToggle", []() -> float { return DeviceSetting::BattleEffectEnabled(); }, 1, 0},
    {"StampToggle", []() -> float { return DeviceSetting::StampEnabled(); }, 1, 0},
    {"ShowLikeToggle", []() -> float { return UserManager::Instance().User().IsShowLike; }, 1, 0},
    {"PowerUpToggle", []() -> float { return UserManager::Instance().User().IsPowerUpSuccessEnabled; }, 1, 0},
    {"VibrationToggle", [] { return VibrationsOf(VibrateService::Vibrate); }, 1, 0},
    {"TurnVibrationToggle", [] { return VibrationsOf(VibrateService::TurnVibrate); }, 0, 1},
};

TEST_F(Road, EachSettingDoesWhatItSaysAndStillDoesAfterARestart) {
  // Used again for the restart. The device's kind has to be set after each start, as the test sets
  // it on the running program's platform.
  const auto open = [this] {
    Start();
    ReachMenu();
    StandIn<DesktopDevice>(GamePlatform().device).kind = Device::Kind::Android;  // it vibrates
    Tap("プレイヤー情報");
    ASSERT_TRUE(Sees("自己紹介"));
  };
  open();
  for (const SettingEffect& setting : SETTING_EFFECTS) {
    SCOPED_TRACE(setting.control);
    SceneObject& control = *GameScenes().FindObject(setting.control);
    auto& list = *control.GetComponentInParent<ScrollRect>();
    // Worked out anew at each call, because the control moves with its list. A quarter of the
    // width is what sets a slider to 0.25; for a switch it is just a place on it.
    const auto place = [&] {
      const Rectangle area = RectOf(control).ScreenArea(*control.GetComponentInParent<Canvas>()->camera);
      return Vector2{area.x + area.width / 4, area.y + area.height / 2};
    };
    // Scrolls down from the top in steps of a twentieth until the control stands between 200 and
    // 900 of the window's 1200, which leaves room for the drag upwards. A control already there is
    // not scrolled to. The frame lets the list move before the place is read again.
    for (float y = 1; y >= 0 && (place().y < 200 || place().y > 900); y -= 0.05f) {
      list.SetNormalizedPosition({0, y});
      Pass(1);
    }

    const float listAt = list.content->AnchoredPosition().y;
    const Vector2 from = place();
    // Begins on the control itself and goes up by 60 in two moves. The page has to take the finger
    // over from the slider or the switch.
    for (const float way : {0.0f, 30.0f, 60.0f}) {
      const auto kind = way == 0 ? WindowEvent::Kind::TOUCH_BEGAN : WindowEvent::Kind::TOUCH_MOVED;
      GameInput().Feed({kind, 0, from.x, from.y - way, ""});
      Pass(2);
    }
    EXPECT_GT(list.content->AnchoredPosition().y, listAt + 30) << "the page does not follow the finger";
    GameInput().Feed({WindowEvent::Kind::TOUCH_ENDED, 0, from.x, from.y - 60, ""});
    // Lets the list come to rest, so that the place read for the tap below is where the control
    // stays.
    Pass(60);
    // A finger that only scrolled must not have changed the setting on which it began.
    EXPECT_NEAR(setting.effect(), setting.before, 0.01f) << "after a drag of the page";

    // Read again, since the drag has moved the control.
    const Vector2 touched = place();
    Feed({WindowEvent::Kind::TOUCH_BEGAN, 0, touched.x, touched.y, ""}, WindowEvent::Kind::TOUCH_ENDED);
    running->StepUntil([] { return !ApplicationLock::IsLocked(); });
    Pass(90);  // the films' volume is tried on the voices
    EXPECT_NEAR(setting.effect(), setting.after, 0.01f);
  }
  // Checked in a loop of its own, when all have been changed: this also finds a setting that a
  // later one has put back.
  open();
  for (const SettingEffect& setting : SETTING_EFFECTS)
    EXPECT_NEAR(setting.effect(), setting.after, 0.01f) << setting.control << " after a restart";
}

// Also where no list shows the goods, such as in an evolution.
TEST_F(Road, WhatWasOnSaleCanStillBeExchangedWhenItIsNot) {
  Start();
  ReachMenu();
  // The sale ended 1 second ago, while the goods are read as of 2 seconds ago. So the model still
  // has a sale that the server's clock has already closed.
  const double now = APIClock::Now();
  const JsonNode sale = JsonNode::Object({{"goods_id", 2}, {"sale_price", 1}, {"to_time", now - 1}});
  const JsonNode goods =
      JsonNode::Object({{"goods_id", 1}, {"price", 0}, {"evoitem_name", "宝玉"}, {"sale", JsonNode::Array({sale})}});
  const auto seenOnSale = std::make_shared<EvoItemModel>(goods, 0, now - 2);
  const ShopItemBuyFlow flow{ShopType::REVERSE_COIN, seenOnSale, nullptr, nullptr};
  Flows::Start(flow);
  ASSERT_TRUE(Sees("セール期間外です"));
  Tap("閉じる");
  // The same flow, with the same model, is started again. The first time told him that the sale is
  // over; this time the goods have to be offered.
  Flows::Start(flow);
  EXPECT_TRUE(Sees("宝玉"));
}

TEST_F(Road, NoEntryOfTheMenuLeavesTheLockOn) {
  Start();
  ReachMenu();
  for (const char* entry : {"プレイヤー情報", "データ引継ぎ", "駒図鑑", "お気に入り", "ギフトBOX", "戦友一覧",
                            "戦友承認", "戦友申請", "イベント用QRコード", "友達紹介", "星のかけら購入", "体力回復",
                            "駒箱拡張", "動画チャンネル", "公式サイト", "公式X"}) {
    SCOPED_TRACE(entry);
    Tap(entry);
    // Asserted, as a lock left on would make the taps on the following entries fail too and hide
    // which one was to blame.
    ASSERT_TRUE(running->StepUntil([] { return !ApplicationLock::IsLocked(); }));
    Pass(20);
    Back();
    // Some entries may lead to another tab, from where one step back is not the menu.
    if (MainSceneHelper::GetSelectedTabContent() != TabContent::MENU) Tap("メニュー");
    ASSERT_TRUE(Sees("プレイヤー情報"));
    ASSERT_FALSE(MainSceneHelper::Busy());
  }
}

TEST_F(Road, WhatClosesTheServiceIsToldOnTheTitleAndQuits) {
  for (const auto& [order, button] : {std::pair{"maintenance on", "終 了"}, {"ban on", "閉じる"}}) {
    SCOPED_TRACE(order);
    // Started anew for each case, since the first has quit the program.
    Start();
    ASSERT_TRUE(Sees("TAP TO START"));
    // Given when the title is already there, so that it is the tap on it that meets the closed
    // service.
    running->World()->Order(order);
    Tap("TAP TO START");
    Tap(button);
    Pass(5);
    EXPECT_TRUE(running->HasQuit());
  }
}

TEST_F(Road, ADownloadThatBreaksIsTakenUpAgain) {
  Start();
  running->World()->Order("cut /bundles/* always");
  // The download may begin before the title or after the tap on it, so either is waited for, and
  // the title is tapped when no alert has come yet.
  running->StepUntil([] { return MainSceneHelper::ExistedAlert() || FindText("TAP TO START"); });
  if (!MainSceneHelper::ExistedAlert()) Tap("TAP TO START");
  ASSERT_TRUE(Sees("リトライ"));
  running->World()->Order("clear");
  Tap("リトライ");
  // After the retry he may be on the home already or on the title once more. The 30 frames let a
  // change of screens finish before the title is looked for.
  running->StepUntil([] { return FindText("ソロプレイ") || FindText("TAP TO START"); });
  Pass(30);
  if (FindText("TAP TO START")) Tap("TAP TO START");
  EXPECT_TRUE(Sees("ソロプレイ"));
}

TEST_F(Road, AQuestTakesTheDeckIntoTheBattleSceneAndComesBack) {
  Start();
  ReachMenu();
  // An empty scene under the battle's name: the way there and back is tested without a battle
  // being built.
  GameScenes().Register("BattleMain", [] {});
  const CardDeck chosen = Await(BattleRepository::GetDeck(DeckKind::NORMAL, 1));
  const auto area = std::make_shared<QuestAreaModel>(
      JsonNode::Parse(R"({"area_id": "a1", "stage": [{"stage_id": "s1", "battle": 2}]})"), CurrentRewardReader());
  BattleNavigator::MoveToCpuBattle(ImmutableBattleModel::Create(area, area->Stages.at(0), chosen, {}, {}));
  ASSERT_TRUE(running->StepUntil([] { return GameScenes().Find("BattleMain"); }));
  EXPECT_FALSE(MainSceneHelper::IsAliveMainScene());
  // Built from the battle's side, when the main scene is gone, so the deck must have been carried
  // over.
  EXPECT_NE(Await(MainBattleBridge::BuildDeck(1, true)), nullptr);

  MainBattleBridge::BackToMain();
  // The main scene is made anew on the way back, so both its controller and the end of the lock
  // are waited for.
  EXPECT_TRUE(
      running->StepUntil([] { return MainSceneHelper::InitedRootController() && !ApplicationLock::IsLocked(); }));
}

TEST_F(Road, ThePlayerOutlivesTheClearingOfCaches) {
  Start();
  ReachMenu();
  const auto player = UserManager::Instance().User().UserId;
  Start();
  // The first round clears the needless caches and asks once; the second clears all of them and
  // asks twice. Between them the title has to come back, as the support button is tapped there
  // again.
  for (const char* words :
       {"サポート", "不要なキャッシュ削除", "は い", "サポート", "全てのキャッシュ削除", "は い", "は い"})
    Tap(words);
  ReachMenu();
  EXPECT_EQ(UserManager::Instance().User().UserId, player);
}

// The session of the last login can mend them. Without it nobody is given a new account in the place of his own.
TEST_F(Road, DamagedCredentialsAreMendedOrTold) {
  const std::string preferences = folder / "player/preferences.json";
  Start();
  ReachMenu();
  const auto player = UserManager::Instance().User().UserId;
  // The program is ended first, so that it cannot write the file again over the damage.
  running.reset();
  std::string text = ReadFile(preferences);
  // The name with its quotes and colon is 8 characters long, so 40 is the character at index 32 of
  // the value. One changed digit leaves the file readable, and just the credentials in it are
  // wrong.
  char& digit = text.at(text.find("\"Salt\":\"") + 40);
  digit = digit == '0' ? '1' : '0';
  WriteFile(preferences, text);
  Start();
  ReachMenu();
  EXPECT_EQ(UserManager::Instance().User().UserId, player);
  running.reset();

  text = ReadFile(preferences);
  // Without its last 10 characters the file is no longer whole JSON. The kept copy is cut as well,
  // or it would simply take the file's place.
  for (const char* copy : {"", ".kept"}) WriteFile(preferences + copy, text.substr(0, text.size() - 10));
  // Takes away the other thing from which he could be mended, wherever below the folder it lies.
  for (const std::string& file : ListFiles(folder.Path(), "s_8nD4sL2fG9.dat", Depth::Anywhere)) DeleteFile(file);
  Start();
  Tap("TAP TO START");
  ASSERT_TRUE(Sees("この端末に保存"));
  Tap("閉じる");
  // Closing the message leads back to the title and not into a game with a new account.
  EXPECT_TRUE(Sees("TAP TO START"));
  // The damaged text is put aside and not thrown away, so what is left of the credentials can
  // still be read.
  EXPECT_NE(ReadFile(preferences + ".damaged").find("Salt"), std::string::npos);
}

// Each world knows another player, and he is each of them again when he comes back, also after he has begun anew there.
TEST_F(Road, LeadsToOtherWorldsAndBackToHimself) {
  const std::string ann = folder / "ann", bob = folder / "bob";
  const standin::World annsWorld({.folder = ann, .content = ContentPath("")});
  const standin::World bobsWorld({.folder = bob, .content = ContentPath("")});
  // Three players in one data folder, one for each server. The empty server is the program's own
  // world.
  const auto home = Player(), atAnns = Player(ann), atBobs = Player(bob);
  EXPECT_EQ(Player(), home);
  EXPECT_EQ(Player(ann), atAnns);
  // The program running now is the one at Ann's, so she alone gets a new player; Bob's world and
  // his own must still know the old ones.
  CacheClearService::ForgetPlayer();
  const auto anewAtAnns = Player(ann);
  EXPECT_NE(anewAtAnns, atAnns);
  EXPECT_EQ(Player(bob), atBobs);
  EXPECT_EQ(Player(), home);
  EXPECT_EQ(Player(ann), anewAtAnns);

  // Older versions kept one player in a folder, and did not say which servers were his.
  running.reset();
  // Finds the folder of Bob's server by the player's number in its preferences, and lays its
  // contents straight into a data folder, as the older layout had them.
  for (const auto& files : std::filesystem::directory_iterator(folder / "player/servers"))
    if (std::string text = ReadFile(files.path() / "preferences.json"); text.find(NumberText(atBobs)) != text.npos)
      std::filesystem::copy(files, folder / "older", std::filesystem::copy_options::recursive);
  // He goes to Ann's first, where the old player is unknown and a new one is begun. That must not
  // cost him the one at Bob's.
  Start(ann, "older");
  for (const char* words : {"TAP TO START", "ゲームを始める", "メニュー"}) Tap(words);
  EXPECT_EQ(Player(bob, "older"), atBobs);
}

// Whichever version he has played with, whomever he has visited since, and whatever the servers have changed but their
// registration at the platform.
TEST_F(Road, IsHimselfOnServersWhoseKeysAndAddressHaveChanged) {
  const std::string others = folder / "player/servers", path = folder / "ann";
  // Optional, so that the world can be closed, its settings rewritten, and opened again.
  std::optional<standin::World> world;
  const auto openWorld = [&] { world.emplace(standin::WorldOptions{.folder = path, .content = ContentPath("")}); };
  // Reads the settings of Ann's world whatever folder it writes to, so Bob's becomes a copy that
  // differs in the names given. Port 0 asks the system for a free one, and the address changes
  // with it. Both copies are written, so that the kept one cannot bring the old values back.
  const auto changeSettings = [&](const std::string& at, std::initializer_list<const char*> names) {
    JsonNode settings = JsonNode::Parse(ReadFile(path + "/settings.json")).Set("port", 0).Set("play_port", 0);
    for (const char* name : names) settings.Set(name, std::string(32, 'a'));
    for (const char* copy : {"", ".kept"}) WriteFile(at + "/settings.json" + copy, settings.Write());
  };
  openWorld();
  const auto player = Player(path);
  const std::string id = world->Settings().Id(), earlierId = world->Settings().EarlierId();
  changeSettings(folder / "bob", {"sdk_game_id"});
  const standin::World bobsWorld({.folder = folder / "bob", .content = ContentPath("")});
  // The move in the second round needs the folder `game-` and id again, so the program must have
  // given it that name during the first.
  for (const std::string& name : {earlierId, id}) {
    running.reset();
    MoveFile(others + "/game-" + id, others + "/" + name);  // as older versions named it
    // Makes Bob's server a first visit in each round. It differs from Ann's in one setting besides
    // the ports, so it is the likeliest to be taken for hers.
    DeleteDirectory(others + "/game-" + bobsWorld.Settings().Id());
    Start(folder / "bob");
    for (const char* words : {"TAP TO START", "ゲームを始める", "メニュー"}) Tap(words);
    EXPECT_EQ(Player(path), player) << name;
  }

  // An older version that he starts once more knows nobody, and begins anew.
  EXPECT_NE(Player(path, "older"), player);
  running.reset();
  DeleteDirectory(others + "/" + earlierId);
  // Now there are two folders for the same server, and the one under the earlier name holds the
  // other player. The one under the present name has to win.
  MoveFile(folder / "older/servers/game-" + id, others + "/" + earlierId);
  EXPECT_EQ(Player(path), player);

  // The program and the world both end before the settings change. The two keys become different
  // ones, but `sdk_game_id` stays, and by that he is recognised.
  running.reset();
  world.reset();
  changeSettings(path, {"payload_key", "session_file_key"});
  openWorld();
  EXPECT_EQ(Player(path), player);
}

// Whoever runs a world can read there with what its players sign in.
TEST_F(Road, SignsInToEachWorldWithSomethingElse) {
  const standin::World annsWorld({.folder = folder / "ann", .content = ContentPath("")});
  const standin::World bobsWorld({.folder = folder / "bob", .content = ContentPath("")});
  const auto signIn = [this](const std::string& server) {
    Start(server);
    if (!Sees("TAP TO START")) throw std::runtime_error("No title");
    program::AskWhoSignsIn();
    // The sign-in is left open while the frames run, and its two questions are answered below;
    // Await then fetches what it gave.
    const Task<std::string> token = GamePlatform().signIns->LoginGoogle("");
    for (const char* question : {"Googleでの名前", "アンさんの合言葉"}) {
      if (!Sees(question)) throw std::runtime_error("Nobody asks him");
      // The text is put straight into the alert that holds the question. Name and password are the
      // same at both worlds, so a difference in the result can come from the world alone.
      FindText(question)->Object().GetComponentInParent<InputAlert>()->SetInputText("アン");
      Tap("入力完了");
    }
    return Await(token);
  };
  const std::string atAnns = signIn(folder / "ann");
  EXPECT_NE(signIn(folder / "bob"), atAnns);
  // Asked again at Ann's, it must be the same as before, or he would be somebody new there at each
  // sign-in.
  EXPECT_EQ(signIn(folder / "ann"), atAnns);
}

// As the page "データ引継ぎ" tells him. When he has taken along his world alone, that is enough, too.
TEST_F(Road, GoesOnOnAnotherComputerWhereHisFolderWasCopied) {
  const auto player = Player();
  running.reset();
  // Two ways to move house: `copy` gets the whole folder, `rest` the world and nothing else.
  MakeDirectory(folder / "rest");
  std::filesystem::copy(folder / "player", folder / "copy", std::filesystem::copy_options::recursive);
  std::filesystem::copy(folder / "player/world", folder / "rest/world", std::filesystem::copy_options::recursive);
  // The original goes, so that neither of them can still find something there.
  DeleteDirectory(folder / "player");
  EXPECT_EQ(Player("", "copy"), player);
  // With the whole folder his credentials came along, so the request that a new player makes is
  // not sent.
  EXPECT_EQ(std::ranges::count(running->World()->Requests(), "/auth/uuid"), 0);
  EXPECT_EQ(Player("", "rest"), player);
}

// What he logs in with stays until he has read that the world has lost him, and agreed.
TEST_F(Road, WhoIsUnknownBeginsAnewWhenHeWantsTo) {
  Player();
  running.reset();
  // The world forgets everyone, while what he signs in with stays in the folder.
  DeleteDirectory(folder / "player/world");
  // The first answer quits and must change nothing, so that the second start puts the same
  // question. Only the second answer begins anew.
  for (const char* answer : {"終 了", "ゲームを始める"}) {
    Start();
    Tap("TAP TO START");
    ASSERT_TRUE(Sees("この端末のログイン情報が、サーバーに残っていません。"));
    EXPECT_TRUE(DeviceIdentity::Current().HaveValidUUID());
    Tap(answer);
  }
  Tap("メニュー");
  EXPECT_TRUE(Sees("プレイヤー情報"));
}

TEST_F(Road, TheHomeIsAskedForUntilItComesAndStaysUsable) {
  Start();
  running->World()->Order("cut /top/info 4");
  Tap("TAP TO START");
  Tap("閉じる");

  Tap("鑑賞");
  // Nothing of the home is shown yet, although another tab can already be used.
  EXPECT_FALSE(FindText("ガチャ") || FindText("ソロプレイ") || FindText("体力"));
  // Coming back asks for the home once more, and this time it arrives.
  Tap("戻る");
  ASSERT_TRUE(Sees("ガチャ") && Sees("体力"));

  // Whether or not that screen exists, one step back is the home.
  MainSceneHelper::SelectTab(TabContent::PVP_BATTLE, Content::PROFILE_TOP);
  // Plain frames and no wait for words, as that screen may not exist and so has none to wait for.
  Pass(60);
  Back();
  ASSERT_TRUE(Sees("ソロプレイ"));
  Back();
  Tap("は い");
  Pass(5);
  EXPECT_TRUE(running->HasQuit());
}

// It may be silent from its first answer on, or from its second.
TEST_F(Road, APushServiceThatNeverAnswersKeepsNobodyFromPlaying) {
  // The sources are never completed, so their tasks stay open. With `forgets` the deletion is
  // answered as usual and the silence begins at the token; without it, already at the deletion.
  struct SilentService : DesktopPushService {
    SilentService(std::string file, bool forgets) : DesktopPushService(std::move(file)), forgets_(forgets) {}
    Task<> DeleteToken() override { return forgets_ ? DesktopPushService::DeleteToken() : never_.GetTask(); }
    Task<std::string> GetToken() override { return neverToken_.GetTask(); }

    const bool forgets_;
    CompletionSource<> never_;
    CompletionSource<std::string> neverToken_;
  };
  for (const bool forgets : {false, true}) {
    Start();
    // Exchanged before the first frame runs, so the program meets no other service. It has to give
    // up on the answer by itself before Sees runs out of steps.
    GamePlatform().push = std::make_unique<SilentService>(folder / "push", forgets);
    ASSERT_TRUE(Sees("Push通知の初期化に失敗しました。"));
    Tap("閉じる");
    EXPECT_TRUE(Sees("TAP TO START"));
  }
}

TEST_F(Road, InTheBackgroundAProgramStandsStillAndGoesOnWhenItIsBack) {
  Start();
  ReachMenu();
  GameLoop().SetPaused(true);
  // Two steps let the pause take hold before the count is read. The 300 after them must not add a
  // single frame.
  Pass(2);
  const int frame = GameTime().FrameCount();
  Pass(300);
  EXPECT_EQ(GameTime().FrameCount(), frame);
  GameLoop().SetPaused(false);
  // A whole screen is loaded after the pause, which shows that more than the frame count goes on.
  Tap("メッセージ履歴");
  EXPECT_TRUE(Sees("ようこそ"));
}

TEST_F(Road, TheBackKeyOnTheTitleAsksBeforeItQuits) {
  Start();
  ASSERT_TRUE(Sees("TAP TO START"));
  Back();
  ASSERT_TRUE(Sees("ゲームを終了しますか？"));
  // With the question open, the same key closes it and does not count as a yes. The third press
  // asks again.
  Back();
  EXPECT_FALSE(MainSceneHelper::ExistedAlert());
  Back();
  Tap("は い");
  Pass(5);
  EXPECT_TRUE(running->HasQuit());
}

}  // namespace
}  // namespace game
