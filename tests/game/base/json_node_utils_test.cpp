/*
 * Pins down how the JSON helpers compare, merge, rename, remove and convert nodes. The tests parse
 * literal text, call the helper and compare names, values or the written JSON, so nested objects,
 * arrays and absent keys show in the result.
 */
#include "game/base/text/json_node_utils.h"

#include <gtest/gtest.h>

namespace game {
namespace {

NAMED_ENUM(Side, BLACK, WHITE);

using Names = std::vector<std::string>;

TEST(JsonNodeUtils, NamesTheLeavesThatDiffer) {
  JsonNode before = JsonNode::Parse(R"({"a":{"x":"1","y":"2","gone":1},"b":"text","c":{"y":5}})");
  JsonNode after = JsonNode::Parse(R"({"a":{"x":"1.0","y":"3"},"b":"text","c":{"y":"five"},"new":1})");
  // "1" and "1.0" count as equal. Names come without their path, hence y twice, and "new" is left
  // out because only the second node has it.
  EXPECT_EQ(JsonNodeUtils::GetDifference(before, after), (Names{"y", "gone", "y"}));
  EXPECT_EQ(JsonNodeUtils::GetDifference(before, nullptr), Names());
}

TEST(JsonNodeUtils, MergesOntoKeysThatAreThere) {
  JsonNode to = JsonNode::Parse(R"({"a":1,"b":{"c":0}})");
  JsonNodeUtils::MergeParam(JsonNode::Parse(R"({"a":5,"b":{"c":1,"d":2},"e":{"f":3}})"), to);
  // Values are replaced at both depths, while d and e are dropped because the target lacks them.
  EXPECT_EQ(to.Write(JsonScalars::Typed), R"({"a":5,"b":{"c":1}})");
}

TEST(JsonNodeUtils, RenamesAndRemovesKeys) {
  JsonNode node = JsonNode::Parse(R"({"value":1,"x":{"value":2,"y":[{"value":3,"z":4}]},"c":5})");
  // A level's own keys come before those of its nested objects; z, inside an array, is not listed.
  EXPECT_EQ(JsonNodeUtils::GetKeys(node), (Names{"value", "x", "c", "value", "y"}));
  JsonNodeUtils::RenameKey(node, "c", "value");
  JsonNodeUtils::RenameKey(node, "missing", "x");
  // Renaming onto a taken key replaces its value, so the old 1 is gone.
  EXPECT_EQ(node["value"].Value(), "5");
  JsonNodeUtils::RemoveChild(node, "value");
  // Removal, unlike GetKeys, also reaches into arrays.
  EXPECT_EQ(node.Write(JsonScalars::Typed), R"({"x":{"y":[{"z":4}]}})");
}

TEST(JsonNodeUtils, ReadsValuesOrTheFallback) {
  JsonNode node = JsonNode::Parse(R"({"cut":"3.9","word":"abc","side":"white","none":null})");
  // The fallback's type picks the conversion: an int cuts 3.9 to 3, a double keeps it.
  EXPECT_EQ(JsonNodeUtils::ToValue(node["cut"], 7), 3);
  EXPECT_EQ(JsonNodeUtils::ToValue(node["cut"], 7.0), 3.9);
  EXPECT_EQ(JsonNodeUtils::ToValue(node["word"], 7), 7);
  EXPECT_EQ(JsonNodeUtils::ToValue(node["word"], "none"), "abc");
  EXPECT_EQ(JsonNodeUtils::ToValue(node["missing"], "none"), "none");
  EXPECT_EQ(JsonNodeUtils::ToValue(node["none"], 7), 7);
  // Enum names match without regard to case.
  EXPECT_EQ(JsonNodeUtils::ToValue(node["side"], Side::BLACK), Side::WHITE);
  EXPECT_EQ(JsonNodeUtils::ToValue(node["word"], Side::BLACK), Side::BLACK);
}

}  // namespace
}  // namespace game
