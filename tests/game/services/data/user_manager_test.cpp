/*
 * Drives what the client keeps about its player, from login, session and stamina to decks, cache
 * files, settings and reminders, against a server played in memory. A test queues answers by path,
 * starts real requests and lets frames pass with AskedWithin, which tells what has been asked
 * since the last look. The managers and caches are reached through static calls and outlive a
 * single test, so the fixture begins by giving them a fresh folder, server settings and session.
 * Player 77 is the one logged in; 78 stands for somebody else on the same device.
 */
#include "game/services/data/user_manager.h"

#include "engine/base/crash_report.h"
#include "engine/base/crypt.h"
#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/device/platform.h"
#include "engine/device/server_sdk.h"
#include "engine/net/fake_http.h"
#include "game/definitions/rewards/shop_item.h"
#include "game/services/app/app_cache.h"
#include "game/services/app/device_setting.h"
#include "game/services/app/user_prefs.h"
#include "game/services/data/card_caches.h"
#include "game/services/data/card_requests.h"
#include "game/services/data/deck_requests.h"
#include "game/services/data/local_notifications.h"
#include "game/services/data/read_caches.h"
#include "game/services/data/static_data.h"
#include "game/services/data/tutorial_flags.h"
#include "game/services/sdk/tembril.h"
#include "game/services/server/api_clock.h"
#include "game/services/server/api_request.h"
#include "game/services/server/ciphers.h"
#include "game/services/server/server_client.h"
#include "tests/game/models/collection.h"
#include "tests/temporary_directory.h"

namespace game {
namespace {

// In milliseconds, like the server's times; the fake server stamps its answers with it.
constexpr double NOON = 1750000800000;

// As the first base it is built before the rest of the fixture and destroyed after it, so the data
// directory is set before anything can write and exists until the end.
struct Folder {
  Folder() { SetDataDirectory(folder.Path()); }
  LogCapture log;
  TemporaryDirectory folder;
};

// A server that answers each path with its next prepared answer, the last one for ever.
struct User : Folder, Collection {
  User() {
    ServerSettings settings;
    settings.Env.Domain = "example.com";
    // The fake server ciphers with PayloadCipher::OfRequests as well, so both ends share this key.
    settings.PayloadKey = settings.SessionFileKey = ToHex("0123456789abcdef");
    ServerClient::Configure(settings);
    // Asked for at each request rather than copied, so a repeated request carries the renewed
    // session.
    ServerClient::GetHooks().Session = [] { return Users().Session; };
    StandIn<FakeHttpTransport>(platform.http).Handle("/", [this](const HttpRequest& request) {
      // Skips four characters from the last "/api/", which keeps the slash: ".../api/x" is noted
      // as "/x".
      asked.push_back(request.url.substr(request.url.rfind("/api/") + 4));
      // Five characters stand before the ciphertext in the body. Only the latest request is kept
      // in sent.
      sent = Json(PayloadCipher::OfRequests().Decipher(request.body.substr(5)));
      // A path without a prepared answer makes at() throw, so an unexpected request cannot pass
      // for an answered one.
      std::vector<JsonNode>& queue = answers.at(asked.back());
      JsonNode answer = queue.front();
      if (queue.size() > 1) queue.erase(queue.begin());
      return FakeHttpAnswer{.body = PayloadCipher::OfRequests().Encipher(answer.Set("time", NOON).Write())};
    });
    ImmutableSessionModel session;
    session.Session = "s1";
    session.UserId = 77;
    Forget(Users().InitWithSession(session));
  }
  ~User() override { ClearCrashReports(); }

  static UserManager& Users() { return UserManager::Instance(); }
  // Appends to the queue of the path, so the order of the calls is the order of the answers. A
  // test that needs a clean start must clear answers first, because the last one stays in its
  // queue.
  void Answer(const std::string& path, std::string_view data) {
    answers[path].push_back(JsonNode::Object({{"status", "0"}, {"data", Json(data)}}));
  }
  void Refuse(const std::string& path, const char* status) {
    answers[path].push_back(JsonNode::Object({{"status", status}}));
  }
  // Moves time on in steps of a tenth of a second and empties the list, so the next call reports
  // just what has come since.
  Ids AskedWithin(float seconds) {
    for (float time = 0; time < seconds; time += 0.1f) loop.Frame(0.1f);
    return std::exchange(asked, {});
  }
  // A full entry of the box. It names no cost; the tests below see 5 for this card, and 4 once a
  // deck list has cut it by one.
  static std::string CardText(const std::string& uqId) {
    return R"({"card_id":"c01","level":1,"skill1_level":1,"skill2_level":1,"hash":"h","get_time":1,"card_uqid":")" +
           uqId + "\"}";
  }
  // A deck list with one deck holding the given card, and a cost cut of 1 for every c01.
  static std::string DecksWith(const std::string& uqId) {
    return R"({"deck":{"deck_cost_cut":[{"card_id":"c01","cost_cut":1}],"list":[{"deck_no":1,"deck_card":[{"ownership":"own","card_uqid":")" +
           uqId + "\"}]}]}}";
  }

  Platform platform;
  std::map<std::string, std::vector<JsonNode>> answers;
  Ids asked;
  JsonNode sent;
};

// A login asks for the record, the summary of the box and the card bank, in this order. The bank
// refuses at first, so the first attempt ends with an error after three requests.
TEST_F(User, GoesOnWithTheLoginWhereItFailedAndTrustsItsFilesOnlyWhileTheyAreTrue) {
  Answer("/member/getuserdata", R"({"user_id":"77","user_uqid":"1"})");
  Answer("/cardbox/summary", R"({"card":[{"card_id":"c01","card_uqid":"p1"}]})");
  Refuse("/cardbank/list", "errors.member.nouser");
  Answer("/cardbank/list", R"({"card_bank":[{"card_id":"c02","count":2}]})");
  UserDataInitializeService login;
  Task<> attempt = login.Initialize(true);
  EXPECT_EQ(AskedWithin(2).size(), 3);
  EXPECT_THROW(attempt.Operation()->ThrowIfFailed(), APIErrorException);
  // The same service remembers the two steps that succeeded and repeats just the third.
  attempt = login.Initialize(true);
  EXPECT_EQ(AskedWithin(2), Ids{"/cardbank/list"});

  // With the files written, a new service needs the record alone and takes the bank from its file.
  Users().SaveCache();
  UserDataInitializeService second, third;
  attempt = second.Initialize(true);
  EXPECT_EQ(AskedWithin(2), Ids{"/member/getuserdata"});
  EXPECT_EQ(Users().CardBank.CountAt("c02"), 2);

  // This change is not saved, so the files no longer tell the truth, and the next login has to
  // fetch all three again.
  Users().TakeOver(Json(R"({"card_bank":[{"card_id":"c01","count_after":1}]})"));
  attempt = third.Initialize(true);  // as after a crash
  EXPECT_EQ(AskedWithin(2).size(), 3);
}

// The expired session of /x leads to a renewal, and /x is sent again once that has succeeded. The
// first renewal is refused, and its repetition comes after a pause that reaches into the second
// four seconds.
TEST_F(User, RenewsItsSessionUntilItSucceedsAndADroppedOneDoesNot) {
  Refuse("/x", "errors.session.expired");
  Answer("/x", "{}");
  Refuse("/auth/session", "errors.member.nouser");
  Answer("/auth/session", R"({"session":"s2","salt":"x","user_id":"77"})");
  int successes = 0;
  APIRequest("/x").Send([&](const JsonNode&) { ++successes; });
  EXPECT_EQ(AskedWithin(4), (Ids{"/x", "/auth/session"}));
  EXPECT_EQ(AskedWithin(4), (Ids{"/auth/session", "/x"}));
  // The last request was the repeated /x, which must carry the new session and not the one it was
  // first sent with.
  EXPECT_EQ(sent["session"].Value(), "s2");
  EXPECT_EQ(successes, 1);

  // Without this, the successful answers left in the queues would come before the refusals.
  answers.clear();
  Refuse("/x", "errors.session.expired");
  Refuse("/auth/session", "errors.member.nouser");
  APIRequest("/x").Send();
  AskedWithin(2);
  // A repetition of the refused renewal is due by now. Clearing the user must call it off, or it
  // would log in a player who has gone.
  UserManager::Clear();
  EXPECT_EQ(AskedWithin(12), Ids());
}

// Whoever has sent the request hears why, and does not wait for ever.
TEST_F(User, GivesUpASessionThatIsNeverGranted) {
  // The first refusal may pass, so it is tried five times before the sender hears that very
  // status. The other two are final: one try, and the sender hears that the session is invalid.
  for (const auto& [refusal, told, tries] :
       {std::tuple{"errors.member.nouser", APIStatus::ERRORS_MEMBER_NOUSER, 5},
        {"errors.member.deleted", APIStatus::ERRORS_SESSION_INVALID, 1},
        {"errors.createsession.invaliduuid", APIStatus::ERRORS_SESSION_INVALID, 1}}) {
    answers.clear();
    Refuse("/x", "errors.session.expired");
    Refuse("/auth/session", refusal);
    std::optional<APIStatus> heard;
    APIRequest("/x").Send(nullptr, [&](const APIError& error) { heard = error.Status; });
    // Forty seconds must cover all the pauses between the five tries.
    EXPECT_EQ(std::ranges::count(AskedWithin(40), "/auth/session"), tries) << refusal;
    EXPECT_EQ(heard, told) << refusal;
  }
}

// The renewal of the token meets the expired session, and the new session asks for a new token.
TEST_F(User, RenewsItsTokenAlthoughTheSessionExpiresMeanwhile) {
  StandIn<DesktopServerSdk>(platform.serverSdk);
  TembrilInitializer::InitializeOnStart({});
  Refuse("/x", "errors.tembrilplayertoken.expired");
  Answer("/x", "{}");
  // The first renewal of the token fails for the session's sake, the second one succeeds.
  Refuse("/auth/updatetembriltoken", "errors.session.expired");
  Answer("/auth/updatetembriltoken", "{}");
  Answer("/auth/session", R"({"session":"s2","salt":"x","user_id":"77","tembril_player_token_expired":true})");
  int successes = 0;
  APIRequest("/x").Send([&](const JsonNode&) { ++successes; });
  // The chain runs from /x to the token, from there to the session, back to the token and at last
  // to /x, which is sent twice in all and succeeds once.
  EXPECT_EQ(AskedWithin(8), (Ids{"/x", "/auth/updatetembriltoken", "/auth/session", "/auth/updatetembriltoken", "/x"}));
  EXPECT_EQ(successes, 1);
}

// The record is on its way when the gold rises from 100 to 150. Its first answer still says 100
// and would undo the change, so it is dropped and the record asked for again. The caller hears of
// the second answer alone.
TEST_F(User, TakesNoRecordThatIsOlderThanAChange) {
  Answer("/member/getuserdata", R"({"user_id":"77","user_uqid":"1","gold":100})");
  Answer("/member/getuserdata", R"({"user_id":"77","user_uqid":"1","gold":150})");
  int answers = 0;
  Users().RetrieveUserData([&](const auto&) { ++answers; });
  Users().TakeOver(Json(R"({"gold_before":100,"gold_after":150})"));
  EXPECT_EQ(AskedWithin(2).size(), 2);
  EXPECT_EQ(Users().User().Gold, 150);
  EXPECT_EQ(answers, 1);
}

// The first point is due after 2 seconds and the others follow every 10, so 15 seconds bring two
// of them, at 2 and at 12.
TEST_F(User, RecoversEachPointOfStaminaOnce) {
  APIClock::ChangeLastServerTime(NOON);
  Users().SetUser(LoginUserModel(
      Json(R"({"curr_stamina":0,"max_stamina":5,"recovery_speed":10})").Set("first_recovery_time", NOON + 2000)));
  AskedWithin(15);
  EXPECT_EQ(Users().User().CurrentStamina, 2);
  // Spending the stamina must not bring back the points already counted, so two seconds later it
  // is still 0.
  Users().ChangeStamina(0);
  AskedWithin(2);
  EXPECT_EQ(Users().User().CurrentStamina, 0);
  // Five points take 50 seconds at most once the first has come. At the maximum the recovery
  // stops, and a next time of 0 says that none is due.
  AskedWithin(70);
  EXPECT_EQ(Users().User().CurrentStamina, 5);
  EXPECT_EQ(Users().NextStaminaRecoveryTime(), 0);
}

// Else a slow network would have him wait for as long as his stamina comes back.
TEST_F(User, AsksForNoNewerRecordBecauseOfAPointOfStamina) {
  Answer("/member/getuserdata", R"({"curr_stamina":0,"max_stamina":50,"recovery_speed":10,"first_recovery_time":1})");
  constexpr int TIMES = 5;
  int answers = 0;
  // Each round waits for its own callback. Were a recovered point taken for a change like the one
  // of gold above, the answer would count as outdated and more than five requests would be sent.
  for (int i = 0; i < TIMES; ++i) {
    Users().RetrieveUserData([&](const auto&) { ++answers; });
    while (answers == i) loop.Frame(1);
  }
  EXPECT_EQ(asked.size(), TIMES);
}

// The answer brings gold but no tutorial_status, so the digits set here, with the ninth one
// advanced, have to stay.
TEST_F(User, KeepsItsDigitsUnlessTheServerSendsOthers) {
  Users().ChangeTutorialStatus("0000000100001");
  Answer("/member/tutorialprogress", R"({"gold_before":0,"gold_after":9})");
  Users().ProgressTutorialStatus(9, 1);
  AskedWithin(1);
  EXPECT_EQ(Users().User().Gold, 9);
  EXPECT_TRUE(TutorialFlagList::HINT_QUEST.IsCompleted());
  EXPECT_TRUE(TutorialFlagList::HINT_SUPER_COLOSSEUM.IsRequired());  // it ends at 2
  EXPECT_EQ(TutorialFlagList::QUEST_WORLD_OPEN.GetDisplayId(), "quest_open_god");
}

// Digits are counted from 1. The late "0100" may decide the second digit and nothing else:
// "001001" becomes "011001". Taken as a whole, it would wipe out the third and sixth digits.
TEST_F(User, TakesFromALateAnswerOnlyTheDigitThatItIsAbout) {
  Users().ChangeTutorialStatus("0000");
  Answer("/member/tutorialprogress", R"({"tutorial_status":"0100"})");
  Users().ProgressTutorialStatus(2, 1);
  Users().ChangeTutorialStatus("001001");  // another answer has come sooner
  AskedWithin(1);
  EXPECT_EQ(Users().User().TutorialStatus, "011001");
}

// The box is fetched with the first store and then reused. A deck that names an unknown card makes
// the box be fetched once more, and the decks after it.
TEST_F(User, FetchesTheBoxOnceAndAgainWhenADeckNamesAStranger) {
  Answer("/cardbox/list", R"({"card_box":{"card":[)" + CardText("p1") + "]}}");
  Answer("/cardbox/list", R"({"card_box":{"card":[{"card_uqid":"p1"},)" + CardText("p2") + "]}}");
  // The third refresh asks for the decks twice, hence p2 twice. The last answer names p3, which
  // neither box contains.
  for (const char* uqId : {"p1", "p1", "p2", "p2", "p3"}) Answer("/deck/list", DecksWith(uqId));
  int failures = 0;
  const auto refresh = [&] {
    Users().RefreshDeckStore(DeckStoreRequestContext::CardBox(), nullptr, [&](const APIError&) { ++failures; });
    return AskedWithin(2);
  };
  EXPECT_EQ(refresh(), (Ids{"/cardbox/list", "/deck/list"}));
  const auto first = Users().LastDeckStore();
  EXPECT_EQ(refresh(), Ids{"/deck/list"});
  // A newer store marks the one before it as dirty, so whoever still holds that one can tell.
  EXPECT_TRUE(first->IsDirty());
  // The box is used for a second time here; a cut applied again to the same card would give 3.
  EXPECT_EQ(Users().LastDeckStore()->CardBox().Item("p1")->Cost, 4);  // cut once

  EXPECT_EQ(refresh(), (Ids{"/deck/list", "/cardbox/list", "/deck/list"}));
  const auto third = Users().LastDeckStore();
  EXPECT_EQ(third->CardBox().Item("p1")->Id, "c01");  // from the short entry
  // Fetching the box again does not bring p3, so this refresh fails instead of asking on and on,
  // and the last good store stays in place.
  refresh();
  EXPECT_EQ(failures, 1);
  EXPECT_EQ(Users().LastDeckStore(), third);
  EXPECT_EQ(third->CardBox().Item("p2")->Cost, 4);
}

// Stores share one box of possessions but not the values of its cards. The first deck list cuts p1
// from 5 to 4 and the second does not, so each store must show its own cost.
TEST_F(User, LeavesAnOlderStoreItsValuesAndTellsItWhatHasGone) {
  const auto box = [](const std::string& cards) { return R"({"card_box":{"card":[)" + cards + "]}}"; };
  Answer("/cardbox/list", box(CardText("p1") + "," + CardText("p2") + "," + CardText("p3")));
  Answer("/deck/list", DecksWith("p1"));  // which makes the card cheaper
  Answer("/deck/list", R"({"deck":{"list":[{"deck_no":1,"deck_card":[{"ownership":"own","card_uqid":"p2"}]}]}})");
  const auto refresh = [&] {
    Users().RefreshDeckStore(DeckStoreRequestContext::CardBox(), nullptr, nullptr);
    AskedWithin(5);
    return Users().LastDeckStore();
  };
  const auto older = refresh();
  const auto newest = refresh();
  EXPECT_EQ(older->CardBox().Item("p1")->Cost, 4);
  EXPECT_EQ(newest->CardBox().Item("p1")->Cost, 5);

  Answer("/deck/changename", "{}");
  // The change goes through the older store, yet the newest one is outdated by it as well.
  Forget(DeckRequests::ChangeDeckName(older, *older->TargetDeckList()->DeckByNo(1), "x"));
  AskedWithin(1);
  EXPECT_TRUE(newest->IsDirty());

  // Here it is the other way round: a card removed by way of the newest store must vanish from the
  // older one, from its box and its decks alike.
  Users().RemoveCards({newest->CardBox().Item("p1")});
  EXPECT_FALSE(older->CardBox().CardExists("p1") || older->ContainsCardInDeck("p1"));

  // From here on the possessions are no longer believed, so the refresh has to fetch record,
  // summary, bank and box again. The new box holds p3 alone, and the older store loses p2 too.
  Users().DoubtPossessions();  // another was sold, and the answer lost
  answers.clear();
  Answer("/member/getuserdata", R"({"user_id":"77","user_uqid":"1"})");
  Answer("/cardbox/summary", R"({"card":[{"card_id":"c01","card_uqid":"p3"}]})");
  Answer("/cardbank/list", "{}");
  Answer("/cardbox/list", box(CardText("p3")));
  Answer("/deck/list", DecksWith("p3"));
  refresh();
  EXPECT_EQ(UqIdsOf(older->CardBox().Cards()), Ids{"p3"});
}

// Cards announced with their hashes must belong to the player and be no more than a day old. The
// last millisecond of the day, 86,400,000 after the save, still counts and the next one does not.
TEST_F(User, AnnouncesTheCardsOfItsFileForADay) {
  APICardCache::CreateResponseCards({}, Json("[" + CardText("p1") + "]"), NOON);
  APICardCache::Save(true);
  APICardCache::InitWithUserId(78);
  EXPECT_EQ(APICardCache::CreateRequestParams(NOON).Params.Count(), 0);
  APICardCache::InitWithUserId(77);
  EXPECT_EQ(APICardCache::CreateRequestParams(NOON + 86'400'000).Params.Write(), R"([{"card_uqid":"p1","hash":"h"}])");
  EXPECT_EQ(APICardCache::CreateRequestParams(NOON + 86'400'001).Params.Count(), 0);

  // An unreadable file counts as an empty one.
  WriteFile(AppCache::GetUserPersistancePath(78, "cardbox.json"), "rubbish");
  APICardCache::InitWithUserId(78);
  EXPECT_EQ(APICardCache::CreateRequestParams(NOON).Params.Count(), 0);
}

// The value is still in memory when the cache is saved again, and the deleted file must not come
// back by that.
TEST_F(User, WhatIsDeletedOfHimStaysAway) {
  UserCache::Add("group", "key", "value");
  Users().SaveCache();
  const std::string file = AppCache::GetUserPersistancePath(77, "user_cache.json");
  EXPECT_TRUE(FileExists(file));
  UserCache::DeleteCacheFile(77);
  Users().SaveCache();
  EXPECT_FALSE(FileExists(file));
}

// What the first player has read is compared with later looks: 100 is remembered at the first one,
// so 101 is new afterwards. An expiry of -1 means none, while 5 has passed at time 6.
TEST_F(User, RemembersWhatHeHasReadAndTheNextOneDoesNot) {
  EXPECT_FALSE(ShopStatusCache::BattleCoinCard().IsNew(100));  // the first look
  BattleStageCache::ReadBattleStageUnlock("ever", -1);
  BattleStageCache::ReadBattleStageUnlock("past", 5);
  BattleStageCache::RemoveExpireBattleStageUnlock(6);
  GachaTicketCache::UpdateCachedGachaTicketList(
      0, {Json(R"({"gacha_ticket_id":"t","gacha_ticket_after":1,"available_to_time":9})")});
  const auto nextTicket = [] {
    return GachaTicketCache::GetCachedGachaTicketForNotification(0,
                                                                 &GachaTicketCache::GachaTicketJSON::AvailableToTime);
  };
  // Must come before the switch to 78, since the switch replaces what is in memory.
  UserCache::Save();

  // A damaged part must not hinder the new player from noting things of his own.
  WriteFile(AppCache::GetUserPersistancePath(78, "user_cache.json"), R"({"battle_stage":"damaged"})");
  UserCache::InitWithUserId(78);
  // The first player had this one removed; the last line shows that it does not reach him from
  // here.
  BattleStageCache::ReadBattleStageUnlock("past", 5);
  EXPECT_FALSE(nextTicket());
  UserCache::InitWithUserId(77);
  EXPECT_TRUE(nextTicket());
  EXPECT_TRUE(ShopStatusCache::BattleCoinCard().IsNew(101));
  EXPECT_TRUE(BattleStageCache::ExistsBattleStageUnlock("ever") && !BattleStageCache::ExistsBattleStageUnlock("past"));
}

TEST_F(User, HasSettingsThatMigrateAndAreWrittenAfterABurst) {
  const std::string path = AppCache::GetDevicePersistancePath("user_setting.json");
  // The older file has a switch for the music in place of a volume. "False" becomes volume 0; the
  // unreadable "loud" reads as 1 but is left in the file as it stands.
  WriteFile(path, R"({"bgm":"False","se_volume":"loud"})");
  EXPECT_EQ(DeviceSetting::BGMVolume(), 0);
  EXPECT_EQ(DeviceSetting::SEVolume(), 1);
  loop.Frame(0.15f);
  DeviceSetting::StampEnabled.Set(false);
  loop.Frame(0.15f);
  // Reading has migrated the switch 0.3 seconds ago, but the latest change is just 0.15 seconds
  // old, so nothing has been written yet.
  EXPECT_EQ(ReadFile(path), R"({"bgm":"False","se_volume":"loud"})");
  AskedWithin(0.3f);
  EXPECT_EQ(ReadFile(path), R"({"se_volume":"loud","bgm_volume":"0","stamp":"False"})");
  EXPECT_FALSE(DeviceSetting::StampEnabled());
}

TEST_F(User, HearsAgainWhatAnEarlierSettingsPageHadSilenced) {
  // Volumes above 0 and up to 0.01 are taken for hundredths and multiplied by 100, so 0.006
  // becomes 0.6 and 0.01 becomes 1. The silent 0 and the ordinary 0.4 stay.
  WriteFile(AppCache::GetDevicePersistancePath("user_setting.json"),
            R"({"bgm_volume":"0.006","se_volume":"0.01","voice_volume":"0","movie_sound_volume":"0.4"})");
  EXPECT_NEAR(DeviceSetting::BGMVolume(), 0.6f, 1e-5f);
  EXPECT_EQ(DeviceSetting::SEVolume(), 1);
  EXPECT_EQ(DeviceSetting::VoiceVolume(), 0);
  EXPECT_NEAR(DeviceSetting::MovieSoundVolume(), 0.4f, 1e-5f);
  // Kept as it is, 0.004 would be read back as 0.4.
  DeviceSetting::BGMVolume.Set(0.004f);  // as good as nothing, and must not come back as much
  EXPECT_EQ(DeviceSetting::BGMVolume(), 0);
}

TEST_F(User, HasPreferencesOfHisOwn) {
  UserPrefs::SetLoginBonusNextCheckTime(5);  // before his record has come: under the device's last user
  Users().SetUser(LoginUserModel(Json(R"({"user_id":"77"})")));
  EXPECT_EQ(UserPrefs::LoginBonusNextCheckTime(), 5);
  // A player without a saved choice gets the first of the valid ones, as 78 does below.
  const CardSort valid[] = {CardSort::RARITY, CardSort::COIN_PRICE};
  UserPrefs::SaveShopCardCardSort(CardSort::COIN_PRICE, ShopType::CARD_TRADE, ShopSalePeriods::TERM);
  EXPECT_EQ(UserPrefs::GetShopCardCardSort(valid, ShopType::CARD_TRADE, ShopSalePeriods::TERM), CardSort::COIN_PRICE);
  Users().SetUser(LoginUserModel(Json(R"({"user_id":"78"})")));
  EXPECT_EQ(UserPrefs::GetShopCardCardSort(valid, ShopType::CARD_TRADE, ShopSalePeriods::TERM), CardSort::RARITY);
}

TEST_F(User, ReadsTheStaticSettingsToTheLetter) {
  // Taken before the registration, and still good after it, because the instance is filled in
  // place.
  const StaticData& data = StaticData::Instance();
  StaticData::RegisterStaticData(Json(R"({"use_cache":"True","debug_mode":"1","royalbattle_establishment_timeout":"5.5",
    "cp_schedule":[{"cp":"a","from":"2025-06-01 09:00 +09:00","to":"2025-06-02 00:00 Z"}],
    "corvane_ch":{"regular_show_time":[{"day":"sat","hour":20},{"day":"sat","hour":22},{"day":"Sun","hour":1}]}})"),
                                 NOON);
  // "1" switches a setting on; "True" does not.
  EXPECT_TRUE(!data.UseCache && data.DebugModeEnabled);
  EXPECT_EQ(data.RoyalbattleEstablishmentTimeoutSeconds->TotalMilliseconds(), 5500);
  // 12:30 UTC is 21:30 at +09:00, so on this Saturday the show of 20:00 has begun and the one of
  // 22:00 has not.
  EXPECT_EQ(data.CorvaneCh.GetLatestCorvaneChPresentTime(DateTime(2025, 6, 14, 12, 30).UnixTime()),
            DateTime(2025, 6, 14, 20));
  // "Sun" with a capital is not recognised, else Sunday at 1:00 would be the latest.
  EXPECT_EQ(data.CorvaneCh.GetLatestCorvaneChPresentTime(DateTime(2025, 6, 16).UnixTime()), DateTime(2025, 6, 14, 22));

  // The exception comes midway: the store URL is already the new one, while the schedule of the
  // first document is still there.
  EXPECT_THROW(
      StaticData::RegisterStaticData(Json(R"({"store_url":"s","royalbattle_establishment_timeout":"60.0"})"), NOON),
      FormatError);
  EXPECT_EQ(data.StoreURL, "s");
  EXPECT_EQ(data.CpSchedules.at(0).From, DateTime(2025, 6, 1));
}

TEST_F(User, IsRemindedOnlyOfWhatLiesAhead) {
  using Dates = std::map<int, std::string>;
  const auto planAt = [](const char* now) {
    Dates dates;
    for (const auto& reminder : LocalNotificationHelper::Plan(DateTime::Parse(now, "yyyy/MM/dd HH:mm").value()))
      dates[reminder.Id] = reminder.FireDate.Format("MM/dd HH:mm");
    return dates;
  };
  // The first reminder comes 30 days from now. Today's noon has passed, so the fourth moves to the
  // next Saturday.
  EXPECT_EQ(planAt("2026/12/26 13:00"), (Dates{{1, "01/25 13:00"}, {4, "01/02 12:00"}}));  // a Saturday

  // Shared state that Plan reads; it adds the second and third reminders. The next Saturday is
  // less than six days away, so the fourth skips it.
  LocalNotificationHelper::Known() = {
      .MissionRewardRequired = true, .BeginnerLoginBonusRequired = true, .ClassMatchStockRewardCount = 7};
  EXPECT_EQ(planAt("2026/12/27 15:00"),  // too late for the stock, too near the next weekend
            (Dates{{1, "01/26 15:00"}, {2, "12/27 21:00"}, {3, "12/30 12:00"}, {4, "01/09 12:00"}}));
  UserManager::Clear();  // another player begins
  EXPECT_EQ(planAt("2026/12/27 15:00"), (Dates{{1, "01/26 15:00"}, {4, "01/09 12:00"}}));
}

}  // namespace
}  // namespace game
