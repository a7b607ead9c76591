// The title of a section of a list, of the artwork MAIN_ASSETS.
#pragma once

#include "game/ui/widgets/texts/text_kit.h"

namespace game {

class SectionTitleView : public AppDisplayObjectContainer {
 public:
  static constexpr float HEIGHT = 86;  // of its row

  SectionTitleView();
  void Update(std::string_view title) { title_->SetText(std::string(title)); }

 private:
  std::shared_ptr<TextField> title_;
};

}  // namespace game
