// What an event show looks like: a film or a picture on black, and the buttons below it.
#pragma once

#include <functional>

#include "engine/media/video_player.h"
#include "engine/run/task.h"
#include "game/base/names.h"

namespace engine {
class AudioClip;
class AudioSource;
class CanvasRawImage;
}  // namespace engine

namespace game {

// On the template "EventMovieView".
class EventView : public Component {
 public:
  bool ShowsControls = true;    // to skip it, to hear nothing, and to see it again
  std::function<void()> Leave;  // he has seen enough

  // Ends when it can be seen. False: it cannot. The player needs an active object meanwhile.
  Task<bool> OpenFilm(VideoPlayer& player, std::string url);
  void SetPicture(std::shared_ptr<Texture> picture, std::shared_ptr<AudioClip> sound);
  Task<> Begin();  // out of the dark

 private:
  void SetUpButtons();
  void Play();
  void End();
  void ShowButtons(bool isOver);
  void UpdateVolume() const;
  void OnUpdate() override;

  Handle<VideoPlayer> film_;
  Handle<AudioSource> sound_;
  Handle<CanvasRawImage> picture_;
  bool hasEnded_ = false, isMuted_ = false;
};

}  // namespace game
