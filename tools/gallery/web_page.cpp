// The stand-in of a web page.
#include "engine/canvas/canvas_element.h"
#include "engine/canvas/web_view_canvas.h"
#include "engine/device/web_view.h"
#include "tools/gallery/gallery.h"

namespace gallery {
namespace {

using namespace engine;

// A page about to close takes its view along.
struct Browser : Component {
  std::unique_ptr<NativeWebView> view;
  std::unique_ptr<WebViewCanvas> canvas;
};

const Page WEB{"web", "ウェブページの代役", [] {
                 auto& browser = SceneObject::Create("Browser").AddComponent<Browser>();
                 browser.canvas = std::make_unique<WebViewCanvas>(GameLoop());
                 const WebViewPanel::Page page{.buttons = {"close", "copy?msg=ABC123", "moveTo?page=news"}};
                 browser.view = std::make_unique<WebViewPanel>(page, false, NativeWebView::Events{});
                 browser.view->SetMargins(0, 96, 0, 160);
                 browser.view->LoadUrl("https://www.example.com/news/index.html?session=hidden");
                 browser.view->EvaluateScript("setSession(\"host\",\"hidden\")");
                 browser.view->SetVisible(true);
               }};

}  // namespace
}  // namespace gallery
