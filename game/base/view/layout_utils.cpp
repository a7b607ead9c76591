/*
 * Measures the screen once, keeps the results in shared globals, and scales and places display
 * objects by them. Initialize drives the measuring: InitScreenResolution notes the device's own
 * size and may shrink the picture, then SetUp derives the stage, scales, bars and content
 * rectangles from the new size. The placing functions read these globals, so they give usable
 * results only after SetUp. Scaling comes before anchoring, because the anchors use the object's
 * current width and height.
 */
#include "game/base/view/layout_utils.h"

#include <algorithm>
#include <cmath>

#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "engine/display/symbols.h"
#include "engine/draw/window.h"
#include "game/base/crash_report.h"

namespace game::LayoutUtils {

float STAGE_W, STAGE_H;
float SCALE_X, SCALE_Y, MIN_SCALE, MAX_SCALE;
float SCALE_X_EXCLUDE_TAB_NAV_BAR, SCALE_Y_EXCLUDE_TAB_NAV_BAR;
float PROFILE_HEADER_H, NAV_BAR_H, PROFILE_HEADER_NAV_BAR_H, TAB_BAR_H, FOOTER_CLOSE_H, PVP_READY_FOOTER_H;
float CONTENT_TOP_MARGIN;
float SAFE_AREA_TOP_HEIGHT, SAFE_AREA_BOTTOM_HEIGHT;
float SIDE_CUT_WIDTH;
float SCREEN_DPI;
Rectangle RECT_EXCLUDE_TAB_NAV_BAR, RECT_EXCLUDE_PROFILE_HEADER, RECT_EXCLUDE_PROFILE_HEADER_NAV_BAR;
float STAGE_ORIGINAL_W, STAGE_ORIGINAL_H, WEBVIEW_FOOTER_H;
float SAFE_AREA_TOP_ORIGINAL_HEIGHT, SAFE_AREA_BOTTOM_ORIGINAL_HEIGHT;

namespace {

void SetScale(DisplayObject& target, float scale) {
  target.scaleX = target.scaleY = scale;
}

void Center(DisplayObject& target, const Rectangle& rect, float width, float height) {
  target.x = rect.x + (rect.width - width) / 2;
  target.y = rect.y + (rect.height - height) / 2;
}

// The safe area's y counts from the lower edge, unlike stage positions. On a screen 2000 high, a
// safe area with y 60 and height 1840 leaves 60 at the bottom and 100 at the top.
void MeasureSafeArea(float& top, float& bottom) {
  Rectangle safe = GameScreen().SafeArea();
  top = static_cast<float>(GameScreen().Height()) - (safe.height + safe.y);
  bottom = safe.y;
}

void SetUpSafeArea() {
  MeasureSafeArea(SAFE_AREA_TOP_HEIGHT, SAFE_AREA_BOTTOM_HEIGHT);
  float screenHeight = static_cast<float>(GameScreen().Height());
  // A top band that is negative or takes more than half the screen is not believed. It is reported
  // and set to 0, also in the original measure, so that the layout can go on.
  if (SAFE_AREA_TOP_HEIGHT >= 0 && SAFE_AREA_TOP_HEIGHT <= screenHeight / 2) return;
  Rectangle safe = GameScreen().SafeArea();
  CrashReportHelper::LogException(LayoutException(Format(
      "Invalid SAFE_AREA_TOP_HEIGHT = {0}. screenHeight: {1}, safe area: height {2}, lower edge {3}",
      {NumberText(SAFE_AREA_TOP_HEIGHT), NumberText(screenHeight), NumberText(safe.height), NumberText(safe.y)})));
  SAFE_AREA_TOP_HEIGHT = SAFE_AREA_TOP_ORIGINAL_HEIGHT = 0;
}

std::shared_ptr<DisplayObjectContainer> AddFiller(DisplayObjectContainer* container, const char* symbol, float height,
                                                  bool isAtBottom) {
  // The view is made even when the band has no height, so callers get an object either way.
  // Without a container it is returned unattached, for the caller to place.
  auto view = std::make_shared<DisplayObjectContainer>();
  if (height > 0) {
    auto clip = Symbols::CreateMovieClip("Resources/assets.swf", symbol);
    if (!clip) throw std::logic_error("The embedded artwork is not loaded.");
    clip->SetHeight(height);
    clip->SetWidth(static_cast<float>(GameScreen().Width()));
    if (isAtBottom) view->y = static_cast<float>(GameScreen().Height()) - clip->height();
    view->AddChild(clip);
  }
  return container ? container->AddChild(view) : view;
}

}  // namespace

Steps Initialize() {
  for (int i = 0; i < 8; ++i) co_yield NEXT_FRAME;
  InitScreenResolution();
  // These frames lie between the change of resolution and SetUp, which reads the screen's size
  // afresh and has to find the new one.
  for (int i = 0; i < 10; ++i) co_yield NEXT_FRAME;
  SetUp();
}

void InitScreenResolution() {
  Screen& screen = GameScreen();
  // The original sizes have to be taken before SetResolution changes what the screen reports.
  STAGE_ORIGINAL_W = static_cast<float>(screen.Width());
  STAGE_ORIGINAL_H = static_cast<float>(screen.Height());
  MeasureSafeArea(SAFE_AREA_TOP_ORIGINAL_HEIGHT, SAFE_AREA_BOTTOM_ORIGINAL_HEIGHT);
  WEBVIEW_FOOTER_H = (STAGE_ORIGINAL_W - 2) * (1 / PSD_W) * PSD_WEBVIEW_FOOTER_H;
  // Only screens wider than the sheet are reduced, keeping their proportions: 2048 by 4096 has
  // scale 0.5 and becomes 1024 by 2048.
  if (float scale = PSD_W / STAGE_ORIGINAL_W; scale < 1) {
    screen.SetResolution(static_cast<int>(PSD_W), static_cast<int>(scale * STAGE_ORIGINAL_H));
  }
}

void SetUp() {
  // The order matters: CalculateContentRect below reads the safe areas, the stage size and both
  // scales, so these have to be set first.
  SetUpSafeArea();
  // The stage is two pixels larger than the screen each way. A screen of 1022 by 2046 gives a
  // stage of 1024 by 2048, hence SCALE_X 1 and SCALE_Y 1.33.
  STAGE_W = STAGE_PADDING + static_cast<float>(GameScreen().Width());
  STAGE_H = STAGE_PADDING + static_cast<float>(GameScreen().Height());
  SCALE_X = STAGE_W / PSD_W;
  SCALE_Y = STAGE_H / PSD_H;
  MIN_SCALE = std::min(SCALE_X, SCALE_Y);
  MAX_SCALE = std::max(SCALE_X, SCALE_Y);

  PROFILE_HEADER_H = SCALE_X * PSD_PROFILE_HEADER_H;
  PVP_READY_FOOTER_H = SCALE_X * PSD_PVP_READY_FOOTER_H;
  CONTENT_TOP_MARGIN = MIN_SCALE * PSD_CONTENT_TOP_MARGIN;
  NAV_BAR_H = SCALE_X * PSD_NAV_BAR_H;
  PROFILE_HEADER_NAV_BAR_H = PROFILE_HEADER_H + NAV_BAR_H;
  TAB_BAR_H = SCALE_X * PSD_TAB_BAR_H;
  FOOTER_CLOSE_H = SCALE_X * PSD_FOOTER_CLOSE_H;

  // On that stage, without safe areas, this is {0, 116, 1024, 1753}: 2048 less 116 for the
  // navigation bar and 179 for the tab bar.
  RECT_EXCLUDE_TAB_NAV_BAR = CalculateContentRect(NAV_BAR_H, TAB_BAR_H, true, true);
  RECT_EXCLUDE_PROFILE_HEADER = CalculateContentRect(PROFILE_HEADER_H, TAB_BAR_H, true, true);
  RECT_EXCLUDE_PROFILE_HEADER_NAV_BAR = CalculateContentRect(PROFILE_HEADER_NAV_BAR_H, TAB_BAR_H, true, true);
  SCALE_X_EXCLUDE_TAB_NAV_BAR = RECT_EXCLUDE_TAB_NAV_BAR.width / PSD_RECT_EXCLUDE_TAB_NAV_BAR.width;
  SCALE_Y_EXCLUDE_TAB_NAV_BAR = RECT_EXCLUDE_TAB_NAV_BAR.height / PSD_RECT_EXCLUDE_TAB_NAV_BAR.height;

  SIDE_CUT_WIDTH = std::min(STAGE_H * 0.6f, STAGE_W);
  // A screen that reports no density counts as 300, so the value is not 0 after SetUp.
  SCREEN_DPI = GameScreen().Dpi() == 0 ? 300 : GameScreen().Dpi();
}

bool IsScreenHeightChanged() {
  // The padding is taken off again to compare screen with screen. Before SetUp, STAGE_H is 0 and
  // the answer is true.
  return std::abs(STAGE_H - STAGE_PADDING - static_cast<float>(GameScreen().Height())) > 1;
}

Rectangle CalculateContentRect(float top, float bottom, bool safeAreaTopRequired, bool safeAreaBottomRequired) {
  if (safeAreaTopRequired) top += SAFE_AREA_TOP_HEIGHT;
  if (safeAreaBottomRequired) bottom += SAFE_AREA_BOTTOM_HEIGHT;
  // SCALE_X is the larger one just when the stage is wider than 2:3. A stage of 1536 by 1536 then
  // gets a column 1024 wide, beginning at x 256.
  float width = SCALE_X > SCALE_Y ? STAGE_H * 0.6666667f : STAGE_W;
  return {(STAGE_W - width) / 2, top, width, STAGE_H - top - bottom};
}

void FitToStageWidth(DisplayObject& target) {
  FitWidthToValue(target, STAGE_W);
}

void FitToStageHeight(DisplayObject& target) {
  SetScale(target, 1);
  SetScale(target, STAGE_H / target.height());
}

void FitWidthToValue(DisplayObject& target, float width) {
  // Back to scale 1 first, so that width() gives the unscaled width and an earlier scaling does
  // not enter the quotient.
  SetScale(target, 1);
  SetScale(target, width / target.width());
}

void FitToStage(DisplayObject* target, bool toCenter) {
  if (!target) return;
  FitToStageWidth(*target);
  // Width is tried first, and height takes over if a gap would remain. On a stage of 1000 by 2000,
  // an object of 500 by 500 goes from scale 2 to 4 and, when centred, overhangs by 500 on each
  // side.
  if (target->height() < STAGE_H) FitToStageHeight(*target);
  if (toCenter) Center(*target, {0, 0, STAGE_W, STAGE_H}, target->width(), target->height());
}

void ScaleToStageScale(DisplayObject& target, float offset) {
  SetScale(target, MIN_SCALE * offset);
}

void Resize(const Rectangle& contentRect, DisplayObject& target) {
  SetScale(target, contentRect.width / PSD_W);
}

void TopLeft(DisplayObject& target, float marginLeft, float marginTop, bool safeAreaTopRequired) {
  target.x = marginLeft;
  target.y = marginTop + (safeAreaTopRequired ? SAFE_AREA_TOP_HEIGHT : 0);
}

void TopRight(DisplayObject& target, float marginRight, float marginTop, bool safeAreaTopRequired) {
  TopLeft(target, STAGE_W - target.width() - marginRight, marginTop, safeAreaTopRequired);
}

void BottomLeft(DisplayObject& target, float marginLeft, float marginBottom, bool safeAreaBottomRequired) {
  target.x = marginLeft;
  target.y = STAGE_H - target.height() - marginBottom - (safeAreaBottomRequired ? SAFE_AREA_BOTTOM_HEIGHT : 0);
}

void BottomRight(DisplayObject& target, float marginRight, float marginBottom, bool safeAreaBottomRequired) {
  BottomLeft(target, STAGE_W - target.width() - marginRight, marginBottom, safeAreaBottomRequired);
}

void CenterTop(const Rectangle& contentRect, DisplayObject& target, float psdMarginTop) {
  Resize(contentRect, target);
  target.x = contentRect.x + (contentRect.width - target.width()) / 2;
  // The margin is in sheet units and grows with the rectangle: 30 becomes 60 pixels in one 2048
  // wide.
  target.y = contentRect.y + contentRect.width / PSD_W * psdMarginTop;
}

void SetCenterOfRect(DisplayObject& target, const Rectangle& rect) {
  // Both scales refer to the design rectangle of 1024 by 1241, so the target should be laid out
  // for that size. If it is too high at full width, the height decides: a rectangle 1000 high
  // gives about 0.81.
  SetScale(target, rect.width / PSD_RECT_EXCLUDE_TAB_NAV_BAR.width);
  if (rect.height < target.height()) SetScale(target, rect.height / PSD_RECT_EXCLUDE_TAB_NAV_BAR.height);
  Center(target, rect, target.width(), target.height());
}

void ContainInRect(DisplayObject& target, float psdHeight, const Rectangle& maxRect) {
  // Read before the scale is set, since it is multiplied by the final scale below.
  float width = target.width();
  float scale = maxRect.width / PSD_W;
  float height = scale * psdHeight;
  if (height > maxRect.height) {
    // With psdHeight 1200 in a rectangle of 1024 by 600, scale 1 gives a height of 1200, so the
    // scale is halved and the height becomes 600.
    scale *= maxRect.height / height;
    height = psdHeight * scale;
  }
  SetScale(target, scale);
  Center(target, maxRect, scale * width, height);
}

std::shared_ptr<DisplayObjectContainer> AddSafeAreaHeaderAt(DisplayObjectContainer* container) {
  return AddFiller(container, "SafeAreaHeader", SAFE_AREA_TOP_HEIGHT, false);
}

std::shared_ptr<DisplayObjectContainer> AddSafeAreaFooterAt(DisplayObjectContainer* container) {
  return AddFiller(container, "SafeAreaFooter", SAFE_AREA_BOTTOM_HEIGHT, true);
}

// Each visible object is placed by the last visible one before it. Missing and hidden ones are
// passed over and leave no gap. The base must have a target; if it is hidden, the first visible
// object takes its y.
void LayoutVertical(const VerticalLayoutInfo& baseInfo, const std::vector<VerticalLayoutInfo>& infos) {
  const VerticalLayoutInfo* above = &baseInfo;
  for (const VerticalLayoutInfo& info : infos) {
    if (!info.Target || !info.Target->visible) continue;
    const DisplayObject& previous = *above->Target;
    info.Target->y = previous.y;
    // A base at y 100 and 50 high, with margins of 10 below it and 30 above the next object, puts
    // that object at 180.
    if (previous.visible) info.Target->y += previous.height() + std::max(above->MarginBottom, info.MarginTop);
    above = &info;
  }
}

}  // namespace game::LayoutUtils
