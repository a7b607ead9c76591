/*
 * Provides the base on which item pictures are built, and the simple kinds that show a symbol or a
 * loaded picture. The base adds amount, icon, hole and tap button only when asked, and each may be
 * absent. Amount and icon lie on Asset() and so follow its scale and tint, while the hole lies on
 * the thumbnail itself, behind the asset. The derived kinds supply the asset and reuse the rest.
 * PieceBack stands apart from that base and adds blinking lights to the higher rarities.
 */
#include "game/ui/thumbnails/thumbnail.h"

#include "engine/base/number_text.h"
#include "game/ui/thumbnails/placing.h"
#include "game/ui/widgets/buttons/swf_button.h"
#include "game/ui/widgets/icons/badges.h"
#include "game/ui/widgets/numbers/bitmap_text.h"
#include "game/ui/widgets/views/bundle_picture.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {

// --- ThumbnailSwf

void ThumbnailSwf::UpdateAmount(std::int64_t amount, bool useCross) {
  // The text is made for the first amount and reused for later ones.
  if (!amount_) {
    amount_ = AddAt(
        *Asset(), std::make_shared<BitmapText>(BitmapTextType::PIECE, BitmapText::Alignment::RIGHT, TextBaseline::TOP),
        175, 115);
  }
  amount_->visible = true;
  amount_->SetText((useCross ? "x" : "") + NumberText(amount));
  if (!amountIcon_) return;
  amountIcon_->visible = true;
  // The text is aligned right, so its x is its right edge, and the icon must clear the whole
  // width. With x 175, a text 60 wide, an icon 30 wide and a margin of 5 the icon lands at 80.
  // This is worked out anew each time, as the width changes with the digits.
  amountIcon_->x = amount_->x - amount_->width() - amountIcon_->width() - amountIconMargin_;
  amountIcon_->y = amount_->y;
}

void ThumbnailSwf::HideAmount() {
  if (amount_) amount_->visible = false;
  if (amountIcon_) amountIcon_->visible = false;
}

// The text is ended, but the icon is only hidden and comes back with a later amount.
void ThumbnailSwf::RemoveAmount() {
  HideAmount();
  EndView(amount_);
}

// Call this before UpdateAmount, which alone places and shows the icon; until then it stays
// hidden. A null icon just removes the previous one.
void ThumbnailSwf::SetCustomAmountIcon(std::shared_ptr<MovieClip> icon, int rightMarginOffset) {
  RemoveClip(amountIcon_);
  amountIcon_ = AddAt(*Asset(), std::move(icon), 0, 0);
  amountIconMargin_ = static_cast<float>(rightMarginOffset);
  if (amountIcon_) amountIcon_->visible = false;
}

void ThumbnailSwf::AddHole() {
  if (hole_) return;
  hole_ = AddAt(*this, ItemSymbol("ThumbnailHole"), -10, 10);
  // AddAt puts the hole on top, so it is moved to index 0 to lie behind the item. If the symbol
  // was missing, hole_ stays null and the next call tries again.
  if (hole_) SetChildIndex(hole_.get(), 0);
}

void ThumbnailSwf::RemoveHole() {
  RemoveClip(hole_);
}

// The button is made once and set up again for each new callback. An empty callback returns before
// that, so BaseButton() can be null, and an earlier handler stays in force.
void ThumbnailSwf::SetCallback(Action callback) {
  if (!callback) return;
  if (!baseButton_) baseButton_ = std::make_shared<UIShiftDownButtonSwf>(*Asset());
  baseButton_->SetUp([callback = std::move(callback)](UIButtonSwf&) { callback(); });
}

void ThumbnailSwf::Destroy() {
  RemoveAmount();
  RemoveHole();
  // The member is emptied first, while the local pointer keeps the button alive until its Destroy
  // is done.
  if (const auto button = std::exchange(baseButton_, nullptr)) button->Destroy();
  AppDisplayObjectContainer::Destroy();
}

// --- SymbolThumbnailSwf

namespace {

// Only types that can be drawn without looking at the item belong here. For the others Of returns
// null, which RewardThumbnailSwf takes as the sign to examine the item.
constexpr std::pair<RewardType, const char*> SYMBOLS[] = {
    {RewardType::VC, "StarPieceThumbnail"},
    {RewardType::GOLD, "GoldThumbnail"},
    {RewardType::REVERSE_COIN, "ReverseCoinThumbnail"},
    {RewardType::CUP_POINT, "CupPointThumbnail"},
    {RewardType::BATTLE_COIN, "BattleCoinThumbnail"},
    {RewardType::MAX_BOX_SLOT, "MaxBoxSlotThumbnail"},
    {RewardType::DECISIVE, "DecisiveThumbnail"},
    {RewardType::ROYAL_MEDAL_1, "RoyalMedal_1Thumbnail"},
    {RewardType::ROYAL_MEDAL_2, "RoyalMedal_2Thumbnail"},
    {RewardType::ROYAL_MEDAL_3, "RoyalMedal_3Thumbnail"},
    {RewardType::SKIN_COIN, "SkinCoinThumbnail"},
};

}  // namespace

SymbolThumbnailSwf::SymbolThumbnailSwf(std::shared_ptr<MovieClip> symbol) {
  // Keeps the symbol's animations from running; a null symbol is passed on as it is.
  if (symbol) symbol->StopAll();
  AddAsset(std::move(symbol));
}

std::shared_ptr<SymbolThumbnailSwf> SymbolThumbnailSwf::Of(RewardType type) {
  for (const auto& [kind, symbol] : SYMBOLS)
    if (kind == type) return std::make_shared<SymbolThumbnailSwf>(ItemSymbol(symbol));
  return nullptr;
}

std::shared_ptr<SymbolThumbnailSwf> SymbolThumbnailSwf::StarPiece(bool isSale) {
  return isSale ? std::make_shared<SymbolThumbnailSwf>(ItemSymbol("StarPieceSaleThumbnail")) : Of(RewardType::VC);
}

std::shared_ptr<SymbolThumbnailSwf> SymbolThumbnailSwf::Set() {
  return std::make_shared<SymbolThumbnailSwf>(ItemSymbol("SetThumbnail"));
}

std::shared_ptr<SymbolThumbnailSwf> SymbolThumbnailSwf::SaleBox() {
  return std::make_shared<SymbolThumbnailSwf>(LinkageSWF::CreateMovieClip(LinkageSWF::PURCHASE, "SaleBoxThumbnail"));
}

// One symbol serves all ids: the id is the label of the frame at which it stops.
std::shared_ptr<SymbolThumbnailSwf> SymbolThumbnailSwf::OtherReward(std::string_view id) {
  auto thumbnail = std::make_shared<SymbolThumbnailSwf>(ItemSymbol("OtherRewardThumbnail"));
  thumbnail->AssetAsMovieClip()->gotoAndStop(id);
  return thumbnail;
}

// --- BeginnerPackThumbnailSwf

BeginnerPackThumbnailSwf::BeginnerPackThumbnailSwf(std::string_view assetName, Action selectCallback)
    : ThumbnailSwf(ItemSymbol("BeginnerPackThumbnail")) {
  // PartOf supplies a blank part when the artwork has none, so the calls below need no test.
  const auto reward = PartOf(*Asset(), "Reward");
  reward->Stop();
  reward->gotoAndStop(assetName);
  Scale(*Asset(), 0.85f);
  SetCallback(std::move(selectCallback));
  // There is a button only if selectCallback was not empty, hence the test here and in the methods
  // below. Without one ButtonEnabled is false and SetButtonEnabled does nothing.
  if (BaseButton()) BaseButton()->EnabledLongTouch = true;
}

bool BeginnerPackThumbnailSwf::ButtonEnabled() const {
  return BaseButton() && BaseButton()->Enabled();
}

void BeginnerPackThumbnailSwf::SetButtonEnabled(bool enabled) {
  if (BaseButton()) BaseButton()->SetEnabled(enabled);
}

void BeginnerPackThumbnailSwf::Destroy() {
  // Must come before the base's Destroy, which gives up the button.
  SetButtonEnabled(true);
  ThumbnailSwf::Destroy();
}

// --- MaterialThumbnailSwf

MaterialThumbnailSwf::MaterialThumbnailSwf() : ThumbnailSwf(ItemSymbol("MaterialThumbnail")) {
  // The picture is a child of this part, so scale and offset move it without touching the plate.
  target_ = PartOf(*Asset(), "material_mc");
  picture_ = AddDestroyableItem(target_->AddChild(std::make_shared<BundlePicture>()));
}

// A name counts only with both bundle and asset. Otherwise the present picture is dropped, unless
// keepPrevThumbnail asks for it to stay.
void MaterialThumbnailSwf::Update(const AssetName& name, bool keepPrevThumbnail) {
  if (!name.Bundle.empty() && !name.Asset.empty()) return picture_->Load(name);
  if (!keepPrevThumbnail) picture_->Destroy();
}

void MaterialThumbnailSwf::SetMaterialScale(float scale) {
  Scale(*target_, scale);
}

void MaterialThumbnailSwf::SetMaterialOffset(float offsetX, float offsetY) {
  // Offsets add up: two calls with (0, 5) move the picture by 10.
  target_->x += offsetX;
  target_->y += offsetY;
}

void MaterialThumbnailSwf::HideBase() {
  PartOf(*Asset(), "base_mc")->visible = false;
}

// --- PieceBack

PieceBack::PieceBack(game::RarityType rarityType) : RarityType(rarityType) {
  const bool isKnown = rarityType != game::RarityType::UNKNOWN;
  // Only the first letter of the rarity's name is used, so rarities that begin alike share one
  // back. An unknown rarity gets no symbol.
  AddAsset(isKnown ? PieceSymbol("PieceBack_" + std::string(EnumName(rarityType).substr(0, 1))) : nullptr);
  // Relies on the enum rising from common to rare: S and all above it get the lights.
  if (rarityType < game::RarityType::S) return;
  std::shared_ptr<BlinkView> light;
  // Each part is wrapped in a view that blinks between alpha 0 and 1. Adding them in turn puts
  // them above the rest of the back.
  for (const char* name : {"light_1_mc", "flash_mc", "light_2_mc"}) {
    light = AddDestroyableItem(Asset()->AddChild(std::make_shared<BlinkView>(PartOf(*Asset(), name))));
    light->BlinkAlpha(BlinkView::DEFAULT_BLINK_ALPHA_SPEED, 0, 1);
  }
  // After the loop this is the last light, light_2_mc, which is sent behind everything else.
  Asset()->SetChildIndex(light.get(), 0);
}

}  // namespace game
