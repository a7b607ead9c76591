#include "engine/base/folder_hold.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>

#include "engine/base/files.h"

namespace engine {

// A disk that knows no locks lets everybody in. Other users cannot open the file, and so cannot hold it.
FolderHold::FolderHold(const std::string& folder) {
  MakeDirectory(folder);
  lock_ = open((folder + "/in_use").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
  if (lock_ >= 0) fchmod(lock_, 0600);  // older versions have left it open
  isMine_ = lock_ < 0 || flock(lock_, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK;
}

FolderHold::~FolderHold() {
  if (lock_ >= 0) close(lock_);
}

}  // namespace engine
