/*
 * Shows skills in the card's details: one class draws a single skill with title and description,
 * the other a panel that sets two of these below a common title for a twin skill. The single view
 * serves alone or as half of the panel, and the style given at construction decides its offsets
 * and layout. Titles, descriptions and tap callbacks are set by separate calls, and Reset clears
 * them all. The description's text field is borrowed from a shared cache and has to be given back
 * on destruction.
 */
#include "game/ui/cards/detail/skill_panels.h"

#include "engine/base/text.h"
#include "game/definitions/skills/skill_description.h"
#include "game/ui/cards/detail/detail_parts.h"
#include "game/ui/widgets/texts/text_kit.h"

namespace game {

CardDetailViewSkill::CardDetailViewSkill(SkillDetailStyle style)
    : isTwinChild_(style == SkillDetailStyle::CARD_DETAIL_TWIN) {
  AddAsset();
  title_ = AddDestroyableItem(
      AddAt(*Asset(), Untouchable(std::make_shared<SkillTitleView>(style)), isTwinChild_ ? 0 : 300, 0));
  // Taken from the cache under its own key, so the field may have served another view before;
  // UpdateDesc therefore sets format, size and position anew each time.
  description_ = AddAt(
      *Asset(), TTFCache::Get(TTFCacheKey::CARD_DETAIL_SKILL_DESC, SkillDescriptionLayoutInfo("").Format), -2, 50);
  description_->mouseEnabled = false;
  // Added above the title and the text, so one tap area covers both. The twin button is added
  // later and lies on top, so it gets its own taps.
  tapArea_ = Asset()->AddChild(LinkageSWF::CreateRect(950, 240, Color()));
  twinDetail_ = AddAt(*Asset(), DetailSymbol("TwinSkillDetailButton"), 754, 185);
  AddDestroyableItem(MakeButton(*tapArea_, [this] { CallIfSet(tapped_); }))->SetTransparent();
  AddDestroyableItem(MakeButton(*twinDetail_, [this] { CallIfSet(twinDetailTapped_); }));
  Reset();
}

void CardDetailViewSkill::UpdateSkillTitle(std::shared_ptr<const ISkillDef> skill, SkillAdjustType adjustType,
                                           bool isMaxDisplay, bool isWarning) {
  title_->Update(std::move(skill), adjustType, isMaxDisplay, isWarning, isTwinChild_);
}

// The fallback sentence stays for a null skill and for one without a description. The text is
// settled before the layout, because the layout's format and offset are derived from it.
void CardDetailViewSkill::UpdateDesc(const ISkillDef& skill, const SkillBadgeRegistry& badges, bool isMaxDisplay,
                                     const std::string& generatedId, bool isSecondChild) {
  std::string text = "スキルはありません";
  if (!skill.IsNull() && !skill.Description.empty()) {
    // A given id is used as it stands and isSecondChild is then ignored; without one, Create
    // derives the info from the skill, the badges and the place in the twin.
    const SkillDescriptionInfo info = generatedId.empty() ? SkillDescriptionInfo::Create(skill, badges, isSecondChild)
                                                          : SkillDescriptionInfo{generatedId, &skill};
    const SkillDescription description(badges);
    text = isMaxDisplay ? description.GenerateMaxText(info) : description.GenerateCompText(info);
  }
  const SkillDescriptionLayoutInfo layout(text, isTwinChild_);
  CorvaneText::SetTextFormat(*description_, layout.Format);
  description_->SetWidth(964);
  description_->SetHeight(250);
  // A half starts at 54 and a single view at 62, each moved by the layout: an offset of 5 gives 59
  // or 67.
  description_->y = static_cast<float>((isTwinChild_ ? 54 : 62) + layout.OffsetY);
  description_->visible = true;
  HtmlUtils::SetHtmlText(*description_, text);
}

// Searches the text now shown, so it has to follow UpdateDesc, and colours the first occurrence
// only. The find counts bytes but the field counts UTF-16 units: for "UP" in "攻撃UP" the byte
// offset 6 becomes 2, and the range, whose end is included, is 2 to 3. An empty word would be
// found at 0, hence its own test.
void CardDetailViewSkill::UpdateTargetWordColor(std::string_view targetWord, const Color& color) {
  const std::size_t found = description_->text().find(targetWord);
  if (targetWord.empty() || found == std::string::npos) return;
  const auto begin = static_cast<int>(Utf16OfByte(description_->text(), found));
  description_->AddCharacterColor(begin, begin + static_cast<int>(Utf16Length(targetWord)) - 1, color);
}

// The callback is tested before it is moved away, since its state afterwards is not to be relied
// on.
void CardDetailViewSkill::Offer(MovieClip& clip, Action& action, Action callback) {
  clip.visible = callback != nullptr;
  action = std::move(callback);
}

void CardDetailViewSkill::Reset() {
  title_->Update(nullptr, SkillAdjustType::NONE, false);
  description_->visible = false;
  UpdateSkillButton(nullptr);
  UpdateTwinDetailButton(nullptr);
}

// The field goes back to the cache before the base class destroys what is left. The exchange
// leaves null behind, so a second call cannot return it twice.
void CardDetailViewSkill::Destroy() {
  if (description_) TTFCache::Cache(std::exchange(description_, nullptr));
  AppDisplayObjectContainer::Destroy();
}

CardDetailTwinSkillView::CardDetailTwinSkillView(const std::function<void()>& closeAction)
    : AppDisplayObjectContainer(DetailSymbol("TwinSkillView")), header_(PartOf(*Asset(), "header_mc")) {
  title_ =
      AddDestroyableItem(AddAt(*header_, std::make_shared<SkillTitleView>(SkillDetailStyle::CARD_DETAIL), 319, 26));
  const auto addHalf = [this](float y) {
    return AddDestroyableItem(
        AddAt(*Asset(), std::make_shared<CardDetailViewSkill>(SkillDetailStyle::CARD_DETAIL_TWIN), 12, y));
  };
  first_ = addHalf(90);
  second_ = addHalf(340);
  // Moved from the artwork to the view itself, which sets it apart from the button that spans the
  // artwork and is still disabled during the fade.
  AddDestroyableItem(MakeButton(*AddChild(PartOf(*Asset(), "button_mc")), closeAction));

  // The tap that has opened it must not close it.
  const auto whole = AddDestroyableItem(MakeButton(*Asset(), closeAction));
  // The same colour in every state, so the panel does not look dimmed while it is disabled or
  // pressed.
  whole->PressedColor = whole->DisabledColor = UIButtonColor::DEFAULT_COLOR;
  whole->SetEnabled(false);
  // A handle, because the panel may be destroyed within the 0.1 seconds of the fade; the callback
  // then finds nothing to enable.
  FadeIn(this, 0.1f)->OnComplete([button = Handle<UIButtonSwf>(whole.get())] {
    if (button) button->SetEnabled(true);
  });
}

// The skill must be a twin with both children present, as they are dereferenced without a test.
// The adjustment belongs to the twin as a whole, so only the common title shows it and the halves
// get NONE; the warnings are given out separately to the whole, the first and the second.
void CardDetailTwinSkillView::UpdateChildSkills(const std::shared_ptr<const ISkillDef>& twinSkill,
                                                const SkillBadgeRegistry& badges, SkillAdjustType parentAdjustType,
                                                Tribe tribe, bool isMaxDisplay,
                                                const SkillUnInvokableDeckService::Warnings& warnings) {
  skillId_ = twinSkill->Id;
  title_->Update(twinSkill, parentAdjustType, isMaxDisplay, warnings.Whole);
  ShowFrame(*header_, "Base", tribe);
  ShowFrame(*header_, "Title", twinSkill->IsPrimary ? 1 : 2);
  ShowFrame(*Asset(), "line_mc", tribe);

  const TwinSkillModel& twin = *twinSkill->AsTwin();
  first_->UpdateSkillTitle(twin.TwinChild_First, SkillAdjustType::NONE, isMaxDisplay, warnings.First);
  first_->UpdateDesc(*twin.TwinChild_First, badges, isMaxDisplay, "", false);
  second_->UpdateSkillTitle(twin.TwinChild_Second, SkillAdjustType::NONE, isMaxDisplay, warnings.Second);
  second_->UpdateDesc(*twin.TwinChild_Second, badges, isMaxDisplay, "", true);
}

}  // namespace game
