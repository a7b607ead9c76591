// What the pages of a carousel show, and where a tap on them leads.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/base/enum_names.h"
#include "engine/base/json.h"
#include "game/base/names.h"
#include "game/base/time/session_period.h"

namespace game {

struct RewardReader;

// The picture comes from the bundle if one is named, else from the address.
struct UIBannerModel {
  std::string BannerUrl{}, BannerBundleName{}, BannerAssetName{};
  bool ButtonEnabled = false;
  bool IsMovie = false;

  static UIBannerModel FromUrl(std::string_view bannerUrl);  // "movie:" in front of it makes it a film
};

NAMED_ENUM(TopBannerType, UNKNOWN = 0, NOTICE = 1, CUP = 2);
NAMED_ENUM(TopBannerTransitionType, NONE = 0, WEBVIEW = 1, BROWSER = 2, TRANSITION = 3);

// Of the home.
struct TopBannerModel : UIBannerModel {
  TopBannerType Type;
  double FromTime, ToTime;  // both inside; an end of 0 never comes, either
  TopBannerTransitionType TransitionType = TopBannerTransitionType::NONE;
  std::string ContentUrl;  // of a cup: its id

  TopBannerModel(const JsonNode& node, const RewardReader& reader);
  bool IsInSession(double now) const { return FromTime <= now && (ToTime == 0 || now <= EndOf(ToTime)); }
};

NAMED_ENUM(TickerType, UNKNOWN, JOIN, START, WIN, RANKING, POINT, CONTINUOUS_WIN_CNT);

// A line that runs through the screen of a custom battle.
struct TickerModel {
  TickerType Type;
  std::string Text;

  explicit TickerModel(const JsonNode& node);
};

struct MenuTopBannerModel : UIBannerModel {
  std::string Link;
  bool IsExtBrowser;

  MenuTopBannerModel(const JsonNode& node, bool isExtBrowser);
};

// "menu_banner" of the static settings.
class MenuTopBannerListModel {
 public:
  explicit MenuTopBannerListModel(const JsonNode& node);
  // That of the web site, then that of the beginner's guide for this step of it; none for a step below 0.
  std::vector<MenuTopBannerModel> GetCurrentBanners(int guideProgress) const;

 private:
  std::vector<MenuTopBannerModel> guides_;
  std::optional<MenuTopBannerModel> website_;
};

}  // namespace game
