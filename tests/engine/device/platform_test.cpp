#include "engine/device/platform.h"

#include <gtest/gtest.h>

#include <chrono>
#include <fstream>
#include <mutex>
#include <optional>
#include <set>

#include "engine/base/files.h"
#include "engine/base/json.h"
#include "engine/net/fake_http.h"
#include "engine/run/frame_loop.h"
#include "tests/engine/net/raw_server.h"
#include "tests/temporary_directory.h"

using namespace engine;

namespace {

// Steps the loop until the task is done and hands out its value, or throws the error it failed
// with. The limit of 1000 frames keeps a task that never ends from hanging the tests.
template <class T>
T Result(FrameLoop& loop, Task<T> task) {
  for (int frame = 0; !task.IsDone() && frame < 1000; ++frame) loop.Frame();
  task.Operation()->ThrowIfFailed();
  // A task of void has no value to read, so this branch must be dropped at compile time.
  if constexpr (!std::is_void_v<T>) return *task.Operation()->value;
}

}  // namespace

TEST(Platform, DeviceAnswersAsChosenAndOpensNothing) {
  FrameLoop loop;
  Platform platform;
  auto& device = StandIn<DesktopDevice>(GamePlatform().device);
  // This browser turns down the mailto address opened next, yet the request is still expected in
  // the list of things done.
  device.browser = [](const std::string& url) { return url.starts_with("https://"); };
  device.OpenUrl("mailto:?subject=x");
  device.CopyToClipboard("id 5");
  EXPECT_EQ(device.done, (std::vector<std::string>{"open mailto:?subject=x", "copy id 5"}));

  device.refusedPermissions = {"fine"};
  // Answers keep the order of the question: "coarse" is granted, and the refused "fine" is false.
  EXPECT_EQ(Result(loop, device.RequestPermissions({"coarse", "fine"})), (std::vector<bool>{true, false}));
  // One megabyte less than what is asked for below.
  device.freeMegabytes = 399;
  EXPECT_FALSE(device.HasFreeStorage(400));
  device.isOnline = false;
  EXPECT_EQ(device.LocalAddress(), "0.0.0.0");
  device.locationOutcome = LocationStatus::Failed;
  device.StartLocation(500);
  EXPECT_EQ(device.GetLocationStatus(), LocationStatus::Failed);
}

TEST(Platform, WebRequestsMoveWithTheFrames) {
  FrameLoop loop;
  Platform platform;
  StandIn<FakeHttpTransport>(platform.http).Handle("/", [](auto&) { return FakeHttpAnswer{.body = "hello"}; });
  const auto call = platform.http->Send({.url = "https://any.example/"});
  // Sending alone finishes nothing; the answer arrives with the next frame.
  EXPECT_FALSE(call->IsDone());
  loop.Frame();
  EXPECT_EQ(call->Body(), "hello");
}

TEST(Platform, PushTokensTopicsAndMessages) {
  TemporaryDirectory folder;
  // This line is there before the platform starts, so it counts as old and must not be delivered
  // later.
  std::ofstream(folder / "push_messages.txt") << "{\"body\":\"old\"}\n";
  FrameLoop loop;
  Platform platform({.folder = folder.Path()});
  auto& push = StandIn<DesktopPushService>(platform.push);
  EXPECT_EQ(Result(loop, push.GetToken()), "desktop-token");
  Result(loop, push.Subscribe("important"));
  Result(loop, push.Subscribe("operating7"));
  Result(loop, push.Unsubscribe("important"));
  EXPECT_EQ(push.topics, std::vector<std::string>{"operating7"});

  std::vector<PushMessage> messages;
  push.onMessage = [&](const PushMessage& message) { messages.push_back(message); };
  // Appending keeps the old line in place, as the service has to go on reading from behind it.
  std::ofstream file(folder / "push_messages.txt", std::ios::app);
  // Four pieces give two messages: "nonsense" is skipped, and the last piece has no line end yet,
  // so it is not delivered. The flush is needed because the file stays open while the frame reads
  // it.
  file << "{\"data\":{\"push_id\":\"U1\"},\"body\":\"Hello\"}\nnonsense\n{\"opened\":true}\n{\"half" << std::flush;
  loop.Frame();
  ASSERT_EQ(messages.size(), 2u);
  EXPECT_EQ(messages[0].data->at("push_id"), "U1");
  EXPECT_EQ(messages[0].body, "Hello");
  EXPECT_FALSE(messages[1].data);
  EXPECT_TRUE(messages[1].wasOpened);

  // From here on the service fails, and Result() passes the failure on as an exception.
  push.failure = "no service";
  EXPECT_THROW(Result(loop, push.GetToken()), std::runtime_error);
  EXPECT_TRUE(Result(loop, platform.localNotifications->RequestPermission()));
}

TEST(Platform, SignInsAnswerOrFail) {
  FrameLoop loop;
  Platform platform;
  auto& signIns = StandIn<DesktopSignIns>(platform.signIns);
  EXPECT_EQ(Result(loop, signIns.LoginGoogle("client")), "google-id-token");
  // The error belongs to Google alone; the other sign-in below still succeeds.
  signIns.googleError = "cancelled";
  EXPECT_THROW(Result(loop, signIns.LoginGoogle("client")), std::runtime_error);
  EXPECT_EQ(Result(loop, signIns.LoginLine("1")).code, "SUCCESS");

  // Consent leads back to the redirect_uri with the state unchanged and a code added; scope and
  // challenge are left out.
  EXPECT_EQ(ConsentTo("https://t.example/i/oauth2/authorize?response_type=code&client_id=c&redirect_uri=app://home"
                      "&scope=a%20b&state=0123&code_challenge=x"),
            "app://home?state=0123&code=desktop-code");
  // Here "state=1" is only part of a text to share, so there is nothing to consent to.
  EXPECT_EQ(ConsentTo("https://t.example/intent/tweet?text=state=1"), std::nullopt);
}

TEST(Platform, WebPagesGreetAfterEachLoad) {
  FrameLoop loop;
  Platform platform({.webPage = {.contents = "<a href='app:moveTo?page=news'>News"}});
  std::string told;
  auto view = platform.makeWebView(true, {.message = [&](const std::string& message) { told += message + ";"; }});
  ASSERT_EQ(WebViewPanel::All().size(), 1u);
  WebViewPanel& panel = *WebViewPanel::All()[0];
  view->LoadUrl("https://a.example/");
  // The second load comes before a frame has run, so it replaces the first and the page greets
  // once, not twice.
  view->LoadUrl("https://b.example/");
  EXPECT_EQ(told, "");
  loop.Frame();
  ASSERT_EQ(panel.Lines()->size(), 1u);
  // Following an app: link reaches the message callback without the prefix, as "moveTo?page=news".
  panel.Follow(panel.Lines()->front().link);
  EXPECT_EQ(told, "hideIndicator;moveTo?page=news;");
  view->EvaluateScript("acknowledge()");
  EXPECT_EQ(panel.Scripts(), std::vector<std::string>{"acknowledge()"});
  // This script counts as a new load, so the greeting comes again with the next frame.
  view->EvaluateScript("reload()");
  loop.Frame();
  EXPECT_EQ(told, "hideIndicator;moveTo?page=news;hideIndicator;");

  view->LoadUrl("https://c.example/");
  // The view goes while its load is still waiting. The next frame must not greet for it, and its
  // panel leaves the list.
  view = nullptr;
  loop.Frame();
  EXPECT_TRUE(WebViewPanel::All().empty());
  // The callback destroys the view that is calling it, so the view's code must not touch its own
  // members after telling a message.
  view = platform.makeWebView(true, {.message = [&](const std::string&) { view = nullptr; }});
  view->LoadUrl("https://d.example/");
  loop.Frame();
  EXPECT_EQ(view, nullptr);
}

// --- The server platform's library

namespace {

// Holds one library over a settings file in a temporary folder. Members are destroyed in reverse
// order, so the folder and the loop outlive the library that uses them.
class Sdk : public testing::Test {
 protected:
  Sdk() { Restart(); }

  // Stands for a new start of the app: the library is new, but it reads the same platform.json.
  void Restart() {
    library = std::make_unique<DesktopServerSdk>(folder / "platform.json");
    library->Initialize({});
    library->SetReceiver([this](bool isSuccess, const std::string& message) {
      std::lock_guard guard(lock);
      answers.emplace_back(isSuccess, message);
    });
  }

  // Of a success; an error gives its code.
  JsonNode Ask(const std::string& entryPoint, const std::string& parameters = "") {
    answers.clear();
    // The loop has no workers here and no delay is set, so an answer is already in the list when
    // Call returns.
    library->Call(entryPoint, 7, parameters);
    if (answers.empty()) return nullptr;
    EXPECT_TRUE(answers[0].second.starts_with("7:"));
    // Skips the "7:" in front, which repeats the call's number.
    const JsonNode json = JsonNode::Parse(answers[0].second.substr(2));
    // The body of an error is itself JSON kept as a string, so it has to be parsed a second time.
    return answers[0].first ? json : JsonNode::Parse(json["responseBodyJSON"].Value())["error_code"];
  }

  TemporaryDirectory folder;
  FrameLoop loop;
  std::unique_ptr<DesktopServerSdk> library;
  std::mutex lock;
  std::vector<std::pair<bool, std::string>> answers;
};

}  // namespace

TEST_F(Sdk, KnowsWhoPlaysOnThisDevice) {
  EXPECT_EQ(Ask("TembrilUserTokenCreatePlayer")["player_id"].Value(), "1001");
  EXPECT_EQ(
      Ask("TembrilUserTokenCreatePlayerFromPassphraseWithPlayerId", R"({"originalPlayerId":55})")["player_id"].Value(),
      "55");
  // The token is compared as text: it survives a restart, but not the loss of the file.
  const auto token = [this] { return Ask("TembrilGameServerLinkageGetLinkagePlayerToken").Write(); };
  const std::string before = token();
  Restart();
  EXPECT_EQ(Ask("TembrilUserTokenGetPlayerStatus")["player_id"].Value(), "55");
  EXPECT_EQ(token(), before);
  DeleteFile(folder / "platform.json");
  Restart();
  // The player is 55 again, so only the deleted file can make the token differ.
  Ask("TembrilUserTokenCreatePlayerFromPassphraseWithPlayerId", R"({"originalPlayerId":55})");
  EXPECT_NE(token(), before);  // of another device
}

TEST_F(Sdk, ErrorsComeInTheirForm) {
  // Applies to one call only: the next purchase below fails for a reason of its own,
  // NETWORK_ERROR.
  library->FailNext("TembrilPaymentPurchase", 404, "PURCHASING_CANCELLED");
  library->Call("TembrilPaymentPurchase", 3, R"({"productId":1})");
  EXPECT_FALSE(answers[0].first);
  EXPECT_EQ(answers[0].second,
            R"(3:{"responseCode":404,"responseBodyJSON":"{\"error_code\":\"PURCHASING_CANCELLED\"}"})");
  EXPECT_EQ(Ask("TembrilPaymentPurchase", R"({"productId":99})").Value(), "NETWORK_ERROR");
  EXPECT_EQ(Ask("TembrilPaymentPurchase", "{").Value(), "ILLEGAL_ARGUMENT");
}

TEST_F(Sdk, UnwantedAndCancelledCallsGetNoAnswer) {
  // The number 0 asks for no answer, but the call is still logged, as its name and parameters.
  library->Call("TembrilAdSendResumeEvent", 0, R"({"payloadJson":""})");
  EXPECT_EQ(library->log, std::vector<std::string>{R"(TembrilAdSendResumeEvent {"payloadJson":""})"});
  library->delaySeconds = 0.1f;
  // Cancelling takes the handle that Call returned, not the caller's own number 5.
  library->CancelCall(library->Call("TembrilUserTokenGetPlayerStatus", 5, ""));
  library->Call("TembrilUserTokenGetPlayerStatus", 6, "");
  EXPECT_TRUE(answers.empty());
  // Ten frames of 0.05 seconds make half a second, well past the delay of 0.1.
  for (int i = 0; i < 10; ++i) loop.Frame(0.05f);
  ASSERT_EQ(answers.size(), 1u);
  EXPECT_TRUE(answers[0].second.starts_with("6:"));
  library->Finish();
  // After Finish no call is started, which the handle 0 tells.
  EXPECT_EQ(library->Call("TembrilUserTokenGetPlayerStatus", 7, ""), 0);
}

TEST(SdkThreads, AnswersComeFromWorkers) {
  TemporaryDirectory folder;
  FrameLoop loop(3);
  DesktopServerSdk library(folder / "platform.json");
  std::mutex lock;
  std::set<std::string> answers;
  library.Initialize({});
  // Keeps the number before the colon. In a set a repeated answer counts once, so 40 entries mean
  // that each of the 40 calls was answered.
  library.SetReceiver([&](bool, const std::string& message) {
    std::lock_guard guard(lock);
    answers.insert(message.substr(0, message.find(':')));
  });
  for (int id = 1; id <= 40; ++id) library.Call("TembrilUserTokenGetPlayerStatus", id, "");
  const auto count = [&] {
    std::lock_guard guard(lock);
    return answers.size();
  };
  // Waits about five seconds at most and steps no frame, so the answers have to come from the
  // workers alone.
  for (int i = 0; i < 5000 && count() < 40; ++i) usleep(1000);
  EXPECT_EQ(count(), 40u);
}

TEST(SdkThreads, SilentServersDoNotHoldUpTheEnd) {
  const TemporaryDirectory folder;
  // The handler writes nothing back, which leaves the purchase waiting for its answer.
  const RawServer server([](int, const std::string&) { return true; });
  // Kept in an optional so that the loop and its worker can be ended inside the measured time.
  std::optional<FrameLoop> loop(std::in_place, 1);
  DesktopServerSdk library(folder / "platform.json");
  library.servers = server.Url("");
  library.Initialize({});
  library.Call("TembrilPaymentPurchase", 1, R"({"productId":1})");
  const auto start = std::chrono::steady_clock::now();
  library.Finish();
  loop.reset();
  EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(5));
}
