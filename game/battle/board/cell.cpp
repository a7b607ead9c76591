/*
 * Holds the state of one cell and tells its board about the side that lies there. SetRegion and
 * assignment both report to board_ when the cell belongs to one. A change of side drops the card,
 * so RegisterCard has to follow SetRegion and not precede it. Heat is kept per side as a list of
 * walls and a capped sum, which AddHeat and RemoveHeat work out anew from the list.
 */
#include "game/battle/board/cell.h"

#include <algorithm>
#include <stdexcept>

#include "engine/base/json.h"
#include "game/base/text/json_node_utils.h"
#include "game/battle/board/board.h"
#include "game/definitions/battles/sides.h"
#include "game/definitions/cards/card.h"

namespace game {
namespace {

// A number of the board JSON, cut to a whole one; 0 when the key is missing.
int WholeNumber(const JsonNode& json, std::string_view key) {
  return static_cast<int>(JsonNodeUtils::ToValue(json[key], 0.0));
}

Region ToRegion(std::string_view text, std::string_view black, std::string_view white, Region otherwise) {
  return text == black ? Region::BLACK : text == white ? Region::WHITE : otherwise;
}

}  // namespace

GameBoardCellModel GameBoardCellModel::Create(const JsonNode& json, game::Location location) {
  // A hole is finished here: its other keys stay unread, and it keeps the default region UNKNOWN,
  // which SetRegion refuses to change.
  if (json["t"].Value() == "ho") return GameBoardCellModel(location, true);

  GameBoardCellModel cell(location);
  cell.IsCorner = WholeNumber(json, "k") == 1;
  cell.GimmicIndex = WholeNumber(json, "c");
  cell.region_ = ToRegion(json["v"].Value(), "B", "W", game::Region::UNKNOWN);
  // The piece is written in capitals and the owner in small letters; any other owner text makes
  // the special cell belong to BOTH.
  cell.ChangeSpecialCellType(SpecialCell::Create(json), ToRegion(json["o"].Value(), "b", "w", game::Region::BOTH));
  return cell;
}

GameBoardCellModel::GameBoardCellModel(const GameBoardCellModel& other) {
  *this = other;
}

GameBoardCellModel& GameBoardCellModel::operator=(const GameBoardCellModel& other) {
  IsCorner = other.IsCorner;
  GimmicIndex = other.GimmicIndex;
  special_ = other.special_;
  card_ = other.card_;
  for (int side : {0, 1}) heat_[side] = {other.heat_[side].rate, {}};
  location_ = other.location_;
  isHole_ = other.isHole_;
  specialOwner_ = other.specialOwner_;
  region_ = other.region_;
  // board_ is not copied: the target stays on its own board, which must hear of the side the cell
  // has just taken on.
  if (board_) board_->Moved(location_, region_);
  return *this;
}

void GameBoardCellModel::SetRegion(game::Region region) {
  // An unchanged side returns early and so keeps the card.
  if (isHole_ || region == region_) return;
  region_ = region;
  card_.reset();
  if (board_) board_->Moved(location_, region);
}

void GameBoardCellModel::RegisterCard(BattleCardPtr card) {
  if (isHole_) throw std::logic_error("NullGameBoardCellModel can't RegisterCard");
  card_ = std::move(card);
}

std::string_view GameBoardCellModel::CardID() const {
  return card_ ? std::string_view(card_->Id) : NO_CARD_CELL_ID;
}

std::string_view GameBoardCellModel::CardUqID() const {
  return card_ ? std::string_view(card_->UqId) : NO_CARD_CELL_ID;
}

Tribe GameBoardCellModel::CardTribe() const {
  return card_ ? card_->Tribe : Tribe::UNKNOWN;
}

CellFacts GameBoardCellModel::Facts() const {
  return {isHole_, !IsEmpty(), IsCorner, special_->Accepts, specialOwner_};
}

void GameBoardCellModel::AddHeat(std::string_view skillUqId, game::HeatRate heatRate, game::Region side) {
  Heat& heat = heat_[side == game::Region::WHITE];
  if (std::ranges::any_of(heat.walls, [&](auto& wall) { return wall.first == skillUqId; })) return;
  heat.walls.emplace_back(skillUqId, heatRate);
  int sum = 0;
  for (const auto& [skill, rate] : heat.walls) sum += static_cast<int>(rate);
  // The walls keep their full levels and just the sum is capped: 2 + 3 gives HIGH (3), and when
  // the 3 goes later, 2 is left. The capped rate alone could not tell that.
  heat.rate = static_cast<game::HeatRate>(std::min(sum, static_cast<int>(game::HeatRate::HIGH)));
}

void GameBoardCellModel::RemoveHeat(std::string_view skillUqId) {
  for (Heat& heat : heat_) {
    const auto removed = std::erase_if(heat.walls, [&](auto& wall) { return wall.first == skillUqId; });
    // A copied cell knows the heat but not who made it: whichever wall goes, the heat goes.
    if (removed == 0 && !heat.walls.empty()) continue;
    int sum = 0;
    for (const auto& [skill, rate] : heat.walls) sum += static_cast<int>(rate);
    heat.rate = static_cast<game::HeatRate>(std::min(sum, static_cast<int>(game::HeatRate::HIGH)));
  }
}

bool GameBoardCellModel::HasFireWall(std::string_view skillUqId) const {
  return std::ranges::any_of(heat_, [&](const Heat& heat) {
    return std::ranges::any_of(heat.walls, [&](auto& wall) { return wall.first == skillUqId; });
  });
}

std::string GameBoardCellModel::ToPlacedCellType(game::Region playerRegion, Tribe placedCardTribe) const {
  const bool isBoth = specialOwner_ == game::Region::BOTH;
  // BOTH is passed as a case of its own, so the second flag is true only when the cell belongs to
  // the player's side alone.
  return special_->ToPlacedCellType(isBoth, !isBoth && specialOwner_ == playerRegion, placedCardTribe);
}

std::string GameBoardCellModel::ToDebugString() const {
  if (isHole_) return "-";
  // The order decides what shows: a tribe bonus goes before another effect, and either hides the
  // piece on the cell.
  if (IsBuffCell()) return std::string(BattleUtils::TribeToSymbol(TribeBonus()));
  if (special_->HasEffect()) return std::string(special_->RecordName.substr(0, 1));
  return IsEmpty() ? "･" : std::string(BattleUtils::RegionToSymbol(region_));
}

bool operator==(const GameBoardCellModel& a, const GameBoardCellModel& b) {
  // Cards are compared by value, so cells of two separate boards can be equal; a card on just one
  // of them makes them differ. Heat and corners do not count.
  const bool sameCard = a.card_ && b.card_ ? *a.card_ == *b.card_ : !a.card_ && !b.card_;
  return a.region_ == b.region_ && a.location_ == b.location_ && a.TribeBonus() == b.TribeBonus() && sameCard;
}

void GameBoardCellModel::Heat::Describe(Members& m) {
  m("Rate", rate)("Walls", walls);
}

void GameBoardCellModel::Describe(Members& m) {
  // special_ points to a shared SpecialCell, so the kind is stored in its place and looked up
  // again after reading.
  auto kind = special_->kind;
  m("Location", location_)("IsHole", isHole_)("Region", region_)("Card", card_)("IsCorner", IsCorner);
  m("SpecialCellType", kind)("SpecialCellOwner", specialOwner_)("GimmicIndex", GimmicIndex);
  m("HeatAgainstBlack", heat_[0])("HeatAgainstWhite", heat_[1]);
  if (m.IsReading()) special_ = &SpecialCell::Of(kind);
}

}  // namespace game
