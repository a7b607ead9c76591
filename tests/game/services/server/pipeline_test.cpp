/*
 * Runs requests through the server pipeline against a fake HTTP transport and checks what goes out
 * and who is told of the outcome. Pipeline configures ServerClient, answers requests with whatever
 * `answer` holds, and writes events and callbacks into one ordered log. A test sets `answer`,
 * calls Send, then Heard, which turns the frames that the pipeline needs and hands back that log.
 * Caches builds on this to tell a stored reply from a fetched one. Session reuse, mock files and
 * the advice services are checked on the same fixture.
 */
#include <gtest/gtest.h>

#include "engine/base/crash_report.h"
#include "engine/base/crypt.h"
#include "engine/base/log.h"
#include "engine/base/preferences.h"
#include "engine/device/platform.h"
#include "engine/net/fake_http.h"
#include "engine/run/frame_loop.h"
#include "game/base/text/aes_utils.h"
#include "game/base/waiting/routine_host.h"
#include "game/services/app/protected_storage.h"
#include "game/services/server/ai_request.h"
#include "game/services/server/api_cache.h"
#include "game/services/server/api_clock.h"
#include "game/services/server/app_api.h"
#include "game/services/server/ciphers.h"
#include "game/services/server/endpoints.h"
#include "game/services/server/server_client.h"
#include "game/services/server/session_cache.h"
#include "tests/temporary_directory.h"

namespace game {
namespace {

using namespace APIFlags;
using Lines = std::vector<std::string>;

constexpr double NOON = 1750000800000 + 40 * 60'000;  // on the hour

struct Pipeline : testing::Test {
  Pipeline() {
    SetDataDirectory(folder.Path());
    ServerSettings settings;
    settings.Env.Domain = "example.com";
    settings.PayloadKey = ToHex("0123456789abcdef");
    settings.SessionFileKey = ToHex("fedcba9876543210");
    settings.PayloadMask = 0x11;
    settings.MoveScoring = {"https://ai.example.com", "sixteen-byte-key"};
    settings.MockFolder = folder.Path();
    ServerClient::Configure(settings);
    session.Session = "s1";
    // Hook and handler read the members at the time of the call, so a test may change `session` or
    // `answer` between requests, and retries get the answer that holds by then.
    ServerClient::GetHooks().Session = [this] { return session; };
    http.Handle("/", [this](const HttpRequest&) { return answer; });
    for (const auto& [event, name] : {std::pair{APIEvent::AppMaintenanceEvent, "maintenance"},
                                      {APIEvent::SessionExpiredEvent, "expired"},
                                      {APIEvent::SessionInvalidEvent, "invalid"},
                                      {APIEvent::TembrilTokenExpiredEvent, "token"},
                                      {APIEvent::AccountBanEvent, "ban"},
                                      {APIEvent::TembrilTokenOtherIdEvent, "other"},
                                      {APIEvent::AppUpdateEvent, "update"},
                                      {APIEvent::MasterUpdateErrorEvent, "master"},
                                      {APIEvent::LiveStatusEvent, "live"},
                                      {APIEvent::FirstPlayStatusEvent, "first play"}}) {
      subscriptions.push_back(AppAPI::Subscribe(event, [this, name = name](const APIEventArgs& args) {
        heard.push_back(name);
        // Kept so that a test can go on from the event as the game would, through its API,
        // Callback or Error.
        last = args;
      }));
    }
  }
  // Crash reports are kept outside the fixture, so one that a test provokes must not reach the
  // next test.
  ~Pipeline() override { ClearCrashReports(); }

  static FakeHttpAnswer Enciphered(const std::string& text) {
    return {.body = PayloadCipher::OfRequests().Encipher(text)};
  }
  // The time in the answer sets APIClock, so it matters to tests of the clock and the caches.
  static FakeHttpAnswer Success(const std::string& data, double time = NOON) {
    return Enciphered(JsonNode::Object({{"status", "0"}, {"time", time}, {"data", JsonNode::Parse(data)}}).Write());
  }
  std::string Envelope(size_t index) {
    // Five characters are the form field's "data=" before the ciphertext. An index without a
    // request throws.
    return PayloadCipher::OfRequests().Decipher(http.Requests().at(index).body.substr(5));
  }

  std::shared_ptr<AppAPI> Send(const APIRequest& request) {
    return request.Send([this](const JsonNode&) { heard.push_back("success"); },
                        [this](const APIError& error) { heard.emplace_back(EnumName(error.Status)); });
  }
  Lines Heard(int frames = 30) {
    // The default of 30 frames makes 3 s. Emptying the log on return means that the next call
    // reports only what came since.
    for (int i = 0; i < frames; ++i) loop.Frame(0.1f);
    return std::exchange(heard, {});
  }

  LogCapture log;
  TemporaryDirectory folder;
  FrameLoop loop;
  Platform platform;
  FakeHttpTransport& http = StandIn<FakeHttpTransport>(platform.http);
  ImmutableSessionModel session;
  FakeHttpAnswer answer;
  std::vector<Subscription> subscriptions;
  Lines heard;
  APIEventArgs last;
};

TEST_F(Pipeline, WritesTheEnvelope) {
  answer = Success("{}");
  Send(Endpoints::GachaMovieEndAPI("g", 1));
  Send(Endpoints::GetStaticDataAPI());
  Send(Endpoints::PvPBattleCupLeaveAPI("t"));
  Send(APIRequest("http://elsewhere.example.com/x"));
  Send(Endpoints::PvPBattleCupLeaveAPI(std::nullopt));
  // Requests must outlive the stopping of the game's routines; all of them are still unanswered
  // here.
  EngineUtils::StopAsyncRoutineAll();
  EXPECT_EQ(Heard(), Lines(4, "success"));
  EXPECT_EQ(http.Requests()[0].url, "https://api.example.com/api/gacha/movieend");
  EXPECT_EQ(Envelope(0), R"({"os":"A","version":"15.2.0","data":{"gacha_id":"g","banner_index":"1"},"session":"s1"})");
  // The static data request goes out readable and without a session, unlike the enciphered one
  // before it.
  EXPECT_EQ(http.Requests()[1].body, R"(data={"os":"A","version":"15.2.0","data":{}})");
  EXPECT_EQ(http.Requests()[2].url, "https://match.example.com/api/pvpbattle/cupleave");
  // A full address keeps its own host and path, but is raised to https.
  EXPECT_EQ(http.Requests()[3].url, "https://elsewhere.example.com/x");
  EXPECT_EQ(APIClock::Now(), NOON + 2000);
  EXPECT_EQ(AppAPI::RequestsUnderWay(), 0);
}

// The form of an answer decides its status. Ciphertext cut short is JSON_INVALID, while whole
// ciphertext around something other than JSON is STATUS_EMPTY. A readable answer is refused unless
// the request has PLAIN_ANSWER, with maintenance as the exception: it is heard even unenciphered.
TEST_F(Pipeline, EndsEachAnswerInOneWay) {
  const auto status = [](const std::string& name) { return Enciphered(R"({"status":")" + name + R"("})"); };
  // The app is 15.2.0, so 15.10.0 is newer only if the parts are compared as numbers; as text,
  // "15.10" would sort before "15.2" and no update would be asked for.
  const FakeHttpAnswer newer = Enciphered(R"({"status":"0","app_version":{"required":"15.10.0","latest":"16"}})");
  const struct {
    FakeHttpAnswer answer;
    unsigned flags;
    const char* outcome;
    // Requests sent in total. A failed connection, a 500 and an empty body are tried four times;
    // an answer with content that is merely wrong is not asked for again.
    size_t attempts = 1;
  } cases[] = {
      {{.connectionError = "cut"}, NONE, "WEB_EXCEPTION", 4},
      {{.status = 500, .body = "x"}, NONE, "WEB_EXCEPTION", 4},
      {{}, NONE, "STATUS_EMPTY", 4},
      {{.body = "<html>"}, NONE, "JSON_INVALID"},
      {{.body = status("0").body.substr(0, 70)}, NONE, "JSON_INVALID"},
      {Enciphered(""), NONE, "STATUS_EMPTY"},
      {Enciphered("no JSON"), NONE, "STATUS_EMPTY"},
      {{.body = R"({"status":"0"})"}, NONE, "RESPONSE_TEXT_INVALID"},
      {{.body = R"({"status":"0"})"}, PLAIN_ANSWER, "success"},
      {{.body = R"({"status":"errors.session.invalid"})"}, NONE, "RESPONSE_TEXT_INVALID"},
      {{.body = R"({"status":"errors.maintenance"})"}, NONE, "maintenance"},
      {status("errors.maintenance"), IGNORE_EVENTS, "ERRORS_MAINTENANCE"},
      {status("errors.session.expired"), NONE, "expired"},
      {status("errors.session.invalid"), NONE, "invalid"},
      {status("errors.tembrilplayertoken.expired"), NONE, "token"},
      {status("errors.generatesession.invaliduser"), NONE, "ban"},
      {status("errors.updatetembriltoken.otherid"), NONE, "other"},
      {status("errors.card.nocard"), NONE, "ERRORS_CARD_NOCARD"},
      {newer, NONE, "update"},
      {newer, IGNORE_VERSION, "success"},
      {newer, IGNORE_EVENTS, "success"},
  };
  for (const auto& one : cases) {
    answer = one.answer;
    const size_t before = http.Requests().size();
    Send(APIRequest("x", one.flags));
    // One entry exactly: an outcome told by an event must not reach the error callback as well.
    EXPECT_EQ(Heard(), Lines{one.outcome});
    EXPECT_EQ(http.Requests().size() - before, one.attempts) << one.outcome;
  }
}

TEST_F(Pipeline, WaitsBetweenAttemptsOnlyWithoutANetwork) {
  answer = {.connectionError = "cut"};
  StandIn<DesktopDevice>(platform.device).isOnline = false;
  Send(APIRequest("x", TRANSACTION).WithRetries(1, 5));
  // Seven seconds offline see both requests sent, yet no outcome, because the wait after the
  // second one is still running.
  EXPECT_EQ(Heard(70), Lines{});
  EXPECT_EQ(http.Requests().size(), 2u);
  StandIn<DesktopDevice>(platform.device).isOnline = true;
  // The network's return cuts that wait short, so the failure arrives within two frames.
  EXPECT_EQ(Heard(2), Lines{"WEB_EXCEPTION"});
  // A retry must repeat the first envelope to the letter; a fresh transaction id would make the
  // two differ.
  EXPECT_EQ(Envelope(0), Envelope(1));
}

TEST_F(Pipeline, AnExpiringSessionHoldsTheRequestBackUntilItIsRenewed) {
  answer = Success("{}");
  APIClock::ChangeLastServerTime(NOON);
  // With 59 s left the session already counts as expiring. The request is stopped before it
  // reaches the transport, and only the event tells of it.
  session.SessionExpire = NOON + 59'000;
  Send(Endpoints::VCItemAPI(VCItemId::CONTINUEGAME));
  EXPECT_EQ(Heard(), Lines{"expired"});
  EXPECT_TRUE(http.Requests().empty());

  ImmutableSessionModel renewed;
  renewed.Session = "s2";
  last.API->SendWithNewSession(renewed);
  // A second Send on a request already on its way adds nothing: one success and one request
  // follow. The hook still returns the old session, so "s2" can only come from the one passed in.
  last.API->Send();
  EXPECT_EQ(Heard(), Lines{"success"});
  ASSERT_EQ(http.Requests().size(), 1u);
  const JsonNode envelope = JsonNode::Parse(Envelope(0));
  EXPECT_EQ(envelope["session"].Value(), "s2");
  // The id starts with the server's time in whole seconds, 1750003200 for NOON, and a dash. Those
  // 11 characters and 8 more make 19.
  EXPECT_EQ(envelope["data"]["transaction_id"].Value().substr(0, 11), "1750003200-");
  EXPECT_EQ(envelope["data"]["transaction_id"].Value().size(), 19u);
}

TEST_F(Pipeline, AbortCallsNobodyBack) {
  answer = Success("{}");
  Send(APIRequest("x"))->Abort();
  // The count must fall at once, not when the answer would have come.
  EXPECT_EQ(AppAPI::RequestsUnderWay(), 0);
  EXPECT_EQ(Heard(), Lines{});
  // Resending straight after sending still ends in a single success.
  Send(APIRequest("x"))->Resend();
  EXPECT_EQ(Heard(), Lines{"success"});
}

TEST_F(Pipeline, TellsOfLiveStatusOnlyWhenItChanges) {
  answer = Enciphered(R"({"status":"0","live_status":"maintenance","data":{"firstplay_status":9}})");
  Send(APIRequest("x"));
  Send(APIRequest("x"));
  // The second answer repeats the live status and is silent about it, while the first play status
  // is told each time. Events come before the success callback.
  EXPECT_EQ(Heard(), (Lines{"live", "first play", "success", "first play", "success"}));
  answer = Success("{}");
  Send(APIRequest("x"));
  // An answer without a live status counts as a change from "maintenance".
  EXPECT_EQ(Heard(), (Lines{"live", "success"}));
}

TEST_F(Pipeline, LoadsAFailedMasterAgainOnceThePlayerHasReadOfIt) {
  bool isDamaged = true;
  // The first function loads a master from its address; the second is what clears the damage, so
  // the reload succeeds only if the pipeline has called it by then.
  ServerClient::GetHooks().CardMaster = {[&](const std::string& url) {
                                           heard.push_back("load " + url);
                                           if (isDamaged) throw std::runtime_error(std::string(300, 'x'));
                                           return NextFrame();
                                         },
                                         [&] { isDamaged = false; }};
  answer = Enciphered(R"({"status":"errors.card.nocard","card_master_url":"m"})");
  Send(APIRequest("x", NONE));
  // With NONE the address in the answer is left alone and the error goes straight to the caller.
  EXPECT_EQ(Heard(), Lines{"ERRORS_CARD_NOCARD"});
  Send(APIRequest("x"));
  EXPECT_EQ(Heard(), (Lines{"load m", "master"}));
  // The 300 characters of the exception are cut to 200 and marked with dots.
  EXPECT_EQ(last.Error, "データ[c]の取得に失敗しました。\n\n[" + std::string(200, 'x') + "...]");
  // While the player reads the message the request doesn't count as under way.
  EXPECT_EQ(AppAPI::RequestsUnderWay(), 0);
  last.Callback();
  // After the reload the caller gets the error of the original answer, which was held back until
  // then.
  EXPECT_EQ(Heard(), (Lines{"load m", "ERRORS_CARD_NOCARD"}));
}

TEST_F(Pipeline, ARecordThatCannotBeReadFailsItsTask) {
  struct Picky {
    explicit Picky(const JsonNode&) { throw std::runtime_error("wrong shape"); }
  };
  answer = Success("{}");
  Task<Picky> task = APIRequest("x").SendAsync<Picky>();
  Heard();
  // The record's own exception doesn't come through: the task fails with an APIErrorException, and
  // the cause is left as one crash report.
  EXPECT_THROW(task.Operation()->ThrowIfFailed(), APIErrorException);
  EXPECT_EQ(CrashReports().size(), 1u);
}

TEST_F(Pipeline, WithoutAnAccountAnswersComeFromFiles) {
  ServerSettings settings = ServerClient::Settings();
  settings.Env.Mode = AppMode::WITHOUT_ACCOUNT;
  ServerClient::Configure(settings);
  // The request's path becomes a file name under the mock folder, and the file holds readable
  // JSON. An endpoint without such a file ends in UNREGISTER_ERROR.
  WriteFile(folder / "Jsons/Dev/mock_api/top/info.txt", R"({"status":"0"})");
  Send(Endpoints::TopInfoAPI());
  Send(Endpoints::CupInfoAPI());
  EXPECT_EQ(Heard(), (Lines{"success", "UNREGISTER_ERROR"}));
  EXPECT_TRUE(http.Requests().empty());
}

struct Caches : Pipeline {
  // Whether it had to ask the server, whose time stands that many seconds after the hour.
  bool Asks(const APICache& cache, double seconds, const std::string& data = "{}") {
    APIClock::ChangeLastServerTime(NOON + seconds * 1000);
    answer = Success(data, NOON + seconds * 1000);
    bool isAnswered = false;
    cache.Retrieve<JsonNode>([&](std::shared_ptr<JsonNode>) { isAnswered = true; }, nullptr);
    // A stored entry calls back inside Retrieve, a server's answer only in a later frame. This
    // must therefore be read before Heard turns the frames.
    const bool asks = !isAnswered;
    Heard(5);
    EXPECT_TRUE(isAnswered);
    return asks;
  }
};

// Entries live 300 s, the last second included: one fetched at -400 still serves at -100 but not
// at -99. The one fetched at -99 is only 100 s old at +1, yet the hour has passed between them, so
// it is asked for anew.
TEST_F(Caches, EndWithTheirLifetimeTheHourOrAFailure) {
  EXPECT_TRUE(Asks(VsCpuAPICache(), -400));
  EXPECT_FALSE(Asks(VsCpuAPICache(), -100));
  EXPECT_TRUE(Asks(VsCpuAPICache(), -99));
  EXPECT_TRUE(Asks(VsCpuAPICache(), 1));
  APIClock::ChangeLastServerTime(NOON + 600'000);
  answer = {};
  // At +600 the entry is 599 s old, so this goes to the server and gets an empty answer. Both
  // callbacks may be null.
  VsCpuAPICache().Retrieve<JsonNode>(nullptr, nullptr);
  Heard();
  EXPECT_FALSE(VsCpuAPICache().HasCache());
}

TEST_F(Caches, AnAwaitedRetrievalThatFailsLeavesTheOldEntry) {
  const auto retrieve = [&] {
    auto task = AsyncAPICache::RetrieveAsync<JsonNode>(APICacheKeys::QUEST, [] { return APIRequest("x").SendAsync(); });
    Heard();
    return task.Operation()->Error() ? nullptr : *task.Operation()->value;
  };
  answer = Success("{}");
  const std::shared_ptr<JsonNode> first = retrieve();
  answer = {};
  // The server would now fail, so getting the same object proves that it wasn't asked.
  EXPECT_EQ(retrieve(), first);
  APIClock::ChangeLastServerTime(NOON + 301'000);
  EXPECT_EQ(retrieve(), nullptr);
  // At 301 s the entry is too old to serve and the caller gets the failure, but the table itself
  // still holds the object.
  EXPECT_EQ(APICacheTable::CachedData<JsonNode>(APICacheKeys::QUEST.Key), first);
}

TEST_F(Caches, TheGachaListFollowsItsHashAndItsPeriods) {
  const std::string list = R"({"gacha_list_hash":"a","gacha":[{"to_time":1750004200000}]})";  // 1000 s after the hour
  EXPECT_TRUE(Asks(GachaListAPICache(), 0, list));
  SetResultGachaListHash("b");
  // The announced hash "b" differs from the stored list's "a" and forces a fetch. The server
  // answers with "a" again, and that list must still serve a second later, or each call would ask.
  EXPECT_TRUE(Asks(GachaListAPICache(), 1, list));
  EXPECT_FALSE(Asks(GachaListAPICache(), 2, list));
  SetResultGachaListHash("a");
  EXPECT_FALSE(Asks(GachaListAPICache(), 500, list));
  // The list fetched at 1 serves at 500 but is too old at 690. At 701 age is no reason, the new
  // list being 11 s old; its gacha, however, ends 299 s later.
  EXPECT_TRUE(Asks(GachaListAPICache(), 690, list));
  EXPECT_TRUE(Asks(GachaListAPICache(), 701, list));
}

TEST_F(Pipeline, ASessionIsKeptInSecretAndReusedOnlyByItsOwner) {
  SessionCache::Save(ServerClient::ReadSession(JsonNode::Object({{"uuid", "my-uuid"},
                                                                 {"salt", "my-salt"},
                                                                 {"session", "t"},
                                                                 {"user_id", 7},
                                                                 {"session_expire", NOON + 60'000}})));
  EXPECT_THROW(ServerClient::ReadSession(JsonNode::Object()), std::runtime_error);
  EXPECT_EQ(DeviceProtectedStorage().GetString("Salt"), "my-salt");
  EXPECT_EQ(platform.preferences->GetString("Salt").find("my-salt"), std::string::npos);

  const SessionOwner me{"7", "my-uuid", "my-salt"};
  // Exactly 60 s must remain: at NOON they do, one millisecond later they don't. A time of 0,
  // which the clock shows before any answer, is refused too.
  EXPECT_TRUE(SessionReuseService::Reuse(NOON, me));
  EXPECT_FALSE(SessionReuseService::Reuse(NOON + 1, me));
  EXPECT_FALSE(SessionReuseService::Reuse(0, me));
  // Each of these differs from the owner in one field only, so each field is shown to count by
  // itself.
  for (const SessionOwner& other : {SessionOwner{"8", "my-uuid", "my-salt"},
                                    {"7", "u", "my-salt"},
                                    {"7", "my-uuid", "s"},
                                    {"7", "my-uuid", "my-salt", true}}) {
    EXPECT_FALSE(SessionReuseService::Reuse(NOON, other));
  }
  EXPECT_FALSE(log.Contains("my-"));
  // A file that can't be read means no session to reuse, not an exception.
  WriteFile(SessionCache::Path(), "damaged");
  EXPECT_FALSE(SessionReuseService::Reuse(NOON, me));
}

TEST_F(Pipeline, AdviceServicesAreAskedOnce) {
  const std::pair<FakeHttpAnswer, APIStatus> cases[] = {
      {{.body = AESUtils::ToZipAndEncode("[1]", "sixteen-byte-key")}, APIStatus::SUCCESS},
      {{.body = "zz"}, APIStatus::RESPONSE_TEXT_INVALID},
      {{400, R"({"status":"errors.deckrecommend.cannotcreatedeck"})"},
       APIStatus::ERRORS_DECKRECOMMEND_CANNOTCREATEDECK},
      {{400, "no JSON"}, APIStatus::WEB_EXCEPTION},
      {{.connectionError = "Operation timed out"}, APIStatus::WEB_EXCEPTION}};
  for (const auto& [given, expected] : cases) {
    answer = given;
    Task<AIAnswer> task = SendAIRequest(InferenceAIAPI("id", "PvE", "k", "m"));
    Heard(5);
    // The task itself succeeds even when the service fails; the failure is carried in the answer's
    // Error.
    const AIAnswer& result = task.Operation()->value.value();
    EXPECT_EQ(result.Error.value_or(APIError()).Status, expected);
    EXPECT_EQ(result.ResponseJSON != nullptr, expected == APIStatus::SUCCESS);
    EXPECT_EQ(result.IsTimeout, !given.connectionError.empty());
  }
  // One request per case: the connection failure, which ordinary requests try four times, isn't
  // repeated here.
  EXPECT_EQ(http.Requests().size(), std::size(cases));
  EXPECT_EQ(AESUtils::ToDecodeAndUnzip(http.Requests()[0].body, "sixteen-byte-key"),
            R"({"composed_id":"id","kifu_mode":"PvE","kifu":"k","master_data":"m"})");
}

}  // namespace
}  // namespace game
