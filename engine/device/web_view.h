// A web page above everything that the program draws.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/device/page_lines.h"
#include "engine/net/http.h"
#include "engine/run/object.h"
#include "engine/run/signal.h"

namespace engine {

// All on the main thread. Destroying the view removes the page, and nothing is told afterwards.
class NativeWebView {
 public:
  struct Events {
    std::function<void(const std::string& message)> message = {};  // what the page tells the program
    std::function<void(const std::string& error)> error = {};      // the page did not load
    std::function<void(const std::string& url)> loaded = {};
  };

  virtual ~NativeWebView() = default;
  virtual void LoadUrl(const std::string& url) = 0;
  virtual void SetMargins(int left, int top, int right, int bottom) = 0;  // pixels of the screen
  virtual void SetVisible(bool isVisible) = 0;
  virtual bool IsVisible() const = 0;
  virtual void EvaluateScript(const std::string& script) = 0;
};

using WebViewMaker = std::function<std::unique_ptr<NativeWebView>(bool isTransparent, NativeWebView::Events events)>;

// The words of a web page: its headings, paragraphs and links, without its scripts and looks. A link whose address
// begins with "app:" says the rest of it to the program. Addresses and scripts carry the player's session: log neither.
class WebViewPanel : public NativeWebView, public EngineObject {
 public:
  struct Page {
    std::string greeting = "hideIndicator";  // what a page says by itself once it has loaded
    std::string contents = {};               // of every page, where there is no network
  };

  WebViewPanel(Page page, HttpTransport* network, bool isTransparent, Events events);
  ~WebViewPanel() override;
  static const std::vector<WebViewPanel*>& All();  // in the order in which they were made

  struct Margins {
    int left = 0, top = 0, right = 0, bottom = 0;
    bool operator==(const Margins&) const = default;
  };
  const std::string& Url() const { return url_; }
  const Margins& GetMargins() const { return margins_; }
  bool IsTransparent() const { return isTransparent_; }
  const std::vector<std::string>& Scripts() const { return scripts_; }
  // Others with every load; none before the first.
  const std::shared_ptr<const std::vector<PageLine>>& Lines() const { return lines_; }
  bool IsLoading() const { return loading_ != nullptr; }
  void Follow(const std::string& link);
  void Say(const std::string& message);
  void Fail(const std::string& error);

  void LoadUrl(const std::string& url) override;  // has loaded with the next frame at the earliest
  void SetMargins(int left, int top, int right, int bottom) override { margins_ = {left, top, right, bottom}; }
  void SetVisible(bool isVisible) override { isVisible_ = isVisible; }
  bool IsVisible() const override { return isVisible_; }
  void EvaluateScript(const std::string& script) override;  // runs only "reload()", and remembers the others

 private:
  void Take(std::string_view contents);

  Page page_;
  HttpTransport* network_;
  bool isTransparent_;
  std::shared_ptr<Events> events_;  // gone with the panel
  std::string url_;
  Margins margins_;
  bool isVisible_ = false;
  std::vector<std::string> scripts_;
  std::shared_ptr<const std::vector<PageLine>> lines_;
  std::shared_ptr<HttpCall> loading_;
  Subscription frames_;
};

}  // namespace engine
