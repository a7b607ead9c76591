// A player's name behind the marks and titles that go with it, for both families of screens.
#pragma once

#include "game/models/profile/user_status.h"
#include "game/ui/widgets/icons/title_icons.h"
#include "game/ui/widgets/texts/cell_texts.h"

namespace game {

// It needs LinkageSWF::COMMON_ICON and COMMON_SEASONMATCH_PLATE_S.
class UsernameStatusViewSwf : public AppDisplayObjectContainer {
 public:
  enum class Style { PROFILE_HEADER, OTHER, CELL };
  explicit UsernameStatusViewSwf(Style style);
  void Update(const UserStatusViewDTO& status);

 private:
  std::shared_ptr<CellNameText> name_;
  std::shared_ptr<DisplayObjectContainer> marks_;
  float scale_;
};

// On a template with the text "NameText" and a node for each mark. Its bundle depends on "ui/icons".
struct UsernameStatusView : Component {
  void UpdateStatus(const UserStatusViewDTO& status);
  void SetNameColor(const Color& color);
};

}  // namespace game
