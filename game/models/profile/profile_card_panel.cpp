/*
 * Reads from one JSON node what a card's panel could say about each key, and keeps which of it is
 * selected. The constructor fills items_ and choices_ first, then passes the saved selections to
 * SetSelections, which writes the picked values into items_. Check and Uncheck work on a copy of
 * selections_, so a change takes effect only when their result goes to SetSelections. That method
 * enforces no limits; ValidateSelections is the separate test for them.
 */
#include "game/models/profile/profile_card_panel.h"

#include <algorithm>

#include "engine/base/text.h"
#include "game/base/text/json_node_utils.h"

namespace game {
namespace {

using enum ProfileCardPanelItemKey;

std::shared_ptr<const TagModel> ReadTag(const JsonNode& node) {
  return node.Kind() == JsonKind::Object ? std::make_shared<TagModel>(node) : nullptr;
}

// The key alone decides which alternative of the variant is filled, so a reader of the value can
// rely on the key. The type of the second argument to ToValue matters: 0.0 makes a double, 0 an
// int.
PanelItemValue ReadValue(ProfileCardPanelItemKey key, const JsonNode& node) {
  switch (key) {
    case JOIN_TIME:
      return JsonNodeUtils::ToValue(node, 0.0);
    case LOGIN_COUNT:
    case BATTLE_WON_COUNT:
    case BATTLE_COUNT:
      return JsonNodeUtils::ToValue(node, 0);
    case TAG:
      return PanelItemValueTags{ReadTag(node["tag1"]), ReadTag(node["tag2"])};
    case SKARVEL_HIGHEST_RANKING:
    case CLASS_MATCH_HIGHEST_RANKING:
    case GLORY_MODE_HIGHEST_RANKING:
    case CUP_HIGHEST_RANKING:
    case ROYAL_BATTLE_HIGHEST_RANKING: {
      const int ranking = JsonNodeUtils::ToValue(node["ranking"], 0);
      // A ranking of 0 or less means that there is none: 3 stays 3, 0 becomes nullopt.
      return PanelItemValueHighestRanking{ranking > 0 ? std::optional(ranking) : std::nullopt,
                                          JsonNodeUtils::ToValue(node["at"], "")};
    }
    default:
      return JsonNodeUtils::ToValue(node, "");
  }
}

// The JSON names are the enumerators' names in lower case, JOIN_TIME being "join_time", and
// ReadKey goes the opposite way. Renaming an enumerator therefore changes what is read and sent.
std::string NodeName(ProfileCardPanelItemKey key) {
  return ToLower(EnumName(key));
}

}  // namespace

ProfileCardPanelItem ProfileCardPanelItem::Read(ProfileCardPanelItemKey key, const JsonNode& value) {
  ProfileCardDefinition::Title(key);  // refuses a key that is none
  return {key, ReadValue(key, value)};
}

// An unfamiliar name gives UNKNOWN instead of an exception. Such a selection stays in selections_
// and counts towards the limits, but matches no item and so shows nothing.
ProfileCardPanelItemKey ProfileCardPanelItem::ReadKey(const JsonNode& node) {
  return EnumNamed<ProfileCardPanelItemKey>(ToUpper(node["item_node"].Value())).value_or(UNKNOWN);
}

JsonNode ProfileCardPanelItemSelection::ToJSON() const {
  JsonNode node = JsonNode::Object({{"item_node", NodeName(Key)}});
  if (!ChoiceId.empty()) node.Set("item_id", ChoiceId);
  return node;
}

ProfileCardPanel::ProfileCardPanel(const JsonNode& node) {
  // Relies on the keys being consecutive from JOIN_TIME to PLAYSTYLE. A key added outside that
  // span would get no item.
  for (Key key = JOIN_TIME; key <= PLAYSTYLE; key = static_cast<Key>(static_cast<int>(key) + 1)) {
    JsonNode value = node["profile_panel_item"][NodeName(key)];
    if (value.Kind() == JsonKind::Array) {
      std::vector<ProfileCardPanelItemChoice> choices;
      for (const JsonNode& choice : value.Items())
        choices.push_back({std::string(choice["id"].Value()), ReadValue(key, choice["name"])});
      // The first choice's name serves as the value until SetSelections picks another.
      value = value[std::size_t{0}]["name"];
      // An empty list is not stored, so a list from GetChoices has at least one entry and
      // SetSelections may call front() on it.
      if (!choices.empty()) choices_[key] = std::move(choices);
    }
    items_.push_back(ProfileCardPanelItem::Read(key, value));
  }
  Selections saved;
  for (const JsonNode& selection : node["profile_panel"].Items())
    saved.push_back({ProfileCardPanelItem::ReadKey(selection), std::string(selection["item_id"].Value())});
  // Has to come last, since it looks in choices_ and writes into items_.
  SetSelections(saved);
}

// Replaces the whole selection. Check and Uncheck return copies, so their results can be passed in
// although selections_ is cleared before the argument is read.
std::vector<ProfileCardPanelItem> ProfileCardPanel::SetSelections(const Selections& selections) {
  deleted_.clear();
  selections_.clear();
  for (ProfileCardPanelItemSelection selection : selections) {
    if (const auto* choices = GetChoices(selection.Key)) {
      const ProfileCardPanelItemChoice* choice = FindChoice(selection.Key, selection.ChoiceId);
      // With choices "3" and "5" and a saved "7", the key is noted in deleted_, the selection
      // becomes "3" and the item takes the value of "3". An empty id that matches no choice is
      // treated the same way.
      if (!choice) {
        deleted_.push_back(selection.Key);
        choice = &choices->front();
      }
      selection.ChoiceId = choice->Id;
      // The search cannot fail, because the constructor adds an item for every key that it gives
      // choices. The item keeps this value even after the fact is deselected.
      std::ranges::find(items_, selection.Key, &ProfileCardPanelItem::Key)->Value = choice->Value;
    }
    selections_.push_back(std::move(selection));
  }
  std::vector<ProfileCardPanelItem> shown;
  // Walks items_, not selections_, so the result follows the keys while selections_ keeps the
  // order of picking. A key selected twice appears once.
  std::ranges::copy_if(items_, std::back_inserter(shown),
                       [this](const ProfileCardPanelItem& item) { return FindSelection(item.Key) != nullptr; });
  return shown;
}

// Both limits are inclusive: 0 selections are TOO_SHORT, 1 to 6 are OK and 7 are TOO_MANY.
ProfileCardPanel::Verdict ProfileCardPanel::ValidateLimitSelections(const Selections& selections) {
  if (std::ssize(selections) < ProfileCardPanelItem::FEWEST) return Verdict::TOO_SHORT;
  return std::ssize(selections) > ProfileCardPanelItem::MOST ? Verdict::TOO_MANY : Verdict::OK;
}

ProfileCardPanel::Verdict ProfileCardPanel::ValidateSelections(const Selections& selections) const {
  if (const Verdict limit = ValidateLimitSelections(selections); limit != Verdict::OK) return limit;
  const auto isLost = [this](const ProfileCardPanelItemSelection& selection) {
    // FindChoice also gives null for a fact without choices, so GetChoices is asked first;
    // otherwise every such fact would count as lost.
    return GetChoices(selection.Key) && !FindChoice(selection.Key, selection.ChoiceId);
  };
  return std::ranges::any_of(selections, isLost) ? Verdict::NOT_FOUND : Verdict::OK;
}

// Removing the key first keeps it from occurring twice. Checking A again in A, B, C with another
// choice gives B, C, A.
ProfileCardPanel::Selections ProfileCardPanel::Check(Key key, const std::string& choiceId) const {
  Selections selections = Uncheck(key);
  selections.push_back({key, choiceId});
  return selections;
}

ProfileCardPanel::Selections ProfileCardPanel::Uncheck(Key key) const {
  Selections selections = selections_;
  std::erase_if(selections, [key](const ProfileCardPanelItemSelection& selection) { return selection.Key == key; });
  return selections;
}

// The pointer leads into selections_ and is no longer valid after the next SetSelections.
const ProfileCardPanelItemSelection* ProfileCardPanel::FindSelection(Key key) const {
  const auto found = std::ranges::find(selections_, key, &ProfileCardPanelItemSelection::Key);
  return found == selections_.end() ? nullptr : &*found;
}

const std::vector<ProfileCardPanelItemChoice>* ProfileCardPanel::GetChoices(Key key) const {
  const auto found = choices_.find(key);
  return found == choices_.end() ? nullptr : &found->second;
}

const ProfileCardPanelItemChoice* ProfileCardPanel::FindChoice(Key key, std::string_view choiceId) const {
  const auto* choices = GetChoices(key);
  if (!choices) return nullptr;
  const auto found = std::ranges::find(*choices, choiceId, &ProfileCardPanelItemChoice::Id);
  return found == choices->end() ? nullptr : &*found;
}

}  // namespace game
