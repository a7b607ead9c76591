/*
 * Draws the list cells that show a card with its thumbnail, values and two skills, either under a
 * tribe header or with a user's status. The abstract cell builds the shared body from a layout
 * clip, and the two concrete cells add their button and their header or footer. Parts are created
 * once in the constructors, and Update refills them, so a cell can be used again for another card.
 * Parts given to AddDestroyableItem are left to the base to end, while the thumbnail is ended by
 * hand.
 */
#include "game/ui/cards/card_tribe_cells.h"

#include <algorithm>

#include "engine/base/number_text.h"
#include "game/definitions/rewards/bonuses.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/chrome/user_name.h"
#include "game/ui/thumbnails/card_widgets.h"
#include "game/ui/widgets/icons/icon_factory.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

std::shared_ptr<MovieClip> TribeCellSymbol(std::string_view name) {
  return LinkageSWF::CreateMovieClip(LinkageSWF::CARD_TRIBE_CELL, name);
}

// Where the layout clip of `art` stands.
template <class T>
std::shared_ptr<T> PlaceAtLayout(DisplayObjectContainer& parent, std::shared_ptr<T> part,
                                 const std::shared_ptr<DisplayObject>& art, std::string_view layout,
                                 float offsetY = 0) {
  // The layout clip lends its position alone. Its coordinates are those of `art`, so the parent
  // must share that origin, as parameters_ does inside body_.
  const auto place = AppDisplayObjectContainer::AsMovieClip(art, layout);
  return ChromeParts::Place(parent, std::move(part), place->x, place->y + offsetY);
}

}  // namespace

AbstractCardTribeCell::AbstractCardTribeCell(std::shared_ptr<MovieClip> symbol, CardCallback cardCallback,
                                             PositiveCallback positiveCallback)
    : AbstractCell(std::move(positiveCallback)), cardCallback_(std::move(cardCallback)) {
  symbol->StopAll();
  // The asset has to be in place before AddBody, which finds its clips through Asset().
  AddAsset(std::move(symbol));
  AddBody();
}

void AbstractCardTribeCell::AddBody() {
  body_ = AsMovieClip(Asset(), "body_mc");
  plate_ = AsMovieClip(body_, "base_mc");
  // Holds everything that depends on a card, so that one flag hides it all while the plate stays
  // visible.
  parameters_ = body_->AddChild(std::make_shared<DisplayObjectContainer>());
  const auto onTap = [this](CardThumbnailSwf& thumbnail) {
    // Called through a copy, because the callback may destroy the cell, and Destroy clears the
    // member while it would still be running.
    if (const CardCallback callback = cardCallback_) callback(*this, thumbnail.IsLongTouch());
  };
  thumbnail_ = PlaceAtLayout(*parameters_, CardThumbnailSwf::Create(onTap, false, false), body_, "thumb_layout");
  hp_ = AddAmount("hp_layout");
  attack_ = AddAmount("atk_layout");
  skill_ = AddSkill("skill1_layout", 0);
  combo_ = AddSkill("skill2_layout", 1);
}

// Both numbers start at the same right-aligned spot, the smaller plus value 5 lower; Show later
// moves the main value to the left.
AbstractCardTribeCell::Amount AbstractCardTribeCell::AddAmount(std::string_view layout) {
  const auto add = [&](NumberStyle style, float size, float offsetY) {
    const auto number = AddDestroyableItem(ChromeParts::Number(style, size, BitmapFontDisplay::Align::RIGHT));
    return PlaceAtLayout(*parameters_, number, body_, layout, offsetY);
  };
  return {add(NumberStyle::CREAM100, 44, 0), add(NumberStyle::YELLOW100, 36, 5)};
}

std::shared_ptr<SkillTitleView> AbstractCardTribeCell::AddSkill(std::string_view layout, float offsetY) {
  const auto title = AddDestroyableItem(std::make_shared<SkillTitleView>(SkillDetailStyle::CELL));
  return PlaceAtLayout(*parameters_, title, body_, layout, offsetY);
}

// Fits the value and its plus into the room by narrowing both alike. Widths of 120 and 60 need 120
// + 68 = 188, so the share is 162 / 188, about 0.86, and the value stands about 59 to the left of
// the plus. A pair that fits keeps a share of 1 and is not stretched.
void AbstractCardTribeCell::Amount::Show(int amount, int plusAmount) const {
  constexpr float ROOM = 162;  // beside the label
  value->SetNum(amount);
  plus->SetString("(+" + NumberText(plusAmount) + ")");
  plus->visible = plusAmount > 0;
  // Reset before measuring, or the narrowing from the last card would distort the widths.
  value->scaleX = plus->scaleX = 1;
  const float added = plus->visible ? plus->width() + 8 : 0, share = std::min(1.0f, ROOM / (value->width() + added));
  value->scaleX = plus->scaleX = share;
  // With a hidden plus `added` is 0, and the value takes over its place at the right edge.
  value->x = plus->x - added * share;
}

void AbstractCardTribeCell::AddButton(ButtonType type) {
  // Indexed by the number of the ButtonType, so the two orders must stay in step: type 1 shows
  // frame 3, type 2 shows frame 2. A type beyond the table throws.
  constexpr std::array FRAMES{1, 3, 2, 4, 5};
  const auto clip = AsMovieClip(body_, "btn_mc");
  clip->gotoAndStop(FRAMES.at(static_cast<std::size_t>(type)));
  if (type != ButtonType::NONE)
    AsMovieClip(clip, "base_mc")->gotoAndStop(type == ButtonType::UNREGISTER_NOTIFICATION ? 2 : 1);
  // A second call changes the look but keeps the first button, so taps are not handled twice.
  if (!button_) button_ = AddDestroyableItem(ChromeParts::ButtonOn(*clip, [this] { SelectPositive(); }));
}

void AbstractCardTribeCell::SetBodyColor(Tribe tribe, bool isGuest) {
  // The tribe's number serves as the frame; a guest gets frame 4 whatever the tribe.
  plate_->gotoAndStop(isGuest ? 4 : static_cast<int>(tribe));
}

void AbstractCardTribeCell::SetBodyParameters(const MetaCard& card) {
  // Without a card the old values remain, so the caller has to hide them, as HelperCardCell does.
  if (!card) return;
  thumbnail_->Update(card, CardSort::RARITY);
  hp_.Show(card->HP, card->HPPlus);
  attack_.Show(card->ATK, card->AttackPlus);
  skill_->Update(card->Skill_Primary, SkillAdjustType::NONE, false);
  combo_->Update(card->Skill_Secondary, SkillAdjustType::NONE, false);
}

void AbstractCardTribeCell::SetBodyParametersVisibility(bool isVisible) {
  parameters_->visible = isVisible;
}

void AbstractCardTribeCell::SetVisibleThumb(bool isVisible) {
  thumbnail_->visible = isVisible;
}

void AbstractCardTribeCell::ReloadThumb() {
  thumbnail_->Reload();
}

void AbstractCardTribeCell::SetSelectionSe(std::string sound) {
  // Has no effect before AddButton.
  if (button_) button_->SeClickEnabled = std::move(sound);
}

Rectangle AbstractCardTribeCell::GetRect() const {
  // The width is that of the plate, so parts that stick out beyond it do not count. It does not
  // include the cell's own scale, which is therefore multiplied in.
  return {0, 0, plate_->width() * scaleX, height()};
}

void AbstractCardTribeCell::Destroy() {
  // Cleared first, so that a late tap on the thumbnail finds no callback.
  cardCallback_ = nullptr;
  EndView(thumbnail_);
  AbstractCell::Destroy();
}

CardTribeCellHeader::CardTribeCellHeader(std::shared_ptr<MovieClip> asset)
    : AppDisplayObjectContainer(std::move(asset)) {
  // The tribe and the card type given here are placeholders until the first Update.
  tribe_ = PlaceAtLayout(*Asset(), IconFactory::Tribe(Tribe::GOD, 46), Asset(), "tribe_layout");
  // The name may reach as far as the place of the card type.
  const float room = AsMovieClip(Asset(), "cardtype_layout")->x - AsMovieClip(Asset(), "charaname_layout")->x;
  name_ = PlaceAtLayout(*Asset(), AddDestroyableItem(std::make_shared<CharacterNameText>(room, 36)), Asset(),
                        "charaname_layout", -3);
  cardType_ = PlaceAtLayout(*Asset(), IconFactory::CardType(0), Asset(), "cardtype_layout");
  Scale(*cardType_, 0.75f);
}

void CardTribeCellHeader::Update(Tribe tribe, const MetaCardModel* card) {
  AsMovieClip(Asset(), "base_mc")->gotoAndStop(static_cast<int>(tribe));
  tribe_->gotoAndStop(static_cast<int>(tribe));
  // Without a card the tribe is still shown, while the name and type are hidden with their old
  // contents.
  name_->visible = cardType_->visible = card != nullptr;
  if (!card) return;
  name_->SetText(card->Name_JP, card->Id);
  IconFactory::UpdateCardType(*cardType_, card->CardType);
}

CardTribeCellFooter::CardTribeCellFooter(std::shared_ptr<MovieClip> asset)
    : AppDisplayObjectContainer(std::move(asset)),
      status_(std::make_shared<UsernameStatusViewSwf>(UsernameStatusViewSwf::Style::CELL)),
      rank_(ChromeParts::Number(NumberStyle::CREAM100, 44, BitmapFontDisplay::Align::RIGHT)) {
  ChromeParts::Place(*Asset(), AddDestroyableItem(status_), 31, 17);
  ChromeParts::Place(*Asset(), AddDestroyableItem(rank_), 925, 21.666668f);
}

void CardTribeCellFooter::Update(const BattleHelperModel& helper) {
  const UserModel owner(helper.User);
  status_->Update(UserStatusTransformer::HighestClassWithIgnoreDeleted(owner));
  rank_->SetNum(owner.Rank);
}

HelperCardCell::HelperCardCell(CardCallback cardCallback, PositiveCallback changeCallback)
    : AbstractCardTribeCell(TribeCellSymbol("CardTribeCellWithName"), std::move(cardCallback),
                            std::move(changeCallback)),
      header_(AddDestroyableItem(std::make_shared<CardTribeCellHeader>(AsMovieClip(Asset(), "name_mc")))) {
  AddButton(ButtonType::CHANGE);
  // At index 0 the header lies behind the rest of the asset.
  Asset()->AddChildAt(header_, 0);
  none_ = ChromeParts::Place(*Asset(),
                             ChromeParts::Field(CorvaneText::FONT_MINCYO, CorvaneText::COLOR_BROWN_LIGHT, 34,
                                                TextFormat::LEFT, 400, "まだ指定していません"),
                             84, 16);
}

void HelperCardCell::Update(Tribe tribe, const MetaCard& card) {
  header_->Update(tribe, card.get());
  none_->visible = card == nullptr;
  SetBodyColor(tribe, false);
  // An empty cell keeps its header and coloured plate, and shows the notice in place of the card's
  // values.
  SetBodyParametersVisibility(card != nullptr);
  SetBodyParameters(card);
}

HelperCell::HelperCell(CardCallback cardCallback, PositiveCallback selectCallback)
    : AbstractCardTribeCell(TribeCellSymbol("CardTribeCellWithUserstatus"), std::move(cardCallback),
                            std::move(selectCallback)),
      footer_(AddDestroyableItem(std::make_shared<CardTribeCellFooter>(AsMovieClip(Asset(), "userstatus_mc")))) {
  AddButton(ButtonType::SELECT);
  Asset()->AddChildAt(footer_, 0);
}

void HelperCell::Update(const BattleHelperModel& helper) {
  // A helper without a card leaves the whole cell as it was, footer included.
  if (!helper.HelperCard) return;
  // Helpers who are not friends get the guest's plate.
  SetBodyColor(helper.HelperCard->Tribe, !helper.IsFriend());
  SetBodyParameters(helper.HelperCard);
  footer_->Update(helper);
}

}  // namespace game
