/*
 * Looks bindings up by type, going on to the parent where this container has none, and makes or
 * reuses the instance behind a binding.
 */
#include "engine/run/container.h"

#include <stdexcept>
#include <string>

namespace engine {

const Container::Binding* Container::Find(TypeKey key) const {
  auto found = bindings_.find(key);
  if (found != bindings_.end()) return &found->second;
  return parent_ ? parent_->Find(key) : nullptr;
}

std::shared_ptr<void> Container::Make(TypeKey key, const char* request) {
  auto found = bindings_.find(key);
  if (found == bindings_.end()) {
    // The parent passes itself to the factory, which therefore does not see what is bound here.
    if (parent_) return parent_->Make(key, request);
    throw std::logic_error("nothing is bound for " + std::string(request));
  }
  Binding binding = found->second;  // its factory may bind more
  Source& source = *binding.source;
  if (source.instance) return binding.cast(source.instance);
  if (source.isBeingMade) throw std::logic_error("needs itself to be made: " + std::string(request));
  source.isBeingMade = true;
  // Clears the flag on a throw too, so that a later request can try again.
  struct Reset {
    bool& flag;
    ~Reset() { flag = false; }
  } reset{source.isBeingMade};
  std::shared_ptr<void> made = source.make(*this);
  if (source.isSingle) source.instance = made;
  return made ? binding.cast(made) : nullptr;
}

}  // namespace engine
