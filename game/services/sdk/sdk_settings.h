// By what the platform and the sign-in providers know this game.
#pragma once

#include <string>

namespace game {

struct SdkSettings {
  enum class ServerMode { SANDBOX = 0, PRODUCTION = 1 };
  enum class PaymentType { MIXED = 0, V1 = 1, V2 = 2 };

  ServerMode Mode = ServerMode::PRODUCTION;
  PaymentType Payment = PaymentType::MIXED;
  std::string GameId, CommonKey;

  std::string LineChannelId, GoogleClientId;
  std::string TwitterClientId;
  std::string TwitterHost, TwitterApiHost, FacebookHost, LineHost;  // as "https://example.com"
};

}  // namespace game
