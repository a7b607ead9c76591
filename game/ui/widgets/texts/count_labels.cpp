/*
 * Fills template objects with counts and level marks, and turns their pulsing on and off. The
 * views find their parts by name through the container on their own object, so those names must
 * match the template. Initialize comes first: it stores the key that SetCount starts the fade
 * with, and gathers the marks that UpdateProgress walks through.
 */
#include "game/ui/widgets/texts/count_labels.h"

#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_element.h"
#include "engine/canvas/ui_container.h"
#include "game/ui/widgets/icons/badges.h"
#include "game/ui/widgets/texts/text_colors.h"

namespace game {
namespace {

UIContainer& PartsOf(const Component& view) {
  return view.Object().GetOrAddComponent<UIContainer>();
}

FadeBadge& BadgeOf(const Component& view, std::string_view name) {
  // The badge is added on the first request and found again on later ones, so DoFade and
  // SetIsActive reach the same one.
  return PartsOf(view).GetObject<CanvasRect>(name)->Object().GetOrAddComponent<FadeBadge>();
}

}  // namespace

void CountLabel::Initialize(std::string_view syncKey) {
  syncKey_ = syncKey;
  Object().GetOrAddComponent<CanvasGroup>();
  // The fade runs from here on, until a SetCount that is not up ends it.
  Object().GetOrAddComponent<RepeatingFade>().Start(syncKey_);
}

void CountLabel::SetCount(int count, bool isUp) {
  auto& text = *PartsOf(*this).GetObject<CanvasText>("CountText");
  text.text = "<sprite name=\"x\" tint=1>" + std::to_string(count);
  text.color = isUp ? CorvaneText::COLOR_YELLOW : Color{};
  PartsOf(*this).GetObject<CanvasImage>("LevelUp")->SetEnabled(isUp);
  auto& fade = Object().GetOrAddComponent<RepeatingFade>();
  if (isUp) {
    fade.Start(syncKey_);
  } else {
    fade.End();
  }
}

void LevelView::Initialize() {
  BadgeOf(*this, "HighLight").DoFade();
}

void LevelView::Display(int index, int currentLevel, int maxLevel, bool isLevelUp) {
  // With index 3, current level 2 and highest level 4, the base shows and the active image does
  // not. The highlight goes to the mark of the current level alone.
  PartsOf(*this).GetObject<CanvasImage>("Base")->SetEnabled(maxLevel >= index);
  PartsOf(*this).GetObject<CanvasImage>("Active")->SetEnabled(currentLevel >= index);
  BadgeOf(*this, "HighLight").SetIsActive(isLevelUp && index == currentLevel);
}

void LevelProgressView::Initialize(std::string_view syncKey) {
  // The marks are stored in the order of their numbers, which UpdateProgress counts along. Call
  // this once: a second call would append the same five again, and they would be displayed as 6 to
  // 10.
  for (int i = 1; i <= LEVEL_QUANTITY; ++i) {
    auto& mark =
        PartsOf(*this).GetObject<CanvasRect>("Level" + std::to_string(i))->Object().GetOrAddComponent<LevelView>();
    mark.Initialize();
    levelMarks_.push_back(&mark);
  }
  BadgeOf(*this, "LevelUp").DoFade(syncKey);
}

void LevelProgressView::UpdateProgress(int currentLevel, int maxLevel, bool isLevelUp) {
  int index = 0;
  for (const auto& mark : levelMarks_) mark->Display(++index, currentLevel, maxLevel, isLevelUp);
  BadgeOf(*this, "LevelUp").SetIsActive(isLevelUp);
}

}  // namespace game
