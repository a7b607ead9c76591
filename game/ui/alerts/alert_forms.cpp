/*
 * Shortens the creation of the two common alerts, one that tells and one that asks, by filling in
 * the message text and passing the rest on to Alert::Create.
 */
#include "game/ui/alerts/alert_forms.h"

namespace game::AlertForms {

Alert& Tell(const std::string& title, const Words& message, const CanvasAlert::Callback& callback,
            const char* closeLabel) {
  return Alert::Create(title, message.Text(), callback, closeLabel);
}

Alert& Ask(const std::string& title, const Words& message, const CanvasAlert::Callback& callback,
           const char* positiveLabel, const char* negativeLabel) {
  return Alert::Create(title, message.Text(), positiveLabel, negativeLabel, callback);
}

Alert& WithSound(std::string_view sound, Alert& alert) {
  // Must be set in the frame of creation, as PlaySound reads it in the next.
  alert.SE = sound;
  return alert;
}

// True for POSITIVE alone; NEGATIVE and CLOSE both give false. Without an action there is no
// callback at all.
CanvasAlert::Callback WhetherPositive(std::function<void(bool)> action) {
  if (!action) return nullptr;
  return [action = std::move(action)](const CanvasAlert& alert, int) { action(alert.IsSelectPositive()); };
}

}  // namespace game::AlertForms
