// A menu for one of some values. Each has a row with its icon; a button completes the choice.
//
//   const auto menu = std::make_shared<ChoiceMenu<FriendSort>>("並び替え", entries, sorts, active);
//   menu->Icon = SelectMenuIconFactory::FriendFilter;
//   PresentChoice(menu, [](FriendSort chosen) { ... });
#pragma once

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

  Value Active;  // after a reset: Value{}
  std::function<MenuIcon(Value)> Icon;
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
    return {.title = Icon(At(index)),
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
    UncheckAll();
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

}  // namespace game
