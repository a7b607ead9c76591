/*
 * Stores a placement as fields and as a JSON object, and writes and reads the options carried
 * inside a piece id. An id is the plain uqid followed by sections of the form "@key#value", such
 * as "p1@soul#3@redraw#0#2". The creator adds sections one at a time and the parser splits them
 * again, so keys and value codes must change on both sides together.
 */
#include "game/battle/board/place_command.h"

#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "game/battle/states/elemental_zone.h"
#include "game/battle/states/horoscope_service.h"

namespace game {
namespace {

// The numbers and letters by which piece ids name elements and statuses.
std::string_view IndexOf(ElementalZoneType element) {
  switch (element) {
    case ElementalZoneType::Ao:
      return "1";
    case ElementalZoneType::Aka:
      return "2";
    case ElementalZoneType::Midori:
      return "3";
    default:
      return "0";
  }
}

}  // namespace

void PlaceCommand::Place(int col, int row, std::string_view uqid, int time) {
  Col = col;
  Row = row;
  UqId = uqid;
  Time = time;
  PlaceInfo = JsonNode::Object({{"col", col}, {"row", row}, {"pieceID", uqid}, {"time", time}});
}

void PlaceCommandUqIdCreator::Add(std::string_view key, std::string_view value) {
  const std::string section = std::string(key) + "#";
  const std::string text = section + std::string(value);
  // The search includes the "#", so a key that merely begins another one does not match.
  const std::size_t begin = UqId.find("@" + section);
  if (begin == std::string::npos) {
    UqId += "@" + text;
  } else {
    const std::size_t end = UqId.find('@', begin + 1);
    // An existing section is replaced in place, so a key set twice appears once. Adding soul 3 to
    // "p1@soul#1@twin#c" replaces the six characters after the first "@" and gives
    // "p1@soul#3@twin#c". For the last section, npos replaces up to the end.
    UqId.replace(begin + 1, end == std::string::npos ? end : end - begin - 1, text);
  }
}

void PlaceCommandUqIdCreator::AddTwin(std::string_view childId) {
  if (!childId.empty()) Add("twin", childId);
}

void PlaceCommandUqIdCreator::AddSoul(bool isSoul3) {
  Add("soul", isSoul3 ? "3" : "1");
}

void PlaceCommandUqIdCreator::AddRedraw(const std::vector<int>& targetSlots) {
  if (targetSlots.empty()) return;
  std::string slots;
  // Slots 0 and 2 become "0#2", which the parser reads back as separate items after the key.
  for (int slot : targetSlots) slots += (slots.empty() ? "" : "#") + NumberText(slot);
  Add("redraw", slots);
}

void PlaceCommandUqIdCreator::AddElementTranfer(ElementalZoneType element) {
  Add("element", IndexOf(element));
}

void PlaceCommandUqIdCreator::AddHoroscopeStatus(HoroscopeStatus status) {
  if (status != HoroscopeStatus::NONE) Add("horoscope", status == HoroscopeStatus::DIURNAL ? "d" : "n");
}

PlaceCommandUqIdParser::PlaceCommandUqIdParser(std::string_view pieceId) {
  const std::vector<std::string> sections = Split(pieceId, "@");
  UqId = sections.front();
  for (std::size_t i = 1; i < sections.size(); ++i) {
    const std::vector<std::string> items = Split(sections[i], "#");
    const std::string& key = items.front();
    // Evaluated only by keys that need a value: a known key without "#" makes at() throw, while an
    // unknown key is skipped.
    const auto value = [&]() -> const std::string& { return items.at(1); };
    if (key == "twin") {
      TwinChildId = value();
    } else if (key == "soul") {
      IsSoul3 = value() == "3";
    } else if (key == "redraw") {
      // Creates a fresh list, so the optional is set only when the id has a redraw section.
      RedrawTargetSlots.emplace();
      for (std::size_t slot = 1; slot < items.size(); ++slot)
        RedrawTargetSlots->push_back(ReadNumber<int>(items[slot]));
    } else if (key == "element") {
      Element = value() == "2"   ? ElementalZoneType::Aka
                : value() == "3" ? ElementalZoneType::Midori
                                 : ElementalZoneType::Ao;
    } else if (key == "horoscope") {
      using enum game::HoroscopeStatus;
      HoroscopeStatus = value() == "d" ? DIURNAL : value() == "n" ? NOCTURNAL : NONE;
    }
  }
}

}  // namespace game
