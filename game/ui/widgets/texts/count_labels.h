// Counts and levels on canvas templates, which pulse when they have just gone up. All with the same key do it in step.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/run/component.h"
#include "game/base/names.h"

namespace game {

// On a template with the image "LevelUp" and the text "CountText".
class CountLabel : public Component {
 public:
  void Initialize(std::string_view syncKey);
  void SetCount(int count, bool isUp);

 private:
  std::string syncKey_;
};

// One mark: the images "Base" and "Active" and the pulsing "HighLight".
class LevelView : public Component {
 public:
  void Initialize();
  void Display(int index, int currentLevel, int maxLevel, bool isLevelUp);
};

// The marks "Level1" to "Level5" and a badge "LevelUp".
class LevelProgressView : public Component {
 public:
  static constexpr int LEVEL_QUANTITY = 5;
  void Initialize(std::string_view syncKey);
  void UpdateProgress(int currentLevel, int maxLevel, bool isLevelUp);

 private:
  std::vector<Handle<LevelView>> levelMarks_;
};

}  // namespace game
