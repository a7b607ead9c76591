// What the program asks of the device that it runs on.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/run/task.h"

namespace engine {

enum class LocationStatus { Stopped, Initializing, Running, Failed };

struct Location {
  float latitude = 0, longitude = 0;  // degrees
};

class Device {
 public:
  virtual ~Device() = default;

  virtual void CopyToClipboard(const std::string& text) = 0;
  virtual void OpenUrl(const std::string& url) = 0;  // in the browser, or a "mailto:" in the mailer
  virtual void OpenSettings() = 0;                   // the system's page about this program
  virtual void Vibrate() = 0;
  // False: it cannot ask with whom, and the words lie on the clipboard.
  virtual bool Share(const std::string& text, const std::string& url, const std::string& picturePath) = 0;

  virtual void ShowIndicator(bool isBlack) = 0;  // the device's own sign that the program is busy
  virtual void HideIndicator() = 0;
  virtual void SetSleepTimeout(int seconds) = 0;  // of the screen; -1: never, -2: as the device is set

  enum class Kind { Computer, IPhone, Android };
  virtual Kind GetKind() const = 0;
  virtual std::string OperatingSystem() const = 0;
  virtual std::string Model() const = 0;
  virtual std::string Name() const = 0;  // that its owner has given it
  virtual std::string GraphicsDevice() const = 0;
  virtual int ApiLevel() const = 0;  // from 23 on the system wants to be asked for permissions
  virtual bool HasFreeStorage(int megabytes) const = 0;
  // That keeps files for this program alone, beside its data directory; empty: there is none.
  virtual std::string FilesDirectory() const = 0;
  virtual bool IsOnline() const = 0;
  virtual std::string LocalAddress() const = 0;  // IPv4; "0.0.0.0" without a network

  virtual Task<std::vector<bool>> RequestPermissions(std::vector<std::string> names) = 0;  // whether each is granted

  virtual bool IsLocationAllowed() const = 0;
  virtual void StartLocation(float accuracyInMetres) = 0;
  virtual void StopLocation() = 0;
  virtual LocationStatus GetLocationStatus() const = 0;
  virtual Location LastLocation() const = 0;
};

// A desk computer in the place of a phone. What it cannot do it writes down, and its answers can be chosen.
class DesktopDevice : public Device {
 public:
  // Unless it reaches out, nothing leaves the program: then it only writes down.
  explicit DesktopDevice(bool reachesOut) : freeMegabytes(reachesOut ? -1 : 100000), reachesOut_(reachesOut) {}

  std::vector<std::string>
      done;  // "copy ...", "open ...", "settings", "vibrate", "share ...", "indicator", "no indicator"
  // Sees every address first; true keeps the browser closed.
  std::function<bool(const std::string& url)> browser;

  Kind kind = Kind::Computer;
  std::string operatingSystem = "Desktop", model = "Computer", graphicsDevice = "Computer", localAddress = "127.0.0.1";
  int apiLevel = 33;
  int freeMegabytes;  // below 0: what is really free
  std::string filesDirectory;
  bool isOnline = true, isLocationAllowed = true;
  std::vector<std::string> refusedPermissions;
  LocationStatus locationOutcome = LocationStatus::Running;
  Location location = {35.6595f, 139.7005f};

  void CopyToClipboard(const std::string& text) override;
  void OpenUrl(const std::string& url) override;
  void OpenSettings() override { Note("settings"); }
  void Vibrate() override { Note("vibrate"); }
  bool Share(const std::string& text, const std::string& url, const std::string& picturePath) override;
  void ShowIndicator(bool isBlack) override { Note(isBlack ? "black indicator" : "indicator"); }
  void HideIndicator() override { Note("no indicator"); }
  void SetSleepTimeout(int seconds) override { Note("sleep after " + std::to_string(seconds)); }
  Kind GetKind() const override { return kind; }
  std::string OperatingSystem() const override { return operatingSystem; }
  std::string Model() const override { return model; }
  std::string Name() const override { return model; }
  std::string GraphicsDevice() const override { return graphicsDevice; }
  int ApiLevel() const override { return apiLevel; }
  bool HasFreeStorage(int megabytes) const override;
  std::string FilesDirectory() const override { return filesDirectory; }
  bool IsOnline() const override { return isOnline; }
  std::string LocalAddress() const override { return isOnline ? localAddress : "0.0.0.0"; }
  Task<std::vector<bool>> RequestPermissions(std::vector<std::string> names) override;
  bool IsLocationAllowed() const override { return isLocationAllowed; }
  void StartLocation(float) override { locationStatus_ = locationOutcome; }
  void StopLocation() override { locationStatus_ = LocationStatus::Stopped; }
  LocationStatus GetLocationStatus() const override { return locationStatus_; }
  Location LastLocation() const override { return location; }

 private:
  void Note(std::string what);

  bool reachesOut_;
  LocationStatus locationStatus_ = LocationStatus::Stopped;
};

}  // namespace engine
