// The service that finds out which advertisement brought a player.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace engine {

struct AttributionSettings {
  std::string appToken;
  enum class Environment { Sandbox = 0, Production = 1 } environment = Environment::Sandbox;
  bool sendsInBackground = false, opensDeferredLinks = false;
  std::function<void(const std::string& link)> onDeferredLink;
  std::function<void(const std::string&eventToken)> onEventSuccess, onEventFailure;
};

// The token names the event; the success callback gets it back.
struct AttributionEvent {
  std::string token;
  struct Revenue {
    double amount;
    std::string currency;
  };
  // Empty unless given, so an event can be made from its token alone.
  std::optional<Revenue> revenue = {};
};

// Callers work through this interface, so an implementation can be deleted through a pointer to
// it.
class AttributionService {
 public:
  virtual ~AttributionService() = default;
  virtual void Start(AttributionSettings settings) = 0;
  virtual void SetPushToken(const std::string& token) = 0;
  virtual void TrackEvent(const AttributionEvent& event) = 0;
  virtual void OpenUrl(const std::string& link) = 0;
};

// Sends nothing and keeps everything.
class DesktopAttribution : public AttributionService {
 public:
  AttributionSettings settings;
  std::string pushToken;
  std::vector<AttributionEvent> events;
  std::vector<std::string> links;

  // Replaces the settings as a whole. Events tracked before this are kept too, but no callback
  // hears of them.
  void Start(AttributionSettings given) override { settings = std::move(given); }
  void SetPushToken(const std::string& token) override { pushToken = token; }
  // The event is stored before onEventSuccess runs, so the callback already finds it in events.
  void TrackEvent(const AttributionEvent& event) override;
  void OpenUrl(const std::string& link) override { links.push_back(link); }
};

}  // namespace engine
