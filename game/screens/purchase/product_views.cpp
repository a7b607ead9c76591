/*
 * Fills the clips of the star piece shop: the cell of a product, the footer with its buttons and
 * monthly limit, and the plate of a special pack. Each takes its clip from the purchase symbols
 * and hands its buttons over to be destroyed with it. Cell and footer are filled by Update, which
 * can run repeatedly and so sets each field again, while the plate gets its content once, in the
 * constructor.
 */
#include "game/screens/purchase/product_views.h"

#include "engine/base/number_text.h"
#include "game/base/time/date_time_utils.h"
#include "game/base/view/layout_utils.h"
#include "game/services/assets/sounds.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/shop/pack_banner.h"
#include "game/ui/thumbnails/thumbnail.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {

using ChromeParts::ButtonOn;
using ChromeParts::Place;

namespace {

// The colour of a button that can't be used: about 0.31 in each channel, and opaque.
constexpr Color DISABLE_COLOR{80 / 255.0f, 80 / 255.0f, 80 / 255.0f, 1};
// Frames of a clip are counted from 1, so SALE is 2 and PENDING is 3. The base of a cell is set
// only to the first two, the button to all three.
enum Frame { NORMAL = 1, SALE, PENDING };

}  // namespace

std::shared_ptr<MovieClip> CreatePurchaseClip(std::string_view symbol) {
  return LinkageSWF::CreateMovieClip(LinkageSWF::PURCHASE, symbol);
}

StarPieceCell::StarPieceCell(PositiveCallback selected) : AbstractCell(std::move(selected)) {
  AddAsset(CreatePurchaseClip("StarPieceCell"));
  // The number is placed once; Update only changes its text.
  price_ = AddDestroyableItem(Place(*AsMovieClip(Asset(), "price_mc"),
                                    ChromeParts::Number(NumberStyle::GOLD100, 60, BitmapFontDisplay::Align::RIGHT)));
  button_ = AddDestroyableItem(ButtonOn(*AsMovieClip(Asset(), "purchase_btn"), [this] { SelectPositive(); }));
}

void StarPieceCell::Update(const ImmutablePurchaseProductModel& product, bool isEnabled, bool isPending) {
  // The old thumbnail has to end before the pointer is overwritten, or it would stay in the clip
  // beneath the new one.
  EndView(thumbnail_);
  thumbnail_ = product.IsSpecialPack() ? SymbolThumbnailSwf::SaleBox() : SymbolThumbnailSwf::StarPiece(product.IsSale);
  Place(*AsMovieClip(Asset(), "thumb_mc"), thumbnail_);

  const auto show = [this](std::string_view field, const std::string& text) {
    AsTextField(Asset(), field)->SetText(text);
  };
  show("name_txt", product.Name);
  show("desc_txt", product.Description);
  // Products that are not on sale get empty texts, so that nothing is left of a sale shown in this
  // cell before. With 3 purchases remaining the line reads あと3回購入可能.
  show("remain_txt", product.IsSale ? "あと" + NumberText(product.SaleRemainTimes) + "回購入可能" : "");
  show("toTime_txt", product.IsSale ? ChromeParts::EndText(product.ToSaleTime, "開催期間") : "");
  price_->SetString(NumberText(product.Price));

  AsMovieClip(Asset(), "base_mc")->gotoAndStop(product.IsSale ? SALE : NORMAL);
  // A pending purchase comes before a sale: a product that is both shows the pending frame here,
  // while its base still shows the sale.
  AsMovieClip(Asset(), "purchase_btn")->gotoAndStop(isPending ? PENDING : product.IsSale ? SALE : NORMAL);
  // Only a button that is neither enabled nor pending turns dark. A pending one keeps its normal
  // colour even when it is disabled.
  button_->UpdateNormalColor(isEnabled || isPending ? UIButtonColor::DEFAULT_COLOR : DISABLE_COLOR);
}

void StarPieceCell::Destroy() {
  // The thumbnail changes with each Update and is not among the destroyable items, so it must be
  // ended here by hand.
  EndView(thumbnail_);
  AbstractCell::Destroy();
}

PurchaseViewFooter::PurchaseViewFooter(std::function<void(int page)> showLaw, std::function<void()> close)
    : AbstractFooterView(CreatePurchaseClip("PurchaseViewFooter")) {
  const auto buttons = AsMovieClip(Asset(), "buttons_mc");
  // Pages count from 0 but the buttons from 1: detail_1_btn opens page 0 and detail_2_btn page 1.
  for (const int page : {0, 1}) {
    const auto clip = AsMovieClip(buttons, page == 0 ? "detail_1_btn" : "detail_2_btn");
    AddDestroyableItem(ButtonOn(*clip, [showLaw, page] { showLaw(page); }));
  }
  AddDestroyableItem(ButtonOn(*AsMovieClip(buttons, "close_btn"), std::move(close)))->SeClickEnabled = SE::TAP_CANCEL;
}

void PurchaseViewFooter::Update(const ImmutablePurchaseAgeRangeModel& ageRange) {
  // This one answer decides the frame, the place of the buttons and the text together. Without a
  // limit to show, the footer goes back to frame 1, the buttons to 0, and the text is emptied.
  const bool isLimited = ageRange.MonthlyAmountLimitDisplayRequired();
  base_->gotoAndStop(isLimited ? 2 : 1);
  AsMovieClip(Asset(), "buttons_mc")->y = isLimited ? 60 : 0;
  const std::string day = DateTimeUtils::FormatFromUnixTime(ageRange.ToTime, true, DateTimeUtils::FORMAT_DAY);
  const auto limit = AsTextField(Asset(), "limit_txt");
  limit->SetText(isLimited ? day + "までの残りご利用可能額 " + NumberText(ageRange.UsableAmount()) + "円" : "");
  limit->AddCharacterColor(0, 9, ColorUtils::HexToColor(0xCA8455));  // the day
  // Comes last, when the frame and the place of the buttons are settled.
  Layout();
}

PurchaseSpecialPackPlateView::PurchaseSpecialPackPlateView(const ImmutablePurchaseSaleModel& sale,
                                                           std::function<void()> showDetail)
    : AppDisplayObjectContainer(CreatePurchaseClip("PurchasePackPlate")) {
  const auto title = AsTextField(Asset(), "title_txt");
  title->SetText(sale.Title);
  // Fits the title that has just been set, so it must follow SetText.
  EngineTTFBitmapTextFieldExtensions::FitToWidth(*title, 625);
  AsTextField(Asset(), "vcAmount_txt")->SetText(NumberText(sale.VCAmount));
  AsTextField(Asset(), "limit_txt")->SetText("おひとり様" + NumberText(sale.SaleTimes) + "回限り購入可能です");
  const auto banner =
      AddDestroyableItem(Place(*AsMovieClip(Asset(), "banner_mc"), std::make_shared<PackBanner>(985.0f, 419.0f)));
  banner->Update(sale.DetailBannerAssetBundleName());
  AddDestroyableItem(ButtonOn(*AsMovieClip(Asset(), "detail_btn"), std::move(showDetail)));
}

}  // namespace game
