// The small files that the program keeps on the device. No error of a file escapes: it is reported, a file that cannot
// be read counts as missing, and a failed write leaves the old file.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/json.h"
#include "game/base/names.h"

namespace game {

namespace AppCache {

std::string GetUserPersistancePath(std::uint64_t userId, std::string_view fileName);
std::string GetDevicePersistancePath(std::string_view fileName);

// For any thread.
void Save(const std::string& path, std::string_view data);
std::string Restore(const std::string& path, std::string_view defaultValue = {});
JsonNode RestoreObject(const std::string& path);  // an empty one when the file holds none
void Delete(const std::string& path);

}  // namespace AppCache

// Values of the user who is logged in, by group and key. They stay in memory until Save. Before a login nothing is
// stored and everything reads as missing.
namespace UserCache {

void InitWithUserId(std::uint64_t userId);  // nothing for the current user
void Save();
void DeleteCacheFile(std::uint64_t userId);

void Add(std::string_view group, std::string_view key, std::string_view value);
void AddNode(std::string_view group, std::string_view key, JsonNode node);
void SetDouble(std::string_view group, std::string_view key, double value);
void Remove(std::string_view group, std::string_view key);
void RemoveGroup(std::string_view group);

std::optional<std::string> Get(std::string_view group, std::string_view key);
JsonNode GetNode(std::string_view group, std::string_view key);  // who changes it stores it again
std::vector<std::string> GetKeys(std::string_view group);
int AsInt(std::string_view group, std::string_view key, int defaultValue);
double GetDouble(std::string_view group, std::string_view key, double defaultValue = 0);
bool IsEqualValue(std::string_view group, std::string_view key, std::string_view value);

// Whether the stored time is earlier than `time`. Where there is none: the answer, or the time to assume.
bool IsNew(std::string_view group, std::string_view key, double time, bool defaultValue);
bool IsNew(std::string_view group, std::string_view key, double time, double defaultValue);

}  // namespace UserCache

// The order last chosen in each list, for every user of the device. A change is written at once.
namespace SortCache {

std::string Get(std::string_view key);  // empty for a list that was never sorted
void Set(std::string_view key, std::string_view value);
void Reset();

}  // namespace SortCache
}  // namespace game
