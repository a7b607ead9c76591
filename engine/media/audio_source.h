// The component that plays a sound.
#pragma once

#include "engine/media/audio_clip.h"
#include "engine/media/audio_output.h"
#include "engine/run/component.h"

namespace engine {

class AudioSource : public Component {
 public:
  bool playOnStart = false;

  const std::shared_ptr<AudioClip>& Clip() const { return clip_; }
  void SetClip(std::shared_ptr<AudioClip> clip);  // another one ends what plays
  const std::shared_ptr<const AudioMixerGroup>& Group() const { return group_; }
  void SetGroup(std::shared_ptr<const AudioMixerGroup> group) { group_ = std::move(group); }  // from the next play on
  float Volume() const { return volume_; }
  void SetVolume(float volume);  // 0 to 1
  bool Loop() const { return loop_; }
  void SetLoop(bool loop);

  void Play();  // from the beginning; loads the clip's data. Nothing while the source is inactive or disabled.
  void Stop();
  bool IsPlaying() const { return voice_ && voice_->IsPlaying(); }

  void CopyFrom(const AudioSource& original, const Copies&);

 private:
  void OnEnable() override;
  void OnDisable() override { Stop(); }

  std::shared_ptr<AudioClip> clip_;
  std::shared_ptr<const AudioMixerGroup> group_;
  float volume_ = 1;
  bool loop_ = false;
  std::shared_ptr<AudioVoice> voice_;
};

// Makes AudioClip ("sound") and AudioMixer ("data") known to the bundles.
void RegisterAudioAssets();

}  // namespace engine
