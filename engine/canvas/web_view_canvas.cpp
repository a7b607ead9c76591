/*
 * Builds a canvas for each visible web panel that has lines, and throws it away once the panel
 * hides, is gone, or has other lines or margins. Update first removes what is out of date and then
 * draws the panels without an entry, so a changed page is replaced within one call; nothing is
 * patched in place. Clicks go back to the panel through a Handle, since it may be gone by then.
 */
#include "engine/canvas/web_view_canvas.h"

#include <algorithm>
#include <string>

#include "engine/canvas/controls.h"
#include "engine/canvas/layout.h"
#include "engine/canvas/scroll_rect.h"
#include "engine/device/web_view.h"

namespace engine {
namespace {

constexpr float DEPTH = 900;
constexpr float SIDE = 56;  // from the page's edge to its words
constexpr const char* TITLE_FONT = "ModeMin";
constexpr std::uint32_t PAPER = 0xFBF3E2, INK = 0x3D2E27, GOLD = 0xE6CF94, DARK_GOLD = 0xC9A85A;

struct Look {
  float size, above, below;  // the room around the words
  std::uint32_t color;
  const char* font = TITLE_FONT;
};

// Kinds without a case get no room above or below; the column's spacing alone keeps them apart.
Look LookOf(PageLine::Kind kind) {
  switch (kind) {
    case PageLine::Kind::TITLE:
      return {48, 24, 28, PAPER};
    case PageLine::Kind::HEADING:
      return {40, 36, 14, INK};
    case PageLine::Kind::LINK:
      return {36, 22, 22, PAPER};
    default:
      return {32, 0, 0, INK, ""};
  }
}

CanvasImage& AddPlate(CanvasRect& area, std::uint32_t top, std::uint32_t bottom) {
  auto& plate = area.Object().AddComponent<CanvasImage>();
  plate.top = Color::FromHex(top);
  plate.bottom = Color::FromHex(bottom);
  return plate;
}

// Sits on the row's lower edge and grows upward. The anchors span the row and sizeDelta takes off
// both sides: a side of 56 in a row 1000 wide gives a rule of 888.
void AddRule(CanvasRect& row, float side, float height, std::uint32_t color) {
  CanvasRect& rule = AddRect(row.Object(), "Rule");
  rule.anchorMin = {0, 0};
  rule.anchorMax = {1, 0};
  rule.pivot = {0.5f, 0};
  rule.sizeDelta = {-2 * side, height};
  AddPlate(rule, color, color).takesPointer = false;
}

// As wide as the page and as high as its words. A title is a band like that above the game's own screens. A link that
// leads to another page, as `follow` tells, is dim until that is there.
void AddLine(SceneObject& list, float width, const PageLine& line, std::function<bool()> follow) {
  constexpr float WITHIN_BUTTON = 24;
  const Look look = LookOf(line.kind);
  const bool isLink = line.kind == PageLine::Kind::LINK;
  // A link's words keep clear of the button's edge too: 56 + 24 = 80 on either side, while the
  // button starts at 56.
  const float side = SIDE + (isLink ? WITHIN_BUTTON : 0);
  CanvasRect& row = AddRect(list, "Line");
  if (line.kind == PageLine::Kind::TITLE) AddPlate(row, 0x54443A, 0x2E2420);
  CanvasRect* face = isLink ? &AddRect(row.Object(), "Button") : nullptr;
  CanvasRect& area = AddRect(row.Object(), "Words");
  area.Fill(side, look.below, side, look.above);
  auto& text = area.Object().AddComponent<CanvasText>();
  text.text = line.kind == PageLine::Kind::ITEM ? "・" + line.words : line.words;
  text.isRich = false;
  text.font = look.font;
  text.fontSize = look.size;
  text.lineFactor = 1.5f;
  text.color = Color::FromHex(look.color);
  text.takesPointer = false;
  // The height depends on how the words wrap, so it is measured after font, size and line factor
  // are set. A heading whose words take 60 gets 60 + 36 + 14 = 110.
  row.SetSize({width, text.PreferredSize(width - 2 * side).y + look.above + look.below});
  if (line.kind == PageLine::Kind::TITLE) AddRule(row, 0, 5, GOLD);
  if (line.kind == PageLine::Kind::HEADING) AddRule(row, SIDE, 3, DARK_GOLD);
  if (!isLink) return;
  face->Fill(SIDE, 0, SIDE, 0);
  CanvasImage& plate = AddPlate(*face, 0x857260, 0x5A493F);
  plate.cornerRadius = 18;
  plate.edgeWidth = 3;
  plate.edge = Color::FromHex(0xE6DECA);
  text.align = TextAlign::CENTER;
  text.verticalAlign = CanvasText::Vertical::MIDDLE;
  auto& button = face->Object().AddComponent<Button>();
  button.face = &plate;
  // The group sits on the row because the words lie beside the button, not in it, and have to dim
  // as well. look is tested only after follow has run, in case the row is gone by then.
  button.onClick = [follow = std::move(follow), look = Handle<CanvasGroup>(&row.Object().AddComponent<CanvasGroup>())] {
    if (follow() && look) look->alpha = 0.4f;
  };
}

}  // namespace

// What one canvas was built from. Holding lines keeps the old vector alive, so a newer one cannot
// take its address and pass for it when the pointers are compared.
struct WebViewCanvas::Drawn {
  Handle<WebViewPanel> panel;
  std::shared_ptr<const std::vector<PageLine>> lines;
  WebViewPanel::Margins margins;
  Handle<Canvas> canvas;

  bool IsUpToDate() const {
    return canvas && panel && panel->IsVisible() && panel->Lines() == lines && panel->GetMargins() == margins;
  }
  // The camera is an object of its own that is reached through the canvas, so it goes first.
  void Remove() const {
    if (!canvas) return;
    if (canvas->camera) canvas->camera->Object().Destroy();
    canvas->Object().Destroy();
  }
};

WebViewCanvas::WebViewCanvas(FrameLoop& loop) : frames_(loop.On(FrameLoop::Stage::ANIMATE, [this] { Update(); })) {}

WebViewCanvas::~WebViewCanvas() {
  for (const Drawn& drawn : drawn_) drawn.Remove();
}

void WebViewCanvas::Update() {
  std::erase_if(drawn_, [](const Drawn& drawn) {
    if (drawn.IsUpToDate()) return false;
    drawn.Remove();
    return true;
  });
  for (WebViewPanel* panel : WebViewPanel::All()) {
    const Handle<WebViewPanel> shown = panel;
    if (!panel->Lines()) continue;  // its paper would cover whatever says that it is loading
    if (!panel->IsVisible() || std::ranges::find(drawn_, shown, &Drawn::panel) != drawn_.end()) continue;
    Canvas& canvas = AddCanvas(DEPTH, "Web page");
    drawn_.push_back({shown, panel->Lines(), panel->GetMargins(), &canvas});

    // Canvas units to a pixel: a canvas 1080 wide on a camera of 2160 pixels gives 0.5, and a
    // margin of 100 pixels becomes 50 units. The 1 prevents a division by zero.
    const float unit = RectOf(canvas.Object()).Size().x / static_cast<float>(std::max(1, canvas.camera->PixelWidth()));
    const WebViewPanel::Margins& margins = panel->GetMargins();
    const auto units = [&](int pixels) { return static_cast<float>(pixels) * unit; };
    CanvasRect& page = AddRect(canvas.Object(), "Page");
    page.Fill(units(margins.left), units(margins.bottom), units(margins.right), units(margins.top));
    page.Object().AddComponent<CanvasImage>().color = Color::FromHex(PAPER, panel->IsTransparent() ? 0.9f : 1);

    SceneObject& list = AddScrollRect(page.Object()).content->Object();
    auto& column = list.AddComponent<LayoutGroup>();
    const std::vector<PageLine>& lines = *panel->Lines();
    // A title's band touches the page's upper edge; without one the lines start 56 below it.
    const bool hasTitle = !lines.empty() && lines.front().kind == PageLine::Kind::TITLE;
    column.spacing = 20;
    column.padding = {0, hasTitle ? 0.0f : SIDE, 0, SIDE};
    list.AddComponent<ContentSizeFitter>();
    for (const PageLine& line : lines) {
      AddLine(list, RectOf(canvas.Object()).Size().x - units(margins.left + margins.right), line,
              [shown, link = line.link] {
                // The link is a copy, so it does not depend on the panel keeping its lines. shown
                // is tested again in case Follow does away with the panel.
                if (shown && shown->IsVisible()) shown->Follow(link);
                return shown && shown->IsLoading();
              });
    }
  }
}

}  // namespace engine
