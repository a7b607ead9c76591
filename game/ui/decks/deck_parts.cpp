/*
 * Puts the small views together from clips of the decks' artwork: labels, reasons, page dots,
 * buttons and the footer. Constructors look up the named parts and attach the buttons; the update
 * methods then set texts, frames and visibility, and place what depends on the measured size of
 * its neighbours. Many of these steps read a width or height just changed, so their order matters.
 */
#include "game/ui/decks/deck_parts.h"

#include <algorithm>

#include "engine/display/text_field.h"
#include "game/services/assets/linkage_swf.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/widgets/buttons/swf_button.h"
#include "game/ui/widgets/numbers/bitmap_font_display.h"

namespace game {

using ChromeParts::ButtonOn;
using ChromeParts::Place;

namespace {

constexpr float LABEL_FADE_IN = 0.1f, LABEL_STAY = 1.5f;
constexpr float FOOTER_WIDTH = 966;

// Alpha starts at 0, so each call begins anew from an invisible label. The fade out is delayed by
// the fade in and the stay, 0.1 + 1.5 = 1.6; with a `fadeOutTime` of 0.6 the label is gone at 2.2.
void Flash(AppDisplayObjectContainer& label, float fadeOutTime, std::string_view transition) {
  label.visible = true;
  label.alpha = 0;
  label.FadeIn(nullptr, LABEL_FADE_IN, 0, true, transition);
  label.FadeOut(nullptr, fadeOutTime, LABEL_FADE_IN + LABEL_STAY, false, transition);
}

}  // namespace

// Throws instead of returning null, so callers use the clip unchecked. It is stopped at once and
// changes its frame only when told to.
std::shared_ptr<MovieClip> CreateDeckClip(std::string_view symbol, const LinkageSWF::Entry& artwork) {
  auto clip = LinkageSWF::CreateMovieClip(artwork, symbol);
  if (!clip) throw std::logic_error("The artwork of the decks is not loaded.");
  clip->Stop();
  return clip;
}

// --- labels

CostLabel::CostLabel(float size) {
  AddAsset();
  const auto add = [&](NumberStyle style) {
    return AddDestroyableItem(Place(*Asset(), ChromeParts::Number(style, size, BitmapFontDisplay::Align::RIGHT)));
  };
  cost_ = add(NumberStyle::CREAM100);
  overCost_ = add(NumberStyle::RED100);
}

// Within the limit one text holds everything: 180 of 200 gives "180/200". At 210 of 200 it shrinks
// to "/200", and a red "210" stands 5 to its left. The width is therefore read after the new text
// is set. With the maximum hidden, no cost counts as over.
void CostLabel::Update(int currentCost, int maxCost, bool isMaxHidden) {
  const std::string current = std::to_string(currentCost), limit = isMaxHidden ? "" : "/" + std::to_string(maxCost);
  overCost_->visible = !isMaxHidden && currentCost > maxCost;
  cost_->SetString(overCost_->visible ? limit : current + limit);
  overCost_->SetString(current);
  overCost_->x = cost_->x - cost_->width() - 5;
}

DeckSortLabelPlate::DeckSortLabelPlate(std::shared_ptr<MovieClip> asset) : AppDisplayObjectContainer(asset) {
  asset->Stop();
  Lock(true);
  visible = false;
}

void DeckSortLabelPlate::Update(CardSort key) {
  using enum CardSort;
  static constexpr CardSort FRAMES[] = {RARITY, HP, ATTACK, SKILL1, COST, PLUS};
  // Frames count from 1 and must follow the order of FRAMES: HP, at index 1, is frame 2.
  if (const auto* frame = std::ranges::find(FRAMES, key); frame != std::end(FRAMES)) {
    AssetAsMovieClip()->gotoAndStop(static_cast<int>(frame - FRAMES) + 1);
  }
  Flash(*this, 0.6f, "easeOutSine");
}

DeckKindLabelPlate::DeckKindLabelPlate() {
  AddAsset();
  plate_ = Place(*Asset(), CreateDeckClip("DeckKindLabelPlate"));
  description_ = Place(*Asset(), CreateDeckClip("DeckKindDescriptionPlate"), -67, 112);
  Lock(true);
  visible = false;
}

void DeckKindLabelPlate::Update(DeckKind kind, const std::string& description) {
  // The value of the kind is itself the frame, so the artwork must follow the numbering of
  // DeckKind.
  plate_->gotoAndStop(static_cast<int>(kind));
  description_->visible = !description.empty();
  AsTextField(description_, "description_txt")->SetText(description);
  Flash(*this, 0.1f, "linear");
}

// --- reasons

IncompleteDeckReasonView::IncompleteDeckReasonView(DeckAction showRule, std::string_view symbol)
    : AppDisplayObjectContainer(CreateDeckClip(symbol)),
      base_(AsMovieClip(Asset(), "base_mc")),
      container_(AsMovieClip(Asset(), "container_mc")),
      message_(AsTextField(base_, "message_txt")) {
  AddDestroyableItem(ButtonOn(*AsMovieClip(AsMovieClip(container_, "footer_mc"), "rule_btn"), std::move(showRule)));
}

void IncompleteDeckReasonView::ShowIncompleteReasons(bool displayFooter, bool hasDeckRegulation,
                                                     const std::vector<std::string>& reasons) {
  container_->visible = true;
  message_->visible = false;
  const auto title = AsMovieClip(container_, "title_mc"), footer = AsMovieClip(container_, "footer_mc");
  if (reasons_) reasons_->RemoveFromParent();
  reasons_ = Place(*container_, std::make_shared<DisplayObjectContainer>(), 0, title->y + title->height() + 30);
  float top = 0;
  for (const std::string& reason : reasons) {
    AsTextField(Place(*reasons_, CreateDeckClip("IncompleteType_TEMPLATE"), 0, top), "label_txt")->SetText(reason);
    // The next label starts 20 below all placed so far. With labels 40 high the tops are 0, 60 and
    // 120.
    top = reasons_->height() + 20;
  }
  footer->visible = displayFooter;
  // A hidden footer goes back to 0, so that an old position does not lengthen the container, whose
  // height is read below. The factor 0.45 puts the container a little above the middle: 400 within
  // 800 starts at 180, not 200.
  footer->y = displayFooter ? reasons_->y + reasons_->height() + 40 : 0;
  AsMovieClip(footer, "rule_btn")->visible = hasDeckRegulation;
  container_->y = (base_->height() - container_->height()) * 0.45f;
}

void IncompleteDeckReasonView::ShowMessage(const std::string& message) {
  container_->visible = false;
  message_->visible = true;
  message_->SetText(message);
}

void DeckIncompleteReasonsRotationView::Update(const std::vector<std::string>& symbols, Action onChange) {
  RotationLabelView::Update(LinkageSWF::DECK, symbols, std::move(onChange));
}

// --- pages

DeckRuleInfoView::DeckRuleInfoView(const std::string& ruleDate, DeckAction showRule)
    : AppDisplayObjectContainer(CreateDeckClip("DeckRuleInfoView")) {
  AsTextField(Asset(), "date_txt")->SetText(ruleDate + "更新");
  // `showRule` is copied, not moved, because it is still compared with null below.
  const auto button = AddDestroyableItem(ButtonOn(*Asset(), showRule));
  button->DisabledColor = {0.5f, 0.5f, 0.5f, 1};
  button->SetEnabled(showRule != nullptr);
}

DeckPageControl::DeckPageControl(int total, PageControlSwf::Style style, const std::string& ruleDate,
                                 DeckAction showList, DeckAction showRule) {
  AddAsset();
  const auto base = Place(*Asset(), CreateDeckClip("DeckPageBase"));
  base->alpha = 0.1f;
  const auto center = AsMovieClip(base, "center_mc");
  center->x = AsMovieClip(base, "left_mc")->width();
  dots_ = AddDestroyableItem(Place(*Asset(), std::make_shared<PageControlSwf>(total, style), center->x));
  dots_->y = (base->height() - dots_->height()) / 2;
  const auto icon = CreateDeckClip("DeckListIcon");
  icon->name = "list_btn";
  Place(*Asset(), icon, dots_->width() + icon->width() / 2 + 8);
  AddDestroyableItem(ButtonOn(*icon, std::move(showList)));
  // The middle piece is stretched to span the dots and the icon: for 180 + 60 over a piece 100
  // wide the scale is 2.4. The right piece is placed afterwards, by the stretched width.
  center->scaleX = (dots_->width() + icon->width()) / center->width();
  AsMovieClip(base, "right_mc")->x = center->x + center->width();
  if (ruleDate.empty()) return;
  AddDestroyableItem(
      Place(*Asset(), std::make_shared<DeckRuleInfoView>(ruleDate, std::move(showRule)), Asset()->width() + 10));
  Scale(*Asset(), 0.95f);
}

// --- buttons

SwitchDeckKindButton::SwitchDeckKindButton(DeckKind displayDeckKind, DeckAction selected)
    : AppDisplayObjectContainer(CreateDeckClip(displayDeckKind == DeckKind::TRIAL_DECK    ? "SwitchTrialDeckButton"
                                               : displayDeckKind == DeckKind::CLASS_MATCH ? "SwitchSeasonDeckButton"
                                                                                          : "SwitchMyDeckButton")),
      DisplayDeckKind(displayDeckKind),
      button_(AddDestroyableItem(ButtonOn(*Asset(), std::move(selected)))) {}

void SwitchDeckKindButton::ShowNewIcon() {
  if (balloon_ || newIcon_) return;
  newIcon_ =
      AddDestroyableItem(Place(*Asset(), std::make_shared<NewIcon>(NewIconType::LARGE), Asset()->width() - 115, -25));
}

// The balloon is made once and then reused. Its frame is one more than the count, so 3 shows frame
// 4. Once it exists, even hidden, ShowNewIcon adds nothing.
void SwitchDeckKindButton::ShowRestBalloon(int count) {
  if (newIcon_) newIcon_->visible = false;
  if (!balloon_) balloon_ = Place(*Asset(), CreateDeckClip("TodayLimitBalloon"), 296, -36);
  balloon_->visible = count != 0;
  button_->SetEnabled(count != 0);
  AsMovieClip(balloon_, "count_mc")->gotoAndStop(count + 1);
}

DeckRecommendButton::DeckRecommendButton(std::shared_ptr<MovieClip> clip, AIDeckStatus status, DeckAction selected)
    : status_(status), clip_(std::move(clip)), button_(ButtonOn(*clip_, std::move(selected))) {
  // Without a tint of its own for the disabled state, the button shows that state only through the
  // frame that Enabled sets.
  button_->DisabledColor = button_->DefaultColor;
  clip_->gotoAndStop(IsStatusOK() ? 1 : status == AIDeckStatus::PREPARE ? 2 : 3);
  Enabled(true);
}

// Only a button whose status is OK can be disabled; with another status false has no effect. Some
// clips have no enabled_mc, so its absence is accepted.
void DeckRecommendButton::Enabled(bool isEnabled) {
  const bool isDisabled = IsStatusOK() && !isEnabled;
  button_->SetEnabled(!isDisabled);
  if (const auto face = clip_->FindMovieClip("enabled_mc"))
    face->GetMovieClip("base_mc")->gotoAndStop(
        static_cast<int>(isDisabled ? ButtonStateFrame::DISABLED : ButtonStateFrame::NORMAL));
}

void DeckRecommendButton::Destroy() {
  button_->Destroy();
}

std::shared_ptr<UIButtonSwf> FramedDeckButton(MovieClip& clip, DeckAction selected) {
  const auto button = ButtonOn(clip, std::move(selected));
  button->DisabledColor = UIButtonColor::DEFAULT_COLOR;
  button->SetEnabledFrame(true);
  return button;
}

// --- the footer

SelectPvEDeckFooterView::SelectPvEDeckFooterView(const Setup& setup)
    : AppDisplayObjectContainer(
          CreateDeckClip(setup.useBeginner ? "DeckSelectFooterView_Beginner" : "DeckSelectFooterView")) {
  const auto edit = AsMovieClip(Asset(), "edit_btn"), select = AsMovieClip(Asset(), "select_btn");
  edit->visible = setup.visibleEditButton;
  select->visible = setup.visibleSelectButton;
  // Applies when exactly one is visible: a button 460 wide goes to (966 - 460) / 2 = 253. The
  // beginner's layout keeps its positions.
  if (!setup.useBeginner && edit->visible != select->visible) {  // one alone stands in the middle
    MovieClip& alone = edit->visible ? *edit : *select;
    alone.x = (FOOTER_WIDTH - alone.width()) / 2;
  }
  editButton_ = AddDestroyableItem(FramedDeckButton(*edit, setup.editDeck));
  selectButton_ = AddDestroyableItem(FramedDeckButton(*select, setup.selectDeck));
  if (!setup.selectSound.empty()) selectButton_->SeClickEnabled = setup.selectSound;
  if (!setup.useBeginner) return;

  AddDestroyableItem(
      std::make_shared<DeckRecommendButton>(AsMovieClip(Asset(), "beginner_btn"), setup.aiDeckStatus, setup.beginner));
  if (setup.aiDeckStatus == AIDeckStatus::OK)
    PopUp(AsMovieClip(Asset(), setup.beginnerDeckCreated ? "balloon_2" : "balloon_1"));
}

// The balloon ignores the mouse, so it does not catch taps meant for what lies beneath. At alpha 0
// it stays unseen through the delay, then fades in quickly while it springs from 0.9 to full size.
void SelectPvEDeckFooterView::PopUp(const std::shared_ptr<MovieClip>& balloon) {
  constexpr float DELAY = 0.4f;
  balloon->visible = true;
  balloon->mouseEnabled = balloon->mouseChildrenEnabled = false;
  balloon->alpha = 0;
  Scale(*balloon, 0.9f);
  FadeIn(balloon.get(), 0.05f, DELAY);
  ScaleTo(*balloon, 1, 0.35f, DELAY, false, "easeOutElastic");
}

void SelectPvEDeckFooterView::Update(bool editable, bool selectable) {
  editButton_->SetEnabled(editable);
  selectButton_->SetEnabled(selectable);
}

}  // namespace game
