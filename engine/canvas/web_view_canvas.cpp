#include "engine/canvas/web_view_canvas.h"

#include <algorithm>
#include <string>

#include "engine/canvas/controls.h"
#include "engine/canvas/layout.h"
#include "engine/device/web_view.h"

namespace engine {
namespace {

constexpr float DEPTH = 900;

CanvasText& AddLine(SceneObject& list, std::string text, float size, uint32_t color) {
  auto& line = AddRect(list, "Line", {900, size * 1.6f}).Object().AddComponent<CanvasText>();
  line.text = std::move(text);
  line.isRich = false;
  line.fontSize = size;
  line.color = Color::FromHex(color);
  line.shortens = true;
  return line;
}

}  // namespace

struct WebViewCanvas::Drawn {
  Handle<WebViewPanel> panel;
  std::string url;
  WebViewPanel::Margins margins;
  std::size_t scripts;
  Handle<Canvas> canvas;

  bool IsUpToDate() const {
    return canvas && panel && panel->IsVisible() && panel->Url() == url && panel->GetMargins() == margins &&
           panel->Scripts().size() == scripts;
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
    drawn_.push_back({shown, panel->Url(), panel->GetMargins(), panel->Scripts().size(), &canvas});

    const float unit = RectOf(canvas.Object()).Size().x / static_cast<float>(std::max(1, canvas.camera->PixelWidth()));
    const WebViewPanel::Margins& margins = panel->GetMargins();
    const auto units = [&](int pixels) { return static_cast<float>(pixels) * unit; };
    CanvasRect& page = AddRect(canvas.Object(), "Page");
    page.Fill(units(margins.left), units(margins.bottom), units(margins.right), units(margins.top));
    page.Object().AddComponent<CanvasImage>().color = Color::FromHex(0xF4F1EA, panel->IsTransparent() ? 0.8f : 1);

    CanvasRect& list = AddRect(page.Object(), "List");
    list.Fill(40, 40, 40, 40);
    list.Object().AddComponent<LayoutGroup>().spacing = 12;
    AddLine(list.Object(), panel->Url().substr(0, panel->Url().find('?')), 30, 0x2D2F2B);
    for (const std::string& message : panel->Buttons()) {
      auto& face = AddRect(list.Object(), "Button", {560, 72}).Object().AddComponent<CanvasImage>();
      face.cornerRadius = 14;
      auto& button = face.Object().AddComponent<Button>();
      button.face = &face;
      button.normalColor = Color::FromHex(0x5A7F95);
      button.pressedColor = Color::FromHex(0x86ADC4);
      button.onClick = [shown, message] {
        if (shown && shown->IsVisible()) shown->Say(message);
      };
      CanvasRect& area = AddRect(face.Object(), "Label");
      area.Fill();
      auto& label = area.Object().AddComponent<CanvasText>();
      label.text = message;
      label.isRich = false;
      label.fontSize = 28;
      label.align = TextAlign::CENTER;
      label.verticalAlign = CanvasText::Vertical::MIDDLE;
      label.takesPointer = false;
    }
    for (const std::string& script : panel->Scripts())
      AddLine(list.Object(), "▷ " + script.substr(0, script.find('(')), 22, 0x7A7468);
  }
}

}  // namespace engine
