// What a profile card's panel tells about its owner, and the choice of it.
#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <variant>
#include <vector>

#include "game/definitions/rewards/tag.h"
#include "game/models/profile/profile_card_kinds.h"

namespace game {

struct PanelItemValueTags {
  std::shared_ptr<const TagModel> Tag1, Tag2;  // either may be null
};

struct PanelItemValueHighestRanking {
  std::optional<int> Ranking;
  std::string At;  // the season or event
};

using PanelItemValue = std::variant<std::string, int, double, PanelItemValueTags, PanelItemValueHighestRanking>;

struct ProfileCardPanelItem {
  static constexpr int FEWEST = 1, MOST = 6;  // on one panel

  ProfileCardPanelItemKey Key = ProfileCardPanelItemKey::UNKNOWN;
  PanelItemValue Value;

  // As the key wants it; UNKNOWN raises std::invalid_argument.
  static ProfileCardPanelItem Read(ProfileCardPanelItemKey key, const JsonNode& value);
  static ProfileCardPanelItemKey ReadKey(const JsonNode& node);  // of "item_node"
};

// Some facts have a list of choices, of which the player picks one.
struct ProfileCardPanelItemChoice {
  std::string Id;
  PanelItemValue Value;
};

struct ProfileCardPanelItemSelection {
  ProfileCardPanelItemKey Key;
  std::string ChoiceId{};  // empty for a fact without choices

  JsonNode ToJSON() const;
  bool operator==(const ProfileCardPanelItemSelection&) const = default;
};

// All that one card's panel could tell, and what has been selected of it.
class ProfileCardPanel {
 public:
  using Key = ProfileCardPanelItemKey;
  using Selections = std::vector<ProfileCardPanelItemSelection>;
  enum class Verdict { OK, TOO_SHORT, TOO_MANY, NOT_FOUND };

  explicit ProfileCardPanel(const JsonNode& node);

  // One for each key, in their order, with what it would say now.
  const std::vector<ProfileCardPanelItem>& AllPanelItems() const { return items_; }

  // Gives what the card tells from now on, in the order of the keys. A choice that is gone is replaced by the first.
  std::vector<ProfileCardPanelItem> SetSelections(const Selections& selections);
  static Verdict ValidateLimitSelections(const Selections& selections);
  Verdict ValidateSelections(const Selections& selections) const;

  // The selections as they would be. A new one comes last.
  Selections Check(Key key, const std::string& choiceId) const;
  Selections Uncheck(Key key) const;

  const Selections& GetSelections() const { return selections_; }
  const ProfileCardPanelItemSelection* FindSelection(Key key) const;
  const std::vector<ProfileCardPanelItemChoice>* GetChoices(Key key) const;  // null: it has none
  const ProfileCardPanelItemChoice* FindChoice(Key key, std::string_view choiceId) const;
  const std::vector<Key>& GetDeletedChoiceItemKeys() const { return deleted_; }  // by the last SetSelections

 private:
  std::vector<ProfileCardPanelItem> items_;
  std::map<Key, std::vector<ProfileCardPanelItemChoice>> choices_;
  Selections selections_;
  std::vector<Key> deleted_;
};

}  // namespace game
