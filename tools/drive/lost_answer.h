// A request that the server has obeyed and whose answer never came, and what becomes of the same wish later.
#pragma once

#include <set>
#include <string>
#include <vector>

#include "tools/drive/player.h"

namespace drive {

class LostAnswer {
 public:
  // From now on no answer to that request arrives, until the player has been told so.
  LostAnswer(Player& player, std::string path);

  // Runs the lines until then. Raises a Failure when they do not ask for it.
  void Await(const std::function<void()>& lines);

  // Runs the lines, by which the player wants the same again. It must be the request that was lost, unless he has been
  // shown in between what that one has done: then it must be a new one. Tells which it was.
  std::string Judge(const std::function<void()>& lines);

 private:
  long Asked() const;
  bool HasBeenShown() const;
  std::set<std::string> Answers() const;  // the transactions of that request which have taken effect

  Player& player_;
  const std::string path_;
  std::set<std::string> before_, lost_;
  std::vector<std::string> requestsThen_;
};

}  // namespace drive
