// The row of small badges that tells the conditions of a battle on its cell. It needs LinkageSWF::BATTLE_COMMON.
#pragma once

#include <array>
#include <optional>

#include "game/ui/widgets/views/view.h"

namespace game {

struct DeckRuleModel;
struct ImmutableEntryRuleModel;

// A label with nothing to tell takes no room. Whoever updates labels calls Layout afterwards.
class AbstractRuleLabelView : public AppDisplayObjectContainer {
 public:
  static constexpr float LABEL_SPACING = 8;

  AbstractRuleLabelView();
  void UpdateBattleCountLimitLabel(std::optional<int> limit);
  void UpdateSkipEnabledLabel(bool isSkipEnabled);
  void UpdateEntryLabel(const ImmutableEntryRuleModel* rule, bool isDisplayClassLimit);
  void UpdateDeckLabel(const DeckRuleModel* rule, bool isDisplayLimitationCard, bool appliedClassMatchMastersRule);
  void UpdateRetryLabel(bool isRetryEnabled);
  void UpdateNeedTagsLabel(bool isNeedTags);

  // A hidden one keeps its room.
  void SetEntryRuleLabelVisibility(bool isVisible) { labels_[ENTRY]->visible = isVisible; }
  void SetDeckRuleLabelVisibility(bool isVisible) { labels_[DECK]->visible = isVisible; }
  void Layout() override;

 private:
  enum Slot { BATTLE_COUNT, SKIP, ENTRY, DECK, RETRY, NEED_TAGS, SLOTS };  // from the left
  DisplayObjectContainer& Emptied(Slot slot);

  std::array<std::shared_ptr<DisplayObjectContainer>, SLOTS> labels_;
};

struct BattleAreaRuleLabelView : AbstractRuleLabelView {
  void Update(const ImmutableEntryRuleModel* entryRule, const DeckRuleModel* deckRule, bool isNeedTagsRule);
};

struct TowerRuleLabelView : AbstractRuleLabelView {
  void Update(const ImmutableEntryRuleModel* entryRule, const DeckRuleModel* deckRule, bool isSkipEnabled,
              bool isRetryEnabled);
};

struct CustomBattleRuleLabelView : AbstractRuleLabelView {
  void Update(int battleCountLimit, const ImmutableEntryRuleModel* entryRule, const DeckRuleModel* deckRule,
              bool appliedClassMatchMastersRule);
};

}  // namespace game
