/*
 * Shows the tournament form and reports what the player touches. The constructor takes the rows
 * out of the artwork and hangs controls on them, wired to the given Actions. The owner answers an
 * action by changing its own data and calling Update, which writes the whole Contents into the
 * controls, locks what the concept fixes, hides rows that do not apply and stacks the rest. The
 * typed texts go the other way: they live in the input fields, and the owner reads them from
 * there.
 */
#include "game/screens/tournaments/create/form_view.h"

#include "engine/base/number_text.h"
#include "game/definitions/decks/deck_definition.h"
#include "game/models/modes/custom_battle_cards.h"
#include "game/screens/tournaments/create/inputs.h"
#include "game/screens/tournaments/create/option_menus.h"
#include "game/screens/tournaments/tournament_cells.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/selection/board_views.h"
#include "game/ui/widgets/buttons/tab_view.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

constexpr float ROW_MARGIN = 60;
constexpr Color DISABLE_COLOR{0.5f, 0.5f, 0.5f, 1};
constexpr std::size_t MAX_SHOWN_FRIENDS = 3;

// any is the value that stands for no limit: 0 for the battle count, LIMIT_COST for the deck cost.
std::string NumberOrAny(int number, int any) {
  return number == any ? "指定なし" : NumberText(number);
}

}  // namespace

// From top to bottom.
enum class CustomBattleCreateView::Row {
  // The values index the table in ArtOf and give the order of rows_, so a new row goes before
  // COUNT and at the same place in the table.
  BET_TYPE,
  NAME,
  PASSWORD,
  CONCEPT,
  HASH_TAG,
  TIMING,
  ENTRY_DURATION,
  BATTLE_DURATION,
  BATTLE_COUNT,
  PARTICIPATION,
  DECK_COST,
  DECK_TYPE,
  DECK_KIND,
  SEASON_RULE,
  RANKING_BONUS,
  BOARDS,
  REQUIRED_CARDS,
  BAN_CARDS,
  FRIENDS,
  COUNT
};

// Gives two names for a row: its own clip in the artwork, and the clip inside it that the control
// takes over.
const CustomBattleCreateView::RowArt& CustomBattleCreateView::ArtOf(Row row) {
  static constexpr RowArt ART[] = {{"TypeView", "typetab_mc"},
                                   {"NameView", "name_input_mc"},
                                   {"PasswordView", "password_input_mc"},
                                   {"ConceptView", "conceptView"},
                                   {"HashTagView", "TagTextArea"},
                                   {"reservation_mc", "timing_mc"},
                                   {"EntryView", "entryduration_pulldown_mc"},
                                   {"BattleDurationView", "battleduration_pulldown_mc"},
                                   {"BattleCountLimitView", "battle_count_limit_pulldown_mc"},
                                   {"ParticipationView", "participationTab"},
                                   {"DeckCostView", "deckcost_pulldown_mc"},
                                   {"DeckTypeView", "decktype_pulldown_mc"},
                                   {"DeckKindView", "deckkind_pulldown_mc"},
                                   {"SeasonRuleView", "existenceTab_mc"},
                                   {"RankingBonusView", "existenceTab_mc"},
                                   {"BoardCellsView", "boardcells_mc"},
                                   {"RequiredListView", "requiredlist_mc"},
                                   {"BanListView", "banlist_mc"},
                                   {"InvitationView", "friendList_mc"}};
  // Checks the number of entries, not their order.
  static_assert(std::size(ART) == static_cast<std::size_t>(Row::COUNT));
  return ART[static_cast<std::size_t>(row)];
}

// --- Building

CustomBattleCreateView::CustomBattleCreateView(const Actions& actions)
    : AppDisplayObjectContainer(LinkageSWF::CreateMovieClip(LinkageSWF::CUSTOM_BATTLE_DETAIL, "CreateView")) {
  // rows_ is filled in Row order, which LayoutView uses as the order from top to bottom.
  for (int row = 0; row < static_cast<int>(Row::COUNT); ++row)
    rows_.push_back(AsMovieClip(Asset(), ArtOf(static_cast<Row>(row)).row));

  using Kind = CustomBattleInputView::Kind;
  name_ = AddControl<CustomBattleInputView>(Row::NAME, Kind::NAME);
  password_ = AddControl<CustomBattleInputView>(Row::PASSWORD, Kind::PASSWORD);
  hashTag_ = AddControl<CustomBattleInputView>(Row::HASH_TAG, Kind::HASH_TAG);
  // The subscription is kept in a member so that Destroy can drop it. It is in place before the
  // owner can call SetTexts, so the owner must expect to hear of names that it puts back itself.
  nameChanges_ = name_->InputTextChangeEvent([changed = actions.nameChanged](const auto&) { changed(); });

  AddTabs(Row::BET_TYPE, actions.betType);
  AddTabs(Row::TIMING, actions.timing);
  AddTabs(Row::PARTICIPATION, actions.participation);
  AddTabs(Row::SEASON_RULE, actions.seasonRule);
  AddTabs(Row::RANKING_BONUS, actions.rankingBonus);
  AddTimes(actions);
  AddPulldown(Row::ENTRY_DURATION, actions.entryDuration);
  AddPulldown(Row::BATTLE_DURATION, actions.battleDuration);
  AddPulldown(Row::BATTLE_COUNT, actions.battleCount);
  AddPulldown(Row::DECK_COST, actions.deckCost);
  AddPulldown(Row::DECK_TYPE, actions.deckType);
  AddPulldown(Row::DECK_KIND, actions.deckKind);
  AddBanner(actions.banner);
  AddBoards(actions.boards);
  AddCardList(Row::REQUIRED_CARDS, actions.requiredCards);
  AddCardList(Row::BAN_CARDS, actions.banCards);
  AddCardList(Row::FRIENDS, actions.friends);
  comment_ = AsMovieClip(Clip(Row::FRIENDS), "invitation_Text");
}

// The control stands in its row, on the clip that the artwork has for it.
template <class View, class... Arguments>
std::shared_ptr<View> CustomBattleCreateView::AddControl(Row row, Arguments&&... arguments) {
  // The view wraps the clip of the control and is registered for destruction before it becomes a
  // child of the row's clip.
  return Clip(row)->AddChild(AddDestroyableItem(
      std::make_shared<View>(AsMovieClip(Clip(row), ArtOf(row).control), std::forward<Arguments>(arguments)...)));
}

void CustomBattleCreateView::AddTabs(Row row, std::function<void(int)> selected) {
  // The owner is told the index alone; the tab view is left out of the call.
  tabs_[row] =
      AddControl<TabView>(row, 0, 2, [selected = std::move(selected)](TabView&, int index) { selected(index); });
}

void CustomBattleCreateView::AddPulldown(Row row, std::function<void()> selected) {
  pulldowns_[row] = AddControl<CustomBattleCreatePulldownView>(row, std::move(selected));
}

void CustomBattleCreateView::AddTimes(const Actions& actions) {
  startTime_ = AsMovieClip(Clip(Row::TIMING), "starttime_mc");
  // The order fixes the meaning of times_: 0 is the date, 1 the hour and 2 the minute, as Update
  // expects. The pointers lead into actions and are used within this loop only.
  for (const auto& [name, action] : {std::pair("date_mc", &actions.startDate), std::pair("time_mc", &actions.startHour),
                                     std::pair("minutes_mc", &actions.startMinute)})
    times_.push_back(startTime_->AddChild(
        AddDestroyableItem(std::make_shared<CustomBattleCreatePulldownView>(AsMovieClip(startTime_, name), *action))));
}

void CustomBattleCreateView::AddBanner(std::function<void()> selected) {
  using namespace ChromeParts;
  const auto clip = AsMovieClip(Clip(Row::CONCEPT), ArtOf(Row::CONCEPT).control);
  bannerName_ = Place(
      *clip, Field(CorvaneText::FONT_MINCYO, CorvaneText::COLOR_BROWN_ULTRA_LIGHT, 48, TextFormat::LEFT, clip->width()),
      25, 37);
  banner_ = Place(*clip, AddDestroyableItem(std::make_shared<CustomBattleConceptBannerView>()), 43, 121);
  AddDestroyableItem(ButtonOn(*clip, std::move(selected)));
}

void CustomBattleCreateView::AddBoards(std::function<void()> selected) {
  using namespace ChromeParts;
  const auto cells = AsMovieClip(Clip(Row::BOARDS), ArtOf(Row::BOARDS).control);
  for (const char* name : {"cell_0_mc", "cell_1_mc", "cell_2_mc"}) {
    // number and preview start as null: number is set just below, preview when UpdateBoards has a
    // board for the cell.
    BoardCell cell{AsMovieClip(cells, name), nullptr, nullptr};
    cell.number = Place(*cells,
                        Field(CorvaneText::FONT_NUMBER, CorvaneText::COLOR_BROWN_ULTRA_LIGHT, 36, TextFormat::CENTER,
                              cell.clip->width()),
                        cell.clip->x, cell.clip->y - 44);
    boards_.push_back(std::move(cell));
  }
  // One button serves all three cells, and it is kept so that LockWhatTheRulesFix can disable it.
  buttons_[Row::BOARDS] = AddDestroyableItem(ButtonOn(*cells, std::move(selected)));
}

void CustomBattleCreateView::AddCardList(Row row, std::function<void()> selected) {
  lists_[row] = AddControl<CustomBattleCardListView>(row);
  // The button lies on the list's own clip. The friends get one too, but LockWhatTheRulesFix
  // leaves that one alone.
  buttons_[row] = AddDestroyableItem(ChromeParts::ButtonOn(*lists_[row]->Asset(), std::move(selected)));
}

// The board previews are not registered as destroyable items, so they are ended by hand here. The
// name subscription goes first and the base class last.
void CustomBattleCreateView::Destroy() {
  nameChanges_ = nullptr;
  CloseKeyboard();
  for (BoardCell& cell : boards_) EndView(cell.preview);
  AppDisplayObjectContainer::Destroy();
}

// --- The texts

std::string CustomBattleCreateView::Name() const {
  return name_->Text();
}

std::string CustomBattleCreateView::Password() const {
  return password_->Text();
}

std::string CustomBattleCreateView::HashTag() const {
  return hashTag_->Text();
}

void CustomBattleCreateView::SetTexts(const std::string& name, const std::string& password,
                                      const std::string& hashTag) {
  name_->SetText(name);
  password_->SetText(password);
  hashTag_->SetText(hashTag);
}

bool CustomBattleCreateView::IsNameValid() const {
  return name_->Valid();
}

void CustomBattleCreateView::SetHashTagPlaceholder(std::string_view text) {
  hashTag_->SetPlaceholderText(text);
}

void CustomBattleCreateView::CloseKeyboard() {
  for (const auto& field : {name_, password_, hashTag_}) field->CloseKeyboard();
}

// --- What it shows

void CustomBattleCreateView::Update(const Contents& contents) {
  // Values are written first, then locks and visibility. The layout comes last, because LayoutView
  // needs the final heights and skips hidden rows.
  const CustomBattleInput& input = contents.input;
  UpdateTab(Row::BET_TYPE, input.BetBattleCoin > 0);
  UpdateTab(Row::TIMING, input.IsReservation());
  // An unset value counts as allowed, which is the first tab.
  UpdateTab(Row::PARTICIPATION, !input.AllowJoinAfterStart.value_or(true));
  UpdateTab(Row::SEASON_RULE, !input.AppliedClassMatchMastersRule);
  UpdateTab(Row::RANKING_BONUS, !input.ExistsRankingDiffPoint);

  using namespace CustomBattleMenus;
  startTime_->visible = input.IsReservation();
  times_[0]->SetText(DateText(contents.times.CurrentDate()));
  times_[1]->SetText(TimeText(contents.times.CurrentHour(), "時"));
  times_[2]->SetText(TimeText(contents.times.CurrentMinute(), "分"));
  pulldowns_[Row::ENTRY_DURATION]->SetText(MinutesText(input.EntryDuration()));
  pulldowns_[Row::BATTLE_DURATION]->SetText(MinutesText(input.BattleDuration));
  pulldowns_[Row::BATTLE_COUNT]->SetText(NumberOrAny(input.BattleCountLimit, 0));
  pulldowns_[Row::DECK_COST]->SetText(NumberOrAny(input.MaxDeckCost, CustomBattleInput::LIMIT_COST));
  pulldowns_[Row::DECK_TYPE]->SetDeckTypes(input.DeckTypes);
  pulldowns_[Row::DECK_KIND]->SetText(DeckDefinition::Name(input.DeckKind));

  // Without a banner the old name and picture stay in place, but their row is hidden further down.
  if (contents.banner) {
    bannerName_->SetText(contents.banner->Concept.Name);
    banner_->Update(contents.banner->Concept.Id, contents.banner->BannerCard, 880, 203);
  }
  UpdateBoards(input.BoardList, contents.boards);
  lists_[Row::REQUIRED_CARDS]->UpdateCards(input.RequiredCards, CustomBattleCardSelectService::MAX_REQUIRED_COUNT);
  lists_[Row::BAN_CARDS]->UpdateCards(input.BanCards, CustomBattleCardSelectService::MAX_BAN_COUNT);
  UpdateFriends(contents.invited);
  LockWhatTheRulesFix(input);

  Clip(Row::CONCEPT)->visible = contents.banner.has_value();
  Clip(Row::ENTRY_DURATION)->visible = input.EntryDurationEditable();
  Clip(Row::DECK_COST)->visible = input.DeckKind != DeckKind::CUP;
  Clip(Row::SEASON_RULE)->visible = input.DeckKind == DeckKind::CLASS_MATCH;
  LayoutView();
}

void CustomBattleCreateView::UpdateTab(Row row, bool isSecond) {
  tabs_[row]->Update(isSecond ? 1 : 0);
}

void CustomBattleCreateView::UpdateBoards(const std::vector<BattleBoardModel>& chosen,
                                          const BoardDetailListModel& boards) {
  for (std::size_t i = 0; i < boards_.size(); ++i) {
    BoardCell& cell = boards_[i];
    const BattleBoardModel* board = i < chosen.size() ? &chosen[i] : nullptr;
    // Frame 2 is for a filled cell, frame 1 for an empty one.
    cell.clip->gotoAndStop(board ? 2 : 1);
    cell.number->SetText(board ? board->BoardNo : "");
    // A preview is kept while its board id stays the same. Going from boards A, B to A, C leaves
    // the first cell alone, ends B and builds C. The next line counts on EndView having cleared
    // cell.preview.
    if (cell.preview && (!board || board->BoardId != cell.preview->BoardId)) EndView(cell.preview);
    if (!board || cell.preview) continue;
    cell.preview =
        cell.clip->AddChild(std::make_shared<BattleBoardView>(boards.GetBoard(board->BoardId), 47, Vector2{5, 5}));
  }
}

void CustomBattleCreateView::UpdateFriends(const FriendList& invited) {
  std::vector<CustomBattleCardListView::BodyItem> items;
  for (const auto& player : invited) {
    if (items.size() == MAX_SHOWN_FRIENDS) break;
    items.push_back({player->LeaderCard, player->Username});
  }
  // Five invited friends give three items, the last of them labelled 他2名. back() is valid here,
  // since more than three friends have filled all three items.
  if (invited.size() > MAX_SHOWN_FRIENDS)
    items.back().RightLabel = "他" + NumberText(invited.size() - MAX_SHOWN_FRIENDS) + "名";
  lists_[Row::FRIENDS]->Update(std::move(items), true);
  // Set after the list is updated, so that the text follows the list's new height.
  comment_->y = lists_[Row::FRIENDS]->y + lists_[Row::FRIENDS]->height() + 30;
}

// The official rules settle most of it; the glory mode has one cost.
void CustomBattleCreateView::LockWhatTheRulesFix(const CustomBattleInput& input) {
  // Under the official rules the controls below are locked together, so what ApplyIkusaRule has
  // set stays as it is. A glory mode deck under a free concept locks the cost alone; types, boards
  // and cards can still be changed.
  const bool isFree = !input.ConceptId.IsIkusaRule();
  pulldowns_[Row::DECK_COST]->SetEnable(isFree && input.DeckKind != DeckKind::GLORY_MODE);
  pulldowns_[Row::DECK_TYPE]->SetEnable(isFree);
  pulldowns_[Row::DECK_KIND]->SetEnable(isFree);
  TabView& seasonRule = *tabs_[Row::SEASON_RULE];
  seasonRule.Lock(!isFree);
  seasonRule.colorTransform = isFree ? Color() : DISABLE_COLOR;
  for (const Row row : {Row::BOARDS, Row::REQUIRED_CARDS, Row::BAN_CARDS}) {
    buttons_[row]->DisabledColor = DISABLE_COLOR;
    buttons_[row]->SetEnabled(isFree);
  }
  // The row has a second frame for the locked state.
  Clip(Row::BAN_CARDS)->gotoAndStop(isFree ? 1 : 2);
}

void CustomBattleCreateView::LayoutView() {
  // The first row is the bet type, which Update does not hide, so its y is a steady start for each
  // layout. From 0, visible rows 100 and 50 high put the second at 160 and the third at 270.
  float y = rows_.front()->y;
  for (const auto& row : rows_) {
    if (!row->visible) continue;
    row->y = y;
    y += row->height() + ROW_MARGIN;
  }
}

}  // namespace game
