// The fields of the forms in which a tournament is described, when it is created and when it is searched for.
#pragma once

#include "game/definitions/decks/deck_kinds.h"
#include "game/ui/widgets/texts/text_input.h"

namespace game {

class CustomBattleInputView : public InputTextView {
 public:
  // Names and hash tags have no white space, passwords nothing but hiragana, ids nothing but digits.
  enum class Kind { NAME, PASSWORD, HASH_TAG, ID };
  CustomBattleInputView(std::shared_ptr<MovieClip> asset, Kind kind);

 protected:
  bool Validate() const override;

 private:
  struct Rule;
  static const Rule& RuleOf(Kind kind);
  const Rule& rule_;
};

// Opens a menu, and shows what was chosen there.
class CustomBattleCreatePulldownView : public AppDisplayObjectContainer {
 public:
  CustomBattleCreatePulldownView(std::shared_ptr<MovieClip> asset, std::function<void()> callback);
  void SetText(std::string_view text);
  void SetDeckTypes(const std::vector<DeckType>& types);  // as icons; none: any
  void SetEnable(bool isEnabled);

 private:
  std::shared_ptr<TextField> text_;
  std::vector<std::shared_ptr<DisplayObject>> icons_;
  std::shared_ptr<UIButtonSwf> button_;
};

}  // namespace game
