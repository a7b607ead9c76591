// Events of the display list: a type, and whoever asked to be told about it.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

class DisplayObject;

struct Event {
  static constexpr std::string_view CLICK = "click", MOUSE_DOWN = "mouseDown", MOUSE_UP = "mouseUp",
                                    ADDED_TO_STAGE = "addedToStage", ENTER_FRAME = "enterFrame", FOCUS_IN = "focusIn",
                                    FOCUS_OUT = "focusOut";

  explicit Event(std::string_view eventType, int button = 0) : type(eventType), buttonId(button) {}

  std::string type;
  int buttonId = 0;
  DisplayObject* target = nullptr;         // where it happened
  DisplayObject* currentTarget = nullptr;  // whose listeners are being told
  float stageX = 0, stageY = 0;
  bool isCancelled = false;  // no ancestor is told any more
  void Cancel() { isCancelled = true; }
};

// Made from any callable. Copies are the same listener, so that the one that was added can be removed.
class EventListener {
 public:
  EventListener() = default;
  template <class F>
  requires std::is_invocable_v<F&, Event&> EventListener(F callback)
      : call_(std::make_shared<std::function<void(Event&)>>(std::move(callback))) {}
  template <class F>
  requires(std::is_invocable_v<F&> && !std::is_invocable_v<F&, Event&>) EventListener(F callback)
      : EventListener([callback = std::move(callback)](Event&) mutable { callback(); }) {}

  explicit operator bool() const { return call_ != nullptr; }
  friend bool operator==(const EventListener&, const EventListener&) = default;

 private:
  friend class EventDispatcher;
  std::shared_ptr<std::function<void(Event&)>> call_;
};

class EventDispatcher {
 public:
  EventDispatcher() = default;
  EventDispatcher(const EventDispatcher&) = delete;
  EventDispatcher& operator=(const EventDispatcher&) = delete;
  virtual ~EventDispatcher();

  virtual bool hasEventListener(std::string_view type) const;
  // False when this listener is there already.
  virtual bool addEventListener(std::string_view type, EventListener listener);
  virtual bool removeEventListener(std::string_view type, const EventListener& listener);
  virtual bool removeAllEventListeners(std::string_view type);
  // True when there were listeners of that type. They may add and remove listeners meanwhile: a removed one is not told
  // any more, an added one from the next event on.
  virtual bool dispatchEvent(Event& event);
  bool dispatchEvent(Event&& event) { return dispatchEvent(event); }

 private:
  struct Entry {
    std::string type;
    EventListener listener;
  };
  std::vector<Entry> listeners_;
};

}  // namespace engine
