// Numbers drawn as pictures: a row of clips, one for each digit or sign.
//
//   auto points = BitmapFontDisplay::Create(NumberStyle::GOLD100, BitmapFontDisplay::Align::RIGHT);
//   points->SetSize(44);
//   points->SetNum(1205);
//   plate->AddChild(points);
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/display/movie_clip.h"
#include "engine/run/routine.h"
#include "game/services/assets/linkage_swf.h"
#include "game/ui/widgets/numbers/number_style.h"
#include "game/ui/widgets/views/view.h"

namespace game {

// By the kinds of two neighbours, how much closer they stand: shares of the digits' size.
struct KerningParameters {
  struct entry {
    std::vector<float> offset;
  };
  std::vector<entry> datas;
};

struct IdleGlyphs;

class BitmapFontDisplay : public DisplayObjectContainer, public IDestroyable {
 public:
  enum class Align { LEFT, CENTER, RIGHT };

  // On the content layer until its owner takes it; the artwork goes by the style unless it is named.
  static std::shared_ptr<BitmapFontDisplay> Create(NumberStyle style, Align align = Align::LEFT, float letterSpace = 1);
  static std::shared_ptr<BitmapFontDisplay> Create(const LinkageSWF::Entry& artwork, NumberStyle style,
                                                   Align align = Align::LEFT, float letterSpace = 1);
  explicit BitmapFontDisplay(NumberStyle style, Align align = Align::RIGHT, float letterSpace = 0);
  BitmapFontDisplay(const LinkageSWF::Entry& artwork, NumberStyle style, Align align = Align::RIGHT,
                    float letterSpace = 0);

  // Digits, the signs " !%()+-./:?~〜", I (infinity), N, P (points), R (rank), S (streak), W (wins), l (level), o and
  // x; or a whole word such as "max". Anything else raises std::invalid_argument.
  void SetString(std::string_view text);
  int Num() const { return num_; }
  void SetNum(int number);
  float Size() const { return size_; }
  void SetSize(float size);
  float LetterSpace() const { return letterSpace_; }
  void SetLetterSpace(float letterSpace);
  int Width() const;  // of the row, before it is scaled to its size
  float GetFontScale(float targetWidth) const;
  // From the first update on it shows the way from one number to the other.
  Steps CountUp(int begin, int end, float delay = 0, float time = 0.7f);

  // What stands with the number and survives its changes.
  std::shared_ptr<DisplayObject> AddLabel(std::shared_ptr<DisplayObject> label);
  void RemoveLabel();
  const std::shared_ptr<DisplayObjectContainer>& Label() const { return label_; }

  NumberStyle Style() const { return style_; }
  void SetStyle(NumberStyle style);  // from the next text and size on
  // These take effect with the next text.
  Align align;
  float CharRotation = 0;  // degrees
  bool AutoScale = false;  // follows the screen's width, from the next size on
  int NumWidth() const { return numWidth_; }
  bool UsePool() const;
  void Destroy() override;  // off its parent; gives its clips back

  static void SetKerningParameters(KerningParameters upright, KerningParameters italic);

 private:
  void Clear();
  void AddGlyph(std::size_t glyph, std::string_view frame);
  std::shared_ptr<MovieClip> CreateClip(std::size_t glyph, std::string_view frame) const;
  void Arrange();

  std::shared_ptr<DisplayObjectContainer> container_, label_;
  LinkageSWF::Entry artwork_;
  NumberStyle style_ = NumberStyle::UNKNOWN;
  NumberStyleData look_{};
  bool isSingleLayer_ = false;
  float letterSpace_, size_ = 0;
  int num_ = 0, numWidth_ = 0;
  struct ShownGlyph {
    std::shared_ptr<MovieClip> clip;
    std::size_t glyph;
  };
  std::vector<ShownGlyph> glyphs_;  // in the order of the text
  std::weak_ptr<IdleGlyphs> idle_;  // where their clips go when they are not needed any more
};

// The clips that numbers have given back.
namespace BitmapFontMCPool {
void ClearAll();  // at the start of a scene: the clips in use stay as they are
}

}  // namespace game
