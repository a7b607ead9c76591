// One cell of the board: whose piece lies there, which card it is, and what is special about the place.
#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/base/describe.h"
#include "game/battle/board/special_cell.h"
#include "game/battle/fwd.h"
#include "game/definitions/battles/board_location.h"

namespace game {

NAMED_ENUM(HeatRate, NONE = 0, LOW = 1, MEDIUM = 2, HIGH = 3);

class GameBoardCellModel {
 public:
  static constexpr std::string_view NO_CARD_CELL_ID = "NO_CARD_CELL_ID";

  GameBoardCellModel() = default;
  explicit GameBoardCellModel(game::Location location, bool isHole = false) : location_(location), isHole_(isHole) {}

  // Reads a cell of the board JSON.
  static GameBoardCellModel Create(const JsonNode& json, game::Location location);

  // A copy stands for itself: it belongs to no board, and the fire walls' heat stays while their skills are forgotten.
  GameBoardCellModel(const GameBoardCellModel& other);
  GameBoardCellModel& operator=(const GameBoardCellModel& other);

  game::Location Location() const { return location_; }
  int Col() const { return location_.Col; }
  int Row() const { return location_.Row; }
  bool IsHole() const { return isHole_; }  // can never hold a piece

  game::Region Region() const { return region_; }
  void SetRegion(game::Region region);  // a piece that changes its side loses its card
  bool IsEmpty() const { return region_ == game::Region::UNKNOWN; }

  const BattleCardPtr& Card() const { return card_; }
  bool HasCard() const { return card_ != nullptr; }
  void RegisterCard(BattleCardPtr card);
  std::string_view CardID() const;
  std::string_view CardUqID() const;
  Tribe CardTribe() const;

  const SpecialCell& SpecialCellType() const { return *special_; }
  game::Region SpecialCellOwner() const { return specialOwner_; }
  void ChangeSpecialCellType(const SpecialCell& special, game::Region owner) {
    special_ = &special;
    specialOwner_ = owner;
  }
  void RemoveTribeBonusAndSpeciaCellType() { ChangeSpecialCellType(SpecialCell::Normal(), game::Region::BOTH); }
  Tribe TribeBonus() const { return special_->TribeBonus; }
  bool IsBuffCell() const { return TribeBonus() != Tribe::UNKNOWN; }
  bool IsQuestionCell() const { return special_->kind == SpecialCell::Kind::QUESTION; }
  CellFacts Facts() const;

  bool IsCorner = false;
  int GimmicIndex = 0;  // of a stage gimmick that is placed here when the battle starts; 0: none

  // Fire walls heat the cell against the pieces of `side`. A skill heats a side once; levels add up to HIGH.
  void AddHeat(std::string_view skillUqId, game::HeatRate heatRate, game::Region side);
  void RemoveHeat(std::string_view skillUqId);
  bool HasFireWall(std::string_view skillUqId) const;
  game::HeatRate HeatRate(game::Region side) const { return heat_[side == game::Region::WHITE].rate; }

  std::string ToPlacedCellType(game::Region playerRegion, Tribe placedCardTribe) const;
  void Record(BattleSetRecord& record, const ModelVisitor& mVisitor) const;
  void Record(BattleCellChangeRecord& record, game::Region placedCardRegion) const;

  std::string ToDebugString() const;  // one symbol, for dumps of a board

  // Equal places with equal pieces.
  friend bool operator==(const GameBoardCellModel& a, const GameBoardCellModel& b);

  void Describe(Members& m);

 private:
  friend class GameBoardModel;

  struct Heat {
    game::HeatRate rate = game::HeatRate::NONE;
    std::vector<std::pair<std::string, game::HeatRate>> walls;  // by the skill that built them

    void Describe(Members& m);
  };

  GameBoardModel* board_ = nullptr;  // which keeps count of the pieces; null for a cell that stands for itself
  const SpecialCell* special_ = &SpecialCell::Normal();
  BattleCardPtr card_;
  Heat heat_[2];  // against BLACK and against WHITE
  game::Location location_;
  game::Region region_ = game::Region::UNKNOWN;
  game::Region specialOwner_ = game::Region::BOTH;
  bool isHole_ = false;
};

}  // namespace game
