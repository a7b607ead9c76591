/*
 * Checks a JSON tree whose nodes are handles: copying one shares the node, and only Clone makes a
 * separate tree. Scalars keep the text they were parsed from, and writing either quotes them all
 * or restores their types. Lookups that find nothing give a null handle that can be searched
 * further, so chains need no checks on the way. Parsing is strict and reports the position of an
 * error.
 */
#include "engine/base/json.h"

#include <gtest/gtest.h>

#include <thread>
#include <vector>

namespace engine {
namespace {

TEST(Json, KeepsTheTextOfScalars) {
  JsonNode node = JsonNode::Parse(R"( {"a":12.0, "b":"12.0", "c":1e3, "d":true, "e":null, "f":[1], "g":{}} )");
  EXPECT_EQ(node["a"].Value(), "12.0");
  EXPECT_EQ(node["b"].Value(), "12.0");
  EXPECT_EQ(node["c"].Value(), "1e3");
  EXPECT_EQ(node["d"].Value(), "true");
  EXPECT_EQ(node["e"].Value(), "null");
  // A JSON null is a node that exists, with the text "null"; only a missing node equals nullptr.
  EXPECT_NE(node["e"], nullptr);
  EXPECT_EQ(node["f"].Value(), "");
  EXPECT_NE(node["g"], nullptr);
  EXPECT_EQ(node.Write(JsonScalars::Typed), R"({"a":12.0,"b":"12.0","c":1e3,"d":true,"e":null,"f":[1],"g":{}})");
  EXPECT_EQ(node.Write(), R"({"a":"12.0","b":"12.0","c":"1e3","d":"true","e":"null","f":["1"],"g":{}})");
}

TEST(Json, ReadsMissingNodesWithoutMakingThem) {
  JsonNode node = JsonNode::Parse(R"({"list":[{"a":1}],"text":"x"})");
  // Besides absent names, this covers a key asked of an array, an index past its end, and an index
  // or key asked of a text.
  for (const JsonNode& missing : {node["no"], node["no"]["deeper"], node["list"]["a"], node["text"]["a"],
                                  node["list"][1], node["text"][0], JsonNode()["a"]}) {
    EXPECT_EQ(missing, nullptr);
    EXPECT_EQ(missing.Value(), "");
  }
  EXPECT_EQ(node["list"][0]["a"].Value(), "1");
  // Still the two members of the input, so the lookups above added none.
  EXPECT_EQ(node.Count(), 2u);
}

TEST(Json, DropsEmptyTextsOnlyWhenParsing) {
  // Only members of objects are dropped; in an array the empty text stays, or later items would
  // change their index.
  JsonNode node = JsonNode::Parse(R"({"a":"","b":["",1],"c":{"d":""}})");
  EXPECT_EQ(node.Write(), R"({"b":["","1"],"c":{}})");
  node.Set("session", "");
  EXPECT_EQ(node["session"].Value(), "");
  EXPECT_EQ(node.Write(), R"({"b":["","1"],"c":{},"session":""})");
}

TEST(Json, KeepsTheOrderOfMembersThroughChanges) {
  // For a repeated key the last value wins, but the place of the first is kept.
  JsonNode node = JsonNode::Parse(R"({"b":1,"a":2,"b":3,"c":4})");
  EXPECT_EQ(node.Write(), R"({"b":"3","a":"2","c":"4"})");
  node.Set("a", 5).Set("d", false);
  EXPECT_TRUE(node.Remove("b"));
  EXPECT_FALSE(node.Remove("b"));
  // A removed key comes back at the end, and setting a member to a missing node removes it, which
  // is why "c" is gone below.
  node.Set("b", 1.5).Set("c", node["none"]);
  EXPECT_EQ(node.Write(JsonScalars::Typed), R"({"a":5,"d":false,"b":1.5})");
}

TEST(Json, SharesChangesBetweenHandlesButNotWithClones) {
  JsonNode tree = JsonNode::Parse(R"({"param":{"x":1},"list":[1,2,3]})");
  JsonNode clone = tree.Clone();
  JsonNode param = tree["param"];
  param.Set("x", 2);
  JsonNode list = tree["list"];
  // The index is typed because a bare 0 could also be taken as a null pointer for a key. The list
  // goes from 1,2,3 to 1,2,3,4, then null,2,3,4, then null,3,4.
  list.Add("4").Set(std::size_t{0}, JsonNode::Null()).Remove(std::size_t{1});
  EXPECT_EQ(tree.Write(), R"({"param":{"x":"2"},"list":["null","3","4"]})");
  EXPECT_EQ(clone.Write(), R"({"param":{"x":"1"},"list":["1","2","3"]})");
  EXPECT_THROW(list.Set("key", 1), std::logic_error);
  EXPECT_THROW(param.Add(1), std::logic_error);
}

TEST(Json, KeepsPartsOfTemporaryTreesAlive) {
  std::string text;
  // The parsed tree is a temporary that may be gone before the first round of the loop, so what
  // Items() returns must keep its nodes alive itself.
  for (const JsonNode& item : JsonNode::Parse(R"({"list":["a","b"]})")["list"].Items()) text += item.Value();
  for (const JsonMember& member : JsonNode::Parse(R"([{"c":"d"}])")[0].Members()) text += member.Key();
  EXPECT_EQ(text, "abc");
}

TEST(Json, FindsMembersOfLargeObjects) {
  JsonNode node = JsonNode::Object();
  for (int i = 0; i < 1000; ++i) node.Set("key" + std::to_string(i), i);
  // Removing every other member moves the rest, so a lookup that relies on stored places must
  // follow. 500 odd keys remain, with key1 first and key3 second.
  for (int i = 0; i < 1000; i += 2) node.Remove("key" + std::to_string(i));
  node.Set("key1", "new");
  JsonNode parsed = JsonNode::Parse(node.Write());
  for (const JsonNode& tree : {node, parsed, node.Clone()}) {
    EXPECT_EQ(tree.Count(), 500u);
    EXPECT_EQ(tree["key1"].Value(), "new");
    EXPECT_EQ(tree["key999"].Value(), "999");
    EXPECT_EQ(tree["key998"], nullptr);
    EXPECT_EQ(tree.Members()[1].Key(), "key3");
  }
}

TEST(Json, ResolvesAndWritesEscapes) {
  // The raw string leaves the escapes to the parser. A surrogate pair becomes one character, while
  // half a pair becomes U+FFFD and the "x" behind it is kept.
  JsonNode node = JsonNode::Parse(R"(["\u0041\n\"\\\/\u3042","\ud83d\ude00","\ud83dx","\u0000"])");
  EXPECT_EQ(node[0].Value(), "A\n\"\\/あ");
  EXPECT_EQ(node[1].Value(), "\U0001F600");
  EXPECT_EQ(node[2].Value(), "\uFFFDx");
  EXPECT_EQ(node[3].Value(), std::string(1, '\0'));
  EXPECT_EQ(node.Write(), "[\"A\\n\\\"\\\\/あ\",\"\U0001F600\",\"\uFFFDx\",\"\\u0000\"]");
}

TEST(Json, SaysWhereATextStopsBeingJson) {
  // Positions count from 0. A text that is cut short is reported at its end, a wrong escape at its
  // backslash and a wrong word at its first letter.
  const std::pair<const char*, std::size_t> cases[] = {
      {"", 0},         {"{\"a\":1", 6}, {"[1,]", 3},       {"{\"a\" 1}", 5},  {"{a:1}", 1},   {"[1] x", 4},
      {"\"abc", 4},    {"[01]", 2},     {"-", 1},          {"1.", 2},         {"\"\\x\"", 1}, {"\"\\u12g4\"", 1},
      {"\"a\nb\"", 2}, {"nul", 0},      {"{\"a\":1}}", 7}, {"{\"a\":1,}", 7}, {"[1 2]", 3},   {"\"\\", 1},
  };
  for (auto [text, position] : cases) {
    try {
      JsonNode::Parse(text);
      ADD_FAILURE() << text;
    } catch (const JsonError& error) {
      EXPECT_EQ(error.Position(), position) << text << ": " << error.what();
    }
  }
  // 512 levels must work, while 100000 must give an error before the recursion uses up the stack.
  EXPECT_NO_THROW(JsonNode::Parse(std::string(512, '[') + std::string(512, ']')));
  EXPECT_THROW(JsonNode::Parse(std::string(100000, '[')), JsonError);
}

TEST(Json, MayBeReadByManyThreads) {
  JsonNode tree = JsonNode::Parse(R"({"a":{"b":[1,2,3]},"c":"text"})");
  std::vector<std::thread> readers;
  for (int i = 0; i < 4; ++i) {
    // Captured by value, so each thread holds the tree through its own handle.
    readers.emplace_back([tree] {
      for (int n = 0; n < 2000; ++n) {
        JsonNode copy = tree["a"]["b"];
        ASSERT_EQ(copy[2].Value(), "3");
      }
    });
  }
  // Dropped while readers may still run, so the nodes must last until the final handle goes, in
  // whichever thread that is.
  tree = nullptr;
  for (std::thread& reader : readers) reader.join();
}

TEST(Json, TakesAnEmptyKey) {
  JsonNode node = JsonNode::Parse(R"({"":1})");
  // A default string_view has a null data pointer, which the lookup has to accept as a key of
  // length zero.
  EXPECT_EQ(node[std::string_view()].Value(), "1");
  node.Set(std::string_view(), 2);
  EXPECT_EQ(node.Write(JsonScalars::Typed), R"({"":2})");
}

}  // namespace
}  // namespace engine
