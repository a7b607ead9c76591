// Cards and rewards as the lists of both families of screens show them.
#include "game/base/view/layout_utils.h"
#include "game/base/view/swf_utils.h"
#include "game/models/profile/profile_card_kinds.h"
#include "game/ui/thumbnails/card_thumbnail.h"
#include "game/ui/thumbnails/reward_cell.h"
#include "game/ui/thumbnails/reward_thumbnail.h"
#include "game/ui/widgets/icons/icon_factory.h"
#include "game/ui/widgets/icons/select_menu_icons.h"
#include "game/ui/widgets/lists/section_title.h"
#include "game/ui/widgets/motion/loops.h"
#include "game/ui/widgets/views/backgrounds.h"
#include "tools/gallery/column.h"
#include "tools/gallery/gallery.h"

namespace gallery {
namespace {

using namespace game;

// Makes a card whose looks follow from number, so neighbours on the sheet differ. Number 5 gives
// the id "c25", tribe 2, rarity 60 and level 63. Tribes repeat after four cards and rarities,
// which go from 10 to 100 in tens, after ten; the other values are the same for each card.
MetaCard SampleCard(int number) {
  auto card = std::make_shared<MetaCardModel>();
  card->Id = card->AssetId = "c" + std::to_string(10 + number * 3);
  card->Tribe = static_cast<Tribe>(1 + number % 4);
  card->Rarity = static_cast<Rarity>(10 * (1 + number % 10));
  card->Level = 8 + number * 11, card->MaxLevel = 99;
  card->ATK = 1240, card->HP = 2385, card->Cost = 15, card->ReferenceNo = 112, card->CardCount = 12;
  card->AttackPlus = 7, card->HPPlus = 99, card->CardType = 1;
  // The second card is the new one and the third the protected one, as numbers begin at 0.
  card->IsNew = number == 1, card->IsProtect = number == 2;
  return card;
}

// Lays out cards and rewards in one grid of four columns, in the order of the calls. Card and
// Reward return the thumbnail that they have placed, so the caller can change its state in the
// same statement.
class Sheet {
 public:
  // The background goes in first, so that the sheet lies above it.
  Sheet() {
    SwfUtils::AddToDisplayList(std::make_shared<BackgroundView>());
    SwfUtils::AddToDisplayList(sheet_, true);
    LoopAnimationSynchronizer::Start();
  }

  CardThumbnailSwf& Card(CardSort sort = CardSort::LEVEL) {
    // A click turns the check mark over, so both looks can be seen on any card.
    const auto thumbnail =
        CardThumbnailSwf::Create([](CardThumbnailSwf& card) { card.SetChecked(!card.Checked()); }, true, true);
    // Reads count_ before Place raises it, so the number of the sample is also that of its cell.
    thumbnail->Update(SampleCard(count_), sort);
    return Place(thumbnail);
  }

  RewardThumbnailSwf& Reward(RewardType type, std::int64_t amount) {
    const auto item = std::make_shared<IReward>();
    item->Amount = amount;
    const auto thumbnail = std::make_shared<RewardThumbnailSwf>(true, false, false);
    thumbnail->Update({item, type});
    return Place(thumbnail);
  }

 private:
  // Keeps the type of the view, so that callers get back a thumbnail with its own methods and not
  // a bare display object.
  template <class View>
  View& Place(std::shared_ptr<View> view) {
    // The sixth view has a count_ of 5, so column 1 and row 1: it stands at x 291 and y 320.
    view->x = 26 + 245 * static_cast<float>(count_ % 4) + 20;
    view->y = 120 + 200 * static_cast<float>(count_ / 4);
    ++count_;
    return *sheet_->AddChild(view);
  }

  std::shared_ptr<DisplayObjectContainer> sheet_ = std::make_shared<DisplayObjectContainer>();
  int count_ = 0;
};

// Shows the same thumbnail once for each order of sorting and then once for each state. That makes
// 20 cards, or five full rows, so the eight rewards begin a row of their own. A card put in or
// taken out shifts everything behind it and changes the sample cards there too.
void Build() {
  Sheet sheet;
  using enum CardSort;
  for (const CardSort sort : {LEVEL, ATTACK, HP, COST, TYPE, PLUS, REF_NO, CARD_BANK_COUNT}) sheet.Card(sort);
  sheet.Card().SetRank(3);
  sheet.Card().LeftIcon(CardIcon::LEADER, true);
  sheet.Card().EvolutionIcons(EvolutionType::NORMAL, false);
  sheet.Card().SetChecked(true);
  sheet.Card().SetDisableReason(CardDisableReason::DECK);
  sheet.Card().SetWarningReasons({CardWarningReason::MAX_COST, CardWarningReason::BAN});
  // Handed over by address below, so it has to be a variable that lives through the call.
  CardSpecialInfo special;
  special.Types = {CardSpecialInfoType::COST_DOWN, CardSpecialInfoType::ATK_DOWN};
  sheet.Card().UpdateSpecialInfo(&special);
  sheet.Card().UpdateSelectCount(3);
  sheet.Card().ShowBack();
  sheet.Card().UpdatePieceColor(true);
  sheet.Card().ShowBack();
  // This thumbnail has shown a sample card already, so here it is seen how it looks once its card
  // is taken away.
  sheet.Card().Update(nullptr, LEVEL);
  for (const RewardType type : {RewardType::VC, RewardType::BATTLE_COIN, RewardType::CUP_POINT,
                                RewardType::MAX_BOX_SLOT, RewardType::DECISIVE, RewardType::ROYAL_MEDAL_2})
    sheet.Reward(type, 20);
  sheet.Reward(RewardType::GOLD, 15000);
  sheet.Reward(RewardType::REVERSE_COIN, 300).SetIsComplete(true);
}

// Gathers the icons in one list first, so that the grid needs no knowledge of which factory call
// made them. The enumerations are walked by number, so a new value shows up only when the end of
// its loop is raised.
void BuildMenuIcons() {
  Column page(1160, 3, BackgroundStyle::PATTERN_BROWN);
  page.Heading("メニューのアイコン", 0);
  std::vector<std::shared_ptr<MovieClip>> icons;
  for (int i = 1; i <= 6; ++i) icons.push_back(SelectMenuIconFactory::ZoneSelectAt(static_cast<ZoneType>(i)));
  for (int i = 1; i <= 5; ++i)
    icons.push_back(SelectMenuIconFactory::ProfileCardParts(static_cast<ProfileCardItemCategory>(i)));
  // These two enumerations are walked from 0, those above from 1. Their icons alternate in the
  // grid.
  for (int i = 0; i < 3; ++i) {
    icons.push_back(SelectMenuIconFactory::ProfileCardSkinSortParts(static_cast<ProfileCardSkinSort>(i)));
    icons.push_back(SelectMenuIconFactory::ProfileCardExtraItemSortParts(static_cast<ProfileCardExtraItemSortType>(i)));
  }
  // Six icons a row: index 8 is in column 2 and row 1, at x 360 and y 200. The 17 icons fill three
  // rows, the last at 330, which leaves room before the heading at 500.
  for (std::size_t i = 0; i < icons.size(); ++i)
    page.Add(icons[i], 60 + 150 * static_cast<float>(i % 6), 70 + 130 * static_cast<float>(i / 6));

  page.Heading("進化の種類", 500);
  for (int types = 1; types <= 7; ++types)
    page.Add(IconFactory::CreateEvolutionTypeIcon(static_cast<EvolutionType>(types), 110),
             130 * static_cast<float>(types), 630);

  page.Heading("報酬の行", 740);
  const auto gold = std::make_shared<IReward>();
  gold->Amount = 3000, gold->DetailName = "3,000ゴールド";
  // The plate comes before the cell that is laid upon it.
  page.Add(LinkageSWF::CreateRect(944, 230, Color::FromHex(0xF0E4C8)), 40, 800);
  page.Add(std::make_shared<RewardCell>(true), 70, 830)->Update({gold, RewardType::GOLD}, 36, 600);
  page.Add(std::make_shared<SectionTitleView>(), 40, 1070)->Update("節の見出し");
}

const Page MENU_ICONS{
    "menuicons", "メニューのアイコンと報酬の行", [] {
      using namespace LinkageSWF;
      // The artwork is named here because BuildMenuIcons itself loads nothing. This page asks for
      // COMMON_SELECT_MENU, where the thumbnails ask for COMMON_CARDTYPE.
      BuildWithArtwork({MAIN_PIECE, MAIN_ASSETS, COMMON_ICON, COMMON_SELECT_MENU, EMBED_NUMBERS}, BuildMenuIcons);
    }};

const Page THUMBNAILS{"thumbnails", "駒と報酬", [] {
                        using namespace LinkageSWF;
                        BuildWithArtwork({MAIN_PIECE, MAIN_ASSETS, COMMON_ICON, COMMON_CARDTYPE, EMBED_NUMBERS}, Build);
                      }};

}  // namespace
}  // namespace gallery
