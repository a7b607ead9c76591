/*
 * Keeps a loudness in decibels for each parameter and passes it on as a plain factor. SetFloat
 * writes the factor into an atomic to which the groups point, so sounds that already hold a group
 * follow without a lock.
 */
#include "engine/media/audio_mixer.h"

#include <algorithm>
#include <cmath>

namespace engine {
namespace {

constexpr float SILENCE = -80, LOUDEST = 20;

}  // namespace

AudioMixer::AudioMixer(const JsonNode& description) {
  for (const JsonMember& member : description["groups"].Members()) {
    const Parameter& parameter = parameters_[std::string(member.value.Value())];
    const std::string name(member.Key());
    groups_[name] = std::make_shared<AudioMixerGroup>(AudioMixerGroup{name, parameter.gain});
  }
}

bool AudioMixer::SetFloat(std::string_view name, float decibels) {
  const auto found = parameters_.find(name);
  if (found == parameters_.end()) return false;
  Parameter& parameter = found->second;
  // Clamping comes first: -100 becomes -80 and then the factor 0, not 0.0001. Otherwise 20
  // decibels are a factor of ten, so -20 gives 0.1.
  parameter.decibels = std::clamp(decibels, SILENCE, LOUDEST);
  *parameter.gain = parameter.decibels <= SILENCE ? 0 : std::pow(10.0f, parameter.decibels / 20);
  return true;
}

std::optional<float> AudioMixer::GetFloat(std::string_view name) const {
  const auto found = parameters_.find(name);
  return found == parameters_.end() ? std::nullopt : std::optional(found->second.decibels);
}

std::shared_ptr<const AudioMixerGroup> AudioMixer::FindGroup(std::string_view name) const {
  const auto found = groups_.find(name);
  return found == groups_.end() ? nullptr : found->second;
}

}  // namespace engine
