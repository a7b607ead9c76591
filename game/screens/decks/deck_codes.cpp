/*
 * Makes a code for a deck through a request, lets the player copy or share it, and turns a code
 * back into a recipe of card ids. Both requests run under the application lock, which is not held
 * while an alert waits for the player. Issue goes from the request to the choice, the log and then
 * Copy or ShareScreen. Load checks the answer against the cards known through PreviewService
 * before it hands the recipe on.
 */
#include "game/screens/decks/deck_codes.h"

#include "engine/base/number_text.h"
#include "engine/run/container.h"
#include "game/definitions/cards/master_registries.h"
#include "game/definitions/cards/reference_cards.h"
#include "game/definitions/decks/deck_definition.h"
#include "game/screens/decks/deck_steps.h"
#include "game/services/app/application.h"
#include "game/services/app/application_lock.h"
#include "game/services/data/deck_requests.h"
#include "game/services/data/static_data.h"
#include "game/services/sdk/device_bridges.h"
#include "game/services/server/endpoints.h"
#include "game/ui/alerts/alerts_factory.h"
#include "game/ui/alerts/deck_alerts.h"
#include "game/ui/frame/notices.h"
#include "game/ui/frame/share_screen.h"

namespace game::DeckCodes {
Task<> Issue(Source source) {
  constexpr int COPY = 0, SHARE = 1;
  const std::string code = co_await UnderLock(DeckRequests::CreateDeckRecipe(*source.deck));
  const int answer = co_await AlertsFactory::CreateDeckRecipeCreateAlert(code).WaitUntilSelected();
  // An answer other than 0 or 1 ends here, before anything is logged, copied or shared.
  if (answer != COPY && answer != SHARE) co_return;

  Endpoints::CopyDeckRecipeLogAPI(code, source.isFromTopDeck, answer == COPY ? "copy" : "share").SendLog();
  if (answer == COPY) co_return Copy(code);
  co_await ShareScreen(source.shareRect, ShareText(*source.deck, source.isFromTopDeck, code), source.showControls);
}

Task<DeckRecipeModel> Load(std::string code) {
  const DeckRecipeModel recipe = co_await UnderLock(DeckRequests::LoadDeckRecipe(code));
  const int unknown = PreviewService().CountUnknownCards(recipe);
  // Of 8 ids, 8 unknown throw, 3 unknown are told to the player, and 0 pass silently. A recipe
  // without ids also throws, since 0 equals 0. The recipe is returned whole, with its unknown ids
  // still in it.
  if (unknown == std::ssize(recipe.CardIds)) throw APIErrorException(APIStatus::ERRORS_DECKRECIPECHECKCARD_NOSUCHCARD);
  if (unknown > 0) {
    co_await Tell("デッキIDを読込", "このデッキIDには不明な駒が" + NumberText(unknown) +
                                        "体含まれています。\nそれらの駒を除いて表示します。");
  }
  co_return recipe;
}

void Copy(const std::string& code) {
  ClipboardPlugin::Copy(code);
  AlertsFactory::CreateClipboardCopy();
}

std::string ShareText(const CardDeckModel& deck, bool isFromTopDeck, const std::string& code) {
  const MetaCard leader = deck.GetLeaderCard();
  // A deck without a leader keeps the leader's line, with an empty name.
  return std::string(isFromTopDeck ? "最新のデッキはこれ！" : "デッキを作ったよ！遊んでみてね！") + "\n「" +
         deck.DeckName() + "」\nリーダー：" + (leader ? leader->Name_JP : "") + "\n#ケストロヴァデッキID #" +
         std::string(isFromTopDeck ? "TOPデッキデータベース" : DeckDefinition::Name(deck.Kind())) + "\n\n▼デッキID\n" +
         code + "\n" + StaticData::Instance().WebsiteURL;
}

DeckRecipePreviewService PreviewService() {
  return {*Application::Services().Resolve<MasterRegistries>(),
          *Application::Services().Resolve<ReferenceMetaCardUseCase>()};
}

}  // namespace game::DeckCodes
