// The card master that content/master holds as tables (its README tells how to write them), and cards made from it.
//
//   ContentMaster master("content/master");
//   auto card = master.Card("c01");
//   auto deck = master.Deck("player");
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "game/definitions/cards/card_generator.h"
#include "game/definitions/cards/master_registries.h"

namespace game {

// The rows of a card master, as files and registries take them.
struct MasterRows {
  std::vector<CardDTO> Cards;
  std::vector<SkillGroupDTO> SkillGroups;
  std::vector<SkillDTO> Skills;
  std::vector<SkillLevelDTO> SkillLevels;
  std::vector<CardEvolutionsDTO> CardEvolutions;
  std::vector<CardLevelDTO> CardLevels;
  std::vector<SkillSearchDTO> SkillSearch;
};

// A mistake in a table raises std::invalid_argument, which names file and line.
MasterRows ReadMasterTables(const std::string& folder);

void UpdateMasters(MasterRegistries& registries, MasterRows rows);

class ContentMaster {
 public:
  explicit ContentMaster(const std::string& folder);

  const MasterRegistries& Registries() const { return registries_; }
  const CardGeneratorFacade& Generator() const { return generator_; }

  // A card that is ready for battle; its skills have level 1.
  std::shared_ptr<BattleCard> Card(std::string_view id, std::string_view uqId = "u01", int level = 1) const;

  void ReadDecks(const std::string& file);  // more decks, from another table like decks.txt
  std::vector<std::string> DeckNames() const;
  std::vector<CardGrowth> DeckCards(std::string_view name) const;  // the leader first
  std::vector<std::shared_ptr<BattleCard>> Deck(std::string_view name) const;

 private:
  struct DeckRow {
    std::string name;
    std::vector<CardGrowth> cards;
  };

  MasterRegistries registries_;
  CardGeneratorFacade generator_;
  std::vector<DeckRow> decks_;
};

}  // namespace game
