/*
 * Builds a tag's cell from a plate with icon and name, a row of level marks, a count and small
 * icons. Updating the cell hides it and passes the tag to its label, which loads the plate; when
 * the plate is there, the label shows itself and calls back to show the cell. Rises are set apart
 * from the data: SetIsLevelUp blinks an arrow and the highest filled mark, and SetIsUp blinks the
 * count. Blinking marks and effects are made anew when the state changes, so their owners end them
 * by hand.
 */
#include "game/ui/chrome/tag_cell_swf.h"

#include "engine/base/number_text.h"
#include "game/models/profile/player_tags.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/thumbnails/item_thumbnails.h"
#include "game/ui/widgets/motion/loops.h"
#include "game/ui/widgets/numbers/bitmap_text.h"
#include "game/ui/widgets/views/bundle_picture.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

constexpr float TAG_NAME_SIZE = 38, TAG_NAME_Y = 51;
// Frames of a clip count from 1, so LEVEL_RISEN is 3.
enum TagLevelFrame { LEVEL_EMPTY = 1, LEVEL_FILLED, LEVEL_RISEN };

std::shared_ptr<MovieClip> TagClip(std::string_view symbol, int frame = 1) {
  auto clip = LinkageSWF::CreateMovieClip(LinkageSWF::TAG_CELL, symbol);
  if (!clip) throw std::logic_error("The artwork of the tags is not loaded.");
  clip->gotoAndStop(frame);
  return clip;
}

// Stops first, so that a repeated call starts one blink afresh and a call with false ends it.
void SetBlinking(BlinkView& view, bool isBlinking) {
  view.StopBlinkAlpha();
  if (isBlinking) view.BlinkAlpha(BlinkView::DEFAULT_BLINK_ALPHA_SPEED, 0, 1);
}

}  // namespace

TagLabelSwf::TagLabelSwf() : AppDisplayObjectContainer(nullptr) {
  using ChromeParts::Place;
  base_ = Place(*Asset(), AddDestroyableItem(std::make_shared<BundlePicture>()), 11, 4);
  thumb_ = Place(*Asset(), AddDestroyableItem(std::make_shared<TagThumbnailSwf>()), 13, 6);
  thumb_->HideBase(true);
  const auto name = std::make_shared<DropshadowTextView>(TagNameTextFormat(TAG_NAME_SIZE), 335, 114);
  name_ = Place(*Asset(), AddDestroyableItem(name), 135, TAG_NAME_Y);
}

std::shared_ptr<TextFormat> TagLabelSwf::TagNameTextFormat(float fontSize) {
  return CorvaneText::CreateFormat(CorvaneText::FONT_MINCYO, CorvaneText::COLOR_BROWN_ULTRA_LIGHT, fontSize,
                                   TextFormat::CENTER);
}

void TagLabelSwf::Update(const TagModel& tag) {
  // Hidden before Load, so that a callback that comes at once is not undone.
  Asset()->visible = false;
  base_->Load(AssetNameTable::TagBase(tag.LabelBaseName()), {PSD_BASE_WIDTH, PSD_BASE_HEIGHT}, [this] {
    Asset()->visible = true;
    if (BaseImageLoadedCallback) BaseImageLoadedCallback();
  });
  TextUtils::SetTextWithAutoSize(*name_, tag.Name, {15, TAG_NAME_SIZE});
  // Moves a shrunken name down to keep it near the middle of its line: size 28 gives (38 - 28) *
  // 0.35 + 51 = 54.5. It has to follow the automatic sizing, which chooses the size.
  name_->y = (TAG_NAME_SIZE - name_->Label->textFormat()->size) * 0.35f + TAG_NAME_Y;
  thumb_->Update(tag, false);
  EndView(effect_);
  if (TagDisplayExtension::LabelParticleEnabled(tag))
    effect_ = Asset()->AddChild(std::make_shared<EffectView>(TagClip("TagLabel_Lv" + NumberText(tag.BaseLevel))));
}

// Reckoned from constants, 11 + 482 = 493, so it holds before the plate is loaded.
float TagLabelSwf::GetWidth() const {
  return base_->x + PSD_BASE_WIDTH;
}

float TagLabelSwf::GetHeight() const {
  return base_->y + PSD_BASE_HEIGHT;
}

void TagLabelSwf::Destroy() {
  // The callback points into the cell that owns this label, so it is dropped before anything else.
  BaseImageLoadedCallback = nullptr;
  EndView(effect_);
  AppDisplayObjectContainer::Destroy();
}

LevelProgressViewSwf::LevelProgressViewSwf() : AppDisplayObjectContainer(nullptr) {
  levelUpIcon_ = Asset()->AddChild(AddDestroyableItem(std::make_shared<BlinkView>(TagClip("Icon_Up"))));
  levelUpIcon_->visible = false;
  for (int i = 0; i < LEVEL_QUANTINY; ++i)
    marks_.push_back(ChromeParts::Place(*Asset(), TagClip("Icon_TagLevel"), 40 + 26 * static_cast<float>(i), 5));
  // Comes last, as it needs the marks and reads the arrow's visibility through IsLevelUp.
  UpdateProgress(0, 0);
}

// Marks above maxLevel are hidden. Level 2 of 4 shows four marks with two filled; a level of 7
// with a maximum of 4 fills four, and a negative one fills none.
void LevelProgressViewSwf::UpdateProgress(int currentLevel, int maxLevel) {
  filled_ = std::clamp(std::min(currentLevel, maxLevel), 0, LEVEL_QUANTINY);
  for (int level = 1; const auto& mark : marks_) {
    mark->visible = level <= maxLevel;
    mark->gotoAndStop(level++ <= filled_ ? LEVEL_FILLED : LEVEL_EMPTY);
  }
  UpdateBlinkMark();
}

void LevelProgressViewSwf::SetIsLevelUp(bool isLevelUp) {
  // The arrow's visibility is what IsLevelUp returns, so it is set before UpdateBlinkMark asks for
  // it.
  levelUpIcon_->visible = isLevelUp;
  SetBlinking(*levelUpIcon_, isLevelUp);
  UpdateBlinkMark();
}

// Lays a blinking mark over the highest filled one: with three filled that is marks_[2] at x 92.
// It runs after each change of level or rise, since either can move or remove it.
void LevelProgressViewSwf::UpdateBlinkMark() {
  EndView(blinkMark_);
  if (!IsLevelUp() || filled_ == 0) return;
  const MovieClip& highest = *marks_[static_cast<std::size_t>(filled_ - 1)];
  blinkMark_ = ChromeParts::Place(*Asset(), std::make_shared<BlinkView>(TagClip("Icon_TagLevel", LEVEL_RISEN)),
                                  highest.x, highest.y);
  SetBlinking(*blinkMark_, true);
}

void LevelProgressViewSwf::Destroy() {
  EndView(blinkMark_);
  AppDisplayObjectContainer::Destroy();
}

TagCellSwf::TagCellSwf() {
  using ChromeParts::Place;
  AddAsset();
  label_ = Place(*Asset(), AddDestroyableItem(std::make_shared<TagLabelSwf>()));
  // The cell waits for the plate, too, so its count and marks do not appear without it.
  label_->BaseImageLoadedCallback = [this] { Asset()->visible = true; };
  countLabel_ = Place(*Asset(), AddDestroyableItem(std::make_shared<BlinkView>(nullptr)), 460, 90);
  count_ = countLabel_->Asset()->AddChild(AddDestroyableItem(
      std::make_shared<BitmapText>(BitmapTextType::PIECE, BitmapText::Alignment::RIGHT, TextBaseline::TOP)));
  countLabel_->Lock(true);
  new_ = Place(*Asset(), AddDestroyableItem(std::make_shared<NewIcon>(NewIconType::CARD)), 406, 10);
  levels_ = Place(*Asset(), AddDestroyableItem(std::make_shared<LevelProgressViewSwf>()), 106, 90);
  profileTagIcon_ = Place(*Asset(), TagClip("Icon_TagSet"), 50, 100);
  new_->visible = profileTagIcon_->visible = false;
}

void TagCellSwf::Update(const TagDetailModel& detail) {
  Asset()->visible = false;
  label_->Update(detail.Tag);
  count_->SetText("x" + NumberText(detail.Count));
  levels_->UpdateProgress(detail.Tag.Level, detail.Tag.MaxLevel);
}

// Also sets the visibility of the count, so a different choice through SetIsShowCount has to come
// afterwards.
void TagCellSwf::SetIsGet(bool isGet) {
  SetIsShowCount(isGet);
  label_->colorTransform = levels_->colorTransform = ThumbnailColor::Of(!isGet);
}

void TagCellSwf::SetEditing(bool isEditing) {
  profileTagIcon_->alpha = isEditing ? 0.6f : 1;
}

void TagCellSwf::SetProfileTagNumber(std::optional<int> number) {
  profileTagIcon_->visible = number.has_value();
  // The number is the frame of the icon; without one the icon is hidden and its frame stays.
  if (number) profileTagIcon_->gotoAndStop(*number);
}

void TagCellSwf::SetLevelProgressToRight(bool toRight) {
  levels_->x = toRight ? 300 : 106;
}

// Call it after Update, because the arrow stands left of the count by its present width: a width
// of 50 gives x -84. The arrow is made at the first rise and then only shown or hidden.
void TagCellSwf::SetIsUp(bool isUp) {
  count_->colorTransform = isUp ? CorvaneText::COLOR_YELLOW : ThumbnailColor::NORMAL_COLOR;
  if (isUp && !upIcon_) upIcon_ = ChromeParts::Place(*countLabel_->Asset(), TagClip("Icon_Up"), 0, -2);
  if (upIcon_) {
    upIcon_->visible = isUp;
    upIcon_->x = -34 - count_->width();
  }
  SetBlinking(*countLabel_, isUp);
}

void TagCellSwf::Destroy() {
  // The pointer is emptied before the button is destroyed, so a second Destroy finds nothing left
  // to end.
  if (TagButton) std::exchange(TagButton, nullptr)->Destroy();
  AbstractCell::Destroy();
}

}  // namespace game
