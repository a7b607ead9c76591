// What the endpoints take beside plain numbers and texts: as much of a feature's records as reaches the server.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/base/enum_names.h"
#include "engine/base/json.h"
#include "engine/base/text.h"
#include "game/definitions/battles/custom_battle_search.h"
#include "game/definitions/battles/sides.h"
#include "game/definitions/decks/deck_kinds.h"
#include "game/definitions/rewards/mission_type.h"
#include "game/definitions/rewards/purchase_kinds.h"

namespace game {

NAMED_ENUM(FirstPlayLogId, UNKNOWN, APP_START, INTRO_BATTLE_START, INTRO_BATTLE_END, INTRO_END, TRIBE_TEST_START,
           TRIBE_TEST_SKIP, TRIBE_TEST_RESULT, TRIBE_TEST_END, FIRST_BATTLE_START, FIRST_BATTLE_1, FIRST_BATTLE_2,
           FIRST_BATTLE_3, FIRST_BATTLE_4, FIRST_PLAY_END = 16, OPENING_SKIP = 18);
NAMED_ENUM(RoyalBattleAbendStatus, UNKNOWN, OPPONENT_DISCONNECTED, DISCONNECTED, NO_GAME_IN_BATTLE, NO_GAME_OUT_BATTLE);
NAMED_ENUM(CpRankingType, UNKNOWN, CP_GW);

namespace Endpoints {

using Text = std::string_view;
using OptionalText = std::optional<std::string_view>;  // absent: its key is left out
using Texts = std::vector<std::string>;

// As the server writes a member of an enumeration: "class_match".
template <NamedEnum E>
std::string WordOf(E value) {
  return ToLower(EnumName(value));
}
std::optional<std::string> WordUnlessTrial(DeckKind kind);
JsonNode ArrayOf(const Texts& texts);

struct MaterialCards {
  Texts UqIds = {};                                    // from the box
  std::vector<std::pair<std::string, int>> Bank = {};  // card id and count
};

struct DeckToSet {
  struct Card {
    std::string UqId;
    std::string Ownership = "own";  // or "rental", "temp"
  };
  DeckKind Kind = DeckKind::NORMAL;
  int No = 0;
  std::string Name = {};
  std::vector<Card> Cards = {};
  std::string LeaderUqId = {};
  std::optional<std::string> ColosseumId = {};
  std::optional<int> GroupNo = {};
};

// What was asked of the deck advice, and what came of it.
struct DeckRecommendLog {
  DeckKind Kind = DeckKind::NORMAL;
  std::string RequestId = {};
  DeckType RequestDeckType = DeckType::UNKNOWN;
  int RequestDeckCost = 0;
  Texts RequestCardIds = {}, ResponseCardIds = {}, ComplementCardIds = {};
  std::string StageId = {};
  int ResponseTotalHp = 0, ResponseTotalAttack = 0, ComplementTotalHp = 0, ComplementTotalAttack = 0;
};

// With which an opponent is looked for.
struct SearchDeck {
  DeckKind Kind = DeckKind::NORMAL;
  int No = 0;
  std::string TrialDeckId = {};
};

struct GachaIds {
  std::string Id;
  Texts MiracleIds = {};  // with more than one, the player chooses among them
};
enum class OneMoreGacha { COIN_CAT, TIMER, TAP_MASH, BINGO };

struct LentCard {
  std::string Id, UqId;
};

struct StampPlace {
  std::string Id;
  int Set = 0, Position = 0;  // from 0
};

struct CustomBattleForm {
  std::string Name, Password, ConceptId, HashTag;
  int BetBattleCoin = 0;
  int BattleDuration = 0, EntryDuration = 0;  // minutes
  std::optional<double> BattleFromTime;       // of a reservation, which has no time of entry
  DeckKind Kind = DeckKind::NORMAL;
  int MaxDeckCost = 0, BattleCountLimit = 0;
  std::vector<DeckType> DeckTypes;
  Texts BoardIds, BanCardIds, RequiredCardIds;
  bool AllowJoinAfterStart = false, ExistsRankingDiffPoint = false, AppliedClassMatchMastersRule = false;
  std::vector<std::uint64_t> InviteUserIds;
};

}  // namespace Endpoints
}  // namespace game
