/*
 * Shows text as a row of movie clips, one for a character or one for a whole word. SetString gives
 * the old clips back, takes or builds new ones and lets Arrange place them; SetNum and CountUp go
 * through it. Clips that are given back wait in the loop's pool, by artwork, style and glyph, and
 * a number keeps only a weak pointer to its part of the pool. SetStyle merely changes what later
 * calls read, so a text and a size have to follow it.
 */
#include "game/ui/widgets/numbers/bitmap_font_display.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <stdexcept>
#include <tuple>
#include <utility>

#include "engine/base/text.h"
#include "engine/draw/window.h"
#include "engine/run/loop_state.h"
#include "game/base/view/layout_utils.h"
#include "game/base/view/swf_utils.h"
#include "game/base/waiting/routine2.h"
#include "game/base/waiting/tween.h"

namespace game {
namespace {

constexpr int DOT = 10, MINUS = 11, OTHER_SIGN = 12;

// The characters that numbers are made of; the digits come first, each at its place.
struct Glyph {
  char32_t character;
  int kind;                // for the kerning: 0 to 9 the digits, then those above
  std::string_view frame;  // a label; digits have numbers
};
// An index here also picks the stack in IdleGlyphs, and for a digit the frame as well: '7' stands
// at 7 and shows frame 8.
constexpr Glyph GLYPHS[] = {
    {U'0', 0, {}},
    {U'1', 1, {}},
    {U'2', 2, {}},
    {U'3', 3, {}},
    {U'4', 4, {}},
    {U'5', 5, {}},
    {U'6', 6, {}},
    {U'7', 7, {}},
    {U'8', 8, {}},
    {U'9', 9, {}},
    {U'.', DOT, "dot"},
    {U'-', MINUS, "minus"},
    {U'~', MINUS, "minus"},
    {U'〜', MINUS, "minus"},
    {U' ', OTHER_SIGN, "space"},
    {U'!', OTHER_SIGN, "exclamation"},
    {U'%', OTHER_SIGN, "percent"},
    {U'(', OTHER_SIGN, "parenthesis-left"},
    {U')', OTHER_SIGN, "parenthesis-right"},
    {U'+', OTHER_SIGN, "plus"},
    {U'/', OTHER_SIGN, "slash"},
    {U':', OTHER_SIGN, "colon"},
    {U'?', OTHER_SIGN, "question"},
    {U'I', OTHER_SIGN, "infinity"},
    {U'N', OTHER_SIGN, "N"},
    {U'P', OTHER_SIGN, "pt"},
    {U'R', OTHER_SIGN, "ranking"},
    {U'S', OTHER_SIGN, "streak"},
    {U'W', OTHER_SIGN, "win"},
    {U'l', OTHER_SIGN, "lv"},
    {U'o', OTHER_SIGN, "o"},
    {U'x', OTHER_SIGN, "mult"},
};

std::size_t GlyphOf(char32_t character) {
  const auto* found = std::ranges::find(GLYPHS, character, &Glyph::character);
  if (found != std::end(GLYPHS)) return static_cast<std::size_t>(found - GLYPHS);
  std::string shown;
  AppendUtf8(shown, character);
  throw std::invalid_argument("No number has the character \"" + shown + "\".");
}

int Round(float value) {
  return static_cast<int>(std::nearbyint(value));  // halves to even
}

// Reads the first run of digits, so GOLD164 gives 164 and GOLD100i gives 100. A name without
// digits leaves 0 and throws.
int SizeInName(NumberStyle style) {
  const std::string_view name = EnumName(style);
  int size = 0;
  for (std::size_t i = name.find_first_of("0123456789"); i < name.size() && name[i] >= '0' && name[i] <= '9'; ++i) {
    size = size * 10 + (name[i] - '0');
  }
  if (size == 0) throw std::invalid_argument("invalid number style.");
  return size;
}

NumberStyleData LookOf(NumberStyle style) {
  if (const NumberStyleData* data = FindNumberStyleData(style)) return *data;
  const int size = SizeInName(style);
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

KerningParameters& Kerning(bool isItalic) {
  struct Tables {
    KerningParameters upright, italic;
  };
  Tables& tables = LoopState<Tables>();
  return isItalic ? tables.italic : tables.upright;
}

// A pair outside the table counts as 0, so short or empty tables are allowed and mean no kerning.
float KerningOf(const KerningParameters& table, int left, int right) {
  const auto row = static_cast<std::size_t>(left), column = static_cast<std::size_t>(right);
  if (row >= table.datas.size() || column >= table.datas[row].offset.size()) return 0;
  return table.datas[row].offset[column];
}

}  // namespace

// Clips of one style that no number needs at present. They show their glyph in its colours already.
struct IdleGlyphs {
  std::vector<std::shared_ptr<MovieClip>> clips[std::size(GLYPHS)];
};

namespace {

struct Pool {
  using Key = std::tuple<std::string_view, std::string_view, NumberStyle>;
  // The keys hold views of the artwork's names, not copies, so those names must outlive the pool.
  std::map<Key, std::shared_ptr<IdleGlyphs>> styles;
};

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
  // The label sits inside container_ beside the glyphs, so SetSize scales it with them, and Clear
  // takes the clips out one by one to leave it standing.
  label_->name = "label";
  SetStyle(style);
}

void BitmapFontDisplay::SetStyle(NumberStyle style) {
  look_ = LookOf(style);
  style_ = style;
  // The battle's result screen has families of its own, all of one layer.
  const bool isOwnArt = artwork_ == LinkageSWF::BATTLE_CLEAR;
  // CreateClip makes the symbol's name from baseStyle, so here it has to be the style itself and
  // not what the look gave.
  if (isOwnArt) look_.baseStyle = style;
  isSingleLayer_ = isOwnArt || IsSingleLayer(style);
}

bool BitmapFontDisplay::UsePool() const {
  return artwork_ != LinkageSWF::ROYAL_BATTLE_DETAIL && artwork_ != LinkageSWF::CARD_EVOLVE;
}

// Uses the pool that SetString noted, not the present style's, so after SetStyle the old clips
// still return to the stack of the look they have.
void BitmapFontDisplay::Clear() {
  const auto idle = idle_.lock();  // a pool that was cleared meanwhile takes nothing back
  for (auto& [clip, glyph] : glyphs_) {
    container_->RemoveChild(clip);
    if (idle) idle->clips[glyph].push_back(std::move(clip));
  }
  glyphs_.clear();
  idle_.reset();
}

std::shared_ptr<MovieClip> BitmapFontDisplay::CreateClip(std::size_t glyph, std::string_view frame) const {
  auto clip = LinkageSWF::CreateMovieClip(artwork_, ToLower(EnumName(look_.baseStyle)));
  if (!clip) throw std::runtime_error("The numbers of " + std::string(artwork_.file) + " are not loaded.");
  auto go = [&](MovieClip& part, const Color& color) {
    part.colorTransform = color;
    if (frame.empty()) {
      part.gotoAndStop(static_cast<int>(glyph) + 1);
    } else {
      part.gotoAndStop(frame);
    }
  };
  auto showLayer = [&](const char* name, const Color& color) {
    if (const auto layer = clip->GetMovieClip(name)) go(*layer, color);  // one of another kind has been logged
  };
  if (isSingleLayer_) {
    go(*clip, look_.baseColor);
  } else {
    showLayer("base", look_.baseColor);
    if (look_.hasOverlay) showLayer("overlay", look_.overlayColor);
    if (look_.hasOutline) showLayer("outline", {});
    if (look_.hasHighlight) showLayer("highlight", look_.highlightColor);
  }
  return clip;
}

void BitmapFontDisplay::AddGlyph(std::size_t glyph, std::string_view frame) {
  std::shared_ptr<MovieClip> clip;
  if (const auto idle = idle_.lock(); idle && !idle->clips[glyph].empty()) {
    clip = std::move(idle->clips[glyph].back());
    idle->clips[glyph].pop_back();
    // A pooled clip keeps its frame and colours, but its user may have scaled, faded or hidden it;
    // Arrange sets x and rotation.
    clip->scaleX = clip->scaleY = clip->alpha = 1;
    clip->visible = true;
  } else {
    clip = CreateClip(glyph, frame);
  }
  glyphs_.push_back({container_->AddChild(std::move(clip)), glyph});
}

void BitmapFontDisplay::SetString(std::string_view text) {
  Clear();
  if (IsSingleClipText(text)) {
    // The word's clip is filed under the digit 0, but Clear has emptied idle_, so it never gets
    // into the zeros' stack.
    AddGlyph(0, text);  // takes the room of a digit
  } else {
    if (UsePool()) {
      auto& idle = LoopState<Pool>().styles[{artwork_.folder, artwork_.file, style_}];
      if (!idle) idle = std::make_shared<IdleGlyphs>();
      idle_ = idle;
    }
    for (std::size_t position = 0; position < text.size();) {
      const std::size_t glyph = GlyphOf(NextCharacter(text, position));
      AddGlyph(glyph, GLYPHS[glyph].frame);
    }
  }
  Arrange();
}

void BitmapFontDisplay::SetNum(int number) {
  num_ = number;
  SetString(std::to_string(number));
}

// Scales container_ and leaves the display's own scale to its users. With a look_.scale of 100,
// size 44 gives 0.44; AutoScale multiplies that by the screen's width over PSD_W.
void BitmapFontDisplay::SetSize(float size) {
  size_ = size;
  float scale = size / static_cast<float>(look_.scale);
  if (AutoScale) scale *= static_cast<float>(GameScreen().Width()) / LayoutUtils::PSD_W;
  container_->scaleX = container_->scaleY = scale;
}

void BitmapFontDisplay::SetLetterSpace(float letterSpace) {
  letterSpace_ = letterSpace;
  Arrange();
}

// Places the clips in two passes, first by advance and then by kerning, from the side the row is
// anchored to. With a look of size 100 and spacing 0.8, three digits stand at 0, 40 and 80; for
// RIGHT, from the last digit on, at -50, -90 and -130.
void BitmapFontDisplay::Arrange() {
  const int count = static_cast<int>(glyphs_.size());
  const bool isFromRight = align == Align::RIGHT;
  auto kindAt = [&](int i) { return GLYPHS[glyphs_[static_cast<std::size_t>(i)].glyph].kind; };
  auto clipAt = [&](int i) -> MovieClip& { return *glyphs_[static_cast<std::size_t>(i)].clip; };
  auto inOrder = [&](int i) { return isFromRight ? count - 1 - i : i; };

  int cursor = 0;
  for (int i = 0; i < count; ++i) {
    MovieClip& clip = clipAt(inOrder(i));
    clip.rotation = 0;  // what a sign takes does not depend on it
    // Digits get half the size whatever their picture, so a changing number keeps its steps; signs
    // get their own rounded width.
    const int advance = kindAt(inOrder(i)) > 9 ? Round(clip.width()) : look_.size / 2;
    const int spaced = Round(letterSpace_ * static_cast<float>(advance));
    // The last character takes its whole advance, so its room ends at 0 whatever the spacing;
    // those before it take the spaced one.
    if (isFromRight) cursor -= cursor == 0 ? advance : spaced;
    clip.x = static_cast<float>(cursor);
    if (!isFromRight) cursor += spaced;
    clip.rotation = CharRotation;
  }
  numWidth_ = cursor;
  if (align == Align::CENTER) {
    for (int i = 0; i < count; ++i) clipAt(i).x -= static_cast<float>(cursor / 2);
  }

  // Shifts add up along the row: at size 100 and spacing 1, an offset of -0.1 for both pairs moves
  // the second clip by 10 and the third by 20, to the left for LEFT and to the right for RIGHT, so
  // negative offsets close the gaps.
  const KerningParameters& kerning = Kerning(HasItalicKerning(look_.baseStyle));
  float shift = 0;
  for (int i = 1; i < count; ++i) {
    const int left = std::min(inOrder(i - 1), inOrder(i));
    const float offset =
        KerningOf(kerning, kindAt(left), kindAt(left + 1)) * static_cast<float>(look_.size) * letterSpace_;
    shift += isFromRight ? -offset : offset;
    clipAt(inOrder(i)).x += shift;
  }
}

int BitmapFontDisplay::Width() const {
  return Round(std::max(label_->width(), static_cast<float>(numWidth_)));
}

// Only shrinks: a number 200 wide gives 0.75 for a target of 150, and 1 for 300.
float BitmapFontDisplay::GetFontScale(float targetWidth) const {
  const float own = width();
  return targetWidth >= own ? 1 : targetWidth / own;
}

// Equal ends give an empty routine, which sets no number, so the caller has to show it. The handle
// is checked at each update because the tween may outlast the number.
Steps BitmapFontDisplay::CountUp(int begin, int end, float delay, float time) {
  if (begin == end) return Routine2::Empty();
  return Tween::Create(0, 1, time, delay)
      ->OnUpdate([self = Handle<BitmapFontDisplay>(this), begin, end](float progress) {
        // In double the difference of two distant ints cannot overflow. From 10 to 20 a progress
        // of 0.25 gives 2.5, rounded to the even 2, so 12.
        const double way = static_cast<double>(end) - begin;
        if (self) self->SetNum(static_cast<int>(begin + std::nearbyint(way * progress)));
      })
      ->ToRoutine();
}

std::shared_ptr<DisplayObject> BitmapFontDisplay::AddLabel(std::shared_ptr<DisplayObject> label) {
  label->x = 0;
  return label_->AddChild(std::move(label));
}

void BitmapFontDisplay::RemoveLabel() {
  label_->RemoveAllChildren();
}

// Emptying container_ removes label_ from it too, so a label would not show with a text set after
// this.
void BitmapFontDisplay::Destroy() {
  RemoveFromParent();
  Clear();
  container_->RemoveAllChildren();
}

void BitmapFontDisplay::SetKerningParameters(KerningParameters upright, KerningParameters italic) {
  Kerning(false) = std::move(upright);
  Kerning(true) = std::move(italic);
}

// Dropping the shared pointers makes the weak ones in numbers on show expire, so their clips are
// let go at the next Clear instead of coming back.
void BitmapFontMCPool::ClearAll() {
  LoopState<Pool>().styles.clear();
}

}  // namespace game
