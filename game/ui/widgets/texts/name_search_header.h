// The search bar that opens above a list of cards.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "game/ui/widgets/texts/text_input.h"

namespace game {

// It needs the artwork of LinkageSWF::CARD_BOX. Its text outlives closing: the list stays filtered.
class NameSearchHeaderView : public AppDisplayObjectContainer {
 public:
  // Nothing when the player clears the text; the empty text follows.
  using SearchCallback = std::function<void(const std::optional<std::string>& text)>;
  // True when the bar opens, and when it closes over a text.
  using VisibleCallback = std::function<void(bool)>;
  NameSearchHeaderView(SearchCallback onChangeSearch, VisibleCallback onSearchVisibleChanged);

  void Open();
  void Close();
  void Toggle() { visible ? Close() : Open(); }
  // With `visibleUpdate` an empty text closes the bar and any other opens it.
  void SetNameSearchText(std::string_view text, bool visibleUpdate);
  void CloseKeyboard() { input_->CloseKeyboard(); }
  void Destroy() override;

 private:
  void UpdateButton();
  void OnButton();
  void TellVisible(bool isVisible);

  SearchCallback onChangeSearch_;
  VisibleCallback onSearchVisibleChanged_;
  std::shared_ptr<MovieClip> buttonClip_;  // frame 1 closes the bar, frame 2 clears the text
  std::shared_ptr<UIButtonSwf> button_;
  std::shared_ptr<InputNameSearchView> input_;
  Subscription typed_;
};

}  // namespace game
