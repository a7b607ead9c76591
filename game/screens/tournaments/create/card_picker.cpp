// The cards that a tournament bans, and those of which it demands one in every deck: the same list with other words.
#include "engine/base/number_text.h"
#include "game/definitions/app/screens.h"
#include "game/screens/tournaments/create/pickers.h"
#include "game/services/data/catalogue.h"
#include "game/ui/alerts/tournament_alerts.h"
#include "game/ui/cards/card_detail.h"
#include "game/ui/cards/section_card_list.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/menus/sort_info.h"
#include "game/ui/thumbnails/thumbnail_alerts.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

using enum CardDisableReason;

constexpr const char* GROUP_TITLE = "一括選択確認";

struct LimitationWords {
  const char *title, *label, *name;  // of the list: on the screen, on its panel, in a sentence
};
constexpr LimitationWords BAN_WORDS{"使用できない駒の指定", "禁止駒に指定", "使用禁止駒"};
constexpr LimitationWords REQUIRED_WORDS{"編成指定駒の指定", "編成指定駒に指定", "編成指定駒"};

// The heading and text of an alert that explains why a card cannot be chosen; WordsOf picks them.
struct RefusalWords {
  const char *title, *message;
};

// How many are chosen, between a button that clears and one that completes.
class CustomBattleSelectCardLimitationStatusView : public AppDisplayObjectContainer {
 public:
  CustomBattleSelectCardLimitationStatusView(std::string_view label, std::function<void()> complete,
                                             std::function<void()> clear)
      : AppDisplayObjectContainer(LinkageSWF::CreateMovieClip(LinkageSWF::CARD_BOX, "SelectCardsLimitationFooter")) {
    AddDestroyableItem(ChromeParts::ButtonOn(*AsMovieClip(Asset(), "complete_btn"), std::move(complete)));
    AddDestroyableItem(ChromeParts::ButtonOn(*AsMovieClip(Asset(), "clear_btn"), std::move(clear)));
    const auto status = AsMovieClip(Asset(), "select_status");
    // The width is read before the fields are added, so that both are centred on the clip's own
    // width.
    const float width = status->width();
    ChromeParts::Place(*status,
                       ChromeParts::Field(CorvaneText::FONT_MINCYO, CorvaneText::COLOR_BROWN_ULTRA_LIGHT, 32,
                                          TextFormat::CENTER, width, label),
                       0, 18);
    count_ = ChromeParts::Place(*status,
                                ChromeParts::Field(CorvaneText::FONT_NUMBER, CorvaneText::COLOR_BROWN_ULTRA_LIGHT, 44,
                                                   TextFormat::CENTER, width),
                                0, 62);
  }

  // Shown as a fraction, so 3 chosen of at most 10 reads 3/10.
  void UpdateStatusLabel(int current, int max) { count_->SetText(NumberText(current) + "/" + NumberText(max)); }

 private:
  std::shared_ptr<TextField> count_;
};

// One controller serves both lists; limitation_ decides the wording, while cards_ holds the
// selection and answers whether a card may join it. A tap runs Add or Release, which may wait for
// dialogs before they change cards_, and then UpdateCardBox brings the count, thumbnails and
// footer message back in line. The caller receives the cards in Complete.
class CustomBattleCardLimitationCardBoxViewController : public AbstractSectionCardListViewController {
 public:
  CustomBattleCardLimitationCardBoxViewController(DisplayObjectContainer& container, CardLimitationPicker picker,
                                                  std::function<void()> end)
      : AbstractSectionCardListViewController(
            container, game::Content::UNKNOWN,
            (picker.limitation == CardLimitation::BAN ? BAN_WORDS : REQUIRED_WORDS).title, 0,
            {.PreferredNavigationBarStyle = NavigationBarStyle::THICK_ORANGE}),
        limitation_(picker.limitation),
        words_(limitation_ == CardLimitation::BAN ? BAN_WORDS : REQUIRED_WORDS),
        deckKind_(picker.deckKind),
        cards_(std::move(picker.cards)),
        completed_(std::move(picker.completed)),
        end_(std::move(end)) {}

  void Disappear(bool animated) override {
    AbstractSectionCardListViewController::Disappear(animated);
    EndView(status_);
  }

  void Destroy() override {
    EndView(status_);
    AbstractSectionCardListViewController::Destroy();
  }

 private:
  OnFailure WhenEnterFails() const override { return OnFailure::STAY; }

  Task<> Enter() override {
    co_await LoadSwfBundles(LinkageSWF::CARD_BOX);
    // The order matters: GetAllCards hands out all_ and GetCardBoxContentRect measures from
    // status_, so both must be there before the card box is built.
    all_ = CurrentCatalogue().GenerateAllCards();
    AddStatus();
    AddCardBoxView();
    UpdateCardBox();
  }

  void AddStatus() {
    status_ = View().AddChild(std::make_shared<CustomBattleSelectCardLimitationStatusView>(
        words_.label, [this] { Complete(); },
        [this] {
          // Clears without a question, unlike Release, which may ask about related cards.
          cards_.Clear();
          UpdateCardBox();
        }));
    PlaceAboveCloseButton(*status_);
  }

  // To be called after every change to cards_, since the count, the thumbnails and the footer
  // message are all derived from it.
  void UpdateCardBox() {
    status_->UpdateStatusLabel(cards_.SelectedCardCount(), cards_.MaxCardCount());
    UpdateVisibleThumbnails();
    // The message key carries the limit, so a maximum of 10 gives ErrorsMaxSelected_10. Only a
    // view of the string is passed, so full has to live until the call returns. Below the limit,
    // nullopt is passed instead.
    const std::string full = "ErrorsMaxSelected_" + NumberText(cards_.MaxCardCount());
    UpdateFooterMessage(cards_.IsMaxSelectCard() ? std::optional<std::string_view>(full) : std::nullopt);
  }

  // --- The list

  int NumOfTabs() const override { return 1; }
  State CreateState(int) const override { return std::make_shared<CardBoxState>(); }
  std::shared_ptr<ICardSortInfo> CreateSortInfo(int) const override {
    return CardSortInfoFactory::GetCustomBattleBan();
  }
  CardFilterList CreateFilterInfoList(int) const override { return CardFilterFactory::CreateReference({}); }
  std::vector<MetaCards> GetAllCards(int) const override { return {all_}; }
  const game::DeckStore* DeckStore() const override { return nullptr; }

  Rectangle GetCardBoxContentRect() const override { return RectAbovePanel(*status_); }

  void OnAppearCard(CardThumbnailSwf& thumbnail) override { UpdateThumbnail(thumbnail); }

  // Takes both marks from cards_ and keeps no state in the thumbnail, so a card that scrolls into
  // view gets the current ones.
  void UpdateThumbnail(CardThumbnailSwf& thumbnail) override {
    thumbnail.SetDisableReason(cards_.DisableReason(thumbnail.Card->Id));
    thumbnail.SetChecked(cards_.IsSelected(thumbnail.Card->Id));
  }

  void OnSelectCard(CardThumbnailSwf& thumbnail) override {
    const MetaCard card = thumbnail.Card;
    // A long touch opens the card's details and leaves the selection alone.
    if (thumbnail.IsLongTouch()) return CardDetailFactory::PresentReference(card->Id, std::nullopt, nullptr);
    // Add and Release take the card by value because they can suspend at a dialog, when this
    // function and its local card are already gone.
    Run(cards_.IsSelected(card->Id) ? Release(card) : Add(card), OnFailure::STAY);
  }

  // --- Choosing

  Task<> Add(MetaCard card) {
    // A refused card is reported at once, before any question about its group.
    if (const CardDisableReason reason = cards_.DisableReason(card->Id); reason != OK) {
      ShowRefusal(reason);
      co_return;
    }
    std::vector<std::string> chosen(1, card->Id);
    // The group question is skipped when no unselected card of the same group remains.
    if (cards_.UnSelectedSameOriginalCardExists(*card)) {
      chosen = co_await SelectSameOriginalCards(card);
    }
    // Nothing enters cards_ until the dialogs are answered, so the selection does not change while
    // they are open.
    for (const std::string& id : chosen) cards_.Add(CurrentCatalogue().GetCardAt(id));
    UpdateCardBox();
  }

  // The card, and those of its group that he wants with it.
  Task<std::vector<std::string>> SelectSameOriginalCards(MetaCard card) {
    // The tapped card is in the result from the start, so each early return below still adds it
    // alone.
    std::vector<std::string> chosen(1, card->Id);
    if (const int answer =
            co_await Alert::Create(GROUP_TITLE, "選択した駒と同一性能の通常版駒および衣装替え駒をすべて選択しますか?",
                                   AlertLabel::POSITIVE, AlertLabel::NEGATIVE)
                .WaitUntilSelected();
        answer != AlertIndex::POSITIVE)
      co_return chosen;
    // The group is not filled up to the limit: if it is too large, none of the others are taken.
    if (cards_.TooManyOriginalCardIds(*card)) {
      co_await Alert::Create(GROUP_TITLE, words_.name + ("が" + NumberText(cards_.MaxCardCount())) +
                                              "体を超えるため他の通常版駒および衣装替え駒を選択できませんでした。")
          .WaitUntilSelected();
      co_return chosen;
    }
    // Refused cards are skipped one by one and do not stop the rest. If the second of three ids is
    // refused, its alert is shown, and the first and third are still added after it closes.
    for (const std::string& id : cards_.AllOriginalCardIds(*card)) {
      const CardDisableReason reason = cards_.DisableReasonInGroup(id);
      if (reason == OK) {
        chosen.push_back(id);
        continue;
      }
      co_await TellOfRefused(CurrentCatalogue().GetCardAt(id), WordsOf(reason));
    }
    co_return chosen;
  }

  static Task<> TellOfRefused(MetaCard card, RefusalWords words) {
    const std::vector<AlertButton> buttons(1, AlertButton::Close());
    const Handle<Alert> alert =
        co_await CardConfirmAlert::CreateAsync(words.title, words.message, std::move(card), true, buttons, nullptr);
    // Without an alert there is nothing to wait for, and the caller's loop moves on to the next
    // card.
    if (!alert) co_return;
    co_await alert->WaitUntilSelected();
  }

  // The counterpart of Add: the tapped card is released whatever the answer, and the others of its
  // group go with it only on a positive one. With no others chosen, no question is asked.
  Task<> Release(MetaCard card) {
    MetaCards released(1, card);
    const MetaCards others = cards_.FindOtherSameOriginalCards(*card);
    if (!others.empty()) {
      if (const int answer =
              co_await Alert::Create(
                  GROUP_TITLE, std::string("他の通常版駒および衣装替え駒をすべて") + words_.name + "から外しますか?",
                  AlertLabel::POSITIVE, AlertLabel::NEGATIVE)
                  .WaitUntilSelected();
          answer == AlertIndex::POSITIVE)
        released.insert(released.end(), others.begin(), others.end());
    }
    for (const MetaCard& each : released) cards_.Remove(each->Id);
    UpdateCardBox();
  }

  RefusalWords WordsOf(CardDisableReason reason) const {
    // REQUIRED exists in two enums: here it is the kind of list being edited, below it is the
    // reason for a refusal. On the required list every reason gets the same words, that the card
    // is banned.
    if (limitation_ == CardLimitation::REQUIRED)
      return {"使用禁止駒", "この駒は使用禁止駒に指定されているので編成指定できません。"};
    // Tested before the deck kind, so on a ban list for GLORY_MODE a card refused as REQUIRED is
    // still explained as required.
    if (reason == CardDisableReason::REQUIRED)
      return {"編成指定駒", "この駒は編成指定駒に指定されているので禁止指定できません。"};
    if (deckKind_ == DeckKind::GLORY_MODE)
      return {"グローリー専用禁止駒", "この駒はすでにグローリー専用禁止駒に指定されています。"};
    return {"シーズン期間中NG駒", "この駒はすでにシーズン期間中NG駒に指定されています。"};
  }

  void ShowRefusal(CardDisableReason reason) const {
    // These two reasons have alerts of their own and must be caught before WordsOf, which has no
    // words for them and would fall through to one of its other texts.
    if (reason == MAX_SELECTED) {
      AlertsFactory::CreateCantSelectForTooMany(words_.title, cards_.MaxCardCount());
    } else if (reason == CUP_REQUIRED_BAN) {
      AlertsFactory::CreateCupBanCard();
    } else {
      const RefusalWords words = WordsOf(reason);
      Alert::Create(words.title, words.message);
    }
  }

  // There is no minimum here, unlike the board picker: an empty selection is passed on as well,
  // which is how a limitation can be removed again.
  void Complete() {
    end_();
    completed_(cards_.SelectedCards());
  }

  const CardLimitation limitation_;
  const LimitationWords words_;
  const DeckKind deckKind_;
  CustomBattleCardSelectService cards_;
  const std::function<void(MetaCards)> completed_;
  const std::function<void()> end_;
  MetaCards all_;
  std::shared_ptr<CustomBattleSelectCardLimitationStatusView> status_;
};

}  // namespace

void PresentCardLimitationPicker(CardLimitationPicker picker) {
  // The captured picker is const inside this lambda, so the controller moves the cards and the
  // callback out of its own copy.
  PresentPicker([picker = std::move(picker)](DisplayObjectContainer& container, std::function<void()> end) {
    return std::make_shared<CustomBattleCardLimitationCardBoxViewController>(container, picker, std::move(end));
  });
}

}  // namespace game
