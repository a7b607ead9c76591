// Icons that many screens share: each call makes a new clip of the common artwork; null while that is not loaded.
#pragma once

#include <memory>

#include "engine/display/movie_clip.h"
#include "game/base/names.h"
#include "game/definitions/rewards/title_ids.h"

namespace game {

// Defined here in full because callers name its values. The enums below are only declared, which
// works as a scoped enum has int beneath it unless told otherwise; whoever names one of their
// values must include its definition.
enum class ClassMatchIconSize { S, M, L };
enum class CpRankingType;
enum class DeckType;
enum class EvolutionItemType;
enum class EvolutionType;
enum class IconType;
enum class ShopType;
enum class Tribe;
class AbstractShopItemModel;
struct ImmutableRewardModel;

enum class GloryModeRankIconSize { S, M };
enum class RarityStarStyle { PLAIN, EMBOSS };

namespace IconFactory {

// A function without a width or size parameter leaves the clip at the scale of its artwork.
std::shared_ptr<MovieClip> Lock();
std::shared_ptr<MovieClip> Star(RarityStarStyle style);
std::shared_ptr<MovieClip> CupTitleId(game::CupTitleId id);
std::shared_ptr<MovieClip> EventTitle(float width);
std::shared_ptr<MovieClip> SkarvelTitle();
std::shared_ptr<MovieClip> RoyalBattleGrade();
// Comes back stopped with no class chosen, as do SkarvelTitle and RoyalBattleGrade; the caller
// sets the frame.
std::shared_ptr<MovieClip> SeasonClassIcon(ClassMatchIconSize size);

std::shared_ptr<MovieClip> Official();
std::shared_ptr<MovieClip> Frined();
std::shared_ptr<MovieClip> Gold();
std::shared_ptr<MovieClip> StarPiece();
std::shared_ptr<MovieClip> ReverseCoin_Square();
std::shared_ptr<MovieClip> BattleCoin_Square();
std::shared_ptr<MovieClip> CupPoint_Square();
std::shared_ptr<MovieClip> EventCoin_Square();
std::shared_ptr<MovieClip> GachaTicket_Square();
std::shared_ptr<MovieClip> Decisive();
std::shared_ptr<MovieClip> BattleCoin_Circle();
std::shared_ptr<MovieClip> SkinCoin_Square();
std::shared_ptr<MovieClip> CreateWinTotal();
std::shared_ptr<MovieClip> Ambassador();
std::shared_ptr<MovieClip> CreateSkarvelPoint();
std::shared_ptr<MovieClip> UpdateBadge(float width);
std::shared_ptr<MovieClip> CupPoint_Circle(float width);
std::shared_ptr<MovieClip> ReverseCoin_S(float width);
std::shared_ptr<MovieClip> SkinCoin(float width);
std::shared_ptr<MovieClip> Gold_S(float width);
std::shared_ptr<MovieClip> PlayerTag(float width);
std::shared_ptr<MovieClip> CreateDeckMaster(float width);
std::shared_ptr<MovieClip> TagStyle(float width);
std::shared_ptr<MovieClip> Tribe(game::Tribe tribe, float size);
std::shared_ptr<MovieClip> EvoItem(EvolutionItemType type, float size);
std::shared_ptr<MovieClip> IconTypes(IconType type);
// The size is the width here, and the height follows, while for Tribe and EvoItem it is both.
std::shared_ptr<MovieClip> RoyalMedal_Circle(ShopType shopType, float size);
std::shared_ptr<MovieClip> GloryModeRankIcon(GloryModeRankIconSize size);
// An empty clip, not null, for every type except CP_GW.
std::shared_ptr<MovieClip> CreateCpRanking(CpRankingType type);
// The type is used directly as the frame number, with no shift and no check of its range.
std::shared_ptr<MovieClip> CardType(int type);
std::shared_ptr<MovieClip> CreateDeckType(DeckType type, float size);
// Always a new clip, since its parts are put together here; the offset moves the content, not the
// clip.
std::shared_ptr<MovieClip> EventCoin(const std::string& eventCoinId, float size, Vector2 offset);
// Unlisted types give an empty clip. A null can still come from a listed one whose artwork is not
// loaded.
std::shared_ptr<MovieClip> Reward(const ImmutableRewardModel& reward);
std::shared_ptr<MovieClip> ShopNameIcon(const AbstractShopItemModel& item);  // null for a kind without one
// One small icon for each of the types, around its origin.
std::shared_ptr<MovieClip> CreateEvolutionTypeIcon(EvolutionType types, float preferredWidth);
// Changes a clip made by CardType in place, so a cell can be reused without building a new icon.
void UpdateCardType(MovieClip& clip, int type);

// For those who make icons. Each passes a null on.
std::shared_ptr<MovieClip> Sized(std::shared_ptr<MovieClip> clip, float size);
std::shared_ptr<MovieClip> OfWidth(std::shared_ptr<MovieClip> clip, float width);  // the height follows
// Takes a plain number or an enum, whose value then is the frame: value 3 shows frame 3. Values
// that count from 0 must be shifted by the caller. The body stands in the header because other
// files use it with frame types of their own.
template <class Frame>
std::shared_ptr<MovieClip> AtFrame(std::shared_ptr<MovieClip> clip, Frame frame) {
  if (clip) clip->gotoAndStop(static_cast<int>(frame));
  return clip;
}

}  // namespace IconFactory
}  // namespace game
