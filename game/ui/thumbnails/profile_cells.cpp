/*
 * Fills the cells by looking up nodes by path below each cell's object and switching them, writing
 * to them or loading pictures into them. All cells of the tables share one button, one picture and
 * one check mark, and whether a cell is checked is read from the mark's node, not from a field.
 * Initialize hangs the tap handler on the button; the update methods then set numbers, plate,
 * picture and darkness for the current item. For stamps the mark and the enabled flag meet in
 * UpdateButtonState, which derives sound and colour from both. The last component plays the mark
 * of a finished panel.
 */
#include "game/ui/thumbnails/profile_cells.h"

#include "engine/base/number_text.h"
#include "game/base/waiting/routine2.h"
#include "game/base/waiting/tween.h"
#include "game/models/profile/profile_card_looks.h"
#include "game/models/profile/stamps.h"
#include "game/services/assets/asset_bundle_utils.h"
#include "game/services/assets/sounds.h"
#include "game/ui/thumbnails/canvas_status.h"
#include "game/ui/thumbnails/thumbnail.h"
#include "game/ui/thumbnails/thumbnail_texture.h"
#include "game/ui/widgets/buttons/canvas_button.h"

namespace game {
namespace {

// The node is there only with a number.
void ShowCellNumber(const SceneObject& cell, const std::string& node, std::optional<std::int64_t> number) {
  // An absent number hides the whole node, so a reused cell does not show that of its previous
  // item. Zero counts as a number and is shown.
  NodeAt(cell, "Base/" + node).SetActive(number.has_value());
  if (number) NodeAt<CanvasText>(cell, "Base/" + node + "/Number").text = NumberText(*number);
}

AssetName SkinPictureOf(const ProfileCardSkinAssetDTO& asset) {
  const ProfileCardSkinAssetDTO thumb = asset.ToThumb();
  return {thumb.Bundle, thumb.Asset};
}

}  // namespace

// The button is added on first use and found again later, so even this const getter can change the
// object.
game::UIButton& CheckableThumbnail::UIButton() const {
  return Object().GetOrAddComponent<UIShiftDownButton>();
}

bool CheckableThumbnail::IsChecked() const {
  return NodeAt(Object(), "Base/CheckMark").ActiveSelf();
}

void CheckableThumbnail::AddButton(std::function<void()> selected) {
  Picture().HasOwnSize = false;
  Picture().Image();  // the button tints only what is there before it
  // The button's own argument is dropped here, as each kind of cell reports something else: itself
  // or its index.
  UIButton().Initialize([selected = std::move(selected)](game::UIButton&) { selected(); });
}

void CheckableThumbnail::ShowCheckMark(bool isChecked) {
  NodeAt(Object(), "Base/CheckMark").SetActive(isChecked);
}

// The tint reaches the parts through the button, so the mark is given the plain colour by an
// override and stays bright on a dark cell.
void CheckableThumbnail::SetColor(bool isDarkness) {
  UIButton().UpdateNormalColor(ThumbnailColor::Of(isDarkness));
  UIButton().OverrideNormalColor(NodeAt<CanvasImage>(Object(), "Base/CheckMark"), ThumbnailColor::NORMAL_COLOR);
}

ThumbnailTexture& CheckableThumbnail::Picture() const {
  return NodeAt<ThumbnailTexture>(Object(), "Base/Picture");
}

// --- Profile cards

void ProfileEditThumbnail::Initialize(std::function<void(ProfileEditThumbnail&)> selectCallback) {
  UIButton().EnabledLongTouch = true;
  // The handler holds a bare pointer to this cell, whose object also carries the button. An empty
  // callback is accepted, and a tap then reports nothing.
  AddButton([this, callback = std::move(selectCallback)] {
    if (callback) callback(*this);
  });
}

void ProfileEditThumbnail::SetIsChecked(bool isChecked) {
  ShowCheckMark(isChecked);
  SetColor(isChecked);
}

void ProfileEditThumbnail::SetBaseImage(int rarity) {
  // The clamp keeps the name within the five plates: a rarity of 0 gives plate_1 and one of 7
  // gives plate_5.
  ShowSpriteAt(Object(), "Base/Plate", "plate_" + NumberText(std::clamp(rarity, 1, 5)));
}

void ProfileEditThumbnail::SetLoadDelaySeconds(float seconds) {
  Picture().DelaySeconds = seconds;
}

void ProfileEditThumbnail::CheckNewExtra(bool isNewExtra) {
  NodeAt(Object(), "Base/NewExtraIcon").SetActive(isNewExtra);
}

// Both numbers are set on every call, so a cell that showed a count and now gets a grade loses the
// count. The check mark, the darkness and the icon for new extras are not touched and need their
// own calls.
void ProfileEditThumbnail::Show(const AssetName& picture, int rarity, std::optional<std::int64_t> num,
                                std::optional<int> grade) {
  ShowCellNumber(Object(), "Num", num);
  ShowCellNumber(Object(), "Grade", grade);
  SetBaseImage(rarity);
  Picture().Load(picture);
}

void ProfileCardCharaThumbnail::UpdateNumView(const std::string& cardAssetId, int grade,
                                              std::optional<std::int64_t> num) {
  // The object takes the card's asset id as its name. The grade is handed on as the rarity, so it
  // picks the plate and is not written out: grade 3 gives plate_3 and no text.
  Object().name = cardAssetId;
  Show(AssetNameTable::Card(cardAssetId), grade, num, std::nullopt);
}

// Unlike a character's grade, that of a skin is written out, while the plate follows the separate
// rarity.
void ProfileCardSkinThumbnail::UpdateGradeView(const ProfileCardSkinAssetDTO& asset, int grade, int rarity) {
  Show(SkinPictureOf(asset), rarity, std::nullopt, grade);
}

void ProfileCardSkinThumbnail::UpdateNumView(const ProfileCardSkinAssetDTO& asset, std::int64_t num, int rarity) {
  Show(SkinPictureOf(asset), rarity, num, std::nullopt);
}

// --- Stamps

void StampThumbnail::Initialize(std::function<void(int)> selectCallback) {
  // This must be asked before the move below, after which the state of selectCallback is
  // unspecified.
  const bool takesTaps = selectCallback != nullptr;
  AddButton([this, callback = std::move(selectCallback)] {
    // The index is read at the tap, not at Initialize, so a reused cell reports the item for which
    // it stands now.
    if (callback) callback(IndexPath.Index);
  });
  UIButton().SetRaycast(takesTaps);
}

void StampThumbnail::UpdateStamp(const StampModel& stamp) {
  UIButton().EnabledLongTouch = true;
  // Sets count from 0 but are shown from 1, so Set 0 reads "1". A stamp without a SetIndex shows
  // no number even when ShowTabNum is on.
  ShowCellNumber(Object(), "TabNum",
                 ShowTabNum && stamp.SetIndex ? std::optional(stamp.SetIndex->Set + 1) : std::nullopt);
  UpdateButtonState();
  std::optional<AssetName> picture;
  // A stamp "12" gives the bundle "stamp/12" and the asset "12_thumb". Without a version the name
  // stays empty, and Load is still called with it.
  if (AssetBundleUtils::StampVersionExists(stamp.Id)) picture = AssetName{"stamp/" + stamp.Id, stamp.Id + "_thumb"};
  Picture().Load(picture);
}

void StampThumbnail::UpdateStampInfo(const StampModel* stamp) {
  // Only a stamp that the player has gets the full update. One not yet obtained loses number and
  // picture but still takes a long touch, while null takes none.
  if (stamp && stamp->IsGet()) return UpdateStamp(*stamp);
  UIButton().EnabledLongTouch = stamp != nullptr;
  ShowCellNumber(Object(), "TabNum", std::nullopt);
  Picture().Load(std::nullopt);
}

void StampThumbnail::UpdateStampChecked(bool isChecked) {
  ShowCheckMark(isChecked);
  UpdateButtonState();
}

// The flag belongs to the cell, not to the stamp: it holds until the next call, and UpdateStamp
// applies it again.
void StampThumbnail::UpdateEnabled(bool isEnabled) {
  isEnabled_ = isEnabled;
  UpdateButtonState();
}

// Must run whenever the mark or the flag changes. Checked gives the select sound and a dark cell,
// enabled and unchecked the same sound and a bright one, disabled and unchecked the refusing sound
// and a dark one.
void StampThumbnail::UpdateButtonState() {
  UIButton().SeClickEnabled = IsChecked() || isEnabled_ ? SE::TAP_SELECT() : UIButton().SeClickDisabled;
  SetColor(IsChecked() || !isEnabled_);
}

void CompleteStamp::Hide() {
  NodeAt(Object(), "Stamp").SetActive(false);
}

// The mark is shown and enlarged at the call itself; the returned steps carry only the tween.
Steps CompleteStamp::DoComplete() {
  const ObjectRef stamp = &NodeAt(Object(), "Stamp");
  // The tween calls this on every update, so the reference is tested each time in case the mark
  // has gone meanwhile.
  const auto resize = [stamp](float scale) {
    if (stamp) stamp->transform.SetLocalScale({scale, scale, scale});
  };
  stamp->SetActive(true);
  // Sets the tween's starting size at once, so that the mark does not appear at its old scale
  // first.
  resize(1.6f);
  return Tween::Create(1.6f, 1, 0.3f, 0, Easing::easeOutBounce)->OnUpdate(resize)->ToRoutine();
}

}  // namespace game
