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

constexpr std::string_view THEMES[] = {
    "UNKNOWN{0}", BadgesNames, CardsNames,       ColosseumNames, DecksNames, FriendsNames, GachaNames,
    GrowthNames,  HomeNames,   MenuNames,        MissionsNames,  ModesNames, ProfileNames, QuestsNames,
    ShopNames,    StampsNames, TournamentsNames, VersusNames,    WebNames,
};

// In the order of the names.
constexpr std::vector<int> Numbers() {
  std::vector<int> numbers;
  for (const std::string_view names : THEMES) {
    for (std::size_t at = names.find('{'); at != names.npos; at = names.find('{', at)) {
      int number = 0;
      while (names[++at] != '}') number = number * 10 + (names[at] - '0');
      numbers.push_back(number);
    }
  }
  return numbers;
}

constexpr bool HaveNumbersOfTheirOwn() {
  std::vector<int> numbers = Numbers();
  std::ranges::sort(numbers);
  return std::ranges::adjacent_find(numbers) == numbers.end();
}
static_assert(HaveNumbersOfTheirOwn(), "two screens have the same number");

}  // namespace

const EnumTable& EnumTableOf(Name) {
  static const std::string names = [] {
    std::string all;
    for (const std::string_view theme : THEMES) (all += theme) += ',';
    return all;
  }();
  static const EnumTable table(names, [] {
    for (const int number : Numbers()) EnumTable::Counter{number};
  });
  return table;
}

}  // namespace game::Content
