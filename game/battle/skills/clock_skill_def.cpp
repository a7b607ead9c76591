/*
 * Builds each derived definition by copying the ISkillDef part of its origin, changing a few
 * members of the copy and keeping a pointer to the origin. Clone runs the same constructor again
 * on a cloned origin, so the origin is the source from which a copy is rebuilt. The overrides of
 * uqid and parameters therefore write to both the derived definition and its origin. For a clock
 * definition, CreateWatcher makes a second definition with the clock definition as origin and
 * registers the two as a pair.
 */
#include "game/battle/skills/clock_skill_def.h"

#include "engine/base/snapshot.h"
#include "engine/base/text.h"
#include "game/battle/skills/skill_utils.h"
#include "game/battle/states/clock_skill_watcher_registry.h"

namespace game {

// The origin must not be null. The base is built from *origin before the member takes the pointer
// over, so the move cannot empty it too early.
AbstractSkillDef::AbstractSkillDef(SkillDefPtr origin) : ISkillDef(*origin), OriginDef(std::move(origin)) {
  Summon = nullptr;
  MaxSummon = nullptr;
}

void AbstractSkillDef::Override_UqId(std::string_view uqId) {
  ISkillDef::Override_UqId(uqId);
  // The origin is shared and const, so a clone takes the new uqid and replaces it; other holders
  // keep the old one. A watcher's origin is itself derived, and the call then goes on down the
  // chain.
  const std::shared_ptr<ISkillDef> origin = OriginDef->Clone();
  origin->Override_UqId(uqId);
  OriginDef = origin;
}

void AbstractSkillDef::Override_Param(JsonNode param) {
  const std::shared_ptr<ISkillDef> origin = OriginDef->Clone();
  // The origin gets its copy first, because the last line moves param away.
  origin->Override_Param(param);
  OriginDef = origin;
  ISkillDef::Override_Param(std::move(param));
}

void AbstractSkillDef::Describe(Members& m) {
  ISkillDef::Describe(m);
  m("OriginDef", OriginDef);
}

// A change made directly to a member of the derived definition, and not to its origin, is lost
// here.
std::shared_ptr<ISkillDef> ClockBombDef::Clone() const {
  return std::make_shared<ClockBombDef>(OriginDef->Clone());
}
std::shared_ptr<ISkillDef> LifeTimeClockDef::Clone() const {
  return std::make_shared<LifeTimeClockDef>(OriginDef->Clone());
}
// The ending of the Id does not pile up: an origin "x" gives "x_bomb_watcher", and so does the
// clone, since both start from the origin's Id.
std::shared_ptr<ISkillDef> ClockBombWatcherDef::Clone() const {
  return std::make_shared<ClockBombWatcherDef>(OriginDef->Clone());
}
std::shared_ptr<ISkillDef> LifeTimeWatcherDef::Clone() const {
  return std::make_shared<LifeTimeWatcherDef>(OriginDef->Clone());
}
std::shared_ptr<ISkillDef> WedgeConsumerDef::Clone() const {
  return std::make_shared<WedgeConsumerDef>(OriginDef->Clone());
}

static void BecomeWatcher(ISkillDef& definition, std::string_view ending, std::string_view condition) {
  definition.Id += ending;
  definition.InvokeTiming = {"10B"};
  definition.LifeTime_Begin = definition.LifeTime_End = "10B";
  definition.Condition_Start = "AlwaysSuccess";
  definition.Condition = condition;
}

ClockBombWatcherDef::ClockBombWatcherDef(SkillDefPtr origin)
    : AbstractClockSkillDef(game::ClockType::CLOCKBOMB, std::move(origin)) {
  BecomeWatcher(*this, "_bomb_watcher", "OpponentTurn");
}

// The condition of the watcher of a composite aura, by the aura's type.
static std::string_view GetConditionString(SkillType type) {
  const bool isOpponents = type == SkillType::DEBUFF || type == SkillType::CURSE || type == SkillType::DRAGON_SCALE ||
                           type == SkillType::CURSE_SCALE;
  return isOpponents ? "OpponentTurn" : "DefaultCondition";
}

LifeTimeWatcherDef::LifeTimeWatcherDef(SkillDefPtr origin)
    : AbstractClockSkillDef(game::ClockType::LIFETIME, std::move(origin)) {
  // IsAura, UqId and Type already hold the origin's values here, copied by the base constructor.
  const bool isCompositeAura = IsAura && SkillUtils::HasCompositeSkillUqIDPostfix(UqId);
  BecomeWatcher(*this, "_lifetime_watcher", isCompositeAura ? GetConditionString(Type) : "OpponentTurn");
}

// The text without each "OpponentTurn" and the "&" that joined it.
static std::string WithoutOpponentTurn(std::string text) {
  constexpr std::string_view Word = "OpponentTurn";
  for (std::size_t at = text.find(Word); at != text.npos; at = text.find(Word, at)) {
    std::size_t length = Word.size();
    // One "&" goes with the word, preferably the one before it: "A&OpponentTurn&B" loses 13
    // characters from position 1 and becomes "A&B". At the start the "&" behind it goes, so
    // "OpponentTurn&B" becomes "B". The word alone leaves an empty text.
    if (at > 0 && text[at - 1] == '&') {
      --at;
      ++length;
    } else if (at + length < text.size() && text[at + length] == '&') {
      ++length;
    }
    text.erase(at, length);
  }
  return text;
}

WedgeConsumerDef::WedgeConsumerDef(SkillDefPtr origin) : AbstractSkillDef(std::move(origin)) {
  // Must come before Effect is overwritten below, as it asks for the origin's effect.
  if (Effect == "DeBuff" || Effect == "Protection") Condition = WithoutOpponentTurn(std::move(Condition));
  InvokeTiming = {"6K"};
  Effect = "WedgeConsumer";
  Type = SkillType::WEDGE_CONSUMER;
}

SkillDefPtr CreateWatcher(const SkillDefPtr& clockDefinition, ClockSkillWatcherRegistry& watchers) {
  SkillDefPtr watcher;
  // Whatever is not a clock bomb gets a lifetime watcher, so the caller has to pass a clock
  // definition.
  if (SkillUtils::IsClockBombSkill(*clockDefinition))
    watcher = std::make_shared<ClockBombWatcherDef>(clockDefinition);
  else
    watcher = std::make_shared<LifeTimeWatcherDef>(clockDefinition);
  watchers.Register(clockDefinition, watcher);
  return watcher;
}

void AddClockSkillDefTypes(DescribedTypes& types) {
  types.Add<ClockBombDef>("ClockBombDef")
      .Add<ClockBombWatcherDef>("ClockBombWatcherDef")
      .Add<LifeTimeClockDef>("LifeTimeClockDef")
      .Add<LifeTimeWatcherDef>("LifeTimeWatcherDef")
      .Add<WedgeConsumerDef>("WedgeConsumerDef");
}

}  // namespace game
