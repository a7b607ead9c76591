// Where the lists of a view stand, for the view that is built in its place.
#pragma once

#include <vector>

#include "game/base/names.h"

namespace engine {
class DisplayObjectContainer;
}

namespace game {

class ListPlaces {
 public:
  void Note(const DisplayObjectContainer& view);
  // Once. A list that is not at its top has been put there by somebody else, and stays.
  void PutBack(const DisplayObjectContainer& view);

 private:
  std::vector<float> places_;
};

}  // namespace game
