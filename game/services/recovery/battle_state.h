// The states through which the battle scene goes.
#pragma once

namespace game {

enum class State {
  UNKNOWN = 0,
  START_UP = 1,
  START_PvP = 2,
  START_QUEST = 3,
  SETUP = 4,
  PLAYERS_TURN = 5,
  OPPONENT_TURN = 6,
  END = 7,
  GIVEUP = 8,
  SIMULATION = 9,
  KIHU_PLAYBACK_SETUP = 10,
  KIHU_PLAYBACK = 11,
  START_ROYALBATTLE = 12,
};

}  // namespace game
