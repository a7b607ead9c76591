/*
 * Plays the part of the push and notification services. Push messages are lines of JSON appended
 * to a file, which Read looks through in the INPUT stage and hands to onMessage. Setting failure
 * makes the token and topic calls fail. Local notifications are only kept in a list.
 */
#include "engine/device/notifications.h"

#include <algorithm>

#include "engine/base/files.h"
#include "engine/base/json.h"
#include "engine/base/log.h"
#include "engine/run/frame_loop.h"
#include "engine/run/workers.h"

namespace engine {

// Starting at the file's present size skips the lines that were there before.
DesktopPushService::DesktopPushService(std::string messageFile)
    : messageFile_(std::move(messageFile)),
      readBytes_(FileExists(messageFile_) ? FileSize(messageFile_) : 0),
      frames_(GameLoop().On(FrameLoop::Stage::INPUT, [this] { Read(); })) {}

// The error is thrown inside the task, not at the caller, and from a copy of failure taken now.
Task<> DesktopPushService::Answer() {
  return GameWorkers().Compute([failure = failure] {
    if (!failure.empty()) throw std::runtime_error(failure);
  });
}

Task<std::string> DesktopPushService::GetToken() {
  return GameWorkers().Compute([failure = failure, token = token] {
    if (!failure.empty()) throw std::runtime_error(failure);
    return token;
  });
}

Task<> DesktopPushService::Subscribe(std::string topic) {
  // A topic is listed once, and not at all when the call is going to fail.
  if (failure.empty() && std::find(topics.begin(), topics.end(), topic) == topics.end()) topics.push_back(topic);
  return Answer();
}

Task<> DesktopPushService::Unsubscribe(std::string topic) {
  if (failure.empty()) std::erase(topics, topic);
  return Answer();
}

void DesktopPushService::Read() {
  // Without a handler readBytes_ stays put, so messages wait until there is one.
  if (!onMessage || !FileExists(messageFile_) || FileSize(messageFile_) <= readBytes_) return;
  const std::string text = ReadFile(messageFile_);
  // Only whole lines are taken; an unfinished one waits for its line break. From byte 10 with a
  // break at 24, bytes 10 to 23 are parsed and the next line starts at 25. The step also follows a
  // caught error, so a bad line is reported once and passed over.
  for (size_t end = 0; (end = text.find('\n', readBytes_)) != std::string::npos; readBytes_ = end + 1) {
    try {
      const JsonNode json = JsonNode::Parse(std::string_view(text).substr(readBytes_, end - readBytes_));
      PushMessage message = {{}, std::string(json["body"].Value()), json["opened"].Value() == "true"};
      // Set even if "data" holds nothing, which keeps such a message distinct from one without it.
      if (json.Has("data")) message.data.emplace();
      for (const JsonMember& member : json["data"].Members())
        (*message.data)[std::string(member.Key())] = member.value.Value();
      onMessage(message);
    } catch (const JsonError& error) {
      LogWarning(messageFile_ + " holds a line that is no message: " + error.what());
    }
  }
}

Task<bool> DesktopLocalNotifications::RequestPermission() {
  return GameWorkers().Compute([] { return true; });
}

void DesktopLocalNotifications::CreateChannel(const std::string& id, const std::string&, const std::string&,
                                              Importance) {
  channels.push_back(id);
}

void DesktopLocalNotifications::Send(const LocalNotification& notification) {
  // Keeps at most one planned notification for an id: sending it again replaces the earlier one.
  Cancel(notification.id);
  planned.push_back(notification);
}

void DesktopLocalNotifications::Cancel(int id) {
  std::erase_if(planned, [&](const LocalNotification& notification) { return notification.id == id; });
}

}  // namespace engine
