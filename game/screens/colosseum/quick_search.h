// The search for a partner that the server makes: two who look for one at the same time meet, and become a pair when
// both agree.
#pragma once

#include <functional>
#include <memory>

#include "game/services/server/api_status.h"

namespace game {

class ColosseumAreaModel;

struct TagQuickSearchContext {
  enum class SearchResult { TAG_SUCCESS, CANCEL, TIMEOUT, REJECTED, ERROR };
  SearchResult Result;
  APIStatus ErrorStatus = APIStatus::SUCCESS;  // of an ERROR
};

// A modal. It is gone when it tells its result.
void PresentTagQuickSearch(std::shared_ptr<const ColosseumAreaModel> colosseum,
                           std::function<void(const TagQuickSearchContext&)> dismissed);

}  // namespace game
