// Files and directories. Paths are texts with "/" between their parts. What fails raises a FileError.
#pragma once

#include <cstdint>
#include <functional>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

class FileError : public std::runtime_error {
 public:
  FileError(const std::string& what, std::string path, int systemError);
  const std::string& Path() const { return path_; }
  int SystemError() const { return systemError_; }  // an errno value

 private:
  std::string path_;
  int systemError_;
};

// The system refused access to the path.
class AccessRefusedError : public FileError {
 public:
  using FileError::FileError;
};

std::string ReadFile(const std::string& path);

// For large files: hands over one block after another, each at most `buffer.size()` bytes long and gone with the next.
void ReadBlocks(const std::string& path, std::span<char> buffer, const std::function<void(std::string_view)>& take);

// Replaces the file at once: readers see the old or the new contents, never a part. Missing directories are made.
void WriteFile(const std::string& path, std::string_view contents);
void WriteFileForGood(const std::string& path, std::string_view contents);  // after a power cut it is the new one

// Writes into a file that is there, in place, and for good. Where it is long enough, a full disk does not matter.
void Overwrite(const std::string& path, std::uint64_t place, std::string_view contents);

// A file that is written piece by piece. It is a new one even where there was one: who has that open goes on reading
// it.
class OutputFile {
 public:
  explicit OutputFile(std::string path);
  ~OutputFile();
  OutputFile(const OutputFile&) = delete;
  OutputFile& operator=(const OutputFile&) = delete;

  void Write(std::string_view block);
  void Sync();      // afterwards what was written outlasts a power cut
  void SyncDisk();  // and so does all that others have written on the same disk
  void Close();     // raises what the system finds out only now; later calls do nothing

 private:
  std::string path_;
  int number_;
};

bool FileExists(const std::string& path);
bool DirectoryExists(const std::string& path);
std::uint64_t FileSize(const std::string& path);

void MakeDirectory(const std::string& path);  // with those above it; fine when it exists
void MoveFile(const std::string& from, const std::string& to);

// False when there was nothing to delete.
bool DeleteFile(const std::string& path);
bool DeleteDirectory(const std::string& path);  // with all it holds

// The paths below `directory`, that part included, of the files that end in `ending`; sorted. A missing directory holds
// none.
enum class Depth { DirectlyInside, Anywhere };
std::vector<std::string> ListFiles(const std::string& directory, std::string_view ending = {},
                                   Depth depth = Depth::DirectlyInside);

// A place below `directory`. For names from outside: what could lead elsewhere (absolute, "..", a backslash, a zero
// byte) raises std::invalid_argument.
std::string JoinPath(std::string_view directory, std::string_view relativeName);

// Where this run of the program keeps its files. Set once at the start; asking earlier raises std::logic_error.
void SetDataDirectory(const std::string& path);
const std::string& DataDirectory();

}  // namespace engine
