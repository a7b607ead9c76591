// What the viewing API is asked for and answers: a recorded online game with the data of its two players.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <stdexcept>
#include <string>
#include <vector>

#include "engine/base/json.h"
#include "engine/run/routine.h"
#include "game/base/names.h"

namespace game {

struct PlaybackAPIIn {
  double PickUpTerm = 0;  // of the list from which the game was chosen
  std::string PvPBattleNo;
  std::optional<std::string> Vote;  // "owner", or another text for the opponent; nothing without a vote

  JsonNode ToJson() const;
};

struct PlaybackAPIOutMessage {
  std::string Type;
  std::string Title;
  std::string Text;
};

struct PlaybackAPIOut {
  PlaybackAPIOut() = default;
  explicit PlaybackAPIOut(const JsonNode& data);

  std::string Season;
  JsonNode Kihu;  // the game record
  JsonNode Owner;
  JsonNode Opponent;
  std::string Winner;  // "owner", or another text for the opponent
  std::string FirstTurn;
  int Continuous_win_cnt_before = 0;
  int Continuous_win_cnt_after = 0;
  int Today_vote_cnt = 0;
  int Vote_cnt_limit = 0;
  std::uint64_t Vote_cnt_reset_time = 0;
  std::vector<PlaybackAPIOutMessage> Message;  // to show at the end

  // The full data of a card of the record, which itself holds only its id and values. Raises an error when neither
  // player has it.
  JsonNode GetCardJsonByUqId(const JsonNode& kihuJson) const;
};

// The request as the API client sends it. One of the two functions hears the answer, the second one an error's message.
using ViewingWatchAPI = std::function<void(const PlaybackAPIIn& request, std::function<void(PlaybackAPIOut)> success,
                                           std::function<void(std::string_view message)> failure)>;

// Asks for the game, and ends once `callback` or `error` has been called.
Steps CallPlaybackAPI(ViewingWatchAPI api, PlaybackAPIIn request, std::function<void(PlaybackAPIOut)> callback,
                      std::function<void(std::string_view message)> error);

}  // namespace game
