// What a stage explains besides its battle: panels at certain steps, a hint after a defeat, and advice after a lost
// class match.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/enum_names.h"
#include "engine/base/json.h"
#include "game/battle/fwd.h"

namespace game {

enum class ClassMatchId;
enum class Step : std::uint8_t;

NAMED_ENUM(TutorialExecTiming, UNKNOWN, BEFORE, AFTER, AFTER_ATTACK, AFTER_TRAP, LOSE);

struct TutorialVO {
  TutorialExecTiming ExecTiming = TutorialExecTiming::UNKNOWN;  // UNKNOWN: never
  std::string TutorialId{};                                     // of its picture; empty: it shows the body
  std::string Title{};
  int CharacterIndex = -1;  // only when the opponent has placed this card last; -1: any
  std::string Body{};

  static TutorialVO FromJson(const JsonNode& json);
  friend bool operator==(const TutorialVO&, const TutorialVO&) = default;
  void Describe(Members& m);
};

// The panels that are left to show, by their waves.
class TutorialPanelScenario {
 public:
  void Initialize(const JsonNode& enemyDecks);  // of the stage, one for each wave

  std::optional<TutorialVO> FindTutorialPanel(int waveId, Step at, int characterIndex) const;
  std::optional<TutorialVO> FindTutorialPanel(int waveId, TutorialExecTiming atTheEnd) const;
  void Remove(int waveId, const TutorialVO& panel);

  void Describe(Members& m);

 private:
  std::vector<std::vector<TutorialVO>> waves_;
};

// A panel with a picture.
struct SeasonMatchTutorialVO {
  std::string TutorialId, PanelTitle;

  JsonNode DisplayedId() const;  // as the result of the match reports it
};

// After a lost class match, in the bronze and silver classes: what the player should do with his deck.
std::optional<SeasonMatchTutorialVO> GetSeasonMatchTutorial(ClassMatchId classId, const BattleCardList& cards);
bool IsLowerClass(ClassMatchId classId);

}  // namespace game
