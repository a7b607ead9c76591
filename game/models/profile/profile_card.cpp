/*
 * Reads profile cards from JSON and answers each edit with a changed copy, so a card that others
 * hold stays as it was. Reading is strict: a missing id or a wrong number of panel items throws.
 * ReadIfSent turns that into a report and a null card, while ProfileCardList lets it through.
 * Skins are found by category through one helper, which serves both the getters and WithSkin.
 */
#include "game/models/profile/profile_card.h"

#include <algorithm>

#include "engine/base/text.h"
#include "game/base/crash_report.h"
#include "game/definitions/app/app_model.h"
#include "game/models/profile/player_tags.h"

namespace game {
namespace {

// For ids that a card cannot do without: an empty value throws, and the message names the record
// and the key.
std::string IdOf(const JsonNode& node, std::string_view key, const char* record) {
  if (node[key].Value().empty()) throw std::invalid_argument(Format("{0}の{1}にnullは指定できません。", {record, key}));
  return std::string(node[key].Value());
}

// The part "base" reads "base_item_id", which is required, and "base_item_grade", which falls back
// to 0.
ProfileCardSkin SkinOf(const JsonNode& node, const std::string& part, const char* record) {
  return {IdOf(node, part + "_item_id", record), AppModel::ParseJSONValue(node, part + "_item_grade", 0)};
}

// The member of a card that holds the skin of that category.
auto SkinIn(auto& card, ProfileCardItemCategory category) -> decltype(&card.Base) {
  // A const card yields a pointer to a const skin, so the getters and WithSkin can share this.
  // Null comes back just for a card without a frame. Character categories end in the throw, so
  // callers sort them out first.
  switch (category) {
    case ProfileCardItemCategory::BASE:
      return &card.Base;
    case ProfileCardItemCategory::NAME:
      return &card.Name;
    case ProfileCardItemCategory::PROFILE:
      return &card.Profile;
    case ProfileCardItemCategory::FRAME:
      return card.Frame ? &*card.Frame : nullptr;
    default:
      throw std::invalid_argument("A profile card has no skin of the category " + std::string(EnumName(category)));
  }
}

}  // namespace

ProfileCardPtr ProfileCard::FromJSON(const JsonNode& node) {
  const auto card = std::make_shared<ProfileCard>();
  card->Base = SkinOf(node, "base", "ProfileCardBase");
  card->Name = SkinOf(node, "name", "ProfileCardName");
  // The key is read first because it is passed on to Read, which needs it to interpret the value.
  for (const JsonNode& item : node["profile_panel"].Items())
    card->Items.push_back(ProfileCardPanelItem::Read(ProfileCardPanelItem::ReadKey(item), item["value"]));
  if (std::ssize(card->Items) < ProfileCardPanelItem::FEWEST || std::ssize(card->Items) > ProfileCardPanelItem::MOST)
    throw std::invalid_argument(Format("A profile card's panel has {0} items", {NumberText(card->Items.size())}));
  card->Profile = SkinOf(node, "profile", "ProfileCardProfile");
  // The frame is optional, and SkinOf would throw on its empty id.
  if (!node["frame_item_id"].Value().empty()) card->Frame = SkinOf(node, "frame", "ProfileCardFrame");
  const JsonNode& chara = node["chara"];
  card->Chara = {IdOf(chara, "card_id", "ProfileCardChara"), AppModel::ParseJSONValue(chara, "x", 0.0f),
                 AppModel::ParseJSONValue(chara, "y", 0.0f), AppModel::ParseJSONValue(chara, "size", 0.0f)};
  // A key that is present but null counts as not sent.
  const auto isSent = [&node](std::string_view key) { return node.Has(key) && node[key].Kind() != JsonKind::Null; };
  // The presence of the number is itself the setting: a count of 0 means enabled with no likes
  // yet, and null means disabled.
  card->Like.LikeEnabled = isSent("like_cnt");
  if (card->Like.LikeEnabled) card->Like.LikeCount = AppModel::ParseJSONValue(node, "like_cnt", 0);
  if (isSent("already_like")) card->Like.AlreadyLike = AppModel::ParseJSONValue(node, "already_like", false);
  return card;
}

// A node without "chara" is taken as no card and gives null without a report. A card that fails to
// read costs just the card, and the caller can go on with the rest of its data.
ProfileCardPtr ProfileCard::ReadIfSent(const JsonNode& node) {
  if (!node.Has("chara")) return nullptr;
  try {
    return FromJSON(node);
  } catch (const std::exception& error) {
    CrashReportHelper::LogException(error);
    return nullptr;
  }
}

std::string ProfileCard::ItemId(ProfileCardItemCategory category) const {
  // Characters have no skin and SkinIn would throw for them, so they are answered first.
  if (ProfileCardDefinition::IsChara(category)) return Chara.CardId;
  const ProfileCardSkin* skin = SkinIn(*this, category);
  return skin ? skin->ItemId : "";
}

int ProfileCard::ItemGrade(ProfileCardItemCategory category) const {
  const ProfileCardSkin* skin = ProfileCardDefinition::IsChara(category) ? nullptr : SkinIn(*this, category);
  return skin ? skin->Grade : 0;
}

// For the frame the whole optional is assigned, so std::nullopt takes it off. SkinIn could not put
// a frame on a card that has none, as it returns null there. The other parts are required, and
// value() throws std::bad_optional_access when no skin is given.
ProfileCardPtr ProfileCard::WithSkin(ProfileCardItemCategory category, std::optional<ProfileCardSkin> skin) const {
  const auto copy = std::make_shared<ProfileCard>(*this);
  if (category == ProfileCardItemCategory::FRAME)
    copy->Frame = std::move(skin);
  else
    *SkinIn(*copy, category) = std::move(skin.value());
  return copy;
}

ProfileCardPtr ProfileCard::WithChara(ProfileCardChara chara) const {
  const auto copy = std::make_shared<ProfileCard>(*this);
  copy->Chara = std::move(chara);
  return copy;
}

// The number of items is checked in FromJSON and not here, so the caller has to keep to its
// limits.
ProfileCardPtr ProfileCard::WithItems(std::vector<ProfileCardPanelItem> items) const {
  const auto copy = std::make_shared<ProfileCard>(*this);
  copy->Items = std::move(items);
  return copy;
}

// Sets the value in each item with this key. If the panel has none, the result is still a new
// object with equal contents, so comparing pointers does not tell whether anything changed.
ProfileCardPtr ProfileCard::WithValue(ProfileCardPanelItemKey key, const PanelItemValue& value) const {
  const auto copy = std::make_shared<ProfileCard>(*this);
  for (ProfileCardPanelItem& item : copy->Items) {
    if (item.Key == key) item.Value = value;
  }
  return copy;
}

ProfileCardPtr ProfileCard::WithNewUserComment(const std::string& comment) const {
  return WithValue(ProfileCardPanelItemKey::USER_COMMENT, comment);
}

// The tags are copied into the card, which therefore does not depend on how long the two details
// live. A null detail stays null and stands for an empty slot.
ProfileCardPtr ProfileCard::WithNewPlayerTag(const TagDetailModel* tag1, const TagDetailModel* tag2) const {
  const auto tagOf = [](const TagDetailModel* detail) -> std::shared_ptr<const TagModel> {
    return detail ? std::make_shared<TagModel>(detail->Tag) : nullptr;
  };
  return WithValue(ProfileCardPanelItemKey::TAG, PanelItemValueTags{tagOf(tag1), tagOf(tag2)});
}

ProfileCardList::ProfileCardList(const JsonNode& node)
    : Status("profile_status", "profile_status_message", node),
      SurplusProfileCardItemLatestGetTime(
          AppModel::ParseJSONValue(node, "surplus_profile_card_item_latest_get_time", 0.0)) {
  // One unreadable card fails the whole list. Skipping it would shift the cards behind it, and
  // their places are what identifies them.
  for (const JsonNode& card : node["profile_card"].Items()) cards_.push_back(ProfileCard::FromJSON(card));
  // An empty list is accepted just while the status is not OK.
  if (cards_.empty() && Status.IsOK) throw std::invalid_argument("The player has no profile card");
}

// The cards before the chosen one move back by one and those behind it stay: index 2 turns A, B,
// C, D into C, A, B, D. The index must be that of an existing card.
void ProfileCardList::SetMainCard(int index) {
  const auto chosen = cards_.begin() + index;
  std::rotate(cards_.begin(), chosen, chosen + 1);
}

}  // namespace game
