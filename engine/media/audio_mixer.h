// The loudness of groups of sounds.
#pragma once

#include <atomic>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "engine/base/json.h"

namespace engine {

struct AudioMixerGroup {
  std::string name;
  std::shared_ptr<const std::atomic<float>> gain;  // a factor; groups with the same parameter share it
};

class AudioMixer {
 public:
  // {"groups":{"BGM_STEREO":"bgm", "BGM_MONO":"bgm"}} names for each group the parameter that sets its loudness.
  explicit AudioMixer(const JsonNode& description);

  // In decibels, from -80, which is silence; 0 at the beginning. False when there is no such parameter.
  bool SetFloat(std::string_view parameter, float decibels);
  std::optional<float> GetFloat(std::string_view parameter) const;
  std::shared_ptr<const AudioMixerGroup> FindGroup(std::string_view name) const;  // null when there is none

 private:
  struct Parameter {
    float decibels = 0;
    std::shared_ptr<std::atomic<float>> gain = std::make_shared<std::atomic<float>>(1.0f);
  };
  std::map<std::string, Parameter, std::less<>> parameters_;
  std::map<std::string, std::shared_ptr<const AudioMixerGroup>, std::less<>> groups_;
};

}  // namespace engine
