/*
 * Computes sound from lists of Tone, without recordings. A Sound makes the samples of one tone,
 * and a Chorus starts each tone when its time comes and adds up those sounding; it relies on
 * InOrder having sorted them by start. SoundOf makes a short clip whole, through Synthesize and
 * WaveFile, when it is first played and keeps it. MusicOf instead gives each listener a MusicFeed,
 * which computes samples as they are read and can begin again without cutting off what still
 * rings.
 */
#include "game/services/assets/sound_synthesis.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <numbers>

#include "engine/media/audio_feed.h"

namespace game {
namespace {

constexpr int RATE = 22050;
constexpr float TURN = 2 * std::numbers::pi_v<float>;

// The same noise every time.
class Noise {
 public:
  // The upper 24 bits fit a float exactly and are scaled to run from -1 to just below 1. The
  // multiplication is meant to wrap at 32 bits.
  float Next() {
    state_ = state_ * 1664525u + 1013904223u;
    return static_cast<float>(state_ >> 8) / static_cast<float>(1 << 23) - 1;
  }

 private:
  uint32_t state_ = 1;
};

// Each gives the tone's samples one after another.
class Sound {
 public:
  // Pitch and length must be above zero, as both are divided by. turn_ is the phase step for one
  // sample, about 0.125 at 440 Hz; slide_ multiplies it each time so that it reaches endPitch when
  // the tone ends.
  explicit Sound(const Tone& tone)
      : tone_(&tone),
        turn_(TURN * tone.pitch / RATE),
        slide_(std::pow(tone.endPitch / tone.pitch, 1 / (tone.length * RATE))),
        decay_(std::exp(-6.9f / (tone.length * RATE))) {  // to a thousandth
    if (tone.instrument == Instrument::pluck) {
      const float period = std::max(2.0f, RATE / tone.pitch);
      string_.resize(static_cast<size_t>(period + 0.4f));
      // Averaging a sample with its successor shortens the loop by half a sample, and the allpass
      // makes up for the rest. At 440 Hz the period is 50.11 samples: the string holds 50, the
      // allpass delays by 0.61, and 50 - 0.5 + 0.61 is 50.11 again. The 0.4 above keeps this delay
      // between 0.1 and 1.1.
      const float delay = period + 0.5f - static_cast<float>(string_.size());  // what whole samples leave
      allpass_ = (1 - delay) / (1 + delay);
      float mean = 0;
      // A constant offset would fade more slowly than any vibration of the string, so the noise is
      // centred on zero.
      for (float& sample : string_) mean += sample = noise_.Next();
      mean /= static_cast<float>(string_.size());
      for (float& sample : string_) sample -= mean;
    }
  }

  bool IsOver() const { return static_cast<float>(position_) >= tone_->length * RATE; }
  float Next() { return tone_->loudness * At(static_cast<float>(position_++) / RATE); }

 private:
  // Must be called once for each sample, in order: phase, fade and string move on with every call
  // and are not derived from the time.
  float At(float time) {
    const float left = tone_->length - time;
    const float fadeIn = std::min(1.0f, time / 0.002f), fadeOut = std::min(1.0f, left / 0.02f);  // against cracks
    phase_ += turn_;
    turn_ *= slide_;
    fade_ *= decay_;
    switch (tone_->instrument) {
      case Instrument::bell: {
        // The higher partials die sooner. Halfway through, fade_ is about 0.03, so the second
        // partial is already down to a thousandth.
        const float twice = fade_ * fade_;
        return fadeIn * fadeOut *
               (0.6f * std::sin(phase_) * fade_ + 0.25f * std::sin(2.76f * phase_) * twice +
                0.1f * std::sin(5.4f * phase_) * twice * twice);
      }
      case Instrument::pluck: {
        const size_t next = (place_ + 1) % string_.size();
        const float sample = string_[place_];
        // A little less than a half, so that even the lowest vibration loses 0.2 percent a turn;
        // the averaging itself takes more from the high ones.
        const float damped = 0.499f * (sample + string_[next]);
        string_[place_] = allpassOut_ = allpass_ * (damped - allpassOut_) + allpassIn_;
        allpassIn_ = damped;
        place_ = next;
        return fadeIn * fadeOut * sample;
      }
      case Instrument::flute: {
        // Five times a second the pitch sways by 0.4 percent to either side.
        phase_ += turn_ * 0.004f * std::sin(TURN * 5 * time);
        const float swell = std::min({1.0f, time / 0.07f, left / 0.12f});
        return swell * (0.6f * std::sin(phase_) + 0.12f * std::sin(2 * phase_) + 0.05f * std::sin(3 * phase_) +
                        0.01f * noise_.Next());
      }
      case Instrument::wood: {  // the pitch falls as the blow spreads
        // The blow starts at 1.8 times the pitch, and the excess is down to about a third after 7
        // milliseconds. There is no fade-in here, which would soften the blow.
        phase_ += turn_ * 0.8f * std::exp(-time * 150);
        return fadeOut * (0.8f * std::sin(phase_) * fade_ + 0.25f * noise_.Next() * std::exp(-time * 400));
      }
      case Instrument::wind: {  // what a resonator leaves of noise
        low_ += turn_ * band_;
        // Has to read low_ after its step. With the old value the resonator would gain energy and
        // could run away at high pitches.
        band_ += turn_ * (noise_.Next() - low_ - 0.25f * band_);
        return 0.5f * band_ * std::sin(std::numbers::pi_v<float> * time / tone_->length);
      }
    }
    return 0;
  }

  // A pointer and not a reference, because std::erase_if in Chorus assigns one Sound to another.
  // The tone must stay in place as long as the sound lives.
  const Tone* tone_;
  int position_ = 0;
  Noise noise_;
  float phase_ = 0, turn_, slide_;  // per sample
  float fade_ = 1, decay_;
  std::vector<float> string_;
  size_t place_ = 0;
  float allpass_ = 0, allpassIn_ = 0, allpassOut_ = 0;  // delays the string by less than a sample
  float low_ = 0, band_ = 0;
};

// Tones in the order in which they start, all together.
class Chorus {
 public:
  explicit Chorus(const std::vector<Tone>& tones) : tones_(tones) {}

  float Next() {
    // Stops at the first tone that is still to come, so an early tone behind a later one would be
    // late. A start of 0.5 seconds falls on sample 11025.
    for (; next_ < tones_.size() && tones_[next_].start * RATE <= static_cast<float>(position_); ++next_) {
      sounds_.emplace_back(tones_[next_]);
    }
    ++position_;
    float sample = 0;
    bool isAnyOver = false;
    for (Sound& sound : sounds_) {
      sample += sound.Next();
      isAnyOver = isAnyOver || sound.IsOver();
    }
    if (isAnyOver) std::erase_if(sounds_, [](const Sound& sound) { return sound.IsOver(); });
    return sample;
  }

  void BeginAgain() { position_ = next_ = 0; }  // what still sounds goes on

 private:
  const std::vector<Tone>& tones_;
  std::vector<Sound> sounds_;
  size_t next_ = 0, position_ = 0;
};

class MusicFeed final : public AudioFeed {
 public:
  explicit MusicFeed(std::shared_ptr<const std::vector<Tone>> tones) : tones_(std::move(tones)), chorus_(*tones_) {}

  size_t Read(float* stereo, size_t frames) override {
    for (size_t i = 0; i < frames; ++i) {
      const float sample = HEADROOM * chorus_.Next();
      // The divisor can grow but never falls, which keeps the output within -1 and 1 without the
      // volume pumping up and down. After a peak of 1.25, a sample of 0.5 comes out as 0.4 from
      // then on.
      loudest_ = std::max(loudest_, std::abs(sample));
      stereo[2 * i] = stereo[2 * i + 1] = sample / loudest_;
    }
    return frames;
  }
  void Rewind() override { chorus_.BeginAgain(); }

 private:
  static constexpr float HEADROOM = 0.7f;  // for as many tones as our tunes have at once

  // Declared before chorus_, which is built from it and keeps a reference to the list.
  std::shared_ptr<const std::vector<Tone>> tones_;
  Chorus chorus_;
  float loudest_ = 1;  // until now; only too many tones are louder
};

std::string WaveFile(const std::vector<float>& samples) {
  const auto size = static_cast<uint32_t>(samples.size() * 2);
  std::string file;
  file.reserve(44 + size);
  const auto number = [&](uint32_t value, int bytes) {
    for (int i = 0; i < bytes; ++i) file += static_cast<char>(value >> (8 * i));
  };
  file += "RIFF";
  number(36 + size, 4);
  file += "WAVEfmt ";
  number(16, 4), number(1, 2), number(1, 2), number(RATE, 4), number(RATE * 2, 4), number(2, 2), number(16, 2);
  file += "data";
  number(size, 4);
  // Samples must already lie within -1 and 1, as Synthesize sees to; 32000 then stays inside 16
  // bits. Negative values go through uint16_t, so -1 is written as the bytes 00 83.
  for (float sample : samples) number(static_cast<uint16_t>(static_cast<int16_t>(std::lround(sample * 32000))), 2);
  return file;
}

// Until a string has faded to a thousandth: each turn takes a little from it, and more from a high one.
float LongestRing(float pitch) {
  // The cosine is what averaging two neighbours leaves of a wave at this pitch. The cap at 0.4
  // keeps it above zero, so the logarithm stays finite. A string at 440 Hz rings for about 4
  // seconds.
  const float left = 0.998f * std::cos(std::numbers::pi_v<float> * std::min(pitch / RATE, 0.4f));
  return -6.9f / (pitch * std::log(left));
}

std::vector<Tone> InOrder(std::vector<Tone> tones) {
  for (Tone& tone : tones)
    if (tone.instrument == Instrument::pluck) tone.length = std::min(tone.length, LongestRing(tone.pitch));
  std::ranges::stable_sort(tones, {}, &Tone::start);
  return tones;
}

size_t LengthOf(float seconds) {
  // At least one sample, so that a list without tones still gives a clip.
  return static_cast<size_t>(std::max(1.0f, std::round(seconds * RATE)));
}

float EndOf(const std::vector<Tone>& tones) {
  float end = 0;
  // The tone that starts last need not end last: one from 0 to 3 seconds outlasts one from 1 to 2.
  for (const Tone& tone : tones) end = std::max(end, tone.start + tone.length);
  return end;
}

}  // namespace

std::string Synthesize(const std::vector<Tone>& tones) {
  const std::vector<Tone> inOrder = InOrder(tones);
  Chorus chorus(inOrder);
  std::vector<float> samples(LengthOf(EndOf(inOrder)));
  // The peak is known only after the first pass, so the scaling takes a second one. Starting at 1
  // leaves quieter sounds as they are.
  float loudest = 1;
  for (float& sample : samples) sample = chorus.Next(), loudest = std::max(loudest, std::abs(sample));
  for (float& sample : samples) sample /= loudest;
  return WaveFile(samples);
}

std::shared_ptr<AudioClip> SoundOf(std::vector<Tone> tones, std::string name) {
  tones = InOrder(std::move(tones));
  // Taken before the list is moved into the feed below. Synthesize sorts and shortens once more,
  // which changes nothing, so the clip made later has this same length.
  const size_t length = LengthOf(EndOf(tones));
  const auto newFeed = [tones = std::move(tones), made = std::shared_ptr<AudioClip>()]() mutable {
    if (!made) {
      made = std::make_shared<AudioClip>(Synthesize(tones), "");
      made->LoadAudioData();
    }
    return made->NewFeed();
  };
  return std::make_shared<AudioClip>(newFeed, length, RATE, std::move(name));
}

std::shared_ptr<AudioClip> MusicOf(std::vector<Tone> tones, float length, std::string name) {
  // The feeds share one list, but each has its own Chorus and so its own place in the music.
  const auto newFeed = [tones = std::make_shared<const std::vector<Tone>>(InOrder(std::move(tones)))] {
    return std::make_unique<MusicFeed>(tones);
  };
  return std::make_shared<AudioClip>(newFeed, LengthOf(length), RATE, std::move(name));
}

float PitchOf(std::string_view note) {
  // The position of a letter is its semitone above C, and the blanks stand for the sharps between.
  // "A4" gives 9 + 48 = 57 and so 440 Hz; "Cb4" gives 47, the same as "B3". Anything but a letter,
  // one optional sign and a single digit gives 0.
  constexpr std::string_view LETTERS = "C D EF G A B";
  const size_t step = note.empty() || note[0] == ' ' ? std::string_view::npos : LETTERS.find(note[0]);
  if (step == std::string_view::npos) return 0;
  auto key = static_cast<int>(step);
  note.remove_prefix(1);
  if (note.starts_with('#'))
    ++key, note.remove_prefix(1);
  else if (note.starts_with('b'))
    --key, note.remove_prefix(1);
  if (note.size() != 1 || note[0] < '0' || note[0] > '9') return 0;
  key += 12 * (note[0] - '0');
  return 440 * std::pow(2.0f, static_cast<float>(key - 57) / 12);
}

}  // namespace game
