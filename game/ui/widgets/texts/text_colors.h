// The colours of texts on the vector screens, and what else uses them.
#pragma once

#include "engine/draw/color.h"
#include "game/base/names.h"

namespace game {

namespace ColorUtils {

// What lies above 0xFFFFFF goes into red, which may then be above 1.
constexpr Color HexToColor(int rrggbb) {
  // The shift binds tighter than the mask, so green is (rrggbb >> 8) & 255. Red alone has no mask.
  // 0xE60012 splits into 230, 0 and 18, which gives red 0.902, green 0 and blue 0.071. Alpha is 1
  // for every input.
  return {static_cast<float>(rrggbb >> 16) / 255.0f, static_cast<float>(rrggbb >> 8 & 255) / 255.0f,
          static_cast<float>(rrggbb & 255) / 255.0f, 1};
}

}  // namespace ColorUtils

namespace CorvaneText {

// These are finished Color values, computed at compile time. Being inline, each is one object
// shared by all the sources that include the header.
inline constexpr Color COLOR_RED_BASIC = ColorUtils::HexToColor(0xE60012);
inline constexpr Color COLOR_RED = ColorUtils::HexToColor(0xDF4F46);
inline constexpr Color COLOR_DARK_PINK = ColorUtils::HexToColor(0xB8006A);
inline constexpr Color COLOR_YELLOW_LIGHT = ColorUtils::HexToColor(0xEFE840);
// ColorStageName gives this to the tag of a name and CountLabel to a count that has gone up, so a
// change here shows in both.
inline constexpr Color COLOR_YELLOW = ColorUtils::HexToColor(0xE5C839);
// Not darker than COLOR_YELLOW in every channel: red is higher, 245 against 229, while green and
// blue are slightly lower.
inline constexpr Color COLOR_YELLOW_DARK = ColorUtils::HexToColor(0xF5C432);
inline constexpr Color COLOR_LIME = ColorUtils::HexToColor(0x8FC31F);
inline constexpr Color COLOR_YELLOW_BASIC = ColorUtils::HexToColor(0xFFFF00);
inline constexpr Color COLOR_YELLOW_ULTRA_LIGHT = ColorUtils::HexToColor(0xFDF2C8);
inline constexpr Color CLLOR_YELLOW_SATURATION_LIGHT = ColorUtils::HexToColor(0xF2E4CC);
inline constexpr Color COLOR_ORANGE = ColorUtils::HexToColor(0xFE7312);
inline constexpr Color COLOR_YELLOW_MIDDLE = ColorUtils::HexToColor(0xFDD029);
inline constexpr Color COLOR_GOLD_YELLOW = ColorUtils::HexToColor(0xF0CE5F);
inline constexpr Color COLOR_BROWN_ULTRA_DARK = ColorUtils::HexToColor(0x181716);
inline constexpr Color COLOR_BROWN_DARK = ColorUtils::HexToColor(0x271F1C);
inline constexpr Color COLOR_BROWN_MIDIUM_DARK = ColorUtils::HexToColor(0x3D2E27);
inline constexpr Color COLOR_BROWN = ColorUtils::HexToColor(0x87756F);
// The text colour of CellDescriptionText.
inline constexpr Color COLOR_BROWN_LIGHT = ColorUtils::HexToColor(0xC5B593);
// The text colour of CellNameText.
inline constexpr Color COLOR_BROWN_ULTRA_LIGHT = ColorUtils::HexToColor(0xE6DECA);
// Lighter than COLOR_BROWN_ULTRA_LIGHT in all three channels: 245, 234, 212 against 230, 222, 202.
inline constexpr Color COLOR_BROWN_ULTRA_LIGHT2 = ColorUtils::HexToColor(0xF5EAD4);
inline constexpr Color COLOR_BROWN_RANK = ColorUtils::HexToColor(0xB6AC94);
inline constexpr Color COLOR_BROWN_SKARVEL = ColorUtils::HexToColor(0x3A1504);
inline constexpr Color COLOR_BROWN_WINCOUNT = ColorUtils::HexToColor(0x9D9684);
inline constexpr Color COLOR_SILVER = ColorUtils::HexToColor(0xC4C2BA);
inline constexpr Color COLOR_GRAY_DARK = ColorUtils::HexToColor(0x1D1C1B);
inline constexpr Color COLOR_GRAY_LIGHT = ColorUtils::HexToColor(0xB4B1AE);
inline constexpr Color COLOR_YELLOW_GRAY = ColorUtils::HexToColor(0x928A7D);
// Easily mixed up with COLOR_GRAY_LIGHT. This one is neutral, 204 or 0.8 in each channel; that one
// is darker and slightly warm, 180, 177, 174.
inline constexpr Color COLOR_LIGHT_GRAY = ColorUtils::HexToColor(0xCCCCCC);
// A warm near-black of 23, 19, 15, not zero. CorvaneColor has a BLACK as well, an int with another
// value, so the namespace decides which is meant.
inline constexpr Color BLACK = ColorUtils::HexToColor(0x17130F);
inline constexpr Color COLOR_GOLD = ColorUtils::HexToColor(0xE6B720);
inline constexpr Color COLOR_GOLD_DARK = ColorUtils::HexToColor(0xA85C00);
inline constexpr Color COLOR_GOD = ColorUtils::HexToColor(0xE2D456);
inline constexpr Color COLOR_DEMON = ColorUtils::HexToColor(0xA464FC);
// Equal to COLOR_RED but a constant of its own, so a change to one does not reach the other.
inline constexpr Color COLOR_DRAGON = ColorUtils::HexToColor(0xDF4F46);
inline constexpr Color COLOR_STAMINA = ColorUtils::HexToColor(0x5DB67C);
inline constexpr Color COLOR_STAMINA_OVER = ColorUtils::HexToColor(0xEB6100);
inline constexpr Color COLOR_STAMINA_ZERO = ColorUtils::HexToColor(0xF03772);
inline constexpr Color COLOR_SKYBLUE = ColorUtils::HexToColor(0x0098D7);
inline constexpr Color COLOR_LIGHT_GREEN = ColorUtils::HexToColor(0x00A925);
inline constexpr Color COLOR_PINK = ColorUtils::HexToColor(0xE4003E);
inline constexpr Color COLOR_PURPLE = ColorUtils::HexToColor(0xC09AFF);
// The five DARK colours each have a LIGHT partner further down that is higher in every channel:
// bronze goes from 217, 124, 47 to 228, 171, 124.
inline constexpr Color COLOR_CLASS_BRONZE_DARK = ColorUtils::HexToColor(0xD97C2F);
inline constexpr Color COLOR_CLASS_SILVER_DARK = ColorUtils::HexToColor(0xB0B0B0);
inline constexpr Color COLOR_CLASS_GOLD_DARK = ColorUtils::HexToColor(0xCD982C);
inline constexpr Color COLOR_CLASS_PLATINUM_DARK = ColorUtils::HexToColor(0xA6BACB);
inline constexpr Color COLOR_CLASS_DIAMOND_DARK = ColorUtils::HexToColor(0xC2D4E4);
inline constexpr Color COLOR_GLORY_HIGHEST_POINT_COLOR = ColorUtils::HexToColor(0xDADFFF);
inline constexpr Color COLOR_CLASS_BRONZE_LIGHT = ColorUtils::HexToColor(0xE4AB7C);
inline constexpr Color COLOR_CLASS_SILVER_LIGHT = ColorUtils::HexToColor(0xCECDCB);
inline constexpr Color COLOR_CLASS_GOLD_LIGHT = ColorUtils::HexToColor(0xEED095);
inline constexpr Color COLOR_CLASS_PLATINUM_LIGHT = ColorUtils::HexToColor(0xCCD1DA);
inline constexpr Color COLOR_CLASS_DIAMOND_LIGHT = ColorUtils::HexToColor(0xD6E5F1);
inline constexpr Color COLOR_BATTLE_COIN = ColorUtils::HexToColor(0xFF4C2F);
inline constexpr Color COLOR_REVERSE_COIN = ColorUtils::HexToColor(0x007A5C);
inline constexpr Color COLOR_EVENT_COIN = ColorUtils::HexToColor(0x8E258D);
inline constexpr Color COLOR_ROYAL_MEDAL = ColorUtils::HexToColor(0xE85345);
inline constexpr Color COLOR_SKIN_COIN = ColorUtils::HexToColor(0x887864);
// The three MENU colours can't be worked out from the plain ones. The battle coin drops in all
// channels, from 255, 76, 47 to 158, 73, 40, while the reverse coin gains red, from 0 to 34.
inline constexpr Color COLOR_BATTLE_COIN_MENU = ColorUtils::HexToColor(0x9E4928);
inline constexpr Color COLOR_REVERSE_COIN_MENU = ColorUtils::HexToColor(0x22775F);
inline constexpr Color COLOR_EVENT_COIN_MENU = ColorUtils::HexToColor(0x47197E);
inline constexpr Color COLOR_GACHA_TICKET_NAME = ColorUtils::HexToColor(0xE7DFCB);
inline constexpr Color COLOR_CLASS_ICON_BASE_BRONZE = ColorUtils::HexToColor(0xC25E10);
inline constexpr Color COLOR_CLASS_ICON_BASE_SILVER = ColorUtils::HexToColor(0x656262);
inline constexpr Color COLOR_CLASS_ICON_BASE_GOLD = ColorUtils::HexToColor(0xC77A00);
inline constexpr Color COLOR_CLASS_ICON_BASE_PLATINUM = ColorUtils::HexToColor(0x626F77);
inline constexpr Color COLOR_CLASS_ICON_BASE_DIAMONDE = ColorUtils::HexToColor(0xCDF3F9);
inline constexpr Color COLOR_CLASS_ICON_OVERLAY_BRONZE = ColorUtils::HexToColor(0xEEBF7F);
// HexToColor gives full alpha, so a lower one has to be added afterwards. Among the five overlays
// only this one has it.
inline constexpr Color COLOR_CLASS_ICON_OVERLAY_SILVER = ColorUtils::HexToColor(0xFFFFFF).WithAlpha(0.8f);
inline constexpr Color COLOR_CLASS_ICON_OVERLAY_GOLD = ColorUtils::HexToColor(0xFFDD8A);
// The same white as the silver overlay; the alpha alone tells the two apart.
inline constexpr Color COLOR_CLASS_ICON_OVERLAY_PLATINUM = ColorUtils::HexToColor(0xFFFFFF);
inline constexpr Color COLOR_CLASS_ICON_OVERLAY_DIAMONDE = ColorUtils::HexToColor(0xFCFCFC);
inline constexpr Color COLOR_CLASS_ICON_HIGHLIGHT_BRONZE = ColorUtils::HexToColor(0xE1B372);
inline constexpr Color COLOR_CLASS_ICON_HIGHLIGHT_SILVER = ColorUtils::HexToColor(0xB9B9B9);
// Of the five highlights, this one and the diamond one are partly transparent, at 0.7 and 0.9.
inline constexpr Color COLOR_CLASS_ICON_HIGHLIGHT_GOLD = ColorUtils::HexToColor(0xFFF9EB).WithAlpha(0.7f);
inline constexpr Color COLOR_CLASS_ICON_HIGHLIGHT_PLATINUM = ColorUtils::HexToColor(0xA4B2BC);
inline constexpr Color COLOR_CLASS_ICON_HIGHLIGHT_DIAMONDE = ColorUtils::HexToColor(0xFFFFFF).WithAlpha(0.9f);
inline constexpr Color COLOR_CREAM = ColorUtils::HexToColor(0xD9D1BE);

}  // namespace CorvaneText

// For ColorUtils::HexToColor.
namespace CorvaneColor {
// Comes out as exactly 1 in each channel, since 255 is also the divisor.
inline constexpr int PURE_WHITE = 0xFFFFFF;
// Converts to an opaque black, because alpha does not come from the number.
inline constexpr int PURE_BLACK = 0x000000;
// A cream of 251, 243, 226; PURE_WHITE is the full one.
inline constexpr int WHITE = 0xFBF3E2;
inline constexpr int BLACK = 0x2D2F2B;
inline constexpr int HEAVEN_WHITE = 0xFEF7EA;
// The same number as PURE_WHITE.
inline constexpr int HELL_WHITE = 0xFFFFFF;
// Has more than six digits. The shift leaves 0x0FF9, which is 4089, so HexToColor gives a red of
// about 16.04; green and blue come from F2 and E1 as usual.
inline constexpr int EVENT_WHITE = 0x0FF9F2E1;
inline constexpr int TITAN_WHITE = 0xFEECEA;
inline constexpr int TITAN_GRAY = 0xB9A6A6;
inline constexpr int RANKUP_BLACK = 0x1F1106;
inline constexpr int SERIF_BLACK = 0x0A0601;
inline constexpr int GAMEOVER_GRAY = 0xEBE1D4;
// The same number as GAMEOVER_GRAY, though the names differ; each can be changed alone.
inline constexpr int WIN_WHITE = 0xEBE1D4;
// The int form of the value in COLOR_BROWN_MIDIUM_DARK.
inline constexpr int BATTLE_MENU = 0x3D2E27;
// The int form of the value in COLOR_YELLOW_MIDDLE.
inline constexpr int STORE_NAME = 0xFDD029;
inline constexpr int AREAMAP_TITAN_WHITE = 0xFFEDED;
inline constexpr int QRCODE_BLACK = 0x181515;
// The int form of the value in COLOR_GACHA_TICKET_NAME. Nothing links such pairs, so a shared
// change has to be made in both places.
inline constexpr int QRCODE_EXPIRATIONDATE = 0xE7DFCB;
}  // namespace CorvaneColor

}  // namespace game
