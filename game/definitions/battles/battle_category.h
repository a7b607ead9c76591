// The kinds of battles, and how screens name and colour them.
#pragma once

#include <string_view>

#include "engine/base/enum_names.h"
#include "game/base/names.h"
#include "game/definitions/app/screens.h"

namespace game {

// Numbers the battle categories and declares the lookups from a category to its texts, screen, bar
// style and icons. The three enums are only declared, which is enough to return them by value and
// spares includers their headers.
enum class IconType;
enum class NavigationBarStyle;
enum class NavigationBarTitleIcon;

// The numbers index a table in battle_category.cpp, so a new or changed one needs its row at the
// same position. 4 and 9 are unused.
NAMED_ENUM(BattleCategory, UNKNOWN = 0, QUEST = 1, DECISIVE = 2, TOWER = 3, CLASS_MATCH = 5, PRACTICE = 6,
           COLOSSEUM = 7, CUP = 8, CUSTOM_BATTLE = 10, SKARVEL = 11, VIEWING = 12, ROYAL_BATTLE = 13, GLORY_MODE = 14);

namespace BattleDefinition {

std::string_view GetName(BattleCategory category, bool isShortName = false);
Content::Name GetContent(BattleCategory category);
NavigationBarStyle GetNavigationBarStyle(BattleCategory category);
NavigationBarTitleIcon GetNavigationBarTitleIcon(BattleCategory category);
IconType GetIconType(BattleCategory category);

}  // namespace BattleDefinition
}  // namespace game
