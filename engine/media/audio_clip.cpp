/*
 * Turns the bytes of an Ogg Vorbis or WAV file into stereo float frames. The constructor takes
 * only the length, rate and channels; LoadAudioData then decides whether the samples are decoded
 * at once or while they play, and NewFeed hands out a reader that fits this decision, so it must
 * come second. Feeds of the same file share its bytes or samples, but each has a position of its
 * own.
 */
#include "engine/media/audio_clip.h"

#include <SDL_audio.h>
#include <SDL_error.h>
#include <vorbis/vorbisfile.h>

#include <algorithm>
#include <vector>

#include "engine/media/audio_feed.h"
#include "engine/media/codebooks.h"

namespace engine {
namespace {

constexpr int HIGHEST_RATE = 192000;     // samples a second; what says more would be taken for a short sound
constexpr float LONGEST_DECODED = 0.5f;  // seconds: starting a longer sound must not hold up a frame

// A Vorbis file in memory.
class VorbisReader {
 public:
  explicit VorbisReader(std::shared_ptr<const std::string> file) : file_(std::move(file)) {
    // This comes before the library sees the bytes, because opening the file is what builds the
    // decoder's tables.
    if (!HasUsualCodebooks(*file_)) throw AudioError("The Ogg file holds no sound, or several, or a strange one.");
    // There is no function for closing: the bytes belong to file_, and ov_clear has nothing else
    // to give back.
    const ov_callbacks callbacks = {Read, Seek, nullptr, Tell};
    if (const int error = ov_open_callbacks(this, &vorbis_, nullptr, 0, callbacks)) {
      throw AudioError("This is no Ogg Vorbis sound (" + std::to_string(error) + ").");
    }
  }
  // The library keeps this object's address as its data source, so a reader must stay where it was
  // made. Without a copy constructor it cannot be moved either.
  VorbisReader(const VorbisReader&) = delete;
  ~VorbisReader() { ov_clear(&vorbis_); }

  OggVorbis_File& Get() { return vorbis_; }

 private:
  static size_t Read(void* target, size_t size, size_t count, void* self) {
    auto& reader = *static_cast<VorbisReader*>(self);
    // The difference cannot fall below 0, as Seek refuses places outside the file. With 10 bytes
    // left and 4096 wanted, 10 are copied; after that 0 tells the library that the file has ended.
    const size_t bytes = std::min(size * count, reader.file_->size() - reader.position_);
    memcpy(target, reader.file_->data() + reader.position_, bytes);
    reader.position_ += bytes;
    return size ? bytes / size : 0;
  }
  static int Seek(void* self, ogg_int64_t offset, int from) {
    auto& reader = *static_cast<VorbisReader*>(self);
    const auto size = static_cast<ogg_int64_t>(reader.file_->size());
    const ogg_int64_t base = from == SEEK_SET   ? 0
                             : from == SEEK_CUR ? static_cast<ogg_int64_t>(reader.position_)
                                                : size;
    // In a file of 1000 bytes, -100 from the end gives 900. The end itself is a valid place, from
    // which Read returns 0.
    if (base + offset < 0 || base + offset > size) return -1;
    reader.position_ = base + offset;
    return 0;
  }
  static long Tell(void* self) { return static_cast<long>(static_cast<VorbisReader*>(self)->position_); }

  std::shared_ptr<const std::string> file_;
  size_t position_ = 0;
  OggVorbis_File vorbis_;
};

class VorbisFeed final : public AudioFeed {
 public:
  explicit VorbisFeed(std::shared_ptr<const std::string> file) : reader_(std::move(file)) {}

  size_t Read(float* stereo, size_t frames) override {
    size_t done = 0;
    int holes = 0;
    while (done < frames) {
      float** channels = nullptr;
      int link = 0;
      const long got = ov_read_float(&reader_.Get(), &channels, static_cast<int>(frames - done), &link);
      // After a gap in the data decoding can go on, but the hundredth gap in one call ends it. So
      // do the end of the sound and other errors, and the caller sees too few frames.
      if (got == OV_HOLE && ++holes < 100) continue;
      if (got <= 0) break;
      const float* left = channels[0];
      // A single channel is heard on both sides; of more than two, only the first two are heard.
      const float* right = ov_info(&reader_.Get(), -1)->channels > 1 ? channels[1] : left;
      for (long i = 0; i < got; ++i, ++done) {
        stereo[2 * done] = left[i];
        stereo[2 * done + 1] = right[i];
      }
    }
    return done;
  }

  void Rewind() override { ov_pcm_seek(&reader_.Get(), 0); }

 private:
  VorbisReader reader_;
};

std::vector<float> ReadAll(AudioFeed& feed, int64_t frames) {
  std::vector<float> samples(2 * frames);
  // The feed may give less than the length promised: 900 frames of 1000 leave 1800 floats.
  samples.resize(2 * feed.Read(samples.data(), frames));
  return samples;
}

class Wave {
 public:
  explicit Wave(const std::string& file) {
    SDL_RWops* source = SDL_RWFromConstMem(file.data(), static_cast<int>(file.size()));
    // The 1 has SDL close the source, even when loading fails. The samples it allocates belong to
    // this object until SDL_FreeWAV.
    if (!source || !SDL_LoadWAV_RW(source, 1, &format, &bytes_, &size_)) {
      throw AudioError(std::string("This is neither an Ogg nor a WAV sound: ") + SDL_GetError());
    }
  }
  Wave(const Wave&) = delete;
  ~Wave() { SDL_FreeWAV(bytes_); }

  SDL_AudioSpec format = {};

  // Bytes divided by the bytes of a frame: 16 bits and 2 channels make 4, so 176400 bytes are
  // 44100 frames.
  int64_t FrameCount() const { return size_ / (SDL_AUDIO_BITSIZE(format.format) / 8 * format.channels); }

  std::vector<float> Stereo() const {
    SDL_AudioCVT conversion;
    // The rate is the same on both sides, as the output adapts it while the sound plays.
    if (SDL_BuildAudioCVT(&conversion, format.format, format.channels, format.freq, AUDIO_F32SYS, 2, format.freq) < 0) {
      throw AudioError(std::string("The WAV sound has a strange format: ") + SDL_GetError());
    }
    // SDL converts in place, so the buffer needs room for the larger result: a frame of 16-bit
    // mono grows from 2 bytes to 8.
    std::vector<Uint8> buffer(size_t{size_} * std::max(conversion.len_mult, 1));
    std::copy(bytes_, bytes_ + size_, buffer.data());
    conversion.buf = buffer.data();
    // The length afterwards is set here too, because SDL fills it in only when it converts
    // something, and the next lines count on it.
    conversion.len = conversion.len_cvt = static_cast<int>(size_);
    if (conversion.needed && SDL_ConvertAudio(&conversion) < 0) throw AudioError(SDL_GetError());
    // Half a frame at the end is dropped: 7 floats become 6.
    std::vector<float> samples(conversion.len_cvt / sizeof(float) / 2 * 2);
    memcpy(samples.data(), buffer.data(), samples.size() * sizeof(float));
    return samples;
  }

 private:
  Uint8* bytes_ = nullptr;
  Uint32 size_ = 0;
};

}  // namespace

// That this object exists marks a clip as loaded, even when it holds no samples.
struct AudioClip::Samples {
  std::vector<float> stereo;  // empty: decoded while it plays
};

namespace {

class SampleFeed final : public AudioFeed {
 public:
  explicit SampleFeed(std::shared_ptr<const std::vector<float>> samples) : samples_(std::move(samples)) {}

  size_t Read(float* stereo, size_t frames) override {
    // Counted in floats: with 6 left and 5 frames wanted, 6 are copied, which makes 3 frames.
    const size_t count = std::min(2 * frames, samples_->size() - position_);
    std::copy_n(samples_->data() + position_, count, stereo);
    position_ += count;
    return count / 2;
  }
  void Rewind() override { position_ = 0; }

 private:
  std::shared_ptr<const std::vector<float>> samples_;
  size_t position_ = 0;
};

}  // namespace

AudioClip::AudioClip(std::string file, std::string name)
    : name_(std::move(name)),
      file_(std::make_shared<const std::string>(std::move(file))),
      isVorbis_(file_->starts_with("OggS")) {
  if (isVorbis_) {
    VorbisReader reader(file_);
    const vorbis_info* info = ov_info(&reader.Get(), -1);
    frameCount_ = ov_pcm_total(&reader.Get(), -1);
    sampleRate_ = static_cast<int>(info->rate);
    channelCount_ = info->channels;
    // The rate and channels above come from one stream, and would not have to fit a second one.
    if (ov_streams(&reader.Get()) != 1) throw AudioError("The Ogg file holds more than one sound.");
  } else {
    const Wave wave(*file_);
    frameCount_ = wave.FrameCount();
    sampleRate_ = wave.format.freq;
    channelCount_ = wave.format.channels;
  }
  // The library reports a length it cannot find as a negative number, and Length divides by the
  // rate. A sound of 0 frames is allowed.
  if (frameCount_ < 0 || sampleRate_ <= 0 || sampleRate_ > HIGHEST_RATE)
    throw AudioError("The sound has no proper length.");
}

AudioClip::AudioClip(NewFeedFunction newFeed, int64_t frameCount, int sampleRate, std::string name)
    : name_(std::move(name)), newFeed_(std::move(newFeed)), frameCount_(frameCount), sampleRate_(sampleRate) {}

AudioClip::~AudioClip() = default;

void AudioClip::LoadAudioData() {
  if (samples_) return;
  auto samples = std::make_shared<Samples>();
  if (newFeed_) {
    // Nothing is kept.
  } else if (!isVorbis_) {
    samples->stereo = Wave(*file_).Stereo();
  } else if (Length() <= LONGEST_DECODED) {
    VorbisFeed feed(file_);
    samples->stereo = ReadAll(feed, frameCount_);
  }
  // Set last, so that a clip whose decoding throws stays unloaded and the next call tries again.
  samples_ = std::move(samples);
}

std::unique_ptr<AudioFeed> AudioClip::NewFeed() const {
  if (!samples_) throw std::logic_error("The sound's data are not loaded.");
  if (newFeed_) return newFeed_();
  if (samples_->stereo.empty() && isVorbis_) return std::make_unique<VorbisFeed>(file_);
  // This pointer leads to the vector but keeps the whole Samples alive, so a feed can play on
  // after UnloadAudioData.
  return std::make_unique<SampleFeed>(std::shared_ptr<const std::vector<float>>(samples_, &samples_->stereo));
}

}  // namespace engine
