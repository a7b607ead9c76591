// The last look before a sale, from wherever the cards lie: those that are picked, which can still be changed, above
// their totals and the button that sells.
#pragma once

#include "game/ui/cards/sale_status_views.h"
#include "game/ui/frame/app_view_controller.h"

namespace game {

class CardThumbnailSwf;
class SectionTableView;

class SaleConfirmViewController : public AppViewController {
 public:
  void Appear(bool animated, game::Content::Name destination, const NavigationOptions& options) override;
  void Disappear(bool animated) override;
  void Destroy() override;

 protected:
  using AppViewController::AppViewController;

  virtual int RowCount() const = 0;
  virtual void ShowCard(std::size_t row, CardThumbnailSwf& thumbnail) const = 0;
  virtual void ShowTotals(SaleStatusBar& bar) const = 0;
  virtual void OnSelectCard(CardThumbnailSwf& thumbnail) = 0;
  virtual void ConfirmSale() = 0;
  void ReloadViews();

 private:
  void AddTableView();
  void RemoveViews();

  std::shared_ptr<SaleConfirmStatusView> status_;
  std::shared_ptr<SectionTableView> table_;
};

Rectangle RectAboveSaleBar(const SaleStatusBar& bar);  // and below the navigation bar

}  // namespace game
