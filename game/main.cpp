#include <algorithm>
#include <exception>
#include <iostream>
#include <string>
#include <vector>

#include "program/program.h"

int main(int count, char** arguments) try {
  const std::vector<std::string> words(arguments + 1, arguments + count);
  if (std::ranges::find(words, "--help") != words.end()) {
    std::cout << program::OPTIONS_HELP;
    return 0;
  }
  program::Options options = program::ReadOptions(words);
  options.variants.erase(options.variants.begin());  // a person begins with his first steps, unless he asks otherwise
  if (options.dataFolder.empty() && !options.isHeadless) options.dataFolder = program::UsersDataFolder();
  program::Program(options).Run();
  return 0;
} catch (const std::exception& failure) {
  std::cerr << failure.what() << '\n';
  return 1;
}
