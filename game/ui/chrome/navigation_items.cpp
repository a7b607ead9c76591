/*
 * Builds the counters and small buttons at the right of a navigation bar. Each constructor hands
 * its artwork to AddIcon, AddCounter or AddButton, or places child views itself. A counter keeps a
 * function that turns the user's model into text; Update runs it on the current user and SetText
 * passes the result to the digits. Items made of other views override Update and forward it to
 * them. An item without such a function keeps whatever text it was given last.
 */
#include "game/ui/chrome/navigation_items.h"

#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "game/definitions/decks/deck_definition.h"
#include "game/services/data/user_manager.h"
#include "game/ui/chrome/box_header.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/widgets/icons/badges.h"
#include "game/ui/widgets/icons/icon_factory.h"
#include "game/ui/widgets/numbers/number_factory.h"
#include "game/ui/widgets/views/bundle_picture.h"

namespace game {

using namespace ChromeParts;

namespace {

std::shared_ptr<MovieClip> Embedded(std::string_view symbol) {
  return LinkageSWF::CreateMovieClip(LinkageSWF::EMBED_ASSETS, symbol);
}

std::shared_ptr<MovieClip> Common(std::string_view symbol) {
  return LinkageSWF::CreateMovieClip(LinkageSWF::COMMON_ICON, symbol);
}

// The old button goes before the new one is made, so a clip does not carry two at once. An empty
// action leaves the pointer null, and the clip without a button.
void Rebind(std::shared_ptr<UIButtonSwf>& button, MovieClip& clip, std::function<void()> action) {
  if (button) button->Destroy();
  button = action ? ButtonOn(clip, std::move(action)) : nullptr;
}

}  // namespace

// Place puts the icon at 0, 0 and throws when the clip is null. Both AddCounter and AddButton
// measure icon_, so this comes first in them.
void NavigationBarRightItem::AddIcon(std::shared_ptr<MovieClip> icon) {
  icon_ = Place(*Asset(), std::move(icon));
}

// A null value is allowed: the closing Update then does nothing, and the number stays empty until
// SetText.
void NavigationBarRightItem::AddCounter(std::shared_ptr<MovieClip> icon, NumberStyle style, Value value) {
  AddIcon(std::move(icon));
  const auto number = std::make_shared<DropshadowBitmapFontView>(
      LinkageSWF::EMBED_NUMBERS, style, NumberStyle::BLACK100, BitmapFontDisplay::Align::LEFT, 48, 1.1f, 0, 4);
  // The digits start 16 behind the icon, so an icon 60 wide puts them at x 76. They are aligned
  // left and a longer number widens the item to the right.
  number_ = Place(*Asset(), AddDestroyableItem(number), icon_->width() + 16, 6);
  value_ = std::move(value);
  Update();
}

// The button sits on the whole asset, not on the icon, so that the transparent rectangle takes
// taps too. It reaches 5 beyond the icon on either side: for an icon 60 wide it is 70 wide, from
// -5 to 65.
void NavigationBarRightItem::AddButton(std::shared_ptr<MovieClip> icon, Vector2 offset, Action action) {
  ContainerOffset = offset;
  AddIcon(std::move(icon));
  hitArea_ = Place(*Asset(), LinkageSWF::CreateRect(icon_->width() + 10, 90, {0, 0, 0, 0}), -5, -10);
  AddDestroyableItem(ButtonOn(*Asset(), std::move(action)));
}

// The text is kept even when there are no digits to show it, so Text() returns it for such an item
// too.
void NavigationBarRightItem::SetText(std::string text) {
  text_ = std::move(text);
  if (number_) number_->SetString(text_);
}

void NavigationBarRightItem::Update() {
  if (value_) SetText(value_(UserManager::Instance().User()));
}

// The tap area is hidden just for the measurement, since it is wider than the icon. It has to be
// visible again afterwards for the button to be hit.
float NavigationBarRightItem::ShownWidth() {
  if (hitArea_) hitArea_->visible = false;
  const float shown = width();
  if (hitArea_) hitArea_->visible = true;
  return shown;
}

// --- Counters

NavigationBarRightItemGold::NavigationBarRightItemGold() {
  AddCounter(Embedded("NavigationBarGold"), NumberStyle::GOLD100,
             [](const LoginUserModel& user) { return NumberText(user.Gold); });
}

NavigationBarRightItemFriend::NavigationBarRightItemFriend() {
  AddCounter(Embedded("NavigationBarFriend"), NumberStyle::SILVER100, [](const LoginUserModel& user) {
    return NumberText(user.CurrentFriend) + "/" + NumberText(user.MaxFriend);
  });
}

NavigationBarRightLabelStarPiece::NavigationBarRightLabelStarPiece() {
  AddCounter(Embedded("NavigationBarStarPiece"), NumberStyle::SKYBLUE100,
             [](const LoginUserModel& user) { return NumberText(user.VC); });
}

NavigationBarRightItemBattleCoin::NavigationBarRightItemBattleCoin() {
  AddCounter(IconFactory::BattleCoin_Circle(), NumberStyle::BATTLE_COIN100,
             [](const LoginUserModel& user) { return NumberText(user.BattleCoin); });
}

NavigationBarRightItemReverseCoin::NavigationBarRightItemReverseCoin() {
  // Capturing the item lets each Update read the present Lent. It is already 0 here, because
  // members are initialised before the constructor's body, so the Update within AddCounter can use
  // it.
  AddCounter(Common("ReverseCoin_S"), NumberStyle::EMERALD100,
             [this](const LoginUserModel& user) { return NumberText(user.ReverseCoin + Lent); });
}

NavigationBarRightItemSkinCoin::NavigationBarRightItemSkinCoin() {
  AddCounter(IconFactory::SkinCoin(80), NumberStyle::SKIN_COIN,
             [](const LoginUserModel& user) { return NumberText(user.SkinCoin); });
  // This has to follow AddCounter, where Place sets the icon's y to 0. The digits keep their own
  // y.
  icon_->y = -15;
}

NavigationBarRightItemRoyalMedal::NavigationBarRightItemRoyalMedal(ShopType shopType) {
  static constexpr std::array STYLES{NumberStyle::RoyalMedal1_100, NumberStyle::RoyalMedal2_100,
                                     NumberStyle::RoyalMedal3_100};
  static constexpr std::array COUNTS{&LoginUserModel::RoyalMedal1, &LoginUserModel::RoyalMedal2,
                                     &LoginUserModel::RoyalMedal3};
  // The grade is the index into both arrays, which must keep the same order. A type below
  // ROYAL_MEDAL_1 wraps round to a huge unsigned number, so the single check rejects types on both
  // sides and leaves the item empty.
  const auto grade = static_cast<std::size_t>(shopType) - static_cast<std::size_t>(ShopType::ROYAL_MEDAL_1);
  if (grade >= STYLES.size()) return;
  AddCounter(IconFactory::RoyalMedal_Circle(shopType, 55), STYLES[grade],
             [count = COUNTS[grade]](const LoginUserModel& user) { return NumberText(user.*count); });
}

// The amount comes from the caller and not from the user's model, hence the null value: a later
// Update leaves it as it is.
NavigationBarRightItemEventCoin::NavigationBarRightItemEventCoin(const std::string& eventCoinId, long long amount) {
  AddCounter(IconFactory::EventCoin(eventCoinId, 70, {0, -5}), NumberStyle::WHITEPURPLE100, nullptr);
  // The cast expects the picture to be the icon's last child; for any other class it yields null.
  AddDestroyableItem(std::dynamic_pointer_cast<BundlePicture>(icon_->Children().back()));
  UpdateText(amount);
}

void NavigationBarRightItemEventCoin::UpdateText(long long amount) {
  SetText(NumberText(amount));
}

NavigationBarRightItemRoyalMedals::NavigationBarRightItemRoyalMedals() {
  ContainerOffset.y = 8;
  for (const ShopType type : {ShopType::ROYAL_MEDAL_1, ShopType::ROYAL_MEDAL_2, ShopType::ROYAL_MEDAL_3}) {
    medals_.push_back(Place(*Asset(), AddDestroyableItem(std::make_shared<NavigationBarRightItemRoyalMedal>(type))));
    Scale(*medals_.back(), 0.76f);
  }
  Update();
}

// The first two medals share the upper row, the third stands below, and both rows end at the same
// right edge. With widths of 100, 120 and 90 that edge is 235, and the medals start at 0, 115 and
// 145. The constructor must have added all three before this runs.
void NavigationBarRightItemRoyalMedals::Update() {
  constexpr float GAP = 15;
  // The counts change the widths, so they are refreshed before anything is measured.
  for (const auto& medal : medals_) medal->Update();
  DisplayObject &first = *medals_[0], &second = *medals_[1], &third = *medals_[2];
  const float right = std::max(first.width() + GAP + second.width(), third.width());
  second.x = right - second.width();
  first.x = second.x - GAP - first.width();
  third.x = right - third.width();
  third.y = third.height() + 4;
}

NavigationBarRightItemCard::NavigationBarRightItemCard() {
  ContainerOffset.y = 14;
  possession_ = Place(*Asset(), AddDestroyableItem(std::make_shared<CardPossessionView>()));
  Update();
}

void NavigationBarRightItemCard::Update() {
  possession_->Update(UserManager::Instance().User());
}

// --- Buttons

NavigationBarRightItemDetail::NavigationBarRightItemDetail(Action action) {
  AddButton(Common("Icon_Detail"), {-14, 12}, std::move(action));
}

NavigationBarRightItemDetailCp::NavigationBarRightItemDetailCp(Action action) {
  AddButton(Common("Icon_Detail_Cp"), {3, 9}, std::move(action));
}

NavigationBarRightItemHint::NavigationBarRightItemHint(Action action) {
  AddButton(Common("Icon_Hint"), {-14, 12}, std::move(action));
}

NavigationBarRightItemSkarvel::NavigationBarRightItemSkarvel(bool canPlay, bool roundExists, std::string_view termName,
                                                             Action action) {
  const auto emblem = LinkageSWF::CreateMovieClip(LinkageSWF::VS_TOP, "NavigationBarSkarvel");
  Scale(*Place(*Asset(), emblem), 0.9f);
  const Color color = ColorUtils::HexToColor(roundExists ? 0xFF7800 : 0xFFFFDC);
  // The caption is a child of the emblem, so it shares its scale, and it is there before AddButton
  // measures the emblem's width.
  Place(*emblem, Field(CorvaneText::FONT_GOTHIC, color, 24, TextFormat::CENTER, 180, termName), 0, 88);
  ContainerOffset = {-12, -8};
  // AddButton places the same emblem again, which resets its position but not its scale. Without
  // canPlay the action is dropped, no button exists, and the colours are halved at full opacity.
  if (canPlay)
    AddButton(emblem, ContainerOffset, std::move(action));
  else
    colorTransform = {0.5f, 0.5f, 0.5f, 1};
}

NavigationBarRightItemGachaTicketList::NavigationBarRightItemGachaTicketList(Action action) {
  AddButton(Common("Icon_GachaTicket"), {-10, -2}, std::move(action));
  new_ = Place(*Asset(), AddDestroyableItem(std::make_shared<NewIcon>(NewIconType::CARD)), 42, 5);
  UpdateNewIcon(false);
}

void NavigationBarRightItemGachaTicketList::UpdateNewIcon(bool isNew) {
  new_->visible = isNew;
}

// The title field must exist before Update(kind) writes to it. The info button starts hidden,
// until it gets a callback.
NavigationBarRightItemDeckKind::NavigationBarRightItemDeckKind(DeckKind kind) {
  ContainerOffset = {0, 7};
  AddIcon(Common("DeckTypePlate"));
  title_ =
      Place(*AsMovieClip(icon_, "container_mc"),
            Field(CorvaneText::FONT_MINCYO, CorvaneText::COLOR_BROWN_ULTRA_LIGHT, 38, TextFormat::LEFT, 400), 82, 25);
  SetInfoSelectCallback(nullptr);
  Update(kind);
}

void NavigationBarRightItemDeckKind::Update(DeckKind kind) {
  // The enum's value is used directly as the frame number, so the frames of "icons_mc" must follow
  // the order of DeckKind.
  AsMovieClip(AsMovieClip(icon_, "container_mc"), "icons_mc")->gotoAndStop(static_cast<int>(kind));
  const std::string_view shortName = DeckDefinition::ShortName(kind);
  // Names of 9 or more UTF-16 units are drawn closer together: 8 units keep a spacing of 0, 9 get
  // -4.
  SetLetterSpacing(*title_, Utf16Length(shortName) < 9 ? 0 : -4);
  title_->SetText(shortName);
}

void NavigationBarRightItemDeckKind::SetTitleSelectCallback(Action action) {
  Rebind(titleButton_, *AsMovieClip(icon_, "container_mc"), std::move(action));
}

void NavigationBarRightItemDeckKind::SetInfoSelectCallback(Action action) {
  const auto info = AsMovieClip(icon_, "info_btn");
  // Visibility is decided before the action is moved away in the next line.
  info->visible = action != nullptr;
  Rebind(infoButton_, *info, std::move(action));
}

// Rebind replaces these two buttons at will, so they are not registered as destroyable items and
// have to be ended here, ahead of the base class.
void NavigationBarRightItemDeckKind::Destroy() {
  SetTitleSelectCallback(nullptr);
  SetInfoSelectCallback(nullptr);
  NavigationBarRightItem::Destroy();
}

}  // namespace game
