/*
 * Walks JSON trees by the keys of their objects to compare, merge, rename, remove and list. Nodes
 * passed by value are handles: changes made through them show in the caller's tree.
 */
#include "game/base/text/json_node_utils.h"

namespace game::JsonNodeUtils {
namespace {

bool SameValue(std::string_view a, std::string_view b) {
  // Equal text settles it, so words need not convert; otherwise both must read as numbers.
  if (a == b) return true;
  auto x = TryReadNumber<float>(a), y = TryReadNumber<float>(b);
  return x && y && *x == *y;
}

void AppendDifference(const JsonNode& before, const JsonNode& after, std::vector<std::string>& names) {
  for (const JsonMember& member : before.Members()) {
    const JsonNode& other = after[member.Key()];
    // An empty object or array has nothing to descend into and is compared as a leaf.
    if (member.value.Count() > 0) {
      AppendDifference(member.value, other, names);
    } else if (!SameValue(member.value.Value(), other.Value())) {
      names.emplace_back(member.Key());
    }
  }
}

void AppendKeys(const JsonNode& node, std::vector<std::string>& keys) {
  for (const JsonMember& member : node.Members()) keys.emplace_back(member.Key());
  // A second pass puts a level's own keys before deeper ones: {"a": {"c": 1}, "b": 2} gives a, b,
  // c. Repeated keys stay.
  for (const JsonMember& member : node.Members()) AppendKeys(member.value, keys);
}

}  // namespace

std::vector<std::string> GetDifference(const JsonNode& before, const JsonNode& after) {
  std::vector<std::string> names;
  if (before != nullptr && after != nullptr) AppendDifference(before, after, names);
  return names;
}

void MergeParam(const JsonNode& from, JsonNode to) {
  for (const JsonMember& member : from.Members()) {
    const JsonNode& target = to[member.Key()];
    // Passing over keys that the target lacks is what keeps the merge from adding any.
    if (target == nullptr) continue;
    if (member.value.IsContainer()) {
      MergeParam(member.value, target);
    } else {
      to.Set(member.Key(), member.value);
    }
  }
}

JsonNode RenameKey(JsonNode node, std::string_view oldKey, std::string_view newKey) {
  // With equal keys, the removal below would delete the value just set.
  if (JsonNode value = node[oldKey]; value != nullptr && oldKey != newKey) {
    node.Set(newKey, value);
    node.Remove(oldKey);
  }
  return node;
}

void RemoveChild(JsonNode node, std::string_view key) {
  for (const JsonMember& member : node.Members()) RemoveChild(member.value, key);
  for (const JsonNode& item : node.Items()) RemoveChild(item, key);
  // Done after the loops, so that the members are not changed while they are walked.
  if (node.Kind() == JsonKind::Object) node.Remove(key);
}

std::vector<std::string> GetKeys(const JsonNode& node) {
  std::vector<std::string> keys;
  AppendKeys(node, keys);
  return keys;
}

}  // namespace game::JsonNodeUtils
