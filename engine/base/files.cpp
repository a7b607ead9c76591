/*
 * Reads, writes, lists and removes files through POSIX calls and std::filesystem, turning failures
 * into exceptions that carry the path and the system's error number. Whole-file writes go to a
 * temporary file that is renamed over the target, so readers meet either the old contents or the
 * new. OutputFile instead writes block by block straight into the final file, and its owner
 * decides when to sync and close. The data directory is a single setting for the process and must
 * be set before it is asked for.
 */
#include "engine/base/files.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <cerrno>
#include <cstring>
#include <filesystem>
#include <utility>

namespace engine {
namespace {

namespace fs = std::filesystem;

// The error number comes as an argument because building the message could change errno.
[[noreturn]] void Fail(std::string_view what, const std::string& path, int error) {
  std::string message = std::string(what) + " \"" + path + "\": " + std::strerror(error);
  if (error == EACCES || error == EPERM || error == EROFS) throw AccessRefusedError(message, path, error);
  throw FileError(message, path, error);
}

void Check(const std::error_code& error, std::string_view what, const std::string& path) {
  if (error) Fail(what, path, error.value());
}

// What it creates is for the player's own eyes.
class Descriptor {
 public:
  Descriptor(const std::string& path, int flags) : number_(::open(path.c_str(), flags | O_CLOEXEC, 0600)) {}
  ~Descriptor() { Close(); }
  Descriptor(const Descriptor&) = delete;
  Descriptor& operator=(const Descriptor&) = delete;

  bool Close() {
    // The number is forgotten before closing, so the destructor cannot close it again, even after
    // a failure. Closing twice counts as success.
    int number = std::exchange(number_, -1);
    return number < 0 || ::close(number) == 0;
  }
  operator int() const { return number_; }

 private:
  int number_;
};

// How many bytes there were; 0 at the file's end.
std::size_t ReadSome(int file, std::span<char> buffer, const std::string& path) {
  for (;;) {
    ssize_t count = ::read(file, buffer.data(), buffer.size());
    if (count >= 0) return static_cast<std::size_t>(count);
    // A signal that interrupts the call is no failure; the read is simply tried again.
    if (errno != EINTR) Fail("Cannot read", path, errno);
  }
}

// An errno value, or 0.
int WriteAll(int file, std::string_view contents) {
  // The system may accept only part of the data, so the loop goes on with the rest.
  while (!contents.empty()) {
    ssize_t count = ::write(file, contents.data(), contents.size());
    if (count >= 0)
      contents.remove_prefix(static_cast<std::size_t>(count));
    else if (errno != EINTR)
      return errno;
  }
  return 0;
}

// Each write has a temporary file of its own beside the final one.
std::string TemporaryName(const std::string& path) {
  // The process number keeps programs apart and the atomic counter keeps threads apart: "a.txt"
  // may become "a.txt.812-3.tmp".
  static std::atomic<unsigned> number = 0;
  return path + "." + std::to_string(::getpid()) + "-" + std::to_string(++number) + ".tmp";
}

std::string& DataDirectoryPath() {
  static std::string path;
  return path;
}

}  // namespace

FileError::FileError(const std::string& what, std::string path, int systemError)
    : std::runtime_error(what), path_(std::move(path)), systemError_(systemError) {}

std::string ReadFile(const std::string& path) {
  Descriptor file(path, O_RDONLY);
  if (file < 0) Fail("Cannot open", path, errno);
  struct stat status {};
  if (::fstat(file, &status) != 0) Fail("Cannot read", path, errno);

  // The extra byte leaves room for the read that finds the end: a file of 10 bytes fills 10 of 11,
  // and the next read returns 0 without growing the buffer. It also keeps the buffer from being
  // empty, when a read would return 0 at once and look like the end.
  std::string contents(static_cast<std::size_t>(std::max<off_t>(status.st_size, 0)) + 1, '\0');
  std::size_t length = 0;
  while (std::size_t count = ReadSome(file, std::span(contents).subspan(length), path)) {
    length += count;
    if (length == contents.size()) contents.resize(2 * length);  // some files are longer than they say
  }
  contents.resize(length);
  return contents;
}

// The view given to take points into buffer and holds only until the next block overwrites it.
// Blocks may be shorter than the buffer, which must not be empty, or nothing is read at all.
void ReadBlocks(const std::string& path, std::span<char> buffer, const std::function<void(std::string_view)>& take) {
  Descriptor file(path, O_RDONLY);
  if (file < 0) Fail("Cannot open", path, errno);
  while (std::size_t count = ReadSome(file, buffer, path)) take({buffer.data(), count});
}

void WriteFile(const std::string& path, std::string_view contents) {
  if (std::string directory = fs::path(path).parent_path(); !directory.empty()) MakeDirectory(directory);
  std::string temporary = TemporaryName(path);
  Descriptor file(temporary, O_WRONLY | O_CREAT | O_EXCL);
  if (file < 0) Fail("Cannot write", path, errno);

  int error = WriteAll(file, contents);
  if (error == 0 && ::fsync(file) != 0) error = errno;  // or a power cut may leave an empty file under the new name
  // Closing can report a late write error, but an earlier error is the one to keep.
  if (!file.Close() && error == 0) error = errno;
  // Only complete contents get the final name. The temporary file lies in the same directory,
  // because a rename cannot cross file systems.
  if (error == 0 && ::rename(temporary.c_str(), path.c_str()) != 0) error = errno;
  if (error != 0) {
    ::unlink(temporary.c_str());
    Fail("Cannot write", path, error);
  }
}

// WriteFile syncs the contents but not the directory entry that the rename changed; syncing the
// directory makes the new name last too. If that step fails, the exception comes although the new
// contents are already in place.
void WriteFileForGood(const std::string& path, std::string_view contents) {
  WriteFile(path, contents);
  // A bare name such as "a.txt" has no parent until it is made absolute.
  const std::string directory = fs::absolute(path).parent_path();
  const Descriptor names(directory, O_RDONLY | O_DIRECTORY);
  if (names < 0 || ::fsync(names) != 0) Fail("Cannot write", path, errno);
}

// Changes bytes in place: the file must exist, and what lies outside the written range stays.
// There is no temporary copy, so a failure midway can leave part of the new bytes.
void Overwrite(const std::string& path, std::uint64_t place, std::string_view contents) {
  const Descriptor file(path, O_WRONLY);
  if (file < 0 || ::lseek(file, static_cast<off_t>(place), SEEK_SET) < 0) Fail("Cannot write", path, errno);
  int error = WriteAll(file, contents);
  if (error == 0 && ::fsync(file) != 0) error = errno;
  if (error != 0) Fail("Cannot write", path, error);
}

OutputFile::OutputFile(std::string path) : path_(std::move(path)), number_(-1) {
  // Removing the old file first lets O_EXCL insist on a new one. The old contents are gone from
  // here on, even if nothing is written later.
  DeleteFile(path_);
  number_ = ::open(path_.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0600);
  if (number_ < 0) Fail("Cannot write", path_, errno);
}

OutputFile::~OutputFile() {
  // A destructor has no way to report a failure here; call Close first to learn of one.
  if (number_ >= 0) ::close(number_);
}

void OutputFile::Write(std::string_view block) {
  if (int error = WriteAll(number_, block)) Fail("Cannot write", path_, error);
}

void OutputFile::Sync() {
  if (::fsync(number_) != 0) Fail("Cannot write", path_, errno);
}

// Flushes the whole file system that holds this file, other files included, so it can take much
// longer than Sync. Both need the file to be open still.
void OutputFile::SyncDisk() {
  if (::syncfs(number_) != 0) Fail("Cannot write", path_, errno);
}

void OutputFile::Close() {
  int number = std::exchange(number_, -1);
  if (number >= 0 && ::close(number) != 0) Fail("Cannot write", path_, errno);
}

// Any error, such as a directory that may not be searched, also reads as false.
bool FileExists(const std::string& path) {
  std::error_code error;
  return fs::is_regular_file(path, error);
}

bool DirectoryExists(const std::string& path) {
  std::error_code error;
  return fs::is_directory(path, error);
}

std::uint64_t FileSize(const std::string& path) {
  std::error_code error;
  std::uint64_t size = fs::file_size(path, error);
  Check(error, "Cannot measure", path);
  return size;
}

void MakeDirectory(const std::string& path) {
  std::error_code error;
  fs::create_directories(path, error);
  Check(error, "Cannot make the directory", path);
}

// An existing file at the target is replaced. Moving to another file system fails rather than
// copying.
void MoveFile(const std::string& from, const std::string& to) {
  std::error_code error;
  fs::rename(from, to, error);
  Check(error, "Cannot move", from);
}

bool DeleteFile(const std::string& path) {
  if (::unlink(path.c_str()) == 0) return true;
  // A file that is already missing is no error; the result only tells whether this call removed
  // it.
  if (errno == ENOENT || errno == ENOTDIR) return false;
  Fail("Cannot delete", path, errno);
}

bool DeleteDirectory(const std::string& path) {
  std::error_code error;
  auto count = fs::remove_all(path, error);
  Check(error, "Cannot delete", path);
  return count > 0;
}

std::vector<std::string> ListFiles(const std::string& directory, std::string_view ending, Depth depth) {
  std::vector<std::string> files;
  std::error_code error;
  fs::recursive_directory_iterator at(directory, error), end;
  // A missing directory gives an empty list, while other errors throw after the loop.
  if (error == std::errc::no_such_file_or_directory) return files;
  for (; !error && at != end; at.increment(error)) {
    if (depth == Depth::DirectlyInside) at.disable_recursion_pending();
    std::error_code gone;  // a file that vanishes meanwhile is no file
    if (at->is_regular_file(gone) && at->path().native().ends_with(ending)) files.push_back(at->path().native());
  }
  Check(error, "Cannot list", directory);
  // Directories have no promised order, so sorting makes the result repeatable.
  std::ranges::sort(files);
  return files;
}

std::string JoinPath(std::string_view directory, std::string_view relativeName) {
  // The length of 2 is given because a plain literal would end before its null character.
  bool isSafe = !relativeName.empty() && relativeName.find_first_of(std::string_view("\\\0", 2)) == std::string::npos;
  // Running up to start == size checks the empty part after a final slash: "a/" is refused, as are
  // "/a", "a//b" and "../a", while "maps/a.png" passes.
  for (std::size_t start = 0; isSafe && start <= relativeName.size();) {
    std::size_t end = std::min(relativeName.find('/', start), relativeName.size());
    std::string_view part = relativeName.substr(start, end - start);
    isSafe = !part.empty() && part != "." && part != "..";
    start = end + 1;
  }
  if (!isSafe) throw std::invalid_argument("Not a name inside a directory: \"" + std::string(relativeName) + "\"");
  std::string path(directory);
  if (!path.empty() && !path.ends_with('/')) path += '/';
  return path += relativeName;
}

void SetDataDirectory(const std::string& path) {
  DataDirectoryPath() = path;
}

const std::string& DataDirectory() {
  // An empty path counts as not set.
  if (DataDirectoryPath().empty()) throw std::logic_error("The data directory is not set yet.");
  return DataDirectoryPath();
}

}  // namespace engine
