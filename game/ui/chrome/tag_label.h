// A player's tag on a canvas screen. Each is a component on a copy of the template of its name in "canvas/tag", or on
// nodes like those. A picture that is missing is left out.
#pragma once

#include <optional>

#include "engine/run/component.h"
#include "game/definitions/rewards/tag.h"
#include "game/ui/widgets/buttons/canvas_button.h"
#include "game/ui/widgets/lists/canvas_section_table_view.h"

namespace game {

class LoadMaterialOperation;
struct TagDetailModel;
struct AssetName;

// One picture out of a bundle on the raw image of its object. Only the last one counts.
class TagPicture : public Component {
 public:
  void Load(const AssetName& name);
  void Clear();
  bool IsSettled() const { return !isLoading_; }  // it is there, or will not come

 private:
  void OnUpdate() override;
  void OnDestroy() override;

  std::shared_ptr<LoadMaterialOperation> load_;
  bool isLoading_ = false;
};

// The icon on its plate: the nodes "IconBase" and "Icon", and perhaps "Effect".
class TagThumbnail : public Component {
 public:
  void UpdateTag(const TagModel& tag, bool effectEnabled, bool baseEnabled);
  bool IsSettled() const;
  void Cancel();
};

// The plate with icon and name: the nodes "Base", "Thumbnail", "Name" and "Highlight", and perhaps "Effect3" and so on
// for the grades of the plate. It is seen once its pictures are settled.
class TagLabel : public Component {
 public:
  void UpdateTag(const TagModel* tag, float minFontSize, float maxFontSize);  // null hides it
  void Hide();

 private:
  void OnUpdate() override;
};

// A label in a list, with its count, its levels and its marks.
class TagCell : public Component, public ITableViewContent {
 public:
  void Initialize(game::UIButton::SelectedCallback selected, game::UIButton::StateCallback stateChanged = nullptr);
  void Display(const TagDetailModel* detail, bool isUp, bool isLevelUp, bool showCount);  // null hides the label alone
  game::UIButton& UIButton() const;

  bool IsNew() const;
  void SetIsNew(bool isNew);
  bool IsShowCount() const;
  void SetIsGet(bool isGet);                            // one that is not owned is dark and has no count
  void SetEditing(bool isEditing);                      // dims the marks of the profile tags
  void SetProfileTagNumber(std::optional<int> number);  // 1 or 2

  SceneObject& ContentSceneObject() const override { return Object(); }
};

}  // namespace game
