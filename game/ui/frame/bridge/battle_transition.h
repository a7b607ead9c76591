// What the player's last battle still requires before he can play on: nothing, that he resumes a quest, that he sees
// the result of an online game, or that he waits until the server has settled one or his penalty is over.
#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/base/enum_names.h"
#include "game/models/selection/battle_answers.h"
#include "game/ui/frame/shared_screens.h"

namespace game {

NAMED_ENUM(TransitionStatus, UNKNOWN = 0, PROCCESING = 1, NORMAL = 2, TO_QUEST = 3, TO_PVP = 4, RESTRICTION_FRIENDS = 5,
           RESTRICTION_CLASSMATCH = 6, RESTRICTION_COLOSSEUM = 7, RESTRICTION_PVPCUP = 8, RESTRICTION_ROYALBATTLE = 9,
           ERROR = 10, PLAYBACK = 11);

// What is known of the online game that is being settled. Times are the server's.
struct TransitionTemporary {
  std::string BattleNo, GameNo;  // the second: of a royal battle
  std::string PvPType;           // "CM", "CS", "CP", "RB" ...
  double BattleStartTime = 0, PenaltyEndTime = 0, PenaltyTime = 0;
  std::uint64_t OpponentId = 0;
  bool IsOpponentNPC = false, IsPenalty = false;
};

// Whether the battle scene has a snapshot of a quest from which it can go on. It ends within the call.
struct QuestRecoveryFlow {
  std::function<void(bool isRequired)> done;
};

// The part of the online battles in settling one: they have its snapshot and its session.
struct SettleOnlineGameFlow {
  enum class Step {
    REGISTER,  // `result` is known, and is to be registered
    PLAY_OUT,  // both players have left: the computer finishes the game, which is then registered
    SHOW,      // `result` is settled, with the server's `answer` unless it is NOGAME
  };
  Step step;
  TransitionTemporary game;
  BattleResult result = BattleResult::UNKNOWN;
  std::optional<ImmutableBattleResultModel> answer{};

  struct Outcome {
    // TO_PVP: the battle scene can show it. NORMAL: there is nothing to show. Anything else: it is not settled yet.
    TransitionStatus status;
    std::optional<ImmutableBattleResultModel> answer{};  // one with a penalty counts for more than the status
  };
  std::function<void(Outcome)> done{};
};

namespace BattleTransition {

using Callback = std::function<void(TransitionStatus)>;

// Repeats the last answer, or PROCCESING during a check; after a reset it checks anew. A restriction goes on checking
// while the main scene is there, and answers again through the same callback.
void GetStatus(Callback callback);
void ResetStatus();
double BattleEndTimeEstimate();  // when the server gives the open game up
bool IsVoid();                   // the settled game has no winner, and nobody has played it out

}  // namespace BattleTransition

}  // namespace game
