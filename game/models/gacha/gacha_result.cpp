/*
 * Turns the answer to a draw into a result for the screens, and carries its after-effects back to
 * the gacha. The constructor reads the prizes first, raising the best rarity as it goes, then the
 * bonuses, messages and counters. The gacha keeps its old values until UpdateGacha is called. The
 * mixing items are a small lottery of their own, drawn by weight on this side and not by the
 * server.
 */
#include "game/models/gacha/gacha_result.h"

#include <algorithm>

#include "engine/base/text.h"
#include "game/base/numbers/chance.h"
#include "game/models/shared/record_reading.h"

namespace game {
namespace {

GachaResultItemModel::Type ReadItemType(const JsonNode& node) {
  const std::string type = ToLower(node["card_type"].Value());
  if (type == "box") return GachaResultItemModel::Type::BOX;
  // A type that is missing or unknown counts as a card.
  return type == "tips" ? GachaResultItemModel::Type::TIPS : GachaResultItemModel::Type::CARD;
}

}  // namespace

GachaResultItemModel::GachaResultItemModel(const JsonNode& node) : ItemType(ReadItemType(node)) {
  const ReadFields read(node);
  read("is_first_get", IsFirstGet)("bag_id", BagId)("title", Title)("winning_url", URL);
  read("card_token", CardToken)("is_gift_box", IsGiftBox);
  DisableReason = IsGiftBox ? CardDisableReason::GIFTBOX : CardDisableReason::OK;
  // Boxes and tips keep a null Card, and RarityType then answers S for them.
  if (ItemType != Type::CARD) return;
  Card = MetaCardModel::FromMaster(node);
  Card->IsNew = false;
}

GachaBagUpResultModel::GachaBagUpResultModel(const JsonNode& node)
    : Up(ImmutableBeforeAfterModel<float>::Read(node, "bag_up")),
      UpType(AppModel::ParseJSONValue(node, "bag_up_type", 0)),
      IsMax(AppModel::ParseJSONValue(node, "bag_up_max", false)) {}

ImmutableGachaMixingItemModel::ImmutableGachaMixingItemModel(const JsonNode& node) {
  const auto add = [this](std::string set, const JsonNode& items) {
    Weights& weights = sets_[std::move(set)];
    // If a name comes twice, the later set replaces the earlier one instead of adding to it.
    weights.clear();
    for (const JsonNode& entry : items.Items()) {
      if (entry.Has("item") && entry.Has("value"))
        weights.emplace_back(entry["item"].Value(), AppModel::ParseJSONValue(entry, "value", 0.0f));
    }
  };
  if (node.Has("star3")) add("Star3", node["star3"]);
  if (node.Has("star2")) add("Star2", node["star2"]);
  for (const JsonNode& bag : node["gachabags"].Items()) {
    if (bag.Has("bag") && bag.Has("items")) add(std::string(bag["bag"].Value()), bag["items"]);
  }
}

std::string ImmutableGachaMixingItemModel::GetRandomItem(const std::string& set) const {
  const auto found = sets_.find(set);
  return found == sets_.end() ? "" : GetRandomKey(found->second, MathUtils::RandomShare());
}

std::string ImmutableGachaMixingItemModel::GetRandomKey(const Weights& weights, float share) {
  float lower = 0;
  for (const auto& [name, weight] : weights) {
    // The weights lie end to end from 0 to 1. With 0.3, 0.5 and 0.2, a share of 0.6 falls between
    // 0.3 and 0.8 and gives the second. An entry that reaches 1 takes whatever is left, including
    // a share of exactly 1, and those behind it are out of reach. If the weights end below 1, a
    // share above them gives an empty name.
    const float upper = std::min(lower + weight, 1.0f);
    if (upper == 1 || (lower <= share && share < upper)) return name;
    lower = upper;
  }
  return "";
}

ImmutableGachaResultModel::ImmutableGachaResultModel(game::Gacha gacha, const JsonNode& node, const GachaReader& reader)
    : Gacha(std::move(gacha)), DistRewards(node, reader.Rewards), MixingItems(node["mixing_item"]) {
  for (const JsonNode& item : node["card"].Items()) {
    // An entry without an output type counts as drawn.
    if (item.Has("output_type") && item["output_type"].Value() != "gacha") continue;  // given beside the draw
    Items.push_back(std::make_shared<GachaResultItemModel>(item));
    BestRartiyType = std::max(BestRartiyType, Items.back()->RarityType());
  }
  // A one-more gacha gets its bingo even when the answer holds none.
  if (Gacha->IsOneMoreGacha || ReadFields::IsSent(node, "bingo"))
    Bingo.emplace(node["bingo"], reader.Rewards, Gacha->IsOneMoreGacha);
  ResultMessages = ReadRecords<ResultMessageModel>(node["message"], reader.Rewards);
  const ReadFields read(node);
  read("card_token", CardToken)("tutorial_status", TutorialStatus)("remain_times", CpChoiceRemainTimes);
  read("deck_image", DeckImage)("one_more_time", OneMoreTime)("next_s_confirm_type", NextSConfirmType);
  read("gacha_list_hash", GachaListHash)("exec_times", ExecTimes);
  // Both games write to the same count, and the timer's is read last.
  for (GachaGame game : {GachaGame::MASH, GachaGame::TIMER})
    read(std::string(GachaGameName(game)) + "_remain_cnt", RemainCount);
  BagUpResult = ReadRecordIfSent<GachaBagUpResultModel>(node, "bag_up");
  // Without this field NextBanners stays unset, and UpdateGacha leaves the gacha's banners as they
  // are.
  if (ReadFields::IsSent(node, "next_banner_url")) {
    NextBanners.emplace();
    for (const JsonNode& url : node["next_banner_url"].Items())
      NextBanners->push_back(UIBannerModel::FromUrl(url.Value()));
  }
}

// This can be const because it changes the shared gacha and not the result itself.
void ImmutableGachaResultModel::UpdateGacha() const {
  if (BagUpResult) Gacha->BagUp = {BagUpResult->Up.After, BagUpResult->UpType};
  // The starting value of -1 means that no count was sent, while 0 is a real count and is copied.
  if (ExecTimes >= 0) Gacha->ExecTimes = ExecTimes;
  if (NextBanners) Gacha->Banners = *NextBanners;
  if (Gacha->Game) Gacha->Game->SpinRemainCount = RemainCount;
}

}  // namespace game
