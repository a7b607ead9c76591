// Where things stand on the vector screens. Those were designed on a sheet of 1024 by 1536; here that sheet meets the
// device's screen. All positions are stage pixels from the upper left corner.
#pragma once

#include <memory>
#include <stdexcept>
#include <vector>

#include "engine/display/display_object.h"
#include "engine/run/routine.h"
#include "game/base/names.h"

namespace game {

// A view that knows how high it is on the design sheet.
struct IPSDVerticalInfo {
  virtual ~IPSDVerticalInfo() = default;
  virtual float PSDHeight() const = 0;
};

namespace LayoutUtils {

inline constexpr float PSD_W = 1024, PSD_H = 1536;
inline constexpr float PSD_NAV_BAR_H = 116, PSD_PROFILE_HEADER_H = 214, PSD_TAB_BAR_H = 179, PSD_FOOTER_CLOSE_H = 153,
                       PSD_WEBVIEW_FOOTER_H = 143, PSD_PVP_READY_FOOTER_H = 233, PSD_CONTENT_TOP_MARGIN = 20;
inline constexpr Rectangle PSD_RECT_EXCLUDE_TAB_NAV_BAR{0, 116, 1024, 1241};
inline constexpr float STAGE_PADDING = 2;

// Measured by Initialize, which alone writes them; 0 before.
extern float STAGE_W, STAGE_H;
extern float SCALE_X, SCALE_Y, MIN_SCALE, MAX_SCALE;
extern float SCALE_X_EXCLUDE_TAB_NAV_BAR, SCALE_Y_EXCLUDE_TAB_NAV_BAR;
inline float CONTENT_SCALE() {
  return SCALE_X_EXCLUDE_TAB_NAV_BAR;
}
extern float PROFILE_HEADER_H, NAV_BAR_H, PROFILE_HEADER_NAV_BAR_H, TAB_BAR_H, FOOTER_CLOSE_H, PVP_READY_FOOTER_H;
extern float CONTENT_TOP_MARGIN;
extern float SAFE_AREA_TOP_HEIGHT, SAFE_AREA_BOTTOM_HEIGHT;  // the bands that a notch or a home bar covers
extern float SIDE_CUT_WIDTH;                                 // of the band in the middle that wide screens use
extern float SCREEN_DPI;
extern Rectangle RECT_EXCLUDE_TAB_NAV_BAR, RECT_EXCLUDE_PROFILE_HEADER, RECT_EXCLUDE_PROFILE_HEADER_NAV_BAR;
// In pixels of the device, before the picture was made smaller.
extern float STAGE_ORIGINAL_W, STAGE_ORIGINAL_H, WEBVIEW_FOOTER_H;
extern float SAFE_AREA_TOP_ORIGINAL_HEIGHT, SAFE_AREA_BOTTOM_ORIGINAL_HEIGHT;

// Reported, never thrown.
class LayoutException : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

// Makes the picture at most 1024 pixels wide and measures everything, over some twenty frames.
Steps Initialize();
void InitScreenResolution();
void SetUp();
bool IsScreenHeightChanged();  // since SetUp, by more than a pixel

// What bands of these heights leave free; a column of two thirds of the height on screens wider than the sheet. The
// flags add the safe areas.
Rectangle CalculateContentRect(float top, float bottom, bool safeAreaTopRequired, bool safeAreaBottomRequired);

// Scaling, the same on both axes.
void FitToStageWidth(DisplayObject& target);
void FitToStageHeight(DisplayObject& target);
void FitWidthToValue(DisplayObject& target, float width);
void FitToStage(DisplayObject* target, bool toCenter = true);  // covers the stage
void ScaleToStageScale(DisplayObject& target, float offset = 1);
void Resize(const Rectangle& contentRect, DisplayObject& target);

// Anchoring, after any scaling.
void TopLeft(DisplayObject& target, float marginLeft, float marginTop, bool safeAreaTopRequired);
void TopRight(DisplayObject& target, float marginRight, float marginTop, bool safeAreaTopRequired);
void BottomLeft(DisplayObject& target, float marginLeft, float marginBottom, bool safeAreaBottomRequired);
void BottomRight(DisplayObject& target, float marginRight, float marginBottom, bool safeAreaBottomRequired);
void CenterTop(const Rectangle& contentRect, DisplayObject& target, float psdMarginTop = 30);
void SetCenterOfRect(DisplayObject& target, const Rectangle& rect);
inline void SetCenterOfRectExcludeTabNavBar(DisplayObject& target) {
  SetCenterOfRect(target, RECT_EXCLUDE_TAB_NAV_BAR);
}

// Scales a view of the sheet's width into the rectangle and centres it. The view stands at scale 1 before.
void ContainInRect(DisplayObject& target, float psdHeight, const Rectangle& maxRect);
template <std::derived_from<IPSDVerticalInfo> T>
void ContainInRect(T& target, const Rectangle& maxRect, float psdOffsetHeight = 0) {
  ContainInRect(target, target.PSDHeight() + psdOffsetHeight, maxRect);
}

// T is a display object of the sheet's width that tells its layout height as Height(): its ground may reach further.
template <std::derived_from<DisplayObject> T>
void CenterBottom(T& target, float scale, float bottomMargin, bool safeAreaBottomRequired) {
  target.scaleX = target.scaleY = scale;
  target.x = (STAGE_W - PSD_W * scale) / 2;
  target.y = STAGE_H - target.Height() - bottomMargin - (safeAreaBottomRequired ? SAFE_AREA_BOTTOM_HEIGHT : 0);
}

// Fills that band of the screen with its picture, on top of what the container holds if there is one. The view stays
// empty on a device whose screen is all free.
std::shared_ptr<DisplayObjectContainer> AddSafeAreaHeaderAt(DisplayObjectContainer* container);
std::shared_ptr<DisplayObjectContainer> AddSafeAreaFooterAt(DisplayObjectContainer* container);

struct VerticalLayoutInfo {
  std::shared_ptr<DisplayObject> Target;
  float MarginTop = 0, MarginBottom = 0;
};
// Stacks what is visible below the base; between two objects the larger of their margins.
void LayoutVertical(const VerticalLayoutInfo& baseInfo, const std::vector<VerticalLayoutInfo>& infos);

}  // namespace LayoutUtils
}  // namespace game
