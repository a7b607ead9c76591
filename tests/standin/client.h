// The real client against the real stand-in, over the loopback network.
#pragma once

#include <chrono>
#include <thread>

#include "engine/base/files.h"
#include "engine/device/platform.h"
#include "engine/run/frame_loop.h"
#include "game/services/app/application.h"
#include "game/services/data/auth_service.h"
#include "game/services/data/server_installer.h"
#include "game/services/server/app_api.h"
#include "game/services/server/endpoints.h"
#include "standin/names.h"
#include "standin/world.h"

namespace standin {

// One run of the program, without its screens.
struct Client {
  // The handlers are subscribed before the first request goes out, so that an event it raises
  // finds them. They capture this, so a Client has to stay where it was built: in a copy they
  // would still write to the old one. The closing Ask waits for its answer, but what it returns is
  // dropped.
  Client(const World& world, const std::string& folder) : platform({.hasNetwork = true, .folder = folder}) {
    SetDataDirectory(folder);
    World::ConsentInBrowser(platform);
    Sdk().servers = World::PlatformOf(world.Settings());
    StartServerClient(Application::Services(), world.Settings());
    for (const auto& [event, name] : {std::pair{APIEvent::AppMaintenanceEvent, "maintenance"},
                                      {APIEvent::SessionInvalidEvent, "invalid session"},
                                      {APIEvent::AccountBanEvent, "ban"},
                                      {APIEvent::AppUpdateEvent, "update"},
                                      {APIEvent::TembrilTokenOtherIdEvent, "another player"},
                                      {APIEvent::MasterUpdateErrorEvent, "master"}}) {
      subscriptions.push_back(AppAPI::Subscribe(event, [this, name = name](const APIEventArgs& args) {
        outcome = name;
        goOn = args.Callback;
      }));
    }
    Ask(Endpoints::GetStaticDataAPI());
  }

  // Throws after 30 seconds of real time, so that waiting for something that never comes ends in a
  // failure instead of a hang. If isDone already holds, no frame is run.
  void RunUntil(const std::function<bool()>& isDone) {
    const auto limit = std::chrono::steady_clock::now() + std::chrono::seconds(30);
    while (!isDone()) {
      if (std::chrono::steady_clock::now() > limit) throw std::runtime_error("Nothing has happened");
      // While a request is under way the frames hardly advance: a thousand of them add up to 0.1.
      // Otherwise each advances by 0.1, so delays counted in frame time pass quickly.
      loop.Frame(AppAPI::RequestsUnderWay() ? 0.0001f : 0.1f);
      std::this_thread::sleep_for(std::chrono::microseconds(200));
    }
  }
  // "ok", the status of a failure, or an event.
  std::string Outcome() {
    RunUntil([this] { return !outcome.empty(); });
    // Emptied on reading, so that the next call waits for something new instead of returning this
    // outcome again.
    return std::exchange(outcome, "");
  }
  AuthService::Success Succeed() {
    return [this] { outcome = "ok"; };
  }
  APIFailure Fail() {
    return [this](const APIError& error) { outcome = EnumName(error.Status), message = error.Message; };
  }

  template <class T>
  T Await(Task<T> task) {
    RunUntil([&] { return task.IsDone(); });
    // A failure is thrown first, so the value is read only from a task that has succeeded.
    task.Operation()->ThrowIfFailed();
    if constexpr (!std::is_void_v<T>) return *task.Operation()->value;
  }

  std::string Ask(const APIRequest& request) {
    // After a failure data still holds the answer to an earlier request, so the returned text has
    // to be looked at before data is read, as Name does.
    request.Send([this](const JsonNode& answer) { data = answer, outcome = "ok"; }, Fail());
    return Outcome();
  }
  std::string LogIn() {
    auth.RetrieveSession(false, Succeed(), Fail());
    return Outcome();
  }
  std::string MoveHere(ChangeDeviceType provider) {
    auth.RetreiveSessionWithChangeDeviceType(provider, std::nullopt, false, Succeed(), Fail());
    return Outcome();
  }
  std::string Name() {
    const std::string result = Ask(Endpoints::GetUserDataAPI());
    return result == "ok" ? std::string(data["user_name"].Value()) : result;
  }
  DesktopServerSdk& Sdk() { return StandIn<DesktopServerSdk>(platform.serverSdk); }

  FrameLoop loop;
  Platform platform;
  AuthService auth;
  std::vector<Subscription> subscriptions;
  std::string outcome, message;  // the second: what the player reads of the last failure
  JsonNode data;
  std::function<void()> goOn;
};

}  // namespace standin
