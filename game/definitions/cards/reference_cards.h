// Cards that nobody owns, for catalogues, shops and rules: straight from the master, at their lowest or highest level.
// Times are the server's Unix milliseconds.
#pragma once

#include <map>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "game/definitions/cards/card_generator.h"

namespace game {

class ReferenceMetaCardUseCase {
 public:
  using List = std::vector<std::shared_ptr<MetaCardModel>>;

  ReferenceMetaCardUseCase(const CardGeneratorFacade& generator, const MasterRegistries& masters)
      : generator_(generator), masters_(masters) {}

  std::shared_ptr<MetaCardModel> CreateReferenceMetaCard(std::string_view cardId, bool isMax) const;
  List CreateReferenceMetaCards(std::span<const std::string> cardIds, bool isMax) const;
  List CreateReferenceMetaCards(double now, bool isMax) const;  // all that are released

  // At their highest level, those that are released; cards that cannot be built are left out.
  List CreateReferenceMetaCards(std::span<const std::string> cardIds, double now) const;

  // The card with those that it evolves into and from.
  List CreateAllEvolutionMetaCards(std::string_view cardId, bool isMax, double now) const;

 private:
  const CardGeneratorFacade& generator_;
  const MasterRegistries& masters_;
};

// Keeps the cards at their highest level.
class CardReference {
 public:
  explicit CardReference(const ReferenceMetaCardUseCase& cards) : cards_(cards) {}

  void Update(double now);  // rebuilds them when the last time was 30 seconds ago

  ReferenceMetaCardUseCase::List GenerateAllCards() const;
  std::shared_ptr<MetaCardModel> GetCardAt(std::string_view cardId);  // null for an empty id
  int GetNormalCardCount(std::span<const std::string> cardIds);
  int GetReinforceCardCount(std::span<const std::string> cardIds);
  static bool IsReinforceCardType(const ICard* card);

 private:
  const ReferenceMetaCardUseCase& cards_;
  double lastUpdateTime_ = 0;
  ReferenceMetaCardUseCase::List table_;
  std::map<std::string, std::shared_ptr<MetaCardModel>, std::less<>> byId_;
};

}  // namespace game
