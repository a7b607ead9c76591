// Several people, each before a program of his own, who meet in the first one's stand-in.
//
// A process holds one program, so all but the first play in processes of their own, which are told line by line what to
// do. Their frames keep step: when one program has run a frame, every other runs one, too.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "tools/drive/player.h"

namespace drive {

class Company {
 public:
  // `arguments` are those of this process that hold for the others as well.
  Company(Player& first, std::string pictures, std::vector<std::string> arguments);
  ~Company();

  void RunLine(const std::string& line);  // by whoever's turn it is
  // Kills his program when the server has done what that request asks for, and he has not heard of it yet.
  void KillAt(const std::string& path, const std::function<void()>& lines);
  // Audits everybody (audit.h) and ends the others' programs; fails when one of them does not end well.
  void Part();
  std::string DescribeScreen();  // the first; another's comes with his failure

 private:
  class Guest;
  void Become(const std::string& name);
  void Tell(Guest& guest, const std::string& order);
  void KeepStep(const Guest* except);
  std::optional<std::string> Listen(Guest& guest);

  Player& first_;
  const std::string pictures_;
  const std::vector<std::string> arguments_;
  std::map<std::string, std::unique_ptr<Guest>> guests_;
  Guest* current_ = nullptr;  // null: the first
  std::string lastRequest_;   // see KillAt
};

// The life of a process that a Company has started with `--follow SOCKET`.
void FollowOrders(Player& player, int socket, const std::string& pictures);

}  // namespace drive
