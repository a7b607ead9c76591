/*
 * Tests sound from written bank descriptions through packing, loading and playing to the finished
 * samples. The fixture writes small banks, packs them into bundles and starts AudioManager; its
 * tests then load banks, play events and let frames pass, because loading, fading and the end of a
 * sound take time. The manager's state is static, so what an event does depends on which banks
 * were loaded before it and in what order. The later tests work without the manager, on the
 * content folder, the naming of resources and the synthesised waves.
 */
#include <algorithm>
#include <cmath>
#include <set>

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/media/audio_feed.h"
#include "engine/media/audio_mixer.h"
#include "engine/media/audio_output.h"
#include "game/base/time/date_time_utils.h"
#include "game/services/app/first_play_helper.h"
#include "game/services/assets/audio_authoring.h"
#include "game/services/assets/audio_utils.h"
#include "game/services/assets/sound_synthesis.h"
#include "game/services/data/static_data.h"
#include "game/services/server/api_clock.h"
#include "tests/game/services/assets/bundle_fixture.h"
#include "tools/folders.h"

namespace game {
namespace {

struct AudioTest : BundleTest {
  // The order matters: asset kinds are registered first, the sources are written before
  // PackFolders reads them, and the manager starts last, once the shipped bundles can be found.
  AudioTest() {
    RegisterAudioAssets();
    RegisterAudioBankAssets();
    sounds.FollowFrames();
    SceneObject::Create("Sounds").AddComponent<AudioManager>();
    // Two banks describe tap differently, as 0.1 s at half volume and as 5 s, so a test can tell
    // which one played.
    AddBank("global",
            "event tap SE volume 0.5\n  wood A4 0.1\nevent ring SE\n  bell A4 0.3\n"
            "event rank JINGLE\n  bell A4 0.5\n");
    AddBank("other", "event tap SE\n  bell A4 5\n");
    AddBank("bgm",
            "event day BGM\n  tune pluck 60\n    A4\nevent night BGM\n  bell A4 1\n"
            "event jingle001 BGM\n  tune bell 600 ring 3\n    A4 A4\n"
            "event jingle002 BGM\n  tune bell 600 ring 3\n    A4 A4\n");
    AddBank("call_01", "event call01 VOICE\n  flute A4 0.2\n");
    AddBank("broken", "event tap SE\n  trumpet A4 1\n");
    // Here missing has neither notes nor a recording, while recorded gets its sound from the file
    // written below.
    AddBank("hero_main",
            "event hero_detail VOICE\n  flute A4 0.2\nevent hero_2 VOICE\n  flute A4 0.2\n"
            "event missing VOICE\nevent recorded VOICE\nevent hero_4 VOICE\n  flute A4 0.2\n");
    WriteFile(folder / "source/audio/bank/hero_main/recorded.wav", Synthesize({{.length = 0.7f}}));
    WriteFile(folder / "source/audioengine/mixer/mixer.json",
              ReadFile(SourcePath("content/sounds/audioengine/mixer/mixer.json")));
    PackFolders({folder / "source"}, folder / "shipped", {.isShipped = true});
    AssetBundleManager::InitializeForEmbedAssets(folder / "shipped");
    RunSteps(AudioManager::Initialize());
  }

  void AddBank(const std::string& name, const std::string& description) {
    WriteFile(folder / ("source/audio/bank/" + name + "/bank.txt"), description);
  }
  // Gives up after 100 frames, so steps that never finish fail the test instead of hanging it.
  void RunSteps(Steps steps) {
    Task<> task = std::move(steps);
    for (int i = 0; i < 100 && !task.IsDone(); ++i) loop.Frame();
    EXPECT_TRUE(task.IsDone());
  }
  void Load(std::string_view bank) { EXPECT_EQ(Wait(AudioManager::LoadBankAsync(bank)).error(), ""); }
  // Starts the event in order to reach its mixer group, so its bank must be loaded. The result is
  // the gain of the group, not the volume of the event.
  static float GainOf(std::string_view eventName) {
    return AudioManager::PlayAudioEvent(eventName)->Group()->gain->load();
  }

  AudioOutput sounds;
};

TEST_F(AudioTest, RecordingsBelongToTheEventsOfTheirNames) {
  Load("hero_main");
  const auto bank = AudioManager::GetAudioClipBundler("hero_main");
  EXPECT_NEAR(bank->Find("recorded")->clip->Length(), 0.7f, 1e-3f);
  EXPECT_EQ(bank->Find("missing"), nullptr);
  EXPECT_EQ(bank->GetClipInfo(bank->GetClipCount()).clip, nullptr);
}

TEST_F(AudioTest, TheFirstBankThatKnowsAnEventPlaysIt) {
  EXPECT_FALSE(AudioManager::PlayAudioEvent("tap"));
  EXPECT_TRUE(AudioManager::IsEmptyAudio("tap"));
  Load("Global");
  Load("other");
  const Handle<AudioSource> first = AudioManager::PlayAudioEvent("tap"), second = AudioManager::PlayAudioEvent("tap");
  EXPECT_TRUE(first == second) << "twice at once is only louder";
  EXPECT_EQ(first->Volume(), 0.5f);
  EXPECT_FALSE(first->Loop());
  EXPECT_TRUE(AudioManager::IsEmptyAudio("tap")) << "a tenth of a second stands for silence";
  EXPECT_FALSE(AudioManager::IsEmptyAudio("ring"));
  EXPECT_TRUE(AudioManager::FindPlaying("tap") == first);
  loop.Frame(0.05f);
  EXPECT_FALSE(AudioManager::PlayAudioEvent("tap") == first);

  for (int i = 0; i < 15; ++i) loop.Frame();
  EXPECT_FALSE(first || second) << "a source goes with its sound";
  EXPECT_FALSE(AudioManager::IsPlayingWithType(AudioType::SE));
}

TEST_F(AudioTest, ABankStaysUntilAllWhoLoadedItGiveItBack) {
  // Names that differ in case count as one bank, so three loads need three unloads. The 5 s tap is
  // still sounding when the last one comes, and stops with its bank.
  Load("other");
  Load("OTHER");
  Load("other");
  const Handle<AudioSource> long5 = AudioManager::PlayAudioEvent("tap");
  AudioManager::UnloadBank("other");
  AudioManager::UnloadBank("Other");
  EXPECT_TRUE(AudioManager::IsPlaying(long5));
  AudioManager::UnloadBank("other");
  EXPECT_FALSE(AudioManager::IsPlaying(long5));
  EXPECT_FALSE(AudioManager::IsPlayableAudioEvent("tap"));
  EXPECT_FALSE(IsLoaded("audio/bank/other"));
  AudioManager::UnloadBank("other");  // once too often
}

TEST_F(AudioTest, AllWhoWaitForABankLearnThatItFailed) {
  // Both requests are made before a frame has passed, so the second comes while the first is under
  // way and must get the same error.
  const auto first = AudioManager::LoadBankAsync("broken"), second = AudioManager::LoadBankAsync("broken");
  EXPECT_TRUE(Wait(first).error().starts_with("BankAssetRequest Error: "));
  EXPECT_TRUE(first->error().find("\"trumpet\" is no instrument") != std::string::npos) << first->error();
  EXPECT_EQ(Wait(second).error(), first->error());
  EXPECT_FALSE(IsLoaded("audio/bank/broken"));
  EXPECT_TRUE(Wait(AudioManager::LoadBankAsync("broken")).HasError()) << "a fresh attempt";
  EXPECT_EQ(Wait(AudioManager::LoadBankAsync("Nobody")).error(), "Invalid BankName: nobody");
}

TEST_F(AudioTest, AGroupOfBanksLeavesOutThoseThatDoNotExist) {
  const auto group = AudioUtils::LoadBanks({"global", "nobody", "bgm"});
  EXPECT_EQ(Wait(group).error(), "");
  EXPECT_EQ(group->invalidBankNames(), std::vector<std::string>{"nobody"});
  EXPECT_TRUE(AudioManager::IsPlayableAudioEvent("day") && AudioManager::IsPlayableAudioEvent("tap"));
  EXPECT_FALSE(Wait(AudioUtils::LoadBanks(std::vector<std::string>())).HasError());
  // A bank that does not exist is skipped, but one that exists and cannot be read makes the group
  // fail.
  EXPECT_TRUE(Wait(AudioUtils::LoadBanks({"nobody", "broken"})).HasError());
}

TEST_F(AudioTest, EachTypeHasItsVolume) {
  Load("global");
  Load("bgm");
  AudioUtils::SetSEVolume(0.5f);
  AudioUtils::SetSEVolume(1.5f);  // not possible
  EXPECT_NEAR(GainOf("tap"), 0.5f, 1e-4f);
  EXPECT_EQ(GainOf("day"), 1);

  AudioUtils::MuteAll(true);
  // A volume set while muted is remembered and takes effect when the sound returns.
  AudioUtils::SetBGMVolume(0.3f);
  EXPECT_EQ(GainOf("tap") + GainOf("day"), 0);
  AudioUtils::MuteAll(false);
  EXPECT_NEAR(GainOf("tap"), 0.5f, 1e-4f);
  EXPECT_NEAR(GainOf("day"), 0.3f, 1e-4f);

  Task<> fade = AudioUtils::FadeBGMVolume(0, 1, 0.5f);
  loop.Frame(0.25f);
  loop.Frame(0.1f);
  // Of the 0.5 s fade 0.35 s have passed, which a straight line would put at 0.7; the wide bounds
  // leave room for other curves.
  const float underWay = GainOf("day");
  EXPECT_GT(underWay, 0.2f);
  EXPECT_LT(underWay, 0.9f);
  for (int i = 0; i < 3; ++i) loop.Frame(0.25f);
  EXPECT_TRUE(fade.IsDone());
  EXPECT_EQ(GainOf("day"), 1);
}

TEST_F(AudioTest, MusicMakesRoomForAJingle) {
  Load("global");
  Load("bgm");
  const Handle<AudioSource> day = AudioUtils::PlayBGM("day");
  AudioManager::PlayAudioEvent("rank");
  // After 0.25 s the 0.5 s jingle still sounds and the music is down to a quarter. A further 1.5 s
  // leave time for the jingle to end and the music to come back.
  for (int i = 0; i < 5; ++i) loop.Frame(0.05f);
  EXPECT_NEAR(day->Group()->gain->load(), 0.25f, 0.01f);
  for (int i = 0; i < 30; ++i) loop.Frame(0.05f);
  EXPECT_EQ(day->Group()->gain->load(), 1);
}

TEST_F(AudioTest, ASoundThatNoLoadedBankHasIsToldInTheLog) {
  const LogCapture log;
  AudioManager::PlayAudioEvent("day");
  EXPECT_FALSE(log.Contains("to be described")) << "nothing can sound yet";
  Load("global");
  AudioManager::PlayAudioEvent("tap");
  AudioUtils::PlayBattleVoice("hero", "under25AsEnemy");  // not everybody has that to say
  EXPECT_FALSE(log.Contains("to be described"));
  AudioUtils::PlayBGM("day");
  EXPECT_TRUE(log.Contains("to be described, or its bank to be loaded: day"));
}

TEST_F(AudioTest, OnePieceOfMusicPlaysAtATime) {
  Load("bgm");
  const Handle<AudioSource> day = AudioUtils::PlayBGM("day");
  EXPECT_TRUE(day->Loop());
  EXPECT_TRUE(AudioUtils::PlayBGM("day") == day);
  AudioUtils::StopBGM();
  EXPECT_TRUE(AudioManager::IsPlaying(AudioUtils::PlayBGM("day"))) << "stopped in the same frame";

  AudioUtils::PlayBGM("night");
  loop.Frame();
  EXPECT_EQ(AudioUtils::GetPlayingBGMName(), "night");
  RunSteps(AudioUtils::StopAndPlayBGM("day"));
  EXPECT_EQ(AudioUtils::GetPlayingBGMName(), "day");
  EXPECT_EQ(AudioManager::GetPlayingEventsWithType(AudioType::BGM).size(), 1u);

  // Both have the same notes, so the names make the difference. At 600 beats a minute a beat takes
  // 0.1 s, and ring 3 lets a note last 0.3 s. Played once, the second note ends at 0.1 + 0.3 = 0.4
  // s; as a loop the piece keeps its two beats, 0.2 s.
  const auto once = AudioManager::PlayAudioEvent("jingle001"), again = AudioManager::PlayAudioEvent("jingle002");
  EXPECT_FALSE(once->Loop());
  EXPECT_TRUE(again->Loop());
  EXPECT_NEAR(once->Clip()->Length(), 0.4f, 1e-3f) << "rings out";
  EXPECT_NEAR(again->Clip()->Length(), 0.2f, 1e-3f) << "goes on at its beginning";
}

TEST_F(AudioTest, AVoiceDoesNotRepeatItself) {
  EXPECT_FALSE(AudioUtils::PlayRandomMainVoice("Hero", 3));
  Wait(AudioUtils::LoadMainVoiceBank("Hero"));
  std::string last;
  std::set<std::string> heard;
  for (int i = 0; i < 40; ++i) {
    const std::string now = AudioUtils::PlayRandomMainVoice("Hero", 9)->Clip()->Name();
    EXPECT_NE(now, last);
    heard.insert(last = now);
  }
  EXPECT_EQ(heard, (std::set<std::string>{"hero_detail", "hero_2", "recorded", "hero_4"}))
      << "the event without a sound is left out";
  for (int i = 0; i < 3; ++i) EXPECT_EQ(AudioUtils::PlayRandomMainVoice("Hero", 1)->Clip()->Name(), "hero_detail");
}

TEST_F(AudioTest, TheTitleIsCalledOnceForThoseWhoKnowTheGame) {
  const double now = DateTimeUtils::ToUtcUnixTimeFromString("2024/05/01 12:00", "+09:00");
  // The entry a.Call_01 leads to the event call01 in the bank call_01, and noon on 1 May lies
  // inside its period.
  StaticData::RegisterStaticData(
      JsonNode::Parse(R"({"title_calls": [{"begin": "2024/05/01", "end": "2024/06/01", "event_name": "a.Call_01"}]})"),
      now);
  APIClock::ChangeLastServerTime(now);
  const auto hear = [&] {
    bool isHeard = false;
    // Runs all 60 frames even after the call is heard, so that the player has time to end it and
    // give the bank back, as checked below.
    for (int i = 0; i < 60; ++i) {
      loop.Frame();
      isHeard = isHeard || AudioManager::FindPlaying("call01");
    }
    return isHeard;
  };
  TitleCallPlayer::Start();
  EXPECT_FALSE(hear());
  FirstPlayHelper::SetStatus(FirstPlayStatus::COMPLETED);
  TitleCallPlayer::Start();
  EXPECT_TRUE(hear());
  EXPECT_FALSE(IsLoaded("audio/bank/call_01"));
}

TEST_F(AudioTest, CanBeTornDownAndStartAgain) {
  // Two loads, a sounding source and an unfinished request are open when TearDown runs, which has
  // to end them without matching unloads.
  Load("global");
  Load("global");
  AudioManager::PlayAudioEvent("ring");
  const auto loading = AudioManager::LoadBankAsync("bgm");
  RunSteps(AudioManager::TearDown());
  EXPECT_FALSE(AudioManager::IsInitialized());
  EXPECT_FALSE(AudioManager::IsPlayingWithType(AudioType::SE));
  Wait(loading);
  EXPECT_FALSE(AudioManager::IsPlayableAudioEvent("ring") || AudioManager::IsPlayableAudioEvent("day"));
  EXPECT_FALSE(IsLoaded("audio/bank/global"));

  RunSteps(AudioManager::Initialize());
  Load("global");
  EXPECT_TRUE(AudioManager::PlayAudioEvent("ring"));
}

TEST(AudioContent, EveryBankCanBeRead) {
  FrameLoop loop;
  TemporaryDirectory folder;
  RegisterAudioAssets();
  RegisterAudioBankAssets();
  const auto names = PackFolders({SourcePath("content/sounds")}, folder / "server");
  for (const std::string& name : names) {
    if (!name.starts_with("audio/bank/")) continue;
    const auto bank =
        AssetBundle::LoadFromFile(folder / ("server/Android/" + name))->LoadAsset<AudioClipBundler>("bank");
    ASSERT_TRUE(bank) << name;
    // The prefix audio/bank/ has eleven characters, so the rest is the bank's own name. In
    // capitals it must match an AudioBankType, unless it has an underscore, as hero_main does.
    EXPECT_TRUE(EnumNamed<AudioBankType>(ToUpper(name.substr(11))) || Contains(name, "_")) << name;
    for (const AudioSettings& event : bank->ClipInfos()) EXPECT_TRUE(event.clip) << name;
  }
}

TEST(AudioAuthoring, ResourcesNameTheirGroupsAndBanks) {
  AudioGlobalSetting setting;
  setting.audioMixer.startVolume = 0.5;
  setting.RebuildMixGroups();
  // A second rebuild must replace the groups, not add to them: eight remain, not sixteen.
  setting.RebuildMixGroups();
  const auto& groups = setting.audioMixer.audioMixGroups;
  ASSERT_EQ(groups.size(), 8u);
  EXPECT_EQ(groups[0].tag, "BGM_MONO");
  EXPECT_EQ(groups[7].tag, "VOICE_STEREO");
  EXPECT_EQ(groups[7].channelCount, 2);
  EXPECT_EQ(groups[7].startVolume, 0.5);

  AudioResourceSetting voice;
  voice.audioType = AudioType::VOICE;
  // The key alone names the bank until a dynamic bank adds its suffix, and a fixed bank wins over
  // both.
  voice.dynamicBankKey = "g5892c";
  EXPECT_EQ(voice.GetChannel(), "VOICE_MONO");
  EXPECT_EQ(voice.GetBankName(), "g5892c");
  voice.dynamicBank = AudioDynamicBankType::MAIN;
  EXPECT_EQ(voice.GetBankName(), "g5892c_MAIN");
  voice.bank = AudioBankType::BATTLE_MAIN;
  EXPECT_EQ(voice.GetBankName(), "BATTLE_MAIN");
  EXPECT_EQ(AudioDefinition::FromExtension("ogg"), AudioResourceFormat::OGG);
  EXPECT_EQ(AudioDefinition::FromExtension("OGG"), AudioResourceFormat::WAVE);
}

TEST(SoundNames, FollowTheNumberOfThings) {
  // Counts beyond the numbered sounds still give a name: 0 combos take 01, 7 take 04, and 12
  // pieces take 10.
  const auto combos = {SE::GetComboSE(0), SE::GetComboSE(2), SE::GetComboSE(7)};
  EXPECT_EQ(std::vector<std::string_view>(combos),
            (std::vector<std::string_view>{"sfx_btl010_01", "sfx_btl010_02", "sfx_btl010_04"}));
  EXPECT_EQ(SE::GetPieceCountSE(12), "sfx_btl030_10");
  EXPECT_EQ(Diagnosis::GetCharaId(9), "d717");
  EXPECT_EQ(Diagnosis::GetCharaId(10), "");
}

TEST(Synthesis, NotesHaveTheirPitchesAndLoopsTheirLength) {
  EXPECT_FLOAT_EQ(PitchOf("A4"), 440);
  EXPECT_NEAR(PitchOf("C#5"), 554.37f, 0.01f);
  EXPECT_FLOAT_EQ(PitchOf("Bb3"), PitchOf("A#3"));
  EXPECT_EQ(PitchOf("H4"), 0);
  // The note ends at 0.9 + 0.5 = 1.4 s, but a loop of 1 s keeps its length whatever hangs over.
  const Tone late{.start = 0.9f, .length = 0.5f};
  EXPECT_NEAR(AudioClip(Synthesize({late}), "").Length(), 1.4f, 1e-3f);
  EXPECT_NEAR(MusicOf({late}, 1, "")->Length(), 1, 1e-3f);
}

// Its tone is where it resembles itself most after twenty periods.
TEST(Synthesis, PluckedStringsAreInTune) {
  for (const char* note : {"A2", "E4", "B4", "F#5", "A5"}) {
    const float pitch = PitchOf(note);
    AudioClip clip(Synthesize({{.instrument = Instrument::pluck, .pitch = pitch, .endPitch = pitch, .length = 2}}), "");
    clip.LoadAudioData();
    std::vector<float> samples(2 * static_cast<size_t>(clip.FrameCount()));
    clip.NewFeed()->Read(samples.data(), samples.size() / 2);
    // Multiplies the wave by itself, shifted by some frames; the sum peaks where the periods line
    // up. The first 2000 frames, with the pluck, are left out.
    const auto likeness = [&](int shift) {
      double sum = 0;
      for (int i = 2000; i < 10000; ++i) sum += samples[2 * i] * samples[2 * (i + shift)];
      return sum;
    };
    // Over twenty periods an error in pitch adds up twentyfold, so whole frames measure it finely.
    // The reach is 20 / 80, a quarter of a period, which keeps the search away from the
    // neighbouring peaks.
    const auto expected = static_cast<float>(clip.SampleRate()) * 20 / pitch;
    const int near = static_cast<int>(expected), reach = static_cast<int>(expected / 80);
    int best = near - reach;
    for (int shift = best; shift <= near + reach; ++shift)
      if (likeness(shift) > likeness(best)) best = shift;
    // Fits a parabola through the best shift and its two neighbours; its top gives the fraction of
    // a frame.
    const double before = likeness(best - 1), at = likeness(best), after = likeness(best + 1);
    const double shift = best + (before - after) / (before - 2 * at + after) / 2;
    EXPECT_NEAR(1200 * std::log2(expected / shift), 0, 3) << note << ", in cents";
  }
}

TEST(Synthesis, NeitherTheEndsNorTheSeamOfALoopCrack) {
  // Three equal notes of loudness 0.9 could add up to 2.7, so the sum has to be held within 1. In
  // the loop of 0.5 s their 0.7 s also run 0.2 s past the seam.
  const Tone breath{.instrument = Instrument::flute, .pitch = 220, .endPitch = 220, .length = 0.7f, .loudness = 0.9f};
  const auto once = std::make_shared<AudioClip>(Synthesize({breath, breath, breath}), "");
  const auto music = MusicOf({breath, breath, breath}, 0.5f, "");
  for (const auto& clip : {once, music}) {
    clip->LoadAudioData();
    const auto feed = clip->NewFeed();
    const auto half = static_cast<size_t>(clip->FrameCount());
    // Room for two passes of two channels. The second is read after Rewind and laid right behind
    // the first, so the check below also crosses the seam.
    std::vector<float> samples(4 * half);
    feed->Read(samples.data(), half);
    feed->Rewind();
    feed->Read(samples.data() + 2 * half, half);
    float last = 0;
    for (size_t i = 0; i < samples.size(); i += 2) {
      ASSERT_NEAR(samples[i], last, 0.15f) << "a crack at " << i;
      last = samples[i];
    }
    EXPECT_LE(std::ranges::max(samples), 1) << "too loud together";
  }
}

}  // namespace
}  // namespace game
