// Answers that are kept for a short time, so that going back and forth between screens does not ask the server again.
// An entry ends with its lifetime, at the top of the hour, or when a feature removes it. Every hit hands out the same
// object: what a screen changes in it, the next one sees.
//
//   std::shared_ptr<VsCpuModel> menu = co_await VsCpuAPICache().RetrieveAsync<ReadNow<VsCpuModel>>();
//   APICacheTable::Unset(APICacheKeys::VS_CPU);
//
// An APICache asks plainly. What tells news once is asked for with AskForNews (paying.h), and AsyncAPICache keeps it.
#pragma once

#include <any>
#include <array>
#include <functional>
#include <memory>
#include <span>
#include <string>
#include <string_view>

#include "game/services/server/api_request.h"

namespace game {

struct APICacheKey {
  std::string_view Key;
  int Minutes;
};

namespace APICacheKeys {

inline constexpr APICacheKey CUSTOM_BATTLE_PICK_UP{"custombattle_pick_up", 1};
inline constexpr APICacheKey CUSTOM_BATTLE_RESERVATION_LIST{"custombattle_reservation_list", 5};
inline constexpr std::array CUSTOM_BATTLES{CUSTOM_BATTLE_PICK_UP, CUSTOM_BATTLE_RESERVATION_LIST};
inline constexpr APICacheKey QUEST{"quest", 5};
inline constexpr APICacheKey CARD_BOX_INFO{"card_box_info", 5};
inline constexpr APICacheKey CAN_EVOLUTION{"can_evolution", 1};
inline constexpr APICacheKey CARD_TRADE_SHOP_CARDLIST{"cardtradeshop_cardlist", 5};

inline constexpr APICacheKey BATTLE_HEPLER{"BATTLE_HEPLER", 2};
inline constexpr APICacheKey GACHA_LIST{"GACHA_LIST", 5};
inline constexpr APICacheKey GET_ASSET_UPDATE{"GET_ASSET_UPDATE", 2};
inline constexpr APICacheKey NEWS_UPDATE{"NEWS_UPDATE", 0};
inline constexpr APICacheKey TOP_INFO{"TOP_INFO", 1};
inline constexpr APICacheKey VC_ITEM_LIST{"VC_ITEM_LIST", 2};
inline constexpr APICacheKey VS_CPU{"VS_CPU", 5};
inline constexpr APICacheKey VS_PLAYER{"VS_PLAYER", 5};

}  // namespace APICacheKeys

struct APICacheInfo {
  double CachedTime = 0;  // the server's
  std::any CachedData;    // a std::shared_ptr to the record
  JsonNode Answer = {};   // that an APICache has made it from
};

namespace APICacheTable {

void Set(std::string_view key, APICacheInfo info);
void Unset(std::string_view key);
inline void Unset(const APICacheKey& key) {
  Unset(key.Key);
}
void Unsets(std::span<const APICacheKey> keys);
void UnsetAll();

const APICacheInfo* Info(std::string_view key);  // until the table changes
double CachedTime(std::string_view key);         // 0 when there is none
bool KeyExists(std::string_view key);
bool Required(const APICacheKey& key);  // missing or expired

// Expired or not. Another type than was stored is an error.
template <class T>
std::shared_ptr<T> CachedData(std::string_view key) {
  const APICacheInfo* info = Info(key);
  return info ? std::any_cast<std::shared_ptr<T>>(info->CachedData) : nullptr;
}

}  // namespace APICacheTable

// One request and where its answer is kept. A failure also removes what was there.
class APICache {
 public:
  // Whether an entry must be fetched again; nothing leaves it to its age.
  using Rule = std::optional<bool> (*)(const APICacheInfo& cached);
  APICache(const APICacheKey& key, APIRequest request, Rule rule = nullptr);

  // T is made from the answer's data, and may be JsonNode. A hit calls back before this returns.
  template <class T>
  void Retrieve(std::function<void(std::shared_ptr<T>)> success, APIFailure failure) const {
    Fetch([](const JsonNode& data) { return std::any(std::make_shared<T>(data)); },
          [success = std::move(success)](const std::any& record) {
            if (success) success(std::any_cast<std::shared_ptr<T>>(record));
          },
          std::move(failure));
  }
  template <class T>
  Task<std::shared_ptr<T>> RetrieveAsync() const {
    CompletionSource<std::shared_ptr<T>> source;
    Retrieve<T>([source](std::shared_ptr<T> record) { source.SetResult(std::move(record)); },
                APIRequest::FailureOf(source.GetTask().Operation()));
    return source.GetTask();
  }

  const std::string& Key() const { return key_; }
  bool Required() const;
  bool HasCache() const { return APICacheTable::KeyExists(key_); }
  void Clear() const { APICacheTable::Unset(key_); }

 private:
  void Fetch(std::any (*make)(const JsonNode&), std::function<void(const std::any&)> success, APIFailure failure) const;

  std::string key_;
  int minutes_;
  APIRequest request_;
  Rule rule_;
};

APICache BattleHelperAPICache();
APICache ColosseumInfoAPICache(std::string_view colosseumId);
APICache ColosseumChallengeAPICache(std::string_view colosseumId);
APICache ColosseumRentalInfoAPICache(std::string_view colosseumId);
APICache GachaListAPICache();  // also fetched again when a gacha is about to end or to open, or a draw has changed it
APICache GetAssetUpdateAPICache();
APICache GetNewsAPICache();
APICache TopInfoAPICache();
APICache VCItemListAPICache();
APICache VsCpuAPICache();
APICache VsPlayerAPICache();

void SetResultGachaListHash(std::string hash);  // of a draw's result; the next retrieval of the list uses it up

namespace ColosseumAPICaches {

void UnsetAll(std::string_view colosseumId);
void UnsetCallenge(std::string_view colosseumId);
void UnsetRental(std::string_view colosseumId);

}  // namespace ColosseumAPICaches

// For records that take more than one request's answer. A failure leaves what was there.
namespace AsyncAPICache {

void Store(const APICacheKey& key, std::any record);  // at the time of the last answer

template <class T>
Task<std::shared_ptr<T>> RetrieveAsync(APICacheKey key, std::function<Task<T>()> retriever) {
  if (!APICacheTable::Required(key)) co_return APICacheTable::CachedData<T>(key.Key);
  T record = co_await retriever();
  auto shared = std::make_shared<T>(std::move(record));
  Store(key, shared);
  co_return shared;
}

}  // namespace AsyncAPICache
}  // namespace game
