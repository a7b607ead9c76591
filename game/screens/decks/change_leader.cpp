// A tap on one of the deck's cards makes it the leader, and sets the deck at once.
#include "game/definitions/app/screens/decks.h"
#include "game/models/decks/deck_area.h"
#include "game/screens/decks/deck_steps.h"
#include "game/services/data/deck_requests.h"
#include "game/ui/decks/deck_view.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

// Holds the deck's number and not the deck itself. TargetDeck looks it up in the list on each use,
// so a tap, an update and the return from the detail screen start from what the list has at that
// moment.
class DeckChangeLeaderViewController : public AppViewController {
 public:
  DeckChangeLeaderViewController(DisplayObjectContainer& container, DeckScreenContext context, int deckNo)
      : AppViewController(container, game::Content::DECK_CHANGE_LEADER, "リーダー変更"),
        context_(std::move(context)),
        list_(context_.store->TargetDeckList()),
        deckNo_(deckNo) {}

  void Appear(bool animated, game::Content::Name destination, const NavigationOptions& options) override {
    AppViewController::Appear(animated, destination, options);
    DeckSteps::AppearWithKind(*this, *context_.store, list_->Kind(), true);
    // Ends a view left from an earlier appearance before the member is overwritten.
    EndView(deckView_);
    deckView_ = View().AddChild(std::make_shared<DeckViewLeader>([this](const MetaCard& shown, bool isLongTouch) {
      // The view shows the deck as ShownDeckOf gives it for the battle area, so the touched card
      // is looked up again by its UqId in the deck of the list.
      const MetaCard card = TargetDeck()->CardByUqId(shown->UqId);
      isLongTouch ? PresentDetail(card) : Run(ChangeLeader(card), OnFailure::STAY);
    }));
    const Rectangle area =
        LayoutUtils::CalculateContentRect(LayoutUtils::NAV_BAR_H, context_.contentBottomMargin, true, false);
    LayoutUtils::ContainInRect(*deckView_, DeckView::StandardDisplayRect(area, 110, 30));
    UpdateDeck();
  }

  void Disappear(bool animated) override {
    AppViewController::Disappear(animated);
    EndView(deckView_);
    DeckSteps::ClearRightItems(*this);
  }

  void Destroy() override {
    EndView(deckView_);
    AppViewController::Destroy();
  }

 private:
  CardDeck TargetDeck() const { return list_->DeckByNo(deckNo_); }

  void UpdateDeck() {
    const DeckAreaOf area(context_.battleArea.get());
    const CardDeck shown = ShownDeckOf(TargetDeck(), area);
    deckView_->Update(DeckViewDTO::Of(shown, list_.get(), area));
    deckView_->UpdateIncompleteRotationView(DeckIncompletionService::Reasons(*shown, *list_));
  }

  // Builds the deck under the rules of the battle area and asks whether its leader falls under the
  // leader-only rule. A deck without a leader is not bound.
  bool IsLeaderBound() const {
    const CardDeck ruled = BattleRuleDeckFactory::Create(TargetDeck(), DeckAreaOf(context_.battleArea.get()));
    const MetaCard leader = ruled->GetLeaderCard();
    return leader && ruled->PrimaryDeckRule().LeaderOnlyRule.IsTarget(leader->Id);
  }

  Task<> ChangeLeader(MetaCard card) {
    if (IsLeaderBound()) {
      Alert::Create("デッキルール", "リーダー制限の駒をリーダーに設定しているため変更できません。",
                    WhileAlive([this](auto&&...) { Pop(); }));
      co_return;
    }
    // The change is made on a clone, so the deck in the list keeps its leader if the registration
    // fails.
    CardDeckModel edited = TargetDeck()->Clone(false);
    edited.ChangeLeaderCard(card->UqId);
    // On FAILED the screen stays, and another card can be tapped. Other outcomes leave it.
    if (const auto outcome = co_await DeckSteps::Register(DeckRequests::SetDeck(context_.store, edited));
        outcome != DeckSteps::Registration::FAILED)
      Pop();
  }

  void PresentDetail(const MetaCard& card) {
    DeckSteps::PresentDetail(*this, {card, list_->Info(), context_.battleArea, context_.store, TargetDeck().get()},
                             [this, uqId = card->UqId](const auto&) {
                               // The callback may run after Disappear has ended the view, hence
                               // the test. If the card has left the deck meanwhile, the screen
                               // closes instead of being updated.
                               if (deckView_) TargetDeck()->Contains(uqId) ? UpdateDeck() : Pop();
                             });
  }

  DeckScreenContext context_;
  CardDeckList list_;
  int deckNo_;
  std::shared_ptr<DeckViewLeader> deckView_;
};

}  // namespace

ScreenPtr MakeLeaderChange(DisplayObjectContainer& container, const DeckScreenContext& context, int deckNo) {
  return std::make_shared<DeckChangeLeaderViewController>(container, context, deckNo);
}

}  // namespace game
