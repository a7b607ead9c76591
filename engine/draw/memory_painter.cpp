// Draws into memory. SDL's own memory renderer samples without smoothing, leaves turned edges jagged and takes two to
// four times as long (see benchmarks/engine_display.cpp), so this one takes its place where no graphics card is.
#include <algorithm>
#include <cmath>
#include <cstring>

#include "engine/draw/draw_list.h"

#if defined(__SSE2__)
#include <emmintrin.h>
#endif

// Pixels are worked on in long plain loops; the rest of the program does not need them unrolled.
#pragma GCC optimize("O3")

namespace engine {

namespace {

constexpr int SPAN = 256;  // pixels worked on at a time

// One size of a picture, its rows following each other without gaps. The pixels belong to the
// texture or to its Reductions.
struct Level {
  int width = 0, height = 0;
  const Pixel* pixels = nullptr;
};

// --- Arithmetic on pixels: each of the four bytes by itself, x * y / 255 rounded to the nearest.

inline Pixel Times(Pixel a, Pixel b) {
  Pixel result = 0;
  for (int shift = 0; shift < 32; shift += 8) {
    // Adding 128 and then the upper byte divides by 255 without a division: 255 * 128 + 128 =
    // 32768, plus 128 is 32896, and its upper byte is 128. So 255 leaves the other factor as it
    // is.
    Pixel x = (a >> shift & 255) * (b >> shift & 255) + 128;
    result |= (x + (x >> 8)) >> 8 << shift;
  }
  return result;
}

// Each byte stops at 255, since a carry would spill into the next colour.
inline Pixel AddUpTo255(Pixel a, Pixel b) {
  Pixel result = 0;
  for (int shift = 0; shift < 32; shift += 8)
    result |= std::min((a >> shift & 255) + (b >> shift & 255), 255u) << shift;
  return result;
}

// The colours above are already multiplied by their alpha, so only what lies below is weakened:
// 0x80808080 over opaque white gives 128 + 127 = 255 in each byte.
inline Pixel Over(Pixel above, Pixel below) {
  return AddUpTo255(above, Times(below, (255 - (above >> 24)) * 0x01010101u));
}

// Pixels are multiplied by their alpha, and blended so: what fades out keeps its colour.
inline Pixel Between(Pixel a, Pixel b, float share) {
  Pixel result = 0;
  for (int shift = 0; shift < 32; shift += 8) {
    const auto from = static_cast<float>(a >> shift & 255), to = static_cast<float>(b >> shift & 255);
    result |= static_cast<Pixel>(from + (to - from) * share + 0.5f) << shift;
  }
  return result;
}

#if defined(__SSE2__)
// Spans begin at any pixel, so neither this nor Store asks for an aligned address.
inline __m128i Load(const Pixel* p) {
  return _mm_loadu_si128(reinterpret_cast<const __m128i*>(p));
}
inline void Store(Pixel* p, __m128i v) {
  _mm_storeu_si128(reinterpret_cast<__m128i*>(p), v);
}

// Products of 16-bit lanes divided by 255.
inline __m128i Over255(__m128i product) {
  // The same rounding as for single pixels. The largest product is 65025; with 128 and its upper
  // byte added it is 65407, which still fits into 16 bits.
  product = _mm_add_epi16(product, _mm_set1_epi16(128));
  return _mm_srli_epi16(_mm_add_epi16(product, _mm_srli_epi16(product, 8)), 8);
}

// Bytes are widened to 16 bits, multiplied and packed again. The lower half of the product is
// enough, as 255 * 255 is below 65536.
inline __m128i Times(__m128i a, __m128i b) {
  const __m128i zero = _mm_setzero_si128();
  __m128i low = _mm_mullo_epi16(_mm_unpacklo_epi8(a, zero), _mm_unpacklo_epi8(b, zero));
  __m128i high = _mm_mullo_epi16(_mm_unpackhi_epi8(a, zero), _mm_unpackhi_epi8(b, zero));
  return _mm_packus_epi16(Over255(low), Over255(high));
}

// The two shifts copy the alpha into all four bytes of its pixel, and flipping the bits turns it
// into 255 minus alpha.
inline __m128i Over(__m128i above, __m128i below) {
  __m128i alpha = _mm_srli_epi32(above, 24);
  alpha = _mm_or_si128(alpha, _mm_slli_epi32(alpha, 8));
  alpha = _mm_or_si128(alpha, _mm_slli_epi32(alpha, 16));
  return _mm_adds_epu8(above, Times(below, _mm_xor_si128(alpha, _mm_set1_epi32(-1))));
}
#endif

// Four pixels at a time, then the rest singly: of 10 pixels 8 go the first way and 2 the second.
// Both ways give the same bytes. Without SSE2 the last loop does everything.
void Tint(Pixel* pixels, int count, Pixel tint) {
  int i = 0;
#if defined(__SSE2__)
  for (__m128i four = _mm_set1_epi32(static_cast<int>(tint)); i + 4 <= count; i += 4)
    Store(pixels + i, Times(Load(pixels + i), four));
#endif
  for (; i < count; ++i) pixels[i] = Times(pixels[i], tint);
}

// As above, but with a tint of its own for each pixel.
void Tint(Pixel* pixels, int count, const Pixel* tints) {
  int i = 0;
#if defined(__SSE2__)
  for (; i + 4 <= count; i += 4) Store(pixels + i, Times(Load(pixels + i), Load(tints + i)));
#endif
  for (; i < count; ++i) pixels[i] = Times(pixels[i], tints[i]);
}

// NORMAL lays the source over the target, other blends add it. The source must already be
// multiplied by its alpha.
void Put(Pixel* target, const Pixel* source, int count, Blend blend) {
  int i = 0;
#if defined(__SSE2__)
  if (blend == Blend::NORMAL)
    for (; i + 4 <= count; i += 4) {
      __m128i above = Load(source + i);
      // Four empty or four opaque pixels need no arithmetic; pictures are full of both.
      if (_mm_movemask_epi8(_mm_cmpeq_epi32(above, _mm_setzero_si128())) == 0xFFFF) continue;
      __m128i opaque = _mm_cmpeq_epi32(_mm_srli_epi32(above, 24), _mm_set1_epi32(255));
      Store(target + i, _mm_movemask_epi8(opaque) == 0xFFFF ? above : Over(above, Load(target + i)));
    }
  else
    for (; i + 4 <= count; i += 4) Store(target + i, _mm_adds_epu8(Load(source + i), Load(target + i)));
#endif
  for (; i < count; ++i)
    target[i] = blend == Blend::NORMAL ? Over(source[i], target[i]) : AddUpTo255(source[i], target[i]);
}

// --- Sampling. Places are in texels with 16 binary places; the middle of the first texel is 0.

constexpr int ONE = 1 << 16;

// Mixes the four texels around a place. Outside the picture the nearest edge texel is repeated, so
// any place may be asked for. At u = 1.5 the texels 1 and 2 count half each; at -0.5 the shift
// rounds down to -1, and both neighbours become texel 0.
Pixel SampleAtEdge(const Level& t, int u, int v) {
  auto texel = [&](int x, int y) {
    return t.pixels[std::clamp(y, 0, t.height - 1) * t.width + std::clamp(x, 0, t.width - 1)];
  };
  int x = u >> 16, y = v >> 16;
  Pixel fx = u >> 8 & 255, fy = v >> 8 & 255, result = 0;
  Pixel a = texel(x, y), b = texel(x + 1, y), c = texel(x, y + 1), d = texel(x + 1, y + 1);
  // First down the columns, then across, cutting off at the same points as the vector code.
  // Otherwise the edge of a picture would differ slightly from its inside.
  for (int shift = 0; shift < 32; shift += 8) {
    Pixel left = ((a >> shift & 255) * (256 - fy) + (c >> shift & 255) * fy) >> 8;
    Pixel right = ((b >> shift & 255) * (256 - fy) + (d >> shift & 255) * fy) >> 8;
    result |= (left * (256 - fx) + right * fx) >> 8 << shift;
  }
  return result;
}

#if defined(__SSE2__)
// The shares of the left and the right texel for each of 256 places between them.
struct Shares {
  __m128i at[256];
  Shares() {
    // The lower four lanes hold the left share, the upper four the right one. The two add up to
    // 256, so that equal texels come out unchanged.
    for (int i = 0; i < 256; ++i) {
      short l = static_cast<short>(256 - i), r = static_cast<short>(i);
      at[i] = _mm_set_epi16(r, r, r, r, l, l, l, l);
    }
  }
};
const Shares SHARES;
#endif

#if defined(__SSE2__)
// Reads two neighbouring texels, so the caller must make sure that the right one exists.
inline __m128i Widened(const Pixel* two) {
  return _mm_unpacklo_epi8(_mm_loadl_epi64(reinterpret_cast<const __m128i*>(two)), _mm_setzero_si128());
}

// Two texels above, two below, mixed: the left and the right column between them.
inline __m128i Columns(const Level& t, int u, int v) {
  // Nothing is clamped here: the texel, its right neighbour and the two below must lie within the
  // picture. Sample tests this with isInside.
  const Pixel* texel = t.pixels + static_cast<ptrdiff_t>(v >> 16) * t.width + (u >> 16);
  auto share = static_cast<short>(v >> 8 & 255);
  __m128i upper = _mm_mullo_epi16(Widened(texel), _mm_set1_epi16(static_cast<short>(256 - share)));
  __m128i lower = _mm_mullo_epi16(Widened(texel + t.width), _mm_set1_epi16(share));
  return _mm_srli_epi16(_mm_add_epi16(upper, lower), 8);
}

// Mixes the two columns of each of two pixels.
inline void StoreTwo(Pixel* out, __m128i first, __m128i second, int u, int du) {
  // Each input has its left column in the lower half and its right one in the upper. Weighed,
  // regrouped and added, they make two finished pixels, the second one at u + du.
  first = _mm_mullo_epi16(first, SHARES.at[u >> 8 & 255]);
  second = _mm_mullo_epi16(second, SHARES.at[(u + du) >> 8 & 255]);
  __m128i sum = _mm_add_epi16(_mm_unpacklo_epi64(first, second), _mm_unpackhi_epi64(first, second));
  sum = _mm_srli_epi16(sum, 8);
  _mm_storel_epi64(reinterpret_cast<__m128i*>(out), _mm_packus_epi16(sum, sum));
}

// A span along the rows of the texture: two rows are mixed into one first.
bool SampleAlongRow(const Level& t, Pixel* out, int count, int u, int v, int du) {
  constexpr int MOST = 2 * SPAN;
  // Steps may run backwards, so both ends are compared. One texel more is needed for mixing to the
  // right: places 0 to 1.5 need the texels 0 to 2.
  int first = std::min(u, u + du * (count - 1)) >> 16, last = (std::max(u, u + du * (count - 1)) >> 16) + 1;
  int texels = last - first + 1;
  // Too many texels for the buffer, or none of the picture in reach: the caller then samples pixel
  // by pixel.
  if (texels > MOST || last < 0 || first >= t.width) return false;
  Pixel row[MOST + 8];
  const Pixel* upper = t.pixels + static_cast<ptrdiff_t>(std::clamp(v >> 16, 0, t.height - 1)) * t.width;
  const Pixel* lower = t.pixels + static_cast<ptrdiff_t>(std::clamp((v >> 16) + 1, 0, t.height - 1)) * t.width;
  int from = std::clamp(first, 0, t.width - 1), to = std::clamp(last, 0, t.width - 1);
  auto share = static_cast<short>(v >> 8 & 255);
  const __m128i zero = _mm_setzero_si128(), a = _mm_set1_epi16(static_cast<short>(256 - share)),
                b = _mm_set1_epi16(share);
  auto mix = [&](__m128i x, __m128i y) {
    return _mm_srli_epi16(_mm_add_epi16(_mm_mullo_epi16(x, a), _mm_mullo_epi16(y, b)), 8);
  };
  int x = from;
  // Stops while four whole texels are left, so nothing behind the last needed one is read.
  for (Pixel* place = row + (from - first); x + 3 <= to; x += 4, place += 4) {
    __m128i above = Load(upper + x), below = Load(lower + x);
    Store(place, _mm_packus_epi16(mix(_mm_unpacklo_epi8(above, zero), _mm_unpacklo_epi8(below, zero)),
                                  mix(_mm_unpackhi_epi8(above, zero), _mm_unpackhi_epi8(below, zero))));
  }
  for (; x <= to; ++x) {
    __m128i one = mix(_mm_unpacklo_epi8(_mm_cvtsi32_si128(static_cast<int>(upper[x])), zero),
                      _mm_unpacklo_epi8(_mm_cvtsi32_si128(static_cast<int>(lower[x])), zero));
    row[x - first] = static_cast<Pixel>(_mm_cvtsi128_si32(_mm_packus_epi16(one, one)));
  }
  // What lies beside the picture repeats its edge texel, like clamping does. With first = -2 the
  // places 0 and 1 get the texel at place 2.
  std::fill(row, row + (from - first), row[from - first]);
  std::fill(row + (to - first) + 1, row + texels + 2, row[to - first]);
  // From here places count from the first texel in the buffer, not from the picture's left edge.
  int place = u - first * ONE, i = 0;
  for (; i + 2 <= count; i += 2, place += 2 * du)
    StoreTwo(out + i, Widened(row + (place >> 16)), Widened(row + ((place + du) >> 16)), place, du);
  // StoreTwo writes two pixels, so the last of an odd count takes a detour and leaves the memory
  // behind `out` alone.
  if (i < count) {
    Pixel two[2];
    StoreTwo(two, Widened(row + (place >> 16)), zero, place, du);
    out[i] = two[0];
  }
  return true;
}
#endif

// Fills a span by the quickest way that fits: a plain copy, one mixed row for spans along the
// rows, or single places for turned ones. `u` and `v` belong to the first pixel, `du` and `dv` are
// the steps to the next.
void Sample(const Level& t, Pixel* out, int count, int u, int v, int du, int dv) {
  // Fractions below 1/256 texel do not count, since sampling does not see them either.
  if (du == ONE && dv == 0 && (u >> 8 & 255) == 0 && (v >> 8 & 255) == 0) {  // pixel upon pixel
    int x = u >> 16, y = std::clamp(v >> 16, 0, t.height - 1);
    if (x >= 0 && x + count <= t.width) {
      std::memcpy(out, t.pixels + static_cast<ptrdiff_t>(y) * t.width + x, count * sizeof(Pixel));
      return;
    }
  }
  int i = 0;
#if defined(__SSE2__)
  if (dv == 0 && SampleAlongRow(t, out, count, u, v, du)) return;
  // Inside means that the right and lower neighbours exist too, as Columns reads them unclamped.
  auto isInside = [&](int pixel) {
    int x = (u + du * pixel) >> 16, y = (v + dv * pixel) >> 16;
    return x >= 0 && y >= 0 && x < t.width - 1 && y < t.height - 1;
  };
  // The edge of the picture is met only at the ends of a span.
  for (; i < count && !isInside(i); ++i) out[i] = SampleAtEdge(t, u + du * i, v + dv * i);
  int end = count;
  // The places lie on a straight line, so those inside form a single run. With both ends done, the
  // middle needs no more tests.
  for (; end > i && !isInside(end - 1); --end) out[end - 1] = SampleAtEdge(t, u + du * (end - 1), v + dv * (end - 1));
  for (; i + 2 <= end; i += 2) {
    int x = u + du * i, y = v + dv * i;
    StoreTwo(out + i, Columns(t, x, y), Columns(t, x + du, y + dv), x, du);
  }
  // The pixels from `end` on are done; an odd one before it is left for the last loop.
  count = end;
#endif
  for (; i < count; ++i) out[i] = SampleAtEdge(t, u + du * i, v + dv * i);
}

// --- Smaller versions of a picture, so that it does not glitter when drawn small.

struct Reductions : Texture::Companion {
  // Compared with the texture's version to notice that the picture has changed since.
  unsigned version = 0;
  // The levels point into the inner vectors, whose memory stays in place when the outer one grows.
  std::vector<std::vector<Pixel>> pixels;
  std::vector<Level> levels;

  explicit Reductions(const Texture& texture) : version(texture.Version()) {
    Level from{texture.Width(), texture.Height(), texture.Pixels()};
    // At most six halvings, none from a side of 3 or less: 100 x 40 gives 50 x 20, 25 x 10, 12 x 5
    // and 6 x 2. The last column or row of an odd size is dropped.
    while (from.width > 3 && from.height > 3 && levels.size() < 6) {
      Level to{from.width / 2, from.height / 2, nullptr};
      auto& half = pixels.emplace_back(static_cast<size_t>(to.width) * to.height);
      for (int y = 0; y < to.height; ++y)
        for (int x = 0; x < to.width; ++x) {
          const Pixel* p = from.pixels + 2 * y * from.width + 2 * x;
          // The mean of four texels, with 2 added for rounding. As colours are multiplied by their
          // alpha, empty texels do not stain the edges.
          Pixel a = p[0], b = p[1], c = p[from.width], d = p[from.width + 1], sum = 0;
          for (int s = 0; s < 32; s += 8)
            sum |= ((a >> s & 255) + (b >> s & 255) + (c >> s & 255) + (d >> s & 255) + 2) >> 2 << s;
          half[static_cast<size_t>(y) * to.width + x] = sum;
        }
      to.pixels = half.data();
      levels.push_back(to);
      from = to;
    }
  }
};

// Picks the picture itself below 1.7 texels per pixel, then its half up to 3.4, its quarter up to
// 6.8 and so on, ending with the smallest there is. Reductions are made at the first need and
// again after a change. What is returned points into them and is good only until then.
Level LevelFor(const Texture& texture, float texelsPerPixel) {
  if (texelsPerPixel >= 1.7f) {
    auto* reductions = static_cast<Reductions*>(texture.reductions.get());
    if (!reductions || reductions->version != texture.Version()) {
      texture.reductions = std::make_unique<Reductions>(texture);
      reductions = static_cast<Reductions*>(texture.reductions.get());
    }
    int level = static_cast<int>(std::log2(texelsPerPixel / 1.7f));
    // A picture with a side of 3 or less has no levels and is used as it is.
    if (!reductions->levels.empty()) return reductions->levels[std::min<size_t>(level, reductions->levels.size() - 1)];
  }
  return {texture.Width(), texture.Height(), texture.Pixels()};
}

// A value that changes evenly over the picture.
struct Slope {
  float start = 0, perX = 0, perY = 0;
  float At(float x, float y) const { return start + perX * x + perY * y; }
};

// One side of a triangle as a line through the whole picture.
struct Side {
  float x = 0, y = 0, run = 0;  // a point of it; change of x for each row
  float distance = 0;           // from a point one pixel to the right of it, inwards positive
  bool isLevel = false;
  bool isSoft = false;  // an outer edge, whose pixels are drawn as far as it covers them
  float inward = 0;     // level sides: +1 when the triangle lies below
  float CrossingAt(float row) const { return x + (row - y) * run; }
  // A side that leans by 45 degrees has a distance of about 0.71, so a pixel 2 to the right of it
  // is 1.41 away. Negative values lie outside.
  float DistanceOf(float px, float row) const {
    return isLevel ? (row - y) * inward : (px - CrossingAt(row)) * distance;
  }
};

// Draws triangles row by row. Pairs that form a quad are drawn as one where possible, upright
// rectangles by a shorter way; other shapes go through DrawConvex. Except for opaque plain rows, a
// piece of at most SPAN pixels is sampled, tinted, weighed at soft edges and then blended by Put.
// Two limits hold throughout: the clip rectangle, from which places are counted, and within_,
// which only decides what is written.
class MemoryPainter final : public Painter {
 public:
  // The area is cut to the target, so that no row reaches beyond its pixels. clip_ is set directly
  // here, so its whole-numbered edges must be worked out right after.
  MemoryPainter(Texture& target, const PixelArea& within)
      : target_(target), within_(engine::Intersection(within, {0, 0, target.Width(), target.Height()})) {
    clip_ = {0, 0, static_cast<float>(target.Width()), static_cast<float>(target.Height())};
    ClipChanged();
  }
  // The target is told once, when the painter goes, and not after each shape.
  ~MemoryPainter() override { target_.Changed(); }

  int Width() const override { return target_.Width(); }
  int Height() const override { return target_.Height(); }

  void Clear(const Color& color) override {
    // Replaces what was there, alpha included, instead of blending with it.
    Pixel pixel = ToPixel(color);
    const PixelArea area = Shown(left_, right_, top_, bottom_);
    if (area.IsEmpty()) return;
    for (int y = area.top; y < area.bottom; ++y) std::fill(Row(y) + area.left, Row(y) + area.right, pixel);
  }

  void Draw(const Texture* texture, std::span<const Vertex> vertices, std::span<const uint16_t> triangles,
            Blend blend) override {
    texture_ = texture;
    blend_ = blend;
    // Up to four corners are taken as one shape with outer edges all around, which are softened.
    // In larger meshes triangles share sides, and softening those would show as seams.
    bool isAlone = vertices.size() <= 4;
    for (size_t i = 0; i + 3 <= triangles.size();) {
      const uint16_t* t = &triangles[i];
      const Vertex &a = vertices[t[0]], &b = vertices[t[1]], &c = vertices[t[2]];
      // Two triangles with the corners 0, 1, 2 and 0, 2, 3 are a quad around 0, 1, 2, 3.
      bool isQuad = i + 6 <= triangles.size() && t[3] == t[0] && t[4] == t[2];
      if (isQuad) {
        DrawQuad(a, b, c, vertices[t[5]], isAlone);
        i += 6;
      } else {
        DrawConvex({&a, &b, &c}, {isAlone, isAlone, isAlone});
        i += 3;
      }
    }
  }

 private:
  void ClipChanged() override {
    const auto edge = [](float place, int low, int high) {  // what is no number leaves nothing to draw on
      return place > static_cast<float>(low) ? static_cast<int>(std::round(std::min(place, static_cast<float>(high))))
                                             : low;
    };
    left_ = edge(clip_.x, 0, Width());
    right_ = edge(clip_.Right(), left_, Width());
    top_ = edge(clip_.y, 0, Height());
    bottom_ = edge(clip_.Bottom(), top_, Height());
  }

  // What of it may be changed. All places on textures are counted from what the clip rectangle leaves, so that a part
  // is drawn exactly as it is with the whole.
  PixelArea Shown(int x0, int x1, int y0, int y1) const {
    return engine::Intersection(PixelArea{x0, y0, x1, y1}, within_);
  }

  Pixel* Row(int y) { return target_.Pixels() + static_cast<size_t>(y) * target_.Width(); }

  // The first pixel whose middle is not left of x.
  static int FirstFrom(float x, int low, int high) {
    // x = 2.3 gives pixel 2, whose middle is 2.5; x = 2.6 gives 3. Used for the beginning and the
    // end, which is not drawn itself, it lets neighbours that share an edge meet without a gap or
    // a pixel drawn twice.
    return static_cast<int>(std::clamp(std::ceil(x - 0.5f), static_cast<float>(low), static_cast<float>(high)));
  }

  // Upright rectangles, the most frequent shape by far. False when these four are none.
  bool DrawUpright(const Vertex& a, const Vertex& b, const Vertex& c, const Vertex& d) {
    // Tints may differ between top and bottom, but not between left and right, as a row is drawn
    // in one tint.
    if (a.y != b.y || c.y != d.y || a.x != d.x || b.x != c.x || a.tint != b.tint || c.tint != d.tint) return false;
    if (texture_ && (a.v != b.v || c.v != d.v || a.u != d.u || b.u != c.u)) return false;
    // Finds the upper left and the lower right corner on the screen, however the quad is turned
    // over. A mirrored picture then simply has steps below zero.
    const bool isFlipped = b.x < a.x, isUpsideDown = c.y < a.y;
    const Vertex& first = isUpsideDown ? (isFlipped ? c : d) : (isFlipped ? b : a);
    const Vertex& last = isUpsideDown ? (isFlipped ? a : b) : (isFlipped ? d : c);
    float width = last.x - first.x, height = last.y - first.y;
    // An empty or endless rectangle is one all the same; true keeps the caller from trying it as
    // triangles.
    if (!(width > 0 && height > 0) || !std::isfinite(width) || !std::isfinite(height)) return true;
    int x0 = FirstFrom(first.x, left_, right_), x1 = FirstFrom(last.x, left_, right_);
    int y0 = FirstFrom(first.y, top_, bottom_), y1 = FirstFrom(last.y, top_, bottom_);
    const PixelArea shown = Shown(x0, x1, y0, y1);
    if (shown.IsEmpty()) return true;

    float texelsX = 0, texelsY = 0;
    int u = 0, du = 0;
    if (texture_) {
      texelsX = (last.u - first.u) * static_cast<float>(texture_->Width()) / width;
      texelsY = (last.v - first.v) * static_cast<float>(texture_->Height()) / height;
      // The smaller of the two decides, so that a picture squeezed in one direction is not blurred
      // in the other.
      level_ = LevelFor(*texture_, std::min(std::abs(texelsX), std::abs(texelsY)));
      // Counted in texels of the chosen level from here on: 4 per pixel of the picture are 1 of
      // its quarter.
      texelsX *= static_cast<float>(level_.width) / static_cast<float>(texture_->Width());
      du = FixedStep(texelsX);
      // Rounding errors in the corners would otherwise keep Sample from copying pixels as they
      // are.
      if (std::abs(du - ONE) < 16) du = ONE;
      // The middle of the first pixel, less half a texel because 0 is the middle of the first one.
      // A picture drawn at its own size from x = 10 starts at 0 + 0.5 - 0.5 = 0.
      u = Fixed(first.u * static_cast<float>(level_.width) + (static_cast<float>(x0) + 0.5f - first.x) * texelsX -
                0.5f);
      u += du * (shown.left - x0);
    }
    for (int y = shown.top; y < shown.bottom; ++y) {
      // Measured at the middle of the row: a height of 4 gives 0.125, 0.375, 0.625 and 0.875.
      float share = (static_cast<float>(y) + 0.5f - first.y) / height;
      const Pixel tint = first.tint == last.tint ? first.tint : Between(first.tint, last.tint, share);
      int v = 0;
      if (texture_) v = Fixed((first.v + (last.v - first.v) * share) * static_cast<float>(level_.height) - 0.5f);
      DrawRow(y, shown.left, shown.right, u, v, du, 0, tint);
    }
    return true;
  }

  // On a picture that stands edge-on, a step is of any size. A place and the few steps of such a row fit into an int.
  static int Fixed(float texels) {
    // To 1/256, which is as fine as sampling goes.
    return static_cast<int>(std::lrint(std::clamp(texels, -16000.0f, 16000.0f) * 256)) * 256;
  }
  // Finer than a place, because its error adds up along the row: 1000 steps, each wrong by half of
  // 1/65536, are still off by less than 1/100 texel. The limit of 5000 makes 327,680,000, which an
  // int holds.
  static int FixedStep(float texels) {
    return static_cast<int>(std::lrint(std::clamp(texels, -5000.0f, 5000.0f) * static_cast<float>(ONE)));
  }

  // `u` and `v` belong to x0. The range must already be cut to what may be changed, as nothing is
  // tested here.
  void DrawRow(int y, int x0, int x1, int u, int v, int du, int dv, Pixel tint) {
    Pixel* row = Row(y);
    // Opaque colour hides what is below, so the row is written without blending.
    if (!texture_ && blend_ == Blend::NORMAL && tint >> 24 == 255) {
      std::fill(row + x0, row + x1, tint);
      return;
    }
    Pixel span[SPAN];
    // Filled once for all pieces of the row, since Put leaves its source as it is.
    if (!texture_) std::fill(span, span + std::min(x1 - x0, SPAN), tint);
    for (int x = x0; x < x1; x += SPAN) {
      int count = std::min(x1 - x, SPAN);
      if (texture_) {
        Sample(level_, span, count, u + du * (x - x0), v + dv * (x - x0), du, dv);
        if (tint != 0xFFFFFFFF) Tint(span, count, tint);
      }
      Put(row + x, span, count, blend_);
    }
  }

  static Side SideOf(const Vertex& from, const Vertex& to, const Vertex& opposite, bool isSoft) {
    // Counted from the upper end, so that neighbours that share a side agree on its every pixel.
    const Vertex &upper = from.y < to.y || (from.y == to.y && from.x < to.x) ? from : to,
                 &lower = &upper == &from ? to : from;
    Side side{.x = upper.x, .y = upper.y, .isSoft = isSoft};
    float dx = lower.x - upper.x, dy = lower.y - upper.y;
    // A level side crosses no row at a single x. It only tells which rows are inside.
    if (dy == 0) {
      side.isLevel = true;
      side.inward = opposite.y > upper.y ? 1.0f : -1.0f;
      return side;
    }
    side.run = dx / dy;
    // Turns a distance along the row into one straight to the side. With dx = 3 and dy = 4 it is
    // 0.8: a pixel 5 to the right is 4 away. The sign is then turned so that the opposite corner
    // counts as inside.
    side.distance = dy / std::sqrt(dx * dx + dy * dy);
    if (opposite.x < side.CrossingAt(opposite.y)) side.distance = -side.distance;
    return side;
  }

  void DrawQuad(const Vertex& a, const Vertex& b, const Vertex& c, const Vertex& d, bool isSoft) {
    if (DrawUpright(a, b, c, d)) return;
    if (IsParallelogram(a, b, c, d)) {
      DrawConvex({&a, &b, &c, &d}, {isSoft, isSoft, isSoft, isSoft});
      return;
    }
    // The diagonal from a to c is a side of both halves. It stays hard, or the quad would show a
    // line across it.
    DrawConvex({&a, &b, &c}, {isSoft, isSoft, false});
    DrawConvex({&a, &c, &d}, {false, isSoft, isSoft});
  }

  // Both halves are then filled alike.
  static bool IsParallelogram(const Vertex& a, const Vertex& b, const Vertex& c, const Vertex& d) {
    // In a parallelogram the sums of opposite corners agree: (0, 0) and (5, 4) against (4, 1) and
    // (1, 3). If places on the texture do the same, the slopes from three corners hold for the
    // fourth.
    auto isZero = [](float v, float tolerance) { return std::abs(v) < tolerance; };
    return a.tint == b.tint && b.tint == c.tint && c.tint == d.tint && isZero(a.x + c.x - b.x - d.x, 0.02f) &&
           isZero(a.y + c.y - b.y - d.y, 0.02f) && isZero(a.u + c.u - b.u - d.u, 1e-5f) &&
           isZero(a.v + c.v - b.v - d.v, 1e-5f);
  }

  // Wholly beside what may be changed, soft edges included.
  bool IsAway(std::initializer_list<const Vertex*> corners) const {
    // Answers true only when all corners lie beyond the same edge. A shape that passes by a corner
    // of the area is let through, and its rows then turn out empty.
    const auto all = [&](auto test) { return std::ranges::all_of(corners, test); };
    const auto left = static_cast<float>(within_.left - 1), right = static_cast<float>(within_.right + 1),
               top = static_cast<float>(within_.top - 1), bottom = static_cast<float>(within_.bottom + 1);
    return all([=](const Vertex* v) { return v->y < top; }) || all([=](const Vertex* v) { return v->y > bottom; }) ||
           all([=](const Vertex* v) { return v->x < left; }) || all([=](const Vertex* v) { return v->x > right; });
  }

  // Three or four corners in order around the shape. `isSoft` speaks of the sides from each corner to the next.
  void DrawConvex(std::initializer_list<const Vertex*> corners, std::initializer_list<bool> isSoftSide) {
    // First finds how texture places and tints change over the shape, then describes its sides,
    // and at last goes through the rows. In each row the sides narrow the range from `low` to
    // `high`. Soft sides widen it by half a pixel of distance and leave a smaller full range
    // inside, whose pixels need no weighing.
    if (IsAway(corners)) return;
    const Vertex* const* corner = corners.begin();
    const Vertex &a = *corner[0], &b = *corner[1], &c = *corner[2];
    const int count = static_cast<int>(corners.size());
    // Twice the area, negative for corners in the other order. The sign cancels out in the slopes,
    // so both orders are drawn. Slivers are dropped before anything is divided by it.
    float area = (b.x - a.x) * (c.y - a.y) - (c.x - a.x) * (b.y - a.y);
    if (!(std::abs(area) > 1e-4f) || !std::isfinite(area)) return;
    // Lays a plane through the values at three corners. With 0 at (0, 0), 20 at (10, 0) and 0 at
    // (0, 10) the area is 100, perX is 200 / 100 = 2 and perY is 0. `start` is the value at the
    // picture's origin.
    auto slope = [&](float va, float vb, float vc) {
      float perX = ((vb - va) * (c.y - a.y) - (vc - va) * (b.y - a.y)) / area;
      float perY = ((vc - va) * (b.x - a.x) - (vb - va) * (c.x - a.x)) / area;
      return Slope{va - perX * a.x - perY * a.y, perX, perY};
    };
    Slope u, v;
    int du = 0, dv = 0;
    if (texture_) {
      auto w = static_cast<float>(texture_->Width()), h = static_cast<float>(texture_->Height());
      u = slope(a.u * w, b.u * w, c.u * w);
      v = slope(a.v * h, b.v * h, c.v * h);
      // The root of the texture area under one pixel, which does not depend on how the shape is
      // turned: at half size it is 2, so the halved picture is used.
      level_ = LevelFor(*texture_, std::sqrt(std::abs(u.perX * v.perY - u.perY * v.perX)));
      float kx = static_cast<float>(level_.width) / w, ky = static_cast<float>(level_.height) / h;
      u = {u.start * kx, u.perX * kx, u.perY * kx};
      v = {v.start * ky, v.perX * ky, v.perY * ky};
      du = FixedStep(u.perX);
      dv = FixedStep(v.perX);
    }
    bool isEven = a.tint == b.tint && b.tint == c.tint;
    Slope tints[4];
    if (!isEven)
      for (int i = 0; i < 4; ++i) {
        auto part = [&](Pixel tint) { return static_cast<float>(tint >> (8 * i) & 255); };
        tints[i] = slope(part(a.tint), part(b.tint), part(c.tint));
      }

    Side all[4];
    bool isSoft = false;
    float lowest = a.x, highest = a.x, top = a.y, bottom = a.y;
    for (int i = 0; i < count; ++i) {
      const Vertex &from = *corner[i], &to = *corner[(i + 1) % count];
      // In a convex shape the corner after the next lies on the inner side, which tells SideOf
      // where inwards is.
      all[i] = SideOf(from, to, *corner[(i + 2) % count], isSoftSide.begin()[i]);
      isSoft = isSoft || all[i].isSoft;
      lowest = std::min(lowest, from.x), highest = std::max(highest, from.x);
      top = std::min(top, from.y), bottom = std::max(bottom, from.y);
    }
    const std::span<const Side> sides(all, count);
    // Soft edges reach half a pixel outwards, so one more pixel on each side is enough.
    float grow = isSoft ? 1.0f : 0.0f;
    int y0 = FirstFrom(top - grow, top_, bottom_), y1 = FirstFrom(bottom + grow, top_, bottom_);
    lowest -= grow, highest += grow;
    for (int y = std::max(y0, within_.top); y < std::min(y1, within_.bottom); ++y) {
      float row = static_cast<float>(y) + 0.5f;
      float low = lowest, high = highest;          // where there is anything to draw
      float fullLow = lowest, fullHigh = highest;  // where the triangle covers the whole pixel
      float rowCover = 1;
      for (const Side& side : sides) {
        if (side.isLevel) {
          // A row whose middle is 0.25 inside a soft level side is covered by 0.75. On a hard side
          // a middle exactly on the line belongs to the shape below it, so that two neighbours do
          // not both draw the row.
          float inside = (row - side.y) * side.inward;
          if (side.isSoft)
            rowCover = std::min(rowCover, inside + 0.5f);
          else if (inside < 0 || (inside == 0 && side.inward < 0))
            rowCover = 0;
          continue;
        }
        // How far along the row a soft side takes to get half a pixel away. At 45 degrees that is
        // 0.5 / 0.71, about 0.71 to either side of the crossing.
        float crossing = side.CrossingAt(row), margin = side.isSoft ? 0.5f / std::abs(side.distance) : 0;
        if (side.distance > 0) {
          low = std::max(low, crossing - margin);
          fullLow = std::max(fullLow, crossing + margin);
        } else {
          high = std::min(high, crossing + margin);
          fullHigh = std::min(fullHigh, crossing - margin);
        }
      }
      if (rowCover <= 0 || low >= high) continue;
      int x0 = FirstFrom(low, left_, right_), x1 = FirstFrom(high, left_, right_);
      const int s0 = std::max(x0, within_.left), s1 = std::min(x1, within_.right);  // what is shown of it
      if (s0 >= s1) continue;
      float start = static_cast<float>(x0) + 0.5f;
      // Worked out for x0 even when less is shown, and then moved by whole steps: starting
      // elsewhere would round differently and show where two parts meet.
      int us = texture_ ? Fixed(u.At(start, row) - 0.5f) : 0, vs = texture_ ? Fixed(v.At(start, row) - 0.5f) : 0;
      if (isEven && !isSoft) {
        DrawRow(y, s0, s1, us + du * (s0 - x0), vs + dv * (s0 - x0), du, dv, a.tint);
        continue;
      }
      // In narrow shapes the full range can be empty or turned around; the maximum keeps f1 from
      // falling before f0, so no pixel is weighed twice.
      int f0 = FirstFrom(fullLow, x0, x1), f1 = std::max(f0, FirstFrom(fullHigh, x0, x1));
      if (rowCover < 1) f0 = f1 = x1;  // every pixel of the row is weighed
      Pixel span[SPAN], shades[SPAN];
      for (int x = s0, count; x < s1; x += count) {
        // Pieces are counted from x0, so that the tints are added up alike wherever drawing
        // begins. With x0 = 10 and s0 = 300 the first piece starts at place 34 and has at most 222
        // pixels.
        const int first = (x - x0) % SPAN;  // of these pixels in their span
        count = std::min(s1 - x, SPAN - first);
        if (texture_)
          Sample(level_, span, count, us + du * (x - x0), vs + dv * (x - x0), du, dv);
        else
          std::fill(span, span + count, 0xFFFFFFFF);
        // Tinting and weighing come before Put, since both must act on the source alone and not on
        // what is already in the target.
        if (isEven) {
          if (a.tint != 0xFFFFFFFF) Tint(span, count, a.tint);
        } else {
          Shade(shades, first, count, tints, static_cast<float>(x - first) + 0.5f, row);
          Tint(span, count, shades);
        }
        if (isSoft) {
          // Only the pixels before and after the full range are weighed.
          Weigh(span, x, x, std::min(f0, x + count), sides, row);
          Weigh(span, x, std::max(f1, x), x + count, sides, row);
        }
        Put(Row(y) + x, span, count, blend_);
      }
    }
  }

  // `x` is where the span begins.
  static void Shade(Pixel* shades, int first, int count, const Slope (&tints)[4], float x, float row) {
    // Cleared first, because the four bytes are put in one after another by or.
    std::fill(shades, shades + count, 0);
    for (int part = 0; part < 4; ++part) {
      // The 0.5 rounds to the nearest. At soft edges a pixel's middle can lie outside the shape,
      // where the slope leaves the range of a byte; clamping keeps it out of the neighbouring
      // bytes.
      float value = tints[part].At(x, row) + 0.5f, step = tints[part].perX;
      for (int i = 0; i < count; ++i)
        shades[i] |=
            static_cast<Pixel>(static_cast<int>(std::clamp(value + step * static_cast<float>(first + i), 0.0f, 255.0f)))
            << (8 * part);
    }
  }

  // Multiplies the pixels from x0 to x1 by how far the soft sides let the triangle cover them.
  static void Weigh(Pixel* span, int spanStart, int x0, int x1, std::span<const Side> sides, float row) {
    for (int x = x0; x < x1; ++x) {
      // The nearest soft side decides: 0.25 pixels inside it gives a cover of 0.75 and a weight of
      // 191, half a pixel outside gives 0. All four bytes are multiplied, which fades the colour
      // along with its alpha.
      float cover = 1;
      for (const Side& side : sides)
        if (side.isSoft) cover = std::min(cover, side.DistanceOf(static_cast<float>(x) + 0.5f, row) + 0.5f);
      auto weight = static_cast<Pixel>(std::clamp(cover, 0.0f, 1.0f) * 255 + 0.5f);
      span[x - spanStart] = Times(span[x - spanStart], weight * 0x01010101u);
    }
  }

  Texture& target_;
  // Limits what is written without moving any place on a texture.
  const PixelArea within_;
  const Texture* texture_ = nullptr;
  // Chosen anew for each textured shape, and left as it was for plain ones.
  Level level_;
  Blend blend_ = Blend::NORMAL;
  // The clip rectangle in whole pixels, kept by ClipChanged. It lies within the target, and right_
  // and bottom_ are never less than left_ and top_.
  int left_ = 0, right_ = 0, top_ = 0, bottom_ = 0;
};

}  // namespace

std::unique_ptr<Painter> PaintInto(Texture& target) {
  return PaintInto(target, {0, 0, target.Width(), target.Height()});
}

// The target must outlive the painter, which keeps a reference and still calls it when destroyed.
std::unique_ptr<Painter> PaintInto(Texture& target, const PixelArea& within) {
  return std::make_unique<MemoryPainter>(target, within);
}

}  // namespace engine
