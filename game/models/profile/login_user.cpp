/*
 * Builds the logged-in player's record from the server's JSON and keeps its derived members in
 * step with their sources. The leader card comes from the first favourite, three class ids are
 * copied out of the class match status, and the profile card is replaced when the comment or the
 * tags change. The constructor fills these through the same methods that later changes use.
 * Writing to Favorite or ClassMatch directly would leave the derived members behind.
 */
#include "game/models/profile/login_user.h"

#include <algorithm>

#include "engine/base/text.h"
#include "game/definitions/app/app_model.h"
#include "game/definitions/app/json_lists.h"
#include "game/models/profile/player_tags.h"
#include "game/models/profile/profile_card.h"

namespace game {

// The prefix "class" reads "class_name" and "class_id".
ClassMatchClass ClassMatchClass::Read(const JsonNode& node, const std::string& prefix) {
  return {AppModel::ParseJSONValue(node, prefix + "_name", ""),
          AppModel::ParseEnum(node, prefix + "_id", ClassMatchId::UNKNOWN)};
}

FavoriteSelectionModel::FavoriteSelectionModel(const JsonNode& array) : cards_(MetaCardModel::ListFromMaster(array)) {}

// Places here differ from those in cards_: if A turns into A2 and B into nothing, the favourites
// A, B give A, A2, B.
MetaCards FavoriteSelectionModel::ToHomeList() const {
  MetaCards cards;
  for (const MetaCard& card : cards_) {
    cards.push_back(card);
    if (MetaCard next = card->NextMetamorphosisCard()) cards.push_back(std::move(next));
  }
  return cards;
}

bool FavoriteSelectionModel::IsExist(const MetaCardModel& card) const {
  return std::ranges::any_of(cards_, [&](const MetaCard& favorite) { return favorite->UqId == card.UqId; });
}

// Null entries are dropped and the first of several equal UqIds keeps its place, so A, null, B, A
// becomes A, B.
void FavoriteSelectionModel::SetFavorites(const MetaCards& cards) {
  FavoriteSelectionModel chosen;  // `cards` may be our own list
  for (const MetaCard& card : cards) {
    if (card && !chosen.IsExist(*card)) chosen.cards_.push_back(card->Clone());
  }
  cards_ = std::move(chosen.cards_);
}

// The new copy takes the old one's place, so the order, and with it who leads, stays. The search
// ends at the first match, which is enough for a list that SetFavorites made.
bool FavoriteSelectionModel::UpdateFavoriteIfExists(const MetaCardModel& newCard) {
  for (MetaCard& favorite : cards_) {
    if (favorite->UqId != newCard.UqId) continue;
    favorite = newCard.Clone();
    return true;
  }
  return false;
}

LoginUserClassMatchStatus::LoginUserClassMatchStatus(const JsonNode& node)
    : ClassPoint(AppModel::ParseJSONValue(node, "class_point", 0)),
      ClassRankId(AppModel::ParseEnum(node, "class_rank_id", game::ClassRankId::UNKNOWN)),
      LastClassRankId(AppModel::ParseEnum(node, "last_class_rank_id", game::ClassRankId::UNKNOWN)),
      CurrentClass(ClassMatchClass::Read(node, "class")),
      LastHighestClass(ClassMatchClass::Read(node, "last_highest_class")) {}

// UpdateCardIfRequired dereferences Helper without a test, so even an empty user needs one.
LoginUserModel::LoginUserModel() {
  Helper.emplace();
}

LoginUserModel::LoginUserModel(const JsonNode& node) : UserModel(node), Favorite(node["favorite"]) {
  // The member's present value is the fallback, so the defaults of the header hold for keys that
  // are not sent.
  const auto read = [&]<class T>(std::string_view key, T& member) {
    member = AppModel::ParseJSONValue<T>(node, key, member);
  };
  read("user_uqid", UserUqId);
  read("join_time", JoinTime);
  read("login_count", LoginCount);
  read("max_rank", MaxRank);
  read("exp", Exp);
  // A negative progress is raised to 0, so -20 is stored as 0.
  ExpProgress = std::max(AppModel::ParseJSONValue(node, "exp_progress", std::int64_t{0}), std::int64_t{0});
  read("next_rank_exp", NextRankExp);
  read("strength", Strength);
  read("max_cost", MaxCost);

  read("curr_stamina", CurrentStamina);
  read("max_stamina", MaxStamina);
  read("recovery_speed", RecoverySpeed);
  read("first_recovery_time", FirstRecoveryTime);

  read("vc", VC);
  read("gold", Gold);
  read("reverse_coin", ReverseCoin);
  read("battle_coin", BattleCoin);
  read("skin_coin", SkinCoin);
  read("royal_medal_1", RoyalMedal1);
  read("royal_medal_2", RoyalMedal2);
  read("royal_medal_3", RoyalMedal3);

  read("max_box_slot", MaxBoxSlot);
  read("curr_normal_card", CurrentNormalCard);
  read("curr_reinforce_card", CurrentReinforceCard);
  if (!Helper) Helper.emplace();
  // Needs Favorite, which the initialiser list has already read, and replaces whatever leader the
  // base constructor set.
  FollowFavorites();

  Summary.NewsUpdate = AppModel::ParseJSONValue(node["summary"], "news_update", false);
  Summary.CorvaneChannelUpdate = AppModel::ParseJSONValue(node["summary"], "corvane_ch_update", false);
  // Goes through the method so that the copied class ids are filled as well.
  ChangeClassMatchStatus(LoginUserClassMatchStatus(node["class_match"]));
  BattleNo = TextIfSent(node["battle_no"]);
  PvPBattleNo = TextIfSent(node["pvp_battle_no"]);
  GameNo = TextIfSent(node["game_no"]);
  TutorialStatus = TextIfSent(node["tutorial_status"]).value_or("");
  FirstPlayStatus = static_cast<game::FirstPlayStatus>(AppModel::ParseJSONValue(node, "firstplay_status", 0));

  read("remind_sns_link", RemindChangeDeviceLink);
  read("stamp_disabled", StampDisabled);
  // These settings count as on when they are not sent. The lambda above would fall back to the
  // members' initial false.
  TrainingBattlePush = AppModel::ParseJSONValue(node, "training_battle_push", true);
  CustomBattleInvitePush = AppModel::ParseJSONValue(node, "custom_battle_invite_push", true);
  IsPowerUpSuccessEnabled = AppModel::ParseJSONValue(node, "power_up_success", true);
  IsShowLike = AppModel::ParseJSONValue(node["profile_card"], "like_show", false);
}

// "123456789012" becomes "1234  5678  9012". An id of fewer than eight characters is returned
// unchanged, which also keeps substr(8) within range.
std::string LoginUserModel::DisplayUserUqId() const {
  if (UserUqId.size() < 8) return UserUqId;
  return UserUqId.substr(0, 4) + "  " + UserUqId.substr(4, 4) + "  " + UserUqId.substr(8);
}

// FirstRecoveryTime already accounts for one point, hence the -1. With 7 of 10 points and 180
// seconds a point, the other two take 2 * 180 * 1000 = 360000 ms more. The cast makes the whole
// product a double, so it cannot overflow an int.
double LoginUserModel::RecoveryCompleteTime() const {
  if (IsMaxStamina()) return 0;
  return FirstRecoveryTime + (static_cast<double>(MaxStamina) - CurrentStamina - 1) * RecoverySpeed * 1000;
}

void LoginUserModel::SetFavorites(const MetaCards& cards) {
  Favorite.SetFavorites(cards);
  FollowFavorites();
}

// Both updates run before the results are joined, because one card can be helper and favourite at
// once and a direct || would skip the second.
bool LoginUserModel::UpdateCardIfRequired(const MetaCard& card) {
  if (!card) return false;
  const bool isHelper = Helper->UpdateHelperCardIfExist(card);
  const bool isFavorite = Favorite.UpdateFavoriteIfExists(*card);
  FollowFavorites();
  return isHelper || isFavorite;
}

// Has to run after each change of Favorite: an update puts a new clone into the list, and
// LeaderCard would otherwise go on holding the former card. Without favourites the leader is null.
void LoginUserModel::FollowFavorites() {
  LeaderCard = Favorite.Count() > 0 ? Favorite.ToList().front() : nullptr;
}

// The ids are taken from ClassMatch, since status has been moved from by then.
void LoginUserModel::ChangeClassMatchStatus(LoginUserClassMatchStatus status) {
  ClassMatch = std::move(status);
  ClassMatchClassId = ClassMatch.CurrentClass.Id;
  LastHighestClassId = ClassMatch.LastHighestClass.Id;
  LastClassRankId = ClassMatch.LastClassRankId;
}

// The card is immutable, so a changed copy replaces it and other holders of the old pointer keep
// the old text. Without a card just UserComment changes.
void LoginUserModel::ChangeUserComment(std::string comment) {
  UserComment = std::move(comment);
  if (ProfileCard) ProfileCard = ProfileCard->WithNewUserComment(UserComment);
}

void LoginUserModel::ChangeTags(TagDetail tag1, TagDetail tag2) {
  Tag1 = std::move(tag1);
  Tag2 = std::move(tag2);
  if (ProfileCard) ProfileCard = ProfileCard->WithNewPlayerTag(Tag1.get(), Tag2.get());
}

}  // namespace game
