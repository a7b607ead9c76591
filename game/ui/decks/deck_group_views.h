// A group of decks of the royal battle on one page: its name, and each deck in miniature.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "game/base/view/layout_utils.h"
#include "game/ui/decks/deck_parts.h"

namespace game {

class DeckGroupView;
class UIShiftDownButtonSwf;

class DeckGroupsView : public AppDisplayObjectContainer, public IPSDVerticalInfo {
 public:
  // What has no action takes no taps.
  struct Actions {
    std::function<void(int deckNo)> selectDeck{};
    DeckAction changeName{}, showMenu{};
  };
  DeckGroupsView(const std::string& groupName, const CardDecks& decks, const Actions& actions);

  float PSDHeight() const override { return 750 + Growth(); }
  void FillHeight(float height);  // enlarges the decks as far as they fit into that, header included
  float Growth() const;           // how much higher they have become
  void ChangeGroupName(const std::string& name);
  void ShowDeckKindLabel(DeckKind kind);
  // By the order of the decks. A skill that cannot fire is told only of a deck that is otherwise complete.
  void StartIncompleteReasonsRotation(const std::vector<std::vector<IncompleteDeckReason>>& reasons,
                                      const std::vector<bool>& skillUnInvokables);

 private:
  void AddHeader(const Actions& actions);

  std::shared_ptr<TextField> name_;
  std::shared_ptr<MovieClip> places_;
  Vector2 placesSize_;
  std::vector<std::shared_ptr<DeckGroupView>> groups_;  // null where the artwork has no room for a deck
  std::shared_ptr<DeckKindLabelPlate> kindLabel_;
};

// The same before a battle, with a button that opens the editor.
class DeckGroupsViewEdit : public AppDisplayObjectContainer, public IPSDVerticalInfo {
 public:
  DeckGroupsViewEdit(const std::string& groupName, const CardDecks& decks, DeckAction edit);

  float PSDHeight() const override { return 890 + groups_->Growth(); }
  void FillHeight(float height);
  void Update(const std::vector<std::string>& reasons, DeckAction showRule);  // they cover the decks
  void ShowSkillUnInvokables(const std::vector<bool>& skillUnInvokables);
  void Destroy() override;

 private:
  std::shared_ptr<DeckGroupsView> groups_;
  std::shared_ptr<UIShiftDownButtonSwf> edit_;
  std::shared_ptr<IncompleteDeckReasonView> reasons_;
};

// In the middle of the room, with decks as large as it allows.
template <class View>
void FillWithDecks(View& view, const Rectangle& room) {
  view.FillHeight(room.height * LayoutUtils::PSD_W / room.width);
  LayoutUtils::ContainInRect(view, room);
}

}  // namespace game
