// One cell of the board, with what stands on it and what marks it. Pooled.
#pragma once

#include <string>

#include "engine/run/component.h"
#include "game/base/waiting/routine2.h"
#include "game/battle/fwd.h"
#include "game/definitions/battles/board_location.h"
#include "game/stage/hud/count_view.h"

namespace game {

class GameChara;
class GamePiece;
enum class ElementalZoneType : int;
enum class HeatRate : int;

enum class CellHighlight { UNKNOWN, FLAT, BLINK_BLUE, BLINK_ORANGE, BLINK_RED };

// The flames of one side on a cell.
class FireWallView : public Component {
 public:
  void ShowEffect(SceneObject& target);
  void ChangeHeatRate(HeatRate heatRate, bool resume);
  void ChangeFireWallEffect(bool zoomIn);
};

class GameBoardCellView : public Component {
 public:
  int Col = 0, Row = 0;
  bool IsCorner = false;
  game::Location Location() const { return {Col, Row}; }

  void Initialize(const std::string& name, const SpecialCell& special, Region owner, bool isCorner);
  void Reset();  // all goes back but the piece
  void ReturnToPool();

  // --- piece and figure; null without
  GamePiece* Piece() const;
  void SetPiece(GamePiece* piece);  // null is ignored
  bool HasPiece() const { return Piece() != nullptr; }
  GameChara* Chara() const;
  void SetChara(GameChara* chara);
  void RemoveChara(bool alsoReturnToPool = true);  // with the clock and the ice count
  void SetSkillInvokeEffectPosition(SceneObject& particle);

  // --- the count above the piece; without a piece there is none
  CountView* Count() const { return count_.Get(); }
  void AddClockView(const CountView::Property& property);
  void ChangeCountClockView(int count);
  void StartBlinkClockView() { ChangeCountClockView(0); }
  Routine2Ptr HasteOrDelay(int count, bool isHaste);  // these two for a clock bomb only
  Routine2Ptr FireClockView();
  void DestroyClockView();  // an ice count stays
  void AddClockIceView(int count);
  void ChangeCountClockIceView(int count);
  void DestroyClockIceView();
  void SwapCount(GameBoardCellView& target) { std::swap(count_, target.count_); }

  // --- where one may place
  CellHighlight CurrentHighlight() const { return highlight_; }
  void Highlight(CellHighlight highlight);
  void RemoveHighlight();

  // --- special cells
  const SpecialCell& SpecialCellType() const;
  void SetSpecialCellType(const SpecialCell& special);
  Region SpecialCellOwner() const { return owner_; }
  void SetSpecialCellOwner(Region owner);
  void RemoveTribeAndSpecialCellType();
  void ShowCellModifyEffect();
  void DestroySpecialDisplay();
  void DestroyOwnerDisplay();

  // --- fire walls, blue for the own side and red for the other; the routines end in their first step
  Routine2Ptr FireWallEffect(HeatRate heatRateSelf, HeatRate heatRateEnemy, bool resume = false);
  Routine2Ptr FireWallEffectSelf(HeatRate heatRate, bool resume = false);
  Routine2Ptr FireWallEffectEnemy(HeatRate heatRate, bool resume = false);
  HeatRate HeatRateSelf() const { return walls_[0].heatRate; }
  HeatRate HeatRateEnemy() const { return walls_[1].heatRate; }
  void FireWallEffect_ReturnToPool();
  void ChangeFireWallEffect(bool zoomIn);

  // --- element zones
  Routine2Ptr ShowElement(ElementalZoneType type);
  void HideElement(bool alsoOutro);

 private:
  struct Wall {
    HeatRate heatRate{};
    Handle<FireWallView> view;
  };
  Routine2Ptr ChangeWall(int side, HeatRate heatRate, bool resume);
  void ReturnWall(int side);
  ObjectRef PlaceMark(SceneObject* mark);

  Handle<GamePiece> piece_;
  Handle<GameChara> chara_;
  Handle<CountView> count_;
  CellHighlight highlight_ = CellHighlight::UNKNOWN;
  const SpecialCell* special_ = nullptr;
  Region owner_ = Region::BOTH;
  ObjectRef select_, specialDisplay_, ownerDisplay_, elementFX_;
  Wall walls_[2];  // own side, other side
  ElementalZoneType element_{};
};

}  // namespace game
