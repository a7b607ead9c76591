// What the paths of the decks and those of the warehouse share.
#pragma once

#include <string>
#include <vector>

#include "standin/call.h"

namespace standin::Decks {

inline constexpr std::size_t CAPACITY = 16;

// --- What a request names by "deck_kind", "group_no" and "deck_no"

OwnedDeck& Named(Call& call);
std::vector<OwnedDeck*> NamedGroup(Call& call);  // by their numbers
// With which he looks for an opponent, its cards in full: one of his of that kind, by "deck_no", or a lent one.
JsonNode Brought(Call& call, std::string_view kind);
std::string GroupName(Call& call, int groupNo);  // empty: the client's own
void SetGroupName(Call& call, int groupNo, const std::string& name);

// What world/deck_kinds.json says of that kind. Its "rule_update" names the day of each month on which it may change.
JsonNode RuleOf(const Records& call, std::string_view kind);

// --- Cards that nobody owns

JsonNode CatalogueCard(const Catalog& catalog, const std::string& cardId);            // at its highest level
std::string TypeOf(const Catalog& catalog, const std::vector<std::string>& cardIds);  // as "control"

std::string CodeOf(const Call& call);  // "deck_recipe" as it was issued, however it was typed
// {"card": [ids], "deck_kind": ...} of a deck's code. An unknown code is refused.
JsonNode Recipe(Call& call, const std::string& code);

void AddStockStatus(Call& call, JsonNode& answer);  // "stock_deck" and "stock_deck_recipe"

}  // namespace standin::Decks
