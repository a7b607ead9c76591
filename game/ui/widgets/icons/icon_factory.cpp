/*
 * Builds the small icons that screens share. Create takes a symbol out of a loaded artwork, and
 * the result is passed through AtFrame, Sized, OfWidth or Stopped, which hand a null on, so the
 * builders can be chained without checks. Reward and ShopNameIcon look at an item and pick one of
 * those builders. EventCoin and CreateEvolutionTypeIcon instead put several children into a new
 * clip of their own.
 */
#include "game/ui/widgets/icons/icon_factory.h"

#include "game/base/view/layout_utils.h"
#include "game/definitions/cards/meta_card.h"
#include "game/definitions/decks/deck_kinds.h"
#include "game/definitions/rewards/rewards.h"
#include "game/models/shop/shop_items.h"
#include "game/services/assets/linkage_swf.h"
#include "game/services/server/request_values.h"
#include "game/ui/widgets/views/bundle_picture.h"

namespace game::IconFactory {
namespace {

// Symbols come from the common icon artwork unless another entry is named; the card type icon and
// the season and glory plates have artworks of their own.
std::shared_ptr<MovieClip> Create(std::string_view symbol, const LinkageSWF::Entry& artwork = LinkageSWF::COMMON_ICON) {
  return LinkageSWF::CreateMovieClip(artwork, symbol);
}

// For clips that are returned without a frame chosen: they stand still until the caller picks one.
std::shared_ptr<MovieClip> Stopped(std::shared_ptr<MovieClip> clip) {
  if (clip) clip->StopAll();
  return clip;
}

}  // namespace

std::shared_ptr<MovieClip> Lock() {
  return Create("Icon_Lock");
}

// Every style except EMBOSS gets the plain star.
std::shared_ptr<MovieClip> Star(RarityStarStyle style) {
  return Create(style == RarityStarStyle::EMBOSS ? "Icon_Star_2" : "Icon_Star_1");
}

// The number of the id is used as the frame, so the ids and the frames of the artwork must keep
// the same order.
std::shared_ptr<MovieClip> CupTitleId(game::CupTitleId id) {
  return AtFrame(Create("CupTitleId"), id);
}

std::shared_ptr<MovieClip> EventTitle(float width) {
  return OfWidth(Create("Icon_EventTitle"), width);
}

std::shared_ptr<MovieClip> SkarvelTitle() {
  return Stopped(Create("Icon_SkarvelTitle"));
}

std::shared_ptr<MovieClip> RoyalBattleGrade() {
  return Stopped(Create("Icon_RoyalBattleGrade"));
}

// Each size is drawn from a different artwork, so asking for S needs only the S plates to be
// loaded.
std::shared_ptr<MovieClip> SeasonClassIcon(ClassMatchIconSize size) {
  switch (size) {
    case ClassMatchIconSize::S:
      return Stopped(Create("SeasonPlate_S", LinkageSWF::COMMON_SEASONMATCH_PLATE_S));
    case ClassMatchIconSize::M:
      return Stopped(Create("SeasonPlate_M", LinkageSWF::COMMON_SEASONMATCH_PLATE_M));
    case ClassMatchIconSize::L:
      return Stopped(Create("SeasonPlate_L", LinkageSWF::COMMON_SEASONMATCH_PLATE_L));
  }
  // Reached only by a value outside the three sizes. The caller then gets an empty clip, which it
  // can still add to a screen, and not a null.
  return std::make_shared<MovieClip>();
}

std::shared_ptr<MovieClip> Official() {
  return Create("Icon_Official");
}

std::shared_ptr<MovieClip> Frined() {
  return Create("Icon_Friend");
}

std::shared_ptr<MovieClip> Gold() {
  return Create("Icon_Gold");
}

std::shared_ptr<MovieClip> StarPiece() {
  return Create("Icon_StarPiece");
}

std::shared_ptr<MovieClip> ReverseCoin_Square() {
  return Create("ReverseCoin_Square");
}

std::shared_ptr<MovieClip> BattleCoin_Square() {
  return Create("BattleCoin_Square");
}

std::shared_ptr<MovieClip> CupPoint_Square() {
  return Create("CupPoint_Square");
}

std::shared_ptr<MovieClip> EventCoin_Square() {
  return Create("EventCoin_Square");
}

std::shared_ptr<MovieClip> GachaTicket_Square() {
  return Create("GachaTicket_Square");
}

std::shared_ptr<MovieClip> Decisive() {
  return Create("Icon_Decisive");
}

std::shared_ptr<MovieClip> BattleCoin_Circle() {
  return Create("BattleCoin_Circle");
}

std::shared_ptr<MovieClip> SkinCoin_Square() {
  return Create("SkinCoin_Square");
}

std::shared_ptr<MovieClip> CreateWinTotal() {
  return Create("Icon_WinTotal");
}

std::shared_ptr<MovieClip> Ambassador() {
  return Create("Icon_Ambassador");
}

std::shared_ptr<MovieClip> CreateSkarvelPoint() {
  return Create("Icon_Skarvel_Point");
}

std::shared_ptr<MovieClip> UpdateBadge(float width) {
  return OfWidth(Create("Icon_Update"), width);
}

std::shared_ptr<MovieClip> CupPoint_Circle(float width) {
  return OfWidth(Create("CupPoint_Circle"), width);
}

std::shared_ptr<MovieClip> ReverseCoin_S(float width) {
  return OfWidth(Create("ReverseCoin_S"), width);
}

std::shared_ptr<MovieClip> SkinCoin(float width) {
  return OfWidth(Create("SkinCoin"), width);
}

std::shared_ptr<MovieClip> Gold_S(float width) {
  return OfWidth(Create("Gold_S"), width);
}

std::shared_ptr<MovieClip> PlayerTag(float width) {
  return OfWidth(Create("Icon_PlayerTag"), width);
}

std::shared_ptr<MovieClip> CreateDeckMaster(float width) {
  return OfWidth(Create("icon_Master"), width);
}

std::shared_ptr<MovieClip> TagStyle(float width) {
  return OfWidth(Create("Icon_TagStyle"), width);
}

// The same size is used for width and height, so the icon fills a square.
std::shared_ptr<MovieClip> Tribe(game::Tribe tribe, float size) {
  return Sized(AtFrame(Create("Icon_Tribe"), tribe), size);
}

std::shared_ptr<MovieClip> EvoItem(EvolutionItemType type, float size) {
  return Sized(AtFrame(Create("Icon_EvoItem"), type), size);
}

std::shared_ptr<MovieClip> IconTypes(IconType type) {
  return AtFrame(Create("IconTypes"), type);
}

// Frame 1 belongs to the shop type with value 5, frame 2 to value 6 and so on. Renumbering
// ShopType would shift the medals without any error from the compiler.
std::shared_ptr<MovieClip> RoyalMedal_Circle(ShopType shopType, float size) {
  return OfWidth(AtFrame(Create("RoyalMedal_Circle"), static_cast<int>(shopType) - 4), size);
}

std::shared_ptr<MovieClip> GloryModeRankIcon(GloryModeRankIconSize size) {
  return size == GloryModeRankIconSize::M ? Create("GloryPlate_M", LinkageSWF::COMMON_SEASONMATCH_PLATE_M)
                                          : Create("GloryPlate_S", LinkageSWF::COMMON_SEASONMATCH_PLATE_S);
}

// Only CP_GW has a picture; other types give an empty clip that can be placed but shows nothing.
std::shared_ptr<MovieClip> CreateCpRanking(CpRankingType type) {
  return type == CpRankingType::CP_GW ? Create("Icon_GWPoint") : std::make_shared<MovieClip>();
}

std::shared_ptr<MovieClip> CardType(int type) {
  auto clip = Create("Icon_CardType", LinkageSWF::COMMON_CARDTYPE);
  // UpdateCardType takes a reference, so a null clip must be caught here, unlike in the helpers
  // that pass it on.
  if (clip) UpdateCardType(*clip, type);
  return clip;
}

std::shared_ptr<MovieClip> CreateDeckType(DeckType type, float size) {
  // The deck types from COMBINATION to BEATDOWN use the tribe pictures, with their own value as
  // the frame. This holds only while the values in that range match the frames of Icon_Tribe.
  if (type >= DeckType::COMBINATION && type <= DeckType::BEATDOWN)
    return Sized(AtFrame(Create("Icon_Tribe"), type), size);
  return Sized(Create(type == DeckType::DECK ? "Deck_Mix" : "Deck_Normal"), size);
}

std::shared_ptr<MovieClip> EventCoin(const std::string& eventCoinId, float size, Vector2 offset) {
  auto clip = std::make_shared<MovieClip>();
  // A fully transparent rectangle gives the clip its extent whether or not the picture is there
  // yet, so a layout can measure it at once.
  const auto room = clip->AddChild(LinkageSWF::CreateRect(size, size, {0, 0, 0, 0}));
  const auto picture = clip->AddChild(std::make_shared<BundlePicture>());
  picture->Load(AssetNameTable::EventCoinIcon(eventCoinId, "s"), {size, size});
  // Both children move by the same offset, so the picture stays over its rectangle while the
  // origin of the clip keeps its place.
  room->x = picture->x = offset.x;
  room->y = picture->y = offset.y;
  return clip;
}

// Rewards that carry a card or an evolution item are shown by the tribe or type of that content,
// the others by their reward type. Only the first two are sized, to 80; the rest keep the scale of
// the artwork.
std::shared_ptr<MovieClip> Reward(const ImmutableRewardModel& reward) {
  constexpr float SIZE = 80;
  // A card reward without its card does not stop here: it goes on to the switch and is judged by
  // its type like any other.
  if (const auto* card = reward.ToItem<CardReward>(); card && card->Card) return Tribe(card->Card->Tribe, SIZE);
  if (const auto* item = reward.ToItem<EvolutionItemReward>(); item && item->EvoItem)
    return EvoItem(item->EvoItem->Type, SIZE);
  switch (reward.Type) {
    case RewardType::VC:
      return StarPiece();
    case RewardType::GOLD:
      return Gold();
    case RewardType::REVERSE_COIN:
      return ReverseCoin_Square();
    case RewardType::CUP_POINT:
      return CupPoint_Square();
    case RewardType::BATTLE_COIN:
      return BattleCoin_Square();
    case RewardType::GACHA_TICKET:
      return GachaTicket_Square();
    case RewardType::EVENT_COIN:
      return EventCoin_Square();
    case RewardType::DECISIVE:
      return Decisive();
    case RewardType::SKIN_COIN:
      return SkinCoin_Square();
    // A profile card box shares the skin coin picture, here and in ShopNameIcon.
    case RewardType::PROFILE_CARD_BOX:
      return SkinCoin_Square();
    default:
      // An empty clip, so an unlisted type shows nothing, whereas ShopNameIcon answers null for a
      // kind it does not list.
      return std::make_shared<MovieClip>();
  }
}

std::shared_ptr<MovieClip> ShopNameIcon(const AbstractShopItemModel& item) {
  constexpr float SIZE = 45;
  // An item sold as a card is settled here even if its card is missing: the answer is then null,
  // and the switch below is not tried.
  if (const auto* card = dynamic_cast<const IShopItemCard*>(&item))
    return card->Card ? Tribe(card->Card->Tribe, SIZE) : nullptr;
  if (const auto* material = dynamic_cast<const EvoItemModel*>(&item)) return EvoItem(material->Type, SIZE);
  switch (item.GetItemType()) {
    case ShopItemType::GOLD:
      return Gold();
    case ShopItemType::REVERSE_COIN:
      return ReverseCoin_Square();
    case ShopItemType::BATTLE_COIN:
      return BattleCoin_Square();
    case ShopItemType::GACHA_TICKET:
      return GachaTicket_Square();
    case ShopItemType::TAG:
      return PlayerTag(SIZE);
    case ShopItemType::SKIN_COIN:
    case ShopItemType::PROFILE_CARD_BOX:
      return SkinCoin_Square();
    default:
      return nullptr;
  }
}

// Collects a clip for each set bit, places them by how many there are, and fits the group to the
// width. With bits 0 and 2 set, the swap puts Icon_Hyper first at (22, 21), then Icon_Evolution at
// (-19.5, -19.5), which is added last and so lies on top.
std::shared_ptr<MovieClip> CreateEvolutionTypeIcon(EvolutionType types, float preferredWidth) {
  constexpr std::string_view SYMBOLS[] = {"Icon_Evolution", "Icon_Combat", "Icon_Hyper"};  // by the bits of the types
  // The row is the number of icons less one, the column the place in the list after the swap. The
  // row for a single icon is all zeros, which leaves it at the origin.
  constexpr Vector2 PLACES[3][3] = {{}, {{22, 21}, {-19.5f, -19.5f}}, {{36, 22}, {0, -22}, {-36, 22}}};
  std::vector<std::shared_ptr<MovieClip>> icons;
  for (std::size_t bit = 0; bit < std::size(SYMBOLS); ++bit) {
    if ((static_cast<unsigned>(types) >> bit & 1) == 0) continue;
    // A symbol that gives no clip is left out, so the rows of PLACES go by the icons really made
    // and not by the bits set.
    if (auto icon = LinkageSWF::CreateMovieClip(LinkageSWF::COMMON_ICON, SYMBOLS[bit]))
      icons.push_back(std::move(icon));
  }
  if (icons.size() > 1) std::swap(icons[0], icons[1]);  // the first one lies on the second
  const auto group = std::make_shared<MovieClip>();
  for (std::size_t i = 0; i < icons.size(); ++i) {
    icons[i]->x = PLACES[icons.size() - 1][i].x;
    icons[i]->y = PLACES[icons.size() - 1][i].y;
    group->AddChild(icons[i]);
  }
  // An empty group has no width to fit and is returned as it is. Three icons lie wider apart, so
  // they get a fifth more room: a preferred width of 50 becomes 60.
  return icons.empty() ? group : OfWidth(group, preferredWidth * (icons.size() == 3 ? 1.2f : 1));
}

// Also serves to switch a clip that is already on screen to another type. Everything is halted
// first, then picture and name go to the same frame, so they agree; a part the clip lacks is
// skipped by AtFrame.
void UpdateCardType(MovieClip& clip, int type) {
  clip.StopAll();
  for (const char* part : {"icon_mc", "name_jp_mc"}) AtFrame(clip.FindMovieClip(part), type);
}

std::shared_ptr<MovieClip> Sized(std::shared_ptr<MovieClip> clip, float size) {
  // Width and height are set separately, so artwork that is not square is stretched: 40 by 20 at
  // size 80 becomes 80 by 80. OfWidth keeps the proportions.
  if (clip) clip->SetWidth(size), clip->SetHeight(size);
  return clip;
}

std::shared_ptr<MovieClip> OfWidth(std::shared_ptr<MovieClip> clip, float width) {
  if (clip) LayoutUtils::FitWidthToValue(*clip, width);
  return clip;
}

}  // namespace game::IconFactory
