/*
 * Turns font names into faces and characters into small coverage pictures, packed on pages that
 * all faces share. A face opens its font files one after another as characters ask for them,
 * remembers which file has which character, and lets FreeType draw a glyph the first time a pixel
 * size needs it. PlaceFor finds room on the newest page, and the finished glyph keeps a pointer to
 * that page's texture. ForgetOldGlyphs destroys the pages and raises a version number, by which
 * each face notices at its next GetGlyph that its stored glyphs point nowhere.
 */
#include "engine/draw/font.h"

#include <ft2build.h>

#include <algorithm>
#include <cerrno>
#include <cmath>
#include <cstring>
#include <map>
#include <unordered_map>
#include <vector>

#include FT_FREETYPE_H
#include FT_OUTLINE_H
#include FT_ADVANCES_H

#include <unistd.h>

#include "engine/draw/texture_trace.h"

namespace engine {

namespace {

constexpr const char* FOLDER = "/usr/share/fonts/";
// The best first. Those behind the first one found fill in characters that it lacks.
const std::vector<std::string> GOTHIC = {
    "truetype/bizud-gothic/BIZUDPGothic-Bold.ttf", "opentype/noto/NotoSansCJK-Bold.ttc",
    "opentype/ipafont-gothic/ipagp.ttf",           "truetype/vlgothic/VL-PGothic-Regular.ttf",
    "truetype/fonts-japanese-gothic.ttf",          "truetype/dejavu/DejaVuSans-Bold.ttf"};
// Where no mincho file is installed, the gothic near the end still brings Japanese characters
// before the last resort.
const std::vector<std::string> MINCHO = {"truetype/bizud-mincho/BIZUDPMincho-Regular.ttf",
                                         "opentype/noto/NotoSerifCJK-Bold.ttc",
                                         "opentype/ipafont-mincho/ipamp.ttf",
                                         "truetype/fonts-japanese-mincho.ttf",
                                         "truetype/bizud-gothic/BIZUDPGothic-Bold.ttf",
                                         "truetype/dejavu/DejaVuSerif-Bold.ttf"};

// --- The pictures that hold the glyphs of all faces, filled row by row.

constexpr int PAGE = 1024;
// A page has 1024 x 1024 pixels of 4 bytes, so 8 of them take 32 MiB. The number may be exceeded
// until the next ForgetOldGlyphs, since nothing is dropped while glyphs are being placed.
constexpr size_t MOST_PAGES = 8;
constexpr int GAP = 2;  // smooth sampling must not reach the neighbour

// The place is where the next glyph goes; the row height is that of the tallest glyph in the
// current row so far.
struct Page {
  Texture texture{PAGE, PAGE, "Glyphs"};
  int x = GAP, y = GAP, rowHeight = 0;
};
// Held by pointer: glyphs keep the address of a page's texture, which must not move when this
// vector grows.
std::vector<std::unique_ptr<Page>> pages;
unsigned pagesVersion = 0;  // glyphs made under another one are gone

// Null for a glyph wider or higher than 1020 pixels, which would not fit even on an empty page.
// Otherwise the first round tries the newest page and adds another when that is full or missing;
// the second round then succeeds. Room left on older pages is not used again.
Page* PlaceFor(int width, int height, int& x, int& y) {
  if (width + 2 * GAP > PAGE || height + 2 * GAP > PAGE) return nullptr;
  for (int attempt = 0; attempt < 2; ++attempt) {
    if (!pages.empty()) {
      Page& page = *pages.back();
      // At x = 1000 a glyph 30 wide would end at 1032 with its gap, so it starts a new row below
      // the tallest glyph of this one.
      if (page.x + width + GAP > PAGE) {
        page.x = GAP;
        page.y += page.rowHeight + GAP;
        page.rowHeight = 0;
      }
      if (page.y + height + GAP <= PAGE) {
        x = page.x, y = page.y;
        page.x += width + GAP;
        page.rowHeight = std::max(page.rowHeight, height);
        return &page;
      }
    }
    pages.push_back(std::make_unique<Page>());
  }
  return nullptr;
}

// Started at the first use and never closed, so that faces can be released as late as the
// program's end. When starting fails, the next call tries again.
FT_Library Library() {
  static FT_Library library = [] {
    FT_Library made = nullptr;
    if (FT_Init_FreeType(&made) != 0) throw FontError("The font library cannot start.");
    return made;
  }();
  return library;
}

class FaceFont final : public Font {
 public:
  // Opens the first usable file at once, so that a machine without any of them is reported here
  // and not by blank text later.
  FaceFont(std::vector<std::string> files, bool isSlanted, float weight)
      : files_(std::move(files)), isSlanted_(isSlanted), weight_(weight) {
    if (!FaceAt(0))
      throw FontError("No font with Japanese characters was found below " + std::string(FOLDER) +
                      ". Install fonts-morisawa-bizud-gothic and fonts-morisawa-bizud-mincho.");
  }
  ~FaceFont() override {
    for (FT_Face face : faces_) FT_Done_Face(face);
  }

  bool Has(char32_t character) override { return Find(character).face != nullptr; }

  // Scaled from the unrounded advance of the face, so the length of a line grows evenly with its
  // size.
  float GetAdvance(char32_t character, float size) override { return Find(character).advance * size; }

  Glyph GetGlyph(char32_t character, int pixelSize) override {
    // Must come before the lookup: the stored glyphs point to pages that are destroyed.
    if (version_ != pagesVersion) {
      glyphs_.clear();
      version_ = pagesVersion;
    }
    // The size fills the upper 32 bits and the character the lower ones: size 32 and U+3042 make
    // 0x2000003042.
    uint64_t key = static_cast<uint64_t>(pixelSize) << 32 | character;
    auto found = glyphs_.find(key);
    // Blanks and failures are stored too, and so are not tried again for each text.
    if (found == glyphs_.end()) found = glyphs_.emplace(key, Make(character, pixelSize)).first;
    return found->second;
  }

 private:
  // A null face says that none of the files has the character.
  struct Entry {
    FT_Face face = nullptr;
    FT_UInt index = 0;
    float advance = 0;  // for size 1
  };

  // The faces are opened one after another, as characters ask for them.
  FT_Face FaceAt(size_t number) {
    // Files that are missing or cannot be opened are skipped, so `number` counts opened faces, not
    // entries of files_. Since nextFile_ only grows, no file is tried twice.
    while (faces_.size() <= number && nextFile_ < files_.size()) {
      std::string path = FOLDER + files_[nextFile_++];
      FT_Face face = nullptr;
      if (access(path.c_str(), R_OK) == 0 && FT_New_Face(Library(), path.c_str(), 0, &face) == 0)
        faces_.push_back(face);
    }
    return number < faces_.size() ? faces_[number] : nullptr;
  }

  // The entry is made before the search, so a character that no file has is remembered as well.
  // References to entries stay valid when the map grows.
  const Entry& Find(char32_t character) {
    auto [place, isNew] = entries_.try_emplace(character);
    Entry& entry = place->second;
    if (!isNew) return entry;
    for (size_t i = 0; FT_Face face = FaceAt(i); ++i) {
      FT_UInt index = FT_Get_Char_Index(face, character);
      // Index 0 is the face's sign for a missing character; the next file may have it.
      if (index == 0) continue;
      FT_Fixed advance = 0;
      // Unscaled advances are in font units: 500 of 1000 units to the em are stored as 0.5, which
      // moves the pen by 12 at size 24.
      if (FT_Get_Advance(face, index, FT_LOAD_NO_SCALE, &advance) != 0) continue;
      entry = {face, index, static_cast<float>(advance) / static_cast<float>(face->units_per_EM)};
      break;
    }
    return entry;
  }

  Glyph Make(char32_t character, int pixelSize) {
    const Entry& entry = Find(character);
    // A face holds one size at a time, so it is set anew before each glyph is loaded.
    if (!entry.face || FT_Set_Pixel_Sizes(entry.face, 0, static_cast<FT_UInt>(pixelSize)) != 0) return {};
    if (FT_Load_Glyph(entry.face, entry.index, FT_LOAD_NO_BITMAP | FT_LOAD_TARGET_LIGHT) != 0) return {};
    FT_GlyphSlot slot = entry.face->glyph;
    if (isSlanted_ && slot->format == FT_GLYPH_FORMAT_OUTLINE) {
      // In 16.16 fixed point 0x3400 is about 0.2: a point 10 pixels above the base line moves 2 to
      // the right, while the base line stays.
      FT_Matrix slant{0x10000, 0x3400, 0, 0x10000};
      FT_Outline_Transform(&slot->outline, &slant);
    }
    if (weight_ > 0 && slot->format == FT_GLYPH_FORMAT_OUTLINE) {
      // Outlines are measured in 1/64 pixel: a weight of 0.022 at 50 pixels gives 70, a little
      // over one pixel. Thickening grows the outline to the right and upwards, so it is moved back
      // by half of that. The advance stays as it was.
      auto strength = static_cast<FT_Pos>(weight_ * 64 * static_cast<float>(pixelSize));
      FT_Outline_Embolden(&slot->outline, strength);
      FT_Outline_Translate(&slot->outline, -strength / 2, -strength / 2);
    }
    if (FT_Render_Glyph(slot, FT_RENDER_MODE_NORMAL) != 0 || slot->bitmap.pixel_mode != FT_PIXEL_MODE_GRAY) return {};
    const FT_Bitmap& bitmap = slot->bitmap;
    int width = static_cast<int>(bitmap.width), height = static_cast<int>(bitmap.rows), x = 0, y = 0;
    // A space has nothing to show and takes no room on a page.
    if (width == 0 || height == 0) return {};
    Page* page = PlaceFor(width, height, x, y);
    if (!page) return {};
    for (int row = 0; row < height; ++row)
      for (int column = 0; column < width; ++column) {
        // Rows of the bitmap lie `pitch` bytes apart, which can be more than its width. The cover
        // goes into all four bytes, which is white multiplied by its alpha: 128 becomes
        // 0x80808080.
        Pixel cover = bitmap.buffer[row * bitmap.pitch + column];
        page->texture.Pixels()[(y + row) * PAGE + x + column] = cover * 0x01010101u;
      }
    TellExtended(page->texture);
    // One empty pixel around it belongs to the picture, so that its edges stay soft when it is turned or scaled.
    auto box = [](int left, int top, int w, int h) {
      return Rectangle{static_cast<float>(left - 1), static_cast<float>(top - 1), static_cast<float>(w + 2),
                       static_cast<float>(h + 2)};
    };
    // The gap of 2 between glyphs leaves each of two neighbours its own empty pixel. FreeType
    // counts the top upwards from the base line, hence the minus below: left 1, top 20 and 15 x 20
    // pixels give a box at 0, -21 of 17 x 22.
    Rectangle place = box(x, y, width, height);
    return {&page->texture,
            {place.x / PAGE, place.y / PAGE, place.width / PAGE, place.height / PAGE},
            box(slot->bitmap_left, -slot->bitmap_top, width, height)};
  }

  std::vector<std::string> files_;
  size_t nextFile_ = 0;
  std::vector<FT_Face> faces_;
  bool isSlanted_ = false;
  float weight_ = 0;  // added to the strokes, as a share of the size
  std::unordered_map<char32_t, Entry> entries_;
  std::unordered_map<uint64_t, Glyph> glyphs_;
  unsigned version_ = 0;
};

std::map<std::string, std::unique_ptr<Font>, std::less<>>& Faces() {
  static std::map<std::string, std::unique_ptr<Font>, std::less<>> faces;
  return faces;
}

}  // namespace

// Reduces a long name to its kind and slant, so that all variants share one face and its glyphs: a
// name holding "ModeMin" and "Italic" becomes "ModeMin Italic".
Font* Font::Find(std::string_view name) {
  auto& faces = Faces();
  if (auto found = faces.find(name); found != faces.end()) return found->second.get();
  auto holds = [&](std::string_view part) { return name.find(part) != std::string_view::npos; };
  // The names that texts use, whatever weight or variant they add.
  std::string_view kind = holds("Rodin") ? "Rodin" : holds("ModeMin") ? "ModeMin" : holds("Maverick") ? "Maverick" : "";
  if (kind.empty()) return nullptr;
  bool isSlanted = holds("Italic");
  std::string key = std::string(kind) + (isSlanted ? " Italic" : "");
  auto& face = faces[key];
  if (!face)
    face = kind == "ModeMin" ? std::make_unique<FaceFont>(MINCHO, isSlanted, 0.022f)
                             : std::make_unique<FaceFont>(GOTHIC, isSlanted, 0.0f);
  return face.get();
}

Font& Font::Default() {
  return *Find("Rodin");
}

// Both steps belong together: without the new version the faces would hand out pointers to
// destroyed pages. Which file has a character stays known.
void Font::ForgetOldGlyphs() {
  if (pages.size() <= MOST_PAGES) return;
  pages.clear();
  ++pagesVersion;
}

}  // namespace engine
