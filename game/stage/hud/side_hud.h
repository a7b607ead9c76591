// The HUD of one side as the presentations see it: four hand slots, the HP bar with what guards it, and the icons of
// the lasting skills. What names a card that is not in the hand does nothing.
#pragma once

#include <array>
#include <deque>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "game/battle/fwd.h"
#include "game/stage/hud/hand_piece.h"
#include "game/stage/hud/hp_bar.h"
#include "game/stage/hud/status_icons.h"

namespace game {

class BuffRegistry;
enum class BattleUIAction;
enum class Env;
enum class GameMode;

class IBattleUI : public HudView {
 public:
  static constexpr int SLOT_COUNT = 4;
  static constexpr std::string_view EFFECT_LAYER = "Effect Layer";

  virtual bool IsPlayers() const = 0;
  HPBarView& Hpbar() const { return *hpbar_; }
  SkillStatusIconListView& IconStatus() const { return *iconStatus_; }

  // --- as a whole
  void SetMode(GameMode mode);
  void SetEnv(Env env);
  void SetupHPBar(const BattleDeck& deck);
  virtual void Show();
  virtual void Hide(bool isCompletely);
  bool IsShow() const;
  virtual void Reset();
  void ClearEffect();  // of the hand
  virtual Routine2Ptr Win() { return Routine2::WaitOneFrame(); }
  virtual Routine2Ptr Lose() { return Routine2::WaitOneFrame(); }

  // --- reactions
  void SetHPRate(float rate);
  Routine2Ptr ShowEffect(BattleUIAction act, bool fromChat = false);
  Routine2Ptr DamageEffect(float per);  // of the total HP
  // One after the other on each HUD; the companion runs beside its trigger.
  Routine2Ptr PlayTrigger(std::string trigger, Steps parallelRoutine = nullptr,
                          std::string_view layerName = EFFECT_LAYER);
  Routine2Ptr PlayTrigger(ExpressionType type);

  // --- the hand. A hidden slot keeps the ids of its last card; one that is shown goes before it.
  std::span<IBackStagePiece* const> BackStagePieces() const { return pieces_; }
  virtual std::vector<PieceView*> GetPieces() const { return {}; }  // the player's only
  virtual std::vector<PieceStatusView*> StatusDisplays() const { return {}; }
  IBackStagePiece* GetBackStagePieceByUqID(std::string_view uqid) const;
  IBackStagePiece* GetBackStagePieceBySkillUqId(std::string_view auraUqId) const;
  int GetIndex(std::string_view uqid) const;  // among the pieces that are shown; 0 for none
  std::vector<int> GetBlankIndices() const;

  virtual Routine2Ptr AddBackStagePiece(
      const HandCard& card) = 0;  // fills the slot now; the routine brings its picture
  Routine2Ptr ShowPieceByCardUqId(std::string_view cardUqId, bool reqPopupAnim, float delay, bool withSE,
                                  bool withRichVoice);
  virtual Routine2Ptr ShowAllPieces(bool reqPopupAnim, bool withSE, bool withVoice = true) = 0;
  void DrawOut(std::string_view cardUqId);
  void RemoveBackStagePiece(std::string_view uqid);
  IBackStagePiece* LockPiecesExcept(std::string_view uqid, bool useIcon = true);  // gives that one, or the first
  void UnLockPieces();
  virtual void ShowCursor() {}
  virtual void HideCursor() {}

  virtual Routine2Ptr SetATKBonus(const BuffRegistry& buff, ExpressionType type, bool includeClockBombBuff = true) = 0;
  virtual Routine2Ptr SetCoercion(const BuffRegistry& buff, ExpressionType type = ExpressionType::FIXED_PENALTY) = 0;

  Routine2Ptr UpdateConfuseEffect(const std::vector<std::string>& confusedUqId);
  void HideConfuseEffect();

  bool IsShowingAuraEffect(const Skill& aura) const;
  virtual Routine2Ptr AddAuraDisplay(const Skill& aura);
  Routine2Ptr HideAuraDisplay(const Skill& skill);
  virtual void HideAuraDisplayAll() {}
  virtual Routine2Ptr AddAuraEffectText(SkillDefPtr) { return Routine2::Empty(); }
  virtual Routine2Ptr ShowAuraName(const Skill&) { return Routine2::Empty(); }

  bool ContainsCurseStatus(CurseDisplayStatus status) const;
  Routine2Ptr CurseEffect(std::string_view targetUqId, int curseAmount);
  Routine2Ptr CurseDamage(std::string_view targetUqId, const Decimal& curseDamage);
  Routine2Ptr RemoveCurse(std::string_view targetUqId);
  Routine2Ptr ShiftCurseEffect(std::string_view targetUqId, int shiftCurseAmount);

  // --- what guards the bar; it changes with ShowFx
  void AddProtectionCounterSkill(const SkillPtr& skill, const SkillActivityRegistry& activity);
  void RemoveProtectionCounterSkill(const SkillPtr& skill, const SkillActivityRegistry& activity);
  void AddTemporaryFx(AntiDamageInterest interest, AntiDamageType type);
  void RemoveTemporaryFx(AntiDamageInterest interest, AntiDamageType type);
  Routine2Ptr RefreshDeadAuraFx(const SkillActivityRegistry& activity);
  Routine2Ptr RefreshKeepSkillFx(const SkillActivityRegistry& activity);
  Routine2Ptr RefreshAllFx(const SkillActivityRegistry& activity);
  Routine2Ptr ShowFx();
  void ClearFx();
  void StatusIconEscape();

  void SetBarrier(int barrier) { Hpbar().SetCurrentBarrier(barrier); }
  void ShowBarrier() { Hpbar().ShowBarrier(); }
  void HideBarrier() { Hpbar().HideBarrier(); }
  void BurstBarrierStandBy(BurstType type, bool isFinal) { Hpbar().BurstBarrierStandBy(type, isFinal); }
  void BurstBarrierStandByStop() { Hpbar().BurstBarrierStandByStop(); }
  void BurstBarrier() { Hpbar().BurstBarrier(); }
  bool IsBurstStateIdle() const { return Hpbar().IsBurstStateIdle(); }

 protected:
  static constexpr float EFFECT_END_TIME = 1.2f;

  void TakeParts(SceneObject& hpBar, SceneObject& totalDamage, SceneObject& statusIcons);
  void KeepOffScreenEdge(float pixels);     // upwards; the band of a notch or a home bar
  int SlotOfAura(const Skill& aura) const;  // -1: none, or the child of a composite aura
  std::vector<IBackStagePiece*> ShownPieces() const;

  std::array<IBackStagePiece*, SLOT_COUNT> pieces_{};  // on objects below this one

 private:
  IBackStagePiece* FindPiece(const std::function<bool(const IBackStagePiece&)>& matches) const;
  static Steps PlayInTurn(Handle<IBattleUI> hud, Routine2Ptr group);

  Handle<HPBarView> hpbar_;
  Handle<SkillStatusIconListView> iconStatus_;
  std::deque<std::weak_ptr<Routine2>> playTriggerQueue_;
};

int Thousandths(const Decimal& factor);  // cut off: the steps in which factors are told apart

}  // namespace game
