#include "game/models/profile/profile_card_looks.h"

#include <algorithm>
#include <charconv>

#include "engine/base/text.h"

namespace game {

namespace {

int ReadSkinColor(std::string_view text) {
  const std::string_view digits = text.substr(text.starts_with('#') ? 1 : text.starts_with("0x") ? 2 : 0);
  unsigned color = 0;
  const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), color, 16);
  if (error != std::errc() || end != digits.data() + digits.size())
    throw FormatError("Not a colour: " + std::string(text));
  return static_cast<int>(color & 0xFFFFFF);
}

ProfileCardSkinAssetDTO SkinPicture(const std::string& kind, const std::string& id, int grade,
                                    const std::string& bgImage = "") {
  const std::string asset = kind + "_" + id + (bgImage.empty() ? "grade" + NumberText(grade) : bgImage);
  return {"profilecard/" + kind + "/" + asset, asset};
}

}  // namespace

GradePartDTO GradePartDTO::Read(const JsonNode& node, int grade) {
  const int usual = grade == 1 ? 0xF6A27F : grade == 2 ? 0xDCDCDC : grade == 3 ? 0xFFE46A : 0xFFFFFF;
  return {std::string(node["particle"].Value()), std::string(node["bg_image"].Value()),
          node.Has("text_color") ? ReadSkinColor(node["text_color"].Value()) : usual};
}

SkinDTO::SkinDTO(const ProfileCardSkinModel& skin, int grade)
    : SkinDTO(skin.Name, skin.Id, grade, GradePartDTO::Read(skin.GradeParts.at(grade - 1), grade), skin.Data) {}

SkinDTO::SkinDTO(std::string name, std::string itemId, int grade, GradePartDTO gradePart, JsonNode data)
    : Name(std::move(name)),
      ItemId(std::move(itemId)),
      Grade(grade),
      GradePart(std::move(gradePart)),
      Data(std::move(data)) {}

std::string SkinDTO::AssetId() const {
  return ItemId + "grade" + NumberText(Grade);
}

PanelItemDTO PanelItemDTO::OfRanking(ProfileCardPanelItemKey key, std::optional<int> ranking, std::string at) {
  const std::string place = ranking ? NumberText(*ranking) : "---";
  return {key, place + "位", place, std::move(at)};
}

PanelItemDTO PanelItemDTO::OfTags(ProfileCardPanelItemKey key, const TagModel* first, const TagModel* second) {
  PanelItemDTO item{key, "tag"};
  for (const TagModel* tag : {first, second}) {
    if (tag) item.Tags.push_back(*tag);
  }
  return item;
}

LikeDTO::LikeDTO(int likeCount, bool alreadyLike, bool isShowLike)
    : LikeCount(std::min(likeCount, MAX_LIKE_DISPLAY_NUM)), AlreadyLike(alreadyLike), IsShowLike(isShowLike) {}

ProfileCardSkinAssetDTO ProfileCardSkinAssetDTO::Base(const std::string& id, int grade, const std::string& bgImage) {
  return SkinPicture("base", id, grade, bgImage);
}

ProfileCardSkinAssetDTO ProfileCardSkinAssetDTO::BaseBg(int grade, const std::string& bgImage) {
  return SkinPicture("base_bg", "", grade, bgImage);
}

ProfileCardSkinAssetDTO ProfileCardSkinAssetDTO::Name(const std::string& id, int grade) {
  return SkinPicture("name", id, grade);
}

ProfileCardSkinAssetDTO ProfileCardSkinAssetDTO::Profile(const std::string& id, int grade) {
  return SkinPicture("profile", id, grade);
}

ProfileCardSkinAssetDTO ProfileCardSkinAssetDTO::Frame(const std::string& id, int grade) {
  return SkinPicture("frame", id, grade);
}

ProfileCardSkinAssetDTO ProfileCardSkinAssetDTO::ProfileTitleBg(const std::string& id) {
  return {"profilecard/profile/profile_" + id, "profile_" + id + "titlebg"};
}

ProfileCardSkinAssetDTO ProfileCardSkinAssetDTO::ProfileTextBg(const std::string& id) {
  return {"profilecard/profile/profile_" + id, "profile_" + id + "textbg"};
}

ProfileCardSkinAssetDTO ProfileCardSkinAssetDTO::WithSkin(ProfileCardSkinCategory category, const SkinDTO& skin) {
  if (std::ranges::count(ProfileCardDefinition::AllSkinCategories, category) == 0)
    throw std::invalid_argument("Invalid category");
  const bool isBase = category == ProfileCardSkinCategory::BASE;
  return SkinPicture(ToLower(EnumName(category)), skin.ItemId, skin.Grade, isBase ? skin.GradePart.BgImage : "");
}

}  // namespace game
