/*
 * Checks how a message from a page is split into a command and values, and how values are quoted
 * into script calls.
 */
#include "game/screens/web/page_messages.h"

#include <gtest/gtest.h>

namespace game {
namespace {

TEST(PageMessage, ValuesAreUnescapedAndMayHoldSeparators) {
  // The marker ____andand____ stands for &, and an incomplete %2 stays as written.
  const auto message = PageMessage::Parse("copy?msg=a____andand____b%E7%A5%9E%2&url=http://x/?q=%31=2");
  ASSERT_TRUE(message);
  EXPECT_EQ(message->command, "copy");
  EXPECT_EQ(*message->Find("msg"), "a&b神%2");
  EXPECT_EQ(*message->Find("url"), "http://x/?q=%31=2");
}

TEST(PageMessage, AnUnclearOneIsRejectedWhole) {
  EXPECT_TRUE(PageMessage::Parse("close"));
  for (const char* text : {"close?", "close?a=1&", "close?a", "close?a=1&a=2"})
    EXPECT_FALSE(PageMessage::Parse(text)) << text;
}

TEST(PageScripts, NoValueEndsItsString) {
  EXPECT_EQ(ConvertJSFunc("f", {"a\\", "');evil('"}), R"(f('a\\','\');evil(\''))");
  EXPECT_EQ(ConvertJSFunc("", {"a"}), "");
}

TEST(PageScripts, TheKeyOfAContextIsToldOnce) {
  JsonNode none, context = JsonNode::Object({{"key", "k1"}, {"name", "it's"}});
  EXPECT_EQ(ConvertJSFuncByJSON("g", none), "g()");
  EXPECT_EQ(ConvertJSFuncByJSON("g", context), R"(g('k1', '{"key":"k1","name":"it\'s"}'))");
  // The first call removed the key from the context, so this one has an empty first argument.
  EXPECT_EQ(ConvertJSFuncByJSON("g", context), R"(g('', '{"name":"it\'s"}'))");
}

}  // namespace
}  // namespace game
