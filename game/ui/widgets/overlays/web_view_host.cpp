/*
 * Holds at most one native page and swaps it in steps. Show drops the old page at once and leaves
 * the new one to a routine, which waits, makes the view, loads the address and only then lets it
 * be seen. Until that has run, HasPage is false and EvaluateJS throws. Disabling the component
 * ends both the waiting routine and the page.
 */
#include "game/ui/widgets/overlays/web_view_host.h"

#include <stdexcept>

#include "engine/device/platform.h"

namespace game {

void WebViewBehaviour::Show(std::string url, float marginTop, float marginBottom, bool isTransparent) {
  // A second Show before the first has made its page cancels it, so only the last address is
  // loaded.
  StopAllRoutines();
  webView_ = nullptr;
  StartRoutine(ShowSoon(std::move(url), marginTop, marginBottom, isTransparent));
}

Steps WebViewBehaviour::ShowSoon(std::string url, float marginTop, float marginBottom, bool isTransparent) {
  co_yield END_OF_FRAME;  // by then the page before is gone
  const auto pass = [this](Callback WebViewBehaviour::*member) {
    return [this, member](const std::string& message) {
      // The member is read when a message comes, so a callback set after Show still gets it.
      const Callback callback = this->*member;  // it may replace itself, or destroy this
      if (callback) callback(message);
    };
  };
  NativeWebView::Events events;
  events.message = pass(&WebViewBehaviour::FromJSCallback);
  events.error = pass(&WebViewBehaviour::ErrorCallback);
  events.loaded = [this](const std::string& address) { loadedUrl_ = address; };
  // Set before the view exists, so that a loaded event overwrites it and not the other way round.
  loadedUrl_ = url;
  webView_ = GamePlatform().makeWebView(isTransparent, std::move(events));
  webView_->LoadUrl(url);
  webView_->SetMargins(0, static_cast<int>(marginTop), 0, static_cast<int>(marginBottom));
  webView_->SetVisible(true);
}

void WebViewBehaviour::SetHidden(bool isHidden) {
  if (webView_) webView_->SetVisible(!isHidden);
}

void WebViewBehaviour::EvaluateJS(const std::string& funcName) {
  if (!webView_) throw std::logic_error("There is no page to run a script in.");
  webView_->EvaluateScript(funcName);
}

void WebViewBehaviour::OnDisable() {
  StopAllRoutines();
  webView_ = nullptr;
}

}  // namespace game
