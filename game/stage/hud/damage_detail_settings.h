// How the numbers move that tell of what a sub-total is made. Distances are on the design sheet, y down.
#pragma once

#include "engine/run/curve.h"
#include "game/base/names.h"

namespace game {

struct Setting_DMGDetail {
  static AnimationCurve Fast() { return {{{0, 0, 0, 3}, {1, 1, 0, 0}}}; }
  static AnimationCurve Late() { return {{{0, 0, 0, 0}, {0.7f, 0, 0, 0}, {1, 1, 5, 0}}}; }

  float alpha_begin = 1, alpha_end = 0;
  float x_begin = -220, x_end = -260;
  float y_begin = -30, y_end = -100;
  float scale_begin = 1, scale_end = 1;
  AnimationCurve easing_alpha = Late(), easing_x = Fast(), easing_y = Fast(), easing_scale = Fast();
  float duration = 1.5f, totalDMGDelay = 0.2f;
  float player_offset_y = -470, enemy_offset_y = 450;
};

// Each stage has one of each.
struct Setting_DMGDetail_Type1 : Setting_DMGDetail {
  static Setting_DMGDetail_Type1& Instance();
};
struct Setting_DMGDetail_Type2 : Setting_DMGDetail {
  Setting_DMGDetail_Type2() { x_begin = 120, x_end = 140; }
  static Setting_DMGDetail_Type2& Instance();
};
struct Setting_DMGDetail_Type3 : Setting_DMGDetail {
  Setting_DMGDetail_Type3() { x_begin = 120, x_end = 140; }
  static Setting_DMGDetail_Type3& Instance();
  float Calc_Delay = 0.1f, Enhance_Delay = 0.9f;
};

}  // namespace game
