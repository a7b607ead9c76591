/*
 * Lays out the menu of the card box's tab and keeps its buttons up to date. One table ties each
 * button's name in the template to its destination; Initialize walks it, attaches a view to each
 * button and files that view under the destination. The later updates find their buttons by that
 * key, so Initialize has to come first. Taps are only reported through the callback, and the
 * screen decides what follows. Highlights renew themselves on the scheduler's event, while
 * maintenance, helpers and scroll position are set from outside.
 */
#include "game/screens/cards/card_box_top_view.h"

#include <algorithm>

#include "engine/base/text.h"
#include "engine/canvas/scroll_rect.h"
#include "engine/canvas/ui_container.h"
#include "game/definitions/app/screens/cards.h"
#include "game/definitions/app/screens/decks.h"
#include "game/definitions/app/screens/growth.h"
#include "game/definitions/app/screens/stamps.h"
#include "game/models/profile/user.h"
#include "game/services/data/menu_highlight_scheduler.h"
#include "game/ui/chrome/frames.h"
#include "game/ui/chrome/status_labels.h"
#include "game/ui/thumbnails/canvas_thumbnails.h"
#include "game/ui/widgets/buttons/canvas_button.h"
#include "game/ui/widgets/icons/badges.h"

namespace game {
namespace {

// Without a highlight target the button is passed over in UpdateHighlights.
struct HubButton {
  std::string_view name;
  Content::Name destination;
  std::optional<MenuHighlightTarget> highlight{};
};

// The names must match the objects in the template. The destination is also the key in buttons_,
// so no two entries may share one, or the later would displace the earlier.
constexpr HubButton HUB_BUTTONS[] = {
    {"DeckButton", Content::DECK_FORMATION},
    {"PossessionCardButton", Content::CARD_BOX_POSSESSION},
    {"PowerUpButton", Content::CARD_BOX_POWER_UP_TOP, MenuHighlightTarget::POWER_UP},
    {"EvoButton", Content::CARD_BOX_EVOLUTION_TOP, MenuHighlightTarget::EVOLUTION},
    {"SaleButton", Content::CARD_BOX_SALE, MenuHighlightTarget::SALE},
    {"StockDeckButton", Content::STOCK_DECK_LIST},
    {"CardBankButton", Content::CARD_BANK_TOP},
    {"DeckDataBaseButton", Content::DECK_DATABASE_TOP},
    {"HelperButton", Content::CARD_BOX_HELPER_LIST},
    {"NotificationButton", Content::CARD_BOX_EVENT_NOTIFICATION},
    {"StampButton", Content::STAMP_TOP},
    {"EvoItemButton", Content::EVOLUTION_BOX, MenuHighlightTarget::EVOITEM},
};

}  // namespace

// Only UpdateHelper allows for a missing part; the other callers use the result unchecked, so the
// template must hold the parts they name.
SceneObject* CardBoxTopButtonView::Part(std::string_view name) const {
  return Object().GetComponent<UIContainer>()->GetObject(name);
}

// Adds the button component that UpdateHighlight and UpdateMaintenance look up later, so it has to
// run before them, and once for each view.
void CardBoxTopButtonView::Initialize(Content::Name destination, std::function<void(Content::Name)> tapCallback) {
  Object().AddComponent<UIShiftDownButton>().Initialize(
      [destination, tapCallback = std::move(tapCallback)](UIButton&) { tapCallback(destination); });
}

void CardBoxTopButtonView::UpdateHighlight(bool isHighlighted) {
  Object().GetComponent<UIButton>()->UpdateHighlight(isHighlighted);
}

void CardBoxTopButtonView::UpdateNewIcon(bool isNew) {
  auto& badge = Part("NewBadge")->GetOrAddComponent<FadeBadge>();
  badge.SetIsActive(isNew);
  // The fade is started only after the badge has been switched on, and a hidden badge gets none.
  if (isNew) badge.DoFade();
}

// Changes only the look: the button can still be tapped, and the screen then answers with the
// maintenance message. An empty message puts the normal colour back and hides the label.
void CardBoxTopButtonView::UpdateMaintenance(std::optional<std::string_view> message) {
  Object().GetComponent<UIButton>()->OverrideNormalColor(
      *Part("Base")->GetComponent<CanvasImage>(),
      message ? UIButtonColor::DISABLED_COLOR : UIButtonColor::DEFAULT_COLOR);
  auto& label = Part("StatusLabelView")->GetOrAddComponent<ButtonStatusLabelView>();
  label.SetIsActive(message.has_value());
  if (message) label.SetText(*message);
}

void CardBoxTopButtonView::UpdateHelper(Tribe tribe, const MetaCard& card, const SceneObject& thumbnailTemplate) {
  const std::string_view name = EnumName(tribe);
  // The enum name is turned into the template's spelling: GOD gives G, then od, and so
  // GodThumbnail.
  SceneObject* place = Part(name.front() + ToLower(name.substr(1)) + "Thumbnail");
  if (!place) return;
  // Without a card the place is hidden, but a thumbnail made earlier stays in it and is used again
  // when a card comes.
  place->SetActive(card != nullptr);
  if (!card) return;
  auto* thumbnail = place->GetComponentInChildren<CardThumbnail>();
  // The template is cloned only the first time for each place; later calls just display another
  // card in the same copy.
  if (!thumbnail) {
    SceneObject& copy = thumbnailTemplate.Clone(place);
    copy.SetActive(true);
    thumbnail = &copy.GetOrAddComponent<CardThumbnail>();
    thumbnail->Initialize(false, nullptr);
  }
  thumbnail->Display(*card, CardSort::GETTIME);
  thumbnail->SetStatusHidden(true);
}

// The component is added if the object lacks it: the first call gives a plain template button its
// CardBoxTopButtonView, and later calls find the same one.
template <class T>
T& CardBoxTopView::Part(std::string_view name) const {
  return Object().GetComponent<UIContainer>()->GetObject<CanvasRect>(name)->Object().GetOrAddComponent<T>();
}

void CardBoxTopView::Initialize(bool hasBonus, const std::function<void(Content::Name)>& tapCallback) {
  constexpr float BONUS_ROOM = 75;
  auto& item = Part<CanvasRect>("ScrollItem");
  // Without the bonus plate the item becomes 75 lower, and the groups move up into the room it
  // would have taken.
  if (!hasBonus) item.sizeDelta.y -= BONUS_ROOM;  // the groups hang from its lower edge
  const ScrollRect& scroll = Part<ScrollRect>("ScrollView");
  CanvasRect& scrolled = *scroll.content;
  const float height = item.sizeDelta.y;
  // The content is never lower than the viewport. It must be sized before the item is placed,
  // since the position is worked out from it.
  scrolled.sizeDelta.y = std::max(height, scroll.viewport->Size().y);
  item.Object().SetParent(&scrolled.Object(), false);
  // An item of 700 in a viewport of 900 gives a content of 900 and a y of (700 - 900) / 2 = -100,
  // half of the 200 left over. An item of 1000 gives a content of 1000 and a y of 0.
  item.SetAnchoredPosition({0, (height - scrolled.sizeDelta.y) / 2, 0});  // in the middle of a tall screen

  Part<StitchedFrameView>("UpperStitchedFrameView").ChangeCornersColor(Color::FromHex(0xAF1919));
  Part<StitchedFrameView>("BottomStitchedFrameView").ChangeCornersColor(Color::FromHex(0x14487E));
  for (const HubButton& button : HUB_BUTTONS) {
    auto& view = Part<CardBoxTopButtonView>(button.name);
    view.Initialize(button.destination, tapCallback);
    buttons_[button.destination] = &view;
  }
  // The event may fire after the view is gone, so the callback holds a handle and tests it; a bare
  // this could dangle.
  highlights_ = MenuHighlightScheduler::RegisterEvent([self = Handle<CardBoxTopView>(this)](const auto&) {
    if (self) self->UpdateHighlights();
  });
  // The event reports later changes only, so the first state is set by hand, once buttons_ is
  // filled.
  UpdateHighlights();
}

void CardBoxTopView::UpdateHighlights() {
  for (const HubButton& button : HUB_BUTTONS)
    if (button.highlight)
      buttons_[button.destination]->UpdateHighlight(MenuHighlightScheduler::EnabledAt(*button.highlight));
}

void CardBoxTopView::UpdateMaintenance(bool isNew, std::optional<std::string_view> title) {
  CardBoxTopButtonView& button = *buttons_[Content::DECK_DATABASE_TOP];
  button.UpdateNewIcon(isNew);
  button.UpdateMaintenance(title);
}

// A tribe without a helper is passed on as a null card, which hides its place on the button.
void CardBoxTopView::UpdateHelpers(const HelperModel& helpers, const SceneObject& thumbnailTemplate) {
  for (const Tribe tribe : {Tribe::GOD, Tribe::DEMON, Tribe::DRAGON})
    buttons_[Content::CARD_BOX_HELPER_LIST]->UpdateHelper(tribe, helpers.Item(tribe), thumbnailTemplate);
}

float CardBoxTopView::ScrollY() const {
  return Part<ScrollRect>("ScrollView").content->AnchoredPosition().y;
}

// The counterpart of ScrollY: it puts back the content's y as it was read and leaves x alone. It
// belongs after Initialize, which gives the content its height.
void CardBoxTopView::SetScrollY(float y) {
  CanvasRect& content = *Part<ScrollRect>("ScrollView").content;
  content.SetAnchoredPosition({content.AnchoredPosition().x, y, 0});
}

}  // namespace game
