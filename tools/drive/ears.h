// What a player hears. He notices a screen that has no music.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/run/object.h"

namespace engine {
class AudioSource;
}

namespace drive {

class Ears {
 public:
  bool isTold = false;  // prints each sound that begins

  void Listen();                            // after each frame
  int TakeCount(const std::string& sound);  // how often it has begun since he was last asked

 private:
  std::vector<engine::Handle<engine::AudioSource>> heard_;
  std::map<std::string, int> counts_;
  int silentFrames_ = 0;
};

}  // namespace drive
