/*
 * Keeps small texts and JSON trees in files. The functions of AppCache do the reading and writing,
 * with errors caught in Reporting. UserCache holds one user's tree in memory: InitWithUserId loads
 * it, changes mark it dirty, and Save writes it. SortCache holds a tree for the device and writes
 * it with each change.
 */
#include "game/services/app/app_cache.h"

#include <utility>

#include "engine/base/files.h"
#include "engine/base/number_text.h"
#include "engine/run/loop_state.h"
#include "game/base/crash_report.h"
#include "game/services/app/application_persistent_data_path.h"

namespace game {

namespace AppCache {
namespace {

// Catches std::runtime_error and what derives from it; other exceptions pass through.
template <class Work>
void Reporting(Work work) {
  try {
    work();
  } catch (const std::runtime_error& error) {  // of a file, or of its JSON
    CrashReportHelper::LogException(error);
  }
}

}  // namespace

std::string GetUserPersistancePath(std::uint64_t userId, std::string_view fileName) {
  return JoinPath(ApplicationPersistentDataPath::Path() + "/" + NumberText(userId), fileName);
}

std::string GetDevicePersistancePath(std::string_view fileName) {
  return JoinPath(ApplicationPersistentDataPath::Path() + "/common", fileName);
}

void Save(const std::string& path, std::string_view data) {
  Reporting([&] { WriteFile(path, data); });
}

// An empty file counts as a missing one, and after an error text is still empty, so all three give
// the default.
std::string Restore(const std::string& path, std::string_view defaultValue) {
  std::string text;
  Reporting([&] {
    if (FileExists(path)) text = ReadFile(path);
  });
  return text.empty() ? std::string(defaultValue) : text;
}

// JSON of another kind, such as "[1]", is dropped for an empty object, so callers can add members
// at once.
JsonNode RestoreObject(const std::string& path) {
  JsonNode node;
  Reporting([&] { node = JsonNode::Parse(Restore(path, "{}")); });
  return node.Kind() == JsonKind::Object ? node : JsonNode::Object();
}

void Delete(const std::string& path) {
  Reporting([&] { DeleteFile(path); });
}

}  // namespace AppCache

namespace UserCache {
namespace {

constexpr std::string_view JSON_FILE_NAME = "user_cache.json";

struct AppCacheState {
  std::uint64_t userId = 0;
  JsonNode groups;  // missing before a login
  bool isDirty = false;
};

AppCacheState& Shared() {
  return LoopState<AppCacheState>();
}

std::string PathOf(std::uint64_t userId) {
  return AppCache::GetUserPersistancePath(userId, JSON_FILE_NAME);
}

}  // namespace

void InitWithUserId(std::uint64_t userId) {
  // Loading again would lose changes not yet saved. For another user the state is replaced without
  // being written, so Save has to come before.
  if (userId == Shared().userId) return;
  const JsonNode groups = AppCache::RestoreObject(PathOf(userId));
  Shared() = {userId, groups, groups.Count() == 0};  // a damaged file is replaced at the next Save
}

void Save() {
  AppCacheState& state = Shared();
  // Without a change since the last Save no file is touched.
  if (std::exchange(state.isDirty, false)) AppCache::Save(PathOf(state.userId), state.groups.Write());
}

// For the current user the memory is emptied as well, or the next Save would bring the old values
// back. The new state isn't dirty, so no file appears until something is added.
void DeleteCacheFile(std::uint64_t userId) {
  if (userId == 0) return;
  AppCache::Delete(PathOf(userId));
  if (userId == Shared().userId) Shared() = {userId, JsonNode::Object()};
}

// An equal value is skipped so that it doesn't cause a write.
void Add(std::string_view group, std::string_view key, std::string_view value) {
  if (!IsEqualValue(group, key, value)) AddNode(group, key, value);
}

void AddNode(std::string_view group, std::string_view key, JsonNode node) {
  AppCacheState& state = Shared();
  if (state.groups == nullptr || node == nullptr) return;
  // A group that is missing or holds something else becomes an empty object first.
  if (state.groups[group].Kind() != JsonKind::Object) state.groups.Set(group, JsonNode::Object());
  JsonNode(state.groups[group]).Set(key, std::move(node));
  state.isDirty = true;
}

// Numbers are stored as text, which AsInt and GetDouble parse; a text that is no number gives
// their default.
void SetDouble(std::string_view group, std::string_view key, double value) {
  Add(group, key, NumberText(value));
}

void Remove(std::string_view group, std::string_view key) {
  JsonNode values = Shared().groups[group];
  if (values.Has(key)) Shared().isDirty = values.Remove(key);
}

void RemoveGroup(std::string_view group) {
  if (Shared().groups.Has(group)) Shared().isDirty = Shared().groups.Remove(group);
}

std::optional<std::string> Get(std::string_view group, std::string_view key) {
  const JsonNode value = GetNode(group, key);
  return value == nullptr ? std::nullopt : std::optional<std::string>(value.Value());
}

JsonNode GetNode(std::string_view group, std::string_view key) {
  return Shared().groups[group][key];
}

std::vector<std::string> GetKeys(std::string_view group) {
  std::vector<std::string> keys;
  for (const JsonMember& member : Shared().groups[group].Members()) keys.emplace_back(member.Key());
  return keys;
}

int AsInt(std::string_view group, std::string_view key, int defaultValue) {
  return TryReadNumber<int>(GetNode(group, key).Value()).value_or(defaultValue);
}

double GetDouble(std::string_view group, std::string_view key, double defaultValue) {
  return TryReadNumber<double>(GetNode(group, key).Value()).value_or(defaultValue);
}

bool IsEqualValue(std::string_view group, std::string_view key, std::string_view value) {
  // A missing value equals nothing, not even an empty text, so Add stores an empty text the first
  // time.
  return Get(group, key) == value;
}

bool IsNew(std::string_view group, std::string_view key, double time, bool defaultValue) {
  const double stored = GetDouble(group, key);
  // A stored 0 counts as no time at all. With 100 stored, 200 gives true and 100 gives false.
  return stored == 0 ? defaultValue : stored < time;
}

bool IsNew(std::string_view group, std::string_view key, double time, double defaultValue) {
  return GetDouble(group, key, defaultValue) < time;
}

}  // namespace UserCache

namespace SortCache {
namespace {

// path must stay first, since orders is read from it during initialisation.
struct Choices {
  std::string path = AppCache::GetDevicePersistancePath("card_sort.json");
  JsonNode orders = AppCache::RestoreObject(path);
};

}  // namespace

std::string Get(std::string_view key) {
  return std::string(LoopState<Choices>().orders[key].Value());
}

void Set(std::string_view key, std::string_view value) {
  // A list never sorted reads as empty, so setting an empty order for it writes nothing.
  if (Get(key) == value) return;
  Choices& choices = LoopState<Choices>();
  AppCache::Save(choices.path, choices.orders.Set(key, value).Write());
}

// Clears file and memory together; otherwise the next Set would write the old orders again.
void Reset() {
  Choices& choices = LoopState<Choices>();
  AppCache::Delete(choices.path);
  choices.orders = JsonNode::Object();
}

}  // namespace SortCache
}  // namespace game
