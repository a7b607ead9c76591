// The service that tells the advanced opponent what its moves are worth.
#pragma once

#include <string>
#include <string_view>

#include "standin/web_server.h"

namespace standin {

WebAnswer AnswerMoveScoring(const std::string& body, std::string_view key);

}  // namespace standin
