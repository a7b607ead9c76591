// Skills whose look follows their side's sky: horoscopes by day and night, stellar streams by the HP that is left.
#pragma once

#include <string>
#include <string_view>

#include "game/base/waiting/routine2.h"
#include "game/battle/fwd.h"
#include "game/definitions/battles/sides.h"
#include "game/services/assets/skill_assets.h"

namespace game {

class HoroscopeService;
class StellarStreamService;
// Declared with their underlying type so that the functions below can use them by value without
// the full definitions, which must name int as well.
enum class SkillType : int;
enum class StellarStreamPattern : int;

// Without a service all routines are empty, and it is day.
namespace HoroscopePresentation {
// Keeps the address of the service, which must therefore outlive the record or be dropped by
// Clear.
void Initialize(const HoroscopeService& service);
void Clear();
// False for a side whose leader has no horoscope skill.
bool NeedUI(Region region);

std::string ToHoroscopeAssetID(std::string_view assetId, const ISkillDef& skillDef);
std::string ToHoroscopeGroupAssetID(std::string_view assetId, const ISkillDef& skillDef);
SkillType ToHoroscopeGroupChildSkillType(const ISkillDef& skillDef);
std::string ToHoroscopeGroupChildSkillID(const ISkillDef& skillDef);
SkillColor ToHoroscopeGroupSkillColor(const ISkillDef& skillDef);

Routine2Ptr AddStatusIcon(Region region, Region playersRegion);
Routine2Ptr ShowGimmicHoroscopeStatusIcon(const GameMaster& gameMaster);
// Empty as well when the leader skill is dead or the side's status is NONE.
Routine2Ptr UpdateHoroscopeStatusEffectAndSelectView(Region region, const SkillActivityRegistry& activityRegistry,
                                                     bool withSE);
Routine2Ptr HideHoroscopeStatusEffect(const SkillPtr& skill);
Routine2Ptr UpdateStatusIconAndBoardEffect(Region region, Region playersRegion,
                                           const SkillActivityRegistry& activityRegistry,
                                           const SkillLocationRegistry& locRegistry);
Routine2Ptr UpdateStatusIconAndBoardEffect(const SkillPtr& skill, const SkillLocationRegistry& locRegistry);
}  // namespace HoroscopePresentation

namespace StellarStreamPresentation {
void Initialize(const ModelVisitor& mVisitor);
// Does not empty what an earlier battle left behind; call Clear for that.
void Initialize(const StellarStreamService& service, const BattleDeck& deck_self, const BattleDeck& deck_opponent);
void UpdatePatterns(const BattleDeck& deck);
void Clear();

// Wants the exact registered id. It does not trim child or summon ids, and gives NONE for an
// unknown one.
StellarStreamPattern GetPattern(std::string_view uqid);
std::string ToStellarStreamAssetID(std::string_view assetId, const ISkillDef& skillDef);
SkillColor ToStellarStreamSkillColor(const ISkillDef& skillDef);
SkillList ChildrenOf(const Skill& skill);  // those in play

// Records what is on the board, so the next update redraws only the cells whose pattern differs.
void UpdateLocationToPattern(const ModelVisitor& mVisitor);
Routine2Ptr UpdateStatusIconAndBoardEffect(ModelVisitor& mVisitor);
// Adds icons for the children the skill has in play, not for the skill itself.
Routine2Ptr AddStatusIcon(const SkillPtr& skill, Region playersRegion);
Routine2Ptr ShowHPBarFx(ModelVisitor& mVisitor, const SkillPtr& skill);
}  // namespace StellarStreamPresentation

}  // namespace game
