/*
 * Reads a text on a worker thread or through the platform's HTTP client, depending on the path.
 */
#include "game/server/app_api.h"

#include <stdexcept>
#include <utility>

#include "engine/base/files.h"
#include "engine/device/platform.h"
#include "engine/run/workers.h"

namespace game::AppAPI {

Task<std::string> ReadTextAsync(std::string path) {
  if (path.find("://") == std::string::npos) {
    Task<std::string> text = GameWorkers().Compute([path] { return ReadFile(path); });
    co_return co_await text;
  }
  HttpRequest request;
  request.url = path;
  request.allowFile = true;
  const std::shared_ptr<HttpCall> call = GamePlatform().http->Send(std::move(request));
  Task<> end = WaitFor(call);
  co_await end;
  if (call->HasError()) throw std::runtime_error(path + ": " + call->Error());
  co_return call->Body();
}

}  // namespace game::AppAPI
