// The filter menus of the lists of cards: their groups, and which list has which of them.
#pragma once

#include <functional>
#include <optional>

#include "game/models/cards/card_box_state.h"
#include "game/models/decks/deck_list.h"
#include "game/ui/menus/menu_entries.h"

namespace game {

class CardBoxSummary;
class DeckStore;
struct SkillSearchDTO;

using CardFilterGroup = std::shared_ptr<AbstractFilterInfo<MetaCard>>;
using SharedCards = std::shared_ptr<const MetaCards>;  // a screen's own list, as it is at each filtering; may be null

// What the group of the cost asks at each filtering.
struct EditedDeckCost {
  std::function<CardDeck()> EditingDeck;
  std::function<MetaCard()> ReplacedCard;  // may give null
  std::function<int()> MaxCost;
};

// --- The groups

CardFilterGroup CardFilterInfoTribe();
CardFilterGroup CardFilterInfoRarity();  // gives the rarest first
CardFilterGroup CardFilterInfoSkillType(const std::vector<SkillSearchDTO>& rows, bool isCombo);
CardFilterGroup CardFilterInfoCardType(CardBoxStateType type);
CardFilterGroup CardFilterInfoDeck(const CardDeckList& list);  // as its decks are now; null raises
// A group for each set of decks, one level further down. Deck d of set g is remembered as g * (decks in a set) + d.
CardFilterGroup CardFilterInfoRoyalDeckGroup(const std::vector<CardDeckList>& groups);
CardFilterGroup CardFilterInfoEvolutionType();
CardFilterGroup CardFilterInfoGeneral();
CardFilterGroup CardFilterInfoSkill(MetaCard target);  // materials that raise its skills
CardFilterGroup CardFilterInfoPosession(const CardBoxSummary& summary);
CardFilterGroup CardFilterInfoCost(EditedDeckCost deck);
CardFilterGroup CardFilterInfoCardBank(CardBoxStateType type, SharedCards selected);
CardFilterGroup CardFilterInfoCardSale(CardBoxStateType type, SharedCards selected);

class CardFilterInfoList final : public FilterInfoList<MetaCard>, public ICardFilterList {
 public:
  using FilterInfoList::Filter;
  MetaCards Filter(const MetaCards& cards, std::string_view nameSearchText, CardSort key,
                   const FirstSort& firstSort) const override;
  std::optional<int> GetCostFilterIndex() const;
};

using CardFilterList = std::shared_ptr<CardFilterInfoList>;

namespace MasterSkillSearchDTOFactory {
std::vector<SkillSearchDTO> Create();  // those released by now
}

// `checked` is what the list remembers; it counts only when it has as many groups as the new menu.
namespace CardFilterFactory {

using Checked = const IFilterInfoList::State&;

CardFilterList CreateCardBox(const DeckStore& store, Checked checked, CardBoxStateType type);
CardFilterList CreateEvolutionCardBox(const DeckStore& store, Checked checked, CardBoxStateType type);
CardFilterList CreateCardBankDepositCardBox(const DeckStore& store, Checked checked, CardBoxStateType type,
                                            SharedCards selected);
CardFilterList CreateCardBankWithdrawCardBox(Checked checked, CardBoxStateType type);
CardFilterList CreatePowerUpMaterialCardBox(MetaCard target, const DeckStore& store, Checked checked,
                                            CardBoxStateType type);
CardFilterList CreateShopCard(Checked checked);
CardFilterList CreateHelperEdit(const DeckStore& store, Checked checked, CardBoxStateType type);
CardFilterList CreateEventNotification(Checked checked);
CardFilterList CreateRentalRequest(const CardBoxSummary& summary, Checked checked);
CardFilterList CreateRentalLend(Checked checked);
CardFilterList CreateReference(Checked checked);
CardFilterList CreateSaleCardBox(const DeckStore& store, Checked checked, CardBoxStateType type, SharedCards selected);
CardFilterList CreateDeck(const DeckStore& store, Checked checked, CardBoxStateType type, EditedDeckCost deck);

}  // namespace CardFilterFactory
}  // namespace game
