/*
 * Builds the top that both screens share: first the header with its two buttons, then the free
 * area measured from the header's scaled height, and during a maintenance a notice fitted into
 * that area. The callbacks are moved from the caller's actions through the header into its
 * buttons.
 */
#include "game/ui/shop/shop_top_header.h"

#include "game/base/view/layout_utils.h"
#include "game/definitions/app/feature_status.h"
#include "game/models/shop/vc_items.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/chrome/plates.h"

namespace game {

using ChromeParts::Place;

StarPieceHeaderView::StarPieceHeaderView(const ImmutableVCItemListModel& items, StarPieceHeaderActions actions)
    : AppDisplayObjectContainer(LinkageSWF::CreateMovieClip(LinkageSWF::GACHA, "GachaTopViewHeader")) {
  const auto expansion = AsMovieClip(Asset(), "maxBoxSlot_btn");
  // Without such an item only the price is missing; the button below is wired all the same.
  if (const ImmutableVCItemModel* item = items.AddMaxBoxSlotItem()) {
    const auto price =
        ChromeParts::Number(NumberStyle::SKYBLUE100, 40, BitmapFontDisplay::Align::LEFT, NumberText(item->Price));
    AddDestroyableItem(Place(*expansion, price, 365, 37.333336f));
  }
  AddDestroyableItem(ChromeParts::ButtonOn(*AsMovieClip(Asset(), "purchase_btn"), std::move(actions.purchase)));
  AddDestroyableItem(ChromeParts::ButtonOn(*expansion, std::move(actions.addMaxBoxSlot)));
}

void StarPieceHeaderView::PlaceBelow(float top) {
  // BaseHeight reads scaleX, so this has to run before the height is asked for.
  Scale(*this, LayoutUtils::STAGE_W / LayoutUtils::PSD_W);
  y = top;
}

GachaShopTopViewBase::GachaShopTopViewBase(const ImmutableVCItemListModel& items, const StatusModel& status,
                                           StarPieceHeaderActions actions) {
  using namespace LayoutUtils;
  AddAsset();
  const auto header =
      AddDestroyableItem(Place(*Asset(), std::make_shared<StarPieceHeaderView>(items, std::move(actions))));
  header->PlaceBelow(SAFE_AREA_TOP_HEIGHT + PROFILE_HEADER_NAV_BAR_H);
  // Content starts at the header's lower edge plus the margin, so the header must already be
  // placed.
  contentRect_ = CalculateContentRect(header->y + header->BaseHeight() + CONTENT_TOP_MARGIN, TAB_BAR_H, false, true);
  if (!status.IsMaintenance) return;
  const auto notice =
      AddDestroyableItem(Place(*Asset(), std::make_shared<MaintenanceView>(status.Title, status.Message, 800.0f)));
  Scale(*notice, contentRect_.width / PSD_W);
  notice->x = STAGE_W / 2;
  // Of the height left over, 0.4 goes above the notice: with 500 free and a notice of 100 it
  // starts 160 down.
  notice->y = contentRect_.y + (contentRect_.height - notice->height()) * 0.4f;
}

}  // namespace game
