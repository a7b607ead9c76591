/*
 * Builds the board of one offer in a single pass in the constructor and sizes it from its text.
 * The description is measured first, the hint board is finished next, and only then can the plate
 * be stretched and the footer moved, so the order of these steps matters. The hint's button and
 * the closing button end in the same callback, the first with the wall's link and the second with
 * an empty string. Layout runs last, when the sizes are final, and Show only plays the entrance.
 */
#include "game/screens/offers/offer_wall_view.h"

#include <cmath>

#include "game/base/view/layout_utils.h"
#include "game/definitions/app/navigation_styles.h"
#include "game/services/assets/linkage_swf.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/thumbnails/card_thumbnail.h"
#include "game/ui/widgets/buttons/label_button.h"
#include "game/ui/widgets/icons/icon_factory.h"

namespace game {
namespace {

using ChromeParts::Place;

constexpr float LINE_HEIGHT = 1.2f;

// The width goes in before the text because callers read textHeight(), which depends on where the
// lines break.
std::shared_ptr<TextField> Words(std::string_view text, const Color& color, float size, int align, float width) {
  auto field = CorvaneText::CreateField(
      CorvaneText::CreateFormat(CorvaneText::FONT_MINCYO, color, size, align, true, LINE_HEIGHT));
  field->SetWidth(width);
  HtmlUtils::SetHtmlText(*field, text);
  return field;
}

// The server's words for the signs.
int HintFrame(std::string_view hintIcon) {
  using enum IconType;
  constexpr std::pair<std::string_view, IconType> SIGNS[] = {
      {"classmatch", CLASSMATCH}, {"cup", CUP},     {"colosseum", COLOSSEUM}, {"training", TRAINING},
      {"custom", CUSTOM},         {"quest", QUEST}, {"kessen", KESSEN},       {"skarvel", SKARVEL},
      {"tower", TOWER},           {"deck", DECK}};
  for (const auto& [word, sign] : SIGNS)
    if (word == hintIcon) return static_cast<int>(sign);
  // Zero means no sign, for an empty word as well as an unknown one, so no sign in the table may
  // have the value 0.
  return 0;
}

void AddHintIcon(MovieClip& place, std::string_view hintIcon, float x, float y) {
  const int frame = HintFrame(hintIcon);
  if (frame == 0) return;
  constexpr float SCALE = 1.11f;
  const auto icon = Place(place, IconFactory::IconTypes(static_cast<IconType>(frame)), x, y);
  icon->scaleX = icon->scaleY = SCALE;
}

// The hint, on a dark plate that grows with it. With a button it leads to the wall's link.
class OfferWallInnerBoardView : public AppDisplayObjectContainer {
 public:
  OfferWallInnerBoardView(const OfferWallModel& wall, std::string_view hint, double now, OfferWallView::Closed closed)
      : AppDisplayObjectContainer(LinkageSWF::CreateMovieClip(LinkageSWF::OFFER, "OfferBoardInnerView")) {
    constexpr float MARGIN = 30, SIZE = 30, ONE_LINE = 70, LINE = 38;
    // Decided once, for the time passed in: a session that ends while the board is open does not
    // take the button away.
    const bool hasLink = wall.Button && wall.Button->IsInSession(now);
    const auto text =
        Place(*Asset(), Words(hint, {1, 1, 1, 1}, SIZE, TextFormat::LEFT, hasLink ? 630 : 550), hasLink ? 75 : 170, 40);
    // Turns the measured height back into a count of lines: at 30 * 1.2 = 36 a line, 108 gives 3
    // lines and a field of 3 * 38 = 114. One line or none gets 70.
    const float lines = std::round(text->textHeight() / (SIZE * LINE_HEIGHT));
    text->SetHeight(lines <= 1 ? ONE_LINE : lines * LINE);

    const auto footer = AsMovieClip(Asset(), "footer"), button = AsMovieClip(footer, "move_button");
    const auto plate = AsMovieClip(Asset(), "repeat"), circle = AsMovieClip(Asset(), "circle");
    const float growth = text->height() + MARGIN + (hasLink ? button->height() : 0) + MARGIN - plate->height();
    plate->SetHeight(growth);
    footer->y += growth;
    button->visible = hasLink;
    circle->visible = !hasLink;
    circle->y = plate->y;
    AddHintIcon(hasLink ? *button : *circle, wall.HintIcon, hasLink ? 28 : -3, -3);
    if (hasLink) AddLink(button, wall, std::move(closed));
  }

 private:
  void AddLink(const std::shared_ptr<MovieClip>& button, const OfferWallModel& wall, OfferWallView::Closed closed) {
    // Frames count from 1, so a word without a sign falls back to the first frame instead of 0.
    AsMovieClip(button, "icon_base")->gotoAndStop(std::max(HintFrame(wall.HintIcon), 1));
    const auto label = Words(wall.Button->Name, CorvaneText::BLACK, 42, TextFormat::CENTER, 450);
    label->SetMultiline(false);
    label->SetHeight(55);
    Place(*button, label, 150, (button->height() - label->height()) / 2);
    // The link is copied into the action, since wall is only a reference and may be gone when the
    // player taps.
    AddDestroyableItem(ChromeParts::ButtonOn(*button, [closed, link = wall.Button->Link] { closed(link); }));
  }
};

}  // namespace

OfferWallView::OfferWallView(const OfferWallModel& wall, const MetaCard& card, double now, Closed closed,
                             std::function<void(const std::string&)> cardTapped)
    : AppDisplayObjectContainer(LinkageSWF::CreateMovieClip(LinkageSWF::OFFER, "OfferBoardView")) {
  const std::string name = card ? card->Name_JP : "";
  if (card) {
    const auto tapped = [cardTapped](CardThumbnailSwf& thumbnail) { cardTapped(thumbnail.Card->Id); };
    const auto thumbnail = Place(*Asset(), AddDestroyableItem(CardThumbnailSwf::Create(tapped, false, true)), 358, 35);
    Scale(*thumbnail, 1.5f);
    thumbnail->Update(card, CardSort::GETTIME);
    thumbnail->SetStatusLabelHidden(true);
  }

  const auto body = AsMovieClip(Asset(), "offer_board_body_view");
  const auto header = AsMovieClip(body, "header"), plate = AsMovieClip(body, "repeat");
  const auto footer = AsMovieClip(body, "footer");
  constexpr float TEXT_WIDTH = 650, TEXT_TOP = 340;
  const auto text =
      Words(wall.TextDescription(name), CorvaneText::COLOR_BROWN_MIDIUM_DARK, 44, TextFormat::CENTER, TEXT_WIDTH);
  text->SetHeight(text->textHeight() + 15);
  Place(*Asset(), text, (header->width() - TEXT_WIDTH) / 2, TEXT_TOP);

  const auto hint =
      AddDestroyableItem(std::make_shared<OfferWallInnerBoardView>(wall, wall.HintTextDescription(name), now, closed));
  // Growth has to be taken before the plate gets its new height. With a text of 200, a hint of 250
  // and a plate of 300, room is 450 and the footer goes down by 150.
  const float room = hint->height() + text->height(), growth = room - plate->height();
  Place(*Asset(), hint, 120, TEXT_TOP + text->height() + 20);
  plate->SetHeight(room);
  footer->y += growth;

  const auto close = std::make_shared<UILabelButtonSwf>(AlertButtonStyle::LIGHT_BROWN_2, 0, "閉じる",
                                                        [closed](auto&&...) { closed(""); });
  // Read before the button is placed, as a child can widen its container and would shift the
  // centre.
  const float footerWidth = footer->width();
  AddDestroyableItem(Place(*footer, close));
  close->x = (footerWidth - close->width()) / 2;
  Layout();
}

// Scales first, because the centring uses the scaled size. It moves only the asset, so it does not
// disturb the movement of the view itself in Show.
void OfferWallView::Layout() {
  LayoutUtils::ScaleToStageScale(*Asset());
  Asset()->x = (LayoutUtils::STAGE_W - Asset()->width()) / 2;
  Asset()->y = (LayoutUtils::STAGE_H - Asset()->height()) / 2;
}

void OfferWallView::Show() {
  alpha = 0;
  y = 60;
  FadeIn(this, 0.1f, 0.05f);
  MoveTo(0, 0, 0.5f, this, 0.1f);
}

}  // namespace game
