// The symbols that the views of this folder are made of.
#pragma once

#include <stdexcept>

#include "game/services/assets/linkage_swf.h"

namespace game {

// With all its parts at their first frames.
inline std::shared_ptr<MovieClip> BattleClip(std::string_view symbol,
                                             const LinkageSWF::Entry& artwork = LinkageSWF::BATTLE_COMMON) {
  auto clip = LinkageSWF::CreateMovieClip(artwork, symbol);
  if (!clip) throw std::logic_error("The artwork of " + std::string(symbol) + " is not loaded.");
  clip->StopAll();
  return clip;
}

}  // namespace game
