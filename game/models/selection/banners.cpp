/*
 * Builds carousel banners, ticker lines and menu banners from JSON. The constructors decide what a
 * tap does, and ButtonEnabled follows from that. The menu list keeps its guide banners in the
 * order they came and picks one by the player's progress each time it is asked.
 */
#include "game/models/selection/banners.h"

#include <algorithm>

#include "game/models/selection/battle_area.h"

namespace game {

UIBannerModel UIBannerModel::FromUrl(std::string_view bannerUrl) {
  constexpr std::string_view MOVIE = "movie:";
  const bool isMovie = bannerUrl.starts_with(MOVIE);
  // "movie:abc" gives the address "abc" with IsMovie set; "abc" alone is kept whole.
  return {.BannerUrl = std::string(bannerUrl.substr(isMovie ? MOVIE.size() : 0)), .IsMovie = isMovie};
}

TopBannerModel::TopBannerModel(const JsonNode& node, const RewardReader& reader)
    : Type(AppModel::ParseEnum(node, "type", TopBannerType::UNKNOWN)),
      FromTime(AppModel::ParseJSONValue(node, "from_time", 0.0)),
      ToTime(AppModel::ParseJSONValue(node, "to_time", 0.0)) {
  BannerUrl = node["banner_url"].Value();
  if (Type == TopBannerType::NOTICE) {
    TransitionType = AppModel::ParseEnum(node, "content", TopBannerTransitionType::NONE);
    ContentUrl = node["url"].Value();
  } else if (const auto cup = Type == TopBannerType::CUP ? BattleAreaFactory::Create(node, reader) : nullptr) {
    // Reached only if the factory could build an area from the node. Otherwise the transition
    // stays NONE and the asset names stay empty.
    BannerAssetName = cup->Id + "_home";
    BannerBundleName = "eventbanner/" + BannerAssetName;
    TransitionType = TopBannerTransitionType::TRANSITION;
    ContentUrl = cup->Id;
  }
  // Must follow both branches, since they set TransitionType; a banner that leads nowhere gets no
  // button.
  ButtonEnabled = TransitionType != TopBannerTransitionType::NONE;
}

TickerModel::TickerModel(const JsonNode& node)
    : Type(AppModel::ParseEnum(node, "type", TickerType::UNKNOWN)), Text(node["text"].Value()) {}

MenuTopBannerModel::MenuTopBannerModel(const JsonNode& node, bool isExtBrowser)
    : Link(node["link"].Value()), IsExtBrowser(isExtBrowser) {
  BannerUrl = node["image_url"].Value();
  ButtonEnabled = true;
}

MenuTopBannerListModel::MenuTopBannerListModel(const JsonNode& node) {
  for (const JsonNode& guide : node["guide"].Items()) guides_.emplace_back(guide, false);
  if (node["website"].IsContainer()) website_.emplace(node["website"], true);
}

std::vector<MenuTopBannerModel> MenuTopBannerListModel::GetCurrentBanners(int guideProgress) const {
  std::vector<MenuTopBannerModel> banners;
  if (website_) banners.push_back(*website_);
  if (guideProgress >= 0 && !guides_.empty()) {
    // Progress past the end stays on the last guide: with 3 guides, 5 shows index 2. The check for
    // an empty list comes first because size() - 1 would wrap around.
    banners.push_back(guides_[std::min(static_cast<std::size_t>(guideProgress), guides_.size() - 1)]);
  }
  return banners;
}

}  // namespace game
