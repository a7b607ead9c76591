// Where all playing sounds come together. One exists at a time; without one, sounds end as soon as they start.
//
//   AudioOutput output;
//   isWindow ? output.FollowDevice() : output.FollowFrames();
//
// Sounds take their time whether somebody hears them or not.
#pragma once

#include <memory>
#include <span>

namespace engine {

class AudioClip;
struct AudioMixerGroup;

// One sound on its way out. All its calls may come from any thread.
class AudioVoice {
 public:
  virtual ~AudioVoice() = default;
  virtual void SetVolume(float volume) = 0;
  virtual void SetLoop(bool loop) = 0;
  virtual void Stop() = 0;
  virtual bool IsPlaying() const = 0;
};

class AudioOutput {
 public:
  static constexpr int SAMPLE_RATE = 44100;

  AudioOutput();
  ~AudioOutput();
  AudioOutput(const AudioOutput&) = delete;

  void FollowDevice();   // the loudspeakers, if there are some
  void LookForDevice();  // when there were none: some may have come
  void FollowFrames();   // nothing is heard
  bool HasDevice() const { return device_ != 0; }

  // The next samples, left and right in turn. The device asks for them by itself; tests do it by hand.
  void Mix(std::span<float> stereo);

  std::shared_ptr<AudioVoice> Play(const AudioClip& clip, std::shared_ptr<const AudioMixerGroup> group, float volume,
                                   bool loop);

  struct Mixing;

 private:
  void OpenDevice();
  void CloseDevice();
  void WatchDevice();

  std::shared_ptr<Mixing> mixing_;
  unsigned device_ = 0;
  float silence_ = 0;  // seconds since the device asked for samples
  std::shared_ptr<void> frames_;
};

AudioOutput* GameAudio();  // null when there is none

}  // namespace engine
