// What players see of each other, and that looking changes nothing.
#include <map>

#include "engine/base/number_text.h"
#include "standin/computer_player.h"
#include "standin/features/missions.h"
#include "standin/quests.h"
#include "standin/rivals.h"
#include "standin/tags.h"
#include "tests/standin/requests.h"

namespace standin {
namespace {

constexpr std::int64_t ANN = 1, BOB = 2, AKARI = 800001;

JsonNode With(std::initializer_list<std::pair<std::string_view, JsonNode>> members) {
  JsonNode data = JsonNode::Object();
  for (const auto& [key, value] : members) data.Set(key, value);
  return data;
}

struct People : Requests {
  People() {
    // Set before anybody enters, so that both begin their days at this moment.
    now = 1798254000000.0;  // 2026-12-26
    for (const std::int64_t id : {ANN, BOB}) Enter(id);
  }

  void Count(std::int64_t who, const char* deed, int times) {
    Do(who, [&](Call& call) { CountMission(call, deed, times); });
  }

  // Takes the first tower among the events and a floor of its first area. The catalog must have
  // one, since what find_if gives is used unchecked, while a floor that does not exist throws.
  QuestStage Floor(std::size_t index) const {
    const std::vector<StageRow> events = Quests::Events(catalog);
    return std::ranges::find_if(events, &StageRow::IsTower)->areas.at(0).stages.at(index);
  }

  // Every page on which somebody meets others, as far as it can be asked now.
  std::map<std::string, JsonNode> PagesOfOthers(std::int64_t who, std::int64_t other) {
    // The rankings want the ids of the terms that run now, so these are asked for first and follow
    // the clock of the test.
    const std::string tower = Quests::Season(now);
    const JsonNode cup = Ask(who, "/cup/info")["cup_id"], match = Ask(who, "/classmatch/info")["season"],
                   royal = Ask(who, "/royalbattle/info")["term_id"],
                   championship = Ask(who, "/skarvel/banner")["skarvel_season"];
    // The key is the path together with its data, so that the "top" and "friend" rankings of one
    // path stay apart. Tests look pages up by the beginning of the key.
    std::map<std::string, JsonNode> pages;
    const auto ask = [&](const char* path, const JsonNode& data = JsonNode::Object()) {
      pages[path + data.Write()] = Ask(who, path, data);
    };
    ask("/friend/list");
    ask("/friend/getuserdata", With({{"user_id", other}}));
    ask("/battle/helper");
    ask("/pvpbattle/opponent", With({{"user_id", other}, {"opponent_is_npc", false}}));
    ask("/custombattle/achievementpermanent");
    ask("/colosseum/tagfriendsearch");
    ask("/tag/achievement", With({{"tag_display_id", 1}}));
    for (const char* type : {"top", "friend"}) {
      ask("/mission/ranking", With({{"group_id", 1}, {"type", type}}));
      ask("/cup/ranking", With({{"cup_id", cup}, {"type", type}}));
      ask("/classmatch/ranking", With({{"season", match}, {"type", type}}));
      ask("/royalbattle/ranking", With({{"term_id", royal}, {"type", type}}));
      ask("/skarvel/ranking", With({{"skarvel_season", championship}, {"type", type}}));
    }
    ask("/tower/ranking", With({{"tower_season", tower}}));
    ask("/tower/friend", With({{"tower_season", tower}, {"stage_id", Floor(1).id}}));
    return pages;
  }
};

// By the ids of those whom the answer names.
void CollectPeople(const JsonNode& node, std::multimap<std::string, JsonNode>& people) {
  // Whatever has a user name counts as a person. The search goes on inside it, and one id may
  // occur several times in an answer, hence the multimap.
  if (node.Has("user_name")) people.emplace(node["user_id"].Value(), node);
  for (const JsonNode& item : node.Items()) CollectPeople(item, people);
  for (const JsonMember& member : node.Members()) CollectPeople(member.value, people);
}

TEST_F(People, OneRecordTellsWhoSomebodyIsOnEveryPage) {
  // Gives BOB what brings him onto the pages: a tag that he shows, damage for the mission ranking
  // and a cleared floor for the tower.
  Do(BOB, [this](Call& call) {
    call.Me().purse.Gain("tag", 3, "sword");
    call.Me().profileTags = {"sword"};
    RecordMissionDamage(call, 1, 1000);
    Quests::MarkCleared(call, Floor(0));
  });
  now += 4 * DAY;  // he has been away since
  std::map<std::string, JsonNode> known;
  std::map<std::string, int> pagesWithBob;
  for (const auto& [page, answer] : PagesOfOthers(ANN, BOB)) {
    std::multimap<std::string, JsonNode> people;
    CollectPeople(answer, people);
    for (const auto& [id, person] : people) {
      // If the id is already known, emplace leaves the entry alone and gives it back. So the first
      // page on which somebody appears sets what all the later ones are compared with.
      const JsonNode& first = known.emplace(id, person).first->second;
      for (const char* key :
           {"user_name", "user_comment", "rank", "leader_card", "battle_count", "battle_won_count", "last_play_time",
            "is_friend", "tag1", "display_title", "cup_title_id", "last_highest_class_id"})
        EXPECT_EQ(person[key].Write(), first[key].Write()) << page << " " << id << " " << key;
      pagesWithBob[page] += id == NumberText(BOB);
    }
  }
  // Guards against empty pages, on which every comparison above would hold. One page of each path
  // is enough, whatever data it was asked with.
  for (const char* page : {"/friend/list", "/battle/helper", "/mission/ranking", "/tower/ranking", "/tower/friend",
                           "/friend/getuserdata", "/pvpbattle/opponent", "/custombattle/achievementpermanent"})
    EXPECT_TRUE(std::ranges::any_of(pagesWithBob, [&](const auto& each) {
      return each.first.starts_with(page) && each.second > 0;
    })) << page;
  const JsonNode bob = known.at(NumberText(BOB));
  EXPECT_EQ(bob["is_friend"].Value(), "true");
  EXPECT_EQ(bob["tag1"]["tag_id"].Value(), "sword");
  // The moment of his last visit, not that of her looking at him.
  EXPECT_EQ(ReadNumber<double>(bob["last_play_time"].Value()), now - 4 * DAY);
  EXPECT_FALSE(bob.Has("vc"));  // what he owns is his own affair
  EXPECT_EQ(known.at(NumberText(AKARI))["tag2"]["count"].Value(),
            known.at(NumberText(AKARI))["battle_won_count"].Value());
}

// Walks through the whole answer and counts the cards that it checks, so that the caller can tell
// a good page from one without cards.
void ExpectExperience(const Catalog& catalog, const JsonNode& node, int& cards) {
  if (node.Has("exp") && node.Has("card_id")) {
    const std::int64_t ofLevel = catalog.ExpOfLevel(node["card_id"].Value(), ReadNumber<int>(node["level"].Value()));
    // At least, because a card may be on its way to the next level.
    EXPECT_GE(ReadNumber<std::int64_t>(node["exp"].Value()), ofLevel) << node.Write();
    ++cards;
  }
  for (const JsonNode& item : node.Items()) ExpectExperience(catalog, item, cards);
  for (const JsonMember& member : node.Members()) ExpectExperience(catalog, member.value, cards);
}

TEST_F(People, EachCardHasTheExperienceOfItsLevel) {
  std::map<std::string, JsonNode> pages = PagesOfOthers(ANN, BOB);
  pages["/viewing/info"] = Ask(ANN, "/viewing/info");
  for (const auto& [page, answer] : pages) {
    int cards = 0;
    ExpectExperience(catalog, answer, cards);
    // Only these two pages have to show cards; on the others there may be none.
    EXPECT_TRUE(cards > 0 || (!page.starts_with("/friend/list") && page != "/viewing/info")) << page;
  }
}

TEST_F(People, WhatAllHaveDoneTogetherIsTheSameForEverybody) {
  const auto total = [this](std::int64_t who) {
    return ReadNumber<std::int64_t>(Ask(who, "/mission/list")["all"]["total_progress"].Value());
  };
  const std::int64_t before = total(ANN);
  Count(BOB, "battle", 3);
  // BOB's three battles raise the total by three for ANN as well, who has fought none.
  EXPECT_EQ(total(ANN), before + 3);
  EXPECT_EQ(total(BOB), before + 3);
}

TEST_F(People, NobodyHasMoreOfATagThanThereIs) {
  std::vector<std::int64_t> everybody = Rivals::Ids(catalog);
  everybody.push_back(ANN);
  // A limit of zero or less means that the tag has none, so such tags are passed over.
  for (const std::int64_t id : everybody)
    for (const JsonNode& tag : Ask(BOB, "/friend/getuserdata", With({{"user_id", id}}))["tag"].Items())
      if (const int most = TagKind::Find(catalog, tag["tag_id"].Value()).most; most > 0) {
        EXPECT_LE(ReadNumber<int>(tag["count"].Value()), most) << id << " " << tag["tag_name"].Value();
      }
}

// Of a battle against somebody whom the computer plays, and of one with whom he has exchanged requests.
TEST_F(People, WhoIsAskedToBeAFriendAnswers) {
  const std::int64_t computer = ComputerPlayer::IdAt(catalog, 0);
  const auto friends = [this] { return Ask(ANN, "/friend/list")["friend"]; };
  // The number of friends beforehand is also the place of the new one, as he is added at the end.
  const std::size_t before = friends().Count();
  const JsonNode met = Ask(ANN, "/pvpbattle/opponent", With({{"user_id", computer}, {"opponent_is_npc", true}}));
  Ask(ANN, "/friend/apply", With({{"user_id", computer}}));
  ASSERT_EQ(friends().Count(), before + 1);
  // As a friend he must look just as he did when she met him as an opponent.
  for (const char* key : {"user_name", "rank", "battle_won_count", "leader_card"})
    EXPECT_EQ(friends()[before][key].Write(), met[key].Write()) << key;
  EXPECT_EQ(Ask(ANN, "/friend/getuserdata", With({{"user_id", computer}}))["is_friend"].Value(), "true");
  for (const char* path : {"/battle/helper", "/colosseum/tagfriendsearch"}) {
    std::multimap<std::string, JsonNode> people;
    CollectPeople(Ask(ANN, path), people);
    EXPECT_TRUE(people.contains(NumberText(computer))) << path;
  }
  Ask(ANN, "/friend/delete", With({{"user_id", computer}}));
  // He is no longer her friend, but a token from the earlier list must still let the battle begin.
  Ask(ANN, "/battle/start",  // by a list of helpers that she has kept
      With({{"stage_id", "d3a-1"}, {"deck_no", 1}, {"helper_token", "helper-" + NumberText(computer)}}));

  // She ends the friendship once, which holds for both. Then each applies to the other, so that
  // two requests cross.
  for (const auto& [who, other] : {std::pair(ANN, BOB), std::pair(BOB, ANN)}) {
    if (who == ANN) Ask(who, "/friend/delete", With({{"user_id", other}}));
    Ask(who, "/friend/apply", With({{"user_id", other}}));
  }
  const JsonNode request = Ask(ANN, "/friend/requestlist")["request"];
  // She agrees to the last in her list, the one that has just come.
  Ask(ANN, "/friend/agree", With({{"friend_request_no", request[request.Count() - 1]["friend_request_no"]}}));
  // One agreement has to clear both requests, also the one that she had sent herself.
  for (const auto& [who, other] : {std::pair(ANN, BOB), std::pair(BOB, ANN)})
    for (const JsonNode& left : Ask(who, "/friend/requestlist")["request"].Items())
      EXPECT_NE(left["user_id"].Value(), NumberText(other));
}

TEST_F(People, LikesAreReadByWhoeverHasThem) {
  // Reads the number on ANN's card as the given player sees it.
  const auto likes = [this](std::int64_t who) {
    const JsonNode page = Ask(who, "/friend/getuserdata", With({{"user_id", ANN}}));
    return std::string(page["profile_card"][0]["like_cnt"].Value());
  };
  Ask(BOB, "/profilecard/like", With({{"user_id", ANN}}));
  const JsonNode given = Ask(ANN, "/profilecard/likereceivelist")["like_receive"][0];
  EXPECT_EQ(given["user_id"].Value(), NumberText(BOB));
  EXPECT_EQ(given["is_friend"].Value(), "true");  // nobody offers her to ask him
  EXPECT_EQ(likes(BOB), "1");
  Ask(ANN, "/member/setlikeshow", With({{"like_show", false}}));
  // Hidden from him the number is an empty text, while she still sees her own.
  EXPECT_EQ(likes(BOB), "");
  EXPECT_EQ(likes(ANN), "1");
  Do(BOB, [](Call& call) { call.Delete(BOB); });
  // The like goes when the one who gave it is deleted.
  EXPECT_EQ(likes(ANN), "0");
}

// Each value by its place.
void CollectValues(const JsonNode& node, const std::string& place, std::map<std::string, std::string>& values) {
  // Joins keys and indices with strokes: {"a": [5]} at "x" gives "x/a/0" with the value 5. Empty
  // lists and objects leave no entry.
  if (!node.IsContainer()) values[place] = node.Value();
  for (std::size_t i = 0; i < node.Items().size(); ++i) CollectValues(node[i], place + "/" + NumberText(i), values);
  for (const JsonMember& member : node.Members())
    CollectValues(member.value, place + "/" + std::string(member.Key()), values);
}

// In one of two worlds a friend looks at everything, again and again. What he has done himself counts for nobody else,
// and his looks leave no trace: ANN reads the same of herself in both.
TEST(PeopleOfTwoWorlds, NobodysLookChangesWhatIsAnothers) {
  const auto live = [](bool isLookedAt) {
    // The test needs two fixtures in one body. Overriding TestBody is what lets this one be
    // created by hand.
    struct World : People {
      void TestBody() override {}
    } world;
    world.Ask(BOB, "/top/info");
    std::map<std::string, std::string> read;
    world.Count(ANN, "online_win", 1);  // she qualifies for the championship, and he does not
    // These are steps, not dates: the clock stands at 0, 1, 21, 24, 114 and 134 days. After the
    // steps of 20 only he looks, so that her next visit would show whatever his looking had
    // started or ended in her place.
    for (const int days : {0, 1, 20, 3, 90, 20}) {
      world.now += days * DAY;
      if (isLookedAt) world.PagesOfOthers(BOB, ANN);
      if (days == 20) continue;  // she comes later
      for (const char* page : {"/skarvel/info", "/skarvel/report", "/classmatch/info", "/cup/info", "/royalbattle/info",
                               "/profilecard/list", "/stamp/list", "/member/getuserdata"})
        CollectValues(world.Ask(ANN, page), NumberText(world.now) + page, read);
    }
    return read;
  };
  const auto alone = live(false), lookedAt = live(true);
  // The loop below goes through the places of one world only; equal sizes show that the other has
  // none besides.
  EXPECT_EQ(alone.size(), lookedAt.size());
  for (const auto& [place, value] : alone)
    EXPECT_EQ(lookedAt.contains(place) ? lookedAt.at(place) : "", value) << place;
}

}  // namespace
}  // namespace standin
