// What a draw has given. The server has decided it and taken the price; screens only show it.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "game/definitions/decks/deck_reasons.h"
#include "game/models/gacha/gacha_bingo.h"
#include "game/models/gacha/gacha_list.h"

namespace game {

// One prize: a card, or a thing that a page tells about.
struct GachaResultItemModel {
  enum class Type { CARD, BOX, TIPS };

  Type ItemType;
  MetaCard Card;  // null for other things
  bool IsFirstGet = false;
  std::string BagId, Title, URL, CardToken;
  bool IsGiftBox = false;                 // the card box was full
  game::CardDisableReason DisableReason;  // also that it has been sold since

  explicit GachaResultItemModel(const JsonNode& node);

  game::RarityType RarityType() const { return Card ? Card->RarityType() : game::RarityType::S; }
};

struct GachaBagUpResultModel {
  ImmutableBeforeAfterModel<float> Up;
  int UpType;
  bool IsMax;

  explicit GachaBagUpResultModel(const JsonNode& node);
};

// What may lie among the stones that pour into the machine, by the set that holds it.
class ImmutableGachaMixingItemModel {
 public:
  using Weights = std::vector<std::pair<std::string, float>>;

  explicit ImmutableGachaMixingItemModel(const JsonNode& node);

  std::string GetRandomItem(const std::string& set) const;  // empty: none
  bool Exists(const std::string& set) const { return sets_.contains(set); }
  static std::string GetRandomKey(const Weights& weights, float share);  // share: from 0 to 1

 private:
  std::map<std::string, Weights> sets_;
};

struct ImmutableGachaResultModel {
  static constexpr int MAX_COUNT = 11;

  game::Gacha Gacha;
  std::vector<std::shared_ptr<GachaResultItemModel>> Items;
  ImmutableDistRewardsModel DistRewards;
  RarityType BestRartiyType = RarityType::UNKNOWN;
  ImmutableGachaMixingItemModel MixingItems;
  std::optional<ImmutableGachaBingoModel> Bingo;
  std::vector<ResultMessageModel> ResultMessages;
  std::string CardToken, TutorialStatus;  // an empty status: unchanged
  int CpChoiceRemainTimes = -1;
  std::string DeckImage;
  bool OneMoreTime = false;
  int NextSConfirmType = 0;
  std::string GachaListHash = "updatedHash";  // which no list has
  int ExecTimes = -1;
  std::optional<GachaBagUpResultModel> BagUpResult;
  std::optional<std::vector<UIBannerModel>> NextBanners;
  int RemainCount = 0;  // draws that are left after a small game

  ImmutableGachaResultModel(game::Gacha gacha, const JsonNode& node, const GachaReader& reader);

  int Count() const { return static_cast<int>(Items.size()); }
  void UpdateGacha() const;  // tells the gacha what has changed for the next draw
};

}  // namespace game
