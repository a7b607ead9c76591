// The small rules around the ready room. tests/standin/meeting_test.cpp brings two players together.
#include <gtest/gtest.h>

#include "engine/base/log.h"
#include "engine/device/platform.h"
#include "engine/run/frame_loop.h"
#include "game/models/online/stamp_proxy.h"
#include "game/services/online/battle_guards.h"
#include "game/services/online/play_connection.h"
#include "game/services/online/ready/error_helper.h"

namespace game {
namespace {

// The same kind of error can be judged differently from step to step: invalid session data asks
// for a new session at AUTH_LIVE but ends CREATE_ROOM_AS_HOST.
TEST(PvPErrorHelper, JudgesEachStepByItsOwnRules) {
  using Verdict = PvPErrorHelper::Verdict;
  using enum ConnectionStep;
  const struct {
    ConnectionStep step;
    const char* error;
    Verdict::Action action;
    // Rows that leave this out expect an empty message, so a verdict that retries must not bring
    // one along.
    std::string message = {};
  } cases[] = {
      {AUTH_LIVE, "errors.live.auth.invalid.sessiondata", Verdict::RETRY_NEW_SESSION},
      {AUTH_LIVE, "errors.live.nodata.strength", Verdict::GIVE_UP},
      {AUTH_PLAY, "ok", Verdict::RETRY},
      {AUTH_PLAY, "errors.play.closed.room", Verdict::GIVE_UP, "招待に失敗しました。"},
      {CREATE_ROOM_AS_HOST, "errors.play.createerror", Verdict::RETRY},
      {CREATE_ROOM_AS_HOST, "errors.play.auth.nodata.session", Verdict::RETRY_NEW_SESSION},
      {CREATE_ROOM_AS_HOST, "errors.play.auth.invalid.sessiondata", Verdict::GIVE_UP,
       "招待できません。\nルームの作成に失敗しました。"},
      {CREATE_ROOM_AS_HOST, "errors.play.offline.rival", Verdict::GIVE_UP,
       "招待できません。\n相手は既にオフラインです。"},
      {ENTER_ROOM_AS_GUEST, "errors.play.alreadyenter.room", Verdict::COUNTS_AS_DONE},
      {ENTER_ROOM_AS_GUEST, "WebSocket is null.", Verdict::GIVE_UP},
  };
  for (const auto& [step, error, action, message] : cases) {
    // Each row gets a new helper, because a helper counts its retries, as the loop further down
    // shows.
    const Verdict verdict = PvPErrorHelper(step, true).Judge(error);
    EXPECT_EQ(verdict.action, action) << error;
    EXPECT_EQ(verdict.message, message) << error;
  }

  // One helper carries its count from call to call: ten judgements of the same error say RETRY,
  // and the eleventh brings the message.
  PvPErrorHelper helper(AUTH_PLAY, true);
  for (int i = 0; i < 10; ++i) EXPECT_EQ(helper.Judge("closed").action, Verdict::RETRY);
  EXPECT_EQ(helper.Judge("closed").message, "招待に失敗しました。\nインターネット接続を確認してください。");
}

TEST(BattleBackgroundResumeKeeper, TheFourthReturnAndALateOneDisconnect) {
  const LogCapture log;
  FrameLoop loop;
  const auto play = std::make_shared<PvPPlayConnection>("", std::make_shared<PvPNetwork>());
  bool isDisconnected = false;
  const Subscription told = play->DisconnectPlayerHandler.Subscribe([&](const auto&) { isDisconnected = true; });
  BattleBackgroundResumeKeeper keeper;
  keeper.Pause();
  // 100 frames of an eighth of a second are 12.5 seconds, too long for a pause, but Excuse takes
  // this one out of the account.
  for (int i = 0; i < 100; ++i) loop.Frame(0.125f);
  keeper.Excuse();
  // 64 eighths are exactly 8 seconds and still allowed. The fourth return disconnects and the
  // count begins anew, so the next short one is allowed again; 65 eighths, 8.125 seconds, are too
  // long by themselves.
  for (const auto& [eighths, disconnects] :
       {std::pair(64, false), {1, false}, {1, false}, {1, true}, {1, false}, {65, true}}) {
    keeper.Pause();
    for (int i = 0; i < eighths; ++i) loop.Frame(0.125f);
    keeper.Resume(play.get());
    EXPECT_EQ(std::exchange(isDisconnected, false), disconnects) << eighths;
  }
}

TEST(StampProxy, TheGuestReadsHisOwnSetsAndKnowsTheHosts) {
  StampProxy stamps;
  stamps.InjectStampTo(JsonNode::Parse(R"({
      "owner": [{"set_no": 1, "stamp": [{"stamp_id": "Both", "behaviour": "nod"}, {"stamp_id": "his"}]}],
      "opponent": [{"set_no": 1e300}, {"set_no": 2, "stamp": [{}, {"stamp_id": "Both", "behaviour": "fly"}]}]})"),
                       false);
  ASSERT_EQ(stamps.OwnerStampList.size(), 1u);
  // Both places count from zero and include unusable entries: set 2 is second in its list, and its
  // stamp stands behind an empty one.
  EXPECT_EQ(stamps.OwnerStampList[0].SetIndex, (StampSetIndex{1, 1}));
  EXPECT_EQ(stamps.OwnerStampList[0].Action, BattleUIAction::NONE);
  EXPECT_EQ(stamps.AvailableStampList.size(), 2u);
  // Ids match without regard to case, and the host's nod is found rather than the guest's unknown
  // fly.
  EXPECT_EQ(stamps.GetStamp("bOTH")->Action, BattleUIAction::NOD);
  EXPECT_EQ(stamps.GetStamp(""), nullptr);
}

}  // namespace
}  // namespace game
