// Facts about cards that come from outside the card master: their types, and lists in the static settings.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/json.h"
#include "engine/run/routine.h"
#include "game/base/names.h"

namespace game {

struct CardTypeInfo {
  std::string iconSprite;  // name of the picture
  std::string name_jp;
  bool isReinforce = false;  // a card that exists to strengthen others
};

// The table of card types, by the number that cards have in CardType.
class CardTypeInfoList {
 public:
  // The table in use; empty at the start, so that every card counts as normal.
  static const CardTypeInfoList& Instance();
  static const CardTypeInfoList& CreateInstance(std::vector<CardTypeInfo> list);

  // A load of the table from the game's assets.
  class Load : public AsyncOperation {
   public:
    virtual std::optional<std::vector<CardTypeInfo>> GetAsset() = 0;  // nothing when it failed
  };
  using Loader = std::function<std::shared_ptr<Load>(std::string_view bundle, std::string_view asset)>;

  // When it fails, the table in use stays.
  static Steps LoadInstance(Loader loader);

  const CardTypeInfo& Item(int cardType) const;  // an empty one outside the table
  int Length() const { return static_cast<int>(list_.size()); }
  int CardTypeOf(const CardTypeInfo& info) const;  // -1 when it is no entry of this table
  bool IsReinforceCardType(int cardType) const { return Item(cardType).isReinforce; }
  bool IsNormalCardType(int cardType) const { return !IsReinforceCardType(cardType); }

 private:
  std::vector<CardTypeInfo> list_;
};

// The cards of which a class match deck must hold one.
class SeasonCardIds {
 public:
  SeasonCardIds() = default;
  explicit SeasonCardIds(const JsonNode& staticSettings);

  bool RequiredSeasonCardExists(const std::vector<std::string>& cardIds) const;

 private:
  std::set<std::string> required_;
};

// Cards whose names are shown without their reading.
namespace NoFuriganaCardIds {
void Register(const JsonNode& cardIds);
bool IsNoFurigana(std::string_view cardId);
}  // namespace NoFuriganaCardIds

// Names that must not be rendered as text; a picture is shown instead.
namespace IssueName {
void Register(const JsonNode& cardIds, const JsonNode& actorNames);
bool IsIssueCardNameCardId(std::string_view cardId);
bool IsIssueActorName(std::string_view actorName);
}  // namespace IssueName

}  // namespace game
