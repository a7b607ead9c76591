/*
 * Checks the helpers for UTF-8 text: counting and cutting in UTF-16 units, splitting and filling
 * in, letter case, the order of names, and a search that overlooks differences of kana and width.
 * Strings stay UTF-8 throughout, so units have to be mapped to bytes without ever splitting a
 * character. The end of the file covers the tables that join enum values and names.
 */
#include "engine/base/text.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "engine/base/enum_names.h"
#include "engine/base/number_text.h"

namespace engine {
namespace {

TEST(Text, CountsAndCutsUtf16Units) {
  const std::string text = "aあ\U0001F600b";  // 1 + 1 + 2 + 1 units, 1 + 3 + 4 + 1 bytes
  EXPECT_EQ(Utf16Length(text), 5u);
  EXPECT_EQ(ToUtf16(text), u"aあ\U0001F600b");
  // Unit 3 is the second half of the emoji and maps to the byte where the emoji begins, 4. Unit 6
  // lies past the end and is held at the length, 9.
  const std::size_t bytes[] = {0, 1, 4, 4, 8, 9, 9};
  for (std::size_t i = 0; i < 7; ++i) EXPECT_EQ(ByteOfUtf16(text, i), bytes[i]) << i;
  EXPECT_EQ(Utf16OfByte(text, 8), 4u);
  EXPECT_EQ(Utf16Cut(text, 1, 1), "あ");
  EXPECT_EQ(Utf16Cut(text, 1, 2), "あ");  // half of a pair is left out, at either end
  EXPECT_EQ(Utf16Cut(text, 1, 3), "あ\U0001F600");
  EXPECT_EQ(Utf16Cut(text, 3, 2), "b");
  EXPECT_EQ(Utf16Cut(text, 3, 1), "");
  EXPECT_EQ(Utf16Cut(text, 2), "\U0001F600b");
  EXPECT_EQ(Utf16Cut(text, 9, 1), "");
}

TEST(Text, ReadsBrokenUtf8AsReplacements) {
  // A lone continuation byte, a cut sequence, an overlong form, an encoded surrogate, a value
  // above U+10FFFF and a byte that UTF-8 never uses. The letter behind them must not be swallowed.
  for (const char* broken : {"\x80", "\xE3\x81", "\xC0\xAF", "\xED\xA0\x80", "\xF5\x80\x80\x80", "\xFF"}) {
    std::u16string units = ToUtf16(std::string(broken) + "a");
    EXPECT_EQ(units.front(), 0xFFFD) << broken;
    EXPECT_EQ(units.back(), u'a') << broken;
  }
}

TEST(Text, SplitsTrimsAndFills) {
  EXPECT_EQ(Split("a,,b,", ","), (std::vector<std::string>{"a", "", "b", ""}));
  EXPECT_EQ(Join(Split("a×b", "×"), "--"), "a--b");
  // The search goes on behind what it has replaced, so the third letter finds no partner.
  EXPECT_EQ(Replace("aaa", "aa", "b"), "ba");
  EXPECT_EQ(Trim(" \n\u3000a b\u3000"), "a b");
  EXPECT_EQ(RemoveWhiteSpace(" カ\u3000ド "), "カド");
  EXPECT_TRUE(IsBlank("\u3000\t"));
  EXPECT_EQ(Format("{1}: {0} {{x}}", {"a", "b"}), "b: a {x}");
  EXPECT_THROW(Format("{1}", {"a"}), FormatError);
  EXPECT_THROW(Format("{", {"a"}), FormatError);
}

TEST(Text, IgnoresLetterCaseInEveryScript) {
  // Letters are changed one for one, so ß does not grow into two letters.
  EXPECT_EQ(ToUpper("straße é i"), "STRAßE É I");
  EXPECT_EQ(ToLower("ÀＡ"), "àａ");
  EXPECT_TRUE(EqualsIgnoreCase("Éa", "éA"));
  EXPECT_FALSE(EqualsIgnoreCase("ab", "abc"));
  EXPECT_EQ(FindIgnoreCase("xABcÉd", "cé"), 3u);
  // The attempt at 0 fails on its second letter, and the search must try again from 1, not from
  // where it stopped.
  EXPECT_EQ(FindIgnoreCase("aab", "AB"), 1u);
  EXPECT_EQ(FindIgnoreCase("abc", "bd"), std::string_view::npos);
}

TEST(Text, OrdersNamesAsPeopleDo) {
  std::vector<std::string> names = {"b", "B", "h-d-10", "あ", "A", "_a", "a", "h-d-1", "1", "ア", "h-d-0"};
  // Signs come before digits, digits before letters, and a small letter directly before its
  // capital. Comparing bytes would put "A" and "B" ahead of "_a" and "a".
  std::sort(names.begin(), names.end(), NameOrder());
  EXPECT_EQ(names, (std::vector<std::string>{"_a", "1", "a", "A", "b", "B", "h-d-0", "h-d-1", "h-d-10", "あ", "ア"}));
}

TEST(Text, SearchesWithoutCaseKanaTypeAndWidth) {
  // The long mark, the small ヶ and kana of half width are left as they are.
  EXPECT_EQ(KatakanaToHiragana("カードヶヴｱ"), "かーどヶゔｱ");
  EXPECT_TRUE(SearchContains("スピカ", "ぴ"));
  EXPECT_FALSE(SearchContains("スピカ", "ひ"));
  EXPECT_TRUE(SearchContains("Ａ－１", "a-1"));
  // In half width the voicing mark is a character of its own, so ｶ and ﾞ must be joined before
  // they can equal ガ.
  EXPECT_TRUE(SearchContains("ｶﾞﾝﾀﾞﾙｳﾞﾟ", "ガンダルヴ"));
  EXPECT_FALSE(SearchContains("シャ", "シヤ"));  // small kana and the long mark stay apart
  EXPECT_FALSE(SearchContains("カー", "カア"));
  EXPECT_TRUE(SearchContains("any", ""));
}

// Two names share the value 4. Going from value to name gives the first, GIANT, while both names
// lead to the value and both count as members.
NAMED_ENUM(Tribe, UNKNOWN, GOD, DEMON, GIANT = 4, TITAN = 4);

TEST(EnumNames, LeadBothWays) {
  EXPECT_EQ(EnumName(Tribe::GIANT), "GIANT");
  EXPECT_EQ(EnumName(static_cast<Tribe>(3)), "");
  EXPECT_EQ(EnumNamed<Tribe>("TITAN"), Tribe::TITAN);
  EXPECT_EQ(EnumNamed<Tribe>("god"), std::nullopt);
  EXPECT_EQ(EnumTableOf(Tribe()).Members().size(), 5u);
}

}  // namespace
}  // namespace engine
