// The tags that a player owns, and the choice of the two that others see beside the name.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/base/enum_names.h"
#include "game/base/observables.h"
#include "game/definitions/rewards/tag.h"

namespace game {

// The effects that a plate of a high grade has.
namespace TagDisplayExtension {
inline bool LabelHighilighted(const TagModel& tag) {
  return tag.BaseLevel >= 5;
}
inline bool LabelParticleEnabled(const TagModel& tag) {
  return tag.BaseLevel >= 3;
}
inline bool IconParticleEnabled(const TagModel& tag) {
  return tag.BaseLevel >= 5;
}
}  // namespace TagDisplayExtension

// A tag with a player's possession of it. Times are the server's; 0 is never.
struct TagDetailModel {
  static constexpr int MAX_USER_NUM = 10000;

  TagModel Tag;
  double FromTime = 0;
  int Count = 0;  // at most 999
  double LatestGetTime = 0;
  double LatestLevelUpTime = 0;
  std::string Description;
  int OrderNo = 0;        // in the server's list
  int AchievementId = 0;  // 0: it has none
  int UserNum = 0;        // who own it; negative: unknown
  std::string RarityName;
  int RarityLevel = 0;

  explicit TagDetailModel(const JsonNode& node);
  explicit TagDetailModel(TagModel tag) : Tag(std::move(tag)) {}
  static std::shared_ptr<const TagDetailModel> ReadIfSent(const JsonNode& node);  // null unless it is an object

  bool IsGet() const { return Count > 0; }
  int GetUserNum() const { return UserNum < MAX_USER_NUM ? UserNum : MAX_USER_NUM; }
  bool IsMaxUserNum() const { return UserNum >= MAX_USER_NUM; }
};

using TagDetail = std::shared_ptr<const TagDetailModel>;

// The levels of one tag, from the first.
class TagDetailLevelListModel {
 public:
  explicit TagDetailLevelListModel(const JsonNode& node);

  int OwnTagLevel, MaxLevel;

  int Count() const { return static_cast<int>(levels_.size()); }
  const TagDetailModel& DetailAtIndex(int index) const;  // raises std::out_of_range
  bool IsGetLevel(int level) const { return OwnTagLevel >= level; }

 private:
  std::vector<TagDetailModel> levels_;
};

NAMED_ENUM(TagSort, NONE = 0, GETTIME = 1, COUNT = 2);
enum class EditMode { Non, Tag1, Tag2 };                     // the slot that is being edited
enum class EditProcess { Non, Tag, Swap, Cell, RemoveTag };  // Cell: ask for the slot

class TagListModel {
 public:
  using ProfileTags = std::pair<TagDetail, TagDetail>;  // either may be null
  struct ModeChange {
    game::EditMode Mode = game::EditMode::Non;
    bool ScrollToTop = false;
  };
  struct Edit {
    EditProcess Process = EditProcess::Non;
    game::EditMode Mode = game::EditMode::Non;
    TagDetail Target = nullptr;
  };

  explicit TagListModel(const JsonNode& node);

  int BattleWonCount, LoginCount;

  int Count() const { return static_cast<int>(tags_.size()); }
  int GetCount() const;  // kinds that are owned
  int GetTotalCount() const;
  TagDetail GetTagAt(int index) const;  // null outside the list
  std::vector<TagDetail> Filter(const std::function<bool(const TagDetailModel&)>& predicate) const;
  void SetSort(TagSort sort);

  const TagDetail& Tag1() const { return profileTags_.Value().first; }
  const TagDetail& Tag2() const { return profileTags_.Value().second; }
  bool IsEmptyProfileTags() const { return !Tag1() && !Tag2(); }
  std::optional<int> GetProfileTagNumber(std::string_view tagId) const;  // 1 or 2
  TagDetail GetSelectProfileTag(game::EditMode state) const;
  bool IsEditingTagFromId(std::string_view tagId) const;
  game::EditMode EditMode() const { return mode_.Value().Mode; }

  // A new subscriber hears the current value at once.
  const Observable<ProfileTags>& OnTagChangeAsObservable() const { return profileTags_; }
  const Observable<ModeChange>& OnModeChangeAsObservable() const { return mode_; }
  const Observable<Edit>& OnEditAsObservable() const { return edit_; }

  void OnClickTagButton(game::EditMode button);
  void OnClickCell(TagDetail target);
  void EditEndProfileTags(TagDetail tag1, TagDetail tag2);  // the server has accepted them

 private:
  std::vector<TagDetail> tags_;
  ValueSubject<ProfileTags> profileTags_;
  ValueSubject<ModeChange> mode_;
  ValueSubject<Edit> edit_;
};

}  // namespace game
