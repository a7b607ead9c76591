// The opponent's HUD, at the top: its leader and name, its hand face down, the bar, and the menu button.
#pragma once

#include "engine/run/signal.h"
#include "game/stage/hud/side_hud.h"

namespace game {

enum class DeckKind;

// The number by which templates know the badge of a kind of deck; 0 for none.
int DeckIconOf(DeckKind kind);

class EnemyUIView : public IBattleUI {
 public:
  static constexpr float HEIGHT = 343;

  static Routine2Ptr Initialize(SceneObject& parent, std::string font = {});  // the font is for the name of a player
  static void Finalizer();
  static EnemyUIView* Instance();
  static float GuideRangeY();  // its lower edge, in pixels from the top

  void SetBossTribe(Tribe tribe);
  void SetBossName(std::string name);
  void SetStageName(std::string_view name);  // after SetMode; in versus play the opponent's
  void SetDeckIcon(DeckKind kind);
  void SetIkusaIcon(bool isIkusa);
  void SetIsOfficial(bool isOfficial);
  void SetIsAmbassador(bool isAmbassador);
  Routine2Ptr SetBoss(std::string bossUqId, std::string bossAssetId, bool enableBossDetailView);
  Routine2Ptr DrawBoss(std::string bossAssetId);

  void ShowThinking();
  void HideThinking();
  [[nodiscard]] Subscription EnableMenu(std::function<void()> handler);
  void DisableMenu(Subscription& handler);
  void EnableBossButton();
  void DisableBossButton();
  SceneObject& MenuButtonGraphic() const;

  bool IsPlayers() const override { return false; }
  void Show() override;
  void Hide(bool isCompletely) override;
  Routine2Ptr AddBackStagePiece(const HandCard& card) override;
  Routine2Ptr ShowAllPieces(bool reqPopupAnim, bool withSE, bool withVoice = true) override;
  Routine2Ptr SetATKBonus(const BuffRegistry& buff, ExpressionType type, bool includeClockBombBuff = true) override;
  Routine2Ptr SetCoercion(const BuffRegistry& buff, ExpressionType type = ExpressionType::FIXED_PENALTY) override;

 private:
  void SetReference() override;
  void OnAnimationEvent(const std::string& event);
  void SetOfficialIcon(int type, bool isOn);

  std::string bossDetailUqId_;  // empty: the leader opens nothing
};

}  // namespace game
