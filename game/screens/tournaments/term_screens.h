// The base of the screens that show one tournament: its page, perhaps with a footer below it.
#pragma once

#include "game/screens/tournaments/custom_battle_screen.h"
#include "game/screens/tournaments/term_view.h"
#include "game/screens/tournaments/tournament_screens.h"

namespace game {

class CustomBattlePageViewController : public AbstractCustomBattleViewController {
 protected:
  CustomBattlePageViewController(DisplayObjectContainer& container, game::Content::Name content,
                                 CustomBattleAreaPtr area, std::string title = TITLE);

  virtual Task<> Retrieve() { co_return; }  // what it needs besides the boards, under the lock
  virtual std::shared_ptr<AbstractFooterView> CreateFooter() { return nullptr; }
  virtual std::shared_ptr<CustomBattleTermView> CreatePage() = 0;
  virtual void OnShown() {}

  TermActions CommonActions();  // all but the ranking, the invitation and the cancellation
  void RemoveViews() override;
  float GetContentBottomMargin() const override;

  const CustomBattleAreaPtr area_;
  std::shared_ptr<CustomBattleTermView> page_;

 private:
  Task<> Enter() override;
  std::shared_ptr<AppDisplayObjectContainer> CreateScrollContentView() override { return page_ = CreatePage(); }

  std::shared_ptr<AbstractFooterView> footer_;
};

}  // namespace game
