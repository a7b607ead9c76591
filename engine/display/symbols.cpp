/*
 * Keeps the symbols of each registered source and makes clips from them, and paints the art that
 * symbols consist of. A source is registered once from a description, and clips are then made by
 * its name and a symbol's name. A name that neither the source nor the standard symbols have gets
 * a made up plate, which stays with the source, and the gap is logged once. Text layouts are
 * cached, since the same words and digits are drawn frame after frame.
 */
#include "engine/display/symbols.h"

#include <algorithm>
#include <set>

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/bundles/asset_bundle.h"
#include "engine/display/symbol.h"

namespace engine {

namespace {

struct Source {
  // Remembered so that UnloadSwf can find the sources that came with a bundle.
  std::string bundle;
  std::map<std::string, std::shared_ptr<const Symbol>, std::less<>> symbols;
};

std::map<std::string, Source, std::less<>>& Sources() {
  static std::map<std::string, Source, std::less<>> sources;
  return sources;
}

// The set tells whether a line has been reported before; the vector keeps the lines in the order
// in which they came up.
struct Missing {
  std::set<std::string, std::less<>> known;
  std::vector<std::string> lines;
};
Missing& TheMissing() {
  static Missing missing;
  return missing;
}

std::shared_ptr<const Symbol> FindSymbol(std::string_view source, std::string_view linkage) {
  auto& sources = Sources();
  auto found = sources.find(source);
  // An unknown source is the one case that gives null. In a known source a name always leads to a
  // symbol.
  if (found == sources.end()) return nullptr;
  auto& symbols = found->second.symbols;
  // The source's own symbols go before the standard ones, so artwork can replace a standard symbol
  // of the same name.
  if (auto symbol = symbols.find(linkage); symbol != symbols.end()) return symbol->second;
  if (auto standard = FindStandardSymbol(linkage)) return standard;
  LogMissingArt(std::string(source) + ": no symbol " + std::string(linkage));
  // Kept, so that every clip of it looks and grows alike.
  return symbols.emplace(linkage, MakeStandIn(source, linkage)).first->second;
}

void PaintWords(const Art& art, const std::string& text, Painter& painter, const Matrix& matrix,
                const DisplayObject::Look& look) {
  const TextLayout& layout = CaptionLayout(text, art.font, art.size, art.align, art.area.width);
  DrawText(painter, layout, matrix * Matrix::Moved(art.area.x, art.area.y), look.tint * art.top, look.blend);
}

// Layers of a number display: a dark rim, the digits themselves, and lighter parts above them.
void PaintGlyph(const Art& art, const TextLayout& layout, Painter& painter, const Matrix& matrix,
                const DisplayObject::Look& look) {
  // The letters are smaller than their room, and would hang at its top, above the words beside them.
  Matrix place = matrix * Matrix::Moved(art.area.x, art.area.y + (art.area.height - art.size) / 3);
  // The rim grows with the letters: at size 100 it is 3.5.
  float rim = art.size * 0.035f;
  switch (art.layer) {
    case Art::Layer::WHOLE:
      DrawText(painter, layout, place, {look.tint * art.top, look.tint * art.bottom}, look.blend);
      break;
    case Art::Layer::OUTLINE:
      // Eight shifted copies make the rim. The straight shifts are 1.4 times as long because a
      // diagonal of 1 and 1 is about 1.41 long, so the rim is nearly equally wide all round.
      for (Vector2 d : {Vector2{-1, -1}, {1, -1}, {-1, 1}, {1, 1}, {0, -1.4f}, {0, 1.4f}, {-1.4f, 0}, {1.4f, 0}})
        DrawText(painter, layout, place * Matrix::Moved(d.x * rim, d.y * rim),
                 look.tint * Color{0.12f, 0.09f, 0.07f, 1}, look.blend);
      break;
    case Art::Layer::OVERLAY:
    case Art::Layer::HIGHLIGHT: {  // fades out downwards
      // Overlay and highlight take the tint at the top and no opacity at the bottom, so the digits
      // beneath show through more and more. The highlight is the fainter of the two.
      Color top = look.tint, bottom = look.tint;
      top.a *= art.layer == Art::Layer::OVERLAY ? 1.2f : 0.8f;
      bottom.a = 0;
      DrawText(painter, layout, place, {top, bottom}, look.blend);
      break;
    }
  }
}

}  // namespace

std::optional<int> Symbol::FrameOf(std::string_view label) const {
  if (auto found = labels.find(label); found != labels.end()) return found->second;
  // A described symbol has just the labels it names, and the caller learns that this one is
  // missing.
  if (!isStandIn) return std::nullopt;
  auto found = madeUpLabels.find(label);
  if (found == madeUpLabels.end()) {
    // The first made up label gets frame 2, the second 3, and so on, so frame 1, where clips
    // begin, stays free of them. Asking again gives the same frame and logs nothing.
    int frame = static_cast<int>(madeUpLabels.size()) + 2;
    found = madeUpLabels.emplace(label, frame).first;
    LogMissingArt(source + ": " + name + " has no frame " + std::string(label));
  }
  return found->second;
}

std::string Symbol::LabelOf(int frame) const {
  // If several labels share the frame, the first by name is returned.
  for (const auto& [label, number] : labels)
    if (number == frame) return label;
  for (const auto& [label, number] : madeUpLabels)
    if (number == frame) return label;
  return std::to_string(frame);
}

const TextLayout& Symbol::GlyphAt(int frame, const Art& glyph) const {
  // The frame alone is the key, so the glyph counts only the first time. Art of one symbol that
  // comes here must agree in font and size, as a rim and its digits do.
  auto [place, isNew] = glyphs.try_emplace(frame);
  // A copy is kept, because CaptionLayout may throw its own away later.
  if (isNew) place->second = CaptionLayout(GlyphText(LabelOf(frame)), glyph.font, glyph.size, 0, 0);
  return place->second;
}

const TextLayout& CaptionLayout(const std::string& text, const std::string& font, float size, int align, float width) {
  using Key = std::tuple<std::string, std::string, float, int, float>;
  static std::map<Key, TextLayout> layouts;
  // Emptied as a whole when it has grown past 4000, which bounds what changing texts can take up.
  // The reference returned is good until a later call empties the table, so use it at once or copy
  // it.
  if (layouts.size() > 4000) layouts.clear();
  auto [place, isNew] = layouts.try_emplace(Key(text, font, size, align, width));
  if (isNew) {
    Font* face = font.empty() ? nullptr : Font::Find(font);
    // The colour is left empty, as it is not part of the key; it is given when the text is drawn,
    // and one layout serves in any colour.
    TextRun run{.text = text, .font = face, .size = size, .color = {}};
    place->second = LayOutText({&run, 1}, {.width = width, .align = static_cast<TextAlign>(align)});
  }
  return place->second;
}

void PaintArt(const Art& art, const Symbol& symbol, int frame, Painter& painter, const Matrix& matrix,
              const DisplayObject::Look& look) {
  Paint paint{art.top * look.tint, art.bottom * look.tint};
  switch (art.kind) {
    case Art::Kind::PLATE:
      // A plate may be an edge alone: a fully transparent surface is skipped, and the edge below
      // has its own test.
      if (art.top.a > 0 || art.bottom.a > 0)
        DrawRectangle(painter, matrix, art.area, paint, art.cornerRadius, look.blend);
      if (art.edge > 0)
        DrawFrame(painter, matrix, art.area, art.edge, art.edgeColor * look.tint, art.cornerRadius, look.blend);
      break;
    case Art::Kind::OVAL:
      DrawEllipse(painter, matrix, art.area, paint, look.blend);
      break;
    case Art::Kind::PICTURE:
      // A missing picture leaves a frame one unit wide, so its place and size can still be seen.
      if (art.picture)
        DrawPicture(painter, *art.picture, matrix, art.area, look.tint, {0, 0, 1, 1}, look.blend);
      else
        DrawFrame(painter, matrix, art.area, 1, look.tint, 0, look.blend);
      break;
    case Art::Kind::WORDS:
      // The placeholder becomes the label of the frame, or its number, so one piece of words can
      // read differently in each frame.
      PaintWords(art,
                 art.text.find("{frame}") == std::string::npos ? art.text
                                                               : Replace(art.text, "{frame}", symbol.LabelOf(frame)),
                 painter, matrix, look);
      break;
    case Art::Kind::GLYPH:
      PaintGlyph(art, symbol.GlyphAt(frame, art), painter, matrix, look);
      break;
  }
}

Vector2 SizeByName(std::string_view name, bool isText) {
  // Case does not matter, and the first rule that fits wins: "icon_btn" is 280 by 88 as a button,
  // not 120 by 120 as an icon.
  auto holds = [&](std::string_view part) { return FindIgnoreCase(name, part) != std::string_view::npos; };
  if (isText) return {300, 48};
  if (holds("btn") || holds("button")) return {280, 88};
  if (holds("icon") || holds("thumb") || holds("star") || holds("badge")) return {120, 120};
  if (holds("cell") || holds("plate") || holds("bar") || holds("header") || holds("footer")) return {560, 160};
  return {220, 120};
}

std::shared_ptr<const Symbol> MakeStandIn(std::string_view source, std::string_view name) {
  auto symbol = std::make_shared<Symbol>();
  symbol->name = name;
  symbol->source = source;
  symbol->isStandIn = true;
  symbol->frames = 60;  // one second, for code that plays it to its end
  Vector2 size = SizeByName(name, false);
  const Color calm = Color::FromHex(0x8A93A3);
  // The surface is nearly transparent and the edge stronger, so made up plates that overlap can be
  // told apart.
  symbol->art.push_back({.area = {0, 0, size.x, size.y},
                         .top = calm.WithAlpha(0.14f),
                         .bottom = calm.WithAlpha(0.14f),
                         .cornerRadius = 8,
                         .edge = 1.5f,
                         .edgeColor = calm.WithAlpha(0.6f)});
  // Comes after the plate so that the name lies on it. It leaves 8 free on either side: a plate
  // 280 wide has 264 for the name.
  symbol->art.push_back(
      {.kind = Art::Kind::WORDS, .area = {8, 6, size.x - 16, 18}, .top = calm, .text = std::string(name), .size = 16});
  return symbol;
}

void LogMissingArt(const std::string& line, bool isMistake) {
  auto& missing = TheMissing();
  // A line already reported is dropped, so code that asks for the same missing thing in every
  // frame does not fill the log.
  if (!missing.known.insert(line).second) return;
  missing.lines.push_back(line);
  Log(isMistake ? LogLevel::Warning : LogLevel::Info, "Art to be described: " + line);
}

namespace Symbols {

void RegisterBundle(std::string_view bundle, std::string_view source, std::string_view description,
                    PictureFinder pictures) {
  // The first registration stays; a second one under the same name is ignored until the source has
  // been unloaded.
  if (IsRegistered(source)) return;
  Source read;
  read.bundle = bundle;
  for (auto& symbol : ParseSymbols(source, description, pictures)) read.symbols.emplace(symbol->name, symbol);
  // Entered only after the whole description has been read, so one that fails leaves the source
  // unregistered.
  Sources().insert_or_assign(std::string(source), std::move(read));
}

void RegisterBundle(std::string_view bundle, std::string_view source, const std::shared_ptr<AssetBundle>& assets) {
  // Checked here as well, so that nothing is loaded from the bundle for a source that is already
  // there.
  if (IsRegistered(source)) return;
  auto description = assets->LoadAsset<std::string>("symbols");
  RegisterBundle(bundle, source, description ? *description : "",
                 [&](const std::string& name) { return assets->LoadAsset<Texture>(name.substr(0, name.rfind('.'))); });
}

bool IsRegistered(std::string_view source) {
  return Sources().contains(source);
}

void UnloadSwf(std::string_view file) {
  // Bundles are compared without the ending, so "menu.swf" removes the sources registered for the
  // bundle "menu". Clips that already exist hold their symbol themselves and go on working.
  if (file.ends_with(".swf")) file.remove_suffix(4);
  std::erase_if(Sources(), [&](const auto& entry) { return entry.second.bundle == file; });
}

std::shared_ptr<MovieClip> CreateMovieClip(std::string_view source, std::string_view linkage) {
  auto symbol = FindSymbol(source, linkage);
  return symbol ? std::make_shared<MovieClip>(symbol) : nullptr;
}

std::shared_ptr<Scale9MovieClip> CreateScale9MovieClip(std::string_view source, std::string_view linkage) {
  auto symbol = FindSymbol(source, linkage);
  return symbol ? std::make_shared<Scale9MovieClip>(symbol) : nullptr;
}

std::vector<std::string> MissingArt() {
  return TheMissing().lines;
}
void ForgetMissingArt() {
  // Clears the set along with the lines, so gaps that come up again are logged again.
  TheMissing() = {};
}

}  // namespace Symbols

}  // namespace engine
