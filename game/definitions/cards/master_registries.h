// The card master in memory: its rows, as those ask for them who build cards, decks and menus.
// A master is filled in while nobody reads.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "game/definitions/cards/card_master.h"
#include "game/definitions/skills/skill_master.h"

namespace game {

// Rows found by text, in the order in which their keys first came.
template <class Row>
class RowsByText {
 public:
  void Clear() {
    keys_.clear();
    rows_.clear();
    index_.clear();
  }

  // The row of `key`, made when it is new.
  Row& operator[](std::string_view key) {
    const auto found = index_.find(key);
    if (found != index_.end()) return rows_[found->second];
    index_.emplace(std::string(key), rows_.size());
    keys_.emplace_back(key);
    return rows_.emplace_back();
  }

  const Row* Find(std::string_view key) const {
    const auto found = index_.find(key);
    return found == index_.end() ? nullptr : &rows_[found->second];
  }

  std::span<const std::string> Keys() const { return keys_; }
  std::span<const Row> Rows() const { return rows_; }

 private:
  struct Hash {
    using is_transparent = void;
    std::size_t operator()(std::string_view text) const { return std::hash<std::string_view>{}(text); }
  };

  std::vector<std::string> keys_;
  std::vector<Row> rows_;
  std::unordered_map<std::string, std::size_t, Hash, std::equal_to<>> index_;
};

// Looking up an id that is not there, or filling in one id twice, raises std::invalid_argument. Times are Unix
// milliseconds.

class CardMasterRegistry {
 public:
  void UpdateMaster(std::vector<CardDTO> rows);

  bool Contains(std::string_view id) const { return cards_.Find(id) != nullptr; }
  bool IsReleased(std::string_view id, double now) const;
  const CardDTO& GetCardDTO(std::string_view id) const;
  std::vector<const CardDTO*> GetReferenceCardDTOs(double now) const;  // those released
  const RowsByText<std::vector<std::string>>& GetOriginalCardIdMap() const {
    return variants_;
  }                                                                                            // the card itself first
  std::vector<std::string> GetAssetIds(std::span<const std::string> possessionCardIds) const;  // without unknown cards

 private:
  RowsByText<CardDTO> cards_;
  RowsByText<std::vector<std::string>> variants_;
};

class CardLevelMasterRegistry {
 public:
  struct LevelData {
    float Progress = 0;             // through the level, in percent
    std::int64_t NextLevelExp = 0;  // still to gain
    std::int64_t CurrentLevelExp = 0;
  };

  void UpdateMaster(std::vector<CardLevelDTO> rows);

  LevelData GetCardLevelData(int expTableType, int level, std::int64_t currentExp) const;
  std::vector<std::int64_t> GetExpTable(int expTableType) const;
  std::int64_t GetExp(int expTableType, int level) const;

 private:
  const std::vector<CardLevelDTO>& Table(int expTableType) const;

  std::unordered_map<int, std::vector<CardLevelDTO>> tables_;
};

class CardEvolutionsMasterRegistry {
 public:
  void UpdateMaster(std::vector<CardEvolutionsDTO> rows);

  // The evolutions that begin with the card, then those to the other forms of the card.
  std::span<const CardEvolutionsDTO> GetCardEvolutions(std::string_view sourceCardID) const;
  std::vector<std::string> GetSourceCardIds(std::string_view evolutionCardId) const;

 private:
  RowsByText<std::vector<CardEvolutionsDTO>> evolutions_;
};

class SkillMasterRegistry {
 public:
  void UpdateMaster(std::vector<SkillDTO> rows);
  const SkillDTO& GetSkill(std::string_view skillId) const;

 private:
  RowsByText<SkillDTO> skills_;
};

class SkillGroupMasterRegistry {
 public:
  void UpdateMaster(std::vector<SkillGroupDTO> rows);
  const SkillGroupDTO& GetSkillGroup(std::string_view groupId) const;

 private:
  RowsByText<SkillGroupDTO> groups_;
};

class SkillLevelMasterRegistry {
 public:
  void UpdateMaster(std::vector<SkillLevelDTO> rows);
  const std::vector<SkillLevelDTO>& GetSkillLevel(std::string_view id) const;
  const SkillLevelDTO& GetMaxSkillLevel(std::string_view id) const;

 private:
  RowsByText<std::vector<SkillLevelDTO>> levels_;
};

class SkillSearchMasterRegistry {
 public:
  void UpdateMaster(std::vector<SkillSearchDTO> rows);
  std::vector<SkillSearchDTO> GetReleasedSearchDTOs(double now) const;  // in display order

 private:
  std::vector<SkillSearchDTO> rows_;
};

struct MasterRegistries {
  CardMasterRegistry Cards;
  CardLevelMasterRegistry CardLevels;
  CardEvolutionsMasterRegistry CardEvolutions;
  SkillMasterRegistry Skills;
  SkillGroupMasterRegistry SkillGroups;
  SkillLevelMasterRegistry SkillLevels;
  SkillSearchMasterRegistry SkillSearch;
};

}  // namespace game
