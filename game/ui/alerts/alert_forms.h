// The two forms in which nearly all ready-made alerts are written. For the sources of this folder.
#pragma once

#include <string>
#include <string_view>
#include <utility>

#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "game/ui/alerts/alert.h"
#include "game/ui/alerts/alert_message.h"

namespace game::AlertForms {

using enum AlertMessage::Message;
using enum AlertButtonStyle;

// A standard text or any other, with numbers and names in its places.
class Words {
 public:
  Words(const char* text) : text_(text) {}
  Words(std::string text) : text_(std::move(text)) {}
  Words(AlertMessage::Message message) : text_(AlertMessage::ToMessage(message)) {}
  template <class... Values>
  requires(sizeof...(Values) > 0) Words(const Words& pattern, const Values&... values)
      : text_(Format(pattern.text_, {AsText(values)...})) {}

  const std::string& Text() const { return text_; }

 private:
  static std::string AsText(long long number) { return NumberText(number); }
  static std::string_view AsText(std::string_view text) { return text; }

  std::string text_;
};

// One button that closes it. An empty title is not shown.
Alert& Tell(const std::string& title, const Words& message, const CanvasAlert::Callback& callback,
            const char* closeLabel = AlertLabel::CLOSE);
// A negative and a positive button.
Alert& Ask(const std::string& title, const Words& message, const CanvasAlert::Callback& callback,
           const char* positiveLabel = AlertLabel::POSITIVE, const char* negativeLabel = AlertLabel::NEGATIVE);

Alert& WithSound(std::string_view sound, Alert& alert);
CanvasAlert::Callback WhetherPositive(std::function<void(bool)> action);

}  // namespace game::AlertForms
