/*
 * Reads a player from JSON and prepares what may be displayed of him. UserModel takes its cards,
 * tags and profile card through helpers that cope with parts that were not sent, and HelperModel
 * keeps the lent cards in one place per tribe. The functions of UserDisplayConverter check Deleted
 * before they give out a value, so views should go through them and not read the fields directly.
 */
#include "game/models/profile/user.h"

#include "game/base/text/html_utils.h"
#include "game/definitions/app/app_model.h"
#include "game/models/profile/player_tags.h"
#include "game/models/profile/profile_card.h"

namespace game {
namespace {

// Turns a tribe into an index of cards_: GOD gives 0 and DRAGON 2, which needs the three tribes to
// be consecutive and in the order that the constructor fills. Other tribes have no place.
std::optional<std::size_t> HelperPlace(Tribe tribe) {
  if (tribe < Tribe::GOD || tribe > Tribe::DRAGON) return std::nullopt;
  return static_cast<std::size_t>(tribe) - static_cast<std::size_t>(Tribe::GOD);
}

// Anything but an object gives null without calling FromMaster.
MetaCard CardIfSent(const JsonNode& node) {
  return node.Kind() == JsonKind::Object ? MetaCardModel::FromMaster(node) : nullptr;
}

std::string CountText(const UserModel& user, int count) {
  return user.Deleted ? "- - -" : NumberText(count);
}

}  // namespace

HelperModel::HelperModel(const JsonNode& node)
    : cards_{CardIfSent(node["god"]), CardIfSent(node["evil"]), CardIfSent(node["dragon"])} {}

MetaCard HelperModel::Item(Tribe tribe) const {
  const auto place = HelperPlace(tribe);
  return place ? cards_[*place] : nullptr;
}

// Compares UqId, so another copy of the same card is not taken for the helper. Only the place of
// the card's present tribe is looked at.
bool HelperModel::IsExist(const MetaCardModel& card) const {
  const MetaCard helper = Item(card.Tribe);
  return helper && helper->UqId == card.UqId;
}

// A null card, or one of a tribe without a place, is ignored. Otherwise it replaces the earlier
// helper of its tribe.
void HelperModel::SetHelperCard(const MetaCard& card) {
  if (const auto place = card ? HelperPlace(card->Tribe) : std::nullopt) cards_[*place] = card;
}

bool HelperModel::RemoveHelperCardIfExist(std::string_view uqId) {
  for (MetaCard& helper : cards_) {
    if (!helper || helper->UqId != uqId) continue;
    helper = nullptr;
    return true;
  }
  return false;
}

// Searches all places by UqId, since the tribe may be what has changed.
bool HelperModel::UpdateHelperCardIfExist(const MetaCard& newCard) {
  for (MetaCard& helper : cards_) {
    if (!helper || !newCard || helper->UqId != newCard->UqId) continue;
    // A card of a new tribe is dropped and not moved to its new place, which may hold another
    // helper. Leaving it here would make Item return a card of the wrong tribe. The result is
    // still true, as the helpers did change.
    helper = helper->Tribe == newCard->Tribe ? newCard : nullptr;
    return true;
  }
  return false;
}

UserModel::UserModel(const JsonNode& node) {
  const auto read = [&]<class T>(std::string_view key, T& member) {
    // The member's present value is passed as the default, so the initial values in the class also
    // decide what a missing field gives. T follows the member's type.
    member = AppModel::ParseJSONValue<T>(node, key, member);
  };
  const auto readEnum = [&](std::string_view key, auto& member) { member = AppModel::ParseEnum(node, key, member); };
  read("user_id", UserId);
  Username = HtmlUtils::PlainName(node["user_name"].Value());
  read("user_comment", UserComment);
  read("last_play_time", LastPlayTime);
  read("rank", Rank);
  LeaderCard = CardIfSent(node["leader_card"]);
  read("battle_count", BattleCount);
  read("battle_won_count", BattleWonCount);
  read("curr_friend", CurrentFriend);
  read("max_friend", MaxFriend);
  read("is_friend", IsFriend);
  read("is_official", IsOfficial);
  read("is_ambassador", IsAmbassador);
  read("is_new", IsNew);
  read("deleted", Deleted);

  readEnum("cup_title_id", CupTitleId);
  readEnum("class_match_class_id", ClassMatchClassId);
  readEnum("last_highest_class_id", LastHighestClassId);
  readEnum("last_class_rank_id", LastClassRankId);
  readEnum("royal_battle_grade_id", RoyalBattleGradeId);
  readEnum("glory_mode_rank_id", GloryModeRankId);
  readEnum("skarvel_title_id", SkarvelTitleId);
  // The number is cast without a comparison with the enumerators, so an id that has no name here
  // is kept. Text that is not a number gives 0. The type needs game:: because the member of the
  // same name hides it.
  EventTitleId = static_cast<game::EventTitleId>(TryReadNumber<int>(node["event_title_id"].Value()).value_or(0));
  DisplayTitles = ImmutableDisplayTitles::FromJSON(node["display_title"]);

  // A node without "helper" leaves the optional empty, which differs from a player whose helper
  // places are all empty.
  if (node.Has("helper")) Helper.emplace(node["helper"]);
  Tag1 = TagDetailModel::ReadIfSent(node["tag1"]);
  Tag2 = TagDetailModel::ReadIfSent(node["tag2"]);
  ProfileCard = game::ProfileCard::ReadIfSent(node["profile_card"]);
}

namespace UserDisplayConverter {

std::string UserComment(const UserModel& user) {
  return user.Deleted ? "" : user.UserComment;
}
std::string Rank(const UserModel& user) {
  return CountText(user, user.Rank);
}
std::string BattleWonCount(const UserModel& user) {
  return CountText(user, user.BattleWonCount);
}
std::string BattleCount(const UserModel& user) {
  return CountText(user, user.BattleCount);
}
// The pointer is borrowed from the user's shared pointer and must not outlive it. Null means
// deleted or no tag.
const TagDetailModel* Tag1(const UserModel& user) {
  return user.Deleted ? nullptr : user.Tag1.get();
}
const TagDetailModel* Tag2(const UserModel& user) {
  return user.Deleted ? nullptr : user.Tag2.get();
}
const HelperModel* Helper(const UserModel& user) {
  return user.Deleted || !user.Helper ? nullptr : &*user.Helper;
}

// UNKNOWN stands for a title not earned, so choosing SKARVEL for display is not enough by itself.
// The four functions below follow the same rule.
bool VisibleSkarvel(const ImmutableDisplayTitles& titles, SkarvelTitleId skarvelTitleId) {
  return skarvelTitleId != SkarvelTitleId::UNKNOWN && titles.Contains(DisplayTitle::SKARVEL);
}
bool VisibleCup(const ImmutableDisplayTitles& titles, CupTitleId cupTitleId) {
  return cupTitleId != CupTitleId::UNKNOWN && titles.Contains(DisplayTitle::CUP);
}
bool VisibleClassMatch(const ImmutableDisplayTitles& titles, ClassMatchId classMatchId) {
  return classMatchId != ClassMatchId::UNKNOWN && titles.Contains(DisplayTitle::CLASS_MATCH);
}
bool VisibleRoyalBattle(const ImmutableDisplayTitles& titles, RoyalBattleGrade royalBattleGrade) {
  return royalBattleGrade != RoyalBattleGrade::UNKNOWN && titles.Contains(DisplayTitle::ROYAL_BATTLE);
}
bool VisibleGloryMode(const ImmutableDisplayTitles& titles, GloryModeRankId gloryModeRankId) {
  return gloryModeRankId != GloryModeRankId::UNKNOWN && titles.Contains(DisplayTitle::GLORY_MODE);
}

}  // namespace UserDisplayConverter

// The user's fields lie in the same node as the ranking and the points, so the whole node is
// passed on. The typed zeros make both numbers parse as 64-bit.
RankingModel::RankingModel(const JsonNode& node)
    : User(node),
      Ranking(AppModel::ParseJSONValue(node, "ranking", std::int64_t{0})),
      Point(AppModel::ParseJSONValue(node, "point", std::int64_t{0})) {}

}  // namespace game
