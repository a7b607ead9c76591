// What the result of an online battle shows, as plain values: so each screen can be seen without a battle.
#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "game/definitions/battles/match_results.h"
#include "game/definitions/battles/pvp_type.h"
#include "game/definitions/decks/room_kinds.h"
#include "game/definitions/rewards/bonuses.h"

namespace game {

// As he was matched, before the battle.
struct OpponentViewModel {
  std::string name{}, leaderAssetId{};
  ClassMatchId currentClass = ClassMatchId::UNKNOWN, highestClass = ClassMatchId::UNKNOWN;
  int battleCount = 0, wonCount = 0;
  int rank = 0;
  std::string comment{};
};

// Of a recorded game.
struct ViewingWinner {
  std::string leaderAssetId{};
  bool isFirstTurn = false;
  int rank = 0, wonCount = 0, continuousWinCount = 0;
  std::int64_t ranking = 0;  // 0: none
};

struct DeckMastery {
  int before = 0, after = 0, max = 0;
};
using DeckMasteries = std::array<DeckMastery, 4>;  // Variety, Combo, Control, BeatDown

struct GloryProgress {
  int BeforeWinCount = 0, BeforeLoseCount = 0, AfterWinCount = 0, AfterLoseCount = 0;
  int AddedGloryPoint = 0, CurrentGloryPoint = 0;
  bool IsLastGame = false;  // of the challenge
};

// A class as its panels show it. The top one has no next.
struct ClassStanding {
  ClassMatchId id = ClassMatchId::UNKNOWN;
  std::string plate{}, name{};
  int point = 0, fromPoint = 0;
  std::optional<int> nextFromPoint{};
};

// The games that decide whether the player rises.
struct PromotionStanding {
  std::vector<BattleResult> games{};  // unknown: still to come
  std::optional<std::size_t> latest{};
  int needWinCount = 0;
  bool isEnd = false, isClear = false;
};

// What a class match has done.
struct ClassProgress {
  ClassStanding before{}, after{};
  std::optional<PromotionStanding> promotion{};  // for which it was
  bool promotionBegins = false;

  int Change() const { return static_cast<int>(after.id) - static_cast<int>(before.id); }  // above 0: he has risen
};

struct BattlePoints {
  // In the order of the panel's rows.
  enum class Kind {
    BATTLE,
    CONTINUOUS_WIN,
    RANK_DIFF,
    SAFETY,
    RELIEF,
    MASU_BONUS,
    DAMAGE,
    DIFF_COST,
    FINISH,
    CARD_BONUS
  };
  struct Card {
    std::string assetId{};
    Tribe tribe = Tribe::UNKNOWN;
  };
  struct Detail {
    Kind kind;
    int point;
    std::vector<Card> cards{};
  };

  std::vector<Detail> details{};  // their sum is the total
  int continuousWinCount = 0, opponentRanking = 0;
  std::string unit = "pt";
};

// Of a royal battle, after one of its games.
struct SeriesStanding {
  BattleResult result = BattleResult::UNKNOWN;       // of this game
  BattleResult finalResult = BattleResult::UNKNOWN;  // while it goes on: unknown
  BattleResult last = BattleResult::UNKNOWN;         // of the last game that was played, also a give-up or a bye
  std::vector<BattleResult> gameProgress{};
  bool hasNextRound = false, isBestOfThree = true;
  int ratingBefore = 0, ratingAfter = 0;
};

struct VersusResult {
  BattleResult result = BattleResult::NOGAME;
  PvPType type = PvPType::UNKNOWN;
  PvPReadyType readyType = PvPReadyType::UNKNOWN;
  OpponentViewModel opponent{};
  BattlePoints points{};
  std::optional<DeckMasteries> masteries{};  // of a class match or the glory mode
  std::optional<ClassProgress> classProgress{};
  std::optional<GloryProgress> glory{};
  std::optional<SeriesStanding> series{};

  // Of a cup or a colosseum, after the battle.
  int eventWinCount = 0, accumulativePoint = 0;
  bool isPointColosseum = false, isLastEventBattle = false;
  std::vector<ImmutableRewardModel> rewards{};
  std::vector<ImmutableClearChallengeModel> clearChallenges{};
  std::vector<TagModel> rewardTags{};
};

}  // namespace game
