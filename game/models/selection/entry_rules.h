// Who may enter a battle, for whom it is recommended, and the special deck rule of a season.
#pragma once

#include <memory>
#include <string>

#include "engine/base/json.h"
#include "game/definitions/battles/match_results.h"

namespace game {

class CardDeckModel;
struct DeckRuleModel;

NAMED_ENUM(EntryRuleType, NONE = 0, RANK_UPPER = 1, RANK_LOWER = 2, RANK_BETWEEN = 3, CLASS_UPPER = 4, CLASS_LOWER = 5,
           CLASS_BETWEEN = 6);

// All bounds are inside; 0 and UNKNOWN are none.
struct ImmutableEntryRuleModel {
  ClassMatchId NeedClassIdLower, NeedClassIdUpper;
  int NeedRankLower, NeedRankUpper;

  explicit ImmutableEntryRuleModel(const JsonNode& node = {});

  EntryRuleType EntryRule() const;  // beside bounds of the class it does not name those of the rank, which still hold
  bool HasRule() const { return EntryRule() != EntryRuleType::NONE; }

  bool Validate(int rank, ClassMatchId classId) const;
  bool ValidateClassIdLower(ClassMatchId classId) const { return classId >= NeedClassIdLower; }
  bool ValidateClassIdUpper(ClassMatchId classId) const {
    return NeedClassIdUpper == ClassMatchId::UNKNOWN || classId <= NeedClassIdUpper;
  }
  bool ValidateRankLower(int rank) const { return NeedRankLower < 1 || rank >= NeedRankLower; }
  bool ValidateRankUpper(int rank) const { return NeedRankUpper < 1 || rank <= NeedRankUpper; }
};

NAMED_ENUM(RecommendEntryRuleType, NONE = 0, RECOMMEND_RANK_LOWER = 1, RECOMMEND_GUIDE_LOWER = 2, BOTH = 3);

// The server has compared the player with it: it sends the texts only to those whom it warns.
struct ImmutableRecommendEntryRuleModel {
  int RecommendRankLower, RecommendGuideLower;
  std::string RecommendRankAlert;  // before an area or a stage
  std::string RecommendAlert;      // before a category

  explicit ImmutableRecommendEntryRuleModel(const JsonNode& node = {});

  RecommendEntryRuleType RuleType() const;
  bool HasRule() const { return RuleType() != RecommendEntryRuleType::NONE; }
};

// "ikusa_setting" of the static settings. Without a list of bans it is never in force.
struct IkusaSettingModel {
  static constexpr int DECK_COST = 180;

  double FromTime, ToTime;  // the end is outside; a negative one never comes
  std::shared_ptr<const DeckRuleModel> DeckRule;

  explicit IkusaSettingModel(const JsonNode& node);

  bool IsDuration(double now) const;
  bool IsDurationAndValidDeck(double now, const CardDeckModel* deck) const;
};

}  // namespace game
