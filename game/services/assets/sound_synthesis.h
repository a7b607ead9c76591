// Sounds made of tones, for content that has no recordings.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/enum_names.h"
#include "engine/media/audio_clip.h"
#include "game/base/names.h"

namespace game {

// A bell; a plucked string; a flute; a tap on wood, or a drum when it is low; a breath of wind.
NAMED_ENUM(Instrument, bell, pluck, flute, wood, wind);

struct Tone {
  Instrument instrument = Instrument::bell;
  float pitch = 440, endPitch = 440;  // in hertz
  float start = 0, length = 0.2f;     // in seconds; bells and strings fade away in that time
  float loudness = 1;
};

std::string Synthesize(const std::vector<Tone>& tones);  // a WAV file

// The same, made when it is first heard.
std::shared_ptr<AudioClip> SoundOf(std::vector<Tone> tones, std::string name);

// Music of that length, made while it plays. When it begins again, what still sounds goes on.
std::shared_ptr<AudioClip> MusicOf(std::vector<Tone> tones, float length, std::string name);

// "A4" is 440, "C#5" and "Bb3" are notes too; 0 for anything else.
float PitchOf(std::string_view note);

}  // namespace game
