// The cells of the tables in which a profile card is dressed and stamps are chosen. Each is a component on a copy of
// the template of its name in the bundle "canvas/thumbnail": Initialize it once, then update it for every item.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>

#include "game/services/assets/asset_name.h"
#include "game/ui/widgets/lists/canvas_section_table_view.h"

namespace game {

class ThumbnailTexture;
class UIButton;
struct ProfileCardSkinAssetDTO;
struct StampModel;

// A picture that is pressed down, and dark below a check mark.
class CheckableThumbnail : public Component, public ITableViewContent {
 public:
  game::UIButton& UIButton() const;
  bool IsChecked() const;
  SceneObject& ContentSceneObject() const override { return Object(); }

 protected:
  void AddButton(std::function<void()> selected);
  void ShowCheckMark(bool isChecked);
  void SetColor(bool isDarkness);  // of all but the mark
  ThumbnailTexture& Picture() const;
};

class ProfileEditThumbnail : public CheckableThumbnail {
 public:
  static constexpr Vector2 CellSize{170, 171};

  void Initialize(std::function<void(ProfileEditThumbnail&)> selectCallback);
  void SetIsChecked(bool isChecked);
  using CheckableThumbnail::SetColor;
  void SetBaseImage(int rarity);
  void Scale(float scale) { GetTransform().SetLocalScale({scale, scale, scale}); }
  void SetLoadDelaySeconds(float seconds);
  void CheckNewExtra(bool isNewExtra);

 protected:
  void Show(const AssetName& picture, int rarity, std::optional<std::int64_t> num, std::optional<int> grade);
};

struct ProfileCardUncheckThumbnail : ProfileEditThumbnail {};  // it stands for "none"

struct ProfileCardCharaThumbnail : ProfileEditThumbnail {
  void UpdateView(const std::string& cardAssetId, int grade) { UpdateNumView(cardAssetId, grade, std::nullopt); }
  void UpdateNumView(const std::string& cardAssetId, int grade, std::optional<std::int64_t> num);
};

struct ProfileCardSkinThumbnail : ProfileEditThumbnail {
  void UpdateGradeView(const ProfileCardSkinAssetDTO& asset, int grade, int rarity);
  void UpdateNumView(const ProfileCardSkinAssetDTO& asset, std::int64_t num, int rarity);
};

class StampThumbnail : public CheckableThumbnail {
 public:
  static constexpr Vector2 CellSize{310, 210};

  bool ShowTabNum = false;  // of the page on which the stamp lies, from the next update on

  void Initialize(std::function<void(int index)> selectCallback);
  void UpdateStamp(const StampModel& stamp);
  void UpdateStampInfo(const StampModel* stamp);  // empty unless the player has it
  void UpdateStampChecked(bool isChecked);
  void UpdateEnabled(bool isEnabled);  // a disabled one is dark and sounds refused, but its taps are still reported

 private:
  void UpdateButtonState();
  bool isEnabled_ = true;
};

// The mark on a panel whose mission is done, on a copy of the template of its name.
struct CompleteStamp : Component {
  void Hide();
  Steps DoComplete();  // it comes down with a bounce
};

}  // namespace game
