// One side's hand on its HUD: pieces that come and go, the auras and attack modifiers on them, and the player's
// choices.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "game/base/waiting/routine2.h"
#include "game/battle/fwd.h"

namespace game {

class BuffRegistry;
class ClockSkillWatcherRegistry;
class IBackStagePiece;
class IBattleUI;
struct StageMemory;
enum class ElementalZoneType : int;
enum class HoroscopeStatus : int;

class BackstagePresentation {
 public:
  BackstagePresentation(GameMaster& game, bool isPlayers) : game_(game), isPlayers_(isPlayers) {}

  // Both hands of this battle, on the HUDs that stand.
  static void Initialize(GameMaster& game);
  static void Destroy();
  static void Recovery(const StageMemory& memory);  // after a battle was restored
  static BackstagePresentation* PlayerBS();         // null without a battle
  static BackstagePresentation* EnemyBS();
  static BackstagePresentation& GetBackStage(PlayerType pType);  // throws without a battle
  static BackstagePresentation& Of(bool isPlayers);
  static void CreateDetail(const BattleCardPtr& card);

  IBattleUI& BattleUI() const;
  BattleCardPtr GetCardByUqID(std::string_view uqid) const;

  // --- pieces
  Routine2Ptr UpdateBackstage(Region region, const BattleCardList& newEntry, bool withAnim, bool isInit);
  Routine2Ptr CreateBackStagePiece(Region region, const BattleCardPtr& card, int slot);  // not shown yet
  void Submit(const std::string& cardUqId);
  Routine2Ptr DrawOut(const std::map<int, std::string>& redrawTargets);
  Routine2Ptr DrawOut(const std::string& cardUqId);
  void CreateCursor();
  void RemoveCursor();

  // --- the selection
  BattleCardPtr SelectGameFigure(const std::string& uqid);  // null: the tap selected nothing new
  BattleCardPtr SelectGameFigure(int index);
  void UnSelectGameFigure();
  void UnSelectGameFigureEvenLocked();
  bool HasSelectedFigure() const { return selected_ != nullptr; }
  const BattleCardPtr& SelectedCard() const { return selected_; }
  std::string SelectedCardUqId() const;  // empty without

  // --- choices on the selected card
  void SelectTwinChild(const std::string& selectedChildId, bool isPlayersTurn);
  void SelectConsumeSoul(bool isConsume3, bool isPlayersTurn);
  bool CanSelectConsume3() const;
  void SelectRedrawTarget(int slot, bool selected);
  void RegisterRedrawTarget(int slot, bool selected);
  void SelectElemental(ElementalZoneType element);
  void SelectHoroscopeStatus(HoroscopeStatus status, bool isPlayersTurn);
  void AutoSelectRedrawTargetForPlayback(int turnCount);

  // --- auras; each is introduced once
  static Routine2Ptr AddAuraEffect(PlayerType pType, const SkillPtr& aura, const ClockSkillWatcherRegistry& watchers);
  static Routine2Ptr ShowAuraTextAndStatusIcon(PlayerType pType, const SkillPtr& skill, Region playerRegion);
  static Routine2Ptr ShowAuraTextAndStatusIcon(const SkillPtr& skill, Region playerRegion);
  static Routine2Ptr ShowAuraTextAndStatusIcon(const SkillList& skills, Region playerRegion);
  static Routine2Ptr ShowGroupingAuraTextAndStatusIcon(const std::vector<SkillList>& groups, Region playerRegion);
  static bool IsAddedStatusIcon(PlayerType pType, const SkillPtr& skill);
  static void AddClockCountView(const SkillPtr& aura, const ClockSkillWatcherRegistry& watchers, bool isPlayer);
  static void ChangeClockCount(const SkillPtr& aura, int count, bool isPlayer);
  Routine2Ptr HideAuraEffect(const SkillPtr& aura);

  // --- attack modifiers, as the registry has them now: so clearing is the same call
  Routine2Ptr BackStageBuff(const BuffRegistry& buff, bool includeClockBombBuff = true);
  Routine2Ptr BackStageDeBuff(const BuffRegistry& buff);
  Routine2Ptr BackStageCoercion(const BuffRegistry& buff);

 private:
  const BackStage& Cards() const;
  IBackStagePiece* SelectedPiece() const;
  Routine2Ptr CreatePieces(Region region, const BattleCardList& cards);
  void SelectOnPiece(IBackStagePiece& piece);

  GameMaster& game_;
  const bool isPlayers_;
  BattleCardPtr selected_;
};

}  // namespace game
