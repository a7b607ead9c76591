#include "game/base/loggers.h"

#include <gtest/gtest.h>

#include "engine/base/crash_report.h"
#include "engine/base/json.h"
#include "engine/base/log.h"
#include "engine/device/platform.h"
#include "engine/run/frame_loop.h"
#include "game/base/device/mail.h"
#include "game/base/device/native_indicator.h"

namespace game {
namespace {

using Lines = std::vector<std::string>;

struct LoggersTest : testing::Test {
  struct Server : ILogServer {
    bool HaveValidSession() const override { return hasSession; }
    // Path and written JSON become one string, so a single comparison covers both. SendLog ends up
    // here too, and the record does not tell the two apart.
    void Send(std::string_view path, const JsonNode& data) override {
      sent.push_back(std::string(path) + data.Write());
    }
    void SendLog(std::string_view path, const JsonNode& data) override { Send(path, data); }
    bool hasSession = true;
    Lines sent;
  };
  LoggersTest() { SetLogServer(server); }
  // Unregisters the server, so that a later test does not log into this one's.
  ~LoggersTest() override { SetLogServer(nullptr); }

  LogCapture log;
  FrameLoop loop;
  Platform platform;
  std::shared_ptr<Server> server = std::make_shared<Server>();
  // Refers into platform.device, so it must be declared after platform, as members are initialised
  // in that order.
  Lines& device = StandIn<DesktopDevice>(platform.device).done;
};

TEST_F(LoggersTest, AttributionCountsOnceStarted) {
  auto& service = StandIn<DesktopAttribution>(platform.attribution);
  // Dropped, since tracking has not been initialised; the empty token below is dropped as well.
  // That leaves two events, "rank" and "paid".
  AttributionLogger::TrackEvent("early");
  AttributionLogger::Initialize({.AppToken = "app", .Rank72 = "rank"});
  EXPECT_EQ(service.settings.appToken, "app");
  AttributionLogger::TrackEvent("");
  AttributionLogger::TrackEvent(AttributionLogger::Setting().Rank72);
  AttributionLogger::TrackEvent("paid", 0);
  ASSERT_EQ(service.events.size(), 2);
  EXPECT_EQ(service.events[0].token, "rank");
  EXPECT_FALSE(service.events[0].revenue);
  // An amount of 0 still counts as revenue and gets a currency, whereas an event sent without an
  // amount has none.
  EXPECT_EQ(service.events[1].revenue.value().currency, "JPY");
  // Plays the part of the service calling back with a link, which must arrive in links unchanged.
  service.settings.onDeferredLink("app://x");
  EXPECT_EQ(service.links, Lines{"app://x"});
}

TEST_F(LoggersTest, AdEventsGoToTheServerPlatform) {
  auto& sdk = StandIn<DesktopServerSdk>(platform.serverSdk);
  sdk.Initialize({});
  AdLogger::SendResume();
  AdLogger::SendStartDownloadBundle(12.5f);
  AdLogger::SetLaunchURL(std::nullopt);
  // payloadJson is a string that itself holds JSON, hence the escaped quotes, and its numbers are
  // strings too. A missing URL leaves the key out altogether.
  EXPECT_EQ(sdk.log, (Lines{R"(TembrilAdSendResumeEvent {"payloadJson":""})",
                            R"(TembrilAdSendAnalyticsEvent {"eventId":"download_start",)"
                            R"("payloadJson":"{\"order\":\"1\",\"size\":\"12.5\"}"})",
                            "TembrilAdSetLaunchURL {}"}));
}

TEST_F(LoggersTest, ServerLogsNeedASession) {
  KPILogger::SendWithUserDetail("HOME", "News_icon");
  WebPageViewLogger::SendIfPossible(std::nullopt, "page");
  WebPageViewLogger::SendIfPossible("menu", std::nullopt);
  WebPageViewLogger::SendFriendInviteLog("facebook");
  WebPageViewLogger::SendFriendInviteLog("pigeon");
  server->hasSession = false;
  WebPageViewLogger::SendIfPossible("menu", "page");
  // Three of the six calls get through. A page view needs a target but no origin, "facebook" is
  // shortened to "f", the unlisted "pigeon" is dropped, and the last call has no session.
  EXPECT_EQ(server->sent,
            (Lines{"kpilog/withuserdetail{\"log_id\":\"010811\",\"log_data\":{\"tap_page_large\":\"HOME\","
                   "\"tap_page_small\":\"News_icon\"}}",
                   R"(/member/pageview{"call_to":"page"})", R"(/member/invitelog{"from":"f"})"}));
}

TEST_F(LoggersTest, OnlyListedPlayersAreTracked) {
  // Reports are kept outside the fixture, so earlier ones must go before counting.
  ClearCrashReports();
  TitleHangTracker::Register(JsonNode::Array({"5", "7"}));
  TitleHangTracker::Activate("6");
  TitleHangTracker::Send();
  // Player 6 is not in the list of 5 and 7, so Send makes no report.
  EXPECT_TRUE(CrashReports().empty());
  TitleHangTracker::Activate("7");
  TitleHangTracker::Track("Will login");
  TitleHangTracker::Send();
  ASSERT_EQ(CrashReports().size(), 1);
  EXPECT_EQ(CrashReports()[0].message, "7 tracked");
  EXPECT_EQ(CrashReports()[0].breadcrumbs, Lines{"Will login"});
  TitleHangTracker::Deactivate();
  EXPECT_FALSE(TitleHangTracker::IsTrackable());
}

TEST_F(LoggersTest, MailsTellWhatSupportNeeds) {
  Mail::SetAddresses({"support@example.com", "ideas@example.com"});
  Mail::OpenRequest(1001, "menuBtn");
  ASSERT_EQ(device.size(), 1);
  EXPECT_TRUE(
      device[0].starts_with("open mailto:ideas@example.com?subject=【ケストロヴァ】ご意見・ご要望&body=%E2%80%BB"));
  // The body is percent-encoded: %201001 is a space followed by the number 1001, and %0A is a line
  // break.
  EXPECT_TRUE(device[0].ends_with("%201001%0A%5BOS%5D%20Desktop%0A%5BApp_ver%5D%2015.2.0%0A%5BDevice%5D%20Computer"));
  // Opening the mail is also logged as a page view, with the address as its target.
  EXPECT_EQ(server->sent, Lines{R"(/member/pageview{"call_from":"menuBtn","call_to":"ideas@example.com"})"});
}

TEST_F(LoggersTest, TheIndicatorFollowsItsCalls) {
  NativeIndicatorUtils::Disappear();
  NativeIndicatorUtils::AppearBlack();
  NativeIndicatorUtils::AppearBlack();
  NativeIndicatorUtils::Appear();
  EXPECT_TRUE(NativeIndicatorUtils::IsAnimating());
  NativeIndicatorUtils::Disappear();
  // Five calls to show or hide leave three lines: hiding with nothing shown and showing the same
  // kind twice do nothing, while changing from black to the plain one does.
  EXPECT_EQ(device, (Lines{"black indicator", "indicator", "no indicator"}));
}

}  // namespace
}  // namespace game
