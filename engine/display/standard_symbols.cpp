// Symbols on which much rests, so that they are there whatever the artwork lacks.
#include <array>

#include "engine/base/text.h"
#include "engine/display/symbol.h"
#include "engine/display/symbols.h"

namespace engine {

namespace {

// Written in the language of the artwork's descriptions, where indentation puts one thing inside
// another. The pieces of the scroll bar are stacked by hand: the track is 6 + 88 + 6 = 100 high
// and the thumb 6 + 28 + 6 = 40, and each y is the sum of the heights above it. Whoever changes a
// height must move the pieces below. No pictures can be used here, as the reader is given no way
// to find them.
constexpr std::string_view DESCRIPTION = R"(
symbol WhiteRectangle
  plate 0 0 100 100 #ffffff

symbol ScrollBar
  clip container_mc 0 0
    clip track_mc 0 0
      clip top_mc 0 0
        plate 0 0 12 6 #ffffff40
      clip middle_mc 0 6
        plate 0 0 12 88 #ffffff40
      clip bottom_mc 0 94
        plate 0 0 12 6 #ffffff40
    clip thumb_mc 0 0
      clip top_mc 0 0
        plate 0 0 12 6 #ffffff
      clip middle_mc 0 6
        plate 0 0 12 28 #ffffff
      clip bottom_mc 0 34
        plate 0 0 12 6 #ffffff
    clip area_mc 0 0
      plate 0 0 12 100 #ffffff
)";

// The frames behind the digits, and what they show.
using Signs = std::vector<std::pair<std::string, std::string>>;
// The order counts: digits take frames 1 to 10, so the first sign is frame 11 and the last of
// these 22 is frame 32. A sign put in the middle would shift the frames of those behind it. The
// list can be changed because AddGlyphWord appends to it.
Signs& KnownSigns() {
  static Signs signs = {{"space", " "},
                        {"exclamation", "!"},
                        {"percent", "%"},
                        {"parenthesis-left", "("},
                        {"parenthesis-right", ")"},
                        {"plus", "+"},
                        {"slash", "/"},
                        {"colon", ":"},
                        {"question", "?"},
                        {"infinity", "∞"},
                        {"N", "N"},
                        {"pt", "pt"},
                        {"ranking", "位"},
                        {"streak", "連勝"},
                        {"win", "勝"},
                        {"lv", "Lv"},
                        {"o", "o"},
                        {"mult", "×"},
                        {"dot", "."},
                        {"minus", "-"},
                        {"max", "MAX"},
                        {"provisional", "暫定"}};
  return signs;
}

// The families of number displays: the size of their digits, and which of the layers above and below them they have.
// Those without a base are coloured as a whole, most of them in their own colours.
struct Family {
  // The table below fills these fields by position, so their order must not change. Fields that an
  // entry leaves out keep the defaults given here.
  std::string_view name;
  int size;
  bool isLayered = true, hasOutline = false, hasOverlay = false, hasHighlight = false;
  bool isSlanted = false;
  uint32_t top = 0xFFFFFF, bottom = 0xFFFFFF;
};
// For example, "white114" has digits of 140, no layers, an outline, no overlay, no highlight,
// slanted letters, and a colour that runs from white at the top to grey at the bottom. Overlay and
// highlight count for layered families alone.
constexpr Family FAMILIES[] = {
    {"white84", 100, true, true, true, false, true},
    {"white84i", 100, true, false, true, false, true},
    {"white84b", 96, true, false, true},
    {"white100", 100},
    {"white100ibase", 100, true, false, false, false, true},
    {"white164", 164, true, false, true, true, true},
    {"class_text2", 164, true, false, true, true},
    {"white42", 42, true, false, true, true},
    {"white_base", 96, false},
    {"white50", 50, false},
    {"white114", 140, false, true, false, false, true, 0xFFFFFF, 0xC8C8C8},
    {"white100i", 100, false, false, false, false, true},
    {"orange114", 140, false, true, false, false, true, 0xFFE6A8, 0xEB6100},
    {"red126", 150, false, false, false, false, true, 0xFF9A80, 0xB20A0A},
    {"green126", 150, false, false, false, false, true, 0xD2F5A8, 0x2B9A1C},
    {"blue27", 34, false, false, false, false, false, 0x8FABDF, 0x3A4CB8},
    {"yellow27", 34, false, false, false, false, false, 0xFDFF79, 0xEAB601},
    {"yellow61", 84, false, false, false, false, false, 0xFFFBB0, 0xF0B000},
    {"stripe84", 100, false, true, false, false, true, 0xFFFFFF, 0x9A9AA8},
    {"stripe_pb_84", 100, false, true, false, false, true, 0xE0A0FF, 0x4A78F0},
    {"green_purple84i", 100, false, false, false, false, true, 0xA8F08C, 0xA050E0},
    {"rainbow84b", 96, false, false, false, false, false, 0xFF7AB0, 0x5AD8FF},
    {"wave84", 100, false, true, false, false, false, 0xDAF5FE, 0x01A0FF},
    {"wave84b", 96, false, false, false, false, false, 0xDAF5FE, 0x01A0FF},
    {"gold_plate_black54", 54, false, false, false, false, false, 0x5A4820, 0x1D1405},
    {"gold_plate_red54", 54, false, false, false, false, false, 0xA81414, 0x700808},
    {"sunrise54", 54, false, false, false, false, false, 0xFFE696, 0xF0683A},
    {"mac_green", 54, false, false, false, false, false, 0xC0F5A8, 0x3CA82C},
    {"royal_gold_114", 114, false, false, false, false, false, 0xFFF0B0, 0xC08A20},
    {"season_match_leader", 32, true, false, false, false, false, 0xFFF0B0, 0xE0A020},
    {"rainbow84", 84, true, false, false, false, false, 0xFF7AB0, 0x5AD8FF},
    {"lightblue84", 84, true, false, false, false, false, 0x8FDFD6, 0x3B7BA2},
    {"iceblue84", 84, true, false, false, false, false, 0xDAF5FE, 0x5ED9FF},
    {"green_purple84", 84},
    {"green_purple84b", 84},
};

// Makes a symbol with a single piece of art that shows another character in each frame. The
// frame's label, or its number where it has none, is turned into text by GlyphText when it is
// drawn.
std::shared_ptr<Symbol> MakeGlyphs(const Family& family, std::string_view name, Art::Layer layer) {
  auto symbol = std::make_shared<Symbol>();
  symbol->name = name;
  // The signs are counted and labelled now. Signs added later do not reach a symbol that has
  // already been made.
  symbol->frames = 10 + static_cast<int>(KnownSigns().size());
  int frame = 11;
  for (const auto& [label, _] : KnownSigns()) symbol->labels[label] = frame++;
  // Digits stand half their size apart, so they are drawn as large as fits there.
  std::string font = family.isSlanted ? "Maverick Italic" : "Maverick";
  // The width of "0" at size 1 gives the scale. With a family size of 100 a digit has 50 of room,
  // so an advance of 0.625 leads to a font size of 80. The font is measured here, so it must be
  // there by the time a family is first asked for.
  float size = static_cast<float>(family.size), advance = Font::Find(font)->GetAdvance('0', 1);
  // Colours are set for the digits themselves. The other layers leave them empty because
  // PaintGlyph chooses their colours from the tint or from its own fixed rim colour.
  symbol->art.push_back({.kind = Art::Kind::GLYPH,
                         .area = {0, 0, size / 2, size},
                         .top = layer == Art::Layer::WHOLE ? Color::FromHex(family.top) : Color{},
                         .bottom = layer == Art::Layer::WHOLE ? Color::FromHex(family.bottom) : Color{},
                         .font = font,
                         .size = advance > 0 ? size / 2 / advance : size,
                         .layer = layer});
  return symbol;
}

std::shared_ptr<const Symbol> MakeFamily(const Family& family) {
  if (!family.isLayered) {
    auto glyphs = MakeGlyphs(family, family.name, Art::Layer::WHOLE);
    // Of the second symbol only the art is taken. It goes in front, so the rim is painted before
    // the digits and lies beneath them. Both have the same font and size, which GlyphAt relies on.
    if (family.hasOutline) glyphs->art.insert(glyphs->art.begin(), MakeGlyphs(family, "", Art::Layer::OUTLINE)->art[0]);
    return glyphs;
  }
  auto symbol = std::make_shared<Symbol>();
  symbol->name = family.name;
  // Each layer is a clip of its own with the full set of frames, while the symbol around them
  // keeps one frame. To show a digit, code sends the layers to its frame, not the outer clip.
  auto add = [&](const char* name, Art::Layer layer) {
    auto glyphs = MakeGlyphs(family, name, layer);
    // A style that leaves a layer out never sends it to a frame.
    glyphs->isBlankAtFirst = true;
    Part part;
    part.name = name;
    part.clip = glyphs;
    symbol->parts.push_back(std::move(part));
  };
  // Parts are listed from the lowest up, so this order is also the order of painting: rim, digits,
  // overlay, highlight.
  if (family.hasOutline) add("outline", Art::Layer::OUTLINE);
  add("base", Art::Layer::WHOLE);
  if (family.hasOverlay) add("overlay", Art::Layer::OVERLAY);
  if (family.hasHighlight) add("highlight", Art::Layer::HIGHLIGHT);
  return symbol;
}

}  // namespace

// The word takes the next free frame, 33 for the first one added. It has to be added before the
// families that shall show it are first asked for, since those are kept once made. Adding a known
// label again does not change its text, because GlyphText stops at the first match.
void Symbols::AddGlyphWord(std::string_view label, std::string_view text) {
  KnownSigns().emplace_back(label, text);
}

std::string GlyphText(std::string_view label) {
  for (const auto& [known, text] : KnownSigns())
    if (known == label) return text;
  int frame = 0;
  // Frame 1 shows "0" and frame 10 shows "9", so "10" becomes "9". A character that is no digit
  // makes the number negative, and digits behind it keep it so: "a7" ends at -9993 and gives an
  // empty text, as does an empty label.
  for (char c : label) frame = c >= '0' && c <= '9' ? frame * 10 + (c - '0') : -1000;
  return frame >= 1 && frame <= 10 ? std::to_string(frame - 1) : std::string();
}

std::shared_ptr<const Symbol> FindStandardSymbol(std::string_view name) {
  // Filled on the first call. The reader turns to this function for names it does not know, so the
  // description above may use "like" with its own symbols alone; another name would enter this
  // table while it is being set up.
  static std::map<std::string, std::shared_ptr<const Symbol>, std::less<>> symbols = [] {
    std::map<std::string, std::shared_ptr<const Symbol>, std::less<>> made;
    // Read without looking into this table, which is still being made.
    for (auto& symbol : ParseSymbols("Standard symbols", DESCRIPTION, nullptr)) made.emplace(symbol->name, symbol);
    return made;
  }();
  if (auto found = symbols.find(name); found != symbols.end()) return found->second;
  // Families are made when first asked for and then kept, so that clips share one symbol and its
  // glyphs. An unknown name gives null, and nothing is stored for it.
  for (const Family& family : FAMILIES)
    if (family.name == name) return symbols.emplace(name, MakeFamily(family)).first->second;
  return nullptr;
}

}  // namespace engine
