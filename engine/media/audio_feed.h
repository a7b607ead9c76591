// The samples of one playing sound, one after another.
#pragma once

#include <cstddef>

namespace engine {

class AudioFeed {
 public:
  virtual ~AudioFeed() = default;
  virtual size_t Read(float* stereo, size_t frames) = 0;  // fewer only at the end or where the data are damaged
  virtual void Rewind() = 0;
};

}  // namespace engine
