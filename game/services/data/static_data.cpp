#include "game/services/data/static_data.h"

#include <exception>
#include <utility>

#include "engine/run/loop_state.h"
#include "game/base/date_time_utils.h"
#include "game/base/json_node_utils.h"
#include "game/base/legacy_random.h"

namespace game {
namespace {

std::optional<std::string> OptionalText(const JsonNode& node) {
  return node == nullptr ? std::nullopt : std::optional(std::string(node.Value()));
}

// False also when one of the dates cannot be read.
bool IsOpen(double now, const JsonNode& from, const JsonNode& to) {
  try {
    return DateTimeUtils::TryIsDuration(now, from.Value(), to.Value());
  } catch (const std::exception&) {  // reported where it was found
    return false;
  }
}

const JsonNode& Current(const JsonNode& periods, double now) {
  static const JsonNode none;
  for (const JsonNode& period : periods.Items()) {
    if (IsOpen(now, period["from"], period["to"])) return period;
  }
  return none;
}

std::vector<std::string> ReadTexts(const JsonNode& list) {
  std::vector<std::string> texts;
  for (const JsonNode& text : list.Items()) texts.emplace_back(text.Value());
  return texts;
}

std::vector<std::string> OpenBanks(const JsonNode& banks, double now) {
  std::vector<std::string> open;
  for (const JsonNode& bank : banks.Items()) {
    if (bank.Has("bank_key") && IsOpen(now, bank["begin"], bank["end"])) open.emplace_back(bank["bank_key"].Value());
  }
  return open;
}

}  // namespace

AssetSetting::AssetSetting(const JsonNode& node)
    : AssetBundleVersion(node["asset_bundle_ver"].Value()),
      PreloadCardAssets(ReadTexts(node["preload_card_assets"])),
      AssetLastModified(JsonNodeUtils::ToValue(node["asset_last_modified"], 0.0)),
      CardAssetLastModified(JsonNodeUtils::ToValue(node["card_asset_last_modified"], 0.0)) {
  for (const JsonNode& path : node["asset_bundle_paths_2022"].Items()) {
    paths_.push_back({std::string(path["path"].Value()), std::string(path["suffix"].Value())});
  }
}

TapSESettings::TapSESettings(const JsonNode& node, std::function<double()> random)
    : from_(DateTimeUtils::ToUtcUnixTimeFromString(node["from"].Value(), "+09:00")),
      to_(DateTimeUtils::ToUtcUnixTimeFromString(node["to"].Value(), "+09:00")),
      random_(std::move(random)) {
  for (const JsonMember& sound : node["per"].Members()) {
    std::optional<float> weight = TryReadNumber<float>(sound.value.Value());
    if (!weight) {  // a broken table: the default alone
      sounds_.clear();
      return;
    }
    sounds_.push_back({std::string(sound.Key()), *weight});
    total_ += *weight;
  }
  if (!random_) random_ = [numbers = LegacyRandom()]() mutable { return numbers.NextDouble(); };
}

std::string TapSESettings::DrawSE(double now) const {
  if (!sounds_.empty() && DateTimeUtils::IsDuration(now, from_, to_)) {
    const float drawn = total_ * static_cast<float>(random_());
    float sum = 0;
    for (const Sound& sound : sounds_) {
      sum += sound.weight;
      if (drawn <= sum && sound.name != "default") return sound.name;
      if (drawn <= sum) break;
    }
  }
  return std::string(DEFAULT_SE);
}

std::optional<std::string> HomeSetting::GetEventHomeBGM(double now) const {
  for (const JsonNode& period : music_.Items()) {
    if (!period.Has("from") || !period.Has("to") || !period.Has("bgm")) continue;
    if (IsOpen(now, period["from"], period["to"])) return std::string(period["bgm"].Value());
  }
  return std::nullopt;
}

std::optional<std::string> HomeSetting::GetEventHomeBGTexture(double now) const {
  return OptionalText(Current(backgrounds_, now)["texture"]);
}

std::string HomeSetting::GetHomeLogoTexture(double now) const {
  const std::string_view logo = Current(backgrounds_, now)["texture_logo"].Value();
  return std::string(logo.empty() ? "default_logo" : logo);
}

std::optional<std::string> TitleCallSetting::Name(double now) const {
  for (const JsonNode& call : calls_.Items()) {
    if (!call.Has("begin") || !call.Has("end")) continue;
    if (DateTimeUtils::IsDuration(now, call["begin"].Value(), call["end"].Value()))
      return OptionalText(call["event_name"]);
  }
  return std::nullopt;
}

StaticData& StaticData::Instance() {
  return LoopState<StaticData>();
}

void StaticData::RegisterStaticData(const JsonNode& document, double now) {
  StaticData& data = Instance();
  data.Asset = AssetSetting(document);
  data.TitleCall = TitleCallSetting(document["title_calls"]);
  data.HomeSetting = game::HomeSetting(document);
  data.TapSESettings = game::TapSESettings(document["tap_se_setting"]);
  data.SpecialBanks = OpenBanks(document["special_banks"], now);
}

}  // namespace game
