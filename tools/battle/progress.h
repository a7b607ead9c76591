// What a player owns and how well he plays, as he goes on (content/world/progress.txt).
#pragma once

#include <string>
#include <vector>

#include "standin/catalog.h"

namespace game {

// A line of progress.txt.
struct OwnedByThen {
  std::string name;
  int level = 1, mind = 0;
  std::vector<std::string> stages, cards;
};

std::vector<OwnedByThen> ReadProgress(const standin::Catalog& catalog);

}  // namespace game
