/*
 * Keeps the first child of a counter clear of whatever stands in its way, and shows, hides and
 * rewrites its texts through animator triggers. UpdateAnchor records the obstacles as bits and
 * sets a wait; OnUpdate runs that wait down and then slides the child to the height from
 * GetLocation. Texts given to a visible counter with triggers reach the slots only when the
 * animation raises "update".
 */
#include "game/stage/shows/token_counter.h"

#include <algorithm>

#include "engine/canvas/animator.h"
#include "engine/canvas/canvas_element.h"
#include "engine/canvas/canvas_rect.h"
#include "engine/run/time.h"
#include "game/stage/hud/ui_view.h"
#include "game/stage/shows/status_presentation.h"

namespace game {
namespace {

// A row lies on the frame of the board, and has little room to give way before it would cover cells.
constexpr float PLAYER_ROW = 26, ENEMY_ROW = 4, ROOM = 0.2f;
constexpr float SPEED = 60;  // units a second
// Obstacles combine as bits, so 3 means both at once.
constexpr auto BOTH = static_cast<TokenLocation>(3);

}  // namespace

float TokenCounter::GetLocation(bool isPlayer, TokenLocation obstacles) {
  // The obstacle bits are the index, so no value above 3 may come in. With both in the way a
  // player's counter stands at 0.2 * 75 = 15, an enemy's at 0.2 * -85 = -17.
  static constexpr float PLAYER[] = {0, 45, 55, 75}, ENEMY[] = {0, -55, -65, -85};
  return ROOM * (isPlayer ? PLAYER : ENEMY)[static_cast<int>(obstacles)];
}

// It moves back only once what was in its way has faded.
float TokenCounter::GetLayoutDelay(TokenLocation current, TokenLocation next) {
  if (next == TokenLocation::None) return current == BOTH ? 0 : 1;
  if (next == TokenLocation::COUNTER) return 0.7f;
  return next == TokenLocation::STATUSICON && current == BOTH ? 0.2f : 0;
}

void TokenCounter::SetReference() {
  OnAnimationEvents([this](const std::string& event) {
    if (event == "update") WriteTexts();
  });
}

void TokenCounter::Initilize(bool isPlayer, bool seesObstaclesWhenHidden) {
  isPlayer_ = isPlayer;
  seesObstaclesWhenHidden_ = seesObstaclesWhenHidden;
}

float TokenCounter::Width() const {
  return Object().Children().empty() ? 0 : RectOf(*Object().Children().front()).Size().x;
}

void TokenCounter::PlaceAt(float x) {
  const Vector2 edge = isPlayer_ ? UIView::GetPositionPlayerCounter() : UIView::GetPositionEnemyCounter();
  Object().transform.SetLocalPosition({x, edge.y + (isPlayer_ ? PLAYER_ROW : ENEMY_ROW), 0});
}

void TokenCounter::Change(std::vector<std::string> texts, const std::vector<std::string>& triggers) {
  texts_ = std::move(texts);
  // Written at once where no "update" event can be counted on to do it later.
  if (!isVisible_ || triggers.empty() || !GetAnimator().HasController()) WriteTexts();
  if (!isVisible_) return ShowUI();
  for (const std::string& trigger : triggers) GetAnimator().SetTrigger(trigger);
}

void TokenCounter::ShowUI() {
  isVisible_ = true;
  // isVisible_ must be set before this, since UpdateAnchor may ignore a hidden counter.
  if (StatusIconPresentation::GetIconCount(isPlayer_) > 0) UpdateAnchor(TokenLocation::STATUSICON, true);
  // Jumps without a slide; a wait still running then ends with no way left to go.
  SetHeight(GetLocation(isPlayer_, obstacles_));
  GetAnimator().SetTrigger("SHOW");
}

void TokenCounter::HideUI() {
  if (std::exchange(isVisible_, false)) GetAnimator().SetTrigger("HIDE");
}

void TokenCounter::UpdateAnchor(TokenLocation uiType, bool visiblity) {
  if (!isVisible_ && !seesObstaclesWhenHidden_) return;
  const int current = static_cast<int>(obstacles_), bits = static_cast<int>(uiType);
  const auto next = static_cast<TokenLocation>(visiblity ? current | bits : current & ~bits);
  // Repeated news must not restart the wait.
  if (next == obstacles_) return;
  wait_ = GetLayoutDelay(obstacles_, next);
  obstacles_ = next;
}

void TokenCounter::OnUpdate() {
  const float seconds = GameTime().DeltaTime(), way = GetLocation(isPlayer_, obstacles_) - height_;
  // A frame of 0.02 seconds moves the child by at most 60 * 0.02 = 1.2 units, and the clamp keeps
  // the last step from passing the target.
  if (wait_ > 0)
    wait_ -= seconds;
  else if (way != 0)
    SetHeight(height_ + std::clamp(way, -SPEED * seconds, SPEED * seconds));
}

void TokenCounter::WriteTexts() {
  for (int i = 0; i < std::ssize(texts_); ++i) Slot<CanvasText>(i).text = texts_[i];
}

void TokenCounter::SetHeight(float height) {
  height_ = height;
  if (Object().Children().empty()) return;
  CanvasRect& moving = RectOf(*Object().Children().front());
  moving.SetAnchoredPosition({moving.AnchoredPosition().x, height, 0});
}

}  // namespace game
