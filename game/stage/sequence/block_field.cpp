/*
 * Fills a grid with blocks of random kind and height, then turns those in view into one list of
 * triangles each frame. Build must find at least one kind before Draw shows anything; Draw walks
 * the grid from far to near, AddBlock picks the faces that can be seen, and AddFace appends them
 * to the shared corner and triangle lists. Rows are addressed by their place after wrapping, and
 * Seen translates that into the stored row.
 */
#include "game/stage/sequence/block_field.h"

#include <algorithm>
#include <numeric>

#include "game/base/numbers/chance.h"
#include "game/base/text/json_node_utils.h"

namespace game {
namespace {

// The cells 13 to 18 by 19 to 24. PlaceOf puts their middle at x = 0 and z = 0, so these numbers
// and its offsets 16 and 22 have to change together.
constexpr int BOARD_COLUMN = 13, BOARD_ROW = 19, BOARD_SIZE = 6;
constexpr std::uint8_t LAST_KIND_LOOK = 2, BOARD_LOOK = 3;
constexpr float BASE_Y = 3, BOARD_Y = 3.2f, HALF = BlockField::CUBE / 2;

struct BlockKind {
  float weight, lockedHeight, minHeight, maxHeight;
  // Build subtracts this from BASE_Y, and y grows downwards, so a positive value raises the block.
  // A locked height of 0 counts as none, and the height is then drawn between the two bounds.
  float Sink() const { return lockedHeight != 0 ? lockedHeight : Lerp(minHeight, maxHeight, MathUtils::RandomShare()); }
};

std::vector<BlockKind> ReadKinds(const JsonNode& settings) {
  const auto number = [](const JsonNode& json) { return JsonNodeUtils::ToValue(json, 0.0f); };
  std::vector<BlockKind> kinds;
  for (const JsonNode& kind : settings["blocks"].Items()) {
    // A missing or zero maxHeight falls back to the common blockHeight.
    const float most = number(kind["maxHeight"]);
    kinds.push_back({number(kind["weight"]), number(kind["lockedHeight"]), number(kind["minHeight"]),
                     most != 0 ? most : number(settings["blockHeight"])});
  }
  return kinds;
}

// Picks by weight: with weights 1 and 3 and a share of 0.5, rest starts at 2, falls to 1 and then
// to -2, so index 1 is taken. The final return catches a rest that rounding leaves just above 0.
std::size_t DrawKind(const std::vector<BlockKind>& kinds) {
  float rest = 0;
  for (const BlockKind& kind : kinds) rest += kind.weight;
  rest *= MathUtils::RandomShare();
  for (std::size_t i = 0; i < kinds.size(); ++i) {
    if ((rest -= kinds[i].weight) <= 0) return i;
  }
  return 0;
}

bool IsBelowBoard(int column, int row) {
  return column >= BOARD_COLUMN && column < BOARD_COLUMN + BOARD_SIZE && row >= BOARD_ROW &&
         row < BOARD_ROW + BOARD_SIZE;
}

// From both ends towards the eye: without a depth buffer, that is the order in which blocks cover each other.
template <class PlaceOf>
std::vector<int> FarthestFirst(int first, int count, float eye, PlaceOf placeOf) {
  std::vector<int> order(count);
  std::iota(order.begin(), order.end(), first);
  std::ranges::sort(order, std::greater{}, [&](int index) { return std::abs(placeOf(index) - eye); });
  return order;
}

// A little inside the tile, so that its neighbours do not bleed in.
Rectangle Tile(int look, bool isTop) {
  // For look 1 the side tile runs from x 0.252 to 0.498 and from y 0.496 down to 0.004; y is the
  // upper edge, as AddFace expects.
  constexpr float MARGIN = 0.002f;
  return {static_cast<float>(look) / 4 + MARGIN, (isTop ? 1 : 0.5f) - 2 * MARGIN, 0.25f - 2 * MARGIN,
          0.5f - 4 * MARGIN};
}

}  // namespace

Vector3 BlockField::PlaceOf(int column, int row, float y) {
  return {CUBE * static_cast<float>(column - 16) + HALF, y, CUBE * static_cast<float>(row - 22) + HALF};
}

void BlockField::Build(const JsonNode& settings) {
  const std::vector<BlockKind> kinds = ReadKinds(settings);
  // Without kinds, DrawKind's 0 would index an entry that does not exist.
  isBuilt_ = !kinds.empty();
  if (!isBuilt_) return;
  for (int column = 0; column < COLUMNS; ++column) {
    for (int row = 0; row < ROWS; ++row) {
      const std::size_t kind = DrawKind(kinds);
      // Kinds beyond the third share the third look, because the fourth column of the texture
      // belongs to the board.
      blocks_[column][row] = IsBelowBoard(column, row)
                                 ? Block{BOARD_LOOK, BOARD_Y}
                                 : Block{static_cast<std::uint8_t>(std::min<std::size_t>(kind, LAST_KIND_LOOK)),
                                         BASE_Y - kinds[kind].Sink()};
    }
  }
}

// With 3 wrapped rows the valid rows are -3 to 36, and -1 reads the stored row 39. The modulo
// needs wrappedRows_ to be no more than ROWS, or the index would turn negative.
const BlockField::Block* BlockField::Seen(int column, int row) const {
  if (column < 0 || column >= COLUMNS || row < -wrappedRows_ || row >= ROWS - wrappedRows_) return nullptr;
  return &blocks_[column][(row + ROWS) % ROWS];
}

void BlockField::Draw(const View& view) {
  if (!isBuilt_ || !SharedMaterial() || !view.wantsMeshes) return;
  const Affine& place = GetTransform().LocalToWorld();
  // In the field's own space, so that it can be compared with PlaceOf directly.
  const Vector3 eye = GetTransform().ToLocal(view.camera.GetTransform().Position());
  const std::vector<Plane> frustum = view.camera.FrustumPlanes();
  const std::vector<int> columns = FarthestFirst(0, COLUMNS, eye.x, [](int column) { return PlaceOf(column, 0, 0).x; });

  corners_.clear();
  triangles_.clear();
  // Starts at -wrappedRows_ and covers ROWS rows, exactly the range Seen accepts, so its result
  // needs no null check below.
  for (int row : FarthestFirst(-wrappedRows_, ROWS, eye.z, [](int index) { return PlaceOf(0, index, 0).z; })) {
    for (int column : columns) {
      const Vector3 middle = place.Point(PlaceOf(column, row, Seen(column, row)->y));
      // A cube's corners lie about 2.74 from its middle, so a slack of CUBE keeps cubes that still
      // reach into the view.
      const auto isOutside = [&](const Plane& plane) { return Dot(plane.normal, middle) + plane.distance < -CUBE; };
      if (std::ranges::none_of(frustum, isOutside)) AddBlock(column, row, eye);
    }
  }
  view.DrawTriangles(place, corners_, triangles_, SharedMaterial()->MainTexture().get(), Tint(), Blend::NORMAL);
}

// Its top, and of the two sides that face the eye what rises above the neighbour.
void BlockField::AddBlock(int column, int row, const Vector3& eye) {
  const Block& block = *Seen(column, row);
  const Vector3 top = PlaceOf(column, row, block.y - HALF);
  const auto addSide = [&](int toColumn, int toRow, float light) {
    const Block* neighbour = Seen(column + toColumn, row + toRow);
    // Positive where the neighbour lies lower. At the edge of the field the side goes down four
    // cubes instead.
    const float height = neighbour ? neighbour->y - block.y : 4 * CUBE;
    if (height <= 0) return;
    const Vector3 outwards{static_cast<float>(toColumn) * HALF, 0, static_cast<float>(toRow) * HALF};
    const Vector3 along{outwards.z, 0, outwards.x};
    Rectangle uv = Tile(block.look, false);
    // A step of 1.58 shows the upper half of the tile; one higher than a cube stretches the whole
    // tile.
    uv.height *= std::min(1.0f, height / CUBE);
    AddFace(top + outwards - along, along * 2, {0, height, 0}, uv, light, light * 0.6f);
  };
  // When the eye is level with the block's own width, neither side on this axis faces it.
  if (std::abs(eye.x - top.x) > HALF) addSide(eye.x > top.x ? 1 : -1, 0, 0.75f);
  if (std::abs(eye.z - top.z) > HALF) addSide(0, eye.z > top.z ? 1 : -1, 0.9f);
  const float light = std::clamp(0.76f + (BASE_Y - block.y) * 0.14f, 0.6f, 1.0f);  // hollows lie in the shade
  AddFace(top - Vector3{HALF, 0, HALF}, {CUBE, 0, 0}, {0, 0, CUBE}, Tile(block.look, true), light, light);
}

// `uv` begins at its upper left corner; `top` and `bottom` are how bright these edges are.
void BlockField::AddFace(const Vector3& corner, const Vector3& across, const Vector3& down, const Rectangle& uv,
                         float top, float bottom) {
  // At most 1280 blocks with three faces of four corners make 15360 corners, which fits 16 bits. A
  // larger field or more faces could outgrow the index type.
  const auto first = static_cast<uint16_t>(corners_.size());
  const Color upper{top, top, top, 1}, lower{bottom, bottom, bottom, 1};
  corners_.push_back({corner, {uv.x, uv.y}, upper});
  corners_.push_back({corner + across, {uv.x + uv.width, uv.y}, upper});
  corners_.push_back({corner + across + down, {uv.x + uv.width, uv.y - uv.height}, lower});
  corners_.push_back({corner + down, {uv.x, uv.y - uv.height}, lower});
  for (int offset : {0, 1, 2, 0, 2, 3}) triangles_.push_back(static_cast<uint16_t>(first + offset));
}

}  // namespace game
