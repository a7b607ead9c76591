/*
 * Turns the text description of a bank into playable events and runs the operations that load
 * banks from their bundles. The reader gathers the tones of one event at a time and renders them
 * into a clip when the next event or the end of the text is reached. Recordings from the same
 * bundle then fill the events that still have no clip. One operation per bank does the loading,
 * while others for the same bank watch the shared AudioBank for its clips or its error.
 * AudioManager hears of the outcome only from the loading one.
 */
#include "game/services/assets/audio_banks.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <stdexcept>
#include <utility>

#include "engine/base/text.h"
#include "engine/bundles/asset_bundle.h"
#include "engine/draw/description.h"
#include "game/services/assets/audio_manager.h"
#include "game/services/assets/sound_synthesis.h"
#include "game/services/assets/sounds.h"

namespace game {
namespace {

// content/sounds/README.md explains the lines.
class BankReader : DescriptionReader {
 public:
  BankReader(std::string_view source, std::string_view description) : DescriptionReader(source, description) {}

  // Depth decides what a line may be: events at 0, tunes and single tones at 1, notes at 2. The
  // events are moved out at the end, so a reader serves for one call.
  std::vector<AudioSettings> Read() {
    for (const Line& line : lines_) {
      Begin(line);
      const std::string& word = Word("a word");
      // Any line shallower than a note closes the open tune, so its repeats are added before
      // further tones arrive.
      if (line.depth < 2) EndTune();
      if (line.depth == 0 && word == "event") {
        Finish();
        ReadEvent();
      } else if (line.depth == 1 && word == "tune") {
        ReadTune();
      } else if (line.depth == 1) {
        ReadTone(word);
      } else if (line.depth == 2 && tune_) {
        ReadNote(word);
        while (HasWord()) ReadNote(Word(""));
      } else {
        Fail("\"" + word + "\" means nothing here");
      }
      if (HasWord()) Fail("\"" + Word("") + "\" means nothing here");
    }
    // No further event line follows the last event, so its clip is made here.
    Finish();
    return std::move(events_);
  }

 private:
  void ReadEvent() {
    AudioSettings& event = events_.emplace_back();
    event.name = Word("the event's name");
    const std::string& type = Word("BGM, JINGLE, SE or VOICE");
    const auto named = EnumNamed<AudioType>(type);
    if (!named) Fail("\"" + type + "\" is neither BGM, JINGLE, SE nor VOICE");
    event.internalAudioType = *named;
    if (HasWord() && Word("") == "volume") event.startVolume = std::clamp(Number("the volume"), 0.0f, 1.0f);
  }

  // An event without tones keeps an empty clip, which AddRecordings may fill later. Tones and
  // length are reset so that nothing leaks into the next event.
  void Finish() {
    EndTune();
    if (!tones_.empty()) {
      AudioSettings& event = events_.back();
      // Only tunes add to length_, so background music made of single tones alone is rendered as a
      // plain sound.
      const bool isMusic = event.internalAudioType == AudioType::BGM && Jingle::CanLoop(event.name) && length_ > 0;
      event.clip = isMusic ? MusicOf(std::move(tones_), length_, event.name) : SoundOf(std::move(tones_), event.name);
    }
    tones_.clear();
    length_ = 0;
  }

  Instrument InstrumentNamed(const std::string& word) {
    const auto instrument = EnumNamed<Instrument>(word);
    if (!instrument) Fail("\"" + word + "\" is no instrument");
    return *instrument;
  }

  float Pitch(const std::string& word) {
    // A number is taken as the frequency itself, anything else as the name of a note.
    const float pitch = ToNumber(word).value_or(PitchOf(word));
    // The negated range also turns away a value that is not a number, since every comparison with
    // it is false.
    if (!(pitch >= 20 && pitch <= 8000)) Fail("\"" + word + "\" is no pitch such as A4 or 440");
    return pitch;
  }

  float Seconds(const char* what) {
    const float seconds = Number(what);
    if (!(seconds >= 0 && seconds <= 120)) Fail("A sound cannot last that long");
    return seconds;
  }

  void ReadTone(const std::string& instrument) {
    Tone tone{.instrument = InstrumentNamed(instrument)};
    // Both ends of the tone share one pitch unless "to" gives another for the end.
    tone.pitch = tone.endPitch = Pitch(Word("a pitch"));
    // A length of 0 is accepted but raised to a millisecond, so no single tone is empty.
    tone.length = std::max(0.001f, Seconds("the length"));
    while (HasWord()) {
      const std::string& word = Word("");
      if (word == "to")
        tone.endPitch = Pitch(Word("a pitch"));
      else if (word == "at")
        tone.start = Seconds("the start");
      else if (word == "loud")
        tone.loudness = Number("the loudness");
      else
        Fail("\"" + word + "\" means nothing here");
    }
    tones_.push_back(tone);
  }

  // The deeper lines hold its notes.
  void ReadTune() {
    tune_ = {.instrument = InstrumentNamed(Word("an instrument"))};
    // Seconds per beat: 120 beats per minute give 0.5. The clamp keeps a beat between 0.06 and 6
    // seconds and prevents a division by zero.
    beat_ = 60 / std::clamp(Number("the beats per minute"), 10.0f, 1000.0f);
    ring_ = 1;
    times_ = 1;
    raised_ = 1;
    // Remembers where this tune's notes begin, so that EndTune repeats them and not the tones that
    // the event already had.
    begin_ = tones_.size();
    while (HasWord()) {
      const std::string& word = Word("");
      if (word == "loud")
        tune_->loudness = Number("the loudness");
      else if (word == "ring")
        ring_ = std::clamp(Number("the ringing"), 0.1f, 20.0f);
      else if (word == "raised")
        raised_ = std::exp2(Number("the semitones") / 12);
      else if (word == "times")
        times_ = static_cast<int>(std::clamp(Number("how many times"), 1.0f, 100.0f));
      else
        Fail("\"" + word + "\" means nothing here");
    }
  }

  // "A4", "A4:2" of two beats, "E4+G4" together, "-" for silence.
  void ReadNote(const std::string& note) {
    // Without a colon this is the length of the whole note, which then lasts one beat. Text after
    // a colon that is no number becomes 0 and fails the check below.
    const size_t colon = std::min(note.find(':'), note.size());
    const float beats = colon < note.size() ? ToNumber(note.substr(colon + 1)).value_or(0) : 1;
    if (!(beats > 0 && beats <= 64)) Fail("\"" + note + "\" has no proper length");
    // For "A4:2" at 120 beats per minute and a ring of 1, the note sounds for 2 * 0.5 = 1 second,
    // and the next starts 1 second later.
    tune_->length = beats * beat_ * ring_;
    if (note.substr(0, colon) != "-") {
      // All pitches of a chord are stored with the same start, because the start moves only after
      // the loop.
      for (const std::string& pitch : Split(note.substr(0, colon), "+")) {
        tune_->pitch = tune_->endPitch = raised_ * Pitch(pitch);
        tones_.push_back(*tune_);
      }
    }
    // Silence moves the start as well. After the last note, this value is the length of one pass
    // through the tune.
    tune_->start += beats * beat_;
    // The repeats count too: a pass of 100 seconds may be played three times but not four.
    // Checking at each note stops an overlong tune before EndTune copies anything.
    if (tune_->start * static_cast<float>(times_) > 300) Fail("A tune cannot last that long");
  }

  // Adds the repeats by copying the first pass, each copy shifted by whole passes. With three
  // times and a pass of 2 seconds, the copies start at 2 and 4 seconds and the tune lasts 6.
  void EndTune() {
    if (!tune_) return;
    // The end is fixed before copying, since tones_ grows inside the loop and the copies must not
    // be copied again.
    const size_t end = tones_.size();
    for (int time = 1; time < times_; ++time) {
      for (size_t i = begin_; i < end; ++i) {
        Tone note = tones_[i];
        note.start += static_cast<float>(time) * tune_->start;
        tones_.push_back(note);
      }
    }
    // Tunes of one event sound together, so the longest decides the length.
    length_ = std::max(length_, static_cast<float>(times_) * tune_->start);
    tune_.reset();
  }

  std::vector<AudioSettings> events_;
  std::vector<Tone> tones_;   // of the last event
  float length_ = 0;          // of its longest tune
  std::optional<Tone> tune_;  // the next note of the tune at hand
  float beat_ = 0, ring_ = 1;
  int times_ = 1;
  float raised_ = 1;  // by which its pitches are multiplied
  size_t begin_ = 0;  // of its notes
};

}  // namespace

std::string GetBankName(std::string_view key, AudioDynamicBankType bank) {
  return bank == AudioDynamicBankType::NONE ? std::string(key) : std::string(key) + "_" + std::string(EnumName(bank));
}

std::string MixerGroupOf(AudioType type, AudioChannelType channels) {
  return std::string(EnumName(type)) + "_" + std::string(EnumName(channels));
}

std::string AudioSettings::TargetGroup() const {
  // An event without a clip is treated as mono.
  const bool isStereo = clip && clip->ChannelCount() > 1;
  return MixerGroupOf(internalAudioType, isStereo ? AudioChannelType::STEREO : AudioChannelType::MONO);
}

AudioClipBundler::AudioClipBundler(std::vector<AudioSettings> clipinfos) : clipinfos_(std::move(clipinfos)) {
  for (size_t i = 0; i < clipinfos_.size(); ++i) {
    // The map holds positions in clipinfos_, whose order and size never change after this.
    if (!map_.emplace(clipinfos_[i].name, i).second) {
      throw std::invalid_argument("The bank has two events named " + clipinfos_[i].name + ".");
    }
  }
}

void AudioClipBundler::AddRecordings(const std::vector<std::shared_ptr<AudioClip>>& recordings) {
  for (const auto& recording : recordings) {
    const auto event = map_.find(recording->Name());
    // Recordings that match no event are ignored, and of two with one name the first is kept.
    if (event != map_.end() && !clipinfos_[event->second].clip) clipinfos_[event->second].clip = recording;
  }
}

const AudioSettings* AudioClipBundler::Find(std::string_view eventName) const {
  const auto found = map_.find(eventName);
  // The pointer leads into this bundler and is valid only as long as the bundler lives.
  return found != map_.end() && clipinfos_[found->second].clip ? &clipinfos_[found->second] : nullptr;
}

const AudioSettings& AudioClipBundler::GetClipInfo(int index) const {
  static const AudioSettings none;
  return index >= 0 && index < GetClipCount() ? clipinfos_[static_cast<size_t>(index)] : none;
}

void RegisterAudioBankAssets() {
  const auto make = [](AssetSource& source) {
    return std::make_shared<AudioClipBundler>(BankReader(source.bundle->Name(), source.bytes).Read());
  };
  RegisterAssetType<AudioClipBundler>({.kinds = {"text"}, .make = make, .anyThread = true});
}

AudioLoadBankOperation::AudioLoadBankOperation(std::shared_ptr<AudioBank> bank, bool loads)
    : bank_(std::move(bank)), loads_(loads) {
  // A bank that no bundle holds has an empty bundle name and fails here without any request.
  if (IsInvalidBankName()) {
    SetError("Invalid BankName: " + bank_->name);
  } else if (loads_) {
    // The reference is kept in the bank rather than in this operation, so it outlasts the loading.
    bank_->bundle = AssetBundleManager::Hold(bank_->assetBundleName);
    load_ = AssetBundleManager::LoadAssetAsync<AudioClipBundler>(bank_->assetBundleName, "bank", LoadAssetType::Asset,
                                                                 true);
    recordings_ =
        AssetBundleManager::LoadAssetAsync<AudioClip>(bank_->assetBundleName, {}, LoadAssetType::AllAssets, true);
  }
}

void AudioLoadBankOperation::OnUpdate() {
  // A waiting operation has no requests of its own. It learns of a failure through the shared
  // error, and of success through IsDone, which looks at the shared clips.
  if (!loads_ && !bank_->error.empty()) SetError(bank_->error);
  if (!load_ || HasError() || load_->keepWaiting() || recordings_->keepWaiting()) return;
  for (const auto& load : {load_, recordings_}) {
    if (load->HasError()) return SetError("BankAssetRequest Error: " + load->error(), load->errorType());
  }
  bank_->clips = load_->GetAsset<AudioClipBundler>();
  if (bank_->clips) {
    bank_->clips->AddRecordings(recordings_->GetAssets<AudioClip>());
  } else {
    SetError("Failed to initialize bank.\nexception: " + bank_->assetBundleName + " holds no bank.");
  }
}

// Drops the requests, and lets the loading operation alone settle the bank. The error and the
// clips must be final before the manager is told, because it decides by the clips whether the bank
// is kept.
void AudioLoadBankOperation::OnUpdateEnd() {
  load_ = recordings_ = nullptr;
  if (!loads_) return;
  if (HasError()) {  // those who wait for the bank end with it
    bank_->error = error();
    bank_->clips = nullptr;
    bank_->bundle.Release();
  }
  AudioManager::OnLoadBankOperationFinished(bank_);
}

AudioLoadBanksOperation::AudioLoadBanksOperation(std::vector<std::string> bankNames)
    : ParallelOperation(4), names_(std::move(bankNames)) {
  progressTotal_ = static_cast<int>(names_.size());
}

std::shared_ptr<AssetAsyncOperation> AudioLoadBanksOperation::GetNext(int&) {
  return next_ < names_.size() ? AudioManager::LoadBankAsync(names_[next_++]) : nullptr;
}

void AudioLoadBanksOperation::OnOperationFinished(AssetAsyncOperation& operation) {
  const auto& load = dynamic_cast<AudioLoadBankOperation&>(operation);
  // Only unknown names are forgiven: they are listed, and the operation's error is replaced by an
  // empty one. Other failures keep theirs.
  if (!load.IsInvalidBankName()) return;
  invalidBankNames_.push_back(load.bankName());
  operation.SetError({});
}

}  // namespace game
