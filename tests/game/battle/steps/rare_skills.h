// Battles with skills of kinds that the sample cards have none of: see master/ beside this file. A card has the id of
// its skill.
//
//   RareSkillBattle battle({"DMG_A1"}, {"PR_S3"});  // the other cards are "plain" and have no skills
#pragma once

#include <algorithm>
#include <memory>
#include <string>
#include <vector>

#include "game/definitions/cards/card.h"
#include "game/definitions/cards/content_master.h"
#include "tests/support/battle_fixture.h"
#include "tools/folders.h"

namespace game {

class RareSkillBattle : public TestBattle {
 public:
  using Ids = std::vector<std::string>;

  RareSkillBattle(const Ids& player, const Ids& opponent) : TestBattle(Decks{Deck(player, "p"), Deck(opponent, "e")}) {}

  static const ContentMaster& Master() {
    static const ContentMaster master(SourcePath("tests/game/battle/steps/master"));
    return master;
  }
  static Ids AllCards() {
    Ids ids;
    for (const CardDTO& card : ReadMasterTables(SourcePath("tests/game/battle/steps/master")).Cards)
      ids.push_back(card.Id);
    std::erase_if(ids, [](const std::string& id) { return id.starts_with("broken"); });
    return ids;
  }

 private:
  // Ids of sample cards are welcome, too.
  static BattleCardPtr Card(const std::string& id, const std::string& uqId) {
    if (id.starts_with("c") || id == "plain") {
      const BattleCardPtr card = SampleMaster().Card(id == "plain" ? "c01" : id, uqId);
      if (id == "plain") card->Override_Skill(NullSkillDef::Instance(), NullSkillDef::Instance());
      card->Id = id;
      return card;
    }
    return Master().Card(id, uqId);
  }

  static std::shared_ptr<BattleDeck> Deck(Ids ids, const std::string& prefix) {
    ids.resize(16, "plain");
    BattleCardList cards;
    for (const std::string& id : ids) cards.push_back(Card(id, prefix + std::to_string(cards.size() + 11)));
    const std::string leader = cards.back()->UqId;
    auto deck = std::make_shared<BattleDeck>(1, leader, std::move(cards));
    deck->InitializeBackStage();
    return deck;
  }
};

}  // namespace game
