/*
 * Gives the Japanese names of categories, sort orders and panel items, and translates between the
 * numberings of the master, the lists and the shop. The names are found by position, so each list
 * must follow its enum without gaps. ProfileCardItemId relies on the translation to compare itself
 * with a skin of the master.
 */
#include "game/models/profile/profile_card_kinds.h"

#include <stdexcept>

#include "engine/base/number_text.h"
#include "engine/base/text.h"

namespace game {

namespace ProfileCardDefinition {
namespace {

// `names` begin with that of `first`.
template <class Key>
std::string_view NameAmong(std::initializer_list<std::string_view> names, Key first, Key key, std::string_view type) {
  // A key below `first` gives a negative difference, which turns into a huge unsigned number, so
  // the one comparison below catches both ends. With BASE = 1 as the first, CHARA = 3 gives place
  // 2, and UNKNOWN = 0 wraps round and raises.
  const auto place = static_cast<std::size_t>(static_cast<int>(key) - static_cast<int>(first));
  if (place < names.size()) return names.begin()[place];
  throw std::invalid_argument(Format("{0} Invalid key: {1}", {type, NumberText(static_cast<int>(key))}));
}

}  // namespace

std::string_view GetName(ProfileCardItemCategory category) {
  return NameAmong({"カードベース", "カードフレーム", "プロフィールキャラ", "ネームプレート", "プロフィールパネル"},
                   ProfileCardItemCategory::BASE, category, "ProfileCardItemCategory");
}

std::string_view GetName(ProfileCardSkinSort sort) {
  return NameAmong({"入手", "レアリティ", "グレード"}, ProfileCardSkinSort::GETTIME, sort, "ProfileCardSkinSort");
}

std::string_view GetName(ProfileCardCharaSort sort) {
  return NameAmong({"入手", "図鑑No", "レアリティ", "属性"}, ProfileCardCharaSort::GETTIME, sort,
                   "ProfileCardCharaSort");
}

std::string_view GetName(ProfileCardExtraItemSortType sort) {
  return NameAmong({"カテゴリ", "入手", "レアリティ", "属性"}, ProfileCardExtraItemSortType::CATEGORY, sort,
                   "ProfileCardExtraItemSortType");
}

std::string_view Title(ProfileCardPanelItemKey key) {
  return NameAmong({"開始日時", "ログイン日数", "プレイヤーID", "自己紹介", "プレイヤータグ", "公式戦歴",
                    "1番好きなコンテンツ", "1番プレイする時間帯", "よく使うデッキ", "チャンピオンシップ最高順位",
                    "シーズンマッチ最高順位", "シーズンマッチ\nグローリー最高順位", "カップ戦最高順位",
                    "ロイヤルバトル最高順位", "公式対戦回数", "好きな属性", "プレイスタイル"},
                   ProfileCardPanelItemKey::JOIN_TIME, key, "ProfileCardPanelItemKey");
}

ProfileCardSkinCategory SkinCategory(ProfileCardItemCategory category) {
  // Goes by name because the numbers differ: FRAME is 2 among the items but 4 among the skins. A
  // cast would turn it into NAME.
  return EnumNamed<ProfileCardSkinCategory>(EnumName(category)).value_or(ProfileCardSkinCategory::UNKNOWN);
}

ProfileCardItemCategory ItemCategory(SkinCoinShopCategory category) {
  // The range is checked first because the cast below would let any number through. It can be a
  // cast since both enums agree from 0 to 5; only SALE = 6 has no counterpart.
  if (category < SkinCoinShopCategory::UNKNOWN || category > SkinCoinShopCategory::SALE)
    throw std::invalid_argument(NumberText(static_cast<int>(category)) + " invalid");
  return category == SkinCoinShopCategory::SALE ? ProfileCardItemCategory::UNKNOWN
                                                : static_cast<ProfileCardItemCategory>(category);
}

}  // namespace ProfileCardDefinition

ProfileCardItemId::ProfileCardItemId(ProfileCardItemCategory category, std::string value)
    : Category(category), Value(std::move(value)) {
  // Keeps UNKNOWN out of every id that is built here, so the result of ItemCategory for SALE
  // cannot be passed on as an item's category.
  if (category == ProfileCardItemCategory::UNKNOWN)
    throw std::invalid_argument("ProfileCardItemIdのCategoryにUNKNOWNは指定できません。");
}

bool ProfileCardItemId::Equals(ProfileCardSkinCategory category, std::string_view itemId) const {
  return ProfileCardDefinition::SkinCategory(Category) == category && Value == itemId;
}

}  // namespace game
