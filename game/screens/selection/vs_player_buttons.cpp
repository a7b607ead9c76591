/*
 * Turns a category of the versus menu into its button and then sets the finished buttons out in a
 * column. CreateVsPlayerButton looks the category up in VERSUS_MODES, wraps the clip named there
 * and hands the button to that entry's Dress function, which reads the mode's meta model and adds
 * icons, messages, balloons and footers. The Dress functions keep no state of their own: what they
 * decide stays on the button, including BaseWidth, BaseHeight and IsHighlighted. Dressing has to
 * come before LayoutVsPlayerButtons, which reads the height and asks whether there is a campaign
 * balloon.
 */
#include "game/screens/selection/vs_player_buttons.h"

#include <algorithm>

#include "engine/display/text_field.h"
#include "game/base/view/layout_utils.h"
#include "game/models/modes/class_match.h"
#include "game/models/modes/colosseum.h"
#include "game/models/modes/skarvel.h"
#include "game/services/data/menu_highlight_scheduler.h"
#include "game/services/data/tutorial_flags.h"
#include "game/services/server/api_clock.h"
#include "game/ui/chrome/status_labels.h"
#include "game/ui/selection/battle_cells.h"
#include "game/ui/selection/battle_plates.h"
#include "game/ui/widgets/texts/text_kit.h"

namespace game {
namespace {

constexpr float MODE_FOOTER_Y = 175, MODE_FOOTER_HEIGHT = 48;
constexpr float HALF_BUTTON_WIDTH = 472, HALF_BUTTON_LEFT = 30, HALF_BUTTON_GAP = 18;
// 30 + 472 + 18 = 520, so the left half covers 30 to 502 and the right half 520 to 992.
constexpr float PRACTICE_BUTTON_X = HALF_BUTTON_LEFT + HALF_BUTTON_WIDTH + HALF_BUTTON_GAP;

// The labels that take turns at a button's corner are moved about by their view, so each gets a holder.
std::shared_ptr<DisplayObject> Held(std::shared_ptr<DisplayObject> label, float x, float y) {
  // The offset goes on the label inside, which leaves the holder's own position free for whoever
  // moves it.
  const auto holder = std::make_shared<MovieClip>();
  ChromeParts::Place(*holder, std::move(label), x, y);
  return holder;
}

std::shared_ptr<DisplayObject> CornerBalloon(std::string_view symbol, float shift, float y) {
  const auto balloon = LinkageSWF::CreateMovieClip(LinkageSWF::BATTLE_COMMON, symbol);
  // Centred on shift: a balloon 200 wide with a shift of -16 is placed at x = -116.
  return Held(balloon, shift - balloon->width() / 2, y);
}

// First the mark that the mode has become one for the player, if that is due; then the mode's own, if it has one.
void AddCornerLabels(TopButton& button, const BattleCategoryMetaModel& meta, std::shared_ptr<DisplayObject> own = {}) {
  const bool isRoyal = meta.Category == BattleCategory::ROYAL_BATTLE;
  TopButton::Labels items;
  if (TutorialFlagList::GetTutorialClearMarkFlag(meta.Category)->IsDisplayRequired()) {
    const auto mark = std::make_shared<RecommendClearLabel>();
    mark->SetLabel(isRoyal ? RecommendClearLabel::Label::CLEAR : RecommendClearLabel::Label::RECOMMEND);
    // Ends 5 units left of the corner whatever it says: at a width of 120 it starts at -125. The
    // label is set before this because the width is read here.
    items.push_back(Held(mark, -5 - mark->width(), -5));
  }
  // Modes without a balloon of their own pass null, which must not join the labels that take
  // turns.
  if (own) items.push_back(std::move(own));
  // Royal battle passes false here even while its flag is NEW.
  button.AddRotationBalloons(std::move(items), !isRoyal && meta.Flag == BattleFlag::NEW);
}

void AddModeMarks(TopButton& button, const BattleCategoryMetaModel& meta, TopButton::Warnings warnings) {
  button.AddNewIcon(meta);
  button.AddNotificationIcon(meta);
  button.AddRotationMessages(meta, warnings);
}

// Gives a question, not an answer: the scheduler is asked at each call, so a button that outlives
// a change of the highlight can be checked again.
std::function<bool()> HighlightOf(MenuHighlightTarget target) {
  return [target] { return MenuHighlightScheduler::EnabledAt(target); };
}

void DressClassMatch(TopButton& button, const VsPlayerModel& model) {
  const auto& meta = model.Meta<ClassMatchMetaModel>(BattleCategory::CLASS_MATCH);
  AddModeMarks(button, meta, TopButton::Warnings::RULE);
  AddCornerLabels(button, meta, meta.IsDisplayStockEvent ? CornerBalloon("SeasonCampaignBalloon", 0, 28) : nullptr);
  button.AddFooterMessage(meta, MODE_FOOTER_Y, MODE_FOOTER_HEIGHT);
  button.IsHighlighted = HighlightOf(MenuHighlightTarget::PVP_CLASS_MATCH);
}

void DressColosseum(TopButton& button, const VsPlayerModel& model) {
  const auto& meta = model.Meta<ColosseumMetaModel>(BattleCategory::COLOSSEUM);
  AddModeMarks(button, meta, TopButton::Warnings::BOTH);
  AddCornerLabels(button, meta, meta.IsTavelab ? CornerBalloon("TavelabBalloon", -16, 30) : nullptr);
  button.IsHighlighted = HighlightOf(MenuHighlightTarget::PVP_COLOSSEUM);
}

void DressCup(TopButton& button, const VsPlayerModel& model) {
  const auto& meta = model.Meta(BattleCategory::CUP);
  AddModeMarks(button, meta, TopButton::Warnings::BOTH);
  AddCornerLabels(button, meta);
  button.AddFooterMessage(meta, MODE_FOOTER_Y, MODE_FOOTER_HEIGHT);
  button.IsHighlighted = HighlightOf(MenuHighlightTarget::PVP_CUP);
}

void DressCustomBattle(TopButton& button, const VsPlayerModel& model) {
  const auto& meta = model.Meta(BattleCategory::CUSTOM_BATTLE);
  button.AddNewIcon(meta);
  button.AddRotationMessages(meta, TopButton::Warnings::BOTH);
  AddCornerLabels(button, meta);
  button.AddFooterMessage(meta, MODE_FOOTER_Y, 38);
  // The shift is half the difference between the button and the design width: a button 40 units
  // narrower than the design gives -20.
  button.AddCampaignBalloon("VsBalloon", model.GetCustomBattleMessages(APIClock::Now()),
                            (button.BaseWidth - LayoutUtils::PSD_W) / 2);
  button.IsHighlighted = HighlightOf(MenuHighlightTarget::PVP_CUSTOM_BATTLE);
}

// The term of the championship, and a line about it.
struct SkarvelButtonFooter : AppDisplayObjectContainer {
  explicit SkarvelButtonFooter(const SkarvelMetaModel& meta)
      : AppDisplayObjectContainer(LinkageSWF::CreateMovieClip(LinkageSWF::VS_TOP, "MessageWithTitle")) {
    const Color cream = ColorUtils::HexToColor(0xFFFFDC);
    // Title colour and frame go together: orange on frame 2 while a round exists, the cream of the
    // message on frame 1 otherwise.
    const Color titleColor = meta.RoundExists() ? ColorUtils::HexToColor(0xFF7800) : cream;
    AsMovieClip(Asset(), "base_mc")->gotoAndStop(meta.RoundExists() ? 2 : 1);
    const auto title = ChromeParts::Field(FONT, titleColor, 30, TextFormat::CENTER, 180, meta.SkarvelTermName());
    const auto message = ChromeParts::Field(FONT, cream, 30, TextFormat::LEFT, 740, meta.StatusMessage());
    // The title takes 14 to 194 and the message starts at 204, so with 740 units it ends by 944. A
    // longer message is fitted to that width.
    EngineTTFBitmapTextFieldExtensions::FitToWidth(*message, 740);
    ChromeParts::Place(*Asset(), title, 14, 10);
    ChromeParts::Place(*Asset(), message, 204, 10);
  }

  static constexpr const char* FONT = CorvaneText::FONT_GOTHIC;
};

void DressSkarvel(TopButton& button, const VsPlayerModel& model) {
  const auto& meta = model.Meta<SkarvelMetaModel>(BattleCategory::SKARVEL);
  AddModeMarks(button, meta, TopButton::Warnings::RULE);
  AddCornerLabels(button, meta);
  // Without a term name there is no footer, and the button keeps the height it came with.
  if (meta.SkarvelTermName().empty()) return;
  button.AddToButton(std::make_shared<SkarvelButtonFooter>(meta), 0, 182);
  // The footer hangs from 182 down; the new base height makes room for it when the column is laid
  // out.
  button.BaseHeight = 255;
}

std::shared_ptr<DisplayObject> GameModeBalloon(const RoyalBattleMetaModel& meta) {
  const auto balloon = std::make_shared<RoyalBattleModeBalloon>();
  AppDisplayObjectContainer::Scale(*balloon, 0.9f);
  // Outside battle time the balloon gets NONE, even if today's mode is known. Scale and content
  // are both set before the width is read below, so that the centring uses the final size.
  balloon->UpdateBalloon(meta.IsInBattleTime ? meta.TodayGameMode : RoyalBattleGameMode::NONE);
  return Held(balloon, -balloon->width() / 2, 30);
}

// Does without AddModeMarks: only the STATUS warnings are asked for, and neither the new nor the
// notification icon is added.
void DressRoyalBattle(TopButton& button, const VsPlayerModel& model) {
  const auto& meta = model.Meta<RoyalBattleMetaModel>(BattleCategory::ROYAL_BATTLE);
  button.AddRotationMessages(meta, TopButton::Warnings::STATUS);
  AddCornerLabels(button, meta, meta.IsDisplayGameMode ? GameModeBalloon(meta) : nullptr);
  button.AddFooterMessage(meta, MODE_FOOTER_Y, MODE_FOOTER_HEIGHT);
  // The lock and the disabled colour depend on HowToUnlock alone. What a tap leads to is decided
  // by the menu's controller, from the status message and the flag.
  if (meta.HowToUnlock.empty()) return;
  const auto lock = std::make_shared<CellLockView>();
  lock->Update(LinkageSWF::CreateMovieClip(LinkageSWF::BATTLE_COMMON, "AreaCellLock"), 85, 88, meta.HowToUnlock);
  button.AddToButton(lock, 20, -78);  // above its name
  button.SetDisableColor();
}

void DressViewing(TopButton& button, const VsPlayerModel& model) {
  button.BaseWidth = HALF_BUTTON_WIDTH;
  button.AddNewIcon(model.Meta(BattleCategory::VIEWING), {210, 0});
}

void DressPractice(TopButton& button, const VsPlayerModel& model) {
  button.BaseWidth = HALF_BUTTON_WIDTH;
  // The button stands at 520, so a shift of -520 leads back to the left edge of the menu.
  button.AddCampaignBalloon("PracticeBattleBalloon", model.GetPvPCampaignMessages(APIClock::Now()), -PRACTICE_BUTTON_X);
  button.IsHighlighted = MenuHighlightScheduler::PvPPracticeBattleEnabled;
}

struct VersusMode {
  BattleCategory category;
  std::string_view clip;
  void (*dress)(TopButton&, const VsPlayerModel&);
};

// The order here has no bearing on the menu, since entries are found by category. A new mode needs
// an entry with its clip name and Dress function, or it gets no button.
constexpr VersusMode VERSUS_MODES[] = {
    {BattleCategory::CLASS_MATCH, "classMatch_btn", DressClassMatch},
    {BattleCategory::COLOSSEUM, "colosseum_btn", DressColosseum},
    {BattleCategory::ROYAL_BATTLE, "royalBattle_btn", DressRoyalBattle},
    {BattleCategory::CUP, "cup_btn", DressCup},
    {BattleCategory::CUSTOM_BATTLE, "customBattle_btn", DressCustomBattle},
    {BattleCategory::SKARVEL, "skarvel_btn", DressSkarvel},
    {BattleCategory::VIEWING, "viewing_btn", DressViewing},
    {BattleCategory::PRACTICE, "practice_btn", DressPractice},
};

}  // namespace

std::shared_ptr<TopButton> CreateVsPlayerButton(const std::shared_ptr<MovieClip>& header, const VsPlayerModel& model,
                                                BattleCategory category, std::function<void()> selected) {
  const VersusMode* mode = std::ranges::find(VERSUS_MODES, category, &VersusMode::category);
  if (mode == std::end(VERSUS_MODES)) return nullptr;
  const auto button = std::make_shared<TopButton>(TopButton::AsMovieClip(header, mode->clip), std::move(selected));
  mode->dress(*button, model);
  return button;
}

// Viewing is looked up beforehand because it may come before or after practice in the list. The
// loop passes over it, and practice gives it its place.
float LayoutVsPlayerButtons(const std::vector<std::pair<BattleCategory, std::shared_ptr<TopButton>>>& buttons) {
  const auto viewing =
      std::ranges::find_if(buttons, [](const auto& one) { return one.first == BattleCategory::VIEWING; });
  float top = TopButton::COLUMN_TOP;
  for (const auto& [category, button] : buttons) {
    if (category == BattleCategory::VIEWING) continue;
    if (category != BattleCategory::PRACTICE) {
      top = button->PlaceInColumn(top);
      continue;
    }
    button->x = PRACTICE_BUTTON_X;
    button->y = top;
    if (viewing != buttons.end()) {
      viewing->second->x = HALF_BUTTON_LEFT;
      // With the column at 1000, practice stands at 1000 and viewing at 1096 if practice has a
      // campaign balloon, or at 992 if not.
      viewing->second->y = top + (button->HasCampaignBalloon() ? 96 : -8);
    }
    // The pair moves the column on once, by the height of practice and the gap: 1000 becomes 1218
    // for a height of 200.
    top += button->BaseHeight + HALF_BUTTON_GAP;
  }
  return top;
}

}  // namespace game
