/*
 * Shows numbers and short signs as rows of movie clips, one for each character or one for a whole
 * word. SetString clears the old glyphs, turns each character into a frame and a kind through
 * GlyphOf, takes a clip from the pool or makes one, and has Show set its frame and colours.
 * Arrange then places the clips by alignment, letter space and kerning. Idle clips and kerning
 * tables live in LoopState and are shared by the displays, so a clip must go back to the very list
 * it came from.
 */
#include "game/widgets/bitmap_font_display.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <stdexcept>
#include <tuple>
#include <utility>

#include "engine/base/text.h"
#include "engine/draw/window.h"
#include "engine/run/loop_state.h"
#include "game/base/routine2.h"
#include "game/base/tween.h"
#include "game/base/view/layout_utils.h"
#include "game/base/view/swf_utils.h"

namespace game {
namespace {

// A clip of this name shows its glyph in the colours of its style already.
constexpr std::string_view INITIALIZED = "initialized";

// Kinds 0 to 9 are the digits themselves. A kind is also the row and column in the kerning tables,
// and anything above 9 is spaced by its own width.
constexpr int DOT = 10, MINUS = 11, OTHER_SIGN = 12;

int Round(float value) {
  // In the default rounding mode 2.5 becomes 2 and 3.5 becomes 4.
  return static_cast<int>(std::nearbyint(value));  // halves to even
}

std::string SymbolOf(NumberStyle baseStyle) {
  return ToLower(EnumName(baseStyle));
}

int SizeInName(NumberStyle style) {
  const std::string_view name = EnumName(style);
  int size = 0;
  // Reads the first run of digits: YELLOW61 gives 6, then 6 * 10 + 1 = 61. A name without digits
  // skips the loop, leaves 0 and throws below.
  for (std::size_t i = name.find_first_of("0123456789"); i < name.size() && name[i] >= '0' && name[i] <= '9'; ++i) {
    size = size * 10 + (name[i] - '0');
  }
  if (size == 0) throw std::invalid_argument("invalid number style.");
  return size;
}

NumberStyleData LookOf(NumberStyle style) {
  if (const NumberStyleData* data = FindNumberStyleData(style)) return *data;
  const int size = SizeInName(style);
  // A style without data of its own is its own base and takes the number in its name for both
  // figures.
  return {style, size, size};
}

LinkageSWF::Entry ArtworkOf(NumberStyle style) {
  switch (style) {
    case NumberStyle::YELLOW61:
      return LinkageSWF::BATTLE_CLEAR;
    case NumberStyle::GOLD164:
    case NumberStyle::RED164:
      return LinkageSWF::EMBED_NUMBERS;
    default:
      return LinkageSWF::COMMON_NUMBER;
  }
}

std::shared_ptr<MovieClip> CreateGlyph(const LinkageSWF::Entry& artwork, NumberStyle baseStyle) {
  auto clip = LinkageSWF::CreateMovieClip(artwork, SymbolOf(baseStyle));
  if (!clip) throw std::runtime_error("The numbers of " + std::string(artwork.file) + " are not loaded.");
  return clip;
}

struct Pool {
  using Key = std::tuple<std::string, std::string, NumberStyle, NumberStyle, std::string>;
  std::map<Key, std::shared_ptr<BitmapFontDisplay::Clips>> clips;
};

KerningParameters& Kerning(bool isItalic) {
  struct Tables {
    KerningParameters upright, italic;
  };
  Tables& tables = LoopState<Tables>();
  return isItalic ? tables.italic : tables.upright;
}

float KerningOf(const KerningParameters& table, int left, int right) {
  const auto row = static_cast<std::size_t>(left), column = static_cast<std::size_t>(right);
  // A pair that the table does not cover gets no kerning, so tables may be short or empty.
  if (row >= table.datas.size() || column >= table.datas[row].offset.size()) return 0;
  return table.datas[row].offset[column];
}

}  // namespace

std::shared_ptr<BitmapFontDisplay> BitmapFontDisplay::Create(NumberStyle style, Align align, float letterSpace) {
  return Create(ArtworkOf(style), style, align, letterSpace);
}

std::shared_ptr<BitmapFontDisplay> BitmapFontDisplay::Create(const LinkageSWF::Entry& artwork, NumberStyle style,
                                                             Align align, float letterSpace) {
  return SwfUtils::AddToDisplayList(std::make_shared<BitmapFontDisplay>(artwork, style, align, letterSpace));
}

BitmapFontDisplay::BitmapFontDisplay(NumberStyle style, Align align, float letterSpace)
    : BitmapFontDisplay(ArtworkOf(style), style, align, letterSpace) {}

BitmapFontDisplay::BitmapFontDisplay(const LinkageSWF::Entry& artwork, NumberStyle style, Align align,
                                     float letterSpace)
    : align(align),
      container_(AddChild(std::make_shared<DisplayObjectContainer>())),
      label_(container_->AddChild(std::make_shared<DisplayObjectContainer>())),
      artwork_(artwork),
      letterSpace_(letterSpace) {
  label_->name = "label";
  SetStyle(style);
}

void BitmapFontDisplay::SetStyle(NumberStyle style) {
  // Clips already on show keep their old look; the new one applies from the next SetString.
  look_ = LookOf(style);
  style_ = style;
  // The battle's result screen has families of its own, all of one layer.
  const bool isOwnArt = artwork_ == LinkageSWF::BATTLE_CLEAR;
  if (isOwnArt) look_.baseStyle = style;
  isSingleLayer_ = isOwnArt || IsSingleLayer(style);
}

bool BitmapFontDisplay::UsePool() const {
  // Clips of these two artworks are made anew for each text and dropped with it.
  return artwork_ != LinkageSWF::ROYAL_BATTLE_DETAIL && artwork_ != LinkageSWF::CARD_EVOLVE;
}

BitmapFontDisplay::Glyph BitmapFontDisplay::GlyphOf(char32_t character) {
  switch (character) {
    case U' ':
      return {"space", OTHER_SIGN};
    case U'!':
      return {"exclamation", OTHER_SIGN};
    case U'%':
      return {"percent", OTHER_SIGN};
    case U'(':
      return {"parenthesis-left", OTHER_SIGN};
    case U')':
      return {"parenthesis-right", OTHER_SIGN};
    case U'+':
      return {"plus", OTHER_SIGN};
    case U'/':
      return {"slash", OTHER_SIGN};
    case U':':
      return {"colon", OTHER_SIGN};
    case U'?':
      return {"question", OTHER_SIGN};
    case U'I':
      return {"infinity", OTHER_SIGN};
    case U'N':
      return {"N", OTHER_SIGN};
    case U'P':
      return {"pt", OTHER_SIGN};
    case U'R':
      return {"ranking", OTHER_SIGN};
    case U'S':
      return {"streak", OTHER_SIGN};
    case U'W':
      return {"win", OTHER_SIGN};
    case U'l':
      return {"lv", OTHER_SIGN};
    case U'o':
      return {"o", OTHER_SIGN};
    case U'x':
      return {"mult", OTHER_SIGN};
    case U'.':
      return {"dot", DOT};
    case U'-':
    case U'~':
    case U'〜':
      return {"minus", MINUS};
    default:
      break;
  }
  // A digit has an empty frame name, which tells Show to go by number: '7' gives kind 7.
  if (character >= U'0' && character <= U'9') return {{}, static_cast<int>(character - U'0')};
  std::string shown;
  AppendUtf8(shown, character);
  throw std::invalid_argument("No number has the character \"" + shown + "\".");
}

void BitmapFontDisplay::Clear() {
  for (auto& [clip, home] : glyphs_) {
    // Leaves the container before going back to the pool, so that another display can add the
    // clip.
    container_->RemoveChild(clip);
    // A pool that was cleared meanwhile takes nothing back.
    if (auto idle = home.lock()) idle->push_back(std::move(clip));
  }
  glyphs_.clear();
  kinds_.clear();
}

std::shared_ptr<MovieClip> BitmapFontDisplay::TakeClip(const Glyph& glyph) {
  std::shared_ptr<Clips> idle;
  std::shared_ptr<MovieClip> clip;
  if (UsePool()) {
    // An empty frame name means a kind from 0 to 9, so the index stays within the digits.
    std::string key(glyph.frame.empty() ? std::string_view(&"0123456789"[glyph.kind], 1) : glyph.frame);
    auto& place =
        LoopState<Pool>()
            .clips[{std::string(artwork_.folder), std::string(artwork_.file), style_, look_.baseStyle, std::move(key)}];
    if (!place) place = std::make_shared<Clips>();
    idle = place;
    if (!idle->empty()) {
      clip = std::move(idle->back());
      idle->pop_back();
    }
  }
  if (!clip) clip = CreateGlyph(artwork_, look_.baseStyle);
  // Undoes what may have been done to a pooled clip while it was on show. Position and rotation
  // are set again by Arrange.
  clip->scaleX = clip->scaleY = clip->alpha = 1;
  clip->visible = true;
  // Remembers the list the clip came from, so Clear finds it even after SetStyle has changed the
  // key. Without a pool the home is empty.
  glyphs_.push_back({clip, idle});
  return clip;
}

void BitmapFontDisplay::Show(MovieClip& clip, const Glyph& glyph) const {
  // A pooled clip comes back with its frame and colours still right, as its key fixes both.
  if (clip.name == INITIALIZED) return;
  auto go = [&](MovieClip& part) {
    if (glyph.frame.empty()) {
      // Frames count from 1, so digit 0 is on frame 1 and digit 7 on frame 8.
      part.gotoAndStop(glyph.kind + 1);
    } else {
      part.gotoAndStop(glyph.frame);
    }
  };
  auto showLayer = [&](const char* name, const Color& color) {
    auto layer = clip.GetMovieClip(name);
    if (!layer) return;  // of another kind, which has been logged
    layer->colorTransform = color;
    go(*layer);
  };
  if (isSingleLayer_) {
    go(clip);
    clip.colorTransform = look_.baseColor;
  } else {
    showLayer("base", look_.baseColor);
    if (look_.hasOverlay) showLayer("overlay", look_.overlayColor);
    if (look_.hasOutline) showLayer("outline", {});
    if (look_.hasHighlight) showLayer("highlight", look_.highlightColor);
  }
  clip.name = INITIALIZED;
}

void BitmapFontDisplay::SetString(std::string_view text) {
  Clear();
  if (IsSingleClipText(text)) {
    auto clip = CreateGlyph(artwork_, look_.baseStyle);
    // The whole text serves as the frame name. kinds_ stays empty, which Arrange takes as the mark
    // of this case.
    Show(*clip, {text, OTHER_SIGN});
    glyphs_.push_back({container_->AddChild(std::move(clip)), {}});
  } else {
    for (std::size_t position = 0; position < text.size();) {
      // NextCharacter moves position past the character it read. An unknown character throws here,
      // with the glyphs before it already recorded for the next Clear.
      const Glyph glyph = GlyphOf(NextCharacter(text, position));
      auto clip = TakeClip(glyph);
      Show(*clip, glyph);
      kinds_.push_back(glyph.kind);
      container_->AddChild(std::move(clip));
    }
  }
  Arrange();
}

void BitmapFontDisplay::SetNum(int number) {
  num_ = number;
  SetString(std::to_string(number));
}

void BitmapFontDisplay::SetSize(float size) {
  size_ = size;
  // A style with scale 64 asked for at size 32 is drawn at 0.5; AutoScale then multiplies this by
  // the screen's width relative to PSD_W.
  float scale = size / static_cast<float>(look_.scale);
  if (AutoScale) scale *= static_cast<float>(GameScreen().Width()) / LayoutUtils::PSD_W;
  container_->scaleX = container_->scaleY = scale;
}

void BitmapFontDisplay::SetLetterSpace(float letterSpace) {
  // This is a factor on each advance, not a distance. Arrange sets all positions afresh, so
  // repeated calls do not add up.
  letterSpace_ = letterSpace;
  Arrange();
}

void BitmapFontDisplay::Arrange() {
  const int count = static_cast<int>(glyphs_.size());
  const bool isFromRight = align == Align::RIGHT;
  // The one clip of a whole word counts as a digit.
  auto kindAt = [&](int i) { return kinds_.empty() ? 0 : kinds_[static_cast<std::size_t>(i)]; };
  auto clipAt = [&](int i) -> MovieClip& { return *glyphs_[static_cast<std::size_t>(i)].clip; };
  auto inOrder = [&](int i) { return isFromRight ? count - 1 - i : i; };

  int cursor = 0;
  // At size 64 and letter space 1, "123" has advances of 32 and stands at 0, 32 and 64 from the
  // left. From the right the last digit comes first, and the places are -32, -64 and -96.
  for (int i = 0; i < count; ++i) {
    MovieClip& clip = clipAt(inOrder(i));
    const int advance = kindAt(inOrder(i)) > 9 ? Round(clip.width()) : look_.size / 2;
    const int spaced = Round(letterSpace_ * static_cast<float>(advance));
    // The first glyph from the right moves by its full advance, so letter space does not push it
    // past the right edge at 0.
    if (isFromRight) cursor -= cursor == 0 ? advance : spaced;
    clip.x = static_cast<float>(cursor);
    if (!isFromRight) cursor += spaced;
    clip.rotation = CharRotation;
  }
  numWidth_ = cursor;
  if (align == Align::CENTER) {
    // A row 96 wide moves left by 48, so digits at 0, 32 and 64 end at -48, -16 and 16.
    for (int i = 0; i < count; ++i) clipAt(i).x -= static_cast<float>(cursor / 2);
  }

  const KerningParameters& kerning = Kerning(HasItalicKerning(look_.baseStyle));
  float shift = 0;
  for (int i = 1; i < count; ++i) {
    // The smaller index is the left glyph in both directions, so the table is read in reading
    // order.
    const int left = std::min(inOrder(i - 1), inOrder(i));
    const float offset =
        KerningOf(kerning, kindAt(left), kindAt(left + 1)) * static_cast<float>(look_.size) * letterSpace_;
    // The shift adds up, because closing one gap moves all glyphs after it. An entry of -0.125 at
    // size 64 and letter space 1 gives -8; from the right the sign turns, as the row grows
    // leftwards.
    shift += isFromRight ? -offset : offset;
    clipAt(inOrder(i)).x += shift;
  }
}

int BitmapFontDisplay::Width() const {
  return Round(std::max(label_->width(), static_cast<float>(numWidth_)));
}

float BitmapFontDisplay::GetFontScale(float targetWidth) const {
  const float own = width();
  // Only shrinks: width 200 in a target of 150 gives 0.75, while a wider target gives 1.
  return targetWidth >= own ? 1 : targetWidth / own;
}

Steps BitmapFontDisplay::CountUp(int begin, int end, float delay, float time) {
  // With nothing to count the number is not set at all, so the text stays as it was.
  if (begin == end) return Routine2::Empty();
  return Tween::Create(0, 1, time, delay)
      ->OnUpdate([self = Handle<BitmapFontDisplay>(this), begin, end](float progress) {
        // Taken as double, since the distance between two ints can exceed an int: from -2000000000
        // to 2000000000 it is 4000000000.
        const double way = static_cast<double>(end) - begin;
        // From 10 to 20 at progress 0.26 the way is 2.6, rounded to 3, which shows 13.
        if (self) self->SetNum(static_cast<int>(begin + std::nearbyint(way * progress)));
      })
      ->ToRoutine();
}

std::shared_ptr<DisplayObject> BitmapFontDisplay::AddLabel(std::shared_ptr<DisplayObject> label) {
  label->x = 0;
  // Stands beside the glyphs in the scaled container, so it follows SetSize and outlasts a new
  // text.
  return label_->AddChild(std::move(label));
}

void BitmapFontDisplay::RemoveLabel() {
  label_->RemoveAllChildren();
}

void BitmapFontDisplay::Destroy() {
  RemoveFromParent();
  // Comes before the container is emptied, so that the clips go back to their pool. The next line
  // takes label_ out too.
  Clear();
  container_->RemoveAllChildren();
}

void BitmapFontDisplay::SetKerningParameters(KerningParameters upright, KerningParameters italic) {
  // Displays already arranged keep their spacing until their next Arrange.
  Kerning(false) = std::move(upright);
  Kerning(true) = std::move(italic);
}

void BitmapFontDisplay::ClearPool() {
  // Drops the idle clips only; those on show are still held by their displays.
  LoopState<Pool>().clips.clear();
}

}  // namespace game
