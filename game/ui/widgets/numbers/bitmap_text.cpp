/*
 * Builds short texts and numbers from the frames of clips. BitmapText::SetText throws its row away
 * and sets a new one glyph by glyph, moves it for the alignment and then applies the width limit;
 * FontSize belongs before it, since it sets the width of blanks. DigitNumberView fills ready-made
 * digit clips once, when it is built.
 */
#include "game/ui/widgets/numbers/bitmap_text.h"

#include "engine/base/number_text.h"
#include "engine/base/text.h"

namespace game {

namespace {

struct GlyphSet {
  LinkageSWF::Entry artwork;
  const char* symbol;
  float letterSpace;
};

// The sets stand in the order of BitmapTextType; a value beyond them makes at() throw.
const GlyphSet& GlyphsOf(BitmapTextType type) {
  static constexpr std::array<GlyphSet, 4> SETS{{{LinkageSWF::MAIN_PIECE, "PieceNumbers", 0.8f},
                                                 {LinkageSWF::CARD_DETAIL, "UpNumbers", 0.8f},
                                                 {LinkageSWF::PVP_READY, "Counter", 1},
                                                 {LinkageSWF::BATTLE_COMMON, "StageNumbers", 0.9f}}};
  return SETS.at(static_cast<std::size_t>(type));
}

}  // namespace

BitmapText::BitmapText(BitmapTextType type, Alignment align, TextBaseline baseline)
    : LetterSpace(GlyphsOf(type).letterSpace), Align(align), Type(type), baseline_(baseline) {}

void BitmapText::SetText(std::string text) {
  text_ = std::move(text);
  RemoveAllChildren();
  const auto row = AddChild(std::make_shared<DisplayObjectContainer>());
  float cursor = 0;
  for (const char16_t character : ToUtf16(text_)) {
    const auto glyph = LinkageSWF::CreateMovieClip(GlyphsOf(Type).artwork, GlyphsOf(Type).symbol);
    if (!glyph) return;
    AsMovieClip(row->AddChild(glyph), "chars_mc")->gotoAndStop(character);
    glyph->mouseEnabled = glyph->mouseChildrenEnabled = false;
    glyph->x = cursor;
    // TOP, MIDDLE and BOTTOM count 0, 1 and 2, so a glyph 40 high goes to 0, -20 or -40.
    glyph->y = -glyph->height() * static_cast<float>(baseline_) / 2;
    cursor += std::trunc((glyph->width() > 0 ? glyph->width() : blankWidth_) * LetterSpace);
    glyph->rotation = CharRotation;
  }
  if (Align != Alignment::LEFT) row->x = Align == Alignment::RIGHT ? -cursor : -std::trunc(row->width() / 2);
  AdjustMaxWidth(maxWidth_);
}

void BitmapText::FontSize(int size, int normal) {
  fontScale_ = static_cast<float>(size) / static_cast<float>(normal);
  blankWidth_ = fontScale_ * static_cast<float>(size) / 2;
  Scale(*this, fontScale_);
}

void BitmapText::AdjustMaxWidth(float maxWidth) {
  maxWidth_ = maxWidth;
  // Goes back to the font's scale first, so that a short text after a long one regains its size.
  if (fontScale_ != 0) Scale(*this, fontScale_);
  if (maxWidth > 0) Scale(*this, scaleX, maxWidth);
}

// For 42 and three clips, digit_0 shows frame 5, digit_1 frame 3, and digit_2 is hidden and moves
// the asset by half of adjustDigitsX. Negative values show as 0.
DigitNumberView::DigitNumberView(std::shared_ptr<MovieClip> asset, int value, int digit, float adjustDigitsX)
    : AppDisplayObjectContainer(std::move(asset)) {
  const std::string text = NumberText(std::max(value, 0));
  for (int i = 0; i < digit; ++i) {
    const auto clip = AsMovieClip(Asset(), "digit_" + NumberText(i));
    clip->visible = i < std::ssize(text);
    if (clip->visible)
      clip->gotoAndStop(text[static_cast<std::size_t>(i)] - '0' + 1);
    else
      Asset()->x += adjustDigitsX / 2;
  }
}

}  // namespace game
