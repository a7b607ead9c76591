// Turns a folder of content into bundles as a content server has them.
#include "engine/bundles/pack.h"

#include <cstdio>

int main(int count, char** arguments) {
  engine::PackOptions options;
  std::vector<std::string> folders;
  for (int i = 1; i < count; ++i) {
    const std::string argument = arguments[i];
    if (argument == "--shipped") {
      options.isShipped = true;
    } else if (argument == "--suffix" && i + 1 < count) {
      options.suffix = arguments[++i];
    } else {
      folders.push_back(argument);
    }
  }
  if (folders.size() != 2 || folders[0].starts_with("-")) {
    std::fputs(
        "pack SOURCE TARGET [--suffix NAME] [--shipped]\n"
        "Makes a bundle of every folder below SOURCE that holds files, and writes them below TARGET with\n"
        "their manifest and checksums; --shipped: with the list that the program's own folder needs.\n",
        stderr);
    return 2;
  }
  try {
    const std::string target = folders.back();
    folders.pop_back();
    const auto names = engine::PackFolders(folders, target, options);
    std::printf("%zu bundles\n", names.size());
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
}
