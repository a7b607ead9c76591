// Lets animations that repeat themselves pulse in step, though each began at another moment.
//
//   TweenUtils::PlayWithSync(glow);   // joins those of the same duration that play already
#pragma once

#include <memory>
#include <string>
#include <string_view>

namespace game {

// An animation that can be joined: what the tweens of template screens offer.
class IRepeatingTween {
 public:
  virtual ~IRepeatingTween() = default;
  virtual bool IsActive() const = 0;  // until it is killed
  virtual bool IsPlaying() const = 0;
  virtual bool IsTargetShown() const = 0;    // false when what it moves is a scene object that is not active
  virtual float Duration() const = 0;        // of one round, in seconds
  virtual float Position() const = 0;        // in time, within the present round
  virtual bool IsYoyoBackwards() const = 0;  // goes there and back, and is on its way back
  virtual void Goto(float position) = 0;     // without playing
  virtual void Play() = 0;
};

namespace TweenUtils {

// Without a key those of equal duration belong together. The first of a group plays from its start; a later one goes to
// where the group is. It leaves the group when it is killed.
void PlayWithSync(const std::shared_ptr<IRepeatingTween>& tween, std::string_view syncKey = {});
void UnregisterForSync(const std::shared_ptr<IRepeatingTween>& tween);
void Clear();

}  // namespace TweenUtils
}  // namespace game
