// The ten questions that find out which of nine characters suits a new player.
#pragma once

#include <array>
#include <span>
#include <string>

#include "game/definitions/app/common_definition.h"

namespace game {

struct TribeTestResult {
  int Id;  // from 1
  const char* CardId;
  const char* Name;
  game::Tribe Tribe;
  const char* Description;
  const char* Title;  // of the type of person
};

class TribeTestModel {
 public:
  static std::span<const TribeTestResult> Results();

  int Total() const;                     // of questions
  int CurrentNo() const { return no_; }  // from 1; beyond the total once all are answered
  const char* Question() const;          // with line breaks
  bool Ended() const { return no_ > Total(); }
  void Answer(bool isYes);  // the current one; nothing after the last

  const TribeTestResult& Result() const;  // of the answers

 private:
  int no_ = 1;
  std::array<int, 9> scores_{};
};

}  // namespace game
