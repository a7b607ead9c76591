// Messages for developers: one line each on the error output, from any thread.
#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace engine {

enum class LogLevel { Debug, Info, Warning, Error, Nothing };  // no message has the last

void Log(LogLevel level, std::string_view message);

inline void LogDebug(std::string_view message) {
  Log(LogLevel::Debug, message);
}
inline void LogInfo(std::string_view message) {
  Log(LogLevel::Info, message);
}
inline void LogWarning(std::string_view message) {
  Log(LogLevel::Warning, message);
}
inline void LogError(std::string_view message) {
  Log(LogLevel::Error, message);
}

// Messages below it are dropped. At the start: Info.
void SetLogLevel(LogLevel least);

// While one lives, every message goes to it instead of the error output, whatever its level. For tests; one at a time.
class LogCapture {
 public:
  LogCapture();
  ~LogCapture();
  LogCapture(const LogCapture&) = delete;
  LogCapture& operator=(const LogCapture&) = delete;

  std::vector<std::string> Lines() const;  // as "warning: the message"
  bool Contains(std::string_view part) const;

 private:
  friend void Log(LogLevel level, std::string_view message);
  std::vector<std::string> lines_;
};

}  // namespace engine
