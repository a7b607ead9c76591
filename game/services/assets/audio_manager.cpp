/*
 * Plays sound events from the loaded banks and keeps volume, mute and bank use for the whole game.
 * All state sits in one shared Sounds record: banks are counted by their loads, and each type of
 * sound has a list of its running sources. PlayAudioEvent finds the event, adds a source to the
 * manager's object and lists it; OnUpdate later removes the sources that have ended. Initialize
 * must have loaded the mixer before anything can be heard or any volume set, and TearDown undoes
 * that.
 */
#include "game/services/assets/audio_manager.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <map>

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/media/audio_mixer.h"
#include "engine/run/loop_state.h"
#include "engine/run/time.h"
#include "game/services/app/application_lock.h"
#include "game/services/assets/asset_bundle_utils.h"
#include "game/services/assets/sounds.h"

namespace game {
namespace {

constexpr std::string_view MIXER_BUNDLE = "audioengine/mixer";
// Every type must be listed here: the channels are sized by this array, and the loops over it
// reset, sweep and silence them.
constexpr AudioType TYPES[] = {AudioType::BGM, AudioType::JINGLE, AudioType::SE, AudioType::VOICE};

// All sounds of one type.
struct Channel {
  std::vector<Handle<AudioSource>> playing;  // in the order in which they were started
  // Linear, from 0 to 1, and kept while the type is muted, so that the sound returns at the same
  // level.
  float volume = 1;
  bool isMute = false;
};

struct Sounds {
  Handle<AudioManager> manager;
  std::shared_ptr<AudioMixer> mixer;
  std::map<std::string, std::string> bankList;              // bank names and their bundles
  std::map<std::string, std::shared_ptr<AudioBank>> banks;  // those that are loading too
  std::vector<std::shared_ptr<AudioBank>> loadedBanks;      // the first that knows an event plays it
  std::array<Channel, std::size(TYPES)> channels;
  std::map<std::string, float, std::less<>> effectTimes;  // when each effect last began
  float ducking = 0;                                      // decibels by which a jingle lowers the music

  // Relies on the values of AudioType running from 0 without gaps.
  Channel& operator[](AudioType type) { return channels[static_cast<size_t>(type)]; }
};

Sounds& SharedSounds() {
  return LoopState<Sounds>();
}

const AudioSettings* FindEvent(std::string_view eventName) {
  for (const auto& bank : SharedSounds().loadedBanks) {
    // No null check is needed for clips: OnLoadBankOperationFinished lists a bank only when it has
    // them.
    if (const AudioSettings* settings = bank->clips->Find(eventName)) return settings;
  }
  return nullptr;
}

// An effect that begins twice at once would only be louder.
Handle<AudioSource> FindJustBegun(std::string_view effect) {
  constexpr float AT_ONCE = 0.03f;  // seconds
  auto& times = SharedSounds().effectTimes;
  const float now = GameTime().UnscaledTime();
  const auto last = times.find(effect);
  // The time is not renewed here, so the span counts from the first start: after a start at 10.00,
  // one at 10.02 gets the running source and one at 10.05 begins anew. If the earlier source has
  // already stopped, null comes back and the caller starts a new one.
  if (last != times.end() && now - last->second < AT_ONCE) return AudioManager::FindPlaying(effect);
  times.insert_or_assign(std::string(effect), now);
  return nullptr;
}

Steps WaitForSilence(AudioType type) {
  while (AudioManager::IsPlayingWithType(type)) co_yield NEXT_FRAME;
}

// Jingles are as loud as the sound effects.
void ApplyVolume(AudioType type) {
  const Channel& channel = SharedSounds()[type];
  float decibels = channel.isMute ? -80 : AudioManager::volumeDB(channel.volume);
  if (type == AudioType::BGM) decibels += SharedSounds().ducking;
  AudioMixer& mixer = *SharedSounds().mixer;
  mixer.SetFloat(ToLower(EnumName(type)), decibels);
  if (type == AudioType::SE) mixer.SetFloat("jingle", decibels);
}

// Music makes room for a jingle.
void Duck() {
  constexpr float DEPTH = -12, SECONDS_DOWN = 0.1f, SECONDS_UP = 0.5f;
  Sounds& sounds = SharedSounds();
  const bool isJingling = AudioManager::IsPlayingWithType(AudioType::JINGLE);
  // The music falls by 120 dB per second and rises by 24. In a frame of 0.02 seconds, that is 2.4
  // dB down or 0.48 dB up, until the clamp stops it at -12 or 0.
  const float before = sounds.ducking, perSecond = isJingling ? DEPTH / SECONDS_DOWN : -DEPTH / SECONDS_UP;
  sounds.ducking = std::clamp(before + perSecond * GameTime().UnscaledDeltaTime(), DEPTH, 0.0f);
  // The mixer is left alone in frames where the ducking stays the same.
  if (sounds.ducking != before && sounds.mixer) ApplyVolume(AudioType::BGM);
}

}  // namespace

void AudioManager::OnCreate() {
  SharedSounds().manager = this;
}

// Whoever has plugged in his headphones comes back to the window.
void AudioManager::OnFocus(bool isFocused) {
  if (isFocused && GameAudio()) GameAudio()->LookForDevice();
}

// Takes away the sources that have ended.
void AudioManager::OnUpdate() {
  Duck();
  for (AudioType type : TYPES) {
    std::erase_if(SharedSounds()[type].playing, [&](const Handle<AudioSource>& source) {
      // The handle is empty when the source has already gone by other means; only the entry is
      // left to drop.
      if (!source) return true;
      if (source->IsPlaying()) return false;
      if (type == AudioType::BGM && source->Clip()) source->Clip()->UnloadAudioData();  // music is large
      source->RemoveFromObject();
      return true;
    });
  }
}

// Lists the available banks and loads the mixer. Without a mixer the callback is called, if there
// is one, and IsInitialized stays false.
Steps AudioManager::Initialize(std::function<void()> errorCallback) {
  ApplicationLock::SetProgressOnLockStage(75);
  Sounds& sounds = SharedSounds();
  sounds.bankList.clear();
  for (const std::string& bundle : AssetBundleUtils::GetAudioBankAssetNames()) {
    // The bank's name is what follows the last slash: "audio/bank/global" gives "global". Without
    // a slash the whole name is used, because npos + 1 wraps to 0. If two bundles end alike, the
    // first is kept.
    sounds.bankList.emplace(bundle.substr(bundle.rfind('/') + 1), bundle);
  }
  ApplicationLock::SetProgressOnLockStage(77);
  const auto load = AssetBundleManager::LoadAssetAsync<AudioMixer>(MIXER_BUNDLE, "mixer", LoadAssetType::Asset, true);
  ApplicationLock::SetProgressOnLockStage(80);
  co_yield load;
  sounds.mixer = load->GetAsset<AudioMixer>();
  if (!sounds.mixer) {
    if (errorCallback) errorCallback();
    co_return;
  }
  for (AudioType type : TYPES) sounds[type].volume = 1, sounds[type].isMute = false;
  ApplicationLock::SetProgressOnLockStage(87);
}

bool AudioManager::IsInitialized() {
  return SharedSounds().mixer != nullptr;
}

Steps AudioManager::TearDown() {
  Sounds& sounds = SharedSounds();
  for (AudioType type : TYPES) {
    for (const Handle<AudioSource>& source : sounds[type].playing) {
      if (source) source->RemoveFromObject();
    }
    sounds[type].playing.clear();
  }
  sounds.loadedBanks.clear();
  sounds.banks.clear();  // whatever is still loading now loads for nobody
  // From here on PlayAudioEvent returns null, and SetVolume and SetMute do nothing until the next
  // Initialize.
  sounds.mixer = nullptr;
  co_yield NEXT_FRAME;  // the sources are gone
}

std::string AudioManager::GetAssetBundleNameFromBankName(std::string_view bankName) {
  const auto found = SharedSounds().bankList.find(std::string(bankName));
  // The empty name is what AudioLoadBankOperation recognizes as an invalid bank. The name must
  // match exactly; LoadBankAsync passes it in small letters.
  return found == SharedSounds().bankList.end() ? "" : found->second;
}

// Names are compared in small letters, so "GLOBAL" and "global" share one bank. A second request
// raises the count and starts an operation that only waits, even if the bank is still loading.
std::shared_ptr<AudioLoadBankOperation> AudioManager::LoadBankAsync(std::string_view bankName) {
  const std::string name = ToLower(bankName);
  const auto found = SharedSounds().banks.find(name);
  if (found != SharedSounds().banks.end()) {
    ++found->second->referencedCount;
    return StartOperation<AudioLoadBankOperation>(found->second, false);
  }
  auto bank = std::make_shared<AudioBank>();
  bank->name = name;
  bank->assetBundleName = GetAssetBundleNameFromBankName(name);
  // Entered before the load starts, so that requests made meanwhile find it. Unknown names are not
  // entered, and each request for one fails by itself.
  if (!bank->assetBundleName.empty()) SharedSounds().banks[name] = bank;
  return StartOperation<AudioLoadBankOperation>(bank, true);
}

void AudioManager::OnLoadBankOperationFinished(const std::shared_ptr<AudioBank>& bank) {
  const auto found = SharedSounds().banks.find(bank->name);
  // The bank may have been dropped by TearDown while it was loading, or replaced by a newer one of
  // the same name. Comparing the pointers keeps a late result from touching that one.
  if (found == SharedSounds().banks.end() || found->second != bank) return;
  if (bank->clips) {
    SharedSounds().loadedBanks.push_back(bank);
  } else {
    SharedSounds().banks.erase(found);  // the next load begins anew
  }
}

void AudioManager::UnloadBank(std::string_view bankName) {
  const auto found = SharedSounds().banks.find(ToLower(bankName));
  if (found == SharedSounds().banks.end()) return;
  // This copy keeps the bank and its clips alive while its entries are erased below.
  const std::shared_ptr<AudioBank> bank = found->second;
  // A loaded bank goes with its last use: after two loads, the first unload only lowers the count.
  if (!bank->clips || --bank->referencedCount > 0) return;
  for (Channel& channel : SharedSounds().channels) {
    for (const Handle<AudioSource>& source : channel.playing) {
      const auto isPlayed = [&](const AudioSettings& settings) { return source->Clip() == settings.clip; };
      // Sources are matched by the clip itself and not by name, so an event of the same name from
      // another bank plays on. They are only stopped here; OnUpdate removes them.
      if (source && source->Clip() && std::ranges::any_of(bank->clips->ClipInfos(), isPlayed)) source->Stop();
    }
  }
  std::erase(SharedSounds().loadedBanks, bank);
  SharedSounds().banks.erase(found);
}

// Null both for an unknown bank and for one that is still loading.
std::shared_ptr<AudioClipBundler> AudioManager::GetAudioClipBundler(std::string_view bankName) {
  const auto found = SharedSounds().banks.find(ToLower(bankName));
  return found == SharedSounds().banks.end() ? nullptr : found->second->clips;
}

bool AudioManager::IsPlayableAudioEvent(std::string_view eventName) {
  return FindEvent(eventName) != nullptr;
}

bool AudioManager::IsEmptyAudio(std::string_view eventName) {
  const AudioSettings* settings = FindEvent(eventName);
  // An event that no loaded bank can play counts as empty.
  return !settings || settings->clip->Length() == 0.1f;
}

// Starts an event and returns its source, or null if it cannot be played. For a sound effect that
// has just begun, the result may be a source that was already running.
Handle<AudioSource> AudioManager::PlayAudioEvent(std::string_view eventName) {
  Sounds& sounds = SharedSounds();
  const AudioSettings* settings = FindEvent(eventName);
  // Silent while no bank is loaded at all, and for an empty name.
  if (!settings && !eventName.empty() && !sounds.loadedBanks.empty())
    LogInfo("Sound to be described, or its bank to be loaded: " + std::string(eventName));
  if (!settings || !sounds.manager || !sounds.mixer) return nullptr;  // never past the player's volumes
  const AudioType type = settings->internalAudioType;
  if (type == AudioType::SE) {
    if (const Handle<AudioSource> playing = FindJustBegun(eventName)) return playing;
  }
  auto& source = sounds.manager->Object().AddComponent<AudioSource>();
  source.SetClip(settings->clip);
  // The group follows the type and the clip's channels, for example "SE_MONO".
  source.SetGroup(sounds.mixer->FindGroup(settings->TargetGroup()));
  source.SetVolume(settings->startVolume);
  source.SetLoop(type == AudioType::BGM && Jingle::CanLoop(eventName));
  // Listing the source is what lets OnUpdate remove it and lets the Stop and Find functions reach
  // it.
  sounds[type].playing.push_back(&source);
  source.Play();
  return &source;
}

Handle<AudioSource> AudioManager::FindPlaying(std::string_view eventName) {
  for (const Channel& channel : SharedSounds().channels) {
    for (const Handle<AudioSource>& source : channel.playing) {
      if (IsPlaying(source) && source->Clip()->Name() == eventName) return source;
    }
  }
  return nullptr;
}

// A source counts until it is gone or OnUpdate has removed it, even if it has already stopped.
bool AudioManager::IsPlayingWithType(AudioType type) {
  return std::ranges::any_of(SharedSounds()[type].playing, [](const auto& source) { return bool(source); });
}

const std::vector<Handle<AudioSource>>& AudioManager::GetPlayingEventsWithType(AudioType type) {
  return SharedSounds()[type].playing;
}

// The sources are stopped during the call itself, as this is no coroutine; the returned steps only
// wait until OnUpdate has cleared them away.
Steps AudioManager::StopAudioSourcesWithType(AudioType type) {
  for (const Handle<AudioSource>& source : SharedSounds()[type].playing) {
    if (source) source->Stop();
  }
  return WaitForSilence(type);
}

void AudioManager::SetVolume(AudioType type, float volume) {
  // The negated range also rejects a value that is not a number.
  if (!IsInitialized() || !(volume >= 0 && volume <= 1)) return;
  SharedSounds()[type].volume = volume;
  // While muted, the new volume is only stored; SetMute applies it when the mute ends.
  if (!SharedSounds()[type].isMute) ApplyVolume(type);
}

void AudioManager::SetMute(AudioType type, bool isMute) {
  if (!IsInitialized()) return;
  SharedSounds()[type].isMute = isMute;
  ApplyVolume(type);
}

float AudioManager::volumeDB(float volume) {
  // Full volume is 0 dB, 0.1 is -20 and 0 is -80. The inner clamp keeps the logarithm away from
  // zero, where it would be minus infinity.
  return std::clamp(20 * std::log10(std::clamp(volume, 0.0001f, 1.0f)), -80.0f, 0.0f);
}

}  // namespace game
