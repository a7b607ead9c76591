// The screens on which a promoter picks boards, cards and friends. Each lies in a modal of its own, gets a copy of what
// is picked already, and hands it over when he completes. Its close button and the back key leave everything as it was.
// Wrap what they call in WhileAlive.
#pragma once

#include <functional>

#include "game/models/modes/custom_battle.h"
#include "game/models/modes/custom_battle_cards.h"
#include "game/ui/frame/app_view_controller.h"

namespace game {

// `make` gets the container of its screen, and what ends the modal: to be called before the screen answers.
using PickerMaker = std::function<ScreenPtr(DisplayObjectContainer& container, std::function<void()> end)>;
void PresentPicker(PickerMaker make);
// A panel at the foot of such a screen, of the design's width, and the room that it leaves below the navigation bar.
void PlaceAboveCloseButton(AppDisplayObjectContainer& panel);
Rectangle RectAbovePanel(const AppDisplayObjectContainer& panel);

struct BoardPicker {
  int maxSelectable = 1;
  std::vector<BattleBoardModel> selected, all;
  BoardDetailListModel details;
  std::function<void(std::vector<BattleBoardModel>)> completed;
};
void PresentBoardPicker(BoardPicker picker);

// For the cards that are banned, and for those that are required.
enum class CardLimitation { BAN, REQUIRED };
struct CardLimitationPicker {
  CardLimitation limitation;
  CustomBattleCardSelectService cards;
  DeckKind deckKind;  // whose official bans are told by its name
  std::function<void(MetaCards)> completed;
};
void PresentCardLimitationPicker(CardLimitationPicker picker);

// For a tournament that exists the friends are invited at once. Without an id they are only chosen.
struct FriendPicker {
  std::string customBattleId;
  FriendList selected;
  std::function<void(FriendList)> completed;
  std::function<void()> failed{};  // to invite them; or the answer was lost
};
void PresentFriendPicker(FriendPicker picker);

}  // namespace game
