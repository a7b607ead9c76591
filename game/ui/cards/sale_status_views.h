// The bars below the lists of a sale: how many cards are picked and what they bring. They need LinkageSWF::CARD_BOX.
#pragma once

#include <cstdint>
#include <functional>

#include "game/ui/widgets/views/view.h"

namespace game {

class BitmapFontDisplay;

class SaleStatusBar : public AppDisplayObjectContainer {
 public:
  using Action = std::function<void()>;

  void Update(std::int64_t gold, std::int64_t reverseCoins, int count);
  void LayoutToBottom(float bottomMargin);  // above the safe area
  float ListBottomMargin() const;           // of the list above it, once it has its place

 protected:
  SaleStatusBar(std::string_view symbol, float hiddenHeight);
  void AddButton(std::string_view part, Action action);

 private:
  float hiddenHeight_;  // its lower edge lies behind what is below
  std::shared_ptr<BitmapFontDisplay> count_, gold_, reverseCoins_;
};

struct SaleStatusView : SaleStatusBar {
  SaleStatusView(Action completeCallback, Action checkAllCallback, Action clearCallback);
};

struct SaleConfirmStatusView : SaleStatusBar {
  explicit SaleConfirmStatusView(Action completeCallback);
};

}  // namespace game
