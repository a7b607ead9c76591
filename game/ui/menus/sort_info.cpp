/*
 * Hands out the sort settings of the card lists, one shared object for each name, and the texts
 * and stored choices of two smaller sort menus. A getter picks a name and a list of keys; Create
 * makes the object on the first call and returns that same one afterwards. The name is both the
 * key of the map and the one under which SortInfo stores the choice, so renaming a list loses what
 * a device remembers. The order within a list matters, since its first key is the default.
 */
#include "game/ui/menus/sort_info.h"

#include <map>

#include "engine/base/log.h"
#include "engine/base/number_text.h"
#include "engine/run/loop_state.h"

namespace game {

CardSortInfo::CardSortInfo(std::optional<std::string> key, std::vector<CardSort> list)
    : info_(std::move(key), std::move(list)) {}

void CardSortInfo::SetCardSort(CardSort key) {
  info_.SetCurrentSort(key);
}

// Goes through SetCardSort, not SortInfo's own RestoreSort, so that a stored key which the list
// lacks, such as PLUS for a reinforce box, becomes the default instead of being taken as it is.
void CardSortInfo::RestoreCardSort() {
  SetCardSort(info_.StoredSort());
}

namespace CardSortInfoFactory {
namespace {

using enum CardSort;
using Keys = std::vector<CardSort>;

const Keys NORMAL_KEYS{GETTIME, RARITY, ELEMENT, TYPE,   LEVEL,    HP,           ATTACK,
                       PLUS,    COST,   SKILL1,  SKILL2, FAVORITE, ROOT_CARD_ID, REF_NO};
const Keys REFERENCE_KEYS{REF_NO, RARITY, ELEMENT, TYPE, LEVEL, HP, ATTACK, PLUS, COST, SKILL1, SKILL2, ROOT_CARD_ID};
const Keys NOTIFICATION_KEYS{EVENT_NOTIFICATION, RARITY, ELEMENT, TYPE, LEVEL, HP, ATTACK, PLUS, COST, SKILL1, SKILL2,
                             ROOT_CARD_ID,       REF_NO};
const Keys WITHDRAW_KEYS{ELEMENT, RARITY, TYPE, COST, SKILL1, SKILL2, ROOT_CARD_ID, REF_NO, CARD_BANK_COUNT};

struct KnownSortInfos {
  std::map<std::string, Info> byKey;
};

Keys Without(Keys keys, CardSort key) {
  std::erase(keys, key);
  return keys;
}

// Appends at the end, so the default stays the first key: REF_NO for both rental lists.
Keys With(Keys keys, CardSort key) {
  keys.push_back(key);
  return keys;
}

// The list counts only on the first call for a name; later calls ignore theirs. So one name must
// not be used with two different lists.
Info Create(const std::string& key, Keys list) {
  Info& info = LoopState<KnownSortInfos>().byKey[key];
  if (!info) info = std::make_shared<CardSortInfo>(key, std::move(list));
  return info;
}

// Materials have neither a type worth sorting by, nor plus values.
Info OfBox(const std::string& list, CardBoxStateType type, const Keys& keys = NORMAL_KEYS) {
  if (type == CardBoxStateType::NORMAL) return Create(list + "_normal", keys);
  // Of the 14 normal keys 12 stay, in their order, with GETTIME still the default. Erasing a key
  // that a list lacks, as WITHDRAW_KEYS lacks PLUS, changes nothing.
  if (type == CardBoxStateType::REINFORCE) return Create(list + "_reinforce", Without(Without(keys, TYPE), PLUS));
  return nullptr;
}

}  // namespace

Info Empty() {
  // With a single key in the list, whatever is set falls back to UNKNOWN.
  return Create("", {UNKNOWN});
}

Info GetDeckCardBox(CardBoxStateType type) {
  return OfBox("deck", type);
}

Info GetPowerUpCardBox(CardBoxStateType type) {
  return OfBox("powerup", type);
}

Info GetPowerUpMaterialCardBox(CardBoxStateType type) {
  // OfBox would return null for SAME_SKILL; here the caller gets an object with one key instead.
  return type == CardBoxStateType::SAME_SKILL ? Empty() : OfBox("powerup_material", type);
}

Info GetEvolutionCardBox(CardBoxStateType type) {
  return OfBox("evolution", type);
}

Info GetEvolutionNeedItemCardBox() {
  return Create("evolution_need_item", {ELEMENT});
}

Info GetPosessionCardBox(CardBoxStateType type) {
  return OfBox("posession", type);
}

Info GetSaleCardBox(CardBoxStateType type) {
  return OfBox("sale", type);
}

Info GetHelperCardBox(CardBoxStateType type) {
  return OfBox("helper", type, Without(NORMAL_KEYS, ELEMENT));
}

Info GetFavoriteCardBox(CardBoxStateType type) {
  return OfBox("favorite", type);
}

Info GetEventNotification() {
  return Create("event_notification", NOTIFICATION_KEYS);
}

Info GetReference() {
  return Create("reference", REFERENCE_KEYS);
}

Info GetRentalRequest() {
  return Create("rental_request", With(REFERENCE_KEYS, REQUEST_CARD));
}

Info GetRentalLend() {
  return Create("rental_lend", With(REFERENCE_KEYS, LEND_CARD));
}

Info GetSkillBadge() {
  return Create("skill_badage", REFERENCE_KEYS);
}

Info GetCardBankDepositCardBox(CardBoxStateType type) {
  return OfBox("cardbank_deposit", type);
}

Info GetCardBankWithdrawCardBox(CardBoxStateType type) {
  return OfBox("cardbank_withdraw", type, WITHDRAW_KEYS);
}

Info GetCustomBattleBan() {
  return Create("custombattle_ban", REFERENCE_KEYS);
}

Info GetCardTrade() {
  return Create("card_trade", Keys(TRADE_SHOP.begin(), TRADE_SHOP.end()));
}

Info GetCardBankSale() {
  return Create("card_bank_sale", {CARD_BANK_COUNT});
}

}  // namespace CardSortInfoFactory

namespace EvoItemSortHelper {
namespace {

// The texts stand in the order of the enum's numbers, from 0. A negative number turns huge as
// std::size_t and fails the same check as one past the end; both are logged and give an empty
// view.
std::string_view TextOf(EvolutionItemSort sort, const std::array<std::string_view, 3>& texts, const char* kind) {
  if (const auto index = static_cast<std::size_t>(sort); index < texts.size()) return texts[index];
  LogError(NumberText(static_cast<int>(sort)) + "に対応する" + kind + "がありません");
  return {};
}

}  // namespace

std::string_view GetSortTitle(EvolutionItemSort sort) {
  return TextOf(sort, {"レアリティ順", "タイプ順", "新しい順"}, "Title");
}

std::string_view GetSortLabel(EvolutionItemSort sort) {
  return TextOf(sort, {"レア順", "タイプ順", "新しい順"}, "Label");
}

EvolutionItemSort GetSortCache() {
  return AppModel::ParseEnum(SortCache::Get(SORT_CACHE_KEY), SORT_LIST.front());
}

void SetSortCache(EvolutionItemSort sort) {
  SortCache::Set(SORT_CACHE_KEY, EnumName(sort));
}

}  // namespace EvoItemSortHelper

namespace TagSortInfo {

std::string_view Name(TagSort sort) {
  constexpr std::array NAMES{"指定なし", "獲得順", "所持個数"};
  const auto index = static_cast<std::size_t>(sort);
  return index < NAMES.size() ? NAMES[index] : "?";
}

TagSort GetSortCache() {
  return AppModel::ParseEnum(SortCache::Get(SORT_CACHE_KEY), SORT_LIST.front());
}

void SetSortCache(TagSort sort) {
  SortCache::Set(SORT_CACHE_KEY, EnumName(sort));
}

}  // namespace TagSortInfo
}  // namespace game
