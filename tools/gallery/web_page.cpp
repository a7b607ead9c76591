// A web page. Whatever it says is answered with a script.
#include "engine/canvas/web_view_canvas.h"
#include "game/ui/widgets/overlays/web_view_host.h"
#include "tools/gallery/gallery.h"

namespace gallery {
namespace {

using namespace game;

struct Browser : Component {
  void OnCreate() override {
    auto& view = Object().AddComponent<WebViewBehaviour>();
    // Set before Show, so that the first message of the page already finds it. The message
    // "hideIndicator" gets the setSession script and anything else gets acknowledge().
    view.FromJSCallback = [&view](const std::string& message) {
      view.EvaluateJS(message == "hideIndicator" ? "setSession(\"host\",\"hidden\")" : "acknowledge()");
    };
    // The page starts with its session hidden in the address.
    view.Show("https://www.example.com/news/index.html?session=hidden", 96, 160, false);
  }

  WebViewCanvas drawing{GameLoop()};
};

const Page WEB{"web", "ウェブページ", [] { SceneObject::Create("Browser").AddComponent<Browser>(); }};

}  // namespace
}  // namespace gallery
