/*
 * Shows a group of decks on one piece of artwork, with a header above them and, in the edit form,
 * a button below. DeckGroupsView wraps the artwork's clip for each deck in a DeckGroupView, which
 * fills in the name, type icon and cards. DeckGroupsViewEdit holds a DeckGroupsView without
 * actions and adds the edit button and the panel of reasons. The constructors lay the decks out at
 * their least size; FillHeight can then enlarge them to the height at hand.
 */
#include "game/ui/decks/deck_group_views.h"

#include "engine/base/number_text.h"
#include "game/models/decks/deck_types.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/decks/deck_view.h"
#include "game/ui/thumbnails/card_thumbnail.h"
#include "game/ui/widgets/icons/icon_factory.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {

using ChromeParts::ButtonOn;
using ChromeParts::Place;

namespace {
constexpr float HEADER_HEIGHT = 120;
}

// One deck of the group, on its place in the artwork.
class DeckGroupView : public AppDisplayObjectContainer {
 public:
  static constexpr float WIDTH = 310, HEIGHT = 322;

  DeckGroupView(std::shared_ptr<MovieClip> clip, const CardDeckModel& deck, const std::function<void(int)>& select)
      : AppDisplayObjectContainer(std::move(clip)) {
    Asset()->visible = true;
    // select and the deck's number are copied, as the lambda outlives the constructor's arguments.
    // An empty select leaves the deck without a button.
    if (select) AddDestroyableItem(ButtonOn(*Asset(), [select, no = deck.No] { select(no); }));
    AsTextField(Asset(), "name_txt")->SetText(deck.DeckName());
    if (auto icon = IconFactory::CreateDeckType(DeckTypeSpecification::GetDeckType(deck), 32))
      Place(*AsMovieClip(Asset(), "type_mc"), icon);
    // Sorting comes first, since it could otherwise move the leader from the front.
    for (const MetaCard& card : LeaderFirst(CardSorter::Sort(deck.Cards(), CardDefinition::DECK_SORT_DEFAULT), deck))
      AddCard(card);
  }

  void StartIncompleteReasonsRotation(const std::vector<std::string>& labels) {
    // An empty list is also the way to take the labels away: the old rotation ends and none
    // starts.
    EndView(reasons_);
    if (labels.empty()) return;
    constexpr float BELOW_CARDS = HEIGHT - 3;
    reasons_ = Place(*Asset(), std::make_shared<DeckIncompleteReasonsRotationView>(), WIDTH / 2, BELOW_CARDS);
    reasons_->Update(labels, [](DisplayObject& label) { label.x = label.width() / 2; });
    Scale(*reasons_, 0.79f);
  }

  void Destroy() override {
    for (auto& card : std::exchange(cards_, {})) EndView(card);
    EndView(reasons_);
    AppDisplayObjectContainer::Destroy();
  }

 private:
  void AddCard(const MetaCard& card) {
    // Four cards go in a row: index 5 is in row 1 and column 1, at x 70 and y 64. The index is the
    // size of cards_, so each card has to be appended before the next is added.
    const int index = static_cast<int>(cards_.size()), row = index / 4;
    const auto thumbnail = Place(*AsMovieClip(Asset(), "table_mc"), CardThumbnailSwf::Create(nullptr, false, false),
                                 static_cast<float>(index % 4 * 70), static_cast<float>(row * 64));
    thumbnail->Index = index;
    thumbnail->Update(card, CardSort::LEVEL);
    Scale(*thumbnail, 0.3f);
    cards_.push_back(thumbnail);
  }

  std::vector<std::shared_ptr<CardThumbnailSwf>> cards_;
  std::shared_ptr<DeckIncompleteReasonsRotationView> reasons_;
};

DeckGroupsView::DeckGroupsView(const std::string& groupName, const CardDecks& decks, const Actions& actions) {
  AddAsset();
  AddHeader(actions);
  ChangeGroupName(groupName);
  places_ = Place(*Asset(), CreateDeckClip("RoyalDeckGroupView"), 0, HEADER_HEIGHT);
  for (const CardDeck& deck : decks) {
    const auto place = places_->FindMovieClip("deck_" + NumberText(deck->No) + "_mc");
    if (place) placesSize_.x = std::max(placesSize_.x, place->x + DeckGroupView::WIDTH);
    if (place) placesSize_.y = std::max(placesSize_.y, place->y + DeckGroupView::HEIGHT);
    // A deck without a place still gets an entry, a null one, so that groups_ keeps the order of
    // decks and lines up with the lists given to StartIncompleteReasonsRotation.
    groups_.push_back(
        place ? AddDestroyableItem(places_->AddChild(std::make_shared<DeckGroupView>(place, *deck, actions.selectDeck)))
              : nullptr);
  }
  FillHeight(0);
}

void DeckGroupsView::FillHeight(float height) {
  if (placesSize_.x == 0) return;  // it has no decks
  // The tighter of height and width decides, but the scale stays at 1 or more. If the places are
  // 700 high, a height of 1100 allows 980 / 700 = 1.4; with a width ratio of 1.2 the scale is 1.2,
  // and Growth is then 140. A height of 0 gives a negative ratio and so 1.
  const float most = std::min((height - HEADER_HEIGHT) / placesSize_.y, DeckView::PSD_PLATE_WIDTH / placesSize_.x);
  const float scale = std::max(most, 1.0f);
  Scale(*places_, scale);
  places_->x = (DeckView::PSD_PLATE_WIDTH - placesSize_.x * scale) / 2;
}

float DeckGroupsView::Growth() const {
  return placesSize_.y * (places_->scaleY - 1);
}

void DeckGroupsView::AddHeader(const Actions& actions) {
  const auto header = Place(*Asset(), CreateDeckClip("RoyalDeckTitle"));
  const auto plate = AsMovieClip(AsMovieClip(header, "base_mc"), "name_mc");
  name_ = AsTextField(plate, "name_txt");
  if (actions.changeName)
    AddDestroyableItem(
        std::make_shared<UIButtonSwf>(*plate, [change = actions.changeName](UIButtonSwf&) { change(); }));
  // Without showMenu the button stays in the header but is disabled, whereas without changeName
  // the name gets no button.
  AddDestroyableItem(ButtonOn(*AsMovieClip(header, "button_mc"), actions.showMenu))
      ->SetEnabled(actions.showMenu != nullptr);
}

void DeckGroupsView::ChangeGroupName(const std::string& name) {
  name_->SetText(name);
}

void DeckGroupsView::ShowDeckKindLabel(DeckKind kind) {
  if (!kindLabel_) kindLabel_ = AddDestroyableItem(Place(*Asset(), std::make_shared<DeckKindLabelPlate>(), 223, 375));
  kindLabel_->Update(kind, "");
}

void DeckGroupsView::StartIncompleteReasonsRotation(const std::vector<std::vector<IncompleteDeckReason>>& reasons,
                                                    const std::vector<bool>& skillUnInvokables) {
  for (std::size_t i = 0; i < std::min(reasons.size(), groups_.size()); ++i) {
    if (!groups_[i]) continue;
    // The skill is told only when the deck has no other reason. The size is checked before the
    // flag is read, as that list may be shorter.
    const bool tellsSkill = reasons[i].empty() && i < skillUnInvokables.size() && skillUnInvokables[i];
    groups_[i]->StartIncompleteReasonsRotation(
        tellsSkill ? std::vector<std::string>{"IncompleteReason_SKILL_UNINVOKABLE"}
                   : DeckIncompleteReasonDefinition::RotationLabelLinkageNames(reasons[i]));
  }
}

DeckGroupsViewEdit::DeckGroupsViewEdit(const std::string& groupName, const CardDecks& decks, DeckAction edit) {
  AddAsset();
  groups_ = AddDestroyableItem(
      Place(*Asset(), std::make_shared<DeckGroupsView>(groupName, decks, DeckGroupsView::Actions{})));
  const auto button = Place(*Asset(), CreateDeckClip("DeckEditButton_M"), DeckView::PSD_PLATE_WIDTH / 2);
  edit_ = AddDestroyableItem(ButtonOn(*button, std::move(edit)));
  FillHeight(0);
}

void DeckGroupsViewEdit::FillHeight(float height) {
  constexpr float BUTTON_HEIGHT = 110, BUTTON_Y = 840;
  groups_->FillHeight(height - BUTTON_HEIGHT);
  // Growth has its new value only after FillHeight, so the button is moved last, by as much as the
  // decks have grown.
  edit_->SetY(BUTTON_Y + groups_->Growth());
}

void DeckGroupsViewEdit::Update(const std::vector<std::string>& reasons, DeckAction showRule) {
  EndView(reasons_);
  if (reasons.empty()) return;
  groups_->FillHeight(0);  // the panel is as large as they are then
  reasons_ =
      Place(*Asset(), std::make_shared<IncompleteDeckReasonView>(std::move(showRule), "IncompleteDeckGroupReasonView"),
            0, 120);
  reasons_->ShowIncompleteReasons(true, true, reasons);
}

void DeckGroupsViewEdit::ShowSkillUnInvokables(const std::vector<bool>& skillUnInvokables) {
  // An empty list of reasons for each deck lets the flags alone decide, since the skill label
  // needs a deck without reasons.
  groups_->StartIncompleteReasonsRotation(std::vector<std::vector<IncompleteDeckReason>>(skillUnInvokables.size()),
                                          skillUnInvokables);
}

void DeckGroupsViewEdit::Destroy() {
  // The panel is replaced by Update and is not among the destroyable items, so it is ended by
  // hand.
  EndView(reasons_);
  AppDisplayObjectContainer::Destroy();
}

}  // namespace game
