/*
 * Draws the decks of a series from LinkageSWF clips: the player's own as leader thumbnails, the
 * opponent's as type icons, and a bar that switches between the two pages. The views hold no
 * choice of their own. The own row reports the tapped index and waits to be told which deck to
 * frame, and the bar shows the button its caller asks for. Thumbnails are ended in Destroy, ahead
 * of the base class.
 */
#include "game/screens/half_time/deck_choice_views.h"

#include "game/base/view/layout_utils.h"
#include "game/models/decks/deck_types.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/thumbnails/card_thumbnail.h"
#include "game/ui/widgets/icons/icon_factory.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

constexpr float DECK_DISTANCE = 123, FOOTER_HEIGHT = 148;

std::shared_ptr<CardThumbnailSwf> LeaderThumbnail(float scale, CardThumbnailSwf::SelectedCallback tapped) {
  // Asked before the move, as `tapped` can't be relied on after it. A thumbnail without a callback
  // is locked and only shows.
  const bool takesTaps = tapped != nullptr;
  auto thumbnail = CardThumbnailSwf::Create(std::move(tapped), false, false);
  AppDisplayObjectContainer::Scale(*thumbnail, scale);
  thumbnail->Lock(!takesTaps);
  return thumbnail;
}

void ShowDeck(CardThumbnailSwf& thumbnail, const CardDeckModel& deck) {
  thumbnail.Update(deck.GetLeaderCard(), CardSort::RARITY);
  thumbnail.SetDeckType(DeckTypeSpecification::GetDeckType(deck));
}

}  // namespace

std::shared_ptr<MovieClip> GameReadySymbol(std::string_view name) {
  return LinkageSWF::CreateMovieClip(LinkageSWF::ROYAL_BATTLE_GAME_READY, name);
}

// --- The two rows

RoyalBattleSelectOwnDeckView::RoyalBattleSelectOwnDeckView(const SeriesDecks& decks,
                                                           const std::function<void(int index)>& tapped)
    : AppDisplayObjectContainer(GameReadySymbol("OwnUseDeckList")) {
  constexpr float LEADER_SCALE = 0.52f, FIRST_X = 172, Y = 36;
  frame_ = ChromeParts::Place(*Asset(), GameReadySymbol("OwnSelectedDeckFrame"), 0, 27);
  for (int index = 0; const CardDeck& deck : decks.List().AllDecks()) {
    // `index` is captured by value because the loop goes on counting; each thumbnail keeps its
    // own.
    const auto select = [tapped, index](CardThumbnailSwf&) { tapped(index); };
    const auto leader = leaders_.emplace_back(LeaderThumbnail(LEADER_SCALE, select));
    // The count moves on here, before the `continue` below, so unlocked decks take their place in
    // the row too. Index 2 stands at 172 + 2 * 123 = 418.
    ChromeParts::Place(*Asset(), leader, FIRST_X + DECK_DISTANCE * static_cast<float>(index++), Y);
    ShowDeck(*leader, *deck);
    if (!decks.IsLocked(*deck)) continue;
    const auto mark = GameReadySymbol("UsedDeckIcon");
    // The mark becomes a child of the thumbnail and shrinks with it. 1 / 0.52, about 1.92, cancels
    // that and gives the mark its drawn size.
    Scale(*mark, 1 / LEADER_SCALE);
    mark->x = 8, mark->y = 12;
    leader->AddCustomAsset(mark);
  }
  arrow_ = ChromeParts::Place(*this, GameReadySymbol("CurrentSelectDeckIcon"), 0, 116);
}

// Must be called once after construction, since the constructor leaves frame and arrow at 0. For
// index 2 the frame goes to 160 + 246 = 406, 12 left of its thumbnail, and the arrow to 411.
void RoyalBattleSelectOwnDeckView::UpdateCurrentSelectedFrame(int index) {
  frame_->x = 160 + DECK_DISTANCE * static_cast<float>(index);
  arrow_->x = frame_->x + 5;
}

void RoyalBattleSelectOwnDeckView::Destroy() {
  for (auto& leader : leaders_) EndView(leader);
  leaders_.clear();
  AppDisplayObjectContainer::Destroy();
}

RoyalBattleSelectOpponentDeckTypeView::RoyalBattleSelectOpponentDeckTypeView(
    const std::vector<ImmutableRoyalBattleDeckModel>& decks)
    : AppDisplayObjectContainer(GameReadySymbol("OpponentUseDeckTypeList")) {
  // The icons stand at 180, 303, 426 and so on, in the order of the list, which matches the
  // spacing of the own row.
  for (float x = 180; const ImmutableRoyalBattleDeckModel& deck : decks) {
    ChromeParts::Place(*Asset(), IconFactory::CreateDeckType(deck.DeckType, 70), x, 45);
    if (deck.Locked) ChromeParts::Place(*Asset(), GameReadySymbol("UsedDeckIcon"), x - 5, 42);
    x += DECK_DISTANCE;
  }
}

// --- The bar

RoyalBattleSwitchFooterView::RoyalBattleSwitchFooterView(const Actions& actions)
    : AppDisplayObjectContainer(GameReadySymbol("SwitchFooter")),
      deckClip_(AsMovieClip(Asset(), "preview_switch_btn")) {
  constexpr float LEADER_SCALE = 0.45f;
  AsMovieClip(deckClip_, "text_mc")->gotoAndStop(1);
  frame_ = ChromeParts::Place(*deckClip_, GameReadySymbol("OwnSelectedDeckFrame"), 388, 9);
  Scale(*frame_, 0.89f);
  // Hidden until SwitchToDeckButton is given a deck.
  frame_->visible = false;
  leader_ = ChromeParts::Place(*deckClip_, LeaderThumbnail(LEADER_SCALE, nullptr), 400, 15);
  decks_ = AddDestroyableItem(ChromeParts::ButtonOn(*deckClip_, actions.decks));
  const auto back = AsMovieClip(Asset(), "deck_switch_btn");
  AsMovieClip(back, "text_mc")->gotoAndStop(2);
  preview_ = AddDestroyableItem(ChromeParts::ButtonOn(*back, actions.preview));
  AddDestroyableItem(ChromeParts::ButtonOn(*AsMovieClip(Asset(), "element_btn"), actions.elementCorrection));
  // Positions above are in design units; this brings the whole bar to the stage's width at once.
  Scale(*this, LayoutUtils::STAGE_W / LayoutUtils::PSD_W);
}

float RoyalBattleSwitchFooterView::BaseHeight() {
  // Uses the same factor as the constructor's scale, so the two must change together. If the stage
  // were half the design width, 148 would become 74.
  return FOOTER_HEIGHT * LayoutUtils::STAGE_W / LayoutUtils::PSD_W;
}

void RoyalBattleSwitchFooterView::SwitchToDeckButton(const CardDeck& selected) {
  decks_->SetVisible(true);
  preview_->SetVisible(false);
  // Without a selected deck the frame is hidden and the thumbnail isn't updated.
  frame_->visible = selected != nullptr;
  if (selected) ShowDeck(*leader_, *selected);
}

void RoyalBattleSwitchFooterView::SwitchToPreviewButton() {
  decks_->SetVisible(false);
  preview_->SetVisible(true);
  if (balloon_) balloon_->visible = false;
}

void RoyalBattleSwitchFooterView::ShowDeckChangeBalloon() {
  constexpr float DELAY = 0.4f;
  // Made on the first call and reused later, so repeated calls don't stack balloons.
  if (!balloon_) balloon_ = ChromeParts::Place(*deckClip_, GameReadySymbol("DeckChangeBalloon"), 462, -10);
  balloon_->visible = true;
  balloon_->alpha = 0;
  Scale(*balloon_, 0.9f);
  // Fade and growth share the same delay: nothing is seen for 0.4 seconds, then it appears and
  // springs from 0.9 to full size.
  FadeIn(balloon_.get(), 0.1f, DELAY, true);
  ScaleTo(*balloon_, 1, 0.35f, DELAY, false, "easeOutElastic");
}

// One way: nothing here unlocks the bar or restores its colour.
void RoyalBattleSwitchFooterView::Disable() {
  Lock(true);
  Asset()->colorTransform = UIButtonColor::DISABLED_COLOR;
  if (balloon_) balloon_->visible = false;
}

void RoyalBattleSwitchFooterView::Destroy() {
  // The buttons were handed to AddDestroyableItem, but the thumbnail wasn't, so it is ended here.
  EndView(leader_);
  AppDisplayObjectContainer::Destroy();
}

}  // namespace game
