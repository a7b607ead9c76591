#include "game/base/text/html_utils.h"

#include "engine/base/number_text.h"
#include "engine/base/regex.h"
#include "engine/base/text.h"
#include "game/base/names.h"

namespace game::HtmlUtils {
namespace {

constexpr std::string_view kGold = "965000", kBattleCoin = "b42c16", kRoyalMedal = "b03024", kReverseCoin = "006e52",
                           kEventCoin = "8e268d", kSkinCoin = "6e5f4c", kStamp = "9a4e00", kName = "b8006a";

std::string Amount(long long value, bool useNamePrefix, std::string_view name) {
  std::string amount = NumberText(value);
  return useNamePrefix ? std::string(name) + " × " + amount + " " : amount;
}

}  // namespace

std::string FormatHtmlColor(MaybeText text, MaybeText color) {
  return text && color ? Format("<font color=#{0}>{1}</font>", {*color, *text}) : "";
}

std::string FormatHtmlColor_Canvas(MaybeText text, MaybeText color) {
  return text && color ? Format("<color=#{0}>{1}</color>", {*color, *text}) : "";
}

std::string DeleteFontTag(std::string_view text, std::string_view colorCode) {
  Regex tag("<font color=" + std::string(colorCode) + ">(?<enclosed>.*?)</font>");
  return tag.Replace(text, "${enclosed}");
}

std::string ReplaceHtmlTextForRichText(std::string_view text) {
  return Replace(Replace(text, "<font ", "<"), "</font", "</color");
}

std::string Gold(long long value) {
  return FormatHtmlColor(NumberText(value), kGold);
}
std::string Gold_Canvas(long long value) {
  return FormatHtmlColor_Canvas(NumberText(value), kGold);
}
std::string BattleCoin(long long value, bool useNamePrefix) {
  return FormatHtmlColor(Amount(value, useNamePrefix, "バトルコイン"), kBattleCoin);
}
std::string BattleCoin_Canvas(long long value, bool useNamePrefix) {
  return FormatHtmlColor_Canvas(Amount(value, useNamePrefix, "バトルコイン"), kBattleCoin);
}
std::string RoyalMedal_Canvas(long long value, bool useNamePrefix) {
  return FormatHtmlColor_Canvas(Amount(value, useNamePrefix, "ロイヤルメダル"), kRoyalMedal);
}
std::string ReverseCoin(long long value) {
  return FormatHtmlColor(NumberText(value), kReverseCoin);
}
std::string ReverseCoin_Canvas(long long value) {
  return FormatHtmlColor_Canvas(NumberText(value), kReverseCoin);
}
std::string EventCoin(long long value) {
  return FormatHtmlColor(NumberText(value), kEventCoin);
}
std::string EventCoin_Canvas(long long value) {
  return EventCoin(value);
}
std::string SkinCoin_Canvas(long long value) {
  return FormatHtmlColor(NumberText(value), kSkinCoin);
}

std::string CardName(MaybeText name) {
  return FormatHtmlColor(name, kName);
}
std::string CardName_Canvas(MaybeText name) {
  return FormatHtmlColor(name, kName);
}
std::string EvoItemName(MaybeText name) {
  return FormatHtmlColor(name, kName);
}
std::string EvoItemName_Canvas(MaybeText name) {
  return FormatHtmlColor_Canvas(name, kName);
}
std::string EventName(MaybeText name) {
  return FormatHtmlColor(name, kName);
}
std::string EventName_Canvas(MaybeText name) {
  return FormatHtmlColor_Canvas(name, kName);
}
std::string StampName(MaybeText name) {
  return FormatHtmlColor(name, kStamp);
}
std::string UserName(MaybeText name) {
  return FormatHtmlColor(name, kName);
}
std::string UserName_Canvas(MaybeText name) {
  return FormatHtmlColor_Canvas(name, kName);
}

}  // namespace game::HtmlUtils
