// Friends who share a world know its keys, and each other's numbers from every list. A changed client can ask the
// servers for anything: it is nobody else all the same.
#include <gtest/gtest.h>

#include "engine/base/crash_report.h"
#include "engine/base/log.h"
#include "engine/base/number_text.h"
#include "game/services/data/user_manager.h"
#include "game/services/sdk/tembril_calls.h"
#include "game/services/sdk/tembril_error.h"
#include "standin/store.h"
#include "tests/standin/client.h"
#include "tests/temporary_directory.h"
#include "tools/folders.h"

namespace standin {
namespace {

// One world and one client at a time; a device is a folder beside the world's. A test changes
// devices with Take and then looks at who the servers think is speaking.
struct Strangers : testing::Test {
  static constexpr int ANN = 1001, STRANGER = 2002;

  Strangers() {
    Take("ann's", ANN);
    EXPECT_EQ(client->LogIn(), "ok");
    EXPECT_EQ(client->Ask(Endpoints::ChangeNameAPI("アン")), "ok");
  }
  ~Strangers() override { ClearCrashReports(); }

  // The old client goes before the next one is made. The world is made only where there is none,
  // so it lives on through a change of devices, and it comes back from its files after
  // MakeWorldOlder. A stranger who claims to be Ann is her number together with another folder.
  void Take(const std::string& device, int newPlayer) {
    client.reset();
    if (!world) world.emplace(WorldOptions{folder / "world", SourcePath("content"), [] { return 1750000000000.0; }});
    MakeDirectory(folder / device);
    client.emplace(*world, folder / device).Sdk().playerId = newPlayer;
  }
  // All but what the platform's library keeps.
  void Forget(const std::string& device) {
    client.reset();
    // The text is read before the folder goes and is written back afterwards. What is left is a
    // device without its session and without the game's own files.
    const std::string kept = folder / device + "/server_platform.json", text = ReadFile(kept);
    DeleteDirectory(folder / device);
    WriteFile(kept, text);
  }
  // As an older program has left it, which knew nothing of devices' secrets.
  void MakeWorldOlder() {
    // Client and world are closed before the database is opened here, and the world stays empty so
    // that the next Take reads what was changed.
    client.reset();
    world.reset();
    Store store(folder / "world/world.sqlite");
    for (const std::string& id : store.Keys("device secret")) store.Erase("device secret", id);
  }

  std::uint64_t Me() { return UserManager::Instance().Session.UserId; }
  std::string Call(TembrilCall call) {
    try {
      client->Await(call.SendAsync());
      return "ok";
    } catch (const TembrilException& error) {
      return error.TembrilError->ErrorCode;
    }
  }
  // What the login answers is dropped on purpose: the tests ask only whether a purchase in that
  // player's name goes through. Later calls of the same client still speak under the login that
  // was tried here.
  std::string BuyAs(int player) {
    Call(TembrilUserToken::CreatePlayerFromPassphraseWithPlayerId(player, "guessed"));
    return Call(TembrilPayment::Purchase(1, 1, 2));
  }
  // Reads the books from the database itself, not through a client. Where nothing was ever noted,
  // "{}" stands in and the count is 0.
  std::size_t Charges() {
    const auto books = Store(folder / "world/world.sqlite").Get("document payments", NumberText(ANN));
    return JsonNode::Parse(books.value_or("{}"))["charges"].Count();
  }
  void ExpectAnnIsHerself() {
    Take("ann's", ANN);
    // Without this an old session could let her in, and nothing would be shown about what her
    // device keeps.
    world->Order("expire sessions");
    EXPECT_EQ(client->LogIn(), "ok");
    EXPECT_EQ(client->Name(), "アン");
    EXPECT_EQ(Me(), ANN);
  }

  // Members are destroyed from the last to the first: the client goes before the world it runs on,
  // and the world before the folder with its database.
  LogCapture log;
  TemporaryDirectory folder;
  std::optional<World> world;
  std::optional<Client> client;
};

TEST_F(Strangers, AreNobodyElseWhateverNumberTheyTell) {
  Take("stranger's", ANN);
  EXPECT_EQ(client->LogIn(), "ok");
  EXPECT_NE(client->Name(), "アン");
  const std::uint64_t stranger = Me();
  EXPECT_NE(stranger, ANN);

  // The first three belong to the world.
  for (const int id : {1, 800'001, 2'000'000'001, ANN}) {
    // Only the third is long enough to be a secret: the others have no more than the dash. With it
    // Ann's number is accepted by UuidAPI, but the user_id in the answer is still not hers.
    for (const char* secret : {"", "-", "-0123456789abcdef0123456789abcdef"}) {
      const std::string token = "desktop-" + NumberText(id) + secret;
      const bool isToken = std::string_view(secret).size() > 1;
      EXPECT_EQ(client->Ask(Endpoints::UuidAPI(NumberText(id), token, "")),
                id == ANN && isToken ? "ok" : "PARAMETER_INVALID")
          << token;
      EXPECT_NE(client->data["user_id"].Value(), NumberText(ANN));
      EXPECT_EQ(client->Ask(Endpoints::UpdateTembrilTokenAPI(token)), "another player") << token;
    }
  }
  EXPECT_EQ(BuyAs(static_cast<int>(stranger)), "ok");
  EXPECT_EQ(BuyAs(ANN), "NETWORK_ERROR");
  // The login as Ann was the last one tried, so this would be noted as her birthday.
  EXPECT_EQ(Call(TembrilBirthday::SetBirthday(1990, 1)), "NETWORK_ERROR");
  EXPECT_EQ(Charges(), 0u);
  ExpectAnnIsHerself();
  EXPECT_EQ(BuyAs(ANN), "ok");
}

// Nor does her former device speak for her, from the move on.
TEST_F(Strangers, CannotComeBetweenAMoveAndTheNewDevicesFirstWord) {
  ASSERT_EQ(client->Ask(Endpoints::TwitterLinkAPI("twitter-access-token", false)), "ok");
  Take("ann's new", STRANGER);
  // The move itself succeeds, but the new device's word about its token is held up. Until that has
  // arrived nobody can buy as Ann, not even the new device, and the old one has already lost the
  // right to.
  world->Order("cut /auth/updatetembriltoken 4");
  ASSERT_EQ(client->MoveHere(ChangeDeviceType::TWITTER), "ok");
  EXPECT_EQ(BuyAs(ANN), "NETWORK_ERROR");

  Take("ann's", ANN);
  EXPECT_EQ(BuyAs(ANN), "NETWORK_ERROR");
  // Now the old device has only the platform's file, with no session to go by, and logs in as
  // another player, just as a stranger does who tells her number.
  Forget("ann's");
  for (const char* device : {"ann's", "stranger's"}) {
    Take(device, ANN);
    EXPECT_EQ(client->LogIn(), "ok");
    EXPECT_NE(Me(), ANN) << device;
  }
  Take("ann's new", STRANGER);
  EXPECT_EQ(client->LogIn(), "ok");
  EXPECT_EQ(client->Name(), "アン");
  EXPECT_EQ(BuyAs(ANN), "ok");
}

TEST_F(Strangers, DoNotGetInBeforeThePlayersOfOlderWorldsHaveShownTheirDevices) {
  // With Bob the world has two players, and a number alone no longer says who is there. In the
  // next test Ann is the only one, and there it is enough.
  Take("bob's", STRANGER);
  ASSERT_EQ(client->LogIn(), "ok");
  MakeWorldOlder();
  Take("stranger's", ANN);
  EXPECT_EQ(client->LogIn(), "ok");
  EXPECT_NE(Me(), ANN);
  EXPECT_EQ(BuyAs(ANN), "NETWORK_ERROR");
  Take("ann's", ANN);
  EXPECT_EQ(client->LogIn(), "ok");  // with the session of before
  EXPECT_EQ(client->Name(), "アン");
  EXPECT_EQ(BuyAs(ANN), "ok");
  ExpectAnnIsHerself();
}

// There is nobody else whom she could be.
TEST_F(Strangers, AreNotFearedWhereSomebodyHasAlwaysLivedAlone) {
  MakeWorldOlder();
  DeleteDirectory(folder / "ann's");
  Take("ann's", ANN);
  EXPECT_EQ(client->LogIn(), "ok");
  EXPECT_EQ(client->Name(), "アン");
}

// The file with it is damaged, or its disk was full.
TEST_F(Strangers, DoNotIncludeADeviceThatHasLostItsSecret) {
  client.reset();
  // The reverse of Forget: the platform's file goes and the game's own files stay, and these must
  // be enough to know her by once her session has expired.
  DeleteFile(folder / "ann's/server_platform.json");
  ExpectAnnIsHerself();
  EXPECT_EQ(BuyAs(ANN), "ok");
}

}  // namespace
}  // namespace standin
