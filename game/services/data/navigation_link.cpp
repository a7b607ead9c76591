/*
 * Turns link texts into a tab, a screen and options for it, and judges from what was noted before
 * a battle what that battle has changed. Create looks for the whole text among the fixed words
 * first and only then takes it apart as a path with parameters. Links that open an address and
 * links that carry text for the clipboard are recognised by a mark and have their own functions.
 * The questions about the last battle compare the stored area with the current one and hold only
 * if both are the same.
 */
#include "game/services/data/navigation_link.h"

#include <algorithm>

#include "engine/base/text.h"
#include "engine/device/platform.h"
#include "engine/net/loopback.h"
#include "game/base/text/url_utils.h"
#include "game/definitions/app/screens/badges.h"
#include "game/definitions/app/screens/cards.h"
#include "game/definitions/app/screens/decks.h"
#include "game/definitions/app/screens/home.h"
#include "game/definitions/app/screens/missions.h"
#include "game/definitions/app/screens/modes.h"
#include "game/definitions/app/screens/profile.h"
#include "game/definitions/app/screens/quests.h"
#include "game/definitions/app/screens/shop.h"
#include "game/definitions/app/screens/tournaments.h"
#include "game/definitions/app/screens/web.h"
#include "game/models/modes/colosseum.h"
#include "game/models/selection/tower.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/api_cache.h"
#include "game/services/server/server_client.h"

namespace game {
namespace {

using namespace Content;
constexpr TabContent HOME = TabContent::PVP_BATTLE;
constexpr std::string_view URL_MARK = "link_to:", CLIPBOARD_MARK = "clip/";

// One fixed destination. What an entry leaves out stays UNKNOWN, and Create passes these values on
// as they are.
struct Word {
  std::string_view text;
  TabContent tab;
  Content::Name content = UNKNOWN;
  PvPReadyType readyType = PvPReadyType::UNKNOWN;
  BattleEventType eventType = BattleEventType::UNKNOWN;
};

// Compared with the whole link and with regard to case, so the order of the entries has no effect
// as long as no text occurs twice. "quest" is found here, while "quest/12" goes on to FromPath.
constexpr Word WORDS[] = {
    {"home", HOME},
    {"battle", HOME},
    {"vscpu", HOME, VS_CPU_TOP},
    {"vsplayer", HOME, VS_PLAYER_TOP},
    {"quest", HOME, QUEST_AREA},
    {"kessen", HOME, BATTLE_CATEGORY_DECISIVE},
    {"tower", HOME, BATTLE_CATEGORY_TOWER},
    {"colosseum", HOME, BATTLE_CATEGORY_COLOSSEUM},
    {"focus_dairy_colosseum", HOME, BATTLE_CATEGORY_COLOSSEUM, PvPReadyType::UNKNOWN, BattleEventType::CD},
    {"cup", HOME, BATTLE_CATEGORY_CUP},
    {"skarvel", HOME, BATTLE_CATEGORY_SKARVEL},
    {"skarvel_portal", HOME, SKARVEL_PORTAL},
    {"classmatch", HOME, CLASS_MATCH_TOP},
    {"royal_battle", HOME, ROYAL_BATTLE},
    {"custom", HOME, CUSTOM_BATTLE_TOP},
    {"tavelinviewing", HOME, VIEWING_TOP},
    {"training_match", HOME, PRACTICE_BATTLE_TOP},
    {"focusTrainingBattle", HOME, PRACTICE_BATTLE_TOP},
    {"training_match/id", HOME, PRACTICE_BATTLE_TOP, PvPReadyType::FD},
    {"training_match/friend", HOME, PRACTICE_BATTLE_TOP, PvPReadyType::FL},
    {"training_match/near", HOME, PRACTICE_BATTLE_TOP, PvPReadyType::FN},
    {"trainingBattleNear", HOME, PRACTICE_BATTLE_TOP, PvPReadyType::FN},
    {"training_match/random", HOME, PRACTICE_BATTLE_TOP, PvPReadyType::QU},
    {"mission", HOME, MISSION},
    {"panel_mission", HOME, PANEL_MISSION},
    {"guide", HOME, GUIDE},
    {"profile", HOME, PROFILE_TOP},
    {"tag", HOME, TAG},
    {"title_edit", HOME, TITLE_EDIT},
    {"skillbadge", HOME, SKILL_BADGE_LIST},
    {"cp_ranking", HOME, CP_RANKING},
    {"royalBattleSkillBadge", HOME, ROYAL_BATTLE_SKILL_BADGE_LIST},
    {"cardbox", TabContent::CARD_BOX},
    {"cardbox/deck", TabContent::CARD_BOX, DECK_FORMATION},
    {"event_notification", TabContent::CARD_BOX, CARD_BOX_EVENT_NOTIFICATION},
    {"shop", TabContent::SHOP},
    {"gacha", TabContent::GACHA},
    {"menu", TabContent::MENU},
    {"change_device", TabContent::MENU, WEBVIEW_CHANGE_DEVICE_MENU},
};

// Anywhere in a link; the first one counts.
constexpr Word BATTLE_PATHS[] = {{"vscpu/", HOME, VS_CPU_TOP},
                                 {"vsplayer/", HOME, VS_PLAYER_TOP},
                                 {"quest/", HOME, QUEST_AREA},
                                 {"custom/", HOME, CUSTOM_BATTLE_TOP}};

NavigationLink FromPath(std::string_view text) {
  NavigationLink link{std::string(text)};
  const std::vector<std::string> parts = Split(text, "/");
  const auto leadTo = [&link](TabContent tab, Content::Name content) {
    link.TargetTab = tab, link.TargetContent = content;
  };

  // The first entry of the table that occurs in the text wins, not the one that stands first in
  // the text.
  const auto battle =
      std::ranges::find_if(BATTLE_PATHS, [text](const Word& path) { return Contains(text, path.text); });
  if (battle != std::end(BATTLE_PATHS)) {
    leadTo(battle->tab, battle->content);
    // "quest/12/3" gives BattleId "12" and Tag "3"; "quest/12" gives the same BattleId and an
    // empty Tag. With four parts or more the Tag is empty, too.
    link.TargetOptions = {.Tag = parts.size() == 3 ? parts[2] : "", .BattleId = parts[1]};
  }
  if (text.starts_with("mission/")) {
    leadTo(HOME, MISSION);
    // "mission/daily" names the tab "daily"; with further parts the screen opens without a chosen
    // tab.
    if (parts.size() == 2) link.TargetOptions = {.MissionTabName = parts[1]};
  } else if (text.starts_with("panel_mission/")) {
    leadTo(HOME, PANEL_MISSION);
    link.TargetOptions = {.Tag = parts.back()};
  } else if (Contains(text, "shop/")) {
    // Comes after the battle paths and overrides their destination if both occur. The plain word
    // "shop" does not get here: it is in WORDS and leads to the tab alone.
    leadTo(TabContent::SHOP, SHOP_EVENT_COIN);
    if (parts.size() == 2) link.TargetOptions = {.Tag = parts[1]};
  }
  // A text that matched nothing still gives a link, which holds the text and the default
  // destination.
  return link;
}

// The same tower before the battle and now; nulls when it is not.
std::pair<const TowerAreaModel*, const TowerAreaModel*> SameTower(const AbstractBattleAreaModel* before,
                                                                  const AbstractBattleAreaModel* now) {
  const auto* towerBefore = dynamic_cast<const TowerAreaModel*>(before);
  const auto* towerNow = dynamic_cast<const TowerAreaModel*>(now);
  // The casts give null both for a missing area and for one of another kind, so they must be
  // tested before the Ids are read.
  if (!towerBefore || !towerNow || before->Id != now->Id) return {};
  return {towerBefore, towerNow};
}

}  // namespace

// Asks whether the last win finished the area for the first time: the stage was the last one, was
// not yet clear before the battle, and the area is cleared now. Winning a last stage again that
// was already clear gives false.
bool NavigationOptions::IsQuestAreaFirstCleared(const AbstractBattleAreaModel& currentArea) const {
  const auto& stage = BattleStageJustBefore;
  const bool couldClear = !stage || (stage->IsLastStage && !stage->IsClear());  // a resumed battle does not know it
  return WasQuestWinJustBefore && couldClear && currentArea.IsCleared();
}

// Compares the progress reward of the same colosseum before and after: index 1 before and 2 now is
// true, while an unchanged index or another colosseum is false.
bool NavigationOptions::DidGetRewardByColosseumJustBefore(const AbstractBattleAreaModel* currentColosseum) const {
  const auto* before = dynamic_cast<const ColosseumAreaModel*>(BattleAreaJustBefore.get());
  const auto* now = dynamic_cast<const ColosseumAreaModel*>(currentColosseum);
  return before && now && before->Id == now->Id && before->GetProgressRewardIndex() < now->GetProgressRewardIndex();
}

// Gives the index of the stage that was just cleared, or -1 for none. The focus moves to lower
// indices on the way: from 3 to 2 the answer is 3, and an unchanged focus gives -1. Once all
// stages are cleared the answer is 0, unless they were so before the battle, which gives -1.
int NavigationOptions::GetClearIndexByTowerJustBefore(const AbstractBattleAreaModel* currentTowerArea) const {
  const auto [before, now] = SameTower(BattleAreaJustBefore.get(), currentTowerArea);
  if (!before || before->IsAllStagesCleared) return -1;
  if (now->IsAllStagesCleared) return 0;
  return now->CurrentFocusStageIndex < before->CurrentFocusStageIndex ? before->CurrentFocusStageIndex : -1;
}

// A focus that has not moved means that the stage was not won: 3 before and 3 now is a loss. A
// tower without tryable stages left, before or now, is excluded, since nothing in it could move
// the focus.
bool NavigationOptions::DidLoseTowerJustBefore(const AbstractBattleAreaModel* currentTowerArea) const {
  const auto [before, now] = SameTower(BattleAreaJustBefore.get(), currentTowerArea);
  return before && !before->IsAllTryableStagesCleared() && !now->IsAllTryableStagesCleared() &&
         before->CurrentFocusStageIndex == now->CurrentFocusStageIndex;
}

// Only an empty text gives no link; an unknown one still gives a link from FromPath.
std::optional<NavigationLink> NavigationLink::Create(std::string_view link) {
  if (link.empty()) return std::nullopt;
  const auto word = std::ranges::find(WORDS, link, &Word::text);
  if (word == std::end(WORDS)) return FromPath(link);
  return NavigationLink{std::string(link),
                        word->tab,
                        word->content,
                        {.PvPReadyType = word->readyType, .BattleEventType = word->eventType}};
}

bool NavigationLink::IsURLValue(std::string_view link) {
  return Contains(link, URL_MARK);
}

void NavigationLink::OpenURL(std::string_view link) {
  if (!IsURLValue(link)) return;
  TopInfoAPICache().Clear();  // to follow it may be a mission, which the home counts
  const std::string_view url = link.substr(URL_MARK.size());
  const std::string& session = UserManager::Instance().Session.Session;
  // The session is added only to an address that IsOurPage accepts, after Secured; another one is
  // opened unchanged and without it.
  GamePlatform().device->OpenUrl(ServerClient::IsOurPage(url) ? UrlUtils::Add(Secured(url), "session", session)
                                                              : std::string(url));
}

bool NavigationLink::IsClipboardLink(std::string_view link) {
  return Contains(link, CLIPBOARD_MARK);
}

// "clip/ABC;Copied" gives "ABC" and "Copied". Without a semicolon the second text is empty, and so
// it is with more than one, because the parts are then not exactly two.
NavigationLink::Clipboard NavigationLink::ClipboardLinkInfo(std::string_view link) {
  const std::vector<std::string> parts = Split(link, ";");
  return {parts.empty() ? "" : Replace(parts[0], CLIPBOARD_MARK, ""), parts.size() == 2 ? parts[1] : ""};
}

}  // namespace game
