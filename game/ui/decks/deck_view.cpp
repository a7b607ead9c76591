#include "game/ui/decks/deck_view.h"

#include <algorithm>
#include <limits>

#include "engine/display/text_field.h"
#include "game/models/decks/deck_types.h"
#include "game/services/assets/linkage_swf.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/thumbnails/card_thumbnail.h"
#include "game/ui/widgets/buttons/swf_button.h"
#include "game/ui/widgets/icons/icon_factory.h"
#include "game/ui/widgets/motion/loops.h"
#include "game/ui/widgets/numbers/bitmap_font_display.h"

namespace game {

using ChromeParts::ButtonOn;
using ChromeParts::Place;
using ChromeParts::Remove;

DeckViewDTO DeckViewDTO::Of(CardDeck deck, const CardDeckListModel* list, const DeckBattleArea* area) {
  DeckViewDTO dto{
      deck, {}, DeckCardWarningService::ReasonsMap(*deck, list), SkillUnInvokableDeckService::FlagMap(deck->Cards())};
  for (const MetaCard& card : deck->Cards())
    dto.SpecialInfos.push_back(deck->KindInfo()->GetCardSpecialInfo(*card, area));
  return dto;
}

DeckView::DeckView(SelectCard selectCard, DeckAction showMenu)
    : AppDisplayObjectContainer(CreateDeckClip("DeckView")),
      selectCard_(std::move(selectCard)),
      sort_(CardDefinition::DECK_SORT_DEFAULT),
      plate_(AsMovieClip(Asset(), "plate_mc")),
      name_(AsMovieClip(plate_, "name_mc")) {
  hp_ = AddTotal("hp_mc");
  attack_ = AddTotal("atk_mc");
  cost_ = AddDestroyableItem(Place(*AsMovieClip(plate_, "cost_mc"), std::make_shared<CostLabel>(44)));
  sortLabel_ = AddDestroyableItem(
      Asset()->AddChild(std::make_shared<DeckSortLabelPlate>(AsMovieClip(Asset(), "sortLabelPlate_mc"))));

  const auto buttons = AsMovieClip(plate_, "menuBtns_mc");
  changeDisplayButton_ =
      AddDestroyableItem(ButtonOn(*AsMovieClip(buttons, "changeDisplay_btn"), [this] { RotateDeckCardSort(); }));
  AddDestroyableItem(ButtonOn(*AsMovieClip(buttons, "deckMenu_btn"), showMenu))->SetEnabled(showMenu != nullptr);
}

std::shared_ptr<BitmapFontDisplay> DeckView::AddTotal(std::string_view place) {
  const auto total = ChromeParts::Number(NumberStyle::CREAM100, 56, BitmapFontDisplay::Align::RIGHT);
  return AddDestroyableItem(Place(*AsMovieClip(plate_, place), total));
}

void DeckView::Update(DeckViewDTO dto) {
  dto_ = std::move(dto);
  UpdateThumbnails();
  UpdateTexts();
  UpdateSkillWarning();
}

void DeckView::UpdateThumbnails() {
  constexpr int COLUMNS = 4;
  constexpr float ROW_HEIGHT = 200;
  RemoveThumbnails();
  MetaCards cards = CardSorter::DeckSort(dto_.Deck->Cards(), sort_);
  std::ranges::stable_partition(cards,
                                [leader = dto_.Deck->GetLeaderCard()](const MetaCard& card) { return card == leader; });

  const auto table = AsMovieClip(plate_, "table_mc");
  const auto tapped = [this](CardThumbnailSwf& thumbnail) { selectCard_(thumbnail.Card, thumbnail.IsLongTouch()); };
  for (int slot = 0; slot < std::min(static_cast<int>(cards.size()), CardDeckModel::CAPACITY); ++slot) {
    const int row = slot / COLUMNS, column = slot % COLUMNS;
    thumbnails_.push_back(Place(*table, CardThumbnailSwf::Create(tapped, true, false),
                                static_cast<float>(column) * CardThumbnailSwf::WIDTH,
                                static_cast<float>(row) * ROW_HEIGHT));
    ShowCard(*thumbnails_.back(), cards[static_cast<std::size_t>(slot)]);
  }
}

void DeckView::RemoveThumbnails() {
  for (auto& thumbnail : thumbnails_) Remove(thumbnail);
  thumbnails_.clear();
}

void DeckView::ShowCard(CardThumbnailSwf& thumbnail, const MetaCard& card) const {
  const bool isBySkill = sort_ == CardSort::SKILL1 || sort_ == CardSort::SKILL2;
  thumbnail.Update(card, isBySkill ? CardSort::SKILL_AND_COMBO : sort_);
  thumbnail.LeftIcon(CardIcon::LEADER, card == dto_.Deck->GetLeaderCard());
  thumbnail.LeftIcon(CardIcon::RENTAL, card->IsTagRental());
  thumbnail.LeftIcon(CardIcon::TAVELAB, card->IsTavelabRental());

  const auto& slots = dto_.Deck->DeckCards();
  const auto place = static_cast<std::size_t>(std::ranges::find(slots, card, &DeckCardModel::Card) - slots.begin());
  thumbnail.UpdateSpecialInfo(&dto_.SpecialInfos.at(place));
  thumbnail.SetWarningReasons(dto_.CardWarnings.at(place));
  thumbnail.SetIsSkillWarning(dto_.SkillWarnings.at(place));
}

void DeckView::UpdateTexts() {
  const CardDeckModel& deck = *dto_.Deck;
  hp_->SetNum(deck.GetHPTotal());
  attack_->SetNum(deck.GetAttackTotal());
  const bool hasMaxCost = deck.GetMaxCost() != std::numeric_limits<int>::max();
  cost_->Update(deck.GetCostTotal(), hasMaxCost ? deck.GetMaxCost() : deck.GetCostTotal(), false);

  name_->gotoAndStop(static_cast<int>(deck.Kind()));
  AsTextField(name_, "name_txt")->SetText(deck.DeckName());
  if (deckTypeIcon_) deckTypeIcon_->RemoveFromParent();
  deckTypeIcon_ = IconFactory::CreateDeckType(DeckTypeSpecification::GetDeckType(deck), 56);
  if (deckTypeIcon_) Place(*AsMovieClip(name_, "type_mc"), deckTypeIcon_);
}

void DeckView::UpdateSkillWarning() {
  Remove(skillWarning_);
  if (std::ranges::count(dto_.SkillWarnings, true) == 0) return;
  skillWarning_ = Place(*Asset(), std::make_shared<RotationLabelView>(1, 10));
  skillWarning_->Update(LinkageSWF::DECK, {"Skill_Warning"});
}

void DeckView::RotateDeckCardSort() {
  sort_ = CardSorter::Rotate(sort_);
  UpdateThumbnails();
  sortLabel_->Update(sort_);
}

void DeckView::ShowDeckKindLabel(DeckKind kind, const std::string& battleName) {
  if (!kindLabel_)
    kindLabel_ =
        AddDestroyableItem(Place(*AsMovieClip(Asset(), "kindLabel_mc"), std::make_shared<DeckKindLabelPlate>()));
  kindLabel_->Update(kind, battleName.empty() ? "" : "「" + battleName + "」対象デッキ");
}

void DeckView::CheckIncompleteDeck(const std::vector<IncompleteDeckReason>& reasons, bool canEdit,
                                   DeckAction showRule) {
  const std::vector<std::string> descriptions = DeckIncompleteReasonDefinition::Descriptions(reasons);
  Remove(reasons_);
  changeDisplayButton_->SetEnabled(descriptions.empty());
  if (descriptions.empty()) return;
  reasons_ = Place(*plate_, std::make_shared<IncompleteDeckReasonView>(std::move(showRule)));
  reasons_->ShowIncompleteReasons(canEdit, !dto_.Deck->KindInfo()->DeckRule.DeckRegulation.empty(), descriptions);
}

void DeckView::UpdateIncompleteMessage(const std::string& message) {
  Remove(reasons_);
  if (message.empty()) return;
  reasons_ = Place(*plate_, std::make_shared<IncompleteDeckReasonView>(nullptr));
  reasons_->ShowMessage(message);
}

void DeckView::Destroy() {
  RemoveThumbnails();
  Remove(reasons_);
  Remove(skillWarning_);
  AppDisplayObjectContainer::Destroy();
}

DeckViewSelect::DeckViewSelect(SelectCard selectCard, const SelectPvEDeckFooterView::Setup& footer)
    : DeckView(std::move(selectCard), nullptr) {
  footer_ = AddDestroyableItem(Place(*Asset(), std::make_shared<SelectPvEDeckFooterView>(footer), 0, PSD_PLATE_HEIGHT));
}

void DeckViewSelect::Update(bool isEditEnabled, bool isUseEnabled, DeckViewDTO dto) {
  DeckView::Update(std::move(dto));
  footer_->Update(isEditEnabled, isUseEnabled);
}

}  // namespace game
