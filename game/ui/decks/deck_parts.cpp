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

void Flash(AppDisplayObjectContainer& label, float fadeOutTime, std::string_view transition) {
  label.visible = true;
  label.alpha = 0;
  label.FadeIn(nullptr, LABEL_FADE_IN, 0, true, transition);
  label.FadeOut(nullptr, fadeOutTime, LABEL_FADE_IN + LABEL_STAY, false, transition);
}

}  // namespace

std::shared_ptr<MovieClip> CreateDeckClip(std::string_view symbol) {
  auto clip = LinkageSWF::CreateMovieClip(LinkageSWF::DECK, symbol);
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
  plate_->gotoAndStop(static_cast<int>(kind));
  description_->visible = !description.empty();
  AsTextField(description_, "description_txt")->SetText(description);
  Flash(*this, 0.1f, "linear");
}

// --- reasons

IncompleteDeckReasonView::IncompleteDeckReasonView(DeckAction showRule)
    : AppDisplayObjectContainer(CreateDeckClip("IncompleteDeckReasonView")),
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
    top = reasons_->height() + 20;
  }
  footer->visible = displayFooter;
  footer->y = displayFooter ? reasons_->y + reasons_->height() + 40 : 0;
  AsMovieClip(footer, "rule_btn")->visible = hasDeckRegulation;
  container_->y = (base_->height() - container_->height()) * 0.45f;
}

void IncompleteDeckReasonView::ShowMessage(const std::string& message) {
  container_->visible = false;
  message_->visible = true;
  message_->SetText(message);
}

// --- pages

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
  Place(*Asset(), icon, dots_->width() + icon->width() / 2 + 8);
  AddDestroyableItem(ButtonOn(*icon, std::move(showList)));
  center->scaleX = (dots_->width() + icon->width()) / center->width();
  AsMovieClip(base, "right_mc")->x = center->x + center->width();
  if (!ruleDate.empty()) AddRuleInfo(ruleDate, std::move(showRule));
}

void DeckPageControl::AddRuleInfo(const std::string& ruleDate, DeckAction showRule) {
  const auto rule = Place(*Asset(), CreateDeckClip("DeckRuleInfoView"), Asset()->width() + 10);
  AsTextField(rule, "date_txt")->SetText(ruleDate + "更新");
  AddDestroyableItem(ButtonOn(*rule, std::move(showRule)));
  Scale(*Asset(), 0.95f);
}

// --- the footer

SelectPvEDeckFooterView::SelectPvEDeckFooterView(const Setup& setup)
    : AppDisplayObjectContainer(
          CreateDeckClip(setup.useBeginner ? "DeckSelectFooterView_Beginner" : "DeckSelectFooterView")) {
  editButton_ = AddButton("edit_btn", setup.editDeck);
  selectButton_ = AddButton("select_btn", setup.selectDeck);
  if (!setup.selectSound.empty()) selectButton_->SeClickEnabled = setup.selectSound;
  if (setup.useBeginner) AddRecommendButton(setup);
}

std::shared_ptr<UIButtonSwf> SelectPvEDeckFooterView::AddButton(std::string_view clip, DeckAction action) {
  const auto button = AddDestroyableItem(ButtonOn(*AsMovieClip(Asset(), clip), std::move(action)));
  button->DisabledColor = UIButtonColor::DEFAULT_COLOR;
  button->SetEnabledFrame(true);
  return button;
}

// It takes taps in every status: the screen then says why there is no recommendation.
void SelectPvEDeckFooterView::AddRecommendButton(const Setup& setup) {
  const auto clip = AsMovieClip(Asset(), "beginner_btn");
  AddDestroyableItem(ButtonOn(*clip, setup.beginner));
  const AIDeckStatus status = setup.aiDeckStatus;
  clip->gotoAndStop(status == AIDeckStatus::OK ? 1 : status == AIDeckStatus::PREPARE ? 2 : 3);
  if (status == AIDeckStatus::OK) PopUp(AsMovieClip(Asset(), setup.beginnerDeckCreated ? "balloon_2" : "balloon_1"));
}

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
