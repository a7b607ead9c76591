/*
 * Keeps named groups of weakly held tweens in one static map. Joining takes a tween out of
 * whatever group it was in, then moves it to where the first visibly playing member is. It is
 * started and added to its group even when there is no such member.
 */
#include "game/base/view/tween_utils.h"

#include <map>
#include <vector>

#include "engine/base/log.h"
#include "engine/base/number_text.h"
#include "game/base/names.h"

namespace game::TweenUtils {
namespace {

using Group = std::vector<std::weak_ptr<IRepeatingTween>>;

std::map<std::string, Group, std::less<>>& Groups() {
  static std::map<std::string, Group, std::less<>> groups;
  return groups;
}

// Takes out the tween and whatever has been killed.
void Remove(const IRepeatingTween* tween) {
  for (auto& [key, group] : Groups()) {
    std::erase_if(group, [&](auto& member) {
      auto alive = member.lock();
      return !alive || !alive->IsActive() || alive.get() == tween;
    });
  }
  std::erase_if(Groups(), [](auto& entry) { return entry.second.empty(); });
}

std::string DefaultKey(const IRepeatingTween& tween) {
  if (tween.Duration() == 0) LogWarning("Durationが0のTweenが指定されました。");
  return "duration_" + NumberText(tween.Duration());
}

}  // namespace

void PlayWithSync(const std::shared_ptr<IRepeatingTween>& tween, std::string_view syncKey) {
  if (!tween || !tween->IsActive()) return;
  Remove(tween.get());
  // Looked up after Remove, which can erase the very entry this reference points to.
  Group& group = Groups()[syncKey.empty() ? DefaultKey(*tween) : std::string(syncKey)];
  for (auto& member : group) {
    auto primary = member.lock();
    if (!primary->IsPlaying() || !primary->IsTargetShown()) continue;
    // On the way back one round is added: from 0.3 within a 1-second round the newcomer goes to
    // 1.3.
    tween->Goto(primary->Position() + (primary->IsYoyoBackwards() ? tween->Duration() : 0));
    break;
  }
  tween->Play();
  group.push_back(tween);
}

void UnregisterForSync(const std::shared_ptr<IRepeatingTween>& tween) {
  Remove(tween.get());
}

void Clear() {
  Groups().clear();
}

}  // namespace game::TweenUtils
