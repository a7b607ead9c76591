// The counter above a piece: the turns that its skill lives or its bomb waits, and those that it stays frozen. The
// views of the board are lent from a pool; a hand piece has its own.
#pragma once

#include <limits>

#include "game/battle/skills/skill_type_extention.h"
#include "game/services/assets/skill_assets.h"
#include "game/stage/hud/hud_types.h"
#include "game/stage/hud/hud_view.h"

namespace game {

class CountView : public HudView {
 public:
  static constexpr int InstanceCount = 36;  // made ahead; more are made when they are needed
  static constexpr int ENDLESS = std::numeric_limits<int>::max();

  struct Property {
    ClockViewType clockType = ClockViewType::UNKNOWN;
    int turn = 0;
    SkillColor color = SkillColor::Unknown;
    bool isMetamorphosis = false;
    SkillType clockBombSkillType = SkillType::UNKNOWN;
    AntiDamageInterest clockBombProtectionType = AntiDamageInterest::None;
    PenetrateType clockBombPenetrateType = PenetrateType::UNKNOWN;
    bool isShowClockImmediately = false;
  };

  static Routine2Ptr Initialize();
  static void Finalizer();
  static CountView* GetView(SceneObject& target, const Property& property);  // not shown yet; null before Initialize
  static CountView* CreateOwn(SceneObject& parent);  // one that is not lent; null before Initialize
  static void ReturnView(CountView* view);
  static int LentCount();
  static Routine2Ptr ShowAll();  // those that are meant to be seen
  static void HideAll();

  void SetParent(SceneObject& parent);
  void SetProperty(const Property& property);
  void SetLayerAllChildren(int layer);
  void Show();
  void Remove();
  void RemoveClock();
  void RemoveIce();
  void SetIce(int turn);
  void ChangeCount(int count);  // 0 makes a bomb blink
  void ChangeIceCount(int count);
  Routine2Ptr HasteOrDelay(int count, SceneObject& parent, bool isHaste);
  Routine2Ptr Fire();
  Routine2Ptr WaitForAnimation();
  void MoveExceptIce(CountView* source);

  int Count() const { return count_; }
  int IceCount() const { return iceCount_; }
  void SetCount(int count);
  void SetIceCount(int count);
  bool IsIce() const;
  bool IsBomb() const;
  bool IsClock() const;
  bool IsMetamorphosis() const;

 private:
  void SetReference() override;
  void OnUpdate() override;
  void OnEnable() override { FinishAll(); }
  void OnAnimationEvent(const std::string& event);
  void Play(std::string_view trigger, std::function<void()> update, std::function<void()> finish = nullptr);
  void FinishAnimation();
  void FinishAll();
  void ShowLabel(int slot, int count);

  struct Animation {
    std::string trigger;
    std::function<void()> update, finish;  // when the number changes, and at its end
  };
  std::vector<Animation> animations_;  // the first one runs
  float animationTime_ = 0;
  int count_ = 0, iceCount_ = 0;
  bool isShow_ = false;  // it is meant to be seen
};

}  // namespace game
