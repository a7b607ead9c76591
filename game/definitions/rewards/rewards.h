// Rewards: what tables promise, and what a server call has just given.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "game/definitions/cards/meta_card.h"
#include "game/definitions/rewards/evo_item.h"
#include "game/definitions/rewards/tag.h"

namespace game {

class CardGeneratorFacade;

NAMED_ENUM(RewardType, UNKNOWN, VC, GOLD, CARD, EVOITEM, EXP, REVERSE_COIN, CUP_POINT, BATTLE_COIN, GACHA_TICKET, OTHER,
           EVENT_COIN, MAX_BOX_SLOT, PACK, TAG, DECISIVE, ROYAL_MEDAL_1, ROYAL_MEDAL_2, ROYAL_MEDAL_3, SKIN_COIN,
           PROFILE_CARD_BOX, SKIN_ITEM, SKIN_CHARA, DECK);

NAMED_ENUM(ClassMatchRewardType, Undifined = 0, CLASSUP = 1, MASTER = 2, STOCK = 3);

namespace CommonDefinition {
bool DetailPageExists(RewardType type);  // whether a tap on the reward opens a page about it
}

// What the records below need besides the server's answer.
struct RewardReader {
  const CardGeneratorFacade& Cards;
  double Now;  // the server's time
};

// What is given. Kinds with more to tell derive from it.
struct IReward {
  std::int64_t Amount = 1;
  std::string DetailName;  // what is given and how much, as players read it

  virtual ~IReward() = default;
};

struct CardReward : IReward {
  std::shared_ptr<MetaCardModel> Card;
};
struct EvolutionItemReward : IReward {
  std::shared_ptr<EvoItemModel> EvoItem;
};
struct GachaTicketReward : IReward {
  std::string GachaTicketId;
  std::string GachaTicketDesign;
  std::string GachaTicketName;
};
struct OtherReward : IReward {
  std::string Name;
  std::string Id;
};
struct EventCoinReward : IReward {
  std::string EventCoinId;
  std::string CoinName;
};
struct GachaPackReward : IReward {
  std::string PackAsset;
  std::string PackDescUrl;
};
struct TagReward : IReward {
  std::optional<TagModel> Tag;
};
struct DecisiveReward : IReward {
  std::string AreaId;
  std::string AreaName;
};
struct ProfileCardBoxReward : IReward {
  std::string BoxId;
  std::string BoxDesign;
  std::string DescURL;
};
// Skins of profile cards, from a box: the profile makes these itself.
struct SkinItemReward : IReward {
  int Rarity = 0;
  std::string Asset;
};
struct SkinCharaReward : IReward {
  std::string CardId;
  int Rarity = 0;
};

// One entry of a table of rewards: what is given, and for what.
struct ImmutableRewardModel {
  std::shared_ptr<const IReward> Item;  // null for a type that is none of the kinds
  RewardType Type = RewardType::UNKNOWN;
  int NeedWinCount = 0;
  std::int64_t NeedPoint = 0;
  std::int64_t RepeatPoint = 0;
  std::string Text;
  game::ClassMatchRewardType ClassMatchRewardType = game::ClassMatchRewardType::Undifined;

  ImmutableRewardModel(const JsonNode& node, const RewardReader& reader);
  ImmutableRewardModel(std::shared_ptr<const IReward> item, RewardType type) : Item(std::move(item)), Type(type) {}

  template <class T>
  const T* ToItem() const {
    return dynamic_cast<const T*>(Item.get());
  }

  bool operator==(const ImmutableRewardModel& other) const;  // items by amount and text
};

struct CardBankCardModel {
  std::string CardId;
  int Count = 0;
  int BeforeCount = 0;

  explicit CardBankCardModel(const JsonNode& node);
};

// What one call gave: the changed amounts, and what was received. An amount is absent when it did not change.
struct ImmutableDistRewardsModel {
  using Change = std::optional<ImmutableBeforeAfterModel<std::int64_t>>;

  std::vector<std::shared_ptr<MetaCardModel>> Cards;
  std::vector<std::shared_ptr<EvoItemModel>> EvoItems;
  Change Gold;
  Change ReverseCoin;
  std::vector<std::pair<std::string, ImmutableBeforeAfterModel<std::int64_t>>> EventCoin;  // by coin id
  Change VC;
  Change CupPoint;
  Change BattleCoin;
  Change CurrentNormalCard;
  Change CurrentReinforceCard;
  Change MaxBoxSlot;
  std::vector<JsonNode> GachaTickets;  // each as GachaTicketModel reads it
  std::vector<TagModel> Tags;
  Change RoyalMedal1;
  Change RoyalMedal2;
  Change RoyalMedal3;
  Change SkinCoin;
  Change ProfileCardBoxCount;
  bool ProfileCardBoxExists = false;
  std::vector<CardBankCardModel> CardBankCards;

  ImmutableDistRewardsModel(const JsonNode& node, const RewardReader& reader);

  bool IsEmpty() const;  // more room for cards alone does not count
};

}  // namespace game
