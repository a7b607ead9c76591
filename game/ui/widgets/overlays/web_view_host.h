// Web pages inside the game: news, help, events.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/device/web_view.h"
#include "engine/run/component.h"
#include "game/base/names.h"

namespace game {

// Owns one page at a time. What the page says goes to the screen as it is.
class WebViewBehaviour : public Component {
 public:
  using Callback = std::function<void(const std::string& message)>;
  Callback ErrorCallback;   // the page could not be loaded
  Callback FromJSCallback;  // what the page says

  // Takes the place of the page before, one frame later. The margins are pixels of the screen.
  void Show(std::string url, float marginTop, float marginBottom, bool isTransparent);
  bool HasPage() const { return webView_ != nullptr; }
  const std::string& LoadedUrl() const { return loadedUrl_; }  // follows the page's own links
  bool Hidden() const { return !webView_ || !webView_->IsVisible(); }
  void SetHidden(bool isHidden);                 // nothing without a page
  void EvaluateJS(const std::string& funcName);  // needs a page

 private:
  void OnDisable() override;
  Steps ShowSoon(std::string url, float marginTop, float marginBottom, bool isTransparent);

  std::unique_ptr<NativeWebView> webView_;
  std::string loadedUrl_;
};

}  // namespace game
