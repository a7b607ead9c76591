/*
 * Answers how a bitmap number of a given style is drawn and whether a style or text needs special
 * handling. Small constexpr helpers, one per family of digits, fill in the rows of STYLES, and
 * FindNumberStyleData reaches a row through an array indexed by the style. The result names the
 * base style whose digits are borrowed, and that base style, not the one asked for, is what
 * HasItalicKerning expects. The lists behind the three yes-or-no functions are kept apart from the
 * table, so a new row changes none of their answers. Separately, static initialisation registers
 * the class names with engine::Symbols.
 */
#include "game/ui/widgets/numbers/number_style.h"

#include <algorithm>
#include <array>

#include "engine/display/symbols.h"
#include "game/definitions/battles/match_results.h"
#include "game/models/modes/class_match.h"
#include "game/ui/widgets/texts/text_colors.h"

namespace game {
namespace {

using enum NumberStyle;
using namespace NumberColors;

// `using enum` puts the style names into this same scope, so a style called WHITE or BLACK would
// clash with these two.
constexpr Color WHITE{1, 1, 1, 1}, BLACK{0, 0, 0, 1};

// --- The families of digits with what all their styles share

constexpr NumberStyleData Outlined(Color base, Color overlay) {
  // The one helper that sets the outline flag. No colour goes with the outline: a row chooses base
  // and overlay, and the highlight keeps its default.
  return {WHITE84, 100, 84, true, true, false, base, overlay};
}
constexpr NumberStyleData Slanted(Color base, Color overlay) {
  // WHITE84I lends its digits and is a style with a row of its own as well. PURPLE84I therefore
  // points to WHITE84I, and WHITE84I points to itself.
  return {WHITE84I, 100, 84, false, true, false, base, overlay};
}
constexpr NumberStyleData Bold(Color base, Color overlay, int size = 96) {
  // With the default size of 96 a digit takes 48 in a row, where the outlined and slanted families
  // take 50. ORANGE84B, ICEBLUE84B and DARK_ORANGE84B pass 100 and so are spaced at 50, although
  // they borrow the same digits.
  return {WHITE84B, size, 84, false, true, false, base, overlay};
}
constexpr NumberStyleData Plain(Color color) {
  // One colour is enough because all three layer flags are off; overlay and highlight stay at
  // their defaults.
  return {WHITE100, 100, 100, false, false, false, color};
}
constexpr NumberStyleData PlainSlanted(Color color) {
  // The digits come from WHITE100ibase, not from WHITE100i. The latter is a style with artwork of
  // its own, and IsSingleLayer is true for it but false for SILVER100i and the others made here.
  return {WHITE100ibase, 100, 100, false, false, false, color};
}
constexpr NumberStyleData Shaded(Color base, Color overlay, Color highlight) {
  // The order is base, overlay, highlight. All three have the same type, so a swapped pair still
  // compiles and shows only on the screen.
  return {WHITE164, 164, 164, false, true, true, base, overlay, highlight};
}
constexpr NumberStyleData ClassText(Color base, Color overlay, Color highlight) {
  // Measures and layers equal those of Shaded, but the other family changes the kerning:
  // HasItalicKerning is true for WHITE164 and false for CLASS_TEXT2.
  return {CLASS_TEXT2, 164, 164, false, true, true, base, overlay, highlight};
}
constexpr NumberStyleData Grade(Color base, Color overlay) {
  // The highlight is fixed at opaque white, so an active grade and its inactive twin differ in
  // base and overlay alone.
  return {WHITE42, 42, 42, false, true, true, base, overlay, WHITE};
}

struct Row {
  NumberStyle style;
  // FindNumberStyleData hands out the address of this member, so the rows have to live as long as
  // the program.
  NumberStyleData data;
};
// The order of the rows does not matter, but a style should appear once: the index is filled from
// top to bottom, and a second row would silently replace the first. Rows written without a helper
// have measures that no family shares. The last group mostly names itself as base, meaning artwork
// of its own with no layers to colour; RED84B_FOR_MAX is the exception, as it borrows WHITE_BASE
// and tints it. STARS_YELLOW borrows the digits of PlainSlanted, but with 84 and 61 in place of
// 100 and 100.
constexpr Row STYLES[] = {
    {BLUE84, Outlined(BlueBase, BlueOverlay)},
    {GRAY84, Outlined(GrayBase, GrayOverlay)},
    {GREEN84, Outlined(GreenBase, GreenOverlay)},
    {ORANGE84, Outlined(OrangeBase, OrangeOverlay)},
    {PURPLE84, Outlined(PurpleBase, PurpleOverlay)},
    {RED84, Outlined(RedBase, RedOverlay)},
    {RED_PURPLE84, Outlined(RedPurpleBase, RedPurpleOverlay)},
    {RED_ORANGE84, Outlined(RedOrangeBase, RedOrangeOverlay)},
    {PINK84, Outlined(PinkBase, PinkOverlay)},
    {LIGHTYELLOW84, Outlined(LightYellowBase, LightYellowOverlay)},
    {YELLOW84, Outlined(YellowBase, YellowOverlay)},
    {SOULBLUE84, Outlined(SoulBlueBase, SoulBlueOverlay)},

    {BLUE84I, Slanted(BlueBase, BlueOverlay)},
    {GREEN84I, Slanted(GreenBase, GreenOverlay)},
    {ORANGE84I, Slanted(OrangeBase, OrangeOverlay)},
    {LIGHTBLUE84I, Slanted(LightBlueBase, LightBlueOverlay)},
    {ICEBLUE84I, Slanted(IceBlueBase, IceBlueOverlay)},
    {PURPLE84I, Slanted(PurpleBase, PurpleOverlay)},
    {RED84I, Slanted(RedBase, RedOverlay)},
    {RED_PURPLE84I, Slanted(RedPurpleBase, RedPurpleOverlay)},
    {RED_ORANGE84I, Slanted(RedOrangeBase, RedOrangeOverlay)},
    {WHITE84I, Slanted(WhiteBase, WhiteOverlay)},
    {LIGHTYELLOW84I, Slanted(LightYellowBase, LightYellowOverlay)},
    {YELLOW84I, Slanted(YellowBase, YellowOverlay)},
    {WAVE84I, Slanted(WaveBase, WaveOverlay)},
    {WHITE_MASK, Slanted(WhiteOverlay, WhiteOverlay)},

    {BLUE84B, Bold(BlueBase, BlueOverlay)},
    {GREEN84B, Bold(GreenBase, GreenOverlay)},
    {LIGHTBLUE84B, Bold(LightBlueBase, LightBlueOverlay)},
    {PURPLE84B, Bold(PurpleBase, PurpleOverlay)},
    {RED84B, Bold(RedBase, RedOverlay)},
    {RED_PURPLE84B, Bold(RedPurpleBase, RedPurpleOverlay)},
    {RED_ORANGE84B, Bold(RedOrangeBase, RedOrangeOverlay)},
    {WHITE84B, Bold(WhiteBase, WhiteOverlay)},
    {LIGHTYELLOW84B, Bold(LightYellowBase, LightYellowOverlay)},
    {YELLOW84B, Bold(YellowBase, YellowOverlay)},
    {SOULBLUE84B, Bold(SoulBlueBase, SoulBlueOverlay)},
    {ORANGE84B, Bold(OrangeBase, OrangeOverlay, 100)},
    {ICEBLUE84B, Bold(IceBlueBase, IceBlueOverlay, 100)},
    {DARK_ORANGE84B, Bold(Orange, Orange, 100)},
    {SKILL_BADGE_GRAY_84B, Bold({89 / 255.0f, 89 / 255.0f, 89 / 255.0f, 1}, GrayOverlay)},

    {YELLOW100, Plain(Yellow)},
    {SKYBLUE100, Plain(SkyBlue)},
    {PURPLE100, Plain(Purple)},
    {SILVER100, Plain(Silver)},
    {RED100, Plain(Red)},
    {WHITE100, Plain(WHITE)},
    {PINK100, Plain(Pink)},
    {VERY_SOFT_PINK100, Plain(VerySoftPink)},
    {PURE_PINK100, Plain(PurePink)},
    {ORANGE100, Plain(Orange)},
    {VERY_SOFT_ORANGE100, Plain(VerySoftOrange)},
    {GOLD100, Plain(Gold)},
    {BLACK100, Plain(BLACK)},
    {EMERALD100, Plain(Emerald)},
    {BEIGE100, Plain(Beige)},
    {VERY_PARE_CYAN100, Plain(VeryPaleCyan)},
    {WHITEPURPLE100, Plain(WhitePurple)},
    {LIGHTGREEN100, Plain(LightGreen)},
    {CREAM100, Plain(Cream)},
    {BROWN100, Plain(Brown)},
    {BATTLE_COIN100, Plain(BattleCoin100)},
    {MIDDLEGREEN100, Plain(MiddleGreen)},
    {SHOP_GROUP_YELLOW100, Plain(ShopGroupYellow100)},
    {DARK_BROWN100, Plain(DarkBrown)},
    {RoyalMedal1_100, Plain(RoyalMedal1)},
    {RoyalMedal2_100, Plain(RoyalMedal2)},
    {RoyalMedal3_100, Plain(RoyalMedal3)},
    {SKIN_COIN, Plain(SkinCoin)},

    {SILVER100i, PlainSlanted(Silver)},
    {YELLOW100i, PlainSlanted(Yellow)},
    {ORANGE100i, PlainSlanted(Orange)},
    {GOLD100i, PlainSlanted(Gold)},
    {CREAM100i, PlainSlanted(Cream)},
    {CHROMIUM100i, PlainSlanted(Chromium)},
    {BRONZE100i, PlainSlanted(Bronze)},
    {BLACK100i, PlainSlanted(BLACK)},
    {SKYBLUE100i, PlainSlanted(SkyBlue)},
    {BLUE100i, PlainSlanted(Blue100i)},
    {CLASS_SIMBOL_SILVER, PlainSlanted(ClassSimbolSilver)},
    {CLASS_SIMBOL_YELLOW, PlainSlanted(ClassSimbolYellow)},
    {CLASS_SIMBOL_PURPLE, PlainSlanted(ClassSimbolPurple)},
    {CLASS_SIMBOL_PURPLE2, PlainSlanted(ClassSimbolPurple2)},
    {CLASS_SIMBOL_RED, PlainSlanted(ClassSimbolRed)},
    {CLASS_BATTLE_RECORD100i, PlainSlanted(ClassBattleRecord100)},
    {CLASS_DIAMOND100i, PlainSlanted(ClassDiamond100)},
    {CUSTOM_LIGHT_YELLOW100i, PlainSlanted(LightYellow100)},
    {LIGHT_CREAM100i, PlainSlanted(LightCream)},
    {ROYAL_GRAY, PlainSlanted(Gray)},
    {GLORY_POINT164, PlainSlanted(CorvaneText::COLOR_CLASS_DIAMOND_DARK)},
    {GLORY_HIGHEST_POINT164, PlainSlanted(CorvaneText::COLOR_GLORY_HIGHEST_POINT_COLOR)},
    {STARS_YELLOW, {WHITE100ibase, 84, 61, false, false, false, StarsNumberYellow}},

    {RED164, Shaded(Red164Base, Red164Overlay, Red164Highlight)},
    {GOLD164, Shaded(Gold164Base, Gold164Overlay, Gold164Highlight)},
    {CHROMIUM164, Shaded(Chromium164Base, Chromium164Overlay, Chromium164Highlight)},
    {BRONZE164, Shaded(Bronze164Base, Bronze164Overlay, Bronze164Highlight)},
    {SILVER164, Shaded(Silver164Base, Silver164Overlay, Silver164Highlight)},
    {PURPLE164, Shaded(Purple164Base, Purple164Overlay, Purple164Highlight)},
    {CLASS_DIAMOND164, Shaded(ClassDiamond164Base, ClassDiamond164Overlay, ClassDiamond164Highlight)},
    {CLASS_PLATINUM164, Shaded(ClassPlatinum164Base, ClassPlatinum164Overlay, ClassPlatinum164Highlight)},
    {CLASS_GOLD164, Shaded(ClassGold164Base, ClassGold164Overlay, ClassGold164Highlight)},
    {CLASS_SILVER164, Shaded(ClassSilver164Base, ClassSilver164Overlay, ClassSilver164Highlight)},
    {CLASS_BRONZE164, Shaded(ClassBronze164Base, ClassBronze164Overlay, ClassBronze164Highlight)},
    {TOWER_GOLD164, Shaded(TowerGold164Base, TowerGold164Overlay, TowerGold164Highlight)},
    {STARS_NUMBER, Shaded(StarsNumberBase, StarsNumberOverlay, StarsNumberHighlight)},
    {ROYAL_SILVER, Shaded(BOCountBase, BOCountOverlay, BOCountHighlight)},
    {YELLOW164, Shaded(YellowBase, YellowOverlay, WHITE)},
    {WHITE164i, Shaded(WHITE, WHITE, BLACK)},

    {CLASS_TEXT2_DIAMOND164, ClassText(ClassDiamond164Base, ClassDiamond164Overlay, ClassDiamond164Highlight)},
    {CLASS_TEXT2_PLATINUM164, ClassText(ClassPlatinum164Base, ClassPlatinum164Overlay, ClassPlatinum164Highlight)},
    {CLASS_TEXT2_GOLD164, ClassText(ClassGold164Base, ClassGold164Overlay, ClassGold164Highlight)},
    {CLASS_TEXT2_SILVER164, ClassText(ClassSilver164Base, ClassSilver164Overlay, ClassSilver164Highlight)},
    {CLASS_TEXT2_BRONZE164, ClassText(ClassBronze164Base, ClassBronze164Overlay, ClassBronze164Highlight)},
    {CLASS_TEXT2_GLORY164, ClassText(Glory164Base, Glory164Overlay, Glory164Highlight)},

    {ROYAL_GRADE1, Grade(Grade1Base, Grade1Overlay)},
    {ROYAL_GRADE1_INACTIVE, Grade(Grade1Base_InActive, Grade1Overlay_InActive)},
    {ROYAL_GRADE2, Grade(Grade2Base, Grade2Overlay)},
    {ROYAL_GRADE2_INACTIVE, Grade(Grade2Base_InActive, Grade2Overlay_InActive)},
    {ROYAL_GRADE3, Grade(Grade3Base, Grade3Overlay)},
    {ROYAL_GRADE3_INACTIVE, Grade(Grade3Base_InActive, Grade3Overlay_InActive)},
    {ROYAL_GRADE4, Grade(Grade4Base, Grade4Overlay)},
    {ROYAL_GRADE4_INACTIVE, Grade(Grade4Base_InActive, Grade4Overlay_InActive)},
    {ROYAL_GRADE5, Grade(Grade5Base, Grade5Overlay)},
    {ROYAL_GRADE5_INACTIVE, Grade(Grade5Base_InActive, Grade5Overlay_InActive)},

    {STRIPE84, {STRIPE84, 100, 84}},
    {STRIPE_PB_84, {STRIPE_PB_84, 100, 84}},
    {GREEN_PURPLE84I, {GREEN_PURPLE84I, 100, 84}},
    {WAVE84, {WAVE84, 100, 84}},
    {RAINBOW84B, {RAINBOW84B, 96, 84}},
    {WAVE84B, {WAVE84B, 96, 84}},
    {BLUE27, {BLUE27, 34, 27}},
    {YELLOW27, {YELLOW27, 34, 27}},
    {YELLOW61, {YELLOW61, 84, 61}},
    {ORANGE114, {ORANGE114, 140, 114}},
    {WHITE114, {WHITE114, 140, 114}},
    {RED126, {RED126, 150, 126}},
    {GREEN126, {GREEN126, 150, 126}},
    {GOLD_PLATE_BLACK54, {GOLD_PLATE_BLACK54, 54, 54}},
    {GOLD_PLATE_RED54, {GOLD_PLATE_RED54, 54, 54}},
    {SUNRISE54, {SUNRISE54, 54, 54}},
    {MAC_GREEN, {MAC_GREEN, 54, 54}},
    {WHITE100i, {WHITE100i, 100, 100}},
    {SEASON_MATCH_LEADER, {SEASON_MATCH_LEADER, 32, 32}},
    {RED84B_FOR_MAX, {WHITE_BASE, 96, 84, false, false, false, PurePink}},
};

// Taken from the last name in the enum. A style added behind that one lies outside the index:
// FindNumberStyleData gives null for it, and a row for it in STYLES fails to compile.
constexpr std::size_t COUNT = static_cast<std::size_t>(GLORY_HIGHEST_POINT164) + 1;

// This cannot be read off the layer flags. RED100 has all three flags off, just like BLUE27, yet
// only BLUE27 belongs here.
constexpr NumberStyle SINGLE_LAYER[] = {RAINBOW84B,
                                        GREEN_PURPLE84I,
                                        STRIPE84,
                                        STRIPE_PB_84,
                                        BLUE27,
                                        YELLOW27,
                                        YELLOW61,
                                        ORANGE114,
                                        WHITE114,
                                        WHITE100i,
                                        GOLD_PLATE_BLACK54,
                                        GOLD_PLATE_RED54,
                                        RED126,
                                        GREEN126,
                                        SUNRISE54,
                                        RED84B_FOR_MAX,
                                        MAC_GREEN,
                                        WAVE84,
                                        WAVE84B,
                                        ROYAL_GOLD_114,
                                        WHITE50};

// Matched against base styles, so one family name covers all styles that borrow from it. WHITE84I
// stands for PURPLE84I, RED84I and the rest of the slanted ones, which are not listed themselves.
constexpr NumberStyle ITALIC_KERNING[] = {
    WHITE84I, GREEN_PURPLE84I, WHITE100i, STRIPE84, STRIPE_PB_84, BLUE84,    GRAY84,   GREEN84,
    ORANGE84, PINK84,          PURPLE84,  RED84,    RED_PURPLE84, WHITE84,   YELLOW84, WHITE100ibase,
    WHITE164, ORANGE114,       WHITE114,  RED126,   GREEN126,     SOULBLUE84};

// The part before the underscore and the digit behind it form one name, so "Go_2" is a single clip
// and not four characters.
constexpr std::string_view SINGLE_CLIP_TEXTS[] = {
    "max",  "lv",   "pt",   "minus", "ranking", "streak", "win",  "provisional", "Di_0", "Di_1",
    "Di_2", "Di_3", "Pl_0", "Pl_1",  "Pl_2",    "Pl_3",   "Go_0", "Go_1",        "Go_2", "Go_3",
    "Si_0", "Si_1", "Si_2", "Si_3",  "Br_0",    "Br_1",   "Br_2", "Br_3",        "Gl_0"};

// As they are called everywhere else.
const bool CLASSES_ARE_NAMED = [] {
  using namespace ClassMatchDefinition;
  // Walks the enum by its numeric values, both ends included. This needs BR_3 to be the lowest and
  // DI_0 the highest, with no gaps between them; a class placed outside that range would get no
  // word here.
  for (int id = static_cast<int>(ClassMatchId::BR_3); id <= static_cast<int>(ClassMatchId::DI_0); ++id) {
    const auto classId = static_cast<ClassMatchId>(id);
    // The first argument is the short name, of the kind listed in SINGLE_CLIP_TEXTS, and the
    // second is the name shown to players.
    engine::Symbols::AddGlyphWord(GetString(classId), GetClassName(classId));
  }
  // Needs a call of its own because its name comes from the glory mode message and not from
  // GetClassName.
  engine::Symbols::AddGlyphWord("Gl_0", GloryModeLastSeasonResultMessage::LastRankName);
  // The value carries no information. It gives the constant something to hold, so that the lambda
  // runs once during static initialisation.
  return true;
}();

}  // namespace

// The pointer leads into a constant table: it stays valid for the whole run, must not be freed,
// and is the same for repeated calls with one style.
const NumberStyleData* FindNumberStyleData(NumberStyle style) {
  // Built by the compiler, so a call costs one bounds check and one array access, with no search
  // through the rows.
  static constexpr auto BY_STYLE = [] {
    // The braces set all entries to null, which is what remains for styles without a row, such as
    // UNKNOWN or WHITE84.
    std::array<const NumberStyleData*, COUNT> data{};
    for (const Row& row : STYLES) data[static_cast<std::size_t>(row.style)] = &row.data;
    return data;
  }();
  const auto index = static_cast<std::size_t>(style);
  // The check catches numbers cast to NumberStyle from elsewhere. A negative one becomes a huge
  // index after the cast to size_t and gives null as well.
  return index < COUNT ? BY_STYLE[index] : nullptr;
}

bool IsSingleLayer(NumberStyle style) {
  return std::ranges::count(SINGLE_LAYER, style) > 0;
}

bool HasItalicKerning(NumberStyle baseStyle) {
  // RED84I itself would give false, while its base WHITE84I gives true; callers pass the baseStyle
  // they got from FindNumberStyleData.
  return std::ranges::count(ITALIC_KERNING, baseStyle) > 0;
}

bool IsSingleClipText(std::string_view text) {
  // Compares the whole text, case included: "max" matches, "MAX" and "12max" do not.
  return std::ranges::count(SINGLE_CLIP_TEXTS, text) > 0;
}

}  // namespace game
