#include "engine/device/web_view.h"

#include "engine/run/workers.h"

namespace engine {
namespace {

std::vector<WebViewPanel*> panels;

}  // namespace

WebViewPanel::WebViewPanel(Page page, bool isTransparent, Events events)
    : page_(std::move(page)), isTransparent_(isTransparent), events_(std::make_shared<Events>(std::move(events))) {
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

void WebViewPanel::LoadUrl(const std::string& url) {
  url_ = url;
  for (const auto& [address, button] : page_.buttonAt) {
    std::erase(page_.buttons, button);
    if (url.find(address) != std::string::npos) page_.buttons.push_back(button);
  }
  MainThread()->Post([this, isHere = std::weak_ptr<Events>(events_), url] {
    if (isHere.expired() || url != url_) return;
    if (const auto answer = events_->loaded) answer(url);
    if (!isHere.expired()) Say(page_.greeting);
  });
}

}  // namespace engine
