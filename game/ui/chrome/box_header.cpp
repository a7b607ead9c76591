/*
 * Builds the header row from both edges: counts or one replaceable button at the left, and at the
 * right buttons that are found again by the kind they carry as their name. The methods here that
 * change a right-hand button's width or visibility end with Align, which sets the whole row anew.
 * The search field hangs below the row and starts hidden; while it is visible the reported height
 * doubles.
 */
#include "game/ui/chrome/box_header.h"

#include <ranges>

#include "engine/base/number_text.h"
#include "game/base/view/layout_utils.h"
#include "game/services/data/user_manager.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/widgets/numbers/number_factory.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {

using namespace ChromeParts;

namespace {

std::shared_ptr<CardBoxHeaderIconButton> MakeButton(std::shared_ptr<MovieClip> icon, std::string_view label,
                                                    std::function<void()> action) {
  const auto clip = LinkageSWF::CreateMovieClip(LinkageSWF::MAIN_ASSETS, "BoxHeaderButton");
  // The icon has to be in the clip under this name before the button is made, because its
  // constructor already looks for `icon_mc` to set the unlit frame.
  Place(*clip, std::move(icon))->name = "icon_mc";
  auto button = std::make_shared<CardBoxHeaderIconButton>(clip, std::move(action));
  button->SetLabel(label);
  return button;
}

}  // namespace

CardPossessionView::CardPossessionView()
    : AppDisplayObjectContainer(LinkageSWF::CreateMovieClip(LinkageSWF::COMMON_ICON, "CardPossesion")) {
  const auto add = [this](float top) {
    return Place(*this,
                 AddDestroyableItem(std::make_shared<CurrentStatusValueView>(42, BitmapFontDisplay::Align::LEFT,
                                                                             NumberStyle::BEIGE100)),
                 0, top);
  };
  normal_ = add(0);
  reinforce_ = add(45);
}

void CardPossessionView::Update(int currentNormal, int currentReinforce, int max) {
  normal_->Update(currentNormal, max);
  reinforce_->Update(currentReinforce, max);
  // Both counts end at one right edge, set by the wider of them. With an asset 100 wide and counts
  // of 60 and 80, the edge is 190, so they start at 130 and 110.
  const float right = Asset()->width() + 10 + std::max(normal_->width(), reinforce_->width());
  for (const auto& count : {normal_, reinforce_}) count->x = right - count->width();
}

void CardPossessionView::Update(const LoginUserModel& user) {
  Update(user.CurrentNormalCard, user.CurrentReinforceCard, user.MaxBoxSlot);
}

CardBoxHeaderIconButton::CardBoxHeaderIconButton(std::shared_ptr<MovieClip> asset, std::function<void()> callback)
    : AppDisplayObjectContainer(std::move(asset)) {
  label_ = Place(*Asset(), AddDestroyableItem(BoxHeader::CreateLeftTitleText(500)), 55, 4);
  AddDestroyableItem(ButtonOn(*Asset(), std::move(callback)));
  Highlight(false);
}

void CardBoxHeaderIconButton::SetLabel(std::string_view label) {
  label_->SetText(label);
  // The area that takes the press grows with the text: the label begins at 55, so a text 100 wide
  // gives 155. Templates without such an area are left as they are.
  if (const auto area = Asset()->FindMovieClip("hitarea_mc")) area->SetWidth(ButtonWidth());
}

void CardBoxHeaderIconButton::Highlight(bool isOn) {
  if (const auto icon = Asset()->FindMovieClip("icon_mc")) icon->gotoAndStop(isOn ? 2 : 1);
  SetColor(*label_->Label, isOn ? CorvaneText::COLOR_YELLOW_BASIC : CorvaneText::COLOR_GRAY_LIGHT);
}

BoxHeader::BoxHeader() : AppDisplayObjectContainer(LinkageSWF::CreateMovieClip(LinkageSWF::MAIN_ASSETS, "BoxHeader")) {
  Scale(*this, LayoutUtils::SCALE_X);
}

float BoxHeader::HeightWithoutShadow() const {
  return PSD_HEIGHT * scaleY * (search_ && search_->visible ? 2 : 1);
}

CardBoxHeaderIconButton* BoxHeader::Find(std::string_view kind) const {
  // Null when no child has that name or when it is of another type, so callers can ask for a kind
  // that was not added.
  return dynamic_cast<CardBoxHeaderIconButton*>(Asset()->GetChildByName(kind).get());
}

void BoxHeader::AddButton(const std::string& kind, std::string_view label, Action action) {
  // A second call for the same kind is ignored and its action dropped; the name set below is what
  // makes this test work.
  if (Find(kind)) return;
  const auto button =
      MakeButton(LinkageSWF::CreateMovieClip(LinkageSWF::MAIN_ASSETS, "Icon_" + kind), label, std::move(action));
  button->name = kind;
  buttons_.push_back(Place(*Asset(), AddDestroyableItem(button), 0, 17));
  Align();
}

// Goes from the right edge leftwards, last button first, so the order of adding reads left to
// right. Each takes its width and a gap of 20: if the last is 150 wide and the one before it 100,
// they start 170 and 290 left of the edge. Hidden ones take no room.
void BoxHeader::Align() {
  float edge = LayoutUtils::PSD_W;
  for (const auto& button : buttons_ | std::views::reverse)
    if (button->visible) button->x = edge -= button->ButtonWidth() + 20;
}

void BoxHeader::ShowButton(std::string_view kind, bool isVisible) {
  if (auto* button = Find(kind)) button->visible = isVisible;
  Align();
}

void BoxHeader::Highlight(std::string_view kind, bool isOn) {
  if (auto* button = Find(kind)) button->Highlight(isOn);
}

void BoxHeader::UpdateSortButton(std::string_view label) {
  if (auto* button = Find("Sort")) button->SetLabel(label);
  Align();
}

void BoxHeader::AddSearchButton(NameSearchHeaderView::SearchCallback changed,
                                NameSearchHeaderView::VisibleCallback shown, std::string_view label) {
  // The action reads search_ when pressed, so the button may be made before the field.
  AddButton("NameSearch", label, [this] { search_->Toggle(); });
  AddSearchField(std::move(changed), std::move(shown));
}

void BoxHeader::AddSearchField(NameSearchHeaderView::SearchCallback changed,
                               NameSearchHeaderView::VisibleCallback shown) {
  if (search_) return;
  search_ =
      Place(*Asset(), AddDestroyableItem(std::make_shared<NameSearchHeaderView>(std::move(changed), std::move(shown))),
            0, PSD_HEIGHT - 3);
  search_->visible = false;
}

void BoxHeader::CloseKeyboard() {
  if (search_) search_->CloseKeyboard();
}

void BoxHeader::SetSearchText(std::string_view text) {
  if (search_) search_->SetNameSearchText(text, true);
}

void BoxHeader::UpdateLeftLabel(int count, int max) {
  if (!count_) count_ = Place(*Asset(), AddDestroyableItem(CreateLeftNumberText()), 92, 25);
  count_->SetString(NumberText(count) + "/" + NumberText(max));
}

void BoxHeader::AddCardsPossession() {
  if (possession_) return;
  possession_ = Place(*Asset(), AddDestroyableItem(std::make_shared<CardPossessionView>()), 6, 4);
  Scale(*possession_, 0.8f);
  const auto show = [this](auto&&...) { possession_->Update(UserManager::Instance().User()); };
  // The handler holds `this`, so the subscription must not outlive the header; Destroy resets it.
  userUpdates_ = UserManager::Instance().UpdateUserDataEvent.Subscribe(show);
  show();
}

void BoxHeader::SetLeftButton(std::shared_ptr<MovieClip> icon, std::string_view label, float toX, float toY,
                              Action action) {
  // Not given to AddDestroyableItem, so it can be replaced at will; the former one is ended here
  // and the last in Destroy.
  EndView(leftButton_);
  leftButton_ = Place(*Asset(), MakeButton(std::move(icon), label, std::move(action)), toX, toY);
}

void BoxHeader::HighlightLeftButton(bool isOn) {
  if (leftButton_) leftButton_->Highlight(isOn);
}

std::shared_ptr<DropshadowTextView> BoxHeader::CreateLeftTitleText(float width) {
  return std::make_shared<DropshadowTextView>(
      CorvaneText::CreateFormat(CorvaneText::FONT_MINCYO, CorvaneText::COLOR_BROWN_LIGHT, 34, TextFormat::LEFT), width,
      102);
}

std::shared_ptr<BitmapFontDisplay> BoxHeader::CreateLeftNumberText() {
  return Number(NumberStyle::BEIGE100, 36, BitmapFontDisplay::Align::LEFT);
}

void BoxHeader::Destroy() {
  userUpdates_ = nullptr;
  EndView(leftButton_);
  AppDisplayObjectContainer::Destroy();
}

}  // namespace game
