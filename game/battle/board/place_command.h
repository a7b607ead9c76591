// A placement as players, the computer and records exchange it: the cell, the time it took, and the piece id, which is
// the card's uqid followed by the choices made for the card: "c0012@soul#3@redraw#0#2".
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/json.h"
#include "game/battle/fwd.h"

namespace game {

enum class ElementalZoneType : int;
enum class HoroscopeStatus : int;

class PlaceCommand {
 public:
  JsonNode PlaceInfo;  // as it is sent; missing until Place is called
  int Col = 0;
  int Row = 0;
  std::string UqId;  // the piece id
  int Time = 0;      // milliseconds
  bool IsTimeout = false;

  bool HasCommand() const { return PlaceInfo != nullptr; }
  void Place(int col, int row, std::string_view uqid, int time);
};

// Builds a piece id; a choice made again replaces the earlier one.
class PlaceCommandUqIdCreator {
 public:
  explicit PlaceCommandUqIdCreator(std::string_view uqid) : UqId(uqid) {}

  std::string UqId;

  void AddTwin(std::string_view childId);
  void AddSoul(bool isSoul3);
  void AddRedraw(const std::vector<int>& targetSlots);
  void AddElementTranfer(ElementalZoneType element);
  void AddHoroscopeStatus(HoroscopeStatus status);

 private:
  void Add(std::string_view key, std::string_view value);
};

// Reads a piece id. Throws when a choice lacks its value or a slot is no number; unknown choices are ignored.
struct PlaceCommandUqIdParser {
  explicit PlaceCommandUqIdParser(std::string_view pieceId);

  std::string UqId;  // of the card
  std::string TwinChildId;
  bool IsSoul3 = false;
  std::optional<std::vector<int>> RedrawTargetSlots;
  ElementalZoneType Element{};
  game::HoroscopeStatus HoroscopeStatus{};
};

}  // namespace game
