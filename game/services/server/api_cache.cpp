/*
 * Keeps server answers in one table per loop and decides when they must be asked for again. An
 * APICache joins a key, a lifetime and a request: Fetch hands out the stored record while it is
 * valid, and otherwise sends the request, stores the new record and then calls back. A rule, such
 * as the one for the gacha list, can overrule the age of an entry. Times are the server's, in
 * milliseconds.
 */
#include "game/services/server/api_cache.h"

#include <algorithm>
#include <map>

#include "engine/run/loop_state.h"
#include "game/base/text/json_node_utils.h"
#include "game/base/time/date_time_utils.h"
#include "game/services/server/api_clock.h"
#include "game/services/server/endpoints.h"

namespace game {
namespace {

struct Caches {
  std::map<std::string, APICacheInfo, std::less<>> entries;
  std::string resultGachaListHash;
};

Caches& SharedCaches() {
  return LoopState<Caches>();
}

bool IsRequiredGacha(const JsonNode& gacha, double now) {
  const double end = JsonNodeUtils::ToValue(gacha["to_time"], -1.0);
  const double opening = JsonNodeUtils::ToValue(gacha["from_time"], -1.0);  // only told while it is locked
  // Without a from_time, opening is -1 and the second test is off. With one, the stored entry
  // still shows the gacha as locked, so it is outdated as soon as that time has come.
  return DateTimeUtils::IsSoon(now, end, 5) || (opening > -1 && opening <= now);
}

std::optional<bool> IsGachaListRequired(const APICacheInfo& list) {
  const auto isRequired = [&](const JsonNode& gacha) { return IsRequiredGacha(gacha, APIClock::Now()); };
  if (std::ranges::any_of(list.Answer["gacha"].Items(), isRequired)) return true;
  // The exchange empties the hash, so one draw is compared once. When a gacha above has already
  // forced a fetch, the hash stays for the next check.
  const std::string hash = std::exchange(SharedCaches().resultGachaListHash, {});
  // Equal hashes give false rather than nothing, which makes this retrieval a hit even if the
  // entry is past its age.
  return hash.empty() ? std::nullopt : std::optional(hash != list.Answer["gacha_list_hash"].Value());
}

APICache ColosseumCache(std::string prefix, std::string_view colosseumId, APIRequest request) {
  // The id becomes part of the key: "COLOSSEUM_INFO" and "7" give "COLOSSEUM_INFO7", kept for 1
  // minute. The view into prefix lasts long enough because the constructor copies it.
  return {{prefix.append(colosseumId), 1}, std::move(request)};
}

}  // namespace

namespace APICacheTable {

void Set(std::string_view key, APICacheInfo info) {
  SharedCaches().entries.insert_or_assign(std::string(key), std::move(info));
}

void Unset(std::string_view key) {
  SharedCaches().entries.erase(std::string(key));
}

void Unsets(std::span<const APICacheKey> keys) {
  for (const APICacheKey& key : keys) Unset(key);
}

void UnsetAll() {
  // Pointers from Info are dead after this. A request still under way is not stopped and stores
  // its answer when it arrives.
  SharedCaches().entries.clear();
}

const APICacheInfo* Info(std::string_view key) {
  const auto found = SharedCaches().entries.find(key);
  return found == SharedCaches().entries.end() ? nullptr : &found->second;
}

double CachedTime(std::string_view key) {
  return KeyExists(key) ? Info(key)->CachedTime : 0;
}

bool KeyExists(std::string_view key) {
  return Info(key) != nullptr;
}

bool Required(const APICacheKey& key) {
  const APICacheInfo* info = Info(key.Key);
  const double now = APIClock::Now();
  // The hour counts as well as the age: with 5 minutes (300,000 ms), an entry from 10:58 is still
  // expired at 11:01.
  return !info || now - info->CachedTime > key.Minutes * 60'000.0 || !DateTimeUtils::IsSameHour(info->CachedTime, now);
}

}  // namespace APICacheTable

APICache::APICache(const APICacheKey& key, APIRequest request, Rule rule)
    : key_(key.Key), minutes_(key.Minutes), request_(std::move(request)), rule_(rule) {}

bool APICache::Required() const {
  const APICacheInfo* cached = APICacheTable::Info(key_);
  // The rule needs an entry to judge, so it is skipped when there is none, and the table then
  // reports the key as required.
  const std::optional<bool> ruled = cached && rule_ ? rule_(*cached) : std::nullopt;
  return ruled ? *ruled : APICacheTable::Required({key_, minutes_});
}

void APICache::Fetch(std::any (*make)(const JsonNode&), std::function<void(const std::any&)> success,
                     APIFailure failure) const {
  // Info cannot be null here, since a missing entry is always required. The record is copied
  // first, so the callback may change the table.
  if (!Required()) return success(std::any(APICacheTable::Info(key_)->CachedData));
  request_.Send(
      [key = key_, make, success = std::move(success)](const JsonNode& data) {
        const std::any record = make(data);
        // Stored before the callback, so that a screen opened from it already finds the entry. If
        // make throws, nothing is stored.
        APICacheTable::Set(key, {APIClock::LastServerTime(), record, data});
        success(record);
      },
      [key = key_, failure = std::move(failure)](const APIError& error) {
        // Removed before the failure is reported, so a retry from that callback sends a new
        // request.
        APICacheTable::Unset(key);
        if (failure) failure(error);
      });
}

APICache BattleHelperAPICache() {
  return {APICacheKeys::BATTLE_HEPLER, Endpoints::BattleHelperAPI()};
}
APICache ColosseumInfoAPICache(std::string_view colosseumId) {
  return ColosseumCache("COLOSSEUM_INFO", colosseumId, Endpoints::ColosseumInfoAPI(colosseumId));
}
APICache ColosseumChallengeAPICache(std::string_view colosseumId) {
  return ColosseumCache("CHALLENGE_INFO", colosseumId, Endpoints::ColosseumChallengeAPI(colosseumId));
}
APICache ColosseumRentalInfoAPICache(std::string_view colosseumId) {
  return ColosseumCache("RENTAL_INFO", colosseumId, Endpoints::RentalInfoAPI(colosseumId));
}
APICache GachaListAPICache() {
  return {APICacheKeys::GACHA_LIST, Endpoints::GachaListAPI(), IsGachaListRequired};
}
APICache GetAssetUpdateAPICache() {
  return {APICacheKeys::GET_ASSET_UPDATE, Endpoints::GetAssetUpdateAPI()};
}
APICache GetNewsAPICache() {
  return {APICacheKeys::NEWS_UPDATE, Endpoints::GetNewsAPI()};
}
APICache TopInfoAPICache() {
  return {APICacheKeys::TOP_INFO, Endpoints::TopInfoAPI()};
}
APICache VCItemListAPICache() {
  return {APICacheKeys::VC_ITEM_LIST, Endpoints::VCItemListAPI()};
}
APICache VsCpuAPICache() {
  return {APICacheKeys::VS_CPU, Endpoints::VsCpuAPI()};
}
APICache VsPlayerAPICache() {
  return {APICacheKeys::VS_PLAYER, APIRequest("/battle/vsplayer")};
}

void SetResultGachaListHash(std::string hash) {
  SharedCaches().resultGachaListHash = std::move(hash);
}

void ColosseumAPICaches::UnsetAll(std::string_view colosseumId) {
  // The cache object is built just for its key; Clear sends nothing.
  ColosseumInfoAPICache(colosseumId).Clear();
  UnsetCallenge(colosseumId);
  UnsetRental(colosseumId);
}

void ColosseumAPICaches::UnsetCallenge(std::string_view colosseumId) {
  ColosseumChallengeAPICache(colosseumId).Clear();
}

void ColosseumAPICaches::UnsetRental(std::string_view colosseumId) {
  ColosseumRentalInfoAPICache(colosseumId).Clear();
}

void AsyncAPICache::Store(const APICacheKey& key, std::any record) {
  // Answer stays empty, so a rule that reads it, like the gacha list's, has nothing to go by in
  // such an entry.
  APICacheTable::Set(key.Key, {APIClock::LastServerTime(), std::move(record)});
}

}  // namespace game
