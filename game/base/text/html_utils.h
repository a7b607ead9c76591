// Colours in texts. Vector screens read <font color=#rrggbb>, template screens <color=#rrggbb>; alerts read both.
#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace game::HtmlUtils {

// A missing text or colour gives the empty text.
using MaybeText = std::optional<std::string_view>;
std::string FormatHtmlColor(MaybeText text, MaybeText color);
std::string FormatHtmlColor_Canvas(MaybeText text, MaybeText color);

// Takes out the font tags of that colour and keeps what they enclose; `colorCode` is a part of a regular expression.
std::string DeleteFontTag(std::string_view text, std::string_view colorCode);
std::string ReplaceHtmlTextForRichText(std::string_view text);  // font tags become colour tags

// A name that a player has chosen, for the midst of any text: no line break, and no tag that takes effect.
std::string PlainName(std::string_view name);

// Amounts in their colour.
std::string Gold(long long value);
std::string Gold_Canvas(long long value);
std::string BattleCoin(long long value, bool useNamePrefix = false);
std::string BattleCoin_Canvas(long long value, bool useNamePrefix = false);
std::string RoyalMedal_Canvas(long long value, bool useNamePrefix = false);
std::string ReverseCoin(long long value);
std::string ReverseCoin_Canvas(long long value);
std::string EventCoin(long long value);
std::string EventCoin_Canvas(long long value);  // a font tag
std::string SkinCoin_Canvas(long long value);   // a font tag

// Names in theirs.
std::string CardName(MaybeText name);
std::string CardName_Canvas(MaybeText name);  // a font tag
std::string EvoItemName(MaybeText name);
std::string EvoItemName_Canvas(MaybeText name);
std::string EventName(MaybeText name);
std::string EventName_Canvas(MaybeText name);
std::string StampName(MaybeText name);
std::string UserName(MaybeText name);
std::string UserName_Canvas(MaybeText name);

}  // namespace game::HtmlUtils
