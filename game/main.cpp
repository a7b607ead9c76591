#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <exception>
#include <iostream>
#include <string>
#include <vector>

#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/draw/font.h"
#include "engine/draw/notice_box.h"
#include "program/program.h"
#include "program/sign_in_question.h"
#include "standin/older_worlds.h"

namespace {

std::string TextFor(const std::exception& failure) {
  if (dynamic_cast<const program::FolderInUse*>(&failure)) return "ゲームは、すでに別のウィンドウで開いています。";
  if (dynamic_cast<const standin::NewerWorld*>(&failure))
    return "プレイデータは、新しいバージョンのゲームで保存されています。\nゲームをアップデートしてから、もう一度お試し"
           "ください。";
  if (dynamic_cast<const engine::FontError*>(&failure)) return failure.what();  // nobody could read it in Japanese
  const auto* file = dynamic_cast<const engine::FileError*>(&failure);
  if (file && file->SystemError() == ENOSPC)
    return "ディスクの空き容量が足りません。\n不要なファイルを削除してから、もう一度お試しください。";
  return std::string("ゲームを開始できませんでした。\n\n") + failure.what();
}

void Play(const program::Options& options) try {
  program::Program running(options);
  if (!options.server.empty()) program::AskWhoSignsIn();  // friends may play there, too
  running.Run();
} catch (const std::exception& failure) {
  // Whoever has started it by a click sees no output.
  if (options.frames == 0 && !isatty(STDERR_FILENO)) engine::ShowNoticeBox("ケストロヴァ", TextFor(failure));
  throw;
}

}  // namespace

int main(int count, char** arguments) try {
  const std::vector<std::string> words(arguments + 1, arguments + count);
  if (std::ranges::find(words, "--help") != words.end()) {
    std::cout << program::OPTIONS_HELP;
    return 0;
  }
  engine::SetLogLevel(engine::LogLevel::Nothing);  // the player's crashes.txt tells what went wrong
  program::Options options = program::ReadOptions(words);
  options.variants.erase(options.variants.begin());  // a person begins with his first steps, unless he asks otherwise
  if (options.dataFolder.empty() && !options.isHeadless) options.dataFolder = program::UsersDataFolder();
  Play(options);
  return 0;
} catch (const std::exception& failure) {
  std::cerr << failure.what() << '\n';
  return 1;
}
