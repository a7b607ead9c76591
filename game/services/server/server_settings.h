// Where the servers are and which keys we share with them. None of this is built into the program.
#pragma once

#include <cstdint>
#include <string>

#include "engine/base/json.h"
#include "game/base/loggers.h"
#include "game/definitions/app/application_env.h"
#include "game/services/sdk/sdk_settings.h"

namespace game {

struct AIServiceSettings {
  std::string Host;  // as "https://ai.example.com"
  std::string Key;   // 16 characters
};

struct ServerSettings {
  ApplicationEnv::Settings Env;
  // The first two are 32 hexadecimal digits: a key's 16 bytes, each masked.
  std::string PayloadKey, SessionFileKey;
  std::uint8_t PayloadMask = 0;
  std::string MasterKey;  // 16 characters
  AIServiceSettings MoveScoring, DeckRecommendation;
  std::string WordSearchUrl, VideoSearchUrl;  // for advice after a battle; the query is appended
  std::string HashTagSearchUrl;               // for those of tournaments; likewise
  // Where films lie that a web page may have shown, beside our own domain: below the first, and on hosts of the second.
  std::string FilmFolder, CommunityDomain;
  std::string SupportMail, FeedbackMail;
  std::string MockFolder;  // that holds "Jsons/Dev/mock_api", for the mode WITHOUT_ACCOUNT
  SdkSettings Sdk;
  AttributionSetting Attribution;

  static ServerSettings FromJson(const JsonNode& node);  // raises a FormatError for keys that no cipher takes
  JsonNode ToJson() const;

  // Tells these servers from others. Addresses and keys change; the game's registration at the platform, where its
  // players have their accounts, does not. It can be read by anybody.
  std::string Id() const;
  std::string EarlierId() const;  // older versions went by the key of requests
};

}  // namespace game
