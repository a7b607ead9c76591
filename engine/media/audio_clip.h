// Sounds: Ogg Vorbis and WAV.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <stdexcept>
#include <string>

namespace engine {

// A sound that cannot be read; the text says why.
struct AudioError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

class AudioFeed;

// Its length is known from the start, its samples are only there between LoadAudioData and UnloadAudioData. Long sounds
// stay compressed even then, and are decoded while they play.
class AudioClip {
 public:
  using NewFeedFunction = std::function<std::unique_ptr<AudioFeed>()>;

  AudioClip(std::string file, std::string name);                                             // the file's bytes
  AudioClip(NewFeedFunction newFeed, int64_t frameCount, int sampleRate, std::string name);  // made while it plays
  ~AudioClip();

  const std::string& Name() const { return name_; }
  float Length() const { return static_cast<float>(frameCount_) / static_cast<float>(sampleRate_); }  // in seconds
  int64_t FrameCount() const { return frameCount_; }
  int SampleRate() const { return sampleRate_; }
  int ChannelCount() const { return channelCount_; }

  void LoadAudioData();
  void UnloadAudioData() { samples_ = nullptr; }
  bool IsLoaded() const { return samples_ != nullptr; }

  std::unique_ptr<AudioFeed> NewFeed() const;  // of a loaded clip: reads it from the beginning, on any thread

 private:
  std::string name_;
  std::shared_ptr<const std::string> file_;  // none: `newFeed_` makes the sound
  NewFeedFunction newFeed_;
  bool isVorbis_ = false;
  int64_t frameCount_ = 0;
  int sampleRate_ = 0, channelCount_ = 1;
  struct Samples;
  std::shared_ptr<const Samples> samples_;
};

}  // namespace engine
