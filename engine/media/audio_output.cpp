/*
 * Mixes the playing voices into one stereo stream. Play puts a Voice into the shared Mixing; SDL's
 * callback runs Mix on a thread of its own, where each voice reads its feed through a Resampler
 * and adds itself, scaled by its gain. Where no device asks for samples, Pass lets the voices that
 * do not repeat run out by the time of the frames. Mixing's lock guards the list and the voices in
 * it.
 */
#include "engine/media/audio_output.h"

#include <SDL.h>

#include <algorithm>
#include <atomic>
#include <cmath>
#include <mutex>
#include <vector>

#include "engine/base/log.h"
#include "engine/media/audio_clip.h"
#include "engine/media/audio_feed.h"
#include "engine/media/audio_mixer.h"
#include "engine/run/frame_loop.h"
#include "engine/run/time.h"

namespace engine {
namespace {

constexpr size_t MOST_AT_ONCE = 1024;  // frames
constexpr float FADE_OF_MUSIC = 0.4f;  // seconds

// What is too loud bends instead of breaking.
float Bend(float sample) {
  // Up to 0.8 a sample stays as it is. The excess is squeezed into the remaining 0.2: 1.0 becomes
  // about 0.95, and nothing goes past 1. The curve leaves the knee with slope 1, so there is no
  // kink to hear.
  constexpr float KNEE = 0.8f, REST = 1 - KNEE;
  const float loud = std::abs(sample);
  return loud <= KNEE ? sample : std::copysign(KNEE + REST * std::tanh((loud - KNEE) / REST), sample);
}

AudioOutput* running = nullptr;

// Plays a feed of another rate at the output's, drawing a line from each of its samples to the next.
class Resampler {
 public:
  // Without a feed it takes its time, and is silent.
  Resampler(std::unique_ptr<AudioFeed> feed, int rate, int64_t frames)
      : feed_(std::move(feed)),
        step_(static_cast<double>(rate) / AudioOutput::SAMPLE_RATE),
        left_(frames),
        length_(frames) {}

  // Returns how many frames came before the end.
  size_t Read(float* stereo, size_t frames, bool loop) {
    if (step_ == 1) {
      size_t done = 0;
      while (done < frames && !IsAtEnd(loop)) done += Take(stereo + 2 * done, frames - done);
      return done;
    }
    for (size_t done = 0; done < frames; ++done) {
      // between_ is the place on the line from last_ to next_. A clip at 22050 has step 0.5, so
      // each of its frames serves two of the output; at 88200 the step is 2, and two frames are
      // taken for each one heard.
      while (between_ >= 1) {
        if (IsAtEnd(loop)) return done;
        std::copy_n(next_, 2, last_);
        if (!Take(next_, 1)) return done;
        between_ -= 1;
      }
      for (int side : {0, 1}) {
        stereo[2 * done + side] = last_[side] + (next_[side] - last_[side]) * static_cast<float>(between_);
      }
      between_ += step_;
    }
    return frames;
  }

  // The step times the output's rate is the clip's own rate, so this counts frames of the clip.
  // The count may fall below 0, which IsAtEnd also takes for the end.
  void Skip(float seconds) { left_ -= std::llround(seconds * step_ * AudioOutput::SAMPLE_RATE); }

  // More than a question: a repeating sound is rewound here and its count starts again. One of
  // length 0 ends even so, or Read would never return.
  bool IsAtEnd(bool loop) {
    if (left_ > 0) return false;
    if (!loop || length_ == 0) return true;
    if (feed_) feed_->Rewind();
    left_ = length_;
    return false;
  }

 private:
  size_t Take(float* stereo, size_t frames) {
    // Read asks IsAtEnd before it comes here, so left_ is above 0. A negative one would become a
    // huge number in this comparison.
    const size_t wanted = std::min<size_t>(frames, left_);
    if (!feed_) std::fill_n(stereo, 2 * wanted, 0.0f);
    const size_t got = feed_ ? feed_->Read(stereo, wanted) : wanted;
    // After a short read the rest is asked for again; a read of nothing ends the sound, whatever
    // length it promised.
    left_ = got ? left_ - static_cast<int64_t>(got) : 0;
    if (!got) length_ = 0;  // damaged: it would not come to an end
    return got;
  }

  std::unique_ptr<AudioFeed> feed_;
  double step_, between_ = 2;  // so that the first two samples are taken before the first is heard
  int64_t left_, length_;
  float last_[2] = {}, next_[2] = {};
};

}  // namespace

struct AudioOutput::Mixing {
  struct Voice;
  std::mutex lock;
  std::vector<std::shared_ptr<Voice>> voices;
  // False after FollowFrames: voices made from then on get no feed and only count down their
  // length.
  bool isHeard = true;
  std::atomic<bool> isAsked = false;  // by the device, since the last frame
  float openFor = 0;                  // the device, in seconds of frames

  void Mix(std::span<float> stereo);
  void Pass(float seconds);  // of which nobody hears anything: sounds end, and music waits
};

struct AudioOutput::Mixing::Voice final : AudioVoice {
  Voice(std::shared_ptr<Mixing> owner, const AudioClip& clip, std::shared_ptr<const AudioMixerGroup> itsGroup)
      : mixing(owner),
        source(owner->isHeard ? clip.NewFeed() : nullptr, clip.SampleRate(), clip.FrameCount()),
        group(std::move(itsGroup)) {}

  // Weak, because the mixing owns the voices and a ring would never be freed. When the output is
  // gone, a voice that somebody still holds ignores its calls and says that it does not play.
  std::weak_ptr<Mixing> mixing;
  Resampler source;
  std::shared_ptr<const AudioMixerGroup> group;
  float volume = 1, lastGain = -1;  // below 0: it has not begun
  float stoppedAt = 0;              // that gain
  bool loop = false, isPlaying = true;

  template <class Action>
  void Locked(Action action) const {
    const auto owner = mixing.lock();
    if (!owner) return;
    std::lock_guard guard(owner->lock);
    action();
  }
  void SetVolume(float value) override {
    Locked([&] { volume = value; });
  }
  void SetLoop(bool value) override {
    Locked([&] { loop = value; });
  }
  void Stop() override {
    Locked([&] {
      // A voice stopped before it began still has the gain -1. It does not count as fading, and
      // the next Mix drops it.
      isPlaying = false;
      stoppedAt = lastGain;
    });
  }
  bool IsPlaying() const override {
    bool answer = false;
    Locked([&] { answer = isPlaying; });
    return answer;
  }

  // Music repeats. It takes its time to go, and the next waits for that.
  bool IsMusicFading() const { return loop && !isPlaying && lastGain > 0; }
  bool IsMusicToCome() const { return loop && isPlaying && lastGain < 0; }

  // The gain to reach at the end of these frames. A stopped sound goes to 0 within one block;
  // music loses frames / 17640 of the gain it had when stopped, so with blocks of 1024 it is gone
  // after 18.
  float GainAfter(size_t frames) const {
    if (isPlaying) return volume * (group ? group->gain->load() : 1);
    const float share = loop ? static_cast<float>(frames) / (FADE_OF_MUSIC * SAMPLE_RATE) : 1;
    return std::max(0.0f, lastGain - stoppedAt * share);
  }

  void AddTo(float* stereo, size_t frames) {
    float buffer[2 * MOST_AT_ONCE];
    const size_t got = source.Read(buffer, frames, loop);
    const float gain = GainAfter(frames);
    // The first block starts at its own gain instead of sliding up from -1.
    if (lastGain < 0) lastGain = gain;
    const float change = (gain - lastGain) / static_cast<float>(frames);  // a sudden one would crack
    for (size_t i = 0; i < got; ++i) {
      const float factor = lastGain + change * static_cast<float>(i + 1);
      stereo[2 * i] += buffer[2 * i] * factor;
      stereo[2 * i + 1] += buffer[2 * i + 1] * factor;
    }
    lastGain = gain;
    // Asking for the end here ends a sound whose last frame filled the block exactly, not one
    // block later.
    isPlaying = isPlaying && got == frames && !source.IsAtEnd(loop);
  }
};

void AudioOutput::Mixing::Mix(std::span<float> stereo) {
  std::fill(stereo.begin(), stereo.end(), 0.0f);
  std::lock_guard guard(lock);
  // The buffer in AddTo holds MOST_AT_ONCE frames, so longer requests are cut: 2500 become 1024,
  // 1024 and 452.
  for (size_t start = 0; start < stereo.size() / 2; start += MOST_AT_ONCE) {
    const size_t frames = std::min(MOST_AT_ONCE, stereo.size() / 2 - start);
    // Asked again for each block, so waiting music can begin within the same request in which the
    // old has faded out.
    const bool isFading = std::ranges::any_of(voices, &Voice::IsMusicFading);
    for (const auto& voice : voices)
      if (!isFading || !voice->IsMusicToCome()) voice->AddTo(&stereo[2 * start], frames);
  }
  std::erase_if(voices, [](const auto& voice) { return !voice->isPlaying && !voice->IsMusicFading(); });
  for (float& sample : stereo) sample = Bend(sample);
}

// Music that was stopped is dropped here without fading, since no Mix would lower its gain.
void AudioOutput::Mixing::Pass(float seconds) {
  std::lock_guard guard(lock);
  for (const auto& voice : voices) {
    if (voice->loop) continue;
    voice->source.Skip(seconds);
    voice->isPlaying = voice->isPlaying && !voice->source.IsAtEnd(false);
  }
  std::erase_if(voices, [](const auto& voice) { return !voice->isPlaying; });
}

AudioOutput::AudioOutput() : mixing_(std::make_shared<Mixing>()) {
  if (running) throw std::logic_error("There is an audio output already.");
  running = this;
}

AudioOutput::~AudioOutput() {
  // The callback holds a plain pointer to the mixing, so the device must be closed while that
  // still exists.
  CloseDevice();
  running = nullptr;
}

void AudioOutput::CloseDevice() {
  if (!device_) return;
  SDL_CloseAudioDevice(device_);
  SDL_QuitSubSystem(SDL_INIT_AUDIO);
  device_ = 0;
}

void AudioOutput::OpenDevice() {
  mixing_->openFor = 0;
  if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0) {
    SDL_AudioSpec wanted = {}, given = {};
    wanted.freq = SAMPLE_RATE;
    wanted.format = AUDIO_F32SYS;
    wanted.channels = 2;
    wanted.samples = MOST_AT_ONCE;
    wanted.userdata = mixing_.get();
    wanted.callback = [](void* mixing, Uint8* bytes, int size) {
      static_cast<Mixing*>(mixing)->isAsked = true;
      static_cast<Mixing*>(mixing)->Mix({reinterpret_cast<float*>(bytes), size / sizeof(float)});
    };
    // The 0 allows no changes to the format. SDL converts for the device if it must, and the
    // callback can count on float stereo at SAMPLE_RATE.
    device_ = SDL_OpenAudioDevice(nullptr, 0, &wanted, &given, 0);
    if (device_) return SDL_PauseAudioDevice(device_, 0);
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
  }
  // On the first try from FollowDevice frames_ is still empty, so later tries fail without
  // repeating the warning.
  if (!frames_) LogWarning(std::string("There is no sound: ") + SDL_GetError());
}

void AudioOutput::FollowDevice() {
  OpenDevice();
  frames_ = GameLoop().On(FrameLoop::Stage::ANIMATE, [this] { WatchDevice(); });
}

void AudioOutput::LookForDevice() {
  if (frames_ && mixing_->isHeard && !device_) OpenDevice();
}

void AudioOutput::WatchDevice() {
  constexpr float STALLED = 0.5f, RELIABLE = 1;  // seconds
  const float seconds = GameTime().UnscaledDeltaTime();
  // Reading and clearing are one step, so a request that the audio thread makes in between is not
  // lost.
  silence_ = mixing_->isAsked.exchange(false) ? 0 : silence_ + seconds;
  if (silence_ >= STALLED) mixing_->Pass(seconds);
  mixing_->openFor += seconds;
  if (!device_ || SDL_GetAudioDeviceStatus(device_) != SDL_AUDIO_STOPPED) return;
  CloseDevice();  // somebody has unplugged it
  // A device that stops soon after opening would otherwise be opened again in every frame. It then
  // stays closed until LookForDevice.
  if (mixing_->openFor >= RELIABLE) OpenDevice();
}

void AudioOutput::FollowFrames() {
  mixing_->isHeard = false;
  frames_ = GameLoop().On(FrameLoop::Stage::ANIMATE, [this] { mixing_->Pass(GameTime().UnscaledDeltaTime()); });
}

void AudioOutput::Mix(std::span<float> stereo) {
  mixing_->Mix(stereo);
}

std::shared_ptr<AudioVoice> AudioOutput::Play(const AudioClip& clip, std::shared_ptr<const AudioMixerGroup> group,
                                              float volume, bool loop) {
  auto voice = std::make_shared<Mixing::Voice>(mixing_, clip, std::move(group));
  // This needs no lock, as the mixer does not know the voice before it is in the list.
  voice->volume = volume;
  voice->loop = loop;
  std::lock_guard guard(mixing_->lock);
  mixing_->voices.push_back(voice);
  return voice;
}

AudioOutput* GameAudio() {
  return running;
}

}  // namespace engine
