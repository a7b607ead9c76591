// Whatever the game shows can be had: where from is read in the world's own tables.
#include <gtest/gtest.h>

#include <functional>
#include <map>
#include <set>

#include "engine/base/files.h"
#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "standin/catalog.h"
#include "standin/computer_player.h"
#include "standin/deck_advice.h"
#include "standin/evolutions.h"
#include "standin/gacha_odds.h"
#include "standin/quests.h"
#include "standin/rivals.h"
#include "standin/tags.h"
#include "tools/folders.h"

namespace standin {
namespace {

// Cards can be sold and used up, so only what brings them again and again counts.
class WhereFrom {
 public:
  // Gathers the direct sources first and evolves last, because an evolution counts only if its
  // card and its needs have been found already.
  explicit WhereFrom(const Catalog& catalog) : catalog_(catalog) {
    for (const std::string& file : ListFiles(SourcePath("content/world"), ".json")) {
      const std::string name = file.substr(file.rfind('/') + 1);
      // The test asks for the ids in items.json, so standing there is no proof of a source. Of
      // that file only evoitems with a goods_id are taken, further down.
      if (name != "items.json") ReadRewards(catalog.Json(name));
    }
    for (const JsonMember& shop : catalog.Json("shops.json").Members()) ReadGoods(shop.value);
    for (const JsonMember& item : catalog.Json("items.json")["evoitem"].Members())
      if (item.value.Has("goods_id")) Add("evoitem", item.Key());
    for (const JsonNode& gacha : catalog.Json("gachas.json")["gachas"].Items())
      for (const GachaOdds::Prize& prize : GachaOdds(catalog, gacha, {}).prizes)
        for (const std::string& id : prize.cardIds) Add("card", id);
    // Column 0 is the name that a gacha refers to, and the cards begin at column 2. A deck that no
    // gacha names adds nothing.
    for (const std::vector<std::string>& deck : catalog.Table("trial_decks.txt"))  // some gachas give whole ones
      for (const JsonNode& gacha : catalog.Json("gachas.json")["gachas"].Items())
        if (gacha["deck"].Value() == deck[0])
          for (std::size_t i = 2; i < deck.size(); ++i) Add("card", deck[i]);
    ReadStages(Quests::Row(catalog));
    for (const StageRow& event : Quests::Events(catalog)) ReadStages(event);
    Evolve();
  }

  // Kinds without ids, such as currencies, are looked up with an empty one. Add uses the same
  // KeyOf, so both sides agree on the key.
  bool Has(std::string_view kind, std::string_view id = "") const { return found_.contains(KeyOf(kind, id)); }

 private:
  static std::string KeyOf(std::string_view kind, std::string_view id) {
    return std::string(kind) + " " + std::string(id);
  }
  void Add(std::string_view kind, std::string_view id = "") { found_.insert(KeyOf(kind, id)); }

  // {"reward_type": "CARD", "card_id": "c01"}, wherever it stands.
  void ReadRewards(const JsonNode& node) {
    // reward_type goes before goods_type, and lower case makes "CARD" and "card" one kind. A node
    // with neither gives an empty type and adds no reward, but its children are still read.
    const std::string type =
        ToLower(node.Has("reward_type") ? node["reward_type"].Value() : node["goods_type"].Value());
    // A card given as a reward is not counted here; cards must come from shops, gachas, stages or
    // evolutions. Without a box_id the name of the id follows from the kind: "EVOITEM" is looked
    // up under "evoitem_id".
    if (!type.empty() && type != "card") Add(type, node[node.Has("box_id") ? "box_id" : type + "_id"].Value());
    if (node.Has("tag")) Add("tag", node["tag"].Value());  // of challenges
    for (const JsonNode& item : node.Items()) ReadRewards(item);
    for (const JsonMember& member : node.Members()) ReadRewards(member.value);
  }
  // Goes down through lists and objects alike, so a card_id counts at whatever depth a shop keeps
  // it.
  void ReadGoods(const JsonNode& node) {
    if (node.Has("card_id")) Add("card", node["card_id"].Value());
    for (const JsonNode& item : node.Items()) ReadGoods(item);
    for (const JsonMember& member : node.Members()) ReadGoods(member.value);
  }
  void ReadStages(const StageRow& row) {
    for (const QuestArea& area : row.areas) {
      for (const QuestStage& stage : area.stages) {
        for (const std::string& id : stage.drops) Add("card", id);
        // The card for the first clear counts only in stages of events and floors, and not in
        // lessons. Drops and items count in every stage.
        if ((stage.isOfEvent || stage.isFloor) && stage.lesson.empty()) Add("card", stage.firstClearCard);
        for (const JsonNode& item : stage.items.Items()) Add("evoitem", item["evoitem_id"].Value());
      }
    }
  }
  // Until nothing new comes out.
  void Evolve() {
    const EvolutionTable evolutions(catalog_);
    // A card made in one pass can be the source of another. If the way from B to C stands before
    // that from A to B, the first pass finds B, the second C, and the third adds nothing and ends
    // the loop. It must end, since found_ only grows and the ways are limited in number.
    for (std::size_t before = 0; before != found_.size();) {
      before = found_.size();
      for (const CardEvolutionsDTO& way : catalog_.Master().CardEvolutions) {
        const auto canBeHad = [this](const EvolutionNeed& need) {
          return Has(need.isItem ? "evoitem" : "card", need.id);
        };
        const std::vector<EvolutionNeed>* needs = evolutions.Needs(way.EvolutionCardID, false);
        // The source and all needs must be there. A way for which the table has no needs (null) is
        // passed over, not taken as free.
        if (Has("card", way.SourceCardID) && needs && std::ranges::all_of(*needs, canBeHad))
          Add("card", way.EvolutionCardID);
      }
    }
  }

  // Only a reference, so the catalog must outlive this object.
  const Catalog& catalog_;
  std::set<std::string> found_;
};

TEST(WhereFromTest, EverythingThatIsShownCanBeHad) {
  const Catalog catalog(SourcePath("content"), "http://localhost", {});
  const WhereFrom from(catalog);
  // Collects whatever is missing, so that one failure names all of it and not just the first.
  std::string missing;
  const auto expect = [&](std::string_view kind, std::string_view id) {
    if (!from.Has(kind, id)) missing += Format("\n{0} {1}", {kind, id});
  };
  for (const CardDTO& card : catalog.Master().Cards)
    if (card.ReleaseDt.value_or(0) > 0) expect("card", card.Id);  // others are in no catalogue
  for (const JsonMember& kind : catalog.Json("items.json").Members())
    for (const JsonMember& item : kind.value.Members()) expect(kind.Key(), item.Key());
  for (const std::string_view currency : Purse::PLAIN_KINDS) expect(currency, "");
  for (const JsonMember& box : catalog.Json("profile_cards.json")["kinds"].Members())
    expect("profile_card_box", box.Key());
  // Tags that have a deed are not looked for among the rewards.
  for (const TagKind& tag : TagKind::All(catalog))
    if (tag.deed.empty()) expect("tag", tag.id);
  EXPECT_EQ(missing, "");
  // Nor has a tag more levels than can be had.
  const auto most = [&](std::string_view id) { return TagKind::Find(catalog, id).MaxLevel(); };
  // Equality guards both sides: a level beyond the number of areas could not be had, and one too
  // few would leave areas without use.
  EXPECT_EQ(most("flag"), TagKind::LevelOf(std::ssize(Quests::Row(catalog).areas)));
  // The division drops the remainder: 100 cards with times 3 pass 33 to LevelOf.
  EXPECT_EQ(most("book"), TagKind::LevelOf(std::ssize(catalog.Master().Cards) / TagKind::Find(catalog, "book").times));
}

// Whoever is given a card, or chooses one, has something of it: beside no other, or beside one of the same shop.
TEST(WhereFromTest, NamedCardsAreOfUse) {
  const Catalog catalog(SourcePath("content"), "http://localhost", {});
  using Cards = std::vector<const CardDTO*>;
  const auto add = [&](Cards& cards, std::string_view id) {
    if (!id.empty()) cards.push_back(&catalog.Card(id));
  };
  std::string useless;
  // The partners that a card lacks are sought in others. When that is empty, the card must be of
  // use alone.
  const auto check = [&](std::string_view where, const Cards& cards, const Cards& others) {
    for (const CardDTO* card : cards)
      if (LacksPartner(*card, others)) useless += Format("\n{0}: {1}", {where, card->Id});
  };
  // A std::function, because the lambda has to call itself. Ids stand singly under card_id or in
  // lists under pick_up and cards; the lists hold bare ids, which the descent alone would not
  // recognise.
  const std::function<void(const JsonNode&, Cards&)> read = [&](const JsonNode& node, Cards& cards) {
    add(cards, node["card_id"].Value());
    for (const char* key : {"pick_up", "cards"})
      for (const JsonNode& id : node[key].Items()) add(cards, id.Value());
    for (const JsonNode& item : node.Items()) read(item, cards);
    for (const JsonMember& member : node.Members()) read(member.value, cards);
  };

  for (const std::string& file : ListFiles(SourcePath("content/world"), ".json")) {
    const std::string name = file.substr(file.rfind('/') + 1);
    for (const JsonMember& member : catalog.Json(name).Members()) {
      // Begun anew for each member, so in shops.json the cards of one shop are never excused by
      // those of another.
      Cards cards;
      read(member.value, cards);
      check(name, cards, name == "shops.json" ? cards : Cards());
    }
  }
  std::vector<StageRow> rows = Quests::Events(catalog);
  // The ordinary quests are one more row beside the events, and the same check holds for both.
  rows.push_back(Quests::Row(catalog));
  for (const StageRow& row : rows)
    for (const QuestArea& area : row.areas)
      for (const QuestStage& stage : area.stages) {
        Cards cards;
        add(cards, stage.firstClearCard);
        for (const std::string& id : stage.drops) add(cards, id);
        check(stage.id, cards, {});
      }
  for (const std::int64_t id : Rivals::Ids(catalog)) {
    Cards lent;
    const Rival rival = Rivals::Find(catalog, id).value();
    for (const std::string& card : rival.helpers) add(lent, card);
    check("rivals.txt", lent, {});
  }
  for (const GachaOdds::Prize& prize : GachaOdds(catalog, FindGacha(catalog, "start"), {}).prizes) {
    Cards cards;
    for (const std::string& id : prize.cardIds) add(cards, id);
    check("the first gacha", cards, {});
  }
  EXPECT_EQ(useless, "");
}

// For the coins of one kind.
TEST(WhereFromTest, BetterCardsCostMore) {
  const Catalog catalog(SourcePath("content"), "http://localhost", {});
  const JsonNode& shops = catalog.Json("shops.json");
  const JsonNode& medals = shops["/royalmedalshop/cardlist"];
  // Each counter is paid in its own way, so prices are compared only within one. The medal shop is
  // split into its members for the same reason.
  std::vector<JsonNode> counters{shops["/reversecoinshop/cardlist"], shops["/battlecoinshop/cardlist"],
                                 shops["event_coins"]};
  for (const JsonMember& medal : medals.Members()) counters.push_back(medal.value);
  for (const JsonNode& counter : counters) {
    std::map<int, std::set<int>> prices;  // by rarity
    const std::function<void(const JsonNode&)> read = [&](const JsonNode& node) {
      const std::string_view id = node["card_id"].Value();
      // Materials have no part in the comparison, nor has a node without a price or a card_id.
      if (node.Has("price") && !id.empty() && !catalog.IsMaterial(id))
        prices[catalog.Card(id).Rarity].insert(ReadNumber<int>(node["price"].Value()));
      for (const JsonNode& item : node.Items()) read(item);
      for (const JsonMember& member : node.Members()) read(member.value);
    };
    read(counter);
    int most = 0;
    for (const auto& [rarity, ofRarity] : prices) {
      // Both the map and the sets are sorted, so first and last are lowest and highest. If rarity
      // 1 costs 100 to 200, the cheapest card of rarity 2 must cost at least 201. The lowest
      // rarity need only cost more than 0.
      EXPECT_GT(*ofRarity.begin(), most) << "of rarity " << rarity;
      most = *ofRarity.rbegin();
    }
  }
}

// Damage ends with the opponent's health.
TEST(WhereFromTest, TheDamageRankingCanBeLed) {
  const Catalog catalog(SourcePath("content"), "http://localhost", {});
  std::int64_t most = 0, toBeat = 0;
  for (const StageRow& event : Quests::Events(catalog))
    for (const QuestArea& area : event.areas)
      for (const QuestStage& stage : area.stages) {
        // Stages with mission group 0 are left out, however much health they have.
        if (stage.missionGroup == 0) continue;
        std::int64_t health = 0;
        // Only the last wave counts, with the health of its cards added up at the level of that
        // wave.
        for (const std::string& id : stage.waves.back().cardIds)
          health += AmountsOf(catalog, JsonNode::Object({{"card_id", id}, {"level", stage.waves.back().level}})).hp;
        most = std::max(most, health);
      }
  std::vector<std::int64_t> rivals = Rivals::Ids(catalog);
  // The computer players' ids come from IdAt, here for the first 50 turns, and are judged together
  // with the listed rivals.
  for (int turn = 0; turn < 50; ++turn) rivals.push_back(ComputerPlayer::IdAt(catalog, turn));
  for (const std::int64_t id : rivals) toBeat = std::max(toBeat, Rivals::Find(catalog, id)->bestDamage);
  // Strictly more, since equal damage would not pass the best rival.
  EXPECT_GT(most, toBeat);
}

}  // namespace
}  // namespace standin
