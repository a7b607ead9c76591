// Records that are read from the server's answers.
#include <gtest/gtest.h>

#include "engine/base/preferences.h"
#include "engine/base/text.h"
#include "game/definitions/app/application_env.h"
#include "game/definitions/app/screens/gacha.h"
#include "game/definitions/app/session.h"
#include "game/definitions/battles/skarvel_season.h"
#include "game/definitions/battles/versus_boards.h"
#include "game/definitions/cards/card_type_info.h"
#include "game/definitions/cards/content_master.h"
#include "game/definitions/rewards/bonuses.h"
#include "game/definitions/rewards/rank_up.h"
#include "game/definitions/rewards/result_messages.h"
#include "tools/folders.h"

namespace game {
namespace {

JsonNode Json(std::string_view text) {
  return JsonNode::Parse(text);
}

// The type of the default decides how a member is read, so 0 and 0.0 accept different texts.
TEST(AppModel, ReadsMembersStrictlyAndMissingOnesAsDefaults) {
  const JsonNode node =
      Json(R"({"a":12,"b":"12","c":12.0,"d":"1,000.5","e":3000000000,"f":"False","g":1,"h":null,"i":"",
      "j":"normal","k":"win,LOSE","l":3,"m":{}})");
  EXPECT_EQ(AppModel::ParseJSONValue(node, "a", 0), 12);
  EXPECT_EQ(AppModel::ParseJSONValue(node, "b", 0), 12);
  // A whole number must be written without a fraction, even if the fraction is zero. 3000000000 is
  // well formed but above 2147483647, hence the different exception.
  EXPECT_THROW(AppModel::ParseJSONValue(node, "c", 0), FormatError);
  EXPECT_EQ(AppModel::ParseJSONValue(node, "d", 0.0), 1000.5);
  EXPECT_THROW(AppModel::ParseJSONValue(node, "e", 0), OverflowError);
  EXPECT_FALSE(AppModel::ParseJSONValue(node, "f", true));
  EXPECT_THROW(AppModel::ParseJSONValue(node, "g", true), FormatError);
  // A null member counts as present: it reads as the text "null" and fails as a number. An absent
  // member or an empty text gives the default.
  EXPECT_EQ(AppModel::ParseJSONValue(node, "h", "x"), "null");
  EXPECT_THROW(AppModel::ParseJSONValue(node, "h", 0), FormatError);
  EXPECT_EQ(AppModel::ParseJSONValue(node, "i", "x"), "x");
  EXPECT_EQ(AppModel::ParseJSONValue(node, "none", 7), 7);
  EXPECT_EQ(AppModel::ParseJSONValue(nullptr, "a", 7), 7);
  EXPECT_TRUE(AppModel::ValidateJSONValue(node, "m"));

  EXPECT_EQ(AppModel::ParseEnum(node, "j", AlertImageSize::XL), AlertImageSize::NORMAL);
  // Names are read in any case, and a list joined by commas is combined into one value. Here that
  // value is 3, the same number that reads as CLEAR in the next check.
  EXPECT_EQ(static_cast<int>(AppModel::ParseEnum(node, "k", BattleResult::UNKNOWN)), 3);
  EXPECT_EQ(AppModel::ParseEnum(node, "l", BattleResult::UNKNOWN), BattleResult::CLEAR);
  // For an enum, unlike for a text or a number, null gives the default.
  EXPECT_EQ(AppModel::ParseEnum(node, "h", BattleResult::WIN), BattleResult::WIN);
}

// Keeps the values in memory and notes whether Save was called. It starts with a UUID, as on a
// device that has been used before.
struct Storage : ProtectedStorage {
  // The transparent comparison lets find take a string_view without building a string.
  std::map<std::string, std::string, std::less<>> values{{"UUID", "old"}};
  bool isSaved = false;

  std::string GetString(std::string_view key) const override {
    const auto found = values.find(key);
    return found == values.end() ? "" : found->second;
  }
  void SetString(std::string_view key, std::string_view value) override { values[std::string(key)] = value; }
  void Save() override { isSaved = true; }
};

TEST(Session, KeepsTheCredentialsAndComesBackFromItsCache) {
  Storage storage;
  // The user id is the largest unsigned 64-bit number, which a signed type could not hold. The
  // answer has no uuid, so the stored one has to be taken over.
  const ImmutableSessionModel session(
      Json(R"({"session":"t","session_expire":1000000,"user_id":18446744073709551615,"salt":"s"})"), storage, false);
  EXPECT_EQ(session.UUID, "old");
  EXPECT_EQ(session.RemainTimes, -1);
  EXPECT_EQ(storage.values["Salt"], "s");
  EXPECT_TRUE(storage.isSaved);
  // A session counts as expired 60000 before its stated end: 1000000 - 60000 = 940000.
  EXPECT_TRUE(session.IsSessionExpire(940000));
  EXPECT_FALSE(session.IsSessionExpire(939999));
  EXPECT_FALSE(session.IsSessionExpire(0));
  // A session written to JSON and read back as cached must equal the first, so a newly compared
  // member has to be written as well.
  EXPECT_EQ(ImmutableSessionModel(Json(session.ToJSON().Write()), storage, true), session);

  const auto known = storage.values;  // the device's only way back to its player
  // Members that are missing, null or of the wrong shape must leave the stored credentials alone.
  // Comparing the whole map also catches keys that were added.
  for (const char* odd : {R"({"session":"s"})", R"({"uuid":[],"salt":{}})", R"({"uuid":null,"salt":null})"}) {
    ImmutableSessionModel(Json(odd), storage, false);
    EXPECT_EQ(storage.values, known) << odd;
  }
}

TEST(ApplicationEnv, FollowsTheServers) {
  ApplicationEnv env({AppMode::DEVELOPMENT, ServerType::QA12, "example.com", "http://nowhere"});
  EXPECT_EQ(env.API().Host, "https://qa12-api.example.com");
  // The names differ from the current hosts until ChangeDomains takes them over. They are then
  // used as they are, without the server's prefix.
  EXPECT_TRUE(env.MismatchDomains("api", "match", "ext"));
  env.ChangeDomains("api", "match", "ext");
  EXPECT_EQ(env.API().MatchingHost, "https://match.example.com");

  using namespace ApplicationUpdateChecker;
  // Missing parts count as zero and the fourth part is ignored. Parts are compared as numbers, so
  // 10 is above 9.
  EXPECT_EQ(Compare("15.2", "15.2.0.7"), 0);
  EXPECT_EQ(Compare("15.10.0", "15.9.0"), 1);
  // The arguments are the running version, the lowest one allowed and the newest one. Below the
  // second the update is forced, and between the two it is left to the player.
  EXPECT_EQ(Check("15.1.9", "15.2.0", "15.3.0"), Status::FORCE_UPDATE);
  EXPECT_EQ(Check("15.2.0", "15.2.0", "15.3.0"), Status::MANUAL_UPDATE);
  EXPECT_EQ(Check("15.2.0", "", ""), Status::NONE);
}

// Gives each test its own master data and a reader built on it. The master has to be declared
// first, because members are initialised in order of declaration and the reader takes its
// generator.
class ServerRecords : public testing::Test {
 protected:
  ContentMaster master_{SourcePath("tests/support/master")};
  RewardReader reader_{master_.Generator(), 1000};
};

TEST_F(ServerRecords, RewardsSayWhatTheyGive) {
  // A missing amount counts as one. Box slots come in fives, so an amount of 2 is worded as +10,
  // and the number at the end of a medal's type becomes that many stars.
  const std::pair<const char*, const char*> cases[] = {
      {R"({"reward_type":"gold","amount":1234567})", "1,234,567ゴールド"},
      {R"({"reward_type":"VC"})", "星のかけら×1"},
      {R"({"reward_type":"MAX_BOX_SLOT","amount":2})", "駒の最大保有数+10個"},
      {R"({"reward_type":"ROYAL_MEDAL_2","amount":3})", "ロイヤルメダル★★×3"},
      {R"({"reward_type":"GACHA_TICKET"})", "ガチャチケット×1"},
      {R"({"reward_type":"CARD","card_id":"c01","level":1,"amount":2})", "Card 1×2"},
      {R"({"reward_type":"EVOITEM","evoitem_name":"Stone","amount":3})", "Stone×3"},
      {R"({"reward_type":"TAG","tag_name":"Hero"})", "Hero×1"},
  };
  for (const auto& [json, text] : cases) EXPECT_EQ(ImmutableRewardModel(Json(json), reader_).Item->DetailName, text);
  // Experience gives no item, so Item has to be checked before it is used.
  EXPECT_EQ(ImmutableRewardModel(Json(R"({"reward_type":"EXP"})"), reader_).Item, nullptr);

  const ImmutableRewardModel other(Json(R"({"reward_type":"OTHER","id":"item:12:3","text":"a"})"), reader_);
  // The part after the last colon is dropped from the id.
  EXPECT_EQ(other.ToItem<OtherReward>()->Id, "item:12");
  EXPECT_FALSE(other == ImmutableRewardModel(Json(R"({"reward_type":"OTHER","id":"item:12:3"})"), reader_));
}

TEST_F(ServerRecords, DistributionsTellWhatChanged) {
  // A change needs both its values: gold has them, while vc has only the later one and is left
  // out. Coin "a" stays at 1 and is dropped. Coin "b" appears twice and ends as one entry with the
  // last amount, 4.
  const ImmutableDistRewardsModel rewards(
      Json(
          R"({"gold_before":1,"gold_after":5,"vc_after":3,"card":[{"card_id":"c02","card_uqid":"u","skill1_level":1,"skill2_level":1}],"event_coin":[
          {"event_coin_id":"a","event_coin_before":1,"event_coin_after":1},
          {"event_coin_id":"b","event_coin_before":1,"event_coin_after":2},
          {"event_coin_id":"b","event_coin_before":2,"event_coin_after":4}]})"),
      reader_);
  EXPECT_EQ(rewards.Gold->After, 5);
  EXPECT_FALSE(rewards.VC);
  EXPECT_EQ(rewards.Cards.at(0)->UqId, "u");
  ASSERT_EQ(rewards.EventCoin.size(), 1);
  EXPECT_EQ(rewards.EventCoin[0].second.After, 4);
  EXPECT_FALSE(rewards.IsEmpty());
  // A value before without one after doesn't count as a change either.
  EXPECT_TRUE(ImmutableDistRewardsModel(Json(R"({"max_box_slot_before":1})"), reader_).IsEmpty());
}

TEST_F(ServerRecords, MessagesCarryButtonsRewardsAndTags) {
  // The second message carries its reward type itself and has bare numbers for icons, yet ends up
  // with exactly one reward.
  ResultMessageListModel list(
      Json(R"({"message":[{"type":"cup","button":{"name":"Go","link":"gacha"},"icon":[{"reward_type":"VC"}]},
          {"reward_type":"VC","icon":[1,2],"tag":[{"tag_id":"a","tag_base":"red_3","tag_level":9}]}],
          "royal_battle_result":{}})"),
      reader_);
  const ResultMessageModel& first = list.Messages()[0];
  EXPECT_TRUE(list.MessageExists(ResultMessageType::CUP));
  EXPECT_EQ(first.ButtonInfos.at(0).ToContent, Content::GACHA_TOP);
  // A button without times is in session.
  EXPECT_TRUE(first.ButtonInfos[0].IsInSession(5));
  EXPECT_EQ(first.Rewards.size(), 1);
  EXPECT_EQ(list.Messages()[1].Rewards.size(), 1);
  EXPECT_EQ(list.Messages()[1].PlayerTags.at(0).LabelBaseName(), "base_red_3");
  list.RemoveMessages();
  // The messages are gone, but the battle result in the same answer still keeps the list from
  // being empty.
  EXPECT_FALSE(list.IsEmptyMessage());
  EXPECT_TRUE(ResultMessageListModel(nullptr, reader_).IsEmptyMessage());
}

TEST_F(ServerRecords, BonusesKeepTheirTimes) {
  // At 100 the first bonus has just ended for the list, the second has no end because of its -1,
  // and the third has not begun.
  const ImmutableBonusListModel list(
      100, Json(R"([{"bonus_type":"sh","from_time":50,"to_time":100},{"bonus_type":"sh","from_time":50,"to_time":-1},
                    {"bonus_type":"XY","from_time":200,"to_time":300}])"));
  EXPECT_EQ(list.List().size(), 1);  // an end is outside a list
  EXPECT_TRUE(list.ExistHalfStaminaBonusNow(100));
  // The new list is made from all rows of the answer, so the bonus dropped at 100 is back at 99.
  EXPECT_EQ(list.CreateNewList(99).List().size(), 2);
  // A single bonus still includes its end, unlike the list that holds it.
  EXPECT_TRUE(list.CreateNewList(99).List()[0]->InSession(100));

  const JsonNode helper = Json(
      R"({"relation":"FRIEND","is_friend":false,"helper_card":{"card_id":"c01","skill1_level":1,"skill2_level":1}})");
  const BattleHelperModel model(helper, reader_);
  // The relation decides here, even though is_friend says otherwise.
  EXPECT_TRUE(model.IsFriend());
  EXPECT_EQ(model.HelperCard->Skill_Primary->UqId, "helper");
}

TEST(EvoItems, AreSortedAndFiltered) {
  // Item "d" begins at 99, so it is out of session at 10. The list of types names "odd" ahead of
  // the others.
  EvoItemListModel list(Json(R"({"evoitem":[
      {"evoitem_id":"a","type":"METAL","rarity":1,"from_time":5,"count":5},{"evoitem_id":"b","type":"odd","rarity":3},
      {"evoitem_id":"c","type":"JEWEL","rarity":3},{"evoitem_id":"d","rarity":1,"from_time":99}],
      "evoitem_type":[{"type":"odd"},{"type":"JEWEL"},{"type":"METAL"}]})"),
                        10);
  const auto ids = [&] {
    std::string text;
    for (const auto& item : list.Items()) text += item->Id;
    return text;
  };
  // This hides "d" from the two sortings below.
  list.FilterItemsInSession(10);
  list.SetSort(EvolutionItemSort::RARITY);
  // The highest rarity comes first, so "b" and "c" with 3 precede "a" with 1.
  EXPECT_EQ(ids(), "bca");
  list.SetSort(EvolutionItemSort::NEW);
  EXPECT_EQ(ids(), "abc");
  // The number given replaces the count of 5 and is not subtracted from it. An unknown id changes
  // nothing.
  list.MergeSaleResult("a", 2);
  list.MergeSaleResult("x", 2);
  EXPECT_EQ(list.Items()[0]->Count, 2);
  list.UpdateTypeInfoListInSession(10);
  EXPECT_EQ(list.TypeInfoList().Items().size(), 3);
  list.ResetFilterAndSort();
  // Filtering only hides items, so a reset brings "d" back and restores the order of the answer.
  EXPECT_EQ(ids(), "abcd");
}

TEST(RankUp, TurnsExperienceIntoRanks) {
  RankUpInfo info;
  info.Rank_Before = 10;
  // The first entry belongs to the rank below Rank_Before, so rank 9 ends at 1000 and rank 10 at
  // 1500. One rank past the table repeats the last entry, and ranks beyond that throw.
  info.ExpTable = {1000, 1500, 2100};
  const ExpTable table(info);
  const std::pair<int, int> ends[] = {{9, 1000}, {10, 1500}, {11, 2100}, {12, 2100}};
  for (const auto& [rank, exp] : ends) EXPECT_EQ(table.RankToNextExp(rank), exp) << rank;
  EXPECT_THROW(table.RankToNextExp(8), std::invalid_argument);
  EXPECT_THROW(table.RankToNextExp(13), std::out_of_range);
  // An end still belongs to the lower rank: 1500 is rank 10 and 1501 is rank 11. Experience above
  // the last entry stays at rank 12.
  const std::pair<int, int> ranks[] = {{1200, 10}, {1500, 10}, {1501, 11}, {2100, 11}, {9999, 12}};
  for (const auto& [exp, rank] : ranks) EXPECT_EQ(table.ExpToRank(exp), rank) << exp;
  // With one entry, whatever lies above it is Rank_Before itself.
  info.ExpTable = {1000};
  EXPECT_EQ(ExpTable(info).ExpToRank(5000), 10);
}

TEST(BattleBoards, AreChosenByWeight) {
  // Board "2" is the only one with a positive weight, which makes the random choice certain.
  JsonNode answer =
      Json(R"({"board":[{"id":"1"},{"id":"2","w":3,"weight":5},{"id":"3","w":-4}],"board_last_modified":7})");
  // The odd start value shows whether the callback was called at all, since success reports an
  // empty text.
  std::string result = "?";
  const auto hear = [&](const std::string& error) { result = error; };
  BattleBoardJSON boards(
      [&](const auto& succeeded, const auto& failed) { answer == nullptr ? failed("gone") : succeeded(answer); });
  // Before anything is loaded the id is "0".
  EXPECT_EQ(boards.GetRandomBoardId(), "0");
  boards.RetrieveJSONIfRequired(7, hear);
  EXPECT_EQ(result, "");
  EXPECT_EQ(boards.GetRandomBoardId(), "2");
  const JsonNode weightless = Json(R"([{"id":"8"},{"id":"9"}])");
  // If no board has a weight, the first one is taken.
  EXPECT_EQ(boards.GetRandomBoardId(weightless.Items()), "8");
  // The practice boards apply from 100 on with no end. Before that the usual choice by weight is
  // made.
  EXPECT_EQ(boards.GetPracticeBoardId({100, -1, {"5"}}, 100), "5");
  EXPECT_EQ(boards.GetPracticeBoardId({100, -1, {"5"}}, 99), "2");

  // The loaded boards carry the same modification number, 7, so no new request is needed.
  EXPECT_FALSE(boards.IsRequiredRetrieveJSON(7));
  answer = nullptr;
  boards.RetrieveJSON(hear);
  EXPECT_EQ(result, "盤面データを取得できません。gone");
  // A failed request keeps the boards that were loaded before.
  EXPECT_EQ(boards.GetRandomBoardId(), "2");
  boards.ParseJSON(Json(R"({"board":[]})"), hear);
  // An answer without boards leaves nothing to play on, so a request is needed whatever number is
  // given.
  EXPECT_TRUE(boards.IsRequiredRetrieveJSON(0));
}

TEST(SkarvelSeason, ChoosesWhatIsInForce) {
  // The periods leave a gap from 20 to 30, and the last two overlap from 35 on.
  SkarvelModel season(Json(R"({"season_year":2020,"season_name":"2nd","ban_card_id":["c09"],"skill_adjust":[
      {"from_time":1,"to_time":10,"skill":[{"card_id":"a"}]},{"from_time":10,"to_time":20,"skill":[{"card_id":"b"}]},
      {"from_time":30,"to_time":40},{"from_time":35,"to_time":-1}],
      "deck_limit_card":[{"from_time":1,"to_time":10,"card_id_pair":[["a","b"]]}]})"));
  const auto inForce = [&](double now) {
    // The collections describe the time of the last Update, so it has to come before they are
    // read.
    season.Update(now);
    return Join(season.SkillAdjustCollection().GetAllSkillAdjustCardIds(), ",");
  };
  EXPECT_EQ(inForce(5), "a");
  // A pair is found from either of its cards.
  EXPECT_EQ(season.DeckLimitCardPairs()->CardPairs.PairCardIds(DeckLimitCardId("b")).at(0).Value(), "a");
  // An end is exclusive and a start inclusive, so at 10 only the second period is in force. The
  // limit on pairs has run out at the same moment and becomes null.
  EXPECT_EQ(inForce(10), "b");
  EXPECT_EQ(season.DeckLimitCardPairs(), nullptr);
  // Two adjustments in force at once are an error. The one chosen at 10 stays in place, as the
  // next check shows.
  EXPECT_THROW(season.Update(35), std::logic_error);
  EXPECT_EQ(season.SkillAdjustCollection().GetAllSkillAdjustCardIds().size(), 1);
  EXPECT_EQ(inForce(25), "");
  EXPECT_EQ(season.SeasonLongName(), "2020 2ndシーズン");
  EXPECT_TRUE(season.Is20202ndStarted());
  // A card can't be paired with itself, and this is already refused while reading.
  EXPECT_THROW(SkarvelModel(Json(R"({"deck_limit_card":[{"card_id_pair":[["a","a"]]}]})")), std::invalid_argument);
}

TEST(CardTypes, CountAsNormalUntilTheyAreKnown) {
  EXPECT_TRUE(CardTypeInfoList::Instance().IsNormalCardType(1));
  // A type is its position in this list, so the empty first entry makes the second one type 1.
  const CardTypeInfoList& list = CardTypeInfoList::CreateInstance({{}, {"icon", "強化", true}});
  EXPECT_TRUE(list.IsReinforceCardType(1));
  EXPECT_FALSE(list.IsReinforceCardType(2) || list.IsReinforceCardType(-1));
  EXPECT_EQ(list.CardTypeOf(list.Item(1)), 1);
  // An item asked for beyond the list has no type and gives -1.
  EXPECT_EQ(list.CardTypeOf(list.Item(9)), -1);
  // The instance is shared by the whole process, so it is emptied again for tests that run later.
  CardTypeInfoList::CreateInstance({});
}

}  // namespace
}  // namespace game
