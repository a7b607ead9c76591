// What a text of the world repeats from a table is what stands there: names beside their ids, and how much or how
// often. What a page says of a mode is what happens in it.
#include <functional>

#include "engine/base/files.h"
#include "engine/base/number_text.h"
#include "engine/base/regex.h"
#include "engine/base/text.h"
#include "standin/features/class_match.h"
#include "standin/features/missions.h"
#include "standin/gacha_odds.h"
#include "standin/numbers.h"
#include "standin/quests.h"
#include "standin/tags.h"
#include "tests/standin/requests.h"

namespace standin {
namespace {

struct WorldTexts : Requests {
  WorldTexts() : Requests(std::vector<std::string>{}) {}

  // All records of the world's JSON files.
  static void ForEachRecord(const std::function<void(const JsonNode&)>& look) {
    // Looks at an object before it goes into its items and members, so records inside other
    // records are seen too. It is a std::function because it has to call itself.
    const std::function<void(const JsonNode&)> walk = [&](const JsonNode& node) {
      if (node.Kind() == JsonKind::Object) look(node);
      for (const JsonNode& item : node.Items()) walk(item);
      for (const JsonMember& member : node.Members()) walk(member.value);
    };
    for (const std::string& file : ListFiles(SourcePath("content/world"), ".json")) {
      // A failure inside the look names the file it came from; the record alone would not tell.
      SCOPED_TRACE(file);
      walk(JsonNode::Parse(ReadFile(file)));
    }
  }

  // Commas are dropped and 万 counts ten thousand: "1,500" gives 1500 and "3万" gives 30000.
  static std::vector<double> NumbersIn(std::string_view text) {
    static const Regex number("([0-9][0-9,.]*)(万?)");
    std::vector<double> numbers;
    for (const RegexMatch& match : number.Matches(text))
      numbers.push_back(ReadNumber<double>(Replace(match[1], ",", "")) * (match[2].empty() ? 1 : 10'000));
    return numbers;
  }
  // Fails only when the text has numbers and the wanted one is not among them. A text without
  // digits passes, and so does a 1, which need not be said: "5回勝つ" passes for 5 and fails for 3.
  static void ExpectToTell(const std::string& text, std::string_view number) {
    const std::vector<double> told = NumbersIn(text);
    const bool isTold = std::ranges::count(told, ReadNumber<double>(number)) > 0;
    EXPECT_TRUE(isTold || told.empty() || number == "1") << text << ": " << number;
  }
  // Takes the first number after コスト within the same sentence, so "コストは60まで" gives 60 and a number
  // after the next 。 is left alone. A text that names no cost passes.
  static void ExpectCost(const std::string& text, std::string_view cost) {
    static const Regex told("コスト[^0-9。]*([0-9]+)");
    for (const RegexMatch& match : told.Matches(text)) EXPECT_EQ(match[1], cost) << text;
  }
  static std::string Page(std::string_view name) {
    return ReadFile(SourcePath(Format("content/world/pages/{0}.html", {name})));
  }
};

TEST_F(WorldTexts, CallThingsByTheirNames) {
  const JsonNode& items = catalog.Json("items.json");
  // An id that is not in the table gives an empty name, so a record that names something unknown
  // fails the comparison.
  const auto className = [&](const std::string& id) {
    for (const auto& row : catalog.Table("classes.txt"))
      if (row[0] == id) return row[1];
    return std::string();
  };
  const auto areaName = [&](const std::string& id) {
    for (const StageRow& event : Quests::Events(catalog))
      for (const QuestArea& area : event.areas)
        if (area.id == id) return area.name;
    return std::string();
  };
  // Makes a function for one kind of item. The two views are copied into it and point to literals,
  // which outlive it.
  const auto itemName = [&](std::string_view kind, std::string_view key) {
    return [&items, kind, key](const std::string& id) { return std::string(items[kind][id][key].Value()); };
  };
  const struct {
    std::string_view id, name;
    std::function<std::string(const std::string&)> nameOf;
  } cases[] = {{"need_class_id", "need_class_name", className},
               {"world_id", "world_name", areaName},
               {"evoitem_id", "evoitem_name", itemName("evoitem", "evoitem_name")},
               {"event_coin_id", "coin_name", itemName("event_coin", "coin_name")},
               {"gacha_ticket_id", "gacha_ticket_name", itemName("gacha_ticket", "gacha_ticket_name")}};
  ForEachRecord([&](const JsonNode& record) {
    // A pair is compared only where the record has both the id and the name; one of them alone
    // says nothing that could differ.
    for (const auto& [id, name, nameOf] : cases)
      if (record.Has(id) && record.Has(name)) {
        EXPECT_EQ(record[name].Value(), nameOf(std::string(record[id].Value())));
      }
    if (record.Has("goods_name") && record.Has("main_card")) {
      EXPECT_EQ(record["goods_name"].Value(), catalog.Card(record["main_card"]["card_id"].Value()).Name);
    }
  });
}

TEST_F(WorldTexts, TellHowMuchIsAskedFor) {
  ForEachRecord([](const JsonNode& record) {
    for (const char* text : {"desc", "text"})
      for (const char* number : {"clear_cnt", "count", "of"})
        if (record.Has(text) && record.Has(number))
          ExpectToTell(std::string(record[text].Value()), record[number].Value());
    // This leaves only the look at this record, and has to stand below the loop, which concerns
    // records without a deck cost too.
    if (!record.Has("deck_cost")) return;
    const std::string_view cost = record["deck_cost"].Value(), url = record["rule_url"].Value();
    ExpectCost(std::string(record["deck_regulation"].Value()), cost);
    // The page is named by what follows the last slash. Without a slash rfind gives npos, which
    // becomes 0 with the 1 added, and the whole text is the name.
    if (!url.empty()) ExpectCost(Page(url.substr(url.rfind('/') + 1)), cost);
  });
  ExpectToTell(Page("class_match_rule"), catalog.Json("class_match.json")["mastery"].Value());
  // A cell with a slash holds the number after it, and the cells of the same row that end in 。 are
  // the sentences for players. So "x/10" wants a 10 in each such sentence that has numbers at all.
  for (const char* table : {"tags.txt", "stamps.txt"})
    for (const std::vector<std::string>& row : catalog.Table(table))
      for (const std::string& deed : row)
        if (const std::size_t slash = deed.find('/'); slash != std::string::npos)
          for (const std::string& words : row)
            if (words.ends_with("。")) ExpectToTell(words, deed.substr(slash + 1));
}

TEST_F(WorldTexts, PagesTellTheRulesByWhichIsPlayed) {
  constexpr std::int64_t ANN = 1;
  catalog.Use("ranked/glory");
  Enter(ANN);
  const auto glory = [this] { return Ask(ANN, "/classmatch/info")["glory_mode"]; };
  // Fights until the challenge is no longer in the answer, and counts the battles. With victories
  // only this is the number that completes it, with defeats only the number that ends it.
  const auto fightToTheEnd = [&](bool wins) {  // of a challenge: how many battles it has
    Ask(ANN, "/glorymode/challenge", JsonNode::Object({{"challenge_point", 100}}));
    int battles = 0;
    for (; glory().Has("challenge_point"); ++battles) {
      Do(ANN, [wins](Call& call) {
        JsonNode answer = JsonNode::Object();
        RecordRankedBattle(call, "GM", 1, wins, answer);
      });
    }
    return battles;
  };
  // The three are worked out from left to right, which matters: the points are read after the
  // victories, and before the table below spends another stake on the defeats. The stake of 100 is
  // added back before dividing: had 1000 points become 1900 after ten victories, one would be
  // worth (900 + 100) / 10 = 100.
  const int before = NumberOf(glory(), "glory_point"), wins = fightToTheEnd(true),
            points = (NumberOf(glory(), "glory_point") - before + 100) / wins;
  const JsonNode &tournaments = catalog.Json("tournaments.json"), &seasonRule = tournaments["masters_rule"];
  const struct {
    const char *page, *words;
    int number;
  } cases[] = {
      {"glory_mode_rule", "([0-9]+)勝するか", wins},
      {"glory_mode_rule", "([0-9]+)敗すると", fightToTheEnd(false)},
      {"glory_mode_rule", "1勝につき([0-9]+)ポイント", points},
      {"tournaments", "([0-9]+)人以上集まると", NumberOf(tournaments, "need_user_num")},
      {"tournaments", "コストは([0-9]+)まで", NumberOf(seasonRule, "deck_cost")},
      {"tournaments", "S以上の駒は([0-9]+)体まで", NumberOf(seasonRule["card_rarity_rule"][0], "deck_limit_count")},
      {"tournaments", "オーラを持つ駒は([0-9]+)体まで", NumberOf(seasonRule, "aura_limit_count")},
      {"viewing", "1日([0-9]+)回まで", NumberOf(Ask(ANN, "/viewing/info"), "vote_cnt_limit")},
  };
  for (const auto& [page, words, number] : cases) {
    const std::string text = Page(page);
    const Regex sentence(words);
    const RegexMatch told = sentence.Match(text);
    // Stricter than ExpectToTell: if the sentence is not on the page at all, "nothing" is compared
    // with the number and the test fails. Whoever rewords a page has to change the pattern too.
    EXPECT_EQ(told ? told[1] : "nothing", NumberText(number)) << page << ": " << words;
  }
}

// Whoever reads of a mission is led to where it is done; whoever reads of a tag, to each mode whose challenges give it.
TEST_F(WorldTexts, LeadToWhereThingsAreDone) {
  ForEachRecord([this](const JsonNode& record) {
    const std::string_view deed = record["deed"].Value();
    // A login needs no way to it, as whoever reads of it has already done it. A record without a
    // deed gives an empty value and is passed over.
    if (record.Has("desc") && record.Has("reward") && !deed.empty() && deed != "login") {
      EXPECT_TRUE(WithWay(record).Has("link")) << record["desc"].Value();
    }
    const std::string_view tag = record["tag"].Value();
    if (tag.empty()) return;
    // Records with total_exp have to lead to the tournaments, other records with a tag to one of
    // the two other modes.
    const Regex mode(record.Has("total_exp") ? "大会" : "コロシアム|タッグバトル");
    const std::string text = TagKind::Find(catalog, tag).description;
    EXPECT_TRUE(mode.Match(text)) << text;
  });
  for (const JsonNode& tab : catalog.Json("panel_missions.json")["tab_list"].Items())
    for (const JsonNode& panel : tab["mission_list"].Items())
      EXPECT_TRUE(panel.Has("dialog_text")) << panel["desc"].Value();
}

// The lesson says so. A form for combat may give up HP for its attack.
TEST_F(WorldTexts, AnEvolvedCardGrowsStrongerThanItWas) {
  // The value at the highest level. Level 1 is the base itself, so a base of 100 with 2.5 a level
  // gives 100 + 2.5 * 60 = 250 at level 61. The cards before and after are each taken at their own
  // highest level.
  const auto atMost = [](int base, float coefficient, int level) {
    return static_cast<double>(base) + coefficient * (level - 1);
  };
  for (const CardEvolutionsDTO& evolution : catalog.Master().CardEvolutions) {
    const CardDTO &before = catalog.Card(evolution.SourceCardID), &after = catalog.Card(evolution.EvolutionCardID);
    const auto hp = [&](const CardDTO& card) { return atMost(card.BaseHp, card.CoefficientHp, card.MaxLevel); };
    const auto attack = [&](const CardDTO& card) {
      return atMost(card.BaseAttack, card.CoefficientAttack, card.MaxLevel);
    };
    EXPECT_GT(attack(after), attack(before)) << after.Name;
    if (static_cast<EvolutionType>(evolution.EvolutionType) != EvolutionType::COMBAT) {
      EXPECT_GT(hp(after), hp(before)) << after.Name;
    }
  }
}

TEST_F(WorldTexts, BannersTellWhatTheirGachasCostAndGive) {
  const std::string banners = ReadFile(SourcePath("content/world/banners.txt"));
  // Counted so that the test cannot pass by finding nothing: the product at the end is 0 unless at
  // least one price and one chance were compared.
  int prices = 0, chances = 0;
  for (const JsonNode& gacha : catalog.Json("gachas.json")["gachas"].Items()) {
    const std::string url(gacha["banner_url"][std::size_t{0}].Value());
    // The name is the last part of the address without its ending. The space after it in the title
    // keeps a picture from being found by the beginning of a longer name.
    const std::string name = url.substr(url.rfind('/') + 1),
                      title = Format("picture {0} ", {name.substr(0, name.find('.'))});
    const std::size_t begin = banners.find(title);
    // A picture's lines go on to the next empty line. For a gacha without such a picture the text
    // is empty, so neither branch below applies to it.
    const std::string words =
        begin == std::string::npos ? "" : banners.substr(begin, banners.find("\n\n", begin) - begin);
    // The last quoted words. The search begins one place before the closing quote, or it would
    // find that one: from "a" "b" it leaves b and the closing quote.
    const std::string small = words.substr(words.rfind('"', words.size() - 2) + 1);
    const std::vector<double> told = NumbersIn(small);
    if (Contains(small, "%")) {
      // The chance told is that of both kinds, "s" and "s_plus", together.
      double best = 0;
      for (const GachaOdds::Prize& prize : GachaOdds(catalog, gacha, {}).prizes)
        best += prize.kind == "s" || prize.kind == "s_plus" ? prize.percent : 0;
      EXPECT_NEAR(told.at(0), best, 1e-9) << small;
      ++chances;
    } else if (Contains(small, "で1回") && !gacha.Has("ticket")) {
      EXPECT_EQ(NumberText(told.at(0)), gacha["price"].Value()) << small;
      ++prices;
    }
  }
  EXPECT_GT(prices * chances, 0);
}

// Packs are told on a page and on a picture, the season's cards on the page with the official rules.
TEST_F(WorldTexts, PagesNameWhatIsSoldAndWhatIsAskedFor) {
  for (const JsonNode& id : catalog.FixedAnswers().at("/common/getstaticdata")["doubles_season_cardid"].Items())
    EXPECT_TRUE(Contains(Page("official_rule"), catalog.Card(id.Value()).Name)) << id.Value();
  // Has to be filled before the products are looked at. The first eight characters of the key are
  // cut off, and what is left is the id of the product.
  std::map<std::string, std::string> pictures;
  ForEachRecord([&](const JsonNode& sale) {
    if (sale.Has("tembril_unique_key") && sale.Has("assetbundle"))
      pictures[std::string(sale["tembril_unique_key"].Value().substr(8))] = sale["assetbundle"].Value();
  });
  for (const JsonNode& product : catalog.Json("products.json").Items()) {
    for (const JsonNode& reward : product["reward"].Items()) {
      // A product that no sale shows a picture for throws here and so fails the test.
      const std::string bundle = pictures.at(std::string(product["id"].Value()));
      const std::string picture =
          ReadFile(SourcePath(Format("content/templates/packbanner/{0}_detail/pictures.txt", {bundle})));
      // A reward with neither a card nor an item for evolution counts as gold.
      const std::string name =
          reward.Has("card_id") ? catalog.Card(reward["card_id"].Value()).Name
          : reward.Has("evoitem_id")
              ? std::string(catalog.Json("items.json")["evoitem"][reward["evoitem_id"].Value()]["evoitem_name"].Value())
              : "ゴールド";
      for (const std::string& words : {Page("pack"), picture}) {
        EXPECT_TRUE(Contains(words, name)) << name;
        // The whole page is one text here, so an amount passes if it stands anywhere on it, not
        // only beside its name.
        ExpectToTell(words, reward["amount"].Value());
      }
      ExpectToTell(Page("pack"), product["vc"].Value());
    }
  }
}

}  // namespace
}  // namespace standin
