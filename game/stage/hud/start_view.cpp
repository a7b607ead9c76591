/*
 * Builds a title card in the middle of the stage, fades it in and out, and passes the loading
 * progress to a bar lent by the application's frame. Create replaces an earlier card and adds the
 * new one unseen; Show reveals it and asks for the bar; Hide fades it out and then destroys it.
 * The current card is kept in the stage's state, where Instance finds it. The routines hold shared
 * pointers to the card, so it can outlive its own Destroy, and isDestroyed_ tells late callbacks
 * about that.
 */
#include "game/stage/hud/start_view.h"

#include <algorithm>

#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "game/base/view/device_type.h"
#include "game/base/view/layout_utils.h"
#include "game/base/waiting/tween.h"
#include "game/battle/setup/battle_environment.h"
#include "game/services/assets/linkage_swf.h"
#include "game/services/assets/sounds.h"
#include "game/stage/hud/battle_menu.h"
#include "game/stage/sequence/overlay_stage.h"
#include "game/stage/sequence/routines.h"
#include "game/ui/widgets/texts/text_kit.h"
#include "game/ui/widgets/views/backgrounds.h"
#include "game/ui/widgets/views/bundle_picture.h"

namespace game {
namespace {

// Rows: the area's name; below each other, the stage's name, its number, and the mark of the first bonus.
constexpr float POSITIONS[4][4] = {{-500, -540, -650, -317}, {52, 52, 52, 62}, {78, 78, 108, 138}, {800, 87, 97, 117}};
constexpr std::uint32_t TEXT_COLORS[] = {0xFFFFFF, 0xFEF7EA, 0xFFFFFF, 0xFEECEA, 0xFFF2E1};  // by Env
constexpr float START_FADE_TIME = 0.8f;
constexpr int CENTRED = 1;
constexpr float BOSS_SIZE = 440, BOSS_TOP = -672;

struct TheStartView {
  std::shared_ptr<BattleStartView> view;
  ~TheStartView() {
    if (const auto last = std::exchange(view, nullptr)) last->RemoveFromParent();
  }
};

bool IsPlainTribe(Tribe tribe) {
  return tribe == Tribe::GOD || tribe == Tribe::DEMON || tribe == Tribe::DRAGON;
}

// An event outranks the boss's tribe, and the tribe outranks the title's own env. The cast needs
// GOD, DEMON and DRAGON to have the same values in Tribe and Env.
Env KindOf(const BattleStartView::Title& title) {
  return title.isEvent                        ? Env::EVENT
         : IsPlainTribe(title.stageBossTribe) ? static_cast<Env>(title.stageBossTribe)
                                              : title.env;
}

BackgroundStyle BackgroundOf(const BattleStartView::Title& title) {
  if (title.isEvent || !IsPlainTribe(title.stageBossTribe)) return BackgroundStyle::EVENT;
  // The tribe with the value 1 gets the style GOD and the next ones follow, so both enums must
  // list these tribes in the same order without gaps.
  return static_cast<BackgroundStyle>(static_cast<int>(BackgroundStyle::GOD) + static_cast<int>(title.stageBossTribe) -
                                      1);
}

// What an event's stage has in brackets goes behind the name of its area.
void MoveBrackets(BattleStartView::Title& title) {
  const std::size_t open = title.stageName.find('['), close = title.stageName.rfind(']');
  // Covers a missing bracket of either kind: an absent '[' gives npos, which is greater than any
  // position of ']'.
  if (close == std::string::npos || open > close) return;
  // "North" with the stage "Gate [Hard]" becomes "North  [Hard]", and "Gate " is left as the
  // stage's name.
  title.areaName += "  " + title.stageName.substr(open, close - open + 1);
  title.stageName.erase(open, close - open + 1);
}

}  // namespace

std::shared_ptr<BattleStartView> BattleStartView::Create(Title title, Frame frame) {
  if (const auto before = Instance()) before->Destroy();
  const auto view = std::make_shared<BattleStartView>();
  if (title.isEvent) MoveBrackets(title);
  view->title_ = std::move(title);
  view->frame_ = std::move(frame);
  view->visible = false;
  view->x = std::floor(LayoutUtils::STAGE_W / 2);
  view->y = std::floor(LayoutUtils::STAGE_H / 2);
  Overlay2DCamera::AddToDisplayList(view, true, Layer::OVERLAY);
  view->Build();
  // On a low screen the card moves down, so that his head is seen below the bar.
  const float headTop = LayoutUtils::SAFE_AREA_TOP_HEIGHT + LayoutUtils::NAV_BAR_H;
  // BOSS_TOP is negative, so this adds the height of his head above the card's centre: with
  // headTop at 100 and a scale of 1, y is at least 772. Needs Build before it, which creates
  // boss_.
  if (view->boss_) view->y = std::max(view->y, std::floor(headTop - BOSS_TOP * view->scaleY));
  // Comes after the card has its final place, because LayoutChild works out positions from the
  // card's x, y and scale.
  view->AddSurroundings();
  return StageState<TheStartView>().view = view;
}

std::shared_ptr<BattleStartView> BattleStartView::Instance() {
  return StageState<TheStartView>().view;
}

std::shared_ptr<BattleStartView> BattleStartView::Self() {
  return std::static_pointer_cast<BattleStartView>(shared_from_this());
}

float BattleStartView::GetPositionY(int row) const {
  using enum EngineUtils::OSType;
  const EngineUtils::OSType device = EngineUtils::GetOSType();
  const bool isSquat =
      device == EDITOR_TABLET_RATIO_4_BY_3 || device == IPAD_RATIO_4_BY_3 || device == ANDROID_TABLET_RATIO_4_BY_3;
  // The last column serves whenever no film is playing, whatever the device. With a film, 0 is for
  // tablets of 4 by 3, 1 for other tablets, and 2 for the rest.
  return POSITIONS[row][!title_.isPlayingMovie ? 3 : isSquat ? 0 : EngineUtils::IsTablet() ? 1 : 2];
}

void BattleStartView::Build() {
  const Env kind = KindOf(title_);
  // The frames of the emblem and of the bonus mark are labelled with the Env names in lower case.
  const std::string label = ToLower(EnumName(kind));
  // Added before the card's artwork, so that he stands behind it.
  AddBoss();
  const auto card = LinkageSWF::CreateMovieClip(LinkageSWF::BATTLE_START, "battleStart");
  AddChild(card);
  const auto emblem = card->GetMovieClip("symbol");
  emblem->gotoAndStop(label);
  emblem->visible = card->GetMovieClip("band")->visible = !title_.isPlayingMovie;

  // Each row's value is the distance from the row above. Without a film the lines lie at -317,
  // -255 and -117, and the bonus mark at 0.
  float top = 0;
  auto addLine = [&, row = 0](const char* font, int size, float width, std::string_view text) mutable {
    // Kinds beyond the five colours take the last one.
    const auto field =
        CorvaneText::CreateTF(font, size, TEXT_COLORS[std::clamp(static_cast<int>(kind), 0, 4)], CENTRED);
    field->SetWidth(width);
    field->SetHeight(static_cast<float>(size) * 1.5f);
    field->SetText(text);
    // The full-width bracket has its blank half on the left, so a stage's name that begins with it
    // moves 26 further left, from -546 to -572. Row is still that of this line; the next statement
    // raises it.
    field->x = -width / 2 - (row == 1 && text.starts_with("【") ? 26 : 0);
    field->y = top += GetPositionY(row++);
    AddChild(field);
  };
  addLine(FontFace::MODEMIN, 36, 800, title_.areaName);
  addLine(FontFace::MODEMIN, 78, 1092, title_.stageName);
  addLine(FontFace::MARVERICK, 30, 1092, StageLocationText(title_.isEvent, title_.areaNo, NumberText(title_.stageNo)));

  fstTmBonus_ = card->GetMovieClip("excellent");
  fstTmBonus_->gotoAndStop(label);
  fstTmBonus_->y = top + GetPositionY(3);
  fstTmBonus_->visible = false;
}

// The band of the title hides his feet.
void BattleStartView::AddBoss() {
  if (title_.isPlayingMovie || title_.bossAssetId.empty()) return;
  boss_ = AddChild(std::make_shared<BundlePicture>());
  boss_->x = -BOSS_SIZE / 2;
  boss_->y = BOSS_TOP;
  boss_->Load({"chara/boss/" + title_.bossAssetId, title_.bossAssetId}, {BOSS_SIZE, BOSS_SIZE});
}

void BattleStartView::AddSurroundings() {
  const float alpha = title_.isPlayingMovie ? 0 : 1;  // the film lies below
  const auto background = std::make_shared<BackgroundView>(BackgroundOf(title_), alpha, true);
  // At index 0, behind the boss and the card that Build has already added.
  AddChildAt(background, 0);
  LayoutChild(*background, 0, 0);
  screen_ = AddChild(std::make_shared<DisplayObjectContainer>());
  LayoutChild(*screen_, 0, 0);
  if (!frame_.createNavigationBar) return;
  AddChild(nav_ = frame_.createNavigationBar("対戦準備"));
  LayoutChild(*nav_, 0, LayoutUtils::SAFE_AREA_TOP_HEIGHT);
}

// What is made in pixels of the screen, at that point of it.
void BattleStartView::LayoutChild(DisplayObject& child, float globalX, float globalY) {
  // Undoes the card's own scale and place. With the card at x 320 and a scale of 2, the point 0
  // becomes -160, which is drawn at 320 - 320 = 0. The child's scale is divided in place, so one
  // call per child is enough.
  child.scaleX /= scaleX;
  child.scaleY /= scaleY;
  child.x = (globalX - x) / scaleX;
  child.y = (globalY - y) / scaleY;
}

Routine2Ptr BattleStartView::Show() {
  const auto self = Self();
  const Routine2Ptr all = Routine2::Parallel(Routine2::Func([self] {
    // Set before the card becomes visible, or it could flash at full strength before the fade
    // begins.
    self->alpha = 0;
    self->visible = true;
    if (self->isDestroyed_ || !self->frame_.createLoadingBar) return;
    // The card holds the bar, so a shared pointer to the card in the bar's callback could keep
    // both alive through each other.
    self->loading_ = self->frame_.createLoadingBar(*self->screen_, [view = self.get()] { view->isComplete_ = true; });
    self->SetProgress(0);
  }));
  if (!title_.isPlayingMovie && frame_.createTipsView)
    all->Add(Hosted(frame_.createTipsView(screen_, [self](Frame::Part tips) { self->TakeTips(std::move(tips)); })));
  all->Add(PlaySound(SE::TITLE));
  all->Add(Fade(0, 1));
  return all;
}

Routine2Ptr BattleStartView::Fade(float from, float to) {
  return Tween::Create(from, to, START_FADE_TIME, 0, Easing::easeInOutExpo)
      ->OnUpdate([self = Self()](float value) { self->alpha = value; })
      ->ToRoutine();
}

void BattleStartView::TakeTips(Frame::Part tips) {
  tips_ = std::move(tips);
  // The tips may arrive after the card was destroyed. A second Destroy then gives back just this
  // late part, as the others are already null.
  if (isDestroyed_) Destroy();
}

Routine2Ptr BattleStartView::MakeSureCompleteProgress() {
  SetProgress(1);
  // Without a loading bar there is nobody to report completion, so the wait ends at once.
  return WaitWhile("the loading bar", [self = Self()] { return self->loading_ && !self->isComplete_; });
}

Routine2Ptr BattleStartView::Hide() {
  return Routine2::Serial(Fade(1, 0), Routine2::Func([self = Self()] { self->Destroy(); }));
}

void BattleStartView::SetProgress(float progress) {
  if (loading_ && frame_.setProgress) frame_.setProgress(loading_, progress);
}

void BattleStartView::ShowFirstTimeBonus() {
  fstTmBonus_->visible = true;
}

void BattleStartView::Destroy() {
  // Keeps the card alive to the end of this method, since its parent and the stage's state may
  // hold the last other references.
  const auto self = Self();
  isDestroyed_ = true;
  for (Frame::Part* part : {&nav_, &tips_, &loading_}) {
    if (*part && frame_.destroy) frame_.destroy(*part);
    *part = nullptr;
  }
  if (boss_) std::exchange(boss_, nullptr)->Destroy();
  RemoveFromParent();
  // A newer card may have taken the place by now, as when late tips call Destroy again; it must
  // stay registered.
  if (Instance() == self) StageState<TheStartView>().view = nullptr;
}

}  // namespace game
