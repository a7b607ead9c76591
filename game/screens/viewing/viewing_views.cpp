/*
 * Fills the list and the detail view of recorded games from the viewing models. The list is a
 * table in two columns whose cells get their tap action once and are filled again for whichever
 * pickup they show. The detail view works in three steps: Initialize clones the leader cards and
 * binds the buttons, Display writes the data and enables voting, and OnChangeVoteTarget then
 * changes only what depends on the vote. That order matters, since each step uses what the one
 * before has set. Parts are found by name, so the names here must match those in the templates.
 */
#include "game/screens/viewing/viewing_views.h"

#include "engine/base/number_text.h"
#include "engine/canvas/canvas_element.h"
#include "engine/canvas/ui_container.h"
#include "game/base/scene_objects.h"
#include "game/definitions/battles/battle_category.h"
#include "game/definitions/decks/room_kinds.h"
#include "game/ui/thumbnails/canvas_thumbnails.h"
#include "game/ui/thumbnails/thumbnail_texture.h"
#include "game/ui/widgets/buttons/canvas_button.h"
#include "game/ui/widgets/canvas/canvas_tabs.h"
#include "game/ui/widgets/canvas/template_nodes.h"
#include "game/ui/widgets/lists/cell_list.h"
#include "game/ui/widgets/numbers/number_texts.h"

namespace game {
namespace {

using namespace NumberExtentions;

void Write(const SceneObject& owner, std::string_view part, std::string text) {
  ListedNode<CanvasText>(owner, part).text = std::move(text);
}

// Shows the picture at that place of the part's own list.
void ShowPicture(const SceneObject& owner, std::string_view part, int index) {
  SceneObject& node = ListedNode(owner, part);
  node.GetOrAddComponent<CanvasImage>().sprite = node.GetOrAddComponent<UIContainer>().GetSprite(index);
}

// The icon's enum value is also the index of the background picture, so the pictures listed on
// "CategoryBase" must follow the order of IconType.
void ShowCategory(const SceneObject& owner, PvPReadyType type) {
  constexpr float ICON_SCALE = 0.84f;
  const BattleCategory category = PvPReadyDefinitionExtentions::ToBattleCategory(type);
  const IconType icon = BattleDefinition::GetIconType(category);
  ShowPicture(owner, "CategoryBase", static_cast<int>(icon));
  ListedNode<IconTypeView>(owner, "CategoryIcon").Display(icon, ICON_SCALE);
  Write(owner, "CategoryName", std::string(BattleDefinition::GetName(category)));
}

// The number and its unit come from two functions that round the same ranking, so both must be
// given the unrounded value.
void ShowRanking(const SceneObject& owner, const ViewingPlayerModel& player) {
  Write(owner, "Ranking", NumberText(RoundedRanking(player.Ranking)) + std::string(RoundedRankingUnit(player.Ranking)));
}

// The action is moved into the handler, so it lives as long as the button keeps it and the
// caller's copy may end.
UIShiftDownButton& AddButton(const SceneObject& owner, std::string_view name, std::function<void()> action) {
  auto& button = ListedNode<UIShiftDownButton>(owner, name);
  button.Initialize([action = std::move(action)](UIButton&) { action(); });
  return button;
}

struct ViewingPickupCell : Component, ITableViewContent {
  SceneObject& ContentSceneObject() const override { return Object(); }

  void Initialize(const std::function<void(int index)>& onSelect) {
    for (const char* side : SIDES) Picture(side).Image();  // the button tints only what is there before it
    // The index is read at the tap and not captured, because a cell can show another pickup later.
    // onSelect is copied, since the reference ends with this call.
    Object().GetOrAddComponent<UIShiftDownButton>().Initialize(
        [this, onSelect](UIButton&) { onSelect(IndexPath.Index); });
  }

  // Both players are dereferenced unchecked, so a pickup must have an owner and an opponent.
  void Display(const ViewingPickupModel& pickup) {
    ShowCategory(Object(), pickup.PvPType);
    ShowPlayer(SIDES[0], *pickup.Owner);
    ShowPlayer(SIDES[1], *pickup.Opponent);
    ListedNode(Object(), "Watched").SetActive(pickup.Watched);
  }

 private:
  static constexpr const char* SIDES[] = {"Owner", "Opponent"};

  ThumbnailTexture& Picture(const char* side) const {
    auto& picture = ListedNode<ThumbnailTexture>(ListedNode(Object(), side), "Thumb");
    picture.HasOwnSize = false;
    return picture;
  }

  // Everything is written on each call, including the parts for a missing leader, so that a cell
  // used again shows nothing of its former pickup.
  void ShowPlayer(const char* side, const ViewingPlayerModel& player) const {
    const SceneObject& half = ListedNode(Object(), side);
    const MetaCardModel* leader = player.LeaderCard.get();
    ShowPicture(half, "Tribe", static_cast<int>(leader ? leader->Tribe : Tribe::UNKNOWN));
    // Picture 0 marks the player with the first turn, picture 1 the other.
    ShowPicture(half, "TavelinIcon", player.IsFirstTurn ? 0 : 1);
    Write(half, "NameText", player.Username);
    ShowRanking(half, player);
    std::optional<AssetName> picture;
    // The asset id serves as folder and as name: "b7" gives "chara/boss/b7" and "b7". Without a
    // leader or an id the empty value still goes to Load, in place of the earlier picture.
    if (leader && !leader->AssetId.empty()) picture = AssetName{"chara/boss/" + leader->AssetId, leader->AssetId};
    Picture(side).Load(picture);
  }
};

// One of the two players, with the button that votes for him.
void ShowPlayer(SceneObject& cell, const ViewingPlayerModel& player, bool canVote) {
  // The thumbnail is the clone that Initialize placed under "Leader", so it must exist by now.
  // Without a leader card it is left as it was cloned.
  if (player.LeaderCard) {
    auto& leader = *cell.GetComponentInChildren<CardThumbnail>();
    leader.Display(*player.LeaderCard, CardSort::GETTIME);
    leader.SetWhite(!player.IsFirstTurn);
  }
  Write(cell, "Name", player.Username);
  Write(cell, "SupportNum", NumberText(player.VoteTotalCount));
  Write(cell, "Rank", UserDisplayConverter::Rank(player));
  Write(cell, "RoundedWonCount",
        NumberText(RoundedWonCount(player.BattleWonCount)) + std::string(RoundedWonCountUnit(player.BattleWonCount)));
  ShowRanking(cell, player);
  Write(cell, "WonCount", NumberText(player.ContinuousWinCount));
  // This state is also what ShowVote asks for later, so no separate flag for voting is kept.
  ListedNode<UIShiftDownButton>(cell, "VoteButton").SetEnable(canVote);
}

// The chosen player's button only takes the disabled colour and still reacts. A button that is
// really disabled is not recoloured, or it would look usable.
void ShowVote(const SceneObject& cell, bool isForHim) {
  ListedNode(cell, "CheckMark").SetActive(isForHim);
  auto& button = ListedNode<UIShiftDownButton>(cell, "VoteButton");
  if (button.Enable())
    button.UpdateNormalColor(isForHim ? UIButtonColor::DISABLED_COLOR : UIButtonColor::DEFAULT_COLOR);
}

}  // namespace

void ViewingListView::Show(std::shared_ptr<const ViewingInfoModel> info, std::function<void(int)> onSelect,
                           float scrollY) {
  // Both members are set before the table is made, because its callbacks read them through this.
  info_ = std::move(info);
  onSelect_ = std::move(onSelect);
  auto& table = AddCellList<ViewingPickupCell>(
      Object(), "ViewingPickupCell", {.top = 50, .bottom = 50}, [this] { return info_->Pickups.size(); },
      [this](ViewingPickupCell& cell, int index) { cell.Display(*info_->Pickups.at(static_cast<std::size_t>(index))); },
      [this](ViewingPickupCell& cell) { cell.Initialize(onSelect_); });
  table_ = &table;
  table.Columns = 2;
  table.StartX = 12;
  const SceneObject& templates = NodeAt(Object(), "Templates");
  // The lambda refers to the table and the template node themselves, not to locals of Show, so it
  // may run after Show has returned.
  table.DelegateEmpty = [&table, &templates] { return &table.AddItem(NodeAt(templates, "Empty")).Object(); };
  // The heading is added only above real cells; an empty list shows the "Empty" item alone.
  if (!info_->Pickups.empty()) table.AddItemToTop(table.AddItem(NodeAt(templates, "ViewingPickupSelect")), 0, 40);
  table.UpdateVisibleCells();
  table.SetScrollBarHidden(true);
  // Restored last, when the columns, the heading and the cells are in place and there is something
  // to scroll.
  table.SetScrollY(scrollY);
}

// Gives 0, the top, as long as Show has not made the table.
float ViewingListView::ScrollY() const {
  return table_ ? table_->ScrollY() : 0;
}

void ViewingDetailView::Initialize(const SceneObject& thumbnail, const Actions& actions) {
  for (const auto& [name, target] :
       {std::pair("Owner", VoteTarget::OWNER), std::pair("Opponent", VoteTarget::OPPONENT)}) {
    const SceneObject& cell = ListedNode(Object(), name);
    // Each side gets its own copy of the card, put on this view's layer because the template comes
    // from elsewhere, and switched on in case the template is inactive.
    SceneObject& leader = thumbnail.Clone(&ListedNode(cell, "Leader"));
    EngineUtils::SetLayer(leader, Object().layer);
    leader.SetActive(true);
    leader.GetOrAddComponent<CardThumbnail>().Initialize(
        false, [select = actions.selectLeader, target](const IndexPath&) { select(target); });
    AddButton(cell, "VoteButton", [vote = actions.vote, target] { vote(target); });
  }
  // Taking a vote back is a vote for Non, so it runs through the same action as the other two
  // buttons.
  AddButton(Object(), "CancelButton", [vote = actions.vote] { vote(VoteTarget::Non); });
  // Both buttons do the same. Which one is visible follows the vote, and the vote itself is read
  // from the model when watching starts.
  AddButton(Object(), "WatchWithVoteButton", actions.watch);
  AddButton(Object(), "WatchWithoutVoteButton", actions.watch);

  // A broad screen has less room between its bars.
  SceneObject& body = NodeAt(Object(), "Safe/Sheet/Body");
  // Shrinks the body to the height of the sheet but never enlarges it: a sheet of 900 and a body
  // of 1200 give 0.75, while a sheet of 1500 would give 1.25 and is held at 1.
  const float scale = std::min(RectOf(NodeAt(Object(), "Safe/Sheet")).Size().y / RectOf(body).Size().y, 1.0f);
  body.transform.SetLocalScale({scale, scale, 1});
}

void ViewingDetailView::Display(const ViewingInfoModel& info) {
  const ViewingPickupModel& pickup = *info.SelectedPickup;
  // One reason decides both the buttons and the text below, so they cannot contradict each other.
  // Every reason besides OK and WATCHED gets the last text.
  const VoteDisableReason reason = info.VoteDisableReason();
  Write(Object(), "ContinuousWinCount", NumberText(info.ContinuousWinCount));
  ShowCategory(Object(), pickup.PvPType);
  ShowPlayer(ListedNode(Object(), "Owner"), *pickup.Owner, reason == VoteDisableReason::OK);
  ShowPlayer(ListedNode(Object(), "Opponent"), *pickup.Opponent, reason == VoteDisableReason::OK);
  Write(Object(), "TodayRemainVoteCount",
        reason == VoteDisableReason::OK ? "本日の残り応援回数：" + NumberText(info.TodayRemainVoteCount())
        : reason == VoteDisableReason::WATCHED ? "観戦済みのため応援できません"
                                               : "本日はもう応援できません");
}

// Can be called repeatedly, since each call sets every part that depends on the vote, for both
// players. Exactly one of the two watch buttons is visible afterwards.
void ViewingDetailView::OnChangeVoteTarget(VoteTarget target) {
  const bool hasVote = target != VoteTarget::Non;
  ListedNode(Object(), "CancelButton").SetActive(hasVote);
  ListedNode(Object(), "WatchWithVoteButton").SetActive(hasVote);
  ListedNode(Object(), "WatchWithoutVoteButton").SetActive(!hasVote);
  ShowVote(ListedNode(Object(), "Owner"), target == VoteTarget::OWNER);
  ShowVote(ListedNode(Object(), "Opponent"), target == VoteTarget::OPPONENT);
  constexpr float ABOVE_WATCH_BUTTON = 245;
  auto& balloon = ListedNode<CanvasRect>(Object(), "TodayRemainVoteCountBalloon");
  // Only x moves, to 245 with a vote and to 0 without; y is read back and kept.
  balloon.SetAnchoredPosition({hasVote ? ABOVE_WATCH_BUTTON : 0, balloon.AnchoredPosition().y, 0});
}

}  // namespace game
