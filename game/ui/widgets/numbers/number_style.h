// The looks of bitmap numbers: a colour, the size of the design, and for some a letter for the family of digits (I
// leans, B is bold).
#pragma once

#include <string_view>

#include "engine/base/enum_names.h"
#include "engine/draw/color.h"
#include "game/base/names.h"

namespace game {

// The order matters at the end: number_style.cpp sizes its index by the last name, so new styles
// go before GLORY_HIGHEST_POINT164 unless COUNT is changed too. The names are only a hint at the
// look. GLORY_POINT164 is drawn from a family with size and scale 100, and WHITE164i uses the same
// digits as GOLD164, which has no letter. The table behind FindNumberStyleData decides.
NAMED_ENUM(NumberStyle, UNKNOWN, WHITE84, WHITE84B, WHITE84I, WHITE114, GOLD164, BLUE27, BLUE84, BLUE84B, BLUE84I,
           YELLOW27, YELLOW61, YELLOW84, YELLOW84B, YELLOW84I, LIGHTYELLOW84, LIGHTYELLOW84B, LIGHTYELLOW84I, ORANGE84,
           ORANGE84B, ORANGE84I, ORANGE114, RED84, RED84B, RED84B_FOR_MAX, RED84I, RED126, RED164, RED_PURPLE84,
           RED_PURPLE84B, RED_PURPLE84I, RED_ORANGE84, RED_ORANGE84B, RED_ORANGE84I, PINK84, PURPLE84, PURPLE84B,
           PURPLE84I, GREEN126, GREEN84, GREEN84B, GREEN84I, GREEN_PURPLE84, GREEN_PURPLE84B, GREEN_PURPLE84I,
           LIGHTBLUE84, LIGHTBLUE84B, LIGHTBLUE84I, ICEBLUE84, ICEBLUE84I, ICEBLUE84B, STRIPE84, STRIPE_PB_84, GRAY84,
           WAVE84, WAVE84I, WAVE84B, SOULBLUE84, SOULBLUE84B, YELLOW100, RED100, SILVER164, BRONZE164, CHROMIUM164,
           GOLD100i, SILVER100i, BRONZE100i, CHROMIUM100i, WHITE100i, CREAM100i, ORANGE100i, RAINBOW84, RAINBOW84B,
           ORANGE100, VERY_SOFT_ORANGE100, GOLD100, PINK100, VERY_SOFT_PINK100, PURE_PINK100, VERY_PARE_CYAN100,
           SKYBLUE100, PURPLE100, BLACK100, BEIGE100, EMERALD100, SILVER100, YELLOW100i, WHITEPURPLE100,
           GOLD_PLATE_BLACK54, GOLD_PLATE_RED54, WHITE100, WHITE100ibase, WHITE164, WHITE164i, LIGHTGREEN100, CREAM100,
           BROWN100, SKYBLUE100i, BLUE100i, BLACK100i, CLASS_SIMBOL_SILVER, CLASS_SIMBOL_YELLOW, CLASS_SIMBOL_PURPLE,
           CLASS_SIMBOL_RED, CLASS_DIAMOND164, CLASS_PLATINUM164, CLASS_GOLD164, CLASS_SILVER164, CLASS_BRONZE164,
           CLASS_BATTLE_RECORD100i, PURPLE164, CLASS_DIAMOND100i, BATTLE_COIN100, SUNRISE54, WHITE_MASK, WHITE_BASE,
           MIDDLEGREEN100, TOWER_GOLD164, CUSTOM_LIGHT_YELLOW100i, SHOP_GROUP_YELLOW100, MAC_GREEN, STARS_NUMBER,
           STARS_YELLOW, SKILL_BADGE_GRAY_84B, CLASS_TEXT2, CLASS_TEXT2_DIAMOND164, CLASS_TEXT2_PLATINUM164,
           CLASS_TEXT2_GOLD164, CLASS_TEXT2_SILVER164, CLASS_TEXT2_BRONZE164, CLASS_SIMBOL_PURPLE2, LIGHT_CREAM100i,
           DARK_ORANGE84B, DARK_BROWN100, ROYAL_GOLD_114, ROYAL_SILVER, ROYAL_GRAY, WHITE42, ROYAL_GRADE1,
           ROYAL_GRADE1_INACTIVE, ROYAL_GRADE2, ROYAL_GRADE2_INACTIVE, ROYAL_GRADE3, ROYAL_GRADE3_INACTIVE,
           ROYAL_GRADE4, ROYAL_GRADE4_INACTIVE, ROYAL_GRADE5, ROYAL_GRADE5_INACTIVE, YELLOW164, WHITE50,
           RoyalMedal1_100, RoyalMedal2_100, RoyalMedal3_100, SKIN_COIN, SEASON_MATCH_LEADER, GLORY_POINT164,
           CLASS_TEXT2_GLORY164, GLORY_HIGHEST_POINT164);

// How a style is drawn. Its digits are those of another style; layers that the family has may be coloured.
struct NumberStyleData {
  // May be the style itself when it has its own artwork, as with BLUE27. One step is enough: take
  // the digits of this style and do not look up its row in turn, since WHITE84 or WHITE164 have
  // none.
  NumberStyle baseStyle;
  // BLUE27 has 34 here, so each digit takes 17 in a row.
  int size;   // of one digit in the artwork; it takes half of that in a row
  // Independent of `size`: BLUE27 has 34 and 27, GOLD164 has 164 for both. With a scale of 84, a
  // number wanted at 42 is shown at half the size of its artwork. Both fields are plain ints
  // filled by position, so mixing them up compiles.
  int scale;  // the size at which the artwork is shown as it is
  // Off by default, so a row for finished artwork can stop after the scale. These tell which
  // layers the borrowed digits have, and must fit the artwork of baseStyle.
  bool hasOutline = false, hasOverlay = false, hasHighlight = false;
  // An overlay or highlight colour means something only when its flag above is set. The base
  // colour has no flag, and the outline has no colour.
  Color baseColor{}, overlayColor{}, highlightColor{};
};
// Null for a style that only names a family of digits.
const NumberStyleData* FindNumberStyleData(NumberStyle style);
// The answer comes from a list of its own and not from the flags in NumberStyleData, so a style
// can have no layers and still give false, as RED100 does.
bool IsSingleLayer(NumberStyle style);         // its digits are coloured as a whole
// Pass NumberStyleData::baseStyle. For a slanted style such as BLUE84I, its own name gives false
// where its base gives true.
bool HasItalicKerning(NumberStyle baseStyle);  // asked of the family
// The text has to match exactly and as a whole; a number with such a word attached is not one
// clip.
bool IsSingleClipText(std::string_view text);  // shown as one clip, such as "max"

// The colours that the styles are made from; screens use some of them, too.
namespace NumberColors {

// Channels run from 0 to 1 and are written as shares of 255, so 41 becomes about 0.16. The divisor
// has to stay a float: 41 / 255 in integers is 0. A colour ending in Base goes with the one ending
// in Overlay, and this pair feeds BLUE84, BLUE84I and BLUE84B alike, so a change here shows in all
// three.
inline constexpr Color BlueBase{41 / 255.0f, 55 / 255.0f, 163 / 255.0f, 1};
inline constexpr Color BlueOverlay{143 / 255.0f, 171 / 255.0f, 223 / 255.0f, 1};
inline constexpr Color GrayBase{101 / 255.0f, 101 / 255.0f, 101 / 255.0f, 1};
// Shared with SKILL_BADGE_GRAY_84B, which brings a darker base of its own, 89 in place of 101.
inline constexpr Color GrayOverlay{183 / 255.0f, 183 / 255.0f, 183 / 255.0f, 1};
inline constexpr Color GreenBase{43 / 255.0f, 181 / 255.0f, 28 / 255.0f, 1};
inline constexpr Color GreenOverlay{223 / 255.0f, 246 / 255.0f, 167 / 255.0f, 1};
inline constexpr Color OrangeBase{208 / 255.0f, 123 / 255.0f, 31 / 255.0f, 1};
inline constexpr Color OrangeOverlay{255 / 255.0f, 243 / 255.0f, 171 / 255.0f, 1};
// Used by the slanted and the bold style; LIGHTBLUE84 has no row.
inline constexpr Color LightBlueBase{59 / 255.0f, 123 / 255.0f, 162 / 255.0f, 1};
inline constexpr Color LightBlueOverlay{143 / 255.0f, 223 / 255.0f, 214 / 255.0f, 1};
inline constexpr Color IceBlueBase{94 / 255.0f, 217 / 255.0f, 255 / 255.0f, 1};
inline constexpr Color IceBlueOverlay{218 / 255.0f, 245 / 255.0f, 254 / 255.0f, 1};
// Names without Base, Overlay or Highlight are single tints for digits without layers. This one
// belongs to PURPLE100 and is much lighter than PurpleBase.
inline constexpr Color Purple{192 / 255.0f, 154 / 255.0f, 255 / 255.0f, 1};
inline constexpr Color PurpleBase{102 / 255.0f, 46 / 255.0f, 178 / 255.0f, 1};
inline constexpr Color PurpleOverlay{145 / 255.0f, 159 / 255.0f, 231 / 255.0f, 1};
inline constexpr Color RedBase{174 / 255.0f, 10 / 255.0f, 10 / 255.0f, 1};
inline constexpr Color RedOverlay{238 / 255.0f, 140 / 255.0f, 92 / 255.0f, 1};
inline constexpr Color RedPurpleBase{121 / 255.0f, 28 / 255.0f, 180 / 255.0f, 1};
inline constexpr Color RedPurpleOverlay{228 / 255.0f, 109 / 255.0f, 221 / 255.0f, 1};
inline constexpr Color RedOrangeBase{234 / 255.0f, 72 / 255.0f, 0 / 255.0f, 1};
inline constexpr Color RedOrangeOverlay{255 / 255.0f, 194 / 255.0f, 88 / 255.0f, 1};
inline constexpr Color PinkBase{234 / 255.0f, 31 / 255.0f, 140 / 255.0f, 1};
inline constexpr Color PinkOverlay{243 / 255.0f, 115 / 255.0f, 193 / 255.0f, 1};
// Slightly grey on purpose of contrast: at 215 it stays distinct from the overlay at 255.
inline constexpr Color WhiteBase{215 / 255.0f, 215 / 255.0f, 215 / 255.0f, 1};
// WHITE_MASK takes this for base and overlay both, which makes its digits evenly white.
inline constexpr Color WhiteOverlay{255 / 255.0f, 255 / 255.0f, 255 / 255.0f, 1};
// Reaches beyond the 84 styles: YELLOW164 is shaded with this pair too, under an opaque white
// highlight.
inline constexpr Color YellowBase{234 / 255.0f, 182 / 255.0f, 1 / 255.0f, 1};
inline constexpr Color YellowDark{219 / 255.0f, 193 / 255.0f, 47 / 255.0f, 1};
inline constexpr Color YellowOverlay{253 / 255.0f, 255 / 255.0f, 121 / 255.0f, 1};
inline constexpr Color Yellow{255 / 255.0f, 255 / 255.0f, 0 / 255.0f, 1};
inline constexpr Color LightYellowBase{255 / 255.0f, 243 / 255.0f, 199 / 255.0f, 1};
inline constexpr Color LightYellowOverlay{255 / 255.0f, 255 / 255.0f, 229 / 255.0f, 1};
inline constexpr Color SkyBlue{84 / 255.0f, 190 / 255.0f, 245 / 255.0f, 1};
inline constexpr Color Silver{196 / 255.0f, 194 / 255.0f, 186 / 255.0f, 1};
inline constexpr Color Red{255 / 255.0f, 94 / 255.0f, 82 / 255.0f, 1};
inline constexpr Color Pink{255 / 255.0f, 112 / 255.0f, 150 / 255.0f, 1};
inline constexpr Color VerySoftPink{237 / 255.0f, 143 / 255.0f, 180 / 255.0f, 1};
// Also the tint of RED84B_FOR_MAX, so that style turns pink with this constant and does not follow
// RedBase.
inline constexpr Color PurePink{255 / 255.0f, 124 / 255.0f, 162 / 255.0f, 1};
// DARK_ORANGE84B uses this for base and overlay, giving a flat colour where ORANGE84B has two
// tones.
inline constexpr Color Orange{255 / 255.0f, 140 / 255.0f, 50 / 255.0f, 1};
inline constexpr Color VerySoftOrange{251 / 255.0f, 219 / 255.0f, 173 / 255.0f, 1};
inline constexpr Color Gold{230 / 255.0f, 183 / 255.0f, 32 / 255.0f, 1};
inline constexpr Color Emerald{58 / 255.0f, 219 / 255.0f, 180 / 255.0f, 1};
inline constexpr Color WhitePurple{183 / 255.0f, 160 / 255.0f, 245 / 255.0f, 1};
inline constexpr Color Beige{197 / 255.0f, 181 / 255.0f, 147 / 255.0f, 1};
inline constexpr Color Cream{245 / 255.0f, 234 / 255.0f, 212 / 255.0f, 1};
inline constexpr Color Chromium{201 / 255.0f, 188 / 255.0f, 181 / 255.0f, 1};
inline constexpr Color Bronze{233 / 255.0f, 178 / 255.0f, 117 / 255.0f, 1};
// The fourth value is the opacity. At 0.7 the highlight lets some of what lies below it through,
// so its white looks softer than an opaque one.
inline constexpr Color Gold164Highlight{255 / 255.0f, 255 / 255.0f, 255 / 255.0f, 0.7f};
inline constexpr Color Gold164Overlay{255 / 255.0f, 250 / 255.0f, 187 / 255.0f, 0.9f};
inline constexpr Color Gold164Base{227 / 255.0f, 160 / 255.0f, 0 / 255.0f, 1};
inline constexpr Color Silver164Highlight{255 / 255.0f, 255 / 255.0f, 255 / 255.0f, 0.7f};
inline constexpr Color Silver164Overlay{255 / 255.0f, 255 / 255.0f, 255 / 255.0f, 1};
inline constexpr Color Silver164Base{109 / 255.0f, 109 / 255.0f, 105 / 255.0f, 1};
inline constexpr Color Bronze164Highlight{255 / 255.0f, 255 / 255.0f, 255 / 255.0f, 0.7f};
inline constexpr Color Bronze164Overlay{255 / 255.0f, 255 / 255.0f, 255 / 255.0f, 0.78f};
inline constexpr Color Bronze164Base{238 / 255.0f, 118 / 255.0f, 0 / 255.0f, 1};
// Tinted and darker than its overlay, 213 against 234 in red, unlike the white highlights of gold,
// silver and bronze above.
inline constexpr Color Chromium164Highlight{213 / 255.0f, 208 / 255.0f, 185 / 255.0f, 0.6f};
inline constexpr Color Chromium164Overlay{234 / 255.0f, 229 / 255.0f, 220 / 255.0f, 1};
inline constexpr Color Chromium164Base{110 / 255.0f, 93 / 255.0f, 86 / 255.0f, 1};
inline constexpr Color Red164Highlight{229 / 255.0f, 118 / 255.0f, 96 / 255.0f, 0.84f};
inline constexpr Color Red164Overlay{251 / 255.0f, 157 / 255.0f, 115 / 255.0f, 1};
inline constexpr Color Red164Base{178 / 255.0f, 4 / 255.0f, 0 / 255.0f, 1};
inline constexpr Color LightGreen{93 / 255.0f, 182 / 255.0f, 124 / 255.0f, 1};
inline constexpr Color Brown{135 / 255.0f, 117 / 255.0f, 111 / 255.0f, 1};
inline constexpr Color Blue100i{0 / 255.0f, 160 / 255.0f, 233 / 255.0f, 1};
// The three colours of a class serve two families: these give CLASS_DIAMOND164 and
// CLASS_TEXT2_DIAMOND164 their look, so the digits and the class text change together.
inline constexpr Color ClassDiamond164Highlight{255 / 255.0f, 255 / 255.0f, 255 / 255.0f, 0.9f};
inline constexpr Color ClassDiamond164Overlay{252 / 255.0f, 252 / 255.0f, 252 / 255.0f, 1};
inline constexpr Color ClassDiamond164Base{205 / 255.0f, 243 / 255.0f, 249 / 255.0f, 1};
// A highlight need not be the lightest layer. Here its red of 164 lies between the base at 98 and
// the overlay at 255.
inline constexpr Color ClassPlatinum164Highlight{164 / 255.0f, 178 / 255.0f, 188 / 255.0f, 1};
inline constexpr Color ClassPlatinum164Overlay{255 / 255.0f, 255 / 255.0f, 255 / 255.0f, 1};
inline constexpr Color ClassPlatinum164Base{98 / 255.0f, 111 / 255.0f, 119 / 255.0f, 1};
inline constexpr Color ClassGold164Highlight{255 / 255.0f, 249 / 255.0f, 235 / 255.0f, 0.7f};
inline constexpr Color ClassGold164Overlay{255 / 255.0f, 221 / 255.0f, 138 / 255.0f, 1};
// Deeper than Gold164Base, 199 and 122 against 227 and 160, so GOLD164 and CLASS_GOLD164 are not
// interchangeable.
inline constexpr Color ClassGold164Base{199 / 255.0f, 122 / 255.0f, 0 / 255.0f, 1};
inline constexpr Color ClassSilver164Highlight{185 / 255.0f, 185 / 255.0f, 185 / 255.0f, 1};
inline constexpr Color ClassSilver164Overlay{255 / 255.0f, 255 / 255.0f, 255 / 255.0f, 0.8f};
inline constexpr Color ClassSilver164Base{101 / 255.0f, 98 / 255.0f, 98 / 255.0f, 1};
inline constexpr Color ClassBronze164Highlight{225 / 255.0f, 179 / 255.0f, 114 / 255.0f, 1};
inline constexpr Color ClassBronze164Overlay{238 / 255.0f, 191 / 255.0f, 127 / 255.0f, 1};
inline constexpr Color ClassBronze164Base{194 / 255.0f, 94 / 255.0f, 16 / 255.0f, 1};
// From here to ClassBattleRecord100 come single tints for slanted digits without layers, unlike
// the three-part class colours above.
inline constexpr Color ClassSimbolSilver{231 / 255.0f, 223 / 255.0f, 203 / 255.0f, 1};
inline constexpr Color ClassSimbolYellow{245 / 255.0f, 224 / 255.0f, 31 / 255.0f, 1};
inline constexpr Color ClassSimbolPurple{180 / 255.0f, 138 / 255.0f, 255 / 255.0f, 1};
inline constexpr Color ClassSimbolPurple2{152 / 255.0f, 77 / 255.0f, 255 / 255.0f, 1};
inline constexpr Color ClassSimbolRed{252 / 255.0f, 56 / 255.0f, 43 / 255.0f, 1};
inline constexpr Color ClassBattleRecord100{217 / 255.0f, 209 / 255.0f, 190 / 255.0f, 1};
// Listed base first, where the sets above begin with the highlight. The order here has no effect,
// since the table passes the colours by name.
inline constexpr Color Purple164Base{128 / 255.0f, 28 / 255.0f, 193 / 255.0f, 1};
inline constexpr Color Purple164Overlay{220 / 255.0f, 144 / 255.0f, 243 / 255.0f, 1};
inline constexpr Color Purple164Highlight{197 / 255.0f, 73 / 255.0f, 244 / 255.0f, 0.7f};
// Differs from IceBlueBase in red alone, 1 against 94. It colours WAVE84I; WAVE84 and WAVE84B have
// artwork of their own and ignore it.
inline constexpr Color WaveBase{1 / 255.0f, 217 / 255.0f, 255 / 255.0f, 1};
// The same values as IceBlueOverlay, but a separate constant, so either style can be changed
// without the other.
inline constexpr Color WaveOverlay{218 / 255.0f, 245 / 255.0f, 254 / 255.0f, 1};
inline constexpr Color SoulBlueBase{32 / 255.0f, 211 / 255.0f, 175 / 255.0f, 1};
inline constexpr Color SoulBlueOverlay{192 / 255.0f, 255 / 255.0f, 247 / 255.0f, 1};
// One tint for CLASS_DIAMOND100i; it is not derived from the ClassDiamond164 set and does not
// follow it.
inline constexpr Color ClassDiamond100{194 / 255.0f, 212 / 255.0f, 228 / 255.0f, 1};
inline constexpr Color BattleCoin100{255 / 255.0f, 112 / 255.0f, 86 / 255.0f, 1};
inline constexpr Color MiddleGreen{125 / 255.0f, 171 / 255.0f, 83 / 255.0f, 1};
inline constexpr Color TowerGold164Highlight{255 / 255.0f, 255 / 255.0f, 190 / 255.0f, 0.6f};
inline constexpr Color TowerGold164Overlay{255 / 255.0f, 237 / 255.0f, 114 / 255.0f, 1};
inline constexpr Color TowerGold164Base{208 / 255.0f, 127 / 255.0f, 0 / 255.0f, 1};
inline constexpr Color VeryPaleCyan{232 / 255.0f, 255 / 255.0f, 255 / 255.0f, 1};
inline constexpr Color LightYellow100{240 / 255.0f, 206 / 255.0f, 95 / 255.0f, 1};
inline constexpr Color ShopGroupYellow100{229 / 255.0f, 200 / 255.0f, 57 / 255.0f, 1};
// For STARS_YELLOW, which has no layers. STARS_NUMBER is shaded and takes the three StarsNumber
// colours at the end.
inline constexpr Color StarsNumberYellow{253 / 255.0f, 208 / 255.0f, 41 / 255.0f, 1};
inline constexpr Color LightCream{252 / 255.0f, 248 / 255.0f, 238 / 255.0f, 1};
inline constexpr Color DarkBrown{61 / 255.0f, 46 / 255.0f, 39 / 255.0f, 1};
inline constexpr Color BOCountBase{200 / 255.0f, 200 / 255.0f, 200 / 255.0f, 1};
// Darker than its base, 99 against 200, and half transparent. Together with its base and overlay
// it makes up ROYAL_SILVER.
inline constexpr Color BOCountHighlight{99 / 255.0f, 99 / 255.0f, 99 / 255.0f, 0.5f};
inline constexpr Color BOCountOverlay{253 / 255.0f, 253 / 255.0f, 253 / 255.0f, 1};
inline constexpr Color Gray{207 / 255.0f, 207 / 255.0f, 207 / 255.0f, 1};
// A grade has a base and an overlay for each of its two states; the white highlight is added in
// number_style.cpp.
inline constexpr Color Grade1Base{174 / 255.0f, 131 / 255.0f, 0 / 255.0f, 1};
inline constexpr Color Grade1Overlay{246 / 255.0f, 235 / 255.0f, 155 / 255.0f, 1};
// The inactive colours are greyer, with channels closer together: 115 to 81 here, against 174 to 0
// for the active base. The other grades follow the same pattern.
inline constexpr Color Grade1Base_InActive{115 / 255.0f, 107 / 255.0f, 81 / 255.0f, 1};
inline constexpr Color Grade1Overlay_InActive{188 / 255.0f, 185 / 255.0f, 167 / 255.0f, 1};
inline constexpr Color Grade2Base{228 / 255.0f, 79 / 255.0f, 8 / 255.0f, 1};
inline constexpr Color Grade2Overlay{216 / 255.0f, 155 / 255.0f, 124 / 255.0f, 1};
inline constexpr Color Grade2Base_InActive{145 / 255.0f, 116 / 255.0f, 102 / 255.0f, 1};
inline constexpr Color Grade2Overlay_InActive{193 / 255.0f, 177 / 255.0f, 169 / 255.0f, 1};
inline constexpr Color Grade3Base{201 / 255.0f, 36 / 255.0f, 36 / 255.0f, 1};
inline constexpr Color Grade3Overlay{255 / 255.0f, 166 / 255.0f, 166 / 255.0f, 1};
inline constexpr Color Grade3Base_InActive{129 / 255.0f, 98 / 255.0f, 98 / 255.0f, 1};
inline constexpr Color Grade3Overlay_InActive{198 / 255.0f, 177 / 255.0f, 177 / 255.0f, 1};
inline constexpr Color Grade4Base{28 / 255.0f, 76 / 255.0f, 255 / 255.0f, 1};
inline constexpr Color Grade4Overlay{192 / 255.0f, 197 / 255.0f, 255 / 255.0f, 1};
inline constexpr Color Grade4Base_InActive{94 / 255.0f, 101 / 255.0f, 130 / 255.0f, 1};
inline constexpr Color Grade4Overlay_InActive{178 / 255.0f, 181 / 255.0f, 199 / 255.0f, 1};
inline constexpr Color Grade5Base{143 / 255.0f, 38 / 255.0f, 216 / 255.0f, 1};
inline constexpr Color Grade5Overlay{231 / 255.0f, 196 / 255.0f, 255 / 255.0f, 1};
inline constexpr Color Grade5Base_InActive{107 / 255.0f, 90 / 255.0f, 119 / 255.0f, 1};
inline constexpr Color Grade5Overlay_InActive{192 / 255.0f, 182 / 255.0f, 199 / 255.0f, 1};
// The medal tints colour digits without layers, so each needs just this one value.
inline constexpr Color RoyalMedal1{247 / 255.0f, 172 / 255.0f, 87 / 255.0f, 1};
inline constexpr Color RoyalMedal2{209 / 255.0f, 216 / 255.0f, 212 / 255.0f, 1};
inline constexpr Color RoyalMedal3{255 / 255.0f, 221 / 255.0f, 72 / 255.0f, 1};
inline constexpr Color SkinCoin{250 / 255.0f, 240 / 255.0f, 224 / 255.0f, 1};
inline constexpr Color Glory164Highlight{255 / 255.0f, 255 / 255.0f, 255 / 255.0f, 1};
inline constexpr Color Glory164Overlay{255 / 255.0f, 216 / 255.0f, 255 / 255.0f, 0.8f};
// The only base colour here that is not opaque. At 0.6 the background shows through the digits of
// CLASS_TEXT2_GLORY164, so their look depends on what lies behind them.
inline constexpr Color Glory164Base{156 / 255.0f, 179 / 255.0f, 255 / 255.0f, 0.6f};
// Written directly as shares of 1, not of 255; 0.98 is about 250 on the scale used above.
inline constexpr Color StarsNumberOverlay{0.98f, 0.98f, 0.98f, 0.7f};
// Darker than the base below, 0.37 against 0.72 in red, so this layer adds shade and not shine.
inline constexpr Color StarsNumberHighlight{0.37f, 0.4f, 0.42f, 1};
inline constexpr Color StarsNumberBase{0.72f, 0.75f, 0.78f, 1};

}  // namespace NumberColors
}  // namespace game
