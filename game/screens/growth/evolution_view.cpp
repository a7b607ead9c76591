/*
 * Builds the page of one evolution from its artwork: both cards, two tabs, a row of requirements
 * and the evolve button with the reason that bars it. The row stays empty until ChangeTab fills
 * it. Touches go out through the callbacks, except that an item shows its name right here.
 * ChangeTab rebuilds the row, while UpdateNeedItems refreshes what stands there; both end in
 * CheckEvolution, which sets the button and the reason. The card cell and the count bar for
 * picking cards are separate small views.
 */
#include "game/screens/growth/evolution_view.h"

#include "engine/base/number_text.h"
#include "engine/display/stage.h"
#include "game/base/view/layout_utils.h"
#include "game/services/assets/linkage_swf.h"
#include "game/services/server/api_clock.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/thumbnails/card_widgets.h"
#include "game/ui/thumbnails/goods_thumbnails.h"
#include "game/ui/thumbnails/item_tooltip.h"
#include "game/ui/widgets/buttons/tab_view.h"
#include "game/ui/widgets/icons/badges.h"
#include "game/ui/widgets/views/backgrounds.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {

// --- A card

EvolutionCardStatusCellSwf::EvolutionCardStatusCellSwf(CardCallback cardCallback, PositiveCallback selectCallback)
    : AbstractCardTribeCell(LinkageSWF::CreateMovieClip(LinkageSWF::CARD_TRIBE_CELL, "CardTribeCellWithName"),
                            std::move(cardCallback), selectCallback),
      header_(AddDestroyableItem(std::make_shared<CardTribeCellHeader>(AsMovieClip(Asset(), "name_mc")))) {
  // The base got a copy of selectCallback, not the moved original, so it can still be tested here.
  AddButton(selectCallback ? ButtonType::SELECT : ButtonType::NONE);
  // Index 0 puts the header behind the other parts of the cell.
  Asset()->AddChildAt(header_, 0);
}

void EvolutionCardStatusCellSwf::Update(EvolutionType type, const MetaCard& card) {
  header_->Update(card->Tribe, card.get());
  SetBodyColor(card->Tribe, false);
  SetBodyParameters(card);
  // Frames count from 1, so a type with the number 2 shows frame 3.
  AsMovieClip(Asset(), "label_mc")->gotoAndStop(CardEvolutionDefinition::ToNum(type) + 1);
}

// --- The page

EvolutionView::EvolutionView(const MetaCard& baseCard, const EvolutionCardModel& evolutionCard,
                             const Rectangle& contentRect, Callbacks callbacks)
    : AppDisplayObjectContainer(LinkageSWF::CreateMovieClip(LinkageSWF::CARD_EVOLVE, "EvolutionView")),
      callbacks_(std::move(callbacks)) {
  AssetAsMovieClip()->StopAll();
  baseCard_ = AddCard(EvolutionType::UNKNOWN, baseCard, 20,
                      [this](auto&, bool isLongTouch) { callbacks_.baseCard(isLongTouch); });
  evolutionCard_ =
      AddCard(evolutionCard.EvoType, evolutionCard.Card, 725, [this](auto&, bool) { callbacks_.evolutionCard(); });

  tabs_ = Asset()->AddChild(std::make_shared<TabView>(AsMovieClip(Asset(), "tab_mc"), 0, 2,
                                                      [this](TabView&, int index) { callbacks_.tab(index); }));
  // Tab 1 holds the substitutes; it is pinned to the locked frame when this card does not accept
  // them.
  if (!evolutionCard.GeneralEvolutionEnabled()) tabs_->FixFrameAt(1, TabButton::LOCKED_FRAME);
  row_ = AsMovieClip(Asset(), "needItems_mc");
  // The row is already part of the artwork. Adding it again brings it in front of the tabs added
  // just before.
  Asset()->AddChild(row_);

  evolve_ =
      AddDestroyableItem(ChromeParts::ButtonOn(*AsMovieClip(Asset(), "exec_btn"), [this] { callbacks_.evolve(); }));
  evolve_->SetEnabledFrame(true);
  evolve_->DisabledColor = UIButtonColor::DEFAULT_COLOR;
  reason_ = AsMovieClip(Asset(), "reason_mc");
  blink_ = Asset()->AddChild(AddDestroyableItem(std::make_shared<BlinkView>(reason_)));
  // The reason only informs; without this it would catch touches meant for what lies beneath it.
  blink_->mouseEnabled = blink_->mouseChildrenEnabled = false;
  // The name is a child of the view, not of the scaled artwork, which is why ShowName has to
  // convert its position.
  name_ = AddChild(AddDestroyableItem(std::make_shared<EvolutionItemTooltip>(false)));

  // Figures stick out of their thumbnails.
  baseCard_->SetVisibleThumb(false), evolutionCard_->SetVisibleThumb(false);
  // Leaves 50 free above and below: a rectangle at y 100 with height 1000 is used from 150 to
  // 1050. The thumbnails are hidden meanwhile, or the figures would count in the size that is
  // centred.
  LayoutUtils::SetCenterOfRect(*Asset(),
                               {contentRect.x, contentRect.y + 50, contentRect.width, contentRect.height - 100});
  baseCard_->SetVisibleThumb(true), evolutionCard_->SetVisibleThumb(true);

  constexpr float MARGIN = 40;  // on a tall screen the button stands at the lower edge
  const auto button = AsMovieClip(Asset(), "exec_btn");
  // The lower edge is first brought into the artwork's own scale. With the edge at 1300, the
  // artwork at y 100 and a scale of 1.5 that is 800; less the margin and a button ending at 700,
  // it leaves 60 to move down.
  const float below =
      (contentRect.y + contentRect.height - Asset()->y) / Asset()->scaleY - MARGIN - (button->y + button->height());
  // The button only ever moves down. The reason moves by the same amount, so the two keep their
  // distance.
  if (below <= 0) return;
  button->y += below;
  reason_->y += below;
}

std::shared_ptr<EvolutionCardStatusCellSwf> EvolutionView::AddCard(EvolutionType type, const MetaCard& card, float top,
                                                                   AbstractCardTribeCell::CardCallback tapped) {
  const auto cell = ChromeParts::Place(
      *Asset(), AddDestroyableItem(std::make_shared<EvolutionCardStatusCellSwf>(std::move(tapped))), 0, top);
  cell->Update(type, card);
  return cell;
}

// Bounds are taken in stage coordinates, so the shift and scale of the artwork are already in
// them.
EvolutionView::Areas EvolutionView::StageAreas() const {
  const auto area = [this](const DisplayObject& part) { return part.GetBounds(stage()); };
  return {area(*baseCard_), area(*evolutionCard_), area(*AsMovieClip(Asset(), "exec_btn"))};
}

void EvolutionView::ReloadBeforeCard() {
  baseCard_->ReloadThumb();
}

// The touch ground, the row's buttons and the tabs were not handed to AddDestroyableItem, so they
// are ended here. This comes before the base call because HideName still uses name_ and
// RemoveNeeds the clips of the row.
void EvolutionView::Destroy() {
  HideName();
  RemoveNeeds();
  EndView(tabs_);
  AppDisplayObjectContainer::Destroy();
}

// --- What it takes

void EvolutionView::ChangeTab(int tab, const EvolutionCardModel::NeedItems& needItems, EvolveDisableReason reason) {
  tabs_->Update(tab);
  // The old row must go first: AddNeed takes each place and button number from the size of needs_.
  RemoveNeeds();
  for (const auto& item : needItems) AddNeed(item);
  CheckEvolution(reason);
}

void EvolutionView::AddNeed(const std::shared_ptr<EvolutionNeedItemModel>& item) {
  constexpr float LEFT = 80, STEP = 218, TOP = 24, PRESSED_TOP = 30;
  // Numbers start at 1 as in the clip names, places at 0: the third requirement uses button_mc_3
  // and stands at 80 + 218 * 2 = 516.
  const auto number = static_cast<int>(needs_.size()) + 1;
  Need need{item, std::make_shared<EvolutionNeedItemThumbnailSwf>(), {}, {}};
  ChromeParts::Place(*row_, need.thumbnail, LEFT + STEP * static_cast<float>(number - 1), TOP);
  need.thumbnail->Update(item);

  // The bare thumbnail pointer holds as long as the button does, since RemoveNeeds destroys the
  // button before it ends the thumbnail.
  const auto onTap = [this, item, thumbnail = need.thumbnail.get()](UIButtonSwf& button) {
    item->EvoItem ? ShowName(*item, *thumbnail) : callbacks_.needCard(*item, button.IsLongTouch());
  };
  // The thumbnail sinks by 6 while it is pressed and returns to TOP in any other state.
  const auto onState = [thumbnail = need.thumbnail.get()](UIButtonSwf&, ButtonStateFrame state) {
    thumbnail->y = state == ButtonStateFrame::HIGHLIGHTED ? PRESSED_TOP : TOP;
  };
  need.thumbnailButton = std::make_shared<UIButtonSwf>(need.thumbnail->ButtonArea(), onTap, onState);
  // Long touches are for requirements that name a card; only the needCard callback is told of
  // them.
  need.thumbnailButton->EnabledLongTouch = item->Card != nullptr;
  need.thumbnailButton->SetTransparent();

  const auto action = AsMovieClip(row_, "button_mc_" + NumberText(number));
  // Frame 2 goes with buying an item, frame 3 with the notice for a card. RemoveNeeds returns the
  // clip to frame 1.
  action->gotoAndStop(item->EvoItem ? 2 : 3);
  need.actionButton = ChromeParts::ButtonOn(
      *action, [this, item] { item->EvoItem ? callbacks_.buy(*item) : callbacks_.notification(*item); });
  UpdateButton(need);
  needs_.push_back(std::move(need));
}

void EvolutionView::RemoveNeeds() {
  for (int number = 1; Need & need : needs_) {
    need.thumbnailButton->Destroy();
    need.actionButton->Destroy();
    // The clip is part of the artwork and serves the next tab too, so it is reset, not removed.
    // Counting along works because needs_ keeps the order in which AddNeed numbered them.
    AsMovieClip(row_, "button_mc_" + NumberText(number++))->gotoAndStop(1);
    EndView(need.thumbnail);
  }
  needs_.clear();
}

// An item that can be bought now, or a card of which events give notice.
void EvolutionView::UpdateButton(const Need& need) const {
  // The time is read at each call, so a refresh can hide a button that was shown before. A
  // requirement with neither item nor card shows none.
  need.actionButton->SetVisible(need.item->EvoItem ? need.item->Buyable(APIClock::Now())
                                                   : need.item->Card && need.item->Card->IsNotificationTarget());
}

void EvolutionView::UpdateNeedItems(EvolveDisableReason reason) {
  for (const Need& need : needs_) {
    need.thumbnail->UpdateCount();
    UpdateButton(need);
  }
  CheckEvolution(reason);
}

void EvolutionView::CheckEvolution(EvolveDisableReason reason) {
  evolve_->SetEnabled(reason == EvolveDisableReason::OK);
  blink_->visible = reason != EvolveDisableReason::OK;
  // A blink may stop half faded, so the alpha is set back before the reason is shown again.
  blink_->StopBlinkAlpha();
  blink_->alpha = 1;
  if (!blink_->visible) return;
  // The value of the enum is the frame number, so the order of the reasons and the frames of
  // reason_mc must change together.
  reason_->gotoAndStop(static_cast<int>(reason));
  if (reason == EvolveDisableReason::SELECT_NEED_ITEMS) blink_->BlinkAlpha(BlinkView::DEFAULT_BLINK_ALPHA_SPEED, 0, 1);
}

// --- The name of an item, until the next touch

void EvolutionView::ShowName(const EvolutionNeedItemModel& item, const EvolutionNeedItemThumbnailSwf& thumbnail) {
  const float scale = Asset()->scaleX;
  const float middle = thumbnail.x + EvolutionNeedItemThumbnailSwf::BaseWidth / 2;
  Scale(*name_, scale);
  // From the row through the artwork to the view: with the artwork at x 50, scale 0.5, the row at
  // 20 and a middle of 180, the name goes to 50 + 200 * 0.5 = 150. scaleX serves for y too, which
  // takes an even scale for granted.
  name_->Update(item.EvoItem->Id, Asset()->x + (row_->x + middle) * scale, Asset()->y + (row_->y + thumbnail.y) * scale,
                [name = name_.get()] {
                  // Keeps the whole name on the stage: if it is 300 wide and the stage 640, x
                  // stays within 150 and 490. For a name wider than the stage the inner max keeps
                  // the upper limit from falling below the lower, which std::clamp does not allow.
                  const float half = name->width() / 2;
                  name->x = std::clamp(name->x, half, std::max(half, LayoutUtils::STAGE_W - half));
                });
  // Added last, so it lies over the page and the next touch lands on it, wherever that is.
  const auto ground = AddChild(std::make_shared<BackgroundView>(0.0f));
  hideName_ = std::make_shared<UIButtonSwf>(*ground, [this](UIButtonSwf&) { HideName(); });
  hideName_->SeClickEnabled.clear();
}

void EvolutionView::HideName() {
  if (!hideName_) return;
  // This can run from the button's own click. The local pointer keeps the button alive until the
  // end, and the emptied member makes a second call return at once.
  const auto button = std::exchange(hideName_, nullptr);
  if (DisplayObjectContainer* ground = button->Asset()) ground->RemoveFromParent();
  button->Destroy();
  name_->Update("", 0, 0);
}

// --- The bar of a requirement

EvolutionNeedItemStatusView::EvolutionNeedItemStatusView(std::function<void()> completeCallback,
                                                         std::function<void()> clearCallback)
    : AppDisplayObjectContainer(LinkageSWF::CreateMovieClip(LinkageSWF::CARD_EVOLVE, "SelectNeedCardsStatus")) {
  AddDestroyableItem(ChromeParts::ButtonOn(*AsMovieClip(Asset(), "complete_btn"), std::move(completeCallback)));
  AddDestroyableItem(ChromeParts::ButtonOn(*AsMovieClip(Asset(), "clear_btn"), std::move(clearCallback)));
  count_ =
      AddDestroyableItem(AddNumber(*Asset(), NumberStyle::ORANGE100, BitmapFontDisplay::Align::RIGHT, 44, 656, 44));
}

void EvolutionNeedItemStatusView::Update(int needCount, int selectedCount) {
  // The chosen count comes first, though it is the second argument: 2 chosen of 5 reads 2/5.
  count_->SetString(NumberText(selectedCount) + "/" + NumberText(needCount));
}

}  // namespace game
