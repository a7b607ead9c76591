/*
 * Keeps the server's list of weighted boards and draws board ids from it. A retrieval runs from
 * the date check through the request to ParseJSON, which replaces the list and reports through the
 * callback. The drawing methods read whatever list is there and fall back on the flat board when
 * it is empty.
 */
#include "game/definitions/battles/versus_boards.h"

#include <algorithm>

#include "game/base/numbers/chance.h"
#include "game/base/time/date_time_utils.h"
#include "game/definitions/app/app_model.h"
#include "game/definitions/cards/card_json.h"

namespace game {

bool PracticeBoards::BoardUsable(double now) const {
  return DateTimeUtils::IsDuration(now, BoardFromTime, BoardToTime);
}

void BattleBoardJSON::RetrieveJSONIfRequired(double boardLastModified, const ResultCallback& resultCallback) {
  if (IsRequiredRetrieveJSON(boardLastModified))
    RetrieveJSON(resultCallback);
  else
    resultCallback("");
}

void BattleBoardJSON::RetrieveJSON(const ResultCallback& resultCallback) {
  // The answer may come later, so the callback is captured by copy, and this object must outlive
  // the request. A failed request leaves the present list in use.
  request_([this, resultCallback](const JsonNode& answer) { ParseJSON(answer, resultCallback); },
           [resultCallback](const std::string& message) { resultCallback("盤面データを取得できません。" + message); });
}

void BattleBoardJSON::ParseJSON(const JsonNode& json, const ResultCallback& resultCallback) {
  try {
    const std::span<const JsonNode> boards = json["board"].Items();
    lastModified_ = AppModel::ParseJSONValue(json, "board_last_modified", 0.0);
    list_.assign(boards.begin(), boards.end());
  } catch (const std::exception& error) {
    return Fail(resultCallback, std::string("盤面データのパースに失敗しました。設定が不正です。\n\n") + error.what());
  }
  if (list_.empty()) return Fail(resultCallback, "盤面データのパースに失敗しました。PvP用の盤面データが存在しません。");
  resultCallback("");
}

// With the list empty and the date at 0, the next RetrieveJSONIfRequired asks the server again.
void BattleBoardJSON::Fail(const ResultCallback& resultCallback, const std::string& message) {
  list_.clear();
  lastModified_ = 0;
  resultCallback(message);
}

std::string BattleBoardJSON::GetRandomBoardId(std::span<const JsonNode> boards) const {
  if (boards.empty()) boards = list_;
  if (boards.empty()) return FLAT_BOARD_ID;
  std::vector<int> weights;
  for (const JsonNode& board : boards)
    weights.push_back(std::max(CardInteger(board["w"]), CardInteger(board["weight"])));
  // A negative index from the draw is raised to 0, the first board.
  return CardText(boards[std::max(0, MathUtils::GetRandomIndex(weights))]["id"]);
}

std::string BattleBoardJSON::GetRandomBoardIdBy(std::span<const std::string> boardIdList) const {
  if (boardIdList.empty()) return GetRandomBoardId();
  return boardIdList[MathUtils::RandomNumber(0, static_cast<int>(boardIdList.size()) - 1)];
}

std::string BattleBoardJSON::GetPracticeBoardId(const PracticeBoards& practice, double now) const {
  // An open practice period without any ids still draws from the server's list.
  return practice.BoardUsable(now) ? GetRandomBoardIdBy(practice.BoardIds) : GetRandomBoardId();
}

}  // namespace game
