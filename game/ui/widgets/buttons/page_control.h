// Which of several pages is shown: a row of dots.
#pragma once

#include <memory>
#include <vector>

#include "game/ui/widgets/views/view.h"

namespace game {

class AbstractPageControl : public AppDisplayObjectContainer {
 public:
  virtual int SelectedIndex() const = 0;
  virtual void SetSelectedIndex(int index) = 0;
  virtual float BaseHeight() const = 0;
};

class PageControlSwf : public AbstractPageControl {
 public:
  enum class Style { DARK, BROWN };

  explicit PageControlSwf(int total, Style style = Style::DARK);
  int SelectedIndex() const override { return index_; }
  void SetSelectedIndex(int index) override;  // the nearest that there is
  float BaseHeight() const override { return scaleX * 21; }

 private:
  Style style_;
  int index_ = 0;
  std::vector<std::shared_ptr<MovieClip>> indicators_;
};

}  // namespace game
