// What ties players to each other, also when one of them deletes his account; and the others, whom the world plays.
#include <algorithm>
#include <set>

#include "engine/base/number_text.h"
#include "standin/computer_player.h"
#include "standin/features/colosseum.h"
#include "standin/features/missions.h"
#include "standin/features/series.h"
#include "standin/features/tournaments.h"
#include "tests/standin/requests.h"

namespace standin {
namespace {

// ANN and BOB have both entered the same world before a test begins, and they are friends from the
// start. A test that needs them to be strangers, or one to apply to the other, has to delete the
// friendship first.
struct Company : Requests {
  static constexpr std::int64_t ANN = 101, BOB = 102;

  Company() {
    for (const std::int64_t id : {ANN, BOB}) Enter(id);
  }

  // A refusal is an answer, too.
  JsonNode Ask(std::int64_t who, const char* path, const JsonNode& data = JsonNode::Object()) {
    // The refusal becomes an object with the name of its status under "refused", so a test can
    // compare it like any other answer. An answer without that key reads as an empty text there,
    // which stands for success. Other exceptions pass through and fail the test.
    try {
      return Requests::Ask(who, path, data);
    } catch (const Refusal& refusal) {
      return JsonNode::Object({{"refused", EnumName(refusal.status)}});
    }
  }
  JsonNode AskFor(std::int64_t who, const char* path, const char* key, const JsonNode& value) {
    return Ask(who, path, JsonNode::Object({{key, value}}));
  }

  JsonNode OpenTournament(std::int64_t who, std::vector<std::int64_t> invited = {}, int coins = 0) {
    // The times in this form set the clock steps of the tests below: entry is open for 15 minutes,
    // then battles last 60, so the end comes 75 minutes after the opening.
    JsonNode form = JsonNode::Parse(R"({"custom_battle_name":"冬の陣","entry_duration_min":15,"battle_duration_min":60,
        "board_id_list":["1"],"deck_kind":"normal"})");
    form.Set("bet_battle_coin", coins);
    for (const char* no : {"allow_join_after_start", "exists_ranking_diff_point", "need_deck_type_combination",
                           "need_deck_type_control", "need_deck_type_beatdown", "need_deck_type_deck"})
      form.Set(no, false);
    JsonNode friends = JsonNode::Array();
    for (const std::int64_t id : invited) friends.Add(id);
    EXPECT_FALSE(Ask(who, "/custombattle/create", form.Set("invite_user_id", friends)).Has("refused"));
    // The id is read from what the holder is told about the tournament, since the answer to the
    // creation is only checked for a refusal.
    return Ask(who, "/custombattle/info")["custom_battle_id"];
  }

  // In worlds of before, nothing but he himself was deleted.
  void Delete(std::int64_t id, bool asBefore) {
    // The ordinary way takes two requests: the check hands out a token, and the deletion has to
    // bring it. The other way calls Delete on the record directly, so whatever the others still
    // hold about him has to be dealt with when it is read.
    if (!asBefore) {
      const JsonNode token = Ask(id, "/auth/userdeletecheck")["user_delete_token"];
      EXPECT_FALSE(AskFor(id, "/auth/userdelete", "user_delete_token", token).Has("refused"));
      return;
    }
    Do(id, [id](Call& call) { call.Delete(id); });
  }

  static bool Names(const JsonNode& people, std::int64_t id) {
    // Ids are compared as text, because Value gives the text of a node even where it was set as a
    // number.
    return std::ranges::any_of(people.Items(),
                               [&](const JsonNode& each) { return each["user_id"].Value() == NumberText(id); });
  }
};

TEST_F(Company, OnlyWhoWantsToHearOfTournamentsIsInvited) {
  // The cancellation at the end of each round matters: ANN opens a new tournament in the second
  // one, and BOB's count of messages must then come from that one alone.
  for (const bool wants : {false, true}) {
    AskFor(BOB, "/member/setcustombattleinvitepush", "custom_battle_invite_push", wants);
    const JsonNode tournament = OpenTournament(ANN, {BOB});
    EXPECT_EQ(Ask(BOB, "/custombattle/info")["message"].Count(), wants ? 1 : 0);
    AskFor(ANN, "/custombattle/cancel", "custom_battle_id", tournament);
  }
}

TEST_F(Company, EachWhoTakesPartInvitesHisOwnFriendsOnce) {
  constexpr std::int64_t EVE = 103, STRANGER = 104;
  for (const std::int64_t id : {EVE, STRANGER}) Enter(id);
  // Of the two whom BOB will invite, only EVE is still his friend after this.
  AskFor(BOB, "/friend/delete", "user_id", STRANGER);
  const JsonNode tournament = OpenTournament(ANN);
  const JsonNode invitation =
      JsonNode::Object({{"custom_battle_id", tournament}, {"invite_user_id", JsonNode::Array({EVE, STRANGER})}});
  // True if the request was accepted as a whole. It may be accepted although one of the invited
  // gets nothing, as STRANGER shows further down.
  const auto invite = [&] { return Ask(BOB, "/custombattle/invite", invitation)["refused"].Value() == ""; };
  EXPECT_FALSE(invite());
  AskFor(BOB, "/custombattle/join", "custom_battle_id", tournament);
  EXPECT_TRUE(invite());
  EXPECT_FALSE(invite());
  // BOB holds no tournament here, so his cancellation only takes back his own entry, and he can
  // join again. His one invitation stays used up, though: it counts for the tournament and not for
  // each entry.
  for (const char* path : {"/custombattle/cancel", "/custombattle/join"})
    AskFor(BOB, path, "custom_battle_id", tournament);
  EXPECT_FALSE(invite());
  EXPECT_EQ(Ask(EVE, "/custombattle/info")["message"].Count(), 1);
  EXPECT_FALSE(Ask(STRANGER, "/custombattle/info").Has("message"));
  // That BOB has used his invitation takes nothing from ANN, who has not sent one yet.
  EXPECT_EQ(Ask(ANN, "/custombattle/info")["can_invite"].Value(), "true");
}

TEST_F(Company, NobodyIsInvitedToATournamentThatIsCalledOff) {
  // The argument is evaluated before the request is sent, so BOB has been invited by the time the
  // tournament is called off.
  AskFor(ANN, "/custombattle/cancel", "custom_battle_id", OpenTournament(ANN, {BOB}));
  EXPECT_FALSE(Ask(BOB, "/custombattle/info").Has("message"));
}

// Each test of this suite runs twice. With false the deletion goes through its requests, with true
// only the record itself is deleted. The expectations are the same, so they must hold both where
// the deletion tidies up and where leftovers have to be ignored on reading.
struct Deletion : Company, testing::WithParamInterface<bool> {};
INSTANTIATE_TEST_SUITE_P(OnThatDayAndInWorldsOfBefore, Deletion, testing::Bool());

TEST_P(Deletion, FriendsAndRequests) {
  EXPECT_TRUE(Names(Ask(ANN, "/friend/list")["friend"], BOB));
  Delete(BOB, GetParam());
  EXPECT_FALSE(Names(Ask(ANN, "/friend/list")["friend"], BOB));

  // He comes back under the same id and is a friend again, so the friendship has to be deleted
  // before he can apply. This time it is an open request that his deletion must remove.
  Enter(BOB);
  AskFor(BOB, "/friend/delete", "user_id", ANN);
  AskFor(BOB, "/friend/apply", "user_id", ANN);
  EXPECT_TRUE(Names(Ask(ANN, "/friend/requestlist")["request"], BOB));
  // Copied before the deletion, as his record cannot be asked for it afterwards. ANN then confirms
  // with an id that she could have read while he was still there.
  const std::string uqId = Record(BOB).uqId;
  Delete(BOB, GetParam());
  EXPECT_FALSE(Names(Ask(ANN, "/friend/requestlist")["request"], BOB));
  EXPECT_EQ(AskFor(ANN, "/friend/confirm", "user_uqid", uqId)["refused"].Value(), "ERRORS_MEMBER_DELETED");
  EXPECT_EQ(AskFor(ANN, "/profilecard/like", "user_id", BOB)["refused"].Value(), "ERRORS_MEMBER_DELETED");
  // The token names BOB as helper, in the form "helper-102". It was good before he left and has to
  // be refused now.
  const JsonNode fight =
      JsonNode::Object({{"stage_id", "d3a-1"}, {"deck_no", 1}, {"helper_token", "helper-" + NumberText(BOB)}});
  EXPECT_EQ(Ask(ANN, "/battle/start", fight)["refused"].Value(), "ERRORS_HELPER_INVALIDTOKEN");
}

TEST_F(Company, WhatAllHaveDoneTogetherStaysWhenOneLeaves) {
  // The text is copied, because the answer it is read from ends with this statement.
  const auto total = [this] { return std::string(Ask(ANN, "/mission/list")["all"]["total_progress"].Value()); };
  const std::string before = total();
  for (const std::int64_t id : {ANN, BOB}) Do(id, [](Call& call) { CountBattle(call, {}); });
  const std::string both = total();
  // Makes sure that the battles have moved the total at all. Otherwise the comparison after the
  // deletion would prove nothing.
  EXPECT_NE(both, before);
  Delete(BOB, false);
  EXPECT_EQ(total(), both);
}

TEST_P(Deletion, ATagAndInvitationsToOne) {
  const JsonNode colosseum = JsonNode::Object({{"colosseum_id", "tag01"}});
  AskFor(BOB, "/colosseum/tagapply", "user_id", ANN);
  EXPECT_TRUE(Names(Ask(ANN, "/colosseum/taginfo")["tag_receive"], BOB));
  Delete(BOB, GetParam());
  EXPECT_FALSE(Names(Ask(ANN, "/colosseum/taginfo")["tag_receive"], BOB));

  Enter(BOB);
  // This request makes the two a pair at once, without ANN having to agree. Many tests below use
  // it as the short way to a tag.
  AskFor(BOB, "/colosseum/tagquicksearchsuccess", "partner_user_id", ANN);
  EXPECT_EQ(Ask(ANN, "/colosseum/info", colosseum)["partner_user"]["user_id"].Value(), NumberText(BOB));
  Delete(BOB, GetParam());
  const JsonNode info = Ask(ANN, "/colosseum/info", colosseum);
  EXPECT_FALSE(info.Has("partner_user"));
  EXPECT_EQ(info["message"][0]["title"].Value(), "タッグ解消");
  // ANN's decks must stay readable after her partner is gone, whichever way he was deleted.
  EXPECT_FALSE(AskFor(ANN, "/deck/list", "with_trial_deck", false).Has("refused"));
  EXPECT_FALSE(AskFor(ANN, "/colosseum/tagapply", "user_id", 800001).Has("refused"));  // he looks for another one
}

TEST_P(Deletion, TournamentsThatHeHoldsAndTakesPartIn) {
  // Joining is checked by the list of members, so that a refused entry shows here and not as a
  // puzzling result later.
  const auto join = [this](std::int64_t who, const JsonNode& id) {
    AskFor(who, "/custombattle/join", "custom_battle_id", id);
    EXPECT_TRUE(Names(AskFor(who, "/custombattle/member", "custom_battle_id", id)["member"], who));
  };

  const JsonNode annsOwn = OpenTournament(ANN);
  join(BOB, annsOwn);
  Delete(BOB, GetParam());
  EXPECT_FALSE(Names(AskFor(ANN, "/custombattle/member", "custom_battle_id", annsOwn)["member"], BOB));
  AskFor(ANN, "/custombattle/cancel", "custom_battle_id", annsOwn);

  // Before its battles his tournament is called off; afterwards it goes on without him.
  for (const bool hasBegun : {false, true}) {
    Enter(BOB);
    const JsonNode bobs = OpenTournament(BOB);
    join(ANN, bobs);
    // Exactly the 15 minutes of entry that OpenTournament sets, so the battles have begun when BOB
    // is deleted.
    if (hasBegun) now += 15 * 60'000.0;
    Ask(ANN, "/custombattle/info");
    Delete(BOB, GetParam());
    const JsonNode info = Ask(ANN, "/custombattle/info");
    EXPECT_EQ(info.Has("custom_battle_id"), hasBegun);
    if (hasBegun)
      EXPECT_EQ(info["promoter_user"]["deleted"].Value(), "true");
    else
      EXPECT_EQ(info["message"][0]["status"].Value(), "cancel");
    EXPECT_FALSE(Ask(ANN, "/custombattle/recommend").Has("refused"));
  }
}

TEST_P(Deletion, ASeriesInItsHalfTime) {
  // BOB is matched with ANN and then starts the series himself. His answer brings the number under
  // which ANN follows the same game.
  Do(BOB, [](Call& call) { MatchForSeries(call, "token", "RB", ANN, 1, 1); });
  const JsonNode no =
      Ask(BOB, "/pvpgame/start", JsonNode::Object({{"game_token", "token"}, {"roomid", "1"}}))["game_no"];
  EXPECT_EQ(AskFor(ANN, "/pvpgame/check", "game_no", no)["game_status"].Value(), "BATTLE1_PREPARE");
  Delete(BOB, GetParam());
  // The state changes by the deletion alone, without a word from BOB's side. ANN's next request
  // for progress then ends the series, and afterwards no game is left that she would be led back
  // to.
  EXPECT_EQ(AskFor(ANN, "/pvpgame/check", "game_no", no)["game_status"].Value(), "BATTLE1_DISCONNECT");
  const JsonNode end = AskFor(ANN, "/pvpgame/progress", "game_no", no);
  EXPECT_EQ(end["game_result"]["game_result_no"].Value(), "1");  // it is hers
  EXPECT_FALSE(Ask(ANN, "/member/getbattleno").Has("game_no"));
}

// On the same device, another player begins with the id of the one before.
TEST_F(Company, WhoeverGetsHisIdInheritsNobody) {
  AskFor(BOB, "/colosseum/tagquicksearchsuccess", "partner_user_id", ANN);
  Delete(BOB, false);
  // The newcomer has the id 102 again, so a pair that was remembered by ids would come to life
  // here. Both sides are asked, since each could have kept its own half.
  Enter(BOB);
  for (const std::int64_t id : {ANN, BOB})
    EXPECT_FALSE(AskFor(id, "/colosseum/info", "colosseum_id", "tag01").Has("partner_user"));
}

// --- Two who act at the same moment, each by what he has read before

TEST_F(Company, WhoeverAskEachOtherAreFriends) {
  AskFor(ANN, "/friend/delete", "user_id", BOB);
  AskFor(ANN, "/friend/apply", "user_id", BOB);
  // Read before BOB applies himself, so that he holds the number of a request that his own
  // application is about to settle.
  const JsonNode requests = Ask(BOB, "/friend/requestlist")["request"];
  // An application that meets one from the other side makes the two friends at once. No request
  // may remain open with either of them.
  AskFor(BOB, "/friend/apply", "user_id", ANN);
  for (const auto& [one, other] : {std::pair(ANN, BOB), std::pair(BOB, ANN)}) {
    EXPECT_TRUE(Names(Ask(one, "/friend/list")["friend"], other));
    EXPECT_FALSE(Names(Ask(one, "/friend/requestlist")["request"], other));
  }
  const JsonNode anns = requests[requests.Count() - 1];
  EXPECT_EQ(anns["user_id"].Value(), NumberText(ANN));
  // BOB agrees by what he has read earlier. The old number must not make a second friendship: he
  // is told that they are friends already.
  EXPECT_EQ(AskFor(BOB, "/friend/agree", "friend_request_no", anns["friend_request_no"])["refused"].Value(),
            "ERRORS_FRIEND_ALREADYFRIEND");
}

TEST_F(Company, AnInvitationToATagStandsWithBothOrWithNobody) {
  constexpr std::int64_t EVE = 103;
  Enter(EVE);
  const auto pair = [this](std::int64_t one, std::int64_t other) {
    AskFor(one, "/colosseum/tagquicksearchsuccess", "partner_user_id", other);
  };
  // Sends an invitation from ANN to BOB, checks that it stands with both, and returns its number.
  // It needs both of them without a partner, so each round has to end with the tag dissolved.
  const auto invite = [&] {
    EXPECT_FALSE(AskFor(ANN, "/colosseum/tagapply", "user_id", BOB).Has("refused"));
    const JsonNode sent = Ask(ANN, "/colosseum/taginfo")["tag_request"];
    EXPECT_TRUE(Names(sent, BOB) && Names(Ask(BOB, "/colosseum/taginfo")["tag_receive"], ANN));
    return sent[0]["tag_request_no"];
  };
  const auto isForgotten = [&] {
    return !Names(Ask(ANN, "/colosseum/taginfo")["tag_request"], BOB) &&
           !Names(Ask(BOB, "/colosseum/taginfo")["tag_receive"], ANN);
  };
  const auto agreeing = [&](const JsonNode& no) {
    return std::string(AskFor(BOB, "/colosseum/tagagree", "tag_receive_no", no)["refused"].Value());
  };
  // Whichever of them pairs with EVE, the invitation must vanish on both sides. BOB's late
  // agreement is then refused from his point of view: if ANN was quicker it is his partner who is
  // taken, otherwise it is he himself.
  for (const std::int64_t quicker : {ANN, BOB}) {
    const JsonNode no = invite();
    pair(quicker, EVE);
    EXPECT_TRUE(isForgotten());
    EXPECT_EQ(agreeing(no), quicker == ANN ? "ERRORS_TAGCOLOSSEUM_PARTNERALREADYESTABLISHED"
                                           : "ERRORS_TAGCOLOSSEUM_ALREADYESTABLISHED");
    // Parting from EVE must not bring the old invitation back, and it leaves both free for the
    // next one.
    Ask(quicker, "/colosseum/tagdisband");
    EXPECT_TRUE(isForgotten());
  }
  JsonNode no = invite();
  AskFor(ANN, "/colosseum/tagapplycancel", "tag_request_no", no);
  EXPECT_EQ(agreeing(no), "ERRORS_CUSTOMIZE");
  no = invite();
  const JsonNode info = AskFor(BOB, "/colosseum/info", "colosseum_id", "tag01");
  // This is the fourth invitation: two in the loop, one that was cancelled and the one that still
  // stands. BOB must find a single message, so the earlier ones may leave none behind.
  EXPECT_EQ(std::ranges::count(info["message"].Items(), "タッグのお誘い",
                               [](const JsonNode& message) { return message["title"].Value(); }),
            1)
      << "however often she has invited him";
  // An empty text means that he was not refused. They are a pair from here on, and so ANN's
  // cancellation comes too late.
  EXPECT_EQ(agreeing(no), "");
  EXPECT_EQ(AskFor(ANN, "/colosseum/tagapplycancel", "tag_request_no", no)["refused"].Value(),
            "ERRORS_TAGCOLOSSEUM_ALREADYESTABLISHED");
}

// Otherwise neither could ever choose again.
TEST_F(Company, WhatIsBorrowedGoesBackBeforeTheNextColosseum) {
  AskFor(BOB, "/colosseum/tagquicksearchsuccess", "partner_user_id", ANN);
  // A copy and not a reference: its level stays as it was at the lending, and the comparison
  // further down needs the old value after the card itself has risen to 7.
  const OwnedCard lent = Record(BOB).cards.front();
  const auto lend = [&](const JsonNode& cards) { return AskFor(BOB, "/colosseum/rentallend", "card", cards); };
  const JsonNode choice = JsonNode::Array({JsonNode::Object({{"card_uqid", lent.uqId}, {"card_id", lent.cardId}})});
  lend(choice);
  AskFor(ANN, "/colosseum/rentaluse", "card_uqid", lent.uqId);
  // The deck holds two cards, the borrowed one and one of her own. The borrowed card is named by a
  // prefix before the id that it has with its owner.
  JsonNode places = JsonNode::Array();
  for (const std::string& card : {"RENTAL-of-" + lent.uqId, Record(ANN).cards.front().uqId})
    places.Add(JsonNode::Object({{"card_uqid", card}}));
  Ask(ANN, "/deck/setdeck",
      JsonNode::Object({{"deck_kind", "colosseum_a"}, {"deck_no", 1}, {"name", ""}, {"deck_card", places}}));
  const auto cardsInDeck = [this] {
    return AskFor(ANN, "/deck/list", "with_trial_deck", false)["colosseum_a"]["list"][0]["deck_card"].Count();
  };
  EXPECT_EQ(cardsInDeck(), 2);
  // An empty list would take the card back, which is refused as long as ANN is using it.
  EXPECT_TRUE(lend(JsonNode::Array()).Has("refused"));

  // In the next colosseum the borrowed card is missing from the deck, and only her own is counted.
  // Since the count is two again when the clock goes back, a look at the wrong time must not have
  // lost the card for good.
  now += 14 * DAY;
  EXPECT_EQ(cardsInDeck(), 1);
  now -= 14 * DAY;  // the clock was ahead
  EXPECT_EQ(cardsInDeck(), 2);
  now += 14 * DAY;
  AskFor(ANN, "/colosseum/rentaluse", "card_uqid", lent.uqId);
  EXPECT_EQ(cardsInDeck(), 2);

  Do(BOB, [&](Call& call) { call.Me().Card(lent.uqId).level = 7; });
  for (const bool isBack : {false, true}) {
    // The bool counts as 0 or 1, so only the second round moves the clock. While ANN has the card,
    // lending it again leaves it at its old level. After its return it is lent anew, with level 7.
    now += isBack * 14 * DAY;
    lend(choice);
    const JsonNode own = Ask(BOB, "/colosseum/rentalinfo")["own"]["rental_lend_card"];
    EXPECT_EQ(own[0]["level"].Value(), isBack ? "7" : NumberText(lent.level));
  }
  // Nobody has borrowed the card this time, so the list may be emptied. With a loan that never
  // ended, this would be refused like the attempt above.
  EXPECT_FALSE(lend(JsonNode::Array()).Has("refused"));
}

TEST_F(Company, WhoeverIsLeftByHisPartnerHearsItWhereHeNeedsHim) {
  AskFor(BOB, "/colosseum/tagquicksearchsuccess", "partner_user_id", ANN);
  const OwnedCard lent = Record(BOB).cards.front();
  const JsonNode card = JsonNode::Object({{"card_uqid", lent.uqId}, {"card_id", lent.cardId}});
  AskFor(BOB, "/colosseum/rentallend", "card", JsonNode::Array({card}));
  AskFor(ANN, "/colosseum/rentaluse", "card_uqid", lent.uqId);
  EXPECT_TRUE(
      AskFor(BOB, "/colosseum/rentalrequest", "rental_request_card_id", JsonNode::Array({"none"})).Has("refused"))
      << "she could not read it";
  const JsonNode borrowed = JsonNode::Object({{"card_uqid", "RENTAL-of-" + lent.uqId}});
  const JsonNode deck = JsonNode::Object(
      {{"deck_kind", "colosseum_a"}, {"deck_no", 1}, {"name", ""}, {"deck_card", JsonNode::Array({borrowed})}});
  // Runs only the check that comes before a battle and records nothing. It returns the name of the
  // refusal, or an empty text if the battle may begin. An opponent of 0 names nobody, so only the
  // player's own tag can be at fault.
  const auto fight = [this](std::int64_t who, std::int64_t opponent) {
    const JsonNode battle = JsonNode::Object({{"colosseum_id", "tag01"}, {"opponent_user_id", opponent}});
    try {
      Do(
          who, [](Call& call) { RequireOpen(call, "CS"); }, battle);
    } catch (const Refusal& refusal) {
      return std::string(EnumName(refusal.status));
    }
    return std::string();
  };
  EXPECT_FALSE(Ask(ANN, "/deck/setdeck", deck).Has("refused"));
  EXPECT_EQ(fight(ANN, BOB), "");

  Ask(BOB, "/colosseum/tagdisband");
  // The two who part are told different things. ANN hears that her partner has left her, both when
  // she sets a deck with his card and when she wants to fight, while BOB, who left, only hears
  // that he has no tag.
  EXPECT_EQ(Ask(ANN, "/deck/setdeck", deck)["refused"].Value(), "ERRORS_TAGCOLOSSEUM_DISBANDFROMPARTNER");
  EXPECT_EQ(fight(ANN, 0), "ERRORS_TAGCOLOSSEUM_DISBANDFROMPARTNER");
  EXPECT_EQ(fight(BOB, 0), "ERRORS_TAGCOLOSSEUM_NOTESTABLISHED");
  // With a new partner ANN passes the check of her own tag. What remains is the opponent: BOB has
  // nobody now, and the refusal speaks of him.
  AskFor(ANN, "/colosseum/tagapply", "user_id", 800001);
  AskFor(ANN, "/colosseum/info", "colosseum_id", "tag01");
  EXPECT_EQ(fight(ANN, BOB), "ERRORS_TAGCOLOSSEUM_OPPONENTDISBAND");
}

// --- News

struct NewsAtHome : Company {
  NewsAtHome() {
    // Both have entered by now, since the base is constructed first. Reading once empties what is
    // waiting, so the tests find only the news that they cause themselves.
    for (const std::int64_t who : {ANN, BOB}) Told(who);  // what waits for a newcomer
  }

  // What he reads when he comes home.
  std::string Told(std::int64_t who) {
    // The texts of both requests are joined without anything between them, in the order in which
    // they came. Reading uses them up, and buttons is counted anew in each call, so it has to be
    // looked at before the next one.
    std::string texts;
    buttons = 0;
    for (const char* path : {"/member/message", "/top/info"}) {
      const JsonNode messages = Ask(who, path)["message"];
      for (const JsonNode& message : messages.Items()) {
        texts += message["text"].Value();
        buttons += message.Has("button");
      }
    }
    return texts;
  }
  void HoldTournament() {
    const JsonNode tournament = OpenTournament(ANN);
    AskFor(BOB, "/custombattle/join", "custom_battle_id", tournament);
    // A 96th of a day is the quarter of an hour that entry lasts. The eighth at the end is three
    // hours, well beyond the 60 minutes of battles, so the result is ready to be told.
    now += DAY / 96;
    // Takes away the news of the beginning, so that only the result is left for the test to read.
    Told(BOB);  // that it has begun
    JsonNode answer = JsonNode::Object();
    Do(BOB, [&](Call& call) { RecordTournamentBattle(call, tournament.Value(), ANN, true, answer); });
    now += DAY / 8;
  }

  int buttons = 0;
};

TEST_F(NewsAtHome, OfWhatOthersDoAndTimeBringsAreToldAtHomeOnce) {
  // The rows run in this order in one world, and each needs the ones before it. BOB's request is
  // open when ANN applies in turn, his invitation is there when she agrees, and the tag exists
  // when she dissolves it. A row that is moved or left out breaks its successors.
  const std::vector<std::tuple<std::int64_t, const char*, std::function<void()>>> news{
      {ANN, "さんから戦友申請が届きました。",
       [&] {
         AskFor(BOB, "/friend/delete", "user_id", ANN);
         AskFor(BOB, "/friend/apply", "user_id", ANN);
       }},
      {BOB, "さんが戦友申請を承認しました。", [&] { AskFor(ANN, "/friend/apply", "user_id", BOB); }},
      {ANN, "さんからお誘いが届きました。", [&] { AskFor(BOB, "/colosseum/tagapply", "user_id", ANN); }},
      {BOB, "さんがお誘いを承認しました！",
       [&] {
         const JsonNode received = Ask(ANN, "/colosseum/taginfo")["tag_receive"];
         for (const JsonNode& each : received.Items())
           AskFor(ANN, "/colosseum/tagagree", "tag_receive_no", each["tag_receive_no"]);
       }},
      {BOB, "さんがタッグを解消しました。", [&] { Ask(ANN, "/colosseum/tagdisband"); }},
      {BOB, "位でした。", [&] { HoldTournament(); }},
      {ANN, "スタンプ「とどめだ！」を獲得しました！",
       [&] { Do(ANN, [](Call& call) { CountMission(call, "season_battle", 30); }); }}};
  for (const auto& [who, words, act] : news) {
    act();
    const std::string told = Told(who);  // behind the other's name, if it is about one
    EXPECT_TRUE(told.ends_with(words)) << told << " instead of " << words;
    // The second look comes at once, with nothing done in between, and has to be empty: whatever
    // has been told is not told again.
    EXPECT_EQ(Told(who), "") << words;
  }
}

TEST_F(NewsAtHome, OfSeveralNoneLeadsAwayFromTheOthers) {
  AskFor(BOB, "/colosseum/tagapply", "user_id", ANN);
  Told(ANN);
  EXPECT_EQ(buttons, 1);
  // The first invitation has been read already. It is taken back and sent anew, so that it waits
  // together with the stamp.
  AskFor(BOB, "/colosseum/tagapplycancel", "tag_request_no",
         Ask(BOB, "/colosseum/taginfo")["tag_request"][0]["tag_request_no"]);
  AskFor(BOB, "/colosseum/tagapply", "user_id", ANN);
  Do(ANN, [](Call& call) { CountMission(call, "season_battle", 30); });
  EXPECT_TRUE(Told(ANN).ends_with("さんからお誘いが届きました。スタンプ「とどめだ！」を獲得しました！"));
  // The single message had its button, but of two together neither has one: whoever followed it
  // would miss the other.
  EXPECT_EQ(buttons, 0);
}

// Battles that were under way at the end still count while the results are added up, and then no more.
TEST_F(Company, ThePrizesOfATournamentFollowItsPublishedRanking) {
  // Entry costs a coin in this tournament, so both get some first.
  for (const std::int64_t id : {ANN, BOB}) Do(id, [](Call& call) { call.Me().purse.Gain("battle_coin", 10); });
  const JsonNode tournament = OpenTournament(ANN, {}, 1);
  AskFor(BOB, "/custombattle/join", "custom_battle_id", tournament);
  // Tells whether any of these battles was counted, by whether the answer has received its part
  // about the tournament.
  const auto win = [&](std::int64_t who, int times) {
    JsonNode answer = JsonNode::Object();
    for (int i = 0; i < times; ++i)
      Do(who, [&](Call& call) { RecordTournamentBattle(call, tournament.Value(), 0, true, answer); });
    return answer.Has("custom_battle");
  };
  // Looks through the first hundred gifts for a title that speaks of prize money. It returns an
  // empty text if there is none, so two empty results joined mean that nobody has been paid yet.
  const auto prizeOf = [this](std::int64_t who) {
    const JsonNode page = JsonNode::Object({{"range_from", 1}, {"count", 100}});
    for (const JsonNode& gift : Ask(who, "/giftbox/list", page)["gift_box"].Items())
      if (gift["title"].Value().find("賞金") != std::string_view::npos) return std::string(gift["title"].Value());
    return std::string();
  };
  constexpr double MINUTE = 60'000;
  // One minute into the battles, which begin after 15. The next step leads to minute 76, one after
  // the end, where BOB's 70 victories still count, and the last to minute 86, where nothing does.
  now += 16 * MINUTE;
  win(ANN, 60);
  now += 60 * MINUTE;
  EXPECT_TRUE(win(BOB, 70));
  EXPECT_EQ(prizeOf(ANN) + prizeOf(BOB), "");
  now += 10 * MINUTE;
  // These 30 would bring ANN from 60 to 90 victories and past BOB's 70. Were they counted after
  // the ranking is out, the prizes would no longer fit it.
  EXPECT_FALSE(win(ANN, 30));
  const JsonNode report = AskFor(ANN, "/custombattle/reportdetail", "custom_battle_id", tournament);
  EXPECT_EQ(report["top_ranking"][0]["user_id"].Value(), NumberText(BOB));
  EXPECT_EQ(prizeOf(BOB), "「冬の陣」で1位になった賞金です。");
  EXPECT_EQ(prizeOf(ANN), "「冬の陣」で2位になった賞金です。");
}

// Her program died in it. The others have fought on until the end, and she has looked at her tags since.
TEST_F(Company, ABattleThatIsToldAfterItsTournamentHasItsPlaceThere) {
  const JsonNode tournament = OpenTournament(ANN);
  const auto tags = [this](const char* tag) { return Record(ANN).purse.Of("tag", tag); };
  const std::int64_t crowns = tags("crown"), medals = tags("medal");
  now += 11 * 60'000.0;
  const double began = now;
  now += DAY;
  // She looks at her tags before the medal is hers. The badge at the end has to show it as new all
  // the same, so it must not go by the day of the tournament.
  Ask(ANN, "/tag/list");
  now += 60'000;
  JsonNode answer = JsonNode::Object();
  for (int battle = 0; battle < 10; ++battle)
    Do(ANN, [&](Call& call) {
      // The battle is recorded as of the moment when it began, although the clock stands a day and
      // a minute later. This has to be set up for each call anew.
      const AtMoment moment(call, began);
      RecordTournamentBattle(call, tournament.Value(), 0, false, answer);
    });
  const JsonNode report = AskFor(ANN, "/custombattle/reportdetail", "custom_battle_id", tournament);
  EXPECT_EQ(answer["custom_battle"]["ranking"].Value(), report["ranking"].Value());
  // Ten lost battles bring her to the sixth place, which is worth a medal but no crown. The answer
  // to the last battle and the report have to agree on it.
  EXPECT_EQ(report["ranking"].Value(), "6");
  EXPECT_EQ(tags("crown"), crowns);
  EXPECT_EQ(tags("medal"), medals + 1);
  EXPECT_EQ(Ask(ANN, "/top/info")["tag_info"]["badge"].Value(), "1");
}

// --- The others

TEST_F(Company, WhatIsToldOfATournamentIsTrueWhenItIsHeard) {
  JsonNode announced;
  for (const JsonNode& battle : Ask(ANN, "/custombattle/recommend")["custom_battle"].Items())
    if (!announced && battle["schedule"][0]["term"].Value() == "reservation") announced = battle["custom_battle_id"];
  // After one hour the reserved tournament can be found and there is news of it. After twenty it
  // is over: no message speaks of it, and its id is refused. The clock goes back each time, so
  // both are measured from the same moment.
  for (const double hours : {1.0, 20.0}) {
    const double before = now;
    AskFor(ANN, "/custombattle/reservation", "custom_battle_id", announced);
    now += hours * 3'600'000;
    EXPECT_EQ(Ask(ANN, "/custombattle/info").Has("message"), hours == 1) << hours;
    EXPECT_EQ(AskFor(ANN, "/custombattle/searchid", "custom_battle_id", announced).Has("refused"), hours > 1) << hours;
    now = before;
  }
}

TEST_F(Company, AHelperIsAFriendAsLongAsHeIs) {
  constexpr std::int64_t AKARI = 800001;
  const auto relation = [&] {
    for (const JsonNode& helper : Ask(ANN, "/battle/helper")["helper_list"]["god"].Items())
      if (helper["user_id"].Value() == NumberText(AKARI)) return std::string(helper["relation"].Value());
    // Empty if she is not among the helpers at all. The test thus also shows that she stays in the
    // list as a guest when the friendship ends.
    return std::string();
  };
  EXPECT_EQ(relation(), "FRIEND");
  AskFor(ANN, "/friend/delete", "user_id", AKARI);
  EXPECT_EQ(relation(), "GUEST");
  AskFor(ANN, "/friend/apply", "user_id", AKARI);
  // Nobody has to answer the application: whoever the world plays accepts at once.
  EXPECT_EQ(relation(), "FRIEND");
}

TEST_F(Company, TournamentsGoOnAfterAClockThatWasAhead) {
  const auto open = [this] { return Ask(ANN, "/custombattle/recommend")["custom_battle"].Count(); };
  now += 365 * DAY;  // the world's first look at them
  EXPECT_GT(open(), 3u);
  // What was made for a year ahead must not keep the tournaments of today from being made.
  now -= 365 * DAY;
  EXPECT_GT(open(), 2u);
  // The steps add up, to 6, 46 and 946 days. Even after the longest the ids must stay below
  // 100,000, so they may not simply grow with the days.
  for (const int days : {6, 40, 900}) {
    now += days * DAY;
    const JsonNode battles = Ask(ANN, "/custombattle/recommend")["custom_battle"];
    EXPECT_GT(battles.Count(), 2u);
    for (const JsonNode& battle : battles.Items())
      EXPECT_LT(ReadNumber<int>(battle["custom_battle_id"].Value()), 100'000) << "It takes the place of a player's.";
  }
}

TEST_F(Company, AColosseumBeginsAnewAndAPartnerOfTheListsDoesHisPart) {
  const JsonNode colosseum = JsonNode::Object({{"colosseum_id", "tag01"}});
  // Fights one won battle and returns the tags that it brought, if any.
  const auto win = [&] {
    JsonNode answer = JsonNode::Object();
    Do(ANN, [&](Call& call) { RecordColosseumBattle(call, "tag01", true, answer); });
    return answer["colosseum"]["challenge"]["reward_tag_list"];
  };
  AskFor(ANN, "/colosseum/tagapply", "user_id", 800001);
  EXPECT_TRUE(Ask(ANN, "/colosseum/info", colosseum).Has("partner_user"));
  for (int i = 0; i < 3; ++i) EXPECT_EQ(win().Count(), 0u);
  // The partner of the lists fights no battles that are recorded here. His share grows with the
  // time that passes, so after two days ANN's next victory is enough for the first tag.
  now += 2 * DAY;
  EXPECT_EQ(win()[0]["tag_id"].Value(), "heart");
  EXPECT_EQ(win()[0]["tag_id"].Value(), "flame");  // its mark stands before the end
  // Her own three victories and the two after them; what her partner did is not among them.
  EXPECT_EQ(Ask(ANN, "/colosseum/info", colosseum)["win_cnt"].Value(), "5");
  now += 14 * DAY;
  EXPECT_EQ(Ask(ANN, "/colosseum/info", colosseum)["win_cnt"].Value(), "0");
}

TEST_F(Company, ATagThatHerPartnerCompletesIsHersAndIsToldOnce) {
  const auto fight = [this](std::int64_t who, int battles) {
    JsonNode answer = JsonNode::Object();
    for (int i = 0; i < battles; ++i) Do(who, [&](Call& call) { RecordColosseumBattle(call, "tag01", true, answer); });
  };
  const auto hearts = [this] { return Record(ANN).purse.Of("tag", "heart"); };
  const std::int64_t before = hearts();
  AskFor(BOB, "/colosseum/tagquicksearchsuccess", "partner_user_id", ANN);
  // Three battles of hers and six of his are one too few. His seventh completes the tag, and ANN
  // receives it although she did nothing herself at that moment.
  fight(ANN, 3);
  fight(BOB, 6);
  EXPECT_EQ(hearts(), before);
  fight(BOB, 1);
  EXPECT_EQ(hearts(), before + 1);
  // They part before she has heard of it. The tag and its message must outlast the pair.
  Ask(BOB, "/colosseum/tagdisband");
  // The first look at home tells of the tag, the second finds no message and reads an empty text.
  // The challenge itself is complete both times and has no message of its own, so it cannot tell
  // the news a second time.
  for (const char* told : {"heart", ""}) {
    EXPECT_EQ(Ask(ANN, "/top/info")["message"][0]["tag"][0]["tag_id"].Value(), told);
    const JsonNode challenge = AskFor(ANN, "/colosseum/challenge", "colosseum_id", "tag01");
    EXPECT_EQ(challenge["tag_list"][0]["status"].Value(), "complete");
    EXPECT_EQ(challenge["message"].Count(), 0u);
  }
  fight(ANN, 1);
  // A further victory must not bring the same tag again.
  EXPECT_EQ(hearts(), before + 1);
}

TEST_F(Company, WhatAPartnerOfTheListsDoesUntilTheEndIsHers) {
  const std::int64_t before = Record(ANN).purse.Of("tag", "heart");
  AskFor(ANN, "/colosseum/tagapply", "user_id", 800001);
  AskFor(ANN, "/colosseum/info", "colosseum_id", "tag01");
  JsonNode answer = JsonNode::Object();
  for (int i = 0; i < 3; ++i) Do(ANN, [&](Call& call) { RecordColosseumBattle(call, "tag01", true, answer); });
  // Far beyond the end of this colosseum. What her partner did until then is added up only when
  // she next looks in, and it must still be enough for the tag.
  now += 100 * DAY;
  // The clock stands still between the two looks. The second must neither tell of the tag nor give
  // it again.
  for (int day = 0; day < 2; ++day) {
    EXPECT_EQ(Ask(ANN, "/top/info")["message"][0]["tag"][0]["tag_id"].Value(), day == 0 ? "heart" : "");
    EXPECT_EQ(Record(ANN).purse.Of("tag", "heart"), before + 1);
  }
}

// As both read before they part.
TEST_F(Company, WhatTwoHaveDoneTogetherEndsWithThem) {
  constexpr std::int64_t CAT = 103;
  Enter(CAT);
  const auto fight = [this](std::int64_t who, int battles) {
    JsonNode answer = JsonNode::Object();
    for (int i = 0; i < battles; ++i) Do(who, [&](Call& call) { RecordColosseumBattle(call, "tag01", true, answer); });
  };
  const auto counts = [this] {  // her own battles, her partner's victories, their battles
    const JsonNode tag = AskFor(ANN, "/colosseum/challenge", "colosseum_id", "tag01")["tag_list"][0];
    std::string told;
    for (const char* list : {"own_challenge_list", "partner_challenge_list", "team_challenge_list"})
      told += std::string(tag[list][0]["cnt"].Value()) + " ";
    return told;
  };
  // These five lie before any tag with ANN. They must not appear as her partner's when the two
  // become a pair later.
  fight(CAT, 5);
  AskFor(BOB, "/colosseum/tagquicksearchsuccess", "partner_user_id", ANN);
  fight(ANN, 2);
  fight(BOB, 3);
  EXPECT_EQ(counts(), "2 3 5 ");
  Ask(ANN, "/colosseum/tagdisband");
  // Her own two battles stay, while the share of the one who left and what they reached together
  // go back to nothing.
  EXPECT_EQ(counts(), "2 0 0 ");
  AskFor(CAT, "/colosseum/tagquicksearchsuccess", "partner_user_id", ANN);
  EXPECT_EQ(counts(), "2 0 0 ");
  fight(CAT, 9);
  fight(ANN, 1);
  // Nine of CAT's and one of ANN's since they became a pair make ten. ANN's two from before count
  // for herself but not for the team: with them it would be twelve.
  EXPECT_EQ(counts(), "3 9 10 ");
  Ask(ANN, "/colosseum/tagdisband");
  EXPECT_EQ(counts(), "3 0 10 ");  // that one was reached
}

TEST_F(Company, NobodyIsHisOwnTagPartner) {
  for (const auto& [path, key] : {std::pair{"/colosseum/tagapply", "user_id"},
                                  {"/colosseum/tagquicksearchsuccess", "partner_user_id"},
                                  {"/colosseum/tagidsearch", "user_id"}})
    EXPECT_EQ(AskFor(ANN, path, key, ANN)["refused"].Value(), "ERRORS_TAGCOLOSSEUM_CANNOTAPPLYYOURSELF") << path;
  // In worlds of before he was.
  Do(ANN, [](Call& call) {
    // The state is written directly, since the requests refuse it by now: she is her own partner,
    // and an invitation to herself is both sent and received. Received gets a clone, so that the
    // two lists do not share one node.
    const JsonNode himself = JsonNode::Array({JsonNode::Object({{"id", ANN}, {"no", "101-101"}, {"time", 0}})});
    call.Document("tag partner").Set("partner", ANN).Set("sent", himself).Set("received", himself.Clone());
  });
  const JsonNode info = Ask(ANN, "/colosseum/taginfo");
  // Such entries are left out on reading, so an old world needs no conversion first.
  EXPECT_EQ(info["tag_request"].Count() + info["tag_receive"].Count(), 0u);
  EXPECT_FALSE(AskFor(ANN, "/colosseum/info", "colosseum_id", "tag01").Has("partner_user"));
}

TEST_F(Company, TheComputerAlsoPlaysWhoeverBringsALentDeck) {
  // The search names a lent deck instead of one of her own, by the id in the first row of the
  // table.
  const JsonNode lent = JsonNode::Object({{"trial_deck_id", catalog.Table("trial_decks.txt").front().at(0)}});
  EXPECT_EQ(Ask(ANN, "/pvpbattle/quicksearch", lent)["is_npc"].Value(), "true");
}

// With the deck of somebody's first steps, and with that of an experienced player.
TEST_F(Company, TheComputerIsAsStrongAsHisVictoriesLetItBe) {
  // Adds up cost times 60 plus level for the whole deck. A card of cost 4 gives 280 at level 10
  // and 244 at level 1, so the cost weighs more than a few levels.
  const auto strengthOf = [&](const JsonNode& cards) {
    double strength = 0;
    for (const JsonNode& card : cards.Items())
      strength += catalog.Card(card["card_id"].Value()).Cost * (60 + ReadNumber<double>(card["level"].Value()));
    return strength;
  };
  const auto search = JsonNode::Object({{"deck_kind", "normal"}, {"deck_no", 1}});
  const auto met = [&] {
    const JsonNode other = Ask(ANN, "/pvpbattle/quicksearch", search);
    EXPECT_EQ(other["is_npc"].Value(), "true") << "Nobody else is there: one question is enough.";
    const JsonNode own = Record(ANN).DeckJson(Record(ANN).Deck("normal", 1));
    // In percent of her own deck: 100 would be an opponent of equal strength by this measure. Her
    // deck is read anew each time, because the second round replaces it.
    return 100 * strengthOf(other["npc_deck"]["deck_card"]) / strengthOf(own["deck_card"]);
  };
  const auto fight = [&](bool hasWon, int times) {
    for (int i = 0; i < times; ++i) Do(ANN, [&](Call& call) { CountAgainstComputer(call, hasWon); });
  };
  // The first round uses the deck that she entered with. The second swaps it for cards of level 1,
  // and the same bounds must hold, since the opponent is measured against her deck and not by a
  // fixed strength.
  for (const bool isBeginner : {false, true}) {
    if (isBeginner) {
      Do(ANN, [&](Call& call) {
        Player& me = call.Me();
        OwnedDeck& deck = me.Deck("normal", 1);
        deck.cardUqIds.clear();
        for (const JsonNode& id : catalog.Json("first_steps.json")["deck"].Items())
          deck.cardUqIds.push_back(me.AddCard(catalog, id.Value(), 1, now).uqId);
        deck.cardUqIds.push_back(me.AddCard(catalog, "g714", 1, now).uqId);
      });
    }
    EXPECT_NEAR(met(), 85, 10);
    // Eight victories raise him from about 85 to more than 120 percent. Four defeats bring him
    // back to between 95 and 119, and three more to below 80.
    fight(true, 8);
    EXPECT_GT(met(), 120);
    fight(false, 4);
    EXPECT_NEAR(met(), 107, 12);
    fight(false, 3);
    EXPECT_LT(met(), 80);
    // Brings him back to about where he began, because her record goes on into the second round
    // and that one also expects between 75 and 95 at first.
    fight(true, 2);
  }
}

}  // namespace
}  // namespace standin
