// Keeps the card master up to date: the server names the address of the one to use, and a new address is a new master.
#pragma once

#include <optional>
#include <string>
#include <utility>

#include "engine/base/files.h"
#include "engine/net/http.h"
#include "engine/run/task.h"
#include "game/services/data/master_file.h"

namespace game {

// Reads and writes single master files, whichever their record.
class MasterLoadUseCase {
 public:
  // `key` is the setting by which the content server enciphers: 16 characters.
  MasterLoadUseCase(HttpTransport& http, std::string key) : http_(http), key_(std::move(key)) {}

  // From a web address, or from "file://" and a path. The record and this must outlive the task. It fails with whatever
  // went wrong, also when the answer takes longer than that much game time.
  template <class T>
  Task<> LoadAsync(std::string path, T& record, float timeoutSeconds) {
    return Load(std::move(path), &record, ValueTypeOf<T>(), timeoutSeconds);
  }

  // May be called from any thread.
  template <class T>
  void Save(const T& data, const std::string& savePath) const {
    Write(EncodeMaster(data, key_), savePath);
  }

 private:
  Task<> Load(std::string path, void* record, const ValueType& type, float timeoutSeconds);
  void DumpLocalCardMasterPathFile(const std::string& path) const;
  static void Write(const std::string& file, const std::string& savePath);

  HttpTransport& http_;
  std::string key_;
};

class CardMasterLoader {
 public:
  // Keeps its copy in `directory`. All must outlive the frame loop's workers.
  CardMasterLoader(MasterRegistries& registries, MasterLoadUseCase& files, const std::string& directory);

  // Ends when the registries hold the master of that address, or fails. Nobody may read them meanwhile. Calls that
  // overlap are carried out one after another.
  Task<> UpdateMasters(std::string path);

  // The next UpdateMasters downloads. The registries keep what they hold.
  void Delete();

 private:
  Task<> UpdateAfter(std::shared_ptr<TaskState> earlier, std::string path);
  Task<> BringIn(std::string path);
  Task<> Update(std::string path, bool persist);

  MasterRegistries& registries_;
  MasterLoadUseCase& files_;
  const std::string localCardMasterFile_;
  const std::string localCardMasterPathFile_;
  std::optional<MasterPath> masterPath_;
  bool isInitialized_ = false;  // the registries hold the master of masterPath_
  int deletions_ = 0;
  std::shared_ptr<TaskState> lastUpdate_;
};

}  // namespace game
