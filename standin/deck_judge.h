// Whether a deck may fight online. It is judged here by the servers' own count, whatever the client has made of it.
#pragma once

#include <string>
#include <vector>

#include "standin/catalog.h"

namespace standin {

// `cardIds` has the leader first, and `rule` the members with which answers tell it. Refuses a deck for the first rule
// that it breaks.
void JudgeDeck(const Catalog& catalog, const std::vector<std::string>& cardIds, const JsonNode& rule);

bool HasTooManyCopies(const Catalog& catalog, const std::vector<std::string>& cardIds, const JsonNode& rule);
int CostUnder(const JsonNode& rule, const CardDTO& card);  // less what the rule cuts
JsonNode RuleOfKind(const Catalog& catalog, std::string_view deckKind);

}  // namespace standin
