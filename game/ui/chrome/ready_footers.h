// The bars below the screens before an online battle. They need LinkageSWF::PVP_READY.
#pragma once

#include <functional>

#include "game/definitions/decks/room_kinds.h"
#include "game/ui/chrome/plates.h"

namespace game {

class BlinkView;
class CountDownViewSwf;

// The words of its button follow the kind of battle.
struct PvPReadyCloseButtonFooter : AbstractFooterView {
  PvPReadyCloseButtonFooter(PvPReadyType readyType, std::function<void()> back);
};

struct ResearchFooter : AbstractFooterView {
  ResearchFooter(std::function<void()> back, std::function<void()> search);
};

class SelectPvPDeckViewFooter : public AbstractFooterView {
 public:
  SelectPvPDeckViewFooter(std::function<void()> select, std::function<void()> back);
  UIButtonSwf& SelectButton() const { return *select_; }

 private:
  std::shared_ptr<UIButtonSwf> select_;
};

// On a clip with "primary_btn", which carries the countdown, a second button, and "message_mc".
class PvPReadyCountDownFooter : public AbstractFooterView {
 public:
  struct Actions {
    std::function<void()> primary, secondary, timeout;  // without the second there is no second button
  };
  PvPReadyCountDownFooter(std::shared_ptr<MovieClip> asset, std::string_view secondaryName, const Actions& actions);

  void StartCountDown(int seconds);
  void StopCountDown();
  int RestSeconds() const;
  void SetPrimaryFrame(int frame);
  void SetSecondaryButtonColor(const Color& color);
  void ShowWaitingMessage();  // in place of all else, for good
  void HideCountDownAndButtons();

 private:
  std::shared_ptr<UIButtonSwf> primary_, secondary_;
  std::shared_ptr<MovieClip> primaryBase_;
  std::shared_ptr<CountDownViewSwf> countDown_;
  std::shared_ptr<BlinkView> message_;
};

}  // namespace game
