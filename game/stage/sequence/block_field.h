// The field of 32 x 40 blocks around the board, each at a height of its own. One renderer draws all that are seen.
#pragma once

#include <array>
#include <cstdint>

#include "engine/draw/camera.h"
#include "game/battle/fwd.h"

namespace game {

// In its object's space a block's y grows downwards, and its row towards the resting camera. The texture has four
// columns, for the first three kinds and for the blocks below the board: their tops above, their sides below.
class BlockField : public Renderer {
 public:
  static constexpr int COLUMNS = 32, ROWS = 40;
  static constexpr float CUBE = 3.16f;

  struct Block {
    std::uint8_t look = 0;  // its column of the texture
    float y = 0;
  };

  void Build(const JsonNode& settings);  // by "blocks" and "blockHeight", differently each time; none without kinds
  const Block& At(int column, int row) const { return blocks_[column][row]; }
  static Vector3 PlaceOf(int column, int row, float y);

  // So many of the nearest rows stand behind the farthest instead: a field that scrolls has no end.
  void SetWrappedRows(int rows) { wrappedRows_ = rows; }

  void Draw(const View& view) override;

 private:
  const Block* Seen(int column, int row) const;  // by its place after wrapping; null outside
  void AddBlock(int column, int row, const Vector3& eye);
  void AddFace(const Vector3& corner, const Vector3& across, const Vector3& down, const Rectangle& uv, float top,
               float bottom);

  std::array<std::array<Block, ROWS>, COLUMNS> blocks_;
  bool isBuilt_ = false;
  int wrappedRows_ = 0;
  std::vector<View::Corner> corners_;
  std::vector<uint16_t> triangles_;
};

}  // namespace game
