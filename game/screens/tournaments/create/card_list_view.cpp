/*
 * Lays out a column of card rows between a header and a footer, and reuses the rows from one
 * update to the next. Both ways of filling it end in Update, which compares the new items with
 * those of the last call and rewrites only rows whose content differs. Rows are created on demand
 * and kept in bodies_ when the list shrinks, until Destroy ends their thumbnails.
 */
#include "game/screens/tournaments/create/card_list_view.h"

#include "game/ui/chrome/parts.h"
#include "game/ui/thumbnails/card_thumbnail.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {

CustomBattleCardListView::CustomBattleCardListView(std::shared_ptr<MovieClip> asset)
    : AppDisplayObjectContainer(std::move(asset)),
      header_(AsMovieClip(Asset(), "header_mc")),
      footer_(AsMovieClip(Asset(), "footer_mc")),
      plus_(AsMovieClip(footer_, "plus_mc")) {}

CustomBattleCardListView::Body CustomBattleCardListView::CreateBody() const {
  using namespace ChromeParts;
  Body body{LinkageSWF::CreateMovieClip(LinkageSWF::CUSTOM_BATTLE_DETAIL, "BanListBody"),
            CardThumbnailSwf::Create(nullptr, false, false), nullptr, nullptr};
  const auto label = [&](float x, float width, int align) {
    return Place(*body.row, Field(CorvaneText::FONT_GOTHIC, CorvaneText::COLOR_BROWN_MIDIUM_DARK, 32, align, width), x,
                 18);
  };
  Place(*body.row, body.thumbnail, 36, 10);
  Scale(*body.thumbnail, 0.3f);
  body.label = label(100, 680, TextFormat::LEFT);
  body.rightLabel = label(790, 150, TextFormat::RIGHT);
  return body;
}

void CustomBattleCardListView::Update(std::vector<BodyItem> items, bool isPlusVisible) {
  plus_->visible = isPlusVisible;
  const auto isSame = [](const BodyItem& a, const BodyItem& b) {
    return a.Card == b.Card && a.Label == b.Label && a.RightLabel == b.RightLabel;
  };
  while (bodies_.size() < items.size()) bodies_.push_back(CreateBody());
  float y = header_->y + header_->height();
  for (std::size_t i = 0; i < bodies_.size(); ++i) {
    const Body& body = bodies_[i];
    if (i >= items.size()) {
      // A spare row is only detached, and y does not advance for it.
      body.row->RemoveFromParent();
      continue;
    }
    // A row already attached keeps its position, since row i belongs i times BODY_HEIGHT below the
    // header.
    if (!body.row->parent()) ChromeParts::Place(*Asset(), body.row, header_->x, y);
    y += BODY_HEIGHT;
    // Going from three items to one and back refills rows 1 and 2, because items_ then holds one
    // entry.
    if (i < items_.size() && isSame(items[i], items_[i])) continue;
    body.thumbnail->Update(items[i].Card, CardSort::GETTIME);
    body.thumbnail->SetStatusHidden(true);
    body.label->SetText(items[i].Label);
    body.rightLabel->SetText(items[i].RightLabel);
  }
  // Three items put the footer 216 below the header's bottom edge.
  footer_->y = y;
  // Stored last, as the loop still needs the previous items.
  items_ = std::move(items);
}

void CustomBattleCardListView::UpdateCards(const MetaCards& cards, int maxCount) {
  std::vector<BodyItem> items;
  for (const MetaCard& card : cards) items.push_back({card, card->Name_JP});
  Update(std::move(items), std::ssize(cards) < maxCount);
}

void CustomBattleCardListView::Destroy() {
  // The exchange empties bodies_ first, so a repeated call finds no rows to end.
  for (Body& body : std::exchange(bodies_, {})) EndView(body.thumbnail);
  AppDisplayObjectContainer::Destroy();
}

}  // namespace game
