/*
 * Turns the server's JSON into rewards that screens can show. A single reward is read by ReadItem,
 * which picks the class by reward type and composes the Japanese detail text from name and amount.
 * A distribution is read differently: balances come as pairs of before and after, while cards,
 * items, tags and the like come as lists. The RewardReader passed through supplies the card
 * generator and the current time.
 */
#include "game/definitions/rewards/rewards.h"

#include <algorithm>

#include "engine/base/text.h"
#include "game/definitions/cards/card_generator.h"

namespace game {
namespace {

// A name and 3 give the name followed by ×3.
std::string Times(std::string_view name, std::int64_t amount) {
  return std::string(name) + "×" + NumberText(amount);
}

template <class T>
std::shared_ptr<T> New(std::int64_t amount) {
  auto item = std::make_shared<T>();
  item->Amount = amount;
  return item;
}

// Returns null for a type without a case, so whoever uses the item must check it. The fields of
// the item lie in the same node as the reward's own.
std::shared_ptr<const IReward> ReadItem(const JsonNode& node, RewardType type, const RewardReader& reader) {
  // A reward sent without an amount counts as one.
  const auto amount = AppModel::ParseJSONValue(node, "amount", std::int64_t{1});
  const auto text = [&](std::string_view key) { return AppModel::ParseJSONValue(node, key, ""); };
  // For kinds with no data beyond amount and text; the base class itself serves as their item.
  const auto plain = [&](std::string detailName) {
    auto item = New<IReward>(amount);
    item->DetailName = std::move(detailName);
    return item;
  };
  switch (type) {
    case RewardType::VC:
      return plain(Times("星のかけら", amount));
    case RewardType::GOLD:
      return plain(GroupedText(amount) + "ゴールド");
    case RewardType::REVERSE_COIN:
      return plain(Times("逆転コイン", amount));
    case RewardType::CUP_POINT:
      return plain("カップ戦" + NumberText(amount) + "pt");
    case RewardType::BATTLE_COIN:
      return plain(Times("バトルコイン", amount));
    case RewardType::SKIN_COIN:
      return plain(Times("スキンポイント", amount));
    case RewardType::MAX_BOX_SLOT:
      // One unit stands for five places: an amount of 2 shows +10, while Amount itself stays 2.
      return plain("駒の最大保有数+" + NumberText(amount * 5) + "個");
    case RewardType::ROYAL_MEDAL_1:
      return plain(Times("ロイヤルメダル★", amount));
    case RewardType::ROYAL_MEDAL_2:
      return plain(Times("ロイヤルメダル★★", amount));
    case RewardType::ROYAL_MEDAL_3:
      return plain(Times("ロイヤルメダル★★★", amount));
    case RewardType::DECK:
      return plain("ラニ混合デッキ");
    case RewardType::CARD: {
      auto item = New<CardReward>(amount);
      item->Card = reader.Cards.CreateMetaCard(node);
      item->DetailName = Times(item->Card->Name_JP, amount);
      return item;
    }
    case RewardType::EVOITEM: {
      auto item = New<EvolutionItemReward>(amount);
      // The item comes from no list, so its order is simply 0.
      item->EvoItem = std::make_shared<EvoItemModel>(node, 0, reader.Now);
      // The item's name is already built from its amount, so Times is not applied again.
      item->DetailName = item->EvoItem->Name;
      return item;
    }
    case RewardType::GACHA_TICKET: {
      auto item = New<GachaTicketReward>(amount);
      item->GachaTicketId = text("gacha_ticket_id");
      item->GachaTicketDesign = text("gacha_ticket_design");
      item->GachaTicketName = text("gacha_ticket_name");
      // A ticket without a name gets a general one in the text, while GachaTicketName stays empty.
      // Event coins below do the same.
      item->DetailName = Times(item->GachaTicketName.empty() ? "ガチャチケット" : item->GachaTicketName, amount);
      return item;
    }
    case RewardType::OTHER: {
      auto item = New<OtherReward>(amount);
      item->Name = text("name");
      item->Id = text("id");
      // Drops the last colon and what follows it: "a:b:7" becomes "a:b". Without a colon rfind
      // returns npos and the id stays whole.
      item->Id = item->Id.substr(0, item->Id.rfind(':'));
      item->DetailName = Times(item->Name, amount);
      return item;
    }
    case RewardType::EVENT_COIN: {
      auto item = New<EventCoinReward>(amount);
      item->EventCoinId = text("event_coin_id");
      item->CoinName = text("coin_name");
      item->DetailName = Times(item->CoinName.empty() ? "イベントコイン" : item->CoinName, amount);
      return item;
    }
    case RewardType::PACK: {
      auto item = New<GachaPackReward>(amount);
      item->PackAsset = text("pack_asset");
      item->PackDescUrl = text("pack_desc_url");
      item->DetailName = "パック";
      return item;
    }
    case RewardType::TAG: {
      auto item = New<TagReward>(amount);
      item->Tag.emplace(node);
      item->DetailName = Times(item->Tag->Name, amount);
      return item;
    }
    case RewardType::DECISIVE: {
      auto item = New<DecisiveReward>(amount);
      item->AreaId = text("area_id");
      item->AreaName = text("area_name");
      item->DetailName = item->AreaName + "解放";
      return item;
    }
    case RewardType::PROFILE_CARD_BOX: {
      auto item = New<ProfileCardBoxReward>(amount);
      item->BoxId = text("box_id");
      item->BoxDesign = text("box_design");
      item->DescURL = text("desc_url");
      // The box's name goes into the text only; the item has no separate copy of it.
      item->DetailName = Times(text("box_name"), amount);
      return item;
    }
    default:
      return nullptr;
  }
}

}  // namespace

bool CommonDefinition::DetailPageExists(RewardType type) {
  return type == RewardType::CARD || type == RewardType::PACK || type == RewardType::TAG ||
         type == RewardType::PROFILE_CARD_BOX;
}

// The class match type is put in upper case before the lookup, so the case in which it was sent
// does not matter. Names that are unknown or missing become Undifined instead of failing.
ImmutableRewardModel::ImmutableRewardModel(const JsonNode& node, const RewardReader& reader)
    : Type(AppModel::ParseEnum(node, "reward_type", RewardType::UNKNOWN)),
      NeedWinCount(AppModel::ParseJSONValue(node, "need_win_cnt", 0)),
      NeedPoint(AppModel::ParseJSONValue(node, "need_point", 0)),
      RepeatPoint(AppModel::ParseJSONValue(node, "repeat_point", 0)),
      Text(AppModel::ParseJSONValue(node, "text", "")),
      ClassMatchRewardType(EnumNamed<game::ClassMatchRewardType>(ToUpper(node["class_match_reward_type"].Value()))
                               .value_or(game::ClassMatchRewardType::Undifined)) {
  // Needs Type, which the initializers have already set. Item stays null when the type has no case
  // in ReadItem.
  Item = ReadItem(node, Type, reader);
}

// Items are compared by amount and detail text, not by pointer, so rewards read from separate
// answers can be equal. Two missing items match, one missing item does not. Two cards with the
// same shown name and amount count as equal even if their ids differ.
bool ImmutableRewardModel::operator==(const ImmutableRewardModel& other) const {
  const bool sameItem = Item && other.Item
                            ? Item->Amount == other.Item->Amount && Item->DetailName == other.Item->DetailName
                            : !Item && !other.Item;
  return sameItem && Type == other.Type && NeedWinCount == other.NeedWinCount && NeedPoint == other.NeedPoint &&
         RepeatPoint == other.RepeatPoint && Text == other.Text && ClassMatchRewardType == other.ClassMatchRewardType;
}

// Lists have an object for each copy: no number from outside may ask for a billion.
constexpr int MOST_COPIES = 99999;

// The number comes from count or, where that is absent, from count_after. A count of 150000 is cut
// to 99999.
CardBankCardModel::CardBankCardModel(const JsonNode& node)
    : CardId(AppModel::ParseJSONValue(node, "card_id", "")),
      Count(std::min(AppModel::ParseJSONValue(node, node.Has("count") ? "count" : "count_after", 0), MOST_COPIES)),
      BeforeCount(AppModel::ParseJSONValue(node, "count_before", 0)) {}

ImmutableDistRewardsModel::ImmutableDistRewardsModel(const JsonNode& node, const RewardReader& reader) {
  // Leaves the pair empty if the answer does not have it, which is different from a pair whose two
  // values are equal.
  const auto change = [&](const char* prefix) {
    return ImmutableBeforeAfterModel<std::int64_t>::ReadIfSent(node, prefix);
  };
  for (const JsonNode& item : node["card"].Items()) {
    if (item.Has("card_id")) Cards.push_back(reader.Cards.CreateMetaCard(item));  // a draw also wins other things
  }
  for (const JsonNode& item : node["evoitem"].Items())
    EvoItems.push_back(std::make_shared<EvoItemModel>(item, 0, reader.Now));
  Gold = change("gold");
  ReverseCoin = change("reverse_coin");
  for (const JsonNode& item : node["event_coin"].Items()) {
    const auto coins = ImmutableBeforeAfterModel<std::int64_t>::Read(item, "event_coin");
    const std::string id = AppModel::ParseJSONValue(item, "event_coin_id", "");
    // Coins that did not change, or that have no id, leave no entry.
    if (coins.Before == coins.After || id.empty()) continue;
    // An id keeps the place of its first entry but takes the values of its last: 0 to 5 followed
    // by 5 to 8 leaves 5 to 8, not 0 to 8. A later entry without a change was skipped above and so
    // overwrites nothing.
    const auto known = std::ranges::find(EventCoin, id, [](const auto& entry) { return entry.first; });
    if (known == EventCoin.end())
      EventCoin.emplace_back(id, coins);
    else
      known->second = coins;
  }
  VC = change("vc");
  CupPoint = change("cup_point");
  BattleCoin = change("battle_coin");
  CurrentNormalCard = change("curr_normal_card");
  CurrentReinforceCard = change("curr_reinforce_card");
  MaxBoxSlot = change("max_box_slot");
  GachaTickets.assign(node["gacha_ticket"].Items().begin(), node["gacha_ticket"].Items().end());
  for (const JsonNode& item : node["tag"].Items()) Tags.emplace_back(item);
  RoyalMedal1 = change("royal_medal_1");
  RoyalMedal2 = change("royal_medal_2");
  RoyalMedal3 = change("royal_medal_3");
  SkinCoin = change("skin_coin");
  ProfileCardBoxCount = change("profile_card_box_count");
  // Only the fact that boxes came is kept, not which ones.
  ProfileCardBoxExists = !node["profile_card_box"].Items().empty();
  for (const JsonNode& item : node["card_bank"].Items()) CardBankCards.emplace_back(item);
}

// A pair counts as content as soon as it was sent, even with equal values. Event coins differ,
// because unchanged ones were dropped while reading. The loop takes pointers so that the pairs are
// not copied into the list.
bool ImmutableDistRewardsModel::IsEmpty() const {
  for (const Change* change : {&Gold, &ReverseCoin, &BattleCoin, &CurrentNormalCard, &CurrentReinforceCard, &VC,
                               &CupPoint, &RoyalMedal1, &RoyalMedal2, &RoyalMedal3, &SkinCoin, &ProfileCardBoxCount}) {
    if (*change) return false;
  }
  return Cards.empty() && EvoItems.empty() && EventCoin.empty() && Tags.empty() && GachaTickets.empty() &&
         CardBankCards.empty() && !ProfileCardBoxExists;
}

}  // namespace game
