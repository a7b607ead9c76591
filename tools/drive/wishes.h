// The same wish again and again, while answers are lost, cut and damaged, programs are killed and days pass: the server
// charges once for what the player is told that he has, and tells him nothing twice.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <random>
#include <set>
#include <string>
#include <vector>

#include "engine/run/signal.h"
#include "tools/drive/player.h"
#include "tools/drive/walker.h"

namespace drive {

class Wishes {
 public:
  // `way` leads from the home to that request: what he taps, as "SHOP > 交 換 2". What begins with "?" need not be
  // there, and what begins with ":" is a line of the script, which `run` runs.
  Wishes(Player& player, unsigned seed, std::string path, const std::string& way,
         std::function<void(const std::string&)> run);

  // Prints how often each way of failing came before which outcome. Ends early when nothing is left to wish for.
  void Play(int times);

 private:
  struct Request {
    std::string path, id, intention;  // the last: what it asks for, whatever its id
    int day = 0;
    bool isDelivered = false;
  };
  struct Record {  // written by the server's threads, too
    std::mutex lock;
    std::vector<Request> requests;
    int day = 0;
  };

  void Run(const std::string& line);
  std::string Try(const std::string& fault);
  void Pass(const std::string& meantime);
  void Attend();  // to all answers, from the program's start on
  std::vector<Request> Requests() const;
  std::string Judge(const std::vector<Request>& requests, size_t first) const;
  std::set<std::string> Effects() const;  // the ids of that request which the server has obeyed

  Player& player_;
  std::mt19937 chance_;
  const std::string path_;
  const std::vector<std::string> way_;
  const std::function<void(const std::string&)> run_;
  Walker walker_;
  const std::shared_ptr<Record> record_ = std::make_shared<Record>();
  engine::Subscription answers_;
};

}  // namespace drive
