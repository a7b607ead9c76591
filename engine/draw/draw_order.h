// There is no depth buffer: what must cover something else needs a higher sorting order. Equal orders are drawn from
// far to near. Descriptions name these in lower case, also with a difference: "order disc+1".
#pragma once

namespace engine::DrawOrder {

inline constexpr int SCENERY = -800;
inline constexpr int GROUND = -700;
inline constexpr int CELL = -600;
inline constexpr int MARK = -500;       // painted onto a cell
inline constexpr int FLOOR = -400;      // effects that lie on a cell, below its disc
inline constexpr int HIGHLIGHT = -300;  // where one may place
inline constexpr int DISC = -200;
inline constexpr int PICTURE = -150;  // on a disc
inline constexpr int OVERLAY = -100;  // effects that lie on a disc, behind whoever stands on it
inline constexpr int FIGURE = 0;
inline constexpr int EFFECT = 100;
inline constexpr int ICON = 200;

}  // namespace engine::DrawOrder
