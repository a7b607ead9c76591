// Messages from the operator, and notices of what other players have done.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/definitions/rewards/result_messages.h"

namespace game {

NAMED_ENUM(AppMessageType, UNKNOWN, OPERATOR_ALL, OPERATOR_INDIVIDUAL, INFO_VIEWING, OTHERS, INFO_HELPER,
           FRIEND_REQUEST);

// The operator's address with the session where it has "{$session}". Then it never goes in the clear.
std::string WithSession(std::string_view url, std::string_view sessionId);

struct ImmutableMessageModel {
  std::string MessageId;
  double ReceivedTime = 0;
  AppMessageType MessageType = AppMessageType::UNKNOWN;
  std::string Text;
  std::optional<std::string> ImageUrl;
  // A navigation link, "webview:" and the address of a page to show inside, or an address for the browser.
  std::optional<std::string> LinkUrl;
  std::optional<std::string> ButtonText;
  AlertImageSize ImageSize = AlertImageSize::UNKNOWN;

  explicit ImmutableMessageModel(const JsonNode& node);

  std::string Title() const;                      // in the list
  std::optional<std::string> AlertTitle() const;  // most alerts have none
  bool HasImageLink() const { return ImageUrl || (LinkUrl && ButtonText); }
  bool IsInternalLinkUrl() const;
  std::optional<std::string> GetWebViewUrl(std::string_view sessionId) const;
};

struct ImmutableMessageListModel {
  std::vector<ImmutableMessageModel> Messages;  // without those of no known type

  explicit ImmutableMessageListModel(const JsonNode& node);

  int Count() const { return static_cast<int>(Messages.size()); }
};

}  // namespace game
