// The listeners of the small views that take taps. Unlike those of a display object, one may be added twice, and all
// who listened when an event began hear it, whoever is removed meanwhile.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "game/base/names.h"

namespace game {

class TapEventDispatcher {
 public:
  using Listener = std::shared_ptr<std::function<void(const std::string& type)>>;

  bool hasEventListener(const std::string& type) const;
  bool addEventListener(const std::string& type, Listener listener);
  bool removeEventListener(const std::string& type, const Listener& listener);
  int removeAllEventListeners(const std::string& type);  // how many there were
  bool dispatchEvent(const std::string& type);           // whether anyone listened

 private:
  std::map<std::string, std::vector<Listener>> listeners_;
};

}  // namespace game
