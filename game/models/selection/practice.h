// Practice battles: online, against a friend or anybody, with a kind of deck that the player chooses.
#pragma once

#include <array>

#include "game/definitions/app/feature_status.h"
#include "game/models/selection/battle_category_info.h"

namespace game {

// What the ready room knows of the battle that it prepares. Each mode fills what it has; empty while none is prepared.
struct AbstractPvPReadyInfoModel {
  AbstractPvPReadyInfoModel() = default;
  explicit AbstractPvPReadyInfoModel(const BattleAreaPtr& area);  // with its bonuses and its kind of deck
  virtual ~AbstractPvPReadyInfoModel() = default;

  DeckKind TargetDeckKind = DeckKind::UNKNOWN;
  BattleAreaPtr TargetBattleArea;
  std::optional<ImmutableBonusListModel> BonusList;
  std::optional<ElementCorrectionModel> ElementCorrection;
  std::string TargetSeason, TargetDate, PvPGroup, BoardId;
  std::vector<std::string> BoardIdList;
  JsonNode AcceptInfo;
};

struct PracticeBattleReadyInfoModel : AbstractPvPReadyInfoModel {
  explicit PracticeBattleReadyInfoModel(DeckKind deckKind, std::string pvpGroup = {});
};

// The answer of "/trainingbattle/info".
struct PracticeBattleInfoModel {
  static constexpr std::array ALL_DECK_KINDS = {DeckKind::NORMAL, DeckKind::CLASS_MATCH, DeckKind::GLORY_MODE,
                                                DeckKind::CUP};

  std::vector<DeckKind> CanChooseDeckKinds;
  std::vector<DeckKind> ValidDeckKinds;  // of which the player has a deck that may fight
  StatusModel GloryModeStatus;

  explicit PracticeBattleInfoModel(const JsonNode& node);

  bool IsValidDeck(DeckKind kind) const;
  std::string UnavailableDeckKindMessage(DeckKind kind) const;
  std::vector<BattleDeckKindMenu> BattleDeckKindMenus() const;  // all kinds, usable or not
  bool operator==(const PracticeBattleInfoModel&) const = default;
};

}  // namespace game
