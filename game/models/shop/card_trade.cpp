/*
 * Reads the goods that are paid for with cards, and works out from the player's box and bank
 * whether a trade can be paid and which cards would do. Owned cards are matched by root id, not by
 * their own id. One service counts copies per root and answers for any goods; the other two build
 * on each other, the first listing owned ids and the second adding how many reference cards are
 * not owned.
 */
#include "game/models/shop/card_trade.h"

#include <algorithm>

#include "game/definitions/app/json_lists.h"
#include "game/definitions/cards/card_master.h"
#include "game/models/cards/card_bank.h"
#include "game/models/shared/kept_answer.h"

namespace game {

ShopItemCardTradeModel::ShopItemCardTradeModel(const JsonNode& node, double now)
    : ExtraBonusCard(MetaCardModel::ListFromMaster(node["extra_bonus_card"])),
      MaterialRootIds(TextsOfArray(node["material_root_id"])),
      NeedCount(AppModel::ParseJSONValue(node, "need_count", -1)) {
  // Name is set after the common fields are parsed, so "goods_name" is what stays.
  ParseShopItem(node, now);
  Name = node["goods_name"].Value();
  if (node["main_card"].Count() > 0) Card = MetaCardModel::FromMaster(node["main_card"]);
}

ShopItemCardTradeListModel::ShopItemCardTradeListModel(const JsonNode& node, double now)
    : LatestTime(AppModel::ParseJSONValue(node, "latest_time", 0.0)) {
  for (const JsonNode& goods : node["card"].Items())
    goods_.push_back(std::make_shared<ShopItemCardTradeModel>(goods, now));
}

ShopItemCardTradeListModel::Goods ShopItemCardTradeListModel::GetBuyableList(double now) const {
  // Only the pointers are copied and sifted. goods_ stays whole, so goods that are not on sale yet
  // can turn up in a later call, but the goods themselves are shared with the caller.
  Goods buyable = goods_;
  std::erase_if(buyable, [now](const auto& goods) { return !goods->Buyable(now, true); });
  return buyable;
}

CardTradeShopCardListModel::CardTradeShopCardListModel(const JsonNode& node, double now)
    : Term(SoundPart(node["card_term"]), now), Permanent(SoundPart(node["card_permanent"]), now) {}

CardTradeShopStatusModel::CardTradeShopStatusModel(const JsonNode& node)
    : CardTermLatestTime(AppModel::ParseJSONValue(node, "card_term_latest_time", 0.0)),
      CardPermanentLatestTime(AppModel::ParseJSONValue(node, "card_permanent_latest_time", 0.0)) {}

CardTradeShopMaterialListModel::CardTradeShopMaterialListModel(const JsonNode& node)
    : MaterialCardIds(TextsOfArray(node["material_card_id"])),
      UnknownCardCount(AppModel::ParseJSONValue(node, "unknown_card_cnt", 0)) {}

CardTradeShopConsumeBankModel::CardTradeShopConsumeBankModel(const JsonNode& node)
    : CardId(node["card_id"].Value()),
      CountBefore(AppModel::ParseJSONValue(node, "count_before", 0)),
      CountAfter(AppModel::ParseJSONValue(node, "count_after", 0)) {}

CanTradeService::CanTradeService(const MetaCards& posessionCards, const std::vector<const CardDTO*>& bankCards) {
  // The counts are taken once, here. After cards are gained or spent, a new service is needed.
  for (const MetaCard& card : posessionCards) ++copiesByRoot_[card->RootCardId];
  for (const CardDTO* row : bankCards) ++copiesByRoot_[row->RootId];
}

bool CanTradeService::CanTrade(const ShopItemCardTradeModel& item) const {
  int copies = 0;
  // Going through the player's roots, not the goods' list, counts a root once even if the goods
  // name it twice. Different roots add up: two copies of one and one of another meet a need of 3.
  for (const auto& [root, count] : copiesByRoot_) {
    if (std::ranges::count(item.MaterialRootIds, root) > 0) copies += count;
  }
  return copies >= item.NeedCount;
}

std::vector<std::string> CardTradePosessionMaterialsService::CardIds(const std::vector<std::string>& rootIds) const {
  std::vector<std::string> ids;
  // The box's ids come before the bank's, and repeats stay in; MaterialList drops them.
  for (const MetaCard& card : cardBox_) {
    if (std::ranges::count(rootIds, card->RootCardId) > 0) ids.push_back(card->Id);
  }
  for (const CardDTO* row : cardBank_.ToCardDTOs(master_)) {
    if (std::ranges::count(rootIds, row->RootId) > 0) ids.push_back(row->Id);
  }
  return ids;
}

CardTradeShopMaterialListModel CardTradeAllMaterialsService::MaterialList(
    const std::vector<std::string>& rootIds) const {
  std::vector<std::string> owned;
  for (std::string& id : posessions_.CardIds(rootIds)) {
    if (std::ranges::count(owned, id) == 0) owned.push_back(std::move(id));
  }
  // Compares card ids, not roots: a reference card still counts as unknown when the player has
  // only another card of its line. This must be done before owned is moved into the result.
  const auto unknown = std::ranges::count_if(referenceCards_, [&](const MetaCard& card) {
    return std::ranges::count(rootIds, card->RootCardId) > 0 && std::ranges::count(owned, card->Id) == 0;
  });
  return {std::move(owned), static_cast<int>(unknown)};
}

}  // namespace game
