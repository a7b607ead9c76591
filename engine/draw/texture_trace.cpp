/*
 * Keeps a trace in each texture's deviceCopy, with a look number that is new whenever the version
 * moved.
 */
#include "engine/draw/texture_trace.h"

namespace engine {

TextureTrace& TextureTrace::Of(const Texture& texture) {
  static uint64_t last = 0;
  const bool isNew = !texture.deviceCopy;
  if (isNew) texture.deviceCopy = std::make_unique<TextureTrace>();
  auto& trace = static_cast<TextureTrace&>(*texture.deviceCopy);
  if (isNew || trace.version != texture.Version()) trace.look = ++last;
  trace.version = texture.Version();
  return trace;
}

void TellExtended(Texture& texture) {
  // Fetched before Changed, so earlier changes still get a new look and this one does not.
  TextureTrace& trace = TextureTrace::Of(texture);
  texture.Changed();
  trace.version = texture.Version();
}

}  // namespace engine
