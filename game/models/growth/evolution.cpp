/*
 * Models what each possible evolution of a card costs and tells whether it can be done now. A form
 * has two lists of needs, the usual and the general one, and a flag chooses between them. The
 * counts come from the server and are then adjusted here when cards are won or sold or an item's
 * number changes. Chosen cards are kept apart from the counts, so owning enough and having picked
 * enough are separate questions, which the validator joins with the card's level into one reason.
 */
#include "game/models/growth/evolution.h"

#include <algorithm>
#include <bit>
#include <tuple>

#include "game/models/decks/deck_store.h"
#include "game/models/profile/login_user.h"

namespace game {

namespace {

// The notes in DowngradePlusText have 25 written in their text, so they must be changed together
// with this.
constexpr int PLUS_KEPT_BY_LESSER_FORMS = 25;

EvolutionCardModel::NeedItems ReadNeedItems(const JsonNode& array, double now) {
  EvolutionCardModel::NeedItems items;
  for (const JsonNode& item : array.Items()) items.push_back(std::make_shared<EvolutionNeedItemModel>(item, now));
  return items;
}

}  // namespace

std::string_view CardEvolutionDefinition::Name(EvolutionType type) {
  using enum EvolutionType;
  // A combination of kinds matches none of these and gives an empty name.
  return type == NORMAL ? "進化" : type == COMBAT ? "闘化" : type == HYPER ? "超化" : "";
}

int CardEvolutionDefinition::ToNum(EvolutionType type) {
  // The bit width is the place of the highest bit: 1 gives 1, 2 gives 2, 4 gives 3, and 0 gives 0.
  return static_cast<int>(std::bit_width(static_cast<unsigned>(type)));
}

// --- What it takes

EvolutionNeedItemModel::EvolutionNeedItemModel(const JsonNode& node, double now)
    : NeedCount(AppModel::ParseJSONValue(node, "need_count", 0)), Count(AppModel::ParseJSONValue(node, "count", 0)) {
  // For another type both pointers stay null, and no card can be chosen for the need.
  const std::string_view type = node["item_type"].Value();
  if (type == "card") Card = MetaCardModel::FromMaster(node);
  if (type == "evoitem") EvoItem = std::make_shared<EvoItemModel>(node, 0, now);
}

bool EvolutionNeedItemModel::IsReadyCompleted() const {
  // For an item the count is enough. Cards must be picked one by one, and exactly as many as
  // needed: three picked for a need of two is not ready.
  return !IsShort() && (EvoItem || std::ssize(SelectedCards) == NeedCount);
}

bool EvolutionNeedItemModel::Buyable(double now) const {
  // An item is offered for sale only while there are too few of it.
  return EvoItem && EvoItem->Buyable(now, true) && IsShort();
}

void EvolutionNeedItemModel::ChangeCount(int count) {
  Count = count;
  // The item carries a count of its own, which would otherwise still show the old number.
  if (EvoItem) EvoItem->Count = count;
}

MetaCard EvolutionNeedItemModel::GetDisplayCard() const {
  if (SelectedCards.empty()) return Card;
  // The card of the lowest level is shown, then of the lowest rarity. If those are equal, a card
  // from the box comes before one from the bank, because false sorts before true.
  return *std::ranges::min_element(SelectedCards, {}, [](const MetaCard& card) {
    return std::tuple(card->Level, card->RarityType(), card->HasCardBankUqId());
  });
}

bool EvolutionNeedItemModel::ValidateMaterialCard(const MetaCardModel& material) const {
  if (!Card) return false;
  if (material.Id == Card->Id) return true;
  // If the needed card's state is UNKNOWN, the forms it evolves into are accepted too. It does not
  // work the other way: a need for an evolved form does not take the card it came from.
  return Card->EvolutionState == EvolutionType::UNKNOWN &&
         std::ranges::count(Card->EvolutionCards, material.Id, &EvolutionTypeModel::CardId) > 0;
}

void EvolutionNeedItemModel::AddSelectedCard(const MetaCard& material) {
  // A card that does not fit or is already chosen is passed over silently. The number is not
  // limited here; IsReadyCompleted compares it.
  if (ValidateMaterialCard(*material) && std::ranges::count(SelectedCards, material->UqId, &ICard::UqId) == 0)
    SelectedCards.push_back(material);
}

void EvolutionNeedItemModel::RemoveSelectedCard(std::string_view uqId) {
  // The id is copied because the view may point into a card that is released during the removal.
  std::erase_if(SelectedCards, [gone = std::string(uqId)](const MetaCard& card) { return card->UqId == gone; });
}

// --- What it can become

EvolutionCardModel::EvolutionCardModel(const JsonNode& node, double now)
    : Card(MetaCardModel::FromMaster(node)),
      EvoType(AppModel::ParseEnum(node, "evolution_type", EvolutionType::UNKNOWN)),
      needItems_(ReadNeedItems(node["need_item"], now)),
      needGeneralItems_(ReadNeedItems(node["need_general_item"], now)) {}

bool EvolutionCardModel::HasAllNeedItems(bool isGeneralEvolution) const {
  // The general way is checked for being open first, since an empty list of needs would pass the
  // test below.
  return (!isGeneralEvolution || GeneralEvolutionEnabled()) &&
         std::ranges::none_of(GetNeedItems(isGeneralEvolution), &EvolutionNeedItemModel::IsShort);
}

bool EvolutionCardModel::IsEvolutionReadyCompleted(bool isGeneralEvolution) const {
  return HasAllNeedItems(isGeneralEvolution) &&
         std::ranges::all_of(GetNeedItems(isGeneralEvolution), &EvolutionNeedItemModel::IsReadyCompleted);
}

std::string EvolutionCardModel::DowngradePlusText(const MetaCardModel& targetCard) const {
  const bool isLesserForm = EvoType == EvolutionType::NORMAL || EvoType == EvolutionType::COMBAT;
  // Plus values are cut only on the way from a HYPER form to a NORMAL or COMBAT one.
  if (targetCard.EvolutionState != EvolutionType::HYPER || !isLesserForm) return "";
  std::string notes;
  if (targetCard.HPPlus > PLUS_KEPT_BY_LESSER_FORMS) notes += "\n※HPプラス値は25に減少します。";
  if (targetCard.AttackPlus > PLUS_KEPT_BY_LESSER_FORMS) notes += "\n※ATKプラス値は25に減少します。";
  // The extra line break sets the notes apart from the text before them. With 30 on HP and 20 on
  // attack, only the HP note appears.
  return notes.empty() ? notes : "\n" + notes;
}

EvolutionCheckModel::EvolutionCheckModel(const JsonNode& node, double now) : BaseCardId(node["base_card_id"].Value()) {
  for (const JsonNode& card : node["evolution_card"].Items()) EvolutionCards.emplace_back(card, now);
}

EvolutionType EvolutionCheckModel::GetAllEvolutionPossibilityCheck() const {
  EvolutionType kinds = EvolutionType::UNKNOWN;
  for (const EvolutionCardModel& card : EvolutionCards) {
    // Either way of evolving is enough for a kind to count. The kinds are joined as bits, so the
    // answer can hold several at once.
    if (card.HasAllNeedItems(false) || card.HasAllNeedItems(true)) kinds = kinds | card.EvoType;
  }
  return kinds;
}

void EvolutionCheckModel::ChangeEvoItemCount(std::string_view evoItemId, int newCount) {
  // Several forms can need the same item, so all of them get the new number. The cards are const
  // here, but their needs are reached through pointers and can be changed.
  for (const EvolutionCardModel& card : EvolutionCards) {
    for (const bool isGeneral : {false, true}) {
      for (const auto& need : card.GetNeedItems(isGeneral)) {
        if (need->EvoItem && need->EvoItem->Id == evoItemId) need->ChangeCount(newCount);
      }
    }
  }
}

void EvolutionCheckModel::UpdateNewCard(const MetaCardModel& newCard) {
  for (const EvolutionCardModel& card : EvolutionCards) {
    // The test's answer is added as 1 or 0, so a card that fits several needs raises the count of
    // each.
    for (const auto& need : card.GetNeedItems(false)) need->Count += need->ValidateMaterialCard(newCard);
  }
}

void EvolutionCheckModel::RemoveSaledCard(const MetaCardModel& sold) {
  for (const EvolutionCardModel& card : EvolutionCards) {
    for (const auto& need : card.GetNeedItems(false)) {
      need->Count -= need->ValidateMaterialCard(sold);
      // A sold card can no longer be spent, so it leaves the chosen ones as well as the count.
      need->RemoveSelectedCard(sold.UqId);
    }
  }
}

// --- The rules

EvolveDisableReason EvolutionValidator::GetEvolutionDisableReason(bool isGeneralEvolution,
                                                                  const MetaCardModel& baseCard,
                                                                  const EvolutionCardModel& target) {
  using enum EvolveDisableReason;
  // This is worked out before the level is looked at, because a card below its highest level gets
  // a different reason when materials are short too.
  const bool isHeld = target.HasAllNeedItems(isGeneralEvolution);
  if (!baseCard.IsMaxLevel()) return isHeld ? MAX_LEVEL : MAX_LEVEL_AND_SHORT_NEED_ITEMS;
  if (!isHeld) return SHORT_NEED_ITEMS;
  // Enough is owned at this point, so the one thing that can still be open is the choice of cards.
  return target.IsEvolutionReadyCompleted(isGeneralEvolution) ? OK : SELECT_NEED_ITEMS;
}

std::string EvolutionValidator::GetCautionMessageWhenMaterialSelected(const MetaCardModel& card,
                                                                      const IDeckStore& deckStore,
                                                                      const LoginUserModel& user) {
  std::string caution;
  // A card from the bank gets no warning, and the deck, helper and plus values are not looked at.
  if (card.HasCardBankUqId()) return caution;
  if (const auto deck = deckStore.FirstDeckNameContainingCard(card)) caution += *deck + "で使用中です。\n";
  if (user.Helper && user.Helper->IsExist(card)) caution += "助っ人駒に指定中です。\n";
  if (card.HPPlus > 0 || card.AttackPlus > 0) caution += "この駒にはプラス値が付与されています。\n";
  return caution;
}

CardBoxState EvolutionNeedItemCardBoxState(MetaCard targetCard,
                                           std::shared_ptr<const EvolutionNeedItemModel> targetNeedItem) {
  CardBoxState state;
  // The filter owns both pointers, so they live as long as the state does. The card to be evolved
  // is left out even if it would fit, as it cannot be its own material.
  state.Belongs = [target = std::move(targetCard), need = std::move(targetNeedItem)](const MetaCardModel& card) {
    return card.UqId != target->UqId && need->ValidateMaterialCard(card);
  };
  return state;
}

}  // namespace game
