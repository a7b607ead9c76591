/*
 * Shows a page as lines of text, from the network or from fixed contents. LoadUrl starts a load, a
 * later INPUT stage finishes it, and Take reads the lines and tells the listener. Handlers may
 * destroy the panel, so they are called as copies and nothing of the panel is touched afterwards
 * unless it is known to live.
 */
#include "engine/device/web_view.h"

#include "engine/run/frame_loop.h"

namespace engine {
namespace {

std::vector<WebViewPanel*> panels;

}  // namespace

WebViewPanel::WebViewPanel(Page page, HttpTransport* network, bool isTransparent, Events events)
    : page_(std::move(page)),
      network_(network),
      isTransparent_(isTransparent),
      events_(std::make_shared<Events>(std::move(events))) {
  panels.push_back(this);
}

WebViewPanel::~WebViewPanel() {
  std::erase(panels, this);
}

const std::vector<WebViewPanel*>& WebViewPanel::All() {
  return panels;
}

void WebViewPanel::Say(const std::string& message) {
  const auto answer = events_->message;  // may destroy this
  if (answer) answer(message);
}

void WebViewPanel::Fail(const std::string& error) {
  const auto answer = events_->error;
  if (answer) answer(error);
}

void WebViewPanel::Follow(const std::string& link) {
  constexpr std::string_view TO_THE_PROGRAM = "app:";
  // "app:close" says "close" to the program and loads nothing.
  if (link.starts_with(TO_THE_PROGRAM)) return Say(link.substr(TO_THE_PROGRAM.size()));
  LoadUrl(ResolveLink(url_, link));
}

void WebViewPanel::EvaluateScript(const std::string& script) {
  if (script == "reload()") return LoadUrl(url_);
  scripts_.push_back(script);
}

void WebViewPanel::LoadUrl(const std::string& url) {
  url_ = url;
  loading_ = network_ ? network_->Send({.url = url}) : nullptr;
  // A second LoadUrl replaces the waiting call, so the earlier page is not shown.
  frames_ = GameLoop().On(FrameLoop::Stage::INPUT, [this] {
    if (loading_ && !loading_->IsDone()) return;
    // Both are moved out first, since the handlers below may load again or destroy the panel.
    const std::shared_ptr<HttpCall> call = std::move(loading_);
    const Subscription last = std::move(frames_);
    if (call && call->HasError()) return Fail(call->Error());
    Take(call ? call->Body() : page_.contents);
  });
}

void WebViewPanel::Take(std::string_view contents) {
  constexpr size_t MOST_TO_READ = 1 << 20;
  lines_ = std::make_shared<const std::vector<PageLine>>(ReadPage(contents.substr(0, MOST_TO_READ)));
  // The panel holds the events, so once they have expired `this` is gone too and the greeting must
  // not be said.
  const std::weak_ptr<Events> isHere = events_;
  if (const auto answer = events_->loaded) answer(url_);
  if (!isHere.expired()) Say(page_.greeting);
}

}  // namespace engine
