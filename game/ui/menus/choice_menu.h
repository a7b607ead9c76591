// A menu for one of some values. Each has a row with its icon; a button completes the choice.
//
//   const auto menu = std::make_shared<ChoiceMenu<FriendSort>>("並び替え", entries, sorts, active);
//   menu->Icon = SelectMenuIconFactory::FriendFilter;
//   PresentChoice(menu, [](FriendSort chosen) { ... });
#pragma once

#include <algorithm>

#include "game/ui/frame/main_scene.h"
#include "game/ui/menus/select_menu.h"
#include "game/ui/widgets/icons/select_menu_icons.h"

namespace game {

// Entry i stands for value i.
template <class Value>
class ChoiceMenu : public RadioButtonMenuViewController {
 public:
  ChoiceMenu(std::string title, MenuEntries entries, std::vector<Value> values, Value active)
      : RadioButtonMenuViewController(*CameraHelper::ModalLayer(), std::move(title), std::move(entries)),
        Active(active),
        values_(std::move(values)) {
    FooterType = SelectMenuFooterType::COMPLETE;
  }

  Value Active;                          // after a reset: Value{}
  std::function<MenuIcon(Value)> Icon;   // may be left out
  std::function<void(Value)> ShowInfo;   // with it each row has a button
  std::function<bool(Value)> IsRefused;  // such a row is dim
  std::function<void(Value)> ShowRefusal;

  // It is destroyed before it answers.
  void AnswerWith(std::function<void(Value)> chosen) {
    CompleteCallback = [this, chosen = std::move(chosen)] {
      Destroy();
      chosen(Active);
    };
    SelectMenuCellRightIconCallback = [this](int index, SelectMenuInfo&) { ShowInfo(At(index)); };
  }

 private:
  Value At(int index) const { return values_.at(static_cast<std::size_t>(index)); }

  SelectMenuCell::Icons CreateIconsAt(int index) const override {
    return {.title = Icon ? Icon(At(index)) : nullptr,
            .button = ShowInfo ? SelectMenuIconFactory::Info() : nullptr,
            .isDim = IsRefused && IsRefused(At(index))};
  }

  void OnSelectMenuCell(int index) override {
    if (IsRefused && IsRefused(At(index))) return ShowRefusal(At(index));
    Active = At(index);
    RadioButtonMenuViewController::OnSelectMenuCell(index);
  }

  void OnSelectReset() override {
    Active = Value{};
    RadioButtonMenuViewController::OnSelectReset();
  }

  std::vector<Value> values_;
};

template <class Value>
std::shared_ptr<AppViewController> PresentChoice(const std::shared_ptr<ChoiceMenu<Value>>& menu,
                                                 std::type_identity_t<std::function<void(Value)>> chosen) {
  menu->AnswerWith(std::move(chosen));
  AppViewController::Present(menu);
  return menu;
}

// Of keys that have names, as sort orders do. `chosen` is not called for the current one. When that is none of them,
// the first is preselected.
template <class Keys, class NameOf, class IconOf, class Chosen>
void PresentKeyMenu(std::string title, const Keys& keys, const typename Keys::value_type& current, NameOf nameOf,
                    IconOf iconOf, Chosen chosen) {
  using Key = typename Keys::value_type;
  const std::vector<Key> values(keys.begin(), keys.end());
  const bool isKnown = values.empty() || std::ranges::find(values, current) != values.end();
  const Key active = isKnown ? current : values.front();
  MenuEntries entries;
  for (const Key& key : values) entries.push_back(RadioButtonInfo(std::string(nameOf(key)), key == active));
  const auto menu = std::make_shared<ChoiceMenu<Key>>(std::move(title), std::move(entries), values, active);
  menu->Icon = iconOf;
  PresentChoice(menu, [current, chosen](Key key) {
    if (key != current) chosen(key);
  });
}

}  // namespace game
