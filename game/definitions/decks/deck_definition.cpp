/*
 * Answers what screens show for a kind or type of deck, mostly by looking up a row in a constant
 * table. The two Of functions turn an enum's number into a row and fall back to a neutral one, so
 * the getters below them need no checks of their own. The views they return point into these
 * tables and stay valid for the whole run. The remaining functions translate between DeckKind and
 * the other numberings that name decks.
 */
#include "game/definitions/decks/deck_definition.h"

#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "game/definitions/app/navigation_styles.h"
#include "game/definitions/battles/versus_boards.h"

namespace game {
namespace {

struct KindRow {
  std::string_view name;
  std::string_view shortName;
  std::string_view icon;
  NavigationBarStyle style;
  NavigationBarTitleIcon titleIcon;
  std::string_view subTitle;
};

using enum NavigationBarStyle;
using Title = NavigationBarTitleIcon;

// Stands for UNKNOWN, for the gap at 6, which DeckKind leaves out, and for numbers past the table.
// The gap needs its row, or the kinds from COLOSSEUM_A (7) on would show their neighbours' names.
constexpr KindRow NO_KIND = {"UNKNOWN", "UNKNOWN", "", BROWN, Title::UNKNOWN, ""};

// By the kind's number.
constexpr auto KINDS = std::to_array<KindRow>({
    NO_KIND,
    {"基本デッキ", "基本デッキ", "Icon_DeckNormal", BROWN, Title::UNKNOWN, ""},
    {"カップ戦専用デッキ", "カップ戦専用", "Icon_DeckCup", PURPLE, Title::CUP, "カップ戦"},
    {"お試しデッキ", "お試しデッキ", "Icon_DeckTrial", BROWN, Title::UNKNOWN, ""},
    {"シーズン専用デッキ", "シーズン専用", "Icon_DeckSeasonMatch", NAVY, Title::SEASON_MATCH, "シーズンマッチ"},
    {"白の塔専用デッキ", "白の塔専用", "Icon_DeckTower", PURPLE, Title::TOWER, "塔"},
    NO_KIND,
    {"闘技場専用デッキA", "闘技場専用A", "Icon_DeckColosseum_A", PURPLE, Title::COLOSSEUM, "超コロシアム"},
    {"闘技場専用デッキB", "闘技場専用B", "Icon_DeckColosseum_B", PURPLE, Title::COLOSSEUM, "超コロシアム"},
    {"闘技場専用デッキC", "闘技場専用C", "Icon_DeckColosseum_C", PURPLE, Title::COLOSSEUM, "超コロシアム"},
    {"ロイヤル専用デッキ", "ロイヤル専用", "Icon_DeckRoyalBattle", GRAY, Title::ROYAL_BATTLE, "ロイヤルバトル"},
    {"グローリー専用デッキ", "グローリー専用", "Icon_GloryMode", NAVY, Title::GLORY_MODE, "グローリー専用デッキ"},
});

const KindRow& Of(DeckKind kind) {
  // A negative number becomes a huge index in the unsigned cast, so the one comparison below
  // covers both ends.
  const auto index = static_cast<std::size_t>(kind);
  return index < KINDS.size() ? KINDS[index] : NO_KIND;
}

struct TypeRow {
  std::string_view name;
  std::string_view shortName;
  std::string_view description;
};

const TypeRow& Of(DeckType type) {
  static constexpr TypeRow none = {"指定なし", "指定なし", ""};
  // In the order of DeckType's numbers, whose names differ from the titles: COMBINATION (1) shows
  // as 神, CONTROL (2) as 魔, BEATDOWN (3) as 竜 and DECK (4) as the mixed deck.
  static constexpr TypeRow types[] = {
      none,
      {"神デッキ", "神", "神デッキは神駒10体以上で構成されるデッキです。"},
      {"魔デッキ", "魔", "魔デッキは魔駒10体以上で構成されるデッキです。"},
      {"竜デッキ", "竜", "竜デッキは竜駒10体以上で構成されるデッキです。"},
      {"混合デッキ", "混合", "混合デッキは神駒・魔駒・竜駒がそれぞれ4体以上で構成されるデッキです。"},
  };
  const auto index = static_cast<std::size_t>(type);
  return index < std::size(types) ? types[index] : none;
}

}  // namespace

namespace DeckDefinition {

std::string_view Name(DeckKind kind) {
  return Of(kind).name;
}
std::string_view ShortName(DeckKind kind) {
  return Of(kind).shortName;
}
std::string_view IconName(DeckKind kind) {
  return Of(kind).icon;
}
NavigationBarStyle NavigationStyle(DeckKind kind) {
  return Of(kind).style;
}
NavigationBarTitleIcon NavigationTitleIcon(DeckKind kind) {
  return Of(kind).titleIcon;
}
std::string_view NavigationSubTitle(DeckKind kind) {
  return Of(kind).subTitle;
}

std::string ToLower(DeckKind kind) {
  const std::string_view name = EnumName(kind);
  // Where the enum has no name for the kind, its number is sent as text, so the result is not
  // empty.
  return name.empty() ? NumberText(static_cast<int>(kind)) : engine::ToLower(name);
}

// Every kind but the two named ones gets Skarvel's collection, so a NORMAL deck under a Skarvel
// rule finds the right one. Whether adjustments apply at all is for UseSkillAdjust to say. The
// result refers to the caller's collection and must not outlive it.
const game::SkillAdjustCollection& SkillAdjustCollection(DeckKind kind, const SkillAdjusts& adjusts) {
  return IsGloryModeDeck(kind) ? adjusts.GloryMode : IsRoyalBattle(kind) ? adjusts.RoyalBattle : adjusts.Skarvel;
}

std::string_view SkillBadgeTitle(DeckKind kind) {
  return IsGloryModeDeck(kind) ? "専用スキルバッジ情報" : "スキルバッジ情報";
}

DeckKind FromUseDeck(int useDeck) {
  // The position is the old number, not that of DeckKind: 3 gives CLASS_MATCH (4) and 8 gives CUP
  // (2). Both 1 and 2 mean NORMAL; UsableTrialDeck tells them apart.
  static constexpr DeckKind kinds[] = {DeckKind::UNKNOWN,     DeckKind::NORMAL,      DeckKind::NORMAL,
                                       DeckKind::CLASS_MATCH, DeckKind::COLOSSEUM_A, DeckKind::COLOSSEUM_B,
                                       DeckKind::COLOSSEUM_C, DeckKind::UNKNOWN,     DeckKind::CUP};
  return useDeck >= 0 && useDeck < static_cast<int>(std::size(kinds)) ? kinds[useDeck] : DeckKind::UNKNOWN;
}

DeckKind ToDeckKind(DeckLimitCardType limitCardType) {
  switch (limitCardType) {
    case DeckLimitCardType::SKARVEL:
      return DeckKind::CLASS_MATCH;
    case DeckLimitCardType::GLORY_MODE:
      return DeckKind::GLORY_MODE;
    case DeckLimitCardType::ROYAL_BATTLE:
      return DeckKind::ROYAL_BATTLE;
    default:
      return DeckKind::UNKNOWN;
  }
}

std::string_view Name(DeckType type) {
  return Of(type).name;
}
std::string_view ShortName(DeckType type) {
  return Of(type).shortName;
}
std::string_view Description(DeckType type) {
  return Of(type).description;
}
std::string_view Title(DeckRecommendType type) {
  return IsBeginner(type) ? "ビギナー編成" : "オススメ編成";
}

}  // namespace DeckDefinition
}  // namespace game
