// Questions to the advice services: one enciphered POST, with no envelope, no session and no second try.
#pragma once

#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "engine/run/task.h"
#include "game/services/server/api_error.h"
#include "game/services/server/server_settings.h"

namespace game {

struct AIRequest {
  AIServiceSettings Service;
  std::string Path;
  JsonNode Question;
  std::vector<std::pair<std::string, std::string>> Headers = {{"Content-Type", "application/x-www-form-urlencoded"}};
  double TimeoutSeconds = 15;
};

struct AIAnswer {
  JsonNode ResponseJSON = {};  // this or the error
  std::optional<APIError> Error = {};
  bool IsTimeout = false;
};

Task<AIAnswer> SendAIRequest(AIRequest request);  // never fails

// What the moves of a battle are worth. `kifu` is the game record so far.
AIRequest InferenceAIAPI(std::string_view composedId, std::string_view kifuMode, std::string_view kifu,
                         std::string_view masterData);

}  // namespace game
