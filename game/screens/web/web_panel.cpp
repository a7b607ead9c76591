/*
 * Builds the sheet with its footer and buttons, and drives a scene object that holds the page
 * itself. The constructor leaves the sheet below the stage, SlideToTop brings it up, and Show then
 * hands over an address. What the page says returns through the callbacks given to the host.
 */
#include "game/screens/web/web_panel.h"

#include "engine/draw/window.h"
#include "game/base/view/layout_utils.h"
#include "game/ui/thumbnails/placing.h"
#include "game/ui/widgets/buttons/swf_button.h"
#include "game/ui/widgets/views/backgrounds.h"

namespace game {

using namespace LayoutUtils;

WebView::WebView(Callbacks callbacks) {
  AddDestroyableItem(AddChild(std::make_shared<BackgroundView>(BackgroundStyle::WHITE)));
  AddAsset(LinkageSWF::CreateMovieClip(LinkageSWF::EMBED_ASSETS, "WebViewFooter"));
  Scale(*Asset(), SCALE_X);
  Asset()->y = STAGE_H - SAFE_AREA_BOTTOM_HEIGHT - PSD_WEBVIEW_FOOTER_H * SCALE_X;
  const auto addButton = [this](const char* part, std::function<void()> action) {
    return AddDestroyableItem(
        std::make_shared<UIShiftDownButtonSwf>(*PartOf(*Asset(), part), [action](UIButtonSwf&) { action(); }));
  };
  reloadButton_ = addButton("reload_btn", callbacks.reload);
  addButton("close_btn", callbacks.close);
  AddSafeAreaHeaderAt(this);
  AddSafeAreaFooterAt(this);
  // One full stage height down, from where SlideToTop moves it to 0.
  y = STAGE_H;

  host_ = &SceneObject::Create("WebView").AddComponent<WebViewBehaviour>();
  host_->FromJSCallback = std::move(callbacks.message);
  host_->ErrorCallback = std::move(callbacks.error);
}

Steps WebView::SlideToTop() {
  MoveTo(0, 0, SLIDE_TIME, nullptr, 0, true, "easeInOutExpo");
  co_yield WaitForSeconds(SLIDE_TIME);
}

void WebView::Show(const std::string& address, bool isTransparent) {
  // These heights are in the display's own pixels, of which the drawn picture may have fewer.
  const float scale = static_cast<float>(GameScreen().Width()) / STAGE_ORIGINAL_W;
  // With a screen twice as wide as STAGE_ORIGINAL_W, scale is 2 and both margins double.
  host_->Show(address, scale * SAFE_AREA_TOP_ORIGINAL_HEIGHT,
              scale * (WEBVIEW_FOOTER_H + SAFE_AREA_BOTTOM_ORIGINAL_HEIGHT), isTransparent);
}

void WebView::EvaluateJS(const std::string& script) {
  if (!script.empty() && host_->HasPage()) host_->EvaluateJS(script);
}

void WebView::SetReloadButtonEnabled(bool enabled) {
  reloadButton_->SetEnabled(enabled);
}

void WebView::Destroy() {
  // The host is a scene object of its own and no child of this container, so it is ended here
  // explicitly.
  if (host_) {
    host_->Object().SetActive(false);
    host_->Object().Destroy();
  }
  AppDisplayObjectContainer::Destroy();
}

}  // namespace game
