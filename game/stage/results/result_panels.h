// The frame of every result on the result canvas: background, header and button bar, and the base of the panels
// between them. There is at most one of each kind; whoever uses one must expect that it is absent.
#pragma once

#include <functional>
#include <string>

#include "game/base/waiting/tween.h"
#include "game/definitions/battles/battle_category.h"
#include "game/definitions/battles/match_results.h"
#include "game/definitions/decks/room_kinds.h"
#include "game/stage/hud/hud_view.h"
#include "game/stage/results/result_screen.h"
#include "game/ui/widgets/views/backgrounds.h"

namespace game {

// What stands in the frame of the background, one after the other. Its node "Content" shrinks where the room is too
// low. Its animator answers "Show" with "ShowEnd" and "HideEnd".
class ResultPanel : public HudView {
 public:
  void SetContentArea(float top, float bottom);  // inside the safe area
  Routine2Ptr Show();                            // and the frame takes its height
  Routine2Ptr Hide();
  Routine2Ptr WaitTap(std::optional<float> mostSeconds = {});  // and asks for one

 protected:
  void SetReference() override;
  void SetHeight(float height) const;
  void SetText(int slot, std::string text) const;  // as it stands, whatever tags it has
  void SetNumber(int slot, std::int64_t number) const;
  void SetAlpha(int slot, float alpha) const;
  void SetScale(int slot, float scale) const;

  // These may capture `this`, too.
  Routine2Ptr Animate(float from, float to, float time, float delay, Easing easing, std::function<void(float)> update);
  Routine2Ptr Skippable(Routine2Ptr show, std::function<void()> finish);  // a tap cuts it short; `finish` always comes
  Routine2Ptr UpdatePoint(int slot, std::int64_t target);                 // counts from 0, in about fifteen frames

  // The letters of a word, each a node below the slot, come one after the other.
  struct Lettering {
    float interval = 0.15f, seconds = 0.35f;
    Vector2 from{0, 200}, scale{2, 2};  // from.x 0: all letters come out of the middle
    bool spreads = true;
  };
  Routine2Ptr SpellOut(int slot, const Lettering& look);
  // Of a rise in rank or class: the screen darkens, and before rays come a word and an emblem.
  struct Ceremony {
    int veil, word, emblem;  // slots; the last two lie in the first
    float interval = 0.15f;  // between two letters
  };
  Routine2Ptr Celebrate(const Ceremony& ceremony);
  void EndCeremony(int veil);
  static float CeremonyScale();  // larger on a phone

 private:
  float Top() const;
  void OnLateUpdate() override;
  Routine2Ptr Move(bool isShown);
  static Steps CountPoints(Handle<ResultPanel> self, int slot, std::int64_t target);
  bool isMoving_ = false;
  float top_ = 0;  // of the content area
  ObjectRef rays_;
};

// Counts the taps that nothing above the background has taken.
struct TouchDetector {
  static int Taps();
  static void Tap();
};

enum class BattleResultViewContext { None = 0, PvP = 1, PvE = 2, Viewing = 4 };

class CanvasHeaderDisplay : public HudView {
 public:
  static constexpr float HEIGHT = 400;
  enum class Frame { WIN = 1, LOSE, NOGAME, GIVEUP, FINISH };

  void SetContext(BattleResultViewContext context);  // not seen until it gets an alpha
  void SetText(const std::string& text);
  void gotoAndStop(Frame frame);
  void SetAlpha(float alpha);  // with the first of it, the word falls into its place

 private:
  void SetReference() override;
};

class CanvasBackgroundDisplay : public HudView {
 public:
  static Routine2Ptr Initialize(SceneObject& parent, bool withHeader);
  static CanvasBackgroundDisplay* Instance();
  static CanvasHeaderDisplay* HeaderInstance();

  void Show();                                                          // from now on it shields the battle
  void AddBase(BackgroundStyle style, float alpha, bool mouseEnabled);  // only the patterns
  void ChangeStyle(BackgroundStyle style);

  // The frame around the panels, which stays where it is from one to the next.
  Routine2Ptr ShowFrame(float top, float height);
  void HideFrame();

 private:
  void SetReference() override;
  BackgroundStyle style_ = BackgroundStyle::UNKNOWN;
  bool mouseEnabled_ = false;
};

class BackButtonView : public HudView {
 public:
  struct Situation {
    BattleResult result = BattleResult::UNKNOWN;
    BattleCategory category = BattleCategory::UNKNOWN;
    PvPReadyType readyType = PvPReadyType::UNKNOWN;
    bool isProhibitedRetry = false, isPvP = false, isPlayback = false;
  };

  static BackButtonView* Instance();
  static float InstanceHeight();  // 0 without a bar

  // Hears the buttons from now on, in place of the listener before; null: nobody does. What was pressed before anybody
  // listened is told to the first.
  void Listen(std::function<void(BackButtonEventType)> listener);

  // It offers the buttons that lead on from there, and advice after a loss for which there is some.
  void SetSituation(const Situation& situation);
  void Show();

 private:
  void SetReference() override;
  std::function<void(BackButtonEventType)> listener_ = [this](BackButtonEventType type) { early_ = type; };
  BackButtonEventType early_ = BackButtonEventType::Unknown;
  bool hasHint_ = false;
};

// Says that a lost battle cannot be tried again.
class ExhibitRetryView : public ResultPanel {};

// Shows the background, and tells the header and the bar what the result is.
void ShowResultFrame(BattleResultViewContext context, CanvasHeaderDisplay::Frame frame, const std::string& label,
                     const BackButtonView::Situation& situation);

// The panels of the result canvas, by their class.
template <class Panel>
Panel* ThePanel() {
  return TheView<Panel>::Get();
}
void DestroyResultPanels();

// How far a count goes in the next frame: slow at both ends, and at most 3% of all.
int StepOfCount(int counted, int total);

// A point of the screen, in pixels from its lower left corner, from the middle of a node.
Vector2 LocalPointOf(SceneObject& node, Vector2 screen);

}  // namespace game
