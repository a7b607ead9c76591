/*
 * Draws the tournament cells for lists and pages, along with their banner, their term badge and
 * the carousel of announced tournaments. A base cell builds the common parts once and its Update
 * fills them from a model; the cell of lists and pages calls that first and then overrides or adds
 * to it. Cells are meant to be updated repeatedly, so each Update undoes or reuses what the last
 * one left, and a clock refreshes the remaining time in between. What is not registered as a
 * destroyable item is released by hand in Destroy.
 */
#include "game/screens/tournaments/tournament_cells.h"

#include <algorithm>

#include "engine/base/number_text.h"
#include "engine/run/container.h"
#include "game/base/crash_report.h"
#include "game/base/time/date_time_utils.h"
#include "game/definitions/cards/reference_cards.h"
#include "game/models/selection/battle_area_helper.h"
#include "game/services/app/application.h"
#include "game/services/server/api_clock.h"
#include "game/ui/chrome/banner_images.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/chrome/rule_labels.h"
#include "game/ui/chrome/tag_cell_swf.h"
#include "game/ui/chrome/user_name.h"
#include "game/ui/thumbnails/card_thumbnail.h"
#include "game/ui/widgets/motion/loops.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

using namespace ChromeParts;
using enum BattleScheduleTerm;

// How long clock_ waits between two refreshes of the remaining time and its bar.
constexpr float REST_TIME_INTERVAL = 4;
constexpr float NAME_WIDTH = 850;
// FEW_COLOR also serves for the number of reservations, which is not compared with the number
// needed.
constexpr int FEW_COLOR = 0x53C4F4, ENOUGH_COLOR = 0xFFFF00, MINUTES_COLOR = 0xE7DFCB;

// The values are frame numbers of the entry label, 1 to 3, so their order must match the artwork.
enum EntryLabel { TOO_FEW = 1, ENOUGH, RESERVED };

std::shared_ptr<TextField> CountField(float width) {
  return Field(CorvaneText::FONT_NUMBER, ColorUtils::HexToColor(MINUTES_COLOR), 56, TextFormat::RIGHT, width);
}

void Show(TextField& field, int number, int color) {
  SetColor(field, ColorUtils::HexToColor(color));
  field.SetText(NumberText(number));
}

}  // namespace

// A card that cannot be found is logged and comes back as null, so one bad id does not stop a
// whole cell from being drawn. Callers must be ready for null; the banner then shows a question
// mark.
MetaCard FindReferenceCard(const std::string& cardId) {
  try {
    return Application::Services().Resolve<CardReference>()->GetCardAt(cardId);
  } catch (const std::exception& error) {
    CrashReportHelper::LogException(error);
    return nullptr;
  }
}

// --- The banner

CustomBattleConceptBannerView::CustomBattleConceptBannerView() {
  AddAsset();
  banner_ =
      Asset()->AddChild(AddDestroyableItem(std::make_shared<BannerView>(AssetNameTable::CustomBattleConceptBanner)));
}

void CustomBattleConceptBannerView::Update(const CustomBattleConceptId& id, const MetaCard& card, float width,
                                           float height) {
  // The contents are laid out at the default size, and only the finished whole is stretched to the
  // size asked for. Half of DEFAULT_WIDTH gives a scaleX of 0.5. The reset clears the scale of an
  // earlier Update.
  scaleX = scaleY = 1;
  banner_->Update(id.Value, DEFAULT_WIDTH, DEFAULT_HEIGHT);
  // Removed on each Update, since the new concept may need another card or none at all.
  RemoveThumbnail();
  if (id.IsRequiredCard()) UpdateCardThumbnail(card);
  scaleX = width / DEFAULT_WIDTH;
  scaleY = height / DEFAULT_HEIGHT;
}

// It comes with the picture below it.
void CustomBattleConceptBannerView::UpdateCardThumbnail(const MetaCard& card) {
  thumbnail_ = Place(*Asset(), CardThumbnailSwf::Create(nullptr, false, false), 602, 33);
  Scale(*thumbnail_, 0.75f);
  thumbnail_->Update(card, CardSort::GETTIME);
  if (!card) thumbnail_->AddCustomAsset(LinkageSWF::CreateMovieClip(LinkageSWF::MAIN_PIECE, "PieceQuestion"));
  thumbnail_->SetStatusLabelHidden(true);
  thumbnail_->visible = banner_->IsLoaded();
  // Without a loaded picture, the thumbnail stays hidden and checks again on each frame. If the
  // picture is already there, no listener is needed.
  if (!thumbnail_->visible) thumbnail_->addEventListener(Event::ENTER_FRAME, [this] { ShowThumbnailIfLoaded(); });
}

void CustomBattleConceptBannerView::ShowThumbnailIfLoaded() {
  if (!banner_->IsLoaded()) return;
  thumbnail_->visible = true;
  // Ends the check on each frame once it has succeeded.
  thumbnail_->removeAllEventListeners(Event::ENTER_FRAME);
}

void CustomBattleConceptBannerView::RemoveThumbnail() {
  // The listener holds this, so it is taken off before the view is ended. An Update may well come
  // before the picture has loaded.
  if (thumbnail_) thumbnail_->removeAllEventListeners(Event::ENTER_FRAME);
  EndView(thumbnail_);
}

void CustomBattleConceptBannerView::Destroy() {
  // The thumbnail comes and goes with updates and is not registered as a destroyable item, so it
  // has to be ended here.
  RemoveThumbnail();
  AppDisplayObjectContainer::Destroy();
}

// --- The badge

CustomBattleTermButtonView::CustomBattleTermButtonView(std::shared_ptr<MovieClip> asset)
    : AppDisplayObjectContainer(std::move(asset)), bar_(AsMovieClip(AsMovieClip(Asset(), "time_mc"), "bar_mc")) {
  UpdateTerm(ENTRY);
  bar_->gotoAndStop(1);
  // Taken before any SetWidth, so that it is the full length from which UpdateTimeBar calculates.
  fullWidth_ = bar_->width();
}

void CustomBattleTermButtonView::UpdateTerm(BattleScheduleTerm term) {
  constexpr std::pair<BattleScheduleTerm, int> FRAMES[] = {{RESERVATION, 6}, {PREPARATION, 4},  {ENTRY, 5},
                                                           {BATTLE, 3},      {TOTALIZATION, 2}, {RESULT, 1}};
  const auto frame = std::ranges::find(FRAMES, term, [](const auto& row) { return row.first; });
  // A term without a row in the table hides the badge; the iterator is then the end and must not
  // be read, which the next test ensures.
  Asset()->visible = frame != std::end(FRAMES);
  if (Asset()->visible) AssetAsMovieClip()->gotoAndStop(frame->second);
}

void CustomBattleTermButtonView::ShowReserved() {
  // UpdateTerm may have hidden the badge. Frame 7 stands outside its table, so the next UpdateTerm
  // replaces it.
  Asset()->visible = true;
  AssetAsMovieClip()->gotoAndStop(7);
}

void CustomBattleTermButtonView::UpdateTimeBar(double now, double toTime) {
  // The bar is full from one hour upwards and changes its frame in the last ten minutes. With 30
  // minutes left it has half its width, with 90 it is capped at full, and after the end it is 0
  // wide and not negative.
  constexpr double FULL_MSEC = 3'600'000, RED_MSEC = 600'000;
  const double rest = std::max(toTime - now, 0.0);
  bar_->gotoAndStop(rest < RED_MSEC ? 2 : 1);
  bar_->SetWidth(fullWidth_ * static_cast<float>(std::min(rest / FULL_MSEC, 1.0)));
}

// --- What all cells show

AbstractCustomBattleCell::AbstractCustomBattleCell(std::string_view symbol) {
  AddAsset();
  const auto cell = Asset()->AddChild(DetailClip(symbol));
  base_ = AsMovieClip(cell, "base_mc");
  footer_ = AsMovieClip(cell, "footer_mc");
  header_ = AsMovieClip(cell, "header_mc");

  const auto format = CorvaneText::CreateFormat(CorvaneText::FONT_MINCYO, ColorUtils::HexToColor(CorvaneColor::WHITE),
                                                46, TextFormat::LEFT);
  name_ = Place(*cell, AddDestroyableItem(std::make_shared<DropshadowTextView>(format, NAME_WIDTH, 46 * 3)),
                header_->x + 90, header_->y + 42);
  banner_ = Place(*cell, AddDestroyableItem(std::make_shared<CustomBattleConceptBannerView>()), 14, 104);
  // The banner was added on top; this moves it directly above the base, below the texts and
  // labels.
  cell->SetChildIndex(banner_.get(), cell->GetChildIndex(base_.get()) + 1);
  rules_ = Place(*Asset(), AddDestroyableItem(std::make_shared<CustomBattleRuleLabelView>()), 0, -10);

  entryLabel_ = AsMovieClip(cell, "entry_label_mc");
  const auto battleLabel = AsMovieClip(cell, "battle_time_label_mc");
  entryNum_ = Place(*cell, CountField(120), entryLabel_->x + 210, entryLabel_->y + 4);
  battleTime_ = Place(*cell, CountField(78), battleLabel->x + 88, battleLabel->y + 4);
  duration_ = Place(*footer_, CreateMessageText(ColorUtils::HexToColor(0xFFFFDC)), 30, 5);
  restTime_ = CreateRestTimeText();
  // Set against the right edge by its own width, so the field has to exist before its x can be
  // worked out.
  Place(*footer_, restTime_, base_->width() - REST_TIME_RIGHT_MARGIN - restTime_->width(), 5);
  balloon_ = Place(*Asset(), AddDestroyableItem(std::make_shared<RotationLabelView>(1, 5)), 20, -25);
  // Naming the class fixes which version runs, since parts of a derived cell do not exist yet at
  // this point.
  AbstractCustomBattleCell::Layout();
}

void AbstractCustomBattleCell::Layout() {
  // Keeps the rule labels 22 from the right edge: with a base of 960 and labels 300 wide, x is
  // 638. Their width changes with the rules, so this must run after each update of them.
  rules_->x = base_->width() - rules_->width() - 22;
}

float AbstractCustomBattleCell::GetCellHeight() const {
  return footer_->y + footer_->height() + 10;
}

Rectangle AbstractCustomBattleCell::GetRect() const {
  return {0, 0, base_->width(), GetCellHeight()};
}

void AbstractCustomBattleCell::Update(double now, const CustomBattleAreaModel& battle) {
  rules_->Update(battle.BattleCount.CountLimit, &battle.EntryRule, battle.DeckRule.get(),
                 battle.AppliedClassMatchMastersRule);
  name_->SetText(battle.Name);
  // The text and its shadow are separate fields. Both have to be fitted, or a long name would no
  // longer match its shadow.
  for (const auto& field : {name_->Label, name_->Shadow})
    EngineTTFBitmapTextFieldExtensions::FitToWidth(*field, NAME_WIDTH);
  header_->gotoAndStop(battle.BetBattleCoin < 1 ? 2 : 1);
  banner_->Update(battle.ConceptId, FindReferenceCard(battle.RequiredCardConceptBannerCardId), 936, 216);
  UpdateEntryNum(battle.CurrentUserNum, battle.NeedUserNum, battle.BattleDurationMin());
  UpdateBalloon(battle);
  const std::string_view term = BattleAreaHelper::GetBannerMessagePrefix(&battle);
  // A ToTime of 0 means that there is no end to name, so the prefix stands alone.
  duration_->SetText(battle.ToTime == 0 ? std::string(term) : EndText(battle.ToTime, term));
  UpdateRestTime(now, battle.ToTime);
  Layout();
}

void AbstractCustomBattleCell::UpdateEntryNum(int current, int need, int battleMinutes) {
  // Reaching the number needed is enough: 8 of 8 shows ENOUGH, 7 of 8 shows TOO_FEW.
  const bool isEnough = current >= need;
  entryLabel_->gotoAndStop(isEnough ? ENOUGH : TOO_FEW);
  Show(*entryNum_, current, isEnough ? ENOUGH_COLOR : FEW_COLOR);
  Show(*battleTime_, battleMinutes, MINUTES_COLOR);
}

// Replaces the label and number that UpdateEntryNum has set, so it must run after it. The count is
// capped at 9999 to stay within four digits.
void AbstractCustomBattleCell::UpdateReservationNum(int count) {
  entryLabel_->gotoAndStop(RESERVED);
  Show(*entryNum_, std::min(count, 9999), FEW_COLOR);
}

void AbstractCustomBattleCell::UpdateRestTime(double now, double toTime) {
  restTime_->SetText(RestText(now, toTime));
}

void AbstractCustomBattleCell::UpdateBalloon(const CustomBattleAreaModel& battle) {
  // Several marks can hold at once, in which case the balloon gets all their symbols in this
  // order; with none, it gets an empty list.
  std::vector<std::string> symbols;
  if (battle.IsBonus) symbols.emplace_back("CustomBattleCellBalloonBonus");
  if (battle.IsEventChallenge) symbols.emplace_back("CustomBattleCellBalloonEvent");
  if (battle.IsWeekendChallenge) symbols.emplace_back("CustomBattleCellBalloonWeekend");
  balloon_->Update(LinkageSWF::CUSTOM_BATTLE_DETAIL, symbols);
}

void AbstractCustomBattleCell::Destroy() {
  // These two fields go back to the cache before the base class takes down the rest. That includes
  // a restTime_ which a footer setting has already removed from its parent.
  TTFCache::Cache(duration_);
  TTFCache::Cache(restTime_);
  AbstractCell::Destroy();
}

// --- The cell of lists and pages

CustomBattleCell::CustomBattleCell(Action termSelected, Action memberSelected, Footer footer)
    : AbstractCustomBattleCell("CustomBattleCell") {
  footer_->visible = footer != Footer::NONE;
  base_->gotoAndStop(footer_->visible ? 1 : 2);
  // Only taken off the display. The field itself stays, so UpdateRestTime can go on writing to it
  // whatever the footer.
  if (footer != Footer::REST_TIME) restTime_->RemoveFromParent();
  // The base constructor adds the cell's clip to the asset before the rule labels and the balloon,
  // which is why it is found at index 0. Adding anything before it there would break this lookup.
  const auto cell = std::static_pointer_cast<DisplayObject>(Asset()->GetChildAt(0));
  const auto button = AsMovieClip(cell, "termButtonContainer_mc");
  const auto badge = AsMovieClip(button, "term_mc");
  term_ = AddDestroyableItem(std::make_shared<CustomBattleTermButtonView>(badge));
  // At the bottom, so that the lock and the mark for joining late are drawn over the badge.
  button->AddChildAt(term_, 0);
  allowJoin_ = AsMovieClip(button, "allow_join_after_start_mc");
  lock_ = AsMovieClip(button, "lock_mc");
  for (const auto& mark : {allowJoin_, lock_}) mark->visible = mark->mouseEnabled = mark->mouseChildrenEnabled = false;
  member_ = AsMovieClip(cell, "member_mc");
  // Index is read when the tap comes, so a cell reused for another row reports its current one.
  // Without a callback, no button is made at all.
  if (termSelected) AddDestroyableItem(ButtonOn(*button, [this, termSelected] { termSelected(Index); }));
  if (memberSelected) AddDestroyableItem(ButtonOn(*member_, [this, memberSelected] { memberSelected(Index); }));

  promoter_ = std::make_shared<UsernameStatusViewSwf>(UsernameStatusViewSwf::Style::CELL);
  Place(*Asset(), AddDestroyableItem(promoter_), 43, 431);
  Scale(*promoter_, 0.99f);
  joinAs_ = Place(*footer_, DetailClip("JoinAsIcon"), 825, 2);
  entryFrom_ = AsMovieClip(cell, "entry_from_time_mc");
  entryFromText_ = Place(
      *entryFrom_,
      Field(CorvaneText::FONT_GOTHIC, ColorUtils::HexToColor(CorvaneColor::WHITE), 28, TextFormat::CENTER, 250), 18, 8);
}

void CustomBattleCell::Update(double now, const CustomBattleAreaModel& battle) {
  // First, because it writes the entry label and number that a reservation term replaces further
  // down.
  AbstractCustomBattleCell::Update(now, battle);
  const BattleScheduleTerm term = battle.CurrentScheduleTerm();
  const bool isReservation = term == RESERVATION;
  // A player who has already joined sees the badge for PREPARATION, frame 4, during ENTRY, where
  // others see frame 5.
  term_->UpdateTerm(term == ENTRY && battle.IsJoined ? PREPARATION : term);
  member_->gotoAndStop(isReservation ? 2 : 1);
  entryFrom_->visible = isReservation;
  if (isReservation) {
    UpdateReservationNum(battle.CurrentReservedUserNum);
    if (const BattleScheduleModel* first = battle.ScheduleList->GetFirstBattleTerm())
      entryFromText_->SetText(DateTimeUtils::ToJapaneaseDateTime(first->FromTime).Format("yyyy/MM/dd\nHH:mm-"));
  }
  lock_->visible = battle.PasswordExists;
  allowJoin_->visible = battle.IsAllowJoinAfterStart(now);
  promoter_->Update(UserStatusTransformer::HighestClassWithIgnoreDeleted(battle.Promoter));
  UpdateTags(battle.Promoter);
  // Hidden again by each Update, so UpdateJoinAs has to be called after it and not before.
  joinAs_->visible = false;

  // Kept in the cell so that the clock needs no reference to the battle, which may not live as
  // long.
  toTime_ = battle.ToTime;
  term_->UpdateTimeBar(now, toTime_);
  // A cell may be updated many times; the earlier run is stopped so that just one keeps the time.
  clock_.Stop();
  clock_.Start(REST_TIME_INTERVAL, [this] {
    // Asked anew on each run, as the now of the Update would stand still.
    const double moment = APIClock::Now();
    UpdateRestTime(moment, toTime_);
    term_->UpdateTimeBar(moment, toTime_);
  });
}

void CustomBattleCell::UpdateTags(const UserModel& promoter) {
  constexpr float SCALE = 0.64f;
  // Counts the tags in use, so an absent one leaves no hole: with only Tag2 set, it takes the
  // first place at x 30. Views are made when first needed and then kept for later updates.
  std::size_t shown = 0;
  for (const auto& tag : {promoter.Tag1, promoter.Tag2}) {
    if (!tag) continue;
    if (shown == tags_.size()) {
      const float left = 30 + SCALE * TagCellSwf::CELL_SIZE.x * static_cast<float>(shown);
      tags_.push_back(Place(*Asset(), AddDestroyableItem(std::make_shared<TagCellSwf>()), left, 500));
      Scale(*tags_.back(), SCALE);
    }
    tags_[shown]->Update(*tag);
    tags_[shown]->SetIsGet(true);
    tags_[shown++]->visible = true;
  }
  // Hides the views left over from a promoter who had more tags.
  for (; shown < tags_.size(); ++shown) tags_[shown]->visible = false;
}

void CustomBattleCell::UpdateJoinAs(CustomBattleJoinAs joinAs) {
  joinAs_->visible = joinAs != CustomBattleJoinAs::NONE;
  // The enum value is used directly as the frame, so its numbers must follow the artwork.
  if (joinAs_->visible) joinAs_->gotoAndStop(static_cast<int>(joinAs));
}

void CustomBattleCell::Destroy() {
  // Stopped first, since its callback writes to the text and the badge that the base class is
  // about to release.
  clock_.Stop();
  AbstractCustomBattleCell::Destroy();
}

// --- The carousel

namespace {

constexpr Vector2 PICKUP_SIZE{967, 525};

struct PickupItem : AppDisplayObjectContainer {
  std::shared_ptr<CustomBattlePickupCell> Cell;

  explicit PickupItem(const std::function<void(CustomBattleAreaPtr)>& select) {
    AddAsset();
    Cell = Place(*Asset(), AddDestroyableItem(std::make_shared<CustomBattlePickupCell>()), 0, 25);
    // Holds the cell as a raw pointer: the item owns both the cell and the button, and a shared
    // one would let the button keep its own cell alive. Item is read at the tap, so a reused view
    // passes on the battle it shows then.
    AddDestroyableItem(ButtonOn(*Cell, [cell = Cell.get(), select] { select(cell->Item); }));
  }
};

}  // namespace

// The base is initialised first and takes the size while battles is still filled; only then is the
// vector moved. The items are added in the body because creating and filling them needs select_
// and battles_.
CustomBattlePickUpSlideView::CustomBattlePickUpSlideView(std::vector<CustomBattleAreaPtr> battles,
                                                         std::function<void(CustomBattleAreaPtr)> select)
    : AbstractSlideItemView(static_cast<int>(battles.size()), PICKUP_SIZE, 5),
      battles_(std::move(battles)),
      select_(std::move(select)) {
  AddItems({0, 0});
  AddArrows({-10, PICKUP_SIZE.y / 2}, {PICKUP_SIZE.x + 10, PICKUP_SIZE.y / 2});
  AddPageControl();
}

std::shared_ptr<AppDisplayObjectContainer> CustomBattlePickUpSlideView::CreateItemView(Vector2 /*size*/) {
  return std::make_shared<PickupItem>(select_);
}

void CustomBattlePickUpSlideView::UpdateItemView(int index, AppDisplayObjectContainer& view) {
  // The cast holds because CreateItemView makes each view a PickupItem.
  CustomBattlePickupCell& cell = *static_cast<PickupItem&>(view).Cell;
  // Set along with the drawing, as the button passes on Item and not the index. An index outside
  // the list throws.
  cell.Item = battles_.at(static_cast<std::size_t>(index));
  cell.Update(APIClock::Now(), *cell.Item);
}

}  // namespace game
