// What lies over a recorded game while it is watched: a menu button, the viewers' votes, and a crowd for each side.
#pragma once

#include "engine/media/audio_source.h"
#include "game/battle/record/kihu_playback_model.h"
#include "game/stage/hud/hud_view.h"

namespace game {

using AudienceInitializeData = KihuPlaybackModel::AudienceInitializeData;

enum class GayaEffect { CHEER, EXCITEMENT, STIR, LOSE, WIN };

// It has each effect in four sizes, of which the votes choose one.
class KihuPlaybackAudience : public HudView {
 public:
  static int SizeOf(int voteTotalCount);  // 0 to 3

  void Initialize(const AudienceInitializeData& votes) { size_ = SizeOf(votes.VoteTotalCount); }
  void Layout(const SceneObject& target);  // only the first time
  Handle<AudioSource> PlayGaya(GayaEffect effect, bool alsoSE);

 private:
  int size_ = 0;
  bool isDirty_ = true;
};

// The votes grow by chance, about as fast as they did.
class KihuPlaybackAudienceCounter : public HudView {
 public:
  static std::pair<int, int> StepRange(int vote30SecondsCount);  // the second is not reached

  void Initialize(const AudienceInitializeData& white, const AudienceInitializeData& black);

 private:
  void OnUpdate() override;
  void ShowCount(int side) const;

  AudienceInitializeData votes_[2];  // of white and of black
  bool isVoting_ = false;
};

class KihuPlaybackView : public HudView {
 public:
  std::function<void()> OnTap;  // of the menu button

  void Initialize(const AudienceInitializeData& white, const AudienceInitializeData& black, bool isPlayerBlack);
  KihuPlaybackAudience& Audience(bool isPlayers) const;
  void ShowUI();
  void HideUI() { Object().SetActive(false); }
};

}  // namespace game
