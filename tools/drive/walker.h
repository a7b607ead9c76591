// Goes a way that he knows, whatever alerts and ends of the program lie on it.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "tools/drive/player.h"

namespace drive {

class Walker {
 public:
  Walker(Player& player, std::function<void(const std::string&)> run);  // which runs a script's line

  std::function<void()> onRestart;

  void Restart(bool isKilled);
  void GoHome();
  // What he taps, one after the other: "SHOP", "交 換 2". What begins with "?" need not be there, and ":wheel 512 900
  // -4" is a script's line. False when he does not get through.
  bool Go(const std::vector<std::string>& way);
  void AwaitAnswers();

 private:
  bool Tap(const std::string& part, int patience);

  Player& player_;
  const std::function<void(const std::string&)> run_;
};

}  // namespace drive
