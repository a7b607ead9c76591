// The list of the bundles that a content server has.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/json.h"

namespace engine {

struct Hash128 {
  uint64_t high = 0, low = 0;

  bool operator==(const Hash128&) const = default;
  std::string Text() const;                       // 32 lower-case hexadecimal digits
  static Hash128 Parse(std::string_view digits);  // all zero unless there are 32 of them
  static Hash128 Of(std::string_view data);
};

class AssetBundleManifest {
 public:
  struct Bundle {
    Hash128 hash;
    std::vector<std::string> dependencies;  // the direct ones
  };

  AssetBundleManifest() = default;
  explicit AssetBundleManifest(std::map<std::string, Bundle, std::less<>> bundles) : bundles_(std::move(bundles)) {}
  explicit AssetBundleManifest(const JsonNode& json);
  JsonNode ToJson() const;

  std::vector<std::string> GetAllAssetBundles() const;             // sorted
  std::vector<std::string> GetAllAssetBundlesWithVariant() const;  // whose names end in a dot and a variant
  Hash128 GetAssetBundleHash(std::string_view name) const;         // all zero for an unknown bundle
  std::vector<std::string> GetDirectDependencies(std::string_view name) const;
  std::vector<std::string> GetAllDependencies(std::string_view name) const;  // each once, never the bundle itself

 private:
  std::map<std::string, Bundle, std::less<>> bundles_;
};

}  // namespace engine
