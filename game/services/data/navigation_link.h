// Where a navigation leads: a tab, a screen and options; and the words by which servers and finished battles say so.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/definitions/app/screens.h"
#include "game/services/app/tab_content.h"

namespace game {

class AbstractBattleAreaModel;
struct BattleStageModel;
struct IShopItemCardTradeNotification;
enum class BattleEventType;
enum class GestureType;
enum class PvPReadyType;

// What a text means for a screen is that screen's own matter. Empty texts are absent.
struct NavigationOptions {
  std::string Tag{};
  int DeckNo = 0;
  std::string CardUqId{}, CardId{};
  std::string BattleId{};
  std::vector<std::string> BattleIds{};
  std::string MissionTabName{};
  game::PvPReadyType PvPReadyType{};
  game::BattleEventType BattleEventType{};
  // As they were before the battle that was just played.
  std::shared_ptr<const AbstractBattleAreaModel> BattleAreaJustBefore{};
  std::shared_ptr<const BattleStageModel> BattleStageJustBefore{};
  bool WasQuestWinJustBefore = false;
  GestureType SwipedGestureType{};
  bool MuteBGM = false;
  std::shared_ptr<const IShopItemCardTradeNotification> ShopItemCardTrade{};
  bool IsBeginnerDeck = false;  // a beginner's deck has just been completed

  // What that battle has changed; the argument is the same area as the server tells it now.
  bool IsQuestAreaFirstCleared(const AbstractBattleAreaModel& currentArea) const;
  bool DidGetRewardByColosseumJustBefore(const AbstractBattleAreaModel* currentColosseum) const;
  int GetClearIndexByTowerJustBefore(
      const AbstractBattleAreaModel* currentTowerArea) const;  // -1: no floor was cleared
  bool DidLoseTowerJustBefore(const AbstractBattleAreaModel* currentTowerArea) const;
};

struct NavigationLink {
  std::string Link{};
  TabContent TargetTab = TabContent::UNKNOWN;  // UNKNOWN: the text leads nowhere
  Content::Name TargetContent{};
  NavigationOptions TargetOptions{};

  static std::optional<NavigationLink> Create(std::string_view link);  // nothing for an empty text

  // "link_to:ADDRESS" is opened in the browser, with the player's session.
  static bool IsURLValue(std::string_view link);
  static void OpenURL(std::string_view link);

  // "clip/TEXT;LINK" copies the text, then follows the link if there is one.
  struct Clipboard {
    std::string text, link;
  };
  static bool IsClipboardLink(std::string_view link);
  static Clipboard ClipboardLinkInfo(std::string_view link);
};

namespace WebViewLink {

inline constexpr std::string_view GLORY_MODE_SKILL_BADGE = "gloryModeSkillBadge";
inline bool ToGloryModeSkillBadge(std::string_view closingValue) {
  return closingValue == GLORY_MODE_SKILL_BADGE;
}

}  // namespace WebViewLink
}  // namespace game
