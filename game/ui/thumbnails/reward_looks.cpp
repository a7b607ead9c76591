/*
 * Decides how a kind of reward looks: its scale, its offset, the style of its amount and the name
 * of its picture. The functions that take a type or a reward go through one table and throw for a
 * type that has no row in it. RewardPicture prefers the table's icon and otherwise asks the
 * reward's item. The results are plain values and names; loading is left to the caller.
 */
#include "game/ui/thumbnails/reward_looks.h"

namespace game {
namespace {

struct RewardLook {
  RewardType type;
  float scale, offsetY;
  bool useCross;
  // Null sends RewardPicture on to the reward's item.
  const char* icon = nullptr;  // where all of the type look the same
};

using enum RewardType;
// A new reward type needs a row here, or LookOf throws once it is asked about that type. CARD and
// SKIN_CHARA have equal values, as both show the picture of a card.
constexpr RewardLook LOOKS[] = {
    {UNKNOWN, 1, 0, true},
    {VC, 1, 35, true, "star"},
    {GOLD, 1, 35, false, "gold"},
    {CARD, 1.12f, 10, true},
    {EVOITEM, 1, 35, true},
    {EXP, 1, 35, true},
    {REVERSE_COIN, 1, 35, false, "reverse_coin"},
    {CUP_POINT, 1, 35, false, "cuppoint"},
    {BATTLE_COIN, 1, 35, true, "battle_coin"},
    {GACHA_TICKET, 1, 35, true},
    {OTHER, 1, 35, true},
    {EVENT_COIN, 1, 35, false},
    {MAX_BOX_SLOT, 1, 35, true, "max_box_slot"},
    {PACK, 0.85f, 0, true},
    {TAG, 1, 0, true},
    {DECISIVE, 1, 0, true, "kessen"},
    {ROYAL_MEDAL_1, 1, 25, true, "royal_medal_1"},
    {ROYAL_MEDAL_2, 1, 25, true, "royal_medal_2"},
    {ROYAL_MEDAL_3, 1, 25, true, "royal_medal_3"},
    {SKIN_COIN, 1.2f, 35, false},
    {PROFILE_CARD_BOX, 1, 35, true},
    {SKIN_ITEM, 1, 35, false},
    {SKIN_CHARA, 1.12f, 10, true},
    {DECK, 1, 0, true, "deck_icon"},
};

// The reference points into the constant table and so stays valid.
const RewardLook& LookOf(RewardType type) {
  for (const RewardLook& look : LOOKS)
    if (look.type == type) return look;
  throw std::out_of_range("rewardType");
}

std::optional<AssetName> PiecePicture(const std::string& assetId) {
  // Without an id there is no picture, rather than a name built from nothing.
  if (assetId.empty()) return std::nullopt;
  return AssetNameTable::Card(assetId);
}

// "BUNDLE/ASSET" becomes the address of its small picture.
AssetName SkinThumbnail(const std::string& asset) {
  // "skin/a/b" gives the bundle "skin/a/b_thumb" and the asset "b_thumb". Without a slash rfind
  // returns npos, which plus 1 wraps to 0, so the whole string is used for both.
  return {asset + "_thumb", asset.substr(asset.rfind('/') + 1) + "_thumb"};
}

}  // namespace

float ThumbnailRect::Scale(RewardType rewardType) {
  return LookOf(rewardType).scale;
}

Vector2 ThumbnailRect::Offset(RewardType rewardType) {
  return {0, LookOf(rewardType).offsetY};
}

bool ThumbnailAmountCross::UseCross(RewardType rewardType) {
  return LookOf(rewardType).useCross;
}

AssetName ThumbnailIcon(std::string assetName) {
  return {"sprite/thumbnail_icon", std::move(assetName)};
}

// The table comes first, so types with an icon need no item, and a type without a row throws here.
// After that the class of the item decides.
std::optional<AssetName> RewardPicture(const ImmutableRewardModel& reward) {
  if (const char* icon = LookOf(reward.Type).icon) return ThumbnailIcon(icon);
  if (reward.Type == SKIN_COIN) return AssetNameTable::CoinIcon("skin_coin");
  // A card reward whose Card is null passes this test by and ends without a picture.
  if (const auto* item = reward.ToItem<CardReward>(); item && item->Card) return PiecePicture(item->Card->AssetId);
  if (const auto* item = reward.ToItem<EvolutionItemReward>(); item && item->EvoItem)
    return AssetName{"evitem/evitem", item->EvoItem->Id};
  if (const auto* item = reward.ToItem<GachaTicketReward>())
    return AssetNameTable::GachaTicket(item->GachaTicketDesign);
  if (const auto* item = reward.ToItem<OtherReward>()) return ThumbnailIcon(item->Id);
  if (const auto* item = reward.ToItem<EventCoinReward>()) return AssetNameTable::EventCoinIcon(item->EventCoinId, "l");
  if (const auto* item = reward.ToItem<GachaPackReward>()) return ThumbnailIcon(item->PackAsset);
  if (const auto* item = reward.ToItem<ProfileCardBoxReward>()) return AssetNameTable::ProfileCardBox(item->BoxDesign);
  if (const auto* item = reward.ToItem<SkinItemReward>()) return SkinThumbnail(item->Asset);
  if (const auto* item = reward.ToItem<SkinCharaReward>()) return PiecePicture(item->CardId);
  // Reached by rewards without an item and by kinds that have no branch above, such as tags.
  return std::nullopt;
}

}  // namespace game
