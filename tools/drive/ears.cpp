/*
 * Finds the sounds that have begun by comparing the sources that play now with those of the call
 * before, and counts them by the name of their clip until TakeCount asks. The same call measures
 * how long a named screen has been without music. It has to run once a frame, since the silence is
 * counted in calls.
 */
#include "tools/drive/ears.h"

#include <algorithm>
#include <cstdio>
#include <utility>

#include "engine/run/time.h"
#include "game/services/assets/audio_manager.h"
#include "game/services/assets/audio_utils.h"
#include "game/ui/frame/app_view_controller.h"
#include "tools/drive/player.h"

namespace drive {

using namespace engine;
using game::AudioType;

namespace {

std::string ScreenName() {
  const game::AppViewController* screen = game::AppViewController::LastAppeared();
  return screen && screen->Content != game::Content::UNKNOWN ? std::string(EnumName(screen->Content)) : "";
}

}  // namespace

// Films have their own sound; they, the title and battles are none of the named screens.
void Ears::Listen() {
  constexpr int LONGEST_SILENCE = 90;  // frames
  std::vector<Handle<AudioSource>> now;
  for (AudioType type : {AudioType::BGM, AudioType::JINGLE, AudioType::SE, AudioType::VOICE}) {
    for (const Handle<AudioSource>& source : game::AudioManager::GetPlayingEventsWithType(type)) {
      if (!source) continue;
      now.push_back(source);
      // A source that was there last time is the same sound going on. One that was missing for a
      // single call counts as begun anew.
      if (std::ranges::find(heard_, source) != heard_.end()) continue;
      const std::string& name = source->Clip()->Name();
      ++counts_[name];
      if (isTold)
        std::printf("%7.2f s: %s %s on \"%s\"\n", GameTime().UnscaledTime(), std::string(EnumName(type)).c_str(),
                    name.c_str(), ScreenName().c_str());
    }
  }
  heard_ = std::move(now);
  // Music or a screen without a name sets the count back to 0. The 91st silent frame in a row
  // raises the Failure.
  silentFrames_ = ScreenName().empty() || game::AudioUtils::IsPlayingBGM() ? 0 : silentFrames_ + 1;
  if (silentFrames_ > LONGEST_SILENCE) throw Failure("There is no music on " + ScreenName() + ".");
}

// Asking sets the count to 0, so a second question straight after gets 0, as does one for a sound
// never heard.
int Ears::TakeCount(const std::string& sound) {
  return std::exchange(counts_[sound], 0);
}

}  // namespace drive
