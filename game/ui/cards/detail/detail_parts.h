// What the views of the card detail are put together with. For the sources of this folder.
#pragma once

#include "game/ui/thumbnails/placing.h"
#include "game/ui/widgets/buttons/swf_button.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {

inline std::shared_ptr<MovieClip> DetailSymbol(std::string_view name) {
  return SymbolOrBlank(LinkageSWF::CARD_DETAIL, name);
}

// Takes a copy: a tap may replace its own callback.
inline void CallIfSet(std::function<void()> callback) {
  if (callback) callback();
}

template <class Button = UIButtonSwf>
std::shared_ptr<Button> MakeButton(DisplayObjectContainer& clip, std::function<void()> callback) {
  return std::make_shared<Button>(clip, [callback = std::move(callback)](UIButtonSwf&) { CallIfSet(callback); });
}

template <class Frame>
void ShowFrame(DisplayObjectContainer& parent, std::string_view part, Frame frame) {
  PartOf(parent, part)->gotoAndStop(static_cast<int>(frame));
}

// A view around a part of a symbol, in that part's place.
template <class View, class... Arguments>
std::shared_ptr<View> WrapPart(DisplayObjectContainer& parent, std::string_view part, Arguments&&... arguments) {
  return parent.AddChild(std::make_shared<View>(PartOf(parent, part), std::forward<Arguments>(arguments)...));
}

// The height is in units of the stage.
inline void ShrinkColumn(DisplayObject& column, float heightToShrink, float viewScale) {
  column.scaleX = column.scaleY = 1;
  if (heightToShrink <= 0) return;
  column.SetHeight(std::max(column.height() - heightToShrink / viewScale, column.height() / 2));
  column.scaleX = column.scaleY;
}

}  // namespace game
