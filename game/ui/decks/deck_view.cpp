/*
 * Draws a deck on a plate: sorted thumbnails, totals, name, marks, and the reasons why it cannot
 * be used. A DeckViewDTO is filled beforehand with the deck and a list entry for each of its
 * places. Update stores it, forgets what was set for the deck before, and redraws from it; what
 * reads Deck() needs such an Update first, since the pointer is null until then. The derived views
 * add something below the plate, and two of them switch the buttons there in their own Update.
 */
#include "game/ui/decks/deck_view.h"

#include <algorithm>

#include "engine/display/stage.h"
#include "game/definitions/decks/deck_definition.h"
#include "game/models/decks/deck_types.h"
#include "game/services/data/deck_choices.h"
#include "game/services/data/user_manager.h"
#include "game/ui/alerts/deck_alerts.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/thumbnails/card_thumbnail.h"
#include "game/ui/widgets/icons/icon_factory.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {

using ChromeParts::ButtonOn;
using ChromeParts::Place;

namespace {

constexpr int DECK_COLUMNS = 4;
constexpr float DECK_ROW_HEIGHT = 200;

Rectangle OnStage(const DisplayObject& clip) {
  return clip.GetBounds(clip.stage());
}

}  // namespace

DeckViewDTO DeckViewDTO::WithoutWarnings(CardDeck deck, const DeckBattleArea* area) {
  // One blank entry for each place: ShowCard reads these lists with at(), which throws when a list
  // is too short. A deck with 16 places gets 16 empty warning lists and 16 false flags.
  const std::size_t count = deck->DeckCards().size();
  DeckViewDTO dto{deck, {}, std::vector<std::vector<CardWarningReason>>(count), std::vector<bool>(count)};
  // These follow Cards(), while ShowCard looks them up by the place in DeckCards(), so the two
  // must run in the same order.
  for (const MetaCard& card : deck->Cards())
    dto.SpecialInfos.push_back(deck->KindInfo()->GetCardSpecialInfo(*card, area));
  return dto;
}

DeckViewDTO DeckViewDTO::Of(CardDeck deck, const CardDeckListModel* list, const DeckBattleArea* area) {
  DeckViewDTO dto = WithoutWarnings(deck, area);
  // Both results replace the blank lists and must again have an entry for each place of the deck.
  dto.CardWarnings = DeckCardWarningService::ReasonsMap(*deck, list);
  dto.SkillWarnings = SkillUnInvokableDeckService::FlagMap(deck->Cards());
  return dto;
}

CardDeck ShownDeckOf(const CardDeck& stored, const DeckBattleArea* area) {
  // A trial deck is built with the player's own cost limit as well; for others the deck and the
  // area are enough.
  const CardDeck ruled = stored->IsTrialDeck() ? BattleRuleDeckFactory::CreateTrialDeck(
                                                     stored, area, UserManager::Instance().User().MaxCost)
                                               : BattleRuleDeckFactory::Create(stored, area);
  // The adjusted skills go into a further copy, so the stored deck keeps its own.
  return std::make_shared<CardDeckModel>(ruled->CloneWithSkillAdjust());
}

MetaCards LeaderFirst(MetaCards cards, const CardDeckModel& deck) {
  // Stable, so the sort order survives behind the leader: with C leading, A B C D becomes C A B D.
  // Cards are compared by pointer, so they must be the very objects that the deck holds. If none
  // matches, the order stays as it was.
  std::ranges::stable_partition(cards,
                                [leader = deck.GetLeaderCard()](const MetaCard& card) { return card == leader; });
  return cards;
}

// --- the plate

Rectangle DeckView::StandardDisplayRect(const Rectangle& rect, float topInset, float bottomInset) {
  // The insets are in the units of the artwork, the rectangle is not. At a scale of 0.5, insets of
  // 100 and 60 move a rectangle of height 1000 down by 50 and leave it 920 high.
  const float scale = LayoutUtils::CONTENT_SCALE();
  return {rect.x, rect.y + topInset * scale, rect.width, rect.height - (topInset + bottomInset) * scale};
}

DeckView::DeckView(SelectCard selectCard, DeckAction showMenu)
    : AppDisplayObjectContainer(CreateDeckClip("DeckView")),
      TrialHelpButtonCallback([](const CardDeckModel& deck) {
        AlertsFactory::CreateTrialDeckDescription(deck.DescriptionAssetBundleName);
      }),
      selectCard_(std::move(selectCard)),
      sort_(CardDefinition::DECK_SORT_DEFAULT),
      plate_(AsMovieClip(Asset(), "plate_mc")),
      table_(AsMovieClip(plate_, "table_mc")),
      name_(AsMovieClip(plate_, "name_mc")) {
  hp_ = AddTotal("hp_mc");
  attack_ = AddTotal("atk_mc");
  cost_ = AddDestroyableItem(Place(*AsMovieClip(plate_, "cost_mc"), std::make_shared<CostLabel>(44)));
  sortLabel_ = AddDestroyableItem(
      Asset()->AddChild(std::make_shared<DeckSortLabelPlate>(AsMovieClip(Asset(), "sortLabelPlate_mc"))));

  const auto buttons = AsMovieClip(plate_, "menuBtns_mc");
  changeDisplayButton_ =
      AddDestroyableItem(ButtonOn(*AsMovieClip(buttons, "changeDisplay_btn"), [this] { RotateDeckCardSort(); }));
  deckMenuButton_ = AddDestroyableItem(ButtonOn(*AsMovieClip(buttons, "deckMenu_btn"), showMenu));
  // The action is passed on above without a move, because it is still tested here.
  deckMenuButton_->SetEnabled(showMenu != nullptr);
}

std::shared_ptr<BitmapFontDisplay> DeckView::AddTotal(std::string_view place) {
  const auto total = ChromeParts::Number(NumberStyle::CREAM100, 56, BitmapFontDisplay::Align::RIGHT);
  return AddDestroyableItem(Place(*AsMovieClip(plate_, place), total));
}

std::shared_ptr<UIButtonSwf> DeckView::AddNameButton(DeckAction tapped) {
  const auto button = std::make_shared<UIButtonSwf>(*name_, [tapped = std::move(tapped)](UIButtonSwf&) { tapped(); });
  // The name must stay readable when it cannot be tapped, so the disabled button is not tinted.
  button->DisabledColor = UIButtonColor::DEFAULT_COLOR;
  return AddDestroyableItem(button);
}

void DeckView::AddFooter(const std::shared_ptr<DisplayObject>& footer, float topMargin) {
  // The footer's own origin has to be at the middle of its upper edge: it is set at x = 483, and a
  // margin of 20 puts it at y = 1072.
  Place(*Asset(), footer, PSD_PLATE_WIDTH / 2, PSD_PLATE_HEIGHT + topMargin);
}

void DeckView::LowerTo(const Rectangle& room, DisplayObject& buttons) const {
  constexpr float LEAST = 260, BELOW = 60;  // what else may stand below the plate; their balloons
  // The space left under the view, turned from the room's units into the plate's, so the view must
  // have its final position and scale by now. With y = 100, a scale of 1, a height of 1200 and a
  // room that ends at 2000, 700 are left and the buttons go to 1052 + 700 - 60 = 1692. With 260 or
  // less they stay where they are.
  const float rest = (room.y + room.height - y) / scaleY - PSDHeight();
  if (rest > LEAST) buttons.y = PSD_PLATE_HEIGHT + rest - BELOW;
}

void DeckView::LockPlate(bool isLocked) {
  // One flag stops the plate itself, the other the cards and buttons on it. Footers hang on the
  // asset beside the plate and still react.
  plate_->mouseEnabled = plate_->mouseChildrenEnabled = !isLocked;
}

void DeckView::Update(DeckViewDTO dto) {
  dto_ = std::move(dto);
  // Cleared before the thumbnails are built, because ShowCard reads these reasons; otherwise a
  // card that is in both decks would keep its old one.
  disableReasons_.clear();
  RemovePlateButton();
  UpdateThumbnails();
  UpdateTexts();
  UpdateTrialMarks();
  UpdateSkillWarning();
}

void DeckView::Destroy() {
  // These parts are made and ended while the view lives, and are not registered with
  // AddDestroyableItem, so the base class is not left to end them.
  RemovePlateButton();
  RemoveThumbnails();
  EndView(reasons_);
  EndView(reasonLabels_);
  EndView(skillWarning_);
  EndView(newIcon_);
  AppDisplayObjectContainer::Destroy();
}

// --- the cards

void DeckView::UpdateThumbnails() {
  RemoveThumbnails();
  // Sorted first and then led by the leader, so the leader keeps the first place under whatever
  // sort is chosen.
  const MetaCards cards = LeaderFirst(CardSorter::DeckSort(Deck().Cards(), sort_), Deck());
  const auto tapped = [this](CardThumbnailSwf& thumbnail) {
    const MetaCard card = thumbnail.Card;  // the callback may end the thumbnail
    if (selectCard_) selectCard_(card, thumbnail.IsLongTouch());
  };
  // The table has room for CAPACITY cards; a shorter deck leaves its last places empty.
  for (int slot = 0; slot < std::min(static_cast<int>(cards.size()), CardDeckModel::CAPACITY); ++slot) {
    // Slot 6 gives row 1 and column 2, so the thumbnail stands two card widths to the right and
    // 200 down.
    const int row = slot / DECK_COLUMNS, column = slot % DECK_COLUMNS;
    thumbnails_.push_back(Place(*table_, CardThumbnailSwf::Create(tapped, true, false),
                                static_cast<float>(column) * CardThumbnailSwf::WIDTH,
                                static_cast<float>(row) * DECK_ROW_HEIGHT));
    thumbnails_.back()->Index = slot;
    ShowCard(*thumbnails_.back(), cards[static_cast<std::size_t>(slot)]);
  }
}

void DeckView::RemoveThumbnails() {
  for (auto& thumbnail : thumbnails_) EndView(thumbnail);
  thumbnails_.clear();
}

void DeckView::ShowCard(CardThumbnailSwf& thumbnail, const MetaCard& card) const {
  // Both skill sorts share one way of labelling the thumbnail.
  const bool isBySkill = sort_ == CardSort::SKILL1 || sort_ == CardSort::SKILL2;
  thumbnail.Update(card, isBySkill ? CardSort::SKILL_AND_COMBO : sort_);
  thumbnail.LeftIcon(CardIcon::LEADER, card == Deck().GetLeaderCard());
  thumbnail.LeftIcon(CardIcon::RENTAL, card->IsTagRental());
  thumbnail.LeftIcon(CardIcon::TAVELAB, card->IsTavelabRental());

  const auto& slots = Deck().DeckCards();
  // The thumbnails are sorted but the lists of the DTO are not, so the card's own place in the
  // deck is looked up. A leader shown first that has place 7 in the deck reads entry 7. A card
  // that is not in the deck gives the number of places, and at() throws.
  const auto place = static_cast<std::size_t>(std::ranges::find(slots, card, &DeckCardModel::Card) - slots.begin());
  // This points into dto_. Update replaces dto_ and then builds new thumbnails, so the old ones do
  // not outlast what they point to for long.
  thumbnail.UpdateSpecialInfo(&dto_.SpecialInfos.at(place));
  const auto refused = disableReasons_.find(card->UqId);
  // Cards that the map does not name count as usable.
  thumbnail.SetDisableReason(refused == disableReasons_.end() ? CardDisableReason::OK : refused->second);
  thumbnail.SetWarningReasons(dto_.CardWarnings.at(place));
  thumbnail.SetIsSkillWarning(dto_.SkillWarnings.at(place));
}

void DeckView::SetDisableReasons(std::map<std::string, CardDisableReason> reasonsByUqId) {
  disableReasons_ = std::move(reasonsByUqId);
  // The card is copied because ShowCard updates the thumbnail and goes on using the card
  // afterwards; a reference into the thumbnail could change under it.
  for (const auto& thumbnail : thumbnails_) ShowCard(*thumbnail, MetaCard(thumbnail->Card));
}

void DeckView::RotateDeckCardSort() {
  // Before the first Update there is no deck to sort. The chosen sort outlasts an Update, so the
  // next deck is shown in it too.
  if (!dto_.Deck) return;
  sort_ = CardSorter::Rotate(sort_);
  UpdateThumbnails();
  sortLabel_->Update(sort_);
}

void DeckView::SetDeckPlateBaseButton(DeckAction tapped) {
  RemovePlateButton();
  plateButton_ = std::make_shared<UIButtonSwf>(*AsMovieClip(plate_, "ground_mc"),
                                               [tapped = std::move(tapped)](UIButtonSwf&) { tapped(); });
  // The ground lies behind the cards, and a press should not tint the whole plate.
  plateButton_->PressedColor = UIButtonColor::DEFAULT_COLOR;
}

void DeckView::RemovePlateButton() {
  // The field is emptied before Destroy runs, so a call that comes back here meanwhile finds
  // nothing to destroy twice.
  if (plateButton_) std::exchange(plateButton_, nullptr)->Destroy();
}

Rectangle DeckView::CardsRect(int first, int count) const {
  constexpr float MARGIN = 16;  // a card's icons stick out
  const auto corner = [this](int step) {
    // One step goes a column right and a row down at once. CardsRect(3, 1) therefore starts at
    // column 3, row 3, which is the sixteenth card, and CardsRect(0, 4) spans the four by four
    // table. The margin comes off both corners, so the square shifts up and left and keeps its
    // size.
    return table_->localToGlobal({static_cast<float>(step) * CardThumbnailSwf::WIDTH - MARGIN,
                                  static_cast<float>(step) * DECK_ROW_HEIGHT - MARGIN});
  };
  const Vector2 from = corner(first), to = corner(first + count);
  return {from.x, from.y, to.x - from.x, to.y - from.y};
}

Rectangle DeckView::GetShareRect() const {
  return OnStage(*plate_);
}

// --- words and marks

void DeckView::UpdateTexts() {
  const CardDeckModel& deck = Deck();
  hp_->SetNum(deck.GetHPTotal());
  attack_->SetNum(deck.GetAttackTotal());
  const bool hasMaxCost = deck.GetMaxCost() != DeckRuleModel::INFINITE_COST;
  // Without a limit the total is its own maximum: a cost of 70 is given as 70 of 70 and so is not
  // above it.
  cost_->Update(deck.GetCostTotal(), hasMaxCost ? deck.GetMaxCost() : deck.GetCostTotal(), HideMaxCost());

  // The number of the kind picks the frame, so the enum's values and the clip's frames must stay
  // in step.
  name_->gotoAndStop(static_cast<int>(deck.Kind()));
  AsTextField(name_, "name_txt")->SetText(deck.DeckName());
  // The old icon goes first, or the icons would pile up. The factory may give none, and then the
  // place stays empty.
  if (deckTypeIcon_) deckTypeIcon_->RemoveFromParent();
  deckTypeIcon_ = IconFactory::CreateDeckType(DeckTypeSpecification::GetDeckType(deck), 56);
  if (deckTypeIcon_) Place(*AsMovieClip(name_, "type_mc"), deckTypeIcon_);
}

void DeckView::UpdateTrialMarks() {
  const bool hasHelp = Deck().Kind() == DeckKind::TRIAL_DECK && !Deck().DescriptionAssetBundleName.empty();
  // The button is made once, for the first deck that needs it, and afterwards just shown or
  // hidden. Its action reads Deck() when tapped, so it explains the deck of that moment.
  if (hasHelp && !trialHelp_) {
    trialHelp_ = Place(*plate_, CreateDeckClip("HelpButton"), 598, 30);
    trialHelp_->name = "help_btn";
    AddDestroyableItem(ButtonOn(*trialHelp_, [this] {
      if (TrialHelpButtonCallback) TrialHelpButtonCallback(Deck());
    }));
  }
  if (trialHelp_) trialHelp_->visible = hasHelp;

  EndView(newIcon_);
  if (!TrialDeckService::IsNewTrialDeck(Deck())) return;
  newIcon_ = Place(*plate_, std::make_shared<NewIcon>(NewIconType::LARGE), 0, -20);
  // The icon's width is known once it exists, so it is moved to the right edge afterwards: a width
  // of 120 gives x = 846.
  newIcon_->x = PSD_PLATE_WIDTH - newIcon_->width();
}

void DeckView::UpdateSkillWarning() {
  EndView(skillWarning_);
  // One flagged card is enough for the mark.
  if (std::ranges::count(dto_.SkillWarnings, true) == 0) return;
  skillWarning_ = Place(*Asset(), std::make_shared<DeckIncompleteReasonsRotationView>());
  skillWarning_->Update({"Skill_Warning"});
}

void DeckView::ShowDeckKindLabel(DeckKind kind, const std::string& battleName) {
  if (reasons_) return;  // it would cover them
  if (!kindLabel_)
    kindLabel_ =
        AddDestroyableItem(Place(*AsMovieClip(Asset(), "kindLabel_mc"), std::make_shared<DeckKindLabelPlate>()));
  kindLabel_->Update(kind, battleName.empty() ? "" : "「" + battleName + "」対象デッキ");
}

// --- why it cannot be used

IncompleteDeckReasonView& DeckView::Cover(DeckAction showRule) {
  EndView(reasonLabels_);
  if (kindLabel_) kindLabel_->visible = false;
  // Whoever calls this has ended the old reasons_ already; assigning over a living one would leave
  // it on the plate with nobody to end it.
  reasons_ = Place(*plate_, std::make_shared<IncompleteDeckReasonView>(std::move(showRule)));
  return *reasons_;
}

void DeckView::CheckIncompleteDeck(const std::vector<IncompleteDeckReason>& reasons, bool canEdit,
                                   DeckAction showRule) {
  const std::vector<std::string> descriptions = DeckIncompleteReasonDefinition::Descriptions(reasons);
  EndView(reasons_);
  // While words cover the cards there is nothing to see of a new order.
  changeDisplayButton_->SetEnabled(descriptions.empty());
  if (descriptions.empty()) return;
  Cover(std::move(showRule))
      .ShowIncompleteReasons(canEdit, !Deck().KindInfo()->DeckRule.DeckRegulation.empty(), descriptions);
}

void DeckView::UpdateIncompleteMessage(const std::string& message) {
  EndView(reasons_);
  if (!message.empty()) Cover(nullptr).ShowMessage(message);
}

void DeckView::UpdateIncompleteRotationView(const std::vector<IncompleteDeckReason>& reasons) {
  EndView(reasons_);
  EndView(reasonLabels_);
  const std::vector<std::string> labels = DeckIncompleteReasonDefinition::RotationLabelLinkageNames(reasons);
  if (labels.empty()) return;
  reasonLabels_ = Place(*Asset(), std::make_shared<DeckIncompleteReasonsRotationView>(), PSD_PLATE_WIDTH, 946);
  reasonLabels_->Update(labels);
}

// --- with a footer

DeckViewSelect::DeckViewSelect(SelectCard selectCard, const SelectPvEDeckFooterView::Setup& footer)
    : DeckView(std::move(selectCard), nullptr) {
  footer_ = AddDestroyableItem(Place(*Asset(), std::make_shared<SelectPvEDeckFooterView>(footer), 0, PSD_PLATE_HEIGHT));
}

void DeckViewSelect::Update(bool isEditEnabled, bool isUseEnabled, DeckViewDTO dto) {
  DeckView::Update(std::move(dto));
  footer_->Update(isEditEnabled, isUseEnabled);
}

DeckViewEdit::DeckViewEdit(AIDeckStatus aiDeckStatus, const Actions& actions)
    : DeckView(actions.selectCard, actions.showMenu),
      footer_(Place(*Asset(), CreateDeckClip("DeckEditButtons"), 0, PSD_PLATE_HEIGHT)),
      nameButton_(AddNameButton(actions.changeName)),
      leaderButton_(
          AddDestroyableItem(FramedDeckButton(*AsMovieClip(footer_, "changeLeader_btn"), actions.changeLeader))),
      editButton_(AddDestroyableItem(FramedDeckButton(*AsMovieClip(footer_, "editCards_btn"), actions.editDeck))),
      recommendButton_(AddDestroyableItem(std::make_shared<DeckRecommendButton>(AsMovieClip(footer_, "recommend_btn"),
                                                                                aiDeckStatus, actions.recommend))) {
  // There is no deck before the first Update, so nothing can be renamed and the menu has nothing
  // to act on.
  nameButton_->SetEnabled(false);
  deckMenuButton_->SetEnabled(false);
}

void DeckViewEdit::Update(DeckViewDTO dto) {
  DeckView::Update(std::move(dto));
  const bool isEditable = DeckDefinition::EditableDeck(Deck().Kind());
  // These undo what DisableEditation has switched off, so it has to be called again after an
  // Update if it is still to hold.
  deckMenuButton_->SetEnabled(true);
  changeDisplayButton_->SetEnabled(true);
  nameButton_->SetEnabled(isEditable && !Deck().IsEmpty());
  leaderButton_->SetEnabled(isEditable);
  editButton_->SetEnabled(isEditable);
  recommendButton_->Enabled(true);
  // An owner that wants another visibility must set it after Update, as this line sets it anew.
  SetFooterVisible(isEditable);
}

void DeckViewEdit::DisableEditation() {
  UpdateIncompleteMessage("全てのデッキを使うまで\nこのデッキは編成できません。");
  recommendButton_->Enabled(false);
  for (const auto& button : {leaderButton_, editButton_, nameButton_, deckMenuButton_, changeDisplayButton_})
    button->SetEnabled(false);
}

Rectangle DeckViewEdit::BulkButtonRect() const {
  return OnStage(*editButton_->Asset());
}

Rectangle DeckViewEdit::RecommendButtonRect() const {
  return OnStage(recommendButton_->Clip());
}

DeckViewLeader::DeckViewLeader(SelectCard selectCard) : DeckView(std::move(selectCard), nullptr) {
  // The words are taken out of a larger clip, of which nothing else is used.
  const auto text = AsMovieClip(CreateDeckClip("DeckChangeLeaderView"), "text_mc");
  Place(*Asset(), text, (PSD_PLATE_WIDTH - text->width()) / 2, 1082);
}

}  // namespace game
