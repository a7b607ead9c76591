// The component that plays films. With libmpv at build time they are seen and heard; without it there is a dark picture
// that reports everything in the right order and ends after a moment.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/run/component.h"

namespace engine {

class Texture;

enum class VideoEvent { ReadyToPlay, FirstFrameReady, FinishedPlaying, Error };

// What decodes the film and keeps its sound in step.
class VideoDecoder {
 public:
  using Report = std::function<void(VideoEvent event, const std::string& error)>;

  virtual ~VideoDecoder() = default;
  virtual void SetPlaying(bool isPlaying) = 0;
  virtual void Rewind() = 0;
  virtual void SetVolume(float volume) = 0;
  // Once a frame: reports what has happened and returns the picture, which stays the same object while its size does.
  virtual std::shared_ptr<Texture> Update(float seconds, const Report& report) = 0;
};

// Films come from web servers and from the program's own data folder: only there may a server's word lead.
bool IsFilmAddress(const std::string& location);

using VideoOpener = std::function<std::unique_ptr<VideoDecoder>(const std::string& location)>;
std::unique_ptr<VideoDecoder> OpenVideo(const std::string& location);      // with libmpv if the program has it
std::unique_ptr<VideoDecoder> OpenDarkVideo(const std::string& location);  // the stand-in

class VideoPlayer : public Component {
 public:
  using Listener = std::function<void(VideoPlayer& player, VideoEvent event, const std::string& error)>;

  bool loop = false;
  VideoOpener opener = OpenVideo;

  void OpenMedia(const std::string& location, bool autoPlay);  // a path or an address; closes what was open
  void CloseMedia();
  void Play();  // after the end: from the beginning
  void Pause();
  void Stop();  // and rewinds
  void Rewind();
  void SetVolume(float volume);  // 0 to 1

  const std::string& MediaPath() const { return location_; }  // empty while nothing is open
  bool IsOpened() const { return isOpened_; }                 // it has reported that it is ready
  bool IsPlaying() const { return isPlaying_; }
  bool IsFinished() const { return isFinished_; }
  int Width() const;  // 0 until the first picture
  int Height() const;
  const std::shared_ptr<Texture>& Picture() const { return picture_; }

  // Called on the main thread, during the update of a frame.
  void AddListener(Listener listener) { listeners_.push_back(std::move(listener)); }

 private:
  void OnUpdate() override;
  void OnDestroy() override { CloseMedia(); }
  void Tell(VideoEvent event, const std::string& error);

  std::unique_ptr<VideoDecoder> decoder_;
  std::string location_;
  std::shared_ptr<Texture> picture_;
  float volume_ = 1;
  bool isOpened_ = false, isPlaying_ = false, isFinished_ = false;
  std::vector<Listener> listeners_;
};

}  // namespace engine
