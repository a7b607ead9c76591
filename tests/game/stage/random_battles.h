// Battles for the tests that play them by the thousand: the same one for the same seed.
#pragma once

#include <algorithm>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "game/definitions/cards/card_master.h"
#include "tests/support/sample_master.h"
#include "tools/folders.h"
#include "tools/gallery/sample_battle.h"

namespace game {

struct RandomBattle {
  const ContentMaster& master;
  gallery::SampleBattle::Setup setup;

  // Two sample decks meet. From seed 10,000 on any sample cards do, from 20,000 on any that the game ships, and from
  // 30,000 on those with the rarest skills. Every third board has special cells.
  static RandomBattle Of(int seed);
  std::unique_ptr<gallery::SampleBattle> Start() const {
    return std::make_unique<gallery::SampleBattle>(master, setup);
  }
};

// A folder of masters, and the ids of its cards that fight.
struct CardPool {
  explicit CardPool(const std::string& folder) : master(SourcePath(folder)) {
    for (const CardDTO& row : ReadMasterTables(SourcePath(folder)).Cards) {
      if (row.Type == 1 && !row.SkillId.empty() && !row.Id.starts_with("broken")) ids.push_back(row.Id);
    }
  }
  std::string AnyDeck(LegacyRandom& random) const {
    std::string deck;
    for (int i = 0; i < 16; ++i) deck += ids[random.Next(static_cast<int>(ids.size()))] + ",";
    return deck;
  }

  const ContentMaster master;
  std::vector<std::string> ids;
};

inline RandomBattle RandomBattle::Of(int seed) {
  const std::string decks[] = {"fighters", "tricksters", "keepers", "seasons", "stars"};
  const std::string folders[] = {"", "tests/support/master", "content/master", "tests/game/battle/steps/master"};
  static std::map<std::string, std::unique_ptr<CardPool>> pools;
  const std::string& folder = folders[std::min(seed / 10'000, 3)];
  std::unique_ptr<CardPool>& pool = pools[folder];
  if (!folder.empty() && !pool) pool = std::make_unique<CardPool>(folder);
  RandomBattle battle{pool ? pool->master : SampleMaster(),
                      {seed, decks[seed % 5], decks[(seed + 1 + seed / 5 % 4) % 5]}};
  LegacyRandom random(seed);
  for (GameBoardCellModel& cell : battle.setup.board.AllCells()) {
    if (seed % 3 != 0 || !cell.IsEmpty() || random.Next(2) == 0) continue;
    const auto kind = static_cast<SpecialCell::Kind>(random.Next(static_cast<int>(SpecialCell::Kind::POINT)));
    cell.ChangeSpecialCellType(SpecialCell::Of(kind), Region::BOTH);
  }
  if (pool) {
    battle.setup.player = pool->AnyDeck(random);
    battle.setup.opponent = pool->AnyDeck(random);
  }
  return battle;
}

}  // namespace game
