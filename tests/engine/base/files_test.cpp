/*
 * Checks reading, writing, listing and deleting on a real file system, inside a temporary
 * directory that each such test makes for itself. Writing creates the folders it needs and
 * replaces a file as a whole, and a failed write must leave the folder as it was. Errors carry the
 * path and the system's code, with refused access as a type of its own. The last test needs no
 * disk: it checks which names may be joined to a folder.
 */
#include "engine/base/files.h"

#include <gtest/gtest.h>
#include <sys/stat.h>
#include <unistd.h>

#include "engine/base/folder_hold.h"
#include "tests/temporary_directory.h"

namespace engine {
namespace {

TEST(Files, WritesWholeFilesAndReadsThemBack) {
  TemporaryDirectory directory;
  // The length is given because the contents hold a zero byte, at which a plain C string would
  // end.
  std::string path = directory / "77/cache.json", contents("a\0b\n", 4);
  // The longer text comes first, so a write that did not shorten the file would leave its tail
  // behind.
  WriteFile(path, "something longer that was there before");
  WriteFile(path, contents);
  EXPECT_EQ(ReadFile(path), contents);
  EXPECT_EQ(FileSize(path), 4u);
  EXPECT_EQ(ListFiles(directory.Path(), "", Depth::Anywhere), std::vector{path});  // nothing temporary is left
  EXPECT_FALSE(ReadFile("/proc/self/status").empty());                             // says that its size is 0
}

TEST(Files, ReadsLargeFilesInBlocks) {
  TemporaryDirectory directory;
  WriteFile(directory / "file", "0123456789");
  char buffer[4];
  std::vector<std::string> blocks;
  // Each block is copied into a string, because the view does not own its bytes and the four-byte
  // buffer is used again. The last block holds the two bytes that remain.
  ReadBlocks(directory / "file", buffer, [&](std::string_view block) { blocks.emplace_back(block); });
  EXPECT_EQ(blocks, (std::vector<std::string>{"0123", "4567", "89"}));
  EXPECT_THROW(ReadBlocks(directory / "none", buffer, [](std::string_view) {}), FileError);
}

TEST(Files, FailedWriteKeepsTheOldFileAndLeavesNothing) {
  TemporaryDirectory directory;
  WriteFile(directory / "taken/inside", "old");
  // Here the target is a folder; in the next line a file stands where a folder is needed.
  EXPECT_THROW(WriteFile(directory / "taken", "new"), FileError);
  EXPECT_THROW(WriteFile(directory / "taken/inside/deeper", "new"), FileError);
  EXPECT_EQ(ListFiles(directory.Path(), "", Depth::Anywhere), std::vector{directory / "taken/inside"});
}

TEST(Files, TellsRefusedAccessFromOtherFailures) {
  TemporaryDirectory directory;
  try {
    ReadFile(directory / "missing");
    FAIL();
  } catch (const AccessRefusedError&) {
    FAIL() << "It is only missing.";
  } catch (const FileError& error) {
    EXPECT_EQ(error.Path(), directory / "missing");
    EXPECT_EQ(error.SystemError(), ENOENT);
  }
  WriteFile(directory / "closed/file", "");
  chmod((directory / "closed").c_str(), 0);
  uid_t self = geteuid();
  // Root passes permission checks, so the test gives up that identity for a while; without it the
  // closed folder would open.
  if (self == 0 && seteuid(65534) != 0) GTEST_SKIP() << "Nothing is refused to root.";
  EXPECT_THROW(ReadFile(directory / "closed/file"), AccessRefusedError);
  EXPECT_THROW(WriteFile(directory / "closed/new", ""), AccessRefusedError);
  EXPECT_THROW(ListFiles(directory / "closed"), AccessRefusedError);
  // The identity comes back before the mode, since only the owner or root may change the mode, and
  // the directory can then be removed.
  EXPECT_EQ(seteuid(self), 0);
  chmod((directory / "closed").c_str(), 0700);
}

// Or another user of this computer could hold a folder that he can enter.
TEST(FolderHold, IsOneForItsOwnerAlone) {
  const TemporaryDirectory directory;
  // Declared after the directory, so it is released before the directory is deleted.
  const FolderHold hold(directory.Path());
  EXPECT_TRUE(hold.IsMine());
  // A second hold on the same folder can be made, but while the first one lives it is not the
  // owner's.
  EXPECT_FALSE(FolderHold(directory.Path()).IsMine());
  struct stat file {};
  ASSERT_EQ(stat((directory / "in_use").c_str(), &file), 0);
  EXPECT_EQ(file.st_mode & 0777, 0600u);
}

TEST(Files, ListsAndDeletes) {
  TemporaryDirectory directory;
  for (const char* name : {"b.dat", "a.dat", "a.txt", "sub/c.dat"}) WriteFile(directory / name, "");
  // The names come back sorted, though b.dat was written first, and without those in subfolders.
  EXPECT_EQ(ListFiles(directory.Path(), ".dat"), (std::vector{directory / "a.dat", directory / "b.dat"}));
  EXPECT_EQ(ListFiles(directory.Path(), ".dat", Depth::Anywhere).size(), 3u);
  // A missing folder counts as empty, whereas a closed one throws.
  EXPECT_TRUE(ListFiles(directory / "missing").empty());
  EXPECT_TRUE(DeleteFile(directory / "a.txt"));
  EXPECT_FALSE(DeleteFile(directory / "a.txt"));
  EXPECT_TRUE(DeleteDirectory(directory / "sub"));
  EXPECT_FALSE(DeleteDirectory(directory / "sub"));
  EXPECT_FALSE(DirectoryExists(directory / "sub"));
}

TEST(Files, JoinedNamesStayInside) {
  EXPECT_EQ(JoinPath("/data", "77/x.json"), "/data/77/x.json");
  EXPECT_EQ(JoinPath("/data/", "..x"), "/data/..x");
  // Any step of "..", "." or nothing is refused, even where "a/.." would end inside the folder.
  // "..x" above is an ordinary name.
  for (std::string_view name : {"", "/etc/passwd", "../x", "a/../../x", "a/..", ".", "a//b", "a/", "..\\x"})
    EXPECT_THROW(JoinPath("/data", name), std::invalid_argument) << name;
  // The system would stop at the zero byte and open "a" instead.
  EXPECT_THROW(JoinPath("/data", std::string_view("a\0b", 3)), std::invalid_argument);
}

}  // namespace
}  // namespace engine
