// What the page of profile cards shows around the card.
#pragma once

#include <functional>

#include "engine/run/component.h"
#include "engine/run/task.h"
#include "game/base/names.h"

namespace game {

enum class ProfileCardNews { BOX, LIKE };

// On the copy of "ProfileCardListCanvas".
class ProfileCardListView : public Component {
 public:
  struct Commands {
    std::function<void(int step)> turn;
    std::function<void()> setMain, editCard, editPanel, openShop, openLikes;
    std::function<void(ProfileCardNews)> openNews;
  };
  void SetUp(float top, int cards, const Commands& commands);

  SceneObject& Page() const;  // in which the card is drawn

  void ShowIndex(int index, bool isMain);
  void ShowLikes(int count);
  void ShowShopNews(bool hasNewGoods, bool hasNewSurplus);
  // What there is none of is not told; two take turns.
  void ShowNews(int boxes, int likes);
  void FitIntoRoom();  // of its canvas, once that is shown: a broad screen has less of it
  void ShowClosed(const std::string& message);

 private:
  void Tell(ProfileCardNews news);
  Task<> TakeTurns();

  int boxes_ = 0, likes_ = 0;
  ProfileCardNews told_ = ProfileCardNews::BOX;
};

}  // namespace game
