// The player's HUD, at the bottom: the open hand with its panels and cursors, the bar, and the stamp button.
#pragma once

#include "game/stage/hud/piece_status.h"
#include "game/stage/hud/side_hud.h"

namespace game {

class KWButton;
class SkillNameView;

// The player's side of IBattleUI. It fills in the parts the base leaves empty, such as the piece
// lists, the cursor and the aura texts.
class PlayerUIView : public IBattleUI {
 public:
  static Routine2Ptr Initialize(SceneObject& parent);
  static void Finalizer();
  static PlayerUIView* Instance();

  Steps AuraDispInsertProcess;  // played before each aura is shown

  KWButton& StampButton() const;
  PieceView& GetPiece(int pos) const;
  void LockPieces(bool useIcon);
  void StartBlinkBSSkillIcon(std::string_view uqid);
  void StopBlinkBSSkillIcon();

  // The base asks this to tell the sides apart: SetupHPBar takes PlayerType::PLAYER from it, and
  // ShowFx passes it on to the side counters.
  bool IsPlayers() const override { return true; }
  // The base version clears the icons, the bar and the shown pieces; none of that happens unless
  // the override calls it.
  void Reset() override;
  Routine2Ptr Win() override;
  Routine2Ptr Lose() override;
  std::vector<PieceView*> GetPieces() const override;
  std::vector<PieceStatusView*> StatusDisplays() const override;
  Routine2Ptr AddBackStagePiece(const HandCard& card) override;
  Routine2Ptr ShowAllPieces(bool reqPopupAnim, bool withSE, bool withVoice = true) override;
  void ShowCursor() override;
  void HideCursor() override;
  Routine2Ptr SetATKBonus(const BuffRegistry& buff, ExpressionType type, bool includeClockBombBuff = true) override;
  Routine2Ptr SetCoercion(const BuffRegistry& buff, ExpressionType type = ExpressionType::FIXED_PENALTY) override;
  // Replaces the base routine, which only lights the slot found by SlotOfAura.
  Routine2Ptr AddAuraDisplay(const Skill& aura) override;
  void HideAuraDisplayAll() override;
  Routine2Ptr AddAuraEffectText(SkillDefPtr skillDef) override;
  Routine2Ptr ShowAuraName(const Skill& aura) override;

 private:
  void SetReference() override;
};

}  // namespace game
