/*
 * Answers how a battle category is named, coloured and marked, and which screen it leads to, from
 * a single constant table. Each public function finds its row through Of and returns one column of
 * it. The category's number is the index, so the order of the rows must follow the numbers of
 * BattleCategory, with a filler row at each gap. Numbers past the table get the general event row.
 */
#include "game/definitions/battles/battle_category.h"

#include <array>

#include "game/definitions/app/navigation_styles.h"
#include "game/definitions/app/screens/home.h"
#include "game/definitions/app/screens/modes.h"
#include "game/definitions/app/screens/quests.h"
#include "game/definitions/app/screens/tournaments.h"

namespace game::BattleDefinition {
namespace {

// An empty shortName means that the category has no shorter form and the full name serves for
// both.
struct Row {
  std::string_view name;
  std::string_view shortName;
  Content::Name content;
  NavigationBarStyle style;
  NavigationBarTitleIcon titleIcon;
  IconType icon;
};

using enum NavigationBarStyle;
using Title = NavigationBarTitleIcon;

// Fills the unused numbers 4 and 9 and also answers for numbers outside the table. It is purple,
// while the row of UNKNOWN, number 0, is brown.
constexpr Row OTHER = {"イベント", "", Content::UNKNOWN, PURPLE, Title::EVENT, IconType::UNKNOWN};

// By the category's number.
constexpr auto ROWS = std::to_array<Row>({
    {"イベント", "", Content::UNKNOWN, BROWN, Title::EVENT, IconType::UNKNOWN},
    {"クエスト", "", Content::QUEST_AREA, BROWN, Title::QUEST, IconType::QUEST},
    {"決戦", "", Content::BATTLE_CATEGORY_DECISIVE, PURPLE, Title::DECISIVE, IconType::KESSEN},
    {"塔", "", Content::BATTLE_CATEGORY_TOWER, PURPLE, Title::TOWER, IconType::TOWER},
    OTHER,
    {"シーズンマッチ", "", Content::CLASS_MATCH_TOP, NAVY, Title::SEASON_MATCH, IconType::CLASSMATCH},
    {"練習バトル", "", Content::PRACTICE_BATTLE_TOP, GREEN, Title::PRACTICE, IconType::TRAINING},
    {"超コロシアム", "", Content::BATTLE_CATEGORY_COLOSSEUM, PURPLE, Title::COLOSSEUM, IconType::COLOSSEUM},
    {"カップ戦", "", Content::BATTLE_CATEGORY_CUP, PURPLE, Title::CUP, IconType::CUP},
    OTHER,
    {"カスタム大会", "", Content::CUSTOM_BATTLE_TOP, THICK_ORANGE, Title::CUSTOM_BATTLE, IconType::CUSTOM},
    {"チャンピオンシップ", "チャンピオン", Content::BATTLE_CATEGORY_SKARVEL, RED, Title::SKARVEL_TOP,
     IconType::SKARVEL},
    {"タヴェリンビューイング", "ビューイング", Content::VIEWING_TOP, PURPLE, Title::VIEWING, IconType::UNKNOWN},
    {"ロイヤルバトル", "", Content::ROYAL_BATTLE, GRAY, Title::ROYAL_BATTLE, IconType::UNKNOWN},
    {"グローリーモード", "", Content::CLASS_MATCH_TOP, NAVY, Title::SEASON_MATCH, IconType::GLORY_MODE},
});

// The cast to an unsigned type turns a negative number into a huge one, so a single comparison
// catches both ends. With 15 rows, 14 (GLORY_MODE) is the last number with a row of its own, and
// 15 gives OTHER.
const Row& Of(BattleCategory category) {
  const auto index = static_cast<std::size_t>(category);
  return index < ROWS.size() ? ROWS[index] : OTHER;
}

}  // namespace

// With isShortName, SKARVEL gives "チャンピオン" instead of "チャンピオンシップ", while QUEST has no short form
// and gives "クエスト" either way.
std::string_view GetName(BattleCategory category, bool isShortName) {
  const Row& row = Of(category);
  return isShortName && !row.shortName.empty() ? row.shortName : row.name;
}

// Gives Content::UNKNOWN for UNKNOWN, for the gaps and for numbers outside the table, so a caller
// must expect a category without a screen. CLASS_MATCH and GLORY_MODE lead to the same one.
Content::Name GetContent(BattleCategory category) {
  return Of(category).content;
}
NavigationBarStyle GetNavigationBarStyle(BattleCategory category) {
  return Of(category).style;
}
NavigationBarTitleIcon GetNavigationBarTitleIcon(BattleCategory category) {
  return Of(category).titleIcon;
}
// Unlike the screen, style and title icon, this tells GLORY_MODE from CLASS_MATCH. VIEWING and
// ROYAL_BATTLE have a title icon but IconType::UNKNOWN here.
IconType GetIconType(BattleCategory category) {
  return Of(category).icon;
}

}  // namespace game::BattleDefinition
