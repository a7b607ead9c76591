// The parts of vector screens: texts in every size, number displays, nine-slice plates, and what stands in for art that
// nobody has described yet.
#include "engine/display/symbols.h"
#include "engine/display/text_field.h"
#include "engine/draw/window.h"
#include "tools/gallery/gallery.h"

namespace gallery {
namespace {

using namespace engine;

// Registers a small bundle of symbols, then draws four groups one below the other on a stage of
// its own: texts, coloured numbers, stretched plates, and a clip with parts asked for by name.
// Build works in a design 1024 units wide and scales one sprite to the screen; Sheet adds texts
// and numbers to that sprite. The running y carries the layout, so a change in the height of one
// group moves those after it.
constexpr const char* SOURCE = "Resources/gallery_symbols.swf";

struct Sheet {
  std::shared_ptr<Sprite> sheet;

  // The usual width of 960 leaves a margin of 32 on either side of the 1024 units. The field is
  // returned for callers that want to change it further.
  std::shared_ptr<TextField> Text(const std::string& text, float x, float y, float size, uint32_t color = 0xE6DECA,
                                  const char* font = "FOT-Rodin Pro", float width = 960) {
    auto format = std::make_shared<TextFormat>();
    format->font = font;
    format->size = size;
    format->color = Color::FromHex(color);
    format->lineHeight = 1.4f;
    auto field = sheet->AddChild(std::make_shared<TextField>(format));
    field->SetMultiline(true);
    field->SetWidth(width);
    field->SetText(text);
    field->x = x, field->y = y;
    return field;
  }

  void Heading(const char* text, float y) { Text(text, 32, y, 22, 0x8A93A3); }

  // Draws four glyphs side by side, each from layers tinted one by one. x is a copy, so the caller
  // has to move its own on: four steps of 33 take 132 of the 194 that Build allows.
  void Number(const char* family, float x, float y, const Color& base, const Color& overlay) {
    for (int frame : {2, 3, 5, 1}) {
      auto glyph = sheet->AddChild(Symbols::CreateMovieClip(SOURCE, family));
      glyph->gotoAndStop(frame);
      for (auto [layer, color] :
           {std::pair{"outline", Color{}}, {"base", base}, {"overlay", overlay}, {"highlight", Color{1, 1, 1, 0.7f}}})
        if (auto clip = glyph->FindMovieClip(layer)) {
          // The layer has frames of its own, so it must be sent to the same one as the glyph
          // around it.
          clip->gotoAndStop(frame);
          clip->colorTransform = color;
        }
      glyph->x = x, glyph->y = y;
      // Measured after the frame is chosen, because the height may differ from frame to frame. A
      // glyph 128 high gets a scale of 0.5 and comes out 64 high.
      glyph->scaleX = glyph->scaleY = 64 / glyph->height();
      x += 33;
    }
  }
};

void Build() {
  // The registration outlives the page, so opening it a second time must not repeat it.
  if (!Symbols::IsRegistered(SOURCE))
    Symbols::RegisterBundle(
        "swf/gallery_symbols", SOURCE,
        "symbol Plate grid 26 26 26 26\n  plate 0 0 80 80 #87756f to #3d2e27 round 24 edge 3 #e6b720\n");
  float scale = static_cast<float>(GameScreen().Width()) / 1024;
  auto stage = AddStage(0);
  auto ground = stage->AddChild(Symbols::CreateMovieClip(SOURCE, "WhiteRectangle"));
  // The ground hangs on the stage and not on the scaled sprite, so it takes its size straight from
  // the screen.
  ground->SetWidth(static_cast<float>(GameScreen().Width()));
  ground->SetHeight(static_cast<float>(GameScreen().Height()));
  ground->colorTransform = Color::FromHex(0x23272E);
  // Added after the ground, so that it lies above it.
  Sheet page{stage->AddChild(std::make_shared<Sprite>())};
  page.sheet->scaleX = page.sheet->scaleY = scale;

  page.Heading("文字", 28);
  float y = 64;
  for (float size : {20.0f, 26.0f, 34.0f, 48.0f}) {
    page.Text("自分の手駒をすべて表にする。Combo ×3", 32, y, size);
    // Each line takes one and a half times its size: 20 moves y from 64 to 94, and all four
    // together end at 256.
    y += size * 1.5f;
  }
  page.Text("黄昏の聖女が目を覚ます", 32, y, 48, 0xFDD029, "FOT-ModeMinA Std");
  y += 84;

  page.Heading("数字", y);
  y += 40;
  struct {
    const char* family;
    Color base, overlay;
  } numbers[] = {{"white84", Color::FromBytes(41, 55, 163), Color::FromBytes(143, 171, 223)},
                 {"white84b", Color::FromBytes(174, 10, 10), Color::FromBytes(238, 140, 92)},
                 {"white164", Color::FromBytes(227, 160, 0), Color::FromBytes(255, 250, 187)},
                 {"white100", Color::FromBytes(93, 182, 124), {}},
                 {"rainbow84b", {}, {}}};
  float x = 32;
  for (const auto& number : numbers) {
    page.Number(number.family, x, y, number.base, number.overlay);
    x += 194;
  }
  y += 110;

  page.Heading("枠", y);
  y += 40;
  x = 32;
  for (auto [width, height] : {std::pair{80.0f, 80.0f}, {220.0f, 80.0f}, {120.0f, 150.0f}, {460.0f, 150.0f}}) {
    // The 26 of border on each side keep their size and only the middle stretches: at a width of
    // 460 it is 408 wide. The four plates end at x = 984, within the 1024.
    auto plate = page.sheet->AddChild(Symbols::CreateScale9MovieClip(SOURCE, "Plate"));
    plate->SetWidth(width);
    plate->SetHeight(height);
    plate->x = x, plate->y = y;
    x += width + 24;
  }
  y += 190;

  page.Heading("まだ描かれていない部品", y);
  auto missing = page.sheet->AddChild(Symbols::CreateMovieClip(SOURCE, "MissionCell"));
  missing->x = 32, missing->y = y + 40;
  // The results are not used. Neither MissionCell nor these parts are described in the text
  // registered above.
  for (const char* part : {"receive_btn", "detail_btn", "icon_mc", "progress_bar_mc"}) missing->GetMovieClip(part);
  missing->GetTextField("title_txt")->SetText("バトルに3回勝利する");
}

const Page SYMBOLS{"symbols", "文字と部品", Build};

}  // namespace
}  // namespace gallery
