/*
 * Turns the server's answer at the start of an online battle into plain fields. Missing keys
 * become defaults, except where absence itself has a meaning and stays visible as an empty
 * optional. The challenge list and the stamps are kept as JSON nodes for their users to read. The
 * exception type here writes its cause to the crash log while it is being built.
 */
#include "game/battle/setup/pvp_battle_start.h"

#include "game/base/crash_report.h"
#include "game/definitions/app/app_model.h"

namespace game {
namespace {

// Keeps "not sent" apart from "sent but empty": the second gives an optional that holds an empty
// text.
std::optional<std::string> TextIfSent(const JsonNode& node) {
  return node == nullptr ? std::nullopt : std::optional(std::string(node.Value()));
}

}  // namespace

ImmutablePvPBattleStartModel::ImmutablePvPBattleStartModel(const JsonNode& node) {
  const auto text = [&](const char* key) { return AppModel::ParseJSONValue(node, key, ""); };
  const auto number = [&](const char* key, int missing = -1) { return AppModel::ParseJSONValue(node, key, missing); };
  BattleNo = text("pvp_battle_no");
  // These four fall back to 0 instead of -1, so a missing value looks the same as a sent zero.
  OwnerContinuousWinCount = number("owner_continuous_win_cnt", 0);
  OpponentContinuousWinCount = number("opponent_continuous_win_cnt", 0);
  OwnerRanking = number("owner_ranking", 0);
  OpponentRanking = number("opponent_ranking", 0);
  OwnerWinCount = number("owner_battle_progress_win_cnt");
  OwnerLoseCount = number("owner_battle_progress_lose_cnt");
  OpponentWinCount = number("opponent_battle_progress_win_cnt");
  OpponentLoseCount = number("opponent_battle_progress_lose_cnt");
  OwnerAffiliatedStoreNo = number("owner_affiliated_store_no");
  OpponentAffiliatedStoreNo = number("opponent_affiliated_store_no");
  OwnerAffiliatedStoreName = text("owner_affiliated_store_name");
  OpponentAffiliatedStoreName = text("opponent_affiliated_store_name");
  OwnerAffiliatedZoneNo = number("owner_affiliated_zone_no");
  OpponentAffiliatedZoneNo = number("opponent_affiliated_zone_no");
  OwnerAffiliatedZoneName = text("owner_affiliated_zone_name");
  OpponentAffiliatedZoneName = text("opponent_affiliated_zone_name");
  OwnerStoreRanking = number("owner_store_ranking");
  OpponentStoreRanking = number("opponent_store_ranking");
  OwnerZoneRanking = number("owner_zone_ranking");
  OpponentZoneRanking = number("opponent_zone_ranking");
  OwnerDemoAssetId = text("owner_demo_asset_id");
  OpponentDemoAssetId = text("opponent_demo_asset_id");
  ExtraHP = TextIfSent(node["extrahp"]);
  ForceInitiative = TextIfSent(node["first_turn"]);
  ChallengeList = node["challenge_list"];
  StampNode = node["stamp_set"];
}

// The exception carries only the message. The cause's text goes to the log at once and cannot be
// asked of the exception later.
PvPRegisterException::PvPRegisterException(const std::string& message, const std::exception& cause)
    : std::runtime_error(message) {
  CrashReportHelper::Log(cause.what());
}

}  // namespace game
