// Plays the tasks of a guided turn: words, rings, pointing hands, and what they lock or darken meanwhile.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/run/signal.h"
#include "game/base/waiting/timers.h"
#include "game/battle/guide/guided_turn.h"
#include "game/screens/battle/guide/guide_views.h"

namespace game {

class MessageBox;
class RectMaskView;

class GuideStage {
 public:
  GuideStage();
  ~GuideStage();
  GuideStage(const GuideStage&) = delete;
  GuideStage& operator=(const GuideStage&) = delete;

  Steps Load();  // at the first call
  Steps Play(GuideTask task);
  void ShowFrame(bool isVisible);
  Steps TellWrongCell(Location cell, std::string text);  // until he taps; an empty text: that he may try again
  bool IsExplaining() const { return isExplaining_; }    // why a piece should stay: the tap that closes it places none
  Steps ExplainReward(Vector2 middle);                   // of the first clear, on the result screen; in pixels, y down

 private:
  // One for each kind of task; which returns nothing is done at once.
  Steps Do(Guide::Message task);
  Steps Do(Guide::Panel task);
  Steps Do(Guide::Picture task);
  Steps Do(Guide::Dialog task);
  Steps Do(Guide::Pause task);
  Steps Do(Guide::Ring task);
  Steps Do(Guide::PutPiece task);
  Steps Do(Guide::PickPiece task);
  Steps Do(Guide::CleanUp task);
  Steps Do(Guide::LockHand task);
  Steps Do(Guide::Shade task);
  Steps Do(Guide::Detail task);
  Steps Do(Guide::AllowDetail task);
  Steps Do(Guide::HoldAuras task);
  Steps Do(Guide::Progress task);
  Steps Do(Guide::EndOfLesson task);
  Steps Do(Guide::Win task);

  UIAnchor AnchorOf(const GuidePlace& place) const;
  Steps AddBox(UIAnchor anchor, std::string text, std::string icon);
  void Point(const UIAnchor& anchor, bool isFromBelow, bool isFramed) const;
  void AddRing(SceneObject& target, Vector2 offset, PointerShape shape);
  void HideRings();
  void CleanUp();
  void Darken(std::vector<Rectangle> holes);
  void Lighten();
  Steps ExplainAuras();

  bool isLoaded_ = false, hasLockedHand_ = false, isExplaining_ = false;
  OverlayTemplate ring_{"ui/battle/howtobattle", "RingPointer"}, frame_{"ui/battle/guide", "CellGuide"},
      incorrect_{"ui/battle/guide", "Incorrect"};
  Handle<CellGuide> cellGuide_;
  std::vector<Handle<RingPointer>> rings_;
  std::vector<Handle<MessageBox>> boxes_;
  std::shared_ptr<RectMaskView> mask_;
  std::vector<Subscription> picks_;  // of the task that points at a piece
  std::vector<Subscription> auras_;  // as long as the battle
  std::unique_ptr<TimeKeeper> heldAuras_;
};

}  // namespace game
