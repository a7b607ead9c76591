/*
 * Runs the lower plate of the card detail: figures, skills, buttons, voice actor, and the menu and
 * paper above them. SetCard resets the plate, takes the content and callbacks, and draws the
 * figures and buttons; skills and thumbnail wait for UpdateDisplay. Both read isMaxDisplay_, so
 * ChangeMaxDisplayMode sets it and runs them again. The buttons are made once and look up
 * callbacks_ when tapped, so they serve one card after another. Between Reset and the next SetCard
 * content_ is null, and the update methods must not be called.
 */
#include "game/ui/cards/detail/detail_footer.h"

#include "engine/base/number_text.h"
#include "game/definitions/cards/card_type_info.h"
#include "game/ui/cards/detail/detail_parts.h"
#include "game/ui/cards/detail/skill_panels.h"
#include "game/ui/cards/detail/status_plates.h"
#include "game/ui/thumbnails/card_thumbnail.h"
#include "game/ui/widgets/texts/text_kit.h"

namespace game {

// A plate that is as wide as the name of who speaks the card.
class CardDetailVoiceActorView : public AppDisplayObjectContainer {
 public:
  explicit CardDetailVoiceActorView(std::function<void()> selected)
      : AppDisplayObjectContainer(DetailSymbol("ActorButton")),
        center_(PartOf(*Asset(), "center_mc")),
        right_(PartOf(*Asset(), "right_mc")) {
    actor_ = AddAt(*Asset(), CorvaneText::CreateTF(CorvaneText::FONT_MINCYO, FONT_SIZE, 0xF5EAD4), center_->x, 26);
    actor_->SetWidth(600);
    AddDestroyableItem(MakeButton(*Asset(), std::move(selected)))->SeClickEnabled = "";
  }

  // Hides the plate for an empty name. Otherwise the name is a picture or text, and the plate is
  // stretched to fit it.
  void SetActorName(const std::string& name) {
    visible = !name.empty();
    if (!visible) return;
    FadeIn(this, 0.15f, 0, true);
    // Removed first, because artwork_ decides below between picture and text. A name that gets no
    // picture is written out.
    RemoveClip(artwork_);
    if (IssueName::IsIssueActorName(name)) artwork_ = NameArtwork(DetailSymbol("IssueActorNames"), name);
    // The factor is 36 / 32 * 0.9 = 1.0125.
    if (artwork_) Scale(*AddAt(*Asset(), artwork_, center_->x, 23), FONT_SIZE / 32.0f * 0.9f);
    actor_->SetText(artwork_ ? "" : name);
    // The middle is widened first, as the right end is placed by it: with the middle at 40 and a
    // name 200 wide, the right end goes to 240.
    center_->SetWidth(artwork_ ? artwork_->width() : actor_->textWidth());
    right_->x = center_->x + center_->width();
  }

 private:
  static constexpr int FONT_SIZE = 36;

  std::shared_ptr<MovieClip> center_, right_, artwork_;
  std::shared_ptr<TextField> actor_;
};

namespace {
constexpr Color GENERATIVE_NAME_COLOR = ColorUtils::HexToColor(0xDD633E);
}

CardDetailViewFooter::CardDetailViewFooter(std::shared_ptr<MovieClip> clip)
    : AppDisplayObjectContainer(std::move(clip)),
      plate_(PartOf(*Asset(), "plate_mc")),
      buttons_(PartOf(*Asset(), "buttons_mc")),
      balloon_(PartOf(*Asset(), "max_balloon_mc")),
      balloonY_(balloon_->y) {
  AssetAsMovieClip()->StopAll();
  AddFigures();
  const auto addSkill = [this](float y) {
    const auto panel = std::make_shared<CardDetailViewSkill>(SkillDetailStyle::CARD_DETAIL);
    return AddDestroyableItem(AddAt(*Asset(), panel, plate_->x + 36, plate_->y + y));
  };
  skill_ = addSkill(232);
  combo_ = addSkill(512);
  AddButtons();
  powerUp_ =
      AddDestroyableItem(AddAt(*Asset(), std::make_shared<CardDetailViewPowerUpDisplay>(), plate_->x, plate_->y));
  contentPanel_ = AddDestroyableItem(WrapPart<CardDetailViewFooterContentPanel>(*Asset(), "contentPanel_mc"));
  contentPanel_->HideCallback = [this] { CallIfSet(callbacks_.contentPanelHidden); };
  menu_ = AddDestroyableItem(WrapPart<CardDetailViewMenu>(*Asset(), "menu_plate_mc"));
  // Last, because Reset touches nearly every view made above.
  Reset();
}

void CardDetailViewFooter::AddFigures() {
  thumbnail_ = AddAt(*plate_, CardThumbnailSwf::Create(nullptr, false, false), 48, 0);
  Scale(*thumbnail_, 1.04f);
  thumbnail_->SetStatusHidden(true);
  // This thumbnail has no tap callback. It is not among the destroyable items either; Destroy ends
  // it.
  thumbnail_->Lock(true);
  level_ = AddDestroyableItem(WrapPart<CardDetailViewLevel>(*plate_, "level_mc"));
  levelProgress_ = AddDestroyableItem(WrapPart<CardDetailViewLevelProgress>(*plate_, "levelProgress_mc"));
  hp_ = AddDestroyableItem(AddAt(*plate_, std::make_shared<CardDetailViewAmount>(), 625, 96));
  atk_ = AddDestroyableItem(AddAt(*plate_, std::make_shared<CardDetailViewAmount>(), 987, 96));
  cost_ = AddDestroyableItem(AddNumber(*plate_, NumberStyle::CREAM100, BitmapFontDisplay::Align::RIGHT, 48, 528, 158));
}

void CardDetailViewFooter::AddButtons() {
  AddDestroyableItem(MakeButton(*PartOf(*buttons_, "protect_btn"), [this] { CallIfSet(callbacks_.protect); }));
  AddDestroyableItem(MakeButton(*PartOf(*buttons_, "menu_btn"), [this] { CallIfSet(callbacks_.menu); }));
  // This button is optional. Without its clip deckLimitButton_ stays null, which SetCard checks.
  if (const auto clip = Asset()->FindMovieClip("deckLimitCount_btn"))
    deckLimitButton_ = AddDestroyableItem(MakeButton(*clip, [this] { CallIfSet(callbacks_.deckLimitCount); }));
  const auto place = PartOf(*Asset(), "voice_btn");
  voice_ = AddDestroyableItem(std::make_shared<CardDetailVoiceActorView>([this] { CallIfSet(callbacks_.voice); }));
  place->AddChild(voice_);
}

// --- The card

void CardDetailViewFooter::SetCard(std::shared_ptr<const CardDetailContent> content, Callbacks callbacks,
                                   bool isMaxDisplay) {
  // Comes first: it closes the old card's overlay while the old callbacks are still set, then
  // clears them along with the content.
  Reset();
  content_ = std::move(content);
  callbacks_ = std::move(callbacks);
  isMaxDisplay_ = isMaxDisplay;
  const MetaCardModel& card = *content_->card;
  ShowFrame(*plate_, "bases_mc", card.Tribe);
  // A cost cut only turns the number red; the number itself is the card's Cost as it stands.
  ShowNumber(*cost_, content_->specialInfo.CostCut != 0 ? NumberStyle::RED100 : NumberStyle::CREAM100,
             NumberText(card.Cost));
  UpdateFigures();
  UpdateProtect();

  const auto menuButton = PartOf(*buttons_, "menu_btn");
  menuButton->visible = callbacks_.menu != nullptr;
  // Reads what UpdateProtect has just decided, so it must follow it. The menu button is at -175
  // beside a visible protect button and at -50 without one.
  menuButton->x = PartOf(*buttons_, "protect_btn")->visible ? -175 : -50;
  if (deckLimitButton_) deckLimitButton_->SetEnabled(callbacks_.deckLimitCount != nullptr);
}

void CardDetailViewFooter::UpdateFigures() {
  const MetaCardModel& card = *content_->card;
  const CardSpecialInfo& special = content_->specialInfo;
  const bool isMax = isMaxDisplay_;
  level_->UpdateCard(card, isMax);
  levelProgress_->UpdateCard(card, isMax);
  hp_->Update(isMax ? card.MaxHP : card.HP, isMax ? card.MaxHPPlus : card.HPPlus, special.HasHPElementCorrection(),
              isMax);
  atk_->Update(isMax ? card.MaxAttack : card.ATK, isMax ? card.MaxAttackPlus : card.AttackPlus,
               special.HasATKElementCorrection(), isMax);
}

void CardDetailViewFooter::UpdateDisplay() {
  UpdateSkill(*skill_, content_->skills.Primary);
  UpdateSkill(*combo_, content_->skills.Secondary);
  thumbnail_->Update(content_->card, CardSort::GETTIME);
  thumbnail_->visible = true;
}

// The button shows for an editable card only at step 0, so a generated card has none.
void CardDetailViewFooter::UpdateProtect() {
  ShowFrame(*buttons_, "protect_btn", content_->card->IsProtect ? 2 : 1);
  PartOf(*buttons_, "protect_btn")->visible = content_->editable && content_->currentGenerativedStep == 0;
}

void CardDetailViewFooter::UpdateVoiceButton(const std::string& actorName) {
  voice_->SetActorName(actorName);
}

void CardDetailViewFooter::Progress(const MetaCardModel& beforeCard) {
  levelProgress_->Progress(*content_->card, beforeCard);
  powerUp_->Progress(*content_->card, beforeCard);
}

// The flag is set before the updates that read it. The overlay is closed only on the way into the
// maximum display, not on the way back.
void CardDetailViewFooter::ChangeMaxDisplayMode(bool isMaxDisplay) {
  isMaxDisplay_ = isMaxDisplay;
  powerUp_->visible = !isMaxDisplay;
  UpdateFigures();
  UpdateDisplay();
  ShowBalloon(isMaxDisplay);
  if (isMaxDisplay) CloseOverlay();
}

void CardDetailViewFooter::ShowBalloon(bool isShown) {
  // Stops a running fade or move, which would otherwise work against the new state. The balloon
  // then drops 20 into place: with a resting y of 300, from 280 to 300.
  RemoveTweens(balloon_.get());
  balloon_->visible = isShown;
  balloon_->y = balloonY_ - (isShown ? 20 : 0);
  if (!isShown) return;
  FadeIn(balloon_.get(), 0.1f);
  MoveTo(balloon_->x, balloonY_, 0.2f, balloon_.get());
}

// --- Skills

void CardDetailViewFooter::UpdateSkill(CardDetailViewSkill& panel, const CardSkillDTO& dto) {
  // The skill is dereferenced below without a check, so the DTO must have one for this display
  // mode.
  const std::shared_ptr<ISkillDef>& skill = dto.SkillAt(isMaxDisplay_);
  const int step = content_->currentGenerativedStep;
  panel.UpdateSkillTitle(
      skill, dto.AdjustType, isMaxDisplay_,
      SkillUnInvokableDeckService::IsParentUnInvokable(content_->skills.UnInvokableFlag, *skill, step));
  panel.UpdateDesc(*skill, content_->badges, isMaxDisplay_, step > 0 ? content_->card->Id : "", false);

  // Stays empty for a skill that is no twin, and is passed on all the same, so that the buttons
  // lose the callback of an earlier skill. The DTO is copied because the tap comes later.
  std::function<void()> showTwin;
  if (dto.IsTwin()) showTwin = [this, dto] { ShowTwin(dto); };
  panel.UpdateTwinDetailButton(showTwin);
  panel.UpdateSkillButton(showTwin);
  // An open twin view of this same skill is redrawn, so it follows a change of the display mode.
  if (twin_ && twin_->SkillId() == skill->Id) ShowTwin(dto);

  const MetaCard generated = content_->generativeCardFactory.Generate(*skill, isMaxDisplay_);
  if (!generated) return;
  if (!content_->badges.HasAnyBadge(generated->Id))
    panel.UpdateTargetWordColor(generated->Name_JP, GENERATIVE_NAME_COLOR);
  // Replaces the twin callback set above: if the skill generates a card, a tap on it opens that
  // card, and the twins stay within reach of the detail button.
  panel.UpdateSkillButton([this, generated] {
    // Works on a copy, since opening a card may lead to SetCard, which clears callbacks_ while the
    // function is still running.
    if (const auto open = callbacks_.generatedCard) open(generated);
  });
}

void CardDetailViewFooter::ShowTwin(const CardSkillDTO& dto) {
  // twin_ also tells whether the view is open: it is made only if null, otherwise just updated.
  // Both skill panels stay hidden until RemoveTwin.
  if (!twin_) twin_ = AddAt(*Asset(), std::make_shared<CardDetailTwinSkillView>([this] { RemoveTwin(); }), 17, 338);
  skill_->visible = combo_->visible = false;
  const std::shared_ptr<ISkillDef>& skill = dto.SkillAt(isMaxDisplay_);
  twin_->UpdateChildSkills(skill, content_->badges, dto.AdjustType, content_->card->Tribe, isMaxDisplay_,
                           SkillUnInvokableDeckService::SkillWarnings(content_->skills.UnInvokableFlag, *skill,
                                                                      content_->currentGenerativedStep));
}

void CardDetailViewFooter::RemoveTwin() {
  EndView(twin_);
  skill_->visible = combo_->visible = true;
}

// --- What lies over the plate

void CardDetailViewFooter::ToggleMenu(CardDetailViewMenu::MenuType menuType,
                                      const CardDetailViewMenu::Entries& entries) {
  // Asked before CloseOverlay, which would make the answer false. A tap on the open menu thus only
  // closes it, while one over an open page swaps the page for the menu.
  const bool wasOpen = menu_->IsVisible();
  CloseOverlay();
  if (!wasOpen) menu_->Show(menuType, entries);
}

// The same page again only closes it. Changing from one page to another calls contentPanelHidden
// twice, once from CloseOverlay and once from Open, so that callback has to bear repeats.
void CardDetailViewFooter::TogglePage(Page page, const std::function<void(CardDetailViewFooterContentPanel&)>& show) {
  const bool wasOpen = contentPanel_->ShownPage() == page;
  CloseOverlay();
  if (!wasOpen) show(*contentPanel_);
}

bool CardDetailViewFooter::CloseOverlay() {
  const bool wasOpen = menu_->IsVisible() || contentPanel_->IsVisible();
  menu_->Hide();
  // Checked, unlike the menu, because hiding the paper calls HideCallback even when nothing is
  // open.
  if (contentPanel_->IsVisible()) contentPanel_->Hide();
  return wasOpen;
}

Rectangle CardDetailViewFooter::StatusRect() const {
  Rectangle area = plate_->fullMatrix().Around(PartOf(*plate_, "bases_mc")->GetBounds(plate_.get()));
  // Only the upper part of the plate counts: of a height of 500, the top 140.
  area.height *= 0.28f;
  return area;
}

void CardDetailViewFooter::ShrinkRightButtonsHeight(float heightToShrink) {
  ShrinkColumn(*buttons_, heightToShrink, scaleX);
}

void CardDetailViewFooter::Reset() {
  // Before callbacks_ is cleared, so that the owner still hears that the paper was hidden.
  CloseOverlay();
  RemoveTwin();
  ShowBalloon(false);
  powerUp_->Reset();
  powerUp_->visible = true;
  skill_->Reset();
  combo_->Reset();
  thumbnail_->Update(nullptr, CardSort::GETTIME);
  thumbnail_->visible = false;
  voice_->SetActorName("");
  callbacks_ = {};
  content_ = nullptr;
}

void CardDetailViewFooter::Destroy() {
  // Cleared first, so that nothing that ends below can call the owner. The twin view and the
  // thumbnail are not destroyable items and are ended by hand.
  callbacks_ = {};
  EndView(twin_);
  EndView(thumbnail_);
  AppDisplayObjectContainer::Destroy();
}

}  // namespace game
