// What a guided battle shows and asks at the steps of one turn, as data. The battle scene plays it.
#pragma once

#include <string>
#include <variant>
#include <vector>

#include "engine/run/vector.h"
#include "game/battle/board/step.h"
#include "game/definitions/battles/board_location.h"

namespace game {

// On the overlay's canvas, y up.
struct GuidePlace {
  enum Origin { MIDDLE, TOP, PLAYERS_HP, OPPONENTS_HP, PIECE, CELL };
  Origin origin = MIDDLE;
  Vector2 offset{};
};

namespace Guide {

// --- Until the player taps or has read it

struct Message {
  std::string text;
  GuidePlace at{};
  const char* icon = "";
  bool isAboveDetail = false;
};
struct Panel {  // a numbered page of the lesson
  const char* text;
  int page;
};
struct Picture {
  const char *title, *image;
};
struct Dialog {
  std::string text;
};
struct Pause {
  float seconds;
};

// --- That stay

struct Ring {
  enum Target { SKILL_ICON, COMBO_ICON, ATTACK, OPPONENTS_HP };
  Target target;
  int piece = -1;  // of the hand; -1: all
};
// Points at a cell, with words beside it. The hand comes from below or from above.
struct PutPiece {
  Location cell;
  std::string text;
  Vector2 offset;
  bool isFromBelow;
  const char* icon = "";
  bool isFramed = false;
};
// Points at a piece of the hand, the only one that can be picked, and then at the cell.
struct PickPiece {
  int piece;
  const char* text;
  Vector2 offset;
  PutPiece then;
};
struct CleanUp {};
struct LockHand {};

// --- The surroundings

struct Shade {  // over all but the messages
  bool isOn;
};
struct Detail {  // of a hand piece; -1: none
  int piece;
};
struct AllowDetail {
  bool isAllowed;
};
struct HoldAuras {  // until they are let go
  bool isOn;
};
struct Progress {  // told to the server
  int part;        // of the lesson's five, from 0
};
struct EndOfLesson {};
struct Win {};  // at once: the opponent loses all pieces

}  // namespace Guide

using GuideTask =
    std::variant<Guide::Message, Guide::Panel, Guide::Picture, Guide::Dialog, Guide::Pause, Guide::Ring,
                 Guide::PutPiece, Guide::PickPiece, Guide::CleanUp, Guide::LockHand, Guide::Shade, Guide::Detail,
                 Guide::AllowDetail, Guide::HoldAuras, Guide::Progress, Guide::EndOfLesson, Guide::Win>;

// The tasks of step 2A are played before the step shows anything, all others after it.
struct GuidedStep {
  Step at;
  std::vector<GuideTask> tasks;
};
using GuidedTurn = std::vector<GuidedStep>;

// Of the lesson on how to battle; empty for a turn that is not guided.
const GuidedTurn& HowToBattleTurn(int waveId, int turnCount);

}  // namespace game
