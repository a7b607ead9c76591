/*
 * Wires the server client at the start of the program. StartServerClient configures it, binds the
 * transport, the move scoring and the masters into the container, and then sets the hooks through
 * which requests reach the session, the debug mode, the static data and the master loaders. In the
 * other direction, small adapters let the loggers and the battle AI send requests without knowing
 * the client. The hooks look up their objects when they are called, not when they are set.
 */
#include "game/services/data/server_installer.h"

#include "engine/device/platform.h"
#include "engine/run/loop_state.h"
#include "game/base/loggers.h"
#include "game/battle/opponent/advanced_game_ai.h"
#include "game/services/app/application_persistent_data_path.h"
#include "game/services/data/master_installer.h"
#include "game/services/data/master_loader.h"
#include "game/services/data/static_data.h"
#include "game/services/data/user_manager.h"
#include "game/services/sdk/tembril.h"
#include "game/services/server/ai_request.h"
#include "game/services/server/api_clock.h"
#include "game/services/server/api_request.h"
#include "game/services/server/server_client.h"

namespace game {
namespace {

class LogServer : public ILogServer {
 public:
  bool HaveValidSession() const override { return UserManager::Instance().HaveValidSession(); }

  // Both ways of logging use the same members but differ in how they are sent: this one as an
  // ordinary request that ignores events, SendLog through the request's own log path.
  void Send(std::string_view path, const JsonNode& data) override {
    APIRequest(path, APIFlags::IGNORE_EVENTS).WithMembers(data).Send();
  }

  void SendLog(std::string_view path, const JsonNode& data) override { APIRequest(path).WithMembers(data).SendLog(); }
};

// The logs go to the server for as long as the frame loop runs.
struct LogConnection {
  // Made by the first LoopState access in StartServerClient. The destructor detaches the server,
  // so that the loggers don't keep it after the loop's state is gone.
  LogConnection() { SetLogServer(std::make_shared<LogServer>()); }
  ~LogConnection() { SetLogServer(nullptr); }
};

class MoveScoringService : public IMoveScoringService {
 public:
  Task<JsonNode> Send(MoveScoringRequest request) override {
    const AIAnswer answer =
        co_await SendAIRequest(InferenceAIAPI(request.ComposedId, request.KifuMode, request.Kifu, request.MasterData));
    // The answer carries its error as a value; here it becomes an exception that still tells a
    // timeout from other failures.
    if (answer.Error) throw AIServerException(answer.Error->Message, answer.IsTimeout);
    co_return answer.ResponseJSON;
  }
};

// The container is captured by reference and asked for the loader at each call, so it must outlive
// the hooks. The two functions are given by position: update first, then delete.
template <class Loader>
ServerClient::MasterHooks HooksOf(Container& container) {
  return {[&container](const std::string& url) { return container.Resolve<Loader>()->UpdateMasters(url); },
          [&container] { container.Resolve<Loader>()->Delete(); }};
}

}  // namespace

void StartServerClient(Container& container, const ServerSettings& settings) {
  ServerClient::Configure(settings);
  // The shared pointer is built on an empty owner, so it counts no references and never deletes
  // the transport. It is valid only while the platform lives.
  container.BindEach<HttpTransport>([](Container&) {
    return std::shared_ptr<HttpTransport>(std::shared_ptr<void>(), GamePlatform().http.get());  // the platform owns it
  });
  container.BindInstance<MoveScoringService, IMoveScoringService>(std::make_shared<MoveScoringService>());
  MasterInstaller(container, {settings.MasterKey, ApplicationPersistentDataPath::Path(), APIClock::Now});

  // Reading the session inside the function means that a renewed one is used from the next call
  // on. The masters are bound above, since the hooks resolve their loaders from the container.
  ServerClient::GetHooks() = {
      .Session = [] { return UserManager::Instance().Session; },
      .IsDebugMode = [] { return StaticData::Instance().DebugModeEnabled; },
      .RegisterStaticData = [](const JsonNode& document) { StaticData::RegisterStaticData(document, APIClock::Now()); },
      .CardMaster = HooksOf<CardMasterLoader>(container),
      .ProfileCardMaster = HooksOf<ProfileCardMasterLoader>(container)};
  LoopState<LogConnection>();
  UserManager::Instance();  // it renews sessions
  // Comes last, so that the hooks and the log connection are in place when the SDK starts.
  TembrilInitializer::InitializeOnStart(settings.Sdk);
}

}  // namespace game
