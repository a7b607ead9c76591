// The two ways to change the cards of a deck: all at once, and one for another.
#include "game/definitions/app/screens/decks.h"
#include "game/models/decks/deck_validation.h"
#include "game/screens/decks/deck_editor.h"
#include "game/screens/decks/deck_steps.h"
#include "game/services/data/deck_requests.h"

namespace game {
namespace {

// Edits a whole deck. Picking changes deck_ and sends nothing; completion then goes one of three
// ways: an empty deck is removed, a short one is saved after a question, and one that passes
// validation is registered after confirmation.
class DeckCardBoxMultipleViewController : public AbstractDeckAssistableViewController {
 public:
  DeckCardBoxMultipleViewController(DisplayObjectContainer& container, const DeckScreenContext& context,
                                    const CardDeckModel& deck, const KeptCardsPicked& picked)
      : AbstractDeckAssistableViewController(
            container, picked ? game::Content::DECK_CARD_BOX_RECOMMEND_MULTI : game::Content::DECK_EDIT, "まとめて変更",
            context, deck, picked) {}

 private:
  // A recommendation chooses at least one card itself, and none that a lab lends.
  int GetMaxSelectableCount() const override { return CardDeckModel::CAPACITY - (IsForRecommendation() ? 1 : 0); }

  const DeckKindInfoColosseum* LendingColosseum() const override {
    const DeckKindInfoColosseum* colosseum = AbstractDeckAssistableViewController::LendingColosseum();
    return colosseum && colosseum->IsTavelab && IsForRecommendation() ? nullptr : colosseum;
  }

  std::shared_ptr<DeckStatusBar> CreateStatusBar() override {
    bar_ = std::make_shared<DeckSelectMultiCardsStatusView>(
        GetMaxSelectableCount(), [this] { Complete(); }, [this] { ClearDeck(); });
    return bar_;
  }

  void UpdateStatusBar() override {
    bar_->Update(deck_->Cards(), Totals());
    UpdateFooterMessage(deck_->IsFull() ? std::optional("ErrorsMaxSelected_16") : std::nullopt);
  }

  // --- Picking

  bool IsChecked(const MetaCardModel& card) const override { return deck_->Contains(card.UqId); }

  // The base's reason comes first and is kept; a full deck turns only an OK into MAX_SELECTED. In
  // a recommendation the deck counts as full one card before CAPACITY.
  CardDisableReason ValidateCardSelectable(const MetaCardModel& card) const override {
    const CardDisableReason reason = AbstractDeckAssistableViewController::ValidateCardSelectable(card);
    const bool isFull = deck_->CardCount() >= GetMaxSelectableCount();
    return reason == CardDisableReason::OK && isFull ? CardDisableReason::MAX_SELECTED : reason;
  }

  // The first card picked leads, so that a deck built from nothing has a leader. In a
  // recommendation none is appointed here.
  void Check(const MetaCard& card) override {
    deck_->AddCard(card);
    if (!IsForRecommendation() && !deck_->LeaderCardUqId()) deck_->ChangeLeaderCard(card->UqId);
  }

  void Uncheck(const MetaCardModel& card) override { deck_->RemoveCardByUqId(card.UqId); }
  void OnCardSold(const MetaCardModel& card) override { Uncheck(card); }

  void ClearDeck() {
    deck_->ClearAll();
    ShowChange();
  }

  // --- Completing

  void CompleteDeck() override {
    // An empty deck is taken first, apart from the short ones. The next comparison is with the
    // whole list of reasons: SHORT_CARD alone may be saved after a question, but together with
    // another reason it goes on to the usual validation.
    if (deck_->IsEmpty()) return Run(CompleteEmptyDeck(), OnFailure::STAY);
    if (CreateBattleRuleDeck()->GetIncompleteReasons() == std::vector{IncompleteDeckReason::SHORT_CARD})
      return Run(CompleteShortDeck(), OnFailure::STAY);
    if (ValidateDeckRegisterable()) Run(RegisterDeckWithConfirm(), OnFailure::STAY);
  }

  Task<> CompleteEmptyDeck() {
    // deck_ is empty by now, so both the check and the removal work on the deck that the store
    // holds under the same number. The conditional creates just one of the two tasks, so one alert
    // is shown.
    const CardDeck stored = context_.store->GetDeckListModel(deck_->Kind())->DeckByNo(deck_->No);
    Task<bool> asking = DeckRemovableSpeficication::Removable(*stored)
                            ? AskAboutShortage("駒が1体も選択されていません。このデッキをクリアしますか？", "クリア")
                            : AskAboutShortage("デッキを組むには16体の指定が必要です。", "");
    if (const bool clears = co_await asking; !clears) co_return;
    co_await SendAndLeave(DeckRequests::RemoveDeck(context_.store, *stored));
  }

  Task<> CompleteShortDeck() {
    if (const bool saves =
            co_await AskAboutShortage("デッキを組むには16体の指定が必要です。このまま保存しますか？", "保存");
        !saves)
      co_return;
    // ValidateDeckRegisterable is not asked on this way: CompleteDeck comes here only when the
    // shortage is the sole reason.
    co_await RegisterEditDeck();
  }

  // True for the button of that label, which may be empty. Where a recommendation can be had, it is offered too.
  Task<bool> AskAboutShortage(std::string message, std::string label) {
    const bool offers = context_.store->AIDeckStatus.GetAIDeckStatus(deck_->Kind()) == AIDeckStatus::OK;
    const std::vector<AlertButton> buttons{
        {offers ? "オススメ編成" : "", AlertButtonStyle::DARK_BROWN_1, AlertIndex::NEGATIVE},
        {label, AlertButtonStyle::DARK_BROWN_1, AlertIndex::POSITIVE},
        AlertButton::Close()};
    if (offers) message += "オススメ編成で他の駒を選ぶこともできます。";
    const int answer = co_await Alert::Create("駒不足", message, nullptr, buttons).WaitUntilSelected();
    // NEGATIVE is the recommendation's button. It opens the settings and still answers false, so
    // the callers stop without saving or removing.
    if (answer == AlertIndex::NEGATIVE) PushRecommendSetting();
    co_return answer == AlertIndex::POSITIVE;
  }

  void PushRecommendSetting() {
    Push(MakeDeckRecommendSetting(Container(), {.battleArea = context_.battleArea,
                                                .store = context_.store,
                                                .deck = deck_,
                                                .contentBottomMargin = context_.contentBottomMargin}));
  }

  std::shared_ptr<DeckSelectMultiCardsStatusView> bar_;
};

// Changes one place of a deck. selected_ follows what stands there: the original, then a
// replacement, or null once freed, while originalUqId_ stays. One button serves two ends, first
// removal and, after a change, completion; offersRemoval_ tells which.
class DeckCardBoxSingleViewController : public AbstractDeckAssistableViewController {
 public:
  // offersRemoval_ is set by a call that reads selected_, so selected_ must stay declared before
  // it. For the leader it starts false, as the leader cannot be taken out.
  DeckCardBoxSingleViewController(DisplayObjectContainer& container, const DeckScreenContext& context,
                                  const CardDeckModel& deck, const std::string& cardUqId, const KeptCardsPicked& picked)
      : AbstractDeckAssistableViewController(
            container, picked ? game::Content::DECK_CARD_BOX_RECOMMEND_SINGLE : game::Content::DECK_EDIT, "駒を変更",
            context, deck, picked),
        originalUqId_(cardUqId),
        selected_(deck.CardByUqId(cardUqId)),
        offersRemoval_(!IsLeaderSelected()) {}

 private:
  bool IsLeaderSelected() const { return selected_ && selected_->UqId == deck_->LeaderCardUqId(); }
  bool IsUnchanged() const { return selected_ && selected_->UqId == originalUqId_; }

  // When the card that took its place is gone, the original comes back, and leads again if it did.
  bool RenewDeck() override {
    // False tells the caller that the original itself is gone and cannot be put back. A free place
    // has no card to renew and stays free.
    const MetaCard original = LatestCardByUqId(originalUqId_);
    if (!original) return false;
    if (selected_) {
      const MetaCard latest = LatestCardByUqId(selected_->UqId);
      deck_->ReplaceCard(selected_, latest ? latest : original);
      selected_ = latest ? latest : original;
    }
    return AbstractDeckAssistableViewController::RenewDeck();
  }

  std::shared_ptr<DeckStatusBar> CreateStatusBar() override {
    bar_ = std::make_shared<SwitchCardStatusView>([this] {
      if (!offersRemoval_) return Complete();
      // The temporary MetaCard holds the card through the call, since Uncheck sets selected_ to
      // null while its parameter still refers to that card.
      Uncheck(*MetaCard(selected_));
      ShowChange();
    });
    bar_->SetOriginalCard(LatestCardByUqId(originalUqId_));
    return bar_;
  }

  void UpdateStatusBar() override { bar_->Update(offersRemoval_, selected_, Totals()); }

  MetaCard EditingCard() const override { return selected_; }
  bool IsChecked(const MetaCardModel& card) const override { return selected_ && selected_->UqId == card.UqId; }

  void Check(const MetaCard& card) override {
    // ReplaceCard needs the old selected_, so the assignment comes after it. A place freed by
    // Uncheck is null and takes the card by AddCard.
    selected_ ? deck_->ReplaceCard(selected_, card) : deck_->AddCard(card);
    selected_ = card;
    offersRemoval_ = false;
  }

  void Uncheck(const MetaCardModel& card) override {
    if (IsLeaderSelected()) {
      Alert::Create("駒を変更", "リーダーはデッキから外せません。");
      return;
    }
    deck_->RemoveCardByUqId(card.UqId);
    selected_ = nullptr;
    offersRemoval_ = false;
  }

  void OnCardSold(const MetaCardModel&) override {
    // Which card was sold does not matter here, as RenewDeck looks up both afresh. If the
    // replacement was sold the original returns; if the original was, the screen closes.
    if (!RenewDeck()) Pop();
  }

  void CompleteDeck() override {
    if (!ValidateDeckRegisterable()) return;
    // With the original back in its place there is nothing to send. A freed place counts as a
    // change, because IsUnchanged is false for null.
    IsUnchanged() ? Pop() : Run(RegisterDeckWithConfirm(), OnFailure::STAY);
  }

  const std::string originalUqId_;
  MetaCard selected_;   // that stands in its place now; null once that is left free
  bool offersRemoval_;  // until the first change; then the button completes
  std::shared_ptr<SwitchCardStatusView> bar_;
};

}  // namespace

ScreenPtr MakeMultipleCardPicker(DisplayObjectContainer& container, const DeckScreenContext& context,
                                 const CardDeckModel& deck, KeptCardsPicked picked) {
  return std::make_shared<DeckCardBoxMultipleViewController>(container, context, deck, picked);
}

ScreenPtr MakeSingleCardPicker(DisplayObjectContainer& container, const DeckScreenContext& context,
                               const CardDeckModel& deck, const std::string& cardUqId, KeptCardsPicked picked) {
  return std::make_shared<DeckCardBoxSingleViewController>(container, context, deck, cardUqId, picked);
}

}  // namespace game
