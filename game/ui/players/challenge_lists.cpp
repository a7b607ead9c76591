/*
 * Builds the mission lists of solo and tag challenges, and the titles that unfold them. The Make
 * functions turn models into rows, and ChallengeMissionListView stacks these by the height that
 * each row carries in its CellRoom. A title cell creates its list when opened, drops it when
 * closed and rebuilds it on an update while open; it only reports taps and leaves opening to its
 * owner. The clips come from the TAG_CHALLENGE artwork, which must be loaded before a row, list or
 * title is constructed.
 */
#include "game/ui/players/challenge_lists.h"

#include <algorithm>

#include "engine/base/number_text.h"
#include "game/models/profile/user_status.h"
#include "game/services/data/user_manager.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/chrome/plates.h"
#include "game/ui/chrome/user_name.h"
#include "game/ui/thumbnails/card_thumbnail.h"
#include "game/ui/thumbnails/item_thumbnails.h"
#include "game/ui/thumbnails/placing.h"
#include "game/ui/thumbnails/reward_thumbnail.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

using ChromeParts::Field, ChromeParts::Number, ChromeParts::Place;
using Align = BitmapFontDisplay::Align;

std::shared_ptr<MovieClip> ChallengeClip(std::string_view symbol) {
  auto clip = LinkageSWF::CreateMovieClip(LinkageSWF::TAG_CHALLENGE, symbol);
  if (!clip) throw std::logic_error("The artwork of the challenges is not loaded.");
  return clip;
}

constexpr float NAME_WIDTH = 360;
constexpr AbstractChallengeMissionCell::Room MISSION{170, false, 0}, HEADER{110, true, 10}, BANNER{120, true, 0};

// A leader, or a question mark for the partner who is still to be found.
std::shared_ptr<CardThumbnailSwf> Leader(const UserModel* player,
                                         const std::function<void(const MetaCard&)>& selected) {
  // No player means no card, and both a missing player and a player without a leader card end in
  // the question mark.
  const MetaCard card = player ? player->LeaderCard : nullptr;
  CardThumbnailSwf::SelectedCallback tapped;
  // Hands on the card that the thumbnail holds when tapped. The callback is copied, as the
  // caller's may be gone by then.
  if (card && selected) tapped = [selected](CardThumbnailSwf& thumbnail) { selected(thumbnail.Card); };
  // Must be read before the callback is moved away in the next statement.
  const bool takesTaps = tapped != nullptr;
  auto thumbnail = CardThumbnailSwf::Create(std::move(tapped), false, false);
  thumbnail->Lock(!takesTaps);
  // A card has to be given even for the question mark, so the unreleased one stands in beneath it.
  thumbnail->Update(card ? card : MetaCardModel::UnreleasedCard(), CardSort::GETTIME);
  if (card) {
    thumbnail->SetStatusLabelHidden(true);
  } else {
    thumbnail->AddCustomAsset(PieceSymbol("PieceQuestion"));
    thumbnail->SetStatusHidden(true);
  }
  AppDisplayObjectContainer::Scale(*thumbnail, 0.5f);
  return thumbnail;
}

class ColosseumMissionCleardTextCell : public AbstractChallengeMissionCell {
 public:
  ColosseumMissionCleardTextCell() : AbstractChallengeMissionCell("GotText", BANNER) {}
};

void AddMissions(ChallengeMissionListView::Rows& rows, const std::vector<ChallengeModel>& missions, bool isCleared,
                 const ChallengeActions& actions) {
  for (const ChallengeModel& mission : missions) {
    rows.push_back(std::make_shared<ChallengeMissionCell>(ChallengeMission(mission, isCleared), actions.reward));
  }
}

}  // namespace

// --- rows

AbstractChallengeMissionCell::AbstractChallengeMissionCell(std::string_view symbol, const Room& room)
    : AppDisplayObjectContainer(ChallengeClip(symbol)), CellRoom(room) {}

// A mission is dark if it is complete itself or the whole challenge is cleared, but only its own
// completion earns the mark. As isDark reads isComplete, isComplete must stay declared before it
// in the class.
ChallengeMission::ChallengeMission(const ChallengeModel& challenge, bool isCleared)
    : text(challenge.Text),
      count(challenge.Count),
      total(challenge.ClearCount),
      exp(challenge.Exp),
      reward(challenge.Reward),
      isComplete(challenge.Status == ChallengeStatus::COMPLETE),
      isDark(isComplete || isCleared) {}

ChallengeMissionCell::ChallengeMissionCell(const ChallengeMission& mission,
                                           const std::function<void(const ImmutableRewardModel&)>& rewardSelected)
    : AbstractChallengeMissionCell("ChallengeCell", MISSION) {
  using namespace CorvaneText;
  constexpr float WIDTH = 670, HEIGHT = 70;
  const auto text =
      Place(*Asset(), CreateField(CreateFormat(FONT_MINCYO, BLACK, 26, TextFormat::LEFT, true, 1.4f)), 30, 30);
  text->SetWidth(WIDTH);
  text->SetHeight(HEIGHT);
  text->SetText(mission.text);
  const auto gauge = AsMovieClip(Asset(), "gauge_mc");
  gauge->AddChild(AddDestroyableItem(std::make_shared<GaugeView>(AsMovieClip(gauge, "bar_mc"))))
      ->UpdateGauge(mission.count, mission.total);

  const auto icon = AsMovieClip(Asset(), "icon_mc");
  icon->gotoAndStop(mission.expIcon);
  // A mission gives either a reward or experience; the icon and label of the latter hide when
  // there is a reward.
  icon->visible = AsMovieClip(Asset(), "exp_mc")->visible = !mission.reward;
  if (mission.reward) {
    // The reward and the callback are captured as copies, because the mission passed in need not
    // outlive this constructor while the thumbnail can be tapped long after.
    const auto thumbnail = std::make_shared<RewardThumbnailSwf>(
        true, true, true, [reward = *mission.reward, rewardSelected] { rewardSelected(reward); });
    // The hidden icon still serves to mark the reward's place.
    Place(*Asset(), AddDestroyableItem(thumbnail), icon->x, icon->y)->Update(*mission.reward);
    Scale(*thumbnail, 0.7f);
  } else {
    const auto exp =
        Number(NumberStyle::WHITE84B, 45, Align::CENTER, NumberText(mission.exp), LinkageSWF::COMMON_SKILL_ICON);
    Place(*Asset(), AddDestroyableItem(exp), 805, 50);
  }
  // Tints the asset only. The mark below is added to the cell itself, beside the asset, so it
  // keeps its full colour.
  if (mission.isDark) Asset()->colorTransform = UIButtonColor::DISABLED_COLOR;
  if (mission.isComplete) Place(*this, ChallengeClip("Complete"), 740, 5);
}

// A null player stands for a partner not yet found: the plate shows frame 2, as for any player
// other than the user, and a fixed label takes the place of the name.
IndividualMissionTitleCell::IndividualMissionTitleCell(const UserModel* player,
                                                       const std::function<void(const MetaCard&)>& cardSelected)
    : AbstractChallengeMissionCell("TagBattleChallengeCell", HEADER) {
  const bool isSelf = player && player->UserId == UserManager::Instance().User().UserId;
  AsMovieClip(Asset(), "base_mc")->gotoAndStop(isSelf ? 1 : 2);
  Place(*Asset(), AddDestroyableItem(Leader(player, cardSelected)), 22, -20);
  if (player) {
    const auto name = std::make_shared<UsernameStatusViewSwf>(UsernameStatusViewSwf::Style::CELL);
    Place(*Asset(), AddDestroyableItem(name), 125, 15)
        ->Update(UserStatusTransformer::HighestClassWithIgnoreDeleted(*player));
  } else {
    using namespace CorvaneText;
    Place(*Asset(), Field(FONT_MINCYO, COLOR_BROWN_ULTRA_LIGHT, 36, TextFormat::LEFT, 290, "タッグ仲間"), 125, 20);
  }
}

// Leaves the leader and the name in place, for use without the row's own background.
void IndividualMissionTitleCell::HidePlate() {
  for (const char* part : {"base_mc", "text_mc"}) AsMovieClip(Asset(), part)->visible = false;
}

TeamMissionCell::TeamMissionCell(const UserModel& owner, const UserModel* partner,
                                 const std::function<void(const MetaCard&)>& cardSelected)
    : AbstractChallengeMissionCell("TeamMissionCell", HEADER) {
  Place(*Asset(), AddDestroyableItem(Leader(&owner, cardSelected)), 25, -20);
  // The partner may be null and then appears as a question mark; the owner is required.
  Place(*Asset(), AddDestroyableItem(Leader(partner, cardSelected)), 160, -20);
}

// --- lists

ChallengeMissionListView::ChallengeMissionListView(const Rows& rows) {
  constexpr float WIDTH = 900, LEFT = 19, TOP = 47;
  AddAsset();
  // Only the first row's padding counts. A header of 110 with a padding of 10, followed by a
  // mission of 170, stands at 57, the mission at 167, and the bottom ends at 337.
  float bottom = TOP + (rows.empty() ? 0 : rows.front()->CellRoom.paddingAsFirst);
  // Placed before the rows so that it lies behind them; its height is set after the loop, once the
  // rows have been added up.
  const auto plate = Place(*Asset(), ChallengeClip("ChallengeMissionCellBase"));
  for (const auto& row : rows) {
    // A centred row 700 wide gets (900 - 700) / 2 = 100, and so stands at 119 with the left
    // margin.
    const float left = row->CellRoom.isCentred ? (WIDTH - row->width()) / 2 : 0;
    Place(*Asset(), AddDestroyableItem(row), LEFT + left, bottom);
    bottom += row->CellRoom.height;
  }
  plate->SetHeight(bottom);
  const auto foot = ChallengeClip("MissionListBottom");
  // Overlaps the plate by one pixel, so that no seam shows, and goes behind everything else.
  foot->y = bottom - 1;
  Asset()->AddChildAt(foot, 0);
  height_ = foot->GetBounds(Asset().get()).Bottom();
}

std::shared_ptr<ChallengeMissionListView> MakeSoloChallengeMissionList(const std::vector<ChallengeModel>& missions,
                                                                       bool isCleared,
                                                                       const ChallengeActions& actions) {
  ChallengeMissionListView::Rows rows;
  AddMissions(rows, missions, isCleared, actions);
  return std::make_shared<ChallengeMissionListView>(rows);
}

// The order is the cleared banner, the owner's missions, the partner's and the team's. A group
// without missions gets no header either. The partner may be null even if there are missions for
// one.
std::shared_ptr<ChallengeMissionListView> MakeTagChallengeMissionList(const UserModel& owner, const UserModel* partner,
                                                                      const TagChallengeMissions& missions,
                                                                      bool isCleared, const ChallengeActions& actions) {
  ChallengeMissionListView::Rows rows;
  if (isCleared) rows.push_back(std::make_shared<ColosseumMissionCleardTextCell>());
  // Pairs of pointers, so the lists are not copied.
  for (const auto& [player, list] : {std::pair(&owner, &missions.own), std::pair(partner, &missions.partner)}) {
    if (list->empty()) continue;
    rows.push_back(std::make_shared<IndividualMissionTitleCell>(player, actions.card));
    AddMissions(rows, *list, isCleared, actions);
  }
  if (!missions.team.empty()) {
    rows.push_back(std::make_shared<TeamMissionCell>(owner, partner, actions.card));
    AddMissions(rows, missions.team, isCleared, actions);
  }
  return std::make_shared<ChallengeMissionListView>(rows);
}

// --- titles

AbstractChallengeTitleCell::AbstractChallengeTitleCell(std::string_view symbol, bool enabledLongTouch,
                                                       SelectCallback selected)
    : AppDisplayObjectContainer(ChallengeClip(symbol)),
      arrow_(AsMovieClip(Asset(), "button_mc")),
      check_(AsMovieClip(Asset(), "check_mc")) {
  arrow_->gotoAndStop(1);
  check_->visible = false;
  // The whole title is the button, and the callback learns whether the touch was a long one. The
  // cell itself changes nothing on a tap.
  button_ = AddDestroyableItem(std::make_shared<UIButtonSwf>(
      *Asset(),
      [this, selected = std::move(selected)](UIButtonSwf& button) { selected(*this, button.IsLongTouch()); }));
  button_->EnabledLongTouch = enabledLongTouch;
}

// The room that the open list takes below the title; it is 0 when closed. The list reaches 20
// behind the next title, so a list of 400 counts as 380.
float AbstractChallengeTitleCell::MissionHeight() const {
  constexpr float BEHIND_NEXT_TITLE = 20;
  return list_ ? list_->BGHeight() - BEHIND_NEXT_TITLE : 0;
}

void AbstractChallengeTitleCell::Open() {
  arrow_->gotoAndStop(2);
  // An earlier list is ended first, so calling this on an open cell replaces the list instead of
  // stacking a second one.
  EndView(list_);
  list_ = CreateMissionList();
  // The arrow stays turned even if there is no list to show.
  if (!list_) return;
  list_->x = 17;
  list_->y = CELL_HEIGHT;
  // At the bottom of the children, so that the list comes out from behind the title.
  AddChildAt(list_, 0);
}

void AbstractChallengeTitleCell::Close() {
  arrow_->gotoAndStop(1);
  EndView(list_);
}

void AbstractChallengeTitleCell::Update(bool isComplete) {
  check_->visible = isComplete;
  // Rebuilds the list from the current data. The qualified call runs this very Open, not an
  // override in a subclass.
  if (IsOpen()) AbstractChallengeTitleCell::Open();
}

void AbstractChallengeTitleCell::UpdateNormalColor(const Color& color) {
  button_->UpdateNormalColor(color);
}

void AbstractChallengeTitleCell::Destroy() {
  // The list is not registered as a destroyable item, so it is ended here by hand.
  EndView(list_);
  AppDisplayObjectContainer::Destroy();
}

// The gauge's full width is measured here, before Update scales it; afterwards it would give only
// the filled part.
PlayerTagChallengeTitleView::PlayerTagChallengeTitleView(DisplayObjectContainer& title)
    : gauge_(title.GetMovieClip("gauge_mc")), gaugeWidth_(gauge_->width()) {
  using namespace CorvaneText;
  AddAsset();
  // Lets taps through to the title's button beneath.
  mouseEnabled = mouseChildrenEnabled = false;
  thumbnail_ = Place(*Asset(), AddDestroyableItem(std::make_shared<TagThumbnailSwf>()), 18);
  Scale(*thumbnail_, 0.85f);
  name_ = Place(*Asset(), Field(FONT_MINCYO, COLOR_CREAM, 40, TextFormat::LEFT, NAME_WIDTH), 133, 40);
  needExp_ = Place(title, ChallengeClip("NeedExpLine"), 0, 20);
  const auto digits = title.AddChild(title.GetMovieClip("Exp"));  // above the mark
  progress_ = Place(
      *digits, AddDestroyableItem(Number(NumberStyle::WHITE84B, 35, Align::RIGHT, "", LinkageSWF::COMMON_SKILL_ICON)),
      -5, -10);
}

void PlayerTagChallengeTitleView::Update(const TagModel& tag, std::int64_t exp, std::int64_t totalExp,
                                         std::int64_t needExp) {
  // A total of 0 counts as 1 to avoid dividing by zero, and a share above the total stops at 1.
  // With 300 of 1200 the gauge is scaled to 0.25, and a needed 600 puts the mark halfway along its
  // full width.
  const auto shareOfAll = [total = static_cast<float>(std::max<std::int64_t>(totalExp, 1))](std::int64_t part) {
    return std::min(static_cast<float>(part) / total, 1.0f);
  };
  name_->SetText(tag.Name);
  // Fitted after each change of text, since the names differ in length.
  EngineTTFBitmapTextFieldExtensions::FitToWidth(*name_, NAME_WIDTH);
  thumbnail_->Update(tag, true);
  progress_->SetString(NumberText(exp) + "/" + NumberText(totalExp));
  gauge_->scaleX = shareOfAll(exp);
  gauge_->visible = exp > 0;
  needExp_->visible = needExp > 0;
  needExp_->x = gauge_->x + shareOfAll(needExp) * gaugeWidth_;
}

}  // namespace game
