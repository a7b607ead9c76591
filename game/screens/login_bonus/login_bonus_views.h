// The boards of the login bonuses: a cell for each day, of which the one that is handed out pops up. They need
// LinkageSWF::LOGIN_BONUS. Of an answer they show what it has.
#pragma once

#include <functional>

#include "game/models/missions/login_bonus.h"
#include "game/ui/widgets/views/view.h"

namespace game {

class LoginBonusRewardCell;

class LoginBonusView : public AppDisplayObjectContainer {
 public:
  void Show(std::function<void()> closed);  // a tap anywhere closes it
  void Layout() override;

 protected:
  LoginBonusView(std::string_view symbol, const std::string& bannerUrl);

  // On the clips "Day1", "Day2" ... of `place`, as far as there are rows; those that the artwork lacks are left out.
  std::vector<std::shared_ptr<LoginBonusRewardCell>> AddRewards(DisplayObjectContainer& place,
                                                                const LoginBonusModel& bonus, int days, float scale,
                                                                float lastScale);
  std::shared_ptr<LoginBonusRewardCell> AddReward(const std::shared_ptr<MovieClip>& clip, const LoginBonusModel& bonus,
                                                  int row, float scale);
  void AddText(const char* font, const Color& color, float size, Rectangle place, const std::string& text);
  virtual void Attention();  // once it is open

  std::shared_ptr<LoginBonusRewardCell> active_;  // null: nothing is handed out

 private:
  void AddHint();

  std::shared_ptr<UIButtonSwf> button_;
};

struct LoginBonusPage {
  std::function<std::shared_ptr<LoginBonusView>()> make;
  const ResultMessageListModel* messages = nullptr;  // that follow it
};

// Of the whole answer those that count, in the order in which they are shown.
std::vector<LoginBonusPage> LoginBonusPages(const LoginBonusListModel& bonuses);

}  // namespace game
