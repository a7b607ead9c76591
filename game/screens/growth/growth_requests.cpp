/*
 * Sends the requests about power-ups and evolutions and turns the answers into models. The checks
 * are plain requests, while the two that spend cards go through SendPaying and fail if the answer
 * does not fit. The lessons take another road: they withdraw the lent data on the spot, report the
 * lesson as completed and build their result from the card that the answer hands over.
 */
#include "game/screens/growth/growth_requests.h"

#include "engine/run/container.h"
#include "game/definitions/cards/master_registries.h"
#include "game/models/cards/card_box.h"
#include "game/services/app/application.h"
#include "game/services/data/paying.h"
#include "game/services/data/tutorial_flags.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/api_clock.h"
#include "game/services/server/endpoints.h"
#include "game/services/server/endpoints/material_keys.h"

namespace game {
namespace {

// The answer handlers call this themselves, so they use the registries as resolved when the data
// arrives, not when the request was made.
const MasterRegistries& Masters() {
  return *Application::Services().Resolve<MasterRegistries>();
}

// Splits the materials in two: cards held singly go by their UqId, cards from the bank by card id
// and count.
Endpoints::MaterialCards MaterialsOf(const MetaCards& cards) {
  const PowerUpMaterials materials(cards);
  Endpoints::MaterialCards sent{.UqIds = UqIdsOf(materials.PosessionCards())};
  for (const CardBankCardModel& entry : materials.BankCards()) sent.Bank.emplace_back(entry.CardId, entry.Count);
  return sent;
}

// The server compares these figures with its own in single precision.
JsonNode Single(std::int64_t amount) {
  // A float holds whole numbers exactly only up to 2^24, so 16777217 goes out as 16777216.
  return JsonNode(static_cast<float>(amount));
}

// A negative rate stands for impossible and becomes an empty optional, while 0 remains a rate and
// is sent as one.
std::optional<double> UnlessImpossible(double rate) {
  return rate < 0 ? std::nullopt : std::optional(rate);
}

// The server cannot tell a repetition from another wish. So neither of the two that spend cards is repeated by itself:
// without an answer the player's cards are fetched anew, and he sees what has become of it.
constexpr int NO_RETRIES = 0;

// Gives the card that the server hands over for it, or null.
Task<MetaCard> Complete(const TutorialLessonFlag& lesson) {
  // This is no coroutine: it returns the task at once, and the callback completes it later through
  // its own copy of noted, which shares the state. A failure reaches the same task through
  // FailureOf.
  const CompletionSource<MetaCard> noted;
  UserManager::Instance().ProgressTutorialStatus(
      lesson.Id, lesson.DISPLAY_COMPLETED,
      [noted](const ImmutableTutorialProgressModel& progress) {
        // Only the first card is handed on. An answer without cards is no failure here; the
        // lessons then pass null to ResultWith.
        const auto& cards = progress.DistRewards.Cards;
        if (cards.empty()) UserManager::Instance().DoubtPossessions();  // the answer that told of it may be lost
        noted.SetResult(cards.empty() ? nullptr : cards.front());
      },
      APIRequest::FailureOf(noted.GetTask().Operation()));
  return noted.GetTask();
}

}  // namespace

Task<PowerUpCheckModel> PowerUpAPIRepository::Check(std::string targetCardId) {
  // The handler runs after this function has returned, so it keeps its own copy of the id.
  return APIRequest("/cardbox/powerupcheck")
      .With("base_card_id", targetCardId)
      .SendAsync([targetCardId](const JsonNode& data) {
        return PowerUpCheckModel(targetCardId, data, Masters().Cards, Masters().CardLevels);
      });
}

Task<PowerUpResultModel> PowerUpAPIRepository::PowerUp(const MetaCardModel& card, const MetaCards& materials,
                                                       const PowerUpForecast& forecast) {
  // Both material fields of the request are read from this one node, so they stem from the same
  // split.
  const JsonNode spent = Endpoints::KeysOf(MaterialsOf(materials));
  APIRequest request("/cardbox/powerup");
  // The figures must be forecast for exactly this card and these materials, since they travel in
  // the same request.
  request.With("base_card_uqid", card.UqId)
      .With("material_card_uqid", spent["material_card_uqid"])
      .With("exp", Single(forecast.EXP))
      .With("gold", Single(forecast.NeedGold))
      .With("skill1_level_up_rate", UnlessImpossible(forecast.SkillLevelUpRate))
      .With("skill2_level_up_rate", UnlessImpossible(forecast.ComboSkillLevelUpRate))
      .With("add_hp_plus", forecast.HPPlus)
      .With("add_attack_plus", forecast.ATKPlus)
      .With("material_card_bank", spent["material_card_bank"])
      .WithRetries(NO_RETRIES);
  return SendPaying(request, [](const JsonNode& data) {
    PowerUpResultModel result(data, Masters());
    // Turned into a failure here, so that whoever gets a result can count on CardAfter being set.
    if (!result.CardAfter) throw FormatError("The answer to a power-up lacks the card");
    return result;
  });
}

Task<CanEvolutionModel> EvolutionAPIRepository::CanEvolution() {
  return APIRequest("/cardbox/canevolution").SendAsync<CanEvolutionModel>();
}

Task<std::shared_ptr<EvolutionCheckModel>> EvolutionAPIRepository::EvolutionCheck(const std::string& cardUqId) {
  // The check is built with the time at which the answer arrives, not that of the request.
  return APIRequest("/cardbox/evolutioncheck").With("base_card_uqid", cardUqId).SendAsync([](const JsonNode& data) {
    return std::make_shared<EvolutionCheckModel>(data, APIClock::Now());
  });
}

Task<EvolutionResultModel> EvolutionAPIRepository::Evolution(bool isGeneralEvolution, const MetaCard& card,
                                                             const std::string& evolutionCardId,
                                                             const MetaCards& materials) {
  // The handler holds the card itself, because the result is built from the card as it was before
  // and the caller may let go of it meanwhile.
  return SendPaying(
      Endpoints::CardBoxEvolutionAPI(card->UqId, evolutionCardId, isGeneralEvolution, MaterialsOf(materials))
          .WithRetries(NO_RETRIES),
      [card, isGeneralEvolution](const JsonNode& data) {
        EvolutionResultModel result(data, *card, isGeneralEvolution);
        // An evolved card keeps its UqId. A mismatch fails here, before Evolve can write the
        // result into the player's record.
        if (result.EvolutionCard->UqId != card->UqId)
          throw FormatError("The answer to an evolution is about another card");
        return result;
      });
}

TutorialPowerUpModel GrowthLessons::PowerUp() {
  return TutorialPowerUpModel(Masters());
}

Task<PowerUpResultModel> GrowthLessons::EndPowerUp() {
  const TutorialPowerUpModel lesson = PowerUp();
  // Done before the wait, so the lent cards and gold are withdrawn even if the report fails. The
  // lesson stays in the coroutine and still serves for the result.
  UserManager::Instance().InjectTutorialPowerUpData(lesson.NeedGold(), lesson.DistTargetCard, lesson.DistMaterialCard,
                                                    false);
  const MetaCard given = co_await Complete(TutorialFlagList::GUIDE_POWERUP);
  co_return lesson.ResultWith(given);
}

Task<EvolutionResultModel> GrowthLessons::EndEvolution() {
  const TutorialEvolutionModel lesson(APIClock::Now());
  // The same order as in EndPowerUp. If Complete fails, the exception passes through to Evolve,
  // which then sets no success mark.
  UserManager::Instance().InjectTutorialEvolutionData(lesson.DistTargetCard, false);
  const MetaCard given = co_await Complete(TutorialFlagList::GUIDE_EVOLUTION);
  co_return lesson.ResultWith(given);
}

}  // namespace game
