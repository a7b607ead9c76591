/*
 * Reads the master from a folder of text tables and serves cards and decks built from it. The
 * order of reading matters: cards look up the highest levels of skills already read, and level
 * rows are spread over the highest levels of cards already read. The constructor then moves the
 * rows into the registries, which the generator refers to, and reads the decks. Decks are kept as
 * growth, not as cards, so each request builds new battle cards.
 */
#include "game/definitions/cards/content_master.h"

#include <algorithm>
#include <set>
#include <stdexcept>

#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "game/definitions/cards/master_table.h"

namespace game {
namespace {

// A row without an Id is the next level of the skill above it, so the rows "S1", blank, blank give
// S1 the levels 1, 2 and 3. A skill without a GroupId forms a group under its own id.
void ReadSkills(MasterTable table, MasterRows& rows) {
  table.Read([&] {
    const std::string id = table.Text("Id");
    const std::string values = table.Text("EffectValue");
    if (id.empty()) {
      if (rows.Skills.empty()) table.Fail("the first row needs an Id");
      rows.SkillLevels.push_back({rows.Skills.back().ID, rows.SkillLevels.back().Level + 1, values});
      return;
    }
    const std::string group = table.Text("GroupId", id);
    rows.Skills.push_back({id, group, table.Text("Name"), table.Text("Var")});
    rows.SkillLevels.push_back({id, 1, values});
    // The first skill of a group describes it. Group columns in later rows of the same group are
    // ignored, which is why Birth is demanded only after this check.
    if (std::ranges::find(rows.SkillGroups, group, &SkillGroupDTO::GroupId) != rows.SkillGroups.end()) return;
    if (table.Text("Birth").empty()) table.Fail("Birth is missing");
    rows.SkillGroups.push_back({group, table.Text("Desc"), table.Text("Keep"), table.Text("Icon"), table.Text("Birth"),
                                table.Text("Exec"), table.Text("Die"), table.Text("Cond"), table.Text("CondSt"),
                                table.Text("Method"), table.Text("Const")});
  });
}

void ReadCards(MasterTable table, MasterRows& rows) {
  // Gives no value for an empty skill id, which leaves the card without a skill. A named skill
  // must have been read from skills.txt, but this is asked only when the card's own column gives
  // no highest level.
  const auto highestLevel = [&](const std::string& skill) -> std::optional<int> {
    std::optional<int> highest;
    for (const SkillLevelDTO& level : rows.SkillLevels) {
      if (level.ID == skill) highest = std::max(highest.value_or(0), level.Level);
    }
    if (!skill.empty() && !highest) table.Fail("skills.txt has no " + skill);
    return highest;
  };
  table.Read([&] {
    CardDTO card;
    card.Id = table.Text("Id");
    card.No = table.Value("No", static_cast<int>(table.Number()));
    card.Name = table.Text("Name", card.Id);
    card.Kana = table.Text("Kana", card.Name);
    card.Document = table.Text("Document");
    card.RootId = table.Text("RootId", card.Id);
    card.OriginalId = table.Text("OriginalId");
    card.Rarity = table.Member<Rarity>("Rarity");
    card.MaxLevel = table.Value("MaxLevel", 1);
    card.Element = table.Member<Tribe>("Element");
    card.SkillId = table.Text("SkillId");
    card.SkillMaxLevel = table.Optional<int>("SkillMaxLevel");
    if (!card.SkillMaxLevel) card.SkillMaxLevel = highestLevel(card.SkillId);
    card.ComboSkillId = table.Text("ComboSkillId");
    card.ComboSkillMaxLevel = table.Optional<int>("ComboSkillMaxLevel");
    if (!card.ComboSkillMaxLevel) card.ComboSkillMaxLevel = highestLevel(card.ComboSkillId);
    card.BaseHp = table.Value<int>("BaseHp");
    card.CoefficientHp = table.Value<float>("CoefficientHp");
    card.BaseAttack = table.Value<int>("BaseAttack");
    card.CoefficientAttack = table.Value<float>("CoefficientAttack");
    card.Cost = table.Value<int>("Cost");
    card.DeckLimitCount = table.Value<int>("DeckLimitCount");
    card.BaseExp = table.Value<int>("BaseExp");
    card.SpecialExp = table.Value<int>("SpecialExp");
    card.SalePrice = table.Value<std::int64_t>("SalePrice");
    card.SaleReverseCoin = table.Value<std::int64_t>("SaleReverseCoin");
    card.CoefficientNeedPowerUpGold = table.Value<float>("CoefficientNeedPowerUpGold");
    card.Type = table.Value<int>("Type");
    card.CvType = table.Text("CvType");
    card.VoiceActor = table.Text("VoiceActor");
    card.VoiceEndDt = table.Optional<std::int64_t>("VoiceEndDt");
    // Matches ReadLevels, which files level rows without a type under the highest levels of the
    // cards.
    card.ExpTableType = table.Value("ExpTableType", card.MaxLevel);
    card.CvRich = table.Value<bool>("CvRich");
    card.CvIntroVoiceNum = table.Optional<int>("CvIntroVoiceNum");
    card.AssetId = table.Text("AssetId", card.Id);
    card.ReleaseDt = table.Optional<std::int64_t>("ReleaseDt");
    card.EvolutionState = table.Optional<int>("EvolutionState");
    card.MaxHpPlus = table.Value<int>("MaxHpPlus");
    card.MaxAttackPlus = table.Value<int>("MaxAttackPlus");
    card.NotificationTargetCardId = table.Text("NotificationTargetCardId");
    card.IsEvolutionMaterial = table.Value<bool>("IsEvolutionMaterial");
    card.GeneralEvolutionStartDt = table.Optional<double>("GeneralEvolutionStartDt");
    rows.Cards.push_back(std::move(card));
  });
}

// Cards grow by the table of their highest level, unless they name another. It must lead them there.
void ReadLevels(MasterTable table, MasterRows& rows) {
  // A set, so that a level row is filed once for each highest level, however many cards share it.
  std::set<int> highestLevels;
  for (const CardDTO& card : rows.Cards) highestLevels.insert(card.MaxLevel);
  table.Read([&] {
    const int level = table.Value<int>("Level");
    const auto begin = table.Value<std::int64_t>("IncreaseExp");
    if (const auto type = table.Optional<int>("ExpTableType")) {
      rows.CardLevels.push_back({*type, level, begin});
    } else {
      // With cards that end at 30 and 50, a row for level 30 goes into both tables and one for
      // level 40 only into the second.
      for (const int highest : highestLevels)
        if (level <= highest) rows.CardLevels.push_back({highest, level, begin});
    }
  });
  for (const CardDTO& card : rows.Cards) {
    // A card that names its own table needs that table to reach its highest level too: type 7 and
    // highest level 50 ask for a row with exactly these two numbers.
    const auto isHighest = [&](const CardLevelDTO& row) {
      return row.ExpTableType == card.ExpTableType && row.Level == card.MaxLevel;
    };
    if (std::ranges::none_of(rows.CardLevels, isHighest)) {
      throw std::invalid_argument(
          Format("levels.txt ends before level {0}, to which {1} can grow", {NumberText(card.MaxLevel), card.Id}));
    }
  }
}

}  // namespace

MasterRows ReadMasterTables(const std::string& folder) {
  MasterRows rows;
  ReadSkills(MasterTable(folder + "/skills.txt"), rows);
  ReadCards(MasterTable(folder + "/cards.txt"), rows);
  ReadLevels(MasterTable(folder + "/levels.txt"), rows);
  MasterTable searches(folder + "/skill_search.txt");
  searches.Read([&] {
    const std::string keyword = searches.Text("Keyword");
    rows.SkillSearch.push_back({searches.Text("Id"), searches.Text("Name"), keyword,
                                searches.Text("KeywordCombo", keyword), static_cast<int>(rows.SkillSearch.size())});
  });
  MasterTable evolutions(folder + "/evolutions.txt");
  evolutions.Read([&] {
    rows.CardEvolutions.push_back(
        {evolutions.Text("SourceCardID"), evolutions.Text("EvolutionCardID"), evolutions.Value<int>("EvolutionType")});
  });
  return rows;
}

void UpdateMasters(MasterRegistries& registries, MasterRows rows) {
  registries.Cards.UpdateMaster(std::move(rows.Cards));
  registries.CardLevels.UpdateMaster(std::move(rows.CardLevels));
  registries.Skills.UpdateMaster(std::move(rows.Skills));
  registries.SkillGroups.UpdateMaster(std::move(rows.SkillGroups));
  registries.SkillLevels.UpdateMaster(std::move(rows.SkillLevels));
  registries.CardEvolutions.UpdateMaster(std::move(rows.CardEvolutions));
  registries.SkillSearch.UpdateMaster(std::move(rows.SkillSearch));
}

// The generator keeps a reference to the registries, so it can be made before they are filled. Its
// clock stands at 0, so a voice with a later end time stays on its card.
ContentMaster::ContentMaster(const std::string& folder) : generator_(registries_, [] { return 0.0; }) {
  UpdateMasters(registries_, ReadMasterTables(folder));
  ReadDecks(folder + "/decks.txt");
}

void ContentMaster::ReadDecks(const std::string& file) {
  MasterTable decks(file);
  decks.Read([&] {
    DeckRow deck{decks.Text("Name"), {}};
    // "a*2 b" gives two cards a and one b. An item without a star is taken whole and counts once;
    // a count that cannot be read becomes 0 and adds no card.
    for (const std::string& item : Split(decks.Text("Cards"), " ")) {
      const std::size_t star = item.find('*');
      const int count = star == std::string::npos ? 1 : TryReadNumber<int>(item.substr(star + 1)).value_or(0);
      for (int i = 0; i < count; ++i) {
        CardGrowth card;
        card.CardId = item.substr(0, star);
        // The number runs from 1 through the whole deck, not through each item, so copies of one
        // card differ in their ids.
        card.UqId = decks.Text("UqId") + NumberText(deck.cards.size() + 1, 2);
        // These cards have a unique id, so a skill level left at 0 would be looked up as it is,
        // while ReadSkills numbers levels from 1.
        card.SkillLevelPrimary = card.SkillLevelSecondary = 1;
        deck.cards.push_back(std::move(card));
      }
    }
    decks_.push_back(std::move(deck));
  });
}

std::shared_ptr<BattleCard> ContentMaster::Card(std::string_view id, std::string_view uqId, int level) const {
  CardGrowth growth;
  growth.CardId = id;
  growth.UqId = uqId;
  growth.Level = level;
  growth.SkillLevelPrimary = growth.SkillLevelSecondary = 1;
  return generator_.CreateBattleCard(growth);
}

std::vector<std::string> ContentMaster::DeckNames() const {
  std::vector<std::string> names;
  for (const DeckRow& deck : decks_) names.push_back(deck.name);
  return names;
}

// Returns a copy; of two decks with the same name the first is taken.
std::vector<CardGrowth> ContentMaster::DeckCards(std::string_view name) const {
  const auto found = std::ranges::find(decks_, name, &DeckRow::name);
  if (found == decks_.end()) throw std::invalid_argument("there is no deck named " + std::string(name));
  return found->cards;
}

// Two calls give separate cards with the same unique ids, which the comparison of battle cards
// treats as equal.
std::vector<std::shared_ptr<BattleCard>> ContentMaster::Deck(std::string_view name) const {
  std::vector<std::shared_ptr<BattleCard>> cards;
  for (const CardGrowth& growth : DeckCards(name)) cards.push_back(generator_.CreateBattleCard(growth));
  return cards;
}

}  // namespace game
