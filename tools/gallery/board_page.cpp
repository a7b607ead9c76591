// A battle as it could look: the board in perspective with its figures, and vector panels above and below it.
#include <array>
#include <cmath>

#include "engine/display/symbols.h"
#include "engine/display/text_field.h"
#include "engine/display/tweener.h"
#include "engine/draw/renderers.h"
#include "engine/draw/window.h"
#include "tools/gallery/dialog.h"
#include "tools/gallery/gallery.h"

namespace gallery {
namespace {

using namespace engine;

constexpr const char* SOURCE = "Resources/gallery.swf";
// The code fetches children by the names ending in _txt and _mc, so these must match. The bar's
// fill is 376 wide and starts at 2, which leaves an edge of 2 on both sides of the 380 when it is
// full.
constexpr const char* ART = R"(
symbol Panel grid 30 30 30 30
  plate 0 0 200 120 #3d2e27f0 to #271f1cf0 round 22 edge 3 #c5b59390

symbol Button frames 4
  plate 0 4 280 92 #00000060 round 20
  plate 0 0 280 92 #87756f to #5a4a43 round 20 edge 3 #c5b593
  plate 6 6 268 38 #ffffff14 round 16
  text label_txt 0 25 280 44 size 34 color #fbf3e2 align center

symbol Card
  plate 0 6 176 236 #00000050 round 14
  plate 0 0 176 236 #e6deca to #c5b593 round 14
  plate 8 8 160 170 #4a5a6a to #2c3640 round 8
  clip art_mc 8 8
  text name_txt 8 186 160 24 size 18 color #271f1c align center
  text power_txt 8 208 160 24 size 20 color #9e4928 align center

symbol Bar
  plate 0 0 380 18 #00000070 round 9
  clip fill_mc 2 2
    plate 0 0 376 14 #8fc37a to #4f9a5a round 7
)";

std::shared_ptr<Texture> Painted(int width, int height, const std::function<void(Painter&)>& paint) {
  auto texture = std::make_shared<Texture>(width, height);
  // The painter is a temporary that ends with this statement, before the texture is handed out.
  paint(*PaintInto(*texture));
  return texture;
}

// A figure like a chess piece: a cloak, a head and a shine.
std::shared_ptr<Texture> Figure(const Color& cloak, const Color& trim) {
  // Points are pixels of a 256 by 320 picture. Later shapes cover earlier ones, so the order runs
  // from the shadow through cloak, fold and head to the hood and eyes.
  return Painted(256, 320, [&](Painter& painter) {
    auto dark = [](const Color& c) { return Color{c.r * 0.45f, c.g * 0.45f, c.b * 0.5f, 1}; };
    DrawEllipse(painter, {}, {40, 268, 176, 44}, Color{0, 0, 0, 0.35f});
    const Vector2 body[] = {{128, 96}, {176, 150}, {204, 284}, {128, 300}, {52, 284}, {80, 150}};
    DrawPolygon(painter, {}, body, {cloak, dark(cloak)});
    const Vector2 fold[] = {{128, 110}, {146, 160}, {150, 296}, {106, 296}, {110, 160}};
    DrawPolygon(painter, {}, fold, {trim, dark(trim)});
    DrawEllipse(painter, {}, {82, 26, 92, 98}, {Color::FromHex(0xF2DCC4), Color::FromHex(0xC99F80)});
    const Vector2 hood[] = {{128, 8}, {184, 62}, {178, 100}, {160, 62}, {128, 46}, {96, 62}, {78, 100}, {72, 62}};
    DrawPolygon(painter, {}, hood, {trim, cloak});
    DrawEllipse(painter, {}, {104, 74, 12, 16}, Color::FromHex(0x2D2F2B));
    DrawEllipse(painter, {}, {140, 74, 12, 16}, Color::FromHex(0x2D2F2B));
  });
}

std::shared_ptr<Material> Surface(std::shared_ptr<Texture> texture) {
  auto material = std::make_shared<Material>("Unlit", std::move(texture));
  // The quads below are turned in several directions; a one-sided one would vanish when its back
  // is to the camera.
  material->showsBothSides = true;
  return material;
}

SceneObject& AddFlat(SceneObject& parent, const char* name, const std::shared_ptr<Mesh>& mesh,
                     const std::shared_ptr<Material>& material, Vector3 place, int order) {
  SceneObject& object = SceneObject::Create(name, &parent);
  object.transform.SetLocalPosition(place);
  auto& renderer = object.AddComponent<MeshRenderer>();
  renderer.SetSharedMesh(mesh);
  renderer.SetSharedMaterial(material);
  // Settles what covers what among flat things that lie close together: table 0, cells 1, pieces
  // 2, figures 3.
  renderer.sortingOrder = order;
  return object;
}

// `free`: the part of the screen that the panels leave, in pixels.
void BuildBoard(const Rectangle& free, float screenHeight) {
  SceneObject& rig = SceneObject::Create("Board camera");
  auto& camera = rig.AddComponent<Camera>();
  // Between the two stages that Build makes with 0 and 10, so the board covers the ground and the
  // panels cover the board.
  camera.depth = 5;
  camera.cullingMask = 1;
  camera.fieldOfView = 15.6f;
  rig.transform.SetPosition({-48.4f, 123.3f, 48.4f});
  rig.transform.LookAt({-1.3f, 0, 1.3f});
  rig.tag = "MainCamera";
  // The whole board takes these shares of the camera's height: 0.53 in width, 0.46 in height, its middle at 0.465.
  float height = std::min(free.width * 0.95f / 0.53f, free.height * 0.95f / 0.46f);
  // Puts the board's middle in the middle of the free part, counted down from the top. In the same
  // example this is 128 + 409 - 785.5, about -248: the camera's picture may reach past the screen.
  float top = free.y + free.height / 2 - height * 0.465f;
  // The viewport counts from the bottom in shares of the screen, hence the subtraction from 1. The
  // example gives a bottom of about 0.06 and a height of about 1.10.
  camera.viewport = {0, 1 - (top + height) / screenHeight, 1, height / screenHeight};

  SceneObject& board = SceneObject::Create("Board");
  // The camera stands off along the diagonal of x and z. Turned by 135 degrees, the board has its
  // own negative z towards the camera, so its near edge lies level on the screen.
  board.transform.SetEuler({0, 135, 0});

  auto table = Surface(Painted(512, 512, [](Painter& painter) {
    DrawRectangle(painter, {}, {8, 8, 496, 496}, {Color::FromHex(0x5A4636), Color::FromHex(0x3A2B21)}, 28);
    DrawFrame(painter, {}, {14, 14, 484, 484}, 3, Color::FromHex(0xC9A765, 0.8f), 24);
  }));
  // Painted once per colour; the cells share these materials, and the pieces share theirs in the
  // same way.
  auto cell = [](uint32_t top, uint32_t bottom) {
    return Surface(Painted(128, 128, [&](Painter& painter) {
      DrawRectangle(painter, {}, {4, 4, 120, 120}, {Color::FromHex(top), Color::FromHex(bottom)}, 10);
      DrawFrame(painter, {}, {5, 5, 118, 118}, 2, Color{1, 1, 1, 0.16f}, 9);
    }));
  };
  auto light = cell(0x6F8F7D, 0x5C7B6A), dark = cell(0x62826F, 0x50705E), hint = cell(0xC9B25A, 0x9C873D);
  auto disc = [](uint32_t top, uint32_t bottom, uint32_t edge) {
    return Surface(Painted(128, 128, [&](Painter& painter) {
      DrawEllipse(painter, {}, {3, 3, 122, 122}, Color::FromHex(edge));
      DrawEllipse(painter, {}, {8, 8, 112, 112}, {Color::FromHex(top), Color::FromHex(bottom)});
      // The inner disc has the colours the other way round, which makes the piece look hollowed.
      DrawEllipse(painter, {}, {22, 22, 84, 84}, {Color::FromHex(bottom), Color::FromHex(top)});
    }));
  };
  auto white = disc(0xFBF3E2, 0xD8CBB0, 0xB9A98A), black = disc(0x4A4C55, 0x23242B, 0x15161B);
  auto whiteSide = disc(0xB9A98A, 0xA08F70, 0xA08F70), blackSide = disc(0x15161B, 0x0C0C10, 0x0C0C10);

  auto flat = [](float size) { return Mesh::Quad(size, size); };
  // A quad stands upright when made; a quarter turn about x lays it down.
  auto lie = [](SceneObject& object) { object.transform.SetLocalEuler({90, 0, 0}); };
  // Six cells of 3.16 make 18.96, so a table of 20.6 shows a rim of 0.82 all round. It lies
  // slightly lower than the cells.
  lie(AddFlat(board, "Table", flat(20.6f), table, {0, -0.2f, 0}, 0));
  auto square = flat(3.16f), round = Mesh::Quad(2.9f, 2.9f);
  // One string for each row, the first being farthest from the camera: w and b are pieces, ? is a
  // highlighted cell, a dot is an empty one.
  const char* stones[] = {"......", "..w.b.", ".wwbb.", "..bww.", ".?.b?.", "......"};
  for (int row = 0; row < 6; ++row)
    for (int column = 0; column < 6; ++column) {
      // Centres the cells on the board's origin: column 0 gives -3 * 3.16 + 1.58 = -7.9 and column
      // 5 gives 7.9. The row is negated so that higher rows come nearer the camera.
      Vector3 place{(static_cast<float>(column) - 3) * 3.16f + 1.58f, 0,
                    -((static_cast<float>(row) - 3) * 3.16f + 1.58f)};
      char stone = stones[row][column];
      lie(AddFlat(board, "Cell", square, stone == '?' ? hint : (row + column) % 2 ? light : dark, place, 1));
      if (stone != 'w' && stone != 'b') continue;
      // A darker disc under the face, 0.35 lower, shows at the edge and gives the piece its
      // thickness.
      lie(AddFlat(board, "Piece side", round, stone == 'w' ? whiteSide : blackSide, place + Vector3{0, 0.25f, 0}, 2));
      lie(AddFlat(board, "Piece", round, stone == 'w' ? white : black, place + Vector3{0, 0.6f, 0}, 2));
    }

  struct {
    // Each pair names a cell that holds a piece in the strings above, so a change there may leave
    // a figure on an empty cell.
    int column, row;
    uint32_t cloak, trim;
  } figures[] = {{2, 1, 0x5B7FA6, 0xE2D456}, {4, 1, 0x8E4A5E, 0xD9A0A8}, {1, 2, 0x5E8F6A, 0xE6DECA},
                 {3, 2, 0x6A5590, 0xC09AFF}, {4, 3, 0xB9824A, 0xF5EAD4}, {3, 4, 0x4E5560, 0xDF8F66}};
  for (const auto& f : figures) {
    // The same cell formula as for the pieces, raised by 2.1 and moved 0.9 away from the camera.
    // Column 2, row 1 gives x -1.58 and z 4.74 + 0.9 = 5.64.
    Vector3 place{(static_cast<float>(f.column) - 3) * 3.16f + 1.58f, 2.1f,
                  -((static_cast<float>(f.row) - 3) * 3.16f + 1.58f) + 0.9f};
    auto material = Surface(Figure(Color::FromHex(f.cloak), Color::FromHex(f.trim)));
    // The camera looks down at about 62 degrees, so a figure tilted by 60 faces it almost
    // squarely.
    AddFlat(board, "Figure", Mesh::Quad(2.7f, 3.4f), material, place, 3).transform.SetLocalEuler({60, 0, 0});
  }
}

std::shared_ptr<TextField> AddText(DisplayObjectContainer& parent, const std::string& text, float x, float y,
                                   float width, float size, uint32_t color, const char* font = "FOT-Rodin Pro",
                                   int align = TextFormat::LEFT) {
  auto format = std::make_shared<TextFormat>();
  format->font = font;
  format->size = size;
  format->color = Color::FromHex(color);
  format->align = align;
  format->lineHeight = 1.4f;
  auto field = parent.AddChild(std::make_shared<TextField>(format));
  field->SetWidth(width);
  // With the width fixed, a long text breaks into lines instead of running on.
  field->SetMultiline(true);
  field->SetText(text);
  // Otherwise the text would catch the mouse in place of what lies beneath it.
  field->mouseEnabled = false;
  field->x = x, field->y = y;
  return field;
}

// Digits out of the glyph symbols, as number displays use them.
std::shared_ptr<Sprite> Number(const std::string& digits, float size, const Color& base, const Color& overlay) {
  auto row = std::make_shared<Sprite>();
  float x = 0;
  for (char digit : digits) {
    auto glyph = row->AddChild(Symbols::CreateMovieClip(SOURCE, "white84"));
    for (const char* layer : {"outline", "base", "overlay"}) {
      auto clip = glyph->GetMovieClip(layer);
      if (digit >= '0' && digit <= '9')
        clip->gotoAndStop(digit - '0' + 1);
      else
        clip->gotoAndStop(digit == '/' ? "slash" : "mult");
    }
    // The outline keeps its own colour; the other two layers are tinted.
    glyph->GetMovieClip("base")->colorTransform = base;
    glyph->GetMovieClip("overlay")->colorTransform = overlay;
    glyph->x = x;
    x += 48;
  }
  // Glyphs are set 48 apart at size 84 and the whole row is scaled afterwards: size 56 gives a
  // scale of 2/3 and a step of 32.
  row->scaleX = row->scaleY = size / 84;
  return row;
}

std::shared_ptr<MovieClip> AddButton(DisplayObjectContainer& parent, const char* label, float x, float y) {
  auto button = parent.AddChild(Symbols::CreateMovieClip(SOURCE, "Button"));
  // The symbol has four frames and would otherwise play through them.
  button->Stop();
  button->x = x, button->y = y;
  // Makes the button itself the target of the mouse, not the label inside it.
  button->mouseChildrenEnabled = false;
  button->GetTextField("label_txt")->SetText(label);
  // A plain pointer, because a shared one in the button's own listeners would keep the button
  // alive for good.
  MovieClip* clip = button.get();
  button->addEventListener(Event::MOUSE_DOWN, [clip] { clip->colorTransform = Color::FromBytes(213, 190, 120); });
  // Pressing tints at once, while letting go fades back over 0.3 seconds.
  button->addEventListener(Event::MOUSE_UP, [clip] { AddTween(*clip, {.colorTransform = Color{}}, 0.3f); });
  return button;
}

std::shared_ptr<MovieClip> AddPanel(DisplayObjectContainer& parent, float x, float y, float width, float height) {
  auto panel = parent.AddChild(Symbols::CreateScale9MovieClip(SOURCE, "Panel"));
  panel->SetWidth(width);
  panel->SetHeight(height);
  panel->x = x, panel->y = y;
  return panel;
}

void AddPlayer(DisplayObjectContainer& stage, float y, const char* name, const char* points, float share,
               const Color& dark, const Color& light) {
  AddPanel(stage, 24, y, 976, 104);
  AddText(stage, name, 52, y + 16, 460, 32, 0xFBF3E2, "FOT-ModeMinA Std");
  auto bar = stage.AddChild(Symbols::CreateMovieClip(SOURCE, "Bar"));
  bar->x = 52, bar->y = y + 66;
  auto fill = bar->GetMovieClip("fill_mc");
  // The share is the fill's horizontal scale, from 0 to 1: 0.62 leaves about 233 of its 376.
  AddTween(*fill, {.scaleX = share}, 0.8f, 0.2f, "easeOutExpo");
  auto number = stage.AddChild(Number(points, 56, dark, light));
  // Set from its right end at 960, so numbers of different length line up there. The width is read
  // after Number has scaled the row.
  number->x = 960 - number->width(), number->y = y + 20;
}

void Build() {
  if (!Symbols::IsRegistered(SOURCE)) Symbols::RegisterBundle("swf/gallery", SOURCE, ART);
  // Drawn for a sheet 1024 wide, like all vector screens.
  auto width = static_cast<float>(GameScreen().Width()), height = static_cast<float>(GameScreen().Height());
  // The screen's height in units of the sheet: 2048 by 3072 pixels give a scale of 2 and a bottom
  // of 1536.
  float scale = width / 1024, bottom = height / scale;

  auto back = AddStage(0);
  auto ground = back->AddChild(std::make_shared<Sprite>());
  // Four pixels of width are enough for a gradient that runs downwards, since it is stretched over
  // the screen. This stage is not scaled and works in pixels.
  ground->graphics.DrawTexture(
      Painted(4, 256,
              [](Painter& painter) {
                DrawRectangle(painter, {}, {0, 0, 4, 256}, {Color::FromHex(0x39434E), Color::FromHex(0x1B1E24)});
              }),
      {0, 0, 1, 1}, {0, 0, width, height});
  // The upper panel ends at 24 + 104 = 128 and the lower one begins 590 above the bottom; the
  // board gets what lies between, turned into pixels.
  BuildBoard({0, 128 * scale, width, (bottom - 590 - 128) * scale}, height);

  auto front = AddStage(10)->AddChild(std::make_shared<Sprite>());
  front->scaleX = front->scaleY = scale;
  AddPlayer(*front, 24, "蒼の騎士団", "8450", 0.62f, Color::FromBytes(174, 10, 10), Color::FromBytes(238, 140, 92));

  float y = bottom - 590;
  AddPlayer(*front, y, "あなた", "12300", 0.88f, Color::FromBytes(43, 141, 58), Color::FromBytes(223, 246, 167));

  struct {
    const char *name, *power;
    uint32_t cloak, trim;
  } cards[] = {{"白銀の巫女", "1250", 0x8FA6B5, 0xFBF3E2},
               {"紅蓮の竜騎士", "1840", 0xA0483C, 0xF5C432},
               {"森の賢者", "980", 0x4E7F5A, 0xE6DECA},
               {"夜の歌い手", "1420", 0x5A4A86, 0xC09AFF}};
  float x = 24;
  for (const auto& card : cards) {
    auto view = front->AddChild(Symbols::CreateMovieClip(SOURCE, "Card"));
    // Starts 56 too low and transparent; the tween below lifts it into place while it appears.
    view->x = x, view->y = y + 180;
    view->alpha = 0;
    auto art = view->GetMovieClip("art_mc");
    // Half the figure's 256 by 320, so its proportions stay, with 16 left on both sides of the
    // card's window 160 wide.
    art->graphics.DrawTexture(Figure(Color::FromHex(card.cloak), Color::FromHex(card.trim)), {0, 0, 1, 1},
                              {16, 8, 128, 160});
    view->GetTextField("name_txt")->SetText(card.name);
    view->GetTextField("power_txt")->SetText(card.power);
    // The delay grows with x, so the cards come one after another: at about 0.11, 0.21, 0.30 and
    // 0.39 seconds.
    AddTween(*view, {.y = y + 124, .alpha = 1}, 0.5f, 0.1f + x / 2000, "easeOutBack");
    // A card is 176 wide, which leaves a gap of 12. The fourth ends at 764, just before the
    // buttons at 772.
    x += 188;
  }
  AddButton(*front, "スキル", 772, 0)->addEventListener(Event::CLICK, OpenSkillDialog);
  AddButton(*front, "ターン終了", 772, 0);
  for (int i = 0; i < 2; ++i) {
    // Takes the two children added last, so nothing may be added to front between the buttons and
    // this loop. Their height of 0 is replaced here by y + 140 and y + 244.
    auto button = front->GetChildAt(front->numChildren() - 2 + i);
    // The button's 280 become about 227, which ends just inside the panels' right edge at 1000.
    button->scaleX = button->scaleY = 0.81f;
    button->y = y + 140 + 104 * static_cast<float>(i);
  }

  AddPanel(*front, 24, bottom - 214, 976, 150);
  AddText(*front, "勝利の剣", 52, bottom - 198, 300, 28, 0xFDD029, "FOT-ModeMinA Std");
  auto text = AddText(
      *front,
      "この駒で相手の駒を2枚以上ひっくり返すと発動。ひっくり返した枚数が多いほど、与えるダメージが上がる。最大1.8倍。",
      52, bottom - 156, 920, 26, 0xFBF3E2);
  // Positions count characters, not bytes: nine stand before the 2, where the colour begins.
  // Rewording the sentence means counting again.
  text->AddCharacterColor(9, 18, Color::FromHex(0xF0CE5F));
}

const Page BOARD{"board", "盤と駒", Build};

}  // namespace
}  // namespace gallery
