/*
 * Turns bank types, character ids and title names into the bank and event names that AudioManager
 * understands, and hands the work on to it. A voice needs its bank loaded before it is played, and
 * the unloading must build the same name again to end the same use. Music is first looked up among
 * the playing sounds, so that a track already running is left alone. The sample player at the end
 * keeps the handles of its sounds between calls, and uses them to hold back or stop a sample.
 */
#include "game/services/assets/audio_utils.h"

#include <algorithm>
#include <map>
#include <utility>

#include "engine/base/text.h"
#include "engine/run/loop_state.h"
#include "engine/run/time.h"
#include "game/base/numbers/legacy_random.h"
#include "game/services/app/first_play_helper.h"
#include "game/services/data/static_data.h"
#include "game/services/server/api_clock.h"

namespace game {
namespace {

std::vector<std::string> NamesOf(std::initializer_list<AudioBankType> banks) {
  std::vector<std::string> names;
  for (AudioBankType bank : banks) names.push_back(GetBankName(bank));
  return names;
}

std::vector<std::string> BattleVoiceBanks(const std::vector<std::string>& voiceIds) {
  std::vector<std::string> names;
  for (const std::string& id : voiceIds) names.push_back(GetBankName(id, AudioDynamicBankType::BATTLE));
  return names;
}

// Only the part between the first and the second point counts: "a.b.c" gives "b".
std::string TitleCallBank(std::string_view titleCallName) {
  const std::vector<std::string> parts = Split(titleCallName, ".");
  return parts.size() > 1 ? parts[1] : std::string();
}

struct MainVoices {
  // Holds the number of the clip last played from the bank of that voice. With std::less<> a
  // string_view can be looked up without building a string.
  std::map<std::string, int, std::less<>> lastPlayed;  // by voice
  LegacyRandom random;
};

void Stop(const Handle<AudioSource>& source) {
  if (source) source->Stop();
}

// The handle is a copy, as the steps run on after the caller's variable may be gone. A null handle
// is not playing, so the wait then ends at once.
Steps WaitForEnd(Handle<AudioSource> source) {
  while (AudioManager::IsPlaying(source)) co_yield NEXT_FRAME;
}

// The name is a copy because it is needed again after both waits. The bank is given back only
// after the sound has ended.
Task<> PlayTitleCallOnce(std::string name) {
  const auto load = AudioUtils::LoadTitleCall(name);
  co_await load;
  if (load->HasError()) co_return;
  co_await WaitForEnd(AudioUtils::PlayTitleCall(name));
  AudioUtils::UnloadTitleCall(name);
}

}  // namespace

// --- Banks

std::shared_ptr<AudioLoadBanksOperation> AudioUtils::LoadBanks(std::vector<std::string> bankNames) {
  return StartOperation<AudioLoadBanksOperation>(std::move(bankNames));
}

std::shared_ptr<AudioLoadBanksOperation> AudioUtils::LoadBanks(std::initializer_list<AudioBankType> banks) {
  return LoadBanks(NamesOf(banks));
}

std::shared_ptr<AudioLoadBanksOperation> AudioUtils::LoadBanksOfFirstMinutes() {
  return LoadBanks({AudioBankType::EMBED_GLOBAL, AudioBankType::EMBED_BGM, AudioBankType::EMBED_OPENING});
}

void AudioUtils::UnloadBanks(const std::vector<std::string>& bankNames) {
  // A name listed twice gives back two uses, so the list has to match what was loaded.
  for (const std::string& name : bankNames) AudioManager::UnloadBank(name);
}

void AudioUtils::UnloadBanks(std::initializer_list<AudioBankType> banks) {
  UnloadBanks(NamesOf(banks));
}

std::shared_ptr<AudioLoadBankOperation> AudioUtils::LoadMainVoiceBank(std::string_view charaId) {
  return AudioManager::LoadBankAsync(GetBankName(charaId, AudioDynamicBankType::MAIN));
}

void AudioUtils::UnloadMainVoiceBank(std::string_view charaId) {
  AudioManager::UnloadBank(GetBankName(charaId, AudioDynamicBankType::MAIN));
}

std::shared_ptr<AudioLoadBanksOperation> AudioUtils::LoadBattleVoiceBanks(const std::vector<std::string>& voiceIds) {
  return LoadBanks(BattleVoiceBanks(voiceIds));
}

void AudioUtils::UnloadBattleVoiceBanks(const std::vector<std::string>& voiceIds) {
  UnloadBanks(BattleVoiceBanks(voiceIds));
}

std::shared_ptr<AudioLoadBankOperation> AudioUtils::LoadTitleCall(std::string_view titleCallName) {
  return AudioManager::LoadBankAsync(TitleCallBank(titleCallName));
}

void AudioUtils::UnloadTitleCall(std::string_view titleCallName) {
  AudioManager::UnloadBank(TitleCallBank(titleCallName));
}

Handle<AudioSource> AudioUtils::PlayTitleCall(std::string_view titleCallName) {
  return AudioManager::PlayAudioEvent(ToLower(Replace(TitleCallBank(titleCallName), "_", "")));
}

// --- Music

Handle<AudioSource> AudioUtils::PlayBGM(std::string_view name) {
  const Handle<AudioSource> playing = AudioManager::FindPlaying(name);
  if (playing) return playing;
  // The returned steps are dropped on purpose: the music stops at the call itself, and only the
  // wait for silence is skipped.
  StopBGM();
  return AudioManager::PlayAudioEvent(name);
}

Steps AudioUtils::StopAndPlayBGM(std::string name) {
  // This has to come before the stop, or the track asked for would itself be stopped and begun
  // again.
  if (AudioManager::FindPlaying(name)) co_return;
  co_yield StopBGM();
  AudioManager::PlayAudioEvent(name);
}

std::string AudioUtils::GetPlayingBGMName() {
  for (const Handle<AudioSource>& source : AudioManager::GetPlayingEventsWithType(AudioType::BGM)) {
    if (source) return source->Clip()->Name();
  }
  return {};
}

Task<> AudioUtils::FadeBGMVolume(float from, float to, float duration) {
  for (float time = 0; time < duration;) {
    time += GameTime().DeltaTime();
    // A long last frame may pass the end; the limit of 1 keeps the volume from overshooting `to`.
    SetBGMVolume(from + (to - from) * std::min(time / duration, 1.0f));
    co_await NextFrame();
  }
  // With a duration of 0 the loop and its division are skipped, and this alone sets the volume.
  SetBGMVolume(to);
}

// --- Sound effects and voices

std::string AudioUtils::VoiceAudioName(std::string_view voiceId, std::string_view voiceType) {
  // "g5892c" and "detail" give "g5892c_detail".
  return std::string(voiceId) + "_" + std::string(voiceType);
}

Handle<AudioSource> AudioUtils::PlayBattleVoice(std::string_view voiceId, std::string_view voiceType) {
  const std::string name = VoiceAudioName(voiceId, voiceType);  // not every voice has words for everything
  return AudioManager::IsPlayableAudioEvent(name) ? AudioManager::PlayAudioEvent(name) : nullptr;
}

Handle<AudioSource> AudioUtils::PlayMainVoice(std::string_view voiceId) {
  return AudioManager::PlayAudioEvent(VoiceAudioName(voiceId, "detail"));
}

// Gathers the clips that can be played, leaves out the one played last, and draws from the rest.
// With clips 0, 1 and 2 and 1 played last, the candidates are 0 and 2. Null comes back when the
// bank is not loaded or has nothing to play.
Handle<AudioSource> AudioUtils::PlayRandomMainVoice(std::string_view voiceId, int count) {
  const auto bank = AudioManager::GetAudioClipBundler(GetBankName(voiceId, AudioDynamicBankType::MAIN));
  if (!bank) return nullptr;
  MainVoices& voices = LoopState<MainVoices>();
  const auto last = voices.lastPlayed.find(voiceId);
  std::vector<int> playable, candidates;
  // A count beyond the bank's clips is cut down to them; one of 0 or less leaves the list empty.
  for (int i = 0; i < std::min(count, bank->GetClipCount()); ++i) {
    if (!bank->GetClipInfo(i).clip) continue;
    playable.push_back(i);
    if (last == voices.lastPlayed.end() || last->second != i) candidates.push_back(i);
  }
  if (playable.empty()) return nullptr;
  // The only playable clip was also the last one, so here it may repeat.
  if (candidates.empty()) candidates = playable;
  // The draw is a position among the candidates, not a clip number: of 0 and 2, position 1 means
  // clip 2.
  const int chosen = candidates[static_cast<size_t>(voices.random.Next(static_cast<int>(candidates.size())))];
  voices.lastPlayed.insert_or_assign(std::string(voiceId), chosen);
  return AudioManager::PlayAudioEvent(bank->GetClipInfo(chosen).clip->Name());
}

Handle<AudioSource> AudioUtils::PlayDiagnosisVoice(int resultId, bool isDecision) {
  return AudioManager::PlayAudioEvent(
      VoiceAudioName(Diagnosis::GetCharaId(resultId), isDecision ? Diagnosis::DECISION : Diagnosis::SELECT));
}

void AudioUtils::MuteAll(bool isMute) {
  MuteSE(isMute);
  MuteBGM(isMute);
  MuteVOICE(isMute);
}

// --- What the server decides

std::string HomeBGM::Current() {
  const auto name = StaticData::Instance().HomeSetting.GetEventHomeBGM(APIClock::Now());
  // A blank name counts as none, so the home screen falls back to its usual music.
  return name && !IsBlank(*name) ? *name : "mus120";
}

std::string HomeBgTexture::Current() {
  return StaticData::Instance().HomeSetting.GetEventHomeBGTexture(APIClock::Now()).value_or("202401");
}

void TitleCallPlayer::Start() {
  if (FirstPlayHelper::Status() != FirstPlayStatus::COMPLETED) return;
  const auto name = StaticData::Instance().TitleCall.Name(APIClock::Now());
  if (name) Forget(PlayTitleCallOnce(*name));
}

// --- Samples

Task<> AudioVolumeSamplePlayer::LoadAudio() {
  // The operation is kept as well as returned, since HasVoice asks it whether the loading is over.
  return voice_ = AudioUtils::LoadMainVoiceBank(VOICE_BANK);
}

bool AudioVolumeSamplePlayer::HasVoice() const {
  return voice_ && !voice_->keepWaiting();
}

void AudioVolumeSamplePlayer::UnloadAudio() {
  AudioUtils::UnloadMainVoiceBank(VOICE_BANK);
}

void AudioVolumeSamplePlayer::PlaySE() {
  // A slider calls this for each small move; a sample still sounding is left to finish instead of
  // being started over.
  if (!AudioManager::IsPlaying(seSource_)) seSource_ = AudioManager::PlayAudioEvent(SE::TAP_SELECT());
}

void AudioVolumeSamplePlayer::PlayVoice() {
  if (!HasVoice() || AudioManager::IsPlaying(voiceAudioSource_)) return;
  // Both samples use the same event, so the film's has to end before this one begins.
  Stop(movieSoundSource_);
  voiceAudioSource_ = AudioManager::PlayAudioEvent(VOICE_NAME);
}

void AudioVolumeSamplePlayer::StopVoice() {
  Stop(voiceAudioSource_);
}

Task<> AudioVolumeSamplePlayer::PlayMovieSound() {
  Stop(voiceAudioSource_);
  if (HasVoice() && !AudioManager::IsPlaying(movieSoundSource_))
    movieSoundSource_ = AudioManager::PlayAudioEvent(VOICE_NAME);
  // Everything above has run by the time the caller gets the task, which only waits. If the sample
  // was playing already, it waits for that one; without a sound it ends at once.
  return WaitForEnd(movieSoundSource_);
}

void AudioVolumeSamplePlayer::StopAllAudios() {
  Stop(voiceAudioSource_);
  Stop(movieSoundSource_);
  Stop(seSource_);
}

}  // namespace game
