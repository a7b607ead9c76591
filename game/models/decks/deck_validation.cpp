/*
 * Checks decks against the rules of their kind and turns the broken rules into reasons, texts and
 * marks on cards. Small predicates each test one rule; GetIncompleteReasons gathers them for a
 * whole deck, and the card warnings ask several of the same predicates about one card. Copy limits
 * are counted over a card list that the caller picks, either the deck's own cards or those of its
 * whole group. On top of this, the specifications decide whether a deck may be played, saved,
 * removed or used in a group. Apart from the decks and locked numbers given to a series
 * specification, nothing is stored, so results follow the decks as they are at the call.
 */
#include "game/models/decks/deck_validation.h"

#include <algorithm>

#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "game/base/lists.h"
#include "game/definitions/decks/deck_definition.h"
#include "game/models/decks/deck_types.h"

namespace game {
namespace {

using Card = const MetaCardModel&;
using Deck = const CardDeckModel&;
using Reason = IncompleteDeckReason;

// The values whose conditions hold, in their order.
template <class T>
std::vector<T> Those(std::initializer_list<std::pair<bool, T>> cases) {
  // The list is built in full before the first test, so each condition and each value is computed
  // even where its condition is false. A condition therefore cannot rely on an earlier one to
  // guard it.
  std::vector<T> values;
  for (const auto& [holds, value] : cases) {
    if (holds) values.push_back(value);
  }
  return values;
}

int CountCopies(const MetaCards& cards, Card card, const MetaCardModel* without = nullptr) {
  // `without` is matched by address, not by id: it must be the very object in the list, or it is
  // counted like the others.
  return static_cast<int>(std::ranges::count_if(
      cards, [&](const MetaCard& other) { return other.get() != without && other->RootCardId == card.RootCardId; }));
}

int CountItself(const MetaCards& cards, Card card) {
  return static_cast<int>(std::ranges::count(cards, card.UqId, &MetaCardModel::UqId));
}

}  // namespace

namespace LegacyCardLimitCountRule {

bool IsSameCardLimitAlready(const MetaCards& cards, Card card) {
  const auto first = std::ranges::find(cards, card.RootCardId, &MetaCardModel::RootCardId);
  // The cards are already in the list, so reaching the limit is still fine: with a limit of 3, 3
  // copies pass and 4 do not. The limit is read from the first copy found, and a card with no copy
  // in the list passes.
  return first != cards.end() && (CountCopies(cards, card) > (*first)->DeckLimitCount || CountItself(cards, card) > 1);
}

bool IsInvalidSameCardLimit(const MetaCards& cards, const MetaCardModel* before, Card after) {
  const int copies = CountCopies(cards, after, before);
  // `after` is not counted yet, so here reaching the limit is too much: with a limit of 3 and 3
  // copies, a fourth is refused, but it may replace one of them, as 2 remain. Without any copy
  // this test passes whatever the limit.
  if (copies > 0 && copies >= after.DeckLimitCount) return true;
  // A card may take its own place; otherwise the same card must not be in the list a second time.
  return !(before && before->UqId == after.UqId) && CountItself(cards, after) > 0;
}

int GetRestDeckLimit(const MetaCards& cards, Card card) {
  // A list that is already over the limit gives 0, not a negative number: a limit of 2 with 3
  // copies is 2 - 3 = -1, raised to 0.
  return std::max(0, card.DeckLimitCount - CountCopies(cards, card));
}

}  // namespace LegacyCardLimitCountRule

namespace TotalSameCardLimitDeckValidator {

MetaCards GetAllCards(const CardDecks& all, Deck target, const MetaCardModel* before) {
  MetaCards cards;
  for (const CardDeck& deck : all) {
    // The listed deck with the number of `target` is skipped and the cards of `target` itself are
    // used, so changes not yet in the list count and no card is counted twice.
    if (deck->No != target.No) std::ranges::move(deck->Cards(), std::back_inserter(cards));
  }
  std::ranges::move(target.Cards(), std::back_inserter(cards));
  // Found by address, and one entry at most is removed. The search runs over the joined cards, so
  // the first match may come from another deck.
  const auto leaving = std::ranges::find(cards, before, &MetaCard::get);
  if (leaving != cards.end()) cards.erase(leaving);
  return cards;
}

bool IsSameCardLimit(const CardDecks& all, Deck target, const MetaCardModel* before, Card after) {
  // `before` is passed on although one entry of it is gone: the rule also needs it to let a card
  // take its own place, and to leave out further entries of the same object.
  return LegacyCardLimitCountRule::IsInvalidSameCardLimit(GetAllCards(all, target, before), before, after);
}

int GetRestDeckLimit(const CardDecks& all, Deck target, Card card) {
  return LegacyCardLimitCountRule::GetRestDeckLimit(GetAllCards(all, target, nullptr), card);
}

bool IsBusy(const CardDecks& all, Deck target, const MetaCardModel* before, Card after) {
  // The place that `before` leaves no longer counts, so swapping a card for itself is not busy
  // unless another entry has its id.
  return CountItself(GetAllCards(all, target, before), after) > 0;
}

}  // namespace TotalSameCardLimitDeckValidator

namespace DeckValidationService {

std::vector<Reason> GetIncompleteReasons(Deck deck, const MetaCards& sameLimitCards) {
  const DeckRuleModel& rule = deck.PrimaryDeckRule();
  const MetaCards cards = deck.Cards();
  const std::vector<std::string> cardIds = deck.DeckCardIds();
  const auto isOverLimit = [&](const MetaCard& card) {
    // Just the cards of this deck are tested, though they are counted over the wider list: an
    // excess among other decks that does not touch a card here gives no reason.
    return LegacyCardLimitCountRule::IsSameCardLimitAlready(sameLimitCards, *card);
  };
  // Reasons add up, in this order, rather than stopping at the first, so an empty deck can carry
  // several. The rarity rules are left out under an Ikusa rule, and OTHER_TYPE is asked of the
  // deck's kind, not of its primary rule.
  return Those<Reason>({
      {deck.IsEmpty(), Reason::EMPTY},
      {deck.IsShortCard(), Reason::SHORT_CARD},
      {IsCostOver(deck), Reason::COST_OVER},
      {!deck.GetLeaderCard(), Reason::LEADER_CARD},
      {IsIncludeBanCards(deck), Reason::BAN_CARD_ID},
      {IsInvalidDeckType(deck), Reason::DECK_TYPE},
      {std::ranges::any_of(cards, isOverLimit), Reason::DECK_LIMIT_COUNT},
      {IsInvalidLeaderOnly(deck), Reason::LEADE_ONLY},
      {rule.AuraLimitCount.IsViolate(cards), Reason::AURA_LIMIT},
      {!rule.IsIkusaRule && !ViolateRarityRules(deck).empty(), Reason::RARITY_RULE},
      {deck.KindInfo()->DeckRule.OtherTypeDeck.Violate(cards), Reason::OTHER_TYPE},
      {rule.LimitCardPairRule.IsInvalidSameCardPair(cards), Reason::SAME_CARD_PAIR},
      {!rule.RequiredCardRule.CanJoin(cardIds), Reason::REQUIRED},
      {rule.IsNotExistsIkusaSeasonCard(cardIds), Reason::SEASON_CARD_EMPTY},
      {rule.IsIkusaRarityRule(cards), Reason::SHORT_S_RARE},
  });
}

MetaCards SameLimitCards(Deck deck, const CardDeckListModel* list) {
  // Without a list there is no group to count over, so the deck's own cards are used even for a
  // kind that counts in total.
  return list && DeckDefinition::IsTotalSameCardLimitDeck(deck.Kind()) ? list->AllCards() : deck.Cards();
}

bool IsCostOver(Deck deck) {
  // A total equal to the maximum is allowed.
  return deck.GetCostTotal() > deck.GetMaxCost();
}

bool IsInvalidDeckType(Deck deck) {
  return !deck.PrimaryDeckRule().IsValidDeckType(DeckTypeSpecification::GetDeckType(deck));
}

bool IsIncludeBanCards(Deck deck) {
  return std::ranges::any_of(deck.DeckCards(),
                             [&](const DeckCardModel& entry) { return IsBanCard(deck, entry.Card->Id); });
}

bool IsInvalidLeaderOnly(Deck deck) {
  return std::ranges::any_of(deck.DeckCards(),
                             [&](const DeckCardModel& entry) { return IsViolateLeaderOnly(deck, *entry.Card); });
}

std::vector<DeckRarityRule> ViolateRarityRules(Deck deck) {
  return deck.PrimaryDeckRule().RarityRules.GetViolateRules(deck.Cards());
}

bool IsBanCard(Deck deck, std::string_view cardId) {
  return deck.KindInfo()->DeckRule.IsBanCardId(cardId) || deck.PrimaryDeckRule().IsBanCardId(cardId);
}

bool IsViolateLeaderOnly(Deck deck, Card card) {
  // The leader is told by its unique id but the rule by the card id, so a second card with the
  // leader's card id breaks the rule when it stands outside the lead.
  return deck.LeaderCardUqId() != card.UqId && deck.PrimaryDeckRule().LeaderOnlyRule.IsTarget(card.Id);
}

bool ValidateMaxCost(Deck deck, const MetaCardModel* before, Card after, int maxCost) {
  // Compares the total after the change: 100 with a card of 8 replaced by one of 10 gives 102,
  // which passes for a maximum of 102. With no `before` the full cost is added.
  return deck.GetCostTotal() - (before ? before->Cost : 0) + after.Cost <= maxCost;
}

}  // namespace DeckValidationService

std::vector<Reason> DeckIncompletionService::Reasons(Deck deck, const CardDeckListModel& list) {
  return DeckValidationService::GetIncompleteReasons(deck, DeckValidationService::SameLimitCards(deck, &list));
}

namespace DeckIncompleteReasonDefinition {
namespace {

// Also serves as a marker: RotationLabelLinkageNames compares descriptions with it to choose the
// common label, so a reason given this text shares that label.
constexpr std::string_view RULE_BROKEN = "デッキルール未達成";

std::string WrongTypeLine(const std::vector<DeckType>& allowed) {
  std::vector<std::string> names;
  for (DeckType type : allowed) names.emplace_back(DeckDefinition::Name(type));
  return Join(names, "、") + (names.size() > 1 ? "のいずれでもない" : "でない");
}

std::vector<std::string> AlertLines(Deck deck, const Reasons& reasons) {
  using namespace DeckValidationService;
  const DeckRuleModel& rule = deck.PrimaryDeckRule();
  std::vector<std::string> lines;
  const auto add = [&](bool holds, const std::string& line) {
    if (holds) lines.push_back("・" + line);
  };
  // Cost, type and bans are tested on the deck again, while the other lines follow `reasons`. Both
  // should describe the same state of the deck, or the message mixes two states.
  add(IsCostOver(deck), "コストオーバー");
  add(IsInvalidDeckType(deck), WrongTypeLine(rule.TargetDeckTypes));
  add(IsIncludeBanCards(deck), "使用禁止の駒が含まれている");
  add(Holds(reasons, Reason::LEADE_ONLY), "リーダー以外に指定できない駒をリーダー以外にした");
  add(Holds(reasons, Reason::AURA_LIMIT),
      Format("オーラスキル枚数制限{0}枚を超過した", {NumberText(rule.AuraLimitCount.LimitCount)}));
  // One line for each broken rule, so the single reason RARITY_RULE can give several.
  for (const DeckRarityRule& broken : ViolateRarityRules(deck))
    add(Holds(reasons, Reason::RARITY_RULE), "「" + broken.Description() + "」を超過した");
  add(Holds(reasons, Reason::OTHER_TYPE), "その他デッキ");
  add(Holds(reasons, Reason::SAME_CARD_PAIR), "同デッキ使用制限された駒が含まれている");
  add(Holds(reasons, Reason::REQUIRED), "編成指定の駒が含まれていない");
  add(Holds(reasons, Reason::SEASON_CARD_EMPTY), "S以上の駒のうち1枚は季節駒になっていない");
  add(Holds(reasons, Reason::SHORT_S_RARE), "「S,S+は2体必須」を満たしていない");
  return lines;
}

}  // namespace

bool RegistableReason(Reason reason) {
  // These two block saving; UnregisterableReasons erases every reason for which this is true and
  // keeps the rest of the list.
  return reason != Reason::EMPTY && reason != Reason::LEADER_CARD;
}

std::string_view Description(Reason reason) {
  switch (reason) {
    case Reason::OK:
    case Reason::LEADER_CARD:
      return "";
    case Reason::EMPTY:
    case Reason::SHORT_CARD:
      return "駒数不足";
    case Reason::COST_OVER:
      return "コストオーバー";
    case Reason::OTHER_TYPE:
      return "その他デッキ使用不可";
    default:
      return RULE_BROKEN;
  }
}

std::vector<std::string> Descriptions(const Reasons& reasons) {
  std::vector<std::string> texts;
  for (Reason reason : reasons) {
    const std::string text(Description(reason));
    // Several reasons share a text, which is shown once: EMPTY and SHORT_CARD together give a
    // single line.
    if (!text.empty() && !Holds(texts, text)) texts.push_back(text);
  }
  return texts;
}

std::vector<std::string> RotationLabelLinkageNames(const Reasons& reasons) {
  std::vector<std::string> names;
  // An empty deck shows no label at all, whatever else is wrong with it.
  if (Holds(reasons, Reason::EMPTY)) return names;
  for (Reason reason : reasons) {
    // Reasons with the general text fall together: BAN_CARD_ID and AURA_LIMIT both become
    // IncompleteReason_RULE_VIOLATION, kept once, while the others keep a name of their own.
    const std::string name =
        "IncompleteReason_" + std::string(Description(reason) == RULE_BROKEN ? "RULE_VIOLATION" : EnumName(reason));
    if (!Description(reason).empty() && !Holds(names, name)) names.push_back(name);
  }
  return names;
}

std::optional<std::string> GetReasonsAlertTitle(const Reasons& reasons) {
  if (reasons.empty()) return std::nullopt;
  // The cost title needs COST_OVER as the sole reason; with a second one the general title is
  // used.
  return std::string(reasons == Reasons{Reason::COST_OVER} ? Description(Reason::COST_OVER) : RULE_BROKEN);
}

std::string GetReasonsAlertMessage(Deck deck, const Reasons& reasons) {
  const std::vector<std::string> lines = AlertLines(deck, reasons);
  // Some reasons, such as SHORT_CARD, have no line. If nothing but those is left, the plain
  // question is asked, as for a deck without reasons.
  if (reasons.empty() || lines.empty()) return "デッキを保存しますか？";
  return Format("このデッキは\n{0}\n状態です。\nこのままではこの{1}では使用できませんが、このまま保存しますか？",
                {Join(lines, "\n"), DeckDefinition::IsNormalDeck(deck.Kind()) ? "イベント" : "バトル"});
}

}  // namespace DeckIncompleteReasonDefinition

namespace DeckCardWarningService {

std::vector<std::vector<CardWarningReason>> ReasonsMap(Deck deck, const CardDeckListModel* list) {
  // Collected once for the whole deck, since it may join the cards of all decks in the list.
  const MetaCards sameLimitCards = DeckValidationService::SameLimitCards(deck, list);
  std::vector<std::vector<CardWarningReason>> reasons;
  for (const DeckCardModel& entry : deck.DeckCards()) reasons.push_back(Reasons(deck, sameLimitCards, *entry.Card));
  return reasons;
}

std::vector<CardWarningReason> Reasons(Deck deck, const MetaCards& sameLimitCards, Card card) {
  using enum CardWarningReason;
  const DeckRuleModel& rule = deck.PrimaryDeckRule();
  const MetaCards cards = deck.Cards();
  return Those<CardWarningReason>({
      {LegacyCardLimitCountRule::IsSameCardLimitAlready(sameLimitCards, card), SAME_CARD_LIMIT},
      {DeckValidationService::IsBanCard(deck, card.Id), BAN},
      {DeckValidationService::IsViolateLeaderOnly(deck, card), LEADER_ONLY},
      {rule.AuraLimitCount.IsViolate(&card, card, cards), AURA_LIMIT},
      {!rule.RarityRules.GetViolateRules(&card, card, cards).empty(), RARITY_RULE},
      {rule.LimitCardPairRule.IsSameCardPairAlready(cards, card), SAME_CARD_PAIR},
  });
}

}  // namespace DeckCardWarningService

// --- What a deck may be used for

CardDeck IDeckUsableSpecification::FirstOf(const CardDecks& decks) const {
  // Usable is virtual, so the search follows the rule of the derived class; the order of the list
  // decides between several usable decks.
  const auto found = std::ranges::find_if(decks, [this](const CardDeck& deck) { return Usable(*deck); });
  return found == decks.end() ? nullptr : *found;
}

bool DeckUsableSpecification::Usable(Deck deck) const {
  // A trial deck is held to its cost alone and need not be complete.
  return deck.IsTrialDeck() ? !DeckValidationService::IsCostOver(deck) : deck.IsCompletion();
}

bool BOGameDeckUsableSpecification::InvalidBORule(Deck deck) const {
  const DeckType type = DeckTypeSpecification::GetDeckType(deck);
  return std::ranges::any_of(lockedDeckNos_, [&](int no) {
    const auto locked = std::ranges::find(decks_, no, &CardDeckModel::No);
    // A locked number that is not among the decks counts as type UNKNOWN, and so rules out every
    // deck of no type.
    return no == deck.No ||
           type == (locked == decks_.end() ? DeckType::UNKNOWN : DeckTypeSpecification::GetDeckType(**locked));
  });
}

bool BOGameDeckUsableSpecification::Usable(Deck deck) const {
  // The base call is qualified: a plain Usable(deck) would come back here without end.
  return !InvalidBORule(deck) && DeckUsableSpecification::Usable(deck);
}

std::optional<std::string> BOGameDeckUsableSpecification::UnusableCustomReason(Deck deck) const {
  // Speaks for the series rule alone: a deck that is merely incomplete gets no text here, though
  // Usable refuses it.
  if (InvalidBORule(deck)) return "このバトルでは\nこのデッキを選ぶことは\nできません。";
  return std::nullopt;
}

std::vector<Reason> DeckRegistableSpecification::UnregisterableReasons(Deck deck) {
  std::vector<Reason> reasons = deck.GetIncompleteReasons();
  std::erase_if(reasons, DeckIncompleteReasonDefinition::RegistableReason);
  return reasons;
}

bool DeckRemovableSpeficication::Removable(Deck deck) {
  // The number matters for normal decks only: normal deck 1 stays, while deck 1 of another kind
  // can go if it is neither empty nor a trial deck.
  return !deck.IsEmpty() && !deck.IsTrialDeck() && (!DeckDefinition::IsNormalDeck(deck.Kind()) || deck.No > 1);
}

namespace DeckGroupUsableSpecification {
namespace {

// Their short names.
std::vector<std::string> MissingTypes(const CardDeckListModel& group) {
  std::vector<std::string> names;
  // This order is also the order of the names in the message.
  for (DeckType type : {DeckType::COMBINATION, DeckType::CONTROL, DeckType::BEATDOWN, DeckType::DECK}) {
    const auto isOfType = [type](const CardDeck& deck) { return DeckTypeSpecification::GetDeckType(*deck) == type; };
    if (std::ranges::none_of(group.AllDecks(), isOfType)) names.emplace_back(DeckDefinition::ShortName(type));
  }
  return names;
}

}  // namespace

std::vector<DeckGroupUnusableReason> UnusableReasons(const CardDeckListModel& group) {
  using enum DeckGroupUnusableReason;
  const auto isIncomplete = [&](const CardDeck& deck) {
    // OTHER_TYPE does not make a deck incomplete here, because decks of no type have a reason of
    // their own below.
    return std::ranges::any_of(DeckIncompletionService::Reasons(*deck, group),
                               [](Reason reason) { return reason != Reason::OTHER_TYPE; });
  };
  const auto isOfNoType = [](const CardDeck& deck) { return DeckTypeSpecification::IsOtherDeck(*deck); };
  return Those<DeckGroupUnusableReason>({
      {!MissingTypes(group).empty(), ALL_DECK_TYPE_REQUIRED},
      {std::ranges::any_of(group.AllDecks(), isIncomplete), INCOMPLETE_DECK},
      {std::ranges::any_of(group.AllDecks(), isOfNoType), INCLUDE_OTHER_TYPE},
  });
}

std::vector<std::string> UnusableReasonDescriptions(const CardDeckListModel& group) {
  using enum DeckGroupUnusableReason;
  const std::vector<DeckGroupUnusableReason> reasons = UnusableReasons(group);
  // The missing types are worked out again for the text, as the reasons hold no names.
  return Those<std::string>({
      {Holds(reasons, ALL_DECK_TYPE_REQUIRED), Join(MissingTypes(group), "・") + "デッキ不足"},
      {Holds(reasons, INCOMPLETE_DECK), "デッキルール未達成"},
      {Holds(reasons, INCLUDE_OTHER_TYPE), "その他デッキ不可"},
  });
}

}  // namespace DeckGroupUsableSpecification
}  // namespace game
