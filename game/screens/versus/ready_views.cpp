/*
 * Draws three views for the time before an online battle: the failure message, the short
 * completion text and the search for a player by id. They get their callbacks in the constructor
 * and leave the decisions to their owner. The completion view runs by itself as a task, while the
 * search view keeps its confirm button in step with the typed id and moves the input group when
 * the field gets focus.
 */
#include "game/screens/versus/ready_views.h"

#include "game/base/view/layout_utils.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/chrome/ready_footers.h"
#include "game/ui/widgets/texts/text_input.h"
#include "game/ui/widgets/views/backgrounds.h"

namespace game {

// --- The two ends

PvPReadyFailureView::PvPReadyFailureView(PvPReadyType readyType, PvPFailureReason reason, ReadyAction back)
    : AppDisplayObjectContainer(ReadySymbol("PvPReadyFailureView")) {
  const auto message = AsMovieClip(Asset(), "message_mc");
  // The reason's number picks the frame, so the enum's values and the clip's frames must stay in
  // step.
  message->gotoAndStop(static_cast<int>(reason));
  PlaceInMiddle(*message, 0.45f);
  AddChild(AddDestroyableItem(std::make_shared<PvPReadyCloseButtonFooter>(readyType, std::move(back))));
}

ReadyCompletedView::ReadyCompletedView(ReadyAction completed) {
  AddChild(AddDestroyableItem(std::make_shared<BackgroundView>(0.5f)));
  AddAsset(ReadySymbol("ReadyCompletedText"));
  playing_ = Play(std::move(completed));
}

// The opponent is announced at 0.2 s, as the text begins to show, and completed is called at 0.2 +
// 0.3 + 1.2 = 1.7 s.
Task<> ReadyCompletedView::Play(ReadyAction completed) {
  constexpr float DELAY = 0.2f, GROWS = 0.3f, HOLDS = 1.2f;
  DisplayObject& text = *Asset();
  PlaceInMiddle(text, 0.5f);
  // Read before shrinking, as the growth has to end at this size.
  const float fullScale = text.scaleX;
  Scale(text, fullScale / 2);
  text.alpha = 0;
  FadeIn(&text, 0.1f, DELAY);
  ScaleTo(text, fullScale, GROWS, DELAY, false, "easeOutBack");

  co_await Delay(DELAY);
  AnnounceOpponent();
  co_await Delay(GROWS + HOLDS);
  completed();
}

// Dropping the task first keeps it from touching the text or calling back once the view has ended.
void ReadyCompletedView::Destroy() {
  playing_ = {};
  AppDisplayObjectContainer::Destroy();
}

// --- A player by his id

SearchFriendDirectView::SearchFriendDirectView(const std::string& ownDisplayId, const std::string& friendId,
                                               const Actions& actions)
    : AppDisplayObjectContainer(ReadySymbol("SearchFriendDirectView")), group_(AsMovieClip(Asset(), "input_mc")) {
  using namespace ChromeParts;
  input_ = group_->AddChild(AddDestroyableItem(std::make_shared<InputUserIdView>(AsMovieClip(group_, "field_mc"))));
  input_->SetId(friendId);
  const auto ownId = AsMovieClip(group_, "playerId_btn");
  Place(*ownId, Field(CorvaneText::FONT_GOTHIC, Color::FromHex(0xFBF3E2), 50, TextFormat::RIGHT, 540, ownDisplayId),
        336, 14);
  AddDestroyableItem(ButtonOn(*ownId, actions.showOwnId));

  const auto footer = AsMovieClip(Asset(), "footer_mc");
  const auto closingKeyboard = [this](ReadyAction action) {
    return [this, action] {
      input_->CloseKeyboard();
      action();
    };
  };
  // The id is read at the press, not when the button is made.
  const auto search = [this, search = actions.search] { search(input_->Id()); };
  confirm_ = AddDestroyableItem(ButtonOn(*AsMovieClip(footer, "confirm_btn"), closingKeyboard(search)));
  // Set here because the change event below is not yet subscribed when the given id is filled in.
  confirm_->SetEnabled(input_->Valid());
  AddDestroyableItem(ButtonOn(*AsMovieClip(footer, "back_btn"), closingKeyboard(actions.back)));
  PlaceAsFooter(*footer);

  // Layout centres the group; with focus its top then moves to that of the content area, to make
  // room for the keyboard.
  const auto avoidKeyboard = [this](const InputTextFocusEventArg& focus) {
    Layout();
    if (focus.IsFocus) group_->y = ReadyContentRect().y;
  };
  typing_ = {input_->InputTextChangeEvent([this](const auto& typed) { confirm_->SetEnabled(typed.IsValidate); }),
             input_->InputTextFocusEvent(avoidKeyboard)};
  Layout();
}

void SearchFriendDirectView::Layout() {
  // Scaled first, so that the centring works with the final size.
  Scale(*group_, ReadyContentScale());
  LayoutUtils::SetCenterOfRect(*group_, ReadyContentRect());
}

}  // namespace game
