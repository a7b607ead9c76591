/*
 * Stores a user's battle snapshots in two files, and keeps the changes to each in the order in
 * which they were asked for. Write and Delete draw a rising number from Asked on the calling
 * thread; Change then does the disk work, either at once or on a worker, and skips a change that a
 * later one has overtaken. Asked therefore needs no lock, while done_ is guarded by the mutex.
 */
#include "game/services/recovery/snapshot_files.h"

#include <mutex>

#include "engine/base/files.h"
#include "engine/run/workers.h"
#include "game/base/crash_report.h"
#include "game/battle/setup/game_initiative.h"

namespace game {

struct SnapshotFiles::File : std::enable_shared_from_this<File> {
  explicit File(std::string path) : Path(std::move(path)) {}

  const std::string Path;
  int Asked = 0;  // changes that the main thread wanted

  // An empty text deletes. Does nothing when a later change was faster.
  void Change(int number, const std::string& text) {
    const std::lock_guard lock(mutex_);
    // If a write drew 1 and a deletion drew 2 but ran first, done_ is 2 and the write ends here,
    // so the file stays deleted.
    if (number < done_) return;
    done_ = number;
    try {
      // A write that throws goes on to the deletion below, so no older snapshot is left to be
      // resumed.
      if (!text.empty()) return WriteFile(Path, text);
    } catch (const std::exception& error) {
      CrashReportHelper::LogException(error);
    }
    try {
      DeleteFile(Path);
    } catch (const std::exception& error) {
      CrashReportHelper::LogException(error);
    }
  }

 private:
  std::mutex mutex_;
  int done_ = 0;
};

SnapshotFiles::SnapshotFiles(const std::string& dataDirectory, std::uint64_t userId, Workers& workers)
    : workers_(workers) {
  const std::string directory = dataDirectory + "/" + std::to_string(userId) + "/";
  quest_ = std::make_shared<File>(directory + "questhistory");
  online_ = std::make_shared<File>(directory + "pvphistory");
}

SnapshotFiles::File& SnapshotFiles::Of(GameMode mode) const {
  return mode == GameMode::QUEST ? *quest_ : *online_;
}

bool SnapshotFiles::Exists(GameMode mode) const {
  return FileExists(Of(mode).Path);
}

std::optional<std::string> SnapshotFiles::Load(GameMode mode) const {
  try {
    if (Exists(mode)) return ReadFile(Of(mode).Path);
  } catch (const std::exception& error) {
    CrashReportHelper::LogException(error);
  }
  return {};
}

void SnapshotFiles::Delete(GameMode mode) {
  File& file = Of(mode);
  file.Change(++file.Asked, {});
}

std::shared_ptr<SerializeWorker> SnapshotFiles::Write(GameMode mode, std::string text, bool isAsync) {
  File& file = Of(mode);
  auto worker = std::make_shared<SerializeWorker>(std::move(text));
  // The number is drawn now, not when the worker runs. The captured share keeps the File and its
  // mutex alive after SnapshotFiles is gone.
  auto write = [file = file.shared_from_this(), worker, number = ++file.Asked] {
    file->Change(number, worker->Serialized);
    // Reached for an outdated or failed change too, so IsComp means that the work is over, not
    // that the text is on the disk.
    worker->Complete();
  };
  if (isAsync)
    workers_.Run(write);
  else
    write();
  return worker;
}

}  // namespace game
