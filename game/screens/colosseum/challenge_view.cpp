/*
 * Shows the challenges of a colosseum as a column of titles in a scroll view, where touching a
 * title opens its missions and closes any other. The view and its cells share one immutable info
 * model: a cell holds the model and its index into the tags, and Update hands it a newer one.
 * Cells are kept while the tags stay the same in number and order, and built anew otherwise. Each
 * change of content or of the open title ends in UpdateCellPositon, because mission lists and the
 * balloon change the heights.
 */
#include "game/screens/colosseum/challenge_view.h"

#include <algorithm>

#include "engine/base/number_text.h"
#include "game/base/view/layout_utils.h"
#include "game/services/data/user_manager.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/selection/battle_clip.h"
#include "game/ui/widgets/lists/scroll_view.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {

using ChromeParts::Number, ChromeParts::Place;
using Align = BitmapFontDisplay::Align;

// --- The titles

ColosseumChallengeTitleCell::ColosseumChallengeTitleCell(const Info& info, std::size_t index,
                                                         const ChallengeActions& actions, SelectCallback selected)
    : AbstractChallengeTitleCell(info->Tags[index].IsEtc() ? "ItemChallengeListTitle" : "PlayerTagTitle",
                                 !info->Tags[index].IsEtc(), std::move(selected)),
      index_(index),
      actions_(actions) {
  // Exactly one of cleared_ and title_ is set here, and Update tells by it which kind of cell this
  // is.
  if (info->Tags[index].IsEtc()) {
    const auto number = Number(NumberStyle::WHITE84B, 45, Align::RIGHT, "", LinkageSWF::COMMON_SKILL_ICON);
    cleared_ = Place(*Asset(), AddDestroyableItem(number), 840, 36);
  } else {
    title_ = Asset()->AddChild(AddDestroyableItem(std::make_shared<PlayerTagChallengeTitleView>(*Asset())));
  }
  // Comes last, as it fills the displays made above and sets info_, which Tag() reads.
  Update(info);
}

void ColosseumChallengeTitleCell::Update(const Info& info) {
  // Must come first: Tag() looks up index_ in info_, so everything below would still show the old
  // model.
  info_ = info;
  const ColosseumTagModel& tag = Tag();
  AbstractChallengeTitleCell::Update(tag.Status == ChallengeStatus::COMPLETE);
  // With 3 of 10 challenges cleared this reads "3/10".
  if (cleared_) cleared_->SetString(NumberText(tag.ClearCount()) + "/" + NumberText(tag.Count()));
  if (!title_) return;
  title_->Update(tag.Tag, tag.Exp, tag.TotalExp, tag.NeedExp);
  UpdateBalloon();
}

// How much the challenge itself asks for, while that is still to be earned.
void ColosseumChallengeTitleCell::UpdateBalloon() {
  // The member is emptied before anything is decided, so the return below leaves no stale balloon
  // for Open or IsBalloonVisible.
  if (balloon_) std::exchange(balloon_, nullptr)->RemoveFromParent();
  const ColosseumTagModel& tag = Tag();
  if (!tag.IsNeedExpChallenge() || tag.IsCleard()) return;
  balloon_ = BattleClip("NeedExpBalloon", LinkageSWF::TAG_CHALLENGE);
  // The balloon lies over the title and must not take the touches meant for it.
  balloon_->mouseEnabled = balloon_->mouseChildrenEnabled = false;
  const auto words = ChromeParts::Field(CorvaneText::FONT_NUMBER, CorvaneText::COLOR_YELLOW, 42, TextFormat::RIGHT, 200,
                                        NumberText(tag.NeedExp) + "exp");
  Place(*balloon_, words, 5, 8);
  // Half of it rises above the title: at a height of 60 its top is at 5 - 30 = -25.
  Place(*Asset(), balloon_, 515, 5 - balloon_->height() / 2);
  balloon_->visible = IsOpen();
}

void ColosseumChallengeTitleCell::Open() {
  AbstractChallengeTitleCell::Open();
  if (balloon_) balloon_->visible = true;
}

void ColosseumChallengeTitleCell::Close() {
  AbstractChallengeTitleCell::Close();
  if (balloon_) balloon_->visible = false;
}

std::shared_ptr<ChallengeMissionListView> ColosseumChallengeTitleCell::CreateMissionList() {
  const ColosseumTagModel& tag = Tag();
  // Without challenges there is no list to open.
  if (tag.Count() == 0) return nullptr;
  const bool isCleared = tag.IsCleard() && !tag.IsEtc();  // things are earned one by one, and there is no exp to reach
  if (!tag.IsTagColosseum()) return MakeSoloChallengeMissionList(tag.Challenges, isCleared, actions_);
  // Points into the model that info_ holds, and is null while there is no partner.
  const UserModel* partner = info_->PartnerUser ? &*info_->PartnerUser : nullptr;
  return MakeTagChallengeMissionList(UserManager::Instance().User(), partner,
                                     {tag.OwnChallenges, tag.PartnerChallenges, tag.TeamChallenges}, isCleared,
                                     actions_);
}

// --- The view

namespace {

// Other tags than before are other titles.
bool HasSameTitles(const ColosseumChallengeInfoModel& a, const ColosseumChallengeInfoModel& b) {
  // Order counts too, since a cell finds its tag by index: tags 7, 9 against 9, 7 are other
  // titles.
  return std::ranges::equal(a.Tags, b.Tags, [](const ColosseumTagModel& one, const ColosseumTagModel& other) {
    return one.Tag.Id == other.Tag.Id && one.IsEtc() == other.IsEtc();
  });
}

}  // namespace

ColosseumChallengeView::ColosseumChallengeView(const Rectangle& rect, bool isTagColosseum, Actions actions)
    : scale_(rect.width / LayoutUtils::PSD_W), actions_(std::move(actions)) {
  constexpr float PADDING = 30;
  AddAsset();
  if (isTagColosseum) {
    disband_ = Place(*Asset(), BattleClip("TagDisbandView", LinkageSWF::TAG_CHALLENGE));
    AddDestroyableItem(ChromeParts::ButtonOn(*AsMovieClip(disband_, "button_mc"), actions_.disband));
  }
  scroll_ = AddDestroyableItem(
      std::make_shared<ScrollView>(LayoutUtils::STAGE_W, rect.height, PADDING * scale_, PADDING * scale_));
  // Cells and the disband clip live in the asset, which is scaled as a whole inside the scroll
  // view. Positions in it are therefore unscaled, and whatever is handed to scroll_ has to be
  // multiplied by scale_.
  const auto content = Asset();
  scroll_->AddItem(content, scale_);
  scroll_->y = rect.y;
  AddChildAt(scroll_, 0);
}

void ColosseumChallengeView::Update(const ColosseumChallengeTitleCell::Info& info) {
  if (info_ && HasSameTitles(*info_, *info)) {
    for (const auto& cell : cells_) cell->Update(info);
  } else {
    CreateCells(info);
  }
  // Replaced only now, because the comparison above needs the previous model.
  info_ = info;
  if (disband_) {
    disband_->visible = info->PartnerUser.has_value();
    AsMovieClip(disband_, "button_mc")->visible = info->CanDisbandTag;
  }
  UpdateCellPositon();
}

void ColosseumChallengeView::Destroy() {
  // The cells are added as plain children and not as destroyable items, so they are ended here,
  // before the base class goes.
  for (auto& cell : cells_) EndView(cell);
  cells_.clear();
  AppDisplayObjectContainer::Destroy();
}

void ColosseumChallengeView::CreateCells(const ColosseumChallengeTitleCell::Info& info) {
  for (auto& cell : cells_) EndView(cell);
  cells_.clear();
  for (std::size_t i = 0; i < info->Tags.size(); ++i) {
    // Captures the index and not the tag: info_ and cells_ are read when the touch comes, so a
    // cell that outlives an Update still reports the current tag.
    const auto selected = [this, i](AbstractChallengeTitleCell&, bool isLongTouch) {
      isLongTouch ? actions_.tag(info_->Tags[i].Tag) : SelectCell(*cells_[i]);
    };
    cells_.push_back(Asset()->AddChild(std::make_shared<ColosseumChallengeTitleCell>(info, i, actions_, selected)));
  }
}

void ColosseumChallengeView::SelectCell(ColosseumChallengeTitleCell& cell) {
  // Read before the loop closes everything; otherwise a touch on the open title would open it
  // again instead of closing it.
  const bool wasOpen = cell.IsOpen();
  for (const auto& other : cells_) {
    if (other->IsOpen()) other->Close();
  }
  if (!wasOpen) cell.Open();
  // Has to precede the scrolling, which reads the new cell.y.
  UpdateCellPositon();
  const float above = cell.IsBalloonVisible() ? 40 : 20;
  // Scrolling down is negative. With cell.y 500, no balloon and a scale of 0.5 the target is -(500
  // - 20) * 0.5 = -240.
  scroll_->ScrollTo(scroll_->ConvertValidScrollY(-(cell.y - above) * scale_), 0.2f, "easeOutExpo");
}

void ColosseumChallengeView::UpdateCellPositon() {
  constexpr float WIDTH = 970, FOR_BALLOON = 10, GAP = 20;
  // Only the first title needs room made for its balloon, as the others have the gap above them.
  float top = !cells_.empty() && cells_.front()->IsBalloonVisible() ? FOR_BALLOON : 0;
  for (const auto& cell : cells_) {
    cell->y = top;
    top += AbstractChallengeTitleCell::CELL_HEIGHT + GAP + cell->MissionHeight();
  }
  // The clip is placed even while hidden, but adds to the height only when visible: with top at
  // 500 it stands at 520, and at a height of 100 the content ends at 620.
  if (disband_) {
    disband_->x = (WIDTH - disband_->width()) / 2;
    disband_->y = top + GAP;
    if (disband_->visible) top += GAP + disband_->height();
  }
  Asset()->x = (LayoutUtils::STAGE_W - WIDTH * scale_) / 2;
  scroll_->SetContentSize(LayoutUtils::STAGE_W, top * scale_, true);
}

}  // namespace game
