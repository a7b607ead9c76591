// The steps that the screens of this feature share.
#pragma once

#include <optional>
#include <string>

#include "game/screens/decks/makers.h"
#include "game/ui/alerts/input_alerts.h"
#include "game/ui/cards/card_detail.h"

namespace game::DeckSteps {

// Gives the error of a request once the player has read it; nothing when all went well.
Task<std::optional<APIError>> TellingErrors(Task<> task);

// ABANDONED: the deck cannot be set any more, and its editor closes. Errors have been told.
enum class Registration { DONE, FAILED, ABANDONED };
Task<Registration> Register(Task<> request);

// --- Asking

Task<bool> Confirmed(Alert& question);

struct Typed {
  std::string text;
  bool isChecked;
};
// Nothing unless the alert is completed.
Task<std::optional<Typed>> AskText(const std::function<void(const InputAlert::Callback&)>& createAlert);
Task<std::optional<Typed>> AskName(bool isDeckSet, const std::string& currentName);
Task<std::string> AskDeckCode();  // empty: none

// Before a deck that others or the computer have thought of takes the place of his own, unless it keeps all its cards.
Task<bool> MayReplace(const DeckStore& store, const CardDeckModel& deck);

bool CanRecommend(const DeckStore& store, DeckKind kind);  // the player is told why not

// --- The navigation bar

void ShowDeckRule(AppViewController& from, const DeckKindInfoModel& info, bool hasDetailButton);
void ShowRulePage(AppViewController& from, const DeckKindInfoModel& info);

// For the Appear of a screen that follows the list: the cards get the kind's values, and the bar keeps its look and
// shows the kind. Its Disappear calls ClearRightItems.
void AppearWithKind(AppViewController& screen, DeckStore& store, DeckKind kind, bool hasRuleDetail);
void ClearRightItems(AppViewController& screen);

// --- A card's detail

struct CardOfDeck {
  MetaCard card;
  CardDeckModel::Info kind;
  std::shared_ptr<const AbstractBattleAreaModel> battleArea{};
  std::shared_ptr<DeckStore> menuStore{};  // without it the card cannot be sold
  const CardDeckModel* deck{};             // in which its skills are judged
};

// A card that is lent or temporary is only shown. `closed` is not called for such a card, nor when the player goes on
// to another screen.
void PresentDetail(AppViewController& from, const CardOfDeck& shown, CardDetailFactory::PosessionClosed closed);
void PresentReadOnly(const CardOfDeck& shown);

}  // namespace game::DeckSteps
