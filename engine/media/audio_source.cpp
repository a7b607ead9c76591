/*
 * Plays one clip at a time as a component of the scene. Play loads the clip, asks the running
 * output for a voice and keeps it, so that later changes of volume and loop reach the sound on its
 * way. Disabling the component stops it.
 */
#include "engine/media/audio_source.h"

#include <algorithm>

#include "engine/base/log.h"
#include "engine/bundles/asset_bundle.h"
#include "engine/media/audio_mixer.h"

namespace engine {

void AudioSource::SetClip(std::shared_ptr<AudioClip> clip) {
  if (clip != clip_) Stop();
  clip_ = std::move(clip);
}

void AudioSource::SetVolume(float volume) {
  volume_ = std::clamp(volume, 0.0f, 1.0f);
  if (voice_) voice_->SetVolume(volume_);
}

void AudioSource::SetLoop(bool loop) {
  loop_ = loop;
  if (voice_) voice_->SetLoop(loop_);
}

void AudioSource::Play() {
  // The old sound ends even when the next line then refuses to start a new one.
  Stop();
  if (!clip_ || !GameAudio() || !IsActiveAndEnabled()) return;
  try {
    clip_->LoadAudioData();
    voice_ = GameAudio()->Play(*clip_, group_, volume_, loop_);
  } catch (const AudioError& error) {
    LogError("The sound " + clip_->Name() + " cannot be played: " + error.what());
  }
}

void AudioSource::Stop() {
  // The output's list holds the voice too, so music can still fade after it is let go here.
  if (voice_) voice_->Stop();
  voice_ = nullptr;
}

void AudioSource::CopyFrom(const AudioSource& original, const Copies&) {
  // The voice is left out, so that a copy does not steer the original's sound.
  playOnStart = original.playOnStart;
  clip_ = original.clip_;
  group_ = original.group_;
  volume_ = original.volume_;
  loop_ = original.loop_;
}

void AudioSource::OnEnable() {
  if (playOnStart) Play();
}

void RegisterAudioAssets() {
  RegisterAssetType<AudioClip>(
      {.kinds = {"sound"},
       .make = [](AssetSource& source) { return std::make_shared<AudioClip>(std::move(source.bytes), source.name); },
       .anyThread = true,
       .empty = [](AudioClip& clip) { clip.UnloadAudioData(); }});
  RegisterAssetType<AudioMixer>({.kinds = {"data"}, .make = [](AssetSource& source) {
                                   return std::make_shared<AudioMixer>(JsonNode::Parse(source.bytes));
                                 }});
}

}  // namespace engine
