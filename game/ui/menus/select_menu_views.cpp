/*
 * Makes the parts of the select menus out of their shared artwork: header, footer and the table's
 * cells, and beside them a skill icon and a bar with a count of the selection. The menu asks the
 * static size functions of the cell to lay out its rows before a cell exists, and Show uses the
 * same body heights, so the two must stay in step. Cells are reused: Show first clears what the
 * last entry added, then places mark, texts and icons, and stretches the body around them. The
 * artwork has to be loaded before any of the menu parts is made or measured.
 */
#include "game/ui/menus/select_menu_views.h"

#include "engine/base/text.h"
#include "engine/run/loop_state.h"
#include "game/base/view/layout_utils.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/thumbnails/placing.h"
#include "game/ui/widgets/buttons/swf_button.h"
#include "game/ui/widgets/texts/text_kit.h"
#include "game/ui/widgets/views/bundle_picture.h"

namespace game {
namespace {

using namespace CorvaneText;

// ICON_STEP leads from the left edge of one icon to that of the next, and likewise from row to
// row.
constexpr float ICON_Y = 19, ICON_MARGIN_TOP = 21, ICON_GAP = 9, ICON_STEP = SelectMenuCell::ICON_SIZE + ICON_GAP;
constexpr Vector2 PICTURE_AT{129, 100};
constexpr float TITLE_SIZE = 38, TITLE_TEXT_WIDTH = 560;
constexpr Color HIGHLIGHT_COLOR{1.4f, 1.4f, 1.4f, 1}, DISABLE_COLOR{0.7f, 0.7f, 0.7f, 1};

std::shared_ptr<MovieClip> MenuSymbol(std::string_view name) {
  auto clip = LinkageSWF::CreateMovieClip(LinkageSWF::COMMON_SELECT_MENU, name);
  // Stops at the missing artwork, rather than at a null clip somewhere in the layout.
  if (!clip) throw std::logic_error("The artwork of the select menus is not loaded");
  return clip;
}

// Measured on a symbol made for this alone. The borders keep their height while the body
// stretches, so a cell is as high as its body plus `borders`.
struct SelectMenuCellSize {
  SelectMenuCellSize() {
    const auto base = PartOf(*MenuSymbol("SelectButtonCell"), "base_mc");
    width = PartOf(*base, "body_mc")->width();
    body = PartOf(*base, "body_mc")->height();
    borders = PartOf(*base, "top_mc")->height() + PartOf(*base, "bottom_mc")->height();
  }
  float width, body, borders;
};

float BodyHeight(int iconCount, int iconsPerRow) {
  // Rounds up: 7 icons at 3 per row make (7 + 2) / 3 = 3 rows. Their body holds 3 icon heights, 2
  // gaps of 9 and 2 margins of 21. Up to one row the body keeps the height of the artwork.
  // `iconsPerRow` must not be 0.
  const int rows = (iconCount + iconsPerRow - 1) / iconsPerRow;
  return rows <= 1 ? LoopState<SelectMenuCellSize>().body
                   : static_cast<float>(rows) * ICON_STEP - ICON_GAP + 2 * ICON_MARGIN_TOP;
}

float BodyHeightWithPicture(float pictureHeight) {
  // A picture 200 high gives 100 + 200 + 34 = 334.
  return PICTURE_AT.y + pictureHeight + 34;
}

}  // namespace

SelectMenuHeader::SelectMenuHeader(const std::optional<std::string>& title)
    : AppDisplayObjectContainer(MenuSymbol("Header")) {
  const auto format = CreateFormat(FONT_MINCYO, COLOR_BROWN_ULTRA_LIGHT, 48, TextFormat::CENTER);
  const auto label = AddDestroyableItem(
      AddAt(*Asset(), std::make_shared<DropshadowTextView>(format, LayoutUtils::PSD_W, GetHeight()), 0, 24));
  // Only a missing title becomes a dash; an empty one stays empty.
  label->SetText(title.value_or("-"));
}

SelectMenuFooter::SelectMenuFooter(SelectMenuFooterType type, const Callbacks& callbacks)
    : AppDisplayObjectContainer(MenuSymbol("Footer")) {
  PartOf(*Asset(), "base_mc")->visible = false;
  if (type == SelectMenuFooterType::CLOSE) {
    AddButton("Button_Close", 0, callbacks.close);
  } else if (type == SelectMenuFooterType::COMPLETE) {
    AddButton("Button_Complete", 0, callbacks.complete);
  } else {
    // Set for this type alone, so DisableResetButton does nothing on the other footers.
    resetButton_ = AddButton("Button_Reset_S", 0, callbacks.reset);
    // Starts where the reset button ends, by the width of its artwork.
    AddButton("Button_Complete_S", resetButton_->Asset()->width(), callbacks.complete);
  }
}

std::shared_ptr<UIButtonSwf> SelectMenuFooter::AddButton(std::string_view symbol, float x,
                                                         std::function<void()> callback) {
  const auto clip = AddAt(*Asset(), MenuSymbol(symbol), x, 0);
  return AddDestroyableItem(
      std::make_shared<UIShiftDownButtonSwf>(*clip, [callback = std::move(callback)](UIButtonSwf&) {
        // A footer can be made without all its callbacks; the button then does nothing.
        if (callback) callback();
      }));
}

void SelectMenuFooter::DisableResetButton() {
  if (resetButton_) resetButton_->SetEnabled(false);
}

// --- The cell

float SelectMenuCell::GetWidth(int columns) {
  return LoopState<SelectMenuCellSize>().width / static_cast<float>(columns);
}

// Must give the height that Show gives the cell for the same icons, or the rows would overlap or
// gape.
float SelectMenuCell::GetHeight(int iconCount, int iconsPerRow) {
  return BodyHeight(iconCount, iconsPerRow) + LoopState<SelectMenuCellSize>().borders;
}

float SelectMenuCell::GetHeightWithPicture(float pictureHeight) {
  return BodyHeightWithPicture(pictureHeight) + LoopState<SelectMenuCellSize>().borders;
}

SelectMenuCell::SelectMenuCell(int columns, PositiveCallback selected, PositiveCallback buttonSelected)
    : AbstractCell(std::move(selected)), columns_(columns), buttonSelected_(std::move(buttonSelected)) {
  // Lies below the artwork. Show makes it visible for disabled entries only, and as high as the
  // whole cell.
  ground_ = AddChild(LinkageSWF::CreateRect(0));
  ground_->SetWidth(GetWidth(columns));
  AddAsset(MenuSymbol("SelectButtonCell"));
  const auto base = PartOf(*Asset(), "base_mc");
  // Only the base is fitted to the column. Marks, texts and icons are children of the asset beside
  // it, and so are not squeezed.
  base->SetWidth(GetWidth(columns));
  body_ = PartOf(*base, "body_mc");
  bottom_ = PartOf(*base, "bottom_mc");
  // Both texts are borrowed from the cache, and Destroy hands them back.
  title_ = Asset()->AddChild(TTFCache::Get(
      TTFCacheKey::COMMON, CreateFormat(FONT_GOTHIC, COLOR_BROWN_ULTRA_LIGHT, TITLE_SIZE, TextFormat::LEFT)));
  // Two columns leave 280 of the 560 for each title.
  title_->SetWidth(TITLE_TEXT_WIDTH / static_cast<float>(columns));
  subTitle_ = AddAt(
      *Asset(),
      TTFCache::Get(TTFCacheKey::COMMON, CreateFormat(FONT_GOTHIC, Color::FromHex(0xCABFB5), 30, TextFormat::LEFT)), 0,
      38);
  subTitle_->SetWidth(GetWidth(columns));
  button_ = AddDestroyableItem(std::make_shared<UIButtonSwf>(*Asset(), [this](UIButtonSwf&) { SelectPositive(); }));
  button_->PressedColor = HIGHLIGHT_COLOR;
  button_->DisabledColor = DISABLE_COLOR;
}

void SelectMenuCell::Show(const SelectMenuInfo& entry, Icons icons) {
  // Without this a reused cell would keep the mark and icons of its last entry.
  Clear();
  const bool isMarked = entry.Type != CheckableType::UNKNOWN, isAlone = columns_ < 2;
  if (isMarked) {
    const auto mark = MenuSymbol(entry.IsRadio() ? "Radio" : "CheckBox");
    PartOf(*mark, "indicator_mc")->visible = entry.Checked;
    Put(mark, 0, 0);
  }
  const float iconX = isMarked ? (isAlone ? 120.0f : 111.0f) : (isAlone ? 17.0f : 11.0f);
  // With a mark in a single column the icon stands at 120 and the text at 125, or at 205 beside an
  // icon. Without a mark both start at 17, and an icon moves the text to 97.
  const float textX = isMarked ? (isAlone ? 125.0f : 109.0f) : iconX;
  Put(icons.title, iconX, ICON_Y);
  ShowTexts(entry, icons.title ? textX + 80 : textX);

  // A button takes the place of the right icons, which then must not count for height or highlight
  // below.
  if (icons.button) icons.right.reset();
  if (icons.button) ShowButton(icons.button);
  if (icons.right) ShowRightIcons(*icons.right, icons.perRow);
  Put(icons.picture, PICTURE_AT.x, PICTURE_AT.y);
  const int iconCount = icons.right ? static_cast<int>(icons.right->size()) : 0;
  body_->SetHeight(icons.picture ? BodyHeightWithPicture(icons.pictureHeight) : BodyHeight(iconCount, icons.perRow));
  body_->colorTransform = (isMarked && entry.Checked) || iconCount > 0 ? HIGHLIGHT_COLOR : UIButtonColor::DEFAULT_COLOR;
  // Stretching the body does not move the bottom border, so it is set below the new height, and
  // the ground is measured from it afterwards.
  bottom_->y = body_->y + body_->height();
  button_->SetEnabled(entry.ButtonEnabled);
  ground_->visible = !entry.ButtonEnabled;
  ground_->SetHeight(bottom_->y + bottom_->height());
  colorTransform = icons.isDim ? Color{0.3f, 0.3f, 0.3f, 1} : UIButtonColor::DEFAULT_COLOR;
}

// Takes null for "no such part". What is shown for one entry only has to be in `parts_`, for Clear
// removes nothing else.
void SelectMenuCell::Put(const MenuIcon& part, float x, float y) {
  if (part) parts_.push_back(AddAt(*Asset(), part, x, y));
}

void SelectMenuCell::ShowTexts(const SelectMenuInfo& entry, float x) {
  TextUtils::SetTextWithAutoSize(*title_, entry.Title, {20, 38});
  title_->x = x;
  // Reads the size that the fitting above has chosen: 38 gives 58 - 25 = 33, and 19 gives 45.5, so
  // smaller text starts lower.
  title_->y = 58 - 25 * std::min(static_cast<float>(title_->textFormat()->size) / TITLE_SIZE, 1.0f);
  title_->alpha = entry.ButtonEnabled ? 1 : 0.25f;
  subTitle_->SetText(entry.SubTitle);
  // Follows the measured width of the title, which must have its text by now.
  subTitle_->x = x + title_->textWidth() + ICON_GAP;
}

void SelectMenuCell::ShowRightIcons(const std::vector<MenuIcon>& icons, int perRow) {
  const float right = GetWidth(columns_) - 20;
  // An empty list says that nothing is chosen and gets a label, while no list at all never comes
  // here.
  if (icons.empty()) {
    const auto none = MenuSymbol("Label_None");
    return Put(none, right - none->width(), 43);
  }
  const int count = static_cast<int>(icons.size()) - static_cast<int>(std::ranges::count(icons, nullptr));
  // The block ends at `right`: 4 icons at 3 per row start 3 steps, less the last gap, to the left
  // of it.
  const float left = right - static_cast<float>(std::min(count, perRow)) * ICON_STEP + ICON_GAP;
  int place = 0;
  for (const MenuIcon& icon : icons) {
    Put(icon, left + static_cast<float>(place % perRow) * ICON_STEP,
        ICON_Y + static_cast<float>(place / perRow) * ICON_STEP);
    // Null icons take no place, so the row has no holes. Place 4 at 3 per row is the second icon
    // of the second row.
    if (icon) ++place;
  }
}

// It takes taps beside a disabled entry too: it may say why that is disabled.
void SelectMenuCell::ShowButton(const std::shared_ptr<MovieClip>& clip) {
  // A child of the cell and not of the asset, which belongs to `button_`; disabling that one
  // leaves this one alone.
  parts_.push_back(AddAt(*this, clip, GetWidth(columns_) - clip->width() - 23, ICON_Y - 3));
  iconButton_ = std::make_shared<UIButtonSwf>(*clip, [this](UIButtonSwf&) { buttonSelected_(*this); });
}

void SelectMenuCell::Clear() {
  // The button stands on a clip that is among the parts, so it goes before them.
  if (iconButton_) std::exchange(iconButton_, nullptr)->Destroy();
  for (const MenuIcon& part : std::exchange(parts_, {})) {
    // Plain clips have nothing to destroy and are only taken off.
    if (auto* view = dynamic_cast<IDestroyable*>(part.get())) view->Destroy();
    part->RemoveFromParent();
  }
}

void SelectMenuCell::Destroy() {
  Clear();
  for (auto* field : {&title_, &subTitle_})
    if (*field) TTFCache::Cache(std::exchange(*field, nullptr));
  AbstractCell::Destroy();
}

SkillTypeIconView::SkillTypeIconView(const std::string& skillId) {
  constexpr float SIZE = 64;
  const auto placeholder = AddChild(LinkageSWF::CreateRect(SIZE, SIZE, {0.49f, 0.49f, 0.49f, 0.6f}));
  const auto picture = AddChild(AddDestroyableItem(std::make_shared<BundlePicture>()));
  // The first name is in lower case, the second keeps the id as it is: "Ab1" gives
  // "skillfilter/ab1" and "skillfilter_Ab1". The grey square fills the place until the picture
  // calls back.
  picture->Load({"skillfilter/" + ToLower(skillId), "skillfilter_" + skillId}, {SIZE, SIZE},
                [placeholder] { placeholder->RemoveFromParent(); });
}

SelectStatusView::SelectStatusView(std::string_view titleFrame, Action clearAll, Action selectAll, Action complete)
    : AppDisplayObjectContainer(LinkageSWF::CreateMovieClip(LinkageSWF::UI_COMMON, "SelectStatusView")) {
  AsMovieClip(Asset(), "title_mc")->gotoAndStop(titleFrame);
  AddDestroyableItem(ChromeParts::ButtonOn(*AsMovieClip(Asset(), "clear_mc"), std::move(clearAll)));
  AddDestroyableItem(ChromeParts::ButtonOn(*AsMovieClip(Asset(), "allselection_mc"), std::move(selectAll)));
  AddDestroyableItem(ChromeParts::ButtonOn(*AsMovieClip(Asset(), "enter_mc"), std::move(complete)));
  // Starts at 0 and counts nothing itself; the owner reports each change through UpdateCount.
  count_ = AddDestroyableItem(ChromeParts::Number(NumberStyle::CREAM100, 44, BitmapFontDisplay::Align::RIGHT, "0"));
  ChromeParts::Place(*AsMovieClip(Asset(), "selected_mc"), count_, 495, 72);
}

void SelectStatusView::UpdateCount(int count) {
  count_->SetNum(count);
}

}  // namespace game
