// What the editor of a profile card shows: the card with its movable figure, and the parts of one kind below it.
#pragma once

#include <functional>
#include <string>

#include "engine/run/component.h"
#include "game/base/names.h"

namespace game {

class CardBoxNameSearchHeaderView;
class ProfileCardGrid;
class ProfileCardWardrobe;
class SortHeaderButton;

// On the copy of "ProfileCardEditView".
class ProfileCardEditView : public Component {
 public:
  struct Commands {
    std::function<void()> chooseCategory, sort, filter, toggleMaxGrade;
    std::function<void(const std::string& text)> search;
    std::function<void(int index, bool isLongTouch)> choose;
  };
  using IsWorn = std::function<bool(const std::string& itemId, int grade)>;

  // The wardrobe must outlive this.
  void SetUp(const ProfileCardWardrobe& wardrobe, const Commands& commands, IsWorn isWorn);

  SceneObject& CardPlace() const;
  void ShowHint(bool isShown);  // that the figure can be moved

  void ShowWardrobe();  // from its top
  void ShowMarks();     // what is worn

 private:
  int CountShown() const;
  void ShowSearchBar(bool isShown);

  const ProfileCardWardrobe* wardrobe_ = nullptr;
  IsWorn isWorn_;
  Handle<ProfileCardGrid> grid_;
  Handle<SortHeaderButton> maxGrade_, searchButton_, sort_, filter_;
  Handle<CardBoxNameSearchHeaderView> search_;
  bool isSearching_ = false;
};

}  // namespace game
