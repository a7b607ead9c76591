// Deck codes: a deck is turned into one, which is copied or shared, and one is turned back into its cards.
#pragma once

#include <functional>

#include "engine/draw/rectangle.h"
#include "engine/run/task.h"
#include "game/models/decks/deck_recipe.h"

namespace game::DeckCodes {

struct Source {
  CardDeck deck;
  Rectangle shareRect;                                 // where the screen shows it
  bool isFromTopDeck;                                  // of the database
  std::function<void(bool isVisible)> showControls{};  // they are hidden while the picture is taken
};

// These two fail with an APIErrorException.
Task<> Issue(Source source);
// The player is told of cards that we do not know. A code without any that we know is a failure.
Task<DeckRecipeModel> Load(std::string code);

void Copy(const std::string& code);  // and says so
std::string ShareText(const CardDeckModel& deck, bool isFromTopDeck, const std::string& code);
DeckRecipePreviewService PreviewService();

}  // namespace game::DeckCodes
