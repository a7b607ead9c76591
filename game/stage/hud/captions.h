// The words that name a skill while it acts: what it does, its name plate, and its cut-in.
#pragma once

#include <memory>
#include <string>

#include "game/battle/fwd.h"
#include "game/services/assets/skill_assets.h"
#include "game/stage/hud/hud_view.h"

namespace engine {
class DisplayObject;
}

namespace game {

// One short caption at a time, such as "回復".
class SkillEffectTextView : public HudView {
 public:
  static Routine2Ptr Initialize(SceneObject& parent);
  static void Finalizer();
  static SkillEffectTextView* Instance();

  // All captions come with the view, so it only has to know the groups of the skills that a battle makes up.
  static Routine2Ptr CreateCache(const BattleDeck* playerDeck, const BattleDeck* enemyDeck);

  static bool Init(const ISkillDef& skill, bool isAura, bool isTrap);         // false: it has no caption
  static Routine2Ptr PlayOneShoot(float delay, float timeIn, float timeOut);  // in place of one that still plays
  static bool Showing();
  static void Reset();

 private:
  void SetReference() override { Object().SetActive(false); }
  void Blend(float value);

  JsonNode texts_;  // by the id of a caption
  bool isShowing_ = false;
  std::weak_ptr<Routine2> showTask_;
};

class SkillNameView : public HudView {
 public:
  static Routine2Ptr Initialize(SceneObject& parent, int maxCount = 20);
  static void Finalizer();
  static Routine2Ptr Create(SceneObject& parent);  // one of its own
  // The plates are handed out in turn. Null before Initialize.
  static SkillNameView* GetSkillNameView(const SkillIconAssetData& data, const std::string& skillName);

  void SetSkillName(const SkillIconAssetData& data, const std::string& skillName);
  void SetDisplayForSyncLocation(std::shared_ptr<DisplayObject> display);  // which it follows until it hides
  void Show();
  void ShowAura(const Skill& skill);
  void Hide();

 private:
  void OnLateUpdate() override;
  void Follow();

  std::weak_ptr<DisplayObject> skillDisplay_;
  bool isFollowing_ = false;
};

class SkillCutinView : public HudView {
 public:
  static Routine2Ptr Initialize(SceneObject& parent);
  static void Finalizer();
  static bool IsAvailable();
  // The routine only starts it. The banners of one turn lie above each other.
  static Routine2Ptr Show(SkillDefPtr skill, bool isPrimary, std::string cardBadgeId);
  static Routine2Ptr Show(SkillDefPtr skill, bool isPrimary, std::string cardBadgeId, int turnCount);

 private:
  void SetReference() override;
  void Fill(const ISkillDef& skill, bool isPrimary, const std::string& cardBadgeId);
};

}  // namespace game
