/*
 * Shows the icons of titles, grades and ranks on both canvas and vector screens. Each kind of id
 * is turned into an index by TitleIconIndex, and an index of 0 or less hides the icon. Canvas
 * views pick a sprite or a child node by that index, while vector views use it as a frame of their
 * clip. The large glory rank icon differs: it loads a picture from a bundle and reports whether it
 * came.
 */
#include "game/ui/widgets/icons/title_icons.h"

#include <string>

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/canvas/canvas_element.h"
#include "engine/canvas/canvas_templates.h"
#include "engine/canvas/ui_container.h"
#include "game/services/assets/linkage_swf.h"
#include "game/ui/widgets/numbers/bitmap_font_display.h"
#include "game/ui/widgets/views/bundle_picture.h"

namespace game {

// --- Canvas screens

void TitleIconBase::Show(int index) {
  Object().SetActive(index > 0);
  if (index <= 0) return;
  auto& container = Object().GetOrAddComponent<UIContainer>();
  const auto place = static_cast<std::size_t>(index);
  // Sprites are indexed directly but objects from one: index 3 takes sprites[3], or else switches
  // on objects[2] alone. The sprites need an image to show them, so without one the objects are
  // tried.
  if (auto* image = Object().GetComponentInChildren<CanvasImage>(true); image && place < container.sprites.size()) {
    image->sprite = container.sprites[place];
  } else if (place <= container.objects.size()) {
    for (std::size_t i = 0; i < container.objects.size(); ++i) container.objects[i]->SetActive(i + 1 == place);
  } else {
    // Past the end of both lists the node is hidden again, after it was switched on at the top.
    LogWarning(Object().name + " has no picture of the title " + std::to_string(index));
    Object().SetActive(false);
  }
}

namespace {

template <class T>
void RegisterIcon(const char* name) {
  // The template's arguments are ignored; the name alone decides which component is added.
  CanvasTemplates::RegisterComponent(
      name, [](SceneObject& node, const std::vector<std::string>&) { node.AddComponent<T>(); });
}

}  // namespace

void RegisterTitleIcons() {
  // The strings are keys of their own, so renaming a class does not change what a template must
  // say.
  RegisterIcon<CupTitleIdIconView>("CupTitleIdIconView");
  RegisterIcon<EventTitleIconView>("EventTitleIconView");
  RegisterIcon<SkarvelTitleIconView>("SkarvelTitleIconView");
  RegisterIcon<RoyalBattleGradeIconView>("RoyalBattleGradeIconView");
  RegisterIcon<SeasonMatchIconView>("SeasonMatchIconView");
  RegisterIcon<GloryRankIconView>("GloryRankIconView");
}

// --- Vector screens

template <class... Id>
void TitleIconSwf<Id...>::ShowFrame(int index) {
  // Needs the asset to be in place. Frames count from 1, and a hidden clip keeps its last frame.
  const auto clip = AssetAsMovieClip();
  clip->visible = index > 0;
  if (clip->visible) clip->gotoAndStop(index);
}

CupTitleIdIconViewSwf::CupTitleIdIconViewSwf(CupTitleId id) {
  AddAsset(IconFactory::CupTitleId(id));
  // Named with its class because virtual calls in a constructor do not reach derived classes
  // anyway.
  CupTitleIdIconViewSwf::UpdateIcon(id);
}

void CupTitleIdIconViewSwf::UpdateIcon(CupTitleId id) {
  id_ = id;
  ShowFrame(TitleIconIndex(id));
}

EventTitleIconViewSwf::EventTitleIconViewSwf() {
  auto clip = IconFactory::EventTitle(50);
  if (clip) clip->StopAll();
  AddAsset(std::move(clip));
}

void EventTitleIconViewSwf::UpdateIcon(EventTitleId id) {
  const auto clip = AssetAsMovieClip();
  const int frame = TitleIconIndex(id);
  // An index of 0 or less settles this before the clip is touched; one past the last frame hides
  // the view.
  visible = frame > 0 && frame <= clip->totalFrames();
  if (!visible) return;
  clip->gotoAndStop(frame);
  // Measured after the jump, so a frame without artwork counts as having no icon.
  visible = clip->width() > 0 && clip->height() > 0;
}

SkarvelTitleIconViewSwf::SkarvelTitleIconViewSwf() {
  AddAsset(IconFactory::SkarvelTitle());
}

void SkarvelTitleIconViewSwf::UpdateIcon(SkarvelTitleId id) {
  ShowFrame(TitleIconIndex(id));
}

RoyalBattleGradeIconViewSwf::RoyalBattleGradeIconViewSwf() {
  AddAsset(IconFactory::RoyalBattleGrade());
  // A child of the view and not of the clip, so the area of 60 by 60 remains when ShowFrame hides
  // the clip.
  auto area = AddChild(LinkageSWF::CreateRect(0));
  area->SetWidth(60);
  area->SetHeight(60);
}

void RoyalBattleGradeIconViewSwf::UpdateIcon(RoyalBattleGrade grade) {
  ShowFrame(TitleIconIndex(grade));
}

SeasonMatchIconViewSwf::SeasonMatchIconViewSwf(ClassMatchIconSize iconSize) : iconSize_(iconSize) {
  // An empty asset, which UpdateIcon fills with a clip.
  AddAsset();
}

void SeasonMatchIconViewSwf::UpdateIcon(ClassMatchId classId, ClassRankId classRankId) {
  // The former clip goes first, since each update makes a new one. If none can be made, classIcon_
  // stays null and the next RemoveIcon has nothing to do.
  RemoveIcon();
  classIcon_ = IconFactory::SeasonClassIcon(iconSize_);
  if (!classIcon_) return;
  Asset()->AddChild(classIcon_);
  const int index = TitleIconIndex(classId, classRankId);
  classIcon_->visible = index > 0;
  if (index > 0) classIcon_->gotoAndStop(index);
}

void SeasonMatchIconViewSwf::RemoveIcon() {
  if (classIcon_) Asset()->RemoveChild(classIcon_);
  classIcon_ = nullptr;
}

GloryRankIconViewSwf::GloryRankIconViewSwf(GloryModeRankIconSize size) {
  AddAsset(IconFactory::GloryModeRankIcon(size));
}

void GloryRankIconViewSwf::UpdateIcon(GloryModeRankId rankId) {
  const int frame = TitleIconIndex(rankId);
  // With a clip of five frames, index 6 becomes 0 and hides the icon.
  ShowFrame(frame <= AssetAsMovieClip()->totalFrames() ? frame : 0);
}

GloryRankIconViewSwf_L::GloryRankIconViewSwf_L() {
  AddAsset();
  // A fully transparent rectangle centred on the origin gives the asset its full extent before any
  // picture is there.
  const auto room = Asset()->AddChild(LinkageSWF::CreateRect(WIDTH, HEIGHT, {0, 0, 0, 0}));
  room->x = -WIDTH / 2;
  room->y = -HEIGHT / 2;
  // A container apart from the rectangle, so Load can empty it and leave the extent alone.
  icon_ = Asset()->AddChild(std::make_shared<DisplayObjectContainer>());
}

Task<bool> GloryRankIconViewSwf_L::Load(GloryModeRankId rankId, bool nameRequired) {
  icon_->RemoveAllChildren();
  // No rank means a fixed clip from the artwork: the result is true at once, and no name is added
  // even if required.
  if (rankId == GloryModeRankId::UNKNOWN) {
    icon_->AddChild(LinkageSWF::CreateMovieClip(LinkageSWF::CLASSMATCH, "GloryModeResultNoRanker"));
    co_return true;
  }
  const auto picture = icon_->AddChild(AddDestroyableItem(std::make_shared<BundlePicture>()));
  picture->x = -WIDTH / 2;
  picture->y = -HEIGHT / 2;
  // Both callbacks hold copies that complete the same task, whichever of them comes.
  const CompletionSource<bool> loaded;
  // Set before Load, so that a failure reported at once is not lost.
  picture->Failed = [loaded] { loaded.SetResult(false); };
  const std::string name = ToLower(EnumName(rankId));
  picture->Load({"glorymode/rankicon/" + name, "glory_master_" + name}, {WIDTH, HEIGHT},
                [loaded] { loaded.SetResult(true); });
  const bool isThere = co_await loaded.GetTask();
  if (nameRequired) {
    const auto words = BitmapFontDisplay::Create(LinkageSWF::COMMON_CLASSMATCH_TEXT, NumberStyle::CLASS_TEXT2_GLORY164);
    words->SetSize(90);
    words->SetString("Gl_0");
    Asset()->AddChild(AddDestroyableItem(words));
    words->x = -words->width() / 2;
    // Below the picture if it came, otherwise in the middle, where the picture would have been.
    words->y = isThere ? HEIGHT / 2 + 30 : 0;
  }
  co_return isThere;
}

void RarityStarViewSwf::Update(int newRarity) {
  // Stars are rebuilt only when the number changes; 0 just removes them.
  if (newRarity == rarity_) return;
  rarity_ = newRarity;
  for (const auto& star : stars_) RemoveChild(star);
  stars_.clear();
  // A negative margin makes the stars overlap: at a width of 40, plain ones stand at 0, 43 and 86,
  // others at 0, 34 and 68.
  const float margin = style_ == RarityStarStyle::PLAIN ? 3 : -6;
  for (int i = 0; i < newRarity; ++i) {
    auto star = IconFactory::Star(style_);
    if (!star) return;
    AddChild(star);
    star->x = (star->width() + margin) * static_cast<float>(i);
    stars_.push_back(std::move(star));
  }
}

}  // namespace game
