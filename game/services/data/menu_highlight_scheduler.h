// Which entries of the menus and which tabs carry a mark, because a bonus or a campaign runs behind them.
#pragma once

#include <functional>
#include <map>

#include "engine/base/enum_names.h"
#include "engine/run/signal.h"
#include "game/base/names.h"

namespace engine {
class JsonNode;
}

namespace game {

class ImmutableBonusListModel;

NAMED_ENUM(MenuHighlightTarget, UNKOWN = 0, POWER_UP = 1, EVOLUTION = 2, SALE = 3, EVOITEM = 4, QUEST = 5, DECISIVE = 6,
           PVP_CLASS_MATCH = 7, PVP_COLOSSEUM = 8, PVP_QUICK = 9, PVP_NEAR = 10, PVP_ID = 11, PVP_FRIEND = 12,
           PVP_CUP = 13, GACHA = 14, MENU = 15, SHOP = 16, TOWER = 17, PVP_CUSTOM_BATTLE = 18, MAX = 19);

struct MenuHighlightEventArgs {
  std::map<MenuHighlightTarget, bool> UpdatedInfo;  // the targets that changed, and whether they are marked now
};

namespace MenuHighlightScheduler {

void Update(const JsonNode& schedule);  // "menu_highlight" of the static settings; tells of every target in it
void Run();                             // follows the server's clock
void Stop();
[[nodiscard]] Subscription RegisterEvent(std::function<void(const MenuHighlightEventArgs&)> handler);

const ImmutableBonusListModel* GetBonusListAt(MenuHighlightTarget target);  // null: it has no schedule
bool EnabledAt(MenuHighlightTarget target);

// Entries that lead to several targets.
bool PvPFriendSearchEnabled();
bool PvPPracticeBattleEnabled();
bool VsCpuEnabled();
bool VsPlayerEnabled();
bool TabCardBoxEnabled();
bool TabBattleEnabled();
bool TabShopEnabled();
bool TabGachaEnabled();
bool TabMenuEnabled();

}  // namespace MenuHighlightScheduler
}  // namespace game
