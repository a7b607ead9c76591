// Messages that reach the player while the program is away: pushed by a server, or planned by the program itself.
#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/run/signal.h"
#include "engine/run/task.h"

namespace engine {

struct PushMessage {
  std::optional<std::map<std::string, std::string>> data;
  std::string body;        // of the notification; may be empty
  bool wasOpened = false;  // the player opened the program by it
};

// Its tasks fail when the service does.
class PushService {
 public:
  virtual ~PushService() = default;
  virtual Task<> DeleteToken() = 0;
  virtual Task<std::string> GetToken() = 0;
  virtual Task<> Subscribe(std::string topic) = 0;
  virtual Task<> Unsubscribe(std::string topic) = 0;
  std::function<void(const PushMessage&)> onMessage;  // on the main thread
};

// Gives a token at once. A message arrives whenever a line is added to its file:
// {"data":{"push_id":"U1"},"body":"Hello","opened":false}
class DesktopPushService : public PushService {
 public:
  explicit DesktopPushService(std::string messageFile);

  std::string token = "desktop-token";
  std::string failure;  // if not empty, every task fails with it
  std::vector<std::string> topics;

  Task<> DeleteToken() override { return Answer(); }
  Task<std::string> GetToken() override;
  Task<> Subscribe(std::string topic) override;
  Task<> Unsubscribe(std::string topic) override;

 private:
  Task<> Answer();
  void Read();

  std::string messageFile_;
  size_t readBytes_ = 0;
  Subscription frames_;
};

struct LocalNotification {
  int id = 0;
  std::string title, text;
  int badge = 0;
  double fireTime = 0;  // Unix time in milliseconds
  std::string channel, smallIcon, largeIcon;
};

class LocalNotifications {
 public:
  virtual ~LocalNotifications() = default;
  virtual Task<bool> RequestPermission() = 0;
  enum class Importance { None = 0, Low = 2, Default = 3, High = 4 };
  virtual void CreateChannel(const std::string& id, const std::string& name, const std::string& description,
                             Importance importance) = 0;
  virtual void Send(const LocalNotification& notification) = 0;  // replaces one with the same id
  virtual void Cancel(int id) = 0;                               // also when it is being shown
  virtual void CancelAll() = 0;
};

// Keeps the list and shows nothing.
class DesktopLocalNotifications : public LocalNotifications {
 public:
  std::vector<LocalNotification> planned;
  std::vector<std::string> channels;

  Task<bool> RequestPermission() override;
  void CreateChannel(const std::string& id, const std::string& name, const std::string& description,
                     Importance importance) override;
  void Send(const LocalNotification& notification) override;
  void Cancel(int id) override;
  void CancelAll() override { planned.clear(); }
};

}  // namespace engine
