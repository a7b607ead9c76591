// The pieces in a hand: the player's, open and selectable, and the opponent's, face down.
#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/decimal.h"
#include "game/base/signal_of.h"
#include "game/stage/hud/hand_card.h"
#include "game/stage/hud/hand_marks.h"
#include "game/stage/hud/hud_types.h"
#include "game/stage/hud/hud_view.h"

namespace game {

// Declared without their headers, since handles, references and pointers are all that this header
// needs. Code that calls into these views must include their own headers.
class ConsumeSoulSelectView;
class CountView;
class ElementSelectView;
class HoroscopeStatusSelectView;
class PieceStatusView;
class RedrawTargetSelectView;
class TwinChildSelectView;
// The fixed underlying type lets these enums be passed by value without their enumerators. Their
// definitions must name the same type, int.
enum class ElementalZoneType : int;
enum class HoroscopeStatus : int;
enum class Senki : int;
using HandSlots = std::array<bool, 4>;

// What has an empty body here shows only on the player's pieces.
class IBackStagePiece : public HudView {
 public:
  // Filled by PieceView::SetPiece only; the base version stores the card's and the skill's unique
  // ids but not the asset.
  const std::string& AssetId() const { return assetId_; }
  const std::string& CardUqId() const { return cardUqId_; }
  const std::string& SkillUqIdPrimary() const { return skillUqIdPrimary_; }
  SceneObject& sceneObject() const { return Object(); }
  bool IsShown() const { return Object().ActiveSelf(); }  // its slot is taken

  virtual void SetPiece(const HandCard& card);  // takes the slot
  // The slot counts as free from here on, because IsShown reads the same active flag. The ids and
  // marks stay until the next SetPiece resets them.
  virtual void Remove() { Object().SetActive(false); }
  // Puts the entry animation and the marks back, using the region of the current card. It calls
  // ClearEffect, so an override of either one takes part in SetPiece.
  virtual void Reset();
  virtual void ClearEffect();
  virtual Routine2Ptr BuildTumbnail() { return Routine2::WaitOneFrame(); }
  // Each side uses only part of the arguments: the player's piece ignores reqPopupAnim, the
  // opponent's ignores withSE and withVoice.
  virtual Routine2Ptr Show(float delay, bool reqPopupAnim, bool withSE, bool withVoice) = 0;
  virtual Routine2Ptr Win() { return Routine2::WaitOneFrame(); }
  virtual Routine2Ptr Lose() { return Routine2::WaitOneFrame(); }
  void DrawOut();

  virtual void Select(const HandSlots& /*currentSlots*/) {}
  virtual void UnSelect() {}
  virtual void ToggleSelectEvenLocked() {}
  virtual void UnSelectEvenLocked() {}
  virtual void SelectTwinChild(const std::string& /*selectedChildId*/) {}
  virtual void SelectConsumeSoul(bool /*isConsume3*/) {}
  virtual void SelectRedrawTarget(int /*slot*/) {}
  virtual void SelectElement(ElementalZoneType) {}
  virtual void SelectHoroscopeStatus(HoroscopeStatus, bool /*withSE*/) {}

  // Tells the lock itself, not the icon, which Lock may leave out.
  bool IsLock() const { return isLock_; }
  void Lock(bool useIcon);
  void UnLock();
  bool IsShowingAura() const;
  void ShowAura();
  void HideAura();
  bool IsConfused() const;
  virtual Routine2Ptr Confuse();
  void ClearConfusion();

  // The class is written with game:: because this method has the same name and hides it inside the
  // class.
  game::CurseDisplay* CurseDisplay() const { return curseDisplay_.get(); }  // null before the first curse
  virtual Routine2Ptr Curse(int curseAmount) = 0;
  virtual Routine2Ptr CurseDamage(const Decimal&) { return Routine2::Empty(); }
  virtual Routine2Ptr RemoveCurse() = 0;
  void ShowCurse();
  void HideCurse();

  virtual void ShowSenki(Senki) {}
  virtual void HideSenki() {}
  virtual void ShowHoroscopeStatus(HoroscopeStatus) {}
  virtual void HideHoroscopeStatus() {}
  int SoulAmount() const { return soulAmount_; }
  // The base keeps the amount as given, without limiting it.
  virtual void SetSoulAmount(int amount) { soulAmount_ = amount; }

 protected:
  Routine2Ptr ShowCurseAmount(SceneObject& mark, bool isMini, int curseAmount);

  std::string assetId_, cardUqId_, skillUqIdPrimary_;
  Region region_ = Region::UNKNOWN;
  int soulAmount_ = 0;
  // Shared because the routines and callbacks of the display hold on to it. It must be owned by a
  // shared_ptr, as DoEffect calls shared_from_this.
  std::shared_ptr<game::CurseDisplay> curseDisplay_;

 private:
  bool isLock_ = false;
};

class PieceView : public IBackStagePiece {
 public:
  // On while the player may act; no piece is selected while the stamp panel is open.
  static bool CanSelect();
  // Applies to the player's pieces of the whole stage, not to a single one.
  static void SetCanSelect(bool canSelect);

  // Given from outside and allowed to be empty. The piece shows the panel some time after its own
  // appearance and hides it in Remove.
  Handle<PieceStatusView> Status;
  const std::string& VoiceId() const { return voiceId_; }
  // Told when a tap has selected it.
  [[nodiscard]] Subscription AddSelectedCallback(std::function<void(PieceView&)> callback);
  void OnClick();
  // Opens the details of the card and then asks for selection as a tap would, without folding the
  // overlays if it is already selected.
  void OnPress();

  void SetPiece(const HandCard& card) override;
  void Remove() override;
  void Reset() override;
  void ClearEffect() override;
  Routine2Ptr BuildTumbnail() override;
  Routine2Ptr Show(float delay, bool reqPopupAnim, bool withSE, bool withVoice) override;
  Routine2Ptr Win() override;
  Routine2Ptr Lose() override;

  void Select(const HandSlots& currentSlots) override;
  void UnSelect() override;
  void ToggleSelectEvenLocked() override;
  void UnSelectEvenLocked() override;
  void SelectTwinChild(const std::string& selectedChildId) override;
  void SelectConsumeSoul(bool isConsume3) override;
  void SelectRedrawTarget(int slot) override;
  void SelectElement(ElementalZoneType element) override;
  void SelectHoroscopeStatus(HoroscopeStatus status, bool withSE) override;
  void UpdateSlotState(const HandSlots& currentSlots, const std::vector<int>* selectedSlots);
  void HideRedrawTargetSelectView();
  void AutoSelectRedrawOut(const HandSlots& currentSlots);
  // The routine comes from the redraw overlay; playing it is left to the caller.
  Routine2Ptr RedrawTargetFinalize();

  // Like IsTwin, this reads the animator flag, so it is false again after ClearEffect even if the
  // card has the skill.
  bool IsSoul() const;
  bool IsTwin() const;
  bool HoroscopeStatusSelectVisible() const;
  std::string SelectedTwinSkillId() const;
  std::string GetAlternaTurnSkillChildId(int turnCount) const;

  Routine2Ptr Confuse() override;
  Routine2Ptr Curse(int curseAmount) override;
  Routine2Ptr CurseDamage(const Decimal& curseDamage) override;
  Routine2Ptr RemoveCurse() override;
  void ShowSenki(Senki senki) override;
  void HideSenki() override;
  void ShowHoroscopeStatus(HoroscopeStatus status) override;
  void HideHoroscopeStatus() override;
  void SetSoulAmount(int amount) override;  // 0, 1 or 3

  // The label itself, which ChargeView styles segment by segment before any value is set.
  RichTextCountAnimation& ChargeValue() const;
  ChargeView::Style ChargeViewStyle(ChargeViewType type) const;
  // Sets one of two flags and leaves the other alone; HideCharge clears both.
  void ShowCharge(bool isMax);
  void HideCharge();
  void SetChargeValue(const Decimal& value);

  void AddClockCountView(ClockViewType clockType, int turn, SkillColor color);
  // Does nothing until AddClockCountView has created the view.
  void ChangeClockCount(int count);

 private:
  void SetReference() override;
  void OnAnimationEvent(const std::string& event);
  void RequestSelection();
  // Flips a boolean parameter of the animator, which is also where its current value is kept.
  void Toggle(std::string_view parameter);

  // skillIdPrimary_ names the kind of skill and is "NullSkillDef" for a card without one;
  // skillUqIdPrimary_ in the base is the separate unique id that the charge display is asked for.
  std::string skillIdPrimary_, voiceId_;
  bool withSE_ = false;
  // Raised at the end of RequestSelection, after the hand has accepted the card and the lock test
  // has passed.
  SignalOf<PieceView&> selected_;
  Handle<CountView> countView_;
  // This handle and the four below it are set once in SetReference and used without a test
  // afterwards.
  Handle<TwinChildSelectView> twin_;
  Handle<ConsumeSoulSelectView> soul_;
  Handle<RedrawTargetSelectView> redraw_;
  Handle<ElementSelectView> element_;
  Handle<HoroscopeStatusSelectView> horoscope_;
};

// Has no selection, overlays or charge: those calls fall through to the empty bodies of the base.
// Only its entry and its small curse mark are its own.
class EnemyPieceView : public IBackStagePiece {
 public:
  Routine2Ptr Show(float delay, bool reqPopupAnim, bool withSE, bool withVoice) override;
  Routine2Ptr Curse(int curseAmount) override;
  Routine2Ptr RemoveCurse() override;
};

}  // namespace game
