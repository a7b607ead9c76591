// The blocks of the static settings. `now` and every time are the server's Unix milliseconds; in the document times are
// texts in the time of Japan.
#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/date_time.h"
#include "engine/base/json.h"
#include "game/definitions/battles/versus_boards.h"

namespace game {

struct APISetting {
  std::string ApiSubDomain, MatchSubDomain, ExtSubDomain;

  explicit APISetting(const JsonNode& node = {});
};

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
  float AssetBundleMB = 0;        // the room that the bundles need
  std::string AssetDownloadSize;  // as the player is told
  std::string AssetBundleDownloadVersionKey;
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

// The picture and the music of the title screen.
struct TitleSettingModel {
  std::string Image;
  std::optional<std::string> BGM;
  std::string From, To;

  explicit TitleSettingModel(const JsonNode& node = {});
  static TitleSettingModel InForce(const JsonNode& titles, double now);  // the first, or the default
  bool IsDuration(double now) const;
};

class TitleBannerSetting {
 public:
  explicit TitleBannerSetting(JsonNode banners = {}) : banners_(std::move(banners)) {}
  std::vector<JsonNode> Banners(double now) const;

 private:
  JsonNode banners_;
};

// When the news are shown again: every day, and once more at a special time.
struct NewsSetting {
  int RegularShowTimeHours = -1, RegularShowTimeMinutes = -1;
  double SpecialShowUnixTime = 0;

  explicit NewsSetting(const JsonNode& node = {});
};

// The game's own video channel.
struct CorvaneChSetting {
  std::string URL;
  std::map<DayOfWeek, std::vector<int>> RegularShowTime;  // hours

  explicit CorvaneChSetting(const JsonNode& node = {});
  bool RegularShowTimeEmpty() const { return RegularShowTime.empty(); }
  DateTime GetLatestCorvaneChPresentTime(double now) const;  // as clocks in Japan show it
};

std::vector<std::string> OpenSpecialBanks(const JsonNode& banks, double now);
PracticeBoards ReadPracticeBoards(const JsonNode& node);

struct CustomBattleSetting {
  std::string ShareURL, DescriptionURL;
};

// The portal of a collaboration, which has two phases.
class CollaboSettings {
 public:
  static constexpr std::string_view PORTAL_FROM_WEBVIEW = "";  // how a page asks for it

  explicit CollaboSettings(const JsonNode& node);

  const std::string& GetPortalURL(bool isPhase1) const { return isPhase1 ? phase1Url_ : phase2Url_; }
  const std::string& GetPortalURL(double now) const { return GetPortalURL(now < phase2Time_); }
  bool IsCollaboArea(std::string_view) const { return false; }  // the document has no way to name one
  std::string GetBannerAreaName(std::string_view areaId, bool isLocked) const {
    return std::string(isLocked ? "bk" : areaId);
  }

 private:
  std::string phase1Url_, phase2Url_;
  double phase2Time_;
};

// Devices, each with a version of its system.
class SystemInfoModel {
 public:
  explicit SystemInfoModel(const JsonNode& array = {});
  bool Contains() const;            // the model that this program runs on
  bool ContainsWithSystem() const;  // in that version

 private:
  struct Device {
    std::string model, system;  // letters and digits alone, in lower case
  };
  std::vector<Device> devices_;
};

struct EventMovieSetting {
  bool IsDenyDevice = false;
  std::string MovieId, URL;
  double FromTime = 0, ToTime = 0;

  explicit EventMovieSetting(const JsonNode& node = {}, bool isDenyDevice = false);
  bool ForcePreviewRequired(double now) const;  // it runs, and this device has not shown it yet
};

struct BattleCampaignSchedule {
  std::string Name;
  DateTime From, To;  // Utc
};

struct CampaignMessageModel {
  std::optional<std::string> Message;
  double FromTime = 0, ToTime = 0;

  explicit CampaignMessageModel(const JsonNode& node);
};

struct GuideClearMessageModel {
  int GuideNo = 0;
  std::string Title, Message, DescURL;

  explicit GuideClearMessageModel(const JsonNode& node);
};

namespace PushNotificationSetting {
std::string_view Title(std::string_view pushId);
}

// The reminders that the program plans by itself.
namespace LocalNotificationSetting {

struct Reminder {
  std::string_view PushId;
  std::string_view Message;  // "{0}": the ticket's name
  int Hours = 0;             // of delay
  std::string_view Time{};   // of day
  int Days = 0;              // ahead at least
  std::optional<engine::DayOfWeek> DayOfWeek{};
  int StockMaxCount = 0;
};

extern const Reminder Remind, MissionReward, BeginnerLoginBonus, Weekly, GiftExpired, ClassMatchStockMax,
    ClassMatchSeason, GachaTicketStart, GachaTicketBeforeEnd;

}  // namespace LocalNotificationSetting
}  // namespace game
