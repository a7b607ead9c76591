/*
 * Builds the icons of selection menus, such as those for filters, sort orders and deck commands.
 * Almost all go through Create, which takes a symbol from the select menu artwork and makes it a
 * square of ICON_SIZE; CardTypeAt alone uses another artwork and a size from the caller. Functions
 * without a parameter stand for one fixed symbol. Those with one turn a value into a frame of a
 * shared symbol, into a symbol of its own, or, through OneOf, into a place in a list. A value
 * known to have no icon gives null.
 */
#include "game/ui/widgets/icons/select_menu_icons.h"

#include "engine/base/number_text.h"
#include "game/definitions/decks/deck_definition.h"
#include "game/services/assets/linkage_swf.h"

namespace game::SelectMenuIconFactory {

using IconFactory::AtFrame;

// Sizing happens here, before callers such as TribeAt choose a frame. A null clip passes through
// Sized and AtFrame alike, so the functions below need no checks.
std::shared_ptr<MovieClip> Create(std::string_view symbol) {
  return IconFactory::Sized(LinkageSWF::CreateMovieClip(LinkageSWF::COMMON_SELECT_MENU, symbol), ICON_SIZE);
}

// Symbol names are plain strings that must match the artwork letter for letter, odd spellings
// included; the compiler cannot notice a mismatch.
std::shared_ptr<MovieClip> Posession() {
  return Create("Icon_Posession");
}

std::shared_ptr<MovieClip> TagStyle() {
  return Create("Icon_TagStyle");
}

std::shared_ptr<MovieClip> Skill() {
  return Create("Icon_Skill");
}

std::shared_ptr<MovieClip> ComboSkill() {
  return Create("Icon_Combo");
}

std::shared_ptr<MovieClip> Fairy() {
  return Create("Icon_Fairy");
}

std::shared_ptr<MovieClip> SkillFairy() {
  return Create("Icon_SkillFairy");
}

std::shared_ptr<MovieClip> Rarity() {
  return Create("Icon_Rarity");
}

// Inside this namespace the bare name Tribe now means this function and hides the enum, which is
// why TribeAt writes game::Tribe.
std::shared_ptr<MovieClip> Tribe() {
  return Create("Icon_Tribe");
}

std::shared_ptr<MovieClip> StampHowToGet() {
  return Create("Icon_Stamp_HowToGet");
}

std::shared_ptr<MovieClip> StampInUse() {
  return Create("Icon_Stamp_InUse");
}

// This and the next five have a symbol for each rarity, while RarityAt reaches the rarities as
// frames of a single symbol.
std::shared_ptr<MovieClip> RaritySPlus() {
  return Create("Icon_Rarity_Splus");
}

std::shared_ptr<MovieClip> RarityS() {
  return Create("Icon_Rarity_S");
}

std::shared_ptr<MovieClip> RarityAPlus() {
  return Create("Icon_Rarity_Aplus");
}

std::shared_ptr<MovieClip> RarityA() {
  return Create("Icon_Rarity_A");
}

std::shared_ptr<MovieClip> RarityB() {
  return Create("Icon_Rarity_B");
}

std::shared_ptr<MovieClip> RarityC() {
  return Create("Icon_Rarity_C");
}

// The general icon for card type as a subject; CardTypeAt shows one particular type.
std::shared_ptr<MovieClip> CardType() {
  return Create("Icon_CardType");
}

std::shared_ptr<MovieClip> CardBankFilter() {
  return Create("Icon_CardBankFilter");
}

std::shared_ptr<MovieClip> CardSaleFilter() {
  return Create("Icon_CardSaleFilter");
}

// Hides the enum of the same name, as Tribe does, so DeckTypeAt has to write game::DeckType.
std::shared_ptr<MovieClip> DeckType() {
  return Create("Icon_DeckRule");
}

std::shared_ptr<MovieClip> DeckMenuEdit() {
  return Create("Icon_DeckMenu_Edit");
}

std::shared_ptr<MovieClip> DeckMenuClear() {
  return Create("Icon_DeckMenu_Clear");
}

std::shared_ptr<MovieClip> DeckMenuSave() {
  return Create("Icon_DeckMenu_Save");
}

std::shared_ptr<MovieClip> DeckMenuRestore() {
  return Create("Icon_DeckMenu_Restore");
}

std::shared_ptr<MovieClip> DeckMenuDeckIdCreate() {
  return Create("Icon_DeckMenu_Deck_Id_Create");
}

std::shared_ptr<MovieClip> DeckMenuDeckIdLoad() {
  return Create("Icon_DeckMenu_Deck_Id_Load");
}

std::shared_ptr<MovieClip> RetryDisabled() {
  return Create("Icon_NoRetry");
}

std::shared_ptr<MovieClip> Cost() {
  return Create("Icon_Cost");
}

std::shared_ptr<MovieClip> MaxCost() {
  return Create("Icon_CostMax");
}

std::shared_ptr<MovieClip> SaveDate() {
  return Create("Icon_Date");
}

std::shared_ptr<MovieClip> Season() {
  return Create("Icon_Season");
}

std::shared_ptr<MovieClip> Favorite() {
  return Create("Icon_Favorite");
}

std::shared_ptr<MovieClip> Leader() {
  return Create("Icon_Leader");
}

std::shared_ptr<MovieClip> SavedGroup() {
  return Create("Icon_SavedGroup");
}

std::shared_ptr<MovieClip> Alphabet() {
  return Create("Icon_Alphabet");
}

std::shared_ptr<MovieClip> Info() {
  return Create("Icon_DeckInfo");
}

std::shared_ptr<MovieClip> GeneralEvolution() {
  return Create("Icon_General");
}

std::shared_ptr<MovieClip> MainReward() {
  return Create("Icon_Main_Reward");
}

std::shared_ptr<MovieClip> ItemType() {
  return Create("Icon_Item_Type");
}

std::shared_ptr<MovieClip> ItemRarity() {
  return Create("Icon_Item_Rarity");
}

std::shared_ptr<MovieClip> New() {
  return Create("Icon_New");
}

std::shared_ptr<MovieClip> Tag() {
  return Create("Icon_Tag");
}

std::shared_ptr<MovieClip> People() {
  return Create("Icon_People");
}

std::shared_ptr<MovieClip> Free() {
  return Create("Icon_Free");
}

std::shared_ptr<MovieClip> BattleCoin() {
  return Create("Icon_BattleCoin");
}

std::shared_ptr<MovieClip> Time() {
  return Create("Icon_Time");
}

std::shared_ptr<MovieClip> TagCount() {
  return Create("Icon_TagCount");
}

std::shared_ptr<MovieClip> NA() {
  return Create("Icon_NA");
}

std::shared_ptr<MovieClip> BattleCountLimit() {
  return Create("Icon_Battle_Count");
}

std::shared_ptr<MovieClip> Concept() {
  return Create("Icon_Concept");
}

std::shared_ptr<MovieClip> ProfileCardGrade() {
  return Create("Icon_ProfileCardGrade");
}

std::shared_ptr<MovieClip> ProfileCardRarity() {
  return Create("Icon_ProfileCardRarity");
}

std::shared_ptr<MovieClip> CanTrade() {
  return Create("Icon_CanTrade");
}

// With true this gives the same symbol as the overload without a parameter; false has a symbol of
// its own.
std::shared_ptr<MovieClip> Posession(bool isPossessed) {
  return Create(isPossessed ? "Icon_Posession" : "Icon_NotPosession");
}

std::shared_ptr<MovieClip> TribeAt(game::Tribe tribe) {
  return AtFrame(Create("Icon_Tribes"), tribe);
}

std::shared_ptr<MovieClip> TribeFilterAt(TribeFilter filter) {
  return AtFrame(Create("Icon_Tribe_Filter"), filter);
}

// Only 0 is the basic category; every other number, negative ones too, gets the second symbol.
std::shared_ptr<MovieClip> StampCategory(int type) {
  return Create(type == 0 ? "Icon_Stamp_Basic" : "Icon_Stamp_Colabo");
}

std::shared_ptr<MovieClip> RarityAt(RarityType rarity) {
  return AtFrame(Create("Icon_Rarities"), rarity);
}

// Its symbol lies in the card type artwork, so it cannot go through Create and is sized here by
// the caller's value.
std::shared_ptr<MovieClip> CardTypeAt(int type, float size) {
  auto clip = LinkageSWF::CreateMovieClip(LinkageSWF::COMMON_CARDTYPE, "SelectMenuIcon_CardType");
  // Picture and name are both set to the frame of the type. The call needs a real clip, hence the
  // check, while Sized below accepts a null.
  if (clip) IconFactory::UpdateCardType(*clip, type);
  return IconFactory::Sized(clip, size);
}

std::shared_ptr<MovieClip> CardStatusFilterAt(CardStatusFilterType type) {
  // The values are moved up by one to reach the frames: value 0 shows frame 1, value 2 shows frame
  // 3.
  return AtFrame(Create("Icon_CardStatusFilterTypes"), static_cast<int>(type) + 1);
}

// Many sort orders borrow the symbol of a menu entry above, such as Icon_Rarity, Icon_Cost or
// Icon_Favorite, so a change to one of those pictures shows in both places. ELEMENT uses the tribe
// icon and SKILL2 the combo icon.
std::shared_ptr<MovieClip> CardSortAt(CardSort sort) {
  switch (sort) {
    case CardSort::GETTIME:
      return Create("Icon_GetTime");
    case CardSort::RARITY:
      return Create("Icon_Rarity");
    case CardSort::ELEMENT:
      return Create("Icon_Tribe");
    case CardSort::ATTACK:
      return Create("Icon_Attack");
    case CardSort::LEVEL:
      return Create("Icon_Level");
    case CardSort::HP:
      return Create("Icon_HP");
    case CardSort::SKILL1:
      return Create("Icon_Skill");
    case CardSort::SKILL2:
      return Create("Icon_Combo");
    case CardSort::COST:
      return Create("Icon_Cost");
    case CardSort::TYPE:
      return Create("Icon_CardType");
    case CardSort::REF_NO:
      return Create("Icon_ReferenceNo");
    case CardSort::PURCHASE_FROM_TIME:
      return Create("Icon_FromTime");
    case CardSort::PURCHASE_TO_TIME:
      return Create("Icon_ToTime");
    case CardSort::COIN_PRICE:
      return Create("Icon_NeedReverseCoin");
    case CardSort::FAVORITE:
      return Create("Icon_Favorite");
    case CardSort::ROOT_CARD_ID:
      return Create("Icon_SameChara");
    case CardSort::PLUS:
      return Create("Icon_PlusCard");
    case CardSort::EVENT_NOTIFICATION:
      return Create("Icon_EventNotification");
    case CardSort::CARD_BANK_COUNT:
      return Create("Icon_Count");
    case CardSort::REQUEST_CARD:
      return Create("Icon_Request");
    case CardSort::LEND_CARD:
      return Create("Icon_Lend");
    default:
      // A sort order without a case here has no icon, so callers must be ready for null even when
      // the artwork is loaded.
      return nullptr;
  }
}

std::shared_ptr<MovieClip> DeckKindAt(DeckKind kind) {
  const std::string_view symbol = DeckDefinition::IconName(kind);
  // An empty name means that the deck kind has no icon, and it is answered here without asking the
  // artwork for a nameless symbol.
  return symbol.empty() ? nullptr : Create(symbol);
}

std::shared_ptr<MovieClip> DeckTypeAt(game::DeckType type) {
  return AtFrame(Create("Icon_DeckTypes"), type);
}

std::shared_ptr<MovieClip> CostBy(int cost) {
  // The number is part of the symbol name: cost 5 asks for Icon_Cost5. No range is checked, so a
  // new cost needs a symbol in the artwork. The joined string is a temporary, which lives until
  // Create has returned.
  return Create("Icon_Cost" + NumberText(cost));
}

std::shared_ptr<MovieClip> EvolutionTypeAt(EvolutionType type) {
  // Compared as a whole and not bit by bit as in IconFactory::CreateEvolutionTypeIcon, so a value
  // that mixes COMBAT and HYPER gets the normal icon.
  if (type == EvolutionType::COMBAT) return Create("Icon_Evolve_Combat");
  return Create(type == EvolutionType::HYPER ? "Icon_Evolve_Hyper" : "Icon_Evolve_Normal");
}

std::shared_ptr<MovieClip> Join(bool isJoining) {
  // Frame 1 is for joining, frame 2 for not joining; the bool itself would give 1 and 0.
  return AtFrame(Create("Icon_Join"), isJoining ? 1 : 2);
}

std::shared_ptr<MovieClip> CostFilter(bool isWithin) {
  return Create(isWithin ? "Icon_CostWithin" : "Icon_CostOver");
}

std::shared_ptr<MovieClip> ProfileCardGradeFilter(int grade) {
  // The grade is the frame as it stands, unlike the rarity filter below, which counts from 0.
  return AtFrame(Create("Icon_ProfileCardGradeFilter"), grade);
}

std::shared_ptr<MovieClip> ProfileCardRarityFilter(int index) {
  // Index 0 shows frame 1, index 2 shows frame 3.
  return AtFrame(Create("Icon_ProfileCardRarityFilter"), index + 1);
}

namespace {

// The symbols stand in the order of the values; an empty name has no icon.
template <class Kind>
std::shared_ptr<MovieClip> OneOf(Kind kind, std::initializer_list<std::string_view> symbols) {
  // A negative value becomes a huge number by this cast, so the one comparison with the size below
  // catches both ends.
  const auto index = static_cast<std::size_t>(kind);
  // The bound is tested first, since reading the list past its end would be undefined. For a list
  // of three, value 2 gives the last symbol and value 3 gives null.
  return index < symbols.size() && !symbols.begin()[index].empty() ? Create(symbols.begin()[index]) : nullptr;
}

}  // namespace

// Value 0 has no icon, value 3 gives Icon_Kanto, and 7 or more lies past the list and gives null.
std::shared_ptr<MovieClip> ZoneSelectAt(ZoneType zone) {
  return OneOf(zone, {"", "Icon_Hokkaido", "Icon_Tohoku", "Icon_Kanto", "Icon_Tyubu", "Icon_Shikoku", "Icon_Kyusyu"});
}

// The empty first entry holds the place of value 0, so the parts start at value 1; dropping it
// would move every icon by one.
std::shared_ptr<MovieClip> ProfileCardParts(ProfileCardItemCategory category) {
  return OneOf(category, {"", "Icon_ProfileCardBase", "Icon_ProfileCardFrame", "Icon_ProfileCardChara",
                          "Icon_ProfileCardName", "Icon_ProfileCardPanel"});
}

// Here and in the lists below, a new sort value in the middle of the enum needs its symbol at the
// same place, or all later ones show the wrong icon.
std::shared_ptr<MovieClip> ProfileCardSkinSortParts(ProfileCardSkinSort sort) {
  return OneOf(sort, {"Icon_GetTime", "Icon_ProfileCardRarity", "Icon_ProfileCardGrade"});
}

// Not the skin list with an addition: value 1 is the reference number here and the rarity there.
std::shared_ptr<MovieClip> ProfileCardCharaSortParts(ProfileCardCharaSort sort) {
  return OneOf(sort, {"Icon_GetTime", "Icon_ReferenceNo", "Icon_ProfileCardRarity", "Icon_Tribe"});
}

// Has no entry for the time of getting, so value 0 is already the reference number, which is value
// 1 in the list above.
std::shared_ptr<MovieClip> SkinCoinShopCharaSortParts(SkinCoinShopCharaSort sort) {
  return OneOf(sort, {"Icon_ReferenceNo", "Icon_ProfileCardRarity", "Icon_Tribe"});
}

// Value 0 stands for the category; the time of getting, first in the two profile card lists above,
// comes second here.
std::shared_ptr<MovieClip> ProfileCardExtraItemSortParts(ProfileCardExtraItemSortType sort) {
  return OneOf(sort, {"Icon_ProfileCardCategory", "Icon_GetTime", "Icon_ProfileCardRarity", "Icon_Tribe"});
}

std::shared_ptr<MovieClip> FriendFilter(FriendSort sort) {
  // The values go in pairs that share a picture: 1 and 2 show the last play time, 3 and 4 the time
  // of registering. The icon alone therefore does not tell the two of a pair apart, and value 0
  // has none.
  return OneOf(sort,
               {"", "Icon_LastPlayTime", "Icon_LastPlayTime", "Icon_FriendRegisterTime", "Icon_FriendRegisterTime"});
}

}  // namespace game::SelectMenuIconFactory
