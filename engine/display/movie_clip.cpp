/*
 * Builds clips from symbols and shows one frame of them at a time. The constructor makes a child
 * for each part and notes its frame range; ShowFrame then marks which children the frame holds,
 * while art is chosen by frame whenever it is painted or measured. Advance plays and gotoAndStop
 * jumps, both through ShowFrame. When a part is asked for that the artwork lacks, GrowPart
 * describes it once in the symbol, so other clips of that symbol get the same part in the same
 * place.
 */
#include "engine/display/movie_clip.h"

#include <algorithm>
#include <cmath>

#include "engine/display/symbol.h"
#include "engine/display/text_field.h"

namespace engine {

// Which children the symbol brought along. One that code has moved elsewhere no longer follows the frames.
class SymbolParts {
 public:
  struct Entry {
    // Weak, so that a child which code removes is not kept alive by this list.
    std::weak_ptr<DisplayObject> object;
    FrameRange frames;
  };
  std::vector<Entry> entries;
};

namespace {

// A part with a clip is sized by its scale, any other becomes a text field sized by width and
// height and must have a format.
std::shared_ptr<DisplayObject> MakePart(const Part& part) {
  std::shared_ptr<DisplayObject> object;
  if (part.clip) {
    object = std::make_shared<MovieClip>(part.clip);
    object->scaleX = object->scaleY = part.scale;
  } else {
    auto field = std::make_shared<TextField>(part.format);
    field->SetMultiline(part.format->wordWrap);
    field->SetWidth(part.width);
    field->SetHeight(part.height);
    field->SetText(part.text);
    object = field;
  }
  object->name = part.name;
  object->x = part.x;
  object->y = part.y;
  object->rotation = part.rotation;
  object->alpha = part.alpha;
  // Frames are tracked apart from visible, so a part that code shows or hides stays so when the
  // frame changes.
  object->visible = !part.isHidden;
  return object;
}

}  // namespace

// The symbol must not be null. Its parts become children in their own order, the first one lowest.
MovieClip::MovieClip(std::shared_ptr<const Symbol> symbol)
    : symbol_(std::move(symbol)), parts_(std::make_unique<SymbolParts>()), isPlaying_(symbol_->frames > 1) {
  for (const Part& part : symbol_->parts) parts_->entries.push_back({AddChild(MakePart(part)), part.frames});
  if (symbol_->isBlankAtFirst) {
    // A numbered gotoAndStop starts at 1 and so never returns here. Advance does not leave this
    // frame either, as the clip is not playing.
    frame_ = 0;
    isPlaying_ = false;
  }
  ShowFrame(frame_);
}

MovieClip::MovieClip() = default;
MovieClip::~MovieClip() = default;

int MovieClip::totalFrames() const {
  return symbol_ ? symbol_->frames : 1;
}

void MovieClip::StopAll() {
  Stop();
  // Takes itself as an argument, since a lambda cannot call itself by name. It descends through
  // every container, so clips inside plain sprites stop too.
  auto stop = [](auto& self, const DisplayObjectContainer& container) -> void {
    for (const auto& child : container.Children()) {
      if (auto* clip = dynamic_cast<MovieClip*>(child.get())) clip->Stop();
      if (auto* inner = dynamic_cast<DisplayObjectContainer*>(child.get())) self(self, *inner);
    }
  };
  stop(stop, *this);
}

// Does not check the number: callers keep it in range.
void MovieClip::ShowFrame(int frame) {
  frame_ = frame;
  if (!parts_) return;
  for (const auto& entry : parts_->entries)
    if (auto object = entry.object.lock(); object && object->parent() == this)
      SetInFrame(*object, entry.frames.Holds(frame));
}

void MovieClip::gotoAndStop(int frame) {
  Stop();
  int last = symbol_ && symbol_->isStandIn ? std::max(frame, 1) : totalFrames();
  ShowFrame(std::clamp(frame, 1, last));
}

void MovieClip::gotoAndStop(std::string_view label) {
  Stop();
  // An unknown label stops the clip where it is.
  if (auto frame = symbol_ ? symbol_->FrameOf(label) : std::nullopt) ShowFrame(*frame);
}

void MovieClip::Advance(int frames) {
  // Frames count from 1, so the remainder is taken from 0: from frame 4 of 5, three more lead to
  // (3 + 3) % 5 + 1 = 2. Children advance even when this clip stands still.
  if (isPlaying_ && totalFrames() > 1) ShowFrame((frame_ - 1 + frames) % totalFrames() + 1);
  Sprite::Advance(frames);
}

void MovieClip::PaintOwn(Painter& painter, const Matrix& matrix, const Look& look) {
  if (symbol_)
    for (const Art& art : symbol_->art)
      if (art.frames.Holds(frame_)) PaintArt(art, *symbol_, frame_, painter, matrix, look);
  Sprite::PaintOwn(painter, matrix, look);
}

std::optional<Rectangle> MovieClip::OwnExtent(const Matrix& matrix) const {
  auto extent = Sprite::OwnExtent(matrix);
  if (!symbol_) return extent;
  for (const Art& art : symbol_->art) {
    if (!art.frames.Holds(frame_)) continue;
    Rectangle area = art.area;
    if (art.kind == Art::Kind::GLYPH) {
      // The width follows the glyphs of the current frame: a last one at 40 with an advance of 12
      // makes 52.
      const auto& glyphs = symbol_->GlyphAt(frame_, art).glyphs;
      area.width = glyphs.empty() ? 0 : glyphs.back().x + glyphs.back().advance;
    }
    Rectangle around = matrix.Around(area);
    extent = extent ? Union(*extent, around) : around;
  }
  return extent;
}

std::shared_ptr<DisplayObject> MovieClip::GrowPart(std::string_view partName, bool isText) {
  if (!symbol_) return nullptr;
  auto& madeUp = symbol_->madeUpParts;
  auto found = madeUp.find(partName);
  if (found == madeUp.end()) {
    Part part;
    part.name = partName;
    Vector2 size = SizeByName(partName, isText);
    part.width = size.x, part.height = size.y;
    if (isText) {
      part.format = std::make_shared<TextFormat>();
      part.format->size = 28;
      part.format->color = Color::FromHex(0xE6DECA);
    } else {
      part.clip = MakeStandIn(symbol_->source, partName);
    }
    constexpr float GAP = 12, ROW = 640;
    // Made-up parts fill rows: at 500, one that is 200 wide would pass 640 and starts a new row at
    // 12. The second condition keeps a part wider than a row from leaving an empty row behind.
    if (symbol_->nextX + size.x > ROW && symbol_->nextX > GAP) {
      symbol_->nextX = GAP;
      symbol_->nextY += symbol_->rowHeight + GAP;
      symbol_->rowHeight = 0;
    }
    part.x = symbol_->nextX, part.y = symbol_->nextY;
    symbol_->nextX += size.x + GAP;
    symbol_->rowHeight = std::max(symbol_->rowHeight, size.y);
    if (symbol_->isStandIn)
      symbol_->art[0].area = Union(symbol_->art[0].area, {0, 0, part.x + size.x + GAP, part.y + size.y + GAP});
    found = madeUp.emplace(partName, std::move(part)).first;
    LogMissingArt(
        symbol_->source + ": " + symbol_->name + " has no " + (isText ? "text " : "part ") + std::string(partName),
        !symbol_->isStandIn);
  }
  // Above the symbol's own parts and below what code has added.
  int index = 0;
  // A part that was moved elsewhere has the index -1, which adds up to 0 and changes nothing.
  for (const auto& entry : parts_->entries)
    if (auto object = entry.object.lock()) index = std::max(index, GetChildIndex(object.get()) + 1);
  auto object = AddChildAt(MakePart(found->second), index);
  // Listed like the symbol's own parts, so the next one made up goes above it.
  parts_->entries.push_back({object, {}});
  return object;
}

// --- Nine-slice clips

void Scale9MovieClip::PaintOwn(Painter& painter, const Matrix& matrix, const Look& look) {
  const auto& symbol = GetSymbol();
  // The sign is left in the matrix, so a mirrored clip stays mirrored.
  float stretchX = std::abs(std::isfinite(scaleX) ? scaleX : 1),
        stretchY = std::abs(std::isfinite(scaleY) ? scaleY : 1);
  auto whole = MovieClip::OwnExtent({});
  if (!symbol || !whole || stretchX == 0 || stretchY == 0) return;
  // What lies before the first line of the grid stays, what lies behind the last one moves with the far edge.
  auto place = [](float v, float start, float size, float low, float high, float stretch) {
    // With a size of 100, borders of 20 and a stretch of 2, 10 stays 10, 90 becomes 190 and 50
    // becomes 20 + 30 / 60 * 160 = 100. When the target is only 20, the borders shrink by half to
    // fit.
    float from = v - start, target = size * stretch, narrow = std::min(1.0f, target / std::max(low + high, 1e-3f));
    if (from <= low) return start * stretch + from * narrow;
    if (from >= size - high) return start * stretch + target - (size - from) * narrow;
    // Reached only strictly between the borders, so the divisor is above zero.
    return start * stretch + low * narrow + (from - low) / (size - low - high) * (target - (low + high) * narrow);
  };
  const Borders& grid = symbol->grid;
  auto placeX = [&](float v) { return place(v, whole->x, whole->width, grid.left, grid.right, stretchX); };
  auto placeY = [&](float v) { return place(v, whole->y, whole->height, grid.top, grid.bottom, stretchY); };
  // Takes the scale back out, because the areas below already contain it and the borders would be
  // stretched too.
  Matrix unstretched = matrix * Matrix::Scaled(1 / stretchX, 1 / stretchY);
  for (const Art& art : symbol->art) {
    if (!art.frames.Holds(currentFrame())) continue;
    // A copy, as the symbol is shared with other clips.
    Art stretched = art;
    stretched.area.x = placeX(art.area.x);
    stretched.area.y = placeY(art.area.y);
    // Placing both edges separately lets an area that crosses a grid line stretch only in its
    // middle.
    stretched.area.width = placeX(art.area.Right()) - stretched.area.x;
    stretched.area.height = placeY(art.area.Bottom()) - stretched.area.y;
    if (art.kind == Art::Kind::PICTURE && art.picture)
      DrawNineSlice(painter, *art.picture, grid, unstretched, stretched.area, look.tint, 1, look.blend);
    else
      PaintArt(stretched, *symbol, currentFrame(), painter, unstretched, look);
  }
  // Pictures drawn by code get the full matrix and stretch evenly.
  Sprite::PaintOwn(painter, matrix, look);
}

}  // namespace engine
