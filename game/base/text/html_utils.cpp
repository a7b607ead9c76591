/*
 * Wraps texts in colour tags and takes such tags out or rewrites them. The functions for amounts
 * and names choose a colour and pass their text to one of two formatters, which differ only in the
 * tag they write. The suffix _Canvas does not settle which: some of those functions write font
 * tags.
 */
#include "game/base/text/html_utils.h"

#include "engine/base/number_text.h"
#include "engine/base/regex.h"
#include "engine/base/text.h"
#include "game/base/names.h"

namespace game::HtmlUtils {
namespace {

// Without the number sign, which the formatters put in front.
constexpr std::string_view GOLD = "965000", BATTLE_COIN = "b42c16", ROYAL_MEDAL = "b03024", REVERSE_COIN = "006e52",
                           EVENT_COIN = "8e268d", SKIN_COIN = "6e5f4c", STAMP = "9a4e00", NAME = "b8006a";

// With the prefix, a space follows the number and ends up inside the colour tag.
std::string Amount(long long value, bool useNamePrefix, std::string_view name) {
  std::string amount = NumberText(value);
  return useNamePrefix ? std::string(name) + " × " + amount + " " : amount;
}

}  // namespace

std::string FormatHtmlColor(MaybeText text, MaybeText color) {
  // Only a missing value gives the empty text; a text that is present but empty still gets its
  // pair of tags.
  return text && color ? Format("<font color=#{0}>{1}</font>", {*color, *text}) : "";
}

std::string FormatHtmlColor_Canvas(MaybeText text, MaybeText color) {
  return text && color ? Format("<color=#{0}>{1}</color>", {*color, *text}) : "";
}

std::string DeleteFontTag(std::string_view text, std::string_view colorCode) {
  // The formatters write a number sign before the colour, so `colorCode` must bring it along, as
  // in "#965000". The lazy match stops at the first closing tag, which keeps two coloured pieces
  // in one line apart.
  Regex tag("<font color=" + std::string(colorCode) + ">(?<enclosed>.*?)</font>");
  return tag.Replace(text, "${enclosed}");
}

std::string ReplaceHtmlTextForRichText(std::string_view text) {
  // Dropping "font " leaves the attribute as the tag's name: <font color=#965000>5</font> becomes
  // <color=#965000>5</color>.
  return Replace(Replace(text, "<font ", "<"), "</font", "</color");
}

std::string PlainName(std::string_view name) {
  // The full-width sign looks much the same to a reader but opens no tag.
  std::string plain = Replace(name, "<", "＜");
  // Compared as unsigned: the bytes of Japanese characters in UTF-8 are 0x80 and above, and as
  // negative chars they would be removed too.
  std::erase_if(plain, [](unsigned char byte) { return byte < ' '; });
  return plain;
}

std::string Gold(long long value) {
  // The formatter takes a view of this temporary text, which lives until the finished string has
  // been returned.
  return FormatHtmlColor(NumberText(value), GOLD);
}
std::string Gold_Canvas(long long value) {
  return FormatHtmlColor_Canvas(NumberText(value), GOLD);
}
std::string BattleCoin(long long value, bool useNamePrefix) {
  return FormatHtmlColor(Amount(value, useNamePrefix, "バトルコイン"), BATTLE_COIN);
}
std::string BattleCoin_Canvas(long long value, bool useNamePrefix) {
  return FormatHtmlColor_Canvas(Amount(value, useNamePrefix, "バトルコイン"), BATTLE_COIN);
}
std::string RoyalMedal_Canvas(long long value, bool useNamePrefix) {
  return FormatHtmlColor_Canvas(Amount(value, useNamePrefix, "ロイヤルメダル"), ROYAL_MEDAL);
}
std::string ReverseCoin(long long value) {
  return FormatHtmlColor(NumberText(value), REVERSE_COIN);
}
std::string ReverseCoin_Canvas(long long value) {
  return FormatHtmlColor_Canvas(NumberText(value), REVERSE_COIN);
}
std::string EventCoin(long long value) {
  return FormatHtmlColor(NumberText(value), EVENT_COIN);
}
std::string EventCoin_Canvas(long long value) {
  return EventCoin(value);
}
std::string SkinCoin_Canvas(long long value) {
  return FormatHtmlColor(NumberText(value), SKIN_COIN);
}

std::string CardName(MaybeText name) {
  return FormatHtmlColor(name, NAME);
}
std::string CardName_Canvas(MaybeText name) {
  return FormatHtmlColor(name, NAME);
}
std::string EvoItemName(MaybeText name) {
  return FormatHtmlColor(name, NAME);
}
std::string EvoItemName_Canvas(MaybeText name) {
  return FormatHtmlColor_Canvas(name, NAME);
}
std::string EventName(MaybeText name) {
  return FormatHtmlColor(name, NAME);
}
std::string EventName_Canvas(MaybeText name) {
  return FormatHtmlColor_Canvas(name, NAME);
}
std::string StampName(MaybeText name) {
  return FormatHtmlColor(name, STAMP);
}
// The name goes in unchanged; making it plain is a separate step, done with PlainName.
std::string UserName(MaybeText name) {
  return FormatHtmlColor(name, NAME);
}
std::string UserName_Canvas(MaybeText name) {
  return FormatHtmlColor_Canvas(name, NAME);
}

}  // namespace game::HtmlUtils
