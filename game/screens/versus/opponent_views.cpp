/*
 * Draws the other player, either as a cell in a scrolling list from which he can be invited or
 * alone on the plate before a practice battle. Both use OpponentCell, whose look depends on
 * whether it has a select callback. The views decide nothing themselves: touches go back through
 * the Actions they were made with, in the list together with the index of the cell. The plate
 * builds all its parts in its constructor, and its owner then gives it a deck, starts the
 * countdown and finally locks it.
 */
#include "game/screens/versus/opponent_views.h"

#include "engine/base/number_text.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/chrome/ready_footers.h"
#include "game/ui/decks/deck_view.h"
#include "game/ui/players/user_cells.h"
#include "game/ui/selection/board_views.h"
#include "game/ui/widgets/lists/table_view.h"

namespace game {
namespace {

// With a button that invites him when it has a callback for that.
struct OpponentCell : UserCell {
  explicit OpponentCell(const UserCellCallbacks& callbacks)
      : UserCell(LinkageSWF::CreateMovieClip(LinkageSWF::FRIEND,
                                             callbacks.select ? "OpponentInviteCell" : "OpponentPreviewCell"),
                 callbacks) {
    // The comment has to leave room for the invite button: 450 wide beside it, 866 without it.
    constexpr float COMMENT_BESIDE_BUTTON = 450, COMMENT_ALONE = 866;
    AddRank(84);
    AddUsernameStatus();
    AddComment(callbacks.select ? COMMENT_BESIDE_BUTTON : COMMENT_ALONE);
    AddHistory(86);
    if (!callbacks.select) return;
    AddButton();
    AddDisable();
  }
};

struct ContinuosWonLabel : AppDisplayObjectContainer {
  static constexpr int MUSOU_COUNT = 20;

  // Below 20 wins the number stands in front of the label; from 20 on a single symbol takes the
  // place of both. So 19 gives a number and a label, and 20 the symbol alone.
  explicit ContinuosWonLabel(int wins) {
    const auto label = AddChild(LinkageSWF::CreateMovieClip(
        LinkageSWF::MAIN_ASSETS, wins < MUSOU_COUNT ? "ContinuosWonLabel" : "ContinuosWonLabel_MUSOU"));
    if (wins >= MUSOU_COUNT) return;
    const auto number =
        AddChild(ChromeParts::Number(NumberStyle::GOLD164, 35, BitmapFontDisplay::Align::LEFT, NumberText(wins)));
    // The label follows the number at a gap of 3, and its lower edge lies 4 below the number's.
    // With a number 60 wide it starts at x = 63.
    label->x = number->width() + 3;
    label->y = number->height() - label->height() + 4;
  }
};

struct PvPBattleInfoViewOpponent : AppDisplayObjectContainer {
  PvPBattleInfoViewOpponent(std::shared_ptr<MovieClip> asset, const PvPBattleOpponentModel& opponent,
                            const ReadyAction& showLeaderCard)
      : AppDisplayObjectContainer(std::move(asset)) {
    const UserCellCallbacks callbacks{.leaderCard = [showLeaderCard](AbstractCell&) { showLeaderCard(); }};
    const auto cell = ChromeParts::Place(*this, AddDestroyableItem(std::make_shared<OpponentCell>(callbacks)), 1, 70);
    cell->Update(opponent, true);
    // A single win is not yet a streak, so the label starts at 2.
    if (opponent.ClassMatchContinuosWonCount <= 1) return;
    const auto streak = std::make_shared<ContinuosWonLabel>(opponent.ClassMatchContinuosWonCount);
    // Keeps the right edge of the label 30 from that of the plate: with widths of 640 and 150 it
    // starts at 460. The sum is done before Place adds the label, which therefore does not count
    // in width().
    ChromeParts::Place(*this, streak, width() - streak->width() - 30, 13);
  }
};

std::string_view EmptyListSymbol(PvPReadyType readyType) {
  // Tested first, so FN has its own text whether or not it also counts as a practice battle.
  if (readyType == PvPReadyType::FN) return "EmptyNearOpponents";
  return PvPReadyDefinitionExtentions::IsPracticeBattle(readyType) ? "PracticeEmptyOpponentsText" : "EmptyOpponents";
}

}  // namespace

// --- The list

OpponentListView::OpponentListView(PvPReadyType readyType, std::vector<PvPOpponentPtr> opponents,
                                   const Actions& actions) {
  if (opponents.empty())
    PlaceInMiddle(*AddChild(ReadySymbol(EmptyListSymbol(readyType))), 0.5f);
  else
    AddTable(std::move(opponents), actions);
  // Added last so that it lies above the table, which reaches a little below the content area.
  AddChild(AddDestroyableItem(std::make_shared<ResearchFooter>(actions.back, actions.search)));
}

void OpponentListView::AddTable(std::vector<PvPOpponentPtr> opponents, const Actions& actions) {
  constexpr float OVERLAP = 20, PADDING = 30;
  const Rectangle area = ReadyContentRect();
  const float scale = ReadyContentScale();
  // The functions are copied into the callbacks, since cells are still made and touched after the
  // caller's Actions are gone.
  const UserCellCallbacks callbacks{
      .leaderCard = [show = actions.showLeaderCard](AbstractCell& cell) { show(cell.Index); },
      .select = [select = actions.select](AbstractCell& cell) { select(cell.Index); }};
  // Made only to be measured. It is the symbol that OpponentCell uses when it has a select
  // callback, as the cells here do.
  const auto sample = LinkageSWF::CreateMovieClip(LinkageSWF::FRIEND, "OpponentInviteCell");
  const float cellWidth = sample->width() * scale, cellHeight = sample->height() * scale;
  const int count = static_cast<int>(opponents.size());

  const auto table =
      std::make_shared<TableView>(area.width, area.height + OVERLAP * scale, PADDING * scale, PADDING * scale);
  ChromeParts::Place(*this, AddDestroyableItem(table), area.x, area.y);
  table->DelegateNumOfCells = [count] { return count; };
  // Cells are centred and stacked without gaps. In an area 640 wide, cells of 600 by 100 start at
  // x = 20, and the one with index 2 at y = 200.
  table->DelegateCellRect = [=](int index) {
    return Rectangle{(area.width - cellWidth) / 2, cellHeight * static_cast<float>(index), cellWidth, cellHeight};
  };
  table->DelegateCreateCell = [=, this](int index, const TableView::Cell& reusable) {
    auto cell = std::static_pointer_cast<OpponentCell>(reusable);
    // Only a new cell is registered for destruction; a reused one already is.
    if (!cell) cell = AddDestroyableItem(std::make_shared<OpponentCell>(callbacks));
    Scale(*cell, scale);
    // Must be renewed for a reused cell, because the callbacks read the index from it and would
    // otherwise report the opponent it showed before.
    cell->Index = index;
    cell->Update(*opponents.at(index), true);
    return cell;
  };
  table->SetContentSize(area.width, cellHeight * static_cast<float>(count));
  // Comes after the delegates and the content size, as it is what makes the table ask for its
  // cells.
  table->ReloadVisibleCells();
}

// --- The plate

PracticeBattlePreviewView::PracticeBattlePreviewView(const PvPBattleOpponentModel& opponent,
                                                     const BoardDetailModel* board, const Actions& actions)
    : AppDisplayObjectContainer(ReadySymbol("PracticeBattlePreviewView")), plate_(AsMovieClip(Asset(), "plate_mc")) {
  // The bound first argument is isTimeout. It lets one `ready` action tell a press from the end of
  // the countdown.
  const PvPReadyCountDownFooter::Actions buttons{.primary = std::bind_front(actions.ready, false),
                                                 .secondary = actions.cancel,
                                                 .timeout = std::bind_front(actions.ready, true)};
  footer_ = std::make_shared<PvPReadyCountDownFooter>(AsMovieClip(Asset(), "footer_mc"), "cancel_btn", buttons);
  AddChild(AddDestroyableItem(footer_));
  plate_->AddChild(AddDestroyableItem(std::make_shared<PvPBattleInfoViewOpponent>(AsMovieClip(plate_, "opponent_mc"),
                                                                                  opponent, actions.showLeaderCard)));
  AsMovieClip(plate_, "board_mc")->AddChild(AddDestroyableItem(std::make_shared<BattleBoardView>(board)));

  const auto panel = AsMovieClip(plate_, "deck_mc");
  // Empty at first; the owner fills it through ChangeDeck.
  deck_ = ChromeParts::Place(*panel, AddDestroyableItem(std::make_shared<DeckView>(nullptr, nullptr)), 23, 92);
  Scale(*deck_, 0.521f);
  // The whole panel opens the chooser as well as the small button on it. It keeps its default
  // colour when pressed or disabled, so only the small button shows these states.
  const auto whole = std::make_shared<UIButtonSwf>(*AsMovieClip(panel, "base_mc"),
                                                   [change = actions.changeDeck](UIButtonSwf&) { change(); });
  whole->PressedColor = whole->DisabledColor = UIButtonColor::DEFAULT_COLOR;
  changeButtons_ = {AddDestroyableItem(whole),
                    AddDestroyableItem(ChromeParts::ButtonOn(*AsMovieClip(panel, "change_btn"), actions.changeDeck))};
  // Last, because it measures the plate with everything on it.
  Layout();
}

void PracticeBattlePreviewView::StartCountDown(int seconds) {
  footer_->StartCountDown(seconds);
}

void PracticeBattlePreviewView::ChangeDeck(const CardDeck& deck) {
  deck_->Update(DeckViewDTO::Of(ShownDeckOf(deck, nullptr), nullptr, nullptr));
  deck_->LockPlate(true);
}

void PracticeBattlePreviewView::SetChoosingDeck(bool isChoosing) {
  // Only the plate makes way for the chooser. The footer stays, as its primary button then
  // confirms the deck and its countdown runs on.
  plate_->visible = !isChoosing;
  footer_->SetPrimaryFrame(isChoosing ? 2 : 1);
}

void PracticeBattlePreviewView::Lock(bool isLock) {
  // The lock is one-way: a call with false changes nothing, so a plate once locked remains so.
  if (!isLock) return;
  footer_->ShowWaitingMessage();
  for (const auto& button : changeButtons_) button->SetEnabled(false);
  AppDisplayObjectContainer::Lock(true);
}

void PracticeBattlePreviewView::Layout() {
  constexpr float MARGIN = 50;
  const Rectangle area = ReadyContentRect();
  const float scale = ReadyContentScale();
  // Back to full size first, so that height() gives the unscaled height. Otherwise a second layout
  // would measure a plate that is already shrunk.
  Scale(*plate_, 1);
  // Takes the common scale unless the plate would then be too high. At scale 1, an area 800 high
  // and a plate of 1000 give (800 - 50) / 1000 = 0.75, which is used; at scale 0.5 the quotient is
  // 0.775 and 0.5 stays.
  Scale(*plate_, std::min(scale, (area.height - MARGIN * scale) / plate_->height()));
  LayoutUtils::SetCenterOfRect(*plate_, area);
}

}  // namespace game
