// The boards on which players meet online: which there are, and which one a battle gets.
#pragma once

#include <functional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/json.h"
#include "game/base/names.h"

namespace game {

// Boards for practice battles, from the static settings. Times are the server's Unix milliseconds.
struct PracticeBoards {
  double BoardFromTime = 0;
  double BoardToTime = 0;  // negative: no end
  std::vector<std::string> BoardIds;

  bool BoardUsable(double now) const;
};

// The list lives as long as the program; a newer one replaces it. All choices are by chance, for the main thread.
class BattleBoardJSON {
 public:
  static constexpr const char* FLAT_BOARD_ID = "0";

  // Hears nothing when all went well, else a message for the player.
  using ResultCallback = std::function<void(const std::string& error)>;

  // Asks the server for its list: one of the two is called with the answer.
  using Request = std::function<void(std::function<void(const JsonNode& answer)> succeeded,
                                     std::function<void(const std::string& message)> failed)>;

  explicit BattleBoardJSON(Request request) : request_(std::move(request)) {}

  // `boardLastModified` is what the static settings announce.
  bool IsRequiredRetrieveJSON(double boardLastModified) const {
    return lastModified_ < boardLastModified || list_.empty();
  }
  void RetrieveJSONIfRequired(double boardLastModified, const ResultCallback& resultCallback);
  void RetrieveJSON(const ResultCallback& resultCallback);
  void ParseJSON(const JsonNode& json, const ResultCallback& resultCallback);

  // In proportion to the boards' weights: of the list, or of a battle area's own boards. Without any, the flat board.
  std::string GetRandomBoardId(std::span<const JsonNode> boards = {}) const;
  std::string GetRandomBoardIdBy(std::span<const std::string> boardIdList) const;  // each as likely as the others
  std::string GetPracticeBoardId(const PracticeBoards& practice, double now) const;

 private:
  void Fail(const ResultCallback& resultCallback, const std::string& message);

  Request request_;
  double lastModified_ = 0;
  std::vector<JsonNode> list_;
};

}  // namespace game
