#include <gtest/gtest.h>

#include "engine/base/crash_report.h"
#include "engine/base/crypt.h"
#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/base/preferences.h"
#include "engine/device/platform.h"
#include "engine/net/fake_http.h"
#include "engine/run/frame_loop.h"
#include "game/base/text/url_utils.h"
#include "game/services/sdk/device_bridges.h"
#include "game/services/sdk/kept_answers.h"
#include "game/services/sdk/sign_in_services.h"
#include "game/services/sdk/tembril_community.h"
#include "game/services/sdk/tembril_editor.h"
#include "tests/temporary_directory.h"

namespace game {
namespace {

using Lines = std::vector<std::string>;

struct Sdk : testing::Test {
  Sdk() {
    SdkSettings settings;
    settings.TwitterHost = settings.TwitterApiHost = settings.FacebookHost = "https://example.com";
    TembrilInitializer::InitializeOnStart(settings);
  }
  ~Sdk() override { ClearCrashReports(); }

  TembrilAPICallContext Call(const TembrilCall& call) {
    return call.Send([this](const std::string& json) { heard.push_back(json); },
                     [this](const TembrilError& error) {
                       heard.push_back(error.ErrorCode + " " + std::to_string(error.ResponseCode));
                     });
  }
  // Its result, or why it has failed.
  std::string Outcome(Task<std::string> task) {
    // At most 30 frames of half a second, 15 seconds in all, so a service's own time-out has to
    // come sooner to be seen.
    for (int i = 0; i < 30 && !task.IsDone(); ++i) loop.Frame(0.5f);
    try {
      task.Operation()->ThrowIfFailed();
      return task.Operation()->value.value();
    } catch (const std::exception& error) {
      return error.what();
    }
  }

  LogCapture log;
  FrameLoop loop;
  Platform platform;
  DesktopServerSdk& sdk = StandIn<DesktopServerSdk>(platform.serverSdk);
  DesktopDevice& device = StandIn<DesktopDevice>(platform.device);
  Lines heard;
};

TEST_F(Sdk, AnswersArriveInOrderOneAFrame) {
  sdk.FailNext("TembrilPaymentPurchase", 404, "PURCHASING_CANCELLED");
  Call(TembrilUserToken::CreatePlayer());
  // Cancelled before its answer, this call appears in heard neither as a result nor as an error.
  EXPECT_TRUE(Call(TembrilUserToken::GetPlayerStatus()).CancelAPICall());
  Call(TembrilPayment::Purchase(101, 1, 2));
  loop.Frame();
  EXPECT_EQ(heard.size(), 1u);
  for (int i = 0; i < 5; ++i) loop.Frame();
  EXPECT_EQ(heard, (Lines{R"({"player_id":"1001"})", "PURCHASING_CANCELLED 404"}));
}

TEST_F(Sdk, OnlyTheFirstWellFormedAnswerCounts) {
  sdk.delaySeconds = 100;
  for (int i = 0; i < 3; ++i) Call(TembrilBirthday::GetAgeZone());
  // Only the last one counts: the others have no colon, no number, or no call of that number. The
  // cut is at the first colon, so b:c stays whole.
  for (const char* message : {"no colon", "x:{}", "0:{}", R"(1:{"a":"b:c"})"})
    TembrilCallback::NotifyOnSuccess(message);
  // Call 1 has its answer and ignores another. 401.9 loses its fraction and becomes 401, rather
  // than being rounded to 402.
  for (const char* message : {"1:{}", "2:no JSON", R"(3:{"responseCode":401.9,"responseBodyJSON":null})"})
    TembrilCallback::NotifyOnError(message);
  for (int i = 0; i < 5; ++i) loop.Frame();
  EXPECT_EQ(heard, (Lines{R"({"a":"b:c"})", "INTERNAL_SERVER_ERROR 603", "SESSION_NOT_FOUND 401"}));
}

TEST_F(Sdk, TheUrlThatHasOpenedTheProgramGoesBackToThePlatform) {
  sdk.onLaunchUrl("game://invitation");
  loop.Frame();
  EXPECT_EQ(sdk.log, Lines{R"(TembrilAdSetLaunchURL {"url":"game://invitation"})"});
}

// The platform believes that it has delivered it, so a charge that cannot be read is one all the same.
TEST_F(Sdk, AnAnswerThatCameIsHandedOverWhateverItSays) {
  const TemporaryDirectory folder;
  SetDataDirectory(folder.Path());
  for (const auto& [answer, taken] :
       {std::pair{R"({"balances":[]})", R"({"balances":[]})"}, {"rubbish", "{}"}, {"  ", ""}}) {
    // The first line says what the call was about, the second is the answer. An unreadable answer
    // is handed over as {}, a blank one as an empty text.
    WriteFile(folder / "kept_answers/1", std::string("{\"product\":1}\n") + answer);
    std::string heard;
    TakeKeptAnswers([&](const JsonNode&, const JsonNode& text) { heard = text.Write(); });
    EXPECT_EQ(heard, taken) << answer;
    EXPECT_TRUE(ListFiles(folder / "kept_answers").empty());
  }

  // Nobody knows whose this one is: it is put aside, and reported once.
  WriteFile(folder / "kept_answers/1", "rubbish\n{}");
  // With a first line that cannot be read, the callback must not run. The file moves to damaged,
  // which ListFiles does not count.
  TakeKeptAnswers([](const JsonNode&, const JsonNode&) { FAIL(); });
  EXPECT_TRUE(ListFiles(folder / "kept_answers").empty());
  EXPECT_TRUE(FileExists(folder / "kept_answers/damaged/1"));
}

TEST(Tembril, ParametersLeaveOutWhatIsAbsentButArrays) {
  // A Label of 0 is a value and has to be written; absence is something else. An absent array is
  // the exception below and appears as null, an empty one as [].
  const TembrilProductCriteria products{.CurrencyId = 2, .Label = 0};
  const TembrilInventoryCriteria inventories;
  const TembrilGuildCriteria guilds{.PointFrom = 100};
  const std::pair<TembrilCall, const char*> cases[] = {
      {TembrilUserToken::CreatePlayer(), ""},
      {TembrilUserToken::CreatePlayerFromPassphraseWithPlayerId(5, std::nullopt),
       R"({"originalPlayerId":5,"keepOtherPlayerDevices":false})"},
      {TembrilPayment::GetProducts(&products, 1, 20),
       R"({"currencyId":2,"label":0,"productType":0,"page":1,"ipp":20})"},
      {TembrilInventory::GetInventories(1, 1, &inventories),
       R"({"page":1,"ipp":1,"onlyUnreceived":false,"type":-1,"types":null})"},
      {TembrilPayment::GetRemainingForCurrencyIds(std::vector<int>()), R"({"ids":[]})"},
      {TembrilGuild::SearchGuilds(&guilds, 1, 2), R"({"pointFrom":100,"page":1,"ipp":2})"},
  };
  for (const auto& [call, parameters] : cases) EXPECT_EQ(call.Parameters(), parameters) << call.EntryPoint();
}

TEST(Tembril, AnyBodyMakesACompleteError) {
  // Plain text is wrapped as an INTERNAL_CLIENT_ERROR with the text as its message; a body that is
  // JSON already gives its own detail.
  const TembrilError plain(600, "oops"),
      told(404, R"({"error_code":"MAIL_NOT_FOUND", "error_detail":{"consumed_yen":5}})");
  EXPECT_EQ(plain.ResponseBodyJSON, R"({"error_code":"INTERNAL_CLIENT_ERROR","error_detail":{"message":"oops"}})");
  EXPECT_EQ(told.ErrorDetailJSON, R"({"consumed_yen":5})");
  EXPECT_EQ(TembrilError(500, R"({"error_code":123})").ErrorDetailJSON, std::nullopt);
  for (const auto& [name, id] : {std::pair{"SYSTEM_FRIENDS_LIMIT_EXCEEDED", 57},
                                 {"CODE_GROUP_ALREADY_FILLED", 177},
                                 {"BUNDLE_ID_NOT_FOUND", 351},
                                 {"PLAYER_AlREADY_DELETED", 364},
                                 {"LOGIN_CANCELLED", 0}}) {
    TembrilError error;
    error.ErrorCode = name;
    EXPECT_EQ(error.getErrorId(), id) << name;
  }
}

TEST_F(Sdk, TheEditorFallsBackUnlessOneFunctionSucceeds) {
  using namespace TembrilEditorCaller;
  Register("T", "Good", [&](const JsonNode&) { heard.push_back("good"); });
  Register("T", "Bad", [](const JsonNode&) { throw std::runtime_error("bad"); });
  for (int i = 0; i < 2; ++i) Register("T", "Twice", [&](const JsonNode&) { heard.push_back("twice"); });
  // A handler that runs well leaves its name in small letters, the fallback the name with a
  // capital. Twice has two handlers, and neither runs.
  for (const char* name : {"Good", "Bad", "Twice", "None"})
    CallTembrilEditor("T", name, {}, [&] { heard.push_back(name); });
  EXPECT_EQ(heard, (Lines{"good", "Bad", "Twice", "None"}));
}

TEST_F(Sdk, TwitterProvesItsKeyAndChecksTheRedirect) {
  auto& http = StandIn<FakeHttpTransport>(platform.http);
  http.Handle("/2/oauth2/token", [](const HttpRequest&) { return FakeHttpAnswer{.body = R"({"access_token":"t"})"}; });
  std::string page;
  const auto signIn = [&](const char* redirect) {
    // redirect is copied because the browser callback outlives this call and is still in place for
    // the cancelled sign-in further down.
    device.browser = [&, redirect](const std::string& url) {
      // The service finds the redirect in this preference. With none given, ConsentTo makes one
      // from the page that was opened, and page is kept for the check below.
      platform.preferences->SetString("_COLLABORATION_INFOS_", redirect ? redirect : *ConsentTo(page = url) + ",other");
      return true;
    };
    return Outcome(TwitterV2Service::GetAccessTokenAsync());
  };
  EXPECT_EQ(signIn(nullptr), "t");
  const std::string body = http.Requests().at(0).body;
  // This is PKCE: the page shows only the hash of the verifier, and the token request sends the
  // verifier itself as its last field.
  EXPECT_EQ(UrlUtils::GetQuery(page, "code_challenge"), ToBase64Url(Sha256(body.substr(body.rfind('=') + 1))));
  EXPECT_EQ(signIn("kestrova://twitter?state=forged&code=c"), "Invalid state");
  EXPECT_EQ(signIn("kestrova://twitter?error=access_denied"), "access_denied");
  EXPECT_EQ(signIn(","), "Timeout");

  Task<std::string> cancelled = TwitterV2Service::GetAccessTokenAsync();
  TwitterV2Service::Cancel();
  EXPECT_EQ(Outcome(cancelled), "cancelled");
}

TEST_F(Sdk, ProvidersTellWhyTheyFail) {
  auto& providers = StandIn<DesktopSignIns>(platform.signIns);
  EXPECT_EQ(Outcome(LINEService::Login(true)), "line-access-token");
  // With nothing from Apple, the token passed in is the result; without one either, the sign-in
  // fails.
  providers.apple = {};
  providers.googleError = "no account";
  providers.line = {"CANCEL", ""};
  EXPECT_EQ(Outcome(AppleService::Login("known")), "known");
  EXPECT_EQ(Outcome(AppleService::Login(std::nullopt)), "id_token is null");
  EXPECT_EQ(Outcome(GoogleSigninService::GetIdToken()), "no account");
  EXPECT_EQ(Outcome(LINEService::Login(false)), "login canceled");
}

TEST_F(Sdk, RanksUnlockTheirAchievements) {
  auto& games = StandIn<DesktopGamesService>(platform.games);
  games.achievements = {{"a", "ランク10"}, {"b", "ランク30"}, {"c", "初勝利"}};
  GooglePlayService::Login([](bool) { GooglePlayService::LoadAchievement(); });
  for (int i = 0; i < 3; ++i) loop.Frame();
  // The rank is read from the title: 25 covers ランク10 but not ランク30, and a title without a rank
  // stays locked.
  GooglePlayService::UnlockRankAchievement(25);
  for (const Achievement& one : games.achievements) EXPECT_EQ(one.isUnlocked, one.id == "a");
  GooglePlayService::ShowAchievementUI();
  loop.Frame();
  ASSERT_EQ(WebViewPanel::All().size(), 1u);
  EXPECT_EQ(WebViewPanel::All()[0]->Lines()->at(2).words, "★ ランク10");
  WebViewPanel::All()[0]->Follow("app:close");
  EXPECT_TRUE(WebViewPanel::All().empty());
}

TEST_F(Sdk, SharesAndChecksTheStorage) {
  ShareService::ShareFacebook("a b", "https://x/?q=あ");
  // The quote is the text, two spaces and the link, all encoded. In u the link keeps its reserved
  // characters, and only あ turns into its UTF-8 bytes, E3 81 82.
  EXPECT_EQ(
      device.done.back(),
      "open "
      "https://example.com/sharer.php?quote=a%20b%20%20https%3A%2F%2Fx%2F%3Fq%3D%E3%81%82&u=https://x/?q=%E3%81%82");
  device.freeMegabytes = 399;
  EXPECT_THROW(StorageChecker::CheckRemainingStorage(), StorageChecker::StorageCheckerException);
  // 399 free megabytes are too few above, yet accepted once this status has been stored.
  platform.preferences->SetString(StorageChecker::DOWNLOAD_STATUS_CACHED_KEY, "0");
  EXPECT_NO_THROW(StorageChecker::CheckRemainingStorage());
}

}  // namespace
}  // namespace game
