// How the numbers move that tell of what a sub-total is made. Distances are on the design sheet, y down.
#pragma once

#include "engine/run/curve.h"
#include "game/base/names.h"

namespace game {

struct Setting_DMGDetail {
  static AnimationCurve Late() { return {{{0, 0, 0, 0}, {0.7f, 0, 0, 0}, {1, 1, 5, 0}}}; }
  static AnimationCurve PopsIn() { return {{{0, -1, 0, 9}, {0.12f, 0, 0, 0}, {0.7f, 0, 0, 0}, {1, 1, 5, 0}}}; }

  float alpha_begin = 1, alpha_end = 0;
  float x_begin = 290, x_end = 290;
  float y_begin = 0, y_end = 0;
  float scale_begin = 0.66f, scale_end = 0.4f;
  AnimationCurve easing_alpha = Late(), easing_x = Late(), easing_y = Late(), easing_scale = PopsIn();
  float duration = 1.5f, totalDMGDelay = 0.2f;
  float player_offset_y = -530, enemy_offset_y = 385;
};

// Each stage has one of each.
struct Setting_DMGDetail_Type1 : Setting_DMGDetail {
  static Setting_DMGDetail_Type1& Instance();
};
struct Setting_DMGDetail_Type2 : Setting_DMGDetail {
  static Setting_DMGDetail_Type2& Instance();
};
struct Setting_DMGDetail_Type3 : Setting_DMGDetail {
  static Setting_DMGDetail_Type3& Instance();
  float Calc_Delay = 0.1f, Enhance_Delay = 0.9f;
};

}  // namespace game
