// Definitions that a battle derives from another one: clock skills with their watchers, and wedge consumers. They are
// copies of their origin that differ in a few members, and share its value method and parameters.
#pragma once

#include <memory>

#include "game/battle/fwd.h"
#include "game/battle/skills/skill_words.h"
#include "game/definitions/skills/skill_def.h"

namespace game {

class ClockSkillWatcherRegistry;

struct AbstractSkillDef : ISkillDef {
  std::shared_ptr<const ISkillDef> OriginDef;

  void Override_UqId(std::string_view uqId) override;
  void Override_Param(JsonNode param) override;
  void Describe(Members& m) override;

 protected:
  AbstractSkillDef() = default;
  explicit AbstractSkillDef(SkillDefPtr origin);
};

struct AbstractClockSkillDef : AbstractSkillDef {
  const game::ClockType ClockType;

 protected:
  explicit AbstractClockSkillDef(game::ClockType type) : ClockType(type) {}
  AbstractClockSkillDef(game::ClockType type, SkillDefPtr origin)
      : AbstractSkillDef(std::move(origin)), ClockType(type) {}
};

// A skill that sleeps until its count is over, and then fires once.
struct ClockBombDef final : AbstractClockSkillDef {
  ClockBombDef() : AbstractClockSkillDef(game::ClockType::CONTENT) {}
  explicit ClockBombDef(SkillDefPtr origin) : AbstractClockSkillDef(game::ClockType::CONTENT, std::move(origin)) {}
  std::shared_ptr<ISkillDef> Clone() const override;
};

// A skill that ends when its count is over.
struct LifeTimeClockDef final : AbstractClockSkillDef {
  LifeTimeClockDef() : AbstractClockSkillDef(game::ClockType::CONTENT) {}
  explicit LifeTimeClockDef(SkillDefPtr origin) : AbstractClockSkillDef(game::ClockType::CONTENT, std::move(origin)) {}
  std::shared_ptr<ISkillDef> Clone() const override;
};

// Count for them at step 10B. Their origin is the clock definition, whose uqid they share.
struct ClockBombWatcherDef final : AbstractClockSkillDef {
  ClockBombWatcherDef() : AbstractClockSkillDef(game::ClockType::CLOCKBOMB) {}
  explicit ClockBombWatcherDef(SkillDefPtr origin);
  std::shared_ptr<ISkillDef> Clone() const override;
};

struct LifeTimeWatcherDef final : AbstractClockSkillDef {
  LifeTimeWatcherDef() : AbstractClockSkillDef(game::ClockType::LIFETIME) {}
  explicit LifeTimeWatcherDef(SkillDefPtr origin);
  std::shared_ptr<ISkillDef> Clone() const override;
};

// Uses up the wedges that its origin needs, at step 6K.
struct WedgeConsumerDef final : AbstractSkillDef {
  WedgeConsumerDef() = default;
  explicit WedgeConsumerDef(SkillDefPtr origin);
  std::shared_ptr<ISkillDef> Clone() const override;
};

// The watcher of a ClockBombDef or LifeTimeClockDef, entered in the registry.
SkillDefPtr CreateWatcher(const SkillDefPtr& clockDefinition, ClockSkillWatcherRegistry& watchers);

// For snapshots.
void AddClockSkillDefTypes(DescribedTypes& types);

}  // namespace game
