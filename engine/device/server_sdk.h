// The library of the platform that knows the players and takes their money.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

struct ServerSdkSettings {
  std::string sdkType, sdkVersionNumber;
  int serverMode = 0;
  std::string gameId, commonKey;
  int paymentType = 0;
};

class ServerSdk {
 public:
  virtual ~ServerSdk() = default;

  // Gets each answer: "12:{...}", the callback id, a colon and JSON text. Called on any thread, and sometimes before
  // the call that is answered has returned.
  using Receiver = std::function<void(bool isSuccess, const std::string& message)>;

  std::function<void(const std::string& url)> onLaunchUrl;  // by which another program has opened this one; any thread

  virtual bool Initialize(const ServerSdkSettings& settings) = 0;
  virtual void SetReceiver(Receiver receiver) = 0;
  virtual void Pause() = 0;
  virtual void Resume() = 0;
  virtual void Finish() = 0;  // no answers afterwards
  virtual void SetActiveGameId(const std::string& gameId) = 0;
  virtual std::string GetConnectingGameId() = 0;

  // By the name of an entry point, such as "TembrilPaymentPurchase". The parameters are JSON text, or empty. With
  // callback id 0 no answer is wanted. Returns a call id from 1 on, or 0 when the library is not initialized.
  virtual int Call(std::string_view entryPoint, int callbackId, const std::string& parameters) = 0;
  virtual void CancelCall(int callId) = 0;
};

// Answers from a worker, as the real library would. Who plays on this device is kept in a file; whatever concerns goods
// and money is asked of the platform's servers, for which a stand-in exists too.
class DesktopServerSdk : public ServerSdk {
 public:
  explicit DesktopServerSdk(std::string file);
  ~DesktopServerSdk() override;

  int playerId = 1001;  // of new players
  float delaySeconds = 0;
  std::vector<std::string> log;  // the calls without answer: "TembrilAdSendResumeEvent {...}"
  std::string servers;           // their address; without one their calls fail as without a network

  // The next call of the entry point fails with this: an HTTP status or 600 and above, and a name such as
  // "PURCHASING_CANCELLED".
  void FailNext(const std::string& entryPoint, int responseCode, const std::string& errorCode);

  bool Initialize(const ServerSdkSettings& settings) override;
  void SetReceiver(Receiver receiver) override;
  void Pause() override {}
  void Resume() override {}
  void Finish() override;
  void SetActiveGameId(const std::string& gameId) override;
  std::string GetConnectingGameId() override;
  int Call(std::string_view entryPoint, int callbackId, const std::string& parameters) override;
  void CancelCall(int callId) override;

 private:
  struct Platform;
  std::shared_ptr<Platform> platform_;
};

}  // namespace engine
