/*
 * Reads the operator's messages and sorts out what their links lead to. The constructor strips the
 * "link_to:" prefix once, so later checks see the bare target, while a "webview:" prefix stays
 * until GetWebViewUrl takes it off. WithSession then puts the session id into the address.
 */
#include "game/models/shared/message.h"

#include "engine/base/text.h"
#include "engine/net/loopback.h"
#include "game/definitions/app/json_lists.h"

namespace game {
namespace {

constexpr std::string_view LINK_PREFIX = "link_to:", WEB_VIEW_PREFIX = "webview:";

bool IsWebAddress(std::string_view text) {
  for (std::string_view scheme : {"http://", "https://"}) {
    // The size check rejects a bare scheme with nothing behind it. The comparison is
    // case-sensitive.
    if (text.starts_with(scheme) && text.size() > scheme.size()) return true;
  }
  return false;
}

}  // namespace

std::string WithSession(std::string_view url, std::string_view sessionId) {
  constexpr std::string_view PLACE = "{$session}";
  // An address without the placeholder is returned unchanged; only one that receives the session
  // id goes through Secured.
  return url.find(PLACE) == url.npos ? std::string(url) : Secured(Replace(url, PLACE, sessionId));
}

ImmutableMessageModel::ImmutableMessageModel(const JsonNode& node)
    : MessageId(node["message_id"].Value()),
      ReceivedTime(AppModel::ParseJSONValue(node, "time", 0.0)),
      MessageType(AppModel::ParseEnum(node, "type", AppMessageType::UNKNOWN)),
      Text(node["text"].Value()),
      ImageUrl(TextIfSent(node["image_url"])),
      LinkUrl(TextIfSent(node["link_url"])),
      ButtonText(TextIfSent(node["button_text"])),
      ImageSize(AppModel::ParseEnum(node, "image_size", AlertImageSize::UNKNOWN)) {
  // For example, "link_to:shop" becomes "shop".
  if (LinkUrl && LinkUrl->starts_with(LINK_PREFIX)) LinkUrl->erase(0, LINK_PREFIX.size());
}

std::string ImmutableMessageModel::Title() const {
  // Only INFO_VIEWING has a title of its own; the other types get this general one.
  return AlertTitle().value_or("運営より");
}

std::optional<std::string> ImmutableMessageModel::AlertTitle() const {
  if (MessageType == AppMessageType::INFO_VIEWING) return "応援された報酬";
  return std::nullopt;
}

bool ImmutableMessageModel::IsInternalLinkUrl() const {
  return HasImageLink() && LinkUrl && !LinkUrl->empty() && !LinkUrl->starts_with("http");
}

std::optional<std::string> ImmutableMessageModel::GetWebViewUrl(std::string_view sessionId) const {
  if (!LinkUrl || !LinkUrl->starts_with(WEB_VIEW_PREFIX)) return std::nullopt;
  // The view points into LinkUrl, which outlives it here, and WithSession returns a string of its
  // own.
  const std::string_view address = std::string_view(*LinkUrl).substr(WEB_VIEW_PREFIX.size());
  if (!IsWebAddress(address)) return std::nullopt;
  return WithSession(address, sessionId);
}

ImmutableMessageListModel::ImmutableMessageListModel(const JsonNode& node) {
  for (const JsonNode& item : node["message"].Items()) {
    ImmutableMessageModel message(item);
    // Messages of a type this program does not know are dropped, so Messages can be shorter than
    // the list sent.
    if (message.MessageType != AppMessageType::UNKNOWN) Messages.push_back(std::move(message));
  }
}

}  // namespace game
