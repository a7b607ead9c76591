// Enciphered files that spare the player the download of his whole collection at every login. A file that is missing,
// damaged or more than a day old counts as empty.
#pragma once

#include <cstdint>
#include <string>
#include <unordered_map>

#include "engine/base/json.h"
#include "game/base/names.h"

namespace game {

class CardBankModel;
class CardBoxSummary;

// The cards of the last list of the card box. A request names them with their hashes, and the server answers with a
// short entry for each that has not changed.
namespace APICardCache {

// What one request has named. It stays with that request.
struct Announcement {
  JsonNode Params;                                  // to send
  std::unordered_map<std::string, JsonNode> Cards;  // by unique id
};

void InitWithUserId(std::uint64_t userId);
Announcement CreateRequestParams(double now);
// The cards of the answer in full. They are the cache from now on.
JsonNode CreateResponseCards(const Announcement& announced, const JsonNode& received, double retrievedServerTime);
void Save(bool isAsync);  // if a card has come in full since the last time
void DeleteCacheFile();   // of the device's last user

}  // namespace APICardCache

// The summary of the card box, and the bank.
namespace UserDataInitializeCache {

void SaveSummary(std::uint64_t userId, const CardBoxSummary& summary);
void SaveCardBank(std::uint64_t userId, const CardBankModel& bank);
CardBoxSummary Summary(std::uint64_t userId);
CardBankModel CardBank(std::uint64_t userId);
void ClearAll(std::uint64_t userId);

}  // namespace UserDataInitializeCache
}  // namespace game
