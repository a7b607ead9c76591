/*
 * Turns a profile card and its master data into what the screen shows: skins with the look of
 * their grade, panel texts, the character, the like count and the names of picture assets.
 * ProfileCardDTO::Of leads the way and builds each part on its own, so a skin or character that
 * cannot be made is logged and left out while the rest is still shown. Panel items have no such
 * guard, and an exception from one ends the whole. Picture names are joined from kind, id and
 * grade in SkinPicture, and must match the assets exactly.
 */
#include "game/models/profile/profile_card_looks.h"

#include <algorithm>
#include <charconv>

#include "engine/base/text.h"
#include "game/base/crash_report.h"
#include "game/base/time/date_time_utils.h"
#include "game/models/profile/profile_card.h"

namespace game {

namespace {

// Takes hexadecimal digits, bare or after "#" or "0x". The whole text must be used up, so an empty
// text, a stray letter or a number too large for unsigned raises FormatError. The mask keeps the
// lowest six digits: "80FFE46A" gives 0xFFE46A.
int ReadSkinColor(std::string_view text) {
  const std::string_view digits = text.substr(text.starts_with('#') ? 1 : text.starts_with("0x") ? 2 : 0);
  unsigned color = 0;
  const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), color, 16);
  if (error != std::errc() || end != digits.data() + digits.size())
    throw FormatError("Not a colour: " + std::string(text));
  return static_cast<int>(color & 0xFFFFFF);
}

// Gives the path and then the asset's name. Kind "name", id "101" and grade 2 make
// "name_101grade2" in "profilecard/name/name_101grade2". A background image takes the place of the
// grade part, and the grade then has no effect.
ProfileCardSkinAssetDTO SkinPicture(const std::string& kind, const std::string& id, int grade,
                                    const std::string& bgImage = "") {
  const std::string asset = kind + "_" + id + (bgImage.empty() ? "grade" + NumberText(grade) : bgImage);
  return {"profilecard/" + kind + "/" + asset, asset};
}

// "1121 2032 1935"
std::string InGroupsOfFour(const std::string& digits) {
  std::string text;
  // substr stops at the end of the text, so a last group of fewer than four digits is kept as it
  // is.
  for (std::size_t i = 0; i < digits.size(); i += 4) text += (i > 0 ? " " : "") + digits.substr(i, 4);
  return text;
}

// Says what is missing, and goes on without it.
template <class Make>
auto IfKnown(Make make) -> std::optional<decltype(make())> {
  try {
    return make();
  } catch (const std::exception& error) {
    CrashReportHelper::LogException(error);
    return std::nullopt;
  }
}

}  // namespace

GradePartDTO GradePartDTO::Read(const JsonNode& node, int grade) {
  // The colour for a part that names none; it depends on the grade, and grades other than 1 to 3
  // get white. A colour that is given but cannot be read raises instead of falling back to this
  // one.
  const int usual = grade == 1 ? 0xF6A27F : grade == 2 ? 0xDCDCDC : grade == 3 ? 0xFFE46A : 0xFFFFFF;
  return {std::string(node["particle"].Value()), std::string(node["bg_image"].Value()),
          node.Has("text_color") ? ReadSkinColor(node["text_color"].Value()) : usual};
}

// Grades start at 1 and the parts at 0, so grade 2 reads the part at 1. Through at(), grade 0 or
// one beyond the last part raises std::out_of_range.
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

// The type held by the value picks the form: an int is shown as a number, a double as a day. The
// key matters only for texts. What is left at the end must be a string, so a new type in the
// variant needs its own branch above, or std::get raises std::bad_variant_access.
PanelItemDTO PanelItemDTO::Of(const ProfileCardPanelItem& item) {
  if (const auto* tags = std::get_if<PanelItemValueTags>(&item.Value))
    return OfTags(item.Key, tags->Tag1.get(), tags->Tag2.get());
  if (const auto* best = std::get_if<PanelItemValueHighestRanking>(&item.Value))
    return OfRanking(item.Key, best->Ranking, best->At);
  if (const int* number = std::get_if<int>(&item.Value)) return {item.Key, NumberText(*number)};
  if (const double* time = std::get_if<double>(&item.Value))
    return {item.Key, DateTimeUtils::FormatFromUnixTime(*time, true, "yyyy/MM/dd")};
  const std::string& text = std::get<std::string>(item.Value);
  if (item.Key == ProfileCardPanelItemKey::USER_UQID) return {item.Key, InGroupsOfFour(text)};
  // No-break spaces keep a line from being broken at the spaces of the player's comment.
  if (item.Key == ProfileCardPanelItemKey::USER_COMMENT) return {item.Key, Replace(text, " ", "\u00A0")};
  return {item.Key, text};
}

PanelItemDTO PanelItemDTO::OfRanking(ProfileCardPanelItemKey key, std::optional<int> ranking, std::string at) {
  // Rank 12 gives the text "12位" and the bare place "12"; without a rank they are "---位" and
  // "---".
  const std::string place = ranking ? NumberText(*ranking) : "---";
  return {key, place + "位", place, std::move(at)};
}

PanelItemDTO PanelItemDTO::OfTags(ProfileCardPanelItemKey key, const TagModel* first, const TagModel* second) {
  PanelItemDTO item{key, "tag"};
  // Either tag may be null and is then skipped, so Tags can be empty, and a lone second tag moves
  // to the front.
  for (const TagModel* tag : {first, second}) {
    if (tag) item.Tags.push_back(*tag);
  }
  return item;
}

// Only the shown number is capped; smaller counts stay as they are.
LikeDTO::LikeDTO(int likeCount, bool alreadyLike, bool isShowLike)
    : LikeCount(std::min(likeCount, MAX_LIKE_DISPLAY_NUM)), AlreadyLike(alreadyLike), IsShowLike(isShowLike) {}

ProfileCardDTO ProfileCardDTO::Of(const ProfileCard& card, const UserModel& owner,
                                  const IProfileCardModelGenerator& master) {
  // The worn grade comes from the card and the look from the master, and both are resolved inside
  // IfKnown, so one bad skin does not affect the others.
  const auto skin = [&](ProfileCardSkinCategory category, const ProfileCardSkin& worn) {
    return IfKnown([&] { return SkinDTO(master.CreateSkin(category, worn.ItemId), worn.Grade); });
  };
  const auto chara = [&] {
    const ProfileCardCharaModel known = master.CreateChara(card.Chara.CardId);
    return CharaDTO{card.Chara.X, card.Chara.Y, card.Chara.Size, known.Card->AssetId, known.Rarity};
  };
  std::vector<PanelItemDTO> items;
  for (const ProfileCardPanelItem& item : card.Items) items.push_back(PanelItemDTO::Of(item));
  // A card without a frame is a normal case and logs nothing, unlike a frame that cannot be made;
  // both end up as an empty optional.
  return {card.Frame ? skin(ProfileCardSkinCategory::FRAME, *card.Frame) : std::nullopt,
          skin(ProfileCardSkinCategory::BASE, card.Base),
          skin(ProfileCardSkinCategory::NAME, card.Name),
          skin(ProfileCardSkinCategory::PROFILE, card.Profile),
          std::move(items),
          IfKnown(chara).value_or(CharaDTO{}),
          UserStatusTransformer::HighestClassWithIgnoreDeleted(owner),
          {card.Like.LikeCount, card.Like.AlreadyLike, card.Like.LikeEnabled}};
}

ProfileCardSkinAssetDTO ProfileCardSkinAssetDTO::Base(const std::string& id, int grade, const std::string& bgImage) {
  return SkinPicture("base", id, grade, bgImage);
}

ProfileCardSkinAssetDTO ProfileCardSkinAssetDTO::BaseBg(int grade, const std::string& bgImage) {
  // The id is empty, so grade 2 without an image gives "base_bg_grade2".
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

// The path holds no grade here, unlike that of Profile: id "101" gives "profile_101titlebg" in
// "profilecard/profile/profile_101".
ProfileCardSkinAssetDTO ProfileCardSkinAssetDTO::ProfileTitleBg(const std::string& id) {
  return {"profilecard/profile/profile_" + id, "profile_" + id + "titlebg"};
}

ProfileCardSkinAssetDTO ProfileCardSkinAssetDTO::ProfileTextBg(const std::string& id) {
  return {"profilecard/profile/profile_" + id, "profile_" + id + "textbg"};
}

ProfileCardSkinAssetDTO ProfileCardSkinAssetDTO::WithSkin(ProfileCardSkinCategory category, const SkinDTO& skin) {
  // UNKNOWN is refused here, and that is also what SkinCategory gives for a character.
  if (std::ranges::count(ProfileCardDefinition::AllSkinCategories, category) == 0)
    throw std::invalid_argument("Invalid category");
  const bool isBase = category == ProfileCardSkinCategory::BASE;
  // The category's name in lower case serves as the kind, so renaming an enum value would change
  // the asset names. Only a base passes on its background image; the other kinds are named by
  // grade.
  return SkinPicture(ToLower(EnumName(category)), skin.ItemId, skin.Grade, isBase ? skin.GradePart.BgImage : "");
}

}  // namespace game
