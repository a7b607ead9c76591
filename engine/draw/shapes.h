// Ready-made shapes for painters. Each takes a matrix from its own units to pixels; edges are smooth at any scale.
#pragma once

#include <span>

#include "engine/draw/painter.h"

namespace engine {

// How a shape is tinted: one colour, or a run from the top colour to the bottom one.
struct Paint {
  Paint(const Color& color) : top(color), bottom(color) {}
  Paint(const Color& topColor, const Color& bottomColor) : top(topColor), bottom(bottomColor) {}
  Color top, bottom;
};

// The part `uv` of the texture (shares of its size, from the upper left corner) stretched over `target`.
void DrawPicture(Painter& painter, const Texture& texture, const Matrix& matrix, const Rectangle& target,
                 const Color& tint = {}, const Rectangle& uv = {0, 0, 1, 1}, Blend blend = Blend::NORMAL);

// Widths of the four borders, which keep their size when the picture is stretched; in pixels of the picture.
struct Borders {
  float left = 0, top = 0, right = 0, bottom = 0;
};
// `borderScale`: units that one pixel of the border takes. Borders wider than the target are narrowed to fit.
void DrawNineSlice(Painter& painter, const Texture& texture, const Borders& borders, const Matrix& matrix,
                   const Rectangle& target, const Color& tint = {}, float borderScale = 1, Blend blend = Blend::NORMAL);

void DrawRectangle(Painter& painter, const Matrix& matrix, const Rectangle& area, const Paint& paint,
                   float cornerRadius = 0, Blend blend = Blend::NORMAL);
// A frame of the given width inside the edge of the area.
void DrawFrame(Painter& painter, const Matrix& matrix, const Rectangle& area, float width, const Paint& paint,
               float cornerRadius = 0, Blend blend = Blend::NORMAL);
void DrawEllipse(Painter& painter, const Matrix& matrix, const Rectangle& area, const Paint& paint,
                 Blend blend = Blend::NORMAL);
void DrawLine(Painter& painter, const Matrix& matrix, Vector2 from, Vector2 to, float width, const Color& color,
              Blend blend = Blend::NORMAL);
// Any shape whose corners can all be seen from its middle: stars, hexagons, kites.
void DrawPolygon(Painter& painter, const Matrix& matrix, std::span<const Vector2> corners, const Paint& paint,
                 Blend blend = Blend::NORMAL);

}  // namespace engine
