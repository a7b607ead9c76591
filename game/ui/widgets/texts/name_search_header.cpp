/*
 * Ties a text input and one button to two callbacks, one for the search text and one for the bar's
 * visibility. The button's job depends on the frame it stands on, and UpdateButton sets that frame
 * from the text, so it follows each change of the text. Destroy cuts the callbacks and the
 * subscription before the parts go.
 */
#include "game/ui/widgets/texts/name_search_header.h"

#include <utility>

#include "game/services/assets/linkage_swf.h"

namespace game {

NameSearchHeaderView::NameSearchHeaderView(SearchCallback onChangeSearch, VisibleCallback onSearchVisibleChanged)
    : AppDisplayObjectContainer(LinkageSWF::CreateMovieClip(LinkageSWF::CARD_BOX, "CardBoxNameSearch")),
      onChangeSearch_(std::move(onChangeSearch)),
      onSearchVisibleChanged_(std::move(onSearchVisibleChanged)) {
  buttonClip_ = AsMovieClip(Asset(), "button_mc");
  input_ = Asset()->AddChild(std::make_shared<InputNameSearchView>(AsMovieClip(Asset(), "input_mc")));
  typed_ = input_->InputTextChangeEvent([this](const InputTextChangeEventArg& typed) {
    const auto kept = shared_from_this();  // the callbacks may drop the bar
    // Called through a copy, because a Destroy from inside the callback empties the member while
    // it runs.
    if (const auto callback = onChangeSearch_) callback(typed.Text);
    UpdateButton();
  });
  button_ = std::make_shared<UIButtonSwf>(*buttonClip_, [this](UIButtonSwf&) { OnButton(); });
  UpdateButton();
}

void NameSearchHeaderView::UpdateButton() {
  buttonClip_->gotoAndStop(input_->Text().empty() ? 1 : 2);
}

void NameSearchHeaderView::TellVisible(bool isVisible) {
  if (const auto callback = onSearchVisibleChanged_) callback(isVisible);
}

void NameSearchHeaderView::Open() {
  // An open bar tells nothing, so the callback hears of changes only.
  if (visible) return;
  visible = true;
  TellVisible(true);
  UpdateButton();
}

void NameSearchHeaderView::Close() {
  // Comes before the check, so the keyboard closes even when the bar is already hidden.
  CloseKeyboard();
  if (!visible) return;
  visible = false;
  TellVisible(!input_->Text().empty());
  UpdateButton();
}

void NameSearchHeaderView::SetNameSearchText(std::string_view text, bool visibleUpdate) {
  input_->SetText(text);
  UpdateButton();
  if (visibleUpdate) text.empty() ? Close() : Open();
}

void NameSearchHeaderView::OnButton() {
  const auto kept = shared_from_this();
  // Frame 2 means there is text to clear, and the bar then stays open; on any other frame the
  // press closes it.
  if (buttonClip_->currentFrame() != 2) return Close();
  if (const auto callback = onChangeSearch_) callback(std::nullopt);
  input_->SetText({});
  CloseKeyboard();
}

void NameSearchHeaderView::Destroy() {
  // Emptied first, so that nothing the parts do while they are destroyed reaches the owner.
  onChangeSearch_ = nullptr;
  onSearchVisibleChanged_ = nullptr;
  typed_.reset();
  input_->Destroy();
  button_->Destroy();
  AppDisplayObjectContainer::Destroy();
}

}  // namespace game
