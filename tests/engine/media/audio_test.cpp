/*
 * Checks clips, mixing, fades, devices and bundles of the sound engine against samples worked out
 * by hand. Most tests build a WAV of constant value, play it through a source and call Pull, which
 * mixes the next frames and so moves time on. Others let time pass by frames of the loop or by
 * SDL's own audio drivers. Constant samples make each gap, crack or wrong volume visible as a
 * change of level.
 */
#include <gtest/gtest.h>
#include <ogg/ogg.h>

#include <cmath>

#include "engine/base/files.h"
#include "engine/bundles/asset_bundle.h"
#include "engine/bundles/pack.h"
#include "engine/media/audio_mixer.h"
#include "engine/media/audio_source.h"
#include "engine/run/frame_loop.h"
#include "engine/run/object.h"
#include "tools/folders.h"

using namespace engine;

namespace {

// Writes the lowest byte first, as WAV and Ogg want it: 44100 is 0xAC44, so Number(44100, 4) gives
// 44 AC 00 00.
std::string Number(uint32_t value, int bytes) {
  std::string text;
  for (int i = 0; i < bytes; ++i) text += static_cast<char>(value >> 8 * i);
  return text;
}

// A WAV file of 16 bits whose every sample has the same value.
std::string Wav(int rate, int frames, int value, int channels = 1) {
  std::string data;
  for (int i = 0; i < frames * channels; ++i) data += Number(value, 2);
  // The size behind RIFF leaves out the first 8 of the 44 header bytes, hence 36 and the data. A
  // frame is one sample of 2 bytes for each channel.
  return "RIFF" + Number(36 + data.size(), 4) + "WAVEfmt " + Number(16, 4) + Number(1, 2) + Number(channels, 2) +
         Number(rate, 4) + Number(rate * channels * 2, 4) + Number(channels * 2, 2) + Number(16, 2) + "data" +
         Number(data.size(), 4) + data;
}

std::shared_ptr<AudioClip> Clip(std::string file) {
  return std::make_shared<AudioClip>(std::move(file), "clip");
}

std::shared_ptr<AudioClip> FileClip(const std::string& name) {
  return Clip(ReadFile(SourcePath("tests/engine/media/") + name));
}

// An Ogg file of 200 bytes. How many entries its codebook has takes no more room, however many they are.
std::string OggWithCodebook(int bitsOfEntries) {
  // The setup header is written bit by bit, since its fields do not end at byte borders.
  oggpack_buffer setup;
  oggpack_writeinit(&setup);
  const auto write = [&](unsigned long value, int width) { oggpack_write(&setup, value, width); };
  const auto write_zeros = [&](int count) {
    for (; count > 0; --count) write(0, 1);
  };
  for (const char letter : std::string("\5vorbis")) write(letter, 8);
  write_zeros(8);
  write(0x564342, 24), write(1, 16), write(1 << bitsOfEntries, 24);
  // The lengths are stored as one run: the first length less one, then how many entries have it.
  // For 3 that is 8 entries of 3 bits. A larger number adds a few bits here, while a decoder has
  // to make room for all the entries.
  write(1, 1), write(bitsOfEntries - 1, 5), write(1 << bitsOfEntries, bitsOfEntries + 1);  // all are equally long
  // The 32 zero bits are 4 for the codebook's lookup, 6 and 16 for one unused time entry, and 6
  // for the count of floors, stored less one.
  write_zeros(32), write(1, 16), write_zeros(7), write(4, 4);                              // the simplest floor
  // These 209 zero bits are 112 for one residue, 50 for one mapping and 47 for one mode. The last
  // bit is the framing bit, without which the header is invalid.
  write_zeros(209), write(1, 1);                                                           // and residue

  // One channel at 44100, then 12 bytes for three bitrates left open. In 0xB8 the halves are the
  // exponents of the block sizes, 256 and 2048, and the 1 behind it is the framing bit.
  const std::string start =
                        "\1vorbis" + Number(0, 4) + Number(1, 1) + Number(44100, 4) + std::string(12, '\0') + "\xB8\1",
                    comment = "\3vorbis" + std::string(8, '\0') + "\1",
                    codebook(reinterpret_cast<char*>(oggpack_get_buffer(&setup)), oggpack_bytes(&setup));
  oggpack_writeclear(&setup);
  ogg_stream_state stream;
  ogg_stream_init(&stream, 1);
  std::string file;
  for (const std::string& content : {start, comment, codebook, std::string(2, '\0')}) {
    const auto bytes = reinterpret_cast<unsigned char*>(const_cast<char*>(content.data()));
    // The first packet must be marked as the beginning of the stream and the last as its end. The
    // last is recognised by its 2 bytes.
    ogg_packet packet = {bytes, static_cast<long>(content.size()), file.empty(), content.size() == 2, 0, 0};
    ogg_stream_packetin(&stream, &packet);
    // Flushing after each packet forces it onto a page of its own, as the first header needs.
    for (ogg_page page; ogg_stream_flush(&stream, &page);) {
      file.append(reinterpret_cast<char*>(page.header), page.header_len);
      file.append(reinterpret_cast<char*>(page.body), page.body_len);
    }
  }
  ogg_stream_clear(&stream);
  return file;
}

// Samples are interleaved left and right, hence two to a frame. Without a device or frames to
// follow, sounds advance just by what is pulled here.
std::vector<float> Pull(AudioOutput& output, size_t frames) {
  std::vector<float> samples(2 * frames);
  output.Mix(samples);
  return samples;
}

class Audio : public testing::Test {
 protected:
  // The source belongs to its scene object, so the reference holds as long as that object does.
  AudioSource& Source(std::shared_ptr<AudioClip> clip) {
    auto& source = SceneObject::Create("source").AddComponent<AudioSource>();
    source.SetClip(std::move(clip));
    return source;
  }
  FrameLoop loop;
  AudioOutput output;
};

}  // namespace

TEST_F(Audio, ClipsKnowTheirExactLength) {
  EXPECT_EQ(Clip(Wav(44100, 4410, 0))->Length(), 0.1f);
  // Length counts frames, not samples: 2205 / 22050 = 0.1 in stereo as well.
  EXPECT_EQ(Clip(Wav(22050, 2205, 0, 2))->Length(), 0.1f);
  EXPECT_EQ(FileClip("short.ogg")->Length(), 0.1f);
  EXPECT_EQ(FileClip("long.ogg")->FrameCount(), 3 * 8000);
}

TEST_F(Audio, NoSoundTakesMoreThanItsSizeAllows) {
  EXPECT_EQ(Clip(OggWithCodebook(3))->SampleRate(), 44100);
  // This claims 1 << 22 = 4194304 entries in a file hardly longer than the one above.
  EXPECT_THROW(Clip(OggWithCodebook(22)), AudioError);
  EXPECT_THROW(Clip(Wav(1 << 28, 1, 0)), AudioError);
}

TEST_F(Audio, MixesVolumesAndGroupsAndEndsOnTheLastSample) {
  AudioMixer mixer(JsonNode::Parse(R"({"groups":{"SE_MONO":"se","SE_STEREO":"se","BGM_STEREO":"bgm"}})"));
  // 16384 of 32768 is 0.5. Here the volume halves it and the group's -6.0206 dB halve it again, to
  // 0.125, while the loud source adds its full 0.5.
  AudioSource& quiet = Source(Clip(Wav(44100, 3000, 16384)));
  quiet.SetVolume(0.5f);
  quiet.SetGroup(mixer.FindGroup("SE_MONO"));
  AudioSource& loud = Source(Clip(Wav(44100, 2000, 16384)));
  loud.SetGroup(mixer.FindGroup("BGM_STEREO"));
  EXPECT_TRUE(mixer.SetFloat("se", -6.0206f));
  EXPECT_FALSE(mixer.SetFloat("voice", 0));
  quiet.Play();
  loud.Play();
  // One frame short of the loud sound's 2000, so that the next pull shows it ending exactly on its
  // last.
  auto samples = Pull(output, 1999);
  EXPECT_NEAR(samples.front(), 0.125f + 0.5f, 1e-4);
  EXPECT_NEAR(samples.back(), 0.125f + 0.5f, 1e-4);
  EXPECT_TRUE(loud.IsPlaying());
  samples = Pull(output, 1);
  EXPECT_NEAR(samples.back(), 0.125f + 0.5f, 1e-4);
  EXPECT_FALSE(loud.IsPlaying());
  mixer.SetFloat("se", -80);
  // The first 100 frames give the new level time to settle. After that, -80 dB must be true
  // silence, yet the sound still runs.
  Pull(output, 100);
  EXPECT_EQ(Pull(output, 100).back(), 0);
  EXPECT_TRUE(quiet.IsPlaying());
  // 2000 + 100 + 100 + 800 = 3000 frames, the whole of the quiet sound.
  Pull(output, 800);
  EXPECT_FALSE(quiet.IsPlaying());
}

TEST_F(Audio, LoopsWithoutAGapUntilStopped) {
  AudioSource& source = Source(Clip(Wav(22050, 100, 16384)));  // of another rate than the output
  source.SetLoop(true);
  source.Play();
  // At the output's 44100 the clip lasts 200 frames, so 100000 cross its seam some 500 times. A
  // gap at any of them would drop below 0.5.
  for (float sample : Pull(output, 100000)) ASSERT_NEAR(sample, 0.5f, 1e-4);
  EXPECT_TRUE(source.IsPlaying());
  source.SetLoop(false);
  // With looping off, the current pass still plays out, which takes at most 200 frames.
  Pull(output, 200);
  EXPECT_FALSE(source.IsPlaying());
  source.Play();
  source.Stop();
  // Nothing was mixed between Play and Stop, so there is nothing to fade.
  EXPECT_EQ(Pull(output, 10).front(), 0);
}

TEST_F(Audio, MusicFadesBeforeTheNextBegins) {
  AudioSource &first = Source(Clip(Wav(44100, 100, 16384))), &next = Source(Clip(Wav(44100, 100, 8192)));
  for (AudioSource* music : {&first, &next}) music->SetLoop(true);
  first.Play();
  Pull(output, 1000);
  first.Stop();
  next.Play();
  // The next music counts as playing from the start, though it waits unheard until the first has
  // faded.
  EXPECT_TRUE(next.IsPlaying() && !first.IsPlaying());
  // 8820 frames are 0.2 seconds, half the fade, so 0.5 has sunk to 0.25. The second half brings it
  // to 0, and then the next music sounds at its own 8192 / 32768 = 0.25.
  EXPECT_NEAR(Pull(output, 8820).back(), 0.25f, 0.01f) << "half of the time";
  EXPECT_NEAR(Pull(output, 8820).back(), 0, 0.01f);
  EXPECT_NEAR(Pull(output, 2000).back(), 0.25f, 1e-4f);
}

TEST_F(Audio, ASoundThatIsStoppedFadesAwayWithoutACrack) {
  AudioSource& source = Source(Clip(Wav(44100, 44100, 16384)));
  source.Play();
  Pull(output, 100);
  source.Stop();
  EXPECT_FALSE(source.IsPlaying());
  float last = 0.5f;
  for (float sample : Pull(output, 200)) {
    // No step may exceed 0.01, so falling from 0.5 takes at least 50 frames. It must be over
    // within 200.
    ASSERT_NEAR(sample, last, 0.01f);
    last = sample;
  }
  EXPECT_EQ(last, 0);
  EXPECT_EQ(Pull(output, 100).front(), 0);
}

TEST_F(Audio, LongSoundsAreDecodedWhileTheyPlay) {
  const auto clip = FileClip("long.ogg");
  AudioSource& first = Source(clip);
  AudioSource& second = Source(clip);
  // Silenced, so that the peak and crossings below come from the first source alone, while both
  // decode the same clip.
  second.SetVolume(0);
  first.Play();
  Pull(output, 5000);
  second.Play();  // has a place of its own in the sound
  // Stops 100 frames before the first source's end.
  const auto samples = Pull(output, 3 * 44100 - 5000 - 100);
  float peak = 0;
  int crossings = 0;
  for (size_t i = 2; i < samples.size(); i += 2) {
    peak = std::max(peak, std::abs(samples[i]));
    // Counts upward crossings in the left channel, one for each wave. At 100 waves a second, 3 -
    // 5100 / 44100 seconds give about 288.
    crossings += samples[i - 2] < 0 && samples[i] >= 0;
  }
  EXPECT_NEAR(peak, 20000 / 32768.0f, 0.1f);
  EXPECT_NEAR(crossings, 100 * (3 - 5100 / 44100.0f), 3);
  EXPECT_TRUE(first.IsPlaying());
  Pull(output, 200);
  EXPECT_FALSE(first.IsPlaying());
  EXPECT_TRUE(second.IsPlaying());
}

TEST_F(Audio, SourcesFollowTheirObjects) {
  AudioSource& source = Source(Clip(Wav(44100, 1000, 1)));
  source.playOnStart = true;
  source.Object().SetActive(false);
  // Play does nothing on an inactive object. Activating it starts the sound because playOnStart is
  // set, and a clone starts by itself too.
  source.Play();
  EXPECT_FALSE(source.IsPlaying());
  source.Object().SetActive(true);
  EXPECT_TRUE(source.IsPlaying());
  EXPECT_TRUE(source.Object().Clone().GetComponent<AudioSource>()->IsPlaying());
  source.SetClip(nullptr);
  EXPECT_FALSE(source.IsPlaying());
  source.Play();
  EXPECT_FALSE(source.IsPlaying());
}

TEST_F(Audio, WithoutLoudspeakersSoundsTakeTheirTime) {
  output.FollowFrames();
  AudioSource& source = Source(Clip(Wav(44100, 44100, 1)));
  source.Play();
  for (int frame = 0; frame < 9; ++frame) loop.Frame(0.1f);
  EXPECT_TRUE(source.IsPlaying());
  // 0.9 seconds have passed of a sound of 1. The extra 0.01 makes up for rounding in the sum.
  loop.Frame(0.11f);
  EXPECT_FALSE(source.IsPlaying());
}

TEST_F(Audio, PlaysOnADevice) {
  setenv("SDL_AUDIODRIVER", "dummy", 1);
  AudioSource& source = Source(Clip(Wav(44100, 4410, 1)));
  output.FollowDevice();
  source.Play();
  // The dummy driver takes real time, so this waits up to 3 seconds for a sound of 0.1.
  for (int i = 0; i < 300 && source.IsPlaying(); ++i) usleep(10000);
  EXPECT_FALSE(source.IsPlaying());
}

// What was played while the device hung is not heard later, all at once; music goes on.
TEST_F(Audio, SoundsPassWhileTheDeviceHangsAndAnotherCanComeLater) {
  // SDL has no driver of this name, so no device opens and the frames must carry time on.
  setenv("SDL_AUDIODRIVER", "none of them", 1);
  output.FollowDevice();
  AudioSource &sound = Source(Clip(Wav(44100, 4410, 16384))), &music = Source(Clip(Wav(44100, 4410, 8192)));
  music.SetLoop(true);
  for (AudioSource* source : {&sound, &music}) source->Play();
  for (int i = 0; i < 10; ++i) loop.Frame(0.1f);
  EXPECT_FALSE(sound.IsPlaying());
  EXPECT_TRUE(music.IsPlaying());
  // Just the music's 0.25 is left, without the 0.5 of the sound that has passed.
  EXPECT_NEAR(Pull(output, 100).back(), 0.25f, 1e-4f);

  setenv("SDL_AUDIODRIVER", "dummy", 1);
  output.LookForDevice();
  sound.Play();
  for (int i = 0; i < 300 && sound.IsPlaying(); ++i) usleep(10000);
  EXPECT_FALSE(sound.IsPlaying()) << "no device has come";
}

TEST_F(Audio, DoesNotGoOnOpeningADeviceThatFailsAtOnce) {
  setenv("SDL_AUDIODRIVER", "disk", 1);
  // The disk driver writes its samples to a file, and on Linux each write to /dev/full fails. So
  // the device opens and then breaks.
  setenv("SDL_DISKAUDIOFILE", "/dev/full", 1);
  output.FollowDevice();
  ASSERT_TRUE(output.HasDevice());
  for (int i = 0; i < 300 && output.HasDevice(); ++i) {
    usleep(10000);
    loop.Frame(0.001f);
  }
  EXPECT_FALSE(output.HasDevice());
}

TEST_F(Audio, DamagedSoundsAreToldAndNeverMore) {
  for (const std::string& file : {std::string(), std::string("RIFF"), std::string("OggS"), std::string(1000, 'x')}) {
    EXPECT_THROW(Clip(file), AudioError);
  }
  for (const std::string& whole : {Wav(44100, 60, 5), ReadFile(SourcePath("tests/engine/media/short.ogg"))}) {
    // The stride keeps long files to about 400 places, while the short WAV of 164 bytes is tried
    // at each byte.
    for (size_t at = 0; at < whole.size(); at += 1 + whole.size() / 400) {
      std::string damaged = whole;
      // Flips one bit, a different one from place to place. The loop below also tries the file cut
      // off at the same place.
      damaged[at] ^= 1 << at % 8;
      for (const std::string& file : {damaged, whole.substr(0, at)}) {
        try {
          AudioSource& source = Source(Clip(file));
          source.SetLoop(true);
          source.Play();
          Pull(output, 5000);
          // Destroyed at once, or hundreds of looping sources would pile up in the mix.
          source.Object().DestroyNow();
        } catch (const AudioError&) {
        }
      }
    }
  }
}

TEST_F(Audio, ClipsComeFromBundles) {
  RegisterAudioAssets();
  const std::string path = testing::TempDir() + "/audio_bundle";
  const auto asset = [](const char* name, const char* file) {
    return JsonNode::Object({{"name", name}, {"file", file}});
  };
  WriteFile(path,
            MakeBundle(JsonNode::Object(
                           {{"assets", JsonNode::Array({asset("sfx_sys001", "a.wav"), asset("mixer", "m.json")})}}),
                       {{"a.wav", Wav(44100, 4410, 0)}, {"m.json", R"({"groups":{"SE_MONO":"se"}})"}}));
  const auto bundle = AssetBundle::LoadFromFile(path);
  const auto clip = bundle->LoadAsset<AudioClip>("sfx_sys001");
  // The name is the asset's, not that of the file a.wav.
  EXPECT_EQ(clip->Name(), "sfx_sys001");
  EXPECT_EQ(bundle->LoadAsset<AudioMixer>("mixer")->GetFloat("se"), 0);
  clip->LoadAudioData();
  bundle->Unload(true);
  // Unloading drops the samples even though the clip itself is still held here.
  EXPECT_FALSE(clip->IsLoaded());
  DeleteFile(path);
}
