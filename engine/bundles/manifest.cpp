/*
 * Converts 128-bit hashes between bytes and hexadecimal text, and the bundle list between JSON and
 * a map sorted by name. Lookups of an unknown name give an empty answer and raise nothing. The
 * methods here only read the map once a constructor has filled it, so equal lists are written out
 * in the same order.
 */
#include "engine/bundles/manifest.h"

#include <algorithm>

#include "engine/base/crypt.h"

namespace engine {
namespace {

// The first byte ends up highest: the bytes 01 02 give 0x0102. Eight bytes fill the value.
uint64_t BigEndian(std::string_view bytes) {
  uint64_t value = 0;
  for (unsigned char byte : bytes) value = value << 8 | byte;
  return value;
}

// Needs 16 bytes; with fewer than eight, the second substr raises std::out_of_range.
Hash128 FromBytes(std::string_view bytes) {
  return {BigEndian(bytes.substr(0, 8)), BigEndian(bytes.substr(8, 8))};
}

}  // namespace

std::string Hash128::Text() const {
  std::string bytes;
  for (uint64_t half : {high, low}) {
    // Highest byte first, the reverse of BigEndian, so that Parse(Text()) gives the same hash.
    for (int shift = 56; shift >= 0; shift -= 8) bytes += static_cast<char>(half >> shift);
  }
  return ToHex(bytes);
}

Hash128 Hash128::Parse(std::string_view digits) {
  const bool isHash = digits.size() == 32 && digits.find_first_not_of("0123456789abcdefABCDEF") == std::string::npos;
  return isHash ? FromBytes(FromHex(digits)) : Hash128();
}

Hash128 Hash128::Of(std::string_view data) {
  return FromBytes(Md5(data));
}

AssetBundleManifest::AssetBundleManifest(const JsonNode& json) {
  for (const JsonMember& member : json["bundles"].Members()) {
    Bundle& bundle = bundles_[std::string(member.Key())];
    bundle.hash = Hash128::Parse(member.value["hash"].Value());
    for (const JsonNode& name : member.value["dependencies"].Items()) bundle.dependencies.emplace_back(name.Value());
  }
}

JsonNode AssetBundleManifest::ToJson() const {
  JsonNode bundles = JsonNode::Object();
  for (const auto& [name, bundle] : bundles_) {
    JsonNode json = JsonNode::Object({{"hash", bundle.hash.Text()}});
    if (!bundle.dependencies.empty()) {
      JsonNode dependencies = JsonNode::Array();
      for (const std::string& dependency : bundle.dependencies) dependencies.Add(dependency);
      json.Set("dependencies", dependencies);
    }
    bundles.Set(name, json);
  }
  return JsonNode::Object({{"bundles", bundles}});
}

std::vector<std::string> AssetBundleManifest::GetAllAssetBundles() const {
  std::vector<std::string> names;
  for (const auto& [name, bundle] : bundles_) names.push_back(name);
  return names;
}

std::vector<std::string> AssetBundleManifest::GetAllAssetBundlesWithVariant() const {
  auto names = GetAllAssetBundles();
  std::erase_if(names, [](const std::string& name) { return name.find('.') == std::string::npos; });
  return names;
}

Hash128 AssetBundleManifest::GetAssetBundleHash(std::string_view name) const {
  const auto found = bundles_.find(name);
  return found == bundles_.end() ? Hash128() : found->second.hash;
}

std::vector<std::string> AssetBundleManifest::GetDirectDependencies(std::string_view name) const {
  const auto found = bundles_.find(name);
  return found == bundles_.end() ? std::vector<std::string>() : found->second.dependencies;
}

std::vector<std::string> AssetBundleManifest::GetAllDependencies(std::string_view name) const {
  std::vector<std::string> all = GetDirectDependencies(name);
  // The list is also the queue: names added at its end are visited in turn. If a needs b and c,
  // and b needs a and d, it grows from b, c to b, c, d. A cycle ends because a known name is not
  // added again. An index stays good when push_back moves the strings, as an iterator would not.
  for (size_t i = 0; i < all.size(); ++i) {
    for (std::string& next : GetDirectDependencies(all[i])) {
      if (next != name && std::find(all.begin(), all.end(), next) == all.end()) all.push_back(std::move(next));
    }
  }
  return all;
}

}  // namespace engine
