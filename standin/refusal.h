// How a request is refused.
#pragma once

#include "game/services/server/api_status.h"
#include "standin/names.h"

namespace standin {

// Ends a request with that status. Nothing of what it has changed so far is kept.
struct Refusal {
  APIStatus status;
  const char* message = nullptr;  // for the player, where the status alone says too little
};

}  // namespace standin
