// The popup that tells what a card does; below it, that of the card which it summons or turns into.
#pragma once

#include <array>
#include <optional>
#include <string>

#include "game/battle/fwd.h"
#include "game/definitions/battles/sides.h"
#include "game/services/assets/skill_assets.h"
#include "game/stage/hud/hud_view.h"

namespace game {

struct ICard;

struct SkillDetailInfo {
  // With its description as the season's badges have changed it, and with the halves of a twin. A summoned card's
  // badges are known by the card's id.
  static SkillDetailInfo Of(const ISkillDef& skill, const std::string& summonedId, bool isTwinSecond = false);

  std::optional<SkillIconAssetData> icon;  // nothing: no such skill
  std::string name, description;
  int level = 0, maxLevel = 0;
  std::vector<SkillDetailInfo> children;  // none, or both
  bool isTwinSkill = false;               // the player chooses between them
};

struct CharaDetailInfo {
  static CharaDetailInfo Of(const ICard& card, const std::string& summonedId = {});

  std::string nameJP;
  int cardType = 0;
  Tribe tribe = Tribe::UNKNOWN;
  SkillDetailInfo skill, combo;
};

class CharaDetailView : public HudView {
 public:
  static Routine2Ptr Initialize(SceneObject& parent);
  static void Finalizer();
  static CharaDetailView* Instance();
  static CharaDetailView* InstanceSummon();

  static void Register(const std::string& uqid, CharaDetailInfo detail);
  static void Unregister(const std::string& uqid, bool isSummoned);
  // Throws for a card that is not registered. The twin child may be empty, the generative card null.
  static void Show(const std::string& uqid, const std::string& skillBadgeId, const std::string& comboBadgeId,
                   const std::string& selectedTwinChildId, const ICard* generative, bool isDesireChild);
  static void Hide();
  static bool IsShow();

  // Dims what is not in force.
  static void HighlightSkillDescription(CharaDetailInfo& detail, const std::string& uqid, bool isDesireChild);

 private:
  void SetReference() override { Object().SetActive(false); }
  void UpdateInfo(const CharaDetailInfo& detail, const std::string& skillBadgeId, const std::string& comboBadgeId,
                  const std::string& selectedTwinChildId);
  float Height() const;
  void ReLocation(CharaDetailView& below);
};

}  // namespace game
