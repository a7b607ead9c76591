/*
 * Lets the player page through his decks, one per page, between a row of the opponent's deck types
 * and a row of his own leaders. Appear builds the rows and the deck view, and UpdateHorizontalPage
 * refills them at each change of page. The choice itself lives in the shared SeriesDecks: the
 * first page is taken from it, and Disappear or Disable writes the shown deck back.
 */
#include "game/screens/half_time/deck_pages.h"

#include "game/base/view/device_type.h"
#include "game/base/view/layout_utils.h"
#include "game/models/decks/deck_types.h"
#include "game/ui/cards/card_detail.h"
#include "game/ui/decks/deck_view.h"
#include "game/ui/widgets/motion/loops.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {

RoyalBattleGameSelectDeckViewController::RoyalBattleGameSelectDeckViewController(DisplayObjectContainer& container,
                                                                                 std::shared_ptr<SeriesDecks> decks,
                                                                                 const Rectangle& area)
    : PageViewController(container, 1, 1), decks_(std::move(decks)), area_(area), deckArea_(area) {
  // Pages count from 1 and deck indexes from 0, so the deck at index 2 opens page 3.
  CurrentHorizontalPage = decks_->List().GetIndexByNo(decks_->SelectedNo()) + 1;
}

void RoyalBattleGameSelectDeckViewController::Appear(bool animated, game::Content::Name destination,
                                                     const NavigationOptions& options) {
  PageViewController::Appear(animated, destination, options);
  LoopAnimationSynchronizer::Start();
  // Tablets get rows at three quarters of the width; `add` centres them in what is left over.
  const float scale = area_.width * (EngineUtils::IsTablet() ? 0.75f : 1) / LayoutUtils::PSD_W;
  const auto add = [&](const auto& row, float y) {
    AppDisplayObjectContainer::Scale(*View().AddChild(row), scale);
    row->x = (LayoutUtils::STAGE_W - LayoutUtils::PSD_W * scale) / 2;
    row->y = y;
  };
  opponents_ = std::make_shared<RoyalBattleSelectOpponentDeckTypeView>(
      decks_->Situation.BattlePrepare.OpponentInfo.RoyalBattleDecks);
  add(opponents_, area_.y);
  // The row reports an index from 0, hence the + 1 for the page.
  own_ = std::make_shared<RoyalBattleSelectOwnDeckView>(
      *decks_, WhileAlive([this](int index) { ChangeHorizontalPage(index + 1); }));
  add(own_, 0);
  // Set only now because it needs the row's height: with the area's bottom at 900 and a scaled
  // height of 120, the row starts at 780.
  own_->y = area_.Bottom() - own_->Asset()->height() * scale;
  const float top = area_.y + opponents_->Asset()->height() * scale;
  // The deck gets the space between the rows. If they leave 300 to 780, its area is 480 high, less
  // a margin at top and bottom.
  deckArea_ = {area_.x, top, area_.width, own_->y - top};

  AddChildren();
  deck_ = std::make_shared<DeckView>([this](const MetaCard& card, bool) { ShowCard(card); }, nullptr);
  AddPageContent(deck_);
  const float margin = 16 * scale;
  LayoutUtils::ContainInRect(*deck_, {deckArea_.x, top + margin, deckArea_.width, deckArea_.height - 2 * margin});
  // Fills the page once deck_ and own_ both exist.
  UpdateHorizontalPage();
}

void RoyalBattleGameSelectDeckViewController::Disappear(bool animated) {
  // Saved before the base class takes the page down, while the shown deck can still be asked for.
  // If the page was never built there is nothing to save.
  if (const CardDeck deck = deck_ ? Shown() : nullptr) decks_->Select(deck->No);
  PageViewController::Disappear(animated);
  EndView(own_);
  EndView(opponents_);
}

void RoyalBattleGameSelectDeckViewController::RemoveChildren() {
  EndView(deck_);
  PageViewController::RemoveChildren();
}

void RoyalBattleGameSelectDeckViewController::UpdateHorizontalPage() {
  PageViewController::UpdateHorizontalPage();
  PagaControllVisible(false);
  const CardDeck deck = Shown();
  // The base class may turn pages while there is no deck view yet, or no deck to show.
  if (!deck_ || !deck) return;
  deck_->Update(DeckViewDTO::Of(ShownDeckOf(deck, nullptr), &decks_->List(), nullptr));
  deck_->UpdateIncompleteMessage(decks_->UnusableReason(*deck));
  own_->UpdateCurrentSelectedFrame(CurrentHorizontalPage - 1);
}

void RoyalBattleGameSelectDeckViewController::ShowCard(const MetaCard& card) const {
  PossessionCardDetailContext context = PossessionCardDetailContext::WithoutMenu();
  context.Protectable = false;
  context.SpecialInfo = decks_->List().Info()->GetCardSpecialInfo(*card);
  // A local copy, so that the iterator below stays valid. Cards are matched by UqId, and the third
  // card in the deck gives position 2.
  const MetaCards cards = Shown()->Cards();
  const auto place = std::ranges::find(cards, card->UqId, [](const MetaCard& each) { return each->UqId; });
  context.SkillUnInvokableFlag = SkillUnInvokableDeckService::Flag(cards, static_cast<int>(place - cards.begin()));
  CardDetailFactory::PresentPosession(card, context, nullptr);
}

void RoyalBattleGameSelectDeckViewController::Disable() {
  // Comes before the early return, so swiping stops even when no deck is shown.
  swipeEnabled_ = false;
  if (!deck_ || !Shown()) return;
  // The screen reads SelectedNo right after this, so the deck in view has to be stored here and
  // not only in Disappear.
  decks_->Select(Shown()->No);
  ArrowVisible(false);
  deck_->Lock(true);
  own_->Lock(true);
}

}  // namespace game
