// The ready-made alerts of deck building and the deck warehouse.
#pragma once

#include "game/definitions/decks/deck_kinds.h"
#include "game/definitions/decks/stock_kinds.h"
#include "game/ui/alerts/alert.h"
#include "game/ui/alerts/input_alerts.h"

namespace game {

// Declaring the two models is enough here, since they are used only by reference and pointer. Code
// that builds or reads them must include their own headers.
struct DeckKindInfoModel;
struct DeckRuleModel;

namespace AlertsFactory {

// deckKind affects the title alone; the reason for the closure has to be in message.
Alert& CreateDeckKindUnavailable(DeckKind deckKind, const std::string& message,
                                 const CanvasAlert::Callback& callback = nullptr);
Alert& CreatePracticeBattleDeckNotExist(const CanvasAlert::Callback& callback = nullptr);
Alert& CreateRemoveDeckConfirm(const std::string& deckName, const CanvasAlert::Callback& callback = nullptr);
Alert& CreateInvalidDeckNo(int no, const CanvasAlert::Callback& callback = nullptr);
Alert& CreateCantEditDeckReasonMaxCostMax(const CanvasAlert::Callback& callback = nullptr);
Alert& CreateCantEditDeckReasonBan(const CanvasAlert::Callback& callback = nullptr);
Alert& CreateCantSelectLeaderOnlyCard(const CanvasAlert::Callback& callback = nullptr);
// Pass the limit itself, not the number of aura skills already chosen.
Alert& CreateCantEditDeckReasonAuraLimit(int limitCount, const CanvasAlert::Callback& callback = nullptr);
Alert& CreateCantEditDeckReasonRarityRule(const std::string& ruleTitle,
                                          const CanvasAlert::Callback& callback = nullptr);
Alert& CreateCantEditDeckLimitCardPairRule(const CanvasAlert::Callback& callback = nullptr);
// Takes the type the player tried to choose, not the deck's present type, as the reason is worded
// for that type.
Alert& CreateCantEditDeckReasonDeckType(DeckType deckType, const CanvasAlert::Callback& callback = nullptr);
Alert& CreateInvalidDeckAssist(const std::string& message, const CanvasAlert::Callback& callback = nullptr);
Alert& CreateIncompleteDeckReasonCostOver(const CanvasAlert::Callback& callback = nullptr);
Alert& CreateCantEditDeckReasonBusy(const CanvasAlert::Callback& callback = nullptr);
Alert& CreateCantEditDeckReasonSameCardLimit(int sameCardLimit, const CanvasAlert::Callback& callback = nullptr);
Alert& CreateCantEditDeckReasonFull(int maxCount, const CanvasAlert::Callback& callback = nullptr);
Alert& CreateCantEditDeckReasonShortCard(int maxDeckCount, const CanvasAlert::Callback& callback = nullptr);
Alert& CreateCantChangeLeader(const CanvasAlert::Callback& callback = nullptr);
// isDeckSet tells a whole set of decks from a single one, here and in the functions below that
// take it. name belongs to the stored entry to be given up, not to the deck being saved.
Alert& CreateStockDeckMax(StockType stockType, bool isDeckSet, const std::string& name,
                          const CanvasAlert::Callback& callback = nullptr);
Alert& CreateStockDeckAllFavorite(StockType stockType, bool isDeckSet, const CanvasAlert::Callback& callback = nullptr);
Alert& CreateStockDeckSaved(StockType stockType, bool isDeckSet, const CanvasAlert::Callback& callback = nullptr);
// title, deckKind, deckName and stockDeckname are all strings, so a mistaken order compiles. The
// deck to be replaced comes before the stored one.
Alert& CreateStockDeckLoad(const std::string& title, const std::string& deckKind, const std::string& deckName,
                           const std::string& stockDeckname, const CanvasAlert::Callback& callback = nullptr);
Alert& CreateAllCardsUnposession(StockType stockType, bool isDeckSet, const CanvasAlert::Callback& callback = nullptr);
// Asks before the removal; CreateCompleteStockDeckRemove reports it afterwards. Give both the same
// stockType and isDeckSet so that their titles agree.
Alert& CreateStockDeckRemove(StockType stockType, bool isDeckSet, const CanvasAlert::Callback& callback = nullptr);
Alert& CreateCompleteStockDeckRemove(StockType stockType, bool isDeckSet,
                                     const CanvasAlert::Callback& callback = nullptr);

// The button to the rule's page stands there only if the kind has one.
Alert& CreateDeckKindRule(const DeckKindInfoModel& info, bool hasDetailButton,
                          const CanvasAlert::Callback& callback = nullptr);
// areaRule may be null, which shows the rule of the deck kind. info is needed in both cases, since
// the detail button and the practice note depend on it.
Alert& CreateBattleDeckRule(const DeckKindInfoModel& info, const DeckRuleModel* areaRule, bool hasDetailButton,
                            const CanvasAlert::Callback& callback = nullptr);
Alert* CreateTrialDeckDescription(const std::string& assetBundleName);  // its picture; null, and none, without a name
// deckRecipe is the finished deck ID to display; it is not generated here.
Alert& CreateDeckRecipeCreateAlert(const std::string& deckRecipe, const CanvasAlert::Callback& callback = nullptr);
// deckType is the word for what is being renamed and appears in the title and the prompt. deckName
// is the name it has now.
InputAlert& CreateChangeDeckName(const std::string& deckType, const std::string& deckName,
                                 const InputAlert::Callback& callback);
// Also offers a check box for marking the entry as a favourite, so the caller has its state to
// deal with besides the comment.
InputAlert& CreateInputStockDeckComment(StockType stockType, bool isDeckSet, const std::string& name,
                                        const InputAlert::Callback& callback);
// The field starts without the old comment, as the function has no parameter for it.
InputAlert& CreateStockDeckChangeComment(const InputAlert::Callback& callback);
InputAlert& CreateStockDeckRecipeNameAlert(const InputAlert::Callback& callback);
// Only asks for the ID; checking that it describes a valid deck is left to the caller.
InputAlert& CreateInputDeckIdAlert(const InputAlert::Callback& callback);

}  // namespace AlertsFactory

}  // namespace game
