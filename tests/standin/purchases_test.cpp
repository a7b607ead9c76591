// Money and star pieces, whatever becomes of requests, answers and the program itself. PURCHASES=10000 buys that often,
// PURCHASES_SEED=2 other things.
#include <gtest/gtest.h>

#include <random>

#include "engine/base/crash_report.h"
#include "engine/base/crypt.h"
#include "engine/base/log.h"
#include "engine/base/message_pack.h"
#include "engine/base/number_text.h"
#include "game/definitions/app/app_model.h"
#include "game/models/decks/deck_store.h"
#include "game/models/shop/shop_items.h"
#include "game/services/app/user_prefs.h"
#include "game/services/data/paying.h"
#include "game/services/data/user_manager.h"
#include "game/services/purchase/pending_purchases.h"
#include "game/services/purchase/purchase_helper.h"
#include "game/services/sdk/tembril_error.h"
#include "standin/player.h"
#include "standin/store.h"
#include "tests/standin/client.h"
#include "tests/temporary_directory.h"
#include "tools/folders.h"

namespace standin {
namespace {

// The world with its servers outlives each client, so a restart replaces only the client. The
// order of the fields matters: the world works in a folder that must exist before it and go after
// it, and the client, which is given the world, is destroyed first.
struct Shopping : testing::Test {
  Shopping() {
    MakeDirectory(folder / "phone");
    Start();
  }
  ~Shopping() override { ClearCrashReports(); }

  // As the program does it, until all requests have been answered.
  void Start() {
    // The old client is gone before the new one opens the same folder, so two never share it. What
    // the phone has stored stays, which makes this a restart and not a new installation. The loops
    // have no limit: a fault that keeps hitting these requests has to be cleared before the call.
    client.reset();
    client.emplace(world, folder / "phone");
    while (client->LogIn() != "ok") {
    }
    while (client->Ask(Endpoints::GetUserDataAPI()) != "ok") {
    }
    while (Try(Loaded()) != "ok") {
    }
  }
  static Task<> Loaded() {
    UserDataInitializeService service;
    co_await service.Initialize(false);
  }

  // "ok", or what it fails with.
  template <class T>
  std::string Try(Task<T> task) {
    // Turns the expected failures into text that a test can compare: the name of the status for an
    // API error, the error code for one from the platform, "no answer" if that carries no details.
    // Any other exception escapes and fails the test.
    try {
      client->Await(std::move(task));
      return "ok";
    } catch (const APIErrorException& error) {
      return std::string(EnumName(error.APIError.Status));
    } catch (const TembrilException& error) {
      return error.TembrilError ? error.TembrilError->ErrorCode : "no answer";
    } catch (const FileError&) {
      return "no room";
    }
  }

  static ImmutablePurchaseProductModel Product(int id) {
    ImmutablePurchaseProductModel product;
    product.UniqueKey = "desktop-" + NumberText(id);
    product.Id = id;
    product.Name = "星のかけら";
    return product;
  }
  std::string Buy(int productId) { return Try(PurchaseHelper::Purchase(Product(productId))); }

  // Repeats what the player wants until it is answered.
  template <class Wish>
  void Get(const Wish& wish) {
    // Only WEB_EXCEPTION is repeated, since after it the player can't know whether the servers
    // have acted. The wish is called anew each time because every attempt needs its own task. The
    // loop ends only when the ordered faults have run out.
    std::string outcome;
    do {
      outcome = Try(wish());
    } while (outcome == "WEB_EXCEPTION");
    EXPECT_EQ(outcome, "ok");
  }
  static Task<> Exchange(APIRequest request) { co_await SendPaying(request); }
  // Makes a task of a call that reports through a callback. The callback owns a copy of the
  // source, as it may run after this function has returned. A null error means success.
  static Task<> Use(VCItemId item) {
    CompletionSource<> source;
    UserManager::Instance().UseVCItem(item, [source](const auto*, const APIError* error) {
      error ? source.SetError(std::make_exception_ptr(APIErrorException(*error))) : source.SetResult();
    });
    return source.GetTask();
  }

  // What each start of the program does, until nothing is left to do.
  void Settle() {
    // The faults go first, or the steps after this could fail again. Then whatever is still
    // running has to end before Recovery and the pending purchases have their turn.
    world.Order("clear");
    client->RunUntil([] { return !PurchaseHelper::IsRunning() && AppAPI::RequestsUnderWay() == 0; });
    Try(PurchaseHelper::Recovery());
    // The outcome of each try is ignored, because a refusal such as ERRORS_PURCHASE_ALREADYSYNC
    // also takes a purchase off the list. After 50 tries the check below fails instead of the loop
    // running on.
    for (int tries = 0; tries < 50 && !PurchaseHelper::Pendings().empty(); ++tries)
      Try(PurchaseHelper::SyncPendings(PurchaseHelper::Pendings()));
    EXPECT_TRUE(PurchaseHelper::Pendings().empty());
    if (!UserManager::Instance().ArePossessionsInDoubt()) return;
    client->Await(UserManager::Instance().RefreshDeckStoreAsync(DeckStoreRequestContext::CardBox()));
  }

  // --- The servers' books

  std::string Stored(const char* kind) {
    // Reads the servers' database file itself, so the tests compare with what was really saved and
    // not with what the client believes. The player is the one in the client's Sdk(), so a change
    // of playerId changes whose books are read.
    return Store(folder / "world/world.sqlite").Get(kind, NumberText(client->Sdk().playerId)).value_or("{}");
  }
  Player Me() { return ReadMessagePack<Player>(BytesOf(Stored("player"))); }
  // Lists one product for each charge in the given state, in the order of the book. A product
  // bought twice appears twice, so the size is the number of charges.
  std::vector<int> Charged(const char* state) {
    std::vector<int> products;
    const JsonNode charges = JsonNode::Parse(Stored("document payments"))["charges"];
    for (const JsonNode& charge : charges.Items())
      if (charge["state"].Value() == state) products.push_back(AppModel::ParseJSONValue(charge, "product", 0));
    return products;
  }
  // Takes what was ever gained, not what is left, so star pieces spent in between don't disturb
  // the sum of the purchases.
  static std::int64_t Gained(const Player& player, std::string_view kind) {
    for (const Purse::Holding& holding : player.purse.Holdings())
      if (holding.kind == kind) return holding.gained;
    return 0;
  }
  // Holds only when nothing is left half done, as a charge still waiting for its credit fails it.
  // With products 1 and 2 credited, for example, 10 + 42 = 52 bought pieces must have been gained.
  // The client's own figures must then agree with the books.
  void ExpectBalanced() {
    const Player me = Me();
    std::int64_t bought = 0;
    for (const int product : Charged("CREDITED")) bought += PIECES[product];
    EXPECT_EQ(Charged("CHARGED"), std::vector<int>());
    EXPECT_EQ(Gained(me, Purse::BOUGHT), bought);
    EXPECT_EQ(UserManager::Instance().User().VC, me.purse.Of("vc"));
    EXPECT_EQ(UserManager::Instance().User().ReverseCoin, me.purse.Of("reverse_coin"));
    EXPECT_EQ(UserManager::Instance().User().MaxBoxSlot, me.boxSlots);
  }

  // Star pieces by product id. The ids begin at 1, so the first entry is only a filler.
  static constexpr int PIECES[] = {0, 10, 42, 86, 176, 460, 980};

  LogCapture log;
  TemporaryDirectory folder;
  // The clock stands still, so no limit that depends on the date can change during a test.
  World world{{folder / "world", SourcePath("content"), [] { return 1750000000000.0; }, {"experienced", "spender"}}};
  std::optional<Client> client;
};

TEST_F(Shopping, AChargeWhoseAnswerIsLostIsCreditedOnce) {
  // The platform charges, but the client hears only of a network error. It has to learn of the
  // charge by asking after the restart, and a second question must then find nothing more to do.
  world.Order("lose /platform/TembrilPaymentPurchase");
  EXPECT_EQ(Buy(1), "NETWORK_ERROR");
  EXPECT_EQ(Charged("CHARGED"), std::vector{1});
  Start();
  EXPECT_TRUE(client->Await(PurchaseHelper::CheckPurchassingStatus()));
  EXPECT_TRUE(client->Await(PurchaseHelper::Recovery()));
  EXPECT_FALSE(client->Await(PurchaseHelper::CheckPurchassingStatus()));
  EXPECT_EQ(Charged("CREDITED"), std::vector{1});
  ExpectBalanced();
}

TEST_F(Shopping, ACreditWhoseAnswerIsLostIsToldAgainAfterARestart) {
  world.Order("lose /purchase/sync 4");
  // Here the servers have already credited the purchase, and only the phone still thinks it is
  // open. The pending entry survives the restart, and the answer that it was synced before removes
  // it without a second credit.
  EXPECT_EQ(Buy(2), "WEB_EXCEPTION");
  EXPECT_EQ(Charged("CREDITED"), std::vector{2});
  Start();
  ASSERT_EQ(PurchaseHelper::Pendings().size(), 1u);
  EXPECT_EQ(Try(PurchaseHelper::SyncPendings(PurchaseHelper::Pendings())), "ERRORS_PURCHASE_ALREADYSYNC");
  EXPECT_TRUE(PurchaseHelper::Pendings().empty());
  EXPECT_EQ(Charged("CREDITED"), std::vector{2});
  ExpectBalanced();
}

// What he has spent in between can make two charges of one product look the same.
TEST_F(Shopping, AChargeThatWaitsIsNotTakenForTheNextOne) {
  // One request is used for all the calls, so nothing in its contents can tell the charges apart.
  // Deleting the uncompletion must still leave one pending, or something already paid for would be
  // forgotten.
  const PurchaseSyncRequest request("desktop-1", 1, "星のかけら", 120, 10);
  PurchaseSyncPendingRepository repository(UserManager::Instance().Session.UserId);
  repository.SaveCharge(request);
  repository.SaveCharge(request);
  repository.SaveUncompletion(request);
  repository.DeleteUncompletion();
  EXPECT_EQ(PurchaseHelper::Pendings().size(), 1u);
}

// Two have had the same device. What the first has paid waits for him, though the second has bought the same before,
// and deletes his account there.
TEST_F(Shopping, WhatOneHasPaidIsNeverAnothers) {
  // The link lets the first player come back to the phone at the end, as the second one's link
  // later brings him there.
  ASSERT_EQ(client->Ask(Endpoints::LineLinkAPI("line-access-token", false)), "ok");
  client.reset();
  MakeDirectory(folder / "tablet");
  client.emplace(world, folder / "tablet");
  // Has to be set before the login, which would otherwise be that of the first player.
  client->Sdk().playerId = 2002;
  ASSERT_EQ(client->LogIn(), "ok");
  ASSERT_EQ(client->Ask(Endpoints::TwitterLinkAPI("twitter-access-token", false)), "ok");
  for (const int product : {1, 2}) EXPECT_EQ(Buy(product), "ok");

  // Opens the phone's folder again, and with it the first player. His two purchases are charged,
  // but every sync fails, so both stay pending on the phone.
  Start();
  world.Order("http /purchase/sync 500 always");
  for (const int product : {1, 2}) EXPECT_EQ(Buy(product), "WEB_EXCEPTION");
  world.Order("clear");
  ASSERT_EQ(client->MoveHere(ChangeDeviceType::TWITTER), "ok");
  // The phone still holds two pending purchases, but they belong to the first player, so the
  // second must not see them.
  EXPECT_TRUE(PurchaseHelper::Pendings().empty());
  UserPrefs::DeleteAll();
  // With the preferences deleted and then unreadable, the pending purchases must be found without
  // their help.
  WriteFile(folder / "phone/preferences.json", "damaged");

  client.reset();
  client.emplace(world, folder / "phone");
  ASSERT_EQ(client->MoveHere(ChangeDeviceType::LINE), "ok");
  EXPECT_EQ(PurchaseHelper::Pendings().size(), 2u);
  EXPECT_EQ(Try(PurchaseHelper::SyncPendings(PurchaseHelper::Pendings())), "ok");
  EXPECT_EQ(Charged("CREDITED"), (std::vector{1, 2}));
  EXPECT_FALSE(client->Await(PurchaseHelper::CheckPurchassingStatus()));
}

// Others on this computer can reach its servers, and friends see a player's id.
TEST_F(Shopping, ThePlatformObeysNobodyWithoutItsKey) {
  const std::string address = client->Sdk().servers;
  // Cuts off the last part of the address, from the final slash on. The platform then refuses, and
  // product 1 appears nowhere in the books afterwards.
  client->Sdk().servers = address.substr(0, address.rfind('/'));
  EXPECT_EQ(Buy(1), "NETWORK_ERROR");
  client->Sdk().servers = address;
  EXPECT_EQ(Buy(2), "ok");
  EXPECT_EQ(Charged("CREDITED"), std::vector{2});
}

TEST_F(Shopping, WhatIsPaidAtAShopArrivesWhenItIsPaid) {
  world.Order("platform TembrilPaymentPurchase 404 PENDING_TRANSACTION_OCCURED");
  // Nothing is charged yet, so there is nothing to recover, and asking for the same product again
  // is refused instead of opening a second payment. Only after "platform paid" does Recovery find
  // the charge and credit it.
  EXPECT_EQ(Buy(3), "PENDING_TRANSACTION_OCCURED");
  EXPECT_FALSE(client->Await(PurchaseHelper::CheckPurchassingStatus()));
  EXPECT_EQ(Buy(3), "PENDING_TRANSACTION_PAYMENT_WAITING");
  world.Order("platform paid");
  EXPECT_TRUE(client->Await(PurchaseHelper::CheckPurchassingStatus()));
  EXPECT_TRUE(client->Await(PurchaseHelper::Recovery()));
  EXPECT_EQ(Charged("CREDITED"), std::vector{3});
  ExpectBalanced();
}

TEST_F(Shopping, RandomPurchasesChargeAndCreditTheSame) {
  const char* wanted = std::getenv("PURCHASES");
  const int purchases = wanted ? std::atoi(wanted) : 300;
  const char* seed = std::getenv("PURCHASES_SEED");
  // The sequence of mt19937 is fixed by the standard, and the remainder is used in place of a
  // distribution, whose results differ between libraries. One seed therefore gives the same
  // choices everywhere.
  std::mt19937 random(seed ? static_cast<unsigned>(std::atoi(seed)) : 1);
  const auto below = [&](int end) { return static_cast<int>(random() % static_cast<unsigned>(end)); };
  // Up to two are ordered before each purchase. Those for the shops and /vc/ don't touch the
  // purchase itself but wait for the exchanges further down.
  constexpr const char* FAULTS[] = {"cut /platform/TembrilPaymentPurchase",
                                    "lose /platform/TembrilPaymentPurchase",
                                    "lose /platform/Finish",
                                    "cut /platform/Finish",
                                    "cut /purchase/sync 4",
                                    "lose /purchase/sync 4",
                                    "lose /purchase/sync 2",
                                    "damage /purchase/sync cut",
                                    "damage /purchase/sync shape",
                                    "damage /purchase/sync empty 4",
                                    "status /purchase/sync errors.purchase.receiptcheckfailure",
                                    "lose /reversecoinshop/* 4",
                                    "lose /cardtradeshop/* 4",
                                    "lose /vc/* 4",
                                    "cut /vc/* 4"};
  int bought = 0;
  for (int purchase = 0; purchase < purchases; ++purchase) {
    SCOPED_TRACE(purchase);
    for (int faults = below(3); faults > 0; --faults) world.Order(FAULTS[below(std::size(FAULTS))]);
    const int productId = 1 + below(6);
    // Counts both states together, because recovering an older charge only moves it from one to
    // the other. With 3 credited and 1 charged the sum is 4; after a recovery and one new charge
    // it is 5, so one was added. A sum that shrank would wrap round to a huge unsigned number and
    // fail the check too.
    const std::size_t before = Charged("CREDITED").size() + Charged("CHARGED").size();
    if (below(8) == 0) {  // the program ends at some moment of it
      // The task is kept in a variable so that the purchase stays under way for 0 to 11 frames.
      // The faults are then cleared because Start repeats its requests until they succeed.
      const Task<std::optional<ImmutablePurchaseSyncModel>> buying = PurchaseHelper::Purchase(Product(productId));
      for (int frames = below(12); frames > 0; --frames) client->loop.Frame(0.1f);
      world.Order("clear");
      Start();
    } else {
      Buy(productId);
    }
    const std::size_t charges = Charged("CREDITED").size() + Charged("CHARGED").size() - before;
    EXPECT_LE(charges, 1u);
    bought += static_cast<int>(charges);

    // What star pieces, coins and cards buy is paid once, however often it is asked for.
    const Player was = Me();
    if (below(3) == 0 && was.purse.Of("vc") > 0) {
      Get([] { return Use(VCItemId::ADDCARDBOXSLOT); });
      EXPECT_EQ(Me().boxSlots, was.boxSlots + 5);
      EXPECT_EQ(Me().purse.Of("vc"), was.purse.Of("vc") - 1);
    }
    if (below(3) == 0) {
      Get([] { return Exchange(Endpoints::ReverseCoinShopBuyEvoItemAPI(31, 2)); });
      EXPECT_EQ(Me().purse.Of("reverse_coin"), was.purse.Of("reverse_coin") - 40);
      EXPECT_EQ(Me().purse.Of("evoitem", "201"), was.purse.Of("evoitem", "201") + 2);
    }
    if (below(3) == 0) {
      Get([] { return Exchange(Endpoints::CardTradeShopTradeCardAPI(802, {.Bank = {{"c85", 1}, {"c86", 1}}})); });
      EXPECT_EQ(Me().cards.size(), was.cards.size() + 2);
      EXPECT_EQ(Me().bank.at(0).count, was.bank.at(0).count - 1);
    }
    // The last purchase is always settled, so the totals after the loop are compared with finished
    // books.
    if (below(10) == 0 || purchase == purchases - 1) {
      Settle();
      ExpectBalanced();
    }
    if (HasFailure()) return;
  }
  EXPECT_EQ(std::ssize(Charged("CREDITED")), bought);
  // Guards against a run in which the faults prevent most purchases and the other checks have
  // little to compare: of 300, more than 150 must have been charged.
  EXPECT_GT(bought, purchases / 2);
}

}  // namespace
}  // namespace standin
