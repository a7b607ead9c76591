// Builds every card that is shown or played from the card master.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/definitions/cards/meta_card.h"
#include "game/definitions/skills/skill_adjust.h"

namespace game {

struct MasterRegistries;
struct SkillLevelDTO;
struct SkillTexts;
struct SummonedCards;

// One card of a player: which it is and how far it has grown.
struct CardGrowth {
  std::string CardId{};
  std::string UqId{};  // empty for a card that nobody owns
  int Level = 1;
  int SkillLevelPrimary = 0;  // 0 counts as 1 for a card that nobody owns
  int SkillLevelSecondary = 0;
  int HpPlus = 0;
  int AttackPlus = 0;
  int Hp = -1;  // taken as it is, without HpPlus; -1: worked out from the level
  int Attack = -1;

  int PutIndex = -1;  // in battles: see BattleCard

  // In collections:
  std::optional<std::int64_t> Exp{};  // absent: where the level begins
  double GetTime = 0;
  bool IsNew = false;
  bool IsProtect = false;
  bool IsFirstGet = false;
};

// What the master lacks raises std::invalid_argument.
class CardGeneratorFacade : public SkillReplacer {
 public:
  // `now` is the server's time in Unix milliseconds. The masters must outlive this.
  CardGeneratorFacade(const MasterRegistries& masters, std::function<double()> now);

  std::shared_ptr<MetaCardModel> CreateMetaCard(const JsonNode& jsonNode) const;
  std::shared_ptr<MetaCardModel> CreateMetaCard(const CardGrowth& growth) const;

  std::shared_ptr<BattleCard> CreateBattleCard(const JsonNode& jsonNode) const;
  std::shared_ptr<BattleCard> CreateBattleCard(const CardGrowth& growth) const;

  // The decks of a computer opponent, one for each wave; the first card leads. Each call gives the cards new unique
  // ids.
  std::vector<std::vector<std::shared_ptr<BattleCard>>> CreateEnemyDecks(const JsonNode& enemyDeck) const;

  std::shared_ptr<ISkillDef> CreateAdjustedSkill(const ICard& card, std::string_view uqId, std::string_view skillId,
                                                 int level, int maxLevel, bool isPrimary) const override;

 private:
  struct Slot;                                  // one of a card's two skills
  struct Summons;                               // a card that a skill brings into play
  using Chain = std::vector<std::string_view>;  // the cards being built, so that cards which bring each other end

  std::shared_ptr<MetaCardModel> CreateMetaCard(const CardGrowth& growth, Chain& chain) const;
  void FindSummons(const Slot& slot, std::vector<Summons>& found) const;
  void AddSummoned(const std::vector<Summons>& summons, const CardGrowth& growth, SummonedCards& cards,
                   Chain& chain) const;
  void GiveSkills(ICard& card, const CardDTO& row, const CardGrowth& growth, Chain& chain) const;

  std::shared_ptr<ISkillDef> CreateSkill(const Slot& slot, const SummonedCards& cards) const;
  std::shared_ptr<ISkillDef> CreateTwin(const Slot& slot, const SummonedCards& cards) const;
  std::shared_ptr<ISkillDef> CreatePlain(const Slot& slot, const SummonedCards& cards) const;
  std::shared_ptr<ISkillDef> CreateWish(const Slot& parent, std::string_view skillId, const std::string& name,
                                        const SummonedCards& cards) const;
  SkillTexts Texts(const Slot& slot, bool mustHaveLevels) const;

  const MasterRegistries& masters_;
  std::function<double()> now_;
};

}  // namespace game
