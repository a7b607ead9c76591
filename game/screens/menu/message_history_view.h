// The list of the messages that the player has been sent, on a copy of the template "MessageHistoryListCanvas".
#pragma once

#include <functional>
#include <vector>

#include "engine/run/component.h"
#include "game/models/shared/message.h"

namespace game {

class MessageHistoryListView : public Component {
 public:
  // Once. `onSelect` hears the place of the message that was tapped.
  void Show(std::vector<ImmutableMessageModel> messages, std::function<void(int index)> onSelect);

 private:
  std::vector<ImmutableMessageModel> messages_;
  std::function<void(int)> onSelect_;
};

}  // namespace game
