/*
 * Reads buttons and content lists from a server's JSON, and maps screens to link words and classes
 * to music. A button resolves its link to a screen once, when it is built, while its period is
 * checked against the time passed in at each call. Recommended contents are the unlocked ones
 * renamed to their pictures. Links are read and written through separate tables, so a word from
 * GetLink need not lead back to its screen.
 */
#include "game/definitions/app/content_links.h"

#include "game/base/time/session_period.h"
#include "game/definitions/app/app_model.h"
#include "game/definitions/app/json_lists.h"
#include "game/definitions/app/navigation_styles.h"
#include "game/definitions/app/screens/cards.h"
#include "game/definitions/app/screens/gacha.h"
#include "game/definitions/app/screens/home.h"
#include "game/definitions/app/screens/missions.h"
#include "game/definitions/app/screens/modes.h"
#include "game/definitions/app/screens/quests.h"
#include "game/definitions/app/screens/tournaments.h"

namespace game {
namespace {

// Not the reverse of GetLink: "event" leads to BATTLE_CATEGORY_DECISIVE, for which GetLink gives
// "kessen". Of these three words only "gacha" works both ways. Other links give UNKNOWN.
Content::Name ContentOf(std::string_view link) {
  return link == "gacha"                ? Content::GACHA_TOP
         : link == "event"              ? Content::BATTLE_CATEGORY_DECISIVE
         : link == "custom_battle_open" ? Content::CUSTOM_BATTLE_BATTLE_TERM
                                        : Content::UNKNOWN;
}

}  // namespace

// Times default to -1, which IsInSession takes as no end. ToContent reads Link, so Link must stay
// declared before it in the struct: members are initialised in that order.
ButtonLinkInfo::ButtonLinkInfo(const JsonNode& node)
    : Name(AppModel::ParseJSONValue(node, "name", "")),
      Icon(AppModel::ParseEnum(node, "icon", IconType::UNKNOWN)),
      Link(AppModel::ParseJSONValue(node, "link", "")),
      FromTime(AppModel::ParseJSONValue(node, "from_time", -1.0)),
      ToTime(AppModel::ParseJSONValue(node, "to_time", -1.0)),
      ToContent(ContentOf(Link)) {}

// Both times keep their default of 0, so such a button is always in session.
ButtonLinkInfo::ButtonLinkInfo(std::string_view buttonText, std::string_view link)
    : Name(buttonText), Link(link), ToContent(ContentOf(link)) {}

// Without an end the start is not looked at either: a FromTime in the future does not hold the
// button back.
bool ButtonLinkInfo::IsInSession(double now) const {
  return ToTime <= 0 || game::IsInSession(FromTime, ToTime, now);
}

std::vector<std::string> RecommendContents(const JsonNode& array) {
  std::vector<std::string> names = UnlockContents(array);
  // "colosseum" becomes "rank_super_colosseum"; any other name just gets the prefix, as "quest"
  // becomes "rank_quest".
  for (std::string& name : names) name = "rank_" + (name == "colosseum" ? "super_colosseum" : name);
  return names;
}

std::vector<std::string> UnlockContents(const JsonNode& array) {
  return TextsOfArray(array);
}

// The special words come first, then the name of the enum member, then the bare number for a value
// without a name. UNKNOWN is listed so that it gives an empty text and not its own name.
std::string ContentDefinition::GetLink(Content::Name content) {
  using namespace Content;
  static constexpr std::pair<Content::Name, std::string_view> words[] = {
      {UNKNOWN, ""},
      {BATTLE_CATEGORY_DECISIVE, "kessen"},
      {VS_CPU_TOP, "vscpu"},
      {VS_PLAYER_TOP, "vsplayer"},
      {FOCUS_DAIRY_COLOSSEUM, "focus_dairy_colosseum"},
      {PRACTICE_BATTLE_TOP, "training_match"},
      {BATTLE_TOP, "home"},
      {QUEST_AREA, "quest"},
      {CLASS_MATCH_TOP, "classmatch"},
      {CARD_BOX_TOP, "cardbox"},
      {CARD_BOX_EVENT_NOTIFICATION, "event_notification"},
      {GACHA_TOP, "gacha"},
      {MISSION, "mission"},
      {GUIDE, "guide"},
      {PANEL_MISSION, "panel_mission"},
  };
  for (const auto& [screen, word] : words) {
    if (screen == content) return std::string(word);
  }
  const std::string_view name = EnumName(content);
  return name.empty() ? NumberText(static_cast<int>(content)) : std::string(name);
}

std::string_view ClassMatchBGM::Get(ClassMatchId classId, std::string_view defaultMusic) {
  static constexpr std::string_view music[] = {"mus022", "mus023", "mus024", "mus025", "mus026"};
  const int place = static_cast<int>(classId) - static_cast<int>(ClassMatchId::BR_3);  // four classes share one
  // BR_3 to three places above it play "mus022", place 4 starts "mus023", and place 19 is the last
  // with "mus026". Outside the 20 places the caller's own view is returned, so its text must
  // outlive the result.
  return place < 0 || place >= 20 ? defaultMusic : music[place / 4];
}

}  // namespace game
