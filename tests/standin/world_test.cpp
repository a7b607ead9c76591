// The real client against the real stand-in, over the loopback network.
#include "standin/world.h"

#include <gtest/gtest.h>

#include <latch>
#include <thread>

#include "engine/base/crash_report.h"
#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/device/platform.h"
#include "engine/run/frame_loop.h"
#include "game/base/numbers/legacy_random.h"
#include "game/battle/board/battle_model.h"
#include "game/battle/opponent/advanced_game_ai.h"
#include "game/battle/opponent/game_ai.h"
#include "game/battle/record/battle_records.h"
#include "game/battle/setup/deck_registry.h"
#include "game/battle/setup/master_uqid_registry.h"
#include "game/definitions/cards/content_master.h"
#include "game/models/decks/deck_store.h"
#include "game/services/app/user_prefs.h"
#include "game/services/data/auth_service.h"
#include "game/services/data/messages.h"
#include "game/services/data/server_installer.h"
#include "game/services/data/static_data.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/app_api.h"
#include "game/services/server/endpoints.h"
#include "game/services/server/server_client.h"
#include "standin/move_scoring.h"
#include "standin/names.h"
#include "tests/standin/client.h"
#include "tests/support/battle_fixture.h"
#include "tests/temporary_directory.h"
#include "tools/folders.h"

namespace standin {
namespace {

using Lines = std::vector<std::string>;

// Runs a world and a client of it in one process, both with their files in one temporary folder.
// Tests give the world orders that cause faults or move its clock, let the client log in or ask,
// and compare the outcome, which comes back as a word such as "ok". Restart stands for a new start
// of both programs: what is in memory goes, what is on disk stays.
struct WorldTest : testing::Test {
  WorldTest() { Restart(); }
  ~WorldTest() override { ClearCrashReports(); }

  // The client goes first, because it is built upon the world, and both are gone before the new
  // world opens the same folder. Each device name has a folder of its own beside that of the
  // world, so another name means another device on the same server.
  void Restart(const char* device = "phone") {
    client.reset();
    world.reset();
    // This clock stands still; tests that need time to pass give the world an order.
    world.emplace(WorldOptions{folder / "world", SourcePath("content"), [] { return 1750000000000.0; }});
    MakeDirectory(folder / device);
    client.emplace(*world, folder / device);
  }
  long Asked(const char* path) { return std::ranges::count(world->Requests(), path); }

  LogCapture log;
  // Declared before world and client, and so destroyed after them: their files are still there
  // while they shut down.
  TemporaryDirectory folder;
  std::optional<World> world;
  std::optional<Client> client;
};

TEST_F(WorldTest, APlayerIsMadeAndComesBack) {
  ASSERT_EQ(client->LogIn(), "ok");
  UserDataInitializeService service;
  client->Await(service.Initialize(false));
  EXPECT_EQ(UserManager::Instance().User().FirstPlayStatus, FirstPlayStatus::COMPLETED);
  const auto decks = client->Await(UserManager::Instance().RefreshDeckStoreAsync(DeckStoreRequestContext::CardBox()));
  for (int i = 0; i < 3; ++i) EXPECT_TRUE(decks->TargetDeckList()->DeckAtIndex(i)->IsCompletion()) << i;
  EXPECT_FALSE(client->Await(MessageAPIRepository::GetHistory("welcome", AppMessageType::OPERATOR_ALL)).Text.empty());
  EXPECT_EQ(client->Ask(Endpoints::ChangeNameAPI("ハル")), "ok");
  // Taken before the restart, which replaces the world; the text of the settings must be the same
  // when read from disk again.
  const std::string settings = world->Settings().ToJson().Write(), salt = UserManager::Instance().Session.Salt;

  Restart();
  EXPECT_EQ(World::SettingsOf(folder / "world").ToJson().Write(), settings);
  EXPECT_EQ(client->LogIn(), "ok");
  EXPECT_EQ(client->Name(), "ハル");
  // The new world has counted only since its start. No request to /auth is among them, so the
  // session kept on the device was enough.
  EXPECT_EQ(world->Requests(), (Lines{"/common/getstaticdata", "/member/getuserdata"}));
  // The salt must not stand readable in any file of the device, at whatever depth.
  for (const std::string& file : ListFiles(folder / "phone", "", Depth::Anywhere)) {
    EXPECT_EQ(ReadFile(file).find(salt), std::string::npos) << file;
  }

  // Time enough for the session to run out. The name still comes, at the price of exactly one
  // request for a new session.
  world->Order("clock 90000");
  EXPECT_EQ(client->Name(), "ハル");
  EXPECT_EQ(Asked("/auth/session"), 1);
  EXPECT_TRUE(CrashReports().empty());
}

TEST_F(WorldTest, ALoginThatFailsCanBeTriedAgain) {
  // The number at the end says how many requests an order spoils. Three lost requests still end in
  // "ok" and four do not, so the fourth try is the last. Broken JSON needs no number: one such
  // answer already ends the login.
  const std::pair<const char*, const char*> cases[] = {{"cut /auth/ipcheck 4", "WEB_EXCEPTION"},
                                                       {"http /auth/uuid 503 4", "WEB_EXCEPTION"},
                                                       {"lose /auth/uuid 4", "WEB_EXCEPTION"},
                                                       {"damage /auth/uuid empty 4", "STATUS_EMPTY"},
                                                       {"damage /auth/uuid cut", "JSON_INVALID"},
                                                       {"damage /auth/uuid garbled", "JSON_INVALID"},
                                                       {"damage /auth/uuid plain", "RESPONSE_TEXT_INVALID"},
                                                       {"damage /auth/uuid shape", "JSON_PARSING_PHASE_EXCEPTION"},
                                                       {"status /auth/* errors.country", "ERRORS_COUNTRY"},
                                                       {"down on", "WEB_EXCEPTION"},
                                                       {"maintenance on", "maintenance"},
                                                       {"ban on", "ban"},
                                                       {"update on", "update"},
                                                       {"lose /auth/uuid 3", "ok"}};
  for (const auto& [order, outcome] : cases) {
    // Takes back the order before, or faults such as "down on" would reach into the next case.
    world->Order("clear");
    world->Order(order);
    EXPECT_EQ(client->LogIn(), outcome) << order;
  }
  EXPECT_EQ(client->Name(), "旅人");
  // An order without its parts, with a count of 0 or with an unknown word must throw; passed over
  // in silence, it would let a test succeed without its fault.
  for (const char* order : {"", "cut", "cut x", "cut /x 0", "damage /x badly", "ban"}) {
    EXPECT_THROW(world->Order(order), std::invalid_argument) << order;
  }
}

TEST_F(WorldTest, ThePlatformMustKnowTheSamePlayer) {
  // Only the next call fails, so the second login gets through without any repair.
  client->Sdk().FailNext("TembrilGameServerLinkageGetLinkagePlayerToken", 603, "NETWORK_ERROR");
  EXPECT_EQ(client->LogIn(), "TEMBRIL_ERROR");
  EXPECT_EQ(client->LogIn(), "ok");
  // From here the platform names another player, and still the login must lead to user 1001.
  client->Sdk().playerId = 2002;
  client->Sdk().Call("TembrilUserTokenCreatePlayer", 0, "");  // it has forgotten the device
  EXPECT_EQ(client->LogIn(), "ok");
  EXPECT_EQ(UserManager::Instance().Session.UserId, 1001u);
  EXPECT_EQ(client->Ask(Endpoints::UpdateTembrilTokenAPI("desktop-1001-secret")), "ok");
}

TEST_F(WorldTest, NoAnswerOfALoginShutsTheDeviceOut) {
  ASSERT_EQ(client->LogIn(), "ok");
  const JsonNode session = UserManager::Instance().Session.ToJSON();
  for (const char* key : {"uuid", "salt"}) {
    // A blank and an overlong text, each put into a copy of a good session, so that only one value
    // is wrong at a time.
    for (const std::string& text : {std::string(" "), std::string(3000, 'x')})
      EXPECT_THROW(ServerClient::ReadSession(session.Clone().Set(key, text)), std::runtime_error);
  }
  // The device must now log in with what it kept from the good answer.
  world->Order("expire sessions");
  EXPECT_EQ(client->LogIn(), "ok");
}

// It is as it was at its last start, or begins anew; then so do those whom it no longer knows.
TEST_F(WorldTest, AWorldThatIsDamagedOrLostShutsNobodyOut) {
  const std::string books = folder / "world/world.sqlite";
  ASSERT_EQ(client->LogIn(), "ok");
  ASSERT_EQ(client->Ask(Endpoints::ChangeNameAPI("ハル")), "ok");
  // The name was changed before this start, so the state as of the last start already contains it.
  Restart();
  client.reset();
  world.reset();
  std::string text = ReadFile(books);
  // Only the middle third is overwritten, so length and beginning stay right: of 9000 bytes, those
  // from 3000 to 5999.
  std::ranges::fill(std::span(text).subspan(text.size() / 3, text.size() / 3), 'x');
  // Damaged within, far too short, and empty. Each round spoils what the round before has
  // restored, so the restored state must itself be kept again.
  for (const std::string& wrong : {text, std::string("x"), std::string()}) {
    WriteFile(books, wrong);
    Restart();
    EXPECT_EQ(client->LogIn(), "ok");
    EXPECT_EQ(client->Name(), "ハル");
  }

  client.reset();
  world.reset();
  // Now everything of the world goes, and nothing is left to restore from. The device still has
  // its old account, and must be told that it is gone and not fail without end.
  for (const std::string& file : ListFiles(folder / "world", "", Depth::Anywhere)) DeleteFile(file);
  Restart();
  EXPECT_EQ(client->LogIn(), "ERRORS_MEMBER_DELETED");
  EXPECT_TRUE(Contains(client->message, "最初から")) << client->message;
}

TEST_F(WorldTest, WhatHasExpiredIsRenewedAndTheRequestRepeatedOnce) {
  client->LogIn();
  world->Order("expire sessions");
  EXPECT_EQ(client->Name(), "旅人");
  world->Order("status /member/getuserdata errors.tembrilplayertoken.expired");
  EXPECT_EQ(client->Name(), "旅人");
  // Two names were asked for, and each request was refused once and repeated once: 2 + 2.
  EXPECT_EQ(Asked("/member/getuserdata"), 4);
  // Only the expired session needs a new one; the second refusal concerns the platform's token and
  // leaves the session alone.
  EXPECT_EQ(Asked("/auth/session"), 1);
  EXPECT_EQ(Asked("/auth/updatetembriltoken"), 3);  // with both sessions, too
}

TEST_F(WorldTest, TheContentServerHandsOutNothingBesideItsFolders) {
  // Makes the address of the content known without a login.
  StaticData::RegisterStaticData(client->data, 0);
  const auto status = [&](const std::string& path) {
    const auto call =
        client->platform.http->Send({.url = StaticData::Instance().Asset.AssetBundlePaths().at(0).Path + path});
    call->Wait();
    return call->ResponseCode();
  };
  EXPECT_EQ(status("/none"), 404);
  // The path is ../master/cards.txt with its dots and slashes encoded. 400 and not 404 shows that
  // it was refused as a path, and not merely looked for in vain.
  EXPECT_EQ(status("/%2e%2e%2fmaster%2fcards.txt"), 400);
}

TEST_F(WorldTest, ADamagedMasterIsLoadedAgain) {
  client->LogIn();
  EXPECT_EQ(client->Name(), "旅人");
  world->Order("master damaged");
  // The request ends with "master" and not with a name. After goOn the client loads the master
  // again and comes to "ok".
  ASSERT_EQ(client->Name(), "master");
  client->goOn();
  EXPECT_EQ(client->Outcome(), "ok");
}

TEST_F(WorldTest, ARequestTakesEffectWhollyAndOnce) {
  EXPECT_EQ(client->Name(), "invalid session");
  client->LogIn();
  client->Name();
  // Kept as text, to show afterwards that the refused requests have changed nothing.
  const std::string before = client->data["favorite"].Write();
  // One id that the player does not have refuses the whole list, so the other must not be marked
  // either.
  EXPECT_EQ(client->Ask(Endpoints::CardBoxSetFavoriteAPI({"1001000009", "nobody's"})), "ERRORS_CARDBOX_NOSUCHCARD");
  EXPECT_EQ(client->Ask(APIRequest("/member/tutorialprogress").With("tutorial_no", "x")), "PARAMETER_INVALID");
  EXPECT_EQ(client->Ask(APIRequest("/member/changename", APIFlags::PLAIN_REQUEST).With("user_name", "x")),
            "PARAMETER_INVALID");
  EXPECT_EQ(client->Ask(APIRequest("/no/such")), "UNREGISTER_ERROR");
  EXPECT_EQ(client->Name(), "旅人");
  EXPECT_EQ(client->data["favorite"].Write(), before);

  // The same object is sent twice, with another change of name between. The repetition is answered
  // "ok" but not carried out again, or the name would be "first". A newly made request would not
  // show this.
  const APIRequest once = APIRequest("/member/changename", APIFlags::TRANSACTION).With("user_name", "first");
  world->Order("lose /member/changename");
  client->Ask(once);
  client->Ask(Endpoints::ChangeNameAPI("second"));
  EXPECT_EQ(client->Ask(once), "ok");
  EXPECT_EQ(client->Name(), "second");
}

TEST_F(WorldTest, AnAccountMovesToAnotherDeviceEvenWhenThatIsInterrupted) {
  client->LogIn();
  client->Ask(Endpoints::ChangeNameAPI("ハル"));
  ASSERT_EQ(client->Ask(Endpoints::TwitterLinkAPI("twitter-access-token", false)), "ok");

  Restart("tablet");
  // Only Twitter has been linked, so a move by LINE finds no account.
  EXPECT_EQ(client->MoveHere(ChangeDeviceType::LINE), "ERRORS_ADDDEVICE_NOSUCHLINEID");
  world->Order("cut /auth/activatedevice 4");
  EXPECT_EQ(client->MoveHere(ChangeDeviceType::TWITTER), "WEB_EXCEPTION");

  // The move broke off, but the device has kept enough to complete it at its next login, even
  // though the platform fails once more.
  Restart("tablet");
  client->Sdk().FailNext("TembrilUserTokenCreatePlayerFromPassphraseWithPlayerId", 603, "NETWORK_ERROR");
  EXPECT_EQ(client->LogIn(), "ok");
  EXPECT_EQ(client->Name(), "ハル");

  // A token that the server refuses costs one login and no more: the second succeeds without it.
  UserPrefs::SetChangeDeviceActivateToken("outdated");
  EXPECT_EQ(client->LogIn(), "ERRORS_ACTIVATEDEVICE_ACTIVATETOKENEXPIRED");
  EXPECT_EQ(client->LogIn(), "ok");

  // The account now belongs to the tablet, so the session of the phone is refused, and then its
  // uuid as well.
  Restart("phone");
  client->LogIn();
  EXPECT_EQ(client->Name(), "invalid session");
  EXPECT_EQ(client->LogIn(), "ERRORS_CREATESESSION_INVALIDUUID");  // the refused session is not tried again
}

// The other device would complete it at its next start, and shut him out.
TEST_F(WorldTest, AMoveThatBrokeOffIsVoidOnceThePlayerHasMovedOn) {
  client->LogIn();
  ASSERT_EQ(client->Ask(Endpoints::TwitterLinkAPI("twitter-access-token", false)), "ok");
  // Whichever way the answer fails to arrive, the tablet cannot know whether it has the account,
  // and will try again at its next start.
  for (const char* fault : {"cut /auth/activatedevice 4", "lose /auth/activatedevice 4"}) {
    Restart("tablet");
    world->Order(fault);
    EXPECT_EQ(client->MoveHere(ChangeDeviceType::TWITTER), "WEB_EXCEPTION");
    Restart("phone");
    // The phone claims the account anew, and this must make void what the tablet still holds.
    EXPECT_EQ(client->MoveHere(ChangeDeviceType::TWITTER), "ok");
    Restart("tablet");
    EXPECT_EQ(client->LogIn(), "ERRORS_CREATESESSION_INVALIDUUID") << fault;
    Restart("phone");
    // Without a session the phone has to prove itself again, which shows that the tablet's attempt
    // took nothing from it.
    world->Order("expire sessions");
    EXPECT_EQ(client->LogIn(), "ok") << fault;
  }
}

// One of the two copies is enough: by the keys in it, devices know the world again.
TEST_F(WorldTest, KeepsItsKeysWhenTheirFileIsDamaged) {
  const std::string id = world->Settings().Id();
  // One copy is damaged in each round. The second round succeeds only if the start in the first
  // has made settings.json whole again, since then .kept is the one that is spoilt.
  for (const char* copy : {"", ".kept"}) {
    client.reset();
    world.reset();
    WriteFile(folder / "world/settings.json" + copy, "{");
    Restart();
    EXPECT_EQ(world->Settings().Id(), id);
  }
}

// The server has moved the account, and the platform does not follow. Whoever played here before is gone all the same.
TEST_F(WorldTest, TheAccountThatWasMovedHereLastIsWhoLogsIn) {
  client->LogIn();
  client->Ask(Endpoints::ChangeNameAPI("ハル"));
  ASSERT_EQ(client->Ask(Endpoints::TwitterLinkAPI("twitter-access-token", false)), "ok");
  // First a device on which nobody has played, then one with an account of its own.
  for (const bool hadAccount : {false, true}) {
    Restart(hadAccount ? "laptop" : "tablet");
    if (hadAccount) {
      // Another player of the platform, so that this login makes a second account with the usual
      // name.
      client->Sdk().playerId = 2002;
      ASSERT_EQ(client->LogIn(), "ok");
      EXPECT_EQ(client->Name(), "旅人");
    }
    client->auth.RetreiveSessionWithChangeDeviceType(ChangeDeviceType::TWITTER, std::nullopt, false, client->Succeed(),
                                                     client->Fail());
    client->RunUntil([this] {
      // The condition is asked again and again while the client runs, and each time arms the
      // failure anew. Armed once, it would let a later try of the platform succeed.
      client->Sdk().FailNext("TembrilUserTokenCreatePlayerFromPassphraseWithPlayerId", 603, "NETWORK_ERROR");
      return !client->outcome.empty();
    });
    EXPECT_EQ(client->Outcome(), "TEMBRIL_ERROR");

    world->Order("expire sessions");  // that of the former player is renewed in the background, and the program ends
    // Where somebody played before, the old session must not quietly go on as if nothing had
    // moved; where nobody did, there is none.
    EXPECT_EQ(client->Ask(Endpoints::GetUserDataAPI()), hadAccount ? "another player" : "invalid session");
    Restart(hadAccount ? "laptop" : "tablet");
    // The platform still fails after the restart, so the name can only come from the account that
    // the server has moved.
    client->Sdk().FailNext("TembrilUserTokenCreatePlayerFromPassphraseWithPlayerId", 603, "NETWORK_ERROR");
    EXPECT_EQ(client->LogIn(), "ok") << hadAccount;
    EXPECT_EQ(client->Name(), "ハル") << hadAccount;
  }
}

// Pages, battles and the game server are answered side by side.
TEST(Catalog, IsReadByManyAtOnce) {
  constexpr int ROUNDS = 20, READERS = 6;
  Catalog catalog(SourcePath("content"), "http://host");
  const std::vector<std::string> files = ListFiles(SourcePath("content/world"), ".json");
  for (int round = 0; round < ROUNDS; ++round) {
    catalog.Use("");  // forgets what has been read
    // Holds the readers back until all six are there, so that they meet the empty catalog
    // together.
    std::latch all(READERS);
    // Declared after the latch, so the threads are joined before it is destroyed, and also before
    // the next round calls Use.
    std::vector<std::jthread> readers;
    for (int reader = 0; reader < READERS; ++reader) {
      readers.emplace_back([&] {
        all.arrive_and_wait();
        for (const std::string& file : files)
          EXPECT_TRUE(catalog.Json(file.substr(file.rfind('/') + 1)).IsContainer()) << file;
      });
    }
  }
}

TEST(Catalog, AVariantCanNameOnlyWhatIsUnusual) {
  Catalog catalog(SourcePath("content"), "http://host", {});
  // Kept as text, because the variant replaces what the catalog returns.
  std::map<std::string, std::string> usual;
  for (const JsonMember& shop : catalog.Json("shops.json").Members())
    usual[std::string(shop.Key())] = shop.value.Write();
  catalog.Use("many_goods");
  const JsonNode& shops = catalog.Json("shops.json");
  ASSERT_EQ(shops.Count(), usual.size());
  // Both sides are truth values: the one shop that the variant names must differ, and every other
  // must be as usual.
  for (const auto& [shop, shelves] : usual)
    EXPECT_EQ(shops[shop].Write() == shelves, shop != "/reversecoinshop/cardlist") << shop;
}

// The service knows the battle from its record alone, and yet must come to the very same position.
TEST_F(WorldTest, ScoresTheMovesOfWholeBattlesAsTheyStand) {
  const auto service = Application::Services().Resolve<IMoveScoringService>();
  const ContentMaster master(SourcePath("content/master"));
  const std::vector<std::string> names = master.DeckNames();
  const auto deck = [&](std::size_t number) {
    BattleCardList cards = master.Deck(names[number % names.size()]);
    // Read before the cards are moved into the deck, after which the list may be empty.
    const std::string leader = cards.front()->UqId;
    MasterUqidRegistry uqids;
    // Shuffled with a generator seeded by the number, so a seed that fails gives the same decks
    // again.
    return DeckRegistry::CopyAndShuffle(
        BattleDeck(1, leader, std::move(cards)), true,
        {.Uqids = uqids,
         .NewGuid = [random = LegacyRandom(static_cast<int>(number))]() mutable { return random.Next(); }});
  };
  for (int seed = 1; seed <= 16; ++seed) {
    SCOPED_TRACE(seed);
    TestBattle battle(TestBattle::Decks{deck(seed), deck(seed + 3)});
    battle.Game.OnPreparePvEBattle({});
    LegacyRandom random(seed);
    do {
      const Region side = battle.Game.CurrentRegion();
      // In a do-while loop, continue goes on to the condition, so the random turn is still played
      // and the battle moves on.
      if (!battle.Board().HasPuttableCell(side)) continue;
      battle.Draw();
      if (battle.Game.CheckEndOfGame()) break;
      // Whoever places a card has chosen for it, if only what is chosen for him.
      for (const BattleCardPtr& card :
           battle.Game.GetBackStage(side).Entries(battle.Game.Model().SkillActivityRegistry, side))
        RegisterChoices(battle.Game, side, card->UqId);
      // Only the opponent's moves are scored; on the player's turns the battle just goes on.
      if (battle.Game.IsPlayersTurn()) continue;
      Task<JsonNode> asking =
          service->Send({"", "PvE", battle.Records->ToJson(), AdvancedGameAI::CreateMasterData({}, battle.Game)});
      // The answer arrives only while the client runs, so the battle waits here and the position
      // cannot change in the meantime.
      client->RunUntil([&] { return asking.IsDone(); });
      ASSERT_FALSE(asking.Operation()->Error()) << battle.Records->ToJson();
      // One side is scored from the record sent to the service, the other from the living battle.
      // Any difference in the text ends the test, with the turn named.
      ASSERT_EQ(asking.Operation()->value->Write(), ScoreMoves(battle.Game).Write()) << battle.Game.TurnCount;
    } while (battle.PlayRandomTurn(random));
  }
}

TEST(MoveScoring, LeavesTheCellOfAConfusedCardToChance) {
  TestBattle battle({"c28"});
  battle.Put("c28");
  battle.Draw();
  const std::size_t cells = battle.Board().PuttableCells(Region::WHITE).size(),
                    cards = battle.Game.GetBackStage(Region::WHITE).AllEntries().size();
  // Other cards have one move for each free cell, the confused one a single move in all. With 5
  // cards and 4 cells that is 4 * 4 + 1 = 17 and not 20.
  EXPECT_EQ(ScoreMoves(battle.Game).Count(), (cards - 1) * cells + 1);
}

}  // namespace
}  // namespace standin
