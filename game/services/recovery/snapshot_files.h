// Where a user's interrupted battles are kept: one file for quests and one for online battles, each with the latest
// snapshot alone.
#pragma once

#include <atomic>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>

#include "game/base/names.h"

namespace engine {
class Workers;
}

namespace game {

enum class GameMode;

// A write that may still be under way.
class SerializeWorker {
 public:
  explicit SerializeWorker(std::string serialized = {}) : Serialized(std::move(serialized)) {}

  const std::string Serialized;  // empty: nothing is written

  bool IsComp() const { return isComp_; }  // from any thread
  void Complete() { isComp_ = true; }

 private:
  std::atomic<bool> isComp_ = false;
};

// For the main thread. Failures are reported and cost no more than the file. Of several writes the last one asked for
// stays, whichever thread is faster, and a deleted file does not come back.
class SnapshotFiles {
 public:
  SnapshotFiles(const std::string& dataDirectory, std::uint64_t userId, Workers& workers);  // which outlive this

  // `mode`: QUEST, or any other for the online file.
  bool Exists(GameMode mode) const;
  std::optional<std::string> Load(GameMode mode) const;
  void Delete(GameMode mode);

  // An empty text takes the old file away: it would resume the battle in a wrong place.
  std::shared_ptr<SerializeWorker> Write(GameMode mode, std::string text, bool isAsync);

 private:
  struct File;
  File& Of(GameMode mode) const;

  std::shared_ptr<File> quest_;
  std::shared_ptr<File> online_;
  Workers& workers_;
};

}  // namespace game
