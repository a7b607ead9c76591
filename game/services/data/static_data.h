// The settings that the server sends at the start, in one JSON document, and again when they have changed.
//
//   StaticData::RegisterStaticData(document, APIClock::Now());
//   std::string sound = StaticData::Instance().TapSESettings.DrawSE(APIClock::Now());
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/json.h"
#include "game/base/names.h"

namespace game {

// A content server's list of bundles.
struct AssetBundlePath {
  std::string Path;    // its address
  std::string Suffix;  // what ends the list's name
};

class AssetSetting {
 public:
  explicit AssetSetting(const JsonNode& node = {});

  std::string AssetBundleVersion;
  std::vector<std::string> PreloadCardAssets;  // ids of card pictures
  double AssetLastModified = 0, CardAssetLastModified = 0;
  const std::vector<AssetBundlePath>& AssetBundlePaths() const { return paths_; }

 private:
  std::vector<AssetBundlePath> paths_;
};

// The sound of a tap on a selection: during some events one of several, drawn by weight.
class TapSESettings {
 public:
  static constexpr std::string_view DEFAULT_SE = "sfx_sys002";

  TapSESettings() = default;                                                               // always the default
  explicit TapSESettings(const JsonNode& node, std::function<double()> random = nullptr);  // from 0 to below 1
  std::string DrawSE(double now) const;

 private:
  struct Sound {
    std::string name;
    float weight;
  };
  std::vector<Sound> sounds_;
  float total_ = 0;
  double from_ = 0, to_ = 0;
  std::function<double()> random_;
};

// What decorates the home screen for a time.
class HomeSetting {
 public:
  explicit HomeSetting(const JsonNode& node = {}) : music_(node["home_bgm"]), backgrounds_(node["home_bg"]) {}
  std::optional<std::string> GetEventHomeBGM(double now) const;
  std::optional<std::string> GetEventHomeBGTexture(double now) const;
  std::string GetHomeLogoTexture(double now) const;

 private:
  JsonNode music_, backgrounds_;
};

// The voice that calls out the title.
class TitleCallSetting {
 public:
  explicit TitleCallSetting(JsonNode calls = {}) : calls_(std::move(calls)) {}
  std::optional<std::string> Name(double now) const;

 private:
  JsonNode calls_;
};

struct StaticData {
  static StaticData& Instance();
  // Replaces what the document tells about. `now` is the server's time.
  static void RegisterStaticData(const JsonNode& document, double now);

  AssetSetting Asset;
  TitleCallSetting TitleCall;
  game::TapSESettings TapSESettings;
  game::HomeSetting HomeSetting;
  std::vector<std::string> SpecialBanks;  // audio banks that were open when the document came
};

}  // namespace game
