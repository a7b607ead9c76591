// Keeps the masters up to date: the server names the address of the one to use, and a new address is a new master.
#pragma once

#include <optional>
#include <string>
#include <utility>

#include "engine/base/files.h"
#include "engine/net/http.h"
#include "engine/run/task.h"
#include "game/services/data/master_file.h"

namespace game {

struct ProfileCardRegistries;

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

// Keeps one master, with a copy on the device and the address from which that came.
class MasterLoader {
 public:
  virtual ~MasterLoader() = default;

  // Ends when the registries hold the master of that address, or fails. Nobody may read them meanwhile. Calls that
  // overlap are carried out one after another.
  Task<> UpdateMasters(std::string path);

  // The next UpdateMasters downloads. The registries keep what they hold.
  void Delete();

 protected:
  MasterLoader(MasterLoadUseCase& files, std::string masterFile, std::string pathFile);

  // Reads the master at `path`, and has a worker hand it to `fill` and keep the copy.
  template <class Record, class Fill>
  Task<> Load(std::string path, bool persist, Fill fill);

 private:
  virtual Task<> Update(std::string path, bool persist) = 0;
  Task<> UpdateAfter(std::shared_ptr<TaskState> earlier, std::string path);
  Task<> BringIn(std::string path);
  Task<> ReadStored(std::string digest);

  MasterLoadUseCase& files_;
  const std::string masterFile_;
  const std::string pathFile_;
  std::optional<MasterPath> masterPath_;
  bool isInitialized_ = false;  // the registries hold the master of masterPath_
  int deletions_ = 0;
  std::shared_ptr<TaskState> lastUpdate_;
};

// These keep their copies in `directory`. All must outlive the frame loop's workers.

class CardMasterLoader final : public MasterLoader {
 public:
  CardMasterLoader(MasterRegistries& registries, MasterLoadUseCase& files, const std::string& directory);

 private:
  Task<> Update(std::string path, bool persist) override;

  MasterRegistries& registries_;
};

class ProfileCardMasterLoader final : public MasterLoader {
 public:
  ProfileCardMasterLoader(ProfileCardRegistries& registries, MasterLoadUseCase& files, const std::string& directory);

 private:
  Task<> Update(std::string path, bool persist) override;

  ProfileCardRegistries& registries_;
};

}  // namespace game
