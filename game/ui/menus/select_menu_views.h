// The parts of a select menu, of the artwork COMMON_SELECT_MENU.
#pragma once

#include "game/ui/menus/menu_entries.h"
#include "game/ui/widgets/lists/cells.h"

namespace game {

class BitmapFontDisplay;

enum class SelectMenuFooterType { CLOSE, COMPLETE, RESET_COMPLETE };

class SelectMenuHeader : public AppDisplayObjectContainer {
 public:
  explicit SelectMenuHeader(const std::optional<std::string>& title);
};

class SelectMenuFooter : public AppDisplayObjectContainer {
 public:
  struct Callbacks {
    std::function<void()> close, reset, complete;
  };
  SelectMenuFooter(SelectMenuFooterType type, const Callbacks& callbacks);
  void DisableResetButton();

 private:
  std::shared_ptr<UIButtonSwf> AddButton(std::string_view symbol, float x, std::function<void()> callback);
  std::shared_ptr<UIButtonSwf> resetButton_;
};

// The icon of an entry of the skills' filter: a grey square until its picture has come.
class SkillTypeIconView : public AppDisplayObjectContainer {
 public:
  explicit SkillTypeIconView(const std::string& skillId);
};

// The bar below a list in which many things are picked. It needs LinkageSWF::UI_COMMON.
class SelectStatusView : public AppDisplayObjectContainer {
 public:
  using Action = std::function<void()>;
  SelectStatusView(std::string_view titleFrame, Action clearAll, Action selectAll, Action complete);
  void UpdateCount(int count);
  void ClearAll() { UpdateCount(0); }

 private:
  std::shared_ptr<BitmapFontDisplay> count_;
};

class SelectMenuCell : public AbstractCell {
 public:
  static constexpr float ICON_SIZE = 66;
  static float GetWidth(int columns);
  static float GetHeight(int iconCount, int iconsPerRow);
  static float GetHeightWithPicture(float pictureHeight);

  // The icons of a row; they are the cell's from then on.
  struct Icons {
    MenuIcon title{};
    std::optional<std::vector<MenuIcon>> right{};  // an empty list is shown as "none"
    int perRow = 4;
    std::shared_ptr<MovieClip> button{};  // in place of those on the right
    bool isDim = false;                   // the row looks disabled, but reports its taps
    MenuIcon picture{};                   // below the title
    float pictureHeight = 0;
  };

  SelectMenuCell(int columns, PositiveCallback selected, PositiveCallback buttonSelected);
  void Show(const SelectMenuInfo& entry, Icons icons);  // nothing of the entry before stays
  void Destroy() override;

 private:
  void Clear();
  void Put(const MenuIcon& part, float x, float y);
  void ShowTexts(const SelectMenuInfo& entry, float x);
  void ShowRightIcons(const std::vector<MenuIcon>& icons, int perRow);
  void ShowButton(const std::shared_ptr<MovieClip>& clip);

  int columns_;
  PositiveCallback buttonSelected_;
  std::shared_ptr<MovieClip> body_, bottom_;
  std::shared_ptr<MovieClip> ground_;  // takes the taps of a disabled row, which would close the menu
  std::shared_ptr<TextField> title_, subTitle_;
  std::shared_ptr<UIButtonSwf> button_, iconButton_;
  std::vector<MenuIcon> parts_;  // of the entry that it shows
};

}  // namespace game
