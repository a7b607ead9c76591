// The icons of the sort and filter menus. Null while their artwork is not loaded, and for what has no icon.
#pragma once

#include "game/definitions/decks/deck_kinds.h"
#include "game/models/cards/card_filter.h"
#include "game/models/cards/card_sort.h"
#include "game/ui/widgets/icons/icon_factory.h"

namespace game {

// Declared without their enumerators, which is enough to pass them by value below. A scoped enum
// declared so has int beneath it, and its definition elsewhere must agree. Code that names an
// enumerator needs the header that defines it.
enum class FriendSort;
enum class ProfileCardCharaSort;
enum class ProfileCardExtraItemSortType;
enum class ProfileCardItemCategory;
enum class ProfileCardSkinSort;
enum class SkinCoinShopCharaSort;
// Counts from 1, so HOKKAIDO is 1 and KYUSYU_OKINAWA is 6. A zero-initialised ZoneType is
// therefore none of these zones.
enum class ZoneType { HOKKAIDO = 1, TOHOKU, KANTO, TYUBU, KANSAI_SHIKOKU, KYUSYU_OKINAWA };

}  // namespace game

namespace game::SelectMenuIconFactory {

inline constexpr float ICON_SIZE = 66;

// Looks an icon up by the name of its symbol. As with the named functions below, test the result
// before using it.
std::shared_ptr<MovieClip> Create(std::string_view symbol);

std::shared_ptr<MovieClip> Posession();
std::shared_ptr<MovieClip> TagStyle();
std::shared_ptr<MovieClip> Skill();
std::shared_ptr<MovieClip> ComboSkill();
std::shared_ptr<MovieClip> Fairy();
std::shared_ptr<MovieClip> SkillFairy();
std::shared_ptr<MovieClip> Rarity();
// Within this namespace the plain name Tribe now means this function and hides the type of the
// same name in game.
std::shared_ptr<MovieClip> Tribe();
std::shared_ptr<MovieClip> StampHowToGet();
std::shared_ptr<MovieClip> StampInUse();
std::shared_ptr<MovieClip> RaritySPlus();
std::shared_ptr<MovieClip> RarityS();
std::shared_ptr<MovieClip> RarityAPlus();
std::shared_ptr<MovieClip> RarityA();
std::shared_ptr<MovieClip> RarityB();
std::shared_ptr<MovieClip> RarityC();
std::shared_ptr<MovieClip> CardType();
std::shared_ptr<MovieClip> CardBankFilter();
std::shared_ptr<MovieClip> CardSaleFilter();
// Hides the type game::DeckType in the same way, so later declarations here must qualify that
// type.
std::shared_ptr<MovieClip> DeckType();
std::shared_ptr<MovieClip> DeckMenuEdit();
std::shared_ptr<MovieClip> DeckMenuClear();
std::shared_ptr<MovieClip> DeckMenuSave();
std::shared_ptr<MovieClip> DeckMenuRestore();
std::shared_ptr<MovieClip> DeckMenuDeckIdCreate();
std::shared_ptr<MovieClip> DeckMenuDeckIdLoad();
std::shared_ptr<MovieClip> RetryDisabled();
std::shared_ptr<MovieClip> Cost();
std::shared_ptr<MovieClip> MaxCost();
std::shared_ptr<MovieClip> SaveDate();
std::shared_ptr<MovieClip> Season();
std::shared_ptr<MovieClip> Favorite();
std::shared_ptr<MovieClip> Leader();
std::shared_ptr<MovieClip> SavedGroup();
std::shared_ptr<MovieClip> Alphabet();
std::shared_ptr<MovieClip> Info();
std::shared_ptr<MovieClip> GeneralEvolution();
std::shared_ptr<MovieClip> MainReward();
std::shared_ptr<MovieClip> ItemType();
std::shared_ptr<MovieClip> ItemRarity();
std::shared_ptr<MovieClip> New();
std::shared_ptr<MovieClip> Tag();
std::shared_ptr<MovieClip> People();
std::shared_ptr<MovieClip> Free();
std::shared_ptr<MovieClip> BattleCoin();
std::shared_ptr<MovieClip> Time();
std::shared_ptr<MovieClip> TagCount();
std::shared_ptr<MovieClip> NA();
std::shared_ptr<MovieClip> BattleCountLimit();
std::shared_ptr<MovieClip> Concept();
std::shared_ptr<MovieClip> ProfileCardGrade();
std::shared_ptr<MovieClip> ProfileCardRarity();
std::shared_ptr<MovieClip> CanTrade();
// Overload of the function without arguments. An int or a pointer passed here turns into a bool
// without a word from the compiler.
std::shared_ptr<MovieClip> Posession(bool isPossessed);
// The parameter needs its game:: prefix, because Tribe alone would find the function above.
std::shared_ptr<MovieClip> TribeAt(game::Tribe tribe);
std::shared_ptr<MovieClip> TribeFilterAt(TribeFilter filter);
// A plain int, so the compiler cannot tell a category from any other number.
std::shared_ptr<MovieClip> StampCategory(int type);
std::shared_ptr<MovieClip> RarityAt(RarityType rarity);
// Takes its size from the caller, unlike the other functions of this list.
std::shared_ptr<MovieClip> CardTypeAt(int type, float size);
std::shared_ptr<MovieClip> CardStatusFilterAt(CardStatusFilterType type);
std::shared_ptr<MovieClip> CardSortAt(CardSort sort);
std::shared_ptr<MovieClip> DeckKindAt(DeckKind kind);
// Qualified for the same reason as the type in TribeAt: DeckType alone is a function here.
std::shared_ptr<MovieClip> DeckTypeAt(game::DeckType type);
std::shared_ptr<MovieClip> CostBy(int cost);
std::shared_ptr<MovieClip> EvolutionTypeAt(EvolutionType type);
std::shared_ptr<MovieClip> Join(bool isJoining);
std::shared_ptr<MovieClip> CostFilter(bool isWithin);
// A grade here and an index in the next function are both int, so mixing up the two calls still
// compiles.
std::shared_ptr<MovieClip> ProfileCardGradeFilter(int grade);
std::shared_ptr<MovieClip> ProfileCardRarityFilter(int index);
std::shared_ptr<MovieClip> ZoneSelectAt(ZoneType zone);
// This and the functions after it take the enums that are only declared at the top.
std::shared_ptr<MovieClip> ProfileCardParts(ProfileCardItemCategory category);
std::shared_ptr<MovieClip> ProfileCardSkinSortParts(ProfileCardSkinSort sort);
std::shared_ptr<MovieClip> ProfileCardCharaSortParts(ProfileCardCharaSort sort);
std::shared_ptr<MovieClip> SkinCoinShopCharaSortParts(SkinCoinShopCharaSort sort);
std::shared_ptr<MovieClip> ProfileCardExtraItemSortParts(ProfileCardExtraItemSortType sort);
std::shared_ptr<MovieClip> FriendFilter(FriendSort sort);

}  // namespace game::SelectMenuIconFactory
