// One thing for each side of a battle: OrderRegistry(mVisitor.TurnRegion).
#pragma once

#include <stdexcept>

#include "engine/base/describe.h"
#include "game/base/names.h"
#include "game/definitions/battles/sides.h"

namespace game {

template <class T>
class BySide {
 public:
  BySide() = default;
  BySide(T black, T white) : of_{std::move(black), std::move(white)} {}

  // Raises an error for what is no side.
  T& operator()(Region side) { return of_[Index(side)]; }
  const T& operator()(Region side) const { return of_[Index(side)]; }

  void Describe(Members& m) { m("BLACK", of_[0])("WHITE", of_[1]); }

 private:
  static int Index(Region side) {
    if (side != Region::BLACK && side != Region::WHITE) throw std::invalid_argument("Neither BLACK nor WHITE.");
    return side == Region::WHITE;
  }

  T of_[2]{};
};

}  // namespace game
