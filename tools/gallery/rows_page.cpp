// The rows in which battles and goods are listed: areas, their stages, and what the exchange shops sell.
#include "game/definitions/cards/card_generator.h"
#include "game/definitions/cards/master_registries.h"
#include "game/models/selection/battle_area.h"
#include "game/models/shop/shop_items.h"
#include "game/screens/shop/goods_cells.h"
#include "game/ui/selection/battle_cells.h"
#include "tools/gallery/column.h"
#include "tools/gallery/gallery.h"

namespace gallery {
namespace {

using namespace game;

// The clock of this page, in milliseconds. Being fixed, it makes whatever is counted from it come
// out the same on every run.
constexpr double NOW = 1800000000000;

// In the middle, and in the column's units in place of the stage's.
template <class Cell>
Cell& AddRow(Column& column, float y, std::shared_ptr<Cell> cell) {
  // The cell arrives ready made, so its type is deduced and the call need not name it. It is set
  // in the middle of 1024: one 800 wide starts at 112.
  cell->scaleX = cell->scaleY = 1;
  return *column.Add(cell, (1024 - cell->GetRect().width) / 2, y);
}

void BuildBattles() {
  // The 2 agrees with the number of headings below. The height has to hold all the rows, of which
  // the last starts at 1545.
  Column column(1860, 2);
  const MasterRegistries masters;
  const CardGeneratorFacade cards(masters, [] { return NOW; });
  // Builds an area from its extra fields and then sets those that every area needs. These are set
  // after parsing, so they win over a field of the same name in the text.
  const auto area = [&](const char* id, BattleEventType type, const char* more) {
    JsonNode node = JsonNode::Parse(more);
    node.Set("area_id", id);
    node.Set("event_type", static_cast<int>(type));
    // Seven days of 86400000 milliseconds after NOW, so the areas are still open by this page's
    // clock.
    node.Set("to_time", NOW + 7 * 86400000.0);
    return std::make_shared<CpuEventAreaModel>(node, RewardReader{cards, NOW});
  };
  const AbstractCell::PositiveCallback ignore = [](AbstractCell&) {};

  column.Heading("バトルの行", 20);
  const auto areas = {area("d1", BattleEventType::TERM, R"({"flag": "new"})"),
                      area("d2a", BattleEventType::WEEK, R"({"flag": "cleared"})"),
                      area("tag01", BattleEventType::TAG, R"({"flag": "locked", "how_to_unlock": "ランク30で解放"})")};
  float y = 90;
  // Rows start at 90, 415 and 740, which leaves y at 1065. The next heading then stands at 1085
  // and the first stage at 1165.
  for (const auto& each : areas) {
    AddRow(column, y, std::make_shared<BattleAreaEventCell>(ignore)).Update(each);
    y += 325;
  }

  column.Heading("ステージの行", y + 20);
  y += 100;
  // One stage for each flag: cleared, new and locked. The locked one leaves out stamina and battle
  // and brings the texts about unlocking.
  const auto stages = area("d1", BattleEventType::TERM, R"({"flag": "new", "stage": [
      {"stage_id": "1", "stage_no": 1, "stage_name": "[初級]夕暮れの街道", "stamina": 4, "battle": 1, "flag": "cleared"},
      {"stage_id": "2", "stage_no": 2, "stage_name": "[中級]斥候の隊長", "stamina": 6, "battle": 2, "flag": "new"},
      {"stage_id": "3", "stage_no": 3, "stage_name": "[上級]玉座", "flag": "locked", "how_to_unlock": "斥候の隊長クリアで解放",
       "unlock_alert": "まだ挑めません。"}]})");
  for (const auto& stage : stages->Stages) {
    AddRow(column, y, std::make_shared<BattleStageEventCell>(ignore)).Update(false, stage->Stamina, *stages, *stage);
    y += 190;
  }
}

void BuildGoods() {
  UseContentMaster();
  Column column(1280, 0);
  const auto add = [&](float y, ShopItemCell::Form form, const char* goods) {
    // Each text describes a single item but is parsed as a group, so the row takes the first
    // entry. With at, an empty group stops with an exception and does not read past the end.
    const ShopItemGroupModel group = ShopItemGroupModel::ParseGroupItems(JsonNode::Parse(goods), NOW);
    // The mark for new goods hangs on the position, so the row added at 0 is the one that gets it.
    AddRow(column, y, std::make_shared<ShopItemCell>(ShopType::REVERSE_COIN, "", GoodsCellActions(), form))
        .Update(group.ItemList.at(0), {.isNew = y == 0});
  };
  add(0, ShopItemCell::Form::ITEM,
      R"({"goods_id": 1, "goods_type": "card", "card_id": "c13", "level": 1, "price": 40, "remain_count": 3})");
  // The sale halves the price, from 60 to 30, so this row has both prices to show.
  add(340, ShopItemCell::Form::ITEM, R"({"goods_id": 2, "goods_type": "gold", "amount": 10000, "price": 60,
      "sale": [{"goods_id": 3, "sale_price": 30, "to_time": -1}]})");
  // The contents_count is written by hand and has to agree with the two entries in contents.
  add(680, ShopItemCell::Form::SET,
      R"({"goods_id": 4, "goods_type": "set", "set_name": "星まつりセット", "price": 40, "contents_count": 2,
      "contents": [{"goods_type": "gold", "amount": 500}, {"goods_type": "card", "card_id": "c27"}]})");
}

const Page BATTLES{"battlerows", "バトルとステージの行", [] {
                     using namespace LinkageSWF;
                     BuildWithArtwork(
                         {BATTLE_COMMON, MAIN_ASSETS, COMMON_ICON, COMMON_PARTICLES, COMMON_NUMBER, EMBED_NUMBERS},
                         BuildBattles);
                   }};
// BuildGoods is handed over and not called, so that BuildWithArtwork can run it once the listed
// artwork is there.
const Page GOODS{"goodsrows", "交換所の行", [] {
                   using namespace LinkageSWF;
                   BuildWithArtwork({SHOP, MAIN_PIECE, MAIN_ASSETS, COMMON_ICON, COMMON_CARDTYPE, COMMON_NUMBER,
                                     EMBED_NUMBERS, COMMON_SKILL_ICON},
                                    BuildGoods);
                 }};

}  // namespace
}  // namespace gallery
