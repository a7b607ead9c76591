/*
 * Turns rarities, experience and tribes into the grades, levels, names and sort keys that the rest
 * of the program works with. The functions keep no state: each reads its argument against a
 * constant table or a chain of cases. Unknown input mostly falls back to UNKNOWN or an empty text,
 * but GetName throws for a tribe outside its table.
 */
#include "game/definitions/app/common_definition.h"

#include <algorithm>
#include <array>
#include <limits>

#include "engine/base/number_text.h"

namespace game::CommonDefinition {
namespace {

// The experience at which the second level begins, the third and so on.
constexpr int CARD_GROWTH[] = {15,   35,   56,   78,   101,  126,  152,  179,  207,  237,  268,  301,   336,  372,
                               410,  450,  492,  536,  582,  631,  682,  736,  792,  851,  913,  978,   1046, 1118,
                               1193, 1272, 1355, 1442, 1534, 1630, 1731, 1873, 1948, 2065, 2188, 2317,  2452, 2594,
                               2743, 2900, 3065, 3238, 3419, 3609, 3809, 4019, 4239, 4470, 4713, 4968,  5236, 5517,
                               5812, 6122, 6448, 6790, 7149, 7526, 7922, 8338, 8774, 9232, 9713, 10218, 10748};
// 69 thresholds make 70 levels; a lost or added entry would shift the highest level.
static_assert(std::size(CARD_GROWTH) == 69);

}  // namespace

Rarity GetRarityByText(std::string_view rarityText) {
  if (std::optional<Rarity> named = EnumNamed<Rarity>(rarityText)) return *named;
  // "61" gives RATE_6_1. Text that is no number becomes 0, and a number without a member, such as
  // 65, is turned into UNKNOWN below.
  const auto number = static_cast<Rarity>(TryReadNumber<int>(rarityText).value_or(0));
  return EnumName(number).empty() ? Rarity::UNKNOWN : number;
}

// No rarity leads to C_plus or B_plus.
RarityType GetRarityType(Rarity rarity) {
  switch (rarity) {
    case Rarity::RATE_1:
    case Rarity::RATE_2:
    case Rarity::RATE_3:
      return RarityType::C;
    case Rarity::RATE_4:
    case Rarity::RATE_5:
      return RarityType::B;
    case Rarity::RATE_6:
    case Rarity::RATE_7:
    case Rarity::RATE_8:
      return RarityType::A;
    case Rarity::RATE_6_1:
    case Rarity::RATE_7_1:
    case Rarity::RATE_8_1:
      return RarityType::A_plus;
    case Rarity::RATE_9:
    case Rarity::RATE_10:
      return RarityType::S;
    case Rarity::RATE_9_1:
      return RarityType::S_plus;
    default:
      return RarityType::UNKNOWN;
  }
}

std::string_view GetRarityTypeName(RarityType value) {
  static constexpr std::string_view names[] = {"", "C", "C+", "B", "B+", "A", "A+", "S", "S+"};
  const auto index = static_cast<std::size_t>(value);
  // A negative value turns into a huge index in the cast, so this one comparison catches both
  // ends.
  return index < std::size(names) ? names[index] : "";
}

int GetCardLevelByExp(int exp) {
  // Counts the thresholds that are not above exp, which needs the table in ascending order: 14
  // gives level 1, 15 gives level 2, and 10748 or more gives level 70.
  return 1 + static_cast<int>(std::ranges::upper_bound(CARD_GROWTH, exp) - std::begin(CARD_GROWTH));
}

std::string_view GetName(Tribe tribe) {
  static constexpr std::array<std::string_view, 6> names = {"UNKNOWN", "神", "魔", "竜", "GIANT", "ALL"};
  // Indexed by the number of the tribe, so the names must stay in the order of the enum; at()
  // throws std::out_of_range beyond the sixth.
  return names.at(static_cast<std::size_t>(tribe));
}

int SortOrder(Tribe tribe) {
  return tribe == Tribe::UNKNOWN ? std::numeric_limits<int>::max() : static_cast<int>(tribe);
}

// Words that are not listed, not just "other", give OTHER; UNKNOWN is never returned.
TribeFilter GetTribeFilter(std::string_view value) {
  return value == "god"      ? TribeFilter::GOD
         : value == "evil"   ? TribeFilter::DEMON
         : value == "dragon" ? TribeFilter::DRAGON
                             : TribeFilter::OTHER;
}

std::string_view GetTribeName_JP(std::string_view value) {
  // "other" has no name here and gives an empty text, like any unlisted word.
  return value == "god" ? "神" : value == "evil" ? "魔" : value == "dragon" ? "竜" : "";
}

}  // namespace game::CommonDefinition
