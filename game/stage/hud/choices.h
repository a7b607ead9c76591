// The balloons in which a selected hand card asks its question. An answer goes to the hand presentation; a check mark
// moves only when that has accepted it and calls back.
#pragma once

#include <array>
#include <functional>
#include <vector>

#include "game/stage/hud/hand_card.h"
#include "game/stage/hud/hud_view.h"

namespace game {

enum class ElementalZoneType : int;
enum class HoroscopeStatus : int;
using HandSlots = std::array<bool, 4>;

// One answer, with the slots: check mark, frame, and for a skill its name and icon.
class ChoiceOptionView : public HudView {
 public:
  std::function<void()> onAnswer;

  bool IsCheck() const { return Slot(0).ActiveSelf(); }
  void SetCheck(bool isCheck);
  bool Enabled() const { return isEnabled_; }
  void SetOptionEnabled(bool isEnabled);
  void ShowSkill(const std::optional<SkillIconAssetData>& skill, const std::string& name);

 private:
  void SetReference() override;
  bool TakesTouches() const;
  bool isEnabled_ = true;
};

// A group of which one is checked, with the slots: the body, and the options.
class ChoiceOverlay : public HudView {
 protected:
  void TakeOptions(int count, std::function<void(int)> answer);
  void LayOut(const HandChoiceInfo& info);
  void Check(int index, bool withSound);
  std::vector<ChoiceOptionView*> options_;  // below this object
};

class ConsumeSoulSelectView : public ChoiceOverlay {
 public:
  void UpdateLayout(const std::optional<ConsumeSoulSelectInfo>& info);
  void UpdateButtonEnabled();
  void Select(bool isConsume3, bool withSound = true);

 private:
  void SetReference() override;
};

class ElementSelectView : public ChoiceOverlay {
 public:
  void UpdateLayout(const std::optional<ElementSelectInfo>& info);
  void UpdateSelectMark(ElementalZoneType element);

 private:
  void SetReference() override;
};

class HoroscopeStatusSelectView : public ChoiceOverlay {
 public:
  void UpdateHoroscopeStatusInfo(const std::optional<HoroscopeStatusSelectInfo>& info);
  void SelectHoroscopeStatus(HoroscopeStatus status, bool withSE);

 private:
  void SetReference() override;
};

class TwinChildSelectView : public ChoiceOverlay {
 public:
  void UpdateTwinChildInfo(const std::optional<TwinChildSelectInfo>& info);
  void SelectTwinChild(const std::string& childId);
  const std::string& SelectedSkillId() const { return ids_[options_[0]->IsCheck() ? 0 : 1]; }

 private:
  void SetReference() override;
  std::array<std::string, 2> ids_;
};

// A button over each hand slot. All its look comes from the parameters of its piece's animator.
class RedrawTargetSelectView : public HudView {
 public:
  void UpdateLayout(const std::optional<RedrawTargetSelectViewInfo>& info, Animator& pieceAnimator);
  void UpdateSlotState(const HandSlots& candidates, const std::vector<int>* selectedSlots);
  void Show(const HandSlots& candidates);
  void Hide();
  void ToggleVisible();
  void Select(int slot);
  void AutoSelectRedrawOut(const HandSlots& candidates);
  void StopAutoSelectRedrawOut();
  Routine2Ptr RedrawTargetFinalize();

 private:
  enum SlotState { NO_CANDIDATE, CANDIDATE, CHOSEN };
  void SetReference() override;
  void OnRelease(int slot);
  void SetState(int slot, SlotState state);
  void ToggleSlot(int slot);
  void Check(int slot);
  void UpdateCountInfo();
  int ChosenCount() const;
  Routine2Ptr ChooseTheRest(const std::function<void(int slot)>& announce);

  Handle<Animator> pieceAnimator_;
  std::array<SlotState, 4> states_{};
  int maxCount_ = 0;
  bool isLocked_ = false;
  RoutineHandle autoSelectTask_;
};

}  // namespace game
