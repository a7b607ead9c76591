// Writes the card master file that a content server publishes, from the tables of content/master.
#include <cstdio>
#include <cstdlib>
#include <string>
#include <vector>

#include "engine/base/files.h"
#include "game/services/data/master_file.h"
#include "tools/folders.h"

// Returns 2 for a wrong command line, 1 when reading, checking or writing fails, and 0 otherwise.
// A "--tables" with nothing behind it is taken for a target and so ends in the usage text.
int main(int count, char** arguments) {
  std::string tables = SourcePath("content/master");
  std::vector<std::string> targets;
  for (int i = 1; i < count; ++i) {
    const std::string argument = arguments[i];
    if (argument == "--tables" && i + 1 < count)
      tables = arguments[++i];
    else
      targets.push_back(argument);
  }
  const char* key = std::getenv("MASTER_KEY");
  // The key must be exactly 16 bytes long; a shorter or longer one is refused here and not cut or
  // filled up.
  if (targets.size() != 1 || targets[0].starts_with("-") || !key || std::string(key).size() != 16) {
    std::fputs(
        "MASTER_KEY=... master [--tables FOLDER] TARGET\n"
        "Writes the card master file TARGET from the tables in FOLDER, else in content/master. MASTER_KEY holds the "
        "16\n"
        "characters by which the program deciphers its masters.\n",
        stderr);
    return 2;
  }
  try {
    const game::MasterRows rows = game::ReadMasterTables(tables);
    if (rows.Cards.empty()) throw std::invalid_argument("There are no cards in " + tables);
    game::MasterRegistries registries;
    // The registries are needed for this check alone. It stands before WriteFile, so tables that
    // are refused leave an older target untouched.
    game::UpdateMasters(registries, rows);  // refuses what the program would refuse
    engine::WriteFile(targets[0], game::EncodeMaster(rows, key));
    std::printf("%zu cards, %zu skills\n", rows.Cards.size(), rows.Skills.size());
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
}
