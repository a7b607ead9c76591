// A household: several accounts on several devices, which are moved, deleted and begun anew, while money is paid,
// answers are lost, programs are killed and the clock is wrong for a while, perhaps at the first start. They leave for
// weeks with things half done. Nobody loses what he has or has reached, or gets it twice.
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <random>
#include <string>
#include <string_view>

#include "standin/player.h"
#include "tools/drive/player.h"
#include "tools/drive/reached.h"
#include "tools/drive/walker.h"

namespace drive {

class Household {
 public:
  Household(Player& player, unsigned seed, std::function<void(const std::string&)> run);

  void Live(int steps);  // and looks at the end whether everybody has what he has paid for

 private:
  struct Step {
    const char* name;
    void (Household::*take)();
    int weight;
  };
  static const Step STEPS[];

  void Buy();
  void TakeOtherDevice();
  void ComeHome();
  void MoveAccount();
  void Delete();
  void Restart();
  void Kill();
  void SpendDay();
  void Sleep();
  void GoAway();
  void Mistime();
  void Correct();
  void SwitchOff();
  void PutClock(int daysAhead);
  double RightTime() const;

  std::size_t Below(std::size_t count);
  bool IsShutOut() const;  // this device: its account lives on another one
  void FetchAccount();     // the linked one, to this device
  void Settle();
  std::optional<std::string> Books(std::string_view kind, std::int64_t id) const;
  Reached ReachedAt(std::int64_t id, double moment) const;
  Wealth WealthNow(std::int64_t id) const;
  void Remember(std::int64_t id);
  void Compare(std::int64_t id) const;

  struct Account {
    standin::Player player;
    double moment = 0;  // by a clock that is right
    Reached reached;
    Wealth wealth;
  };

  Player& player_;
  std::mt19937 chance_;
  Walker walker_;
  std::string device_ = Player::FIRST_DEVICE;
  std::map<std::string, std::int64_t> players_;    // by device; 0: nobody yet
  std::map<std::string, std::int64_t> movedAway_;  // whose device it was
  std::map<std::int64_t, Account> accounts_;       // as they were when last seen
  const standin::Catalog catalog_;
  int today_ = 0, daysAhead_ = 0;
  std::int64_t linked_ = 0;  // who can be fetched with the household's one sign-in
  bool isUnsure_ = false;    // something has failed since the program's start
};

}  // namespace drive
