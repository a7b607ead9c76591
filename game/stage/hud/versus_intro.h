// Two players face to face, before an online battle.
#pragma once

#include <functional>
#include <optional>
#include <string>

#include "game/definitions/battles/sides.h"
#include "game/definitions/decks/deck_kinds.h"
#include "game/definitions/rewards/title_ids.h"
#include "game/stage/hud/hud_view.h"

namespace game {

enum class PvPType;

// A player's class, as a plate: the picture that bears the id's name.
class ClassPlateView : public HudView {
 public:
  void Initialize(bool isClassMatch = false) { isClassMatch_ = isClassMatch; }
  void SetClassID(const std::string& classId);  // empty: none. Of several, the last one counts
  void ClaerPlate();
  void SetColor(const Color& color);

 private:
  void SetReference() override { ClaerPlate(); }
  bool isClassMatch_ = false;
  std::string wanted_;
};

class PvPVSView : public HudView {
 public:
  struct Side {
    Tribe tribe = Tribe::UNKNOWN;
    std::string name;
    bool isOfficial = false, isAmbassador = false, isIkusaDeck = false;
    std::shared_ptr<Texture> leader;
    DeckKind deckKind = DeckKind::UNKNOWN;
    std::string classMatchId;
    ClassRankId classRank = ClassRankId::UNKNOWN;
    int winStreak = 0, ranking = 0, rating = 0;
    int gloryWins = 0, gloryLosses = 0;
  };
  struct Match {
    PvPType type{};
    bool isSkarvel = false, isGloryMode = false;
    Side player, enemy;
  };

  static Routine2Ptr Initialize(SceneObject& parent, std::string font = {});
  static PvPVSView* Instance();

  Routine2Ptr Build(Match match);
  void SetTavelinViewingLabel(int playerRanking, int enemyRanking);
  // The callback comes once, when the world may appear.
  Routine2Ptr Show(std::function<void()> callback);

 private:
  struct Places;
  void SetReference() override;
  void OnAnimationEvent(const std::string& event);
  void BuildSide(const Places& places, const Side& side, const Match& match);

  std::function<void()> callback_;
  bool isAnimationEnd_ = false;
};

// Both players' profile cards on the loading screen.
class ProfileCardsView : public HudView {
 public:
  using CreateCard = std::function<Steps(SceneObject& parent)>;

  static bool IsIgnoreBattleProfileCard();  // this device is too weak for them
  static Routine2Ptr Initialize(SceneObject& parent);
  static ProfileCardsView* Instance();
  static void Destroy();

  Routine2Ptr Build(CreateCard playerCard, CreateCard enemyCard);
  void Show();
};

}  // namespace game
