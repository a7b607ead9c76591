/*
 * Turns blocks of the settings document into typed values and answers what is in force at a given
 * time. Constructors either convert their node at once or keep it raw, and the query methods then
 * search it with the `now` of the caller, so answers change with time without a new document.
 * Where periods overlap, searches for a single entry take the first open one, which makes the
 * order in the document a priority. Lists of devices are compared by simplified names, and the tap
 * sound is drawn by weight from a replaceable source of random numbers.
 */
#include "game/services/data/static_settings.h"

#include <algorithm>
#include <exception>
#include <utility>

#include "engine/device/platform.h"
#include "game/base/numbers/legacy_random.h"
#include "game/base/text/json_node_utils.h"
#include "game/base/time/date_time_utils.h"
#include "game/definitions/app/json_lists.h"
#include "game/services/app/user_prefs.h"

namespace game {
namespace {

// The texts name no zone, so it is supplied here: 09:00 in Japan is 00:00 UTC. Settings built by
// default pass a missing node through this function, so it has to cope with one.
double JapanTime(const JsonNode& text) {
  return DateTimeUtils::ToUtcUnixTimeFromString(text.Value(), "+09:00");
}

// False also when one of the dates cannot be read.
bool IsOpen(double now, const JsonNode& from, const JsonNode& to) {
  // An unreadable date closes only its own period; the searches that call this go on to the next
  // entry.
  try {
    return DateTimeUtils::TryIsDuration(now, from.Value(), to.Value());
  } catch (const std::exception&) {  // reported where it was found
    return false;
  }
}

// The result refers into `periods` and must not outlive it. When nothing is open it is a lasting
// empty node, so callers can look up a key in it without a test.
const JsonNode& Current(const JsonNode& periods, double now) {
  static const JsonNode none;
  for (const JsonNode& period : periods.Items()) {
    if (IsOpen(now, period["from"], period["to"])) return period;
  }
  return none;
}

// Reduces "AB-12 c" to "ab12c", so that punctuation, spaces and case do not matter in a
// comparison. Characters outside ASCII are dropped too, which can leave nothing at all.
std::string LettersAndDigits(std::string_view text) {
  std::string kept(text);
  std::erase_if(kept,
                [](char c) { return !(c >= 'a' && c <= 'z') && !(c >= 'A' && c <= 'Z') && !(c >= '0' && c <= '9'); });
  return ToLower(kept);
}

}  // namespace

APISetting::APISetting(const JsonNode& node)
    : ApiSubDomain(node["api_sub_domain"].Value()),
      MatchSubDomain(node["match_sub_domain"].Value()),
      ExtSubDomain(node["ext_sub_domain"].Value()) {}

AssetSetting::AssetSetting(const JsonNode& node)
    : AssetBundleVersion(node["asset_bundle_ver"].Value()),
      PreloadCardAssets(TextsOfArray(node["preload_card_assets"])),
      AssetLastModified(JsonNodeUtils::ToValue(node["asset_last_modified"], 0.0)),
      CardAssetLastModified(JsonNodeUtils::ToValue(node["card_asset_last_modified"], 0.0)),
      AssetBundleMB(JsonNodeUtils::ToValue(node["asset_bundle_mb"], 0.0f)),
      AssetDownloadSize(node["asset_download_size"].Value()),
      AssetBundleDownloadVersionKey(node["assetbundle_download_versionkey"].Value()) {
  for (const JsonNode& path : node["asset_bundle_paths_2022"].Items()) {
    paths_.push_back({std::string(path["path"].Value()), std::string(path["suffix"].Value())});
  }
}

// The weights need not add up to a fixed sum, since total_ gathers them and DrawSE scales its
// number by it.
TapSESettings::TapSESettings(const JsonNode& node, std::function<double()> random)
    : from_(JapanTime(node["from"])), to_(JapanTime(node["to"])), random_(std::move(random)) {
  for (const JsonMember& sound : node["per"].Members()) {
    std::optional<float> weight = TryReadNumber<float>(sound.value.Value());
    if (!weight) {  // a broken table: the default alone
      // total_ may keep a part of the sum and random_ may be unset after this return. That does no
      // harm, because DrawSE looks at sounds_ before it uses either.
      sounds_.clear();
      return;
    }
    sounds_.push_back({std::string(sound.Key()), *weight});
    total_ += *weight;
  }
  // The generator lives inside the function object and moves on with each draw. A copy of these
  // settings copies its state as well, so both would then draw the same sequence.
  if (!random_) random_ = [numbers = LegacyRandom()]() mutable { return numbers.NextDouble(); };
}

std::string TapSESettings::DrawSE(double now) const {
  if (!sounds_.empty() && DateTimeUtils::IsDuration(now, from_, to_)) {
    // With the weights 1 for "a" and 3 for "default", a random 0.2 gives 0.8, which lies within
    // the first sum of 1: "a". A random 0.5 gives 2, which is first reached by the sum of 4: the
    // default.
    const float drawn = total_ * static_cast<float>(random_());
    float sum = 0;
    for (const Sound& sound : sounds_) {
      sum += sound.weight;
      if (drawn <= sum && sound.name != "default") return sound.name;
      // The "default" row is a share of the draw that ends in DEFAULT_SE, not the name of a sound.
      if (drawn <= sum) break;
    }
  }
  return std::string(DEFAULT_SE);
}

std::optional<std::string> HomeSetting::GetEventHomeBGM(double now) const {
  for (const JsonNode& period : music_.Items()) {
    // An incomplete entry is passed over, so a later one can still supply the music. The
    // background differs: there the first open period decides, even if it has no texture.
    if (!period.Has("from") || !period.Has("to") || !period.Has("bgm")) continue;
    if (IsOpen(now, period["from"], period["to"])) return std::string(period["bgm"].Value());
  }
  return std::nullopt;
}

std::optional<std::string> HomeSetting::GetEventHomeBGTexture(double now) const {
  return TextIfSent(Current(backgrounds_, now)["texture"]);
}

// A period without a logo gives the same result as no open period.
std::string HomeSetting::GetHomeLogoTexture(double now) const {
  const std::string_view logo = Current(backgrounds_, now)["texture_logo"].Value();
  return std::string(logo.empty() ? "default_logo" : logo);
}

// The first running call ends the search even when it has no event_name; the result is then empty.
std::optional<std::string> TitleCallSetting::Name(double now) const {
  for (const JsonNode& call : calls_.Items()) {
    if (!call.Has("begin") || !call.Has("end")) continue;
    if (DateTimeUtils::IsDuration(now, call["begin"].Value(), call["end"].Value()))
      return TextIfSent(call["event_name"]);
  }
  return std::nullopt;
}

// An empty node yields the "default" picture and no music, which is how InForce gets its default.
// From and To stay texts, so that IsDuration can later tell whether the choice still holds.
TitleSettingModel::TitleSettingModel(const JsonNode& node)
    : Image(TextIfSent(node["image"]).value_or("default")),
      BGM(TextIfSent(node["bgm"])),
      From(node["from"].Value()),
      To(node["to"].Value()) {}

bool TitleSettingModel::IsDuration(double now) const {
  return IsOpen(now, From, To);
}

TitleSettingModel TitleSettingModel::InForce(const JsonNode& titles, double now) {
  return TitleSettingModel(Current(titles, now));
}

std::vector<JsonNode> TitleBannerSetting::Banners(double now) const {
  std::vector<JsonNode> shown;
  for (const JsonNode& banner : banners_.Items()) {
    // A missing begin counts as begun and a missing end as never reached. The begin is included
    // and the end is not: when one banner ends at 12:00 and the next begins then, only the next is
    // shown at 12:00.
    const bool hasBegun = !banner.Has("begin") || now >= JapanTime(banner["begin"]);
    const bool hasEnded = banner.Has("end") && now >= JapanTime(banner["end"]);
    if (hasBegun && !hasEnded) shown.push_back(banner);
  }
  return shown;
}

NewsSetting::NewsSetting(const JsonNode& node) : SpecialShowUnixTime(JapanTime(node["special_show_time"])) {
  const std::vector<std::string> time = Split(node["regular_show_time"].Value(), ":");
  // "21:30" gives 21 and 30. Without exactly two parts both numbers stay -1, which stands for no
  // daily time.
  if (time.size() != 2) return;
  RegularShowTimeHours = ReadNumber<int>(time[0]);
  RegularShowTimeMinutes = ReadNumber<int>(time[1]);
}

CorvaneChSetting::CorvaneChSetting(const JsonNode& node) : URL(node["corvane_ch_url"].Value()) {
  // The position is cast to DayOfWeek, so this order must match that type, with Sunday as 0. A
  // show on an unknown day is dropped and adds no entry to the map.
  constexpr std::string_view days[] = {"sun", "mon", "tue", "wed", "thu", "fri", "sat"};
  for (const JsonNode& show : node["corvane_ch"]["regular_show_time"].Items()) {
    const auto day = std::ranges::find(days, show["day"].Value());
    if (day != std::end(days))
      RegularShowTime[static_cast<DayOfWeek>(day - days)].push_back(JsonNodeUtils::ToValue(show["hour"], 0));
  }
}

// Goes back day by day, starting today, and takes the latest show of the first day that has one.
// On a Wednesday at 10:15, with shows on Wednesday at 20 and on Monday at 12 and 18, the answer is
// Monday 18:00.
DateTime CorvaneChSetting::GetLatestCorvaneChPresentTime(double now) const {
  const DateTime clock = DateTimeUtils::ToJapaneaseDateTime(now);
  for (int daysBack = 0; daysBack < 7; ++daysBack) {
    const DateTime day = clock.Date() - TimeSpan::FromDays(daysBack);
    const auto shows = RegularShowTime.find(day.DayOfWeek());
    if (shows == RegularShowTime.end()) continue;
    std::optional<int> latest;
    for (int hour : shows->second) {
      // Only today are later hours left out. Any number is greater than an empty optional, so the
      // first hour needs no special case, and the hours need not be sorted.
      if ((daysBack > 0 || hour <= clock.Hour()) && hour > latest) latest = hour;
    }
    if (latest) return day + TimeSpan::FromHours(*latest);
  }
  return clock.Date() + TimeSpan::FromHours(23);
}

std::vector<std::string> OpenSpecialBanks(const JsonNode& banks, double now) {
  std::vector<std::string> open;
  for (const JsonNode& bank : banks.Items()) {
    if (bank.Has("bank_key") && IsOpen(now, bank["begin"], bank["end"])) open.emplace_back(bank["bank_key"].Value());
  }
  return open;
}

PracticeBoards ReadPracticeBoards(const JsonNode& node) {
  return {JapanTime(node["from_time"]), JapanTime(node["to_time"]), TextsOfArray(node["board_id"])};
}

// The first phase lasts while `now` is below phase2Time_; at that very moment the second address
// applies.
CollaboSettings::CollaboSettings(const JsonNode& node)
    : phase1Url_(node["portal_url_phase_1"].Value()),
      phase2Url_(node["portal_url_phase_2"].Value()),
      phase2Time_(JapanTime(node["from_time_phase2"])) {}

SystemInfoModel::SystemInfoModel(const JsonNode& array) {
  for (const JsonNode& device : array.Items())
    devices_.push_back(
        {LettersAndDigits(device["device_model"].Value()), LettersAndDigits(device["os_version"].Value())});
  std::erase_if(devices_, [](const Device& device) { return device.model.empty(); });  // found in every name
}

// A listed model need only be part of the device's name, so "AB-12" also covers "AB-12 Pro". The
// system version is ignored here.
bool SystemInfoModel::Contains() const {
  return std::ranges::any_of(devices_, [own = LettersAndDigits(GamePlatform().device->Model())](const Device& device) {
    return engine::Contains(own, device.model);
  });
}

bool SystemInfoModel::ContainsWithSystem() const {
  const std::string model = LettersAndDigits(GamePlatform().device->Model()),
                    system = LettersAndDigits(GamePlatform().device->OperatingSystem());
  // Model and system must match within the same entry. The version is searched as a part too: "OS
  // 12" covers "OS 12.1". An entry without a version fits every system.
  return std::ranges::any_of(devices_, [&](const Device& device) {
    return engine::Contains(model, device.model) && engine::Contains(system, device.system);
  });
}

EventMovieSetting::EventMovieSetting(const JsonNode& node, bool isDenyDevice)
    : IsDenyDevice(isDenyDevice),
      MovieId(node["movie_id"].Value()),
      URL(node["url"].Value()),
      FromTime(JapanTime(node["from_time"])),
      ToTime(JapanTime(node["to_time"])) {}

// Once UserPrefs holds this MovieId the preview is no longer forced; a different id brings it
// back.
bool EventMovieSetting::ForcePreviewRequired(double now) const {
  return !IsDenyDevice && !MovieId.empty() && DateTimeUtils::IsDuration(now, FromTime, ToTime) &&
         MovieId != UserPrefs::EventMoviePlayVersion();
}

CampaignMessageModel::CampaignMessageModel(const JsonNode& node)
    : Message(TextIfSent(node["message"])),
      FromTime(JapanTime(node["from_time"])),
      ToTime(JapanTime(node["to_time"])) {}

GuideClearMessageModel::GuideClearMessageModel(const JsonNode& node)
    : GuideNo(JsonNodeUtils::ToValue(node["guide_no"], 0)),
      Title(node["title"].Value()),
      Message(node["message"].Value()),
      DescURL(node["desc_url"].Value()) {}

std::string_view PushNotificationSetting::Title(std::string_view pushId) {
  return pushId.starts_with("UE") ? "イベント駒通知" : "通知";
}

namespace LocalNotificationSetting {

// 720 hours are 30 days. Fields left out of a reminder keep the defaults of the struct, and those
// given must follow its order of declaration.
const Reminder Remind{.PushId = "C18", .Message = "逆転バトルが君を待っている！", .Hours = 720};
const Reminder MissionReward{
    .PushId = "C15", .Message = "受け取ってないミッション報酬があるよ！今すぐチェック！", .Time = "21:00:00"};
const Reminder BeginnerLoginBonus{.PushId = "C16",
                                  .Message = "受け取っていない初心者ログボ報酬があるよ！今すぐログインしてGETしよう！",
                                  .Hours = 48,
                                  .Time = "12:00:00"};
const Reminder Weekly{.PushId = "C17",
                      .Message = "土日はお得なイベント盛りだくさん♪ケストロヴァで週末を楽しもう！",
                      .Time = "12:00:00",
                      .Days = 7,
                      .DayOfWeek = DayOfWeek::Saturday};
const Reminder GiftExpired{.PushId = "C21",
                           .Message = "もうすぐ受取期限がくるギフトがあるよ。ギフトボックスをチェックしよう！",
                           .Time = "18:00:00"};
const Reminder ClassMatchStockMax{
    .PushId = "C22",
    .Message = "シーズンマッチ勝利報酬が最大まで貯まったよ！シーズンマッチをチェックしよう！",
    .Time = "14:00:00",
    .StockMaxCount = 7};
const Reminder ClassMatchSeason{
    .PushId = "C23", .Message = "シーズンマッチの期間終了まであと1日！ラストスパート頑張ろう！", .Time = "12:00:00"};
// The messages for tickets must keep "{0}", or the name of the ticket has no place in them.
const Reminder GachaTicketStart{.PushId = "C40", .Message = "{0}が使用できます！今すぐガチャを引こう！"};
const Reminder GachaTicketBeforeEnd{
    .PushId = "C41", .Message = "{0}の期限が迫ってます！忘れずガチャを引こう！", .Hours = 24};

}  // namespace LocalNotificationSetting
}  // namespace game
