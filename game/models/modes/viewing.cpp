/*
 * Builds the models of watchable battles from the server's answer and decides whether a vote is
 * possible, whether the list has run out and whether the category is flagged as new.
 * ViewingInfoModel reads the pickups, each pickup reads its two players, and the vote chosen for a
 * battle stays in its pickup. The list and the selection hold shared pointers, so a change to the
 * selected pickup also shows in the list.
 */
#include "game/models/modes/viewing.h"

#include <algorithm>

#include "game/base/numbers/legacy_random.h"
#include "game/base/time/date_time_utils.h"
#include "game/models/shared/record_reading.h"

namespace game {

ViewingPlayerModel::ViewingPlayerModel(const JsonNode& node, bool isFirstTurn)
    : UserModel(node), IsFirstTurn(isFirstTurn) {
  // UserModel has already read the node, so this replaces whatever name came with it by the words
  // for moving first or second.
  Username = isFirstTurn ? "先攻" : "後攻";
  if (ReadFields::IsSent(node, "deck_leader_card")) LeaderCard = MetaCardModel::FromMaster(node["deck_leader_card"]);
  ReadFields{node}("ranking", Ranking)("vote_total_count", VoteTotalCount)("continuous_win_cnt", ContinuousWinCount);
}

ViewingPickupModel::ViewingPickupModel(const JsonNode& node)
    : Owner(ReadRecordIfSent<ViewingPlayerModel>(node, "owner", node["first_turn"].Value() == "owner")),
      Opponent(ReadRecordIfSent<ViewingPlayerModel>(node, "opponent", node["first_turn"].Value() == "opponent")) {
  ReadFields{node}("pvp_battle_no", BattleNo)("pvp_type", PvPType)("watched", Watched);
}

std::string_view ViewingPickupModel::Vote() const {
  return VoteTarget == VoteTarget::OWNER ? "owner" : VoteTarget == VoteTarget::OPPONENT ? "opponent" : "";
}

const ViewingPlayerModel* ViewingPickupModel::ViewingPlayer(game::VoteTarget target) const {
  // Non picks Opponent here too; the next line turns that into null. The pointer leads into this
  // pickup and must not outlive it.
  const std::optional<ViewingPlayerModel>& player = target == VoteTarget::OWNER ? Owner : Opponent;
  return target != VoteTarget::Non && player ? &*player : nullptr;
}

void ViewingPickupModel::OnVote(game::VoteTarget target) {
  VoteTarget = target == VoteTarget ? VoteTarget::Non : target;
}

ViewingInfoModel::ViewingInfoModel(const JsonNode& node) {
  const ReadFields read(node);
  read("pickup_term", PickupTerm)("continuous_win_cnt", ContinuousWinCount)("today_vote_cnt", TodayVoteCount);
  read("vote_cnt_limit", VoteCountLimit)("vote_cnt_reset_time", VoteCountResetTime);
  for (const JsonNode& item : node["pickup_list"].Items()) {
    auto pickup = std::make_shared<ViewingPickupModel>(item);
    // Upholds the rule that a listed pickup has both players: one with a missing side is dropped,
    // not kept half empty.
    if (pickup->Owner && pickup->Opponent) Pickups.push_back(std::move(pickup));
  }
}

VoteDisableReason ViewingInfoModel::VoteDisableReason() const {
  // Being watched outranks the limit. Otherwise a limit of 5 with 5 votes cast leaves 0, which
  // gives TODAY_LIMIT.
  if (SelectedPickup && SelectedPickup->Watched) return VoteDisableReason::WATCHED;
  return TodayRemainVoteCount() < 1 ? VoteDisableReason::TODAY_LIMIT : VoteDisableReason::OK;
}

// The user id seeds the generator, so the same id and the same incoming order give the same
// result; a second call shuffles the shuffled list again. Each pickup draws a number below the
// list's size, and equal draws keep their order: draws of 2, 0, 2 put the second pickup first,
// then the first, then the third.
void ViewingInfoModel::ShufflePickups(std::uint64_t userId) {
  // The mask keeps 31 bits, so the seed is never negative.
  LegacyRandom random(static_cast<std::int32_t>(userId & 0x7FFFFFFF));
  std::vector<std::pair<int, std::shared_ptr<ViewingPickupModel>>> drawn;
  for (const auto& pickup : Pickups) drawn.emplace_back(random.Next(static_cast<int>(Pickups.size())), pickup);
  std::ranges::stable_sort(drawn, {}, [](const auto& entry) { return entry.first; });
  std::ranges::transform(drawn, Pickups.begin(), [](const auto& entry) { return entry.second; });
}

// The term's digits are read as Japanese time, and a term that cannot be parsed counts as expired.
// A time exactly at the end of the term, or equal to the reset time, has not expired yet.
bool ViewingInfoModel::IsExpired(double now) const {
  constexpr double TERM_LENGTH = 600'000;
  const auto term = DateTime::Parse(NumberText(PickupTerm) + " +09:00", "yyyyMMddHHmm zzz");
  return !term || now > term->UnixTime() + TERM_LENGTH || VoteCountResetTime < now;
}

ViewingMetaModel::ViewingMetaModel(const JsonNode& node, double now)
    : BattleCategoryMetaModel(BattleCategory::VIEWING, node, now) {
  ReadFields{node}("pickup_time", PickupTime);
}

void ViewingMetaModel::Update(double now) {
  BattleCategoryMetaModel::Update(now);
  // Comes after the base update so that its result stands. Equal times are not new: only a pickup
  // later than the last visit is.
  Flag = LastVisitTime < PickupTime ? BattleFlag::NEW : BattleFlag::UNKNOWN;
}

}  // namespace game
