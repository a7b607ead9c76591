/*
 * Fills the registries of the card master and answers lookups on them. UpdateMaster replaces all
 * that a registry held, and it also does the grouping and sorting, so that the lookups only read.
 * References, pointers and spans that a lookup returns point into the registry and last until its
 * next UpdateMaster. Some lookups throw for an unknown key, others answer with empty, false or
 * zero, so callers must know which kind they use.
 */
#include "game/definitions/cards/master_registries.h"

#include <algorithm>
#include <stdexcept>

#include "engine/base/number_text.h"
#include "engine/base/saturate.h"
#include "game/base/names.h"
#include "game/base/numbers/rounding.h"

namespace game {
namespace {

[[noreturn]] void Unknown(std::string_view kind, std::string_view id, std::string_view registry) {
  throw std::invalid_argument(std::string(kind) + " : " + std::string(id) + " don't contain in " +
                              std::string(registry) + ".");
}

template <class Row>
const Row& Get(const RowsByText<Row>& rows, std::string_view id, std::string_view kind, std::string_view registry) {
  const Row* row = rows.Find(id);
  if (!row) Unknown(kind, id, registry);
  return *row;
}

// The check comes before operator[], which would itself make the missing row. The id is passed
// apart from the row because the row is moved away.
template <class Row>
void AddOnce(RowsByText<Row>& rows, Row row, const std::string& id) {
  if (rows.Find(id)) throw std::invalid_argument("The card master has two rows with the id " + id);
  rows[id] = std::move(row);
}

// Searches from the front, so the table needs no sorting and may have gaps; if a level occurs
// twice, the first row counts.
const CardLevelDTO* FindLevel(const std::vector<CardLevelDTO>& table, int level) {
  const auto found = std::ranges::find(table, level, &CardLevelDTO::Level);
  return found == table.end() ? nullptr : &*found;
}

}  // namespace

// Cards that name an OriginalId are also gathered under it: if c02 and c03 both name c01, the
// variants of c01 are c01, c02, c03. A card that no row names as its original has no entry there.
void CardMasterRegistry::UpdateMaster(std::vector<CardDTO> rows) {
  cards_.Clear();
  variants_.Clear();
  for (CardDTO& row : rows) {
    // Copied first, because the row is moved from before both are used again.
    const std::string id = row.Id, original = row.OriginalId;
    if (row.AssetId.empty()) row.AssetId = id;
    AddOnce(cards_, std::move(row), id);
    if (original.empty()) continue;
    std::vector<std::string>& variants = variants_[original];
    if (variants.empty()) variants.push_back(original);
    variants.push_back(id);
  }
}

// An unknown id, a number outside 1 to 9999, and a release time that is missing or below 1 all
// count as not released. The moment of release itself already counts as released.
bool CardMasterRegistry::IsReleased(std::string_view id, double now) const {
  const CardDTO* card = cards_.Find(id);
  return card && card->No >= 1 && card->No <= 9999 && card->ReleaseDt && *card->ReleaseDt >= 1 &&
         static_cast<double>(*card->ReleaseDt) <= now;
}

const CardDTO& CardMasterRegistry::GetCardDTO(std::string_view id) const {
  return Get(cards_, id, "Id", "CardMasterRegistory");
}

std::vector<const CardDTO*> CardMasterRegistry::GetReferenceCardDTOs(double now) const {
  std::vector<const CardDTO*> released;
  for (const CardDTO& card : cards_.Rows()) {
    if (IsReleased(card.Id, now)) released.push_back(&card);
  }
  return released;
}

// Skipped cards leave no gap, so positions in the result need not match those in the input;
// repeated ids give repeated assets.
std::vector<std::string> CardMasterRegistry::GetAssetIds(std::span<const std::string> possessionCardIds) const {
  std::vector<std::string> assets;
  for (const std::string& id : possessionCardIds) {
    if (const CardDTO* card = cards_.Find(id)) assets.push_back(card->AssetId);
  }
  return assets;
}

void CardLevelMasterRegistry::UpdateMaster(std::vector<CardLevelDTO> rows) {
  tables_.clear();
  for (const CardLevelDTO& row : rows) tables_[row.ExpTableType].push_back(row);
}

const std::vector<CardLevelDTO>& CardLevelMasterRegistry::Table(int expTableType) const {
  const auto found = tables_.find(expTableType);
  if (found == tables_.end()) Unknown("ExpTableType", NumberText(expTableType), "CardLevelMasterRegistry");
  return found->second;
}

// IncreaseExp is taken as the total needed to reach a level. With 100 for level 2 and 300 for
// level 3, a level 2 card with 150 has 150 still to gain, 50 gained in this level and a progress
// of 25.
CardLevelMasterRegistry::LevelData CardLevelMasterRegistry::GetCardLevelData(int expTableType, int level,
                                                                             std::int64_t currentExp) const {
  const std::vector<CardLevelDTO>& table = Table(expTableType);
  const CardLevelDTO* current = FindLevel(table, level);
  const CardLevelDTO* next = FindLevel(table, level + 1);
  LevelData data;
  if (next)
    data.NextLevelExp = std::max<std::int64_t>(0, SaturatedDifference<std::int64_t>(next->IncreaseExp, currentExp));
  // At the last level there is no next row, so all three values stay 0. If only the current
  // level's row is missing, NextLevelExp is still given.
  if (!current || !next) return data;
  const std::int64_t width = SaturatedDifference<std::int64_t>(next->IncreaseExp, current->IncreaseExp),
                     gained = SaturatedDifference<std::int64_t>(currentExp, current->IncreaseExp);
  data.CurrentLevelExp = KWMath::Clamp<std::int64_t>(gained, 0, width);
  // Two levels with the same total have a width of 0, which must not become a divisor.
  if (width > 0) data.Progress = KWMath::Clamp(static_cast<float>(gained) * 100 / static_cast<float>(width), 0, 100);
  return data;
}

std::vector<std::int64_t> CardLevelMasterRegistry::GetExpTable(int expTableType) const {
  std::vector<std::int64_t> exps;
  for (const CardLevelDTO& row : Table(expTableType)) exps.push_back(row.IncreaseExp);
  return exps;
}

// A missing level gives 0, but an unknown table type still throws.
std::int64_t CardLevelMasterRegistry::GetExp(int expTableType, int level) const {
  const CardLevelDTO* row = FindLevel(Table(expTableType), level);
  return row ? row->IncreaseExp : 0;
}

// Works in two passes, so that siblings are taken from the rows as written and not from lists
// already extended. From A to B and A to C, A keeps both rows, B gains the row to C, and C gains
// the row to B. The gained rows still name A as their SourceCardID.
void CardEvolutionsMasterRegistry::UpdateMaster(std::vector<CardEvolutionsDTO> rows) {
  RowsByText<std::vector<CardEvolutionsDTO>> stages, siblings;
  for (CardEvolutionsDTO& row : rows) stages[row.SourceCardID].push_back(std::move(row));
  for (const std::vector<CardEvolutionsDTO>& stage : stages.Rows()) {
    for (const CardEvolutionsDTO& row : stage) {
      std::vector<CardEvolutionsDTO>& others = siblings[row.EvolutionCardID];
      // A card reached from several sources keeps only the siblings of the last source handled.
      others.clear();
      for (const CardEvolutionsDTO& other : stage) {
        if (other.EvolutionCardID != row.EvolutionCardID) others.push_back(other);
      }
    }
  }
  for (const std::string& id : siblings.Keys()) {
    std::vector<CardEvolutionsDTO>& stage = stages[id];
    const std::vector<CardEvolutionsDTO>& others = *siblings.Find(id);
    stage.insert(stage.end(), others.begin(), others.end());
  }
  evolutions_ = std::move(stages);
}

std::span<const CardEvolutionsDTO> CardEvolutionsMasterRegistry::GetCardEvolutions(
    std::string_view sourceCardID) const {
  const std::vector<CardEvolutionsDTO>* found = evolutions_.Find(sourceCardID);
  return found ? std::span<const CardEvolutionsDTO>(*found) : std::span<const CardEvolutionsDTO>();
}

// Sibling rows count too: in the example of A, B and C, the sources of C are A and B.
std::vector<std::string> CardEvolutionsMasterRegistry::GetSourceCardIds(std::string_view evolutionCardId) const {
  std::vector<std::string> sources;
  for (std::size_t i = 0; i < evolutions_.Keys().size(); ++i) {
    const auto& rows = evolutions_.Rows()[i];
    if (std::ranges::find(rows, evolutionCardId, &CardEvolutionsDTO::EvolutionCardID) != rows.end())
      sources.push_back(evolutions_.Keys()[i]);
  }
  return sources;
}

void SkillMasterRegistry::UpdateMaster(std::vector<SkillDTO> rows) {
  skills_.Clear();
  // The row is copied, not moved, so that the reference to its ID stays valid during the call.
  for (SkillDTO& row : rows) AddOnce(skills_, row, row.ID);
}

const SkillDTO& SkillMasterRegistry::GetSkill(std::string_view skillId) const {
  return Get(skills_, skillId, "skillId", "SkillMasterRegistory");
}

void SkillGroupMasterRegistry::UpdateMaster(std::vector<SkillGroupDTO> rows) {
  groups_.Clear();
  for (SkillGroupDTO& row : rows) AddOnce(groups_, row, row.GroupId);
}

const SkillGroupDTO& SkillGroupMasterRegistry::GetSkillGroup(std::string_view groupId) const {
  return Get(groups_, groupId, "GroupId", "SkillGroupMasterRegistory");
}

void SkillLevelMasterRegistry::UpdateMaster(std::vector<SkillLevelDTO> rows) {
  levels_.Clear();
  for (SkillLevelDTO& row : rows) levels_[row.ID].push_back(row);
}

const std::vector<SkillLevelDTO>& SkillLevelMasterRegistry::GetSkillLevel(std::string_view id) const {
  return Get(levels_, id, "Id", "SkillLevelMasterRegistory");
}

// The dereference needs a list that isn't empty; UpdateMaster ensures this by making a list only
// when it adds a row to it.
const SkillLevelDTO& SkillLevelMasterRegistry::GetMaxSkillLevel(std::string_view id) const {
  return *std::ranges::max_element(GetSkillLevel(id), {}, &SkillLevelDTO::Level);
}

void SkillSearchMasterRegistry::UpdateMaster(std::vector<SkillSearchDTO> rows) {
  rows_ = std::move(rows);
  // Rows with the same OrderNo keep the order in which they came.
  std::ranges::stable_sort(rows_, {}, &SkillSearchDTO::OrderNo);
}

std::vector<SkillSearchDTO> SkillSearchMasterRegistry::GetReleasedSearchDTOs(double now) const {
  std::vector<SkillSearchDTO> released;
  for (const SkillSearchDTO& row : rows_) {
    if (static_cast<double>(row.ReleasedData) <= now) released.push_back(row);
  }
  return released;
}

}  // namespace game
