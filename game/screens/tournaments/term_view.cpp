/*
 * Builds the page of one tournament, the list of its rules inside it, and the footers that stand
 * under such pages. The page takes a clip with named children, puts the header cell on top, then
 * fills the parts in the order its TermPage gives and stacks them by their measured heights. The
 * rule list works in the same way on a smaller scale: x_ and y_ mark where the next row goes, and
 * whatever adds a row moves y_ on, so the order of the calls is the order on the screen. Taps go
 * out through the functions in TermActions; the views themselves change no tournament data.
 */
#include "game/screens/tournaments/term_view.h"

#include "engine/base/number_text.h"
#include "game/base/view/layout_utils.h"
#include "game/base/view/text_utils.h"
#include "game/definitions/decks/deck_definition.h"
#include "game/screens/tournaments/tournament_cells.h"
#include "game/services/server/api_clock.h"
#include "game/ui/chrome/frames.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/selection/battle_plates.h"
#include "game/ui/selection/board_views.h"
#include "game/ui/thumbnails/card_thumbnail.h"
#include "game/ui/widgets/icons/select_menu_icons.h"
#include "game/ui/widgets/numbers/number_factory.h"

namespace game {
namespace {

using namespace ChromeParts;
using Align = BitmapFontDisplay::Align;

// DARK and GOLD colour the frames behind the parts. FREE and PAID colour the one behind the header
// cell, by whether the tournament takes a bet in battle coins.
constexpr int DARK = 0x222222, GOLD = 0xA2730E, FREE = 0x536E18, PAID = 0xA61818;
constexpr float FRAME_X = 17, PART_GAP = 4;
constexpr Color HALF_GREY{0.5f, 0.5f, 0.5f, 1};

std::shared_ptr<TextField> Text(float width, int align, std::string_view text, float size = 32,
                                const Color& color = CorvaneText::COLOR_LIGHT_GRAY) {
  return Field(CorvaneText::FONT_GOTHIC, color, size, align, width, text);
}

// The child clip that each part fills. The names must match those in the artwork of the page, and
// a new TermPart needs a case here and one in Fill.
const char* NameOf(TermPart part) {
  switch (part) {
    case TermPart::TICKER:
      return "ticker_mc";
    case TermPart::PLATE_WITH_TICKER:
      return "plate_with_ticker_mc";
    case TermPart::RESULT_PLATE:
      return "plate_mc";
    case TermPart::SNS:
      return "sns_mc";
    case TermPart::ADMIN:
      return "admin_mc";
    case TermPart::TOP3:
      return "top3_mc";
    case TermPart::RULES:
      return "rule_mc";
    case TermPart::BUTTONS:
      return "buttons_mc";
    case TermPart::MESSAGE:
      return "message_mc";
  }
  return "";
}

}  // namespace

// The bounds are taken in the parent's space, so the clip's own scale counts, and its y is then
// taken off again. A clip at y 100 whose bounds begin at 90 and are 200 high gives 90 + 200 - 100
// = 190.
float BottomOf(const DisplayObject& clip) {
  const Rectangle extent = clip.GetBounds(clip.parent());
  return extent.y + extent.height - clip.y;
}

// Index 0 puts the frame behind all that the clip holds already. Measure the height before the
// call, since afterwards the frame itself counts in the bounds.
void AddFrameBehind(DisplayObjectContainer& clip, float height, int color) {
  const auto frame = std::make_shared<StitchedFrameViewSwf>(height, ColorUtils::HexToColor(color));
  clip.AddChildAt(frame, 0)->x = FRAME_X;
}

// --- News

CustomBattleTickerView::CustomBattleTickerView(std::shared_ptr<MovieClip> asset)
    : AppDisplayObjectContainer(std::move(asset)),
      line_(Asset()->AddChild(std::make_shared<DisplayObjectContainer>())),
      icon_(line_->AddChild(AsMovieClip(Asset(), "icon_mc"))),
      text_(Place(*line_, Text(820, TextFormat::LEFT, ""), icon_->x + 80, icon_->y + 14)) {
  // The icon and the text both sit in line_, so moving or fading that one container carries them
  // together. The members are initialised as declared, line_, icon_, text_, and each needs the one
  // before it.
  icon_->gotoAndStop(1);
}

// The old timer stops first, so two rotations never run at once. An empty list ends here, with the
// last line still showing. Otherwise the first ticker appears at once, and the timer runs only if
// there is another to change to.
void CustomBattleTickerView::StartRotation(std::vector<TickerModel> tickers) {
  timer_.Stop();
  if (tickers.empty()) return;
  tickers_ = std::move(tickers);
  next_ = 0;
  ShowNext();
  constexpr float INTERVAL = 4;
  if (tickers_.size() > 1) timer_.Start(INTERVAL, [this] { ShowNext(); });
}

// Needs at least one ticker, because the index is taken modulo their number; StartRotation sees to
// that. next_ only counts up: with three tickers the indices run 0, 1, 2, 0.
void CustomBattleTickerView::ShowNext() {
  constexpr int FRAMES[] = {1, 4, 3, 2, 6, 7, 5};  // by the type
  constexpr float DISTANCE = 48;
  const TickerModel& ticker = tickers_[next_++ % tickers_.size()];
  const auto type = static_cast<std::size_t>(ticker.Type);
  // Type 1 gives frame 4, for example. A type beyond the table gets frame 1, and so does a
  // negative one, which the cast turns into a huge number.
  icon_->gotoAndStop(type < std::size(FRAMES) ? FRAMES[type] : 1);
  HtmlUtils::SetHtmlText(*text_, ticker.Text);
  // The same line is used for each ticker, so it must go back to its start, shifted and
  // transparent, before it slides and fades in again.
  line_->x = DISTANCE;
  line_->alpha = 0;
  MoveTo(0, 0, 0.3f, line_.get(), 0, true);
  FadeIn(line_.get(), 0.2f);
}

// The timer's callback holds a plain this, so the timer has to stop before the view is taken
// apart.
void CustomBattleTickerView::Destroy() {
  timer_.Stop();
  AppDisplayObjectContainer::Destroy();
}

// --- The page

CustomBattleTermView::CustomBattleTermView(const CustomBattleAreaModel& area, const TermPage& page, TermActions actions,
                                           const CustomBattleReportModel* report)
    : AppDisplayObjectContainer(DetailClip(page.symbol)), actions_(std::move(actions)) {
  // y is the top of the next part, counted from the top of the page.
  float y = AddHeaderCell(area) + PART_GAP;
  for (const TermPart part : page.parts) {
    const auto clip = AsMovieClip(Asset(), NameOf(part));
    clip->y = 0;
    // Filling comes before measuring, because the content and the frame behind it decide the
    // height. If y is 500 and the filled clip reaches 300 down, the next part begins at 804.
    Fill(part, clip, area, report);
    const float height = BottomOf(*clip);
    clip->y = y;
    y += height + PART_GAP;
  }
}

// Returns how far down the header reaches, which is also the height of its frame. A cell 200 high
// gives 36 + 200 * 0.94 + 24 = 248.
float CustomBattleTermView::AddHeaderCell(const CustomBattleAreaModel& area) {
  constexpr float TOP = 36;
  CustomBattleCell::Action members;
  // Without an action for the members the cell gets an empty one, not a function that would call
  // an empty one.
  if (actions_.members) members = [this](int) { actions_.members(); };
  cell_ = Place(*Asset(), AddDestroyableItem(std::make_shared<CustomBattleCell>(nullptr, members)), FRAMED_CELL_X, TOP);
  Scale(*cell_, FRAMED_CELL_SCALE);
  cell_->Update(APIClock::Now(), area);
  Asset()->SetChildIndex(cell_.get(), 0);  // the badge of a streak rises onto it
  const float height = TOP + cell_->GetCellHeight() * FRAMED_CELL_SCALE + 24;
  // The frame takes index 0 after the cell did, so it lies behind the cell, and both lie behind
  // the clips of the parts.
  AddFrameBehind(*Asset(), height, area.BetBattleCoin < 1 ? FREE : PAID);
  return height;
}

// Puts the content of one part into its clip. Cases that break get a frame behind them at the end;
// MESSAGE and BUTTONS return early and stay without one.
void CustomBattleTermView::Fill(TermPart part, const std::shared_ptr<MovieClip>& clip,
                                const CustomBattleAreaModel& area, const CustomBattleReportModel* report) {
  int color = DARK;
  switch (part) {
    case TermPart::MESSAGE:
      return;
    case TermPart::BUTTONS:
      return AddButtons(*clip);
    case TermPart::RULES:
      AddDestroyableItem(
          std::make_shared<CustomBattleRuleListView>(clip, area, actions_.ikusaPage, actions_.gloryModeBans));
      break;
    case TermPart::TICKER:
      AddTicker(clip, area);
      color = GOLD;
      break;
    case TermPart::PLATE_WITH_TICKER:
      AddPlate(*AsMovieClip(clip, "plate_mc"), area);
      AddTicker(AsMovieClip(clip, "ticker_mc"), area);
      color = GOLD;
      break;
    case TermPart::RESULT_PLATE: {
      const auto plate = AsMovieClip(clip, "plate_mc"), score = AsMovieClip(clip, "climax_score_mc");
      // Without a report, or if the player did not join the battle, there is no rank to show. The
      // plate goes, and the score moves up into its place at the top of the frame.
      if (report && report->IsBattleJoined) {
        AddPlate(*plate, area);
      } else {
        plate->RemoveFromParent();
        score->y = FRAME_MARGIN;
      }
      if (report) AddClimaxScore(*score, *report);
      color = GOLD;
      break;
    }
    case TermPart::SNS:
      AddSns(*clip, area);
      break;
    case TermPart::ADMIN:
      AddAdmin(*clip, area);
      break;
    case TermPart::TOP3:
      AddTop3(*clip, area);
      break;
  }
  // Comes last, so that the frame fits what the cases added or removed. Content that reaches 300
  // down gets a frame 338 high.
  AddFrameBehind(*clip, BottomOf(*clip) + FRAME_MARGIN, color);
}

void CustomBattleTermView::AddTicker(const std::shared_ptr<MovieClip>& clip, const CustomBattleAreaModel& area) {
  // The parent is read before the clip becomes the asset of the ticker view, which then goes into
  // that same parent. ticker_ is kept for UpdateTicker.
  auto* parent = clip->parent();
  ticker_ = parent->AddChild(AddDestroyableItem(std::make_shared<CustomBattleTickerView>(clip)));
  ticker_->StartRotation(area.Tickers);
}

// Draws rank, points and wins with their unit letters: rank 12 reads "12R", and a rank of 0 or
// less, which means none yet, reads "-R". The streak icon appears from two wins in a row.
void CustomBattleTermView::AddPlate(MovieClip& plate, const CustomBattleAreaModel& area) {
  using namespace BitmapFontDisplayFactory;
  AddDestroyableItem(Create(plate, NumberStyle::TOWER_GOLD164,
                            (area.Ranking > 0 ? NumberText(area.Ranking) : "-") + "R", 120, {30, 77, 466, 185}));
  AddDestroyableItem(Create(plate, NumberStyle::TOWER_GOLD164, NumberText(area.Point) + "P", 90, {600, 74, 340, 116}));
  AddDestroyableItem(Create(plate, NumberStyle::CUSTOM_LIGHT_YELLOW100i, NumberText(area.WinCount) + "W", 47,
                            {760, 204, 175, 56}, Align::RIGHT));
  if (area.ContinuousWinCount > 1)
    Place(plate, AddDestroyableItem(std::make_shared<StreakIconView>(area.ContinuousWinCount)), 666, -34);
}

void CustomBattleTermView::AddClimaxScore(MovieClip& clip, const CustomBattleReportModel& report) {
  const auto label = AsMovieClip(clip.shared_from_this(), "label_mc");
  // The label has one frame for a score and another for none. The test is whether a value is
  // present, so a score of 0 still counts as one.
  label->gotoAndStop(report.ClimaxScore ? 1 : 2);
  if (!report.ClimaxScore) return;
  const auto score = AddDestroyableItem(
      Number(NumberStyle::CUSTOM_LIGHT_YELLOW100i, 47, Align::RIGHT, NumberText(*report.ClimaxScore)));
  Place(clip, score, 900, label->y + 6);
  if (!report.IsClimaxBattle) return;
  const auto icon = DetailClip("ClimaxIcon");
  // The score is aligned to the right and grows leftwards from its x, so the icon's place depends
  // on the width of the digits. With a score 150 wide and an icon 60 wide it stands at 900 - 150 -
  // 60 - 10 = 680.
  Place(clip, icon, score->x - score->width() - icon->width() - 10, label->y);
}

void CustomBattleTermView::AddSns(MovieClip& clip, const CustomBattleAreaModel& area) {
  const auto addButton = [&](const char* name, const std::function<void()>& action) {
    const auto button = clip.GetMovieClip(name);
    // The cast makes both branches void, as the conditional operator requires here. A button
    // without an action is taken off the clip.
    action ? static_cast<void>(AddDestroyableItem(ButtonOn(*button, action))) : button->RemoveFromParent();
  };
  addButton("search_btn_mc", actions_.search);
  addButton("share_btn_mc", actions_.share);
  const auto tag = Place(clip, Text(860, TextFormat::LEFT, area.HashTag, 28), 76, 182);
  // A long tag is fitted into the line instead of running out of the frame.
  EngineTTFBitmapTextFieldExtensions::FitToWidth(*tag, 860);
}

// Three rows at y 84, 156 and 228: the id, the password, and whether one may join after the start.
// The rows are told apart by their order alone.
void CustomBattleTermView::AddAdmin(MovieClip& clip, const CustomBattleAreaModel& area) {
  const auto content = clip.GetMovieClip("content_mc");
  float y = 84;
  // A tournament that has a password but did not send it leaves that row blank, which differs from
  // the text for having none.
  for (const std::string& value : {area.Id, area.PasswordExists ? area.Password.value_or("") : "設定なし",
                                   std::string(area.AllowJoinAfterStart ? "可" : "不可")}) {
    Place(*content, Text(294, TextFormat::RIGHT, value), 635, y);
    y += 72;
  }
}

// One line for each entry in TopRankings, at y 75, 147, 219 and so on. The list itself sets the
// number of lines.
void CustomBattleTermView::AddTop3(MovieClip& clip, const CustomBattleAreaModel& area) {
  constexpr float LINE_HEIGHT = 72;
  const auto content = clip.GetMovieClip("content_mc");
  float y = 75;
  for (std::size_t i = 0; i < area.TopRankings.size(); ++i, y += LINE_HEIGHT) {
    const TopRankingModel& row = area.TopRankings[i];
    // The artwork counts its placeholders from 1. Each gives way to a real row, and those for
    // ranks that nobody holds yet stay visible.
    if (const auto empty = content->FindMovieClip("placeholder_mc_" + NumberText(i + 1))) empty->visible = false;
    const auto leader = Place(*content, AddDestroyableItem(CardThumbnailSwf::Create(nullptr, false, false)), 110, y);
    Scale(*leader, 0.3f);
    leader->Update(row.User.LeaderCard, CardSort::GETTIME);
    leader->SetStatusLabelHidden(true);
    const auto name = Place(*content, Text(560, TextFormat::LEFT, row.User.Username), 190, y + 8);
    EngineTTFBitmapTextFieldExtensions::FitToWidth(*name, 540);
    Place(*content, Text(175, TextFormat::RIGHT, NumberText(row.Point) + "pt", 32, CorvaneText::COLOR_STAMINA_OVER),
          743, y + 9);
  }
  AddDestroyableItem(ButtonOn(*AsMovieClip(content, "btn_mc"), actions_.ranking));
}

// invite_ stays null if there is no action to invite, and UpdateInviteButton then does nothing.
void CustomBattleTermView::AddButtons(MovieClip& clip) {
  if (actions_.invite) invite_ = AddDestroyableItem(ButtonOn(*clip.GetMovieClip("invite_btn_mc"), actions_.invite));
  if (actions_.cancel) AddDestroyableItem(ButtonOn(*clip.GetMovieClip("cancel_btn_mc"), actions_.cancel));
}

void CustomBattleTermView::UpdateTicker(std::vector<TickerModel> tickers) {
  // A page without a ticker part has no ticker_, and the news is dropped.
  if (ticker_) ticker_->StartRotation(std::move(tickers));
}

// A dark one still takes taps: the screen says why.
void CustomBattleTermView::UpdateInviteButton(bool canInvite) {
  if (invite_) invite_->UpdateNormalColor(canInvite ? UIButtonColor::DEFAULT_COLOR : HALF_GREY);
}

// --- The rules

CustomBattleRuleListView::CustomBattleRuleListView(std::shared_ptr<MovieClip> asset, const CustomBattleAreaModel& area,
                                                   std::function<void()> ikusaPage, std::function<void()> gloryModeBans)
    : AppDisplayObjectContainer(nullptr), content_(AsMovieClip(asset, "content_mc")) {
  // The header stays where the artwork has it. Its left edge and its bottom give the place of the
  // first row, and later headers are moved to follow the rows.
  const auto header = AsMovieClip(content_, "header_mc");
  x_ = header->x;
  y_ = header->y + BottomOf(*header);
  Place(*AsMovieClip(header, "ranking_bonus_mc"),
        Text(400, TextFormat::LEFT, std::string("順位差ボーナス") + (area.ExistsRankingDiffPoint ? "あり" : "なし")));
  // The boards go into slots within the header and leave y_ alone; the deck rules are the first to
  // add rows below it.
  AddBoards(area);
  AddDeckRules(area);

  AddHeader("requiredcards_header_mc");
  const std::vector<std::string>& required = area.DeckRule->RequiredCardRule.RequiredCardIds;
  required.empty() ? static_cast<void>(AddRow("なし")) : AddCards(required);
  AddHeader("bancards_header_mc");
  AddBans(area, std::move(ikusaPage));
  // Must follow AddBans directly, since its row continues the list of banned cards and belongs
  // under the same heading.
  if (area.TargetDeckKind == DeckKind::GLORY_MODE) AddGloryModeBans(std::move(gloryModeBans));
  // The closing piece is placed like a heading, at the end of all the rows.
  AddHeader("footer_mc");
}

void CustomBattleRuleListView::AddBoards(const CustomBattleAreaModel& area) {
  constexpr std::size_t MAX_BOARD_NUM = 3;
  const auto header = AsMovieClip(content_, "header_mc");
  for (std::size_t i = 0; i < MAX_BOARD_NUM; ++i) {
    const auto slot = AsMovieClip(header, "board_mc_" + NumberText(i + 1));
    // Slots without a board are hidden, so two boards leave the third slot dark. Boards beyond the
    // third are not shown.
    slot->visible = i < area.Boards.size();
    if (!slot->visible) continue;
    const BoardDetailModel* board = area.AllBoardDetailList.GetBoard(area.Boards[i].BoardId);
    slot->AddChild(AddDestroyableItem(std::make_shared<BattleBoardView>(board, 47, Vector2{5, 5})));
    Place(*header, Text(slot->width(), TextFormat::LEFT, area.Boards[i].BoardNo), slot->x + 2, slot->y - 42);
  }
}

void CustomBattleRuleListView::AddDeckRules(const CustomBattleAreaModel& area) {
  namespace Icons = SelectMenuIconFactory;
  const DeckRuleModel& rule = *area.DeckRule;
  // A cost below 1 stands for no limit. A limit of 30 adds a row that ends in 30, with the icon
  // for that cost.
  rule.DeckCost < 1 ? AddRow("コスト制限なし", Icons::Cost())
                    : AddRow("最大コスト" + NumberText(rule.DeckCost), Icons::CostBy(rule.DeckCost));
  // The order here is the order of the rows. A rule can ask for several of these types, and each
  // gets a row of its own.
  for (const DeckType type : {DeckType::COMBINATION, DeckType::CONTROL, DeckType::BEATDOWN, DeckType::DECK}) {
    if (rule.IsNeedDeckType(type)) AddRow("公式" + std::string(DeckDefinition::Name(type)), Icons::DeckTypeAt(type));
  }
  if (area.TargetDeckKind != DeckKind::UNKNOWN)
    AddRow(DeckDefinition::Name(area.TargetDeckKind), Icons::DeckKindAt(area.TargetDeckKind));
  if (area.TargetDeckKind == DeckKind::CLASS_MATCH) {
    AddRow(std::string("シーズン専用デッキルール設定") + (area.AppliedClassMatchMastersRule ? "あり" : "なし"),
           DetailClip("SeasonRuleIcon"));
  }
}

// A tournament with the concept "ikusa" first gets a block that points to its rule book, with a
// button to the page. The cards that the rule itself bans follow in either case.
void CustomBattleRuleListView::AddBans(const CustomBattleAreaModel& area, std::function<void()> ikusaPage) {
  const bool isOfficial = area.ConceptId.Value == "ikusa";
  if (isOfficial) {
    const auto base = Place(*content_, DetailClip("IkusaRuleBase"), x_, y_);
    Place(*base,
          Text(850, TextFormat::LEFT, "詳細は「ケストロヴァンの戦2023 公式ルールブック」にてご確\n認ください。", 30),
          24, 20);
    const auto button = DetailClip("IkusaButton");
    Place(*base, button, (base->width() - button->width()) / 2, 112);
    AddDestroyableItem(ButtonOn(*button, std::move(ikusaPage)));
    y_ += base->height();
  }
  const DeckRuleModel& rule = *area.DeckRule;
  if (!rule.HasBanCard()) {
    // The word for "none" would contradict the block above it, so it appears only where that block
    // does not.
    if (!isOfficial) AddRow("なし");
    return;
  }
  std::vector<std::string> bans = rule.BanCardIds();
  // Cards that the mode itself bans are left out, because AddGloryModeBans speaks for them in one
  // row. The list is a copy, so the rule keeps them.
  if (area.TargetDeckKind == DeckKind::GLORY_MODE)
    std::erase_if(bans, [&](const std::string& id) { return rule.IsGloryModeBanCard(id); });
  AddCards(bans, &rule);
}

void CustomBattleRuleListView::AddGloryModeBans(std::function<void()> gloryModeBans) {
  // With an action the bans of the mode open from a button; without one a plain row mentions them.
  if (!gloryModeBans) {
    AddRow("他、開催時のグローリー専用使用禁止駒");
    return;
  }
  const auto cell = Place(*content_, DetailClip("GloryModeBanCardCell"), x_, y_);
  AddDestroyableItem(ButtonOn(*AsMovieClip(cell, "GloryModeBanButton"), std::move(gloryModeBans)));
  y_ += cell->height();
}

// Moves a heading that is already in the artwork to the current place. At y_ 400, a heading that
// reaches 60 down leaves y_ at 460.
void CustomBattleRuleListView::AddHeader(std::string_view name) {
  const auto header = AsMovieClip(content_, name);
  header->y = y_;
  y_ += BottomOf(*header);
}

// Adds one row and returns it, so that the caller can put more on it. content_ keeps the row alive
// after the local pointer is gone.
DisplayObjectContainer& CustomBattleRuleListView::AddRow(std::string_view text, std::shared_ptr<DisplayObject> icon) {
  const auto row = Place(*content_, DetailClip("ListBody"), x_, y_);
  // The height is read before the text and the icon go in, so the distance between rows comes from
  // the artwork alone.
  y_ += row->height();
  Place(*row, Text(440, TextFormat::LEFT, text), icon ? 88 : 24, 10);
  if (icon) {
    // Brings icons of different sizes to a width of 54: one that is 108 wide is scaled by a half.
    Scale(*icon, 54 / icon->width());
    Place(*row, std::move(icon), 21, 2);
  }
  return *row;
}

// The thumbnail stands in the place of an icon.
void CustomBattleRuleListView::AddCards(const std::vector<std::string>& cardIds, const DeckRuleModel* reasons) {
  for (const std::string& id : cardIds) {
    const MetaCard card = FindReferenceCard(id);
    // A card that the reference data does not know is passed over and leaves no empty row.
    if (!card) continue;
    const auto thumbnail = AddDestroyableItem(CardThumbnailSwf::Create(nullptr, false, false));
    thumbnail->Update(card, CardSort::GETTIME);
    thumbnail->SetStatusLabelHidden(true);
    DisplayObjectContainer& row = AddRow(card->Name_JP);
    // AddRow has just put the text in as the last child, at the place for rows without an icon. It
    // has to move before the thumbnail goes in, because then the last child is another.
    row.GetChildAt(row.numChildren() - 1)->x = 88;
    Place(row, thumbnail, 24, 4);
    Scale(*thumbnail, 0.3f);
    // Only AddBans passes the rule as reasons, so required cards never carry this remark.
    if (reasons && reasons->IsSkarvelBanCard(id)) Place(row, Text(400, TextFormat::RIGHT, "シーズン期間中NG"), 480, 10);
  }
}

// --- Footers

CustomBattleFooterView::CustomBattleFooterView(std::string_view symbol) : AbstractFooterView(DetailClip(symbol)) {
  // Named with its class because a constructor does not reach overrides in derived classes; such a
  // class has to lay itself out again.
  CustomBattleFooterView::Layout();
}

void CustomBattleFooterView::Layout() {
  AbstractFooterView::Layout();
  SetTabBarY();
}

std::shared_ptr<UIShiftDownButtonSwf> CustomBattleFooterView::AddButton(std::string_view clip,
                                                                        std::function<void()> action) {
  // The button is returned so that the caller can change it later, for example its colour.
  return AddDestroyableItem(ButtonOn(*AsMovieClip(Asset(), clip), std::move(action)));
}

void CustomBattleFooterView::AddDeckButton(DeckKind kind, std::function<void()> action) {
  Place(*Asset(), AddDestroyableItem(std::make_shared<BattleFooterDeckKindButton>(kind, std::move(action))), 30, 26);
}

CustomBattlePriceFooterView::CustomBattlePriceFooterView(TextType type, std::function<void()> action)
    : AbstractFooterView(BattleClip("FooterViewBase")) {
  const auto clip = DetailClip("PriceFooterButton");
  Place(*Asset(), clip, (base_->width() - clip->width()) / 2, 36);
  button_ = AddDestroyableItem(ButtonOn(*clip, std::move(action)));
  // The values of TextType are the frame numbers of the text clip, so CREATE must stay 1 and JOIN
  // 2.
  AsMovieClip(clip, "text_mc")->gotoAndStop(static_cast<int>(type));
  price_ = Place(*clip, AddDestroyableItem(Number(NumberStyle::WHITE100, 40, Align::RIGHT)), 844, 52);
  price_->colorTransform = ColorUtils::HexToColor(0xEB6100);
  lock_ = Place(*Asset(), DetailClip("LockIcon"), clip->x - 30, clip->y - 25);
  // The lock lies over the button, and without this it could catch taps meant for it.
  // UpdateLockIcon later changes only whether it is seen.
  lock_->visible = lock_->mouseEnabled = lock_->mouseChildrenEnabled = false;
  CustomBattlePriceFooterView::Layout();
}

void CustomBattlePriceFooterView::UpdatePrice(int price) {
  const std::string text = NumberText(price);
  // A single digit gets a sign before it: 5 reads "x 5", while 10 reads "10".
  price_->SetString(text.size() == 1 ? "x " + text : text);
}

void CustomBattlePriceFooterView::ToDarken(bool isDark) {
  button_->UpdateNormalColor(isDark ? UIButtonColor::DISABLED_COLOR : UIButtonColor::DEFAULT_COLOR);
}

void CustomBattlePriceFooterView::Layout() {
  const Rectangle& rect = LayoutUtils::RECT_EXCLUDE_PROFILE_HEADER_NAV_BAR;
  // The scale has to be set first, because both the centring and BaseHeight read it back from
  // scaleX.
  Scale(*Asset(), rect.width / LayoutUtils::PSD_W);
  Asset()->x = (LayoutUtils::STAGE_W - base_->width() * Asset()->scaleX) / 2;
  // The foot of the footer ends one unit below the free area. With an area from 100 that is 1500
  // high and a footer of 220, y is 1381.
  Asset()->y = rect.y + rect.height + 1 - BaseHeight();
}

}  // namespace game
