// Two players in one world, without screens: they are matched, meet in the ready room, and have their battle settled.
#include <gtest/gtest.h>

#include "engine/base/crash_report.h"
#include "engine/base/log.h"
#include "engine/net/websocket.h"
#include "engine/run/time.h"
#include "game/models/decks/deck.h"
#include "game/models/modes/royal_battle.h"
#include "game/services/data/user_manager.h"
#include "game/services/online/play_connection.h"
#include "game/services/online/pvp_ready_log.h"
#include "game/services/online/ready/invite_communicator.h"
#include "game/services/online/ready/opponent_searcher.h"
#include "game/services/online/ready/pvp_ready.h"
#include "tests/standin/client.h"
#include "tests/temporary_directory.h"
#include "tools/folders.h"

namespace standin {
namespace {

using Heard = std::vector<std::string>;
using enum PvPReadyType;

// Writes down what his room tells him.
struct Meeter {
  // ClientWith runs while this object is still being built and hands out the address of `log`, so
  // `log` must be declared before `room`.
  explicit Meeter(const ImmutableSessionModel& session)
      : id(std::to_string(session.UserId)), room(ClientWith(session)) {
    // Makes a handler that writes down the given word, whatever arguments the event carries.
    const auto noting = [this](const char* word) { return [this, word](const auto&) { heard.emplace_back(word); }; };
    events = {
        room.InviteEvent.Subscribe(noting("invited")),
        room.SetDeckEvent.Subscribe(noting("deck")),
        room.OpponentRejectEvent.Subscribe(noting("rejected")),
        room.OpponentLeaveEvent.Subscribe(noting("left")),
        room.ReadyCompleteEvent.Subscribe([this](const auto& done) { completion = done; }),
        room.RoyalBattleReadyCompleteEvent.Subscribe([this](const auto& done) { royalCompletion = done; }),
        room.ActionErrorEvent.Subscribe([this](const auto& error) { heard.emplace_back(EnumName(error.Status)); }),
        room.APIErrorEvent.Subscribe([this](const auto& e) { heard.emplace_back(EnumName(e.APIError.Status)); })};
  }

  // Each Meeter keeps a copy of his own session. UserManager holds one at a time, and the second
  // login replaces the first.
  OnlineClient ClientWith(const ImmutableSessionModel& session) {
    OnlineClient client = OnlineClient::LoggedIn();
    client.Session = [session] { return session; };
    client.Log = &log;
    return client;
  }
  // Names a deck by number and kind, without cards; the full decks appear in the completion.
  void ChooseDeck(int no) {
    room.SetOwnDeck(std::make_shared<CardDeckModel>(no, std::make_shared<DeckKindInfoModel>(DeckKind::NORMAL)));
  }

  const std::string id;
  PvPReadyLog log;
  PvPReady room;
  Heard heard;
  std::optional<PvPReadyCompleteEventArgs> completion;
  std::optional<RoyalBattleReadyCompleteEventArgs> royalCompletion;
  // Declared last, so the subscriptions end before the room and the variables that their handlers
  // write to.
  std::vector<Subscription> events;
};

// Both players are logged in and listen for invitations when a test begins. Ann is 9999 and Bob
// 10000.
struct Meeting : testing::Test {
  Meeting() {
    const ImmutableSessionModel first = LogIn(9999),
                                second = LogIn(10000);          // as texts they compare the other way round
    EXPECT_EQ(client->Ask(Endpoints::GetUserDataAPI()), "ok");  // which brings the master
    ann.emplace(first);
    bob.emplace(second);
    ann->room.AuthLive();
    bob->room.AuthLive();
    Pass(1);
  }
  ~Meeting() override { ClearCrashReports(); }

  // There is one `client` for both. The second login replaces the first, and its loop and sockets
  // then carry the two rooms, so the session is returned by value.
  ImmutableSessionModel LogIn(int id) {
    const std::string device = folder / std::to_string(id);
    MakeDirectory(device);
    client.emplace(world, device).Sdk().playerId = id;
    EXPECT_EQ(client->LogIn(), "ok");
    return UserManager::Instance().Session;
  }

  // Lets time go by in frames of an eighth of a second, so Pass(1) is eight frames. Before each
  // frame it waits for requests and sockets to settle, which keeps the tests independent of the
  // speed of the machine.
  void Pass(float seconds) {
    constexpr float FRAME = 0.125f;
    for (; seconds > 0; seconds -= FRAME) {
      client->RunUntil([] { return AppAPI::RequestsUnderWay() == 0; });
      for (int round = 0; round < 2; ++round) client->platform.WebSockets().AwaitQuiet();
      client->loop.Frame(FRAME);
    }
  }

  // The answer's data, or the status of a refusal under "refused".
  JsonNode Ask(Meeter& who, const APIRequest& request) {
    try {
      return client->Await(who.room.Client().Ask(request, [](const JsonNode& data) { return data; }));
    } catch (const APIErrorException& refusal) {
      return JsonNode::Object({{"refused", EnumName(refusal.APIError.Status)}});
    }
  }
  // The player asks for his own record, which the other one then needs for inviting him. It also
  // names the play server.
  PvPOpponentPtr Record(Meeter& of) {
    return std::make_shared<PvPBattleOpponentModel>(Ask(of, Endpoints::PvPBattleOpponentAPI(of.id, false)));
  }
  void AnnInvitesBob(PvPReadyType type = FL) {
    ASSERT_TRUE(ann->room.Invite(type, DeckKind::NORMAL, Record(*bob), "1"));
    Pass(2);
  }
  // Leaves both in the ready room with the invitation accepted and no deck chosen.
  void Agree(PvPReadyType type = FL) {
    AnnInvitesBob(type);
    bob->room.Accept(true);
    Pass(1);
  }
  // Ann says that she fights Bob.
  APIRequest Start(bool isComputer = false, const char* type = "FL", const char* deckKind = "normal") const {
    // A later With can replace one of these values, as some tests do to make a claim that differs
    // in a single point.
    return APIRequest("/pvpbattle/start")
        .With("pvp_type", type)
        .With("opponent_user_id", bob->id)
        .With("opponent_is_npc", isComputer)
        .With("owner_deck_kind", deckKind)
        .With("owner_deck_no", 1)
        .With("opponent_deck_kind", deckKind)
        .With("opponent_deck_no", 1);
  }
  APIRequest Pair() const {
    return APIRequest("/colosseum/tagquicksearchsuccess")
        .With("colosseum_id", "tag01")
        .With("partner_user_id", bob->id)
        .With("match_token", "token_empty");
  }
  // Sends the claims one after another, so an accepted one can change the answer to the next. An
  // accepted claim has no "refused" and shows as an empty text.
  Heard Refusals(const std::vector<APIRequest>& claims) {  // of what Ann says
    Heard statuses;
    for (const APIRequest& claim : claims) statuses.emplace_back(Ask(*ann, claim)["refused"].Value());
    return statuses;
  }
  // Counts the requests of both players together.
  long Asked(const char* path) { return std::ranges::count(world.Requests(), path); }

  LogCapture log;
  TemporaryDirectory folder;
  // The server's time starts from a constant. Pass moves the frames of the client, while the
  // `clock` orders move the server's time.
  World world{{folder / "world", SourcePath("content"), [] { return 1750000000000.0; }}};
  std::optional<Client> client;
  // Declared after the client and the world, so that the rooms are gone before what they run on.
  std::optional<Meeter> ann, bob;
};

// Keeps the order of the deck, so two decks are equal only if their cards stand in the same
// places.
std::vector<std::string> CardUqIds(const CardDeckModel& deck) {
  std::vector<std::string> ids;
  for (const MetaCard& card : deck.Cards()) ids.push_back(card->UqId);
  return ids;
}

// --- The room

TEST_F(Meeting, BothEndWithBothDecksAndAConnectionThatOutlivesTheRoom) {
  Agree();
  // The guest chooses before the host does, so his choice has to be kept until hers has come.
  bob->ChooseDeck(2);
  ann->ChooseDeck(3);
  Pass(3);
  ASSERT_TRUE(ann->completion && bob->completion);
  const PvPReadyCompleteEventArgs &host = *ann->completion, &guest = *bob->completion;
  EXPECT_TRUE(host.IsHost && !guest.IsHost);
  EXPECT_EQ(host.OwnDeck->No, 3);
  EXPECT_EQ(host.OwnDeck->CardCount(), 16);
  // What one holds as his own deck is what the other holds as his opponent's, card by card.
  EXPECT_EQ(CardUqIds(*host.OwnDeck), CardUqIds(*guest.OpponentDeck));
  EXPECT_EQ(CardUqIds(*host.OpponentDeck), CardUqIds(*guest.OwnDeck));
  const PracticeBattleReadyInfoModel normal(DeckKind::NORMAL), cup(DeckKind::CUP);
  // The same result is fine for the type and kind they agreed on, and an error for another type
  // with another kind of deck.
  EXPECT_EQ(guest.ErrorMessage(FL, &normal), "");
  EXPECT_TRUE(host.ErrorMessage(QU, &cup).ends_with("[18H]"));

  // Destroying the room leaves the host's connection alive in the completion. Leave(true) closes
  // the guest's, although his completion still holds it.
  ann->room.Destroy();
  bob->room.Leave(true);
  Pass(1);
  EXPECT_TRUE(host.Play->IsAlive());
  EXPECT_FALSE(guest.Play->IsAlive());
}

TEST_F(Meeting, ARefusalIsToldAndTheNextInvitationWorks) {
  AnnInvitesBob();
  // A second invitation is turned down on the spot while the first is unanswered.
  EXPECT_FALSE(ann->room.Invite(FL, DeckKind::NORMAL, Record(*bob), "1"));
  bob->room.Accept(false);
  Pass(1);
  AnnInvitesBob();  // he does not listen again by himself
  ann->room.AuthLive();
  bob->room.AuthLive();
  Pass(1);
  Agree();
  bob->room.Leave(false);
  Pass(1);
  // In order: the refusal, the invitation that found nobody listening, then the meeting that
  // worked and Bob's leaving. Bob never hears of the one in the middle.
  EXPECT_EQ(ann->heard, (Heard{"rejected", "ERRORS_PLAY_OFFLINE_RIVAL", "deck", "left"}));
  EXPECT_EQ(bob->heard, (Heard{"invited", "invited", "deck"}));
}

TEST_F(Meeting, OfTwoWhoInviteEachOtherTheGreaterIdHosts) {
  // Both records are fetched beforehand, so that the two invitations go out with no time passing
  // between them.
  const PvPOpponentPtr annsRecord = Record(*ann), bobsRecord = Record(*bob);
  ann->room.Invite(FL, DeckKind::NORMAL, bobsRecord, "1");
  bob->room.Invite(FL, DeckKind::NORMAL, annsRecord, "1");
  Pass(3);
  // 10000 is the greater number, so Bob hosts and it is Ann who accepts. Compared as texts, "9999"
  // would be greater and the roles would be reversed.
  ann->room.Accept(true);
  Pass(1);
  EXPECT_EQ(ann->heard, (Heard{"invited", "deck"}));
  EXPECT_EQ(bob->heard, Heard{"deck"});
}

TEST_F(Meeting, NobodyFindsOneAgainAtOnceWhoHasSearchedAndNeverCome) {
  const APIRequest search = APIRequest("/pvpbattle/quicksearch").With("deck_kind", "normal").With("deck_no", 1);
  // Bob asks first and is waiting when Ann asks; she finds him or somebody else.
  const auto isBobFound = [&] {
    Ask(*bob, search);
    return Ask(*ann, search)["user_id"].Value() == bob->id;
  };
  EXPECT_TRUE(isBobFound());
  // After 15 seconds he has searched again and is still passed over. Another 60 seconds later he
  // is found.
  world.Order("clock 15");
  EXPECT_FALSE(isBobFound());
  world.Order("clock 60");
  EXPECT_TRUE(isBobFound());
}

TEST_F(Meeting, AGuestWhoCannotLookHisHostUpListensAgain) {
  // Fetched before the order, which makes the next look at an opponent fail. That failure is meant
  // for Bob, who looks up his host when the invitation arrives.
  const PvPOpponentPtr record = Record(*bob);
  world.Order("status /pvpbattle/opponent errors.member.nouser");
  ann->room.Invite(FL, DeckKind::NORMAL, record, "1");
  Pass(2);
  EXPECT_EQ(bob->heard, Heard());
  ann->room.AuthLive();
  // This fetches a record again and succeeds, so the ordered failure was used up by Bob.
  AnnInvitesBob();
  EXPECT_EQ(bob->heard, Heard{"invited"});
}

TEST_F(Meeting, ADeckNumberIsWaitedForFortySeconds) {
  Agree();
  // Agree has already let 1 second pass since the acceptance. That makes 39 seconds here, which is
  // within the limit, and 42 after the next step, which is beyond it.
  Pass(38);
  EXPECT_EQ(bob->heard.back(), "deck");
  Pass(3);
  EXPECT_EQ(bob->heard.back(), "ERRORS_PVP_TIMEOUT");
}

TEST_F(Meeting, ABrokenConnectionEndsTheChoiceOfDecks) {
  Agree();
  world.Order("cut play " + bob->id);
  // Bob notices the break himself. Ann is told that he has left only after the time of grace, in
  // which he could have come back.
  Pass(5);
  EXPECT_EQ(bob->heard.back(), "SOCKET_ERROR");
  Pass(PvPPlayConnection::GRACE_SECONDS);
  EXPECT_EQ(ann->heard.back(), "left");
}

TEST_F(Meeting, ADeckNumberThatIsNoneFails) {
  const ImmutableSessionModel session = ann->room.Client().Session();
  // A bare connection with Ann's session plays the host, since her room would send a proper
  // number. "first" is none, and Bob must report that instead of waiting.
  const auto host = std::make_shared<PvPPlayConnection>();
  host->Connect(Record(*bob)->PlayServer, session.Session, session.UserId, nullptr);
  Pass(1);
  host->CreateRoom("pvp", bob->id, "FL", JsonNode::Object({{"deck_kind", "normal"}}), nullptr, nullptr);
  Pass(2);
  bob->room.Accept(true);
  host->Game(CommandType::DECK_NO, JsonNode::Object({{"deck_no", "first"}}));
  Pass(1);
  EXPECT_EQ(bob->heard, (Heard{"invited", "deck", "ERRORS_DECK_NOSUCHDECK"}));
}

// Who has been told of a meeting waits on a screen that nothing else ends.
TEST_F(Meeting, AMaintenanceIsToldToWhoeverMeets) {
  Agree();
  world.Order("live-maintenance on");
  // Ann alone sends a request, yet both rooms are told, and hers stops running.
  Ask(*ann, Endpoints::GetUserDataAPI());
  Pass(1);
  const char* told = "ERRORS_INVALID_STATUS";
  EXPECT_EQ(ann->heard, (Heard{"deck", told}));
  EXPECT_EQ(bob->heard, (Heard{"invited", "deck", told}));
  EXPECT_FALSE(ann->room.RunningReadyProccess());
}

TEST_F(Meeting, ARoyalBattleExchangesGroupsAndFetchesNoDeck) {
  Agree(RB);
  ann->room.SetOwnDeckGroupNo(2);
  bob->room.SetOwnDeckGroupNo(5);
  Pass(2);
  ASSERT_TRUE(ann->royalCompletion && bob->royalCompletion);
  // Ann gets "5" and Bob "2"; as texts they join to "52".
  EXPECT_EQ(ann->royalCompletion->OpponentDeckGroupNo + bob->royalCompletion->OpponentDeckGroupNo, "52");
  EXPECT_EQ(Asked("/pvpbattle/deck"), 0);
  const RoyalBattleReadyInfoModel withoutToken("term", "day");
  // With terms that lack the token, the host gets an error and the guest does not.
  EXPECT_TRUE(ann->royalCompletion->ErrorMessage(RB, &withoutToken).ends_with("[8H]"));
  EXPECT_EQ(bob->royalCompletion->ErrorMessage(RB, &withoutToken), "");
}

TEST_F(Meeting, PartnersAgreeOnlyOnInvitationsOfTheirOwnType) {
  for (auto* each : {&bob, &ann}) Ask(**each, APIRequest("/colosseum/tagquicksearch").With("colosseum_id", "tag01"));
  // These two work on the same clients as the rooms but under the type "tag", while the rooms
  // handle battles.
  InviteCommunicator host(ann->room.Client(), "tag"), guest(bob->room.Client(), "tag");
  Heard heard;
  const auto complete = [&](const InvitationCompleteEventArgs& done) { heard.push_back("with " + done.OpponentId); };
  const std::vector<Subscription> events{
      host.OpponentRejectEvent.Subscribe([&](auto&) { heard.push_back("rejected"); }),
      guest.InviteEvent.Subscribe([&](auto&) { guest.Accept(true); }), host.ReadyCompleteEvent.Subscribe(complete),
      guest.ReadyCompleteEvent.Subscribe(complete)};
  const std::string server = Record(*bob)->PlayServer;
  ann->room.Leave(false);
  // Bob's room is the one listening, and it turns down an invitation of a type that is not its
  // own, without telling him. The next one meets `guest`, who accepts.
  host.Invite(server, 10000, CS, nullptr);
  Pass(3);
  bob->room.Leave(false);
  guest.AuthLive();
  Pass(1);
  host.Invite(server, 10000, CS, nullptr);
  Pass(3);
  // Which side completes first is not fixed, so the notes are sorted before the comparison.
  std::ranges::sort(heard);
  EXPECT_EQ(heard, (Heard{"rejected", "with 10000", "with 9999"}));
  EXPECT_EQ(bob->heard, Heard());

  // Having agreed to be partners does not allow a battle. The first Pair uses the acceptance up,
  // so after the disbanding a new one is refused.
  EXPECT_EQ(Refusals({Start(), Pair(), Pair()}),
            (Heard{"ERRORS_START_STRANGER", "", "ERRORS_TAGCOLOSSEUM_ALREADYESTABLISHED"}));
  Ask(*bob, APIRequest("/colosseum/tagdisband"));
  EXPECT_EQ(Refusals({Pair()}), Heard{"ERRORS_START_STRANGER"}) << "he has agreed to it once";
}

// As soon as somebody invites him, Bob's program is in that room, whatever he does.
TEST_F(Meeting, NobodyIsFoughtOrTakenForAPartnerUnlessHeHasAcceptedThat) {
  // Claims that differ from the agreed battle: against a computer, as partners, or with another
  // type, deck kind, group, colosseum or royal battle.
  const std::vector<APIRequest> others{Start(true),
                                       Pair(),
                                       Start(false, "QU"),
                                       Start(false, "FL", "cup"),
                                       Start().With("pvp_group", "others"),
                                       Start(false, "CS").With("colosseum_id", "cs-dragon-1"),
                                       Start(false, "RB").With("game_no", "700001")};
  // The first and the last have errors of their own: Bob's id is no computer's, and no such game
  // is open.
  Heard all(others.size(), "ERRORS_START_STRANGER");
  all.front() = "ERRORS_MEMBER_DELETED";
  all.back() = "ERRORS_PVPGAME_EXPIRED";
  const auto noneButThese = [&] { EXPECT_EQ(Refusals(others), all); };

  // The same claims are tried before the invitation, after the acceptance and after the battle has
  // begun, and stay refused throughout.
  noneButThese();
  EXPECT_EQ(Refusals({Start()}), Heard{"ERRORS_START_STRANGER"});
  AnnInvitesBob();
  EXPECT_EQ(Refusals({Start()}), Heard{"ERRORS_START_STRANGER"});
  // Being invited must not put a battle into Bob's data before he has answered.
  EXPECT_FALSE(Ask(*bob, Endpoints::GetUserDataAPI()).Has("pvp_battle_no"));
  bob->room.Accept(true);
  Pass(1);
  noneButThese();
  // The server handles the start but its answer is lost. WithRetries(0) keeps the client from
  // sending it again, the recovery finds the battle, and the acceptance is spent, so another Start
  // is refused.
  world.Order("lose /pvpbattle/start");
  const APIRequest againstComputer = Start(true).With("opponent_user_id", "2000000001");
  EXPECT_EQ(
      Refusals({Start().WithRetries(0), Endpoints::PvPBattleRecoveryAPI(ann->id, bob->id), Start(), againstComputer}),
      (Heard{"WEB_EXCEPTION", "", "ERRORS_START_STRANGER", "ERRORS_START_STRANGER"}));
  noneButThese();
  bob->room.Leave(true);
  Pass(1);
  // Both have left the room and must listen again before a new invitation can reach anybody.
  for (auto* each : {&ann, &bob}) (*each)->room.AuthLive();
  Pass(1);
  Agree();
  EXPECT_EQ(Refusals({Start()}), Heard{""}) << "another one, though nobody has told how the last one has ended";
}

TEST_F(Meeting, OnlyFriendsAndNeighboursFightWithoutASearch) {
  // He has accepted, but for QU that does not suffice: neither of them has searched.
  Agree(QU);
  EXPECT_EQ(Refusals({Start(false, "QU")}), Heard{"ERRORS_START_STRANGER"});
}

TEST_F(Meeting, AnAcceptanceOutlivesABrokenLine) {
  Agree();
  // The acceptance is kept by the server and does not depend on Bob's line staying up.
  world.Order("cut play " + bob->id);
  Pass(1);
  EXPECT_EQ(Refusals({Start()}), Heard{""});
}

TEST_F(Meeting, NoSeriesBeginsWhereBattlesAreFoughtAlone) {
  for (auto* each : {&bob, &ann}) {
    const APIRequest search = APIRequest("/pvpbattle/quicksearch").With("deck_no", 1).With("deck_group_no", 1);
    // Although a deck group is sent along, the answer has no token for a series.
    EXPECT_FALSE(Ask(**each, search).Has("game_token"));
  }
}

// He has searched for a battle in one colosseum. The invitation does not tell which.
TEST_F(Meeting, WhoeverSearchesForAnEventFightsInThatOne) {
  const auto search = [](const std::string& id) {
    return MatchingTerms{.Type = CS, .Deck = Endpoints::SearchDeck{.No = 1}, .AreaId = id};
  };
  PvPOpponentSearcher annsSearcher(ann->room.Client(), 0), bobsSearcher(bob->room.Client(), 0);
  // Bob searches first and waits, so that Ann is the one who finds him. His task is kept, since
  // letting go of it would end the search.
  const Task<MatchedOpponent> bobs = bobsSearcher.Search(search("cs-dragon-1"));
  Pass(1);
  const Task<MatchedOpponent> anns = annsSearcher.Search(search("cs-dragon-1"));
  Pass(2);
  ASSERT_TRUE(anns.IsDone());
  Agree(CS);
  // The claim for the other colosseum is refused without using up the acceptance, so the right one
  // still passes.
  EXPECT_EQ(Refusals({Start(false, "CS").With("colosseum_id", "tag01"),
                      Start(false, "CS").With("colosseum_id", "cs-dragon-1")}),
            (Heard{"ERRORS_START_STRANGER", ""}));
}

// --- The search

MatchingTerms QuickBattle() {
  return {.Type = QU, .Deck = Endpoints::SearchDeck{.No = 1}};
}

TEST_F(Meeting, OnlyOneOfTwoWhoSearchLearnsOfTheOther) {
  PvPOpponentSearcher annsSearcher(ann->room.Client(), 0), bobsSearcher(bob->room.Client(), 0);
  const Task<MatchedOpponent> anns = annsSearcher.Search(QuickBattle());
  Pass(1);
  const Task<MatchedOpponent> bobs = bobsSearcher.Search(QuickBattle());
  // Longer than the 20 seconds after which a lone searcher has been given a computer. Ann still
  // waits, because Bob has found her and is to invite her.
  Pass(25);
  ASSERT_TRUE(bobs.IsDone());
  EXPECT_EQ(bobs.Operation()->value.value().Opponent->UserId, 9999u);
  EXPECT_FALSE(anns.IsDone());

  // The first call gives the ticket back, and the second has none left and sends nothing.
  for (int twice = 0; twice < 2; ++twice) annsSearcher.LeaveTicket(QU);
  Pass(0.5f);
  EXPECT_EQ(Asked("/pvpbattle/quicksearchleave"), 1);
}

TEST_F(Meeting, ATicketThatComesAfterTheSearchIsGivenBack) {
  PvPOpponentSearcher searcher(ann->room.Client(), 0);
  Task<MatchedOpponent> search = searcher.Search(QuickBattle());
  // Runs just until the request has gone out, at most 100 frames. The search is dropped before its
  // answer is taken in, so the ticket arrives when nobody waits for it.
  for (int frame = 0; Asked("/pvpbattle/quicksearch") == 0 && frame < 100; ++frame) client->loop.Frame(0.125f);
  search = {};
  searcher.LeaveTicket(QU);
  Pass(1);
  EXPECT_EQ(Asked("/pvpbattle/quicksearchleave"), 1);
}

TEST_F(Meeting, WhoSearchesAloneMeetsTheComputer) {
  PvPOpponentSearcher searcher(ann->room.Client(), 0);
  const Task<MatchedOpponent> search = searcher.Search(QuickBattle());
  Pass(10);
  // Three requests in the first 10 seconds, and a computer by the time 20 have passed.
  EXPECT_EQ(Asked("/pvpbattle/quicksearch"), 3);
  Pass(10);
  ASSERT_TRUE(search.IsDone());
  // No invitation is needed against a computer, so the room asks for the deck at once, before any
  // time passes.
  ann->room.BattleToNPC(QU, DeckKind::NORMAL, search.Operation()->value.value().Opponent, "1");
  EXPECT_EQ(ann->heard, Heard{"deck"});
  ann->ChooseDeck(1);
  Pass(1);
  ASSERT_TRUE(ann->completion);
  EXPECT_EQ(ann->completion->OpponentDeck->CardCount(), 16);
}

TEST_F(Meeting, PartnersAreMatchedAgainstEachOtherOnlyWhereTheyFightAlone) {
  Ask(*ann, APIRequest("/colosseum/tagapply").With("user_id", bob->id));
  // The number of the application is made of both ids, the applicant's first: 9999-10000.
  Ask(*bob, APIRequest("/colosseum/tagagree").With("tag_receive_no", ann->id + "-" + bob->id));
  for (const auto& [colosseum, areOpponents] : {std::pair("tag01", false), {"cs-dragon-1", true}}) {
    const MatchingTerms terms{.Type = CS, .Deck = Endpoints::SearchDeck{.No = 1}, .AreaId = colosseum};
    PvPOpponentSearcher annsSearcher(ann->room.Client(), 0), bobsSearcher(bob->room.Client(), 0);
    const Task<MatchedOpponent> anns = annsSearcher.Search(terms), bobs = bobsSearcher.Search(terms);
    Pass(5);
    int computers = 0, people = 0;
    // In tag01 each of the two gets a computer. In the other colosseum one search ends with the
    // partner, and the other goes on waiting for his invitation.
    for (const auto* search : {&anns, &bobs})
      if (search->IsDone()) ++(search->Operation()->value.value().Opponent->IsNPC ? computers : people);
    EXPECT_EQ(computers, areOpponents ? 0 : 2) << colosseum;
    EXPECT_EQ(people, areOpponents ? 1 : 0) << colosseum;  // he invites the other
  }
}

TEST_F(Meeting, AFriendIsOfferedUnlessHeSearchesHimself) {
  const auto offered = [this] { return Ask(*ann, APIRequest("/pvpbattle/friend"))["opponent"].Count(); };
  // Bob is offered while he is idle, and no longer once his own search is running.
  EXPECT_EQ(offered(), 1);
  PvPOpponentSearcher searcher(bob->room.Client(), 0);
  const Task<MatchedOpponent> search = searcher.Search(QuickBattle());
  Pass(1);
  EXPECT_EQ(offered(), 0);
}

TEST_F(Meeting, ASearchNearbyNeedsTheLocation) {
  PvPOpponentSearcher annsSearcher(ann->room.Client(), 0), bobsSearcher(bob->room.Client(), 0);
  const auto bobs = bobsSearcher.SearchNear(DeckKind::NORMAL, "");
  Pass(1);
  EXPECT_EQ(client->Await(annsSearcher.SearchNear(DeckKind::CLASS_MATCH, "")).Opponents.at(0)->UserId, 10000u)
      << "whatever decks they have";
  // A search nearby takes out a ticket as well, which can then be given back.
  EXPECT_FALSE(annsSearcher.Ticket().empty());
  // A location that failed and one that is still being set up both have to end in an error, not in
  // a wait without end.
  for (const LocationStatus status : {LocationStatus::Failed, LocationStatus::Initializing}) {
    StandIn<DesktopDevice>(client->platform.device).locationOutcome = status;
    EXPECT_THROW(client->Await(LocationHelper::RetrieveLocation(0)), APIErrorException);
  }
}

// --- The server's book of battles

struct Settlement : Meeting {
  Settlement() {
    Agree();
    no = Ask(*ann, Start())["pvp_battle_no"].Value();
    for (auto* each : {&ann, &bob}) (*each)->room.Leave(true);
    Pass(1);
  }
  std::string Result(Meeter& who) { return std::string(Ask(who, Endpoints::PvPBattleCheckAPI(no))["result"].Value()); }
  JsonNode Register(Meeter& who, const char* result) {
    return Ask(who, APIRequest("/pvpbattle/regist").With("pvp_battle_no", no).With("result", result));
  }
  // A battle that still waits for this player's result shows in his user data.
  bool IsOpen(Meeter& who) { return Ask(who, Endpoints::GetUserDataAPI()).Has("pvp_battle_no"); }

  std::string no;
};

TEST_F(Settlement, TheFirstResultHoldsAndIsPaidOnce) {
  EXPECT_EQ(Result(*ann), "unsettled");
  const auto before = Record(*bob)->BattleWonCount;
  const JsonNode answer = Register(*bob, "win");
  // The repeated victory gets the same gold as the first, so a lost answer can be asked for again.
  EXPECT_EQ(Register(*bob, "win")["gold_after"].Value(), answer["gold_after"].Value());
  // The battle closes for each one separately: Bob is done, while Ann has still to report hers.
  EXPECT_TRUE(IsOpen(*ann) && !IsOpen(*bob));
  EXPECT_EQ(Result(*ann), "opponent_win");
  // Bob's victory stands, so Ann's is a contradiction. She can close the battle only by reporting
  // a defeat.
  EXPECT_EQ(Register(*ann, "win")["refused"].Value(), "ERRORS_REGIST_CONFLICTRESULT");
  EXPECT_TRUE(Register(*ann, "lose").Has("gold_after"));
  EXPECT_EQ(Record(*bob)->BattleWonCount, before + 1);
}

TEST_F(Settlement, ABattleThatBothHaveLeftIsPlayedOut) {
  Ask(*ann, Endpoints::PvPBattlePenaltyCheckAPI());
  EXPECT_EQ(Result(*ann), "unsettled");
  // Three minutes after both have left it counts as abandoned without penalty. Ann may still
  // report a victory later, and that closes it for her.
  world.Order("clock 180");
  EXPECT_EQ(Result(*ann), "noplayer_nopenalty");
  world.Order("clock 900");
  EXPECT_EQ(Register(*ann, "win")["refused"].Value(), "");
  EXPECT_FALSE(IsOpen(*ann));
}

TEST_F(Settlement, ABattleOfAClockThatWasAheadHoldsNobody) {
  // The clock goes back a day, so the battle seems to begin in the future and its age is negative.
  // The penalty check has to settle it all the same.
  world.Order("clock -86400");
  EXPECT_EQ(Result(*ann), "unsettled");
  Ask(*ann, Endpoints::PvPBattlePenaltyCheckAPI());
  EXPECT_EQ(Result(*ann), "noplayer_nopenalty");
}

// Ann's program ends in the middle of it. Bob plays on against the computer, and then his line fails, or he only sits
// there.
TEST_F(Meeting, WhoeverGoesOnAloneDecidesItButHoldsNobodyForEver) {
  // Both rounds run in the same world, which is why each ends with the two leaving and listening
  // anew.
  for (const bool isLineCut : {true, false}) {
    Agree();
    for (auto* each : {&ann, &bob}) (*each)->ChooseDeck(1);
    Pass(3);
    const std::string no(Ask(*ann, Start())["pvp_battle_no"].Value());
    const auto result = [&](Meeter& who) {
      return std::string(Ask(who, Endpoints::PvPBattleCheckAPI(no))["result"].Value());
    };
    ann->room.Leave(true);
    Pass(1);
    Ask(*ann, Endpoints::PvPBattlePenaltyCheckAPI());
    // Bob is still connected, so Ann's result stays open, even 1200 seconds later.
    EXPECT_EQ(result(*ann), "unsettled");
    world.Order("clock 1200");
    EXPECT_EQ(result(*ann), "unsettled") << "he is still at it";
    if (isLineCut) {
      bob->room.Leave(true);
      Pass(1);
    }
    world.Order("clock 1200");
    // After 2400 seconds it is over for Ann in either case, whether Bob's line was cut halfway or
    // he stayed connected.
    EXPECT_EQ(result(*ann), "noplayer_nogame");
    EXPECT_FALSE(Ask(*ann, Endpoints::GetUserDataAPI()).Has("pvp_battle_no"));
    // Bob's victory is accepted even 600 seconds after that, and it does not change what Ann has
    // been told.
    world.Order("clock 600");
    const APIRequest victory = APIRequest("/pvpbattle/regist").With("pvp_battle_no", no).With("result", "win");
    EXPECT_TRUE(Ask(*bob, victory).Has("gold_after"));
    EXPECT_EQ(result(*ann), "noplayer_nogame");
    bob->room.Leave(true);
    Pass(1);
    for (auto* each : {&ann, &bob}) (*each)->room.AuthLive();
    Pass(1);
  }
}

}  // namespace
}  // namespace standin
