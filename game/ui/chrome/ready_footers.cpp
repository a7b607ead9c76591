/*
 * Builds footers from movie clips: each constructor finds its buttons by name, ties callbacks to
 * them, registers them with AddDestroyableItem and ends with Layout. The countdown footer also
 * puts a timer inside its primary button and keeps a hidden message, which ShowWaitingMessage
 * shows in place of buttons and countdown.
 */
#include "game/ui/chrome/ready_footers.h"

#include "game/services/assets/linkage_swf.h"
#include "game/ui/chrome/countdowns.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/widgets/icons/badges.h"

namespace game {

PvPReadyCloseButtonFooter::PvPReadyCloseButtonFooter(PvPReadyType readyType, std::function<void()> back)
    : AbstractFooterView(LinkageSWF::CreateMovieClip(LinkageSWF::PVP_READY, "PvPReadyBackButtonFooter")) {
  const auto button = AsMovieClip(Asset(), "cancel_btn");
  // The enum's number is the frame, so the values of PvPReadyType and the frames of "cancel_btn"
  // must agree.
  button->gotoAndStop(static_cast<int>(readyType));
  AddDestroyableItem(ChromeParts::ButtonOn(*button, std::move(back)));
  Layout();
}

ResearchFooter::ResearchFooter(std::function<void()> back, std::function<void()> search)
    : AbstractFooterView(LinkageSWF::CreateMovieClip(LinkageSWF::PVP_READY, "ResearchFooter")) {
  AddDestroyableItem(ChromeParts::ButtonOn(*AsMovieClip(Asset(), "back_btn"), std::move(back)));
  AddDestroyableItem(ChromeParts::ButtonOn(*AsMovieClip(Asset(), "search_btn"), std::move(search)));
  Layout();
}

SelectPvPDeckViewFooter::SelectPvPDeckViewFooter(std::function<void()> select, std::function<void()> back)
    : AbstractFooterView(LinkageSWF::CreateMovieClip(LinkageSWF::PVP_READY, "SelectDeckViewFooter")) {
  select_ = AddDestroyableItem(ChromeParts::ButtonOn(*AsMovieClip(Asset(), "selectDeck_btn"), std::move(select)));
  AddDestroyableItem(ChromeParts::ButtonOn(*AsMovieClip(Asset(), "back_btn"), std::move(back)));
  Layout();
}

PvPReadyCountDownFooter::PvPReadyCountDownFooter(std::shared_ptr<MovieClip> asset, std::string_view secondaryName,
                                                 const Actions& actions)
    : AbstractFooterView(std::move(asset)) {
  const auto primary = AsMovieClip(Asset(), "primary_btn");
  primary_ = AddDestroyableItem(ChromeParts::ButtonOn(*primary, actions.primary));
  // Frames are switched on this inner clip, not on the button that carries the countdown.
  primaryBase_ = AsMovieClip(primary, "base_mc");
  SetPrimaryFrame(1);
  // Without a secondary action secondary_ stays null, which is why later uses test it.
  if (actions.secondary)
    secondary_ = AddDestroyableItem(ChromeParts::ButtonOn(*AsMovieClip(Asset(), secondaryName), actions.secondary));

  // The callback is copied, since actions is just a reference to the constructor's argument.
  // Stopping comes first: a handler that starts a new countdown would otherwise have it stopped
  // right away.
  const auto timeout = [this, timeout = actions.timeout] {
    StopCountDown();
    timeout();
  };
  countDown_ = AddDestroyableItem(std::make_shared<CountDownViewSwf>(CountDownType::NORMAL, timeout, [](int) {}));
  AsMovieClip(AsMovieClip(primary, "countDown_mc"), "body_mc")->AddChild(countDown_);
  message_ = Asset()->AddChild(AddDestroyableItem(std::make_shared<BlinkView>(AsMovieClip(Asset(), "message_mc"))));
  message_->visible = false;
  Layout();
}

void PvPReadyCountDownFooter::StartCountDown(int seconds) {
  countDown_->StartCountDown(seconds);
}

void PvPReadyCountDownFooter::StopCountDown() {
  countDown_->StopCountDown();
}

int PvPReadyCountDownFooter::RestSeconds() const {
  return countDown_->Count();
}

void PvPReadyCountDownFooter::SetPrimaryFrame(int frame) {
  primaryBase_->gotoAndStop(frame);
}

void PvPReadyCountDownFooter::SetSecondaryButtonColor(const Color& color) {
  if (secondary_) secondary_->UpdateNormalColor(color);
}

void PvPReadyCountDownFooter::ShowWaitingMessage() {
  // No method of this class lifts the lock or shows the buttons again.
  Lock(true);
  HideCountDownAndButtons();
  message_->visible = true;
  message_->BlinkAlpha(4, 0, 1);
}

void PvPReadyCountDownFooter::HideCountDownAndButtons() {
  // Hiding the primary button hides the countdown within it, but unless stopped it would run on
  // unseen and still report the timeout.
  StopCountDown();
  primary_->SetVisible(false);
  if (secondary_) secondary_->SetVisible(false);
}

}  // namespace game
