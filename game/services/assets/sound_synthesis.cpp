#include "game/services/assets/sound_synthesis.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <numbers>

namespace game {
namespace {

constexpr int RATE = 22050;
constexpr float TURN = 2 * std::numbers::pi_v<float>;

// The same noise every time.
class Noise {
 public:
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
  explicit Sound(const Tone& tone)
      : tone_(tone),
        turn_(TURN * tone.pitch / RATE),
        slide_(std::pow(tone.endPitch / tone.pitch, 1 / (tone.length * RATE))),
        decay_(std::exp(-6.9f / (tone.length * RATE))) {  // to a thousandth
    if (tone.instrument == Instrument::pluck) {
      string_.resize(static_cast<size_t>(std::max(2.0f, RATE / tone.pitch)));
      for (float& sample : string_) sample = noise_.Next();
    }
  }

  float At(float time) {
    const float left = tone_.length - time;
    const float fadeIn = std::min(1.0f, time / 0.002f), fadeOut = std::min(1.0f, left / 0.02f);  // against cracks
    phase_ += turn_;
    turn_ *= slide_;
    fade_ *= decay_;
    switch (tone_.instrument) {
      case Instrument::bell: {
        const float twice = fade_ * fade_;
        return fadeIn * fadeOut *
               (0.6f * std::sin(phase_) * fade_ + 0.25f * std::sin(2.76f * phase_) * twice +
                0.1f * std::sin(5.4f * phase_) * twice * twice);
      }
      case Instrument::pluck: {
        const size_t next = (place_ + 1) % string_.size();
        const float sample = string_[place_];
        string_[place_] = 0.499f * (sample + string_[next]);
        place_ = next;
        return fadeIn * fadeOut * sample;
      }
      case Instrument::flute: {
        phase_ += turn_ * 0.004f * std::sin(TURN * 5 * time);
        const float swell = std::min({1.0f, time / 0.07f, left / 0.12f});
        return swell * (0.6f * std::sin(phase_) + 0.12f * std::sin(2 * phase_) + 0.05f * std::sin(3 * phase_) +
                        0.01f * noise_.Next());
      }
      case Instrument::wood: {  // the pitch falls as the blow spreads
        phase_ += turn_ * 0.8f * std::exp(-time * 150);
        return fadeOut * (0.8f * std::sin(phase_) * fade_ + 0.25f * noise_.Next() * std::exp(-time * 400));
      }
      case Instrument::wind: {  // what a resonator leaves of noise
        low_ += turn_ * band_;
        band_ += turn_ * (noise_.Next() - low_ - 0.25f * band_);
        return 0.5f * band_ * std::sin(std::numbers::pi_v<float> * time / tone_.length);
      }
    }
    return 0;
  }

 private:
  const Tone& tone_;
  Noise noise_;
  float phase_ = 0, turn_, slide_;  // per sample
  float fade_ = 1, decay_;
  std::vector<float> string_;
  size_t place_ = 0;
  float low_ = 0, band_ = 0;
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
  for (float sample : samples) number(static_cast<uint16_t>(static_cast<int16_t>(std::lround(sample * 32000))), 2);
  return file;
}

}  // namespace

std::string Synthesize(const std::vector<Tone>& tones, float loopLength) {
  float end = loopLength;
  if (end <= 0) {
    for (const Tone& tone : tones) end = std::max(end, tone.start + tone.length);
  }
  std::vector<float> samples(static_cast<size_t>(std::max(1.0f, std::round(end * RATE))));
  for (const Tone& tone : tones) {
    Sound sound(tone);
    const auto start = static_cast<size_t>(tone.start * RATE), length = static_cast<size_t>(tone.length * RATE);
    for (size_t i = 0; i < length; ++i) {
      samples[(start + i) % samples.size()] += tone.loudness * sound.At(static_cast<float>(i) / RATE);
    }
  }
  float loudest = 1;
  for (float sample : samples) loudest = std::max(loudest, std::abs(sample));
  for (float& sample : samples) sample /= loudest;
  return WaveFile(samples);
}

float PitchOf(std::string_view note) {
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
