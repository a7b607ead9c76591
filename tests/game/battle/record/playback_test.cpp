// Recorded games as they are read for being watched.
#include <gtest/gtest.h>

#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "game/battle/record/kihu_playback_model.h"
#include "game/battle/setup/battle_environment.h"

namespace game {
namespace {

// Calls are appended to one string, so their order and number are tested along with their
// contents.
struct Versus final : IPlaybackVersus {
  void Initialize(PvPReadyType, const Player& player, const Player& opponent) override {
    heard += player.Name + player.ClassMatchId + " " + opponent.Name + opponent.ClassMatchId;
  }
  void SetCupBattleInfo(CupStanding host, CupStanding guest) override {
    heard += " " + NumberText(host.ContinuousWins) + ":" + NumberText(guest.ContinuousWins);
  }
  void SetGloryModeBattleInfo(int hostWins, int, int, int) override { heard += " " + NumberText(hostWins); }

  std::string heard;
};

// The guest is user 2. He is the API's "owner" and moved first.
constexpr std::string_view GAME = R"({
  "start": {"v": "11.9.0", "no": "b77", "huid": "1", "guid": "2", "pre": "2", "sid": "w1-t12-3", "bid": "b", "exhp": "10"},
  "deck": {
    "h": [{"uid2": "x_00_c1", "id": "c1", "uid": "m1"}, {"uid2": "x_01_c2", "id": "c2", "uid": "m2"}],
    "g": [{"uid2": "y_00_c3", "id": "c3", "uid": "m3"}]
  },
  "bs": [{"u": "h", "stid": "5"}, {"u": "x", "stid": "6"}, {"u": "g", "stid": "7"}],
  "battle": [
    {"tNo": 1, "sta": {"h": {"hp": 900, "mhp": 1000}, "g": {"hp": 800, "mhp": 800}}, "set": {"ci": "g-d-0"},
     "re": {"d": 1200, "sn": 0, "h": 50}},
    {"tNo": 2, "re": {}},
    {"tNo": 3, "dr": {"ci": "g-d-0"}, "re": {"new": 1}}
  ]
})";

struct Playback : testing::Test {
  // The vote names the side to be watched, in the API's words. The record can be replaced to test
  // a damaged one.
  void Register(std::optional<std::string> vote = "owner", std::string_view game = GAME) {
    PlaybackAPIOut answer(JsonNode::Object(
        {{"record", game},
         {"owner", JsonNode::Parse(R"({"user_id": 2, "class_match_class_id": 9, "continuous_win_cnt": 4,
                                       "deck_card": [{"card_uqid": "m3", "level": 7}]})")},
         {"opponent", JsonNode::Parse(R"({"user_id": 1, "class_match_class_id": 8})")},
         {"winner", "owner"},
         {"first_turn", "owner"},
         {"vote_cnt_reset_time", "18446744073709551615"}}));
    // Must be set before Register, which settles the viewed side from it.
    model.PlaybackAPIIn.Vote = std::move(vote);
    model.Register(std::move(answer), {environment, versus, "now", 0.7, true});
  }

  BattleEnvironment environment;
  Versus versus;
  KihuPlaybackModel model;
};

TEST_F(Playback, KnowsTheSides) {
  Register();
  EXPECT_EQ(model.FirstViewPlayer, PvPPlayer::GUEST);
  // The viewed side counts as the player. The guest moved first, so the initiative is his here,
  // and turns 1 and 3 are not the host's.
  EXPECT_TRUE(model.HasPlayerInitiative());
  EXPECT_TRUE(model.IsPlayersTurn(1));
  EXPECT_FALSE(model.IsHostTurn(3));
  // The first mover is named first, with his class 9. The wins stand as host to guest: the owner's
  // 4 go to the guest, and the host, whose answer has no count, gets 0.
  EXPECT_EQ(versus.heard, "先攻9 後攻8 0:4");
  // The winner is the owner, hence the guest. His leader is the first card of his recorded deck,
  // m3, whose level 7 comes from the API's deck.
  EXPECT_EQ(model.GetWinner()["deck_leader_card"]["level"].Value(), "7");
  // The largest unsigned 64-bit number, which neither a signed type nor a double could hold
  // exactly.
  EXPECT_EQ(model.ApiOut.Vote_cnt_reset_time, 18446744073709551615u);

  // Registering again on the same model must replace the earlier view.
  Register("opponent");
  EXPECT_EQ(model.FirstViewPlayer, PvPPlayer::HOST);
  EXPECT_FALSE(model.HasPlayerInitiative());
  Register({});  // by chance
  EXPECT_EQ(model.FirstViewPlayer, PvPPlayer::HOST);
}

TEST_F(Playback, ReadsTheRecord) {
  Register();
  EXPECT_EQ(model.Info(), "b77（PvP）");
  EXPECT_EQ(model.GetMajorVersion(), 11);
  EXPECT_TRUE(model.IsTower);
  // The record names neither a stage asset nor music, so both are filled in while reading.
  EXPECT_EQ(model.StageAssetId, "hvn1");
  EXPECT_EQ(environment.BattleBgm, "mus015");
  EXPECT_EQ(environment.Category, BattleCategory::VIEWING);
  // The host's stamps stand under "owner" whoever owns the API's answer, and the entry of the
  // unknown side "x" is left out.
  EXPECT_EQ(environment.Stamps.front().first.Write(),
            R"({"owner":[{"stamp":[{"stamp_id":"5"}]}],"opponent":[{"stamp":[{"stamp_id":"7"}]}]})");
  // The mark g-d-0 means the guest's deck, place 0, which is the card with uid2 y_00_c3.
  EXPECT_EQ(model.CharaIndentifierToUqid(model.GetPutCharaIndentifier(1)), "y_00_c3");
  // With false the guest's turns are meant: 1 and 3 of the three.
  EXPECT_EQ(model.GetBattles(false).size(), 2u);
  // Asking for the set record of an unknown turn gives null, while the placement has to exist and
  // throws otherwise, as it does for turn 2, which has no "set".
  EXPECT_EQ(model.GetSetRecord(9), nullptr);
  EXPECT_THROW(model.GetPutpieceRecord(9), KihuPlaybackIssue);
  EXPECT_THROW(model.GetPutCharaIndentifier(2), KihuPlaybackIssue);
  EXPECT_EQ(model.ApiOut.GetCardJsonByUqId(model.GetDeck(false)[0])["level"].Value(), "7");
  // The API's opponent comes without cards, so the host's card is not found.
  EXPECT_THROW(model.ApiOut.GetCardJsonByUqId(model.GetDeck(true)[0]), std::out_of_range);
}

TEST_F(Playback, LogsWhatDiffers) {
  Register();
  KihuPlaybackLog& log = model.Log;
  log.StartLog(model);
  // The pairs are HP and maximum. The host's recorded 900/1000 differs from the playback's
  // 900/1100 and is coloured, the guest's 800/800 is plain. The log puts the host first whoever is
  // viewed.
  log.LogTurnStatus(model, 1, {800, 800}, {900, 1100});  // the viewed guest first
  log.LogTurnStatus(model, 2, {1, 1}, {1, 1});           // has no status
  // Turn 2 has no draw, so nothing is written.
  log.LogDraw(model, 2);
  log.LogDraw(model, 3);
  log.LogSet(model, 1);
  // The damage differs, 1200 against 1100, and shows both numbers; the equal heal shows one. The
  // recorded "sn" of 0 gets no line.
  log.LogTurnResult(model, 1, JsonNode::Parse(R"({"d": 1100, "h": 50})"));
  log.LogTurnResult(model, 2, nullptr);
  EXPECT_EQ(log.ToString(),
            "[Kihu] b77（PvP）の再生開始\n"
            "[Kihu] \n--- turn 1----------\n<color=#a94064>host: 900/1000 (playback: 900/1100)</color>\n"
            "guest: 800/800\n"
            "[Kihu] Draw c3\n"
            "[Kihu] Set c3\n"
            "[Kihu] Result\n<color=#EE204D>通常攻撃: 1200 (playback: 1100)</color>\n単発回復: 50\n");
  // The result of turn 3 has a key, "new", that the log does not know; it is refused rather than
  // passed over.
  EXPECT_THROW(log.LogTurnResult(model, 3, nullptr), std::invalid_argument);
}

TEST_F(Playback, HasNoWinnerWithoutHisDeck) {
  // Renaming the key hides the guest's deck but keeps the document valid. Registering still works;
  // the error comes when the winner's leader is needed.
  Register("owner", Replace(GAME, R"("g": [{"uid2")", R"("lost": [{"uid2")"));
  EXPECT_THROW(model.GetWinner(), std::out_of_range);
}

}  // namespace
}  // namespace game
