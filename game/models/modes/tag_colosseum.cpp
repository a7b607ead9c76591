/*
 * Reads the colosseum's challenges and the lists used to find a tag partner, and keeps those lists
 * up to date between answers. The player types build on each other: each constructor lets its base
 * read the common fields from the same node and then adds its own. The challenge counts all go
 * through one helper that knows which lists apply to a solo player or a pair. In the search model,
 * the chosen styles are always copied from the full list of styles, so that list has to be filled
 * first.
 */
#include "game/models/modes/tag_colosseum.h"

#include "game/models/shared/record_reading.h"

namespace game {

// A "tag_type" of 2 makes it a pair's tag; any other value counts as solo. All four lists are read
// in either case, and CountThose chooses between them.
ColosseumTagModel::ColosseumTagModel(const JsonNode& node, const RewardReader& reader)
    : Tag(node),
      ChallengeTagType(AppModel::ParseJSONValue(node, "tag_type", 0) == 2 ? ChallengePlayerTagType::Tag
                                                                          : ChallengePlayerTagType::Solo),
      Challenges(ReadRecords<ChallengeModel>(node["challenge_list"], reader)),
      OwnChallenges(ReadRecords<ChallengeModel>(node["own_challenge_list"], reader)),
      PartnerChallenges(ReadRecords<ChallengeModel>(node["partner_challenge_list"], reader)),
      TeamChallenges(ReadRecords<ChallengeModel>(node["team_challenge_list"], reader)) {
  ReadFields{node}("total_exp", TotalExp)("exp", Exp)("need_exp", NeedExp)("status", Status);
}

// The header only declares this template, so it can be used in this source file alone; a use
// elsewhere would need the definition moved there.
template <class Test>
int ColosseumTagModel::CountThose(const Test& test) const {
  const auto count = [&](const ChallengeList& list) { return static_cast<int>(std::ranges::count_if(list, test)); };
  // A solo tag counts Challenges only. A pair ignores that list and adds the other three: 3 own, 3
  // of the partner and 2 of the team give 8.
  if (!IsTagColosseum()) return count(Challenges);
  return count(OwnChallenges) + count(PartnerChallenges) + count(TeamChallenges);
}

int ColosseumTagModel::Count() const {
  return CountThose([](const ChallengeModel&) { return true; });
}
int ColosseumTagModel::ClearCount() const {
  return CountThose([](const ChallengeModel& one) { return one.Status == ChallengeStatus::COMPLETE; });
}
// One challenge with a reward of its own is enough.
bool ColosseumTagModel::IsEtc() const {
  return CountThose([](const ChallengeModel& one) { return one.Reward.has_value(); }) > 0;
}

ColosseumChallengeInfoModel::ColosseumChallengeInfoModel(const JsonNode& node, const RewardReader& reader)
    : Tags(ReadRecords<ColosseumTagModel>(node["tag_list"], reader)),
      PartnerUser(ReadRecordIfSent<UserModel>(node, "partner_user")),
      Messages(node, reader) {
  ReadFields{node}("can_disband_tag", CanDisbandTag);
}

// --- Players

TagColosseumPlayStyleModel::TagColosseumPlayStyleModel(const JsonNode& node) {
  ReadFields{node}("playstyle_id", Id)("playstyle_text", Text);
}

TagColosseumPlayerModel::TagColosseumPlayerModel(const JsonNode& node)
    : UserModel(node), PlayStyles(ReadRecords<TagColosseumPlayStyleModel>(node["playstyle"])) {}

TagColosseumReceivePlayerModel::TagColosseumReceivePlayerModel(const JsonNode& node) : TagColosseumPlayerModel(node) {
  ReadFields{node}("tag_receive_no", ReceiveNo)("tag_receive_time", ReceiveTime);
}

TagColosseumRequestPlayerModel::TagColosseumRequestPlayerModel(const JsonNode& node) : TagColosseumPlayerModel(node) {
  ReadFields{node}("tag_request_no", RequestNo);
}

TagColosseumSearchModel::TagColosseumSearchModel(const JsonNode& node) : TagColosseumPlayerModel(node) {
  ReadFields{node}("tag_status", TagStatus)("regist_time", RegisterTime);
}

// Builds on FriendModel and not on TagColosseumPlayerModel, so it reads the play styles itself.
TagColosseumFriendModel::TagColosseumFriendModel(const JsonNode& node)
    : FriendModel(node), PlayStyles(ReadRecords<TagColosseumPlayStyleModel>(node["playstyle"])) {
  ReadFields{node}("tag_status", TagStatus);
}

// --- The search

TagColosseumInfoModel::TagColosseumInfoModel(const JsonNode& node)
    : PlayStyles(ReadRecords<TagColosseumPlayStyleModel>(node["playstyle"])),
      ReceivePlayers(ReadRecords<TagColosseumReceivePlayerModel>(node["tag_receive"])),
      RequestPlayers(ReadRecords<TagColosseumRequestPlayerModel>(node["tag_request"])) {
  ReadFields{node}("tag_request_cnt_limit", TagRequestCountLimit);
  std::vector<int> chosen;
  for (const JsonNode& id : node["set_playstyle_id"].Items()) chosen.push_back(ReadNumber<int>(id.Value()));
  // Goes through the same method as a later change, so the limit of two also holds for what the
  // server sends. It relies on PlayStyles from the initializer list above.
  ChangeSetPlayStyles(chosen);
}

int TagColosseumInfoModel::RestRequestCount() const {
  // The size is cast to int before the subtraction, as an unsigned result would wrap instead of
  // going below 0. A limit of 3 with 5 open requests gives 0, which IsRequestLimit takes as full.
  return std::max(TagRequestCountLimit - static_cast<int>(RequestPlayers.size()), 0);
}

// Replaces the choice as a whole; an empty list of ids clears it.
void TagColosseumInfoModel::ChangeSetPlayStyles(const std::vector<int>& ids) {
  SetPlayStyles.clear();
  for (const TagColosseumPlayStyleModel& style : PlayStyles) {
    // The loop runs over the styles and not the ids, so unknown ids drop out and a repeated id
    // adds nothing. With styles 2, 5, 7 in that order, the ids 7, 5, 2 choose 2 and 5.
    if (SetPlayStyles.size() < 2 && std::ranges::count(ids, style.Id) > 0) SetPlayStyles.push_back(style);
  }
}

// An id that isn't in the list changes nothing.
void TagColosseumInfoModel::RemoveTagReceive(std::uint64_t userId) {
  std::erase_if(ReceivePlayers, [userId](const auto& player) { return player.UserId == userId; });
}
// Each request removed here also raises RestRequestCount, which goes by the size of this list, as
// long as the list isn't over the limit.
void TagColosseumInfoModel::RemoveTagRequest(std::uint64_t userId) {
  std::erase_if(RequestPlayers, [userId](const auto& player) { return player.UserId == userId; });
}

TagQuickSearchResultModel::TagQuickSearchResultModel(const JsonNode& node) {
  ReadFields{node}("ticket", Ticket)("match_token", MatchToken)("play_server", PlayServer);
  // The found player's fields are in the answer itself, so "user_id" tells whether there is one.
  // Otherwise FoundUser stays null.
  if (ReadFields::IsSent(node, "user_id")) FoundUser = std::make_shared<TagColosseumPlayerModel>(node);
}

}  // namespace game
