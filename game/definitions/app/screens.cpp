/*
 * Gathers the screen names of all themes into one table for EnumName and EnumNamed, and stops the
 * build when two screens share a number. Both jobs start from the texts that SCREENS makes of its
 * arguments: Numbers parses the number in each pair of braces. The checks run during compilation,
 * while EnumTableOf builds its table on the first call and returns the same one afterwards.
 */
#include "game/definitions/app/screens.h"

#include <algorithm>
#include <string>
#include <vector>

#include "game/definitions/app/screens/badges.h"
#include "game/definitions/app/screens/cards.h"
#include "game/definitions/app/screens/colosseum.h"
#include "game/definitions/app/screens/decks.h"
#include "game/definitions/app/screens/friends.h"
#include "game/definitions/app/screens/gacha.h"
#include "game/definitions/app/screens/growth.h"
#include "game/definitions/app/screens/home.h"
#include "game/definitions/app/screens/menu.h"
#include "game/definitions/app/screens/missions.h"
#include "game/definitions/app/screens/modes.h"
#include "game/definitions/app/screens/profile.h"
#include "game/definitions/app/screens/quests.h"
#include "game/definitions/app/screens/shop.h"
#include "game/definitions/app/screens/stamps.h"
#include "game/definitions/app/screens/tournaments.h"
#include "game/definitions/app/screens/versus.h"
#include "game/definitions/app/screens/web.h"

namespace game::Content {
namespace {

// UNKNOWN is written out because it is not declared through SCREENS. A new theme must be included
// above and listed here, or its screens are missing from both the table and the check for
// duplicates.
constexpr std::string_view THEMES[] = {
    "UNKNOWN{0}", BadgesNames, CardsNames,       ColosseumNames, DecksNames, FriendsNames, GachaNames,
    GrowthNames,  HomeNames,   MenuNames,        MissionsNames,  ModesNames, ProfileNames, QuestsNames,
    ShopNames,    StampsNames, TournamentsNames, VersusNames,    WebNames,
};

// In the order of the names.
constexpr std::vector<int> Numbers() {
  // A vector made during compilation must also be freed there, so the checks below use it inside
  // functions that return a plain int.
  std::vector<int> numbers;
  for (const std::string_view names : THEMES) {
    // For "SHOP_TOP{125}" the digits build up as 1, 12, 125. The inner loop stops on the closing
    // brace, from where the next search goes on. Only decimal digits may stand in the braces.
    for (std::size_t at = names.find('{'); at != names.npos; at = names.find('{', at)) {
      int number = 0;
      while (names[++at] != '}') number = number * 10 + (names[at] - '0');
      numbers.push_back(number);
    }
  }
  return numbers;
}

constexpr int TakenTwice() {  // -1: none
  std::vector<int> numbers = Numbers();
  // Sorting brings equal numbers side by side, which adjacent_find needs.
  std::ranges::sort(numbers);
  const auto found = std::ranges::adjacent_find(numbers);
  return found == numbers.end() ? -1 : *found;
}

constexpr int FirstFree() {
  const std::vector<int> numbers = Numbers();
  // Starts at 1 because 0 belongs to UNKNOWN; gaps are filled first.
  int free = 1;
  while (std::ranges::find(numbers, free) != numbers.end()) ++free;
  return free;
}

// A template, so that the compiler tells both numbers.
template <int takenTwice, int firstFree>
struct EachHasItsOwn {
  static_assert(takenTwice < 0, "two screens have the number `takenTwice`; `firstFree` is free");
};
// This explicit instantiation sets off the check; without it the static_assert would not be
// evaluated with the real numbers.
template struct EachHasItsOwn<TakenTwice(), FirstFree()>;

}  // namespace

// The argument's value is not used: its type alone selects this overload.
const EnumTable& EnumTableOf(Name) {
  static const std::string names = [] {
    std::string all;
    for (const std::string_view theme : THEMES) (all += theme) += ',';
    return all;
  }();
  static const EnumTable table(names, [] {
    // Numbers walks THEMES in the same order as the joined text above, so each counter meets its
    // own name.
    for (const int number : Numbers()) EnumTable::Counter{number};
  });
  return table;
}

}  // namespace game::Content
