/*
 * Builds a scrolling page with two rows of card slots, the player's above and the partner's below.
 * The constructor fills one clip first and wraps it in the scroll view last, since the size of the
 * scrolled content is measured from the filled clip. Both rows draw their cards through AddCard
 * and report taps through the callbacks in Actions. Without a partner the card rows are left out,
 * and the dimmed page lies under a blinking prompt.
 */
#include "game/screens/colosseum/rental_view.h"

#include <algorithm>

#include "game/base/view/layout_utils.h"
#include "game/services/data/read_caches.h"
#include "game/services/data/user_manager.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/players/challenge_lists.h"
#include "game/ui/selection/battle_clip.h"
#include "game/ui/thumbnails/card_thumbnail.h"
#include "game/ui/widgets/icons/badges.h"
#include "game/ui/widgets/lists/scroll_view.h"

namespace game {
namespace {

using ChromeParts::Place;

constexpr int SLOTS = 6;  // in each row

std::shared_ptr<MovieClip> RentalClip(std::string_view symbol) {
  return BattleClip(symbol, LinkageSWF::COLOSSEUM_RENTAL);
}

}  // namespace

ColosseumRentalView::ColosseumRentalView(const Rectangle& rect, const RentalInfoModel* info,
                                         const std::vector<std::string>& seenUqIds, const Actions& actions) {
  constexpr float PADDING = 40;
  const float scale = rect.width / LayoutUtils::PSD_W;
  AddAsset(RentalClip("ColosseumRentalView"));
  const auto content = Asset();
  // Info that is given but holds no partner counts the same as no info at all.
  const bool hasPartner = info && info->Partner;
  // Hidden before the partner is looked at, so that it stays hidden without one; AddLentCards may
  // show it again.
  AsMovieClip(content, "new_request_balloon")->visible = false;
  AddPartners(hasPartner ? &info->Partner->TagPartner : nullptr, actions);
  if (hasPartner) {
    AddLentCards(*info, actions);
    AddBorrowableCards(*info, seenUqIds, actions);
  }

  scroll_ = AddDestroyableItem(
      std::make_shared<ScrollView>(LayoutUtils::STAGE_W, rect.height, PADDING * scale, PADDING * scale));
  scroll_->AddItem(content, scale);
  content->x = (LayoutUtils::STAGE_W - content->width()) / 2;
  scroll_->SetContentSize(LayoutUtils::STAGE_W, content->height(), true);
  scroll_->y = rect.y;
  AddChildAt(scroll_, 0);
  if (hasPartner) return;

  // Only the content is dimmed and closed to the mouse. The prompt is a child of the view itself,
  // so it keeps its colours and does not scroll along.
  content->colorTransform = UIButtonColor::DISABLED_COLOR;
  content->mouseEnabled = content->mouseChildrenEnabled = false;
  const auto prompt = AddChild(AddDestroyableItem(std::make_shared<BlinkView>(RentalClip("RequestTagText"))));
  prompt->mouseEnabled = prompt->mouseChildrenEnabled = false;
  prompt->BlinkAlpha(3, 0, 1);
  Scale(*prompt, scale);
  prompt->x = LayoutUtils::STAGE_W / 2;
  prompt->y = rect.y + rect.height / 2;
}

// Works with and without a partner, since the constructor makes scroll_ in both cases.
float ColosseumRentalView::ScrollY() const {
  return scroll_->ScrollY();
}

void ColosseumRentalView::SetScrollY(float y) {
  scroll_->SetScrollY(y);
}

// The player's name goes to height 20 and the partner's to 325. A null partner is handed on to the
// cell as it is.
void ColosseumRentalView::AddPartners(const UserModel* partner, const Actions& actions) {
  const UserModel* rows[] = {&UserManager::Instance().User(), partner};
  for (float top = 20; const UserModel* player : rows) {
    const auto name = std::make_shared<IndividualMissionTitleCell>(player, actions.card);
    name->HidePlate();
    Place(*Asset(), AddDestroyableItem(name), 20, top);
    top = 325;
  }
}

// The tap handler keeps its own copy of the card callback, because it outlives the constructor's
// arguments. The card starts without the mark for new ones, so a caller who wants it must set it
// on the returned thumbnail.
std::shared_ptr<CardThumbnailSwf> ColosseumRentalView::AddCard(const RentalLendCardModel& lent, float x, float y,
                                                               float scale, const Actions& actions) {
  const auto selected = [show = actions.card](CardThumbnailSwf& thumbnail) {
    show(thumbnail.Card);
    thumbnail.SetIsNew(false);
  };
  const auto thumbnail = Place(*Asset(), AddDestroyableItem(CardThumbnailSwf::Create(selected, true, false)), x, y);
  Scale(*thumbnail, scale);
  thumbnail->Update(lent.Card, CardSort::GETTIME);
  thumbnail->SetIsNew(false);
  thumbnail->SetChecked(lent.InUse);
  thumbnail->Normal();
  return thumbnail;
}

// Needs info.Partner to be set. With a limit of 4 and 3 cards, slots 0 to 2 get cards, slot 3
// stays bare, and slots 4 and 5 get spacers.
void ColosseumRentalView::AddLentCards(const RentalInfoModel& info, const Actions& actions) {
  const auto cards = info.OwnerCardInfo ? info.OwnerCardInfo->LendCards : std::vector<RentalLendCardModel>();
  for (int i = 0; i < SLOTS; ++i) {
    const float x = 134 * static_cast<float>(i);
    if (i >= info.RentalLendCountLimit)
      Place(*Asset(), RentalClip("Spacer_Owner"), x + 44, 162);
    else if (i < std::ssize(cards))
      AddCard(cards[static_cast<std::size_t>(i)], x + 42, 154, 0.6f, actions);
  }

  const TagPartnerUserModel& partner = *info.Partner;
  const bool isAllUsed = info.IsAllLendCardUsed();
  const auto lend = AsMovieClip(Asset(), "lend_btn");
  lend->gotoAndStop(std::ssize(cards) == info.RentalLendCountLimit ? 2 : 1);
  const auto lendButton = AddDestroyableItem(ChromeParts::ButtonOn(*lend, actions.lend));
  // This only recolours the button; its callback stays attached.
  if (isAllUsed) lendButton->UpdateNormalColor(UIButtonColor::DISABLED_COLOR);
  const auto balloon = AsMovieClip(Asset(), "new_request_balloon");
  balloon->visible = TagColosseumCache::RentalRequest().IsNew(partner.RentalRequestUpdateTime) &&
                     !partner.CardInfo.RequestCardIds.empty() && !isAllUsed;
  balloon->mouseEnabled = balloon->mouseChildrenEnabled = false;
  // Added last, so that it lies over the cards and the button; it takes no mouse input, which
  // leaves the button below reachable.
  Asset()->AddChild(balloon);
}

void ColosseumRentalView::AddBorrowableCards(const RentalInfoModel& info, const std::vector<std::string>& seenUqIds,
                                             const Actions& actions) {
  const RentalCardInfoModel& partners = info.Partner->CardInfo;
  // With a limit of 3 and one card in use, 2 remain. The number shown stops at 0 even if more
  // cards are in use than the limit allows.
  const int rest = info.RentalUseCountLimit - partners.InUseCardCount();
  const auto count = ChromeParts::Number(NumberStyle::YELLOW100, 34, BitmapFontDisplay::Align::CENTER);
  Place(*Asset(), AddDestroyableItem(count), 766, 414)->SetNum(std::max(rest, 0));
  for (int i = 0; i < SLOTS; ++i) {
    const float x = 152 * static_cast<float>(i);
    // The lending limit decides which slots exist here too; the limit on use only enters through
    // rest.
    if (i >= info.RentalLendCountLimit) {
      Place(*Asset(), RentalClip("Spacer_Partner"), x + 50, 488);
      continue;
    }
    const auto clip = Place(*Asset(), RentalClip("UseButton"), x + 42, 595);
    const auto use = AddDestroyableItem(ChromeParts::ButtonOn(*clip, [use = actions.use, i] { use(i); }));
    const bool isLent = i < std::ssize(partners.LendCards);
    // isLent comes first because it guards the index: with 2 cards, slot 2 ends the test before
    // LendCards is read.
    use->SetEnabled(isLent && rest > 0 && !partners.LendCards[static_cast<std::size_t>(i)].InUse);
    if (!isLent) continue;
    const RentalLendCardModel& lent = partners.LendCards[static_cast<std::size_t>(i)];
    clip->gotoAndStop(lent.InUse ? 2 : 1);
    const auto thumbnail = AddCard(lent, x + 52, 474, 0.64f, actions);
    thumbnail->ToDarken(lent.InUse);
    // Has to follow AddCard, which clears the mark.
    thumbnail->SetIsNew(std::ranges::count(seenUqIds, lent.Card->UqId) == 0);
  }
  AddDestroyableItem(ChromeParts::ButtonOn(*AsMovieClip(Asset(), "request_btn"), actions.request));
}

}  // namespace game
