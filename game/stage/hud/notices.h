// What tells the player where a battle stands: whose turn it is, the round, the time left, the connection, and its end.
// And the shades behind what is shown over the board.
#pragma once

#include <functional>
#include <memory>

#include "game/definitions/battles/sides.h"
#include "game/stage/hud/hud_view.h"

namespace game {

class IBattleUI;

class TurnStartView : public HudView {
 public:
  static Routine2Ptr Initialize(SceneObject& parent);
  static void Finalizer();
  static TurnStartView* YourTurn();
  static TurnStartView* EnemysTurn();
  static int Counter();  // of the banners that have finished
  static void SetCounter(int forceResetCounter);

  Routine2Ptr Show(Region region, bool isFirst);  // the first of a battle lasts until the banner has left

 private:
  void Leave();
};

class TurnCountDisplay : public HudView {
 public:
  static Routine2Ptr Initialize(SceneObject& parent);
  static TurnCountDisplay* Instance();

  void SetTurnCount(int turnCount);  // shows the round
  void Show();
  void Hide();
  void Reset();

 private:
  void SetReference() override;
  std::string wanted_;
};

// Shows the most urgent of three messages.
class CommunicationNoticeView : public HudView {
 public:
  static CommunicationNoticeView* Instance();
  static bool& PlayerDisconnected();
  static bool& OpponentDisconnected();
  static bool& Communicating();

  void ViewUpdate();

 private:
  void SetReference() override;
  void OnUpdate() override { ViewUpdate(); }
};

// The time left in an online turn. Its animation says how long that is.
class RemainTimeView : public HudView {
 public:
  static Routine2Ptr Initialize(SceneObject& parent, IBattleUI& playerUI, IBattleUI& enemyUI);
  static void Finalizer();
  static RemainTimeView* Instance();
  static void Show(std::function<void()> onTimeout);
  static void Hide();

 private:
  void SetReference() override;
  std::function<void()> onTimeout_;
};

// Behind the detail of a card.
class ShadeView : public HudView {
 public:
  static ShadeView* Instance();
  static void ShowShade();
  static void HideShade();

 private:
  void SetReference() override;
};

// Between the two HUDs: behind the result, and behind what a boss says.
class BGShadeView : public HudView {
 public:
  static Routine2Ptr Initialize(SceneObject& parent, IBattleUI& playerUI, IBattleUI& enemyUI);
  static void Finalizer();
  static BGShadeView* Instance();

  std::function<void()> onClick;

  static void ShowDark();
  static void HideDark();
  static void ShowSerifShade();
  static void HideSerifShade();
  void OnClick();

 private:
  void SetReference() override;
};

enum class WaveDisplayType { UNKNOWN, YOU_WIN, YOU_LOSE, GAME_OVER, STAGE_CLEAR, FINAL_BATTLE, EXTRA_BATTLE, FINISH };

// The large banner of a turning point; it plays from its construction on. One whose pool has none shows nothing.
class WaveDisplay {
 public:
  explicit WaveDisplay(WaveDisplayType type, std::function<void()> onMarkerHandler = nullptr);

  bool IsPlaying() const;
  // These do not need this object any more.
  Routine2Ptr WaitPlayback() const;
  Routine2Ptr PlayAndRemove() const;
  void Destroy();

 private:
  struct Banner;
  std::shared_ptr<Banner> banner_;
};

}  // namespace game
