// What the server answers when an online battle starts or is taken up again. "Owner" is this client's player.
#pragma once

#include <exception>
#include <optional>
#include <stdexcept>
#include <string>

#include "engine/base/json.h"
#include "game/base/names.h"

namespace game {

// -1 stands for a number that the server did not give.
struct ImmutablePvPBattleStartModel {
  std::string BattleNo;
  int OwnerContinuousWinCount;
  int OpponentContinuousWinCount;
  int OwnerRanking;
  int OpponentRanking;
  int OwnerWinCount;  // wins and defeats in the current progress
  int OwnerLoseCount;
  int OpponentWinCount;
  int OpponentLoseCount;
  int OwnerAffiliatedStoreNo;
  int OpponentAffiliatedStoreNo;
  std::string OwnerAffiliatedStoreName;
  std::string OpponentAffiliatedStoreName;
  int OwnerAffiliatedZoneNo;
  int OpponentAffiliatedZoneNo;
  std::string OwnerAffiliatedZoneName;
  std::string OpponentAffiliatedZoneName;
  int OwnerStoreRanking;
  int OpponentStoreRanking;
  int OwnerZoneRanking;
  int OpponentZoneRanking;
  std::string OwnerDemoAssetId;
  std::string OpponentDemoAssetId;
  std::optional<std::string> ExtraHP;          // the handicap of the side that moves first
  std::optional<std::string> ForceInitiative;  // "owner", or another text for the opponent
  JsonNode ChallengeList;                      // for BattleChallenge; missing when the server sent none
  JsonNode StampNode;                          // the stamps that may be used

  explicit ImmutablePvPBattleStartModel(const JsonNode& node);
};

// The result of an online battle could not be registered, or what followed failed.
class PvPRegisterException : public std::runtime_error {
 public:
  explicit PvPRegisterException(const std::string& message) : std::runtime_error(message) {}
  PvPRegisterException(const std::string& message, const std::exception& cause);  // notes the cause for crash reports
};

}  // namespace game
