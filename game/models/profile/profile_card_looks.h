// A profile card as it is drawn, and the names under which the pictures of its skins are kept.
#pragma once

#include <array>
#include <optional>
#include <string>
#include <vector>

#include "game/definitions/rewards/rewards.h"
#include "game/models/profile/profile_card_panel.h"
#include "game/models/profile/user_status.h"

namespace game {

struct ProfileCard;

// What a grade changes of a skin.
struct GradePartDTO {
  std::string Particle{};    // on the base; empty: none
  std::string BgImage{};     // ends the names of the base's pictures in place of the grade
  int TextColor = 0xFFFFFF;  // 0xRRGGBB

  static GradePartDTO Read(const JsonNode& node, int grade);  // a colour that is not hexadecimal raises a FormatError
};

struct SkinDTO {
  std::string Name, ItemId;
  int Grade;
  GradePartDTO GradePart;
  JsonNode Data;

  SkinDTO(const ProfileCardSkinModel& skin, int grade);  // one that it does not have raises std::out_of_range
  SkinDTO(std::string name, std::string itemId, int grade, GradePartDTO gradePart, JsonNode data = {});

  std::string AssetId() const;  // the same for the same look
  int Color() const { return GradePart.TextColor; }
};

// A line of the card's panel.
struct PanelItemDTO {
  ProfileCardPanelItemKey Key;
  std::string Description;
  std::string Ranking{}, At{};   // of a best place: its number, and where it was won
  std::vector<TagModel> Tags{};  // of the line of tags

  static PanelItemDTO Of(const ProfileCardPanelItem& item);
  static PanelItemDTO OfRanking(ProfileCardPanelItemKey key, std::optional<int> ranking, std::string at);
  static PanelItemDTO OfTags(ProfileCardPanelItemKey key, const TagModel* first, const TagModel* second);

  std::string_view Title() const { return ProfileCardDefinition::Title(Key); }
  const TagModel* GetTagAt(std::size_t index) const { return index < Tags.size() ? &Tags[index] : nullptr; }
};

struct CharaDTO {
  float X = 0, Y = 0, Size = 1;
  std::string AssetId{};
  int Rarity = 0;
};

struct LikeDTO {
  static constexpr int MAX_LIKE_DISPLAY_NUM = 999999;

  int LikeCount;
  bool AlreadyLike, IsShowLike;

  LikeDTO(int likeCount, bool alreadyLike, bool isShowLike);
  LikeDTO Like() const { return {LikeCount + !AlreadyLike, true, IsShowLike}; }
};

// A part that the master lacks is absent, as a frame may be.
struct ProfileCardDTO {
  std::optional<SkinDTO> Frame, Base, Name, Profile;
  std::vector<PanelItemDTO> PanelItems;
  CharaDTO Chara;
  UserStatusViewDTO NamePlate;
  LikeDTO Like;

  static ProfileCardDTO Of(const ProfileCard& card, const UserModel& owner, const IProfileCardModelGenerator& master);
};

struct ProfileCardSkinAssetDTO {
  std::string Bundle, Asset;

  static ProfileCardSkinAssetDTO Base(const std::string& id, int grade, const std::string& bgImage);
  static ProfileCardSkinAssetDTO BaseBg(int grade, const std::string& bgImage);
  static ProfileCardSkinAssetDTO Name(const std::string& id, int grade);
  static ProfileCardSkinAssetDTO Profile(const std::string& id, int grade);
  static ProfileCardSkinAssetDTO Frame(const std::string& id, int grade);
  static ProfileCardSkinAssetDTO ProfileTitleBg(const std::string& id);
  static ProfileCardSkinAssetDTO ProfileTextBg(const std::string& id);
  static ProfileCardSkinAssetDTO WithSkin(ProfileCardSkinCategory category, const SkinDTO& skin);

  ProfileCardSkinAssetDTO ToThumb() const { return {Bundle + "_thumb", Asset + "_thumb"}; }
  auto operator<=>(const ProfileCardSkinAssetDTO&) const = default;
};

// What the pages about one character and one skin show.
struct PossessionCharaDetailDTO {
  MetaCard Card;
  int Rarity, SkinCoin;
  std::string LatestGetTime;
  std::int64_t Count;
};

struct PossessionSkinItemDetailDTO {
  ProfileCardSkinModel SkinItem;
  int NowGrade, MaxGrade;
  std::string LatestGetTime;
  std::int64_t Count;
  std::vector<ProfileCardSkinAssetDTO> Assets;  // by grade
};

}  // namespace game
