/*
 * Turns parts of the server's answers into small records for banners, boards, battle counts,
 * challenges and prizes, and shortens reward names for display. The records are filled once, when
 * they are read. Battle records can then be summed, which gives a new record and leaves both
 * operands as they were.
 */
#include "game/models/shared/shared_records.h"

#include <algorithm>

#include "engine/base/text.h"

namespace game {

std::vector<BannerModel> BannerModel::ReadList(const JsonNode& array) {
  std::vector<BannerModel> banners;
  for (const JsonNode& node : array.Items()) {
    banners.push_back({.BannerUrl = std::string(node["banner_url"].Value()),
                       .ButtonEnabled = true,
                       .Link = std::string(node["link"].Value()),
                       .FromTime = AppModel::ParseJSONValue(node, "from_time", 0.0),
                       .ToTime = AppModel::ParseJSONValue(node, "to_time", 0.0)});
  }
  return banners;
}

BattleBoardModel::BattleBoardModel(const JsonNode& node)
    : BoardNo(node["board_no"].Value()), BoardId(node["board_id"].Value()) {}

float RecordCount::WonRate() const {
  // Both counts become floats before the division, so 3 won of 4 gives 0.75, where whole numbers
  // would give 0.
  return BattleCount < 1 ? 0 : static_cast<float>(BattleWonCount) / static_cast<float>(BattleCount);
}

BattleRecordModel::BattleRecordModel(const JsonNode& node) {
  // The place in counts_ is the value of the RecordType, and GetBattleCount relies on it too. A
  // new type needs a larger array, and the values must run from 0 without gaps.
  for (std::size_t i = 0; i < counts_.size(); ++i) {
    const auto type = static_cast<RecordType>(i);
    const JsonNode& record = node[ToLower(EnumName(type))];
    // BEAT_DOWN, for example, reads "battle_count" under "beat_down", while GAME reads
    // "game_count" under "game".
    const std::string unit = type == RecordType::GAME ? "game" : "battle";
    counts_[i] = {AppModel::ParseJSONValue(record, unit + "_count", 0),
                  AppModel::ParseJSONValue(record, unit + "_won_count", 0)};
  }
}

RecordCount BattleRecordModel::GetBattleCount(RecordType type) const {
  // A negative type becomes a huge unsigned number, so the one comparison catches both ends and
  // gives zero counts.
  const auto place = static_cast<std::size_t>(type);
  return place < counts_.size() ? counts_[place] : RecordCount();
}

BattleRecordModel BattleRecordModel::Add(const BattleRecordModel& other) const {
  BattleRecordModel sum = *this;
  for (std::size_t i = 0; i < counts_.size(); ++i) {
    sum.counts_[i].BattleCount += other.counts_[i].BattleCount;
    sum.counts_[i].BattleWonCount += other.counts_[i].BattleWonCount;
  }
  return sum;
}

ChallengeModel::ChallengeModel(const JsonNode& node, const RewardReader& reader)
    : Id(AppModel::ParseJSONValue(node, "id", 0)),
      ClearCount(AppModel::ParseJSONValue(node, "clear_cnt", 0)),
      Count(AppModel::ParseJSONValue(node, "cnt", 0)),
      Status(AppModel::ParseEnum(node, "status", ChallengeStatus::UNKNOWN)),
      Text(node["text"].Value()),
      Exp(AppModel::ParseJSONValue(node, "exp", std::int64_t{0})),
      TotalExp(AppModel::ParseJSONValue(node, "total_exp", std::int64_t{0})) {
  // A reward that is null, missing or no object leaves Reward empty.
  if (node["reward"].Kind() == JsonKind::Object) Reward.emplace(node["reward"], reader);
}

// "level" wins over "level_after" when the node has both. With neither, Level is -1, which
// IsDisabled tests for.
PrizeModel::PrizeModel(const JsonNode& node, int maxLevel)
    : Level(AppModel::ParseJSONValue(node, node.Has("level") ? "level" : "level_after", -1)),
      LevelBefore(AppModel::ParseJSONValue(node, "level_before", -1)),
      MaxLevel(maxLevel),
      ResetTime(AppModel::ParseJSONValue(node, "reset_time", 0.0)) {}

std::string RewardExtentions::TruncatedDescription(const IReward& reward) {
  constexpr std::size_t length = 30;
  constexpr std::string_view times = "×";
  const std::string& name = reward.DetailName;
  if (Utf16Length(name) <= length) return name;

  std::string amount;
  const std::size_t sign = name.rfind(times);
  // The tail counts as an amount only if at least one digit follows the last sign and nothing but
  // digits does.
  if (sign != std::string::npos && name.size() > sign + times.size() &&
      name.find_first_not_of("0123456789", sign + times.size()) == std::string::npos) {
    amount = name.substr(sign);
  }
  // One place goes to the ellipsis. With "×100" at the end, 30 - 1 - 4 keeps 25 characters, and 25
  // + 1 + 4 makes 30 again. The minimum stops the unsigned subtraction from wrapping when the
  // amount is very long.
  const std::size_t kept = length - 1 - std::min(Utf16Length(amount), length - 1);
  return std::string(Utf16Cut(name, 0, kept)) + "…" + amount;
}

}  // namespace game
