// A full screen of the display list: what a frame costs in logic, and how long it takes to draw it into memory.
#include <SDL.h>
#include <benchmark/benchmark.h>

#include "engine/display/stage.h"
#include "engine/display/symbols.h"
#include "engine/display/text_field.h"
#include "engine/display/tweener.h"

namespace {

using namespace engine;

// The plate of icon_mc belongs to frames 1 and 2 and its oval to frames 3 and 4, so the picture
// changes as the clip plays.
constexpr const char* ART = R"(
symbol Cell
  plate 0 0 480 120 #87756f to #3d2e27 round 14 edge 3 #c5b593
  clip icon_mc 10 10 frames 4
    plate 0 0 100 100 #e6b720 round 20 in 1-2
    oval 0 0 100 100 #5db67c in 3-4
)";

// Twelve rows of two cells, each with a picture, two texts and a number; 1,000 objects in all, 150 of them texts.
struct FullScreen {
  std::shared_ptr<Stage> stage = std::make_shared<Stage>();
  std::vector<std::shared_ptr<TextField>> texts;
  std::vector<std::shared_ptr<MovieClip>> cells;
  int objects = 0;

  FullScreen() {
    // Has to come before the first CreateMovieClip. Clips are looked up by the path, while the
    // destructor unloads by the name swf/bench.
    Symbols::RegisterBundle("swf/bench", "Resources/bench.swf", ART);
    auto texture = std::make_shared<Texture>(256, 256);
    // i % 256 is the column: red grows from left to right, reaching 0.5 at column 128. The ten
    // leftmost columns are half transparent, so the picture is not opaque throughout.
    for (int i = 0; i < 256 * 256; ++i)
      texture->Pixels()[i] = ToPixel({static_cast<float>(i % 256) / 256, 0.5f, 0.3f, i % 256 < 10 ? 0.5f : 1});
    auto background = stage->AddChild(std::make_shared<Sprite>());
    background->graphics.DrawTexture(texture, {0, 0, 1, 1}, {0, 0, 1024, 1536});
    for (int i = 0; i < 24; ++i) {
      auto cell = stage->AddChild(Symbols::CreateMovieClip("Resources/bench.swf", "Cell"));
      cell->x = 20.0f + 500.0f * static_cast<float>(i % 2);
      // The integer division gives the row before the cast: cell 5 lies at x 520 and y 264. The
      // last row starts at 1407 and its plate ends at 1527, still inside the height of 1536.
      cell->y = 10.0f + 127.0f * static_cast<float>(i / 2);
      cells.push_back(cell);
      auto card = cell->AddChild(std::make_shared<Sprite>());
      card->graphics.DrawTexture(texture, {0, 0, 1, 1}, {0, 0, 256, 256});
      // Scaled by 0.3, the 256 units become 76.8 and fit into the plate's height of 120.
      card->x = 20, card->y = 20, card->scaleX = card->scaleY = 0.3f;
      AddText(*cell, "紅蓮の騎士アルディス", 130, 14, 26);
      AddText(*cell, "攻撃力 1,250", 130, 50, 22);
      AddText(*cell, "自分の駒を1.5倍", 130, 82, 20);
      for (int digit = 0; digit < 7; ++digit) {
        auto glyph = cell->AddChild(Symbols::CreateMovieClip("Resources/bench.swf", "white84b"));
        // Frames count from 1, so digit 0 stands on frame 1. Both layers must stop at the same
        // frame to show one digit.
        for (const char* layer : {"base", "overlay"}) glyph->GetMovieClip(layer)->gotoAndStop(digit + 1);
        glyph->x = 330.0f + 20.0f * static_cast<float>(digit);
        glyph->y = 60;
        glyph->scaleX = glyph->scaleY = 0.42f;
      }
    }
    while (texts.size() < 150) AddText(*cells[texts.size() % 24], "残り時間 03:25", 320, 20, 20);
    // The cells bring 72 texts and the line above fills them up to 150, then marks fill up the
    // rest. Count walks the whole tree before every mark, which is slow but happens only during
    // the setup.
    for (int i = 0; Count(*stage) < 1000; ++i) {
      auto mark = cells[static_cast<size_t>(i) % 24]->AddChild(
          Symbols::CreateMovieClip("Resources/bench.swf", "WhiteRectangle"));
      // Scatters the marks over the width of a cell: mark 12 lands at 444 % 440 = 4.
      mark->x = static_cast<float>(i * 37 % 440), mark->y = 110;
      mark->scaleX = mark->scaleY = 0.06f;
    }
    // The listener holds a plain reference. A shared pointer to the cell, stored in the cell's own
    // listener, would keep it alive forever. Alpha alternates between 0.8 and 1.
    for (auto& cell : cells)
      cell->addEventListener(Event::ENTER_FRAME, [&cell = *cell] { cell.alpha = cell.alpha > 0.9f ? 0.8f : 1; });
    objects = Count(*stage);
  }
  // Lets the next FullScreen register the bundle under the same name. The body runs before the
  // members are destroyed, so stage and cells still exist at this point.
  ~FullScreen() { Symbols::UnloadSwf("swf/bench"); }

  // Also enters the field in texts, which decides when the filling above stops and which fields
  // DisplayLogic rewrites.
  void AddText(DisplayObjectContainer& cell, const char* text, float x, float y, float size) {
    auto format = std::make_shared<TextFormat>();
    format->size = size;
    format->color = Color::FromHex(0xFBF3E2);
    auto field = cell.AddChild(std::make_shared<TextField>(format));
    field->SetWidth(300);
    field->SetText(text);
    field->x = x, field->y = y;
    texts.push_back(field);
  }

  // Counts everything below the container but not the container itself, so the stage is left out.
  static int Count(const DisplayObjectContainer& container) {
    int count = 0;
    for (const auto& child : container.Children()) {
      ++count;
      // The cast gives null for an object that cannot have children, and the descent ends there.
      if (auto* inner = dynamic_cast<const DisplayObjectContainer*>(child.get())) count += Count(*inner);
    }
    return count;
  }
};

// Cells move and blink, a tenth of the texts changes, a finger asks what lies below it.
void DisplayLogic(benchmark::State& state) {
  FullScreen screen;
  int frame = 0;
  for (auto _ : state) {
    // Frames 0, 20 and 40 push the cells by 2 to the right, frames 10 and 30 back to the left, so
    // they swing instead of drifting away. 0.3 seconds are nine frames, so a tween has time to end
    // before the next starts.
    if (frame % 10 == 0)
      for (auto& cell : screen.cells) AddTween(*cell, {.x = cell->x + (frame % 20 ? -2.0f : 2.0f), .scaleX = 1}, 0.3f);
    // Frame 13 rewrites texts 3, 13, 23 and so on up to 143, fifteen in all. Each text has its
    // turn every tenth frame and then gets a new number.
    for (size_t i = static_cast<size_t>(frame) % 10; i < screen.texts.size(); i += 10)
      screen.texts[i]->SetText("残り時間 " + std::to_string(frame));
    // A fixed step, so the animation does not depend on how long an iteration really takes.
    StepDisplayLists(1 / 30.0f);
    // The point lies in cell 15, which starts near x 520 and at y 899.
    benchmark::DoNotOptimize(screen.stage->GetObjectUnderPoint(600, 900));
    benchmark::DoNotOptimize(screen.stage->width());
    ++frame;
  }
  state.counters["objects"] = screen.objects;
  state.counters["texts"] = static_cast<double>(screen.texts.size());
}
BENCHMARK(DisplayLogic)->Unit(benchmark::kMillisecond);

void DisplayIntoMemory(benchmark::State& state) {
  FullScreen screen;
  Texture picture(1024, 1536);
  // The painter is made anew for each picture and is part of the time, unlike in ThousandPictures,
  // which keeps one for all iterations.
  for (auto _ : state) screen.stage->Draw(*PaintInto(picture));
}
BENCHMARK(DisplayIntoMemory)->Unit(benchmark::kMillisecond);

// A thousand pictures of 64 x 64 pixels, upright or turned, with our painter and with SDL's own memory renderer.
void ThousandPictures(benchmark::State& state) {
  Texture card(64, 64), picture(1024, 1536);
  // Half transparent, so the pixels have to be mixed with what lies below them.
  card.Fill(0, 0, 64, 64, {0.5f, 0.7f, 1, 0.5f});
  auto painter = PaintInto(picture);
  // x stays between 80 and 929 and y between 80 and 1379, which leaves room for a turned picture
  // inside the 1024 x 1536 target. Picture 23 goes to 81, 873. The SDL benchmark uses the same
  // formula.
  for (auto _ : state)
    for (int i = 0; i < 1000; ++i)
      DrawPicture(*painter, card,
                  Matrix::From(static_cast<float>(80 + i * 37 % 850), static_cast<float>(80 + i * 91 % 1300), 1, 1,
                               static_cast<float>(state.range(0))),
                  {0, 0, 64, 64});
}
BENCHMARK(ThousandPictures)->Arg(0)->Arg(17)->Unit(benchmark::kMillisecond);

void ThousandPicturesBySdl(benchmark::State& state) {
  SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormat(0, 1024, 1536, 32, SDL_PIXELFORMAT_ARGB8888);
  SDL_Renderer* renderer = SDL_CreateSoftwareRenderer(surface);
  SDL_Texture* card = SDL_CreateTexture(renderer, SDL_PIXELFORMAT_ARGB8888, SDL_TEXTUREACCESS_STATIC, 64, 64);
  // In ARGB order this is alpha 80, red 80, green B0 and blue FF in hexadecimal, close to the
  // colour that our painter's card is filled with.
  std::vector<uint32_t> pixels(64 * 64, 0x8080B0FF);
  // 256 is the length of a row in bytes: 64 pixels of 4 bytes.
  SDL_UpdateTexture(card, nullptr, pixels.data(), 256);
  SDL_SetTextureBlendMode(card, SDL_BLENDMODE_BLEND);
  for (auto _ : state) {
    for (int i = 0; i < 1000; ++i) {
      Matrix matrix = Matrix::From(static_cast<float>(80 + i * 37 % 850), static_cast<float>(80 + i * 91 % 1300), 1, 1,
                                   static_cast<float>(state.range(0)));
      SDL_Vertex vertices[4];
      for (int corner = 0; corner < 4; ++corner) {
        // Goes round the square from the top left: (0, 0), (1, 0), (1, 1), (0, 1).
        float u = corner == 1 || corner == 2 ? 1.0f : 0.0f, v = corner >= 2 ? 1.0f : 0.0f;
        Vector2 p = matrix * Vector2{u * 64, v * 64};
        vertices[corner] = {{p.x, p.y}, {255, 255, 255, 255}, {u, v}};
      }
      // Two triangles that share the diagonal from corner 0 to corner 2.
      const int triangles[] = {0, 1, 2, 0, 2, 3};
      SDL_RenderGeometry(renderer, card, vertices, 4, triangles, 6);
    }
    // SDL may only queue the geometry, so without the flush the drawing itself could fall outside
    // the measured iteration.
    SDL_RenderFlush(renderer);
  }
  // The texture belongs to the renderer and the renderer draws into the surface, so they are
  // released in this order.
  SDL_DestroyTexture(card);
  SDL_DestroyRenderer(renderer);
  SDL_FreeSurface(surface);
}
BENCHMARK(ThousandPicturesBySdl)->Arg(0)->Arg(17)->Unit(benchmark::kMillisecond);

}  // namespace
