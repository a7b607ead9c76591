// The rows that show other players, their tags, and what the screens of a battle share.
#include "engine/draw/scene_template.h"
#include "game/definitions/battles/battle_selection.h"
#include "game/definitions/decks/deck_kinds.h"
#include "game/models/profile/friends.h"
#include "game/models/selection/board_detail.h"
#include "game/services/assets/asset_bundle_manager.h"
#include "game/ui/chrome/tag_cell_swf.h"
#include "game/ui/chrome/tag_label.h"
#include "game/ui/players/challenge_lists.h"
#include "game/ui/players/player_lists.h"
#include "game/ui/players/ranking_cells.h"
#include "game/ui/players/user_cells.h"
#include "game/ui/selection/battle_plates.h"
#include "game/ui/selection/board_views.h"
#include "tools/gallery/canvas_sheet.h"
#include "tools/gallery/column.h"
#include "tools/gallery/gallery.h"

namespace gallery {
namespace {

using namespace game;

// Takes levels 1 to 4, one for each entry of the arrays; any other would read outside them. The
// count grows with the square of the level, so level 2 has 36 and level 4 has 144. With a
// max_level of 5, none of the samples is at its highest.
TagDetailModel SampleTag(int level) {
  constexpr const char* ICONS[] = {"sword", "star", "crown", "tower"};
  constexpr const char* PLATES[] = {"blue_1", "green_2", "red_3", "gold_5"};
  constexpr const char* NAMES[] = {"駆け出しの騎士", "星集め", "小さな王", "白の塔の覇者"};
  return TagDetailModel(JsonNode::Object({{"tag_id", ICONS[level - 1]},
                                          {"tag_name", NAMES[level - 1]},
                                          {"tag_icon", ICONS[level - 1]},
                                          {"tag_base", PLATES[level - 1]},
                                          {"tag_level", level},
                                          {"max_level", 5},
                                          {"count", level * level * 9}}));
}

// Leader and helper share one card object, so a change to it through either shows in both. The
// player has won 176 of 264 battles, which is two thirds.
FriendModel SamplePlayer() {
  const auto card = std::make_shared<MetaCardModel>();
  card->Id = card->AssetId = "c13";
  card->Tribe = Tribe::DEMON, card->Rarity = static_cast<Rarity>(50), card->Level = 30, card->MaxLevel = 99;
  FriendModel player;
  player.Username = "コハル", player.UserComment = "のんびり遊んでいます。";
  player.Rank = 23, player.BattleCount = 264, player.BattleWonCount = 176;
  player.LeaderCard = card;
  // Helper starts without a value, so emplace has to make one before a card can be set in it.
  player.Helper.emplace().SetHelperCard(card);
  player.Tag1 = std::make_shared<TagDetailModel>(SampleTag(2));
  player.Tag2 = std::make_shared<TagDetailModel>(SampleTag(4));
  return player;
}

// In the middle, and in the column's units in place of the stage's.
template <class Cell, class... Arguments>
Cell& AddRow(Column& column, float y, Arguments... arguments) {
  // The cell is made from this function's own copies of the arguments, so one callback can be
  // passed for several rows.
  const auto cell = std::make_shared<Cell>(arguments...);
  cell->scaleX = cell->scaleY = 1;
  // Half of the width left over goes on the left: a cell 900 wide starts at 62. The caller gets a
  // plain reference, good for as long as something else still holds the cell, because the pointer
  // made here ends with this call.
  return *column.Add(cell, (1024 - cell->GetRect().width) / 2, y);
}

void BuildPlayers() {
  Column column(1500, 0);
  const FriendModel player = SamplePlayer();
  // The rows are only looked at, so a press on one does nothing.
  const AbstractCell::PositiveCallback ignore = [](AbstractCell&) {};
  AddRow<FriendCell>(column, 0, UserCellCallbacks{.select = ignore}, ignore).Update(player, false, true, "2026/12/24");
  AddRow<FriendRequestCell>(column, 600).Update(player, false);
  AddRow<UserTagCell>(column, 1160).Update(player, false, true);
}

void BuildRankings() {
  Column column(1500, 0);
  RankingModel ranking{JsonNode()};
  ranking.User = SamplePlayer();
  // Each call changes the one shared model and returns it again, so a cell that kept the reference
  // would later show another row's numbers. With a single call in each statement, the ranks follow
  // the order of the rows.
  const auto next = [&]() -> const RankingModel& {
    // From a start of 0 the six rows get ranks 1, 2, 3, 27, 243 and 2187, which tries the first
    // three places as well as numbers of two, three and four digits. The step up from 0 also comes
    // before the division below, which could not take a rank of 0.
    ranking.Ranking = ranking.Ranking < 3 ? ranking.Ranking + 1 : ranking.Ranking * 9;
    // Points fall as the rank number rises: 90000 for rank 1, 30000 for rank 3 and about 3333 for
    // rank 27.
    ranking.Point = 90000 / ranking.Ranking;
    return ranking;
  };
  AddRow<RankingCustomBattleCell>(column, 0).Update(false, next());
  AddRow<RankingClassMatchCell>(column, 250).Update(true, next(), ClassRankId::R_2_10);
  AddRow<RankingCupCell>(column, 500).Update(false, next(), CupTitleId::LEGEND);
  AddRow<RankingGloryModeCell>(column, 750).UpdateRanking(false, next(), GloryModeRankId::R_11_30);
  AddRow<RankingSkarvelCell>(column, 1000).Update(false, next(), 14);
  AddRow<RankingRoyalBattleCell>(column, 1250).Update(false, next(), 1620, 31);
}

// A tag that two players earn together, with its missions open.
class SampleChallenge : public AbstractChallengeTitleCell {
 public:
  SampleChallenge() : AbstractChallengeTitleCell("PlayerTagTitle", true, [](AbstractChallengeTitleCell&, bool) {}) {
    player_.Username = "コハル";
    player_.LeaderCard = SamplePlayer().LeaderCard;
    AddDestroyableItem(Asset()->AddChild(std::make_shared<PlayerTagChallengeTitleView>(*Asset())))
        ->Update(SampleTag(3).Tag, 120, 300, 200);
    // Comes last because CreateMissionList reads player_, which has to be filled by the time the
    // list is asked for. A virtual call made from this body reaches the override below; one made
    // from the base's constructor would not.
    Open();
  }

 private:
  std::shared_ptr<ChallengeMissionListView> CreateMissionList() override {
    const RewardReader reader{MetaCardModel::Generator(), 0};
    const auto read = [&](const char* json) { return ChallengeModel(JsonNode::Parse(json), reader); };
    // One mission still under way, at 2 of 3, and one finished, at 1 of 1 with its status set, so
    // that both looks of a row appear.
    const std::vector own{
        read(R"({"text":"コロシアムで3回勝利する","cnt":2,"clear_cnt":3,"exp":50})"),
        read(R"({"text":"竜駒を5枚以上編成して勝利する","cnt":1,"clear_cnt":1,"exp":30,"status":"complete"})")};
    // The shared mission carries a reward in place of the exp that the others have.
    const std::vector team{read(R"({"text":"二人合わせて10回対戦する","cnt":4,"clear_cnt":10,
                                    "reward":{"reward_type":"GOLD","amount":500}})")};
    // Three lists go in: the same pair of missions for each of the two players, then the one they
    // work on together.
    return MakeTagChallengeMissionList(player_, nullptr, {own, own, team}, false, {});
  }

  UserModel player_;
};

void BuildChallenges() {
  // Comes before the cell is made, since the cell opens its list while being built and that list
  // takes its cards from MetaCardModel::Generator().
  UseContentMaster();
  Column column(1500, 0);
  column.Add(std::make_shared<SampleChallenge>(), 30, 20);
}

void BuildTagsAndBoards() {
  Column column(1300, 2);
  column.Heading("タグ", 0);
  for (int level = 1; level <= 4; ++level) {
    // Two by two: odd levels stand on the left and even ones on the right, with levels 1 and 2
    // above 3 and 4.
    const auto cell = column.Add(std::make_shared<TagCellSwf>(), level % 2 ? 30 : 520, level < 3 ? 70 : 230);
    cell->Update(SampleTag(level));
    // Each level shows another state: 1 is not yet earned, 2 is new, 3 has gone up, and 4 carries
    // number 1 as a tag of the profile.
    cell->SetIsGet(level != 1), cell->SetIsNew(level == 2), cell->SetIsUp(level == 3), cell->SetIsLevelUp(level == 3);
    if (level == 4) cell->SetProfileTagNumber(1);
  }
  column.Heading("盤面", 420);
  // There are 36 nodes, six for each of six rows, and an empty node still has to be there to hold
  // its place. The four with v are entries 14, 15, 20 and 21 counted from 0, which are the middle
  // cells, with equal colours on the diagonals.
  const JsonNode cells = JsonNode::Parse(R"([{"t":"ho"},{"t":"h"},{"t":"da"},{"t":"db"},{"t":"dc"},{"t":"ho"},
    {"t":"p","ta":"g"},{"t":"p","ta":"e"},{"t":"p","ta":"d"},{"t":"p","ta":"a"},{"t":"q"},{},
    {},{},{"v":"w"},{"v":"b"},{},{},{},{},{"v":"b"},{"v":"w"},{},{},
    {"t":"sa"},{"t":"pe"},{"t":"pr"},{"t":"de1"},{"t":"h","o":"b"},{"t":"h","o":"w"},
    {"t":"fi","s":"s"},{"t":"fi","s":"m"},{"t":"fi","s":"l"},{},{},{}])");
  const BoardDetailModel board(JsonNode::Object({{"id", "1"}, {"b", cells}}));
  // The same board twice, unchecked on the left and checked on the right.
  for (const bool isChecked : {false, true}) {
    const auto cell = std::make_shared<BattleBoardCell>();
    cell->scaleX = cell->scaleY = 1;
    column.Add(cell, isChecked ? 540 : 160, 490)->Update("No.1", &board, isChecked);
  }
  const auto footer = std::make_shared<BattleStartFooterView>(
      DeckKind::CUP, [] {}, [] {}, true);
  // Goes straight onto the display list and not into the column, so it keeps the stage's units. It
  // is laid out before its numbers and the balloon are set.
  SwfUtils::AddToDisplayList(footer);
  footer->Layout();
  footer->Update(12, 0);
  footer->ShowBattleCountBaloon(3, BattleScheduleTerm::BATTLE);
}

void BuildHeadAndFoot() {
  SwfUtils::AddToDisplayList(std::make_shared<PlayerInfoHeaderView>(LayoutUtils::STAGE_H / 3, 128, 1024));
  SwfUtils::AddToDisplayList(std::make_shared<SelectBoardsViewFooter>([] {}, [] {}));
}

void BuildCanvasTags() {
  CanvasSheet sheet(700, 1);
  sheet.AddHeading("タグ", 50);
  // The bundle has to be loaded already, which is why the page at the end of the file names
  // canvas/tag for BuildWithTemplates.
  const auto original =
      AssetBundleManager::GetLoadFinishedAssetBundle("canvas/tag")->LoadAsset<SceneTemplate>("TagCell");
  for (int level = 1; level <= 4; ++level) {
    // Works on copies, so the loaded original stays as it was for the next level.
    SceneObject& copy = original->Object().Clone(&sheet.Object());
    UIUtils::SetAnchor(sheet.At(level % 2 ? -245 : 245, level < 3 ? 220 : 400), copy);
    // The copy may or may not bring the component along; either way there is one to initialize
    // before Display is called.
    auto& cell = copy.GetOrAddComponent<TagCell>();
    cell.Initialize(nullptr);
    const TagDetailModel tag = SampleTag(level);
    cell.Display(&tag, level == 3, level == 3, true);
    cell.SetIsGet(level != 1), cell.SetIsNew(level == 2);
    if (level == 4) cell.SetProfileTagNumber(1);
  }
}

// The five pages drawn with this artwork share one list, so a cell that needs another piece of
// artwork has it added here once. The function passed in builds the page and is handed on, not
// called here.
void WithPlayerArtwork(void (*build)()) {
  using namespace LinkageSWF;
  BuildWithArtwork({MAIN_PIECE, MAIN_ASSETS, COMMON_ICON, COMMON_CARDTYPE, COMMON_NUMBER, EMBED_NUMBERS, BATTLE_COMMON,
                    FRIEND, TAG_CELL, PVP_READY, CUSTOM_BATTLE_DETAIL, RANKING, COMMON_SEASONMATCH_PLATE_S,
                    TAG_CHALLENGE, COMMON_SKILL_ICON},
                   build);
}

const Page PLAYERS{"players", "プレイヤーの行", [] { WithPlayerArtwork(BuildPlayers); }};
const Page RANKINGS{"rankings", "ランキングの行", [] { WithPlayerArtwork(BuildRankings); }};
const Page CHALLENGES{"challenges", "チャレンジ", [] { WithPlayerArtwork(BuildChallenges); }};
const Page TAGS_AND_BOARDS{"tags_and_boards", "タグと盤面", [] { WithPlayerArtwork(BuildTagsAndBoards); }};
const Page HEAD_AND_FOOT{"head_and_foot", "タグの見出しと盤面選びの足もと",
                         [] { WithPlayerArtwork(BuildHeadAndFoot); }};
const Page CANVAS_TAGS{"canvas_tags", "キャンバスのタグ", [] { BuildWithTemplates({"canvas/tag"}, BuildCanvasTags); }};

}  // namespace
}  // namespace gallery
