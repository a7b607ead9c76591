// The frame around a web page: a sheet that slides up over the screen, with the buttons to reload and to close.
#pragma once

#include "game/ui/widgets/overlays/web_view_host.h"
#include "game/ui/widgets/views/view.h"

namespace game {

class WebView : public AppDisplayObjectContainer {
 public:
  static constexpr float SLIDE_TIME = 0.5f;
  struct Callbacks {
    std::function<void()> reload, close;
    WebViewBehaviour::Callback message, error;
  };

  explicit WebView(Callbacks callbacks);  // below the screen
  Steps SlideToTop();

  void Show(const std::string& address, bool isTransparent);  // in place of the page before
  void EvaluateJS(const std::string& script);                 // nothing without a page or a script
  const std::string& LoadedUrl() const { return host_->LoadedUrl(); }
  void SetHidden(bool isHidden) { host_->SetHidden(isHidden); }
  void SetReloadButtonEnabled(bool enabled);
  void Destroy() override;

 private:
  Handle<WebViewBehaviour> host_;
  std::shared_ptr<UIButtonSwf> reloadButton_;
};

}  // namespace game
