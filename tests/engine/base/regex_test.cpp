/*
 * Checks searching and replacing in UTF-8 text with Regex. Matches give their groups by name and
 * their position in bytes, and both a malformed pattern and a search that grows out of hand end in
 * RegexError.
 */
#include "engine/base/regex.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

TEST(Regex, FindsNamedGroupsAndTheirPlaces) {
  // The name color is used in both alternatives, and the match answers with whichever took part.
  // The back reference to quote makes the closing quote equal the opening one.
  static const Regex font(
      R"((?<begin><font\s+[^>]*color\s*=\s*(?:(?<quote>["'])(?<color>.*?)\k<quote>|(?<color>[^\s>]+))[^>]*>)(?<text>(.|\n)*?)(?<end></font>))",
      RegexFlags::IgnoreCase | RegexFlags::Multiline);
  const std::string value = "\U0001F600<font color='#00ff00'>x\ny</font>, <FONT color=#0000ff>z</FONT>";
  std::vector<RegexMatch> matches = font.Matches(value);
  ASSERT_EQ(matches.size(), 2u);
  EXPECT_EQ(matches[0]["color"], "#00ff00");
  EXPECT_EQ(matches[0]["text"], "x\ny");
  // The emoji before the tag takes four bytes.
  EXPECT_EQ(matches[0].Position(), 4u);
  EXPECT_EQ(matches[1]["color"], "#0000ff");
  // A group that took no part is merely absent; a name that the pattern lacks throws.
  EXPECT_FALSE(matches[1].Has("quote"));
  EXPECT_THROW(matches[1]["none"], std::logic_error);
}

TEST(Regex, KnowsEveryScript) {
  EXPECT_EQ(Regex("\\s").Replace("カー\u3000ド x", ""), "カードx");
  EXPECT_TRUE(Regex("^\\w+$").IsMatch("カード"));
  EXPECT_TRUE(Regex("^[\\u3041-\\u3093]$").IsMatch("あ"));
  EXPECT_FALSE(Regex("^.$").IsMatch("ab"));
  EXPECT_TRUE(Regex("a").IsMatch("\xFF\xFE a"));  // text that is no UTF-8 is searched all the same
}

TEST(Regex, ReplacesWithGroupsAndFunctions) {
  // The replacement is the group b, the first group, a dollar sign, the whole match, and "$x" as
  // it stands because no such group exists. "12-a" thus gives "a", "12", "$", "12-a", "$x".
  EXPECT_EQ(Regex("(\\d+)-(?<b>\\w)").Replace("12-a 3-b", "${b}$1$$$&$x"), "a12$12-a$x b3$3-b$x");
  EXPECT_EQ(Regex("\\d").Replace("a1b2", [](const RegexMatch& m) { return "<" + std::string(m.Text()) + ">"; }),
            "a<1>b<2>");
  // Empty matches fall before and after whole characters, never between the three bytes of the
  // kana.
  EXPECT_EQ(Regex("x*").Replace("あb", "-"), "-あ-b-");
}

TEST(Regex, RefusesWrongPatternsAndEndlessSearches) {
  EXPECT_THROW(Regex("(a"), RegexError);
  std::string text(61, 'a');
  text.back() = 'b';
  // Sixty letters can be divided among the nested repeats in about 2^59 ways, so the search must
  // give up.
  EXPECT_THROW(Regex("(a+)+$").IsMatch(text), RegexError);
}

}  // namespace
}  // namespace engine
