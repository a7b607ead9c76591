/*
 * Turns the short codes of the board JSON into typed cells and keeps the boards for lookup by id.
 * Each cell field is decoded by itself, through a code table or WholePart, and an unknown code or
 * a number out of range becomes a fallback value instead of failing the board. The list holds one
 * board per id in order of first appearance, and its searches go through the boards one by one.
 */
#include "game/models/selection/board_detail.h"

#include <algorithm>
#include <utility>

#include "game/definitions/app/app_model.h"

namespace game {
namespace {

template <class T>
using Code = std::pair<std::string_view, T>;
using Type = CellModel::CellType;
using Size = CellModel::CellSize;

constexpr Code<Type> TYPES[] = {{"h", Type::HEAL},       {"da", Type::DMG_A},  {"db", Type::DMG_B},
                                {"dc", Type::DMG_C},     {"sa", Type::SAVOID}, {"q", Type::QUESTION},
                                {"ho", Type::HOLE},      {"p", Type::POWER},   {"pe", Type::PENETRATION},
                                {"pr", Type::PREDATION}, {"de1", Type::DELAY}, {"fi", Type::FIRE}};
constexpr Code<Tribe> TRIBES[] = {{"g", Tribe::GOD}, {"e", Tribe::DEMON}, {"d", Tribe::DRAGON}, {"a", Tribe::ALL}};
constexpr Code<Region> REGIONS[] = {
    {"b", Region::BLACK}, {"B", Region::BLACK}, {"w", Region::WHITE}, {"W", Region::WHITE}};
constexpr Code<Size> SIZES[] = {{"s", Size::S}, {"m", Size::M}, {"l", Size::L}};

// The match is exact, including case, which is why REGIONS lists both spellings.
template <class T, std::size_t count>
T Decode(const JsonNode& code, const Code<T> (&codes)[count], T otherwise) {
  const auto found = std::ranges::find(codes, code.Value(), &Code<T>::first);
  return found == std::end(codes) ? otherwise : found->second;
}

int WholePart(const JsonNode& node, std::string_view key, double absent, double least, double most) {
  const double value = AppModel::ParseJSONValue(node, key, absent);
  // The limits are applied before the cast, which keeps it in range. For -1 to 15, 20 gives 15,
  // 3.7 gives 3 and -5 gives -1; NaN fails the comparison and gives the least.
  return static_cast<int>(value >= least ? std::min(value, most) : least);
}

}  // namespace

// An unlisted type becomes NORMAL, not UNKNOWN. Kado is true only for 1, and its upper limit is 2
// for that reason: with a limit of 1, a 2 or a 7 would be cut to 1 and pass as a corner.
CellModel::CellModel(const JsonNode& node)
    : Type(Decode(node["t"], TYPES, CellType::NORMAL)),
      Target(Decode(node["ta"], TRIBES, Tribe::UNKNOWN)),
      Owner(Decode(node["o"], REGIONS, Region::UNKNOWN)),
      CharaIndex(WholePart(node, "c", -1, -1, 15)),
      Kado(WholePart(node, "k", 0, 0, 2) == 1),
      Value(Decode(node["v"], REGIONS, Region::UNKNOWN)),
      Size(Decode(node["s"], SIZES, CellSize::UNKNOWN)) {}

BoardDetailModel::BoardDetailModel(const JsonNode& node)
    : Id(node["id"].Value()), Weight(AppModel::ParseJSONValue(node, "w", 0)) {
  // The order of the array is the position on the board: index 13 is column 1 of row 2, both
  // counted from 0.
  for (const JsonNode& cell : node["b"].Items()) Board.emplace_back(cell);
}

BoardDetailListModel::BoardDetailListModel(const JsonNode& node) {
  for (const JsonNode& item : node["board"].Items()) {
    BoardDetailModel board(item);
    // A repeated id replaces the board in its old place: a, b and a again leave the new a before
    // b, with a count of 2.
    const auto known = std::ranges::find(boards_, board.Id, &BoardDetailModel::Id);
    if (known == boards_.end())
      boards_.push_back(std::move(board));
    else
      *known = std::move(board);
  }
}

const BoardDetailModel* BoardDetailListModel::GetBoard(std::string_view boardId) const {
  const auto found = std::ranges::find(boards_, boardId, &BoardDetailModel::Id);
  return found == boards_.end() ? nullptr : &*found;
}

bool BoardDetailListModel::ExistsAll(std::span<const std::string> boardIds) const {
  // True for an empty list of ids.
  return std::ranges::all_of(boardIds, [this](const std::string& id) { return GetBoard(id) != nullptr; });
}

}  // namespace game
