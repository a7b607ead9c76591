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
constexpr std::uint32_t PAPER = 0xFBF3E2, INK = 0x271F1C, FADED_INK = 0x6B5A4A, BUTTON = 0x5B463C, PRESSED = 0x7A6255;

struct Look {
  float size, above, below;  // the room around the words
  std::uint32_t color;
};

Look LookOf(PageLine::Kind kind) {
  switch (kind) {
    case PageLine::Kind::TITLE:
      return {54, 12, 12, INK};
    case PageLine::Kind::HEADING:
      return {40, 28, 0, INK};
    case PageLine::Kind::LINK:
      return {32, 20, 20, PAPER};
    default:
      return {30, 0, 0, FADED_INK};
  }
}

// As wide as the page and as high as its words.
void AddLine(SceneObject& list, float width, const PageLine& line, const std::function<void()>& follow) {
  constexpr float SIDE = 24;
  const Look look = LookOf(line.kind);
  CanvasRect& row = AddRect(list, "Line");
  CanvasRect& area = AddRect(row.Object(), "Words");
  area.Fill(SIDE, look.below, SIDE, look.above);
  auto& text = area.Object().AddComponent<CanvasText>();
  text.text = line.kind == PageLine::Kind::ITEM ? "・" + line.words : line.words;
  text.isRich = false;
  text.fontSize = look.size;
  text.lineFactor = 1.5f;
  text.color = Color::FromHex(look.color);
  text.takesPointer = false;
  row.SetSize({width, text.PreferredSize(width - 2 * SIDE).y + look.above + look.below});
  if (line.kind != PageLine::Kind::LINK) return;
  auto& face = row.Object().AddComponent<CanvasImage>();
  face.cornerRadius = 14;
  face.color = Color::FromHex(BUTTON);
  text.align = TextAlign::CENTER;
  text.verticalAlign = CanvasText::Vertical::MIDDLE;
  auto& button = row.Object().AddComponent<Button>();
  button.face = &face;
  button.normalColor = Color::FromHex(BUTTON);
  button.pressedColor = Color::FromHex(PRESSED);
  button.onClick = follow;
}

}  // namespace

struct WebViewCanvas::Drawn {
  Handle<WebViewPanel> panel;
  std::shared_ptr<const std::vector<PageLine>> lines;
  WebViewPanel::Margins margins;
  Handle<Canvas> canvas;

  bool IsUpToDate() const {
    return canvas && panel && panel->IsVisible() && panel->Lines() == lines && panel->GetMargins() == margins;
  }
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
    if (!panel->IsVisible() || std::ranges::find(drawn_, shown, &Drawn::panel) != drawn_.end()) continue;
    Canvas& canvas = AddCanvas(DEPTH, "Web page");
    drawn_.push_back({shown, panel->Lines(), panel->GetMargins(), &canvas});

    const float unit = RectOf(canvas.Object()).Size().x / static_cast<float>(std::max(1, canvas.camera->PixelWidth()));
    const WebViewPanel::Margins& margins = panel->GetMargins();
    const auto units = [&](int pixels) { return static_cast<float>(pixels) * unit; };
    CanvasRect& page = AddRect(canvas.Object(), "Page");
    page.Fill(units(margins.left), units(margins.bottom), units(margins.right), units(margins.top));
    page.Object().AddComponent<CanvasImage>().color = Color::FromHex(PAPER, panel->IsTransparent() ? 0.9f : 1);

    SceneObject& list = AddScrollRect(page.Object()).content->Object();
    auto& column = list.AddComponent<LayoutGroup>();
    column.spacing = 16;
    column.padding = {40, 40, 40, 40};
    list.AddComponent<ContentSizeFitter>();
    for (const PageLine& line : *panel->Lines()) {
      AddLine(list, RectOf(canvas.Object()).Size().x - units(margins.left + margins.right) - 80, line,
              [shown, link = line.link] {
                if (shown && shown->IsVisible()) shown->Follow(link);
              });
    }
  }
}

}  // namespace engine
