/*
 * Keeps copies of a player's files on a shelf and starts the program again and again with one of
 * them spoilt. StartWithSpoiltFiles shelves a whole set, then goes through that set: it lays
 * everything back, spoils the one file and expects ReachHome and Audit to succeed. Files are
 * exchanged in a function handed to Restart. A path relative to the shelved folder also names the
 * file in the data folder.
 */
#include "tools/drive/spoilt_files.h"

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <vector>

#include "engine/base/files.h"
#include "engine/base/text.h"
#include "tools/drive/audit.h"
#include "tools/drive/hard_starts.h"
#include "tools/folders.h"

namespace drive {
namespace {

namespace fs = std::filesystem;
using namespace engine;

constexpr const char *WHOLE = "whole", *WORLD = "world", *OF_THE_AUDIT = "audited";

std::vector<fs::path> AllFiles(const Player& player) {
  std::vector<fs::path> files = player.DeviceFiles();
  files.push_back(fs::path(player.Options().dataFolder) / WORLD);
  return files;
}

// What is there goes first, or a file that the folder lacks would survive from the round before.
void TakeFilesOf(const Player& player, const fs::path& folder) {
  for (const fs::path& file : AllFiles(player)) fs::remove_all(file);
  fs::copy(folder, player.Options().dataFolder, fs::copy_options::recursive | fs::copy_options::overwrite_existing);
}

// Of the hundreds that were downloaded.
void ShelveSomeBundles(const Player& player, const std::string& name) {
  constexpr std::size_t COUNT = 8;
  const fs::path folder = player.Options().dataFolder;
  const std::vector<std::string> bundles = ListFiles(folder / "asset_bundle_cache", "", Depth::Anywhere);
  for (std::size_t i = 0; i < COUNT; ++i) {
    // Spread evenly over the list: of 400 bundles, those at 0, 50, 100 and so on to 350. It takes
    // at least eight, as with fewer an index comes twice and copy_file throws when its target
    // exists.
    const fs::path bundle = bundles.at(i * bundles.size() / COUNT);
    const fs::path copy = player.Shelf() / name / fs::relative(bundle, folder);
    fs::create_directories(copy.parent_path());
    fs::copy_file(bundle, copy);
  }
}

void Garble(const std::string& file) {
  std::string text = ReadFile(file);
  // The middle third changes and the length stays: of 9 bytes, those at 3, 4 and 5.
  for (std::size_t at = text.size() / 3; at < text.size() * 2 / 3; ++at) text[at] = static_cast<char>(text[at] ^ 0x55);
  WriteFile(file, text);
}

// Players' folders are named after them.
fs::path SameFileIn(const fs::path& device, const fs::path& name) {
  if (fs::exists(device / name) || !fs::exists(device)) return device / name;
  // Without the same path, the folders directly in the device are searched for the file's name
  // alone. The empty path at the end makes Spoil return false.
  for (const fs::directory_entry& folder : fs::directory_iterator(device))
    if (const fs::path file = folder.path() / name.filename(); fs::exists(file)) return file;
  return {};
}

// False when the shelf has none to replace it.
bool Spoil(const Player& player, const fs::path& name, const std::string& how) {
  const fs::path file = player.Options().dataFolder / name, other = SameFileIn(player.Shelf() / how, name);
  if (how == "deleted") return fs::remove(file);
  if (how == "emptied") return WriteFile(file, ""), true;
  if (how == "garbled") return Garble(file), true;
  return fs::exists(other) && fs::copy_file(other, file, fs::copy_options::overwrite_existing);
}

}  // namespace

void Shelve(Player& player, const std::string& name) {
  player.Restart([&] {
    fs::remove_all(player.Shelf() / name);
    fs::create_directories(player.Shelf() / name);
    for (const fs::path& file : AllFiles(player))
      fs::copy(file, player.Shelf() / name / file.filename(), fs::copy_options::recursive);
  });
}

void BecomeOlderPlayer(Player& player, const std::string& name) {
  player.Restart([&] { TakeFilesOf(player, SourcePath("tests/older/" + name)); });
}

void StartWithSpoiltFiles(Player& player, const std::string& how) {
  constexpr int MOST_STARTS = 3;
  player.Allow("report: ");
  player.Allow(" refuses ");
  Shelve(player, WHOLE);
  // Must follow Shelve, which clears the folder first.
  ShelveSomeBundles(player, WHOLE);
  for (const std::string& path : ListFiles(player.Shelf() / WHOLE, "", Depth::Anywhere)) {
    const fs::path name = fs::relative(path, player.Shelf() / WHOLE);
    if (name == OF_THE_AUDIT) continue;
    bool isSpoilt = false;
    player.Restart([&] {
      TakeFilesOf(player, player.Shelf() / WHOLE);
      isSpoilt = Spoil(player, name, how);
    });
    if (!isSpoilt) continue;
    std::printf("%s %s\n", name.c_str(), how.c_str());
    std::fflush(stdout);
    try {
      // He has three tries with two restarts between them, all on the files as the last start left
      // them.
      for (int starts = 1; !ReachHome(player); ++starts) {
        if (starts == MOST_STARTS) throw Failure("He does not come home any more.");
        player.Restart();
      }
      Audit(player);
    } catch (const Failure& failure) {
      throw Failure(Format("{0}, {1}: {2}", {name.string(), how, failure.what()}));
    }
  }
}

}  // namespace drive
