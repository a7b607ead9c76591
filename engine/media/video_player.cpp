/*
 * Plays a film by giving orders to a decoder and passing its events on. Once a frame OnUpdate
 * fetches the current picture from the decoder, collects the events reported meanwhile and hands
 * them one by one to Tell, which brings the player's own state up to date before the listeners
 * hear of them. In a build without HAVE_MPV the decoder is a black picture that ends after one
 * second of playing.
 */
#include "engine/media/video_player.h"

#include <algorithm>

#include "engine/base/files.h"
#include "engine/base/text.h"
#include "engine/draw/texture.h"
#include "engine/run/time.h"

namespace engine {
namespace {

class DarkVideo final : public VideoDecoder {
 public:
  void SetPlaying(bool isPlaying) override { isPlaying_ = isPlaying; }
  void Rewind() override { time_ = 0; }
  void SetVolume(float) override {}

  // The first call only makes the picture and reports both start events; time counts from the next
  // call on. With steps of 0.4 s the clock reads 0.4, 0.8, 1.2, so the third one reports the end.
  // After that the clock stands still until Rewind, which keeps the event from being reported
  // again.
  std::shared_ptr<Texture> Update(float seconds, const Report& report) override {
    if (!picture_) {
      picture_ = std::make_shared<Texture>(640, 360, "video");
      picture_->Fill(0, 0, 640, 360, {0, 0, 0, 1});
      report(VideoEvent::ReadyToPlay, "");
      report(VideoEvent::FirstFrameReady, "");
    } else if (isPlaying_ && time_ < LENGTH) {
      time_ += seconds;
      if (time_ >= LENGTH) report(VideoEvent::FinishedPlaying, "");
    }
    return picture_;
  }

 private:
  static constexpr float LENGTH = 1;
  std::shared_ptr<Texture> picture_;
  bool isPlaying_ = false;
  float time_ = 0;
};

}  // namespace

bool IsFilmAddress(const std::string& location) {
  const auto begins = [&](std::string_view with) { return EqualsIgnoreCase(location.substr(0, with.size()), with); };
  if (begins("https://") || begins("http://")) return true;
  // The slash after the folder keeps out a neighbour whose name merely begins the same way.
  return location.starts_with(DataDirectory() + "/") && !Contains(location, "/../");
}

std::unique_ptr<VideoDecoder> OpenDarkVideo(const std::string&) {
  return std::make_unique<DarkVideo>();
}

#ifndef HAVE_MPV
std::unique_ptr<VideoDecoder> OpenVideo(const std::string& location) {
  return OpenDarkVideo(location);
}
#endif

void VideoPlayer::OpenMedia(const std::string& location, bool autoPlay) {
  CloseMedia();
  location_ = location;
  decoder_ = opener(location);
  // The volume outlives CloseMedia, so a new decoder has to be told of it. The opener must return
  // a decoder, as it is used here at once.
  decoder_->SetVolume(volume_);
  if (autoPlay) Play();
}

void VideoPlayer::CloseMedia() {
  decoder_ = nullptr;
  location_.clear();
  picture_ = nullptr;
  isOpened_ = isPlaying_ = isFinished_ = false;
}

void VideoPlayer::Play() {
  if (!decoder_) return;
  if (isFinished_) Rewind();
  isPlaying_ = true;
  decoder_->SetPlaying(true);
}

void VideoPlayer::Pause() {
  isPlaying_ = false;
  if (decoder_) decoder_->SetPlaying(false);
}

void VideoPlayer::Stop() {
  Pause();
  Rewind();
}

void VideoPlayer::Rewind() {
  isFinished_ = false;
  if (decoder_) decoder_->Rewind();
}

void VideoPlayer::SetVolume(float volume) {
  volume_ = std::clamp(volume, 0.0f, 1.0f);
  if (decoder_) decoder_->SetVolume(volume_);
}

int VideoPlayer::Width() const {
  return picture_ ? picture_->Width() : 0;
}
int VideoPlayer::Height() const {
  return picture_ ? picture_->Height() : 0;
}

void VideoPlayer::OnUpdate() {
  if (!decoder_) return;
  std::vector<std::pair<VideoEvent, std::string>> news;
  // Events are only collected while the decoder runs: a listener may close the film, which would
  // destroy the decoder in the middle of its own Update.
  picture_ = decoder_->Update(GameTime().UnscaledDeltaTime(),
                              [&](VideoEvent event, const std::string& error) { news.emplace_back(event, error); });
  for (const auto& [event, error] : news) {
    if (!decoder_) return;  // a listener closed it
    Tell(event, error);
  }
}

void VideoPlayer::Tell(VideoEvent event, const std::string& error) {
  if (event == VideoEvent::ReadyToPlay) isOpened_ = true;
  // A looping film starts again without a word to the listeners, and isPlaying_ stays true.
  if (event == VideoEvent::FinishedPlaying && loop) {
    decoder_->Rewind();
    return;
  }
  if (event == VideoEvent::FinishedPlaying || event == VideoEvent::Error) {
    isPlaying_ = false;
    // An error leaves this false, so a later Play does not rewind.
    isFinished_ = event == VideoEvent::FinishedPlaying;
    decoder_->SetPlaying(false);
  }
  const auto listeners = listeners_;  // one may remove them
  for (const Listener& listener : listeners) listener(*this, event, error);
}

}  // namespace engine
