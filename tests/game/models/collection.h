// Cards for the tests of collections and decks: by hand, or from the tests' own master.
#pragma once

#include <gtest/gtest.h>

#include "engine/run/frame_loop.h"
#include "game/definitions/cards/card_generator.h"
#include "game/definitions/cards/content_master.h"
#include "game/models/cards/card_box.h"
#include "tools/folders.h"

namespace game {

using Ids = std::vector<std::string>;

// It is its own character unless the test says otherwise, and its card id is its unique id.
inline MetaCard HandMadeCard(const std::string& id, Tribe tribe = Tribe::GOD, int cost = 5) {
  auto card = std::make_shared<MetaCardModel>();
  card->Id = card->UqId = card->RootCardId = card->Name_JP = id;
  card->Tribe = tribe;
  card->Rarity = Rarity::RATE_3;
  card->Cost = card->OriginalCost = cost;
  card->ATK = 1001;
  card->HP = 2000;
  card->Level = 1;
  card->DeckLimitCount = 2;
  card->Skill_Primary = card->Skill_Secondary = NullSkillDef::Instance();
  return card;
}

struct Collection : testing::Test {
  Collection() {
    UpdateMasters(masters, rows);
    MetaCardModel::Inject(std::make_shared<CardGeneratorFacade>(masters, [] { return 0.0; }));
  }

  static JsonNode Json(std::string_view text) { return JsonNode::Parse(text); }
  static MetaCard FromMaster(const std::string& id, const std::string& uqId) {
    return MetaCardModel::Generator().CreateMetaCard(
        CardGrowth{.CardId = id, .UqId = uqId, .SkillLevelPrimary = 1, .SkillLevelSecondary = 1});
  }

  MasterRows rows = ReadMasterTables(SourcePath("tests/support/master"));
  MasterRegistries masters;
  FrameLoop loop;
};

}  // namespace game
